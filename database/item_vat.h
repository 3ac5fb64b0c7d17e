// The VAT of an open item which no entry has opened, since its invoice is older than these books. Where its
// reason says so, it waits for the payment on a card of deferred VAT.
#pragma once

#include "database/filed.h"
#include "records/DBFD.h"
#include "records/DBPA.h"
#include "records/TBCC.h"
#include "records/TBRV.h"

#include <optional>

namespace database {

// What that card says. None: the item is an entry's, has no VAT, or its VAT was due with the invoice.
std::optional<Record<DBFD::Stored>> waiting_vat_of(
    RecordView<DBPA::Stored> item, RecordView<TBCC::Stored> reason, RecordView<TBRV::Stored> vat_register);

}
