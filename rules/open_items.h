// What is still due of an open item, how old it is, and how long a customer takes to pay.
#pragma once

#include "rules/due_dates.h"

#include <optional>
#include <span>
#include <string_view>

namespace rules {

struct UnpaidInstalment {
    int number = 0;  // from 1
    Instalment scheduled;
    LireEuro still_due;
};

// Payments settle the first instalments, so the balance covers the last ones. What was paid too much stands
// in the first one, so that it counts before other invoices are asked for.
std::vector<UnpaidInstalment> unpaid_instalments(
    std::span<const Instalment> schedule, const LireEuro& total, const LireEuro& balance);

// Up to 30 days, up to 60, up to 90, and more.
using AmountsByAge = std::array<LireEuro, 4>;

// The days from a document to its payments, weighed by their amounts. Only settled documents count.
class PaymentDays {
public:
    struct Payment {
        Dec amount;
        int days = 0;
    };

    // Answers the document's own average; none while it is open.
    std::optional<Dec> add_document(const Dec& due, std::span<const Payment> payments);
    std::optional<Dec> average() const;

private:
    Dec weighted_days;
    Dec paid;
};

}

void add369o(const rules::LireEuro& amount, rules::AmountsByAge& amounts, int days);
// Below, at or above 0. 9 comes before 10, 10a before 10B, 7 before 007, and A10 before A9.
int numdoc_cmp(std::string_view first, std::string_view second);
