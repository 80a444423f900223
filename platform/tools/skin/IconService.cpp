/*
 * An icon's index is its place in ICON_NAMES, which Draw, the strip and the search by name share.
 */
#include "platform/tools/skin/IconService.h"

#include "platform/tools/skin/Parts.h"
#include "platform/tools/skin/Screen.h"

#include <cmath>
#include <iterator>
#include <wchar.h>

void IconService::Draw(int nIndex, IKxImage* pImage, KxRect rect, int nAlpha)
{
    if (nIndex >= 0 && nIndex < int(std::size(ICON_NAMES)))
        Paint(pImage, rect, nAlpha, DrawIcon, nIndex);
}

IKxImage* IconService::GetImage()
{
    // Icons are squares of 16 design units, 24 pixels at a scale of 1.5.
    const int nSide = int(std::lround(16 * GetScreenScale()));
    return m_strip.Get({nSide, nSide}, int(std::size(ICON_NAMES)), DrawIcon);
}

int IconService::GetIndex(const wchar_t* pName)
{
    // Case does not matter. A null or unknown name gives -1, which Draw ignores.
    for (int n = 0; pName && n < int(std::size(ICON_NAMES)); n++)
        if (wcscasecmp(pName, ICON_NAMES[n]) == 0)
            return n;
    return -1;
}
