/*
 * Turns journal entries into their stored form and back, and works out their figures. Reading,
 * checking and writing go through to_stored or from_stored and the card functions, while
 * mark_entry stores just the head in a transaction of its own. The caller's entry is replaced
 * after success; a failure leaves it as it was.
 */
#include "norvo/accounting/journal_entry.h"

#include "common/lists.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/accounting/reasons.h"
#include "norvo/trade/table_values.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "rules/vat.h"

namespace norvo {

using rules::Dec;

JournalEntry new_entry(int type, std::string_view reason, DayNumber date)
{
    JournalEntry entry;
    entry.head.set(DBPN::type, type)
        .set(DBPN::reason, reason)
        .set(DBPN::date, date)
        .set(DBPN::document_date, date)
        .set(DBPN::paid, false)
        .set(DBPN::of_earlier_years, false)
        .set(DBPN::previous_year, rules::settings().works_on_previous_year);
    return entry;
}

Result read_entry(std::int32_t number, JournalEntry& entry)
{
    database::StoredEntry stored;
    const Result read = read_card(number, stored);
    if (read.ok())
        entry = from_stored(stored);
    return read;
}

Result check_entry(const JournalEntry& entry)
{
    database::StoredEntry stored;
    const Result made = to_stored(entry, stored);
    // An entry that can't be converted answers with that failure and doesn't reach check_card.
    return made.ok() ? check_card(stored) : made;
}

Result write_entry(JournalEntry& entry)
{
    database::StoredEntry stored;
    if (const Result made = to_stored(entry, stored); !made.ok())
        return made;
    if (const std::int32_t number = stored.number()) {
        // The new contents replace the stored ones whole, so the entry must be complete. A job
        // that knows a part of it uses change_entry.
        const Result changed = change_card<DBPN::Stored, DBRN::Stored>(
            number, [&](auto& before) { return before = stored, 0; }, &stored);
        if (changed.ok())
            entry = from_stored(stored);
        return changed;
    }
    const Result added = add_card(stored);
    // The entry takes over its new number here, so writing it a second time changes it instead of
    // adding another.
    if (added.ok())
        entry = from_stored(stored);
    return added;
}

Result change_entry(std::int32_t number, const std::function<void(JournalEntry&)>& change)
{
    return change_card<DBPN::Stored, DBRN::Stored>(number, [&](auto& stored) {
        // The entry is built from what change_card hands over, not from an earlier reading.
        // `change` can't refuse by itself; a failing to_stored does.
        JournalEntry entry = from_stored(stored);
        change(entry);
        const Result made = to_stored(entry, stored);
        return made.ok() ? Result() : made;
    });
}

Result mark_entry(std::int32_t number, std::initializer_list<std::pair<Bit<DBPN::Stored>, bool>> marks)
{
    Transaction transaction;
    auto head = find_record(DBPN::by_number(number));
    if (!head)
        return head.result;
    for (const auto& [bit, on] : marks)
        head.set(bit, on);
    const Result stored = store_record(head);
    // A head that couldn't be stored returns without a commit.
    return stored.ok() ? transaction.commit() : stored;
}

Dec taxable_of(const JournalEntry& entry)
{
    Dec sum;
    for (const VatRow& row : entry.vat_rows)
        sum = sum + row.taxable;
    return sum;
}

Dec vat_of(const JournalEntry& entry)
{
    Dec sum;
    for (const VatRow& row : entry.vat_rows)
        sum = sum + row.vat;
    return sum;
}

Dec imbalance_of(const JournalEntry& entry)
{
    Dec sum;
    // A row may have both sides: 100 in debit and 60 in credit count as 40. A balanced entry gives
    // 0.
    for (const GeneralRow& row : entry.rows)
        sum = sum + row.debit - row.credit;
    return sum;
}

Dec vat_owed(const JournalEntry& entry)
{
    const auto reason = find_record(TBCC::by_code(entry.head[DBPN::reason]));
    const int handling = reason[TBCC::vat_handling];
    const bool purchase = is_purchase(reason);
    if (!owes_vat(reason) || (purchase && entry.head[DBPN::type] == DBPN::intra_eu))
        return {};
    Dec sum;
    // Where the code decides on reverse charge, rows are judged singly: of a purchase with VAT of
    // 22 on an ordinary code and 10 on a reversed one, 22 is owed.
    for (const VatRow& row : entry.vat_rows)
        if (!purchase || handling != lcai::reverse_charge_by_code || !row.terms().reverse_charge)
            sum = sum + row.vat;
    return sum;
}

std::vector<rules::Instalment> instalments_by_terms(const JournalEntry& entry)
{
    std::vector<rules::Instalment> instalments;
    // The VAT is what is owed, not the sum of the rows, so that nobody gets an instalment for VAT
    // under reverse charge. Terms that aren't found give no instalments.
    if (const auto terms = find_record(TBPG::by_code(entry.head[DBPN::terms])))
        ignore(xx_fill_scadenze(database::document_date_of(entry.head), rules::in_both(taxable_of(entry)),
                   rules::in_both(vat_owed(entry)), terms, instalments, rules::settings().due_day),
            "it answers how many they are");
    return instalments;
}

VatRow takings_row(std::string account, const Dec& amount, std::string vat_code)
{
    const Dec rate = find_record(TBAI::by_code(vat_code))[TBAI::rate];
    // The VAT is rounded first and the taxable part is the remainder: 10.00 at 22% gives 1.80 and
    // 8.20, which make 10.00 again.
    const Dec vat = rules::vat_within(rate, amount, get_valuta_di_conto());
    return {std::move(account), amount - vat, std::move(vat_code), vat};
}

}
