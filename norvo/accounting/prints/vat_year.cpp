/*
 * Works out what a whole VAT year still owes and closes it. calculate_year gathers the periodic
 * settlements already made, any VAT of the days before them and a fresh sum of the entire year,
 * and balance() sets these against each other. close_vat_year repeats that calculation inside a
 * transaction, compares it with the printed one and then moves the registers and the company
 * status on to the next year. The status is changed last, since the earlier steps rest on the year
 * being closed.
 */
#include "norvo/accounting/prints/vat_year.h"

#include "common/meanwhile.h"
#include "database/transaction.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/session/company_records.h"
#include "records/TBIC.h"
#include "rules/bounds.h"
#include "rules/money.h"

namespace norvo {

static rules::Dec balance_of(const Settlement& settlement)
{
    return settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted];
}

// With 1000 due for the whole year, 100 settled elsewhere, 600 paid, 50 of credit used and 200
// brought in, 50 is still to pay.
rules::Dec AnnualSettlement::balance() const
{
    return balance_of(whole) - settled_elsewhere - paid - credit_used - brought_in;
}

// Who settles here from July on may have the entries since January. What they owed was paid by then, or is in
// the credit that was typed.
static Result find_settled_elsewhere(
    AnnualSettlement& year, const Period& days, DayNumber first_day, Waits waits)
{
    if (first_day <= days.from)
        return 0;
    Settlement before;
    // Settling from 1 July gives 1 January to 30 June. The minimum keeps the range inside the year
    // when the first day lies beyond it.
    const Result summed
        = sum_period({days.from, std::min<DayNumber>(first_day - 1, days.to)}, {}, before, waits);
    year.settled_elsewhere = balance_of(before);
    return summed;
}

// Until then its advance stands in the status alone.
static bool awaits_december(DayNumber last_day)
{
    return company_status()[SYST::settled_to] < last_day;
}

Result calculate_year(AnnualSettlement& year, Waits waits)
{
    year = {};
    if (const Result read = refresh_company(); !read.ok())
        return read;
    const int current = company_status()[SYST::vat_year];
    const auto periods = settlements_of(current);
    year.brought_in = periods.empty() ? rules::in_account_currency(company_status()[SYST::period_credit])
                                      : -periods.front()[TBLQ::previous_debit];
    // What the year brought in is the part of each previous credit that its predecessor didn't
    // leave. If the first period starts with 500 and leaves 300, and the second starts with 350,
    // the sum is 500 + 50 = 550.
    rules::Dec left;  // as a credit by the period before; what the next one had beside it was typed meanwhile
    for (const SettlementFigures& period : periods) {
        year.brought_in = year.brought_in + period[TBLQ::previous_credit] - left;
        left = period[TBLQ::total_credit];
        if (ends_year(period[TBLQ::to])) {
            year.made_available = carried_forward(period);
            year.credit_left = period[TBLQ::IDCT] - period[TBLQ::IUCL] - period[TBLQ::IUCT];
        }
        // Interest is taken out because it settles no VAT: 1010 to pay with 10 of interest counts
        // as 1000.
        year.paid = year.paid + period[TBLQ::to_pay] + period[TBLQ::advance] - period[TBLQ::interest];
        year.credit_used = year.credit_used + period[TBLQ::credit_used];
    }
    const Period days {static_cast<DayNumber>(day_number(current, 1, 1)),
        static_cast<DayNumber>(day_number(current, 12, 31))};
    // Once December is settled, the advance is among the figures of its period, and adding it here
    // would count it twice.
    if (awaits_december(days.to))
        year.paid = year.paid + rules::in_account_currency(company_status()[SYST::december_advance]);
    const Result before = find_settled_elsewhere(
        year, days, periods.empty() ? first_unsettled_day() : periods.front()[TBLQ::from], waits);
    return before.ok() ? sum_period(days, {}, year.whole, waits) : before;
}

static Result turn_register(Filed<TBRV::Stored>& book)
{
    using namespace TBRV;
    // Next year's values are copied before they are set to 0; the other way round they would be
    // lost.
    book.set(last_protocol, book[last_protocol_next_year]).set(last_date, book[last_date_next_year]);
    book.set(first_protocol, book[first_protocol_next_year]).set(first_protocol_next_year, 0);
    book.set(last_protocol_next_year, 0).set(last_date_next_year, 0).set(last_printed, 0).set(last_page, 0);
    return store_record(book);
}

// Takings that are apportioned anew make the year's credit differ from what December has left.
static void turn_credit(const AnnualSettlement& year)
{
    using namespace SYST;
    auto status = company_status();
    // A balance of -300 is a credit of 300; a balance still to pay gives 0. In IDCT it takes the
    // place of what December made available: 250 with 250 made available becomes 300.
    const rules::Dec credit = rules::not_negative(-year.balance());
    status.set(CAVI, rules::in_both(credit))
        .set(IDCT, rules::in_both(rules::in_account_currency(status[IDCT]) + credit - year.made_available));
    status.set(period_credit, status[next_year_credit]).set(next_year_credit, rules::in_both({}));
}

static Result turn_status(const AnnualSettlement& year)
{
    using namespace SYST;
    turn_credit(year);
    const DayNumber last_day = year.whole.period().to;
    auto status = company_status();
    // Must be asked before settled_to is moved forward below, after which the answer would be no.
    if (awaits_december(last_day))
        status.set(december_advance, rules::in_both({}));
    // Deferred VAT is added to what the current year still has, whereas the values further down
    // replace those of the current year.
    for (const auto& [own, next] : {std::pair(sales_deferred, sales_deferred_next_year),
             std::pair(purchases_deferred, purchases_deferred_next_year)})
        status.add(own, status[next]).set(next, rules::in_both({}));
    status.set(apportioned_in_year, status[apportioned_next_year])
        .set(apportioned_next_year, rules::in_both({}));
    status.set(last_vat_progressive, status[last_vat_progressive_next_year])
        .set(last_vat_progressive_next_year, 0);
    status.set(last_asset, status[last_asset_next_year]).set(last_asset_next_year, 0);
    // The maximum keeps settled_to from going back if it already lies past the end of the year.
    status.set(settled_to, std::max(status[settled_to], last_day)).set(vat_year, status[vat_year] + 1);
    return ZRTWrite_Systatus(zrt_udp.status);
}

Result close_vat_year(const AnnualSettlement& printed)
{
    Transaction transaction;
    AnnualSettlement now;
    // Calculated again inside the transaction, so that an entry changed since the printing shows
    // up as a difference and the closing is refused before anything is written.
    if (const Result calculated = calculate_year(now, Waits::to_the_end); !calculated.ok())
        return calculated;
    if (now != printed)
        return refusal::printed_data_changed;
    const int closed = now.whole.figures[TBLQ::year];
    Result result
        = change_each(scan(TBPI::by_settlement(0)), [](const auto& row) { return remove_record(row); });
    if (result.ok())
        result = change_each(scan(TBIC::by_code()),
            [&](const auto& row) { return row[TBIC::year] <= closed ? remove_record(row) : Result(); });
    if (result.ok())
        result = count_purchases_for_resale(now.whole.for_resale, {.year = closed}, Counting::add);
    if (result.ok())
        result = change_each(scan(TBRV::by_code()), turn_register);
    if (result.ok())
        result = turn_status(now);
    // A step runs only if those before it succeeded, and nothing is committed unless the last one
    // did.
    return result.ok() ? transaction.commit() : result;
}

}
