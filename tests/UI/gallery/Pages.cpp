/*
 * Pairs the name of each page listed with the function that creates it.
 */
#include "Pages.h"

// The list page makes its buttons in this order and finds the page by the button's index. A name
// must occur once, as the search by name takes the first match.
const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"celleditors", CreateCellEditorsPage},
    {"cells", CreateCellsPage},
    {"checks", CreateChecksPage},
    {"edit", CreateEditPage},
    {"editors", CreateEditorsPage},
    {"filenames", CreateFilenamesPage},
    {"listeditor", CreateListEditorPage},
    {"lists", CreateListsPage},
    {"manager", CreateManagerPage},
    {"menus", CreateMenusPage},
    {"options", CreateOptionsPage},
    {"own", CreateOwnPage},
    {"skins", CreateSkinsPage},
    {"sliders", CreateSlidersPage},
    {"suggestions", CreateSuggestionsPage},
    {"tabs", CreateTabsPage},
    {"texts", CreateTextsPage},
    {"tiles", CreateTilesPage},
    {"trees", CreateTreesPage},
};
