/*
 * Plays keys, clicks and program calls into the card and compares what its procedure noted. Steps
 * given to play run in order, and most tests then look at heard, at saved or at the window found
 * through the member number. The tests cover field checks and the caret, closing and quitting,
 * modal questions, windows smaller than their contents, timers and event flushing. Since heard
 * also collects activations, a test either expects "Scheda on" first or clears heard once the card
 * is open.
 */
#include "card.h"

#include "kt4/platform/events.h"
#include "kt4/windows/member_calls.h"

#include <QApplication>
#include <QWidget>

using platform::Key;
using platform::modifier::command;
using platform::modifier::option;
using Lines = std::vector<std::string>;

// On screens of both densities.
class ScaledCard : public CardTest, public testing::WithParamInterface<const char*> {
protected:
    // The parameter goes to the base program as its screen density, so the whole program is set up
    // anew for "1" and for "2".
    ScaledCard()
        : CardTest(GetParam())
    {
    }
};
INSTANTIATE_TEST_SUITE_P(Density, ScaledCard, testing::Values("1", "2"));

TEST_P(ScaledCard, is_filled_refused_corrected_and_saved)
{
    // The code is refused twice, on Tab and on the save, because both texts begin with X. The last
    // two entries in heard are therefore empty: nothing has reached the record or saved. Selecting
    // all before AB replaces the refused text instead of adding to it.
    play({open_card, type("XY"), key(Key::tab), type("XZ"), note_focus(),
        [] { heard.push_back(text_of(id("FM01"), 1)); }, type("s", command), [] { heard.push_back(saved); },
        type("a", command), type("AB"), click("Nome"), type("Rossi"), type("s", command)});
    EXPECT_EQ(heard, (Lines {"Scheda on", "Codice", "", ""})) << "the refused field holds the caret";
    // The whole record is saved, blanks included: 4 characters of code and 20 of name.
    EXPECT_EQ(saved, "AB  Rossi               ");
    EXPECT_TRUE(WMGetModified(MBMemberPtr(card::member)->wm) & 0x10);
}

TEST_F(CardTest, the_keyboard_reaches_everything_both_ways)
{
    play({open_card});
    heard.clear();
    // Seven notes around six steps: the round starts and ends on the first form's code, so the way
    // back can begin where the way forward stopped.
    std::vector<Step> round {note_focus()};
    for (int i = 0; i < 6; ++i)
        round.insert(round.end(), {key(Key::tab), note_focus()});
    play(round);
    // Both forms use the same labels, so the second "Codice" and "Nome" belong to FM02.
    const Lines forwards {"Codice", "Nome", "Codice", "Nome", "Registra", "Annulla", "Codice"};
    EXPECT_EQ(heard, forwards);
    heard.clear();
    round = {note_focus()};
    for (int i = 0; i < 6; ++i)
        round.insert(round.end(), {key(Key::back_tab), note_focus()});
    play(round);
    // Going back from the same stop must give the same list reversed: Codice, Annulla, Registra
    // and then the fields of FM02 before those of FM01.
    EXPECT_EQ(heard, Lines(forwards.rbegin(), forwards.rend()));
    play({type("AB"), type("r", option)});
    EXPECT_EQ(saved.substr(0, 2), "AB") << "Alt and its letter press a button";
}

TEST_F(CardTest, a_refused_field_keeps_the_caret_whatever_is_clicked)
{
    const auto click_second_form = [] {
        // FM02 begins 120 below the top of the window, so a click at 130 falls on its first field.
        platform::play_click(*MBMemberPtr(card::member)->window, {130, 130}, 1);
    };
    play({open_card, type("X"), click_second_form, note_focus(), type("Y")});
    EXPECT_EQ(heard.back(), "Codice");
    const WMRecord* record = MBMemberPtr(card::member)->wm;
    // The label alone would not tell which form has the caret, as both have a "Codice".
    // FMActiveField gives 1 for the first field and 0 for a form without caret.
    EXPECT_EQ(FMActiveField(*object_form(MBMemberPtr(card::member)->wm, id("FM01"))), 1);
    EXPECT_EQ(FMActiveField(*object_form(MBMemberPtr(card::member)->wm, id("FM02"))), 0);
    EXPECT_TRUE(record);
    // X and Y are both in the field, since Y was typed after the refused click. Two backspaces
    // empty it, and A passes the check, so the same click now moves the caret.
    play({key(Key::backspace), key(Key::backspace), type("A"), click_second_form});
    EXPECT_EQ(FMActiveField(*object_form(MBMemberPtr(card::member)->wm, id("FM01"))), 0);
    EXPECT_EQ(FMActiveField(*object_form(MBMemberPtr(card::member)->wm, id("FM02"))), 1);
}

TEST_F(CardTest, shows_the_caret_in_a_form_that_was_hidden_when_the_window_came_forward)
{
    WMRecord* record = nullptr;
    WMRecord* question = nullptr;
    // The steps fill and read record and question while play runs, hence the captures by
    // reference. The question is opened without run_modal, so its step returns and the next one
    // can run.
    play({open_card,
        [&] {
            record = MBMemberPtr(card::member)->wm;
            question = open_modal({.place = {300, 300, 400, 500}, .title = "?"}, nullptr, 0);
        },
        [&] {
            // The form has to be hidden before the question goes: disposing of the question brings
            // the card forward, and at that moment FM01 must not be able to show a caret.
            WM_Hide(record, id("FM01"));
            WMDisposeWindow(nullptr, question);
        },
        [&] {
            WM_Show(record, id("FM01"));
            WM_Focus(nullptr, record, id("FM01"));
        },
        note_focus()});
    EXPECT_EQ(heard.back(), "Codice");
}

TEST_F(CardTest, the_click_that_brings_it_forward_does_nothing_else_inside)
{
    const Step open_other = [] {
        WPU_NewWindow({.place = {400, 600, 500, 800}, .title = "Altra"}, nullptr, 0);
    };
    // A negative height lies above the content, on the title bar.
    const Step click_title = [] { platform::play_click(*MBMemberPtr(card::member)->window, {50, -15}, 1); };
    const Step click_name = [] {
        Window& window = *MBMemberPtr(card::member)->window;
        click_on(window, *find(window, "Nome"));
    };
    const auto has_focus = [](std::string label) { return [=] { EXPECT_EQ(focus(), label); }; };
    // The same click on Nome is played twice. The first time the card is behind the other window,
    // so it only comes forward and the caret stays in Codice. The second time the title was
    // clicked before, so the click moves the caret.
    play({open_card, open_other, click_name, has_focus("Codice"), open_other, click_title, click_name,
        has_focus("Nome")});
}

TEST_F(CardTest, a_step_from_the_caret_passes_what_cannot_be_edited_in_its_own_direction)
{
    // A number of its own leaves the card's usual form in the store untouched; the open card is
    // switched to this one by a step.
    constexpr int longer = 21;
    forms::Form form = card::form();
    // The new item starts at 24, where the name ends, and the record grows to 28 below.
    form.items.push_back({id("NOTE"), item_type::text, 4, 24, 1});
    form.display.push_back(4);
    form.fields[1].flags = forms::field_flag::not_editable;
    form.fields.push_back({.label = "Nota", .column = 10, .line = 2, .edit_length = 4, .width = 4});
    form.record_length += 4;
    keep(id("FORM"), longer, form);
    const auto step = [](std::intptr_t by) {
        return [by] {
            WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, id("FM01"), WMMessage::form_go_to_field, 1, by);
        };
    };
    // The caret starts in field 3. One step back would land on field 2, which cannot be edited, so
    // it goes on to 1; one step forward from there passes 2 again and ends on 3.
    play({open_card, [] { WMSetField(MBMemberPtr(card::member)->wm, id("FM01"), WMFormId {longer}); },
        [] { WM_Focus(nullptr, MBMemberPtr(card::member)->wm, id("FM01"), 3); }, note_focus(), step(-1),
        note_focus(), step(1), note_focus()});
    heard.erase(heard.begin());
    EXPECT_EQ(heard, (Lines {"Nota", "Codice", "Nota"}));
}

// A save that the program breaks off leaves a form without caret; Tab and a click bring it back.
TEST_F(CardTest, goes_on_after_a_save)
{
    // The first Tab after the save gives the caret back to Codice instead of moving on to Nome. CD
    // then replaces AB, which is why saved begins with CD alone.
    play({open_card, type("AB"), type("s", command), key(Key::tab), note_focus(), type("CD"),
        type("s", command), click("Nome"), type("Verdi"), type("s", command)});
    EXPECT_EQ(heard.back(), "Codice");
    EXPECT_EQ(saved, "CD  Verdi               ");
}

TEST_F(CardTest, edit_commands_work_with_and_without_menus)
{
    const forms::StoredMenu menu {id("COMP"), "&Modifica",
        {{id("COPY"), "Copia", "Ctrl+C", 0}, {id("PAST"), "Incolla", "Ctrl+V", 0},
            {id("NEWC"), "Nuovo", "Ctrl+N", 0}, {id("SUBM"), "Speciale", "", 8}}};
    // The submenu holds nothing but COPY, so switching that one command off leaves it without a
    // choice.
    keep(id("MENU"), 7, menu);
    keep(id("MENU"), 8, forms::StoredMenu {id("SPEC"), "Speciale", {{id("COPY"), "Copia", "", 0}}});
    // Played before a menu bar exists, so the window itself has to carry out select all, copy and
    // paste.
    play({open_card, type("AB"), type("a", command), type("c", command), key(Key::tab), type("v", command)});
    EXPECT_EQ(text_of(id("FM01"), 1), "AB");
    const std::int32_t menus[] = {7};
    ASSERT_GE(DMNewMBar(menus), 0);
    DMDisplayMenuBar();
    DMItemEnable(false, {id("COPY")});
    // New and Paste are heard as menu commands. Copy is off, so no "menu COPY" appears between
    // them.
    play({type("n", command), type("c", command), type("v", command)});
    EXPECT_EQ(heard, (Lines {"Scheda on", "menu NEWC", "menu PAST"}))
        << "a disabled item leaves its key to the window";
    EXPECT_FALSE(platform::menus()[0].items[3].enabled) << "nothing in this submenu can be chosen";
    DMItemEnable(true, {id("COPY")});
    EXPECT_TRUE(platform::menus()[0].items[3].enabled);
}

TEST_F(CardTest, closes_only_when_its_program_agrees)
{
    // The procedure returns this value for may_close, and the close sent to member 1 gives the
    // same 1 back.
    refuses_to_close = 1;
    play({open_card, type("w", command)});
    ASSERT_TRUE(MBMemberPtr(card::member)->window);
    EXPECT_EQ(MBExec(1, MBMessage::close), 1);
    refuses_to_close = 0;
    // Escape is the key of Annulla, which asks for the close; this time the procedure agrees.
    play({key(Key::escape)});
    EXPECT_FALSE(MBMemberPtr(card::member)->window);
    // The member keeps its entry after the close, with a null window, and a message sent by way of
    // it has to come back with no bits set.
    EXPECT_EQ(WMSendMsg(nullptr, MBMemberPtr(card::member)->wm, 0, WMMessage::set).bits, 0u);
}

// A field's check asks a question. Meanwhile nothing else may happen to the card, and it outlives the call.
TEST_F(CardTest, a_question_from_a_field_holds_the_rest)
{
    // judge is static and keeps its function after the test has ended, so that function must not
    // refer to a local variable.
    static int answer;
    answer = 0;
    judge = [](std::span<std::byte>) {
        // This runs inside the field check that Tab starts. run_modal returns only when the
        // question ends, so the steps after Tab are played while the check is still waiting.
        answer = run_modal(open_modal({.place = {0, 0, 100, 300}, .title = "Sicuro?"}, nullptr, 0));
        return 0;
    };
    const auto background_click = [] { platform::play_click(*MBMemberPtr(card::member)->window, {5, 5}, 1); };
    const auto close_card = [] { set_close_request(MBMemberPtr(card::member)->wm, -1); };
    const auto look_at_card = [] {
        EXPECT_TRUE(
            std::ranges::none_of(MBMemberPtr(card::member)->window->shown(), &platform::Shown::focused))
            << "the caret is seen in one window at a time";
    };
    // The close request arrives while the check runs, so the card is still "open" when looked at.
    // Escape ends the question with -1, the check returns, the card comes forward once more and
    // only then closes. The quit asked for in between leaves no "quit" in heard.
    play({open_card, type("AB"), key(Key::tab), look_at_card, background_click, Prog_QuitApplication,
        close_card, [] { heard.push_back(MBMemberPtr(card::member)->window ? "open" : "closed"); },
        key(Key::escape)});
    EXPECT_EQ(answer, -1);
    EXPECT_EQ(heard, (Lines {"Scheda on", "Scheda off", "open", "Scheda on"}))
        << "no quit, and no close while a call runs";
    EXPECT_FALSE(MBMemberPtr(card::member)->window);
}

TEST_F(CardTest, a_second_click_does_nothing_behind_the_question_that_the_first_one_asked)
{
    play({open_card});
    // Everything here runs within one event, so the click on Annulla stays queued. The peek makes
    // sure of that: without a waiting click the test would show nothing.
    platform::post([] {
        Window& window = *MBMemberPtr(card::member)->window;
        click_on(window, *find(window, "Annulla"));
        platform::Event waiting;
        ASSERT_TRUE(platform::peek_event(waiting, static_cast<unsigned>(platform::EventKind::mouse_down)));
        run_modal(open_modal({.place = {0, 0, 100, 200}, .title = "Domanda"}, nullptr, 0));
    });
    play({key(Key::escape)});
    // Had the queued click reached Annulla, the procedure would have asked for the close and the
    // card would be gone.
    EXPECT_TRUE(MBMemberPtr(card::member)->window);
}

TEST_F(CardTest, work_that_gives_up_leaves_no_question_behind)
{
    static std::int32_t reported;
    reported = 0;
    install_error_reporter([](std::int32_t code, Code, std::string_view, int) { reported = code; });
    const auto ask = [] {
        // Posted rather than called, because run_modal would keep this step from returning and
        // give_up could not be played.
        platform::post([] { run_modal(open_modal({.place = {0, 0, 100, 300}, .title = "?"}, nullptr, 0)); });
    };
    const auto give_up = [] {
        platform::post([] {
            platform::set_busy(true);
            // Leaves from within the question's own loop with the busy cursor on. Afterwards the
            // question must be gone, the card in front and the arrow back.
            Kt2ExcLeave(not_found, 0);
        });
    };
    play({open_card, ask, give_up, type("AB")});
    install_error_reporter(nullptr);
    EXPECT_EQ(reported, not_found);
    EXPECT_EQ(platform::front_window(), MBMemberPtr(card::member)->window);
    EXPECT_EQ(platform::windows().size(), 1u);
    EXPECT_EQ(platform::shown_cursor(), platform::Cursor::arrow);
}

TEST_F(CardTest, a_missing_form_is_reported_and_the_rest_works)
{
    static int reports;
    reports = 0;
    // A report with flags would add 100, so a total of 2 means two reports without flags, as many
    // as the card has forms.
    install_error_reporter(
        [](std::int32_t, Code, std::string_view, int flags) { reports += flags ? 100 : 1; });
    ASSERT_GE(SRDeleteResource(store, id("FORM"), card::window), 0);
    // With no form to take the caret it goes to the first button, and Escape still reaches
    // Annulla.
    play({open_card, note_focus(), type("X"), key(Key::escape)});
    EXPECT_EQ(reports, 2);
    EXPECT_EQ(heard.back(), "Registra");
    EXPECT_FALSE(MBMemberPtr(card::member)->window);
    install_error_reporter(nullptr);
}

TEST_F(CardTest, fits_the_desk_and_follows_its_size)
{
    forms::WindowData data {
        .place = {0, 0, 3000, 3000}, .flags = 3, .descriptor = card::window, .procedure = 0, .title = {}};
    // Opens from data in memory instead of a stored WCDA; the structure has to live until the call
    // returns.
    MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
    play({});
    const Window& window = *MBMemberPtr(card::member)->window;
    const Size desk = platform::desk_size();
    const Rect content = window.content();
    EXPECT_TRUE(content.left >= 0 && content.right <= desk.width && content.bottom <= desk.height);
    EXPECT_EQ(find(window, "Registra")->place.top, content.height() - 40) << "buttons follow the lower edge";
    // 350 less 50 makes the window 300 high, and the buttons begin 40 above its lower edge, at
    // 260.
    Rect smaller {50, 50, 350, 450};
    MBExec(card::member, MBMessage::move, 0, reinterpret_cast<std::intptr_t>(&smaller));
    play({});
    EXPECT_EQ(find(window, "Registra")->place.top, 260);
}

TEST_F(CardTest, lies_where_it_did_once_a_desk_that_was_small_for_a_while_is_large_again)
{
    play({open_card});
    QWidget* const program = QApplication::topLevelWidgets().front()->window();
    const QSize large = program->size();
    const Rect by_hand = MBMemberPtr(card::member)->window->content().moved(150, 90);
    // The window is moved first and the program shrunk afterwards, so the place to return to is
    // the one set by hand, not the one forced by the small desk.
    play({[&] { MBMoveWindow(card::member, by_hand); }, [&] { program->resize(300, 250); }});
    EXPECT_NE(MBMemberPtr(card::member)->window->content(), by_hand);
    play({[&] { program->resize(large); }});
    EXPECT_EQ(MBMemberPtr(card::member)->window->content(), by_hand);
}

// Opens the card 130 high and 320 wide, while its descriptor asks for at least 260 in height. Laid
// out at 260, the buttons begin at 220 and are out of sight until the content is scrolled. The
// reference holds only while the card is open.
static Window& open_on_small_desk()
{
    forms::WindowData data {
        .place = {40, 40, 170, 360}, .flags = 3, .descriptor = card::window, .procedure = 0, .title = {}};
    MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
    return *MBMemberPtr(card::member)->window;
}

TEST_F(CardTest, follows_the_mouse_at_its_bar_on_a_desk_too_small_for_it)
{
    Window& window = open_on_small_desk();
    const auto mouse = [&window](platform::EventKind kind, int y) {
        return [=, &window] {
            // At 314 of 320 the mouse is on the bar at the right edge.
            platform::enqueue({.kind = kind, .window = &window, .at = {314, y}, .clicks = 1});
        };
    };
    play({[] {}, mouse(platform::EventKind::mouse_down, 5)});
    EXPECT_FALSE(find(window, "Registra")) << "it lies below";
    play({mouse(platform::EventKind::mouse_move, 125)});
    EXPECT_TRUE(find(window, "Registra")) << "before the mouse is let go";
    // Lets the button go, so that the drag does not stay unfinished.
    play({mouse(platform::EventKind::mouse_up, 125)});
}

TEST_F(CardTest, shows_what_is_typed_and_hears_every_letter_on_a_desk_too_small_for_it)
{
    const Window& window = open_on_small_desk();
    const auto sees_focus = [&] {
        const auto& shown = window.shown();
        const auto focused = std::ranges::find_if(shown, &platform::Shown::focused);
        EXPECT_TRUE(focused != shown.end() && !focused->hidden) << screen();
    };
    // The three Tabs pass through Nome and both fields of FM02, which starts at 120 in a window
    // 130 high, so the content has to follow the caret. The buttons are not reached.
    play({sees_focus, type("AB"), key(Key::tab), sees_focus, key(Key::tab), sees_focus, key(Key::tab),
        sees_focus});
    EXPECT_FALSE(find(window, "Registra")) << "it lies below";
    // Registra is still out of sight here, yet its letter has to press it.
    play({type("r", option)});
    EXPECT_EQ(saved.substr(0, 2), "AB");
}

TEST_F(CardTest, its_buttons_and_its_hint_are_in_reach_on_a_desk_too_small_for_it)
{
    forms::WindowDescriptor objects = card::descriptor();
    // The layout asks for 700 by 320, while the window opened below is only 320 wide and 180 high.
    objects.smallest = {700, 320};
    const auto add = [&](Code name, forms::ObjectType type, Rect place, auto data) {
        objects.objects.push_back({.id = name, .type = type, .place = place, .data = std::move(data)});
    };
    // Three buttons of 120 need 360 even without gaps, more than the 320 there are.
    const forms::ButtonsData tools {.buttons = {{.place = {0, 0, 28, 120}, .title = "Partitario"},
                                        {.place = {0, 130, 28, 250}, .title = "Scadenzario"},
                                        {.place = {0, 260, 28, 380}, .title = "Ordini"}}};
    add(id("HEAD"), forms::ObjectType::text, {2, 20, 18, -420}, forms::TextData {.text = "Bar Aurora"});
    add(id("TOOL"), forms::ObjectType::buttons, {2, -400, 18, -20}, tools);
    add(id("HELP"), forms::ObjectType::text, {-72, 20, -54, -20}, forms::TextData {.text = "F4 sceglie"});
    add(0, forms::ObjectType::frame, {-52, 0, 0, 0}, forms::FrameData {.title = {}, .filled = true});
    keep(id("WMDE"), card::window, objects);
    forms::WindowData data {
        .place = {40, 40, 220, 360}, .flags = 3, .descriptor = card::window, .procedure = 0, .title = {}};
    MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
    const Window& window = *MBMemberPtr(card::member)->window;
    // Labels are given from left to right: each must start no earlier than the one before it ends,
    // and end within the window's width.
    const auto sees = [&](std::vector<const char*> labels) {
        return [&window, labels] {
            int end = 0;
            for (const char* label : labels) {
                const platform::Shown* thing = find(window, label);
                ASSERT_TRUE(thing) << label << screen();
                EXPECT_TRUE(thing->place.left >= end && thing->place.right <= 320) << label;
                end = thing->place.right;
            }
        };
    };
    const auto sees_hint = [&] { EXPECT_TRUE(find(window, "F4 sceglie")) << screen(); };
    play({sees({"Partitario", "Scadenzario", "Ordini"}), sees({"Registra", "Annulla"}), sees_hint,
        key(Key::tab), key(Key::tab), key(Key::tab), sees({"Registra", "Annulla"}), sees_hint});
}

TEST_F(CardTest, a_timer_runs_until_its_window_closes)
{
    play({open_card});
    heard.clear();
    MDStartTimer(MBMemberPtr(card::member)->window, 7, 30, TimerRuns::again_and_again);
    MDStartTimer(MBMemberPtr(card::member)->window, 8, 30, TimerRuns::once);
    const auto wait = [] { platform::advance_clock(30); };
    play({wait, wait});
    // Both timers are due after 30. The second wait brings only 7, because 8 runs once.
    EXPECT_EQ(heard, (Lines {"timer 7", "timer 8", "timer 7"}));
    heard.clear();
    // Timer 7 has its turn first, and the procedure then ends the timer noted here, so 9 is never
    // heard.
    ended_by_timer = MDStartTimer(MBMemberPtr(card::member)->window, 9, 30, TimerRuns::again_and_again);
    play({wait, wait});
    EXPECT_EQ(heard, (Lines {"timer 7", "timer 7"}));
    heard.clear();
    play({[] { set_close_request(MBMemberPtr(card::member)->wm, 1); }, wait, wait});
    EXPECT_EQ(heard, Lines {});
}

TEST_F(CardTest, the_program_decides_about_its_end)
{
    may_quit = 0;
    play({Prog_QuitApplication, open_card});
    EXPECT_TRUE(MBMemberPtr(card::member)->window) << "it went on";
    may_quit = 1;
    heard.clear();
    // asked lives in the lambda from one call to the next, so the quit is requested on the first
    // call only and heard once.
    WProcMainLoop([asked = false]() mutable {
        if (!std::exchange(asked, true))
            Prog_QuitApplication();
        return false;
    });
    EXPECT_EQ(heard, Lines {"quit"});
}

TEST_F(CardTest, long_work_serves_the_events_that_it_asks_for)
{
    play({open_card});
    heard.clear();
    play({[] {
        // The letters are queued within a single step, so nothing handles them until a flush asks
        // for them.
        for (const char* letter : {"A", "B", "C"})
            platform::play_key(Key::character, letter, 0);
        constexpr unsigned one_of_any = 0;
        // Updates alone leave the letters waiting, a mask of 0 takes one event and gives "A", and
        // keys takes the rest.
        for (const unsigned kinds : {flush_kind::updates, one_of_any, flush_kind::keys}) {
            MDFlushMessages(kinds);
            heard.push_back(find(*platform::front_window(), "Codice")->value);
        }
    }});
    EXPECT_EQ(heard, (Lines {"", "A", "ABC"}));
}
