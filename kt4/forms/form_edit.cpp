// The caret in a form: fields are entered, typed in, checked and left. A refusal leaves the record as it was
// and the typed text in its field.

#include "kt4/base/check.h"
#include "kt4/base/convert.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/base/typed_amount.h"
#include "kt4/forms/form_layout.h"
#include "kt4/forms/form_meaning.h"
#include "kt4/forms/form_notes.h"
#include "kt4/forms/form_table.h"

#include <algorithm>
#include <optional>

using namespace forms;
using platform::Event;

// ---- Refusals

// What a refusal that nobody can show counts as: the value is not taken.
static constexpr std::int32_t stays = 1;

// Assigning a fresh refusal also puts its other members back to their defaults, so a caller that
// wants a time limit, a row or the mark of the rules sets it after this call, as flash,
// show_notice and FMTellAtCell do.
void forms::show_reason(FMDesc& form, int item, std::string reason)
{
    form.refusal = {item, std::move(reason)};
    redraw_all(form);
}

// Marks the active field for a moment without giving a reason. The end time is set after
// show_reason, which would wipe it.
void forms::flash(FMDesc& form)
{
    constexpr std::uint32_t duration = 15;  // ticks
    // With both times at 0 the mark has no end of its own; replacing it would lose its reason and
    // let it run out after 15 ticks.
    if (form.refusal.item == form.active && !form.refusal.until && !form.refusal.stands_until)
        return;  // it is marked already, perhaps with a reason
    show_reason(form, form.active, {});
    form.refusal.until = platform::ticks() + duration;
}

// Above 0 the caret stays, 0 or less lets the value through. A code that has words is shown beside
// the field and can't be waved through; only the alert can answer that the user goes on.
std::int32_t forms::refuse(FMDesc& form, std::int32_t code, int item)
{
    if (callbacks().reason)
        if (std::string reason = callbacks().reason(code); !reason.empty()) {
            show_reason(form, item, std::move(reason));
            return stays;
        }
    const std::int32_t answer = callbacks().alert ? callbacks().alert(form, code) : stays;
    // The alert may have closed the form while it was up, so nothing is marked then.
    if (answer > 0 && !form.closed)
        show_reason(form, item, {});
    return answer;
}

std::int32_t FMRefuse(FMDesc& form, std::int32_t code)
{
    return refuse(form, code, form.active);
}

// The answer of refuse is dropped on purpose: going on from the alert doesn't lift the lock. True
// means locked, whatever the user chose.
bool forms::show_lock(FMDesc& form, int item)
{
    if (form.lock)
        refuse(form, form.lock, item);
    return form.lock;
}

bool forms::show_key_lock(FMDesc& form, int item)
{
    const std::int32_t reason = key_lock_of(form, item);
    if (reason)
        refuse(form, reason, item);
    return reason;
}

bool forms::call_command(FMDesc& form, const Event& event)
{
    return callbacks().command && callbacks().command(form, event);
}

// A notice whose time is still running outlives this call. An ordinary refusal has 0 there and
// goes at once.
void forms::forget_refusal(FMDesc& form)
{
    if (form.refusal.item < 0)
        return;
    if (platform::ticks() >= form.refusal.stands_until)
        form.refusal = {};
    redraw_all(form);
}

// ---- Entering

// Where a code is wanted a name can be typed.
static bool takes_names(const FMDesc& form, int item)
{
    constexpr int others = field_flag::combo | field_flag::mark | field_flag::masked;
    const FormField& field = *field_at(form, item);
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    return meaning() && field.lookup && !(field.flags & others)
        && (type == item_type::text || type == item_type::integer);
}

static bool is_number(std::uint16_t type, const FormField& field)
{
    // The check's number is taken from the high byte. The comparison below depends on the order of
    // the field_check constants: the numeric ones must stay together, from integer to
    // unsigned_decimal.
    const int check = field.check >> 8;
    return type == item_type::integer || type == item_type::fixed
        || (check >= field_check::integer && check <= field_check::unsigned_decimal);
}

// Dates and amounts may be typed as they are shown, with their separators. Only amounts, of 8 bytes at least,
// are made thousands or converted by a key: of a quantity the sign would vanish, and the next digit replace
// it.
static EDFRules rules_of(const FMDesc& form, int item)
{
    // Builds what the editor allows from the field's definition. The cases exclude each other and
    // their order counts: an integer field that takes names must be caught first, or is_number
    // would claim it and letters would be barred.
    constexpr int amount = 8;
    constexpr int whole_date = 10;
    constexpr int longest_name = 40;
    const FormField& field = *field_at(form, item);
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    EDFRules rules {field.edit_length, field.flags, field.check, FieldContent::text};
    const bool names_number = type == item_type::integer && takes_names(form, item);
    if (names_number) {
        // Room for a name, not for the code. check_and_store later compares the text with the
        // field's own edit_length to tell one from the other.
        rules.length = longest_name;
        rules.check = 0;  // letters too
    } else if (type == item_type::date) {
        rules.content = FieldContent::date;
        rules.length = std::max(rules.length, whole_date);
    } else if (is_number(type, field)) {
        rules.content = FieldContent::number;
        rules.length = std::max(rules.length, field.width);
        rules.is_exchange_rate = is_exchange_rate(type, display_of(form, item));
        const bool is_short
            = type == item_type::fixed && form.items[static_cast<std::size_t>(item)].length < amount;
        // Clears the high byte and keeps the low one: 0x0505 would become 0x0005. What looks at
        // the high byte then finds no check, while the field's definition, which store_typed
        // reads, keeps it.
        if (is_short || type == item_type::text)
            rules.check &= 0xFF;
    } else if (takes_names(form, item)) {
        rules.length = std::max(rules.length, longest_name);
        rules.flags &= static_cast<std::uint16_t>(~field_flag::capitals);  // a code gets them when it is left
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
    // Fills the list and the editor anew from the record, so anything typed and not stored is
    // lost. Fields with a list and marks get an empty text, as their value isn't typed.
    const auto item = static_cast<std::size_t>(form.active);
    const std::span<const std::byte> value = value_at(form, form.active);
    const FormField& field = *field_at(form, form.active);
    const bool has_list = field.flags & field_flag::combo;
    CMBSet(form.combo, has_list ? common_list(field.list) : std::vector<std::string>());
    CMBSet(form.combo, has_list ? read_choice(value) : 0);
    form.choice_modified = false;
    const Kt2DisplayItem shown = display_of(form, form.active);
    const bool typed = !(field.flags & (field_flag::combo | field_flag::mark));
    const std::uint16_t type = form.items[item].type;
    const bool is_as_shown = type == item_type::date || form.lock;  // with its separators
    const std::string text = !typed ? ""
        : is_as_shown               ? std::string(trim(to_display(value, type, shown_whole(type, shown))))
                                    : to_edit(value, type, shown);
    form.editor = EDFField(rules_of(form, form.active), text, caret);
    form.text_scrolled = 0;
    scroll_text(form);
}

void forms::read_editor(FMDesc& form)
{
    read_editor_with(form, entry_caret(form, *field_at(form, form.active)));
}

// Makes the item the active one and loads its value. It doesn't leave the old field: callers do
// that first, through leave_field or close_editor. False when there is no such field.
bool forms::enter_field(FMDesc& form, int item, EDFField::Caret caret)
{
    if (!field_at(form, item))
        return false;
    // The row asked for is used up here, so it can't act on a later entry. The source changes row
    // before the editor is filled further down.
    if (const int row = std::exchange(form.next_row, 0); row && form.source && row != current_row(form)) {
        forget_refusal(form);
        form.source->enter(row);
        redraw_all(form);
    }
    if (form.active < 0 && is_table(form))
        redraw_all(form);
    form.active = item;
    // What the last leaving set is cleared: the caret moves one field on by default and no other
    // field is waiting in next. The rules may set these again when asked at the end.
    form.unread = {};
    form.skip = 1;
    form.next = -1;
    // Coming back to a refused field keeps its mark and reason. A timed notice is passed on even
    // for the same field, and forget_refusal drops it only when its time is over.
    if (form.refusal.item != item || form.refusal.stands_until)
        forget_refusal(form);
    bring_to_view(form, item);
    // Asking for selects_all leaves the choice to entry_caret: without the flag in the form or the
    // field the caret goes to the end instead. Other wishes are taken as they are.
    if (caret == EDFField::Caret::selects_all)
        read_editor(form);
    else
        read_editor_with(form, caret);
    redraw_item(form, item);
    // Comes last, when the field is fully entered, and the answer is not used: entering can't be
    // refused.
    ask_rules(form, form.items[static_cast<std::size_t>(item)].id, form_phase::entered, value_at(form, item));
    return true;
}

// Goes round past either end and tries the starting item last. With 5 items, step 1 from 4 gives 0
// and step -1 from 0 gives 4; the added count keeps the remainder from being negative. Starting
// from -1 with step 1 tries item 0 first. Answers -1 when nothing can be edited.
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
    // The choice takes the first two bytes, low byte first, and the rest stays zero. A field of
    // one byte holds only the low byte; an empty one is left alone.
    std::ranges::fill(value, std::byte {0});
    if (value.size() >= 2)
        store_little<std::int16_t>(value.data(), static_cast<std::int16_t>(choice));
    else if (!value.empty())
        value[0] = static_cast<std::byte>(choice);
}

static void close_editor(FMDesc& form)
{
    const int item = form.active;
    // The flags are gathered before they are cleared. To throw typed text away without the form
    // counting as modified, a caller clears both flags before calling this, as FMEndaccept and
    // FMGoToField do.
    form.modified |= form.editor.modified() || form.choice_modified;
    form.editor.set_modified(false);
    form.choice_modified = false;
    if (form.refusal.item == item)
        forget_refusal(form);
    redraw_item(form, item);
}

namespace {

// The record's value as it was, until the checks have accepted the new one.
class Trial {
public:
    // The copy is taken here, so a Trial must exist before anything is stored. It writes back
    // through the form's own bytes, which is why callers look at form.closed before they undo.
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

// A number that the field can't show is asterisks there.
static bool is_too_long(
    const FormField& field, std::uint16_t type, Kt2DisplayItem shown, std::span<const std::byte> value)
{
    return is_number(type, field) && to_display(value, type, shown).find('*') != std::string::npos;
}

// The typed text into the record. Above 0: refused.
static std::int32_t store_typed(FMDesc& form, int item, int command)
{
    // The steps go from text to record: the amount is read, the text adjusted, its syntax checked,
    // then it is converted into the value in place. After a refusal the record may already hold
    // the new value; check_and_store puts the old one back.
    const FormField& field = *field_at(form, item);
    const std::span<std::byte> value = value_at(form, item);
    if (field.flags & field_flag::combo) {
        write_choice(value, form.combo.choice);
        return 0;
    }
    std::string text = FMTypedText(form);
    const int check = field.check >> 8;
    const Kt2DisplayItem shown = display_of(form, item);
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    if (check == field_check::decimal || check == field_check::unsigned_decimal)
        text = typed_amount(text, type, shown);
    CKFieldAdjust(check, text);
    // Where the alert answers 0 or less, the refusal was only a warning and storing goes on.
    if (const Result syntax = CKFieldSyntax(check, text, static_cast<int>(shown >> 16)); !syntax.ok())
        if (const std::int32_t answer = refuse(form, syntax, item); answer > 0)
            return answer;
    Result read = from_edit(text, type, shown, value);
    // The value is in the record by now and is drawn as a trial, since only the display tells
    // whether it fits.
    if (read.ok() && is_too_long(field, type, shown, value))
        read = field_check::too_large;
    if (!read.ok())
        if (const std::int32_t answer = refuse(form, read, item); answer > 0)
            return answer;
    // The command works on the value just stored, not on the text, and its result must fit the
    // field again.
    if (command) {
        Result changed = CKFieldAdjust(check, command, value);
        if (changed.ok() && is_too_long(field, type, shown, value))
            changed = field_check::too_large;
        if (!changed.ok())
            return std::max(0, refuse(form, changed, item));
    }
    return 0;
}

// ---- Figures that may have been meant otherwise

static std::string decimals_advice;

void FMSetDecimalsAdvice(std::string advice)
{
    decimals_advice = std::move(advice);
}

void FMSetCounted(FMDesc& form, Code field, Kt2DisplayItem counted)
{
    // Kept by field id and merged into the display only for the wording in reading_in_words;
    // storing goes by the display alone.
    form.counted[field] = counted;
}

static std::string reading_in_words(const FMDesc& form)
{
    // Tells how the typed figure will be read when that may surprise. The advice about the comma
    // comes first and hides the one about rounding; an empty answer means there is nothing to
    // tell.
    const Kt2DataItem& item = form.items[static_cast<std::size_t>(form.active)];
    const std::string other
        = with_comma_instead(form.editor.text(), item.type, display_of(form, form.active), item.length);
    if (!other.empty())
        return "Il punto separa le migliaia: per " + other + " usa la virgola";
    const auto counted = form.counted.find(item.id);
    const Kt2DisplayItem shown
        = display_of(form, form.active) | (counted == form.counted.end() ? 0 : counted->second);
    const std::string rounded = rounded_amount(form.editor.text(), item.type, shown, item.length);
    if (rounded.empty())
        return {};
    const int kept = kept_decimals(item.type, shown, item.length);
    const std::string decimals = kept == 0 ? "Senza decimali"
        : kept == 1                        ? "Con 1 decimale"
                                           : "Con " + std::to_string(kept) + " decimali";
    const bool is_chosen = has_chosen_decimals(item.type, shown) && !decimals_advice.empty();
    return decimals + ' ' + form.editor.text() + " diventa " + rounded
        + (is_chosen ? ". " + decimals_advice : "");
}

static void show_notice(FMDesc& form, int item, int row, std::string notice)
{
    // 600 ticks are ten seconds, so 60 make one second. The 15 of flash are a quarter of a second
    // and the 45 in leave_field three quarters.
    constexpr std::uint32_t ten_seconds = 600;  // ticks
    show_reason(form, item, std::move(notice));
    form.refusal.stands_until = platform::ticks() + ten_seconds;
    form.refusal.row = row;
}

void FMTellAtCell(FMDesc& form, int row, Code field, std::string notice)
{
    const int item = find_item(form, field);
    // An empty notice may take back only what the rules put at this same row, or a notice with
    // cuts set. Other refusals on the field stay.
    const bool stands = form.refusal.item == item
        && (form.refusal.cuts || (form.refusal.by_rules && form.refusal.row == row));
    if (item < 0 || (notice.empty() && !stands))
        return;
    // Item -1 belongs to no field, so this takes the mark away.
    if (notice.empty())
        return show_reason(form, -1, {});
    show_notice(form, item, row, std::move(notice));
    // Set after show_notice, which starts a fresh refusal and would clear it.
    form.refusal.by_rules = true;
}

void forms::tell_reading(FMDesc& form)
{
    // A form without rows counts as row 0. A notice at this very cell has its time ended, so that
    // forget_refusal removes it; one at another cell stands until its time is up.
    const int row = is_table(form) ? current_row(form) : 0;
    if (form.refusal.item == form.active && form.refusal.row == row)
        form.refusal.stands_until = 0;
    forget_refusal(form);
    const int check = field_at(form, form.active)->check >> 8;
    if (form.editor.lost_beginning())
        show_notice(form, form.active, row, "È più lungo del campo: ne resta la fine");
    if (check != field_check::decimal && check != field_check::unsigned_decimal)
        return;
    // Replaces the notice about the lost beginning if both apply, since one refusal is kept at a
    // time.
    if (std::string told = reading_in_words(form); !told.empty())
        show_notice(form, form.active, row, std::move(told));
}

static std::int32_t ask_rules(FMDesc& form, int item)
{
    // The phase is the field's number from 1, so item 0 is asked as phase 1 and doesn't clash with
    // phase 0, the display being prepared.
    return ask_rules(form, form.items[static_cast<std::size_t>(item)].id, item + 1, value_at(form, item));
}

static std::int32_t check_and_store(FMDesc& form, int item, int command);

// A name in place of a code: above 0 the caret stays. None: it is no name either.
static std::optional<std::int32_t> take_name(FMDesc& form, int item, bool accepted)
{
    // No value means the text was not handled as a name and the caller goes on with its own
    // verdict. reads_meaning stops the code found below, which goes through check_and_store, from
    // being looked up as a name in its turn.
    if (form.reads_meaning || !takes_names(form, item) || !form.editor.modified()
        || form.editor.text().empty())
        return {};
    const FormMeaning meant = meaning()(form, {form.editor.text(), accepted, form.leaving_by});
    if (form.closed)
        return 0;
    if (!meant.code.empty()) {
        // The code takes the place of the name in the editor and is then stored and judged as if
        // it had been typed.
        form.editor.set(meant.code, EDFField::Caret::selects_all);
        form.reads_meaning = true;
        // The rules may have chosen a next field or row while judging the name; the code is judged
        // afresh, so that choice is dropped.
        form.next = -1;
        form.next_row = 0;
        const std::int32_t refused = check_and_store(form, item, 0);
        form.reads_meaning = false;
        return refused;
    }
    if (!meant.refusal.empty())
        show_reason(form, item, meant.refusal);
    // A question to the user or a refusal with words both hold the caret.
    return meant.asks || !meant.refusal.empty() ? std::optional(stays) : std::nullopt;
}

static bool is_free_code(const FMDesc& form, int item)
{
    // For the fields listed here a name is looked up before the value is stored and judged, not
    // after the rules have accepted it.
    return std::ranges::count(form.free_codes, form.items[static_cast<std::size_t>(item)].id) > 0;
}

// What the rules say to a value that stands in the record already.
static std::int32_t judge(FMDesc& form, int item, const Trial& trial)
{
    // Above 0 the caret stays and the old value is back; 0 goes on; enter_again is passed up as it
    // is, below 0, for leave_field to handle.
    const std::int32_t answer = ask_rules(form, item);
    if (form.closed || answer == form_answer::show_again)
        return 0;
    if (answer == 0) {
        // Even an accepted value is offered as a name. If that holds the caret, the undo here is
        // still needed: the Trial of the nested check_and_store goes back only to what was typed
        // first, not to the record's old value.
        const std::int32_t stay = is_free_code(form, item) ? 0 : take_name(form, item, true).value_or(0);
        if (stay > 0 && !form.closed)
            trial.undo();
        return stay;
    }
    if (answer == form_answer::enter_again || answer == form_answer::old_value) {
        trial.undo();
        return answer == form_answer::enter_again ? answer : 0;
    }
    // A refused value may be a name, so that is tried before the refusal is shown.
    if (const auto named = take_name(form, item, false)) {
        if (*named > 0 && !form.closed)
            trial.undo();
        return *named;
    }
    // With an answer of 0 or less the user accepted the warning and the new value stays in the
    // record.
    const std::int32_t stay = refuse(form, answer, item);
    if (stay > 0 && !form.closed)
        trial.undo();
    return std::max(0, stay);
}

static std::int32_t check_and_store(FMDesc& form, int item, int command)
{
    const FormField& field = *field_at(form, item);
    const bool emptied
        = field.flags & field_flag::combo ? form.combo.choice == 0 : form.editor.text().empty();
    // Text that can't be a code is treated as a name without touching the record. With an
    // edit_length of 6, eleven letters can only be a name; so can letters in an integer field. If
    // no meaning is found, the caret stays.
    const bool is_longer = std::ssize(form.editor.text()) > field.edit_length;
    const bool has_letters = form.items[static_cast<std::size_t>(item)].type == item_type::integer
        && !std::ranges::all_of(form.editor.text(), is_digit);
    if ((is_longer || has_letters) && takes_names(form, item))
        return take_name(form, item, false).value_or(stays);
    if (is_free_code(form, item)) {
        if (const auto named = take_name(form, item, true))
            return *named;
    }
    const Trial trial(value_at(form, item));
    if (const std::int32_t refused = store_typed(form, item, command); refused > 0) {
        trial.undo();
        return refused;
    }
    // The rules aren't asked about an emptied field unless its definition has always_call; the
    // empty value is in the record by then.
    return emptied && !(field.flags & field_flag::always_call) ? 0 : judge(form, item, trial);
}

// Checks and stores the active field, then closes its editor. Above 0 the caret stays. At 0 the
// caller must still look at form.closed and form.active, since the rules run in here and may
// change both.
std::int32_t forms::leave_field(FMDesc& form, int command)
{
    constexpr std::uint32_t a_glance = 45;  // ticks
    const int item = form.active;
    const FormField* field = field_at(form, item);
    // The rules may call back into the form while a field is being left; a second leaving within
    // the first does nothing.
    if (!field || form.leaving)
        return 0;
    form.combo.close();
    if (form.refusal.item == item && std::exchange(form.refusal.cuts, false))
        return stays;  // who left at once hasn't seen it; the next time the text stands as it is
    const bool changed = form.editor.modified() || form.choice_modified || command;
    const bool is_mark = field->flags & field_flag::mark;  // stored when it was toggled
    // A locked or untouched field goes straight to close_editor and its value is not judged. A
    // command counts as a change even when nothing was typed.
    if (!form.lock && !key_lock_of(form, item) && !is_mark
        && (changed || field->flags & field_flag::always_check)) {
        form.leaving = true;
        const std::int32_t refused = check_and_store(form, item, command);
        form.leaving = false;
        if (form.closed)
            return 0;
        // The old value is back in the record, so entering again loads it into the editor. The
        // answer is below 0 and callers look for more than 0, hence stays.
        if (refused == form_answer::enter_again) {
            enter_field(form, item, EDFField::Caret::selects_all);
            return stays;
        }
        if (refused > 0) {
            // Any move that was planned is off, or the next successful leaving would jump there.
            form.next = -1;
            form.next_row = 0;
            const bool is_told = !form.refusal.reason.empty(), is_code = takes_names(form, item);
            if (is_table(form) && is_told && is_code)
                form.unread.until = platform::ticks() + a_glance;
            else
                form.unread = {};
            // Else it was asked about, and is to be corrected; a code is typed anew.
            const std::size_t end = form.editor.text().size();
            // Where typing went on, the caret goes behind the text so that the next key adds to
            // it; otherwise the whole text is selected and the next key replaces it.
            if (is_told || is_code)
                form.editor.select(form.unread.typed_on ? end : 0, end);
            bring_to_view(form, item);  // its row may have been scrolled away
            redraw_item(form, item);
            return refused;
        }
    }
    close_editor(form);
    return 0;
}

bool forms::go_to_item(FMDesc& form, int item, EDFField::Caret caret)
{
    // Leaving may also end the accepting, with no active field left; then nothing is entered. A
    // field the rules chose through FMGoToField goes before the one asked for.
    if (form.active >= 0 && (leave_field(form) > 0 || form.active < 0))
        return false;
    return !form.closed && enter_field(form, form.next >= 0 ? form.next : item, caret);
}

// ---- Accepting

std::int32_t FMAccept(FMDesc& form, int field)
{
    constexpr int last = -2;
    if (form.active >= 0)
        return 0;
    if (is_table(form))
        return !accept_in_table(form, field) ? -1 : form.lock ? 1 : 0;
    // The last field is found by stepping back from item 0, which goes round to the end. Otherwise
    // the search starts one before the wanted field, so that the field itself is tried first: both
    // -1 and 0 start from -1 and try item 0.
    const int first
        = field == last ? next_editable(form, 0, -1) : next_editable(form, std::max(field, 0) - 1, 1);
    form.left_for_want_of_fields = first < 0;
    if (first < 0)
        return -1;
    enter_field(form, first, EDFField::Caret::selects_all);
    // 1 says that the caret stands in the field though the form is locked.
    return form.lock ? 1 : 0;
}

void forms::end_accept(FMDesc& form)
{
    // The active item is cleared before the redraw, so that the field is drawn without a caret.
    const int item = std::exchange(form.active, -1);
    form.combo.close();
    form.next_row = 0;
    is_table(form) ? redraw_all(form) : redraw_item(form, item);
}

// Asks the rules about the whole form. Above 0 they refuse, and `item` has the field to mend.
static std::int32_t ask_whole(FMDesc& form, int phase, int& item)
{
    // The rules get a copy that they may overwrite with the item to mend. A number that names no
    // field is ignored and the caller's item stays.
    std::int32_t index = item;
    const std::int32_t code = ask_rules(form, 0, phase, std::as_writable_bytes(std::span(&index, 1)));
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
        // Cleared before close_editor, so the text thrown away doesn't mark the form as modified.
        form.editor.set_modified(false);
        form.choice_modified = false;
        close_editor(form);
    } else {
        // leave_field has closed the editor when it succeeds, so a refusal of the whole form has
        // to enter a field again. With how above 0 the field is checked but the whole form isn't
        // asked.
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
    if (form.closed)
        return 0;
    end_accept(form);
    if (how <= 0 && !is_table(form))
        FMVScroll(form, to_first_row);
    return 0;
}

std::int32_t FMCheck(FMDesc& form, int* field)
{
    int item = 0;
    const std::int32_t refused = ask_whole(form, form_phase::whole, item);
    // The number counts from 1; 0 says that nothing was refused. Pass null when the field doesn't
    // matter.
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
    // A field that can't be edited gives way to the next one that can, going round the end if need
    // be.
    if (!can_be_edited(form, item))
        item = next_editable(form, item, 1);
    if (item < 0)
        return 0;
    // Called from the rules while a field is being left: the wish is only noted, and go_to_item
    // enters that field once leaving has succeeded.
    if (form.leaving) {
        form.next = item;
        return 0;
    }
    if (const std::int32_t refused = leave_field(form); refused > 0) {
        // With force the refused text is dropped and the record keeps its old value.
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

// ---- Marks

bool forms::toggle_mark(FMDesc& form, int item)
{
    constexpr std::byte blank {' '};
    // The form's lock comes first; the second lock is looked at, and its reason shown, only if the
    // first is open.
    if (show_lock(form, item) || show_key_lock(form, item))
        return false;
    const std::span<std::byte> value = value_at(form, item);
    const Trial trial(value);
    // A mark with a list is stored as a choice, 2 for marked and 1 for not; any other fills all
    // its bytes with the bullet or with blanks.
    if (field_at(form, item)->list)
        write_choice(value, is_marked(value) ? 1 : 2);
    else
        std::ranges::fill(value, is_marked(value) ? blank : bullet);
    // While the rules judge the mark, a call to FMGoToField is only noted instead of leaving the
    // field under way. The earlier state is put back, as this may run within a leaving.
    const bool was_leaving = std::exchange(form.leaving, true);
    const std::int32_t refused = judge(form, item, trial);
    form.leaving = was_leaving;
    if (form.closed)
        return true;
    // Only an answer of exactly 0 counts as toggled: enter_again is below 0 and has already
    // brought the old mark back.
    form.modified |= refused == 0;
    redraw_item(form, item);
    return refused == 0;
}
