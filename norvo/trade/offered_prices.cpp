#include "norvo/trade/offered_prices.h"

#include "common/quotes.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/letter.h"
#include "rules/evasion.h"

#include <algorithm>
#include <vector>

namespace norvo {

static constexpr int half_a_year = 183;

const OfferedPrices::Offer& OfferedPrices::offer_for(const rules::Dec& pieces, const std::vector<Offer>& rows)
{
    const auto offered = [](const Offer& offer) {
        return rules::RowUnit {offer.row[DBRY::quantity], offer.row[DBRY::fiscal_quantity]}.all_pieces();
    };
    const Offer* best = &rows.front();
    for (const Offer& offer : rows) {
        const rules::Dec these = offered(offer), those = offered(*best);
        const bool is_reached = these.compare(pieces) <= 0;
        if (is_reached ? those.compare(pieces) > 0 || these.compare(those) >= 0 : these.compare(those) <= 0)
            best = &offer;
    }
    return *best;
}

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
                    std::vector<Offer>& rows = offers[article];
                    if (!rows.empty()
                        && rows.front().quote[DBOF::internal_number] != quote[DBOF::internal_number])
                        rows.clear();
                    rows.push_back(Offer {quote, offered});
                }
    }
    const auto offer = offers.find(row[&OfRow::article]);
    if (offer == offers.end())
        return {};
    const auto& [quote, offered] = offer_for(pieces_of(row), offer->second);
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
