/*
 * Checks message boxes, file boxes, window moves, page drawing and the progress bar by what they
 * return or show. A call that waits for the user is handed to platform::post, and play then gives
 * the keys and clicks that answer it. The posted lambdas refer to locals of the test, so play has
 * to run before those go. What is on the screen is noted by a step while the window is open, and
 * compared afterwards.
 */
#include "small_program.h"

#include "kt4/forms/look.h"
#include "kt4/platform/text_box.h"
#include "kt4/windows/file_box.h"
#include "kt4/windows/message_box.h"
#include "kt4/windows/progress.h"
#include "kt4/windows/services.h"
#include "kt4/windows/window_calls.h"

using platform::Key;

class Services : public SmallProgram { };

TEST_F(Services, message_boxes_answer_by_their_buttons)
{
    const struct {
        const char* what;
        std::uint32_t flags;
        Step step;
        std::int32_t expected;
    } cases[] = {
        {"a notice", 0, key(Key::enter), message_box::pressed_ok},
        {"a notice left by Escape", 0x10000, key(Key::escape), message_box::pressed_ok},
        {"yes", 0x10111, key(Key::enter), message_box::pressed_yes},
        {"no", 0x10111, click("No"), message_box::pressed_no},
        {"Escape is no", 0x10111, key(Key::escape), message_box::pressed_no},
        {"the second button is the default", 0x20009, key(Key::enter), message_box::pressed_cancel},
        {"again", 0x20009, click("Riprova"), message_box::pressed_retry},
        {"cancel beside OK", 4, key(Key::escape), 0},
        {"one of three", 0x40020, click("Annulla"), message_box::pressed_cancel},
    };
    for (const auto& c : cases) {
        // Starts at -1, because one row expects 0, which a box that never answered would otherwise
        // seem to give.
        std::int32_t answer = -1;
        platform::post([&] { answer = WPU_MessageBox(c.flags, "Copia %d di %s?", 2, "100% Lana"); });
        // The screen is noted before the step that answers, as the box is gone afterwards. heard
        // grows by one entry per case, so back() below belongs to this case.
        play({[] { heard.push_back(screen()); }, c.step});
        EXPECT_EQ(answer, c.expected) << c.what;
        EXPECT_NE(heard.back().find("Copia 2 di 100% Lana?"), std::string::npos) << heard.back();
    }
}

TEST_F(Services, a_key_typed_ahead_answers_the_question_that_opens_meanwhile)
{
    std::int32_t answer = -1;
    // Enter is played before the box exists, and the peek makes sure that it is waiting. If it is
    // not, ASSERT_TRUE leaves just this lambda, and answer stays at -1 and fails the check below.
    platform::post([&] {
        WPU_NewWindow({.place = {60, 40, 160, 240}, .title = "Scheda"}, nullptr, 0);
        platform::play_key(Key::enter, "", 0);
        platform::Event waiting;
        ASSERT_TRUE(platform::peek_event(waiting, static_cast<unsigned>(platform::EventKind::key)));
        answer = WPU_MessageBox(0x10111, "Salvare?");
    });
    play({});
    EXPECT_EQ(answer, message_box::pressed_yes);
}

TEST_F(Services, the_pointer_is_busy_only_while_the_program_is)
{
    std::vector<platform::Cursor> seen;
    const auto look = [&] { seen.push_back(platform::shown_cursor()); };
    // The step look runs while the box waits and notes the arrow first. The direct call after the
    // box has closed notes busy, so the box must give the busy state back.
    platform::post([&] {
        platform::set_busy(true);
        WPU_MessageBox(0x10111, "Salvare?");
        look();
        platform::set_busy(false);
    });
    play({look, key(Key::enter)});
    EXPECT_EQ(seen, (std::vector {platform::Cursor::arrow, platform::Cursor::busy}));
}

TEST_F(Services, a_long_message_is_shown_whole)
{
    const std::string text(900, 'm');
    platform::post([&] { WPU_MessageBox(0, "%s", text); });
    play({[&] {
              const platform::Shown* shown = find(*platform::front_window(), text);
              ASSERT_TRUE(shown);
              EXPECT_GT(shown->place.height(), 100);
          },
        key(Key::enter)});
}

TEST_F(Services, a_message_taller_than_the_desk_is_read_by_keys)
{
    const std::string text(3000, 'm');
    std::vector<int> hidden;
    // Measures how far the text reaches below the top of the button strip: with a content 500 high
    // and a foot of 40, a text ending at 600 gives 600 - 500 + 40 = 140. Below zero, its end is in
    // view.
    const Step look = [&] {
        const Window& window = *platform::front_window();
        for (const platform::Shown& thing : window.shown())
            if (thing.label == text || thing.value == text)
                hidden.push_back(
                    thing.place.bottom - window.content().height() + forms::measure::button_foot);
    };
    const Step down = key(Key::page_down);
    platform::post([&] { WPU_MessageBox(0, "%s", text); });
    play({look, down, down, down, look, key(Key::page_up), look, key(Key::enter)});
    ASSERT_EQ(hidden.size(), 3u);
    EXPECT_GT(hidden[0], 0);
    EXPECT_LT(hidden[1], 0);
    EXPECT_GT(hidden[2], hidden[1]);
}

TEST_F(Services, windows_move_and_grow_by_what_is_given)
{
    // The rows give left before top, whereas Rect holds top, left, bottom, right. In the first
    // row, width 200 and height 150 turn {200, 100, 300, 250} into bottom 200 + 150 = 350 and
    // right 100 + 200 = 300. In the last row the size grows by 10 each way, and keep_place leaves
    // the 5 and 5 without effect.
    const struct {
        int left, top, width, height;
        unsigned flags;
        Rect expected;
    } cases[] = {
        {as_it_is, as_it_is, 200, 150, 0, {200, 100, 350, 300}},
        {110, as_it_is, as_it_is, as_it_is, 0, {200, 110, 300, 260}},
        {5, 5, as_it_is, as_it_is, 0x30, {205, 105, 305, 255}},
        {5, 5, 10, 10, 0xC0 | move_flag::keep_place, {200, 100, 310, 260}},
    };
    WMRecord* record = open_modal({.place = {200, 100, 300, 250}, .title = "Clienti"}, nullptr, 0);
    Window& window = *platform::front_window();
    for (const auto& c : cases) {
        WPU_WindowMoveAndResize(window, 100, 200, 150, 100);
        WPU_WindowMoveAndResize(window, c.left, c.top, c.width, c.height, c.flags);
        EXPECT_EQ(window.content(), c.expected);
    }
    WMDisposeWindow(nullptr, record);
}

// A page that the program draws itself, and a press of a button that changes it.
static std::int32_t draw_page(
    Window* window, WMRecord* record, Code object, WMMessage message, std::intptr_t, std::intptr_t data)
{
    static int page = 0;
    if (message == WMMessage::open_layout)
        page = 1;
    if (message == WMMessage::update && object == id("PAGE"))
        WPU_TextBox("Pagina " + std::to_string(page) + (WMGetActiveSubPane(record) ? "" : " without pane"),
            *reinterpret_cast<const Rect*>(data));
    if (message == WMMessage::click && object == id("PAGE")) {
        page = 3;
        WPU_InvalidateRect(*window);
        return 1;
    }
    // The old page is compared and then raised: the first Avanti sees 1 and goes on to 2, the one
    // after the click on the page sees 3 and asks to close. The && keeps other messages from
    // raising it.
    if (message == WMMessage::action && page++ == 3)
        set_close_request(record, 1);
    if (message == WMMessage::action)
        WPU_InvalidateRect(*window, {0, 0, 20, 20});
    return 0;
}

TEST_F(Services, a_procedure_draws_in_its_frames)
{
    forms::WindowDescriptor objects;
    objects.objects = {{.id = id("VIEW"),
                           .type = forms::ObjectType::subpane,
                           .place = {0, 0, 100, 300},
                           .data = forms::PaneData {{300, 100}}},
        {.id = id("PAGE"), .father = 0, .data = forms::FrameData {}},
        {.id = id("butt"),
            .type = forms::ObjectType::buttons,
            .place = {110, 0, 140, 300},
            .data = forms::ButtonsData {
                .buttons = {{.place = {0, 0, 28, 100}, .title = "Avanti"}}, .action = forms::Action::tell}}};
    const auto note = [] { heard.push_back(screen()); };
    platform::post([&] {
        run_modal(WMNew(objects, {.flags = window_data_flag::modal, .title = "Anteprima"}, draw_page, 0));
    });
    const auto touch = [] { platform::play_click(*platform::front_window(), {100, 50}, 1); };
    // The last Avanti finds page 3 and so ends run_modal, which adds no fourth screen.
    play({note, click("Avanti"), note, touch, note, click("Avanti")});
    EXPECT_EQ(heard,
        (std::vector<std::string> {"== Anteprima\n: Pagina 1\nAvanti: \n",
            "== Anteprima\n: Pagina 2\nAvanti: \n", "== Anteprima\n: Pagina 3\nAvanti: \n"}));
}

TEST_F(Services, file_boxes_answer_paths)
{
    const FileExtTable texts {{id("TEXT"), "Text File", "txt"}};
    EXPECT_EQ(WPU_GetFileBox(texts, "Scegli il file da importare:"), "");
    next_file = "/tmp/listino.txt";
    EXPECT_EQ(WPU_GetFileBox(texts, "Scegli il file da importare:"), "/tmp/listino.txt");
    next_file = "/tmp";
    EXPECT_EQ(choose_folder("Scegli il percorso:"), "/tmp/");
}

TEST(Progress, moves_only_when_it_can_be_seen)
{
    ProgressIndicator bar;
    EXPECT_FALSE(PIReset(bar, 5, 0, 0)) << "without a range it is empty";
    PIReset(bar, 0, 0, 1000000);
    int moves = 0;
    for (int step = 1; step <= 1000000; ++step)
        moves += PIAdjust(bar, step);
    EXPECT_EQ(moves, 1000);
    // Values are held within the range: 2000000000 leaves the full bar at 1000000, so nothing
    // moves, while -5 takes it back to 0 and does move it.
    EXPECT_FALSE(PIAdjust(bar, 2000000000));
    EXPECT_EQ(bar.value, 1000000);
    EXPECT_TRUE(PIAdjust(bar, -5));
    EXPECT_EQ(bar.value, 0);
}
