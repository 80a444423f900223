#pragma once

#include "KxCoreLib/formats/CEditedText.h"
#include "KxCoreLib/text/KxStringMap.h"

#include <cstdint>
#include <memory>

// An XML document: one text, and beside it an index of its elements with their places in that text. Everything else
// (text, comments, instructions) is found again by scanning between the elements. Editing changes the text in place
// and the index with it, so element positions stay valid for as long as their element exists. One thread at a time.
//
// Reading never stops at an error: the first one becomes the result text, and an element without an end tag ends after
// its start tag. An element is named by its position; 0 is none, and as a parent the top level.
class KxXMLDocument
{
public:
    enum NodeType : int
    {
        END_OF_TEXT = -2,
        ERROR_NODE = -1,
        END_TAG = 0,
        ELEMENT = 1,
        TEXT = 2,
        WHITE_SPACE = 4,
        CDATA = 8,
        PROCESSING_INSTRUCTION = 16,
        COMMENT = 32,
        DOCTYPE = 64,
        STRAY_END_TAG = 128,   // these two only as found nodes
        UNRECOGNISED = 32768,
    };
    enum WritingFlags : unsigned
    {
        AS_CDATA = 1,
        NO_LINE_ENDS = 2,
        BLANK_BEFORE_SLASH = 4,
        START_TAG_ONLY = 16,
        ESCAPE_QUOTES = 0x100,
        ADD_BEFORE = 0x2000,   // the current element or node instead of after it
        ADD_AS_CHILD = 0x4000,
    };
    enum DocumentFlags : unsigned
    {
        EDITED = 2,
        IGNORE_CASE = 8,   // of names, from the next text that is set
    };

    struct CElementRecord
    {
        enum Flags : uint32_t
        {
            FREE = 0x20000,
            FIRST_CHILD = 0x80000,
            NOT_ENDED = 0x100000,
            ERROR_INSIDE = 0x200000,
            NOT_WELL_FORMED = 0x800000,   // of record 0, which stands for the whole text
        };

        int m_nStart;    // of the start tag
        int m_nLength;   // up to the end of the end tag, or of the start tag when there is no other
        int m_nStartTagLength;
        int m_nEndTagLength;
        uint32_t m_nFlags;
        int m_nParent;
        int m_nFirstChild;
        int m_nNext;       // the next sibling; in a free record the next free one
        int m_nPrevious;   // the previous sibling; the first child holds the last one

        int GetEnd() const { return m_nStart + m_nLength; }
        int GetContentStart() const { return m_nStart + m_nStartTagLength; }
        int GetContentEnd() const { return GetEnd() - m_nEndTagLength; }
        bool IsSingleTag() const { return m_nStartTagLength == m_nLength; }
    };

    // A cursor over a text. The token is what was read last, without its quotes.
    struct CTokenScanner
    {
        const wchar_t* m_pText = nullptr;
        int m_nNext = 0;
        int m_nEnd = 0;
        unsigned m_nFlags = 0;   // of the document
        int m_nTokenStart = 0;
        int m_nTokenEnd = 0;
        bool m_bQuoted = false;
        int m_nAttributeStart = 0;   // where a found attribute's name begins,
        int m_nAttributeGap = 0;     // and where the token before it ended
    };

    struct CScannedNode
    {
        int m_nStart = 0;
        int m_nLength = 0;
        int m_nNameStart = 0;   // of tags and instructions
        int m_nNameLength = 0;
        bool m_bEmptyTag = false;            // "/>"
        const wchar_t* m_pFault = nullptr;   // of an error node: what is wrong
        bool m_bUnterminated = false;
    };

    // What a step of writing inserts, and where.
    struct CInsertContext
    {
        int m_nOffset;   // in: of the current node; out: of the markup
        int m_nLength;   // in: of the current node, or 0; out: of the markup without line ends
        unsigned m_nFlags;
        KxString m_markup;   // grows by what has to go in with it
        bool m_bReplacesContent = false;
    };

    // The document (KxXMLDocument.cpp, KxXMLDocumentFile.cpp)
    explicit KxXMLDocument(const wchar_t* pText = nullptr);
    ~KxXMLDocument();
    KxXMLDocument(const KxXMLDocument&) = delete;
    KxXMLDocument& operator=(const KxXMLDocument&) = delete;
    void Copy(const KxXMLDocument& other);
    bool SetDocument(const wchar_t* pText);   // whether it is well-formed
    bool SetDocument(const KxString& text);
    bool LoadFile(const wchar_t* pName);
    bool SaveFile(const KxString& fileName) const;
    bool IsWellFormed() const;
    const KxString& GetText() const { return m_text.Get(); }
    const KxString& GetResult() const { return m_result; }   // the first error of the last parse
    unsigned GetFlags() const { return m_nFlags; }
    void SetFlags(unsigned nFlags) { m_nFlags = nFlags; }
    static KxString GetDeclaredEncoding(const wchar_t* pText);

    // The position (KxXMLDocumentNavigation.cpp, KxXMLDocumentPath.cpp, KxXMLDocumentSavedPositions.cpp). A path is a
    // name or several with '/' between them; null or "" is the next element of any name. What is not found leaves the
    // position as it is.
    int GetParent() const { return m_nParent; }
    int GetCurrent() const { return m_nCurrent; }
    int GetChild() const { return m_nChild; }
    int GetNodeType() const { return m_node.m_nLength ? m_node.m_nType : m_nCurrent ? ELEMENT : 0; }
    bool FindElement(const wchar_t* pPath);
    bool FindChildElement(const wchar_t* pPath, bool bReset = false);
    bool EnterElement();
    bool LeaveElement();
    bool FindPrevElement(const wchar_t* pName);
    bool FindPrevChildElement(const wchar_t* pName);
    int FindNode(int nTypes);   // the next of these types (0: any) at this level; 0 when there is none
    int FindPathPosition(int nParent, int nCurrent, const wchar_t* pPath) const;
    int FindPrevPosition(int nParent, int nCurrent, const wchar_t* pName) const;
    KxString GetElementPath(int nPosition) const;
    bool SavePosition(const wchar_t* pName);
    bool RestorePosition(const wchar_t* pName);

    // Reading (KxXMLDocumentReading.cpp)
    KxString GetNodeName() const;
    KxString GetElementName(int nPosition) const;
    KxString GetAttribute(int nPosition, const wchar_t* pName) const;
    KxString GetAttributeName(int nIndex) const;
    KxString GetChildAttribute(const wchar_t* pPath, const wchar_t* pName);
    bool GetAttributeSpan(const wchar_t* pName, int& nStart, int& nLength, int& nValueStart, int& nValueLength) const;
    KxString GetElementData(int nPosition) const;   // empty for an element with child elements
    KxString GetChildData(const wchar_t* pPath);
    KxString GetDataByPath(const wchar_t* pPath);
    KxString GetElementContent(int nPosition) const;
    KxString GetElementOuterText(int nPosition) const;
    bool GetElementOffsets(int& nStart, int& nLength, int& nContentStart, int& nContentLength) const;

    // Writing (KxXMLDocumentWriting.cpp, KxXMLDocumentSubDocument.cpp). What is added becomes the current element,
    // child or node.
    bool AddElement(const wchar_t* pName, const wchar_t* pData = nullptr, unsigned nFlags = 0);
    bool AddElement(const wchar_t* pName, int nData, unsigned nFlags = 0);
    bool AddNode(int nType, const wchar_t* pText, unsigned nFlags = 0);
    bool AddSubDocument(const wchar_t* pXML, unsigned nFlags = 0);
    bool SetElementXML(const wchar_t* pXML);
    static KxString EscapeText(const wchar_t* pText, unsigned nFlags);
    static KxString BuildCDATA(const wchar_t* pText);
    static bool BuildNodeMarkup(KxString& markup, int nType, const wchar_t* pText);

    // Editing and removal (KxXMLDocumentEditing.cpp). Removing moves back to what stood before.
    bool SetAttribute(int nPosition, const wchar_t* pName, const wchar_t* pValue);
    bool SetAttribute(int nPosition, const wchar_t* pName, int nValue);
    bool RemoveAttribute(int nPosition, const wchar_t* pName);
    bool SetElementData(int nPosition, const wchar_t* pText, unsigned nFlags = 0);
    bool SetElementData(int nPosition, int nValue);
    bool SetDataByPath(const wchar_t* pPath, const wchar_t* pText, unsigned nFlags = 0);
    bool RemoveElement();
    bool RemoveChildElement();
    bool RemoveNode();

    // Scanning (KxXMLDocumentScanning.cpp, KxXMLDocumentEntities.cpp)
    static int ScanNode(CTokenScanner& scanner, CScannedNode& node);
    static bool ScanToken(CTokenScanner& scanner);
    static KxString GetTokenText(const CTokenScanner& scanner);
    static bool FindAttribute(CTokenScanner& scanner, const wchar_t* pName, int nIndex);
    static bool SkipWhiteSpace(const wchar_t* pText, int& nOffset);
    static KxString UnescapeText(const wchar_t* pText, int nLength = -1);

    // Characters of UTF-8, and of wide text in which two units may form one character (KxXMLDocumentEncoding.cpp). -1
    // is a fault, written as "?". Without a buffer the encoders only count.
    static int DecodeUTF16Char(const wchar_t*& pText);
    static void EncodeUTF16Char(int nChar, wchar_t* pBuffer, int& nCount);
    static int DecodeUTF8Char(const char*& pText);
    static void EncodeUTF8Char(int nChar, char* pBuffer, int& nCount);
    static int EncodeUTF8(const wchar_t* pText, char* pBuffer, int nSize);
    static int DecodeUTF8(const char* pText, int nLength, wchar_t* pBuffer);

    CElementRecord GetRecord(int nPosition) const
    {
        CElementRecord record = GetStoredRecord(nPosition);
        if (record.m_nStart < 0)
            record.m_nStart += m_text.GetLength();
        return record;
    }

private:
    static constexpr int RECORDS_PER_BLOCK = 65536;

    class CElementParser;

    struct CNode
    {
        int m_nType = 0;
        int m_nOffset = 0;
        int m_nLength = 0;   // 0: no node but an element is current
    };
    struct CNamedPosition
    {
        enum Kind
        {
            PARENT,
            CURRENT,
            CHILD
        };
        int m_nPosition = 0;
        Kind m_nKind = PARENT;
    };
    using CNamedPositions = KxStringMap<KxString, true, CNamedPosition, const CNamedPosition&, true>;

    const CElementRecord& GetStoredRecord(int nPosition) const
    {
        return m_blocks[nPosition / RECORDS_PER_BLOCK][nPosition % RECORDS_PER_BLOCK];
    }
    CElementRecord& Record(int nPosition) { return const_cast<CElementRecord&>(GetStoredRecord(nPosition)); }
    void EnsureCapacity(int nRecords);
    int TakeRecord();
    int FreeRecord(int nPosition);
    int FreeSubtree(int nPosition);
    void FreeNamedPositions() { m_pNamedPositions.reset(); }
    void CompactNamedPositions();
    bool ParseDocument();
    int ParseElements(int nRoot, CTokenScanner& scanner);

    void MoveTo(int nPosition);
    void MoveToChild(int nPosition);
    int GetLastChild(int nPosition) const;
    int GetPreviousSibling(int nPosition) const;
    int GetNextInOrder(int nPosition) const;
    int GetNextBehind(int nPosition) const;
    int GetPreviousInOrder(int nPosition) const;
    int FindNextNode(int nParent, int& nElement, CNode& node, int nTypes) const;

    static bool MatchesName(const wchar_t* pToken, int nLength, const wchar_t* pGiven, unsigned nFlags);
    int MatchElement(int nPosition, const wchar_t* pGiven) const;
    bool MatchesSegment(int& nElement, const wchar_t*& pPath) const;
    bool MatchesPredicate(int& nElement, const wchar_t* pSegment, const wchar_t*& pPath) const;
    static int GetNameLength(const wchar_t* pStartTag);
    const wchar_t* GetStartTag(int nPosition) const;   // valid until the next look at the text
    KxString GetTagName(int nPosition) const;
    bool IsNodeAt(int nPosition) const { return m_node.m_nLength && nPosition == m_nCurrent; }
    bool GetAttributeScanner(int nPosition, CTokenScanner& scanner) const;
    KxString GetNodeData(const CNode& node) const;
    int SkipLineEnd(int nOffset) const;

    static bool IsSingleNode(const KxString& text, int nType);
    static bool BuildElementMarkup(KxString& markup, CElementRecord& record, const wchar_t* pName, const wchar_t* pData,
                                   unsigned nFlags);
    int FindInsertOffset(const CElementRecord& parent, int nReference, const CInsertContext& context) const;
    void SplitSingleTag(int nParent, CInsertContext& context);
    void InsertMarkup(int nParent, int& nReference, CInsertContext& context);
    void ReplaceText(int nElement, int nOffset, int nRemove, const KxString& text);
    void CountFromEnd(int nOffset);
    void LinkElement(int nParent, int nPrevious, int nPosition);
    int UnlinkElement(int nPosition);
    void SelectAdded(int nParent, int nPosition, bool bAsChild);
    bool EndsWithin(int nParent, const KxString& xml) const;
    void AdoptElements(int nRoot, int nParent, int nPrevious, int nDelta);
    bool ReplaceInTag(int nPosition, int nOffset, int nRemove, const KxString& text);
    int RemoveElementAt(int nPosition);
    bool HasFaultyNode(int nParent) const;
    int RemoveNodeAt(int nParent, int nCurrent, CNode& node);

    CEditedText m_text;
    KxString m_result;
    int m_nParent = 0;
    int m_nCurrent = 0;
    int m_nChild = 0;
    CNode m_node;
    unsigned m_nFlags = IGNORE_CASE;
    int m_nUsed = 0;   // records handed out so far
    int m_nFreeHead = 0;
    // From this element on, the records count their starts from the end of the text, so that they are below 0: a change
    // in front of it moves none of them.
    int m_nFirstFromEnd = 0;
    int m_nCapacity = 0;
    KxPointerArray<CElementRecord> m_blocks;   // all full but the last; malloc
    std::unique_ptr<CNamedPositions> m_pNamedPositions;
};
