/*
 * Writes electronic invoices from drafted or confirmed documents and checks the XML, the doubts
 * raised about it and the transmission number it used up. Most tests build a document, pass it to
 * written(), and compare the texts or sums of named elements with amounts worked out by hand or
 * taken from the document and the VAT register. When NORVO_SCHEMAS is set, written() also holds
 * the file against the schema and demands that the schema's verdict agrees with the doubts. The
 * last tests deal with refusals, a full disk and two workstations that want a number at the same
 * time.
 */
#include "norvo/exchange/electronic_invoice.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/exchange.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/sales/document_print.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/nations.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "records/TBCC.h"
#include "records/TBPG.h"
#include "tests/database/served.h"
#include "tests/exchange/full_disk.h"
#include "tests/sales/sales_fixture.h"

#include <random>

namespace norvo {
namespace {

using Texts = std::vector<std::string>;

// Answers what stands between the opening and closing tags, in the order of the file, including
// inner elements when there are some. That lets a caller take whole blocks such as DettaglioLinee
// and search inside them again. The opening tag is matched exactly, so an element with attributes
// is not found.
Texts texts_of(const std::string& xml, const std::string& element)
{
    Texts texts;
    const std::string opening = "<" + element + ">";
    for (std::size_t at = xml.find(opening); at != xml.npos; at = xml.find(opening, at)) {
        // Moving past the opening tag is also what makes the search go on, or it would find the
        // same element again.
        at += opening.size();
        texts.push_back(xml.substr(at, xml.find("</" + element + ">", at) - at));
    }
    return texts;
}

Dec sum_of(const std::string& xml, const std::string& element)
{
    Dec sum;
    for (std::string text : texts_of(xml, element)) {
        // The file has a decimal point, while Dec::typed is given a comma as a person would type
        // it: "570.00" becomes "570,00". An element that is absent adds nothing, so the sum is
        // then zero.
        std::ranges::replace(text, '.', ',');
        sum = sum + Dec::typed(text);
    }
    return sum;
}

// What one piece of a line costs.
Dec each_of(const std::string& line)
{
    // A discount is taken off the price, but a single MG is a surcharge and is added. A price of
    // 190.00 with an Importo of 27.55 gives 162.45, and three of them 487.35.
    const Dec discount = sum_of(line, "Importo");
    return sum_of(line, "PrezzoUnitario") - (texts_of(line, "Tipo") == Texts {"MG"} ? -discount : discount);
}

// Keeps the last SentInvoice in a member, so that a test can look at its path, doubts and number
// after written() has answered the XML.
class ElectronicInvoices : public Sales {
protected:
    ElectronicInvoices()
    {
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
    }
    // Sets the documents configuration to 0 after each test, since some of them turn on the older
    // format.
    ~ElectronicInvoices() override { configure(configuration::documents, 0); }

    void TearDown() override
    {
        // A failure comes before the skip, so that it is not reported as a mere lack of schemas. A
        // test that does not call written() keeps unjudged at false and is not skipped here.
        if (unjudged && !HasFailure())
            GTEST_SKIP()
                << "All else passed, but without NORVO_SCHEMAS no invoice was held against its schema.";
    }

    // The schema takes it exactly when nothing was doubted.
    std::string written(const Document& document, const std::string& version = "1.2.2")
    {
        // Starts from an empty result, so that the doubts of an earlier invoice in the same test
        // cannot be taken for those of this one.
        sent = {};
        EXPECT_EQ(write_electronic_invoice(document, sent), 0);
        const std::string xml = contents_of(sent.path);
        const char* const schemas = std::getenv("NORVO_SCHEMAS");
        unjudged = !schemas;
        if (schemas) {
            // The shell puts in the folder of the schemas, while the version chooses the file, as
            // in fatturapa-1.2.2.xsd. The option --nonet keeps xmllint off the network, and its
            // messages go to a file that is shown when the expectation fails.
            const std::string command
                = "XML_CATALOG_FILES=\"$NORVO_SCHEMAS/catalog.xml\" xmllint --nonet --noout "
                  "--schema \"$NORVO_SCHEMAS/fatturapa-"
                + version + ".xsd\" '" + sent.path + "' 2>'" + (scratch / "verdict") + "'";
            // The comparison works both ways: an invoice without doubts must pass, and one with
            // doubts must be refused. A doubt about something the schema accepts fails the test
            // too.
            EXPECT_EQ(std::system(command.c_str()) == 0, sent.doubts.empty())
                << contents_of(scratch / "verdict");
        }
        return xml;
    }

    // Many amounts below come from this one: 3 pieces at 190.00 are 570.00, the VAT at 22% is
    // 125.40, and the total is 695.40.
    static Document invoice() { return draft("FT", 19, town, {{"MAC", 3}}); }
    static void change_company(const std::function<void(Record<TBUT::Stored>&)>& how)
    {
        auto company = record_by_id<TBUT::Stored>(1);
        how(company);
        ASSERT_GE(store_record(company, 1), 0);
    }
    static void describe(Document& document, std::string_view text)
    {
        // The row goes in at the front, so the goods move down by one and a later call comes
        // before an earlier one. Indexes into the rows have to be used before this, or counted
        // anew.
        document.rows.emplace(document.rows.begin())->set(DBRI::article, "#").set(DBRI::description, text);
    }
    static std::int32_t counter()
    {
        // The local copy of the status is refreshed first, so that the answer is the stored
        // counter and not one read before the invoice was written.
        EXPECT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
        return company_status()[SYST::last_electronic_invoice];
    }

    SentInvoice sent;
    bool unjudged = false;
};

}

TEST_F(ElectronicInvoices, split_payment_leaves_the_vat_out_of_the_payment)
{
    Document document = invoice();
    document.head.set(DBDF::reason, "FVSP").set(DBDF::their_reference, "DET-41");
    // The labels are in lower and upper case on purpose, and the CUP has 18 characters, of which
    // the first 15 are expected in the file.
    document.head.set(DBDF::traceability, "cig:Z1A2B3C4D5 CUP:J12345678901234XYZ");
    document = confirmed(document);
    // The next number is then 42, which appears as 00042 in the file name and with ten digits in
    // ProgressivoInvio.
    change_settings([](auto status) { status.set(SYST::last_electronic_invoice, 41); });

    const std::string xml = written(document);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/IT09142700351_00042.xml");
    EXPECT_TRUE(sent.doubts.empty());
    // The total still has the VAT, 570.00 + 125.40 = 695.40, but the payment asks for 570.00.
    const std::pair<const char*, const char*> expected[] = {{"ProgressivoInvio", "0000000042"},
        {"FormatoTrasmissione", "FPA12"}, {"CodiceDestinatario", "UF7K2Q"}, {"TipoDocumento", "TD01"},
        {"CodiceCIG", "Z1A2B3C4D5"}, {"CodiceCUP", "J12345678901234"}, {"Descrizione", "Macinacaffè"},
        {"ImponibileImporto", "570.00"}, {"Imposta", "125.40"}, {"EsigibilitaIVA", "S"},
        {"ImportoTotaleDocumento", "695.40"}, {"ImportoPagamento", "570.00"},
        {"DataScadenzaPagamento", "2026-04-19"}, {"IBAN", "IT04W0987112700000000004521"}};
    for (const auto& [element, text] : expected)
        EXPECT_EQ(texts_of(xml, element), Texts {text}) << element;
    EXPECT_EQ(counter(), 42);
    // The number is also kept in the stored document and not just in the company's counter.
    EXPECT_EQ(find_record(DBDF::by_internal_number(document.number()))[DBDF::transmission], 42);

    turn(program_option::older_electronic_invoice, true);
    EXPECT_EQ(texts_of(written(document, "1.1"), "FormatoTrasmissione"), Texts {"SDI11"});
    // Writing the same document again takes a new number, 43 after 42.
    EXPECT_EQ(sent.transmission, 43);
}

TEST_F(ElectronicInvoices, only_what_bears_vat_splits_the_payment)
{
    Document document = draft("FT", 19, town, {{"MAC", 3}, {"TAZ", 1}});
    document.rows[1].set(DBRI::vat_code, "N6.7");
    document.head.set(DBDF::reason, "FVSP");
    // The VAT code of a row was changed after drafting, so the totals have to be worked out again
    // before the invoice is written.
    ASSERT_EQ(total_document(document), 0);
    const std::string xml = written(document);
    // The rates come twice, first for the two lines and then for the two summaries. Of the
    // summaries, the one at 22% is marked S and the one without VAT stays at I.
    EXPECT_EQ(texts_of(xml, "AliquotaIVA"), (Texts {"22.00", "0.00", "22.00", "0.00"}));
    EXPECT_EQ(texts_of(xml, "EsigibilitaIVA"), (Texts {"S", "I"}));
}

TEST(TenderCodes, are_read_as_people_write_them)
{
    // After a label even a short code such as Z1 is accepted, and words such as "non richiesto"
    // are not. Without a label, Z1A2B3C4D5 is taken for a CIG, but ten digits like 0522123456 or
    // ten characters with a full stop like "determina." are not.
    const struct {
        const char* text;
        const char* cig;
        const char* cup;
    } cases[] = {
        {"CIG:Z1A2B3C4D5 CUP:J12345678901234XYZ", "Z1A2B3C4D5", "J12345678901234"},
        {"CIG: Z1A2B3C4D5 CUP: J91B22000010004", "Z1A2B3C4D5", "J91B22000010004"},
        {"CUP: J91B22000010004 - CIG: 7654321AB0", "7654321AB0", "J91B22000010004"},
        {"cig Z1A2B3C4D5 cup J91B22000010004", "Z1A2B3C4D5", "J91B22000010004"},
        {"CIG: Z1A2B3C4D5, lotto 2", "Z1A2B3C4D5", ""},
        {"Z1A2B3C4D5 ", "Z1A2B3C4D5", ""},
        {"CIG:Z1 - CUP:", "Z1", ""},
        {"CIG non richiesto", "", ""},
        {"0522123456", "", ""},
        {"Determina 41", "", ""},
        {"determina.", "", ""},
    };
    for (const auto& [text, cig, cup] : cases) {
        const TenderCodes codes = tender_codes_in(text);
        EXPECT_EQ(codes.cig, cig) << text;
        EXPECT_EQ(codes.cup, cup) << text;
    }
}

TEST_F(ElectronicInvoices, what_the_schema_would_refuse_is_put_right)
{
    change_company([](auto& company) {
        company.set(TBUT::UTpr, "")
            .set(TBUT::UTre, "123456")
            .set(TBUT::UTra, "RE")
            .set(TBUT::UTts, ltso::limited);
        company.set(TBUT::UTte, "0522 123456").set(TBUT::UTem, "posta@emilia.example").set(TBUT::UTcs, 10000);
    });
    change(DBCF::by_code(town), [](auto& customer) {
        customer.set(DBCF::CFDE, std::string(40, 'a')).set(DBCF::CFDX, std::string(40, 'b'));
    });
    Document document = draft("NC", 19, town, {{"MAC", 1}, {"ZUC", 2}});
    // A discount of -5 is a surcharge, so MG is expected for both goods. The office code is in
    // lower case to see that this alone raises no doubt.
    document.head.set(DBDF::payment, "").set(DBDF::office_code, "uf7k2q").set(DBDF::discount, "-5");
    // The prefix *ra* sends the text to RiferimentoAmministrazione and *CA* sends it to Causale,
    // without the prefix itself. Accents are dropped, curly quotes become plain ones and the euro
    // sign becomes EUR. What XML reserves is then escaped.
    document.head.set(DBDF::their_reference, "Città 7").set(DBDF::contact, "*ra*Società");
    document.head.set(DBDF::more_reference, "*CA*“Reso” <b> & 5 €");
    // Has a tab, a line feed, a dash outside ASCII and a control character, which XML 1.0 does not
    // admit.
    document.rows[0].set(DBRI::description, "Tab\te a capo\n–\x01");
    document.rows[1].set(DBRI::vat_code, "N3.5");
    describe(document, "DdT nr. 125 del 03/02/17");
    // There is no 31 February, so this row must not add a second DataDDT. The two described rows
    // hold places 1 and 2, which is why the goods are numbered 3 and 4 below.
    describe(document, "DdT nr. 126 del 31/02/17");

    const std::string xml = written(document);
    EXPECT_TRUE(sent.doubts.empty());
    EXPECT_EQ(texts_of(xml, "TipoDocumento"), Texts {"TD04"});
    EXPECT_EQ(texts_of(xml, "CapitaleSociale"), Texts {"10000.00"});
    EXPECT_EQ(texts_of(xml, "SocioUnico"), Texts {"SM"});
    EXPECT_EQ(texts_of(xml, "Tipo"), (Texts {"MG", "MG"}));
    EXPECT_EQ(texts_of(xml, "Causale"), Texts {"&quot;Reso&quot; &lt;b&gt; &amp; 5 EUR"});
    EXPECT_EQ(texts_of(xml, "RiferimentoAmministrazione"), Texts {"Societa"});
    EXPECT_EQ(texts_of(xml, "DataDDT"), Texts {"2017-02-03"});
    EXPECT_EQ(texts_of(xml, "NumeroLinea"), (Texts {"3", "4"}));
    // Once for the line and once for its summary. The other row bears VAT and has no Natura.
    EXPECT_EQ(texts_of(xml, "Natura"), (Texts {"N3.5", "N3.5"}));

    Document flat_rate = invoice();
    flat_rate.rows[0].set(DBRI::vat_code, "FORF");
    EXPECT_EQ(texts_of(written(flat_rate), "Natura"), (Texts {"N2.2", "N2.2"}));
    EXPECT_TRUE(sent.doubts.empty());
}

TEST_F(ElectronicInvoices, prices_are_whole_and_discounts_told_once)
{
    Document document = draft("FT", 19, town, {{"MAC", 3, "10"}, {"TAZ", 7}});
    document.head.set(DBDF::discount, "5");
    const std::string xml = written(saved(document));
    EXPECT_EQ(texts_of(xml, "PrezzoUnitario"), (Texts {"190.00", "22.50"}));
    EXPECT_EQ(texts_of(xml, "Importo").size(), 2u);
    EXPECT_EQ(texts_of(xml, "Importo")[0], "27.55");
    EXPECT_EQ(texts_of(xml, "PrezzoTotale"), (Texts {"487.35", "149.62"}));
    turn(program_option::older_electronic_invoice, true);
    written(saved(document), "1.1");
    EXPECT_TRUE(sent.doubts.empty());
}

TEST_F(ElectronicInvoices, what_comes_back_has_its_price_below_zero)
{
    // Quantities go out positive and the minus moves to the price. A discount of 10% on -22.50
    // brings it up to -20.25, which is why it is told as a surcharge, MG, and two pieces make
    // -40.50. With the 570.00 of the first row that leaves 529.50, while the other row has a
    // summary of its own.
    Document document = draft("FT", 19, town, {{"MAC", 3}, {"TAZ", -2, "10"}, {"POSA", -1}});
    document.rows[2].set(DBRI::price, euro(90));
    const std::string xml = written(saved(document));
    EXPECT_TRUE(sent.doubts.empty());
    EXPECT_EQ(texts_of(xml, "Quantita"), (Texts {"3.00", "2.00", "1.00"}));
    EXPECT_EQ(texts_of(xml, "PrezzoUnitario"), (Texts {"190.00", "-22.50", "-90.00"}));
    EXPECT_EQ(texts_of(xml, "PrezzoTotale"), (Texts {"570.00", "-40.50", "-90.00"}));
    EXPECT_EQ(texts_of(xml, "Tipo"), Texts {"MG"});
    EXPECT_EQ(texts_of(xml, "ImponibileImporto"), (Texts {"529.50", "-90.00"}));
}

TEST_F(ElectronicInvoices, an_advance_and_the_duty_are_in_its_total)
{
    // The document is totalled with a changed copy of the settings, whose first duty bracket
    // charges 2 euro. The object used has to exist before the document is saved, because the duty
    // is worked out there.
    rules::Settings with_duty = rules::settings();
    with_duty.duty_brackets[0] = {euro(10000), euro(2)};
    const rules::UsedSettings used(with_duty);
    Document document = draft("FT", 19, town, {{"MAC", 3}, {"POSA", 2}});
    document.head.set(DBDF::payment, "RB3060").set(DBDF::charges_expenses, true);
    using namespace DBDF::Advance;
    document.head[DBDF::advance[0]]
        .set(number, 12)
        .set(suffix, "A")
        .set(date, march(3))
        .set(taxable, euro(200))
        .set(vat_code, "22")
        .set(vat, euro(44));
    // The same advance invoice, 12/A, appears in two slots because it had two VAT rates: 200 at
    // 22% with 44 of VAT, and 10 at 4% with 0.40. IdDocumento must still name it once.
    document.head[DBDF::advance[1]]
        .set(number, 12)
        .set(suffix, "A")
        .set(date, march(3))
        .set(taxable, euro(10))
        .set(vat_code, "4")
        .set(vat, euro("0,4"_d));
    document = saved(document);
    // Without a duty the comparison with ImportoBollo below would hold for zero on both sides and
    // prove nothing.
    ASSERT_NE(document.head[DBDF::stamps].euro, 0) << "the firm charges no duty";
    const std::string xml = written(document);
    EXPECT_TRUE(sent.doubts.empty());
    EXPECT_EQ(sum_of(xml, "ImportoTotaleDocumento"), document.head[DBDF::total].euro);
    EXPECT_EQ(
        sum_of(xml, "ImportoTotaleDocumento"), sum_of(xml, "ImponibileImporto") + sum_of(xml, "Imposta"));
    EXPECT_EQ(sum_of(xml, "ImportoPagamento"), document.head[DBDF::total].euro);
    // Charges are part of the taxable amount but have no line, so they have to be taken off before
    // the lines can be compared with it.
    EXPECT_EQ(sum_of(xml, "PrezzoTotale"), sum_of(xml, "ImponibileImporto") - sum_of(xml, "SpeseAccessorie"));
    EXPECT_EQ(sum_of(xml, "ImportoBollo"), document.head[DBDF::stamps].euro);
    EXPECT_NE(xml.find("Acconto fatt. 12/A del 03/03/2026"), xml.npos);
    EXPECT_EQ(texts_of(xml, "IdDocumento"), Texts {"12/A"}) << "two VAT rates, one invoice";
}

TEST_F(ElectronicInvoices, what_was_paid_before_is_not_asked_for_again)
{
    // An ordinary sale asks for the total less the deposit, 695.40 - 100 = 595.40. With split
    // payment the VAT is not asked for, so it is 570 - 100 = 470. A deposit that covers the whole
    // amount leaves out the DatiPagamento block altogether.
    const struct {
        const char* reason;
        Dec deposit;
        Texts asked;
    } cases[]
        = {{"FV", 100, {"595.40"}}, {"FV", "695,4"_d, {}}, {"FVSP", 100, {"470.00"}}, {"FVSP", 570, {}}};
    for (const auto& c : cases) {
        Document document = invoice();
        document.head.set(DBDF::reason, c.reason).set(DBDF::down_payment, euro(c.deposit));
        const std::string xml = written(saved(document));
        EXPECT_EQ(texts_of(xml, "ImportoPagamento"), c.asked) << c.reason << ' ' << c.deposit.text();
        EXPECT_EQ(xml.find("DatiPagamento") == xml.npos, c.asked.empty());
    }
}

TEST_F(ElectronicInvoices, nobody_pays_a_credit_note)
{
    const std::string xml = written(saved(draft("NC", 19, town, {{"TAZ", 5}})));
    EXPECT_EQ(xml.find("DatiPagamento"), xml.npos);
    // 5 pieces at 22.50 are 112.50, and with 24.75 of VAT they make 137.25. The total is told
    // although no payment is asked for.
    EXPECT_EQ(texts_of(xml, "ImportoTotaleDocumento"), Texts {"137.25"});
}

TEST_F(ElectronicInvoices, a_credit_note_names_its_invoice_and_that_ones_order)
{
    Document sold = invoice();
    sold.head.set(DBDF::their_reference, "DET-41").set(DBDF::traceability, "CIG:Z1A2B3C4D5");
    // The sale is confirmed first, so that the note can find it again by the words in its contact
    // field and take over its order and its CIG.
    sold = confirmed(sold);
    Document note = draft("NC", 19, town, {{"MAC", 1}});
    note.head.set(DBDF::contact, invoice_in_words(reference_of(sold.head), sold.head[DBDF::date]))
        .set(DBDF::more_reference, "Fattura 12/A del 30/12/2025");  // from another program
    const std::string xml = written(saved(note));
    // The order comes first, then the invoice found here, then 12/A, which is known from the typed
    // text alone, date included.
    EXPECT_EQ(texts_of(xml, "IdDocumento"), (Texts {"DET-41", reference_of(sold.head), "12/A"}));
    EXPECT_EQ(texts_of(xml, "CodiceCIG"), Texts {"Z1A2B3C4D5"});
    EXPECT_NE(xml.find("<Data>2025-12-30<"), xml.npos);
}

// Where the invoice is paid, an office may have another one lowered in its place.
TEST_F(ElectronicInvoices, a_credit_note_names_what_it_corrects_and_not_what_bears_its_money)
{
    const auto sold = [&](const char* order, const char* tender) {
        Document typed = invoice();
        typed.head.set(DBDF::their_reference, order).set(DBDF::traceability, tender);
        return confirmed(typed).head;
    };
    const auto name_of
        = [](DocumentHead head) { return invoice_in_words(reference_of(head), head[DBDF::date]); };
    const auto paid = sold("DET-41", ""), open = sold("DET-50", "CIG:Z1A2B3C4D5");
    const std::string open_item = database::item_reference(open[DBDF::date], reference_of(open));
    // The open item is that of the second sale in all three cases. When the contact names the paid
    // invoice, the order and tender of the open one must not slip in. When both are named in
    // words, the open one is listed without its order. When neither is, the open item itself tells
    // which invoice is meant, and its order and CIG come along.
    const struct {
        std::string contact, more_reference;
        Texts named, tenders;
    } cases[] = {
        {name_of(paid), "", {"DET-41", reference_of(paid)}, {}},
        {name_of(paid), name_of(open), {"DET-41", reference_of(paid), reference_of(open)}, {}},
        {"", "", {"DET-50", reference_of(open)}, {"Z1A2B3C4D5"}},
    };
    for (const auto& each : cases) {
        Document note = draft("NC", 19, town, {{"MAC", 1}});
        note.head.set(DBDF::contact, each.contact)
            .set(DBDF::more_reference, each.more_reference)
            .set(DBDF::open_item, open_item);
        const std::string xml = written(saved(note));
        EXPECT_EQ(texts_of(xml, "IdDocumento"), each.named);
        EXPECT_EQ(texts_of(xml, "CodiceCIG"), each.tenders);
    }
}

// What the last entry has of the VAT register: taxable amount and VAT.
static std::pair<Dec, Dec> registered()
{
    // The scan goes by number, so the entry left in last is the highest, and the one that the
    // latest confirmation made. Another entry made in between would be read in its place.
    std::int32_t last = 0;
    for (const auto& entry : scan(DBPN::by_number()))
        last = entry[DBPN::number];
    Dec taxable, vat;
    for (const auto& row : scan(DBRN::by_entry(last))) {
        // Rows without a VAT code do not belong to the VAT register and would distort the sums.
        if (row.blank(DBRN::vat_code))
            continue;
        taxable = taxable + row[DBRN::taxable];
        vat = vat + row[DBRN::vat];
    }
    // The sign is dropped, so that a credit note compares with the positive amounts of its file.
    return {taxable.absolute(), vat.absolute()};
}

TEST_F(ElectronicInvoices, a_sale_in_dollars_is_in_euro_to_the_cent_of_the_register)
{
    using namespace DBDF::Advance;
    // The last value is the share of the VAT that the payment asks for: 1 for all of it, 0 with
    // split payment. For the credit note it has no effect, because no payment is expected there.
    const std::tuple<const char*, std::function<void(Document&)>, Dec> cases[] = {
        {"NC", [](Document&) {}, {}},  // while no sale has a price of its own
        {"FT", [](Document&) {}, 1},
        {"FT", [](Document& d) { d.head.set(DBDF::reason, "FVSP"); }, 0},
        {"FT", [](Document& d) { d.head.set(DBDF::discount, "=10").set(DBDF::payment, "RB3060"); }, 1},
        {"FT",
            [](Document& d) {
                d.head[DBDF::advance[0]]
                    .set(number, 12)
                    .set(date, march(3))
                    .set(taxable, euro(100))
                    .set(vat_code, "22")
                    .set(vat, euro(22));
            },
            1},
    };
    for (const auto& [type, change, vat_asked] : cases) {
        Document document = draft(type, 19, town, {{"MAC", 3, "10+5"}, {"TAZ", 7}, {"ZUC", "1,7"_d}});
        document.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,0843"_d);
        document.head.set(DBDF::transport, euro("12,35"_d));
        change(document);
        // Confirming makes the entry that registered() reads further down, so no other document
        // may be confirmed before that.
        document = confirmed(document);
        const std::string xml = written(document);
        EXPECT_TRUE(sent.doubts.empty());
        const auto [taxable_amount, tax] = registered();
        EXPECT_EQ(sum_of(xml, "ImponibileImporto"), taxable_amount);
        EXPECT_EQ(sum_of(xml, "Imposta"), tax);
        EXPECT_EQ(sum_of(xml, "ImportoTotaleDocumento"), taxable_amount + tax);
        const bool is_paid = std::string_view(type) == "FT";
        EXPECT_EQ(
            sum_of(xml, "ImportoPagamento"), is_paid ? taxable_amount + tax.times(vat_asked, 2) : Dec());
        EXPECT_EQ(texts_of(xml, "Divisa"), Texts {"EUR"});
        // The original total in dollars and the rate survive in words, since the amounts
        // themselves are all in euro.
        EXPECT_EQ(texts_of(xml, "Causale"),
            Texts {"Totale " + grouped(document.head[DBDF::total].euro.at(2).text())
                + " USD. Cambio: 1 EUR = 1,0843 USD"});
        // The price comes from the converted line and not from the price in dollars: 570 / 1.0843
        // is 525.68, and a third of that is 175.227. Converting 190 directly would give 175.228.
        EXPECT_EQ(texts_of(xml, "PrezzoUnitario")[0], "175.227") << "three cost 570 dollars";
    }
    Document without_rate = invoice();
    without_rate.head.set(DBDF::currency, "CH");
    // A foreign currency without a rate is refused, as the amounts could not be turned into euro.
    EXPECT_EQ(write_electronic_invoice(without_rate, sent), refusal::exchange_rate_missing);
}

TEST_F(ElectronicInvoices, what_only_a_person_can_put_right_is_named)
{
    // Each case spoils one thing in a good invoice, so exactly one doubt has to come out, and it
    // must name that field.
    const std::pair<int, std::function<void(Document&)>> cases[] = {
        {lfef::reference, [](Document& d) { d.rows[0].set(DBRI::reference, std::string(21, 'r')); }},
        {lfef::description, [](Document& d) { d.rows[0].set(DBRI::description, ""); }},
        {lfef::office_code, [](Document& d) { d.head.set(DBDF::office_code, "UF7"); }},
        {lfef::rows, [](Document& d) { d.rows.clear(); }},
    };
    for (const auto& [field, spoil] : cases) {
        Document document = invoice();
        spoil(document);
        written(document);
        ASSERT_EQ(sent.doubts.size(), 1u) << field;
        EXPECT_EQ(sent.doubts[0].field, field);
    }
    change(DBCF::by_code(town), [](auto& customer) { customer.set(DBCF::CFcp, "4203"); });
    change_company([](auto& company) { company.set(TBUT::UTte, "+39 0522 123456"); });
    // The phone number appears twice: the first time cut to 12 characters, the second time whole,
    // with its 15. The doubt quotes it whole, and the customer's doubt also has his code.
    EXPECT_EQ(texts_of(written(invoice()), "Telefono"), (Texts {"+39 0522 123", "+39 0522 123456"}));
    EXPECT_EQ(sent.doubts,
        (std::vector<fatturapa::Doubt> {{lfec::company, "", lfef::phone, "+39 0522 123456"},
            {lfec::customer, "C00003", lfef::postcode, "4203"}}));
}

TEST_F(ElectronicInvoices, any_invoice_adds_up)
{
    // The fixed seed makes the same 25 invoices in each run, so a failure can be repeated.
    std::mt19937 random(14);
    const auto any = [&](const Texts& texts) { return texts[random() % texts.size()]; };
    for (int round = 0; round < 25; ++round) {
        Document document = draft("FT", 19, town, {{"MAC", 1}, {"TAZ", 1}, {"ZUC", 1}, {"MAC", -1}});
        for (auto& row : document.rows) {
            // The last row is a return with a far smaller range of quantities than the others
            // have.
            const bool comes_back = &row == &document.rows.back();
            row.set(DBRI::quantity,
                   rules::RowQuantity(
                       comes_back ? -Dec(1 + random() % 2000, 3) : Dec(1 + random() % 2000000, 3)))
                .set(DBRI::price, euro(Dec(1 + random() % 9000, 2)));
            row.set(DBRI::discount, any({"", "10+5", "3,5"}))
                .set(DBRI::vat_code, any({"22", "10", "N4", "N6.1"}));
        }
        document.head.set(DBDF::discount, any({"", "2", "-5", "=10"}))
            .set(DBDF::payment, any({"BB30", "RB3060"}));
        document.head.set(DBDF::transport, euro(random() % 3 * 15));
        const bool is_foreign = round % 2 != 0;
        if (is_foreign)
            document.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,0843"_d);
        // Rows, discounts and charges were changed after drafting, so the totals the file is
        // compared with have to be made anew.
        ASSERT_EQ(total_document(document), 0);

        const std::string xml = written(document);
        EXPECT_TRUE(sent.doubts.empty());
        const Dec total = sum_of(xml, "ImportoTotaleDocumento");
        const Dec sum = do_changeval(exchange_of(document.head), document.head[DBDF::total]).euro;
        // In euro the totals must be equal. In dollars the file adds up amounts that were
        // converted and rounded one by one, so it may be up to 4 cents away from the converted
        // total.
        EXPECT_LE((total - sum).absolute().compare(is_foreign ? "0,04"_d : Dec()), 0);
        EXPECT_EQ(total, sum_of(xml, "ImponibileImporto") + sum_of(xml, "Imposta"));
        EXPECT_EQ(total, sum_of(xml, "ImportoPagamento"));
        for (const std::string& line : texts_of(xml, "DatiRiepilogo")) {
            // The VAT of a summary is worked out again from its own rate and taxable amount, and
            // one cent of difference is allowed.
            const Dec tax = rules::vat_on(
                sum_of(line, "AliquotaIVA"), sum_of(line, "ImponibileImporto"), rules::Currency::euro);
            EXPECT_LE((tax - sum_of(line, "Imposta")).absolute().compare("0,01"_d), 0) << line;
        }
        const Dec lines = sum_of(xml, "PrezzoTotale") + sum_of(xml, "SpeseAccessorie");
        EXPECT_LE((lines - sum_of(xml, "ImponibileImporto")).absolute().compare("0,02"_d), 0);
        // No tolerance here: the price after discounts, times the quantity and rounded to cents,
        // has to give exactly the line's total.
        for (const std::string& line : texts_of(xml, "DettaglioLinee"))
            EXPECT_EQ(each_of(line).times(sum_of(line, "Quantita"), 2), sum_of(line, "PrezzoTotale")) << line;
    }
}

TEST_F(ElectronicInvoices, free_goods_show_what_is_taxed_and_ask_for_the_vat_alone)
{
    Document document = invoice();
    // With this causal the goods are free: they are still taxed on 570.00, but the payment asks
    // for the 125.40 of VAT and nothing else.
    document.head.set(DBDF::causal, "OMAG").set(DBDF::reason, "");
    const std::string xml = written(document);
    EXPECT_EQ(texts_of(xml, "PrezzoTotale"), Texts {"570.00"});
    EXPECT_EQ(texts_of(xml, "ImponibileImporto"), Texts {"570.00"});
    EXPECT_EQ(texts_of(xml, "Imposta"), Texts {"125.40"});
    EXPECT_EQ(texts_of(xml, "ImportoPagamento"), Texts {"125.40"});

    // At 1.25 dollars to the euro, 570 becomes 456.00, and 22% of that is 100.32.
    document.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    const std::string in_dollars = written(document);
    EXPECT_EQ(texts_of(in_dollars, "ImponibileImporto"), Texts {"456.00"});
    EXPECT_EQ(texts_of(in_dollars, "ImportoPagamento"), Texts {"100.32"});
}

TEST_F(ElectronicInvoices, persons_deferred_vat_and_typed_instalments)
{
    change_company(
        [](auto& company) { company.set(TBUT::UTPF, true).set(TBUT::UTCG, "Neri").set(TBUT::UTNM, "Ada"); });
    change(DBCF::by_code(town), [](auto& customer) {
        customer.set(DBCF::CFPF, true).set(DBCF::CFCM, "Belli").set(DBCF::CFNM, "Niccolò");
        customer.set(DBCF::CFPV, true).set(DBCF::CFcf, "BLLNCL70A01H223X");
    });
    // FVSP splits the payment in the other tests. Handled as deferred, it gives D in
    // EsigibilitaIVA and the VAT is asked for again, so the instalments must add up to 695.40.
    change(TBCC::by_code("FVSP"), [](auto& reason) { reason.set(TBCC::vat_handling, lcai::deferred); });
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, lcpt::one_by_one); });
    Document document = invoice();
    document.head.set(DBDF::reason, "FVSP").set(DBDF::payment, "RB3060");
    // The typed instalments, 600.00 and 95.40, replace what the payment terms would work out, and
    // each has its own date in the file.
    write_due_dates(DocumentTrade(document).head, {{march(25), euro(600)}, {march(31), euro("95,40"_d)}});

    const std::string xml = written(document);
    const std::pair<const char*, Texts> expected[] = {{"Nome", {"Ada", "Niccolò"}},
        {"Cognome", {"Neri", "Belli"}}, {"Denominazione", {}}, {"EsigibilitaIVA", {"D"}},
        {"Beneficiario", {"Neri Ada", "Neri Ada"}}, {"CondizioniPagamento", {"TP01"}},
        {"ModalitaPagamento", {"MP12", "MP12"}}, {"IBAN", {}}, {"ImportoPagamento", {"600.00", "95.40"}},
        {"DataScadenzaPagamento", {"2026-03-25", "2026-03-31"}}};
    for (const auto& [element, texts] : expected)
        EXPECT_EQ(texts_of(xml, element), texts) << element;
    EXPECT_EQ(texts_of(xml, "IdFiscaleIVA").size(), 1u) << "a private customer has none";

    // With the typed dates gone, a single payment for the whole total is expected.
    write_due_dates(DocumentTrade(document).head, {});
    EXPECT_EQ(texts_of(written(document), "ImportoPagamento"), Texts {"695.40"});
}

TEST_F(ElectronicInvoices, of_a_school_have_its_tax_code_alone)
{
    change(DBCF::by_code(town), [](auto& school) {
        school.set(DBCF::CFPI, "").set(DBCF::CFcf, "91012345678").set(DBCF::CFPV, false);
    });
    Document document = invoice();
    // The document has a VAT number of its own beside the customer's, so both are emptied.
    document.head.set(DBDF::vat_number, "");
    const std::string xml = written(document);
    EXPECT_EQ(texts_of(xml, "IdFiscaleIVA").size(), 1u) << "the company's own";
    EXPECT_EQ(texts_of(xml, "CodiceFiscale").back(), "91012345678");
}

TEST_F(ElectronicInvoices, name_the_country_of_a_customer_abroad_beside_his_number)
{
    Document document = invoice();
    // In the rows with 30 the country comes from the nation, as Norvegia gives NO and even Italia
    // gives IT. With another code it is the code that counts: Italia with 2 gives DE. Greece goes
    // out as EL.
    const struct {
        const char* nation;
        int union_code;
        const char* country;
        std::string number = "811907980";
    } cases[] = {
        {"Norvegia", 30, "NO"},
        {"Svizzera", 30, "CH", "CHE123456789"},
        {"Messico", 30, "MX"},
        {"Croazia", 29, "HR"},
        {"Croazia", 30, "HR"},
        {"Grecia", 4, "EL"},
        {"Italia", 2, "DE"},
        {"Italia", 30, "IT"},
    };
    for (const auto& c : cases) {
        change(DBCF::by_code(town), [&](auto& customer) {
            customer.set(DBCF::CFNA, nation_called(c.nation)).set(DBCF::CFCI, c.union_code);
        });
        // The number is stored together with its country, but IdCodice is expected to have the
        // number alone, as the country goes into IdPaese.
        document.head.set(DBDF::vat_number, whole_vat_number(c.number, c.country));
        const std::string xml = written(document);
        EXPECT_EQ(texts_of(xml, "Nazione"), (Texts {"IT", c.country})) << c.nation;
        EXPECT_EQ(texts_of(xml, "IdCodice").back(), c.number) << c.nation;
        EXPECT_EQ(texts_of(xml, "IdPaese"), (Texts {"IT", "IT", c.country})) << c.nation;
    }
}

TEST_F(ElectronicInvoices, a_refusal_or_a_full_disk_uses_no_number)
{
    const auto answer
        = [&](const Document& document) { return write_electronic_invoice(document, sent).code; };
    const Document document = saved(invoice());
    {
        // The disk is full within these braces alone, so that the refusals after them have their
        // own cause.
        const FullDisk disk;
        EXPECT_EQ(answer(document), file_error::disk_full);
    }
    EXPECT_EQ(answer(draft("FT", 19, hotel, {{"MAC", 1}})), refusal::office_code_missing);
    // From here on the damage adds up, as none of the changes is undone. The order therefore also
    // shows which check comes first: the missing VAT number is told before the missing name of the
    // person, and the company's missing tax code before what is wrong with the customer.
    Document exempt = document;
    exempt.rows[0].set(DBRI::vat_code, "N4");
    change(TBAI::by_code("N4"), [](auto& code) { code.set(TBAI::AIrn, ""); });
    EXPECT_EQ(answer(exempt), refusal::legal_reference_missing);
    change(DBCF::by_code(town), [](auto& customer) { customer.set(DBCF::CFPF, true); });
    EXPECT_EQ(answer(document), refusal::customer_person_missing);
    change(DBCF::by_code(town), [](auto& customer) { customer.set(DBCF::CFPI, ""); });
    Document without_number = document;
    without_number.head.set(DBDF::vat_number, "");
    EXPECT_EQ(answer(without_number), refusal::business_without_vat_number);
    change_company([](auto& company) { company.set(TBUT::UTcf, ""); });
    EXPECT_EQ(answer(document), refusal::company_tax_code_missing);

    // None of the attempts may leave a trace: the counter and the document's number are still 0,
    // and no half-written file remains in the folder.
    EXPECT_EQ(counter(), 0);
    EXPECT_EQ(find_record(DBDF::by_internal_number(document.number()))[DBDF::transmission], 0);
    EXPECT_TRUE(std::filesystem::is_empty(scratch / "Prova_Out"));
}

TEST_F(ElectronicInvoices, who_sends_at_the_same_moment_waits_for_the_next_number)
{
    const Document document = invoice();
    Record<SYST::Stored> theirs(company_status().bytes());
    const Served served;
    Colleague colleague(served.server);
    std::promise<void> has_number;
    // The colleague writes number 1 inside a transaction, gives the signal, and keeps the
    // transaction open for 200 milliseconds. The invoice below is started in that time and must
    // wait for the commit: read earlier, the counter would give 1 a second time.
    auto committed = colleague.begins([&] {
        Transaction transaction;
        EXPECT_GE(ZRTWrite_Systatus(theirs.set(SYST::last_electronic_invoice, 1)), 0);
        has_number.set_value();
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        return transaction.commit();
    });
    // Without this wait the invoice could be written before the colleague has taken his number.
    has_number.get_future().wait();
    written(document);
    EXPECT_EQ(committed.get(), 0);
    EXPECT_TRUE(sent.path.ends_with("_00002.xml")) << sent.path;
    EXPECT_EQ(counter(), 2);
}

TEST_F(ElectronicInvoices, a_number_that_another_workstation_took_is_not_taken_again)
{
    Record<SYST::Stored> theirs(company_status().bytes());
    // The file name has five places for the number. 123456 needs six, so its first two digits, 12,
    // are told by one letter, with A for 10, B for 11 and C for 12, which makes C3456.
    ASSERT_GE(ZRTWrite_Systatus(theirs.set(SYST::last_electronic_invoice, 123455)), 0);
    written(invoice());
    EXPECT_TRUE(sent.path.ends_with("_C3456.xml")) << sent.path;

    ASSERT_GE(ZRTWrite_Systatus(theirs.set(SYST::last_electronic_invoice, last_transmission)), 0);
    // Once the last number has been used there is no going back to the first: the invoice is
    // refused.
    EXPECT_EQ(write_electronic_invoice(invoice(), sent), refusal::transmissions_used_up);
    // The slash and the colon are dropped from the tax code, as they would change the path, while
    // 99999 still fits in five digits and needs no letter.
    EXPECT_EQ(xml_pa_get_file_name("IT", "../1:2", 99999), "IT..12_99999.xml");
}

}
