#pragma once

#include "interfaces/IKxImage.h"
#include "interfaces/KxGeometry.h"

#include <memory>
#include <string>
#include <vector>

class TextInput;
struct _XDisplay;
union _XEvent;

// A small X window of this library's own: some content, below it a row of buttons. The X server keeps its picture and
// paints it, so that it stays whole while the program is busy. Derived classes close it in their destructor.
class Box
{
public:
    // Every event loop hands its events to this first; true when one was for a box. Callable from any thread. Without
    // the text input nothing can be typed.
    static bool Deliver(const _XEvent& event, TextInput* pTextInput);

    Box(const Box&) = delete;
    Box& operator=(const Box&) = delete;

protected:
    struct CControl
    {
        std::wstring m_text;
        bool m_bCheckBox = false;   // else a button
        bool m_bChecked = false;
        KxRect m_rect{};
    };

    Box() = default;
    ~Box() = default;

    // The content gets its size in device pixels and a margin. False without a display or an image library.
    bool Open(const std::wstring& title, KxSize content, unsigned long nOwner);
    void Close();
    void Redraw();
    // Takes the events of this box alone, for a thread that runs no event loop.
    void ProcessOwnEvents();

    static int Scale(int nDesignSize);
    static KxSize GetTextSize(const std::wstring& text, int nMaxWidth);
    void DrawText(const std::wstring& text, KxRect rect, uint32_t nColor, uint32_t nFormat);   // 0xRRGGBB
    void DrawPart(const wchar_t* pSection, const wchar_t* pItem, KxRect rect, int nState);

    virtual void DrawContent(KxRect rect) = 0;
    virtual void OnPressed(CControl& control) = 0;
    virtual void OnClose() = 0;                                         // Escape, or the window manager's button
    virtual bool OnCharacter(wchar_t /*character*/) { return false; }   // also '\b'; true: it was used

    std::vector<CControl> m_controls;   // check boxes stand above the buttons

private:
    KxSize PlaceControls(KxSize content);
    int GetFirstButton() const;
    void TakeKeyboardIfUnmanaged(_XDisplay* pDisplay);
    void DrawControl(const CControl& control, int nIndex);
    void OnEvent(const _XEvent& event, TextInput* pTextInput);
    void OnKey(_XEvent event, TextInput* pTextInput);
    bool Type(_XEvent& event, TextInput* pTextInput);
    void OnPointer(KxPoint point);
    void MoveFocus(int nStep);
    void Press(int nControl);

    unsigned long m_nWindow = 0;
    unsigned long m_nOwner = 0;   // gets the keyboard back
    KxSize m_size{};
    KxRect m_content{};
    std::unique_ptr<IKxImage> m_pPicture;
    int m_nFocus = 0;
    int m_nHot = -1;       // below the pointer
    int m_nPressed = -1;   // where the mouse button went down
};
