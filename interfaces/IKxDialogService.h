#pragma once

#include <cstdint>

class KxString;
struct KxMessageBoxRequest;

// Told when the user presses Cancel, on any thread.
class IKxWaitMessageCallback
{
public:
    virtual void OnCancel() = 0;

protected:
    ~IKxWaitMessageCallback() = default;
};

// A message with a Cancel button that stands while something takes time. Its maker's caller deletes it.
class IKxWaitMessage
{
public:
    virtual ~IKxWaitMessage() = default;
    virtual void Update(const wchar_t* pText, const wchar_t* pDetail, int nPercent) = 0;
};

// Message boxes and choosers. Calls return when the box is closed; returned texts belong to the caller, who frees them
// with IKxTools::Free.
class IKxDialogService
{
public:
    virtual void Reserved0() {}
    virtual void Reserved1() {}
    virtual void ShowMessageBox(KxMessageBoxRequest* pRequest, bool bModal) = 0;
    // Shown once nDelayMs have passed. The callback may be null.
    virtual IKxWaitMessage* CreateWaitMessage(const wchar_t* pText, int nDelayMs, int nThird, bool bFlag, int nFifth,
                                              int nSixth, IKxWaitMessageCallback* pCallback, int nEighth,
                                              int nNinth) = 0;
    // Empty when cancelled.
    virtual wchar_t* BrowseForFolder(unsigned long nOwner, const wchar_t* pTitle, const wchar_t* pFolder,
                                     bool bFlag) = 0;
    virtual wchar_t* BrowseForFileInFolder(unsigned long nOwner, const wchar_t* pFolder, const wchar_t* pTitle,
                                           bool bFlag, const wchar_t* pFilter) = 0;
    virtual wchar_t* BrowseForFile(unsigned long nOwner, const wchar_t* pName, const wchar_t* pTitle,
                                   const wchar_t* pFilter) = 0;
    virtual void Reserved7() {}
    virtual void Reserved8() {}
    virtual void Reserved9() {}
    virtual void Reserved10() {}
    virtual void Reserved11() {}
    virtual wchar_t* GetButtonText(uint32_t nButton) = 0;   // 1 OK, 2 Cancel, 6 Yes, 7 No
    virtual int GetButtonId(const KxString& text) = 0;      // the way back
    // nStyle: 0 OK, 1 OK and Cancel, 4 Yes and No. The two ids name the buttons.
    virtual void SetMessageBoxStyle(KxMessageBoxRequest* pRequest, uint32_t nStyle, uint32_t nFirst,
                                    uint32_t nSecond) = 0;

protected:
    ~IKxDialogService() = default;
};
