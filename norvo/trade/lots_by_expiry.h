// The lots that leave when nobody names others: first what expires first, over several where one isn't
// enough. One that has expired only leaves by a correction of the stock or back to its supplier, and what
// lies in another deposit never. Serial numbers are nobody's to guess.
#pragma once

#include "database/records.h"
#include "norvo/trade/lots.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "rules/deposits.h"
#include "rules/stock.h"

#include <functional>

namespace norvo {

// All that the article has: what expires soonest, then what never does, and last what has expired.
std::vector<Filed<DBLO::Stored>> lots_in_turn(const std::string& article, DayNumber date);

// The movement goes, and its lots stay where it left them.
void keep_place(RecordRef<DBML::Stored> lots, const rules::Movement& movement);

// What lies of it there, as the movements say that name it; 0: until today.
using SomePlaces = std::function<bool(rules::Warehouse, int deposit)>;
rules::Dec pieces_at(std::int32_t lot, const SomePlaces& places, DayNumber last = 0);

// Where and when the goods leave.
struct LeavingShelf {
    DayNumber date = 0;            // none where what has expired goes first: see earliest_expiry()
    bool refuses_expired = false;  // then a lot needs an expiry date
    rules::Warehouse warehouse = 0;
    int deposit = rules::no_deposit;
    bool operator==(const LeavingShelf&) const = default;
};
bool are_apart(const LeavingShelf& one, const LeavingShelf& other);  // what lies on one isn't on the other

using TakenOfLots = std::map<std::int32_t, rules::Dec>;  // by their numbers, beyond what is stored

// Adds lots for so many pieces of the article, and notes them as taken. Answers how many pieces are missing.
rules::Dec take_by_expiry(
    const LeavingShelf& shelf, const std::string& article, rules::Dec pieces, TakenOfLots& taken, Lots& lots);

bool keeps_serial_numbers();

// Rows of goods with lots; those of a transfer need none.
struct AssignedLots {
    int rows = 0;     // that have all of theirs
    int waiting = 0;  // for some
};
// Gives the rows of a stored movement their lots, within the transaction that has written it.
Result assign_lots(RecordView<DBMV::Stored> movement, AssignedLots& assigned);

}
