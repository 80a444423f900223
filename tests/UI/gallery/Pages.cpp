#include "Pages.h"

const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"checks", CreateChecksPage},
    {"edit", CreateEditPage},
    {"editors", CreateEditorsPage},
    {"filenames", CreateFilenamesPage},
    {"lists", CreateListsPage},
    {"menus", CreateMenusPage},
    {"sliders", CreateSlidersPage},
    {"suggestions", CreateSuggestionsPage},
    {"tabs", CreateTabsPage},
    {"texts", CreateTextsPage},
    {"trees", CreateTreesPage},
};
