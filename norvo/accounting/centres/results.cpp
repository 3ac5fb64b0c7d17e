/*
 * Prints two views of what the centres cost and earn: a balance by centre, account or aggregation,
 * and cards that list the single rows of each centre with a running result. Both read the
 * movements of a period by date through the same walk, and turn each signed amount into a cost or
 * a revenue with Outcome. The balance first gathers sums by centre and account, then derives every
 * form of the print from them. The cards gather whole rows by centre before they print. The panels
 * decide which options can be entered, and the balance's panel also refuses a missing or unknown
 * code.
 */
#include "norvo/accounting/centres/results.h"

#include "common/errors.h"
#include "database/records.h"
#include "layouts/BICR.h"
#include "layouts/PACR.h"
#include "norvo/accounting/accounts.h"
#include "norvo/accounting/centres/aggregations.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/session/records.h"
#include "records/DBCA.h"
#include "records/DBSK.h"
#include "records/TBCR.h"
#include "rules/money.h"

#include <map>

namespace norvo {

using BICR::Mode;
using BICR::Period;
using rules::Dec;

namespace {

// Both columns are kept as positive figures in the usual case, so the result is revenues less
// costs.
struct Outcome {
    Dec costs;
    Dec revenues;

    // A credit note lowers the column of its account; on other accounts the sign says which it is.
    static Outcome of(std::string_view account, const Dec& amount)
    {
        // On a cost account -100 gives costs of 100, and a credit note of 30 gives costs of -30,
        // not revenues. On an account of neither kind -50 is a cost and 50 a revenue; zero falls
        // to the revenues.
        const CentreKind kind = kind_by_ledger_group(account);
        const bool is_cost = kind == CentreKind::none ? amount.sign() < 0 : kind == CentreKind::cost;
        return is_cost ? Outcome {-amount, {}} : Outcome {{}, amount};
    }
    Outcome& operator+=(const Outcome& more)
    {
        return *this = {costs + more.costs, revenues + more.revenues};
    }
    Outcome share(const Dec& percentage) const
    {
        return {percent(percentage, costs, get_valuta_di_conto()),
            percent(percentage, revenues, get_valuta_di_conto())};
    }
    Dec result() const { return revenues - costs; }
};

// Each row of the period's movements, by date.
template <class Visit>
void each_row_in(BasicReport& report, const Range<DayNumber>& period, const Visit& visit)
{
    // Rows are visited in the order of their movements' dates. The running result of the cards
    // rests on this.
    auto movements = scan_range(DBMC::by_date, period);
    for (const auto& movement : report.walk(movements)) {
        auto rows = scan(DBRB::by_head(movement[DBMC::number]));
        for (const auto& row : rows)
            visit(movement, row);
        report.fail(rows.result());
    }
}

// The old year ends with its own last day, as in the ledger, also up to a day of the new one.
Range<DayNumber> period_of(const BICR::Options& wanted)
{
    const Range<DayNumber> year = fiscal_year();
    if (wanted.period != Period::to_date)
        return wanted.period == Period::year ? year : wanted.dates;
    // Up to a date, the first day is that of the fiscal year and the one in the options is
    // ignored. An end of 0 means that none was given. While working on a previous year that ends
    // on 31 December, both 0 and 15 January become 31 December; otherwise the end stays as given.
    const DayNumber last = wanted.dates.to;
    const bool is_later = last == 0 || last > year.to;
    return {year.from, is_later && rules::settings().works_on_previous_year ? year.to : last};
}

bool is_of_one_aggregation(Mode mode)
{
    return mode == Mode::aggregation_summary || mode == Mode::aggregation_accounts;
}

class Balance {
public:
    explicit Balance(const BICR::Options& wanted);
    void print();

private:
    using BalanceReport = decltype(Report(layouts::BICR::layout));
    using Name = BalanceReport::Name;

    std::vector<AggregatedCentre> centres_of(std::string_view aggregation);
    std::vector<AggregatedCentre> wanted_centres();
    Outcome outcome_of(const AggregatedCentre& member);
    void print_line(Name band, std::string_view code, std::string_view name, const Outcome& outcome);
    void list_bilcr(const std::vector<AggregatedCentre>& centres);
    void list_bilcr_riepil(const std::vector<AggregatedCentre>& centres);
    void list_bilcr_aggr_riepil();

    // Held by reference: the options must outlive the balance.
    const BICR::Options& wanted;
    BalanceReport report;
    // By centre, then by account. print() fills it before any list is made, as the choice of
    // centres is taken from its keys.
    std::map<std::string, std::map<std::string, Outcome>> accounts_of;  // each centre that has moved
    // Grows in the lists by centre. The list of all aggregations leaves it at zero.
    Outcome total;
};

Balance::Balance(const BICR::Options& wanted)
    : wanted(wanted)
    , report(layouts::BICR::layout, {.steps = get_num_in_file(DBMC::code)})
{
}

std::vector<AggregatedCentre> Balance::centres_of(std::string_view aggregation)
{
    std::vector<AggregatedCentre> centres;
    // A failure goes to the report, and whatever centres were found are still used.
    report.fail(get_centri_di_costo_from_aggregazione(aggregation, centres));
    // Centres without movements would print as empty lines. Dropping them also means that the
    // later lookups in the map find an entry and don't add one.
    std::erase_if(
        centres, [&](const AggregatedCentre& member) { return !accounts_of.contains(member.centre); });
    return centres;
}

std::vector<AggregatedCentre> Balance::wanted_centres()
{
    if (is_of_one_aggregation(wanted.mode))
        return centres_of(wanted.aggregation);
    std::vector<AggregatedCentre> centres;
    // A summary takes the range of centres, the list by accounts takes all of them, and what
    // remains is the mode for one centre. Each counts in full, at 100 percent.
    for (const auto& [centre, accounts] : accounts_of)
        if (wanted.mode == Mode::summary ? wanted.centres.holds(centre)
                                         : wanted.mode == Mode::accounts || centre == wanted.centre)
            centres.push_back({centre, 100});
    return centres;
}

// Account by account, so that every form of the print has the same totals.
Outcome Balance::outcome_of(const AggregatedCentre& member)
{
    Outcome sum;
    // Each account takes its percentage before the sum. At 40 percent, costs of 200 and 50 give 80
    // and 20, together 100.
    for (const auto& [account, outcome] : accounts_of[member.centre])
        sum += outcome.share(member.percentage);
    return sum;
}

void Balance::print_line(Name band, std::string_view code, std::string_view name, const Outcome& outcome)
{
    namespace page = layouts::BICR;
    auto line = report.band(band);
    line.set(page::key, code).set(page::name, name).set(page::costs, outcome.costs);
    report.print(line.set(page::revenues, outcome.revenues).set(page::result, outcome.result()));
}

std::string name_of(const AggregatedCentre& member)
{
    const std::string name = find_record(TBCR::by_code(member.centre))[TBCR::CRDE];
    // A centre that counts in part shows how much, as in "Depot (40%)"; at 100 the name stands
    // alone.
    return member.percentage == Dec(100) ? name : name + " (" + member.percentage.text() + "%)";
}

void Balance::list_bilcr(const std::vector<AggregatedCentre>& centres)
{
    using namespace layouts::BICR;
    for (const AggregatedCentre& member : centres) {
        report.print_heading(report.band(RSBC).set(key, member.centre).set(name, name_of(member)), ROBC);
        // The lines show the same shares that outcome_of() adds up, so they agree with the total
        // below them.
        for (const auto& [account, outcome] : accounts_of[member.centre])
            print_line(ROBC, account, account_state(account).name, outcome.share(member.percentage));
        print_line(TOCR, member.centre, {}, outcome_of(member));
        total += outcome_of(member);
    }
}

void Balance::list_bilcr_riepil(const std::vector<AggregatedCentre>& centres)
{
    for (const AggregatedCentre& member : centres) {
        print_line(layouts::BICR::ROBC, member.centre, name_of(member), outcome_of(member));
        total += outcome_of(member);
    }
}

void Balance::list_bilcr_aggr_riepil()
{
    auto aggregations = scan(DBCA::by_code());
    for (const auto& aggregation : aggregations) {
        // The scan covers the whole archive, and the range is applied here.
        if (!wanted.aggregations.holds(aggregation[DBCA::CZCD]))
            continue;
        Outcome sum;
        // An aggregation whose centres haven't moved still gets its line, with zeros.
        for (const AggregatedCentre& member : centres_of(aggregation[DBCA::CZCD]))
            sum += outcome_of(member);
        print_line(layouts::BICR::ROBC, aggregation[DBCA::CZCD], aggregation[DBCA::description], sum);
    }
    report.fail(aggregations.result());
}

// Aggregations may have centres in common: their sum would mean nothing.
void Balance::print()
{
    if (!report)
        return;
    const Mode mode = wanted.mode;
    // Ranges that the mode doesn't use are passed as empty ones, so that the heading doesn't state
    // a limit that wasn't applied.
    report.set_selection(
        Selection()
            .add("Movimenti", period_of(wanted))
            .add("Centro", mode == Mode::summary ? wanted.centres : Range<std::string>())
            .add("Per aggregazione", mode == Mode::aggregations)
            .add("Aggregazioni", mode == Mode::aggregations ? wanted.aggregations : Range<std::string>())
            .add("Aggregazione " + wanted.aggregation, is_of_one_aggregation(mode)));
    // All rows are gathered before anything is printed. The first row of an account starts from
    // zero, so -100 and -50 on one cost account end as costs of 150.
    each_row_in(report, period_of(wanted), [&](const auto&, const auto& row) {
        accounts_of[row[DBRB::centre]][row[DBRB::account]]
            += Outcome::of(row[DBRB::account], row[DBRB::amount]);
    });
    if (mode == Mode::aggregations)
        list_bilcr_aggr_riepil();
    else if (mode == Mode::summary || mode == Mode::aggregation_summary)
        list_bilcr_riepil(wanted_centres());
    else
        list_bilcr(wanted_centres());
    // An empty print gets no total.
    if (report.has_printed() && mode != Mode::aggregations)
        print_line(layouts::BICR::TOBC, {}, {}, total);
    report.finish();
}

}

Result CentreBalancePanel::run(const Options& wanted)
{
    Balance(wanted).print();
    return 0;
}

void CentreBalancePanel::rules()
{
    const Mode mode = options.mode;
    show(options.centre, mode == Mode::one_centre);
    show(options.centres, mode == Mode::summary || mode == Mode::accounts);
    // By accounts the range is shown but can't be edited, because wanted_centres() doesn't look at
    // it in that mode.
    enable(options.centres, mode == Mode::summary);
    show(options.aggregations, mode == Mode::aggregations);
    show(options.aggregation, is_of_one_aggregation(mode));
    // Matches period_of(), which reads the first day only between two dates, and the last day
    // except for a whole year.
    enable(options.dates.from, options.period == Period::between);
    enable(options.dates.to, options.period != Period::year);
}

Refusal CentreBalancePanel::check()
{
    if (options.mode == Mode::one_centre && options.centre.empty())
        return {refusal::code_missing, options.centre};
    // Modes that don't work on one aggregation end here, whatever its field still holds.
    if (!is_of_one_aggregation(options.mode) || has_record(DBCA::by_code(options.aggregation)))
        return {};
    // An empty code and an unknown one are told apart, and both point to the same field.
    return {options.aggregation.empty() ? refusal::code_missing : refusal::not_in_table, options.aggregation};
}

// ---- The centres' cards

void CentreCardsPanel::start()
{
    options.dates = fiscal_year();
}

static bool passes(const Conditions& conditions, const auto& movement, const auto& row)
{
    // The account is read only if a condition concerns accounts, which spares a lookup for each
    // row.
    return conditions.pass(movement)
        && (!conditions.any(DBSK::code) || conditions.pass(find_record(DBSK::by_code(row[DBRB::account]))));
}

void list_part_cr(const PACR::Options& wanted)
{
    using namespace layouts::PACR;
    Report report(layout, {.steps = get_num_in_file(DBMC::code)});
    if (!report)
        return;
    report.set_selection(Selection().add("Movimenti", wanted.dates).add(wanted.conditions));
    // One centre asked for without naming it gives the cards of all.
    const bool takes_all = wanted.centres == ::PACR::Centres::all || wanted.centre.empty();
    // The rows come by date but are printed by centre, so both records are kept until the scan
    // ends. Within a centre they stay in order of date.
    std::map<std::string, std::vector<std::pair<Record<DBMC::Stored>, Record<DBRB::Stored>>>> rows_of;
    each_row_in(report, wanted.dates, [&](const auto& movement, const auto& row) {
        if ((takes_all || row[DBRB::centre] == wanted.centre) && passes(wanted.conditions, movement, row))
            rows_of[row[DBRB::centre]].emplace_back(movement, row);
    });
    // The number of centres is known only now, after the walk through the movements.
    report.phase(static_cast<std::int32_t>(rows_of.size()));
    auto line = report.band(ROPC);
    auto total = report.band(TOPC);
    for (const auto& [centre, rows] : report.walk(rows_of)) {
        if (wanted.own_pages)
            report.new_page();
        report.print_heading(report.band(RSPC).set(RBCR, centre).set(name, name_of({centre, 100})), ROPC);
        // This also sets the running result back to zero, so that each centre starts afresh.
        total.clear();
        for (const auto& [movement, row] : rows) {
            const Outcome outcome = Outcome::of(row[DBRB::account], row[DBRB::amount]);
            line.fill(movement).fill(row).set(name, account_state(row[DBRB::account]).name);
            line.set(costs, outcome.costs).set(revenues, outcome.revenues);
            // The line must have its costs and revenues before they are added, and takes the
            // running result after. Revenues of 100 followed by costs of 30 show 100 and then 70.
            total.add_up(line, costs, revenues).add(running, outcome.result());
            report.print(line.set(running, total[running]));
        }
        report.print(total.set(RBCR, centre));
    }
    report.finish();
}

}
