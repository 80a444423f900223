/*
 * Each box function follows one path: get the dialog service, or answer with a fixed value when
 * there is none; copy the texts into a request on the stack; let Show run the modal box; read the
 * answer from the same request. The request owns its texts: its constructor allocates all of them,
 * SetText replaces one, and its destructor frees them. The service reports the pressed button by
 * its text, so the functions that need the answer compare texts or have the service turn the text
 * back into an id.
 */
#include "KxCoreLib/system/KxMessageBox.h"

#include "KxCoreLib/system/KxHandlerScope.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDialogService.h"
#include "interfaces/KxMessageBoxRequest.h"

#include <utility>

// Every text of a request, from the first to the last.
template <class FUNCTION>
static void ForEachText(KxMessageBoxRequest& request, FUNCTION&& function)
{
    // The addresses are listed, not the pointers, so that the function gets the field itself and
    // can assign to it. A new text field of the request belongs in one of these lists, or it is
    // neither allocated nor freed here.
    for (wchar_t** ppText : {&request.m_pText, &request.m_pCaption, &request.m_pCheckText, &request.m_pCheckButtonText,
                             &request.m_pCheckExtraText})
        function(*ppText);
    for (wchar_t*& pText : request.m_apButtonTexts)
        function(pText);
    for (wchar_t** ppText : {&request.m_pFirstChoice, &request.m_pSecondChoice, &request.m_pInputDefault,
                             &request.m_pExtraButtonText, &request.m_pPressedButton, &request.m_pInput})
        function(*ppText);
}

KxMessageBoxRequest::KxMessageBoxRequest()
{
    ForEachText(*this, [](wchar_t*& pText) { pText = DllStrDup(L""); });
}

KxMessageBoxRequest::~KxMessageBoxRequest()
{
    // Frees what each pointer holds at the end, replaced texts included, so whatever is put into a
    // field must suit DllFree.
    ForEachText(*this, [](wchar_t* pText) { DllFree(pText); });
}

static void SetText(wchar_t*& pText, const wchar_t* pNew)
{
    // The copy is made before the old text is freed, so pNew may point into the very text it
    // replaces.
    DllFree(std::exchange(pText, DllStrDup(pNew)));
}

static void SetButtonText(wchar_t*& pText, IKxDialogService* pDialogs, uint32_t nButton)
{
    SetText(pText, TakeDllText(pDialogs->GetButtonText(nButton)));   // no text of a request may be null
}

static void Show(IKxDialogService* pDialogs, KxMessageBoxRequest& request)
{
    // Has to be a named object: it then lasts until ShowMessageBox returns, where a temporary
    // would end before the box opens.
    const KxForeignLoopScope scope;
    pDialogs->ShowMessageBox(&request, true);
}

void KxMessageBox(const wchar_t* pText, const wchar_t* pCaption, const KxString& checkText, bool bChecked,
                  bool bFirstFlag)
{
    IKxDialogService* pDialogs = KxTools::GetDialogService(true);
    if (!pDialogs)
        return;
    KxMessageBoxRequest request;
    SetText(request.m_pText, pText);
    SetText(request.m_pCaption, pCaption);
    request.m_bFirstFlag = bFirstFlag;
    // Style 0 shows one button only, so OK stands in both places.
    pDialogs->SetMessageBoxStyle(&request, 0, 1, 1);
    if (!checkText.IsEmpty())
    {
        SetText(request.m_pCheckText, checkText);
        request.m_bChecked = bChecked;
    }
    Show(pDialogs, request);
}

int KxMessageBoxEx(const wchar_t* pText, const wchar_t* pCaption, uint32_t nStyle, uint32_t nFirstId,
                   uint32_t nSecondId, const KxString& checkText, uint32_t nCheckButtonId, bool bChecked,
                   uint32_t nExtraButtonId, int nExtraValue, const KxString& checkExtraText)
{
    IKxDialogService* pDialogs = KxTools::GetDialogService(true);
    if (!pDialogs)
        return int(nSecondId);
    KxMessageBoxRequest request;
    SetText(request.m_pText, pText);
    SetText(request.m_pCaption, pCaption);
    pDialogs->SetMessageBoxStyle(&request, nStyle, nFirstId, nSecondId);
    if (!checkText.IsEmpty())
    {
        SetText(request.m_pCheckText, checkText);
        SetButtonText(request.m_pCheckButtonText, pDialogs, nCheckButtonId);
        SetText(request.m_pCheckExtraText, checkExtraText);
        request.m_bChecked = bChecked;
    }
    // Below 1 there is no extra button, and nExtraButtonId is not looked at.
    if (nExtraValue >= 1)
    {
        request.m_nExtraButton = nExtraValue;
        SetButtonText(request.m_pExtraButtonText, pDialogs, nExtraButtonId);
    }
    Show(pDialogs, request);
    return pDialogs->GetButtonId(request.m_pPressedButton);
}

bool KxYesNoBox(const wchar_t* pQuestion, const wchar_t* pCaption)
{
    constexpr uint32_t YES_NO = 4;
    constexpr int ID_YES = 6;
    constexpr int ID_NO = 7;
    // No is the second id, which KxMessageBoxEx also returns without a service, so the comparison
    // then gives false.
    return KxMessageBoxEx(pQuestion, pCaption, YES_NO, ID_YES, ID_NO, L"", 0, false, 0, 0, L"") == ID_YES;
}

int KxInputBox(KxString& result, const KxString& text, const KxString& caption, const KxString& fallback,
               uint32_t nStyle, uint32_t nOkId, uint32_t nSecondId, bool bFirstInputFlag, bool bSecondInputFlag)
{
    IKxDialogService* pDialogs = KxTools::GetDialogService(true);
    if (!pDialogs)
        return 2;
    KxMessageBoxRequest request;
    SetText(request.m_pText, text);
    SetText(request.m_pCaption, caption);
    pDialogs->SetMessageBoxStyle(&request, nStyle, nOkId, nSecondId);
    request.m_bShowInput = true;
    SetText(request.m_pInputDefault, fallback);
    request.m_bFirstInputFlag = bFirstInputFlag;
    request.m_bInputRequest = true;
    request.m_bSecondInputFlag = bSecondInputFlag;
    Show(pDialogs, request);

    // Any text but that of button nOkId counts as cancelled, and result keeps its former value.
    if (TakeDllText(pDialogs->GetButtonText(nOkId)) != request.m_pPressedButton)
        return 2;
    result = request.m_pInput;
    return 1;
}

bool KxChoiceBox(const KxString& text, const KxString& caption, const KxString& firstChoice,
                 const KxString& secondChoice)
{
    IKxDialogService* pDialogs = KxTools::GetDialogService(true);
    if (!pDialogs)
        return false;
    KxMessageBoxRequest request;
    SetText(request.m_pText, text);
    SetText(request.m_pCaption, caption);
    // The buttons are named here directly, without SetMessageBoxStyle; m_nButtons is the slot to
    // fill and moves on with each choice.
    for (const KxString& choice : {firstChoice, secondChoice})
        SetText(request.m_apButtonTexts[request.m_nButtons++], choice);
    SetText(request.m_pFirstChoice, firstChoice);
    SetText(request.m_pSecondChoice, secondChoice);
    Show(pDialogs, request);
    // Compared by text, so with two equal choices either button answers true.
    return firstChoice == request.m_pPressedButton;
}
