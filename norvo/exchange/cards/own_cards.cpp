/*
 * Takes one card at a time as read from a sheet and decides what its lines mean here: a stored
 * card, a changed one, a copy, a new one, or nothing to do. OwnCards::find looks by mark, then by
 * code or number, and hands over to take_copy, take_unknown or take_change, which fill in the
 * card, refuse it or return 0. The map `seen` links the calls: lines that reach a card already met
 * are a repeat if their hash is equal, and a copy otherwise. SheetMemory links one import to the
 * next: note_sheet writes what the sheet and the card said, and later comparisons start from that.
 * So find comes before the card is written and note_sheet after it.
 */
#include "norvo/exchange/cards/own_cards.h"

#include "common/arrivals.h"
#include "common/quotes.h"
#include "common/spreadsheets.h"
#include "common/transfers.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "kt4/base/text.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/cards/card_import.h"
#include "norvo/cards/open_card.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/card_reader.h"
#include "norvo/exchange/cards/copied_lines.h"
#include "norvo/exchange/cards/integrations.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/read_card.h"
#include "norvo/exchange/cards/rewritten_lines.h"
#include "norvo/exchange/cards/same_card.h"
#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/exchange/cards/till_receipts.h"
#include "norvo/exchange/cards/typed_card.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/exchange/cards/typed_lines.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "records/DBRQ.h"
#include "records/DBSN.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <ranges>
#include <set>
#include <utility>

namespace norvo {

// One refusal names the missing columns together. The set sorts them and drops repeats, and an
// empty set refuses nothing, so callers needn't ask first.
static void refuse_without(ReadCard& came, const std::set<std::string>& columns)
{
    std::string names;
    for (const std::string& column : columns)
        add_to_list(names, column);
    if (!columns.empty())
        came.refuse(refusal::column_missing, 0,
            (columns.size() == 1 ? "Manca la colonna: " : "Mancano le colonne: ") + names);
}

// Comes after OwnCards::find, which sets `own` and `is_typed`: without them a stored or typed card
// would be asked for the columns of its head too. Rows are looked through in either case.
void look_for_columns(ReadCard& came)
{
    std::set<std::string> missing;
    const auto look = [&](Code of, int variant, std::span<const Field> left_out) {
        for (const Code column : missing_columns(of, left_out))
            missing.insert(name_of_column(came.archive.code, variant, column));
    };
    if (!came.own && !came.is_typed)
        look(came.archive.code, 1, came.left_out.of_head);
    for (const auto& without : came.left_out.of_rows)
        look(came.archive.definition->rows, 2, without);
    refuse_without(came, missing);
}

std::string in_words(const Heading& heading)
{
    return heading.name + (heading.line.empty() ? "" : ", " + heading.line);
}

// Returns an empty text where the card can't be shown, so a message then ends after its "Scheda:
// ". `nobody` is declared before the card and therefore outlives it.
static std::string card_in_words(const archinfo& archive, std::int32_t number)
{
    const Unattended nobody;
    OpenCard card(archive);
    if (!card.show(number).ok())
        return {};
    return in_words(card.logic->heading());
}

void keep_rules_of_prices(ReadCard& came)
{
    const ConstBytes head = came.card.bytes();
    if (came.archive.code == DBCS::code) {
        const RecordView<DBCS::Stored> card(head);
        // The card that already has the partner or group may be the one being changed. With own
        // number 12, finding 12 passes and finding 15 refuses; a new card counts as 0, so whatever
        // is found refuses it. A blank field is let through, since a match on nothing means
        // nothing.
        const auto refuse_second = [&](const auto& field, const auto& known) {
            if (!card.blank(field) && known && known.id != (came.own ? came.own->number() : 0))
                came.refuse(refusal::has_discount_class, field.id,
                    "Scheda: " + card_in_words(came.archive, known.id));
        };
        refuse_second(DBCS::CScf, find_record(DBCS::by_partner(card[DBCS::CScf])));
        refuse_second(DBCS::CSgr, find_record(DBCS::by_group(card[DBCS::CSgr])));
    }
    if (came.archive.code == DBAC::code) {
        RecordRef<DBAC::Stored> card(came.card.bytes());
        // Only a new card whose sheet lacks this column gets the value worked out from ACfo; what
        // a sheet says, or a stored card has, stays.
        if (!came.own && !has_column(DBAC::proposed.offset, came.left_out.of_head))
            card.set(DBAC::proposed, card.blank(DBAC::ACfo));
        // Rows count from 1. Only a row at place 0 without a quantity gets 1; one with a quantity,
        // or at another place, stays as it came.
        for (int number = 1; number <= came.card.rows(); ++number)
            if (RecordRef<DBRQ::Stored> row(came.card.row(number));
                place_of(row.bytes()) == 0 && row.blank(DBRQ::quantity))
                row.set(DBRQ::quantity, 1);
    }
}

// Whether the card has its number is asked before make_draft, which may change the very bytes that
// tell it. The flag is set only if there was a number and the card is no longer final afterwards.
static void make_draft_of_issued(ReadCard& came)
{
    const Code archive = came.archive.code;
    const bool has_its_number = !lacks_its_number(archive, came.card.bytes());
    make_draft(archive, came.card);
    came.is_draft_of_issued = has_its_number && !is_final(archive, came.card.bytes());
}

// `memory` is built from the sum of `exported`, so `exported` has to stay declared before it in
// the class. The four arguments are held by reference and must outlive this object.
OwnCards::OwnCards(
    const archinfo& archive, CardReader& reader, CopiesInSheet& copies, Integrations& integrations)
    : archive(archive)
    , reader(reader)
    , copies(copies)
    , integrations(integrations)
    , exported(columns_of_cards(archive.code, Columns::all))
    , memory(archive.code, sum_of_columns(exported))
{
    exported.use_spreadsheets();
    // The callback holds `this`, so `copies` must not call it once this object is gone. The card
    // comes by value because drop_rows_of_others changes it, and the caller's lines have to stay
    // whole.
    copies.was_taken = [this](ReadCard came, Card& own) {
        if (came.refused || came.sum_of_lines.empty() || !can_be_compared(came)
            || drop_rows_of_others(came.archive, came.card, came.left_out))
            return false;
        return changes_of(came, own).look(memory.of(own.number(), came.sum_of_lines))
            == SheetChanges::Found::known;
    };
}

// Lines of an earlier version have other columns. Somebody may have taken out the one that tells the version.
bool OwnCards::can_be_compared(const ReadCard& came) const
{
    // Lines without a sum of columns can be compared. With one, they need a sum of lines as well,
    // and the columns must be those exported now; otherwise cells would be held against the wrong
    // columns.
    return came.sum.empty() || (!came.sum_of_lines.empty() && came.sum == sum_of_columns(exported));
}

SheetChanges OwnCards::changes_of(ReadCard& came, Card& own)
{
    return {archive, exported,
        {came.text, came.left_out.rows_of_others, *reader.types.with(came.sum), came.sum_of_lines,
            reader.mark_of_file()},
        own};
}

// Runs when the card is already written: the card read here is the new state, while came.own still
// holds the one from before. Both are needed to tell what this import changed from what had been
// changed here earlier.
Result OwnCards::note_sheet(ReadCard& came)
{
    if (!came.typed_mark.empty()) {
        // The number is kept under the text of the cells, where refuse_if_taken looks it up when
        // the same cells come again. The typed lines go to the memory as well, for
        // find_typed_before to recognise them after a correction.
        const std::int32_t number = came.card.number();
        const Result noted = remember(archive.code, came.of_cells, std::to_string(number));
        return noted.ok() ? memory.note_typed(
                   {{number, sum_of_card(archive.code, number)}, came.as_typed, reader.mark_of_file()})
                          : noted;
    }
    // A new card is noted only in an archive that numbers its cards. Returning 0 here means that
    // there is nothing to note, not that something failed.
    const bool is_known = came.own || is_numbered(key_field(archive));
    if (!is_known || !can_be_compared(came))
        return 0;
    const std::int32_t number = came.card.number();
    Card stored(archive);
    const Result read = DBXReadFiles(stored, number);
    if (!read.ok())
        return read;
    const std::vector<KnownLines> known = memory.of(number, came.sum_of_lines);
    SheetChanges changes = changes_of(came, stored);
    changes.look(known);
    // The sheet has been noted before, so this adds to what is known. The look at the former card
    // must come before hide_corrections, which works on the lines just before they are noted.
    if (!known.empty()) {
        KnownLines lines = changes.lines();
        if (came.own) {
            SheetChanges before = changes_of(came, *came.own);
            before.look(known);
            before.hide_corrections(lines);
        }
        return memory.note(number, came.sum_of_lines, lines);
    }
    if (came.sum_of_lines.empty())
        return 0;
    if (!came.own)
        return memory.note_first(number, came.sum_of_lines, changes.lines());
    // The first note for a card that was here already. It needs a sure starting point: if the card
    // no longer was as it had left, nobody knows what the sheet had started from, and nothing is
    // noted.
    const SheetChanges before = changes_of(came, *came.own);
    if (!before.is_as_it_left())
        return 0;
    const std::vector<LineCells> left = before.lines_here();
    // The state that left stands on both sides of the first note, as sheet and card agreed then.
    // The present lines follow as a second note, and only if the first one succeeded.
    const Result noted = memory.note_first(number, came.sum_of_lines, {left, left});
    return noted.ok() ? memory.note(number, came.sum_of_lines, changes.lines()) : noted;
}

// A blank day in the sheet doesn't count as another one, and neither does a difference in archives
// whose day isn't looked at here.
static bool is_of_another_day(ReadCard& came, Card& there)
{
    const Code archive = came.archive.code;
    if (!trade_fields_of(archive) && archive != DBPN::code && archive != DBMV::code)
        return false;
    const Field day = day_of_card(archive);
    return !stored::is_blank(day, came.card.bytes()) && !day.is_same(came.card.bytes(), there.bytes());
}

// Each with its place, in order.
static std::vector<std::string> cells_in(const std::vector<LineCells>& lines)
{
    // A cell becomes its line's place, its column and its text: the line "2", "", "pane", "5"
    // gives "2 2 pane" and "2 3 5". Equal texts in different places thus stay different. The
    // result is sorted because is_nearly intersects two such lists, which works on sorted ranges
    // only.
    std::vector<std::string> cells;
    for (const LineCells& line : lines)
        for (std::size_t column = 1; column < line.size(); ++column)
            if (!line[column].empty())
                cells.push_back(line[0] + ' ' + std::to_string(column) + ' ' + line[column]);
    std::ranges::sort(cells);
    return cells;
}

static bool is_nearly(const std::vector<std::string>& cells, const std::vector<std::string>& others)
{
    std::vector<std::string_view> same;
    std::ranges::set_intersection(cells, others, std::back_inserter(same));
    // At least half of the longer list must be shared. Of 4 and 6 cells, 3 in common are enough (6
    // >= 6) and 2 are not (4 < 6). Measuring by the longer one keeps a short card from resembling
    // a long one that merely contains it.
    return 2 * same.size() >= std::max(cells.size(), others.size());
}

// Of the cards that people have typed into sheets, those whose lines aren't in this one as they were. It may
// be that sheet. Under another name it has at least half of that one's rows, and these say whose they are:
// an order's may be those of two customers.
void OwnCards::find_typed_before()
{
    // Filled before the search, so that an empty result also counts as done and the search runs
    // once for this object. Cards noted later in the same import don't join the list.
    typed_before.emplace();
    struct Rows {
        std::size_t all = 0;
        std::size_t here = 0;
    };
    // Rows are added up per file over its cards before one is judged, hence the two passes. The
    // first line of a card isn't counted. With 10 rows in a file, 5 found here are enough for it
    // to be the same sheet, and 4 are not.
    std::map<std::string, Rows> of_files;
    const std::vector<SheetMemory::Typed> typed = memory.typed();
    for (const SheetMemory::Typed& one : typed)
        for (const LineCells& row : one.lines | std::views::drop(1)) {
            ++of_files[one.file].all;
            of_files[one.file].here += copies.has_all({row});
        }
    for (const SheetMemory::Typed& one : typed) {
        const bool is_same_file = one.file == reader.mark_of_file();
        const Rows& rows = of_files[one.file];
        const bool may_be_corrected
            = archive.code == DBPN::code && rows.here > 0 && 2 * rows.here >= rows.all;
        if ((is_same_file || may_be_corrected) && !copies.has_all(one.lines))
            typed_before->push_back({one.card, cells_in(one.lines), is_same_file});
    }
}

// Whoever sees his mistake after the import puts it right where he has typed the card. With another day its
// lines are those of another one.
OwnCards::TypedBefore* OwnCards::card_before_correction(ReadCard& came)
{
    if (!typed_before)
        find_typed_before();
    const std::vector<std::string> cells = cells_in(came.as_typed);
    // The cheap tests come first, as a card is read only when its cells are nearly the same. One
    // whose mark still has lines in this sheet stands there itself and wasn't corrected. The
    // pointer goes into `typed_before`, which lives as long as this object.
    for (TypedBefore& typed : *typed_before) {
        Card there(archive);
        std::string mark;
        if (const std::int32_t number = typed.card.number; !seen.contains(number)
            && is_nearly(typed.cells, cells) && DBXReadFiles(there, number).ok()
            && !is_of_another_day(came, there) && mark_of(archive.code, number, mark).ok()
            && !copies.has_lines_of(mark))
            return &typed;
    }
    return nullptr;
}

// A colleague may have got the same sheet, or somebody has saved it under another name. Where the card stands
// in the file its lines were copied once more.
void OwnCards::refuse_if_taken(ReadCard& came)
{
    if (came.refused || came.typed_mark.empty())
        return;
    // A correction in the same file is refused at once. One from another file has to wait until it
    // is clear that these very cells haven't been taken before.
    TypedBefore* const corrected = card_before_correction(came);
    if (corrected && corrected->is_of_this_file)
        return came.refuse(
            refusal::corrected_in_sheet, 0, "Scheda: " + card_in_words(archive, corrected->card.number));
    // Where nothing is remembered the text is empty and atoi gives 0. The lines also go on if the
    // remembered card is gone, its mark can't be read, or the sheet has lines with that mark.
    const std::int32_t number = std::atoi(remembered(archive.code, came.of_cells).c_str());
    std::string mark;
    Card there(archive);
    if (number == 0 || !DBXReadFiles(there, number).ok() || !mark_of(archive.code, number, mark).ok()
        || copies.has_lines_of(mark)) {
        // The exchange leaves an empty card in the list, so that two sets of lines don't both
        // replace the same former card.
        if (corrected)
            came.replaces = std::exchange(corrected->card, {});
        return;
    }
    came.refuse(refusal::came_in_another_file, 0, "C'è già: " + card_in_words(archive, number));
}

// All else is as it is here.
static void take_changes(ReadCard& came, const SheetChanges& changes)
{
    changes.take(came.card);
    // The card is now the stored one with the changed cells in it, and its number of rows may
    // differ from the sheet's. Each row therefore gets an empty list: nothing is left out any
    // more.
    came.left_out.of_rows.assign(static_cast<std::size_t>(came.card.rows()), {});
    if (!changes.touches_lots_or_shares()) {
        came.lots.clear();
        came.shares.clear();
    }
}

// A new year and the definitive prints mark entries, which says nothing. Nor does a column that was left out.
static bool says_something_else(ReadCard& came, Card& own)
{
    // Works on a copy, in which the fields that don't matter are set to the stored ones before
    // comparing. With 3 stored rows and 4 in the sheet only rows 1 to 3 are evened out; the extra
    // one still makes a difference.
    Card entry = came.card;
    keep_what_is_here(came.archive, own, entry, came.left_out);
    DBPN::flags.copy(own.bytes(), entry.bytes());
    DBPN::year.copy(own.bytes(), entry.bytes());
    for (int row = 1; row <= std::min(own.rows(), entry.rows()); ++row) {
        DBRN::flags.copy(own.row(row), entry.row(row));
        DBRN::year.copy(own.row(row), entry.row(row));
    }
    return !holds_the_same(came.archive, own, entry);
}

// Only what somebody has changed in the sheet comes from there.
bool OwnCards::changes_something(ReadCard& came, Card& own)
{
    // True sends the card on to be filled in and taken, and a refused one too, so that the refusal
    // gets reported. False ends it in take_change with 0.
    if (!can_be_compared(came))
        return true;
    Card* const before_its_purchase = integrations.as_it_was(own.number());  // which this sheet has changed
    // If this import has already changed the card through its purchase, the sheet is compared with
    // the state before that. Otherwise our own change would look like somebody's correction.
    SheetChanges changes = changes_of(came, before_its_purchase ? *before_its_purchase : own);
    if (changes.is_as_it_left() && is_untouched(came))
        return true;
    std::vector<KnownLines> lines = memory.of(own.number(), came.sum_of_lines);
    forget_emptied_cells(archive.code, exported, reader.mark_of_file(), lines);
    switch (changes.look(lines)) {
    case SheetChanges::Found::as_it_reads:
        return true;
    case SheetChanges::Found::some_cells:
        take_changes(came, changes);
        return true;
    case SheetChanges::Found::unclear:
        came.refuse(refusal::changed_here_too, changes.changed_twice());
        return true;
    case SheetChanges::Found::known:
        ++known;
        break;
    case SheetChanges::Found::nothing:
        // The accountant may have corrected it in his copy of the archive.
        if (archive.code == DBPN::code && lines.empty() && !before_its_purchase
            && says_something_else(came, own)) {
            came.refuse(refusal::entry_differs);
            return true;
        }
        ++(before_its_purchase ? known : changed_here);
        break;
    }
    // A card that ends here isn't taken, so its lines are put into `seen` now. The same lines
    // further down are then a repeat, and different ones a copy.
    seen[own.number()] = hash_of(came);
    return false;
}

// Asked before a removal. Without a sum of lines, or with other columns, nothing can be told and
// the answer is no. A card that differs from how it left still counts as unchanged if it reads as
// the sheet does or in a way the memory knows.
bool OwnCards::is_changed_since_left(ReadCard& came, Card& own)
{
    if (came.sum_of_lines.empty() || !can_be_compared(came))
        return false;
    SheetChanges changes = changes_of(came, own);
    if (changes.is_as_it_left())
        return false;
    const SheetChanges::Found found = changes.look(memory.of(own.number(), came.sum_of_lines));
    return found != SheetChanges::Found::as_it_reads && found != SheetChanges::Found::known;
}

// The file of a till that a person takes in: it may come once more by itself, or after a restore.
Result OwnCards::take_as_new(ReadCard& came)
{
    if (checked.contains(came.text)) {
        ++known;
        return 0;
    }
    const Result here = came.mark.empty() ? receipt_like(archive.code, came.card) : Result(0);
    if (!here.ok())
        return here;
    const bool has_mark = !came.mark.empty()
        || (here > 0 && !find_record(DBSN::by_internal_number(here.code)).missing());  // who says the same
    if (has_mark)
        return 1;
    // Only lines without a mark and without a stored receipt like them get here. `here` is 0 for
    // new ones; above 0 it is the number of a receipt that no longer exists, which was_deleted
    // passes on.
    came.mark = mark_of_receipt(archive.code, came.card, Kept::where_made);
    came.is_made_here = true;
    came.was_deleted = here;
    return 1;
}

// Where the file left from another copy of this archive its marks are unknown here: the card that was issued
// with the number of these lines, and says most of the same. 0: none.
static std::int32_t original_by_issue(ReadCard& came)
{
    const Code archive = came.archive.code;
    const std::int32_t number = other_with_number(archive, came.card.bytes(), 0);
    Card there(came.archive);
    const bool is_like = number != 0 && DBXReadFiles(there, number).ok()
        && same_fields(archive, there.bytes(), came.card.bytes()) > 0;
    return is_like ? number : 0;
}

// Lines for a party that has a card here, without a name or with that of another card: they were copied from
// lines for that one, which `other` gets.
static bool lack_own_name(ReadCard& came, std::string* other = nullptr)
{
    const TradeFields* const fields = trade_fields_of(came.archive.code);
    if (!fields)
        return false;
    const ConstBytes head = came.card.bytes();
    const auto own = find_record(DBCF::by_code(stored::text(fields->head.party.in(head))));
    const std::string name = stored::text(fields->head.address.name.in(head));
    // Three ends in one: no card for the party gives false, a party with a card but no name in the
    // lines gives true, and the party's own name, upper or lower case aside, gives false. Past
    // this point the name is a different one, and it counts only if another card has it.
    if (!own || name.empty() || folded(own[DBCF::CFDE]) == folded(name))
        return own && name.empty();
    const auto named = find_record(DBCF::by_name(name));
    if (named && other)
        *other = named[DBCF::CFCD];
    return static_cast<bool>(named);
}

// What the other party's card brings, or nobody has filled in, is as that of their own says.
static void leave_terms_to_party(ReadCard& came)
{
    std::string other;
    if (!lack_own_name(came, &other))
        return;
    const OfHead& head = trade_fields_of(came.archive.code)->head;
    // `theirs` is what one would get by typing these rows for the other party on the same day and
    // of the same type. Comparing with it shows which fields were merely brought along by that
    // party's card.
    Card blank(came.archive), theirs(came.archive);
    head.type.copy(came.card.bytes(), theirs.bytes());
    head.date.copy(came.card.bytes(), theirs.bytes());
    stored::put_text(head.party.in(theirs.bytes()), other);
    theirs.take_rows_of(came.card);
    if (!other.empty() && type_card(SheetCard::typed, came.archive, blank, theirs).refused != 0)
        return;
    // If the other party's card gives 60 for a field and the lines say 60, it is blanked and
    // filled again for the right party; if they say 30, somebody chose that and it stays. Without
    // another party `theirs` has nothing typed in, so equal fields are those nobody filled in.
    for (const Field& field : database::find_archive(came.archive.code)->fields)
        if (field.offset > database::card_header::rows.offset && field.id != head.type.id
            && field.id != head.date.id && is_same(field, theirs.bytes(), came.card.bytes()))
            field.copy(blank.bytes(), came.card.bytes());
    came.is_typed = true;
    type_lines(SheetCard::typed, blank, came);
}

// The card from whose lines these were copied, if it is here: by its mark, its number, or the one that it
// was issued with.
Result OwnCards::follow_original_of(ReadCard& came)
{
    // A mark decides alone. Without one the number in the lines is tried, then an original in the
    // same file if the number was emptied, and last a card issued with the same number.
    Result number = came.mark.empty() ? Result(came.number) : card_with_mark(archive.code, came.mark);
    bool is_copy = false;
    if (came.mark.empty() && has_emptied_number(came) && !lacks_what_cards_fill(came)) {
        number = copies.original_in_file(came);
        is_copy = number > 0;
    }
    if (number == 0 && came.mark.empty())
        number = other_with_number(archive.code, came.card.bytes(), 0);
    // An original that has already come in this file makes these lines its copy, since one card
    // can't be meant twice.
    is_copy |= seen.contains(number);
    // Passes failures on and turns the rest into 0: -3 stays -3, while card 12 that isn't an
    // original gives 0.
    if (number <= 0 || !is_copy)
        return std::min(number.code, 0);
    Card original(archive);
    const Result read = DBXReadFiles(original, number);
    if (read.ok())
        follow_original(came, original);
    return read == database::code::key_not_found ? Result(0) : read;
}

// The lines of a till have no marks. Where it has numbered two of a day alike they keep their order.
std::int32_t OwnCards::find_receipt(RecordView<DBSN::Stored> came) const
{
    // Takes the first receipt of that day, number and till that hasn't been met yet. With two
    // numbered 7, the first lines get the first and the next lines the second. Third lines get the
    // second again, and find then sees that it was met before.
    std::int32_t found = 0;
    if (came[DBSN::number] == 0)
        return found;
    for (const auto& receipt : scan(DBSN::by_date(came[DBSN::date], came[DBSN::number])))
        if (receipt[DBSN::till] == came[DBSN::till]) {
            found = receipt[DBSN::internal_number];
            if (!seen.contains(found))
                break;
        }
    return found;
}

// Agreements are known by their codes: lines with another one are another card, whatever they were copied
// from.
static std::int32_t card_with_code_of(const archinfo& archive, ConstBytes head)
{
    const Field code = key_field(archive);
    std::int32_t card = 0;
    // The code that was found is compared with the one asked for, so that a neighbouring record
    // never passes for this card.
    std::vector<std::byte> found(head.size());
    return ZRTGetArchDataFromKey(archive.code, 1, code.in(head), found, &card).ok()
            && code.is_same(found, head)
        ? card
        : 0;
}

// A spreadsheet has made 26 of 0026. The mark tells whose code that is.
void OwnCards::give_back_code(ReadCard& came, std::int32_t marked)
{
    const Field code = key_field(archive);
    if (Card own(archive); DBXReadFiles(own, marked).ok())
        keep_texts({&code, 1}, own.bytes(), came.card.bytes());
}

// Its mark says so, or the memory of what has left: another archive's card may have the number of a deleted
// one. Receipts have no desk at which that could be.
bool OwnCards::had_left(const ReadCard& came)
{
    if (archive.code == DBSN::code)
        return false;
    if (came.was_deleted != 0)
        return true;
    Card there(archive);
    // The memory outlasts the card: a number with no card, but with these lines noted for it,
    // belongs to one that left from here and was deleted since.
    return came.number != 0 && !DBXReadFiles(there, came.number).ok()
        && !memory.of(came.number, came.sum_of_lines).empty();
}

Result OwnCards::leave_deleted(ReadCard& came)
{
    // Ties the mark to its number although no such card is there. When the same lines come again,
    // find gets the number from the mark, finds no card and counts them as deleted.
    ++deleted_here;
    const std::string& mark = copies.mark_of_typed(came);
    return mark.empty() ? Result(0) : note_marked_card(archive.code, number_of_mark(mark), mark);
}

// True: it is here as the sheet has it, which tells neither its mark nor its internal number. Where the sheet
// says something else nobody can tell whether it is that one: a day may have several that aren't confirmed.
bool OwnCards::is_here_by_number(ReadCard& came)
{
    if (came.refused || !came.mark.empty() || has_column(key_field(archive).offset, came.left_out.of_head))
        return false;
    // Each candidate fills the gaps of came.card with its own values, so each has to start from
    // the lines as they were read. They are put back at the end, unless one matched and nothing
    // more is done with them.
    Card read = came.card;
    std::int32_t alike = 0;
    for (const std::int32_t number : cards_told_by(archive.code, read.bytes(), came.left_out.of_head)) {
        Card own(archive);
        if (seen.contains(number) || !DBXReadFiles(own, number).ok())
            continue;
        came.card = read;
        keep_what_is_here(archive, own, came.card, came.left_out);
        keep_figures(own, came, reader.types);
        if (holds_the_same(archive, own, came.card))
            return true;
        // Lines that carry an issued number and still differ from the card found are refused.
        // Without such a number it is only a warning, and the lines go on as a new card.
        if (!stored::is_blank(issued_number(archive.code), read.bytes()))
            came.refuse(refusal::document_typed_here);
        alike = number;
    }
    if (alike != 0 && !came.refused)
        came.told_of_cells.emplace_back(
            warning::draft_of_same_day, "C'è già: " + card_in_words(archive, alike));
    came.card = std::move(read);
    return false;
}

// Somebody has made a new card of the lines of another one, which may not be here.
Result OwnCards::take_copy(ReadCard& came, Card* original, bool removes)
{
    // Comes when the lines reach a card already met with other text, or bear the signs of a copy.
    // The original may be null; then a final card becomes a draft, and what came from another
    // party is filled in anew.
    const std::string& typed_mark = copies.mark_of_typed(came);
    const Field key = key_field(archive);
    if (original && !is_numbered(key) && key.is_same(original->bytes(), came.card.bytes()))
        came.refuse(refusal::code_stands_twice, key.id);
    if (original && !came.refused)
        follow_original(came, *original);
    if (!original && !came.refused) {
        if (is_final(archive.code, came.card.bytes()))
            make_draft_of_issued(came);
        leave_terms_to_party(came);
    }
    if (!typed_mark.empty() && has_column(key.offset, came.left_out.of_head))
        put_cell(came, key.id, {});  // its log still tells what it was copied from
    else if (!typed_mark.empty())
        forget_original(came);
    // The original's mark goes before take_as_new, which gives a new one only where there is none.
    // typed_mark has to be set before refuse_if_taken, which passes over lines without it.
    came.mark.clear();
    came.typed_mark = typed_mark;
    if (!removes)
        refuse_if_taken(came);
    return take_as_new(came);
}

// The lines mean no card that is here: `deleted` had their mark.
Result OwnCards::take_unknown(ReadCard& came, std::int32_t deleted, bool removes)
{
    if (came.mark.empty())
        came.typed_mark = copies.mark_of_typed(came);
    if (!removes)
        refuse_if_taken(came);
    // Asked before anything is filled in, because it compares what the sheet says. Later steps add
    // values that would make a card already here look different.
    if (!removes && is_here_by_number(came)) {
        ++known;
        return 0;
    }
    came.was_deleted = deleted;
    came.had_left = !removes && had_left(came);
    if (const Result followed = came.refused || removes ? Result(0) : follow_original_of(came);
        !followed.ok())
        return followed;
    if (!came.refused && !removes && was_typed(came)) {
        Card blank_card(archive);
        came.is_typed = true;
        // Only here does a card ask for a number of its own kind: for this archive and a blank
        // number. The others without their number become drafts below.
        came.takes_quote_number
            = archive.code == DBOF::code && stored::is_blank(DBOF::number, came.card.bytes());
        type_lines(SheetCard::typed, blank_card, came);
    }
    if (archive.code != DBOF::code && lacks_its_number(archive.code, came.card.bytes()))
        make_draft(archive.code, came.card);
    return take_as_new(came);
}

// `own` is the card as stored. Returns 0 when there is nothing to write; otherwise it ends up in
// came.own, where note_sheet needs it as the state before the change.
Result OwnCards::take_change(ReadCard& came, Card own, bool is_another, bool removes)
{
    if (!came.refused) {
        std::set<std::string> missing;
        // The number leads to a card that doesn't look like the lines. If the sheet has no key
        // that could tell them apart, the missing column is named; if it has one, the number
        // belongs to another card.
        if (is_another && told_keys(*database::find_archive(archive.code), came.left_out).empty())
            missing.insert(MGetString(text_id::XQMK));
        else if (is_another)
            came.refuse(refusal::another_card_has_number);
        if (const Code places = column_of_places(archive, own, came.card, came.left_out);
            places != 0 && !removes && !came.refused)
            missing.insert(name_of_column(archive.code, 2, places));
        refuse_without(came, missing);
    }
    came.mark.clear();  // it has its own
    database::set_card_number(came.card.bytes(), own.number());
    if (removes && !came.refused && is_changed_since_left(came, own))
        came.refuse(refusal::changed_since_left);
    if (!removes && !came.refused) {
        rewritten += count_rewritten(archive, own, came.card);
        if (!changes_something(came, own))
            return 0;
    }
    if (!came.refused && !came.sum_of_lines.empty())
        keep_codes(archive, own, came.card, came.left_out);
    if (!removes && !came.refused) {
        keep_issue(archive.code, own, came.card.bytes());
        keep_what_is_here(archive, own, came.card, came.left_out);
        if (archive.code == DBPN::code)
            find_lines(own, came.card);
        // Kept after the gaps are filled from the stored card and before figures are worked out,
        // so that what the sheet said stays apart from what follows from it.
        came.as_read = came.card;
        if (can_be_typed(archive.code))
            keep_figures(own, came, reader.types);
        if (!holds_the_same(archive, own, came.card))
            keep_locked_cells(came, own);
        if (archive.code == DBPN::code)
            follow_entry(came, own, integrations);
        else if (!holds_the_same(archive, own, came.card))
            type_lines(SheetCard::changed, own, came);
    }
    came.takes_quote_number = false;
    // Moved last, since the steps above still compare with it.
    came.own.emplace(std::move(own));
    return 1;
}

Result OwnCards::find(ReadCard& came, bool removes)
{
    came.is_made_by_another |= drop_rows_of_others(archive, came.card, came.left_out);
    if (came.is_made_by_another) {
        ++made_by_others;
        return 0;
    }
    // Once its own lines are changed so they may say what a copy has said before.
    const Result own_mark = came.mark.empty() ? Result(0) : card_with_mark(archive.code, came.mark);
    if (!own_mark.ok())
        return own_mark;
    // The mark may be known while its card is gone. Lines of such a card, changed and not typed
    // here, are a copy if their issued number or another party's name points to a different card.
    const bool is_here = exists(archive.code, own_mark);
    // Its original's line may be gone from the sheet.
    came.is_copy |= !removes && !is_here && !came.sum_of_lines.empty() && !is_untouched(came)
        && !is_typed_here(archive.code, came.card.bytes())
        && (original_by_issue(came) != 0 || lack_own_name(came));
    const std::string& typed_mark = copies.mark_of_typed(came);
    const bool may_be_copy = !typed_mark.empty() && (came.is_copy || seen.contains(own_mark) || !is_here);
    Result marked = may_be_copy ? card_with_mark(archive.code, typed_mark) : Result(0);
    // The mark of a copy made from its lines isn't known here yet, so this copy hasn't been taken
    // before.
    const bool is_new_copy = came.is_copy && marked == 0;
    Card own(archive);
    // These lines were made into a card in an earlier import. Whether it still stands or was
    // deleted, they must not make it again or overwrite it; only the counts tell the two apart.
    if (marked > 0 && !removes) {  // it has its own life by now
        const Result there = DBXReadFiles(own, marked);
        if (!there.ok() && there != database::code::key_not_found) {
            came.refused = there;
            return 1;
        }
        seen[marked] = hash_of(came);
        ++(there.ok() ? known : deleted_here);
        return 0;
    }
    // Reached only for a removal: the card meant is the one made of these lines, so the original's
    // mark gives way to the copy's.
    if (marked > 0) {
        forget_original(came);
        came.mark = typed_mark;
        add_mark(came, reader.types, came.mark);
    } else if (marked == 0 && is_numbered(key_field(archive))) {
        marked = own_mark;
    }
    if (!marked.ok())
        return marked;
    const bool is_known_by_code = !is_numbered(key_field(archive));
    // Must come before the search by code below: with 26 for 0026 that search would miss the card.
    if (is_known_by_code && own_mark > 0 && !came.is_copy)
        give_back_code(came, own_mark);
    // The mark goes first, then the code, and only then the number in the lines. A mark that is
    // unknown here gives 0 and not that number, which in another archive may belong to a different
    // card.
    const std::int32_t number = marked > 0 ? marked.code
        : is_known_by_code                 ? card_with_code_of(archive, came.card.bytes())
        : !came.mark.empty()               ? 0
        : archive.code == DBSN::code       ? find_receipt(RecordView<DBSN::Stored>(came.card.bytes()))
                                           : came.number;
    Result read = number != 0 ? DBXReadFiles(own, number) : Result(database::code::key_not_found);
    if (!read.ok() && read != database::code::key_not_found) {
        came.refused = read;
        return 1;
    }
    // The original's own mark is unknown, but its issued number may lead to it. Only `read` and
    // `own` change; `number` stays as the lines have it for the search in `seen`.
    if (!read.ok() && is_new_copy)
        if (const std::int32_t original = original_by_issue(came))
            read = DBXReadFiles(own, original);
    const auto before = seen.find(number);
    // The same card with the same text is a repeat. With a different text it is a copy, as the
    // first lines already stand for the card itself.
    if (before != seen.end() && before->second == hash_of(came)) {
        ++known;
        return 0;
    }
    if (before != seen.end() || is_new_copy)
        return take_copy(came, read.ok() ? &own : nullptr, removes);
    if (!read.ok() && came.integrates != 0
        && is_done_with(database::EntryHead(came.card.bytes()), came.integrates)) {
        ++known;
        return 0;
    }
    // Only a number that came from a mark tells that a card was deleted. One from the lines may
    // never have been a card here, so 0 is passed on.
    if (!read.ok())
        return take_unknown(came, marked > 0 ? number : 0, removes);
    // A mark or a code proves which card it is. A bare number doesn't, so the contents have to
    // agree as well.
    const bool is_another
        = marked == 0 && !is_known_by_code && !is_same_card(archive, own, came.card, came.left_out);
    if (!is_another && is_made_by_another(archive.code, own.bytes())) {
        ++made_by_others;
        return 0;
    }
    return take_change(came, std::move(own), is_another, removes);
}

}
