#include "Pages.h"

#include "KxCoreLib/system/KxApp.h"

#include <algorithm>
#include <csignal>
#include <cstring>
#include <iostream>

// Shows the controls of the window toolkit, each with everything it can do. "gallery PAGE" opens one page, "gallery"
// a window with a button for each. With "remove" or "close" after the page, the first notification of a control removes
// it or closes the window.

namespace
{
class ListPage : public GalleryPage
{
public:
    ListPage() : GalleryPage(L"Gallery") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        for (const PageEntry& page : PAGES)
        {
            KxString name;
            name.AppendNarrow(page.m_pName, int(std::strlen(page.m_pName)));
            m_buttons.push_back(std::make_unique<KxWndPtr>(Add(page.m_pName, CreateButton(name), layout)));
            static_cast<KxCallbackWnd*>(m_buttons.back()->Get())
                ->AddNotifyCallback(this, NOTIFY_CLICKED, &ListPage::OnPage);
        }
    }

private:
    void OnPage(KxCallbackParams& params)
    {
        for (size_t n = 0; n < m_buttons.size(); n++)
            if (m_buttons[n]->Get() == params.m_pWindow)
                return PAGES[n].m_pCreate()->Run();
    }

    std::vector<std::unique_ptr<KxWndPtr>> m_buttons;
};

class GalleryApp : public KxDllApp
{
public:
    explicit GalleryApp(const char* pPage) : m_pPage(pPage) {}

    void Run() override
    {
        if (!m_pPage)
            return ListPage().Run();
        const auto page = std::find_if(PAGES.begin(), PAGES.end(),
                                       [this](const PageEntry& entry) { return strcmp(entry.m_pName, m_pPage) == 0; });
        if (page != PAGES.end())
            return page->m_pCreate()->Run();
        std::cerr << "gallery: there is no page \"" << m_pPage << "\"\n";
        SetExitCode(2);
    }

private:
    const char* m_pPage;
};
}   // namespace

int main(int argc, char** argv)
{
    signal(SIGPIPE, SIG_IGN);   // without its X server it ends like any other time, also while it writes
    const std::string reaction = argc > 2 ? argv[2] : "";
    if (reaction == "remove")
        GalleryPage::s_reaction = GalleryPage::REMOVE_CONTROL;
    if (reaction == "close")
        GalleryPage::s_reaction = GalleryPage::CLOSE_WINDOW;
    GalleryApp app(argc > 1 ? argv[1] : nullptr);
    return app.Main(nullptr, 0, 0);
}
