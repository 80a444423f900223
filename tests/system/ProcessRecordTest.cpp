/*
 * Checks the record that the modules of a process share through a named memory segment: what is in
 * it, when an existing segment is taken over, and what happens without one. Several CProcessInfo
 * objects play the modules, so a value set through one must be readable through the other.
 * Whatever would disturb the test process, such as mounts, changed paths or an exit, runs in a
 * forked child whose wait status is the result. The children that mount need rights that may be
 * lacking, and the test is skipped then.
 */
#include "KxCoreLib/files/KxFileSystem.h"
#include "KxCoreLib/system/CProcessInfo.h"
#include "KxCoreLib/system/KxPlatform.h"
#include "interfaces/KxProcessRecord.h"

#include <atomic>
#include <cstdlib>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <string>
#include <sys/mman.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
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
    // The counter lies in the shared record and starts at 100, so the two objects draw from one
    // sequence.
    EXPECT_EQ(second.NextLoadCount(), 100u);
    EXPECT_EQ(first.NextLoadCount(), 101u);

    KxString path(L"/opt/player");
    first.SetInstallPath(path);
    // The missing slash is added in the string of the caller as well, which is why path is a
    // variable.
    EXPECT_STREQ(path, L"/opt/player/");
    EXPECT_STREQ(second.GetLibraryFolder(), L"/opt/player/");
    KxString longText;
    longText.PrependChars(L'x', 5000);
    first.SetDataPath(longText);
    // 5000 characters do not fit into the fixed field of the record and are cut instead of
    // refused.
    EXPECT_EQ(second.GetDataPath().GetLength(), 4095);

    first.SetProgramName(L"Velmora Media Player");
    EXPECT_TRUE(second.IsProcess(L"Velmora Media Player"));
    // IsProcess compares the case of the letters, IsMediaPlayerProcess ignores it.
    EXPECT_FALSE(second.IsProcess(L"velmora media player"));
    EXPECT_TRUE(second.IsMediaPlayerProcess());
    first.SetProgramName(L"VELMORA media player");
    EXPECT_TRUE(second.IsMediaPlayerProcess());
}

// Makes a segment as somebody else would, and answers whether this process takes it over.
bool IsTakenOver(mode_t nMode, size_t nSize, bool bMapped)
{
    constexpr char NAME[] = "/velmora test segment";
    shm_unlink(NAME);
    const int nFile = shm_open(NAME, O_RDWR | O_CREAT, 0600);
    // The mode given to shm_open is reduced by the umask, which would usually turn 0666 into 0644;
    // fchmod sets it exactly.
    EXPECT_EQ(fchmod(nFile, nMode), 0);
    EXPECT_EQ(ftruncate(nFile, off_t(nSize)), 0);
    // The mapping outlives the closed descriptor and makes the segment look used by this process.
    // Without it the segment looks like a leftover.
    void* pOther = bMapped ? mmap(nullptr, nSize, PROT_READ, MAP_SHARED, nFile, 0) : nullptr;
    close(nFile);
    KxSharedMemory memory;
    // Open succeeds in either case; IsCreated tells whether it made a segment of its own or took
    // the existing one.
    EXPECT_TRUE(memory.Open(L"velmora test segment", sizeof(KxProcessRecord)));
    const bool bTaken = !memory.IsCreated();
    memory.Close();
    if (pOther)
        munmap(pOther, nSize);
    shm_unlink(NAME);
    return bTaken;
}

TEST(ProcessRecordTest, OnlyTrustsSegmentsOfThisUserAndProcess)
{
    EXPECT_TRUE(IsTakenOver(0600, sizeof(KxProcessRecord), true));
    EXPECT_FALSE(IsTakenOver(0666, sizeof(KxProcessRecord), true)) << "others could write to it";
    EXPECT_FALSE(IsTakenOver(0600, sizeof(KxProcessRecord) - 1, true)) << "too short";
    EXPECT_FALSE(IsTakenOver(0600, sizeof(KxProcessRecord), false)) << "left by an earlier program of this process";
}

// Runs something in a process of its own and returns how that ended.
template <class FUNCTION>
int RunInChild(FUNCTION function)
{
    // The child leaves with _exit, so that it runs neither the exit handlers nor the remaining
    // tests of its parent. The raw wait status comes back: 0 for success, 256 for false, and the
    // signal number after a crash.
    const pid_t nChild = fork();
    if (nChild == 0)
        _exit(function() ? 0 : 1);
    int nStatus = -1;
    waitpid(nChild, &nStatus, 0);
    return nStatus;
}

TEST(ProcessRecordTest, NothingDependsOnSharedMemory)
{
    const auto mountFull = []
    {
        // The child gets its own mount namespace, and its mounts are made private before the new
        // one is added; otherwise /dev/shm could change for the whole system.
        return unshare(CLONE_NEWNS) == 0 && mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
               mount("none", "/dev/shm", "tmpfs", 0, "size=16k") == 0;
    };
    // A trial in a child of its own, which takes its mounts with it when it ends.
    if (RunInChild(mountFull) != 0)
        GTEST_SKIP() << "this system allows no mounts";
    const auto works = []
    {
        CProcessInfo info;
        KxString path(L"/opt/player");
        const bool bDefault = info.GetLibraryFolder() == KxFileSystem::GetDirectoryProgramDefault();
        info.SetInstallPath(path);
        return bDefault && info.GetLibraryFolder() == L"/opt/player/" && info.GetMainThreadId() == GetCurrentThreadId();
    };
    EXPECT_EQ(RunInChild([&] { return mountFull() && works(); }), 0) << "full";
    EXPECT_EQ(RunInChild(
                  [&] {
                      return mountFull() && mount("none", "/dev/shm", nullptr, MS_REMOUNT | MS_RDONLY, nullptr) == 0 &&
                             works();
                  }),
              0)
        << "read-only";
}

TEST(ProcessRecordTest, AForkedProcessHasItsOwn)
{
    KxString before = CProcessInfo::GetInstance()->GetDataPath();
    int nStatus = -1;
    // After a fork just the calling thread exists in the child and is its main thread. Forking
    // from a second thread therefore checks that the child does not go on with the main thread id
    // of its parent.
    std::thread(
        [&]
        {
            nStatus = RunInChild(
                [&]
                {
                    CProcessInfo* pInfo = CProcessInfo::GetInstance();
                    const bool bSame = pInfo->GetDataPath() == before;
                    KxString path(L"/child");
                    pInfo->SetDataPath(path);
                    return bSame && IsMainThread() && pInfo->GetDataPath() == L"/child/";
                });
        })
        .join();
    EXPECT_EQ(nStatus, 0);
    EXPECT_EQ(CProcessInfo::GetInstance()->GetDataPath(), before);
    EXPECT_TRUE(IsMainThread());
}

TEST(ProcessRecordTest, ThreadsMayAskWhileTheProcessExits)
{
    // The test looks for a race, so one clean run would say little.
    for (int nRun = 0; nRun < 10; nRun++)
        EXPECT_EQ(RunInChild(
                      []() -> bool
                      {
                          std::atomic<int> nStarted{0};
                          for (int n = 0; n < 4; n++)
                              std::thread(
                                  [&nStarted]
                                  {
                                      // Counts itself once and then asks without end, so that the
                                      // questions overlap with the exit.
                                      for (nStarted++;;)
                                          IsMainThread();
                                  })
                                  .detach();
                          while (nStarted < 4)
                              Sleep(1);
                          // Unlike _exit, this destroys the static objects while the threads still
                          // run. It does not unwind the stack, so nStarted stays valid for them.
                          exit(0);
                      }),
                  0);
}
}   // namespace
