// What a customer's or a supplier's documents come to for the yearly VAT lists, and who stands in those.
#pragma once

#include "kt4/base/date.h"
#include "records/DBCF.h"

namespace rules {

using VatData = DBCF::VatData::Stored;
using VatList = DBCF::VatList::Stored;

// Places among a card's `vat_list`.
inline constexpr std::size_t years_operations = 0;
inline constexpr std::size_t earlier_years_changes = 1;

struct VatOperation {
    Dec taxable;
    Dec vat;
    DayNumber date = 0;        // of its document
    int kind = 0;              // of its VAT code: 'lrei'
    bool has_amounts = true;   // a VAT line, not the row of a VAT account
    bool is_document = false;  // the one line of a document that counts it
};

// To the figures of `year` when its date is in it, else to those of other years; a sign of -1 takes it back.
void do_agg_dati_iva(const VatOperation& operation, RecordRef<VatData> totals, int sign, int year);
void add_to_vat_list(const VatOperation& operation, RecordRef<VatList> amounts);

bool test_if_dati_iva_empty(RecordView<VatData> totals);
bool is_empty(RecordView<VatList> amounts);

// Whether a party stands in the list up to 2005, and in that of a year since.
bool cf_da_includere_in_elenco(RecordView<DBCF::Stored> party);
bool cf_da_includere_in_nuovo_elenco(RecordView<DBCF::Stored> party, int year, bool everybody);

// All amounts of the two, for who treats them alike.
inline constexpr std::array vat_data_amounts = {DBCF::VatData::other_taxable, DBCF::VatData::taxable,
    DBCF::VatData::other_exempt, DBCF::VatData::exempt, DBCF::VatData::other_not_taxable,
    DBCF::VatData::not_taxable, DBCF::VatData::other_vat, DBCF::VatData::vat};
inline constexpr std::array vat_list_amounts
    = {DBCF::VatList::taxable, DBCF::VatList::vat, DBCF::VatList::not_taxable, DBCF::VatList::exempt,
        DBCF::VatList::vat_not_shown, DBCF::VatList::vat_included};

}
