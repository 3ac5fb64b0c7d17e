/*
 * Saves or confirms documents through the fixture, exports them to tab-separated text files, and
 * checks which lines come out and what they hold. A line begins with its kind: 1 for the head of a
 * document, 2 for a row, 99 for a lot. Saving alone writes no file: documents and loads of goods
 * wait until export_saved_cards() is called, so each test looks at the files after that call. Two
 * tests go the other way and read the exported lines back into a Card with the same column types
 * that describe the export.
 */
#include "tests/exchange/cards_fixture.h"

#include "database/archive.h"
#include "database/transaction.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/stock_load.h"
#include "norvo/session/firm_settings.h"
#include "norvo/trade/lots.h"

namespace norvo {

TEST_F(SavedCards, leave_once_and_drafts_when_they_are_final)
{
    Document note = saved(draft("DT", 10, bar, {{"MAC", 2}, {"ZUC", 1}}));
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "1 2 ");
    EXPECT_EQ(kinds("200_carscarico.txt"), "");  // the documents' own

    // Confirming is what lets the note out. The invoice was exported before it and must not come
    // again, so the next file holds the note alone.
    ASSERT_EQ(confirm(note), newly_confirmed);
    const RowWithLots row {1, "MAC", {{0, "S1", 1}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
    export_saved_cards();
    // The note gives its head, two rows and then two lots, so index 3 is the first lot: one of the
    // two MAC pieces, under S1.
    EXPECT_EQ(lines_of(documents).at(3), "99\tMAC\tS1\t1\t1\t\t");
    EXPECT_EQ(kinds(documents), "1 2 2 99 99 ");

    // This draft is deleted before it was ever confirmed. Neither its saving nor its deletion may
    // leave a line.
    const Document deleted = saved(draft("DT", 12, bar, {{"MAC", 1}}));
    export_saved_cards();
    ASSERT_GE(ZRTDeleteArc(DBDF::code, deleted.number()), 0);
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
}

TEST_F(SavedCards, wait_for_the_next_time_when_the_disk_is_full)
{
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    {
        // The disk is full only inside this block. The failed export must not count the invoice as
        // sent, or the second call would find nothing to write.
        const FullDisk disk;
        export_saved_cards();
    }
    EXPECT_EQ(kinds(documents), "");
    export_saved_cards();
    const Lines first = lines_of(documents);
    EXPECT_EQ(kinds(documents), "1 2 ");

    // Sent twice, it has the same mark.
    change_settings([](RecordRef<SYST::Stored> status) { status.set(SYST::exported_document, 0); });
    export_saved_cards();
    const Lines again = lines_of(documents);
    // Setting the counter back to 0 makes the invoice leave a second time. Its head line has to be
    // equal to the first one, mark included, and must stand there just once.
    EXPECT_EQ(std::ranges::count(again, first.at(0)), 1);
}

TEST_F(SavedCards, begin_with_what_is_made_after_switching_on)
{
    // The invoice is confirmed while the export is off. Switching on afterwards must not bring up
    // older documents.
    switch_on(0);
    confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
    switch_on(0x02);
    export_saved_cards();
    EXPECT_EQ(kinds(documents), "");
}

TEST_F(SavedCards, leave_with_the_work_that_hands_them_over)
{
    switch_on(0);
    const archinfo& parties = archive(DBCF::code);
    Card card(parties);
    {
        // Nothing commits this transaction, so the end of the block rolls it back, and the card
        // handed over inside it must go too. The same call outside a transaction does leave, and
        // the further export does not add a second line.
        const Transaction undone;
        ASSERT_EQ(export_current_arch(parties, card), 0);
    }
    export_saved_cards();
    EXPECT_FALSE(std::filesystem::exists(path_of("exp.txt")));
    ASSERT_EQ(export_current_arch(parties, card), 0);
    export_saved_cards();
    export_saved_cards();
    EXPECT_EQ(lines_of("exp.txt").size(), 1);
}

// A raw field of 16 bytes is taken as a pair of lire and euro, and only the euro amounts are
// compared. Any other field must match byte for byte.
static bool is_same(const Field& field, ConstBytes one, ConstBytes other)
{
    const bool is_pair = field.type == item_type::raw && field.length == 16;
    return is_pair ? rules::LireEuro(one).euro.compare(rules::LireEuro(other).euro) == 0
                   : std::ranges::equal(one, other);
}

// Each field that has a meaning elsewhere comes back as it was, and none of the others leaves.
static void expect_same_fields(Code archive, ConstBytes sent, ConstBytes read)
{
    const database::Archive& known = *database::find_archive(archive);
    for (const Field& field : known.fields) {
        // Local fields are found by their id in the list of the archive. They must come back
        // blank, which shows that their value was not written to the file.
        const bool is_local = std::ranges::count(known.local, field.id, &Field::id) > 0;
        const ConstBytes value = field.in(read);
        if (is_local)
            EXPECT_TRUE(stored::is_blank(value, field.type)) << code_text(field.id);
        else
            EXPECT_TRUE(is_same(field, field.in(sent), value)) << code_text(archive) << field.offset;
    }
}

TEST_F(SavedCards, are_read_back_as_they_were)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 3, "10+5"}, {"ZUC", 1}}));
    export_saved_cards();
    const archinfo& documents_here = archive(DBDF::code);
    Card sent(documents_here);
    ASSERT_EQ(DBXReadFiles(sent, invoice.number()), 0);
    const IEMType type = columns_of_cards(DBDF::code);
    RecordText file;
    ASSERT_EQ(file.open(path_of(documents)), 0);
    Card read(documents_here);
    // The kind of the line is asked for first, because the same number then chooses the columns to
    // copy: 1 fills the head, 2 fills a row.
    ASSERT_EQ(IEMGetVariant(type, file), 1);
    ASSERT_EQ(IEMCopyTypeVariant(type, file, read.image(), 1), 0);
    expect_same_fields(DBDF::code, sent.bytes(), read.bytes());
    // Rows count from 1. Each one read needs a new row in the card, whose bytes are the target of
    // the copy.
    for (int row = 1; row <= sent.rows(); ++row) {
        ASSERT_EQ(IEMGetVariant(type, file), 2);
        ASSERT_EQ(IEMCopyTypeVariant(type, file, {documents_here.row_layout, read.add_row()}, 2), 0);
        expect_same_fields(DBRI::code, sent.row(row), read.row(row));
    }
    EXPECT_EQ(IEMGetVariant(type, file), file_error::end_of_file);
}

TEST_F(SavedCards, load_the_goods_of_a_sale_in_dollars_at_their_worth_in_euro)
{
    // The variable is set before firm_settings_file() is called, so that the settings are written
    // below the scratch folder.
    setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
    std::ofstream(firm_settings_file()) << "carico.fornitore = F00004\n";
    Document sale = draft("FT", 11, bar, {{"MAC", 1}});
    sale.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    sale = confirmed(sale);
    SentFile sent;
    EXPECT_EQ(pav_create_carico(sale.number(), sent), 0);
    unsetenv("XDG_DATA_HOME");
    export_saved_cards();

    const archinfo& movements = archive(DBMV::code);
    const IEMType type = columns_of_cards(DBMV::code);
    RecordText file;
    ASSERT_EQ(file.open(path_of("200_carscarico.txt")), 0);
    Card load(movements);
    ASSERT_EQ(IEMGetVariant(type, file), 1);
    ASSERT_EQ(IEMCopyTypeVariant(type, file, load.image(), 1), 0);
    ASSERT_EQ(IEMGetVariant(type, file), 2);
    ASSERT_EQ(IEMCopyTypeVariant(type, file, {movements.row_layout, load.add_row()}, 2), 0);
    const RecordView<DBRM::Stored> row(load.row(1));
    // The price is divided by the exchange rate: 190 / 1.25 = 152. The value with VAT below is 152
    // × 1.22 = 185.44.
    EXPECT_EQ(row[DBRM::unit_value].euro, 152);  // 190 dollars
    EXPECT_EQ(row[DBRM::fiscal_value].euro, 152);
    EXPECT_EQ(row[DBRM::value_with_vat].euro, "185,44"_d);
}

TEST_F(SavedCards, load_the_goods_of_a_document_once)
{
    setenv("XDG_DATA_HOME", std::string(scratch / "home").c_str(), 1);
    std::ofstream(firm_settings_file()) << "carico.fornitore = F00004\n";
    Document sale = confirmed(draft("FT", 11, bar, {{"MAC", 1}}));
    const std::string loads = "200_carscarico.txt";
    // Sends the load of the sale as it is stored at that moment and returns what the user is told,
    // so that the answers can be compared.
    const auto send = [&] {
        SentFile sent;
        EXPECT_EQ(pav_create_carico(sale.number(), sent), 0);
        return sent.said;
    };
    const std::string leaves = send();
    // Corrected before it has left, it leaves as it is now.
    sale.rows[0].set(DBRI::quantity, rules::RowQuantity(2));
    ASSERT_GT(put_card(sale), 0);
    EXPECT_EQ(send(), leaves);
    export_saved_cards();
    EXPECT_NE(lines_of(loads).at(1).find("\t2"), std::string::npos);
    // Sent twice before the export, the load still has one head and one row, with the corrected
    // quantity 2.
    EXPECT_EQ(kinds(loads), "1 2 ");

    const std::string has_left = send();
    EXPECT_NE(has_left, leaves);
    sale.rows[0].set(DBRI::quantity, rules::RowQuantity(3));
    ASSERT_GT(put_card(sale), 0);
    const std::string is_another = send();
    EXPECT_TRUE(is_another != leaves && is_another != has_left) << is_another;
    unsetenv("XDG_DATA_HOME");
    export_saved_cards();
    // Once a load has left, sending it again only changes the answer. Even with the quantity now
    // 3, no second file is made.
    EXPECT_FALSE(std::filesystem::exists(path_of(loads)));
}

TEST_F(SavedCards, have_lines_for_spreadsheets_too)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 3}, {"ZUC", 1}}));
    const archinfo& of = archive(DBDF::code);
    Card card(of);
    ASSERT_EQ(DBXReadFiles(card, invoice.number()), 0);
    const IEMType type = columns_of_cards(DBDF::code, Columns::all);
    const auto columns = [&] {
        std::string text;
        EXPECT_EQ(std_md_export(of, card, type, text, {.master_on_every_row = true}), 0);
        std::vector<std::size_t> counts;
        std::istringstream lines(text);
        // Lines end in a carriage return, so that is where the text is split. Each line is then
        // measured by its tabs.
        for (std::string line; std::getline(lines, line, '\r');)
            counts.push_back(static_cast<std::size_t>(std::ranges::count(line, '\t')));
        return counts;
    };
    const std::size_t head = type.variants[0].size();
    // With the head repeated on every row, a line has the tabs of the head, one more, and those of
    // the row. Two rows give two such lines.
    const std::size_t both = head + 1 + type.variants[1].size();
    EXPECT_EQ(columns(), (std::vector {both, both}));
    card.remove_rows();
    // Without rows the head still gets a line of its own, with no tabs for the missing row.
    EXPECT_EQ(columns(), std::vector {head});
}

}
