/*
 * Decides which tax numbers a partner still lacks, and turns a place in a list into a state's
 * letters. The record's form only picks the fields and hands them to the other.
 */
#include "rules/tax_data.h"

#include "common/errors.h"
#include "kt4/base/text.h"

Result warning_on_cf_piva(const rules::TaxData& partner)
{
    if (!partner.natural_person && !partner.in_vat_lists && !partner.private_customer)
        return 0;
    const bool has_tax_code = !trim(partner.tax_code).empty();
    const bool has_vat_number = !trim(partner.vat_number).empty();
    // A private customer never needs a VAT number, so without a tax code he lacks just that.
    if (has_tax_code)
        return has_vat_number || partner.private_customer ? 0 : warning::vat_number_missing;
    return has_vat_number || partner.private_customer ? warning::tax_code_missing
                                                      : warning::tax_numbers_missing;
}

Result warning_on_cf_piva(RecordView<DBCF::Stored> card)
{
    using namespace DBCF;
    return warning_on_cf_piva(
        {card[CFPF], card[CFal], card[CFPV], card.characters(CFPI), card.characters(CFcf)});
}

std::string_view codiso_to_nazione(int place)
{
    // Two letters for each place: 1 gives BE, 2 DE, and 0 or a place past the end IT.
    static constexpr std::string_view states = "BEDEDKELESFRGBIEITLUNLPTATFISESMCYEELVLTMTPLSKSICZHUBGRO";
    const bool is_listed = place >= 1 && place <= static_cast<int>(states.size()) / 2;
    return is_listed ? states.substr(2 * (place - 1), 2) : "IT";
}
