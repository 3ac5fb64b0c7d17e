/*
 * Tests the export of the books from both ends: cards are stored through the database calls,
 * dump() writes them to a folder of JSON files with a tables.map index, and BooksReceiver reads
 * that folder back so that SQL queries can check it. The helpers write to whichever company is
 * current, so a test switches company before it adds cards. Later tests disturb the run with a
 * full disk, a stop, a kill, a missing right or damaged records. The last ones call the digest,
 * instalment and country conversions directly, without the fixture.
 */
#include "common/errors.h"
#include "kt4/base/date.h"
#include "norvo/exchange/books/country_numbers.h"
#include "norvo/exchange/books/digest.h"
#include "norvo/exchange/books/tables.h"
#include "records/DBAC.h"
#include "records/DBCE.h"
#include "records/DBCF.h"
#include "records/DBDR.h"
#include "records/DBLI.h"
#include "records/DBRH.h"
#include "records/DBRQ.h"
#include "records/TBCP.h"
#include "records/TBPG.h"
#include "records/TBRG.h"
#include "records/TBZO.h"
#include "rules/nations.h"
#include "rules/user_operations.h"
#include "tests/exchange/books_fixture.h"
#include "tests/exchange/full_disk.h"
#include "tests/files/power_cut.h"

#include <regex>
#include <sys/wait.h>
#include <unistd.h>

namespace norvo {
using books::Export;

// Marks the company that is current at the call. The flag also decides about zones: with it they
// go out once per company under that company's code, without it once for all with a null
// code_Azienda.
static void separate_customers()
{
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::own_customers)), 0);
}

// Each code doubles as its description, which is why the queries below expect pairs such as X|X. A
// failed ASSERT leaves only this helper; the test that called it goes on.
static void add_zones(std::initializer_list<const char*> codes)
{
    for (const char* code : codes)
        ASSERT_GT(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, code).set(TBZO::ZODE, code), 0), 0);
}

static void add_agreement(const std::string& code, int rows = 0)
{
    WholeCard<DBAC::Stored, DBRQ::Stored> card;
    card.head.set(DBAC::ACCD, code).set(DBAC::ACDE, "Accordo " + code);
    for (int i = 1; i <= rows; ++i) {
        // Row i gets the quantity i, and -1250 with two decimals is -12.50. The second of the two
        // amounts is the one that the export shows; the selling price stays unset and comes out as
        // 0.
        auto& row = card.rows.emplace_back();
        row.set(DBRQ::quantity, rules::Dec(i))
            .set(DBRQ::purchase_price, {rules::Dec(0), rules::Dec(-1250, 2)});
    }
    ASSERT_GT(add_card(card), 0);
}

TEST_F(Books, a_shared_table_and_cards_with_rows_are_read_back)
{
    add_company("DEMO2", "Beta S.p.A.");
    add_zones({"X", "Y"});
    // Quotes, a backslash and characters outside ASCII must come back unchanged after they have
    // been escaped for JSON.
    ASSERT_GE(
        store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "Z").set(TBZO::ZODE, "Là \"giù\" \\ €"), 0), 0);
    add_agreement("A1", 2);
    add_agreement("A2");
    // This call counts companies from 1, so 2 is the DEMO2 added above. B1 goes into its books
    // alone, unlike the zones, which both companies share.
    ASSERT_GE(ZRTClientSetCurrentAzienda(2), 0);
    add_agreement("B1", 1);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);

    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    ASSERT_EQ(receiver.companies.size(), 2u);
    // The code is filled up with blanks to 9 places and the name to 40: the 11 characters of "Beta
    // S.p.A." need 29 more.
    EXPECT_EQ(receiver.companies[1], "DEMO2    Beta S.p.A." + std::string(29, ' '));
    // Six zones are there from the start, so the added ones begin at 7.
    EXPECT_EQ(receiver.ask(
                  "SELECT \"@numrec\", Codice, Descrizione, code_Azienda FROM QX_Zone WHERE \"@numrec\" > 6"),
        "7|X|X|null\n8|Y|Y|null\n9|Z|Là \"giù\" \\ €|null");
    // Record numbers start again at 1 for the second company, so A1 and B1 both have number 1 and
    // differ in their company code. The LEFT JOIN keeps A2, which has no rows, as a line with
    // nulls.
    EXPECT_EQ(
        receiver.ask("SELECT \"@numrec\", Codice, code_Azienda, Quantita, PrezzoAcquisto, PrezzoVendita "
                     "FROM QX_AccordiQuadro a LEFT JOIN \"QX_AccordiQuadro/@rows\" r ON r.head = a.id"),
        "1|A1|00000001|1|-12.50|0\n1|A1|00000001|2|-12.50|0\n2|A2|00000001|null|null|null\n"
        "1|B1|DEMO2|1|-12.50|0");
    // A1, A2 and B1 come from two companies and yet share one line of the index.
    EXPECT_TRUE(std::ranges::count(receiver.index, "QX_AccordiQuadro 3 2"))
        << testing::PrintToString(receiver.index);
}

// The card has to be stored first, because its notes are filed under the record number that
// storing returns. The has_notes mark goes in with the card itself, so no second write of the card
// is needed.
template <class Of> static void add_with_notes(Record<Of>& card, std::string_view text)
{
    const Result number = store_record(card.set(any_card::has_notes), 0);
    ASSERT_GT(number, 0);
    Buffer notes;
    ASSERT_GE(DDSStuff(notes, text.data(), text.size()), 0);
    ASSERT_GE(ZRTWrite_Notes(Of::code, number, key_bytes(std::to_string(number)), number, 0, notes), 0);
}

TEST_F(Books, values_are_translated_for_the_receiver)
{
    Record<TBPG::Stored> terms;
    // The 13 in CPm1 comes out as 0 in val_Mese1, while the 8 in CPm2 is passed on as it is.
    terms.set(TBPG::CPCD, "2RATE")
        .set(TBPG::CPTI, 2)
        .set(TBPG::CPca, 8)
        .set(TBPG::CPm1, 13)
        .set(TBPG::CPm2, 8);
    terms.set(TBPG::CPI[0], 30).set(TBPG::CPQ[0], 40).set(TBPG::CPI[1], 60).set(TBPG::CPQ[1], 60);
    ASSERT_GT(store_record(terms, 0), 0);
    Record<TBCP::Stored> steps;
    // Step 1 is left empty between steps 0 and 2. The export drops the gap and numbers the rest 1
    // and 2, so a row number isn't the index in the record plus one.
    steps.set(TBCP::PVCD, "P1").set(TBCP::PVS[0], "10").set(TBCP::PVP[0], 3).set(TBCP::PVS[2], "20+5");
    ASSERT_GT(store_record(steps, 0), 0);
    ASSERT_GT(store_record(Record<TBRG::Stored>().set(TBRG::CGCD, "AB01").set(TBRG::CGti, 2), 0), 0);
    Record<DBLI::Stored> list;
    list.set(DBLI::LINR, 12).set(DBLI::short_name, "LISTINO1").set(DBLI::description, "Rivenditori");
    add_with_notes(list, "Fino alle feste");
    Record<DBCE::Stored> asset;
    add_with_notes(asset.set(DBCE::bought_on, day_number(2026, 3, 6)), "In garanzia");
    // Starts from a copy of the session's company record, so that the fields not set here are
    // written back as they were. UTC[1] stays empty, and the activities close up in the same way
    // as the steps above.
    Record<TBUT::Stored> company(zrt_udp.company_record);
    company.set(TBUT::UTAI, true).set(TBUT::UTC[0], "47.11").set(TBUT::UTC[2], "56.10");
    ASSERT_GT(store_record(company, 1), 0);
    // With the previous year open the books hold two years, 00000001 and 00000002, and the second
    // names the first as the one before it.
    ASSERT_GE(ZRTWrite_Systatus(company_status()
                                    .set(SYST::previous_year_open)
                                    .set(SYST::quantity_decimals, 3)
                                    .set(SYST::euro_decimals, 2)
                                    .set(SYST::euro_price_decimals, 4)),
        0);

    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    // Each query stands beside its whole answer: columns are parted by |, rows by line breaks, a
    // missing value reads null and an empty text reads as nothing.
    const std::pair<const char*, const char*> expected[]
        = {{"SELECT val_TipologiaPagamento, val_Mese1, val_Mese2, val_TipologiaCalcoloRate, "
            "val_RipartizioneIVA, "
            "RipartizioniImponibile FROM QX_CondizioniPagamento WHERE Codice = '2RATE'",
               "4|0|8|2|1|2"},
            {"SELECT NumeroRiga, Intervallo, PercImporto FROM \"QX_CondizioniPagamento/@rows\"",
                "1|30|40\n2|60|60\n1|30|0"},
            {"SELECT NumeroRiga, Sconto, Provvigione FROM \"QX_CategorieProvvigionali/@rows\"",
                "1|10|3\n2|20+5|0"},
            {"SELECT code_GruppoClienteFornitore FROM QX_GruppiClientiFornitori WHERE Codice = 'AB01'", "AB"},
            {"SELECT Codice, tra_Descrizione, \"@notes\" FROM QX_Listini",
                "00000012|LISTINO1   Rivenditori|Fino alle feste"},
            {"SELECT \"@notes\" FROM QX_Cespiti", "In garanzia"},
            {"SELECT LastClientiFornitori, val_NumDecimaliQta, val_Valori, val_ValoriUnitari FROM "
             "QX_StatoArchivi",
                "5|3|2|4"},
            {"SELECT NumeroInterno, CodiceAttivita, NumeroRiga FROM QX_Attivita", "1|47.11|1\n2|56.10|2"},
            {"SELECT Codice, code_EsercizioPrecedente FROM QX_Esercizi", "00000001|null\n00000002|00000001"},
            {"SELECT code_Esercizio FROM \"QX_TipologieDocumenti/@rows\" LIMIT 2", "00000002\n00000001"},
            {"SELECT val_TipoCausale, code_TitDepUscita, code_TitDepEntrata FROM QX_CausaliMagazzino WHERE "
             "Codice = 'LAV'",
                "10|0101|0104"},
            {"SELECT NumeroRiga, TipoCodice, code_SchedaContabile, code_ClienteFornitore FROM "
             "\"QX_CausaliContabili/@rows\" LIMIT 1",
                "1|1|41.01.001|"}};
    for (const auto& [query, answer] : expected)
        EXPECT_EQ(receiver.ask(query), answer) << query;
}

TEST_F(Books, every_byte_of_a_file_is_as_the_receiver_wants_it)
{
    ASSERT_EQ(dump(), 0);
    const std::string text = contents_of(folder() + "/" + files_of(BooksReceiver(folder()), "QX_Zone").at(0));
    // Tabs are shown as ~ to tell them from blanks. The comparison also fixes what a JSON parser
    // would ignore, such as the blank that opens some lines and the missing one before the bracket
    // that closes the last record.
    EXPECT_EQ(std::regex_replace(text, std::regex("\t"), "~"), R"({
~"dumal": "1.0", "method": "import", "params": {
~~"tablename": "QX_Zone",
~~"column_names": {
 ~~~"@names": [ "@numrec", "QX_Zone.Codice", "QX_Zone.Descrizione", "QX_Zone.code_Agente", "QX_Zone.code_Azienda", "@notes" ]
~~},
 ~~"values": [
~~~[ 1, "CE", "Centro", "", null, "" ],
~~~[ 2, "ES", "Estero", "", null, "" ],
~~~[ 3, "IS", "Isole", "", null, "" ],
~~~[ 4, "NE", "Nord-est", "", null, "" ],
~~~[ 5, "NO", "Nord-ovest", "", null, "" ],
~~~[ 6, "SU", "Sud", "", null, ""]
~~]
~}
}
)");
}

TEST_F(Books, every_byte_of_a_table_with_rows_is_as_the_receiver_wants_it)
{
    for (const char* const code : {"R1", "R2"}) {
        WholeCard<DBDR::Stored, DBRH::Stored> shares;
        shares.head.set(DBDR::DRCD, code);
        // R1 gets two shares and R2 none, so the text below shows a filled and an empty list of
        // rows.
        if (code[1] == '1')
            for (const auto& [centre, percentage] : {std::pair {"AA", 60}, {"BB", 40}})
                shares.rows.emplace_back().set(DBRH::RHCC, centre).set(DBRH::RHPC, percentage);
        ASSERT_GT(add_card(shares), 0);
    }
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const std::string text
        = contents_of(folder() + "/" + files_of(BooksReceiver(folder()), "QX_RipartCentriCosto").at(0));
    // R2 still writes the brackets of its empty list, so each record has six values. Percentages
    // go out as quoted text, the integer 60 as "60".
    EXPECT_EQ(std::regex_replace(text, std::regex("\t"), "~"), R"({
~"dumal": "1.0", "method": "import", "params": {
~~"tablename": "QX_RipartCentriCosto",
~~"column_names": {
 ~~~"@names": [ "@numrec", "QX_RipartCentriCosto.Codice", "QX_RipartCentriCosto.Descrizione", "QX_RipartCentriCosto.code_Azienda", "@notes" ],
~~~"@nested": [
~~~~{
~~~~~"@id": "@rows",
~~~~~"@names": [ "QX_RigheRipCentriCosto.NumeroRiga", "QX_RigheRipCentriCosto.code_CentroCosto", "QX_RigheRipCentriCosto.Percentuale" ]
~~~~}
~~~]
~~},
 ~~"values": [
~~~[ 1, "GENERALE", "Tutto al centro generale", "00000001", "", 
~~~~[ 
~~~~~[ 1, "GENERALE", "100.00" ]
~~~~]
~~~],
~~~[ 2, "R1", "", "00000001", "", 
~~~~[ 
~~~~~[ 1, "AA", "60" ],
~~~~~[ 2, "BB", "40" ]
~~~~]
~~~],
~~~[ 3, "R2", "", "00000001", "", 
~~~~[ 
~~~~]
~~~]
~~]
~}
}
)");
}

TEST_F(Books, tables_of_each_company_are_cut_after_512_records)
{
    // The codes run from 1000 to 1512. The 512th is 1511 and ends the first file; 1512 opens the
    // second, where the numbers start again at 1.
    for (int i = 0; i < 513; ++i)
        add_agreement(std::to_string(1000 + i));
    ASSERT_EQ(dump(), 0);
    const BooksReceiver receiver(folder());
    EXPECT_EQ(files_of(receiver, "QX_AccordiQuadro").size(), 2u);
    EXPECT_EQ(
        receiver.ask("SELECT \"@numrec\" FROM QX_AccordiQuadro WHERE Codice IN ('1511', '1512')"), "512\n1");
}

TEST_F(Books, who_has_customers_of_his_own_gets_a_file_with_his_code)
{
    separate_customers();
    add_company("DEMO2", "Beta S.p.A.");
    ASSERT_GE(ZRTClientSetCurrentAzienda(2), 0);
    // Stored while DEMO2 is current, so X and Y must carry its code, whereas SU keeps that of the
    // first company.
    add_zones({"X", "Y"});
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_EQ(dump(), 0);
    const BooksReceiver receiver(folder());
    EXPECT_EQ(files_of(receiver, "QX_Zone").size(), 2u);
    EXPECT_EQ(receiver.ask("SELECT \"@numrec\", Codice, code_Azienda FROM QX_Zone WHERE \"@numrec\" > 5"),
        "6|SU|00000001\n7|X|DEMO2\n8|Y|DEMO2");
}

// Fills the customers of the current company up to count, those already there included. With 5
// present and a count of 512 the loop runs from 5 to 511 and adds C10005 to C10511. The status is
// read afresh first, because the number present is taken from it.
static void have_customers(int count)
{
    ASSERT_GE(read_status(), 0);
    for (int i = numinfile_from_status(DBCF::code); i < count; ++i)
        ASSERT_GT(
            store_record(Record<DBCF::Stored>().set(DBCF::CFCD, "C" + std::to_string(10'000 + i)), 0), 0);
}

TEST_F(Books, have_the_customers_that_two_companies_share_and_those_of_a_third)
{
    add_company("DEMO2", "Beta S.p.A.");
    add_company("DEMO3", "Gamma S.n.c.");
    ASSERT_GE(ZRTClientSetCurrentAzienda(3), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::own_customers)), 0);
    have_customers(513);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    have_customers(512);
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    // DEMO3 has 513 customers of its own and needs two files, of 512 and 1; the 512 that the other
    // two companies share just fill one, without a company code. The highest number stays 512
    // because numbering starts again with each file.
    EXPECT_EQ(files_of(receiver, "QX_ClientiFornitori").size(), 3u);
    EXPECT_EQ(
        receiver.ask("SELECT code_Azienda, count(*), max(\"@numrec\") FROM QX_ClientiFornitori GROUP BY 1"),
        "null|512|512\nDEMO3|513|512");
}

// ---- What goes wrong

TEST_F(Books, a_full_disk_leaves_no_index_and_the_person_where_he_was)
{
    add_company("DEMO2", "Beta S.p.A.");
    add_zones({"N"});
    add_agreement("A1");
    // This run has to succeed, as the files it leaves are counted for the loop below.
    ASSERT_GE(dump(), 0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(2), 0);
    // zrt_udp.company counts from 0 and the call above from 1, so both mean DEMO2. Standing in the
    // second company shows up a run that ends in the first and doesn't go back.
    zrt_udp.company = 1;
    ASSERT_GE(upd_zrt_user_data(YearToOpen::current), 0);
    const std::int32_t warehouse = zrt_udp.warehouse;
    const auto expect_to_be_back = [&] {
        EXPECT_EQ(zrt_udp.company, 1);
        EXPECT_EQ(zrt_udp.warehouse, warehouse);
        EXPECT_FALSE(zrt_udp.previous_year);
        EXPECT_EQ(company_record()[TBUT::UTDE], "Beta S.p.A.");
    };
    const std::size_t files = BooksReceiver(folder()).files.size();
    // The disk takes this many files and refuses the next, so each file in turn is the one that
    // fails. After all the books it is the index that fails, since it is written last.
    for (std::size_t written = 0; written <= files; ++written) {
        {
            const FullDisk disk(static_cast<int>(written));
            EXPECT_EQ(dump(), file_error::disk_full);
        }
        const std::string failed = written == files ? "tables.map" : ".json";
        EXPECT_NE(desk.said.back().find(failed), std::string::npos) << desk.said.back();
        EXPECT_FALSE(std::filesystem::exists(folder() + "/tables.map"));
        expect_to_be_back();
    }
    // Stops the run at its very start and then further and further into it. The result isn't
    // compared, only the message and the return to the person's own company.
    for (const int steps : {0, 3, 40, 150}) {
        desk.stop_after = steps;
        ignore(dump(), "it says so");
        EXPECT_NE(desk.said.back().find("interrott"), std::string::npos) << desk.said.back();
        expect_to_be_back();
    }
}

TEST_F(Books, a_killed_program_leaves_no_file_cut_and_an_index_of_whole_books_alone)
{
    add_agreement("A1", 2);
    // The data is closed before the first fork, because each child opens it for itself and may be
    // killed while it is open.
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    int finished = 0;
    int killed = 0;
    // The number of calls grows by a third and one: 5, 7, 10, 14, 19. Kills lie close together
    // early in the export, and a long export is still reached after few children.
    for (int calls = 5; finished == 0; calls += 1 + calls / 3) {
        SCOPED_TRACE(calls);
        int status = 0;
        if (const pid_t child = fork()) {
            waitpid(child, &status, 0);
        } else {
            const bool is_open
                = ZRTServerLoadCompanyEx(scratch / "Prova.SOLV", 0, 0, 0) == 0 && ZRTInternalLogin(0) > 0;
            open_company();
            const DeadlyWrite death(static_cast<unsigned>(calls));
            // _exit skips destructors and exit handlers, so the child doesn't tear down the
            // fixture that the parent goes on using.
            _exit(is_open && dump().ok() ? 0 : 1);
        }
        killed += WIFSIGNALED(status);
        finished += WIFEXITED(status) && WEXITSTATUS(status) == 0;
        // A child that cannot open the data or finish the dump exits with 1 and counts as neither.
        // If that happens to the first one, the test ends here.
        ASSERT_EQ(killed + finished > 0, true);
        if (folder().empty())
            continue;
        // The index may exist only once a child has finished. A killed one may leave fewer books,
        // but each must end with its closing brackets.
        EXPECT_EQ(std::filesystem::exists(folder() + "/tables.map"), finished > 0);
        for (const auto& file : std::filesystem::directory_iterator(folder()))
            if (file.path().extension() == ".json") {
                EXPECT_TRUE(contents_of(file.path()).ends_with("\t\t]\n\t}\n}\n")) << file.path();
            }
    }
    // The checks in the loop prove little if the first children already finish, so several must
    // have been killed.
    EXPECT_GT(killed, 5);
    const BooksReceiver whole(folder());
    ASSERT_EQ(ZRTServerLoadCompanyEx(scratch / "Prova.SOLV", 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
}

TEST_F(Books, what_others_change_meanwhile_is_named)
{
    add_zones({"N"});
    Job job(id("DJS1"), {}, 0);
    Export run(job, scratch.folder, Export::Lots::ours);
    // One table is exported directly instead of through dump(), which leaves room to change the
    // data between the export and the question whether anything changed.
    books::dump_TBZO(run);
    EXPECT_EQ(run.changed_meanwhile(), "");
    add_agreement("A1");  // isn't in this export
    add_zones({"S"});
    EXPECT_EQ(run.changed_meanwhile(), "Zone");
}

TEST_F(Books, who_may_not_see_everything_is_refused)
{
    add_company("DEMO2", "Beta S.p.A.");
    zrt_udp.field_options = {{id("AZIE"), 0, id("AZIE"), 1}};
    EXPECT_EQ(dump(), refusal::company_not_permitted);
    // Cleared so that the second refusal can come only from the list of operations. Both refusals
    // come before a folder is made, which the last check relies on.
    zrt_udp.field_options.clear();
    const rules::ListedOperation only_lists {DBAC::code, right::create};
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), {&only_lists, 1});
    EXPECT_EQ(dump(), refusal::not_permitted);
    EXPECT_EQ(folder(), "");
}

TEST_F(Books, what_cannot_be_read_is_left_out_and_named)
{
    for (const char* const code : {"A1", "A2", "A3", "A4", "A5"})
        add_agreement(code, 2);
    const auto card = [](const char* code) { return find_record(DBAC::by_code(code)).id; };
    // NE and A1 are damaged themselves, but of A4 only a row is. That is enough to leave out the
    // whole card, hence two agreements in the message.
    damage({{TBZO::code, find_record(TBZO::by_code("NE")).id}, {DBAC::code, card("A1")},
        {DBRQ::code, find_record(DBRQ::by_head(card("A4"))).id}});

    ASSERT_EQ(dump(), 0) << desk.said.back();
    EXPECT_NE(desk.said.back().find("Accordi quadro (2), Zone (1)"), std::string::npos) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.ask("SELECT group_concat(Codice) FROM QX_AccordiQuadro"), "A2,A3,A5");
    EXPECT_EQ(receiver.ask("SELECT group_concat(Codice) FROM QX_Zone"), "CE,ES,IS,NO,SU");
}

TEST_F(Books, have_for_each_user_a_digest_of_his_own_that_opens_nothing)
{
    // Both users get the same password, so two distinct digests show that something besides the
    // password goes into them.
    for (const char* const name : {"Anna", "Bruno"}) {
        ASSERT_GT(store_record(Record<TBPU::Stored>().set(TBPU::PUUT, name).set(TBPU::PUPW, "mela"), 0), 0);
    }
    ASSERT_EQ(dump(), 0) << desk.said.back();
    const BooksReceiver receiver(folder());
    EXPECT_EQ(receiver.ask("SELECT count(*), count(DISTINCT ParolaChiave), min(length(ParolaChiave)) FROM "
                           "QX_Utenti WHERE NickName IN ('Anna', 'Bruno')"),
        "2|2|32");
    // What GetPassword makes of the password must not turn up in the books either.
    EXPECT_EQ(
        receiver.ask("SELECT count(*) FROM QX_Utenti WHERE ParolaChiave = '" + GetPassword("mela") + "'"),
        "0");
}

// ---- What tables share

TEST(DigestOfPassword, hashes_as_md5sum_does)
{
    // These 80 characters are longer than one 64-byte block of MD5, so the digest has to carry its
    // state from one block to the next.
    const std::string_view text
        = "12345678901234567890123456789012345678901234567890123456789012345678901234567890";
    EXPECT_EQ(MD5({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()}),
        "57EDF4A22BE3C955AC49DA2E2107B67A");
    EXPECT_EQ(MD5({}), "D41D8CD98F00B204E9800998ECF8427E");
    // The first character weighs least: 97 + 98 * 256 + 99 * 65536 = 6513249.
    EXPECT_EQ(GetCheckSum("abc"), 6513249u);
    // The explicit length of 13 keeps what follows the null character in the view. GetPassword
    // must stop at the null, so the x and the blanks change nothing.
    EXPECT_EQ(GetPassword("mela"), GetPassword(std::string_view("mela\0x       ", 13)));
    EXPECT_NE(GetPassword("mela"), GetPassword("melb"));
}

TEST(GatheredBooks, a_payment_goes_to_the_first_instalment_that_it_does_not_equal)
{
    books::Instalments instalments;
    const books::Instalments::Item item {"C00001", "26", "12/A"};
    instalments.add(item, 1, 100);
    instalments.add(item, 2, 100);
    // Paying 40 leaves 60 on the first instalment. The next 60 equals that rest and so goes to the
    // second, leaving 40 there; the last 40 differs from the 60 still on the first and goes there.
    // An item that was never added gets 1.
    EXPECT_EQ(instalments.paga_and_look_up_num_rata(item, 40, 4), 1);
    EXPECT_EQ(instalments.paga_and_look_up_num_rata(item, 60, 4), 2);
    EXPECT_EQ(instalments.paga_and_look_up_num_rata(item, 40, 4), 1);
    EXPECT_EQ(instalments.paga_and_look_up_num_rata({"C00002", "26", "12/A"}, 40, 4), 1);
}

TEST(GatheredBooks, countries_have_the_receivers_numbers)
{
    // The two conversions don't number alike: 30 gives 29 in one and 28 in the other.
    EXPECT_EQ(convert_iso(9), 12);
    EXPECT_EQ(convert_iso(30), 29);
    EXPECT_EQ(convert_iso_paese(30), 28);
    EXPECT_EQ(convert_iso_paese(31), 29);
    // Our numbers start at 1 and the receiver's at 0. Both 0 and 248, which lie outside 1 to 247,
    // fall back to 107, the number of Italy, just as 112 gives it.
    for (const auto& [ours, theirs] :
        {std::pair {0, 107}, {1, 0}, {112, 107}, {193, 64}, {247, 246}, {248, 107}})
        EXPECT_EQ(convert_nazione(ours), theirs) << ours;
}

// "--" is the Holy See, which our list has once, as the Vatican City.
TEST(GatheredBooks, nations_have_the_receivers_numbers_in_the_order_of_their_english_names)
{
    constexpr std::string_view by_english_name
        = "AF AX AL DZ AS AD AO AI AQ AG AR AM AW AU AT AZ BS BH BD BB BY BE BZ BJ BM BT "
          "BO BA BW BV BR IO BN BG BF BI KH CM CA CV KY CF TD CL CN CX CC CO KM CG CD CK "
          "CR CI HR CU CY CZ DK DJ DM DO EC EG SV GQ ER EE ET FK FO FJ FI FR GF PF TF GA "
          "GM GE DE GH GI GR GL GD GP GU GT GG GN GW GY HT HM -- HN HK HU IS IN ID IR IQ "
          "IE IM IL IT JM JP JE JO KZ KE KI KP KR KW KG LA LV LB LS LR LY LI LT LU MO MK "
          "MG MW MY MV ML MT MH MQ MR MU YT MX FM MD MC MN ME MS MA MZ MM NA NR NP NL AN "
          "NC NZ NI NE NG NU NF MP NO OM PK PW PS PA PG PY PE PH PN PL PT PR QA RE RO RU "
          "RW BL SH KN LC MF PM VC WS SM ST SA SN RS SC SL SG SK SI SB SO ZA GS ES LK SD "
          "SR SJ SZ SE CH SY TW TJ TZ TH TL TG TK TO TT TN TR TM TC TV UG UA AE GB US UM "
          "UY UZ VU VA VE VN VG VI WF EH YE ZM ZW ";
    std::int32_t there = 0;
    // Each entry takes three characters, two letters and a blank, and its place in the list is the
    // receiver's number.
    for (std::size_t at = 0; at < by_english_name.size(); at += 3, ++there) {
        const std::string_view code = by_english_name.substr(at, 2);
        const int nation = rules::nation_with_code(code);
        // A code that our list doesn't have gives 0 and is passed over. The others go through
        // their place in the earlier list, because that is the numbering convert_nazione takes.
        EXPECT_TRUE(nation == 0 || convert_nazione(rules::place_in_earlier_list(nation)) == there) << code;
    }
    // Guards the list above: an entry lost or added would shift the numbers after it.
    EXPECT_EQ(there, 247);
}

}
