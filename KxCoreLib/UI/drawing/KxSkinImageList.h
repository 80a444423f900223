#pragma once

#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

#include <memory>

class IKxSkinService;

// Loads a numbered strip of equal pictures, from the skin where it has one, at the size that the screen wants.
class KxSkinImageList
{
public:
    explicit KxSkinImageList(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

    IKxImage* Load(int nList);   // the caller's; null when there is no such list or no picture
    KxSize GetLoadedSize() const { return m_loadedSize; }
    KxSize GetItemSize() const { return m_itemSize; }

private:
    IKxImage* FitItems(std::unique_ptr<IKxImage> pImage, KxSize item, bool bScale);

    IKxSkinService* m_pSkin;   // may be null
    KxSize m_loadedSize{};
    KxSize m_itemSize{};
};
