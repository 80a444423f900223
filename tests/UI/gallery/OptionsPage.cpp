/*
 * Builds one tree of options, from check boxes and number fields to commands, and prints what the
 * tree reports together with the option's present value. An option is addressed by its path, the
 * group and the caption joined by a backslash, so the same text adds it, limits it, links it and
 * reads it back. The options come first, then the links between them, and FinishOptions() ends the
 * set-up.
 */
#include "KxCoreLib/UI/KxWindowHelpers.h"
#include "KxCoreLib/UI/desktop/KxMonitor.h"
#include "KxCoreLib/UI/report/options/KxOptionsReportCtrl.h"
#include "Pages.h"

#include <algorithm>
#include <iostream>

namespace
{
class OptionsPage : public GalleryPage
{
public:
    OptionsPage() : GalleryPage(L"Options") {}

    void OnInitializeFixedSize(KxControlsWndFixedSizeLayout& layout) override
    {
        m_options = CreateOptionsReportCtrl();
        m_options->m_bBorder = true;
        // Rows scroll where the screen has no room for them all.
        const int nRoom = KxMonitor().GetMonitorRect().GetHeight() - ScaleForDPI(120);
        // Without scaling, a screen 1080 high leaves room for 960, so the tree gets its full 560;
        // one 600 high leaves 480, and the tree gets that.
        m_options->SetWindowPos(layout.TakeFromTop(std::min(ScaleForDPI(560), nRoom)), 0, {});
        Watch("Options", m_options.Get());

        m_options->AddCheckOption(L"Playback\\Play from memory", true, KXRP_END);
        m_options->AddTypedOption(L"Playback\\Bitstream", L"1", L"None|DoP|Native", KXRP_END, false);
        m_options->AddTypedOption(L"Playback\\Buffer", L"2", L"100 ms|250 ms|Long\\1 s|Long\\5 s", KXRP_END, true);
        m_options->AddCheckEditOption(L"Playback\\Fade in %s ms", true, L"20", KXRP_END);
        // The path has to contain the %s just as it was added, not the number that is shown in its
        // place.
        m_options->SetCheckEditRange(L"Playback\\Fade in %s ms", 1, 500, 20);
        m_options->AddNumberOption(L"Network\\Port", 52199, KXRP_END, 1024, 65535);
        m_options->AddEditOption(L"Network\\Name", L"Living room", KXRP_END);
        m_options->AddPasswordOption(L"Network\\Password", L"secret", KXRP_END);
        // The first list holds what is chosen at the start, the second all there is to choose
        // from, so Guests starts out unchosen.
        m_options->AddMultiSelectOption(L"Network\\Allow", Split(L"Phone|Tablet"), Split(L"Phone|Tablet|Guests"),
                                        KXRP_END);
        m_options->AddFolderOption(L"Files\\Folder", L"/tmp/", true, KXRP_END);
        m_options->AddCommandOption(L"Files\\Scan now", KXRP_END);
        m_options->AddCommandListOption(L"Files\\More", L"Forget all|Forget missing files", KXRP_END);
        m_options->AddStaticOption(L"Files\\1234 files are known", KXRP_END);
        m_options->AddLink(L"Playback\\Buffer", L"Playback\\Play from memory", KxOptionsReportCtrl::CLink::DISABLE_IF,
                           L"1");
        // The value belongs to the second path: the password is hidden once the port is 1024, the
        // lowest its range admits. With 52199 it shows.
        m_options->AddLink(L"Network\\Password", L"Network\\Port", KxOptionsReportCtrl::CLink::HIDE_IF, L"1024");
        m_options->FinishOptions(nullptr, nullptr, false);
    }

    // "told 4 Network\Port 1024": what the tree reports, and the value.
    int64_t OnChildNotify(int nCode, const KxString& text) override
    {
        // The reported text is the option's path, so it also serves as the key to the value.
        KxOwnedPtr<char> line;
        (text + L' ' + m_options->GetOptionValue(text, false)).ToUTF8(line);
        std::cout << "told " << nCode << ' ' << line.Get() << std::endl;
        return 0;
    }

private:
    static KxStringArray Split(const wchar_t* pText)
    {
        KxStringArray texts;
        texts.Split(pText, L"|");
        return texts;
    }

    KxTypedWndPtr<KxOptionsReportCtrl> m_options;
};
}   // namespace

std::unique_ptr<GalleryPage> CreateOptionsPage()
{
    return std::make_unique<OptionsPage>();
}
