#include "rules/withheld_shares.h"

#include "rules/awaited_vat.h"
#include "rules/bounds.h"

#include <algorithm>
#include <cstdint>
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

// ---- One payment of several invoices

// What an invoice may have borne: nothing, all that is left to withhold, its taxes or its contributions
// alone, what goes with the part that is paid, or what is paid beyond the payee's part.
static std::vector<Dec> choices_for(const PartPaid& part)
{
    const auto& [paid, open, withheld, contributions] = part;
    const Dec payees = open - withheld;
    std::vector<Dec> wanted {{}, withheld, share(withheld, paid, open), paid - payees};
    if (contributions.sign() > 0 && contributions.compare(withheld) < 0)
        wanted.insert(wanted.end(), {contributions, withheld - contributions});
    std::vector<Dec> choices;
    for (const Dec& own : wanted)
        if (own.sign() >= 0 && own.compare(withheld) <= 0 && own.compare(paid) <= 0
            && (paid - own).compare(payees) <= 0 && std::ranges::find(choices, own) == choices.end())
            choices.push_back(own);
    return choices;
}

namespace {

struct Reading {
    std::vector<Dec> shares;
    Dec sum;
    int plain = 0;  // parts that the payee gets by it
    Dec by_paid;    // the greater, the more of it is borne by what was paid more
};

}

// Of the choices that make up the amount, those by which the payee gets plain parts of what is hers. Where
// that tells nothing, an invoice that was paid more is likelier to have borne it.
static std::vector<Dec> read_amount(const std::vector<PartPaid>& invoices, const Dec& amount)
{
    constexpr std::size_t most_readings = 5000;
    std::vector<Reading> readings(1);
    for (const PartPaid& part : invoices) {
        std::vector<Reading> longer;
        for (const Reading& reading : readings)
            for (const Dec& own : choices_for(part)) {
                const Dec payees = part.paid - own;
                const bool is_plain = payees.sign() == 0 || is_plain_part(payees, part.open - part.withheld);
                longer.push_back({reading.shares, reading.sum + own, reading.plain + is_plain,
                    reading.by_paid + own.times(part.paid, 0)});
                longer.back().shares.push_back(own);
            }
        if (longer.size() > most_readings)
            return {};
        readings = std::move(longer);
    }
    std::erase_if(
        readings, [&](const Reading& reading) { return !is_about(reading.sum, amount, invoices.size()); });
    if (readings.empty())
        return {};
    const auto best = std::ranges::max_element(readings, [&](const Reading& one, const Reading& other) {
        const std::pair of_one(one.plain, one.sum == amount);
        const std::pair of_other(other.plain, other.sum == amount);
        return of_one == of_other ? one.by_paid.compare(other.by_paid) < 0 : of_one < of_other;
    });
    const auto most = std::ranges::max_element(
        best->shares, [](const Dec& one, const Dec& other) { return one.compare(other) < 0; });
    *most = *most + amount - best->sum;  // the cents of the others' rounding
    return best->shares;
}

// Nothing tells it, as when an invoice was corrected since. Those of which the payee plainly got her own part
// alone bear nothing then, and the others by what is paid of them. What is too much was withheld from one
// that is paid too much, or else from the first of these.
static std::vector<Dec> share_by_payments(const std::vector<PartPaid>& invoices, Dec amount)
{
    std::vector<Dec> shares;
    std::vector<Dec> weights;
    Dec sum;
    for (const PartPaid& part : invoices) {
        const Dec payees = part.open - part.withheld;
        const Dec beyond = no_more_than(part.withheld, part.paid - payees);
        shares.push_back(no_more_than(amount, beyond));
        amount = amount - shares.back();
        weights.push_back(
            is_plain_part(part.paid, payees) ? Dec() : share(part.withheld, part.paid, part.open));
        sum = sum + weights.back();
    }
    const auto take = [&](std::size_t place, const Dec& limit, const Dec& wanted) {
        const Dec own = no_more_than(limit, wanted);
        shares[place] = shares[place] + own;
        amount = amount - own;
    };
    const auto most = [&](std::size_t place) {
        const auto& [paid, open, withheld, contributions] = invoices[place];
        return lesser(withheld, paid) - shares[place];
    };
    const Dec whole = amount;
    for (std::size_t i = 0; i < shares.size(); ++i)
        take(i, most(i), share(whole, weights[i], sum));
    for (std::size_t i = 0; i < shares.size(); ++i)
        if (weights[i].sign() != 0 || sum.sign() == 0)
            take(i, most(i), amount);
    for (std::size_t i = 0; i < shares.size(); ++i)
        take(i, amount, invoices[i].paid - invoices[i].open);
    const auto first = std::ranges::find_if(weights, [](const Dec& weight) { return weight.sign() != 0; });
    Dec& likeliest = shares[first == weights.end() ? 0 : first - weights.begin()];
    likeliest = likeliest + amount;
    return shares;
}

std::vector<Dec> share_withheld(
    const std::vector<PartPaid>& invoices, const std::vector<Dec>& amounts, PaidWith with)
{
    if (invoices.empty())
        return {};
    Dec sum;
    for (const Dec& amount : amounts)
        sum = sum + amount;
    if (auto shares = read_amount(invoices, sum); !shares.empty())
        return shares;
    if (with == PaidWith::invoices_alone)
        return share_by_payments(invoices, sum);
    for (const Dec& amount : amounts)  // one may be another debt
        if (auto shares = read_amount(invoices, amount); !shares.empty())
            return shares;
    return std::vector<Dec>(invoices.size());
}

// ---- Payments that no entry tells any more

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
