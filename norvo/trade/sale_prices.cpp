/*
 * Works out price, discount, cost and agreement of a trade row and writes them into it.
 * price_for_sale goes from the general to the particular: the day's price and the article's
 * discount first, then the class, at last the head's agreement, and a later step overwrites an
 * earlier one where it has terms of its own. Figures kept for a piece in the company's currency
 * pass through terms_of_cards or price_in, which bring them to the row's unit and the head's
 * currency. The row's article and unit and the head's party, date and currency are read on the
 * way, so they have to be set before.
 */
#include "norvo/trade/sale_prices.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/trade_head.h"
#include "records/DBAC.h"
#include "records/DBCS.h"
#include "records/DBLP.h"
#include "records/DBRQ.h"
#include "records/TBAI.h"
#include "rules/account_code.h"
#include "rules/article_prices.h"
#include "rules/discount.h"
#include "rules/stock_value.h"
#include "rules/vat.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;

// A percentage holds in any currency, so everything but an amount comes back as it was, also text
// that can't be read as a discount.
std::string discount_at_rates(const std::string& expression, const LireEuro& from, const LireEuro& to)
{
    rules::Discount discount;
    if (from == to || !rules::read_discount(expression, discount).ok()
        || discount.kind != rules::DiscountKind::amount)
        return expression;
    // The bare number names no currency, so it fills both halves of the pair before the exchange.
    const LireEuro amount {discount.value, discount.value};
    return "=" + in_account_currency(exchanged(amount, from, to, rules::Figure::unit_price)).text();
}

rules::UnitTerms terms_of_pieces(Trade& trade, TradeRow row, const rules::UnitTerms& terms)
{
    // A row without an article has no units to convert between: its terms stay as they are.
    const Article* const article = trade.article_of(row);
    return article ? terms_in_unit(terms, (*article)[DBMG::unit], row[&OfRow::unit], units_of(*article))
                   : terms;
}

// Rounded once, in the larger unit: a box costs what its pieces do before their price is rounded in another
// currency, and a gram what the kilogram costs there.
static LireEuro price_in(Trade& trade, TradeRow row, const LireEuro& of_piece, std::string_view currency)
{
    const auto convert = [&](const LireEuro& price) {
        return in_currency(price, currency, trade.head, rules::Figure::unit_price);
    };
    const Article* const article = trade.article_of(row);
    // A conversion of 0.001, grams of an article kept in kilograms, exchanges and rounds the
    // kilogram's price and then divides it. One of 12, or just 1, first brings the price to the
    // row's unit and then exchanges it.
    const bool is_first_larger = article && (*article)[DBMG::conversion].compare(1) < 0;
    return is_first_larger ? terms_of_pieces(trade, row, {convert(of_piece)}).price
                           : convert(terms_of_pieces(trade, row, {of_piece}).price);
}

rules::UnitTerms terms_of_cards(Trade& trade, TradeRow row, const rules::UnitTerms& terms)
{
    // Blank rates stand for the company's own currency, from which the cards' amounts start.
    const std::string discount = discount_at_rates(terms.discount, {}, exchange_of(trade.head).rates);
    // Price and discount go separate ways, since price_in chooses for itself whether unit or
    // currency comes first. The blank price beside the discount is only a filler.
    return {price_in(trade, row, terms.price, {}), terms_of_pieces(trade, row, {{}, discount}).discount};
}

// Those of an agreement into the row. A blank price leaves the row's own, with its discount unless there is
// one.
static void take_agreed_terms(Trade& trade, TradeRow row, const rules::UnitTerms& agreed)
{
    const rules::UnitTerms terms = terms_of_cards(trade, row, agreed);
    std::uint32_t given = 0;
    // The agreement's own figure decides, not the converted one, which rounding could bring to
    // zero.
    if (agreed.price != LireEuro()) {
        row.set(&OfRow::price, terms.price);
        // A price brings its discount along even when that is blank: otherwise the discount
        // already in the row would come off the agreed price too.
        given = row_term::price | row_term::discount;
    }
    if (given != 0 || !agreed.discount.empty()) {
        row.set(&OfRow::discount, terms.discount);
        given |= row_term::discount;
    }
    // Gets just the terms that were written above; 0 when the agreement gave neither.
    forget_typed(row, given);
}

// A list in a currency without a rate gives nothing: see missing_rates.h.
LireEuro get_prezzo_dal_listino(
    Trade& trade, TradeRow row, std::int32_t list, const Article& article, const LireEuro& otherwise)
{
    if (list != 0) {
        // An entry with a zero price counts like a missing one, and the search goes on to the
        // other price below.
        if (const auto listed = find_record(DBLP::by_list(list, article[any_card::number]));
            listed && listed[DBLP::price] != LireEuro()) {
            const std::string currency = listed[DBLP::currency];
            // A list in the head's own currency needs no rate. In another one without a rate the
            // result is zero and not `otherwise`, so the caller sees that a price is lacking.
            return currency != trade.head[&OfHead::currency] && lacks_rate(currency)
                ? LireEuro()
                : price_in(trade, row, listed_price(listed, article, trade.head[&OfHead::date]), currency);
        }
    }
    // `otherwise` is for a piece in the company's currency, which the empty code stands for.
    return price_in(trade, row, otherwise, {});
}

std::int32_t lookforclasco(Trade& trade)
{
    const auto& party = trade.party();
    // A party without a code gets no class, not even his group's.
    if (party.blank(DBCF::CFCD))
        return 0;
    // His own class hides the group's altogether; the two are never combined.
    if (const auto own = find_record(DBCS::by_partner(party[DBCF::CFCD])))
        return own[DBCS::CSnu];
    return party.blank(DBCF::CFgr) ? 0 : find_record(DBCS::by_group(party[DBCF::CFgr]))[DBCS::CSnu];
}

void take_class_terms(Trade& trade, TradeRow row, const std::string& otherwise)
{
    std::string discount;
    LireEuro price;
    using Kind = rules::ClassDiscount::Kind;
    // getclasco answers the kind and fills `discount` and `price`; which of them counts depends on
    // that kind.
    const auto kind
        = static_cast<Kind>(getclasco(row[&OfRow::article], discount, price, trade.head[&OfHead::party]));
    // The class is silent about this article: the price stays, but the discount in the row is
    // still replaced, by a blank one if the caller named none.
    if (kind == Kind::none)
        return row.set(&OfRow::discount, otherwise);
    const rules::UnitTerms terms = terms_of_cards(trade, row, {price, discount});
    if (kind == Kind::expression)
        return row.set(&OfRow::discount, terms.discount);
    row.set(&OfRow::price, terms.price);
    // Nothing more comes off a net price, so a discount written earlier has to go. With that
    // option it is an explicit "0", otherwise blank.
    row.set(&OfRow::discount, is_on(program_option::offers_alternatives) ? "0" : "");
}

bool take_agreement(Trade& trade, TradeRow row)
{
    const std::string code = row[&OfRow::agreement];
    // An empty code isn't looked up, but goes on as a key that wasn't found.
    const auto agreement = code.empty() ? Found<DBAC::Stored> {{}, database::code::key_not_found}
                                        : find_record(DBAC::by_code(code));
    // No agreement, or an unknown code, is no failure: the row stays untouched and the answer is
    // true. False is kept for an agreement that exists without this article.
    if (!agreement)
        return true;
    const auto agreed = find_record(DBRQ::by_article(row[&OfRow::article], agreement[any_card::number]));
    if (!agreed)
        return false;
    // Read for a sale as well, because the row's cost comes from it further down.
    const rules::UnitTerms bought {agreed[DBRQ::purchase_price], agreed[DBRQ::purchase_discount]};
    const Article* const article = trade.article_of(row);
    if (!trade.fields.buys)
        take_agreed_terms(trade, row, {agreed[DBRQ::sale_price], agreed[DBRQ::sale_discount]});
    else
        take_agreed_terms(trade, row, article ? agreed_purchase(trade, *article, bought) : bought);
    // The cost stays in the company's currency and for a piece, unlike the price: 100 less 10 per
    // cent gives 90, whatever the head's currency. A blank purchase price leaves the cost that the
    // row had.
    if (!agreed.blank(DBRQ::purchase_price))
        row.set(&OfRow::cost, rules::discounted_price(bought.price, bought.discount));
    return true;
}

bool take_agreement_of_head(Trade& trade, TradeRow row)
{
    // Has to be written first, since take_agreement reads the code from the row. It is taken out
    // again only when the article is missing there; an unknown code stays.
    row.set(&OfRow::agreement, trade.head[&OfHead::agreement]);
    const bool has_article = take_agreement(trade, row);
    if (!has_article)
        row.set(&OfRow::agreement, "");
    return has_article;
}

LireEuro sale_price(RecordView<DBMG::Stored> article, DayNumber day)
{
    return article[rules::next_price_has_come(article, day) ? DBMG::next_price : DBMG::sale_price];
}

LireEuro price_in_force(RecordView<DBMG::Stored> article, std::int32_t list, DayNumber day)
{
    // List 0 isn't stopped here: what isn't found reads as a blank record, whose zero price leads
    // to the article's own.
    const auto listed = find_record(DBLP::by_list(list, article[any_card::number]));
    const std::string currency = listed[DBLP::currency];
    // Without a rate this falls back on the article's price, where get_prezzo_dal_listino gives
    // zero. The result is for the article's first unit, not for a row's.
    return listed[DBLP::price] == LireEuro() || lacks_rate(currency)
        ? sale_price(article, day)
        : exchanged(
            listed_price(listed, article, day), exchange_rates(currency), {}, rules::Figure::unit_price);
}

void take_next_price(RecordRef<DBMG::Stored> article, DayNumber day)
{
    const LireEuro price = sale_price(article, day);
    // Equal as long as the day hasn't come; a next price that is the same as the present one
    // changes nothing either.
    if (price == article[DBMG::sale_price])
        return;
    LireEuro with_vat;
    cl_calcPconiva(with_vat, price, find_record(TBAI::by_code(article[DBMG::vat_code]))[TBAI::rate],
        rules::PriceVat::with_price);
    article.set(DBMG::sale_price, price).set(DBMG::price_with_vat, with_vat);
    // The next price and its day go together once it has become the price, so that it doesn't also
    // stand there as one still to come.
    article.set(DBMG::next_price, {}).set(DBMG::next_price_from, 0);
}

LireEuro fill_std_ropm(const Article& article, std::string_view supplier)
{
    const LireEuro price = rules::supplier_price(article, supplier);
    // A zero price means that the supplier has none. The average is then taken over this year's
    // stock, with the initial stock and the other loads counted in.
    return price == LireEuro() ? PrezzoMedio(rules::stock_on_hand(article, rules::StockYear::current),
               {.initial = true, .other_loads = true})
                               : price;
}

bool is_offer_of(DayNumber day, const LireEuro& price, DayNumber first, DayNumber last)
{
    // Both ends belong to the offer. From 100 to 110 it holds on 100 and on 110; from 100 without
    // a last day it holds on 500 too; with only a last day of 110 it holds on any day up to that.
    const bool has_day = first != 0 || last != 0;
    return price != LireEuro() && has_day && first <= day && (last == 0 || day <= last);
}

// An offer makes nobody pay more than his list. What is taken off comes off either price.
static LireEuro price_of_day(Trade& trade, TradeRow row, const Article& article)
{
    const TradeHead head = trade.head;
    const DayNumber day = head[&OfHead::date];
    const LireEuro usual
        = get_prezzo_dal_listino(trade, row, head[&OfHead::price_list], article, sale_price(article, day));
    const LireEuro offer = article[DBMG::sale_offer];
    if (!is_offer_of(day, offer, article[DBMG::sale_offer_from], article[DBMG::sale_offer_to]))
        return usual;
    // List 0 keeps the list's price from taking the place of the offer, while unit and currency
    // are still converted as for `usual`.
    const LireEuro offered = get_prezzo_dal_listino(trade, row, 0, article, offer);
    const bool is_dearer = in_account_currency(usual).compare(in_account_currency(offered)) < 0;
    // With an offer of 10, a usual price of 8 stays 8 and one of 12 becomes 10. A usual price of 0
    // is a missing one, not a cheaper one, so the offer is taken.
    return is_dearer && usual != LireEuro() ? usual : offered;
}

bool is_of_ended_offer(Trade& trade, TradeRow row)
{
    const Article* const article = trade.article_of(row);
    // Without a last day an offer can't have ended.
    if (!article || article->blank(DBMG::sale_offer) || article->blank(DBMG::sale_offer_to))
        return false;
    const DayNumber last = (*article)[DBMG::sale_offer_to];
    // Converted and rounded on the same path as in price_of_day; another order of steps could miss
    // by a last digit the price that the offer gave.
    const LireEuro offered = terms_of_cards(trade, row, {(*article)[DBMG::sale_offer]}).price;
    // On its last day the offer still holds. Only the price is compared, so the same price typed
    // by hand counts as the offer's.
    return last < trade.head[&OfHead::date]
        && in_account_currency(row[&OfRow::price]) == in_account_currency(offered);
}

static bool gives_back_goods_of_others(const rules::Causal& causal)
{
    return causal.goods_of_others && causal.type == rules::MovementType::other_unload;
}

bool gives_back_goods_of_others(std::string_view causal)
{
    return gives_back_goods_of_others(MVReadCau(causal));
}

bool price_for_sale(Trade& trade, TradeRow row, const Article& article)
{
    const TradeHead head = trade.head;
    // A head that has no causal is read with an empty code.
    const rules::Causal causal = MVReadCau(head.has(&OfHead::causal) ? head[&OfHead::causal] : "");
    const bool goes_back = causal.type == rules::MovementType::supplier_return;
    const bool goes_to_supplier = goes_back || rules::is_supplier(head[&OfHead::party]);
    // The causal alone isn't enough: the deposit that the goods leave must still hold some of the
    // article, otherwise the row is priced like a sale.
    const bool is_his
        = gives_back_goods_of_others(causal) && stock_in(article, head[&OfHead::from_deposit]).sign() > 0;
    if (goes_to_supplier || is_his) {
        // Only a return to the supplier has a cost, his own price. Other goods that go to a
        // supplier, and a customer's own goods, get zero.
        const LireEuro cost = goes_back ? fill_std_ropm(article, head[&OfHead::party]) : LireEuro();
        row.set(&OfRow::price, terms_of_cards(trade, row, {cost, ""}).price);
        row.set(&OfRow::discount, {});
        row.set(&OfRow::cost, cost);
        row.set(&OfRow::agreement, {});
        // True although no agreement is named: none was looked for, so none lacks the article.
        return true;
    }
    row.set(&OfRow::price, price_of_day(trade, row, article));
    row.set(&OfRow::discount, terms_of_cards(trade, row, {{}, article[DBMG::discount]}).discount);
    // With a class the article's own discount just written doesn't survive: where the class is
    // silent about the article, the discount becomes blank. Without a class it stays.
    if (lookforclasco(trade) != 0)
        take_class_terms(trade, row);
    // Before the agreement, which may put its own purchase price in place of this cost.
    row.set(&OfRow::cost, fill_std_ropm(article));
    return take_agreement_of_head(trade, row);
}

}
