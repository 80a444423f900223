/*
 * Makes the child controls of a composite window, one factory for a kind or variant of control,
 * and returns them as typed window pointers. The common path is AddNew, which creates the control
 * and enters it in this window; the group box and the list manager go through AddControl instead,
 * because they need their own Create call. Specialised variants start from a plainer factory and
 * then change flags, type or font on the control they get back. CreateAttachedLabel ties this to
 * the layout: it picks a static by style bits and passes it to AttachLabel.
 */
#include "KxCoreLib/UI/KxCompositeWnd.h"

#include "KxCoreLib/UI/controls/KxButton.h"
#include "KxCoreLib/UI/controls/KxCheckbox.h"
#include "KxCoreLib/UI/controls/KxComboBox.h"
#include "KxCoreLib/UI/controls/KxComboBoxListController.h"
#include "KxCoreLib/UI/controls/KxFilenameWnd.h"
#include "KxCoreLib/UI/controls/KxGroupBox.h"
#include "KxCoreLib/UI/controls/KxImageStatic.h"
#include "KxCoreLib/UI/controls/KxProgressCtrl.h"
#include "KxCoreLib/UI/controls/KxRadio.h"
#include "KxCoreLib/UI/controls/KxSlider.h"
#include "KxCoreLib/UI/controls/KxSpinButton.h"
#include "KxCoreLib/UI/controls/KxStatic.h"
#include "KxCoreLib/UI/controls/KxTabCtrl.h"
#include "KxCoreLib/UI/controls/edit/KxEditCtrl.h"
#include "KxCoreLib/UI/report/KxListManageWnd.h"
#include "KxCoreLib/UI/report/KxListReportCtrl.h"
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/KxSkinColor.h"

namespace
{
constexpr int BOLD = 175;   // percent of the normal weight
}   // namespace

static uint32_t GetPictureBackground()
{
    // Looked up again at every call; the picture stores the value it was given when it was made.
    return KxTools::GetColor(KX_COLOR_PANEL);
}

// The const covers the pointer and not the control behind it, so the caller's own label is changed
// and the same one is returned.
static KxTypedWndPtr<KxStatic> MakeSeparator(const KxTypedWndPtr<KxStatic>& label)
{
    label->m_nOptions |= KxStatic::SEPARATOR;
    return label;
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButton(const KxString& text)
{
    return AddNew<KxButton>(text);
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButtonEx(const KxString& skinSection, const KxString& skinItem,
                                                       const KxString& text)
{
    KxTypedWndPtr<KxButton> button = CreateButton(text);
    button->SetSkinSection(skinSection);
    button->SetSkinItem(skinItem);
    // Tab passes this button by: AddTabStops takes a window that is no tab stop only while it
    // holds the focus.
    button->SetTabStop(false);
    return button;
}

KxTypedWndPtr<KxRadio> KxCompositeWnd::CreateRadio(KxRadioArray* pGroup, const KxString& text, int nCheck)
{
    // The group goes to the constructor, so the radio is made here and handed over ready, unlike
    // controls that AddNew constructs from the text alone.
    KxTypedWndPtr<KxRadio> radio = AddNew(new KxRadio(pGroup), text);
    radio->SetCheck(nCheck, true);
    return radio;
}

KxTypedWndPtr<KxSpinButton> KxCompositeWnd::CreateSpinButton(int nDirection)
{
    return AddNew(new KxSpinButton(nDirection), KxString());
}

KxTypedWndPtr<KxCheckbox> KxCompositeWnd::CreateCheckbox(const KxString& text, int nCheck)
{
    KxTypedWndPtr<KxCheckbox> checkbox = AddNew<KxCheckbox>(text);
    checkbox->SetCheck(nCheck);
    return checkbox;
}

KxTypedWndPtr<KxGroupBox> KxCompositeWnd::CreateGroupBox(const KxString& caption)
{
    auto* pGroupBox = new KxGroupBox;
    // The box gets this window as parent only if that is a KxControlsWnd. Otherwise it is created
    // without a parent, and AddControl alone connects the two.
    pGroupBox->Create(IsKindOf("KxControlsWnd") ? KxWndPtr(this) : KxWndPtr(), caption);
    AddControl(pGroupBox, true);
    return pGroupBox;
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateComboBox(bool bDropDownList)
{
    return AddNew<KxComboBox>(bDropDownList);
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateListComboBox()
{
    KxTypedWndPtr<KxComboBox> comboBox = CreateComboBox(true);
    // The controller works on the combo box through a plain pointer, so the box has to exist
    // first. OWNED hands the controller over to the box, and nobody here may delete it.
    comboBox->SetController(new KxComboBoxListController(comboBox.Get(), true),
                            KxOwnedPtr<KxComboBoxController>::OWNED);
    return comboBox;
}

KxTypedWndPtr<KxSlider> KxCompositeWnd::CreateSlider(int nMinimum, int nMaximum, int nValue, bool bVertical)
{
    // Direction, range and value are all set before AddNew, so the slider enters the window
    // complete. The range precedes the value, which is meant within it.
    auto* pSlider = new KxSlider(bVertical ? KxSlider::VERTICAL_REVERSED : KxSlider::HORIZONTAL);
    pSlider->SetRange(nMinimum, nMaximum);
    pSlider->SetValue(false, nValue);
    return AddNew(pSlider);
}

KxTypedWndPtr<KxFilenameWnd> KxCompositeWnd::CreateFilenameWnd(const KxString& path, int nMode, const KxString& filter)
{
    return AddNew<KxFilenameWnd>(KxFilename(path), nMode, filter);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStatic(const KxString& text)
{
    return AddNew<KxStatic>(text);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStaticEx(const KxString& text, bool bCentered, bool bFramed,
                                                       bool bSeparator)
{
    KxTypedWndPtr<KxStatic> label = AddNew<KxStatic>(text);
    // The three switches are independent and add bits to what the constructor has set. Centred and
    // framed without separator, for example, gives KX_TEXT_CENTER in m_nFormat and FRAMED in
    // m_nOptions.
    if (bCentered)
        label->m_nFormat |= KX_TEXT_CENTER;
    if (bFramed)
        label->m_nOptions |= KxStatic::FRAMED;
    return bSeparator ? MakeSeparator(label) : label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBlankStatic()
{
    return MakeSeparator(CreateStatic(L""));
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBoldStatic(const KxString& text, bool bSeparator)
{
    KxTypedWndPtr<KxStatic> label = bSeparator ? MakeSeparator(CreateStatic(text)) : CreateStatic(text);
    // The size stays at 100 percent and the weight rises to 175 percent, not italic.
    label->SetFontSize(100, BOLD, false);
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateSmallStatic(const KxString& text)
{
    KxTypedWndPtr<KxStatic> label = CreateStatic(text);
    // Nine tenths of the normal size at normal weight.
    label->SetFontSize(90, 100, false);
    return label;
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateLinkStatic(const KxString& text, const KxString& link)
{
    KxTypedWndPtr<KxStatic> label = CreateStatic(text);
    label->SetType(KxStatic::HYPERLINK);
    // The visible text and the target are kept apart, so changing one leaves the other as it is.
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
    label->m_nFormat |= KX_TEXT_MIDDLE;
    // Added to the options already there, so the label stays a clickable one and differs in looks
    // and in the mark.
    label->m_nOptions |= KxStatic::NO_UNDERLINE | KxStatic::DROP_DOWN_MARK;
    return label;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStatic(IKxImage* pImage, bool bOwned, uint32_t nBackground)
{
    KxTypedWndPtr<KxImageStatic> picture = AddNew<KxImageStatic>();
    picture->m_nBackgroundColor = nBackground;
    // Without an image the control is still made and has its background, but bOwned then means
    // nothing. The three factories below count on this: they pass null and let the control find
    // its picture by file, name or skin item.
    if (pImage)
        picture->SetImage(pImage, bOwned);
    return picture;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticFromFile(const KxString& fileName)
{
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, GetPictureBackground());
    picture->LoadImageFile(fileName);
    return picture;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStaticByName(const KxString& name, bool bTrySkinArt)
{
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, GetPictureBackground());
    picture->SetImageName(name, bTrySkinArt);
    return picture;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateSkinImageStatic(const KxString& skinSection,
                                                                   const KxString& skinItem)
{
    KxTypedWndPtr<KxImageStatic> picture = CreateImageStatic(nullptr, true, GetPictureBackground());
    picture->SetSkinImage(skinSection, skinItem);
    return picture;
}

KxTypedWndPtr<KxEditCtrl> KxCompositeWnd::CreateEditCtrl(const KxString& text)
{
    KxTypedWndPtr<KxEditCtrl> edit = AddNew<KxEditCtrl>();
    // An empty text leaves the control as it was constructed, without a call of SetText.
    if (!text.IsEmpty())
        edit->SetText(text, 0, false);
    return edit;
}

KxTypedWndPtr<KxProgressCtrl> KxCompositeWnd::CreateProgressCtrl(int nPosition, int nMinimum, int nMaximum)
{
    KxTypedWndPtr<KxProgressCtrl> progress = AddNew<KxProgressCtrl>();
    // The position comes first among the parameters but is set last, after the range it belongs
    // to: CreateProgressCtrl(30, 0, 100) calls SetRange(0, 100) and then SetPos(30). CreateSlider
    // takes its value after the limits.
    progress->SetRange(nMinimum, nMaximum);
    progress->SetPos(nPosition);
    return progress;
}

KxTypedWndPtr<KxTabCtrl> KxCompositeWnd::CreateTabCtrl(int nStyle, int nFontPercent, int nFontWeight)
{
    // The font values are stored before AddNew, so they are in place when the control enters the
    // window.
    auto* pTabs = new KxTabCtrl(nStyle);
    pTabs->m_nFontPercent = nFontPercent;
    pTabs->m_nFontWeightPercent = nFontWeight;
    return AddNew(pTabs);
}

KxTypedWndPtr<KxOptionsReportCtrl> KxCompositeWnd::CreateOptionsReportCtrl()
{
    return AddNew<KxOptionsReportCtrl>(KxRect{});
}

KxTypedWndPtr<KxListReportCtrl> KxCompositeWnd::CreateListReportCtrl()
{
    KxTypedWndPtr<KxListReportCtrl> list = AddNew<KxListReportCtrl>(KxRect{});
    // What remains is a plain bordered list of one column, where one row can be selected at a
    // time. The column's title does not matter, as the header is hidden.
    list->m_bBorder = true;
    list->m_bHeaderVisible = list->m_bGridLines = false;
    list->SetSingleSelection(true);
    list->AddColumn(L"", -1, -1);
    return list;
}

void KxCompositeWnd::CreateListManageWnd(KxTypedWndPtr<KxListManageWnd>& list, IListManageOwner* pOwner)
{
    auto* pList = new KxListManageWnd;
    pList->SetParent(this);
    // The caller's pointer is filled before AddControl and Create, so code that runs during these
    // calls can already use it.
    list = pList;
    AddControl(pList, true);
    pList->Create(this, pOwner);
}

bool KxCompositeWnd::CreateAttachedLabel(const KxWndPtr& control, const KxString& text, uint32_t nStyle)
{
    // One style value carries the font, the vertical position and the place beside the control.
    // The font is taken out here, the place in AttachLabel. A font value that matches none of the
    // cases gives a plain static.
    const uint32_t nFont = nStyle & LABEL_FONT_MASK;
    KxTypedWndPtr<KxStatic> label;
    if (nFont == LABEL_BOLD || nFont == LABEL_BOLD_SEPARATOR)
        label = CreateBoldStatic(text, nFont == LABEL_BOLD_SEPARATOR);
    else
        label = nFont == LABEL_SMALL ? CreateSmallStatic(text) : CreateStatic(text);
    // The bit is set or cleared explicitly, so the result does not depend on the format the static
    // starts with.
    if (nStyle & LABEL_AT_TOP)
        label->m_nFormat &= ~uint32_t(KX_TEXT_MIDDLE);
    else
        label->m_nFormat |= KX_TEXT_MIDDLE;
    return AttachLabel(control, label, nStyle);
}
