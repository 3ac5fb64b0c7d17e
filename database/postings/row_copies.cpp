#include "database/postings/postings.h"

#include "kt4/base/memory.h"

#include <algorithm>

namespace database {

static constexpr struct {
    Code heads;
    std::size_t in_head;
    std::size_t in_row;
    std::size_t length;
} copies[] = {
    {id("DBPN"), 28, 6, 2},  // date
};

// A flag of the head says that it belongs to the previous fiscal year. Its rows have the same flag, and a
// word for their keys: 0 for the current year, 1 for the previous one.
static constexpr struct {
    Code heads;
    std::size_t head_flags;
    std::size_t row_flags;
    std::size_t row_year;
} years[] = {
    {id("DBPN"), 60, 132, 142},
};

void post_head_to_row(Code heads, stored::ConstPlace head, stored::Place row)
{
    constexpr std::byte previous_year {1};
    for (const auto& copy : copies)
        if (copy.heads == heads)
            std::ranges::copy(head.subspan(copy.in_head, copy.length), &row[copy.in_row]);
    for (const auto& year : years) {
        if (year.heads != heads)
            continue;
        const std::byte flag = head[year.head_flags] & previous_year;
        row[year.row_flags] = (row[year.row_flags] & ~previous_year) | flag;
        store_little<std::int16_t>(&row[year.row_year], flag == previous_year);
    }
}

}
