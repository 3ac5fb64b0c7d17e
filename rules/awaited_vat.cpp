#include "rules/awaited_vat.h"

namespace rules {

Dec share(const Dec& whole, const Dec& part, const Dec& of)
{
    const int decimals = std::max({whole.decimals(), part.decimals(), of.decimals()});
    return whole.times(part, 2 * decimals).over(of.widened(decimals + 1), decimals);
}

static Dec no_more_than(const Dec& limit, const Dec& wanted)
{
    if (wanted.sign() != limit.sign())
        return {};
    return wanted.absolute().compare(limit.absolute()) < 0 ? wanted : limit;
}

void AwaitedVat::settle(const Dec& paid, const Dec& its_vat)
{
    amount = amount - paid;
    vat = vat - its_vat;
}

void AwaitedVat::receive(const Dec& paid, const Dec& its_vat)
{
    settle(paid, its_vat);
    received = received + paid;
    freed = freed + its_vat;
}

void AwaitedVat::begin_with(const Dec& paid, const Dec& its_vat)
{
    if (its_vat.sign() != 0)
        receive(paid, its_vat);
    else if (!is_covered_by(paid))
        amount = amount - paid;
}

Dec AwaitedVat::give_back(const Dec& paid)
{
    const Dec back = no_more_than(received, paid);
    if (back.sign() == 0)
        return {};
    const Dec its_vat = back.compare(received) == 0 ? freed : share(freed, back, received);
    receive(-back, -its_vat);
    return -its_vat;
}

// What is paid beyond the amount makes it negative: that is the first to go back, and frees nothing.
Dec AwaitedVat::pay(const Dec& paid)
{
    const Dec due = no_more_than(amount, paid);
    Dec its_vat;
    if (due.sign() != 0) {
        its_vat = is_covered_by(paid) ? vat : share(vat, due, amount);
        if (due.sign() == -received.sign())
            settle(due, its_vat);
        else
            receive(due, its_vat);
    }
    const Dec beyond = paid - due;
    if (beyond.sign() == received.sign())
        amount = amount - beyond;
    else
        its_vat = its_vat + give_back(-beyond);
    return its_vat;
}

Dec AwaitedVat::credit(const Dec& credited, const Dec& own_vat)
{
    if (credited.sign() != amount.sign()) {
        settle(credited, {});
        return {};
    }
    const Dec taken = is_covered_by(credited) ? vat : no_more_than(vat, own_vat);
    settle(is_covered_by(credited) ? amount : credited, taken);
    return taken;
}

Dec AwaitedVat::free(const Dec& wanted)
{
    const Dec its_vat = no_more_than(vat, wanted);
    receive(vat.sign() == 0 ? Dec() : share(amount, its_vat, vat), its_vat);
    return its_vat;
}

}
