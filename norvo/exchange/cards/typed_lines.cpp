/*
 * Turns what a sheet said into a card as typing it would have made it, and leaves refusals and
 * warnings in the ReadCard. Most cards pass through type_lines, which checks the year and then
 * hands a new entry, a movement or a trade card to its own typing. Copied lines come there by
 * follow_original, except those of an entry, and stored entries go through follow_entry. Typing
 * rewrites the card in place, so whatever must be compared with the sheet is copied before it.
 * is_as_stored tries the same typing on a copy and looks only at whether a difference is left.
 */
#include "norvo/exchange/cards/typed_lines.h"

#include "common/arrivals.h"
#include "common/upkeep.h"
#include "database/archive.h"
#include "database/card_header.h"
#include "database/exchanged_cards.h"
#include "kt4/base/text.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/card_year.h"
#include "norvo/exchange/cards/copied_lines.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/locked_cells.h"
#include "norvo/exchange/cards/same_card.h"
#include "norvo/exchange/cards/typed_entries.h"
#include "norvo/exchange/cards/typed_movement.h"
#include "norvo/exchange/cards/typing.h"
#include "records/DBAQ.h"
#include "records/DBDF.h"
#include "records/DBMV.h"
#include "records/DBOF.h"
#include "records/DBOR.h"
#include "rules/due_dates.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace norvo {

// Else it is refused for that.
static bool has_its_year(const ReadCard& came)
{
    // put_in_year gets the bytes of a copy, since this only asks: 0 says that the day can be
    // taken.
    Card card = came.card;
    return put_in_year(came.archive.code, card.bytes()) == 0;
}

static Code place_field(Code archive)
{
    // Found by its offset, as its id depends on the archive. The result is used without a check,
    // so the archive's rows must have a field at that offset.
    const auto fields = database::find_archive(getnamedarchinfo(archive)->definition->rows)->fields;
    return std::ranges::find(fields, database::row_header::place.offset, &Field::offset)->id;
}

static bool names_missing_code(const archinfo& archive, Card& card)
{
    // The head is asked first, and the rows only if nothing is missing there.
    const auto& rows = card.all_rows();
    return missing_code(archive.code, card.bytes()) != 0 || std::ranges::any_of(rows, [&](const auto& row) {
        return missing_code(archive.definition->rows, row) != 0;
    });
}

static void tell_of_kept_cells(ReadCard& came, Card& former, Card& read)
{
    // `read` is the card before typing and `came.card` the one after it. In a copy, a cell blank
    // in `read` gets what typing has put there, so it no longer differs and isn't told as kept.
    if (came.copied_from != 0)  // whoever empties its number or its totals leaves them to the card
        for (const Field& field : database::find_archive(came.archive.code)->fields)
            if (stored::is_blank(field, read.bytes()))
                field.copy(came.card.bytes(), read.bytes());
    std::string cells;
    const auto kept = drop_cells_not_taken(came.archive, former, read, came.card);
    for (const KeptCell& cell : kept) {
        add_to_list(cells, cell.name);
        std::erase(came.cut, cell.field);  // nothing of its text has come in
    }
    if (kept.empty())
        return;
    // One warning names all cells, however many there are.
    came.told_of_cells.emplace_back(
        warning::field_is_locked, (kept.size() == 1 ? "Campo: " : "Campi: ") + cells);
}

static void type_into_movement(SheetMovement as, Card& former, ReadCard& came)
{
    // type_movement writes into came.card, and the comparison at the end needs the sheet's own
    // words.
    Card read = came.card;
    const TypedMovement typed = type_movement(as, former, came.card);
    // Only for a newly typed movement does a refusal give way to a missing code; a changed or
    // copied one is refused either way.
    if (typed.refused != 0 && (as != SheetMovement::typed || !names_missing_code(came.archive, came.card)))
        came.refuse(typed.refused, typed.field);
    if (typed.warning != 0)
        came.told_of_cells.emplace_back(typed.warning, "");
    if (typed.refused == 0)
        tell_of_kept_cells(came, former, read);
}

Field day_of_card(Code archive)
{
    // Whatever is neither an entry nor a movement must be a trade archive, as its fields are used
    // without a check.
    return archive == DBPN::code ? DBPN::date
        : archive == DBMV::code  ? DBMV::date
                                 : trade_fields_of(archive)->head.date;
}

void type_lines(SheetCard as, Card& former, ReadCard& came)
{
    // A new card without a day skips the year check and is typed without a year at work; a changed
    // or copied one has to pass the check.
    const bool lacks_day
        = as == SheetCard::typed && stored::is_blank(day_of_card(came.archive.code), came.card.bytes());
    if (came.refused != 0 || (!lacks_day && !has_its_year(came)))
        return;
    // With a missing code an entry isn't typed at all, while the cards further down are typed and
    // only their refusal is held back.
    if (came.archive.code == DBPN::code && !names_missing_code(came.archive, came.card))
        came.take_typed(type_new_entry(came.card));
    if (!can_be_typed(came.archive.code))
        return;
    // Stays in place until the function returns, so the typing runs under it. A changed card takes
    // the year of its stored day: a document of 30 December that the sheet moves to 2 January is
    // typed in the old year.
    std::optional<YearAtWork> year;  // orders and quotes outlive theirs
    if (const ConstBytes head = (as == SheetCard::changed ? former : came.card).bytes();
        came.archive.code == DBDF::code && !lacks_day)
        year.emplace(RecordView<DBDF::Stored>(head)[DBDF::date]);
    else if (came.archive.code == DBMV::code && !lacks_day)
        year.emplace(RecordView<DBMV::Stored>(head)[DBMV::date]);
    if (came.archive.code == DBMV::code)
        return type_into_movement(as == SheetCard::typed ? SheetMovement::typed
                : as == SheetCard::copied                ? SheetMovement::copied
                                                         : SheetMovement::changed,
            former, came);
    Card read = came.card;
    const TypedCard typed = type_card(as, came.archive, former, came.card);
    // Unlike with movements, a missing code holds the refusal back for changed and copied cards
    // too.
    if (typed.refused != 0 && !names_missing_code(came.archive, came.card))
        came.refuse(typed.refused, typed.field);
    for (const std::string& question : typed.asked)
        came.told_of_cells.emplace_back(warning::left_as_in_sheet, question);
    if (typed.is_of_today)
        came.told_of_cells.emplace_back(warning::copy_is_of_today, "");
    if (typed.refused == 0)
        tell_of_kept_cells(came, former, read);
}

void follow_original(ReadCard& came, Card& original)
{
    keep_zeros(database::find_archive(came.archive.code)->fields, original.bytes(), came.card.bytes());
    // Must be set before type_lines, because tell_of_kept_cells treats blank cells otherwise when
    // the card is a copy.
    came.copied_from = original.number();
    came.is_typed = can_be_typed(came.archive.code) || came.archive.code == DBPN::code;
    // The day is filled in first, since the year check and the year at work below both read it.
    if (came.is_typed)
        if (const Field day = day_of_card(came.archive.code); stored::is_blank(day, came.card.bytes()))
            stored::put_word(day.in(came.card.bytes()), rules::proposed_day());
    if (came.archive.code == DBPN::code) {
        came.before = entry_in(original);
        find_lines(original, came.card);
        if (has_its_year(came))
            came.take_typed(type_copied_entry(original, came.card));
        return;
    }
    // This and the next two are asked before type_lines rewrites the card. A copy that came with a
    // number and as final, but isn't final after typing, is the draft of an issued one.
    const bool has_its_number = !lacks_its_number(came.archive.code, came.card.bytes());
    const bool was_issued = is_final(came.archive.code, came.card.bytes());
    came.takes_quote_number
        = came.archive.code == DBOF::code && !has_number_of_its_own(original.bytes(), came.card.bytes());
    type_lines(SheetCard::copied, original, came);
    came.is_draft_of_issued = was_issued && has_its_number && !is_final(came.archive.code, came.card.bytes());
}

void forget_emptied_cells(
    Code archive, const IEMType& columns, const std::string& file, std::vector<KnownLines>& known)
{
    // `came` is this file's first record and `left` the first from there on that has_left. If the
    // file isn't known both are the end, and the test below stops there, as it does when the
    // file's own record is the one that has_left.
    const auto came = std::ranges::find(known, file, &KnownLines::file);
    const auto left = std::find_if(came, known.end(), [](const KnownLines& lines) { return lines.has_left; });
    if (!can_be_typed(archive) || came == left || left == known.end())
        return;
    const auto [party, article] = terms_of(archive);
    // line[0] holds the number that selects the columns, so column 0 stands in line[1] and column
    // 2 in line[3]. A cell that the line doesn't reach counts as empty.
    const auto cell = [&](const LineCells& line, Code field) {
        const std::vector<IEMColumn>* const of = columns_of(columns, std::atoi(line[0].c_str()));
        if (!of)
            return std::string();
        const auto column = std::ranges::find_if(
            *of, [&](const IEMColumn& one) { return static_cast<Code>(one.path.back()) == field; });
        const auto place = static_cast<std::size_t>(column - of->begin()) + 1;
        return place < line.size() ? line[place] : std::string();
    };
    const Code place = place_field(archive);
    for (const LineCells& line : came->sheet)
        for (LineCells& before : left->sheet) {
            // Rows belong together when both their number and their place agree; only a pair with
            // another party or article goes further.
            const bool is_its_own = line[0] == before[0] && cell(line, place) == cell(before, place);
            if (!is_its_own
                || (cell(line, party.id) == cell(before, party.id)
                    && cell(line, article.id) == cell(before, article.id)))
                continue;
            // Clearing the older cell makes the two agree, so nothing looks emptied any more. With
            // "A1, Bolt, 10" before and "B2, (empty), 10" now, "Bolt" is cleared, while "A1" and
            // "10" stay. Column 0 is left alone, as it selects the columns.
            for (std::size_t column = 1; column < before.size(); ++column)
                if (column >= line.size() || line[column].empty())
                    before[column].clear();
        }
}

// What integrates a purchase, until somebody changes it by hand.
static bool follows_purchase(Card& entry)
{
    return RecordView<DBPN::Stored>(entry.bytes())[DBPN::mirrored_entry] != 0;
}

void follow_entry(ReadCard& came, Card& own, Integrations& integrations)
{
    came.forget_known_shares();
    // An earlier `before` is kept; otherwise it is taken here, ahead of any typing.
    if (!came.before)
        came.before = entry_in(own);
    Card* const before_its_purchase = integrations.as_it_was(own.number());
    if (holds_the_same(came.archive, own, came.card))
        return;
    // The sheet is merely behind its purchase then, so the stored entry wins. If the entry said
    // 100, its purchase made it 120 and the sheet still says 100, it stays at 120. Any other sheet
    // is typed, and counted from the state before the purchase if that is known.
    if (follows_purchase(own)
        && (is_untouched(came)
            || (before_its_purchase && holds_the_same(came.archive, *before_its_purchase, came.card))))
        came.card = own;
    else if (has_its_year(came))
        came.take_typed(type_changed_entry(own, came.card, before_its_purchase));
}

void keep_locked_cells(ReadCard& came, Card& own)
{
    const LockedCells locked = keep_locked(came.archive, own, came.card);
    if (locked.refused != 0)
        came.refuse(locked.refused);
    for (const std::string& words : locked.words)
        came.told_of_cells.emplace_back(warning::field_is_locked, words);
    if (!locked.words.empty())  // what has stayed is told by now
        came.as_read = came.card;
}

// An archive that has no line here is never said to lack anything.
static constexpr struct {
    Code archive;
    Field field;
} filled_by_cards[]
    = {{DBPN::code, DBPN::vat_handling}, {DBMV::code, DBMV::kind}, {DBDF::code, DBDF::credit_state},
        {DBOR::code, DBOR::state}, {DBAQ::code, DBAQ::state}, {DBOF::code, DBOF::state}};

bool lacks_what_cards_fill(ReadCard& came)
{
    return std::ranges::any_of(filled_by_cards, [&](const auto& one) {
        return one.archive == came.archive.code && stored::is_blank(one.field, came.card.bytes());
    });
}

bool was_typed(ReadCard& came)
{
    if (!came.mark.empty() || came.copied_from != 0)
        return false;
    // Outside the trade archives the one field in the table above decides.
    const TradeFields* const fields = trade_fields_of(came.archive.code);
    if (!fields)
        return lacks_what_cards_fill(came);
    const bool has_few_columns = !missing_columns(came.archive.code, came.left_out.of_head).empty();
    // For DBOF a number proves issue only if the sheet has all its columns; the others are asked
    // whether they are final.
    const bool was_issued = came.archive.code == DBOF::code  // it has its number from the start
        ? !has_few_columns && !stored::is_blank(DBOF::number, came.card.bytes())
        : is_final(came.archive.code, came.card.bytes());
    // One sign is enough once the card wasn't issued: missing columns, an emptied number or a
    // blank name.
    return !was_issued
        && (has_few_columns || has_emptied_number(came)
            || stored::is_blank(fields->head.address.name, came.card.bytes()));
}

bool is_as_stored(const ReadCard& came, Card& own)
{
    if (came.refused)
        return false;
    // Everything below changes the card and the list of what was left out, and `came` must stay as
    // it was read.
    Card as_taken = came.card;
    LeftOut left_out = came.left_out;
    if (drop_rows_of_others(came.archive, as_taken, left_out))
        return true;
    keep_issue(came.archive.code, own, as_taken.bytes());
    keep_what_is_here(came.archive, own, as_taken, left_out);
    if (came.archive.code == DBPN::code) {
        find_lines(own, as_taken);
        // Typing is tried only if the plain comparison finds a difference, and then compared
        // again. An entry that is refused counts as different.
        return holds_the_same(came.archive, own, as_taken)
            || (type_changed_entry(own, as_taken).refusal.code == 0
                && holds_the_same(came.archive, own, as_taken));
    }
    if (holds_the_same(came.archive, own, as_taken))
        return true;
    // Here a refusal decides nothing: only what as_taken holds afterwards is compared.
    if (came.archive.code == DBMV::code)
        ignore(type_movement(SheetMovement::changed, own, as_taken).refused, "then it says something else");
    else if (can_be_typed(came.archive.code))
        ignore(type_card(SheetCard::changed, came.archive, own, as_taken).refused, "the same");
    return holds_the_same(came.archive, own, as_taken);
}

}
