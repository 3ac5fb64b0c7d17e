// Where goods lie: warehouses, and the forty deposits that each of them has.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace rules {

// The two characters of a warehouse's code as the database takes them; 0 is none.
using Warehouse = std::int32_t;

inline constexpr int deposit_count = 40;
inline constexpr int no_deposit = -1;

// Places in an article's quantities by deposit, from `first` to before `end`.
struct Deposits {
    int first;
    int end;

    bool operator==(const Deposits&) const = default;
};
inline constexpr Deposits own_deposits {0, 30};                    // "01" to "30"
inline constexpr Deposits deposits_of_others {30, deposit_count};  // "50" to "59"

enum class DepositKind { none, available, unavailable, with_others };
using DepositKinds = std::array<DepositKind, deposit_count>;

}

rules::Warehouse get_magaref_from_code(std::string_view code);
std::string warehouse_code(rules::Warehouse warehouse);
// Every code from "30" to "49" means the thirtieth; no_deposit for one that means none.
int get_offset_from_code_deposito(std::string_view code);
std::string depocode_from_index(int index);
