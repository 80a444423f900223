/*
 * Opens a plain X window, lays out check boxes and buttons below content that a derived class
 * draws, and turns mouse and key events into calls of its virtual methods. A derived class fills
 * m_controls and then calls Open, which places them, draws the picture and enters the box in a
 * shared list. Deliver finds the box for an event in that list, and OnEvent leads on to OnPressed,
 * OnCharacter or OnClose. A change of state ends in Redraw, which paints the whole box anew. One
 * recursive lock guards the list and is held while events are handled and pictures drawn.
 */
#include "platform/tools/dialogs/Box.h"

#include "interfaces/IKxDisplayService.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImageApp.h"
#include "platform/text/Utf8.h"
#include "platform/tools/Tools.h"
#include "platform/tools/display/TextInput.h"
#include "platform/tools/skin/Colors.h"
#include "platform/tools/skin/Palette.h"
#include "platform/tools/skin/Screen.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>
#include <algorithm>
#include <cmath>
#include <mutex>
#include <utility>

namespace
{

constexpr int MARGIN = 16;   // round everything
constexpr int SPACING = 8;   // between the buttons
constexpr int CHECK_BOX = 20;
constexpr int LEAST_WIDTH = 260;   // window managers put the title between their own buttons

std::recursive_mutex s_lock;   // held while a box handles an event, so that none goes meanwhile

}   // namespace

// Those on the screen; guarded by s_lock.
static std::vector<Box*>& GetBoxes()
{
    // Never destroyed, so that a box or an event loop still running during program exit finds a
    // valid list.
    static auto& s_boxes = *new std::vector<Box*>;
    return s_boxes;
}

static Display* GetDisplay()
{
    IKxDisplayService* pDisplay = Tools::Get().GetDisplayService(true);
    return pDisplay ? pDisplay->GetDisplay(0) : nullptr;
}

static bool IsInside(KxPoint point, const KxRect& rect)
{
    return point.x >= rect.left && point.x < rect.right && point.y >= rect.top && point.y < rect.bottom;
}

bool Box::Deliver(const XEvent& event, TextInput* pTextInput)
{
    // Has to be recursive: handling the event usually leads to Redraw, which locks again in the
    // same thread.
    std::lock_guard lock(s_lock);
    for (Box* pBox : GetBoxes())
    {
        // icewm and i3 give the keyboard to whatever is clicked.
        if (event.type == FocusIn && pBox->m_nOwner == event.xany.window)
            XSetInputFocus(event.xany.display, pBox->m_nWindow, RevertToParent, CurrentTime);
        if (pBox->m_nWindow == event.xany.window)
        {
            // Returning right after the handler matters, since the handler may open or close a box
            // and so invalidate the loop's iterators.
            pBox->OnEvent(event, pTextInput);
            return true;
        }
    }
    return false;
}

int Box::Scale(int nDesignSize)
{
    return int(std::lround(nDesignSize * GetScreenScale()));
}

KxSize Box::GetTextSize(const std::wstring& text, int nMaxWidth)
{
    IKxImageApp* pImageApp = GetImageLibrary();
    IKxFontManager* pFonts = pImageApp ? pImageApp->GetFontManager() : nullptr;
    return pFonts ? pFonts->GetTextExtent(text.c_str(), nullptr, KX_TEXT_PLAIN, nMaxWidth) : KxSize{};
}

// Places the check boxes below the content and the buttons at the lower right; returns the size of the whole.
KxSize Box::PlaceControls(KxSize content)
{
    const int nMargin = Scale(MARGIN);
    const int nSpacing = Scale(SPACING);
    const int nHeight = GetTextHeight() + nSpacing;
    // Both margins, less the one spacing too many that the loop adds. At scale 1, two buttons of
    // 75 need 24 + 83 + 83 = 190, which is 16 + 75 + 8 + 75 + 16.
    int nButtonsWidth = 2 * nMargin - nSpacing;
    int nWidth = std::max(content.cx + 2 * nMargin, Scale(LEAST_WIDTH));
    int y = nMargin + content.cy;
    for (CControl& control : m_controls)
    {
        const int nTextWidth = GetTextSize(control.m_text, 0x7FFFFFFF).cx;
        if (!control.m_bCheckBox)
        {
            nButtonsWidth += std::max(Scale(75), nTextWidth + Scale(24)) + nSpacing;
            continue;
        }
        y += nSpacing;
        control.m_rect = {nMargin, y, nMargin + Scale(CHECK_BOX + 4) + nTextWidth, y + nHeight};
        y += nHeight;
        nWidth = std::max(nWidth, control.m_rect.right + nMargin);
    }
    nWidth = std::max(nWidth, nButtonsWidth);
    y += nMargin;
    // The final width is known only now, hence the second loop. In a box 260 wide, buttons needing
    // 190 start at 260 - 190 + 16 = 86 and end at 244, one margin from the edge.
    int x = nWidth - nButtonsWidth + nMargin;
    for (CControl& control : m_controls)
    {
        if (control.m_bCheckBox)
            continue;
        const int nTextWidth = GetTextSize(control.m_text, 0x7FFFFFFF).cx;
        control.m_rect = {x, y, x + std::max(Scale(75), nTextWidth + Scale(24)), y + nHeight};
        x = control.m_rect.right + nSpacing;
    }
    m_content = {nMargin, nMargin, nWidth - nMargin, nMargin + content.cy};
    return {nWidth, GetFirstButton() < int(m_controls.size()) ? y + nHeight + nMargin : y};
}

int Box::GetFirstButton() const
{
    // Without a button the result is the number of controls, an index that Press ignores and OnKey
    // checks for.
    const auto isButton = [](const CControl& control) { return !control.m_bCheckBox; };
    return int(std::find_if(m_controls.begin(), m_controls.end(), isButton) - m_controls.begin());
}

static void SetProperty(Display* pDisplay, Window nWindow, const char* pName, const char* pValue)
{
    const Atom nValue = XInternAtom(pDisplay, pValue, False);
    // Xlib expects data of format 32 as an array of long, also where long has 64 bits; an Atom is
    // exactly that.
    XChangeProperty(pDisplay, nWindow, XInternAtom(pDisplay, pName, False), XA_ATOM, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(&nValue), 1);
}

// In the middle of the owner; without one the window manager finds a place.
static void SetPlace(Display* pDisplay, Window nWindow, KxSize size, Window nOwner)
{
    XSizeHints hints = {};
    hints.flags = PMinSize | PMaxSize;
    // Equal least and greatest sizes keep the user from resizing the box, whose layout is computed
    // just once.
    hints.min_width = hints.max_width = size.cx;
    hints.min_height = hints.max_height = size.cy;
    XWindowAttributes attributes;
    Window nChild;
    int x, y;
    // The owner's own x and y would be relative to its parent, which may be a window manager's
    // frame, so its corner is translated to the root window.
    if (nOwner && XGetWindowAttributes(pDisplay, nOwner, &attributes) &&
        XTranslateCoordinates(pDisplay, nOwner, attributes.root, 0, 0, &x, &y, &nChild))
    {
        XSetTransientForHint(pDisplay, nWindow, nOwner);
        hints.flags |= PPosition;
        // An owner at 100 that is 800 wide puts a box of 260 at 100 + 270 = 370. The lower bound
        // of 0 keeps the upper left corner on the screen when the box is larger than the owner.
        XMoveWindow(pDisplay, nWindow, std::max(0, x + (attributes.width - size.cx) / 2),
                    std::max(0, y + (attributes.height - size.cy) / 2));
    }
    XSetWMNormalHints(pDisplay, nWindow, &hints);
}

bool Box::Open(const std::wstring& title, KxSize content, unsigned long nOwner)
{
    Display* pDisplay = GetDisplay();
    IKxImageApp* pImageApp = GetImageLibrary();
    m_pPicture.reset(pDisplay && pImageApp ? pImageApp->CreateImage() : nullptr);
    m_size = m_pPicture ? PlaceControls(content) : KxSize{};
    if (!m_pPicture || !m_pPicture->Create(m_size.cx, m_size.cy, {}, 0))
        return false;
    // Skips the check boxes, so that Enter and the space bar work the first button from the start.
    m_nFocus = GetFirstButton();
    m_nOwner = nOwner;

    // Once in the list, the box can be found by other threads; the lock keeps their events away
    // until it is completely set up.
    std::lock_guard lock(s_lock);
    m_nWindow = XCreateSimpleWindow(pDisplay, DefaultRootWindow(pDisplay), 0, 0, unsigned(m_size.cx),
                                    unsigned(m_size.cy), 0, 0, 0);
    GetBoxes().push_back(this);
    // Expose events are not needed, because the server repaints the window from its background
    // pixmap.
    XSelectInput(pDisplay, m_nWindow,
                 KeyPressMask | ButtonPressMask | ButtonReleaseMask | PointerMotionMask | LeaveWindowMask);
    SetPlace(pDisplay, m_nWindow, m_size, nOwner);
    SetProperty(pDisplay, m_nWindow, "_NET_WM_WINDOW_TYPE", "_NET_WM_WINDOW_TYPE_DIALOG");
    SetProperty(pDisplay, m_nWindow, "_NET_WM_STATE", "_NET_WM_STATE_MODAL");
    SetProperty(pDisplay, m_nWindow, "WM_PROTOCOLS", "WM_DELETE_WINDOW");
    const std::string name = ToUTF8(title);
    Xutf8SetWMProperties(pDisplay, m_nWindow, name.c_str(), name.c_str(), nullptr, 0, nullptr, nullptr, nullptr);
    // Drawn before the window is mapped, so that it appears with its picture.
    Redraw();
    XMapRaised(pDisplay, m_nWindow);
    TakeKeyboardIfUnmanaged(pDisplay);
    XFlush(pDisplay);
    return true;
}

// Only without a window manager, which would give it the keyboard, is the window on the screen already.
void Box::TakeKeyboardIfUnmanaged(Display* pDisplay)
{
    XWindowAttributes attributes;
    // Giving the focus to a window that isn't viewable is an X protocol error.
    if (!XGetWindowAttributes(pDisplay, m_nWindow, &attributes) || attributes.map_state != IsViewable)
        return;
    int nRevert;
    // Without an owner, the window that has the keyboard now takes that role, so that Close can
    // give it back.
    if (!m_nOwner)
        XGetInputFocus(pDisplay, &m_nOwner, &nRevert);
    XSetInputFocus(pDisplay, m_nWindow, RevertToParent, CurrentTime);
}

// Must run while the derived object is still whole, because events and drawing call its virtual
// methods. After a failed Open, or when called twice, it finds nothing to do.
void Box::Close()
{
    std::lock_guard lock(s_lock);
    std::erase(GetBoxes(), this);
    Display* pDisplay = GetDisplay();
    if (m_nWindow && pDisplay)
    {
        // The focus goes back only if the box still has it; a user who has moved on to another
        // window is not pulled away.
        Window nFocus = 0;
        int nRevert;
        XGetInputFocus(pDisplay, &nFocus, &nRevert);
        // openbox leaves the keyboard with nobody when a modal window goes.
        if (m_nOwner && nFocus == m_nWindow)
            XSetInputFocus(pDisplay, m_nOwner, RevertToParent, CurrentTime);
        XDestroyWindow(pDisplay, m_nWindow);
        XFlush(pDisplay);
    }
    // With 0 here, a later Redraw or ProcessOwnEvents returns without touching the destroyed
    // window.
    m_nWindow = 0;
}

void Box::DrawText(const std::wstring& text, KxRect rect, uint32_t nColor, uint32_t nFormat)
{
    m_pPicture->DrawText(text.c_str(), &rect, SwapColor(nColor), nullptr, nFormat | KX_TEXT_PLAIN, -1);
}

void Box::DrawPart(const wchar_t* pSection, const wchar_t* pItem, KxRect rect, int nState)
{
    if (IKxSkinElement* pPart = Tools::Get().GetSkin(true)->GetElement(pSection, pItem, 1))
        pPart->Draw(m_pPicture.get(), rect, nState);
}

void Box::DrawControl(const CControl& control, int nIndex)
{
    KxRect text = control.m_rect;
    // Sliding off the control with the mouse button held shows it released again, just as letting
    // go there presses nothing.
    const bool bPressed = nIndex == m_nPressed && nIndex == m_nHot;
    const int nState = bPressed ? 2 : nIndex == m_nFocus || nIndex == m_nHot ? 1 : 0;
    if (control.m_bCheckBox)
    {
        const int nTop = text.top + (text.bottom - text.top - Scale(CHECK_BOX)) / 2;
        // Two pictures for each state, unchecked before checked: a checked box below the pointer
        // is 2 * 1 + 1 = 3.
        DrawPart(L"Frame", L"CheckBox", {text.left, nTop, text.left + Scale(CHECK_BOX), nTop + Scale(CHECK_BOX)},
                 2 * nState + control.m_bChecked);
        // The same offset that PlaceControls reserves before the text; change both together.
        text.left += Scale(CHECK_BOX + 4);
        DrawText(control.m_text, text, Palette::TEXT, KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE);
        return;
    }
    DrawPart(L"Frame", L"Button", text, nState);
    if (nIndex == m_nFocus)   // else it would look like the one below the pointer
        DrawPart(L"Frame", L"FocusRing", text, 0);
    text.left += bPressed ? Scale(1) : 0;
    text.top += bPressed ? Scale(1) : 0;
    DrawText(control.m_text, text, nState == 1 ? Palette::ACCENT : Palette::TEXT,
             KX_TEXT_CENTER | KX_TEXT_MIDDLE | KX_TEXT_ONE_LINE);
}

void Box::Redraw()
{
    // Keeps two threads from drawing into the same picture, and Close from destroying the window
    // meanwhile.
    std::lock_guard lock(s_lock);
    Display* pDisplay = GetDisplay();
    if (!m_nWindow || !pDisplay)
        return;
    m_pPicture->Erase(SwapColor(Palette::WINDOW), 255);
    DrawContent(m_content);
    for (size_t n = 0; n < m_controls.size(); n++)
        DrawControl(m_controls[n], int(n));
    // A background pixmap must have the window's depth, which here is the root window's, the
    // screen's default.
    const Pixmap nPixmap = XCreatePixmap(pDisplay, m_nWindow, unsigned(m_size.cx), unsigned(m_size.cy),
                                         unsigned(DefaultDepth(pDisplay, DefaultScreen(pDisplay))));
    const KxDrawTarget target{pDisplay, nPixmap, DefaultGC(pDisplay, DefaultScreen(pDisplay))};
    m_pPicture->PaintTo(target, m_pPicture->GetBounds(), m_pPicture->GetBounds(), 0);
    XSetWindowBackgroundPixmap(pDisplay, m_nWindow, nPixmap);
    XFreePixmap(pDisplay, nPixmap);   // the window keeps it
    // Setting a background changes nothing on the screen yet; clearing the window paints it.
    XClearWindow(pDisplay, m_nWindow);
    XFlush(pDisplay);
}

void Box::ProcessOwnEvents()
{
    // XCheckIfEvent removes only events that this accepts, so those of other windows stay queued
    // for their own loop.
    const auto isOwn = [](Display*, XEvent* pEvent, XPointer pWindow) -> int
    { return pEvent->xany.window == *reinterpret_cast<unsigned long*>(pWindow); };
    Display* pDisplay = GetDisplay();
    XEvent event;
    // The window is checked again each round, since a handler may have closed the box.
    while (pDisplay && m_nWindow && XCheckIfEvent(pDisplay, &event, isOwn, reinterpret_cast<XPointer>(&m_nWindow)))
        Deliver(event, nullptr);
}

void Box::OnEvent(const XEvent& event, TextInput* pTextInput)
{
    if (event.type == KeyPress)
        OnKey(event, pTextInput);
    else if (event.type == MotionNotify)
        OnPointer({event.xmotion.x, event.xmotion.y});
    else if (event.type == LeaveNotify)
        OnPointer({-1, -1});
    else if (event.type == ButtonPress && event.xbutton.button == Button1)
    {
        // Brings m_nHot up to date first, as the press may come without a motion event before it.
        OnPointer({event.xbutton.x, event.xbutton.y});
        // A click beside the controls stores -1, so its release presses nothing, and the focus
        // stays where it was.
        m_nPressed = m_nHot;
        m_nFocus = m_nHot >= 0 ? m_nHot : m_nFocus;
        Redraw();
    }
    else if (event.type == ButtonRelease && event.xbutton.button == Button1)
    {
        // Cleared before Press, whose Redraw would otherwise still show the control held down.
        const int nPressed = std::exchange(m_nPressed, -1);
        OnPointer({event.xbutton.x, event.xbutton.y});
        if (nPressed >= 0 && nPressed == m_nHot)
            Press(nPressed);
        Redraw();
    }
    else if (event.type == ClientMessage)   // only the window manager's request to close is asked for
        OnClose();
}

void Box::OnPointer(KxPoint point)
{
    int nHot = -1;
    for (size_t n = 0; n < m_controls.size(); n++)
        if (IsInside(point, m_controls[n].m_rect))
            nHot = int(n);
    // The pointer moves far more often than it changes controls, so only a change costs a new
    // picture.
    if (std::exchange(m_nHot, nHot) != nHot)
        Redraw();
}

// True when the content took what the key types.
bool Box::Type(XEvent& event, TextInput* pTextInput)
{
    // Text typed with Ctrl or Alt is left out, and so are control characters except backspace.
    // Enter, Tab and Escape therefore stay unused here and go on to OnKey's list of keys.
    bool bUsed = false;
    if (pTextInput && !(event.xkey.state & (ControlMask | Mod1Mask)))
        for (const char32_t character : pTextInput->GetText(&event))
            if (character == '\b' || (character >= ' ' && character != 127))
                bUsed |= OnCharacter(wchar_t(character));
    return bUsed;
}

void Box::OnKey(XEvent event, TextInput* pTextInput)
{
    // A focused check box gets the keys before the content does; otherwise a text field would
    // swallow the space that toggles it. Enter on a check box presses the first button instead.
    const bool bCheckBox = m_nFocus < int(m_controls.size()) && m_controls[size_t(m_nFocus)].m_bCheckBox;
    if (!bCheckBox && Type(event, pTextInput))
        return Redraw();
    KeySym nKey = 0;
    XLookupString(&event.xkey, nullptr, 0, &nKey, nullptr);
    if (nKey == XK_Escape)
        return OnClose();
    if (nKey == XK_Tab || nKey == XK_Right || nKey == XK_Down)
        MoveFocus(1);
    else if (nKey == XK_ISO_Left_Tab || nKey == XK_Left || nKey == XK_Up)
        MoveFocus(-1);
    else if (nKey == XK_Return || nKey == XK_KP_Enter)
        Press(bCheckBox ? GetFirstButton() : m_nFocus);
    else if (nKey == XK_space)
        Press(m_nFocus);
}

void Box::MoveFocus(int nStep)
{
    const int nCount = int(m_controls.size());
    // Adding the count keeps the remainder from going negative: from 0 back among three controls
    // gives (0 - 1 + 3) % 3 = 2.
    m_nFocus = nCount > 0 ? (m_nFocus + nStep + nCount) % nCount : 0;
    Redraw();
}

void Box::Press(int nControl)
{
    // Catches the index GetFirstButton returns without buttons, and the focus of 0 in a box
    // without controls.
    if (nControl < 0 || nControl >= int(m_controls.size()))
        return;
    CControl& control = m_controls[size_t(nControl)];
    // Toggles a check box; for a button the result stays false.
    control.m_bChecked = control.m_bCheckBox && !control.m_bChecked;
    Redraw();
    OnPressed(control);
}
