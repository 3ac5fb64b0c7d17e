#include "norvo/trade/sale_prices.h"

#include "database/records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/discount_classes.h"
#include "norvo/trade/purchase_prices.h"
#include "norvo/trade/trade_head.h"
#include "records/DBAC.h"
#include "records/DBCS.h"
#include "records/DBLP.h"
#include "records/DBRQ.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;

LireEuro in_currency(const LireEuro& price, std::string_view from, std::string_view to)
{
    if (from == to)
        return price;
    constexpr int decimals = 4;
    const auto rate = [](const Dec& value) { return value.sign() == 0 ? Dec(1) : value; };
    const LireEuro had = exchange_rates(from);
    const LireEuro wanted = exchange_rates(to);
    if (had == wanted)
        return price;
    const Dec lire = price.lire.times(rate(had.lire), decimals, Rounding::cut);
    const Dec euro = price.euro.times(rate(wanted.euro), decimals + 2);
    return rounded(LireEuro {lire.over(rate(wanted.lire), decimals, Rounding::cut),
                       euro.over(rate(had.euro), decimals + 2)},
        rules::Figure::unit_price);
}

LireEuro get_prezzo_dal_listino(
    TradeHead head, std::int32_t list, const Article& article, const LireEuro& otherwise)
{
    const std::string currency = head[&OfHead::currency];
    if (list != 0) {
        if (const auto listed = find_record(DBLP::by_list(list, article[any_card::number])))
            return in_currency(listed[DBLP::price], listed[DBLP::currency], currency);
    }
    return in_currency(otherwise, {}, currency);
}

std::int32_t lookforclasco(Trade& trade)
{
    const auto& party = trade.party();
    if (party.blank(DBCF::CFCD))
        return 0;
    if (const auto own = find_record(DBCS::by_partner(party[DBCF::CFCD])))
        return own[DBCS::CSnu];
    return party.blank(DBCF::CFgr) ? 0 : find_record(DBCS::by_group(party[DBCF::CFgr]))[DBCS::CSnu];
}

void take_class_terms(Trade& trade, TradeRow row)
{
    std::string discount;
    LireEuro price;
    const int kind = getclasco(row[&OfRow::article], discount, price, trade.head[&OfHead::party]);
    if (kind != static_cast<int>(rules::ClassDiscount::Kind::net_price))
        return row.set(&OfRow::discount, discount);
    row.set(&OfRow::price, price);
    row.set(&OfRow::discount, is_on(program_option::offers_alternatives) ? "0" : "");
}

bool take_agreement(TradeRow row)
{
    const std::string code = row[&OfRow::agreement];
    const auto agreement = code.empty() ? Found<DBAC::Stored> {{}, database::code::key_not_found}
                                        : find_record(DBAC::by_code(code));
    if (!agreement)
        return true;
    const auto agreed = find_record(DBRQ::by_article(row[&OfRow::article], agreement[any_card::number]));
    if (!agreed)
        return false;
    row.set(&OfRow::price, agreed[DBRQ::sale_price]);
    row.set(&OfRow::discount, agreed[DBRQ::sale_discount]);
    if (!agreed.blank(DBRQ::purchase_price))
        row.set(&OfRow::cost, agreed[DBRQ::purchase_price]);
    return true;
}

LireEuro purchase_price(const Article& article)
{
    return current_supplier_of(article)[DBMG::Supplier::price];
}

static bool is_on_offer(const Article& article)
{
    return article[DBMG::sale_offer_from] <= today() && today() <= article[DBMG::sale_offer_to];
}

bool price_for_sale(Trade& trade, TradeRow row, const Article& article)
{
    const TradeHead head = trade.head;
    row.set(&OfRow::price,
        is_on_offer(article)
            ? get_prezzo_dal_listino(head, 0, article, article[DBMG::sale_offer])
            : get_prezzo_dal_listino(head, head[&OfHead::price_list], article, article[DBMG::sale_price]));
    row.set(&OfRow::discount, article[DBMG::discount]);
    if (lookforclasco(trade) != 0)
        take_class_terms(trade, row);
    row.set(&OfRow::cost, purchase_price(article));
    row.set(&OfRow::agreement, head[&OfHead::agreement]);
    if (take_agreement(row))
        return true;
    row.set(&OfRow::agreement, "");
    return false;
}

}
