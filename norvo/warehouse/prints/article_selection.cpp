/*
 * Turns what a panel asks for into a walk over the article archive and a test for each article met
 * on it. range() picks the key that gives the wanted order and can bound it just by the field that
 * key begins with; articles() scans between those bounds. The other conditions are left to
 * matches(), which takes() and offers() narrow in different ways, so whoever walks articles()
 * still has to ask one of them for each record.
 */
#include "norvo/warehouse/prints/article_selection.h"

#include "rules/discount_class.h"
#include "rules/stock.h"

namespace norvo {

static KeyRange<DBMG::Stored> by_category(const auto& key, const ArticleSelection& selection)
{
    // A single category goes before the range: both bounds then are the same beginning of the key,
    // so the walk covers that group. matches() still holds each article against the range too.
    if (selection.category.empty())
        return key_range(key, selection.categories);
    const auto group = key.beginning(selection.category);
    return {group, group};
}

KeyRange<DBMG::Stored> ArticleSelection::range() const
{
    switch (order) {
    case ArticleOrder::description:
        // Neither bound carries a value, so codes and categories don't shorten this walk:
        // matches() alone tests them.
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
    // The codes are held against the field that range() walks: in order of barcode they are
    // barcodes, not article codes.
    const std::string code = order == ArticleOrder::alternative_code ? article[DBMG::alternative_code]
        : order == ArticleOrder::barcode                             ? article[DBMG::barcode]
                                                                     : article[DBMG::MGCD];
    return codes.holds(code) && (category.empty() || test_categ(article[DBMG::category], category) == 0)
        && categories.holds(article[DBMG::category])
        && (supplier.empty() || supplier == current_supplier[DBMG::Supplier::party])
        && (typology.empty() || typology == article[DBMG::typology]) && conditions.pass(article);
}

bool ArticleSelection::offers(RecordView<DBMG::Stored> article) const
{
    return !article[any_card::deleted] && matches(article);
}

std::string ArticleSelection::in_words() const
{
    return std::string(Selection()
                           .add(range_in_words("Articoli", codes))
                           .add("Categoria " + category, !category.empty())
                           .add(range_in_words("Categorie", categories))
                           .add("Fornitore " + supplier, !supplier.empty())
                           .add("Tipologia " + typology, !typology.empty())
                           .add(conditions));
}

}
