/*
 * Decides which parts of a fee the payments cover, and since when. thresholds turns the parts into
 * running totals that the payments must reach, days_covered walks through the days against them,
 * and days_paid wraps this for invoices that also have parts of the opposite sign. begun_part uses
 * both to find the first open part and how much of it has been paid. payments_covering works apart
 * from these: it hands payments on account to the oldest fees, with take_net keeping what is left
 * of each payment.
 */
#include "rules/fee_payment.h"

#include "rules/awaited_vat.h"
#include "rules/bounds.h"

#include <algorithm>
#include <map>
#include <utility>

namespace rules {

FeePart part_of(RecordView<DBPM::Stored> fee)
{
    return {in_account_currency(fee[DBPM::gross]), in_account_currency(withheld_from(fee)),
        fee[DBPM::document_date], fee[DBPM::entered_on]};
}

// What the payments must reach before each part is covered. Instalments may be rounded either way, by a cent.
static std::vector<Dec> thresholds(std::span<const FeePart> parts, const Dec& owed)
{
    const int decimals = owed.decimals();
    Dec whole;
    for (const FeePart& part : parts)
        whole = whole + part.gross;
    std::vector<Dec> all;
    Dec gross;
    Dec withheld;
    for (const FeePart& part : parts) {
        gross = gross + part.gross;
        withheld = withheld + part.withheld;
        // The last threshold is what is owed itself, so that no rounding is left over. Parts whose
        // gross adds up to 0 take this way too, as there is nothing to divide by.
        const bool is_last = all.size() + 1 == parts.size() || whole.sign() == 0;
        const Dec reached
            = is_last ? owed : owed.times(gross, 2 * decimals).over(whole.widened(decimals + 1), decimals);
        const auto cents = static_cast<std::int64_t>(all.size() + 1);
        // Of 1220 owed for two parts of 500 with 100 withheld from each, the first needs 610 - 100
        // - 0.01 = 509.99 and the second 1220 - 200 = 1020.
        all.push_back(reached - withheld - (is_last ? Dec() : Dec(cents, decimals)));
    }
    return all;
}

// What came back and undoes no payment, as long as the payee has kept some money.
static Dec refunded(std::vector<PaymentMade> payments)
{
    // On one day money paid comes before money returned, so that a refund finds the payment it
    // undoes.
    std::ranges::stable_sort(payments, {},
        [](const PaymentMade& payment) { return std::pair(payment.date, payment.amount.sign() < 0); });
    std::vector<Dec> paid;
    Dec kept;
    Dec refunded;
    for (const PaymentMade& payment : payments) {
        if (payment.is_credit_note)
            continue;
        kept = kept + payment.amount;
        const auto undone = std::ranges::find(paid, -payment.amount);
        // Once nothing is kept, the count starts afresh and earlier refunds no longer matter.
        if (kept.sign() <= 0) {
            paid.clear();
            refunded = {};
        } else if (payment.amount.sign() >= 0) {
            paid.push_back(payment.amount);
        } else if (undone != paid.end()) {
            paid.erase(undone);
        } else {
            // After 500 and 300 a return of 300 undoes the second payment and adds nothing here; a
            // return of 100 matches none and adds 100.
            refunded = refunded - payment.amount;
        }
    }
    return refunded;
}

// Of a credit note without an invoice it is the payee who pays.
static std::vector<DayNumber> days_covered(
    std::vector<FeePart> parts, Dec owed, std::vector<PaymentMade> payments)
{
    // All signs are turned, so that the rest of the function deals with a positive debt.
    if (owed.sign() < 0) {
        owed = -owed;
        for (FeePart& part : parts)
            part = {-part.gross, -part.withheld};
        for (PaymentMade& payment : payments)
            payment.amount = -payment.amount;
    }
    std::map<DayNumber, Dec> paid_on;
    std::map<DayNumber, Dec> credited_on;
    Dec credited;
    for (const PaymentMade& payment : payments) {
        // The map adds up each day and sorts the days, so the payments may come in whatever order.
        paid_on[payment.date] = paid_on[payment.date] + payment.amount;
        if (payment.is_credit_note) {
            credited_on[payment.date] = credited_on[payment.date] + payment.amount;
            credited = credited + payment.amount;
        }
    }
    const Dec came_back = refunded(payments);
    std::vector<DayNumber> days;
    for (const Dec& needed : thresholds(parts, owed)) {
        // A threshold can be 0 or less when much is withheld; some money must have come all the
        // same.
        const auto covers = [&](const Dec& sum) { return sum.sign() > 0 && sum.compare(needed) >= 0; };
        DayNumber covered_on = 0;
        Dec paid;
        // The larger of the two is taken, not their sum, as a refund and the credit note for it
        // are the same money.
        Dec still_to_credit = credited.compare(came_back) < 0 ? came_back : credited;
        for (const auto& [day, amount] : paid_on) {
            paid = paid + amount;
            still_to_credit = still_to_credit - credited_on[day];
            // The first day that covers the part stays, unless a later day falls short even with
            // the credit still to come. Of 1000 paid on day 1, with 200 returned on day 5 and
            // credited on day 9, day 5 has 800 + 200, so the part stays paid on day 1.
            if (covers(paid))
                covered_on = covered_on != 0 ? covered_on : day;
            else if (!covers(paid + still_to_credit))
                covered_on = 0;
        }
        days.push_back(covered_on);
    }
    return days;
}

std::vector<DayNumber> days_paid(
    std::span<const FeePart> parts, const Dec& owed, std::vector<PaymentMade> payments)
{
    std::vector<FeePart> invoiced;
    // With 0 owed no part counts as taken from it.
    const auto is_taken_from_it = [&](const FeePart& part) { return part.gross.sign() * owed.sign() < 0; };
    for (const FeePart& part : parts)
        if (!is_taken_from_it(part))
            invoiced.push_back(part);
        else  // with it goes what was withheld, which the payee never had
            payments.push_back({std::max(part.entered_on, part.document_date), part.withheld, true});
    const std::vector<DayNumber> covered = days_covered(std::move(invoiced), owed, std::move(payments));
    const DayNumber last = covered.empty() ? DayNumber {0} : covered.back();
    std::vector<DayNumber> days;
    // `next` moves on for invoiced parts alone, which keeps the answers in the order of `parts`. A
    // part taken from the invoice is settled with the last invoiced one, but not before its own
    // date; it is open as long as that one is.
    for (auto next = covered.begin(); const FeePart& part : parts)
        days.push_back(!is_taken_from_it(part) ? *next++
                : last != 0                    ? std::max(last, part.document_date)
                                               : last);
    return days;
}

std::optional<BegunPart> begun_part(
    std::span<const FeePart> parts, const Dec& owed, std::span<const PaymentMade> payments)
{
    if (owed.sign() <= 0)
        return {};
    const std::vector<DayNumber> days = days_paid(parts, owed, {payments.begin(), payments.end()});
    std::vector<FeePart> invoiced;
    std::optional<std::size_t> open;
    std::size_t covered = 0;  // before it
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // `open` counts in `parts`, for the caller, while `covered` counts in `invoiced`, as the
        // thresholds do; the two differ once a negative part is skipped.
        if (parts[i].gross.sign() < 0)
            continue;
        if (!open && days[i] == 0) {
            open = i;
            covered = invoiced.size();
        }
        invoiced.push_back(parts[i]);
    }
    if (!open)
        return {};
    Dec paid;
    DayNumber last = 0;
    // Credit notes are left out, as they bring the payee no money.
    for (const PaymentMade& payment : payments)
        if (!payment.is_credit_note) {
            paid = paid + payment.amount;
            last = std::max(last, payment.date);
        }
    // Those before it may have been rounded by a cent each, which pays nothing of this one.
    const std::vector<Dec> needed = thresholds(invoiced, owed);
    const Dec cents(static_cast<std::int64_t>(covered), owed.decimals());
    // Adding the cents takes back what thresholds has let off. In the case of 1220 owed, 509.99
    // becomes 510 for the first part, and the second needs 1020 - 510 = 510.
    const Dec before = covered == 0 ? Dec() : needed[covered - 1] + cents;
    const bool is_last = covered + 1 == needed.size();
    const Dec whole = needed[covered] + (is_last ? Dec() : cents + Dec(1, owed.decimals())) - before;
    const Dec begun = paid - before;
    // This also ends the search where refunds have left less than the earlier parts need.
    if (begun.compare(cents) <= 0)
        return {};
    // Payments of 700 there leave 190 for the second part: 500 x 190 / 510 = 186.27 of its gross.
    return BegunPart {*open, share(parts[*open].gross, begun, whole), last};
}

// False, and nothing is taken, where all of them together don't reach the fee.
static bool take_net(const FeeOnAccount& fee, std::span<const PaymentMade> payments, std::span<Dec> left)
{
    // `left` must not be empty; its last entry belongs to the payment just made, which counts
    // whatever its date. Earlier payments count from the date of the fee's document on.
    const std::size_t last = left.size() - 1;
    const auto counts = [&](std::size_t i) { return i == last || payments[i].date >= fee.document_date; };
    Dec available;
    for (std::size_t i = 0; i <= last; ++i)
        if (counts(i))
            available = available + left[i];
    if (available.compare(fee.net) < 0)
        return false;
    Dec missing = fee.net;
    for (std::size_t i = last + 1; i-- > 0 && missing.sign() > 0;)
        if (counts(i)) {
            // The newest money goes first. A refund is negative and makes more missing: of 100,
            // -30 and 50, a fee of 100 takes 50, then needs 80, and leaves 20 of the first.
            const Dec part = lesser(left[i], missing);
            left[i] = left[i] - part;
            missing = missing - part;
        }
    return true;
}

// For each fee it gives the place of the payment that completed it, or nothing. Payments are
// handled in the order given, so each one can draw on the remains of those before it.
std::vector<std::optional<std::size_t>> payments_covering(
    std::span<const FeeOnAccount> oldest_first, std::span<const PaymentMade> payments)
{
    std::vector<std::optional<std::size_t>> covering(oldest_first.size());
    std::vector<Dec> left;
    for (const PaymentMade& payment : payments) {
        left.push_back(payment.amount);
        for (std::size_t i = 0; i < oldest_first.size() && left.back().sign() > 0; ++i) {
            const FeeOnAccount& fee = oldest_first[i];
            // A fee typed as paid before this payment is passed over, so that it takes no money
            // from the others.
            const bool is_settled
                = covering[i] || (fee.typed_paid_on != 0 && fee.typed_paid_on < payment.date);
            // A fee that can't be reached is skipped, not paid in part: 300 passes a fee of 500
            // and covers the next of 200. The 100 left can still help a later payment of 400 to
            // cover the 500, if it isn't older than that fee's document.
            if (!is_settled && take_net(fee, payments, left))
                covering[i] = left.size() - 1;
        }
    }
    return covering;
}

}
