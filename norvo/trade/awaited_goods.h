// Goods are typed that open orders of the same party await. Without their order they would cost something
// else, and come once more with it.
#pragma once

#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/trade/stock_tables.h"
#include "rules/document_kind.h"
#include "rules/due_dates.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <algorithm>
#include <map>
#include <set>
#include <tuple>
#include <vector>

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

// An order is often typed some days after its goods have left, with the day on which it is typed.
inline constexpr int days_before_order = 31;

// A person is asked once about what she has typed.
struct AskedGoods {
    DayNumber day = 0;
    std::string party;
    bool are_traded = false;  // orders count only where they are bought or sold
    PiecesByArticle pieces;
    RowsByArticle rows;
    PiecesByArticle beyond_orders = {};  // which have given what they could, by the stock too
    bool was_moved_on = false;           // to a day with other orders: they may await all that is typed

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

    // The person has answered for what orders gave: `awaited`, or less. Where they gave all of it, others may
    // await the rest. Otherwise that may be any goods but theirs.
    void add_ordered(const AskedGoods& before, const AskedGoods& now, const PiecesByArticle& awaited)
    {
        if (!is_as_asked(now))
            *this = {now.day, now.party, now.are_traded, {}, {}};
        if (has_other_orders(now)) {
            was_moved_on = true;
            beyond_orders.clear();
        }
        day = now.day;
        for (const auto& [article, open] : awaited) {
            const rules::Dec others = now.pieces.at(article);
            if (others.sign() != 0 && before.pieces.at(article) - others == open)
                continue;
            beyond_orders[article] = others;
            if (others.sign() == 0) {
                pieces[article] = others;
                rows[article] = now.rows.at(article);
            }
        }
    }

    PiecesByArticle leave_to_orders(const AskedGoods& now) const
    {
        if (has_other_orders(now))
            return now.pieces;
        PiecesByArticle left = was_moved_on ? now.pieces : leave(now);
        if (is_as_asked(now))
            for (const auto& [article, others] : beyond_orders)
                if (const auto typed = left.find(article); typed != left.end())
                    typed->second = typed->second - others;
        return left;
    }

private:
    // A date that is corrected to a much later one brings orders that were too young for these goods.
    bool has_other_orders(const AskedGoods& now) const { return now.day > day + days_before_order; }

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

// "6", and "30 SC" or "43 MQ" of an article with two units: whole boxes are told as such.
std::string count_in_words(const std::string& article, const rules::Dec& pieces);
std::string counted_in_words(const PiecesByArticle& goods);  // "6 COLLA, 30 SC (43,2 MQ) GRES"

inline DayNumber due_on(RecordView<DBRO::Stored> ordered)
{
    return ordered[DBRO::delivery_date];
}
inline DayNumber due_on(RecordView<DBRA::Stored> ordered)
{
    return ordered[DBRA::delivery_date];
}

// It is for another season, say.
inline bool is_much_later(DayNumber due, DayNumber day)
{
    constexpr int some_weeks = 21;
    return due > day + some_weeks;
}

struct AwaitedRow {
    std::string article;
    std::string unit;  // in which it was ordered
    rules::Dec open;

    bool operator==(const AwaitedRow&) const = default;
};

template <class Orders> struct AwaitingOrder {
    Record<typename Orders::Head> head;
    DayNumber due = 0;                   // of the first of these rows; 0: by now
    std::set<int> rows = {};             // that await typed goods
    std::vector<AwaitedRow> goods = {};  // of each of them
};
template <class Orders> using AwaitingOrders = std::vector<AwaitingOrder<Orders>>;

template <class Orders> struct AwaitingRow {
    DayNumber due;
    bool is_early;
    Record<typename Orders::Head> order;
    int number;
    std::string article;
    std::string unit;
    rules::Dec open;

    std::int32_t order_number() const { return order[any_card::number]; }
    auto place() const { return std::tuple(is_early, due, order_number(), number); }
};

// The `chosen` order gets all that it awaits. Then comes what is due first, and of that the oldest order's.
// What another order awaits much later, or was ordered later, isn't among these goods unless a person says
// so.
template <class Orders>
AwaitingOrders<Orders> share_out(
    PiecesByArticle typed, const std::vector<AwaitingRow<Orders>>& rows, std::int32_t chosen = 0)
{
    AwaitingOrders<Orders> orders;
    for (const bool is_chosen : {true, false})
        for (const auto& row : rows) {
            rules::Dec& left = typed[row.article];
            if ((row.order_number() == chosen) != is_chosen || left.sign() <= 0)
                continue;
            auto order = std::ranges::find(
                orders, row.order_number(), [](const auto& one) { return one.head[any_card::number]; });
            if (order == orders.end() && row.is_early && !orders.empty())
                continue;
            left = left - row.open;
            if (order == orders.end())
                order = orders.insert(order, {row.order, row.due});
            order->rows.insert(row.number);
            order->goods.push_back({row.article, row.unit, row.open});
        }
    return orders;
}

// What a stored card has of orders. They look delivered, and yet await it once it is typed anew.
template <class Of>
std::set<std::string> articles_of_orders(
    const auto& stored, const TypedField<Of, std::string>& article, const TypedField<Of, std::int32_t>& order)
{
    std::set<std::string> articles;
    for (const auto& row : stored)
        if (row[order] != 0)
            articles.insert(row[article]);
    return articles;
}

// Which orders may await what was typed: the likely ones first, or none, then the others that a person may
// mean. `still_open` says how many of an order's row the card may still take, and `had` what it had of
// orders.
template <class Orders, class StillOpen>
std::vector<AwaitingOrders<Orders>> find_awaiting_orders(const std::string& party, DayNumber day,
    const PiecesByArticle& typed, const std::set<std::string>& had, const StillOpen& still_open)
{
    PiecesByArticle awaited = typed;
    std::erase_if(awaited, [&](const auto& goods) {
        const auto card = find_record(DBMG::by_code(goods.first));
        return goods.second.sign() <= 0
            || (rules::is_normal_article(card) && card[Orders::open_in_article].sign() <= 0
                && !had.contains(goods.first));
    });
    for (const auto& [article, pieces] : awaited)
        database::will_scan(Orders::rows_by_party(party, article));
    std::vector<AwaitingRow<Orders>> rows;
    for (const auto& [article, pieces] : awaited) {
        std::map<std::pair<std::int32_t, int>, Record<typename Orders::Row>> open;
        for (const auto& row : scan(Orders::rows_by_party(party, article)))
            if (!row[Orders::row_closed])
                open.emplace(std::pair(row[Orders::row_head], row[Orders::row_number]), row);
        for (const auto& [place, row] : open)
            database::will_find(Orders::by_internal_number(place.first));
        for (const auto& [place, row] : open) {
            const rules::Dec left = still_open(row);
            if (left.sign() <= 0)
                continue;
            const auto head = find_record(Orders::by_internal_number(place.first));
            if (!head[Orders::confirmed] || (head[Orders::fully_evaded] && !had.contains(article))
                || head[Orders::date] > day + days_before_order)
                continue;
            const DayNumber due = due_on(row);
            rows.push_back(
                {due > day ? due : DayNumber(), is_much_later(due, day) || head[Orders::date] > day, head,
                    place.second, article, row[Orders::row_unit], left});
        }
    }
    std::ranges::sort(rows, {}, &AwaitingRow<Orders>::place);
    const auto places_of = [](const AwaitingOrders<Orders>& orders) {
        std::map<std::int32_t, std::set<int>> places;
        for (const auto& order : orders)
            places.emplace(order.head[any_card::number], order.rows);
        return places;
    };
    std::vector<AwaitingOrders<Orders>> choices {share_out(awaited, rows)};
    std::set<std::int32_t> tried;
    for (const auto& row : rows)
        if (tried.insert(row.order_number()).second)
            if (auto other = share_out(awaited, rows, row.order_number());
                std::ranges::count(choices, places_of(other), places_of) == 0)
                choices.push_back(std::move(other));
    return choices;
}

template <class Orders> PiecesByArticle open_in(const AwaitingOrders<Orders>& awaiting)
{
    PiecesByArticle all;
    for (const auto& order : awaiting)
        for (const AwaitedRow& row : order.goods)
            all[row.article] = all[row.article] + row.open;
    return all;
}

template <class Orders> std::set<std::string> articles_of(const AwaitingOrders<Orders>& awaiting)
{
    std::set<std::string> all;
    for (const auto& [article, pieces] : open_in(awaiting))
        all.insert(article);
    return all;
}

// "1", or "1/B" of a type with a suffix
template <class Orders> std::string number_in_words(const AwaitingOrder<Orders>& order)
{
    return fill_numdoc_from_fields(order.head[Orders::number], std::string(order.head[Orders::suffix]));
}

// "1", or "1/2026" where it is of another year, or another one of these has that number.
template <class Orders> std::string numbers_in_words(const AwaitingOrders<Orders>& awaiting)
{
    std::string numbers;
    for (const auto& order : awaiting) {
        const std::string number = number_in_words(order);
        const int year = calendar_date(order.head[Orders::date]).year;
        const bool is_plain = year == calendar_date(rules::proposed_day()).year
            && std::ranges::count(awaiting, number, number_in_words<Orders>) == 1;
        add_to_list(numbers, is_plain ? number : number + '/' + std::to_string(year));
    }
    return numbers;
}

// "Ordine 1 del 31/03/2026: 4 MAC", "Ordine 2, per il 15/05/2026: 6 TAZ", "Ordini 1, 2: 4 MAC, 6 TAZ"
template <class Orders> std::string in_words(const AwaitingOrders<Orders>& awaiting)
{
    std::string orders = "Ordini " + numbers_in_words(awaiting);
    if (awaiting.size() == 1 && awaiting[0].due != 0)
        orders = "Ordine " + numbers_in_words(awaiting) + ", per il " + day_in_words(awaiting[0].due);
    else if (awaiting.size() == 1)
        orders = "Ordine " + number_in_words(awaiting[0]) + " del "
            + day_in_words(awaiting[0].head[Orders::date]);
    return orders + ": " + counted_in_words(open_in(awaiting));
}

}
