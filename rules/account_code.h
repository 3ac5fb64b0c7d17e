// The codes that journal entries name: customers and suppliers, and the levels of the chart of accounts.
#pragma once

#include "common/errors-accounting.h"
#include "rules/decimal.h"

#include <cstdint>
#include <string>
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
inline bool is_supplier(std::string_view code)
{
    return account_kind(code) == AccountKind::supplier;
}
// As new ones are numbered: C00012, F00003.
bool is_numbered_party(std::string_view code);
inline bool is_sub_account(std::string_view code)
{
    return account_kind(code) == AccountKind::sub_account;
}

}

inline std::int32_t GetTipoPNCode(std::string_view code)
{
    return static_cast<std::int32_t>(rules::account_kind(code));
}
inline std::int32_t is_subconto(std::string_view code)  // 0, or -2183
{
    return rules::is_sub_account(code) ? 0 : refusal::not_a_subaccount;
}
// The place behind the first separator and, in `second`, behind the second; 0 for none, -1 for more than two.
int findpoint(std::string_view code, int* second);
// The code up to each of its levels; the whole code belongs to its own level. Answers the number of
// separators, -1 after a separator at the end, 0 unless the company's codes have any.
int countpoint(
    std::string_view code, std::string& master, std::string& account, std::string& sub, bool enabled);

// Which side of a journal row with two codes is the customer's or supplier's: 1 or 2, with its code and
// amount when they are asked for. Else 0 for a sub-account and a special code, -1 two sub-accounts, -2 two
// partners, -3 no code or two special ones, -4 another kind.
int GetPACode(std::string_view code1, std::string_view code2, const rules::Dec& amount1,
    const rules::Dec& amount2, std::string* partner, rules::Dec* amount);
// The key of an open item: partner, number in two digits, document.
std::string FillPAKey(std::string_view partner, int number, std::string_view code);
