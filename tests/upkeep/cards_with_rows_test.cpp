/*
 * Sends cards of several archives out to a tab-separated text file, reads that file back and
 * checks what the archives, the stock and the order rows hold afterwards. The sales fixture
 * supplies the customers, articles and documents, and one scratch file carries the text from
 * export to import. Some tests alter the text in between, to stand for what a user might do to it
 * by hand. Counts come from the return values, while the wording shown to the user is read from
 * the messages that an Unattended object collects.
 */
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"

#include "norvo/session/unattended.h"
#include "records/DBPA.h"
#include "records/DBRO.h"
#include "tests/exchange/full_disk.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

namespace {

class CardsWithRows : public Sales {
protected:
    static std::size_t documents() { return all(DBDF::by_internal_number()).size(); }
    // Works on the document archive only. It writes by default, so a trial run has to ask for
    // Writing::check.
    Result take(const FileSpec& file, TextImport::Does does, Writing pass = Writing::commit)
    {
        return do_import({&archive(DBDF::code), {}, does, pass}, file);
    }
    void take_out_and_in(Code cards)
    {
        EXPECT_GT(do_export({.archive = &archive(cards)}, file), 0);
        EXPECT_GE(do_import({.archive = &archive(cards)}, file), 0);
    }

    Unattended desk;
    const FileSpec file = scratch / "documenti.txt";
};

}

TEST_F(CardsWithRows, leave_as_text_and_come_back_whole)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 2}, {"ZUC", 1}}));
    const Dec left = on_hand("MAC");
    // The result counts cards and not lines: this invoice has two rows and still gives 1.
    EXPECT_EQ(do_export({.archive = &archive(DBDF::code)}, file), 1);
    const std::string text = contents_of(file);
    EXPECT_TRUE(text.starts_with("TYPE\tNumero interno\tDFTX \\ Tipo\t")) << text.substr(0, 100);
    EXPECT_NE(text.find("Quantità"), text.npos);

    // Over the card that is there, which is the same.
    EXPECT_GE(take(file, TextImport::Does::store), 0);
    EXPECT_NE(desk.said.back().find("importate: 0, Errori: 0"), std::string::npos) << desk.said.back();
    EXPECT_EQ(documents(), 1);
    EXPECT_EQ(on_hand("MAC"), left);

    // A checking pass accepts the removal but leaves the document in place; the same call with the
    // default pass then takes it away.
    EXPECT_GE(take(file, TextImport::Does::remove, Writing::check), 0);
    EXPECT_EQ(documents(), 1);
    EXPECT_GE(take(file, TextImport::Does::remove), 0);
    EXPECT_EQ(documents(), 0);
    // Removal gives the two MAC of the invoice back to stock, since left was read after
    // confirming.
    EXPECT_EQ(on_hand("MAC"), left + 2);

    desk.decides = [](std::string_view) { return true; };  // it is wanted back
    EXPECT_GE(take(file, TextImport::Does::store), 0);
    ASSERT_EQ(documents(), 1);
    Document came;
    // The number is taken from the archive and not from invoice, so the card is found whatever
    // number it came back under.
    ASSERT_EQ(read_card(all(DBDF::by_internal_number())[0][DBDF::internal_number], came), 0);
    EXPECT_EQ(came.rows.size(), invoice.rows.size());
    EXPECT_EQ(came.head[DBDF::total].euro, invoice.head[DBDF::total].euro);
    EXPECT_EQ(on_hand("MAC"), left);
}

TEST_F(CardsWithRows, say_how_to_have_the_open_items_that_came_with_others)
{
    confirmed(draft("FT", 11, hotel, {{"MAC", 2}}));
    // Confirming the invoice made one open item. A plain export leaves it out and says so; with
    // .all it goes out and the message disappears.
    EXPECT_EQ(do_export({.archive = &archive(DBPA::code)}, file), 0);
    EXPECT_NE(desk.said.back().find("nate da altre schede: 1."), std::string::npos) << desk.said.back();
    EXPECT_EQ(do_export({.archive = &archive(DBPA::code), .all = true}, file), 1);
    EXPECT_EQ(desk.said.back().find("Rimaste fuori"), std::string::npos) << desk.said.back();
}

TEST_F(CardsWithRows, still_belong_to_their_order_and_document_when_they_are_replaced)
{
    Document note = draft("DT", 10, bar, {{"MAC", 1}, {"TAZ", 5}});
    // rows[1] is the TAZ row, so its 5 pieces count as delivered on the first row of order 1.
    note.rows[1].set(DBRI::order, 1).set(DBRI::order_row, 1);
    note = saved(note);
    const auto delivered = [] { return all(DBRO::by_head(1)).at(0)[DBRO::evaded].typed(); };
    ASSERT_EQ(delivered(), Dec(5));

    take_out_and_in(DBDF::code);
    // Replacing must keep the figure at 5: 0 would mean the link to the order was lost, 10 that
    // the delivery was counted twice.
    EXPECT_EQ(delivered(), Dec(5));
    take_out_and_in(DBMV::code);
    EXPECT_EQ(delivered(), Dec(5));
    EXPECT_TRUE(find_record(DBMV::by_document(note.number())));

    // A row that was taken out of the text leaves the others their own.
    EXPECT_GT(do_export({.archive = &archive(DBDF::code)}, file), 0);
    std::string text = contents_of(file);
    const std::size_t first = text.find("\r2\t");
    ASSERT_NE(first, text.npos);
    // Cuts from the carriage return before the first row line up to the next one, so one whole
    // line goes and its neighbours stay separate. The search starts at first + 1, or it would find
    // the same return again and erase nothing.
    text.erase(first, text.find('\r', first + 1) - first);
    // The temporary stream is closed at the end of this statement, so the import that follows
    // finds the complete text.
    std::ofstream(file, std::ios::binary) << text;
    EXPECT_GE(take(file, TextImport::Does::store), 0);
    EXPECT_EQ(all(DBRI::by_head(note.number())).size(), 1u);
    EXPECT_EQ(delivered(), Dec(5));
}

TEST_F(CardsWithRows, leave_days_alone_whose_stock_cards_are_printed_for_good)
{
    confirmed(draft("FT", 11, hotel, {{"MAC", 2}}));
    EXPECT_GT(do_export({.archive = &archive(DBMV::code)}, file), 0);
    std::string text = contents_of(file);
    const std::size_t row = text.find("\r2\t");
    ASSERT_NE(row, text.npos);
    // The closing date is set only after confirming and exporting, so that it bears on the import
    // alone.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(31)); });
    const auto movements = [] { return all(DBMV::by_number()).size(); };
    const std::size_t before = movements();
    // The same lines as a new card
    for (std::size_t at = text.find("\r1\t"); at != text.npos; at = text.find("\r1\t", at + 1))
        text.erase(at + 3, text.find('\t', at + 3) - at - 3);
    // The loop has emptied the second field of the lines that start with 1: "\r1\t57\t" becomes
    // "\r1\t\t", as at + 3 steps over the return, the 1 and the tab.
    std::ofstream(file, std::ios::binary) << text;
    EXPECT_GE(do_import({.archive = &archive(DBMV::code)}, file), 0);
    EXPECT_EQ(movements(), before);
    EXPECT_NE(desk.said.back().find("importate: 0"), std::string::npos) << desk.said.back();
}

TEST_F(CardsWithRows, lose_no_column_whose_name_was_misspelt)
{
    const Document invoice = confirmed(draft("FT", 11, hotel, {{"MAC", 2}}));
    EXPECT_EQ(do_export({.archive = &archive(DBDF::code)}, file), 1);
    std::string text = contents_of(file);
    const std::string_view type = "DFTX \\ Tipo";
    // The first match lies in the line of names, so the values below keep their places under a
    // name the import doesn't know.
    text.replace(text.find(type), type.size(), "Tippo");
    std::ofstream(file, std::ios::binary) << text;
    // Made after the export, so its first message is one from the import.
    Unattended asked;
    EXPECT_LT(take(file, TextImport::Does::store), 0);
    EXPECT_TRUE(asked.said.at(0).find("Tippo") != std::string::npos) << asked.said[0];
    EXPECT_EQ(all(DBDF::by_internal_number()).at(0)[DBDF::type], invoice.head[DBDF::type]);
}

TEST_F(CardsWithRows, take_a_tick_as_a_word)
{
    Document note = draft("DT", 10, bar, {{"TAZ", 5}});
    note.head.set(DBDF::charges_expenses, false);
    const std::int32_t number = saved(note).number();
    EXPECT_EQ(do_export({.archive = &archive(DBDF::code)}, file), 1);
    std::string text = contents_of(file);
    // The tabs before DFAS tell how many fields to skip. With three tabs, the loop starts at the 1
    // of the card line and jumps past three tabs, landing on the fourth field.
    const std::string names = text.substr(0, text.find("DFAS"));
    std::size_t place = text.find("\r1\t") + 1;
    for (auto column = std::ranges::count(names, '\t'); column > 0; --column)
        place = text.find('\t', place) + 1;
    // Replaces exactly one character, so it relies on an unset tick being exported as a single
    // one.
    text.replace(place, 1, "sì");
    std::ofstream(file, std::ios::binary) << text;
    EXPECT_GE(take(file, TextImport::Does::store), 0);
    EXPECT_TRUE(record_by_id<DBDF::Stored>(number)[DBDF::charges_expenses]);
}

TEST_F(CardsWithRows, stand_beside_their_heads_for_spreadsheets)
{
    confirmed(draft("FT", 11, hotel, {{"MAC", 2}, {"ZUC", 1}}));
    EXPECT_EQ(do_export({.archive = &archive(DBDF::code), .heads_beside_rows = true}, file), 1);
    const std::string text = contents_of(file);
    // Two rows give 3 and not 4, because the head is repeated beside its rows and has no line of
    // its own.
    EXPECT_EQ(std::ranges::count(text, '\r'), 3);  // the names, and a line for each row
}

}
