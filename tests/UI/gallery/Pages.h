/*
 * Connects the pages with the program's start: an entry joins a name to a creating function, and
 * PAGES holds the entries. The page classes themselves stay in their source files, so a caller
 * deals with GalleryPage alone.
 */
#pragma once

#include "GalleryPage.h"

struct PageEntry
{
    // Compared with the command line by strcmp(), so upper and lower case matter. It is also the
    // caption of the page's button.
    const char* m_pName;
    // Makes a new page with each call, and the caller owns it.
    std::unique_ptr<GalleryPage> (*m_pCreate)();
};

// Every page of the gallery. A new one is a source file and a line here and in Pages.cpp.
extern const std::vector<PageEntry> PAGES;

std::unique_ptr<GalleryPage> CreateButtonsPage();
std::unique_ptr<GalleryPage> CreateCellEditorsPage();
std::unique_ptr<GalleryPage> CreateCellsPage();
std::unique_ptr<GalleryPage> CreateChecksPage();
std::unique_ptr<GalleryPage> CreateEditPage();
std::unique_ptr<GalleryPage> CreateEditorsPage();
std::unique_ptr<GalleryPage> CreateFilenamesPage();
std::unique_ptr<GalleryPage> CreateFilesPage();
std::unique_ptr<GalleryPage> CreateListEditorPage();
std::unique_ptr<GalleryPage> CreateListsPage();
std::unique_ptr<GalleryPage> CreateManagerPage();
std::unique_ptr<GalleryPage> CreateMenusPage();
std::unique_ptr<GalleryPage> CreateOptionsPage();
std::unique_ptr<GalleryPage> CreateOwnPage();
std::unique_ptr<GalleryPage> CreateSkinsPage();
std::unique_ptr<GalleryPage> CreateSlidersPage();
std::unique_ptr<GalleryPage> CreateSuggestionsPage();
std::unique_ptr<GalleryPage> CreateTabsPage();
std::unique_ptr<GalleryPage> CreateTextsPage();
std::unique_ptr<GalleryPage> CreateTilesPage();
std::unique_ptr<GalleryPage> CreateTreesPage();
