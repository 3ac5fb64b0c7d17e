/*
 * Prints the labels of a shipment. One band is filled with what they all share, and the loop then
 * changes nothing but the parcel's number before it prints the band again.
 */
#include "norvo/sales/parcel_labels.h"

#include "database/records.h"
#include "layouts/SOPA.h"
#include "norvo/prints/address_lines.h"
#include "norvo/prints/report.h"
#include "norvo/sales/document.h"
#include "norvo/trade/letter.h"
#include "records/DBCF.h"

namespace norvo {

namespace page = layouts::SOPA;

static void address(Band<page::Stored>& label, TradeHead head)
{
    const OfHead::Address to = consignee_of(head);
    const AddressLines lines {head[to.name], head[to.more_name], head[to.address],
        place_in_words(head[to.postcode], head[to.town], head[to.province])};
    // Gaps are closed before the country is added, so an empty line doesn't part it from the
    // address.
    fill_lines(label, page::consignee, with_country(without_gaps(lines), country_of(head, to)));
}

static void say_who_carries(Band<page::Stored>& label, RecordView<DBDF::Stored> document, TradeHead head)
{
    label.set(page::carrier, chi_trasporta(head));
    // The marks that don't apply are set to an empty text.
    const auto mark = [&document](int who) { return document[DBDF::carried_by] == who ? "X" : ""; };
    label.set(page::sender_mark, mark(DBDF::by_sender)).set(page::consignee_mark, mark(DBDF::by_recipient));
    label.set(page::carrier_mark, mark(DBDF::by_carrier));
}

void stampa_soprapacco(RecordView<DBDF::Stored> document)
{
    // A document with 0 parcels still gets one label, 1 of 1.
    const int parcels = std::max(1, document[DBDF::parcels]);
    Report report(page::layout, {.steps = parcels});
    if (!report)
        return;
    auto label = report.band(page::ROSP);
    // Without the customer's record the labels are still printed, but with no address or carrier.
    if (const auto customer = find_record(DBCF::by_code(document[DBDF::party]))) {
        // DocumentTrade wants a whole document, so the head is put into one without rows.
        Document labelled;
        labelled.head.assign(document);
        const TradeHead head = DocumentTrade(labelled).head;
        label.fill(document).fill(customer);
        address(label, head);
        say_who_carries(label, document, head);
    }
    // A document that isn't confirmed shows its type alone.
    const std::string number = document[DBDF::confirmed] ? " n. " + reference_of(document) : "";
    label.set(page::document, document[DBDF::type] + number).set(page::all_parcels, parcels);
    // The loop ends early when step() answers no; finish() still follows.
    for (int parcel = 1; parcel <= parcels && report.step(); ++parcel)
        report.print(label.set(page::parcel, parcel));
    report.finish();
}

}
