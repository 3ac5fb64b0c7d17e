// A running program without a screen, and a person who works with it: each step is done when the program
// waits.
#pragma once

#include "kt4/windows/window.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <string>
#include <vector>

class PlayedProgram : private platform::Player {
protected:
    using Step = std::function<void()>;

    std::optional<std::string> next_file;  // what the person chooses in the next file dialog

    explicit PlayedProgram(const char* scale = "1")
    {
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
        setenv("QT_SCALE_FACTOR", scale, 1);
        std::string why;
        EXPECT_EQ(platform::start(argc, argv, "Norvo", "", why), 0) << why;
        platform::install_player(this);
    }
    ~PlayedProgram() override
    {
        platform::install_player(nullptr);
        platform::end();
    }

    // Before what the windows are made of goes.
    static void close_windows()
    {
        while (!platform::windows().empty())
            WMDisposeWindow(platform::windows().front(), nullptr);
    }

    // Runs the program until all steps are done and it waits again.
    void play(const std::vector<Step>& todo)
    {
        steps.assign(todo.begin(), todo.end());
        done = false;
        WProcMainLoop([this] { return done; });
    }

    static Step type(std::string text, unsigned modifiers = 0)
    {
        return [=] {
            for (const char letter : text)
                platform::play_key(platform::Key::character, std::string(1, letter), modifiers);
        };
    }
    static Step key(platform::Key key, unsigned modifiers = 0)
    {
        return [=] { platform::play_key(key, key == platform::Key::tab ? "\t" : "", modifiers); };
    }
    static void click_on(Window& window, const platform::Shown& thing)
    {
        const Rect place = thing.place;
        platform::play_click(window, {(place.left + place.right) / 2, (place.top + place.bottom) / 2}, 1);
    }

    // What the front window shows, a line each, for failures.
    static std::string screen()
    {
        const Window* window = platform::front_window();
        if (!window)
            return "no window";
        std::string all = "== " + window->title() + "\n";
        for (const platform::Shown& thing : window->shown())
            if (!thing.hidden)
                all += thing.label + ": " + thing.value + (thing.focused ? " <" : "")
                    + (thing.enabled ? "" : " (grey)") + "\n";
        return all;
    }

private:
    bool idle() override
    {
        platform::post([] {});  // a turn of the loop after each step
        if (!steps.empty()) {
            const Step next = std::move(steps.front());
            steps.pop_front();
            next();
        } else if (std::exchange(done, true)) {
            std::fputs(("a window still waits for its answer\n" + screen()).c_str(), stderr);
            std::abort();
        }
        return true;
    }
    std::optional<std::string> file(std::string_view) override { return std::exchange(next_file, {}); }

    std::deque<Step> steps;
    bool done = false;
    int argc = 1;
    char name[6] = "norvo";
    char* argv[2] = {name, nullptr};
};
