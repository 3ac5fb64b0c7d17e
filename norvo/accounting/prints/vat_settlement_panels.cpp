/*
 * Proposes and limits the options of four settlement panels, then hands them to the list functions
 * that calculate, print and store. On opening, each panel refreshes the session's company records,
 * from which its proposals are worked out. The two panels that calculate share one proposal, one
 * rule for the last day and one check; after a definitive run they propose the following period,
 * so work can go straight on. The other two go by the VAT year in the company status.
 */
#include "norvo/accounting/prints/vat_settlement_panels.h"

#include "common/errors-accounting.h"
#include "common/vat.h"
#include "kt4/base/format.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_settlement.h"
#include "norvo/accounting/vat_cards/vat_tables.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"

namespace norvo {

// A failed refresh does not keep a panel from opening: the proposals then rest on the copy the
// session holds.
static void refresh_for_proposals()
{
    ignore(refresh_company(), "the run reads them again");
}

// Of the last month, or quarter, that is over.
static DayNumber last_day_over()
{
    // Counting from tomorrow lets a period that ends today pass as over, as check_period does too.
    // By months, on 31 March tomorrow falls in April and the answer is 31 March; by quarters, on
    // 20 May the open quarter is 2, its first month 3 * 2 - 2 = 4, and the answer is again 31
    // March.
    const DayNumber tomorrow = today() + 1;
    const SettlementPeriod open = fill_period_liqiva(tomorrow);
    const int first_month = open.quarter ? 3 * open.quarter - 2 : open.month;
    return Kt2ToDate(calendar_date(tomorrow).year, first_month, 1) - 1;
}

// Ends the period after the last settlement. Before the first, the one with the oldest VAT entry, for the
// firm may have begun later in the year; without any, the last one that is over.
static DayNumber next_settlement()
{
    const DayNumber first = first_unsettled_day();
    const DayNumber next = fill_period_liqiva(first).last_day;
    if (company_status()[SYST::settled_to])
        return next;
    if (const DayNumber entered = first_unsettled_entry())
        return fill_period_liqiva(entered).last_day;
    // Held between the end of the first open period and the end of its year. With months, 1
    // January as first unsettled day and today 10 May, it gives 30 April; run in the following
    // year, it stops at 31 December.
    return std::clamp(last_day_over(), next, Kt2ToDate(calendar_date(first).year, 12, 31));
}

static void propose_next_period(auto& options)
{
    // Must come first, as the last settled day, the next period and the credit are all read from
    // the session's copy.
    refresh_for_proposals();
    options.settled_to = company_status()[SYST::settled_to];
    options.to = next_settlement();
    options.available = available_credit();
    options.credit_used = {};
    options.description = {};
    options.definitive = false;
}

// Settled days take no more entries: for good it goes back to the last month, or quarter, that is over.
static void leave_current_period_open(auto& options)
{
    if (!options.definitive || options.to <= today())
        return;
    // If the last period over is settled already, the day stays in the future and check_period
    // refuses it, rather than moving back onto settled days.
    if (last_day_over() >= first_unsettled_day())
        options.to = last_day_over();
}

static Refusal check_period(const auto& options)
{
    if (options.definitive && options.to > today())
        return {refusal::period_not_over, options.to};
    const Result checked = check_settlement({.to = options.to, .credit_used = options.credit_used});
    // This refusal carries the credit typed; the others carry the last day.
    if (checked == refusal::credit_exceeded)
        return {checked, options.credit_used};
    return {checked, options.to};
}

static bool continues_register()
{
    return is_on(program_option::numbers_statutory_pages);
}

// ---- Calculated and printed at once

void PeriodicSettlementPanel::start()
{
    offer(options.place, register_names());
    options.place = 1;
    propose_next_period(options);
}

void PeriodicSettlementPanel::rules()
{
    const bool is_statement = options.form == LIPE::Form::statement;
    // Cleared before the day is looked at, so that a declaration can still be printed for a period
    // that is not over.
    options.definitive &= is_statement;
    leave_current_period_open(options);
    enable(options.definitive, is_statement);
    enable(options.place, is_statement && continues_register());
}

Refusal PeriodicSettlementPanel::check()
{
    return check_period(options);
}

Result PeriodicSettlementPanel::run(const Options& wanted)
{
    const Result result = list_liqiva(wanted);
    // This also takes the definitive mark off, so the next period starts as a trial.
    if (result.ok() && wanted.definitive)
        propose_next_period(options);
    return result;
}

// ---- Calculated

void SettlementCalculationPanel::start()
{
    // The list begins with an empty entry, so there is a front to rename even without activities.
    // Position 1 is thus the whole company and the codes start at 2.
    auto activities = activity_choices();
    activities.front() = "Tutte";
    offer(options.activity, std::move(activities));
    options.activity = 1;
    propose_next_period(options);
}

void SettlementCalculationPanel::rules()
{
    leave_current_period_open(options);
    enable(options.activity, activity_choices().size() > 1);
    enable(options.credit_used, options.activity == 1);
}

Refusal SettlementCalculationPanel::check()
{
    // Only the whole company can be settled for good; list_calc_liqiva refuses the same by itself.
    if (options.definitive && options.activity > 1)
        return {refusal::final_settlement_impossible, options.definitive};
    return check_period(options);
}

Result SettlementCalculationPanel::run(const Options& wanted)
{
    const Result result = list_calc_liqiva(wanted);
    if (result.ok() && wanted.definitive)
        propose_next_period(options);
    return result;
}

// ---- Stored

static std::vector<SettlementFigures> stored_settlements()
{
    return settlements_of(company_status()[SYST::vat_year]);
}

void StoredSettlementPanel::start()
{
    refresh_for_proposals();
    const auto stored = stored_settlements();
    std::vector<std::string> names;
    for (const SettlementFigures& one : stored)
        names.push_back(formatted("%3.3ld %s %4.4d - %2.2d", one[TBLQ::number], one[TBLQ::description],
            one[TBLQ::year], one[TBLQ::progressive]));
    if (names.empty())
        names.emplace_back("Nessuna");
    const auto waiting = std::ranges::find_if(stored, [](const auto& one) { return !one[TBLQ::is_final]; });
    // Positions count from 1. The first settlement not yet final is proposed, else the last: of
    // three with the second waiting it is 2, with none waiting 3. With none stored it is 1, the
    // placeholder, and names must be counted before it is moved away.
    options.settlement = waiting == stored.end() ? std::ssize(names) : waiting - stored.begin() + 1;
    offer(options.settlement, std::move(names));
    offer(options.place, register_names());
    options.place = 1;
}

void StoredSettlementPanel::rules()
{
    enable(options.place, continues_register());
    // Read afresh and checked against its size, because the placeholder's position 1 has no
    // settlement behind it.
    if (const auto stored = stored_settlements();
        options.settlement >= 1 && options.settlement <= std::ssize(stored)) {
        options.from = stored[options.settlement - 1][TBLQ::from];
        options.to = stored[options.settlement - 1][TBLQ::to];
    }
}

Result StoredSettlementPanel::run(const Options& wanted)
{
    if (!stored_settlements().empty())
        return list_stampa_liqiva(wanted);
    say_outcome("In quest'anno IVA non è registrata nessuna liquidazione.");
    return 0;
}

// ---- The year's

void AnnualSettlementPanel::start()
{
    refresh_for_proposals();
    offer(options.place, register_names());
    options.place = 1;
    options.year = company_status()[SYST::vat_year];
}

void AnnualSettlementPanel::rules()
{
    enable(options.place, continues_register());
}

Result AnnualSettlementPanel::run(const Options& wanted)
{
    const Result result = list_stampa_liqiva_annuale(wanted);
    // A trial leaves the panel open for the definitive run.
    if (result.ok() && wanted.definitive) {
        say_outcome("L'anno IVA " + std::to_string(wanted.year) + " è chiuso.");
        close();
    }
    return result;
}

}
