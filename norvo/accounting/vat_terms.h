// What a VAT code says: as its table has it today, or of a posted row, as it had it then. A row that is typed
// again takes what holds today.
#pragma once

#include "records/DBRN.h"

namespace norvo {

struct VatTerms {
    std::string code;
    rules::Dec rate;
    rules::Dec undeductible;
    bool reverse_charge = false;  // the buyer owes the VAT where an invoice has both kinds
    bool out_of_scope = false;
    int operation = 0;  // 'lrei'; 0 where a row of an earlier version doesn't say it

    bool operator==(const VatTerms&) const = default;
};

VatTerms vat_terms(std::string_view code);  // of a code that isn't there: reverse charge, and no rates
VatTerms vat_terms(RecordView<DBRN::Stored> row);
int operation_of(RecordView<DBRN::Stored> row);  // 'lrei'
void keep_vat_terms(RecordRef<DBRN::Stored> row, const VatTerms& terms);
// The part of a purchase's VAT that is a cost.
rules::Dec Indeducibile(const VatTerms& terms, const rules::Dec& vat);

}
