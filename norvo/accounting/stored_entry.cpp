// From an entry as a person states it to its double entry, and back.
#include "norvo/accounting/journal_entry.h"

#include "common/errors-accounting.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/accounting/bill_money.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/session/company_records.h"
#include "records/DBCF.h"

namespace norvo {

using database::other_rows;
using database::StoredEntry;
using rules::Dec;

namespace {

using Row = Record<DBRN::Stored>;
using FixedAccount = TypedField<TBXF::Stored, std::string>;

// Left as it is, it stands for no particular account and an amount of 0, for rows that post on one
// side alone.
struct Side {
    std::string account {other_rows};
    Dec amount;
};

// Builds the head and rows of one stored entry in the caller's StoredEntry. It keeps references to
// the entry, the reason and the result, so it mustn't outlive them. Amounts are handled as the
// person stated them, and turn negative for a credit note where they are written to a row or the
// head.
class Maker {
public:
    Maker(const JournalEntry& entry, const Reason& reason, StoredEntry& stored)
        : entry(entry)
        , reason(reason)
        , head(stored.head)
        , rows(stored.rows)
    {
    }

    Result make();

private:
    // Of the invoice that a credit note lowers. Under a reason that moves none it may still be written there.
    std::string named_item() const { return moves_open_items(reason) ? entry.open_item : std::string(); }

    void complete_head();
    void take_instalments();
    void general_rows();
    void apportioned_takings();
    void invoice_rows();
    void vat_line(
        const VatRow& line, const VatTerms& terms, const std::string& party, const Dec& undeductible);
    void vat_rows(const Dec& undeductible, const Dec& undeductible_of_owed);

    // The party's side is the debit of a sale and the credit of a purchase.
    Row& add(const Side& of_party, const Side& other);
    void add_vat(const Side& of_party, const Side& other);
    Dec counted(const Dec& amount) const { return head[DBPN::credit_note] ? -amount : amount; }
    std::string fixed(const FixedAccount& account);
    FixedAccount vat_account() const;

    const JournalEntry& entry;
    const Reason& reason;
    Record<DBPN::Stored>& head;
    std::vector<Row>& rows;
    // Making goes on after a failure, and a later one replaces it, so the rows are to be used only
    // if make() returns success.
    Result failure;
};

}

void Maker::complete_head()
{
    const int type = head[DBPN::type];
    const bool general = type == DBPN::general;
    // What is given back of an invoice stands in its register at once, and so frees its VAT.
    const int handling = reason[TBCC::vat_handling];
    // A credit note that names its invoice gets the collecting form of a deferring VAT handling.
    // Without a named invoice it keeps the reason's own.
    const bool credits = !general && is_credit_note(reason) && !named_item().empty();
    head.set(DBPN::vat_handling,
        credits && database::defers_vat(handling) ? database::collection_handling(handling) : handling);
    head.set(DBPN::is_invoice, type == DBPN::invoice)
        .set(DBPN::is_intra_eu, type == DBPN::intra_eu)
        .set(DBPN::is_takings, type == DBPN::takings || type == DBPN::apportioned_takings)
        .set(DBPN::sale, !general && !is_purchase(reason))
        .set(DBPN::credit_note, !general && is_credit_note(reason))
        .set(DBPN::split_payment, !general && reason[TBCC::vat_handling] == lcai::split_payment);
    // Reads the handling set above. A link to a deferred document makes sense only for an entry
    // that collects VAT, so one left from an earlier reason is dropped here.
    if (!database::collects_vat(head[DBPN::vat_handling]))
        head.set(DBPN::deferred_document, 0);
    if (general)
        head.set(DBPN::vat, head[DBPN::deferred_document] != 0 ? head[DBPN::vat] : Dec());
    else if (head.blank(DBPN::vat_register))
        head.set(DBPN::vat_register, reason[TBCC::vat_register]);
}

void Maker::take_instalments()
{
    auto instalments = entry.instalments.empty() ? instalments_by_terms(entry) : entry.instalments;
    // Brings the list to the number of places in the head. Added ones are blank and so clear what
    // the places held before; instalments beyond the last place are cut off.
    instalments.resize(DBPN::instalments.size());
    for (std::size_t i = 0; i < instalments.size(); ++i)
        head[DBPN::instalments[i]]
            .set(DBPN::Instalment::due, instalments[i].due)
            .set(DBPN::Instalment::amount, instalments[i].amount);
}

std::string Maker::fixed(const FixedAccount& account)
{
    // The missing code is still returned, blank, and the failure shows up at the end of make().
    if (fixed_codes().blank(account))
        failure = refusal::fixed_accounts_missing;
    return fixed_codes()[account];
}

Row& Maker::add(const Side& of_party, const Side& other)
{
    const bool sale = head[DBPN::sale];
    // A credit note stays on the sides of its invoice with negative amounts: a sale of 122 debits
    // the customer 122, and its credit note debits -122.
    const Side& debit = sale ? of_party : other;
    const Side& credit = sale ? other : of_party;
    return rows.emplace_back()
        .set(DBRN::debit_account, debit.account)
        .set(DBRN::credit_account, credit.account)
        .set(DBRN::debit, counted(debit.amount))
        .set(DBRN::credit, counted(credit.amount))
        .set(DBRN::sale, sale);
}

void Maker::add_vat(const Side& of_party, const Side& other)
{
    // The description is copied from the first row, which must therefore have its own before VAT
    // is added.
    add(of_party, other).set(DBRN::no_vat_line).set(DBRN::description, rows.front()[DBRN::description]);
}

Row stored_row(const GeneralRow& row)
{
    return Row()
        .set(DBRN::debit_account, row.debit_account)
        .set(DBRN::credit_account, row.credit_account)
        .set(DBRN::open_item, row.open_item)
        .set(DBRN::debit, row.debit)
        .set(DBRN::credit, row.credit)
        .set(DBRN::description, row.description);
}

// The entry belongs to the agent of the first customer or supplier that it names.
void Maker::general_rows()
{
    for (const GeneralRow& row : entry.rows) {
        rows.push_back(stored_row(row).set(DBRN::bill, row.bill));
        if (row.open_item.empty() || !collects_bills(row.debit_account, row.credit_account))
            continue;
        // On success the Result's code is the number of the invoice, not a status.
        const Result invoice = invoice_of_bill(row.open_item, entry.number());
        if (invoice.ok())
            rows.back().set(DBRN::deferred_document, invoice.code);
        else
            failure = invoice;
    }
    if (entry.rows.empty())
        return;
    // Just the first row is looked at, its debit account before its credit account. If neither is
    // a customer or supplier, the agent in the head stays.
    const GeneralRow& first = entry.rows.front();
    const std::string& party
        = database::is_party(first.debit_account) ? first.debit_account : first.credit_account;
    if (database::is_party(party))
        head.set(DBPN::agent, find_record(DBCF::by_code(party))[DBCF::CFAG]);
}

void Maker::apportioned_takings()
{
    // Of the lines stated just the first is used, and a missing one counts as 0. The amount is
    // stored undivided as the taxable, with no VAT in the head.
    const VatRow line = entry.vat_rows.empty() ? VatRow() : entry.vat_rows.front();
    if (reason.blank(TBCC::CAA[0]))
        failure = refusal::account_needed;
    head.set(DBPN::taxable, line.taxable).set(DBPN::vat, Dec());
    add({fixed(TBXF::takings_cash), line.taxable}, {reason[TBCC::CAA[0]], line.taxable})
        .set(DBRN::taxable, line.taxable)
        .set(DBRN::description, line.description);
}

void Maker::vat_line(
    const VatRow& line, const VatTerms& terms, const std::string& party, const Dec& undeductible)
{
    const bool paired = database::has_party_in_every_line(head);
    // The cost takes the VAT that can't be deducted: 100 with 11 undeductible posts 111. Amounts
    // go in as stated, because add() turns the sign itself and doing it here too would cancel it
    // out.
    Row& row = add(paired ? Side {party, line.taxable} : Side(), {line.account, line.taxable + undeductible});
    const Dec in_currency = counted(line.taxable_in_currency);
    row.set(DBRN::vat_code, line.vat_code)
        .set(DBRN::description, line.description)
        .set(DBRN::taxable, counted(line.taxable))
        .set(DBRN::vat, counted(line.vat))
        .set(DBRN::taxable_in_currency, in_currency)
        .set(DBRN::converted_at, line.converted_at)
        .set(head[DBPN::sale] ? DBRN::credit_in_currency : DBRN::debit_in_currency, in_currency);
    // The terms stay on the row, and vat_row reads them from there when the entry is taken back.
    keep_vat_terms(row, terms);
    // The head's totals grow line by line, so invoice_rows sets them to 0 first.
    head.add(DBPN::taxable, counted(line.taxable)).add(DBPN::vat, counted(line.vat));
}

FixedAccount Maker::vat_account() const
{
    const bool sale = head[DBPN::sale];
    // Without a fixed account for deferred VAT, it goes to the same account as ordinary VAT.
    if (database::defers_vat(head[DBPN::vat_handling]) && !fixed_codes().blank(TBXF::deferred_vat))
        return TBXF::deferred_vat;
    if (head[DBPN::is_takings])
        return TBXF::takings_vat;
    if (head[DBPN::is_intra_eu])
        return sale ? TBXF::intra_eu_sales_vat : TBXF::intra_eu_purchases_vat;
    return sale ? TBXF::sales_vat : TBXF::purchases_vat;
}

// VAT that doesn't go through the party has another on its side; a mirror in the sales register brings the
// fixed customers back to zero.
void Maker::vat_rows(const Dec& undeductible, const Dec& undeductible_of_owed)
{
    const Dec owed = vat_owed(entry);
    // The head's VAT is already negative for a credit note; counted() brings it back to the stated
    // sign, which vat_owed uses. `rest` is the VAT that the party isn't charged.
    const Dec rest = counted(head[DBPN::vat]) - owed;
    // A purchase of 100 with VAT 22, of which 11 is undeductible, credits the supplier 122 and
    // debits 111 to the cost and 11 here.
    if (const Dec deductible = owed - undeductible_of_owed; deductible.sign() != 0)
        add_vat({}, {fixed(vat_account()), deductible});
    if (rest.sign() == 0)
        return;
    const FixedAccount holder = head[DBPN::split_payment] ? TBXF::split_payment_vat
        : head[DBPN::is_intra_eu]                         ? TBXF::intra_eu_customer
        : head[DBPN::vat_handling] == lcai::self_invoice  ? TBXF::self_invoice_customer
                                                          : TBXF::reverse_charge_customer;
    // If the same 22 is reverse charge, the supplier has 100 and the holder 22 on the credit side,
    // against 111 of cost and 11 of VAT. Only the undeductible part not already taken off above is
    // subtracted.
    add_vat({fixed(holder), rest}, {fixed(vat_account()), rest - (undeductible - undeductible_of_owed)});
}

void Maker::invoice_rows()
{
    const std::string party = head[DBPN::is_takings] ? fixed(TBXF::takings_cash)
        : entry.party.empty()                        ? std::string(other_rows)
                                                     : entry.party;
    head.set(DBPN::taxable, Dec()).set(DBPN::vat, Dec());
    const bool paired = database::has_party_in_every_line(head);
    // Guarantees a first row, on which the code below relies. Where the party stands in every
    // line, it is added only if there are no lines, and marked so that it isn't taken for one.
    if (!paired || entry.vat_rows.empty())
        add({party, taxable_of(entry) + vat_owed(entry)}, {}).set(DBRN::no_vat_line, paired);
    Dec undeductible;
    Dec undeductible_of_owed;
    for (const VatRow& line : entry.vat_rows) {
        const VatTerms terms = line.terms();
        const Dec part = head[DBPN::sale] ? Dec() : Indeducibile(terms, line.vat);
        undeductible = undeductible + part;
        // An entry made of this line alone tells whether its VAT is owed to the party, since under
        // some reasons that depends on the VAT code.
        if (part.sign() != 0 && vat_owed({.head = head, .vat_rows = {line}}).sign() != 0)
            undeductible_of_owed = undeductible_of_owed + part;
        vat_line(line, terms, party, part);
    }
    rows.front().set(DBRN::open_item, named_item());
    // Done after the loop, when the totals are complete, and before vat_rows, which copies this
    // description. By then the second row, if there is one, is still the first VAT line.
    if (!paired)
        rows.front()
            .set(DBRN::taxable, head[DBPN::taxable])
            .set(DBRN::vat, head[DBPN::vat])
            .set(DBRN::description, rows.size() > 1 ? rows[1][DBRN::description] : std::string());
    vat_rows(undeductible, undeductible_of_owed);
    take_instalments();
}

Result Maker::make()
{
    head = entry.head;
    rows.clear();
    // Comes first: the rows depend on the flags of sale, credit note and split payment that it
    // sets.
    complete_head();
    if (head[DBPN::type] == DBPN::general)
        general_rows();
    else if (head[DBPN::type] == DBPN::apportioned_takings)
        apportioned_takings();
    else
        invoice_rows();
    return failure;
}

// An entry whose figures stay has its VAT where it was posted, though the fixed codes name other accounts by
// now. With others it still meets its mirror on the customer of then.
static void keep_fixed_accounts(StoredEntry& entry)
{
    StoredEntry before;
    // A new reason can post to other accounts, so the rows of the stored entry are followed only
    // under the same one.
    if (!read_card(entry.number(), before).ok() || before.head[DBPN::reason] != entry.head[DBPN::reason])
        return;
    // The lines between them may be more by now, or fewer.
    const auto fixed_rows = [](StoredEntry& of) {
        // The VAT postings, without rows linked to a deferred document, and the cash row of
        // takings.
        std::vector<Row*> rows;
        for (Row& row : of.rows)
            if ((row[DBRN::no_vat_line] && row[DBRN::deferred_document] == 0)
                || (&row == &of.rows.front() && of.head[DBPN::is_takings]))
                rows.push_back(&row);
        return rows;
    };
    const std::vector<Row*> rows_before = fixed_rows(before);
    const std::vector<Row*> rows = fixed_rows(entry);
    // Rows are matched by their order alone, so with different counts there is no telling which
    // belongs to which.
    if (rows_before.size() != rows.size())
        return;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const Row& was = *rows_before[i];
        Row& row = *rows[i];
        const auto is_party_in = [&](const auto& side) {
            return database::is_party(was[side]) && database::is_party(row[side]);
        };
        // A customer or supplier on the same side before and now, outside the first row, is the
        // fixed party that a mirror brings back to zero.
        const bool meets_mirror = &row != &entry.rows.front()
            && (is_party_in(DBRN::debit_account) || is_party_in(DBRN::credit_account));
        // VAT of 22 that is still 22 keeps its old accounts; if it is now 44, it takes today's,
        // unless the row meets a mirror.
        if (was[DBRN::no_vat_line] == row[DBRN::no_vat_line]
            && (meets_mirror
                || (was[DBRN::debit] == row[DBRN::debit] && was[DBRN::credit] == row[DBRN::credit])))
            row.set(DBRN::debit_account, was[DBRN::debit_account])
                .set(DBRN::credit_account, was[DBRN::credit_account]);
    }
}

Result to_stored(const JournalEntry& entry, StoredEntry& stored)
{
    const auto reason = find_record(TBCC::by_code(entry.head[DBPN::reason]));
    if (reason.failed())
        return reason.result;
    if (!reason || !suits_entry(reason, entry.head[DBPN::type]))
        return refusal::unsuitable_reason;
    // The fixed codes are refreshed before the Maker takes accounts from them.
    if (const Result read = ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes); !read.ok())
        return read;
    const Result made = Maker(entry, reason, stored).make();
    // An entry without a number isn't stored yet, so there are no earlier accounts to keep.
    if (made.ok() && entry.number() != 0)
        keep_fixed_accounts(stored);
    return made;
}

// ---- Back

static VatRow vat_row(const Row& row, database::EntryHead head)
{
    // Undoes the sign that Maker gave to a credit note: -100 in the row is stated as 100 again.
    const auto stated = [&](const Dec& amount) { return head[DBPN::credit_note] ? -amount : amount; };
    // The VAT is taken whole from its own field. The undeductible part inside the posted amount
    // isn't read, as it is worked out anew from the terms.
    return {row[head[DBPN::sale] ? DBRN::credit_account : DBRN::debit_account], stated(row[DBRN::taxable]),
        row[DBRN::vat_code], stated(row[DBRN::vat]), stated(row[DBRN::taxable_in_currency]),
        row[DBRN::description], vat_terms(row), row[DBRN::converted_at]};
}

JournalEntry from_stored(const StoredEntry& stored)
{
    JournalEntry entry {.head = stored.head, .party = database::party_of(stored)};
    const int type = stored.head[DBPN::type];
    // Starts at 1 if the party has a row of its own, else at 0. The VAT postings are passed over
    // through their mark, since to_stored makes them again.
    for (std::size_t i = database::has_row_of_party(stored.head); i < stored.rows.size(); ++i) {
        const Row& row = stored.rows[i];
        if (row[DBRN::no_vat_line])
            continue;
        if (type == DBPN::general)
            entry.rows.push_back({row[DBRN::debit_account], row[DBRN::credit_account], row[DBRN::open_item],
                row[DBRN::debit], row[DBRN::credit], row[DBRN::description], row[DBRN::bill]});
        else
            entry.vat_rows.push_back(vat_row(row, stored.head));
    }
    if (type != DBPN::general && !stored.rows.empty())
        entry.open_item = stored.rows.front()[DBRN::open_item];
    for (const auto& place : DBPN::instalments)
        if (const auto instalment = stored.head[place]; instalment[DBPN::Instalment::due] != 0)
            entry.instalments.push_back(
                {instalment[DBPN::Instalment::due], instalment[DBPN::Instalment::amount]});
    return entry;
}

}
