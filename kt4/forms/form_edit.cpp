// The caret in a form: fields are entered, typed in, checked and left. A refusal leaves the record as it was
// and the typed text in its field.

#include "kt4/base/check.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_state.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Key;
namespace modifier = platform::modifier;

// ---- Refusals

// What a refusal that nobody can show counts as: the value is not taken.
static constexpr std::int32_t stays = 1;

static void show_reason(FMDesc& form, int item, std::string reason)
{
    form.refusal = {item, std::move(reason)};
    redraw_all(form);
}

// Above 0 the caret stays. A refusal with one answer only stands in words beside its field.
static std::int32_t refuse(FMDesc& form, std::int32_t code, int item)
{
    if (callbacks().reason)
        if (std::string reason = callbacks().reason(code); !reason.empty()) {
            show_reason(form, item, std::move(reason));
            return stays;
        }
    const std::int32_t answer = callbacks().alert ? callbacks().alert(form, code) : stays;
    if (answer > 0 && !form.closed)
        show_reason(form, item, {});
    return answer;
}

bool forms::show_lock(FMDesc& form, int item)
{
    if (form.lock)
        refuse(form, form.lock, item);
    return form.lock;
}

bool forms::call_command(FMDesc& form, const Event& event)
{
    return callbacks().command && callbacks().command(form, event);
}

static void forget_refusal(FMDesc& form)
{
    if (form.refusal.item < 0)
        return;
    form.refusal = {};
    redraw_all(form);
}

// ---- Entering

static bool is_number(std::uint16_t type, const FormField& field)
{
    const int check = field.check >> 8;
    return type == item_type::integer || type == item_type::fixed
        || (check >= field_check::integer && check <= field_check::unsigned_decimal);
}

// Dates and amounts may be typed as they are shown, with their separators.
static EDFRules rules_of(const FMDesc& form, int item)
{
    constexpr int whole_date = 10;
    const FormField& field = *field_at(form, item);
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    EDFRules rules {field.edit_length, field.flags, field.check, FieldContent::text};
    if (type == item_type::date) {
        rules.content = FieldContent::date;
        rules.length = std::max(rules.length, whole_date);
    } else if (is_number(type, field)) {
        rules.content = FieldContent::number;
        rules.length = std::max(rules.length, field.width);
    }
    return rules;
}

static EDFField::Caret entry_caret(const FMDesc& form, const FormField& field)
{
    const bool selects
        = form.definition.flags & form_flag::selects_all || field.flags & field_flag::selects_all;
    return selects ? EDFField::Caret::selects_all : EDFField::Caret::at_end;
}

static void read_editor_with(FMDesc& form, EDFField::Caret caret)
{
    const auto item = static_cast<std::size_t>(form.active);
    const std::span<const std::byte> value = value_at(form, form.active);
    const FormField& field = *field_at(form, form.active);
    form.choice = field.flags & field_flag::combo ? read_choice(value) : 0;
    form.choice_modified = false;
    form.sought.clear();
    const Kt2DisplayItem shown
        = form.definition.display[item % static_cast<std::size_t>(fields_of_row(form))];
    const bool typed = !(field.flags & (field_flag::combo | field_flag::mark));
    const std::string text = typed ? to_edit(value, form.items[item].type, shown) : "";
    form.editor = EDFField(rules_of(form, form.active), text, caret);
    form.text_scrolled = 0;
    scroll_text(form);
}

void forms::read_editor(FMDesc& form)
{
    read_editor_with(form, entry_caret(form, *field_at(form, form.active)));
}

bool forms::enter_field(FMDesc& form, int item, EDFField::Caret caret)
{
    if (!field_at(form, item))
        return false;
    form.active = item;
    form.skip = 1;
    form.next = -1;
    if (form.refusal.item != item)
        forget_refusal(form);
    bring_to_view(form, item);
    if (caret == EDFField::Caret::selects_all)
        read_editor(form);
    else
        read_editor_with(form, caret);
    redraw_item(form, item);
    if (form.rules)
        form.rules(
            form, form.items[static_cast<std::size_t>(item)].id, form_phase::entered, value_at(form, item));
    return true;
}

int forms::next_editable(const FMDesc& form, int from, int step)
{
    const int count = static_cast<int>(form.items.size());
    if (count == 0 || step == 0)
        return -1;
    int item = from;
    for (int tried = 0; tried < count; ++tried) {
        item = ((item + step) % count + count) % count;
        if (can_be_edited(form, item))
            return item;
    }
    return -1;
}

// ---- Leaving

static void write_choice(std::span<std::byte> value, int choice)
{
    std::ranges::fill(value, std::byte {0});
    if (value.size() >= 2)
        store_little<std::int16_t>(value.data(), static_cast<std::int16_t>(choice));
    else if (!value.empty())
        value[0] = static_cast<std::byte>(choice);
}

static void close_editor(FMDesc& form)
{
    const int item = form.active;
    form.modified |= form.editor.modified() || form.choice_modified;
    form.editor.set_modified(false);
    form.choice_modified = false;
    if (form.refusal.item == item)
        forget_refusal(form);
    form.texts[static_cast<std::size_t>(item)].reset();
    redraw_item(form, item);
}

namespace {

// The record's value as it was, until the checks have accepted the new one.
class Trial {
public:
    explicit Trial(std::span<std::byte> value)
        : m_value(value)
        , m_old(value.begin(), value.end())
    {
    }
    void undo() const { std::ranges::copy(m_old, m_value.begin()); }

private:
    std::span<std::byte> m_value;
    std::vector<std::byte> m_old;
};

}

// The typed text into the record. Above 0: refused.
static std::int32_t store_typed(FMDesc& form, int item, int command)
{
    const FormField& field = *field_at(form, item);
    const std::span<std::byte> value = value_at(form, item);
    if (field.flags & field_flag::combo) {
        write_choice(value, form.choice);
        return 0;
    }
    std::string text = form.editor.text();
    const int check = field.check >> 8;
    const Kt2DisplayItem shown
        = form.definition.display[static_cast<std::size_t>(item % fields_of_row(form))];
    CKFieldAdjust(check, text);
    if (const Result syntax = CKFieldSyntax(check, text, static_cast<int>(shown >> 16)); !syntax.ok())
        if (const std::int32_t answer = refuse(form, syntax, item); answer > 0)
            return answer;
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    if (const Result read = from_edit(text, type, shown, value); !read.ok())
        if (const std::int32_t answer = refuse(form, read, item); answer > 0)
            return answer;
    if (command)
        if (const Result changed = CKFieldAdjust(check, command, value); !changed.ok())
            return std::max(0, refuse(form, changed, item));
    return 0;
}

static std::int32_t ask_rules(FMDesc& form, int item)
{
    if (!form.rules)
        return 0;
    return form.rules(form, form.items[static_cast<std::size_t>(item)].id, item + 1, value_at(form, item));
}

// What the rules say to a value that stands in the record already.
static std::int32_t judge(FMDesc& form, int item, const Trial& trial)
{
    const std::int32_t answer = ask_rules(form, item);
    if (form.closed || answer == 0 || answer == form_answer::show_again)
        return 0;
    if (answer == form_answer::enter_again || answer == form_answer::old_value) {
        trial.undo();
        return answer == form_answer::enter_again ? answer : 0;
    }
    const std::int32_t stay = refuse(form, answer, item);
    if (stay > 0 && !form.closed)
        trial.undo();
    return std::max(0, stay);
}

static std::int32_t check_and_store(FMDesc& form, int item, int command)
{
    const FormField& field = *field_at(form, item);
    const bool emptied = field.flags & field_flag::combo ? form.choice == 0 : form.editor.text().empty();
    const Trial trial(value_at(form, item));
    if (const std::int32_t refused = store_typed(form, item, command); refused > 0) {
        trial.undo();
        return refused;
    }
    return emptied && !(field.flags & field_flag::always_call) ? 0 : judge(form, item, trial);
}

std::int32_t forms::leave_field(FMDesc& form, int command)
{
    const int item = form.active;
    const FormField* field = field_at(form, item);
    if (!field || form.leaving)
        return 0;
    close_list(form);
    const bool changed = form.editor.modified() || form.choice_modified || command;
    const bool is_mark = field->flags & field_flag::mark;  // stored when it was toggled
    if (!form.lock && !is_mark && (changed || field->flags & field_flag::always_check)) {
        form.leaving = true;
        const std::int32_t refused = check_and_store(form, item, command);
        form.leaving = false;
        if (form.closed)
            return 0;
        if (refused == form_answer::enter_again) {
            enter_field(form, item, EDFField::Caret::selects_all);
            return stays;
        }
        if (refused > 0) {
            form.next = -1;
            redraw_item(form, item);
            return refused;
        }
    }
    close_editor(form);
    return 0;
}

bool forms::go_to_item(FMDesc& form, int item, EDFField::Caret caret)
{
    if (form.active >= 0 && leave_field(form) > 0)
        return false;
    return !form.closed && enter_field(form, form.next >= 0 ? form.next : item, caret);
}

// ---- Accepting

std::int32_t FMAccept(FMDesc& form, int field)
{
    constexpr int last = -2;
    if (form.active >= 0)
        return 0;
    const int first
        = field == last ? next_editable(form, 0, -1) : next_editable(form, std::max(field, 0) - 1, 1);
    form.left_for_want_of_fields = first < 0;
    if (first < 0)
        return -1;
    enter_field(form, first, EDFField::Caret::selects_all);
    return form.lock ? 1 : 0;
}

static void end_accept(FMDesc& form)
{
    const int item = std::exchange(form.active, -1);
    form.list.reset();
    redraw_item(form, item);
}

// Asks the rules about the whole form. Above 0 they refuse, and `item` has the field to mend.
static std::int32_t ask_whole(FMDesc& form, int phase, int& item)
{
    if (!form.rules)
        return 0;
    std::int32_t index = item;
    const std::int32_t code = form.rules(form, 0, phase, std::as_writable_bytes(std::span(&index, 1)));
    if (code == 0 || form.closed)
        return 0;
    item = field_at(form, index) ? index : item;
    return std::max(0, refuse(form, code, item));
}

std::int32_t FMEndaccept(FMDesc& form, int how)
{
    if (form.active < 0)
        return 0;
    if (how < 0) {
        form.editor.set_modified(false);
        form.choice_modified = false;
        close_list(form);
        close_editor(form);
    } else {
        if (const std::int32_t refused = leave_field(form); refused > 0)
            return refused;
        int item = form.active;
        const std::int32_t refused
            = how == 0 && !form.closed ? ask_whole(form, form_phase::accept_ends, item) : 0;
        if (refused > 0) {
            enter_field(form, item, EDFField::Caret::selects_all);
            return refused;
        }
    }
    if (!form.closed)
        end_accept(form);
    return 0;
}

std::int32_t FMCheck(FMDesc& form, int* field)
{
    int item = 0;
    const std::int32_t refused = ask_whole(form, form_phase::whole, item);
    if (field)
        *field = refused > 0 ? item + 1 : 0;
    return refused;
}

std::int32_t FMGoToField(FMDesc& form, Code field, bool force)
{
    int item = find_item(form, field);
    if (item < 0)
        return bad_argument;
    if (form.active < 0)
        return 0;
    if (!can_be_edited(form, item))
        item = next_editable(form, item, 1);
    if (item < 0)
        return 0;
    if (form.leaving) {
        form.next = item;
        return 0;
    }
    if (const std::int32_t refused = leave_field(form); refused > 0) {
        if (!force)
            return refused;
        form.editor.set_modified(false);
        form.choice_modified = false;
        close_editor(form);
    }
    if (!form.closed)
        enter_field(form, item, EDFField::Caret::selects_all);
    return 0;
}

// ---- Lists and marks

void forms::choose(FMDesc& form, int choice)
{
    const FormField* field = field_at(form, form.active);
    if (!field || choice < 0 || choice > std::ssize(choices(form, *field)))
        return;
    form.choice_modified |= choice != form.choice;
    form.choice = choice;
    forget_refusal(form);
    redraw_item(form, form.active);
}

bool forms::toggle_mark(FMDesc& form, int item)
{
    constexpr std::byte bullet {0xA5};
    constexpr std::byte blank {' '};
    if (show_lock(form, item))
        return false;
    const std::span<std::byte> value = value_at(form, item);
    const Trial trial(value);
    std::ranges::fill(value, is_marked(value) ? blank : bullet);
    const bool was_leaving = std::exchange(form.leaving, true);
    const std::int32_t refused = judge(form, item, trial);
    form.leaving = was_leaving;
    if (form.closed)
        return true;
    form.modified |= refused == 0;
    form.texts[static_cast<std::size_t>(item)].reset();
    redraw_item(form, item);
    return refused == 0;
}

// Letters typed one after the other find the place that begins with them.
static void seek_choice(FMDesc& form, const std::string& letters)
{
    const auto& texts = choices(form, *field_at(form, form.active));
    const auto begins = [](const std::string& text, const std::string& start) {
        return folded(from_utf8(text)).starts_with(folded(from_utf8(start)));
    };
    const int now = form.list ? form.list->marked : form.choice;
    for (const std::string& sought : {form.sought + letters, letters}) {
        // The same letter again goes on to the next place that has it.
        const int first = sought == letters ? now : std::max(0, now - 1);
        for (int i = 0; i < std::ssize(texts); ++i) {
            const int place = (first + i) % static_cast<int>(texts.size());
            if (!begins(texts[static_cast<std::size_t>(place)], sought))
                continue;
            form.sought = sought;
            return form.list ? mark_in_list(form, place + 1) : choose(form, place + 1);
        }
    }
    form.refusal = {form.active, ""};
    redraw_item(form, form.active);
}

// ---- Keys

enum class Direction { forwards, backwards };

// After a field was left: where the caret goes, or which end of the form it has passed.
static FormKeyAnswer move_on(FMDesc& form, int step)
{
    const int count = static_cast<int>(form.items.size());
    const int from = form.active;
    if (form.next >= 0) {
        enter_field(form, form.next, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    if (!(form.definition.flags & form_flag::ends_at_last)) {
        const int next = step ? next_editable(form, from, step) : next_editable(form, 0, 1);
        enter_field(form, next >= 0 ? next : from, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    int item = from + step;
    while (item >= 0 && item < count && !can_be_edited(form, item))
        item += step < 0 ? -1 : 1;
    if (item >= 0 && item < count) {
        enter_field(form, item, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    end_accept(form);
    return {true, item >= count, item < 0, true};
}

static FormKeyAnswer leave_and_move(FMDesc& form, Direction direction)
{
    form.skip = 1;
    if (leave_field(form) > 0 || form.closed)
        return {true, false, false, false};
    return move_on(form, direction == Direction::forwards ? form.skip : -form.skip);
}

// With Ctrl the caret passes all further fields at once.
static FormKeyAnswer leave_form(FMDesc& form)
{
    if (leave_field(form) > 0 || form.closed)
        return {true, false, false, false};
    const bool ends = form.definition.flags & form_flag::ends_at_last;
    if (ends)
        end_accept(form);
    else
        enter_field(form, next_editable(form, -1, 1), EDFField::Caret::selects_all);
    return {true, ends, false, true};
}

// To the same field of another row; the first and the last row hold the caret.
static FormKeyAnswer move_rows(FMDesc& form, int rows)
{
    const int width = fields_of_row(form);
    const int row = form.active / width;
    const int target = std::clamp(row + rows, 0, form.definition.rows - 1);
    if (target == row)
        return {true, false, false, false};
    return {true, false, false,
        go_to_item(form, form.active + (target - row) * width, EDFField::Caret::selects_all)};
}

static bool is_return(Key key)
{
    return key == Key::enter || key == Key::keypad_enter;
}

static FormKeyAnswer list_key(FMDesc& form, const Event& event)
{
    const int count = static_cast<int>(choices(form, *field_at(form, form.active)).size());
    const auto mark = [&](int place) { mark_in_list(form, std::clamp(place, 1, count)); };
    const int marked = form.list->marked;
    switch (event.key) {
    case Key::up:
        mark(marked - 1);
        break;
    case Key::down:
        mark(marked + 1);
        break;
    case Key::page_up:
        mark(marked - form.list->shown);
        break;
    case Key::page_down:
        mark(marked + form.list->shown);
        break;
    case Key::home:
        mark(1);
        break;
    case Key::end:
        mark(count);
        break;
    case Key::escape:
        close_list(form);
        break;
    case Key::enter:
    case Key::keypad_enter:
    case Key::tab:
    case Key::back_tab:
        close_list(form);
        choose(form, marked);
        return leave_and_move(form, event.key == Key::back_tab ? Direction::backwards : Direction::forwards);
    case Key::character:
        seek_choice(form, event.text);
        break;
    default:
        return {};
    }
    return {true, false, false, false};
}

static void clear_choice(FMDesc& form)
{
    form.sought.clear();
    choose(form, 0);
}

static FormKeyAnswer choice_key(FMDesc& form, const Event& event)
{
    if (event.key == Key::down || (event.text == " " && form.sought.empty()))
        open_list(form);
    else if (event.key == Key::character)
        seek_choice(form, event.text);
    else if (event.key == Key::backspace || event.key == Key::remove)
        clear_choice(form);
    else
        return {};
    return {true, false, false, true};
}

// A refused key shows at the field's frame until the next one.
static void answer_typing(FMDesc& form, const EDFAnswer& answer)
{
    if (answer.kind == EDFAnswer::taken) {
        forget_refusal(form);
    } else {
        const std::string reason = answer.letters.empty() ? "" : answer.letters + " non ammesso";
        form.refusal = {form.active, reason};
        redraw_all(form);
    }
    scroll_text(form);
    redraw_item(form, form.active);
}

static FormKeyAnswer text_key(FMDesc& form, const Event& event)
{
    const EDFAnswer answer = form.editor.key(event);
    if (answer.kind == EDFAnswer::not_a_key)
        return {};
    if (answer.kind != EDFAnswer::command) {
        answer_typing(form, answer);
        return {true, false, false, answer.kind == EDFAnswer::taken};
    }
    const int item = form.active;
    if (leave_field(form, answer.number) <= 0 && !form.closed)
        enter_field(form, item, EDFField::Caret::selects_all);
    return {true, false, false, true};
}

static FormKeyAnswer field_key(FMDesc& form, const Event& event)
{
    const std::uint16_t flags = field_at(form, form.active)->flags;
    const bool writes
        = event.key == Key::character || event.key == Key::backspace || event.key == Key::remove;
    if (writes && show_lock(form, form.active))
        return {true, false, false, false};
    if (writes && form.key_lock) {
        refuse(form, form.key_lock, form.active);
        return {true, false, false, false};
    }
    if (flags & field_flag::combo)
        return form.lock ? FormKeyAnswer {} : choice_key(form, event);
    if (!(flags & field_flag::mark))
        return text_key(form, event);
    if (event.key != Key::character || event.text != " ")
        return {};
    return {true, false, false, toggle_mark(form, form.active)};
}

static int edit_command(const Event& event)
{
    if (event.key != Key::character || event.modifiers != modifier::command)
        return 0;
    switch (event.letter) {
    case U'Z':
        return 100;
    case U'X':
        return 101;
    case U'C':
        return 102;
    case U'V':
        return 103;
    default:
        return 0;
    }
}

static FormKeyAnswer command_key(FMDesc& form, const Event& event)
{
    if (event.key == Key::character && event.letter == U'A' && event.modifiers == modifier::command) {
        form.editor.select_all();
        redraw_item(form, form.active);
        return {true, false, false, false};
    }
    if (const int command = edit_command(event))
        return {true, false, false, FMEdit(form, command)};
    return {call_command(form, event), false, false, false};
}

static bool goes_on(const FMDesc& form, const Event& event)
{
    const bool by_return = is_return(event.key) && !(form.definition.flags & form_flag::enter_presses);
    return event.key == Key::tab || event.key == Key::back_tab || by_return;
}

FormKeyAnswer FMKey(FMDesc& form, const Event& event)
{
    if (form.active < 0 || form.leaving)
        return {};
    if (form.list)
        return list_key(form, event);
    bring_to_view(form, form.active);
    const bool backwards = event.key == Key::back_tab || event.modifiers & modifier::shift;
    if (goes_on(form, event) && event.modifiers & modifier::command)
        return leave_form(form);
    if (goes_on(form, event))
        return leave_and_move(form, backwards ? Direction::backwards : Direction::forwards);
    if ((event.key == Key::character && event.modifiers & modifier::command) || event.key == Key::f4)
        return command_key(form, event);
    if (const FormKeyAnswer answer = field_key(form, event); answer.used)
        return answer;
    if (!(form.definition.flags & form_flag::rows))
        return {};
    switch (event.key) {
    case Key::up:
        return move_rows(form, -1);
    case Key::down:
        return move_rows(form, 1);
    case Key::page_up:
        return move_rows(form, -form.definition.visible_rows);
    case Key::page_down:
        return move_rows(form, form.definition.visible_rows);
    default:
        return {};
    }
}

// ---- Edit commands

static bool copy(FMDesc& form)
{
    std::string text = form.editor.selection();
    if (form.lock && text.empty()) {
        EDFField whole = form.editor;
        whole.select_all();
        text = whole.selection();
    }
    if (text.empty())
        return false;
    platform::set_clipboard_text(to_utf8(text));
    return true;
}

bool FMEdit(FMDesc& form, int command)
{
    constexpr int undo = 100, cut = 101, copied = 102, paste = 103, clear = 104;
    if (form.active < 0 || form.leaving || form.list)
        return false;
    if (field_at(form, form.active)->flags & (field_flag::combo | field_flag::mark)) {
        if (command != copied)
            return false;
        platform::set_clipboard_text(shown_text(form, form.active));
        return true;
    }
    if (command == copied)
        return copy(form);
    if (show_lock(form, form.active))
        return false;
    bool changed = false;
    if (command == undo) {
        changed = form.editor.undo();
    } else if (command == cut) {
        changed = copy(form) && form.editor.remove_selection();
    } else if (command == clear) {
        changed = form.editor.remove_selection();
    } else if (command == paste) {
        const EDFAnswer answer = form.editor.paste(platform::clipboard_text());
        answer_typing(form, answer);
        return answer.kind == EDFAnswer::taken;
    }
    if (changed)
        answer_typing(form, {});
    return changed;
}

// ---- The mouse

static void place_caret(FMDesc& form, const Event& event)
{
    const std::size_t at = letter_at(form, event.at);
    if (event.clicks >= 3)
        form.editor.select_all();
    else if (event.clicks == 2)
        form.editor.select_word(at);
    else
        form.editor.select(event.modifiers & modifier::shift ? form.editor.anchor() : at, at);
    form.selecting = event.clicks < 2;
    redraw_item(form, form.active);
}

static bool click_list(FMDesc& form, const Event& event)
{
    const int line = list_line_at(form, event.at);
    const bool inside = form.list->place.holds(event.at);
    const bool on_field = item_at(form, event.at) == form.active;
    if (line)
        choose(form, line);
    close_list(form);
    return inside || on_field;
}

static bool click_field(FMDesc& form, const Event& event, int item)
{
    const std::uint16_t flags = field_at(form, item)->flags;
    if (!can_be_edited(form, item)) {
        platform::beep();
        return false;
    }
    const bool was_active = item == form.active;
    if (!was_active && !go_to_item(form, item, EDFField::Caret::at_end))
        return false;
    if (form.active != item)
        return true;  // the rules sent the caret elsewhere
    if (flags & field_flag::mark) {
        toggle_mark(form, item);
    } else if (flags & field_flag::combo) {
        if (!show_lock(form, form.active))
            open_list(form);
    } else if (is_on_button(form, event.at) && was_active) {
        Event look_up = event;
        look_up.kind = EventKind::key;
        look_up.key = Key::f4;
        call_command(form, look_up);
    } else {
        place_caret(form, event);
    }
    return true;
}

static bool drag(FMDesc& form, const Event& event)
{
    if (!form.selecting || form.active < 0)
        return false;
    form.editor.select(form.editor.anchor(), letter_at(form, event.at));
    scroll_text(form);
    redraw_item(form, form.active);
    return true;
}

bool FMClick(FMDesc& form, const Event& event)
{
    if (form.leaving || form.closed)
        return false;
    if (event.kind == EventKind::wheel)
        return scroll_form(form, -event.value);
    if (event.kind == EventKind::mouse_up) {
        const bool selected = std::exchange(form.selecting, false);
        return click_view(form, event) || selected;
    }
    if (event.kind == EventKind::mouse_move)
        return click_view(form, event) || drag(form, event);
    if (event.kind != EventKind::mouse_down)
        return false;
    if (form.list && click_list(form, event))
        return true;
    if (click_view(form, event))
        return true;
    const int item = item_at(form, event.at);
    return item >= 0 && click_field(form, event, item);
}
