/*
 * Splits delimited lines into fields, puts fields back into quotes, and joins lines that a break
 * inside a quoted cell has parted. next_field() and as_field() are each other's reverse;
 * join_cell() is for a whole line, before fields are taken off it.
 */
#include "kt4/files/delimited.h"

#include <algorithm>

static constexpr char quote = '"';

// With ';' the text a;b"c becomes "a;b""c". A quote further inside, without a separator, needs no
// quoting, as next_field() minds only one at the start.
std::string as_field(std::string_view text, char separator)
{
    const bool is_comment = text.starts_with("//");  // where it begins a line
    if (!text.starts_with(quote) && !is_comment && text.find(separator) == text.npos)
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
            // Steps over the second of a doubled pair. Any other letter behind a quote shows that
            // the quotes belong to the text.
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
    // Removes one of each pair and moves past the one that stays, so four quotes in a row become
    // two and not one.
    for (std::size_t at = 0; close != rest.npos && (at = field.find("\"\"", at)) != field.npos; ++at)
        field.erase(at, 1);
    return field;
}

std::size_t behind_quotes(std::string_view text)
{
    for (std::size_t i = 1; i < text.size(); ++i)
        if (text[i] == quote && (++i == text.size() || text[i] != quote))
            return i;
    return text.npos;
}

// Where the cell begins whose quotes don't end in the line.
static std::size_t open_cell(std::string_view line, char separator)
{
    // With tabs only the last cell is looked at, because a tab ends a cell even within open
    // quotes.
    for (std::size_t cell = separator == '\t' ? line.rfind('\t') + 1 : 0; cell < line.size();) {
        const std::size_t quoted = line[cell] == quote ? behind_quotes(line.substr(cell)) : 0;
        if (quoted == line.npos)
            return cell;
        const std::size_t end = line.find(separator, cell + quoted);
        if (end == line.npos)
            break;
        cell = end + 1;
    }
    return line.npos;
}

bool join_cell(std::string& line, char separator, const std::function<const std::string*()>& next)
{
    constexpr int most_lines = 100;
    const std::size_t cell = open_cell(line, separator);
    if (cell == line.npos)
        return false;
    // Works on a copy, so a line that can't be joined stays as it was.
    std::string joined = line;
    std::size_t quoted = line.npos;
    for (int lines = 1; quoted == line.npos; ++lines) {
        const std::string* const more = lines < most_lines ? next() : nullptr;
        if (!more)
            return false;
        joined.append(1, ' ').append(*more);
        quoted = behind_quotes(std::string_view(joined).substr(cell));
    }
    const std::string_view behind = std::string_view(joined).substr(cell + quoted);
    const bool has_tab = separator == '\t' && joined.find('\t', cell) < cell + quoted;
    if (has_tab || !(behind.empty() || behind.starts_with(separator)))
        return false;
    line = std::move(joined);
    return true;
}
