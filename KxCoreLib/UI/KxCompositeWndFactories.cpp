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

namespace
{
constexpr int BOLD = 175;   // percent of the normal weight

// Attached labels: which text they are, and whether they stand in the middle of their place.
enum LabelStyle : uint32_t
{
    LABEL_FONT_MASK = 0xF00,
    LABEL_BOLD = 0x100,
    LABEL_BOLD_SEPARATOR = 0x200,
    LABEL_SMALL = 0x300,
    LABEL_AT_TOP = 0x10000
};
}   // namespace

static uint32_t GetPictureBackground()
{
    return KxTools::GetColor(1);
}

template <class T>
static KxTypedWndPtr<T> Adopt(KxCompositeWnd* pParent, T* pControl)
{
    pParent->AddControl(pControl, true);
    return pControl;
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButton(const KxString& text)
{
    auto* pButton = new KxButton;
    pButton->Create(this, text);
    return Adopt(this, pButton);
}

KxTypedWndPtr<KxButton> KxCompositeWnd::CreateButtonEx(const KxString& skinSection, const KxString& skinItem,
                                                       const KxString& text)
{
    KxTypedWndPtr<KxButton> button = CreateButton(text);
    button->SetSkinSection(skinSection);
    button->SetSkinItem(skinItem);
    button->SetTabStop(false);
    return button;
}

KxTypedWndPtr<KxRadio> KxCompositeWnd::CreateRadio(KxRadioArray* pGroup, const KxString& text, int nCheck)
{
    auto* pRadio = new KxRadio(pGroup);
    pRadio->KxButtonBase::Create(this, text);
    pRadio->SetCheck(nCheck, true);
    return Adopt(this, pRadio);
}

KxTypedWndPtr<KxSpinButton> KxCompositeWnd::CreateSpinButton(int nDirection)
{
    auto* pButton = new KxSpinButton(nDirection);
    pButton->KxButtonBase::Create(this, L"");
    return Adopt(this, pButton);
}

KxTypedWndPtr<KxCheckbox> KxCompositeWnd::CreateCheckbox(const KxString& text, int nCheck)
{
    auto* pCheckbox = new KxCheckbox;
    pCheckbox->KxButtonBase::Create(this, text);
    pCheckbox->SetCheck(nCheck);
    return Adopt(this, pCheckbox);
}

KxTypedWndPtr<KxGroupBox> KxCompositeWnd::CreateGroupBox(const KxString& caption)
{
    auto* pGroupBox = new KxGroupBox;
    pGroupBox->Create(IsKindOf("KxControlsWnd") ? KxWndPtr(this) : KxWndPtr(), caption);
    return Adopt(this, pGroupBox);
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateComboBox(bool bDropDownList)
{
    auto* pComboBox = new KxComboBox;
    pComboBox->Create(this, bDropDownList);
    return Adopt(this, pComboBox);
}

KxTypedWndPtr<KxComboBox> KxCompositeWnd::CreateListComboBox()
{
    KxTypedWndPtr<KxComboBox> comboBox = CreateComboBox(true);
    comboBox->SetController(new KxComboBoxListController(comboBox.Get(), true),
                            KxOwnedPtr<KxComboBoxController>::OWNED);
    return comboBox;
}

KxTypedWndPtr<KxSlider> KxCompositeWnd::CreateSlider(int nMinimum, int nMaximum, int nValue, bool bVertical)
{
    auto* pSlider = new KxSlider(bVertical ? KxSlider::VERTICAL_REVERSED : KxSlider::HORIZONTAL);
    pSlider->SetRange(nMinimum, nMaximum);
    pSlider->SetValue(false, nValue);
    pSlider->Create(this);
    return Adopt(this, pSlider);
}

KxTypedWndPtr<KxFilenameWnd> KxCompositeWnd::CreateFilenameWnd(const KxString& path, int nMode, const KxString& filter)
{
    auto* pField = new KxFilenameWnd;
    pField->Create(this, KxFilename(path), nMode, filter);
    return Adopt(this, pField);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStatic(const KxString& text)
{
    return CreateStaticEx(text, false, false, false);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateStaticEx(const KxString& text, bool bCentered, bool bFramed,
                                                       bool bSeparator)
{
    auto* pStatic = new KxStatic;
    pStatic->Create(this, text);
    if (bCentered)
        pStatic->m_nFormat |= KxStatic::CENTER;
    if (bFramed)
        pStatic->m_nOptions |= KxStatic::FRAMED;
    if (bSeparator)
        pStatic->m_nOptions |= KxStatic::SEPARATOR;
    return Adopt(this, pStatic);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBlankStatic()
{
    return CreateStaticEx(L"", false, false, true);
}

KxTypedWndPtr<KxStatic> KxCompositeWnd::CreateBoldStatic(const KxString& text, bool bSeparator)
{
    KxTypedWndPtr<KxStatic> label = CreateStaticEx(text, false, false, bSeparator);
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
    label->m_nFormat |= KxStatic::MIDDLE;
    label->m_nOptions |= KxStatic::NO_UNDERLINE | KxStatic::DROP_DOWN_MARK;
    return label;
}

KxTypedWndPtr<KxImageStatic> KxCompositeWnd::CreateImageStatic(IKxImage* pImage, bool bOwned, uint32_t nBackground)
{
    auto* pPicture = new KxImageStatic;
    pPicture->Create(this);
    pPicture->m_nBackgroundColor = nBackground;
    if (pImage)
        pPicture->SetImage(pImage, bOwned);
    return Adopt(this, pPicture);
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
    auto* pEdit = new KxEditCtrl;
    pEdit->Create(this);
    if (!text.IsEmpty())
        pEdit->SetText(text, 0, false);
    return Adopt(this, pEdit);
}

KxTypedWndPtr<KxProgressCtrl> KxCompositeWnd::CreateProgressCtrl(int nPosition, int nMinimum, int nMaximum)
{
    auto* pProgress = new KxProgressCtrl;
    pProgress->Create(this);
    pProgress->SetRange(nMinimum, nMaximum);
    pProgress->SetPos(nPosition);
    return Adopt(this, pProgress);
}

KxTypedWndPtr<KxTabCtrl> KxCompositeWnd::CreateTabCtrl(int nStyle, int nFontPercent, int nFontWeight)
{
    auto* pTabs = new KxTabCtrl(nStyle);
    pTabs->m_nFontPercent = nFontPercent;
    pTabs->m_nFontWeightPercent = nFontWeight;
    pTabs->Create(this);
    return Adopt(this, pTabs);
}

KxTypedWndPtr<KxOptionsReportCtrl> KxCompositeWnd::CreateOptionsReportCtrl()
{
    auto* pOptions = new KxOptionsReportCtrl;
    pOptions->Create(this, KxRect{});
    return Adopt(this, pOptions);
}

KxTypedWndPtr<KxListReportCtrl> KxCompositeWnd::CreateListReportCtrl()
{
    auto* pList = new KxListReportCtrl;
    pList->Create(this, KxRect{});
    pList->m_bBorder = true;
    pList->m_bHeaderVisible = pList->m_bGridLines = false;
    pList->SetSingleSelection(true);
    pList->AddColumn(L"", -1, -1);
    return Adopt(this, pList);
}

void KxCompositeWnd::CreateListManageWnd(KxTypedWndPtr<KxListManageWnd>& list, IListManageOwner* pOwner)
{
    auto* pList = new KxListManageWnd;
    pList->SetParent(this);
    list = pList;
    AddControl(pList, true);
    pList->Create(this, pOwner);
}

bool KxCompositeWnd::CreateAttachedLabel(const KxWndPtr& control, const KxString& text, uint32_t nStyle)
{
    const uint32_t nFont = nStyle & LABEL_FONT_MASK;
    KxTypedWndPtr<KxStatic> label;
    if (nFont == LABEL_BOLD || nFont == LABEL_BOLD_SEPARATOR)
        label = CreateBoldStatic(text, nFont == LABEL_BOLD_SEPARATOR);
    else
        label = nFont == LABEL_SMALL ? CreateSmallStatic(text) : CreateStatic(text);
    if (nStyle & LABEL_AT_TOP)
        label->m_nFormat &= ~KxStatic::MIDDLE;
    else
        label->m_nFormat |= KxStatic::MIDDLE;
    return AttachLabel(control, label, nStyle);
}
