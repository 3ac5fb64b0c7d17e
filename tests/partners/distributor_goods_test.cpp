/*
 * Sends a distributor's delivery files through the import and checks the documents, stock, lots,
 * orders and journal it leaves. A Piece writes a record in either layout; take reads the records,
 * finds the purchases they name and passes the notes to store. Tests share the current purchase
 * and order: order_both links a purchase to the hotel's order and has to run before piece, which
 * takes its order number from that purchase. ShippedFromHisStock goes by the customer's order
 * instead, with rows and serial numbers in separate texts. The tests with damaged files stop at
 * matching and store nothing.
 */
#include "common/deliveries.h"
#include "database/protocol.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/partners/deliveries/customer_notes.h"
#include "norvo/partners/deliveries/purchase_notes.h"
#include "records/DBAG.h"
#include "tests/partners/deliveries_fixture.h"
#include "tests/sales/row_sheet.h"

namespace norvo {
namespace {

using distributor::Layout;

// The distributor writes a record with each text at its place, or the same with tabs.
struct Piece {
    // Kept as text, so that leading zeros survive, as in 000321, and a test can leave a field
    // empty.
    std::string order, row, article, note, date, document, serial;

    std::string at_places() const
    {
        // Texts overwrite blanks, so places counted from 0 stay put whatever the length of the
        // text before them, as long as it ends ahead of the next place.
        std::string line(675, ' ');
        const auto put
            = [&](std::size_t at, const std::string& text) { line.replace(at, text.size(), text); };
        put(48, order);
        put(54, row);
        // The row stands in the record twice, five places apart, so a text of more than five
        // characters would run into its own copy.
        put(59, row);
        put(194, article);
        put(215, note);
        put(221, date);
        put(239, serial);
        put(340, document);
        // Together with the note's number this becomes the shipment's name on the customer's
        // order: 26TD and 000321 give 26TD000321. The layout with tabs has no such mark.
        put(346, "26TD");
        return line + "\r\n";
    }
    std::string with_tabs() const
    {
        // The same seven texts in another order, with an x to fill the column between order and
        // row.
        return "BOLLA " + note + "\t" + date + "\t" + document + "\t" + order + "\tx\t" + row + "\t" + article
            + "\t" + serial + "\r\n";
    }
};

class DistributorsGoods : public Deliveries {
protected:
    DistributorsGoods()
    {
        // The option outlasts the fixture, which is why the destructor turns it off again.
        turn(program_option::reseller, true);
        // This has to be the agreement that order_both writes on the purchase.
        agree("consegne.accordo = CONTRATTO\n");
    }
    ~DistributorsGoods() override { turn(program_option::reseller, false); }

    // What the hotel has ordered, and the firm from its distributor.
    void order_both(const std::vector<Sold>& goods)
    {
        // The purchase comes first, since the sale below stores its internal number, which is
        // known once the purchase is confirmed.
        purchase = confirmed_order<Buying>(
            wholesaler, goods, [](auto& order) { order.head.set(DBAQ::agreement, "CONTRATTO"); });
        order = confirmed_order<Selling>(hotel, goods, [&](auto& sold) {
            sold.head.set(DBOR::to_invoice, true);
            // The second advance doubles as the link from the customer's order to the purchase: a
            // number with no document beside it.
            sold.head[DBOR::advance[1]].set(DBOR::Advance::number, purchase.number());
            // Puts a row of text ahead of the goods. Row 1 of the purchase is therefore the second
            // row of the sale, and the delivery's rows begin with this text.
            describe<Selling>(sold, 0, "Alla reception");
        });
    }
    Piece piece(int row, const std::string& article, const std::string& serial = {},
        const std::string& note = "000321") const
    {
        // The file goes by the number in the purchase's head, not by the internal number that
        // links the sale. Rows count in fives: row 2 is written as 10.
        return {std::to_string(purchase.head[DBAQ::number]), std::to_string(5 * row), article, note,
            "20260316", "004242", serial};
    }
    DeliveriesTaken take(const std::string& text, Layout layout = Layout::fixed)
    {
        // Built anew for every file, so that an agree between two calls takes effect. The search
        // and the customs work from the same goods.
        const distributor::AgreedGoods goods;
        DeliveryFile file;
        EXPECT_GE(distributor::find_purchases(distributor::read_pieces(text, layout), goods, file), 0);
        return store(file, distributor::PurchaseCustoms(goods));
    }

    // The latest pair ordered. A test that orders twice keeps a copy of the first if it still
    // needs it.
    OrderOf<Buying> purchase;
    OrderOf<Selling> order;
};

// The same note comes twice, first at fixed places and then with tabs. The counts of stored and
// known go from 1 and 0 to 0 and 1, so a note is recognised whichever layout brings it.
TEST_F(DistributorsGoods, come_in_and_leave_with_their_serial_numbers)
{
    order_both({{"TAZ", 1}, {"ZUC", 3}});
    for (const Layout layout : {Layout::fixed, Layout::tabs}) {
        std::string file;
        // One record stands for one piece, so three sugars take three records with the same row
        // and a serial number each. They end up as one row with quantity 3.
        for (const Piece& one :
            {piece(1, "T-ALT"), piece(2, "Z-ALT", "S1"), piece(2, "Z-ALT", "S2"), piece(2, "Z-ALT", "S3")})
            file += layout == Layout::fixed ? one.at_places() : one.with_tabs();
        const Dec sugar = on_hand("ZUC");
        const DeliveriesTaken taken = take(file, layout);
        EXPECT_EQ(
            std::pair(taken.stored, taken.known), layout == Layout::fixed ? std::pair(1, 0) : std::pair(0, 1))
            << told();
        // Three come in from the distributor and three leave for the hotel, so the stock stays as
        // it was; on the second pass nothing moves.
        EXPECT_EQ(on_hand("ZUC"), sugar);
        expect_books_add_up();
    }
    const auto made = documents();
    ASSERT_EQ(made.size(), 1u);
    // The document takes its number and date from the file, 004242 as 4242, and not from the
    // firm's own count.
    EXPECT_EQ(std::pair(made[0].head[DBDF::number], made[0].head[DBDF::date]), std::pair(4242, march(16)));
    ASSERT_EQ(made[0].rows.size(), 3u);
    EXPECT_EQ(made[0].rows[0][DBRI::description], "Alla reception");
    EXPECT_EQ(made[0].rows[2][DBRI::quantity].typed(), 3);
    const auto lots = all(DBLO::by_article("ZUC"));
    ASSERT_EQ(lots.size(), 3u);
    // Each serial number is a lot of its own, loaded with one piece and already gone.
    for (const auto& lot : lots)
        EXPECT_EQ(std::pair(lot[DBLO::loaded], lot[DBLO::on_hand]), std::pair(Dec(1), Dec(0)));
    std::map<int, Lots> rows;
    ASSERT_GE(lotti2dds(find_record(DBMV::by_document(made[0].number()))[DBMV::number], rows), 0);
    EXPECT_EQ(rows[2].size(), 3u);  // descriptions have no row in the movement

    const auto named = find_record(DBOR::by_internal_number(order.number()));
    EXPECT_EQ(named[DBOR::web_reference], "26TD000321");
    // The first advance, empty on this order, takes the number of the delivery.
    EXPECT_EQ(named[DBOR::advance[0]][DBOR::Advance::number], 4242);
    EXPECT_TRUE(
        named[DBOR::fully_evaded] && record_by_id<DBAQ::Stored>(purchase.number())[DBAQ::fully_evaded]);
    // The load keeps the distributor's number without its zeros, 000321 as 321.
    EXPECT_EQ(find_record(DBMV::by_party(wholesaler))[DBMV::note_number], "321");
}

TEST_F(DistributorsGoods, are_found_behind_accents_and_by_codes_in_small_letters)
{
    // The card says T-ALT and the file t-alt. The five blanks replaced at 64 become five letters,
    // one of them longer than a byte in UTF-8, so the article behind them is found only if places
    // are counted in letters.
    order_both({{"TAZ", 1}});
    EXPECT_EQ(take(piece(1, "t-alt").at_places().replace(64, 5, "Caffè")).stored, 1) << told();
}

// The order takes one grinder back and sends two cups, which arrive by two notes with one cup
// each.
TEST_F(DistributorsGoods, take_along_what_comes_back)
{
    order_both({{"MAC", -1}, {"TAZ", 2}});
    const Dec grinders = on_hand("MAC");
    for (const char* const note : {"000321", "000322"}) {
        Piece cup = piece(2, "T-ALT", {}, note);
        // Gives the two deliveries different numbers, 321 and 322.
        cup.document = note;
        EXPECT_EQ(take(cup.at_places()).stored, 1) << told();
    }
    const auto made = documents();
    ASSERT_EQ(made.size(), 2u);
    // No record names the grinder. The first note takes it along as its last row, with quantity
    // -1, and the second doesn't bring it again.
    EXPECT_EQ(made[0].rows.back()[DBRI::quantity].typed(), -1);
    EXPECT_EQ(made[1].rows.back()[DBRI::article], "TAZ");
    EXPECT_EQ(on_hand("MAC"), grinders) << "the firm gives it to its distributor";
    EXPECT_TRUE(find_record(DBOR::by_internal_number(order.number()))[DBOR::fully_evaded]
        && record_by_id<DBAQ::Stored>(purchase.number())[DBAQ::fully_evaded]);
    expect_books_add_up();
}

TEST_F(DistributorsGoods, of_two_notes_may_share_a_documents_number)
{
    order_both({{"TAZ", 3}});
    // Two notes, 321 and 322, for the one document 4242. The end mark behind them must neither
    // become a third record nor spoil the second.
    const std::string both
        = piece(1, "T-ALT").with_tabs() + piece(1, "T-ALT", "", "000322").with_tabs() + "\x1A";
    std::string content;
    // Read as written, the text loses its end mark but keeps the byte \xE0 unconverted.
    ASSERT_GE(read_text_as_written(file("bolle.txt", "Libert\xE0\x1A"), content), 0);
    EXPECT_EQ(content, "Libert\xE0") << "what only gets tabs goes to other programs, too";
    ASSERT_GE(read_text(file("bolle.txt", both), content), 0);
    EXPECT_EQ(distributor::read_pieces(content, Layout::tabs).size(), 2u) << "an old end mark is no record";
    EXPECT_EQ(take(content, Layout::tabs).stored, 2) << told();
    EXPECT_EQ(documents().size(), 2u);
    EXPECT_EQ(take(content, Layout::tabs).known, 2) << told();

    const auto loads = all(DBMV::by_party(wholesaler));
    ASSERT_EQ(loads.size(), 2u);
    // Somebody may retype the note's number on the load. Both notes must still be known, with 321
    // picked out from the year, letter or words around it.
    for (const char* const typed : {"26/000321", "321/A", "DDT 321 del 16"}) {
        change(
            DBMV::by_number(loads[0][DBMV::number]), [&](auto& load) { load.set(DBMV::note_number, typed); });
        EXPECT_EQ(take(content, Layout::tabs).known, 2) << typed << told();
    }
    expect_books_add_up();
    // 21, 32 and 2 are the end, the start and the middle of 321, so a search for mere digits would
    // take them for it. Just one of the two notes, the real 321, may count as known. Whether the
    // other is stored is left open, since two of three cups are gone and the order has room for
    // one more.
    for (const char* const note : {"000021", "000032", "000002"})
        EXPECT_EQ(
            take(piece(1, "T-ALT", "", note).with_tabs() + piece(1, "T-ALT").with_tabs(), Layout::tabs).known,
            1)
            << note << told();
}

TEST_F(DistributorsGoods, are_known_though_somebody_has_deleted_their_load)
{
    // Nine are ordered and two delivered, so there is room to store both notes again: one that
    // went unrecognised would show up as a third document.
    order_both({{"TAZ", 9}});
    Piece other = piece(1, "T-ALT", "", "000322");
    // The two deliveries have numbers of their own, 4242 and 778, so neither can be known by the
    // other's.
    other.document = "778";
    const std::string both = piece(1, "T-ALT").with_tabs() + other.with_tabs();
    EXPECT_EQ(take(both, Layout::tabs).stored, 2) << told();
    const auto loads = all(DBMV::by_party(wholesaler));
    ASSERT_EQ(loads.size(), 2u);
    // With one of the two loads gone, a search among the loads would find one note at most. Both
    // must be known all the same.
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, loads[0][DBMV::number]), 0);
    EXPECT_EQ(take(both, Layout::tabs).known, 2) << told();
    EXPECT_EQ(documents().size(), 2u);
}

TEST_F(DistributorsGoods, are_the_ordered_ones_of_two_articles_with_one_code)
{
    // From here on T-ALT means the grinder as well as the cup, and the order has to settle which
    // is meant.
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::alternative_code, "T-ALT"); });
    order_both({{"TAZ", 1}});
    EXPECT_EQ(take(piece(1, "T-ALT").with_tabs(), Layout::tabs).stored, 1) << told();
    // Now both articles are ordered, one piece each. Both notes name row 1, yet the second can be
    // stored only if it gets the row that the first has left open.
    order_both({{"MAC", 1}, {"TAZ", 1}});
    for (const char* const note : {"000322", "000323"}) {
        Piece one = piece(1, "T-ALT", "", note);
        one.document = note;
        EXPECT_EQ(take(one.with_tabs(), Layout::tabs).stored, 1) << told();
    }
}

TEST_F(DistributorsGoods, are_refused_with_their_whole_note)
{
    order_both({{"TAZ", 2}, {"ZUC", 1}});
    Piece unknown = piece(1, "T-ALT");
    unknown.order = "999";
    // In turn: an order that doesn't exist, a code that no card has, an article that isn't
    // ordered, a third cup where two are ordered, and sugar without its serial number. Where a
    // sound record stands beside the bad one, it must stay out too.
    const struct {
        std::vector<Piece> pieces;
        const char* expected;
    } cases[] = {{{piece(1, "T-ALT"), unknown},
                     "fine ddt 321 (4242) - ERRORI = 1 - ORDINE NON TROVATO - totale 2 recs"},
        {{piece(1, "T-ALT"), piece(1, "NIENTE")}, "cod_art NIENTE NON TROVATO IN VELTO"},
        {{piece(1, "M-ALT")}, "num_riga_aq 1 RIGA NON TROVATA"},
        {{piece(1, "T-ALT"), piece(1, "T-ALT"), piece(1, "T-ALT")},
            "num_riga_aq 1 RIGA GIA' EVASA TOTALMENTE"},
        {{piece(1, "T-ALT"), piece(2, "Z-ALT")}, "MATRICOLA MANCANTE"}};
    for (const auto& [pieces, expected] : cases) {
        std::string file;
        for (const Piece& one : pieces)
            file += one.at_places();
        // Counts notes and not records: one is refused, however many records it has.
        EXPECT_EQ(take(file).refused, 1) << expected;
        EXPECT_TRUE(says(expected)) << expected << "\n" << told();
        EXPECT_TRUE(documents().empty());
    }
    // Nothing came in from the distributor either, so a refusal doesn't leave goods loaded that
    // were never delivered.
    EXPECT_EQ(all(DBMV::by_party(wholesaler)).size(), 0u);
}

TEST_F(DistributorsGoods, without_a_documents_number_keep_out_their_own_note_alone)
{
    order_both({{"TAZ", 3}});
    Piece unnumbered = piece(1, "T-ALT", "", "000322");
    unnumbered.document = "";
    // Both notes travel in one file. The sound one is stored although the one behind it is
    // refused.
    const DeliveriesTaken taken = take(piece(1, "T-ALT").with_tabs() + unnumbered.with_tabs(), Layout::tabs);
    EXPECT_EQ(std::pair(taken.stored, taken.refused), std::pair(1, 1)) << told();
    // The journal names the record by its place in the file, counted from 1, and the note with its
    // zeros.
    EXPECT_TRUE(says("num. rec 2 - ddt 000322")) << told();
    EXPECT_TRUE(says(MGetString(text_id::DLUR))) << told();
}

// The same number, a year before: that order is done with.
TEST_F(DistributorsGoods, belong_to_the_open_one_of_two_orders_with_their_number)
{
    order_both({{"TAZ", 2}});
    // Two cups under note 321 use up the first order, which is then closed.
    take(piece(1, "T-ALT").at_places() + piece(1, "T-ALT").at_places());
    const auto first = purchase;
    order_both({{"TAZ", 2}});
    // Gives the second purchase the number of the first, so that the number alone no longer tells
    // them apart.
    change(DBAQ::by_internal_number(purchase.number()),
        [&](auto& head) { head.set(DBAQ::number, first.head[DBAQ::number]); });
    // The change above went to the stored card. The copy in memory has to follow, since piece
    // reads the number from it.
    purchase.head.set(DBAQ::number, first.head[DBAQ::number]);
    Piece later = piece(1, "T-ALT", "", "000500");
    later.document = "004243";
    const std::string old = piece(1, "T-ALT").at_places();
    // Note 321 comes again beside the new note 500. The old one must count as known, not as two
    // more cups for the open order, and the new one must find that order.
    const DeliveriesTaken taken = take(old + old + later.at_places());
    EXPECT_EQ(std::tuple(taken.stored, taken.known, taken.refused), std::tuple(1, 1, 0)) << told();
    EXPECT_EQ(documents().back().rows.back()[DBRI::order], order.number());
    expect_books_add_up();
}

TEST_F(DistributorsGoods, are_no_other_customers_whose_second_advance_invoice_has_the_purchases_number)
{
    const std::int32_t paid = confirmed(draft("FT", 10, town, {{"MAC", 3}})).number();
    // The town's order has the same cup open, so it could take the delivery if its second advance
    // were read as a link.
    const std::int32_t other = confirmed_order<Selling>(town, {{"TAZ", 1}}).number();
    order_both({{"TAZ", 1}});
    // The invoice gets the purchase's internal number, so that the number in the town's advance is
    // a true one and equals the hotel's link.
    change(
        DBDF::by_internal_number(paid), [&](auto& invoice) { invoice.set(DBDF::number, purchase.number()); });
    change(DBOR::by_internal_number(other), [&](auto& head) {
        // What sets this advance apart from the link of order_both is the document and the amount
        // beside the number.
        head[DBOR::advance[1]]
            .set(DBOR::Advance::document, paid)
            .set(DBOR::Advance::number, purchase.number())
            .set(DBOR::Advance::taxable, euro(10));
    });
    EXPECT_EQ(take(piece(1, "T-ALT").at_places()).stored, 1) << told();
    EXPECT_EQ(documents().back().head[DBDF::party], hotel);
}

// Each contract counts its purchases from 1.
TEST_F(DistributorsGoods, belong_to_the_one_of_two_open_orders_that_has_them)
{
    order_both({{"TAZ", 1}, {"ZUC", 1}});
    // Copies, because the next order_both overwrites both members.
    const auto [first, of_hotel] = std::pair(purchase, order);
    order_both({{"TAZ", 1}});
    change(DBAQ::by_internal_number(purchase.number()),
        [&](auto& head) { head.set(DBAQ::number, first.head[DBAQ::number]); });
    purchase.head.set(DBAQ::number, first.head[DBAQ::number]);
    // Both orders are open, have the same number and want a cup. Only the first has sugar in row 2
    // as well, so the whole note has to decide and not its first record.
    const DeliveriesTaken taken = take(piece(1, "T-ALT").at_places() + piece(2, "Z-ALT", "S1").at_places());
    EXPECT_EQ(std::pair(taken.stored, taken.refused), std::pair(1, 0)) << told();
    EXPECT_TRUE(find_record(DBOR::by_internal_number(of_hotel.number()))[DBOR::fully_evaded]);
    // The order that lost out must not be given the shipment's name.
    EXPECT_EQ(find_record(DBOR::by_internal_number(order.number()))[DBOR::web_reference], "");
}

TEST_F(DistributorsGoods, bring_the_rows_that_their_contracts_want)
{
    // Makes the grinder a server with two texts, pairs the cup with sugar as its guarantee, reads
    // T-VECCHIO as T-ALT and calls M-ALT an accessory.
    agree("consegne.accordo = CONTRATTO\nconsegne.server = MAC\nconsegne.servizi.MAC = Assistenza 1.200,00\n"
          "consegne.licenze.MAC = Licenze 300,00\nconsegne.garanzie = TAZ=ZUC\nconsegne.codici = "
          "T-VECCHIO=T-ALT\n"
          "consegne.accessorio = M-ALT\n");
    order_both({{"MAC", 1}, {"TAZ", 2}, {"ZUC", 2}});
    const std::string grinder = piece(1, "M-ALT").at_places();
    const std::string levy = piece(1, "RAEE  01").at_places();
    // Five records, but three goods rows come of them. The levy adds none, the grinder told twice
    // counts once as the accessory, and the two T-VECCHIO make two cups.
    take(levy + grinder + grinder + piece(2, "T-VECCHIO").at_places() + piece(2, "T-VECCHIO").at_places());
    ASSERT_EQ(documents().size(), 1u) << told();
    std::string rows;
    const Document made = documents()[0];
    for (const auto& row : made.rows)
        rows += row[DBRI::description] + " " + row[DBRI::quantity].typed().text() + "|";
    // The server's two texts follow it with quantity 0. No record brings the sugar: it comes with
    // the cups it is paired with, 2 for 2.
    EXPECT_EQ(
        rows, "Alla reception 0|Macinacaffè 1|Assistenza 1.200,00 0|Licenze 300,00 0|Tazzine 2|Zucchero 2|");

    // Another piece of the accessory, not the same one told twice
    order_both({{"MAC", 1}, {"ZUC", 1}, {"MAC", 1}});
    // Here the grinders stand in rows 1 and 3. The purchase can be complete only if both were
    // counted.
    take(piece(1, "M-ALT", "", "000322").at_places() + piece(2, "Z-ALT", "S1", "000322").at_places()
        + piece(3, "M-ALT", "", "000322").at_places());
    EXPECT_TRUE(record_by_id<DBAQ::Stored>(purchase.number())[DBAQ::fully_evaded]) << told();

    // A cup without the sugar it is paired with: the guarantee has no row in the order, so the
    // note is refused.
    order_both({{"TAZ", 1}});
    EXPECT_EQ(take(piece(1, "T-ALT", "", "000777").at_places()).refused, 1);
    EXPECT_TRUE(says("num_riga_or 3 RIGA EST.GAR NON TROVATA")) << told();
}

TEST_F(DistributorsGoods, are_stored_whole_or_not_at_all_whichever_write_fails)
{
    order_both({{"TAZ", 1}, {"ZUC", 2}});
    const std::string file = piece(1, "T-ALT").at_places() + piece(2, "Z-ALT", "S1").at_places()
        + piece(2, "Z-ALT", "S2").at_places();
    // Each successful import makes one load, so this number serves as the measure for everything
    // else below.
    const auto loads = [] { return all(DBMV::by_party(wholesaler)).size(); };
    take(piece(1, "NIENTE").at_places());  // the order then says who ships it
    int nth = 3;                           // a lost mark in the journal stops nothing
    // Lets a later write fail in each round until one import gets through, which means that nth
    // has passed the last write that matters.
    for (; documents().empty() && nth < 300; ++nth) {
        refuse_write(nth);
        const DeliveriesTaken taken = take(file);
        // Writes have to work again before the next round.
        refuse_write(0);
        // After a failure documents, loads, lots and the reported count must all be 0; after the
        // success they are 1, 1, 2 and 1. Any mixture means that part of a note was left behind.
        ASSERT_EQ(documents().size(), loads()) << nth;
        ASSERT_EQ(all(DBLO::by_article("ZUC")).size(), 2 * loads()) << nth;
        ASSERT_EQ(taken.stored, loads()) << nth << told();
    }
    // Shows that the loop did try a good many writes and didn't succeed at once.
    EXPECT_GT(nth, 15);
    expect_books_add_up();
}

TEST_F(DistributorsGoods, for_two_deposits_come_in_by_a_load_for_each)
{
    order_both({{"TAZ", 1}});
    const auto first = purchase;
    // Written before purchase is replaced below, since piece takes the number of the current one.
    const std::string file = piece(1, "T-ALT").at_places();
    purchase = confirmed_order<Buying>(wholesaler, {{"MAC", 1}},
        [](auto& typed) { typed.head.set(DBAQ::agreement, "CONTRATTO").set(DBAQ::to_deposit, "02"); });
    order = confirmed_order<Selling>(hotel, {{"MAC", 1}},
        [&](auto& sold) { sold.head[DBOR::advance[1]].set(DBOR::Advance::number, purchase.number()); });
    // Both records have the same note and document, so they make one delivery, though they come
    // from two purchases.
    EXPECT_EQ(take(file + piece(1, "M-ALT").at_places()).stored, 1) << told();
    std::vector<std::string> deposits;
    for (const auto& load : all(DBMV::by_party(wholesaler)))
        deposits.push_back(load[DBMV::to_deposit]);
    // Each load goes to the deposit that its own purchase names.
    EXPECT_EQ(deposits, (std::vector<std::string> {first.head[DBAQ::to_deposit], "02"}));
    expect_books_add_up();
}

TEST_F(DistributorsGoods, wait_for_the_texts_of_a_server)
{
    agree("consegne.accordo = CONTRATTO\nconsegne.server = TAZ\nconsegne.servizi.TAZ = Assistenza\n");
    order_both({{"TAZ", 1}});
    // The grinder is no server here, the cup is: one of its two texts is agreed and the other is
    // still missing.
    const std::string file = piece(1, "T-ALT").at_places();
    EXPECT_EQ(take(file).refused, 1);
    EXPECT_TRUE(says("manca il testo consegne.licenze.TAZ")) << told();
    agree("consegne.accordo = CONTRATTO\nconsegne.server = TAZ\nconsegne.servizi.TAZ = Assistenza\n"
          "consegne.licenze.TAZ = Licenza\n");
    // The very same file goes in once the text is there, so a refusal doesn't make a note known.
    EXPECT_EQ(take(file).stored, 1) << told();
}

TEST_F(DistributorsGoods, name_their_shipment_once_a_colleague_has_closed_the_order)
{
    order_both({{"TAZ", 2}});
    const std::string file = piece(1, "T-ALT").at_places();
    const auto shipment = [&] {
        return std::string(find_record(DBOR::by_internal_number(order.number()))[DBOR::web_reference]);
    };
    // The login below makes a second session the current one, so the test's own has to be
    // remembered first.
    const std::int32_t own = database::client_session();
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    const std::int32_t colleague = database::client_session();
    // Taken in the colleague's session, so to the import the order is open on somebody else's
    // screen.
    ASSERT_GE(ZRTLock(DBOR::code, order.number()), 0);
    database::use_client_session(own);
    DeliveriesTaken taken = take(file);
    // The goods are stored in spite of the lock; what has to wait is the shipment's name on the
    // order. That is counted as unnamed and keeps all_in false, so the file is not done with yet.
    EXPECT_EQ(std::tuple(taken.stored, taken.unnamed, taken.all_in()), std::tuple(1, 1, false)) << told();
    EXPECT_EQ(shipment(), "");
    // The colleague holds the lock, so it is released in his session before the test goes back to
    // its own.
    database::use_client_session(colleague);
    ZRTUnlock(DBOR::code, order.number());
    database::use_client_session(own);

    // The note is known by now and nothing is stored again, but this pass makes up for the missing
    // name.
    taken = take(file);
    EXPECT_EQ(std::tuple(taken.known, taken.all_in()), std::tuple(1, true)) << told();
    EXPECT_EQ(shipment(), "26TD000321");
    Piece rest = piece(1, "T-ALT", "", "000500");
    rest.date = "20260317";
    EXPECT_EQ(take(rest.at_places()).stored, 1) << told();
    // The older file comes once more and must not put its own name back over that of the later
    // shipment.
    take(file);
    EXPECT_EQ(shipment(), "26TD000500");
}

// ---- By customers' orders

class ShippedFromHisStock : public DistributorsGoods {
protected:
    // Unlike a Piece, one record carries a quantity, and the order is the customer's, by internal
    // number. Rows count in fives here too; place 0 writes a row 0, which no order has.
    static std::string row(const OrderOf<Selling>& order, int place, const std::string& article, int quantity,
        const std::string& note = "500", const std::string& shipment = "SPED-9")
    {
        return "A\tB\tC\t" + std::to_string(order.number()) + "\t" + std::to_string(5 * place)
            + "\t20260317\t" + note + "\t" + shipment + "\t" + article + "\t" + std::to_string(quantity)
            + "\n";
    }
    static std::string serial(
        const OrderOf<Selling>& order, const std::string& article, const std::string& number)
    {
        // The row is fixed at 00005, yet the numbers are found for sugar in row 3 too: order and
        // article decide. These records end with a bare \r.
        return "A\tB\tC\t" + std::to_string(order.number()) + "\t00005\t" + article + "\t" + number + "\r";
    }
    DeliveriesTaken take_rows(const std::string& text, const std::string& numbers = {})
    {
        distributor::SerialNumbers serials;
        // The numbers are read first, because find_orders hands them out to the lines as it builds
        // the notes.
        serials.read(numbers, Layout::tabs);
        const distributor::AgreedGoods goods;
        return store(
            distributor::find_orders(distributor::read_rows(text, Layout::tabs), Layout::tabs, serials),
            distributor::DistributorCustoms(goods));
    }
};

TEST_F(ShippedFromHisStock, rows_find_theirs_by_number_and_by_quantity)
{
    // Two rows of cups differ in quantity alone. The record for two cups has row 0, so its
    // quantity must lead it to the second of them.
    order = confirmed_order<Selling>(hotel, {{"TAZ", 1}, {"TAZ", 2}, {"ZUC", 2}});
    const std::string numbers = serial(order, "Z-ALT", "S1") + serial(order, "z-alt", "s2");
    const std::string file = row(order, 0, "T-ALT", 2, "500", "") + row(order, 3, "Z-ALT", 2);
    // Two sugars with one serial number between them: the whole note is refused, cups included.
    EXPECT_EQ(take_rows(file, serial(order, "Z-ALT", "S1")).refused, 1);
    EXPECT_TRUE(says("get_matricola err = -1")) << told();
    EXPECT_TRUE(says("ASSEGNATO NUMERO SPED.        N/D orni = " + std::to_string(order.number()))) << told();
    EXPECT_TRUE(documents().empty());

    EXPECT_EQ(take_rows(file, numbers).stored, 1) << told();
    ASSERT_EQ(documents().size(), 1u);
    EXPECT_EQ(documents()[0].rows[0][DBRI::order_row], 2);
    // The file wrote s2 for z-alt, both in small letters; the lot is S2.
    EXPECT_EQ(find_record(DBLO::by_article("ZUC", "S2"))[DBLO::unloaded], 1);
    EXPECT_EQ(take_rows(file, numbers).known, 1);
    expect_books_add_up();

    // An invoice would be confirmed without its entry
    order = confirmed_order<Selling>(
        hotel, {{"TAZ", 1}}, [](auto& made) { made.head.set(DBOR::evasion_type, "FT"); });
    // The goods are in order here; it is the order's evasion type that keeps the note out.
    EXPECT_EQ(take_rows(row(order, 1, "T-ALT", 1, "502")).refused, 1);
    EXPECT_TRUE(says("non si evade con un documento di trasporto")) << told();
}

// The firm has some in its own shop.
TEST_F(ShippedFromHisStock, the_rest_is_invoiced_less_what_was_paid_in_advance)
{
    ASSERT_GT(add_card(Record<DBAG::Stored>().set(DBAG::agent, "A1")), 0);
    const Document paid = confirmed(draft("FT", 10, hotel, {{"MAC", 3}}));
    confirmed_order<Selling>(town, {{"TAZ", 1}});  // the seed's has the number 1, too
    // Fifty cups with 610 paid in advance, 500 and 22% VAT. They leave by three notes of 10, 15
    // and 25.
    order = confirmed_order<Selling>(hotel, {{"TAZ", 50}}, [&](auto& sold) {
        using namespace DBOR::Advance;
        sold.head[DBOR::advance[0]]
            .set(document, paid.number())
            .set(number, paid.head[DBDF::number])
            .set(date, paid.head[DBDF::date])
            .set(taxable, euro(500))
            .set(vat_code, "22")
            .set(vat, euro(110));
    });
    const auto named = [&] { return find_record(DBOR::by_internal_number(order.number())); };
    // A copy of the bytes, to compare once the deliveries are made.
    const Record<DBOR::Advance::Stored> before(named()[DBOR::advance[0]].bytes());

    RowSheet sheet(DBDF::code);
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    ASSERT_EQ(sheet.choose(DBDF::date, march(16)), 0);
    ASSERT_EQ(sheet.type(DBDF::party, hotel), 0);
    // Choosing the order fills the sheet with its rows, whose quantity is then cut to the ten from
    // the shop.
    ASSERT_EQ(sheet.choose(DBDF::FM01::BOND, order.head[DBOR::number]), 0);
    ASSERT_EQ(sheet.type(DBDF::agent, "A1"), 0);
    for (Row& row : sheet.fields().rows())
        if (row[DBRI::article] == "TAZ") {
            ASSERT_EQ(RowSheet::enter(row, DBRI::quantity, rules::RowQuantity(10)), 0);
        }
    Document by_hand;
    ASSERT_GE(read_card(sheet.save(), by_hand), 0);
    ASSERT_EQ(confirm(by_hand), newly_confirmed);
    // A delivery made by hand has no shipment, so the order shows its number until the
    // distributor's notes replace it.
    EXPECT_EQ(named()[DBOR::web_reference], std::to_string(by_hand.head[DBDF::number]));
    ASSERT_EQ(take_rows(row(order, 1, "T-ALT", 15, "500")).stored, 1) << told();
    ASSERT_EQ(take_rows(row(order, 1, "T-ALT", 25, "501", "SPED-10")).stored, 1) << told();
    EXPECT_EQ(named()[DBOR::web_reference], "SPED-10");
    // An empty first advance would take the delivery's number. This one holds money paid and must
    // stay the same to the byte.
    EXPECT_TRUE(std::ranges::equal(named()[DBOR::advance[0]].bytes(), before.bytes()));

    Dec to_pay;
    for (const Document& note : documents()) {
        // The advance invoice is among the documents as well and must not be invoiced again.
        if (kind_of(note.head) != rules::DocumentKind::delivery_note)
            continue;
        to_pay = to_pay + invoiced({note}).at(0).invoice.head[DBDF::total].euro;
    }
    // With the 610 paid in advance this makes 1,372.50, which is 1,125 and 22% VAT. The advance is
    // thus taken off once over the three invoices, not once for each.
    EXPECT_EQ(to_pay, "762,5"_d);
}

TEST_F(ShippedFromHisStock, the_fixed_layout_has_its_own_type_deposit_and_codes)
{
    change(DBMG::by_code("ZUC"), [](auto& card) { card.set(DBMG::service_code, "HIS-CODE"); });
    order = confirmed_order<Selling>(hotel, {{"ZUC", 1}});
    std::string line(196, ' ');
    const auto put = [&](std::size_t at, const std::string& text) { line.replace(at, text.size(), text); };
    put(15, std::to_string(order.number()));
    put(55, "SPED-10");
    put(65, "20260317");
    put(76, "501");
    put(122, "0005");
    put(135, "his-code");
    put(170, "00000001");
    // Comes after the puts, which count in bytes: the row, the article and the quantity behind it
    // move on by one byte but keep their place in letters.
    line.replace(90, 5, "Caffè");  // a letter takes a place, however many bytes it has
    const std::string long_serial(30, '9');
    std::string number(97, ' ');
    // The serial number fills its 30 places up to the very end of the record, 67 and 30 making 97.
    // The accent again goes in last.
    number.replace(36, 3, "501")
        .replace(52, 8, "his-code")
        .replace(67, 30, long_serial)
        .replace(0, 5, "Caffè");
    const std::string notes = file("XBOLCTOTLV.20260317.1200.txt", line + "\r\n");
    // The name of the second file is derived from the first. With tabs the date and time carry
    // over, at fixed places the code TLV goes in, and a name of another form gives none.
    EXPECT_EQ(distributor::serials_file("XBOLCTOTLV.20260317.1200.txt", Layout::fixed, "TLV"),
        "XBOLCTOTLV.MATCTOTLV.TLV.txt");
    EXPECT_EQ(distributor::serials_file("0123456789ABCDEF", Layout::fixed, "TLV"), "");
    EXPECT_EQ(distributor::serials_file("BOL_20260317_1200.txt", Layout::tabs, "TLV"),
        "MATRICOLE_20260317_1200.txt");

    distributor::SerialNumbers serials;
    serials.read(number, Layout::fixed);
    const DeliveryFile found = distributor::find_orders(
        distributor::read_rows(contents_of(notes), Layout::fixed), Layout::fixed, serials);
    ASSERT_EQ(found.notes.size(), 1u);
    EXPECT_EQ(found.notes[0].lines[0].serials, std::vector {long_serial});
    // The file's 0005 is row 1, as rows count in fives.
    EXPECT_EQ(found.notes[0].lines[0].row, 1);

    Record<TBTD::Stored> type = find_record(TBTD::by_code("DT"));
    // This layout's deliveries get type 55, so there must be one: the card of DT is stored again
    // under that code.
    ASSERT_GT(store_record(type.set(TBTD::TDCD, "55"), 0), 0);
    const distributor::AgreedGoods goods;
    ASSERT_EQ(store(found, distributor::CustomerCustoms(goods, Layout::fixed)).stored, 1) << told();
    const Document made = documents().back();
    // Type 55 and deposit 03, joined to compare both at once.
    EXPECT_EQ(made.head[DBDF::type] + made.head[DBDF::from_deposit], "5503");
    expect_books_add_up();
}

TEST_F(DistributorsGoods, take_no_harm_from_a_damaged_file)
{
    order_both({{"TAZ", 2}, {"ZUC", 1}});
    const std::string sound = piece(1, "T-ALT").at_places() + piece(2, "Z-ALT", "S1").at_places();
    // A fixed seed, so that a failure comes back on the next run.
    std::mt19937 dice(7);
    for (int i = 0; i < 2000; ++i) {
        // Each round damages the sound text anew, so the damage doesn't pile up.
        const std::string file = damaged(sound, dice);
        const distributor::AgreedGoods goods;
        DeliveryFile found;
        ASSERT_GE(distributor::find_purchases(
                      distributor::read_pieces(file, i % 2 ? Layout::fixed : Layout::tabs), goods, found),
            0);
        for (const DeliveryNote& note : found.notes) {
            const MatchedNote matched = match(note, distributor::PurchaseCustoms(goods));
            // A note must end with an error or with a document. One that had neither would vanish
            // without a word.
            EXPECT_TRUE(matched.errors > 0 || matched.document);
        }
    }
    // Matching alone writes no document, so the order stays open through all the rounds.
    EXPECT_TRUE(documents().empty());
    expect_books_add_up();
}

TEST_F(ShippedFromHisStock, rows_take_no_harm_from_a_damaged_file)
{
    order = confirmed_order<Selling>(hotel, {{"TAZ", 2}, {"ZUC", 1}});
    const std::string sound = row(order, 1, "T-ALT", 2) + row(order, 2, "Z-ALT", 1);
    const distributor::AgreedGoods goods;
    std::mt19937 dice(7);
    for (int i = 0; i < 2000; ++i) {
        distributor::SerialNumbers serials;
        // The serial numbers stay sound; the damage is to the rows alone.
        serials.read(serial(order, "Z-ALT", "S1"), Layout::tabs);
        // The text has tabs, so one round in eight reads it by the wrong layout.
        const Layout layout = i % 8 ? Layout::tabs : Layout::fixed;
        const DeliveryFile found
            = distributor::find_orders(distributor::read_rows(damaged(sound, dice), layout), layout, serials);
        for (const DeliveryNote& note : found.notes) {
            const MatchedNote matched = match(note, distributor::CustomerCustoms(goods, layout));
            EXPECT_TRUE(matched.errors > 0 || matched.document);
        }
    }
}

}
}
