/*
 * Works out what a sheet that comes back has changed in a card since its lines were written, and
 * puts just that into the card as it is here. The constructor sorts the sheet's lines and freshly
 * exported ones of the card into head, rows and the rest, and brings the sheet's columns into the
 * export's order. look() then picks the remembered lines from which the sheet was begun and
 * follows each row from the sheet through these and the card of that time to the card of today. On
 * the way it notes touched cells, new rows and removed ones, or finds a clash. take(), lines() and
 * hide_corrections() build on what look() has left in the members, so they come after it.
 */
#include "norvo/exchange/cards/sheet_changes.h"

#include "database/archive.h"
#include "database/card_header.h"
#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/files/record_values.h"
#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/left_out.h"
#include "norvo/exchange/cards/local_fields.h"
#include "norvo/exchange/cards/typing.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRM.h"
#include "records/DBRN.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>
#include <span>

namespace norvo {

// ---- Lines

static std::size_t kind_of(const LineCells& line)
{
    // Text without a leading number counts as 0. So does a negative number, which would become a
    // huge one in the cast.
    return line.empty() ? 0 : static_cast<std::size_t>(std::max(0, std::atoi(line[0].c_str())));
}

// Of a head or a row.
static const std::vector<IEMColumn>* columns_of(const IEMType& type, const LineCells& line)
{
    return columns_of(type, static_cast<int>(kind_of(line)));
}

// Some lines have empty cells at their end.
static SortedLines sorted(const IEMType& all, std::vector<LineCells> lines)
{
    SortedLines card;
    for (LineCells& line : lines) {
        // Without empty cells at the end, lines can be compared as a whole, as look() does with
        // head and rows and is_joined_with() with those beside.
        while (!line.empty() && line.back().empty())
            line.pop_back();
        // A kind without columns goes beside. Of the others an even kind is a row and an odd one a
        // head; if several heads come, the last one stays.
        if (!columns_of(all, line))
            card.beside.push_back(line);
        else if (kind_of(line) % 2 == 0)
            card.rows.push_back(line);
        else
            card.head = line;
    }
    return card;
}

// The sum over these lines is compared with a sum that was taken over exported lines, so the order
// of head, rows and the rest matters: the same cells in another order needn't give the same sum.
std::vector<LineCells> SortedLines::all() const
{
    std::vector<LineCells> lines {head};
    lines.insert(lines.end(), rows.begin(), rows.end());
    lines.insert(lines.end(), beside.begin(), beside.end());
    return lines;
}

// Behind its last cell a line is empty.
static const std::string& cell_of(const LineCells& line, std::size_t column)
{
    // Static, because a reference to it is returned. For a cell that exists the reference points
    // into the line, which has to live as long.
    static const std::string none;
    return column < line.size() ? line[column] : none;
}

// A card that can't be written gives no lines at all rather than an error: the caller then sees an
// empty head and no rows.
static std::vector<LineCells> lines_of(
    const archinfo& archive, const IEMType& all, Card& card, const CardLines& with)
{
    std::string text;
    const Result written = std_md_export(archive, card, all, text, with);
    return written.ok() ? cells_of_lines(to_utf8(text)) : std::vector<LineCells>();
}

// ---- Columns

// A person may have moved some, left them out, or added his own.
static LineCells in_order(
    const LineCells& line, const IEMType& all, const IEMType& of_sheet, std::vector<SheetColumn>& told)
{
    // The kind of the line must have columns in the export, which sorted() has checked for each
    // row.
    const std::vector<IEMColumn>& columns = *columns_of(all, line);
    const std::vector<IEMColumn>* const its_own = columns_of(of_sheet, line);
    // Cell 0 holds the kind, so column n of a type is cell n + 1. If the sheet's third column has
    // the path of the export's fifth, cell 3 goes to cell 5. Columns that the sheet lacks stay
    // empty and aren't marked as told.
    LineCells ordered(columns.size() + 1);
    ordered[0] = line[0];
    told.resize(std::max(told.size(), ordered.size()));
    for (std::size_t column = 0; its_own && column < its_own->size(); ++column) {
        // The same position is tried first, for a path may occur twice: a search alone would put
        // both cells into the first of these columns.
        const auto& path = (*its_own)[column].path;
        const auto same = !path.empty() && column < columns.size() && columns[column].path == path
            ? columns.begin() + static_cast<std::ptrdiff_t>(column)
            : std::ranges::find(columns, path, &IEMColumn::path);
        if (path.empty() || same == columns.end())
            continue;
        const auto place = static_cast<std::size_t>(same - columns.begin()) + 1;
        ordered[place] = cell_of(line, column + 1);
        told[place].is_told = true;
    }
    return ordered;
}

// A spreadsheet may show the same days in another form.
static void spell_days(LineCells& line, const IEMType& all, std::span<const Field> fields)
{
    const std::vector<IEMColumn>& columns = *columns_of(all, line);
    for (std::size_t column = 1; column < line.size() && column <= columns.size(); ++column) {
        std::string& cell = line[column];
        if (cell.find_first_of("/.-") == cell.npos || columns[column - 1].path.empty())
            continue;
        const auto field
            = std::ranges::find(fields, static_cast<Code>(columns[column - 1].path.back()), &Field::id);
        // What can't be read as a day stays as it was typed, and is then compared as plain text.
        DayNumber day {};
        if (field != fields.end() && field->type == item_type::date
            && Kt2StringToDate(plain_date(cell), ShortYears::around_now, &day).ok()) {
            cell = record_values::text_of(
                {std::as_writable_bytes(std::span(&day, 1)), item_type::date}, columns[column - 1]);
            // Of a text that has nothing but zeros no cell text is left, as npos erases it whole.
            cell.erase(0, cell.find_first_not_of('0'));  // as cells_of_lines() has all others
        }
    }
}

// By what a row is known when others have come or gone.
static bool names_row(const archinfo& archive, ConstBytes head, const Field& field)
{
    // Whether the head is a sale decides which account says what the row is about. The other
    // account is then an ordinary cell.
    if (archive.code == DBPN::code)
        return field.offset
            == (RecordView<DBPN::Stored>(head)[DBPN::sale] ? DBRN::credit_account.offset
                                                           : DBRN::debit_account.offset);
    if (archive.code == DBMV::code)
        return field.offset == DBRM::article.offset;
    if (const TradeFields* const fields = trade_fields_of(archive.code))
        return field.offset == fields->row.article.offset;
    // In other archives each field of the row that refers to another record counts, so several
    // columns may name a row together.
    return std::ranges::count(database::find_archive(archive.definition->rows)->references, field.offset,
               &database::Reference::offset)
        > 0;
}

// Needs the lines of the card here, since they stand in for a sheet without rows. From now on a
// cell has the same number in the sheet, in the export and in remembered lines, and the
// comparisons below rely on that.
void SheetChanges::find_columns(const IEMType& columns_of_sheet)
{
    for (LineCells& row : sheet.rows)
        spell_days(row = in_order(row, all, columns_of_sheet, of_rows), all,
            database::find_archive(archive.definition->rows)->fields);
    sheet.head = in_order(sheet.head, all, columns_of_sheet, of_head);
    spell_days(sheet.head, all, database::find_archive(archive.code)->fields);
    // A sheet whose rows were all deleted still needs the columns of rows, to tell what the rows
    // are about that it no longer has. No column is told then.
    const std::vector<LineCells>& rows = sheet.rows.empty() ? here.rows : sheet.rows;
    const std::vector<IEMColumn>* const columns = rows.empty() ? nullptr : columns_of(all, rows.front());
    of_rows.resize(columns ? columns->size() + 1 : 0);
    for (std::size_t column = 1; column < of_rows.size(); ++column)
        for (const Field& field : database::find_archive(archive.definition->rows)->fields)
            if (field.id == static_cast<Code>((*columns)[column - 1].path.front())) {
                // Fields up to the place in the row's header count as place. They are left out of
                // comparisons, or a row that has merely moved would look changed.
                of_rows[column].is_place = field.offset <= database::row_header::place.offset;
                of_rows[column].names_row = names_row(archive, own.bytes(), field);
                // Stays 0 where the sheet has no such column; rows_in() then compares by contents
                // alone.
                if (field.offset == database::row_header::place.offset && of_rows[column].is_told)
                    column_of_places = column;
            }
}

// ---- Rows

// All that they say, or what they are about. Whose they are and which place they have tells nothing.
enum class Says { all, what_it_is };

// The tab behind each cell keeps columns apart: cells "1" and "23" give another text than "12" and
// "3", and an empty cell still counts.
static std::string text_of(const LineCells& row, const std::vector<SheetColumn>& columns, Says what)
{
    std::string text;
    for (std::size_t column = 1; column < columns.size(); ++column)
        if (columns[column].is_told && !columns[column].is_place
            && (what == Says::all || columns[column].names_row))
            text += cell_of(row, column) + '\t';
    return text;
}

// For each row that of the others which says the same, then that which is about the same. Of several where
// not all have stayed nobody can tell.
static std::vector<int> same_rows(const std::vector<LineCells>& rows, const std::vector<LineCells>& others,
    const std::vector<SheetColumn>& columns)
{
    // The result has for each of the rows a number in the others, from 0, or -1. None of the
    // others is given twice, as taken ones don't come into the next round.
    std::vector<int> places(rows.size(), -1);
    std::vector<bool> taken(others.size());
    for (const Says what : {Says::all, Says::what_it_is}) {
        // Rows with the same text are gathered from both sides, in their order, so that the first
        // of ours meets the first of theirs.
        std::map<std::string, std::pair<std::vector<std::size_t>, std::vector<std::size_t>>> alike;
        for (std::size_t row = 0; row < rows.size(); ++row)
            if (places[row] < 0)
                alike[text_of(rows[row], columns, what)].first.push_back(row);
        for (std::size_t other = 0; other < others.size(); ++other)
            if (!taken[other])
                alike[text_of(others[other], columns, what)].second.push_back(other);
        for (const auto& [text, both] : alike) {
            const auto& [ours, theirs] = both;
            // With two rows about article 5 on one side and one on the other, it can't be told
            // which is gone, so none is joined. Rows that say exactly the same are
            // interchangeable; there as many are joined as both sides have.
            if (what == Says::what_it_is && ours.size() != theirs.size())
                continue;
            for (std::size_t i = 0; i < std::min(ours.size(), theirs.size()); ++i) {
                places[ours[i]] = static_cast<int>(theirs[i]);
                taken[theirs[i]] = true;
            }
        }
    }
    return places;
}

// For lines that were both written from the card: they have each column, also those that the sheet
// lacks. Columns of the place still don't count.
static std::vector<SheetColumn> all_told(std::vector<SheetColumn> columns)
{
    for (SheetColumn& column : columns)
        column.is_told = true;
    return columns;
}

// The order matters: first the cell as the sheet has it, then as it was in the lines that left.
static bool is_same_cell(const std::string& cell, const std::string& left)
{
    return cell == left || is_rewritten(cell, left);
}

static std::size_t count_differences(
    const LineCells& one, const LineCells& other, const std::vector<SheetColumn>& columns)
{
    std::size_t different = 0;
    for (std::size_t column = 1; column < columns.size(); ++column)
        different += columns[column].is_told && !columns[column].is_place
            && !is_same_cell(cell_of(one, column), cell_of(other, column));
    return different;
}

// Each row says which one it was, unless it was added there, or copied from that one: the likest stay
// together. Only the first of a place may be about something else by now; all others are other rows then.
SheetChanges::Places SheetChanges::rows_in(const SortedLines& known) const
{
    // Without places the rows can be told apart just by what they say.
    if (column_of_places == 0)
        return same_rows(sheet.rows, known.rows, of_rows);
    std::map<std::string, std::vector<std::size_t>> by_place;
    for (std::size_t row = 0; row < known.rows.size(); ++row)
        by_place[cell_of(known.rows[row], column_of_places)].push_back(row);
    // The empty place is there from the start, so that a row without a place is never joined
    // merely because another one has none either.
    std::set<std::string> has_first {""};
    Places places(sheet.rows.size(), -1);
    enum class Alike { in_all, in_what_it_is, in_place };
    // The rounds go over the whole sheet one after the other, so that an exact match has its row
    // before a less exact one can take it. If row 3 was copied and the copy got another article,
    // the untouched one takes row 3 in the first round, and the copy stays new.
    for (const Alike wanted : {Alike::in_all, Alike::in_what_it_is, Alike::in_place})
        for (std::size_t row = 0; row < places.size(); ++row) {
            const LineCells& line = sheet.rows[row];
            const std::string& place = cell_of(line, column_of_places);
            if (places[row] >= 0 || (wanted == Alike::in_place && has_first.contains(place)))
                continue;
            std::vector<std::size_t>& others = by_place[place];
            // In the first round one difference is already too many. In the others any number is
            // allowed, as there can't be more differences than columns.
            std::size_t least = wanted == Alike::in_all ? 1 : of_rows.size() + 1;
            auto likest = others.end();
            for (auto other = others.begin(); other != others.end(); ++other) {
                const LineCells& one = known.rows[*other];
                const std::size_t different = count_differences(line, one, of_rows);
                // At a tie the earlier row stays, since a later one must have fewer differences.
                if (different >= least
                    || (wanted == Alike::in_what_it_is
                        && text_of(line, of_rows, Says::what_it_is)
                            != text_of(one, of_rows, Says::what_it_is)))
                    continue;
                likest = other;
                least = different;
            }
            if (likest == others.end())
                continue;
            places[row] = static_cast<int>(*likest);
            // Each known row is given away once. A second sheet row with this place has to find
            // another one or counts as added.
            others.erase(likest);
            has_first.insert(place);
        }
    return places;
}

// Rows that were dropped when reading have no record in the card that was read, so the others are
// counted without them: dropped flags false, true, false give 1, 0, 2.
void SheetChanges::find_read_rows(const std::vector<bool>& rows_of_others)
{
    int next = 1;
    for (const bool is_of_others : rows_of_others)
        read_rows.push_back(is_of_others ? 0 : next++);
}

// ----

SheetChanges::SheetChanges(
    const archinfo& archive, const IEMType& all, const CardInSheet& in_sheet, Card& own)
    : archive(archive)
    , all(all)
    , own(own)
    , as_written(in_sheet.sum_as_written)
    , file(in_sheet.file)
    , sheet(sorted(all, cells_of_lines(in_sheet.text)))
{
    const auto has = [&](int kind) {
        return std::ranges::any_of(sheet.beside,
            [&](const LineCells& line) { return kind_of(line) == static_cast<std::size_t>(kind); });
    };
    // The card is written with the same kinds of lines as the sheet has. Otherwise lots or shares
    // would look removed or added although nobody has touched them.
    CardLines with {.all_rows = std::ranges::count(in_sheet.rows_of_others, true) > 0,
        .lots = has(lot_line),
        .shares = has(share_line)};
    std::vector<LineCells> lines = lines_of(archive, all, own, with);
    // Taken before the lines may be written again with all rows below. It belongs to the narrower
    // form, and is_as_it_left() compares it with the sum that came along.
    sum_here = sum_of_cells(lines);
    if (archive.code == DBPA::code && !with.all_rows) {
        with.all_rows = true;
        lines = lines_of(archive, all, own, with);
    }
    here = sorted(all, lines);
    find_columns(in_sheet.columns);
    find_read_rows(in_sheet.rows_of_others);
}

// How far the sheet is from the known lines. One changed cell, one added row and one missing row
// make 1 + 8 + 8 = 17, so lines with the right rows win over those with a few equal cells more.
// All lines beside count as one difference together.
std::size_t SheetChanges::differences(const SortedLines& known, const Places& rows) const
{
    constexpr std::size_t whole_row = 8;
    std::size_t different
        = count_differences(sheet.head, known.head, of_head) + (sheet.beside != known.beside);
    std::size_t stayed = 0;
    for (std::size_t row = 0; row < rows.size(); ++row) {
        stayed += rows[row] >= 0;
        different += rows[row] < 0
            ? whole_row
            : count_differences(sheet.rows[row], known.rows[static_cast<std::size_t>(rows[row])], of_rows);
    }
    // Can't go below zero, because rows_in() gives no known row to two rows of the sheet.
    return different + whole_row * (known.rows.size() - stayed);
}

// With what it left out as it was, and what a spreadsheet has only rewritten.
SortedLines SheetChanges::filled() const
{
    // Cells of columns that the sheet doesn't have come from the lines it was begun from; else
    // they would seem to have been emptied. A rewritten cell gets its old spelling back, which the
    // sum needs to come out the same. Added rows have nothing to be filled from and stay as they
    // are.
    const auto fill = [](LineCells& line, const LineCells& from, const std::vector<SheetColumn>& columns) {
        line.resize(std::max(line.size(), from.size()));
        for (std::size_t column = 1; column < line.size(); ++column)
            if (column >= columns.size() || !columns[column].is_told
                || is_rewritten(line[column], cell_of(from, column)))
                line[column] = cell_of(from, column);
    };
    SortedLines whole = sheet;
    fill(whole.head, begun.head, of_head);
    for (std::size_t row = 0; row < whole.rows.size(); ++row)
        if (in_begun[row] >= 0)
            fill(whole.rows[row], begun.rows[static_cast<std::size_t>(in_begun[row])], of_rows);
    return whole;
}

// The sum that has come along tells whether the card is as it left, there and here, and no more.
SheetChanges::Found SheetChanges::look_without_memory()
{
    // With nothing remembered, the card here has to stand in for the lines that left. filled()
    // needs both of these members.
    begun = here;
    in_begun = rows_in(here);
    if (as_written.empty())
        return Found::as_it_reads;
    const std::string sum = sum_of_cells(filled().all());
    // If the card still has the sum it left with, or the sheet says the same as the card, reading
    // it whole loses nothing. If just the sheet has the old sum, the card was changed here and the
    // sheet brings nothing. If neither has it, both sides may have changed.
    return sum_here == as_written || sum_here == sum ? Found::as_it_reads
        : sum == as_written                          ? Found::nothing
                                                     : Found::unclear;
}

// False: the same cell was changed here, to something else.
bool SheetChanges::finds_touched(int row, const LineCells& from, const LineCells* was, const LineCells* is)
{
    const LineCells& line = row < 0 ? sheet.head : sheet.rows[static_cast<std::size_t>(row)];
    const std::vector<SheetColumn>& columns = row < 0 ? of_head : of_rows;
    for (std::size_t column = 1; column < columns.size(); ++column) {
        const std::string& cell = cell_of(line, column);
        // A cell that already agrees with the card here needs no taking, even if it was changed on
        // both sides. If it was 10 in the sheet and the card, 12 in the sheet now gives a touched
        // cell while the card has 10, nothing if the card has 12, and a clash if it has 11.
        if (!columns[column].is_told || columns[column].is_place || (is && cell == cell_of(*is, column))
            || is_same_cell(cell, cell_of(from, column)))
            continue;
        // Without the row then or now, there is no cell that could take the change, so that is a
        // clash as well.
        if (!was || !is || cell_of(*was, column) != cell_of(*is, column)) {
            clash = static_cast<Code>((*columns_of(all, line))[column - 1].path.back());
            return false;
        }
        touched.push_back({row, column});
    }
    return true;
}

// About the same thing, there and here.
bool SheetChanges::has_new_row_twice() const
{
    // Rows that no row of the former card leads to were added here meanwhile. If the sheet has
    // added one about the same thing, taking it would enter that twice.
    std::set<std::string> new_here;
    for (std::size_t row = 0; row < here.rows.size(); ++row)
        if (std::ranges::count(now, static_cast<int>(row)) == 0)
            new_here.insert(text_of(here.rows[row], of_rows, Says::what_it_is));
    for (std::size_t row = 0; row < sheet.rows.size(); ++row) {
        const std::string about = text_of(sheet.rows[row], of_rows, Says::what_it_is);
        // Rows in which no naming column has a text don't count as the same thing; the text then
        // consists of nothing but tabs.
        if (in_begun[row] < 0 && read_rows[row] > 0 && about.find_first_not_of('\t') != about.npos
            && new_here.contains(about))
            return true;
    }
    return false;
}

// The pointer leads into the card's rows, so these mustn't change while it is in use.
static const LineCells* row_at(const SortedLines& card, int place)
{
    return place < 0 ? nullptr : &card.rows[static_cast<std::size_t>(place)];
}

// What the sheet changes, and what was changed here meanwhile.
bool SheetChanges::is_joined_with(const Places& in_was)
{
    const std::vector<SheetColumn> columns = all_told(of_rows);
    // Leads from a row of the former card to the row it is here, and passes on that there is none.
    const auto place_here = [&](int place) { return place < 0 ? -1 : now[static_cast<std::size_t>(place)]; };
    bool is_joined = finds_touched(-1, begun.head, &was.head, &here.head);
    std::vector<bool> stays(begun.rows.size());
    for (std::size_t row = 0; row < sheet.rows.size(); ++row) {
        const int place = in_begun[row];
        // The way goes by three steps: sheet row 0 may be row 2 of the begun lines, that row 1 of
        // the former card, and that row 3 here. If one step is missing the result is -1. An entry
        // is added for each sheet row, as other methods look it up by that number.
        in_here.push_back(place < 0 ? -1 : place_here(in_was[static_cast<std::size_t>(place)]));
        has_new_rows |= place < 0 && read_rows[row] > 0;
        if (place < 0)
            continue;
        stays[static_cast<std::size_t>(place)] = true;
        // The &= calls finds_touched() also after a clash; with && the remaining rows would go
        // unexamined.
        if (read_rows[row] > 0)
            is_joined &= finds_touched(static_cast<int>(row), *row_at(begun, place),
                row_at(was, in_was[static_cast<std::size_t>(place)]), row_at(here, in_here.back()));
    }
    // Fewer rows lead here than there are, so some were added here or have changed beyond
    // recognition.
    const bool has_others_here
        = std::ranges::count_if(now, [](int place) { return place >= 0; }) < std::ssize(here.rows);
    for (std::size_t row = 0; row < stays.size(); ++row) {
        const int place = stays[row] ? -1 : place_here(in_was[row]);
        if (place < 0) {  // taken out here, too, unless it has become another one
            is_joined &= stays[row] || in_was[row] < 0 || !has_others_here;
            continue;
        }
        // A row that the sheet has dropped may go only if it still says here what it said then.
        // Otherwise somebody's correction would vanish with it.
        is_joined &= text_of(*row_at(was, in_was[row]), columns, Says::all)
            == text_of(*row_at(here, place), columns, Says::all);
        // Counted from 1, as take() counts the rows.
        removed.push_back(place + 1);
    }
    has_other_beside = !sheet.beside.empty() && sheet.beside != begun.beside;
    is_joined &= !has_new_row_twice();
    // Lines beside are taken or left as a whole: if the sheet has changed them, they must be
    // unchanged here or already be the same.
    return is_joined && (!has_other_beside || was.beside == here.beside || sheet.beside == here.beside);
}

// Cells that the card has never taken are told each time that they come.
void SheetChanges::find_refused(const SortedLines& left, const Places& in_was)
{
    const auto look = [&](int row, const LineCells& line, const LineCells& as_it_left, const LineCells& from,
                          const LineCells& taken, const LineCells& is) {
        const std::vector<SheetColumn>& columns = row < 0 ? of_head : of_rows;
        for (std::size_t column = 1; column < columns.size(); ++column) {
            const std::string& cell = cell_of(line, column);
            // An example: 5 left, the sheet said 9 last time and says 9 again, but the card had 5
            // after that and has 5 now. Compared with last time nothing is new, so finds_touched()
            // passes over the 9; it is noted here.
            if (columns[column].is_told && !columns[column].is_place && cell == cell_of(from, column)
                && cell != cell_of(is, column) && cell_of(taken, column) == cell_of(is, column)
                && !is_same_cell(cell, cell_of(as_it_left, column)))
                touched.push_back({row, column});
        }
    };
    look(-1, sheet.head, left.head, begun.head, was.head, here.head);
    const Places in_left = rows_in(left);
    for (std::size_t row = 0; row < sheet.rows.size(); ++row) {
        // A row that is found here has been reached through the begun lines and the former card,
        // so its numbers in both are valid below. That is why is_joined_with() must have run
        // before.
        const int place = in_begun[row];
        if (in_left[row] < 0 || in_here[row] < 0 || read_rows[row] == 0)
            continue;
        const auto at = [](const SortedLines& card, int number) -> const LineCells& {
            return card.rows[static_cast<std::size_t>(number)];
        };
        look(static_cast<int>(row), sheet.rows[row], at(left, in_left[row]), at(begun, place),
            at(was, in_was[static_cast<std::size_t>(place)]), at(here, in_here[row]));
    }
}

// The lines must be an element of the list itself, not a copy, as their address gives the
// position. They or an entry behind them must have left, for the result of the search isn't
// checked.
static const KnownLines& left_before(const std::vector<KnownLines>& known, const KnownLines& lines)
{
    return *std::find_if(known.begin() + (&lines - known.data()), known.end(),
        [](const KnownLines& one) { return one.has_left; });
}

// Above all what this file has said last, unless its lines have left once more since, and are nearer. The
// first is the nearest; at a tie, what is surer. Further ones are others that it may be as well.
SheetChanges::Candidates SheetChanges::find_begun(const std::vector<KnownLines>& known)
{
    const auto its_own = std::ranges::find(known, file, &KnownLines::file);
    Candidates candidates;
    // The order of the candidates is that of certainty: this file's own lines, then those that
    // have left, then what other files have brought.
    if (its_own != known.end())
        candidates.push_back(&*its_own);
    if (its_own == known.end() || !its_own->has_left) {
        for (const KnownLines& lines : std::span(known.begin(), its_own))
            if (lines.has_left)
                candidates.push_back(&lines);
        if (its_own == known.end())
            for (const KnownLines& lines : known)
                if (!lines.has_left)
                    candidates.push_back(&lines);
    }
    Candidates nearest;
    for (std::size_t least = 0; const KnownLines* const lines : candidates) {
        const SortedLines one = sorted(all, lines->sheet);
        Places rows = rows_in(one);
        const std::size_t others = differences(one, rows);
        if (!nearest.empty() && others > least)
            continue;
        // Equally near lines are kept beside the nearest only if both have left. look() then asks
        // that the changes fit each of them.
        if (!nearest.empty() && others == least) {
            if (lines->has_left && nearest.front()->has_left)
                nearest.push_back(lines);
            continue;
        }
        nearest.assign(1, lines);
        least = others;
        // The members always belong to the first of the nearest lines, so that the later steps see
        // the same beginning.
        begun = one;
        in_begun = std::move(rows);
    }
    // An unknown file that looks most like what another one has brought may have been begun from
    // the lines that left before that, too.
    if (its_own == known.end() && !nearest.front()->has_left)
        nearest.push_back(&left_before(known, *nearest.front()));
    return nearest;
}

// Else the sheet takes something back that somebody else has changed, if it was begun as these lines.
bool SheetChanges::changes_the_same_in(const SortedLines& other)
{
    const Places in_other = rows_in(other);
    for (const Touched& cell : touched) {
        const bool is_of_row = cell.row >= 0;
        const auto row = static_cast<std::size_t>(std::max(cell.row, 0));
        const LineCells* const from = is_of_row ? row_at(begun, in_begun[row]) : &begun.head;
        const LineCells* const there = is_of_row ? row_at(other, in_other[row]) : &other.head;
        // A touched cell passes if the other lines have what the sheet was begun with. The change
        // then means the same, whichever of them it started from.
        if (there && cell_of(*from, cell.column) == cell_of(*there, cell.column))
            continue;
        clash = static_cast<Code>(
            (*columns_of(all, is_of_row ? sheet.rows[row] : sheet.head))[cell.column - 1].path.back());
        return false;
    }
    for (std::size_t row = 0; row < sheet.rows.size(); ++row)
        if (in_begun[row] < 0 && read_rows[row] > 0 && in_other[row] >= 0)
            return false;  // it was taken out there
    const Places both = same_rows(begun.rows, other.rows, all_told(of_rows));
    for (std::size_t row = 0; row < both.size(); ++row)
        if (both[row] < 0 && std::ranges::count(in_begun, static_cast<int>(row)) == 0)
            return false;  // it was added there
    return true;
}

// Meant to be called once for each object: touched cells, removed rows and the way to the rows
// here are only added to.
SheetChanges::Found SheetChanges::look(const std::vector<KnownLines>& known)
{
    if (known.empty())
        return look_without_memory();
    // Never empty here: if the file isn't known, each of the known lines is a candidate.
    const Candidates may_be = find_begun(known);
    const KnownLines* const nearest = may_be.front();
    was = sorted(all, nearest->here);
    // Leads from the rows of the former card to those of today. Both were written here, so all
    // columns can be compared.
    now = same_rows(was.rows, here.rows, all_told(of_rows));
    const bool is_unchanged_here = was.head == here.head && was.rows == here.rows;
    // The card is as those lines had it, and the sheet and the card agreed then, so whatever the
    // sheet says now can be read whole. With a second possible beginning that isn't certain.
    if (is_unchanged_here && nearest->sheet == nearest->here && may_be.size() == 1)
        return Found::as_it_reads;
    const Places in_was = same_rows(begun.rows, was.rows, all_told(of_rows));
    if (kind_of(sheet.head) != kind_of(here.head) || !is_joined_with(in_was))
        return Found::unclear;
    // The first is the one that the cells were compared with; the others are asked whether the
    // same changes would do no harm there.
    for (const KnownLines* const other : std::span(may_be).subspan(1))
        if (!changes_the_same_in(sorted(all, other->sheet)))
            return Found::unclear;
    // Lines that have left were never read back, so there is nothing yet that the card could have
    // refused.
    if (can_be_typed(archive.code) && !nearest->has_left)
        find_refused(sorted(all, left_before(known, *nearest).sheet), in_was);
    if (!touched.empty() || has_new_rows || !removed.empty() || has_other_beside)
        return Found::some_cells;
    return is_unchanged_here ? Found::known : Found::nothing;
}

// ----

void SheetChanges::hide_corrections(KnownLines& written) const
{
    // What is still as corrected here gets its former text; what the sheet has changed differs
    // from that and stays. If the card had 10, was corrected to 11 and is written with 11, then 10
    // is noted; a 12 from the sheet stays 12.
    const auto hide = [](LineCells& line, const LineCells& before, const LineCells& corrected) {
        line.resize(std::max(line.size(), before.size()));
        for (std::size_t column = 1; column < line.size(); ++column)
            if (line[column] == cell_of(corrected, column))
                line[column] = cell_of(before, column);
    };
    SortedLines card = sorted(all, written.here);
    hide(card.head, was.head, here.head);
    const Places places = same_rows(here.rows, card.rows, all_told(of_rows));
    // From the former row by way of today's to the written one. Where either step fails there is
    // no row to restore.
    for (std::size_t row = 0; row < now.size(); ++row)
        if (const int place = now[row] < 0 ? -1 : places[static_cast<std::size_t>(now[row])]; place >= 0)
            hide(card.rows[static_cast<std::size_t>(place)], was.rows[row],
                here.rows[static_cast<std::size_t>(now[row])]);
    for (std::size_t row = 0; row < places.size(); ++row)
        if (places[row] >= 0 && std::ranges::count(now, static_cast<int>(row)) == 0)
            card.rows[static_cast<std::size_t>(places[row])].clear();  // it was added here
    std::erase_if(card.rows, [](const LineCells& row) { return row.empty(); });
    written.here = card.all();
}

// The row here that a new one was copied from in the sheet, from 1: 0 none.
int SheetChanges::copied_from(std::size_t copy) const
{
    // The copy still has the place of the row it was made from, so another sheet row with that
    // place that exists here is its origin.
    const std::string& place = cell_of(sheet.rows[copy], column_of_places);
    for (std::size_t row = 0; column_of_places != 0 && row < sheet.rows.size(); ++row)
        if (in_here[row] >= 0 && cell_of(sheet.rows[row], column_of_places) == place)
            return in_here[row] + 1;
    return 0;
}

// On entry the card is the one read from the sheet, on return the one here with the sheet's
// changes. It needs look() to have found some cells, as it follows the numbers noted there.
void SheetChanges::take(Card& into) const
{
    // The copy keeps what the sheet says, because the card is overwritten with the one here right
    // below.
    Card read = into;
    std::ranges::copy(own.bytes(), into.bytes().begin());
    into.take_rows_of(own);
    const TradeFields* const fields = trade_fields_of(archive.code);
    for (const Touched& cell : touched) {
        const bool is_of_row = cell.row >= 0;
        const auto row = static_cast<std::size_t>(std::max(cell.row, 0));
        const auto& columns = *columns_of(all, is_of_row ? sheet.rows[row] : sheet.head);
        const Kt2Image from
            = is_of_row ? Kt2Image {archive.row_layout, read.row(read_rows[row])} : read.image();
        const Kt2Image to
            = is_of_row ? Kt2Image {archive.row_layout, into.row(in_here[row] + 1)} : into.image();
        // Both images have the same layout, so the item found in the one has the same offset in
        // the other. The stored bytes are copied, not the cell's text.
        if (Kt2DataItem item; SearchKt2DataItemEx(from, columns[cell.column - 1].path, &item) >= 0)
            std::ranges::copy(from.data.subspan(item.offset, item.length), to.data.begin() + item.offset);
        // A new description that stands for another article brings that article along, or the row
        // would have the text of the one and the number of the other.
        if (is_of_row && fields
            && static_cast<Code>(columns[cell.column - 1].path.back()) == fields->row.description.id
            && names_another_article(archive.code, own.row(in_here[row] + 1), from.data))
            fields->row.article.copy(from.data, to.data);
        if (is_of_row)
            find_article(archive.code, to.data);
    }
    // New rows stand below the same one as in the sheet.
    std::map<int, std::vector<std::size_t>> below;
    // The number here, from 1, of the last sheet row that the card still has; 0 puts new rows
    // before the first. If the sheet has row 1, a new one and row 2, the new one goes below 1.
    int above = 0;
    for (std::size_t row = 0; row < read_rows.size(); ++row)
        if (in_begun[row] < 0 && read_rows[row] > 0)
            below[above].push_back(row);
        else if (in_here[row] >= 0)
            above = in_here[row] + 1;
    // Without new or removed rows the order stays, and the cells were already put into place
    // above.
    if (below.empty() && removed.empty())
        return;
    // A real copy, since remove_rows() takes away what the card's own rows hold.
    const std::vector<std::vector<std::byte>> rows(into.all_rows().begin(), into.all_rows().end());
    into.remove_rows();
    for (int place = 0; place <= std::ssize(rows); ++place) {
        if (place > 0 && std::ranges::count(removed, place) == 0)
            std::ranges::copy(rows[static_cast<std::size_t>(place) - 1], into.add_row().begin());
        for (const std::size_t row : below[place]) {
            const auto added = into.add_row();
            std::ranges::copy(read.row(read_rows[row]), added.begin());
            // Set after the record was copied, which would overwrite it. The row keeps no place
            // from the sheet, but the number of the row here that it was copied from, or 0.
            RecordRef<database::RowHeader>(added).set(database::row_header::place, copied_from(row));
        }
    }
}

}
