#include "Pages.h"

const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"checks", CreateChecksPage},
    {"edit", CreateEditPage},
    {"lists", CreateListsPage},
    {"menus", CreateMenusPage},
    {"sliders", CreateSlidersPage},
    {"suggestions", CreateSuggestionsPage},
    {"tabs", CreateTabsPage},
    {"texts", CreateTextsPage},
    {"trees", CreateTreesPage},
};
