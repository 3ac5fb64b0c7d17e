/*
 * Renumbers articles in two stages and checks that whatever names them still fits together. The
 * first job gives new codes and leaves the former ones as alternative codes, the second carries
 * the new codes into movements, orders, quotes and leaders. Both run through whole_or_not_at_all,
 * which repeats a job with a later write failing in each round. The checks between the stages look
 * articles up by their former code, which the first stage must have kept.
 */
#include "norvo/upkeep/article_recoding.h"

#include "norvo/orders/order_verification.h"
#include "norvo/session/paths.h"
#include "norvo/session/unattended.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBOF.h"
#include "records/DBRM.h"
#include "records/DBRO.h"
#include "records/DBRY.h"
#include "tests/database/failing_write.h"
#include "tests/partners/own_folder.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {

class ArticleRecoding : protected FailingWrite, public Sales {
protected:
    static std::string log(const std::string& name) { return contents_of(program_folder() + '/' + name); }
    // With every write failing in its turn. Answers how many it takes.
    static int whole_or_not_at_all(Result (*work)(), const std::function<bool()>& is_untouched)
    {
        // Round nth refuses the nth write. Up to there the job must answer an error and leave the
        // data untouched. Once it ends with fewer writes than nth, the refused one was not
        // reached, so the result must be 0: a job of 6 writes answers 7.
        for (int nth = 1;; ++nth) {
            refuse_write(nth);
            const Result done = work();
            if (writes < nth) {
                EXPECT_EQ(done, 0);
                return nth;
            }
            EXPECT_LT(done, 0) << nth;
            EXPECT_TRUE(is_untouched()) << nth;
        }
    }

    const OwnProgramFolder own_folder {scratch.folder};
    const Unattended desk;
};

TEST_F(ArticleRecoding, reaches_whatever_names_an_article)
{
    change(DBCF::by_code("F00004"), [](auto& card) { card.set(DBCF::CFRI, "PADANO"); });
    change(DBMG::by_code("TAZ"), [](auto& card) { card.set(DBMG::producer, "F00004"); });
    change(DBMG::by_code("MAC"), [](auto& card) { card.set(DBMG::leader, "TAZ"); });
    constexpr int of_articles = -1;
    ASSERT_GT(ZRTUpdateULXX(highest_counted, of_articles), 0) << "which somebody has typed";
    const Dec cups = on_hand("TAZ");
    WholeCard<DBOF::Stored, DBRY::Stored> quote;
    quote.rows.emplace_back().set(DBRY::article, "TAZ");
    quote.rows.emplace_back().set(DBRY::article, "SU MISURA");  // which isn't on file
    ASSERT_GT(put_card(quote), 0);

    const int given
        = whole_or_not_at_all(generazione_nuovi_codici_mg, [] { return has_record(DBMG::by_code("TAZ")); });
    // More than 5 shows that the job was interrupted at several places before it got through.
    EXPECT_GT(given, 5);
    const std::string code = find_record(DBMG::by_alternative_code("TAZ"))[DBMG::MGCD];
    // The code begins with three letters of the producer's CFRI, PADANO giving PAD. No producer is
    // set here for MAC, whose code begins with 000.
    EXPECT_EQ(code.substr(0, 6), "PAD000");
    EXPECT_EQ(find_record(DBMG::by_alternative_code("MAC"))[DBMG::MGCD].substr(0, 3), "000");
    EXPECT_EQ(log("gen_cod_msg.txt"), "");

    const int exchanged = whole_or_not_at_all(
        scambia_i_codici_di_magazzino, [] { return has_record(DBRM::by_article("TAZ")); });
    EXPECT_GT(exchanged, 5);
    EXPECT_FALSE(has_record(DBRM::by_article("TAZ")));
    EXPECT_TRUE(has_record(DBRO::by_article(code)));
    EXPECT_EQ(find_record(DBMG::by_alternative_code("MAC"))[DBMG::leader], code);
    ASSERT_GE(read_card(quote.number(), quote), 0);
    EXPECT_EQ(quote.rows[0][DBRY::article], code);
    EXPECT_EQ(quote.rows[1][DBRY::article], "SU MISURA");
    // An article that isn't on file keeps its code in the quote, and the log names it.
    EXPECT_NE(log("scambia_cod_msg.txt").find("codice = SU MISURA"), std::string::npos);
    EXPECT_EQ(on_hand(code), cups);
    EXPECT_EQ(verifica_giacenze({}), 0);
    EXPECT_EQ(verifica_ordini({}), 0);
}

}
