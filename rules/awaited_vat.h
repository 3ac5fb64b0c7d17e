// VAT that falls due as its invoice is paid.
#pragma once

#include "rules/decimal.h"

namespace rules {

// `part` of what `of` makes up for: as much of `whole`.
Dec share(const Dec& whole, const Dec& part, const Dec& of);
// What is wanted, up to the limit; nothing where their signs differ.
Dec no_more_than(const Dec& limit, const Dec& wanted);

// What an invoice comes to, less its credit notes, and how much of its VAT still waits for the money. Both
// are negative of a credit note.
struct AwaitedVat {
    Dec amount;
    Dec vat;
    Dec received {};  // the money that has come, less what went back, and the VAT that it has freed
    Dec freed {};

    // The VAT that a payment frees: its share, and with the last one all that is left. Money that goes back
    // takes its share along, and both are awaited again; what had come beyond the amount goes back first, and
    // takes none.
    Dec pay(const Dec& paid);
    // A credit note takes its own VAT from what waits, as far as there is any, and all of it where nothing is
    // left to pay. A debit note adds to the money.
    Dec credit(const Dec& credited, const Dec& its_vat);
    // Frees VAT without a payment to go by, never more than is left; the money is taken to follow it.
    Dec free(const Dec& wanted);
    // Payments that no entry tells any more, in one sum: the open item has their money, the invoice's card
    // their VAT. Money alone frees none: that is left to the payments of the rest.
    void begin_with(const Dec& paid, const Dec& its_vat);
    // A payment whose VAT is known, and a credit note of which it is known what it has taken.
    void receive(const Dec& paid, const Dec& its_vat);
    void credit(const Dec& credited, const Dec& its_vat, const Dec& taken);
    // The same money has moved the invoice's whole VAT from `before` to `now`: as much of this part of it
    // moves along.
    Dec follow(const AwaitedVat& before, const AwaitedVat& now);

private:
    Dec counted() const;
};

}
