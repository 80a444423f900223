#pragma once

#include "KxCoreLib/text/KxBuffer.h"

#include <chrono>

struct _XDisplay;
union _XEvent;

// Asks the program that owns a selection (the clipboard, what is being dragged) for its content, on a small window of
// its own, so that no answer mixes with the events of others. An owner that does not answer, or stops sending, is given
// up.
class CSelectionReader
{
public:
    CSelectionReader();
    ~CSelectionReader();
    CSelectionReader(const CSelectionReader&) = delete;
    CSelectionReader& operator=(const CSelectionReader&) = delete;

    // False when there is nothing of this type. The time, in the X server's clock, tells the owner which content is
    // meant where it had several; 0: what it has now.
    bool Read(const char* pSelection, unsigned long nType, KxBuffer& data, unsigned long nTime = 0);

private:
    using Clock = std::chrono::steady_clock;

    bool WaitForEvent(int nType, _XEvent& event);
    bool WaitForPiece();
    bool ReadPieces(KxBuffer& data);
    unsigned long TakeProperty(KxBuffer& data);

    _XDisplay* m_pDisplay;
    unsigned long m_nWindow = 0;
    unsigned long m_nProperty = 0;   // through which the answer comes
    Clock::time_point m_end;         // when patience ends
};
