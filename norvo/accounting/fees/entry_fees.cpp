#include "norvo/accounting/fees/entry_fees.h"

#include "common/fees.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/fees/withholding.h"
#include "norvo/trade/table_values.h"
#include "records/DBCF.h"
#include "records/DBPE.h"
#include "records/TBPG.h"
#include "records/TBQC.h"
#include "rules/account_code.h"

#include <algorithm>

namespace norvo {

using rules::Dec;
using rules::LireEuro;
using rules::sum;

bool forn_is_perc(std::string_view code)
{
    return rules::account_kind(code) == rules::AccountKind::supplier
        && find_record(DBCF::by_code(code))[DBCF::CFPE];
}

bool names_payee(database::EntryHead entry)
{
    return entry[DBPN::payee_in_debit] || entry[DBPN::payee_in_credit];
}

bool has_payees_on_both_sides(const JournalEntry& entry)
{
    return std::ranges::any_of(entry.rows, [](const GeneralRow& row) {
        return forn_is_perc(row.debit_account) && forn_is_perc(row.credit_account);
    });
}

Result set_percipienti_pnflags(std::int32_t entry)
{
    return mark_entry(entry, {{DBPN::payee_in_debit, false}, {DBPN::payee_in_credit, false}});
}

namespace {

struct PayeeAmount {
    std::string supplier;
    Dec amount;
};

}

// What the entry's rows have for each supplier who is a payee, in the order in which they first come.
static std::vector<PayeeAmount> payees_in_rows(const JournalEntry& entry)
{
    std::vector<PayeeAmount> found;
    for (const GeneralRow& row : entry.rows) {
        const PayeeAmount side = forn_is_perc(row.debit_account)
            ? PayeeAmount {row.debit_account, row.debit}
            : PayeeAmount {row.credit_account, row.credit};
        if (!forn_is_perc(side.supplier))
            continue;
        if (const auto known = std::ranges::find(found, side.supplier, &PayeeAmount::supplier);
            known != found.end())
            known->amount = known->amount + side.amount;
        else
            found.push_back(side);
    }
    return found;
}

// ---- Registering

FeeProposal move_data_in_genpe(const JournalEntry& entry)
{
    const auto& head = entry.head;
    PayeeAmount owed {entry.party, head[DBPN::credit_note] ? -taxable_of(entry) : taxable_of(entry)};
    const bool is_general = head[DBPN::type] == DBPN::general;
    if (const auto in_rows = payees_in_rows(entry); !in_rows.empty())
        owed = in_rows.front();
    const auto supplier = find_record(DBCF::by_code(owed.supplier));
    const auto card = find_record(DBPE::by_code(supplier[DBCF::CFPX]));
    const LireEuro amount = rules::in_both(owed.amount);
    const FeeParts parts = calc_genpm_non_impo(card[DBPE::PECR], amount);

    using namespace DBPM;
    FeeProposal proposal {{}, is_general ? supplier[DBCF::payment] : head[DBPN::terms]};
    Fee& fee = proposal.fee;
    fee.set(type, lpmt::fee).set(payee, card[DBPE::PECD]).set(reason, card[DBPE::PECR]);
    fee.set(document, head[DBPN::document]).set(document_date, database::document_date_of(head));
    fee.set(reference_year, year_of(fee[document_date])).set(entered_on, head[DBPN::date]);
    fee.set(protocol, head[DBPN::protocol]).set(has_inps, false).set(has_inail, false).set(final_tax, false);
    fee.set(gross, amount).set(taxable, parts.taxable).set(not_taxable, parts.not_taxable);
    fee.set(rate_code, find_record(TBQC::by_code(fee[reason]))[TBQC::QCal]);
    fee.set(withholding, calc_pm_ritenuta(fee[rate_code], parts.taxable));
    return proposal;
}

// The last takes the remainder.
static void share_out(
    const TypedField<DBPM::Stored, LireEuro>& field, const Fee& whole, std::vector<Fee>& fees)
{
    constexpr int exact = 4;
    const Dec all = rules::in_account_currency(whole[DBPM::gross]);
    LireEuro left = whole[field];
    for (Fee& fee : fees) {
        const Dec part = rules::in_account_currency(fee[DBPM::gross]);
        const Dec share = rules::in_account_currency(whole[field]).times(part, exact).over(all, exact);
        fee.set(field,
            &fee == &fees.back() ? left : rules::in_both(share.at(rules::settings().account_decimals())));
        left = sum(left, -fee[field]);
    }
}

static std::vector<rules::Instalment> instalments_of(const Fee& whole, std::string_view code)
{
    const auto terms = find_record(TBPG::by_code(code));
    if (!terms)
        return {{.amount = whole[DBPM::gross]}};
    return fill_scadenze(whole[DBPM::document_date], whole[DBPM::gross], {}, payment_terms(terms.bytes()));
}

std::vector<Fee> fees_by_instalment(const Fee& whole, std::string_view terms)
{
    using namespace DBPM;
    const auto due = instalments_of(whole, terms);
    std::vector<Fee> fees(std::max<std::size_t>(due.size(), 1), whole);
    for (std::size_t i = 0; i < fees.size(); ++i) {
        Fee& fee = fees[i];
        fee.set(instalment, i + 1).set(instalments, fees.size());
        fee.set(tribute, find_record(TBQC::by_code(fee[reason]))[TBQC::QCtr]);
        if (fees.size() == 1)
            continue;
        const FeeParts parts = calc_genpm_non_impo(fee[reason], due[i].amount);
        fee.set(gross, due[i].amount).set(taxable, parts.taxable).set(not_taxable, parts.not_taxable);
        fee.set(withholding, calc_pm_ritenuta(fee[rate_code], parts.taxable));
    }
    for (const auto& field : {expenses, enasarco, inps_taxable, inps_of_payee, inps_of_firm, inail_taxable,
             inail_of_payee, inail_of_firm})
        share_out(field, whole, fees);
    for (Fee& fee : fees)
        settle_fee(fee);
    return fees;
}

Result pn2pe_write(std::vector<Fee> fees)
{
    Transaction transaction;
    for (Fee& fee : fees)
        if (const Result written = write_card(fee); !written.ok())
            return written;
    return transaction.commit();
}

// ---- Paying

static Result list_open_fees(const PayeeAmount& paid, std::vector<OpenFee>& list)
{
    std::vector<Fee> open;
    auto fees = scan(DBPM::by_payee(find_record(DBCF::by_code(paid.supplier))[DBCF::CFPX]));
    for (const auto& fee : fees)
        if (!is_remittance(fee) && fee.blank(DBPM::paid_on))
            open.push_back(fee);
    std::ranges::stable_sort(open, {}, [](const Fee& fee) { return fee[DBPM::document_date]; });
    Dec left = paid.amount;
    for (const Fee& fee : open) {
        const Dec net = rules::in_account_currency(fee[DBPM::net_fee]);
        list.push_back({fee, net.compare(left) <= 0});
        if (list.back().covered)
            left = left - net;
    }
    return fees.result();
}

Result fees_paid_by(const JournalEntry& entry, FeePayment& payment)
{
    payment = {};
    for (const PayeeAmount& paid : payees_in_rows(entry)) {
        payment.total = sum(payment.total, rules::in_both(paid.amount));
        if (const Result listed = list_open_fees(paid, payment.fees); !listed.ok())
            return listed;
    }
    return 0;
}

Result mark_fee_paid(std::int32_t number, DayNumber day)
{
    auto fee = find_record(DBPM::by_number(number));
    if (!fee)
        return fee.result;
    return write_card(fee.set(DBPM::paid_on, day).set(DBPM::year, year_of(day)));
}

}
