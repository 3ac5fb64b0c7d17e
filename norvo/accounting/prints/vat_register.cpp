/*
 * Prints a VAT register for a period and, when definitive, closes it: the totals of the year, the
 * last day, protocol and page are brought up to date. list_regiva checks the register, period and
 * dates, print_and_close prints, and close_register sums the entries again and stores if they
 * still match the print. The register record read before printing is passed all the way down, as
 * the state the closing compares with. The panel proposes the period that follows the last one
 * printed.
 */
#include "norvo/accounting/prints/vat_register.h"

#include "common/errors.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "common/vat.h"
#include "database/transaction.h"
#include "layouts/VRGV.h"
#include "norvo/accounting/prints/vat_progressives.h"
#include "norvo/accounting/prints/vat_register_print.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"

namespace norvo {

// ---- The definitive update

// The progressives are those of the current VAT year: the days of a closed one don't touch them.
static Result count_days(const VatRegister& book, int first, int last, Counting counting, PleaseWait& wait)
{
    // Settlement stays 0, the owner of the year's totals.
    const ProgressiveOwner owner {.year = company_status()[SYST::vat_year]};
    // With 2008 as VAT year, the days from 15/12/2007 to 31/1/2008 are counted from 1/1/2008.
    // Callers may pass a first day after the last, which stands for no days.
    const Period days {
        static_cast<DayNumber>(std::max(first, day_number(owner.year, 1, 1))), static_cast<DayNumber>(last)};
    RegisterSums sums;
    Result result = sum_register(book, days, sums, wait);
    if (result.ok())
        result = count_progressives(progressives_of(book, sums), owner, counting);
    return result.ok() ? count_purchases_for_resale(sums.for_resale, owner, counting) : result;
}

// The book is the register as it was before printing, kept is the one stored now. Check, totals
// and register share one transaction, so the totals can't move without printed_to moving too.
Result close_register(
    const VatRegister& book, const Period& period, const RegisterSums& printed, int last_page)
{
    Transaction transaction;
    auto kept = find_record(TBRV::by_code(book[TBRV::RVCD]));
    RegisterSums now;
    PleaseWait wait(MGetString(text_id::SOMR), get_num_in_file(DBPN::code));
    Result result = kept ? sum_register(book, period, now, wait) : kept.result;
    if (result.ok())
        result = ZRTUpdate_Local_Systatus(zrt_udp.status);
    if (!result.ok())
        return result;
    const int printed_to = kept[TBRV::printed_to];
    // Between the print and the closing, entries may have changed or another run may have closed
    // the register. Then the paper no longer agrees with the data, and nothing is stored.
    if (now != printed || printed_to != book[TBRV::printed_to]
        || kept[TBRV::last_page] != book[TBRV::last_page])
        return refusal::printed_data_changed;

    // The totals must cover the days up to printed_to, each once. With 31/3 printed, a period to
    // 28/2 takes March back; one from 1/3 to 30/4 adds just April, and one that ends on 31/3 adds
    // nothing.
    result = period.to < printed_to
        ? count_days(book, period.to + 1, printed_to, Counting::take_back, wait)
        : count_days(book, std::max<int>(period.from, printed_to + 1), period.to, Counting::add, wait);
    // printed_to may also go back, in step with the days taken back above.
    kept.set(TBRV::last_printed, printed.last_protocol)
        .set(TBRV::printed_to, period.to)
        .set(TBRV::last_page, last_page);
    if (result.ok())
        result = store_record(kept);
    return result.ok() ? transaction.commit() : result;
}

// ---- The run

// No later print would go back for them. Those of closed years don't matter any more.
static bool leaves_entries_out(const VatRegister& book, DayNumber first_day)
{
    // Looks at the days between the last print and the new period: printed to 31/1 with a period
    // from 1/3, it searches February for entries. If the period follows on directly there is no
    // gap and the answer is no.
    const auto unprinted = static_cast<DayNumber>(
        std::max(book[TBRV::printed_to] + 1, day_number(company_status()[SYST::vat_year], 1, 1)));
    auto entries = entries_of(book[TBRV::RVCD], {unprinted, static_cast<DayNumber>(first_day - 1)});
    return unprinted < first_day && entries.begin() != entries.end();
}

// One warning at most, the first that applies: dates outside the VAT year, then days already
// printed, then entries left out. 0 means there is nothing to ask.
static Code warning_of_dates(const VatRegister& book, const Period& period)
{
    const int year = company_status()[SYST::vat_year];
    if (calendar_date(period.from).year != year || calendar_date(period.to).year != year)
        return text_id::SRI2;
    if (period.from <= book[TBRV::printed_to])
        return text_id::SRI1;
    return leaves_entries_out(book, period.from) ? text_id::SRIg : 0;
}

static Result print_and_close(const VatRegister& book, const REGV::Options& wanted, StatutoryRun& run)
{
    const Period& period = wanted.period;
    // Whether the report is definitive is asked of the run, not of the options.
    RegisterReport report(layouts::SRGV::layout,
        {.steps = get_num_in_file(DBPN::code),
            .action = REGV::Options::code,
            .layout = is_on(program_option::upright_registers) ? layouts::VRGV::Stored::code : 0,
            .definitive = run.can_count()});
    if (!report)
        return database::code::cancelled;
    // Stays cancelled unless close_register is reached, so giving up at the broken protocols or at
    // the end of the print doesn't pass for a closing.
    Result stored = database::code::cancelled;
    const std::string broken = broken_protocols(book, period);
    if (broken.empty() || run.goes_on_despite(broken)) {
        report.set_title("Registro IVA " + register_name(book));
        report.set_selection(
            Selection().add(wanted.title).add(period_in_words(period)).add(run.trial_mark(report)));
        // Kept for close_register, which compares them with sums worked out anew.
        const RegisterSums printed = print_register(report, book, period);
        const bool closes_sales = wanted.definitive && book[TBRV::kind] == lrvt::sales;
        if (run.finish(
                report, text_id::SRI3, closes_sales ? about_coming_invoices(period, text_id::SRIo) : ""))
            stored = close_register(book, period, printed, run.last_page);
    }
    // Noted whatever the outcome, a print given up included, once the report could be opened.
    run.note(REGV::Options::code, period, stored.ok(), book[TBRV::RVCD]);
    // For a trial print nothing had to be stored, so the cancelled result from above must not get
    // out.
    return wanted.definitive ? stored : Result();
}

Result list_regiva(const REGV::Options& wanted)
{
    const auto book = register_at(wanted.place);
    if (!book)
        return refusal::not_in_table;
    if (wanted.period.to == 0 || wanted.period.is_reversed())
        return refusal::wrong_period;
    // The warnings compare dates with the current VAT year, so the company status has to be fresh
    // before they are worked out.
    if (const Result read = refresh_company(); !read.ok())
        return read;
    StatutoryRun run(wanted.definitive);
    const Code warning = wanted.definitive ? warning_of_dates(*book, wanted.period) : 0;
    if (warning && !run.goes_on_despite(MGetString(warning)))
        return database::code::cancelled;
    // A journal that can't be read also yields no entries; the result is asked so that it isn't
    // announced as empty.
    if (auto entries = scan(DBPN::by_number()); entries.begin() == entries.end() && entries.result().ok()) {
        say_outcome(MGetString(text_id::NOPN));
        return 0;
    }
    return print_and_close(*book, wanted, run);
}

// ---- The panel

void VatRegisterPanel::start()
{
    offer(options.place, register_names());
    options.place = 1;
    // Set before set_regiva_info, which keeps this end if it is not before the first day it finds.
    options.period.to = EndOfMonth(today());
    set_regiva_info();
}

// A register that was never printed begins after the journal book, or with the VAT year.
void VatRegisterPanel::set_regiva_info()
{
    const auto book = register_at(options.place);
    if (!book)
        return;
    const auto status = fresh_status();
    const DayNumber printed_to = (*book)[TBRV::printed_to];
    // Printed to 31/3/2008, the next period begins on 1/4/2008; an end before that becomes
    // 30/4/2008. If neither the register nor the journal book has a printed day, it begins on 1
    // January of the VAT year.
    options.printed_to = printed_to ? printed_to : status[SYST::journal_printed_to];
    options.period.from
        = options.printed_to ? options.printed_to + 1 : Kt2ToDate(status[SYST::vat_year], 1, 1);
    if (options.period.to < options.period.from)
        options.period.to = EndOfMonth(options.period.from);
    const DayNumber year_end = Kt2ToDate(calendar_date(options.period.from).year, 12, 31);
    options.period.to = std::min(options.period.to, year_end);  // protocols begin again after it
}

void VatRegisterPanel::rules()
{
    // Comes first, as the new register brings a new period, whose end the next step may then
    // change.
    if (changed(options.place))
        set_regiva_info();
    // The end is proposed when definitive or the register has just been changed. After that a day
    // typed in by hand is left alone unless it is later than today.
    const bool is_chosen = changed(options.definitive) || changed(options.place);
    if (options.definitive && (is_chosen || options.period.to > today()))
        options.period.to = end_of_closed_days(options.period);
}

Refusal VatRegisterPanel::check()
{
    if (!options.period.to)
        return {refusal::wrong_period, options.period.to};
    const DayNumber& first = options.period.from;
    // Days after the last print pass at once; an earlier first day is left to refuse_closed_day.
    return {first <= options.printed_to ? refuse_closed_day(first) : 0, first};
}

Result VatRegisterPanel::run(const Options& wanted)
{
    const Result result = list_regiva(wanted);
    // After a closing the panel goes back to a trial print of the following period, so running it
    // again doesn't close the next days by mistake.
    if (result.ok() && wanted.definitive) {
        options.definitive = false;
        set_regiva_info();
    }
    return result;
}

}
