/*
 * Turns the fields of a key, as a record stores them, into bytes whose plain comparison gives the
 * key's order. native_key cuts the fields out of a record, encode_whole rewrites them segment by
 * segment, and encode does the same for a search value that may stop early. Where the encoded
 * beginning can't say all that was asked, Search::native keeps the value, for begins_with to
 * compare with the records found.
 */
#include "database/keys.h"

#include "kt4/base/memory.h"
#include "kt4/base/record.h"
#include "kt4/base/text.h"
#include "kt4/files/key_order.h"

#include <algorithm>

namespace database {

static constexpr std::size_t series_length = 6;
static constexpr std::size_t year_end = 8;
static constexpr std::size_t number_length = 10;

std::string native_key(const Key& key, ConstBytes record, int side)
{
    std::string native;
    for (const Segment& segment : key.segments) {
        const std::size_t begin = native.size();
        // The side isn't read from the record: it goes into the first byte, and resize leaves the
        // others zero.
        if (segment.kind == SegmentKind::side) {
            native.resize(begin + segment.length);
            native[begin] = static_cast<char>(side);
            continue;
        }
        // A second_offset of 0 means that both sides share the field.
        const bool second = side != 0 && segment.second_offset != 0;
        native += text_at(record, second ? segment.second_offset : segment.offset, segment.length);
    }
    return native;
}

// Negative numbers come first.
static void append_number(std::string& out, std::string_view value)
{
    // The first byte appended holds the sign. Flipping its top bit turns the FF that begins -1
    // into 7F, below the 80 that then begins 0.
    const std::size_t sign = out.size();
    append_key_field(out, value, item_type::integer);
    out[sign] ^= '\x80';
}

static std::string folded_to(std::string_view text, std::size_t length)
{
    std::string plain = folded(text);
    plain.resize(length, ' ');
    return plain;
}

// What is no year sorts before all.
static void append_year(std::string& out, std::string_view year)
{
    const bool is_year = is_digit(year[0]) && is_digit(year[1]);
    out += static_cast<char>(is_year ? ordered_year(year[0], year[1]) : 0);
    out += year;
}

// A number that begins with digits sorts by their value, then by what follows, then by leading zeros: where
// the text ends, the filling comes after every character.
static void append_document_number(std::string& out, std::string_view text)
{
    const LeadingNumber number = leading_number(text);
    if (number.digits == 0) {
        out += folded_to(text, number_length);
        return;
    }
    // Ten digits can pass 32 bits, hence eight bytes, the high one first. "7" and "007" both give
    // '0' and the value 7, then nine blanks and one FF against seven blanks and three FF: at the
    // eighth place a blank meets FF, so "7" comes first.
    char value[8];
    store_big<std::uint64_t>(value, number.value);
    out += '0';
    out.append(value, sizeof value);
    out += folded_to(text.substr(number.digits), number_length - number.digits);
    out.append(number.digits, '\xFF');
}

static void append_document(std::string& out, std::string_view value)
{
    out += folded_to(value.substr(0, series_length), series_length);
    append_year(out, value.substr(series_length, 2));
    append_document_number(out, value.substr(year_end));
}

// The fields are cut by their lengths alone, so native must hold every segment in full.
std::string encode_whole(const Key& key, std::string_view native)
{
    std::string out;
    for (const Segment& segment : key.segments) {
        const std::string_view value = native.substr(0, segment.length);
        native.remove_prefix(segment.length);
        switch (segment.kind) {
        case SegmentKind::number:
        case SegmentKind::side:
            append_number(out, value);
            break;
        case SegmentKind::date:
            append_key_field(out, value, item_type::date);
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
        // Part of a number, date or side is no beginning of its encoded bytes, so no search can be
        // made of it.
        case SegmentKind::number:
        case SegmentKind::date:
        case SegmentKind::side:
            return std::nullopt;
        case SegmentKind::code:
            search.from += rest;
            return search;
        case SegmentKind::folded:
            // Not filled with blanks, which would shut out longer texts.
            search.from += folded(rest);
            return search;
        case SegmentKind::document:
            // The whole value, not just the rest: begins_with compares from the first field on.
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
