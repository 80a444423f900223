#include "Pages.h"

const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"checks", CreateChecksPage},
    {"edit", CreateEditPage},
    {"sliders", CreateSlidersPage},
    {"texts", CreateTextsPage},
    {"trees", CreateTreesPage},
};
