// Cards that come as records: over the one with the same first key what differs is typed, or all is stored.
#include "norvo/cards/card_import.h"

#include "common/arrivals.h"
#include "common/errors.h"
#include "common/spreadsheets.h"
#include "common/upkeep.h"
#include "database/keys.h"
#include "database/marks.h"
#include "kt4/base/text.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/held_card.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/cards/named_codes.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/cards/shown_fields.h"
#include "norvo/session/field_text.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"

#include <algorithm>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

// These 16 bytes are read as LireEuro, and the functions below compare the euro part alone.
static bool is_pair(const Field& field)
{
    return field.type == item_type::raw && field.length == 16;
}

// An amount of zero has bytes too.
static bool holds_nothing(const Field& field, ConstBytes value)
{
    return is_pair(field) ? LireEuro(value).euro.sign() == 0 : stored::is_blank(value, field.type);
}

// Equal bytes settle it at once; otherwise the type decides whether different bytes mean the same.
// A fixed 0 and 0.00 are equal by value, and two blank texts are equal whatever fills them. For
// the remaining types a different byte is a different value.
bool holds_the_same(const Field& field, ConstBytes one, ConstBytes other)
{
    if (std::ranges::equal(one, other))
        return true;
    if (field.type == item_type::fixed)
        return Dec(one).compare(Dec(other)) == 0;
    if (is_pair(field))
        return LireEuro(one).euro.compare(LireEuro(other).euro) == 0;
    if (item_type::is_text(field.type))
        return stored_text(one) == stored_text(other)
            || (stored::is_blank(one, field.type) && stored::is_blank(other, field.type));
    return false;
}

bool is_same(const Field& field, ConstBytes one, ConstBytes other)
{
    return holds_the_same(field, field.in(one), field.in(other));
}

namespace {

// With id 0 the record is an empty card and not a missing one, so that a new card can be built
// over it. A key that isn't found is no failure; other read errors are.
struct Found {
    std::int32_t id = 0;  // 0: there is none
    std::vector<std::byte> record;
    Result failure;
};

}

// Where several records may have the same first key, what is no figure tells them apart.
static std::int32_t find_among_equals(
    const database::Archive& known, ConstBytes key, ConstBytes record, std::span<std::byte> found)
{
    // Local fields are left out of the comparison: a different figure there doesn't make it
    // another card.
    const auto is_other = [&](const Field& field) {
        return std::ranges::count(known.local, field.id, &Field::id) == 0 && !is_same(field, record, found);
    };
    // The same key as start and end keeps the walk among the records that share it.
    database::Walk walk(known.code, 1, key, key);
    while (const std::int32_t id = walk.next(found))
        if (std::ranges::none_of(known.fields, is_other))
            return id;
    // An error comes back in place of an id. The caller keeps it as a Result, and its test for ids
    // up to 0 then clears the record.
    return walk.result().ok() ? 0 : walk.result().code;
}

static std::string first_key(Code archive, ConstBytes record)
{
    return database::native_key(database::key_of(*database::find_archive(archive), 1), record);
}

static Found find_by_first_key(const archinfo& archive, ConstBytes record)
{
    const database::Archive& known = *database::find_archive(archive.code);
    Found found {.record = std::vector<std::byte>(known.length)};
    const std::string fields = first_key(archive.code, record);
    const ConstBytes key = std::as_bytes(std::span(fields));
    // A number may look like blanks: 32 does.
    const std::size_t blanks = key_field(archive).type == item_type::integer ? 1 : 2;
    Result read;
    // A key of blanks alone isn't looked up, and the card counts as new. For an integer key only
    // zero bytes are blanks, for the others spaces too.
    if (fields.find_first_not_of(std::string_view("\0 ", blanks)) != fields.npos)
        read = database::key_of(known, 1).repeats
            ? Result(found.id = find_among_equals(known, key, record, found.record))
            : ZRTGetArchDataFromKey(archive.code, 1, key, found.record, &found.id);
    // A failed read may have left something in the record, so it is emptied before the layout's
    // own empty values go in.
    if (found.id <= 0) {
        found.id = 0;
        std::ranges::fill(found.record, std::byte {});
        ZeroKt2Image({archive.layout, found.record});
    }
    if (!read.ok() && read != database::code::key_not_found)
        found.failure = read;
    // Brought up to date here, so that later comparisons are made with what holds today.
    if (const auto& as_of_today = list_logic(archive.code).as_of_today; found.id != 0 && as_of_today)
        as_of_today(found.record);
    return found;
}

// Remembers the last id before the import starts, by which is_of_another() tells cards that were
// added since.
Result CardImport::leave_new_cards()
{
    ArchiveStatus status;
    const Result read = read_archive_status(archive.code, status);
    if (read.ok())
        last_before = status.last_id;
    return read;
}

bool CardImport::is_of_another(std::int32_t stored, ConstBytes record) const
{
    // With 120 as the last id before, a card 121 belongs to somebody else unless this import has
    // noted its code as its own; card 118 was there already and never does.
    return last_before && stored > *last_before && !own_codes.contains(first_key(archive.code, record));
}

// Refuses a code that an earlier line had with another text. A line repeated word for word passes,
// and so does everything while `line` is 0, since there are no lines to name.
bool CardImport::stood_before(const std::string& code, std::string_view text, Code field)
{
    const auto before = lines.find(code);
    if (line == 0 || before == lines.end() || before->second.text == std::hash<std::string_view>()(text))
        return false;
    asked.push_back(formatted("Righe del file con questo codice: %d e %d", before->second.number, line));
    refuse(refusal::code_stands_twice, text, field);
    return true;
}

void CardImport::note_line(const std::string& code, std::string_view text)
{
    if (line > 0 && !code.empty())
        lines.try_emplace(code, Line {line, std::hash<std::string_view>()(text)});
}

// A refused line holds its code too, so that a later line with the same code and another text is
// refused as a repetition instead of being taken in its place. The key is brought to its typed
// form first, as take() does, or the two codes wouldn't match.
void CardImport::note_refused(ConstBytes record, std::string_view text)
{
    std::vector<std::byte> typed(record.begin(), record.end());
    const Field key = key_field(archive);
    as_typed(key, typed);
    if (!stored::is_blank(key, typed))
        note_line(first_key(archive.code, typed), text);
}

// True where the field at this offset refers to another card or is part of the archive's own first
// key.
bool names_card(Code archive, std::uint16_t offset)
{
    const database::Archive* const known = database::find_archive(archive);
    const auto is_there = [offset](const auto& one) { return one.offset == offset; };
    return known
        && (std::ranges::any_of(known->references, is_there)
            || (!known->keys.empty() && std::ranges::any_of(known->keys[0].segments, is_there)));
}

bool is_too_long(std::string_view text, std::size_t length)
{
    // Spaces at the end don't count: "AB  " fits in 2, "ABC" doesn't. For a blank text npos + 1
    // wraps round to 0, so it is never too long.
    return text.find_last_not_of(' ') + 1 > length;
}

// Answers 0 when all codes are found. `which` is written only when one is missing, so callers can
// test it for being empty.
std::int32_t missing_code(Code archive, ConstBytes record, std::string* which)
{
    const auto missing = NamedCodes(NamedCodes::Numbers::pass).missing(archive, record);
    if (missing && which)
        *which = std::string(database::find_archive(missing->archive)->name) + ' ' + missing->code;
    return missing ? code_missing_in(missing->archive) : 0;
}

// Codes are found as a person would have typed them.
void CardImport::as_typed(const Field& field, std::span<std::byte> record) const
{
    if (!wanted)  // nobody types such cards: their codes stand as they are stored
        return;
    const Shown shown = shown_in(wanted->forms().part_with(field.id), field.id);
    // Only text that the form turns into capitals is rewritten; other fields, and those that no
    // form shows, keep their bytes.
    if (!shown.field || field.type != item_type::text || !(shown.field->flags & forms::field_flag::capitals))
        return;
    const std::string text = to_capitals(typed_text(shown, field.in(ConstBytes(record))));
    ignore(from_edit(text, shown.type, shown.display, field.in(record)), "it was read from there");
}

// Balances and stock belong to what was posted: only a company that has nothing yet takes them from a file.
bool CardImport::takes_figures()
{
    // Counted at the first call and kept, so that what the import itself stores doesn't change the
    // answer halfway through a file.
    if (!nothing_posted)
        nothing_posted = numinfile_from_status(id("DBPN")) <= 0 && numinfile_from_status(id("DBMV")) <= 0;
    return *nothing_posted && has_all_figures && !leaves_figures;
}

// The log says which one is missing: it is what somebody has to type first.
std::int32_t CardImport::find_codes(Code of, ConstBytes record)
{
    std::string which;
    const std::int32_t answer = missing_code(of, record, &which);
    if (!which.empty())
        asked.push_back("Manca: " + which);
    return answer;
}

// Fields that no form of the card has are stored as they came: nothing else looks at their codes.
std::int32_t CardImport::check_unshown(std::span<const Field> fields, ConstBytes record)
{
    // The codes are looked for in a record that holds nothing but these fields, so a missing code
    // in a shown field isn't reported from here. A field with an option set on it is refused
    // outright, since no form is there to guard it.
    std::vector<std::byte> alone(record.size());
    for (const Field& field : fields) {
        if (std::ranges::count(archive.field_options, field.id, &FieldOption::field) > 0)
            return refusal::not_permitted;
        field.copy(record, alone);
    }
    return find_codes(archive.code, alone);
}

// An older list may still have as the next price what is the price by now.
static bool is_same_by_now(const archinfo& archive, std::vector<std::byte> one, ConstBytes other)
{
    const auto& as_of_today = list_logic(archive.code).as_of_today;
    if (!as_of_today)
        return false;
    // `one` is a copy because this changes it.
    as_of_today(one);
    return std::ranges::all_of(
        archive.definition->fields, [&](const Field& field) { return is_same(field, one, other); });
}

static void show_unattended(OpenCard& card, ConstBytes record)
{
    // Must live as long as the call below, so that showing the record can't stop to ask somebody.
    const Unattended nobody;
    card.show_as_given(record);
}

// Some forms have fields of their own for what the record keeps in others: those that `shown` holds otherwise
// than a card that is as it was `before` these were typed.
static std::vector<GivenValue> shown_elsewhere(
    OpenCard& shown, ConstBytes before, std::span<const GivenValue> typed)
{
    const Kt2Image& values = shown.logic->values;
    // `values` refers to what the card shows, which the next show replaces. Items and bytes are
    // copied first, or the form would be compared with itself.
    const std::vector<Kt2DataItem> items(values.items.begin(), values.items.end());
    std::vector<std::byte> held(values.data.begin(), values.data.end());
    show_unattended(shown, before);
    std::vector<GivenValue> all;
    for (const Kt2DataItem& item : items) {
        const Field field {item.id, item.offset, item.length, item.type};
        const ConstBytes value = field_bytes({items, held}, field.id), other = shown.logic->value(field);
        // A value is taken when both states of the form have the field and differ in it, unless it
        // is typed already, locked by an option or only read. Different sizes mean that the field
        // isn't the same in both.
        if (value.size() == other.size() && !holds_the_same(field, value, other)
            && std::ranges::count(typed, field.id, [](const GivenValue& one) { return one.field.id; }) == 0
            && std::ranges::count(shown.archive.field_options, field.id, &FieldOption::field) == 0
            && !is_only_read(shown, field.id))
            all.push_back({field, {value.begin(), value.end()}});
    }
    return all;
}

// Those that the user may change, and that the text has something for. He is told of the others.
std::vector<Field> CardImport::fields_to_take(std::span<const Field> given, std::span<const Field> empty,
    ConstBytes record, ConstBytes stored, bool is_new)
{
    const Code key = key_field(archive).id;
    const auto is_empty
        = [&](const Field& field) { return std::ranges::count(empty, field.id, &Field::id) > 0; };
    std::vector<Field> taken_over;
    bool lacks_figures = false;
    for (const Field& field : given) {
        const bool is_local = local[field.offset];
        // In an existing card local fields are never taken. In a new one they are, if
        // takes_figures() allows it, but the field at offset 0 isn't.
        if (is_new ? field.offset == 0 || (is_local && !takes_figures()) : is_local) {
            const bool is_left_out = is_new ? !holds_nothing(field, field.in(record))
                                            : !is_empty(field) && !is_same(field, record, stored);
            // The exchange keeps it to one warning for a card, however many figures are left out,
            // and none comes when nothing would be lost.
            if (is_local && is_left_out && !leaves_figures && !std::exchange(lacks_figures, true))
                warn(warning::figures_need_movements, field.id);
            continue;
        }
        // An empty field says nothing about a new card, so the program's own value can stand. In
        // an existing card it goes on and empties what is stored.
        if (is_new && field.id != key && is_empty(field))
            continue;
        // The key is exempt from locks: a new card needs its code.
        const bool is_locked
            = field.id != key && std::ranges::count(archive.field_options, field.id, &FieldOption::field) > 0;
        if (!is_locked)
            taken_over.push_back(field);
        else if (!is_same(field, record, stored))
            warn(warning::field_is_locked, field.id);
    }
    return taken_over;
}

// What the text has as it is stored stays so, whatever follows from the rest: it is typed as well.
static std::vector<GivenValue> with_unchanged(
    std::span<const GivenValue> typed, std::span<const Field> wanted, const OpenCard& into)
{
    std::vector<GivenValue> all;
    for (const Field& field : wanted) {
        const auto differs
            = std::ranges::find(typed, field.id, [](const GivenValue& one) { return one.field.id; });
        // A field that doesn't differ takes its value from the card being typed into. One that the
        // card lacks has no bytes and is skipped.
        const ConstBytes value
            = differs == typed.end() ? ConstBytes(into.logic->value(field)) : differs->value;
        if (!value.empty())
            all.push_back({field, {value.begin(), value.end()}});
    }
    return all;
}

// Finds the card by its first key, works out which fields differ, and shows the wanted record in
// `wanted` to learn how its form holds them. These values are then typed into the real card by the
// take() that receives a function. Whatever settles the matter sooner, such as a refusal or no
// difference, ends it before a card is opened.
ImportOutcome CardImport::take(
    ConstBytes came, std::span<const Field> given, std::string_view text, std::span<const Field> empty)
{
    std::vector<std::byte> record(came.begin(), came.end());
    const Field key = key_field(archive);
    // Comes before the search: a code typed in small letters would otherwise miss the card that is
    // stored in capitals.
    for (const Field& field : given)
        as_typed(field, record);
    Found stored = find_by_first_key(archive, record);
    if (!stored.failure.ok())
        return refuse(stored.failure, text);
    const bool is_new = stored.id == 0;
    if (!is_new && may_lack_zeros)
        keep_zeros(given, stored.record, record);
    if (is_of_another(stored.id, record))
        return refuse(refusal::code_given_meanwhile, text, key.id);
    Code at = 0;
    // An error refuses the record, with the field and its stored value where `at` names one. A
    // positive answer ends it as unchanged, and 0 goes on with whatever the join has put into the
    // record.
    const Result joined = join ? join(record, given, is_new ? ConstBytes() : stored.record, at) : Result(0);
    if (!joined.ok())
        return refuse(joined, text, at, at != 0 && !is_new ? value_in_words(at, stored.record) : "");
    if (joined > 0)
        return settle(ImportOutcome::unchanged, 0, text);
    // Looks at the bytes as they came, since `record` may have been corrected by now, and counts
    // the fields whose correction brought them back to the stored value.
    rewritten += static_cast<int>(std::ranges::count_if(given, [&](const Field& field) {
        return is_rewritten(field, came, stored.record) && field.is_same(record, stored.record);
    }));
    if ((rights & (is_new ? right::create : right::modify)) == 0 || (is_new && archive.has_fixed_cards()))
        return refuse(refusal::not_permitted, text);
    const database::Archive& known = *database::find_archive(archive.code);
    // A card that is marked as deleted can come back only if this import restores cards, and it
    // takes the right to remove as well as the right to modify.
    comes_back = restores_cards && !is_new && is_deleted(known, stored.record);
    if (comes_back && (rights & right::remove) == 0)
        return refuse(refusal::not_permitted, text);
    std::vector<Field> wanted_fields = fields_to_take(given, empty, record, stored.record, is_new);
    std::vector<Field> differing = wanted_fields;
    if (is_new)
        differing.insert(differing.end(), set_by_join.begin(), set_by_join.end());
    else
        std::erase_if(differing, [&](const Field& field) { return is_same(field, record, stored.record); });
    // From here `before` is the card as it was and stored.record the card as wanted. The two must
    // not be mixed up: the form is shown first with the one, then with the other.
    std::vector<std::byte> before = stored.record;
    for (const Field& field : differing)
        field.copy(record, stored.record);
    if (!is_new && !differing.empty() && is_same_by_now(archive, stored.record, before))
        differing.clear();
    // Stays empty where the key may repeat or the text has none. Such cards take no part in the
    // search for repeated codes.
    const std::string code
        = database::key_of(*database::find_archive(archive.code), 1).repeats || stored::is_blank(key, record)
        ? std::string()
        : first_key(archive.code, record);
    // A deleted card goes on even without a difference, because coming back is a change in itself.
    if (!is_new && differing.empty() && !comes_back) {
        note_line(code, text);
        return settle(ImportOutcome::unchanged, 0, text);
    }
    if (stood_before(code, text, key.id))
        return ImportOutcome::refused;
    if (is_new && lines.contains(code))  // a check has stored nothing
        return settle(ImportOutcome::unchanged, 0, text);

    // A form may hold a field otherwise than its record, and each type of card has forms of its own.
    show_unattended(*wanted, stored.record);
    new_type = wanted->logic->type();
    // The program gives its own code to a new card only where the text has none.
    std::vector<GivenValue> typed;
    std::vector<Field> unshown;
    for (const Field& field : differing) {
        // A new card's code is taken from the record and not from the form. Without one nothing is
        // typed there.
        const bool is_key = is_new && field.id == key.id;
        if (is_key && stored::is_blank(field, record))
            continue;
        const ConstBytes shown = wanted->logic->value(field);
        const ConstBytes value = is_key && !shown.empty() ? field.in(ConstBytes(record)) : shown;
        // No bytes means that this form lacks the field: it can't be typed, and is copied into the
        // whole card later.
        if (value.empty())
            unshown.push_back(field);
        else
            typed.push_back({field, {value.begin(), value.end()}});
        // The code and the unshown fields go into `before` as well, so that the comparison in
        // shown_elsewhere() finds only what follows from the typed fields.
        if (is_key || value.empty())
            field.copy(record, before);
    }
    // This shows `before` in `wanted`, so the values in `typed` had to be collected first.
    for (GivenValue& one : shown_elsewhere(*wanted, before, typed)) {
        if (std::ranges::count(wanted_fields, one.field.id, &Field::id) == 0)
            wanted_fields.push_back(one.field);
        typed.push_back(std::move(one));
    }
    bool has_its_code = true;  // else the program has completed it
    const ImportOutcome done = take(stored.id, text, [&](OpenCard& into) {
        if (const std::int32_t refusal = check_unshown(unshown, record))
            return refusal;
        // Holds `record` and `unshown` by reference, so it may run only while this method does;
        // `record` is read anew further down.
        into.completes = [&](Card& whole) {
            for (const Field& field : unshown)
                field.copy(record, whole.bytes());
        };
        has_typed = false;
        // An existing card gets its unchanged fields typed too, or a value that follows from
        // another field could replace what the text says.
        const std::int32_t answer = type(into, is_new ? typed : with_unchanged(typed, wanted_fields, into));
        // Reports what couldn't be typed. Empty values are passed over, because nothing is lost
        // with them, and a locked field counts only if the typing succeeded and the card still
        // holds something else.
        for (const GivenValue& one : typed) {
            if (holds_nothing(one.field, one.value))
                continue;
            if (is_only_read(into, one.field.id))
                only_read.push_back(one);
            else if (!is_new && answer == 0 && !into.logic->allowed(one.field)
                && !holds_the_same(one.field, into.logic->value(one.field), one.value))
                warned.push_back({warning::field_is_locked, one.field.id});
        }
        // has_typed was reset just before, so it tells of this card alone. Unshown fields count as
        // a change because they go round the typing.
        stays_the_same = answer == 0 && !is_new && !has_typed && unshown.empty();
        // A form that doesn't show the key can't have changed it.
        const ConstBytes shown = into.logic->value(key);
        has_its_code = shown.empty() || holds_the_same(key, shown, key.in(ConstBytes(record)));
        return answer;
    });
    // The program has given the card another code than the text, so the stored record is read
    // back; its real code is the one to note.
    const bool is_completed
        = !has_its_code && taken != 0 && ZRTGetRecordFromRecID(archive.code, taken, record).ok();
    const std::string own_code = first_key(archive.code, record);
    // A refused card isn't noted here, and neither is one without a code that wasn't completed and
    // read back.
    if (done != ImportOutcome::refused && (is_completed || (has_its_code && !code.empty())))
        note_line(own_code, text);
    // Without this the next line for the same card would find an id above last_before and take it
    // for somebody else's.
    if (last_before && done == ImportOutcome::imported)
        own_codes.insert(own_code);
    return done;
}

// What somebody else has entered there stays: 0, or the first field that would change. What follows from
// others may.
static Code changed_locked_field(
    const archinfo& archive, const OpenCard& shown, ConstBytes stored, ConstBytes came)
{
    // A locked field that the form only reads is passed over, since it follows from others. The
    // first real difference is enough to refuse the card.
    for (const FieldOption& locked : archive.field_options) {
        const auto fields = archive.definition->fields;
        const auto field = std::ranges::find(fields, locked.field, &Field::id);
        if (field != fields.end() && !is_only_read(shown, field->id) && !is_same(*field, came, stored))
            return field->id;
    }
    return 0;
}

// Stores a card with its rows as it comes, without typing it in a form. Each check runs only while
// the result is still good, so the first refusal is the one reported.
ImportOutcome CardImport::take(
    Card& whole, const std::string& text, const std::function<Result()>& write_with_it)
{
    begin_batch();
    const Found stored = find_by_first_key(archive, whole.bytes());
    // Declared at this level to keep the card locked until the method returns, after the write.
    RecordLock lock;
    Result result = stored.failure;
    if (result.ok() && stored.id != 0)
        result = hold_card(archive.code, stored.id, lock);
    // Needs an existing card to compare with and a form that tells which fields are only read;
    // otherwise no field is held back.
    if (result.ok() && stored.id != 0 && wanted)
        refused.field = changed_locked_field(archive, *wanted, stored.record, whole.bytes());
    if (refused.field)
        result = refusal::not_permitted;
    const Field key = key_field(archive);
    // Numbered cards, and cards that come without lines, aren't looked at for repeated codes.
    const std::string code = line > 0 && !is_numbered(key) ? first_key(archive.code, whole.bytes()) : "";
    if (result.ok() && stood_before(code, text, key.id))
        return ImportOutcome::refused;
    if (result.ok())
        result = find_codes(archive.code, whole.bytes());
    for (int row = 1; result.ok() && row <= whole.rows(); ++row)
        result = find_codes(archive.definition->rows, whole.row(row));
    std::optional<Transaction> savepoint;
    // Needed only when something else must be stored together with the card: either both stay or
    // neither does. In a pass that only checks, write_with_it isn't called.
    if (result.ok() && write_with_it && pass == Writing::commit)
        savepoint.emplace();
    if (result.ok())
        result = RawDBXWriteFiles(whole, stored.id == 0, stored.id, pass);
    if (result.ok() && savepoint)
        result = write_with_it();
    if (result.ok() && savepoint)
        result = savepoint->commit();
    // Ends the savepoint before settle() deals with the outcome, also when it wasn't committed.
    savepoint.reset();
    if (result.ok())
        note_line(code, text);
    return settle(stored.id == 0 ? ImportOutcome::imported : ImportOutcome::changed, result, text);
}

// For work that stores by itself: `write` may change `done`, and its changes are committed only if
// it succeeds.
ImportOutcome CardImport::take(std::string_view text, const std::function<Result(ImportOutcome& done)>& write)
{
    begin_batch();
    Transaction savepoint;
    ImportOutcome done = ImportOutcome::imported;
    Result result = write(done);
    // Taken and reset in one step, so that the field of this refusal can't turn up with the next
    // one.
    refused.field = std::exchange(wrong_field, 0);
    if (result.ok())
        result = savepoint.commit();
    return settle(done, result, text);
}

// Decides first and deletes last. The result passes through the rights, the card's own rule,
// may_remove and ZRTAskDelete, and a pass that doesn't commit stops just before the deletion.
ImportOutcome CardImport::remove(ConstBytes record, std::string_view text)
{
    begin_batch();
    std::vector<std::byte> typed(record.begin(), record.end());
    const Field key = key_field(archive);
    as_typed(key, typed);
    const Found stored = find_by_first_key(archive, typed);
    // Covers the rest of the method, so that may_delete() answers with a code instead of waiting
    // for a person.
    const Unattended nobody;
    const bool may = (rights & right::remove) != 0 && !archive.has_fixed_cards();
    // The order matters: may_delete() needs the id of an existing card, so it comes after the
    // cases that have none.
    Result result = !may                  ? Result(refusal::not_permitted)
        : !stored.failure.ok()            ? stored.failure
        : is_of_another(stored.id, typed) ? Result(refusal::code_given_meanwhile)
        : stored.id == 0                  ? Result(database::code::nothing_found)
                                          : Result(get_extra_proc(archive.code)->may_delete(stored.id));
    if (may_remove && stored.id != 0 && pgmcode_is_ok(result).ok())
        if (const Result stays = may_remove(typed, stored.record, refused.field); stays != 0) {
            // 0 has let the deletion go on. Any other answer keeps the card: a good one counts as
            // unchanged, a bad one becomes the refusal, with the stored value of its field.
            if (stays.ok())
                return settle(ImportOutcome::unchanged, 0, text);
            refused.about = value_in_words(refused.field, stored.record);
            result = stays;
        }
    if (warns(result))
        warned.push_back({result.code, 0});  // a person would be asked
    if (pgmcode_is_ok(result).ok())
        result = ZRTAskDelete(archive.code, stored.id);
    if (result == database::code::nothing_found)
        asked.push_back("Manca: " + std::string(database::find_archive(archive.code)->name)
            + (is_numbered(key) ? "" : ' ' + stored::text(key.in(ConstBytes(typed)))));
    // Read before the deletion puts its own answer into `result`.
    const bool is_only_marked = result == others_need_it;
    if (result.ok() && pass == Writing::commit)
        result = dbx_do_deletefiles(archive, stored.id);
    // Adds 1 where the card was only marked because others need it, also in a checking pass, so
    // that its count foretells the real one.
    marked += result.ok() && is_only_marked;
    return settle(ImportOutcome::deleted, result, text);
}

}
