#include "rules/row_values.h"

#include "kt4/base/text.h"
#include "rules/discount.h"
#include "rules/vat.h"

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
    values.gross = amount_of(row.quantity, row.price);
    values.discount = discount_of(values.gross, row.discount, row.quantity);
    values.net = sum(values.gross, -values.discount);
    if (row.surcharge.sign() != 0)
        values.net = sum(values.net, percent(row.surcharge, values.net));
    return values;
}

RowValues row_values(const RowPrice& row, std::string_view footer_discount)
{
    RowValues values = row_amounts(row);
    values.net_unit = unit_price_of(sum(values.net, -discount_of(values.net, footer_discount)), row.quantity);
    return values;
}

LireEuro price_without_vat(const LireEuro& price, const Dec& rate)
{
    const LireEuro vat {vat_within(rate, price.lire, Currency::lire, Figure::unit_price),
        vat_within(rate, price.euro, Currency::euro, Figure::unit_price)};
    return sum(price, -vat, Figure::unit_price);
}

FiscalValues fiscal_values(
    std::string_view unit, const Dec& quantity, const LireEuro& net_unit, const Units& article)
{
    if (trim(unit).empty() || trim(unit) == trim(article.first) || article.factor.sign() == 0)
        return {quantity, net_unit};
    return {xx_calcola_qta_fiscale(unit, quantity, article.first, article.factor),
        trim(unit) == trim(article.second) ? unit_price_of(net_unit, article.factor) : net_unit};
}

}

rules::LireEuro calcola_valore_totale_netto(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view row_discount, std::string_view footer_discount)
{
    const rules::LireEuro net = rules::row_values({quantity, price, std::string(row_discount), {}}).net;
    return rules::sum(net, -rules::discount_of(net, footer_discount));
}

rules::Dec xx_calcola_qta_fiscale(std::string_view row_unit, const rules::Dec& quantity,
    std::string_view article_unit, const rules::Dec& factor)
{
    const bool converts = trim(row_unit) != trim(article_unit) && factor.sign() != 0;
    return quantity.times(converts ? factor : 1, rules::settings().quantity_decimals);
}
