#pragma once

#include "KxCoreLib/text/KxString.h"
#include "interfaces/KxGeometry.h"

#include <compare>

class KxEditCtrlData;
class KxEditCtrlToken;

// A place in the content of an edit control: an index into the text of a token. With mark-up that is an index into the
// mark-up, not into what is seen.
class KxEditCtrlPosition
{
public:
    enum Unit : int
    {
        WHOLE_TEXT,
        WORD,
        WORD_AND_SPACE,
        LINE,
    };
    enum StepFlags : unsigned
    {
        PLAIN_STEP = 1,
        OVER_FIELDS = 2,   // the end of a field may be stepped over
    };

    explicit KxEditCtrlPosition(KxEditCtrlData* pOwner = nullptr) : m_pOwner(pOwner) {}

    void Reset();
    bool IsValid() const;
    void Validate();   // an invalid position becomes the start of the text
    KxEditCtrlToken* GetToken() const;
    KxString GetTokenText() const;
    int GetTokenLength() const;
    void SetTokenText(const KxString& text);
    bool IsAtStart() const;
    bool IsAtTokenEnd() const;
    bool IsAtEnd() const;
    int Compare(const KxEditCtrlPosition& other) const;
    bool operator==(const KxEditCtrlPosition& other) const { return Compare(other) == 0; }
    std::strong_ordering operator<=>(const KxEditCtrlPosition& other) const { return Compare(other) <=> 0; }

    // Moving (KxEditCtrlPositionSteps.cpp)
    bool Step(int nDirection, unsigned nFlags = 0);   // one character forward or back
    bool StepToken(int nDirection);
    void MoveToStart(int nUnit);
    void MoveToEnd(int nUnit);
    void MoveToLineEdge(bool bEnd);
    bool SetFromPoint(KxPoint point, bool bAddScroll = true, bool bClamp = true, bool bAllPieces = false);
    bool SetToPieceAt(KxPoint point) { return SetFromPoint(point, true, false, true); }   // false beside the text
    void MoveToPiece();   // before the character that the last hit test found

    // Deleting (KxEditCtrlSelectionDelete.cpp)
    bool DeleteChar(int nDirection);
    bool DeleteToken(int nDirection);

    int m_nToken = -1;
    int m_nOffset = -1;
    int m_nPiece = -1;   // the drawn piece that the last hit test found
    KxEditCtrlData* m_pOwner;
};

// Caret and anchor; the text between them, in either order, is selected.
class KxEditCtrlSelection
{
public:
    enum Which : int
    {
        CARET = 1,
        ANCHOR = 2,
        BOTH = 3,   // which clears the selection
    };

    explicit KxEditCtrlSelection(KxEditCtrlData* pOwner = nullptr) : m_caret(pOwner), m_anchor(pOwner), m_pOwner(pOwner)
    {
    }

    void Reset();
    void Validate();
    bool HasSelection(bool* pAll = nullptr) const;
    const KxEditCtrlPosition& GetStart() const { return m_caret < m_anchor ? m_caret : m_anchor; }
    const KxEditCtrlPosition& GetEnd() const { return m_caret < m_anchor ? m_anchor : m_caret; }

    // Each move scrolls what moved into view (KxEditCtrlSelection.cpp)
    bool Step(int nDelta, int nWhich, bool bScroll = true, unsigned nFlags = 0);
    bool StepBy(int nCount, int nWhich, unsigned nFlags = 0);
    void SetPosition(const KxEditCtrlPosition& position, int nWhich);
    bool SetFromPoint(KxPoint point, bool bAddScroll, int nWhich, bool bAllPieces = false);
    void MoveToStart(int nUnit, int nWhich);
    void MoveToEnd(int nUnit, int nWhich);

    // Deleting (KxEditCtrlSelectionDelete.cpp)
    bool DeleteChars(int nDirection);
    void DeleteRange();   // what is selected, without telling anybody

    KxEditCtrlPosition m_caret;
    KxEditCtrlPosition m_anchor;
    KxEditCtrlData* m_pOwner;
};
