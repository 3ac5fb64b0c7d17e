/*
 * Checks how a customer's order is turned into a purchase order at the agreed supplier. The
 * fixture prepares the agreement, the document type and a confirmed order; pass_on generates the
 * purchase, and linked reads its internal number back from the second advance place of the
 * customer's order. That place is shared with advance invoices, so several tests check that
 * neither overwrites the other. The rest covers quantities, addresses, currency, failures that
 * must leave nothing behind, and the import of reference texts into both orders.
 */
#include "common/advances.h"
#include "common/contracts.h"
#include "common/errors-sales.h"
#include "database/archive.h"
#include "norvo/orders/order_verification.h"
#include "norvo/partners/contracts/supplier_order.h"
#include "norvo/session/unattended.h"
#include "records/DBAC.h"
#include "records/DBRQ.h"
#include "records/TBVA.h"
#include "tests/database/failing_write.h"
#include "tests/partners/damaged_files.h"
#include "tests/partners/partner_orders.h"
#include "tests/sales/row_sheet.h"

namespace norvo {
namespace {

class OrdersPassedOn : protected FailingWrite, public PartnerOrders {
protected:
    // The purchase needs a type with the code 16, made here as a copy of OF. The customer's rows
    // are changed before describe puts a text in front of them, so in the stored order the text is
    // row 1, TAZ row 2 and MAC row 3.
    OrdersPassedOn()
    {
        agree("distributore.fornitore = F00004\ndistributore.ag5 = GARA5\ndistributore.pagamento_m = BB\n");
        Record<TBTD::Stored> type = find_record(TBTD::by_code("OF"));
        EXPECT_GT(store_record(type.set(TBTD::TDCD, "16"), 0), 0);
        change(DBMG::by_code("TAZ"), [](auto& card) {
            card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12).set(DBMG::purchase_offer, euro(9));
        });
        // Two boxes of 12 and half a one
        order = confirmed_order<Selling>(bar, {{"TAZ", "2,5"_d}, {"MAC", 1}}, [](auto& typed) {
            typed.rows[0].set(DBRO::unit, "SC").set(DBRO::delivery_date, march(20));
            describe<Selling>(typed, 0, "Piano terra");
            typed.head.set(DBOR::suffix, "S9").set(DBOR::destination, hotel);
        });
        number = order.head[DBOR::internal_number];
    }

    // Reads the order anew at each call, because pass_on changes it on file and not in the member.
    // 0 means that the place is free; after pay it can also be the number of an advance invoice.
    std::int32_t linked() const
    {
        return find_record(DBOR::by_internal_number(number))[DBOR::advance[1]][DBOR::Advance::number];
    }
    // Keeps only the messages of this run: front is then its first message and back its last.
    Result pass_on()
    {
        Unattended nobody;
        const Result result = or_genera_ordine_fornitore(number);
        said = nobody.said;
        return result;
    }

    OrderOf<Selling> order;
    std::int32_t number = 0;
    std::vector<std::string> said;
};

TEST_F(OrdersPassedOn, have_the_same_goods_by_the_piece)
{
    ASSERT_EQ(pass_on(), 0) << said.back();
    OrderOf<Buying> made;
    ASSERT_GE(read_card(linked(), made), 0);
    EXPECT_EQ(
        said.back(), "E' stato generato l'ordine a fornitore numero interno " + std::to_string(linked()));
    EXPECT_EQ(made.head[DBAQ::party], "F00004");
    EXPECT_EQ(made.head[DBAQ::type], "16");
    EXPECT_EQ(made.head[DBAQ::number], 0);
    EXPECT_FALSE(made.head[DBAQ::confirmed]);
    EXPECT_EQ(made.head[DBAQ::invoiced], bar);
    EXPECT_EQ(made.head[DBAQ::destination], hotel);
    EXPECT_EQ(made.head[DBAQ::agreement], "GARA5");
    EXPECT_EQ(made.head[DBAQ::payment], "BB");
    EXPECT_EQ(made.head[DBAQ::second_carrier_text], "CONSIP");
    ASSERT_EQ(made.rows.size(), 3u);
    EXPECT_EQ(made.rows[0][DBRA::description], "Piano terra");
    // 2,5 boxes of 12 are 30 pieces. The price is the purchase offer of 9 for one piece, not for a
    // box.
    EXPECT_EQ(made.rows[1][DBRA::quantity].typed(), 30);
    EXPECT_EQ(made.rows[1][DBRA::price].euro, 9);
    EXPECT_EQ(made.rows[1][DBRA::delivery_date], march(20));

    const std::int32_t before = linked();
    // A second run first names the purchase that is already there, then makes another one, and the
    // link moves to it.
    ASSERT_EQ(pass_on(), 0);
    EXPECT_NE(said.front().find("numero interno " + std::to_string(before)), std::string::npos);
    EXPECT_NE(linked(), before);

    change(DBOR::by_internal_number(number),
        [](auto& head) { head[DBOR::advance[1]].set(DBOR::Advance::number, 4711); });
    // The link now points to a purchase that doesn't exist, so the question is the one for a first
    // time and no number is named.
    ASSERT_EQ(pass_on(), 0);
    EXPECT_EQ(said.front(), "Confermi la generazione dell'ordine a fornitore?");  // that one was deleted
}

TEST_F(OrdersPassedOn, have_only_what_the_customer_still_awaits)
{
    // Of TAZ half a box has been delivered, which leaves 2 boxes or 24 pieces. Of MAC nothing is
    // left, so its row disappears and only the text and TAZ remain.
    for (const auto& [row, boxes] : {std::pair(2, "0,5"_d), std::pair(3, "1"_d)})
        change(DBRO::by_head(number, row), DBRO::evaded, rules::RowQuantity(boxes));
    ASSERT_EQ(pass_on(), 0) << said.back();
    OrderOf<Buying> made;
    ASSERT_GE(read_card(linked(), made), 0);
    ASSERT_EQ(made.rows.size(), 2u);
    EXPECT_EQ(made.rows[1][DBRA::quantity].typed(), 24);

    change(DBOR::by_internal_number(number), [](auto& head) { head.set(DBOR::fully_evaded); });
    EXPECT_EQ(pass_on(), refusal::order_delivered);
}

TEST_F(OrdersPassedOn, want_a_document_type_of_their_own)
{
    // The card gets another code, so no type 16 is found. The refusal must come before anything is
    // linked.
    change(TBTD::by_code("16"), [](auto& type) { type.set(TBTD::TDCD, "61"); });
    EXPECT_EQ(pass_on(), refusal::distributor_type_missing);
    EXPECT_EQ(linked(), 0);
}

TEST_F(OrdersPassedOn, keep_the_number_of_their_second_advance_invoice)
{
    // The invoice number serves as the day of March too: pay(1, 2) enters number 2 of 2 March in
    // the second place. With 0 both number and date are cleared, which frees the place.
    const auto pay = [&](int place, std::int32_t invoice) {
        change(DBOR::by_internal_number(number), [&](auto& head) {
            head[DBOR::advance[place]]
                .set(DBOR::Advance::number, invoice)
                .set(DBOR::Advance::date, invoice == 0 ? DayNumber() : march(invoice));
        });
    };
    pay(0, 1);
    pay(1, 2);
    EXPECT_EQ(pass_on(), refusal::second_advance_in_place);
    EXPECT_EQ(linked(), 2);
    pay(1, 0);
    EXPECT_EQ(pass_on(), 0) << "the first has its own place";
    EXPECT_NE(linked(), 0);
}

// Its free place for a second advance isn't free: an invoice with two VAT rates leaves it alone.
TEST_F(OrdersPassedOn, keep_their_purchase_when_an_advance_is_named)
{
    ASSERT_EQ(pass_on(), 0);
    const std::int32_t purchase = linked();
    const Document paid = confirmed(draft("FT", 12, bar, {{"TAZ", 10}, {"ZUC", 5}}));
    Unattended nobody;
    nobody.decides = [](std::string_view) { return true; };
    RowSheet sheet(DBOR::code);
    sheet.edit(number);
    ASSERT_EQ(sheet.choose(DBOR::COST::ORN1, paid.number()), 0);
    turn(program_option::reseller, true);
    // While the option is on, the second place holds a purchase and an invoice can't be chosen
    // there.
    EXPECT_EQ(sheet.choose(DBOR::COST::ORN2, paid.number()), refusal::purchase_in_its_place);
    // Choosing nothing is accepted, but it mustn't clear the purchase. The comparison after the
    // save proves it, and the option is off by then, so the save itself has to spare the place.
    EXPECT_EQ(sheet.choose(DBOR::COST::ORN2, 0), 0);
    turn(program_option::reseller, false);
    sheet.save();
    EXPECT_EQ(linked(), purchase);
}

TEST_F(OrdersPassedOn, go_where_somebody_has_typed)
{
    change(DBCF::by_code(hotel),
        [](auto& card) { card.set(DBCF::CFin, "Via Mare 1").set(DBCF::CF1a, "Corriere"); });
    // If the order has just what the customer's card would fill in, the purchase gets the name and
    // address of that card. As soon as an address is typed it is kept, and without a customer code
    // the typed text is all there is.
    const struct {
        std::string_view destination;
        const char *name, *address;
        const char *bought_for, *at;
    } cases[] = {
        {hotel, "Corriere", "", "Hotel Gabbiano", "Via Mare 1"},  // as the card brings them
        {hotel, "Hotel Gabbiano", "Via del Porto 9", "Hotel Gabbiano", "Via del Porto 9"},
        {"", "Cantiere", "Via Po 3", "Cantiere", "Via Po 3"},
    };
    for (const auto& c : cases) {
        change(DBOR::by_internal_number(number), [&](auto& head) {
            head.set(DBOR::destination, c.destination).set(DBOR::destination_name, c.name);
            // The other parts of the address are emptied, or text of the stored order would count
            // as typed.
            head.set(DBOR::destination_more_name, "").set(DBOR::destination_address, c.address);
            head.set(DBOR::destination_town, "").set(DBOR::destination_postcode, "");
            head.set(DBOR::destination_province, "");
        });
        ASSERT_EQ(pass_on(), 0) << said.back();
        const auto made = find_record(DBAQ::by_internal_number(linked()));
        EXPECT_EQ(made[DBAQ::destination_name], c.bought_for);
        EXPECT_EQ(made[DBAQ::destination_address], c.at);
    }
}

TEST_F(OrdersPassedOn, follow_the_rate_of_their_currency_once_it_is_there)
{
    change(DBCF::by_code("F00004"), [](auto& card) { card.set(DBCF::CFva, "US"); });
    // The purchase is made before the dollar gets its rate, so its price can only be converted
    // later, when the sheet opens it: 9 x 1,25 = 11,25.
    ASSERT_EQ(pass_on(), 0) << said.back();
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    Unattended nobody;
    nobody.decides = [](std::string_view) { return true; };
    RowSheet sheet(DBAQ::code);
    sheet.edit(linked());
    EXPECT_EQ(sheet.fields().rows()[2][DBRA::article], "TAZ");
    EXPECT_EQ(sheet.fields().rows()[2][DBRA::price].euro, "11,25"_d);
}

TEST_F(OrdersPassedOn, are_written_whole_or_not_at_all)
{
    const std::size_t before = all(DBAQ::by_internal_number()).size();
    WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
    agreement.head.set(DBAC::ACCD, "GARA5");
    agreement.rows.emplace_back().set(DBRQ::RQCA, "TAZ").set(DBRQ::purchase_price, euro(8));
    ASSERT_GT(put_card(agreement), 0);
    // The upper bits of place hold the number of the archive, so this damages the rows of
    // agreements and leaves other records alone.
    execute("UPDATE record SET data = x'00' WHERE place >> 48 = "
        + std::to_string(database::find_archive(DBRQ::code)->number));
    EXPECT_LT(pass_on(), 0) << "the price that was agreed can't be read";
    // The faults add up, since none is repaired before the next one: the price stays unreadable
    // while MAC is missing, and both remain when the agreement is emptied. Each run must fail
    // without a new purchase or a link.
    ASSERT_GE(remove_record(find_record(DBMG::by_code("MAC"))), 0);
    EXPECT_LT(pass_on(), 0);
    EXPECT_NE(said.back().find("MAC"), std::string::npos);
    agree("");
    EXPECT_LT(pass_on(), 0);
    EXPECT_NE(said.back().find("distributore.fornitore, distributore.ag5"), std::string::npos);
    EXPECT_EQ(all(DBAQ::by_internal_number()).size(), before);
    EXPECT_EQ(linked(), 0);
}

TEST_F(OrdersPassedOn, get_their_references_from_a_file)
{
    ASSERT_EQ(pass_on(), 0);
    const std::string path = scratch / "sap.txt";
    // The first line is good but too long, the second is empty, the third names an order without a
    // purchase, and in the last the number isn't a number.
    std::ofstream(path) << number << "\tSAP 4711" << std::string(60, 'x') << "\r\n\n1\tSAP 1\n"
                        << number << "/A\tSAP 2\n";
    PartnerJournal journal("");
    SapReferences references;
    ASSERT_EQ(store_sap_references(path, journal, references), 0);
    // The text is cut to 60 characters: the 8 of "SAP 4711" and 52 of the x.
    const std::string stored = ("SAP 4711" + std::string(60, 'x')).substr(0, 60);
    EXPECT_EQ(find_record(DBOR::by_internal_number(number))[DBOR::corrective_actions], stored);
    EXPECT_EQ(find_record(DBAQ::by_internal_number(linked()))[DBAQ::remarks], stored);
    EXPECT_EQ(references.stored, 1);
    const std::vector<std::string> expected
        = {"Ordine cliente numint 0 non trovato", "Ordine fornitore numint 0 (DBOR 1) non trovato",
            MGetString(text_id::CONN, {"4", "1", std::to_string(number) + "/A"})};
    EXPECT_EQ(journal.lines(), expected);

    const std::string sample
        = std::to_string(number) + "\tSAP 4711\r\n" + std::to_string(number) + "\tSAP 4712\n";
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 dice(11);
    for (int n = mutations(50); n > 0; --n) {
        std::ofstream(path, std::ios::binary) << damaged(sample, dice);
        PartnerJournal unread("");
        ignore(store_sap_references(path, unread, references), "read or not, the orders must stand");
    }
    EXPECT_EQ(verifica_ordini({}), 0);
}

}
}
