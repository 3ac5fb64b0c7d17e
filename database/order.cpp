/*
 * Keeps a list of marks in key order, each counting the entries from itself up to the next mark,
 * and finds places by adding up those counts. The list is built by appending in order. After that,
 * each insertion or removal must be reported here, or later places are wrong. When an insertion
 * reports a mark as too full, the caller names a middle entry and splits it.
 */
#include "database/order.h"

#include <algorithm>

namespace database {

void Order::append(const Entry& entry)
{
    // The empty key with id -1 lets mark_of step back by one without leaving the list.
    if (marks.empty() || marks.back().count == spacing)
        marks.push_back({marks.empty() ? Entry {{}, -1} : entry, 0});
    ++marks.back().count;
    ++all;
}

std::size_t Order::mark_of(const Entry& entry) const
{
    const auto after = std::ranges::upper_bound(marks, entry, {}, &Mark::first);
    return static_cast<std::size_t>(after - marks.begin()) - 1;
}

Order::Place Order::of_row(std::int32_t row) const
{
    // With counts 128 and 50, row 128 stops at the first mark with 0 before it, row 129 at the
    // second with 128.
    std::int32_t before = 0;
    std::size_t at = 0;
    while (before + marks[at].count < row)
        before += marks[at++].count;
    return {marks[at].first, before};
}

Order::Place Order::of(const Entry& entry) const
{
    const std::size_t at = mark_of(entry);
    std::int32_t before = 0;
    for (std::size_t i = 0; i < at; ++i)
        before += marks[i].count;
    return {marks[at].first, before};
}

bool Order::added(const Entry& entry)
{
    ++all;
    if (marks.empty())
        marks.push_back({Entry {{}, -1}, 0});
    return ++marks[mark_of(entry)].count > 2 * spacing;
}

void Order::split(const Entry& near, const Entry& middle, std::int32_t before_middle)
{
    const std::size_t at = mark_of(near);
    // An overfull mark of 257 entries, split with 128 before the middle, leaves 128 and 129; the
    // total stays.
    const std::int32_t rest = marks[at].count - before_middle;
    marks[at].count = before_middle;
    marks.insert(marks.begin() + static_cast<std::ptrdiff_t>(at) + 1, {middle, rest});
}

// The first mark stays: it stands before every entry to come.
void Order::removed(const Entry& entry)
{
    --all;
    const std::size_t at = mark_of(entry);
    if (--marks[at].count == 0 && at > 0)
        marks.erase(marks.begin() + static_cast<std::ptrdiff_t>(at));
}

}
