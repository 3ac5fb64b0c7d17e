// The prints of tables with further lines, of the company's own records, of notes and of register pages.
#include "database/records.h"
#include "database/sqlite.h"
#include "layouts/LINO.h"
#include "norvo/accounting/banks.h"
#include "norvo/accounting/prints/master_lists.h"
#include "norvo/prints/report.h"
#include "norvo/session/company_records.h"
#include "norvo/tables/system_prints.h"
#include "norvo/tables/table_prints.h"
#include "norvo/tables/vat_totals_print.h"
#include "norvo/upkeep/journal_text.h"
#include "norvo/upkeep/register_pages.h"
#include "records/DBCF.h"
#include "records/TBPG.h"
#include "records/TBPI.h"
#include "records/TBRG.h"
#include "tests/norvo/card_fixture.h"
#include "tests/prints/printed.h"

#include <sqlite3.h>

namespace norvo {

// Prints the tables, lists, notes and register pages of a company opened from a preset, and reads
// back their lines or the messages that took their place. Some tests store records of their own
// first, and one damages records in the company's file to see how the prints get past them. The
// journal texts at the end need no company: they are built from records in memory.
class SystemPrints : public Cards {
protected:
    SystemPrints()
        : Cards("preset")
    {
    }
};

TEST_F(SystemPrints, every_table_and_every_page_of_the_fixed_codes_prints)
{
    Printed printed;
    for (const ArchiveDef& table : archive_definitions()) {
        // The two tables left out have prints of their own: print_vat_totals and printcodicifissi.
        if (!archive(table.code).is_table() || table.code == TBPI::code || table.code == TBXF::code)
            continue;
        // Pages and messages are counted together, because a table without rows answers with a
        // message and no page. A table that does neither fails.
        const std::size_t before = printed.pages.size() + printed.desk.said.size();
        printtab(archive(table.code), 1);
        EXPECT_GT(printed.pages.size() + printed.desk.said.size(), before) << table.name;
    }
    // From here the pages are those of the fixed codes, one for each of the 8 calls.
    printed.pages.clear();
    for (int page = 1; page <= 8; ++page)
        printcodicifissi(page);
    EXPECT_EQ(printed.pages.size(), 8u);
    EXPECT_TRUE(printed.has_line({"Apertura", fixed_codes()[TBXF::opening_reason]})) << printed.text();
    printstatoarchivi();
    EXPECT_TRUE(printed.has_line({"Anno in corso", std::to_string(company_status()[SYST::vat_year])}))
        << printed.text();
}

TEST_F(SystemPrints, payment_terms_show_at_most_their_twelve_instalments)
{
    Record<TBPG::Stored> terms;
    // The terms claim 99 instalments, but index 11 is the last one the test fills. The print must
    // stop at the twelfth, whose 365 is therefore on the last line.
    terms.set(TBPG::CPCD, "ZZ").set(TBPG::CPTI, 2).set(TBPG::CPnr, 99).set(TBPG::CPI[11], 365);
    ASSERT_GT(store_record(terms, 0), 0);
    Printed printed;
    printtab(archive(TBPG::code), 1);
    EXPECT_EQ(printed.lines().back(), "12  365");
}

TEST_F(SystemPrints, a_damaged_record_is_left_out_and_told)
{
    std::int32_t damaged = 0;
    // The variable keeps the number of the record stored last. That is ZY, which in the order of
    // codes stands between ZX and ZZ, so the print must go on past the damage to reach ZZ. The
    // banks and suppliers below are stored in the same manner.
    for (const char* code : {"ZX", "ZZ", "ZY"})
        damaged = store_record(Record<TBRG::Stored>().set(TBRG::CGCD, code).set(TBRG::CGDE, code), 0);
    std::int32_t bank = 0;
    for (const char* code : {"BX", "BZ", "BY"})
        bank = add_branch({code, code, "IT", "", ""});
    std::int32_t supplier = 0;
    // CZZZZ1 begins with C, unlike the others, and must not appear among the suppliers.
    for (const char* code : {"CZZZZ1", "FZZZZ1", "FZZZZ3", "FZZZZ2"})
        supplier = store_record(Record<DBCF::Stored>().set(DBCF::CFCD, code).set(DBCF::CFDE, code), 0);
    // A number that isn't positive would name no record, and the damage below would silently miss.
    ASSERT_GT(damaged, 0);
    ASSERT_GT(bank, 0);
    ASSERT_GT(supplier, 0);
    // The company is closed and unloaded before its file is changed from outside, and loaded again
    // afterwards, so that the prints read the damaged bytes from the file.
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    const std::string file = scratch / "Prova.SOLV";
    // A place holds the number of the archive above bit 48 and the number of the record in its low
    // 32 bits. The data of the three records is replaced by a single byte, too short to be read as
    // a record.
    const std::string damage = "UPDATE record SET data = x'00' WHERE (place >> 48, place & 0xFFFFFFFF) IN "
                               "(VALUES (65, "
        + std::to_string(damaged) + "), (4, " + std::to_string(bank) + "), (8, " + std::to_string(supplier)
        + "))";
    database::execute(database::connect(file, SQLITE_OPEN_READWRITE).get(), damage.c_str());
    ASSERT_EQ(ZRTServerLoadCompanyEx(file, 0, 0, 0), 0);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    open_company();

    Printed printed;
    printtab(archive(TBRG::code), 1);
    EXPECT_TRUE(printed.has_line({"ZX", "ZX"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"ZY", "ZY"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"ZZ", "ZZ"})) << printed.text();
    // One message for the whole print, with the number of records left out in brackets.
    ASSERT_EQ(printed.desk.said.size(), 1u);
    EXPECT_NE(printed.desk.said[0].find("non si possono leggere (1)"), std::string::npos)
        << printed.desk.said[0];

    list_skede_cont({.archive = ARCO::Archive::banks});
    EXPECT_TRUE(printed.has_line({"BZ"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"BY"})) << printed.text();
    // The messages add up in the same Printed, so this is the second one, from the list of banks.
    ASSERT_EQ(printed.desk.said.size(), 2u);

    // Drops the earlier prints, so that the lines below come from the suppliers alone.
    printed.pages.clear();
    list_skede_cont({.archive = ARCO::Archive::suppliers});
    std::vector<std::string> lines = printed.lines();
    // Headings and the preset's own suppliers go; the codes made here remain, with FZZZZ2 missing
    // between its neighbours.
    std::erase_if(lines, [](const std::string& line) { return line.find("ZZZZ") == line.npos; });
    ASSERT_EQ(lines.size(), 2u) << printed.text();
    EXPECT_TRUE(lines[0].starts_with("FZZZZ1") && lines[1].starts_with("FZZZZ3")) << printed.text();
}

TEST_F(SystemPrints, vat_totals_follow_their_groups)
{
    const int year = company_status()[SYST::vat_year];
    // Two books with two rates each, told apart by the third value: R2 with V2 has 0 there and
    // must appear neither as a line nor in a total.
    for (const auto& [book, rate, settlement] :
        {std::tuple {"R1", "V1", 1}, {"R1", "V2", 1}, {"R2", "V1", 1}, {"R2", "V2", 0}}) {
        Record<TBPI::Stored> totals;
        totals.set(TBPI::PIRI, book).set(TBPI::PIAI, rate).set(TBPI::PInl, settlement).set(TBPI::PIan, year);
        // The amounts are pairs, and the print shows the second: 10, not 1.
        ASSERT_GT(store_record(totals.set(TBPI::PIim, {rules::Dec(1), rules::Dec(10)}), 0), 0);
    }
    Printed printed;
    print_vat_totals({.totals_only = true});
    std::vector<std::string> lines = printed.lines();
    std::erase_if(lines, [](const std::string& line) { return line.find("Registro R") == line.npos; });
    // Cuts the line off at the first column that is zero and keeps the label and the figure before
    // it. A line without such a column would make erase throw.
    for (std::string& line : lines)
        line.erase(line.find("  0,00"));
    const std::string total = "Totale " + std::to_string(year) + " · ";
    // A book's total follows its rates: 10 and 10 make 20 for R1, while R2 has 10 from its one
    // rate.
    EXPECT_EQ(lines,
        (std::vector<std::string> {"Registro R1, aliquota V1  10,00", "Registro R1, aliquota V2  10,00",
            total + "Registro R1  20,00", "Registro R2, aliquota V1  10,00", total + "Registro R2  10,00"}));
}

TEST_F(SystemPrints, a_note_breaks_between_words)
{
    Printed printed;
    // Lines hold 80 characters. After 75 letters, a blank and "perché" would come to 82, so the
    // break falls before the word. The 90 letters without a blank have no such place and are cut
    // into 80 and 10.
    print_one_note("Clienti", "Rossi", std::string(75, 'a') + " perché sì\n" + std::string(90, 'b'));
    const auto lines = printed.lines();
    EXPECT_EQ(std::vector(lines.end() - 4, lines.end()),
        (std::vector<std::string> {
            std::string(75, 'a'), "perché sì", std::string(80, 'b'), std::string(10, 'b')}));
}

TEST_F(SystemPrints, register_pages_bear_the_numbers_asked_for)
{
    Printed printed;
    // First and last are both printed, so 7 to 9 gives three pages.
    ASSERT_EQ(RegisterPages().run({.words = "Libro giornale", .year = 2026, .first = 7, .last = 9}), 0);
    ASSERT_EQ(printed.pages.size(), 3u);
    EXPECT_TRUE(
        printed.lines(1).front().ends_with("Pagina 7") && printed.lines(3).front().ends_with("Pagina 9"));
    EXPECT_EQ(printed.count({"Libro giornale"}), 3);
}

TEST_F(SystemPrints, only_a_whole_print_on_paper_is_definitive)
{
    // Makes one print from start to end and answers whether it counted as definitive. The
    // redirection is made before the report and outlives it.
    const auto is_definitive = [](int destination, bool stops) {
        Printed printed(destination);
        Report report(layouts::LINO::layout);
        report.print(layouts::LINO::RONO);
        // The stop comes after the band and before the end, so the print has content but isn't
        // whole.
        if (stops)
            stop_running_work();
        const bool definitive = report.finish_definitive();
        // A refusal must be told once, and a definitive print must say nothing.
        EXPECT_EQ(printed.desk.said.size(), definitive ? 0u : 1u);
        return definitive;
    };
    // Each of the first two cases lacks one condition: on paper but stopped, then whole but on the
    // screen. The third has both.
    EXPECT_FALSE(is_definitive(destination::printer, true));
    EXPECT_FALSE(is_definitive(destination::screen, false));
    EXPECT_TRUE(is_definitive(destination::printer, false));
}

TEST(JournalTexts, say_what_was_done)
{
    // Builds a journal line and turns it into words. Parameters left out are zero. They are
    // unsigned here so that values with the top bit set, such as 0x80000000, can be written in
    // braces, and are cast when stored.
    const auto text = [](std::int32_t action, std::array<std::uint32_t, 3> parameters) {
        Record<LGLG::Stored> line;
        line.set(LGLG::action, action).set(LGLG::sequence, 7).set(LGLG::day, Kt2ToDate(2026, 3, 12));
        for (std::size_t i = 0; i < parameters.size(); ++i)
            line.set(LGLG::parameters[i], static_cast<std::int32_t>(parameters[i]));
        // These bytes lie in the part of the line that describes the record concerned. They are
        // written by offset and come back as "[15 - 300426" in the texts of actions 5 and 2.
        stored::put_number(line.bytes().subspan(34, 4), 15);
        stored::put_word(line.bytes().subspan(60, 2), Kt2ToDate(2026, 4, 30));
        // The two lookups stand in for the names of archives and programs. The second knows just
        // BILC, so other actions must find their words without it.
        return convert_logdata_tostring(
            line, [](Code) { return "Effetti"; },
            [](Code code) { return code == id("BILC") ? "Bilancio" : ""; }, JournalHeader::without);
    };
    EXPECT_EQ(text(5, {id("DBEF"), 3, 0x20000000}),
        "Cancella Batch Terminata a Buon Fine *DBEF* rec#00000003 Effetti [15 - 300426…]");
    EXPECT_TRUE(text(2, {id("DBMC"), 3}).find("[15 - 300426 - ") != std::string::npos);
    EXPECT_EQ(text(static_cast<std::int32_t>(id("BILC")), {0x28000000, Kt2ToDate(2026, 3, 31)}),
        "Bilancio  sino alla data 310326 - Fine DEFINITIVA");
    // The third parameter packs two letters into one number, F in the higher byte and V in the
    // lower, and comes out as "FV".
    EXPECT_EQ(text(static_cast<std::int32_t>(id("CODF")), {0x80000000, 12, 'F' << 8 | 'V'}),
        "Conferma di un documento, tipo FV, numero 12 - non riuscita (0)");
    EXPECT_TRUE(text(static_cast<std::int32_t>(id("CHPR")), {0x20000000})
                    .starts_with("Chiusura dell'esercizio precedente "));
    EXPECT_TRUE(text(static_cast<std::int32_t>(id("CLAN")), {0x08000000, Kt2ToDate(2026, 12, 31)})
                    .starts_with("Chiusura dell'anno IVA "));
    EXPECT_EQ(
        text(static_cast<std::int32_t>(id("DWNL")), {id("DWNL"), 3}).substr(0, 17), "Ricezione di file");
    EXPECT_EQ(
        text(static_cast<std::int32_t>(id("XXIM")), {id("DBEF")}), "Importazione di file (Effetti): fine");
    EXPECT_EQ(text(static_cast<std::int32_t>(id("IMFF")), {id("DBEF"), 3, 1}),
        "Schede importate (Effetti): 3, Errori: 1, Warning: 0");
    // An unknown action is shown raw: 77 is the code of the letter M, so it also appears as four
    // characters with three blanks. The parameter ABCD is given both in hexadecimal, 41424344, and
    // as letters.
    EXPECT_TRUE(
        text(77, {id("ABCD"), 10}).starts_with("Azione 00077 [   M] Param: 41424344 [ABCD] - 0000000"));
}

}
