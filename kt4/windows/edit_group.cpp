#include "kt4/windows/edit_group.h"

#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/forms/layout.h"
#include "kt4/forms/look.h"
#include "kt4/windows/record.h"

#include <algorithm>
#include <charconv>

namespace windows {

namespace {

using platform::Event;
using platform::Key;

constexpr int none = -1;
constexpr std::uint32_t text_modified = 2;

// ---- Values in the window's data

std::string loaded(EditLayout layout, std::span<const std::byte> value)
{
    const std::string_view bytes(reinterpret_cast<const char*>(value.data()), value.size());
    if (bytes.empty())
        return {};
    if (layout == EditLayout::counted)
        return std::string(bytes.substr(1, std::to_integer<std::size_t>(value[0])));
    if (layout == EditLayout::integer)
        return integer_text(static_cast<int>(value.size()), value.data());
    return std::string(trim_end(bytes.substr(0, bytes.find('\0'))));
}

// What has no room is cut; a number is held at the largest that fits.
void store(EditLayout layout, std::string_view text, std::span<std::byte> value)
{
    if (value.empty())
        return;
    std::ranges::fill(value, layout == EditLayout::padded ? std::byte {' '} : std::byte {});
    if (layout == EditLayout::integer) {
        const std::size_t length = std::min(value.size(), sizeof(std::int64_t));
        const std::int64_t most = INT64_MAX >> 8 * (sizeof most - length);
        std::int64_t number = 0;
        text = trim(text);
        const auto read = std::from_chars(text.data(), text.data() + text.size(), number);
        if (read.ec == std::errc::result_out_of_range)
            number = text.starts_with('-') ? INT64_MIN : INT64_MAX;
        number = std::clamp(number, -most - 1, most);
        BinCopy(&number, sizeof number, value.data(), static_cast<int>(value.size()));
        return;
    }
    text = text.substr(0, value.size() - (layout == EditLayout::padded ? 0 : 1));
    if (layout == EditLayout::counted)
        value[0] = static_cast<std::byte>(text.size());
    std::ranges::copy(
        std::as_bytes(std::span(text)), value.begin() + (layout == EditLayout::counted ? 1 : 0));
}

// ---- The group

EDFRules rules_of(const EditEntry& entry)
{
    return {
        .length = entry.most_letters, .flags = entry.masked ? forms::field_flag::masked : std::uint16_t {0}};
}

class EditGroup final : public Object {
public:
    using Object::Object;

    WMResult receive(const Message& message) override;
    void paint(platform::Painter& painter) override;
    bool takes_text_at(Point at) const override { return field_at(at) != none; }

    void set_fields(std::vector<EditEntry> entries, int user_data);
    EDFField* editor_of(Code field);

private:
    struct Line : EditEntry {
        EDFField editor = {};
        std::span<std::byte> value = {};  // empty: it has none in the window's data
        bool frozen = false;

        bool can_be_entered() const { return editable && !hidden && !frozen; }
    };

    int count() const { return static_cast<int>(lines.size()); }
    Line& line(int field) { return lines[static_cast<std::size_t>(field)]; }
    const Line& line(int field) const { return lines[static_cast<std::size_t>(field)]; }
    int field_at(Point at) const;
    int next_from(int field, int step) const;
    forms::FieldLook look_of(int field) const;

    void load_values();
    void store_values();
    void enter(int field);
    void leave();
    template <class Change> bool change(int field, const Change& how);
    template <class Edit> bool edit(int field, const Edit& how);
    bool type(int field, const Event& event);
    WMResult accept(std::intptr_t field);
    WMResult key(const Event& event);
    WMResult click(const Event& event);
    WMResult field_message(int field, const Message& message);

    std::vector<Line> lines;
    int active = none;
};

void EditGroup::set_fields(std::vector<EditEntry> entries, int user_data)
{
    lines.clear();
    active = none;
    std::span<std::byte> rest = record.user_data;
    rest = user_data < 0 || user_data > std::ssize(rest) ? rest.first(0)
                                                         : rest.subspan(static_cast<std::size_t>(user_data));
    for (EditEntry& entry : entries) {
        const auto value = rest.first(std::min(static_cast<std::size_t>(entry.length), rest.size()));
        rest = rest.subspan(value.size());
        const EDFField editor(rules_of(entry), {}, EDFField::Caret::at_end);
        lines.push_back({std::move(entry), editor, value});
    }
    if (open)
        load_values();
}

EDFField* EditGroup::editor_of(Code field)
{
    if (field < lines.size())
        return &lines[field].editor;
    const auto found = std::ranges::find(lines, field, &Line::id);
    return found == lines.end() ? nullptr : &found->editor;
}

void EditGroup::load_values()
{
    for (Line& each : lines)
        if (!each.value.empty())
            each.editor.set(loaded(each.layout, each.value), EDFField::Caret::at_end);
    redraw();
}

void EditGroup::store_values()
{
    for (const Line& each : lines)
        store(each.layout, each.editor.text(), each.value);
}

// ---- What is seen

forms::FieldLook EditGroup::look_of(int field) const
{
    const Line& shown = line(field);
    forms::FieldLook look;
    look.place = AdjustRect(shown.place, place);
    look.label = shown.title;
    look.locked = !shown.can_be_entered() || !enabled();
    look.focused = field == active && shows_focus();
    look.text = shown.editor.shown(shown.editor.text().size());
    if (field == active) {
        forms::show_editor(look, shown.editor);
        look.scrolled = forms::scroll_to_caret(look);
    }
    return look;
}

static void paint_title(platform::Painter& painter, const EditEntry& entry, const Rect& room)
{
    const int rest = room.width() - forms::text_width(entry.title, forms::TextRole::label);
    const int before = entry.title_align == platform::Align::left ? 0
        : entry.title_align == platform::Align::centre            ? rest / 2
                                                                  : rest;
    forms::paint_label(painter, room.left + std::max(before, 0), room, entry.title, room.width(),
        forms::LabelState::plain, false);
}

void EditGroup::paint(platform::Painter& painter)
{
    for (int field = 0; field < count(); ++field) {
        const Line& shown = line(field);
        if (shown.hidden)
            continue;
        if (!shown.title.empty())
            paint_title(painter, shown, AdjustRect(shown.title_place, place));
        forms::paint_field(painter, look_of(field));
        if (field == active && shows_focus())
            record.window->set_caret(AdjustRect(shown.place, place));
    }
}

int EditGroup::field_at(Point at) const
{
    for (int field = 0; field < count(); ++field)
        if (line(field).can_be_entered() && forms::field_box(AdjustRect(line(field).place, place)).holds(at))
            return field;
    return none;
}

// ---- The caret

int EditGroup::next_from(int field, int step) const
{
    for (field += step; field >= 0 && field < count(); field += step)
        if (line(field).can_be_entered())
            return field;
    return none;
}

void EditGroup::enter(int field)
{
    active = field;
    EDFField& editor = line(field).editor;
    const bool modified = editor.modified();
    editor = EDFField(rules_of(line(field)), editor.text(), EDFField::Caret::selects_all);  // undo leads here
    editor.set_modified(modified);
    redraw();
    tell(edit_message::entered, field + 1, 0);
}

void EditGroup::leave()
{
    if (const int left = std::exchange(active, none); left != none) {
        redraw();
        tell(WMMessage::action, left, line(left).editor.modified());
    }
}

WMResult EditGroup::accept(std::intptr_t field)
{
    int wanted = static_cast<int>(field) - 1;
    if (field <= 0)
        wanted = field == last_field ? next_from(count(), -1) : next_from(active, 1);
    if (wanted == none || wanted >= count() || !line(wanted).can_be_entered())
        return unused;
    enter(wanted);
    return takes_focus;
}

// Tells the window's procedure what `how` has done to the field, and answers as `how` does.
template <class Change> bool EditGroup::change(int field, const Change& how)
{
    const EDFField before = line(field).editor;
    const bool done = how(line(field).editor);
    const EDFField after = line(field).editor;
    const auto selects = [](const EDFField& editor) { return editor.caret() != editor.anchor(); };
    redraw();
    if (selects(before) != selects(after))
        tell(selects(after) ? edit_message::selection_began : edit_message::selection_ended, field + 1, 0);
    if (before.text() != after.text()) {
        record.modified |= text_modified;
        store(line(field).layout, after.text(), line(field).value);
        tell(edit_message::text_changed, field + 1, 0);
    }
    if (before.selected_from() != after.selected_from())
        tell(edit_message::caret_moved, field + 1, static_cast<std::intptr_t>(after.selected_from()));
    return done;
}

// False: it is nothing for a field. What would bring a letter that the field doesn't take is not done.
template <class Edit> bool EditGroup::edit(int field, const Edit& how)
{
    return change(field, [&, takes = line(field).takes_letter](EDFField& editor) {
        EDFField changed = editor;
        const EDFAnswer answer = how(changed);
        const std::size_t from = editor.selected_from();
        const std::size_t to = changed.selected_from();
        const bool brings_letters = changed.text() != editor.text() && to > from;
        const bool is_taken
            = !takes || !brings_letters || std::ranges::all_of(changed.text().substr(from, to - from), takes);
        if (is_taken)
            editor = changed;
        if (answer.kind != EDFAnswer::not_a_key && (!is_taken || answer.kind != EDFAnswer::taken))
            platform::beep();
        return answer.kind != EDFAnswer::not_a_key;
    });
}

bool EditGroup::type(int field, const Event& event)
{
    return edit(field, [&](EDFField& editor) { return editor.key(event); });
}

WMResult EditGroup::key(const Event& event)
{
    if (!has_focus() || active == none)
        return unused;
    const bool is_return = event.key == Key::enter || event.key == Key::keypad_enter;
    if (event.key != Key::tab && event.key != Key::back_tab && !(is_return && line(active).return_is_tab))
        return type(active, event) ? used : unused;
    const bool backwards = event.key == Key::back_tab;
    const int next = next_from(active, backwards ? -1 : 1);
    if (next == none)
        return backwards ? to_previous_object : to_next_object;
    enter(next);
    return used;
}

WMResult EditGroup::click(const Event& event)
{
    if (event.kind == platform::EventKind::mouse_down) {
        const int field = field_at(event.at);
        if (field == none)
            return unused;
        if (field != active && !WM_Focus(nullptr, &record, id, field + 1))
            return used;
    }
    if (active == none)
        return unused;
    const std::size_t at = forms::letter_at(look_of(active), event.at.x);
    return change(active, [&](EDFField& editor) { return editor.click(event, at); }) ? used : unused;
}

// ---- Messages

WMResult EditGroup::field_message(int field, const Message& message)
{
    if (field < 0 || field >= count())
        return unused;
    if (message.kind == edit_message::text_length) {
        message.data_as<std::int32_t>() = static_cast<std::int32_t>(line(field).editor.text().size());
    } else if (message.kind == edit_message::type_text) {
        for (const char letter : std::string_view(reinterpret_cast<const char*>(message.data))) {
            const std::size_t caret = line(field).editor.selected_from();
            type(field,
                {.kind = platform::EventKind::key, .key = Key::character, .text = to_utf8({&letter, 1})});
            if (line(field).editor.selected_from() == caret)
                break;
        }
    } else {
        line(field).frozen = message.data != 0;
        if (line(field).frozen && field == active)
            move_focus(record, Direction::forwards);
        redraw();
    }
    return used;
}

WMResult EditGroup::receive(const Message& message)
{
    switch (message.kind) {
    case WMMessage::open:
    case WMMessage::set:
        load_values();
        return unused;
    case WMMessage::get:
        store_values();
        return unused;
    case WMMessage::enable:
        if (!message.data && has_focus())
            move_focus(record, Direction::forwards);
        return unused;
    case WMMessage::extra_set:
        for (const Line& each : lines)
            store(each.layout, {}, each.value);
        return unused;
    case WMMessage::accept:
        return accept(message.parameter);
    case WMMessage::select:
        return WM_Focus(nullptr, &record, id, static_cast<int>(message.parameter)) ? used : unused;
    case WMMessage::end_accept:
    case WMMessage::hide:
        leave();
        return unused;
    case WMMessage::key:
    case WMMessage::auto_key:
        return key(message.event());
    case WMMessage::click:
        return click(message.event());
    case WMMessage::undo:
    case WMMessage::cut:
    case WMMessage::copy:
    case WMMessage::paste:
    case WMMessage::clear: {
        const auto command = [&](EDFField& editor) { return editor.edit(static_cast<int>(message.kind)); };
        return active != none && edit(active, command) ? used : unused;
    }
    case edit_message::text_length:
    case edit_message::type_text:
    case edit_message::freeze:
        return field_message(static_cast<int>(message.parameter) - 1, message);
    default:
        return unused;
    }
}

}

std::unique_ptr<Object> make_edit_group(WMRecord& record, const forms::WindowObject& definition)
{
    return std::make_unique<EditGroup>(record, definition);
}

}

void WMSetEditFields(WMRecord* record, Code object, std::vector<EditEntry> fields, int user_data)
{
    if (auto* group = windows::find_object<windows::EditGroup>(record, object))
        group->set_fields(std::move(fields), user_data);
}

EDFField* WMEditGet(WMRecord* record, Code object, Code field)
{
    auto* group = windows::find_object<windows::EditGroup>(record, object);
    return group ? group->editor_of(field) : nullptr;
}
