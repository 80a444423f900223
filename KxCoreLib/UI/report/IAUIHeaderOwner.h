#pragma once

// What a header bar asks of the control whose columns it shows.
class IAUIHeaderOwner
{
public:
    // *pRank: the column's place among the sort keys, -1 for none.
    virtual bool GetColumnSortState(int nColumn, int* pRank, bool* pAscending) = 0;
    virtual bool IsColumnSizable(int nColumn) = 0;
    virtual const wchar_t* GetSkinSection() { return L"List"; }
    virtual const wchar_t* GetSkinItem() { return L"HeaderBar"; }

protected:
    ~IAUIHeaderOwner() = default;
};
