/*
 * Takes each settlement job from its options to the stored result. The figures are calculated or
 * read first, then SettlementRun::print prints them and, once the print is accepted, stores them
 * in one transaction with the register's last page. Callers hand it two functions, one for the
 * pages and one for the storing, and that is where the jobs differ: calculating stores a
 * settlement, reprinting marks a stored one as final, the periodic run does both, and the annual
 * run closes the year. The periodic run can instead print a declaration, which stores no
 * settlement.
 */
#include "norvo/accounting/prints/vat_settlement_runs.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "common/vat.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_settlement_print.h"
#include "norvo/accounting/vat_cards/vat_declaration_print.h"
#include "norvo/accounting/vat_cards/vat_tables.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "rules/money.h"

namespace norvo {

namespace {

// One print from its window to its line in the archive's journal.
struct SettlementRun {
    Code action;
    bool definitive;
    int place = 0;  // of the register whose pages it continues
    Code question = text_id::SLP1;
    // Initialised from definitive, so it must stay declared after it.
    StatutoryRun statutory {definitive};
    // The register's last page as it stood before printing; store_last_page compares the record
    // with it.
    int pages_before = 0;

    Result print(std::string_view title, const SettlementFigures& figures,
        const std::function<void(SettlementReport&)>& pages, const std::function<Result()>& store);
    Result store_last_page() const;
};

Result SettlementRun::store_last_page() const
{
    const auto book = register_at(place);
    // Nothing to keep is a success, so that the storing goes on.
    if (!book || !is_on(program_option::numbers_statutory_pages))
        return 0;
    // Read again because another print may have used the register meanwhile. If 40 was the last
    // page before printing and the record now says 43, the refusal stops the storing and nothing
    // is committed.
    auto kept = find_record(TBRV::by_code((*book)[TBRV::RVCD]));
    if (kept && kept[TBRV::last_page] != pages_before)
        return refusal::printed_data_changed;
    return kept ? store_record(kept.set(TBRV::last_page, statutory.last_page), kept.id) : kept.result;
}

// Each month, or quarter, is due by itself.
std::string about_joined_periods(const Period& period)
{
    // Compares the end of the oldest unsettled entry's period with the end of this one. By months,
    // an entry of 10 January in a settlement up to 31 March gives a warning that names 31 January;
    // without such an entry both days are equal and there is none.
    const DayNumber first = first_unsettled_entry();
    const DayNumber due = first ? fill_period_liqiva(first).last_day : period.to;
    return due < period.to ? MGetString(text_id::SLPu, {day_in_words(due)}) : "";
}

Result SettlementRun::print(std::string_view title, const SettlementFigures& figures,
    const std::function<void(SettlementReport&)>& pages, const std::function<Result()>& store)
{
    SettlementReport report(layouts::LIQI::layout, {.action = action, .definitive = statutory.can_count()});
    if (!report)
        return database::code::cancelled;
    const Period period {figures[TBLQ::from], figures[TBLQ::to]};
    report.set_title(title);
    report.set_selection(Selection()
                             .add(figures[TBLQ::description])
                             .add(period_in_words(period))
                             .add(statutory.trial_mark(report)));
    if (const auto book = register_at(place)) {
        // Taken before any page is printed, as the heading numbers on from it.
        pages_before = (*book)[TBRV::last_page];
        report.band(layouts::LIQI::HDLQ)
            .set(layouts::LIQI::fiscal_heading,
                fill_intestazione_fiscali(
                    report, (*book)[TBRV::description], pages_before, period.to, BookOf::vat_year));
    }
    pages(report);

    // Stays so until the storing is tried: a definitive print that is not confirmed answers as
    // cancelled.
    Result stored = database::code::cancelled;
    const std::string warnings = definitive
        ? joined_words({about_joined_periods(period), about_coming_invoices(period, text_id::SRIl)}, "\n\n")
        : "";
    if (statutory.finish(report, question, warnings)) {
        Transaction transaction;
        // The page number goes first, so a register that has changed stops the run before the
        // settlement is touched. Commit is reached only when both succeed, and its result replaces
        // the number that store may have answered.
        stored = store_last_page();
        if (stored.ok())
            stored = store();
        if (stored.ok())
            stored = transaction.commit();
    }
    // Stands after the transaction's block, so the journal line is written whether or not the
    // storing went through.
    statutory.note(action, period, stored.ok());
    const Result refreshed = refresh_company();  // the copy may hold what was undone
    // A trial stores nothing, so what counts for it is the refresh.
    return definitive && !stored.ok() ? stored : refreshed;
}

Result print_period(SettlementRun& run, const Settlement& settlement, const std::function<Result()>& store)
{
    return run.print(
        "Liquidazione IVA", settlement.figures,
        [&](SettlementReport& report) { print_settlement(report, settlement); }, store);
}

// Reads the record again and changes just these two fields. It runs as the store function of a
// print, inside its transaction.
Result mark_as_printed(std::int32_t number)
{
    auto kept = find_record(TBLQ::by_number(number));
    return kept ? store_record(kept.set(TBLQ::is_final).set(TBLQ::printed_on, today()), kept.id)
                : kept.result;
}

// Called only after a good result, so the settlement that ends the year is stored by the time this
// is said.
void tell_of_years_end(const SettlementRun& run, const Period& period)
{
    if (!run.definitive || !ends_year(period.to))
        return;
    run.statutory.note(text_id::CLAN, period, true);
    say_outcome(MGetString(text_id::CLAN));
}

Record<TBDP::Stored> declaration_of(const Settlement& settlement)
{
    using namespace TBDP;
    const SettlementFigures& figures = settlement.figures;
    const SettlementPeriod period = fill_period_liqiva(figures[TBLQ::to]);
    Record<Stored> declared;
    begin_declaration(declared, declaration::periodic);
    declared.set(DPan, figures[TBLQ::year]).set(DPme, period.month).set(DPtr, period.quarter);
    declared.set(DPoa, settlement.declared_sales).set(DPpa, settlement.declared_purchases);
    // Intra-EU amounts are gathered from all rows into one of two fields, by the kind of the row's
    // register.
    for (const VatProgressive& row : settlement.rows) {
        const bool bought
            = find_record(TBRV::by_code(row[TBPI::vat_register]))[TBRV::kind] == lrvt::purchases;
        declared.add(bought ? DPpu : DPau, rules::in_account_currency(row[TBPI::intra_eu]));
    }
    declared.set(DP24, figures[TBLQ::owed]).set(DP25, figures[TBLQ::deducted]);
    declared.set(DP32, figures[TBLQ::previous_debit]).set(DP33, figures[TBLQ::previous_credit]);
    declared.set(DP34, figures[TBLQ::credit_used]);
    declared.set(DP38, figures[TBLQ::interest]).set(DP39, figures[TBLQ::advance]);
    complete_declaration(declared);
    // Has to follow complete_declaration, so that the settlement's own amount is what stands in
    // both fields.
    for (const auto& paid : {DP40, DP41})  // a debt too small to pay goes on to the next period
        declared.set(paid, figures[TBLQ::to_pay]);
    return declared;
}

// Empty when the year can be closed.
std::string what_the_year_lacks(DayNumber last_day)
{
    for (const VatRegister& book : vat_registers())
        if (book[TBRV::printed_to] < last_day)
            return formatted(MGetString(text_id::LAN1), register_name(book));
    return company_status()[SYST::settled_to] < last_day ? MGetString(text_id::LAN2) : "";
}

}

std::vector<std::string> activity_choices()
{
    // Starts with one empty code, which stands for the whole company at position 1.
    std::vector<std::string> codes(1);
    // Blank codes are skipped, so a position counts filled ones: with the first blank and the
    // second "B", position 2 is "B". The panel and the run both build the list here and so agree
    // on positions.
    for (const auto& activity : TBUT::UTC)
        if (company_record()[TBUT::UTAI] && !company_record().blank(activity))
            codes.push_back(company_record()[activity]);
    return codes;
}

Result list_calc_liqiva(const CALP::Options& wanted)
{
    SettlementRequest request {wanted.to, wanted.description, wanted.credit_used};
    // Positions count from 1: with "", "A" and "B", choice 3 takes index 2, "B". Choice 1 or one
    // outside the list leaves the request on the whole company.
    if (const auto activities = activity_choices();
        wanted.activity > 1 && wanted.activity <= std::ssize(activities))
        request.activity = activities[wanted.activity - 1];
    if (wanted.definitive && !request.activity.empty())
        return refusal::final_settlement_impossible;
    Settlement settlement;
    if (const Result calculated = calculate_settlement(request, settlement); !calculated.ok())
        return calculated;
    // Changes the printed figures only, not the request; a definitive run with an activity was
    // refused above.
    if (!request.activity.empty())
        settlement.figures.set(TBLQ::description, "Attività " + request.activity);
    SettlementRun run {CALP::Options::code, wanted.definitive, 0, text_id::CLP1};
    // The store function gets the same settlement that was printed, so that it can be held against
    // what the period gives then.
    const Result result
        = print_period(run, settlement, [&] { return store_settlement(request, settlement); });
    if (result.ok())
        tell_of_years_end(run, settlement.period());
    return result;
}

Result list_stampa_liqiva(const STLP::Options& wanted)
{
    const auto stored = settlements_of(company_status()[SYST::vat_year]);
    // The position comes from a list read earlier by the panel, so it is checked against the list
    // as it is now.
    if (wanted.settlement < 1 || wanted.settlement > std::ssize(stored))
        return refusal::wrong_period;
    const std::int32_t number = stored[wanted.settlement - 1][TBLQ::number];
    if (!ZRTLock(TBLQ::code, number).ok())
        return refusal::card_in_use;
    Settlement settlement;
    // From the lock on, failures are gathered in result instead of returned, because each way out
    // has to pass the unlock below.
    Result result = read_settlement(number, settlement);
    // A final settlement can still be printed as a trial, but not made final twice.
    if (result.ok() && wanted.definitive && settlement.figures[TBLQ::is_final])
        result = refusal::settlement_final;
    SettlementRun run {STLP::Options::code, wanted.definitive, wanted.place};
    if (result.ok())
        result = print_period(run, settlement, [&] { return mark_as_printed(number); });
    ZRTUnlock(TBLQ::code, number);
    return result;
}

static Result print_and_settle(
    const LIPE::Options& wanted, const SettlementRequest& request, const Settlement& settlement)
{
    SettlementRun run {LIPE::Options::code, wanted.definitive, wanted.place};
    // Storing and marking run in the same transaction, so a settlement cannot stay behind stored
    // but unmarked. The number answered by the first step finds the record for the second.
    const Result result = print_period(run, settlement, [&] {
        const Result number = store_settlement(request, settlement);
        return number.ok() ? mark_as_printed(number) : number;
    });
    if (result.ok())
        tell_of_years_end(run, settlement.period());
    return result;
}

Result list_liqiva(const LIPE::Options& wanted)
{
    const SettlementRequest request {wanted.to, wanted.description, wanted.credit_used};
    Settlement settlement;
    if (const Result calculated = calculate_settlement(request, settlement); !calculated.ok())
        return calculated;
    // Filled from the figures in memory, so the declaration and the statement come from one
    // calculation.
    auto declared = declaration_of(settlement);
    Result result;
    if (wanted.form == LIPE::Form::declaration)
        result = print_periodic_declaration(declared) ? Result() : Result(database::code::cancelled);
    else
        result = print_and_settle(wanted, request, settlement);
    // Comes after the settlement's own transaction, so declining the card leaves the settlement as
    // stored. It is offered after a trial too.
    if (result.ok() && wanted.declares && work_is_confirmed(MGetString(text_id::GFDD), "A&ggiungi"))
        return add_card(declared);
    return result;
}

Result list_stampa_liqiva_annuale(const LIAN::Options& wanted)
{
    AnnualSettlement year;
    if (const Result calculated = calculate_year(year); !calculated.ok())
        return calculated;
    SettlementRun run {LIAN::Options::code, wanted.definitive, wanted.place};
    // Only a definitive run looks for what is missing, and the user may still go on despite it.
    const std::string lacking = wanted.definitive ? what_the_year_lacks(year.whole.period().to) : "";
    if (!lacking.empty() && !run.statutory.goes_on_despite(lacking))
        return database::code::cancelled;
    // A copy, so that the typed description reaches the heading while close_vat_year gets the year
    // as calculated.
    SettlementFigures heading = year.whole.figures;
    heading.set(TBLQ::description, wanted.description);
    return run.print(
        "Liquidazione IVA annuale " + std::to_string(heading[TBLQ::year]), heading,
        [&](SettlementReport& report) { print_annual_settlement(report, year); },
        [&] { return close_vat_year(year); });
}

}
