/*
 * Prints two lists about customers' credit: those who have gone beyond it, and the orders and
 * documents that wait for an authorisation or have been given one. Both walk their archives, skip
 * what the selection leaves out, and print a line with the customer's remaining credit. On request
 * the same detail lines follow under it, with the open items, bills and delivery notes that use
 * the credit up. Each run passes one set of entries through all its customers, and failed reads of
 * the details are handed to the report.
 */
#include "norvo/sales/credit_lists.h"

#include "common/batches.h"
#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "layouts/LCFF.h"
#include "norvo/accounting/credit.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/trade/trade_head.h"
#include "records/DBEF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/TBCC.h"

#include <utility>

namespace norvo {

namespace {

namespace page = layouts::LCFF;
using Pages = Report<page::Stored>;
using rules::LireEuro;

// ---- What uses up a customer's credit

using AmountColumn = TypedField<page::Stored, LireEuro>;

struct ExposureLines {
    Pages& pages;
    Pages::Name band;  // under a customer's line each amount stands in the column that counts it

    // The amount goes in twice: into the general amount and into the column that counts it. The
    // line is emptied first, or a column used by the line before could still hold its amount.
    void print(
        const AmountColumn& column, const std::string& what, DayNumber day, const LireEuro& amount) const
    {
        auto line = pages.band(band);
        line.clear();
        pages.print(
            line.set(page::document, what).set(page::day, day).set(page::amount, amount).set(column, amount));
    }
    void print(const auto& card, const AmountColumn& column, const std::string& what, DayNumber day,
        const LireEuro& amount) const
    {
        pages.show_card(card);
        print(column, what, day, amount);
    }
};

void dettaglio_pa(const ExposureLines& lines, const std::string& customer, EntriesWithoutItem& entries)
{
    auto items = scan(DBPA::by_document(customer));
    for (const auto& item : items) {
        if (!item.blank(DBPA::balance))
            lines.print(item, page::open_items, MGetString(text_id::DApa, {item[DBPA::document]}),
                item[DBPA::document_date], item[DBPA::balance]);
    }
    lines.pages.fail(items.result());
    // Money that lowers the debt is printed with a minus: 50 paid on account shows as -50. Zero or
    // less gives no line.
    const auto take_off = [&](const char* what, const rules::Dec& money) {
        if (money.sign() > 0)
            lines.print(page::open_items, what, 0, -rules::in_both(money));
    };
    // Needed first, as the paid bills below are reckoned with it.
    const rules::Dec on_account = money_on_account(customer, {}, entries);
    take_off("In acconto", on_account);
    take_off("Effetti pagati", paid_without_entry(customer, on_account));
}

// What an open item above has already isn't told twice.
void dettaglio_ef(const ExposureLines& lines, const std::string& customer)
{
    const auto beside = PartysBills(customer).beside_items();
    auto bills = scan(DBEF::by_party(customer));
    for (const auto& bill : bills) {
        // The map holds, by bill number, what the open items don't cover. A bill that isn't in it,
        // or stands there with zero, gets no line.
        const auto amount = beside.find(bill[DBEF::number]);
        if (amount != beside.end() && amount->second.sign() != 0)
            lines.print(bill, page::CFf2, MGetString(text_id::DAef, {std::to_string(bill[DBEF::number])}),
                bill[DBEF::due], rules::in_both(amount->second));
    }
    lines.pages.fail(bills.result());
}

// A note without a reason takes that of its invoice's type.
bool leads_to_a_sale(DocumentHead note)
{
    // The comparison rests on the order of the kinds in lcat: those after purchase_credit_note
    // count as sales. A blank reason is accepted first and needs no record.
    return note.blank(DBDF::reason)
        || find_record(TBCC::by_code(note[DBDF::reason]))[TBCC::kind] > lcat::purchase_credit_note;
}

void dettaglio_df(const ExposureLines& lines, const std::string& customer)
{
    auto notes = scan(DBDF::by_party(customer));
    for (const auto& note : notes) {
        if (get_stato_docfisc(note) == DocumentState::to_invoice && leads_to_a_sale(note))
            lines.print(note, page::CFf3, MGetString(text_id::DAdt, {reference_of(note)}), note[DBDF::date],
                still_to_invoice(note));
    }
    lines.pages.fail(notes.result());
}

void print_exposure(const ExposureLines& lines, const std::string& customer, EntriesWithoutItem& entries)
{
    dettaglio_pa(lines, customer, entries);
    dettaglio_ef(lines, customer);
    dettaglio_df(lines, customer);
}

// ---- What waits for an authorisation

// Of an order or a document
struct HeldHead {
    std::int32_t compared_number;
    std::int32_t credit_state;
    std::string name;
    std::string suffix;
    DayNumber date;
    std::string party;
    LireEuro total;  // in the company's currency, as his credit is
};

// With any, every head passes, also one that is neither over credit nor granted; the other two
// states each ask for one value of credit_state.
bool is_in_state(const HeldHead& head, DFDA::State state)
{
    return state == DFDA::State::any
        || head.credit_state == (state == DFDA::State::waiting ? DBDF::over_credit : DBDF::credit_granted);
}

Code title_of(DFDA::State state)
{
    if (state == DFDA::State::any)
        return text_id::DAtu;
    return state == DFDA::State::waiting ? text_id::DAda : text_id::DAau;
}

// The tests on the head come first, and the customer's card is read only for heads that pass them.
// Under waiting, customers who aren't watched are left out, even if the head is still marked over
// credit.
void print_if_wanted(
    Pages& pages, const DFDA::Options& wanted, const HeldHead& head, EntriesWithoutItem& entries)
{
    if (!is_in_state(head, wanted.state) || !wanted.numbers.holds(head.compared_number)
        || !wanted.period.holds(head.date) || !wanted.customers.holds(head.party)
        || (!wanted.suffix.empty() && head.suffix != wanted.suffix))
        return;
    const auto customer = find_record(DBCF::by_code(head.party));
    if (!customer || !wanted.conditions.pass(customer)
        || (wanted.state == DFDA::State::waiting && !is_watched(customer)))
        return;
    pages.print(pages.band(page::RDAD)
                    .fill(customer)
                    .set(page::document, head.name)
                    .set(page::day, head.date)
                    .set(page::amount, head.total)
                    .set(page::remaining, remaining_credit(customer, entries)));
    if (wanted.details)
        print_exposure({pages, page::RDAE}, head.party, entries);
}

void print_orders(Pages& pages, const DFDA::Options& wanted, EntriesWithoutItem& entries)
{
    using namespace DBOR;
    // In the sequence of Order, which counts from 1: 2 gives keys[1], by number. Another sequence
    // here would sort the list by the wrong key.
    const KeyValue<Stored> keys[] = {by_internal_number(), by_number(), by_date(), by_party()};
    auto heads = scan(keys[static_cast<int>(wanted.order) - 1]);
    for (const auto& head : pages.walk(heads)) {
        if (wanted.conditions.pass(head)) {
            pages.show_card(head);
            // The range of numbers means order numbers when the list is sorted by number, and
            // internal ones otherwise. An order that isn't confirmed shows a text where its
            // reference would stand.
            print_if_wanted(pages, wanted,
                {head[wanted.order == DFDA::Order::number ? number : internal_number], head[credit_state],
                    head[ORTX] + " " + (head[confirmed] ? reference_of(head) : MGetString(text_id::LDdc)),
                    head[suffix], head[date], head[party],
                    do_changeval({.rates = rates_of(head)}, head[total])},
                entries);
        }
    }
}

void print_documents(Pages& pages, const DFDA::Options& wanted, EntriesWithoutItem& entries)
{
    using namespace DBDF;
    const KeyValue<Stored> keys[] = {by_internal_number(), by_series(), by_date(), by_party()};
    auto heads = scan(keys[static_cast<int>(wanted.order) - 1]);
    for (const auto& head : pages.walk(heads)) {
        if (wanted.conditions.pass(head)) {
            pages.show_card(head);
            // Here the range of numbers is held against the internal number, whichever order is
            // chosen.
            print_if_wanted(pages, wanted,
                {head[internal_number], head[credit_state], head[type] + " " + reference_in_words(head),
                    head[suffix], head[date], head[party], do_changeval(exchange_of(head), head[total])},
                entries);
        }
    }
}

}

Result OverCreditPanel::run(const Options& wanted)
{
    Pages pages(page::layout, {.steps = get_num_in_file(DBCF::code)});
    if (!pages)
        return 0;
    const rules::Dec tolerance = rules::in_account_currency(wanted.tolerance);
    pages.set_selection(Selection()
                            .add("Clienti", wanted.customers)
                            .add("Gruppo " + wanted.group, !wanted.group.empty())
                            .add("Agente " + wanted.agent, !wanted.agent.empty())
                            .add("Tolleranza " + grouped(tolerance.at(2).text()), tolerance.sign() != 0)
                            .add(wanted.conditions));
    EntriesWithoutItem entries;
    auto customers = scan(DBCF::by_code.beginning("C"));
    for (const auto& customer : pages.walk(customers)) {
        if (!wanted.customers.holds(customer[DBCF::CFCD]) || !wanted.conditions.pass(customer)
            || (!wanted.group.empty() && customer[DBCF::CFgr] != wanted.group)
            || (!wanted.agent.empty() && customer[DBCF::CFAG] != wanted.agent))
            continue;
        if (!is_watched(customer))
            continue;
        const LireEuro remaining = remaining_credit(customer, entries);
        // With a tolerance of 100, a remaining credit of -80 gives 20 and is skipped, while -150
        // gives -50 and is printed. Exactly -100 is skipped too.
        if (in_account_currency(sum(remaining, wanted.tolerance)).sign() >= 0)
            continue;
        // Beside the open items only the bills that these don't hold, and the items less what he has paid on
        // account: so the line adds up.
        const LireEuro owed = sum(customer[DBCF::CFFI], -remaining);
        LireEuro items = customer[DBCF::open_items];
        // What is left of the debt after the items and CFf3: with 1000 in CFFI and -200 remaining,
        // 1200 are owed; items of 900 and 100 in CFf3 leave 200 for the bills.
        LireEuro bills = sum(owed, -sum(items, customer[DBCF::CFf3]));
        // Less than nothing is left when money was paid on account: 800 owed against items of 900
        // gives -100, which lowers the items to 800. exchange() hands over that amount and sets
        // the bills to zero in one step.
        if (in_account_currency(bills).sign() < 0)
            items = sum(items, std::exchange(bills, {}));
        pages.print(pages.band(page::RCFF)
                        .fill(customer)
                        .set(page::open_items, items)
                        .set(page::CFf2, bills)
                        .set(page::remaining, remaining));
        if (wanted.details)
            print_exposure({pages, page::RDET}, customer[DBCF::CFCD], entries);
    }
    pages.finish();
    return 0;
}

Result AuthorisationsPanel::run(const Options& wanted)
{
    // Each archive is left out only when the other alone is wanted, so a choice that is neither
    // means both.
    const bool orders = wanted.archives != DFDA::Archives::documents;
    const bool documents = wanted.archives != DFDA::Archives::orders;
    // The steps count just the archives that will be walked.
    Pages pages(page::layout,
        {.steps = (orders ? get_num_in_file(DBOR::code) : 0) + (documents ? get_num_in_file(DBDF::code) : 0),
            .action = Options::code,
            .layout = Options::code});
    if (!pages)
        return 0;
    // Both lists share one layout, so this one asks for its own header and title.
    pages.use_header(page::HDAD);
    pages.set_title(MGetString(title_of(wanted.state)));
    pages.set_selection(Selection()
                            .add("Documenti", wanted.period)
                            .add("Numero", wanted.numbers)
                            .add("Suffisso " + wanted.suffix, !wanted.suffix.empty())
                            .add("Clienti", wanted.customers)
                            .add(wanted.conditions));
    EntriesWithoutItem entries;
    if (orders)
        print_orders(pages, wanted, entries);
    if (documents)
        print_documents(pages, wanted, entries);
    pages.finish();
    return 0;
}

}
