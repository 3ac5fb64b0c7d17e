/*
 * Checks, fills, fits and subtracts the advance invoices of a sales document. propose_advance
 * fills an advance from the invoice it names, while AdvancesOfGoods works on those that name none
 * and remembers between calls what it last saw of each. limit_advances then cuts the head's
 * advances to what the goods of their VAT code are worth, and less_advances gives the summary that
 * is left. The last two match an advance to a line by VAT code alone, and both work on their own
 * copy of the summary, so the caller's stays whole. Amounts are compared through exceeds and
 * rest_of.
 */
#include "norvo/trade/advances.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_totals.h"
#include "rules/document_kind.h"

#include <algorithm>

namespace norvo {

using rules::LireEuro;

// An amount carries both lire and euro, so the two are compared by their value in the account
// currency alone.
bool exceeds(const LireEuro& one, const LireEuro& other)
{
    return in_account_currency(one).compare(in_account_currency(other)) > 0;
}

// 100 less 30 gives 70, but 30 less 100 gives zero. With nothing taken, it turns a negative amount
// into zero, which limit_advances relies on.
LireEuro rest_of(const LireEuro& whole, const LireEuro& taken)
{
    return exceeds(whole, taken) ? sum(whole, -taken) : LireEuro();
}

// An amount of that invoice, in the head's currency.
static LireEuro in_currency_of(TradeHead head, RecordView<DBDF::Stored> invoice, const LireEuro& amount)
{
    if (invoice[DBDF::currency] == head[&OfHead::currency])
        return amount;
    // Rates are read from the invoice only when its currency is foreign; otherwise the amount
    // starts from empty ones. The target rates are those of the head.
    const LireEuro from = rules::is_foreign(invoice[DBDF::currency])
        ? LireEuro {invoice[DBDF::lire_rate], invoice[DBDF::exchange_rate]}
        : LireEuro();
    return exchanged(amount, from, exchange_of(head).rates);
}

bool can_be_advance_of(std::string_view party, RecordView<DBDF::Stored> invoice)
{
    return invoice[DBDF::confirmed] && rules::makes_bills(rules::DocumentKind(invoice[DBDF::kind]))
        && (party.empty() || invoice[DBDF::party] == party);
}

// Both refusals return before the first set, so a refused advance keeps its former contents. A
// blank document number isn't refused.
std::int32_t propose_advance(TradeHead head, RecordRef<DBDF::Advance::Stored> advance)
{
    namespace Advance = DBDF::Advance;
    const auto invoice = find_record(DBDF::by_internal_number(advance[Advance::document]));
    if (!invoice && !advance.blank(Advance::document))
        return refusal::not_in_archive;
    if (invoice && !can_be_advance_of(std::string(head[&OfHead::party]), invoice))
        return refusal::no_invoice_of_customer;
    advance.set(Advance::number, invoice[DBDF::number])
        .set(Advance::suffix, invoice[DBDF::suffix])
        .set(Advance::date, invoice[DBDF::date])
        .set(Advance::taxable, in_currency_of(head, invoice, invoice[DBDF::first_taxable]))
        .set(Advance::vat_code, invoice[DBDF::first_vat_code])
        .set(Advance::vat, in_currency_of(head, invoice, invoice[DBDF::first_vat]));
    return 0;
}

// The summary must have at least one line, because the result of the search is dereferenced;
// follow checks this first. "Better" serves as "less", so the minimum is the best line.
static const rules::VatLine& line_for(
    RecordView<DBDF::Advance::Stored> advance, bool has_own_vat, const rules::VatSummary& goods)
{
    using namespace DBDF::Advance;
    // How far the VAT at this line's rate is from the advance's own. With 100 taxable and 10 of
    // VAT, a line at 10% is 0 away and one at 22% is 12 away.
    const auto distance = [&](const rules::VatLine& line) {
        const LireEuro given = rules::vat_on(line.vat_code.rate, advance[taxable]);
        return in_account_currency(sum(given, -advance[vat])).absolute();
    };
    const auto is_better = [&](const rules::VatLine& one, const rules::VatLine& other) {
        const int nearer = has_own_vat ? distance(one).compare(distance(other)) : 0;
        if (nearer != 0)
            return nearer < 0;
        const bool has_this = one.vat_code.code == advance[vat_code];
        const bool has_other = other.vat_code.code == advance[vat_code];
        // Equally near lines are decided by the code that the advance already has, then by the
        // larger taxable amount. Without a VAT of its own, only the taxable amount counts.
        return has_own_vat && has_this != has_other ? has_this : exceeds(one.taxable, other.taxable);
    };
    return *std::ranges::min_element(goods.lines, is_better);
}

// What is remembered belongs to a position in the span, so the advances must come in the same
// order at each call. Those without a taxable amount, or that name an invoice, are passed over.
bool AdvancesOfGoods::follow(
    std::span<const RecordRef<DBDF::Advance::Stored>> advances, const rules::VatSummary& goods)
{
    using namespace DBDF::Advance;
    followed.resize(advances.size());
    bool has_changed = false;
    for (std::size_t i = 0; i < advances.size(); ++i) {
        RecordRef<Stored> advance = advances[i];
        auto& [last, has_own_vat] = followed[i];
        if (goods.lines.empty() || advance.blank(taxable) || !advance.blank(document))
            continue;
        // The advance is changed in place below, so its former contents are kept to tell at the
        // end whether anything became different.
        const Record<Stored> before(advance.bytes());
        if (advance.blank(vat_code)) {
            has_own_vat = !advance.blank(vat);
        } else if (advance[vat_code] != last[vat_code]) {
            // The code was typed or stored since the last call. It is remembered only when the
            // goods have it; otherwise it differs again next time and stays untouched. Once
            // remembered, it is followed, and gives way to another line's code if the goods lose
            // it.
            if (goods.line_of(advance[vat_code]))
                last = before;
            has_own_vat = true;
            continue;
        } else if (advance[taxable] == last[taxable]) {
            // With the same taxable amount, a different VAT can only have been entered by itself,
            // and from then on it is no longer recalculated. If the taxable amount has changed
            // too, the flag stays as it was.
            has_own_vat |= advance[vat] != last[vat];
        }
        const rules::VatCode& code = line_for(advance, has_own_vat, goods).vat_code;
        advance.set(vat_code, code.code);
        if (!has_own_vat)
            advance.set(vat, rules::vat_on(code.rate, advance[taxable]));
        last.assign(advance);
        has_changed |= !(last == before);
    }
    return has_changed;
}

// The line shrinks with each advance, so several with one code share its worth in slot order. With
// goods of 100 and VAT of 22, advances of 80 and 50 with VAT of 17.60 and 11 leave the first whole
// and cut the second to 20 and 4.40.
void limit_advances(RecordRef<DBDF::Stored> head, rules::VatSummary summary)
{
    using namespace DBDF::Advance;
    for (const auto& slot : DBDF::advance) {
        RecordRef<Stored> advance = head[slot];
        const auto line = std::ranges::find_if(
            summary.lines, [&](const rules::VatLine& one) { return one.vat_code.code == advance[vat_code]; });
        if (line == summary.lines.end())
            continue;
        // A line of returned goods, below zero, is worth nothing to an advance, and without goods
        // there is no VAT to take either.
        const LireEuro goods = rest_of(line->taxable, {});
        const LireEuro vat_of_goods = goods == LireEuro() ? goods : rest_of(line->vat, {});
        if (exceeds(advance[taxable], goods))
            advance.set(taxable, goods).set(vat, vat_of_goods);
        else if (exceeds(advance[vat], vat_of_goods))
            advance.set(vat, vat_of_goods);
        line->taxable = rest_of(goods, advance[taxable]);
        line->vat = rest_of(vat_of_goods, advance[vat]);
    }
}

rules::VatSummary less_advances(TradeHead head, rules::VatSummary summary)
{
    const rules::DocumentConditions conditions = conditions_of(head);
    // Unless advances wait, the difference may go below zero: 100 less 130 gives -30. When they
    // wait it stops at 0, and an amount that is already negative, such as -50, is left whole.
    const auto less = [&](const LireEuro& whole, const LireEuro& taken) {
        if (!conditions.advances_wait)
            return sum(whole, -taken);
        return exceeds(whole, {}) ? rest_of(whole, taken) : whole;
    };
    for (const rules::Advance& advance : conditions.advances) {
        const auto line = std::ranges::find_if(
            summary.lines, [&](const rules::VatLine& one) { return one.vat_code.code == advance.vat_code; });
        if (line == summary.lines.end())
            continue;
        line->taxable = less(line->taxable, advance.taxable);
        line->vat = less(line->vat, advance.vat);
    }
    return summary;
}

}
