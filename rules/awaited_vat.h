// VAT that falls due as its invoice is paid.
#pragma once

#include "rules/decimal.h"

namespace rules {

// `part` of what `of` makes up for: as much of `whole`.
Dec share(const Dec& whole, const Dec& part, const Dec& of);

// What an invoice still waits for: its money, and the VAT that falls due with it. Both are negative of a
// credit note.
struct AwaitedVat {
    Dec amount;
    Dec vat;
    Dec received {};  // the money that has come, and the VAT that it has freed
    Dec freed {};

    // The VAT that a payment frees: its share, and with the last one all that is left. Money that goes back
    // takes its share along: both are awaited again.
    Dec pay(const Dec& paid);
    // A credit note takes its own VAT from what waits, as far as there is any; a debit note adds to the
    // money.
    Dec credit(const Dec& credited, const Dec& its_vat);
    // Frees VAT without a payment to go by, never more than is left; the money is taken to follow it.
    Dec free(const Dec& wanted);
    // Payments that no entry tells any more, in one sum: the open item has their money, the invoice's card
    // their VAT. Money alone frees none: that is left to the payments of the rest.
    void begin_with(const Dec& paid, const Dec& its_vat);
    // A payment whose VAT is known.
    void receive(const Dec& paid, const Dec& its_vat);

private:
    Dec give_back(const Dec& paid);
    void settle(const Dec& paid, const Dec& its_vat);
    bool is_covered_by(const Dec& paid) const { return paid.absolute().compare(amount.absolute()) >= 0; }
};

}
