// Bills as the lists of other programs have them: a line each, with an amount that the card only works out.
#pragma once

#include "database/records.h"
#include "records/DBEF.h"

#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// What such a list says in its column "Stato".
enum class ListedState { unsaid, to_present, at_bank, unknown };
ListedState state_of_bill(std::string_view text);

// The bank that a list of bills names, by its code or its name: the customer's, or the one of ours that is to
// collect them. Both empty: there is none, or nobody can tell which.
struct ListedBank {
    std::string of_customer;
    std::string ours;
    bool is_ours = false;  // also where several accounts of ours are there
};
ListedBank find_bank(std::string_view text, std::string_view customer);

// Those that are here, by their customers, which are read once each.
class KnownBills {
public:
    // That for the same instalment; empty: there is none.
    std::vector<std::byte> find(RecordView<DBEF::Stored> bill);
    void note(std::int32_t number, RecordView<DBEF::Stored> bill);  // one that has come in since

private:
    std::map<std::string, std::map<std::string, std::int32_t>> parties;
};

// Its own, and not only those of its invoices.
bool says_amount(RecordView<DBEF::Stored> bill);

// Gives each document of the bill its instalment. `given` are the fields that the line had, and become those
// that the card takes. One that is `at_bank` isn't sent once more. Answers why the bill is refused, or a
// warning, or 0.
std::int32_t complete_bill(
    RecordRef<DBEF::Stored> bill, std::vector<Field>& given, bool at_bank, KnownBills& known);

// Of a bill that is here its card only works out the amount: one that the list has changed becomes that of
// its one document. `given` has this instalment, too. False: the amount can't be taken.
bool take_amount(RecordRef<DBEF::Stored> bill, RecordView<DBEF::Stored> card, std::span<const Field> given);

}
