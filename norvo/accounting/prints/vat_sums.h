// What the entries of a VAT register come to in a period, code by code. Registers and settlements both add up
// through these, so they differ only by the invoices that a settlement counts in the month of their goods.
#pragma once

#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/prints/job.h"
#include "norvo/prints/range.h"
#include "records/DBFD.h"
#include "records/DBRD.h"
#include "records/TBRV.h"

#include <functional>
#include <map>

namespace norvo {

using VatRegister = Record<TBRV::Stored>;
using Period = Range<DayNumber>;

struct TaxedAmount {
    rules::Dec taxable;
    rules::Dec vat;

    void add(const TaxedAmount& more) { *this = {taxable + more.taxable, vat + more.vat}; }
    bool operator==(const TaxedAmount&) const = default;
};

// Of one VAT code. No VAT here includes the part that can't be deducted.
struct VatSums {
    TaxedAmount all;  // but for the VAT of split payments, and the taxable of integrations
    rules::Dec undeductible;
    rules::Dec out_of_scope;
    rules::Dec integrated;  // the taxable of intra-EU purchases, as the sales register repeats it
    rules::Dec undeclared;  // of `all`: out of scope, or purchases that the sales register repeats
    rules::Dec deferred;
    rules::Dec cash_basis;
    TaxedAmount reverse_charge;
    TaxedAmount reverse_charge_by_reason;
    TaxedAmount self_invoice;
    TaxedAmount self_invoice_by_reason;
    TaxedAmount split_payment;

    TaxedAmount ordinary() const;  // without the five kinds above
    bool operator==(const VatSums&) const = default;
};

struct RegisterSums {
    std::map<std::string, VatSums> ordinary;  // by VAT code
    std::map<std::string, VatSums> intra_eu;
    std::map<std::string, rules::Dec> for_resale;  // the taxable purchases by which takings are apportioned
    rules::Dec takings_to_apportion;
    std::int32_t entries = 0;
    std::int32_t last_protocol = 0;

    void add(const VatRegister& book, const database::StoredEntry& entry);
    bool operator==(const RegisterSums&) const = default;
};

// Adds a row where its kind of VAT belongs.
void treat_riepil(database::EntryHead head, RecordView<DBRN::Stored> row, VatSums& sums);
// Of an entry's rows, those that the register lists.
std::vector<Record<DBRN::Stored>> vat_lines(const VatRegister& book, const database::StoredEntry& entry);
// A day's takings to be apportioned, with the VAT of a rate that some were typed with.
rules::Dec taken_in(const database::StoredEntry& entry);

Scan<DBPN::Stored> entries_of(std::string_view vat_register, const Period& period);
enum class SummedBy { entry_date, vat_date };
Result sum_register(const VatRegister& book, const Period& period, RegisterSums& sums, PleaseWait& wait,
    SummedBy by = SummedBy::entry_date);
// Of the invoices of the next month that count in the one that ends on this day; without an activity, all.
rules::Dec vat_entered_after(DayNumber last_day, std::string_view activity);

// Deferred VAT that fell due in the period, of all registers, by date.
using CollectionVisitor = std::function<void(const Record<DBFD::Stored>&, const Record<DBRD::Stored>&)>;
Result each_collection(const Period& period, const CollectionVisitor& visit);

}
