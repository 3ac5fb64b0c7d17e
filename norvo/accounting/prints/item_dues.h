// What an open item waits for, and from which day. Payments settle the first instalments, unless bills tell
// more: one that came back is due on its own day, with what the bank has charged for it, and one that is
// marked as paid was settled before others.
#pragma once

#include "database/records.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/TBPG.h"
#include "rules/open_items.h"

#include <map>
#include <span>
#include <string>
#include <vector>

namespace norvo {

using ItemHead = RecordView<DBPA::Stored>;

std::vector<rules::Instalment> fill_scad_preimpo(ItemHead item);  // those stored in it
void preset_instalments(RecordRef<DBPA::Stored> item, std::span<const rules::Instalment> schedule);
rules::PaymentTerms defpag(const Found<TBPG::Stored>& terms);
// By their days, as they were preset, or else as its terms give them; unknown terms give one.
std::vector<rules::Instalment> schedule_of(ItemHead item);

// Of what came half paid from another program the item is only what was left.
rules::LireEuro total_of_document(ItemHead item);

struct ItemDue : rules::UnpaidInstalment {
    bool came_back = false;   // with its bill, and no new one asks for it
    rules::LireEuro awaited;  // of what is still due: a bill is marked as paid, and its money not yet entered
    bool is_set_off = false;  // a credit note, in a bill that asks for less with it
    rules::LireEuro perhaps_paid;  // awaited, with bills that the bank had to collect by now, unmarked
    std::int32_t new_bill = 0;     // written in place of one that came back, it alone asks for this

    // What the bank has charged for the bill, which is no instalment of the invoice.
    bool is_charge() const { return came_back && scheduled.amount == rules::LireEuro(); }
};

// The bills of one customer after the other, read once while his items follow each other.
class PartyBills {
public:
    // Those that collect this item, as they fall due. A new one for one that came back is its copy here, also
    // where it was typed.
    std::span<const Filed<DBEF::Stored>> of(ItemHead item);

private:
    std::string party;
    std::map<std::string, std::vector<Filed<DBEF::Stored>>> by_item;  // by their references
};

// Whether it was written in place of one of these, which came back.
bool is_renewal(RecordView<DBEF::Stored> bill, std::span<const Filed<DBEF::Stored>> bills);

// By their days. Their sum is the item's balance, which may be that of an earlier day: `until` leaves out
// what has moved it since, unless it is 0.
std::vector<ItemDue> fill_inscadenza(ItemHead item, PartyBills& bills, DayNumber until = 0);
// What of them the party gets himself, today: what is withheld from a payee goes to the tax office, whether
// or not an entry has carried it there.
std::vector<ItemDue> dues_to_party(ItemHead item, PartyBills& bills);

}
