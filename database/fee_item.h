// The open item that a payee's fee belongs to, and whose payments pay it.
#pragma once

#include "database/entry_facts.h"
#include "records/DBPM.h"
#include "records/DBRP.h"
#include "records/TBCC.h"
#include "rules/fee_payment.h"

#include <functional>
#include <optional>

namespace database {

// The one that the entry opened; a credit note's is that of the invoice which it names.
std::string item_of(const StoredEntry& invoice);

using ReadEntry = std::function<std::optional<StoredEntry>(std::int32_t number)>;
// That of its invoice, also when another document was typed on its card, or the invoice went with its year.
std::string item_of_fee(RecordView<DBPM::Stored> fee, const ReadEntry& read);

// What a row of the item, with this reason, has paid on the day of its entry.
rules::PaymentMade payment_in_row(
    RecordView<DBRP::Stored> row, RecordView<TBCC::Stored> reason, DayNumber date);

}
