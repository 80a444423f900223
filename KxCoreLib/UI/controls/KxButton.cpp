#include "KxCoreLib/UI/controls/KxButton.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"

#include <algorithm>
#include <memory>

static const wchar_t* const DEFAULT_SECTION = L"Frame";
static const wchar_t* const DEFAULT_ITEM = L"Button";
static constexpr int MASK_FRAME = 4;   // its opaque pixels take the clicks
static constexpr int FADED = 100;      // for a look that the part does not have

KxButton::KxButton()
{
    m_bSingleClicks = true;
}

KxButton::~KxButton() = default;

bool KxButton::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxButton") || KxButtonBase::IsKindOf(pClassName);
}

void KxButton::SetSkinName(KxString& name, const KxString& newName, const wchar_t* pDefault)
{
    if (TextEqualsNoCase(name, newName))
        return;
    name = TextEqualsNoCase(newName, pDefault) ? KxString() : newName;
    if (!m_skinSection.IsEmpty() || !m_skinItem.IsEmpty())
        m_bStandardSize = false;
    Redraw();
}

void KxButton::SetSkinSection(const KxString& section)
{
    SetSkinName(m_skinSection, section, DEFAULT_SECTION);
}

void KxButton::SetSkinItem(const KxString& item)
{
    SetSkinName(m_skinItem, item, DEFAULT_ITEM);
}

void KxButton::SetStretch(bool bStretch)
{
    if (std::exchange(m_bStretch, bStretch) != bStretch)
        Redraw();
}

const wchar_t* KxButton::GetSectionName() const
{
    return m_skinSection.IsEmpty() ? DEFAULT_SECTION : m_skinSection.GetText();
}

const wchar_t* KxButton::GetItemName() const
{
    return m_skinItem.IsEmpty() ? DEFAULT_ITEM : m_skinItem.GetText();
}

IKxSkinElement* KxButton::GetSkinPart(bool bCustomOnly)
{
    if (bCustomOnly && m_skinSection.IsEmpty() && m_skinItem.IsEmpty())
        return nullptr;
    IKxSkinService* pSkin = KxTools::GetSkin();
    return pSkin ? pSkin->GetElement(GetSectionName(), GetItemName(), 1) : nullptr;
}

void KxButton::PlaceAtSkinPart(const KxRect& rect)
{
    IKxSkinElement* pPart = GetSkinPart(true);
    SetWindowPos(pPart ? KxRect::At(pPart->GetPosition(rect), pPart->GetSize()) : KxRect{}, 0, {});
}

bool KxButton::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& /*pointer*/)
{
    int nFrame = m_nState;
    IKxSkinElement* pPart = GetSkinPart(false);
    if (pPart && pPart->Exists())
    {
        IKxImage* pPictures = pPart->GetImage();
        const int nFrames = pPart->GetStateCount();
        const bool bFaded = nFrame >= nFrames;
        if (bFaded)
        {
            nFrame = m_nState == DISABLED ? 0 : std::max(nFrames - 1, 0);
            pPictures->SetOpacity(FADED);
        }
        const KxSize size = pPart->GetSize();
        pPart->Draw(pBuffer->GetImage(),
                    m_bStretch ? rect : CLayoutHelper(rect).GetCenteredRect(size.cx, size.cy, 0, true), nFrame);
        if (bFaded)
            pPictures->SetOpacity(255);
    }
    DrawFocusRing(pBuffer, rect);

    const int nShift = nFrame == PRESSED ? ScaleForDPI(1) : 0;
    KxRect caption = rect.GetDeflated(ScaleForDPI(4), ScaleForDPI(1)).GetMoved({nShift, nShift});
    DrawButtonText(pBuffer, caption, m_text, FormatString(L"%s::%s", GetSectionName(), GetItemName()), true);
    return true;
}

KxSize KxButton::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    KxSize size{};
    if (m_bStandardSize)
        size = {ScaleForDPI(75), ScaleForDPI(23)};
    if (IKxSkinElement* pPart = GetSkinPart(true); pPart && pPart->Exists())
        size = {std::max(size.cx, pPart->GetSize().cx), std::max(size.cy, pPart->GetSize().cy)};
    if (!m_bStandardSize && m_text.IsEmpty())
        return size;
    const KxSize text = GetTextSize(m_text, GetFont(), TEXT_FORMAT);
    return {std::max(size.cx, text.cx + ScaleForDPI(20)), std::max(size.cy, text.cy + ScaleForDPI(8))};
}

bool KxButton::HitTestClient(const KxPoint& point, uint32_t nFlags)
{
    if (!KxButtonBase::HitTestClient(point, nFlags))
        return false;
    IKxSkinElement* pPart = GetSkinPart(false);
    if (!pPart || pPart->GetStateCount() <= MASK_FRAME)
        return true;
    const KxRect client = GetClientRect();
    const std::unique_ptr<IKxImage> pMask(KxImageApp::CreateImage());
    if (!pMask || !pMask->Create(client.GetWidth(), client.GetHeight(), {}, 0))
        return true;
    pPart->Draw(pMask.get(), client, MASK_FRAME);
    return pMask->GetPixel(point.x, point.y) >> 24 > 99;
}

void KxButton::OnAutoRepeat()
{
    Notify(NOTIFY_AUTO_REPEAT);
}
