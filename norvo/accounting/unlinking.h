// Open items and deferred VAT let go of the journal entries that made or moved them. They keep their figures
// and can be changed on their own cards; such an entry, saved again or deleted, no longer touches them.
#pragma once

#include "database/entry_facts.h"
#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/prints/range.h"
#include "records/DBFD.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

namespace norvo {

// From the entries of the period, all or none. They answer how many entries had something to let go of.
Result unlink_open_items(const Range<DayNumber>& period);
Result unlink_deferred_vat(const Range<DayNumber>& period);

// Entries that are about to be removed for good.
struct LeavingEntries {
    std::vector<std::int32_t> numbers;  // in ascending order
    Range<DayNumber> days;

    bool has(std::int32_t entry) const { return std::ranges::binary_search(numbers, entry); }
};

// In the caller's transaction, while they are still there. Of a purchase that can be deducted in part only
// that part goes on waiting: without the invoice nobody could tell it any more. `goes_on` is asked at each
// card, and may end it.
Result outlive(const LeavingEntries& entries, const std::function<bool()>& goes_on);

// The invoice that made the card, also after an unlinking; 0 for a card that was typed.
std::int32_t entry_of_deferred_vat(RecordView<DBFD::Stored> document);
// What a payment or a credit note has moved of a purchase's waiting VAT to where it is deducted. None where
// its entry can't tell: it is of an earlier version, or the purchase had put no VAT aside.
std::optional<rules::Dec> deductible_vat_moved(
    std::int32_t payment, std::int32_t document, const database::StoredEntry& purchase);

}
