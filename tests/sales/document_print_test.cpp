/*
 * Tests what sales documents and parcel labels look like on paper. A test drafts a document in
 * memory, changes its head, its rows or the stored cards and settings, and prints it; the pages
 * are caught in printed, where the expected texts are looked for line by line or by their order in
 * the whole text. Many sums rest on two articles: one MAC costs 190,00, or 231,80 with 41,80 of
 * VAT, and one ZUC costs 26,00. Labels come from stampa_soprapacco, which takes just the head and
 * does not clear the pages before it.
 */
#include "norvo/sales/document_print.h"

#include "database/entry_facts.h"
#include "kt4/printing/characters.h"
#include "norvo/sales/confirmation.h"
#include "norvo/sales/parcel_labels.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/nations.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBOR.h"
#include "records/TBVA.h"
#include "tests/prints/firms_layouts.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

class DocumentPrint : public Sales {
protected:
    // Takes a copy, so the totals worked out here do not reach the caller's document, which can be
    // changed and printed again. The old pages go first, so that a test sees its latest print
    // alone. It returns void because the ASSERT macros need that; when one fails it leaves this
    // helper, not the calling test.
    void print(Document document)
    {
        printed.pages.clear();
        ASSERT_EQ(total_document(document), 0);
        ASSERT_EQ(print_document(document, find_record(TBTD::by_code(document.head[DBDF::type]))), 0);
    }
    std::string print_into_text_file(const Document& document)
    {
        const std::string path = scratch / "stampa.txt";
        {
            // The redirection lives as long as this block, so it has ended before the file is
            // read.
            const PrintRedirection to_text([&] { return printing::text_destination(path); });
            print(document);
        }
        return contents_of(path);
    }
    // Pages count from 1 here, as on paper, whereas printed.pages is indexed from 0.
    std::ptrdiff_t count_on_page(std::size_t page, const std::vector<std::string>& texts) const
    {
        return std::ranges::count_if(
            printed.lines(page), [&](const std::string& line) { return printing::line_has(line, texts); });
    }
    bool on_page(std::size_t page, const std::vector<std::string>& texts) const
    {
        return count_on_page(page, texts) > 0;
    }

    Printed printed;
};

TEST_F(DocumentPrint, however_many_rows_the_totals_close_the_last_page_of_every_copy)
{
    // Two copies, so half of the pages belong to each, and page last + 1 begins the second copy
    // with its own page 1.
    change(TBTD::by_code("FT"), [](auto& type) { type.set(TBTD::TDNC, 2); });
    for (const std::size_t rows : {1, 25, 30, 35, 40, 45, 90}) {
        Document invoice = draft("FT", 12, bar, std::vector<Sold>(rows, {"ZUC", 1}));
        invoice.head.set(DBDF::parcels, 7);
        print(invoice);
        const std::size_t last = printed.pages.size() / 2;
        EXPECT_EQ(printed.count({"ZUC", "26,00", "26,00"}), 2 * std::ssize(invoice.rows));
        EXPECT_TRUE(on_page(last + 1, {"Pagina 1"}) && on_page(last + 1, {"Copia 2 di 2"})) << printed.text();
        // page % last is 0 on the closing page of either copy: with 2 pages a copy, on pages 2 and
        // 4. Totals and parcels belong there and "segue" on the others. An article is expected on
        // every page, so the totals may not be pushed onto a page without rows.
        for (std::size_t page = 1; page <= 2 * last; ++page) {
            EXPECT_EQ(on_page(page, {"Totale"}), page % last == 0) << rows << " rows, page " << page;
            EXPECT_EQ(on_page(page, {"COLLI"}), page % last == 0);
            EXPECT_TRUE(on_page(page, {"ZUC", "26,00", "26,00"})) << rows << " rows, page " << page;
            EXPECT_NE(on_page(page, {"segue"}), page % last == 0);
        }
    }
}

TEST_F(DocumentPrint, a_text_stays_on_the_page_of_its_article)
{
    constexpr int articles = 40;
    for (const int without : {0, 1}) {  // so that one of the two pages has an odd line left
        Document invoice = draft("FT", 12, bar, std::vector<Sold>(articles, {"ZUC", 1}));
        // From the last article backwards, so that a row put in does not shift the places still to
        // come. Index row lies just behind article row - 1; with without = 1 the first article
        // gets no text, hence the one ZUC more on page 1.
        for (int row = articles; row > without; --row)
            make_description(DocumentTrade(invoice).insert_row(row), "Con filtro");
        print(invoice);
        ASSERT_GT(printed.pages.size(), 1u);
        for (std::size_t page = 1; page <= printed.pages.size(); ++page) {
            const std::ptrdiff_t texts = count_on_page(page, {"Con filtro"});
            EXPECT_EQ(count_on_page(page, {"ZUC"}), texts + (page == 1 ? without : 0)) << printed.text();
        }
    }
}

TEST_F(DocumentPrint, a_draft_has_no_number_but_the_one_that_it_is_about_to_get)
{
    const Document invoice = saved(draft("FT", 12, hotel, {{"ZUC", 1}}));
    // The refusal comes after printing: confirm_document has already printed the invoice with the
    // number it would get, and still returns 0.
    const Confirming steps {.print = print_document, .agreed = [](const Document&) { return false; }};
    ASSERT_EQ(print_stored_document(invoice.number(), steps), 0);
    EXPECT_TRUE(printed.has_line({"Fattura da confermare"})) << printed.text();
    printed.pages.clear();
    ASSERT_EQ(confirm_document(invoice.number(), steps), 0);
    EXPECT_TRUE(printed.has_line({"Fattura 1"})) << printed.text();
    printed.pages.clear();
    // invoice is the copy from before the confirmation and has no number, so its label gives type
    // and date instead.
    stampa_soprapacco(invoice.head);
    EXPECT_TRUE(printed.has_line({"Documento FT del 12/03/2026"})) << printed.text();
}

TEST_F(DocumentPrint, only_who_is_to_pay_reads_when_and_how)
{
    for (const char* type : {"FT", "NC"}) {
        print(draft(type, 12, bar, {{"ZUC", 1}}));
        // Compared through string_view, since == between two const char* would compare addresses.
        const bool pays = type == std::string_view("FT");
        EXPECT_EQ(printed.has_line({"PAGAMENTO"}), pays) << printed.text();
        EXPECT_EQ(printed.has_line({"30/04/2026"}), pays) << printed.text();
    }
}

TEST_F(DocumentPrint, only_an_invoice_with_vat_says_when_it_is_due)
{
    Document invoice = draft("FT", 12, bar, {{"ZUC", 1}, {"MAC", 1}});
    const char* const due_at_once = "Operazione con IVA a esigibilità immediata";
    // Works on the one invoice, so exemptions add up: after row 0 the MAC row still bears VAT and
    // the sentence stays, after row 1 no row does and it goes. The result is true when the
    // sentence is missing.
    const auto exempt = [&](std::size_t row) {
        invoice.rows[row].set(DBRI::vat_code, "N4").set(DBRI::vat_rate, 0);
        print(invoice);
        return !printed.has_line({due_at_once});
    };
    EXPECT_FALSE(exempt(0)) << printed.text();
    EXPECT_TRUE(exempt(1)) << printed.text();
}

TEST_F(DocumentPrint, a_vat_number_abroad_begins_with_its_country)
{
    // The prefix is added where it lacks, 129273398 becoming DE129273398, and is not doubled where
    // the card already has it. Country 9 gets none.
    const struct {
        int country;
        const char* number;
        const char* printed;
    } cases[] = {{2, "129273398", "DE129273398"}, {2, "DE129273398", "DE129273398"},
        {9, "01462790351", "01462790351"}, {30, "CHE123456", "CHE123456"}};
    for (const auto& c : cases) {
        change(DBCF::by_code(town),
            [&](auto& card) { card.set(DBCF::CFCI, c.country).set(DBCF::CFPI, c.number); });
        Document invoice = draft("FT", 12, town, {{"ZUC", 1}});
        print(invoice);
        EXPECT_TRUE(printed.has_line({c.printed})) << printed.text();
        // With party_as_on_card off, the number typed in the head is printed in place of the one
        // on the card.
        invoice.head.set(DBDF::vat_number, "03928170612").set(DBDF::party_as_on_card, false);
        print(invoice);
        EXPECT_TRUE(printed.has_line({"03928170612"})) << "typed for this invoice alone\n" << printed.text();
    }
}

TEST_F(DocumentPrint, an_address_abroad_ends_with_its_country)
{
    Document invoice = draft("FT", 12, town, {{"ZUC", 1}});
    const auto names_country = [&] {
        print(invoice);
        return printed.has_line({"Francia"});
    };
    EXPECT_FALSE(names_country()) << printed.text();
    // The invoice was drafted before this change and is not drafted again, so the country must be
    // read from the card at printing time, for the letter as for the label.
    change(DBCF::by_code(town), [](auto& card) { card.set(DBCF::CFCI, 6); });
    EXPECT_TRUE(names_country()) << printed.text();
    printed.pages.clear();
    stampa_soprapacco(invoice.head);
    EXPECT_TRUE(printed.has_line({"Francia"})) << printed.text();
    // The country belongs to the address on the card. Once the head names another town, it can no
    // longer be taken as valid for it.
    invoice.head.set(DBDF::town, "Modena").set(DBDF::destination_town, "Modena");
    EXPECT_FALSE(names_country()) << "nobody knows where another address is";
}

TEST_F(DocumentPrint, a_parcel_for_somebody_at_the_customers_goes_to_his_address)
{
    Document note = draft("DT", 12, hotel, {{"ZUC", 1}});
    // With just a name left as destination, the street has to come from the customer's own address
    // in the head, while the name still heads the label.
    for (const auto& field : {DBDF::destination_more_name, DBDF::destination_address, DBDF::destination_town,
             DBDF::destination_postcode, DBDF::destination_province})
        note.head.set(field, "");
    note.head.set(DBDF::destination_name, "Portineria").set(DBDF::address, "Via Po 3");
    stampa_soprapacco(note.head);
    EXPECT_TRUE(printed.has_line({"Portineria"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Via Po 3"})) << printed.text();
    printed.pages.clear();
    note.head.set(DBDF::destination_name, "").set(DBDF::destination_town, "Parma");
    stampa_soprapacco(note.head);
    EXPECT_TRUE(printed.has_line({"Via Po 3"})) << "a town left there is no address\n" << printed.text();
}

TEST_F(DocumentPrint, who_left_the_union_keeps_his_country)
{
    // CFCI says no more than that the country is outside the union; which one it is must come from
    // CFNA.
    change(DBCF::by_code(town), [](auto& card) {
        card.set(DBCF::CFNA, nation_called("Regno Unito")).set(DBCF::CFCI, outside_union);
    });
    print(draft("FT", 12, town, {{"ZUC", 1}}));
    EXPECT_TRUE(printed.has_line({"Regno Unito"})) << printed.text();
}

TEST_F(DocumentPrint, a_credit_note_names_the_invoice_that_it_is_known_to_take_back)
{
    const Document invoice = confirmed(draft("FT", 12, hotel, {{"ZUC", 1}}));
    const std::string named = "Fattura " + reference_of(invoice.head) + " del 12/03/2026";
    Document note = draft("NC", 13, hotel, {{"ZUC", 1}});
    print(note);
    EXPECT_FALSE(printed.has_line({"RIFERIMENTO"})) << printed.text();
    // The slot links to the invoice of 12 March but carries number 7 and 2 March of its own, and
    // these are what is printed.
    note.head[DBDF::advance[0]]
        .set(DBDF::Advance::document, invoice.number())
        .set(DBDF::Advance::number, 7)
        .set(DBDF::Advance::date, march(2));
    print(note);
    EXPECT_TRUE(printed.has_line({"Fattura 7 del 02/03/2026"})) << printed.text();
    // The open item is tried with the advance still filled in, and the invoice it refers to gets
    // named all the same.
    note.head.set(DBDF::open_item, database::item_reference(march(12), reference_of(invoice.head)));
    print(note);
    EXPECT_TRUE(printed.has_line({named})) << printed.text();
    note.head.set(DBDF::contact, named);  // as its copy has it
    print(note);
    EXPECT_TRUE(printed.has_line({named})) << printed.text();
    // A line that had the reference twice, from the contact and from the open item, would fail
    // here.
    EXPECT_FALSE(printed.has_line({named, named})) << "once is enough";
}

TEST_F(DocumentPrint, an_invoice_names_that_of_its_advance_once)
{
    Document invoice = draft("FT", 13, hotel, {{"ZUC", 1}});
    for (const int taken_off : {5, 0}) {
        // Every slot gets the same number and date, so the slots have to be merged into one
        // mention. A slot that takes off 0 gives no mention at all.
        for (const auto& slot : DBDF::advance)  // in two parts
            invoice.head[slot]
                .set(DBDF::Advance::number, 7)
                .set(DBDF::Advance::date, march(2))
                .set(DBDF::Advance::vat_code, invoice.rows[0][DBRI::vat_code])
                .set(DBDF::Advance::taxable, euro(taken_off));
        print(invoice);
        EXPECT_EQ(printed.count({"Fattura 7 del 02/03/2026"}), taken_off ? 1 : 0) << printed.text();
    }
}

TEST_F(DocumentPrint, all_orders_of_an_invoice_are_named_however_many_they_are)
{
    Document invoice = draft("FT", 12, hotel, std::vector<Sold>(60, {"ZUC", 1}));
    // Rows refer to an order by its internal number, while paper shows the other one, 4000 to
    // 4059. The internal number is read back from the stored record, not assumed to be 100 + i.
    for (int i = 0; i < 60; ++i) {
        Record<DBOR::Stored> order;
        order.set(DBOR::internal_number, 100 + i).set(DBOR::number, 4000 + i).set(DBOR::date, march(2));
        ASSERT_GT(store_record(order, 0), 0);
        invoice.rows[static_cast<std::size_t>(i)].set(
            DBRI::order, find_record(DBOR::by_number(4000 + i))[DBOR::internal_number]);
    }
    print(invoice);
    const std::string text = printed.text();
    // Looked for in the whole text, because sixty numbers need not share a line or a page.
    for (int i = 0; i < 60; ++i)
        EXPECT_NE(text.find(std::to_string(4000 + i)), std::string::npos) << i;
}

TEST_F(DocumentPrint, an_allowance_has_no_transport)
{
    // Delivery text and parcels are the same in both rounds, so the causal alone decides whether
    // transport is printed.
    for (const std::string_view causal : {"RESC", ""}) {
        Document note = draft("NC", 12, bar, {{"ZUC", 1}});
        note.head.set(DBDF::causal, causal).set(DBDF::delivery_text, "Franco").set(DBDF::parcels, 2);
        print(note);
        EXPECT_EQ(printed.count({"Franco"}), causal.empty() ? 0 : 1) << printed.text();
    }
}

TEST_F(DocumentPrint, labour_has_no_transport_unless_goods_go_with_it)
{
    // ZUC now stands for labour. Alone it brings no transport block; 2 parcels, a departure one
    // day after the date, or MAC as a stocked article beside it are each enough to bring it back.
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::kept_in_stock, false); });
    const struct {
        std::vector<Sold> rows;
        int parcels;
        int days_later;
        int expected;
    } cases[] = {
        {{{"ZUC", 1}}, 0, 0, 0},
        {{{"ZUC", 1}}, 2, 0, 1},
        {{{"ZUC", 1}}, 0, 1, 1},
        {{{"ZUC", 1}, {"MAC", 1}}, 0, 0, 1},
    };
    for (const auto& c : cases) {
        Document invoice = draft("FT", 12, bar, c.rows);
        const DayNumber day = invoice.head[DBDF::date];
        invoice.head.set(DBDF::delivery_text, "Franco").set(DBDF::parcels, c.parcels);
        // The departure is set even for a difference of 0 days, so that it equals the document's
        // date and does not count as a later one.
        invoice.head.set(DBDF::departure_date, static_cast<DayNumber>(day + c.days_later));
        print(invoice);
        EXPECT_EQ(printed.count({"Franco"}), c.expected) << printed.text();
    }
    Document in_words = draft("FT", 12, bar, {{"MAC", 1}});
    // A row with "#" for its article is mere words: it has a quantity and a price but no goods to
    // carry.
    in_words.rows[0].set(DBRI::article, "#");
    in_words.head.set(DBDF::delivery_text, "Franco").set(DBDF::departure_date, in_words.head[DBDF::date]);
    print(in_words);
    EXPECT_EQ(printed.count({"Franco"}), 0) << printed.text();
}

TEST_F(DocumentPrint, a_text_file_has_quantities_at_the_right_of_their_column)
{
    const std::string text = print_into_text_file(draft("FT", 12, bar, {{"TAZ", 3}, {"ZUC", 12}}));
    // Finds the article, then the unit CF behind it, then the first digit and the space that ends
    // the number. Counted from the start of the article, this gives the column where the quantity
    // ends: 3 and 12 must end alike, though 12 begins one place earlier.
    const auto end_of_quantity = [&](std::string_view article) {
        const std::size_t row = text.find(article);
        const std::size_t quantity = text.find_first_of("0123456789", text.find("CF", row));
        return text.find(' ', quantity) - row;
    };
    EXPECT_EQ(end_of_quantity("Tazzine"), end_of_quantity("Zucchero")) << text;
}

TEST_F(DocumentPrint, a_line_crosses_the_room_between_rows_and_totals)
{
    // Rules and frames run straight and keep one coordinate; a stroke across the empty room
    // changes both.
    const auto slanted
        = [](const platform::PageLine& line) { return line.from.y != line.to.y && line.from.x != line.to.x; };
    print(draft("FT", 12, bar, {{"ZUC", 1}}));
    EXPECT_TRUE(std::ranges::none_of(printed.pages[0].lines, slanted));
    turn(program_option::cancels_rest_of_document, true);
    print(draft("FT", 12, bar, {{"ZUC", 1}}));
    // Must hold before the search below, whose result is dereferenced.
    ASSERT_EQ(std::ranges::count_if(printed.pages[0].lines, slanted), 1);
    const auto across = *std::ranges::find_if(printed.pages[0].lines, slanted);
    EXPECT_GT(std::abs(across.to.y - across.from.y), 300);
    EXPECT_LT(std::max(across.from.y, across.to.y), 720) << "the totals are below";
    // Put back so that later prints leave the room empty again.
    turn(program_option::cancels_rest_of_document, false);
}

TEST_F(DocumentPrint, an_iban_is_printed_whole_or_not_at_all)
{
    print(draft("FT", 12, hotel, {{"ZUC", 1}}));
    EXPECT_TRUE(printed.has_line({"IT04 W098 7112 7000 0000 0004 521"})) << printed.text();
    change(DBBZ::by_code("BANCA"), [](auto& bank) { bank.set(DBBZ::BZCI, ""); });
    print(draft("FT", 12, hotel, {{"ZUC", 1}}));
    // Searched as a bare beginning in the whole text, so that even a fragment of the IBAN would be
    // found.
    EXPECT_EQ(printed.text().find("IT04"), std::string::npos) << printed.text();
}

TEST_F(DocumentPrint, a_customer_abroad_reads_the_bic_of_our_bank_too)
{
    change(DBBA::by_code("B00001"), DBBA::BAsw, "EMILIT2R");
    print(draft("FT", 12, town, {{"ZUC", 1}}));
    EXPECT_TRUE(printed.has_line({"IT04 W098 7112 7000 0000 0004 521"})) << printed.text();
    // The bank has its BIC from the start of the test; what adds it to the IBAN is the customer's
    // country.
    change(DBCF::by_code(town), DBCF::CFCI, 6);
    print(draft("FT", 12, town, {{"ZUC", 1}}));
    EXPECT_TRUE(printed.has_line({"IT04 W098 7112 7000 0000 0004 521 · BIC EMILIT2R"})) << printed.text();
}

TEST_F(DocumentPrint, nobody_is_asked_to_pay_to_an_account_that_was_closed)
{
    Document before = draft("FT", 12, hotel, {{"ZUC", 1}});
    EXPECT_EQ(before.head[DBDF::our_bank], "BANCA");
    ASSERT_GT(
        store_record(Record<DBBZ::Stored>().set(DBBZ::BZCD, "NUOVA").set(DBBZ::BZde, "Conto nuovo"), 0), 0);
    change(DBBZ::by_code("BANCA"), [](auto& bank) { bank.set(any_card::deleted, true); });
    EXPECT_EQ(draft("FT", 12, hotel, {{"ZUC", 1}}).head[DBDF::our_bank], "NUOVA");
    // A draft keeps the bank it was given, even after that account was deleted, until propose_bank
    // looks again. NUOVA is stored beforehand, so there is an account to turn to.
    propose_bank(DocumentTrade(before).head);
    EXPECT_EQ(before.head[DBDF::our_bank], "NUOVA") << "as a draft that is confirmed now";
}

TEST_F(DocumentPrint, lots_follow_the_descriptions_of_their_row_or_have_a_page_of_their_own)
{
    Document note = draft("DT", 12, bar, {{"MAC", 2}, {"ZUC", 1}});
    make_description(DocumentTrade(note).insert_row(1), "Con filtro");
    // Lots are booked on the movement that is found by the note's number, so the note has to be
    // confirmed first.
    note = confirmed(note);
    const RowWithLots row {1, "MAC", {{0, "S1", 2}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);

    change_settings([](auto status) { status.set(SYST::lot_printing, 4); });
    print(note);
    const std::string text = printed.text();
    // Both comparisons are needed: a missing lot gives npos, which passes the first as the largest
    // value and fails the second.
    EXPECT_LT(text.find("Con filtro"), text.find("Lotto S1")) << text;
    EXPECT_LT(text.find("Lotto S1"), text.find("ZUC")) << text;

    // Setting 4 puts lots below their row, setting 2 on a page behind the note.
    change_settings([](auto status) { status.set(SYST::lot_printing, 2); });
    print(note);
    EXPECT_FALSE(on_page(1, {"Lotto S1"}));
    EXPECT_TRUE(on_page(2, {"Lotto S1", "2"})) << printed.text();
    FirmsLayouts layouts(scratch.folder);
    // This layout adds a field to the note's heading; here the field shows on the page with the
    // lots and not on the first.
    layouts.add(id("DFLT"), id("DFLT"), {{id("HDDT"), DBCF::CFrn}});
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFrn, "Marta Neri"); });
    print(note);
    EXPECT_FALSE(on_page(1, {"Marta Neri"}));
    EXPECT_TRUE(on_page(2, {"Marta Neri"}) && on_page(2, {"Lotto S1", "2"})) << printed.text();
    EXPECT_NE(print_into_text_file(note).find("Lotto S1"), std::string::npos);
}

TEST_F(DocumentPrint, lots_of_a_row_in_boxes_say_that_they_are_pieces)
{
    change(DBMG::by_code("MAC"), [](auto& article) {
        // One CF holds 12 PZ, so the 2 boxes of the row are 24 pieces, the quantity that its lot
        // is booked with.
        article.set(DBMG::unit, "PZ").set(DBMG::second_unit, "CF").set(DBMG::conversion, 12);
    });
    change_settings([](auto status) { status.set(SYST::lot_printing, 4); });
    Document note = draft("DT", 12, bar, {{"MAC", 2}});
    note.rows[0].set(DBRI::unit, "CF");
    note = confirmed(note);
    const RowWithLots row {1, "MAC", {{0, "S1", 24}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    print(note);
    EXPECT_TRUE(printed.has_line({"Lotto S1", "24 PZ"})) << printed.text();
}

TEST_F(DocumentPrint, a_firms_own_letter_has_its_logo)
{
    FirmsLayouts layouts(scratch.folder);
    // Without extra fields the layout changes nothing but the letterhead; the picture must arrive
    // with its bytes untouched and the sums must still be printed.
    layouts.add(id("FATI"), id("FATI"), {});
    layouts.add_logo(id("HDDF"), {0, 200, 50, 300}, "a picture");
    print(draft("FT", 12, hotel, {{"ZUC", 1}}));
    ASSERT_EQ(printed.pages[0].pictures.size(), 1u);
    EXPECT_EQ(printed.pages[0].pictures[0].bytes, "a picture");
    EXPECT_TRUE(on_page(1, {"Totale"})) << printed.text();
}

TEST_F(DocumentPrint, a_firms_own_letter_goes_to_the_postal_address_or_else_to_the_customers_own)
{
    FirmsLayouts layouts(scratch.folder);
    layouts.add(id("FATI"), id("FATI"), {{id("HDDF"), DBCF::CF2b}});
    Document invoice = draft("FT", 12, hotel, {{"ZUC", 1}});
    invoice.head.set(DBDF::more_name, "Marta Neri");
    print(invoice);
    // Twice, because without a postal address the field CF2b of the layout shows the additional
    // name in the head, which is printed besides.
    EXPECT_EQ(printed.count({"Marta Neri"}), 2) << printed.text();
    // The same invoice then shows the postal name, so this is read from the card while printing.
    change(DBCF::by_code(hotel),
        [](auto& card) { card.set(DBCF::CF2a, "Studio Fari").set(DBCF::CF2b, "Lia Fari"); });
    print(invoice);
    EXPECT_EQ(printed.count({"Lia Fari"}), 1) << printed.text();
}

TEST_F(DocumentPrint, five_categories_have_the_sums_of_their_fiscal_quantities)
{
    change_settings([](auto status) { status.set(SYST::sums_categories, true); });
    Document invoice = draft("FT", 12, hotel, std::vector<Sold>(7, {"ZUC", 1}));
    // Seven rows over six categories: rows 0 and 6 share K0, which adds up to 24, and the others
    // have 12 each. There is room for five, K0 to K4, so K5 is left out.
    for (std::size_t i = 0; i < invoice.rows.size(); ++i)
        invoice.rows[i].set(DBRI::category, "K" + std::to_string(i % 6)).set(DBRI::fiscal_quantity, 12);
    ASSERT_EQ(print_document(invoice, find_record(TBTD::by_code("FT"))), 0);
    EXPECT_TRUE(printed.has_line({"24", "12", "12"})) << printed.text();
    EXPECT_NE(printed.text().find("K4"), std::string::npos);
    EXPECT_EQ(printed.text().find("K5"), std::string::npos);
}

TEST_F(DocumentPrint, every_parcel_has_its_label)
{
    Document note = draft("DT", 12, bar, {{"ZUC", 1}});
    note.head.set(DBDF::parcels, 3).set(DBDF::carried_by, DBDF::by_carrier).set(DBDF::carrier_text, "Celere");
    stampa_soprapacco(note.head);
    for (const char* parcel : {"Collo 1 di 3", "Collo 2 di 3", "Collo 3 di 3"})
        EXPECT_EQ(printed.count({parcel}), 1) << printed.text();
    EXPECT_EQ(printed.count({"Trasporto a cura: Celere"}), 3);
}

TEST_F(DocumentPrint, the_sums_lead_from_the_goods_to_what_is_paid)
{
    Document invoice = draft("FT", 12, hotel, {{"MAC", 10}});
    make_description(DocumentTrade(invoice).insert_row(1), "Solo per il magazzino");
    invoice.rows[1].set(DBRI::on_invoice, false);
    // 10 MAC are 1.900,00; less 10 % they are 1.710,00, with packing 1.750,00, less the advance
    // 1.250,00. The VAT of 22 % on 1.750,00 is 385,00, and less the 110,00 of the advance 275,00,
    // so the total is 1.525,00. The deposit of 25,00 comes after the total and leaves the VAT
    // alone.
    invoice.head.set(DBDF::discount, "10 % + 0%")
        .set(DBDF::packing, euro(40))
        .set(DBDF::down_payment, euro(25));
    invoice.head[DBDF::advance[0]]
        .set(DBDF::Advance::vat_code, "22")
        .set(DBDF::Advance::taxable, euro(500))
        .set(DBDF::Advance::vat, euro(110));
    print(invoice);
    const std::vector<std::string> lines[]
        = {{"Merce lorda", "1.900,00"}, {"Sconto 10+0%", "-190,00"}, {"Imballo", "40,00"},
            {"Acconti già fatturati", "-500,00"}, {"Imponibile", "1.250,00"}, {"IVA", "275,00"},
            {"Totale", "1.525,00 €"}, {"Caparra versata", "-25,00"}, {"IVA 22%", "1.250,00", "275,00"}};
    for (const auto& line : lines)
        EXPECT_TRUE(printed.has_line(line)) << line[0] << '\n' << printed.text();
    EXPECT_FALSE(printed.has_line({"Solo per il magazzino"}));
    // A negative discount is a surcharge, printed under its own name and without the sign.
    invoice.head.set(DBDF::discount, "-10");
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Maggiorazione 10%", "190,00"})) << printed.text();
}

TEST_F(DocumentPrint, what_was_paid_before_is_no_due_date)
{
    Document invoice = draft("FT", 12, bar, {{"MAC", 1}});
    invoice.head.set(DBDF::down_payment, euro(100));
    print(invoice);
    // The deposit must not turn up as an instalment on the invoice's own date. The rest, 231,80
    // less 100,00, is 131,80, in two instalments of 65,90.
    EXPECT_FALSE(printed.has_line({"12/03/2026", "100,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"30/04/2026", "65,90"}));
    EXPECT_TRUE(printed.has_line({"Alle scadenze", "131,80"}));
    invoice.head.set(DBDF::down_payment, euro("231,8"_d));
    print(invoice);
    EXPECT_FALSE(printed.has_line({"12/03/2026", "231,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Alle scadenze", "0,00"}));
    // More than was owed: 500,00 less 231,80 leaves 268,20 in the customer's favour.
    invoice.head.set(DBDF::down_payment, euro(500));
    print(invoice);
    EXPECT_TRUE(printed.has_line({"A vostro credito", "268,20"})) << printed.text();
}

TEST_F(DocumentPrint, a_deposit_leaves_a_rest_that_is_paid_in_cash)
{
    Document invoice = draft("FT", 12, bar, {{"MAC", 1}});
    invoice.head.set(DBDF::payment, "CONT").set(DBDF::down_payment, euro(100));
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Da pagare subito", "131,80"})) << printed.text();
    // The deposit now covers the whole invoice, so the 10,00 still to pay are the extra item
    // alone.
    invoice.head.set(DBDF::down_payment, euro("231,8"_d));
    invoice.head[DBDF::extra[0]].set(DBDF::Extra::amount, euro(10));
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Da pagare subito", "10,00"})) << "what else he owes: " << printed.text();
}

TEST_F(DocumentPrint, the_vat_in_euro_stands_below_the_francs_that_are_added_up)
{
    change(TBVA::by_code("CH"), [](auto& franc) { franc.set(TBVA::VAEI, "0,9365"_d); });
    Document invoice = draft("FT", 12, town, {{"MAC", 1}});
    invoice.head.set(DBDF::reason, "FVSP").set(DBDF::currency, "CH").set(DBDF::exchange_rate, "0,9365"_d);
    print(invoice);
    const std::string text = printed.text();
    // Checked first, as a missing text would give npos and pass the comparison below. The euro
    // line has to stand under the sum to pay, out of the column of francs.
    ASSERT_NE(text.find("IVA in euro"), text.npos) << text;
    EXPECT_LT(text.find("Netto a pagare"), text.find("IVA in euro")) << text;
}

TEST_F(DocumentPrint, what_was_collected_at_the_door_is_not_asked_for_again)
{
    Document invoice = draft("FT", 12, hotel, {{"MAC", 1}});
    invoice.head.set(DBDF::cash_on_delivery, euro("231,8"_d));
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Da pagare subito", "231,80"})) << printed.text();
    // Until then the 231,80 are still to be collected. With both marks set they count as paid in:
    // the same amount is taken off, and nothing remains at the due dates.
    invoice.head.set(DBDF::confirmed, true).set(DBDF::moved_elsewhere, true);  // by its delivery notes
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Contrassegno versato", "-231,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Alle scadenze", "0,00"}));
    EXPECT_FALSE(printed.has_line({"Da pagare subito"}));
}

TEST_F(DocumentPrint, a_delivery_note_is_signed_also_where_it_is_paid_at_the_door)
{
    Document note = draft("DT", 12, hotel, {{"MAC", 1}});
    // The amount collected must not take the place of the signature, so the note is tried with
    // none and with 70,00.
    for (const int collected : {0, 70}) {
        note.head.set(DBDF::cash_on_delivery, euro(collected));
        print(note);
        EXPECT_TRUE(printed.has_line({"FIRMA DEL DESTINATARIO"})) << printed.text();
    }
    print(draft("FT", 12, hotel, {{"MAC", 1}}));
    EXPECT_FALSE(printed.has_line({"FIRMA DEL DESTINATARIO"})) << printed.text();
}

TEST_F(DocumentPrint, under_split_payment_a_credit_note_asks_for_nothing)
{
    // The first tuple settles the element type and the braces after it are converted to that.
    for (const auto& [type, reason, owed] :
        {std::tuple("FT", "FVSP", "Netto a pagare"), {"NC", "NCSP", "A vostro credito"}}) {
        Document document = draft(type, 12, town, {{"MAC", 1}});
        document.head.set(DBDF::reason, reason);
        print(document);
        // The VAT of 41,80 is taken off again, since the customer pays it over himself. That
        // leaves 190,00, to be paid on an invoice and in his favour on a credit note.
        EXPECT_TRUE(printed.has_line({"IVA versata dal committente", "-41,80"})) << printed.text();
        EXPECT_TRUE(printed.has_line({owed, "190,00"}));
    }
}

TEST_F(DocumentPrint, other_items_among_the_due_dates_are_named_apart)
{
    Document invoice = draft("FT", 12, bar, {{"MAC", 1}});
    invoice.head[DBDF::extra[0]].set(DBDF::Extra::amount, euro(100));
    // With this on, the 100,00 are spread with the invoice, 231,80 + 100,00 = 331,80, and named
    // apart; with it off they stand beside due dates of 231,80.
    invoice.head.set(DBDF::extras_at_due_dates, true);
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Alle scadenze", "331,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Partite precedenti, a parte", "100,00"}));
    invoice.head.set(DBDF::extras_at_due_dates, false);
    print(invoice);
    EXPECT_TRUE(printed.has_line({"Partite precedenti", "100,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Alle scadenze", "231,80"}));
}

}
}
