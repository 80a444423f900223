#pragma once

#include "KxCoreLib/UI/KxWndTools.h"
#include "KxCoreLib/system/KxApp.h"
#include "KxCoreLib/system/KxTools.h"
#include "tests/UI/Screen.h"

#include <gtest/gtest.h>

// For tests of windows on a screen. The display service connects once for each process, so all tests share the screen,
// which ends after the process: libraries still say goodbye to it.
class Desktop : public testing::Test
{
protected:
    Desktop()
    {
        [[maybe_unused]] static const TestScreen* const pScreen = new TestScreen;
        static KxApp app;
        KxTools::LoadToolsLibrary();
    }

    // Lets the windows live until the condition is true; answers whether it came true in time.
    template <typename T>
    static bool RunUntil(T condition, std::chrono::milliseconds limit = std::chrono::seconds(10))
    {
        return WaitFor(
            [&]
            {
                if (condition())
                    return true;
                const bool bNever = false;
                KxWndTools::RunModalLoop(&bNever, {}, 20);   // conditions that start programs take their time
                return condition();
            },
            limit);
    }
};
