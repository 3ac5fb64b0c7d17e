/*
 * Adds VAT operations to a party's totals and to the amounts of its list, and decides from these
 * who is listed. The totals keep the given year apart from others and can take an operation back
 * by its sign; the list's amounts have neither. A party with nothing in them is left out before
 * anything else is asked.
 */
#include "rules/vat_lists.h"

#include "common/lists.h"

#include <algorithm>

namespace rules {

void do_agg_dati_iva(const VatOperation& operation, RecordRef<VatData> totals, int sign, int year)
{
    using namespace DBCF::VatData;
    const bool of_year = calendar_date(operation.date).year == year;
    // A document counts even without amounts, and amounts count even where the operation is no
    // document.
    if (operation.is_document) {
        const auto& count = of_year ? documents : other_documents;
        totals.set(count, totals[count] + sign);
    }
    if (!operation.has_amounts)
        return;
    const auto add = [&](const auto& own, const auto& other) {
        totals.add(of_year ? own : other, sign > 0 ? operation.taxable : -operation.taxable);
        totals.add(of_year ? vat : other_vat, sign > 0 ? operation.vat : -operation.vat);
    };
    // A kind that isn't named here changes no amount, not even the VAT, since add does both.
    switch (operation.kind) {
    case lrei::taxable:
    case lrei::not_shown:
    case lrei::margin:
        return add(taxable, other_taxable);
    case lrei::exempt:
    case lrei::excluded:
        return add(exempt, other_exempt);
    case lrei::not_taxable:
        return add(not_taxable, other_not_taxable);
    }
}

void add_to_vat_list(const VatOperation& operation, RecordRef<VatList> amounts)
{
    using namespace DBCF::VatList;
    // Only taxable operations keep their VAT apart; the others put it into one sum with the rest.
    // Excluded ones enter no amount.
    const Dec whole = operation.taxable + operation.vat;
    if (!operation.has_amounts)
        return;
    if (operation.kind == lrei::taxable)
        amounts.add(taxable, operation.taxable).add(vat, operation.vat);
    else if (operation.kind == lrei::not_taxable)
        amounts.add(not_taxable, whole);
    else if (operation.kind == lrei::exempt)
        amounts.add(exempt, whole);
    else if (operation.kind == lrei::not_shown)
        amounts.add(vat_not_shown, whole);
    else if (operation.kind == lrei::margin)
        amounts.add(vat_included, whole);
}

bool test_if_dati_iva_empty(RecordView<VatData> totals)
{
    // Amounts that cancel out don't make the totals empty while a document is still counted.
    return totals[DBCF::VatData::documents] == 0 && totals[DBCF::VatData::other_documents] == 0
        && std::ranges::all_of(
            vat_data_amounts, [&](const auto& amount) { return totals[amount].sign() == 0; });
}

bool is_empty(RecordView<VatList> amounts)
{
    return std::ranges::all_of(
        vat_list_amounts, [&](const auto& amount) { return amounts[amount].sign() == 0; });
}

// A card that was never asked isn't excluded.
static bool is_excluded(RecordView<DBCF::Stored> party)
{
    return party[DBCF::CFPI] == "0" || party.denies(DBCF::CFal);
}

bool cf_da_includere_in_elenco(RecordView<DBCF::Stored> party)
{
    return !test_if_dati_iva_empty(party[DBCF::vat_block[0]]) && !is_excluded(party);
}

bool cf_da_includere_in_nuovo_elenco(RecordView<DBCF::Stored> party, int year, bool everybody)
{
    if (std::ranges::all_of(DBCF::vat_list, [&](const auto& part) { return is_empty(party[part]); }))
        return false;
    const bool needs_vat_number = year == 2006 || year == 2007;
    // Asking for everybody lifts the exclusion and the need of a VAT number, but a party whose
    // lists are all empty has already been turned away.
    return everybody || (!is_excluded(party) && !(needs_vat_number && party.blank(DBCF::CFPI)));
}

}
