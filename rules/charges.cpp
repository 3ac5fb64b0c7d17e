/*
 * Sorts payment kinds and works out the transport and collection charges of a document. Both
 * charges come from the tables in Charges.
 */
#include "rules/charges.h"

using enum rules::PaymentKind;

bool rules::is_paid_by_bills(PaymentKind kind)
{
    return is_collected_by_bank(kind) || kind == promissory_note;
}

bool rules::is_collected_by_bank(PaymentKind kind)
{
    return kind == bank_receipt || kind == draft || kind == direct_debit;
}

std::optional<rules::LireEuro> get_spese_trasporto_from_scaglione(
    const rules::LireEuro& amount, const rules::Charges& charges)
{
    // The first bracket that reaches the amount decides, its limit included, so the limits must
    // rise.
    for (const rules::TransportBracket& bracket : charges.transport) {
        if (bracket.limit.euro.compare(amount.euro) >= 0)
            return bracket.charge != rules::LireEuro() ? bracket.charge : percent(bracket.percentage, amount);
    }
    return {};
}

rules::LireEuro fill_spese_incasso(rules::PaymentKind kind, int instalments, const rules::Charges& charges)
{
    if (!is_collected_by_bank(kind))
        return {};
    // The test above lets three kinds through; one added there would be charged as a direct debit
    // here until it has its own case.
    return amount_of(instalments,
        kind == bank_receipt ? charges.bank_receipt
            : kind == draft  ? charges.draft
                             : charges.direct_debit);
}
