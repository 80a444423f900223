/*
 * Works out where the user's data and settings live: VELMORA_HOME where it is set and not empty,
 * else the XDG variable, else the usual place below HOME.
 */
#include "platform/tools/Folders.h"

#include <cstdlib>

namespace
{

std::filesystem::path GetFolder(const char* pVariable, const char* pBelowHome)
{
    // An XDG folder that is not absolute counts as not set.
    const std::filesystem::path folder = std::getenv(pVariable) ? std::getenv(pVariable) : "";
    if (folder.is_absolute())
        return folder;
    const char* pHome = std::getenv("HOME");
    return std::filesystem::path(pHome ? pHome : "/") / pBelowHome;
}

std::filesystem::path GetUserFolder(const char* pVariable, const char* pBelowHome)
{
    const char* pMoved = std::getenv("VELMORA_HOME");
    if (pMoved && *pMoved)
        return pMoved;
    // With HOME=/home/a and nothing else set, settings go to /home/a/.config/velmora/Halcyon Deck
    // 32.
    return GetFolder(pVariable, pBelowHome) / "velmora" / "Halcyon Deck 32";
}

}   // namespace

std::filesystem::path GetUserDataFolder()
{
    return GetUserFolder("XDG_DATA_HOME", ".local/share");
}

std::filesystem::path GetUserSettingsFolder()
{
    return GetUserFolder("XDG_CONFIG_HOME", ".config");
}
