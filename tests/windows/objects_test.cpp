/*
 * Drives a list, a pop-up, radio buttons, a text and a progress bar by keys, clicks and messages,
 * and checks what they report and show. note_actions() fills the objects when the window is laid
 * out and writes each action into `heard` as code, parameter and data. SetUp() keeps the window's
 * description, opens it through the card's member and clears `heard`. Cases in a table follow one
 * another in the same window, so focus and choices carry over and their order matters.
 */
#include "card.h"

using platform::Key;
using Lines = std::vector<std::string>;

// A list, a pop-up and radio buttons tell the program what was chosen; the window's data hold it too.
class Objects : public CardTest {
protected:
    static std::int32_t note_actions(Window*, WMRecord* record, Code object, WMMessage message,
        std::intptr_t parameter, std::intptr_t data)
    {
        if (message == WMMessage::open_layout) {
            ListSource source;
            source.columns = {{.title = "Nome"}};
            // Rows are made from their number when asked for, so a list of 100000 needs no stored
            // texts.
            source.row = [](int row) { return ListRow {.cells = {"riga " + std::to_string(row)}}; };
            WMSetField(record, id("INDX"), source);
            WMSetPopup(record, id("SORT"), {"Codice", "Nome", "Città"});
            WMSetText(record, id("NTOT"), "100000 clienti");
        }
        if (message == WMMessage::set)
            WMSendMsg(nullptr, record, id("INDX"), WMMessage::set, 0, 100000);
        if (message == WMMessage::action)
            heard.push_back(code_text(object) + ' ' + std::to_string(parameter) + ' ' + std::to_string(data));
        return 0;
    }

    void SetUp() override
    {
        CardTest::SetUp();
        using card::object;
        forms::ListData list;
        // Offsets into the 12 bytes of window data: the list has its row count at 0 and its chosen
        // row at 4, and the pop-up its line at 8.
        list.user_data = 0;
        forms::PopupData popup;
        popup.user_data = 8;
        forms::ButtonsData radio;
        radio.kind = forms::ButtonKind::radio;
        radio.buttons = {{.place = {0, 0, 20, 90}, .title = "Tutti", .on = true},
            {.place = {0, 100, 20, 190}, .title = "Attivi"}};
        // Added to the button's number in what is told: the second button reports "KIND 2 12", its
        // number and 10 + 2.
        radio.base = 10;
        list.action = popup.action = radio.action = forms::Action::tell;
        forms::WindowDescriptor window;
        window.user_data_length = 12;
        window.objects = {object(id("INDX"), forms::ObjectType::list, {0, 0, 200, 300}, list),
            object(id("SORT"), forms::ObjectType::popup, {210, 20, 233, 200}, popup),
            object(id("KIND"), forms::ObjectType::buttons, {240, 20, 260, 300}, radio),
            object(id("NTOT"), forms::ObjectType::text, {270, 20, 290, 300}, forms::TextData {}),
            object(id("PROG"), forms::ObjectType::progress, {300, 20, 310, 300}, forms::ProgressData {})};
        // Kept before the window opens, because WindowData names the description by its number,
        // 30.
        keep(id("WMDE"), 30, window);
        static constexpr WMExecProc procedures[] = {note_actions};
        ASSERT_GE(MBInit({{}, procedures}), 0);
        ASSERT_GE(MBLoadMembers(1), 0);
        forms::WindowData data {
            .place = {}, .flags = 1, .descriptor = 30, .procedure = 0, .title = "Clienti"};
        MBExec(card::member, MBMessage::open, 1, reinterpret_cast<std::intptr_t>(&data));
        play({});
        heard.clear();
    }
};

TEST_F(Objects, tell_what_was_chosen)
{
    const struct {
        const char* what;
        std::vector<Step> steps;
        Lines expected;
    } cases[] = {
        {"down the list", {key(Key::down), key(Key::down)}, {"INDX 0 1", "INDX 0 2"}},
        {"to its end, and Return opens the row", {key(Key::end), key(Key::enter)},
            {"INDX 0 100000", "INDX 1 100000"}},
        {"the pop-up by arrow and letter, when it is left",
            {key(Key::tab), key(Key::down), type("c"), key(Key::tab)}, {"SORT 0 2", "SORT 0 3"}},
        {"a radio button", {key(Key::right)}, {"KIND 2 12"}},
        {"the arrow goes on from the one that was clicked", {click("Tutti"), key(Key::right)},
            {"KIND 1 11", "KIND 2 12"}},
        {"a click on a row", {click("riga 99999")}, {"INDX 0 99999"}},
        {"the pop-up by letter, before the button that goes by it",
            {key(Key::tab), type("n"), click("Tutti")}, {"SORT 0 2", "KIND 1 11"}},
    };
    for (const auto& c : cases) {
        heard.clear();
        play(c.steps);
        EXPECT_EQ(heard, c.expected) << c.what;
    }
    const auto data = user_data(MBMemberPtr(card::member)->wm);
    EXPECT_EQ(load_little<std::int32_t>(&data[0]), 100000);
    EXPECT_EQ(load_little<std::int32_t>(&data[4]), 99999);
    EXPECT_EQ(data[8], std::byte {2});
}

TEST_F(Objects, a_long_list_opens_inside_the_window_scrolls_and_is_searched)
{
    std::vector<std::string> texts;
    for (int i = 1; i <= 40; ++i)
        texts.push_back((i == 30 ? "Zona " : "Voce ") + std::to_string(i));
    WMSetPopup(MBMemberPtr(card::member)->wm, id("SORT"), texts);
    const Window& window = *MBMemberPtr(card::member)->window;
    const auto rows_seen = [&] {
        std::vector<int> rows;
        for (const platform::Shown& thing : window.shown()) {
            // The list INDX shows rows as well, but out of 100000; the count of 40 picks out the
            // pop-up's lines.
            if (thing.kind != platform::Shown::Kind::row || thing.rows != 40)
                continue;
            EXPECT_FALSE(thing.hidden) << thing.value;
            rows.push_back(thing.row);
        }
        // The first and last line seen, or 0 and 0 when the list is closed.
        return rows.empty() ? std::pair(0, 0) : std::pair(rows.front(), rows.back());
    };
    const auto turn_wheel = [&] {
        // The point lies inside the frame of INDX, yet the open pop-up has to take the wheel. A
        // value of -3 moves it three lines on, from 1 to 4.
        platform::Event event {.kind = platform::EventKind::wheel, .at = {100, 100}, .value = -3};
        WProcCall(MBMemberPtr(card::member)->window, WProcMessage::wheel, 0,
            reinterpret_cast<std::intptr_t>(&event));
    };
    const struct {
        const char* what;
        Step step;
        std::pair<int, int> seen;
    } steps[] = {
        {"opened", click("Voce 1"), {1, 8}},
        {"the wheel", turn_wheel, {4, 11}},
        {"a letter", type("z"), {23, 30}},
        {"the end", key(Key::end), {33, 40}},
        {"Escape", key(Key::escape), {0, 0}},
        {"opened again", type(" "), {1, 8}},
        {"a click on a line", click("Voce 3"), {0, 0}},
        {"a click beside it", click("Voce 3"), {1, 8}},
    };
    for (const auto& s : steps) {
        play({s.step});
        EXPECT_EQ(rows_seen(), s.seen) << s.what;
    }
    play({click("Attivi")});
    EXPECT_EQ(rows_seen(), std::pair(0, 0));
    // Escape and the lines passed on the way reported nothing; only the picked line and the radio
    // button did.
    EXPECT_EQ(heard, (Lines {"SORT 0 3", "KIND 2 12"})) << "the click beside the list also does its own work";
}

TEST_F(Objects, a_popup_that_is_filled_anew_as_it_was_lets_the_person_go_on_choosing)
{
    WMRecord* record = MBMemberPtr(card::member)->wm;
    const auto fill_again = [=](int value) {
        return [=] {
            // The texts are the same as those set during open_layout, so the refill changes no
            // line and has no reason to end a choice in progress.
            WMSetPopup(record, id("SORT"), {"Codice", "Nome", "Città"});
            WMSendMsg(nullptr, record, id("SORT"), WMMessage::set, 0, value);
        };
    };
    play({click("Codice"), type("c"), fill_again(1), type("o"), key(Key::down), key(Key::enter)});
    play({[=] {
              type("c")();
              // Posted, so the refill comes after the letter has been handled and before Tab,
              // which is played once the program waits again. It sets 2, yet Tab must still report
              // the 3 chosen by "c".
              platform::post(fill_again(2));
          },
        key(Key::tab)});
    EXPECT_EQ(heard, (Lines {"SORT 0 2", "SORT 0 3"}));
}

TEST_F(Objects, change_as_the_program_says)
{
    WMRecord* record = MBMemberPtr(card::member)->wm;
    const Window& window = *MBMemberPtr(card::member)->window;
    EXPECT_TRUE(find(window, "100000 clienti"));
    WMSendMsg(nullptr, record, id("PROG"), WMMessage::select, 0, 50);
    // No play() stands between the message and this check, unlike the changes below, which are
    // looked at after a turn of the loop.
    EXPECT_TRUE(find(window, "50 %")) << "drawn without waiting for the loop";
    WMSendMsg(nullptr, record, id("KIND"), WMMessage::hilite, 0, 1);
    WMSendMsg(nullptr, record, id("SORT"), WMMessage::hide);
    WMSendMsg(nullptr, record, id("NTOT"), WMMessage::enable, 0, 0);
    play({});
    EXPECT_FALSE(find(window, "Attivi")->enabled);
    EXPECT_FALSE(find(window, "Codice"));
    // From the list, Tab would reach SORT first; as it is hidden, the focus goes on to the radio
    // buttons.
    play({key(Key::tab), note_focus()});
    EXPECT_EQ(heard, Lines {"Tutti"}) << "Tab passes what is hidden";
}
