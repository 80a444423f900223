#include "KxCoreLib/UI/drawing/CSmallIconCache.h"

CSmallIconCache::CSmallIconCache()
{
    Load();
}

CSmallIconCache::~CSmallIconCache() = default;

IKxImage* CSmallIconCache::Load()
{
    return m_strip;
}

void CSmallIconCache::Reload() {}

int CSmallIconCache::AddImage(const KxString& /*strName*/, IKxImage* /*pSource*/, bool /*bReserve*/,
                              const KxString& /*strFile*/, int /*nSourceIndex*/, bool /*bReplace*/)
{
    return m_nNextIndex;
}

int CSmallIconCache::FindImage(const KxString& /*strName*/)
{
    return -1;
}

bool CSmallIconCache::DrawIcon(int /*nIndex*/, IKxImage* /*pDestination*/, const KxRect& /*rect*/, int /*nOpacity*/)
{
    return false;
}

IKxImage* CSmallIconCache::GetSystemIcon(int /*nIcon*/)
{
    return nullptr;
}
