/*
 * Works out a quote's next revision as text: the last level counts up by one, or a new level opens
 * with the first number.
 */
#include "norvo/sales/quotes/revision.h"

#include <charconv>
#include <cstdint>

namespace norvo {

static std::string with_next_number(std::string_view revision)
{
    // Without a dot rfind gives npos, and adding one wraps to 0, so the whole text is the last
    // level: 02.09 becomes 02.10, and 02 becomes 03.
    const std::size_t last_level = revision.rfind('.') + 1;
    const std::string_view digits = revision.substr(last_level);
    if (digits.empty())
        return std::string(revision);
    std::uint64_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    ++number;
    return std::string(revision.substr(0, last_level)) + (number < 10 ? "0" : "") + std::to_string(number);
}

std::string set_next_revision(std::string_view revision, RevisionStep step, std::size_t length)
{
    if (revision.empty())
        return std::string(first_revision);
    const std::string next = step == RevisionStep::next
        ? with_next_number(revision)
        : std::string(revision).append(".").append(first_revision);
    return next.size() > length ? std::string(length, '-') : next;
}

}
