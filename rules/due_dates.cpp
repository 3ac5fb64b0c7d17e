/*
 * Turns payment terms into dated instalments, and carries what was typed over them to a new day or
 * sum. fill_scadenze divides the amounts through shares_of and amount_of, and dates each
 * instalment with CalcScadenza, which moves the date to the fixed day and then out of excluded
 * months. keep_typed runs the same calculation on the former document to find out what differs
 * from the terms. Wherever amounts are divided, the last instalment takes the rest, so rounding
 * can't change the sum.
 */
#include "rules/due_dates.h"

#include "common/errors.h"
#include "common/lists.h"
#include "records/TBPG.h"
#include "rules/awaited_vat.h"
#include "rules/record.h"

#include <algorithm>

namespace rules {

namespace {

// What an instalment carries: its part of the VAT, and its share of what all divide.
struct Shares {
    LireEuro first_vat;
    LireEuro second_vat;
    LireEuro divided;
    int divisor = 1;
    // False when the first instalment carries VAT alone; the others then divide the taxable
    // amount.
    bool first_has_share = true;
    bool by_percentages = false;
};

LireEuro quotient(const LireEuro& value, int divisor)
{
    const int decimals = settings().account_decimals();
    const Dec widened = Dec(divisor).at(decimals + 2);
    return {value.lire.over(widened, decimals), value.euro.over(widened, decimals)};
}

// Taxable 300 and VAT 66 in four instalments with first_is_vat give 66, 100, 100, 100. In three
// with first_two_carry_vat they give 33, 183, 150.
Shares shares_of(const LireEuro& taxable, const LireEuro& vat, int kind, int count)
{
    using namespace vat_split;
    Shares shares;
    shares.divided = taxable;
    shares.divisor = count;
    if (kind == on_first || kind == first_is_vat || kind == on_first_by_percentages) {
        shares.first_vat = vat;
    } else if (kind == over_two || kind == first_two_carry_vat || kind == over_two_by_percentages) {
        shares.first_vat = quotient(vat, 2);
        // The second half is what the first leaves, so an odd cent isn't lost.
        shares.second_vat = sum(vat, -shares.first_vat);
    } else {
        shares.divided = sum(taxable, vat);
    }
    // A single instalment keeps its share, and the divisor stays above 0.
    if ((kind == first_is_vat || kind == first_two_carry_vat) && count > 1) {
        shares.first_has_share = false;
        shares.divisor = count - 1;
    }
    // Relies on the three kinds with percentages having consecutive numbers.
    shares.by_percentages = kind >= on_first_by_percentages && kind <= over_all_by_percentages;
    return shares;
}

LireEuro amount_of(const Shares& shares, const PaymentTerms& terms, int i)
{
    LireEuro share;
    if (shares.by_percentages)
        share = percent(terms.percentages[i], shares.divided);
    else if (i > 0 || shares.first_has_share)
        share = quotient(shares.divided, shares.divisor);
    return sum(share, i == 0 ? shares.first_vat : i == 1 ? shares.second_vat : LireEuro());
}

DayNumber in_month(int year, int month, int day)
{
    // A day past the month's end becomes its last day: 31 in April gives the 30th.
    return static_cast<DayNumber>(day_number(year, month, std::min(day, DaysInMonth(month, year))));
}

}

}

rules::PaymentTerms payment_terms(std::span<const std::byte> record)
{
    const RecordView<TBPG::Stored> stored(record);
    rules::PaymentTerms terms;
    terms.instalments = stored[TBPG::CPnr];
    terms.own_intervals = stored[TBPG::CPTI] == lcpt::one_by_one;
    terms.due_day = static_cast<rules::DueDay>(stored[TBPG::CPTG]);
    terms.fixed_day = stored[TBPG::CPGF];
    terms.excluded_months = {stored[TBPG::CPm1], stored[TBPG::CPm2]};
    terms.vat = stored[TBPG::CPca];
    for (std::size_t i = 0; i < rules::most_instalments; ++i) {
        terms.intervals[i] = stored[TBPG::CPI[i]];
        terms.percentages[i] = stored[TBPG::CPQ[i]];
    }
    return terms;
}

std::vector<rules::Instalment> fill_scadenze(DayNumber document, const rules::LireEuro& taxable,
    const rules::LireEuro& vat, const rules::PaymentTerms& terms, int day)
{
    using namespace rules;
    const int count = std::clamp(terms.instalments, 1, most_instalments);
    const Shares shares = shares_of(taxable, vat, terms.vat, count);
    std::vector<Instalment> list(count);
    LireEuro rest = sum(taxable, vat);
    int days = 0;
    for (int i = 0; i < count; ++i) {
        // Days add up from the document's date: intervals of 30 and 60 give 30, 90, 150 when the
        // second holds for the others. Counting from the previous due date instead would carry its
        // shifts along.
        days += terms.intervals[terms.own_intervals ? i : std::min(i, 1)];
        list[i].due = CalcScadenza(document, days, terms.due_day, terms.fixed_day, terms.excluded_months[0],
            terms.excluded_months[1], day);
        // The last instalment is never computed from its share, so its percentage isn't read.
        list[i].amount = i + 1 == count ? rest : amount_of(shares, terms, i);
        rest = sum(rest, -list[i].amount);
    }
    return list;
}

DayNumber addmonths(DayNumber date, int months)
{
    const CalendarDate from = calendar_date(date);
    // Months are counted from 0 so that December stays in its year: November 2024 and 3 months is
    // 24301, which gives year 2025 and month 2.
    const int month = 12 * from.year + from.month - 1 + months;
    return rules::in_month(month / 12, month % 12 + 1, from.day);
}

int nextmonth(int month)
{
    return month % 12 + 1;
}

DayNumber GiornoFisso(rules::DueDay kind, int fixed_day, DayNumber date)
{
    const CalendarDate from = calendar_date(date);
    // A fixed day of 0 counts as the first. With 10, the 5th of March goes to the 10th, and the
    // 15th to 10 April.
    const int wanted = std::max(fixed_day, 1);
    switch (kind) {
    case rules::DueDay::fixed:
        // A month without that day ends on its last one.
        if (from.day > wanted)
            return addmonths(rules::in_month(from.year, from.month, wanted), 1);
        return rules::in_month(from.year, from.month, wanted);
    case rules::DueDay::end_of_month:
        return EndOfMonth(date);
    case rules::DueDay::middle_or_end:
        return from.day <= 15 ? rules::in_month(from.year, from.month, 15) : EndOfMonth(date);
    case rules::DueDay::any:
        break;
    }
    // A stored kind that has no case above leaves the date as it is, too.
    return date;
}

DayNumber MeseEscluso(int month1, int month2, DayNumber date, int day)
{
    CalendarDate due = calendar_date(date);
    const auto excluded = [&] { return due.month == month1 || due.month == month2; };
    if (!excluded())
        return date;
    // Two steps are enough to leave two neighbouring months: with 8 and 9 excluded, 20 August goes
    // to October. Past December the year moves on as well.
    for (int i = 0; i < 2 && excluded(); ++i) {
        due.month = nextmonth(due.month);
        due.year += due.month == 1;
    }
    return rules::in_month(due.year, due.month, std::max(day, 1));
}

DayNumber CalcScadenza(
    DayNumber date, int days, rules::DueDay kind, int fixed_day, int month1, int month2, int day)
{
    // 60 days from 31 January are two months, hence 31 March; 45 days are counted one by one.
    const DayNumber after = days % 30 == 0 ? addmonths(date, days / 30) : static_cast<DayNumber>(date + days);
    return MeseEscluso(month1, month2, GiornoFisso(kind, fixed_day, after), day);
}

Result check_data_in_esercizio_attivo(DayNumber date)
{
    const rules::FiscalYear& year = rules::settings().year();
    return date < year.start || date > year.end ? warning::date_outside_year : 0;
}

int date_is_in_gestione(DayNumber start, DayNumber date)
{
    return start != 0 && date >= start ? -1 : 0;
}

int cdtsys(DayNumber date)
{
    // Read once, so that both comparisons use the same day even around midnight.
    const DayNumber now = today();
    return date < now ? -1 : date > now;
}

DayNumber rules::proposed_day()
{
    return settings().works_on_previous_year ? std::min(today(), settings().previous_year.end) : today();
}

namespace rules {

LireEuro sum_of(std::span<const Instalment> due)
{
    LireEuro all;
    for (const Instalment& one : due)
        all = sum(all, one.amount);
    return all;
}

std::vector<Instalment> in_their_shares(std::vector<Instalment> typed, const LireEuro& asked)
{
    // Taken before the loop overwrites the amounts it was summed from. Typed 60 and 40 become 120
    // and 80 when 200 is asked.
    const Dec whole = in_account_currency(sum_of(typed));
    if (whole == in_account_currency(asked))
        return typed;
    LireEuro rest = asked;
    for (Instalment& one : typed) {
        const bool is_last = &one == &typed.back();
        one.amount = is_last
            ? rest
            : in_both(share(in_account_currency(asked), in_account_currency(one.amount), whole));
        rest = sum(rest, -one.amount);
    }
    return typed;
}

// Where the VAT has its own place among the instalments, their sum doesn't tell their amounts.
static bool shares_all_alike(const PaymentTerms& terms)
{
    return terms.vat == vat_split::over_all || terms.vat == vat_split::over_all_by_percentages;
}

void keep_typed(std::vector<Instalment>& proposed, const std::vector<Instalment>& former,
    DayNumber former_day, const PaymentTerms& terms, const std::optional<LireEuro>& former_vat)
{
    if (proposed.empty())
        return;
    const LireEuro vat = former_vat.value_or(LireEuro());
    // What the terms alone would have given for the former day and sum; a difference from it
    // counts as typed.
    const auto by_terms = fill_scadenze(former_day, sum(sum_of(former), -vat), vat, terms);
    const auto amount = [](const Instalment& one) { return in_account_currency(one.amount); };
    const bool are_as_many = former.size() == proposed.size();
    const bool has_own_days = !std::ranges::equal(former, by_terms, {}, &Instalment::due, &Instalment::due);
    const bool has_other_shares = !are_as_many
        || ((former_vat || shares_all_alike(terms))
            && !std::ranges::equal(former, by_terms, {}, amount, amount));
    // Former amounts that come to 0 have no proportions to scale, and their sum would be the
    // divisor.
    const bool has_own_shares = has_other_shares && in_account_currency(sum_of(former)).sign() != 0;
    const auto& days = has_own_days ? former : proposed;
    auto kept = has_own_shares ? in_their_shares(former, sum_of(proposed)) : proposed;
    // The counts differ when the former list has another length and a sum of 0; the proposal then
    // stays whole.
    if (kept.size() == days.size())
        for (std::size_t i = 0; i < days.size(); ++i)
            kept[i].due = days[i].due;
    proposed = std::move(kept);
}

}
