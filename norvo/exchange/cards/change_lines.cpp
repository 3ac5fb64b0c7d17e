/*
 * Takes apart the two lines of a change: the header, whose fields stand at fixed places, and the
 * card, whose mark is found from the end. The ending and the code come back as views into the
 * caller's line or record, which must outlive them. A header and a text are copies.
 */
#include "norvo/exchange/cards/change_lines.h"

#include "database/exchanged_cards.h"
#include "kt4/base/format.h"

#include <charconv>

namespace norvo {

std::optional<ChangeHeader> ChangeHeader::in(std::string_view line)
{
    constexpr std::size_t archive_at = 5;
    constexpr std::size_t company_at = 10;
    if (!line.starts_with('#') || line.size() <= company_at || line[archive_at - 1] != '\t'
        || line[company_at - 1] != '\t')
        return {};
    ChangeHeader header {std::string(line.substr(0, 4)), String2ID(line.substr(archive_at), 0)};
    const char* const end = line.data() + line.size();
    // Reading stops at the first character that is no digit, so "3" and a tab give company 3. A
    // number too large for an int is refused.
    const auto read = std::from_chars(line.data() + company_at, end, header.company);
    return read.ec == std::errc() && header.company >= 0 ? std::optional(header) : std::nullopt;
}

ChangeEnding ChangeEnding::of(std::string_view line)
{
    // Empty columns at the end would hide the mark. Of a line of tabs alone nothing is left, as
    // npos + 1 is 0.
    line = line.substr(0, line.find_last_not_of('\t') + 1);
    ChangeEnding ending {HeadMark::in(line), {}};
    if (!ending.mark.card.empty()) {
        line = line.substr(0, line.rfind('\t'));
        ending.more = line.substr(line.rfind('\t') + 1);
    }
    return ending;
}

int variant_of(Code archive)
{
    return leaves_with_rows(archive) ? 1 : -1;
}

ConstBytes code_of(const database::Archive& archive, ConstBytes record)
{
    const database::Segment& code = database::key_of(archive, shared_key(archive, record)).segments.front();
    return record.subspan(code.offset, code.length);
}

std::string text_of(ConstBytes bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

}
