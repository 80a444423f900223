#pragma once

#include "KxCoreLib/UI/KxControlsWndLayout.h"
#include "KxCoreLib/UI/popups/KxFixedSizeOkCancelPopupWnd.h"
#include "KxCoreLib/system/KxTimer.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

// A window of the gallery: shows one topic and prints what happens to its controls, a line each.
//
//   window 12582913                   the X window, once it is on the screen
//   place Save 8 8 75 23              a control in the window, or a part of one, whenever it moved
//   1.250 Save 70 0                   seconds, control, notification code, parameter
//   closed 1                          the result of the dialog
class GalleryPage : public KxFixedSizeOkCancelPopupWnd
{
public:
    explicit GalleryPage(const KxString& title) : m_title(title) {}

    KxString GetTitle() override { return m_title; }
    bool OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer) override;

    void Run();

    // What a page does after it has printed a notification: handlers may do away with the control that called them, or
    // with the whole window.
    enum Reaction
    {
        NO_REACTION,
        REMOVE_CONTROL,
        CLOSE_WINDOW,
    };
    static Reaction s_reaction;

protected:
    // Stacks a control below the others and prints its notifications under that name.
    template <class T>
    KxTypedWndPtr<T> Add(const std::string& name, const KxTypedWndPtr<T>& control, CLayoutHelper& layout,
                         PlaceMode mode = PLACE_OWN_SIZE)
    {
        PlaceControlTop(control, layout, -1, mode);
        Watch(name, control.Get());
        return control;
    }
    void Watch(const std::string& name, KxCallbackWnd* pControl);
    void PrintPlace(const std::string& name, const KxRect& place);   // in the window; from OnDraw

private:
    struct CWatched
    {
        std::string m_name;
        KxWndPtr m_control;
    };

    void OnNotify(KxCallbackParams& params);

    KxString m_title;
    KxTimer m_timer;
    std::vector<std::unique_ptr<CWatched>> m_watched;
    std::map<std::string, KxRect> m_places;   // as printed last
    bool m_bAnnounced = false;
};
