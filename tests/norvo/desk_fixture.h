// The windows of lists and cards over an open company, and a person who works with them by keyboard.
#pragma once

#include "card_fixture.h"
#include "norvo/cards/copy_list.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/procedures.h"
#include "tests/windows/played_program.h"

#include <algorithm>
#include <array>

namespace norvo {

// Sets up the open company of Cards for work at the windows, so that a test can hand a series of
// Steps to play and look at the screen in between. The constructor installs services, alerts and
// the program's own callback before it registers the procedure tables and loads the members. A
// Step looks up the front window when it runs, not when it is made, so one list of steps can
// follow windows that open and close.
class Desk : public Cards, protected PlayedProgram {
protected:
    explicit Desk(const std::string& seed = {})
        : Cards(seed)
    {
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

    // Runs before the destructors of both bases, so the windows go while the company beneath them
    // is still there.
    ~Desk() override { close_windows(); }

    // The button or tab of the front window, by the letter that Alt reaches it with.
    static Step press(std::string title)
    {
        // The title is copied into the step, which runs after this function has returned.
        return [=] {
            const auto& shown = platform::front_window()->shown();
            const auto found = std::ranges::find_if(shown, [&](const platform::Shown& thing) {
                using Kind = platform::Shown::Kind;
                return (thing.kind == Kind::button || thing.kind == Kind::tab) && thing.label == title;
            });
            // Without a letter there is no key to play, so a missing, disabled or letterless
            // control ends the step here and shows the screen.
            ASSERT_TRUE(found != shown.end() && found->enabled && found->access) << title << screen();
            platform::play_key(platform::Key::character, std::string(1, static_cast<char>(found->access)),
                platform::modifier::option);
        };
    }

    // Takes buttons only and asks for no Alt letter, unlike press.
    static Step click(std::string title)
    {
        return [=] {
            Window* window = platform::front_window();
            const auto thing = std::ranges::find_if(window->shown(), [&](const platform::Shown& shown) {
                return shown.kind == platform::Shown::Kind::button && shown.label == title;
            });
            ASSERT_TRUE(thing != window->shown().end()) << title << screen();
            click_on(*window, *thing);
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

private:
    // As windows.yaml places them.
    static constexpr int member_count = 16;
    // Each member gets the default procedure, except number 9.
    static constexpr std::array<MBProc, member_count> member_procedures = [] {
        std::array<MBProc, member_count> table {};
        table.fill(MBDefaultClassProc);
        table[9] = DnorFormWMBProc;
        return table;
    }();
    // Windows are numbered on from the members, so the index is the number less 16: 17 lands in
    // slot 1 and 51 in slot 35. Slots without an assignment stay empty.
    static constexpr std::array<WMExecProc, 59> window_procedures = [] {
        std::array<WMExecProc, 59> table {};
        table[17 - member_count] = IndexWProc;
        table[18 - member_count] = TabixWProc;
        table[39 - member_count] = FindWProc;
        table[41 - member_count] = VisXXWProc;
        table[44 - member_count] = HtabWProc;
        table[45 - member_count] = HdbxWProc;
        table[51 - member_count] = CopyWProc;
        return table;
    }();
};

}
