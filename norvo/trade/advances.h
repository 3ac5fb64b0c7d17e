// The advance invoices that a sales document takes off.
#pragma once

#include "norvo/trade/trade_fields.h"
#include "records/DBDF.h"
#include "rules/vat_summary.h"

#include <span>
#include <vector>

namespace norvo {

// A confirmed invoice of his; while there is no party yet, anybody's.
bool can_be_advance_of(std::string_view party, RecordView<DBDF::Stored> invoice);
// Gives it the number and the amounts of the invoice that it names, in the head's currency. A refusal where
// that can't be one.
std::int32_t propose_advance(TradeHead head, RecordRef<DBDF::Advance::Stored> advance);

// An advance whose invoice isn't on file has a VAT code of the goods, or it would never come off them: that
// of most goods, or the one that comes nearest to the VAT which was typed. A code that they don't have, and
// was typed, stays.
class AdvancesOfGoods {
public:
    // After each change, with the summary of the rows. True when they are others now.
    bool follow(std::span<const RecordRef<DBDF::Advance::Stored>> advances, const rules::VatSummary& goods);

private:
    struct Followed {
        Record<DBDF::Advance::Stored> last;  // while the goods had its code
        bool has_own_vat = false;            // typed or stored
    };
    std::vector<Followed> followed;
};

// No more of them than the rows with their VAT code are worth. Without such rows they stay.
void limit_advances(RecordRef<DBDF::Stored> head, rules::VatSummary summary);
// Its lines as they add up to the document's taxable amount and VAT.
rules::VatSummary less_advances(TradeHead head, rules::VatSummary summary);

bool exceeds(const rules::LireEuro& one, const rules::LireEuro& other);
rules::LireEuro rest_of(const rules::LireEuro& whole, const rules::LireEuro& taken);  // never below zero

}
