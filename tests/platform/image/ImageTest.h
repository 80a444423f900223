/*
 * Loads the image library for each test and offers helpers that turn pixels into comparable text.
 * SetUp has to get the application object and initialise it before pictures or fonts are asked
 * for, and TearDown undoes that. Pictures from Make belong to the caller.
 */
#pragma once

#include "interfaces/IKxFontManager.h"
#include "interfaces/IKxImage.h"
#include "interfaces/IKxImageApp.h"

#include <dlfcn.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <memory>

// Meets the image library as any module does: by its export and its interfaces.
class ImageTest : public ::testing::Test
{
protected:
    void SetUp() override
    {
        // The library is looked for beside the test program, so the working directory does not
        // matter.
        const auto file = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "libKxImage.so";
        void* pLibrary = dlopen(file.c_str(), RTLD_LAZY | RTLD_NODELETE);
        // A failure returns from SetUp at once, before dlsym gets a null handle.
        ASSERT_NE(pLibrary, nullptr) << dlerror();
        m_pApp = reinterpret_cast<IKxImageApp* (*)()>(dlsym(pLibrary, "GetKxImageAppDLL"))();
        m_pApp->Initialize(false);
        m_pFonts = m_pApp->GetFontManager();
    }
    void TearDown() override { m_pApp->Uninitialize(false); }

    std::unique_ptr<IKxImage> Make(int nWidth, int nHeight, uint32_t nColor = 0, int nAlpha = 0)
    {
        std::unique_ptr<IKxImage> image(m_pApp->CreateImage());
        EXPECT_TRUE(image->Create(nWidth, nHeight, {}, 0));
        image->Erase(nColor, nAlpha);
        return image;
    }

    IKxImageApp* m_pApp = nullptr;
    IKxFontManager* m_pFonts = nullptr;
};

// The smallest rectangle that holds all pixels which differ from the one in the corner.
inline KxRect FindInk(IKxImage& image)
{
    // Starts inside out, so the first differing pixel sets all four sides. Without one, a 10 by 10
    // picture answers 10 10 0 0.
    KxRect ink{image.GetWidth(), image.GetHeight(), 0, 0};
    for (int y = 0; y < image.GetHeight(); y++)
        for (int x = 0; x < image.GetWidth(); x++)
            if (image.GetPixel(x, y) != image.GetPixel(0, 0))
                ink = {std::min(ink.left, x), std::min(ink.top, y), std::max(ink.right, x + 1), y + 1};
    return ink;
}

inline std::string ToText(const KxRect& rect)
{
    return std::to_string(rect.left) + " " + std::to_string(rect.top) + " " + std::to_string(rect.right) + " " +
           std::to_string(rect.bottom);
}
