/*
 * Checks price lists, discount classes, agreements and the prints made of them, from what a card
 * accepts or proposes to what is stored and printed. The fixture gives three articles alternative
 * codes, by which cards and imported files can name them, and two categories of which one begins
 * with the other. Tests work on unsaved cards through a RowSheet and read the archive back after a
 * save, an import or a deletion. Prints are read from a Printed object that must exist before the
 * printing starts.
 */
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/makers.h"
#include "norvo/sales/prices/agreement_import.h"
#include "norvo/sales/prices/agreement_prints.h"
#include "norvo/sales/prices/price_prints.h"
#include "records/DBAC.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBMX.h"
#include "records/DBOF.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/DBRY.h"
#include "records/TBCT.h"
#include "records/TBRG.h"
#include "records/TBVA.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

using Agreement = WholeCard<DBAC::Stored, DBRQ::Stored>;

class Prices : public Sales {
protected:
    Prices()
    {
        // BATAZ begins with BA and counts as part of it: a discount or a print that is asked for
        // BA also takes in the articles of BATAZ.
        for (const auto& [code, name] : {std::pair("BA", "Bar"), std::pair("BATAZ", "Stoviglie")})
            EXPECT_GT(store_record(Record<TBCT::Stored>().set(TBCT::CTCD, code).set(TBCT::CTDE, name), 0), 0);
        change(DBMG::by_code("TAZ"), [](auto& article) {
            article.set(DBMG::alternative_code, "T1").set(DBMG::category, "BATAZ").set(DBMG::discount, "10");
        });
        change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::alternative_code, "Z1"); });
        change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::alternative_code, "M1"); });
    }

    // The answer is the internal number of the card, which deletion and editing want. It is not
    // the list's own number, by which its prices are found.
    static std::int32_t price_list(int number)
    {
        RowSheet sheet(DBLI::code);
        EXPECT_EQ(sheet.choose(DBLI::LINR, number), 0);
        return sheet.save();
    }
    // The single row is of MAC, so in the import tests "MAC " means an agreement that has kept
    // what it had. A last day of 0 leaves the agreement without an end.
    static void agreement(std::string_view code, DayNumber from = march(1), DayNumber to = march(31))
    {
        Agreement card;
        card.head.set(DBAC::ACCD, code).set(DBAC::ACda, from).set(DBAC::ACal, to);
        card.rows.emplace_back().set(DBRQ::article, "MAC").set(DBRQ::quantity, 1);
        EXPECT_GT(add_card(card), 0);
    }
    // Each code is followed by a space, in the order in which the rows are read, so a comparison
    // also checks their order.
    static std::string articles_of(std::string_view code)
    {
        std::string articles;
        for (const auto& row : scan(DBRQ::by_head(find_record(DBAC::by_code(code)).id)))
            articles += row[DBRQ::article] + " ";
        return articles;
    }

    Unattended desk;
};

}

TEST_F(Prices, a_list_comes_with_a_price_for_each_article_and_takes_only_its_own_away)
{
    const std::int32_t first = price_list(7);
    price_list(8);
    // The archive has 5 articles, and a new list gets a price for each.
    EXPECT_EQ(all(DBLP::by_list(7)).size(), 5u);

    RowSheet sheet(DBLI::code);
    EXPECT_EQ(sheet.choose(DBLI::LINR, 7), refusal::code_taken);
    EXPECT_EQ(sheet.choose(DBLI::LINR, 9), 0);
    EXPECT_FALSE(sheet.fields().allowed(DBLI::LILR));
    // The choices on the card count from 1 while the stored values count from 0, hence the + 1.
    // The base list can be typed only once this origin is chosen.
    EXPECT_EQ(sheet.choose(DBLI::FM01::origin, DBLI::from_another_list + 1), 0);
    EXPECT_TRUE(sheet.fields().allowed(DBLI::LILR));
    // The card is itself going to be list 9, and list 3 doesn't exist.
    EXPECT_EQ(sheet.choose(DBLI::LILR, 9), refusal::list_based_on_itself);
    EXPECT_EQ(sheet.choose(DBLI::LILR, 3), refusal::wrong_base_list);

    // A price typed by hand in list 8 must survive two things: saving that list again, and
    // deleting list 7. The 5 prices left at the end are those of list 8.
    change(DBLP::by_list(8, 1), [](auto& price) { price.set(DBLP::price, euro(3)); });
    sheet.edit(find_record(DBLI::by_number(8)).id);
    sheet.save();
    EXPECT_GE(dbx_do_deletefiles(archive(DBLI::code), first), 0);
    EXPECT_EQ(all(DBLP::by_list()).size(), 5u);
    EXPECT_EQ(find_record(DBLP::by_list(8, 1))[DBLP::price].euro, 3);
}

TEST_F(Prices, a_list_says_before_it_goes_that_others_are_made_of_it)
{
    const std::int32_t base = price_list(7);
    price_list(8);
    EXPECT_EQ(get_extra_proc(DBLI::code)->may_delete(base), 0);
    // LILR holds the number of the base list, 7, whereas may_delete is asked by the internal
    // number of the same list.
    change(DBLI::by_number(8),
        [](auto& list) { list.set(DBLI::LITR, DBLI::from_another_list).set(DBLI::LILR, 7); });
    EXPECT_EQ(get_extra_proc(DBLI::code)->may_delete(base), warning::lists_made_of_it);
}

TEST_F(Prices, a_lists_prices_follow_its_currency_and_an_agreements_row_its_own_code)
{
    const std::int32_t list = price_list(7);
    change(DBLP::by_list(7, 1), [](auto& price) { price.set(DBLP::price, euro(30)); });
    RowSheet sheet(DBLI::code);
    sheet.edit(list);
    ASSERT_EQ(sheet.type(DBLI::currency, "US"), 0);
    EXPECT_EQ(sheet.card.check(), refusal::currency_without_rate);
    // The rate is written while the card is open, and the next check finds it. It then passes from
    // a refusal to a warning, which doesn't keep the card from being saved.
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,1"_d); });
    EXPECT_EQ(sheet.card.check(), warning::list_prices_exchanged);
    EXPECT_GE(sheet.card.save(), 0);
    // Saving converts the stored prices, 30 x 1,1 = 33, and gives them the currency of the list. A
    // price that was left in the old currency would disagree with its list.
    EXPECT_EQ(find_record(DBLP::by_list(7, 1))[DBLP::price].euro, 33);
    EXPECT_EQ(find_record(DBLP::by_list(7, 1))[DBLP::currency], "US");
    sheet.edit(price_list(8));
    ASSERT_EQ(sheet.type(DBLI::currency, "US"), 0);
    EXPECT_EQ(sheet.card.check(), 0) << "it has no prices";

    agreement("A");
    RowSheet agreed(DBAC::code);
    agreed.edit(find_record(DBAC::by_code("A")).id);
    Row& row = agreed.fields().rows()[1];
    ASSERT_EQ(agreed.enter(row, DBRQ::quantity, 40), 0);
    // Typing the code that the row already has must not start the row afresh, or the quantity of
    // 40 would go back to what is proposed.
    EXPECT_EQ(agreed.enter(row, DBRQ::article, "MAC"), 0);
    EXPECT_EQ(row[DBRQ::quantity], 40);
}

TEST_F(Prices, a_class_row_is_of_one_article_or_of_many_and_only_the_first_has_a_price)
{
    RowSheet sheet(DBCS::code);
    EXPECT_EQ(sheet.type(DBCS::CScf, hotel), 0);
    // The alternative code T1 is replaced by the article's own code as soon as it is typed.
    Row& one = sheet.add(DBRL::RLar, "T1");
    EXPECT_EQ(one[DBRL::RLar], "TAZ");
    EXPECT_EQ(sheet.enter(one, DBRL::RLct, "BA"), refusal::row_has_article);
    EXPECT_EQ(sheet.enter(one, DBRL::RLct, ""), 0);
    EXPECT_EQ(sheet.enter(one, DBRL::RLpz, euro(20)), 0);
    // A refused value stays in the row. The discount 5 is refused beside the price of 20, and is
    // still there when the price is typed again, so 21 is refused in its turn. Only a price of 0
    // settles the row, which keeps the discount.
    EXPECT_EQ(sheet.enter(one, DBRL::RLsc, "5"), refusal::discount_beside_price);
    EXPECT_EQ(sheet.enter(one, DBRL::RLpz, euro(21)), refusal::price_beside_discount);
    EXPECT_EQ(sheet.enter(one, DBRL::RLpz, euro(0)), 0);

    Row& many = sheet.add(DBRL::RLpr, "F00004");
    EXPECT_EQ(sheet.enter(many, DBRL::RLct, "BATAZ"), 0);
    // The producer's name fills the first 18 characters of the description, and the category comes
    // after it.
    EXPECT_EQ(many[DBCS::FM02::RLCD].substr(18), "--Stoviglie");
    EXPECT_EQ(sheet.enter(many, DBRL::RLpz, euro(1)), refusal::price_needs_article);
    EXPECT_EQ(sheet.enter(many, DBRL::RLar, "MAC"), refusal::row_has_producer_or_category);
    // Both values were refused but remain in the row, and have to be cleared before the whole card
    // can be checked.
    many.clear(DBRL::RLar);
    many.clear(DBRL::RLpz);
    // A discount with no article, producer or category applies to nothing, and the warning says
    // that the row will not be kept.
    Row& of_all = sheet.add(DBRL::RLsc, "3");
    EXPECT_EQ(sheet.card.check(), warning::row_is_lost);
    sheet.fields().rows().remove(of_all);
    // The producer is already in the row above, there together with a category. That is enough for
    // the warning.
    Row& again = sheet.add(DBRL::RLpr, "F00004");
    EXPECT_EQ(sheet.card.check(), warning::item_repeated);
    sheet.fields().rows().remove(again);
    // The two rows that are left are the one for TAZ and the one for the producer with its
    // category.
    EXPECT_EQ(all(DBRL::by_head(sheet.save())).size(), 2u);
}

// An associated article has no terms of its own in a class: typing ZUC writes the code of its
// master MAC in the row.
TEST_F(Prices, a_class_row_of_an_associated_article_is_of_its_master)
{
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "MAC"); });
    RowSheet sheet(DBCS::code);
    EXPECT_EQ(sheet.add(DBRL::RLar, "ZUC")[DBRL::RLar], "MAC");
}

TEST_F(Prices, the_class_of_a_group_serves_its_customers)
{
    ASSERT_GT(store_record(Record<TBRG::Stored>().set(TBRG::CGCD, "ALB").set(TBRG::CGDE, "Alberghi"), 0), 0);
    change(DBCF::by_code(hotel), [](auto& party) { party.set(DBCF::CFgr, "ALB"); });
    RowSheet group(DBCS::code, DBCS::of_group);
    EXPECT_EQ(group.type(DBCS::CSgr, "ALB"), 0);
    EXPECT_EQ(group.enter(group.add(DBRL::RLct, "BA"), DBRL::RLsc, "7"), 0);
    const std::int32_t saved = group.save();

    // The sheet is opened without saying that it is of a group. The type has to come from the
    // stored card, and the description of the row is worked out again from its category.
    RowSheet again(DBCS::code);
    again.edit(saved);
    EXPECT_EQ(again.fields().type(), DBCS::of_group);
    EXPECT_EQ(again.fields().rows()[1][DBCS::FM02::RLCD], "Bar");

    // A group can have one class, so a second one is refused as soon as the group is typed.
    RowSheet second(DBCS::code, DBCS::of_group);
    EXPECT_EQ(second.type(DBCS::CSgr, "ALB"), refusal::has_discount_class);

    RowSheet quote(DBOF::code);
    EXPECT_EQ(quote.type(DBOF::party, hotel), 0);
    // The hotel belongs to ALB, and TAZ is of category BATAZ, which falls under the BA of the
    // class. The 7 of the class takes the place of the 10 on the article's card.
    EXPECT_EQ(quote.add(DBRY::article, "TAZ")[DBRY::discount], "7");
}

TEST_F(Prices, an_agreement_proposes_the_articles_terms_once)
{
    change(DBMG::by_code("TAZ"), [](auto& article) {
        // set answers the record itself, so the index that follows picks the first supplier of the
        // same article, whose discount is set next.
        article.set(DBMG::catalogue_price, euro(12))[DBMG::supplier[0]].set(DBMG::Supplier::discount, "25");
    });
    agreement("A");
    RowSheet sheet(DBAC::code);
    EXPECT_EQ(sheet.type(DBAC::ACCD, "A"), refusal::code_taken);
    EXPECT_EQ(sheet.type(DBAC::ACCD, "B"), 0);
    Row& row = sheet.add(DBRQ::article, "T1");
    // The purchase price comes from the catalogue and the purchase discount from the supplier,
    // while the 10 is the article's own discount for sales.
    EXPECT_EQ(row[DBRQ::purchase_price].euro, 12);
    EXPECT_EQ(row[DBRQ::purchase_discount] + " " + row[DBRQ::sale_discount], "25 10");
    // BAR is accepted at first, and the refusal comes when its row is turned into TAZ, which
    // already stands in the row above.
    EXPECT_EQ(sheet.enter(sheet.add(DBRQ::article, "BAR"), DBRQ::article, "TAZ"), refusal::article_on_page);
    EXPECT_EQ(sheet.card.check(), warning::row_without_quantity);
}

TEST_F(Prices, an_agreement_proposes_what_its_customer_pays_without_an_offer)
{
    WholeCard<DBCS::Stored, DBRL::Stored> terms;
    terms.head.set(DBCS::CScf, hotel);
    // MAC normally costs 190. The 171 is agreed with the hotel alone, so it shows whose price the
    // card proposes.
    terms.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(171));
    ASSERT_GT(add_card(terms), 0);
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::sale_offer, euro(1)).set(DBMG::sale_offer_from, march(1)); });
    RowSheet sheet(DBAC::code);
    EXPECT_EQ(sheet.type(DBAC::ACcl, hotel), 0);
    Row& agreed = sheet.add(DBRQ::article, "MAC");
    EXPECT_EQ(agreed[DBRQ::sale_price].euro, 171);
    EXPECT_EQ(sheet.add(DBRQ::article, "ZUC")[DBRQ::sale_price].euro, 26);
    Row& typed = sheet.add(DBRQ::article, "TAZ");
    EXPECT_EQ(sheet.enter(typed, DBRQ::sale_price, euro(20)), 0);
    // Another customer brings other prices. The proposed 171 becomes the usual 190, while the 20
    // typed by hand in the third row stays.
    EXPECT_EQ(sheet.type(DBAC::ACcl, bar), 0);
    EXPECT_EQ(sheet.fields().rows()[1][DBRQ::sale_price].euro, 190);
    EXPECT_EQ(sheet.fields().rows()[3][DBRQ::sale_price].euro, 20);
}

TEST_F(Prices, an_agreement_that_was_deleted_is_proposed_to_nobody)
{
    // The loop works on copies of this draft, so an agreement found in the first round cannot
    // linger in the second.
    const Document sale = draft("FT", 12, hotel, {});
    for (const char* const code : {"A", "B"}) {
        agreement(code);
        change(
            DBAC::by_code(code), [](auto& card) { card.set(DBAC::ACcl, hotel).set(DBAC::proposed, true); });
        Document next = sale;
        EXPECT_EQ(proposed_agreement(DocumentTrade(next).head), code);
        // A is deleted before B is made. The second round thus shows that a deleted agreement
        // neither is proposed nor stands in the way of a new one.
        change(DBAC::by_code(code), any_card::deleted, true);
        EXPECT_EQ(proposed_agreement(DocumentTrade(next).head), "");
    }
}

TEST_F(Prices, a_file_replaces_the_rows_unless_it_has_none_or_is_stopped)
{
    // Each file begins with a heading line and parts its columns with tabs. Lines may end in CR
    // LF, LF or CR, and a last line without an end is not read. A file without a usable row, or
    // one that is stopped, leaves the agreement as it was.
    const struct {
        // A line that cannot be read protects the row its article already has. "Z1 2, M1 molti"
        // keeps MAC and adds ZUC, but after "M1 molti, Z1 2, M1 2" the good line for MAC wins and
        // comes last. With T1 there is no former row, so nothing of it remains.
        const char* file;
        // With -1 the import runs to its end, and with 1 it is interrupted.
        int stop_after;
        const char* articles;
    } cases[] = {{"ACQD\r\nT1\t5\r\nZ1\t2\r\n", -1, "TAZ ZUC "}, {"ACQD\nT1\t5\nZ1\t2\n", -1, "TAZ ZUC "},
        {"ACQD\rT1\t5\rZ1\t2", -1, "TAZ "}, {"ACQD\r\nXX\t5\r\n\t1\r\n", -1, "MAC "},
        {"ACQD\r\n", -1, "MAC "}, {"ACQD\r\nT1\t5\r\nZ1\t2\r\n", 1, "MAC "},
        {"ACQD\rT1\t5\t9999999999999999\rZ1\t2\r", -1, "ZUC "}, {"ACQD\rT1\t9999999999\rZ1\t2\r", -1, "ZUC "},
        {"ACQD\rT1\tcinque\rZ1\t2\r", -1, "ZUC "}, {"ACQD\rZ1\t2\rM1\tmolti\r", -1, "MAC ZUC "},
        {"ACQD\rM1\tmolti\rZ1\t2\rM1\t2\r", -1, "ZUC MAC "}, {"ACQD\nZ1\t2\nM1\t2", -1, "MAC ZUC "},
        {"ACQD\nZ1\t2\n\x1A", -1, "ZUC "}, {"ACQD\nt1\t5\n", -1, "TAZ "}};
    // Each case has an agreement of its own, coded by its place in the table, so one cannot see
    // the rows that another left.
    for (int number = 0; const auto& c : cases) {
        const std::string code = std::to_string(++number);
        agreement(code);
        Printed printed;
        printed.desk.stop_after = c.stop_after;
        EXPECT_GE(importa_accordo(c.file, code), 0);
        EXPECT_EQ(articles_of(code), c.articles) << number;
    }
    const Printed printed;
    // A comma and a point both serve for decimals when nothing in the line says otherwise: 10,50
    // and 15.25 are read alike.
    const std::int32_t written = importa_accordo("ACQD\r\nT1\t5\t10,50\t15.25\r\n", "1");
    const auto row = find_record(DBRQ::by_head(written));
    EXPECT_EQ(row[DBRQ::quantity], 5);
    EXPECT_EQ(row[DBRQ::purchase_price].euro, "10,50"_d);
    EXPECT_EQ(row[DBRQ::sale_price].euro, "15,25"_d);
    for (const std::string parted : {"1.000\t1.250\t1.499,90", "5\t1.250\t"}) {  // the second doesn't tell
        EXPECT_GE(importa_accordo("ACQD\rT1\t" + parted + '\r', "1"), 0);
        const auto kept = find_record(DBRQ::by_head(written));
        EXPECT_EQ(kept[DBRQ::quantity], 1000) << parted;
        EXPECT_EQ(kept[DBRQ::purchase_price].euro, 1250) << parted;
        EXPECT_EQ(kept[DBRQ::sale_price].euro, "1499,90"_d) << parted;
    }
    // The file is accepted for its finished line. The unfinished one is reported with its article,
    // and is not dropped in silence.
    EXPECT_GE(importa_accordo("ACQD\nZ1\t2\nT1\t5", "1"), 0);
    EXPECT_TRUE(printed.has_line({"Non modificato", "1", "T1",
        "L'ultima riga del file non è finita, e non è stata letta. Va chiusa con Invio."}))
        << printed.text();
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "MAC"); });
    EXPECT_GT(importa_accordo("ACQD\rZ1\t2\r", "1"), 0);
    EXPECT_EQ(articles_of("1"), "MAC ");
    // Z1 now leads to MAC as well, so both lines are for the same article. One row comes of them,
    // with the quantity 7 and not 2 or 9.
    const std::int32_t with_both = importa_accordo("ACQD\rZ1\t2\rM1\t7\r", "1");
    EXPECT_EQ(find_record(DBRQ::by_head(with_both))[DBRQ::quantity], 7);
    EXPECT_EQ(articles_of("1"), "MAC ");
}

TEST_F(Prices, the_lines_of_an_unknown_agreement_go_into_no_other)
{
    agreement("A");
    agreement("B");
    // One object covers all three imports, so its lines add up: the two for X come from the first
    // file and from the second.
    const Printed printed;
    // An unknown agreement at the head of the file stops the import, and the good line for A that
    // follows is not taken either.
    EXPECT_EQ(special_importa_accordo("ACQD\rX\tT1\t1\rA\tT1\t1\r"), 0);
    EXPECT_EQ(articles_of("A"), "MAC ");
    // Here X stands between two known agreements, and only its own line is lost. TAZ goes to A and
    // ZUC to B. The lines for X and for the article NO are the two that the summary counts as not
    // modified.
    EXPECT_GT(special_importa_accordo("ACQD\rA\tT1\t1\rX\tZ1\t1\rB\tZ1\t1\rB\tNO\t1\r"), 0);
    EXPECT_EQ(articles_of("A") + articles_of("B"), "TAZ ZUC ");
    EXPECT_TRUE(
        printed.has_line({"Non modificato", "B", "NO", "Nessun articolo ha questo codice alternativo"}))
        << printed.text();
    EXPECT_TRUE(printed.has_line({"Importati: 2 · Respinti: 0 · Modificati: 0 · Non modificati: 2 · "
                                  "Cancellati: 0 · Non cancellati: 0"}));
    EXPECT_EQ(printed.count({"Non modificato", "X"}), 2);
    // A keeps its TAZ because the new line for it cannot be read, and gains ZUC from the last
    // line. So lines of one agreement need not stand together, and its code may be typed in small
    // letters.
    EXPECT_GT(special_importa_accordo("ACQD\rA\tT1\tmolti\rB\tT1\t1\ra\tZ1\t1\r"), 0);
    EXPECT_EQ(articles_of("A") + articles_of("B"), "TAZ ZUC TAZ ");
}

TEST_F(Prices, agreements_are_listed_when_they_touch_the_period)
{
    agreement("BEFORE", march(1), march(9));
    agreement("INTO", march(1), march(10));
    agreement("AROUND", march(1), march(31));
    agreement("AFTER", march(21), march(31));
    agreement("OPEN", march(1), 0);
    const auto listed = [](Range<DayNumber> period) {
        const Printed printed;
        AgreementsPanel panel;
        panel.options.period = period;
        EXPECT_EQ(panel.run(panel.options), 0);
        std::string codes;
        for (const std::string code : {"BEFORE", "INTO", "AROUND", "AFTER", "OPEN"})
            codes += printed.has_line({code}) ? code + " " : "";
        return codes;
    };
    // One day in common is enough: INTO ends on the 10th, when the period begins. BEFORE ends a
    // day too early and AFTER begins a day too late. A period that ends in 0 has no end, so the
    // second call takes AFTER in and loses INTO.
    EXPECT_EQ(listed({march(10), march(20)}), "INTO AROUND OPEN ");
    EXPECT_EQ(listed({march(11), 0}), "AROUND AFTER OPEN ");
}

TEST_F(Prices, each_agreement_or_article_can_have_a_page_of_its_own)
{
    agreement("A");
    agreement("B");
    // Both agreements contain the same article, MAC. Sorted by agreement they need two pages, and
    // sorted by article just one.
    for (const auto& [kind, pages] : {std::pair(LIAC::Kind::agreements, 2u), {LIAC::Kind::articles, 1u}}) {
        const Printed printed;
        AgreementsPanel panel;
        panel.options.kind = kind;
        panel.options.continuous = false;
        EXPECT_EQ(panel.run(panel.options), 0);
        EXPECT_EQ(printed.pages.size(), pages);
    }
}

TEST_F(Prices, the_printed_list_has_the_columns_that_are_asked_for)
{
    price_list(2);
    change(DBLP::by_list(2, find_record(DBMG::by_code("TAZ")).id),
        [](auto& price) { price.set(DBLP::price, euro(20)); });
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::in_price_lists, false); });
    PriceListPanel panel;
    // The panel is shared by the calls, so options that are set once stay for the prints that
    // follow, while what was printed is collected afresh each time.
    const auto has = [&](const std::vector<std::string>& line) {
        const Printed printed;
        EXPECT_EQ(panel.run(panel.options), 0);
        return printed.has_line(line);
    };
    panel.options.second = LILI::Second::list;
    panel.options.second_list = 2;
    // Prices with VAT are rounded to this step: 22,50 with 22% is 27,45 and becomes 27,50, and
    // 20,00 gives 24,40, printed as 24,50.
    panel.options.step = "0,50"_d;
    EXPECT_TRUE(has({"TAZ", "22,50", "27,50", "20,00", "24,50"}));
    EXPECT_TRUE(has({"POSA"}));
    EXPECT_FALSE(has({"ZUC"}));
    change(DBMG::by_code("POSA"), [](auto& article) { article.set(any_card::deleted, true); });
    EXPECT_FALSE(has({"POSA"}));
    panel.options.second = LILI::Second::with_vat;
    EXPECT_FALSE(has({"IVA inclusa"}));
    panel.options.sale_and_net = true;
    // The net price takes off the article's discount of 10%: 22,50 - 2,25 = 20,25.
    EXPECT_TRUE(has({"TAZ", "22,50", "20,25"}));
    panel.options.order = LILI::Order::category;
    // The heading of BATAZ is expected too, because it lies within BA. MAC is in neither.
    panel.options.category = "BA";
    EXPECT_TRUE(has({"BA · Bar"}));
    EXPECT_TRUE(has({"BATAZ · Stoviglie"}));
    EXPECT_FALSE(has({"MAC"}));
    // Assigning new options drops those set above. The supplier is then filled in on purpose, to
    // see that a print of kits ignores it.
    panel.options = {.kind = LILI::Kind::kits};
    panel.options.supplier = "F00001";  // typed for the list of prices, and grey by now
    // 99,00 with 22% is 120,78.
    EXPECT_TRUE(has({"BAR", "IVA 22,00%", "99,00", "120,78"}));
}

TEST_F(Prices, an_associated_article_is_printed_with_the_prices_and_the_vat_of_its_master)
{
    change(DBMG::by_code("ZUC"), [](auto& article) {
        // ZUC is left with neither a price nor a VAT code, so what is printed for it can only come
        // from MAC: 190,00, and 231,80 with 22%.
        article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "MAC");
        article.set(DBMG::sale_price, {}).set(DBMG::vat_code, "");
    });
    // The second component of the kit becomes the associated article, so that a kit is tested by
    // the same rule: 244,00 with 22% is 297,68.
    change(DBMX::by_head(find_record(DBMG::by_code("BAR")).id, 2),
        [](auto& component) { component.set(DBMX::article, "ZUC").set(DBMX::price, euro(-1)); });
    using Texts = std::vector<std::string>;
    PriceListPanel panel;
    for (const auto& [kind, line] : {std::pair(LILI::Kind::prices, Texts {"ZUC", "190,00", "231,80"}),
             std::pair(LILI::Kind::kits, Texts {"BAR", "244,00", "297,68"})}) {
        panel.options.kind = kind;
        const Printed printed;
        EXPECT_EQ(panel.run(panel.options), 0);
        EXPECT_TRUE(printed.has_line(line)) << printed.text();
    }
}

TEST_F(Prices, the_commas_of_a_printed_column_stand_one_below_the_other)
{
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::catalogue_price, euro("0,0355"_d)); });
    // The settings are copied, changed and set again as a whole, so the other rules stay as they
    // were.
    rules::Settings settings = rules::settings();
    settings.euro_price_decimals = 4;
    xx_do_local_set(settings);
    const Printed printed;
    stampa_prezzi("TAZ");
    std::map<std::string, int> digits_after;
    for (const platform::PageText& text : printed.pages.at(0).texts)
        digits_after[text.text] = text.digits_after;
    // The number is how many decimal places a text lacks beside the longest one. With four places
    // 0,0355 lacks none, and 22,50 lacks two, by which it has to be moved left for the commas to
    // meet.
    EXPECT_EQ(std::pair(digits_after.at("0,0355"), digits_after.at("22,50")), std::pair(0, 2))
        << printed.text();
}
