/*
 * Prints commissions in one of two reports: by agent with totals, or, when the first agent is a
 * certain marker, sales against cost by customer. The list by agent walks the archive, gathers the
 * commissions of one agent and day, sorts them by document number and passes them to AgentLines,
 * which sums a line until the document changes and a total until the agent does. A definitive list
 * also collects them for settlement, which is written only after the report has finished and the
 * user has agreed.
 */
#include "norvo/sales/commissions/listing.h"

#include "database/records.h"
#include "layouts/LPRO.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/prints/viewer.h"
#include "norvo/sales/commissions/settlement.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/trade/sale_prices.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <tuple>
#include <vector>

namespace norvo {

using namespace layouts::LPRO;
using LIPR::Kind;
using rules::LireEuro;

static constexpr std::string_view asks_for_markups = "^^^^";  // as the first agent

static PrintOrder print_order()
{
    return {.steps = get_num_in_file(DBPR::code), .action = LIPR::Options::code};
}

static bool is_selected(const LIPR::Options& wanted, CommissionView commission)
{
    return wanted.categories.holds(commission[DBPR::category]) && wanted.conditions.pass(commission);
}

static std::string customer_name(std::string_view customer)
{
    return find_record(DBCF::by_code(customer))[DBCF::CFDE];
}

// ---- Commissions

static rules::Dec calcola_percprovv(const LireEuro& amount, const LireEuro& base)
{
    const bool in_lire = company_status()[SYST::price_currency] == static_cast<int>(rules::Currency::lire);
    return in_lire ? rules::incidence(amount.lire, base.lire) : rules::incidence(amount.euro, base.euro);
}

namespace {

// Takes the commissions in the order of their agents and documents.
class AgentLines {
public:
    AgentLines(Report<Stored>& report, const LIPR::Options& wanted)
        : report(report)
        , wanted(wanted)
        , line(report.band(wanted.each_row ? RPR3 : RPR2))
        , total(report.band(wanted.each_row ? RTP2 : RTPR))
    {
        report.use_header(wanted.each_row ? HPR2 : HPRO);
    }

    void add(CommissionView commission)
    {
        // Before the first commission `agent` holds nothing, which differs even from a blank
        // agent, so the first one always opens a heading. The same state lets end_agent do nothing
        // when no commission came.
        if (commission[DBPR::agent] != agent) {
            end_agent();
            begin_agent(commission);
        } else if (wanted.each_row || document_of(commission) != listed)
            end_line();
        line.fill(commission);
        listed = document_of(commission);
        // A line adds up the commissions of one document. When each row is wanted, the branch
        // above has closed it after a single one.
        line.add(net, commission_base(commission));
        line.add(earned, rules::sum(commission[DBPR::fixed_amount], commission[DBPR::variable_amount]));
    }

    void end_agent()
    {
        if (!agent)
            return;
        report.keep_together(line, total);
        // The last line is still open and must be closed first, because only then does the total
        // contain it.
        end_line();
        // Calculated from the sums and not as a mean of the lines: 10 earned on 100 and 5 on 500
        // make 15 on 600, or 2.5 percent.
        report.print(total.set(percentage, calcola_percprovv(total[earned], total[net])));
        total.clear();
    }

private:
    void begin_agent(CommissionView commission)
    {
        agent = commission[DBPR::agent];
        report.print_heading(
            report.band(RPR1).fill(commission).set(name, find_record(DBAG::by_code(*agent))[DBAG::name]),
            line, total);
        total.fill(commission);
    }

    void end_line()
    {
        if (wanted.percentages)
            line.set(percentage, calcola_percprovv(line[earned], line[net]));
        report.print(line.set(name, customer_name(line[PRCL])));
        // The sums go into the total before the line is cleared for the next document.
        total.add_up(line, net, earned);
        line.clear();
    }

    // Report and options are only referred to, so both must outlive this object.
    Report<Stored>& report;
    const LIPR::Options& wanted;
    Band<Stored> line;
    Band<Stored> total;
    std::optional<std::string> agent;
    SoldOn listed;
};

}

static Result settle(const CommissionSettlement& settlement)
{
    const DayNumber settled = commissions_settled_to();
    // Starting in settled days is no refusal here, but puts a warning before the question. Settled
    // to 100, a first day of 100 warns and 101 does not.
    const bool repeats = settled != 0 && settlement.first_day() <= settled;
    const std::string warning = repeats ? MGetString(id("LPgi"), {day_in_words(settled)}) : "";
    if (!work_is_agreed_under_print(warning + MGetString(id("LPDF")), "Li&quida", "&Lascia così"))
        return database::code::cancelled;
    const Result written = settlement.write();
    // The day is asked for again, because `settled` still holds the one from before the writing.
    if (written.ok())
        say_outcome(MGetString(id("LPok"), {day_in_words(commissions_settled_to())}));
    return written;
}

// The archive's own order has those of a day as texts, 10 before 9.
static std::pair<int, SoldOn> number_of_document(CommissionView commission)
{
    const std::string document = commission[DBPR::document];
    int number = 0;
    // Reads the leading digits. Without any, the number stays 0 and the document comes first; 12/A
    // and 12/B have the same number and are then told apart by their texts.
    std::from_chars(document.data(), document.data() + document.size(), number);
    return {number, document_of(commission)};
}

static Result lista_provvigioni(const LIPR::Options& wanted)
{
    Report report(layout, print_order());
    if (!report)
        return 0;
    const bool selects = wanted.kind == Kind::selected;
    Selection selection;
    selection.add(wanted.kind == Kind::definitive ? "Elenco definitivo" : "Elenco di prova")
        .add("Documenti", wanted.period);
    if (selects)
        selection.add("Agenti", wanted.agents).add("Categorie", wanted.categories).add(wanted.conditions);
    report.set_selection(selection);
    AgentLines lines(report, wanted);
    std::vector<Record<DBPR::Stored>> of_day;
    // The sort is stable, so the rows of one document keep the order that the archive gave them.
    const auto print_day = [&] {
        std::ranges::stable_sort(of_day, {}, number_of_document);
        for (const auto& commission : of_day)
            lines.add(commission);
        of_day.clear();
    };
    // Made for each kind of list but filled for a definitive one alone, so its being empty is what
    // keeps a trial list from settling anything.
    CommissionSettlement settlement(wanted.period);
    auto commissions = scan(DBPR::by_agent());
    for (const auto& commission : report.walk(commissions)) {
        // Agents, categories and conditions count only for a selected list. A definitive one takes
        // the whole period, even if those fields still hold something.
        if (!wanted.period.holds(commission[DBPR::date])
            || (selects
                && !(wanted.agents.holds(commission[DBPR::agent]) && is_selected(wanted, commission))))
            continue;
        // The gathered commissions share agent and day, so comparing with the first is enough.
        if (!of_day.empty()
            && (of_day[0][DBPR::agent] != commission[DBPR::agent]
                || of_day[0][DBPR::date] != commission[DBPR::date]))
            print_day();
        of_day.push_back(commission);
        if (wanted.kind == Kind::definitive)
            settlement.add(commission);
    }
    // No further commission follows to set off the last day. It has to be printed before its agent
    // is closed, or its lines would be left out of his total.
    print_day();
    lines.end_agent();
    // The report is finished first, and unless it says yes nothing is settled.
    return report.finish() && !settlement.empty() ? settle(settlement) : Result(0);
}

// ---- Mark-ups

static void print_markup(Report<Stored>& report, CommissionView commission)
{
    const LireEuro unit_cost = fill_std_ropm(find_record(DBMG::by_code(commission[DBPR::article])));
    // The goods of a credit note come back.
    const bool is_credit = rules::in_account_currency(commission[DBPR::price]).sign() < 0;
    auto line = report.band(RPR5).fill(commission);
    // The price belongs to the quantity's unit and the cost to a piece: 2 boxes of 6 at 30.00 sell
    // for 60.00, and at 4.00 a piece cost 48.00, which leaves 12.00. Returned by a credit note,
    // the same goods give -60.00, -48.00 and -12.00.
    line.set(sold, rules::amount_of(commission[DBPR::quantity], commission[DBPR::net_price]));
    line.set(cost, rules::amount_of(pieces_of(commission), is_credit ? -unit_cost : unit_cost));
    report.print(line.set(margin, rules::sum(line[sold], -line[cost])));
}

static void lista_prospettoricarichi(const LIPR::Options& wanted)
{
    Report report(layout, print_order());
    if (!report)
        return;
    report.set_title("Prospetto dei ricarichi");
    report.set_selection(Selection()
                             .add("Documenti", wanted.period)
                             .add("Categorie", wanted.categories)
                             .add(wanted.conditions));
    report.use_header(HPR5);
    // Only the keys are kept for sorting by customer, day and number; the commission itself is
    // read again when it is printed.
    std::vector<std::tuple<std::string, DayNumber, std::int32_t>> entries;
    auto commissions = scan(DBPR::by_number());
    for (const auto& commission : report.walk(commissions))
        if (wanted.period.holds(commission[DBPR::date]) && is_selected(wanted, commission))
            entries.emplace_back(
                commission[DBPR::customer], commission[DBPR::date], commission[DBPR::number]);
    std::ranges::sort(entries);

    report.phase(static_cast<std::int32_t>(entries.size()));
    std::optional<std::string> current;
    for (const auto& [customer, day, number] : report.walk(entries)) {
        const auto commission = find_record(DBPR::by_number(number));
        // It may have been deleted since the first walk, and is then passed over.
        if (!commission)
            continue;
        if (customer != current) {
            current = customer;
            report.print_heading(report.band(RPD5).fill(commission).set(name, customer_name(customer)), RPR5);
        }
        print_markup(report, commission);
    }
    report.finish();
}

// ---- The panel

Result CommissionListPanel::run(const Options& wanted)
{
    if (wanted.agents.from == asks_for_markups) {
        lista_prospettoricarichi(wanted);
        return 0;
    }
    const Result result = lista_provvigioni(wanted);
    // The settled day may have moved, so the next period is proposed. If the user declined, the
    // start comes out as before.
    if (wanted.kind == Kind::definitive)
        start();
    return result;
}

void CommissionListPanel::start()
{
    options.period.from = day_after(commissions_settled_to());
}

void CommissionListPanel::rules()
{
    // A later start would close days whose commissions no agent has been given.
    if (options.kind == Kind::definitive && changed(options.kind))
        start();
    enable(options.period.from, options.kind != Kind::definitive);
    enable({options.agents, options.categories}, options.kind == Kind::selected);
    // One code or none: an empty list asks for no conditions.
    ask_conditions_of(std::vector<Code>(options.kind == Kind::selected ? 1 : 0, DBPR::code));
}

}
