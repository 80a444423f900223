/*
 * Times the listing of a large folder tree, once by the find command and once by
 * KxDirectoryScanner. GetCollection makes the tree of empty files on its first call, and both
 * benchmarks call it before their loops, so making it is not timed.
 */
#include "KxCoreLib/files/KxDirectoryScanner.h"

#include <benchmark/benchmark.h>

#include <clocale>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <malloc.h>

// A collection of 100,000 files in 1000 folders, made once.
static const std::string& GetCollection()
{
    // Also sets the locale and the allocator for the whole process, before either benchmark
    // measures. The threshold of 1 GB lets free keep that much at the top of the heap before it
    // goes back to the kernel.
    static const std::string collection = []
    {
        setlocale(LC_ALL, "");
        mallopt(M_TRIM_THRESHOLD, 1 << 30);   // as in a player that has run for a while: memory is there
        std::string folder = (std::filesystem::temp_directory_path() / "collection-XXXXXX").string();
        if (!mkdtemp(folder.data()))
            std::abort();
        std::atexit([] { std::filesystem::remove_all(GetCollection()); });
        for (int nAlbum = 0; nAlbum < 1000; nAlbum++)
        {
            // Ten albums to an artist: album 537 becomes "Artist 53/Album 7".
            const std::string album =
                folder + "/Artist " + std::to_string(nAlbum / 10) + "/Album " + std::to_string(nAlbum % 10) + "/";
            std::filesystem::create_directories(album);
            for (int nTrack = 0; nTrack < 100; nTrack++)
                std::ofstream(album + std::to_string(nTrack) + " - Some Title.flac");
        }
        return folder;
    }();
    return collection;
}

// The time includes starting a shell and find; the names are written, but to /dev/null.
static void ListCollection_Find(benchmark::State& state)
{
    const std::string command = "find '" + GetCollection() + "' -type f > /dev/null";
    for (auto _ : state)
        if (std::system(command.c_str()) != 0)
            state.SkipWithError("find failed");
}
BENCHMARK(ListCollection_Find)->Unit(benchmark::kMillisecond)->UseRealTime();

static void ListCollection_Kx(benchmark::State& state)
{
    const std::string& collection = GetCollection();
    // Each byte becomes one wide character, which holds for a path in ASCII.
    const std::wstring folder(collection.begin(), collection.end());
    for (auto _ : state)
    {
        // A new array in each pass, so filling and freeing it both count. The number returned must
        // match the files made: 1000 albums of 100 tracks.
        KxStringArray files;
        if (KxDirectoryScanner::ListFiles(folder.c_str(), files, true, KxString()) != 100000)
            state.SkipWithError("files are missing");
    }
}
BENCHMARK(ListCollection_Kx)->Unit(benchmark::kMillisecond)->UseRealTime();
