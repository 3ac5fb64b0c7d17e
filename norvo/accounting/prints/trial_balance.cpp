/*
 * Prints the trial balance of the chart of accounts, of customers or of suppliers, and keeps the
 * rules of its panel. The figures come from totals kept on the cards or, when the period has
 * dates, from the entries; turnover_of makes that choice for both lists and brings in the previous
 * year's balance. Each printed line adds itself to the sums of its group and of the whole print,
 * from which print_outcome takes the closing difference. The chart gathers profit and the previous
 * year's result as it walks, so both are complete only after the last account.
 */
#include "norvo/accounting/prints/trial_balance.h"

#include "common/errors.h"
#include "common/ledger.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "layouts/BILV.h"
#include "norvo/accounting/account_rows.h"
#include "norvo/accounting/openings.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "norvo/trade/year_question.h"
#include "records/DBCF.h"
#include "records/DBSK.h"
#include "rules/account_code.h"

namespace norvo {

namespace page = layouts::BILV;
using Accounts = ::BILV::Accounts;
using Period = ::BILV::Period;
using rules::AccountKind;

namespace {

struct Line {
    std::string code;
    std::string name;
    AccountTurnover turnover;
};

class TrialBalance {
public:
    explicit TrialBalance(const BILV::Options& wanted);
    void print();

private:
    bool is_of_parties() const { return wanted.accounts >= Accounts::customers; }
    Range<DayNumber> dates() const;
    void write_head();
    AccountTurnover turnover_of(
        std::string_view code, const AccountTurnover& kept, const rules::Dec& of_previous_year);
    void print_parties();
    void print_chart();
    void print_group(const Line& group, const std::vector<Line>& lines);
    void print_line(const Line& line);
    void print_outcome();

    // Stands first because the initial values below read it, as does the constructor when it
    // chooses the number of steps.
    const BILV::Options& wanted;
    const std::size_t place = worked_totals() + (wanted.period == Period::as_updated ? 1 : 0);
    const CarriedAccounts carried_accounts;
    // Between two dates only the movements of those days count, so a balance from before has no
    // place.
    const bool adds_previous_year = adds_previous_balances() && wanted.period != Period::between;
    decltype(Report(page::layout)) report;
    AccountRows rows;
    rules::Dec profit;
    rules::Dec previous_outcome;  // of the accounts that bring nothing into this year
};

}

TrialBalance::TrialBalance(const BILV::Options& wanted)
    : wanted(wanted)
    , report(page::layout, {.steps = get_num_in_file(is_of_parties() ? DBCF::code : DBSK::code)})
{
}

// Open when the totals on the cards serve.
Range<DayNumber> TrialBalance::dates() const
{
    if (wanted.period == Period::to_date)
        return {0, wanted.dates.to};
    return wanted.period == Period::between ? wanted.dates : Range<DayNumber>();
}

void TrialBalance::write_head()
{
    if (is_of_parties())
        report.set_title(wanted.accounts == Accounts::customers ? "Bilancio di verifica dei clienti"
                                                                : "Bilancio di verifica dei fornitori");
    // Leaving out the special movements is told only where dates are set, for the kept totals are
    // read whatever escludi_speciali says.
    report.set_selection(
        Selection()
            .add_year()
            .add("Con i saldi dell'esercizio precedente", adds_previous_year)
            .add("Movimenti", dates())
            .add("Senza i movimenti speciali", escludi_speciali && !dates().is_open())
            .add("Saldi dell'ultimo aggiornamento a una data", wanted.period == Period::as_updated));
}

// 30 goes to debit, -30 to credit as 30; zero leaves both sides without an amount.
static AccountTurnover on_its_side(const rules::Dec& balance)
{
    return balance.sign() > 0 ? AccountTurnover {balance, {}} : AccountTurnover {{}, -balance};
}

// To be called once for each account: a previous balance that is not carried goes into
// previous_outcome, and a second call would count it twice.
AccountTurnover TrialBalance::turnover_of(
    std::string_view code, const AccountTurnover& kept, const rules::Dec& of_previous_year)
{
    AccountTurnover turnover = dates().is_open() ? kept : AccountTurnover();
    if (!dates().is_open())
        report.fail(rows.pn_agg_daav(code, dates(), turnover));
    if (!adds_previous_year)
        return turnover;
    // If the year before left 100 in debit, a carried account gets 100 more on its debit side;
    // another keeps its own turnover and adds 100 to previous_outcome.
    const rules::Dec before = in_this_years_currency(of_previous_year);
    if (carried_accounts.holds(code))
        return turnover += on_its_side(before);
    previous_outcome = previous_outcome + before;
    return turnover;
}

void TrialBalance::print_line(const Line& line)
{
    using namespace page;
    const AccountTurnover balance = on_its_side(line.turnover.balance());
    auto row = report.band(ROBV);
    row.set(account, line.code).set(name, line.name);
    row.set(debit, line.turnover.debit).set(credit, line.turnover.credit);
    row.set(debit_balance, balance.debit).set(credit_balance, balance.credit);
    report.print(row);
    // print_group empties TOMA before the lines of each group, while TOBV runs on to the end of
    // the print.
    for (const auto& total : {TOMA, TOBV})
        report.band(total).add_up(row, debit, credit, debit_balance, credit_balance);
}

void TrialBalance::print_parties()
{
    auto parties = scan(DBCF::by_code.beginning(wanted.accounts == Accounts::customers ? "C" : "F"));
    for (const auto& party : report.walk(parties)) {
        const auto kept = party[DBCF::totals[place]];
        const Line line {party[DBCF::CFCD], party[DBCF::CFDE],
            turnover_of(party[DBCF::CFCD], {kept[DBCF::Totals::debit], kept[DBCF::Totals::credit]},
                party[DBCF::totals[database::previous_totals]][DBCF::Totals::balance])};
        if (wanted.unmoved || !line.turnover.is_none())
            print_line(line);
    }
}

// A ledger group that has only one line needs no total.
void TrialBalance::print_group(const Line& group, const std::vector<Line>& lines)
{
    const auto shows = [&](const Line& line) { return wanted.unmoved || !line.turnover.is_none(); };
    const auto shown = std::ranges::count_if(lines, shows);
    // A balance by groups has a single line for each, which already bears the group's name.
    const bool has_heading = shown > 0 && wanted.accounts != Accounts::groups;
    if (has_heading)
        report.print_heading(
            report.band(page::RSMA).set(page::account, group.code).set(page::name, group.name), page::ROBV);
    report.band(page::TOMA).clear();
    for (const Line& line : lines)
        if (shows(line))
            print_line(line);
    if (has_heading && shown > 1)
        report.print(report.band(page::TOMA).set(page::name, group.name));
}

// Relies on the order by code: an upper account comes before its sub-accounts, and the next master
// prints the group collected so far.
void TrialBalance::print_chart()
{
    const AccountKind level = wanted.accounts == Accounts::groups ? AccountKind::master
        : wanted.accounts == Accounts::accounts                   ? AccountKind::account
                                                                  : AccountKind::sub_account;
    Line group;
    int type = 0;
    std::vector<Line> lines;
    auto accounts = scan(DBSK::by_code());
    for (const auto& account : report.walk(accounts)) {
        const Line line {account[DBSK::code_of_account], account[DBSK::description], {}};
        const AccountKind kind = rules::account_kind(line.code);
        if (kind == AccountKind::master) {
            // On the first row the group is blank and without lines, so nothing is printed. The
            // lines are emptied before the master itself can join them below, in a balance by
            // groups.
            print_group(std::exchange(group, line), std::exchange(lines, {}));
            type = account[DBSK::kind];
        }
        // A sub-account whose upper level is gone stands for itself.
        if (kind == level
            || (kind == AccountKind::sub_account
                && (lines.empty() || !line.code.starts_with(lines.back().code + '.'))))
            lines.push_back(line);
        // Only sub-accounts bring amounts: the lines above them are filled by adding these up.
        if (kind != AccountKind::sub_account)
            continue;
        const auto kept = account[DBSK::totals[place]];
        const AccountTurnover turnover
            = turnover_of(line.code, {kept[DBSK::Totals::debit], kept[DBSK::Totals::credit]},
                account[DBSK::totals[database::previous_totals]][DBSK::Totals::balance]);
        // There is always a line here, for a sub-account that fits under none has just made its
        // own. The dot in that test matters: 10.05 takes in 10.05.001 but not 10.051.
        lines.back().turnover += turnover;
        // The type is that of the master above. Revenues stand in credit: a balance of -1,000 adds
        // 1,000, costs of 700 take off 700, and profit is 300.
        if (type == lskt::costs || type == lskt::revenues)
            profit = profit - turnover.balance();
    }
    print_group(group, lines);
    // Goes through print_group so that it enters the totals too; the closing difference would
    // otherwise lack it.
    if (previous_outcome.sign() != 0)  // of no account yet
        print_group({{}, "Esercizio precedente", {}},
            {{{}, "Risultato dell'esercizio precedente", on_its_side(previous_outcome)}});
}

void TrialBalance::print_outcome()
{
    using namespace page;
    const auto total = report.band(TOBV);
    // A zero balance prints nothing. The band is emptied because two outcomes share it and may use
    // different columns.
    const auto say = [&](std::string_view words, const rules::Dec& balance) {
        auto outcome = report.band(ESBV);
        outcome.clear();
        if (balance.sign() != 0)
            report.print(outcome.set(name, words)
                             .set(balance.sign() > 0 ? debit_balance : credit_balance, balance.absolute()));
    };
    report.print(total);
    say(is_of_parties() ? "Saldo" : "Sbilancio", total[debit] - total[credit]);
    // With the sign turned, a profit of 300 stands as 300 in the credit column and a loss in the
    // debit one.
    say(profit.sign() > 0 ? "Utile (ricavi meno costi)" : "Perdita (costi meno ricavi)", -profit);
}

void TrialBalance::print()
{
    if (!report)
        return;
    write_head();
    // ESBV stands twice because print_outcome may print two such lines.
    report.ends_with(page::TOMA, page::TOBV, page::ESBV, page::ESBV);
    if (is_of_parties())
        print_parties();
    else
        print_chart();
    if (report.has_printed())
        print_outcome();
    report.finish();
}

void list_bilver(const BILV::Options& wanted)
{
    TrialBalance(wanted).print();
}

// ---- The panel

bool TrialBalancePanel::command_key(char32_t letter)
{
    // Each asterisk switches the state; other letters leave it as it is and are answered with
    // false.
    escludi_speciali ^= letter == '*';
    return letter == '*';
}

void TrialBalancePanel::rules()
{
    set_title(
        escludi_speciali ? "Bilancio di verifica · senza i movimenti speciali" : "Bilancio di verifica");
    enable(options.dates.from, options.period == Period::between);
    enable(options.dates.to, options.period == Period::between || options.period == Period::to_date);
}

Refusal TrialBalancePanel::check()
{
    // The other periods use no dates, so whatever the fields still hold is let pass.
    if (options.period != Period::to_date && options.period != Period::between)
        return {};
    if (!options.dates.to)
        return {refusal::wrong_period, options.dates.to};
    if (options.period == Period::between)
        return check_period_in_year(options.dates);
    // Up to a date, the first day is not used and only the last one is judged.
    return {check_year(options.dates.to), options.dates.to};
}

}
