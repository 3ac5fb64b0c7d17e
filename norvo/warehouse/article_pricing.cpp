#include "norvo/warehouse/article_pricing.h"

#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/table_values.h"
#include "records/DBMG.h"
#include "rules/row_values.h"
#include "rules/stock.h"

namespace norvo {

using namespace DBMG;
using namespace rules;
using BUYS::MGSA;
using FM01::MGPN;

static Dec rate_of(std::string_view vat_code)
{
    Dec rate;
    PercIva(vat_code, rate);
    return rate;
}

LireEuro typed_catalogue_price(const LireEuro& typed, std::string_view vat_code)
{
    return is_on(program_option::catalogue_prices_with_vat) ? price_without_vat(typed, rate_of(vat_code))
                                                            : typed;
}

static std::int32_t reprice(CardLogic& card, PricesFrom first)
{
    ArticlePrices prices {card[DBMG::catalogue_price], card[MGSA], card[BUYS::purchase_price],
        card[DBMG::markup], card[DBMG::sale_price], rate_of(card[DBMG::vat_code]), card[DBMG::price_with_vat],
        card[DBMG::discount], {}};
    if (const Result refused = calc_all_prices(prices, first); !refused.ok())
        return refused;
    card.set(BUYS::purchase_price, prices.purchase);
    card.set(DBMG::sale_price, prices.sale);
    card.set(DBMG::price_with_vat, prices.with_vat);
    card.set(MGPN, prices.net);
    return 0;
}

// Files have prices as they are stored, however people type them.
static std::int32_t take_sale_price(CardLogic& card)
{
    const LireEuro typed = card[DBMG::sale_price];
    const bool with_vat = is_on(program_option::sale_prices_with_vat) && !unattended();
    card.set(DBMG::sale_price,
        to_price_step(with_vat ? price_without_vat(typed, rate_of(card[DBMG::vat_code])) : typed));
    if (with_vat)
        card.set(DBMG::price_with_vat, typed);
    return reprice(card, with_vat ? PricesFrom::net : PricesFrom::with_vat);
}

static std::int32_t take_catalogue_price(CardLogic& card)
{
    if (!unattended())
        card.set(
            DBMG::catalogue_price, typed_catalogue_price(card[DBMG::catalogue_price], card[DBMG::vat_code]));
    return reprice(card, PricesFrom::purchase);
}

static std::int32_t price_by_leader(CardLogic& card)
{
    const auto leader = find_record(by_code(card[DBMG::leader]));
    if (const auto price = price_by_size({card[height], card[width], card[depth]},
            {leader[height], leader[width], leader[depth]}, leader[DBMG::catalogue_price]))
        card.set(DBMG::catalogue_price, *price);
    return 0;
}

Result calc_all_prices_file(RecordRef<DBMG::Stored> article, PricesFrom first)
{
    auto current = article[supplier[supplier_in_use(article)]];
    ArticlePrices prices {article[DBMG::catalogue_price], current[Supplier::discount],
        current[Supplier::price], article[DBMG::markup], article[DBMG::sale_price],
        rate_of(article[DBMG::vat_code]), article[DBMG::price_with_vat], article[DBMG::discount], {}};
    const Result made = calc_all_prices(prices, first);
    current.set(Supplier::price, prices.purchase);
    article.set(DBMG::sale_price, prices.sale).set(DBMG::price_with_vat, prices.with_vat);
    return made;
}

void PriceOfToday::show(CardLogic& card)
{
    const auto is_locked = [&](const FieldId& field) {
        return std::ranges::count(card.archive->field_options, field.code, &FieldOption::field) > 0;
    };
    former.reset();
    constexpr int first_typed = 1;
    if (card.arch_scheda_is_new() == first_typed)
        return;
    const Record<Stored> article {RecordView<Stored>(card.card->bytes())};
    const LireEuro price = sale_price(article, today());
    if (price == card[DBMG::sale_price] || is_locked(DBMG::sale_price) || is_locked(next_price)
        || is_locked(next_price_from))
        return;
    former = article;
    card.set(DBMG::sale_price, price);
    card.set(next_price, {});
    card.set(next_price_from, 0);
    reprice(card, PricesFrom::with_vat);
}

void PriceOfToday::take(RecordRef<Stored> article)
{
    const Record<Stored> before {RecordView<Stored>(article.bytes())};
    take_next_price(article, today());
    if (article[DBMG::sale_price] != before[DBMG::sale_price])
        former = before;
}

void PriceOfToday::keep_former(RecordRef<Stored> article) const
{
    const bool is_as_shown = former && article[DBMG::sale_price] == (*former)[next_price]
        && article.blank(next_price) && article.blank(next_price_from);
    if (!is_as_shown)
        return;
    article.set(DBMG::sale_price, (*former)[DBMG::sale_price])
        .set(DBMG::price_with_vat, (*former)[DBMG::price_with_vat]);
    article.set(next_price, (*former)[next_price]).set(next_price_from, (*former)[next_price_from]);
    if (article[DBMG::vat_code] != (*former)[DBMG::vat_code])
        ignore(calc_all_prices_file(article, PricesFrom::with_vat), "only a mark-up is refused");
}

void pricing_rules(Rules& r)
{
    const auto from
        = [](PricesFrom first) { return [first](CardLogic& card) { return reprice(card, first); }; };
    r.changed(DBMG::catalogue_price, take_catalogue_price);
    r.discount(MGSA).changed(MGSA, from(PricesFrom::purchase));
    r.changed(BUYS::purchase_price, from(PricesFrom::sale));
    r.markup(DBMG::markup).changed(DBMG::markup, from(PricesFrom::sale));
    r.changed(DBMG::sale_price, take_sale_price);
    r.changed(DBMG::vat_code, from(PricesFrom::with_vat));
    r.discount(DBMG::discount).on({DBMG::discount}, [](CardLogic& card) { reprice(card, PricesFrom::net); });
    for (const FieldId field : std::initializer_list<FieldId> {DBMG::leader, height, width, depth})
        r.changed(field, price_by_leader);
}

}
