/*
 * Adds up what is still due by party, bank, agent or day, and prints it by instalment or with a
 * line for each group. The dues come from due_list, which is given the function that makes the
 * group key; each_run hands them on a group at a time, and owed_in sums them. DetailedSchedule
 * prints the instalments and sums of a group and carries the grand total to finish. list_lines
 * first gathers the groups, so that it can filter or rank them before it prints, and listdate goes
 * by day instead of by group.
 */
#include "norvo/accounting/prints/schedules.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "layouts/PASC.h"
#include "layouts/PAST.h"
#include "layouts/SCPD.h"
#include "norvo/prints/ranking.h"
#include "norvo/prints/selection.h"
#include "records/DBAG.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"

namespace norvo {

using Dues = std::span<const scadpa>;
using rules::in_account_currency;
using rules::LireEuro;

namespace {

// What isn't due yet is worked out, not stored, so the two parts always make up the total: 900 in
// all with 600 overdue leaves 300.
struct Owed {
    LireEuro overdue;
    LireEuro total;

    Owed& operator+=(const Owed& more)
    {
        return *this = {rules::sum(overdue, more.overdue), rules::sum(total, more.total)};
    }
    LireEuro not_yet_due() const { return rules::sum(total, -overdue); }
};

// A customer, a supplier or a bank, with all that falls due for it.
struct Group {
    std::string code;
    std::string name;
    Owed owed;
};

using Grouping = Group (*)(const scadpa&);

}

static Owed owed_in(Dues dues)
{
    // Read once, so that all dues of a sum are measured against the same day.
    const DayNumber day = today();
    Owed owed;
    // What falls due today already counts as overdue. With 300 due today and 200 tomorrow, 300 is
    // overdue out of 500.
    for (const scadpa& due : dues)
        owed += {due.due() <= day ? due.still_due : LireEuro(), due.still_due};
    return owed;
}

static std::string party_code(ItemHead item)
{
    return item[DBPA::party];
}

static std::string party_name(ItemHead item)
{
    return find_record(DBCF::by_code(item[DBPA::party]))[DBCF::CFDE];
}

// The bank stands on the supplier's record, not on the item, so a change there moves all his open
// items to the other bank.
static std::string our_bank(ItemHead item)
{
    return find_record(DBCF::by_code(item[DBPA::party]))[DBCF::CFbz];
}

// The amounts start at zero; the caller adds them.
static Group party_group(const scadpa& due)
{
    return {party_code(due.item), party_name(due.item), {}};
}

// Takes the code from the group key, so it fits a list made with our_bank and no other. Suppliers
// without a bank share the empty key and get a heading in words.
static Group bank_group(const scadpa& due)
{
    return {due.group,
        due.group.empty() ? "Nessuna banca assegnata" : find_record(DBBZ::by_code(due.group))[DBBZ::BZde],
        {}};
}

static std::string agent_name(std::string_view agent)
{
    return agent.empty() ? "Nessun agente" : find_record(DBAG::by_code(agent))[DBAG::name];
}

// Each has one line for it, after the instalments that it pays.
static std::vector<Group> money_on_account_in(Dues dues)
{
    std::vector<Group> parties;
    for (const scadpa& entry : dues) {
        if (!entry.is_on_account)
            continue;
        auto party = std::ranges::find(parties, party_code(entry.item), &Group::code);
        // Inserting may move the whole vector, so the iterator is taken anew from insert before it
        // is used below. Parties stay in the order in which they first turn up.
        if (party == parties.end())
            party = parties.insert(party, party_group(entry));
        party->owed += owed_in({&entry, 1});
    }
    return parties;
}

// ---- In detail

namespace {

// Serves for one print: build it, test report, print the groups, then call finish once. Each group
// adds itself to the grand total on its way, so finish has to come last.
class DetailedSchedule {
public:
    DetailedSchedule(
        const LIPA::Options& wanted, std::string_view title, const PrintOrder& order = open_items_order());
    void print_party(Dues dues);
    void print_bank(Dues dues);
    void print_agent(Dues dues);

    // Open to the callers, who need it to get the dues, to walk through the groups and to choose a
    // header.
    decltype(Report(layouts::PASC::layout)) report;
    using Name = decltype(report)::Name;
    void finish(Name total = layouts::PASC::RSST);

private:
    void print_group(const Group& group, Dues dues, Name heading, Name row);
    void print_sum(Name band, std::string_view of, const Owed& owed);

    Owed all;
};

}

DetailedSchedule::DetailedSchedule(
    const LIPA::Options& wanted, std::string_view title, const PrintOrder& order)
    : report(layouts::PASC::layout, order)
{
    // The constructor can't return a failure, so each print tests report itself before it goes on.
    if (!report)
        return;
    report.set_title(title);
    report.set_selection(open_items_selection(wanted, "Scadenze"));
}

void DetailedSchedule::print_sum(Name band, std::string_view of, const Owed& owed)
{
    using namespace layouts::PASC;
    report.print(report.band(band)
                     .set(name, of)
                     .set(overdue, owed.overdue)
                     .set(not_yet_due, owed.not_yet_due())
                     .set(still_due, owed.total));
}

// The heading and row bands are the caller's choice; the bands for money on account and for the
// sum follow from the row band.
void DetailedSchedule::print_group(const Group& group, Dues dues, Name heading, Name row_band)
{
    using namespace layouts::PASC;
    const bool is_of_bank = row_band.id == RFBZ.id;
    report.print_heading(report.band(heading).set(group_code, group.code).set(name, group.name), row_band);
    auto row = report.band(row_band);
    // Instalments are printed first and money on account after them, a line for each party, but
    // the sum takes in both: rows of 500 and a line of -200 end in 300.
    for (const scadpa& entry : report.walk(dues)) {
        if (entry.is_on_account)
            continue;
        const Owed owed = owed_in({&entry, 1});
        row.fill(entry.item).set(PAIM, total_of_document(entry.item));
        row.set(due, entry.due()).set(instalment, entry.number);
        row.set(amount, entry.scheduled.amount).set(still_due, entry.still_due);
        row.set(overdue, owed.overdue).set(not_yet_due, owed.not_yet_due());
        // The heading of a bank doesn't say whose instalment it is, so the row does; under a
        // party's own heading the name would just be repeated.
        report.print(row.set(name, is_of_bank ? party_name(entry.item) : ""));
    }
    for (const Group& party : money_on_account_in(dues))
        print_sum(is_of_bank ? RFAC : RSAC, party.name, party.owed);
    const Owed owed = owed_in(dues);
    print_sum(is_of_bank ? RFSC : RSSC, group.name, owed);
    all += owed;
}

void DetailedSchedule::print_party(Dues dues)
{
    using namespace layouts::PASC;
    const auto party = find_record(DBCF::by_code(dues[0].item[DBPA::party]));
    std::string about;
    for (const std::string& part :
        {party[DBCF::CFlo], party[DBCF::CFte], find_record(DBBA::by_code(party[DBCF::CFCB]))[DBBA::BADE],
            party.blank(DBCF::CFAG) ? "" : agent_name(party[DBCF::CFAG])})
        if (!part.empty())
            add_to_list(about, part, " · ");
    // Must come before print_group, which adds code and name to this same band and prints it.
    report.band(SCCF).set(details, about);
    print_group(party_group(dues[0]), dues, SCCF, RSCA);
}

void DetailedSchedule::print_bank(Dues dues)
{
    print_group(bank_group(dues[0]), dues, layouts::PASC::SCBZ, layouts::PASC::RFBZ);
}

void DetailedSchedule::print_agent(Dues dues)
{
    using namespace layouts::PASC;
    const std::string agent = dues[0].item[DBPA::agent];
    report.new_page();
    report.print_heading(report.band(SCAG).set(group_code, agent).set(name, agent_name(agent)));
    // All these dues belong to one agent, and the group key also holds the party, so this cuts
    // them into customers.
    each_run(report, dues, &scadpa::group, [&](Dues of_party) { print_party(of_party); });
    // Printed but not added to the grand total, which already has these amounts from the
    // customers' groups.
    print_sum(RSTP, agent_name(agent), owed_in(dues));
}

void DetailedSchedule::finish(Name total)
{
    // An empty print gets no line of zeros, but the report still has to be finished.
    if (report.has_printed())
        print_sum(total, {}, all);
    report.finish();
}

// ---- A line each

LireEuro no_overdue_limit()
{
    // Stands for no greatest amount: the panel fills it in beside a least amount, and
    // bound_in_words leaves it out of the heading.
    return rules::in_both({99'999'999'999, 2});
}

static bool is_within(const Range<LireEuro>& bounds, const LireEuro& overdue)
{
    const rules::Dec least = in_account_currency(bounds.from);
    const rules::Dec most = in_account_currency(bounds.to);
    const rules::Dec amount = in_account_currency(overdue);
    // Zero for both means no bounds. Otherwise both ends count: from 100 to 500 takes 100 and 500
    // but not 500.01, and from 0 to 500 leaves out a group whose overdue sum is below zero.
    return (least.sign() == 0 && most.sign() == 0)
        || (least.compare(amount) <= 0 && amount.compare(most) <= 0);
}

static std::string bound_in_words(const LireEuro& bound)
{
    const rules::Dec amount = in_account_currency(bound);
    return amount.sign() == 0 || bound == no_overdue_limit() ? "" : grouped(amount.at(2).text());
}

static std::vector<Group> greatest_debtors(const std::vector<Group>& groups)
{
    // The title in list_lines names this number too, so the two have to change together.
    constexpr std::size_t places = 50;
    const auto overdue = [](const Group& group) { return in_account_currency(group.owed.overdue); };
    Ranking<Group> ranking(
        [&](const Group& one, const Group& other) { return overdue(one).compare(overdue(other)) > 0; },
        places);
    // Groups with nothing overdue take no place, so the list can be shorter than the number of
    // places.
    for (const Group& group : groups)
        if (overdue(group).sign() > 0)
            ranking.add(group);
    return {ranking.begin(), ranking.end()};
}

// The two functions have to match: code_of makes the key by which the dues are grouped, and
// group_of names the group from its first entry, for a bank by reading that key.
static void list_lines(const LIPA::Options& wanted, Counterpart side, const std::string& title,
    std::string (*code_of)(ItemHead), Grouping group_of)
{
    using namespace layouts::PAST;
    Report report(layout, open_items_order());
    if (!report)
        return;
    const bool ranks = wanted.detail == LIPA::Detail::ranking;
    report.set_title(title + (ranks ? " (primi 50)" : ""));
    const Range overdue_bounds {bound_in_words(wanted.overdue.from), bound_in_words(wanted.overdue.to)};
    report.set_selection(
        Selection().add(open_items_selection(wanted, "Scadenze")).add("Scaduto", overdue_bounds));
    std::vector<Group> groups;
    each_run(report, due_list(report, wanted, side, code_of), &scadpa::group, [&](Dues dues) {
        Group group = group_of(dues[0]);
        group.owed = owed_in(dues);
        // The bounds are held against the overdue sum of the whole group, not against single
        // instalments. A ranking takes all groups here and chooses afterwards.
        if (ranks || is_within(wanted.overdue, group.owed.overdue))
            groups.push_back(std::move(group));
    });
    if (ranks)
        groups = greatest_debtors(groups);
    // Used for the rows and for the final line, whose code and name stay empty.
    const auto print = [&](auto band, const Group& group) {
        band.set(group_code, group.code).set(name, group.name).set(overdue, group.owed.overdue);
        report.print(band.set(not_yet_due, group.owed.not_yet_due()).set(still_due, group.owed.total));
    };
    // Sums the groups that are printed, after the bounds or the ranking, so the last line agrees
    // with the rows above it and not with all that is owed.
    Group all;
    for (const Group& group : report.walk(groups)) {
        print(report.band(ROST), group);
        all.owed += group.owed;
    }
    if (report.has_printed())
        print(report.band(RST2), all);
    report.finish();
}

// ---- The prints

void listcfpa(const LIPA::Options& wanted, Counterpart side, const PrintOrder& order)
{
    const std::string title = title_for("Scadenzario", side);
    // Both the lines and the ranking are made by list_lines; from here on it is about instalments.
    if (wanted.detail != LIPA::Detail::instalments)
        return list_lines(wanted, side, title, party_code, party_group);
    DetailedSchedule schedule(wanted, title, order);
    if (!schedule.report)
        return;
    each_run(schedule.report, due_list(schedule.report, wanted, side, party_code), &scadpa::group,
        [&](Dues dues) { schedule.print_party(dues); });
    if (order.to_viewer)  // asked for on the party's card
        schedule.report.say_when_empty("Nessuna scadenza aperta.");
    schedule.finish();
}

void listscadfobz(const LIPA::Options& wanted)
{
    const std::string title = "Scadenzario fornitori per banca";
    // Banks aren't ranked: a wish for a ranking becomes plain lines, with all banks in them.
    if (wanted.detail != LIPA::Detail::instalments) {
        LIPA::Options in_lines = wanted;
        in_lines.detail = LIPA::Detail::lines;
        return list_lines(in_lines, Counterpart::suppliers, title, our_bank, bank_group);
    }
    DetailedSchedule schedule(wanted, title);
    if (!schedule.report)
        return;
    schedule.report.use_header(layouts::PASC::HSF2);
    each_run(schedule.report, due_list(schedule.report, wanted, Counterpart::suppliers, our_bank),
        &scadpa::group, [&](Dues dues) { schedule.print_bank(dues); });
    schedule.finish(layouts::PASC::RFST);
}

void list_schedule_by_agent(const LIPA::Options& wanted)
{
    DetailedSchedule schedule(wanted, "Scadenzario clienti per agente");
    if (!schedule.report)
        return;
    // The list is keyed by agent and party but cut by agent alone here; print_agent cuts it again
    // by the full key.
    each_run(
        schedule.report, due_list(schedule.report, wanted, Counterpart::customers, agent_and_party),
        [](const scadpa& due) { return due.item[DBPA::agent]; },
        [&](Dues dues) { schedule.print_agent(dues); });
    schedule.finish();
}

void listdate(const LIPA::Options& wanted, Counterpart side)
{
    using namespace layouts::SCPD;
    Report report(layout, open_items_order());
    if (!report)
        return;
    report.set_title(title_for("Scadenzario", side) + " per data");
    report.set_selection(open_items_selection(wanted, "Scadenze"));
    // The same empty key for all items, so that parties aren't kept apart and the list can be cut
    // by due day.
    const auto list = due_list(report, wanted, side, [](ItemHead) { return std::string(); });
    auto row = report.band(RCPD);
    each_run(report, list, &scadpa::due, [&](Dues of_day) {
        // Puts the dividing line between days, not above the first one.
        if (report.has_printed())
            report.print(LIVU);
        for (const scadpa& entry : report.walk(of_day)) {
            if (entry.is_on_account)
                continue;
            // The day stands beside the first entry of its run, recognised by its address, and is
            // named again when the row no longer fits on the page. The other rows leave it out.
            const bool names_day = &entry == of_day.data() || !report.fits(RCPD);
            row.fill(entry.item).set(name, party_name(entry.item)).set(instalment, entry.number);
            row.set(due, names_day ? entry.due() : 0).set(amount, entry.scheduled.amount);
            report.print(row.set(still_due, entry.still_due));
        }
        for (const Group& party : money_on_account_in(of_day))
            report.print(report.band(RCAC).set(name, party.name).set(still_due, party.owed.total));
        // For a single entry the sum would say the same as the row above it.
        if (of_day.size() > 1)
            report.print(report.band(SCTP).set(due, of_day[0].due()).set(still_due, owed_in(of_day).total));
    });
    // Taken from the whole list, money on account included, so it equals the days added together.
    const Owed all = owed_in(list);
    if (report.has_printed())
        report.print(report.band(RSST)
                         .set(overdue, all.overdue)
                         .set(not_yet_due, all.not_yet_due())
                         .set(still_due, all.total));
    report.finish();
}

}
