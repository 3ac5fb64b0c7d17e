// How far an order is evaded: what its rows' quantities say of each row and of the whole.
#pragma once

#include "records/DBAQ.h"
#include "records/DBMG.h"
#include "records/DBOR.h"
#include "records/DBRA.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "rules/row_quantity.h"

#include <span>
#include <string>
#include <vector>

namespace rules {

// Orders of customers and to suppliers are twins: code for both takes one of these.
struct CustomerOrders {
    using Head = DBOR::Stored;
    using Row = DBRO::Stored;
    static constexpr bool purchases = false;
    static constexpr auto open_in_article = DBMG::committed;

    static constexpr auto by_internal_number = DBOR::by_internal_number;
    static constexpr auto by_number = DBOR::by_number;
    static constexpr auto number = DBOR::number;
    static constexpr auto suffix = DBOR::suffix;
    static constexpr auto date = DBOR::date;
    static constexpr auto party = DBOR::party;
    static constexpr auto confirmed = DBOR::confirmed;
    static constexpr auto fully_evaded = DBOR::fully_evaded;
    static constexpr auto partly_evaded = DBOR::partly_evaded;
    static constexpr auto state = DBOR::state;

    static constexpr auto rows_by_head = DBRO::by_head;
    static constexpr auto rows_by_article = DBRO::by_article;
    static constexpr auto rows_by_party = DBRO::by_party;
    static constexpr auto row_head = DBRO::head;
    static constexpr auto row_number = DBRO::row;
    static constexpr auto article = DBRO::article;
    static constexpr auto row_unit = DBRO::unit;
    static constexpr auto ordered = DBRO::quantity;
    static constexpr auto ordered_pieces = DBRO::fiscal_quantity;
    static constexpr auto evaded = DBRO::evaded;
    static constexpr auto not_evadable = DBRO::not_evadable;
    static constexpr auto carried_over = DBRO::carried_over;
    static constexpr auto row_currency = DBRO::currency;
    static constexpr auto row_net_price = DBRO::net_price;
    static constexpr auto evaded_difference = DBRO::evaded_difference;
    static constexpr auto row_counts = DBRO::counts;
    static constexpr auto row_fully_evaded = DBRO::fully_evaded;
    static constexpr auto row_partly_evaded = DBRO::partly_evaded;
    static constexpr auto row_closed = DBRO::closed;
};

struct PurchaseOrders {
    using Head = DBAQ::Stored;
    using Row = DBRA::Stored;
    static constexpr bool purchases = true;
    static constexpr auto open_in_article = DBMG::on_order;

    static constexpr auto by_internal_number = DBAQ::by_internal_number;
    static constexpr auto by_number = DBAQ::by_number;
    static constexpr auto number = DBAQ::number;
    static constexpr auto suffix = DBAQ::suffix;
    static constexpr auto date = DBAQ::date;
    static constexpr auto party = DBAQ::party;
    static constexpr auto confirmed = DBAQ::confirmed;
    static constexpr auto fully_evaded = DBAQ::fully_evaded;
    static constexpr auto partly_evaded = DBAQ::partly_evaded;
    static constexpr auto state = DBAQ::state;

    static constexpr auto rows_by_head = DBRA::by_head;
    static constexpr auto rows_by_article = DBRA::by_article;
    static constexpr auto rows_by_party = DBRA::by_party;
    static constexpr auto row_head = DBRA::head;
    static constexpr auto row_number = DBRA::row;
    static constexpr auto article = DBRA::article;
    static constexpr auto row_unit = DBRA::unit;
    static constexpr auto ordered = DBRA::quantity;
    static constexpr auto ordered_pieces = DBRA::fiscal_quantity;
    static constexpr auto evaded = DBRA::evaded;
    static constexpr auto not_evadable = DBRA::not_evadable;
    static constexpr auto carried_over = DBRA::carried_over;
    static constexpr auto row_currency = DBRA::currency;
    static constexpr auto row_net_price = DBRA::net_price;
    static constexpr auto evaded_difference = DBRA::evaded_difference;
    static constexpr auto row_counts = DBRA::counts;
    static constexpr auto row_fully_evaded = DBRA::fully_evaded;
    static constexpr auto row_partly_evaded = DBRA::partly_evaded;
    static constexpr auto row_closed = DBRA::closed;
};

// The order that a movement's row names, as DBRM::order holds it.
struct OrderReference {
    std::int32_t order = 0;  // its internal number; 0 none
    bool purchase = false;

    static OrderReference stored(std::int32_t reference);
    std::int32_t to_store() const;
    auto operator<=>(const OrderReference&) const = default;
};

inline bool is_description(std::string_view article_code)
{
    return article_code.starts_with('#');
}

// A row's code may also be blank.
inline bool names_article(std::string_view code)
{
    return !code.empty() && !is_description(code);
}

template <class Orders> RowUnit unit_of(RecordView<typename Orders::Row> row)
{
    return {row[Orders::ordered], row[Orders::ordered_pieces]};
}

// Still to deliver or to receive: in the row's own unit, for its card and for the row that a delivery makes
// of it. Below 0 in a row that was ordered so, of goods that come back or of a rebate; no row passes 0.
template <class Orders> RowQuantity open_in_row(RecordView<typename Orders::Row> row)
{
    const Dec open
        = row[Orders::ordered].typed() - row[Orders::evaded].typed() - row[Orders::not_evadable].typed();
    return open.sign() == row[Orders::ordered].sign() ? RowQuantity(open) : RowQuantity();
}

// The same in pieces.
template <class Orders> Dec open_pieces(RecordView<typename Orders::Row> row)
{
    return unit_of<Orders>(row).pieces_in(open_in_row<Orders>(row));
}

// Those that the article's card has as committed or on order, for whatever holds orders against its stock.
// Nobody counts on goods that are to come back before they are there.
template <class Orders> Dec awaited_pieces(RecordView<typename Orders::Row> row)
{
    const Dec open = open_pieces<Orders>(row);
    return open.sign() > 0 ? open : Dec();
}

// As much of what is wanted of a row as so many pieces in stock allow; of an order that doesn't go in parts
// all or nothing.
inline RowQuantity within_stock(
    const RowUnit& unit, const Dec& in_stock, const RowQuantity& wanted, bool may_go_in_part)
{
    const RowQuantity possible = unit.within(in_stock, wanted);
    return may_go_in_part || possible.typed() == wanted.typed() ? possible : RowQuantity();
}

// As much of what is open as is wanted, on either side of 0.
inline Dec part_of(const Dec& open, const Dec& wanted)
{
    if (open.sign() != wanted.sign())
        return {};
    return open.absolute().compare(wanted.absolute()) < 0 ? open : wanted;
}

// All that a row of a movement or a document takes of an order.
inline Dec pieces_of(RecordView<DBRM::Stored> row)
{
    return RowUnit {row[DBRM::quantity], row[DBRM::fiscal_quantity]}.all_pieces();
}
inline Dec pieces_of(RecordView<DBRI::Stored> row)
{
    return RowUnit {row[DBRI::quantity], row[DBRI::fiscal_quantity]}.all_pieces();
}

// Whether a row is ordered by its weight or its length, and not by rolls or boxes that hold so much.
template <class Orders> bool is_loose(RecordView<typename Orders::Row> row)
{
    return unit_of<Orders>(row).pieces_in(1).compare(1) == 0;
}

// 8 KG of ham may weigh 7,65: so much may be `missing` of a loose row, in its own unit, when it is all.
template <class Orders> bool is_little(RecordView<typename Orders::Row> row, const Dec& missing)
{
    return missing.sign() > 0 && missing.times(10, 2).compare(row[Orders::ordered].typed()) < 0;
}

// What a row has evaded when movements have taken so many pieces of it, in the row's own unit. Two rolls may
// be a little shorter than ordered: if they `are_all` of them, they are two, also once three are ordered.
// Half a roll less is one that has been taken out of an earlier delivery since.
template <class Orders>
RowQuantity evaded_by(RecordView<typename Orders::Row> row, const Dec& pieces, bool are_all)
{
    const RowUnit unit = unit_of<Orders>(row);
    const RowQuantity counted = unit.holding(unit.pieces_in(row[Orders::carried_over]) + pieces);
    const Dec open = row[Orders::ordered].typed() - row[Orders::not_evadable].typed() - counted.typed();
    if (is_loose<Orders>(row))
        return are_all && is_little<Orders>(row, open) ? RowQuantity(counted.typed() + open) : counted;
    const Dec missing = part_of(open, counted.typed().at(0, Rounding::up) - counted.typed());
    return are_all && (missing + missing).compare(1) < 0 ? RowQuantity(counted.typed() + missing) : counted;
}

// Sets the marks of all rows, and those of the head with its state, from the rows' quantities. Descriptions
// and rows without a quantity are evaded when all others are.
template <class Orders>
void mark_evasion(
    RecordRef<typename Orders::Head> head, std::span<const RecordRef<typename Orders::Row>> rows);

struct RowTraits {
    std::string article;
    Dec ordered;  // pieces
    Dec evaded;

    bool operator==(const RowTraits&) const = default;
};

// For each row of an order as it was, its place in the order as it is now, or -1: rows pair by their article
// and keep their sequence. Where that leaves a choice, their quantities decide.
std::vector<int> follow_rows(std::span<const RowTraits> before, std::span<const RowTraits> after);

}

// The entry of the list of states that a head's marks mean.
template <class Orders> int get_stato_ord(RecordView<typename Orders::Head> head);
