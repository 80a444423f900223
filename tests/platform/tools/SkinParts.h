/*
 * Lists skin parts by section, item and number of states, in one table that both the skin tests
 * and the skin sheet walk through. The tests demand that the skin reports exactly the listed count
 * and can draw states 0 up to the count minus 1. The sheet draws the same states side by side, in
 * the order of the table.
 */
#pragma once

struct SkinPart
{
    const wchar_t* m_pSection;
    const wchar_t* m_pItem;
    // Valid states run from 0 to this number minus 1: a button with 4 takes 0 to 3, and drawing
    // state 4 must fail. The sheet also takes a count of 8 as the sign that a part is shown in its
    // own size.
    int m_nStates;
};

// The parts that the controls ask for, some in another case than the skin's own.
constexpr SkinPart SKIN_PARTS[] = {
    {L"Frame", L"Button", 4},
    {L"Frame", L"FocusRing", 1},
    {L"FRAME", L"Checkbox", 8},
    {L"Frame", L"PartlyChecked", 4},
    {L"Frame", L"RadioButton", 8},
    {L"Frame", L"ComboBox", 4},
    {L"Frame::Edit", L"Background", 4},
    {L"Frame::ComboBox", L"Background", 4},
    {L"UpDown", L"Up", 4},
    {L"UpDown", L"Down", 4},
    {L"Groupbox", L"LeftBorder", 1},
    {L"Groupbox", L"RightBorder", 1},
    {L"Groupbox", L"TopBorder", 1},
    {L"Groupbox", L"BottomBorder", 1},
    {L"Groupbox", L"CaptionArea", 1},
    {L"ProgressBar", L"Back", 1},
    {L"ProgressBar", L"Front", 1},
    {L"Scrollbar", L"VerticalBackground", 1},
    {L"Scrollbar", L"HorizontalBackground", 1},
    {L"Scrollbar", L"Stump", 1},
    {L"Scrollbar", L"VerticalHandle", 4},
    {L"Scrollbar", L"HorizontalHandle", 4},
    {L"Scrollbar", L"VerticalUpArrowGlyph", 4},
    {L"Scrollbar", L"VerticalDownArrowGlyph", 4},
    {L"Scrollbar", L"HorizontalLeftArrowGlyph", 4},
    {L"Scrollbar", L"HorizontalRightArrowGlyph", 4},
    {L"Slider", L"VerticalBackground", 1},
    {L"Slider", L"HorizontalBackground", 1},
    {L"Slider", L"HorizontalFront", 2},
    {L"Slider", L"VerticalHandle", 4},
    {L"Slider", L"HorizontalHandle", 4},
    {L"Tab", L"Button", 3},
    {L"Tab", L"Close", 4},
    {L"SplitViewTab", L"Button", 3},
    {L"SplitViewTab", L"Close", 4},
    {L"List", L"Selection", 3},
    {L"List", L"FocusRing", 1},
    {L"List", L"HeaderBar", 3},
    {L"List", L"HeaderBarArrow", 2},
    {L"List", L"Lasso", 2},
    {L"List", L"InPlaceFindToolbar", 1},
    {L"Tree", L"Selection", 3},
    {L"Tree", L"ExpandButton", 2},
    {L"Playerbar", L"Search", 1},
    {L"PlayerBar", L"SearchMenuButton", 4},
    {L"PlayerBar", L"SearchClearButton", 4},
    {L"PlayerBar", L"SearchGoButton", 4},
};
