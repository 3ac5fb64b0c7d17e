// What a document charges beside its goods: packing, transport, collection.
#pragma once

#include "rules/money.h"

#include <array>
#include <optional>

namespace rules {

// As the list of the payment terms counts them; the kinds that follow are all paid like a transfer on sight.
enum class PaymentKind {
    none = 0,
    cash,
    bank_receipt,
    draft,
    promissory_note,
    cheque,
    transfer,
    on_delivery,
    direct_debit
};

bool is_paid_by_bills(PaymentKind kind);
// The bank collects it, for a charge and with stamp duty.
bool is_collected_by_bank(PaymentKind kind);

struct Expenses {
    LireEuro packing;
    LireEuro transport;
    LireEuro collection;
    LireEuro other;

    LireEuro total() const { return sum(sum(packing, transport), sum(collection, other)); }
};

// Transport costs the charge up to the limit or, where that is 0, the percentage.
struct TransportBracket {
    LireEuro limit;
    Dec percentage;
    LireEuro charge;
};

struct Charges {
    std::array<TransportBracket, 4> transport;
    // For each instalment
    LireEuro bank_receipt;
    LireEuro draft;
    LireEuro direct_debit;
};

}

// Nothing above the last bracket.
std::optional<rules::LireEuro> get_spese_trasporto_from_scaglione(
    const rules::LireEuro& amount, const rules::Charges& charges);
// 0 for a payment that no bank collects.
rules::LireEuro fill_spese_incasso(rules::PaymentKind kind, int instalments, const rules::Charges& charges);
