#pragma once

#include "Screen.h"

#include <map>
#include <poll.h>
#include <sstream>
#include <utility>
#include <vector>

// One page of the gallery, started as a program of its own and driven by real events. What it prints is described in
// gallery/GalleryPage.h.
class GalleryProgram
{
public:
    struct Place
    {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };

    // "buttons", or "buttons remove": the page and how it reacts to notifications.
    explicit GalleryProgram(const std::string& page)
    {
        const std::string command = "exec '" + GetFolder() + "/gallery' " + page + " 2>&1";
        m_pPipe = popen(command.c_str(), "re");
        if (!m_pPipe || !WaitForWindow(0))
            throw std::runtime_error("the gallery did not open: " + m_output);
    }
    ~GalleryProgram()
    {
        if (m_pPipe)
            End();
    }
    GalleryProgram(const GalleryProgram&) = delete;
    GalleryProgram& operator=(const GalleryProgram&) = delete;

    // Until the window that was opened as the nth is the one that gets the keys; it is used from then on.
    bool WaitForWindow(size_t n)
    {
        // On a busy machine the program needs long to load.
        const bool bOpened = WaitFor([&] { return m_windows.size() > n || !Read(100); }, std::chrono::seconds(60)) &&
                             m_windows.size() > n;
        if (!bOpened)
            return false;
        m_window = m_windows[n];
        return WaitFor([this] { return TestScreen::Run("xdotool getactivewindow") == m_window; });
    }

    // Ends the program with its window and answers with its exit code, which is not 0 when it did something wrong with
    // memory.
    int End()
    {
        if (!m_windows.empty())
            TestScreen::Run("xkill -id " + m_windows.front());
        WaitFor([this] { return !Read(100); });
        return pclose(std::exchange(m_pPipe, nullptr));
    }

    const std::string& GetWindow() const { return m_window; }
    const std::string& GetOutput() const { return m_output; }

    // Reads on until a line holds the text; false at the end of the program or after ten seconds.
    bool WaitForLine(const std::string& text)
    {
        return WaitFor([&] { return Find(text) || !Read(100) || Find(text); }) && Find(text);
    }
    // Reads for so long and answers how many lines held the text since the start.
    int CountLines(const std::string& text, std::chrono::milliseconds time)
    {
        const auto end = std::chrono::steady_clock::now() + time;
        while (std::chrono::steady_clock::now() < end && Read(10))
            ;
        int nCount = 0;
        for (const std::string& line : m_lines)
            nCount += line.find(text) != std::string::npos;
        return nCount;
    }

    // Moves the pointer to the middle of a control, then does more: "click 1", "mousedown 1 sleep 0.5 mouseup 1".
    void Point(const std::string& control, const std::string& more = "")
    {
        WaitForLine("place " + control + ' ');
        const Place place = m_places.at(control);
        TestScreen::Run("xdotool mousemove --window " + m_window + ' ' + std::to_string(place.x + place.width / 2) +
                        ' ' + std::to_string(place.y + place.height / 2) + ' ' + more);
    }
    void Click(const std::string& control) { Point(control, "click 1"); }

private:
    static std::string GetFolder()
    {
        char aName[4096];
        const ssize_t nLength = readlink("/proc/self/exe", aName, sizeof(aName));
        const std::string name(aName, size_t(nLength));
        return name.substr(0, name.rfind('/'));
    }

    bool Find(const std::string& text) const
    {
        for (const std::string& line : m_lines)
            if (line.find(text) != std::string::npos)
                return true;
        return false;
    }

    // False at the end of the program.
    bool Read(int nMilliseconds)
    {
        pollfd waiting{fileno(m_pPipe), POLLIN, 0};
        if (poll(&waiting, 1, nMilliseconds) <= 0)
            return true;
        char aText[4096];
        const ssize_t nRead = read(waiting.fd, aText, sizeof(aText));
        if (nRead <= 0)
            return false;
        m_output.append(aText, size_t(nRead));
        for (size_t nEnd; (nEnd = m_output.find('\n', m_nParsed)) != std::string::npos; m_nParsed = nEnd + 1)
            AddLine(m_output.substr(m_nParsed, nEnd - m_nParsed));
        return true;
    }

    void AddLine(const std::string& line)
    {
        m_lines.push_back(line);
        std::istringstream words(line);
        std::string kind, name;
        words >> kind >> name;
        if (kind == "window")
            m_windows.push_back(name);
        if (kind == "place")
        {
            Place& place = m_places[name];
            words >> place.x >> place.y >> place.width >> place.height;
        }
    }

    FILE* m_pPipe = nullptr;
    std::string m_output;
    size_t m_nParsed = 0;
    std::vector<std::string> m_lines;
    std::vector<std::string> m_windows;
    std::string m_window;   // the one in use
    std::map<std::string, Place> m_places;
};
