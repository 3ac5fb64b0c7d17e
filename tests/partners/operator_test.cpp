/*
 * Plays the whole exchange with an outside warehouse: the program writes its lists,
 * WarehouseOperator reads them and answers, and the answer is imported and checked against notes,
 * loads, stock and open rows. Sales go out through evade() and come back as shipments; purchase
 * orders go out through zqx_esportazione_dbaq and come back as arrivals. An answer enters either
 * as a file, through the import functions, or as text, through read_notes and store, where a test
 * wants the counts. Each test must first send its list, because the answers are made from the
 * lines of that list.
 */
#include "common/partners.h"
#include "norvo/orders/jobs/batch_evasion.h"
#include "norvo/partners/deliveries/operator_lists.h"
#include "norvo/partners/deliveries/operator_returns.h"
#include "norvo/sales/deferred_invoicing.h"
#include "tests/partners/deliveries_fixture.h"
#include "tests/partners/operator_stand_in.h"

namespace norvo {
namespace {

using logistics::Moved;

class WarehouseRun : public Deliveries {
protected:
    WarehouseRun()
    {
        // With this option evasione_ordini writes a list for the warehouse and makes no document;
        // the documents come with the answer. DEPOS is the mark that WarehouseOperator looks for
        // in every line.
        turn(program_option::supplier_service, true);
        agree("logistico.depositante = DEPOS\n");
    }
    ~WarehouseRun() override { turn(program_option::supplier_service, false); }

    static OrderOf<Selling> ordered()
    {
        return confirmed_order<Selling>(hotel, {{"TAZ", 5}, {"TAZ", 3}, {"MAC", 2}}, [](auto& order) {
            order.head.set(DBOR::to_invoice, true);
            // Set before describe() puts its text at index 1 and moves this row on. In the stored
            // order the rows are 1 TAZ, 2 the text, 3 TAZ and 4 MAC, and the text is not sent to
            // the warehouse.
            order.rows[2].set(DBRO::unit, "SC");
            describe<Selling>(order, 1, "Con cura");
        });
    }
    static void evade()
    {
        EVAS::Options wanted;
        wanted.generates = true;
        wanted.date = march(12);
        // Both ends are the same customer, so only his orders are sent.
        wanted.customers = {std::string(hotel), std::string(hotel)};
        EXPECT_EQ(evasione_ordini(wanted), 0);
    }
    std::vector<WarehouseOperator::Wanted> asked(const std::string& list) const
    {
        return WarehouseOperator::read(out(list));
    }
};

TEST_F(WarehouseRun, ships_what_it_was_told_and_the_same_file_changes_nothing)
{
    const auto order = ordered();
    evade();
    EXPECT_TRUE(documents().empty());
    const auto wanted = asked("CUTR0000001");
    ASSERT_EQ(wanted.size(), 3u);
    EXPECT_EQ(wanted[0].kind + wanted[0].way + wanted[0].order, "2021SS" + std::to_string(order.number()));
    // The second line of the list is row 3 of the order, because the text between them keeps its
    // number.
    EXPECT_EQ(std::pair(wanted[1].row, wanted[1].thousandths), std::pair(3, 3000L));
    // The list counts pieces: 2 SC of MAC are 24 pieces, twelve to each.
    EXPECT_EQ(std::pair(wanted[2].article, wanted[2].thousandths), std::pair(std::string("MAC"), 24000L));

    // The middle row leaves with 2 of its 3 pieces, so one stays open in the order.
    const std::string answer = WarehouseOperator::ship(wanted[0], "77", "20260313", 5000)
        + WarehouseOperator::ship(wanted[1], "77", "20260313", 2000)
        + WarehouseOperator::ship(wanted[2], "77", "20260313", 24000);
    // The same content comes twice under different names. The second time it must be accepted and
    // its file removed, but there must still be one note, with the same quantities.
    for (const char* const name : {"SUTR1.txt", "sutr_again.txt"}) {
        EXPECT_EQ(zqx_import_consegne(file(name, answer)), 0);
        EXPECT_FALSE(std::filesystem::exists(scratch / name));
        const auto made = documents();
        ASSERT_EQ(made.size(), 1u) << printed.text();
        const auto& note = made[0];
        EXPECT_EQ(std::pair(note.head[DBDF::number], note.head[DBDF::date]), std::pair(77, march(13)));
        EXPECT_EQ(get_stato_docfisc(note.head), DocumentState::to_invoice);
        // Weight and volume joined into one text: 0012500 has three decimals and is 12,5, while
        // 0000250000 has six and is 0,25.
        EXPECT_EQ(note.head[DBDF::weight] + note.head[DBDF::volume], "0012,5000000,250000");
        EXPECT_EQ(note.head[DBDF::parcels], 2);
        ASSERT_EQ(note.rows.size(), 3u);
        EXPECT_EQ(note.rows[0][DBRI::quantity].typed(), 5);
        EXPECT_EQ(note.rows[1][DBRI::quantity].typed(), 2);
        // The 24 pieces of the answer are turned back into the 2 SC of the order.
        EXPECT_EQ(note.rows[2][DBRI::quantity].typed(), 2);
        EXPECT_EQ(note.rows[2][DBRI::vat_rate], 22);
        expect_books_add_up();
    }
    EXPECT_EQ(rules::open_pieces<Selling>(find_record(DBRO::by_head(order.number(), 3))), 1);

    // Also once its document is gone
    ASSERT_GE(unlink_mv_from_df(documents()[0].number()), 0);
    ASSERT_GE(purge_document(documents()[0].number()), 0);
    // The note is still known with its document purged, so a repeated file can't ship the goods
    // again.
    const DeliveriesTaken taken
        = store(logistics::read_notes(answer, Moved::shipped), *logistics::customs_of(Moved::shipped));
    EXPECT_EQ(taken.known, 1) << told();
    EXPECT_TRUE(printed.has_line({"Bolle registrate: 0. Già registrate: 1. Non registrate: 0."}))
        << printed.text();

    // The word in UTF-8 has six bytes in place of five and moves everything behind it by one byte.
    // Number and quantity must still be found. The number uses all ten places.
    const DeliveryFile long_number = logistics::read_notes(
        WarehouseOperator::ship(wanted[0], "2026000077", "20260313", 1000).replace(60, 5, "Caffè"),
        Moved::shipped);
    ASSERT_EQ(long_number.notes.size(), 1u);
    EXPECT_EQ(long_number.notes[0].number, 2'026'000'077);
    EXPECT_EQ(long_number.notes[0].lines[0].pieces, 1);
}

TEST_F(WarehouseRun, ships_the_goods_with_which_a_rebate_leaves_and_others_come_back)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", -4}, {"MAC", 5}, {"POSA", -1}},
        [](auto& made) { made.head.set(DBOR::to_invoice, true); });
    evade();
    const auto wanted = asked("CUTR0000001");
    // Only the goods to be shipped are asked for; the two negative rows are not sent.
    ASSERT_EQ(wanted.size(), 1u);
    EXPECT_EQ(printed.desk.said.back().find("Non è entrato nel file"), std::string::npos);
    // One row answered under two notes, 3 pieces and then 2, which together make the 5 that were
    // ordered.
    const std::string answer = WarehouseOperator::ship(wanted[0], "77", "20260313", 3000)
        + WarehouseOperator::ship(wanted[0], "78", "20260314", 2000);
    EXPECT_EQ(zqx_import_consegne(file("SUTR1.txt", answer)), 0);
    const auto made = documents();
    ASSERT_EQ(made.size(), 2u) << printed.text();
    // The first note carries both negative rows besides the goods, the second only its goods. Were
    // they put on both, the two totals would not add up to that of the order.
    ASSERT_EQ(made[0].rows.size(), 3u);
    EXPECT_EQ(made[0].rows[1][DBRI::quantity].typed(), -4);
    EXPECT_EQ(made[1].rows.size(), 1u);
    EXPECT_EQ(sum(made[0].head[DBDF::total], made[1].head[DBDF::total]).euro, order.head[DBOR::total].euro);
    EXPECT_TRUE(find_record(DBOR::by_internal_number(order.number()))[DBOR::fully_evaded]);
    expect_books_add_up();

    const auto only_back = confirmed_order<Selling>(hotel, {{"TAZ", -4}});
    evade();
    EXPECT_EQ(asked("CUTR0000002").size(), 0u);
    // An order of returns alone uses up no number: the counter stays at the list sent before.
    EXPECT_EQ(company_status()[SYST::last_picking_list], 1);
    const std::string named
        = "Ordine " + std::to_string(only_back.head[DBOR::number]) + ": restano solo resi";
    EXPECT_NE(printed.desk.said.back().find(named), std::string::npos) << printed.desk.said.back();
}

TEST_F(WarehouseRun, ships_the_lots_that_expire_first)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::has_lots, true); });
    // The lot that expires later is entered first, so taking them in order of entry would fail. Of
    // 3 pieces L1 gives its 2 and L2 one, which leaves 0 and 1.
    for (const auto& [code, last_day] : {std::pair("L2", 30), std::pair("L1", 20)}) {
        Record<DBLO::Stored> lot;
        lot.set(DBLO::article, "TAZ").set(DBLO::lot, code).set(DBLO::loaded, 2);
        lot.set(DBLO::expires, march(last_day));
        ASSERT_GT(add_card(lot), 0);
    }
    confirmed_order<Selling>(hotel, {{"TAZ", 3}}, [](auto& made) { made.head.set(DBOR::to_invoice, true); });
    evade();
    const std::string answer = WarehouseOperator::ship(asked("CUTR0000001").at(0), "77", "20260313", 3000);
    EXPECT_EQ(zqx_import_consegne(file("SUTR1.txt", answer)), 0);
    EXPECT_EQ(find_record(DBLO::by_lot("L1"))[DBLO::on_hand], 0) << printed.text();
    EXPECT_EQ(find_record(DBLO::by_lot("L2"))[DBLO::on_hand], 1);
}

TEST_F(WarehouseRun, ships_an_article_whose_code_has_an_accent)
{
    const std::string code = "TÈ-VERDE-SFUSO12";  // he reads 15 letters of it
    change(DBMG::by_code("TAZ"), [&](auto& card) { card.set(DBMG::MGCD, code); });
    confirmed_order<Selling>(hotel, {{code, 5}}, [](auto& order) { order.head.set(DBOR::to_invoice, true); });
    evade();
    const auto wanted = asked("CUTR0000001");
    ASSERT_EQ(wanted.size(), 1u);
    EXPECT_EQ(wanted[0].article, "T\xE9-VERDE-SFUSO1");
    const std::string answer = WarehouseOperator::ship(wanted[0], "77", "20260313", 5000);
    EXPECT_EQ(zqx_import_consegne(file("SUTR1.txt", answer)), 0);
    const auto made = documents();
    ASSERT_EQ(made.size(), 1u) << printed.text();
    // The answer has room for fifteen letters of the code, yet the note must carry all sixteen of
    // the article's card.
    EXPECT_EQ(made[0].rows[0][DBRI::article], code);
}

TEST_F(WarehouseRun, takes_in_what_was_announced)
{
    const auto order = confirmed_order<Buying>(wholesaler, {{"TAZ", 5}, {"MAC", 2}}, [](auto& made) {
        made.rows[1].set(DBRA::unit, "SC");
        made.head.set(DBAQ::destination_name, "Magazzino Nord").set(DBAQ::destination_town, "Carpi");
    });
    ASSERT_EQ(zqx_esportazione_dbaq(order.number(), sent), 0);
    EXPECT_TRUE(sent.path.ends_with("Prova_Out/CETR0000001"));
    const auto wanted = asked("CETR0000001");
    ASSERT_EQ(wanted.size(), 2u);
    EXPECT_EQ(wanted[1].kind + wanted[1].way + wanted[1].party, "1011FF" + std::string(wholesaler));
    // Again 2 SC are 24 pieces. Here no text lies between the rows, so the second line is row 2.
    EXPECT_EQ(std::pair(wanted[1].row, wanted[1].thousandths), std::pair(2, 24000L));
    EXPECT_EQ(WarehouseOperator::text(wanted[0].line, 415, 40), "Magazzino Nord");
    EXPECT_EQ(WarehouseOperator::text(wanted[0].line, 565, 40), "Carpi");

    const Dec grinders = on_hand("MAC");
    // Of MAC only 12 of the 24 pieces arrive, so 1 of its 2 SC stays open.
    const std::string answer = WarehouseOperator::receive(wanted[0], "B/12", "20260310", 5000)
        + WarehouseOperator::receive(wanted[1], "B/12", "20260310", 12000);
    // The second file repeats the first, and stock and open quantity must be the same after both.
    for (const char* const name : {"SETR1.txt", "SETR2.txt"}) {
        EXPECT_EQ(zqx_import_carichi(file(name, answer)), 0);
        EXPECT_EQ(on_hand("MAC"), grinders + Dec(12)) << printed.text();
        const auto open = find_record(DBRA::by_head(order.number(), 2));
        EXPECT_EQ(rules::open_in_row<Buying>(open).typed(), 1);
        expect_books_add_up();
    }
    const auto load = all(DBMV::by_number()).back();
    EXPECT_EQ(load[DBMV::note_number], "B/12");
    // The supplier's date goes into the note's own field, while the load is dated on the day it is
    // entered.
    EXPECT_EQ(std::pair(load[DBMV::note_date], load[DBMV::date]), std::pair(march(10), today()));

    const auto only_back = confirmed_order<Buying>(wholesaler, {{"TAZ", -4}});
    EXPECT_EQ(zqx_esportazione_dbaq(only_back.number(), sent), refusal::negative_quantity);
    // The refused order has taken no number, so the next list is CETR0000002.
    EXPECT_EQ(company_status()[SYST::last_purchase_list], 1);

    // One article today, the other one tomorrow
    const auto in_two = confirmed_order<Buying>(wholesaler, {{"TAZ", 3}, {"MAC", 3}});
    ASSERT_EQ(zqx_esportazione_dbaq(in_two.number(), sent), 0);
    // Both halves come under the same number and date. The second must be stored as well, not
    // taken for a repetition, since it brings another article.
    for (const auto& half : asked("CETR0000002")) {
        const DeliveriesTaken taken
            = store(logistics::read_notes(
                        WarehouseOperator::receive(half, "B/13", "20260311", 3000), Moved::received),
                *logistics::customs_of(Moved::received));
        EXPECT_EQ(taken.stored, 1) << told();
    }
}

TEST_F(WarehouseRun, takes_in_goods_that_came_without_the_suppliers_paper)
{
    const auto first = confirmed_order<Buying>(wholesaler, {{"MAC", 2}});
    ASSERT_EQ(zqx_esportazione_dbaq(first.number(), sent), 0);
    const auto second = confirmed_order<Buying>(wholesaler, {{"TAZ", 5}});
    ASSERT_EQ(zqx_esportazione_dbaq(second.number(), sent), 0);
    const std::string numbered
        = WarehouseOperator::receive(asked("CETR0000001")[0], "B/12", "20260310", 2000);
    const auto cups = asked("CETR0000002")[0];
    const Dec before = on_hand("TAZ");
    // Gives stored, known and refused, in this order.
    const auto read = [&](const std::string& answer) {
        const DeliveriesTaken taken
            = store(logistics::read_notes(answer, Moved::received), *logistics::customs_of(Moved::received));
        return std::tuple(taken.stored, taken.known, taken.refused);
    };
    const std::string answer = numbered + WarehouseOperator::receive(cups, "", "", 3000);
    EXPECT_EQ(read(answer), std::tuple(2, 0, 0)) << told();
    const auto load = all(DBMV::by_number()).back();
    EXPECT_TRUE(load.blank(DBMV::note_number) && load.blank(DBMV::note_date));
    EXPECT_EQ(load[DBMV::date], today());
    // Without number and date a repeated arrival can only be known by its content. The journal
    // says so and asks to load it by hand if it is a new one.
    EXPECT_EQ(read(answer), std::tuple(0, 2, 0)) << told();
    EXPECT_TRUE(says("La bolla dell'ordine " + std::to_string(second.number()) + " è già registrata"))
        << told();
    EXPECT_TRUE(says("caricala a mano")) << told();
    // A date of zeros counts as none, and 2 pieces instead of 3 make this another arrival. With
    // the 3 from before, stock is up by 5.
    EXPECT_EQ(read(WarehouseOperator::receive(cups, "", "00000000", 2000)), std::tuple(1, 0, 0)) << told();
    EXPECT_EQ(on_hand("TAZ"), before + Dec(5));

    // What he still awaits holds up nothing, and as many of another article are other goods.
    const auto third = confirmed_order<Buying>(wholesaler, {{"MAC", 3}, {"TAZ", 3}});
    ASSERT_EQ(zqx_esportazione_dbaq(third.number(), sent), 0);
    const auto both = asked("CETR0000003");
    // The row with zero pieces counts as refused, and the other one must be stored all the same.
    const auto receive = [&](long grinders, long more_cups) {
        return read(WarehouseOperator::receive(both[0], "", "", grinders)
            + WarehouseOperator::receive(both[1], "", "", more_cups));
    };
    EXPECT_EQ(receive(3000, 0), std::tuple(1, 0, 1)) << told();
    // Again 3 pieces of the same order without paper, but of the other article, so it is no
    // repetition. The cups reach 5 + 3 = 8.
    EXPECT_EQ(receive(0, 3000), std::tuple(1, 0, 1)) << told();
    EXPECT_EQ(on_hand("TAZ"), before + Dec(8));
    expect_books_add_up();
}

TEST_F(WarehouseRun, is_told_of_no_order_that_holds_texts_alone)
{
    // The order is made with an article, which is then taken out, so a single text is left. Check
    // and export must give the same refusal, and no list number may be used.
    const auto order = confirmed_order<Buying>(wholesaler, {{"TAZ", 1}}, [](auto& made) {
        made.rows.clear();
        describe<Buying>(made, 0, "Come per telefono");
    });
    EXPECT_EQ(check_announcement(order.number(), sent), refusal::order_without_articles);
    EXPECT_EQ(zqx_esportazione_dbaq(order.number(), sent), refusal::order_without_articles);
    EXPECT_EQ(company_status()[SYST::last_purchase_list], 0);
}

TEST_F(WarehouseRun, names_what_it_cannot_take_and_stops_at_a_row_that_nobody_ordered)
{
    const auto first = ordered();
    const auto second = ordered();
    evade();
    // Each order sends three lines, so wanted[3] is the first row of the second order and
    // wanted[4] its row with 3 pieces.
    const auto wanted = asked("CUTR0000001");
    ASSERT_EQ(wanted.size(), 6u);
    auto unknown = wanted[3];
    // The code is filled up to fifteen places so that the line keeps its length. The order exists,
    // but its row 1 holds another article.
    unknown.line.replace(978, 15, "ZUC            ");
    const std::string of_first = WarehouseOperator::ship(wanted[0], "77", "20260313", 1500);
    const std::string not_sent = WarehouseOperator::ship(wanted[1], "78", "20260313", 0);
    const std::string not_ordered = WarehouseOperator::ship(unknown, "79", "20260313", 1000);
    const std::string of_second = WarehouseOperator::ship(wanted[4], "80", "20260313", 4000);
    const DeliveryFile answer
        = logistics::read_notes(of_first + not_sent + not_ordered + of_second, Moved::shipped);
    DeliveriesTaken taken = store(answer, *logistics::customs_of(Moved::shipped));
    // Note 77 is stored. The three refused are 78, of which nothing left, 79, whose row doesn't
    // match, and 80, which is sound but comes after the stop.
    EXPECT_EQ(std::tuple(taken.stored, taken.known, taken.refused), std::tuple(1, 0, 3)) << told();
    EXPECT_TRUE(says("num. rec 2 - ddt 78         ordine " + std::to_string(first.number()) + " ("
        + std::to_string(first.number()) + ") - num_riga_or 3 - cod_art TAZ NON CONSEGNATO"))
        << told();
    EXPECT_TRUE(says("num_riga_or 1 RIGA NON TROVATA"));
    EXPECT_TRUE(says("fine lista 78 (0) - ERRORI = 1 - totale 1 righe"));
    EXPECT_TRUE(says("La bolla 80 del 13/03/26 non è stata letta."));
    EXPECT_EQ(documents()[0].rows[0][DBRI::quantity].typed(), "1,5"_d);

    // Once the file is put right it is read again, and completes what lacked. More than was ordered enters
    // too.
    taken = store(
        logistics::read_notes(of_first + of_second, Moved::shipped), *logistics::customs_of(Moved::shipped));
    // Note 77 is now known and 80 is stored. It brings 4 pieces where 3 were open: they enter, and
    // the journal tells it.
    EXPECT_EQ(std::tuple(taken.stored, taken.known, taken.refused), std::tuple(1, 1, 0)) << told();
    EXPECT_TRUE(says("arrivati 4 pezzi, da evadere ce n'erano 3")) << told();
    EXPECT_EQ(second.number(), documents()[1].rows[0][DBRI::order]);
    expect_books_add_up();
}

TEST_F(WarehouseRun, knows_the_articles_by_their_measures)
{
    change(DBMG::by_code("TAZ"), [](auto& card) {
        // The list has no accents: the accented letter loses its own, and the sign between the two
        // blanks becomes a third blank.
        card.set(DBMG::description, "Tazzine perché § no?").set(DBMG::weight, "2,5"_d).set(DBMG::height, 10);
        card.set(DBMG::width, 20).set(DBMG::depth, 30).set(DBMG::barcode, "8001234567890");
    });
    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::weight, 12345); });
    // The number in the name has seven digits, so after 9,999,999 the count starts again at 1.
    change_settings([](auto status) { status.set(SYST::last_article_list, 9'999'999); });
    ASSERT_EQ(zqx_esportazione_dbmg(sent), 0);
    EXPECT_TRUE(sent.path.ends_with("/CAT0000001"));
    EXPECT_EQ(sent.left_out,
        std::vector<std::string> {"Articolo ZUC: il peso, il volume o le misure non hanno posto nel file"});
    const std::string list = out("CAT0000001");
    // A record is 376 places and its line end, 378 in all.
    ASSERT_EQ(list.size(), 3u * 378);  // the kit stays out
    const std::string cups = list.substr(2 * 378, 376);
    // Place and text of single pieces of the record. The measures 10, 20 and 30 end the second
    // piece as 000100, 000200 and 000300, with one decimal.
    const struct {
        std::size_t place;
        std::string text;
    } fields[] = {{0, "01 DEPOS       TAZ            Tazzine perche   no?"},
        {130,
            "VARPZ 0001000PZ 0001000 PZ 0001000 PZ 0001000 "
            "KG 00025000001000KG 00025000001000DMC00060000001000000100000200000300"},
        {251, "VSB0019999999000             8001234567890  "}, {304, "NNSSNNNS00N"}};
    for (const auto& [place, text] : fields)
        EXPECT_EQ(cups.substr(place, text.size()), text);
    EXPECT_EQ(list.substr(179, 7), "0001000");
}

TEST_F(WarehouseRun, gets_no_list_without_its_depositor_or_a_place)
{
    ordered();
    EVAS::Options wanted;
    wanted.generates = true;
    {
        // Ends with its block, so that the refusals below come from the missing setting and not
        // from the disk.
        const FullDisk full;
        EXPECT_LT(evasione_ordini(wanted), 0);
        EXPECT_LT(zqx_esportazione_dbmg(sent), 0);
    }
    agree("");
    EXPECT_EQ(evasione_ordini(wanted), refusal::firm_setting_missing);
    EXPECT_EQ(zqx_esportazione_dbmg(sent), refusal::firm_setting_missing);
    EXPECT_EQ(sent.at, "logistico.depositante");
    // Neither kind of failure may use up a number, or the lists that are sent later would show a
    // gap.
    EXPECT_EQ(company_status()[SYST::last_picking_list] + company_status()[SYST::last_article_list], 0);
    EXPECT_TRUE(documents().empty());
}

TEST_F(WarehouseRun, that_had_no_goods_for_one_order_ships_the_others)
{
    ordered();
    const auto second = ordered();
    evade();
    const auto wanted = asked("CUTR0000001");
    // The second order comes back with zeros for number, date and quantity. It is refused and
    // named, while the note of the first order is stored.
    const std::string answer = WarehouseOperator::ship(wanted[0], "77", "20260313", 5000)
        + WarehouseOperator::ship(wanted[3], "0000000000", "00000000", 0);
    const DeliveriesTaken taken
        = store(logistics::read_notes(answer, Moved::shipped), *logistics::customs_of(Moved::shipped));
    EXPECT_EQ(std::pair(taken.stored, taken.refused), std::pair(1, 1)) << told();
    EXPECT_TRUE(says("ordine " + std::to_string(second.number()) + " (" + std::to_string(second.number())
        + ") - num_riga_or 1 - cod_art TAZ NON CONSEGNATO"))
        << told();
}

TEST_F(WarehouseRun, whose_file_is_broken_changes_nothing)
{
    ordered();
    evade();
    const auto wanted = asked("CUTR0000001");
    const std::string sound = WarehouseOperator::ship(wanted[0], "77", "20260313", 5000);
    // Overwrites a few places of a copy, so that the record keeps its length and has this one
    // fault.
    const auto with = [&](std::size_t place, const std::string& text) {
        return std::string(sound).replace(place, text.size(), text);
    };
    // A fault in record 2 must also keep the sound record 1 out. Cut after 1025 bytes, the line
    // ends inside the quantity, which starts at 1018 and has ten places.
    const std::pair<std::string, const char*> cases[]
        = {{"", "non contiene consegne"}, {"\x89PNG\r\n\x1A\n", "non contiene consegne"},
            {std::string(10'000'000, 'x'), "non contiene consegne"},
            {sound + sound.substr(0, 100), "Il record 2"}, {sound + with(798, "20260231"), "Il record 2"},
            {with(798, "20261301"), "Il record 1"}, {with(1020, "x"), "ILLEGGIBILE"},
            {sound.substr(0, 1025), "ILLEGGIBILE"},
            {with(978, "NESSUNO"), "cod_art NESSUNO NON TROVATO IN VELTO"},
            {with(21, "999"), "ORDINE NON TROVATO"}, {with(21, std::string(20, ' ')), "ORDINE NON TROVATO"}};
    for (const auto& [content, expected] : cases) {
        // What an earlier case printed or said would otherwise satisfy the search below.
        printed.pages.clear();
        printed.desk.said.clear();
        ignore(zqx_import_consegne(file("SUTR9", content)), "it has been told");
        // The reason may stand on the printed page or in a message at the desk, so both are
        // searched.
        std::string told = printed.text();
        for (const std::string& said : printed.desk.said)
            told += said;
        EXPECT_NE(told.find(expected), told.npos) << expected << ":\n" << told;
        EXPECT_TRUE(documents().empty()) << expected;
        // A file that wasn't taken stays where it is, unlike an imported one, so it can be put
        // right and read again.
        EXPECT_TRUE(std::filesystem::exists(scratch / "SUTR9"));
    }
}

// By hand it is asked about.
TEST_F(WarehouseRun, names_a_day_of_another_year)
{
    ordered();
    evade();
    // The last day of the year before: the note is stored all the same, and the day is only
    // pointed out in the journal.
    const std::string answer = WarehouseOperator::ship(asked("CUTR0000001")[0], "77", "20251231", 5000);
    const DeliveriesTaken taken
        = store(logistics::read_notes(answer, Moved::shipped), *logistics::customs_of(Moved::shipped));
    EXPECT_EQ(taken.stored, 1) << told();
    EXPECT_TRUE(says("Il giorno 31/12/25 è fuori dall'esercizio in corso.")) << told();
}

// Most of a record is blanks: what he answers stands in few places.
TEST_F(WarehouseRun, takes_no_harm_from_a_damaged_answer)
{
    const auto order = ordered();
    evade();
    const auto bought = confirmed_order<Buying>(wholesaler, {{"TAZ", 5}});
    ASSERT_EQ(zqx_esportazione_dbaq(bought.number(), sent), 0);
    const std::string answers[] = {WarehouseOperator::ship(asked("CUTR0000001")[0], "77", "20260313", 5000),
        WarehouseOperator::receive(asked("CETR0000001")[0], "B/12", "20260310", 5000)};
    // Start and width of the places that an answer fills in: the order, note number with date, the
    // shipping date, parcels to volume, row with article, and the quantity. Damage spread over all
    // 1118 places would mostly hit blanks.
    constexpr std::pair<std::size_t, std::size_t> fields[]
        = {{21, 20}, {113, 18}, {798, 8}, {841, 37}, {973, 20}, {1018, 10}};
    std::mt19937 dice(7);
    for (int i = 0; i < 2000; ++i) {
        // A new copy each time, so that damage doesn't pile up; shipments and arrivals take turns.
        std::string answer = answers[i % 2];
        const auto [place, width] = fields[dice() % std::size(fields)];
        std::string field = damaged(answer.substr(place, width), dice);
        // Damage may change the length, so the field is brought back to its width and the places
        // behind it stay put.
        field.resize(width, ' ');
        answer.replace(place, width, field);
        const Moved moved = i % 2 ? Moved::received : Moved::shipped;
        // notes is a member of the returned object, and binding the loop to it keeps that object
        // alive until the loop ends.
        for (const DeliveryNote& note : logistics::read_notes(answer, moved).notes) {
            const MatchedNote matched = match(note, *logistics::customs_of(moved));
            // A note either reports errors or leads to something, a document or loads. None may be
            // dropped in silence. Only match() is called here, so nothing is passed to store().
            EXPECT_TRUE(matched.errors > 0 || matched.document || !matched.loads.empty());
        }
    }
}

}
}
