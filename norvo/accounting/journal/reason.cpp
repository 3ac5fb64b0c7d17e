// What the reason of an entry asks of it and proposes to it: accounts and words, where they are blank.
#include "common/corrections.h"
#include "common/errors-accounting.h"
#include "common/journal.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/trade/year_question.h"
#include "records/TBRV.h"

namespace norvo {

using namespace journal;

// The first refusal ends the check, and 0 means that the reason may stand. What a stored entry
// adds is the comparison with the reason it was saved under.
std::int32_t JournalCard::check_reason(std::string_view code) const
{
    if (const std::int32_t refusal = ChkCausCont(code, type()))
        return refusal;
    // The register is reached in two steps: the code finds the reason, and the reason names its
    // VAT register, whose kind decides.
    if (type() == DBPN::takings
        && find_record(TBRV::by_code(find_record(TBCC::by_code(code))[TBCC::vat_register]))[TBRV::kind]
            == lrvt::apportioned_takings)
        return refusal::takings_to_apportion;
    Reason before;
    // With no stored reason to compare with there is no change to judge.
    if (card->is_new() || !ReadCausCont(stored_head()[DBPN::reason], &before))
        return 0;
    const Result change = check_change_of_reason(before, find_record(TBCC::by_code(code)));
    // What its rows pay falls due under any reason; only a document that the head names needs one of its
    // kind.
    const std::int32_t named = (*this)[DBPN::deferred_document];
    const bool frees_by_items = named == 0 || named == document_of_items;
    // Only the refusal about deferred VAT is waived, and only where the head names no document or
    // the one of the items; any other code goes back as it came.
    return change == refusal::other_deferred_vat && frees_by_items ? 0 : change.code;
}

std::int32_t JournalCard::accept_reason()
{
    if (card->is_new() && !year_has_begun())
        return refusal::year_not_begun;  // before its rows are typed in vain
    if (blank(DBPN::reason) || !has_rows())
        return 0;
    if (const std::int32_t refusal = check_reason(text(DBPN::reason)))
        return refusal;
    if (const std::int32_t refusal = is_general() ? 0 : check_register_is_open())
        return refusal;
    // A party that the reason itself brought isn't put to accept_party; one that differs from it
    // is.
    const bool has_own_party = is_invoice() && text(MOCF) != party_of_reason;
    return has_own_party ? accept_party() : 0;
}

void JournalCard::reason_changed()
{
    if (blank(DBPN::reason))
        return;
    if (!has_rows()) {  // one typed under another type gives way to the fixed one
        fill_corven_form();
        return propose_protocol();
    }
    const Reason chosen = reason();
    if (!is_general())
        propose_protocol();
    set(DBPN::vat_handling, chosen[TBCC::vat_handling]);
    // Read before the exchange below, for until then reason_of_rows still holds the former code.
    const Reason before = find_record(TBCC::by_code(reason_of_rows));
    // An item in the head outlasts a change between two reasons that both move items. One is
    // looked for only when the former moved none and the field is blank.
    if (is_invoice() && !moves_open_items(chosen))
        clear(MOAP);
    else if (is_invoice() && !moves_open_items(before) && blank(MOAP))
        set(MOAP, try_to_fill_andoc(text(MOCF)));
    fill_mogistuff();
    // The former proposals must go before the new ones come: prop_one_conto fills blank columns
    // only, so an old account left standing would keep the new one out.
    withdraw_proposals_of(std::exchange(reason_of_rows, text(DBPN::reason)));
    is_general() ? gen_contiprop(chosen) : iva_contiprop(chosen);
    if (is_general() && !moves_open_items(before))
        propose_items();
    if (is_general()) {
        propose_amounts();
        propose_money_of_bills();
    }
    pnprop_desc_agg(chosen[TBCC::row_text]);
    if (is_invoice()) {
        // Noted before the next step may clear the field, as a reason cleared there would look
        // like one that somebody had left blank.
        const bool waits_for_money = blank(DBPN::collection_reason) && is_paid_at_once(before);
        if (!blank(DBPN::collection_reason) && check_collection_reason(text(DBPN::collection_reason)) != 0)
            clear(DBPN::collection_reason);  // it did under the former reason
        enable_mocn();
        if (waits_for_money)  // as somebody has said
            clear(DBPN::collection_reason);
        follow_totals();
    }
}

// Rows count from 1 and are added up to the one asked for: row 3 of an entry with one row adds
// two. An account already there stays.
void JournalCard::prop_one_conto(const Account& column, int row, const std::string& account)
{
    if (account.empty())
        return;
    while (rows().count() < row)
        rows().add();
    if (Row& proposed = rows()[row]; proposed.blank(column)) {
        proposed.set(column, account);
        update_desc_saldo_pn(proposed);
        follow_allocations(proposed);
    }
    rows().go_to(rows()[1]);
}

// Of a reason that was the wrong one: its words, and its accounts where nothing is typed beside them. Another
// one may take another amount of the same item.
void JournalCard::withdraw_proposals_of(std::string_view code)
{
    const Reason before = find_record(TBCC::by_code(code));
    if (code == text(DBPN::reason))
        return;
    if (is_general())
        withdraw_money_of_bills();
    // The head holds the new reason by now, so reason() is the new one and code the former.
    // Amounts go before accounts, since an account beside an amount is kept.
    if (is_general() && moves_open_items(reason()))
        for (Row& row : rows())
            if (!row.blank(DBRN::open_item))
                withdraw_proposed_amounts(row);
    const auto withdraw = [this](Row& row, const Account& column, const std::string& account) {
        if (account.empty() || row[column] != account || !row.blank(DBRN::debit) || !row.blank(DBRN::credit)
            || !row.blank(DBRN::taxable))
            return;
        row.clear(column);
        update_desc_saldo_pn(row);
        follow_allocations(row);
    };
    // Row 1 pairs with place 0 of the reason's accounts; rows beyond its last place had no
    // proposal and are passed over.
    for (int number = 1; number <= std::min<int>(rows().count(), std::ssize(TBCC::CAD)); ++number) {
        Row& row = rows()[number];
        const auto place = static_cast<std::size_t>(number) - 1;
        const std::string debited = before[TBCC::CAD[place]];
        const std::string credited = before[TBCC::CAA[place]];
        if (is_general()) {
            withdraw(row, DBRN::debit_account, debited);
            withdraw(row, DBRN::credit_account, credited);
        } else {
            // An invoice row has a single account column, so the former reason's side is chosen by
            // whether it was a purchase.
            withdraw(row, line_account, is_purchase(before) ? debited : credited);
        }
    }
    // Words that somebody has changed no longer match, and stay.
    if (rows()[1][DBRN::description] == before[TBCC::row_text])
        rows()[1].clear(DBRN::description);
    if (is_invoice() && !blank(MOCF) && text(MOCF) == party_of_reason)
        withdraw_party();
}

void JournalCard::pnprop_desc_agg(const std::string& text)
{
    if (rows()[1].blank(DBRN::description))
        rows()[1].set(DBRN::description, text);
}

}
