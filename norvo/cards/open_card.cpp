/*
 * Carries one record between the database, its card and the values of its forms, and guards the
 * way back. Reading ends in to_form() and shown(), which fill the forms and run the rules;
 * to_card() settles the totals and copies the values back, and write() stores card and notes in
 * one transaction. A change begins with edit(), start_new() or start_copy() and ends with save()
 * or leave(). When others have written the record meanwhile, check() and save() take in what they
 * did and try again.
 */
#include "norvo/cards/open_card.h"

#include "common/errors.h"
#include "common/network.h"
#include "database/archive.h"
#include "database/merge.h"
#include "database/network/codes.h"
#include "database/network/servers.h"
#include "database/network/traffic.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/cards/archive_rules.h"
#include "norvo/cards/named_codes.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/unattended.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

Result RecordLock::take(Code in, std::int32_t id, std::int32_t* holder)
{
    // The former lock goes even if the new one is then refused: one object holds one record at
    // most.
    release();
    const Result taken = ZRTLockEx(in, id, holder);
    if (taken.ok()) {
        archive = in;
        record = id;
    }
    return taken;
}

void RecordLock::release()
{
    if (record)
        ZRTUnlock(archive, record);
    // 0 stands for no lock, so a second call, or the destructor after it, doesn't unlock again.
    record = 0;
}

bool holds_the_same(Card& one, Card& other)
{
    // The numbers of rows are compared first, so that the loop never asks `other` for a row that
    // it lacks. The same rows in another order count as different.
    bool same = std::ranges::equal(one.bytes(), other.bytes()) && one.rows() == other.rows();
    for (int row = 1; same && row <= one.rows(); ++row)
        same = std::ranges::equal(one.row(row), other.row(row));
    return same;
}

OpenCard::OpenCard(const archinfo& archive)
    : archive(archive)
    , logic(get_extra_proc(archive.code))
    , card(archive)
    , as_read(archive)
{
    // take_type() hands the logic to the forms and lets it make its rules, so it must know its
    // archive and card before.
    logic->archive = &archive;
    logic->card = &card;
    take_type(1);
}

void OpenCard::attach(CardHolder& holder, Window* window, WMRecord* record)
{
    logic->holder = &holder;
    logic->window = window;
    logic->record = record;
    // The forms made so far know nothing of this record; they are built anew for the same type.
    take_type(logic->type());
}

void OpenCard::take_type(int type)
{
    const auto types = archive.definition->types;
    // Types count from 1: of three, 0 becomes 1 and 5 becomes 3. The archive must have at least
    // one.
    logic->card_type = std::clamp(type, 1, static_cast<int>(types.size()));
    // Without this the new forms would be built while the old ones still exist, on the same logic
    // and record.
    sheet.reset();
    sheet = std::make_unique<CardForms>(
        archive, types[static_cast<std::size_t>(logic->card_type) - 1], *logic, logic->record);
    logic->sheet = sheet.get();
    sheet->each_form(
        [this](FMDesc& form) { FMSetLocks(form, [this](Code field) { return lock_of(field); }); });
    locked_values.clear();
    lock_fields();
    make_rules(*logic);
    if (sheet->rows())
        logic->row_rules(sheet->rows()->rules);
}

// Also in an open card, when somebody else has logged in. Those that are locked already stay so.
void OpenCard::lock_fields()
{
    std::set<Code> typed;  // what only the program fills follows all the same
    // Gathers what a person can type into; fields and items of a form go by the same index.
    const auto note_typed = [&typed](FMDesc& shown) {
        const forms::Form& form = form_definition(shown);
        for (std::size_t i = 0; i < form.fields.size(); ++i)
            if (!(form.fields[i].flags & forms::field_flag::not_editable))
                typed.insert(form.items[i].id);
    };
    if (!archive.field_options.empty())
        sheet->each_form(note_typed);
    // Each option locks its field, but only one that could be typed and that the layout has is
    // remembered for keep_locked_values() to put back.
    for (const FieldOption& option : archive.field_options) {
        Kt2DataItem item;
        if (typed.contains(option.field) && SubSearchKt2DataItem(archive.layout, option.field, &item) > 0)
            locked_values.push_back(item);
        logic->set_option(option.field, forms::field_flag::not_editable, true);
    }
}

std::int32_t OpenCard::lock_of(Code field) const
{
    // An entry of 0 is no lock, and the key is still looked at below.
    const auto found = logic->field_locks.find(field);
    if (found != logic->field_locks.end() && found->second)
        return found->second;
    // A key that the database numbers isn't refused here. Another one is, unless shown() has
    // allowed it for this card.
    const Field key = key_field(archive);
    return field == key.id && !is_numbered(key) && !logic->allowed(key) ? refusal::code_stays : 0;
}

// ---- Between the card and its forms

void OpenCard::start_over()
{
    ZeroKt2Image(logic->values);
    for (Rows& rows : sheet->tables())
        rows.start_over();
}

void OpenCard::to_form()
{
    // Comes first, since another type brings new forms and tables, and what was filled before
    // would be lost with the old ones.
    if (const int type = logic->stored_type(); type != logic->type())
        take_type(type);
    // Cleared before the copy, so that nothing of the card shown before remains in fields that
    // this one doesn't fill.
    start_over();
    CopyKt2Image(card.image(), logic->values);
    for (int row = 1; sheet->rows() && row <= card.rows(); ++row)
        sheet->rows()->load(card.row(row));
    logic->to_form(false);
}

// Others know a card by its key: it stays, unless several cards may have the same.
static bool names_its_card(const archinfo& archive)
{
    // An archive that isn't found, or has no key 1, counts as one whose key must stay.
    const database::Archive* const known = database::find_archive(archive.code);
    return !known || !database::has_key(*known, 1) || !database::key_of(*known, 1).repeats;
}

// The card's rules come after those of its rows, and may fill its other tables.
void OpenCard::shown()
{
    const Field key = key_field(archive);
    logic->allow({key}, !is_numbered(key) && (now == CardState::adding || !names_its_card(archive)));
    if (sheet->rows())
        sheet->rows()->shown();
    ignore(logic->table.run(*logic, Rules::Moment::shown), "a card that is only shown refuses nothing");
    for (Rows& rows : sheet->tables())
        if (&rows != sheet->rows())
            rows.shown();
    // After all rules have run: rows that they filled would otherwise count as changes in
    // changed_outside_form().
    if (sheet->rows())
        sheet->rows()->take_as_unchanged();
    sheet->each_form([](FMDesc& form) { ignore(FMFieldUpdate(form, 0), "all fields are always there"); });
}

// A new card starts from nothing; over an existing one only its values are laid.
void OpenCard::to_card()
{
    // Totals and locked values must be right before they are copied.
    settle();
    if (card.is_new())
        card.clear();
    if (of_others)  // what a check took from them wasn't changed here
        std::ranges::copy(as_read.bytes(), card.bytes().begin());
    CopyKt2Image(logic->values, card.image());
    if (const Rows* rows = sheet->rows()) {
        // The card's rows are written anew in the order of the table, so that taken out or moved
        // ones need no tracking.
        card.remove_rows();
        for (const Row& row : *rows)
            std::ranges::copy(rows->stored(row), card.add_row().begin());
    }
    logic->to_card();
    if (completes)
        completes(card);
    // Last, because the merge compares whole heads and needs this one finished.
    if (of_others)
        type_over_others();
}

// What the rules make of the fields that were typed here, were they typed into this head.
Card OpenCard::typed_over(const Card& head)
{
    // The replay goes through a second card that is never saved and so needs no lock.
    const Unattended nobody;
    OpenCard again(archive);
    again.card = head;
    // Both replays get the rows of this card, so that their results differ by the heads alone.
    again.card.take_rows_of(card);
    again.as_read = again.card;
    again.now = CardState::editing;
    again.to_form();
    again.shown();
    // In the order of typing, as a later field may overwrite what followed from an earlier one.
    for (const Code field : typed_fields) {
        const auto typed = logic->value(field);
        const auto place = again.logic->value(field);
        // The other head may give the field another length; copying then would run past its place.
        if (typed.size() != place.size())
            continue;
        std::ranges::copy(typed, place.begin());
        ignore(again.logic->typed(field), "it was accepted here");
    }
    // This one has no `of_others`, so its to_card() doesn't lead back here.
    again.to_card();
    return again.card;
}

// What has changed here by other ways than typing stays as well.
void OpenCard::type_over_others()
{
    // Say a total was read as 100, typing here makes it 120, and others have stored 150. The
    // replays give 120 and 170; as the card has 120 like the first, nothing else changed it here,
    // and 170 stands.
    Card before = typed_over(as_read);
    Card now_stored = typed_over(*of_others);
    const auto merged = database::merge_changes(
        *database::find_archive(archive.code), now_stored.bytes(), before.bytes(), card.bytes());
    std::ranges::copy(merged, card.bytes().begin());
}

Result OpenCard::show(std::int32_t record)
{
    const Result read = DBXReadFiles(card, record);
    if (!read.ok())
        return read;
    // Only after a good read: a failed one keeps the lock, the state and what was typed.
    leave();
    now = CardState::viewing;
    to_form();
    shown();
    return read;
}

void OpenCard::show_as_given(ConstBytes head)
{
    leave();
    // `head` may not be longer than the card's own head.
    std::ranges::copy(head, card.bytes().begin());
    now = CardState::viewing;
    to_form();
    shown();
}

void OpenCard::start_new(int type, const std::function<void()>& fill)
{
    leave();
    if (type && type != logic->type())
        take_type(type);
    card.clear();
    now = CardState::adding;
    start_over();
    ignore(logic->table.run(*logic, Rules::Moment::starting), "start values refuse nothing");
    logic->new_card(false);
    // Behind the start values, which it may replace, and before shown(), whose rules then see what
    // it has set.
    if (fill)
        fill();
    shown();
}

// The rows stay as they are, with their extras.
void OpenCard::start_copy()
{
    // Before leave(), which forgets what others have changed and which fields were typed.
    to_card();
    leave();
    card.make_new();
    now = CardState::adding;
    // Set after leave(), which clears it. By it a copy counts as changed before anybody types.
    logic->copied = true;
    ZeroKt2Image(logic->values);
    // Not by to_form(), which would load the rows from the card again and lose their extras.
    CopyKt2Image(card.image(), logic->values);
    for (Rows& rows : sheet->tables())
        &rows == sheet->rows() ? rows.copied() : rows.start_over();
    ignore(logic->table.run(*logic, Rules::Moment::copied), "clearing links refuses nothing");
    logic->to_form(true);
    logic->new_card(true);
    shown();
}

Result OpenCard::edit(std::int32_t* holder)
{
    if (now != CardState::viewing)
        return bad_argument;
    // The lock comes before the reading: a change made between the two would otherwise be missing
    // from `as_read`, against which later changes are measured.
    Result result = lock.take(archive.code, card.id(), holder);
    if (!result.ok())
        return result;
    result = DBXReadFiles(card, card.id());
    if (!result.ok()) {
        // The state is still viewing, so the lock must not stay behind.
        lock.release();
        return result;
    }
    now = CardState::editing;
    // Set before the copy, so that `as_read` has it too.
    card.takes_in_head = logic->figures_follow;
    as_read = card;
    to_form();
    shown();
    logic->locked();
    return result;
}

void OpenCard::lock_again()
{
    lock_fields();
    if (now != CardState::editing)
        return;
    Card stored(archive);
    std::int32_t holder = 0;
    // Checked in this order: the comparison means something only while nobody else can write. The
    // state stays editing, and refusal_of_save() refuses for want of the lock.
    if (!lock.take(archive.code, card.id(), &holder).ok() || !DBXReadFiles(stored, card.id()).ok()
        || !holds_the_same(stored, as_read))
        lock.release();
}

// The card itself stays: save() still returns its id afterwards, and start_copy() makes the new
// card from it. Callers that go on set their state after this.
void OpenCard::leave()
{
    lock.release();
    new_notes.reset();
    lost_write = 0;
    of_others.reset();
    typed_fields.clear();
    logic->changed = false;
    logic->copied = false;
    logic->lock_reason = 0;
    logic->field_locks.clear();
    if (sheet->rows())
        sheet->rows()->take_as_unchanged();
    now = CardState::empty;
}

bool OpenCard::changed_outside_form() const
{
    return new_notes || logic->changed || logic->copied || (sheet->rows() && sheet->rows()->changed());
}

// ---- Checking and saving

// A save whose answer was lost is repeated only when the server says that it wasn't stored. Where nobody can
// tell any more the person is asked, once.
Result OpenCard::learn_fate()
{
    if (lost_write == 0)
        return 0;
    const Result fate = fate_of_lost_write(lost_write);
    // Refusing keeps `lost_write`, so the next try asks again. Agreeing clears it below, and the
    // save goes on.
    if (fate == database::code::answer_lost && !agreed(MGetString(text_id::RTfo), "&Salva di nuovo"))
        return database::code::cancelled;
    if (!fate.ok() && fate != database::code::answer_lost)
        return fate;
    lost_write = 0;
    return 0;
}

// What follows from another field doesn't change them either. They come back as they are stored, which isn't
// always how a person types them.
void OpenCard::keep_locked_values()
{
    // A new card has no stored values to go back to.
    if (now != CardState::editing || locked_values.empty())
        return;
    const Kt2Image stored {locked_values, as_read.bytes()};
    for (const Kt2DataItem& item : locked_values) {
        const auto shown = field_bytes(logic->values, item.id);
        // A copy, since `shown` looks at the living values, which the next line overwrites.
        const std::vector<std::byte> before(shown.begin(), shown.end());
        CopyKt2Image({std::span(&item, 1), as_read.bytes()}, logic->values);
        if (std::ranges::equal(before, shown))
            continue;
        const Unattended nobody;
        ignore(logic->typed(item.id), "what rests on it follows the value that stays");
        // What followed may have changed other locked fields, or this one again, so all are laid
        // over once more. A locked discount of 10 that became 15 goes back to 10, its price
        // follows, and then 10 is laid again.
        CopyKt2Image(stored, logic->values);
        sheet->each_form([](FMDesc& form) { ignore(FMFieldUpdate(form, 0), "all fields are always there"); });
    }
}

void OpenCard::settle()
{
    // Before the rows, so that their totals are reckoned with the values that stay.
    keep_locked_values();
    for (Rows& rows : sheet->tables())
        rows.settle();
}

std::int32_t OpenCard::field_changed(Code field)
{
    // After A and B, typing A again gives B, A: typed_over() repeats them in this order. A refused
    // field is noted too.
    std::erase(typed_fields, field);
    typed_fields.push_back(field);
    for (Rows& rows : sheet->tables())
        rows.forget_taken_out();
    const std::int32_t answer = logic->typed(field);
    // Also after a refusal, as the rules may have changed other values by then.
    settle();
    return answer;
}

std::int32_t OpenCard::check_rows(const std::function<bool(std::int32_t)>& passes)
{
    const auto passes_in = [&](const Row& row) {
        // Notes the row before `passes` is asked, so that a question or a refusal is about the
        // right one. The number is copied into each function.
        return [&, number = row.number()](std::int32_t answer) {
            logic->wrong_row = number;
            return passes(answer);
        };
    };
    for (Rows& rows : sheet->tables())
        for (Row& row : rows)
            if (const std::int32_t refusal = rows.rules.check(row, passes_in(row), logic->wrong_field))
                return refusal;
    return 0;
}

std::int32_t OpenCard::check_gaps(const std::function<bool(std::int32_t)>& passes)
{
    for (Rows& rows : sheet->tables())
        for (int number = 1; number <= rows.count(); ++number)
            if (const Code missing = rows[number].lost_without()) {
                // Something stands in this row, but without the field `missing` it wouldn't be
                // stored. An accepted warning lets the loop go on to the next such row.
                const std::int32_t lost = logic->refuse_at(missing, rows.rules.loss_of(rows[number]), number);
                if (!passes(lost))
                    return lost;
            }
    return 0;
}

// Those with a dot; in a table it marks what makes a row count.
std::int32_t OpenCard::check_required()
{
    constexpr std::uint16_t out_of_reach = forms::field_flag::not_editable | forms::field_flag::hidden;
    for (const CardForms::Part& part : sheet->parts()) {
        // A part whose form isn't open is checked by its definition, so required fields count
        // without a window as well.
        const forms::Form& form = part.form ? form_definition(*part.form) : part.definition;
        for (std::size_t i = 0; i < form.fields.size() && !(form.flags & forms::form_flag::table); ++i)
            if (!logic->wrong_field && form.fields[i].required && !(form.fields[i].flags & out_of_reach)
                && logic->blank(form.items[i].id))
                logic->wrong_field = form.items[i].id;
    }
    return logic->wrong_field ? refusal::value_needed : 0;
}

// Jobs write cards whoever has them open. What they added counts in the totals and checks of this save.
Result OpenCard::take_in_others()
{
    const bool takes_head = logic->figures_follow;
    // Nothing here could be joined with what others wrote. The refusal also ends the loops of
    // check() and save().
    if ((!sheet->rows() && !takes_head) || logic->shows_own_rows)
        return database::code::write_refused;
    Card stored(archive);
    const Result read = takes_head ? DBXReadFiles(stored, card.id()) : read_rows_of_others(stored, card.id());
    if (!read.ok())
        return read;
    // Before `as_read` gets the new rows: the difference between the two is what others did. Had
    // it 2 rows and are 3 stored, the third comes in; the next round starts from 3 and doesn't add
    // it twice.
    if (sheet->rows())
        sheet->rows()->take_in(as_read.all_rows(), stored.all_rows());
    as_read.take_rows_of(stored);
    // The head of `as_read` stays as it was, since type_over_others() needs the one from which the
    // typing began.
    if (takes_head)
        of_others = stored;
    return 0;
}

// The person is asked about each warning once, however often the card is checked.
static OpenCard::Passes asked_once(const OpenCard::Passes& passes)
{
    // Answers go by the warning's number, for the card and not for each row. Without `passes` no
    // warning is accepted. The result refers to `passes` and must not outlive it; a copy of it
    // would remember its own answers.
    return [&passes, answers = std::map<std::int32_t, bool>()](std::int32_t warning) mutable {
        if (!answers.contains(warning))
            answers[warning] = passes && passes(warning);
        return answers[warning];
    };
}

std::int32_t OpenCard::check(const Passes& passes)
{
    const database::AnswerWatch answers;
    const Passes once = asked_once(passes);
    std::int32_t refusal = refusal_of_save(once);
    // Each round brings in what others have stored and checks anew with the same answers. A
    // failure to take it in ends the loop with its own code.
    while (refusal == database::code::rows_changed) {
        const Result taken = take_in_others();
        refusal = taken.ok() ? refusal_of_save(once) : taken.code;
    }
    // A lost answer goes before the refusal, which may rest on what couldn't be read.
    const std::int32_t lost = answers.result();
    return goes_back(lost ? lost : refusal);
}

Result OpenCard::check_and_save(const Passes& passes)
{
    const database::AnswerWatch answers;
    // The caller's transaction keeps others from writing until save(), so the trial write is left
    // out.
    const std::int32_t refusal = refusal_of_save(asked_once(passes), DatabaseCheck::by_the_write);
    if (const std::int32_t lost = answers.result())
        return goes_back(lost);
    return refusal ? goes_back(refusal) : note_refusal(save());
}

std::int32_t OpenCard::goes_back(std::int32_t refusal)
{
    if (refusal != 0)
        logic->not_saved();
    return refusal;
}

std::int32_t OpenCard::refusal_of_save(const Passes& passes, DatabaseCheck whole)
{
    // So it is after lock_again() found the card changed or held by another.
    if (now == CardState::editing && !lock.is_held())
        return database::code::write_refused;
    if (const Result fate = learn_fate(); !fate.ok())
        return fate;
    // 0 and accepted warnings pass and clear the marks; after anything else field and row stay
    // marked for the person.
    const auto goes_on = [&](std::int32_t answer) {
        if (answer && !(warns(answer) && passes(answer)))
            return false;
        logic->wrong_field = 0;
        logic->wrong_row = 0;
        return true;
    };
    settle();
    goes_on(0);
    // What an earlier check has left here must not be carried out by write().
    logic->also_writing = {};
    if (const std::int32_t answer = logic->table.run(*logic, Rules::Moment::saving); !goes_on(answer))
        return answer;
    if (const std::int32_t refusal = check_required())
        return refusal;
    if (const std::int32_t refusal = check_rows(goes_on))
        return refusal;
    const auto ask_about = [&](auto check) {
        logic->asks = goes_on;
        const std::int32_t answer = std::invoke(check, *logic);
        // Taken back at once, since it refers to variables of this call.
        logic->asks = {};
        return answer;
    };
    if (const std::int32_t answer = ask_about(&CardLogic::check); !goes_on(answer))
        return answer;
    // Asked late, when the card has passed its own rules.
    if (const std::int32_t answer = whole == DatabaseCheck::now ? arch_check_zrtcard() : 0; !goes_on(answer))
        return answer;
    if (const std::int32_t answer = ask_about(&CardLogic::checked); !goes_on(answer))
        return answer;
    return check_gaps(goes_on);
}

// A colleague may have deleted it, or marked it as deleted. Of what nobody has typed, a marked card is good
// still: a customer's terms, the goods of a credit note.
std::optional<NamedCode> OpenCard::code_deleted_since()
{
    return deleted_code(archive.code, card, as_read, [this](const Field& field, int stored_row) {
        const CardForms::Part* const part = field.id ? sheet->part_with(field.id) : nullptr;
        // A field that no form here has can't have been typed by a person.
        if (!part)
            return false;
        if (stored_row == 0)
            return std::ranges::count(typed_fields, field.id) > 0
                && check_code(part->definition, *logic, field.id) == refusal::code_deleted;
        // With rows 1 and 3 filled and 2 a gap, stored row 2 is shown as row 3.
        const int number = sheet->rows() ? shown_row(*sheet->rows(), stored_row) : 0;
        if (part->rows != sheet->rows() || number < 1 || number > sheet->rows()->count())
            return false;
        const Row& row = (*sheet->rows())[number];
        return row.was_typed(field.id)
            && check_code(part->definition, row, field.id) == refusal::code_deleted;
    });
}

// The database knows whether others have the key, and whether the card can be written.
std::int32_t OpenCard::arch_check_zrtcard()
{
    // The database must judge the card as it would be saved, not as it was read.
    to_card();
    if (const auto gone = code_deleted_since())
        return refuse_deleted_code(*logic, *sheet, *gone);
    Result answer = DBXWriteFiles(card, card.is_new(), Writing::check);
    // A code that the program has given may be a colleague's by now: another one is taken while nobody
    // writes.
    if (card.is_new() && answer == database::code::key_present) {
        Transaction together;
        if (logic->still_right().ok()) {
            // still_right() may have set another code among the values; it has to reach the card
            // before the second try.
            to_card();
            answer = DBXWriteFiles(card, true, Writing::check);
        }
        if (const Result kept = together.commit(); !kept.ok())
            answer = kept;
    }
    // A good answer may be above 0, and the caller would take it for a refusal; 57 becomes 0,
    // while codes below 0 stay.
    return std::min(note_refusal(answer), 0);
}

// At the field that it is about.
std::int32_t OpenCard::note_refusal(Result by_database)
{
    if (by_database == database::code::key_present || by_database == database::code::table_key_present)
        logic->wrong_field = key_field(archive).id;
    else if (!by_database.ok())
        logic->refused_by_database(by_database.code);
    return by_database.code;
}

// The notes go by the card's number, so the card comes first; together they are one change.
Result OpenCard::write()
{
    const bool has_notes = new_notes || logic->keeps_notes();
    const std::string notes = logic->keeps_notes() ? logic->own_notes() : from_utf8(new_notes.value_or(""));
    // Marked before the card is written, so that the mark is stored with it; emptied notes take it
    // away.
    if (has_notes)
        card.mark_notes(!notes.empty());
    // Writing gives a new card its id. After a failure this copy comes back, so that the next try
    // still treats it as new.
    const Card before = card;
    Transaction transaction;
    Result result = logic->still_right();
    // Asked within the transaction: between an earlier check and this write a colleague could have
    // deleted the code.
    if (const auto gone = result.ok() ? code_deleted_since() : std::nullopt) {  // in this very moment
        const int row = sheet->rows() ? shown_row(*sheet->rows(), gone->row) : 0;
        result = logic->refuse_at(gone->field, gone->refusal(), row);
    }
    if (result.ok())
        result = DBXWriteFiles(card, card.is_new(), Writing::commit);
    if (result.ok() && has_notes)
        result = write_notes(notes);
    if (result.ok())
        result = logic->writing();
    if (result.ok() && logic->also_writing)
        result = logic->also_writing();
    if (result.ok())
        result = transaction.commit();
    if (!result.ok())
        card = before;
    return result;
}

Result OpenCard::save()
{
    if (const Result fate = learn_fate(); !fate.ok())
        return fate;
    // Taken now, since after the write the card isn't new any more.
    const bool was_new = card.is_new();
    logic->before_save();
    to_card();
    Result written = write();
    while (written == database::code::rows_changed) {
        written = take_in_others();
        if (written.ok()) {
            // Lays the values over what was taken in; without it the same card would be written
            // and refused again.
            to_card();
            written = write();
        }
    }
    // Kept for learn_fate(), so that the next save doesn't store the card a second time.
    if (written == database::code::answer_lost)
        lost_write = database::last_lost_write();
    if (!written.ok())
        return goes_back(written.code);
    if (const Field key = key_field(archive); was_new && is_numbered(key))
        logic->set_number(key.id, card.id());  // a colleague may have taken the one that it showed
    logic->after_save(was_new);
    // Not reached after a refusal, so that lock and typed text remain for another try.
    leave();
    return card.id();
}

// ---- Notes

std::int64_t OpenCard::known_number() const
{
    const Field key = key_field(archive);
    // A whole number typed as key is read from the form, and so is known before the first save;
    // otherwise the card's own number counts.
    return key.type == item_type::integer && !is_numbered(key) ? logic->number(key) : card.number();
}

std::string OpenCard::notes_key() const
{
    const ArchiveDef& definition = *archive.definition;
    // Without a key of its own the notes go by the number in digits, 42 as "42". Otherwise the
    // bytes of the key are taken in full length.
    if (definition.notes_key_length == 0)
        return std::to_string(known_number());
    const auto key = logic->values.data.subspan(definition.notes_key_offset, definition.notes_key_length);
    return {reinterpret_cast<const char*>(key.data()), key.size()};
}

bool OpenCard::has_notes() const
{
    // Text set but not saved goes before the stored one, even when empty: notes just removed count
    // as none.
    return new_notes ? !new_notes->empty() : card.has_notes();
}

std::string OpenCard::notes() const
{
    if (new_notes)
        return *new_notes;
    Buffer text;
    if (card.is_new() || !ZRTRead_Notes2(archive.code, key_bytes(notes_key()), text).ok())
        return {};
    return to_utf8(dds_text(text));
}

void OpenCard::set_notes(std::string text)
{
    // Only kept here: write() stores it with the card, and leave() drops it.
    new_notes = std::move(text);
}

Result OpenCard::write_notes(std::string_view stored)
{
    Buffer text;
    if (const Result kept = DDSStuff(text, stored.data(), static_cast<std::int32_t>(stored.size()));
        !kept.ok())
        return kept;
    // Needs the card's id and number, which a new card has only once it has been written.
    return ZRTWrite_Notes(archive.code, card.id(), key_bytes(notes_key()), card.number(), 0, text);
}

}
