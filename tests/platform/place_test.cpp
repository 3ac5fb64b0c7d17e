// Where the main window opens: as it was left, but always on a screen that is there.
#include "kt4/platform/desktop.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <sstream>

// Starts and ends the platform once per case with a kept place of left, top, width, height and a
// last number, then compares what desk_place() answers. A place off the screen is pushed back:
// 5000 4000 with 900 by 700 becomes 1280 - 900 = 380 and 800 - 700 = 100. Too large a size, or
// text without numbers, gives the whole screen.
TEST(DeskPlace, is_always_on_the_screen)
{
    // Qt reads this when its application object is created, so it has to come before start.
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    constexpr int screen_width = 1280, screen_height = 800, frame = 2;
    const struct {
        const char* kept;
        int left, top, width, height;
    } cases[] = {
        {"100 50 900 700 0", 100, 50, 900, 700},
        {"5000 4000 900 700 0", screen_width - 900, screen_height - 700, 900, 700},
        {"-800 -600 900 700 0", 0, 0, 900, 700},
        {"10 20 5000 5000 0", 0, 0, screen_width, screen_height},
        {"a few words", 0, 0, screen_width, screen_height},
    };
    for (const auto& c : cases) {
        std::string name = "norvo";
        char* arguments[] = {name.data(), nullptr};
        int count = 1;
        std::string why;
        ASSERT_GE(platform::start(count, arguments, "Norvo", c.kept, why), 0) << why;
        int left = -1, top = -1, width = 0, height = 0;
        std::istringstream(platform::desk_place()) >> left >> top >> width >> height;
        EXPECT_NEAR(left, c.left, frame) << c.kept;
        EXPECT_NEAR(top, c.top, frame) << c.kept;
        EXPECT_EQ(width, c.width) << c.kept;
        EXPECT_EQ(height, c.height) << c.kept;
        platform::end();
    }
}
