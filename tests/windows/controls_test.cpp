/*
 * Opens a window of controls, works it with played mouse, wheel and key events and with messages,
 * and compares the answers with what is expected. The window's procedure, note(), turns what it
 * hears into lines of `heard`, so most cases check one list of strings. Cases of one test share
 * the window, and each begins where the one before left it. The last test drops the fixed scripts
 * and plays pseudo-random steps, checking after each that at most one form has the caret.
 */
#include "card.h"

using platform::EventKind;
using platform::Key;
using Lines = std::vector<std::string>;

// A scroll bar, a palette, and a pane whose form lies far below what is seen.
class Controls : public CardTest {
protected:
    static std::int32_t note(Window*, WMRecord* record, Code object, WMMessage message,
        std::intptr_t parameter, std::intptr_t data)
    {
        if (message == WMMessage::open_layout) {
            // The bar keeps its value at offset 0 of the window's data (its user_data is 0), so
            // this is the 10 from which the first drag starts.
            store_little<std::int32_t>(user_data(record).data(), 10);
            WMSetPopup(record, id("SORT"), std::vector<std::string>(20, "Voce"));
        }
        const bool tells = message == WMMessage::changed || message == WMMessage::action;
        // FM01 is left out, so the form's reports stay out of the lines that are compared. For
        // ZOOM the two numbers are the new and the old value, as in "ZOOM 40 10".
        if (tells && object != id("FM01"))
            heard.push_back(code_text(object) + ' ' + std::to_string(parameter) + ' ' + std::to_string(data));
        if (message == WMMessage::tracking_starts || message == WMMessage::tracking_ends)
            heard.push_back(message == WMMessage::tracking_starts ? "held" : "let go");
        return 0;
    }

    void SetUp() override
    {
        CardTest::SetUp();
        using card::object;
        using forms::ObjectType;
        const forms::ControlData bar {.title = "Zoom", .user_data = 0, .action = forms::Action::tell};
        const forms::PaletteData palette {.tools
            = {{{0, 0, 28, 28}, "+", {'B' | forms::button_key::option}, true}, {{0, 32, 28, 60}, "-", {'C'}}},
            .action = forms::Action::tell};
        // Tre has negative sides, counted from the right edge. In a frame 150 wide it would lie at
        // 90 to 150 and cover part of Due, which reaches from 66 to 126.
        const forms::ButtonsData buttons {
            .buttons = {{.place = {0, 0, 16, 60}, .title = "Uno"},
                {.place = {0, 66, 16, 126}, .title = "Due"}, {.place = {0, -60, 16, 0}, .title = "Tre"}},
            .action = forms::Action::tell};
        forms::WindowDescriptor window;
        window.user_data_length = 4;
        // Places are top, left, bottom, right, and VIEW's zeros at the end let it reach the
        // window's edges: 400 by 240 here. The 2 after the form's data is VIEW's index in this
        // list counted from 0, whereas WMSearchID counts it as 3.
        window.objects = {object(id("ZOOM"), ObjectType::control, {0, 0, 16, 232}, bar),
            object(id("TOOL"), ObjectType::palette, {20, 0, 48, 100}, palette),
            object(id("VIEW"), ObjectType::subpane, {60, 0, 0, 0},
                forms::PaneData {{900, 1000}, forms::pane_flag::aim}),
            object(
                id("FM01"), ObjectType::form, {700, 20, 780, 300}, forms::FormData {.form = card::window}, 2),
            object(id("SORT"), ObjectType::popup, {24, 120, 47, 300}, forms::PopupData {}),
            object(id("buts"), ObjectType::buttons, {0, 240, 16, 390}, buttons)};
        keep(id("WMDE"), 31, window);
        // WindowData::procedure is an index into this list from 0, so the 1 in open_controls()
        // picks note.
        static constexpr WMExecProc procedures[] = {procedure, note};
        ASSERT_GE(MBInit({{}, procedures}), 0);
        ASSERT_GE(MBLoadMembers(1), 0);
        open_controls();
        // Lets the program settle, so that what opening reports is dropped with the next line and
        // not counted in a test's first case.
        play({});
        heard.clear();
    }
    static void open_controls()
    {
        forms::WindowData data {
            .place = {60, 40, 360, 440}, .flags = 1, .descriptor = 31, .procedure = 1, .title = "Vista"};
        MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
    }

    static void mouse(EventKind kind, Point at, int value = 0)
    {
        // The event lives on this stack frame and travels as a number, which is enough because
        // WProcCall is done with it before mouse() returns.
        platform::Event event {.kind = kind, .at = at, .clicks = 1, .value = value};
        WProcCall(platform::front_window(),
            kind == EventKind::wheel ? WProcMessage::wheel : WProcMessage::click, 0,
            reinterpret_cast<std::intptr_t>(&event));
    }
    static void hold_on(int turns)
    {
        // Each turn moves the clock by 30 and then gives the front window an idle call, which is
        // what makes a held control repeat. A count of 0 does nothing; a negative one must not be
        // passed.
        while (turns--) {
            platform::advance_clock(30);
            WProcCall(platform::front_window(), WProcMessage::idle, 0, 0);
        }
    }
    static Point seen_from() { return WMGetSubPane(MBMemberPtr(card::member)->wm, id("VIEW"))->position(); }
};

TEST_F(Controls, a_scroll_bar_tells_each_value_once)
{
    // 200 pixels between the arrows: the thumb takes 28 of them and moves 1.72 for each unit.
    const int thumb = 16 + 17 + 5;
    const struct {
        const char* what;
        Step step;
        Lines expected;
    } cases[] = {
        {"its thumb is dragged from 10 to 40",
            [=] {
                // The press is at 38: the arrow's 16, 17 for the value 10 (10 * 1.72), and 5 into
                // the thumb. Dragging by 52 adds 52 / 1.72, about 30, so the value becomes 40,
                // told once on release.
                mouse(EventKind::mouse_down, {thumb, 8});
                mouse(EventKind::mouse_move, {thumb + 20, 8});
                mouse(EventKind::mouse_move, {thumb + 52, 8});
                mouse(EventKind::mouse_up, {thumb + 52, 8});
            },
            {"held", "let go", "ZOOM 40 10"}},
        {"its arrow is held",
            [] {
                // The right arrow covers 216 to 232. The press itself counts one step and the two
                // turns one each, so 40 becomes 43.
                mouse(EventKind::mouse_down, {230, 8});
                hold_on(2);
                mouse(EventKind::mouse_up, {230, 8});
            },
            {"held", "ZOOM 41 40", "ZOOM 42 41", "ZOOM 43 42", "let go"}},
        {"a page before the thumb",
            [] {
                // At 43 the thumb begins near 90, so 20 lies between the left arrow and the thumb,
                // and the value drops by a page of 10.
                mouse(EventKind::mouse_down, {20, 8});
                mouse(EventKind::mouse_up, {20, 8});
            },
            {"held", "ZOOM 33 43", "let go"}},
        {"the wheel",
            [] {
                mouse(EventKind::wheel, {100, 8}, -3);
            },
            {"ZOOM 36 33"}},
        {"keys", [] { platform::play_key(Key::end, "", 0); }, {"ZOOM 100 36"}},
        {"the program",
            [] { WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, id("ZOOM"), WMMessage::value, 0, 500); },
            {}},
    };
    for (const auto& c : cases) {
        heard.clear();
        play({c.step});
        EXPECT_EQ(heard, c.expected) << c.what;
    }
    // The program's 500 is beyond the range: the stored value stays at the upper end, and nothing
    // was told, since the program itself made the change.
    EXPECT_EQ(load_little<std::int32_t>(user_data(MBMemberPtr(card::member)->wm).data()), 100);
}

TEST_F(Controls, the_program_finds_hides_and_sizes_objects)
{
    WMRecord* record = MBMemberPtr(card::member)->wm;
    EXPECT_EQ(WMSearchID(record, id("VIEW")), 3);
    EXPECT_EQ(WMSearchID(record, id("NONE")), 0);
    WM_Hide(record, id("TOOL"));
    play({});
    EXPECT_FALSE(find(*platform::front_window(), "+"));
    WM_Show(record, id("TOOL"));
    EXPECT_EQ(WMNewFrameRectSize(record, id("VIEW"), 200, 100), 3);
    play({});
    EXPECT_TRUE(find(*platform::front_window(), "+"));
    // The 12 is the strip that the pane's scroll bar takes from its width.
    EXPECT_EQ(WMGetSubPane(record, id("VIEW"))->view().width(), 200 - 12);
    // The mask lets all flags through, so this also proves that no other flag is set.
    EXPECT_EQ(MBGetFlags(card::member, ~0u), member_flag::window_open);
}

TEST_F(Controls, tools_run_by_click_by_key_and_while_they_are_held)
{
    // "b" without Option runs nothing, so typing gives one line for "+" and one for "-". The press
    // at (10, 30) is on "+": one report at once and one for each of two turns. The turns after the
    // release must add none.
    play({click("-"), type("b", platform::modifier::option), type("b"), type("c"), [] {
              mouse(EventKind::mouse_down, {10, 30});
              hold_on(2);
              mouse(EventKind::mouse_up, {10, 30});
              hold_on(2);
          }});
    EXPECT_EQ(heard, (Lines {"TOOL 0 2", "TOOL 0 1", "TOOL 0 2", "TOOL 0 1", "TOOL 0 1", "TOOL 0 1"}));
}

TEST_F(Controls, buttons_never_overlap_where_there_is_little_room)
{
    play({click("Uno"), click("Due"), click("Tre")});
    EXPECT_EQ(heard, (Lines {"buts 0 1", "buts 0 2", "buts 0 3"}));
}

TEST_F(Controls, a_pane_shows_the_field_with_the_caret_and_follows_the_mouse)
{
    EXPECT_FALSE(find(*MBMemberPtr(card::member)->window, "Nome")) << "it lies below";
    play({key(Key::tab), key(Key::tab), note_focus(), type("AB"), key(Key::tab)});
    const platform::Shown* field = find(*MBMemberPtr(card::member)->window, "Nome");
    ASSERT_TRUE(field);
    EXPECT_TRUE(field->focused);
    EXPECT_EQ(text_of(id("FM01"), 1), "AB");
    const Point now = seen_from();
    // The form starts at 700 in the plane and 228 of the plane's height is seen, so showing even
    // its top needs a position beyond 472.
    EXPECT_GT(now.y, 400);

    const struct {
        const char* what;
        Step step;
        Point expected;
    } cases[] = {
        {"the wheel",
            [] {
                mouse(EventKind::wheel, {200, 200}, 3);
            },
            {0, now.y - 60}},
        {"the ground is dragged",
            [] {
                // The plane goes with the mouse, so the position moves the other way: 40 to the
                // left adds 40 to x, 50 down takes 50 from y, on top of the wheel's 60. The
                // distance counts from the press, not from the first small move.
                mouse(EventKind::mouse_down, {380, 100});
                mouse(EventKind::mouse_move, {378, 102});
                mouse(EventKind::mouse_move, {340, 150});
                mouse(EventKind::mouse_up, {340, 150});
            },
            {40, now.y - 110}},
        {"beyond its end",
            [] {
                // The new position is packed with y in the upper 16 bits and x in the lower. 5000
                // is cut to the last position that still fills the view, 1000 - 228 = 772.
                WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, id("VIEW"), WMMessage::scroll_to, 2,
                    5000 << 16 | 0);
            },
            {0, 1000 - (240 - 12)}},
        {"a smaller plane",
            [] {
                // A plane smaller than the view leaves nothing to scroll, so the position has to
                // return to the origin.
                const Size small {100, 100};
                WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, id("VIEW"), WMMessage::plane_size, 0,
                    reinterpret_cast<std::intptr_t>(&small));
            },
            {0, 0}},
    };
    for (const auto& c : cases) {
        play({c.step});
        EXPECT_EQ(seen_from(), c.expected) << c.what;
    }
}

// Whatever comes, at most one form has the caret, nothing is touched after its end, and Escape leads out.
TEST_F(Controls, survive_thousands_of_random_events)
{
    // A value that starts with "b" opens a question in the middle of the check, and one that
    // starts with "c" is refused. The keyboard steps type both letters, so both ways are taken at
    // unforeseen moments.
    judge = [](std::span<std::byte> value) {
        if (value[0] == std::byte {'b'})
            run_modal(open_modal({.place = {0, 0, 100, 300}, .title = "?"}, nullptr, 0));
        return value[0] == std::byte {'c'} ? card::refused : 0;
    };
    std::uint32_t state = 0;
    const auto random = [&state](std::size_t below) {
        // A linear congruential generator, wrapping at 32 bits. Its low bits repeat after short
        // periods, so the result is taken from bit 8 upwards. The result is 0 to below - 1, and
        // below must not be 0.
        state = state * 1664525u + 1013904223u;
        return static_cast<int>((state >> 8) % below);
    };
    const auto use_keyboard = [&random] {
        constexpr Key keys[] = {Key::tab, Key::back_tab, Key::enter, Key::escape, Key::up, Key::down,
            Key::left, Key::home, Key::end, Key::backspace, Key::remove, Key::page_down};
        constexpr unsigned held[] = {0, 0, 0, platform::modifier::shift, platform::modifier::option};
        const int kind = random(8);
        if (kind < 4)
            type(std::string(1, "abc *"[random(5)]))();
        else if (kind < 7)
            key(keys[random(std::size(keys))], held[random(std::size(held))])();
        else
            type(std::string(1, "scvzxwa"[random(7)]), platform::modifier::command)();
    };
    const auto use_mouse = [&random] {
        constexpr EventKind kinds[]
            = {EventKind::mouse_down, EventKind::mouse_move, EventKind::mouse_up, EventKind::wheel};
        // The window is 400 wide, so some points fall beyond its right edge. Presses, moves and
        // releases are drawn singly and need not come in pairs.
        const Point at {random(500), random(300)};
        if (random(3) == 0)
            return platform::play_click(*platform::front_window(), at, 1 + random(2));
        mouse(kinds[random(std::size(kinds))], at, random(7) - 3);
        hold_on(random(3));
    };
    const auto act = [&] {
        // A window may have been closed by an earlier step, and the mouse helpers need one in
        // front, so a missing window is opened before anything else is played.
        if (!platform::front_window() || random(60) == 0)
            random(2) ? open_card() : open_controls();
        else
            random(2) ? use_keyboard() : use_mouse();
        int with_caret = 0;
        for (const Code name : {id("FM01"), id("FM02")})
            if (const FormHandle form = object_form(MBMemberPtr(card::member)->wm, name))
                with_caret += FMActiveField(*form) > 0;
        EXPECT_LE(with_caret, 1);
    };
    for (const std::uint32_t seed : {1, 2, 3}) {
        // The lambdas hold `state` by reference, so this restarts the sequence and a failing seed
        // can be repeated. The windows are not reset between seeds.
        state = seed;
        std::vector<Step> steps(1500, act);
        // A question still open when the steps run out would make PlayedProgram::idle() abort: it
        // sets `done` at the first empty turn and gives up at the second.
        steps.insert(steps.end(), 20, key(Key::escape));  // out of whatever is open
        play(steps);
    }
}
