/*
 * Gathers, over a run of articles whose prices change, what goes on selling at a former price, and
 * words it for a person. add compares an article before and after its change and notes typed sale
 * prices, price lists with typed prices, and the former prices by article code. kits looks for
 * those former prices among the parts of kits, and left_behind joins the notes with that result.
 * Articles have to be added before either is asked.
 */
#include "norvo/warehouse/former_prices.h"

#include "common/quotes.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/article_pricing.h"
#include "records/DBMX.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <limits>

namespace norvo {

void FormerPrices::add_lists(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    // The company's lists are set up for the first article that needs them and serve those after
    // it.
    if (!lists)
        lists.emplace();
    const rules::ListedArticle was = lists->of(before);
    const rules::ListedArticle is = lists->of(now);
    for (const auto& [number, list] : lists->by_number) {
        if (list.blank(DBLI::LITR) || with_typed_prices.contains(number) || !is.is_typed(number))
            continue;
        // A typed price matters only if the list's rule gives something new: where the rule went
        // from 10 to 12, a typed 11 has been left behind.
        const auto made = is.by_rule(number);
        if (!made || made != was.by_rule(number))  // none: a currency has no rate yet, or a list is gone
            with_typed_prices.insert(number);
    }
}

void FormerPrices::add_typed(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    const rules::Dec was = in_account_currency(sale_price(before, today()));
    const rules::Dec is = in_account_currency(sale_price(now, today()));
    const rules::Dec made_before = in_account_currency(sale_price_by_rule(before));
    const rules::Dec made = in_account_currency(sale_price_by_rule(now));
    // Leaves out articles that had no price or just the rule's, and those whose rule gives
    // nothing, the same as before or the old price. What remains was typed: with 15 typed and the
    // rule going from 12 to 13, a price still at 15 is noted as "15 (non 13)", and one that a new
    // markup made 13 as "13 (era 15)".
    if (was.sign() == 0 || was == made_before || made.sign() == 0 || made == made_before || made == was)
        return;
    const auto prices = [&](const char* other, const rules::Dec& price) {
        return now[DBMG::MGCD] + " " + grouped(is.text()) + other + grouped(price.text()) + ")";
    };
    if (is == was)
        typed.add(prices(" (non ", made));
    else if (is == made && now[DBMG::markup] != before[DBMG::markup])
        by_markup.add(prices(" (era ", was));
}

void FormerPrices::add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now)
{
    add_typed(before, now);
    // Asking for the greatest possible day gives the price that will hold once any dated change
    // has come.
    const auto stays = [&](DayNumber day) { return sale_price(before, day) == sale_price(now, day); };
    const bool sells_as_before = stays(today()) && stays(std::numeric_limits<DayNumber>::max());
    // Lists may be made from the catalogue or the supplier's price, so they are looked at even
    // when the sale price stays.
    if (!sells_as_before || before[DBMG::catalogue_price] != now[DBMG::catalogue_price]
        || rules::supplier_price(before) != rules::supplier_price(now))
        add_lists(before, now);
    if (sells_as_before)
        return;
    // A kit may hold either the plain sale price or the one in force today, so both are kept under
    // the code.
    for (const rules::LireEuro& price : {before[DBMG::sale_price], sale_price(before, today())})
        if (price != rules::LireEuro())  // that of a present in its kit
            prices.emplace(before[DBMG::MGCD], in_account_currency(price));
}

std::string FormerPrices::kits() const
{
    if (prices.empty())
        return {};
    const auto is_less
        = [](const rules::Dec& one, const rules::Dec& other) { return one.compare(other) < 0; };
    // A first sieve over the former prices of all articles: the article of a part is looked up
    // only when its price occurs here. Whether that price was this article's own is tested
    // afterwards.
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

std::string FormerPrices::left_behind(const std::function<bool(std::int32_t list)>& passes_over) const
{
    std::string numbers;
    for (const std::int32_t list : with_typed_prices)
        if (!passes_over || !passes_over(list))
            add_to_list(numbers, std::to_string(list));
    return typed.sentence("Scritti a mano, restano i prezzi di vendita")
        + by_markup.sentence("Il ricarico dà il prezzo di vendita")
        + (numbers.empty() ? "" : MGetString(text_id::VLde, {numbers})) + kits();
}

}
