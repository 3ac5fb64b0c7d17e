/*
 * Reads a discount's expression into a kind and a value, and works out what it takes off an
 * amount. read_discount() replaces an entry of the table by its expression, then read_expression()
 * tells amounts and plain percentages from chains, which read_percentages() multiplies out. The
 * discount_on() functions apply the result. The global functions at the end offer the same to
 * callers that pass fields of fixed length and places in records.
 */
#include "rules/discount.h"

#include "common/errors.h"
#include "kt4/base/check.h"
#include "kt4/base/text.h"
#include "rules/money.h"

#include <algorithm>

namespace rules {

static bool is_number(std::string_view text)
{
    return CKFieldSyntax(field_check::decimal, text).ok();
}

// What is left of a hundred after each term. Every step keeps four decimals and cuts the others.
static Result read_percentages(std::string_view text, Dec& value)
{
    // A minus in front turns the sign of the whole result: -10 is a discount of -10 %, which
    // raises the amount.
    const bool is_surcharge = text.starts_with('-');
    if (is_surcharge)
        text.remove_prefix(1);
    const Dec hundred(100, 0);
    Dec left = hundred.at(4);
    char separator = '+';
    for (bool more = true; more;) {
        const std::size_t end = std::min(text.find_first_of("+-"), text.size());
        const std::string_view term = trim(text.substr(0, end));
        if (!is_number(term))
            return refusal::unreadable_discount;
        const Dec percentage = Dec::typed(term).at(3);
        // 10+5 leaves 90, then 90 * 95 / 100 = 85,5, so the value is 14,5. 10-5 leaves 90 * 105 /
        // 100 = 94,5, so it is 5,5. A term of 100 is still accepted and leaves 0.
        const Dec factor = separator == '-' ? hundred + percentage : hundred - percentage;
        if (factor.sign() < 0)
            return refusal::discount_too_large;
        left = left.times(factor, 4, Rounding::cut).over(hundred, 4, Rounding::cut);
        more = end < text.size();
        if (more) {
            // The separator belongs to the term after it; the first term counts as if a plus stood
            // before it.
            separator = text[end];
            text.remove_prefix(end + 1);
        }
    }
    value = is_surcharge ? left - hundred : hundred - left;
    return 0;
}

static Result read_expression(std::string text, Discount& discount)
{
    std::erase(text, '%');  // 10 % is 10
    if (text.empty())
        return 0;
    if (text[0] != '=' && text[0] != '*')
        return read_percentages(text, discount.value);
    const std::string_view number = trim(std::string_view(text).substr(1));
    if (!is_number(number))
        return refusal::unreadable_discount;
    const bool is_amount = text[0] == '=';
    // This replaces from_table where a table's entry is an amount, so that discount_on() counts it
    // by quantity.
    if (is_amount)
        discount.kind = DiscountKind::amount;
    const int price_decimals = settings().decimals(settings().shown_currency, Figure::unit_price);
    discount.value = Dec::typed(number).at(is_amount ? price_decimals : 3);
    return 0;
}

Result read_discount(std::string_view expression, Discount& discount)
{
    discount = {};
    // Filled apart from `discount`, which gets it only when all could be read.
    Discount read;
    std::string text(trim_end(expression));
    if (text.starts_with('/')) {
        // The table is asked for exactly two characters in capitals: "/a" looks up "A ", and
        // whatever follows the second one is dropped.
        text.resize(3, ' ');
        const DiscountTable& table = settings().discounts;
        const auto entry = table ? table(to_capitals(text.substr(1))) : std::nullopt;
        if (!entry)
            return refusal::not_in_table;
        read.kind = DiscountKind::from_table;
        read.expression = text = trim_end(*entry);
    }
    // An entry isn't looked up again, so it can't refer to another one.
    const Result result = read_expression(text, read);
    if (result.ok())
        discount = read;
    return result;
}

Result read_markup(std::string_view expression, Discount& markup)
{
    const Result read = read_discount(expression, markup);
    if (read != refusal::discount_too_large || expression.starts_with('-'))
        return read;
    // 150 is refused as a discount, since it would leave less than nothing, and is read again as
    // *150. With 150+10 that fails, because a star takes a single number.
    return read_discount('*' + std::string(expression), markup).ok() ? 0 : refusal::markup_in_parts;
}

Reduction discount_on(
    const Dec& amount, const Discount& discount, const Dec& quantity, Currency currency, Figure figure)
{
    if (discount.kind != DiscountKind::amount)
        return {percent(discount.value, amount, currency, figure), false};
    if (quantity.sign() == 0)
        return {discount.value, true};
    // Four decimals are kept until the product is rounded: =0,125 on 3 pieces makes 0,375, then
    // 0,38 with two decimals.
    const Dec all = discount.value.times(quantity, 4, Rounding::cut);
    return {all.at(settings().decimals(currency, figure)), true};
}

Reduction discount_on(
    const Dec& amount, std::string_view expression, const Dec& quantity, Currency currency, Figure figure)
{
    Discount discount;
    const bool readable = read_discount(expression, discount).ok();
    return readable ? discount_on(amount, discount, quantity, currency, figure) : Reduction();
}

}

Result CompSconto(std::string_view expression, StdVal value, char* stored)
{
    rules::Discount discount;
    const Result result = rules::read_discount(expression.substr(0, 12), discount);
    // A refusal stores 0 here, as read_discount() has emptied the discount. The assignment writes
    // to the caller's place, though StdVal is passed by value.
    value = discount.value;
    if (!result.ok())
        return result;
    if (stored && expression.starts_with('/'))
        CToString(stored, discount.expression, 12);
    // An entry of the table that is an amount answers 1, not 2.
    return static_cast<std::int32_t>(discount.kind);
}

int _getsconto(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Currency currency, rules::Figure figure)
{
    // The length decides where the expression ends, so the field needs no terminator. One that
    // can't be read stores 0 and answers 0.
    const std::string_view text(expression, static_cast<std::size_t>(length));
    const auto [value, is_amount] = rules::discount_on(amount, text, quantity, currency, figure);
    out = value;
    return is_amount;
}

int getsconto(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Figure figure)
{
    return _getsconto(expression, quantity, amount, out, length, rules::Currency::lire, figure);
}

int getscontoinEURO(const char* expression, const rules::Dec& quantity, const rules::Dec& amount, StdVal out,
    int length, rules::Figure figure)
{
    return _getsconto(expression, quantity, amount, out, length, rules::Currency::euro, figure);
}
