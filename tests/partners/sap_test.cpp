/*
 * Checks what is written for SAP systems by reading it back at fixed offsets and comparing fields
 * as text. Under HeadOffice, a sales document or typed entry becomes a stored journal entry,
 * vkm_scrivi_primanota turns that into text, and read_edi splits the text by the tables of idocs;
 * the customer list takes a similar path through a file. Under SuppliedBank, a confirmed or saved
 * document goes through crea_file_kpzsap into a file that is read with bank_records. The fixtures
 * set a clock, program options and agreed settings before a document is made, and their
 * destructors put back the clock or the option.
 */
#include "common/errors-sales.h"
#include "common/partners.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/partners/edi/invoice_file.h"
#include "norvo/partners/sap/bank_invoice.h"
#include "norvo/partners/sap/customer_idocs.h"
#include "norvo/partners/sap/entry_idoc.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "records/DBBA.h"
#include "tests/exchange/full_disk.h"
#include "tests/partners/edi_fixture.h"
#include "tests/partners/sap_reader.h"

namespace norvo {
namespace {

// Sets up a firm that sends its entries and customers to a head office. The values set here come
// back in the expected texts, so a change in the constructor changes the results of many tests.
class HeadOffice : public EdiPartners {
protected:
    HeadOffice()
    {
        // The fixed time shows up in results: 10 April 2026, 9:05 gives the serial 20260410090500
        // and the date in the name of the customer file. It also decides which months count as the
        // last two.
        install_clock(
            [] { return DateRecord {.year = 2026, .month = 4, .day = 10, .hour = 9, .minute = 5}; });
        // sap.cliente is the partner of a customer whose card has no number of its own, and
        // sap.conto his account in the customer file. Only the 22% rate has a code here, V9, so
        // items at another rate are expected with a blank code.
        agree("sap.mittente = EMILIA\nsap.porta = SAPPRD\nsap.cliente = 0000099999\nsap.ricavi = 1234567890\n"
              "sap.iva = 0021000022\nsap.iva.22 = V9\nsap.nome = Emilia\nsap.conto = 0012000001\n");
        // The table gives 40.01.001 twice, and the tests expect 4711, so the first line wins. The
        // lines end in three different ways, which the reader of the table has to accept.
        write("corrispondenza_pdc.txt", "40.01.001\t4711\r\n40.01.001\t9999\n30.01.001\t55\r");
        // Gives TAZ a sales account that is missing from the table above, so that an invoice with
        // MAC and TAZ has one account with a partner and one without.
        change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::sales_account, "40.01.003"); });
    }
    ~HeadOffice() override { install_clock(nullptr); }

    void write(const std::string& name, std::string_view text) const
    {
        // Binary mode keeps the line ends as given on a platform that would otherwise translate
        // them. An existing file is replaced, so a test can put its own table in place of the
        // constructor's.
        std::ofstream(scratch.folder / name, std::ios::binary) << text;
    }
    static database::StoredEntry last_entry()
    {
        database::StoredEntry entry;
        // There must be an entry already, as back() on an empty list is undefined. The two using
        // lines below bring both overloads of all into this class: one lists the records of an
        // index, the other the values of a field.
        EXPECT_GE(read_card(all(DBPN::by_number()).back()[DBPN::number], entry), 0);
        return entry;
    }
    static std::vector<EdiRecord> idoc_of(const database::StoredEntry& entry)
    {
        // The writer fills this string and returns 0 if it did. A refusal is reported by the
        // check, but the test goes on and reads whatever the string then holds.
        std::string file = "";
        EXPECT_EQ(vkm_scrivi_primanota(entry, {}, file), 0);
        return read_edi(idocs(), file);
    }
    using EdiPartners::all;
    using Sales::all;
};

TEST_F(HeadOffice, gets_an_invoice_as_items_one_to_eight)
{
    // MAC gives 190.00 and TAZ 90.00, both at 22%, and ZUC 52.00 at 10%. The VAT is 61.60 on
    // 280.00 and 5.20 on 52.00, so the customer owes 398.80. That makes one customer item, three
    // of revenue and two of VAT, numbered 001 to 006; the two E2FISET records go on with 007 and
    // 008.
    const Document invoice = confirmed(draft("02", 19, bar, {{"MAC", 1}, {"TAZ", 4}, {"ZUC", 2}}));
    const auto entry = last_entry();
    const auto records = idoc_of(entry);
    EXPECT_EQ(tags(records),
        (Texts {"EDI_DC40_U", "E2FIKPF", "E2FISEG", "E2FINBU", "E2FISEG", "E2FISEG", "E2FISEG", "E2FISEG",
            "E2FISEG", "E2FISET", "E2FISET"}));
    // A row lists the texts of one field in all records with that tag, in the order of the file.
    // Padding blanks are gone, so an empty text means a blank field, while leading zeros remain
    // and must match.
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {
        {"EDI_DC40_U", "type", {"FIDCCP02"}},
        {"EDI_DC40_U", "sender", {"EMILIA"}},
        {"EDI_DC40_U", "serial", {"20260410090500"}},
        {"E2FIKPF", "number", {"0000000001"}},
        {"E2FIKPF", "kind", {"CA"}},
        {"E2FIKPF", "date", {"20260319"}},
        {"E2FIKPF", "currency", {"EUR"}},
        {"E2FISEG", "item", {"001", "002", "003", "004", "005", "006"}},
        {"E2FISEG", "key", {"01", "50", "50", "50", "50", "50"}},
        {"E2FISEG", "side", {"S", "H", "H", "H", "H", "H"}},
        {"E2FISEG", "amount again",
            {"000000000398.80", "000000000190.00", "000000000090.00", "000000000052.00", "000000000061.60",
                "000000000005.20"}},
        {"E2FISEG", "vat code", {"", "V9", "V9", "", "V9", ""}},
        {"E2FISEG", "taxable", {"", "", "", "", "000000000280.00", "000000000052.00"}},
        {"E2FISEG", "our account", {"", "P4001001", "P4001003", "P4001001", "", ""}},
        {"E2FISEG", "partner", {"0000099999", "0000004711", "", "0000004711", "", ""}},
        {"E2FINBU", "customer", {"C00001"}},
        {"E2FINBU", "due", {"20260430"}},
        {"E2FINBU", "payment", {"Z060"}},
        {"E2FINBU", "reference", {"000000000000000000000000000001"}},
        {"E2FISET", "item", {"007", "008"}},
        {"E2FISET", "taxable", {"00000000000280.00", "00000000000052.00"}},
        {"E2FISET", "vat", {"000000000061.60", "000000000005.20"}},
        {"E2FISET", "side", {"H", "H"}},
    };
    // Checks that do not stop the test let one run show all the fields that differ; the message
    // names the tag and the field, which the table row alone would not show.
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(HeadOffice, books_a_credit_and_an_allowance_on_the_other_side)
{
    auto type = find_record(TBTD::by_code("NC"));
    EXPECT_GT(store_record(static_cast<const Record<TBTD::Stored>&>(type.set(TBTD::TDCD, "03")), 0), 0);
    // The number is followed by other words on the card: the partner is expected to be just its
    // first ten characters, 0000012345.
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFno, "0000012345 da pagare subito"); });
    confirmed(draft("03", 20, hotel, {{"MAC", 1}}));
    auto records = idoc_of(last_entry());
    EXPECT_EQ(all(records, "E2FIKPF", "kind"), Texts {"CB"});
    // Keys and sides go in pairs: 01 and 40 with S, 11 and 50 with H. A credit turns them all
    // round, so the customer moves from 01 to 11 and revenue and VAT from 50 to 40.
    EXPECT_EQ(all(records, "E2FISEG", "key"), (Texts {"11", "40", "40"}));
    EXPECT_EQ(all(records, "E2FISEG", "side"), (Texts {"H", "S", "S"}));
    EXPECT_EQ(
        all(records, "E2FISEG", "amount"), (Texts {"000000000231.80", "000000000190.00", "000000000041.80"}));
    EXPECT_EQ(all(records, "E2FISEG", "partner")[0], "0000012345");

    JournalEntry typed = new_entry(DBPN::invoice, "FV", march(21));
    typed.party = bar;
    typed.head.set(DBPN::document, "A7");
    // The allowance of -10 cannot keep its minus in the file: it goes to the other side, key 40,
    // as 10.00. The two VAT amounts share a code and make a single item, so four items are
    // expected and not five.
    typed.vat_rows = {{.account = "40.01.001", .taxable = 100, .vat_code = "22", .vat = 22},
        {.account = "40.01.003", .taxable = -10, .vat_code = "22", .vat = "-2,2"_d}};
    ASSERT_GT(write_entry(typed), 0);
    records = idoc_of(last_entry());
    EXPECT_EQ(all(records, "E2FISEG", "key"), (Texts {"01", "50", "40", "50"}));
    EXPECT_EQ(all(records, "E2FISEG", "amount")[2], "000000000010.00");
    EXPECT_EQ(all(records, "E2FIKPF", "kind"), Texts {""});
    EXPECT_EQ(all(records, "E2FINBU", "due"), Texts {""});
}

TEST_F(HeadOffice, reads_euros_of_an_invoice_in_dollars)
{
    Document invoice = draft("02", 19, bar, {{"MAC", 1}});
    // The entry is kept in euros whatever the invoice was written in, so the header must name EUR
    // although the document says US.
    invoice.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    confirmed(invoice);
    EXPECT_EQ(all(idoc_of(last_entry()), "E2FIKPF", "currency"), Texts {"EUR"});
}

TEST_F(HeadOffice, gets_a_payment_in_four_records_with_its_amount_once)
{
    JournalEntry payment = new_entry(DBPN::general, "INC", march(30));
    // A row gives the debit account, the credit account, a document number and the two amounts.
    // The cash account gets no item of its own in the file: the customer's item and its E2FINBU
    // are all that follows the header, so the 50 appears as one total.
    payment.rows = {{"10.01.001", std::string(bar), "261", 50, 50, ""}};
    database::StoredEntry stored;
    // to_stored converts the entry without writing it to the archive, so idoc_of can be tried on
    // entries that were never saved.
    ASSERT_EQ(to_stored(payment, stored), 0);
    const auto records = idoc_of(stored);
    EXPECT_EQ(tags(records), (Texts {"EDI_DC40_U", "E2FIKPF", "E2FISEG", "E2FINBU"}));
    EXPECT_EQ(all(records, "E2FINBU", "total"), Texts {"000000000050.00"});
}

TEST_F(HeadOffice, gets_the_entries_of_new_invoices_with_the_next_exchange)
{
    // The option is on before the invoice is confirmed and until the batch has run. It is turned
    // off by hand, as the destructor of HeadOffice resets only the clock.
    turn(entries_for_other_program, true);
    change_settings([](auto status) { status.set(SYST::exported_archives, 0x10); });
    confirmed(draft("02", 19, bar, {{"MAC", 1}}));
    EXPECT_EQ(export_batch(DBPN::code), 0);
    turn(entries_for_other_program, false);
    const auto records = read_edi(idocs(), contents_of(scratch / "Prova_Out/600_primanota.txt"));
    EXPECT_EQ(all(records, "E2FIKPF", "kind"), Texts {"CA"});
    EXPECT_EQ(all(records, "E2FINBU", "total"), Texts {"000000000231.80"});
}

TEST_F(HeadOffice, books_each_customer_on_the_side_where_the_entry_has_him)
{
    // With this setting and the payment CONT, confirming the invoice also books its collection,
    // which is then the last entry. The customer is on the credit side there: key 11, side H, for
    // 190.00 plus 22%, 231.80.
    change_settings([](auto status) { status.set(SYST::closes_invoices, 1); });
    Document invoice = draft("02", 19, bar, {{"MAC", 1}});
    invoice.head.set(DBDF::payment, "CONT");
    confirmed(invoice);
    auto records = idoc_of(last_entry());  // its collection, under the invoice's number
    EXPECT_EQ(all(records, "E2FISEG", "key"), Texts {"11"});
    EXPECT_EQ(all(records, "E2FISEG", "side"), Texts {"H"});
    EXPECT_EQ(all(records, "E2FINBU", "total"), Texts {"000000000231.80"});

    const std::string cash = "10.01.001";
    // In these rows # stands for the side that other rows fill. A customer in the first column is
    // debited, key 01 and side S, and one in the second is credited, key 11 and side H. Parts for
    // the same customer are added up, 20 + 10 = 30, and customers come in the order in which the
    // entry first names them.
    const struct {
        std::vector<GeneralRow> rows;
        Texts customers, keys, sides, amounts;
    } cases[] = {
        // A bill comes back unpaid
        {{{std::string(bar), cash, "", 50, 50, ""}}, {"C00001"}, {"01"}, {"S"}, {"000000000050.00"}},
        // Two pay with one transfer, the first in two parts
        {{{cash, "#", "", 90, 0, ""}, {"#", std::string(bar), "", 0, 20, ""},
             {"#", std::string(hotel), "", 0, 60, ""}, {"#", std::string(bar), "", 0, 10, ""}},
            {"C00001", "C00002"}, {"11", "11"}, {"H", "H"}, {"000000000030.00", "000000000060.00"}},
        // One takes over what the other owes
        {{{std::string(hotel), std::string(bar), "", 40, 40, ""}}, {"C00002", "C00001"}, {"01", "11"},
            {"S", "H"}, {"000000000040.00", "000000000040.00"}},
    };
    for (const auto& c : cases) {
        JournalEntry entry = new_entry(DBPN::general, "INC", march(30));
        entry.rows = c.rows;
        database::StoredEntry stored;
        ASSERT_EQ(to_stored(entry, stored), 0);
        records = idoc_of(stored);
        EXPECT_EQ(all(records, "E2FINBU", "customer"), c.customers);
        EXPECT_EQ(all(records, "E2FISEG", "key"), c.keys);
        EXPECT_EQ(all(records, "E2FISEG", "side"), c.sides);
        EXPECT_EQ(all(records, "E2FISEG", "amount"), c.amounts);
    }
}

// Nothing there makes the payment of an invoice that is paid at once.
TEST_F(HeadOffice, gets_what_was_paid_at_once_too)
{
    turn(entries_for_other_program, true);
    change_settings([](auto status) { status.set(SYST::exported_archives, 0x10); });
    JournalEntry typed = new_entry(DBPN::invoice, "FV", march(21));
    typed.party = bar;
    // CONT as the collection reason makes a second entry beside the invoice. The file therefore
    // holds 122.00 twice: first with keys 01, 50 and 50 for the invoice, then with 11 for the
    // collection.
    typed.head.set(DBPN::document, "A7").set(DBPN::collection_reason, "CONT");
    typed.vat_rows = {{.account = "40.01.001", .taxable = 100, .vat_code = "22", .vat = 22}};
    ASSERT_GT(write_entry(typed), 0);
    EXPECT_EQ(export_batch(DBPN::code), 0);
    turn(entries_for_other_program, false);
    const auto records = read_edi(idocs(), contents_of(scratch / "Prova_Out/600_primanota.txt"));
    EXPECT_EQ(all(records, "E2FINBU", "total"), (Texts {"000000000122.00", "000000000122.00"}));
    EXPECT_EQ(all(records, "E2FISEG", "key"), (Texts {"01", "50", "50", "11"}));
}

TEST_F(HeadOffice, leaves_accounts_that_have_none_there_blank)
{
    // The account is in the table, but with nothing behind the tab. Its partner must stay blank
    // and not become ten zeros, which would look like a number. Index 1 is the revenue item,
    // behind the customer's.
    write("corrispondenza_pdc.txt", "40.01.001\t\r\n");
    confirmed(draft("02", 19, bar, {{"MAC", 1}}));
    EXPECT_EQ(all(idoc_of(last_entry()), "E2FISEG", "partner")[1], "");
}

TEST_F(HeadOffice, gets_any_text_in_its_place)
{
    // Quotes, tabs, line breaks and a euro sign in a card or a document number must not shift a
    // field or split a record, so the list of tags below is the same as for plain text.
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFno, "\"0\t;\r\n7€"); });
    JournalEntry typed = new_entry(DBPN::invoice, "FV", march(21));
    typed.party = bar;
    typed.head.set(DBPN::document, "A\t\"\r\n7");
    typed.vat_rows = {{.account = "40.01.001", .taxable = "0,5"_d, .vat_code = "22", .vat = "0,11"_d}};
    database::StoredEntry stored;
    ASSERT_EQ(to_stored(typed, stored), 0);
    const auto records = idoc_of(stored);
    EXPECT_EQ(tags(records),
        (Texts {"EDI_DC40_U", "E2FIKPF", "E2FISEG", "E2FINBU", "E2FISEG", "E2FISEG", "E2FISET"}));
    // The control characters become one blank each, so the document number keeps its six
    // characters, and four zeros fill it up to ten.
    EXPECT_EQ(all(records, "E2FIKPF", "number"), Texts {"0000A \"  7"});
    EXPECT_EQ(all(records, "E2FISEG", "amount")[1], "000000000000.50");

    // The amount in E2FISEG has 15 places, room for twelve digits before the point. This figure
    // has thirteen, and with .00 it would need 16, so the entry is refused rather than cut, and
    // the caller's string keeps what it held.
    typed.vat_rows[0].taxable = 1'000'000'000'000;
    ASSERT_EQ(to_stored(typed, stored), 0);
    std::string file = "before";
    EXPECT_EQ(vkm_scrivi_primanota(stored, {}, file), refusal::figure_too_long);
    EXPECT_EQ(file, "before");
}

TEST_F(HeadOffice, gets_no_entry_without_what_was_agreed)
{
    // agree replaces the settings of the constructor and does not add to them, so all but the port
    // are missing now. The refusal names the settings although the entry is empty as well, and the
    // string is left alone.
    agree("sap.porta = SAPPRD\n");
    std::string file = "before";
    const Unattended nobody;
    EXPECT_EQ(vkm_scrivi_primanota(database::StoredEntry(), {}, file), refusal::firm_setting_missing);
    EXPECT_EQ(file, "before");
}

TEST_F(HeadOffice, gets_the_customers_of_the_last_two_months)
{
    // The name is split over two fields by length: 35 characters, the last of them a blank, then
    // five more, D'Ami; the rest is cut off. In the second name the accented letter and the tab
    // become one blank each.
    change(DBCF::by_code(bar), [](auto& card) {
        card.set(DBCF::CFDE, "Bar Aurora e pasticceria siciliana D'Amico").set(DBCF::CFDX, "di Zoè\tBianchi");
        card.set(DBCF::CFPF, true);
    });
    // The short bank code is filled up to five digits, so 123 is read as 00123 in front of 02600.
    change(DBBA::by_code("B00002"), [](auto& bank) { bank.set(DBBA::BAAB, "123"); });
    // Without a VAT number the field must stay blank, with no country code standing there alone.
    // The hotel's own number takes the place of sap.conto as its account.
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFPI, "").set(DBCF::CFno, "0012000002"); });
    saved(draft("FT", 31, hotel, {{"MAC", 1}}));
    saved(draft("FT", 2, bar, {{"MAC", 1}}));
    saved(draft("FT", 3, bar, {{"MAC", 1}}));
    Document later = draft("FT", 31, town, {{"MAC", 1}});
    // Day 32 of March is 1 April, in the current month of the fixed clock, so this customer is
    // left out. The bar has two documents and is still listed once, and the list follows the
    // customer codes, not the order of saving.
    later.head.set(DBDF::date, march(32));
    saved(later);
    Unattended desk;
    vkm_dump_clienti();
    const std::string path = scratch / "Prova_Out/CLIENTI_Emilia20260410.TXT";
    ASSERT_EQ(desk.said.size(), 1U);
    EXPECT_EQ(desk.said[0], "Generato il file " + path + " (clienti: 2).");
    const auto records = read_edi(idocs(), contents_of(path));
    EXPECT_EQ(tags(records),
        (Texts {
            "EDI_DC40_U", "E2KNA1M", "E2KNB1M", "E2KNBKM", "EDI_DC40_U", "E2KNA1M", "E2KNB1M", "E2KNBKM"}));
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {
        {"EDI_DC40_U", "message", {"DEBMAS", "DEBMAS"}},
        {"E2KNA1M", "code", {"8C00001", "8C00002"}},
        {"E2KNA1M", "name", {"Bar Aurora e pasticceria siciliana", "Hotel Gabbiano"}},
        {"E2KNA1M", "end of name", {"D'Ami", ""}},
        {"E2KNA1M", "second name", {"di Zo  Bianchi", ""}},
        {"E2KNA1M", "vat", {"IT09235810349", ""}},
        {"E2KNA1M", "person", {"X", ""}},
        {"E2KNB1M", "account", {"0012000001", "0012000002"}},
        {"E2KNB1M", "payment", {"Z060", "Z030"}},
        {"E2KNBKM", "country and codes", {"IT 0012302600", ""}},
        {"E2KNBKM", "codes again", {"0012302600", ""}},
        {"E2KNBKM", "check", {"24", ""}},
    };
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(HeadOffice, reads_of_december_until_february)
{
    for (const auto& [month, customers] : {std::pair(1, 1), {2, 1}, {3, 0}}) {
        // Static, so that the lambda can read it without a capture. The value is read when the
        // clock is asked, so it must be set before anything in the pass needs the date.
        static int now;
        now = month;
        install_clock(
            [] { return DateRecord {.year = 2026, .month = static_cast<std::int16_t>(now), .day = 9}; });
        Document december = draft("FT", 10, bar, {{"MAC", 1}});
        december.head.set(DBDF::date, day_number(2025, 12, 10));
        // Saved in the first pass and still there in the later ones. In January and February
        // December is one of the two months before the current one; in March it is not, and a
        // message with 0 customers is still expected.
        if (month == 1)
            saved(december);
        Unattended desk;
        vkm_dump_clienti();
        ASSERT_EQ(desk.said.size(), 1U);
        EXPECT_TRUE(desk.said[0].ends_with(formatted("(clienti: %d).", customers))) << month << desk.said[0];
    }
}

// ---- A bank whom a reseller supplies

class SuppliedBank : public EdiPartners {
protected:
    // Sets up a reseller who bills a bank. C00001, the bar, stands second in the list of
    // customers, so the tests also depend on the list being split at its comma.
    SuppliedBank()
    {
        turn(program_option::reseller, true);
        agree("kpz.clienti = C00009, C00001\nkpz.fatture = Tolvanek_KPZ_Fatture_\nkpz.codice = KPZ\n"
              "kpz.testata = Tolvanek per KPZ\nedi.mittente = 8012345000017\n");
        // One SC of TAZ is twelve pieces; the file gives quantities in pieces, so a row sold by SC
        // has to be converted.
        change(DBMG::by_code("TAZ"),
            [](auto& card) { card.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    }
    ~SuppliedBank() override { turn(program_option::reseller, false); }

    static void name_item(Document& document, std::size_t row, std::string_view order, std::string_view item)
    {
        // The bank's order starts at character 4 of the reference and the item at character 20. An
        // order of more than 16 characters would be overwritten by the item, and an item of more
        // than 10 would make the text longer than 30.
        std::string reference(30, ' ');
        reference.replace(4, order.size(), order).replace(20, item.size(), item);
        document.rows[row].set(DBRI::reference, reference);
    }
    std::vector<EdiRecord> sent_records(const Document& document)
    {
        // Emptied first, so that a path or message from an earlier call cannot pass for this
        // one's. Tests read sent after the call, and must copy what they need before the next.
        sent = {};
        const Unattended nobody;
        EXPECT_EQ(crea_file_kpzsap(document.number(), sent), 0);
        return read_edi(bank_records(), contents_of(sent.path));
    }
};

TEST_F(SuppliedBank, reads_what_each_item_of_its_orders_costs)
{
    Document invoice = draft("FT", 19, bar, {{"MAC", 1}, {"TAZ", 1}, {"ZUC", 1}, {"TAZ", 6}});
    DocumentTrade trade(invoice);
    trade.row(1).set(&OfRow::unit, "SC");
    scrivo_rigastato(trade, trade.row(1));
    name_item(invoice, 0, "4500000002", "00010");
    name_item(invoice, 1, "4500000001", "00020");
    name_item(invoice, 3, "4500000001", "00020");
    Record<DBRI::Stored> note;
    note.set(DBRI::article, "#").set(DBRI::description, "DdT nr. 125 del 03/03/26");
    // Inserted after the rows were named, since the indexes behind it shift by one: ZUC becomes
    // row 4, as the message about its missing order says. The delivery note applies to the rows
    // below it, so MAC above it has none.
    invoice.rows.insert(invoice.rows.begin() + 2, note);
    const auto records = sent_records(confirmed(invoice));
    EXPECT_EQ(sent.path, scratch / "Tolvanek_KPZ_Fatture_1.txt");
    EXPECT_EQ(sent.left_out,
        Texts {"Riga 4, articolo ZUC: il numero dell'ordine della banca, che manca nel suo riferimento"});
    // Taken from the stored document and filled up with zeros to the 29 places of the field. The
    // rows come sorted by order, the one without an order first. The two TAZ rows have the same
    // order and item and become one: 12 + 6 = 18 pieces, 22.50 + 135.00 = 157.50.
    const Dec total = find_record(DBDF::by_internal_number(1))[DBDF::total].euro;
    const struct {
        const char *tag, *field;
        Texts texts;
    } expected[] = {
        {"1", "X", {"X"}},
        {"1", "kind", {"KA"}},
        {"1", "date", {"20260319"}},
        {"1", "total", {std::string(29 - total.text().size(), '0') + total.text()}},
        {"1", "sign", {""}},
        {"2", "row", {"1", "2", "3"}},
        {"2", "order", {"", "4500000001", "4500000002"}},
        {"2", "position", {"", "00020", "00010"}},
        {"2", "note", {"125", "125", ""}},
        {"2", "note date", {"20260303", "20260303", ""}},
        {"2", "quantity", {"1,00", "18,00", "1,00"}},
        {"2", "amount",
            {"00000000000000000000000026,00", "00000000000000000000000157,50",
                "00000000000000000000000190,00"}},
    };
    for (const auto& e : expected)
        EXPECT_EQ(all(records, e.tag, e.field), e.texts) << e.tag << " " << e.field;
}

TEST_F(SuppliedBank, reads_signs_behind_the_amounts)
{
    // In a credit an ordinary row is negative for the bank and gets a minus behind its amount. The
    // row with quantity -1 turns positive again, so its sign is blank and its 26,00 is the same as
    // on an invoice.
    Document credit = draft("NC", 19, bar, {{"MAC", 1}, {"ZUC", -1}});
    name_item(credit, 0, "4500000001", "00010");
    name_item(credit, 1, "4500000001", "00020");
    const auto records = sent_records(confirmed(credit));
    EXPECT_EQ(all(records, "1", "X"), Texts {""});
    EXPECT_EQ(all(records, "1", "kind"), Texts {"KB"});
    EXPECT_EQ(all(records, "1", "sign"), Texts {"-"});
    EXPECT_EQ(all(records, "2", "sign"), (Texts {"-", ""}));
    EXPECT_EQ(all(records, "2", "amount")[1], "00000000000000000000000026,00");
}

TEST_F(SuppliedBank, finds_its_order_behind_a_letter_with_an_accent)
{
    Document invoice = draft("FT", 19, bar, {{"MAC", 1}});
    // Places are counted in characters: the degree sign is one character but two bytes in UTF-8,
    // so counting bytes would start one place too early and find neither the order nor the item.
    invoice.rows[0].set(DBRI::reference, "N°  4500000001      00010");
    const auto records = sent_records(confirmed(invoice));
    EXPECT_EQ(all(records, "2", "order"), Texts {"4500000001"});
    EXPECT_EQ(all(records, "2", "position"), Texts {"00010"});
}

TEST_F(SuppliedBank, reads_any_text_and_amounts_to_the_cent)
{
    // The price needs its four decimals: 100 times 1.2346 is 123.46, whereas a price rounded to
    // 1.23 would give 123.00. Only the amount is rounded to the cent.
    change_settings([](auto status) { status.set(SYST::euro_price_decimals, 4); });
    Document invoice = draft("FT", 19, bar, {{"MAC", "0,5"_d}, {"ZUC", 100}});
    DocumentTrade trade(invoice);
    trade.row(1).set(&OfRow::price, euro("1,2346"_d));
    scrivo_rigastato(trade, trade.row(1));
    invoice.rows[0].set(DBRI::reference, "A\t;\"\r\n2€\n1");
    name_item(invoice, 1, "4500000001", "00010");
    auto records = sent_records(confirmed(invoice));
    EXPECT_EQ(tags(records), (Texts {"1", "2", "2"}));
    EXPECT_EQ(all(records, "2", "quantity"), (Texts {"0,50", "100,00"}));
    EXPECT_EQ(all(records, "2", "amount")[1], "00000000000000000000000123,46");

    // A document with nothing but a text row still gets its head record, and no record of kind 2.
    invoice = draft("FT", 19, bar, {});
    invoice.rows.emplace_back().set(DBRI::article, "#").set(DBRI::description, "Nulla");
    EXPECT_EQ(tags(sent_records(saved(invoice))), Texts {"1"});
}

TEST_F(SuppliedBank, loses_no_unsent_file_to_a_document_with_the_same_number)
{
    const Document invoice = confirmed(draft("FT", 19, bar, {{"MAC", 1}}));
    const Document credit = confirmed(draft("NC", 19, bar, {{"MAC", 1}}));
    sent_records(invoice);
    // Copied with the file's contents before the credit is sent, because sent_records empties sent
    // and the credit, also number 1, takes the same path.
    const std::string path = sent.path;
    const std::string of_invoice = contents_of(path);
    // The first time the invoice's file is in the way, so it is moved to Old and the message says
    // so. The second time the credit meets its own file, which is replaced without such a message,
    // so Old still holds just the invoice.
    for (int times = 0; times < 2; ++times) {  // its own file is replaced
        EXPECT_EQ(all(sent_records(credit), "1", "kind"), Texts {"KB"});
        ASSERT_EQ(sent.path, path);
        EXPECT_TRUE(sent.said.ends_with("(documento nr. 1/NC).")) << sent.said;
        EXPECT_EQ(sent.said.find("ora è nella cartella Old") != sent.said.npos, times == 0) << sent.said;
        Texts kept;
        for (const auto& file : std::filesystem::directory_iterator(scratch / "Old"))
            kept.push_back(contents_of(file.path()));
        EXPECT_EQ(kept, Texts {of_invoice});
    }
}

TEST_F(SuppliedBank, gets_no_other_file_and_nobody_else_gets_this_one)
{
    const Document invoice = saved(draft("FT", 19, bar, {{"MAC", 1}}));
    const Document note = saved(draft("DT", 19, bar, {{"MAC", 1}}));
    const Document other = saved(draft("FT", 19, hotel, {{"MAC", 1}}));
    // Both the customer and the type must fit: a delivery note to the bar is not for the bank, nor
    // is an invoice to the hotel, which is not in kpz.clienti.
    EXPECT_TRUE(sap::is_for_bank(invoice.head.bytes()));
    EXPECT_FALSE(sap::is_for_bank(note.head.bytes()));
    EXPECT_FALSE(sap::is_for_bank(other.head.bytes()));
    // These settings replace the earlier ones. The refusal names the missing kpz settings in one
    // text, separated by a comma, so that they can be filled in together.
    agree("kpz.clienti = C00001\nkpz.codice = KPZ\n");
    EXPECT_EQ(crea_file_kpzsap(invoice.number(), sent), refusal::firm_setting_missing);
    EXPECT_EQ(sent.at, "kpz.fatture, kpz.testata");
}

}
}
