#include "norvo/sales/last_prices.h"

#include "database/records.h"
#include "norvo/sales/document.h"

namespace norvo {

void LastPrices::read()
{
    const auto& [customer, before] = known;
    prices.clear();
    for (const auto& head : scan(DBDF::by_party(customer))) {
        const bool sells = kind_of(head) == rules::DocumentKind::delivery_note
            || kind_of(head) == rules::DocumentKind::invoice;
        if (!sells || (before != 0 && head[DBDF::date] >= before))
            continue;
        for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number])))
            prices[row[DBRI::article]] = {row[DBRI::price], row[DBRI::net_price], row[DBRI::unit],
                head[DBDF::currency], head[DBDF::confirmed] ? head[DBDF::number] : 0, head[DBDF::date]};
    }
}

std::optional<LastPrice> LastPrices::get_last_perlona_price(
    const std::string& article, const std::string& customer, DayNumber before)
{
    if (article.empty() || customer.empty())
        return {};
    if (std::pair wanted(customer, before); wanted != known) {
        known = std::move(wanted);
        read();
    }
    const auto found = prices.find(article);
    return found == prices.end() ? std::nullopt : std::optional(found->second);
}

}
