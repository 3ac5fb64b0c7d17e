#include "norvo/partners/catalogues/catalogue_lines.h"

#include "common/catalogues.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/fixed_record.h"
#include "norvo/session/alerts.h"
#include "rules/article_prices.h"
#include "rules/discount.h"

namespace norvo {

Result FixedLines::open(const FileSpec& file, std::size_t wanted, ArticleImport& into)
{
    std::vector<std::byte> bytes;
    if (const Result read = read_file(as_on_disk(file), bytes); !read.ok())
        return read;
    const std::string text = from_file_text({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    const std::size_t first_end = std::min(text.find_first_of("\r\n"), text.size());
    const std::string_view behind = std::string_view(text).substr(first_end);
    end = behind.starts_with("\r\n") ? "\r\n" : behind.starts_with('\r') ? "\r" : "\n";
    width = wanted;
    lines = behind.substr(std::min(end.size(), behind.size()));
    lines.resize(lines.find_last_not_of(std::string_view("\r\n\x1A\0", 4)) + 1);
    const std::size_t step = width + end.size();
    // The last one may have no line's end.
    for (std::size_t at = 0; at < lines.size(); at += step) {
        const std::string_view line = std::string_view(lines).substr(at, step);
        const bool is_last = line.size() <= width;
        if (line.find_first_of("\r\n") != (is_last ? line.npos : width)
            || (is_last ? line.size() < width : !line.ends_with(end))) {
            into.explain(MGetString(text_id::CTLN, {std::to_string(at / step + 2)}));
            return refusal::line_of_other_length;
        }
    }
    return 0;
}

std::optional<std::string_view> FixedLines::next()
{
    const std::size_t at = static_cast<std::size_t>(count) * (width + end.size());
    if (at >= lines.size())
        return {};
    ++count;
    return std::string_view(lines).substr(at, width);
}

// ---- Values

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
    return rules::price_from_euro(figure(euro, rules::settings().euro_price_decimals));
}

DayNumber LineReader::day(std::string_view text)
{
    constexpr std::size_t width = 10;
    if (trim(text).empty())
        return 0;
    std::string whole(text);
    whole.resize(width, ' ');
    const std::string turned = whole.substr(6, 4) + whole.substr(3, 2) + whole.substr(0, 2);
    const auto day = fixed::Fields(turned).day(fixed::digits(0, 8));
    sound = sound && day;
    return day.value_or(DayNumber {0});
}

std::string LineReader::discount(std::string_view expression)
{
    rules::Discount discount;
    sound = rules::read_discount(expression, discount).ok() && sound;
    return std::string(expression);
}

Result LineReader::result() const
{
    return sound ? Result(0) : Result(refusal::line_unreadable);
}

}
