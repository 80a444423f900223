#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"

#include "KxCoreLib/UI/CLayoutHelper.h"
#include "KxCoreLib/UI/KxKeys.h"
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/controls/edit/KxIMECompositionWnd.h"
#include "KxCoreLib/UI/controls/suggestions/KxEditSuggestion.h"
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"
#include "KxCoreLib/UI/drawing/KxBackgroundDescriptor.h"
#include "KxCoreLib/UI/drawing/KxFontDescriptor.h"
#include "KxCoreLib/UI/drawing/KxSkinnedFrames.h"
#include "KxCoreLib/system/KxImageApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/KxSkinColor.h"

#include <algorithm>
#include <string_view>

namespace
{
constexpr int PURE_RED = 255;
constexpr int BOLD = 700;
}   // namespace

static KxRect GetSkinIndent()
{
    const int nDefault = ScaleForDPI(4);
    IKxSkinService* pSkin = KxTools::GetSkin();
    return pSkin ? pSkin->GetRect(L"Frame::Edit", L"Indent", nDefault, nDefault)
                 : KxRect{nDefault, nDefault, nDefault, nDefault};
}

KxEditCtrl::KxEditCtrl() : m_scrollbars(KxTools::GetSkin()), m_frameIndent(GetSkinIndent())
{
    m_bHideUnplaced = true;
}

KxEditCtrl::~KxEditCtrl() = default;

bool KxEditCtrl::IsKindOf(const char* pClassName)
{
    return pClassName == std::string_view("KxEditCtrl") || KxControlWnd::IsKindOf(pClassName);
}

void KxEditCtrl::OnInitialize()
{
    KxControlWnd::OnInitialize();
    SetTabStop(true);
    if (IKxFontManager* pFonts = KxImageApp::GetFontManager())
        SetFont(pFonts->GetDefaultFont());

    m_menuButton = CreateButtonEx(L"PlayerBar", L"SearchMenuButton", L"");
    m_clearButton = CreateButtonEx(L"PlayerBar", L"SearchClearButton", L"");
    m_goButton = CreateButtonEx(L"PlayerBar", L"SearchGoButton", L"");
    m_dropDownButton = CreateButtonEx(L"Frame", L"ComboBox", L"");
    m_menuButton->SetStretch(false);
    m_clearButton->SetStretch(false);
    m_goButton->SetStretch(false);
    m_menuButton->SetTooltipText(Translate(L"Wizards, options and more"));
    m_clearButton->SetTooltipText(Translate(L"Clear search"));
    m_goButton->SetTooltipText(Translate(L"Execute search"));
    m_menuButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxEditCtrl::ShowMenuButtonMenu);
    m_clearButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxEditCtrl::ClearAndFocus);
    m_goButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxEditCtrl::OnSearchGoButton);
    m_dropDownButton->AddNotifyCallback(this, NOTIFY_CLICKED, &KxEditCtrl::OnDropDownButtonClick);
}

KxString KxEditCtrl::GetWindowText()
{
    return GetText(false, PLAIN);
}

void KxEditCtrl::SetWindowText(const KxString& text)
{
    SetText(text, NORMAL, false);
}

void KxEditCtrlData::SetColors(int nText, int nBackground)
{
    m_bCustomColors = true;
    m_colors = {nText,
                int(KxTools::GetColor(KX_COLOR_FIELD_SELECTED_TEXT)),
                int(KxTools::GetColor(KX_COLOR_FIELD_CUE_TEXT)),
                PURE_RED,
                nBackground,
                int(KxTools::GetColor(KX_COLOR_FIELD_SELECTION))};
    if (KxEditCtrl* pWindow = GetWnd())
        pWindow->Redraw();
}

void KxEditCtrlData::SetSearchMenuButtonShown(bool bShown)
{
    m_bShowMenuButton = bShown;
    if (m_menuButton)
        m_menuButton->Show(bShown);
}

void KxEditCtrl::UpdateColors()
{
    struct CScheme
    {
        int m_nText;
        int m_nDisabledText;
        int m_nBackground;
        int m_nDisabledBackground;
        int m_nSelectedText;
        int m_nSelection;
    };
    static constexpr CScheme SCHEMES[] = {
        {KX_COLOR_FIELD_TEXT, KX_COLOR_FIELD_DISABLED_TEXT, KX_COLOR_FIELD_GROUND, KX_COLOR_FIELD_DISABLED_GROUND,
         KX_COLOR_FIELD_SELECTED_TEXT, KX_COLOR_FIELD_SELECTION},
        {KX_COLOR_SEARCH_TEXT, KX_COLOR_SEARCH_TEXT, KX_COLOR_SEARCH_GROUND, KX_COLOR_SEARCH_GROUND,
         KX_COLOR_SEARCH_SELECTED_TEXT, KX_COLOR_SEARCH_SELECTION},
        {KX_COLOR_FRAMED_TEXT, KX_COLOR_FRAMED_DISABLED_TEXT, KX_COLOR_FRAMED_GROUND, KX_COLOR_FRAMED_DISABLED_GROUND,
         KX_COLOR_FIELD_SELECTED_TEXT, KX_COLOR_FIELD_SELECTION}};
    const CScheme& scheme = SCHEMES[std::clamp(m_nColorScheme, 0, 2)];
    const auto color = [](int nIndex) { return int(KxTools::GetColor(nIndex)); };
    const bool bEnabled = IsEnabled();
    m_colors.m_nText = color(bEnabled ? scheme.m_nText : scheme.m_nDisabledText);
    m_colors.m_nBackground = color(bEnabled ? scheme.m_nBackground : scheme.m_nDisabledBackground);
    m_colors.m_nSelectedText = color(scheme.m_nSelectedText);
    m_colors.m_nSelectionBackground = color(scheme.m_nSelection);
    m_colors.m_nCueText = color(KX_COLOR_FIELD_CUE_TEXT);
    m_colors.m_nLinkHover = m_nColorScheme == DRAWN_FRAME ? color(KX_COLOR_FRAMED_HOT_TEXT) : PURE_RED;
}

void KxEditCtrl::RefreshColors()
{
    if (!m_bCustomColors)
        UpdateColors();
}

bool KxEditCtrl::IsSuggestionShown(bool bRowSelected)
{
    return m_pSuggestion && m_pSuggestion->IsPopupVisible() && (!bRowSelected || m_pSuggestion->HasSelectedRow());
}

bool KxEditCtrl::SuggestionContainsFocus()
{
    return m_pSuggestion && m_pSuggestion->PopupContainsFocus();
}

KxSize KxEditCtrl::GetPreferredSize(const KxSizeQuery& /*query*/)
{
    const int nLineHeight = GetFontHeight();
    IKxFont* pFont = GetFont();
    const int nTextWidth = pFont ? m_nPreferredWidth * pFont->GetAverageWidth() : 0;
    if (m_layout.m_nGeneration == 0)
    {
        CLayoutHelper layout(KxRect{0, 0, nTextWidth, nLineHeight + ScaleForDPI(32)});
        OnSize(&layout);
    }

    KxSize size{nTextWidth, m_bMultiLine ? nLineHeight * m_nPreferredLines : nLineHeight};
    for (const KxEditCtrlTextDrawPiece& piece : m_layout.m_pieces)
        size.cx = std::max(size.cx, piece.GetRight());
    if (!m_layout.m_pieces.empty())
    {
        const KxRect first = m_layout.GetLineRect(m_layout.m_pieces.front().m_nLine, false);
        const KxRect last = m_layout.GetLineRect(m_layout.m_pieces.back().m_nLine, false);
        size.cy = std::max(size.cy, last.bottom - first.top);
    }

    int nMinimumMargin = ScaleForDPI(8);
    if (m_nColorScheme == SEARCH_FIELD)
    {
        IKxSkinService* pSkin = KxTools::GetSkin();
        nMinimumMargin = pSkin ? pSkin->GetInteger(L"Playerbar::Search", L"PaddingY", 10, true) : ScaleForDPI(10);
    }
    else if (m_nColorScheme == DRAWN_FRAME)
    {
        const KxRect margins = GetEditTextMargins();
        nMinimumMargin = margins.top + margins.bottom;
    }
    const int nButtonHeight = GetButtonSize(L"", true, L"Frame", L"Button").cy;
    return {
        size.cx + m_frameRect.GetWidth() - m_textRect.GetWidth(),
        std::max(size.cy + std::max(m_frameRect.GetHeight() - m_textRect.GetHeight(), nMinimumMargin), nButtonHeight)};
}

bool KxEditCtrl::GetWantsSpecialKey(uint32_t nKeysym)
{
    if (nKeysym == KEY_ESCAPE)
        return IsSuggestionShown(false);
    if (nKeysym >= KEY_LEFT && nKeysym <= KEY_DOWN)
        return true;
    if (nKeysym == KEY_TAB)
    {
        const bool bCompletion = m_nCompletionToken >= 0 && m_selection.m_caret < m_selection.m_anchor;
        if (m_bKeepTabs || bCompletion || IsSuggestionShown(true))
            return true;
    }
    if (nKeysym == KEY_RETURN && (m_bMultiLine || m_bEnterNotifies || m_bEnterWanted))
        return true;
    return m_pSuggestion && m_pSuggestion->WantsKey(int(nKeysym));
}

int64_t KxEditCtrl::OnKeyUp(uint32_t nKey, uint32_t nRepeat, uint32_t nFlags)
{
    m_nLastCharacter = 0;
    if (nKey == KEY_CONTROL)   // some links only work while it is held
        InvalidateLineAt(m_hoverPoint);
    return KxControlWnd::OnKeyUp(nKey, nRepeat, nFlags);
}

int64_t KxEditCtrl::OnLButtonUp(const KxPoint& point)
{
    m_bMouseSelecting = false;
    ReleaseMouseCapture();
    return KxControlWnd::OnLButtonUp(point);
}

int64_t KxEditCtrl::OnMouseWheel(int16_t nDelta, const KxPoint& point)
{
    if (!IsScrollable())
        return KxControlWnd::OnMouseWheel(nDelta, point);
    m_scrollbars.m_vertical->OnWheel(nDelta);
    LayoutScrollbars();
    return Default();
}

void KxEditCtrl::OnMouseEnter()
{
    KxControlWnd::OnMouseEnter();
    Redraw();
}

void KxEditCtrl::SetTooltipText(const KxString& text)
{
    m_tooltipText = text;
}

bool KxEditCtrl::IsScrollable()
{
    return m_scrollbars.m_vertical && m_scrollbars.m_vertical->IsVisible();
}

void KxEditCtrl::OnEvent80(int nDelta)
{
    m_nScrollY += nDelta;
    Redraw();
}

void KxEditCtrl::OnVScroll()
{
    m_nScrollY = m_scrollbars.m_vertical->GetPos();
    Redraw();
}

void KxEditCtrl::OnTextChanged()
{
    Notify(NOTIFY_TEXT_CHANGED);
}

void KxEditCtrl::OnTextChangedDelayed()
{
    Notify(NOTIFY_TEXT_CHANGED_DELAYED);
}

void KxEditCtrl::OnFocusLost()
{
    Notify(NOTIFY_EDITING_ENDED);
}

bool KxEditCtrl::CreateScrollbars(CLayoutHelper* pLayout)
{
    if (!m_scrollbars.m_vertical)
    {
        m_scrollbars.Create(this);
        m_scrollbars.m_vertical->AddNotifyCallback(this, NOTIFY_SCROLLED, &KxEditCtrl::OnVScroll);
    }
    m_scrollbars.m_horizontal->SetMode(KxScrollbar::NEVER);
    m_scrollbars.m_vertical->SetMode(m_bMultiLine ? KxScrollbar::ALWAYS : KxScrollbar::NEVER);
    return m_scrollbars.PlaceBars(pLayout, 1);
}

bool KxEditCtrl::LayoutScrollbars()
{
    const int nLineHeight = GetFontHeight();
    KxScrollbarHelper::CAxis vertical;
    vertical.m_nMode = m_bMultiLine ? KxScrollbar::WHEN_NEEDED : KxScrollbar::NEVER;
    if (m_layout.IsTallerThan(m_textRect))
        vertical.m_nExtent = m_layout.m_lines.back().bottom - m_textRect.GetHeight() + nLineHeight;
    vertical.m_nPosition = m_nScrollY;
    vertical.m_nPage = m_textRect.GetHeight();
    vertical.m_nLine = nLineHeight;
    return m_scrollbars.Update(this, {}, vertical, false);
}

KxSuggestion* KxEditCtrl::CreateSuggestion()
{
    return new KxEditSuggestion(this);
}

void KxEditCtrl::ReleaseMouseCapture()
{
    if (HasCapture())
        ReleaseCapture();
}

bool KxEditCtrl::DrawFrame(CGDIBuffer* pBuffer, const KxRect& rect, KxPoint mouse)
{
    if (m_bNoFrame)
        return true;
    const bool bHot = rect.Contains(mouse);
    const bool bEnabled = IsEnabled();
    const bool bFocused = m_bFocused || HasFocusInside();   // also while its menu has the keyboard
    if (m_nColorScheme == SKIN_FRAME)
    {
        int nState = 0;
        if (!bEnabled)
            nState = 3;
        else if (m_nReadOnly == WRITABLE)
            nState = bFocused ? 2 : bHot ? 1 : 0;
        DrawSkinPart(pBuffer->GetImage(), rect, L"Frame::Edit", L"Background", nState);
    }
    else if (m_nColorScheme == SEARCH_FIELD)
        DrawSkinPart(pBuffer->GetImage(), rect, L"PlayerBar", L"Search", 0);
    else if (m_nColorScheme == DRAWN_FRAME)
    {
        KxEditFrameStyle style;
        style.m_bEnabled = bEnabled;
        style.m_bFocused = bFocused;
        style.m_bHot = bHot;
        DrawEditFrame(pBuffer, rect, L"", style);
    }
    return true;
}

bool KxEditCtrl::DrawCueText(CGDIBuffer* pBuffer)
{
    const bool bDue = IsEnabled() && IsEmpty() && m_bCueTextEnabled &&
                      (m_bCueTextWhenFocused || m_nReadOnly != WRITABLE || !HasFocusInside());
    const KxString text = bDue ? GetCueText() : KxString();
    if (text.IsEmpty())
        return true;
    KxFontDescriptor font;
    if (IsCueTextBold() && !m_pBoldFont && GetFont() && GetFont()->GetDescriptor(&font))
    {
        font.m_nWeight = BOLD;
        m_pBoldFont = KxImageApp::GetFontManager()->CreateFromDescriptor(&font);
    }
    KxRect rect = m_textRect;
    pBuffer->GetImage()->DrawText(text, &rect, uint32_t(m_colors.m_nCueText), IsCueTextBold() ? m_pBoldFont : GetFont(),
                                  uint32_t(m_nCueTextFormat) | KX_TEXT_PLAIN, -1);
    return true;
}

void KxEditCtrl::OnSearchGoButton()
{
    OnSearchGo();
}

void KxEditCtrl::OnDropDownButtonClick()
{
    OnDropDownButton();
}
