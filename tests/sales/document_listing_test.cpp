/*
 * Tests the list of sales documents: what it proposes, finds, prints and purges. A test stores
 * drafts or confirmed documents through the Sales fixture, hands options to a DocumentListingPanel
 * and then looks at the printed lines or at the records that are left. Pages pile up from run to
 * run, so list_as_proposed() clears them before a line can be expected to be absent.
 */
#include "norvo/sales/document_listing.h"

#include "records/DBMV.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

class DocumentListing : public Sales {
protected:
    // Today is held at 31 March 2026, so that what depends on the clock comes out alike whenever
    // the tests run; the destructor takes this clock away again.
    DocumentListing()
    {
        install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 31}; });
    }
    ~DocumentListing() override { install_clock(nullptr); }

    // Freight and carrier have to be set before confirmed(), whose result is the document that the
    // tests go on with.
    static Document note(bool to_invoice)
    {
        Document document = draft("DT", 10, bar, {{"TAZ", 1}});
        document.head.set(DBDF::to_invoice, to_invoice).set(DBDF::transport, euro(8));
        document.head.set(DBDF::carried_by, DBDF::by_recipient);
        return confirmed(document);
    }
    // A new panel each time: prepare() fills its options from what is stored at that moment, so it
    // has to come before run().
    void list_as_proposed()
    {
        printed.pages.clear();
        DocumentListingPanel panel;
        panel.prepare();
        EXPECT_EQ(panel.run(panel.options), 0);
    }

    Printed printed;
};

TEST_F(DocumentListing, proposes_the_notes_that_wait_or_else_everything)
{
    confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    list_as_proposed();
    const char* invoice = "FT 1 del 12/03/2026 · C00002 · Hotel Gabbiano";
    EXPECT_TRUE(printed.has_line({invoice})) << printed.text();
    // One waiting note is enough to drop the invoice from the proposal; a note still in draft
    // joins the list later, without a number.
    note(true);
    list_as_proposed();
    EXPECT_TRUE(
        printed.has_line({"DT 1 del 10/03/2026 · C00001 · Bar Aurora"}) && !printed.has_line({invoice}))
        << printed.text();
    saved(draft("DT", 13, bar, {{"TAZ", 1}}));
    list_as_proposed();
    EXPECT_TRUE(printed.has_line({"DT da confermare del 13/03/2026 · C00001 · Bar Aurora"}))
        << printed.text();
}

TEST_F(DocumentListing, deletes_no_note_that_waits_for_its_invoice)
{
    const Document waiting = note(true);
    const Document free_of_charge = note(false);
    const Document invoice = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    // The purge covers all three documents, yet the note still to be invoiced stays. CFf3 of the
    // customer ends at the total of that note, so the deleted one no longer counts in it.
    const LIDF::Options purge {.kind = LIDF::Kind::all,
        .notes = LIDF::Notes::all,
        .with_invoiced = true,
        .purges_notes = true,
        .purges_closed = true};
    EXPECT_EQ(DocumentListingPanel().run(purge), 0);
    EXPECT_FALSE(has_record(DBDF::by_internal_number(free_of_charge.number())));
    EXPECT_FALSE(has_record(DBDF::by_internal_number(invoice.number())));
    EXPECT_TRUE(has_record(DBDF::by_internal_number(waiting.number())));
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf3], waiting.head[DBDF::total]);
}

TEST_F(DocumentListing, keeps_what_has_deducted_an_advance_as_long_as_its_invoice)
{
    const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 9}}));
    // An FT stays if it takes off a taxable amount of 10; with 0 it goes, and so does a PF even
    // with 10.
    const struct {
        const char* type;
        int taxable;
        bool stays;
    } cases[] = {{"FT", 10, true}, {"FT", 0, false}, {"PF", 10, false}};
    for (const auto& c : cases) {
        Document document = draft(c.type, 13, hotel, {{"TAZ", 9}});
        deduct(document, paid, c.taxable);
        const std::int32_t number = confirmed(document).number();
        // The range holds a single internal number, so the advance invoice is out of reach and
        // each case is judged alone.
        const LIDF::Options purge {
            .kind = LIDF::Kind::all, .internal_numbers = {number, number}, .purges_closed = true};
        EXPECT_EQ(DocumentListingPanel().run(purge), 0);
        EXPECT_EQ(has_record(DBDF::by_internal_number(number)), c.stays) << c.type << ' ' << c.taxable;
    }
}

TEST_F(DocumentListing, deletes_the_invoice_whose_number_is_typed)
{
    note(true);
    const Document first = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    const Document second = confirmed(draft("FT", 13, hotel, {{"TAZ", 1}}));
    // These are the numbers printed on documents, not the internal ones, of which the note has
    // already taken one.
    const LIDF::Options purge {.kind = LIDF::Kind::all, .numbers = {2, 2}, .purges_closed = true};
    EXPECT_EQ(DocumentListingPanel().run(purge), 0);
    EXPECT_TRUE(has_record(DBDF::by_internal_number(first.number())));
    EXPECT_FALSE(has_record(DBDF::by_internal_number(second.number())));
}

TEST_F(DocumentListing, dates_reach_back_into_the_year_before)
{
    const Document old = confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    // The date remains 12 March 2026: the mark alone moves the invoice out of this year, and a
    // period with a first day finds it again.
    change(DBDF::by_internal_number(old.number()), [](auto& head) { head.set(DBDF::previous_year); });
    LIDF::Options wanted {.kind = LIDF::Kind::all};
    EXPECT_LT(DocumentListingPanel().run(wanted), 0) << "of this year there is none";
    wanted.period.from = march(10);
    EXPECT_EQ(DocumentListingPanel().run(wanted), 0);
    EXPECT_TRUE(printed.has_line({"FT 1 del 12/03/2026 · C00002 · Hotel Gabbiano"})) << printed.text();
}

TEST_F(DocumentListing, tells_who_carries_and_at_what_expense)
{
    note(true);
    EXPECT_EQ(DocumentListingPanel().run({.detail = LIDF::Detail::transport}), 0);
    EXPECT_TRUE(printed.has_line({"Trasporto: Destinatario · Spese 8,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Documenti di trasporto · DdT da fatturare · Senza i DdT già fatturati"}))
        << printed.text();
}

TEST_F(DocumentListing, sums_foreign_documents_at_their_rate)
{
    // 10 ZUC at 26,00 are 260,00 dollars, which at 1,3 make 200,00 euro; with 190,00 for MAC the
    // total is 390,00, before VAT.
    Document abroad = draft("FT", 10, bar, {{"ZUC", 10}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    confirmed(abroad);
    confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    EXPECT_EQ(DocumentListingPanel().run({.kind = LIDF::Kind::all, .detail = LIDF::Detail::totals}), 0);
    EXPECT_TRUE(printed.has_line({"Totale", "390,00"})) << printed.text();
    printed.pages.clear();
    EXPECT_EQ(DocumentListingPanel().run({.kind = LIDF::Kind::all}), 0);
    EXPECT_TRUE(printed.has_line({"FT 1 del 10/03/2026 · C00001 · Bar Aurora", "Importi in USD"}))
        << printed.text();
}

}
}
