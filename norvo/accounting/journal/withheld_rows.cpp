// What other rows have left of an item, and how much of that is for a payee and how much for the tax office.
#include "database/item_rows.h"
#include "database/records.h"
#include "norvo/accounting/journal/general_rows.h"
#include "rules/money.h"

namespace norvo {

using namespace journal;
using DBRN::credit, DBRN::credit_account, DBRN::debit, DBRN::debit_account, DBRN::open_item;

// What the stored entry has moved, its rows tell as they are now.
Record<DBPA::Stored> JournalCard::without_entry(RecordView<DBPA::Stored> item, std::int32_t entry)
{
    rules::Dec balance = in_account_currency(item[DBPA::balance]);
    if (entry != 0)
        for (const auto& row : scan(DBRP::by_item(item[DBPA::number])))
            if (row[DBRP::entry] == entry && (row[DBRP::bill] == 0 || database::is_named_by_mark(row)))
                balance = balance - database::raised_by_row(row);
    return Record<DBPA::Stored>(item).set(DBPA::balance, rules::in_both(balance));
}

// By the entry's other rows as they are now.
rules::Dec JournalCard::left_of_item(const Row& row, RecordView<DBPA::Stored> item) const
{
    const std::string reference = reference_of(item);
    const bool was_moved
        = std::ranges::find(as_read.rows, reference, &GeneralRow::open_item) != as_read.rows.end();
    const auto balance
        = was_moved ? without_entry(item, stored_number())[DBPA::balance] : item[DBPA::balance];
    return in_account_currency(balance) + moved_by_other_rows(row, item[DBPA::party], item);
}

// Where the row takes what is withheld from a payee; nowhere if it is her own money. Under a reason that
// moves no items that may stand in a row of its own.
std::string JournalCard::withholding_account(const Row& row) const
{
    const std::string payee = row[debit_account];
    if (carries_withholding(payee, row[credit_account]))
        return row[credit_account];
    if (!allowed(open_item) && stands_alone(row, debit_account))
        for (const Row& other : rows())
            if (stands_alone(other, credit_account) && carries_withholding(payee, other[credit_account]))
                return other[credit_account];
    return {};
}

JournalCard::PayeesPart JournalCard::payees_part(
    const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const
{
    const std::string party = item[DBPA::party];
    const std::string reference = reference_of(item);
    const std::int32_t stored = stored_number();
    const auto open = without_entry(item, stored);
    PayeesPart left {.withheld = fees.withheld_from(item),
        .balance = in_account_currency(open[DBPA::balance]),
        .moved = moved_by_other_rows(row, party, item)};
    left.waits = still_withheld(open, left.withheld, stored);
    left.for_row = withheld_for(withholding_account(row), left.withheld);
    for (const Row& other : rows())
        if (other.number() != row.number() && other[debit_account] == party && other[open_item] == reference
            && is_withheld(other[credit_account], other[credit], left.withheld))
            left.carried = left.carried + other[credit];
    return left;
}

// What is withheld from a payee isn't for her, though she may get it. How much of it still waits is only
// asked where that decides.
bool JournalCard::leaves_to_party(
    const Row& row, RecordView<DBPA::Stored> item, const rules::Dec& amount, const FeesOfParty& fees) const
{
    const rules::Dec left = left_of_item(row, item);
    if (left.sign() <= 0 || amount.compare(left) >= 0)
        return left == amount;
    const rules::Dec withheld = fees.withheld_from(item).left;
    if (withheld.sign() <= 0 || amount.compare(left - withheld) < 0)
        return false;
    return left - payees_part(row, item, fees).to_carry() == amount;
}

bool JournalCard::owes_withholding_alone(
    const Row& row, RecordView<DBPA::Stored> item, const FeesOfParty& fees) const
{
    return left_of_item(row, item).sign() > 0 && leaves_to_party(row, item, {}, fees);
}

// The one that withholds as much as is typed, or else that the row names; or the oldest, first of those whose
// payee has had hers.
std::string JournalCard::item_with_withholding(const Row& row) const
{
    using Place = std::tuple<bool, bool, bool, DayNumber, std::string>;
    const FeesOfParty fees(row[debit_account]);
    const auto place_of = [&](const auto& item, bool has_amount, bool is_for_tax_office) {
        const std::string reference = reference_of(item);
        return Place(!has_amount, reference != row[open_item], !is_for_tax_office, item[DBPA::document_date],
            reference);
    };
    std::map<Place, Record<DBPA::Stored>> items;  // where each stands if all that it withholds still waits
    for (const auto& item : scan(DBPA::by_document(row[debit_account]))) {
        const rules::Dec left = left_of_item(row, item);
        const rules::Dec withheld = fees.withheld_from(item).left;
        if (left.sign() > 0 && withheld.sign() > 0)
            items.emplace(place_of(item, !row.blank(debit) && row[debit].compare(withheld) <= 0,
                              left.compare(withheld) <= 0),
                item);
    }
    std::set<Place> found;
    for (const auto& [best, item] : items) {
        if (!found.empty() && *found.begin() < best)
            break;
        const PayeesPart left = payees_part(row, item, fees);
        if (const rules::Dec own = left.to_carry_by_row(); own.sign() > 0)
            found.insert(place_of(item, own == row[debit], left.is_for_tax_office()));
    }
    return found.empty() ? "" : std::get<std::string>(*found.begin());
}

// Where nobody can type the item, the amount tells it.
void JournalCard::follow_withholding(Row& row)
{
    if (!allowed(open_item) && !withholding_account(row).empty())
        row.set(open_item, item_with_withholding(row));
}

// A row may carry what was withheld from several invoices: each of them gets a row.
void JournalCard::share_withholdings()
{
    for (Row& row : rows()) {
        const auto item = find_record(database::item_key(row[debit_account], row[open_item]));
        if (!item || row[debit] != row[credit] || withholding_account(row).empty())
            continue;
        const rules::Dec whole = row[debit];
        const rules::Dec own = payees_part(row, item, FeesOfParty(row[debit_account])).to_carry_by_row();
        if (own.sign() <= 0 || whole.compare(own) <= 0)
            continue;
        Row& next = rows().insert(row.number() + 1);
        next.assign(row.record<DBRN::Stored>().bytes());
        for (const auto& side : {debit, credit}) {
            row.set(side, own);
            next.set(side, whole - own);
        }
        next.set(open_item, item_with_withholding(next));
        update_desc_saldo_pn(next);
        if (!next.blank(open_item))
            continue;
        rows().remove(next);
        row.set(debit, whole);
        row.set(credit, whole);
    }
}

}
