/*
 * Changes the text of a card so that its lines tell of the right one. The head's line is edited in
 * place, cell by cell between tabs, with end_of_head as its limit, while write_anew makes all
 * lines from the stored card. keep_figures leaves the text alone: it compares lines made by
 * write_lines and copies figures into the card that was read.
 */
#include "norvo/exchange/cards/rewritten_lines.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/issued_numbers.h"
#include "norvo/exchange/cards/typing.h"
#include "norvo/session/program_options.h"

#include <algorithm>

namespace norvo {

void put_cell(ReadCard& came, Code field, std::string_view value)
{
    std::size_t cell = 0;
    for (const IEMColumn& column : came.columns) {
        // What stands before the first tab belongs to no column, so the first column begins behind
        // that tab.
        cell = came.text.find('\t', cell == 0 ? 0 : cell + 1);
        if (cell >= came.end_of_head)
            return;
        if (column.path.empty() || static_cast<Code>(column.path.back()) != field)
            continue;
        // The last cell has no tab behind it in this line; the next one found may belong to a row
        // below.
        const std::size_t end = std::min(came.text.find('\t', cell + 1), came.end_of_head);
        came.text.replace(cell + 1, end - cell - 1, value);
        // With 1, tab, AB, tab, C the head ends at 6, and XYZ for AB makes that 6 + 3 - 2 = 7. For
        // an empty value the difference wraps round, and the sum still comes to 4.
        came.end_of_head += value.size() - (end - cell - 1);
        return;
    }
}

void forget_original(ReadCard& came)
{
    if (const std::size_t mark = came.mark.empty() ? came.text.npos : came.text.find('\t' + came.mark);
        mark < came.end_of_head) {
        // The cell begins with the mark and may hold more, so it is emptied up to the next tab.
        // That stays, or the columns behind would shift.
        const std::size_t end = std::min(came.text.find('\t', mark + 1), came.end_of_head);
        came.text.erase(mark + 1, end - mark - 1);
        came.end_of_head -= end - mark - 1;
    }
    put_cell(came, key_field(came.archive).id, {});
    if (came.is_draft_of_issued || lacks_its_number(came.archive.code, came.card.bytes()))
        put_cell(came, issued_number(came.archive.code).id, {});
    // Cleared last, as the search above needs it. Without it write_with_it has no `mark` to note.
    came.mark.clear();
}

void add_mark(ReadCard& came, const TypesInFile& types, const std::string& card)
{
    const auto columns = std::ssize(came.columns);
    const auto there = std::ranges::count(came.text.substr(0, came.end_of_head), '\t');
    // Five columns and three tabs give 2 + 1 = 3 more, which puts the mark behind the last column.
    // A line with more tabs than columns still gets one.
    std::string mark(static_cast<std::size_t>(std::max(columns - there, std::ptrdiff_t {0}) + 1), '\t');
    mark += HeadMark {card, zrt_udp.company, types.sum_of(came.sum)}.text();
    came.text.insert(came.end_of_head, mark);
}

// As the file has them, with this mark.
static Result write_lines(
    Card& stored, const ReadCard& like, const TypesInFile& types, const std::string& mark, std::string& lines)
{
    const Result written = std_md_export(like.archive, stored, *types.with(like.sum), lines,
        {.lots = !like.lots.empty(), .shares = !like.shares.empty(), .mark = mark});
    // Cuts the last line end, as the text of a card has none there for the sums to compare.
    lines = to_utf8(lines.substr(0, lines.rfind('\r')));
    return written;
}

Result write_anew(ReadCard& came, const TypesInFile& types)
{
    Card stored(came.archive);
    const Result read = DBXReadFiles(stored, came.card.number());
    const HeadMark mark {came.typed_mark, zrt_udp.company, types.sum_of(came.sum)};
    std::string lines;
    const Result written = read.ok() ? write_lines(stored, came, types, mark.text(), lines) : read;
    if (written.ok())
        came.text = lines;
    return written;
}

void keep_figures(Card& own, ReadCard& came, const TypesInFile& types)
{
    std::string lines;
    const bool says_the_same = write_lines(own, came, types, {}, lines).ok()
        && sum_of_lines(lines) == sum_of_lines(came.text) && own.rows() == came.card.rows();
    const auto keep = [&](Code of, ConstBytes from, std::span<std::byte> to) {
        // Where all lines say the same, figures without a cell are taken over too; otherwise each
        // has to look the same by itself.
        for (const Field& field : database::find_archive(of)->fields)
            if (field.type != item_type::text && (says_the_same || looks_the_same(field, from, to)))
                field.copy(from, to);
    };
    keep(came.archive.code, own.bytes(), came.card.bytes());
    // A place of 0, or one beyond the stored rows, means a new row, which keeps its figures as
    // they were read.
    for (int row = 1; row <= came.card.rows(); ++row)
        if (const int place = says_the_same ? row : place_of(came.card.row(row));
            place >= 1 && place <= own.rows())
            keep(came.archive.definition->rows, own.row(place), came.card.row(row));
}

}
