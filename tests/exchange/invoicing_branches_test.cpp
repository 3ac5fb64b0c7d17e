/*
 * Two sides of an exchange, sede1 and sede2, deliver goods and run the batch that turns delivery
 * notes into invoices; the tests check which side charges a note and that it is charged once. Work
 * on an archive runs inside at(), and what it changes reaches the other side with exchange(), so
 * the order of delivering, exchanging and invoicing is what sets one test apart from the next.
 * Results are compared by invoice reference: here "1" was made at sede1 and "1/B" at sede2.
 */
#include "database/damaged_copy.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/batch_print.h"
#include "tests/exchange/two_sides.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

// Both deliver, and each makes the month's invoices.
class InvoicingBranches : public BothSides {
protected:
    static std::int32_t deliver(std::string_view customer, const Sold& sold, std::int32_t order = 0)
    {
        Document note = draft("DT", 11, customer, {sold});
        note.head.set(DBDF::to_invoice, true);
        // The goods come off row 1 of the order; with order 0 the note stands alone.
        if (order != 0)
            note.rows[0].set(DBRI::order, order).set(DBRI::order_row, 1);
        return confirmed(note).number();
    }
    // Gives a confirmed note to another customer. A failing ASSERT leaves only this function, so
    // the calling test goes on.
    static void give_to(std::string_view customer, std::int32_t note)
    {
        Document document;
        ASSERT_EQ(read_card(note, document), 0);
        // The party has to be set first, as take_party is handed no customer of its own.
        document.head.set(DBDF::party, customer);
        DocumentTrade trade(document);
        ASSERT_EQ(take_party(trade), 0);
        ASSERT_GE(put_card(document), 0);
    }

    // What he is told at the end. Those of this type alone; empty: of any.
    std::string invoice(const std::string& side, const std::string& note_type = {})
    {
        // Each question is answered with yes, so the batch runs through unattended. Of what was
        // said the last message counts; it is empty if nothing was said.
        std::string told;
        at(side, [&] {
            Printed printed;
            printed.desk.agrees = [](std::string_view) { return true; };
            BatchPrintPanel panel;
            panel.prepare();
            panel.options.date = march(31);
            panel.options.note_type = note_type;
            EXPECT_EQ(panel.run(panel.options), 0) << testing::PrintToString(printed.desk.said);
            told = printed.desk.said.empty() ? "" : printed.desk.said.back();
        });
        return told;
    }

    // The invoices of a customer, as this side has them.
    std::vector<std::string> invoices(const std::string& side, std::string_view customer)
    {
        // Notes and invoices share the index by party, hence the filter by kind. Sorting makes the
        // expectations independent of the archive's order: "1" comes before "1/B".
        std::vector<std::string> found;
        at(side, [&] {
            for (const auto& head : all(DBDF::by_party(customer)))
                if (kind_of(head) == rules::DocumentKind::invoice)
                    found.push_back(reference_of(head));
            std::ranges::sort(found);
        });
        return found;
    }
};

}

TEST_F(InvoicingBranches, charge_each_customer_once)
{
    at("sede1", [] { deliver(bar, {"ZUC", 1}); });
    at("sede2", [] { deliver(hotel, {"ZUC", 2}); });
    exchange();
    // Each side has both notes by now, yet counts 1: it charges its own and leaves the other's.
    EXPECT_NE(invoice("sede1").find("Documenti di trasporto fatturati: 1."), std::string::npos);
    EXPECT_NE(invoice("sede2").find("Documenti di trasporto fatturati: 1."), std::string::npos);
    exchange();
    for (const std::string side : sides) {
        EXPECT_EQ(invoices(side, bar), std::vector<std::string> {"1"}) << side;
        EXPECT_EQ(invoices(side, hotel), std::vector<std::string> {"1/B"}) << side;
        // This is one more run of the batch on each side, which must find nothing left.
        EXPECT_EQ(invoice(side), "Non c'è nessun documento di trasporto da fatturare tra quelli scelti.");
    }
}

// The branch opens with a copy of the main shop's archive, and with types of its own.
TEST_F(InvoicingBranches, leave_what_was_delivered_before_there_were_two_to_the_main_shop)
{
    at("sede1", [] {
        switch_on(0);
        deliver(bar, {"ZUC", 1});
        // The branch's types are copies of the main shop's under another code, and count from 0
        // again: DF from DT, FF from FT.
        for (const auto& [of_branch, of_main_shop] : {std::pair("DF", "DT"), std::pair("FF", "FT")}) {
            Record<TBTD::Stored> type = find_record(TBTD::by_code(of_main_shop));
            type.set(TBTD::TDCD, of_branch).set(TBTD::TDsu, "F").set(any_card::number, 0);
            EXPECT_GE(store_record(type, 0), 0);
        }
        switch_on(0x02);
    });
    std::filesystem::copy_file(folder_of("sede1") + "Prova.SOLV", folder_of("sede2") + "Prova.SOLV",
        std::filesystem::copy_options::overwrite_existing);
    at("sede2", [] { change_settings([](auto status) { status.set(SYST::proposed_document_type, "FF"); }); });
    // The branch runs first, so it would take the note if nothing kept it from doing so.
    invoice("sede2");
    invoice("sede1");
    exchange();
    for (const std::string side : sides)
        EXPECT_EQ(invoices(side, bar), std::vector<std::string> {"1"}) << side;
}

// One of them may do it for both.
TEST_F(InvoicingBranches, leave_notes_to_who_asks_for_their_type)
{
    at("sede1", [] { deliver(bar, {"ZUC", 1}); });
    exchange();
    // With no type given, sede2 is only told to choose one and makes no invoice. Naming DT lets it
    // charge the note that sede1 delivered.
    EXPECT_NE(invoice("sede2").find("scegli il loro tipo in «Tipo di DdT»"), std::string::npos);
    EXPECT_EQ(invoices("sede2", bar), std::vector<std::string>());
    invoice("sede2", "DT");
    exchange();
    EXPECT_EQ(invoices("sede1", bar), std::vector<std::string> {"1/B"});
    invoice("sede1");
    EXPECT_EQ(invoices("sede1", bar), std::vector<std::string> {"1/B"});
}

// The other one has it as it was.
TEST_F(InvoicingBranches, charge_nobody_for_a_note_that_was_corrected_or_deleted_after_it_left)
{
    std::int32_t note = 0, mistaken = 0;
    at("sede1", [&] {
        note = deliver(bar, {"ZUC", 1});
        mistaken = deliver(bar, {"ZUC", 3});
    });
    exchange();
    at("sede1", [&] {
        // Neither the new customer nor the deletion is exchanged yet, so sede2 still has two notes
        // for bar when it runs the batch, and has to leave both alone.
        give_to(hotel, note);
        EXPECT_GE(ZRTDeleteArc(DBDF::code, mistaken), 0);
    });
    invoice("sede2");
    invoice("sede1");
    exchange();
    // Now sede2 knows of the correction and of the invoice, and must not add a second one for
    // hotel.
    invoice("sede2");
    for (const std::string side : sides) {
        EXPECT_EQ(invoices(side, bar), std::vector<std::string>()) << side;
        EXPECT_EQ(invoices(side, hotel), std::vector<std::string> {"1"}) << side;
    }
}

// It was part of a job at a lump sum, or of goods that were fetched before they were paid.
TEST_F(InvoicingBranches, charge_nobody_for_a_note_whose_goods_another_invoice_has_charged)
{
    at("sede1", [] {
        deliver(bar, {"ZUC", 1});
        deliver(hotel, {"ZUC", 1});
    });
    exchange();
    at("sede2", [] {
        for (const std::string_view customer : {bar, hotel}) {
            // The note is looked up at sede2, whose internal number for it need not be that of
            // sede1.
            const std::int32_t note = all(DBDF::by_party(customer)).back()[DBDF::internal_number];
            Document paid = draft("FT", 12, customer, {});
            if (customer == hotel)
                paid = draft("FT", 12, customer, {{"ZUC", 3}});
            else
                add_in_words(paid, "Impianto a corpo", 1, 100, "10", "40.01.001");
            paid.head.set(DBDF::causal, "RIT");  // whoever always pays first has it on work, too
            const std::int32_t number = confirmed(paid).number();
            // The hotel's goods count as fetched before they were paid, the bar's as part of work;
            // each kind has its own field for the invoice that charged them.
            const auto& charged = customer == hotel ? DBDF::fetched_invoice : DBDF::work_invoice;
            const Result marked = change_card<DBDF::Stored>(note, [&](auto& head) {
                head.set(DBDF::to_invoice, false).set(charged, number);
                return 0;
            });
            EXPECT_TRUE(marked.ok());
        }
    });
    exchange();
    // The notes are sede1's own, so only the marks that came from sede2 keep it from charging them
    // again.
    invoice("sede1");
    exchange();
    // A set keeps equal texts once: size 1 means that both sides have the same committed quantity.
    std::set<std::string> to_fetch;
    for (const std::string side : sides) {
        EXPECT_EQ(invoices(side, bar), std::vector<std::string> {"1/B"}) << side;
        EXPECT_EQ(invoices(side, hotel), std::vector<std::string> {"2/B"}) << side;
        at(side, [&] { to_fetch.insert(find_record(DBMG::by_code("ZUC"))[DBMG::committed].text()); });
    }
    EXPECT_EQ(to_fetch.size(), 1U);
}

TEST_F(InvoicingBranches, charge_once_for_a_note_that_one_corrects_while_the_other_invoices_it)
{
    std::int32_t note = 0;
    at("sede1", [&] { note = deliver(bar, {"ZUC", 1}); });
    exchange();
    at("sede1", [&] { give_to(hotel, note); });
    // The correction has not reached sede2, which therefore charges bar. When the two changes
    // cross, the invoice wins: hotel gets none, even after sede1 runs the batch.
    invoice("sede2", "DT");
    exchange();
    invoice("sede1");
    EXPECT_EQ(invoices("sede1", bar), std::vector<std::string> {"1/B"});
    EXPECT_EQ(invoices("sede1", hotel), std::vector<std::string>());
}

TEST_F(InvoicingBranches, charge_an_order_that_both_deliver_in_parts)
{
    std::int32_t order = 0;
    at("sede1", [&] { order = confirmed_order<Selling>(bar, {{"ZUC", 5}}).number(); });
    exchange();
    Dec committed;
    at("sede1", [&] {
        // Read after the order has arrived and before anything is delivered: the parts of 2 and 3
        // must lower it by 5 on both sides.
        committed = find_record(DBMG::by_code("ZUC"))[DBMG::committed];
        deliver(bar, {"ZUC", 2}, order);
    });
    at("sede2", [&] {
        deliver(bar, {"ZUC", 3}, all(DBOR::by_internal_number()).back()[DBOR::internal_number]);
    });
    exchange();
    for (const std::string side : sides)
        invoice(side);
    exchange();
    for (const std::string side : sides) {
        EXPECT_EQ(invoices(side, bar), (std::vector<std::string> {"1", "1/B"})) << side;
        at(side, [&] {
            EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::committed], committed - Dec(5)) << side;
            EXPECT_EQ(verifica_ordini({}), 0) << side;
        });
    }
}

// It comes back from the other one.
TEST_F(InvoicingBranches, charge_for_a_note_that_one_has_lost_with_a_restore)
{
    const Kt2DateTime copied = copy_archive("sede1");
    at("sede1", [] { deliver(bar, {"ZUC", 1}); });
    exchange();
    // The archive file must be back in place before note_taken_back is called on it with the
    // moment of the copy.
    take_back_copy("sede1");
    ASSERT_EQ(database::note_taken_back(folder_of("sede1") + "Prova.SOLV", copied), 0);
    exchange(3);
    // The note came back to sede1 from sede2, but still belongs to sede1: the run at sede2 must
    // pass it over, and the invoice is "1", not "1/B".
    invoice("sede2");
    invoice("sede1");
    exchange();
    for (const std::string side : sides)
        EXPECT_EQ(invoices(side, bar), std::vector<std::string> {"1"}) << side;
}

}
