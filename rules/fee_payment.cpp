#include "rules/fee_payment.h"

#include <algorithm>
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
        const bool is_last = all.size() + 1 == parts.size() || whole.sign() == 0;
        const Dec reached
            = is_last ? owed : owed.times(gross, 2 * decimals).over(whole.widened(decimals + 1), decimals);
        const auto cents = static_cast<std::int64_t>(all.size() + 1);
        all.push_back(reached - withheld - (is_last ? Dec() : Dec(cents, decimals)));
    }
    return all;
}

// Of a credit note without an invoice it is the payee who pays.
static std::vector<DayNumber> days_covered(
    std::vector<FeePart> parts, Dec owed, std::vector<PaymentMade> payments)
{
    if (owed.sign() < 0) {
        owed = -owed;
        for (FeePart& part : parts)
            part = {-part.gross, -part.withheld};
        for (PaymentMade& payment : payments)
            payment.amount = -payment.amount;
    }
    std::ranges::stable_sort(payments, {}, &PaymentMade::date);
    std::vector<DayNumber> days;
    for (const Dec& needed : thresholds(parts, owed)) {
        DayNumber day = 0;
        Dec paid;
        for (const PaymentMade& payment : payments) {
            paid = paid + payment.amount;
            const bool covers = paid.sign() > 0 && paid.compare(needed) >= 0;
            day = !covers ? DayNumber {0} : day != 0 ? day : payment.date;
        }
        days.push_back(day);
    }
    return days;
}

std::vector<DayNumber> days_paid(
    std::span<const FeePart> parts, const Dec& owed, std::vector<PaymentMade> payments)
{
    std::vector<FeePart> invoiced;
    const auto is_taken_from_it = [&](const FeePart& part) { return part.gross.sign() * owed.sign() < 0; };
    for (const FeePart& part : parts)
        if (!is_taken_from_it(part))
            invoiced.push_back(part);
        else  // with it goes what was withheld, which the payee never had
            payments.push_back({std::max(part.entered_on, part.document_date), part.withheld});
    const std::vector<DayNumber> covered = days_covered(std::move(invoiced), owed, std::move(payments));
    const DayNumber last = covered.empty() ? DayNumber {0} : covered.back();
    std::vector<DayNumber> days;
    for (auto next = covered.begin(); const FeePart& part : parts)
        days.push_back(!is_taken_from_it(part) ? *next++
                : last != 0                    ? std::max(last, part.document_date)
                                               : last);
    return days;
}

}
