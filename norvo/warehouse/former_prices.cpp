#include "norvo/warehouse/former_prices.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "records/DBMX.h"

#include <algorithm>
#include <limits>

namespace norvo {

void FormerPrices::add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    const auto stays = [&](DayNumber day) { return sale_price(before, day) == sale_price(now, day); };
    if (stays(today()) && stays(std::numeric_limits<DayNumber>::max()))
        return;
    for (const rules::LireEuro& price : {before[DBMG::sale_price], sale_price(before, today())})
        if (price != rules::LireEuro())  // that of a present in its kit
            prices.emplace(before[DBMG::MGCD], in_account_currency(price));
}

std::string FormerPrices::kits() const
{
    if (prices.empty())
        return {};
    SomeCodes kits;
    for (const auto& part : scan(DBMX::by_head())) {
        const rules::Dec price = in_account_currency(part[DBMX::price]);
        const auto is_former = [&](const auto& former) { return former.second == price; };
        Filed<DBMG::Stored> sold;  // an associated article stands for its master
        if (std::ranges::none_of(prices, is_former) || !find_sold_article(part[DBMX::article], sold).ok())
            continue;
        const auto [first, last] = prices.equal_range(sold[DBMG::MGCD]);
        if (std::any_of(first, last, is_former))
            kits.add(record_by_id<DBMG::Stored>(part[DBMX::head])[DBMG::MGCD]);
    }
    return kits.sentence("Prezzo di prima nei kit");
}

}
