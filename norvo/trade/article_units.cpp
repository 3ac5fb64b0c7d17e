#include "norvo/trade/article_units.h"

namespace norvo {

rules::Units units_of(RecordView<DBMG::Stored> article)
{
    return {article[DBMG::unit], article[DBMG::second_unit], article[DBMG::conversion]};
}

rules::Units units_of(
    RecordView<DBMG::Stored> article, std::string_view unit_of_row, const rules::RowUnit& row)
{
    constexpr int factor_decimals = 6;
    rules::Units units = units_of(article);
    const bool has_changed = row.quantity.sign() != 0 && row.pieces.sign() != 0
        && row.pieces != row.quantity.typed()
        && fiscal_values(unit_of_row, row.quantity, {}, units).quantity != row.pieces;
    if (has_changed) {
        units.second = unit_of_row;  // the article's may have another name now, or none
        units.factor = row.pieces.over(row.quantity.typed().widened(factor_decimals), factor_decimals);
    }
    return units;
}

void GivenTerms::note(const std::string& unit, const rules::UnitTerms& terms)
{
    if (const Terms seen {unit, terms}; seen != now)
        given = now = seen;
}

const rules::UnitTerms& GivenTerms::follow(const std::string& unit, const rules::Units& article)
{
    now = {unit, terms_in_unit(given.terms, given.unit, unit, article)};
    return now.terms;
}

}
