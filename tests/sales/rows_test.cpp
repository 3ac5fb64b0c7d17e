// Prices, kits and orders on their way into a document.
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/stock.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/trade/kits.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBLP.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBSC.h"
#include "records/TBVA.h"
#include "records/TBVE.h"
#include "rules/receipt.h"
#include "tests/sales/sales_fixture.h"

using namespace norvo;

// Gives the customer a class with one priced article and no discount. The ASSERT leaves this
// helper and not the test that called it.
static void give_class_price(std::string_view customer, std::string_view article, const Dec& price)
{
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, customer);
    terms.rows.emplace_back().set(DBRL::RLar, article).set(DBRL::RLpz, euro(price));
    ASSERT_GT(add_card(terms), 0);
}

// Climbs from the weakest terms to the strongest: the article's 190, the list's 160, the offer's
// 150, the class's 140, the agreement's 130. What was set stays in place, so a new price has to
// win over those before it, and moving a step changes what the later ones prove.
TEST_F(Sales, the_price_comes_from_agreement_class_offer_list_or_article_in_this_order)
{
    // Makes a new document at each call, so that it meets the cards as they are by then. Price and
    // discount come back as one text; without a discount it ends in the slash.
    const auto sold = [](std::string_view agreement = {}) {
        Document document = draft("FT", 12, hotel, {});
        document.head.set(DBDF::agreement, agreement);
        DocumentTrade trade(document);
        scrivo_riga(trade, trade.insert_row(0), *trade.article("MAC"));
        return document.rows[0][DBRI::price].euro.at(0).text() + "/" + document.rows[0][DBRI::discount];
    };
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::discount, "3"); });
    EXPECT_EQ(sold(), "190/3");

    // 200 dollars at 1,25 to the euro are 160. The article's discount of 3 still applies to the
    // price of the list.
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFli, 2); });
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    Record<DBLP::Stored> listed;
    listed.set(DBLP::price_list, 2).set(DBLP::article, find_record(DBMG::by_code("MAC")).id);
    ASSERT_GT(store_record(listed.set(DBLP::price, euro(200)).set(DBLP::currency, "US"), 0), 0);
    EXPECT_EQ(sold(), "160/3");

    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::sale_offer_from, march(12)).set(DBMG::sale_offer_to, march(12));
    });
    EXPECT_EQ(sold(), "160/3") << "an offer without a price gives nothing away";
    // A day of 0 differs at the two ends: without a first day the offer hasn't begun, without a
    // last day it runs on. Both days belong to the offer, so march 12 to march 12 holds for a
    // document of that day.
    const auto offer = [](const Dec& price, DayNumber from, DayNumber to) {
        change(DBMG::by_code("MAC"), [&](auto& article) {
            article.set(DBMG::sale_offer, euro(price)).set(DBMG::sale_offer_from, from);
            article.set(DBMG::sale_offer_to, to);
        });
    };
    offer(170, march(12), march(12));
    EXPECT_EQ(sold(), "160/3") << "it would cost him more than his list";
    offer(150, 0, 0);
    EXPECT_EQ(sold(), "160/3") << "it hasn't begun";
    offer(150, march(12), 0);
    EXPECT_EQ(sold(), "150/3") << "until somebody ends it";
    offer(150, march(13), 0);
    EXPECT_EQ(sold(), "160/3") << "it began when the goods had gone";
    offer(150, march(1), march(11));
    EXPECT_EQ(sold(), "160/3") << "it had ended";
    offer(150, march(12), march(12));
    EXPECT_EQ(sold(), "150/3") << "whenever that is typed";
    // The class has no row for MAC yet, so the price stays 150 while the discount is already the
    // class's empty one. The loop below moves its row to MAC, and then its price counts too.
    give_class_price(hotel, "TAZ", 140);
    EXPECT_EQ(sold(), "150/") << "his class, which speaks of other goods, says all his discounts";
    for (auto& row : scan(DBRL::by_head()))
        ASSERT_GE(store_record(row.set(DBRL::RLar, "MAC"), row.id), 0);
    EXPECT_EQ(sold(), "140/");

    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA");
    agreement.rows.emplace_back()
        .set(DBRQ::article, "MAC")
        .set(DBRQ::sale_price, euro(130))
        .set(DBRQ::sale_discount, "2");
    ASSERT_GT(add_card(agreement), 0);
    EXPECT_EQ(sold("GARA"), "130/2");
}

// An article without a translation falls back to its own description. The flag has to be set
// before scrivo_riga, which fills that text in.
TEST_F(Sales, goods_that_nobody_has_translated_keep_their_own_name_abroad)
{
    change(DBMG::by_code("MAC"),
        [](auto& grinder) { grinder.set(DBMG::foreign_description, "Coffee grinder"); });
    Document invoice = draft("FT", 12, hotel, {});
    DocumentTrade trade(invoice);
    trade.foreign_descriptions = true;
    for (const std::size_t place : {0u, 1u})
        scrivo_riga(trade, trade.insert_row(place), *trade.article(place == 0 ? "MAC" : "TAZ"));
    EXPECT_EQ(invoice.rows[0][DBRI::description], "Coffee grinder");
    EXPECT_EQ(invoice.rows[1][DBRI::description], "Tazzine");
}

TEST_F(Sales, a_customer_brings_his_terms_but_no_discount_that_is_an_amount)
{
    // The equals sign makes this an amount of 5 and not 5 per cent, which is why take_party
    // refuses it below.
    ASSERT_GT(store_record(Record<TBSC::Stored>().set(TBSC::SCCD, "FX").set(TBSC::SCSC, "=5"), 0), 0);
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFsc, "FX").set(DBCF::CFve, "02"); });
    change(
        DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFsc, "S3").set(DBCF::CFai, "N3.5"); });
    Document document = draft("FT", 12, hotel, {{"MAC", 1}});
    // S3 leaves 0,855 of the price, 190 x 0,855 = 162,45, and no VAT is added because the customer
    // has N3.5.
    EXPECT_EQ(document.head[DBDF::total].euro, "162,45"_d);

    DocumentTrade trade(document);
    // The head already names the new customer when take_party runs, and the former one is passed
    // along. The refusal concerns the discount alone: it ends up empty, while destination and
    // carrier are still taken from the new customer.
    document.head.set(DBDF::party, bar);
    EXPECT_EQ(take_party(trade, hotel), refusal::discount_not_percentage);
    EXPECT_EQ(document.head[DBDF::discount], "");
    EXPECT_EQ(document.head[DBDF::destination_name], "Bar Aurora")
        << "the goods don't go to the customer before";
    EXPECT_EQ(document.head[DBDF::carrier_text], "GLS");
}

TEST_F(Sales, a_carrier_that_was_deleted_is_proposed_no_more)
{
    change(DBCF::by_code(hotel), DBCF::CFve, "02");
    // The carrier is proposed while a draft is made, so each look needs a new one.
    const auto carrier = [&] { return draft("FT", 12, hotel, {{"MAC", 1}}).head[DBDF::carrier_text]; };
    EXPECT_EQ(carrier(), "GLS");
    change(TBVE::by_code("02"), any_card::deleted, true);
    EXPECT_EQ(carrier(), "");
}

TEST_F(Sales, a_document_type_that_was_deleted_is_proposed_no_more)
{
    constexpr auto note = rules::DocumentKind::delivery_note;
    EXPECT_EQ(first_type(note, note), "DT");
    // With DT marked as deleted the search goes on to 01 and doesn't come back empty.
    change(TBTD::by_code("DT"), any_card::deleted, true);
    EXPECT_EQ(first_type(note, note), "01");
}

TEST_F(Sales, a_customer_who_is_charged_vat_here_pays_the_reduced_rate_of_the_goods)
{
    // The lower of two plain rates wins, whichever side it is on. Other codes go by where they
    // stand: N3.1 or 22I on the customer's card holds against the goods, while N4 on the goods
    // gives way to his 22. An empty code on the card leaves the goods their own.
    const struct {
        const char *on_card, *of_goods, *charged;
    } cases[] = {{"22", "10", "10"}, {"22", "22", "22"}, {"22", "N4", "22"}, {"10", "22", "10"},
        {"N3.1", "10", "N3.1"}, {"22I", "10", "22I"}, {"", "10", "10"}};
    for (const auto& c : cases) {
        change(DBCF::by_code(hotel), [&](auto& customer) { customer.set(DBCF::CFai, c.on_card); });
        change(DBMG::by_code("MAC"), [&](auto& article) { article.set(DBMG::vat_code, c.of_goods); });
        const Document document = draft("FT", 12, hotel, {{"MAC", 1}});
        EXPECT_EQ(document.rows[0][DBRI::vat_code], c.charged) << c.on_card << ' ' << c.of_goods;
    }
}

TEST_F(Sales, an_exempt_customer_pays_no_vat_on_expenses_that_have_a_rate_of_their_own)
{
    // One way to tax expenses is switched on and two others off, so that the proposed 22 applies:
    // 190 at 10 per cent give 19, 25 of transport at 22 give 5,50, together 24,50.
    change_settings([](auto status) {
        status.set(SYST::charges_at_own_rate).set(SYST::proposed_vat_rate, "22");
        status.set(SYST::charges_at_largest_taxable, false).set(SYST::charges_at_highest_rate, false);
    });
    for (const auto& [on_card, vat] : {std::pair("10", "24,50"_d), std::pair("N3.5", Dec())}) {
        change(DBCF::by_code(hotel), [&](auto& customer) { customer.set(DBCF::CFai, on_card); });
        Document invoice = draft("FT", 12, hotel, {{"MAC", 1}});
        invoice.head.set(DBDF::transport, euro(25));
        EXPECT_EQ(confirmed(invoice).head[DBDF::vat].euro, vat) << on_card;
    }
    // The customer still has N3.5 from the last round. Even without a row of goods the 25 euro
    // must reach the taxable amount.
    Document transport_alone = draft("FT", 12, hotel, {});
    transport_alone.head.set(DBDF::transport, euro(25));
    ASSERT_EQ(total_document(transport_alone), 0);
    EXPECT_EQ(transport_alone.head[DBDF::taxable].euro, 25);
    EXPECT_EQ(transport_alone.head[DBDF::vat].euro, 0);
}

// Three kits at 90 are 270, which the prices of the parts have to add up to. Of the 6 rows written
// the first names the kit, and row 2 has 6 pieces because a kit holds two TAZ.
TEST_F(Sales, three_kits_at_a_class_price_cost_three_times_that_price)
{
    give_class_price(hotel, "BAR", 90);
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    change_settings(
        [](auto status) { status.set(SYST::kit_description, 1).set(SYST::prints_long_description); });
    // One character more than a row of forty holds, so the last x gets row 4 to itself.
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::long_description, std::string(41, 'x')); });
    Document document = draft("FT", 12, hotel, {});
    DocumentTrade trade(document);
    EXPECT_EQ(SLkit2dfrows(trade, 0, *trade.article("BAR"), 3), 6u);
    ASSERT_EQ(total_document(document), 0);
    EXPECT_EQ(document.rows[0][DBRI::description], "Corredo per bar");
    EXPECT_EQ(document.rows[2][DBRI::quantity].typed(), 6);
    EXPECT_EQ(document.rows[4][DBRI::description], "x");
    EXPECT_EQ(document.head[DBDF::taxable].euro, 270);
}

// Notes are switched on and stored for TAZ, yet its place in the kit shows just the long
// description, one text.
TEST_F(Sales, the_texts_of_a_kits_part_are_known_as_its_own_though_its_notes_stay_away)
{
    change_settings([](auto status) {
        status.set(SYST::kit_description, 0).set(SYST::prints_long_description);
        status.set(SYST::prints_article_notes);
    });
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::long_description, "Bianca"); });
    const std::int32_t number = find_record(DBMG::by_code("TAZ")).id;
    Buffer notes;
    ASSERT_GE(DDSStuff(notes, "Lavabile", 8), 0);
    ASSERT_GE(ZRTWrite_Notes(DBMG::code, number, DBMG::by_code("TAZ").bytes(), number, 0, notes), 0);
    Document document = draft("FT", 12, hotel, {});
    DocumentTrade trade(document);
    SLkit2dfrows(trade, 0, *trade.article("BAR"), 1);
    ASSERT_EQ(document.rows[0][DBRI::article], "TAZ");
    // Counting starts at row 1, right below the part. That is why TAZ has to be in row 0, and why
    // the kit's own description is switched off above.
    EXPECT_EQ(count_article_texts(trade, 1, *trade.article("TAZ")), 1u);
}

TEST_F(Sales, associated_articles_lead_to_their_master_and_not_in_a_circle)
{
    Document document;
    DocumentTrade trade(document);
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "TAZ"); });
    const Article* found = nullptr;
    ASSERT_EQ(find_article(trade, "ZUC", found), 0);
    EXPECT_EQ((*found)[DBMG::MGCD], "TAZ");
    // Now the two cards name each other as leader, and the search has to end in a refusal and not
    // run round for ever. The cards were changed after the trade had read them, hence read_again.
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "ZUC"); });
    trade.read_again();
    EXPECT_EQ(find_article(trade, "ZUC", found), refusal::no_main_article);
}

TEST_F(Sales, commission_transport_and_weight_follow_the_rows_where_the_company_wants_it)
{
    ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::commission, 7), 0), 0);
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFAG, "A1"); });
    change(DBMG::by_code("MAC"), [](auto& article) {
        article.set(DBMG::weight, "2,5"_d).set(DBMG::parcels, 1).set(DBMG::transport_costs, euro(4));
    });
    // The agent's commission is on the row once the draft is made, so cards and settings must be
    // ready before it. The two calls after it work out the rest from three MAC: 3 x 2,5 = 7,5 of
    // weight, 3 parcels and 3 x 4 = 12 of transport. The TAZ adds nothing.
    change_settings([](auto status) {
        status.set(SYST::commission_calculation, SYST::of_agent).set(SYST::works_out_weight);
        status.set(SYST::transport_charging, SYST::transport_by_article);
    });
    Document document = draft("DT", 12, hotel, {{"MAC", 3}, {"TAZ", 1}});
    DocumentTrade trade(document);
    calc_pesocolli_scat(trade);
    df_upd_spese_trasporto(trade);
    EXPECT_EQ(document.rows[0][DBRI::fixed_commission], 7);
    EXPECT_EQ(document.head[DBDF::weight], "7,5");
    EXPECT_EQ(document.head[DBDF::parcels], 3);
    EXPECT_EQ(document.head[DBDF::transport].euro, 12);
}

// N1 as VAT code makes MAC a deposit. The agent's general 7 doesn't reach it, so that mode gives
// 0; the 2 on the article's own card does, and by hand the 5 on the row stays.
TEST_F(Sales, a_deposit_earns_its_agent_only_what_was_typed_for_it)
{
    ASSERT_GT(store_record(Record<DBAG::Stored>().set(DBAG::agent, "A1").set(DBAG::commission, 7), 0), 0);
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFAG, "A1"); });
    change(DBMG::by_code("MAC"),
        [](auto& article) { article.set(DBMG::vat_code, "N1").set(DBMG::commission, 2); });
    constexpr int by_hand = 0;
    for (const auto& [mode, earned] : {std::pair(SYST::of_agent, 0), {SYST::of_article, 2}, {by_hand, 5}}) {
        change_settings([&](auto status) { status.set(SYST::commission_calculation, mode); });
        Document document = draft("FT", 12, hotel, {{"MAC", 1}});
        DocumentTrade trade(document);
        // Set after the draft, so that scrivo_rigastato finds a value it must replace in two modes
        // and keep in the third.
        document.rows[0].set(DBRI::fixed_commission, 5);
        scrivo_rigastato(trade, trade.row(0));
        EXPECT_EQ(document.rows[0][DBRI::fixed_commission], earned) << mode;
    }
}

TEST_F(Sales, a_document_in_dollars_charges_dollars_for_what_costs_the_company_euro)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBCF::by_code(bar), [](auto& customer) {
        customer.set(DBCF::CFva, "US").set(DBCF::CFsp, true).set(DBCF::CFtr, euro(8));
    });
    fixed_codes()
        .set(TBXF::bank_receipt_charge, euro(3))
        .set(TBXF::transport_limits[0], euro(200))
        .set(TBXF::SPP[0], 10);
    Document document = draft("FT", 12, bar, {{"MAC", 1, "=3"}});
    DocumentTrade trade(document);
    // Amounts on the cards are in euro and are multiplied by the rate: 190 x 1,25 = 237,50, twice
    // 3 x 1,25 = 7,50, and 8 x 1,25 = 10.
    EXPECT_EQ(document.rows[0][DBRI::price].euro, "237,50"_d);
    EXPECT_EQ(document.head[DBDF::collection].euro, "7,50"_d) << "for two instalments";
    EXPECT_EQ(document.head[DBDF::transport].euro, 10);

    change_settings([](auto status) { status.set(SYST::transport_charging, SYST::transport_by_value); });
    // The row is worth 237,50 - 3 = 234,50 dollars, or 187,60 euro. That is within the limit of
    // 200, so 10 per cent apply, 23,45; compared in dollars it would be beyond the limit.
    df_upd_spese_trasporto(trade);
    EXPECT_EQ(document.head[DBDF::transport].euro, "23,45"_d) << "the limit is in euro";
}

TEST_F(Sales, an_order_gives_what_is_open_once_and_is_evaded_by_the_save)
{
    change_settings([](auto status) {
        status.set(SYST::refers_to_order).set(SYST::refers_by_number).set(SYST::refers_by_date);
    });
    Record<DBOR::Stored> order;
    ASSERT_EQ(find_open_order(1, "C00001", order), 0);
    Document note = new_document("DT", march(10));
    DocumentTrade trade(note);
    dbor2fmdf(order, note.head);
    EXPECT_TRUE(check_congruenza(order, note.head).fields.empty());
    ASSERT_EQ(dbro2fmdf(trade, order), 0);
    // The reference to the order comes first, then its two articles, so TAZ is in row 1.
    ASSERT_EQ(note.rows.size(), 3u);
    EXPECT_EQ(note.rows[0][DBRI::description], "Ordine Nr.1 del 09/03/26");
    EXPECT_EQ(dbro2fmdf(trade, order), refusal::nothing_to_deliver) << "the unsaved rows count";

    // The order has 50 TAZ, so 30 delivered leave 20 committed.
    note.rows[1].set(DBRI::quantity, 30);
    note = saved(note);
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 20);
    const Document stored = note;
    note.rows[1].set(DBRI::quantity, 25);
    aggiorna_sip_dopo_dfsc(trade);
    // The row now says 25 while the order still counts the 30 that were saved. The stored rows let
    // dbro2fmdf give those back first: 20 open + 30 - 25 = 25. Together with the row's 25 that
    // completes the 50, and the order is closed by the save.
    RowToDeliver wanted[] = {{1, {}, {}}};
    ASSERT_EQ(dbro2fmdf(trade, order, stored.rows, wanted), 0);
    EXPECT_EQ(wanted[0].taken.typed(), 25);
    saved(note);
    EXPECT_EQ(find_open_order(1, "C00001", order), refusal::order_delivered);
}

TEST_F(Sales, an_order_in_dollars_enters_a_document_in_euro_at_their_rate)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    Record<DBOR::Stored> order = find_record(DBOR::by_number(1));
    Document note = new_document("DT", march(10));
    DocumentTrade trade(note);
    ASSERT_EQ(dbro2fmdf(trade, order.set(DBOR::currency, "US")), 0);
    // Into euro the price is divided by the rate: 22,50 / 1,25 = 18. The currency is set on the
    // record in memory alone.
    EXPECT_EQ(note.rows[0][DBRI::price].euro, 18);
}

TEST_F(Sales, an_evasion_within_the_stock_takes_a_part_only_where_the_order_allows_it)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    // Takes 60 of the 70 TAZ, and the remaining 10 are too few for the order's 50. Without partial
    // evasion that row is left out whole and ZUC comes first; with it the 10 are taken. Neither
    // note is saved, so both rounds meet the same stock.
    saved(draft("DT", 10, hotel, {{"TAZ", 60}}));
    for (const bool partial : {false, true}) {
        Record<DBOR::Stored> order = find_record(DBOR::by_number(1));
        Document note = new_document("DT", march(10));
        DocumentTrade trade(note);
        ASSERT_EQ(dbro2fmdf(trade, order.set(DBOR::partial_evasion, partial)), 0);
        EXPECT_EQ(note.rows[0][DBRI::article], partial ? "TAZ" : "ZUC");
        EXPECT_EQ(note.rows[0][DBRI::quantity].typed(), partial ? 10 : 30);
    }
}

TEST_F(Sales, an_evasion_within_the_stock_looks_where_the_goods_leave)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    Record<DBOR::Stored> order = find_record(DBOR::by_number(1));
    order.set(DBOR::partial_evasion, true);
    // The document's deposit decides, and the order's counts where the document has none: the last
    // case falls back to 02, which hasn't the goods. Partial evasion is on, so a refusal means
    // that nothing could be taken.
    const auto taken = [&](const char* ordered_from, const char* leaves_from) {
        Document note = new_document("DT", march(10));
        note.head.set(DBDF::from_deposit, leaves_from);
        DocumentTrade trade(note);
        return dbro2fmdf(trade, order.set(DBOR::from_deposit, ordered_from));
    };
    EXPECT_EQ(taken("02", "01"), 0);
    EXPECT_EQ(taken("01", "02"), refusal::order_not_in_stock);
    EXPECT_EQ(taken("02", ""), refusal::order_not_in_stock);
}

TEST_F(Sales, a_receipt_is_invoiced_at_its_prices_and_moves_no_goods_again)
{
    using enum rules::ReceiptRowKind;
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::date, march(5)).set(DBSN::number, 8).set(DBSN::till, 1);
    // The void removes MAC. TAZ comes to 14 - 1,80 = 12,20, with ZUC 23,20, and the last discount
    // of 11,60 halves that. TAZ is then 6,10 with VAT, or 5 without its 22 per cent.
    const std::tuple<rules::ReceiptRowKind, const char*, Dec> rows[]
        = {{sale, "MAC", 99}, {void_of_last, "", 0}, {sale, "TAZ", 14}, {discount, "", "1,80"_d},
            {sale, "ZUC", 11}, {subtotal_discount, "", "11,60"_d}};
    for (const auto& [kind, article, value] : rows)
        receipt.rows.emplace_back()
            .set(DBRS::kind, kind)
            .set(DBRS::article, article)
            .set(DBRS::quantity, 1)
            .set(DBRS::value, euro(value));
    ASSERT_GT(add_card(receipt), 0);
    // The surcharge must not be added to the invoice, since the price paid at the till already
    // stands.
    change(DBMG::by_code("TAZ"), DBMG::surcharge, 3);

    Document invoice = draft("FT", 12, hotel, {});
    DocumentTrade trade(invoice);
    EXPECT_EQ(fattura_da_scontrino(trade, {march(5), 9, 1}), refusal::no_such_receipt);
    EXPECT_FALSE(invoice.head[DBDF::moved_elsewhere]);
    ASSERT_EQ(fattura_da_scontrino(trade, {march(5), 7, 1}), 0);
    EXPECT_EQ(fattura_da_scontrino(trade, {march(5), 8, 1}), refusal::receipt_in_this_invoice);
    // The receipt leads to its invoice once that is saved. Below, a find that gives 0 means that
    // the text begins with these words.
    EXPECT_EQ(invoice_of_receipt({march(5), 8, 1}), "");
    invoice = saved(invoice);
    EXPECT_EQ(invoice_of_receipt({march(5), 8, 1}).find("1 del 12/03/"), 0u);
    EXPECT_EQ(invoice.rows.at(0)[DBRI::description], "Scontrino n.8 del 05/03/26 (Cassa 1)");
    EXPECT_EQ(invoice.rows.at(1)[DBRI::price].euro, 5);
    EXPECT_EQ(invoice.head[DBDF::total].euro, "11,60"_d);
    EXPECT_EQ(on_hand("TAZ"), 70);
}

TEST_F(Sales, a_receipt_of_cheap_pieces_and_a_kit_is_invoiced_for_what_was_paid)
{
    change(DBMG::by_code("BAR"), [](auto& kit) { kit.set(DBMG::vat_code, ""); });  // as it is when typed
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::date, march(5)).set(DBSN::number, 8).set(DBSN::till, 1);
    // These rows make 152, and two more receipts of 10 bring it to 172, or 140,98 without 22 per
    // cent VAT. A hundred cups for 10 euro are about 0,082 each before VAT; rounded to 0,08 the
    // row would come to 9,76.
    for (const auto& [article, quantity, value] : {std::tuple("TAZ", 100, 10), std::tuple("BAR", 1, 122),
             std::tuple("TAZ", 1, 10), std::tuple("TAZ", 1, 10)})
        receipt.rows.emplace_back()
            .set(DBRS::kind, rules::ReceiptRowKind::sale)
            .set(DBRS::article, article)
            .set(DBRS::quantity, quantity)
            .set(DBRS::value, euro(value));
    auto cups = receipt;
    cups.rows.resize(1);
    ASSERT_GT(add_card(receipt), 0);
    Document invoice = draft("FT", 12, hotel, {});
    // Neither may change the result: the total stays at the 172 paid.
    invoice.head.set(DBDF::discount, "5").set(DBDF::transport, euro(8));
    DocumentTrade trade(invoice);
    ASSERT_EQ(fattura_da_scontrino(trade, {march(5), 8, 1}), 0);
    for (const int number : {9, 10}) {
        auto next = cups;
        next.head.set(DBSN::number, number);
        ASSERT_GT(add_card(next), 0);
        ASSERT_EQ(fattura_da_scontrino(trade, {march(5), number, 1}), 0);
    }
    invoice = saved(invoice);
    EXPECT_EQ(invoice.head[DBDF::total].euro, 172);
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, "140,98"_d);
    // Row 0 names the receipt and row 1 has the cups; the parts of the kit follow, TAZ and then
    // MAC.
    EXPECT_EQ(invoice.rows.at(3)[DBRI::article], "MAC");
}

TEST_F(Sales, a_kit_with_two_vat_rates_is_invoiced_at_the_prices_of_its_parts)
{
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::vat_code, "10"); });
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::date, march(5)).set(DBSN::number, 8).set(DBSN::till, 1);
    receipt.rows.emplace_back()
        .set(DBRS::kind, rules::ReceiptRowKind::sale)
        .set(DBRS::article, "BAR")
        .set(DBRS::quantity, 1)
        .set(DBRS::value, euro("114,30"_d));
    ASSERT_GT(add_card(receipt), 0);
    Document invoice = draft("FT", 12, hotel, {});
    DocumentTrade trade(invoice);
    ASSERT_EQ(fattura_da_scontrino(trade, {march(5), 8, 1}), 0);
    invoice = saved(invoice);
    // Two cups at 27 plus 10 per cent are 59,40, one MAC at 45 plus 22 per cent is 54,90, together
    // the 114,30 paid. One price for the whole kit couldn't be split without knowing the parts, as
    // their rates differ.
    EXPECT_EQ(invoice.rows.at(1)[DBRI::price].euro, 27);
    EXPECT_EQ(invoice.rows.at(2)[DBRI::price].euro, 45);
}

TEST_F(Sales, the_whole_documents_discount_leaves_a_deposit_alone_but_not_that_of_an_earlier_invoice)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::MGCI, "N1"); });
    Document invoice = draft("FT", 12, hotel, {{"MAC", 2}, {"ZUC", 10}});
    invoice.head.set(DBDF::discount, "15");
    invoice = saved(invoice);
    // The 15 per cent come off ZUC alone, 260 to 221. MAC is a deposit through N1 and keeps its 2
    // x 190.
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 380 + 221);
    EXPECT_EQ(invoice.rows.at(0)[DBRI::net_price].euro, 190);

    // A confirmed invoice whose row has no typed_terms keeps its discount on the deposit too, 380
    // to 323, so its old total doesn't change. Once it is no longer confirmed, the deposit is left
    // alone again.
    invoice.rows.at(0).set(DBRI::typed_terms, 0);  // as it was stored once
    invoice.head.set(DBDF::confirmed, true);
    rules::Totals totals;
    ASSERT_EQ(totals_of(invoice, totals), 0);
    EXPECT_EQ(totals.taxable.euro, 323 + 221);
    ASSERT_EQ(total_document(invoice), 0);
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 323 + 221) << "also where somebody corrects it";
    invoice.head.set(DBDF::confirmed, false);
    ASSERT_EQ(total_document(invoice), 0);
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 380 + 221);

    // As an amount the 10 come off once, ZUC's 260 to 250, and the deposit bears no part of it.
    invoice.head.set(DBDF::discount, "=10");  // of earlier books
    ASSERT_EQ(total_document(invoice), 0);
    EXPECT_EQ(invoice.head[DBDF::taxable].euro, 380 + 250);
}
