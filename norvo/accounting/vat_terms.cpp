/*
 * Finds the VAT terms of a code or of a posted row. A row marked with keeps_vat_terms gives back
 * what keep_vat_terms() wrote into it, whatever the table says today. For other rows today's terms
 * are taken, and the undeductible share is corrected by the row's own amounts.
 */
#include "norvo/accounting/vat_terms.h"

#include "common/lists.h"
#include "database/records.h"
#include "records/TBAI.h"
#include "rules/vat.h"

namespace norvo {

VatTerms vat_terms(std::string_view code)
{
    const auto table = find_record(TBAI::by_code(code));
    return {std::string(code), table[TBAI::rate], table[TBAI::undeductible],
        !table || table[TBAI::reverse_charge], table[TBAI::AIel] == lrei::out_of_scope, table[TBAI::AIel]};
}

// Of a row that an earlier version has written: how much was a cost can be told from its amounts.
static VatTerms terms_by_amounts(RecordView<DBRN::Stored> row)
{
    constexpr int decimals = 2;
    VatTerms terms = vat_terms(row[DBRN::vat_code]);
    const rules::Dec vat = row[DBRN::vat];
    // What the row's side holds beyond the taxable amount is the VAT that became a cost.
    const rules::Dec cost = row[row[DBRN::sale] ? DBRN::credit : DBRN::debit] - row[DBRN::taxable];
    // Today's percentage stays if it gives the same cost, so rounding doesn't distort it.
    // Otherwise a cost of 11 on VAT of 22 gives 11 * 100 / 22 = 50. VAT of 0 can't be divided by.
    if (vat.sign() != 0 && Indeducibile(terms, vat) != cost)
        terms.undeductible = cost.times(100, 2 * decimals).over(vat, decimals);
    return terms;
}

VatTerms vat_terms(RecordView<DBRN::Stored> row)
{
    using namespace DBRN;
    if (!row[keeps_vat_terms])
        return terms_by_amounts(row);
    return {row[vat_code], row[vat_rate], row[DBRN::undeductible], row[DBRN::reverse_charge],
        row[DBRN::out_of_scope], row[vat_operation]};
}

int operation_of(RecordView<DBRN::Stored> row)
{
    return row.blank(DBRN::vat_operation) ? find_record(TBAI::by_code(row[DBRN::vat_code]))[TBAI::AIel]
                                          : row[DBRN::vat_operation];
}

void keep_vat_terms(RecordRef<DBRN::Stored> row, const VatTerms& terms)
{
    row.set(DBRN::keeps_vat_terms)
        .set(DBRN::vat_rate, terms.rate)
        .set(DBRN::undeductible, terms.undeductible)
        .set(DBRN::reverse_charge, terms.reverse_charge)
        .set(DBRN::out_of_scope, terms.out_of_scope)
        .set(DBRN::vat_operation, terms.operation);
}

rules::Dec Indeducibile(const VatTerms& terms, const rules::Dec& vat)
{
    return rules::vat_on(terms.undeductible, vat, get_valuta_di_conto());
}

}
