/*
 * Remembers which values of a sheet were not stored as they came, and puts the stored ones in
 * their place when the same values come again. note() compares what came with what was stored and
 * keeps a mark for each field that differs; follow() builds the same marks for a later card and
 * copies the own value wherever one is known. Both rely on mark_of() giving the same result for
 * the same cell. Without the text of the card as it left, or a field to know its rows by, neither
 * does anything.
 */
#include "norvo/exchange/cards/sheet_cells.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/exchange/cards/typing.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/DBRM.h"
#include "records/DBRN.h"

#include <algorithm>
#include <vector>

namespace norvo {

SheetCells::SheetCells(const archinfo& archive, std::int32_t card, std::string as_it_left)
    : archive(archive)
    , card(card)
    , as_it_left(std::move(as_it_left))
{
}

// The line of a VAT entry is known by its own account.
Field row_known_by(Code archive, ConstBytes head)
{
    if (archive == DBPN::code)
        return RecordView<DBPN::Stored>(head)[DBPN::sale] ? DBRN::credit_account : DBRN::debit_account;
    if (archive == DBMV::code)
        return DBRM::article;
    const TradeFields* const fields = trade_fields_of(archive);
    // An empty field, of length 0, makes note() and follow() pass over the whole card.
    return fields ? Field(fields->row.article) : Field();
}

// A spreadsheet may have taken zeros from a text.
static std::string without_zeros(std::string text)
{
    // "007" becomes "7". A text of zeros alone becomes empty, as the position that isn't found is
    // cut down to its length.
    return text.erase(0, std::min(text.find_first_not_of('0'), text.size()));
}

std::string SheetCells::mark_of(const Field& field, ConstBytes record, const Field& known_by) const
{
    MarkSum sum;
    sum.add(static_cast<std::uint64_t>(card));
    // Ties the mark to the card in this state: once its text as it left is another, earlier marks
    // no longer fit.
    sum.add(std::as_bytes(std::span(as_it_left)));
    // The place of a row isn't part of the sum, so its cells are still known after it has moved.
    // Heads pass an empty field.
    if (known_by.length > 0)
        sum.add(known_by.in(record));
    sum.add(static_cast<std::uint64_t>(field.offset));
    const bool is_text = field.type == item_type::text || field.type == item_type::characters;
    const std::string text = is_text ? without_zeros(stored::text(field.in(record))) : std::string();
    sum.add(is_text ? std::as_bytes(std::span(text)) : field.in(record));
    return mark_of_sum(sum, Kept::nowhere);
}

std::size_t SheetCells::header_of(Code of) const
{
    return of == archive.code
        ? database::card_header::rows.offset + std::size_t {database::card_header::rows.length}
        : database::row_header::place.offset + std::size_t {database::row_header::place.length};
}

Result SheetCells::note(Code of, ConstBytes came, ConstBytes stored, const Field& known_by) const
{
    Result noted = 0;
    for (const Field& field : database::find_archive(of)->fields)
        if (noted.ok() && field.offset >= header_of(of) && !is_same(field, came, stored)) {
            const std::string mark = mark_of(field, came, known_by);
            // Kept under a number derived from the mark, not under that of the card; follow()
            // finds it by the mark.
            noted = note_marked_card(archive.code, number_of_mark(mark), mark);
        }
    return noted;
}

Result SheetCells::note(Card& came, Card& stored) const
{
    const Field article = row_known_by(archive.code, came.bytes());
    if (as_it_left.empty() || article.length == 0)
        return 0;
    Result noted = note(archive.code, came.bytes(), stored.bytes(), {});
    // Rows are paired by position; those beyond the shorter card have no counterpart and are left
    // out.
    for (int row = 1; noted.ok() && row <= std::min(came.rows(), stored.rows()); ++row)
        noted = note(archive.definition->rows, came.row(row), stored.row(row), article);
    return noted;
}

void SheetCells::follow(Code of, ConstBytes own, std::span<std::byte> came, const Field& known_by) const
{
    // Comparisons and marks read from this copy, so a field that was already put back can't change
    // the marks of those after it.
    const std::vector<std::byte> read(came.begin(), came.end());
    std::int32_t number = 0;
    for (const Field& field : database::find_archive(of)->fields)
        if (field.offset >= header_of(of) && !is_same(field, own, read)
            && card_of_mark(archive.code, mark_of(field, read, known_by), number) > 0)
            field.copy(own, came);
}

void SheetCells::follow(Card& own, Card& came) const
{
    const Field article = row_known_by(archive.code, came.bytes());
    if (as_it_left.empty() || article.length == 0)
        return;
    follow(archive.code, own.bytes(), came.bytes(), {});
    // Unlike in note(), the own row is found by the place that the row names, not by its position
    // in the loop. It also has to have the same article or account, or the row stays as it came.
    for (int row = 1; row <= came.rows(); ++row)
        if (const int place = place_of(came.row(row));
            place > 0 && place <= own.rows() && is_same(article, own.row(place), came.row(row)))
            follow(archive.definition->rows, own.row(place), came.row(row), article);
}

}
