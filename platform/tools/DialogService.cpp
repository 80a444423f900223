/*
 * Shows message boxes, wait messages and path choosers where there is a display, and falls back to
 * standard error or an empty path where there is none. Results go back as texts from
 * CreateSharedText, either returned or stored in the request in place of the old ones. Button ids
 * and their translated texts are matched through one table, which serves both directions.
 */
#include "platform/tools/DialogService.h"

#include "interfaces/KxMessageBoxRequest.h"
#include "interfaces/KxStringText.h"
#include "platform/text/Utf8.h"
#include "platform/tools/Language.h"
#include "platform/tools/ProcessRecord.h"
#include "platform/tools/SharedText.h"
#include "platform/tools/Tools.h"
#include "platform/tools/dialogs/FileChooser.h"
#include "platform/tools/dialogs/MessageBox.h"
#include "platform/tools/dialogs/WaitBox.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace
{

struct Button
{
    uint32_t m_nId;
    const wchar_t* m_pText;
};

// The texts are the keys given to Language::Translate, so a changed spelling here also needs its
// translations changed.
constexpr Button BUTTONS[] = {{1, L"OK"},     {2, L"Cancel"}, {3, L"Abort"}, {4, L"Retry"},
                              {5, L"Ignore"}, {6, L"Yes"},    {7, L"No"}};

// The old text is freed before the new one is made, so text must not point into it. pText must be
// null or come from malloc.
void Replace(wchar_t*& pText, std::wstring_view text)
{
    std::free(pText);
    pText = CreateSharedText(text);
}

// Without a display.
class WaitMessage final : public IKxWaitMessage
{
public:
    // The delay counts from construction, on a clock that does not jump when the system time is
    // set.
    WaitMessage(const wchar_t* pText, int nDelayMs)
        : m_text(pText ? pText : L""), m_due(std::chrono::steady_clock::now() + std::chrono::milliseconds(nDelayMs))
    {
    }

    void Update(const wchar_t* pText, const wchar_t*, int) override
    {
        // Nothing is printed until an Update comes after the delay, and then only once. Work that
        // ends sooner stays silent.
        if (m_bShown || std::chrono::steady_clock::now() < m_due)
            return;
        m_bShown = true;
        std::fprintf(stderr, "%s\n", ToUTF8(pText && *pText ? pText : m_text).c_str());
    }

private:
    const std::wstring m_text;
    const std::chrono::steady_clock::time_point m_due;
    bool m_bShown = false;
};

}   // namespace

static bool HasDisplay()
{
    return Tools::Get().GetDisplayService(true);
}

void DialogService::ShowMessageBox(KxMessageBoxRequest* pRequest, bool)
{
    // Built even if it is never shown, because the answer and the input are read from it in either
    // case. The conditions below run in order, so Ask is reached only with a display and on the
    // main thread.
    MessageBox box(*pRequest);
    // Only the main thread can run the windows; without it or a display the message is told, and taken as closed.
    if (!HasDisplay() || !IsMainThread() || !box.Ask())
        std::fprintf(stderr, "%s: %s\n", ToUTF8(pRequest->m_pCaption).c_str(), ToUTF8(pRequest->m_pText).c_str());
    Replace(pRequest->m_pPressedButton, box.GetAnswer());
    Replace(pRequest->m_pInput, box.GetInput());
}

IKxWaitMessage* DialogService::CreateWaitMessage(const wchar_t* pText, int nDelayMs, int, bool, int, int,
                                                 IKxWaitMessageCallback* pCallback, int, int)
{
    // Only the box receives the callback; the printed message has no way to call it.
    if (HasDisplay())
        return new WaitBox(pText, nDelayMs, pCallback);
    return new WaitMessage(pText, nDelayMs);
}

static wchar_t* Browse(Choose what, unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pStart,
                       const wchar_t* pFilter)
{
    // Without a display no chooser runs and the path is empty.
    return CreateSharedText(HasDisplay() ? ChoosePath(what, nOwner, pTitle, pStart, pFilter) : std::wstring());
}

wchar_t* DialogService::BrowseForFolder(unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pFolder, bool)
{
    return Browse(Choose::Folder, nOwner, pTitle, pFolder, nullptr);
}

wchar_t* DialogService::BrowseForFileInFolder(unsigned long nOwner, const wchar_t* pFolder, const wchar_t* pTitle, bool,
                                              const wchar_t* pFilter)
{
    // The public methods order title and start differently from each other, so check the order
    // when changing these calls.
    return Browse(Choose::File, nOwner, pTitle, pFolder, pFilter);
}

wchar_t* DialogService::BrowseForFile(unsigned long nOwner, const wchar_t* pName, const wchar_t* pTitle,
                                      const wchar_t* pFilter)
{
    return Browse(Choose::File, nOwner, pTitle, pName, pFilter);
}

wchar_t* DialogService::GetButtonText(uint32_t nButton)
{
    for (const Button& button : BUTTONS)
        if (button.m_nId == nButton)
            return CreateSharedText(Language::Translate(button.m_pText));
    // An unknown id gives an empty text.
    return CreateSharedText(std::wstring_view());
}

// Compares with the translated texts, so the language must be the one in which the button's text
// was made. With no match the result is 0, which is no button's id.
int DialogService::GetButtonId(const KxString& text)
{
    for (const Button& button : BUTTONS)
        if (Language::Translate(button.m_pText) == GetKxStringText(text))
            return static_cast<int>(button.m_nId);
    return 0;
}

void DialogService::SetMessageBoxStyle(KxMessageBoxRequest* pRequest, uint32_t nStyle, uint32_t nFirst,
                                       uint32_t nSecond)
{
    // Also the index of the next text to write, so it must start at 0. Style 0 ends with one
    // button, nFirst, and any other style with two.
    pRequest->m_nButtons = 0;
    for (const uint32_t nButton : {nFirst, nSecond})
    {
        wchar_t*& pText = pRequest->m_apButtonTexts[pRequest->m_nButtons++];
        // The request owns its button texts, and the old one would leak if it were just
        // overwritten.
        std::free(pText);
        pText = GetButtonText(nButton);
        if (nStyle == 0)
            return;
    }
}
