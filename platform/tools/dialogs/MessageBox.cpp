/*
 * Shows a request's text, buttons, optional check box and optional input line, and runs the event
 * queue until the user decides. The constructor turns the request into controls, and Ask fits the
 * text to the screen, opens the box and loops. The handlers, called from within that loop, store
 * the answer and set m_bAnswered, which ends it. The request is kept by reference and has to
 * outlive the box.
 */
#include "platform/tools/dialogs/MessageBox.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/KxMessageBoxRequest.h"
#include "interfaces/KxNativeEvent.h"
#include "platform/tools/Language.h"
#include "platform/tools/Tools.h"
#include "platform/tools/dialogs/QuietWindow.h"
#include "platform/tools/skin/Palette.h"
#include "platform/tools/skin/Screen.h"

#include <X11/Xlib.h>
#include <algorithm>
#include <bit>

static constexpr int LONGEST_LINE = 480;
static constexpr int REST_HEIGHT = 220;   // of a box with all that it can have, its frame and the desktop's panels

// The toolkit's window that has the keyboard, else the program's first one; 0 for none.
static unsigned long FindOwner(IKxDisplayService& display)
{
    Window nFocus = 0;
    int nRevert;
    XGetInputFocus(display.GetDisplay(0), &nFocus, &nRevert);
    return display.GetWindowRegistry(true)->Find(nFocus, false) ? nFocus : display.GetFirstWindow();
}

MessageBox::MessageBox(KxMessageBoxRequest& request)
    : m_request(request), m_text(request.m_pText), m_input(request.m_pInputDefault)
{
    std::erase(m_text, L'\r');
    // An empty text means no check box. It goes in before the buttons, so the last control is
    // always a button.
    if (*request.m_pCheckText)
        m_controls.push_back({request.m_pCheckText, true, request.m_bChecked});
    for (int n = 0; n < std::clamp(request.m_nButtons, 0, KxMessageBoxRequest::MAX_BUTTONS); n++)
        m_controls.push_back({request.m_apButtonTexts[n]});
    // A request without buttons still needs one to be answered with.
    if (request.m_nButtons <= 0)
        m_controls.push_back({Language::Translate(L"OK")});
    m_answer = m_controls.back().m_text;   // closing a box declines, and the last button is the one that declines
}

bool MessageBox::Ask()
{
    IKxDisplayService* pDisplay = Tools::Get().GetDisplayService(true);
    if (!pDisplay || !pDisplay->GetDisplay(0))
        return false;
    const unsigned long nOwner = FindOwner(*pDisplay);
    const int nScreenHeight = DisplayHeight(pDisplay->GetDisplay(0), DefaultScreen(pDisplay->GetDisplay(0)));
    // Comes before measuring, because the content's size has to be that of the shortened text.
    CutText(nScreenHeight - Scale(REST_HEIGHT));
    m_textSize = GetTextSize(m_text, Scale(LONGEST_LINE));
    KxSize content = m_textSize;
    // Room for the field: one line of text and 16 more, of which DrawContent leaves 8 free above
    // it.
    if (m_request.m_bShowInput)
        content = {std::max(content.cx, Scale(LONGEST_LINE / 2)), content.cy + GetTextHeight() + Scale(16)};
    if (!Open(m_request.m_pCaption, content, nOwner))
        return false;

    // Made only once the box is open, and undone on either return from the loop.
    const QuietWindow quiet(nOwner);
    KxNativeEvent event;
    while (!m_bAnswered)
        if (IKxEventQueue* pQueue = pDisplay->GetEventQueue(true); !pQueue || !pQueue->ProcessEvent(&event))
            return false;
    return true;
}

void MessageBox::CutText(int nHeight)
{
    const auto fits = [&](const std::wstring& text) { return GetTextSize(text, Scale(LONGEST_LINE)).cy <= nHeight; };
    if (fits(m_text))
        return;
    size_t nLength = 0;
    // Finds the longest beginning that fits by halving steps. With 10 characters of which 6 fit, 8
    // fails, 4 and 4 + 2 fit, and 7 fails, leaving 6. This relies on longer text never being
    // lower.
    for (size_t nStep = std::bit_floor(m_text.size()); nStep > 0; nStep /= 2)
        if (nLength + nStep < m_text.size() && fits(m_text.substr(0, nLength + nStep) + L"..."))
            nLength += nStep;
    m_text.replace(nLength, m_text.npos, L"...");
}

void MessageBox::DrawContent(KxRect rect)
{
    DrawText(m_text, rect, Palette::TEXT, 0);
    if (!m_request.m_bShowInput)
        return;
    KxRect field = {rect.left, rect.top + m_textSize.cy + Scale(8), rect.right, rect.bottom};
    DrawPart(L"Frame::Edit", L"Background", field, 2);
    field.left += Scale(5);
    field.right -= Scale(5);
    // A text that is too long shows its end, where the caret is.
    const bool bFits = GetTextSize(m_input + L"|", 0x7FFFFFFF).cx <= field.right - field.left;
    DrawText(m_input + L"|", field, Palette::TEXT, KX_TEXT_MIDDLE | (bFits ? 0u : uint32_t(KX_TEXT_RIGHT)));
}

void MessageBox::OnPressed(CControl& control)
{
    if (control.m_bCheckBox)
    {
        // Written to the request at once, so a tick counts even if the box is then closed without
        // a button.
        m_request.m_bChecked = control.m_bChecked;
        return;
    }
    m_answer = control.m_text;
    m_bAnswered = true;
}

void MessageBox::OnClose()
{
    // Leaves m_answer as the constructor set it.
    m_bAnswered = true;
}

bool MessageBox::OnCharacter(wchar_t character)
{
    // Refusing the character lets the space bar press the focused button. With a field, even a
    // backspace in empty input counts as used.
    if (!m_request.m_bShowInput)
        return false;
    if (character != L'\b')
        m_input += character;
    else if (!m_input.empty())
        m_input.pop_back();
    return true;
}
