#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "KxCoreLib/system/KxTimer.h"
#include "interfaces/KxProcessRecord.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <string>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
TEST(ProcessRecordTest, IsSharedByTheModulesOfAProcess)
{
    CProcessInfo first;   // as another module of this process has its own
    first.InitializeRecord();
    CProcessInfo second;
    EXPECT_STREQ(second.GetLibraryFolder(), L"/usr/lib/velmora/Halcyon Deck 32/");
    EXPECT_EQ(second.GetMainThreadId(), GetCurrentThreadId());
    EXPECT_EQ(second.GetHostNumber(), -1);
    EXPECT_EQ(second.NextLoadCount(), 100u);
    EXPECT_EQ(first.NextLoadCount(), 101u);

    KxString strPath(L"/opt/player");
    first.SetInstallPath(strPath, true, false);
    EXPECT_STREQ(strPath, L"/opt/player/");
    EXPECT_STREQ(second.GetLibraryFolder(), L"/opt/player/");
    KxString strLong;
    strLong.PrependChars(L'x', 5000);
    first.SetDataPath(strLong);
    EXPECT_EQ(second.GetDataPath().GetLength(), 4095);

    first.SetProgramName(L"Velmora Media Player");
    EXPECT_TRUE(second.IsProcess(L"Velmora Media Player"));
    EXPECT_FALSE(second.IsProcess(L"velmora media player"));
    EXPECT_TRUE(second.IsMediaPlayerProcess());
    first.SetProgramName(L"VELMORA media player");
    EXPECT_TRUE(second.IsMediaPlayerProcess());
}

// Makes a segment as somebody else would, and answers whether this process takes it over.
bool IsTakenOver(const char* pName, mode_t nMode, off_t nSize)
{
    shm_unlink(pName);
    const int nFile = shm_open(pName, O_RDWR | O_CREAT, 0600);
    EXPECT_EQ(fchmod(nFile, nMode), 0);
    EXPECT_EQ(ftruncate(nFile, nSize), 0);
    close(nFile);
    KxSharedMemory memory;
    EXPECT_TRUE(memory.Open(L"velmora test segment", sizeof(KxProcessRecord)));
    const bool bTaken = !memory.IsCreated();
    memory.Close();
    shm_unlink(pName);
    return bTaken;
}

TEST(ProcessRecordTest, OnlyTrustsSegmentsOfThisUserAndProcess)
{
    constexpr char NAME[] = "/velmora test segment";
    EXPECT_TRUE(IsTakenOver(NAME, 0600, sizeof(KxProcessRecord)));
    EXPECT_FALSE(IsTakenOver(NAME, 0666, sizeof(KxProcessRecord))) << "others could write to it";
    EXPECT_FALSE(IsTakenOver(NAME, 0600, sizeof(KxProcessRecord) - 1)) << "too short";

    const int nFile = shm_open(NAME, O_RDWR | O_CREAT, 0600);
    ASSERT_EQ(ftruncate(nFile, sizeof(KxProcessRecord)), 0);
    close(nFile);
    for (KxTimer timer; timer.GetElapsedMs() < 300;)   // more than the clocks of files and processes differ
        Sleep(10);
    const pid_t nChild = fork();
    if (nChild == 0)
    {
        KxSharedMemory memory;
        _exit(memory.Open(L"velmora test segment", sizeof(KxProcessRecord)) && memory.IsCreated() ? 0 : 1);
    }
    int nStatus = -1;
    ASSERT_EQ(waitpid(nChild, &nStatus, 0), nChild);
    EXPECT_EQ(nStatus, 0) << "left from before the process began";
    shm_unlink(NAME);
}
}   // namespace
