/*
 * Looks up what an article costs in a list and keeps stored list prices in step with their list's
 * rule. The rules get two functions from here, one that finds a list and one that finds the
 * article's record in it; CompanyLists answers the first from memory.
 */
#include "norvo/trade/listed_prices.h"

#include "database/records.h"

namespace norvo {

rules::ListedArticle listed_article(RecordView<DBMG::Stored> article)
{
    return {article, [](std::int32_t number) { return find_record(DBLI::by_number(number)); },
        [number = article[any_card::number]](
            std::int32_t list) { return find_record(DBLP::by_list(list, number)); }};
}

CompanyLists::CompanyLists()
{
    for (const auto& list : scan(DBLI::by_number()))
        by_number.emplace(list[DBLI::LINR], list);
}

rules::ListedArticle CompanyLists::of(RecordView<DBMG::Stored> article) const
{
    rules::ListedArticle listed = listed_article(article);
    // Only the lists come from memory: the article's record in each is still read from the
    // database.
    listed.list = [this](std::int32_t number) {
        const auto list = by_number.find(number);
        return list == by_number.end() ? Record<DBLI::Stored>() : list->second;
    };
    return listed;
}

static bool has_other_rule(RecordView<DBLI::Stored> before, RecordView<DBLI::Stored> now)
{
    const auto differs = [&](const auto&... fields) { return ((before[fields] != now[fields]) || ...); };
    return differs(DBLI::LITR, DBLI::LILR, DBLI::LISC, DBLI::currency, DBLI::euro_step, DBLI::lire_step,
        DBLI::rounding, DBLI::lire_rate, DBLI::exchange_rate);
}

Result follow_new_rule(const Record<DBLI::Stored>& before, const std::function<void()>& price_done)
{
    const std::int32_t number = before[DBLI::LINR];
    // The card is read afresh, so it has to be written before this is called.
    if (!has_other_rule(before, find_record(DBLI::by_number(number))))
        return 0;
    auto prices = scan(DBLP::by_list(number));
    for (const auto& price : prices) {
        price_done();
        // Stored again unchanged, as the write itself has the price worked out anew. Prices typed
        // by hand stay.
        if (price[DBLP::by_rule])
            if (const Result written = store_record(price, price.id); !written.ok())
                return written;
    }
    return prices.result();
}

void take_typed_price(RecordRef<DBLP::Stored> listed, const rules::LireEuro& price)
{
    listed.set(DBLP::price, price);
    // Read after the price is set: a typed price leaves the rule, an emptied one goes back to it.
    listed.set(DBLP::by_rule, listed.blank(DBLP::price));
}

rules::LireEuro listed_price(RecordView<DBLP::Stored> listed, RecordView<DBMG::Stored> article, DayNumber day)
{
    return rules::next_price_has_come(article, day) && !listed.blank(DBLP::price)
        ? listed_article(article).in_list(listed[DBLP::price_list]).next
        : listed[DBLP::price];
}

}
