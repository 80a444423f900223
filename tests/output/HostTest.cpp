/*
 * Loads the output library at run time and calls its exported functions by name, as a separate
 * host program would. The fixture opens the library for each test and Find looks the functions up
 * in it. The tests play sound through the plain C host, look at process records in /dev/shm and
 * read back what registration writes. The two tests that call Attach finish with Detach.
 */
#include "KxCoreLib/files/KxNativePath.h"
#include "KxCoreLib/system/KxRegistryKey.h"
#include "KxCoreLib/text/KxStringArray.h"
#include "tests/output/AlsaFixture.h"
#include "tests/output/PlainHost.h"

#include <dlfcn.h>
#include <fstream>
#include <unistd.h>

class HostTest : public AlsaTest
{
protected:
    HostTest()
    {
        // As a host does that starts in the library's folder and leaves it.
        const auto before = std::filesystem::current_path();
        // dlopen resolves a name with a slash against the current folder, so the change must come
        // first. After the change back, the relative name leads nowhere, yet registration must
        // still store the full path.
        std::filesystem::current_path(m_folder);
        m_pLibrary = dlopen("./libKxOutput.so", RTLD_NOW);
        EXPECT_NE(m_pLibrary, nullptr) << dlerror();
        std::filesystem::current_path(before);
    }
    template <class T>
    T* Find(const char* pName)
    {
        return reinterpret_cast<T*>(dlsym(m_pLibrary, pName));
    }

    const std::filesystem::path m_folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    void* m_pLibrary;
};

TEST_F(HostTest, PlaysForAHostThatKnowsOnlyNumbers)
{
    const std::vector<uint8_t> noise = MakeNoise(40000);
    Set(L"ALSA Output Format", 4);
    EXPECT_TRUE(Find<int(void*)>("Attach")(nullptr));
    EXPECT_STREQ(PlayFromPlainHost(m_pLibrary, 9, noise.data(), int(noise.size())), nullptr);
    EXPECT_STREQ(PlayFromPlainHost(m_pLibrary, 7, noise.data(), int(noise.size())), nullptr);
    EXPECT_TRUE(Find<int()>("Detach")());
    // Both outputs got the same 40000 bytes, but the capture must hold them once: only output 9
    // may reach the device.
    EXPECT_TRUE(GetCaptured() == noise);
}

TEST_F(HostTest, RemovesTheRecordsOfPlayersThatWereKilled)
{
    const auto getRecord = [](int nProcess)
    { return std::filesystem::path("/dev/shm/Velmora Process v32 (" + std::to_string(nProcess) + ")"); };
    // The first number is above any that Linux gives to a process; the parent surely runs during
    // the test.
    const int nGone = 999'999'999, nRunning = getppid();
    // The parent may have a record of its own, which must then survive the test.
    const bool bHadOne = std::filesystem::exists(getRecord(nRunning));
    for (const int nProcess : {nGone, nRunning})
        std::ofstream(getRecord(nProcess), std::ios::app).flush();
    EXPECT_TRUE(Find<int(void*)>("Attach")(nullptr));
    EXPECT_FALSE(std::filesystem::exists(getRecord(nGone)));
    EXPECT_TRUE(std::filesystem::exists(getRecord(nRunning)));
    if (!bHadOne)
        std::filesystem::remove(getRecord(nRunning));
    EXPECT_TRUE(Find<int()>("Detach")());
}

TEST_F(HostTest, RegistersItsOutputsAndRemovesOldOnes)
{
    KxRegistryKey(L"Plugins\\Output\\WASAPI - Event Style", true, 0).SetInt(L"Index", 3);
    EXPECT_EQ(Find<int()>("DllRegisterServer")(), 0);

    KxStringArray names;
    KxRegistryKey(L"Plugins\\Output").GetSubKeyNames(names);
    names.Sort(0);
    // Sorting makes the text independent of the order in which keys are listed. The WASAPI key
    // made above must be gone.
    EXPECT_EQ(names.Join(L","), L"ALSA,Null Output");
    const KxRegistryKey key(L"Plugins\\Output\\ALSA");
    EXPECT_EQ(key.GetInt(L"Index", 0), 9);
    EXPECT_EQ(key.GetInt(L"IVersion", 0), 1);
    EXPECT_EQ(key.GetString(L"Path"), KxNativePath::ToText((m_folder / "libKxOutput.so").c_str()));
    EXPECT_EQ(key.GetString(L"Description"), L"ALSA (part of main Velmora main output plug-ins)");
    EXPECT_EQ(KxRegistryKey(L"Plugins\\Output\\Null Output").GetInt(L"Index", 0), 7);
}
