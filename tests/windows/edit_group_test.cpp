/*
 * Tests a group of edit fields in a window with one button: how values pass between the fields and
 * 18 bytes of window data, how the caret moves, what undo restores and which letters are taken.
 * SetUp() opens the window with note() as its procedure, which fills the bytes and describes the
 * fields during open_layout. The tests then type or send messages to the group and look at the
 * texts, the bytes or the lines in `heard`.
 */
#include "card.h"
#include "kt4/base/text.h"
#include "kt4/windows/edit_group.h"

using platform::Key;
using Lines = std::vector<std::string>;

// A name, a field that can't be changed and a number of digits, before a button.
class EditGroups : public CardTest {
protected:
    static constexpr Code group = id("EDIT");

    static std::int32_t note(Window*, WMRecord* record, Code object, WMMessage message,
        std::intptr_t parameter, std::intptr_t data)
    {
        if (message == WMMessage::open_layout) {
            // Ten letters padded with blanks, then a length byte 2 with "no" in four bytes, then
            // 1234 as D2 04 00 00 (4 * 256 + 210). The 18th byte is the literal's own closing
            // zero.
            std::memcpy(user_data(record).data(), "Rossi     \2no\0\xD2\4\0", 18);
            WMSetEditFields(record, group,
                {{.id = id("NAME"),
                     .place = {10, 100, 30, 300},
                     .title = "Nome",
                     .title_place = {10, 0, 30, 90},
                     .most_letters = 10,
                     .length = 10},
                    {.place = {40, 100, 60, 300},
                        .most_letters = 3,
                        .layout = EditLayout::counted,
                        .length = 4,
                        .editable = false},
                    {.id = id("PORT"),
                        .place = {70, 100, 90, 300},
                        .most_letters = 24,
                        .layout = EditLayout::integer,
                        .length = 4,
                        .takes_letter = is_digit}},
                0);
        }
        if (object == group && message == edit_message::entered)
            heard.push_back("entered " + std::to_string(parameter));
        if (object == group && message == WMMessage::action)
            heard.push_back("left " + std::to_string(parameter) + (data ? " changed" : ""));
        return 0;
    }

    void SetUp() override
    {
        CardTest::SetUp();
        using forms::ObjectType;
        constexpr std::uint16_t keys = forms::object_flag::takes_keys;
        forms::WindowDescriptor objects;
        objects.user_data_length = 18;
        objects.objects = {{group, ObjectType::edits, keys, -1, {0, 0, 100, 0}, forms::FrameData {}},
            {id("buts"), ObjectType::buttons, keys, -1, {110, 0, 140, 0},
                forms::ButtonsData {.buttons = {{{0, 0, 28, 80}, "OK"}}}}};
        keep(id("WMDE"), 32, objects);
        // Cleared before the window opens, not after, because the first field's "entered 1"
        // belongs to what a test expects.
        heard.clear();
        // The member `record` is still null while this call runs note(), which is why note() works
        // with the record it is handed.
        record = WPU_NewWindow(
            {.place = {60, 40, 220, 400}, .flags = 1, .descriptor = 32, .title = "Dati"}, note, 0);
        ASSERT_TRUE(record);
        play({});
    }

    // A field is named by its id or by its index from 0. Messages count from 1 instead, so PORT is
    // 2 here and 3 in a select.
    std::string text(Code field) const { return WMEditGet(record, group, field)->text(); }
    void send(WMMessage message, std::intptr_t parameter = 0, std::intptr_t data = 0) const
    {
        WMSendMsg(nullptr, record, group, message, parameter, data);
    }
    std::string data() const { return {reinterpret_cast<const char*>(user_data(record).data()), 18}; }

    WMRecord* record = nullptr;
};

TEST_F(EditGroups, values_go_between_the_fields_and_the_windows_data)
{
    EXPECT_EQ(Lines({text(id("NAME")), text(1), text(id("PORT"))}), Lines({"Rossi", "no", "1234"}));
    EXPECT_EQ(WMEditGet(record, group, 3), nullptr);

    // Typing replaces the text of a field just entered. PORT refuses "x" and the blank, giving
    // 567, and Backspace leaves 56, which is 0x38.
    play({type("Neri"), key(Key::tab), type("5x6 7"), key(Key::backspace)});
    send(WMMessage::get);
    // The length is given because the bytes contain zeros, at which a plain conversion from the
    // literal would stop.
    EXPECT_EQ(data(), std::string("Neri      \2no\0\x38\0\0", 18));

    play({type("99999999999999999999")});
    send(WMMessage::get);
    // The digits fit the 24 letters allowed but not four bytes, so the number stops at the largest
    // signed value, 0x7FFFFFFF.
    EXPECT_EQ(data().substr(14), "\xFF\xFF\xFF\x7F");

    send(WMMessage::extra_set);
    // Emptying reaches the field that can't be edited too: blanks for the padded name, zeros for
    // the counted text and the number.
    EXPECT_EQ(data(), std::string(10, ' ') + std::string(8, '\0'));
}

TEST_F(EditGroups, tab_passes_what_cannot_be_changed_and_then_leaves)
{
    play({key(Key::tab), type("7"), key(Key::tab), key(Key::back_tab, platform::modifier::shift)});
    // Neither select adds a line to `heard`: field 2 is not editable, and field 1 is frozen just
    // before it is asked for.
    send(WMMessage::select, 2);
    send(edit_message::freeze, 1, 1);
    send(WMMessage::select, 1);
    EXPECT_EQ(heard, Lines({"entered 1", "entered 3", "left 2 changed", "entered 3"}));
}

TEST_F(EditGroups, undo_brings_back_what_stood_there_when_the_field_was_entered)
{
    const auto undo = type("z", platform::modifier::command);
    // Coming back to the field makes "Neri" the text to return to, so undo does not go as far back
    // as "Rossi".
    play({type("Neri"), key(Key::tab), key(Key::back_tab, platform::modifier::shift), type("Verdi"), undo});
    EXPECT_EQ(text(id("NAME")), "Neri");
    // The second undo must leave "Neri" alone and not bring the deletion back.
    play({key(Key::remove), undo, undo});
    EXPECT_EQ(text(id("NAME")), "Neri");
}

TEST_F(EditGroups, a_field_lets_go_of_letters_that_it_does_not_take)
{
    const std::int32_t number = -12;
    std::memcpy(user_data(record).data() + 14, &number, sizeof number);
    send(WMMessage::set);
    send(WMMessage::select, 3);
    // is_digit refuses a typed minus, but the one that came with the data stays: -12 loses its 2,
    // "-" is ignored, and 7 makes -17.
    play({key(Key::end), key(Key::backspace), type("-"), type("7")});
    EXPECT_EQ(text(id("PORT")), "-17");
}

TEST_F(EditGroups, a_group_that_is_switched_off_gives_the_keyboard_on)
{
    send(WMMessage::enable, 0, 0);
    play({type("x"), note_focus()});
    EXPECT_EQ(text(id("NAME")), "Rossi");
    EXPECT_EQ(heard.back(), "OK");
}

TEST_F(EditGroups, a_sent_text_ends_at_its_first_refused_letter)
{
    send(WMMessage::select, 3);
    // Typed keys skip a refused letter and go on, as "5x6 7" does above; a sent text stops there,
    // so the second "80" is not added.
    send(edit_message::type_text, 3, reinterpret_cast<std::intptr_t>("80a80"));
    EXPECT_EQ(text(2), "80");
}
