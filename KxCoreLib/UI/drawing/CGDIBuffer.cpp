#include "KxCoreLib/UI/drawing/CGDIBuffer.h"

#include "interfaces/KxDrawTarget.h"

CGDIBuffer::CGDIBuffer(int /*nWidth*/, int /*nHeight*/, const KxDrawTarget& /*target*/, bool /*bPrepare*/) {}

CGDIBuffer::CGDIBuffer(const KxRect& /*rect*/, const KxDrawTarget& /*target*/, bool /*bPrepare*/) {}

CGDIBuffer::~CGDIBuffer() {}

bool CGDIBuffer::Create(int /*nWidth*/, int /*nHeight*/, const KxDrawTarget& /*target*/, bool /*bFlag*/,
                        bool /*bPrepare*/, bool* /*pFlag*/)
{
    return false;
}

bool CGDIBuffer::CreateForRect(const KxRect& /*rect*/, const KxDrawTarget& /*target*/, bool /*bFlag*/,
                               bool /*bPrepare*/, bool* /*pFlag*/)
{
    return false;
}

void CGDIBuffer::Release() {}

bool CGDIBuffer::IsValid() const
{
    return false;
}

KxRect CGDIBuffer::GetBounds() const
{
    return {};
}

bool CGDIBuffer::IntersectsRect(const KxRect& /*rect*/) const
{
    return false;
}

KxDrawTarget CGDIBuffer::GetDrawTarget() const
{
    return {};
}

void CGDIBuffer::PaintTo(const KxDrawTarget& /*target*/, const KxRect& /*destination*/) {}

void CGDIBuffer::DrawLine(int /*x1*/, int /*y1*/, int /*x2*/, int /*y2*/, uint32_t /*nColour*/) {}

void CGDIBuffer::Erase(uint32_t /*nColour*/, uint32_t /*nAlpha*/) {}

void CGDIBuffer::Draw3dRect(const KxRect& /*rect*/, uint32_t /*nTopLeft*/, uint32_t /*nBottomRight*/) {}

void CGDIBuffer::Draw3dRect(int /*x*/, int /*y*/, int /*nWidth*/, int /*nHeight*/, uint32_t /*nTopLeft*/,
                            uint32_t /*nBottomRight*/)
{
}

void CGDIBuffer::FillSolidRect(const KxRect& /*rect*/, uint32_t /*nColour*/) {}

void CGDIBuffer::FillSolidRect(int /*x*/, int /*y*/, int /*nWidth*/, int /*nHeight*/, uint32_t /*nColour*/) {}
