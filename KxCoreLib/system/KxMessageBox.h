#pragma once

#include "KxCoreLib/text/KxString.h"

#include <cstdint>

// Modal boxes of the dialog service, called on the thread that owns the user interface. Without the service no box
// appears. Style 0 shows the first button alone, any other one both; Escape and the cross press the last that there is.
// Button ids: 1 OK, 2 Cancel, 6 Yes, 7 No.

void KxMessageBox(const wchar_t* pText, const wchar_t* pCaption, const KxString& checkText = KxString(),
                  bool bChecked = false, bool bFirstFlag = false);

// The id of the pressed button; the second one without the service.
int KxMessageBoxEx(const wchar_t* pText, const wchar_t* pCaption, uint32_t nStyle, uint32_t nFirstId,
                   uint32_t nSecondId, const KxString& checkText, uint32_t nCheckButtonId, bool bChecked,
                   uint32_t nExtraButtonId, int nExtraValue, const KxString& checkExtraText);

bool KxYesNoBox(const wchar_t* pQuestion, const wchar_t* pCaption);   // without the service the answer is no

// 1 when the box was closed with nOkId, and result holds what was entered; otherwise 2.
int KxInputBox(KxString& result, const KxString& text, const KxString& caption, const KxString& fallback,
               uint32_t nStyle, uint32_t nOkId, uint32_t nSecondId, bool bFirstInputFlag, bool bSecondInputFlag);

// Whether the first choice was taken.
bool KxChoiceBox(const KxString& text, const KxString& caption, const KxString& firstChoice,
                 const KxString& secondChoice);
