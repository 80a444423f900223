/*
 * Keeps the texts of items behind one pointer for each, and reads or changes an item's text, data
 * and image for callers. The storage mode decides what that pointer is: the address of a packed
 * block, or for shared texts a number into a common array. A holder therefore has to be read,
 * written and freed under the same mode. The setters raise flags that tell which work a change
 * causes.
 */
#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include <algorithm>
#include <cstring>
#include <new>
#include <utility>

namespace
{

// The texts of one item in a single block, with as few bytes for each letter as the widest one needs: there are many
// items, each with few short texts.
class PackedTexts
{
public:
    static void Get(const void* pHolder, KxString& text, int nColumn)
    {
        const CText* pText = Find(static_cast<const PackedTexts*>(pHolder), nColumn);
        if (!pText)
            return text.Empty();
        const int nLength = int(pText->m_nLength);
        // The letters are widened into the caller's buffer, as the block may hold them in fewer
        // bytes than a wchar_t has.
        wchar_t* pTarget = text.GetNewBuffer(nLength);
        if (pText->m_nShift == 0)
            std::copy_n(pText->GetLetters<uint8_t>(), nLength, pTarget);
        else if (pText->m_nShift == 1)
            std::copy_n(pText->GetLetters<uint16_t>(), nLength, pTarget);
        else
            std::copy_n(pText->GetLetters<wchar_t>(), nLength, pTarget);
        text.ReleaseBuffer(nLength);
    }

    // The old text is removed before the new one is appended, so a column has at most one record.
    // An empty text gets none, and a block left with nothing but its size is freed: a null holder
    // means no texts.
    static void Set(void*& pHolder, const KxString& text, int nColumn)
    {
        if (const CText* pOld = Find(static_cast<PackedTexts*>(pHolder), nColumn))
            static_cast<PackedTexts*>(pHolder)->Remove(const_cast<CText*>(pOld));
        if (!text.IsEmpty())
            Add(pHolder, text, nColumn);
        else if (pHolder && static_cast<PackedTexts*>(pHolder)->m_nSize == sizeof(PackedTexts))
            Free(pHolder);
    }

    static void Free(void*& pHolder) { free(std::exchange(pHolder, nullptr)); }

private:
    struct CText
    {
        int m_nColumn;
        uint32_t m_nLength : 30;
        uint32_t m_nShift : 2;   // a letter has 1 << m_nShift bytes

        template <class T>
        const T* GetLetters() const
        {
            return reinterpret_cast<const T*>(this + 1);
        }
        // Rounds the letters up to a multiple of four bytes, so that the next record starts
        // aligned for its int: five letters of two bytes take 10 and occupy 12.
        size_t GetSize() const { return sizeof(CText) + ((size_t(m_nLength) << m_nShift) + 3) / 4 * 4; }
    };

    CText* GetAt(size_t nOffset) { return reinterpret_cast<CText*>(reinterpret_cast<char*>(this) + nOffset); }

    static const CText* Find(const PackedTexts* pTexts, int nColumn)
    {
        for (size_t n = sizeof(PackedTexts); pTexts && n < pTexts->m_nSize;)
        {
            const CText* pText = const_cast<PackedTexts*>(pTexts)->GetAt(n);
            if (pText->m_nColumn == nColumn)
                return pText;
            n += pText->GetSize();
        }
        return nullptr;
    }

    // Closes the gap by moving the later records down, after which pointers to them are wrong. The
    // block isn't made smaller here.
    void Remove(CText* pText)
    {
        const size_t nSize = pText->GetSize();
        char* pNext = reinterpret_cast<char*>(pText) + nSize;
        memmove(static_cast<void*>(pText), pNext, size_t(reinterpret_cast<char*>(this) + m_nSize - pNext));
        m_nSize -= nSize;
    }

    static void Add(void*& pHolder, const KxString& text, int nColumn)
    {
        const wchar_t* pFirst = text;
        const wchar_t* pEnd = pFirst + text.GetLength();
        // Compared without sign, since wchar_t may be signed. The largest letter sets the width
        // for the whole text: 0xE9 gives shift 0, 0x20AC shift 1 and 0x1F600 shift 2.
        const uint32_t nWidest =
            uint32_t(*std::max_element(pFirst, pEnd, [](wchar_t a, wchar_t b) { return uint32_t(a) < uint32_t(b); }));
        CText record;
        record.m_nColumn = nColumn;
        record.m_nLength = uint32_t(text.GetLength()) & 0x3FFFFFFF;
        record.m_nShift = nWidest < 0x100 ? 0 : nWidest < 0x10000 ? 1 : 2;

        const size_t nSize = pHolder ? static_cast<PackedTexts*>(pHolder)->m_nSize : sizeof(PackedTexts);
        // The block may move, so addresses within it are taken only afterwards. If realloc fails,
        // the old block stays valid and pHolder still owns it.
        void* pNew = realloc(pHolder, nSize + record.GetSize());
        if (!pNew)
            throw std::bad_alloc();
        pHolder = pNew;
        PackedTexts* pTexts = static_cast<PackedTexts*>(pNew);
        pTexts->m_nSize = nSize + record.GetSize();
        CText* pText = pTexts->GetAt(nSize);
        *pText = record;
        if (record.m_nShift == 0)
            std::copy(pFirst, pEnd, reinterpret_cast<uint8_t*>(pText + 1));
        else if (record.m_nShift == 1)
            std::copy(pFirst, pEnd, reinterpret_cast<uint16_t*>(pText + 1));
        else
            std::copy(pFirst, pEnd, reinterpret_cast<wchar_t*>(pText + 1));
    }

    size_t m_nSize;   // in bytes, with this
};

}   // namespace

// The text store. All but the shared one pack the texts of an item together.

void KxReportCtrlData::LookupItemText(const void* pHolder, KxString& text, int nColumn) const
{
    // A shared holder is no address but an index plus one, which leaves null for no text: index 2
    // is held as 3.
    if (m_textStorage != KxReportTextStorage::Shared)
        PackedTexts::Get(pHolder, text, nColumn);
    else if (pHolder && nColumn == 0)
        text = m_arySharedTexts[int(reinterpret_cast<intptr_t>(pHolder)) - 1];
    else
        text.Empty();
}

void KxReportCtrlData::StoreItemText(void*& pHolder, const KxString& text, int nColumn)
{
    // Only the Columns mode keeps more than column 0; texts for other columns are dropped
    // silently.
    if (m_textStorage != KxReportTextStorage::Columns && nColumn != 0)
        return;
    if (m_textStorage != KxReportTextStorage::Shared)
        PackedTexts::Set(pHolder, text, nColumn);
    else
        pHolder =
            text.IsEmpty() ? nullptr : reinterpret_cast<void*>(intptr_t(m_arySharedTexts.Add(text.GetText())) + 1);
}

void KxReportCtrlData::FreeItemText(void*& pHolder)
{
    // Shared texts stay in their array; just the holder is cleared.
    if (m_textStorage != KxReportTextStorage::Shared)
        PackedTexts::Free(pHolder);
    pHolder = nullptr;
}

// Texts and values of items

KxString KxReportCtrlData::GetItemText(KxReportCtrlItem* pItem, int nColumn)
{
    KxString text;
    if (pItem)
        pItem->GetText(text, nColumn);
    return text;
}

KxString KxReportCtrlData::GetItemTextAt(int nIndex, int nColumn)
{
    return GetItemText(GetItemAt(nIndex), nColumn);
}

void KxReportCtrlData::SetItemText(KxReportCtrlItem* pItem, int nColumn, const KxString& text)
{
    if (!pItem)
        return;
    // Measured before and after, so that a text of the same width doesn't raise KXRD_SIZE.
    const int nWidth = pItem->GetPreferredWidth(false);
    pItem->SetText(text, nColumn);
    SetDataFlags(KXRD_CHANGED);
    if (pItem->GetPreferredWidth(false) != nWidth)
        SetDataFlags(KXRD_SIZE);
}

void KxReportCtrlData::SetItemTextAt(int nIndex, int nColumn, const KxString& text)
{
    SetItemText(GetItemAt(nIndex), nColumn, text);
}

KxString KxReportCtrlData::GetSelectedItemText(int nColumn)
{
    return GetItemText(GetSelectedItem(false), nColumn);
}

uint64_t KxReportCtrlData::GetItemData(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->m_nData : 0;
}

void KxReportCtrlData::SetItemData(KxReportCtrlItem* pItem, uint64_t nData)
{
    if (!pItem)
        return;
    pItem->m_nData = nData;
    SetDataFlags(KXRD_CHANGED);
}

int KxReportCtrlData::GetItemImage(KxReportCtrlItem* pItem) const
{
    // -1 stands for no image: DrawImage skips negative numbers.
    return pItem ? pItem->m_nImage : -1;
}

void KxReportCtrlData::SetItemImage(KxReportCtrlItem* pItem, int nImage)
{
    if (!pItem)
        return;
    pItem->m_nImage = nImage;
    SetDataFlags(KXRD_CHANGED);
}
