#include "norvo/trade/listed_prices.h"

#include "database/records.h"

#include <set>

namespace norvo {

rules::ListedArticle listed_article(RecordView<DBMG::Stored> article)
{
    return {article, [](std::int32_t number) { return find_record(DBLI::by_number(number)); },
        [number = article[any_card::number]](
            std::int32_t list) { return find_record(DBLP::by_list(list, number))[DBLP::price]; }};
}

CompanyLists::CompanyLists()
{
    for (const auto& list : scan(DBLI::by_number()))
        by_number.emplace(list[DBLI::LINR], list);
}

rules::ListedArticle CompanyLists::of(RecordView<DBMG::Stored> article) const
{
    rules::ListedArticle listed = listed_article(article);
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

static Result write_price(
    const Record<DBLI::Stored>& list, std::int32_t article, const rules::LireEuro& price)
{
    auto listed = find_record(DBLP::by_list(list[DBLI::LINR], article));
    if (listed.failed() || (listed && listed[DBLP::price] == price))
        return listed.result;
    listed.set(DBLP::price_list, list[DBLI::LINR]).set(DBLP::article, article);
    listed.set(DBLP::price, price).set(DBLP::currency, list[DBLI::currency]);
    return store_record(listed, listed ? listed.id : 0);
}

Result follow_new_rule(const Record<DBLI::Stored>& before, const std::function<void()>& article_done)
{
    const std::int32_t changed = before[DBLI::LINR];
    const CompanyLists now;
    CompanyLists former = now;
    former.by_number[changed] = before;
    if (!now.by_number.contains(changed) || !has_other_rule(before, now.by_number.at(changed)))
        return 0;
    const auto lists = rules::lists_made_of(now.by_number, changed);
    auto articles = scan(DBMG::by_code());
    for (const auto& article : articles) {
        article_done();
        const rules::ListedArticle was = former.of(article);
        std::set<std::int32_t> followers;
        for (const std::int32_t list : lists)
            if (was.goes_on(list))
                followers.insert(list);
        for (const auto& [list, price] : rules::prices_by_rule(now.of(article), followers))
            if (const Result written = write_price(now.by_number.at(list), article.id, price); !written.ok())
                return written;
    }
    return articles.result();
}

rules::LireEuro listed_price(RecordView<DBLP::Stored> listed, RecordView<DBMG::Stored> article, DayNumber day)
{
    const bool has_changed = rules::has_next_price(article) && article[DBMG::next_price_from] <= day;
    return has_changed && !listed.blank(DBLP::price)
        ? listed_article(article).in_list(listed[DBLP::price_list]).next
        : listed[DBLP::price];
}

}
