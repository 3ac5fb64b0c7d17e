// Forms as a record: opening, reading and writing fields, options and locks.

#include "kt4/forms/form.h"

#include "kt4/base/check.h"
#include "kt4/base/convert.h"
#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/forms/form_meaning.h"
#include "kt4/forms/form_notes.h"
#include "kt4/forms/form_table.h"

#include <algorithm>

using namespace forms;

// Shared by all forms. A callback may be empty, so it is tested before it is called.
static FormCallbacks installed;

const FormCallbacks& forms::callbacks()
{
    return installed;
}

void FMInit(FormCallbacks callbacks)
{
    // Replaces the whole set: a callback that the new one leaves empty is gone.
    installed = std::move(callbacks);
}

static FormMeaningProc meaning_procedure;

void FMSetMeaning(FormMeaningProc procedure)
{
    meaning_procedure = std::move(procedure);
}

static FormOtherName other_names;

void FMSetOtherNames(FormOtherName procedure)
{
    other_names = std::move(procedure);
}

std::int32_t forms::place_of_other_name(Code list, std::string_view typed)
{
    // 0 is no choice, as choices count from 1.
    return other_names ? other_names(list, typed) : 0;
}

// Looks among the items of one row, so the change holds for that column in all rows. An item's
// place is also that of its field; an item behind the last field has none and gives false.
bool FMSetNumberedCode(FMDesc& form, Code field, Code archive)
{
    const auto& items = form.definition.items;
    const auto place
        = static_cast<std::size_t>(std::ranges::find(items, field, &Kt2DataItem::id) - items.begin());
    if (place >= form.definition.fields.size())
        return false;
    form.definition.fields[place].lookup = archive;
    return true;
}

void FMSetFreeCode(FMDesc& form, Code field, Code archive)
{
    if (FMSetNumberedCode(form, field, archive))
        form.free_codes.push_back(field);
}

void FMSetLookedUp(FMDesc& form, Code field, std::vector<Code> lists)
{
    // Takes the place of the lists given before for this field.
    form.looked_up[field] = std::move(lists);
}

const FormMeaningProc& forms::meaning()
{
    return meaning_procedure;
}

std::vector<std::string> forms::common_list(Code list)
{
    // Without the callback the list is empty, and choice_text() then shows nothing for any choice.
    return installed.list ? installed.list(list) : std::vector<std::string>();
}

// ---- Opening and closing

static std::vector<Kt2DataItem> items_of_rows(const Form& form)
{
    // Lays the rows out one behind the other, which field_at() undoes with a remainder. With a
    // row_step of 20, an item at offset 4 comes again at 24 and 44.
    std::vector<Kt2DataItem> items;
    for (int row = 0; row < form.rows; ++row)
        for (Kt2DataItem item : form.items) {
            item.offset = static_cast<std::uint16_t>(item.offset + row * form.row_step);
            items.push_back(item);
        }
    return items;
}

// The combo's functions hold the address of this object, so it has to stay where it was built.
FMDesc::FMDesc(platform::Window& window, const Form& form, const Rect& place, FMUserProc procedure)
    : window(&window)
    , definition(form)
    , rules(std::move(procedure))
    , items(items_of_rows(form))
    , own_record(static_cast<std::size_t>(form.record_length))
    , record(own_record)
    , combo([this](const Rect& changed) { redraw_place(*this, changed); })
    , place(place)
{
    // Looks up the active field when it is called, not now; there has to be one with a definition
    // by then.
    combo.other_name = [this](const std::string& letters) {
        return place_of_other_name(field_at(*this, active)->list, from_utf8(letters));
    };
}

void forms::name_fields(std::int32_t number, Form& form)
{
    if (!callbacks().label)
        return;
    // The label goes in as it stands and the answer replaces it. This must happen before FMOpen,
    // which keeps its own copy of the definition.
    for (FormField& field : form.fields)
        field.label = callbacks().label(number, std::move(field.label));
}

FormHandle FMOpen(platform::Window& window, const Form& form, Rect place, FMUserProc procedure)
{
    auto opened = std::make_shared<FMDesc>(window, form, place, std::move(procedure));
    // The record is emptied before turn_to_line() goes to the first line.
    ZeroKt2Image(FMKt2Image(*opened));
    turn_to_line(*opened, 0);
    return opened;
}

void FMClose(FMDesc& form)
{
    // The object lives on as long as someone holds its handle, so code that calls out to the rules
    // can test this mark afterwards.
    form.closed = true;
    form.active = -1;
    form.combo.close();
    form.redraw = nullptr;
}

void FMUseRecord(FMDesc& form, std::span<std::byte> record)
{
    // A record that is too short would be read past its end, so the form's own one serves instead.
    // The form doesn't own the given bytes; they have to outlast their use here.
    form.record = record.size() >= form.own_record.size() ? record : form.own_record;
    redraw_all(form);
}

void FMUseRows(FMDesc& form, RowSource* rows)
{
    // Editing ends while the old rows are still in place, as the value belongs to them. A null
    // pointer brings the form back to its record.
    end_accept(form);
    form.source = rows;
    turn_to_line(form, 0);
    redraw_all(form);
}

void FMSetRedraw(FMDesc& form, std::function<void(const Rect&)> redraw)
{
    form.redraw = std::move(redraw);
}

// ---- Items and fields

int forms::fields_of_row(const FMDesc& form)
{
    return static_cast<int>(form.definition.items.size());
}

int forms::find_item(const FMDesc& form, Code field)
{
    // Smaller numbers are places counted from 1, so 5 is item 4 and 0 is none. From here on they
    // are ids, which repeat in every row: the first row's item is found.
    constexpr Code first_id = 1 << 24;
    if (field < first_id)
        return field >= 1 && field <= form.items.size() ? static_cast<int>(field) - 1 : -1;
    const auto found = std::ranges::find(form.items, field, &Kt2DataItem::id);
    return found == form.items.end() ? -1 : static_cast<int>(found - form.items.begin());
}

const FormField* forms::field_at(const FMDesc& form, int item)
{
    // Besides bad numbers this catches a form without items, which would divide by 0 below.
    if (item < 0 || item >= static_cast<int>(form.items.size()))
        return nullptr;
    // With 4 items in a row, item 9 is in the third row and uses field 1.
    const auto field = static_cast<std::size_t>(item % fields_of_row(form));
    return field < form.definition.fields.size() ? &form.definition.fields[field] : nullptr;
}

Kt2DisplayItem forms::display_of(const FMDesc& form, int item)
{
    // Unlike field_at() this tests nothing; the item has to exist.
    return form.definition.display[static_cast<std::size_t>(item % fields_of_row(form))];
}

bool forms::can_be_edited(const FMDesc& form, int item)
{
    const FormField* field = field_at(form, item);
    if (!field || field->flags & (field_flag::not_editable | field_flag::hidden))
        return false;
    // With a row source the current row has a say as well, so the same column may take the caret
    // in one line and not in another.
    return !form.source
        || form.source->takes_caret(current_row(form), form.items[static_cast<std::size_t>(item)].id);
}

std::int32_t forms::key_lock_of(const FMDesc& form, int item)
{
    const Code field = form.items[static_cast<std::size_t>(item)].id;
    // The first that applies decides: the lock on all keys, then the row source, then the form's
    // own procedure, which isn't asked while there is a source.
    if (form.key_lock)
        return form.key_lock;
    if (form.source)
        return form.source->lock_of(current_row(form), field);
    return form.field_locks ? form.field_locks(field) : 0;
}

std::span<std::byte> forms::value_at(FMDesc& form, int item)
{
    const Kt2DataItem& found = form.items[static_cast<std::size_t>(item)];
    // A view of the record itself: writing to it changes the record, and with a row source it
    // belongs to the current row.
    return FMKt2Image(form).data.subspan(found.offset, found.length);
}

// Asked each time: the program offers others as soon as a table changes.
std::string forms::choice_text(const FormField& field, int choice)
{
    const auto texts = common_list(field.list);
    // Choices count from 1; 0, a negative number or one past the end of a list that has become
    // shorter gives an empty text.
    return choice >= 1 && choice <= std::ssize(texts) ? texts[static_cast<std::size_t>(choice) - 1] : "";
}

int forms::read_choice(std::span<const std::byte> value)
{
    // The bytes 02 00 are 2, with the low one first. A value of one byte is the number itself, and
    // an empty one is 0.
    return value.size() >= 2 ? load_little<std::int16_t>(value.data())
        : value.empty()      ? 0
                             : std::to_integer<int>(value[0]);
}

bool forms::is_marked(std::span<const std::byte> value)
{
    return !value.empty() && (value[0] == bullet || read_choice(value) == 2);
}

std::string forms::text_of(FMDesc& form, int item, std::span<const std::byte> value)
{
    const FormField* field = field_at(form, item);
    // Comes first, because such a value holds the number of a choice and not its text.
    if (field && (field->flags & field_flag::combo || field->list))
        return choice_text(*field, read_choice(value));
    const std::uint16_t type = form.items[static_cast<std::size_t>(item)].type;
    const std::string text = to_display(value, type, shown_whole(type, display_of(form, item)));
    // Counted after trimming, since the blanks that fill up the record would show as letters.
    if (field && field->flags & field_flag::masked)
        return masked(trim(text).size());
    return to_utf8(trim(text));
}

std::string forms::shown_text(FMDesc& form, int item)
{
    return text_of(form, item, value_at(form, item));
}

Kt2Image FMKt2Image(FMDesc& form)
{
    // Reading and writing by way of this image thus reach the current row of a source without
    // having to know of it.
    return {form.items, form.source ? form.source->record(current_row(form)) : form.record};
}

Result FMKt2SingleRowImage(FMDesc& form, int row, Kt2Image& image)
{
    if (row < 1 || row > form.definition.rows)
        return bad_argument;
    // A form of one row takes its whole record. Otherwise, with a step of 20, row 3 begins at byte
    // 40.
    const int step = form.definition.rows > 1 ? form.definition.row_step : form.definition.record_length;
    // The definition's items, whose offsets count from the beginning of a row; those of the form
    // already include the row. The bytes come from the form's record even if there is a row
    // source.
    image = {form.definition.items,
        form.record.subspan(static_cast<std::size_t>((row - 1) * step), static_cast<std::size_t>(step))};
    return 0;
}

std::int32_t FMKt2DataItem(const FMDesc& form, Code field, Kt2DataItem& item)
{
    // Field 0 stands for the one with the caret, and is a bad argument while there is none.
    const int found = field ? find_item(form, field) : form.active;
    if (found < 0)
        return bad_argument;
    item = form.items[static_cast<std::size_t>(found)];
    return found + 1;
}

// What a person has typed into the field with the caret, and not yet stored
static bool is_typed_in(const FMDesc& form)
{
    // An open list counts even if nothing has been chosen in it yet.
    return form.active >= 0 && (form.editor.modified() || form.choice_modified || form.combo.is_open());
}

// The field with the caret shows what the record holds. While its checks run it keeps the typed text, for the
// case that they refuse.
static void follow_record(FMDesc& form)
{
    if (form.active < 0 || form.leaving)
        return;
    // Noted before read_editor(), which replaces the editor's contents.
    const bool was_typed = is_typed_in(form);
    const bool choice_modified = form.choice_modified;
    const EDFField before = form.editor;
    read_editor(form);
    // Where the text is the same and nothing was typed, the person finds caret and selection where
    // they were.
    if (!was_typed && form.editor.text() == before.text()) {
        form.editor.select(before.anchor(), before.caret());
        scroll_text(form);
    }
    // Reading the record again doesn't settle whether there were changes, so both marks are put
    // back.
    form.editor.set_modified(before.modified());
    form.choice_modified = choice_modified;
}

void FMPrepareDisplay(FMDesc& form)
{
    // The rules go first, as they may fill fields that are then read and drawn. They may also
    // close the form.
    ask_rules(form, 0, form_phase::shown, {});
    if (form.closed)
        return;
    follow_record(form);
    redraw_all(form);
}

void FMBlank(FMDesc& form)
{
    ZeroKt2Image(FMKt2Image(form));
    FMPrepareDisplay(form);
}

Result FMFieldGet(FMDesc& form, Code field, std::span<std::byte> value)
{
    const int item = find_item(form, field);
    if (item < 0)
        return bad_argument;
    const std::span<const std::byte> stored = value_at(form, item);
    // An even type is text and is filled up with blanks, an odd one with zeros. A buffer of 16 for
    // a text of 10 ends in 6 blanks, and a smaller one gets the beginning.
    const bool text = !(form.items[static_cast<std::size_t>(item)].type & 1);
    std::ranges::fill(value, static_cast<std::byte>(text ? ' ' : 0));
    std::ranges::copy(stored.first(std::min(stored.size(), value.size())), value.begin());
    return static_cast<std::int32_t>(value.size());
}

Result FMFieldSet(FMDesc& form, Code field, std::span<const std::byte> value)
{
    const int item = find_item(form, field);
    if (item < 0)
        return bad_argument;
    const std::span<std::byte> stored = value_at(form, item);
    const bool text = !(form.items[static_cast<std::size_t>(item)].type & 1);
    // Filled before copying, so that nothing of a longer old value remains behind a shorter one.
    // The value must therefore not be a view of this same field. The screen doesn't follow until
    // FMFieldUpdate.
    std::ranges::fill(stored, static_cast<std::byte>(text ? ' ' : 0));
    std::ranges::copy(value.first(std::min(stored.size(), value.size())), stored.begin());
    return item + 1;
}

// What a person is typing stays, unless it is this very field that the program has filled: he would neither
// see nor expect that work elsewhere takes it away.
Result FMFieldUpdate(FMDesc& form, Code field)
{
    // Field 0 means the whole form, and the answer is then 0.
    const int item = field ? find_item(form, field) : -1;
    if (field && item < 0)
        return bad_argument;
    if (!is_typed_in(form) || item == form.active)
        follow_record(form);
    if (field) {
        redraw_item(form, item);
        redraw_item(form, form.active);
    } else {
        redraw_all(form);
    }
    return item + 1;
}

bool FMIsTypedIn(const FMDesc& form, Code field)
{
    // An unknown field gives -1, but can't match a missing caret: is_typed_in() has already asked
    // for an active one.
    return is_typed_in(form) && find_item(form, field) == form.active;
}

void FMSetNote(FMDesc& form, Code field, std::string note)
{
    const int item = find_item(form, field);
    // The note is copied in, not moved, because the old one is compared with it: the same note
    // again draws nothing.
    if (item >= 0 && std::exchange(form.notes[item], note) != note)
        redraw_all(form);
}

std::string FMTextOf(FMDesc& form, Code field, std::span<const std::byte> value)
{
    const int item = find_item(form, field);
    return item < 0 ? "" : text_of(form, item, value);
}

std::string FMTypedText(const FMDesc& form)
{
    const FormField* const field = field_at(form, form.active);
    const std::string text = field ? form.editor.text() : std::string();
    // Typed letters are capitals already, but a text given to the editor as a whole comes in as it
    // is.
    return field && field->flags & field_flag::capitals ? to_capitals(text) : text;
}

Result FMStringToField(FMDesc& form, std::string_view text)
{
    if (form.active < 0)
        return -1;
    if (form.lock || key_lock_of(form, form.active))
        return general_error(-14);
    form.editor.set(text, EDFField::Caret::selects_all);
    // set() doesn't mark a change, and without the mark this text wouldn't count as typed. The
    // editor's entry stays, so undo still leads back to it.
    form.editor.set_modified(true);
    tell_reading(form);
    scroll_text(form);
    redraw_item(form, form.active);
    return static_cast<std::int32_t>(form.editor.text().size());
}

// ---- Options and locks

// The caret leaves a field that can't be edited any more, and comes back to a form that had none left.
static void follow_options(FMDesc& form)
{
    // While the caret is on its way out, that step decides where it goes.
    if (form.leaving)
        return;
    if (form.active >= 0 && !can_be_edited(form, form.active)) {
        const int next = next_editable(form, form.active, 1);
        if (next >= 0 && next != form.active)
            go_to_item(form, next, EDFField::Caret::selects_all);
        else
            form.left_for_want_of_fields = FMEndaccept(form, -1) <= 0;
    } else if (form.active < 0 && form.left_for_want_of_fields) {
        // Only after the form itself had to give up the caret; one that was left in another way
        // stays left.
        FMAccept(form, -1);
    }
}

Result FMSetOpt(FMDesc& form, Code field, std::uint16_t options, bool set)
{
    constexpr std::uint16_t fixed = 0x2000 | field_flag::combo | 0x8000;
    const int item = find_item(form, field);
    if (!field_at(form, item))
        return bad_argument;
    FormField& changed = form.definition.fields[static_cast<std::size_t>(item % fields_of_row(form))];
    const std::uint16_t old = changed.flags;
    // These bits are taken out of the request, so they can be neither set nor cleared here.
    options &= static_cast<std::uint16_t>(~fixed);
    changed.flags = static_cast<std::uint16_t>(set ? old | options : old & ~options);
    // The difference shows what really changed. The new flags are already stored, as
    // follow_options() goes by them.
    if ((changed.flags ^ old) & (field_flag::not_editable | field_flag::hidden))
        follow_options(form);
    if (is_table(form))
        fit_table(form);
    if (changed.flags != old)
        redraw_all(form);
    return old;
}

std::int32_t FMSetCheck(FMDesc& form, Code field, std::uint16_t check)
{
    const int item = find_item(form, field);
    if (!field_at(form, item))
        return bad_argument;
    // Holds for the column in all rows. The editor has its own copy of its rules, which this
    // doesn't touch.
    return std::exchange(
        form.definition.fields[static_cast<std::size_t>(item % fields_of_row(form))].check, check);
}

std::int32_t FMGetDisplayLen(const FMDesc& form, Code field)
{
    const int item = find_item(form, field);
    if (item < 0)
        return bad_argument;
    return static_cast<std::int32_t>(display_of(form, item) & display::width_mask);
}

std::int32_t FMFieldNumber(const FMDesc& form, Code field, int row)
{
    const int item = find_item(form, field);
    if (item < 0 || row < 1 || row > form.definition.rows)
        return bad_argument;
    // Counts from the field's first row: the third of 5 fields is 3, and in row 3 it is 3 + 2 * 5
    // = 13. find_item() takes such a number as a place.
    return item + 1 + (row - 1) * fields_of_row(form);
}

// What was typed and not yet stored stays out of a locked record.
void FMLock(FMDesc& form, std::int32_t code)
{
    const std::int32_t before = std::exchange(form.lock, code);
    // Reads the record again when the lock comes or goes; a change from one reason to another is
    // merely drawn.
    if ((before != 0) != (code != 0) && form.active >= 0)
        read_editor(form);
    if (before != code)
        redraw_all(form);
}

void FMFieldLock(FMDesc& form, std::int32_t code)
{
    // Any number but 0 goes before the locks of single fields and rows.
    form.key_lock = code;
}

void FMSetLocks(FMDesc& form, std::function<std::int32_t(Code)> reason)
{
    form.field_locks = std::move(reason);
}

std::int32_t FMLocked(const FMDesc& form)
{
    return form.lock;
}

bool FMModified(const FMDesc& form)
{
    // Unlike is_typed_in(), an open list alone is no change here, while form.modified counts even
    // without a caret.
    return form.modified || (form.active >= 0 && (form.editor.modified() || form.choice_modified));
}

void FMClearModified(FMDesc& form)
{
    form.modified = false;
    form.choice_modified = false;
    form.editor.set_modified(false);
    // A refusal that still stands goes with the changes; the exchange sees to it that it is
    // forgotten once.
    if (std::exchange(form.refusal.stands_until, 0))
        forget_refusal(form);
}

int FMActiveField(const FMDesc& form)
{
    // Counts from 1, so 0 means that no field has the caret.
    return form.active + 1;
}

void FMSetExtra(FMDesc& form, Code object)
{
    form.object = object;
}

Code FMGetExtra(const FMDesc& form)
{
    return form.object;
}

// ---- The rules

static FMDesc* asking = nullptr;  // whose rules run; they may ask those of another form

std::int32_t forms::ask_rules(FMDesc& form, Code field, int phase, std::span<std::byte> value)
{
    if (!form.rules)
        return 0;
    // Puts the former form back however the rules end, by an exception too. If the rules of A ask
    // those of B, asking is B meanwhile and A again afterwards.
    struct Asking {
        FMDesc* before;
        ~Asking() { asking = before; }
    } const outer {std::exchange(asking, &form)};
    return form.rules(form, field, phase, value);
}

void FMUserProcSetSkip(int fields)
{
    // Has an effect while rules are running, and then on the form whose rules were asked last.
    if (asking)
        asking->skip = fields;
}

const Form& form_definition(const FMDesc& form)
{
    return form.definition;
}
