// What an invoice brings to the ledger: its amounts by VAT code and revenue account, which add up to the
// document to the cent, and its due dates, both in the currency of the books.
#pragma once

#include "rules/document_totals.h"
#include "rules/row_values.h"

namespace rules {

struct RevenueRow {
    std::string vat_code;
    std::string account;
    FiscalValues values;
};

struct ExpenseAccounts {
    std::string packing;
    std::string transport;
    std::string collection;
    std::string other;
    std::string stamp_duty;
    std::string stamp_duty_vat_code;
};

struct JournalPart {
    std::string vat_code;
    std::string account;
    LireEuro taxable;
    LireEuro vat;
    LireEuro taxable_in_currency;  // as the document has it
};

struct JournalParts {
    std::vector<JournalPart> parts;
    LireEuro owed;
    std::vector<Instalment> due;  // they add up to what is owed
    // Of a refusal: the first row, from 0, of a VAT code none of whose rows gives an amount to an account.
    std::optional<std::size_t> row_without_account;
};

JournalParts journal_parts(std::span<const RevenueRow> rows, const DocumentConditions& conditions,
    const Totals& totals, const ExpenseAccounts& accounts);

// The due dates in the currency of the books; the last takes what is left of `owed`, which is in it already.
std::vector<Instalment> converted(
    std::vector<Instalment> due, const ExchangeRates& exchange, const LireEuro& owed);

}
