// The page of an invoice's instalments. They follow its terms and its totals; terms that name their days one
// by one let a person change them, and a new one is what the others leave.
#include "common/journal.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/journal/journal_card.h"
#include "records/TBPG.h"

namespace norvo {

using namespace journal;

// A changed day, a changed amount or a removed row sets instalments_typed, and only then does the
// closing rule take the table as agreed. Filling the table from the terms leaves the flag false.
void JournalCard::instalment_rules()
{
    RowRules& r = rows_of(SCDT).rules;
    const auto by_hand = [this](Row&) {
        instalments_typed = true;
        return 0;
    };
    r.changed(SCDT, [this](Row& row) {
        // Signs are compared so that a negative total works too. Of 1,000 with 600 and 300 placed,
        // 100 is left and goes to the new row; with 1,100 placed the rest is -100, and the row
        // stays without an amount.
        const bool leaves_some
            = in_account_currency((*this)[PASB]).sign() == in_account_currency((*this)[PAIM]).sign();
        if (row.blank(SCIM) && leaves_some)  // else one of the others is too much
            row.set(SCIM, (*this)[PASB]);
        return 0;
    });
    r.changed(SCDT, by_hand).changed(SCIM, by_hand).removing(by_hand).clears(SCDT);
    r.after_change([this] {
        scadw_calc_sbil();
        if (instalments_typed)
            agree_to_instalments();
    });
}

std::vector<rules::Instalment> JournalCard::instalments() const
{
    std::vector<rules::Instalment> list;
    for (const Row& row : rows_of(SCDT))
        list.push_back({row[SCDT], row[SCIM]});
    return list;
}

void JournalCard::enable_scadbutt(bool editable)
{
    Rows& table = rows_of(SCDT);
    const std::int32_t reason = editable ? 0 : refusal::instalments_follow_terms;
    for (Row& row : table)
        row.lock(reason);
    table.lock(reason);
}

void JournalCard::show_instalments(const std::vector<rules::Instalment>& list, const JournalEntry& stated)
{
    Rows& table = rows_of(SCDT);
    const auto terms = find_record(TBPG::by_code((*this)[DBPN::terms]));
    table.clear();
    for (const rules::Instalment& instalment : list) {
        Row& row = table.add();
        row.set(SCDT, instalment.due);
        row.set(SCIM, instalment.amount);
        row.set(DBPN::DUES::SCPG, terms[TBPG::CPDE]);
    }
    // Comes after the filling, because it locks or frees the rows that are there as well as the
    // table.
    enable_scadbutt(terms[TBPG::CPTI] == lcpt::one_by_one);
    // Set before scadw_calc_sbil, which takes the total from here; follow_totals compares with it
    // to tell whether the list is out of date.
    instalments_of = {taxable_of(stated), vat_owed(stated)};
    instalments_typed = false;
    scadw_calc_sbil();
}

void JournalCard::pn_fill_scadenze(const JournalEntry& read)
{
    show_instalments(read.instalments, read);
    agree_to_instalments();
}

void JournalCard::agree_to_instalments()
{
    agreement = {database::document_date_of(head()), instalments(), rules::in_both(instalments_of.second)};
}

void JournalCard::scadenze2form(const JournalEntry& stated)
{
    std::vector<rules::Instalment> list = instalments_by_terms(stated);
    // The agreement isn't renewed afterwards, so the next recalculation starts again from what was
    // last read or typed, not from this result.
    rules::keep_typed(list, agreement.instalments, agreement.document_date,
        payment_terms(find_record(TBPG::by_code(stated.head[DBPN::terms])).bytes()), agreement.vat);
    show_instalments(list, stated);
}

// The totals serve for all rows, unless each row's code says whether its VAT is owed.
JournalEntry JournalCard::totals() const
{
    if (reason()[TBCC::vat_handling] == lcai::reverse_charge_by_code)
        return entry();
    JournalEntry summed {.head = head()};
    summed.vat_rows = {{.taxable = (*this)[DBPN::taxable], .vat = (*this)[DBPN::vat]}};
    return summed;
}

void JournalCard::follow_totals()
{
    const JournalEntry summed = totals();
    // Both parts are compared, not their sum: 100 and 22 becoming 110 and 12 still makes 122, but
    // the list is built anew. New terms with the same totals don't show here.
    if (instalments_of != std::pair(taxable_of(summed), vat_owed(summed)))
        scadenze2form(summed);
}

void JournalCard::scadw_calc_sbil()
{
    const rules::Dec total = instalments_of.first + instalments_of.second;
    // Of 1,220, two instalments of 400 leave 420; three of 500 leave -280.
    rules::Dec rest = total;
    for (const rules::Instalment& instalment : instalments())
        rest = rest - in_account_currency(instalment.amount);
    set(PAIM, rules::in_both(total));
    set(PASB, rules::in_both(rest));
}

}
