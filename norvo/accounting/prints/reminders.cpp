#include "norvo/accounting/prints/reminders.h"

#include "database/entry_facts.h"
#include "layouts/PASO.h"
#include "norvo/accounting/prints/party_address.h"
#include "records/DBAG.h"
#include "records/DBEF.h"

namespace norvo {

using namespace layouts::PASO;

static void print_letter(decltype(Report(layout))& report, std::span<const scadpa> dues)
{
    const auto& first = dues.front().item;
    const std::string agent
        = first.blank(DBPA::agent) ? "" : find_record(DBAG::by_code(first[DBPA::agent]))[DBAG::name];
    report.new_page();
    report.set_page_number(1);
    const auto customer = find_record(DBCF::by_code(first[DBPA::party]));
    auto heading = report.band(HDSO).fill(customer).set(CFCD, first[DBPA::party]);
    fill_lines(heading, addressee, address_of(customer));
    heading.set(agent_name, first.blank(DBPA::agent) ? "Nessun agente" : agent);
    report.print(heading.set(his_agent, agent));
    auto row = report.band(ROSO);
    auto ending = report.band(FOSO).set(still_due, {});
    for (const scadpa& entry : report.walk(dues)) {
        row.fill(entry.item).set(due, entry.due()).set(amount, entry.scheduled.amount);
        report.print(row.set(still_due, entry.still_due));
        ending.add(still_due, entry.still_due);
    }
    report.print(ending);
}

// A bill that is marked as paid has brought its money, also while the entry of it is still to come; not if it
// came back afterwards. One that came back may have been replaced by another, due on a day of its own.
static bool is_paid_by_bill(const scadpa& entry, std::span<const Filed<DBEF::Stored>> bills_of_party)
{
    const std::string of_item = entry.item[DBPA::year] + entry.item[DBPA::document];
    const auto schedule = schedule_of(entry.item);
    std::vector<rules::LireEuro> returned;
    std::vector<rules::LireEuro> replaced;
    for (const auto& bill : bills_of_party)
        for (const auto& place : DBEF::document) {
            const auto document = bill[place];
            if (database::item_reference(document[DBEF::Document::date], document[DBEF::Document::reference])
                != of_item)
                continue;
            const bool is_paid = bill[DBEF::paid] && !bill[DBEF::unpaid];
            const bool is_own = bill[DBEF::due] == entry.due();
            if (is_paid && is_own)
                return true;
            if (is_own && bill[DBEF::unpaid])
                returned.push_back(document[DBEF::Document::instalment]);
            else if (is_paid
                && std::ranges::find(schedule, bill[DBEF::due], &rules::Instalment::due) == schedule.end())
                replaced.push_back(document[DBEF::Document::instalment]);
        }
    return std::ranges::find_first_of(returned, replaced) != returned.end();
}

static void leave_out_paid_by_bills(std::vector<scadpa>& dues)
{
    std::string party;
    std::vector<Filed<DBEF::Stored>> bills;
    std::erase_if(dues, [&](const scadpa& entry) {
        if (const std::string owing = entry.item[DBPA::party]; owing != party) {
            party = owing;
            bills.clear();
            for (const auto& bill : scan(DBEF::by_party(party)))
                bills.push_back(bill);
        }
        return is_paid_by_bill(entry, bills);
    });
}

// His credit notes may outweigh what is due.
static bool owes(std::span<const scadpa> dues)
{
    rules::LireEuro sum;
    for (const scadpa& entry : dues)
        sum = rules::sum(sum, entry.still_due);
    return rules::in_account_currency(sum).sign() > 0;
}

void listsole(LIPA::Options wanted)
{
    Report report(layout, open_items_order());
    if (!report)
        return;
    if (!wanted.dates.to)
        wanted.dates.to = today();
    report.use_header(wanted.letterhead ? INSO : INVU);
    report.band(HDSO).set(reference, today());
    const bool by_agent = wanted.print == LIPA::Print::reminders_by_agent
        || (!wanted.agents.from.empty() && wanted.parties.from.empty());
    const auto letter_of
        = [&](ItemHead item) { return by_agent ? agent_and_party(item) : item[DBPA::party]; };
    std::vector<scadpa> dues = due_list(report, wanted, Counterpart::customers, letter_of);
    leave_out_paid_by_bills(dues);
    each_run(report, dues, &scadpa::group, [&](std::span<const scadpa> dues) {
        if (owes(dues))
            print_letter(report, dues);
    });
    report.finish();
}

}
