/*
 * Tells whether amounts in a foreign currency can be worked out yet: a rate counts as missing when
 * the currency is foreign and its rates come to 0 in the account currency.
 */
#include "norvo/trade/missing_rates.h"

#include "common/documents.h"
#include "database/records.h"
#include "norvo/trade/trade_head.h"
#include "records/DBLP.h"

namespace norvo {

bool lacks_rate(std::string_view currency, const rules::Dec& agreed)
{
    return rules::is_foreign(currency) && in_account_currency(exchange_rates(currency, agreed)).sign() == 0;
}

bool awaits_rate(TradeHead head)
{
    return rules::is_foreign(head[&OfHead::currency])
        && in_account_currency(exchange_of(head).rates).sign() == 0;
}

void take_rate_of_copy(TradeHead copy)
{
    if (!awaits_rate(copy))
        take_rate_of_day(copy);
}

std::int32_t rate_missing(const TradeFields& fields)
{
    return fields.buys ? refusal::supplier_rate_missing : refusal::exchange_rate_missing;
}

bool awaits_rate_of_list(Trade& trade, TradeRow row)
{
    return !currency_awaited(trade, row).empty();
}

std::string currency_awaited(Trade& trade, TradeRow row)
{
    // The list is read only for a row whose price is still zero and whose article is known: a row
    // with a price waits for nothing.
    const std::int32_t list = trade.head[&OfHead::price_list];
    const Article* const article
        = list != 0 && row[&OfRow::price] == rules::LireEuro() ? trade.article_of(row) : nullptr;
    if (!article)
        return {};
    const auto listed = find_record(DBLP::by_list(list, (*article)[any_card::number]));
    const std::string currency = listed[DBLP::currency];
    const bool has_price = listed && listed[DBLP::price] != rules::LireEuro();
    // The head's own currency is left out here, since awaits_rate() answers for it.
    return has_price && currency != trade.head[&OfHead::currency] && lacks_rate(currency) ? currency : "";
}

}
