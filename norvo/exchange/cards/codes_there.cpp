#include "norvo/exchange/cards/codes_there.h"

#include "common/errors.h"
#include "database/archive.h"
#include "database/exchanged_cards.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <string>

namespace norvo {

// It stands among the marks, under the negative of the card's number.
static std::string mark_of_code(ConstBytes code)
{
    const std::string_view text(reinterpret_cast<const char*>(code.data()), code.size());
    return '=' + std::string(text.substr(0, text.find_last_not_of(std::string_view("\0 ", 2)) + 1));
}

Result note_code_there(Code archive, std::int32_t card, ConstBytes code)
{
    return note_marked_card(archive, -card, mark_of_code(code));
}

Result card_with_code_there(Code archive, ConstBytes code)
{
    const std::string mark = mark_of_code(code);
    std::int32_t card = 0;
    const Result found = mark.size() > 1 ? card_of_mark(archive, mark, card) : Result(0);
    return found.ok() ? Result(std::abs(card)) : found;
}

// Above 0 when it is another one here. A card that is gone has none any more.
static Result put_own_code(const database::Archive& archive, std::span<std::byte> code)
{
    const Result card = card_with_code_there(archive.code, code);
    if (!card.ok())
        return card;
    std::vector<std::byte> record(archive.length);
    if (card > 0 && ZRTGetRecordFromRecID(archive.code, card, record).ok()) {
        const std::size_t place = database::key_of(archive, 1).segments[0].offset;
        std::ranges::copy(std::span(record).subspan(place, code.size()), code.begin());
        return 1;
    }
    std::int32_t own = 0;
    std::string other_code;
    const bool is_another = ZRTGetArchDataFromKey(archive.code, 1, code, record, &own).ok()
        && mark_of_card(archive.code, -own, &other_code) > 0 && other_code.starts_with('=');
    return is_another ? Result(refusal::code_taken) : Result(0);
}

Result read_own_code(Code archive, std::span<std::byte> record)
{
    const database::Archive& known = *database::find_archive(archive);
    const database::Segment& code = database::key_of(known, 1).segments.front();
    return put_own_code(known, record.subspan(code.offset, code.length));
}

Result read_named_codes(Code archive, std::span<std::byte> record)
{
    std::set<std::uint16_t> done;  // codes of several archives may stand in one field
    for (const database::Reference& reference : database::find_archive(archive)->references) {
        const database::Archive& named = *database::find_archive(reference.archive);
        const std::size_t length = database::key_of(named, 1).segments[0].length;
        if (done.contains(reference.offset))
            continue;
        const Result read = put_own_code(named, record.subspan(reference.offset, length));
        if (!read.ok())
            return read;
        if (read > 0)
            done.insert(reference.offset);
    }
    return 0;
}

}
