#pragma once

#include "interfaces/IKxImageApp.h"

// Takes pictures back. This library lends none, so what comes back was made by it and is deleted.
class ImagePool final : public IKxImagePool
{
public:
    void Release(IKxImage* pImage) override;
};

// What the library offers, for the life of the process. Nobody calls the operations that have a number for a name.
class ImageApp final : public IKxImageApp
{
public:
    void Initialize(bool bFlag) override;
    void Uninitialize(bool bFlag) override;
    IKxImage* CreateImage() override;
    void* CallSlot3() override { return nullptr; }
    void* CallSlot4() override { return nullptr; }
    void* CallSlot5() override { return nullptr; }
    void* CallSlot6() override { return nullptr; }
    IKxFontManager* GetFontManager() override;
    IKxImagePool* GetImagePool() override { return &m_pool; }
    bool CallSlot9(void*) override { return false; }
    KxSize CallSlot10(void*) override { return {}; }
    bool CallSlot11(void*, int) override { return false; }
    bool CallSlot12(void*, int) override { return false; }

private:
    ImagePool m_pool;
};
