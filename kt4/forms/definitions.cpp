// The stored form of windows, forms, members and menus. Each layout is written down once, as a function that
// both reads and writes: the places in it are bytes from the start of the stored data.

#include "kt4/forms/definitions.h"

#include "kt4/forms/stored_image.h"

#include <algorithm>
#include <functional>

namespace forms {

namespace {

// Windows and members name a procedure by its offset in a table of 4-byte entries; a flag says so.
void lay_out_procedure(Image& image, std::size_t flags_at, std::size_t at, int& procedure)
{
    // Entry 0 of the table has offset 0, so the offset alone couldn't tell it from no procedure.
    // Procedure 3 is written as 12 with the flag set, -1 as 0 with the flag clear. When reading,
    // flag and value replace both locals, and an offset without its flag is dropped.
    bool named = procedure >= 0;
    int offset = named ? procedure * 4 : 0;
    image.flag(flags_at, 1, named);
    image.value<std::int32_t>(at, offset);
    image.require(offset >= 0);
    procedure = named ? offset / 4 : -1;
}

// False when some fathers lead round in a circle. They count from 0; below 0 is none.
bool is_tree(std::size_t count, const std::function<int(std::size_t)>& father_of)
{
    // Each place is followed up to its root. Without a circle the way up passes fewer than `count`
    // fathers: in a chain of three the last one takes 2 steps. If two are each other's fathers,
    // the third step exceeds 2 and ends the walk.
    for (std::size_t i = 0; i < count; ++i) {
        std::size_t steps = 0;
        // The bound is tested before the loop calls father_of again, so a stored number outside
        // the records is refused and not used as a place.
        for (int at = father_of(i); at >= 0; at = father_of(static_cast<std::size_t>(at)))
            if (static_cast<std::size_t>(at) >= count || ++steps > count)
                return false;
    }
    return true;
}

// ---- Windows

constexpr std::size_t window_data_length = 96;

void lay_out(Image& image, WindowData& data)
{
    // The title's 64 bytes from 32 end at 96, so this one length covers the whole record. Writing
    // begins with an image of just this size.
    image.require(image.size() >= window_data_length);
    image.rect(0, data.place);
    image.value<std::uint32_t>(12, data.flags);
    image.value<std::int32_t>(16, data.descriptor);
    image.derived<std::int32_t>(24, -1);
    lay_out_procedure(image, 20, 28, data.procedure);
    image.closed_text(32, 64, data.title);
}

// These bits can stand together in one word of flags. Those of a group of buttons do: two user
// data offsets and the action share the word at 6.
constexpr std::uint16_t value_in_user_data = 0x8000;
constexpr std::uint16_t enabled_in_user_data = 0x4000;
constexpr std::uint16_t action_is_list = 0x0800;

// An offset in the window's user data, and the flag that says whether there is one.
template <std::integral Stored>
void lay_out_user_data(Image& image, std::size_t flags_at, std::uint16_t bit, std::size_t at, int& user_data)
{
    // A value can lie at the very start of the user data, so 0 is a real offset and the bit has to
    // tell it from none. -1 is written as 0 without the bit; another number below 0 counts as
    // bound and fails the test.
    bool bound = user_data != no_user_data;
    int offset = bound ? user_data : 0;
    image.flag(flags_at, bit, bound);
    image.value<Stored>(at, offset);
    image.require(offset >= 0);
    user_data = bound ? offset : no_user_data;
}

// One word has two uses, and the bit tells which: 1 without it is Action::close, 1 with it is the
// command list of number 1.
void lay_out_action(
    Image& image, std::size_t flags_at, std::size_t at, Action& action, std::int32_t& commands)
{
    bool list = action == Action::commands;
    std::int32_t word = list ? commands : static_cast<std::int32_t>(action);
    image.flag(flags_at, action_is_list, list);
    image.value<std::int32_t>(at, word);
    // Writing ends here; what follows turns the word that was read back into the two fields.
    if (!image.reads())
        return;
    // Action::commands is left out on purpose: a command list is announced by its bit, so a plain
    // 2 in the word is refused.
    const bool known = word == static_cast<int>(Action::none) || word == static_cast<int>(Action::close)
        || word == static_cast<int>(Action::tell);
    image.require(list || known);
    action = list ? Action::commands : static_cast<Action>(word);
    commands = list ? word : 0;
}

// What an object's description needs to place its type's data.
struct ObjectPlace {
    std::size_t entry;
    std::size_t own_data;

    // The place at entry + 20 counts from own_data, where the objects' data begin behind the last
    // entry; the result counts from the start of the image. A descriptor is written into an image
    // that starts with head and entries alone, so `length` must cover all fixed places the caller
    // uses.
    std::size_t data(Image& image, std::size_t length) const
    {
        return image.room<std::uint32_t>(entry + 20, own_data, length);
    }
};

// Stands in the 16-bit offset at entry + 16 of objects that have no FrameData.
constexpr std::uint16_t no_frame = 0xFFFF;

void lay_out(Image& image, const ObjectPlace& object, FrameData& frame)
{
    // When reading, the length is unknown until its byte has been read, so room is first asked for
    // the fixed 24 bytes. When writing, it is counted in the stored one-byte characters, not in
    // UTF-8: an accented letter counts 1, not 2.
    std::size_t length = image.reads() ? 0 : Image::encoded(frame.title).size();
    const std::size_t at = image.room<std::uint16_t>(object.entry + 16, object.own_data, 24 + length);
    image.value<std::uint8_t>(at + 6, length);
    // In a word with its low byte first, 0x0100 is the lowest bit of the byte at 7, so it doesn't
    // touch the length in the byte at 6.
    image.flag(at + 6, 0x0100, frame.filled);
    image.derived<std::int32_t>(at + 12, -1);
    image.characters(at + 24, length, frame.title);
}

void lay_out(Image& image, const ObjectPlace& object, TextData& text)
{
    std::size_t length = image.reads() ? 0 : Image::encoded(text.text).size();
    const std::size_t at = object.data(image, 34 + length);
    // Two bits hold three values. Neither set is left; if stored data set both, centred wins.
    bool centred = text.justification == 1;
    bool right = text.justification == 2;
    image.flag(at, 0x0100, centred);
    image.flag(at, 0x0080, right);
    text.justification = centred ? 1 : right ? 2 : 0;
    // The last role is passed as the limit, so one added behind it must be named here too. The
    // same goes for the kinds and looks of buttons.
    image.choice(at + 10, text.role, TextRole::picture);
    image.derived<std::int32_t>(at + 14, -1);
    image.value<std::uint16_t>(at + 28, text.user_length);
    // The offset has 16 bits here, but 32 in the other types that use this function.
    lay_out_user_data<std::uint16_t>(image, at, value_in_user_data, at + 30, text.user_data);
    image.value<std::uint16_t>(at + 32, length);
    image.characters(at + 34, length, text.text);
}

// The number of an object's entries comes first among its data. False: it is damaged.
template <class Entry>
bool lay_out_count(Image& image, std::size_t at, std::vector<Entry>& entries, std::size_t most)
{
    // When writing, this is the count to store; when reading, the stored one replaces it. The
    // limit is tested before resize, so a damaged count doesn't get memory. On false the caller
    // has to stop, as its entries can't be relied on.
    std::size_t count = entries.size();
    image.value<std::int16_t>(at, count);
    image.require(count <= most);
    if (!image.damaged())
        entries.resize(count);
    return !image.damaged();
}

void lay_out(Image& image, const ObjectPlace& object, ButtonsData& group)
{
    // The values in the user data are 4 bytes with a bit for each button, so a 33rd would have no
    // bit.
    constexpr std::size_t most_buttons = 32;
    // When reading, the group has no buttons yet and this asks for the 40 bytes of the head. When
    // writing three buttons it asks for 40 + 66 = 106.
    const std::size_t at = object.data(image, 40 + 22 * group.buttons.size());
    if (!lay_out_count(image, at, group.buttons, most_buttons))
        return;
    image.choice(at + 4, group.kind, ButtonKind::radio);
    lay_out_user_data<std::uint32_t>(image, at + 6, value_in_user_data, at + 8, group.values);
    lay_out_user_data<std::uint32_t>(image, at + 6, enabled_in_user_data, at + 36, group.enabled);
    lay_out_action(image, at + 6, at + 28, group.action, group.commands);
    image.value<std::int16_t>(at + 12, group.base);
    for (std::size_t i = 0; i < group.buttons.size(); ++i) {
        const std::size_t entry = at + 40 + 22 * i;
        Button& button = group.buttons[i];
        image.rect(entry, button.place);
        image.choice(entry + 8, button.look, ButtonLook::icon);
        image.flag(entry + 12, 1, button.on);
        image.derived<std::int16_t>(entry + 16, 1);
        image.value<std::uint16_t>(entry + 18, button.key);
        // Two of the entry's 22 bytes are left here, so they can't hold the text itself, but tell
        // where it is, based on own_data.
        image.title(entry + 20, object.own_data, button.title);
    }
}

void lay_out(Image& image, const ObjectPlace& object, PopupData& popup)
{
    const std::size_t at = object.data(image, 66);
    std::int32_t no_commands = 0;
    lay_out_user_data<std::uint32_t>(image, at + 4, value_in_user_data, at + 6, popup.user_data);
    lay_out_action(image, at + 4, at + 32, popup.action, no_commands);
    image.rect(at + 44, popup.place);
    image.value<std::int16_t>(at + 52, popup.value);
    image.value<std::int16_t>(at + 54, popup.menu);
    image.title(at + 56, object.own_data, popup.title);
}

void lay_out(Image& image, const ObjectPlace& object, ListData& list)
{
    const std::size_t at = object.data(image, 72);
    image.rect(at, list.place);
    image.value<std::int16_t>(at + 18, list.row_height);
    image.value<std::int16_t>(at + 20, list.header_height);
    image.value<std::uint32_t>(at + 24, list.flags);
    lay_out_action(image, at + 16, at + 56, list.action, list.commands);
    // A list marks its user data with the second bit, 0x4000, where text, pop-ups and controls use
    // 0x8000. The action's bit is in the same word.
    lay_out_user_data<std::uint32_t>(image, at + 16, enabled_in_user_data, at + 64, list.user_data);
}

void lay_out(Image& image, const ObjectPlace& object, FormData& form)
{
    // Of these 44 bytes two places are kept in FormData. Whatever else was stored there is not
    // carried over when a form that was read is written again.
    const std::size_t at = object.data(image, 44);
    image.value<std::uint16_t>(at + 2, form.flags);
    image.value<std::int16_t>(at + 28, form.form);
}

void lay_out(Image& image, const ObjectPlace& object, ProgressData& progress)
{
    const std::size_t at = object.data(image, 28);
    image.value<std::int32_t>(at + 4, progress.maximum);
}

void lay_out(Image& image, const ObjectPlace& object, ComboData& combo)
{
    const std::size_t at = object.data(image, 26);
    image.rect(at, combo.place);
    // No bit goes with this offset: the place has a sign, so -1 for no user data is stored as it
    // is.
    image.value<std::int32_t>(at + 8, combo.user_data);
    image.title(at + 12, object.own_data, combo.title);
    image.value<std::uint32_t>(at + 16, combo.list);
    image.value<std::uint16_t>(at + 24, combo.edit_length);
}

void lay_out(Image& image, const ObjectPlace& object, ControlData& control)
{
    const std::size_t at = object.data(image, 72);
    // The stored bit means the opposite of `active`, so it is turned round before and after.
    bool inactive = !control.active;
    lay_out_user_data<std::uint32_t>(image, at + 2, value_in_user_data, at + 4, control.user_data);
    lay_out_action(image, at + 2, at + 14, control.action, control.commands);
    image.rect(at + 42, control.place);
    image.value<std::int32_t>(at + 54, control.value);
    image.value<std::int32_t>(at + 58, control.minimum);
    image.value<std::int32_t>(at + 62, control.maximum);
    // Counted in 64 bits, since the difference may not fit an int: 2,000,000,000 less
    // -2,000,000,000 is 4,000,000,000. Both signs are tested, so a maximum below the minimum
    // passes if it is near enough.
    constexpr std::int64_t widest = 1'000'000'000;  // its units are counted in whole numbers
    image.require(std::int64_t {control.maximum} - control.minimum <= widest
        && std::int64_t {control.maximum} - control.minimum >= -widest);
    image.flag(at + 68, 1, inactive);
    control.active = !inactive;
    image.title(at + 70, object.own_data, control.title);
}

// A byte for the keys held with it and one for the character. Held keys count from the shift key.
void lay_out_key(Image& image, std::size_t at, std::uint16_t& key)
{
    // The held keys move up one bit to leave the lowest for shift. Command with S is 0x153: 1
    // becomes 2, and the bytes 0x02 and 0x53 are stored.
    int held = (key >> 8) << 1;
    int character = key & 0xFF;
    image.value<std::uint8_t>(at, held);
    image.value<std::uint8_t>(at + 1, character);
    // Moving back drops the shift bit, so 0x03 and 0x53 also give 0x153. Two zero bytes give 0,
    // which is no key.
    key = static_cast<std::uint16_t>((held >> 1) << 8 | character);
}

void lay_out(Image& image, const ObjectPlace& object, PaletteData& palette)
{
    constexpr std::size_t most_tools = 256;
    const std::size_t at = object.data(image, 18 + 18 * palette.tools.size());
    if (!lay_out_count(image, at, palette.tools, most_tools))
        return;
    lay_out_action(image, at + 2, at + 14, palette.action, palette.commands);
    for (std::size_t i = 0; i < palette.tools.size(); ++i) {
        // The two keys fill the bytes 14 to 17 and end the entry. A longer entry needs the new
        // length here and in the room asked for above.
        const std::size_t entry = at + 18 + 18 * i;
        Tool& tool = palette.tools[i];
        image.rect(entry, tool.place);
        image.title(entry + 8, object.own_data, tool.title);
        image.flag(entry + 12, 1, tool.repeats);
        lay_out_key(image, entry + 14, tool.keys[0]);
        lay_out_key(image, entry + 16, tool.keys[1]);
    }
}

void lay_out(Image& image, const ObjectPlace& object, PaneData& pane)
{
    const std::size_t at = object.data(image, 318);
    // The size is stored as a rectangle from 0, 0. When reading, width and height alone are kept,
    // so one that starts elsewhere comes back with its corner at 0.
    Rect extent {0, 0, pane.extent.height, pane.extent.width};
    image.value<std::uint32_t>(at, pane.flags);
    image.rect(at + 18, extent);
    pane.extent = {extent.width(), extent.height()};
}

// Gives the object the data that go with its type; false when that type has none here.
bool choose_data(WindowObject& object)
{
    // The alternative chosen here decides which lay_out runs for the object. A new type needs its
    // case here, or it can be neither read nor written.
    switch (object.type) {
    case ObjectType::frame:
    case ObjectType::edits:  // its fields come from the program
        object.data = FrameData {};
        return true;
    case ObjectType::text:
        object.data = TextData {};
        return true;
    case ObjectType::buttons:
        object.data = ButtonsData {};
        return true;
    case ObjectType::popup:
        object.data = PopupData {};
        return true;
    case ObjectType::list:
        object.data = ListData {};
        return true;
    case ObjectType::form:
        object.data = FormData {};
        return true;
    case ObjectType::progress:
        object.data = ProgressData {};
        return true;
    case ObjectType::combo:
        object.data = ComboData {};
        return true;
    case ObjectType::control:
        object.data = ControlData {};
        return true;
    case ObjectType::palette:
        object.data = PaletteData {};
        return true;
    case ObjectType::subpane:
        object.data = PaneData {};
        return true;
    default:
        // A stored type can be any 32-bit number, so this also catches those that the enum doesn't
        // name.
        return false;
    }
}

void lay_out_type(Image& image, std::size_t at, WindowObject& object)
{
    std::int32_t type = static_cast<std::int32_t>(object.type);
    image.value<std::int32_t>(at, type);
    // A fresh object shows which data the type should have. When writing, the object's own data
    // are compared with it: text that holds ButtonsData is refused, and would otherwise be stored
    // under the wrong layout.
    WindowObject fresh;
    fresh.type = static_cast<ObjectType>(type);
    const bool known = choose_data(fresh);
    image.require(known && (image.reads() || fresh.data.index() == object.data.index()));
    // The empty data must be in place before the descriptor's visit, which picks the layout by
    // them.
    if (image.reads()) {
        object.type = fresh.type;
        object.data = std::move(fresh.data);
    }
}

// The count at 156 ends the head, and object i has its entry at 158 + 42 * i. With three objects
// their own data begin at 158 + 126 = 284.
constexpr std::size_t descriptor_head = 158;
constexpr std::size_t object_entry = 42;

// The links to brothers and sons, from 1, that follow from the fathers.
void write_links(Image& image, const std::vector<WindowObject>& objects, std::size_t i)
{
    // Gives the first object from place `from` on that has this father, counted from 1, so that 0
    // can mean none.
    const auto next_with = [&](int father, std::size_t from) -> std::int64_t {
        for (std::size_t k = from; k < objects.size(); ++k)
            if (objects[k].father == father)
                return static_cast<std::int64_t>(k) + 1;
        return 0;
    };
    // A brother is looked for behind the object, a first son from the beginning. With fathers -1,
    // 0, 0, -1 the first object gets brother 4 and son 2, the second brother 3 and son 0. When
    // reading, most fathers aren't known yet, so these numbers count for writing alone.
    const std::size_t entry = descriptor_head + object_entry * i;
    image.derived<std::int16_t>(entry, next_with(objects[i].father, i + 1));
    image.derived<std::int16_t>(entry + 2, next_with(static_cast<int>(i), 0));
}

void lay_out(Image& image, WindowDescriptor& window)
{
    std::size_t count = window.objects.size();
    image.value<std::int16_t>(156, count);
    const std::size_t own_data = descriptor_head + object_entry * count;
    // The entries must fit before the vector is made as long as the count says.
    image.require(own_data <= image.size());
    if (image.damaged())
        return;
    window.objects.resize(count);
    image.value<std::int16_t>(2, window.smallest.width);
    image.value<std::int16_t>(4, window.smallest.height);
    image.value<std::uint32_t>(14, window.user_data_length);
    // Follows from the objects, so the descriptor has no field for it. When reading, the stored
    // flag ends in this local and the objects' own flags count.
    bool takes_keys = std::ranges::any_of(
        window.objects, [](const WindowObject& o) { return o.flags & object_flag::takes_keys; });
    image.flag(18, 1, takes_keys);

    for (std::size_t i = 0; i < count && !image.damaged(); ++i) {
        WindowObject& object = window.objects[i];
        const std::size_t entry = descriptor_head + object_entry * i;
        write_links(image, window.objects, i);
        // Stored fathers count from 1 with 0 for the window; in memory they count from 0 with -1.
        int father = object.father + 1;
        image.value<std::int16_t>(entry + 4, father);
        object.father = father - 1;
        image.value<std::uint32_t>(entry + 6, object.id);
        lay_out_type(image, entry + 10, object);
        image.value<std::uint16_t>(entry + 14, object.flags);
        // This must come before the object's data are laid out: FrameData put their real offset in
        // the same place, and would lose it if this came later.
        image.derived<std::uint16_t>(entry + 16, no_frame);
        image.derived<std::int16_t>(entry + 18, -1);
        image.rect(entry + 24, object.place);
        // After damage the type may not match the data, so they aren't touched.
        if (!image.damaged())
            std::visit([&](auto& data) { lay_out(image, {entry, own_data}, data); }, object.data);
    }
    // Sons may stand before their fathers, so this has to wait until all entries are read. Code
    // that climbs from son to father can then count on reaching the window.
    image.require(is_tree(count, [&](std::size_t i) { return window.objects[i].father; }));
    // Taken after the loop, because the objects' data and titles lengthen the image when it is
    // written. When reading, the stored size must match what is left to the byte, so extra bytes
    // at the end are refused too.
    std::size_t own_size = image.size() - own_data;
    image.value<std::uint32_t>(6, own_size);
    image.require(own_size == image.size() - own_data);
}

// ---- Command lists: 16-bit words one after the other, so they are read and written apart

constexpr std::uint16_t end_of_objects = 0xFFFF;

// A step is a message of 2 bytes, data of 4, then objects of 4 bytes each up to a closing word.
// With one object it takes 2 + 4 + 4 + 2 = 12 bytes.
void read_group(Image& image, std::size_t at, std::size_t end, std::vector<CommandList::Step>& steps)
{
    while (at < end && !image.damaged()) {
        CommandList::Step step;
        image.value<std::uint16_t>(at, step.message);
        image.value<std::int32_t>(at + 2, step.data);
        at += 6;
        // The word looked at is the low half of the next object or the closing mark; `at` moves on
        // by 4 only after an object, and the mark's own 2 bytes are added behind the loop.
        for (std::uint16_t word = 0; !image.damaged(); at += 4) {
            image.value<std::uint16_t>(at, word);
            if (word == end_of_objects)
                break;
            image.value<std::uint32_t>(at, step.objects.emplace_back());
        }
        at += 2;
        steps.push_back(std::move(step));
    }
    // A step that runs past the group's end leaves `at` beyond it and is refused, though its bytes
    // may lie inside the stored data.
    image.require(at == end);
}

void lay_out_read(Image& image, CommandList& list)
{
    std::uint16_t selective = 0;
    image.value<std::uint16_t>(0, selective);
    list.selective = selective;
    std::uint16_t words = 0;
    // Each group starts with its length in words, without the length itself. A first group of 6
    // words has its length at 2 and its steps from 4 to 16, where the next length stands; a length
    // of 0 ends the list.
    for (std::size_t at = 2; !image.damaged(); at += 2 + 2u * words) {
        image.value<std::uint16_t>(at, words);
        if (words == 0)
            return;
        read_group(image, at + 2, at + 2 + 2u * words, list.groups.emplace_back());
    }
}

// ---- Members: a tree whose records lie at the place of their number

constexpr std::size_t tree_head = 52;
constexpr std::size_t member_record = 50;
// Stands in place of the father in a record that no member uses. It can't be mistaken for a top
// member, whose father is 0.
constexpr int free_member = -1;

void lay_out(Image& image, std::size_t at, Member& member)
{
    image.value<std::int16_t>(at + 2, member.father);
    image.value<std::uint32_t>(at + 8, member.id);
    image.value<std::int32_t>(at + 16, member.basic_class);
    lay_out_procedure(image, at + 20, at + 24, member.procedure);
}

void read_member_tree(Image& image, std::vector<Member>& members)
{
    std::size_t count = 0;
    std::size_t length = 0;
    image.value<std::int32_t>(0, count);
    image.value<std::int32_t>(12, length);
    // The order matters: the size is tested before the head is taken from it, which would wrap
    // round below 52. Dividing avoids a product that could overflow: 152 bytes have room for (152
    // - 52) / 50 = 2 records.
    image.require(length == member_record && image.size() >= tree_head
        && count <= (image.size() - tree_head) / member_record);
    if (image.damaged())
        return;
    std::vector<int> fathers(count);
    for (std::size_t i = 0; i < count; ++i) {
        Member member;
        lay_out(image, tree_head + member_record * i, member);
        // The number isn't stored; it follows from the record's place, so free records must be
        // counted as well.
        member.number = static_cast<int>(i) + 1;
        // is_tree counts from 0: a top member's 0 becomes -1 and a free record's -1 becomes -2,
        // and both end the way up.
        fathers[i] = member.father - 1;
        if (member.father != free_member)
            members.push_back(member);
    }
    image.require(is_tree(count, [&](std::size_t i) { return fathers[i]; }));
}

void write_member_tree(Image& image, std::span<const Member> members)
{
    // Finds the lowest number above `above` among the sons of a father, so the members may come in
    // any order. 0 means there is none.
    const auto next_with = [&](int father, int above) {
        int next = 0;
        for (const Member& m : members)
            if (m.father == father && m.number > above && (next == 0 || m.number < next))
                next = m.number;
        return next;
    };
    // The caller has sized the image for the highest number, so this count includes the gaps.
    // Numbers must start from 1 and differ, as a record takes the first member found for it.
    const std::size_t count = (image.size() - tree_head) / member_record;
    image.derived<std::int32_t>(0, static_cast<std::int64_t>(count));
    image.derived<std::int32_t>(4, static_cast<std::int64_t>(count - members.size()));
    image.derived<std::int32_t>(8, next_with(0, 0));
    image.derived<std::int32_t>(12, member_record);
    for (std::size_t i = 0, free_before = 0; i < count; ++i) {
        const std::size_t at = tree_head + member_record * i;
        const int number = static_cast<int>(i) + 1;
        const auto found = std::ranges::find(members, number, &Member::number);
        // Free records form a chain backwards: each names the free one before it, and the place at
        // 16 in the head names the last. With members 1 and 4, record 2 gets 0, record 3 gets 2,
        // and the head gets 3.
        if (found == members.end()) {
            image.derived<std::int16_t>(at + 2, free_member);
            image.derived<std::int16_t>(at + 4, static_cast<std::int64_t>(free_before));
            free_before = i + 1;
            image.derived<std::int32_t>(16, number);
            continue;
        }
        // A copy, because lay_out also reads and so wants a record it may change.
        Member member = *found;
        lay_out(image, at, member);
        image.derived<std::int16_t>(at, next_with(number, 0));
        image.derived<std::int16_t>(at + 4, next_with(member.father, number));
    }
    // The link back to the brother before is written from that brother's side: with brothers 2 and
    // 4, record 4 gets 2.
    for (const Member& member : members)
        if (const int next = next_with(member.father, member.number))
            image.derived<std::int16_t>(
                tree_head + member_record * static_cast<std::size_t>(next - 1) + 6, member.number);
}

// ---- Menus

constexpr std::size_t menu_head = 8;
constexpr std::size_t menu_item = 12;

void lay_out(Image& image, StoredMenu& menu)
{
    std::size_t count = menu.items.size();
    image.value<std::uint32_t>(0, menu.code);
    image.value<std::uint16_t>(4, count);
    // Tested before resize, so that a count too large for the data makes no items.
    image.require(menu_head + menu_item * count <= image.size());
    if (image.damaged())
        return;
    menu.items.resize(count);
    // Titles and shortcuts in a menu are based on its very start, unlike those of a window's
    // objects.
    image.title(6, 0, menu.title);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t at = menu_head + menu_item * i;
        StoredMenu::Item& item = menu.items[i];
        image.value<std::uint32_t>(at, item.code);
        image.value<std::int32_t>(at + 4, item.submenu);
        image.title(at + 8, 0, item.title);
        image.title(at + 10, 0, item.shortcut);
    }
}

}

Result read_window_data(std::span<const std::byte> stored, WindowData& out)
{
    // Several functions are called lay_out; the record type named here picks the right one.
    return read_record<WindowData>(stored, out, lay_out);
}

std::vector<std::byte> stored(const WindowData& data)
{
    return write_record<WindowData>(data, window_data_length, lay_out);
}

Result read_descriptor(std::span<const std::byte> stored, WindowDescriptor& out)
{
    return read_record<WindowDescriptor>(stored, out, lay_out);
}

std::vector<std::byte> stored(const WindowDescriptor& descriptor)
{
    // The length covers head and entries; the objects' own data are added while they are laid out.
    return write_record<WindowDescriptor>(
        descriptor, descriptor_head + object_entry * descriptor.objects.size(), lay_out);
}

Result read_command_list(std::span<const std::byte> stored, CommandList& out)
{
    return read_record<CommandList>(stored, out, lay_out_read);
}

std::vector<std::byte> stored(const CommandList& list)
{
    // An empty list still has two words, the flag and the closing 0.
    std::vector<std::uint16_t> words {list.selective};
    // The low half must go first: the reader tells an object from the closing mark by its first
    // word.
    const auto add_long = [&](std::uint32_t value) {
        words.push_back(static_cast<std::uint16_t>(value));
        words.push_back(static_cast<std::uint16_t>(value >> 16));
    };
    for (const auto& group : list.groups) {
        const std::size_t start = words.size();
        words.push_back(0);
        for (const CommandList::Step& step : group) {
            words.push_back(step.message);
            add_long(static_cast<std::uint32_t>(step.data));
            // An object whose low half is 0xFFFF would be read as the end of its step, so it is
            // refused before it is stored.
            for (const Code object : step.objects) {
                if ((object & 0xFFFF) == end_of_objects)
                    Kt2ExcLeave(outside_range, 0);
                add_long(object);
            }
            words.push_back(end_of_objects);
        }
        const std::size_t length = words.size() - start - 1;
        if (length == 0 || length > 0xFFFF)  // an empty group would end the list
            Kt2ExcLeave(outside_range, 0);
        // The length is known only now, so its place was kept free at the group's start. One step
        // without objects gives 4: message, two words of data and the closing mark.
        words[start] = static_cast<std::uint16_t>(length);
    }
    words.push_back(0);
    const auto bytes = std::as_bytes(std::span(words));
    return {bytes.begin(), bytes.end()};
}

Result read_members(std::span<const std::byte> stored, std::vector<Member>& out)
{
    return read_record<std::vector<Member>>(stored, out, read_member_tree);
}

std::vector<std::byte> stored(std::span<const Member> members)
{
    // A record's place is its number, so the highest number decides the length, not how many
    // members there are. Members 1 and 4 need 52 + 4 * 50 = 252 bytes; no members leave the head
    // alone.
    int count = 0;
    for (const Member& member : members)
        count = std::max(count, member.number);
    Image image(tree_head + member_record * static_cast<std::size_t>(count));
    write_member_tree(image, members);
    return image.take();
}

Result read_menu(std::span<const std::byte> stored, StoredMenu& out)
{
    return read_record<StoredMenu>(stored, out, lay_out);
}

std::vector<std::byte> stored(const StoredMenu& menu)
{
    return write_record<StoredMenu>(menu, menu_head + menu_item * menu.items.size(), lay_out);
}

}
