// Goods are typed that open orders of the same party await. Without their order they would cost something
// else, and come once more with it.
#pragma once

#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/stock_tables.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <map>
#include <set>

namespace norvo {

using PiecesByArticle = std::map<std::string, rules::Dec>;

struct AnyRow {
    bool operator()(const auto&) const { return true; }
};

template <class Of, class Suits = AnyRow>
PiecesByArticle pieces_by_article(auto&& rows, const TypedField<Of, std::string>& article,
    const TypedField<Of, rules::Dec>& pieces, const Suits& suits = {})
{
    PiecesByArticle all;
    for (const auto& row : rows)
        if (suits(row))
            all[row[article]] = all[row[article]] + row[pieces];
    return all;
}

// Those of a card's rows that name no order. Articles that come of orders alone have none.
template <class Of>
PiecesByArticle typed_goods(const auto& rows, const TypedField<Of, std::string>& article,
    const TypedField<Of, rules::Dec>& pieces, const TypedField<Of, std::int32_t>& order)
{
    PiecesByArticle typed;
    for (const auto& row : rows)
        if (rules::names_article(row[article]))
            typed[row[article]] = typed[row[article]] + (row[order] == 0 ? row[pieces] : rules::Dec());
    return typed;
}

using RowsByArticle = std::map<std::string, int>;

template <class Of>
RowsByArticle typed_rows(
    const auto& rows, const TypedField<Of, std::string>& article, const TypedField<Of, std::int32_t>& order)
{
    RowsByArticle typed;
    for (const auto& row : rows)
        if (rules::names_article(row[article]))
            typed[row[article]] += row[order] == 0 ? 1 : 0;
    return typed;
}

// A person is asked once about what she has typed.
struct AskedGoods {
    std::string party;
    bool are_traded = false;  // orders count only where they are bought or sold
    PiecesByArticle pieces;
    RowsByArticle rows;
    PiecesByArticle beyond_orders = {};  // which have given what they could, by the stock too

    // What is on the card `now` beyond them. On the same rows fewer than as many again are a correction.
    PiecesByArticle leave(AskedGoods now) const
    {
        if (!is_as_asked(now))
            return now.pieces;
        for (const auto& [article, asked] : pieces)
            if (const auto typed = now.pieces.find(article); typed != now.pieces.end()) {
                typed->second = typed->second - asked;
                const bool has_new_row = now.rows.at(article) > rows.at(article);
                if (typed->second.sign() <= 0 || (!has_new_row && typed->second.compare(asked) < 0))
                    now.pieces.erase(typed);
            }
        return now.pieces;
    }

    // The person has answered for what orders gave of these articles. The others may be any goods but theirs.
    void add_ordered(const AskedGoods& now, const std::set<std::string>& articles)
    {
        if (!is_as_asked(now))
            *this = {now.party, now.are_traded, {}, {}};
        for (const std::string& article : articles) {
            const rules::Dec others = now.pieces.at(article);
            beyond_orders[article] = others;
            if (others.sign() == 0) {
                pieces[article] = others;
                rows[article] = now.rows.at(article);
            }
        }
    }

    PiecesByArticle leave_to_orders(const AskedGoods& now) const
    {
        PiecesByArticle left = leave(now);
        if (is_as_asked(now))
            for (const auto& [article, others] : beyond_orders)
                if (const auto typed = left.find(article); typed != left.end())
                    typed->second = typed->second - others;
        return left;
    }

private:
    bool is_as_asked(const AskedGoods& now) const
    {
        return now.party == party && now.are_traded == are_traded;
    }
};

// Gifts, trials and corrections deliver no order.
inline bool buys_or_sells(std::string_view causal)
{
    using enum rules::MovementType;
    const rules::MovementType type = MVReadCau(causal).type;
    return type == purchase || type == sale || type == sale_to_invoice || type == sale_to_fetch;
}

template <class Orders> struct AwaitingOrder {
    Record<typename Orders::Head> head;
    std::set<int> rows;  // that await typed goods
    std::set<std::string> articles;
};

// The oldest orders get the typed pieces first; `still_open` says how many of an order's row the card may
// still take. None is younger than `day`.
template <class Orders, class StillOpen>
std::vector<AwaitingOrder<Orders>> find_awaiting_orders(
    const std::string& party, DayNumber day, const PiecesByArticle& typed, const StillOpen& still_open)
{
    PiecesByArticle awaited = typed;
    std::erase_if(awaited, [](const auto& goods) {
        const auto card = find_record(DBMG::by_code(goods.first));
        return goods.second.sign() <= 0
            || (rules::is_normal_article(card) && card[Orders::open_in_article].sign() <= 0);
    });
    for (const auto& [article, pieces] : awaited)
        database::will_scan(Orders::rows_by_party(party, article));
    std::map<std::int32_t, AwaitingOrder<Orders>> found;
    for (const auto& [article, pieces] : awaited) {
        std::map<std::pair<std::int32_t, int>, Record<typename Orders::Row>> open;
        for (const auto& row : scan(Orders::rows_by_party(party, article)))
            if (!row[Orders::row_closed])
                open.emplace(std::pair(row[Orders::row_head], row[Orders::row_number]), row);
        for (const auto& [place, row] : open)
            database::will_find(Orders::by_internal_number(place.first));
        rules::Dec left = pieces;
        for (const auto& [place, row] : open) {
            if (left.sign() <= 0)
                break;
            const rules::Dec awaited = still_open(row);
            if (awaited.sign() <= 0)
                continue;
            const auto head = find_record(Orders::by_internal_number(place.first));
            if (!head[Orders::confirmed] || head[Orders::fully_evaded] || head[Orders::date] > day)
                continue;
            AwaitingOrder<Orders>& order = found[place.first];
            order.head = head;
            order.articles.insert(article);
            order.rows.insert(place.second);
            left = left - awaited;
        }
    }
    std::vector<AwaitingOrder<Orders>> orders;
    for (auto& [number, order] : found)
        orders.push_back(std::move(order));
    return orders;
}

template <class Orders> std::set<std::string> articles_of(const std::vector<AwaitingOrder<Orders>>& awaiting)
{
    std::set<std::string> all;
    for (const auto& order : awaiting)
        all.insert(order.articles.begin(), order.articles.end());
    return all;
}

// "Ordine 1 del 31/03/2026: MAC, TAZ", "Ordini 1, 2: MAC, TAZ"
template <class Orders> std::string in_words(const std::vector<AwaitingOrder<Orders>>& awaiting)
{
    std::string articles, numbers;
    for (const std::string& article : articles_of(awaiting))
        add_to_list(articles, article);
    for (const auto& order : awaiting)
        add_to_list(numbers, std::to_string(order.head[Orders::number]));
    return (awaiting.size() == 1
                   ? "Ordine " + numbers + " del " + day_in_words(awaiting[0].head[Orders::date])
                   : "Ordini " + numbers)
        + ": " + articles;
}

}
