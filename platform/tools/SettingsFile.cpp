#include "platform/tools/SettingsFile.h"

#include "platform/tools/SettingsStore.h"

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <fcntl.h>
#include <fstream>
#include <random>
#include <sstream>
#include <string_view>
#include <sys/stat.h>
#include <unistd.h>

namespace
{

constexpr std::string_view HEX_DIGITS = "0123456789ABCDEF";
constexpr std::string_view KEY_ITSELF = "\\";   // as a section, which other programs do not read without a name

std::string ToHex(std::string_view bytes)
{
    std::string text;
    for (const char ch : bytes)
        (text += HEX_DIGITS[uint8_t(ch) >> 4]) += HEX_DIGITS[ch & 15];
    return text;
}

std::optional<std::string> FromHex(std::string_view text)
{
    std::string bytes;
    for (size_t n = 0; n + 1 < text.size(); n += 2)
    {
        const size_t nHigh = HEX_DIGITS.find(text[n]);
        const size_t nLow = HEX_DIGITS.find(text[n + 1]);
        if (nHigh == std::string_view::npos || nLow == std::string_view::npos)
            return {};
        bytes += static_cast<char>(nHigh << 4 | nLow);
    }
    return text.size() % 2 == 0 ? std::optional(bytes) : std::nullopt;
}

// Names and texts keep to their line and their side of "=": what would leave it is written as %XX.
std::string Escape(std::string_view text, std::string_view special)
{
    std::string result;
    for (const char ch : text)
    {
        if (static_cast<unsigned char>(ch) >= 32 && ch != '%' && special.find(ch) == std::string_view::npos)
            result += ch;
        else
            (result += '%') += ToHex({&ch, 1});
    }
    return result;
}

std::string Unescape(std::string_view text)
{
    std::string result;
    for (size_t n = 0; n < text.size(); n++)
    {
        const std::optional<std::string> byte = text[n] == '%' ? FromHex(text.substr(n + 1, 2)) : std::nullopt;
        if (!byte || byte->empty())
        {
            result += text[n];
            continue;
        }
        result += *byte;
        n += 2;
    }
    return result;
}

std::string FormatValue(const SettingsValue& value)
{
    if (const int* pNumber = std::get_if<int>(&value))
        return "int:" + std::to_string(*pNumber);
    if (const std::string* pText = std::get_if<std::string>(&value))
        return "text:" + Escape(*pText, "");
    const auto& bytes = std::get<std::vector<uint8_t>>(value);
    return "hex:" + ToHex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

std::optional<SettingsValue> ParseValue(std::string_view text)
{
    const size_t nColon = text.find(':');
    const std::string_view kind = text.substr(0, nColon);
    const std::string_view content = nColon == std::string_view::npos ? "" : text.substr(nColon + 1);
    if (kind == "text")
        return Unescape(content);
    int nNumber = 0;
    if (kind == "int" && std::from_chars(content.data(), content.data() + content.size(), nNumber).ec == std::errc())
        return nNumber;
    const std::optional<std::string> bytes = kind == "hex" ? FromHex(content) : std::nullopt;
    if (!bytes)
        return {};
    return std::vector<uint8_t>(bytes->begin(), bytes->end());
}

void WriteValues(std::ostream& file, const std::string& key, const std::string& section)
{
    SettingsStore& store = GetSettingsStore();
    file << '[' << (section.empty() ? KEY_ITSELF : Escape(section, "-]")) << "]\n";
    for (const std::string& name : store.GetValueNames(key))
        if (const std::optional<SettingsValue> value = store.Get(key, name))
            file << Escape(name, "=:[;#") << '=' << FormatValue(*value) << '\n';
}

void WriteTree(std::ostream& file, const std::string& key, const std::string& section)
{
    WriteValues(file, key, section);
    for (const std::string& name : GetSettingsStore().GetSubKeys(key))
        WriteTree(file, JoinKeyPath(key, name), JoinKeyPath(section, name));
}

// Writes what one line says. key is the key of the section that the line stands in.
bool ImportLine(std::string_view line, const std::string& path, std::string& key)
{
    SettingsStore& store = GetSettingsStore();
    if (line.empty() || line[0] == ';')
        return true;
    if (line.starts_with("[-") && line.ends_with(']'))
    {
        key = JoinKeyPath(path, Unescape(line.substr(2, line.size() - 3)));
        return !store.KeyExists(key) || store.DeleteKey(key);
    }
    if (line.starts_with('[') && line.ends_with(']'))
    {
        const std::string_view section = line.substr(1, line.size() - 2);
        key = section == KEY_ITSELF ? path : JoinKeyPath(path, Unescape(section));
        return store.CreateKey(key) && store.DeleteValues(key);
    }
    const size_t nEquals = line.find('=');
    if (nEquals == std::string_view::npos)
        return false;
    const std::optional<SettingsValue> value = ParseValue(line.substr(nEquals + 1));
    return value && store.Set(key, Unescape(line.substr(0, nEquals)), *value);
}

bool WriteAll(int nFile, std::string_view content)
{
    while (!content.empty())
    {
        const ssize_t nWritten = write(nFile, content.data(), content.size());
        if (nWritten < 0 && errno == EINTR)
            continue;
        if (nWritten <= 0)
            return false;
        content.remove_prefix(size_t(nWritten));
    }
    return true;
}

// Turns the name into that of the file it leads to: a link stays. The system follows it, as far as it may be followed
// in folders such as /tmp. The mode is 0 for a file that is not there; false when the system does not tell.
bool FollowLink(std::filesystem::path& file, struct stat& status)
{
    // Another program that exports at the same time may replace what was opened, whose name is the new file's then.
    constexpr int TRIES = 100;
    for (int nTry = 0; nTry < TRIES; nTry++)
    {
        std::error_code error;
        const int nTarget = open(file.c_str(), O_PATH | O_CLOEXEC);
        if (nTarget == -1)
        {
            const bool bMissing = errno == ENOENT;
            // Where a link shows nothing yet, only a file that is made there tells the place.
            if (bMissing && std::filesystem::is_symlink(file, error) && std::ofstream(file, std::ios::app))
                continue;
            status = {};
            return bMissing;
        }
        const auto path = std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(nTarget), error);
        struct stat named = {};
        const bool bFound = fstat(nTarget, &status) == 0 && lstat(path.c_str(), &named) == 0 &&
                            named.st_dev == status.st_dev && named.st_ino == status.st_ino;
        close(nTarget);
        if (bFound)
        {
            file = path;
            return true;
        }
    }
    return false;
}

// Half an export would delete settings when it is read back, so the old file keeps its name until the new one is on the
// disk. Nobody can guess the new one's name, and everything goes through its descriptor.
bool ReplaceFile(std::filesystem::path file, const std::string& content)
{
    struct stat old = {};
    if (!FollowLink(file, old))
        return false;
    const bool bExists = old.st_mode != 0;
    if (bExists && !S_ISREG(old.st_mode))   // a device would be gone
        return false;
    std::random_device random;
    const std::string name = ".velmora-" + std::to_string(random()) + std::to_string(random());
    const std::filesystem::path staged = file.parent_path() / name;
    const int nOutput = open(staged.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, bExists ? 0600 : 0666);
    if (nOutput == -1)
        return false;
    bool bWhole =
        WriteAll(nOutput, content) && (!bExists || fchmod(nOutput, old.st_mode & 0777) == 0) && fsync(nOutput) == 0;
    bWhole = close(nOutput) == 0 && bWhole;
    if (bWhole && rename(staged.c_str(), file.c_str()) == 0)
        return true;
    unlink(staged.c_str());
    return false;
}

}   // namespace

bool ExportSettings(const std::filesystem::path& file, const std::string& path,
                    const std::vector<std::string>* pSubKeys)
{
    std::ostringstream output;
    const auto write = [&]
    {
        if (!pSubKeys)
        {
            output << "[-]\n";
            WriteTree(output, path, {});
        }
        for (const std::string& name : pSubKeys ? *pSubKeys : std::vector<std::string>())
        {
            if (name.empty())
            {
                WriteValues(output, path, {});
                continue;
            }
            output << "[-" << Escape(name, "-]") << "]\n";
            WriteTree(output, JoinKeyPath(path, name), name);
        }
    };
    // Reading a part of the settings back would delete the others.
    return GetSettingsStore().ReadAtOnce(write) && ReplaceFile(file, output.str());
}

bool ImportSettings(const std::filesystem::path& file, const std::string& path)
{
    std::ifstream input(file, std::ios::binary);
    SettingsStore::CTransaction transaction(GetSettingsStore());
    if (!input || !transaction)
        return false;
    std::string key = path;
    for (std::string line; std::getline(input, line);)
    {
        if (line.ends_with('\r'))
            line.pop_back();
        if (!ImportLine(line, path, key))
            return false;
    }
    return !input.bad() && transaction.Commit();
}
