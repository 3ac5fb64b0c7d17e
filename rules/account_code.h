// The codes that journal entries name: customers and suppliers, and the levels of the chart of accounts.
#pragma once

#include <cstdint>
#include <string_view>

namespace rules {

enum class AccountKind : std::int32_t {
    none = 0,
    customer = 1,
    supplier = 2,
    master = 4,
    account = 8,
    sub_account = 16,
    special = 32
};

// Blanks after the code don't count.
AccountKind account_kind(std::string_view code);

}
