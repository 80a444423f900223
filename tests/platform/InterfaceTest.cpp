/*
 * Pins the place of chosen virtual functions in their tables. GetSlot reads the place out of a
 * member pointer, so no object is created and no function is called. The pins are spread over the
 * tables: whatever is added or removed in front of one shifts it and fails its line. Operations
 * between two pins have to keep their order without help from here.
 */
#include "interfaces/IKxCmdTargetEvents.h"
#include "interfaces/IKxDialogService.h"
#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFileTypeService.h"
#include "interfaces/IKxGzipService.h"
#include "interfaces/IKxLanguage.h"
#include "interfaces/IKxLogManager.h"
#include "interfaces/IKxMainThreadMessageManager.h"
#include "interfaces/IKxPlayer.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxRegistryKey.h"
#include "interfaces/IKxTextService.h"
#include "interfaces/IKxTimeZone.h"
#include "interfaces/IKxTools.h"
#include "interfaces/KxWndPtr.h"
#include "tests/InterfaceSlot.h"

#include <gtest/gtest.h>

// Other modules call these by number: an operation that moves breaks them without a word.
TEST(Interface, OperationsKeepTheirSlots)
{
    // Such a pointer holds the byte offset in the table plus 1. With pointers of 8 bytes, slot 5
    // is stored as 41, and (41 - 1) / 8 = 5. The offset exists only for virtual functions, so one
    // that stops being virtual gives a number without meaning.
    EXPECT_EQ(GetSlot(&IKxTools::GetTextService), 5);
    EXPECT_EQ(GetSlot(&IKxTools::GetDisplayService), 19);
    EXPECT_EQ(GetSlot(&IKxTools::CreateRegistryKey), 25);
    EXPECT_EQ(GetSlot(&IKxTools::CreateGzipDecoder), 30);
    EXPECT_EQ(GetSlot(&IKxTools::CreateSpellChecker), 34);
    EXPECT_EQ(GetSlot(&IKxTools::Alloc), 39);
    EXPECT_EQ(GetSlot(&IKxTools::GetWindowList), 42);
    // An operation put in before GetTextService would move every pin of this interface by one,
    // while one added behind the last moves none of them. A virtual destructor takes two slots, so
    // adding one shifts by two what comes after it.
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
    // Slot 0 means that nothing virtual is declared ahead of the function, not even a destructor.
    // The two callbacks with slot 0 further down depend on the same.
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
    // The name carries the slot, so the two have to stay in step.
    EXPECT_EQ(GetSlot(&IKxPlayer::CallSlot13), 13);
}

TEST(Interface, WindowsKeepTheirSlots)
{
    // The window class has by far the longest table here, with pins from 0 to 209. When several
    // lines fail together, the change lies between the last pin that still holds and the first
    // that does not.
    EXPECT_EQ(GetSlot(&KxWnd::Default), 0);
    EXPECT_EQ(GetSlot(&KxWnd::OnMessage), 2);
    EXPECT_EQ(GetSlot(&KxWnd::OnClose), 5);
    // OnEvent10 and the other functions named this way carry their slot in the name. They hold
    // places in the table, and removing one would move everything behind it.
    EXPECT_EQ(GetSlot(&KxWnd::OnEvent10), 10);
    EXPECT_EQ(GetSlot(&KxWnd::OnPaint), 13);
    EXPECT_EQ(GetSlot(&KxWnd::OnSize), 17);
    EXPECT_EQ(GetSlot(&KxWnd::OnEvent20), 20);
    EXPECT_EQ(GetSlot(&KxWnd::OnMouseMove), 24);
    EXPECT_EQ(GetSlot(&KxWnd::OnLButtonDown), 28);
    EXPECT_EQ(GetSlot(&KxWnd::OnRButtonUp), 33);
    EXPECT_EQ(GetSlot(&KxWnd::OnClick), 38);
    EXPECT_EQ(GetSlot(&KxWnd::OnMouseWheel), 44);
    EXPECT_EQ(GetSlot(&KxWnd::GetDropCallbacks), 49);
    EXPECT_EQ(GetSlot(&KxWnd::OnKeyDown), 52);
    EXPECT_EQ(GetSlot(&KxWnd::OnContextMenu), 58);
    EXPECT_EQ(GetSlot(&KxWnd::OnKillFocus), 60);
    EXPECT_EQ(GetSlot(&KxWnd::OnGetCursor), 64);
    EXPECT_EQ(GetSlot(&KxWnd::OnEvent76), 76);
    EXPECT_EQ(GetSlot(&KxWnd::OnCommand), 83);
    EXPECT_EQ(GetSlot(&KxWnd::OnUserMessage), 87);
    EXPECT_EQ(GetSlot(&KxWnd::OnEvent95), 95);
    EXPECT_EQ(GetSlot(&KxWnd::GetClassName), 98);
    EXPECT_EQ(GetSlot(&KxWnd::GetHandle), 100);
    EXPECT_EQ(GetSlot(&KxWnd::GetThreadId), 108);
    EXPECT_EQ(GetSlot(&KxWnd::DestroyWindow), 117);
    EXPECT_EQ(GetSlot(&KxWnd::ShowWindow), 124);
    EXPECT_EQ(GetSlot(&KxWnd::IsTopLevel), 130);
    EXPECT_EQ(GetSlot(&KxWnd::IsScrollable), 135);
    EXPECT_EQ(GetSlot(&KxWnd::GetPreferredSize), 140);
    EXPECT_EQ(GetSlot(&KxWnd::SetWindowPos), 142);
    EXPECT_EQ(GetSlot(&KxWnd::PostMessage), 148);
    // The name is overloaded, so the compiler cannot tell which function is meant; the pointer
    // type given to GetSlot picks the one that takes a point. The next line picks the version for
    // a rectangle in the same way. Overloads have a slot each, so swapping them would go unnoticed
    // without the type.
    EXPECT_EQ(GetSlot<void (KxWnd::*)(KxPoint&)>(&KxWnd::ClientToScreen), 156);
    EXPECT_EQ(GetSlot<void (KxWnd::*)(KxRect&)>(&KxWnd::ParentToClient), 163);
    EXPECT_EQ(GetSlot(&KxWnd::InvalidateRect), 166);
    EXPECT_EQ(GetSlot(&KxWnd::GetNativeParent), 172);
    EXPECT_EQ(GetSlot(&KxWnd::HasCapture), 176);
    EXPECT_EQ(GetSlot(&KxWnd::BringToFront), 183);
    EXPECT_EQ(GetSlot(&KxWnd::AddControl), 190);
    EXPECT_EQ(GetSlot(&KxWnd::AddDeleteProbe), 197);
    EXPECT_EQ(GetSlot(&KxWnd::GetEventTarget), 199);
    EXPECT_EQ(GetSlot(&KxWnd::HitTest), 206);
    EXPECT_EQ(GetSlot(&KxWnd::IsDoubleClick), 209);
    // These two interfaces are apart from the window's own table and start counting at 0 again.
    EXPECT_EQ(GetSlot(&IKxWndDeleteProbe::OnWindowDeleted), 0);
    EXPECT_EQ(GetSlot(&IKxCmdTargetEvents::OnCmdTargetTimer), 0);
}

TEST(Interface, DisplayServicesKeepTheirSlots)
{
    EXPECT_EQ(GetSlot(&IKxDisplayService::GetDisplay), 5);
    EXPECT_EQ(GetSlot(&IKxDisplayService::GetFirstWindow), 8);
    // 13 and 14 are neighbours, so not even one operation fits between them.
    EXPECT_EQ(GetSlot(&IKxDisplayService::GetTargetAtomCount), 13);
    EXPECT_EQ(GetSlot(&IKxDisplayService::GetApplicationIcon), 14);
    // Each interface below has a table of its own, so a change in one leaves the numbers of the
    // others alone. The small numbers leave little room: ProcessEvent has exactly one entry in
    // front of it.
    EXPECT_EQ(GetSlot(&IKxEventQueue::ProcessEvent), 1);
    EXPECT_EQ(GetSlot(&IKxFocusManager::HasFocus), 2);
    EXPECT_EQ(GetSlot(&IKxFocusManager::SetFocus), 4);
    EXPECT_EQ(GetSlot(&IKxWindowRegistry::Find), 2);
    EXPECT_EQ(GetSlot(&IKxTimerService::KillAllTimers), 2);
    EXPECT_EQ(GetSlot(&IKxTimerService::OnPainted), 7);
    EXPECT_EQ(GetSlot(&IKxDpiScaler::GetScreenScale), 2);
    EXPECT_EQ(GetSlot(&IKxDpiScaler::Scale), 8);
    EXPECT_EQ(GetSlot(&IKxDpiScaler::RectToPixels), 11);
}
