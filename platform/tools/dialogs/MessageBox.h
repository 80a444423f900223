#pragma once

#include "platform/tools/dialogs/Box.h"

struct KxMessageBoxRequest;

// Asks what a request says. Lives on the stack of the main thread.
class MessageBox final : public Box
{
public:
    explicit MessageBox(KxMessageBoxRequest& request);
    ~MessageBox() { Close(); }

    // Returns when the user has answered, while all other windows go on painting. False when nobody could be asked.
    bool Ask();

    // Valid after Ask: the button, the last one when the box was closed, and what was typed.
    const std::wstring& GetAnswer() const { return m_answer; }
    const std::wstring& GetInput() const { return m_input; }

private:
    void CutText(int nHeight);   // ends it with "..." where it is higher

    void DrawContent(KxRect rect) override;
    void OnPressed(CControl& control) override;
    void OnClose() override;
    bool OnCharacter(wchar_t character) override;

    KxMessageBoxRequest& m_request;
    std::wstring m_text;
    KxSize m_textSize{};
    std::wstring m_input;
    std::wstring m_answer;
    bool m_bAnswered = false;
};
