/*
 * Exports one month of books as an XBRL balance sheet and checks the file against the printed
 * page, the XML rules and the cases that must be refused. The fixture's filed() runs the export to
 * a path that the tests share and hands back the text, from which fact() picks single values.
 * Tests change ledger, company or code records first, since the export reads them when it runs.
 * Schema validation goes through xmllint and needs a folder of schemas named in the environment.
 */
#include "common/errors-sales.h"
#include "common/year-books.h"
#include "database/records.h"
#include "norvo/exchange/balance_sheet_filing.h"
#include "norvo/exchange/xbrl.h"
#include "norvo/session/company_records.h"
#include "records/DBSK.h"
#include "records/TBXE.h"
#include "tests/accounting/month_fixture.h"
#include "tests/exchange/full_disk.h"

#include <fstream>
#include <regex>
#include <set>

namespace norvo {
namespace {

class Xbrl : public MarchBooks {
protected:
    // Pages are cleared before each run, so has_line() sees the latest export alone. The desk's
    // messages are not cleared here. The result account set here replaces whatever the caller
    // passed.
    std::string filed(STCE::Options wanted = {})
    {
        wanted.result = "85.05";
        printed.pages.clear();
        EXPECT_EQ(list_bilcee(wanted, path), 0) << testing::PrintToString(printed.desk.said);
        return contents_of(path);
    }
    // Both names go into the pattern unescaped, so pass plain ones. Without a match the group
    // converts to an empty string, so a missing fact fails the comparison instead of throwing.
    static std::string fact(const std::string& xml, const std::string& element, const std::string& context)
    {
        std::smatch found;
        std::regex_search(
            xml, found, std::regex("<itcc-ci:" + element + " contextRef=\"" + context + "\"[^>]*>([^<]*)"));
        return found[1];
    }
    // ASSERT_TRUE leaves this helper only; the calling test carries on.
    static void name_element(std::string_view code, std::string_view element)
    {
        auto item = find_record(TBXE::by_code(code));
        item.set(TBXE::XEx1, element);
        ASSERT_TRUE(store_record(item).ok());
    }

    // The taxonomy isn't at hand: a stub declares the facts that the file uses.
    void expect_valid(const std::string& xml)
    {
        // A set, because an element filed in two contexts, such as this year and the last, may be
        // declared only once in a schema.
        std::set<std::string> elements;
        const std::regex opening("<itcc-ci:(\\w+)");
        for (auto found = std::sregex_iterator(xml.begin(), xml.end(), opening);
             found != std::sregex_iterator(); ++found)
            elements.insert((*found)[1]);
        // The text stops inside the target namespace: each of the two schemas adds its own ending.
        const std::string schema
            = R"(<schema xmlns="http://www.w3.org/2001/XMLSchema" xmlns:x="http://www.xbrl.org/2003/instance"
            elementFormDefault="qualified" targetNamespace="http://www.infocamere.it/itnn/fr/itcc/ci/)";
        // This unnamed stream closes at the end of the statement, so the schema is on disk before
        // xmllint imports it.
        std::ofstream(scratch / "entry.xsd")
            << schema << R"(ese/2015-12-14"><element name="scen" type="string"/></schema>)";
        std::ofstream stub(scratch / "stub.xsd");
        stub << schema
             << R"(2015-12-14"><import namespace="http://www.xbrl.org/2003/instance" schemaLocation=")"
             << std::getenv("NORVO_SCHEMAS") << R"(/xbrl-instance-2003-12-31.xsd"/>
            <import namespace="http://www.infocamere.it/itnn/fr/itcc/ci/ese/2015-12-14" schemaLocation="entry.xsd"/>)";
        for (const std::string& name : elements)
            stub << "<element name=\"" << name << "\" substitutionGroup=\"x:item\" type=\"x:"
                 << (name.starts_with("DatiAnagrafici") ? "string" : "monetary") << "ItemType\"/>";
        // The named stream is still open when the command runs, hence the flush.
        stub << "</schema>" << std::flush;
        // The second xmllint counts contextRef values that match no id on a child of the root. It
        // runs only if the schema check passes, and its errors don't reach the verdict file.
        const std::string command
            = "XML_CATALOG_FILES=\"$NORVO_SCHEMAS/catalog.xml\" xmllint --nonet --noout --schema '"
            + (scratch / "stub.xsd") + "' '" + path + "' 2>'" + (scratch / "verdict")
            + "' && test \"$(xmllint --xpath 'count(//@contextRef[not(.=/*/*/@id)])' '" + path + "')\" = 0";
        EXPECT_EQ(std::system(command.c_str()), 0) << contents_of(scratch / "verdict");
    }

    const std::string path = scratch / "istanza.xbrl";
    Printed printed;
};

TEST_F(Xbrl, the_file_has_the_figures_of_the_page)
{
    transfer(31, "INC", "37.01.001", bank, "", "10,40");
    auto account = find_record(DBSK::by_code(sales));
    // A one-sided amount for the year before: it appears as 500 in the 2025 context and makes the
    // two sides differ by 500, which the message must report.
    account[DBSK::sheet[0]].set(DBSK::Sheet::year_before, -500);
    ASSERT_TRUE(store_record(account).ok());
    const std::string xml = filed();
    // Costs are negative on the page but filed without the sign: -354 becomes 354. The thousands
    // dot goes too, so 3.241 becomes 3241.
    const struct {
        const char *line, *on_page, *element, *context, *filed;
    } figures[] = {
        {"Ricavi delle vendite e delle prestazioni", "3.241", "ValoreProduzioneRicaviVenditePrestazioni",
            "d_31-12-2026", "3241"},
        {"Totale Valore della produzione", "500", "TotaleValoreProduzione", "d_31-12-2025", "500"},
        {"Per servizi", "-354", "CostiProduzioneServizi", "d_31-12-2026", "354"},
        {"Interessi e altri oneri finanziari", "-10",
            "ProventiOneriFinanziariInteressiAltriOneriFinanziariTotaleInteressiAltriOneriFinanziari",
            "d_31-12-2026", "10"},
        {"Utile (perdita) dell'esercizio", "717", "PatrimonioNettoUtilePerditaEsercizio", "i_31-12-2026",
            "717"},
        {"Totale Attivo", "3.180", "TotaleAttivo", "i_31-12-2026", "3180"},
        {"Totale Passivo", "3.180", "TotalePassivo", "i_31-12-2026", "3180"},
    };
    for (const auto& figure : figures) {
        EXPECT_TRUE(printed.has_line({figure.line, figure.on_page})) << figure.line << '\n' << printed.text();
        EXPECT_EQ(fact(xml, figure.element, figure.context), figure.filed) << figure.element;
    }
    EXPECT_EQ(xml.find('\n'), xml.npos);
    // Searched for directly, as fact() can't tell an absent element from an empty one.
    EXPECT_EQ(xml.find("CostiProduzioneGodimentoBeniTerzi"), xml.npos);
    EXPECT_NE(printed.desk.said.at(0).find("differiscono di 500"), std::string::npos);

    // The context follows the chosen day, and exact keeps the cents, with a decimal point.
    const std::string earlier = filed({.basis = STCE::Basis::to_date, .date = on(12), .exact = true});
    EXPECT_EQ(fact(earlier, "TotaleValoreProduzione", "d_12-03-2026"), "1142.65");
}

TEST_F(Xbrl, it_is_valid_whatever_the_firm_is_called)
{
    company_record().set(TBUT::UTDE, "Caffè & <Tè> “Neri”");
    const std::string stem = "ProventiOneriFinanziariAltriProventiFinanziariProventiDiversiPrecedenti";
    name_element("50.05", stem + "Altri");
    name_element("60.10", "");
    for (const bool exact : {false, true}) {
        const std::string xml = filed({.exact = exact});
        // The accented letter is a single byte, E8, while the curly quotes, which Latin-1 lacks,
        // become numeric references.
        EXPECT_NE(xml.find(">Caff\xE8 &amp; &lt;T\xE8&gt; &#8220;Neri&#8221;<"), xml.npos);
        // No code is given this total's name here; the amount under "Altri" must reach it.
        EXPECT_EQ(
            fact(xml, stem + "TotaleProventiDiversiPrecedenti", "d_31-12-2026"), exact ? "3241.45" : "3241");
        // Must precede expect_valid(), which streams the variable and can't take null.
        if (!std::getenv("NORVO_SCHEMAS"))
            GTEST_SKIP() << "NORVO_SCHEMAS names no folder of schemas";
        expect_valid(xml);
    }
}

TEST_F(Xbrl, a_firm_without_a_tax_code_is_asked_for_it_first)
{
    BalanceSheetPanel panel;
    panel.options.xbrl = true;
    panel.options.date = on(31);
    // Accepted first, so the later refusal can come only from the emptied tax code.
    EXPECT_EQ(panel.refusal().code, 0);
    company_record().set(TBUT::UTcf, "");
    EXPECT_EQ(panel.refusal().code, refusal::company_tax_code_missing);
}

TEST_F(Xbrl, no_file_is_left_of_a_balance_sheet_that_is_not_whole)
{
    EXPECT_FALSE(list_bilcee({}, path).ok());
    EXPECT_EQ(printed.desk.said.back(), MGetString(text_id::XENR));
    EXPECT_FALSE(list_bilcee({.exact = true}, scratch / "missing/istanza.xbrl").ok());
    EXPECT_TRUE(printed.pages.empty());
    // Spaces and angle brackets can't be part of an XML element name, so this export must fail
    // even though its folder exists.
    name_element("50.05", "Ricavi <tutti>");
    EXPECT_FALSE(list_bilcee({.exact = true}, path).ok());
    EXPECT_FALSE(std::filesystem::exists(path));
}

}
}
