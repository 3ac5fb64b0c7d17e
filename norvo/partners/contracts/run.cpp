/*
 * Writes the orders of one destination and keeps count of them, and chooses the reader that suits
 * a contract's file. A caller starts from new_pair, adds rows and hands the pair to
 * OrderWriter::write, which checks the parties, writes the purchase and then the customer's order.
 * The returned bool only says whether the run goes on; whether the orders were written shows in
 * the counts and the journal.
 */
#include "norvo/partners/contracts/run.h"

#include "common/contracts.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/partners/references.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"

namespace norvo::contracts {

OrderPair new_pair(const Flow& flow, const Parties& parties, DayNumber date)
{
    return {.sold = {.customer = parties.customer,
                .type = parties.order_type,
                .date = date,
                .agreement = parties.sale_agreement},
        .bought = {.supplier = parties.supplier,
            .type = parties.purchase_type,
            .date = date,
            .invoiced = parties.customer,
            .agreement = parties.purchase_agreement,
            .tag = parties.tag,
            .payment = parties.payment,
            .hides_office_code = flow.hides_office_code},
        .buys = flow.buys};
}

bool OrderWriter::are_on_file(const OrderPair& orders)
{
    // The first code that isn't found ends the check. A deleted party is named in the journal but
    // doesn't hold up the order.
    for (const std::string& code : {orders.sold.destination, orders.sold.customer}) {
        const auto party = find_record(DBCF::by_code(code));
        // An empty code counts as not found, whatever the search for it gave.
        const Result found = code.empty() ? Result(database::code::key_not_found) : party.result;
        if (found.ok()) {
            if (const std::string deleted = deletion_in_words(party); !deleted.empty())
                journal.add(deleted);
            continue;
        }
        print_kpz_error_line(journal, found, "get_cfdata - " + orders.sold.destination);
        // The second message is only for a code that was really searched and isn't there, not for
        // a search that failed.
        if (!code.empty() && found == database::code::key_not_found)
            journal.add(MGetString(text_id::COCF, {code}));
        return false;
    }
    return true;
}

// Neither an agreement nor an offer of the article has a price: the order is written, and wants one.
void OrderWriter::name_free_goods(const ContractOrder& order)
{
    for (const ContractRow& row : order.rows) {
        if (!row.article.starts_with('#') && !row.has_agreed_price && row.price == rules::LireEuro())
            journal.add(MGetString(text_id::COPZ, {order.destination, row.article}));
    }
}

bool OrderWriter::write(OrderPair& orders, const ContractTerms& terms)
{
    const bool goes_on = write_both(orders, terms);
    // Cleared on every way out of write_both, or one failed read would have all later destinations
    // refused too.
    answers = {};
    return goes_on;
}

bool OrderWriter::write_both(OrderPair& orders, const ContractTerms& terms)
{
    const bool is_known = are_on_file(orders);
    // Asked before anything is written: a price that couldn't be read must not end up in an order
    // as if it were 0.
    const Result missed = answers.result();
    if (!missed.ok())
        journal.add(MGetString(text_id::CONO, {orders.sold.destination, failure_in_words(missed)}));
    if (!is_known || !missed.ok())
        return ++count.refused, true;
    const auto tell = [&](Result written, std::string_view what, std::string_view writer) {
        if (written.ok())
            return journal.add(formatted(what, written.code, written.code));
        print_kpz_error_line(journal, written, writer);
        journal.add(MGetString(text_id::CONO, {orders.sold.destination, failure_in_words(written)}));
    };
    name_free_goods(orders.sold);
    bool whole = true;
    if (orders.buys) {
        // The purchase comes first because the customer's order carries its number.
        const Result bought = genera_dbaq_from_rowlist(orders.bought);
        tell(bought, "Generato correttamente ordine a fornitore nr %d [%d]", "genera_dbaq_from_rowlist");
        whole = bought.ok();
        count.bought += whole;
        // A failed purchase leaves 0 here, not its error code, and the customer's order is still
        // written.
        orders.sold.purchase = std::max(bought.code, 0);
        if (!job.step(orders.sold.destination)) {
            if (whole)
                journal.add(MGetString(text_id::COAL, {orders.sold.destination}));
            // The run stops between the two orders: the purchase stays, and the destination counts
            // as refused because it lacks the customer's order.
            return ++count.refused, false;
        }
    }
    const Result sold = genera_dbor_from_rowlist(orders.sold, terms);
    tell(sold, "Generato correttamente ordine da cliente nr %d [%d]", "genera_dbor_from_rowlist");
    count.sold += sold.ok();
    // Adds one at most for a destination: if the purchase fails and the sale succeeds, sold and
    // refused both go up by 1.
    count.refused += !whole || !sold.ok();
    return job.step(orders.sold.destination);
}

}

namespace norvo {

Result generate_contract_orders(
    Code command, const std::string& path, PartnerJournal& journal, ContractOrders& orders)
{
    const contracts::Flow& flow = contracts::flow_of(command);
    return flow.columns.empty()
        ? contracts::generate_consumables(flow, path, command == flow.command, journal, orders)
        : contracts::generate_from_text(flow, path, journal, orders);
}

}
