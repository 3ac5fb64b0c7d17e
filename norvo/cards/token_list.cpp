/*
 * Keeps elements of equal length end to end in one byte vector and finds them by comparing their
 * first bytes, one element after another. Both lengths must be set before the first element is
 * added, because every place is turned into a byte offset with them. Two helpers for searching by
 * typed text stand at the end.
 */
#include "norvo/cards/token_list.h"

#include "kt4/base/check.h"
#include "kt4/base/convert.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"

#include <algorithm>

namespace norvo {

static std::size_t offset(const tok_list& list, std::int32_t place)
{
    // With elements of 12 bytes, place 3 begins at byte 24.
    return static_cast<std::size_t>(place - 1) * static_cast<std::size_t>(list.element_length);
}

static bool has(const tok_list& list, std::int32_t place)
{
    return place >= 1 && place <= list.count;
}

Result open_tok_list(tok_list& list)
{
    list.count = 0;
    list.elements.clear();
    return 0;
}

Result close_tok_list(tok_list& list)
{
    // Both lengths survive, so the list can be opened again as it is.
    list = {list.element_length, list.key_length};
    return 0;
}

Result add_tok(tok_list& list, std::span<const std::byte> element)
{
    // A shorter element is refused and a longer one cut, so the vector stays exactly count times
    // element_length long.
    if (element.size() < static_cast<std::size_t>(list.element_length))
        return bad_argument;
    list.elements.insert(list.elements.end(), element.begin(), element.begin() + list.element_length);
    ++list.count;
    return 0;
}

std::int32_t find_tok(const tok_list& list, std::span<const std::byte> key)
{
    return find_next_tok(list, 1, key);
}

std::int32_t find_next_tok(const tok_list& list, std::int32_t from, std::span<const std::byte> key)
{
    // Only the first key_length bytes of the key count. That length may not exceed the element's,
    // or the comparison would run into the next element. To go on after a match, pass its place
    // plus 1.
    const auto length = static_cast<std::size_t>(list.key_length);
    if (key.size() < length)
        return 0;
    for (std::int32_t place = std::max(from, 1); place <= list.count; ++place)
        if (std::ranges::equal(
                std::span(list.elements).subspan(offset(list, place), length), key.first(length)))
            return place;
    return 0;
}

void get_tok(const tok_list& list, std::int32_t place, std::span<std::byte> element)
{
    if (has(list, place))
        std::copy_n(list.elements.begin() + static_cast<std::ptrdiff_t>(offset(list, place)),
            std::min<std::size_t>(element.size(), static_cast<std::size_t>(list.element_length)),
            element.begin());
}

void put_tok(tok_list& list, std::int32_t place, std::span<const std::byte> element)
{
    // A shorter element replaces only its own bytes; the rest of the stored one stays.
    if (has(list, place))
        std::copy_n(element.begin(),
            std::min<std::size_t>(element.size(), static_cast<std::size_t>(list.element_length)),
            list.elements.begin() + static_cast<std::ptrdiff_t>(offset(list, place)));
}

std::int32_t convert_str2dataitem(std::string_view text, std::span<std::byte> value, const Kt2DataItem& item)
{
    const std::size_t length = std::min<std::size_t>(item.length, value.size());
    switch (item.type) {
    case item_type::integer:
    case item_type::raw:
        BufToBin(static_cast<int>(length), text, value.data());
        break;
    case item_type::date:
    case item_type::fixed:
        if (!from_edit(item.type == item_type::date ? plain_date(text) : std::string(text), item.type, 0,
                value.first(length))
                 .ok())
            return 0;
        break;
    case item_type::text:
    case item_type::characters:
        // Text isn't padded: "ros" for a field of 30 bytes writes 3 and answers 3.
        return static_cast<std::int32_t>(
            std::ranges::copy(text.substr(0, length), reinterpret_cast<char*>(value.data())).out
            - reinterpret_cast<char*>(value.data()));
    default:
        return static_cast<std::int32_t>(text.size());
    }
    return static_cast<std::int32_t>(length);
}

std::int32_t ric_contains(std::string_view text, std::string_view part)
{
    // True means absent here, which is how a match becomes 0.
    return folded(text).find(folded(part)) == std::string::npos;
}

}
