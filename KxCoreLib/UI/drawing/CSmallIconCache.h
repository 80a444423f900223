#pragma once

#include "KxCoreLib/text/KxOwnedPtr.h"
#include "KxCoreLib/text/KxString.h"
#include "KxCoreLib/text/KxStringMap.h"
#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

// All small icons in one strip of equal cells, found by name. Later sources replace icons of the same name: the
// program's own, the skin's, the user's.
class CSmallIconCache
{
public:
    CSmallIconCache();
    virtual ~CSmallIconCache();
    CSmallIconCache(const CSmallIconCache&) = delete;
    CSmallIconCache& operator=(const CSmallIconCache&) = delete;

    IKxImage* Load();   // the strip, which stays the cache's; null when there is no icon
    void Reload();
    // Answers with the icon's cell, -1 when the name is taken and bReplace is not set. nSourceIndex -1 takes the whole
    // source, any other that square of it.
    int AddImage(const KxString& name, IKxImage* pSource, bool bReserve, const KxString& file, int nSourceIndex,
                 bool bReplace);
    int FindImage(const KxString& name) const;   // -1 when there is none
    KxSize GetIconSize() const { return m_cellSize; }
    bool DrawIcon(int nIndex, IKxImage* pDestination, const KxRect& rect, int nOpacity);
    static IKxImage* GetSystemIcon(int nIcon);   // 48 x 48, the caller's; 0 to 3

private:
    void AddNamedIcons(const KxString& documentPath, IKxImage* pStrip);
    void AddSkinIcons();
    void AddUserIcons();
    bool MakeRoom(int nIndex);

    KxOwnedPtr<IKxImage> m_strip{nullptr, KxOwnedPtr<IKxImage>::OWNED};
    KxSize m_cellSize{};
    int m_nNextIndex = 0;
    KxStringMap<KxString, false, int> m_names;
};
