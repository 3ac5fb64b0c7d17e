/*
 * Turns the sums of a VAT register into records by VAT code, and adds them to or takes them from
 * the totals stored for a settlement. progressives_of builds the records in memory and
 * count_progressives files them; purchases for resale have a table of their own, with a reading
 * and a counting function. The counting functions write record by record and end at the first
 * failure, so a caller that needs all or nothing opens a transaction around them, while
 * remove_totals_of has its own.
 */
#include "norvo/accounting/prints/vat_progressives.h"

#include "database/transaction.h"
#include "records/TBIC.h"
#include "rules/money.h"

namespace norvo {

using rules::Dec;

// The amount in the half of the account currency; the other is 0.
static rules::LireEuro in_own_half(const Dec& amount)
{
    // With the euro as account currency, 100 becomes 0 lire and 100 euro; otherwise 100 lire and 0
    // euro.
    return get_valuta_di_conto() == rules::Currency::euro ? rules::LireEuro({}, amount)
                                                          : rules::LireEuro(amount, {});
}

// A code found among both the ordinary and the intra-EU sums gets one record with both added up.
// Empty sums give no records.
std::vector<VatProgressive> progressives_of(const VatRegister& book, const RegisterSums& sums)
{
    std::map<std::string, VatProgressive> by_code;
    // Returns the record inside the map, so what the callers chain on is added to that same
    // record.
    const auto count = [&](const std::string& code, const VatSums& of) -> VatProgressive& {
        return by_code[code]
            .add(TBPI::taxable, in_own_half(of.all.taxable + of.integrated))
            .add(TBPI::vat, in_own_half(of.all.vat))
            .add(TBPI::out_of_scope, in_own_half(of.out_of_scope))
            .add(TBPI::undeductible, in_own_half(of.undeductible))
            .add(TBPI::deferred, in_own_half(of.deferred))
            .add(TBPI::cash_basis, in_own_half(of.cash_basis));
    };
    for (const auto& [code, of] : sums.ordinary)
        count(code, of)
            .add(TBPI::reverse_charged, in_own_half(of.reverse_charge.taxable))
            .add(TBPI::mirrored, in_own_half(of.reverse_charge_by_reason.taxable))
            .add(TBPI::split_taxable, in_own_half(of.split_payment.taxable))
            .add(TBPI::split_vat, in_own_half(of.split_payment.vat));
    // The integrated amount is inside the taxable total and also by itself: 1000 of purchases with
    // 50 integrated count as 1050 taxable, 1000 intra_eu and 50 integrated.
    for (const auto& [code, of] : sums.intra_eu)
        count(code, of)
            .add(TBPI::intra_eu, in_own_half(of.all.taxable))
            .add(TBPI::integrated, in_own_half(of.integrated));

    std::vector<VatProgressive> rows;
    for (auto& [code, row] : by_code) {
        rows.push_back(row.set(TBPI::vat_register, book[TBRV::RVCD]).set(TBPI::vat_code, code));
    }
    return rows;
}

Result count_progressives(const std::vector<VatProgressive>& rows, ProgressiveOwner owner, Counting counting)
{
    using namespace TBPI;
    for (const VatProgressive& row : rows) {
        // A failed search is kept apart from one that finds nothing; taken for the latter, it
        // would start a second record for the same key.
        auto kept = find_record(by_settlement(owner.settlement, row[vat_register], row[vat_code]));
        if (kept.failed())
            return kept.result;
        if (!kept)
            kept.set(settlement, owner.settlement)
                .set(year, owner.year)
                .set(vat_register, row[vat_register])
                .set(vat_code, row[vat_code]);
        // These must be the amounts that progressives_of fills; one left out here would never
        // reach the stored totals. With 100 stored and 30 in the row, add makes 130 and take_back
        // 70.
        for (const auto& amount : {taxable, vat, undeductible, intra_eu, integrated, out_of_scope, deferred,
                 reverse_charged, mirrored, cash_basis, split_taxable, split_vat})
            kept.add(amount, counting == Counting::add ? row[amount] : -row[amount]);
        if (const Result written = store_record(kept, kept ? kept.id : 0); !written.ok())
            return written;
    }
    return 0;
}

static Result count_purchases(const std::string& code, const Dec& taxable, ProgressiveOwner owner)
{
    Filed<TBIC::Stored> kept;
    // The keys serve for a new record. If the scan below finds one of the same settlement and
    // year, it replaces this whole record, id included, and is updated.
    kept.set(TBIC::vat_code, code).set(TBIC::settlement, owner.settlement).set(TBIC::year, owner.year);
    auto of_code = scan(TBIC::by_code(code));
    for (const auto& row : of_code)
        if (row[TBIC::settlement] == owner.settlement && row[TBIC::year] == owner.year)
            kept = row;
    // Asked before storing: a scan broken off might have missed the record, and a second one would
    // be filed.
    if (!of_code.result().ok())
        return of_code.result();
    return store_record(kept.add(TBIC::taxable, in_own_half(taxable)), kept.id);
}

// Sets the amounts by code and doesn't empty the map first: codes not found in the table keep what
// the caller had there.
Result read_purchases_for_resale(ProgressiveOwner owner, std::map<std::string, Dec>& taxables)
{
    auto kept = scan(TBIC::by_settlement(owner.settlement));
    for (const auto& row : kept)
        if (row[TBIC::year] == owner.year)
            taxables[row[TBIC::vat_code]] = rules::in_account_currency(row[TBIC::taxable]);
    return kept.result();
}

Result count_purchases_for_resale(
    const std::map<std::string, Dec>& taxables, ProgressiveOwner owner, Counting counting)
{
    // Taking back is adding the opposite amount, so both ways go through the same search and
    // store.
    for (const auto& [code, taxable] : taxables)
        if (const Result written
            = count_purchases(code, counting == Counting::add ? taxable : -taxable, owner);
            !written.ok())
            return written;
    return 0;
}

Result remove_totals_of(std::int32_t settlement)
{
    if (settlement == 0)  // the year's, which the registers have printed
        return 0;
    const auto remove = [](const auto& total) { return remove_record(total); };
    // Progressives and purchases of a settlement go together: if the second removal fails, the
    // first isn't committed.
    Transaction transaction;
    Result removed = change_each(scan(TBPI::by_settlement(settlement)), remove);
    if (removed.ok())
        removed = change_each(scan(TBIC::by_settlement(settlement)), remove);
    return removed.ok() ? transaction.commit() : removed;
}

}
