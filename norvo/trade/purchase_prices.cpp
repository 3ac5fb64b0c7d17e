#include "norvo/trade/purchase_prices.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

// What SYST::proposed_price asks for; any other value takes the catalogue where there is a discount.
enum ProposedPrice { of_catalogue = 1, of_supplier };

RecordView<DBMG::Supplier::Stored> current_supplier_of(const Article& article)
{
    const int slot = std::clamp<int>(article[DBMG::current_supplier], 1, DBMG::supplier.size());
    return article[DBMG::supplier[static_cast<std::size_t>(slot - 1)]];
}

static bool is_on_offer(const Article& article)
{
    return !article.blank(DBMG::purchase_offer) && article[DBMG::purchase_offer_from] <= today()
        && today() <= article[DBMG::purchase_offer_to];
}

PurchaseTerms proposed_purchase(const Article& article)
{
    const std::string discount = current_supplier_of(article)[DBMG::Supplier::discount];
    const std::int32_t proposed = company_status()[SYST::proposed_price];
    if (proposed == of_catalogue || (proposed != of_supplier && !discount.empty()))
        return {article[DBMG::catalogue_price], discount};
    return {purchase_price(article), {}};
}

bool standing_purchase_price(Trade& trade, TradeRow row)
{
    const Article& article = *trade.article_of(row);
    const PurchaseTerms own = proposed_purchase(article);
    row.set(&OfRow::price,
        get_prezzo_dal_listino(trade, row, trade.head[&OfHead::price_list], article, own.price));
    row.set(&OfRow::discount, terms_of_cards(trade, row, {{}, own.discount}).discount);
    return true;
}

bool price_for_purchase(Trade& trade, TradeRow row)
{
    const TradeHead head = trade.head;
    const Article& article = *trade.article_of(row);
    standing_purchase_price(trade, row);
    if (is_on_offer(article)) {  // it is what the supplier asks for, without his usual discount
        row.set(&OfRow::price, get_prezzo_dal_listino(trade, row, 0, article, article[DBMG::purchase_offer]));
        row.set(&OfRow::discount, "");
    }
    if (lookforclasco(trade) != 0)
        take_class_terms(trade, row);
    row.set(&OfRow::agreement, head[&OfHead::agreement]);
    if (take_agreement(trade, row))
        return true;
    row.set(&OfRow::agreement, "");
    return false;
}

}
