#include "KxCoreLib/UI/report/listedit/KxListEditData.h"

int KxListEditData::Compare(const KxListEditDataValue* /*a*/, const KxListEditDataValue* /*b*/)
{
    return 0;
}

void KxListEditData::RemoveAll() {}

void KxListEditData::Sort() {}

bool KxListEditData::IsSorted() const
{
    return false;
}

int KxListEditData::Find(const KxString& /*text*/, bool /*bCheckedOnly*/) const
{
    return 0;
}

bool KxListEditData::MoveValue(int /*nTo*/, int /*nFrom*/)
{
    return false;
}

KxString KxListEditData::ToString() const
{
    return {};
}

bool KxListEditData::FromString(const KxString& /*text*/)
{
    return false;
}

bool KxListEditData::ReadHeader(const KxString& /*text*/, int* /*pPosition*/)
{
    return false;
}

KxString KxListEditData::ToText(bool /*bLines*/) const
{
    return {};
}

void KxListEditData::FromText(KxString /*text*/) {}

void KxListEditData::AddRecentChoice(const KxString& /*text*/) {}

void KxListEditData::GetRecentChoices(KxStringArray& /*choices*/, const KxStringArray& /*allowed*/,
                                      bool /*bSkipChecked*/) const
{
}

void KxListEditData::ApplyTo(KxStringArray& /*list*/) const {}
