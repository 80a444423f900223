#pragma once

#include "KxCoreLib/UI/KxControlWnd.h"
#include "KxCoreLib/text/KxOwnedPtr.h"
#include "interfaces/IKxImage.h"

// Shows one picture: an image of its own or a part of the skin.
class KxImageStatic : public KxControlWnd
{
public:
    KxImageStatic();
    ~KxImageStatic() override;

    bool SetImage(IKxImage* pImage, bool bOwned);
    bool SetSkinImage(const KxString& section, const KxString& item);
    void ClearImage();
    IKxImage* GetImage();   // stays this control's or the skin's
    KxSize GetImageSize();
    static bool HasSkinArt(const KxString& name, const KxString& section);
    bool LoadImageFile(const KxString& path);
    bool LoadImageFileTryExtensions(const KxString& base);
    bool SetImageName(const KxString& name, bool bTrySkinArt);

    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;
    void OnLDoubleClick(const KxPoint& point) override;
    KxSize GetPreferredSize(const KxSizeQuery& query) override;

    bool m_bFramed = false;
    bool m_bEnlarge = true;   // beyond the picture's own size
    bool m_bKeepProportions = true;
    bool m_bTransparent = true;
    uint32_t m_nBackgroundColor;

private:
    KxOwnedPtr<IKxImage> m_pImage{nullptr, KxOwnedPtr<IKxImage>::OWNED};
    KxString m_skinSection;
    KxString m_skinItem;
};
