#include "KxCoreLib/UI/controls/KxScrollbarHelper.h"

KxScrollbarHelper::KxScrollbarHelper(IKxSkinService* pSkin) : m_pSkin(pSkin) {}

KxScrollbarHelper::~KxScrollbarHelper() = default;

bool KxScrollbarHelper::Create(KxControlWnd* /*pWindow*/)
{
    return false;
}

bool KxScrollbarHelper::Update(KxControlWnd* /*pWindow*/, const CAxis& /*horizontal*/, const CAxis& /*vertical*/,
                               bool /*bVerticalPageSteps*/)
{
    return false;
}

bool KxScrollbarHelper::PlaceBars(CLayoutHelper* /*pLayout*/, int /*nSpacing*/)
{
    return false;
}

void KxScrollbarHelper::PlaceWindow(KxWnd* /*pWindow*/, const KxRect& /*rect*/) {}

int KxScrollbarHelper::GetScrollPosToShow(int /*nViewStart*/, int /*nViewEnd*/, int /*nPosition*/, int /*nItemStart*/,
                                          int /*nItemEnd*/, int /*nMargin*/, bool /*bProportional*/,
                                          bool /*bAllowNegative*/, double /*fFraction*/)
{
    return 0;
}
