#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxFileTypeService.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxGzipService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"
#include "interfaces/IKxLanguage.h"
#include "interfaces/IKxLogManager.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "interfaces/IKxPlayer.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxRegistryKey.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/IKxTextService.h"
#include "interfaces/IKxTimeZone.h"
#include "interfaces/IKxTools.h"

#include <cstring>
#include <gtest/gtest.h>

namespace
{

// The place of a virtual function in its table, as the calling convention writes it into the pointer.
template <typename T>
int GetSlot(T function)
{
    intptr_t offset;
    std::memcpy(&offset, &function, sizeof(offset));
    return static_cast<int>((offset - 1) / sizeof(void*));
}

}   // namespace

// Other modules call these by number: an operation that moves breaks them without a word.
TEST(Interface, OperationsKeepTheirSlots)
{
    EXPECT_EQ(GetSlot(&IKxTools::GetTextService), 5);
    EXPECT_EQ(GetSlot(&IKxTools::GetDisplayService), 19);
    EXPECT_EQ(GetSlot(&IKxTools::CreateRegistryKey), 25);
    EXPECT_EQ(GetSlot(&IKxTools::CreateGzipDecoder), 30);
    EXPECT_EQ(GetSlot(&IKxTools::CreateSpellChecker), 34);
    EXPECT_EQ(GetSlot(&IKxTools::Alloc), 39);
    EXPECT_EQ(GetSlot(&IKxTools::GetWindowList), 42);
    EXPECT_EQ(GetSlot(&IKxTools::SetClipboardTargets), 45);
    EXPECT_EQ(GetSlot(&IKxProductInfo::GetUserDataFolder), 12);
    EXPECT_EQ(GetSlot(&IKxProductInfo::GetOption), 23);
    EXPECT_EQ(GetSlot(&IKxProductInfo::GetSetting), 33);
    EXPECT_EQ(GetSlot(&IKxTextService::Transform), 12);
    EXPECT_EQ(GetSlot(&IKxTextService::Compare), 17);
    EXPECT_EQ(GetSlot(&IKxTextService::CompareForSort), 22);
    EXPECT_EQ(GetSlot(&IKxTextService::Find), 25);
    EXPECT_EQ(GetSlot(&IKxTextService::Matches), 29);
    EXPECT_EQ(GetSlot(&IKxTextService::GetTrailingWordLength), 39);
    EXPECT_EQ(GetSlot(&IKxLanguage::GetLanguageName), 6);
    EXPECT_EQ(GetSlot(&IKxLogManager::RemoveOutput), 7);
    EXPECT_EQ(GetSlot(&ILogManagerCustomOutput::Output), 0);
    EXPECT_EQ(GetSlot(&IKxMainThreadMessageManager::Flush), 4);
    EXPECT_EQ(GetSlot(&IKxMainThreadCallback::OnMainThreadMessage), 0);
    EXPECT_EQ(GetSlot(&IKxWaitMessageCallback::OnCancel), 0);
    EXPECT_EQ(GetSlot(&IKxDialogService::SetMessageBoxStyle), 14);
    EXPECT_EQ(GetSlot(&IKxRegistryKey::GetString), 2);
    EXPECT_EQ(GetSlot(&IKxRegistryKey::CopyValuesTo), 21);
    EXPECT_EQ(GetSlot(&IKxFileTypeService::GetMimeType), 14);
    EXPECT_EQ(GetSlot(&IKxTimeZone::GetOffset), 12);
    EXPECT_EQ(GetSlot(&IKxGzipService::OpenMemory), 7);
    EXPECT_EQ(GetSlot(&IKxSkinService::GetTooltipBackground), 27);
    EXPECT_EQ(GetSlot(&IKxSkinElement::WantsBackground), 12);
    EXPECT_EQ(GetSlot(&IKxImageApp::GetImagePool), 8);
    EXPECT_EQ(GetSlot(&IKxImage::HasImage), 140);
    EXPECT_EQ(GetSlot(&IKxFontManager::GetTextExtent), 11);
    EXPECT_EQ(GetSlot(&IKxPlayer::CallSlot13), 13);
}
