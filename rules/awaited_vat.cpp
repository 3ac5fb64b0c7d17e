/*
 * Moves an invoice's VAT from waiting to freed in step with its money. pay, free and follow work
 * out how much moves and book it through receive, which leaves the sum of vat and freed as it was;
 * credit can lower that sum. Each share is taken from the state before the step, so the order of
 * payments and credit notes matters.
 */
#include "rules/awaited_vat.h"

namespace rules {

Dec share(const Dec& whole, const Dec& part, const Dec& of)
{
    const int decimals = std::max({whole.decimals(), part.decimals(), of.decimals()});
    return whole.times(part, 2 * decimals).over(of.widened(decimals + 1), decimals);
}

Dec no_more_than(const Dec& limit, const Dec& wanted)
{
    if (wanted.sign() != limit.sign())
        return {};
    return wanted.absolute().compare(limit.absolute()) < 0 ? wanted : limit;
}

// Of the money that has come. Where more went back, that is to come once more before any counts.
Dec AwaitedVat::counted() const
{
    return no_more_than(amount, received);
}

void AwaitedVat::receive(const Dec& paid, const Dec& its_vat)
{
    received = received + paid;
    vat = vat - its_vat;
    freed = freed + its_vat;
}

void AwaitedVat::begin_with(const Dec& paid, const Dec& its_vat)
{
    // A sum without VAT that covers the whole amount isn't booked: counted() would reach the
    // amount while all the VAT still waits.
    if (its_vat.sign() != 0 || paid.absolute().compare(amount.absolute()) < 0)
        receive(paid, its_vat);
}

Dec AwaitedVat::pay(const Dec& paid)
{
    const Dec before = counted();
    receive(paid, {});
    const Dec now = counted();
    const Dec moved = now - before;
    if (moved.sign() == 0 && now != amount)
        return {};
    // Of 122.00 with 22.00 VAT, a first 61.00 frees 22.00 × 61 / 122 = 11.00; the second frees
    // what is left, so no rounding stays behind. If 30.50 of that first 61.00 goes back, 11.00 ×
    // -30.50 / 61 = -5.50.
    const Dec its_vat = now == amount ? vat
        : now.sign() == 0             ? -freed
        : moved.sign() == now.sign()  ? share(vat, moved, amount - before)
                                      : share(freed, moved, before);
    receive({}, its_vat);
    return its_vat;
}

Dec AwaitedVat::credit(const Dec& credited, const Dec& its_vat)
{
    Dec taken;
    if (credited.sign() == amount.sign()) {
        const Dec left = amount - counted();
        taken = credited.absolute().compare(left.absolute()) >= 0 ? vat : no_more_than(vat, its_vat);
    }
    credit(credited, its_vat, taken);
    return taken;
}

// What it doesn't take from the VAT that waits had fallen due, with money that is to go back.
void AwaitedVat::credit(const Dec& credited, const Dec& its_vat, const Dec& taken)
{
    const Dec due = freed + taken;
    // With 22.00 freed and none waiting, a credit note with 11.00 VAT takes none, and freed falls
    // to 11.00.
    if (credited.sign() == amount.sign())
        freed = no_more_than(due, due - its_vat);
    amount = amount - credited;
    vat = vat - taken;
}

Dec AwaitedVat::follow(const AwaitedVat& before, const AwaitedVat& now)
{
    const Dec moved = before.vat - now.vat;
    const bool falls_due = moved.sign() == before.vat.sign();
    const Dec its_vat = falls_due ? share(vat, moved, before.vat) : share(freed, moved, before.freed);
    receive(now.received - before.received, its_vat);
    return its_vat;
}

Dec AwaitedVat::free(const Dec& wanted)
{
    const Dec its_vat = no_more_than(vat, wanted);
    // The money follows in proportion: 11.00 of 22.00 waiting, with 122.00 to pay, counts as 61.00
    // received. Without VAT there is nothing to divide by.
    receive(vat.sign() == 0 ? Dec() : share(amount - counted(), its_vat, vat), its_vat);
    return its_vat;
}

}
