#include "norvo/sales/credit_lists.h"

#include "common/batches.h"
#include "database/records.h"
#include "layouts/LCFF.h"
#include "norvo/prints/report.h"
#include "norvo/sales/document.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "records/DBEF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"

namespace norvo {

namespace {

namespace page = layouts::LCFF;
using Pages = Report<page::Stored>;
using Customer = RecordView<DBCF::Stored>;
using rules::LireEuro;

LireEuro remaining_credit(Customer customer)
{
    return sum(
        customer[DBCF::CFFI], -sum(customer[DBCF::CFf1], sum(customer[DBCF::CFf2], customer[DBCF::CFf3])));
}

// The open items, bills and delivery notes that use up the credit.
void print_exposure(Pages& pages, const std::string& customer)
{
    const auto print = [&](Code what, const std::string& reference, DayNumber day, const LireEuro& amount) {
        pages.print(pages.band(page::RDET)
                        .set(page::document, MGetString(what, {reference}))
                        .set(page::day, day)
                        .set(page::amount, amount));
    };
    auto items = scan(DBPA::by_document(customer));
    for (const auto& item : items) {
        if (!item.blank(DBPA::balance))
            print(text_id::DApa, item[DBPA::document], item[DBPA::document_date], item[DBPA::balance]);
    }
    auto bills = scan(DBEF::by_party(customer));
    for (const auto& bill : bills) {
        if (!bill[DBEF::paid])
            print(text_id::DAef, std::to_string(bill[DBEF::number]), bill[DBEF::due], bill[DBEF::amount]);
    }
    auto notes = scan(DBDF::by_party(customer));
    for (const auto& note : notes) {
        if (get_stato_docfisc(note) == DocumentState::to_invoice)
            print(text_id::DAdt, reference_of(note), note[DBDF::date], note[DBDF::total]);
    }
    for (const Result read : {items.result(), bills.result(), notes.result()})
        pages.fail(read);
}

// Of an order or a document
struct HeldHead {
    std::int32_t compared_number;
    std::int32_t credit_state;
    std::string type;
    std::int32_t number;
    std::string suffix;
    DayNumber date;
    std::string party;
    LireEuro total;
};

void print_if_wanted(Pages& pages, const DFDA::Options& wanted, const HeldHead& head)
{
    const std::int32_t state
        = wanted.state == DFDA::State::waiting ? DBDF::over_credit : DBDF::credit_granted;
    if (head.credit_state != state || !wanted.numbers.holds(head.compared_number)
        || !wanted.period.holds(head.date) || !wanted.customers.holds(head.party)
        || (!wanted.suffix.empty() && head.suffix != wanted.suffix))
        return;
    const auto customer = find_record(DBCF::by_code(head.party));
    if (!customer || !wanted.conditions.pass(customer))
        return;
    pages.print(pages.band(page::RDAD)
                    .fill(customer)
                    .set(page::document, head.type + " " + fill_numdoc_from_fields(head.number, head.suffix))
                    .set(page::day, head.date)
                    .set(page::amount, head.total)
                    .set(page::remaining, remaining_credit(customer)));
    if (wanted.details)
        print_exposure(pages, head.party);
}

void print_orders(Pages& pages, const DFDA::Options& wanted)
{
    using namespace DBOR;
    const KeyValue<Stored> keys[] = {by_internal_number(), by_number(), by_date(), by_party()};
    auto heads = scan(keys[static_cast<int>(wanted.order) - 1]);
    for (const auto& head : pages.walk(heads)) {
        if (wanted.conditions.pass(head)) {
            print_if_wanted(pages, wanted,
                {head[wanted.order == DFDA::Order::number ? number : internal_number], head[credit_state],
                    head[ORTX], head[number], head[suffix], head[date], head[party], head[total]});
        }
    }
}

void print_documents(Pages& pages, const DFDA::Options& wanted)
{
    using namespace DBDF;
    const KeyValue<Stored> keys[] = {by_internal_number(), by_series(), by_date(), by_party()};
    auto heads = scan(keys[static_cast<int>(wanted.order) - 1]);
    for (const auto& head : pages.walk(heads)) {
        if (wanted.conditions.pass(head)) {
            print_if_wanted(pages, wanted,
                {head[internal_number], head[credit_state], head[type], head[number], head[suffix],
                    head[date], head[party], head[total]});
        }
    }
}

}

Result OverCreditPanel::run(const Options& wanted)
{
    Pages pages(page::layout, {.steps = get_num_in_file(DBCF::code)});
    auto customers = scan(DBCF::by_code.beginning("C"));
    for (const auto& customer : pages.walk(customers)) {
        const LireEuro remaining = remaining_credit(customer);
        if (in_account_currency(sum(remaining, wanted.tolerance)).sign() >= 0
            || !wanted.customers.holds(customer[DBCF::CFCD]) || !wanted.conditions.pass(customer)
            || (!wanted.group.empty() && customer[DBCF::CFgr] != wanted.group)
            || (!wanted.agent.empty() && customer[DBCF::CFAG] != wanted.agent))
            continue;
        pages.print(pages.band(page::RCFF).fill(customer).set(page::remaining, remaining));
        if (wanted.details)
            print_exposure(pages, customer[DBCF::CFCD]);
    }
    pages.finish();
    return 0;
}

Result AuthorisationsPanel::run(const Options& wanted)
{
    const bool orders = wanted.archives != DFDA::Archives::documents;
    const bool documents = wanted.archives != DFDA::Archives::orders;
    Pages pages(page::layout,
        {.steps = (orders ? get_num_in_file(DBOR::code) : 0) + (documents ? get_num_in_file(DBDF::code) : 0),
            .action = Options::code,
            .layout = Options::code});
    if (!pages)
        return 0;
    pages.use_header(page::HDAD);
    pages.set_title(MGetString(wanted.state == DFDA::State::waiting ? text_id::DAda : text_id::DAau));
    if (orders)
        print_orders(pages, wanted);
    if (documents)
        print_documents(pages, wanted);
    pages.finish();
    return 0;
}

}
