// The foot of a document, a quote, an order or a purchase: VAT summary, stamp duty, total and due dates.
#pragma once

#include "rules/charges.h"
#include "rules/due_dates.h"
#include "rules/exchange_rates.h"
#include "rules/vat_summary.h"

namespace rules {

struct Payment {
    PaymentKind kind = PaymentKind::none;
    PaymentTerms terms;
};

// An invoice that was issued beforehand. It is taken off the totals where its VAT code is on the document.
struct Advance {
    std::string vat_code;
    LireEuro taxable;
    LireEuro vat;
    std::string account;  // where it was booked as a debt; else it is a revenue already
};

// Of goods given away only the VAT is owed; a company may still want their amounts on the document.
enum class Goods { sold, given, given_with_amounts };

struct DocumentConditions {
    DayNumber date = 0;
    std::string footer_discount;
    Expenses expenses;
    ExpenseRule expense_rule;
    std::array<Advance, 2> advances;
    bool advances_wait = false;  // for the invoice: a delivery note takes off what its own rows are worth
    // Of an order: its total stays, but nobody pays it twice at the due dates.
    LireEuro prepaid;
    LireEuro prepaid_vat;
    Goods goods = Goods::sold;
    std::optional<Payment> payment;  // without it there are no due dates
    ExchangeRates exchange;          // of the document's currency
    bool charges_stamp_duty = false;
    bool split_payment = false;  // the customer pays the VAT to the state
};

struct Totals {
    VatSummary summary;
    LireEuro taxable;
    LireEuro vat;
    LireEuro stamp_duty;
    LireEuro total;
    LireEuro advances;  // with their VAT
    LireEuro owed;      // what the customer pays to the firm: the due dates add up to it
    std::vector<Instalment> due;
};

// Refuses a ninth VAT code, and then leaves the totals as they were.
Result add_up(std::span<const TaxedRow> rows, const DocumentConditions& conditions, Totals& totals);

// What is paid apart from the total, or before it.
struct OtherPayments {
    LireEuro extra;
    bool extra_at_due_dates = false;
    LireEuro deposit;
    LireEuro on_delivery;
};

struct Collection {
    LireEuro at_due_dates;
    LireEuro at_once;
};

}

rules::Collection calcola_inscad_e_dapag(
    const rules::Payment& payment, const rules::LireEuro& total, const rules::OtherPayments& others);
