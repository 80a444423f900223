/*
 * Builds the child controls of a composite window and hands them back as typed pointers. The basic
 * makers allocate a control, create it, set it up and pass it to AddOwned; the others call a basic
 * maker and then adjust a control that the window already owns. CreateAttachedLabel picks one of
 * the label makers by style bits and ties the result to a control.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"
#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "KxCoreLib/UI/controls/KxGroupBox.h"
#include "KxCoreLib/UI/controls/KxImageStatic.h"
#include "KxCoreLib/UI/controls/KxProgressCtrl.h"
#include "KxCoreLib/UI/controls/KxRadio.h"
#include "KxCoreLib/UI/controls/KxSlider.h"
#include "KxCoreLib/UI/controls/KxSpinButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "KxCoreLib/system/KxTools.h"

static constexpr int COLOR_BACKGROUND = 1;   // number of the product's colour
static constexpr int BOLD = 175;             // percent of the usual weight

// The window owns the control from here on.
template <class T>
static KxTypedWndPtr<T> AddOwned(KxCompositeWnd* pWindow, T* pControl)
{
    // The makers call this once Create has run. The pointer they return is for use only; deleting
    // the control through it would leave the window with a dead entry.
    pWindow->AddControl(pControl, true);
    return pControl;
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButton(const KxString& text)
{
    auto* pButton = new KxButton;
    pButton->Create(this, text);
    return AddOwned(this, pButton);
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButtonEx(const KxString& skinSection, const KxString& skinItem,
                                                       const KxString& text)
{
    KxTypedWndPtr<KxButton> button = CreateButton(text);
    button->SetSkinSection(skinSection);
    button->SetSkinItem(skinItem);
    // Tabbing with the keyboard passes over buttons made this way, unlike those of CreateButton.
    button->SetTabStop(false);
    return button;
}

KxTypedWndPtr<KxRadio> KxCompositeWnd::CreateRadio(KxRadioArray* pGroup, const KxString& text, int nCheck)
{
    // The group is fixed at construction, so it is known when SetCheck runs.
    auto* pRadio = new KxRadio(pGroup);
    pRadio->Create(this, text);
    pRadio->SetCheck(nCheck, true);
    return AddOwned(this, pRadio);
}

KxTypedWndPtr<KxSpinButton> KxCompositeWnd::CreateSpinButton(int nDirection)
{
    auto* pButton = new KxSpinButton(nDirection);
    pButton->Create(this, {});
    return AddOwned(this, pButton);
}

KxTypedWndPtr<KxCheckbox> KxCompositeWnd::CreateCheckbox(const KxString& text, int nCheck)
{
    auto* pCheckbox = new KxCheckbox;
    pCheckbox->Create(this, text);
    pCheckbox->SetCheck(nCheck);
    return AddOwned(this, pCheckbox);
}

KxTypedWndPtr<KxGroupBox> KxCompositeWnd::CreateGroupBox(const KxString& caption)
{
    auto* pGroupBox = new KxGroupBox;
    // Only a KxControlsWnd becomes the parent of the box. In other windows the box is created with
    // an empty parent, yet it is still added to this window and owned by it.
    pGroupBox->Create(IsKindOf("KxControlsWnd") ? KxWndPtr(this) : KxWndPtr(), caption);
    return AddOwned(this, pGroupBox);
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateComboBox(bool bDropDownList)
{
    auto* pComboBox = new KxComboBox;
    pComboBox->Create(this, bDropDownList);
    return AddOwned(this, pComboBox);
}

KxTypedWndPtr<KxSlider> KxCompositeWnd::CreateSlider(int nMinimum, int nMaximum, int nValue, bool bVertical,
                                                     KxWnd* pKeyDelegate)
{
    // A vertical slider uses the reversed direction; there is no parameter for the plain one.
    auto* pSlider = new KxSlider(bVertical ? KxSlider::VERTICAL_REVERSED : KxSlider::HORIZONTAL, pKeyDelegate);
    // The range is set before the value, so that the value is taken against the final limits. Both
    // are in place when the control is created.
    pSlider->SetRange(nMinimum, nMaximum);
    pSlider->SetValue(false, nValue);
    pSlider->Create(this);
    return AddOwned(this, pSlider);
}

KxTypedWndPtr<KxFilenameWnd> KxCompositeWnd::CreateFilenameWnd(const KxString& path, int nMode, const KxString& filter)
{
    auto* pField = new KxFilenameWnd;
    pField->Create(this, KxFilename(path), nMode, filter);
    return AddOwned(this, pField);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStaticEx(const KxString& text, bool bCentered, bool bFramed,
                                                       bool bSeparator)
{
    auto* pStatic = new KxStatic;
    pStatic->Create(this, text);
    // Both members are overwritten and not added to, so flags from Create don't survive here.
    // Callers that want more must add theirs afterwards with |=, as CreateClickableStaticEx does.
    pStatic->m_nFormat = bCentered ? KxStatic::CENTER : 0u;
    pStatic->m_nOptions = (bFramed ? KxStatic::FRAMED : 0u) | (bSeparator ? KxStatic::SEPARATOR : 0u);
    return AddOwned(this, pStatic);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStatic(const KxString& text)
{
    return CreateStaticEx(text, false, false, false);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBlankStatic()
{
    // An empty text with the separator option on is what sets this apart from CreateStatic with an
    // empty text.
    return CreateStaticEx({}, false, false, true);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBoldStatic(const KxString& text, bool bSeparator)
{
    KxTypedWndPtr<KxStatic> label = CreateStaticEx(text, false, false, bSeparator);
    // The size stays at 100 percent and only the weight changes; CreateSmallStatic does the
    // reverse with 90 and 100.
    label->SetFontSize(100, BOLD, false);
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateSmallStatic(const KxString& text)
{
    KxTypedWndPtr<KxStatic> label = CreateStatic(text);
    label->SetFontSize(90, 100, false);
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateLinkStatic(const KxString& text, const KxString& link)
{
    KxTypedWndPtr<KxStatic> label = CreateStatic(text);
    // The type alone makes the label a link; where it leads is stored separately in m_url, so both
    // have to be set.
    label->SetType(KxStatic::HYPERLINK);
    label->m_url = link;
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateClickableStatic(const KxString& text)
{
    KxTypedWndPtr<KxStatic> label = CreateStatic(text);
    label->SetType(KxStatic::CLICKABLE);
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateClickableStaticEx(const KxString& text)
{
    KxTypedWndPtr<KxStatic> label = CreateClickableStatic(text);
    // Added with |= so that the flags from CreateStaticEx stay. The label remains clickable, but
    // shows a drop-down mark in place of the underline.
    label->m_nFormat |= KxStatic::MIDDLE;
    label->m_nOptions |= KxStatic::NO_UNDERLINE | KxStatic::DROP_DOWN_MARK;
    return label;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStatic(IKxImage* pImage, bool bOwned, uint32_t nBackground)
{
    auto* pPicture = new KxImageStatic;
    pPicture->Create(this);
    pPicture->m_nBackgroundColor = nBackground;
    // Without an image the control starts empty and bOwned has no effect. The three makers below
    // rely on this: they pass null and load their picture into the finished control.
    if (pImage)
        pPicture->SetImage(pImage, bOwned);
    return AddOwned(this, pPicture);
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticFromFile(const KxString& fileName)
{
    // The image is loaded when the window already owns the control, so a file that can't be loaded
    // still leaves a control to return.
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, KxTools::GetColor(COLOR_BACKGROUND));
    picture->LoadImageFile(fileName);
    return picture;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticByName(const KxString& name, bool bTrySkinArt)
{
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, KxTools::GetColor(COLOR_BACKGROUND));
    picture->SetImageName(name, bTrySkinArt);
    return picture;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateSkinImageStatic(const KxString& skinSection,
                                                                   const KxString& skinItem)
{
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, KxTools::GetColor(COLOR_BACKGROUND));
    picture->SetSkinImage(skinSection, skinItem);
    return picture;
}

KxTypedWndPtr<KxEditCtrl> KxCompositeWnd::CreateEditCtrl(const KxString& text)
{
    auto* pEdit = new KxEditCtrl;
    pEdit->Create(this);
    // An empty text leaves the field just as Create made it.
    if (!text.IsEmpty())
        pEdit->SetText(text, KxEditCtrl::SILENT, false);
    return AddOwned(this, pEdit);
}

KxTypedWndPtr<KxProgressCtrl> KxCompositeWnd::CreateProgressCtrl(int nPosition, int nMinimum, int nMaximum)
{
    auto* pProgress = new KxProgressCtrl;
    pProgress->Create(this);
    // The range comes before the position, so that the position is taken against the caller's
    // limits and not the default ones.
    pProgress->SetRange(nMinimum, nMaximum);
    pProgress->SetPos(nPosition);
    return AddOwned(this, pProgress);
}

KxTypedWndPtr<KxTabCtrl> KxCompositeWnd::CreateTabCtrl(int nStyle, int nFontPercent, int nFontWeight)
{
    auto* pTabs = new KxTabCtrl(nStyle);
    // The font values are set before Create, so that they are in place when the control is built.
    pTabs->m_nFontPercent = nFontPercent;
    pTabs->m_nFontWeightPercent = nFontWeight;
    pTabs->Create(this);
    return AddOwned(this, pTabs);
}

// The report controls

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateListComboBox()
{
    // The same as CreateComboBox with the drop-down list form chosen.
    return CreateComboBox(true);
}

KxTypedWndPtr<KxOptionsReportCtrl> KxCompositeWnd::CreateOptionsReportCtrl()
{
    return {};
}

KxTypedWndPtr<KxListReportCtrl> KxCompositeWnd::CreateListReportCtrl()
{
    return {};
}

void KxCompositeWnd::CreateListManageWnd(KxTypedWndPtr<KxListManageWnd>& /*list*/, KxWnd* /*pOwner*/) {}

// A label that belongs to a control

bool KxCompositeWnd::CreateAttachedLabel(const KxWndPtr& control, const KxString& text, uint32_t nStyle)
{
    KxTypedWndPtr<KxStatic> label;
    // Only the bits under 0xf00 choose the kind of label. A style of 0x10200 gives 0x200, a bold
    // label with a separator; a value without a case, such as 0x400, gives a plain one.
    switch (nStyle & 0xf00)
    {
    case 0x100:
        label = CreateBoldStatic(text, false);
        break;
    case 0x200:
        label = CreateBoldStatic(text, true);
        break;
    case 0x300:
        label = CreateSmallStatic(text);
        break;
    default:
        label = CreateStatic(text);
    }
    // The bit works in reverse: labels are centred vertically unless it is set. With 0x300 a small
    // label gets MIDDLE, with 0x10300 it doesn't.
    if (!(nStyle & 0x10000))
        label->m_nFormat |= KxStatic::MIDDLE;
    // The whole style is passed on, including the bits already used here.
    return AttachLabel(control, label, nStyle);
}
