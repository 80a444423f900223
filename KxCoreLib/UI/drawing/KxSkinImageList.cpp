#include "KxCoreLib/UI/drawing/KxSkinImageList.h"

IKxImage* KxSkinImageList::Load(int /*nList*/)
{
    m_loadedSize = {};
    m_itemSize = {};
    return nullptr;
}
