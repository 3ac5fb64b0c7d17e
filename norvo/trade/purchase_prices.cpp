#include "norvo/trade/purchase_prices.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"
#include "records/DBAQ.h"
#include "records/DBRA.h"
#include "rules/article_prices.h"
#include "rules/exchange_rates.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <ranges>

namespace norvo {

using rules::LireEuro;

// What SYST::proposed_price asks for; any other value takes the catalogue where there is a discount.
enum ProposedPrice { of_catalogue = 1, of_supplier };

// The catalogue is the current supplier's: another one's price may have been typed beside it. Who has only
// become the current one finds that of the supplier before him, whose price it still gives.
static bool is_by_catalogue(const Article& article, std::size_t supplier)
{
    const LireEuro catalogue = article[DBMG::catalogue_price];
    const auto gives_price_of = [&](const auto& place) {
        const auto his = article[place];
        const LireEuro left = rules::discounted_price(catalogue, his[DBMG::Supplier::discount]);
        return in_account_currency(his[DBMG::Supplier::price]) == in_account_currency(left);
    };
    const auto& own = DBMG::supplier[supplier];
    if (supplier != rules::supplier_in_use(article))
        return gives_price_of(own);
    return catalogue != LireEuro()
        && (article[own].blank(DBMG::Supplier::price) || gives_price_of(own)
            || std::ranges::none_of(DBMG::supplier, gives_price_of));
}

rules::UnitTerms proposed_purchase(const Article& article, std::string_view supplier)
{
    const std::size_t place = rules::supplier_who_prices(article, supplier);
    const auto his = article[DBMG::supplier[place]];
    const std::string discount = his[DBMG::Supplier::discount];
    const std::int32_t proposed = company_status()[SYST::proposed_price];
    const bool wants_catalogue = proposed == of_catalogue || (proposed != of_supplier && !discount.empty());
    if (wants_catalogue && is_by_catalogue(article, place))
        return {article[DBMG::catalogue_price], discount};
    return {his[DBMG::Supplier::price]};
}

using OrderedRows = std::vector<Record<DBRA::Stored>>;

// By article, supplier and currency.
class FormerOrders : public std::map<std::array<std::string, 3>, OrderedRows> { };

// The article's rows in his orders in this currency that are older than this one; the last one at the end.
static const OrderedRows& ordered_before(Trade& trade, const std::string& article)
{
    if (!trade.former_orders)
        trade.former_orders = std::make_shared<FormerOrders>();
    const RecordView<DBAQ::Stored> order(trade.head.bytes);
    const std::string party = order[DBAQ::party], currency = order[DBAQ::currency];
    const auto [known, is_new] = trade.former_orders->try_emplace({article, party, currency});
    const std::int32_t number = order[DBAQ::internal_number];
    if (is_new)
        for (const auto& row : scan(DBRA::by_article(article, party)))
            if (row[DBRA::currency] == currency && row[DBRA::price] != LireEuro()
                && (number == 0 || row[DBRA::head] < number))
                known->second.emplace_back(row.bytes());
    return known->second;
}

// A supplier abroad asks the same in his currency when its rate moves. While his last order has the price
// that the article's card gives at the rate of then, or of an order before it, neither has changed since.
// Another one that was typed there was for that order.
static LireEuro price_in_his_currency(Trade& trade, TradeRow row, const LireEuro& own)
{
    const auto price_of = [&](Trade& at, TradeRow of) {
        return get_prezzo_dal_listino(at, of, trade.head[&OfHead::price_list], *trade.article_of(row), own);
    };
    const LireEuro today = price_of(trade, row);
    if (!rules::is_foreign(trade.head[&OfHead::currency]) || awaits_rate(trade.head) || today == LireEuro())
        return today;
    std::vector<std::byte> head(trade.head.bytes.begin(), trade.head.bytes.end());
    std::vector<Record<DBRA::Stored>> last;
    StoredRows<DBRA::Stored> rows(last);
    Trade then(trade.fields, head, rows);
    for (const auto& ordered : ordered_before(trade, row[&OfRow::article]) | std::views::reverse) {
        const auto order = find_record(DBAQ::by_internal_number(ordered[DBRA::head]));
        if (!order[DBAQ::confirmed])
            continue;
        const bool is_typed = (ordered[DBRA::typed_terms] & row_term::price) != 0;
        if (last.empty() || was_typed(then.row(0), row_term::price))
            last.assign(1, ordered);
        const rules::Dec price = in_account_currency(last[0][DBRA::price]);
        if (!is_typed && ordered[DBRA::unit] == last[0][DBRA::unit]
            && in_account_currency(ordered[DBRA::price]) != price)
            break;
        then.head.set(&OfHead::exchange_rate, order[DBAQ::exchange_rate]);
        if (in_account_currency(price_of(then, then.row(0))) == price)
            return price_of(then, row);
    }
    return today;
}

// That of the order where it is the one on the supplier's card, which his articles have been proposed, too:
// it comes off once.
static std::string usual_discount(Trade& trade)
{
    const std::string of_order = trade.head[&OfHead::discount];
    return of_order == own_discount(trade.party()) ? of_order : std::string();
}

// The price of which the discount leaves what is paid.
static LireEuro before_discount(const LireEuro& paid, const std::string& discount)
{
    const rules::Dec left = rules::discounted_price(LireEuro(100, 100), discount).euro.over(100, 6);
    return discount.empty() || left.sign() <= 0 ? paid : rules::unit_price_of(paid, left);
}

static rules::UnitTerms before_orders_discount(
    Trade& trade, const Article& article, const rules::UnitTerms& own)
{
    const std::string usual = usual_discount(trade);
    const LireEuro catalogue = article[DBMG::catalogue_price];
    if (usual.empty() || catalogue == LireEuro())
        return own;
    if (in_account_currency(rules::discounted_price(catalogue, usual))
        == in_account_currency(rules::discounted_price(own.price, own.discount)))
        return {catalogue};
    // Another list than the catalogue has given his price, which has his discount already.
    const auto his = article[DBMG::supplier[rules::supplier_who_prices(article, trade.head[&OfHead::party])]];
    const bool has_it = own.discount.empty() && his[DBMG::Supplier::discount] == usual;
    return has_it ? rules::UnitTerms {before_discount(own.price, usual)} : own;
}

rules::UnitTerms agreed_purchase(Trade& trade, const Article& article, const rules::UnitTerms& agreed)
{
    const rules::UnitTerms own = proposed_purchase(article, trade.head[&OfHead::party]);
    if (agreed.price == LireEuro() || before_orders_discount(trade, article, own) == own)
        return agreed;
    return {before_discount(rules::discounted_price(agreed.price, agreed.discount), usual_discount(trade))};
}

bool standing_purchase_price(Trade& trade, TradeRow row)
{
    const Article& article = *trade.article_of(row);
    const rules::UnitTerms own
        = before_orders_discount(trade, article, proposed_purchase(article, trade.head[&OfHead::party]));
    row.set(&OfRow::price, price_in_his_currency(trade, row, own.price));
    row.set(&OfRow::discount, terms_of_cards(trade, row, {{}, own.discount}).discount);
    return true;
}

bool price_for_purchase(Trade& trade, TradeRow row)
{
    const TradeHead head = trade.head;
    const Article& article = *trade.article_of(row);
    standing_purchase_price(trade, row);
    const LireEuro offer = article[DBMG::purchase_offer];
    const bool is_his
        = rules::supplier_who_prices(article, head[&OfHead::party]) == rules::supplier_in_use(article);
    if (is_his
        && is_offer_of(head[&OfHead::date], offer, article[DBMG::purchase_offer_from],
            article[DBMG::purchase_offer_to])) {
        // It is what the supplier asks for, without his usual discount.
        const LireEuro price = before_discount(offer, usual_discount(trade));
        row.set(&OfRow::price, get_prezzo_dal_listino(trade, row, 0, article, price));
        row.set(&OfRow::discount, "");
    }
    if (lookforclasco(trade) != 0)
        take_class_terms(trade, row, row[&OfRow::discount]);
    return take_agreement_of_head(trade, row);
}

LireEuro cost_of_purchase(const Article& article, std::string_view supplier, DayNumber day)
{
    static constexpr TradeFields fields {
        .head = {.date = DBAQ::date, .party = DBAQ::party, .price_list = DBAQ::price_list},
        .row
        = {.article = DBRA::article, .unit = DBRA::unit, .price = DBRA::price, .discount = DBRA::discount},
        .buys = true};
    Record<DBAQ::Stored> order;
    std::vector<Record<DBRA::Stored>> ordered(1);
    ordered[0].set(DBRA::article, article[DBMG::MGCD]).set(DBRA::unit, article[DBMG::unit]);
    StoredRows<DBRA::Stored> rows(ordered);
    order.set(DBAQ::party, supplier).set(DBAQ::date, day);
    Trade trade(fields, order.bytes(), rows);
    order.set(DBAQ::price_list, trade.party()[DBCF::CFli]);
    price_for_purchase(trade, trade.row(0));
    // What he asks by his card alone may have been typed there, whatever the catalogue says.
    const rules::UnitTerms terms {ordered[0][DBRA::price], ordered[0][DBRA::discount]};
    return terms == proposed_purchase(article, supplier)
        ? rules::supplier_price(article, supplier)
        : rules::discounted_price(terms.price, terms.discount);
}

}
