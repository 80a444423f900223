#pragma once

#include "KxCoreLib/UI/report/KxRootReportCtrlItem.h"

#include <memory>

class IKxImage;

// The head of a group with an image right after its text. A file that cannot be loaded leaves the image out.
class KxPostTextImageRootReportCtrlItem : public KxRootReportCtrlItem
{
public:
    KxPostTextImageRootReportCtrlItem(KxReportCtrlData* pData, const KxString& imageFile);
    ~KxPostTextImageRootReportCtrlItem() override;

    bool DrawText(KxReportCtrl* pCtrl, CGDIBuffer* pBuffer, KxRect& text, const KxRect& row, IKxFont* pFont,
                  uint32_t nColor) override;

private:
    std::unique_ptr<IKxImage> m_pPostImage;
};
