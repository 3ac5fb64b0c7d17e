// Rules for columns that stock movements, orders and sales documents share.
#pragma once

#include "norvo/exchange/books/export.h"
#include "records/DBMG.h"
#include "records/DBRT.h"

#include <span>

namespace norvo::books {

// ---- Deposits

// One goes by the codes of its warehouse and its own together. Where either is missing it is `otherwise`.
std::string deposit_title(
    std::string_view warehouse, std::string_view deposit, std::string_view otherwise = {});

inline constexpr char no_deposit[] = "";
inline constexpr char first_deposit[] = "0101";

template <const auto& warehouse, const auto& title, const auto& otherwise = no_deposit>
void deposit(JsonRow& out, const auto& from)
{
    out.dump_field_string(deposit_title(from.characters(warehouse), from.characters(title), otherwise));
}

// ---- Articles

// The code of its units in "QX_UnitaMisura".
void dump_one_unita_misura(JsonRow& out, const Exported<DBMG::Stored>& article);

// ---- Rows

// In capitals: one of its article's units, the first unless the row has the other.
std::string unit_in_row(Export& run, std::string_view article, std::string_view unit);

template <const auto& article, const auto& unit> void unit_of_row(JsonRow& out, const auto& row)
{
    out.dump_field_string(unit_in_row(row.run, row.characters(article), row.characters(unit)));
}

// Descriptions are "#" alone.
std::string_view article_in_row(std::string_view article);

template <const auto& article> void article_of_row(JsonRow& out, const auto& row)
{
    out.dump_field_string(article_in_row(row.characters(article)));
}

// The row of an order that goods were taken from: "1234:5"; empty when the order is gone.
template <class Orders> std::string row_of_order(std::int32_t order, std::int32_t row)
{
    return order > 0 && has_record(Orders::by_internal_number(order))
        ? std::to_string(order) + ':' + std::to_string(row)
        : std::string();
}

// What the rows of a movement, or of the document that made it, took from each lot.
class LotsOfMovement {
public:
    LotsOfMovement(Export& run, std::int32_t movement);  // 0: there is none

    // By the row's place among those with goods, from 1.
    std::span<const Filed<DBRT::Stored>> of_row(int place) const;

private:
    std::int32_t movement;
    std::vector<Filed<DBRT::Stored>> lots;  // in the order of the rows
};

// ---- Heads of orders and documents

// Who carries the goods: the sender, who receives them, or somebody else.
template <const auto& carrier> void carried_by(JsonRow& out, const auto& from)
{
    out.dump_field_bin(from[carrier] == 1 ? 0 : from[carrier] == 2 ? 1 : 2);
}

template <const auto& state> void credit_state(JsonRow& out, const auto& from)
{
    out.dump_field_bin(from[state] == 2 ? 1 : from[state] == 3 ? 2 : 0);
}

// The receiver's number for the party's country; one for all addresses on the card.
std::int32_t nation_of(Export& run, std::string_view party);

// Goods may go to another customer: he is among the addresses that are written later.
void gather_destination(Export& run, std::string_view party, std::string_view destination);

template <const auto& is_of_previous> void fiscal_year(JsonRow& out, const auto& from)
{
    out.dump_field_string(from.run.code_esercizio(from[is_of_previous] ? Year::previous : Year::current));
}

}
