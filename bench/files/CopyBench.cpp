/*
 * Times the copying of a folder of small files, once by the cp command and once by KxFileSystem.
 * GetFolder makes the source files on its first call, and CopyFolder runs the loop for either way
 * of copying, which it gets as a callable. The target is removed after each copy with the clock
 * stopped.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxTools.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

// 3000 covers and texts of 1 to 8 KB, made once.
static const std::string& GetFolder()
{
    // mkdtemp writes the final name over the X's, so it needs the string's own memory. Sizes go
    // round in eights: file 0 has 1,024 bytes, file 7 has 8,192 and file 8 has 1,024 again.
    static const std::string folder = []
    {
        std::string path = (fs::temp_directory_path() / "copies-XXXXXX").string();
        if (!mkdtemp(path.data()))
            std::abort();
        std::atexit([] { fs::remove_all(GetFolder()); });
        fs::create_directory(path + "/source");
        for (size_t n = 0; n < 3000; n++)
            std::ofstream(path + "/source/" + std::to_string(n)) << std::string(1024 * (1 + n % 8), 'x');
        return path;
    }();
    return folder;
}

// The callable returns true on success. The target must not exist when it is called: cp would
// otherwise copy into it, as target/source.
template <class COPY>
static void CopyFolder(benchmark::State& state, COPY copy)
{
    const std::string source = GetFolder() + "/source";
    const std::string target = GetFolder() + "/target";
    for (auto _ : state)
    {
        if (!copy(source, target))
        {
            state.SkipWithError("copying failed");
            // SkipWithError does not leave the loop by itself.
            break;
        }
        state.PauseTiming();
        fs::remove_all(target);
        state.ResumeTiming();
    }
}

static void CopyFolder_Cp(benchmark::State& state)
{
    // The time includes starting a shell and cp.
    CopyFolder(state, [](const std::string& source, const std::string& target)
               { return std::system(("cp -a '" + source + "' '" + target + "'").c_str()) == 0; });
}
BENCHMARK(CopyFolder_Cp)->Unit(benchmark::kMillisecond)->UseRealTime();

static void CopyFolder_Kx(benchmark::State& state)
{
    // Called ahead of the loop, so that its cost stays out of the measured time.
    KxTools::GetTools(true);
    CopyFolder(state,
               [](const std::string& source, const std::string& target)
               {
                   return KxFileSystem::CopyDirectory(KxNativePath::ToText(source.c_str()),
                                                      KxNativePath::ToText(target.c_str()), true);
               });
}
BENCHMARK(CopyFolder_Kx)->Unit(benchmark::kMillisecond)->UseRealTime();
