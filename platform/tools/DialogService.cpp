#include "platform/tools/DialogService.h"

#include "interfaces/KxMessageBoxRequest.h"
#include "interfaces/KxStringText.h"
#include "platform/text/Utf8.h"
#include "platform/tools/SharedText.h"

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
    std::wstring_view m_text;
};

constexpr Button BUTTONS[] = {{1, L"OK"},     {2, L"Cancel"}, {3, L"Abort"}, {4, L"Retry"},
                              {5, L"Ignore"}, {6, L"Yes"},    {7, L"No"}};

void Replace(wchar_t*& pText, std::wstring_view text)
{
    std::free(pText);
    pText = CreateSharedText(text);
}

class WaitMessage final : public IKxWaitMessage
{
public:
    WaitMessage(const wchar_t* pText, int nDelayMs)
        : m_strText(pText ? pText : L""), m_due(std::chrono::steady_clock::now() + std::chrono::milliseconds(nDelayMs))
    {
    }

    void Update(const wchar_t* pText, const wchar_t*, int) override
    {
        if (m_bShown || std::chrono::steady_clock::now() < m_due)
            return;
        m_bShown = true;
        std::fprintf(stderr, "%s\n", ToUTF8(pText && *pText ? pText : m_strText).c_str());
    }

private:
    const std::wstring m_strText;
    const std::chrono::steady_clock::time_point m_due;
    bool m_bShown = false;
};

}   // namespace

void DialogService::ShowMessageBox(KxMessageBoxRequest* pRequest, bool)
{
    std::fprintf(stderr, "%s: %s\n", ToUTF8(pRequest->m_pCaption).c_str(), ToUTF8(pRequest->m_pText).c_str());
    // Closing a box declines what it asks, and the last button is the one that declines.
    const int buttons = std::clamp(pRequest->m_nButtons, 0, KxMessageBoxRequest::MAX_BUTTONS);
    Replace(pRequest->m_pPressedButton, buttons > 0 ? pRequest->m_apButtonTexts[buttons - 1] : L"OK");
    Replace(pRequest->m_pInput, L"");
}

IKxWaitMessage* DialogService::CreateWaitMessage(const wchar_t* pText, int nDelayMs, int, bool, int, int,
                                                 IKxWaitMessageCallback*, int, int)
{
    return new WaitMessage(pText, nDelayMs);
}

wchar_t* DialogService::BrowseForFolder(unsigned long, const wchar_t*, const wchar_t*, bool)
{
    return CreateSharedText(std::wstring_view());
}

wchar_t* DialogService::BrowseForFileInFolder(unsigned long, const wchar_t*, const wchar_t*, bool, const wchar_t*)
{
    return CreateSharedText(std::wstring_view());
}

wchar_t* DialogService::BrowseForFile(unsigned long, const wchar_t*, const wchar_t*, const wchar_t*)
{
    return CreateSharedText(std::wstring_view());
}

wchar_t* DialogService::GetButtonText(uint32_t nButton)
{
    for (const Button& button : BUTTONS)
        if (button.m_nId == nButton)
            return CreateSharedText(button.m_text);
    return CreateSharedText(std::wstring_view());
}

int DialogService::GetButtonId(const KxString& strText)
{
    for (const Button& button : BUTTONS)
        if (button.m_text == GetKxStringText(strText))
            return static_cast<int>(button.m_nId);
    return 0;
}

void DialogService::SetMessageBoxStyle(KxMessageBoxRequest* pRequest, uint32_t nStyle, uint32_t nFirst,
                                       uint32_t nSecond)
{
    pRequest->m_nButtons = 0;
    for (const uint32_t button : {nFirst, nSecond})
    {
        wchar_t*& text = pRequest->m_apButtonTexts[pRequest->m_nButtons++];
        std::free(text);
        text = GetButtonText(button);
        if (nStyle == 0)
            return;
    }
}
