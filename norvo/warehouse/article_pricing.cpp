/*
 * Keeps the prices of an article in step, on an open card and in a stored record. The values are
 * gathered into an ArticlePrices, calc_all_prices works them out from a given step onwards, and
 * the results go back to where they came from. ArticlePricing remembers between calls which sale
 * price the others had made, what was typed with VAT and what the original of a copy costs.
 * PriceOfToday shows a next price that has come, and puts the former one back before the article
 * is stored.
 */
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
    // At 22%, a typed 122.00 means a catalogue price of 100.00.
    return is_on(program_option::catalogue_prices_with_vat) ? price_without_vat(typed, rate_of(vat_code))
                                                            : typed;
}

static ArticlePrices prices_of(const CardLogic& card)
{
    // The values stand in the order of the members of ArticlePrices, here and in the function for
    // a record, so both must change along with that type.
    return {card[DBMG::catalogue_price], card[MGSA], card[BUYS::purchase_price], card[DBMG::markup],
        card[DBMG::sale_price], rate_of(card[DBMG::vat_code]), card[DBMG::price_with_vat],
        card[DBMG::discount], {}, {}};
}

static ArticlePrices prices_of(RecordView<Stored> article)
{
    // A record has prices of several suppliers; the one in use gives purchase price and discount.
    const auto current = article[supplier[supplier_in_use(article)]];
    return {article[DBMG::catalogue_price], current[Supplier::discount], current[Supplier::price],
        article[DBMG::markup], article[DBMG::sale_price], rate_of(article[DBMG::vat_code]),
        article[DBMG::price_with_vat], article[DBMG::discount], {}, {}};
}

static void show_prices(CardLogic& card, const ArticlePrices& prices)
{
    card.set(BUYS::purchase_price, prices.purchase);
    card.set(DBMG::sale_price, prices.sale);
    card.set(DBMG::price_with_vat, prices.with_vat);
    card.set(MGPN, prices.net);
}

std::int32_t ArticlePricing::reprice(PricesFrom first)
{
    return reprice(first, by_rule);
}

std::int32_t ArticlePricing::reprice(PricesFrom first, const LireEuro& follows)
{
    ArticlePrices prices = prices_of(card);
    prices.by_rule = follows;
    // A refusal leaves the card and by_rule as they were. Otherwise by_rule is kept for the next
    // call, which needs it to tell a sale price that follows from one that was typed.
    if (const Result refused = calc_all_prices(prices, first); !refused.ok())
        return refused;
    by_rule = prices.by_rule;
    show_prices(card, prices);
    // Last, because it compares the new sale price on the card with that of the original.
    leave_originals_offers();
    return 0;
}

static constexpr FieldId prices_for_a_time[] = {next_price, next_price_from, sale_offer, sale_offer_from,
    sale_offer_to, purchase_offer, purchase_offer_from, purchase_offer_to};

// What was announced or offered for the article that was copied is for one that costs as much.
void ArticlePricing::leave_originals_offers()
{
    if (!of_original || card[DBMG::sale_price] == *of_original)
        return;
    // Forgotten at once, so that this happens one time for a copy and a later change of price
    // leaves new offers alone.
    of_original.reset();
    for (const FieldId field : prices_for_a_time)
        card.clear(field);
}

// Files have prices as they are stored, however people type them.
std::int32_t ArticlePricing::take_sale_price()
{
    is_typed = true;
    const LireEuro typed = card[DBMG::sale_price];
    if (is_on(program_option::sale_prices_with_vat) && !unattended())
        return take_price_with_vat(typed);
    // Zero says that the price was typed without VAT, and take_vat_code then keeps the sale price.
    typed_with_vat = LireEuro();
    card.set(DBMG::sale_price, to_price_step(typed));
    return reprice(PricesFrom::with_vat);
}

// Where the company rounds its prices, the customer pays the VAT of the rounded one.
std::int32_t ArticlePricing::take_price_with_vat(const LireEuro& typed)
{
    typed_with_vat = typed;
    const LireEuro net = price_without_vat(typed, rate_of(card[DBMG::vat_code]));
    const LireEuro sale = to_price_step(net);
    card.set(DBMG::price_with_vat, typed);
    card.set(DBMG::sale_price, sale);
    // At 22%, a typed 100.00 is 81.97 without VAT. If the price step leaves that, the customer
    // pays the 100.00 as typed and only what comes after it is made anew. If the step makes it
    // 82.00, the price with VAT is made again and becomes 100.04. The comparison is in the account
    // currency, so finer decimals don't count as rounding.
    const bool is_rounded = in_account_currency(sale) != in_account_currency(net);
    const std::int32_t refused = reprice(is_rounded ? PricesFrom::with_vat : PricesFrom::net);
    // Read after reprice, since that may have changed it. take_vat_code compares with it to see
    // whether the price is still the one that was typed.
    made_with_vat = card[DBMG::price_with_vat];
    return refused;
}

// The code comes after the price on the card: what was typed with VAT has been taken apart at another rate.
std::int32_t ArticlePricing::take_vat_code()
{
    // 122.00 typed at 22% gave 100.00; if the code then changes to one of 10%, the 122.00 is taken
    // apart again and gives 110.91. If the price has changed since, or was typed without VAT, the
    // sale price stays and the one with VAT follows.
    const bool is_as_typed = typed_with_vat != LireEuro() && card[DBMG::price_with_vat] == made_with_vat;
    return is_as_typed ? take_price_with_vat(typed_with_vat) : reprice(PricesFrom::with_vat);
}

std::int32_t ArticlePricing::take_catalogue_price()
{
    // Unattended, the price is taken as it stands, without taking VAT off.
    if (!unattended())
        card.set(
            DBMG::catalogue_price, typed_catalogue_price(card[DBMG::catalogue_price], card[DBMG::vat_code]));
    return reprice(PricesFrom::purchase);
}

// Whoever gives an article one wants its price, also in place of another that was typed once. What is typed
// together on a new card stays together.
std::int32_t ArticlePricing::take_markup()
{
    const bool is_beside_price = card.card->is_new() && is_typed;
    const bool wants_price = !is_beside_price && !card.blank(DBMG::markup);
    // Handing over the present sale price as the one that follows lets the mark-up replace it,
    // even if it was typed. With by_rule a price that differs from the rule stays, as it does for
    // a blank mark-up.
    return reprice(PricesFrom::sale, wants_price ? to_price_step(card[DBMG::sale_price]) : by_rule);
}

static std::int32_t price_by_leader(CardLogic& card)
{
    const auto leader = find_record(by_code(card[DBMG::leader]));
    // The sizes of both articles go in the same order. Where no price comes of them, the catalogue
    // price on the card stays.
    if (const auto price = price_by_size({card[height], card[width], card[depth]},
            {leader[height], leader[width], leader[depth]}, leader[DBMG::catalogue_price]))
        card.set(DBMG::catalogue_price, *price);
    return 0;
}

LireEuro sale_price_by_rule(RecordView<Stored> article)
{
    return rules::sale_price_by_rule(prices_of(article));
}

Result calc_all_prices_file(RecordRef<Stored> article, RecordView<Stored> before, PricesFrom first)
{
    ArticlePrices prices = prices_of(article);
    // Taken from the article as it was before the change, as the new values would no longer show
    // whether its sale price followed. Both may be the same record, because nothing is written
    // until the prices are made.
    prices.by_rule = sale_price_by_rule(before);
    const Result made = calc_all_prices(prices, first);
    article[supplier[supplier_in_use(article)]].set(Supplier::price, prices.purchase);
    article.set(DBMG::sale_price, prices.sale).set(DBMG::price_with_vat, prices.with_vat);
    return made;
}

void SetMgp_ivainc_file(RecordRef<Stored> article)
{
    // The article is its own former state here, as its other prices haven't changed.
    ignore(calc_all_prices_file(article, article, PricesFrom::with_vat), "only a mark-up is refused");
}

void PriceOfToday::show(CardLogic& card)
{
    const auto is_locked = [&](const FieldId& field) {
        return std::ranges::count(card.archive->field_options, field.code, &FieldOption::field) > 0;
    };
    // What an earlier card left must not reach the save of this one, also where the function
    // returns early.
    former.reset();
    constexpr int first_typed = 1;
    if (card.arch_scheda_is_new() == first_typed)
        return;
    // A copy of the whole record, so that former keeps the stored prices whatever happens to the
    // card.
    const Record<Stored> article {RecordView<Stored>(card.card->bytes())};
    const LireEuro price = sale_price(article, today());
    // One locked field among the three is enough to leave the card alone, since the change touches
    // them all.
    if (price == card[DBMG::sale_price] || is_locked(DBMG::sale_price) || is_locked(next_price)
        || is_locked(next_price_from))
        return;
    former = article;
    // Stored at 10.00 with 12.00 as the next price from today, the card shows 12.00 and no next
    // price, while former still has the 10.00, the 12.00 and the date.
    card.set(DBMG::sale_price, price);
    card.set(next_price, {});
    card.set(next_price_from, 0);
    ArticlePrices prices = prices_of(card);
    ignore(calc_all_prices(prices, PricesFrom::with_vat), "only a mark-up is refused");
    show_prices(card, prices);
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
    // In that example a sale price of 12.00 with no next price means that nobody typed another, so
    // 10.00 is stored again with 12.00 as its next price. Any other price, or a new next price or
    // date, is kept as typed.
    const bool is_as_shown = former && article[DBMG::sale_price] == (*former)[next_price]
        && article.blank(next_price) && article.blank(next_price_from);
    if (!is_as_shown)
        return;
    article.set(DBMG::sale_price, (*former)[DBMG::sale_price])
        .set(DBMG::price_with_vat, (*former)[DBMG::price_with_vat]);
    article.set(next_price, (*former)[next_price]).set(next_price_from, (*former)[next_price_from]);
    // The former price with VAT was made with the former code, so under another code it has to be
    // made anew.
    if (article[DBMG::vat_code] != (*former)[DBMG::vat_code])
        SetMgp_ivainc_file(article);
}

void ArticlePricing::add_rules(Rules& r)
{
    // The rules outlive this function, so the inner function holds its own copy of the step.
    const auto from
        = [this](PricesFrom first) { return [this, first](CardLogic&) { return reprice(first); }; };
    // Sets the start for each card: what the rule makes of its prices as they are, nothing typed
    // yet, and the price of the original if it is a copy.
    r.on({}, [this](CardLogic&) {
        by_rule = rules::sale_price_by_rule(prices_of(card));
        is_typed = false;
        typed_with_vat = LireEuro();
        of_original.reset();
        if (card.copied)
            of_original = card[DBMG::sale_price];
    });
    r.changed(DBMG::catalogue_price, [this](CardLogic&) { return take_catalogue_price(); });
    r.discount(MGSA).changed(MGSA, from(PricesFrom::purchase));
    r.changed(BUYS::purchase_price, from(PricesFrom::sale));
    r.markup(DBMG::markup).changed(DBMG::markup, [this](CardLogic&) { return take_markup(); });
    r.changed(DBMG::sale_price, [this](CardLogic&) { return take_sale_price(); });
    r.changed(DBMG::vat_code, [this](CardLogic&) { return take_vat_code(); });
    r.discount(DBMG::discount).on({DBMG::discount}, [this](CardLogic&) { reprice(PricesFrom::net); });
    for (const FieldId field : std::initializer_list<FieldId> {DBMG::leader, height, width, depth})
        r.changed(field, price_by_leader);
    for (const FieldId field : prices_for_a_time)  // who types there means the copy
        r.changed(field, [this](CardLogic&) { return of_original.reset(), 0; });
    for (const auto& price : {next_price, sale_offer})  // typed as the sale price is
        r.changed(price, [this, price](CardLogic&) {
            // Only the VAT is taken off; unlike the sale price, these two aren't brought to the
            // price step here.
            if (is_on(program_option::sale_prices_with_vat) && !unattended())
                card.set(price, price_without_vat(card[price], rate_of(card[DBMG::vat_code])));
            return 0;
        });
}

}
