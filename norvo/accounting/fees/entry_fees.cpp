/*
 * Turns journal entries that concern a payee into fees, and finds which of his open fees a payment
 * covers. Registering leads from an entry through a proposal to a fee for each instalment. Paying
 * leads from the entry's rows to the fees grouped by invoice, then to the payments of the
 * invoice's item or, without one, to the money on account. What is withheld is reckoned by
 * database functions that read through the callbacks of fee_books, so that an entry can be
 * replaced for one reckoning without being stored.
 */
#include "norvo/accounting/fees/entry_fees.h"

#include "common/fees.h"
#include "common/ledger.h"
#include "database/entry_facts.h"
#include "database/fee_item.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/fees/withholding.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"
#include "records/DBPE.h"
#include "records/DBRN.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBPG.h"
#include "records/TBQC.h"
#include "rules/account_code.h"
#include "rules/bounds.h"
#include "rules/fee_parts.h"

#include <algorithm>
#include <map>
#include <set>

namespace norvo {

using rules::Dec;
using rules::LireEuro;
using rules::sum;

bool has_open_fees(std::string_view supplier)
{
    if (rules::account_kind(supplier) != rules::AccountKind::supplier)
        return false;
    // Goes by the payee code and not by the flag that forn_is_perc reads, so fees are still found
    // when the flag has been taken off the card.
    const std::string payee = find_record(DBCF::by_code(supplier))[DBCF::CFPX];
    if (!payee.empty())
        for (const auto& fee : scan(DBPM::by_payee(payee)))
            if (!is_remittance(fee) && fee.blank(DBPM::paid_on))
                return true;
    return false;
}

bool forn_is_perc(std::string_view code)
{
    return rules::account_kind(code) == rules::AccountKind::supplier
        && find_record(DBCF::by_code(code))[DBCF::CFPE];
}

bool names_payee(database::EntryHead entry)
{
    // These are the marks stored in the head. has_payee looks at the accounts and the cards as
    // they are now, so the two can differ.
    return entry[DBPN::payee_in_debit] || entry[DBPN::payee_in_credit];
}

static bool has_payee(const JournalEntry& entry)
{
    return forn_is_perc(entry.party) || std::ranges::any_of(entry.vat_rows, forn_is_perc, &VatRow::account)
        || std::ranges::any_of(entry.rows, [](const GeneralRow& row) {
               return forn_is_perc(row.debit_account) || forn_is_perc(row.credit_account);
           });
}

bool names_new_payee(const JournalEntry& before, const JournalEntry& saved)
{
    // An entry that was marked before counts again only if none of its accounts was a payee's by
    // today's cards and one is now. Replacing one payee with another therefore gives false when
    // both cards still have the flag.
    return names_payee(saved.head) && (!names_payee(before.head) || (has_payee(saved) && !has_payee(before)));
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

static bool pays_payee(const GeneralRow& row)
{
    return forn_is_perc(row.debit_account) || has_open_fees(row.debit_account);
}

// What the entry's rows have for each supplier who is a payee, in the order in which they first come.
static std::vector<PayeeAmount> payees_in_rows(const JournalEntry& entry)
{
    std::vector<PayeeAmount> found;
    for (const GeneralRow& row : entry.rows) {
        // The debit side comes first: a row that pays a payee is counted there, whatever its
        // credit account is. Only when it pays nobody is the credit side looked at.
        const bool pays = pays_payee(row);
        const PayeeAmount side = pays ? PayeeAmount {row.debit_account, row.debit}
                                      : PayeeAmount {row.credit_account, row.credit};
        if (!pays && !forn_is_perc(side.supplier))
            continue;
        // Rows of one supplier are added up, so 100 and 50 for the same one give a single amount
        // of 150. The lists are short and their order matters, as move_data_in_genpe takes the
        // first.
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
    // What was advanced for the firm is no fee.
    Dec advanced;
    for (const VatRow& row : entry.vat_rows)
        if (!row.vat_code.empty() && row.vat_code == fixed_codes()[TBXF::excluded_vat_rate])
            advanced = advanced + row.taxable;
    const auto signed_amount = [&](const Dec& amount) { return head[DBPN::credit_note] ? -amount : amount; };
    // With a taxable amount of 1000, of which 100 was advanced, the fee is 900 and the 100 goes to
    // the expenses below. On a credit note both become negative.
    PayeeAmount owed {entry.party, signed_amount(taxable_of(entry) - advanced)};
    const bool is_general = head[DBPN::type] == DBPN::general;
    // A payee in the general rows takes the place of the entry's party, and his amount that of the
    // VAT rows. Of several, only the first gets a proposal.
    if (const auto in_rows = payees_in_rows(entry); !in_rows.empty())
        owed = in_rows.front();
    const auto supplier = find_record(DBCF::by_code(owed.supplier));
    const auto card = find_record(DBPE::by_code(supplier[DBCF::CFPX]));
    const LireEuro amount = rules::in_both(owed.amount);
    const FeeParts parts = calc_genpm_non_impo(card[DBPE::PECR], amount);
    const auto kind = find_record(TBQC::by_code(card[DBPE::PECR]));

    using namespace DBPM;
    // A general entry takes the terms from the supplier's card, the others from their own head.
    FeeProposal proposal {{}, is_general ? supplier[DBCF::payment] : head[DBPN::terms]};
    Fee& fee = proposal.fee;
    fee.set(DBPM::entry, head[DBPN::number])
        .set(type, lpmt::fee)
        .set(payee, card[DBPE::PECD])
        .set(reason, card[DBPE::PECR]);
    fee.set(document, head[DBPN::document]).set(document_date, database::document_date_of(head));
    // The year is read back from the fee, so the document date has to be set before it. The rate
    // code, the reason and the taxable part for INPS are read back in the same way further down.
    fee.set(reference_year, year_of(fee[document_date])).set(entered_on, head[DBPN::date]);
    fee.set(protocol, head[DBPN::protocol]).set(has_inail, false).set(final_tax, false);
    fee.set(expenses, rules::in_both(signed_amount(advanced)));
    // An entry that has a collection is paid at once, so its fee starts as paid on the day of the
    // entry.
    if (head[DBPN::collection] != 0)
        rules::set_paid(fee, head[DBPN::date]);
    fee.set(gross, amount).set(taxable, parts.taxable).set(not_taxable, parts.not_taxable);
    fee.set(rate_code, kind[TBQC::QCal]);
    fee.set(withholding, calc_pm_ritenuta(fee[rate_code], parts.taxable));
    fee.set(has_inps, kind[TBQC::QCGI]);
    if (fee[has_inps]) {
        // Only a percentage of the taxable amount bears the contribution: at 80 percent, 1000
        // gives 800. The split then yields the payee's share, and the firm has the remainder, so
        // the two parts come from one reckoning.
        fee.set(inps_taxable, rules::percent(kind[TBQC::QCii], parts.taxable));
        const Contribution due = split_contrINPS(fee[reason], kind[TBQC::QCPI], fee[inps_taxable]);
        fee.set(inps_of_payee, due.share).set(inps_of_firm, due.remainder);
    }
    return proposal;
}

template <class Proposal> static Result follow(Proposal& proposal, Proposal fresh)
{
    // The comparison takes in the whole proposal. It must therefore be passed as it was proposed,
    // since a person's own changes in it would count as a correction of the entry and be
    // overwritten.
    if (fresh == proposal)
        return 0;
    proposal = std::move(fresh);
    return database::code::rows_changed;
}

Result follow_entry(FeeProposal& proposal)
{
    JournalEntry now;
    // The number of the entry is taken from the fee itself. If the read fails, the proposal stays
    // as it was.
    const Result read = read_entry(proposal.fee[DBPM::entry], now);
    return read.ok() ? follow(proposal, move_data_in_genpe(now)) : read;
}

static std::vector<rules::Instalment> instalments_of(const Fee& whole, std::string_view code)
{
    const auto terms = find_record(TBPG::by_code(code));
    // With terms that aren't found, the whole gross is one instalment, so the fee isn't lost.
    if (!terms)
        return {{.amount = whole[DBPM::gross]}};
    return fill_scadenze(whole[DBPM::document_date], whole[DBPM::gross], {}, payment_terms(terms.bytes()));
}

std::vector<Fee> fees_by_instalment(const Fee& whole, std::string_view terms)
{
    std::vector<LireEuro> gross;
    for (const rules::Instalment& due : instalments_of(whole, terms))
        if (in_account_currency(due.amount).sign() != 0)  // one may be of VAT alone
            gross.push_back(due.amount);
    // The tribute code is read anew from the reason and replaces the one in `whole`, before the
    // fee is divided.
    Fee of_reason = whole;
    of_reason.set(DBPM::tribute, find_record(TBQC::by_code(whole[DBPM::reason]))[TBQC::QCtr]);
    return fees_of_instalments(of_reason, gross);
}

Result pn2pe_write(std::vector<Fee> fees)
{
    Transaction transaction;
    for (Fee& fee : fees)
        if (const Result written = add_card(fee); !written.ok())
            return written;
    return transaction.commit();
}

// ---- Paying

static std::optional<database::StoredEntry> stored_entry(std::int32_t number)
{
    database::StoredEntry entry;
    // Any failed read gives an empty result, not only that of a missing entry, so callers can't
    // tell the two apart.
    return read_card(number, entry).ok() ? std::optional(entry) : std::nullopt;
}

static std::string payee_of(const std::string& party)
{
    // Empty for an account that isn't a supplier's and for a supplier without a payee code.
    // Callers test for that before they scan by payee.
    return rules::account_kind(party) == rules::AccountKind::supplier
        ? find_record(DBCF::by_code(party))[DBCF::CFPX]
        : "";
}

static database::FeeBooks fee_books()
{
    // The values are given by position and have to keep the order of the FeeBooks members. The
    // callbacks look things up when they are called, while the account for VAT on sales is read
    // right here.
    return {stored_entry,
        [](const std::string& code) -> Record<TBCC::Stored> { return find_record(TBCC::by_code(code)); },
        [](const std::string& code) -> Record<DBSK::Stored> { return find_record(DBSK::by_code(code)); },
        [](const std::string& group) {
            std::set<std::string> lines;
            // '/' is the character that follows '.', so for group "12" the range from "12." to
            // "12/" holds the codes that begin with "12.", such as "12.003", but not "120.1".
            for (const auto& account : scan_between(DBSK::by_code(group + '.'), DBSK::by_code(group + '/')))
                if (!account.blank(DBSK::layout_line))
                    lines.insert(account[DBSK::layout_line]);
            return lines;
        },
        [](const std::string& account) {
            std::set<std::int32_t> entries;
            // An entry with several rows on the account is kept once. The comma discards what
            // insert returns, so the answer is true also for a repeated number.
            each_row_of_account(
                account, [&](const auto& row) { return entries.insert(row[DBRN::entry]), true; });
            return entries;
        },
        [](const std::string& account) { return !payee_of(account).empty(); },
        [](const database::PayeesItem& item) -> std::optional<database::OpenItem> {
            database::OpenItem card;
            const auto found = find_record(database::item_key(item.party, item.reference));
            return found && read_card(found[DBPA::number], card).ok() ? std::optional(card) : std::nullopt;
        },
        [](const database::PayeesItem& item) {
            // This reads all fees of the party again at each call. Where they are already at hand,
            // as in list_open_fees, the callback is replaced.
            return withheld_from_item(find_record(database::item_key(item.party, item.reference)));
        },
        fixed_codes()[TBXF::sales_vat]};
}

std::string item_of_fee(RecordView<DBPM::Stored> fee)
{
    return database::item_of_fee(fee, stored_entry);
}

bool has_paid_its_fees(const JournalEntry& payment)
{
    bool has_paid = false;
    for (const GeneralRow& row : payment.rows) {
        // A row that credits a payee isn't a plain payment, so the whole entry gives false, even
        // if its other rows have paid their fees.
        if (forn_is_perc(row.credit_account))
            return false;
        if (!forn_is_perc(row.debit_account))
            continue;
        int fees = 0;
        for (const auto& fee : scan(DBPM::by_payee(payee_of(row.debit_account))))
            if (!is_remittance(fee) && item_of_fee(fee) == row.open_item) {
                if (fee.blank(DBPM::paid_on))
                    return false;
                ++fees;
            }
        // An item without fees isn't taken as paid. With two fees on the item, both need a day of
        // payment; and an entry that debits no payee gives false at the end.
        if (fees == 0)
            return false;
        has_paid = true;
    }
    return has_paid;
}

// A credit note gives back a part of the withholding. Where it went with its year, and an earlier version has
// noted no invoice for it, the item's row has its document.
static bool lowers_item(RecordView<DBPM::Stored> fee, RecordView<DBPA::Stored> item)
{
    // Only a fee with a negative gross that names an entry goes on to the rows of the item. The
    // match there needs both the document and its date.
    if (rules::in_account_currency(fee[DBPM::gross]).sign() >= 0 || fee[DBPM::entry] == 0)
        return false;
    for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
        if (row[DBRP::entry] == 0 && row[DBRP::lowers] && row[DBRP::document] == fee[DBPM::document]
            && row[DBRP::date] == fee[DBPM::document_date])
            return true;
    return false;
}

bool is_withheld(const std::string& account, const Dec& amount, const Withheld& withheld)
{
    return database::is_withheld(account, amount, withheld, fee_books());
}

bool is_tax_offices_own(const std::string& account)
{
    return database::is_tax_offices_own(account, fee_books());
}

Dec withheld_for(const std::string& account, const Withheld& withheld)
{
    return database::withheld_for(account, withheld, fee_books());
}

bool carries_withholding(const std::string& debited, const std::string& credited)
{
    return database::carries_withholding(debited, credited, fee_books());
}

FeesOfParty::FeesOfParty(const std::string& party)
{
    const std::string payee = payee_of(party);
    // Without a payee code the list stays empty, and withheld_from then gives nothing withheld for
    // any item.
    if (payee.empty())
        return;
    for (const auto& fee : scan(DBPM::by_payee(payee)))
        if (!is_remittance(fee))
            fees.emplace_back(item_of_fee(fee), fee);
}

Withheld FeesOfParty::withheld_from(RecordView<DBPA::Stored> item) const
{
    // Year and document joined, without a separator, are the form in which item_of_fee names an
    // item. key_of builds its reference in the same way.
    const std::string reference = item[DBPA::year] + item[DBPA::document];
    Withheld withheld;
    for (const auto& [of_item, fee] : fees)
        if (of_item == reference || lowers_item(fee, item))
            withheld = withheld + database::withheld_by(fee);
    return withheld;
}

Withheld withheld_from_item(RecordView<DBPA::Stored> item)
{
    return FeesOfParty(item[DBPA::party]).withheld_from(item);
}

static database::PayeesItem key_of(RecordView<DBPA::Stored> item)
{
    return {item[DBPA::party], item[DBPA::year] + item[DBPA::document]};
}

database::MoneyOfPayees money_of_payees(const database::StoredEntry& entry)
{
    return database::MoneyOfPayees(database::with_entry(fee_books(), entry));
}

// What the tax office got beyond the withholding pays what the item owes. Where it owes nothing more, it
// comes back from there.
Dec still_withheld(RecordView<DBPA::Stored> item, const Withheld& withheld, std::int32_t without_entry)
{
    // Nothing was ever withheld on such an item, so the entries needn't be read.
    if (withheld.left.sign() == 0 && withheld.by_invoice.sign() == 0)
        return {};
    // An entry with a number and no rows takes the place of the stored one, which then counts as
    // having carried nothing.
    database::StoredEntry none;
    none.head.set(DBPN::number, without_entry);
    const Dec carried
        = database::money_of_payee(key_of(item), withheld, database::with_entry(fee_books(), none))
              .carried_in_all;
    const Dec balance = rules::in_account_currency(item[DBPA::balance]);
    // With 200 to withhold and 230 carried, an item that owes 100 gives 200 - 200 = 0: the surplus
    // of 30 is ignored. With a balance of -50 up to 250 may count, so the result is 200 - 230 =
    // -30. It never falls below a negative balance.
    const Dec most = balance.sign() < 0 ? withheld.left - balance : withheld.left;
    return withheld.left - lesser(carried, most);
}

Dec carried_beside_items(const std::string& party)
{
    const std::string payee = payee_of(party);
    std::vector<Fee> fees;
    if (!payee.empty())
        for (const auto& fee : scan(DBPM::by_payee(payee)))
            if (!is_remittance(fee))
                fees.emplace_back(fee.bytes());
    if (fees.empty())
        return {};
    // One set of books serves the whole loop, in which only general entries count.
    const database::FeeBooks books = fee_books();
    Dec carried;
    for (const std::int32_t number : books.entries_with(party))
        if (const auto entry = books.entry(number); entry && entry->head[DBPN::type] == DBPN::general)
            carried = carried + database::carried_on_account(*entry, party, fees, books);
    if (carried.sign() <= 0)
        return {};
    Dec awaited;
    const FeesOfParty of_party(party);
    for (const auto& item : scan(DBPA::by_document(party)))
        if (const Dec balance = rules::in_account_currency(item[DBPA::balance]); balance.sign() > 0)
            awaited = awaited
                + rules::not_negative(lesser(balance, still_withheld(item, of_party.withheld_from(item))));
    // If 300 was carried and two items wait for 200 and 50, the result is 250. The other 50 has no
    // item to wait for it.
    return lesser(carried, awaited);
}

Dec payable_to_payee(const Dec& balance, const Dec& still_withheld)
{
    const Dec payable = balance - still_withheld;
    // A balance of 1000 with 200 withheld gives 800. Once only the 200 is left, the difference
    // would be zero, and the balance of 200 is returned instead so that it can still be paid out.
    return payable.sign() == 0 ? balance : payable;
}

Dec payable_to_payee(RecordView<DBPA::Stored> item, const Withheld& withheld, std::int32_t without_entry)
{
    return payable_to_payee(
        rules::in_account_currency(item[DBPA::balance]), still_withheld(item, withheld, without_entry));
}

Dec paid_to(const std::string& account, const Dec& balance, const Dec& payable)
{
    const Dec withheld = balance - payable;
    // The usual case: of 1000, with 800 payable, the withheld 200 has the same sign as the payable
    // part, and 800 is taken. What follows is for opposite signs, or for zero on both sides.
    if (payable.sign() != -withheld.sign())
        return payable;
    if (is_tax_offices_own(account))
        return withheld;
    // A balance of 100 with 200 withheld makes -100 payable: the tax office's account takes 200
    // and another one nothing. A balance of -50 makes -250 payable, which has the sign of the
    // balance and is taken whole.
    return payable.sign() == balance.sign() ? payable : Dec();
}

std::vector<std::string> items_with_withholding(const std::vector<std::int32_t>& fees)
{
    // Instalments of one invoice share its reference, and the set keeps it once. Numbers whose fee
    // is no longer found are passed over.
    std::map<std::string, std::set<std::string>> invoices;  // by their payees
    for (const std::int32_t number : fees)
        if (const auto fee = find_record(DBPM::by_number(number)))
            invoices[fee[DBPM::payee]].insert(item_of_fee(fee));
    std::vector<std::string> items;
    // All parties are gone through, because the fees name only the payee, and more than one card
    // may have his code.
    for (const auto& party : scan(DBCF::by_code())) {
        const auto of_payee = invoices.find(party[DBCF::CFPX]);
        if (party.blank(DBCF::CFPX) || of_payee == invoices.end())
            continue;
        for (const std::string& reference : of_payee->second)
            if (const auto item = find_record(database::item_key(party[DBCF::CFCD], reference)))
                if (const Dec balance = rules::in_account_currency(item[DBPA::balance]);
                    balance.sign() != 0 && balance == still_withheld(item, withheld_from_item(item)))
                    items.push_back(item[DBPA::party] + "-" + item[DBPA::year] + "-" + item[DBPA::document]);
    }
    return items;
}

static Withheld withheld_by(const std::vector<OpenFee>& fees)
{
    Withheld withheld;
    for (const OpenFee& open : fees)
        withheld = withheld + database::withheld_by(open.fee);
    return withheld;
}

// The instalments of one invoice, by the item that it opened, and what credit notes take from them.
static void check_payments(const std::string& supplier, const std::string& reference,
    database::MoneyOfPayees& payees, std::vector<OpenFee>& fees)
{
    const auto item = find_record(database::item_key(supplier, reference));
    // The fees keep has_item as false, which sends them to the reckoning on account in
    // list_open_fees.
    if (!item)
        return;
    std::vector<rules::FeePart> parts;
    for (const OpenFee& open : fees)
        parts.push_back(rules::part_of(open.fee));
    const Dec owed = rules::in_account_currency(item[DBPA::total]);
    const auto& payments = payees.of(key_of(item)).payments;
    // Days, parts and fees go by the same index. The caller must have put the instalments in order
    // and left in those already paid, since the item's payments are shared among all of them. A
    // day of 0 means not covered.
    const auto days = rules::days_paid(parts, owed, payments);
    for (std::size_t i = 0; i < fees.size(); ++i) {
        fees[i].has_item = true;
        fees[i].covered = days[i] != 0;
        fees[i].paid_on = days[i];
    }
    // A part that is paid only in some measure gets its amount and day, but `covered` stays false:
    // that is how it is told from a whole one.
    if (const auto begun = rules::begun_part(parts, owed, payments)) {
        fees[begun->place].begun = begun->gross;
        fees[begun->place].paid_on = begun->paid_on;
    }
}

using PaidFees = std::map<std::int32_t, database::PaidBy>;  // by their numbers

static std::vector<Fee> fees_without_item(
    const std::string& supplier, const std::map<std::string, std::vector<OpenFee>>& by_item)
{
    // Paid fees are included, credit notes aren't, as their gross is below zero.
    std::vector<Fee> fees;
    for (const auto& [reference, instalments] : by_item)
        if (!find_record(database::item_key(supplier, reference)))
            for (const OpenFee& open : instalments)
                if (rules::in_account_currency(open.fee[DBPM::gross]).sign() > 0)
                    fees.push_back(open.fee);
    return fees;
}

static PaidFees fees_paid_on_account(const std::string& supplier,
    const std::map<std::string, std::vector<OpenFee>>& by_item, const database::FeeBooks& books)
{
    const std::vector<Fee> fees = fees_without_item(supplier, by_item);
    if (std::ranges::none_of(fees, [](const Fee& fee) { return fee.blank(DBPM::paid_on); }))
        return {};  // before the supplier's entries are read
    // Fees already marked as paid take part in the reckoning, so that the money they used is seen,
    // and are then taken out of the answer. A day of 0 marks those that nothing covers.
    PaidFees paid = database::fees_paid_on_account(supplier, fees, books);
    std::erase_if(paid, [](const auto& fee) { return fee.second.day == 0; });
    for (const Fee& fee : fees)
        if (!fee.blank(DBPM::paid_on))
            paid.erase(fee[DBPM::number]);
    return paid;
}

// The open fees without an item that a payment on account covers, together with what others have left: then
// the last of them pays the fee, which needn't be the one that was typed last.
static PaidFees fees_reached_by(std::int32_t entry, const std::string& supplier,
    const std::map<std::string, std::vector<OpenFee>>& by_item)
{
    database::StoredEntry none;
    none.head.set(DBPN::number, entry);
    // The reckoning is done without this entry and then with it; what only the second covers was
    // reached through it. Say a fee needs 800, another entry paid 500 on day 10, and this one,
    // typed later, pays 300 for day 1. The fee is kept, though its paying entry is the other one.
    const PaidFees without = fees_paid_on_account(supplier, by_item, database::with_entry(fee_books(), none));
    PaidFees paid = fees_paid_on_account(supplier, by_item, fee_books());
    std::erase_if(
        paid, [&](const auto& fee) { return fee.second.entry != entry && without.contains(fee.first); });
    return paid;
}

static Result read_fees_of(const std::string& supplier, std::map<std::string, std::vector<OpenFee>>& by_item)
{
    auto fees = scan(DBPM::by_payee(find_record(DBCF::by_code(supplier))[DBCF::CFPX]));
    for (const auto& fee : fees)
        if (!is_remittance(fee))
            by_item[item_of_fee(fee)].push_back({fee});
    // Whether the scan has failed on the way is known only after the loop. The map may then hold a
    // part of the fees.
    return fees.result();
}

std::set<std::int32_t> earlier_payments_of(const JournalEntry& fees)
{
    std::set<std::int32_t> payments;
    for (const PayeeAmount& owed : payees_in_rows(fees)) {
        std::map<std::string, std::vector<OpenFee>> by_item;
        // The fees have to be stored already, as they are looked up by payee and then matched by
        // the number of their entry.
        ignore(read_fees_of(owed.supplier, by_item), "those that can't be read are paid by nothing");
        for (const auto& [fee, by] : fees_paid_on_account(owed.supplier, by_item, fee_books()))
            if (find_record(DBPM::by_number(fee))[DBPM::entry] == fees.number())
                payments.insert(by.entry);
    }
    return payments;
}

// A payment pays the fee of the invoice whose item it names. What is on account pays the oldest of those that
// have no item.
static Result list_open_fees(
    const std::string& supplier, const Dec& on_account, std::int32_t entry, std::vector<OpenFee>& list)
{
    std::map<std::string, std::vector<OpenFee>> by_item;
    const Result read = read_fees_of(supplier, by_item);
    database::FeeBooks books = fee_books();
    // For this supplier the fees just read are used, for others the former callback, of which a
    // copy is kept before it is replaced. The lambda refers to `by_item`, which is declared first
    // and so outlives `payees`.
    books.withheld = [&, read = books.withheld](const database::PayeesItem& item) {
        return item.party == supplier ? withheld_by(by_item[item.reference]) : read(item);
    };
    database::MoneyOfPayees payees(std::move(books));
    // A copy, made before `payees` is first asked: the callback above may add empty lists to
    // `by_item`, and the sort below needs a first fee in each list. Invoices of the same day stay
    // in the order of their references.
    std::vector<std::pair<std::string, std::vector<OpenFee>>> oldest_first(by_item.begin(), by_item.end());
    std::ranges::stable_sort(oldest_first, {},
        [](const auto& invoice) { return DayNumber(invoice.second.front().fee[DBPM::document_date]); });
    const PaidFees reached = fees_reached_by(entry, supplier, by_item);
    Dec left = on_account;
    // What the stored entry has already carried to the tax office isn't money on account for the
    // payee, so it can't cover his fees.
    if (const auto payment = stored_entry(entry); payment && left.sign() > 0)
        left = left
            - database::carried_on_account(
                *payment, supplier, fees_without_item(supplier, by_item), fee_books());
    for (auto& [reference, instalments] : oldest_first) {
        // An invoice is passed over only when all its instalments are paid. Otherwise the paid
        // ones still go through check_payments, and are left out of the list afterwards.
        if (std::ranges::none_of(
                instalments, [](const OpenFee& open) { return open.fee.blank(DBPM::paid_on); }))
            continue;
        std::ranges::stable_sort(
            instalments, {}, [](const OpenFee& open) { return open.fee[DBPM::instalment]; });
        check_payments(supplier, reference, payees, instalments);
        for (OpenFee& open : instalments) {
            if (!open.fee.blank(DBPM::paid_on))
                continue;
            const Dec net = rules::in_account_currency(rules::due_on_account(open.fee));
            // Once the reckoning over all payments has found fees, it alone decides. The simple
            // one below it is for when that finds none.
            if (!open.has_item && !reached.empty()) {
                if (const auto by = reached.find(open.fee[DBPM::number]); by != reached.end()) {
                    open.covered = true;
                    open.paid_on = by->second.day;
                    open.paying_entry = by->second.entry;
                }
            } else if (!open.has_item && net.compare(left) <= 0) {
                open.covered = true;
                left = left - net;
            }
            list.push_back(open);
        }
    }
    return read;
}

Result fees_paid_by(const JournalEntry& entry, FeePayment& payment)
{
    payment = {.entry = entry.number(), .date = entry.head[DBPN::date]};
    JournalEntry on_account = entry;
    // Only rows that name no item are on account. The whole entry is still used further down, to
    // find which payees are concerned.
    std::erase_if(on_account.rows, [](const GeneralRow& row) { return !row.open_item.empty(); });
    const auto without_item = payees_in_rows(on_account);
    // What a credit note of his is set against isn't paid.
    const bool pays = std::ranges::any_of(entry.rows, pays_payee);
    for (const GeneralRow& row : entry.rows)
        if (pays_payee(row))
            payment.total = sum(payment.total, rules::in_both(row.debit));
        else if (forn_is_perc(row.credit_account))
            payment.total = sum(payment.total, rules::in_both(pays ? -row.credit : row.credit));
    for (const PayeeAmount& paid : payees_in_rows(entry)) {
        const auto rest = std::ranges::find(without_item, paid.supplier, &PayeeAmount::supplier);
        if (const Result listed = list_open_fees(paid.supplier,
                rest == without_item.end() ? Dec() : rest->amount, entry.number(), payment.fees);
            !listed.ok())
            return listed;
    }
    // This has to follow the listing, because the amounts withheld are summed from the fees found
    // there.
    const Withheld withheld = withheld_by(payment.fees);
    // Money that goes to the tax office isn't paid to the payee. A row of 200 from his account to
    // the one for withheld tax was added above and is taken off again here.
    for (const GeneralRow& row : entry.rows)  // that isn't his
        if ((!is_account(row.debit_account) || database::is_party(row.debit_account))
            && is_withheld(row.credit_account, row.credit, withheld))
            payment.total = sum(payment.total, -rules::in_both(row.credit));
    return 0;
}

Result follow_entry(FeePayment& payment)
{
    JournalEntry now;
    FeePayment fresh;
    Result read = read_entry(payment.entry, now);
    // Filled apart from `payment`, which stays as it was if a read fails.
    if (read.ok())
        read = fees_paid_by(now, fresh);
    return read.ok() ? follow(payment, std::move(fresh)) : read;
}

Result mark_fee_paid(const OpenFee& open, DayNumber day, std::int32_t entry)
{
    return change_card<DBPM::Stored>(open.fee[DBPM::number], [&](Fee& fee) {
        rules::set_paid(fee, day);
        // The fee's own paying entry goes before the one asked about. A fee covered through its
        // item gets 0, since the item's payments already tell who paid it.
        const std::int32_t payer = open.paying_entry != 0 ? open.paying_entry : entry;
        return fee.set(DBPM::paying_entry, open.has_item && open.covered ? 0 : payer), 0;
    });
}

std::vector<Fee> parts_of_begun(const OpenFee& open)
{
    // With a gross of 1000 and 400 begun, the first part has 400 and the second 600. The caller
    // has to make sure that something was begun.
    return rules::parts_of_instalment(open.fee, {rules::in_both(open.begun)});
}

Result mark_part_paid(const OpenFee& open, DayNumber day)
{
    Transaction transaction;
    std::vector<Fee> parts = parts_of_begun(open);
    // The rest is added as a new card, with its number reset so that it doesn't pass for the fee
    // it comes from.
    const Result added = add_card(parts[1].set(DBPM::number, 0));
    if (!added.ok())
        return added;
    // Without the rest, the invoice's other parts would seem to have less withheld, and not to be covered.
    const Result paid = change_card<DBPM::Stored>(open.fee[DBPM::number], [&](Fee& fee) {
        // The whole stored card is replaced with the first part of `open.fee`, so that has to be
        // up to date. If this fails, the rest added above isn't committed either.
        fee = parts[0];
        return rules::set_paid(fee, day), 0;
    });
    return paid.ok() ? transaction.commit() : paid;
}

void share_by_days(const FeePayment& payment)
{
    if (std::ranges::any_of(payment.fees, &OpenFee::has_item))
        ignore(change_entry(payment.entry, [](JournalEntry&) {}),
            "the fees are paid, though the parts of one that may not change any more stay");
}

}
