/*
 * Finds out which of several heads of the same card in a file is the card itself and which are
 * copies. The heads are counted in a pass of their own; hold() then keeps what it is given until
 * that count is used up, and the group is sorted into told_apart, from where it is to be taken. A
 * card goes by its mark, or by its number where no mark is known. The lists of heads and lines are
 * read when first needed and kept, so the file has to stay the same meanwhile.
 */
#include "norvo/exchange/cards/copies_in_sheet.h"

#include "common/arrivals.h"
#include "database/card_header.h"
#include "kt4/files/delimited.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/exchange/cards/read_card.h"
#include "norvo/exchange/cards/typed_lines.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/program_options.h"
#include "records/DBSN.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <limits>

namespace norvo {

CopiesInSheet::CopiesInSheet(
    const archinfo& archive, const CardTextWish& wish, const CardReader& reader, Integrations& integrations)
    : archive(archive)
    , wish(wish)
    , reader(reader)
    , integrations(integrations)
{
}

// ---- What all heads of the file say

void CopiesInSheet::each_head(const TakeHead& take) const
{
    RecordText all;
    const Result open = all.open(wish.file);
    all.is_whole = reader.file.is_whole;
    const IEMType& own = reader.types.own();
    // Variants count from 1, and the odd ones below the last are taken as heads: 1 and 3 out of
    // four. finish() also runs for those that are passed over, to get to the next record.
    for (std::int32_t variant = 0; open.ok() && (variant = IEMGetVariant(own, all)) >= 0; all.finish())
        if (variant % 2 == 1 && variant < std::ssize(own.variants)) {
            const HeadMark mark = HeadMark::in(all.record());
            take(all, variant, mark, reader.types.with(mark.columns));
        }
}

// That the line at hand has for its card.
std::int32_t CopiesInSheet::number_in(RecordText& line, std::int32_t variant, const IEMType* type) const
{
    IEMField cell;
    if (!type || variant > std::ssize(type->variants))
        return 0;
    // The cells come one after another, so the columns are walked in step with them up to the key.
    // A line that ends before it, or a cell that doesn't begin with a number, gives 0, which means
    // no number.
    for (const IEMColumn& column : type->variants[static_cast<std::size_t>(variant) - 1]) {
        if (!line.next_field(cell))
            return 0;
        if (!column.path.empty() && static_cast<Code>(column.path.back()) == key_field(archive).id)
            return std::atoi(std::string(cell.text).c_str());
    }
    return 0;
}

bool CopiesInSheet::read_head(RecordText& line, std::int32_t variant, const IEMType& type, Card& into) const
{
    // The line may have been read already for its number, so it starts from the front again, and
    // its variant has to be found once more before the cells are copied.
    line.again();
    return IEMGetVariant(reader.types.own(), line) == variant
        && IEMCopyTypeVariant(type, line, into.image(), variant) >= 0;
}

void CopiesInSheet::note_integration(
    RecordText& line, std::int32_t variant, const IEMType& type, const std::string& mark)
{
    Card entry(archive);
    if (read_head(line, variant, type, entry))
        integrations.note_in_sheet(database::EntryHead(entry.bytes()), mark);
}

void CopiesInSheet::read_known_heads()
{
    known_heads.emplace();
    each_head([&](RecordText& line, std::int32_t variant, const HeadMark& mark, const IEMType* type) {
        Card head(archive);
        if (type && read_head(line, variant, *type, head)
            && (!mark.card.empty() || database::card_number(head.bytes()) != 0))
            known_heads->push_back(
                {database::card_number(head.bytes()), mark.card, {head.bytes().begin(), head.bytes().end()}});
    });
}

Result CopiesInSheet::original_in_file(ReadCard& came)
{
    if (!known_heads)
        read_known_heads();
    const auto same
        = [&](const KnownHead& head) { return same_fields(archive.code, head.record, came.card.bytes()); };
    // Rows that left with a single card settle it: the largest number there is beats any count of
    // equal fields. Rows of two cards tell nothing.
    const auto is_told_by_rows = [&](const KnownHead& head) {
        return came.rows_left_with.size() == 1 && came.rows_left_with.contains(head.number);
    };
    std::string card;
    std::int32_t number = 0;
    std::ptrdiff_t most = 0;
    // Only a higher count replaces the last choice, so of heads with 5, 7 and 7 equal fields the
    // second wins. With none equal anywhere the result stays 0.
    for (const KnownHead& head : *known_heads)
        if (const std::ptrdiff_t alike
            = is_told_by_rows(head) ? std::numeric_limits<std::ptrdiff_t>::max() : same(head);
            alike > most) {
            most = alike;
            card = head.mark;
            number = head.number;
        }
    return card.empty() ? Result(number) : card_with_mark(archive.code, card);
}

// Spreadsheets fill short lines up, and what is remembered has lost an empty cell.
static LineCells without_empty_end(LineCells line)
{
    while (!line.empty() && line.back().empty())
        line.pop_back();
    return line;
}

bool CopiesInSheet::has_all(const std::vector<LineCells>& wanted)
{
    // Gathered at the first question and kept for the later ones. Lines are cut on both sides, in
    // the set and in what is wanted, or equal ones would miss each other.
    if (!lines) {
        lines.emplace();
        std::ifstream file(wish.file, std::ios::binary);
        const std::string text {std::istreambuf_iterator(file), {}};
        is_log = text.find("// Archivio: ") != text.npos;
        RecordText all;
        const Result open = all.open(wish.file);
        all.is_whole = reader.file.is_whole;
        for (const IEMType& own = reader.types.own(); open.ok() && IEMGetVariant(own, all) >= 0; all.finish())
            for (LineCells& line : cells_of_lines(all.whole_record()))
                lines->insert(without_empty_end(std::move(line)));
    }
    return is_log || std::ranges::all_of(wanted, [&](const LineCells& line) {
        return lines->contains(without_empty_end(line));
    });
}

void CopiesInSheet::count_heads()
{
    heads.emplace();
    // Heads without a mark wait here by number, because the mark for that number may stand further
    // down. If 7 comes twice without a mark and once with mark M, the count for M ends at 3.
    std::map<std::int32_t, int> without_mark;
    each_head([&](RecordText& line, std::int32_t variant, const HeadMark& mark, const IEMType* type) {
        const std::int32_t number = is_numbered(key_field(archive)) ? number_in(line, variant, type) : 0;
        if (archive.code == DBPN::code && type && integrations.may_integrate(line.record()))
            note_integration(line, variant, *type, mark.card);
        if (mark.card.empty())
            ++without_mark[number];
        else
            ++(*heads)[mark.card];
        if (number != 0 && !mark.card.empty())
            marks.try_emplace(number, mark.card);
    });
    for (const auto& [number, count] : without_mark)
        (*heads)[whose(number, {})] += count;
}

// Somebody may have taken the marks out of some lines. Empty: nothing tells whose they are.
std::string CopiesInSheet::whose(std::int32_t number, const std::string& mark) const
{
    if (!mark.empty() || number == 0)
        return mark;
    const auto other = marks.find(number);
    return other == marks.end() ? std::to_string(number) : other->second;
}

// ---- Copies and their original

bool CopiesInSheet::hold(ReadCard& came)
{
    if (!heads)
        count_heads();
    const std::string card = whose(came.number, came.mark);
    if (card.empty())
        return false;
    // With a count of 3, two calls hold their card and the third sorts out the group. A card that
    // stands once comes to 0 with nothing held and goes straight back to the caller. One that
    // wasn't counted falls below 0 and is treated alike.
    const int left = --(*heads)[card];
    came.is_copy = has_emptied_number(came);
    if (left <= 0 && !held.contains(card))
        return false;
    // The card is moved away here, so after true the caller has nothing left to use in came.
    held[card].push_back(std::move(came));
    if (left <= 0)
        tell_apart(card);
    return true;
}

bool CopiesInSheet::tell_others_apart()
{
    if (held.empty())
        return false;
    // One group goes per call, so the caller has to repeat it until it says false.
    tell_apart(held.begin()->first);  // another line of theirs couldn't be read
    return true;
}

// Who says the same is no other card. Where nobody can tell which one is the original, none of them
// changes the card.
void CopiesInSheet::tell_apart(const std::string& card)
{
    // The pointers below lead into this list, so it has to live until the end of the method.
    auto all = held.extract(card);
    std::vector<ReadCard*> may_be_original;
    for (ReadCard& came : all.mapped())
        if (!came.is_copy && std::ranges::none_of(may_be_original, [&](const ReadCard* other) {
                return other->text == came.text;
            }))
            may_be_original.push_back(&came);
    ReadCard* const original = original_among(may_be_original);
    const std::string unclear = original ? "" : lines_and_column(may_be_original);
    // Kept as a copy, since the original may be moved away before the others are compared with it.
    const std::string text = original ? original->text : "";
    const bool is_here = original && is_stored(*original);
    if (original && !is_here)
        told_apart.push_back(std::move(*original));
    // With A, A and B, where the first A is the original, the second is merely counted and B
    // becomes a copy. Without an original, whatever isn't known as a copy is refused, equal texts
    // included.
    for (ReadCard& came : all.mapped()) {
        if (&came == original)
            continue;
        if (original && !came.is_copy && came.text == text) {
            ++known;
            continue;
        }
        came.is_copy |= original || is_known_copy(came);
        if (!came.is_copy)
            came.refuse(
                is_numbered(key_field(archive)) ? refusal::original_unclear : refusal::code_stands_twice, 0,
                unclear);
        told_apart.push_back(std::move(came));
    }
    if (is_here)  // they were copied before it was changed
        told_apart.push_back(std::move(*original));
}

Result CopiesInSheet::stored_card(const ReadCard& came) const
{
    return came.mark.empty() ? Result(came.number) : card_with_mark(archive.code, came.mark);
}

bool CopiesInSheet::is_stored(const ReadCard& came) const
{
    Card own(archive);
    const Result here = stored_card(came);
    return here > 0 && DBXReadFiles(own, here).ok();
}

// The only one that has the card's number or code, or that is as it is here or was when it left.
ReadCard* CopiesInSheet::original_among(std::vector<ReadCard*> lines) const
{
    if (lines.size() < 2)
        return lines.empty() ? nullptr : lines.front();
    const Result here = stored_card(*lines.front());
    Card own(archive);
    // If no such card is here, there is nothing to compare with, and the first line counts as the
    // original.
    if (here <= 0 || !DBXReadFiles(own, here).ok())
        return lines.front();
    const Field key = key_field(archive);
    const auto has_its_key = [&](ReadCard* came) {
        return is_numbered(key) ? came->number == here : key.is_same(own.bytes(), came->card.bytes());
    };
    const auto has_rewritten_code = [&](ReadCard* came) {
        return !is_numbered(key)
            && is_rewritten(stored::characters(key.in(ConstBytes(came->card.bytes()))),
                stored::characters(key.in(ConstBytes(own.bytes()))));
    };
    // A test narrows the list only if some line passes it, so the list never gets empty. A
    // rewritten code counts only when no line has the exact one.
    if (std::ranges::any_of(lines, has_its_key))
        std::erase_if(lines, std::not_fn(has_its_key));
    else if (std::ranges::any_of(lines, has_rewritten_code))
        std::erase_if(lines, std::not_fn(has_rewritten_code));
    if (lines.size() == 1)
        return lines.front();
    const auto is_taken = [&](ReadCard* came) { return !is_untouched(*came) && was_taken(*came, own); };
    if (std::ranges::count_if(lines, is_taken) == 1)
        return *std::ranges::find_if(lines, is_taken);
    std::vector<ReadCard*> found;
    bool are_as_here = true;
    for (ReadCard* came : lines) {
        const bool is_as_here = is_as_stored(*came, own);
        if (!is_as_here && !is_untouched(*came))
            continue;
        found.push_back(came);
        are_as_here &= is_as_here;
    }
    // Several may be left: if all are as the card here, it doesn't matter which, and the first is
    // taken. If one is as here and another merely untouched, the answer is null.
    return found.size() == 1 || (!found.empty() && are_as_here) ? found.front() : nullptr;
}

// The same lines have come before, and were told from their original then.
bool CopiesInSheet::is_known_copy(ReadCard& came)
{
    const std::string& mark = mark_of_typed(came);
    return !mark.empty() && card_with_mark(archive.code, mark) > 0;
}

// Where a person finds them, and which cell he empties in the copies.
std::string CopiesInSheet::lines_and_column(const std::vector<ReadCard*>& lines) const
{
    std::vector<int> places;
    for (const ReadCard* one : lines)
        places.push_back(one->line);
    const Field key = key_field(archive);
    return formatted("Righe del file: %s. Colonna da %s nelle copie: %s", numbers_in_words(places),
        is_numbered(key) ? "svuotare" : "cambiare", name_of_column(archive.code, 1, key.id));
}

const std::string& CopiesInSheet::mark_of_typed(ReadCard& came)
{
    // Worked out once for a card, because each run of new_mark_of_typed() raises the count in
    // texts and would add another number to the sum.
    if (!came.by_text)
        came.by_text = new_mark_of_typed(came);
    return *came.by_text;
}

// Without a day it is of the one on which it comes.
static MarkSum sum_of_cells(ReadCard& came, int times)
{
    MarkSum sum;
    for (const LineCells& line : came.as_typed)
        for (const std::string& cell : line)
            sum.add(std::as_bytes(std::span(cell)));
    const TradeFields* const fields = trade_fields_of(came.archive.code);
    if (fields && stored::is_blank(fields->head.date, came.card.bytes()))
        sum.add(static_cast<std::uint64_t>(today()));
    sum.add(static_cast<std::uint64_t>(times));
    return sum;
}

std::string CopiesInSheet::new_mark_of_typed(ReadCard& came)
{
    if (archive.code == DBSN::code || !is_numbered(key_field(archive)))
        return {};
    const std::string name = reader.name();
    MarkSum sum;
    sum.add(std::as_bytes(std::span(name)));
    sum.add(std::as_bytes(std::span(came.text)));
    // Equal lines get different sums: the first time adds 1, the second 2. A new object counts
    // from 1 again, so the same file under the same name gives the same sums.
    const int times = ++texts[hash_of(came)];
    sum.add(static_cast<std::uint64_t>(times));
    // sum_of_cells() goes through as_typed, so that has to be filled first.
    came.as_typed = cells_of_lines(came.text);
    came.of_cells = sum_of_cells(came, times);
    return mark_of_sum(sum, Kept::where_made);
}

}
