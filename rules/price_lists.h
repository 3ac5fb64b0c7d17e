// Price lists that are made of another price: what their rule gives for an article.
//
// Such a list follows that price, article by article, where DBLP::by_rule says so. What somebody has typed
// there stands for itself.
#pragma once

#include "kt4/base/date.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "rules/money.h"

#include <functional>
#include <map>
#include <optional>
#include <vector>

namespace rules {

enum class ListMadeOf { nothing, catalogue, purchase, sale, another_list };  // as stored lists say it

// Until the day of the article's next price, and from then on.
struct ListedPrice {
    LireEuro now;
    LireEuro next;
    bool operator==(const ListedPrice&) const = default;
    bool has(const LireEuro& price) const;
    LireEuro on(DayNumber day, RecordView<DBMG::Stored> article) const;
};

// One article, as it is stored, and where its prices stand. They are in the lists' own currencies.
struct ListedArticle {
    RecordView<DBMG::Stored> article;
    std::function<Record<DBLI::Stored>(std::int32_t number)> list;  // blank: there is none
    std::function<Record<DBLP::Stored>(std::int32_t list)> price;   // as it stands there

    ListedPrice in_list(std::int32_t number) const { return in_list(number, {}); }
    // None: the list is made of nothing, or its currency had no rate.
    std::optional<ListedPrice> by_rule(std::int32_t number) const { return by_rule(number, {}); }
    bool is_typed(std::int32_t number) const;

private:
    using Lists = std::vector<std::int32_t>;  // that wait for the one that is asked for
    ListedPrice in_list(std::int32_t number, const Lists& waiting) const;
    std::optional<ListedPrice> by_rule(std::int32_t number, Lists waiting) const;
};

// This one, and those made of it.
std::vector<std::int32_t> lists_made_of(
    const std::map<std::int32_t, Record<DBLI::Stored>>& lists, std::int32_t first);

// A price that comes on its day.
bool has_next_price(RecordView<DBMG::Stored> article);
bool next_price_has_come(RecordView<DBMG::Stored> article, DayNumber day);

}
