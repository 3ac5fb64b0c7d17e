/*
 * Joins the rows of a card that two sides have changed, and tells whether two sets of rows say the
 * same. Rows are matched by their codes, not by their place, and those with the same codes go
 * together as a group. join_rows takes each group from the side that changed it later; terms_of
 * puts what a group says besides its codes into words, to compare them and to settle a tie.
 */
#include "norvo/exchange/cards/rows_of_both.h"

#include "database/archive.h"
#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/codes_there.h"
#include "records/DBMG.h"
#include "rules/record.h"

#include <algorithm>
#include <iterator>

namespace norvo {

using rules::Dec;

bool has_rows_of_both(Code archive, ConstBytes head)
{
    return leaves_with_rows(archive)
        && (archive != DBMG::code || RecordView<DBMG::Stored>(head)[DBMG::kind] == DBMG::kit);
}

static Result read_rows(Code archive, ConstBytes head, CardRows& rows)
{
    Card stored(*getnamedarchinfo(archive));
    // The rows are filled whatever the result is, so callers have to test it before they use them.
    const Result read = DBXReadFiles(stored, database::card_number(head));
    rows.assign(stored.all_rows().begin(), stored.all_rows().end());
    return read;
}

static const database::Archive& rows_of(Code archive)
{
    return *database::find_archive(database::find_archive(archive)->rows);
}

// Alike on both sides, whose figures may have other decimals.
static std::string in_words(const Field& field, ConstBytes value)
{
    // Brought to 6 decimals, 2.5 reads the same whether a side keeps it with two decimals or with
    // four.
    constexpr int decimals = 6;
    if (field.type == item_type::fixed)
        return Dec(value).at(decimals).text();
    if (item_type::is_text(field.type))
        return stored::text(value);
    return rules::LireEuro(value).euro.at(decimals).text();
}

// What the rows that name these codes say besides.
static std::string terms_of(const database::Archive& of, ConstBytes codes, const CardRows& rows)
{
    // The place is left out, so moving a row among others changes nothing, and so are the codes,
    // which are equal here. The space keeps 1 and 23 apart from 12 and 3. Rows with equal codes
    // still count in their order.
    std::string all;
    for (const auto& row : rows)
        if (std::ranges::equal(codes_in_row(of, row), codes))
            for (const Field& field : of.fields)
                if (field.offset > database::row_header::place.offset
                    && std::ranges::count(of.references, field.offset, &database::Reference::offset) == 0)
                    all += in_words(field, field.in(ConstBytes(row))) + ' ';
    return all;
}

bool has_same_rows(Code archive, ConstBytes stored, const CardRows& rows)
{
    const database::Archive& of = rows_of(archive);
    CardRows own;
    // The loop goes through `own` alone, so the count has to show rows whose codes only `rows`
    // has. A and B against B and A are the same.
    return read_rows(archive, stored, own).ok() && own.size() == rows.size()
        && std::ranges::all_of(own, [&](ConstBytes row) {
               const auto codes = codes_in_row(of, row);
               return terms_of(of, codes, own) == terms_of(of, codes, rows);
           });
}

static std::vector<std::byte> with_codes_there(const database::Archive& of, ConstBytes row)
{
    std::vector<std::byte> there(row.begin(), row.end());
    for (const database::Reference& named : of.references) {
        const ConstBytes code = code_named(named, row);
        std::vector<std::byte> record(database::find_archive(named.archive)->length);
        std::int32_t card = 0;
        // A blank code, or one that isn't found here, stays as it is.
        if (stored::is_blank(code, item_type::text)
            || !ZRTGetArchDataFromKey(named.archive, 1, code, record, &card).ok())
            continue;
        const std::string known = code_known_there(named.archive, card, code);
        std::ranges::copy(std::as_bytes(std::span(known)), there.begin() + named.offset);
    }
    return there;
}

Result join_rows(
    Code archive, ConstBytes stored, CardRows& rows, const FieldChanges& there, const FieldChanges& here)
{
    const database::Archive& of = rows_of(archive);
    CardRows own;
    if (const Result read = read_rows(archive, stored, own); !read.ok())
        return read;
    const auto holds_there = [&](ConstBytes row) {
        const auto codes = codes_in_row(of, row);
        // Changes there are looked up by the codes of that side, so the row is translated first;
        // those here go by its own codes.
        const auto changed_there
            = there.after(FieldChanges::of_rows_with(codes_in_row(of, with_codes_there(of, row))));
        const auto changed_here = here.after(FieldChanges::of_rows_with(codes));
        // With 8 there and 5 here the group comes from there, with 5 and 8 it stays. At 6 and 6
        // the greater words win, so both sides choose alike, whichever of them joins. With 0 and 0
        // the stored rows stay.
        return changed_there != changed_here
            ? changed_there > changed_here
            : changed_there != 0 && terms_of(of, codes, own) < terms_of(of, codes, rows);
    };
    CardRows joined;
    // A group that was removed there later goes too: it is dropped here, and the loop below finds
    // nothing to insert for it.
    std::ranges::remove_copy_if(own, std::back_inserter(joined), holds_there);
    // A row goes to the place it had there, or to the end: with two rows joined, place 1 is
    // between them and place 4 behind both.
    for (std::size_t place = 0; place < rows.size(); ++place)
        if (holds_there(rows[place]))
            joined.insert(
                joined.begin() + static_cast<std::ptrdiff_t>(std::min(place, joined.size())), rows[place]);
    // Not earlier, since holds_there reads `rows` until the loop is done.
    rows = std::move(joined);
    return 0;
}

}
