/*
 * Plays one file, or a melody without one, and shows the position meanwhile. Run loads the
 * plug-in, opens the track, opens an output for the track's format and gives both to Play, which
 * loops until the track ends, a signal comes or the device stalls. Settings from the command line
 * are stored on trial and stay only if the ALSA output opens with them. The first signal merely
 * sets g_nSignal, which the waiting loops look at. Errors reach main as exceptions and become exit
 * code 2 for a wrong command line and 1 for the rest.
 */
#include "host/DeviceReport.h"
#include "host/DllText.h"
#include "host/DsdTrack.h"
#include "host/Installation.h"
#include "host/Melody.h"
#include "host/TrialSettings.h"
#include "host/WavFile.h"
#include "interfaces/IKxRegistryKey.h"

#include <algorithm>
#include <alsa/asoundlib.h>
#include <chrono>
#include <climits>
#include <csignal>
#include <filesystem>
#include <future>
#include <getopt.h>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <strings.h>
#include <sys/ioctl.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace
{

constexpr const char* USAGE = R"(kxplay [options] [FILE]

Plays a wave file, a DSD file (dsf, dff) or a track of a disc image
('disc.iso;2'), or a short melody without one.

  --settings        open the dialog with the output's settings; with a FILE,
                    while it plays
  --devices         list the devices of the ALSA output; a star marks the
                    chosen one
  --device NAME     choose one of them, or any other ALSA name such as
                    plughw:1,0
  --format FORMAT   what the device gets: auto, S32_LE, S24_3LE, S24_LE, S16_LE,
                    FLOAT_LE or FLOAT64_LE
  --dsd MODE        how the device gets DSD: pcm, dop (for a converter that
                    knows it) or native (pcm, unless the settings say native)
  --zone N          use the settings of this zone (0)
  --output null     play without a device, in real time

Device, format and native DSD are kept in the zone's settings once they have
opened. With VELMORA_LOG=64 in the environment the output tells what it does.
)";

struct Options
{
    std::string file;
    std::string device;
    // An index into KX_ALSA_FORMATS; negative leaves the stored format as it is.
    int nFormat = -1;
    // Without a value the settings decide. That differs from pcm, which is the value 0.
    std::optional<unsigned> dsdMode;
    int nZone = 0;
    int nOutput = KX_ALSA_OUTPUT;
    bool bListDevices = false;
    bool bSettings = false;
};

constexpr int ENDING_SIGNALS[] = {SIGINT, SIGTERM, SIGHUP};
// Of a type that a signal handler may write; 0 while none has come.
volatile sig_atomic_t g_nSignal = 0;   // the one that came

// A type of its own, so that main can answer with the hint at --help and exit code 2.
struct UsageError : std::runtime_error
{
    using runtime_error::runtime_error;
};

// The place in the table is also the number that goes into the settings, so the order of the table
// decides what stored numbers mean.
int ParseFormat(const char* pName)
{
    for (size_t i = 0; i < std::size(KX_ALSA_FORMATS); i++)
        if (strcasecmp(pName, KX_ALSA_FORMATS[i].m_pName) == 0)
            return int(i);
    throw UsageError(std::string("Unknown format: ") + pName);
}

int ParseOutput(const std::string& name)
{
    if (name == "alsa")
        return KX_ALSA_OUTPUT;
    if (name == "null")
        return KX_NULL_OUTPUT;
    throw UsageError("Unknown output: " + name);
}

unsigned ParseDsdMode(const std::string& name)
{
    if (name == "pcm")
        return 0;
    if (name == "dop")
        return CDSDFile::DOP;
    if (name == "native")
        return CDSDFile::NATIVE_DSD;
    throw UsageError("Unknown way to play DSD: " + name);
}

int ParseZone(const char* pText)
{
    char* pEnd;
    const long nZone = strtol(pText, &pEnd, 10);
    // Text without digits leaves pEnd at the start, and "3x" leaves it at the x. The limits matter
    // because a long can hold more than the int that is returned.
    if (pEnd == pText || *pEnd || nZone < INT_MIN || nZone > INT_MAX)
        throw UsageError(std::string("A zone is a number, not ") + pText);
    return int(nZone);
}

Options ParseOptions(int argc, char** argv)
{
    // The letters are just labels for the switch below. As a short option h alone is accepted.
    const option OPTIONS[] = {
        {"device", required_argument, nullptr, 'd'},
        {"devices", no_argument, nullptr, 'l'},
        {"format", required_argument, nullptr, 'f'},
        {"output", required_argument, nullptr, 'o'},
        {"zone", required_argument, nullptr, 'z'},
        {"dsd", required_argument, nullptr, 's'},
        {"help", no_argument, nullptr, 'h'},
        {"settings", no_argument, nullptr, 'c'},
        {},
    };
    Options options;
    for (int nOption; (nOption = getopt_long(argc, argv, "h", OPTIONS, nullptr)) != -1;)
        switch (nOption)
        {
        case 'd':
            options.device = optarg;
            break;
        case 'l':
            options.bListDevices = true;
            break;
        case 'f':
            options.nFormat = ParseFormat(optarg);
            break;
        case 'o':
            options.nOutput = ParseOutput(optarg);
            break;
        case 's':
            options.dsdMode = ParseDsdMode(optarg);
            break;
        case 'c':
            options.bSettings = true;
            break;
        case 'z':
            options.nZone = ParseZone(optarg);
            break;
        case 'h':
            std::cout << USAGE;
            exit(0);
        default:
            throw UsageError("");   // getopt_long has told it
        }
    // getopt_long has moved the words that are no options to the end, so optind stands at the
    // file.
    if (optind < argc)
        options.file = argv[optind++];
    if (optind < argc)
        throw UsageError("One file at a time.");
    return options;
}

// Takes the next "(length:text)" and splits the text at the separator character 1.
std::vector<std::string> TakeList(const std::wstring& text, size_t& nPosition)
{
    // A list of a, the separator and b is "(3:", these three characters and ")". From position 0,
    // one digit is read, the text starts at 3, and nPosition becomes 7, just behind the bracket,
    // where the next call goes on.
    size_t nDigits = 0;
    const size_t nLength = std::stoul(text.substr(nPosition + 1), &nDigits);
    const size_t nStart = nPosition + 1 + nDigits + 1;
    nPosition = nStart + nLength + 1;

    // Starts with one item, so an empty text gives one empty string and the result has a first
    // element in every case.
    std::vector<std::string> items(1);
    for (wchar_t ch : text.substr(nStart, nLength))
        if (ch == 1)
            items.emplace_back();
        else
            items.back() += char(ch);
    return items;
}

void ListDevices(IKxAudioOutput& output, const std::string& chosen)
{
    DllText text;
    if (output.GetInformation(KX_AUDIO_OUTPUT_INFO_OUTPUT_DEVICE_LIST, &text) != 0)
        throw std::runtime_error("This output has no devices to choose from.");
    size_t nPosition = 0;
    const std::vector<std::string> names = TakeList(text.GetText(), nPosition);   // after an index
    // A single item is the index alone, so no device was listed. If there should be sound, the
    // reason is looked for by way of the chosen device; if that one opens, the listing goes on.
    const std::string failure = names.size() == 1 && HasSound() ? ExplainFailure(chosen) : "";
    if (!failure.empty())
        throw std::runtime_error(failure);
    const std::vector<std::string> descriptions = TakeList(text.GetText(), nPosition);
    // The index at the front has no description, so the descriptions lie one place before their
    // names.
    for (size_t i = 1; i < names.size(); i++)
    {
        std::cout << (names[i] == chosen ? "* " : "  ") << names[i] << "\n";
        if (!descriptions.at(i - 1).empty())
            std::cout << "      " << descriptions[i - 1] << "\n";
    }
    // A name that was typed by hand can work without being listed. It is added here, so that the
    // star does not go missing.
    if (std::find(names.begin() + 1, names.end(), chosen) == names.end())
        std::cout << "* " << chosen << "\n      (not in ALSA's list)\n";
}

// Changes just what was given on the command line. If a later setting is refused, the earlier ones
// are taken back when the caller's TrialSettings is destroyed.
void Try(TrialSettings& settings, const Options& options)
{
    if (!options.device.empty())
        settings.SetDevice(options.device);
    if (options.nFormat >= 0)
        settings.SetInt(L"ALSA Output Format", options.nFormat);
    // The setting knows native or not; pcm and dop both store 0.
    if (options.dsdMode)
        settings.SetInt(L"Output DSD", options.dsdMode == CDSDFile::NATIVE_DSD);
}

// The one that the settings ask for; empty when the output chooses.
std::string GetSampleFormat(const Installation& installation, int nZone)
{
    const int nFormat = installation.OpenSettings(nZone)->GetInt(L"ALSA Output Format", 0, 0, 0);
    // Zero and numbers outside the table give an empty name.
    return nFormat > 0 && nFormat < int(std::size(KX_ALSA_FORMATS)) ? KX_ALSA_FORMATS[nFormat].m_pName : "";
}

// What the person typed, without the choice of a device.
std::string GetCommand(const Options& options)
{
    std::string command = program_invocation_name;
    if (options.nZone != 0)
        command += " --zone " + std::to_string(options.nZone);
    if (options.file.empty())
        return command;
    command += " '";
    // Quoted for the shell, so that the command can be pasted. A quote closes the text, follows
    // escaped and opens it again: it's becomes 'it'\''s'.
    for (const char ch : options.file)
        command += ch == '\'' ? "'\\''" : std::string(1, ch);
    return command + "'";
}

std::unique_ptr<IKxAudioOutput> CreateOutput(const Installation& installation, int nOutput, int nZone)
{
    std::unique_ptr<IKxAudioOutput> pOutput = installation.CreateOutput(nOutput);
    // Set before anybody gets the output, so that it is not opened with the settings of a
    // different zone.
    pOutput->SetInformation(KX_AUDIO_OUTPUT_INFO_ZONE, std::to_wstring(nZone).c_str());
    return pOutput;
}

struct OpenedOutput
{
    std::unique_ptr<IKxAudioOutput> pOutput;
    std::string device;
    KxAudioFormat format;   // what the device gets
};

// A device that hangs while it is asked must not stay chosen when Ctrl+C ends the player.
template <class Function>
auto AskDevice(TrialSettings& settings, Function ask)
{
    // The question runs on a thread of its own, which leaves this one free to look for a signal
    // every 50 ms.
    auto answer = std::async(std::launch::async, ask);
    while (answer.wait_for(std::chrono::milliseconds(50)) != std::future_status::ready)
        if (g_nSignal != 0)
        {
            settings.Undo();
            // An ordinary return would wait for the hanging thread in the destructor of the
            // future. 128 plus the signal is what shells report for a process that a signal ended.
            _exit(128 + g_nSignal);
        }
    // Also throws again what the question threw.
    return answer.get();
}

// Opens the ALSA output, or the null output on a machine that has nothing to play on.
OpenedOutput OpenOutput(const Installation& installation, const Options& options, const KxAudioFormat& format)
{
    // Lives until the function is left, so settings that were not kept come back on each way out,
    // exceptions included.
    TrialSettings settings(installation, options.nZone);
    Try(settings, options);
    // Read after the trial settings are stored, so a device from the command line is already the
    // one found here.
    const std::string device = GetOpenedDevice(installation.GetDevice(options.nZone));
    if (options.nOutput == KX_ALSA_OUTPUT && LeavesOutChannels(device, format))
        std::cerr << "The device " << device << " does not have " << format.m_nChannels
                  << " channels: some are heard from the wrong speaker or not at all.\n";
    // The format starts as that of the track; Open gets it to fill in what the device receives.
    OpenedOutput opened{CreateOutput(installation, options.nOutput, options.nZone), device, format};
    const bool bOpened = AskDevice(settings, [&] { return opened.pOutput->Open(&opened.format, &format) == 0; });
    // Opening the null output proves nothing about the device or its format, so nothing is kept
    // then.
    if (options.nOutput == KX_NULL_OUTPUT)
        opened.device = "null output";
    else if (bOpened)
        settings.Keep();
    if (bOpened)
        return opened;
    const auto explain = [&]
    { return ExplainRefusal(device, format, GetSampleFormat(installation, options.nZone), GetCommand(options)); };
    // The null output steps in only if nobody chose a device and the machine has no sound.
    // Otherwise the person gets the reason, which is looked for under the same watch for signals,
    // as that can mean asking the device again.
    if (device != "default" || !options.device.empty() || HasSound())
        throw std::runtime_error(AskDevice(settings, explain));

    std::cerr << "There is no sound device to play on. Choose one with --device NAME; --devices lists them.\n"
                 "Playing through the null output.\n";
    opened = {installation.CreateOutput(KX_NULL_OUTPUT), "null output", format};
    opened.pOutput->Open(&opened.format, &format);
    return opened;
}

std::string FormatTime(double fSeconds)
{
    char szTime[32];
    // Cut, not rounded: 75.38 seconds are 753 tenths, which make 1 minute, 15 seconds and 3
    // tenths, or 1:15.3.
    const int nTenths = int(fSeconds * 10);
    snprintf(szTime, sizeof szTime, "%d:%02d.%d", nTenths / 600, nTenths / 10 % 60, nTenths % 10);
    return szTime;
}

// One line, which each call writes anew on a terminal.
class PositionLine
{
public:
    PositionLine(const Track& track, const OpenedOutput& opened)
        : m_track(track), m_format("   " + opened.device + ": " + DescribeFormat(opened.format))
    {
    }
    void Show(double fSeconds)
    {
        std::string line = FormatTime(fSeconds) + " of " + FormatTime(m_track.GetSeconds()) + m_format;
        winsize size{};
        // Fails for a file or a pipe, which then gets neither control characters nor a limit on
        // the length.
        const bool bTerminal = ioctl(STDOUT_FILENO, TIOCGWINSZ, &size) == 0;
        if (bTerminal && size.ws_col > 0)   // a longer one would scroll
            line.resize(std::min(line.size(), size_t(size.ws_col - 1)));
        // The time changes ten times a second at most, while the loop may come by more often.
        if (line == m_shown)
            return;
        // The return goes back to the start of the line, and the sequence at the end erases what a
        // longer line left there.
        std::cout << (bTerminal ? "\r" : "") << line << (bTerminal ? "\33[K" : "") << std::flush;
        m_shown = line;
    }

private:
    const Track& m_track;
    const std::string m_format;
    std::string m_shown;
};

// False: the device has failed.
bool Play(const OpenedOutput& opened, Track& track)
{
    using namespace std::chrono;
    constexpr seconds PATIENCE(5);
    const bool bTerminal = isatty(STDOUT_FILENO);
    IKxAudioOutput& output = *opened.pOutput;
    PositionLine position(track, opened);
    double fPlayed = 0;
    steady_clock::time_point tProgress = steady_clock::now();
    while (g_nSignal == 0 && !track.IsAtEnd())
    {
        const int nWritten = output.Write(&track);
        const int nPlayed = output.GetPlayed();
        // Adds what was played since the last call, in bytes of the device's format: 17640 bytes
        // at 176400 a second are 0.1 seconds.
        fPlayed += double(nPlayed) / opened.format.m_nAverageBytesPerSecond;
        // Either one counts as progress. With a full buffer nothing can be written although sound
        // is still being played.
        if (nWritten > 0 || nPlayed > 0)
            tProgress = steady_clock::now();
        else if (steady_clock::now() - tProgress > PATIENCE)
        {
            // Told at once, as such a device may also hang while it is closed.
            std::cerr << "\nThe device has stopped taking sound.\n";
            return false;
        }
        if (bTerminal)
            position.Show(fPlayed);
        std::this_thread::sleep_for(milliseconds(output.GetSleepTiming()));
    }
    // The track is at its end once it has been read, while its last part still waits in the
    // output. So a finished track shows its full length, and an interrupted one the point it
    // reached. Without a terminal this is the one line that is written.
    position.Show(g_nSignal != 0 ? fPlayed : track.GetSeconds());
    std::cout << std::endl;
    return true;
}

unsigned GetDsdMode(const Installation& installation, const Options& options)
{
    if (options.dsdMode)
        return *options.dsdMode;
    // An output made just for this question, as the real one opens later with the format that
    // follows from the answer. Dop does not come from the settings, only from the command line.
    const std::unique_ptr<IKxAudioOutput> pOutput = CreateOutput(installation, options.nOutput, options.nZone);
    const bool bNative = pOutput->GetInformation(KX_AUDIO_OUTPUT_INFO_DSD_FORM, nullptr) == 1;
    return bNative ? unsigned(CDSDFile::NATIVE_DSD) : 0;
}

std::unique_ptr<Track> OpenTrack(const Installation& installation, const Options& options)
{
    if (options.file.empty())
        return std::make_unique<Melody>();
    std::error_code error;
    // A folder can be opened for reading on Linux and would fail later with a misleading text.
    // With the error code the test does not throw, so a missing file is left to the reader, which
    // reports it.
    if (std::filesystem::is_directory(options.file, error))
        throw std::runtime_error(options.file + " is a folder. kxplay plays one file.");
    if (DsdTrack::IsDsdFile(options.file))
        return std::make_unique<DsdTrack>(options.file, GetDsdMode(installation, options));
    return std::make_unique<WavFile>(options.file);
}

// Runs until the dialog is closed. What it stores holds from the next playback on. The output is one of its own: the
// one that plays can end meanwhile.
void ShowSettings(const Installation& installation, int nZone)
{
    CreateOutput(installation, KX_ALSA_OUTPUT, nZone)->DoCommand(KX_AUDIO_OUTPUT_COMMAND_CONFIGURE, 0);
}

// A device that has failed may wait for ever when it is closed.
void EndSoon()
{
    constexpr unsigned PATIENCE = 5;   // seconds
    // A handler may call _exit but not exit, which would run destructors and could hang as well.
    signal(SIGALRM, [](int) { _exit(1); });
    alarm(PATIENCE);
}

// Nothing but its own buttons closes the dialog, so a signal ends the process as it stands.
void WaitForSettings(std::thread& settings)
{
    // The handler would just set g_nSignal, which nobody looks at during the join.
    for (const int nSignal : ENDING_SIGNALS)
        signal(nSignal, SIG_DFL);
    // A signal that came earlier was used up by the handler, so it is sent again and now ends the
    // process.
    if (g_nSignal != 0)
        raise(g_nSignal);
    settings.join();
}

int Run(const Options& options)
{
    // The log and ALSA would write into the line that shows the position.
    setenv("VELMORA_LOG", "0", 0);
    snd_lib_error_set_handler(NoteAlsaMessage);
    // Comes before the track and the output and is therefore destroyed after them, as Detach needs
    // the outputs gone.
    const Installation installation;
    if (options.bListDevices)
    {
        ListDevices(*CreateOutput(installation, options.nOutput, options.nZone), installation.GetDevice(options.nZone));
        return 0;
    }
    if (options.bSettings && !installation.HasDisplay())
        throw std::runtime_error("There is no display on which the settings could be shown.");
    if (options.bSettings && options.file.empty())
    {
        ShowSettings(installation, options.nZone);
        return 0;
    }

    // Opened before the settings are touched, so a bad file changes nothing, and its format is
    // what the output is asked for.
    const std::unique_ptr<Track> pTrack = OpenTrack(installation, options);
    // From here on a signal must not simply end the process, as OpenOutput may have to take
    // settings back.
    struct sigaction action = {};
    action.sa_handler = [](int nSignal) { g_nSignal = nSignal; };
    action.sa_flags = int(SA_RESETHAND);   // a second Ctrl+C ends a device that hangs
    for (const int nSignal : ENDING_SIGNALS)
        sigaction(nSignal, &action, nullptr);

    OpenedOutput opened = OpenOutput(installation, options, pTrack->GetFormat());
    std::thread settings;
    if (options.bSettings)
        settings = std::thread(ShowSettings, std::cref(installation), options.nZone);
    const bool bPlayed = Play(opened, *pTrack);
    // The timer has to run before the output is closed below, since closing waits for the device.
    if (g_nSignal != 0)
        EndSoon();
    if (bPlayed)
        opened.pOutput.reset();   // plays to the end
    // The dialog may still be open after the music. A thread that is destroyed without a join
    // would terminate the program.
    if (settings.joinable())
        WaitForSettings(settings);
    if (!bPlayed)
    {
        // A failed output is closed when this function returns. The timer starts only now, because
        // the dialog before may have stayed open for long.
        EndSoon();
        return 1;
    }
    // SIGINT, number 2, gives 130.
    return g_nSignal != 0 ? 128 + g_nSignal : 0;
}

}   // namespace

int main(int argc, char** argv)
{
    try
    {
        return Run(ParseOptions(argc, argv));
    }
    catch (const UsageError& error)
    {
        // An error without a text adds nothing but the hint.
        if (*error.what() != '\0')
            std::cerr << error.what() << "\n";
        std::cerr << program_invocation_name << " --help tells the options.\n";
        return 2;
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
