/*
 * Checks windows and their layers, the event queue, and the place and status line of the desk. A
 * window lives as long as the handle that open returns, so resetting the handle or leaving its
 * scope closes it. Keys and clicks are queued ahead and then taken out with next(). Tests that
 * need another size or place end the desk and open it anew, since the fixture has one open
 * already.
 */
#include "desk_fixture.h"

#include <QApplication>
#include <QLabel>

#include <sstream>
#include <thread>

using namespace platform;

TEST_F(DeskTest, a_window_may_be_closed_inside_a_nested_loop)
{
    auto outer = open({100, 100, 300, 400});
    type("a");
    type("b");
    ASSERT_EQ(next().text, "a");
    const auto inner_loop = [&] {
        const auto alert = open({150, 150, 250, 350}, Layer::modal);
        type("c");
        // b was typed while this window was in front and is still queued; it must not vanish with
        // the window.
        outer.reset();
        EXPECT_EQ(next().text, "b") << "what was typed ahead is for the next window";
        const Event event = next();
        EXPECT_EQ(event.text, "c");
        EXPECT_EQ(event.window, alert.get());
        // Unwinding closes alert, so no window is left afterwards and front_window() is null.
        throw LeaveException {-1, 0};
    };
    EXPECT_THROW(inner_loop(), LeaveException);
    EXPECT_EQ(next().kind, none);
    EXPECT_EQ(front_window(), nullptr);
    type("d");
    EXPECT_EQ(next().text, "d") << "the desk itself has the keyboard";
}

TEST_F(DeskTest, other_kinds_stay_queued_and_in_order)
{
    const auto window = open({100, 100, 300, 400});
    type("a");
    post([] {});
    type("b");
    // Asking for tasks alone passes over a without losing it; peek_event then shows a and leaves
    // it in the queue.
    EXPECT_EQ(next(static_cast<unsigned>(EventKind::task)).kind, EventKind::task);
    Event seen;
    EXPECT_TRUE(peek_event(seen, static_cast<unsigned>(EventKind::key)));
    EXPECT_EQ(seen.text, "a");
    EXPECT_EQ(next().text, "a");
    EXPECT_EQ(next().text, "b");
}

TEST_F(DeskTest, work_posted_by_a_thread_ends_the_wait)
{
    next();
    const std::uint32_t begin = ticks();
    std::jthread worker([] {
        for (int i = 0; i < 1000; ++i)
            post([] {});
    });
    Event event;
    // A lost wake-up would hold one wait for its 1800 ticks, 30 seconds, and break the limit of
    // 900 below.
    for (int i = 0; i < 1000; ++i)
        ASSERT_TRUE(next_event(event, 1800, static_cast<unsigned>(EventKind::task)));
    EXPECT_LT(ticks() - begin, 900u);
}

TEST_F(DeskTest, clicks_beside_a_modal_window_do_nothing)
{
    const auto list = open({100, 100, 400, 600});
    const auto alert = open({200, 200, 300, 400}, Layer::modal);
    play_click(*list, {5, 5}, 1);
    EXPECT_NE(next().kind, EventKind::mouse_down);
    EXPECT_TRUE(alert->active());
    // to_front works within a layer, so the alert in Layer::modal stays in front.
    list->to_front();
    EXPECT_EQ(front_window(), alert.get());
    EXPECT_TRUE(alert->active());
    play_click(*alert, {7, 9}, 2);
    // A double click arrives as down with 1, up, then down with 2, at a point counted from the
    // window's own content.
    EXPECT_EQ(next().clicks, 1);
    EXPECT_EQ(next().kind, EventKind::mouse_up);
    const Event second = next();
    EXPECT_EQ(second.clicks, 2);
    EXPECT_EQ(second.at, (Point {7, 9}));
}

TEST_F(DeskTest, a_click_brings_a_window_to_the_front_of_its_layer)
{
    const auto list = open({100, 100, 400, 600});
    const auto card = open({200, 300, 500, 800});
    const auto tools = open({40, 1000, 100, 1100}, Layer::palette);
    EXPECT_TRUE(card->active()) << "a palette leaves the keyboard where it is";
    play_click(*list, {5, 5}, 1);
    EXPECT_EQ(next().kind, EventKind::window_to_front);
    EXPECT_EQ(next().kind, EventKind::mouse_down);
    EXPECT_TRUE(list->active());
    // Front to back: the palette's layer lies above, and list has passed card.
    EXPECT_EQ(windows(), (std::vector<Window*> {tools.get(), list.get(), card.get()}));
}

TEST_F(DeskTest, the_close_box_and_the_title_bar_work_by_mouse)
{
    const auto card = open({200, 300, 500, 800});
    // 15 pixels above the content and 15 from the end of its 500: the close box. At 100 the same
    // height is plain title bar.
    play_click(*card, {485, -15}, 1);
    EXPECT_EQ(next().kind, EventKind::close_window);
    EXPECT_TRUE(card->visible());
    play_click(*card, {100, -15}, 1);
    type("w", modifier::command);
    EXPECT_EQ(next().kind, EventKind::close_window) << "the window has kept the keyboard";
}

TEST_F(DeskTest, windows_stay_on_the_desk)
{
    // Top -50, left -70 and 300 wide: the window is moved as a whole, not cut, and a top of 30
    // leaves room for its title bar.
    const auto card = open({-50, -70, 150, 230});
    EXPECT_EQ(card->content().width(), 300);
    EXPECT_GE(card->content().left, 0);
    EXPECT_GE(card->content().top, 30);
    card->set_content({5000, 5000, 5200, 5300});
    EXPECT_LE(card->content().right, desk_size().width);
    EXPECT_LE(card->content().bottom, desk_size().height);
}

TEST_F(DeskTest, the_year_in_the_menu_bar_outlasts_all_else_that_has_no_room)
{
    // Returns the text of the first label found on a desk of that width, or an empty string. Less
    // room first shortens the company name, then drops it, then drops what follows the year.
    const auto status_in = [this](int width) {
        end();
        open_desk("1", "0 0 " + std::to_string(width) + " 600 0");
        set_desk_status("Ferramenta Brambilla", "Esercizio 2026  ·  Amministratore");
        for (const QWidget* widget : QApplication::allWidgets())
            if (const auto* label = qobject_cast<const QLabel*>(widget))
                return label->text().toStdString();
        return std::string();
    };
    EXPECT_EQ(status_in(1000), "Ferramenta Brambilla  ·  Esercizio 2026  ·  Amministratore");
    EXPECT_TRUE(status_in(300).ends_with("…  ·  Esercizio 2026  ·  Amministratore")) << status_in(300);
    EXPECT_EQ(status_in(250), "Esercizio 2026  ·  Amministratore");
    EXPECT_EQ(status_in(150), "Esercizio 2026");
}

TEST_F(DeskTest, the_main_window_returns_to_its_place_but_never_off_screen)
{
    const std::string first = desk_place();
    end();
    // 90000 is pulled back until the right edge of the 1000 wide window stands at 1280, hence 280.
    open_desk("1", "90000 -4000 1000 600 0");
    int left = -1, top = -1, width = 0, height = 0;
    std::istringstream(desk_place()) >> left >> top >> width >> height;
    EXPECT_EQ(left, 280);
    EXPECT_GE(top, 0);
    EXPECT_EQ(width, 1000);
    EXPECT_EQ(height, 600);
    end();
    open_desk("1", first);
    EXPECT_EQ(desk_place(), first);
    end();
    // Text that cannot be read as a place must give the one the fixture's desk had at first.
    open_desk("1", "nonsense");
    EXPECT_EQ(desk_place(), first);
}

// A plain TEST, so the fixture opens no desk beforehand. With the three variables gone Qt is told
// of no display, and start must return a negative number and put the reason in why.
TEST(Desk, without_a_display_it_says_so)
{
    unsetenv("QT_QPA_PLATFORM");
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    int argc = 0;
    std::string why;
    EXPECT_LT(start(argc, nullptr, "Norvo", "", why), 0);
    EXPECT_EQ(why, "Norvo non trova uno schermo: va avviato da una sessione grafica.");
}
