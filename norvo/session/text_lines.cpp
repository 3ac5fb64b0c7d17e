#include "norvo/session/text_lines.h"

#include "kt4/base/text.h"

#include <algorithm>

namespace norvo {

// Texts in the program's one-byte characters hardly ever look like UTF-8 by chance: each letter beyond ASCII
// would need the right ones behind it.
static bool is_utf8(std::string_view text)
{
    for (std::size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        const int more = first < 0x80 ? 0 : first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        if (first >= 0x80 && (first < 0xC2 || first > 0xF4))
            return false;
        for (int n = 0; n < more; ++n, ++i)
            if (i >= text.size() || (static_cast<unsigned char>(text[i]) & 0xC0) != 0x80)
                return false;
    }
    return true;
}

TextLines::TextLines(const FileSpec& from)
    : failure(std_imp_open(file, from))
{
}

const std::string* TextLines::next()
{
    if (!failure.ok())
        return nullptr;
    if (const std::int32_t end = FAReadLine(file, line); end < 0) {
        if (end != file_error::end_of_file)
            failure = end;
        return nullptr;
    }
    constexpr std::string_view utf8_mark = "\xEF\xBB\xBF";
    if (++count == 1 && line.starts_with(utf8_mark))
        line.erase(0, utf8_mark.size());
    if (!is_utf8(line))
        line = to_utf8(line);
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

static constexpr char quote = '"';

std::string as_field(std::string_view text, char separator)
{
    if (!text.starts_with(quote) && text.find(separator) == text.npos)
        return std::string(text);
    std::string field(1, quote);
    for (const char c : text)
        field.append(c == quote ? 2 : 1, c);
    return field + quote;
}

// Where the quotes that a field begins with end; npos for quotes that are the text's own.
static std::size_t closing_quote(std::string_view text, char separator)
{
    for (std::size_t i = 1; i < text.size(); ++i)
        if (text[i] == quote) {
            if (i + 1 == text.size() || text[i + 1] == separator)
                return i;
            if (text[++i] != quote)
                return text.npos;
        }
    return text.npos;
}

std::string next_field(std::string_view& rest, char separator)
{
    const std::size_t close = rest.starts_with(quote) ? closing_quote(rest, separator) : rest.npos;
    const std::size_t end = close == rest.npos ? std::min(rest.find(separator), rest.size()) : close + 1;
    std::string field(close == rest.npos ? rest.substr(0, end) : rest.substr(1, close - 1));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    for (std::size_t at = 0; close != rest.npos && (at = field.find("\"\"", at)) != field.npos; ++at)
        field.erase(at, 1);
    return field;
}

void getfield(std::string_view& rest, std::span<char> to)
{
    const std::size_t end = std::min(rest.find_first_of("\t\r\n"), rest.size());
    std::ranges::copy(rest.substr(0, std::min(end, to.size())), to.begin());
    rest.remove_prefix(std::min(end + 1, rest.size()));
}

std::string string_copy_to_integer_cstring(std::string_view text, std::int32_t size)
{
    std::string digits(text.substr(0, size > 0 ? static_cast<std::size_t>(size) - 1 : text.npos));
    std::erase_if(digits, [](char c) { return !is_digit(c); });
    return digits;
}

// ---- Files

Result std_imp_open(FAFileHandle& file, const FileSpec& from)
{
    FAFileHandle opened;
    const Result result = FAOpen(opened, from, file_mode::read);
    if (result.ok())
        file = std::move(opened);
    return result;
}

Result std_imp_close(FAFileHandle& file)
{
    return FAClose(file);
}

void fa_writefield(FAFileHandle& file, std::string_view text)
{
    ignore(FAPutBytes(file, std::as_bytes(std::span(text.data(), text.size()))), "it stays in the handle");
    ignore(FAPutc(file, '\t'), "it stays in the handle");
}

}
