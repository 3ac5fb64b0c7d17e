/*
 * Checks how input becomes platform events: key presses, text composed by an input method, menu
 * shortcuts, Alt letters and clicks on the words of the greeting. Input goes in through type and
 * play_key, or as Qt events sent straight to the focus widget, and next() takes the results out
 * one at a time. An event left over from one step would be taken for the answer to the following
 * one, so the order of the reads matters.
 */
#include "desk_fixture.h"

#include "kt4/platform/desk_links.h"

#include <QApplication>
#include <QInputMethodEvent>
#include <QMouseEvent>
#include <QWidget>

using namespace platform;

TEST_F(DeskTest, a_key_arrives_with_what_it_types)
{
    const auto window = open({100, 100, 300, 400});
    // text is what the press carries, typed what must arrive: command keys, tab and enter bring no
    // text. letter is the upper case of the character, so è gives È, while € has none and stays
    // itself.
    const struct {
        Key key;
        const char* text;
        unsigned modifiers;
        const char* typed;
        char32_t letter;
    } cases[] = {
        {Key::character, "a", 0, "a", U'A'},
        {Key::character, "Q", modifier::shift, "Q", U'Q'},
        {Key::character, "è", 0, "è", U'È'},
        {Key::character, "€", 0, "€", U'€'},
        {Key::character, "a", modifier::command, "", U'A'},
        {Key::tab, "\t", 0, "", 0},
        {Key::back_tab, "", modifier::shift, "", 0},
        {Key::enter, "\r", 0, "", 0},
        {Key::f4, "", modifier::command, "", 0},
    };
    for (const auto& c : cases) {
        play_key(c.key, c.text, c.modifiers);
        const Event event = next();
        EXPECT_EQ(event.kind, EventKind::key) << c.text;
        EXPECT_EQ(event.key, c.key) << c.text;
        EXPECT_EQ(event.text, c.typed);
        EXPECT_EQ(event.letter, c.letter) << c.text;
        EXPECT_EQ(event.modifiers, c.modifiers);
        EXPECT_EQ(event.window, window.get());
        // One press makes one event; a second would shift the answers of the following cases.
        EXPECT_EQ(next().kind, none);
    }
}

// Layouts send a point or a comma for it, and some the very sign of the main keys.
TEST_F(DeskTest, the_decimal_key_of_the_keypad_is_the_comma_whatever_it_types)
{
    const auto window = open({100, 100, 300, 400});
    constexpr quint32 on_keypad = 91;
    constexpr quint32 on_main_keys = 60;
    // The scan code in place decides, not the modifier: the third row lacks KeypadModifier and
    // still gives a comma, the fourth sends the same point from the main keys and stays a point,
    // and 7 on the keypad stays 7.
    const struct {
        int key;
        const char* text;
        quint32 place;
        Qt::KeyboardModifier modifier;
        char32_t letter;
    } cases[] = {
        {Qt::Key_Period, ".", on_keypad, Qt::KeypadModifier, U','},
        {Qt::Key_Comma, ",", on_keypad, Qt::KeypadModifier, U','},
        {Qt::Key_Period, ".", on_keypad, Qt::NoModifier, U','},
        {Qt::Key_Period, ".", on_main_keys, Qt::NoModifier, U'.'},
        {Qt::Key_7, "7", 79, Qt::KeypadModifier, U'7'},
    };
    for (const auto& c : cases) {
        QKeyEvent pressed(QEvent::KeyPress, c.key, c.modifier, c.place, 0, 0, c.text);
        QApplication::sendEvent(QApplication::focusWidget(), &pressed);
        const Event event = next();
        // The text stays as the layout sent it; only letter turns into the comma.
        EXPECT_EQ(event.text, c.text);
        EXPECT_EQ(event.letter, c.letter) << c.text << c.place;
    }
}

TEST_F(DeskTest, accents_of_dead_keys_arrive_composed)
{
    const auto window = open({100, 100, 300, 400});
    QInputMethodEvent composed;
    // One commit of two characters has to come out as two key events.
    composed.setCommitString("ìÊ");
    QApplication::sendEvent(QApplication::focusWidget(), &composed);
    EXPECT_EQ(next().text, "ì");
    const Event second = next();
    EXPECT_EQ(second.text, "Ê");
    EXPECT_EQ(second.key, Key::character);
}

TEST_F(DeskTest, menu_shortcuts_come_before_the_window_unless_disabled)
{
    const auto window = open({100, 100, 300, 400});
    // Both items share Ctrl+S and the number 7, and the press must not be lost as an ambiguous
    // shortcut.
    build_menus({{"&Modifica", 0, "", {{"&Salva", 7, "Ctrl+S", {}}, {"Salva anche qui", 7, "Ctrl+S", {}}}}});
    type("s", modifier::command);
    Event event = next();
    EXPECT_EQ(event.kind, EventKind::menu);
    EXPECT_EQ(event.value, 7);

    enable_menu(7, false);
    EXPECT_FALSE(menus()[0].items[0].enabled);
    type("s", modifier::command);
    event = next();
    EXPECT_EQ(event.kind, EventKind::key);
    EXPECT_EQ(event.letter, U'S');
}

TEST_F(DeskTest, alt_letters_belong_to_the_window_first_and_then_to_the_menus)
{
    const auto window = open({100, 100, 300, 400});
    build_menus(
        {{"&Contabilità", 0, "", {{"&Piano", 1, "", {}}}}, {"&Vendite", 0, "", {{"&Fatture", 2, "", {}}}}});
    // The window tells of a tab with the letter C, which &Contabilità claims too, so Alt+C shows
    // who goes first; V is free and reaches &Vendite.
    window->draw({0, 0, 200, 300}, [](Painter& painter) {
        Shown tab;
        tab.kind = Shown::Kind::tab;
        tab.place = {10, 10, 30, 100};
        tab.access = U'C';
        painter.tell(tab);
    });
    type("c", modifier::option);
    Event event = next();
    EXPECT_EQ(event.kind, EventKind::access_key);
    EXPECT_EQ(event.letter, U'C');
    EXPECT_EQ(event.window, window.get());

    type("v", modifier::option);
    EXPECT_EQ(next().kind, none);
    type("f");
    event = next();
    EXPECT_EQ(event.kind, EventKind::menu);
    EXPECT_EQ(event.value, 2);
    type("x");
    EXPECT_EQ(next().text, "x") << "the closed menu gives the keyboard back";

    enable_menu(2, false);
    type("v", modifier::option);
    EXPECT_EQ(next().kind, EventKind::key) << "a menu that is all grey stays closed";
    type("f");
    EXPECT_EQ(next().text, "f");
    enable_menu(2, true);

    // Opens a menu, moves to its neighbour and leaves with escape; the next() calls in between let
    // one step be handled before the following one.
    type("v", modifier::option);
    next();
    play_key(Key::right, "", 0);
    next();
    play_key(Key::escape, "", 0);
    EXPECT_EQ(next().kind, none);
    type("y");
    EXPECT_EQ(next().text, "y") << "also when nothing was chosen";
}

TEST_F(DeskTest, ctrl_w_asks_the_program_to_close_a_window)
{
    const auto window = open({100, 100, 300, 400});
    type("w", modifier::command);
    EXPECT_EQ(next().kind, EventKind::close_window);
    // The event is only a request: the window stays until the program closes it.
    EXPECT_TRUE(window->visible());
}

TEST_F(DeskTest, words_of_the_greeting_open_what_they_name_while_no_window_is_open)
{
    std::string opened;
    set_desk_greeting("Bar Aurora", "Comincia da Clienti · Articoli");
    set_desk_links({{"Clienti", [&] { opened += 'C'; }}, {"Articoli", [&] { opened += 'A'; }}});
    QWidget* const desk = QApplication::focusWidget();
    const auto click_through_the_line = [&] {
        for (int x = 0; x < desk->width(); x += 60) {
            const QPointF at(x, desk->height() * 2 / 5 + 24);
            QMouseEvent click(
                QEvent::MouseButtonPress, at, at, Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
            QApplication::sendEvent(desk, &click);
        }
        // Runs the tasks that the clicks have queued before opened is read.
        for (Event event = next(); event.kind != none; event = next())
            if (event.task)
                event.task();
        // Empties opened as well, so the second pass starts from nothing.
        return std::exchange(opened, {});
    };
    // In steps of 60 pixels the clicks must hit each word once, from left to right.
    EXPECT_EQ(click_through_the_line(), "CA");
    const auto window = open({100, 100, 300, 400});
    EXPECT_EQ(click_through_the_line(), "");
}
