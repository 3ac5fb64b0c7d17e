// Receipts in the file of a till, which a person takes in or which comes by itself.
#include "tests/upkeep/by_hand.h"

#include "norvo/session/program_options.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "records/DBMV.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "rules/receipt.h"

#include <regex>

namespace norvo {

namespace {

// A till has written the file: its lines have no marks.
class TillByHand : public ByHand {
protected:
    // Leaves a file with two receipts and an archive without any. Tills 1 and 2 have each sold two
    // TAZ under the same number on the same day. The receipts are written out before they are
    // removed, and then the column of marks is cut from the text, so an import must recognise
    // known receipts by their content.
    TillByHand()
    {
        turn(program_option::receipts_move_goods, true);
        for (const int till : {1, 2}) {
            WholeCard<DBSN::Stored, DBRS::Stored> receipt;
            receipt.head.set(DBSN::date, march(12)).set(DBSN::till, till).set(DBSN::number, 8);
            receipt.head.set(DBSN::customer, bar);
            receipt.rows.emplace_back()
                .set(DBRS::kind, rules::ReceiptRowKind::sale)
                .set(DBRS::article, "TAZ")
                .set(DBRS::quantity, 2)
                .set(DBRS::value, {0, 20});
            EXPECT_GT(add_card(receipt), 0);
        }
        take_out(DBSN::code);
        remove_receipts();
        edit([this](std::string& text) { replace_all(text, mark_column, ""); });
    }
    ~TillByHand() override { turn(program_option::receipts_move_goods, false); }

    static auto receipts() { return all(DBSN::by_internal_number()); }
    static void remove_receipts()
    {
        // Deleting a receipt leaves its movement of goods alone; the tests below count on that.
        for (const auto& receipt : receipts())
            EXPECT_GE(ZRTDeleteArc(DBSN::code, receipt[DBSN::internal_number]), 0);
    }

    // The till's own file, which comes by itself (F), or by a person's hand (H).
    void bring(char way, const std::string& text)
    {
        // The letter F takes the way of files that arrive by themselves; any other letter puts the
        // text into the file of the fixture and takes it in as a person would.
        if (way == 'F')
            return receive("700_scontrini.txt", text);
        edit([&](std::string& all) { all = text; });
        take_in(DBSN::code);
    }
    static std::string receipt_of_till(int number)
    {
        // A line that begins with 1 is the head, one with 2 a row. In the third column of a row 1
        // takes goods out and 2 brings them back: the tests add a row with 2 and one ZUC, and its
        // stock rises by one. Only the receipt's number varies here.
        return formatted("1\t1\t%d\t0\t120326\t000000\t\t\r2\t0\t1\tTAZ\t2\t20,00\t0\t0\t\r", number);
    }
    static void add_article(const std::string& code)
    {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::description, code).set(DBMG::kind, DBMG::normal);
        ASSERT_GT(add_card(article), 0);
    }
    static void till_knows(std::int32_t code)
    {
        change_settings([code](auto status) { status.set(SYST::till_code, code); });
    }

    // Members are initialised before the constructor's body runs, so this is the stock before the
    // fixture adds its receipts.
    const Dec before = on_hand("TAZ");
};

}

TEST_F(TillByHand, receipts_come_once_and_their_goods_leave_once)
{
    // Two receipts of two pieces each take four from the stock. The second import finds both equal
    // and brings none.
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 0"), std::string::npos)
        << contents_of(error_log());
    EXPECT_EQ(on_hand("TAZ"), before - 4);
    EXPECT_NE(take_in(DBSN::code).find("importate: 0, Errori: 0"), std::string::npos);
    // The receipts are recognised although their customer differs: they are rewritten, not added,
    // and the goods don't leave again. The pattern has word boundaries, so that the code isn't
    // replaced inside a longer one.
    edit([](std::string& text) { replace_all(text, "\\bC00001\\b", "C00003"); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    ASSERT_EQ(receipts().size(), 2);
    EXPECT_EQ(receipts()[0][DBSN::customer], "C00003");
    EXPECT_EQ(on_hand("TAZ"), before - 4);

    // The receipts go but their movements stay. When the receipts come back they find the goods
    // already gone, and the stock remains four below.
    take_out(DBSN::code);
    remove_receipts();
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before - 4) << "deleted and taken in again";
}

TEST_F(TillByHand, receipts_are_deleted_by_the_file_that_brought_them)
{
    take_in(DBSN::code);
    ASSERT_EQ(receipts().size(), 2);
    // The lines have no marks, so the receipts to delete are found by what they say.
    EXPECT_TRUE(
        do_import({.archive = archive_to_exchange(DBSN::code), .does = TextImport::Does::remove}, file).ok());
    EXPECT_EQ(receipts().size(), 0) << contents_of(error_log());
}

// The till has sent its file again, or a person has taken it in before.
TEST_F(TillByHand, receipts_leave_the_stock_once_whoever_brings_their_file)
{
    int number = 20;
    // Each pair of letters is the way of the first and of the second arrival of one text, F by
    // itself and H by hand. A new number each time makes it a new receipt.
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        const std::string text = receipt_of_till(++number);
        const Dec there = on_hand("TAZ");
        const auto known = receipts().size();
        for (const char way : ways)
            bring(way, text);
        EXPECT_EQ(on_hand("TAZ"), there - 2) << ways;
        EXPECT_EQ(receipts().size(), known + 1) << ways;
    }
    // The four rounds took eight pieces. This text has the number of the last one, 24, but another
    // amount, so it counts as a different receipt and takes two more: ten in all.
    receive("700_scontrini.txt", std::regex_replace(receipt_of_till(number), std::regex("20,00"), "21,00"));
    EXPECT_EQ(on_hand("TAZ"), before - 10) << "another one, though the till has numbered it alike";
}

TEST_F(TillByHand, receipts_of_goods_that_are_not_here_come_with_a_warning)
{
    edit([this](std::string& text) { replace_all(text, "TAZ", "TAZZA"); });
    // A check says "importare", to be imported, where the real run says "importate". The counts
    // must agree.
    EXPECT_NE(take_in(DBSN::code, {}, Writing::check).find("importare: 2, Errori: 0, Warning: 2"),
        std::string::npos);
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos);
    // Nothing new comes, yet the warnings are repeated as long as the goods haven't moved.
    EXPECT_NE(take_in(DBSN::code).find("importate: 0, Errori: 0, Warning: 2"), std::string::npos);
    edit([this](std::string& text) { replace_all(text, "TAZZA", "TAZ"); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 0"), std::string::npos);
    EXPECT_EQ(on_hand("TAZ"), before - 4) << "the file was corrected";
}

// They came while the company's settings had another code for its articles.
TEST_F(TillByHand, receipts_move_goods_that_were_unknown_when_they_come_again)
{
    int number = 30;
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        const std::string text = receipt_of_till(++number);
        const Dec there = on_hand("TAZ");
        const auto known = receipts().size();
        // With this setting the code TAZ isn't found as a barcode, so the receipt comes in and
        // moves nothing. After the setting is put back, the next arrival must move the goods.
        till_knows(SYST::till_knows_barcode);
        bring(ways[0], text);
        EXPECT_EQ(on_hand("TAZ"), there) << ways;
        till_knows(0);
        // Twice: the first arrival catches up on the movement, the second must not repeat it.
        for (int times = 0; times < 2; ++times)
            bring(ways[1], text);
        EXPECT_EQ(on_hand("TAZ"), there - 2) << ways;
        EXPECT_EQ(receipts().size(), known + 1) << ways;
    }
    // Somebody has deleted the last one's movement.
    ASSERT_GE(ZRTDeleteArc(DBMV::code, all(DBMV::by_number()).back()[DBMV::number]), 0);
    // A movement that somebody has deleted stays deleted when the till's file comes by itself.
    // Only a person who takes the file in brings it back.
    const Dec there = on_hand("TAZ");
    bring('F', receipt_of_till(number));
    EXPECT_EQ(on_hand("TAZ"), there);
    bring('H', receipt_of_till(number));
    EXPECT_EQ(on_hand("TAZ"), there - 2);
}

TEST_F(TillByHand, receipts_move_an_article_that_is_typed_later_when_they_come_again)
{
    int number = 50;
    for (const std::string ways : {"FF", "HF", "FH", "HH"}) {
        const std::string article = "NEW" + std::to_string(++number);
        // One receipt with three rows: two TAZ sold, three of an article that doesn't exist yet,
        // and one ZUC given back. The known article must move at once; later arrivals may add only
        // what was missing, so the new one ends at -3 while TAZ stays two below.
        const std::string text = receipt_of_till(number) + "2\t0\t1\t" + article + "\t3\t30,00\t0\t0\t\r"
            + "2\t0\t2\tZUC\t1\t10,00\t0\t0\t\r";
        const Dec cups = on_hand("TAZ");
        const Dec sugar = on_hand("ZUC");
        bring(ways[0], text);
        EXPECT_EQ(on_hand("TAZ"), cups - 2) << ways;
        add_article(article);
        for (int times = 0; times < 2; ++times)
            bring(ways[1], text);
        EXPECT_EQ(on_hand(article), Dec(-3)) << ways;
        EXPECT_EQ(on_hand("TAZ"), cups - 2) << ways;
        EXPECT_EQ(on_hand("ZUC"), sugar + 1) << ways;
    }
}

TEST_F(TillByHand, receipts_name_the_articles_that_are_not_here)
{
    // The message must name the missing code each time, not just count a warning. Once the code is
    // corrected to ZUC, its three pieces leave, and the two TAZ that had already left don't go
    // again.
    edit([](std::string& all) { all = receipt_of_till(60) + "2\t0\t1\tNEW\t3\t30,00\t0\t0\t\r"; });
    for (int times = 0; times < 2; ++times) {
        const std::string told = take_in(DBSN::code);
        EXPECT_NE(told.find("Errori: 0, Warning: 1"), std::string::npos) << told;
    }
    EXPECT_NE(contents_of(log_here(".msg")).find("Codici: NEW"), std::string::npos);
    edit([](std::string& all) { replace_all(all, "NEW", "ZUC"); });
    const Dec sugar = on_hand("ZUC");
    for (int times = 0; times < 2; ++times)
        take_in(DBSN::code);
    EXPECT_EQ(on_hand("ZUC"), sugar - 3) << "the file was corrected";
    EXPECT_EQ(on_hand("TAZ"), before - 2);
}

TEST_F(TillByHand, receipts_bring_back_the_one_movement_that_was_deleted)
{
    const std::string text = receipt_of_till(70) + "2\t0\t2\tZUC\t1\t10,00\t0\t0\t\r";
    const Dec sugar = on_hand("ZUC");
    bring('H', text);
    // Sale and return make a movement each, the last two in the list. Both are picked before
    // anything is deleted, so the second round takes the other original one, not the one just
    // restored.
    const auto movements = all(DBMV::by_number());
    for (const auto& movement : {movements.back(), movements[movements.size() - 2]}) {
        ASSERT_GE(ZRTDeleteArc(DBMV::code, movement[DBMV::number]), 0);
        bring('F', text);
        // EXPECT_NE of two conditions is an exclusive or: exactly one of the stocks is right, as
        // the deleted movement is still missing and the other was left alone.
        EXPECT_NE(on_hand("TAZ") == before - 2, on_hand("ZUC") == sugar + 1) << "by a person's hand alone";
        for (int times = 0; times < 2; ++times)
            bring('H', text);
        EXPECT_EQ(on_hand("TAZ"), before - 2);
        EXPECT_EQ(on_hand("ZUC"), sugar + 1);
    }
}

TEST_F(TillByHand, receipts_count_in_a_check_as_they_will_come)
{
    // The first receipt stands twice in the file, with one of an unknown article between. A check
    // writes nothing and still has to count the repetition as already equal, as the real run does:
    // two to import, one warning, one equal.
    edit([](std::string& all) {
        all = receipt_of_till(40) + std::regex_replace(receipt_of_till(41), std::regex("TAZ"), "TAZZA")
            + receipt_of_till(40);
    });
    const std::string checked = take_in(DBSN::code, {}, Writing::check);
    EXPECT_NE(checked.find("importare: 2, Errori: 0, Warning: 1"), std::string::npos) << checked;
    EXPECT_NE(checked.find("Già uguali al file: 1"), std::string::npos) << checked;
    EXPECT_EQ(on_hand("TAZ"), before);
    const std::string taken = take_in(DBSN::code);
    EXPECT_NE(taken.find("importate: 2, Errori: 0, Warning: 1"), std::string::npos) << taken;
    EXPECT_NE(taken.find("Già uguali al file: 1"), std::string::npos) << taken;
}

TEST_F(TillByHand, receipts_of_a_day_with_final_stock_cards_come_and_move_nothing)
{
    // The last final day is the day of the receipts, so the limit itself is included. The receipts
    // are kept, their goods stay in stock, and the log says so.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(12)); });
    EXPECT_NE(take_in(DBSN::code).find("importate: 2, Errori: 0, Warning: 2"), std::string::npos)
        << contents_of(error_log());
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before);
    EXPECT_NE(contents_of(log_here(".msg")).find("ancora in magazzino"), std::string::npos);
    take_in(DBSN::code);
    EXPECT_EQ(receipts().size(), 2);
    EXPECT_EQ(on_hand("TAZ"), before);
}

TEST_F(TillByHand, receipts_have_moved_goods_that_were_consolidated)
{
    take_in(DBSN::code);
    ASSERT_EQ(on_hand("TAZ"), before - 4);
    // Here the goods have left before the day became final, and consolidation keeps the stock as
    // it is. Taking the file in again must find both receipts equal and give no warning, unlike
    // receipts whose goods never moved.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(12)); });
    ASSERT_EQ(ConsolidationPanel().run({.cut_off = march(12)}), 0);
    ASSERT_EQ(on_hand("TAZ"), before - 4);
    const std::string again = take_in(DBSN::code);
    EXPECT_NE(again.find("importate: 0, Errori: 0, Warning: 0"), std::string::npos)
        << again << contents_of(log_here(".msg"));
    EXPECT_NE(again.find("Già uguali al file: 2"), std::string::npos) << again;
}

TEST_F(ByHand, refused_receipts_come_in_too)
{
    const std::string receipts = "700_scontrini.txt";
    WholeCard<DBSN::Stored, DBRS::Stored> receipt;
    receipt.head.set(DBSN::date, march(12)).set(DBSN::till, 1).set(DBSN::number, 8).set(DBSN::customer, bar);
    receipt.rows.emplace_back().set(DBRS::article, "TAZ").set(DBRS::quantity, 1);
    ASSERT_GT(add_card(receipt), 0);
    std::string sent = sent_by_other(receipts);
    // An unknown customer makes the import refuse the receipt, so there is still only the one that
    // was typed here.
    replace_all(sent, "\\bC00001\\b", "C99999");
    receive(receipts, sent);
    ASSERT_EQ(all(DBSN::by_internal_number()).size(), 1);
    // The error log holds the refused lines in a form that can be taken in again. With the
    // customer corrected it becomes the file for an import by hand.
    std::string refused = log(".err");
    replace_all(refused, "C99999", "C00003");
    std::ofstream(file, std::ios::binary) << refused;
    const auto offered = archives_with_rows(TextWay::in);
    // The receipts must be among the archives offered for import, and the entry found there is the
    // one used.
    const auto of_receipts = std::ranges::find(offered, DBSN::code, &archinfo::code);
    ASSERT_NE(of_receipts, offered.end());
    EXPECT_GE(do_import({.archive = *of_receipts}, file), 0);
    EXPECT_EQ(all(DBSN::by_internal_number()).size(), 2) << refused;
}

}
