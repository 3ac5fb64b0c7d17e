// What cards and prints take from the tables of the warehouse.
#pragma once

#include "rules/stock.h"

#include <array>
#include <string>
#include <string_view>

// Without a type when there is no such causal; `copy` is then blank.
rules::Causal MVReadCau(std::string_view code, Record<TBCM::Stored>* copy = nullptr);

namespace norvo {

// Whether somebody has moved goods or changed an article since `seen`, which then knows it.
bool has_stock_moved(std::int32_t& seen);

// That a causal proposes. Companies may share causals, but not warehouses: where this one hasn't got it, the
// one that it works in.
std::string proposed_warehouse(std::string_view code);
// The causal's deposits, and its warehouses where the movement names none.
void propose_places(RecordRef<DBMV::Stored> movement, RecordView<TBCM::Stored> causal);

bool is_own_shelf(std::string_view deposit);  // its goods are neither with others nor unavailable
// Whether goods still come to that deposit, or leave it, after another causal: one of our shelves that
// somebody has chosen stays where both causals propose the same place.
enum class GoodsSide { leaves, arrives };
bool keeps_shelf(
    const std::string& deposit, GoodsSide side, std::string_view before, RecordView<TBCM::Stored> causal);

// By their places in an article's quantities.
struct DepositTitles {
    std::array<std::string, rules::deposit_count> names;
    rules::DepositKinds kinds {};

    rules::DepositKind kind_of(std::string_view code) const;
};

}

norvo::DepositTitles update_tbde_stuff();  // as the table has them now
