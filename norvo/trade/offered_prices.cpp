#include "norvo/trade/offered_prices.h"

#include "common/quotes.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/letter.h"
#include "rules/evasion.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace norvo {

static constexpr int half_a_year = 183;

std::string OfferedPrices::in_words(TradeHead head, TradeRow row)
{
    const std::string party = head[&OfHead::party];
    const DayNumber day = head[&OfHead::date];
    if (party.empty())
        return {};
    if (const std::pair wanted(party, day); known != wanted) {
        known = wanted;
        offers.clear();
        std::vector<Record<DBOF::Stored>> quotes;
        for (const auto& quote : scan(DBOF::by_party(party))) {
            const DayNumber made = quote[DBOF::date], until = quote[DBOF::valid_until];
            if (quote[DBOF::state] != lofs::refused && made <= day
                && day <= (until ? until : made + half_a_year))
                quotes.push_back(quote);
        }
        std::ranges::stable_sort(
            quotes, {}, [](const auto& quote) -> DayNumber { return quote[DBOF::date]; });
        for (const auto& quote : quotes)
            database::will_scan(DBRY::by_head(quote[DBOF::internal_number]));
        for (const auto& quote : quotes)
            for (const auto& offered : scan(DBRY::by_head(quote[DBOF::internal_number])))
                if (const std::string article = offered[DBRY::article]; rules::names_article(article)) {
                    auto& rows = offers[article];
                    if (!rows.empty()
                        && rows.begin()->second.quote[DBOF::internal_number] != quote[DBOF::internal_number])
                        rows.clear();
                    const rules::RowUnit unit {offered[DBRY::quantity], offered[DBRY::fiscal_quantity]};
                    rows.insert_or_assign(unit.all_pieces(), Offer {quote, offered});
                }
    }
    const auto offer = offers.find(row[&OfRow::article]);
    if (offer == offers.end())
        return {};
    // 100 pieces may have one price and 500 another: that of the most that are reached, or else of the least.
    const auto& rows = offer->second;
    const auto beyond = rows.upper_bound(pieces_of(row));
    const auto& [quote, offered] = (beyond == rows.begin() ? beyond : std::prev(beyond))->second;
    const std::string discount = offered[DBRY::discount], unit = offered[DBRY::unit];
    const std::string whole_discount = quote[DBOF::discount];
    const bool has_its_price
        = in_account_currency(offered[DBRY::price]) == in_account_currency(row[&OfRow::price])
        && discount == std::string(row[&OfRow::discount]) && unit == std::string(row[&OfRow::unit])
        && (whole_discount.empty() || whole_discount == head[&OfHead::discount]);
    return has_its_price || quote[DBOF::currency] != head[&OfHead::currency]
        ? ""
        : "offerto a " + in_account_currency(rounded(offered[DBRY::price], rules::Figure::unit_price)).text()
            + (unit == std::string(row[&OfRow::unit]) ? "" : " " + unit)
            + (discount.empty() ? "" : ", sconto " + discount_in_words(discount))
            + (whole_discount.empty() ? "" : ", sconto sul totale " + discount_in_words(whole_discount))
            + ", preventivo " + std::to_string(quote[DBOF::number]) + " del "
            + day_in_words(quote[DBOF::date]);
}

}
