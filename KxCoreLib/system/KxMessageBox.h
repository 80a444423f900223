#pragma once

#include <cstdint>

class KxString;

// Modal boxes of the dialog service, called on the thread that owns the user interface. Without the service no box
// appears. Button ids: 1 OK, 6 Yes, 7 No; styles: 0 OK, 4 Yes and No.

void KxMessageBox(const wchar_t* pText, const wchar_t* pCaption, const KxString& strCheckText, bool bChecked,
                  bool bFirstFlag);

// The id of the pressed button; the second one without the service.
int KxMessageBoxEx(const wchar_t* pText, const wchar_t* pCaption, uint32_t nStyle, uint32_t nFirstId,
                   uint32_t nSecondId, const KxString& strCheckText, uint32_t nCheckButtonId, bool bChecked,
                   uint32_t nExtraButtonId, int nExtraValue, const KxString& strCheckExtraText);

// 1 when the box was closed with nOkId, and strResult holds what was entered; otherwise 2.
int KxInputBox(KxString& strResult, const KxString& strText, const KxString& strCaption, const KxString& strDefault,
               uint32_t nStyle, uint32_t nOkId, uint32_t nSecondId, bool bFirstInputFlag, bool bSecondInputFlag);

// Whether the first choice was taken.
bool KxChoiceBox(const KxString& strText, const KxString& strCaption, const KxString& strFirstChoice,
                 const KxString& strSecondChoice);
