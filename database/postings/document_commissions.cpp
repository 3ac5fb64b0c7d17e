// Commissions name the document that they were made of, and follow it when its number, day or customer is
// corrected: the next generation would make them once more. What the customer owes follows its agent.
#include "database/entry_facts.h"
#include "database/postings/documents.h"
#include "records/DBAG.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBPR.h"
#include "records/SYST.h"
#include "rules/commissions.h"
#include "rules/document_kind.h"
#include "rules/issued_documents.h"

#include <algorithm>

namespace database {

// A commission of nothing on the document's new day: it has been earned.
static void note_as_paid(Books& books, Filed<DBPR::Stored> commission, DayNumber date)
{
    for (const auto* amount : {&DBPR::price, &DBPR::net_price, &DBPR::fixed_amount, &DBPR::variable_amount})
        commission.set(*amount, {});
    commission.set(DBPR::discount, "").set(DBPR::document_discount, "");
    commission.id = 0;
    commission.set(DBPR::number, 0).set(DBPR::date, date).set(DBPR::year, calendar_date(date).year);
    books.write_card(commission);
}

// Due dates and reminders are asked for by agent. One that was typed in the ledger stays.
static void carry_agent_into_ledger(
    Books& books, RecordView<DBDF::Stored> was, const std::string& number, RecordView<DBDF::Stored> is)
{
    const std::string former = was[DBDF::agent], agent = is[DBDF::agent];
    if (agent == former || !rules::is_in_the_ledger(was, books.status()))
        return;
    const std::string reference = item_reference(was[DBDF::date], number);
    auto item = books.find(item_key(was[DBDF::party], reference));
    if (!item)  // after a slip with the customer, which the ledger has never had
        item = books.find(item_key(is[DBDF::party], reference));
    if (!item || (*item)[DBPA::agent] != former)
        return;
    item->set(DBPA::agent, agent);
    books.write(*item);
    if (auto entry = books.read<DBPN::Stored>((*item)[DBPA::entry])) {
        entry->set(DBPN::agent, agent);
        books.write(*entry);
    }
}

void post_commissions_of_document(Books& books, const SalesDocument* before, SalesDocument* after)
{
    if (!before || !after)
        return;
    const RecordView<DBDF::Stored> was = before->head, is = after->head;
    const std::string old_number = fill_numdoc_from_fields(was[DBDF::number], was[DBDF::suffix]);
    carry_agent_into_ledger(books, was, old_number, is);
    if (!rules::earns_commissions(was))
        return;
    const std::string number = fill_numdoc_from_fields(is[DBDF::number], is[DBDF::suffix]);
    const DayNumber old_date = was[DBDF::date], date = is[DBDF::date];
    if (number == old_number && date == old_date && is[DBDF::party] == was[DBDF::party])
        return;
    // What has been paid keeps its day, and nothing comes among it.
    const DayNumber settled = books.status()[SYST::commissions_printed];
    const bool is_open = std::min(old_date, date) > settled;
    books.each(DBAG::by_code(), DBAG::by_code(), [&](const Filed<DBAG::Stored>& agent) {
        for (auto& commission : books.all(DBPR::by_agent(agent[DBAG::agent], old_date, old_number))) {
            if (commission[DBPR::customer] != was[DBDF::party])
                continue;
            commission.set(DBPR::document, number).set(DBPR::customer, is[DBDF::party]);
            if (is_open)
                commission.set(DBPR::date, date).set(DBPR::year, calendar_date(date).year);
            books.write(commission);
            if (old_date <= settled && date > settled)
                note_as_paid(books, commission, date);
        }
        return true;
    });
}

}
