/*
 * Declares the dialogs offered through IKxDialogService, whose message box calls read their input
 * from a request and write results back into it.
 */
#pragma once

#include "interfaces/IKxDialogService.h"

// Without windows a message goes to standard error, and the answer is the one that closing its box would give.
class DialogService final : public IKxDialogService
{
public:
    // pRequest must not be null. Its earlier answer and input texts are freed and replaced.
    void ShowMessageBox(KxMessageBoxRequest* pRequest, bool bModal) override;
    IKxWaitMessage* CreateWaitMessage(const wchar_t* pText, int nDelayMs, int nThird, bool bFlag, int nFifth,
                                      int nSixth, IKxWaitMessageCallback* pCallback, int nEighth, int nNinth) override;
    wchar_t* BrowseForFolder(unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pFolder, bool bFlag) override;
    wchar_t* BrowseForFileInFolder(unsigned long nOwner, const wchar_t* pFolder, const wchar_t* pTitle, bool bFlag,
                                   const wchar_t* pFilter) override;
    wchar_t* BrowseForFile(unsigned long nOwner, const wchar_t* pName, const wchar_t* pTitle,
                           const wchar_t* pFilter) override;
    // The result can be released with free(), as SetMessageBoxStyle does when it replaces one.
    wchar_t* GetButtonText(uint32_t nButton) override;
    int GetButtonId(const KxString& text) override;
    // Sets the number of buttons and their texts, and leaves unused entries as they were.
    void SetMessageBoxStyle(KxMessageBoxRequest* pRequest, uint32_t nStyle, uint32_t nFirst, uint32_t nSecond) override;
};
