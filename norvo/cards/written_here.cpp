/*
 * Remembers saved card numbers in a set in memory; noting and asking build their key in the same
 * function.
 */
#include "norvo/cards/written_here.h"

#include "kt4/base/date.h"
#include "norvo/session/session.h"

#include <set>
#include <string>
#include <tuple>

namespace norvo {

static std::set<std::tuple<DayNumber, std::string, std::int32_t, Code, std::int32_t>> written;

static auto key_of(Code archive, std::int32_t number)
{
    // Read at each call: once day or company has changed, earlier entries stay but no longer
    // match.
    return std::tuple(today(), zrt_udp.company_file, zrt_udp.company, archive, number);
}

void note_written_here(Code archive, std::int32_t number)
{
    written.insert(key_of(archive, number));
}

bool was_written_here(Code archive, std::int32_t number)
{
    return written.contains(key_of(archive, number));
}

}
