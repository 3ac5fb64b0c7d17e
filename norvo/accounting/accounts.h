// What the chart of accounts says of a code. An account that isn't there answers 0.
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <string>
#include <string_view>

// The code up to that level: of 01.02.003, level 1 is 01 and level 2 is 01.02.
std::string getconto(std::string_view code, int level);
int gettipoconto(std::string_view code);  // of its ledger group; an entry of the list 'lskt'
int TipoMovimSK(std::string_view code);   // 'lskm'
int TipoSchedaSK(std::string_view code);  // 'lskl'

// Refuses a company whose fixed codes lack an account, or a template, that entries can't do without.
Result chkcocofix();

namespace norvo {

struct AccountState {
    std::string name;
    rules::Dec balance;  // debit less credit, in the fiscal year that the session works on
};
AccountState account_state(std::string_view code);  // of a sub-account, a customer, a supplier or '#'

}
