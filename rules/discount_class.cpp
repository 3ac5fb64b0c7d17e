/*
 * Finds the discount or net price that a class of customers gets on an article, checks whether an
 * agreement applies, and compares categories with a selection. class_discount() goes through the
 * rows once: a row for the article itself ends the search, while the others are kept by how
 * closely fit() says they match.
 */
#include "rules/discount_class.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "kt4/base/text.h"

#include <array>

namespace rules {

static bool same(std::string_view a, std::string_view b)
{
    return trim_end(a) == trim_end(b);
}

// How closely a row without article fits, from 0; beyond the last place it doesn't.
static std::size_t fit(const ClassRow& row, const ArticleKind& article)
{
    const bool has_category = !trim_end(row.category).empty();
    const bool has_producer = !trim_end(row.producer).empty();
    const bool category_fits = has_category && same(row.category, article.category);
    const bool producer_fits = has_producer && same(row.producer, article.producer);
    if (category_fits && producer_fits)
        return 0;
    if (category_fits && !has_producer)
        return 1;
    if (producer_fits && !has_category)
        return 2;
    // A row for category "AB" also takes an article of "AB12", but only if it names no producer. A
    // row that names a producer must match it.
    return has_category && !has_producer && same(row.category, article.category.substr(0, 2)) ? 3 : 4;
}

ClassDiscount class_discount(const ArticleKind& article, std::span<const ClassRow> rows)
{
    using enum ClassDiscount::Kind;
    std::array<const ClassRow*, 5> found {};
    for (const ClassRow& row : rows) {
        // Of rows that fit equally well the last one counts; of those for the article itself, the
        // first.
        if (trim_end(row.article).empty())
            found[fit(row, article)] = &row;
        else if (same(row.article, article.article))
            return row.net_price == LireEuro() ? ClassDiscount {expression, row.expression, {}}
                                               : ClassDiscount {net_price, {}, row.net_price};
    }
    // Place 4 collects the rows that don't fit and is left out here.
    for (std::size_t i = 0; i < 4; ++i)
        if (found[i])
            return {expression, found[i]->expression, {}};
    return {};
}

Result check_agreement(const Agreement& agreement, DayNumber date, std::string_view partner)
{
    // The last day still belongs to the agreement, and an end of 0 leaves it open. Another partner
    // only causes a warning, and only within these dates.
    if (date < agreement.start || (agreement.end != 0 && date > agreement.end))
        return refusal::outside_agreement;
    const bool anyone = trim_end(partner).empty() || trim_end(agreement.partner).empty();
    return anyone || same(partner, agreement.partner) ? 0 : warning::agreement_of_another;
}

}

int test_categ(std::string_view category, std::string_view selection)
{
    const std::string_view chosen = trim_end(selection);
    // 0 means that it matches. "AB" selects "AB12" and all others that begin so; a selection of
    // any other length must equal the whole category.
    return chosen.size() == 2 ? category.substr(0, 2).compare(chosen) : trim_end(category).compare(chosen);
}
