#include "database/keys.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"

#include <algorithm>

namespace database {

static constexpr std::size_t series_length = 6;
static constexpr std::size_t year_end = 8;
static constexpr std::size_t document_length = 18;

std::string native_key(const Key& key, ConstBytes record)
{
    std::string native;
    for (const Segment& segment : key.segments)
        native.append(reinterpret_cast<const char*>(record.data()) + segment.offset, segment.length);
    return native;
}

static void append_number(std::string& out, std::string_view value)
{
    out.append(value.rbegin(), value.rend());
    out[out.size() - value.size()] ^= '\x80';
}

static std::string folded_to(std::string_view text, std::size_t length)
{
    std::string plain = folded(text);
    plain.resize(length, ' ');
    return plain;
}

// Years up to 31 follow 99; what is no year sorts before all.
static void append_year(std::string& out, std::string_view year)
{
    const int value = 10 * (year[0] - '0') + (year[1] - '0');
    const int ordered = value <= 31 ? value + 100 : value;
    out += static_cast<char>(std::clamp(ordered, 0, 255));
    if (!is_digit(year[0]) || !is_digit(year[1]))
        out.back() = 0;
    out += year;
}

// A number that begins with digits sorts by their value, then by what follows, then by leading zeros.
static void append_document_number(std::string& out, std::string_view text)
{
    const auto digits = static_cast<std::size_t>(std::ranges::find_if_not(text, is_digit) - text.begin());
    if (digits == 0) {
        out += folded_to(text, text.size());
        out.append(10, '\0');
        return;
    }
    std::uint64_t value = 0;
    for (const char digit : text.substr(0, digits))
        value = value * 10 + static_cast<std::uint64_t>(digit - '0');
    out += '0';
    char number[8];
    store_big<std::uint64_t>(number, value);
    out.append(number, 8);
    out += folded_to(text.substr(digits), 10);
    out += static_cast<char>(digits);
}

static void append_document(std::string& out, std::string_view value)
{
    out += folded_to(value.substr(0, series_length), series_length);
    append_year(out, value.substr(series_length, 2));
    append_document_number(out, value.substr(year_end));
}

std::string encode_whole(const Key& key, std::string_view native)
{
    std::string out;
    for (const Segment& segment : key.segments) {
        const std::string_view value = native.substr(0, segment.length);
        native.remove_prefix(segment.length);
        switch (segment.kind) {
        case SegmentKind::number:
            append_number(out, value);
            break;
        case SegmentKind::date:
            out.append(value.rbegin(), value.rend());
            break;
        case SegmentKind::code:
            out += value;
            break;
        case SegmentKind::folded:
            out += folded_to(value, segment.length);
            break;
        case SegmentKind::document:
            append_document(out, value);
            break;
        }
    }
    return out;
}

// Part of a document key narrows by its series alone; the rest is compared field by field.
static Search part_of_document(Search search, std::string_view value)
{
    search.from += folded(value.substr(0, series_length));
    return search;
}

std::optional<Search> encode(const Key& key, std::string_view native)
{
    Search search;
    std::string_view rest = native;
    for (const Segment& segment : key.segments) {
        if (rest.empty())
            return search;
        if (rest.size() >= segment.length) {
            const Segment one[] = {segment};
            search.from += encode_whole({one}, rest.substr(0, segment.length));
            rest.remove_prefix(segment.length);
            continue;
        }
        switch (segment.kind) {
        case SegmentKind::number:
        case SegmentKind::date:
            return std::nullopt;
        case SegmentKind::code:
            search.from += rest;
            return search;
        case SegmentKind::folded:
            search.from += folded(rest);
            return search;
        case SegmentKind::document:
            search.native = native;
            return part_of_document(std::move(search), rest);
        }
    }
    if (!std::ranges::all_of(rest, [](char c) { return c == ' ' || c == '\0'; }))
        return std::nullopt;
    return search;
}

bool begins_with(std::string_view native, std::string_view wanted)
{
    return folded(native.substr(0, wanted.size())) == folded(wanted);
}

}
