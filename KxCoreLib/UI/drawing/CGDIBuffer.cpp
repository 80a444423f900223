/*
 * Forwards painting to one picture object of the image library, which the first Create makes and
 * Release deletes. A later Create reuses that object and only asks it for new dimensions. The
 * drawing methods test IsValid first, so they may be called on an empty buffer, while GetBounds
 * and GetDrawTarget then answer with default values.
 */
#include "KxCoreLib/UI/drawing/CGDIBuffer.h"

#include "KxCoreLib/system/KxImageApp.h"
#include "interfaces/IKxImage.h"

#include <utility>

CGDIBuffer::CGDIBuffer(int nWidth, int nHeight, const KxDrawTarget& target, bool bPrepare)
{
    Create(nWidth, nHeight, target, false, bPrepare);
}

CGDIBuffer::CGDIBuffer(const KxRect& rect, const KxDrawTarget& target, bool bPrepare)
{
    CreateForRect(rect, target, false, bPrepare);
}

CGDIBuffer::~CGDIBuffer()
{
    Release();
}

bool CGDIBuffer::Create(int nWidth, int nHeight, const KxDrawTarget& target, bool bFlag, bool /*bPrepare*/, bool* pFlag)
{
    if (!m_pImage)
    {
        m_pImage = KxImageApp::CreateImage();
        if (m_pImage)
            m_pImage->SetForBuffer(true);
    }
    // No picture object and a refused size end the same way: the object is dropped, so GetImage
    // answers null afterwards, even if an earlier Create had succeeded.
    if (!m_pImage || !m_pImage->Create(nWidth, nHeight, target, bFlag))
    {
        Release();
        return false;
    }
    // Written on success only; after a failure the caller's variable still has its old value.
    if (pFlag)
        *pFlag = false;
    return true;
}

bool CGDIBuffer::CreateForRect(const KxRect& rect, const KxDrawTarget& target, bool bFlag, bool bPrepare, bool* pFlag)
{
    return Create(rect.GetWidth(), rect.GetHeight(), target, bFlag, bPrepare, pFlag);
}

void CGDIBuffer::Release()
{
    // The member is already null when the picture is deleted, so releasing twice, or destroying
    // the buffer after a failed Create, merely deletes null.
    delete std::exchange(m_pImage, nullptr);
}

bool CGDIBuffer::IsValid() const
{
    return m_pImage && m_pImage->HasImage();
}

KxRect CGDIBuffer::GetBounds() const
{
    return m_pImage ? m_pImage->GetClip(1, 1) : KxRect{};
}

bool CGDIBuffer::IntersectsRect(const KxRect& rect) const
{
    return rect.Intersects(GetBounds());
}

KxDrawTarget CGDIBuffer::GetDrawTarget() const
{
    return m_pImage ? m_pImage->GetDrawTarget() : KxDrawTarget{};
}

void CGDIBuffer::PaintTo(const KxDrawTarget& target, const KxRect& destination)
{
    // The source rectangle is the picture's own bounds, not GetBounds of this class, which answers
    // with the clip.
    if (target.m_pContext && IsValid())
        m_pImage->PaintTo(target, destination, m_pImage->GetBounds(), 0);
}

void CGDIBuffer::DrawLine(int x1, int y1, int x2, int y2, uint32_t nColor)
{
    if (IsValid())
        m_pImage->DrawLine(x1, y1, x2, y2, nColor, 255);
}

void CGDIBuffer::Erase(uint32_t nColor, uint32_t nAlpha)
{
    if (IsValid())
        m_pImage->Erase(nColor, int(nAlpha));
}

void CGDIBuffer::Draw3dRect(const KxRect& rect, uint32_t nTopLeft, uint32_t nBottomRight)
{
    if (IsValid())
        m_pImage->Draw3dRect(rect, nTopLeft, nBottomRight, 255);
}

void CGDIBuffer::Draw3dRect(int x, int y, int nWidth, int nHeight, uint32_t nTopLeft, uint32_t nBottomRight)
{
    Draw3dRect(KxRect::At({x, y}, {nWidth, nHeight}), nTopLeft, nBottomRight);
}

void CGDIBuffer::FillSolidRect(const KxRect& rect, uint32_t nColor)
{
    if (IsValid())
        m_pImage->FillRect(rect, nColor, 255, 255);
}

void CGDIBuffer::FillSolidRect(int x, int y, int nWidth, int nHeight, uint32_t nColor)
{
    FillSolidRect(KxRect::At({x, y}, {nWidth, nHeight}), nColor);
}
