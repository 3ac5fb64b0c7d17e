// Purchases whose VAT the buyer owes are integrated in a sales register. When such a purchase comes in a
// sheet, its integration follows it as at the desk.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/card_record.h"

#include <map>
#include <vector>

namespace norvo {

class Integrations {
public:
    // The head of an entry in the sheet, and its mark. What integrates a new purchase may come by its own
    // lines.
    void note_in_sheet(database::EntryHead entry, const std::string& mark);
    static bool may_integrate(std::string_view line);  // worth reading as a head

    // In the transaction that writes the purchase; nothing is before a new one.
    Result follow(const JournalEntry& before, const JournalEntry& saved, std::vector<std::int32_t>& warnings);
    // An integration as it was before its purchase took it along, or null: cells that say the same as it did
    // then haven't been typed.
    Card* as_it_was(std::int32_t entry);

private:
    struct InSheet {
        Record<DBPN::Stored> head;
        std::string mark;
    };
    bool has_lines(const JournalEntry& purchase) const;

    std::vector<InSheet> in_sheet;
    std::map<std::int32_t, Card> followed;
};

// Whether these are the lines of an integration that its purchase here has no more use for. One that was
// deleted by mistake is missed, and comes back.
bool is_done_with(database::EntryHead integration, std::int32_t purchase);

}
