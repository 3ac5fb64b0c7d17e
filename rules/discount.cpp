#include "rules/discount.h"

#include "kt4/base/text.h"

#include <algorithm>

namespace rules {

static constexpr std::int64_t one = 10'000;
static constexpr std::int64_t hundred = 100 * one;

// A number with a comma at most, in thousandths, rounded half up.
static std::optional<std::int64_t> thousandths(std::string_view text)
{
    const std::size_t comma = std::min(text.find(','), text.size());
    const std::string_view whole = text.substr(0, comma);
    const std::string_view decimals = text.substr(std::min(comma + 1, text.size()));
    constexpr std::size_t longest = 12;
    if (text.empty() || text.size() > longest || (whole.empty() && decimals.empty())
        || !std::ranges::all_of(whole, is_digit) || !std::ranges::all_of(decimals, is_digit))
        return {};
    std::int64_t value = 0;
    for (const char digit : whole)
        value = 10 * value + digit - '0';
    for (std::size_t i = 0; i < 3; ++i)
        value = 10 * value + (i < decimals.size() ? decimals[i] - '0' : 0);
    return value + (decimals.size() > 3 && decimals[3] >= '5' ? 1 : 0);
}

// What is left of a hundred after each term; four decimals are kept at every step.
static Result read_percentages(std::string_view text, std::int64_t& value)
{
    const bool is_surcharge = text[0] == '-';
    if (text[0] == '-' || text[0] == '+')
        text.remove_prefix(1);
    std::int64_t left = hundred;
    bool added_back = false;
    for (bool more = true; more;) {
        const std::size_t end = std::min(text.find_first_of("+-"), text.size());
        const auto term = thousandths(text.substr(0, end));
        if (!term)
            return discount_error::unreadable;
        const std::int64_t factor = 100'000 + (added_back ? *term : -*term);
        if (factor < 0)
            return discount_error::above_hundred;
        left = left * factor / 1000 / 100;
        more = end < text.size();
        added_back = more && text[end] == '-';
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    value = is_surcharge ? left - hundred : hundred - left;
    return 0;
}

Result read_discount(std::string_view typed, const DiscountTable& table, Discount& discount)
{
    discount = {};
    std::string expression(trim_end(typed));
    if (expression.starts_with('/')) {
        const auto entry = table(expression.substr(1, 2));
        if (!entry)
            return discount_error::not_in_table;
        discount.kind = DiscountKind::from_table;
        discount.expression = expression = trim_end(*entry);
    }
    if (expression.empty())
        return 0;
    if (expression[0] != '=' && expression[0] != '*')
        return read_percentages(expression, discount.value);
    const auto number = thousandths(std::string_view(expression).substr(1));
    if (!number)
        return discount_error::unreadable;
    discount.value = *number * 10;
    if (expression[0] == '=')
        discount.kind = DiscountKind::amount;
    return 0;
}

}
