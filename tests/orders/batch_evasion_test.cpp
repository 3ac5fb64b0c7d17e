/*
 * Runs the batch that turns confirmed orders into documents or warehouse movements, and checks
 * what it writes, what it prints and how it leaves orders and stock. A test makes orders, sets the
 * options in wanted, calls evade and reads the result back. The options stay as they are between
 * two runs of a test, and the count of documents includes drafts saved beforehand. Some tests go
 * past the batch: Genera_doc takes chosen rows, cambio decides whether two orders may share a
 * document, and the panel judges the date.
 */
#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/order-jobs.h"
#include "common/orders.h"
#include "common/year-books.h"
#include "norvo/orders/jobs/batch_evasion.h"
#include "norvo/orders/jobs/evasion_plan.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/last_prices.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/alerts.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/kits.h"
#include "norvo/trade/trade_head.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

// The seed's order, of Bar Aurora, stays out: these are the hotel's.
class BatchEvasion : public Orders {
protected:
    // The range of customers begins and ends with the hotel. A test that wants others has to clear
    // or replace it.
    BatchEvasion()
    {
        wanted.generates = true;
        wanted.date = march(12);
        wanted.customers = {std::string(hotel), std::string(hotel)};
    }

    void evade() { EXPECT_EQ(evasione_ordini(wanted), 0); }
    static Document document(std::int32_t number)
    {
        // The number is the internal one, in the order of writing. If the read fails, the test is
        // marked as failed but goes on with an empty document.
        Document found;
        EXPECT_GE(read_card(number, found), 0);
        return found;
    }
    static std::size_t documents() { return all(DBDF::by_internal_number()).size(); }

    EVAS::Options wanted;
    Printed printed;
};

}

TEST_F(BatchEvasion, a_part_is_invoiced_for_what_leaves_and_a_second_run_writes_nothing)
{
    // The net price needs the four decimals: 12,50 less 10% and 5% is 10,6875.
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 10}}, [](auto& made) {
        made.head.set(DBOR::evasion_type, "FT").set(DBOR::discount, "3").set(DBOR::packing, euro(8));
        // Emptied, so that the customer's usual charges don't enter the sums checked below.
        made.head.set(DBOR::transport, {}).set(DBOR::collection, {});
        made.rows[0].set(DBRO::price, euro("12,50"_d)).set(DBRO::discount, "10+5");
        make_description({Selling::fields.row, made.rows.emplace_back().bytes()}, "Colore nero");
    });
    // Takes 2 of the 6 machines in stock, so 4 of the 10 ordered can leave. It is also document 1,
    // which makes the invoice number 2.
    saved(draft("DT", 10, town, {{"MAC", 2}}));
    wanted.within_stock = true;
    evade();
    EXPECT_TRUE(printed.has_line({"MAC", "10,00", "4,00", "4,00", "6,00"})) << printed.text();
    const Document invoice = document(2);
    // 4 at 10,6875 are 42,75; less the order's 3% they are 41,4675, and with 8 for packing 49,47.
    // VAT of 22% adds 10,88 and gives 60,35.
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, "49,47"_d);
    EXPECT_EQ(invoice.head[DBDF::total].euro, "60,35"_d);
    EXPECT_FALSE(invoice.head[DBDF::confirmed]);
    EXPECT_EQ(invoice.rows.back()[DBRI::description], "Colore nero");
    EXPECT_EQ(on_hand("MAC"), 0);
    EXPECT_TRUE(record_by_id<DBOR::Stored>(order.number())[DBOR::partly_evaded]);
    // Nothing is left in stock, so the 6 still owed must wait and the count stays at the draft and
    // the invoice.
    evade();
    EXPECT_EQ(documents(), 2);
    EXPECT_EQ(verifica_ordini({}), 0);
    Document issued = invoice;
    EXPECT_EQ(confirm(issued), newly_confirmed);
    EXPECT_EQ(issued.head[DBDF::instalment[0]][DBDF::Instalment::amount].euro, "60,35"_d);
}

// Ten grinders at 190 leave as 2, 3 and 5; 500 were invoiced beforehand.
TEST_F(BatchEvasion, what_was_paid_beforehand_counts_once_and_no_part_falls_below_zero)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 10}}, [](auto& made) {
        made.head.set(DBOR::evasion_type, "FT").set(DBOR::transport, {}).set(DBOR::collection, {});
        made.head.set(DBOR::down_payment, euro(600)).set(DBOR::cash_on_delivery, euro(100));
        made.head[DBOR::advance[0]]
            .set(DBOR::Advance::taxable, euro(500))
            .set(DBOR::Advance::vat_code, "22")
            .set(DBOR::Advance::vat, euro(110));
    });
    const struct {
        rules::RowQuantity grinders;
        Dec taxable, total, down_payment, on_delivery;
    } parts[] = {{2, 0, 0, 0, 0}, {3, 450, 549, 549, 0}, {5, 950, 1159, 51, 100}};
    // Two grinders are worth 380, less than the 500 invoiced before, so the first part is 0 and
    // 120 remain. The second is 570 less 120, 450, with VAT 549; it uses up 549 of the 600 paid
    // down. The third is 1159 and takes the last 51. The cash on delivery comes with it, as
    // nothing was left to collect before.
    for (const auto& part : parts) {
        // Read again for each part, because the part before has changed the evaded quantity, and
        // Genera_doc refuses a row that is out of date.
        const auto row = find_record(DBRO::by_head(order.number(), 1));
        const RowToEvade rows[] = {{order.head, row, part.grinders}};
        ASSERT_EQ(Genera_doc(rows, {march(12)}), 0);
        const auto head = all(DBDF::by_internal_number()).back();
        EXPECT_EQ(head[DBDF::taxable].euro, part.taxable);
        EXPECT_EQ(head[DBDF::total].euro, part.total);
        EXPECT_EQ(head[DBDF::down_payment].euro, part.down_payment);
        EXPECT_EQ(head[DBDF::cash_on_delivery].euro, part.on_delivery);
    }
}

TEST_F(BatchEvasion, the_first_delivery_note_takes_what_it_bears_of_the_advance_and_the_card_the_rest)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 10}}, [](auto& made) {
        // The advance stands in the second place of the order and comes out in the first of each
        // document.
        made.head[DBOR::advance[1]]
            .set(DBOR::Advance::taxable, euro(1500))
            .set(DBOR::Advance::vat_code, "22");
    });
    wanted.within_stock = true;
    evade();
    // Six machines at 190 are in stock, so the note is worth 1140 and can bear no more of the
    // 1500. The other 360 are left for the card below.
    EXPECT_EQ(document(1).head[DBDF::advance[0]][DBDF::Advance::taxable].euro, 1140);
    ASSERT_GE(unlink_mv_from_df(1), 0);
    Document second = new_document("DT", march(13));
    second.head.set(DBDF::party, hotel);
    EXPECT_TRUE(take_prepayments(second, order.head));
    EXPECT_EQ(second.head[DBDF::advance[0]][DBDF::Advance::taxable].euro, 360);
}

TEST_F(BatchEvasion, its_list_has_the_vat_of_what_the_orders_discount_leaves)
{
    confirmed_order<Selling>(hotel, {{"MAC", 1}}, [](auto& made) { made.head.set(DBOR::discount, "35"); });
    evade();
    // 190 less 35% is 123,50, and 22% of that is 27,17. VAT on the full price would be 41,80.
    EXPECT_TRUE(printed.has_line({"Totale documento", "123,50", "27,17"})) << printed.text();
}

TEST_F(BatchEvasion, a_part_has_the_transport_weight_and_parcels_of_its_own_rows)
{
    change_settings([](auto status) {
        status.set(SYST::works_out_weight).set(SYST::transport_charging, SYST::transport_by_article);
    });
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::transport_costs, euro(2)).set(DBMG::weight, "1,5"_d).set(DBMG::parcels, 1);
    });
    wanted.within_stock = true;
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 10}});
    EXPECT_EQ(order.head[DBOR::transport].euro, 20);
    evade();
    // The whole order is 10 at 190 and 20 for transport, 1920. The part is 6 at 190 and 12 for
    // transport, 1152.
    EXPECT_TRUE(printed.has_line({"Totale documento", "1.920,00", "1.152,00"})) << printed.text();
    const Document part = document(1);
    EXPECT_EQ(part.rows[0][DBRI::quantity].typed(), 6);
    EXPECT_EQ(part.head[DBDF::transport].euro, 12);
    // Six pieces of 1,5 each; the weight is kept as text.
    EXPECT_EQ(part.head[DBDF::weight], "9");
    EXPECT_EQ(part.head[DBDF::parcels], 6);

    // Deleting the document gives the six pieces back to the stock and to the order, so that the
    // next run can deliver them once more.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, part.number()), 0);
    change(DBOR::by_internal_number(order.number()),
        [](auto& head) { head.set(DBOR::transport, euro(15)).set(DBOR::typed_terms, transport_term); });
    evade();
    EXPECT_EQ(document(2).head[DBDF::transport].euro, 15) << "what was agreed in the order stays";
    EXPECT_EQ(document(2).head[DBDF::parcels], 6);
}

TEST_F(BatchEvasion, it_names_orders_whose_typed_expenses_were_charged_with_an_earlier_part)
{
    const auto order = [](const auto& expense, std::uint32_t typed) {
        // Each order leaves in two parts, on 10 and 30 March, and shares no document with the
        // others. Its usual expenses are cleared, so that the one under test stands alone.
        confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"TAZ", 1}}, [&](auto& made) {
            for (const auto& usual : {DBOR::transport, DBOR::collection})
                made.head.set(usual, {});
            made.head.set(expense, euro(20)).set(DBOR::typed_terms, typed).set(DBOR::groups_orders, false);
            made.rows[0].set(DBRO::delivery_date, march(10));
            made.rows[1].set(DBRO::delivery_date, march(30));
        });
    };
    order(DBOR::packing, 0);
    order(DBOR::transport, transport_term);
    order(DBOR::transport, 0);  // his usual charge, for each load
    order(DBOR::collection, 0);
    const auto said = [this](int day) {
        wanted.period = {{}, march(day)};
        // Cleared before the run, so that the last thing said belongs to it. A run that said
        // nothing would leave no last element to return.
        printed.desk.said.clear();
        evade();
        return printed.desk.said.back();
    };
    EXPECT_EQ(said(10).find("già addebitato"), std::string::npos);
    // Only two of the four may be named: the order with packing and the one with agreed transport.
    // Usual transport and collection are charged again with each part. The full stop in the text
    // sought rules out a third name.
    EXPECT_NE(said(30).find("già addebitato: 1, 2."), std::string::npos) << printed.desk.said.back();
}

TEST_F(BatchEvasion, orders_that_leave_together_pay_one_collection)
{
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    change(DBCF::by_code(hotel),
        [](auto& customer) { customer.set(DBCF::CFsp, true).set(DBCF::CFpg, "RB3060"); });
    for (int order = 0; order < 3; ++order)
        EXPECT_EQ(confirmed_order<Selling>(hotel, {{"TAZ", 1}}).head[DBOR::collection].euro, 8);
    evade();
    ASSERT_EQ(documents(), 1);
    EXPECT_EQ(document(1).head[DBDF::collection].euro, 8);
}

TEST_F(BatchEvasion, a_draft_of_several_orders_has_their_expenses_again_after_a_slip_of_its_type)
{
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    change(DBCF::by_code(hotel),
        [](auto& customer) { customer.set(DBCF::CFsp, true).set(DBCF::CFpg, "RB3060"); });
    for (const int transport : {10, 20})
        confirmed_order<Selling>(hotel, {{"TAZ", 1}}, [&](auto& made) {
            made.head.set(DBOR::evasion_type, "FT").set(DBOR::transport, euro(transport));
        });
    evade();
    Sheet sheet(archive(DBDF::code));
    sheet.edit(1);
    // Typing the type works the expenses out afresh, so the order of the calls matters: each goes
    // from the state that the call before has left.
    const auto expect_expenses = [&](std::string_view type, const Dec& transport, const Dec& collection) {
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        EXPECT_EQ(sheet.fields()[DBDF::transport].euro, transport) << type;
        EXPECT_EQ(sheet.fields()[DBDF::collection].euro, collection) << type;
    };
    expect_expenses("NC", 0, 0);
    // The transport of both orders comes back added up, 10 and 20, but the collection of 8 only
    // once.
    expect_expenses("FT", 30, 8);
    expect_expenses("NC", 0, 0);
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
    // The amounts come from the orders in euro and are changed at 1,25: 30 becomes 37,5 and 8
    // becomes 10.
    expect_expenses("FT", "37,5"_d, 10);
}

TEST_F(BatchEvasion, a_draft_saved_as_a_credit_note_by_a_slip_has_the_expenses_of_all_its_orders_again)
{
    fixed_codes().set(TBXF::bank_receipt_charge, euro(4));
    change(DBCF::by_code(hotel),
        [](auto& customer) { customer.set(DBCF::CFsp, true).set(DBCF::CFpg, "RB3060"); });
    for (const int transport : {20, 30})
        confirmed_order<Selling>(hotel, {{"TAZ", -1}}, [&](auto& made) {
            made.head.set(DBOR::evasion_type, "FT").set(DBOR::transport, euro(transport));
        });
    evade();
    ASSERT_EQ(documents(), 1);
    Sheet sheet(archive(DBDF::code));
    // Between the two types the draft is saved and opened again with its expenses at 0. The 50 and
    // the 8 can thus only come from the orders, not from what the card remembered.
    for (const auto& [type, transport, collection] : {std::tuple("NC", 0, 0), {"FT", 50, 8}}) {
        sheet.edit(1);
        ASSERT_EQ(sheet.type(DBDF::type, type), 0);
        EXPECT_EQ(sheet.fields()[DBDF::transport].euro, transport);
        EXPECT_EQ(sheet.fields()[DBDF::collection].euro, collection);
        ASSERT_EQ(sheet.card.check(), 0);
        ASSERT_GE(sheet.card.save(), 0);
    }
}

TEST_F(BatchEvasion, an_order_that_is_taken_out_of_a_draft_takes_its_expenses_along)
{
    for (const int transport : {10, 20, 30})
        confirmed_order<Selling>(
            hotel, {{"TAZ", 1}}, [&](auto& made) { made.head.set(DBOR::transport, euro(transport)); });
    evade();
    ASSERT_EQ(documents(), 1);
    Sheet sheet(archive(DBDF::code));
    sheet.edit(1);
    Rows& rows = sheet.fields().rows();
    // The orders bring 10, 20 and 30. Each turn checks the sum and then removes the last row,
    // which takes its order's share along: 60, then 30, then 10.
    for (const int transport : {60, 30, 10}) {
        EXPECT_EQ(sheet.fields()[DBDF::transport].euro, transport);
        rows.remove(rows[rows.count()]);
        // The expenses are compared only after the rows have settled; the removal alone is not the
        // whole change.
        rows.settle();
    }
}

TEST_F(BatchEvasion, nothing_is_written_after_a_stop_and_the_next_run_delivers_the_rest)
{
    // Different discounts keep the three orders in three documents, so that a stop can fall
    // between them.
    for (const char* discount : {"1", "2", "3"})
        confirmed_order<Selling>(
            hotel, {{"TAZ", 1}}, [&](auto& made) { made.head.set(DBOR::discount, discount); });
    wanted.page_each = true;
    {
        // Takes the place of the printer for this block only. The first page that arrives asks for
        // the stop, when one document has been written.
        const PrintRedirection stops_at_first_page {[] {
            return printing::page_destination([](platform::Page&&) -> Result {
                abort_print_session(EVAS::Options::code);
                return 0;
            });
        }};
        evade();
    }
    // The document finished before the stop remains; the two orders behind it are untouched.
    EXPECT_EQ(documents(), 1);
    const Printed whole;
    evade();
    EXPECT_EQ(documents(), 3);
    // 70 less one for each of the three orders: the second run has not delivered the first order
    // again.
    EXPECT_EQ(on_hand("TAZ"), 67);
}

TEST_F(BatchEvasion, zone_and_pages_are_as_asked_and_a_description_keeps_its_quantity)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}}, [](auto& made) {
        make_description({Selling::fields.row, made.rows.emplace_back().bytes()}, "Bancali a rendere");
        made.rows.back().set(DBRO::quantity, 2);
    });
    confirmed_order<Selling>(town, {{"TAZ", 1}});
    for (const std::string_view customer : {hotel, town})
        change(DBCF::by_code(customer), [](auto& card) { card.set(DBCF::CFZN, "N"); });
    // Without a range of customers only the zone selects. Both cards were given N, and the seed's
    // order stays out.
    wanted.customers = {};
    wanted.zone = "N";
    wanted.page_each = true;
    evade();
    EXPECT_EQ(printed.pages.size(), 2);
    ASSERT_EQ(documents(), 2);
    // The text has no article, yet the 2 typed on its row has to reach the document.
    EXPECT_EQ(document(1).rows.back()[DBRI::quantity].typed(), 2);
}

TEST_F(BatchEvasion, a_text_leaves_with_the_article_above_it)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 8}, {"TAZ", 2}, {"ZUC", 1}}, [](auto& made) {
        // Inserted from the bottom up, so that the places further up still hold. The order then
        // reads Sala 2, MAC, Blu, TAZ, Grigie, ZUC, Zincate.
        for (const auto& [place, text] : {std::pair {3, "Zincate"}, {2, "Grigie"}, {1, "Blu"}, {0, "Sala 2"}})
            make_description(
                {Selling::fields.row, made.rows.emplace(made.rows.begin() + place)->bytes()}, text);
        // Row 5 is ZUC by now. It leaves later than the period allows, and the two kit titles are
        // put right above it.
        made.rows[5].set(DBRO::delivery_date, march(30));
        for (const char* title : {"#Composto da:", "#Articolo in Kit"})
            make_description(
                {Selling::fields.row, made.rows.emplace(made.rows.begin() + 5)->bytes()}, "Set", title);
    });
    const auto texts_of = [](const Document& document) {
        std::string texts;
        for (const auto& row : document.rows)
            texts += rules::is_description(row[DBRI::article]) ? row[DBRI::description] + "." : "";
        return texts;
    };
    wanted.within_stock = true;
    wanted.period = {{}, march(20)};
    // Ten machines leave the stock of six short, so MAC has to wait and only TAZ can go.
    saved(draft("DT", 10, town, {{"MAC", 10}}));
    evade();
    // TAZ takes along the text directly below it and the heading at the top of the order; Blu
    // belongs to MAC and stays.
    EXPECT_EQ(texts_of(document(2)), "Sala 2.Grigie.");

    Document rest = new_document("DT", march(12));
    dbor2fmdf(order.head, rest.head);
    DocumentTrade trade(rest);
    // Brings all that is still open, whatever the stock or the day. The heading comes again, while
    // Grigie has gone with its article.
    ASSERT_EQ(dbro2fmdf(trade, order.head), 0);
    EXPECT_EQ(texts_of(rest), "Sala 2.Blu.Set.Set.Zincate.");
    EXPECT_EQ(rest.rows.end()[-2][DBRI::article], "ZUC");
}

TEST_F(BatchEvasion, a_text_for_the_storekeeper_stays_in_his_list_and_one_for_the_customer_leaves)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}}, [](auto& made) {
        for (const auto& [text, place] :
            {std::pair {"Dal retro", DBRO::on_picking_list}, {"Con garanzia", DBRO::on_delivery_note}}) {
            make_description({Selling::fields.row, made.rows.emplace_back().bytes()}, text);
            // The flags are cleared first, so that each text has one single place: the picking
            // list or the delivery note, and not the invoice.
            made.rows.back().set(DBRO::flags, 0u).set(place);
        }
    });
    evade();
    EXPECT_TRUE(printed.has_line({"Dal retro"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"Con garanzia"}));
    const Document note = document(1);
    ASSERT_EQ(note.rows.size(), 2);
    EXPECT_EQ(note.rows[1][DBRI::description], "Con garanzia");
    EXPECT_FALSE(note.rows[1][DBRI::on_invoice]);
}

TEST_F(BatchEvasion, a_title_below_an_empty_line_leaves_with_any_goods_below_it)
{
    const auto order
        = confirmed_order<Selling>(hotel, {{"MAC", 1}, {"TAZ", 1}, {"ZUC", 1}, {"ZUC", 2}}, [](auto& made) {
              for (const auto& [row, day] : {std::pair {0, 10}, {1, 30}, {2, 20}, {3, 30}})
                  made.rows[row].set(DBRO::delivery_date, march(day));
              // Again inserted from the bottom up. The result is Sala, MAC, Blu, an empty line,
              // Cucina, TAZ, ZUC, an empty line, Bar, ZUC, an empty line, Fragile.
              for (const auto& [place, text] : {std::pair {4, "Fragile"}, {4, ""}, {3, "Bar"}, {3, ""},
                       {1, "Cucina"}, {1, ""}, {1, "Blu"}, {0, "Sala"}})
                  make_description(
                      {Selling::fields.row, made.rows.emplace(made.rows.begin() + place)->bytes()}, text);
          });
    const auto rows_of = [](const Document& document) {
        std::string texts;
        for (const auto& row : document.rows)
            texts += (rules::is_description(row[DBRI::article]) ? row[DBRI::description] : row[DBRI::article])
                + ".";
        return texts;
    };
    // An empty line shows as a full stop without a word before it. Cucina leaves on the 20th with
    // ZUC and again on the 30th with TAZ, as both stand below it. Fragile, below the last empty
    // line, goes with every part.
    for (const auto& [day, rows] : {std::pair {10, "Sala.MAC.Blu..Fragile."}, {20, ".Cucina.ZUC..Fragile."},
             {30, ".Cucina.TAZ..Bar.ZUC..Fragile."}}) {
        wanted.period = {{}, march(day)};
        evade();
        EXPECT_EQ(rows_of(document(documents())), rows) << day;
    }
}

TEST_F(BatchEvasion, what_was_ordered_in_a_kit_and_alone_comes_back_at_its_own_price)
{
    confirmed_order<Selling>(hotel, {{"MAC", 1}}, [](auto& made) {
        OrderTrade<Selling> trade(made);
        // The kit contains the same machine that the order also has on a row of its own, so one
        // document holds it at two prices.
        SLkit2dfrows(trade, 0, *trade.article("BAR"), 1);
    });
    evade();
    // The search has to tell the two rows apart: 45 is the price within the kit, 190 that of the
    // machine alone.
    for (const auto& [in_kit, price] : {std::pair(true, 45), {false, 190}}) {
        const auto last = LastPrices().get_last_perlona_price(
            "MAC", std::string(hotel), march(13), 0, {.price = {}, .in_kit = in_kit});
        ASSERT_TRUE(last);
        EXPECT_EQ(last->price.euro, price);
    }
}

TEST_F(BatchEvasion, picking_by_location_sorts_the_rows_and_each_deposit_has_its_own_stock)
{
    turn(program_option::picks_by_location, true);
    // The shelves run against the order of the rows: TAZ is typed first but lies in B2, behind ZUC
    // in A1.
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::location, "B2"); });
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::location, "A1"); });
    confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"ZUC", 2}});
    // The second deposit has no cups. If the stock of all deposits were taken together, this order
    // would leave too.
    confirmed_order<Selling>(
        hotel, {{"TAZ", 3}}, [](auto& made) { made.head.set(DBOR::from_deposit, "02"); });
    wanted.within_stock = true;
    evade();
    // Reads the options again, so that the one turned on above doesn't reach other tests.
    init_confpgm();
    ASSERT_EQ(documents(), 1);
    std::string articles;
    for (const auto& row : document(1).rows)
        articles += rules::is_description(row[DBRI::article]) ? "" : row[DBRI::article];
    EXPECT_EQ(articles, "ZUCTAZ");
}

TEST_F(BatchEvasion, in_the_previous_year_its_own_stock_is_shared_and_unloaded)
{
    confirmed_order<Selling>(
        hotel, {{"MAC", 2}}, [](auto& made) { made.head.set(DBOR::evasion, DBOR::into_movement); });
    zrt_udp.previous_year = true;
    // The settings follow the year being worked on, so they are made after the flag is set.
    set_calculation_settings();
    wanted.into = EVAS::Into::movements;
    wanted.date = static_cast<DayNumber>(day_number(2025, 12, 30));
    wanted.within_stock = true;
    evade();
    // The machines in stock belong to the current year and must not serve an order evaded in the
    // year before.
    EXPECT_FALSE(has_record(DBMV::by_number(2))) << "that year has none";
    wanted.within_stock = false;
    evade();
    // Without the limit the two machines leave all the same, and the previous year goes below
    // zero.
    EXPECT_EQ(on_hand("MAC"), -2);
    // The flag is shared by the whole program, so it is put back.
    zrt_udp.previous_year = false;
}

TEST_F(BatchEvasion, a_movement_unloads_what_is_evaded_at_the_net_price)
{
    confirmed_order<Selling>(hotel, {{"MAC", 10, "10"}, {"POSA", 3}},
        [](auto& made) { made.head.set(DBOR::evasion, DBOR::into_movement); });
    // The options still ask for documents here, and an order meant for a movement is passed over.
    evade();
    EXPECT_EQ(on_hand("MAC"), 6) << "it doesn't ask for a document";
    wanted.into = EVAS::Into::movements;
    wanted.within_stock = true;
    evade();
    UnloadMovement movement;
    ASSERT_GE(read_card(2, movement), 0);
    ASSERT_EQ(movement.rows.size(), 2) << "a service waits for no stock";
    // Six of the ten machines are in stock, and 190 less 10% is 171. The four that remain stay
    // committed.
    EXPECT_EQ(movement.rows[0][DBRM::fiscal_quantity], 6);
    EXPECT_EQ(movement.rows[0][DBRM::unit_value].euro, 171);
    EXPECT_EQ(find_record(DBMG::by_code("MAC"))[DBMG::committed], 4);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(BatchEvasion, a_movement_counts_boxes_as_they_were_ordered)
{
    const auto set_conversion = [](int pieces) {
        change(DBMG::by_code("TAZ"), [&](auto& cups) {
            cups.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, pieces);
        });
    };
    set_conversion(12);
    confirmed_order<Selling>(hotel, {{"TAZ", 2}}, [](auto& made) {
        made.head.set(DBOR::evasion, DBOR::into_movement);
        // With 0 the pieces are worked out from the boxes when the order is confirmed: 2 boxes of
        // 12 make 24.
        made.rows[0].set(DBRO::unit, "SC").set(DBRO::fiscal_quantity, 0);
    });
    // Changed after the order was confirmed: the movement must still unload 24 pieces, not 20.
    set_conversion(10);
    wanted.into = EVAS::Into::movements;
    evade();
    EXPECT_EQ(on_hand("TAZ"), 70 - 24);
    // The 24 pieces of the hotel are no longer committed; had 20 been given back, 4 would be left
    // over here.
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 50) << "the seed's order";
}

TEST_F(BatchEvasion, a_movement_from_orders_in_dollars_is_worth_euro)
{
    for (const auto& goods : {Sold {"TAZ", 1}, Sold {"TAZ", 2}}) {
        confirmed_order<Selling>(hotel, {goods}, [](auto& made) {
            made.head.set(DBOR::evasion, DBOR::into_movement).set(DBOR::currency, "US");
            made.head.set(DBOR::exchange_rate, "1,25"_d).set(DBOR::transport, euro("12,5"_d));
            made.rows[0].set(DBRO::price, euro(5));
        });
    }
    wanted.into = EVAS::Into::movements;
    evade();
    UnloadMovement movement;
    ASSERT_GE(read_card(2, movement), 0);
    ASSERT_EQ(movement.rows.size(), 2);
    // At 1,25 dollars for a euro, 5 dollars are 4 euro. The two transports of 12,5 become 10 each
    // and are added up in the head.
    EXPECT_EQ(movement.rows[0][DBRM::unit_value].euro, 4);
    EXPECT_EQ(movement.head[DBMV::transport_costs], 20);
}

TEST_F(BatchEvasion, orders_with_the_same_terms_share_a_document_and_add_their_expenses)
{
    change_settings([](auto status) { status.set(SYST::order_references, 3); });
    const auto with = [](const char* discount) {
        return [=](auto& made) { made.head.set(DBOR::discount, discount).set(DBOR::packing, euro(5)); };
    };
    confirmed_order<Selling>(hotel, {{"TAZ", 1}}, with("10+5"));
    confirmed_order<Selling>(hotel, {{"ZUC", 2}}, [&](auto& made) {
        with("10+5")(made);
        made.head.set(DBOR::their_reference, "B-2").set(DBOR::remarks, "Urgente");
    });
    confirmed_order<Selling>(hotel, {{"TAZ", 3}}, with("10+3"));
    // First only the list: it shows the two documents that would arise, and the orders remain free
    // for the real run.
    wanted.generates = false;
    evade();
    EXPECT_EQ(printed.count({"Totale documento"}), 2);
    EXPECT_EQ(documents(), 0);
    wanted.generates = true;
    evade();
    ASSERT_EQ(documents(), 2);
    const Document both = document(1);
    // The first order gives a line for its reference and its article, the second adds its
    // reference, the customer's own, the remarks and its article.
    ASSERT_EQ(both.rows.size(), 6);
    EXPECT_EQ(both.rows[2][DBRI::description], "Ordine Nr.3");
    EXPECT_EQ(both.rows[3][DBRI::description], "Vs Rif B-2");
    EXPECT_EQ(both.rows[4][DBRI::description], "Urgente");
    EXPECT_EQ(both.head[DBDF::packing].euro, 10);
    // The discounts 10+5 and 10+3 differ, so the third order gets a document of its own.
    EXPECT_EQ(document(2).head[DBDF::discount], "10+3");
}

TEST_F(BatchEvasion, a_document_of_two_orders_collects_no_more_than_it_is_worth)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}});
    // Six of the ten machines leave, so the document is worth far less than the 2500 to be
    // collected for the whole order.
    confirmed_order<Selling>(
        hotel, {{"MAC", 10}}, [](auto& made) { made.head.set(DBOR::cash_on_delivery, euro(2500)); });
    wanted.within_stock = true;
    evade();
    ASSERT_EQ(documents(), 1);
    const Document both = document(1);
    EXPECT_LT(both.head[DBDF::total].euro.compare(2500), 0);
    // The amount to collect is cut to the total of the document.
    EXPECT_EQ(both.head[DBDF::cash_on_delivery], both.head[DBDF::total]);
}

TEST_F(BatchEvasion, what_keeps_two_orders_apart)
{
    using Head = Record<DBOR::Stored>;
    Head one = new_order<Selling>(march(9));
    one.set(DBOR::party, hotel).set(DBOR::agent, "AG01").set(DBOR::payment, "RB3060");
    // Compares the order with a copy that differs in one field: 0 lets both share a document, -1
    // parts them. The order is captured by reference, so changes made to it further down count in
    // later calls.
    const auto with
        = [&](const auto& field, const auto& value) { return cambio(one, Head(one).set(field, value)); };
    EXPECT_EQ(with(DBOR::agent, "AG02"), 0);
    EXPECT_EQ(with(DBOR::remarks, "Urgente"), 0);
    EXPECT_EQ(with(DBOR::payment, "RB3090"), -1);
    // The customer's bank matters for both kinds of payment, as both are presented to it.
    for (const auto kind : {rules::PaymentKind::bank_receipt, rules::PaymentKind::direct_debit}) {
        change(TBPG::by_code("RB3060"),
            [&](auto& terms) { terms.set(TBPG::CPtp, static_cast<std::int32_t>(kind)); });
        EXPECT_EQ(with(DBOR::bank, "B00001"), -1);
    }
    EXPECT_EQ(with(DBOR::groups_orders, false), -1);
    // Of the credit states only a granted one parts the orders; a mere excess doesn't.
    EXPECT_EQ(with(DBOR::credit_state, DBDF::credit_granted), -1);
    EXPECT_EQ(with(DBOR::credit_state, DBDF::over_credit), 0);
    EXPECT_EQ(with(DBOR::evasion_type, "FT"), -1);
    EXPECT_EQ(with(DBOR::down_payment, euro(50)), -1);
    EXPECT_EQ(with(DBOR::destination_town, "Parma"), -1);
    EXPECT_EQ(with(DBOR::delivery_text, "Porto assegnato"), -1);
    EXPECT_EQ(with(DBOR::traceability, "CIG:Z1A2B3C4D5"), -1);
    EXPECT_EQ(with(DBOR::office_code, "UF7K2Q"), -1);
    EXPECT_EQ(with(DBOR::reason, "NCVF"), -1);
    // With instalments agreed one by one, their dates belong to the terms. Two equal heads still
    // go together.
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, lcpt::one_by_one); });
    Head agreed = one;
    agreed[DBOR::instalment[0]].set(DBOR::Instalment::date, march(31));
    EXPECT_EQ(cambio(one, one), 0);
    EXPECT_EQ(cambio(one, agreed), -1);
    one.set(DBOR::currency, "US").set(DBOR::exchange_rate, "1,25"_d);
    // Once the order is in dollars, a different rate is enough to part them.
    EXPECT_EQ(with(DBOR::exchange_rate, "1,1"_d), -1);
    EXPECT_EQ(with(DBOR::remarks, "Urgente"), 0);
}

TEST_F(BatchEvasion, an_order_that_must_go_whole_waits_and_one_that_would_load_is_listed)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"POSA", 1}, {"MAC", 7}},
        [](auto& made) { made.head.set(DBOR::partial_evasion, false); });
    confirmed_order<Selling>(hotel, {{"ZUC", 1}}, [](auto& made) { made.head.set(DBOR::causal, "ACQ"); });
    // Seven machines are wanted and six are there. As the order denies parts, TAZ and POSA have to
    // wait as well, and the list names what is missing.
    wanted.within_stock = wanted.shows_missing = true;
    evade();
    EXPECT_TRUE(printed.has_line({"MAC", "7,00", "7,00"})) << printed.text();
    // The second order has a causal that loads the stock. It isn't dropped in silence but listed
    // with the reason.
    EXPECT_TRUE(printed.has_line({"La causale di magazzino non è adatta al documento."})) << printed.text();
    EXPECT_EQ(documents(), 0);
}

TEST_F(BatchEvasion, what_comes_back_goes_with_the_first_goods_of_its_order_and_waits_with_them)
{
    // This order takes all six machines, and its four returned cups go along, although two
    // machines are still owed.
    const auto first = confirmed_order<Selling>(hotel, {{"MAC", 8}, {"TAZ", -4}});
    const auto second = confirmed_order<Selling>(hotel, {{"MAC", 2}, {"TAZ", -1}});
    wanted.within_stock = true;
    evade();
    // The second run finds no machines. It must neither take the first order's cups back twice nor
    // let the second order's cup go alone.
    evade();
    EXPECT_EQ(documents(), 1);
    EXPECT_EQ(on_hand("MAC"), 0);
    // 70 and the 4 of the first order. The single cup of the second waits for its machines.
    EXPECT_EQ(on_hand("TAZ"), 74);
    EXPECT_TRUE(find_record(DBRO::by_head(first.number(), 2))[DBRO::fully_evaded]);
    EXPECT_FALSE(find_record(DBRO::by_head(second.number(), 2))[DBRO::fully_evaded]);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(BatchEvasion, a_credit_note_gives_back_what_returns_and_leaves_the_goods_to_deliver)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", 2}, {"TAZ", -4}}, [](auto& made) {
        // A credit note takes only the rows that return. The two machines have a positive quantity
        // and remain to be delivered, though they are in stock.
        made.head.set(DBOR::evasion, DBOR::into_document).set(DBOR::evasion_type, "NC");
        made.head.set(DBOR::causal, "RESC").set(DBOR::transport, euro(20)).set(DBOR::down_payment, euro(50));
        made.head.set(DBOR::to_warehouse, "01").set(DBOR::to_deposit, "01");
    });
    wanted.within_stock = true;
    evade();
    ASSERT_EQ(documents(), 1) << printed.text();
    const Document note = document(1);
    EXPECT_EQ(note.head[DBDF::taxable].euro, 90);
    EXPECT_EQ(note.head[DBDF::down_payment].euro, 0) << "it is for the goods that wait";
    EXPECT_EQ(on_hand("TAZ"), 74);
    EXPECT_EQ(find_record(DBRO::by_head(order.number(), 2))[DBRO::evaded].typed(), -4);
    EXPECT_EQ(on_hand("MAC"), 6);
    EXPECT_EQ(verifica_ordini({}), 0);
    evade();
    EXPECT_EQ(documents(), 1);
    // Only goods to deliver are left, so no credit note can arise, and the list says why.
    EXPECT_TRUE(printed.has_line({failure_in_words(refusal::nothing_to_give_back)})) << printed.text();
}

TEST_F(BatchEvasion, a_credit_note_waits_in_silence_for_what_returns_later)
{
    confirmed_order<Selling>(hotel, {{"MAC", 2}, {"TAZ", -4}}, [](auto& made) {
        made.head.set(DBOR::evasion, DBOR::into_document).set(DBOR::evasion_type, "NC");
        made.head.set(DBOR::causal, "RESC").set(DBOR::to_warehouse, "01").set(DBOR::to_deposit, "01");
        made.rows[1].set(DBRO::delivery_date, march(10));
    });
    // On the 9th the return isn't due yet: there is nothing to write, but also nothing to complain
    // of. On the 10th the note is written.
    for (const int last : {9, 10}) {
        wanted.period.to = march(last);
        evade();
        EXPECT_FALSE(printed.has_line({failure_in_words(refusal::nothing_to_give_back)})) << printed.text();
        // The comparison is true, and so 1, only on the second turn.
        EXPECT_EQ(documents(), last == 10);
    }
}

TEST_F(BatchEvasion, documents_and_movements_have_a_day_that_a_typed_one_may_have)
{
    const DayNumber last_final = Kt2ToDate(2025, 12, 15);
    change_settings([&](auto status) { status.set(SYST::movements_final_to, last_final); });
    BatchEvasionPanel panel;
    panel.prepare();
    panel.options.generates = true;
    const struct {
        DayNumber day;
        std::int32_t of_movement;
        std::int32_t of_document;
    } cases[] = {
        {march(12), 0, 0},
        {last_final, refusal::movements_final, refusal::year_is_closed},
        {static_cast<DayNumber>(today() + 1), refusal::date_in_future, 0},
        {Kt2ToDate(2025, 12, 31), warning::date_outside_year, refusal::year_is_closed},
    };
    for (const auto& [day, of_movement, of_document] : cases) {
        panel.options.date = day;
        panel.options.into = EVAS::Into::movements;
        EXPECT_EQ(panel.refusal().code, of_movement) << day;
        panel.options.into = EVAS::Into::documents;
        EXPECT_EQ(panel.refusal().code, of_document) << day;
    }
    rules::Settings settings = rules::settings();
    settings.previous_year.end = Kt2ToDate(2025, 12, 31);
    settings.works_on_previous_year = true;
    xx_do_local_set(settings);
    // When the work is on the previous year, the proposed date is the end of that year.
    panel.prepare();
    EXPECT_EQ(panel.options.date, Kt2ToDate(2025, 12, 31));
}

TEST_F(BatchEvasion, the_last_day_leaves_out_later_orders_and_later_deliveries)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"ZUC", 1}},
        [](auto& made) { made.rows[1].set(DBRO::delivery_date, march(10)); });
    confirmed_order<Selling>(hotel, {{"MAC", 1}}, [](auto& made) { made.head.set(DBOR::date, march(10)); });
    // TAZ has no day of its own and leaves. ZUC is due a day too late, and the last order is
    // itself dated after the period.
    wanted.period.to = march(9);
    evade();
    EXPECT_EQ(on_hand("TAZ"), 69);
    EXPECT_EQ(on_hand("ZUC"), 70);
    EXPECT_EQ(on_hand("MAC"), 6);
}

TEST_F(BatchEvasion, an_order_that_denies_parts_leaves_whole_on_each_of_its_days)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"ZUC", 1}, {"MAC", 99}}, [](auto& made) {
        // Without parts, the rows due by the last day have to leave together; rows due later don't
        // hold them back.
        made.head.set(DBOR::partial_evasion, false);
        for (const auto& [row, day] : {std::pair {0, 10}, {1, 12}, {2, 12}})
            made.rows[row].set(DBRO::delivery_date, march(day));
    });
    wanted.within_stock = true;
    // On the 10th TAZ leaves alone. On the 12th ZUC is in stock, but the 99 machines are not, so
    // both wait and no second document comes.
    for (const auto& [last, written] : {std::pair {9, 0}, {10, 1}, {12, 1}}) {
        wanted.period.to = march(last);
        evade();
        EXPECT_EQ(documents(), written) << last;
    }
    wanted.within_stock = false;
    evade();
    // Without regard to the stock, ZUC and the machines leave together.
    EXPECT_EQ(document(2).rows.size(), 2);
}

TEST_F(BatchEvasion, a_row_that_another_has_evaded_meanwhile_is_not_delivered_again)
{
    OrderOf<Selling> seen;
    ASSERT_GE(read_card(1, seen), 0);
    // Thirty of the 50 cups leave after the order was read, so the row in hand still claims that
    // all 50 are open.
    deliver(30);
    const RowToEvade rows[] = {{seen.head, seen.rows[0], 50}};
    EXPECT_EQ(Genera_doc(rows, {march(12)}), refusal::order_changed_meanwhile);
    // 70 less the 30 delivered: the refused call has taken nothing.
    EXPECT_EQ(on_hand("TAZ"), 40);
}

TEST_F(BatchEvasion, without_a_label_printer_the_goods_leave_and_the_person_hears_it_once)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"ZUC", 1}});
    wanted.labels = true;
    evade();
    EXPECT_EQ(documents(), 1);
    const auto is_about_labels = [](const std::string& said) { return said.find("etichette") != said.npos; };
    // One message for the whole run, although two rows would have needed labels.
    EXPECT_EQ(std::ranges::count_if(printed.desk.said, is_about_labels), 1);

    confirmed_order<Selling>(hotel, {{"TAZ", -1}});
    evade();
    EXPECT_EQ(documents(), 2);
    // What was said is not cleared between the runs, so the 1 is still that of the first.
    EXPECT_EQ(std::ranges::count_if(printed.desk.said, is_about_labels), 1) << "what comes back needs none";
}
