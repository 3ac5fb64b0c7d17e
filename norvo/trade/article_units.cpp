/*
 * Converts prices and quantities between an article's two units, keeping to the conversion that a
 * row was made with. GivenTerms holds the terms as given and as they are now: note records what
 * was entered, and both follow methods recalculate from the given terms, not from the last result.
 * Rounding therefore doesn't pile up when a row changes unit or currency several times.
 */
#include "norvo/trade/article_units.h"

#include "norvo/trade/sale_prices.h"
#include "rules/exchange_rates.h"

namespace norvo {

rules::Units units_of(RecordView<DBMG::Stored> article)
{
    return {article[DBMG::unit], article[DBMG::second_unit], article[DBMG::conversion]};
}

// Takes the conversion from the row when the article's no longer yields its pieces. A row of 2
// boxes with 24 pieces, where a box now holds 10, would give 20, so the factor becomes 24 / 2 =
// 12. Rows without a quantity or pieces, or where the two are equal, keep the article's units.
static rules::Units as_made(rules::Units units, std::string_view unit_of_row, const rules::RowUnit& row)
{
    constexpr int factor_decimals = 6;
    const bool has_changed = row.quantity.sign() != 0 && row.pieces.sign() != 0
        && row.pieces != row.quantity.typed()
        && fiscal_values(unit_of_row, row.quantity, {}, units).quantity != row.pieces;
    if (has_changed) {
        units.second = unit_of_row;  // the article's may have another name now, or none
        units.factor = row.pieces.over(row.quantity.typed().widened(factor_decimals), factor_decimals);
    }
    return units;
}

rules::Units units_of(
    RecordView<DBMG::Stored> article, std::string_view unit_of_row, const rules::RowUnit& row)
{
    return as_made(units_of(article), unit_of_row, row);
}

bool holds_other_pieces_today(
    RecordView<DBMG::Stored> article, std::string_view unit_of_row, const rules::RowUnit& row)
{
    const rules::Units units = units_of(article);
    return unit_of_row == units.second
        && fiscal_values(unit_of_row, row.quantity, {}, units).quantity != row.pieces;
}

void GivenTerms::note(const std::string& unit, const rules::UnitTerms& terms, const rules::RowUnit& row)
{
    // Terms equal to `now` are what follow itself has produced, and noting them must not overwrite
    // `given`, or the way back to the exact price would be lost. Anything different starts afresh,
    // with no conversion pending.
    if (const Terms seen {unit, terms}; seen != now) {
        given = now = seen;
        made_with = row;
        rates_then = rates_now = {};
    }
}

bool GivenTerms::has_lost_unit(const rules::Units& article) const
{
    return made_with.quantity.sign() == 0 && !given.unit.empty() && has_unit(article, article.second)
        && !has_unit(article, given.unit);
}

const rules::UnitTerms& GivenTerms::follow(const std::string& unit, const rules::Units& article)
{
    rules::UnitTerms terms = given.terms;
    if (rates_then != rates_now) {  // rounded once: in the larger unit
        constexpr int decimals = 6;
        terms.price = {terms.price.lire.widened(decimals), terms.price.euro.widened(decimals)};
        terms.discount = discount_at_rates(terms.discount, rates_then, rates_now);
    }
    const rules::Units made = as_made(article, given.unit, made_with);
    // Only the name of the second unit differs, with the same factor, so the price needs no
    // conversion.
    const bool is_renamed
        = given.unit == made.second && unit == article.second && made.factor == article.factor;
    const auto convert
        = [&] { terms.price = exchanged(terms.price, rates_then, rates_now, rules::Figure::unit_price); };
    // True when the new unit is the larger one: the second with a factor of 1 or more, or the
    // first with a factor below 1. From pieces to boxes of 12 the rates are applied after the
    // unit, from boxes to pieces before it.
    const bool is_larger = unit != given.unit && (unit == article.first) == (article.factor.compare(1) < 0);
    if (!is_larger)
        convert();
    // Goes through the first unit, because the two conversions may differ. A price of 24 for a box
    // made with 12 is 2 for a piece, and 20 for a box that now holds 10.
    if (unit != given.unit && !is_renamed)
        terms = terms_in_unit(
            terms_in_unit(terms, given.unit, article.first, made), article.first, unit, article);
    if (is_larger)
        convert();
    now = {unit, terms};
    return now.terms;
}

const rules::UnitTerms& GivenTerms::follow(
    const rules::LireEuro& former, const rules::LireEuro& rates, const rules::Units& article)
{
    // The row was converted once, but the document has since moved to rates that it didn't follow.
    // Its present terms then become the given ones, and the conversion starts from `former`.
    // Otherwise the first starting rates are kept, so going from one rate to another and back
    // restores the given price.
    const bool was_left_as_it_was = rates_then != rates_now && rates_now != former;
    if (was_left_as_it_was)
        given = now;
    if (was_left_as_it_was || rates_then == rates_now)
        rates_then = former;
    rates_now = rates;
    return follow(std::string(now.unit), article);
}

// Quantity and pieces must both be other than zero, since together they tell how much a unit held.
bool GivenTerms::is_back() const
{
    return now.unit == given.unit && made_with.quantity.sign() != 0 && made_with.pieces.sign() != 0;
}

rules::Dec GivenTerms::pieces_of(const rules::RowQuantity& quantity) const
{
    return is_back() ? made_with.pieces_in(quantity) : rules::Dec();
}

rules::RowQuantity GivenTerms::holding(const rules::Dec& pieces, const rules::Units& article) const
{
    return is_back() ? made_with.holding(pieces) : rules::quantity_in(now.unit, pieces, article);
}

}
