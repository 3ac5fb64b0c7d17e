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

void AwaitedVat::settle(const Dec& paid, const Dec& freed)
{
    amount = amount - paid;
    vat = vat - freed;
}

Dec AwaitedVat::pay(const Dec& paid)
{
    if (paid.sign() == 0 || paid.sign() != amount.sign())
        return {};
    const Dec freed = is_covered_by(paid) ? vat : share(vat, paid, amount);
    settle(is_covered_by(paid) ? amount : paid, freed);
    return freed;
}

Dec AwaitedVat::credit(const Dec& credited, const Dec& its_vat)
{
    if (credited.sign() != amount.sign()) {
        settle(credited, {});
        return {};
    }
    const Dec freed = is_covered_by(credited) ? vat : no_more_than(vat, its_vat);
    settle(is_covered_by(credited) ? amount : credited, freed);
    return freed;
}

Dec AwaitedVat::free(const Dec& wanted)
{
    const Dec freed = no_more_than(vat, wanted);
    settle(vat.sign() == 0 ? Dec() : share(amount, freed, vat), freed);
    return freed;
}

}
