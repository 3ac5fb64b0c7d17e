/*
 * Prints what has been delivered or has arrived against one order. The movement rows that name the
 * order come first, then the rows of the sales invoices that DocumentsOwing finds for it, which
 * as_moved reshapes into movement rows so that one band serves both. When there are neither, an
 * alert says so and no report is opened.
 */
#include "norvo/orders/prints/order_movements.h"

#include "database/records.h"
#include "kt4/platform/desktop.h"
#include "layouts/SITU.h"
#include "norvo/orders/prints/order_words.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "records/DBRI.h"
#include "records/DBRM.h"
#include "rules/exchange_rates.h"
#include "rules/exposure.h"
#include "rules/returned_goods.h"

namespace norvo {

// What came back by a credit note stands below zero here, as it was ordered.
template <class Orders>
static Record<DBRM::Stored> as_in_order(
    std::int32_t order, RecordView<DBRM::Stored> row, RecordView<DBMV::Stored> movement)
{
    const auto ordered = find_record(Orders::rows_by_head(order, row[DBRM::order_row]));
    // The movement is already at hand, so the lambda ignores the number it is asked for. If the
    // pieces counted for the order differ from the row's own, the quantity changes sign: 3 that
    // came back are shown as -3.
    const rules::Moved goods
        = rules::moved_by<Orders>(ordered, row, [&](std::int32_t) { return movement[DBMV::kind]; });
    Record<DBRM::Stored> made(row.bytes());
    return goods.pieces == rules::pieces_of(row) ? made : made.set(DBRM::quantity, -row[DBRM::quantity]);
}

// An invoice has no movement where its goods are fetched later, nor have their notes the order's name.
static Record<DBRM::Stored> as_moved(DocumentHead invoice, RecordView<DBRI::Stored> row)
{
    // The net price is converted at the invoice's own rates, as the value shown is that of a
    // movement.
    const rules::LireEuro rates = rules::document_rates(invoice);
    return Record<DBRM::Stored>()
        .set(DBRM::order_row, row[DBRI::order_row])
        .set(DBRM::article, row[DBRI::article])
        .set(DBRM::unit, row[DBRI::unit])
        .set(DBRM::quantity, row[DBRI::quantity])
        .set(DBRM::unit_value, price_at_rates(row[DBRI::net_price], rates, row[DBRI::quantity].typed()));
}

void print_situazione(rules::OrderReference order, TradeHead head)
{
    using namespace layouts::SITU;
    StoredHeads invoices;
    if (const Result read = DocumentsOwing().find(order, head[head.roles.party], invoices); !read.ok()) {
        ignore(tell_failure(read, "La situazione non è stata stampata."), "it is told");
        return;
    }
    // This must precede the test for emptiness, or a document of another kind would open a report
    // with no lines.
    std::erase_if(invoices, [](DocumentHead other) { return !is_sales_invoice(kind_of(other)); });
    if (invoices.empty() && find_record(DBRM::by_order(order.to_store())).missing()) {
        GenericAlert(order.purchase ? "Non è ancora arrivato nulla." : "Non è ancora stato consegnato nulla.",
            1, id("cont"));
        return;
    }
    PrintOrder how {.to_viewer = true};
    // With the command key held the print also gets a table file, and giving no file name cancels
    // it all.
    if (platform::held_modifiers() & platform::modifier::command) {
        how.table = ask_print_file(DiskFormat::tabs, "Situazione dell'ordine");
        if (how.table.empty())
            return;
    }
    Report report(layout, how);
    if (!report)
        return;
    report.set_selection(
        Selection().add(order_in_words(order.order, head)).add(head[head.roles.address.name]));
    auto line = report.band(SITR);
    auto rows = scan(DBRM::by_order(order.to_store()));
    for (const auto& row : report.walk(rows)) {
        const auto movement = find_record(DBMV::by_number(row[DBRM::head]));
        const Record<DBRM::Stored> in_order = order.purchase
            ? as_in_order<rules::PurchaseOrders>(order.order, row, movement)
            : as_in_order<rules::CustomerOrders>(order.order, row, movement);
        line.fill(in_order).fill(movement).set(document, document_of(movement));
        report.print(
            line.set(description, find_record(DBMG::by_code(row[DBRM::article]))[DBMG::description]));
    }
    InvoicesToFetch to_fetch;
    for (const auto& invoice : invoices) {
        const std::string name = invoice[DBDF::confirmed] ? "Fatt. " + reference_of(invoice) : "Bozza";
        // An invoice has no movement to fill the band from, so a record holding just its date
        // takes that place before its rows are printed.
        line.fill(Record<DBMV::Stored>().set(DBMV::date, invoice[DBDF::date]))
            .set(document, name + (to_fetch.contain(invoice) ? ", da ritirare" : ""));
        // One invoice may bill several orders, so rows of other orders are skipped, as are those
        // without an article.
        for (const auto& row : scan(DBRI::by_head(invoice[DBDF::internal_number])))
            if (row[DBRI::order] == order.to_store() && rules::names_article(row.characters(DBRI::article)))
                report.print(line.fill(as_moved(invoice, row)).set(description, row[DBRI::description]));
    }
    report.finish();
}

}
