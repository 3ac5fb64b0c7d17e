/*
 * Reads text files in several encodings line by line as UTF-8, and takes fields and figures out of
 * such lines. The constructor goes through the whole file once to judge its accented letters, then
 * returns to the start, and next converts by that judgement. An error stays in failure: from then
 * on next gives no line, and length and position give 0. At a normal end next also gives none, but
 * failure stays clear.
 */
#include "norvo/session/text_lines.h"

#include "common/upkeep.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"

#include <algorithm>

namespace norvo {

// Opening fills file while failure is being initialized, so file has to be declared before failure
// in the class.
TextLines::TextLines(const FileSpec& from)
    : failure(std_imp_open(file, from))
{
    AccentCount accents;
    std::string block(64 * 1024, '\0');
    std::int32_t got = 0;
    // The block is used again for each read, so just the first got characters are new.
    while (failure.ok() && (got = FARead(file, std::as_writable_bytes(std::span(block)))) > 0)
        accents.add(std::string_view(block).substr(0, static_cast<std::size_t>(got)));
    accents.add("\n");  // the file may end with an accent
    has_windows_letters = accents.has_more_of_windows();
    if (failure.ok())
        failure = FASetPos(file, From::start, 0);
}

const std::string* TextLines::next()
{
    if (!failure.ok())
        return nullptr;
    const std::int32_t end = FAReadLine(file, line);
    if (end < 0) {
        if (end != file_error::end_of_file)
            failure = end;
        return nullptr;
    }
    endless = end == line_kind::unfinished && !line.ends_with('\x1A');
    if (end == line_kind::unfinished) {
        // "abc" with two marks is cut to length 3. If there are only marks, npos + 1 wraps to 0
        // and the line becomes empty, which ends the text.
        line.resize(line.find_last_not_of('\x1A') + 1);  // with which old programs end a text
        if (line.empty())
            return nullptr;
    }
    if (count == 0 && is_in_utf16(line)) {
        failure = refusal::text_is_utf16;
        return nullptr;
    }
    // The mark can stand only at the start of the file; left there, it would become part of the
    // first field.
    if (++count == 1)
        line.erase(0, length_of_utf8_mark(line));
    // Plain ASCII is the same in all these encodings and needs no conversion.
    if (std::ranges::all_of(line, [](char c) { return static_cast<unsigned char>(c) < 0x80; }))
        return &line;
    // Decided line by line: one that is already UTF-8 stays, and the others follow the judgement
    // on the whole file.
    if (!is_in_utf8(line))
        line = has_windows_letters ? windows_to_utf8(line) : to_utf8(line);
    // The way through the program's own characters and back leaves only what these can express, so
    // callers see the text as it can be stored.
    line = to_utf8(from_utf8(with_known_signs(std::move(line))));
    return &line;
}

std::int64_t TextLines::length()
{
    return failure.ok() ? FAGetEof(file) : 0;
}

std::int64_t TextLines::position()
{
    return failure.ok() ? FAGetPos(file) : 0;
}

// ---- Fields

void getfield(std::string_view& rest, std::span<char> to)
{
    // Takes one separator with the field: "A\tB" gives "A" and leaves "B". A field longer than its
    // target is cut but skipped whole. No closing zero is written, so the caller prepares the
    // target.
    const std::size_t end = std::min(rest.find_first_of("\t\r\n"), rest.size());
    std::ranges::copy(rest.substr(0, std::min(end, to.size())), to.begin());
    rest.remove_prefix(std::min(end + 1, rest.size()));
}

std::string next_field_within(std::string_view& line, std::size_t width)
{
    const std::string field = next_field(line);
    // Cut before the conversion, as one character may take several bytes in UTF-8 and width would
    // then count wrongly.
    return to_utf8(trim(std::string_view(field).substr(0, width)));
}

std::optional<rules::Dec> figure_in(std::string_view text, int decimals)
{
    const rules::Dec too_large = 100'000'000;
    text = trim(text);
    std::string_view digits = text.substr(text.starts_with('-') || text.starts_with('+') ? 1 : 0);
    // Only the first point or comma divides: "12,5" passes, but "1.234,5" leaves "234,5" as its
    // fraction and is refused for the comma. A lone sign or mark is refused too, while a blank
    // text goes on to Dec::typed.
    const std::size_t mark = digits.find_first_of(".,");
    const auto is_no_digit = [](char c) { return !is_digit(c); };
    const auto whole = digits.substr(0, mark);
    const auto fraction = mark == digits.npos ? "" : digits.substr(mark + 1);
    if (std::ranges::any_of(whole, is_no_digit) || std::ranges::any_of(fraction, is_no_digit)
        || (!text.empty() && whole.empty() && fraction.empty()))
        return {};
    const auto figure = rules::Dec::typed(text);
    // Tested on the figure as typed, before it is brought to its decimals, and for both signs:
    // 99999999 passes, 100000000 doesn't.
    if (figure.absolute().compare(too_large) >= 0)
        return {};
    return figure.at(decimals);
}

std::string string_copy_to_integer_cstring(std::string_view text, std::int32_t size)
{
    // size counts a closing zero, and the cut comes before the sifting: "12-345" with size 6
    // becomes "12-34", then "1234". A size of 0 or less takes the whole text.
    std::string digits(text.substr(0, size > 0 ? static_cast<std::size_t>(size) - 1 : text.npos));
    std::erase_if(digits, [](char c) { return !is_digit(c); });
    return digits;
}

// ---- Files

Result std_imp_open(FAFileHandle& file, const FileSpec& from)
{
    FAFileHandle opened;
    const Result result = FAOpen(opened, from, file_mode::read);
    // The caller's handle is replaced only on success.
    if (result.ok())
        file = std::move(opened);
    return result;
}

Result std_imp_close(FAFileHandle& file)
{
    return FAClose(file);
}

// Every field gets a tab after it, the last one too. A tab inside the text would split the field,
// and errors show only in the handle, which the caller has to ask.
void fa_writefield(FAFileHandle& file, std::string_view text)
{
    ignore(FAPutBytes(file, std::as_bytes(std::span(text.data(), text.size()))), "it stays in the handle");
    ignore(FAPutc(file, '\t'), "it stays in the handle");
}

}
