// Draws our look with the skin, the colours and the texts that controls get, and below it every part in all its states:
// skin_sheet FILE.png [scale]. The picture is there to be looked at.
#include "interfaces/IKxDllBuffer.h"
#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxIconService.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"
#include "interfaces/IKxProductInfo.h"
#include "interfaces/IKxSkinService.h"
#include "interfaces/IKxTools.h"
#include "tests/UI/Screen.h"
#include "tests/platform/tools/SkinParts.h"

#include <algorithm>
#include <cmath>
#include <cwchar>
#include <dlfcn.h>
#include <filesystem>
#include <fstream>
#include <memory>
#include <vector>

namespace
{

// Memory that the image saves itself into. Resizing may move the data, so a pointer from GetData
// holds only until the next SetSize.
class Buffer final : public IKxDllBuffer
{
public:
    void SetSize(int64_t nBytes) override { m_data.resize(size_t(nBytes)); }
    uint8_t* GetData() override { return m_data.data(); }
    int64_t GetSize() override { return int64_t(m_data.size()); }

private:
    std::vector<uint8_t> m_data;
};

// The values are passed to the skin as state numbers and index the text colours in Button, so
// their order must stay: NORMAL is 0 and DISABLED is 3.
enum State
{
    NORMAL,
    HOT,
    PRESSED,
    DISABLED
};

// Coordinates are design sizes.
class Sheet
{
public:
    // The sheet owns only the image; the tools, fonts and skin are borrowed and must outlive it.
    // The size is in design units: 1240 x 800 at scale 1.5 makes 1860 x 1200 pixels.
    Sheet(IKxTools& tools, IKxImageApp& imageApp, double scale, int nWidth, int nHeight)
        : m_tools(tools),
          m_fonts(*imageApp.GetFontManager()),
          m_skin(*tools.GetSkin(true)),
          m_scale(scale),
          m_pImage(imageApp.CreateImage())
    {
        m_pImage->Create(Scale(nWidth), Scale(nHeight), {}, 0);
        // An opaque ground below everything, on which translucent parts can be judged.
        m_pImage->Erase(0xDCD5CF, 255);
    }

    // Halves are rounded away from zero: 75 at scale 1.5 is 112.5 and becomes 113.
    int Scale(double designSize) const { return int(std::lround(designSize * m_scale)); }
    KxRect GetRect(double x, double y, double width, double height) const
    {
        // The edges are rounded, not the width, so that neighbours meet without gap or overlap. At
        // scale 1.25 a part from 10 to 20 covers pixels 13 to 25, and the next one, from 20,
        // starts at 25 as well.
        return {Scale(x), Scale(y), Scale(x + width), Scale(y + height)};
    }
    uint32_t GetColor(int nIndex, const wchar_t* pSection = nullptr)
    {
        return m_tools.GetProductInfo(true)->GetColor(nIndex, pSection);
    }
    // The width in design units, so that callers can add it to coordinates before these are
    // scaled. No font is passed, so a weight given to Write is not taken into account.
    double Measure(const wchar_t* pText)
    {
        return m_fonts.GetTextExtent(pText, nullptr, 0x100, 0x7FFFFFFF).cx / m_scale;
    }

    void Fill(double x, double y, double width, double height, int nColor, const wchar_t* pSection = nullptr)
    {
        m_pImage->FillRect(GetRect(x, y, width, height), GetColor(nColor, pSection), 255, 255);
    }
    void Frame(double x, double y, double width, double height, int nColor, const wchar_t* pSection = nullptr)
    {
        const uint32_t color = GetColor(nColor, pSection);
        m_pImage->Draw3dRect(GetRect(x, y, width, height), color, color, 255);
    }
    void Draw(const wchar_t* pSection, const wchar_t* pItem, double x, double y, double width, double height,
              int nState = 0)
    {
        // The element is used without a check, so section and item must exist in the skin.
        m_skin.GetElement(pSection, pItem, 1)->Draw(m_pImage.get(), GetRect(x, y, width, height), nState);
    }
    // The text is centred vertically in a box whose default height of 28 is that of the controls
    // here, so a label and its control share the same y.
    void Write(const wchar_t* pText, double x, double y, uint32_t nColor, uint32_t nFormat = KX_TEXT_MIDDLE,
               double width = 400, double height = 28, int nWeight = 100)
    {
        KxRect rect = GetRect(x, y, width, height);
        IKxFont* pFont = m_fonts.CreateForControl(100, nWeight, false);
        m_pImage->DrawText(pText, &rect, nColor, pFont, nFormat | KX_TEXT_ONE_LINE, -1);
        // The font is made anew for each text and given back once the text is drawn.
        pFont->Release();
    }

    // Returns the x for the next control, 8 units after this one, so that calls can be nested into
    // a row. The width is at least 75: a text of 30 gives 75, one of 80 gives 104 and thus a
    // result of x + 112.
    double Button(const wchar_t* pText, double x, double y, int nState)
    {
        constexpr const wchar_t* KEYS[] = {L"TextColor", L"OverTextColor", L"PressedTextColor", L"DisabledTextColor"};
        const double width = std::max(75.0, Measure(pText) + 24);
        // 1 or 0: the text of a pressed button moves one unit right and down, while its picture
        // stays in place.
        const int moved = nState == PRESSED;
        Draw(L"Frame", L"Button", x, y, width, 28, nState);
        // The state picks the key, so it must be from 0 to 3.
        Write(pText, x + moved, y + moved, uint32_t(m_skin.GetValue(L"Frame::Button", KEYS[nState], -1, true, false)),
              KX_TEXT_MIDDLE | KX_TEXT_CENTER, width);
        return x + width + 8;
    }
    // Leaves 6 units on each side of the text and returns the x for the next field. Of the states,
    // only DISABLED changes the text colour; the others differ just in the background.
    double Field(const wchar_t* pText, double x, double y, int nState)
    {
        const double width = Measure(pText) + 12;
        Draw(L"Frame::Edit", L"Background", x, y, width, 28, nState);
        Write(pText, x + 6, y, GetColor(nState == DISABLED ? 28 : 27));
        return x + width + 8;
    }
    void Combo(const wchar_t* pText, double x, double y, double width, int nState)
    {
        Draw(L"Frame::ComboBox", L"Background", x, y, width, 28, nState);
        // Covers the right 16 units of the background and stays NORMAL, so nState shows only in
        // the background.
        Draw(L"Frame", L"ComboBox", x + width - 16, y, 16, 28, NORMAL);
        Write(pText, x + 6, y, GetColor(39));
    }
    // A box of 20 in a row of 28 leaves 4 above and below, hence y + 4. The text starts 4 units
    // after the box, and the result is the x for the next control, 8 units after the text.
    double Check(const wchar_t* pItem, const wchar_t* pText, double x, double y, int nFrame)
    {
        Draw(L"Frame", pItem, x, y + 4, 20, 20, nFrame);
        Write(pText, x + 24, y, GetColor(35));
        return x + 24 + Measure(pText) + 8;
    }

    void DrawDialog(double x, double y);
    void DrawStates(double x, double y);
    void DrawMenu(double x, double y);
    void DrawList(double x, double y);
    void DrawParts(double x, double y, double right);

    // The image is encoded into memory first, so a failure there does not touch the file. A stream
    // that could not be opened or written stays in its failed state, so the check at the end
    // covers opening, writing and flushing.
    bool Save(const char* pFile)
    {
        Buffer buffer;
        if (!m_pImage->Save(&buffer, 0))
            return false;
        std::ofstream file(pFile, std::ios::binary);
        file.write(reinterpret_cast<const char*>(buffer.GetData()), buffer.GetSize());
        return bool(file.flush());
    }

private:
    IKxTools& m_tools;
    IKxFontManager& m_fonts;
    IKxSkinService& m_skin;
    const double m_scale;
    std::unique_ptr<IKxImage> m_pImage;
};

// A sample settings dialog, painted from back to front: ground, group box, then the controls.
void Sheet::DrawDialog(double x, double y)
{
    constexpr const wchar_t* CAPTION = L"Device Settings";
    Fill(x, y, 436, 290, 4);
    Draw(L"Groupbox", L"LeftBorder", x + 8, y + 8, 4, 230);
    // The side borders take 8 to 12 and 424 to 428, and the top and bottom ones fill the 412 units
    // between them, so the four pieces meet without overlapping.
    Draw(L"Groupbox", L"RightBorder", x + 424, y + 8, 4, 230);
    Draw(L"Groupbox", L"BottomBorder", x + 12, y + 234, 412, 4);
    Draw(L"Groupbox", L"TopBorder", x + 12, y + 8, 412, 22);
    // Drawn after the top border because it lies over it. Measure does not know the caption's
    // weight of 175, so the width gets 12 percent more, plus 20 units, of which 10 lie before the
    // text.
    Draw(L"Groupbox", L"CaptionArea", x + 14, y + 7, Measure(CAPTION) * 1.12 + 20, 24);
    Write(CAPTION, x + 24, y + 5, GetColor(35), KX_TEXT_MIDDLE, 300, 28, 175);
    Write(L"PCM Output Format:", x + 20, y + 38, GetColor(35));
    Combo(L"Auto (recommended)", x + 162, y + 38, 254, NORMAL);
    Check(L"CheckBox", L"Output DSD files in native DSD format", x + 20, y + 70, 1);
    Write(L"Buffer Time:", x + 20, y + 102, GetColor(35));
    Field(L"400000", x + 113, y + 102, NORMAL);
    Write(L"Advanced Option only: default 400000", x + 113, y + 134, GetColor(35));
    Write(L"Period Time:", x + 20, y + 166, GetColor(35));
    Field(L"100000", x + 113, y + 166, NORMAL);
    Write(L"Advanced Option only: default 100000", x + 113, y + 198, GetColor(35));
    Button(L"OK", x + 270, y + 254, HOT);
    // The ring must match the OK button, which has the minimum width of 75 as long as its text
    // measures no more than 51. Cancel then follows at 270 + 75 + 8 = 353.
    Draw(L"Frame", L"FocusRing", x + 270, y + 254, 75, 28);
    Button(L"Cancel", x + 353, y + 254, NORMAL);
}

// The controls by state, in rows 36 units apart, inside a margin of 10.
void Sheet::DrawStates(double x, double y)
{
    Fill(x, y, 330, 336, 4);
    x += 10;
    y += 10;
    // The inner call runs first and draws the left button; its result is where the outer one
    // starts. The rows below work the same way.
    Button(L"Hot, focused", Button(L"Normal", x, y, NORMAL), y, HOT);
    Button(L"Disabled", Button(L"Pressed", x, y + 36, PRESSED), y + 36, DISABLED);
    // State 2 of an edit field is shown as focused, while the same number means PRESSED for a
    // button, hence the bare number.
    Field(L"Disabled", Field(L"Focused", Field(L"Hot", Field(L"Normal", x, y + 72, NORMAL), y + 72, HOT), y + 72, 2),
          y + 72, DISABLED);
    Combo(L"Normal", x, y + 108, 130, NORMAL);
    Combo(L"Hot, focused", x + 138, y + 108, 130, HOT);
    double next = Check(L"CheckBox", L"On", Check(L"CheckBox", L"Off", x, y + 144, 0), y + 144, 1);
    next = Check(L"PartlyChecked", L"Partly", next, y + 144, 0);
    Check(L"CheckBox", L"Hot, focused", next, y + 144, 2);
    next = Check(L"RadioButton", L"On", Check(L"RadioButton", L"Off", x, y + 180, 0), y + 180, 1);
    Write(L"Link", next, y + 180, GetColor(35), KX_TEXT_MIDDLE | KX_TEXT_UNDERLINE);
    Write(L"Hot link", next + Measure(L"Link") + 8, y + 180, GetColor(37), KX_TEXT_MIDDLE | KX_TEXT_UNDERLINE);
    Draw(L"Slider", L"HorizontalBackground", x, y + 221, 190, 18);
    Draw(L"Slider", L"HorizontalFront", x, y + 221, 115, 18);
    // The handle is 18 wide, so starting at 106 puts its middle at 115, where the front part ends.
    Draw(L"Slider", L"HorizontalHandle", x + 106, y + 221, 18, 18);
    Draw(L"ProgressBar", L"Back", x, y + 252, 190, 28);
    Draw(L"ProgressBar", L"Front", x, y + 252, 80, 28);
    for (const wchar_t* pText : {L"Selected", L"Tab", L"Tab"})
    {
        // The first letter tells the selected tab from the others. Selected gives state 2, the
        // rest state 0.
        const int selected = *pText == L'S';
        const double width = Measure(pText) + 28;
        Draw(L"Tab", L"Button", x, y + 288, width, 28, 2 * selected);
        Write(pText, x + 14, y + 288,
              uint32_t(m_skin.GetInteger(L"Tab", selected ? L"SelectedTextColor" : L"TextColor", -1, false)));
        // Without a gap, so that the tabs touch.
        x += width;
    }
}

// Rows are 24 high and start at 4, 35, 59 and 90. The separators at 31 and 86 lie in the middle of
// the gaps of 7 units between the groups.
void Sheet::DrawMenu(double x, double y)
{
    Fill(x, y, 230, 118, 69);
    Frame(x, y, 230, 118, 72);
    // The bar behind Copy, painted before its text, which has colour 68 instead of 67.
    Fill(x + 4, y + 35, 222, 24, 70);
    Fill(x + 4, y + 31, 222, 1, 73);
    Fill(x + 4, y + 86, 222, 1, 73);
    Write(L"Undo", x + 16, y + 4, GetColor(67), KX_TEXT_MIDDLE, 100, 24);
    Write(L"Ctrl+Z", x + 136, y + 4, GetColor(67), KX_TEXT_MIDDLE, 90, 24);
    Write(L"Copy", x + 16, y + 35, GetColor(68), KX_TEXT_MIDDLE, 100, 24);
    Write(L"Ctrl+C", x + 136, y + 35, GetColor(68), KX_TEXT_MIDDLE, 90, 24);
    Write(L"Paste", x + 16, y + 59, GetColor(71), KX_TEXT_MIDDLE, 100, 24);
    Write(L"Check spelling", x + 16, y + 90, GetColor(67), KX_TEXT_MIDDLE, 200, 24);
    m_skin.GetTooltipBackground()->Draw(m_pImage.get(), GetRect(x, y + 132, 260, 32), 0);
    Write(L"How long the device can play by itself", x + 6, y + 134, GetColor(0));
}

// The numbers fill the frame exactly: 1 unit of border, a header of 26, five rows of 23 and 1 more
// of border make 143. Across, the columns end at 317, where the 12 units of scroll bar begin.
void Sheet::DrawList(double x, double y)
{
    constexpr struct
    {
        const wchar_t* m_pName;
        const wchar_t* m_pLength;
        // The state of the selection part, or -1 for a row without selection.
        int m_nSelection;
    } ROWS[] = {{L"Allegro", L"4:05", -1},
                {L"Adagio", L"7:41", 0},
                {L"Menuetto", L"3:58", 0},
                {L"Presto", L"5:12", 2},
                {L"Rondo", L"6:30", -1}};
    Fill(x, y, 330, 143, 5, L"List");
    Frame(x, y, 330, 143, 11, L"List");
    Draw(L"List", L"HeaderBar", x + 1, y + 1, 190, 26);
    Draw(L"List", L"HeaderBar", x + 191, y + 1, 126, 26);
    Draw(L"List", L"HeaderBarArrow", x + 172, y + 1, 16, 26);
    Write(L"Name", x + 7, y, GetColor(18));
    Write(L"Length", x + 197, y, GetColor(18));
    double top = y + 27;
    for (const auto& row : ROWS)
    {
        // Goes first, because the grid lines and texts of the row lie on top of it.
        if (row.m_nSelection >= 0)
            Draw(L"List", L"Selection", x + 1, top, 316, 23, row.m_nSelection);
        Fill(x + 1, top + 22, 316, 1, 17, L"List");
        Fill(x + 190, top, 1, 23, 17, L"List");
        Write(row.m_pName, x + 7, top, GetColor(11, L"List"), KX_TEXT_MIDDLE, 180, 23);
        Write(row.m_pLength, x + 197, top, GetColor(11, L"List"), KX_TEXT_MIDDLE, 110, 23);
        top += 23;
    }
    Draw(L"Scrollbar", L"VerticalBackground", x + 317, y + 1, 12, 141);
    Draw(L"Scrollbar", L"VerticalHandle", x + 317, y + 29, 12, 50);
}

// Parts that are stretched show it.
void Sheet::DrawParts(double x, double y, double right)
{
    // The ground extends 8 units beyond the parts on the left, right and top.
    Fill(x - 8, y - 8, right - x + 16, 400, 4);
    double left = x;
    double rowHeight = 0;
    for (const SkinPart& part : SKIN_PARTS)
    {
        const KxSize size = m_skin.GetElement(part.m_pSection, part.m_pItem, 1)->GetSize();
        // Matched with exact case against the item names in SKIN_PARTS.
        const bool bGlyph =
            wcsstr(part.m_pItem, L"Arrow") || wcsstr(part.m_pItem, L"Search") || !wcscmp(part.m_pItem, L"Close");
        // Glyphs, search parts and those with 8 states keep their own size; others are stretched
        // to at least 40 x 28. The skin gives pixels, so dividing by the scale cancels the scaling
        // in Draw: 20 pixels at scale 2 are 10 units and come out as 20 pixels again.
        const double width = bGlyph || part.m_nStates == 8 ? size.cx / m_scale : std::max(size.cx / m_scale, 40.0);
        const double height = bGlyph || part.m_nStates == 8 ? size.cy / m_scale : std::max(size.cy / m_scale, 28.0);
        // All states of a part stay in one row. Four states of width 40 need 176 units, so from
        // 1060 they would end at 1236, past 1216, and the part moves to the next row.
        if (left + part.m_nStates * (width + 4) > right)
        {
            left = x;
            y += rowHeight + 8;
            rowHeight = 0;
        }
        for (int i = 0; i < part.m_nStates; i++, left += width + 4)
            Draw(part.m_pSection, part.m_pItem, left, y, width, height, i);
        rowHeight = std::max(rowHeight, height);
        // With the 4 units after the last state, this sets different parts 16 units apart.
        left += 12;
    }
    IKxIconService* pIcons = m_tools.GetIconService(true);
    // The icons continue the last row, right after the last part.
    for (const wchar_t* pName : {L"Unchecked", L"Checked", L"GrayedCheck", L"Lock"})
    {
        pIcons->Draw(pIcons->GetIndex(pName), m_pImage.get(), GetRect(left, y, 16, 16), 255);
        left += 24;
    }
}

template <typename T>
T* Find(void* pLibrary, const char* pName)
{
    // A null handle must not reach dlsym, which would take it as a search through the whole
    // program. This way main sees a library that did not load and a missing export alike, as null.
    return reinterpret_cast<T*>(pLibrary ? dlsym(pLibrary, pName) : nullptr);
}

}   // namespace

// Returns 0 when the picture was saved, 1 when a library or the saving failed and 2 for wrong
// arguments.
int main(int nArguments, char** ppArguments)
{
    // Text that is not a number gives 0, which the check below rejects.
    const double scale = nArguments > 2 ? std::atof(ppArguments[2]) : 1;
    if (nArguments < 2 || scale < 0.5 || scale > 4)
    {
        std::fprintf(stderr, "skin_sheet FILE.png [scale]\n");
        return 2;
    }
    // 96 dots per inch at scale 1, so 1.5 gives 144. Declared before the sheet, it also outlives
    // it.
    const TestScreen screen(int(96 * scale));
    const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    void* pToolsLibrary = dlopen((folder / "libKxTools.so").c_str(), RTLD_NOW | RTLD_NODELETE);
    void* pImageLibrary = dlopen((folder / "libKxImage.so").c_str(), RTLD_NOW | RTLD_NODELETE);
    const auto getTools = Find<IKxTools*(int)>(pToolsLibrary, "GetKxToolsDLL");
    const auto getImageApp = Find<IKxImageApp*()>(pImageLibrary, "GetKxImageAppDLL");
    if (!getTools || !getImageApp)
    {
        std::fprintf(stderr, "%s\n", dlerror());
        return 1;
    }
    // Has to come before the tools are asked for, the same order as in ToolsTest.
    Find<void(int64_t)>(pToolsLibrary, "Attach")(100);
    Sheet sheet(*getTools(IKxTools::VERSION), *getImageApp(), scale, 1240, 800);
    // The panels stand side by side: the dialog ends at 460, the states go from 496 to 826, and
    // the menu and the list start at 858. The parts lie below them all.
    sheet.DrawDialog(24, 48);
    sheet.DrawStates(496, 48);
    sheet.DrawMenu(858, 48);
    sheet.DrawList(858, 226);
    sheet.DrawParts(32, 410, 1216);
    return sheet.Save(ppArguments[1]) ? 0 : 1;
}
