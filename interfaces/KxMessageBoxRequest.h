#pragma once

#include <cstddef>

// What a message box shows and, after it was closed, what the user chose. Every text is a block of the shared allocator
// (IKxTools::Alloc) and never null; the dialog service frees and replaces the two results. The side that asks for a box
// defines the constructor and the destructor, which allocate and free the texts.
struct KxMessageBoxRequest
{
    static constexpr int MAX_BUTTONS = 256;

    KxMessageBoxRequest();
    ~KxMessageBoxRequest();
    KxMessageBoxRequest(const KxMessageBoxRequest&) = delete;
    KxMessageBoxRequest& operator=(const KxMessageBoxRequest&) = delete;

    wchar_t* m_pText;
    wchar_t* m_pCaption;
    bool m_bFirstFlag = true;
    bool m_bInputRequest = false;
    wchar_t* m_pCheckText;
    wchar_t* m_pCheckButtonText;
    wchar_t* m_pCheckExtraText;
    bool m_bChecked = false;
    bool m_bReserved = false;
    int m_nButtons = 0;
    wchar_t* m_apButtonTexts[MAX_BUTTONS];
    wchar_t* m_pFirstChoice;
    wchar_t* m_pSecondChoice;
    bool m_bShowInput = false;
    wchar_t* m_pInputDefault;
    bool m_bFirstInputFlag = true;
    bool m_bSecondInputFlag = false;
    int m_nExtraButton = -1;
    wchar_t* m_pExtraButtonText;
    wchar_t* m_pPressedButton;   // written by the dialog service
    wchar_t* m_pInput;           // written by the dialog service
};
static_assert(offsetof(KxMessageBoxRequest, m_pCaption) == 8);
static_assert(offsetof(KxMessageBoxRequest, m_bFirstFlag) == 16);
static_assert(offsetof(KxMessageBoxRequest, m_pCheckText) == 24);
static_assert(offsetof(KxMessageBoxRequest, m_pCheckExtraText) == 40);
static_assert(offsetof(KxMessageBoxRequest, m_bChecked) == 48);
static_assert(offsetof(KxMessageBoxRequest, m_nButtons) == 52);
static_assert(offsetof(KxMessageBoxRequest, m_apButtonTexts) == 56);
static_assert(offsetof(KxMessageBoxRequest, m_pFirstChoice) == 2104);
static_assert(offsetof(KxMessageBoxRequest, m_bShowInput) == 2120);
static_assert(offsetof(KxMessageBoxRequest, m_pInputDefault) == 2128);
static_assert(offsetof(KxMessageBoxRequest, m_bFirstInputFlag) == 2136);
static_assert(offsetof(KxMessageBoxRequest, m_nExtraButton) == 2140);
static_assert(offsetof(KxMessageBoxRequest, m_pExtraButtonText) == 2144);
static_assert(offsetof(KxMessageBoxRequest, m_pPressedButton) == 2152);
static_assert(offsetof(KxMessageBoxRequest, m_pInput) == 2160);
static_assert(sizeof(KxMessageBoxRequest) == 2168);
