#include "platform/tools/SettingsFile.h"

#include "platform/tools/SettingsStore.h"

#include <algorithm>
#include <charconv>
#include <fcntl.h>
#include <fstream>
#include <sstream>
#include <string_view>
#include <unistd.h>

namespace
{

constexpr std::string_view HEX_DIGITS = "0123456789ABCDEF";

std::string ToHex(std::string_view bytes)
{
    std::string text;
    for (const char c : bytes)
        (text += HEX_DIGITS[uint8_t(c) >> 4]) += HEX_DIGITS[c & 15];
    return text;
}

std::optional<std::string> FromHex(std::string_view text)
{
    std::string bytes;
    for (size_t i = 0; i + 1 < text.size(); i += 2)
    {
        const size_t high = HEX_DIGITS.find(text[i]);
        const size_t low = HEX_DIGITS.find(text[i + 1]);
        if (high == std::string_view::npos || low == std::string_view::npos)
            return {};
        bytes += static_cast<char>(high << 4 | low);
    }
    return text.size() % 2 == 0 ? std::optional(bytes) : std::nullopt;
}

// Names and texts keep to their line and their side of "=": what would leave it is written as %XX.
std::string Escape(std::string_view text, std::string_view special)
{
    std::string result;
    for (const char c : text)
    {
        if (static_cast<unsigned char>(c) >= 32 && c != '%' && special.find(c) == std::string_view::npos)
            result += c;
        else
            (result += '%') += ToHex({&c, 1});
    }
    return result;
}

std::string Unescape(std::string_view text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); i++)
    {
        const std::optional<std::string> byte = text[i] == '%' ? FromHex(text.substr(i + 1, 2)) : std::nullopt;
        if (!byte || byte->empty())
        {
            result += text[i];
            continue;
        }
        result += *byte;
        i += 2;
    }
    return result;
}

std::string FormatValue(const SettingsValue& value)
{
    if (const int* number = std::get_if<int>(&value))
        return "int:" + std::to_string(*number);
    if (const std::string* text = std::get_if<std::string>(&value))
        return "text:" + Escape(*text, "");
    const auto& bytes = std::get<std::vector<uint8_t>>(value);
    return "hex:" + ToHex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

std::optional<SettingsValue> ParseValue(std::string_view text)
{
    const size_t colon = text.find(':');
    const std::string_view kind = text.substr(0, colon);
    const std::string_view content = colon == std::string_view::npos ? "" : text.substr(colon + 1);
    if (kind == "text")
        return Unescape(content);
    int number = 0;
    if (kind == "int" && std::from_chars(content.data(), content.data() + content.size(), number).ec == std::errc())
        return number;
    const std::optional<std::string> bytes = kind == "hex" ? FromHex(content) : std::nullopt;
    if (!bytes)
        return {};
    return std::vector<uint8_t>(bytes->begin(), bytes->end());
}

void WriteValues(std::ostream& file, const std::string& key, const std::string& section)
{
    SettingsStore& store = GetSettingsStore();
    file << '[' << Escape(section, "-]") << "]\n";
    for (const std::string& name : store.GetValueNames(key))
        if (const std::optional<SettingsValue> value = store.Get(key, name))
            file << Escape(name, "=[;") << '=' << FormatValue(*value) << '\n';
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
        key = JoinKeyPath(path, Unescape(line.substr(1, line.size() - 2)));
        return store.CreateKey(key) && store.DeleteValues(key);
    }
    const size_t equals = line.find('=');
    if (equals == std::string_view::npos)
        return false;
    const std::optional<SettingsValue> value = ParseValue(line.substr(equals + 1));
    return value && store.Set(key, Unescape(line.substr(0, equals)), *value);
}

// Half an export would delete settings when it is read back, so the old file keeps its name until the new one is on the
// disk.
bool ReplaceFile(std::filesystem::path file, const std::string& content)
{
    std::error_code error;
    if (std::filesystem::exists(file, error))
        file = std::filesystem::canonical(file, error);   // a link stays
    const std::filesystem::path staged = file.parent_path() / (".velmora-" + std::to_string(gettid()));
    std::ofstream output(staged, std::ios::binary | std::ios::trunc);
    output << content;
    output.close();
    if (std::filesystem::exists(file, error))
        std::filesystem::permissions(staged, std::filesystem::status(file, error).permissions(), error);
    const int written = open(staged.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isWhole = output.good() && written != -1 && fsync(written) == 0;
    close(written);
    if (isWhole)
        std::filesystem::rename(staged, file, error);
    if (isWhole && !error)
        return true;
    std::filesystem::remove(staged, error);
    return false;
}

}   // namespace

bool ExportSettings(const std::filesystem::path& file, const std::string& path,
                    const std::vector<std::string>* pSubKeys)
{
    // Reading an empty export back would delete the settings.
    if (!GetSettingsStore().IsReadable())
        return false;
    std::ostringstream output;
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
    return ReplaceFile(file, output.str());
}

bool ImportSettings(const std::filesystem::path& file, const std::string& path)
{
    std::ifstream input(file, std::ios::binary);
    SettingsStore::Transaction transaction(GetSettingsStore());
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
