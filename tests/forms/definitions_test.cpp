/*
 * Stores windows, forms, command lists, menus and members as bytes, reads them back and compares.
 * Two builders supply a window and a form with many fields filled in. One helper puts any kind of
 * record through a round trip, through every shortened copy and through changed bytes. Further
 * tests then look at single fields after reading, and the last one shows that a definition which
 * doesn't fit is refused while it is being written.
 */
#include "kt4/forms/definitions.h"

#include <gtest/gtest.h>

using namespace forms;

namespace {

// Eleven objects, each of another type. The tests find them by their place in the list, so a new
// one belongs at the end, and a father is given as such a place too: 0 is the frame "foot", -1 is
// none.
WindowDescriptor card_window()
{
    WindowDescriptor window;
    window.user_data_length = 120;
    window.smallest = {640, 480};
    // The parameter id hides the function id inside the lambda. The data comes by value because
    // each type of object brings its own struct, which is then moved into the object.
    const auto add = [&](Code id, ObjectType type, auto data, int father = -1) {
        WindowObject object;
        object.id = id;
        object.type = type;
        object.father = father;
        object.flags = object_flag::takes_keys;
        object.place = {-50, 10, 0, -10};
        object.data = std::move(data);
        window.objects.push_back(std::move(object));
    };
    add(id("foot"), ObjectType::frame, FrameData {"Attività", true});
    add(id("text"), ObjectType::text, TextData {"Città", TextRole::heading, 2, 8, 64}, 0);
    ButtonsData buttons;
    buttons.kind = ButtonKind::radio;
    buttons.buttons = {{{0, 0, 28, 90}, "&Registra", button_key::enter, true, ButtonLook::primary},
        {{0, -90, 28, 0}, "&Elimina", 'E' | button_key::command, false, ButtonLook::danger}};
    buttons.action = Action::tell;
    // Neighbouring fields get different numbers, so that one read in place of another shows up in
    // the test of the objects.
    buttons.base = 3;
    buttons.values = 0;
    buttons.enabled = 40;
    add(id("buts"), ObjectType::buttons, buttons, 0);
    add(id("popu"), ObjectType::popup, PopupData {{1, 2, 3, 4}, "Anno", 700, 3, 16, Action::close});
    add(id("list"), ObjectType::list, ListData {{0, 0, 0, 0}, 24, 28, 9, 4, Action::commands, 1200});
    add(id("form"), ObjectType::form, FormData {2501, form_object_flag::own_bounds});
    // More than 16 bits can hold, whose limit is 65535.
    add(id("prog"), ObjectType::progress, ProgressData {70000});
    add(id("comb"), ObjectType::combo, ComboData {{5, 6, 7, 8}, "Pagamento", id("CNPG"), 12});
    add(id("zoom"), ObjectType::control,
        ControlData {{0, 0, 0, 0}, "Ingrandimento", 100, -5, 400, false, 20, Action::tell});
    // The first tool has two keys and repeats; the second leaves both to their defaults, so filled
    // and unfilled tools are stored side by side.
    add(id("tool"), ObjectType::palette,
        PaletteData {{{{0, 0, 28, 28}, "+", {'B' | button_key::option, '+'}, true}, {{0, 30, 28, 58}, "-"}},
            Action::commands, 7});
    add(id("view"), ObjectType::subpane, PaneData {{2000, 3000}, pane_flag::ruler_top});
    return window;
}

Form rows_form()
{
    Form form;
    // The items lie end to end in a row: 6 bytes from 0, 8 from 6 and 2 from 14, which makes the
    // row step of 16. The third item has no field, so there are three items and two fields.
    form.items = {{id("CODE"), item_type::text, 6, 0, 1}, {id("TOTA"), item_type::fixed, 8, 6, 1},
        {id("HIDD"), item_type::integer, 2, 14, 1}};
    // One entry for each item. The second packs a width of 12, the flag for the right side and 2
    // decimals, shifted to their own bits, into one number.
    form.display = {6, 12 | display::right | 2u << display::decimals_shift, 4};
    form.fields.resize(2);
    form.fields[0] = {"Codice", 0, 0, 2, 6, 6, field_flag::capitals, 0x0102, id("DBCF"), 0, true};
    form.fields[1] = {"Quantità", 7, 8, 2, 12, 12, 0, 0, 0, id("UNMI"), false};
    form.groups = {{"Righe", 0, 0, 40, true}, {"Totali", 42, 3, 30, false}};
    form.flags = form_flag::rows | form_flag::ends_at_last;
    form.rows = 100;
    form.visible_rows = 5;
    form.row_step = 16;
    // 100 rows of 16 bytes. The last test takes one byte away from this.
    form.record_length = 1600;
    return form;
}

// Reading what was written and writing it again must give the same bytes, so no field went missing on the way
// in that the tests below look at on the way out. Cut copies are refused; altered ones may be read, safely.
template <class Record>
void expect_sound(const std::vector<std::byte>& bytes, Result (*read)(std::span<const std::byte>, Record&))
{
    // Compared before the loops below, because they read into the same record and overwrite it.
    Record record;
    ASSERT_EQ(read(bytes, record), 0);
    EXPECT_EQ(stored(record), bytes);
    // Every length from 0 to one byte short must be refused with a negative result, so no reader
    // may take a missing end for an empty one.
    for (std::size_t length = 0; length < bytes.size(); ++length) {
        const std::vector<std::byte> cut(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(length));
        EXPECT_LT(read(cut, record), 0) << "cut to " << length;
    }
    // Each byte in turn becomes zero, the greatest and the least signed value, and all ones.
    // Lengths and counts are hit as well, which is why the result may go either way and isn't
    // looked at.
    for (std::size_t at = 0; at < bytes.size(); ++at)
        for (const int value : {0x00, 0x7F, 0x80, 0xFF}) {
            std::vector<std::byte> altered = bytes;
            altered[at] = static_cast<std::byte>(value);
            ignore(read(altered, record), "only a crash or a hang would be a fault");
        }
}

}

TEST(Definitions, every_kind_of_record_survives_storing_and_damage)
{
    const WindowData data {{50, 40, 700, 940}, 3, 1201, 17, "Scheda cliente"};
    expect_sound(stored(data), read_window_data);
    expect_sound(stored(card_window()), read_descriptor);
    expect_sound(stored(rows_form()), read_form);
    const CommandList list {true, {{{42, -1, {id("form"), id("list")}}, {43, 0, {}}}, {{48, 1, {3}}}}};
    expect_sound(stored(list), read_command_list);
    // An item left empty stands between two full ones, and an ellipsis and an accented letter go
    // through the stored text.
    const StoredMenu menu {
        id("mArc"), "&Archivio", {{id("Apri"), "&Apri…", "Ctrl+O", 0}, {}, {1, "Più", "", 12}}};
    expect_sound(stored(menu), read_menu);
    const std::vector<Member> members {
        {1, 0, id("APPL"), 0, 0}, {2, 1, id("DESK"), 12, 2}, {4, 2, id("DBCF"), -1, 2}};
    // The type of the pointer settles which function is meant and lets the template take a vector
    // of members as its record.
    Result (*const read)(std::span<const std::byte>, std::vector<Member>&) = read_members;
    expect_sound(stored(std::span<const Member>(members)), read);
}

TEST(Definitions, a_window_comes_back_with_its_objects)
{
    WindowDescriptor window;
    ASSERT_EQ(read_descriptor(stored(card_window()), window), 0);
    // Stops the test here if the number is wrong, as the places used below would lie outside the
    // list. A wrong type at a place makes std::get throw.
    ASSERT_EQ(window.objects.size(), 11u);
    EXPECT_EQ(window.smallest, (Size {640, 480}));
    EXPECT_EQ(std::get<FrameData>(window.objects[0].data).title, "Attività");
    const auto& text = std::get<TextData>(window.objects[1].data);
    EXPECT_EQ(window.objects[1].father, 0);
    EXPECT_EQ(text.role, TextRole::heading);
    EXPECT_EQ(text.justification, 2);
    EXPECT_EQ(text.user_data, 8);
    const auto& buttons = std::get<ButtonsData>(window.objects[2].data);
    EXPECT_EQ(buttons.action, Action::tell);
    EXPECT_EQ(buttons.values, 0);
    EXPECT_EQ(buttons.enabled, 40);
    EXPECT_EQ(buttons.buttons[1].title, "&Elimina");
    EXPECT_EQ(buttons.buttons[1].look, ButtonLook::danger);
    EXPECT_EQ(std::get<ListData>(window.objects[4].data).commands, 1200);
    EXPECT_EQ(std::get<FormData>(window.objects[5].data).form, 2501);
    EXPECT_EQ(std::get<ComboData>(window.objects[7].data).list, id("CNPG"));
    const auto& control = std::get<ControlData>(window.objects[8].data);
    EXPECT_EQ(control.minimum, -5);
    EXPECT_FALSE(control.active);
    const Tool& tool = std::get<PaletteData>(window.objects[9].data).tools[0];
    EXPECT_EQ(tool.keys[0], 'B' | button_key::option);
    EXPECT_TRUE(tool.repeats);
    EXPECT_EQ(std::get<PaneData>(window.objects[10].data).extent, (Size {2000, 3000}));
    EXPECT_EQ(std::get<PaneData>(window.objects[10].data).flags, pane_flag::ruler_top);
}

TEST(Definitions, a_form_of_rows_comes_back_with_one_row_of_fields)
{
    Form form;
    ASSERT_EQ(read_form(stored(rows_form()), form), 0);
    // Two fields, though the form has 100 rows: they are described once and not once for each row.
    ASSERT_EQ(form.fields.size(), 2u);
    EXPECT_EQ(form.fields[0].lookup, id("DBCF"));
    EXPECT_TRUE(form.fields[0].required);
    EXPECT_EQ(form.fields[1].label, "Quantità");
    EXPECT_EQ(form.fields[1].label_column, 7);
    EXPECT_EQ(form.fields[1].list, id("UNMI"));
    EXPECT_EQ(form.items[1].offset, 6);
    EXPECT_EQ(form.items.size(), 3u);
    EXPECT_EQ(form.rows, 100);
    ASSERT_EQ(form.groups.size(), 2u);
    EXPECT_TRUE(form.groups[0].tab);
    EXPECT_EQ(form.groups[1].title, "Totali");
    EXPECT_EQ(form.groups[1].columns, 30);
}

TEST(Definitions, what_has_no_room_is_refused_when_written)
{
    WindowData data;
    // Too long a title must throw and not be cut short in silence.
    data.title = std::string(64, 'x');
    EXPECT_THROW(stored(data), LeaveException);
    // A short title now, so that the letter alone can be the cause. The accented letters in the
    // definitions above can be stored; this one can't.
    data.title = "ț";
    EXPECT_THROW(stored(data), LeaveException);
    Form form = rows_form();
    // One byte less than 100 rows of 16 bytes need.
    form.record_length = 1599;
    EXPECT_THROW(stored(form), LeaveException);
}
