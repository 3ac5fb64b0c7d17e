// A program of a few windows, and a player who works with it: each step is done when the program waits.
#pragma once

#include "kt4/windows/window.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <string>
#include <unistd.h>
#include <vector>

class SmallProgram : public testing::Test, private platform::Player {
protected:
    using Step = std::function<void()>;

    // What procedures heard, in order; each test writes what it looks at.
    static inline std::vector<std::string> heard;
    static inline std::int32_t may_quit = 1;

    void SetUp() override
    {
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
        setenv("QT_SCALE_FACTOR", "1", 1);
        std::string why;
        ASSERT_EQ(platform::start(argc, argv, "Norvo", "", why), 0) << why;
        platform::install_player(this);
        path = std::filesystem::temp_directory_path() / ("windows" + std::to_string(getpid()) + ".res");
        ASSERT_GE(SRCreateResFile(path, id("TEST"), id("TEST"), store_flag::replace), 0);
        ASSERT_GE(SROpenResFile(store, path, store_flag::write), 0);
        forms::install_resources(&store);
        install_program([](ProgramMessage message, std::intptr_t data) -> std::int32_t {
            if (message == ProgramMessage::menu)
                heard.push_back("menu " + code_text(reinterpret_cast<const MenuChoice*>(data)->item));
            if (message == ProgramMessage::close)
                heard.push_back("quit");
            return message == ProgramMessage::close ? may_quit : 1;
        });
        heard.clear();
        may_quit = 1;
        ASSERT_GE(MBInit({}), 0);
    }

    void TearDown() override
    {
        while (!platform::windows().empty())
            WMDisposeWindow(platform::windows().front(), nullptr);
        forms::install_resources(nullptr);
        std::filesystem::remove(path);
        platform::install_player(nullptr);
        platform::end();
    }

    template <class Record> void keep(Code type, std::int32_t number, const Record& record)
    {
        ASSERT_GE(SRAddResource(store, type, number, forms::stored(record)), 0);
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
    // Clicks what shows this label or value in the front window.
    static Step click(std::string label)
    {
        return [=] {
            Window* window = platform::front_window();
            const platform::Shown* found = window ? find(*window, label) : nullptr;
            ASSERT_TRUE(found) << label;
            platform::play_click(*window,
                {(found->place.left + found->place.right) / 2, (found->place.top + found->place.bottom) / 2},
                1);
        };
    }

    static const platform::Shown* find(const Window& window, std::string_view label)
    {
        const auto found = std::ranges::find_if(window.shown(), [=](const platform::Shown& thing) {
            return !thing.hidden && (thing.label == label || thing.value == label);
        });
        return found == window.shown().end() ? nullptr : &*found;
    }

    // The label of what has the keyboard.
    static std::string focus()
    {
        const Window* window = platform::front_window();
        if (!window)
            return "";
        const auto found = std::ranges::find_if(window->shown(), &platform::Shown::focused);
        return found == window->shown().end() ? "" : found->label;
    }
    static Step note_focus()
    {
        return [] { heard.push_back(focus()); };
    }

    SRResFile store;

private:
    bool idle() override
    {
        platform::post([] {});  // a turn of the loop after each step
        if (!steps.empty()) {
            const Step next = std::move(steps.front());
            steps.pop_front();
            next();
        } else if (std::exchange(done, true)) {
            std::fputs("a window still waits for its answer\n", stderr);
            std::abort();
        }
        return true;
    }
    std::optional<std::string> file(std::string_view) override { return std::nullopt; }

    std::filesystem::path path;
    std::deque<Step> steps;
    bool done = false;
    int argc = 1;
    char name[6] = "norvo";
    char* argv[2] = {name, nullptr};
};
