/*
 * Checks that the message box functions turn their arguments into a request for the dialog service
 * and turn the pressed button back into a result. A fake service is handed to the recording tools
 * library; it writes the request into one string, presses the button named in m_press and enters a
 * fixed text. The test first asks without a service, to see the fallback answers, then with one.
 * The service lives on the stack of the test, so the library must be told to forget it before the
 * test ends.
 */
#include "KxCoreLib/system/KxLibraryLoader.h"
#include "KxCoreLib/system/KxMessageBox.h"
#include "KxCoreLib/system/KxTools.h"
#include "interfaces/IKxDialogService.h"
#include "interfaces/KxMessageBoxRequest.h"
#include "tests/system/RecordingTools.h"

#include <map>
#include <string>
#include <utility>

namespace
{
// Writes down what it is asked to show and presses a button.
class Dialogs : public IKxDialogService
{
public:
    void ShowMessageBox(KxMessageBoxRequest* pRequest, bool) override
    {
        m_shown = std::wstring(pRequest->m_pCaption) + L"|" + pRequest->m_pText + L"|" + pRequest->m_pCheckText + L"|" +
                  pRequest->m_pCheckButtonText + L"|" + pRequest->m_pExtraButtonText + L"|" + pRequest->m_pInputDefault;
        // Walks through all the slots, not just the used ones: a text left in an unused slot would
        // show up without a bar before it and spoil the comparison.
        for (int i = 0; i < KxMessageBoxRequest::MAX_BUTTONS; i++)
            m_shown += (i < pRequest->m_nButtons ? L"|" : L"") + std::wstring(pRequest->m_apButtonTexts[i]);
        m_bChecked = pRequest->m_bChecked;
        // The request owns both strings. The old ones are freed and the new ones allocated with
        // the Dll functions, so that both sides use the same allocator.
        DllFree(std::exchange(pRequest->m_pPressedButton, DllStrDup(m_press.c_str())));
        DllFree(std::exchange(pRequest->m_pInput, DllStrDup(L"entered")));
    }
    IKxWaitMessage* CreateWaitMessage(const wchar_t*, int, int, bool, int, int, IKxWaitMessageCallback*, int,
                                      int) override
    {
        return nullptr;
    }
    wchar_t* BrowseForFolder(unsigned long, const wchar_t*, const wchar_t*, bool) override { return nullptr; }
    wchar_t* BrowseForFileInFolder(unsigned long, const wchar_t*, const wchar_t*, bool, const wchar_t*) override
    {
        return nullptr;
    }
    wchar_t* BrowseForFile(unsigned long, const wchar_t*, const wchar_t*, const wchar_t*) override { return nullptr; }
    wchar_t* GetButtonText(uint32_t nButton) override
    {
        const auto found = BUTTONS.find(int(nButton));
        return found == BUTTONS.end() ? nullptr : DllStrDup(found->second.c_str());
    }
    // The reverse of GetButtonText; 0 stands for a text that is not in the table.
    int GetButtonId(const KxString& text) override
    {
        for (const auto& [nId, button] : BUTTONS)
            if (text == button.c_str())
                return nId;
        return 0;
    }
    void SetMessageBoxStyle(KxMessageBoxRequest*, uint32_t nStyle, uint32_t, uint32_t) override { m_nStyle = nStyle; }

    const std::map<int, std::wstring> BUTTONS{{1, L"OK"}, {6, L"Yes"}, {7, L"No"}};
    std::wstring m_press;
    std::wstring m_shown;
    bool m_bChecked = false;
    // A start value that no call here passes, so the later comparison with 4 proves that the style
    // was really handed over.
    uint32_t m_nStyle = 99;
};

using MessageBoxTest = RecordingTools;

TEST_F(MessageBoxTest, AsksTheDialogService)
{
    Dialogs dialogs;
    KxString input(L"before");
    // The check box is asked for as ticked just when it has a text, because pCheckText[0] is zero
    // for an empty one.
    const auto ask = [](const wchar_t* pCheckText)
    { return KxMessageBoxEx(L"Sure?", L"Confirm", 4, 6, 7, pCheckText, uint32_t(-1), true, 1, pCheckText[0], L""); };
    const auto enter = [&input] { return KxInputBox(input, L"Name", L"New", L"Untitled", 1, 1, 2, true, false); };

    ASSERT_NE(KxTools::GetTools(true), nullptr);
    EXPECT_EQ(ask(L""), 7) << "no service";
    EXPECT_EQ(enter(), 2);
    EXPECT_FALSE(KxChoiceBox(L"Which?", L"Choose", L"This", L"That"));

    Find<void(void*)>("SetDialogService")(&dialogs);
    dialogs.m_press = L"Yes";
    EXPECT_EQ(ask(L""), 6);
    EXPECT_EQ(dialogs.m_shown, L"Confirm|Sure?||||");
    EXPECT_FALSE(dialogs.m_bChecked);
    EXPECT_EQ(ask(L"Do not ask again"), 6);
    // Button 1 was looked up through GetButtonText and became OK. Without a check text, as above,
    // that field stays empty.
    EXPECT_EQ(dialogs.m_shown, L"Confirm|Sure?|Do not ask again||OK|");
    EXPECT_TRUE(dialogs.m_bChecked);
    EXPECT_EQ(dialogs.m_nStyle, 4u);

    // Yes is still the pressed button and is not the one that accepts, so the entered text must be
    // thrown away.
    EXPECT_EQ(enter(), 2);
    EXPECT_STREQ(input, L"before");
    dialogs.m_press = L"OK";
    EXPECT_EQ(enter(), 1);
    EXPECT_STREQ(input, L"entered");
    EXPECT_EQ(dialogs.m_shown, L"New|Name||||Untitled");

    dialogs.m_press = L"That";
    EXPECT_FALSE(KxChoiceBox(L"Which?", L"Choose", L"This", L"That"));
    EXPECT_EQ(dialogs.m_shown, L"Choose|Which?|||||This|That");
    // The answer depends on the position, not on the text: the same press is now the first choice.
    EXPECT_TRUE(KxChoiceBox(L"Which?", L"Choose", L"That", L"This"));
    KxMessageBox(L"Text", L"Information", L"", true, true);
    EXPECT_EQ(dialogs.m_shown, L"Information|Text||||");
    EXPECT_FALSE(dialogs.m_bChecked);
    KxLibraryLoader::GetInstance().UnloadAll(false);
    // The library is still loaded through the handle of the fixture and would otherwise keep a
    // pointer to the dead local object.
    Find<void(void*)>("SetDialogService")(nullptr);
}
}   // namespace
