// A journal entry as a person states it, without a window. Writing one posts it: balances, open items,
// deferred VAT and the register's protocol follow.
//
//     JournalEntry entry = new_entry(DBPN::invoice, "FV", date);
//     entry.party = "C00001";
//     entry.head.set(DBPN::document, "12").set(DBPN::terms, "BB30");
//     entry.vat_rows.push_back({.account = "40.01.001", .taxable = 100, .vat_code = "22", .vat = 22});
//     const Result number = write_entry(entry);
#pragma once

#include "database/entry_facts.h"
#include "norvo/accounting/vat_terms.h"
#include "rules/due_dates.h"

#include <functional>
#include <optional>

namespace norvo {

struct GeneralRow {
    std::string debit_account;
    std::string credit_account;
    // database::item_reference(); without one a payment is on account. Where bills are collected, that of the
    // invoice whose VAT waits for them
    std::string open_item;
    rules::Dec debit;
    rules::Dec credit;
    std::string description;
    std::int32_t bill = 0;  // whose money it is, when its mark as paid or unpaid has moved the item already
};

// Amounts are positive on a credit note too: its reason says what it is.
struct VatRow {
    std::string account;
    rules::Dec taxable;
    std::string vat_code;
    rules::Dec vat;
    rules::Dec taxable_in_currency;  // of an intra-EU entry
    std::string description;
    std::optional<VatTerms> posted_with;  // of a stored row; they hold as long as it keeps its code
    rules::Dec converted_at;              // the rate between both amounts; 0: nobody knows

    VatTerms terms() const
    {
        return posted_with && posted_with->code == vat_code ? *posted_with : vat_terms(vat_code);
    }
};

struct JournalEntry {
    // Totals, the kind of VAT and what the flags say of the reason are worked out when it is written. Without
    // a register it gets its reason's, without a protocol the register's next.
    Record<DBPN::Stored> head;
    std::vector<GeneralRow> rows;  // of a general entry

    // Of all other types. Apportioned takings have one row, with only an amount and a description.
    std::string party;
    std::string open_item;  // that it raises or lowers, when its reason says so
    std::vector<VatRow> vat_rows;
    std::vector<rules::Instalment> instalments;  // none: as its terms give them

    std::int32_t number() const { return head[DBPN::number]; }  // 0 until it is written
};

// In the fiscal year that the session works on; the document has the same date.
JournalEntry new_entry(int type, std::string_view reason, DayNumber date);

Result read_entry(std::int32_t number, JournalEntry& entry);
Result check_entry(const JournalEntry& entry);  // what write_entry would answer
// Answers the number; the entry comes back as it was stored. One with a number takes the place of the stored
// one, whatever that says by now. ZRTDeleteArc deletes one.
Result write_entry(JournalEntry& entry);
// For a job that means a part of a stored entry: `change` gets it as it is now, and it is posted anew.
Result change_entry(std::int32_t number, const std::function<void(JournalEntry&)>& change);
// Notes in a stored entry what has been made of it: only these bits change, and nothing is posted.
Result mark_entry(std::int32_t number, std::initializer_list<std::pair<Bit<DBPN::Stored>, bool>> marks);

// ---- Its figures

rules::Dec imbalance_of(const JournalEntry& entry);  // of a general one: debit less credit
rules::Dec taxable_of(const JournalEntry& entry);
rules::Dec vat_of(const JournalEntry& entry);
// Without what its party isn't paid or doesn't pay: reverse charge, intra-EU purchases, split payment.
rules::Dec vat_owed(const JournalEntry& entry);
std::vector<rules::Instalment> instalments_by_terms(const JournalEntry& entry);
// A row of takings, from the amount with its VAT.
VatRow takings_row(std::string account, const rules::Dec& amount, std::string vat_code);

// ---- As the archive has it: see database/entry_facts.h

Result to_stored(const JournalEntry& entry, database::StoredEntry& stored);
Record<DBRN::Stored> stored_row(const GeneralRow& row);  // but for its bill
JournalEntry from_stored(const database::StoredEntry& stored);

}
