// What keys, edit commands and the mouse do in a form.

#include "kt4/base/text.h"
#include "kt4/forms/form_table.h"

#include <algorithm>

using namespace forms;
using platform::Event;
using platform::EventKind;
using platform::Key;
namespace modifier = platform::modifier;

// ---- Keys

enum class Direction { forwards, backwards };

static bool stops_at(const FMDesc& form, int item, Stops stops)
{
    return can_be_edited(form, item)
        && (stops == Stops::all || !(field_at(form, item)->flags & field_flag::passed));
}

// After a field was left: where the caret goes, or which end of the form it has passed.
static FormKeyAnswer move_on(FMDesc& form, int step, Stops stops)
{
    const int count = static_cast<int>(form.items.size());
    const int from = form.active;
    if (form.next >= 0) {
        enter_field(form, form.next, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    if (is_table(form)) {
        if (move_in_table(form, step, stops))
            return {true, false, false, true};
        end_accept(form);
        return {true, step > 0, step < 0, true};
    }
    if (!(form.definition.flags & form_flag::ends_at_last)) {
        int next = step ? next_editable(form, from, step) : next_editable(form, 0, 1);
        for (int tried = 0; tried < count && next >= 0 && !stops_at(form, next, stops); ++tried)
            next = next_editable(form, next, step < 0 ? -1 : 1);
        enter_field(form, next >= 0 ? next : from, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    int item = from + step;
    while (item >= 0 && item < count && step && !stops_at(form, item, stops))
        item += step < 0 ? -1 : 1;
    if (item >= 0 && item < count) {
        enter_field(form, item, EDFField::Caret::selects_all);
        return {true, false, false, true};
    }
    end_accept(form);
    return {true, item >= count, item < 0, true};
}

// What makes the field refuse its text may stand before it: who goes back leaves the field as empty as it
// was. A text that was changed since is looked at anew.
static void give_up_refused_text(FMDesc& form)
{
    const EDFField& typed = form.editor;
    const bool is_refused = form.refusal.item == form.active && !form.refusal.reason.empty()
        && !form.refusal.cuts && typed.modified() && typed.selected_from() == 0
        && typed.selected_to() == typed.text().size();
    const auto is_blank = [](std::byte byte) { return byte == std::byte {0} || byte == std::byte {' '}; };
    if (is_refused && std::ranges::all_of(value_at(form, form.active), is_blank))
        read_editor(form);
}

static FormKeyAnswer leave_and_move(
    FMDesc& form, Direction direction, Stops stops = Stops::all, const Event* key = nullptr)
{
    form.skip = 1;
    if (direction == Direction::backwards)
        give_up_refused_text(form);
    form.leaving_by = key;
    const bool stays = leave_field(form) > 0;
    form.leaving_by = nullptr;
    if (stays || form.closed)
        return {true, false, false, false};
    if (form.active < 0)  // what follows from the field has taken the caret to another form
        return {true, false, false, true};
    return move_on(form, direction == Direction::forwards ? form.skip : -form.skip, stops);
}

// With Ctrl the caret passes all further fields at once.
static FormKeyAnswer leave_form(FMDesc& form, Direction direction)
{
    if (leave_field(form) > 0 || form.closed || form.active < 0)
        return {true, false, false, false};
    const bool ends = form.definition.flags & form_flag::ends_at_last;
    if (ends)
        end_accept(form);
    else
        enter_field(form, next_editable(form, -1, 1), EDFField::Caret::selects_all);
    const bool backwards = direction == Direction::backwards;
    return {true, ends && !backwards, ends && backwards, true};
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

bool FMVMove(FMDesc& form, int rows)
{
    const int first = form.scroll.first();
    if (form.active >= 0 && is_table(form))
        return move_to_row(form, current_row(form) + rows);
    if (form.active >= 0)
        return move_rows(form, rows).changed;
    FMVScroll(form, rows);
    return form.scroll.first() != first;
}

static bool is_return(Key key)
{
    return key == Key::enter || key == Key::keypad_enter;
}

// What a key or a click has done to the list of the active field.
static void follow_choice(FMDesc& form, int before)
{
    if (form.combo.choice == before)
        return;
    form.choice_modified = true;
    forget_refusal(form);
    redraw_item(form, form.active);
    if (form.definition.flags & form_flag::chooses_at_once && !form.combo.is_open() && leave_field(form) <= 0
        && form.active >= 0)
        form.combo.choice = read_choice(value_at(form, form.active));  // the rules may have put it back
}

static FormKeyAnswer choice_key(FMDesc& form, const Event& event)
{
    const int item = form.active;
    const int before = form.combo.choice;
    const CMBAnswer answer = CMBKey(form.combo, event);
    if (answer != CMBAnswer::unused)
        forget_refusal(form);
    else if (event.key == Key::down || event.key == Key::f4 || event.text == " ")
        open_list(form);
    else if (event.key == Key::backspace || event.key == Key::remove)
        CMBSet(form.combo, 0);
    else
        return {};
    follow_choice(form, before);
    if (answer == CMBAnswer::missed && form.active == item)  // a choice that goes back forgets its refusal
        show_reason(form, item, "Nessuna voce comincia con " + form.combo.letters.text());
    if (answer == CMBAnswer::taken)
        return leave_and_move(form, event.key == Key::back_tab ? Direction::backwards : Direction::forwards,
            is_return(event.key) ? Stops::usual : Stops::all);
    return {true, false, false, form.combo.choice != before};
}

static void answer_typing(FMDesc& form, const EDFAnswer& answer)
{
    if (answer.kind == EDFAnswer::taken)
        tell_reading(form);
    else if (answer.kind == EDFAnswer::full && form.editor.text().size() > 1) {
        show_reason(form, form.active,
            "Il campo è pieno: " + std::to_string(form.editor.text().size()) + " caratteri");
        form.refusal.cuts = true;
    } else if (answer.letters.empty())
        flash(form);
    else
        show_reason(form, form.active, answer.letters + " non ammesso");
    scroll_text(form);
    redraw_item(form, form.active);
}

// The quantity typed behind a refused code would be taken for the next code, and all that follows would stand
// in the wrong cells. So the code stays, and is refused with all that is added, until the person has looked.
static void keep_unread_code(FMDesc& form)
{
    EDFField& code = form.editor;
    const std::uint32_t until = std::exchange(form.unread.until, 0);  // the first key behind the refusal
    form.unread.typed_on |= platform::ticks() < until;
    if (!form.unread.typed_on || until == 0)
        return;
    code.select(code.text().size(), code.text().size());
    code.key({.kind = EventKind::key, .key = Key::character, .text = " "});
}

static FormKeyAnswer text_key(FMDesc& form, const Event& event)
{
    if (event.key == Key::character)
        keep_unread_code(form);
    const EDFAnswer answer = form.editor.key(event);
    if (answer.kind == EDFAnswer::not_a_key)
        return {};
    if (answer.kind != EDFAnswer::command) {
        answer_typing(form, answer);
        return {true, false, false, answer.kind == EDFAnswer::taken};
    }
    const int item = form.active;
    form.refusal.stands_until = 0;  // the figure becomes another one
    if (leave_field(form, answer.number) <= 0 && !form.closed)
        enter_field(form, item, EDFField::Caret::selects_all);
    return {true, false, false, true};
}

// The blank turns it; one that stands for a list's no and yes also takes their first letters.
static FormKeyAnswer mark_key(FMDesc& form, const Event& event)
{
    if (event.key != Key::character || event.text.empty())  // Alt with the letter of no button
        return {};
    const int other = is_marked(value_at(form, form.active)) ? 1 : 2;
    const FormField& field = *field_at(form, form.active);
    const bool names_other = field.list
        && folded(from_utf8(choice_text(field, other))).starts_with(folded(from_utf8(event.text)));
    if (event.text != " " && !names_other)
        return {field.list != 0, false, false, false};
    return {true, false, false, toggle_mark(form, form.active)};
}

static FormKeyAnswer field_key(FMDesc& form, const Event& event)
{
    const std::uint16_t flags = field_at(form, form.active)->flags;
    const bool writes
        = event.key == Key::character || event.key == Key::backspace || event.key == Key::remove;
    if (writes && (show_lock(form, form.active) || show_key_lock(form, form.active)))
        return {true, false, false, false};
    if (flags & field_flag::combo)
        return form.lock || key_lock_of(form, form.active) ? FormKeyAnswer {} : choice_key(form, event);
    if (!(flags & field_flag::mark))
        return text_key(form, event);
    return mark_key(form, event);
}

static FormKeyAnswer command_key(FMDesc& form, const Event& event)
{
    if (form.editor.key(event).kind == EDFAnswer::taken) {
        redraw_item(form, form.active);
        return {true, false, false, false};
    }
    return {call_command(form, event), false, false, false};
}

// Where Return presses the default button, a panel with its ready answers does so from every field. A dialog
// does from its last field or a list: who types one value after the other leaves none out.
static bool return_presses(const FMDesc& form)
{
    const bool is_panel = form.definition.flags & form_flag::chooses_at_once;
    const bool in_list = field_at(form, form.active)->flags & field_flag::combo;
    return form.definition.flags & form_flag::enter_presses
        && (is_panel || in_list || next_editable(form, form.active, 1) <= form.active);
}

static bool goes_on(const FMDesc& form, const Event& event)
{
    return event.key == Key::tab || event.key == Key::back_tab
        || (is_return(event.key) && !return_presses(form));
}

FormKeyAnswer FMKey(FMDesc& form, const Event& event)
{
    if (form.active < 0 || form.leaving)
        return {};
    if (form.combo.is_open())
        return choice_key(form, event);
    if (!goes_on(form, event) && (event.key != Key::character || event.modifiers & modifier::command))
        form.unread = {};
    bring_to_view(form, form.active);
    const bool backwards = event.key == Key::back_tab || event.modifiers & modifier::shift;
    const Direction direction = backwards ? Direction::backwards : Direction::forwards;
    if (goes_on(form, event) && event.modifiers & modifier::command)
        return leave_form(form, direction);
    if (goes_on(form, event))
        return leave_and_move(form, direction, is_return(event.key) ? Stops::usual : Stops::all, &event);
    if ((event.key == Key::page_up || event.key == Key::page_down) && event.modifiers & modifier::command
        && turn_section(form, event.key == Key::page_up ? -1 : 1))
        return {.used = true};
    if (const FormKeyAnswer answer = is_table(form) ? table_key(form, event) : FormKeyAnswer {}; answer.used)
        return answer;
    const bool looks_up = event.key == Key::f4 && !(field_at(form, form.active)->flags & field_flag::combo);
    if ((event.key == Key::character && event.modifiers & modifier::command) || looks_up)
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
    EDFField copied = form.editor;
    if (form.lock && copied.selection().empty())
        copied.select_all();
    return copied.edit(field_edit::copy).kind == EDFAnswer::taken;
}

static bool take_back_choice(FMDesc& form)
{
    if (!form.choice_modified)
        return false;
    read_editor(form);
    redraw_item(form, form.active);
    return true;
}

static bool edit_active(FMDesc& form, int command)
{
    if (field_at(form, form.active)->flags & (field_flag::combo | field_flag::mark)) {
        if (command == field_edit::undo)
            return take_back_choice(form);
        if (command == field_edit::copy)
            platform::set_clipboard_text(shown_text(form, form.active));
        return command == field_edit::copy;
    }
    if (command == field_edit::copy)
        return copy(form);
    if (show_lock(form, form.active) || show_key_lock(form, form.active))
        return false;
    const EDFAnswer answer = form.editor.edit(command);
    if (answer.kind != EDFAnswer::not_a_key)
        answer_typing(form, answer);
    return answer.kind == EDFAnswer::taken;
}

bool FMEdit(FMDesc& form, int command)
{
    if (form.active < 0 || form.leaving || form.combo.is_open())
        return false;
    form.unread = {};
    return edit_active(form, command) || (command == field_edit::undo && bring_row_back(form));
}

// ---- The mouse

static bool click_list(FMDesc& form, const Event& event)
{
    const int before = form.combo.choice;
    const bool used = CMBClick(form.combo, event) != CMBAnswer::unused;
    follow_choice(form, before);
    return used;
}

// The click that brings the caret selects the text, as Tab does; another one goes among its letters, and so
// does who holds the button and moves on.
static void click_text(FMDesc& form, const Event& event, bool brings_caret)
{
    const std::size_t letter = letter_at(form, event.at);
    const EDFField& editor = form.editor;
    if (brings_caret && editor.selected_to() - editor.selected_from() == editor.text().size())
        form.pressed = letter;
    else
        form.editor.click(event, letter);
}

static bool click_field(FMDesc& form, const Event& event, int item)
{
    const std::uint16_t flags = field_at(form, item)->flags;
    if (!can_be_edited(form, item)) {
        platform::beep();
        // Who clicks there to change it types next: that is for no other field.
        if (key_lock_of(form, item) && FMEndaccept(form, 0) <= 0)
            show_key_lock(form, item);
        return false;
    }
    const bool brings_caret = item != form.active;
    if (item < form.active)
        give_up_refused_text(form);
    if (brings_caret && !go_to_item(form, item, EDFField::Caret::selects_all))
        return false;
    if (form.active != item)
        return true;  // the rules sent the caret elsewhere
    if (flags & field_flag::mark) {
        toggle_mark(form, item);
    } else if (flags & field_flag::combo) {
        if (!show_lock(form, form.active) && !show_key_lock(form, form.active))
            open_list(form);
    } else if (is_on_button(form, event.at)) {
        Event look_up = event;
        look_up.kind = EventKind::key;
        look_up.key = Key::f4;
        call_command(form, look_up);
    } else {
        click_text(form, event, brings_caret);
        redraw_item(form, form.active);
    }
    return true;
}

static bool click_label(FMDesc& form, int item)
{
    if (!go_to_item(form, item, EDFField::Caret::selects_all))
        return false;
    if (form.active == item && field_at(form, item)->flags & field_flag::mark)
        toggle_mark(form, item);
    return true;
}

// The glass of a cell is seen, and so takes clicks, only once the caret stands there.
static bool click_table(FMDesc& form, const Event& event)
{
    if (is_only_read(form))
        return choose_row(form, event.at);
    const Cell before {current_row(form), form.active};
    if (!click_cell(form, event))
        return false;
    const bool stayed = before.row == current_row(form) && before.item == form.active;
    const bool is_chosen = field_at(form, form.active)->flags & (field_flag::combo | field_flag::mark);
    if (item_at(form, event.at) != form.active)
        return true;
    if (stayed || is_chosen)
        click_field(form, event, form.active);
    else
        click_text(form, event, true);
    return true;
}

static bool drag(FMDesc& form, const Event& event)
{
    if (form.active < 0)
        return false;
    const std::size_t letter = letter_at(form, event.at);
    if (form.pressed && letter != *form.pressed) {
        Event press = event;
        press.kind = EventKind::mouse_down;
        press.clicks = 1;
        form.editor.click(press, *std::exchange(form.pressed, {}));
    }
    if (!form.editor.click(event, letter))
        return false;
    scroll_text(form);
    redraw_item(form, form.active);
    return true;
}

bool FMClick(FMDesc& form, const Event& event)
{
    if (form.leaving || form.closed)
        return false;
    if (event.kind == EventKind::wheel)
        return form.combo.turn_wheel(event) || click_view(form, event);
    if (form.combo.is_open() && click_list(form, event))
        return true;
    if (event.kind == EventKind::mouse_up) {
        form.pressed.reset();
        const bool selected = form.editor.click(event, 0);
        return click_view(form, event) || selected;
    }
    if (event.kind == EventKind::mouse_move)
        return click_view(form, event) || drag(form, event);
    if (event.kind != EventKind::mouse_down)
        return false;
    form.pressed.reset();
    form.unread = {};
    if (click_view(form, event))
        return true;
    if (is_table(form))
        return click_table(form, event);
    if (const int item = item_at(form, event.at); item >= 0)
        return click_field(form, event, item);
    const int labelled = labelled_item_at(form, event.at);
    return labelled >= 0 && click_label(form, labelled);
}
