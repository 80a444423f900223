#include "KxCoreLib/UI/report/KxReportCtrlData.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace
{

struct ColumnText
{
    int m_nColumn;
    KxString m_text;
};

// Texts that were put together piece by piece hold much more room than they need.
KxString Compact(const KxString& text)
{
    const int nSpare = KxStringData::FromText(text)->m_nCapacity - text.GetLength();
    return nSpare > 8 ? KxString(text.GetText()) : text;
}

// The texts of one item in a single block: there are many items, and each has few texts.
class ColumnTexts
{
public:
    static const KxString* Find(const void* pHolder, int nColumn)
    {
        const ColumnText* pText = Find(static_cast<ColumnTexts*>(const_cast<void*>(pHolder)), nColumn);
        return pText ? &pText->m_text : nullptr;
    }

    static void Set(void*& pHolder, const KxString& text, int nColumn)
    {
        ColumnTexts* pTexts = static_cast<ColumnTexts*>(pHolder);
        if (ColumnText* pText = Find(pTexts, nColumn))
        {
            pText->m_text = Compact(text);
            if (text.IsEmpty())
                pHolder = pTexts->Remove(pText);
        }
        else if (!text.IsEmpty())
            pHolder = Add(pTexts, text, nColumn);
    }

    static void Free(void*& pHolder)
    {
        ColumnTexts* pTexts = static_cast<ColumnTexts*>(std::exchange(pHolder, nullptr));
        if (!pTexts)
            return;
        std::destroy_n(pTexts->GetFirst(), pTexts->m_nCount);
        free(pTexts);
    }

private:
    ColumnText* GetFirst() { return reinterpret_cast<ColumnText*>(this + 1); }

    static ColumnText* Find(ColumnTexts* pTexts, int nColumn)
    {
        if (!pTexts)
            return nullptr;
        ColumnText* pEnd = pTexts->GetFirst() + pTexts->m_nCount;
        ColumnText* pText = std::find_if(pTexts->GetFirst(), pEnd,
                                         [nColumn](const ColumnText& text) { return text.m_nColumn == nColumn; });
        return pText == pEnd ? nullptr : pText;
    }

    // Strings may be moved as bytes, as arrays of them do.
    static ColumnTexts* Add(ColumnTexts* pTexts, const KxString& text, int nColumn)
    {
        const int64_t nCount = pTexts ? pTexts->m_nCount : 0;
        void* pNew = realloc(static_cast<void*>(pTexts), sizeof(ColumnTexts) + size_t(nCount + 1) * sizeof(ColumnText));
        if (!pNew)
            throw std::bad_alloc();
        pTexts = static_cast<ColumnTexts*>(pNew);
        new (pTexts->GetFirst() + nCount) ColumnText{nColumn, Compact(text)};
        pTexts->m_nCount = nCount + 1;
        return pTexts;
    }

    ColumnTexts* Remove(ColumnText* pText)
    {
        std::swap(*pText, GetFirst()[m_nCount - 1]);
        std::destroy_at(GetFirst() + --m_nCount);
        if (m_nCount > 0)
            return this;
        free(this);
        return nullptr;
    }

    int64_t m_nCount;
};

}   // namespace

// The text store

void KxReportCtrlData::LookupItemText(const void* pHolder, KxString& text, int nColumn) const
{
    const KxString* pText = nullptr;
    if (m_textStorage == KxReportTextStorage::Columns)
        pText = ColumnTexts::Find(pHolder, nColumn);
    else if (pHolder && nColumn == 0)
        pText = m_textStorage == KxReportTextStorage::Single
                    ? static_cast<const KxString*>(pHolder)
                    : &m_arySharedTexts[int(reinterpret_cast<intptr_t>(pHolder)) - 1];
    if (pText)
        text = *pText;
    else
        text.Empty();
}

void KxReportCtrlData::StoreItemText(void*& pHolder, const KxString& text, int nColumn)
{
    if (m_textStorage == KxReportTextStorage::Columns)
        return ColumnTexts::Set(pHolder, text, nColumn);
    if (nColumn != 0)
        return;
    void* pNew = nullptr;
    if (!text.IsEmpty())
        pNew = m_textStorage == KxReportTextStorage::Single
                   ? new KxString(Compact(text))
                   : reinterpret_cast<void*>(intptr_t(m_arySharedTexts.Add(Compact(text))) + 1);
    FreeItemText(pHolder);
    pHolder = pNew;
}

void KxReportCtrlData::FreeItemText(void*& pHolder)
{
    if (m_textStorage == KxReportTextStorage::Columns)
        ColumnTexts::Free(pHolder);
    else if (m_textStorage == KxReportTextStorage::Single)
        delete static_cast<KxString*>(std::exchange(pHolder, nullptr));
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
    if (pItem)
        pItem->SetText(text, nColumn);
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
    if (pItem)
        pItem->m_nData = nData;
}

int KxReportCtrlData::GetItemImage(KxReportCtrlItem* pItem) const
{
    return pItem ? pItem->m_nImage : -1;
}

void KxReportCtrlData::SetItemImage(KxReportCtrlItem* pItem, int nImage)
{
    if (pItem)
        pItem->m_nImage = nImage;
}
