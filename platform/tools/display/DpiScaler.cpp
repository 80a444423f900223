/*
 * Reads the desktop's dpi from the X resources and turns it into the factor for design sizes,
 * which stays 1 until Read has run.
 */
#include "platform/tools/display/DpiScaler.h"

#include <X11/Xlib.h>
#include <algorithm>
#include <charconv>
#include <cmath>
#include <string_view>

static double GetDesktopDpi(std::string_view resources)
{
    constexpr std::string_view NAME = "Xft.dpi:";
    double fDPI = 96;
    while (!resources.empty())
    {
        const std::string_view line = resources.substr(0, resources.find('\n'));
        resources.remove_prefix(std::min(resources.size(), line.size() + 1));
        if (!line.starts_with(NAME))
            continue;
        const size_t nStart = std::min(line.find_first_not_of(" \t", NAME.size()), line.size());
        // Text that is no number leaves fDPI as it was, and of several valid lines the last one
        // counts.
        std::from_chars(line.data() + nStart, line.data() + line.size(), fDPI);
    }
    return fDPI;
}

void DpiScaler::Read(_XDisplay* pDisplay)
{
    const char* pResources = XResourceManagerString(pDisplay);
    m_fScale = std::clamp(GetDesktopDpi(pResources ? pResources : "") / 96, 0.5, 8.0);
}

double DpiScaler::GetScale(int nMode)
{
    return nMode == 1 ? 1 : m_fScale;
}

int DpiScaler::Scale(int nDesignSize, int nMode)
{
    // At 144 dpi the scale is 1.5, so 5 becomes lround(7.5) = 8.
    return nMode == 0 ? int(std::lround(nDesignSize * m_fScale)) : nDesignSize;
}
