#include "rules/withheld_shares.h"

#include "rules/awaited_vat.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <utility>

namespace rules {

static bool is_about(const Dec& one, const Dec& other, std::size_t cents = 1)
{
    return (one - other).absolute().compare(Dec(static_cast<std::int64_t>(cents), 2)) <= 0;
}

// All of it, halves, thirds or quarters, as people pay.
static bool is_plain_part(const Dec& part, const Dec& whole)
{
    if (part.sign() <= 0)
        return false;
    for (std::int64_t parts = 1; parts <= 4; ++parts)
        for (std::int64_t some = 1; some <= parts; ++some)
            if (is_about(share(whole, some, parts), part))
                return true;
    return false;
}

// The places of some amounts that make up the sum; of the first dozen, since each doubles the choices.
static std::vector<std::size_t> that_add_up(const std::vector<Dec>& amounts, const Dec& sum)
{
    std::vector<std::pair<Dec, std::vector<std::size_t>>> choices {{Dec(), {}}};
    for (std::size_t place = 0; place < std::min<std::size_t>(amounts.size(), 12); ++place)
        for (std::size_t i = choices.size(); i-- > 0;) {
            const Dec more = choices[i].first + amounts[place];
            std::vector<std::size_t> chosen = choices[i].second;
            chosen.push_back(place);
            if (more == sum)
                return chosen;
            const auto is_same = [&](const auto& choice) { return choice.first == more; };
            if (more.compare(sum) < 0 && std::ranges::none_of(choices, is_same))
                choices.emplace_back(more, std::move(chosen));
        }
    return {};
}

namespace {

struct Share {
    PartPaid part;
    std::size_t place;
    Dec own {};

    void take(const Dec& amount)
    {
        own = own + amount;
        part.withheld = part.withheld - amount;
    }
    // Of what the payment is for.
    Dec most() const { return no_more_than(part.withheld, part.paid - own); }
    // Nothing was withheld then.
    bool is_payees_alone() const { return is_plain_part(part.paid, part.open - part.withheld); }
    // What is withheld from such a part of what is open.
    Dec proportion() const { return no_more_than(part.withheld, share(part.withheld, part.paid, part.open)); }
    // Of invoices with the same withholding, the one that is paid most has it, and before it one that is paid
    // nothing else.
    Dec likelihood() const
    {
        constexpr std::int64_t most = 1'000'000;
        return part.withheld.sign() == 0 || is_payees_alone() ? Dec(-1)
            : part.paid == part.withheld                      ? Dec(most)
                                                              : share(most, part.paid, part.open);
    }
};

using Shares = std::vector<Share>;
using Weight = std::function<Dec(const Share&)>;

}

static Dec sum_of(const Shares& shares, const Weight& weight)
{
    Dec sum;
    for (const Share& share : shares)
        sum = sum + weight(share);
    return sum;
}

// Answers what is left, since none takes more than is withheld from it.
static Dec share_by(const Weight& weight, Shares& shares, Dec amount)
{
    std::vector<std::pair<Share*, Dec>> weighed;
    for (Share& share : shares)
        weighed.emplace_back(&share, weight(share));
    Dec weights = sum_of(shares, weight);
    const auto take = [&](Share& share, const Dec& wanted) {
        const Dec own = no_more_than(share.most(), wanted);
        amount = amount - own;
        share.take(own);
    };
    for (const auto& [share, own_weight] : weighed) {
        take(*share, rules::share(amount, own_weight, weights));
        weights = weights - own_weight;
    }
    for (const auto& [share, own_weight] : weighed)
        if (own_weight.sign() != 0)
            take(*share, amount);
    return amount;
}

// Whether of each a plain part is paid, or the same one, with what is withheld from that.
static bool are_plain_parts(const Shares& shares)
{
    const PartPaid& first = shares.front().part;
    return std::ranges::all_of(shares, [&](const Share& other) {
        const PartPaid& part = other.part;
        return part.withheld.sign() == 0 || is_plain_part(part.paid, part.open)
            || is_about(share(first.open, part.paid, part.open), first.paid)
            || is_about(share(part.open, first.paid, first.open), part.paid);
    });
}

// When the amount is all that some have to bear, and in proportion too, plain parts of each count.
static bool share_as_amount_tells(Shares& shares, const Dec& amount)
{
    std::vector<Dec> whole;
    std::vector<Share*> bearers;
    const auto add = [&](Share& share, const Dec& part) {
        if (part.compare(share.most()) <= 0) {
            whole.push_back(part);
            bearers.push_back(&share);
        }
    };
    for (Share& share : shares) {
        const auto& [paid, open, withheld, contributions] = share.part;
        const bool has_both = contributions.sign() > 0 && contributions.compare(withheld) < 0;
        add(share, has_both ? withheld - contributions : withheld);
        if (has_both)
            add(share, contributions);
    }
    const bool is_in_proportion = is_about(sum_of(shares, &Share::proportion), amount, shares.size());
    const auto chosen = that_add_up(whole, amount);
    if (is_in_proportion && (chosen.empty() || are_plain_parts(shares)))
        share_by(&Share::proportion, shares, amount);
    else
        for (const std::size_t place : chosen)
            bearers[place]->take(whole[place]);
    return is_in_proportion || !chosen.empty();
}

// What the tax office got beyond the withholding, as once an invoice is corrected, was that of an invoice
// which is paid too much, or of the likeliest.
static void add_excess(Shares& shares, Dec excess)
{
    for (Share& share : shares) {
        const Dec own = no_more_than(excess, share.part.paid - share.part.open);
        excess = excess - own;
        share.own = share.own + own;
    }
    shares.front().own = shares.front().own + excess;
}

std::vector<Dec> share_withheld(
    const std::vector<PartPaid>& invoices, const std::vector<Dec>& amounts, PaidWith with)
{
    std::vector<Dec> all(invoices.size());
    if (invoices.empty())
        return all;
    Dec rest;
    for (const Dec& amount : amounts)
        rest = rest + amount;
    Shares shares;
    for (const PartPaid& part : invoices) {
        Share& share = shares.emplace_back(Share {part, shares.size()});
        const Dec beyond = no_more_than(part.withheld, part.paid + part.withheld - part.open);
        const Dec own = no_more_than(rest, beyond);
        rest = rest - own;
        share.take(own);
    }
    std::ranges::stable_sort(shares, [](const Share& one, const Share& other) {
        return one.likelihood().compare(other.likelihood()) > 0;
    });
    if (rest.sign() != 0 && !share_as_amount_tells(shares, rest)) {
        for (const Dec& amount : amounts)
            if (amount.compare(rest) <= 0 && share_as_amount_tells(shares, amount))
                rest = rest - amount;
        if (with == PaidWith::invoices_alone) {
            const auto unless_payees_alone
                = [](const Share& share) { return share.is_payees_alone() ? Dec() : share.proportion(); };
            const bool is_known = sum_of(shares, unless_payees_alone).sign() != 0;
            add_excess(
                shares, share_by(is_known ? Weight(unless_payees_alone) : &Share::proportion, shares, rest));
        }
    }
    for (const Share& share : shares)
        all[share.place] = share.own;
    return all;
}

std::vector<Dec> withheld_in(
    const std::vector<Dec>& paid, const Dec& left, const Dec& withheld, const Dec& total)
{
    std::vector<Dec> in_each(paid.size());
    if (left.sign() <= 0 || total.sign() <= 0)
        return in_each;
    if (const auto whole = that_add_up(paid, left); !whole.empty()) {
        for (const std::size_t place : whole)
            in_each[place] = paid[place];
        return in_each;
    }
    Dec sum;
    for (std::size_t i = 0; i < paid.size(); ++i) {
        const Dec& amount = paid[i];
        const Dec net = total - withheld;
        const auto goes_with
            = [&](const Dec& other) { return share(withheld, other + amount, total) == amount; };
        if (std::ranges::any_of(paid, goes_with))
            in_each[i] = amount;
        else if (!is_plain_part(amount, net))
            in_each[i] = is_plain_part(amount - left, net) ? left
                : is_plain_part(amount, total)             ? share(withheld, amount, total)
                                                           : Dec();
        sum = sum + in_each[i];
    }
    return sum.compare(left) <= 0 ? in_each : std::vector<Dec>(paid.size());
}

}
