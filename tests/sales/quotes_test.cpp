/*
 * Checks how a quote is numbered, revised, priced, tied to its customer and printed. Most of the
 * tests type into a RowSheet as a user would, which lets cards propose and refuse values, and then
 * look at the open card or at what a save has stored. The customer and the articles may change in
 * the archive while a quote is open or after it is saved, and several tests settle which side
 * wins. Revision codes are tested apart, without any archive.
 */
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/quotes.h"
#include "norvo/sales/quotes/quote.h"
#include "norvo/sales/quotes/revision.h"
#include "records/DBBZ.h"
#include "records/TBVA.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

// The last level alone is counted, and is written with at least two digits, so 2.4 goes on to
// 2.05. A code without a number starts at 01, and one that ends in a point stays as it is.
TEST(Revisions, count_on_at_their_last_level)
{
    using enum RevisionStep;
    // This stands for a result that doesn't fit in 16 characters. 13 digits with ".01" make
    // exactly 16, but 14 digits make 17, as does going from .99 to .100.
    const std::string dashes(16, '-');
    const struct {
        const char* before;
        RevisionStep step;
        std::string after;
    } cases[] = {{"", next, "01"}, {"09", next, "10"}, {"99", next, "100"}, {"03.01", next, "03.02"},
        {"2.4", next, "2.05"}, {"A", next, "01"}, {"03.", next, "03."}, {"03", sub_level, "03.01"},
        {"1234567890123", sub_level, "1234567890123.01"}, {"12345678901234", sub_level, dashes},
        {"1234567890123.99", next, dashes}};
    for (const auto& c : cases)
        EXPECT_EQ(set_next_revision(c.before, c.step, 16), c.after) << c.before;
}

namespace {

class Quotes : public Sales {
protected:
    // Reads the quote back from the archive, so the tests see what was stored and not what the
    // open card holds.
    static Quote save(RowSheet& sheet)
    {
        Quote quote;
        EXPECT_GE(read_card(sheet.save(), quote), 0);
        return quote;
    }
};

}

TEST_F(Quotes, the_whole_discount_lowers_the_total_but_no_row_and_nothing_moves)
{
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    // This row stays empty and must vanish on saving, which leaves TAZ as row 1.
    sheet.fields().rows().add();
    Row& row = sheet.add(DBRY::article, "TAZ");
    EXPECT_EQ(sheet.enter(row, DBRY::quantity, 10), 0);
    // With the equals sign the discount is an amount off each piece: 22,50 - 2,50 = 20, so ten
    // pieces make 200. The discount on the whole quote accepts percentages only.
    EXPECT_EQ(sheet.enter(row, DBRY::discount, "=2,5"), 0);
    EXPECT_EQ(sheet.type(DBOF::discount, "=5"), refusal::discount_not_percentage);
    EXPECT_EQ(sheet.type(DBOF::discount, "10"), 0);

    const Quote quote = save(sheet);
    // The 10% is taken from the sum and not from the row: 200 - 20 = 180, and 219,60 with 22% VAT.
    // The row keeps its 200.
    EXPECT_EQ(quote.head[DBOF::total].euro, "219,60"_d);
    ASSERT_EQ(quote.rows.size(), 1u);
    EXPECT_EQ(quote.rows[0][DBRY::row], 1);
    EXPECT_EQ(quote.rows[0][DBRY::net_total].euro, 200);
    EXPECT_EQ(quote.rows[0][DBRY::price_with_vat].euro, "24,40"_d);
    EXPECT_EQ(on_hand("TAZ"), 70);
}

TEST_F(Quotes, two_that_are_written_at_once_get_two_numbers_and_none_of_the_invoices)
{
    change(TBTD::by_code("PV"), [](auto& type) { type.set(TBTD::TDu1, -1); });
    RowSheet first(DBOF::code), second(DBOF::code), typed(DBOF::code);
    for (RowSheet* sheet : {&first, &second, &typed})
        sheet->enter(sheet->add(DBRY::article, "MAC"), DBRY::quantity, 1);
    EXPECT_EQ(typed.choose(DBOF::number, 40), 0);

    // The number is given on saving and not on opening: the second card is saved first and gets 1.
    // The third keeps the 40 that was typed, and counting goes on from there.
    EXPECT_EQ(save(second).head[DBOF::number], 1);
    EXPECT_EQ(save(first).head[DBOF::number], 2);
    EXPECT_EQ(save(typed).head[DBOF::number], 40);
    EXPECT_EQ(next_quote_number("PV"), 41);
    EXPECT_EQ(find_record(TBTD::by_code("02"))[TBTD::TDu1], 0);

    // A template brings its own number along, here 1. filled_from_template has to come after it,
    // so that the new quote gets the next free number instead.
    first.card.start_new(0, [&] {
        first.fields().set(DBOF::number, 1);
        first.fields().filled_from_template();
    });
    EXPECT_EQ(first.number(DBOF::number), 41) << "from a template";
}

TEST_F(Quotes, one_for_a_customer_who_was_deleted_meanwhile_is_refused)
{
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    sheet.enter(sheet.add(DBRY::article, "MAC"), DBRY::quantity, 1);
    ASSERT_EQ(sheet.card.check(), 0);
    // Changing the code makes the customer impossible to find, as a deletion would. The check that
    // passed a moment ago has to look in the archive again.
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFCD, "C00099"); });
    EXPECT_EQ(sheet.card.check(), refusal::not_in_archive);
}

TEST_F(Quotes, an_article_fills_what_its_row_left_blank)
{
    RowSheet sheet(DBOF::code);
    // NUOVO is no article, so the price of 7 belongs to a row written by hand. When ZUC is typed
    // it fills in the missing description and leaves the price. From ZUC to MAC, one article
    // replaces another and the price becomes that of MAC.
    Row& row = sheet.add(DBRY::article, "NUOVO");
    EXPECT_EQ(sheet.enter(row, DBRY::price, euro(7)), 0);
    EXPECT_EQ(sheet.enter(row, DBRY::article, "ZUC"), 0);
    EXPECT_EQ(row[DBRY::description], "Zucchero");
    EXPECT_EQ(row[DBRY::price].euro, 7);
    EXPECT_EQ(sheet.enter(row, DBRY::article, "MAC"), 0);
    EXPECT_EQ(row[DBRY::price].euro, 190);

    // A slip on the way to another article, whose row then says nothing of the former one
    EXPECT_EQ(sheet.enter(row, DBRY::article, "TAX"), 0);
    // This discount is typed while the row has no valid article. TAZ brings its own description
    // and price in place of those of MAC, but the discount stays because it was typed after the
    // slip.
    EXPECT_EQ(sheet.enter(row, DBRY::discount, "5"), 0);
    EXPECT_EQ(sheet.enter(row, DBRY::article, "TAZ"), 0);
    EXPECT_EQ(row[DBRY::description], "Tazzine");
    EXPECT_EQ(row[DBRY::price].euro, "22,5"_d);
    EXPECT_EQ(row[DBRY::discount], "5");

    // The master that POSA refers to doesn't exist, so there is nothing to take its terms from.
    change(DBMG::by_code("POSA"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "NO"); });
    EXPECT_EQ(sheet.enter(row, DBRY::article, "POSA"), refusal::no_main_article);
    EXPECT_EQ(sheet.type(DBOF::type, "FT"), refusal::not_a_quote_type);
}

TEST_F(Quotes, a_kit_costs_what_its_articles_do_in_an_order)
{
    change(DBMG::by_code("BAR"), [](auto& kit) { kit.set(DBMG::vat_code, ""); });  // as it is when typed
    RowSheet sheet(DBOF::code);
    const Row& row = sheet.add(DBRY::article, "BAR");
    // The price is that of the kit, while the cost is summed over the components: 2 x 9 + 80 = 98.
    // The VAT code is filled in although the kit has none.
    EXPECT_EQ(row[DBRY::price].euro, 99);
    EXPECT_EQ(row[DBRY::cost].euro, 98) << "two cups at 9, and a grinder at 80";
    EXPECT_EQ(row[DBRY::vat_code], "22");
}

TEST_F(Quotes, an_article_has_the_price_of_the_unit_that_its_row_was_in)
{
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    // A box holds 12, so in SC the price is 12 x 22,50 = 270. MT is not a unit of this article,
    // and the row goes back to CF with its price.
    const std::tuple<const char*, const char*, Dec> cases[]
        = {{"SC", "SC", 270}, {"CF", "CF", "22,5"_d}, {"MT", "CF", "22,5"_d}};
    for (const auto& [typed, unit, price] : cases) {
        RowSheet sheet(DBOF::code);
        Row& row = sheet.add(DBRY::article, "TAX");
        ASSERT_EQ(sheet.enter(row, DBRY::unit, typed), 0);
        ASSERT_EQ(sheet.enter(row, DBRY::article, "TAZ"), 0);
        EXPECT_EQ(row[DBRY::unit], unit);
        EXPECT_EQ(row[DBRY::price].euro, price) << typed;
    }
    // An awkward price and a rate make the order of rounding visible. For example, 0,333 x 1,3
    // rounded to 0,43 and then taken 12 times gives 5,16, while rounding at the end gives 5,19.
    // Typing the unit before or after the article must lead to the same figure.
    change(TBVA::by_code("US"), [](auto& currency) { currency.set(TBVA::VAEI, "1,3"_d); });
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::sale_price, euro("0,333"_d)); });
    RowSheet sheet(DBOF::code);
    ASSERT_EQ(sheet.type(DBOF::currency, "US"), 0);
    Row& first = sheet.add(DBRY::article, "TAZ");
    ASSERT_EQ(sheet.enter(first, DBRY::unit, "SC"), 0);
    Row& row = sheet.add(DBRY::article, "TAX");
    ASSERT_EQ(sheet.enter(row, DBRY::unit, "SC"), 0);
    ASSERT_EQ(sheet.enter(row, DBRY::article, "TAZ"), 0);
    EXPECT_EQ(row[DBRY::price].euro, first[DBRY::price].euro) << "whatever is typed first";
}

TEST_F(Quotes, an_article_that_is_read_into_a_row_of_boxes_counts_their_pieces)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    change(DBMG::by_code("TAZ"),
        [](auto& article) { article.set(DBMG::second_unit, "SC").set(DBMG::conversion, 12); });
    RowSheet sheet(DBOF::code);
    // TAX is not an article, so unit and quantity are in the row before the article is known. When
    // TAZ arrives the 2 typed stays, and the pieces are worked out as 2 x 12 = 24.
    Row& row = sheet.add(DBRY::article, "TAX");
    ASSERT_EQ(sheet.enter(row, DBRY::unit, "SC"), 0);
    ASSERT_EQ(sheet.enter(row, DBRY::quantity, 2), 0);
    ASSERT_EQ(sheet.enter(row, DBRY::article, "TAZ"), 0);
    EXPECT_EQ(row[DBRY::quantity].typed(), 2);
    EXPECT_EQ(row[DBRY::fiscal_quantity], 24);
}

TEST_F(Quotes, a_confirmed_one_stays_so_but_its_copy_is_not)
{
    Quote quote;
    // Stored directly in the archive, so the quote is confirmed and at revision 03 before any card
    // opens it. Editing keeps the confirmation, while a copy loses it and begins again at 01.
    quote.head.set(DBOF::type, "PV").set(DBOF::date, march(2)).set(DBOF::revision, "03").set(DBOF::confirmed);
    quote.rows.emplace_back().set(DBRY::article, "#").set(DBRY::description, "Su misura");
    ASSERT_GT(add_card(quote), 0);
    RowSheet sheet(DBOF::code);
    sheet.edit(quote.number());
    EXPECT_TRUE(save(sheet).head[DBOF::confirmed]);

    ASSERT_GE(sheet.card.show(quote.number()), 0);
    sheet.card.start_copy();
    const Quote copy = save(sheet);
    EXPECT_FALSE(copy.head[DBOF::confirmed]);
    EXPECT_EQ(copy.head[DBOF::revision], "01");
}

TEST_F(Quotes, one_has_its_customers_corrected_name_until_he_accepts_it_unless_another_was_typed)
{
    const auto correct = [](std::string_view name) {
        change(DBCF::by_code(hotel), [=](auto& card) {
            card.set(DBCF::CFDE, name).set(DBCF::CFDX, "di Neri & C.").set(DBCF::CF2a, "");
        });
    };
    const auto printed_name = [](const Quote& quote, const std::string& name) {
        const Printed printed;
        EXPECT_TRUE(print_quote(quote));
        return printed.has_line({name});
    };
    // The loop runs once with the name taken from the customer and once with one typed by hand. In
    // the second round "Chiosco" is expected throughout, whatever happens to the customer's card.
    for (const std::string typed : {"", "Chiosco"}) {
        const auto expected = [&](const char* name) { return typed.empty() ? name : typed; };
        correct("Nome di ieri");
        RowSheet sheet(DBOF::code);
        EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
        if (!typed.empty()) {
            EXPECT_EQ(sheet.type(DBOF::name, typed), 0);
        }
        sheet.enter(sheet.add(DBRY::article, "MAC"), DBRY::quantity, 1);
        Quote quote = save(sheet);
        correct("Nome nuovo");
        // The quote in hand was read before the correction, so printing has to look at the
        // customer's card as it is now.
        EXPECT_TRUE(printed_name(quote, expected("Nome nuovo")));
        sheet.edit(quote.number());
        EXPECT_EQ(sheet.text(DBOF::name), expected("Nome nuovo"));
        EXPECT_EQ(sheet.text(DBOF::OFRD), expected("Nome nuovo"));
        EXPECT_EQ(sheet.text(DBOF::OFCE), expected("Nome nuovo"));

        // Acceptance fixes the name as it stands at this save. The correction that follows reaches
        // neither the print nor the card.
        EXPECT_EQ(sheet.choose(DBOF::state, lofs::accepted), 0);
        quote = save(sheet);
        correct("Nome di domani");
        EXPECT_TRUE(printed_name(quote, expected("Nome nuovo")));
        ASSERT_GE(sheet.card.show(quote.number()), 0);
        EXPECT_EQ(sheet.text(DBOF::name), expected("Nome nuovo"));
        // A copy is a new quote that nobody has accepted, so it follows the customer's card again.
        sheet.card.start_copy();
        EXPECT_EQ(sheet.text(DBOF::name), expected("Nome di domani"));
    }
}

TEST_F(Quotes, one_that_is_printed_again_names_no_account_that_was_closed_since)
{
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    sheet.enter(sheet.add(DBRY::article, "ZUC"), DBRY::quantity, 1);
    const Quote quote = save(sheet);
    // The same quote is printed twice, and just the bank's card changes in between. The account is
    // printed while the bank is open and left out once it is deleted.
    for (const bool is_closed : {false, true}) {
        change(DBBZ::by_code("BANCA"), [=](auto& bank) { bank.set(any_card::deleted, is_closed); });
        const Printed printed;
        EXPECT_TRUE(print_quote(quote));
        EXPECT_NE(printed.has_line({"IT04 W098 7112 7000 0000 0004 521"}), is_closed) << printed.text();
    }
}

TEST_F(Quotes, a_line_that_somebody_has_left_blank_stays_so)
{
    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFDX, "di Neri & C."); });
    RowSheet sheet(DBOF::code);
    // Passing through another customer first makes sure that the hotel really fills the line
    // before it is emptied by hand.
    EXPECT_EQ(sheet.type(DBOF::party, bar), 0);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    EXPECT_EQ(sheet.type(DBOF::more_name, ""), 0);
    sheet.enter(sheet.add(DBRY::article, "MAC"), DBRY::quantity, 1);
    const Quote quote = save(sheet);
    ASSERT_GE(sheet.card.show(quote.number()), 0);
    // The customer's card still has the text, but a blank that somebody chose counts as typed and
    // is not filled again.
    EXPECT_EQ(sheet.text(DBOF::more_name), "");
}

TEST_F(Quotes, a_customer_brings_his_three_addresses)
{
    change(DBCF::by_code(hotel),
        [](auto& party) { party.set(DBCF::CF1a, "Magazzino").set(DBCF::CF2a, "Ufficio"); });
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    EXPECT_EQ(sheet.text(DBOF::OFRD), "Magazzino");
    EXPECT_EQ(sheet.text(DBOF::OFCE), "Ufficio");
    // A destination decides the delivery address by itself: with the hotel as its own destination,
    // OFRD shows its name and no longer "Magazzino". Emptying the customer then clears the
    // destination as well.
    EXPECT_EQ(sheet.type(DBOF::destination, hotel), 0);
    EXPECT_EQ(sheet.text(DBOF::OFRD), sheet.text(DBOF::name));
    EXPECT_EQ(sheet.type(DBOF::party, ""), 0);
    EXPECT_EQ(sheet.text(DBOF::destination) + sheet.text(DBOF::name) + sheet.text(DBOF::OFRD), "");
}

TEST_F(Quotes, one_in_dollars_says_so_also_when_only_the_quote_has_their_rate)
{
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::currency, "US"), 0);
    // The rate is typed on the quote alone. The print has to use it and must not look for one in
    // the table: 190 x 1,1 = 209, and 254,98 with 22% VAT.
    EXPECT_EQ(sheet.enter(DBOF::exchange_rate, "1,1"_d), 0);
    sheet.enter(sheet.add(DBRY::article, "MAC"), DBRY::quantity, 1);
    const Printed printed;
    EXPECT_TRUE(print_quote(save(sheet)));
    EXPECT_TRUE(printed.has_line({"Totale", "254,98 USD"})) << printed.text();
}

TEST_F(Quotes, a_hundred_rows_are_the_most)
{
    RowSheet sheet(DBOF::code);
    for (int number = 1; number <= 100; ++number)
        sheet.add(DBRY::article, "SU MISURA").set(DBRY::quantity, 1);
    EXPECT_EQ(sheet.card.check(), 0);
    // The limit is inclusive: the hundredth row passed the check above, and this one is the first
    // too many.
    sheet.add(DBRY::article, "TAZ").set(DBRY::quantity, 1);
    EXPECT_EQ(sheet.card.check(), refusal::quote_too_long);
}

TEST_F(Quotes, an_article_that_is_made_meanwhile_is_found)
{
    RowSheet sheet(DBOF::code);
    EXPECT_EQ(sheet.type(DBOF::party, hotel), 0);
    Row& row = sheet.add(DBRY::article, "FILTRO");
    // An identifier of 0 marks a row whose code is not in the archive.
    EXPECT_EQ(row[DBRY::article_id], 0);
    Record<DBMG::Stored> article;
    article.set(DBMG::MGCD, "FILTRO").set(DBMG::description, "Filtro").set(DBMG::sale_price, euro(7));
    ASSERT_GT(store_record(article, 0), 0);
    // The same code is typed again on the same open card, so the failed search of a moment ago
    // must not be remembered.
    EXPECT_EQ(sheet.add(DBRY::article, "FILTRO")[DBRY::price].euro, 7);
}
