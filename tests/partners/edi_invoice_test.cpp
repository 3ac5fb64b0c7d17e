/*
 * Exports invoices and credit notes as INVOIC files and compares the records read back with
 * figures worked out by hand, or with the electronic invoice of the same document. The usual path
 * is draft, save or confirm, then sent_records, which expects success and leaves path, message and
 * left-out rows in the fixture's sent. Tests of refusals and of file numbers call
 * export_documento_fiscale themselves. Cards, firm settings and the last file number persist
 * between exports within a test, so the order of the changes matters.
 */
#include "common/errors-sales.h"
#include "common/partners.h"
#include "kt4/base/text.h"
#include "norvo/exchange/electronic_invoice.h"
#include "norvo/exchange/file_number.h"
#include "norvo/partners/edi/invoice_file.h"
#include "norvo/prints/job.h"
#include "norvo/sales/document_print.h"
#include "tests/exchange/full_disk.h"
#include "tests/partners/edi_fixture.h"

#include <filesystem>
#include <future>

namespace norvo {
namespace {

// Adds a levy article, SIAE, to the firm and customer of the base fixture. It costs 0,69 a piece
// and has the VAT code 22SI, a copy of 22 with the same rate. That shows whether the export groups
// VAT by rate or by code.
class EdiInvoices : public EdiPartners {
protected:
    EdiInvoices()
    {
        // The levy, under a VAT code of its own
        auto vat = find_record(TBAI::by_code("22"));
        EXPECT_GT(store_record(vat.set(TBAI::AICD, "22SI"), 0), 0);
        auto levy = find_record(DBMG::by_code("TAZ"));
        levy.set(DBMG::MGCD, "SIAE").set(DBMG::category, "SVSIAE").set(DBMG::vat_code, "22SI");
        levy.set(DBMG::sale_price, euro("0,69"_d)).set(DBMG::kept_in_stock, false);
        EXPECT_GT(store_record(static_cast<const Record<DBMG::Stored>&>(levy), 0), 0);
    }

    // The SIAE row directly follows TAZ and has the same quantity of 4, so it is the levy on those
    // four pieces. MAC has a discount of 10 percent, which makes 171 euro of its price of 190.
    Document invoice()
    {
        return confirmed(draft("FT", 19, bar, {{"MAC", 3, "10"}, {"TAZ", 4}, {"SIAE", 4}, {"ZUC", 2}}));
    }

    std::vector<EdiRecord> sent_records(const Document& document)
    {
        sent = {};
        const Unattended nobody;
        // EXPECT and not ASSERT, because ASSERT returns without a value and this function has to
        // return records. After a failure the reading goes on with whatever path sent has.
        EXPECT_EQ(export_documento_fiscale(document.number(), sent), 0);
        return read_edi(invoic(), contents_of(sent.path));
    }
};

TEST_F(EdiInvoices, say_what_the_invoice_says)
{
    const auto records = sent_records(invoice());
    EXPECT_EQ(sent.path, scratch / "Prova_Out/INVOIC0000001.txt");
    EXPECT_EQ(sent.said, "Generato il file INVOIC0000001.txt (fattura nr. 1).");
    // Four rows give three DET groups: the levy is no line of its own but the ALD record inside
    // the group of TAZ.
    EXPECT_EQ(tags(records),
        (Texts {"BGM", "NAS", "NAB", "NAI", "NAT", "FTX", "PAT", "PAT", "DET", "DES", "TAX", "NAD", "DET",
            "DES", "TAX", "ALD", "NAD", "DET", "DES", "TAX", "NAD", "FTT", "FTT", "FTT", "FTT", "FTT", "FTT",
            "FTT", "FTT", "FTT", "FTT", "IVA", "IVA", "TMA"}));

    // Amounts and quantities have a sign and three implied decimals, rates have four. The VAT of
    // TAZ includes its levy: 90 + 2,76 is 92,76, and 22 percent of that is 20,41. The first IVA
    // record joins 22 and 22SI: 513 + 90 + 2,76 = 605,76. TMA's lines leave the levy out, 513 + 90
    // + 52 = 655, while its total has it: 605,76 + 133,27 + 52 + 5,20 = 796,23.
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {
        {"BGM", "recipient", {"8098765000013"}},
        {"BGM", "recipient kind", {"14"}},
        {"BGM", "message", {"INVACC"}},
        {"BGM", "number", {"1"}},
        {"BGM", "date", {"20260319"}},
        {"NAS", "name", {"Emilia Forniture Srl"}},
        {"NAS", "rea", {"RE-123456"}},
        {"NAI", "vat", {"09235810349"}},
        {"PAT", "kind", {"21", "21"}},
        {"PAT", "account", {"IT-24-H-09872-02600-000000031870", "IT-24-H-09872-02600-000000031870"}},
        {"DET", "line", {"000001", "000002", "000003"}},
        {"DET", "barcode", {"8001234500011", "8001234500028", "8001234500035"}},
        {"DET", "invoiced", {"+000000000003000", "+000000000004000", "+000000000002000"}},
        {"DET", "price", {"+000000000171000", "+000000000022500", "+000000000026000"}},
        {"DET", "total", {"+000000000513000", "+000000000090000", "+000000000052000"}},
        {"TAX", "rate", {"0220000", "0220000", "0100000"}},
        {"TAX", "vat", {"+000000000112860", "+000000000020410", "+000000000005200"}},
        {"ALD", "amount", {"+000000000000690"}},
        {"NAT", "name", {"Bar Aurora"}},
        {"NAD", "code", Texts(3, "8098765000020")},
        {"NAD", "town", Texts(3, "Reggio Emilia")},
        {"NAD", "note", {"1", "1", "1"}},
        {"IVA", "taxable", {"+000000000605760", "+000000000052000"}},
        {"IVA", "vat", {"+000000000133270", "+000000000005200"}},
        {"TMA", "total", {"+000000000796230"}},
        {"TMA", "lines", {"+000000000655000"}},
    };
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(EdiInvoices, have_the_names_and_addresses_that_the_customers_notes_want)
{
    Sheet customer(*getnamedarchinfo(DBCF::code));
    customer.edit(find_record(DBCF::by_code(bar)).id);
    // A line that begins with a marker between # signs changes one field, and other lines are
    // ignored. In NAD the text is joined to the name with a colon, in NAB after padding with
    // blanks. The marker without text leaves the address as it was.
    customer.card.set_notes("Chiude il lunedì\n#NADRAGSOCD# Banco nord\n#NADINDIRD#\n#NABRAGSOCB#Gruppo\n");
    // Stops here on failure, because without the saved notes the name checks below would fail for
    // a misleading reason.
    ASSERT_EQ(customer.card.check(), 0);
    ASSERT_GT(customer.card.save(), 0);
    const auto records = sent_records(saved(draft("FT", 19, bar, {{"MAC", 1}})));
    EXPECT_EQ(all(records, "NAD", "name"), Texts {"Bar Aurora:Banco nord"});
    EXPECT_EQ(all(records, "NAD", "address"), Texts {"Via Emilia 12"});
    EXPECT_EQ(all(records, "NAB", "name"), Texts {"Bar Aurora                         Gruppo"});
}

TEST_F(EdiInvoices, leave_out_an_hour_of_departure_that_nobody_knows)
{
    // Midnight counts as unknown, just like no_time. The count looks for the whole text, so a
    // remark with an hour after the date would not match.
    for (const int hour : {0, static_cast<int>(no_time)}) {
        Document document = draft("FT", 19, bar, {{"MAC", 1}});
        document.head.set(DBDF::departure_date, march(19)).set(DBDF::departure_time, hour);
        const Texts remarks = all(sent_records(saved(document)), "FTT", "text");
        EXPECT_EQ(std::ranges::count(remarks, "Data e ora ritiro o inizio trasporto:19/03/26"), 1) << hour;
    }
}

// Both files of an invoice ask for the same money on the same days.
TEST_F(EdiInvoices, agree_with_the_electronic_form)
{
    rules::Settings with_duty = rules::settings();
    with_duty.duty_brackets[0] = {euro(10000), euro(2)};
    const rules::UsedSettings used(with_duty);
    Document typed = draft("FT", 19, bar, {{"MAC", 3, "10"}, {"TAZ", 4}, {"SIAE", 4}, {"ZUC", 2}});
    // Payment in two parts, expenses, duty and an advance pull the total away from the sum of the
    // lines, which is where the two files could come to differ.
    typed.head.set(DBDF::payment, "RB3060").set(DBDF::charges_expenses, true);
    using namespace DBDF::Advance;
    typed.head[DBDF::advance[0]].set(number, 12).set(date, march(3)).set(taxable, euro(200));
    typed.head[DBDF::advance[0]].set(vat_code, "22").set(vat, euro(44));
    const Document document = saved(typed);
    // Without a duty on the document the comparison would still pass but prove nothing about it.
    ASSERT_NE(document.head[DBDF::stamps].euro, 0) << "the firm charges no duty";
    const auto records = sent_records(document);
    SentInvoice electronic;
    ASSERT_EQ(write_electronic_invoice(document, electronic), 0);
    const std::string xml = contents_of(electronic.path);
    // Turns a figure of the EDI file into the form of the XML. For +000000000796230 and two
    // decimals, the sign and zeros go, leaving 796230, the last digit is dropped, and the point
    // goes in before the last two: 796.23. The tags around it keep a longer number from matching.
    const auto in_xml = [&](const std::string& element, std::string digits, std::size_t decimals) {
        digits.erase(0, digits.find_first_not_of("+0"));
        digits.resize(digits.size() - (3 - decimals));
        digits.insert(digits.size() - decimals, decimals ? "." : "");
        return xml.find("<" + element + ">" + digits + "</") != xml.npos;
    };
    EXPECT_TRUE(in_xml("ImportoTotaleDocumento", all(records, "TMA", "total").front(), 2));
    // Adds whole thousandths, so the sums can be compared exactly. std::stol accepts the leading
    // sign.
    const auto sum = [&](std::string_view tag, std::string_view field) {
        long thousandths = 0;
        for (const std::string& figure : all(records, tag, field))
            thousandths += std::stol(figure);
        return thousandths;
    };
    EXPECT_EQ(sum("PAT", "amount"), sum("TMA", "total"));
    EXPECT_EQ(sum("IVA", "taxable") + sum("IVA", "vat"), sum("TMA", "total"));
    // The advance has no record of its own but is reported, as the totals already subtract it.
    EXPECT_EQ(sent.left_out, Texts {"La riga dell'acconto di 200 euro, che i totali detraggono"});
    for (const std::string& amount : all(records, "PAT", "amount"))
        EXPECT_TRUE(in_xml("ImportoPagamento", amount, 2)) << amount;
    // The later hyphen goes in first, so that position 4 is still right for the other: 20260430
    // becomes 202604-30, then 2026-04-30. The loop takes a copy because insert changes the text.
    // Searching for the end of the element name is enough to find the due date.
    for (std::string day : all(records, "PAT", "due"))
        EXPECT_NE(xml.find("Pagamento>" + day.insert(6, "-").insert(4, "-") + "</"), xml.npos) << day;
}

TEST_F(EdiInvoices, for_the_online_retailer_have_the_levy_in_the_price)
{
    // The customer is second in the list and in lower case, and must be recognised all the same.
    agree(std::string(agreed_values) + "edi.clienti_online = C00009, c00001\nedi.online = 8055555000011\n");
    const auto records = sent_records(invoice());
    EXPECT_EQ(all(records, "BGM", "recipient"), Texts {"8055555000011"});
    EXPECT_EQ(all(records, "NAS", "vat"), Texts {"IT09142700351"});
    // The levy moves into the price: 22,50 + 0,69 = 23,19, and four pieces make 92,76. The VAT
    // stays at 20,41, there is no ALD, and TMA's lines grow by 2,76 to 657,76.
    EXPECT_EQ(all(records, "DET", "price")[1], "+000000000023190");
    EXPECT_EQ(all(records, "DET", "total")[1], "+000000000092760");
    EXPECT_EQ(all(records, "DET", "their code")[1], "8001234500028");
    EXPECT_EQ(all(records, "TAX", "vat")[1], "+000000000020410");
    EXPECT_TRUE(all(records, "ALD", "amount").empty());
    EXPECT_EQ(all(records, "TMA", "lines"), Texts {"+000000000657760"});

    // A piece's price is rounded, the line's amount is not
    change(DBMG::by_code("MAC"),
        [](auto& card) { card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    // 100 boxes at 10 euro are 1000 euro, and the levy on 1200 pieces is 828, together 1828. A
    // piece costs 10/12 euro, and 1200 times a rounded 0,83 would give just 996, so the total must
    // come from the line's amount.
    Document boxes = draft("FT", 19, bar, {{"MAC", 100}, {"SIAE", 1200}});
    DocumentTrade trade(boxes);
    trade.row(0).set(&OfRow::unit, "SC");
    trade.row(0).set(&OfRow::price, euro(10));
    scrivo_rigastato(trade, trade.row(0));
    EXPECT_EQ(all(sent_records(saved(boxes)), "DET", "total"), Texts {"+000000001828000"});
}

TEST_F(EdiInvoices, deferred_and_credited_name_their_documents)
{
    // Without edi.accompagnatorie the invoice counts as deferred: the message is INVOIC, and the
    // goods must have come with delivery notes named in the rows.
    agree("edi.mittente = 8012345000017\n");
    Document document = draft("FT", 19, bar, {{"MAC", 1}, {"TAZ", 1}});
    // The later place is filled first, so that the other insertion does not shift it. The rows
    // become note 125, MAC, note 126, TAZ, and the export reads number and date out of the
    // description above an article.
    for (const auto& [place, note] :
        {std::pair(1, "DdT nr. 126 del 04/02/17"), std::pair(0, "DdT nr. 125 del 03/02/17")})
        document.rows.emplace(document.rows.begin() + place)
            ->set(DBRI::article, "################")
            .set(DBRI::description, note);
    auto records = sent_records(saved(document));
    EXPECT_EQ(all(records, "BGM", "message"), Texts {"INVOIC"});
    EXPECT_EQ(all(records, "NAD", "note"), (Texts {"125", "126"}));
    EXPECT_EQ(all(records, "NAD", "note date"), (Texts {"20170203", "20170204"}));

    agree(std::string(agreed_values));
    document = draft("NC", 19, bar, {{"MAC", 1}});
    // The open item names the credited invoice and comes back in RFN.
    document.head.set(DBDF::reason, "NCVF").set(DBDF::open_item, "2612");
    records = sent_records(saved(document));
    EXPECT_EQ(all(records, "BGM", "message"), Texts {"NOTACC"});
    EXPECT_EQ(all(records, "RFN", "invoice"), Texts {"2612"});
    // The file is number 2 although the credit note is number 1: files have a count of their own,
    // shared by invoices and credit notes.
    EXPECT_EQ(sent.said, "Generato il file INVOIC0000002.txt (nota di credito nr. 1).");
}

TEST_F(EdiInvoices, of_several_shops_say_where_each_ones_goods_went)
{
    constexpr std::string_view shop = "C00002";
    // The shop has the same partner code as the bar but another delivery point, so the two differ
    // in where the goods go, not in who is invoiced.
    change(DBCF::by_code(shop), [](auto& card) {
        card.set(DBCF::CFRI, "8098765000013").set(DBCF::CFR3, "8098765000037");
        card.set(DBCF::CFin, "Via Modena 1").set(DBCF::CFcp, "41121").set(DBCF::CFlo, "Modena");
    });
    const Unattended nobody;
    std::vector<Document> notes;
    for (const std::string_view destination : {shop, std::string_view(), shop}) {
        Document note = draft("DT", 10, bar, {{"MAC", 1}});
        // An empty destination means the customer's own address. The grouping flag lets the three
        // notes end up in one invoice.
        note.head.set(DBDF::groups_notes, true).set(DBDF::destination, destination);
        notes.push_back(confirmed(note));
    }
    const auto invoices = invoiced(notes, march(12));
    // Guards front() below, which must not be called on an empty vector.
    ASSERT_EQ(invoices.size(), 1u);
    const Document& invoice = invoices.front().invoice;
    const auto records = sent_records(invoice);
    EXPECT_EQ(all(records, "BGM", "message"), Texts {"INVOIC"});  // though other goods travel with theirs
    EXPECT_EQ(all(records, "NAD", "code"), (Texts {"8098765000037", "8098765000020", "8098765000037"}));
    EXPECT_EQ(all(records, "NAD", "town"), (Texts {"Modena", "Reggio Emilia", "Modena"}));

    Document credit = draft("NC", 19, bar, {});
    // The credit note names the invoice in words and takes over its rows, and from these the
    // export has to find the same three places again.
    credit.head.set(DBDF::contact, invoice_in_words(reference_of(invoice.head), march(12)));
    credit.rows = invoice.rows;
    EXPECT_EQ(all(sent_records(saved(credit)), "NAD", "code"), all(records, "NAD", "code"));
}

// Two boxes of twelve are 24 pieces of a twelfth of the price.
TEST_F(EdiInvoices, count_in_pieces)
{
    change(DBMG::by_code("MAC"),
        [](auto& card) { card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    Document document = draft("FT", 19, bar, {{"MAC", 2}});
    DocumentTrade trade(document);
    trade.row(0).set(&OfRow::unit, "SC");
    // 2280 is twelve times 190, so the price of a piece comes out exact, and 24 times 190 equals
    // the 4560 of two boxes.
    trade.row(0).set(&OfRow::price, euro(2280));
    scrivo_rigastato(trade, trade.row(0));
    const auto records = sent_records(saved(document));
    EXPECT_EQ(all(records, "DET", "invoiced"), Texts {"+000000000024000"});
    EXPECT_EQ(all(records, "DET", "price"), Texts {"+000000000190000"});
    EXPECT_EQ(all(records, "DET", "total"), Texts {"+000000004560000"});
}

TEST_F(EdiInvoices, write_any_quantity_and_name_what_is_not_on_file)
{
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    Document document = draft("FT", 19, bar, {{"MAC", "0,5"_d}, {"TAZ", -1}, {"ZUC", 100}});
    DocumentTrade trade(document);
    // Four decimals are needed for this price to be kept. The price field cuts it to 1,234, but
    // the total uses the full price: 100 times 1,2346 is 123,46, where the cut price would give
    // 123,40.
    trade.row(2).set(&OfRow::price, euro("1,2346"_d));
    scrivo_rigastato(trade, trade.row(2));
    document = saved(document);
    auto records = sent_records(document);
    // Unlike the delivery advice, an invoice may have a negative quantity. The minus stands on
    // quantity and total, while the price stays positive.
    EXPECT_EQ(all(records, "DET", "invoiced"),
        (Texts {"+000000000000500", "-000000000001000", "+000000000100000"}));
    EXPECT_EQ(
        all(records, "DET", "price"), (Texts {"+000000000190000", "+000000000022500", "+000000000001234"}));
    EXPECT_EQ(
        all(records, "DET", "total"), (Texts {"+000000000095000", "-000000000022500", "+000000000123460"}));
    // The article goes after the document was saved, so the row still names a code that no card
    // has. Such a row is left out and reported, and the rest is still sent.
    ASSERT_GE(remove_record(find_record(DBMG::by_code("ZUC"))), 0);
    records = sent_records(document);
    EXPECT_EQ(all(records, "DET", "line"), (Texts {"000001", "000002"}));
    EXPECT_EQ(sent.left_out, Texts {"Riga 3: l'articolo ZUC non è in archivio"});
}

// A backup knows nothing of the file that left after it was made.
TEST_F(EdiInvoices, leave_no_file_in_the_place_of_one_that_is_there)
{
    const Document document = invoice();
    SentFile sent;
    ASSERT_EQ(export_documento_fiscale(document.number(), sent), 0);
    // Copied, because the next export writes its own path into sent.
    const std::string first = sent.path;
    // Puts the count back to 0, as a restored backup would. Number 1 is then next, but its file
    // exists, so the export moves on to 2.
    ASSERT_EQ(ZRTWrite_Systatus(company_status().set(SYST::last_edi_invoice, 0)), 0);
    ASSERT_EQ(export_documento_fiscale(document.number(), sent), 0);
    EXPECT_EQ(first, std::string(scratch / "Prova_Out/INVOIC0000001.txt"));
    EXPECT_EQ(sent.path, std::string(scratch / "Prova_Out/INVOIC0000002.txt"));
}

// The second waits for the first, who stays at work for a while.
TEST_F(EdiInvoices, of_two_colleagues_who_send_at_once_have_two_numbers)
{
    const Document document = invoice();
    const Unattended nobody;
    std::filesystem::create_directory(scratch / "Prova_Out");  // however late the colleague gets there
    std::promise<void> begins;
    // Declared outside the block, so that number is destroyed first even if an assertion returns
    // early. A future from std::async waits for its thread when destroyed, and that thread is
    // waiting for the number.
    std::future<std::pair<Result, std::string>> colleague;
    {
        const std::string first = scratch / "Prova_Out/INVOIC0000001.txt";
        // Takes the next number and holds it while the colleague tries to send.
        FileNumber number(SYST::last_edi_invoice, [&](std::int32_t) { return first; });
        // Forces a real thread. With a deferred start nothing would run before get(), and wait_for
        // would not report a timeout.
        colleague = std::async(std::launch::async, [&] {
            // The thread logs in and chooses the firm for itself before it exports.
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            // Signalled after the login, so that the 200 milliseconds below measure the wait for
            // the number and not the login.
            begins.set_value();
            SentFile his;
            const Result result = export_documento_fiscale(document.number(), his);
            return std::pair(result, his.path);
        });
        begins.get_future().wait();
        EXPECT_EQ(colleague.wait_for(std::chrono::milliseconds(200)), std::future_status::timeout);
        OutFile file(first);
        file.write("ours");
        ASSERT_EQ(number.commit(file), 0);
    }
    // Asked for outside the block, when number is gone and the colleague can go on. He gets 2, and
    // the first file keeps its content.
    EXPECT_EQ(colleague.get(), std::pair(Result(), std::string(scratch / "Prova_Out/INVOIC0000002.txt")));
    EXPECT_EQ(contents_of(scratch / "Prova_Out/INVOIC0000001.txt"), "ours");
}

// Whatever stands in the cards, the number of records and their lengths stay.
TEST_F(EdiInvoices, take_any_text)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFDE, wild).set(DBCF::CFin, wild); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::description, wild); });
    Document document = draft("FT", 19, bar, {{"MAC", 1}});
    document.head.set(DBDF::remarks, wild);
    const auto records = sent_records(saved(document));
    // The same 24 records as for one article with plain text: 12 up to its NAD, 10 FTT, one IVA
    // and TMA.
    EXPECT_EQ(records.size(), 24u);
    EXPECT_EQ(to_utf8(all(records, "DES", "text").front()), "L'\"Età\"; 5 €  DET fine");
}

TEST_F(EdiInvoices, what_a_partner_would_refuse_is_named_and_uses_no_number)
{
    // Returns the code and the place it names. The check for the file runs on every refusal, so
    // none may leave INVOIC0000001.txt behind.
    const auto refused = [&](const Document& document) {
        sent = {};
        const Unattended nobody;
        const Result result = export_documento_fiscale(document.number(), sent);
        EXPECT_FALSE(std::filesystem::exists(scratch / "Prova_Out/INVOIC0000001.txt"));
        return std::pair(result.code, sent.at);
    };
    using Refused = std::pair<std::int32_t, std::string>;
    // ZUC stands first, so that the missing barcode of MAC must be reported as row 2.
    const Document document = saved(draft("FT", 19, bar, {{"ZUC", 1}, {"MAC", 1}}));

    agree("edi.rea = 1\n");
    EXPECT_EQ(refused(document), Refused(refusal::firm_setting_missing, "edi.mittente"));
    // Without the list of accompanying documents the invoice is deferred, and its first row has no
    // delivery note above it.
    agree("edi.mittente = 8012345000017\n");
    EXPECT_EQ(refused(document), Refused(refusal::first_row_without_delivery, ""));
    agree(std::string(agreed_values));
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::barcode, ""); });
    EXPECT_EQ(refused(document), Refused(refusal::barcode_missing, "Riga 2, articolo MAC"));
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::barcode, "8001234500011"); });
    const struct {
        Field field;
        const char* without;
        Refused refusal;
    } gaps[] = {
        {DBCF::CFRI, "", {refusal::edi_code_missing, "Bar Aurora"}},
        {DBCF::CFR3, "", {refusal::delivery_point_missing, "Bar Aurora"}},
        {DBCF::CFlo, "", {refusal::address_has_gaps, "Bar Aurora"}},
        {DBCF::CF1a, "Magazzino", {refusal::address_has_gaps, "Bar Aurora, Prima destinazione"}},
    };
    for (const auto& gap : gaps) {
        // Kept whole and copied back byte by byte after the refusal, so that the next case meets a
        // single gap.
        const Record<DBCF::Stored> whole = find_record(DBCF::by_code(bar));
        change(DBCF::by_code(bar),
            [&](auto& card) { stored::put_text(gap.field.in(card.bytes()), gap.without); });
        EXPECT_EQ(refused(document), gap.refusal);
        change(
            DBCF::by_code(bar), [&](auto& card) { std::ranges::copy(whole.bytes(), card.bytes().begin()); });
    }
    {
        // Lasts to the end of the block. A failed write must return a negative code and, like the
        // refusals, leave no file.
        const FullDisk disk;
        EXPECT_LT(refused(document).first, 0);
    }
    Document dollars = draft("FT", 19, bar, {{"MAC", 1}});
    dollars.head.set(DBDF::currency, "US");
    EXPECT_EQ(refused(saved(dollars)), Refused(refusal::file_needs_euro, ""));

    // After all those refusals the first file that succeeds still gets number 1.
    sent_records(document);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/INVOIC0000001.txt");
    // The number has seven digits, so 9999999 is followed by 1. The old file must be removed
    // first, or its number would be passed over as taken.
    change_settings([](auto status) { status.set(SYST::last_edi_invoice, 9'999'999); });
    std::filesystem::remove(sent.path);
    sent_records(document);
    EXPECT_EQ(sent.path, scratch / "Prova_Out/INVOIC0000001.txt");
}

}
}
