// When a payee has been paid: a fee is, once the payments of its invoice reach it.
#pragma once

#include "kt4/base/date.h"
#include "rules/fee.h"

#include <optional>
#include <span>
#include <vector>

namespace rules {

// One instalment of the fee. What is withheld goes to the tax office, and not to the payee.
struct FeePart {
    Dec gross;  // below 0 where a credit note takes it from the invoice
    Dec withheld;
    DayNumber document_date = 0;
    DayNumber entered_on = 0;
};

FeePart part_of(RecordView<DBPM::Stored> fee);

struct PaymentMade {
    DayNumber date = 0;
    Dec amount;  // below 0 when it came back
    bool is_credit_note = false;
};

// The day on which the payments covered each part, in their order; 0 while they don't. `owed` is the whole
// invoice, with its VAT. A credit note is among the payments, and its part counts once all the rest is
// covered. Money that comes back undoes the payment of the same amount. Other money is what a credit note
// takes off, be that entered before or after: the payee was paid all the same.
std::vector<DayNumber> days_paid(
    std::span<const FeePart> parts, const Dec& owed, std::vector<PaymentMade> payments);

// The first part that they don't cover, where they pay some of its gross. What a credit note takes off comes
// with the last payment: until then it has paid nothing.
struct BegunPart {
    std::size_t place = 0;
    Dec gross;
    DayNumber paid_on = 0;
};
std::optional<BegunPart> begun_part(
    std::span<const FeePart> parts, const Dec& owed, std::span<const PaymentMade> payments);

// A fee without an invoice, whose payments name no open item.
struct FeeOnAccount {
    Dec net;
    DayNumber document_date = 0;
    DayNumber typed_paid_on = 0;  // by a person, without a payment: no later one pays it again
};

// The place of the payment that covered each fee. The payments come in the order of their days. Each pays the
// oldest fees that it reaches, with what is left over from those since the fee's document.
std::vector<std::optional<std::size_t>> payments_covering(
    std::span<const FeeOnAccount> oldest_first, std::span<const PaymentMade> payments);

}
