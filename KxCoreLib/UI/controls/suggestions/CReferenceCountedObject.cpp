#include "KxCoreLib/UI/controls/suggestions/CReferenceCountedObject.h"

// Not inline: where it is a second base, g++ 12 takes the place of this object for a wrong address to delete.
int CReferenceCountedObject::Release()
{
    const int nLeft = m_nReferences.fetch_sub(1, std::memory_order_acq_rel) - 1;
    if (nLeft <= 0)
        delete this;
    return nLeft;
}
