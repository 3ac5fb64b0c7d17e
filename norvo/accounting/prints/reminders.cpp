/*
 * Writes a letter to each customer who still owes something once bills in collection and credit
 * notes have been taken into account. listsole gets the dues, grouped by customer or by agent and
 * customer, and leave_out_awaited lowers them for the whole list, after one question to the
 * person. For each group with_rests_set_off then trims what isn't due yet, owes decides whether a
 * letter is called for, and print_letter prints it. The order counts, because owes has to judge
 * the amounts that the letter will show.
 */
#include "norvo/accounting/prints/reminders.h"

#include "common/bills.h"
#include "kt4/base/format.h"
#include "layouts/PASO.h"
#include "norvo/accounting/prints/document_currency.h"
#include "norvo/accounting/prints/party_address.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/trade/letter.h"
#include "records/DBAG.h"
#include "rules/awaited_vat.h"
#include "rules/bounds.h"

namespace norvo {

using namespace layouts::PASO;

// At the invoice's own rate, less the money on account that pays the instalment: it comes behind it.
static rules::Dec due_abroad_of(
    const InvoicedAmount& invoice, const scadpa& entry, std::span<const scadpa> dues)
{
    // The entry has to be the element of dues itself, not a copy, because its neighbour is found
    // by address. For the last one, next is the end and isn't read.
    const scadpa* const next = &entry + 1;
    const bool has_money = next != dues.data() + dues.size() && next->is_on_account;
    // Money on account is below zero, so the sum lowers the instalment. With 500 due and 200 paid
    // on account, 300 is left; out of an item of 1,000 invoiced at 1,200 abroad, that makes 360.
    const rules::LireEuro due = has_money ? rules::sum(entry.still_due, next->still_due) : entry.still_due;
    return rules::share(
        invoice.total, in_account_currency(due), in_account_currency(entry.item[DBPA::total]));
}

static void print_letter(decltype(Report(layout))& report, std::span<const scadpa> dues)
{
    const auto& first = dues.front().item;
    const std::string agent
        = first.blank(DBPA::agent) ? "" : find_record(DBAG::by_code(first[DBPA::agent]))[DBAG::name];
    report.new_page();
    // Letters go to different people, so the pages of each count from 1.
    report.set_page_number(1);
    const auto customer = find_record(DBCF::by_code(first[DBPA::party]));
    auto heading = report.band(HDSO).fill(customer).set(CFCD, first[DBPA::party]);
    fill_lines(heading, addressee, address_of(customer));
    heading.set(currency, currency_of_amounts(report));
    heading.set(agent_name, first.blank(DBPA::agent) ? "Nessun agente" : agent);
    report.print(heading.set(his_agent, agent));
    report.band(SESO).fill(customer);
    report.repeat_on_next_pages(SESO);
    const std::string iban = iban_of(bank_for(customer));
    // The sum starts again from nothing for this letter; the loop below adds to it.
    auto ending = report.band(FOSO)
                      .set(still_due, {})
                      .set(where_to_pay, iban.empty() ? "" : "Il nostro IBAN per il bonifico: " + iban);
    auto on_account = report.band(ROAC);
    on_account.clear();
    for (const scadpa& entry : report.walk(dues)) {
        ending.add(still_due, entry.still_due);
        // It has no row of its own: it counts in the final sum and goes into one line below the
        // instalments.
        if (entry.is_on_account) {
            on_account.add(still_due, entry.still_due);
            continue;
        }
        auto row = report.band(entry.is_charge() ? ROSP : ROSO);
        row.fill(entry.item).set(PAIM, total_of_document(entry.item));
        row.set(due, entry.due()).set(amount, entry.scheduled.amount);
        const auto abroad = invoiced_abroad(entry.item);
        // Stays zero without an invoice abroad, and both tests below go by that zero, so abroad is
        // read just when it holds something.
        const rules::Dec in_currency = abroad ? due_abroad_of(*abroad, entry, dues) : rules::Dec();
        if (in_currency.sign() != 0)
            report.keep_together(ROSO, ROVA);
        report.print(row.set(still_due, entry.still_due));
        if (in_currency.sign() != 0)
            report.print(
                report.band(ROVA).set(due_abroad, in_currency).set(invoiced_currency, abroad->currency));
    }
    if (!on_account.blank(still_due))
        report.print(on_account);
    report.print(ending);
    report.end_groups();
}

// What the bank had to collect by now may have come back, and nobody has marked it: the person knows.
static bool asks_for_collected(std::span<const scadpa> dues)
{
    std::vector<const scadpa*> collected;
    // The question is about the difference between the two amounts: with 500 perhaps paid and 200
    // awaited, the line shows 300.
    for (const scadpa& entry : dues)
        if (!entry.is_on_account && entry.perhaps_paid != entry.awaited)
            collected.push_back(&entry);
    // Oldest first; entries of the same day keep the order of the list.
    std::ranges::stable_sort(collected, {}, &scadpa::due);
    std::vector<std::string> lines;
    for (const scadpa* const entry : collected)
        lines.push_back(MGetString(text_id::SOEV,
            {date_text(entry->due(), date_form::separators),
                find_record(DBCF::by_code(entry->item[DBPA::party]))[DBCF::CFDE],
                grouped(in_account_currency(sum(entry->perhaps_paid, -entry->awaited)).at(2).text())}));
    // With nothing to ask about, no question appears and the answer is no.
    return !lines.empty()
        && agreed(
            MGetString(text_id::SOEB, {first_lines(lines)}), "&Sollecita anche questi", "&Lasciali fuori");
}

// Nobody is asked for a bill that the bank collects, or that is marked as paid, also while its money is still
// to be entered.
static void leave_out_awaited(std::vector<scadpa>& dues)
{
    // A yes takes off the awaited part alone, so the rest is asked for; a no takes off all that
    // may be paid.
    const auto awaited = asks_for_collected(dues) ? &scadpa::awaited : &scadpa::perhaps_paid;
    for (scadpa& entry : dues)
        entry.still_due = sum(entry.still_due, -(entry.*awaited));
    // Only what comes to zero goes. Credit notes are below zero and have to stay, since
    // with_rests_set_off and owes count them.
    std::erase_if(
        dues, [](const scadpa& entry) { return rules::in_account_currency(entry.still_due).sign() == 0; });
}

// What has yet to fall due is here where a credit note has lowered its bill: the rest of the instalment evens
// out that credit note, which would otherwise come off what he owes by now. He isn't asked for more of it.
static std::vector<scadpa> with_rests_set_off(std::span<const scadpa> dues, const Range<DayNumber>& days)
{
    // Adds up the amounts below zero, turned positive: what there is to set off. It shrinks as
    // bills use it up.
    rules::Dec owed_to_him;
    for (const scadpa& entry : dues)
        owed_to_him = owed_to_him + rules::not_negative(-in_account_currency(entry.still_due));
    std::vector<scadpa> asked;
    for (scadpa entry : dues) {
        const rules::Dec due = in_account_currency(entry.still_due);
        // Say a credit note of 300, a late bill of 1,000 and one of 500 not due yet. The last is
        // cut to 300, so the letter asks for 1,000, not 700. A further bill not due yet finds
        // nothing left, becomes zero and is dropped below.
        if (due.sign() > 0 && days.ends_before(entry.due())) {
            const rules::Dec part = rules::lesser(due, owed_to_him);
            owed_to_him = owed_to_him - part;
            entry.still_due = rules::in_both(part);
        }
        if (in_account_currency(entry.still_due).sign() != 0)
            asked.push_back(std::move(entry));
    }
    return asked;
}

// His credit notes may outweigh what is due.
static bool owes(std::span<const scadpa> dues)
{
    rules::LireEuro sum;
    for (const scadpa& entry : dues)
        sum = rules::sum(sum, entry.still_due);
    // A sum of exactly zero gives no letter either.
    return rules::in_account_currency(sum).sign() > 0;
}

void listsole(LIPA::Options wanted)
{
    Report report(layout, open_items_order());
    if (!report)
        return;
    // Has to be set before the dues are read and the rests set off, as both go by this range.
    if (!wanted.dates.to)
        wanted.dates.to = today();
    report.use_header(wanted.letterhead ? INSO : INVU);
    report.band(HDSO).set(reference, today());
    // Choosing agents but no first customer also sorts the plain reminders by agent. A customer
    // with items under two agents then gets two letters, as the key holds both codes.
    const bool by_agent = wanted.print == LIPA::Print::reminders_by_agent
        || (!wanted.agents.from.empty() && wanted.parties.from.empty());
    const auto letter_of
        = [&](ItemHead item) { return by_agent ? agent_and_party(item) : item[DBPA::party]; };
    std::vector<scadpa> dues = due_list(report, wanted, Counterpart::customers, letter_of);
    // Puts a question to the person, so it is passed over once the print has been stopped.
    if (!report.stopped())
        leave_out_awaited(dues);
    each_run(report, dues, &scadpa::group, [&](std::span<const scadpa> of_customer) {
        if (const auto asked = with_rests_set_off(of_customer, wanted.dates); owes(asked))
            print_letter(report, asked);
    });
    report.finish();
}

}
