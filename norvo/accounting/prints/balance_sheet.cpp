/*
 * Works out the balance sheet from the account cards and the sheet's items, and prints it.
 * print_balance_sheet takes the years from years_of, fills one BalanceSheet through read_accounts
 * and read_items, lets it calculate, and only then turns it into lines and pages. Accounts and
 * items both have to be in it before the calculation. balance_sheet_can_be_made belongs before the
 * print, which doesn't itself look for missing codes. What is returned tells which years, rounding
 * and lines were printed.
 */
#include "norvo/accounting/prints/balance_sheet.h"

#include "common/year-books.h"
#include "database/entry_facts.h"
#include "kt4/base/format.h"
#include "layouts/BCEE.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/openings.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "records/DBSK.h"
#include "records/TBXE.h"
#include "rules/account_code.h"
#include "rules/money.h"

namespace norvo {

namespace page = layouts::BCEE;
using SheetReport = Report<page::Stored>;
using rules::BalanceSheet;
using rules::SheetLine;

// balance_sheet_can_be_made takes these apart by position, so the order of the members counts. An
// empty result means that the options don't balance it, or that they name none; only the second is
// refused.
static rules::SheetRounding rounding_items(const STCE::Options& wanted)
{
    return {.assets = fixed_codes()[TBXF::assets_group],
        .liabilities = fixed_codes()[TBXF::liabilities_group],
        .reserves = fixed_codes()[TBXF::reserves_group],
        .extraordinary = company_status()[SYST::extraordinary_income_group],
        .result = wanted.balances_result ? wanted.result : ""};
}

bool balance_sheet_can_be_made(const STCE::Options& wanted)
{
    if (!tell_failure(refresh_company(), "Il bilancio non è stato stampato.").ok())
        return false;
    // An exact sheet passes no rounding to the calculation, so missing codes don't matter.
    if (wanted.exact)
        return true;
    const auto [assets, liabilities, reserves, extraordinary, result] = rounding_items(wanted);
    const bool lacks_codes
        = assets.empty() || liabilities.empty() || reserves.empty() || extraordinary.empty();
    const bool lacks_result = wanted.balances_result && result.empty();
    // One message at most: missing codes come before a missing result.
    if (lacks_codes || lacks_result)
        say_outcome(MGetString(lacks_codes ? text_id::XENC : text_id::XENR));
    return !lacks_codes && !lacks_result;
}

// ---- The figures

static DayNumber a_year_before(DayNumber day)
{
    // The last day of a month stays the last: 28 February 2025 gives 29 February 2024, and 29
    // February 2024 gives 28 February 2023. Any other day keeps its number.
    const CalendarDate date = calendar_date(day);
    const int last = DaysInMonth(date.month, date.year - 1);
    return Kt2ToDate(
        date.year - 1, date.month, day == EndOfMonth(day) ? last : std::min<int>(date.day, last));
}

static FinancialStatement years_of(const STCE::Options& wanted)
{
    const rules::Settings& settings = rules::settings();
    FinancialStatement statement {settings.year(), settings.previous_year, !wanted.exact};
    // In both cases only the dates are replaced, counted back from the session's year; the
    // currency stays that of settings.previous_year.
    if (settings.works_on_previous_year || settings.previous_year.end == 0) {
        statement.previous.start = a_year_before(settings.year().start);
        statement.previous.end = a_year_before(settings.year().end);
    }
    // Only this year is cut short; the one before keeps its full length.
    if (wanted.basis == STCE::Basis::to_date)
        statement.current.end = wanted.date;
    return statement;
}

// The card's own totals up to a date serve as far as they reach.
static Result balance_at(
    AccountRows& rows, RecordView<DBSK::Stored> account, DayNumber day, rules::Dec& balance)
{
    // These totals include the entries up to their own date. Reaching to 31 March, they serve for
    // 15 May, with the rows from 1 April added; for 15 February they already hold too much, and
    // the rows are added up from day 0 instead.
    const auto kept = account[DBSK::totals[worked_totals() + 1]];
    const DayNumber reach = kept[DBSK::Totals::date];
    AccountTurnover turnover;
    Range<DayNumber> period {0, day};
    if (reach <= day) {
        turnover = {kept[DBSK::Totals::debit], kept[DBSK::Totals::credit]};
        period.from = reach + 1;
    }
    const Result added = rows.pn_agg_daav(account[DBSK::code_of_account], period, turnover);
    balance = turnover.balance();
    return added;
}

static void read_accounts(SheetReport& report, const STCE::Options& wanted, BalanceSheet& sheet)
{
    using namespace DBSK;
    AccountRows rows;
    OpeningBalances openings;
    report.fail(read_openings(openings));
    int kind_of_group = 0;
    auto accounts = scan(by_code());
    for (const auto& account : report.walk(accounts)) {
        const rules::AccountKind depth = rules::account_kind(account[code_of_account]);
        // Relies on the order of the codes, which puts a master account before its sub-accounts:
        // these take over its kind.
        if (depth == rules::AccountKind::master)
            kind_of_group = account[kind];
        // An account without a layout line has no place on the sheet and is left out, whatever its
        // balance.
        if (depth != rules::AccountKind::sub_account || account.blank(layout_line))
            continue;
        const auto kept = account[totals[worked_totals()]];
        rules::TwoYears balance {kept[Totals::debit] - kept[Totals::credit],
            balance_a_year_before(account, zrt_udp.previous_year)};
        // Replaces the balance of the whole year, so it has to come before the opening is added. A
        // debit opening of 1000 and 200 more credit than debit this year make 800.
        if (wanted.basis == STCE::Basis::to_date)
            report.fail(balance_at(rows, account, wanted.date, balance.current));
        if (const auto opening = openings.find(account[code_of_account]); opening != openings.end())
            balance.current = balance.current + opening->second;
        sheet.add_account({account[layout_line], account[code_of_account], account[description], balance},
            account[other_layout_line], kind_of_group);
    }
}

static void read_items(SheetReport& report, BalanceSheet& sheet)
{
    using namespace TBXE;
    auto items = scan(by_code());
    for (const auto& item : report.walk(items))
        sheet.items.push_back({.code = item[XECD],
            .level = static_cast<rules::SheetLevel>(item[XEli]),
            .section = static_cast<rules::SheetSection>(item[XEgr]),
            .shown = item[XEvo],
            .computed = item[XECA],
            .formula = item[XEFO],
            .label = item[XEet],
            .description = item[XEDE],
            .element = item[XEx1],
            .total_element = item[XEx2]});
    std::ranges::sort(
        sheet.items, {}, [](const rules::SheetItem& item) { return rules::place_in_sheet(item.code); });
}

static void tell_doubts(const BalanceSheet& sheet)
{
    for (const std::string& cycle : sheet.cycles)
        say_outcome(formatted(MGetString(text_id::XECY), cycle));
    // Less than 1 either way is passed over: 0.99 stays silent, 1.00 is told, without its sign.
    for (const rules::Dec& difference : {sheet.imbalance.current, sheet.imbalance.previous})
        if (difference.absolute().compare(1) >= 0)
            say_outcome(formatted(MGetString(text_id::XEDF), grouped(difference.absolute().text())));
}

// ---- The pages

static SheetReport::Name band_of(const SheetLine& line)
{
    using namespace page;
    const bool is_heading = line.kind == SheetLine::heading;
    switch (line.level) {
    case rules::SheetLevel::section:
        return is_heading ? BCEG : BCE1;
    case rules::SheetLevel::item:
        return is_heading ? BCEV : BCE2;
    case rules::SheetLevel::sub_item:
        return is_heading ? BCES : BCE3;
    default:
        return line.kind == SheetLine::account ? BCED : BCE4;
    }
}

static std::string words_of(const SheetLine& line)
{
    if (line.kind == SheetLine::account)
        return line.code + ' ' + line.description;
    // A computed total goes by its plain description; only the others get the word in front.
    return line.kind == SheetLine::total && !line.computed ? "Totale " + line.description : line.description;
}

static void print_lines(SheetReport& report, FinancialStatement& statement)
{
    using namespace page;
    report.phase(static_cast<std::int32_t>(statement.lines.size()));
    for (const SheetLine& line : report.walk(statement.lines)) {
        auto band = report.band(band_of(line));
        band.set(label, line.kind == SheetLine::total ? "" : line.label).set(words, words_of(line));
        // Rounding stops at the items: the accounts beneath keep their decimals, so they may not
        // add up to the whole amount shown with them.
        const bool is_whole = statement.rounded && line.kind != SheetLine::account;
        const int decimals = is_whole ? 0 : rules::settings().account_decimals();
        const auto [this_year, year_before] = line.amounts;
        band.set(current, rules::in_both(this_year.widened(decimals), statement.current.currency));
        band.set(previous, rules::in_both(year_before.widened(decimals), statement.previous.currency));
        if (line.kind == SheetLine::heading)
            report.keep_together(band, BCES, BCE4);
        report.print(band);
    }
}

static rules::SheetAccounts accounts_wanted(const STCE::Options& wanted)
{
    if (wanted.kind != STCE::Kind::with_accounts)
        return rules::SheetAccounts::none;
    return wanted.skips_zero ? rules::SheetAccounts::not_zero : rules::SheetAccounts::all;
}

std::optional<FinancialStatement> print_balance_sheet(const STCE::Options& wanted)
{
    // Considered only for balances up to a date; it is said beforehand and noted among the
    // selections, too.
    const bool without_special = escludi_speciali && wanted.basis == STCE::Basis::to_date;
    if (without_special)
        say_outcome(MGetString(text_id::XESP));
    // The steps match the two scans below, accounts and items; printing the lines is a phase of
    // its own.
    SheetReport report(page::layout,
        {.steps = get_num_in_file(DBSK::code) + get_num_in_file(TBXE::code), .action = STCE::Options::code});
    if (!report)
        return {};
    FinancialStatement statement = years_of(wanted);
    statement.forced = force_bollati_anyway;
    report.set_selection(Selection()
                             .add("Bilancio al " + day_in_words(statement.current.end))
                             .add("Senza i movimenti speciali", without_special)
                             .add("Per i conti, dare meno avere", wanted.kind == STCE::Kind::with_accounts));
    BalanceSheet sheet;
    read_accounts(report, wanted, sheet);
    read_items(report, sheet);
    const rules::SheetRounding rounding = rounding_items(wanted);
    // The null pointer leaves out the rounding; lines_of then has to be asked for exact amounts,
    // too.
    sheet.calculate(wanted.exact ? nullptr : &rounding);
    statement.lines = lines_of(sheet,
        wanted.exact ? rules::SheetAmounts::exact : rules::SheetAmounts::rounded, accounts_wanted(wanted));
    print_lines(report, statement);
    // A print that didn't finish gives no statement, and no doubts are told about it.
    if (!report.finish())
        return {};
    tell_doubts(sheet);
    return statement;
}

}
