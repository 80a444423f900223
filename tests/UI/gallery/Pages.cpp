#include "Pages.h"

const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"checks", CreateChecksPage},
    {"edit", CreateEditPage},
    {"lists", CreateListsPage},
    {"sliders", CreateSlidersPage},
    {"texts", CreateTextsPage},
    {"trees", CreateTreesPage},
};
