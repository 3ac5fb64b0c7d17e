/*
 * Prints the journal of a period, entry by entry with running totals, and on a definitive run
 * records how far the book has come. The panel proposes and checks the period, and list_giorcont
 * refuses what can't be printed before print_and_close asks the remaining questions and makes the
 * pages. PrintedBook holds the company status and a fingerprint of the entries from the time of
 * printing. close_period reads both again in a transaction and stores the new day and page if
 * nothing has changed in between.
 */
#include "norvo/accounting/prints/journal_book.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "common/year-books.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "layouts/GIOR.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/fingerprint.h"
#include "norvo/session/fresh_status.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"
#include "records/TBCC.h"
#include "rules/settings.h"

namespace norvo {

namespace page = layouts::GIOR;
using BookReport = Report<page::Stored>;
using database::StoredEntry;

// Until `visit` answers false.
static Result each_entry(const Period& period, const std::function<bool(const StoredEntry&)>& visit)
{
    auto heads = scan_between(DBPN::by_date(period.from), DBPN::by_date(period.to));
    for (const auto& head : heads) {
        StoredEntry entry;
        if (const Result read = read_card(head[DBPN::number], entry); !read.ok())
            return read;
        if (!visit(entry))
            break;
    }
    // A `visit` that ends the walk is no failure: the result is then that of the scan so far.
    return heads.result();
}

static AccountTurnover turnover_between(BookReport& report, DayNumber first, DayNumber last)
{
    AccountTurnover turnover;
    auto rows = scan_between(DBRN::by_date(first), DBRN::by_date(last));
    report.phase(get_num_in_file(DBRN::code));
    for (const auto& row : report.walk(rows))
        turnover += turnover_of(row);
    return turnover;
}

// ---- Before the first page. These two answer true when the print is not to go on.

static bool nokallregiva(const Period& period, StatutoryRun& run)
{
    // The first register with a broken protocol decides for all: the question is asked once, and
    // those behind it aren't looked at.
    for (const VatRegister& book : vat_registers())
        if (const std::string broken = broken_protocols(book, period); !broken.empty())
            return !run.goes_on_despite(broken);
    return false;
}

static bool nokbalance(BookReport& report, const Period& period, StatutoryRun& run)
{
    const bool balances = turnover_between(report, period.from, period.to).balance().sign() == 0;
    // A stopped walk has summed part of the rows, which needn't balance, so it ends the print
    // before the question is asked.
    return report.stopped() || (!balances && !run.goes_on_despite(MGetString(text_id::NSB4)));
}

// Their names; empty when none is missing.
static std::string registers_to_print(DayNumber last_day)
{
    std::string names;
    for (const VatRegister& book : vat_registers())
        if (book[TBRV::printed_to] < last_day)
            add_to_list(names, register_name(book));
    return names;
}

// Days without entries may be left out.
static bool follows_the_book(DayNumber first_day)
{
    const DayNumber printed_to = company_status()[SYST::journal_printed_to];
    if (first_day <= printed_to)
        return false;
    // The first entry after the printed days decides. With the book printed to 31 January, a
    // period from 10 February follows if no entry is dated 1 to 9 February; without later entries
    // any later start does.
    auto later = scan_from(DBPN::by_date(printed_to + 1));
    const auto next = later.begin();
    return next == later.end() || (*next)[DBPN::date] >= first_day;
}

// ---- The pages

// Entries that left with the closing of the year before.
static AccountTurnover left_between(DayNumber from, DayNumber to)
{
    using namespace SYST::LeftJournal;
    const auto status = record_by_id<SYST::Stored>(zrt_udp.company + 1);  // the session's copy has no days
    AccountTurnover left;
    // The first day counts and the last doesn't: `to` is the day on which the printed period
    // begins.
    const auto add = [&](DayNumber on, const AccountTurnover& turnover) {
        if (from <= on && on < to)
            left += turnover;
    };
    add(status[SYST::left_journal_on], {status[SYST::left_journal_debit], status[SYST::left_journal_credit]});
    for (const auto& place : SYST::left_journal_before)
        add(status[place][day], {status[place][debit], status[place][credit]});
    return left;
}

// The totals run from the first day of the fiscal year that the period begins in. Its pages also have entries
// of the year before.
static AccountTurnover brought_forward(BookReport& report, DayNumber first_day)
{
    // The current year is tried first, so the latest one that has begun by that day is taken. For
    // a year from 1 January and a period from 1 March, the rows to the end of February are summed.
    // A period before both years starts from zero.
    for (const rules::FiscalYear& year : {rules::settings().this_year, rules::settings().previous_year}) {
        if (year.start == 0 || year.start > first_day)
            continue;
        AccountTurnover turnover;
        if (year.start < first_day)
            turnover = turnover_between(report, year.start, first_day - 1);
        return turnover += left_between(year.start, first_day);
    }
    return {};
}

static void carry(BookReport& report, const AccountTurnover& more)
{
    // Head and foot get the same amounts, so that a page begins with the total at which the one
    // before it ended.
    for (const auto& band : {page::HDGI, page::FOGI})
        report.band(band).add(page::debit, more.debit).add(page::credit, more.credit);
}

static void print_side(
    BookReport& report, const std::string& code, const std::string& words, const AccountTurnover& side)
{
    using namespace page;
    if (!is_account(code))
        return;
    auto line = report.band(ROGI);
    line.set(account, code).set(account_name, account_state(code).name).set(text, words);
    // The totals take in the line after it is printed: if it opens a new page, what that page
    // brings forward doesn't contain it yet.
    report.print(line.set(debit, side.debit).set(credit, side.credit));
    carry(report, side);
}

static Fingerprint print_entries(BookReport& report, const Period& period)
{
    using namespace page;
    carry(report, brought_forward(report, period.from));
    report.phase(get_num_in_file(DBPN::code));
    Fingerprint printed;
    report.fail(each_entry(period, [&](const StoredEntry& entry) {
        // close_period builds its fingerprint through the same walk, so both have to take the
        // entries whole and in the same order.
        printed.add(entry);
        report.print_heading(
            report.band(REGI)
                .fill(entry.head)
                .set(reason_name, find_record(TBCC::by_code(entry.head[DBPN::reason]))[TBCC::description])
                .set(MODD, entry.head.blank(DBPN::document) ? 0 : entry.head[DBPN::document_date]),
            ROGI, ROGI);
        for (const auto& row : entry.rows) {
            print_side(report, row[DBRN::debit_account], row[DBRN::description], {row[DBRN::debit], {}});
            print_side(report, row[DBRN::credit_account], row[DBRN::description], {{}, row[DBRN::credit]});
        }
        return report.step();
    }));
    return printed;
}

// ---- The definitive update

namespace {

// What the print rests on, and what it came to.
struct PrintedBook {
    // Has to stay before `followed`, whose default reads it: members are initialised in the order
    // of their declaration.
    Period period;
    DayNumber printed_before = company_status()[SYST::journal_printed_to];
    int pages_before = company_status()[SYST::last_journal_page];
    bool followed = follows_the_book(period.from);
    Fingerprint entries;
};

}

static Result close_period(const PrintedBook& book, int last_page)
{
    Transaction transaction;
    Fingerprint now;
    Result result = ZRTUpdate_Local_Systatus(zrt_udp.status);
    if (result.ok())
        result = each_entry(book.period, [&](const StoredEntry& entry) {
            now.add(entry);
            return true;
        });
    // Comes before the comparison: a walk that broke off gives another fingerprint, and the error
    // would pass for changed data.
    if (!result.ok())
        return result;
    if (now != book.entries || book.printed_before != company_status()[SYST::journal_printed_to]
        || book.pages_before != company_status()[SYST::last_journal_page]
        || book.followed != follows_the_book(book.period.from))
        return refusal::printed_data_changed;

    // A period printed again doesn't move the book back: printed to 31 March, a second print of
    // February leaves 31 March. The page is set in either case.
    company_status()
        .set(SYST::journal_printed_to, std::max(book.printed_before, book.period.to))
        .set(SYST::last_journal_page, last_page);
    result = ZRTWrite_Systatus(zrt_udp.status);
    if (result.ok())
        result = unlink_open_items(book.period);
    // The commit waits for both the status and the unlinking, so the days don't count as printed
    // with the open items left linked.
    return result.ok() ? transaction.commit() : result;
}

// They begin again with each year, as those of the VAT registers do.
static int pages_so_far(const PrintedBook& book)
{
    const auto year_of = [](DayNumber day) { return year_of_book(day, BookOf::fiscal_year); };
    const DayNumber last = book.printed_before;
    // With calendar years and a book printed to 31 December on 40 pages, January starts from 0; if
    // January then took 5, February goes on from 5. A book without a printed day keeps the stored
    // count.
    return last != 0 && year_of(last) < year_of(book.period.to) ? 0 : book.pages_before;
}

static Result print_and_close(const GIOR::Options& wanted, PrintedBook& book, StatutoryRun& run)
{
    BookReport report(page::layout, {.steps = get_num_in_file(DBPN::code), .definitive = run.can_count()});
    if (!report)
        return database::code::cancelled;
    Result stored = database::code::cancelled;
    if (!nokallregiva(book.period, run) && !nokbalance(report, book.period, run)) {
        report.set_selection(Selection().add(period_in_words(book.period)).add(run.trial_mark(report)));
        report.band(page::HDGI)
            .set(page::fiscal_heading,
                fill_intestazione_fiscali(report, "Libro giornale", pages_so_far(book), book.period.to));
        book.entries = print_entries(report, book.period);
        if (run.finish(report, text_id::NSB5))
            stored = close_period(book, run.last_page);
        // close_period changes the session's copy before it is written, so after a failure that
        // copy could hold a day and page that weren't stored.
        ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "it is read again before anything rests on it");
    }
    run.note(GIOR::Options::code, book.period, stored.ok());
    return wanted.definitive ? stored : Result();
}

Result list_giorcont(const GIOR::Options& wanted)
{
    if (wanted.period.to == 0 || wanted.period.is_reversed())
        return refusal::wrong_period;
    // Has to come before PrintedBook is made, whose defaults are taken from the company status.
    if (const Result read = refresh_company(); !read.ok())
        return read;
    if (wanted.definitive && !registers_to_print(wanted.period.to).empty())
        return refusal::register_not_printed;
    PrintedBook book {.period = wanted.period};
    StatutoryRun run(wanted.definitive);
    if (wanted.definitive && !book.followed && !run.goes_on_despite(MGetString(text_id::NSB1)))
        return database::code::cancelled;
    return print_and_close(wanted, book, run);
}

// ---- The panel

void JournalBookPanel::start()
{
    options.printed_to = fresh_status()[SYST::journal_printed_to];
    options.period.from = options.printed_to ? options.printed_to + 1 : first_open_day();
    options.period.to = EndOfMonth(std::max(today(), options.period.from));
    const auto& [first, last] = options.period;
    // If the period begins on 1 December and today is 15 January, the proposed end of 31 January
    // is cut back to 31 December. `first` and `last` refer to the options themselves, so they show
    // the values just set.
    for (const rules::FiscalYear& year : {rules::settings().previous_year, rules::settings().this_year})
        if (year.start <= first && first <= year.end)
            options.period.to = std::min(last, year.end);  // the totals begin again after it
}

void JournalBookPanel::rules()
{
    // The end is replaced when the definitive print has just been chosen or when it lies beyond
    // today; another end that was typed stays.
    if (options.definitive && (changed(options.definitive) || options.period.to > today()))
        options.period.to = end_of_closed_days(options.period);
}

Refusal JournalBookPanel::check()
{
    if (!options.period.to)
        return {refusal::wrong_period, options.period.to};
    const DayNumber& first = options.period.from;
    return {first <= options.printed_to ? refuse_closed_day(first) : 0, first};
}

Result JournalBookPanel::run(const Options& wanted)
{
    const Result result = list_giorcont(wanted);
    if (result.ok())
        close();
    // Here the user is told which registers are missing and up to which day. The outcome then
    // becomes a cancelled run, and the panel stays open.
    if (result != refusal::register_not_printed)
        return result;
    const DayNumber last_day = wanted.period.to;
    say_outcome(MGetString(text_id::NSBr, {day_in_words(last_day), registers_to_print(last_day)}));
    return database::code::cancelled;
}

}
