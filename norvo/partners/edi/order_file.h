// The customers' orders of an EDI file, as it has them: nothing is looked up here.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo::edi {

struct OrderedParty {
    enum class Role { invoicee, buyer, place };

    int record = 0;  // its line in the file, from 1
    Role role = Role::invoicee;
    std::string code;
    std::string code_kind;  // "14" a location number, "VA" a VAT number
};

struct Allowance {
    rules::Dec gross_price;
    std::optional<rules::Dec> percentage;
    rules::Dec amount;
};

struct OrderedArticle {
    int record = 0;
    std::string code;
    std::string other_code;
    rules::Dec quantity;
    rules::Dec price;  // net
    std::vector<Allowance> allowances;
    int charges = 0;
    rules::Dec levy;  // of the authors' society, among the charges
    DayNumber delivery = 0;
};

struct OrderTotals {
    int record = 0;
    std::optional<rules::Dec> quantity;
    rules::Dec rows;
};

struct ReceivedOrder {
    int record = 0;
    std::string recipient;
    std::string number;
    DayNumber date = 0;
    DayNumber delivery = 0;
    std::vector<OrderedParty> parties;
    std::vector<OrderedArticle> rows;
    std::vector<std::string> notes;
    std::optional<OrderTotals> totals;
    std::vector<int> unreadable;  // records with a figure or a date that is none, or cut short: nobody can
                                  // tell what was ordered
};

// In the file's order. What stands before the first order belongs to nobody and is passed over. Dates that an
// order lacks are today's.
std::vector<ReceivedOrder> parse_orders(std::string_view file);

}
