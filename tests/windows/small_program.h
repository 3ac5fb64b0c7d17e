// A program of a few windows, whose resources each test writes.
#pragma once

#include "tests/windows/played_program.h"

#include <filesystem>
#include <string>
#include <unistd.h>
#include <vector>

// Gives each test a new resource file, opened as store and installed as the place that forms are
// read from. heard and may_quit are static, so that the program function, which captures nothing,
// can reach them; SetUp therefore has to reset them for each test.
class SmallProgram : public testing::Test, protected PlayedProgram {
protected:
    using PlayedProgram::PlayedProgram;

    // What procedures heard, in order; each test writes what it looks at.
    static inline std::vector<std::string> heard;
    static inline std::int32_t may_quit = 1;

    void SetUp() override
    {
        // The process number keeps test programs that run at the same time from sharing a file.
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
        // Windows close while their resources are still installed. The address of store has to be
        // withdrawn before the fixture, which owns it, is destroyed.
        close_windows();
        forms::install_resources(nullptr);
        std::filesystem::remove(path);
    }

    template <class Record> void keep(Code type, std::int32_t number, const Record& record)
    {
        // A failed assertion leaves keep alone; the test that called it runs on.
        ASSERT_GE(SRAddResource(store, type, number, forms::stored(record)), 0);
    }

    // Clicks what shows this label or value in the front window.
    static Step click(std::string label)
    {
        // The front window is looked up when the step runs, so a click can be prepared before its
        // window opens.
        return [=] {
            Window* window = platform::front_window();
            const platform::Shown* found = window ? find(*window, label) : nullptr;
            ASSERT_TRUE(found) << label;
            click_on(*window, *found);
        };
    }

    static const platform::Shown* find(const Window& window, std::string_view label)
    {
        // The whole label or value must match, and the first visible match wins. The result points
        // into the window's own list, so use it before that list changes.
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
    std::filesystem::path path;
};
