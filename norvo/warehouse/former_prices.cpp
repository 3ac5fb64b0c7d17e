#include "norvo/warehouse/former_prices.h"

#include "common/quotes.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <limits>

namespace norvo {

Lists lists_made_of(const std::set<ListMadeOf>& prices, std::int32_t list)
{
    Lists made;  // the one that is given, then those made of it: each after the one that it needs
    if (list != 0)
        made.push_back(list);
    const auto is_made = [&](std::int32_t number) { return std::ranges::find(made, number) != made.end(); };
    std::size_t known;
    do {
        known = made.size();
        for (const auto& other : scan(DBLI::by_number())) {
            const auto made_of = static_cast<ListMadeOf>(other[DBLI::LITR]);
            if (!is_made(other[DBLI::LINR])
                && (made_of == ListMadeOf::another_list ? is_made(other[DBLI::LILR])
                                                        : prices.contains(made_of)))
                made.push_back(other[DBLI::LINR]);
        }
    } while (made.size() != known);
    made.erase(made.begin(), made.begin() + (list != 0));
    return made;
}

std::string left_behind(const Lists& lists)
{
    std::string numbers;
    for (const std::int32_t list : lists)
        add_to_list(numbers, std::to_string(list));
    return numbers.empty() ? "" : MGetString(text_id::VLde, {numbers});
}

void FormerPrices::add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    const std::string code = before[DBMG::MGCD];
    const auto note = [&](ListMadeOf price, bool has_changed) {
        if (has_changed)
            changed.insert(price), articles.insert(code);
    };
    const auto stays = [&](DayNumber day) { return sale_price(before, day) == sale_price(now, day); };
    note(ListMadeOf::catalogue, before[DBMG::catalogue_price] != now[DBMG::catalogue_price]);
    note(ListMadeOf::purchase, rules::supplier_price(before) != rules::supplier_price(now));
    note(ListMadeOf::sale, !stays(today()));
    if (stays(today()) && stays(std::numeric_limits<DayNumber>::max()))
        return;
    for (const rules::LireEuro& price : {before[DBMG::sale_price], sale_price(before, today())})
        if (price != rules::LireEuro())  // that of a present in its kit
            prices.emplace(code, in_account_currency(price));
}

std::string FormerPrices::kits() const
{
    if (prices.empty())
        return {};
    const auto is_less
        = [](const rules::Dec& one, const rules::Dec& other) { return one.compare(other) < 0; };
    std::set<rules::Dec, decltype(is_less)> former_prices;
    for (const auto& [code, price] : prices)
        former_prices.insert(price);
    SomeCodes kits;
    for (const auto& part : scan(DBMX::by_head())) {
        const rules::Dec price = in_account_currency(part[DBMX::price]);
        Filed<DBMG::Stored> sold;  // an associated article stands for its master
        if (!former_prices.contains(price) || !find_sold_article(part[DBMX::article], sold).ok())
            continue;
        const auto [first, last] = prices.equal_range(sold[DBMG::MGCD]);
        if (std::any_of(first, last, [&](const auto& former) { return former.second == price; }))
            kits.add(record_by_id<DBMG::Stored>(part[DBMX::head])[DBMG::MGCD]);
    }
    return kits.sentence("Prezzo di prima nei kit");
}

std::string FormerPrices::kits_and_lists(const std::function<bool(std::int32_t list)>& passes_over) const
{
    Lists lists = changed.empty() ? Lists() : lists_made_of(changed);
    std::vector<std::int32_t> ids;
    if (!lists.empty())
        for (const std::string& code : articles)
            ids.push_back(find_record(DBMG::by_code(code)).id);
    std::erase_if(lists, [&](std::int32_t list) {
        const auto has_price = [&](std::int32_t id) { return has_record(DBLP::by_list(list, id)); };
        return std::ranges::none_of(ids, has_price) || (passes_over && passes_over(list));
    });
    return left_behind(lists) + kits();
}

}
