/*
 * Stores settings and reads them back, within one process, across several and through files, and
 * checks what remains after kills, damage, full disks and missing permissions. SettingsTest::Start
 * runs a step in a forked child with a library attached anew, and Wait turns its end into a status
 * that is 0 only on success. Several tests let such a child write, lock or replace files while the
 * test process goes on. They rely on the settings lying in Settings.db in the home folder of the
 * test.
 */
#include "interfaces/IKxDllBuffer.h"
#include "tests/platform/tools/ToolsTest.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <fstream>
#include <functional>
#include <iterator>
#include <poll.h>
#include <sched.h>
#include <sys/mount.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace
{

// The library sets the size and then fills the memory behind GetData. Any later SetSize may move
// that memory.
class Bytes final : public IKxDllBuffer
{
public:
    void SetSize(int64_t nBytes) override { m_aBytes.resize(size_t(nBytes)); }
    uint8_t* GetData() override { return m_aBytes.data(); }
    int64_t GetSize() override { return static_cast<int64_t>(m_aBytes.size()); }

    std::vector<uint8_t> m_aBytes;
};

class SettingsTest : public ToolsTest
{
protected:
    // Runs a step in another process, which attaches the library anew. A database must not be carried over a fork.
    pid_t Start(const std::function<bool()>& step)
    {
        // Closes the library before the fork, so the child inherits no open database. Parent and
        // child each attach again on their own. Whatever a test got from the library before, such
        // as an open key, must not be used after Start.
        Detach();
        const pid_t process = fork();
        if (process != 0)
        {
            Attach();
            return process;
        }
        Attach();
        // Leaves at once, without running the destructors and exit handlers that the child has
        // inherited from the test program. The step's answer becomes the exit code, with 0 for
        // true.
        _exit(step() ? 0 : 1);
    }

    static int Wait(pid_t nProcess)
    {
        int status = 0;
        waitpid(nProcess, &status, 0);
        // This is the raw status, which is 0 only after an exit with code 0. A child that was
        // killed by a signal gives another value.
        return status;
    }
};

}   // namespace

TEST_F(SettingsTest, KeepsValuesOfEachKind)
{
    const auto key = OpenKey(L"Zones\\3\\ALSA");
    // Zero bytes at the start and the end show that the data is kept by its length.
    const std::vector<uint8_t> data{0, 1, 255, 0};
    EXPECT_TRUE(key->SetString(L"Output Descriptor", L"hw:CARD=\u00c9tude \U0001F3B5", 0, L"", 0));
    EXPECT_TRUE(key->SetInt(L"Buffer Time", -400000, 0, 0));
    EXPECT_TRUE(key->SetBinary(L"Data", data.data(), 4, 0, 0));
    EXPECT_TRUE(key->SetBinary(L"Nothing", nullptr, 0, 0, 0));
    EXPECT_TRUE(key->SetInt(L"buffer time", 7, 0, 0));   // the same value

    const auto again = OpenKey(L"zones\\3\\alsa");
    EXPECT_EQ(Take(again->GetString(L"Output Descriptor", L"", 0, L"", 0)), L"hw:CARD=\u00c9tude \U0001F3B5");
    EXPECT_EQ(again->GetInt(L"Buffer Time", 0, 0, 0), 7);
    Bytes bytes;
    EXPECT_TRUE(again->GetBinary(L"Data", &bytes, 0, 0));
    EXPECT_EQ(bytes.m_aBytes, data);
    // The buffer still holds four bytes from the call before, so it must be emptied by this one.
    EXPECT_TRUE(again->GetBinary(L"Nothing", &bytes, 0, 0));
    EXPECT_TRUE(bytes.m_aBytes.empty());
    // The names come in the order in which they were first stored. Buffer Time keeps its first
    // spelling and its place, although it was overwritten under a name in lower case.
    EXPECT_EQ(Take(again->GetValueNames(L"|")), L"Output Descriptor|Buffer Time|Data|Nothing");
    // Only the next level is listed, not the keys further down.
    EXPECT_EQ(Take(OpenKey(L"")->GetSubKeyNames(L"|")), L"Zones");
    EXPECT_EQ(Take(OpenKey(L"Zones")->GetSubKeyNames(L"|")), L"3");
}

TEST_F(SettingsTest, AnswersDefaultsForWhatIsMissing)
{
    const auto key = OpenKey(L"Properties");
    Bytes bytes;
    EXPECT_EQ(Take(key->GetString(L"Name", L"default", 0, L"", 0)), L"default");
    EXPECT_EQ(key->GetInt(L"Name", 5, 0, 0), 5);
    EXPECT_FALSE(key->GetBinary(L"Name", &bytes, 0, 0));
    EXPECT_FALSE(key->DeleteValue(L"Name"));
    EXPECT_EQ(Take(key->GetValueNames(L"|")), L"");
    EXPECT_TRUE(std::filesystem::is_empty(m_home.GetFolder()));   // reading leaves nothing behind

    // A key that was made explicitly is listed even though it holds no value.
    const std::unique_ptr<IKxRegistryKey> made(m_pTools->CreateRegistryKey(L"Plugins\\Output", true, 0));
    ASSERT_NE(made, nullptr);
    EXPECT_EQ(Take(OpenKey(L"")->GetSubKeyNames(L"|")), L"Plugins");
}

TEST_F(SettingsTest, KeepsTheValuesOfAZoneApart)
{
    const auto key = OpenKey(L"Properties");
    key->SetString(L"Active", L"all", 0, L"", 0);
    // Zone 3 has no value of its own yet, so the common one, stored with zone 0, answers.
    EXPECT_EQ(Take(key->GetString(L"Active", L"", 3, L"", 0)), L"all");
    key->SetString(L"Active", L"three", 3, L"", 0);
    EXPECT_EQ(Take(key->GetString(L"Active", L"", 3, L"", 0)), L"three");
    EXPECT_EQ(Take(key->GetString(L"Active", L"", 0, L"", 0)), L"all");
    EXPECT_EQ(Take(key->GetZoneValueName(L"Active", 3)), L"Active (3)");
    // The value of a zone is an ordinary value with the zone in its name. Once it is deleted, the
    // common value shows through again.
    EXPECT_TRUE(key->DeleteValue(L"Active (3)"));
    EXPECT_EQ(Take(key->GetString(L"Active", L"", 3, L"", 0)), L"all");
}

TEST_F(SettingsTest, DeletesAKeyWithAllBelowIt)
{
    SetString(L"A\\B", L"x", L"1");
    SetString(L"A\\B\\C", L"x", L"2");
    // Bee begins with the same letter as the key that is deleted. Comparing only the start of the
    // path, without the separator, would take it away too.
    SetString(L"A\\Bee", L"x", L"3");
    // An empty name would mean the key itself, and that is refused.
    EXPECT_FALSE(OpenKey(L"A")->DeleteSubKey(L"", false));
    EXPECT_TRUE(OpenKey(L"A")->DeleteSubKey(L"b", false));
    EXPECT_EQ(Take(OpenKey(L"A")->GetSubKeyNames(L"|")), L"Bee");
    EXPECT_EQ(GetString(L"A\\B\\C", L"x"), L"(none)");
    EXPECT_EQ(GetString(L"A\\Bee", L"x"), L"3");

    // The target need not exist, as copying creates it.
    EXPECT_TRUE(OpenKey(L"A\\Bee")->CopyValuesTo(OpenKey(L"New\\Place").get(), true, true));
    EXPECT_EQ(GetString(L"New\\Place", L"x"), L"3");
    EXPECT_FALSE(OpenKey(L"A")->CopyValuesTo(nullptr, true, true));
}

TEST_F(SettingsTest, ServesSeveralProcessesAtOnce)
{
    constexpr int PROCESSES = 4;
    constexpr int VALUES = 50;
    std::vector<pid_t> processes;
    for (int process = 0; process < PROCESSES; process++)
        processes.push_back(Start(
            [&]
            {
                // The loop goes on after a failure and remembers it, so one refused write is
                // enough to make the child exit with 1.
                bool isStored = true;
                for (int i = 0; i < VALUES; i++)
                    isStored &= OpenKey((L"Process\\" + std::to_wstring(process)).c_str())
                                    ->SetInt(std::to_wstring(i).c_str(), i, 0, 0);
                return isStored;
            }));
    // All writers must have ended before the values are read. Each has a key of its own, so a
    // missing value was lost in the store and not overwritten by another process.
    for (const pid_t process : processes)
        EXPECT_EQ(Wait(process), 0);
    for (int process = 0; process < PROCESSES; process++)
        for (int i = 0; i < VALUES; i++)
            ASSERT_EQ(OpenKey((L"Process\\" + std::to_wstring(process)).c_str())
                          ->GetInt(std::to_wstring(i).c_str(), -1, 0, 0),
                      i);
}

TEST_F(SettingsTest, KeepsWhatWasStoredWhenTheWriterIsKilled)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t writer = Start(
        [&]
        {
            const auto key = OpenKey(L"Killed");
            // The number goes into the pipe only after SetInt has reported success, so each number
            // read from it is one that the library has promised to keep.
            for (int i = 1;; i++)
                if (!key->SetInt(L"Count", i, 0, 0) || write(ends[1], &i, sizeof(i)) != sizeof(i))
                    return false;
        });
    int stored = 0;
    // Waits for 100 stored values, so that the kill comes in the middle of steady writing.
    while (stored < 100)
        ASSERT_EQ(read(ends[0], &stored, sizeof(stored)), static_cast<ssize_t>(sizeof(stored)));
    kill(writer, SIGKILL);
    Wait(writer);
    // As long as this process holds the writing end, the read below would never see the end of the
    // pipe.
    close(ends[1]);
    // Empties the pipe, so that stored ends up as the last number that the writer reported.
    while (read(ends[0], &stored, sizeof(stored)) > 0)
        continue;
    close(ends[0]);

    const int kept = OpenKey(L"Killed")->GetInt(L"Count", 0, 0, 0);
    // The kill may fall between storing and reporting. If 137 was the last number reported, the
    // store may hold 137 or 138, but nothing older.
    EXPECT_TRUE(kept == stored || kept == stored + 1) << kept << " of " << stored;
    // A killed writer must not leave a lock behind that blocks the next one.
    EXPECT_TRUE(SetString(L"Killed", L"After", L"works"));
}

TEST_F(SettingsTest, ExchangesKeysWithFiles)
{
    const std::wstring file = (m_home.GetFolder() / "Zone.ini").wstring();
    // Brackets, equals sign, percent, semicolon, line breaks, a tab and a space at the end could
    // each be misread in an ini file, so they have to survive the way out and back.
    const wchar_t* text = L"[x]=%41;\r\n\ttail \\ ";
    SetString(L"Zones\\1", L"Name=[;%", text);
    SetString(L"Zones\\1\\ALSA", L"Device", L"hw");
    OpenKey(L"Zones\\1\\ALSA")->SetInt(L"Time", -5, 0, 0);
    // The length is given because the data begins with a zero byte. The name of the key has a
    // bracket in it, which could be taken for the end of a section name.
    OpenKey(L"Zones\\1\\ALSA\\-Deep]")->SetBinary(L"Bytes", "\x00\xff", 2, 0, 0);
    SetString(L"Zones\\2\\ALSA", L"Stale", L"x");
    SetString(L"Zones\\2\\DSP", L"Active", L"1");

    // The whole key takes the place of the other one.
    ASSERT_TRUE(m_pTools->ExchangeSettingsFile(true, file.c_str(), L"Zones\\1", nullptr, 0, false));
    ASSERT_TRUE(m_pTools->ExchangeSettingsFile(false, file.c_str(), L"Zones\\2", nullptr, 0, false));
    EXPECT_EQ(GetString(L"Zones\\2", L"Name=[;%"), text);
    EXPECT_EQ(OpenKey(L"Zones\\2\\ALSA")->GetInt(L"Time", 0, 0, 0), -5);
    Bytes bytes;
    EXPECT_TRUE(OpenKey(L"Zones\\2\\ALSA\\-Deep]")->GetBinary(L"Bytes", &bytes, 0, 0));
    EXPECT_EQ(bytes.m_aBytes, (std::vector<uint8_t>{0, 255}));
    // DSP was in zone 2 but not in the file, so the import has removed it.
    EXPECT_EQ(Take(OpenKey(L"Zones\\2")->GetSubKeyNames(L"|")), L"ALSA");
    EXPECT_EQ(GetString(L"Zones\\2\\ALSA", L"Stale"), L"(none)");

    const std::string parse = "python3 -c 'import configparser; configparser.ConfigParser().read_file(open(\"" +
                              (m_home.GetFolder() / "Zone.ini").string() + "\"))'";
    EXPECT_EQ(std::system(parse.c_str()), 0) << "other programs read it too";

    // Named parts leave the others alone.
    SetString(L"Zones\\3", L"Own", L"kept");
    SetString(L"Zones\\3\\DSP", L"Active", L"1");
    // Only this subkey is exported. Reading the file into zone 3 then replaces ALSA and leaves the
    // zone's own values and DSP as they are.
    const wchar_t* const names[] = {L"ALSA"};
    ASSERT_TRUE(m_pTools->ExchangeSettingsFile(true, file.c_str(), L"Zones\\1", names, 1, false));
    ASSERT_TRUE(m_pTools->ExchangeSettingsFile(false, file.c_str(), L"Zones\\3", nullptr, 0, false));
    EXPECT_EQ(GetString(L"Zones\\3\\ALSA", L"Device"), L"hw");
    EXPECT_EQ(GetString(L"Zones\\3", L"Own"), L"kept");
    EXPECT_EQ(GetString(L"Zones\\3\\DSP", L"Active"), L"1");

    // In this older form the value lies under an empty section name and ends up directly in the
    // key that is read into.
    std::ofstream(m_home.GetFolder() / "Zone.ini") << "[-]\n[]\nOwn=text:of an older file\n";
    EXPECT_TRUE(m_pTools->ExchangeSettingsFile(false, file.c_str(), L"Zones\\4", nullptr, 0, false));
    EXPECT_EQ(GetString(L"Zones\\4", L"Own"), L"of an older file");

    // The code DCE9 stands for the single byte E9, which is the name that the file must get on
    // disk.
    const std::wstring oldName = m_home.GetFolder().wstring() + L"/\xDCE9";
    EXPECT_TRUE(m_pTools->ExchangeSettingsFile(true, oldName.c_str(), L"Zones\\1", nullptr, 0, false));
    EXPECT_TRUE(std::filesystem::exists(m_home.GetFolder() / "\xE9")) << "a name from before UTF-8";

    const std::filesystem::path pipe = m_home.GetFolder() / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    // Nobody reads from the pipe, so simply opening it for writing would block for ever. The
    // export has to give up instead and leave the pipe in place.
    EXPECT_FALSE(m_pTools->ExchangeSettingsFile(true, pipe.wstring().c_str(), L"Zones\\1", nullptr, 0, false));
    EXPECT_TRUE(std::filesystem::is_fifo(pipe)) << "no file in place of a device";

    // A damaged file changes nothing.
    std::ofstream(m_home.GetFolder() / "Zone.ini") << "[-]\n[]\nName=text:new\nno value\n";
    // The last line has no equals sign. The good lines before it must not take effect either, so
    // the old value is still there.
    EXPECT_FALSE(m_pTools->ExchangeSettingsFile(false, file.c_str(), L"Zones\\3", nullptr, 0, false));
    EXPECT_EQ(GetString(L"Zones\\3", L"Own"), L"kept");
}

// Read back, the file would delete the settings that could not be read.
TEST_F(SettingsTest, ExportsNothingFromADamagedStore)
{
    std::ofstream(m_home.GetFolder() / "Settings.db") << std::string(5000, 'x');
    const std::filesystem::path file = m_home.GetFolder() / "zone.ini";
    // The store is no database at all, so the export fails and does not even leave an empty file.
    EXPECT_FALSE(m_pTools->ExchangeSettingsFile(true, file.wstring().c_str(), L"Zones", nullptr, 0, false));
    EXPECT_FALSE(std::filesystem::exists(file));
}

TEST_F(SettingsTest, WhatCannotBeReadIsNoEnd)
{
    // 100 values of 200 characters need about 20000 bytes, so they spread over several pages of
    // 4096 bytes.
    constexpr int VALUES = 100;
    constexpr size_t PAGE = 4096;
    for (int n = 0; n < VALUES; n++)
        SetString(L"Zones", std::to_wstring(n).c_str(), std::wstring(200, L'x').c_str());
    // The file is read and overwritten directly below, so the library must not have it open.
    Detach();
    const std::filesystem::path store = m_home.GetFolder() / "Settings.db";
    const std::filesystem::path file = m_home.GetFolder() / "zone.ini";
    const auto readFile = [](const std::filesystem::path& path)
    { return std::string(std::istreambuf_iterator<char>(std::ifstream(path).rdbuf()), {}); };
    const std::string whole = readFile(store);
    // Starts with the second page, as the first holds the header of the database. Each round
    // damages one page in a copy of the whole file, so the damage does not add up.
    for (size_t nPage = PAGE; nPage < whole.size(); nPage += PAGE)
    {
        std::ofstream(store) << std::string(whole).replace(nPage, PAGE, PAGE, 'x');
        // Marks the target, so that an export that failed can be told from one that wrote
        // something.
        std::ofstream(file) << "old";
        Attach();
        const bool bExported =
            m_pTools->ExchangeSettingsFile(true, file.wstring().c_str(), L"Zones", nullptr, 0, false);
        const std::string found = readFile(file);
        // An export that reports success must hold all 100 values, one equals sign each. After a
        // failure the number is compared with itself, and the next check counts instead.
        EXPECT_EQ(bExported ? std::count(found.begin(), found.end(), '=') : VALUES, VALUES);
        // The old file stays exactly when the export fails, so a shortened export can never pass
        // for a complete one.
        EXPECT_EQ(found == "old", !bExported);
        // Copying has to read all values too, so it must report the damage instead of stopping
        // early as if at the end.
        EXPECT_FALSE(OpenKey(L"Zones")->CopyValuesTo(OpenKey(L"New").get(), true, true));
        // Lets go of the damaged store before the next round writes another one over it.
        Detach();
    }
    Attach();
}

TEST_F(SettingsTest, AnExportShowsOneState)
{
    const auto exchange = [this](bool bExport, const char* pFile)
    {
        const std::wstring file = (m_home.GetFolder() / pFile).wstring();
        return m_pTools->ExchangeSettingsFile(bExport, file.c_str(), L"Zones", nullptr, 0, false);
    };
    for (const char* pState : {"A", "B"})
    {
        std::ofstream file(m_home.GetFolder() / pState);
        // With 100 sections in each file, an import takes many writes, which an export could catch
        // half done.
        for (int n = 0; n < 100; n++)
            file << "[" << n << "]\nName=text:State " << pState << "\n";
    }
    ASSERT_TRUE(exchange(false, "A"));
    const pid_t nOther = Start(
        [&]
        {
            // The child loops without end, so it asks to be killed when its parent dies, in case
            // the test never gets to the kill below.
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            // Switches the whole key between the two states for as long as both imports succeed.
            while (exchange(false, "B") && exchange(false, "A"))
                continue;
            return false;
        });
    bool bSeen[2] = {};
    // Goes on until exports of both states have been seen, with an upper limit of 1000 rounds of
    // 20.
    for (int n = 0; n < 1000 && !(bSeen[0] && bSeen[1]); n++)
        for (int nExport = 0; nExport < 20; nExport++)
        {
            ASSERT_TRUE(exchange(true, "export"));
            std::ifstream input(m_home.GetFolder() / "export");
            const std::string text(std::istreambuf_iterator<char>(input), {});
            const bool bA = text.find("State A") != std::string::npos;
            // Exactly one of the states may appear. A mixture makes both sides true and an empty
            // export makes both false, and either fails.
            ASSERT_NE(bA, text.find("State B") != std::string::npos);
            bSeen[bA] = true;
        }
    kill(nOther, SIGKILL);
    Wait(nOther);
}

TEST_F(SettingsTest, ExportsThroughALinkWhileOthersReplaceTheFile)
{
    const std::filesystem::path file = m_home.GetFolder() / "zones.ini";
    const std::filesystem::path link = m_home.GetFolder() / "link.ini";
    const std::filesystem::path other = m_home.GetFolder() / "other";
    // The target is relative and so is looked up from the folder of the link.
    std::filesystem::create_symlink("zones.ini", link);
    // The export has to write to the file behind the link and not put a file in place of the link.
    EXPECT_TRUE(m_pTools->ExchangeSettingsFile(true, link.wstring().c_str(), L"Zones", nullptr, 0, false));
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    EXPECT_GT(std::filesystem::file_size(file), 0u);
    const pid_t nOther = Start(
        [&]
        {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            // Each round puts a new empty file over the target, so the file that an export has
            // just opened may already be gone from the folder.
            while (std::ofstream(other) && rename(other.c_str(), file.c_str()) == 0)
                continue;
            return false;
        });
    for (int n = 0; n < 100; n++)
        EXPECT_TRUE(m_pTools->ExchangeSettingsFile(true, link.wstring().c_str(), L"Zones", nullptr, 0, false));
    kill(nOther, SIGKILL);
    Wait(nOther);
    EXPECT_TRUE(std::filesystem::is_symlink(link));
    // Linux adds this ending to the path of an open file that has been deleted. An export that
    // took that path as it stands would create a file of this name.
    EXPECT_FALSE(std::filesystem::exists(file.string() + " (deleted)"));
}

TEST_F(SettingsTest, KeepsTheOldExportOnAFullDisk)
{
    const std::filesystem::path folder = m_home.GetFolder() / "exports";
    std::filesystem::create_directory(folder);
    const std::wstring file = (folder / "zone.ini").wstring();
    SetString(L"Zones", L"Name", L"old");
    ASSERT_TRUE(m_pTools->ExchangeSettingsFile(true, file.c_str(), L"Zones", nullptr, 0, false));
    const auto readFile = [&]
    {
        std::ifstream input(folder / "zone.ini");
        return std::string(std::istreambuf_iterator<char>(input), {});
    };
    const std::string old = readFile();
    // Makes the next export larger than the limit of 100000 bytes that the child sets.
    SetString(L"Zones", L"Long", std::wstring(200000, L'x').c_str());
    EXPECT_EQ(Wait(Start(
                  [&]
                  {
                      const rlimit limit{100000, 100000};
                      // Without this the signal would end the child at the limit. When it is
                      // ignored, the write fails with an error that the export can report.
                      signal(SIGXFSZ, SIG_IGN);
                      // The hard limit is lowered as well and cannot be raised again without
                      // privileges, which is why this happens in a child.
                      setrlimit(RLIMIT_FSIZE, &limit);
                      return !m_pTools->ExchangeSettingsFile(true, file.c_str(), L"Zones", nullptr, 0, false);
                  })),
              0);
    // Only zone.ini may remain, so a partly written file beside it has to be cleared away after
    // the failure.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
    EXPECT_TRUE(readFile() == old);
}

TEST_F(SettingsTest, AreReadWhereNothingCanBeWritten)
{
    SetString(L"Zones", L"Device", L"hw");
    // Both halves matter: the value can be read, and the attempt to change it is refused rather
    // than reported as done.
    const auto isReadOnly = [this]
    { return GetString(L"Zones", L"Device") == L"hw" && !SetString(L"Zones", L"Device", L"other"); };
    Detach();   // takes the files beside the settings away, through which their owner could still write
    std::filesystem::permissions(m_home.GetFolder(), std::filesystem::perms(0555));
    Attach();
    // Permissions do not hold root back, so a child that runs as root first takes another user id.
    // The test process keeps its own.
    EXPECT_EQ(Wait(Start([&] { return (geteuid() != 0 || seteuid(65534) == 0) && isReadOnly(); })), 0);
    // The folder must be writable again for the steps that follow.
    std::filesystem::permissions(m_home.GetFolder(), std::filesystem::perms(0755));

    // A full disk, with the settings in the only room that there was; not every system lets a test make one.
    const auto moveToFullDisk = [folder = m_home.GetFolder()]
    {
        const std::filesystem::path disk = folder / "disk";
        std::error_code error;
        // The child gets mounts of its own, and making them private keeps the new disk from
        // showing up in the rest of the system.
        if (unshare(CLONE_NEWNS) != 0 || mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
            !std::filesystem::create_directory(disk, error) ||
            mount("none", disk.c_str(), "tmpfs", 0, "size=256k") != 0 ||
            !std::filesystem::copy_file(folder / "Settings.db", disk / "Settings.db", error))
            return false;
        // 300000 bytes are more than the 256 KiB of the disk, so this takes all the room that the
        // settings have left.
        std::ofstream(disk / "rest") << std::string(300000, 'x');
        return setenv("VELMORA_HOME", disk.c_str(), 1) == 0;
    };
    // Where the disk cannot be set up, the step counts as passed, so the check is left out on such
    // systems.
    EXPECT_EQ(Wait(Start([&] { return !moveToFullDisk() || isReadOnly(); })), 0);
    // The child alone had the full disk, and the permissions are back, so writing works here
    // again.
    EXPECT_TRUE(SetString(L"Zones", L"Device", L"other"));
}

TEST_F(SettingsTest, AreReadWhileAWriterWaits)
{
    SetString(L"Zones", L"Device", L"hw");
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const std::string file = (m_home.GetFolder() / "Settings.db").string();
    const pid_t other = Start(
        [&]
        {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            // The library never holds its lock for long, so this goes past it.
            void* library = dlopen("libsqlite3.so.0", RTLD_NOW);
            void* database = nullptr;
            const auto open = reinterpret_cast<int (*)(const char*, void**)>(dlsym(library, "sqlite3_open"));
            const auto execute =
                reinterpret_cast<int (*)(void*, const char*, void*, void*, void*)>(dlsym(library, "sqlite3_exec"));
            // BEGIN IMMEDIATE takes the write lock of SQLite at once, without changing anything.
            const bool isLocked = open(file.c_str(), &database) == 0 &&
                                  execute(database, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr) == 0;
            // Reports the lock through the pipe and then sleeps with it still held. Only the kill
            // ends that.
            return write(ends[1], &isLocked, 1) == 1 && pause() == 0;
        });
    bool isLocked = false;
    // Waits until the other process has the lock, as otherwise the writer below might get in
    // first.
    ASSERT_EQ(read(ends[0], &isLocked, 1), 1);
    ASSERT_TRUE(isLocked);
    std::atomic<bool> isWritten = false;
    std::jthread writer([&] { isWritten = SetString(L"Zones", L"Device", L"other"); });
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300);
    // For 300 ms each read must give the old value, without an error, while the writer thread is
    // waiting.
    while (std::chrono::steady_clock::now() < end)
        EXPECT_EQ(GetString(L"Zones", L"Device"), L"hw");
    // The write must still be waiting and must not have given up or gone through.
    EXPECT_FALSE(isWritten);
    // The system drops the locks of a process that ends, so the waiting writer can go on. Joining
    // it before this would leave the test waiting for a lock that nobody gives up.
    kill(other, SIGKILL);
    Wait(other);
    writer.join();
    // The wait must end in success, not in a refusal because the store was busy.
    EXPECT_TRUE(isWritten);
    EXPECT_EQ(GetString(L"Zones", L"Device"), L"other");
}

TEST_F(SettingsTest, TravelToAnotherHome)
{
    const std::wstring folder = m_home.GetFolder().wstring();
    SetString(L"Properties", L"Language", L"English");
    // The export goes into the first home folder, which is read from again after the move.
    ASSERT_TRUE(m_pTools->ExchangeSettingsFolder(true, folder.c_str()));

    // A library that is attached again finds its settings where the environment says by then.
    Detach();
    setenv("VELMORA_HOME", (m_home.GetFolder() / "other").c_str(), 1);
    Attach();
    // The new home begins empty, so the value found after the import can only have come from the
    // exported folder.
    EXPECT_EQ(GetString(L"Properties", L"Language"), L"(none)");
    EXPECT_TRUE(m_pTools->ExchangeSettingsFolder(false, folder.c_str()));
    EXPECT_EQ(GetString(L"Properties", L"Language"), L"English");
}
