// A desk without a screen, and what its tests do to it.
#pragma once

#include "kt4/platform/desktop.h"
#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>
#include <unistd.h>

class DeskTest : public testing::Test {
protected:
    void open_desk(const char* scale = "1", std::string_view place = "")
    {
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
        setenv("QT_SCALE_FACTOR", scale, 1);
        std::string why;
        ASSERT_EQ(platform::start(argc, argv, "Norvo", place, why), 0) << why;
        next();  // the desk has the keyboard now
    }
    void SetUp() override { open_desk(); }
    void TearDown() override { platform::end(); }

    static std::unique_ptr<platform::Window> open(Rect place,
        platform::Layer layer = platform::Layer::document, unsigned flags = platform::window_flag::closable)
    {
        auto window = platform::Window::open("Clienti", place, layer, flags);
        window->show(true);
        return window;
    }

    // What happens by itself when a desk opens or the mouse passes.
    static constexpr unsigned noise = static_cast<unsigned>(platform::EventKind::activate)
        | static_cast<unsigned>(platform::EventKind::desk_resized)
        | static_cast<unsigned>(platform::EventKind::mouse_move);

    // The next event, without waiting; of kind `none` when there is none.
    static constexpr auto none = platform::EventKind {};
    static platform::Event next(unsigned kinds = ~noise)
    {
        platform::Event event;
        if (!platform::next_event(event, 0, kinds))
            event.kind = none;
        return event;
    }
    static void type(std::string_view text, unsigned modifiers = 0)
    {
        platform::play_key(platform::Key::character, text, modifiers);
    }

    static std::string picture()
    {
        const std::string path = testing::TempDir() + "desk" + std::to_string(getpid()) + ".png";
        platform::save_picture(path);
        std::string bytes = contents_of(path);
        std::remove(path.c_str());
        return bytes;
    }

private:
    int argc = 1;
    char name[6] = "norvo";
    char* argv[2] = {name, nullptr};
};
