#include "norvo/warehouse/prints/article_selection.h"

#include "rules/discount_class.h"
#include "rules/stock.h"

namespace norvo {

static KeyRange<DBMG::Stored> by_category(const auto& key, const ArticleSelection& selection)
{
    if (selection.category.empty())
        return key_range(key, selection.categories);
    const auto group = key.beginning(selection.category);
    return {group, group};
}

KeyRange<DBMG::Stored> ArticleSelection::range() const
{
    switch (order) {
    case ArticleOrder::description:
        return {DBMG::by_description(), DBMG::by_description()};
    case ArticleOrder::category:
        return by_category(DBMG::by_category, *this);
    case ArticleOrder::category_and_description:
        return by_category(DBMG::by_category_and_description, *this);
    case ArticleOrder::alternative_code:
        return key_range(DBMG::by_alternative_code, codes);
    case ArticleOrder::barcode:
        return key_range(DBMG::by_barcode, codes);
    default:
        return key_range(DBMG::by_code, codes);
    }
}

Scan<DBMG::Stored> ArticleSelection::articles() const
{
    const auto [first, last] = range();
    return scan_between(first, last);
}

bool ArticleSelection::takes(RecordView<DBMG::Stored> article) const
{
    return rules::is_normal_article(article) && article[DBMG::kept_in_stock] && matches(article);
}

bool ArticleSelection::matches(RecordView<DBMG::Stored> article) const
{
    const auto current_supplier = article[DBMG::supplier[rules::supplier_in_use(article)]];
    const std::string code = order == ArticleOrder::alternative_code ? article[DBMG::alternative_code]
        : order == ArticleOrder::barcode                             ? article[DBMG::MGBC]
                                                                     : article[DBMG::MGCD];
    return codes.holds(code) && (category.empty() || test_categ(article[DBMG::category], category) == 0)
        && categories.holds(article[DBMG::category])
        && (supplier.empty() || supplier == current_supplier[DBMG::Supplier::party])
        && (typology.empty() || typology == article[DBMG::typology]) && conditions.pass(article);
}

static std::string named(std::string_view what, const std::string& value)
{
    return value.empty() ? "" : std::string(what) + value;
}

std::string ArticleSelection::in_words() const
{
    return joined_words({range_in_words("Articoli", codes), named("Categoria ", category),
        range_in_words("Categorie", categories), named("Fornitore ", supplier), named("Tipologia ", typology),
        conditions.any() ? "Con altre condizioni" : ""});
}

std::string range_in_words(std::string_view what, const Range<std::string>& range)
{
    return named(what, named(" da ", range.from) + named(range.from.empty() ? " fino a " : " a ", range.to));
}

std::string day_in_words(DayNumber day)
{
    return day == 0 ? "" : date_text(day, date_form::separators | date_form::full_year);
}

std::string period_in_words(const Range<DayNumber>& period)
{
    return named("Dal ", day_in_words(period.from))
        + named(period.from == 0 ? "Fino al " : " al ", day_in_words(period.to));
}

std::string joined_words(std::initializer_list<std::string> parts)
{
    std::string words;
    for (const std::string& part : parts)
        words += named(words.empty() ? "" : " · ", part);
    return words;
}

}
