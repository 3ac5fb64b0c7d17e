/*
 * Cuts suppliers' files into records of fixed width or lines with tabs, and reads the prices, days
 * and discounts in them. FixedLines loads the whole file and checks every record before it hands
 * out the first; TabbedLines reads on as it goes, and keeps lines it has looked at ahead of their
 * turn. A LineReader carries on past what it can't read and answers a zero or blank for it, so its
 * result has to be asked before the values are used.
 */
#include "norvo/partners/catalogues/catalogue_lines.h"

#include "common/catalogues.h"
#include "common/spreadsheets.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/base/windows_text.h"
#include "norvo/cards/lost_digits.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/prints/job.h"
#include "rules/article_prices.h"
#include "rules/discount.h"

#include <algorithm>

namespace norvo {

Result FixedLines::open(const FileSpec& file, std::size_t wanted, ArticleImport& into)
{
    std::string text;
    if (const Result read = read_text(file, text); !read.ok())
        return read;
    const std::string_view behind
        = std::string_view(text).substr(std::min(text.find_first_of("\r\n"), text.size()));
    // The end of the first line sets what all others must end with. A file of one line leaves
    // nothing behind it, and so no records.
    end = behind.starts_with("\r\n") ? "\r\n" : behind.starts_with('\r') ? "\r" : "\n";
    width = wanted;
    lines = behind.substr(std::min(end.size(), behind.size()));
    // The length is given because the last of these signs is a zero, which would otherwise end the
    // literal. The last record thus loses its line's end.
    lines.resize(lines.find_last_not_of(std::string_view("\r\n\x1A\0", 4)) + 1);
    const bool is_utf8 = is_in_utf8(lines);
    encoding = is_utf8 ? fixed::Encoding::utf8 : fixed::Encoding::of_program;
    // The width was first counted in bytes. A name with an accented letter has a byte more than
    // letters, so the check is made again with one byte to a letter.
    if (is_utf8 && damaged_line() != 0) {
        lines = letter_by_letter(lines);
        encoding = fixed::Encoding::of_program;
    }
    const int damaged = damaged_line();
    if (damaged == 0)
        return 0;
    into.explain(MGetString(text_id::CTLN, {std::to_string(damaged)}));
    return refusal::line_of_other_length;
}

int FixedLines::damaged_line() const
{
    const std::size_t step = place_of(1);
    // The last one may have no line's end, and be shorter.
    for (std::size_t at = 0; at < lines.size(); at += step) {
        const std::string_view line = std::string_view(lines).substr(at, step);
        const bool is_last = line.size() <= width;
        if (line.find_first_of("\r\n") != (is_last ? line.npos : width) || (!is_last && !line.ends_with(end)))
            return static_cast<int>(at / step) + 2;
    }
    return 0;
}

std::optional<fixed::Fields> FixedLines::next()
{
    const std::size_t at = place_of(count);
    if (at >= lines.size())
        return {};
    ++count;
    return fixed::Fields(std::string_view(lines).substr(at, width), encoding);
}

// ---- Lines with tabs

bool TabbedLines::read_on()
{
    const std::string* const line = file.next();
    if (line)
        ahead.push_back({file.number(), *line});
    return line != nullptr;
}

bool TabbedLines::read_line()
{
    if (ahead.empty() && !read_on())
        return false;
    current = std::move(ahead.front());
    ahead.pop_front();
    std::ptrdiff_t joined = 0;
    // Hands join_cell one further line at a time, read when needed. `ahead` is a deque, so
    // pointers into it outlast what read_on appends.
    const auto next_ahead = [&] {
        const bool has_more = joined < std::ssize(ahead) || read_on();
        return has_more ? &ahead[static_cast<std::size_t>(joined++)].text : nullptr;
    };
    // Only lines that were joined leave `ahead`. Those looked at in vain stay, and come later as
    // lines of their own.
    while (join_cell(current.text, '\t', next_ahead))
        ahead.erase(ahead.begin(), ahead.begin() + std::exchange(joined, 0));
    return true;
}

const std::string* TabbedLines::next()
{
    while (read_line()) {
        const std::size_t begin = current.text.find_first_not_of("\t ");
        if (current.number <= headings || begin == std::string::npos)
            continue;
        // Without a tab, find answers npos, which is greater than any place. "Title" followed by
        // two tabs is short too, as nothing comes behind its first tab.
        lacks_cells = current.text.find('\t', begin) > current.text.find_last_not_of("\t ");
        if (!lacks_cells) {
            const auto tabs = std::ranges::count(current.text, '\t');
            // Compared before this line counts towards the fewest, or it could never fall below
            // it. The first line with cells isn't short, as the fewest is still 0.
            lacks_cells = ahead.empty() && file.has_no_end() && tabs < fewest_tabs;
            fewest_tabs = fewest_tabs == 0 ? tabs : std::min(fewest_tabs, tabs);
        }
        return &current.text;
    }
    return nullptr;
}

bool has_tabs(const FileSpec& file, int headings)
{
    TabbedLines lines(file, headings);
    const std::string* line = lines.next();
    const bool is_empty = !line;
    while (line && line->find('\t') == line->npos)
        line = lines.next();
    // A file with nothing behind its headings passes, and isn't refused for its columns.
    return is_empty || line;
}

// ---- How far a file is

static std::int32_t progress_of(std::int64_t steps)
{
    return static_cast<std::int32_t>(std::min<std::int64_t>(steps, INT32_MAX));
}

void begin_progress(std::int64_t total)
{
    ResetElabWindow(progress_of(total));
}

bool shows_progress(std::int64_t done)
{
    AdjustElabWindow(progress_of(done));
    return ElabListen2User() == 0;
}

// ---- Values

Result make_plain(std::string& price, DecimalSigns of_list)
{
    const std::string written = from_utf8(price);
    const auto plain = plain_number(written, of_list);
    // Any other text that is no number stays as it was, for the caller to find fault with.
    if (!plain && is_unclear_number(written))
        return refusal::thousands_or_decimals;
    price = plain.value_or(price);
    return 0;
}

std::string barcode_in(std::string_view field)
{
    const std::string barcode = utf8_to_capitals(field);
    return is_shortened(barcode) || barcode.find_first_of("123456789") == barcode.npos ? "" : barcode;
}

rules::Dec LineReader::figure(std::string_view text, int decimals)
{
    const auto figure = figure_in(text, decimals);
    sound = sound && figure;
    return figure.value_or(rules::Dec());
}

rules::Dec LineReader::quantity(std::string_view text)
{
    return figure(text, rules::settings().quantity_decimals);
}

rules::LireEuro LineReader::price(std::string_view euro)
{
    std::string written(euro);
    // An unclear price doesn't reach figure(), so result() can name the thousands as the reason
    // and not an unreadable line.
    if (signs && !make_plain(written, *signs).ok()) {
        unclear = true;
        return {};
    }
    return rules::price_from_euro(figure(written, rules::settings().euro_price_decimals));
}

DayNumber LineReader::day(std::string_view day, std::string_view month, std::string_view year)
{
    constexpr std::string_view last = "20781231";  // that a day number has room for
    // Blanks on the left become zeros: 2024, 3 and 5 give 20240305. Eight digits compare as text
    // as they would as numbers, so 99991231 becomes the last day.
    std::string written = formatted("%4s%2s%2s", year, month, day);
    std::ranges::replace(written, ' ', '0');
    if (std::ranges::all_of(written, is_digit) && written > last)
        written = last;
    const auto read = fixed::Fields(written).day(fixed::digits(0, 8));
    sound = sound && read;
    return read.value_or(DayNumber {0});
}

std::string LineReader::discount(std::string_view expression)
{
    std::string typed(expression);
    std::ranges::replace(typed, '.', ',');  // 12.50, as prices may have it
    rules::Discount discount;
    sound = rules::read_discount(typed, discount).ok() && sound;
    return typed;
}

Result LineReader::result() const
{
    return !sound ? refusal::line_unreadable : unclear ? refusal::thousands_or_decimals : 0;
}

}
