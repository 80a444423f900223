#include "Pages.h"

const std::vector<PageEntry> PAGES{
    {"buttons", CreateButtonsPage},
    {"checks", CreateChecksPage},
    {"sliders", CreateSlidersPage},
    {"texts", CreateTextsPage},
};
