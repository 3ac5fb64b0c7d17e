/*
 * Remembers card numbers in memory, each under the day and company current when it was noted, so
 * after midnight or a change of company earlier entries stay stored but no longer match.
 */
#include "norvo/cards/known_here.h"

#include "kt4/base/date.h"
#include "norvo/session/session.h"

#include <set>
#include <string>
#include <tuple>

namespace norvo {

static std::set<std::tuple<DayNumber, std::string, std::int32_t, Code, std::int32_t>> known;

static auto key_of(Code archive, std::int32_t number)
{
    return std::tuple(today(), zrt_udp.company_file, zrt_udp.company, archive, number);
}

void note_known_here(Code archive, std::int32_t number)
{
    known.insert(key_of(archive, number));
}

bool is_known_here(Code archive, std::int32_t number)
{
    return known.contains(key_of(archive, number));
}

}
