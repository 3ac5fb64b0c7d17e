/*
 * Values a row from its quantity, price and discounts, and carries prices and quantities between
 * an article's two units. row_amounts() goes from gross through discount to net and surcharge;
 * row_values() adds the unit value after the document's discount. What depends on the factor asks
 * is_second_unit() first, except xx_calcola_qta_fiscale(), which has a test of its own. Lire and
 * euro are worked out side by side, not one from the other.
 */
#include "rules/row_values.h"

#include "kt4/base/text.h"
#include "rules/discount.h"
#include "rules/exact_price.h"
#include "rules/vat.h"

#include <algorithm>
#include <optional>

namespace rules {

LireEuro discount_of(const LireEuro& amount, std::string_view expression, const Dec& quantity)
{
    Discount discount;
    if (trim(expression).empty() || !read_discount(expression, discount).ok())
        return {};
    return rounded({discount_on(amount.lire, discount, quantity, Currency::lire).value,
        discount_on(amount.euro, discount, quantity, Currency::euro).value});
}

RowValues row_amounts(const RowPrice& row)
{
    RowValues values;
    if (row.quantity.sign() == 0)
        return values;
    values.gross = row.quantity.at(row.price);
    values.discount = discount_of(values.gross, row.discount, row.quantity.typed());
    values.net = sum(values.gross, -values.discount);
    // The surcharge counts on what the discount left: 100,00 less 10 % is 90,00, and 5 % more
    // makes 94,50.
    if (row.surcharge.sign() != 0)
        values.net = sum(values.net, percent(row.surcharge, values.net));
    return values;
}

RowValues row_values(const RowPrice& row, std::string_view footer_discount)
{
    RowValues values = row_amounts(row);
    // The document's discount enters only the unit value. net stays without it, so who wants both
    // takes it off again, as calcola_valore_totale_netto() does.
    values.net_unit = unit_price_that_gives(
        sum(values.net, -discount_of(values.net, footer_discount)), row.quantity.typed());
    return values;
}

LireEuro price_without_vat(const LireEuro& price, const Dec& rate)
{
    const LireEuro vat {vat_within(rate, price.lire, Currency::lire, Figure::unit_price),
        vat_within(rate, price.euro, Currency::euro, Figure::unit_price)};
    return sum(price, -vat, Figure::unit_price);
}

// True only with a factor other than 0 and a second unit that differs from the first, so callers
// may divide by the factor without a test of their own.
static bool is_second_unit(std::string_view unit, const Units& article)
{
    return !trim(unit).empty() && trim(unit) == trim(article.second) && trim(unit) != trim(article.first)
        && article.factor.sign() != 0;
}

// An article without any takes all.
bool has_unit(const Units& article, std::string_view unit)
{
    return trim(article.first).empty() || trim(unit) == trim(article.first) || is_second_unit(unit, article);
}

// Empty for any other kind of discount and for what can't be read; terms_in_unit() then hands the
// text on as it is.
static std::optional<Dec> fixed_discount(std::string_view expression)
{
    Discount discount;
    const bool is_amount = read_discount(expression, discount).ok() && discount.kind == DiscountKind::amount;
    return is_amount ? std::optional(discount.value) : std::nullopt;
}

// Worth the same, also when the pieces of a hundred boxes are sold.
static Dec price_of_part(const Dec& price, const Dec& parts, int decimals)
{
    return price_that_gives(
        price.widened(decimals + 2), parts, decimals, std::max(decimals, most_price_decimals));
}

UnitTerms terms_in_unit(
    const UnitTerms& terms, std::string_view from, std::string_view to, const Units& article)
{
    const bool was_second = is_second_unit(from, article);
    // Two units on the same side of the factor, unknown ones included, need no conversion. Past
    // here exactly one is the second unit, so the factor isn't 0.
    if (was_second == is_second_unit(to, article))
        return terms;
    const auto converted = [&](const Dec& amount, int decimals) {
        return was_second ? amount.over(article.factor.widened(decimals + 2), decimals)
                          : amount.times(article.factor, decimals);
    };
    // How many of the new unit one of the old holds. Pieces of a box and grams of a kilogram need more than
    // cents; a packet of half a kilogram has a price of its own.
    const Dec parts = was_second ? article.factor : Dec(1).over(article.factor.widened(8), 6);
    const bool is_exact = was_second || parts.compare(100) >= 0;
    const auto discount = fixed_discount(terms.discount);
    const Dec old_discount = discount.value_or(Dec());
    const Dec new_discount
        = converted(old_discount, settings().decimals(get_valuta_di_conto(), Figure::amount));
    const auto price = [&](const Dec& amount, Currency currency) {
        const int usual = settings().decimals(currency, Figure::unit_price);
        const int decimals = std::max(usual, amount.decimals());
        // A box of 12 at 10,00 less 1,00: with two decimals the discount becomes 0,08 a piece, so
        // 9,00 + 12 x 0,08 = 9,96 is shared out. That makes 0,83, and less 0,08 it is 0,75, a
        // twelfth of 9,00.
        if (is_exact && amount.sign() != 0)  // with what the cents of the discount don't hold
            return price_of_part(
                amount - old_discount + new_discount.times(parts, decimals), parts, decimals);
        const auto gives_it = [&](const Dec& whole) {
            return whole.over(article.factor.widened(decimals + 2), amount.decimals()) == amount;
        };
        // A bottle's price with more decimals than are typed was made of its crate's, which has few.
        const bool is_typed = amount == amount.at(std::min(usual, most_price_decimals - 1));
        int fewest = is_typed ? usual : std::min(usual, settings().decimals(currency, Figure::amount));
        // Decimals are added until the price divides back to the one it came from. With 1,6667 and
        // factor 6, 10,00 already does, where plain multiplication gives 10,0002.
        while (fewest < usual && !gives_it(converted(amount, fewest)))
            ++fewest;
        const Dec whole = converted(amount, fewest);
        return gives_it(whole) ? whole : converted(amount, decimals);
    };
    return {{price(terms.price.lire, Currency::lire), price(terms.price.euro, Currency::euro)},
        discount ? "=" + new_discount.text() : terms.discount};
}

FiscalValues fiscal_values(
    std::string_view unit, const RowQuantity& quantity, const LireEuro& net_unit, const Units& article)
{
    if (!is_second_unit(unit, article))
        return {quantity.typed(), net_unit};
    const Dec pieces = xx_calcola_qta_fiscale(unit, quantity.typed(), article.first, article.factor);
    // 2 boxes at 30,00 are 24 pieces and 60,00, so a piece is 2,50: the value is made from the
    // row's amount, so that the pieces give that amount again. Without pieces there is nothing to
    // share it over, and the factor serves.
    return {pieces,
        pieces.sign() == 0 ? unit_price_of(net_unit, article.factor)
                           : unit_price_that_gives(quantity.at(net_unit), pieces)};
}

RowQuantity quantity_in(std::string_view unit, const Dec& pieces, const Units& article)
{
    return is_second_unit(unit, article) ? RowUnit {1, article.factor}.holding(pieces) : RowQuantity(pieces);
}

}

rules::LireEuro calcola_valore_totale_netto(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view row_discount, std::string_view footer_discount)
{
    const rules::LireEuro net
        = rules::row_values({rules::RowQuantity(quantity), price, std::string(row_discount), {}}).net;
    return rules::sum(net, -rules::discount_of(net, footer_discount));
}

rules::Dec xx_calcola_qta_fiscale(std::string_view row_unit, const rules::Dec& quantity,
    std::string_view article_unit, const rules::Dec& factor)
{
    // Any unit that isn't the article's converts here, even an unknown one; fiscal_values() rules
    // those out before it calls.
    const bool converts = trim(row_unit) != trim(article_unit) && factor.sign() != 0;
    return quantity.times(converts ? factor : 1, rules::settings().quantity_decimals);
}
