/*
 * Finds the changed cells by trial: it puts the card's present values into the sheet, a few groups
 * of cells at a time, until the sum of all lines is the one that came along. touched_cells gathers
 * the cells that differ and groups them by column, by row and singly; Search tries the
 * combinations of each grouping in turn. The first match is the answer.
 */
#include "norvo/exchange/cards/touched_cells.h"

#include <map>
#include <utility>

namespace norvo {

namespace {

// Works on its own copy of the sheet, but only refers to `here` and `sum`, which must outlive it.
class Search {
public:
    Search(const std::vector<LineCells>& sheet, const std::vector<LineCells>& here, const std::string& sum)
        : lines(sheet)
        , here(here)
        , sum(sum)
    {
    }

    // One cell each, or all of a column that differ.
    using Group = std::vector<TouchedCell>;

    // As many of the groups together, at most.
    bool finds_among(const std::vector<Group>& groups, int most)
    {
        // Each call has its own limit of sums. 39 groups, up to three together, take 39 + 741 +
        // 9139 = 9919 and are all tried; 40 would take 10700, so the last triples are left out.
        left = 10'000;  // some 30 ms
        for (int count = 1; count <= most; ++count)
            if (tries(groups, 0, count))
                return true;
        return false;
    }

    std::vector<TouchedCell> found;

private:
    bool tries(const std::vector<Group>& groups, std::size_t first, int count)
    {
        if (count == 0)
            return --left >= 0 && sum_of_cells(lines) == sum;
        // Going on behind `i` tries each combination once, not in every order.
        for (std::size_t i = first; i < groups.size() && left > 0; ++i) {
            const std::vector<std::string> touched = give_back(groups[i]);
            const bool is_found = tries(groups, i + 1, count - 1);
            // Put back after a match, too, so that the next trial starts from the sheet as it
            // came.
            for (std::size_t cell = 0; cell < touched.size(); ++cell)
                lines[groups[i][cell].line][groups[i][cell].column] = touched[cell];
            if (is_found) {
                found.insert(found.end(), groups[i].begin(), groups[i].end());
                return true;
            }
        }
        return false;
    }

    std::vector<std::string> give_back(const Group& group)
    {
        std::vector<std::string> touched;
        for (const TouchedCell& cell : group)
            touched.push_back(std::exchange(lines[cell.line][cell.column], here[cell.line][cell.column]));
        return touched;
    }

    std::vector<LineCells> lines;
    const std::vector<LineCells>& here;
    const std::string& sum;
    int left = 0;
};

}

// Missing cells become empty ones, so that a column index is valid in both lines.
static void make_as_long(LineCells& one, LineCells& other)
{
    const std::size_t length = std::max(one.size(), other.size());
    one.resize(length);
    other.resize(length);
}

std::optional<std::vector<TouchedCell>> touched_cells(const std::vector<LineCells>& sheet,
    const std::vector<LineCells>& here, const std::string& sum_as_written)
{
    std::vector<LineCells> there = sheet;
    std::vector<LineCells> own = here;
    std::map<std::pair<std::string, std::size_t>, Search::Group> columns;
    std::map<std::size_t, Search::Group> rows;
    std::vector<Search::Group> cells;
    for (std::size_t line = 0; line < there.size(); ++line) {
        // The card has no such line any more, so there is nothing to give back.
        if (own[line].empty())
            continue;
        make_as_long(there[line], own[line]);
        for (std::size_t column = 1; column < there[line].size(); ++column)
            if (there[line][column] != own[line][column]) {
                // The first cell is part of the key: the same column in another kind of line is
                // another group.
                columns[{there[line][0], column}].push_back({line, column});
                cells.push_back({{line, column}});
                if (line > 0)
                    rows[line].push_back({line, column});
            }
    }
    std::vector<Search::Group> by_column, by_row;
    for (auto& [column, group] : columns)
        by_column.push_back(std::move(group));
    for (auto& [row, group] : rows)
        by_row.push_back(std::move(group));
    Search search(there, own, sum_as_written);
    // Whole columns come first: one changed in thirty lines is a single group, but would be far
    // beyond three single cells. Without any difference there are no groups, and the answer is
    // none.
    if (search.finds_among(by_column, 3) || search.finds_among(by_row, 2) || search.finds_among(cells, 3))
        return search.found;
    return std::nullopt;
}

}
