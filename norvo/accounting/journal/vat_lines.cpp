// The rows of invoices and takings: an account, an amount and its VAT.
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/cards/first_question.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "records/TBAI.h"
#include "records/TBVA.h"
#include "rules/account_code.h"
#include "rules/money.h"
#include "rules/vat.h"

#include <optional>
#include <utility>

namespace norvo {

using namespace journal;
using DBRN::taxable, DBRN::taxable_in_currency, DBRN::vat, DBRN::vat_code;

namespace {

// Kept on the row between changes. A new taxable amount resets it; the first VAT code after that
// decides whether the amount counts as one with its VAT. Later codes then start from with_vat
// again, not from a figure that was already reduced.
struct TypedAmount {            // of a line
    bool has_met_code = false;  // since it was typed
    std::optional<rules::Dec> with_vat;
};

}

// takings_row takes the taxable part as the amount less its VAT, so both parts add up to the
// amount however the VAT was rounded.
static void take_vat_out(Row& row, const rules::Dec& amount)
{
    const VatRow parts = takings_row({}, amount, row[vat_code]);
    row.set(taxable, parts.taxable);
    row.set(vat, parts.vat);
}

// What gets registered depends on the type: takings return early with rules for the amount and its
// code, so the rules for a typed taxable amount and the totals after them belong to the other
// types.
void JournalCard::line_rules(RowRules& r)
{
    r.clears(line_account).changed(line_account, [this](Row& row) {
        // The lines of a purchase are debited and those of a sale credited; the account is checked
        // for that side.
        const int movement = is_purchase(reason()) ? lskm::debit : lskm::credit;
        return ask_first(*this, ivacksk(row[line_account], movement));
    });
    r.changed(line_account, [this](Row& row) { return typed_accounts.insert(row[line_account]), 0; });
    r.saving(line_account, [](Row& row) {
        return row.blank(line_account) ? refusal::amount_without_account : check_on_file(row[line_account]);
    });
    r.saving(vat_code, [](Row& row) {
        // Changing the amount or the code drops the posted terms. A row that still has them may
        // therefore be saved with a code that has since left the table.
        const bool is_posted = posted_with(row).has_value();  // with what the code said then
        return row.blank(vat_code)                                    ? refusal::row_without_vat_rate
            : !is_posted && !has_record(TBAI::by_code(row[vat_code])) ? refusal::not_in_table
                                                                      : 0;
    });
    if (type() == DBPN::takings) {
        for (const FieldId field : {FieldId(amount_taken), FieldId(vat_code)})
            r.changed(field, [](Row& row) {
                // take_vat_out counts with the rate that the table has now, so the terms of the
                // posting no longer fit the row.
                posted_with(row).reset();
                take_vat_out(row, row[amount_taken]);
                return 0;
            });
        r.total(TOCO, amount_taken);
        return;
    }
    for (const FieldId field : {FieldId(taxable), FieldId(vat_code), FieldId(taxable_in_currency)})
        r.changed(field, [this](Row& row) { return ask_first(*this, check_undeductible(row)); });
    r.changed(taxable, [this](Row& row) {
        // A newly typed amount makes the next VAT code the first one again; without this the old
        // with_vat would overwrite it.
        row.extra<TypedAmount>() = {};
        calcimpiva(row);
        return 0;
    });
    r.changed(vat_code, [this](Row& row) { return vat_code_changed(row), 0; });
    r.total(DBPN::taxable, taxable).total(DBPN::vat, vat);
    if (type() == DBPN::intra_eu) {
        r.changed(taxable_in_currency, [this](Row& row) { return change_upd(row), 0; });
        // Without a currency the field is closed, unless an amount is still in it: that one can be
        // changed or emptied.
        r.editable({taxable_in_currency},
            [this](const Row& row) { return !blank(DBPN::currency) || !row.blank(taxable_in_currency); });
        r.total(TOXM, taxable_in_currency).total(TOXT, taxable_in_currency);
    }
    r.after_change([this] {
        set(TOFT, (*this)[DBPN::taxable] + (*this)[DBPN::vat]);
        follow_totals();
    });
}

void JournalCard::iva_contiprop(const Reason& chosen)
{
    // A purchase takes the party from CAA[0] and its line accounts from CAD; a sale does it the
    // other way round.
    const bool bought = is_purchase(chosen);
    const std::string party = chosen[bought ? TBCC::CAA[0] : TBCC::CAD[0]];
    const auto kind = bought ? rules::AccountKind::supplier : rules::AccountKind::customer;
    for (std::size_t i = 0; i < TBCC::CAD.size(); ++i)
        prop_one_conto(line_account, static_cast<int>(i) + 1, chosen[bought ? TBCC::CAD[i] : TBCC::CAA[i]]);
    // A party that is already typed stays, and the account must be of the right kind: a supplier's
    // for a purchase, a customer's for a sale.
    if (is_invoice() && blank(MOCF) && rules::account_kind(party) == kind) {
        set(MOCF, party);
        // If the party is refused the field is emptied again, and party_of_reason keeps its former
        // value.
        if (!pgmcode_is_ok(accept_party()).ok())
            return clear(MOCF);
        party_changed();
        party_of_reason = party;
    }
}

std::int32_t JournalCard::check_undeductible(const Row& row) const
{
    const auto code = find_record(TBAI::by_code(row[vat_code]));
    return code.blank(TBAI::undeductible) || is_purchase(reason()) ? 0 : warning::undeductible_not_purchase;
}

void JournalCard::calcimpiva(Row& row)
{
    // The posted terms go even if the code isn't in the table; the VAT then stays as it was.
    posted_with(row).reset();
    if (const auto code = find_record(TBAI::by_code(row[vat_code])))
        row.set(vat, rules::vat_on(code[TBAI::rate], row[taxable], get_valuta_di_conto()));
}

// Who sends an invoice may have rounded each of its lines, so some cents may differ. What was stored so was
// asked about.
std::string JournalCard::question_about_vat(const Row& row) const
{
    const VatRow line = line_of(row);
    // A row that keeps its posted code is measured by the rate of its posting, so a later change
    // of the table raises no question.
    const rules::Dec usual = rules::vat_on(line.terms().rate, line.taxable, get_valuta_di_conto());
    const rules::Dec beside = (line.vat - usual).absolute();
    // Compared by both figures and not by row number, so a stored row that has moved to another
    // place isn't asked about again.
    const bool was_asked = std::ranges::any_of(as_read.vat_rows,
        [&](const VatRow& read) { return read.taxable == line.taxable && read.vat == line.vat; });
    // Up to 1 may differ, or 1% of the usual VAT if that is more: with 22.00 the limit is 1, with
    // 500.00 it is 5.00.
    const bool is_close
        = beside.compare(rules::Dec(1)) <= 0 || beside.compare(usual.absolute().over(100, 2)) <= 0;
    if (was_asked || is_close || line.taxable.sign() == 0)
        return {};
    const std::string amount = grouped(usual.at(rules::settings().account_decimals()).text());
    return MGetString(text_id::PNIV, {std::to_string(row.number()), amount});
}

// Under reverse charge the supplier's invoice has none.
static bool is_charged(const Reason& reason, const VatTerms& terms)
{
    // With reverse_charge_by_code the terms of the row decide; the other two handlings hold
    // whatever its code is. A sale is charged under each of them.
    const int handling = reason[TBCC::vat_handling];
    const bool is_reversed = handling == lcai::reverse_charge || handling == lcai::self_invoice
        || (handling == lcai::reverse_charge_by_code && terms.reverse_charge);
    return !is_purchase(reason) || !is_reversed;
}

// With the option on, 122 typed before code 22% is remembered, then split into 100 and 22.
// Changing to 10% starts from 122 again and gives 110.91 and 11.09. On a purchase under reverse
// charge the taxable amount stays 122 and the VAT is counted on top of it.
void JournalCard::vat_code_changed(Row& row)
{
    TypedAmount& typed = row.extra<TypedAmount>();
    // The mark is set even if the option is off or the VAT is filled in, so a later code can't
    // pass for the first.
    const bool is_first = !std::exchange(typed.has_met_code, true);
    if (is_first && type() == DBPN::invoice && is_on(program_option::amounts_typed_with_vat)
        && row.blank(vat))
        typed.with_vat = row[taxable];
    if (typed.with_vat)
        row.set(taxable, *typed.with_vat);
    calcimpiva(row);
    if (typed.with_vat && is_charged(reason(), line_of(row).terms()))
        take_vat_out(row, *typed.with_vat);
}

// Without a currency an amount stays what it is.
static rules::Dec rate_of(std::string_view code)
{
    // The two fields are rates in opposite directions: in_own_currency divides by the one for euro
    // and multiplies by the other. Both functions must choose by the same condition.
    const auto currency = find_record(TBVA::by_code(code));
    return !currency ? rules::Dec(1)
                     : currency[get_valuta_di_conto() == rules::Currency::euro ? TBVA::VAEI : TBVA::VALI];
}

static rules::Dec in_own_currency(const rules::Dec& amount, const rules::Dec& rate)
{
    const int decimals = rules::settings().account_decimals();
    return get_valuta_di_conto() == rules::Currency::euro ? amount.over(rate.widened(decimals + 1), decimals)
                                                          : amount.times(rate, decimals);
}

// A currency without a rate can't be converted: the person types the amount.
void JournalCard::change_upd(Row& row)
{
    // An amount typed anew has nothing to do with the posted rate, so follow_currency must not
    // return to it.
    row.extra<ConvertedAt>().as_posted = {};
    convert(row, rate_of(text(DBPN::currency)));
}

void JournalCard::convert(Row& row, const rules::Dec& rate)
{
    // Kept so that is_converted_at can tell later whether the taxable amount still is the
    // converted one.
    row.extra<ConvertedAt>().rate = rate;
    row.set(taxable, in_own_currency(row[taxable_in_currency], rate));
    if (rate.sign() == 0)
        rows().go_to(row, taxable);
    calcimpiva(row);
}

static bool is_converted_at(const Row& row, const rules::Dec& rate)
{
    // With euro accounts, 100 at a rate of 1.25 gives 80.00; if the row says 81.00, a person has
    // typed it. An empty foreign amount doesn't count as converted.
    const rules::Dec amount = row[taxable_in_currency];
    return amount.sign() != 0 && row[taxable] == in_own_currency(amount, rate);
}

// A copy is an invoice of today. What a person has typed in the place of a figure stays.
void JournalCard::take_rates_of_today(Row& row)
{
    // The row loses its posted terms in any case, even if the rate is the same and no figure
    // changes.
    const auto posted = std::exchange(posted_with(row), {});
    const bool has_other_rate = posted && posted->rate != vat_terms(posted->code).rate;
    const auto currency = get_valuta_di_conto();
    if (type() == DBPN::takings) {
        if (has_other_rate && row[vat] == rules::vat_within(posted->rate, row[amount_taken], currency))
            take_vat_out(row, row[amount_taken]);
        return;
    }
    // A row of 100 posted at 20% with VAT of 20 gets 22 if the code now has 22%; VAT typed as
    // 19.50 doesn't match the old rate and stays.
    if (has_other_rate && row[vat] == rules::vat_on(posted->rate, row[taxable], currency))
        calcimpiva(row);
    const rules::Dec before = row.extra<ConvertedAt>().rate;
    const rules::Dec now = rate_of(text(DBPN::currency));
    // Both rates must be known, and the taxable amount must still be what the former one gave.
    if (type() == DBPN::intra_eu && before.sign() != 0 && now.sign() != 0 && before != now
        && is_converted_at(row, before))
        convert(row, now);
}

// What was converted is converted anew; what a person has typed in its place stays. The rate may be another
// one by now: an entry that comes back to its own currency has the one that it was posted at.
void JournalCard::follow_currency()
{
    // currency_of_rows says which currency the rows were last converted from. It is replaced at
    // once, so a second call without a change ends here.
    const std::string before = std::exchange(currency_of_rows, text(DBPN::currency));
    if (before == currency_of_rows)
        return;
    const bool is_as_posted = !card->is_new() && currency_of_rows == as_read.head[DBPN::currency];
    const rules::Dec rate_of_today = rate_of(before);
    for (int number = 1; number <= rows().count(); ++number) {  // one that lacks its account still, too
        Row& row = rows()[number];
        const auto [rate, as_posted] = row.extra<ConvertedAt>();
        // A rate of 0 means that nobody knows it; the present rate of the former currency is then
        // tried instead.
        if (is_converted_at(row, rate.sign() != 0 ? rate : rate_of_today))
            convert(row, is_as_posted && as_posted.sign() != 0 ? as_posted : rate_of(currency_of_rows));
    }
}

std::int32_t JournalCard::check_control_total()
{
    // An intra-EU entry with a currency is compared in that currency. A blank control total checks
    // nothing.
    const rules::Dec total = type() == DBPN::takings         ? (*this)[TOCO]
        : type() == DBPN::intra_eu && !blank(DBPN::currency) ? (*this)[TOXT]
                                                             : (*this)[TOFT];
    return blank(CHKT) || (*this)[CHKT] == total ? 0 : refuse_at(CHKT, warning::control_total_differs);
}

}
