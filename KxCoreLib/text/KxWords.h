#pragma once

#include "KxCoreLib/text/KxArray.h"
#include "KxCoreLib/text/KxDigits.h"
#include "KxCoreLib/text/KxString.h"

// What a piece of a split text is.
enum class KxWordKind
{
    NONE = 0,
    SPACE = 1,
    WORD = 2,
    DIGITS = 3,
    OTHER = 4,   // one character of its own
};

// Decides which characters a word begins and goes on with. Without state, made on the stack where it is used.
class KxStringGetLeadingCharacters
{
public:
    // Whether the character belongs to the word, after so many others of the word. It may look at the next one.
    virtual bool IsLeadingCharacter(const wchar_t* pChar, int nIndexInWord) = 0;

protected:
    ~KxStringGetLeadingCharacters() = default;
};

class KxStringLeadingAlphaCharacters final : public KxStringGetLeadingCharacters
{
public:
    bool IsLeadingCharacter(const wchar_t* pChar, int nIndexInWord) override;
};

// Letters, also when an apostrophe or a dash joins them: "don't", "well-known".
class KxStringLeadingWordCharacters final : public KxStringGetLeadingCharacters
{
public:
    bool IsLeadingCharacter(const wchar_t* pChar, int nIndexInWord) override;
};

// Tests for runs of digits and of white space.
struct KxStringIsLeadingDigit
{
    bool operator()(const wchar_t* pChar) const { return KxStringGlobals::IsDigit(*pChar); }
};

struct KxStringIsLeadingSpace
{
    bool operator()(const wchar_t* pChar) const { return KxStringGlobals::IsSpace(*pChar); }
};

// Collects a longest common subsequence of two texts, ignoring case, in memory that grows with the second text only.
class KxStringCommonSubsequence
{
public:
    // Appends what the parts [aStart, aEnd) and [bStart, bEnd) have in common, as the first text writes it.
    void Collect(const wchar_t* pA, int nAStart, int nAEnd, const wchar_t* pB, int nBStart, int nBEnd);
    const KxString& GetResult() const { return m_result; }

private:
    KxString m_result;
    KxNumberArray<int> m_forward;
    KxNumberArray<int> m_backward;
};
