// Movements, orders, documents and lots in the exported books.
#include "norvo/session/firm_settings.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/trade.h"
#include "records/DBML.h"
#include "records/DBRT.h"
#include "records/TBAI.h"
#include "records/TBCM.h"
#include "records/TBPG.h"
#include "tests/exchange/books_fixture.h"
#include "tests/firm/clerk.h"

namespace norvo {

using rules::Dec;

// Works on the "counter" data with lots switched on for loads and unloads. Tests share
// Clerk(0).today as their date, so cards, documents and the dates in the status agree.
class BooksOfTrade : public Books {
protected:
    BooksOfTrade()
        : Books("counter")
    {
        const DayNumber first_day = Clerk(0).today;
        company_status().set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
        company_status().set(SYST::LGID, first_day).set(SYST::SLGD, first_day);
        // company_status() was changed in place above, and this writes it out. EXPECT is used
        // because ASSERT returns from the function, which a constructor doesn't allow.
        EXPECT_GE(ZRTWrite_Systatus(zrt_udp.status), 0);
    }
    // Done here and not at the end of the test that turns it on, so that a failed ASSERT there
    // cannot leave the option on for later tests.
    ~BooksOfTrade() override { turn(program_option::reseller, false); }

    // Checks that the card gets the number asked for, as the tests then use it to refer to the
    // lot. Lots must therefore be added in order from 1.
    static void add_lot(int number, std::string_view article)
    {
        Record<DBLO::Stored> lot;
        ASSERT_EQ(
            add_card(lot.set(DBLO::article, article).set(DBLO::lot, "L" + std::to_string(number))), number);
    }
    // Stores an unload of one row. A movement and row of 0 tie it to no goods movement, and a
    // negative quantity puts goods back.
    static void take_from_lot(std::int32_t lot, int quantity, std::int32_t movement, int row)
    {
        WholeCard<DBML::Stored, DBRT::Stored> card;
        card.head.set(DBML::kind, DBML::unload).set(DBML::date, Clerk(0).today);
        card.rows.emplace_back().set(DBRT::lot, lot).set(DBRT::quantity, quantity);
        card.rows[0].set(DBRT::movement, movement).set(DBRT::movement_row, row);
        ASSERT_GT(add_card(card), 0);
    }
};

// From the files alone: what came in less what went out.
static constexpr const char* stock_of_articles = R"(
    WITH moved AS (
        SELECT code_Articolo AS article, QuantitaFiscale * (1 - 2 * val_TipoMovimento) AS quantity
        FROM QX_CaricoScarico movement JOIN "QX_CaricoScarico/@rows" row ON row.head = movement.id
        WHERE val_TipoMovimento < 2
        UNION ALL
        SELECT code_Articolo, QtaFiscale * iif(val_TipoCausale < 4, 1, -1)
        FROM QX_DocumentiFiscali document JOIN "QX_DocumentiFiscali/@rows" row ON row.head = document.id
        JOIN QX_CausaliMagazzino ON Codice = code_CausaleMagazzino
        WHERE NumIntCaricoScarico <> 0)
    SELECT article, CAST(sum(quantity) AS INTEGER) FROM moved WHERE article <> '#' GROUP BY article)";

// Lots move in three places: on their own, below the rows of goods movements and below the rows of
// documents. Nothing may be exported in two of them, or UNION ALL would count it twice. The factor
// 1 - 2 * type makes 0 a plus and 1 a minus. The LEFT JOIN with total() gives 0 for a lot that
// never moved, where sum() would give null.
static constexpr const char* stock_of_lots = R"(
    WITH moved AS (
        SELECT code_Lotto AS lot, Quantita * (1 - 2 * val_TipoMovimento) AS quantity
        FROM QX_MovimentiLotti movement JOIN "QX_MovimentiLotti/@rows" row ON row.head = movement.id
        UNION ALL
        SELECT code_Lotto, lot.Quantita * (1 - 2 * val_TipoMovimento)
        FROM QX_CaricoScarico movement JOIN "QX_CaricoScarico/@rows" row ON row.head = movement.id
        JOIN "QX_CaricoScarico/@rows/@QX_RigheMovimentiLotti" lot ON lot.head = row.id
        UNION ALL
        SELECT code_Lotto, lot.Quantita * iif(val_TipoCausale < 4, 1, -1)
        FROM QX_DocumentiFiscali document JOIN "QX_DocumentiFiscali/@rows" row ON row.head = document.id
        JOIN "QX_DocumentiFiscali/@rows/@QX_RigheMovimentiLotti" lot ON lot.head = row.id
        JOIN QX_CausaliMagazzino ON Codice = code_CausaleMagazzino)
    SELECT Codice, CAST(total(quantity) AS INTEGER) FROM QX_Lotti LEFT JOIN moved ON lot = Codice
    GROUP BY Codice ORDER BY Codice)";

// Writes a row as receiver.ask() answers it, with the value cut to whole numbers like the CAST in
// the queries.
static std::string line(const auto& key, const Dec& value)
{
    std::ostringstream text;
    text << key << '|' << value.at(0).text() << '\n';
    return text.str();
}

TEST_F(BooksOfTrade, add_up_to_the_stock_of_the_firm)
{
    Clerk clerk(5);
    for (int deeds = 0; deeds < 400; ++deeds)
        ignore(clerk.do_anything(), "a refusal is an answer too");
    // Tied to no movement, so at least this unload has to come through QX_MovimentiLotti.
    take_from_lot(1, 4, 0, 0);
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.dangling(), "");

    std::string articles, lots;
    for (const auto& article : scan(DBMG::by_code()))
        if (const Dec stock = stock_in(article, {}); stock.sign() != 0)
            articles += line(article[DBMG::MGCD], stock);
    // Lots with nothing on hand are listed too, unlike articles, since the query starts from
    // QX_Lotti and keeps them all.
    for (const auto& lot : scan(DBLO::by_number()))
        lots += line(lot[DBLO::number], lot[DBLO::on_hand]);
    // ask() puts no line break after its last row, while line() ends each row with one.
    EXPECT_EQ(receiver.ask(stock_of_articles) + '\n', articles);
    EXPECT_EQ(receiver.ask(stock_of_lots) + '\n', lots);
}

TEST_F(BooksOfTrade, have_orders_with_their_worth)
{
    auto order = find_record(DBOR::by_internal_number(1));
    order.set(DBOR::stamps, {0, 2}).set(DBOR::transport, {0, 10}).set(DBOR::destination, "C00002");
    order.set(DBOR::remarks, "Nota").set(DBOR::telephone, "051");
    ASSERT_GE(store_record(order), 0);
    OrderOf<Buying> bought;
    bought.head.set(DBAQ::party, "F00004").set(DBAQ::date, Clerk(0).today).set(DBAQ::invoiced, "C00001");
    bought.rows.resize(2);
    // 5 at 12 make 60, and 22% VAT adds 13.20, which gives the 73.20 expected below. The "####"
    // row adds nothing to it and goes out as article "#" with its description.
    bought.rows[0].set(DBRA::article, "TAZ").set(DBRA::quantity, 5).set(DBRA::price, {0, 12});
    bought.rows[0].set(DBRA::vat_code, "22");
    bought.rows[1].set(DBRA::article, "####").set(DBRA::description, "Al mattino");
    ASSERT_GT(add_card(bought), 0);
    // For the customer's order, 1802.50 taxable and 302.95 VAT make the 2105.45. The deposit
    // stands on the side where goods leave for a sale and on the side where they enter for a
    // purchase.
    expect({{"SELECT val_Stato, val_Nazione, TotaleImponibile, TotaleIVA, TotaleDocumento, SpeseBolli, "
             "code_TitDepUscita, code_TitDepEntrata, Note, Ticket, Email FROM QX_OrdiniClienti",
                "1|107|1802.50|302.95|2105.45|2|0101||Nota|051|"},
        {"SELECT code_Articolo, code_RigheUnitaMisura, val_StatoRiga FROM \"QX_OrdiniClienti/@rows\"",
            "TAZ|CF|0\nZUC|CF|0"},
        {"SELECT val_Stato, TotaleDocumento, code_TitDepUscita, code_TitDepEntrata, code_ClienteConsDir FROM "
         "QX_OrdiniFornitori",
            "0|73.20||0101|"},
        {"SELECT code_Articolo, DescArticolo, code_RigheUnitaMisura FROM \"QX_OrdiniFornitori/@rows\"",
            "TAZ||CF\n#|Al mattino|PZ"}});
}

TEST_F(BooksOfTrade, have_an_order_with_nine_vat_codes_at_the_worth_of_eight)
{
    OrderOf<Buying> order;
    order.head.set(DBAQ::party, "F00004").set(DBAQ::date, Clerk(0).today);
    Dec worth;
    for (const auto& vat : scan(TBAI::by_code())) {
        if (order.rows.size() == 9)
            break;
        // Tested before the row is added, so the first eight rows count and the ninth is stored
        // but not summed. Each is worth 10 plus its VAT, a tenth of the rate: at 22% that is
        // 12.20.
        if (order.rows.size() < 8)
            worth = worth + Dec(10) + vat[TBAI::AIal].over(10, 2);
        order.rows.emplace_back().set(DBRA::article, "TAZ").set(DBRA::quantity, 1).set(DBRA::price, {0, 10});
        order.rows.back().set(DBRA::vat_code, vat[TBAI::AICD]);
    }
    // With fewer VAT codes in the data the order would never pass the limit and the test would
    // show nothing.
    ASSERT_EQ(order.rows.size(), 9u);
    ASSERT_GT(add_card(order), 0);
    std::string text = worth.at(2).text();
    // text() writes a decimal comma, the receiver's answer a point.
    std::ranges::replace(text, ',', '.');
    expect({{"SELECT TotaleDocumento FROM QX_OrdiniFornitori", text.c_str()}});

    // Now charges are taxed at a rate of their own, that of the ninth row. The 7 for transport
    // then falls under the code that is left out, so the total must not change.
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::charges_at_largest_taxable, false).set(SYST::charges_at_highest_rate, false);
    status.set(SYST::charges_at_own_rate).set(SYST::proposed_vat_rate, order.rows[8][DBRA::vat_code]);
    ASSERT_GE(store_record(status), 0);
    auto with_expenses = find_record(DBAQ::by_internal_number(order.number()));
    ASSERT_GE(store_record(with_expenses.set(DBAQ::transport, {0, 7}), with_expenses.id), 0);
    expect({{"SELECT TotaleDocumento FROM QX_OrdiniFornitori", text.c_str()}});
}

TEST_F(BooksOfTrade, name_each_damaged_record_once_that_orders_refer_to)
{
    // Stores the same order a second time, so that two orders refer to each record damaged below.
    OrderOf<Selling> again;
    ASSERT_EQ(read_card(find_record(DBOR::by_internal_number(1)).id, again), 0);
    ASSERT_GT(add_card(again), 0);
    damage({{DBCF::code, find_record(DBCF::by_code("C00001")).id},
        {TBPG::code, find_record(TBPG::by_code("RB3060")).id},
        {TBCM::code, find_record(TBCM::by_code("VEN")).id}});
    // Both orders keep their totals although their customer and payment terms cannot be read. Each
    // of those is named with 1, not 2, since records are counted and not the references to them.
    expect({{"SELECT TotaleDocumento FROM QX_OrdiniClienti", "2093.25\n2093.25"}});
    for (const char* const named : {"Clienti e fornitori (1)", "Condizioni di pagamento (1)"})
        EXPECT_NE(desk.said.back().find(named), std::string::npos) << desk.said.back();
}

TEST_F(BooksOfTrade, have_what_the_reseller_keeps_in_other_fields)
{
    turn(program_option::reseller, true);
    auto order = find_record(DBOR::by_internal_number(1));
    // With the reseller option the remarks go out as Email and more_reference as Note. Without it,
    // as in the test of orders above, the remarks are the Note and the telephone number is the
    // Ticket.
    order.set(DBOR::remarks, "a@b.it").set(DBOR::more_reference, "Piano 2").set(DBOR::contact, "Anna");
    order.set(DBOR::ticket, "T1").set(DBOR::review_passed, true);
    ASSERT_GE(store_record(order), 0);
    expect(
        {{"SELECT Note, Ticket, Email, Referente, DataMaxInstallazione, val_Sospeso, val_RichiestoCollaudo "
          "FROM QX_OrdiniClienti",
            "Piano 2|T1|a@b.it|Anna|0000-00-00|1|0"}});
}

TEST_F(BooksOfTrade, name_the_purchase_behind_an_order_and_no_advance_invoice)
{
    turn(program_option::nightly_books, true);
    Document paid = new_document("FT", Clerk(0).today);
    paid.head.set(DBDF::party, "C00001").set(DBDF::number, 7);
    ASSERT_GT(add_card(paid), 0);
    // The same number 7 is read in two ways. Without a date it names a purchase order and is
    // exported; with today's date it is the invoice stored above, and NumIntOrdForn stays 0.
    for (const auto& [invoice, purchase] : {std::pair {0, "7"}, {paid.number(), "0"}}) {
        auto order = find_record(DBOR::by_internal_number(1));
        order[DBOR::advance[1]]
            .set(DBOR::Advance::number, 7)
            .set(DBOR::Advance::date, invoice == 0 ? DayNumber() : Clerk(0).today);
        ASSERT_GE(store_record(order), 0);
        expect({{"SELECT NumIntOrdForn FROM QX_OrdiniClienti", purchase}});
    }
    // The destructor resets only the reseller option, so this one is turned off here.
    turn(program_option::nightly_books, false);
}

TEST_F(BooksOfTrade, have_documents_with_the_lots_of_their_rows_and_their_instalments)
{
    for (const int lot : {1, 2})
        add_lot(lot, "ZUC");
    // Opens the previous year, to which the document is assigned below; it therefore comes out
    // with year 00000001.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open)), 0);
    ASSERT_GT(store_record(Record<TBPG::Stored>().set(TBPG::CPCD, "RATE").set(TBPG::CPTI, 2), 0), 0);
    Document note = new_document("DT", Clerk(0).today);
    note.head.set(DBDF::party, "C00001").set(DBDF::payment, "RATE").set(DBDF::to_invoice, true);
    note.head.set(DBDF::confirmed).set(DBDF::previous_year);
    note.head[DBDF::instalment[0]]
        .set(DBDF::Instalment::date, Clerk(0).today)
        .set(DBDF::Instalment::amount, {0, 7});
    for (const char* article : {"TAZ", "#", "ZUC"})
        note.rows.emplace_back().set(DBRI::article, article).set(DBRI::quantity, 3);
    // The first row finds its order and gets 1:1, while order 99 comes out as an empty reference.
    note.rows[0].set(DBRI::order, 1).set(DBRI::order_row, 1);
    note.rows[2].set(DBRI::order, 99).set(DBRI::order_row, 1);
    ASSERT_GT(add_card(note), 0);
    // Storing the document has also made a goods movement, and lots are tied to that movement
    // rather than to the document.
    const std::int32_t movement = find_record(DBMV::by_document(note.number()))[DBMV::number];
    // Movement row 2 is the ZUC row, though it stands third in the document, so lot 2 must appear
    // below ZUC.
    take_from_lot(2, 3, movement, 2);
    take_from_lot(2, -3, movement, 0);  // as if it only changed its deposit
    // Without a movement this is the only one of the three that goes to QX_MovimentiLotti. The
    // unload of -3 names a movement but no row, and shows up in neither place.
    take_from_lot(1, 4, 0, 0);
    expect({{"SELECT NumIntCaricoScarico > 0, val_StatoDocumento, FlagsStato, code_Esercizio, "
             "code_TitDepUscita, "
             "code_TitDepEntrata FROM QX_DocumentiFiscali",
                "1|1|16777219|00000001|0101|"},
        {"SELECT code_Articolo, code_RigheUnitaMisura, code_RigaOrdineCliente, code_Lotto, lot.Quantita FROM "
         "\"QX_DocumentiFiscali/@rows\" row LEFT JOIN \"QX_DocumentiFiscali/@rows/@QX_RigheMovimentiLotti\" "
         "lot "
         "ON lot.head = row.id",
            "TAZ|CF|1:1|null|null\n#|PZ||null|null\nZUC|CF||2|3"},
        {"SELECT NumeroRiga, Data, Importo FROM \"QX_DocumentiFiscali/@QX_ScadenzeDocFiscali\"",
            "1|2026-03-10|7"},
        {"SELECT code_Lotto, Quantita FROM \"QX_MovimentiLotti/@rows\"", "1|4"},
        {"SELECT count(*) FROM QX_CaricoScarico", "1"}});
}

TEST_F(BooksOfTrade, have_lots_once_that_an_opening_stock_takes_off_and_loads)
{
    for (const int lot : {1, 2})
        add_lot(lot, "ZUC");
    const std::int32_t movement = find_record(DBRM::by_article("ZUC"))[DBRM::head];
    WholeCard<DBML::Stored, DBRT::Stored> opening;
    opening.head.set(DBML::kind, DBML::load).set(DBML::date, Clerk(0).today);
    // One card is split by its rows: the -60 has no movement and goes to QX_MovimentiLotti, while
    // the 5 names a movement row and goes below it in QX_CaricoScarico.
    opening.rows.emplace_back().set(DBRT::lot, 1).set(DBRT::quantity, -60);
    opening.rows.emplace_back().set(DBRT::lot, 2).set(DBRT::quantity, 5);
    opening.rows[1].set(DBRT::movement, movement).set(DBRT::movement_row, 1);
    ASSERT_GT(add_card(opening), 0);
    expect({{"SELECT code_Lotto, Quantita FROM \"QX_MovimentiLotti/@rows\"", "1|-60"},
        {"SELECT code_Lotto, Quantita FROM \"QX_CaricoScarico/@rows/@QX_RigheMovimentiLotti\"", "2|5"}});
}

TEST_F(BooksOfTrade, leave_out_the_lots_that_the_reseller_has_sent_before)
{
    for (const int lot : {1, 2, 3})
        add_lot(lot, lot == 3 ? "#" : "ZUC");
    take_from_lot(2, 1, 0, 0);
    // Must come before firm_settings_file() is called, so that the settings are written to and
    // read from the scratch folder. The temporary stream closes at the end of its statement,
    // before the dump starts.
    setenv("XDG_DATA_HOME", scratch.folder.c_str(), 1);
    std::ofstream(firm_settings_file()) << "esporta.primo-lotto = 2\n";
    const Result dumped = dump_data_in_json(books::Export::Lots::of_reseller, DatedBy::day);
    // Comes before the ASSERT, which would otherwise leave the variable set for later tests when
    // the dump fails.
    unsetenv("XDG_DATA_HOME");
    ASSERT_EQ(dumped, 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    // Lot 1 lies before the first lot in the settings, and lot 3 belongs to the article "#", so
    // only 2 remains. The unload of lot 2 isn't sent either, as the reseller's export has no file
    // of lot movements.
    EXPECT_EQ(receiver.ask("SELECT Codice FROM QX_Lotti"), "2");
    EXPECT_TRUE(files_of(receiver, "QX_MovimentiLotti").empty());
}

}
