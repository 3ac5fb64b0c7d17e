// The bills that a bank collects, and what it pays of them in one amount.
#pragma once

#include "kt4/base/date.h"
#include "records/DBEF.h"
#include "rules/decimal.h"

#include <string>
#include <vector>

namespace norvo {

struct PartOfBill {
    std::string reference;  // of the open item
    rules::Dec amount;

    bool operator==(const PartOfBill&) const = default;
};
// What it asks for, document by document, as the bill itself tells.
std::vector<PartOfBill> instalments_in(RecordView<DBEF::Stored> bill);
// One for each invoice or credit note; none where one of them has no open item, or they don't make up the
// bill.
std::vector<PartOfBill> parts_of(RecordView<DBEF::Stored> bill);

bool was_sent(RecordView<DBEF::Stored> bill);
// Whether bills still ask for the money of that document, which may have no open item any more.
bool has_unpaid_bills(const std::string& party, const std::string& reference);

struct BillsTogether {
    std::string bank;               // one of ours
    DayNumber due = 0;              // 0: they are those of a list, or all that stand in none
    bool has_unpaid = false;        // with those that came back: the bank may pay them first
    std::vector<PartOfBill> parts;  // one for each invoice
    rules::Dec amount;
};
// Of those that were carried to the account and whose money nobody has entered yet: all of a list, all of a
// day, and a list's of a day. What the stored entry has taken doesn't count, unless its number is 0.
std::vector<BillsTogether> bills_awaited_on(const std::string& account, DayNumber day, std::int32_t entry);

}
