/*
 * Divides the instalments of an invoice into parts that were paid on different days, and checks
 * whether stored fees agree with that division. parts_as_paid first joins the fees to whole
 * instalments, then goes through the days of payment and splits off what each day has begun to
 * pay, and at last lets days_paid settle the dates. are_as_paid runs the same division and
 * compares, with some room for rounding. The order of the parts matters throughout, as begun_part
 * and days_paid answer by position.
 */
#include "rules/fee_parts.h"

#include "rules/awaited_vat.h"

#include <algorithm>
#include <set>

namespace rules {

using namespace DBPM;

std::vector<Fee> parts_of_instalment(const Fee& whole, const std::vector<LireEuro>& paid)
{
    // The last part is always the open rest, and each amount splits it again: 1000 with 300 and
    // 200 paid becomes 300, 200 and 500.
    std::vector<Fee> parts = {whole};
    for (const LireEuro& amount : paid) {
        const Dec rest = in_account_currency(parts.back()[gross]) - in_account_currency(amount);
        const std::vector<Fee> two = fees_of_instalments(parts.back(), {amount, in_both(rest)});
        parts.back() = two[0];
        parts.push_back(two[1]);
    }
    // fees_of_instalments has numbered the pieces as 1 and 2 of 2; they are parts of one
    // instalment and get its numbers back.
    for (Fee& part : parts)
        part.set(instalment, whole[instalment]).set(instalments, whole[instalments]);
    return parts;
}

// What was remitted stays as it is.
bool are_of_one_instalment(const Fee& one, const Fee& other)
{
    const auto is_same = [&](const auto&... fields) { return ((one[fields] == other[fields]) && ...); };
    // A fee with a remittance matches no fee, not even itself. So whole_instalments keeps it
    // apart.
    return one.blank(remittance) && other.blank(remittance)
        && is_same(entry, document, document_date, instalment, instalments, reason, rate_code);
}

// As they were before anything was paid of them.
static std::vector<Fee> whole_instalments(const std::vector<Fee>& fees)
{
    std::vector<Fee> whole;
    for (const Fee& fee : fees) {
        const auto known = std::ranges::find_if(
            whole, [&](const Fee& other) { return are_of_one_instalment(other, fee); });
        if (known == whole.end()) {
            whole.push_back(fee);
            continue;
        }
        // The first fee found lends its other fields to the whole; gross and shared figures are
        // summed, and settle_fee derives the rest from them.
        known->add(gross, fee[gross]);
        for (const auto& field : shared_figures)
            known->add(field, fee[field]);
        settle_fee(*known);
    }
    return whole;
}

static std::vector<FeePart> to_be_paid(const std::vector<Fee>& fees)
{
    std::vector<FeePart> parts;
    std::ranges::transform(fees, std::back_inserter(parts), [](const Fee& fee) { return part_of(fee); });
    return parts;
}

// The payments come one day after the other, and each is asked what it pays. A credit note covers some of it
// too, perhaps before the payee has had any money: a part is paid by the day of its payment at the earliest.
std::vector<Fee> parts_as_paid(
    const std::vector<Fee>& fees, const Dec& owed, const std::vector<PaymentMade>& payments)
{
    std::vector<Fee> parts = whole_instalments(fees);
    // Stored days are dropped, so that the result follows from the payments alone.
    for (Fee& part : parts)
        set_paid(part, 0);
    std::set<DayNumber> days;
    for (const PaymentMade& payment : payments)
        days.insert(payment.date);
    for (const DayNumber day : days) {
        std::vector<PaymentMade> made = payments;
        // Each round sees the payments up to and including its day, as if the later ones had not
        // been made yet.
        std::erase_if(made, [&](const PaymentMade& payment) { return payment.date > day; });
        if (const auto begun = begun_part(to_be_paid(parts), owed, made)) {
            const auto place = parts.begin() + static_cast<std::ptrdiff_t>(begun->place);
            std::vector<Fee> two = parts_of_instalment(*place, {in_both(begun->gross)});
            if (two[0].blank(paid_on))  // else some of its money came back
                set_paid(two[0], begun->paid_on);
            // The rest is a copy and may have brought a day of payment with it.
            set_paid(two[1], 0);
            *place = two[0];
            // Inserting can move the vector's elements, so `place` is written before this and not
            // used after it.
            parts.insert(place + 1, two[1]);
        }
    }
    const std::vector<DayNumber> paid = days_paid(to_be_paid(parts), owed, payments);
    // All payments together have the last word: 0 opens a part again, even if the loop had dated
    // it. A part dated 105 by the loop stays at 105 when days_paid says 100.
    for (std::size_t i = 0; i < parts.size(); ++i)
        set_paid(parts[i], paid[i] == 0 ? paid[i] : std::max<DayNumber>(paid[i], parts[i][paid_on]));
    return parts;
}

bool are_as_paid(const std::vector<Fee>& fees, const Dec& owed, const std::vector<PaymentMade>& payments)
{
    const std::vector<Fee> parts = parts_as_paid(fees, owed, payments);
    const auto are_equal = [&](const Dec& one, const Dec& other) {  // but for what each part is rounded by
        // As many cents as there are parts: with three parts 0.03 is still equal.
        return (one - other).absolute().compare(Dec(static_cast<std::int64_t>(parts.size()), 2)) <= 0;
    };
    const auto open_of = [](const std::vector<Fee>& all, const Fee& instalment) {
        Dec open;
        for (const Fee& fee : all)
            if (fee.blank(paid_on) && are_of_one_instalment(fee, instalment))
                open = open + in_account_currency(fee[gross]);
        return open;
    };
    const std::vector<Fee> whole = whole_instalments(fees);
    // More fees than parts are accepted, as somebody may have divided further; fewer mean that a
    // division is still to be made.
    return fees.size() >= parts.size() && std::ranges::all_of(fees, [&](const Fee& fee) {
        const auto instalment = std::ranges::find_if(whole, [&](const Fee& other) {
            // The number is needed for remitted fees, which are_of_one_instalment matches with
            // nothing. Each fee thus finds its instalment, and the iterator can be used without a
            // check.
            return other[number] == fee[number] || are_of_one_instalment(other, fee);
        });
        // Of an instalment of 1000 with 200 withheld, a fee of 300 must have 60.
        const auto has_its_share = [&](const auto& figure) {
            return are_equal(in_account_currency(fee[figure]),
                share(in_account_currency((*instalment)[figure]), in_account_currency(fee[gross]),
                    in_account_currency((*instalment)[gross])));
        };
        // Besides its figures, the gross left open in the fee's instalment must agree, and its day
        // of payment, or its being open, must occur among the computed parts.
        return std::ranges::all_of(shared_figures, has_its_share)
            && are_equal(open_of(fees, fee), open_of(parts, fee))
            && std::ranges::any_of(parts, [&](const Fee& part) { return part[paid_on] == fee[paid_on]; });
    });
}

}
