#pragma once

class KxString;

// Reads "start-end" into two numbers of milliseconds, kept as text. A part with a colon is a time such as "1:30";
// without a '-' the text is the end alone. An offset above 0 is added to the start, a maximum length above 0 limits the
// end. False for an empty text.
bool ParseTimeRange(const KxString& text, KxString& start, KxString& end, double fStartOffset, double fMaximumLength);
