// The windows of lists and cards over an open company, and a person who works with them by keyboard.
#pragma once

#include "card_fixture.h"
#include "kt4/windows/window.h"
#include "norvo/cards/form_services.h"

#include <algorithm>
#include <array>
#include <deque>

namespace norvo {

class Desk : public Cards, private platform::Player {
protected:
    using Step = std::function<void()>;

    Desk()
    {
        setenv("QT_QPA_PLATFORM", "offscreen", 1);
        std::string why;
        EXPECT_EQ(platform::start(argc, argv, "Norvo", "", why), 0) << why;
        platform::install_player(this);
        install_form_services();
        install_alerts();
        install_program([](ProgramMessage message, std::intptr_t) -> std::int32_t {
            if (message == ProgramMessage::idle)
                card_idle();
            return 1;
        });
        EXPECT_GE(MBInit({member_procedures, window_procedures}), 0);
        EXPECT_GE(MBLoadMembers(1), 0);
    }

    ~Desk() override
    {
        while (!platform::windows().empty())
            WMDisposeWindow(platform::windows().front(), nullptr);
        platform::install_player(nullptr);
        platform::end();
    }

    // Each step is done when the program waits.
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
    // The button of the front window, by the letter that Alt reaches it with.
    static Step press(std::string title)
    {
        return [=] {
            const auto& shown = platform::front_window()->shown();
            const auto button = std::ranges::find_if(shown, [&](const platform::Shown& thing) {
                return thing.kind == platform::Shown::Kind::button && thing.label == title;
            });
            ASSERT_TRUE(button != shown.end() && button->enabled && button->access) << title << screen();
            platform::play_key(platform::Key::character, std::string(1, static_cast<char>(button->access)),
                platform::modifier::option);
        };
    }

    static Step click(std::string title)
    {
        return [=] {
            Window* window = platform::front_window();
            const auto thing = std::ranges::find_if(window->shown(), [&](const platform::Shown& shown) {
                return shown.kind == platform::Shown::Kind::button && shown.label == title;
            });
            ASSERT_TRUE(thing != window->shown().end()) << title << screen();
            const Rect place = thing->place;
            platform::play_click(
                *window, {(place.left + place.right) / 2, (place.top + place.bottom) / 2}, 1);
        };
    }

    // Something with this label shows this value in the front window.
    static Step sees(std::string label, std::string value)
    {
        return [=] {
            const auto& shown = platform::front_window()->shown();
            EXPECT_TRUE(std::ranges::any_of(shown,
                [&](const platform::Shown& thing) {
                    return !thing.hidden && thing.label == label && thing.value == value;
                }))
                << label << ": " << value << "\n"
                << screen();
        };
    }

    // What the front window shows, a line each, for failures.
    static std::string screen()
    {
        std::string all;
        const Window* window = platform::front_window();
        if (!window)
            return "no window";
        all = "== " + window->title() + "\n";
        for (const platform::Shown& thing : window->shown())
            if (!thing.hidden)
                all += thing.label + ": " + thing.value + (thing.focused ? " <" : "")
                    + (thing.enabled ? "" : " (grey)") + "\n";
        return all;
    }

private:
    bool idle() override
    {
        platform::post([] {});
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
    std::optional<std::string> file(std::string_view) override { return std::nullopt; }

    // As windows.yaml places them.
    static constexpr int member_count = 16;
    static constexpr std::array<MBProc, member_count> member_procedures = [] {
        std::array<MBProc, member_count> table {};
        table.fill(MBDefaultClassProc);
        table[9] = DnorFormWMBProc;
        return table;
    }();
    static constexpr std::array<WMExecProc, 59> window_procedures = [] {
        std::array<WMExecProc, 59> table {};
        table[17 - member_count] = IndexWProc;
        table[18 - member_count] = TabixWProc;
        table[39 - member_count] = FindWProc;
        table[41 - member_count] = VisXXWProc;
        table[44 - member_count] = HtabWProc;
        table[45 - member_count] = HdbxWProc;
        table[50 - member_count] = NoteWProc;
        return table;
    }();

    std::deque<Step> steps;
    bool done = false;
    int argc = 1;
    char name[6] = "norvo";
    char* argv[2] = {name, nullptr};
};

}
