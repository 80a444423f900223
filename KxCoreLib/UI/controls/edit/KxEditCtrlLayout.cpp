#include "KxCoreLib/UI/controls/edit/KxEditCtrlLayout.h"

KxEditCtrlTextDrawFormat::~KxEditCtrlTextDrawFormat() = default;

KxEditCtrlLayout::KxEditCtrlLayout(KxEditCtrlData* pOwner) : m_pOwner(pOwner) {}

KxEditCtrlLayout::~KxEditCtrlLayout() = default;

void KxEditCtrlLayout::LayoutAll(const KxRect& /*rect*/) {}

KxEditCtrlTextDrawPiece* KxEditCtrlLayout::NewPiece(KxEditCtrlTextDrawFormat* /*pFormat*/)
{
    return nullptr;
}

void KxEditCtrlLayout::MeasurePiece(KxEditCtrlTextDrawPiece* /*pPiece*/, KxEditCtrlData* /*pData*/) {}

KxRect KxEditCtrlLayout::GetLineRect(int /*nLine*/, bool /*bScrolled*/) const
{
    return {};
}

void KxEditCtrlLayout::GetPieceRangeInBand(int /*nTop*/, int /*nBottom*/, int& /*nFirst*/, int& /*nLast*/) const {}

KxEditCtrlTextDrawPiece* KxEditCtrlLayout::FindPiece(const KxEditCtrlToken* /*pToken*/, int /*nOffset*/) const
{
    return nullptr;
}

bool KxEditCtrlLayout::IsLastOnLine(int /*nPiece*/) const
{
    return false;
}
