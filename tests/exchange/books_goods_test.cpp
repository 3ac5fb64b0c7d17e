// Articles, customers and suppliers, prices, inventories and our banks in the exported books.
#include "norvo/session/program_options.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"
#include "records/DBIN.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBMX.h"
#include "records/DBOR.h"
#include "records/DBRM.h"
#include "rules/nations.h"
#include "tests/exchange/books_fixture.h"
#include "tests/exchange/full_disk.h"

namespace norvo {

using rules::Dec;

// Stores records of goods and parties, exports the books and asks the result with SQL, so a test
// tells what went out by comparing text: columns divided by |, rows by a line break. The helpers
// build records in memory, store them and move between companies. Whatever should appear in the
// books, records and settings alike, must be in place before a test calls expect or dump.
class BooksOfGoods : public Books {
protected:
    // Done here and not at the end of a test, because a failed ASSERT leaves the test body early
    // and the option could then stay on for the tests that follow in the same process.
    ~BooksOfGoods() override { turn(program_option::reseller, false); }

    // The article is only built here, not stored, so a test can set or replace fields before it
    // calls add.
    static Record<DBMG::Stored> article(
        std::string_view code, std::string_view unit = "PZ", std::string_view second = {}, Dec conversion = 0)
    {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::kind, DBMG::normal).set(DBMG::unit, unit);
        return article.set(DBMG::second_unit, second).set(DBMG::conversion, conversion);
    }
    static std::int32_t add(const auto& record)
    {
        // EXPECT and not ASSERT, because a function that returns a value can't hold an ASSERT.
        // After a failure the caller still gets the number and goes on with one that isn't
        // positive.
        const Result number = store_record(record, 0);
        EXPECT_GT(number, 0);
        return number;
    }
    // Companies count from 1 in the call and from 0 in zrt_udp, so enter(2) stores 1 there. Both
    // are set before the user data are renewed. A failed ASSERT leaves only this function, not the
    // test that called it.
    static void enter(int company)
    {
        ASSERT_GE(ZRTClientSetCurrentAzienda(company), 0);
        zrt_udp.company = company - 1;
        ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }
    // Adds the bit to the present status, so the other settings of the company stay as they are.
    void separate(const Bit<SYST::Stored>& archives)
    {
        ASSERT_GE(ZRTWrite_Systatus(company_status().set(archives)), 0);
        ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    }
};

// Units are told apart by their codes in capitals and by the conversion: A1 with cf, pz and 10
// shares CF with A2, which has 10.00, and the description keeps the cf of A1. A3 converts by 12
// and needs a unit of its own, CF0.
TEST_F(BooksOfGoods, have_the_units_that_articles_count_in)
{
    add(article("A1", "cf", "pz", 10).set(DBMG::producer, "F00004"));
    add(article("A2", "CF", "PZ", Dec(1000, 2)));
    add(article("A3", "CF", "PZ", 12).set(DBMG::producer, "F99999"));
    // A second unit equal to the first is dropped together with its 3, so CF1 has a single row. It
    // is still a unit apart from CF and CF0, which have two.
    add(article("A4", "CF", "CF", 3));
    // An article without a unit goes out in PZ. So does the kit below, although KG was typed for
    // it, and no unit KG appears.
    add(article("A5", ""));
    add(article("A6", "KG").set(DBMG::kind, DBMG::kit));
    expect(
        {{"SELECT Codice, tra_Descrizione, Abbreviazione, CoefficienteConversione, val_UnitaMisFiscale FROM "
          "QX_UnitaMisura unit JOIN \"QX_UnitaMisura/@rows\" row ON row.head = unit.id",
             "CF|cf|CF|1|1\nCF|cf|PZ|10|0\nCF0|CF|CF|1|1\nCF0|CF|PZ|12|0\nCF1|CF|CF|1|1"},
            {"SELECT Codice, code_UnitaMisura FROM QX_Articoli",
                "A1|CF\nA2|CF\nA3|CF0\nA4|CF1\nA5|PZ\nA6|PZ\n#|PZ"},
            {"SELECT Codice, RagioneSociale FROM QX_Produttori", "F00004|Ingrosso Padano"}});
}

TEST_F(BooksOfGoods, have_every_byte_of_the_units_on_one_line_each)
{
    add(article("A1", "cf", "pz", 10));
    add(article("A2", "KG"));
    ASSERT_EQ(dump(), 0) << desk.said.back();
    // at(0) throws if no file was written for the table, which fails the test here.
    const std::string text
        = contents_of(folder() + "/" + files_of(BooksReceiver(folder()), "QX_UnitaMisura").at(0));
    // Compares from the first record to the end of the file, blanks included. A typed factor goes
    // out in quotes, "10", while the 1 of the unit itself has none.
    EXPECT_EQ(text.substr(text.find("\t\t\t[ 1")),
        "\t\t\t[ 1, \"CF\", \"cf\", [ [ \"CF\", 1, 1] , [ \"PZ\", \"10\", 0] ]  ],\n"
        "\t\t\t[ 2, \"KG\", \"KG\", [ [ \"KG\", 1, 1] ] ]\n\t\t]\n\t}\n}\n");
}

TEST_F(BooksOfGoods, have_articles_of_each_kind_with_their_warehouses_and_parts)
{
    auto bought = article("A1").set(DBMG::minimum_stock, 2).set(DBMG::maximum_stock, 9);
    // The current supplier counts from 1, the places below from 0: 3 means place 2, with SUO2 and
    // a price of 9.
    bought.set(DBMG::current_supplier, 3).set(DBMG::leader, "A9");
    for (const int place : {0, 2})
        bought[DBMG::supplier[static_cast<std::size_t>(place)]]
            .set(DBMG::Supplier::own_code, "SUO" + std::to_string(place))
            .set(DBMG::Supplier::price, {0, 7 + place});
    add(bought);
    // Supplier 4 has no data, so the export takes those of the first place, SUO0 and 7.
    add(bought.set(DBMG::MGCD, "A2").set(DBMG::current_supplier, 4));
    add(article("A3", "").set(DBMG::kind, DBMG::associated).set(DBMG::leader, "A1"));
    WholeCard<DBMG::Stored, DBMX::Stored> kit;
    kit.head = article("K1", "").set(DBMG::kind, DBMG::kit);
    // Two of these four rows go out: A4 is deleted before the export, and the second A1 repeats
    // the first. The numbers of the rows left have no gap.
    for (const char* const part : {"A1", "A2", "A4", "A1"})
        kit.rows.emplace_back().set(DBMX::article, part).set(DBMX::quantity, 5).set(DBMX::price, {0, 3});
    add(article("A4"));
    ASSERT_GT(add_card(kit), 0);
    ASSERT_GE(ZRTDeleteRecordFromRecID(DBMG::code, find_record(DBMG::by_code("A4")).id), 0);
    // A second warehouse beside 01. The limits 2 and 9 of the article are repeated for both.
    add(Record<TBMA::Stored>().set(TBMA::MACD, "07"));
    expect({{"SELECT Codice, val_Tipo, code_CodicePrimario, CodiceCapoGruppo, PrezzoAcquisto, "
             "CodiceArticoloFornitore FROM QX_Articoli",
                "A1|0||A9|9|SUO2\nA2|0||A9|7|SUO0\nA3|1|A1|A1|0|\nK1|2|||0|\n#|4||||"},
        {"SELECT code_Magazzino, QuantitaMinima, QuantitaMassima, code_Azienda FROM "
         "\"QX_Articoli/@QX_DatiArticoliMagazzino\" LIMIT 2",
            "01|2|9|00000001\n07|2|9|00000001"},
        {"SELECT NumeroRiga, code_Articolo, code_RigheUnitaMisura, Quantita, PrezzoUnitario FROM "
         "\"QX_Articoli/@QX_PartiArticoli\"",
            "1|A1|PZ|5|3\n2|A2|PZ|5|3"}});
}

// The receiver has the Union's countries alone: 28 is any other.
TEST_F(BooksOfGoods, tell_where_articles_were_made)
{
    // The empty code stands for an article without a country, which goes out as 28 just like CN.
    for (const auto& [code, nation] : {std::pair {"A1", "IT"}, {"A2", "DE"}, {"A3", "CN"}, {"A4", ""}})
        add(article(code).set(DBMG::origin_country, rules::nation_with_code(nation)));
    expect({{"SELECT Codice, val_CodiceISOPaese FROM QX_Articoli WHERE Codice <> '#'",
        "A1|12\nA2|8\nA3|28\nA4|28"}});
}

TEST_F(BooksOfGoods, have_the_article_for_descriptions_behind_512_others)
{
    // These fill the first file to its end, so the article # has to open a second one.
    for (int i = 0; i < 512; ++i)
        add(article(std::to_string(1000 + i)));
    ASSERT_EQ(dump(), 0);
    const BooksReceiver receiver(folder());
    const std::vector<std::string> files = files_of(receiver, "QX_Articoli");
    ASSERT_EQ(files.size(), 2u);
    const std::string last = contents_of(folder() + '/' + files[1]);
    std::string blanks;
    // Columns 8 to 69 are 62 empty strings. A column added to the table or taken from it moves
    // these bounds.
    for (int column = 8; column <= 69; ++column)
        blanks += "\"\", ";
    // Records are numbered from 1 again in the second file, which is why # is looked for as record
    // 1.
    EXPECT_EQ(last.substr(last.find("\t\t\t[ 1")),
        "\t\t\t[ 1, 4, \"#\", \"Descrizione libera\", \"\", \"\", \"PZ\", " + blanks
            + "null, \"\", [ ],\n[ ]\n]\n\t\t]\n\t}\n}\n");
}

// The same code is another article in each company.
TEST_F(BooksOfGoods, count_a_companys_goods_in_the_units_of_its_own_articles)
{
    // Comes before the articles are stored, since it is what lets A1 stand in PZ for one company
    // and in KG for the other.
    separate(SYST::own_articles);
    add_company("DEMO2", "Beta S.p.A.");
    add(article("A1", "PZ"));
    enter(2);
    add(article("A1", "KG"));
    const std::int32_t movement = add(Record<DBMV::Stored>());
    add(Record<DBRM::Stored>().set(DBRM::head, movement).set(DBRM::article, "A1").set(DBRM::unit, "KG"));
    // The export starts from company 1, whose A1 counts in PZ. The row keeps KG only if its
    // article is looked up in company 2. The article # goes out once for each company and belongs
    // to neither.
    enter(1);
    expect({{"SELECT code_RigheUnitaMisura FROM \"QX_CaricoScarico/@rows\"", "KG"},
        {"SELECT Codice, code_UnitaMisura, code_Azienda FROM QX_Articoli",
            "A1|PZ|00000001\n#|PZ|null\nA1|KG|DEMO2\n#|PZ|null"}});
}

TEST_F(BooksOfGoods, keep_the_marks_to_themselves_that_only_our_movements_have)
{
    add(article("A1"));
    const std::int32_t movement = add(Record<DBMV::Stored>());
    Record<DBRM::Stored> row;
    // Four marks are set on this row, but FlagsStato comes out as the single bit 32.
    row.set(DBRM::head, movement).set(DBRM::article, "A1").set(DBRM::goods_of_others);
    add(row.set(DBRM::typed_before_order).set(DBRM::completes_order).set(DBRM::costs_as_ordered));
    expect({{"SELECT FlagsStato FROM \"QX_CaricoScarico/@rows\"", "32"}});
}

static Record<DBCF::Stored> party(std::string_view code)
{
    Record<DBCF::Stored> party;
    // The code serves as the name too, so RagioneSociale shows from which party an address was
    // taken.
    return party.set(DBCF::CFCD, code).set(DBCF::CFDE, code).set(DBCF::CFNA, 0);
}

TEST_F(BooksOfGoods, have_parties_with_their_addresses_and_contacts)
{
    // Regions go out one lower, 5 as 4 and 2 as 1, and as 20 where none was set. The 7 in summary
    // doesn't show: SottRiepilogativo is 1 for both customers and 2 for the supplier.
    auto customer = party("C00010").set(DBCF::CFRE, 5).set(DBCF::CFli, 3).set(DBCF::summary, 7);
    customer.set(DBCF::CFbz, "BANCA").set(DBCF::CF1a, "Deposito").set(DBCF::CF1b, "Nord");
    customer.set(DBCF::CF1c, "Via Uno").set(DBCF::CF2a, "Negozio").set(DBCF::CF2d, "Parma");
    add(customer.set(DBCF::CFrt, "051 1"));
    add(party("C00011")
            .set(DBCF::CFin, "Via Undici")
            .set(DBCF::CFRE, 2)
            .set(DBCF::CFNA, rules::nation_with_code("NO")));
    add(party("F00010").set(DBCF::summary, 7).set(DBCF::CFrn, "Anna"));
    Record<DBOR::Stored> order;
    // A destination other than the party itself becomes one more address of the party. C00011
    // follows the two addresses of the card as number 3, with its own region and nation.
    add(order.set(DBOR::internal_number, 1).set(DBOR::party, "C00010").set(DBOR::destination, "C00011"));
    expect({{"SELECT Tipo, Codice, val_Regione, code_Listino, code_Valuta, SottRiepilogativo, "
             "val_Nazione FROM QX_ClientiFornitori WHERE Codice LIKE '%0001_'",
                "1|C00010|4|00000003|EUR|1|107\n1|C00011|1||EUR|1|164\n2|F00010|20||EUR|2|107"},
        {"SELECT code_BancaAzienda, row.code_Azienda FROM QX_ClientiFornitori party JOIN "
         "\"QX_ClientiFornitori/@QX_DatiCliForAzienda\" row ON row.head = party.id WHERE Codice = 'C00010'",
            "BANCA|00000001"},
        {"SELECT code_ClienteFornitore, val_TipoIndirizzo, Codice, RagioneSociale, Indirizzo, Localita, "
         "val_Regione, val_Nazione, RifAggiuntivo3, code_Azienda FROM QX_Indirizzi",
            "C00010|1|00000001|Deposito Nord|Via Uno||4|107||null\n"
            "C00010|2|00000002|Negozio||Parma|4|107||null\n"
            "C00010|3|00000003|C00011|Via Undici||1|164||null"},
        {"SELECT Codice, Contatto, TelefonoContatto, NumeroRiga, code_Azienda FROM QX_Contatti",
            "C00010||051 1|1|null\nF00010|Anna||1|null"}});
}

TEST_F(BooksOfGoods, have_the_persons_whom_the_reseller_keeps_as_customers)
{
    turn(program_option::reseller, true);
    // With the option on, C#0001 gives a contact and no address. The name comes from CF1b and the
    // telephone from CFte, so neither the "no" in CFrt nor the second address may appear.
    auto person = party("C#0001").set(DBCF::CF1a, "Ufficio").set(DBCF::CF1b, "Anna").set(DBCF::CF2a, "x");
    add(person.set(DBCF::CFte, "051 2").set(DBCF::CFrt, "no"));
    add(party("C00010").set(DBCF::CF1a, "Deposito").set(DBCF::CFCA, "ALT").set(DBCF::CFwb, true));
    expect(
        {{"SELECT code_ClienteFornitore, RifAggiuntivo2, RifAggiuntivo3 FROM QX_Indirizzi", "C00010|ALT|SI"},
            {"SELECT Codice, Contatto, TelefonoContatto, RifAggiuntivo1, RifAggiuntivo2 FROM QX_Contatti",
                "C#0001|Anna|051 2|Ufficio|"}});
}

TEST_F(BooksOfGoods, have_prices_inventories_and_the_coordinates_of_our_banks)
{
    const std::int32_t number = add(article("A1").set(DBMG::category, "CAT1"));
    // No article has number + 1, so the second price must be left out.
    for (const std::int32_t priced : {number, number + 1})
        add(Record<DBLP::Stored>()
                .set(DBLP::price_list, 12)
                .set(DBLP::article, priced)
                .set(DBLP::price, {0, Dec(1950, 2)}));
    Record<DBIN::Stored> inventory;
    // The category is taken from the article, CAT1, and not from the inventory, where it says
    // GONE.
    inventory.set(DBIN::article, "A1").set(DBIN::category, "GONE");
    // Places count from the first inventory year, 2024, so place 1 is 2025. The year left empty
    // still goes out, with zeros.
    inventory[DBIN::years[1]].set(DBIN::Year::left, 8).set(DBIN::Year::last_cost, {0, 4});
    add(inventory);
    ASSERT_GE(
        ZRTWrite_Systatus(
            company_status().set(SYST::first_inventory_year, 2024).set(SYST::last_inventory_year, 2025)),
        0);
    add(Record<DBBA::Stored>()
            .set(DBBA::BACD, "X1")
            .set(DBBA::BAPI, "IT")
            .set(DBBA::BAAB, "05428")
            .set(DBBA::BACA, "11101"));
    // The IBAN is put together from both records: IT, 60, X, 05428, 11101 and the account filled
    // up with zeros to twelve digits, 000000123456.
    add(Record<DBBZ::Stored>()
            .set(DBBZ::BZCD, "OURS")
            .set(DBBZ::BZBA, "X1")
            .set(DBBZ::BZCI, "X")
            .set(DBBZ::BZCH, "60")
            .set(DBBZ::BZCC, "123456"));
    // Its bank X2 isn't stored, so the account goes out with an empty IBAN.
    add(Record<DBBZ::Stored>().set(DBBZ::BZCD, "GONE").set(DBBZ::BZBA, "X2").set(DBBZ::BZCC, "123456"));
    expect({{"SELECT code_Listino, code_Articolo, Prezzo, code_Azienda FROM QX_Prezzi",
                "00000012|A1|19.50|null"},
        {"SELECT Codice, code_CategoriaMerceologica, NumeroRiga, Anno, QtaRimanenza, ValoreUnitUltimoCosto "
         "FROM "
         "QX_DatiInventario card JOIN \"QX_DatiInventario/@rows\" row ON row.head = card.id",
            "A1|CAT1|1|2024|0|0\nA1|CAT1|2|2025|8|4"},
        {"SELECT Codice, IBAN FROM QX_BancheAzienda WHERE Codice IN ('OURS', 'GONE') ORDER BY Codice",
            "GONE|\nOURS|IT60X0542811101000000123456"}});
}

}
