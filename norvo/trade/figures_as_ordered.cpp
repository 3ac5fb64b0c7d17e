/*
 * Finds typed figures that could be meant in their article's other unit, and works out how many
 * pieces they would then be. The answer points into the rows, which must outlive it.
 */
#include "norvo/trade/figures_as_ordered.h"

#include "norvo/trade/article_units.h"

namespace norvo {

FiguresAsOrdered find_figures_in_other_unit(const Rows& rows, const OrderedColumns& columns)
{
    FiguresAsOrdered figures;
    for (Row& row : rows) {
        const rules::RowQuantity figure = row[columns.quantity];
        const bool is_typed = row.stored_number() == 0 && row[columns.order] == 0
            && row.was_typed(columns.quantity.id) && !row.was_typed(columns.unit.id);
        // A figure with decimals, such as 2.5, is left as it stands.
        if (!is_typed || figure.sign() <= 0 || figure.typed() != figure.typed().at(0))
            continue;
        const std::string code = row[columns.article];
        const auto article = find_record(DBMG::by_code(code));
        if (!article || article.blank(DBMG::second_unit))
            continue;
        const rules::Units units = units_of(article);
        const std::string other = row[columns.unit] == units.first ? units.second : units.first;
        // A 3 typed beside the first unit is thus counted as 3 of the second.
        figures.push_back({&row, code, other, fiscal_values(other, figure, {}, units).quantity});
    }
    return figures;
}

}
