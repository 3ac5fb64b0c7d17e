#include "norvo/exchange/cards/sheet_changes.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/exchange/cards/local_fields.h"
#include "norvo/exchange/cards/sheet_cells.h"
#include "norvo/exchange/cards/sheet_memory.h"
#include "norvo/exchange/cards/typing.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <sstream>

namespace norvo {

// ---- Lines

static std::size_t kind_of(const LineCells& line)
{
    return line.empty() ? 0 : static_cast<std::size_t>(std::max(0, std::atoi(line[0].c_str())));
}

// Of a head or a row; none for its lots and its shares of the cost centres.
static const std::vector<IEMColumn>* columns_of(const IEMType& type, const LineCells& line)
{
    const std::size_t kind = kind_of(line);
    return kind >= 1 && kind <= type.variants.size() ? &type.variants[kind - 1] : nullptr;
}

static bool is_row(const IEMType& type, const LineCells& line)
{
    return columns_of(type, line) && kind_of(line) % 2 == 0;
}

static bool is_beside(const IEMType& type, const LineCells& line)
{
    return !columns_of(type, line);
}

static std::vector<LineCells> lines_of(
    const archinfo& archive, const IEMType& all, Card& card, const CardLines& with)
{
    std::string text;
    const Result written = std_md_export(archive, card, all, text, with);
    return written.ok() ? cells_of_lines(to_utf8(text)) : std::vector<LineCells>();
}

// Lots and shares have followed since, and don't tell.
static std::string sum_of_card(const IEMType& all, std::vector<LineCells> lines)
{
    std::erase_if(lines, [&](const LineCells& line) { return is_beside(all, line); });
    return sum_of_cells(lines);
}

// ----

SheetChanges::SheetChanges(const archinfo& archive, const IEMType& all, const CardInSheet& sheet, Card& own)
    : archive(archive)
    , all(all)
    , own(own)
    , as_written(sheet.sum_as_written)
    , file(sheet.file)
    , cells(cells_of_lines(sheet.text))
{
    const auto has = [&](int kind) {
        return std::ranges::any_of(
            cells, [&](const LineCells& line) { return kind_of(line) == static_cast<std::size_t>(kind); });
    };
    const auto rows = std::ranges::count_if(cells, [&](const LineCells& line) { return is_row(all, line); });
    here = lines_of(archive, all, own,
        {.all_rows = rows > sheet.card.rows(), .lots = has(lot_line), .shares = has(share_line)});
    find_here(sheet);
    put_in_order(sheet);
}

// Rows may have come or gone here above others, which are known by their article or account.
void SheetChanges::find_here(const CardInSheet& sheet)
{
    const Field known_by = row_known_by(archive.code, own.bytes());
    const auto is_same_row
        = [&](int row, int row_here) { return is_same(known_by, sheet.card.row(row), own.row(row_here)); };
    const int rows = sheet.card.rows();
    const int rows_here = own.rows();
    for (const auto& row : sheet.card.all_rows())
        row_places.push_back(place_of(row));
    const int fewer = std::min(rows, rows_here);
    int above = 0;
    while (above < fewer && is_same_row(above + 1, above + 1))
        ++above;
    int below = 0;
    while (below < fewer - above && is_same_row(rows - below, rows_here - below))
        ++below;
    const auto place_of_row = [&](int row) {
        return row <= above || rows == rows_here ? row : row > rows - below ? row + rows_here - rows : -1;
    };
    const auto beside = [&](const std::vector<LineCells>& lines) {
        return std::ranges::count_if(lines, [&](const LineCells& line) { return is_beside(all, line); });
    };
    const bool has_the_same_beside = beside(cells) == beside(here);
    int row = 0;
    for (std::size_t line = 0; line < cells.size(); ++line) {
        int place = line == 0 ? 0 : -1;
        if (is_row(all, cells[line]))
            place = place_of_row(++row);
        else if (line > 0 && has_the_same_beside)
            place = static_cast<int>(line) + rows_here - rows;
        places.push_back(place < std::ssize(here) ? place : -1);
    }
}

// A person may have moved columns, left some out, or added his own.
void SheetChanges::put_in_order(const CardInSheet& sheet)
{
    for (std::size_t number = 0; number < cells.size(); ++number) {
        LineCells& line = cells[number];
        const std::vector<IEMColumn>* const columns = columns_of(all, line);
        const std::vector<IEMColumn>* const its_own = columns_of(sheet.columns, line);
        if (!columns || !its_own)
            continue;
        LineCells ordered
            = places[number] >= 0 ? here[static_cast<std::size_t>(places[number])] : LineCells();
        ordered.resize(columns->size() + 1);
        ordered[0] = line[0];
        for (std::size_t column = 0; column < its_own->size(); ++column) {
            const auto& path = (*its_own)[column].path;
            const auto same = !path.empty() && column < columns->size() && (*columns)[column].path == path
                ? columns->begin() + static_cast<std::ptrdiff_t>(column)
                : std::ranges::find(*columns, path, &IEMColumn::path);
            if (!path.empty() && same != columns->end())
                ordered[static_cast<std::size_t>(same - columns->begin()) + 1]
                    = column + 1 < line.size() ? line[column + 1] : "";
        }
        line = std::move(ordered);
    }
}

// Stands among the touched cells of each card that had changed here, too.
static constexpr TouchedCell changed_on_both_sides {0, 0};

bool SheetChanges::finds_touched(const std::string& sum)
{
    std::vector<LineCells> own_lines;
    for (const int place : places)
        own_lines.push_back(place >= 0 ? here[static_cast<std::size_t>(place)] : LineCells());
    if (auto found = norvo::touched_cells(cells, own_lines, sum))
        touched = std::move(*found);
    if (touched.empty() && !finds_touched_rows(sum))
        return false;
    touched.push_back(changed_on_both_sides);
    return true;
}

// While those here stand where they stood.
bool SheetChanges::finds_touched_rows(const std::string& sum)
{
    std::vector<LineCells> lines, own_lines;
    std::vector<std::size_t> of_sheet;
    std::vector<int> by_place = places;
    int next = 1;
    const auto put_back_until = [&](int place) {
        for (; next < place; ++next) {
            removed.push_back(next);
            lines.push_back(here[static_cast<std::size_t>(next)]);
            own_lines.push_back(lines.back());
            of_sheet.push_back(0);
        }
    };
    for (std::size_t line = 0; line < cells.size(); ++line) {
        const bool is_of_row = is_row(all, cells[line]);
        if (is_of_row) {
            const int place = line <= row_places.size() ? row_places[line - 1] : 0;
            if (place < next || place > own.rows()) {
                added.push_back(line);
                by_place[line] = -1;
                continue;
            }
            put_back_until(place);
            by_place[line] = next++;
        } else if (line > 0) {
            put_back_until(own.rows() + 1);
        }
        lines.push_back(cells[line]);
        own_lines.push_back(
            by_place[line] >= 0 ? here[static_cast<std::size_t>(by_place[line])] : LineCells());
        of_sheet.push_back(line);
    }
    put_back_until(own.rows() + 1);
    const bool has_others = !added.empty() || !removed.empty();
    auto found = !has_others         ? std::nullopt
        : sum_of_cells(lines) == sum ? std::optional(std::vector<TouchedCell>())
                                     : norvo::touched_cells(lines, own_lines, sum);
    if (!found) {
        added.clear();
        removed.clear();
        return false;
    }
    for (const TouchedCell& cell : *found)
        touched.push_back({of_sheet[cell.line], cell.column});
    places = std::move(by_place);
    return true;
}

SheetChanges::Found SheetChanges::look()
{
    const std::string sum = sum_of_cells(cells);
    const std::string sum_here = sum_of_cells(here);
    if (sum_here == as_written || sum_here == sum)
        return Found::as_it_reads;
    const State last = last_state();
    if (last.of_sheet.empty())
        return sum == as_written        ? Found::nothing
            : finds_touched(as_written) ? Found::some_cells
                                        : Found::unclear;
    const bool is_as_it_left_it = last.here == sum_of_card(all, here);
    if (is_as_it_left_it && last.touched.empty())
        return Found::as_it_reads;
    if (sum != last.of_sheet && !finds_touched(last.of_sheet))
        return sum == as_written ? Found::nothing : Found::unclear;
    if (is_as_it_left_it)  // what was refused then is told once more
        touched.insert(touched.end(), last.touched.begin(), last.touched.end());
    return touched.empty() ? Found::nothing : Found::some_cells;
}

// ---- The sheet may come again

MarkSum SheetChanges::key_of_state() const
{
    MarkSum sum;
    sum.add(static_cast<std::uint64_t>(own.number()));
    sum.add(std::as_bytes(std::span(as_written)));
    sum.add(std::as_bytes(std::span(file)));
    return sum;
}

// "0123456789ABCDEF 0.12 3.7": the two sums, then the lines and columns.
Result SheetChanges::note(const std::vector<TouchedCell>& taken) const
{
    std::string state = sum_of_cells(cells) + sum_of_card(all, here);
    for (const TouchedCell& cell : taken)
        state += formatted(" %d.%d", static_cast<int>(cell.line), static_cast<int>(cell.column));
    return remember(archive.code, key_of_state(), state);
}

SheetChanges::State SheetChanges::last_state() const
{
    std::istringstream text(remembered(archive.code, key_of_state()));
    std::string sums;
    text >> sums;
    State state {sums.substr(0, sums.size() / 2), sums.substr(sums.size() / 2), {}};
    TouchedCell cell;
    for (char point = 0; text >> cell.line >> point >> cell.column;)
        if (cell.line < cells.size() && places[cell.line] >= 0)
            state.touched.push_back(cell);
    return state;
}

// ----

void SheetChanges::take(Card& into) const
{
    Card sheet = into;
    std::ranges::copy(own.bytes(), into.bytes().begin());
    into.take_rows_of(own);
    for (const TouchedCell& cell : touched) {
        const std::vector<IEMColumn>* const columns = columns_of(all, cells[cell.line]);
        if (!columns || cell.column == 0 || cell.column > columns->size())
            continue;
        const auto& path = (*columns)[cell.column - 1].path;
        const bool is_of_row = is_row(all, cells[cell.line]);
        const Kt2Image from = is_of_row
            ? Kt2Image {archive.row_layout, sheet.row(static_cast<int>(cell.line))}
            : sheet.image();
        const Kt2Image to
            = is_of_row ? Kt2Image {archive.row_layout, into.row(places[cell.line])} : into.image();
        if (Kt2DataItem item; SearchKt2DataItemEx(from, path, &item) >= 0)
            std::ranges::copy(from.data.subspan(item.offset, item.length), to.data.begin() + item.offset);
        if (is_of_row)
            find_article(archive.code, to.data);
    }
    if (!added.empty() || !removed.empty())
        take_rows(sheet, into);
}

// New ones stand below the same row as in the sheet.
void SheetChanges::take_rows(Card& sheet, Card& into) const
{
    std::map<int, std::vector<std::size_t>> below;
    for (const std::size_t line : added) {
        std::size_t above = line - 1;
        while (above > 0 && places[above] < 0)
            --above;
        below[above == 0 ? 0 : places[above]].push_back(line);
    }
    const std::vector<std::vector<std::byte>> rows(into.all_rows().begin(), into.all_rows().end());
    into.remove_rows();
    for (int place = 0; place <= std::ssize(rows); ++place) {
        if (place > 0 && std::ranges::count(removed, place) == 0)
            std::ranges::copy(rows[static_cast<std::size_t>(place) - 1], into.add_row().begin());
        for (const std::size_t line : below[place])
            std::ranges::copy(sheet.row(static_cast<int>(line)), into.add_row().begin());
    }
}

bool SheetChanges::touches_lots_or_shares() const
{
    return std::ranges::any_of(
        touched, [&](const TouchedCell& cell) { return is_beside(all, cells[cell.line]); });
}

}
