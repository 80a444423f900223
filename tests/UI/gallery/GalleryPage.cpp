/*
 * Prints what happens in a page while its dialog runs. Watch ties a control to a name and
 * subscribes to its notifications, OnNotify prints them and then carries out the chosen reaction,
 * and OnDraw reports places that have changed since the last drawing.
 */
#include "GalleryPage.h"

#include <iomanip>
#include <iostream>

// All codes of KxNotification.
static constexpr uint32_t CODES[] = {11, 12, 13, 20, 21, 22, 23, 24, 30, 31,   50,   51,   70,   71,  72,
                                     73, 74, 75, 80, 81, 82, 83, 84, 90, 1000, 1001, 1002, 1003, 1004};

// Static, so one setting holds for all pages.
GalleryPage::Reaction GalleryPage::s_reaction = NO_REACTION;

// Codes that are missing in CODES are not subscribed to and so never printed from here.
void GalleryPage::Watch(const std::string& name, KxCallbackWnd* pControl)
{
    m_watched.push_back(std::make_unique<CWatched>(CWatched{name, pControl}));
    for (const uint32_t nCode : CODES)
        pControl->AddNotifyCallback(this, nCode, &GalleryPage::OnNotify);
}

// Prints first, because the reactions may remove the control whose pointer is compared here.
void GalleryPage::OnNotify(KxCallbackParams& params)
{
    std::cout << std::fixed << std::setprecision(3) << m_timer.GetElapsedMs() / 1000;
    for (const auto& pWatched : m_watched)
        if (pWatched->m_control.Get() == params.m_pWindow)
            std::cout << ' ' << pWatched->m_name;
    std::cout << ' ' << params.m_nCode << ' ' << params.m_nParameter << std::endl;
    if (s_reaction == REMOVE_CONTROL)
        RemoveControl(params.m_pWindow, true);
    if (s_reaction == CLOSE_WINDOW)
        EndPopup(43);
}

bool GalleryPage::OnDraw(CGDIBuffer* pBuffer, KxRect rect, const KxPoint& pointer)
{
    // The exchange returns the old value, so the handle is printed at the first drawing only.
    if (!std::exchange(m_bAnnounced, true))
        std::cout << "window " << GetHandle() << std::endl;
    for (const auto& pWatched : m_watched)
        if (pWatched->m_control.IsWindow())
            PrintPlace(pWatched->m_name, pWatched->m_control->GetRectInParent());
    return KxFixedSizeOkCancelPopupWnd::OnDraw(pBuffer, rect, pointer);
}

void GalleryPage::PrintPlace(const std::string& name, const KxRect& place)
{
    // Stores the new place while comparing it with the old one. A name seen for the first time is
    // compared with a default KxRect.
    if (place != std::exchange(m_places[name], place))
        std::cout << "place " << name << ' ' << place.left << ' ' << place.top << ' ' << place.GetWidth() << ' '
                  << place.GetHeight() << std::endl;
}

void GalleryPage::Run()
{
    const int nResult = DoModal({});
    std::cout << "closed " << nResult << std::endl;
}
