/*
 * Prices small documents row by row and compares VAT summary, stamp duty, instalments, ledger
 * parts, kit prices and commissions with known amounts. The fixture holds one document: add()
 * works out a row and files it twice, for VAT and for revenue, while totals() and parts()
 * calculate afresh from those lists at each call, so a test can change a condition and simply ask
 * again. The footer discount is different: add() already works it into the net unit price, so it
 * must be set before the rows. One test takes random documents and checks that their results agree
 * with each other.
 */
#include "rules/commissions.h"
#include "rules/document_kind.h"
#include "rules/journal_parts.h"
#include "rules/kit_share.h"
#include "tests/rules/company.h"

#include <random>

using namespace rules;

namespace {

// The lire side is converted from the euro side and has no decimals, so both stand for the same
// value.
LireEuro euro(const Dec& amount)
{
    return {to_lire(amount, 0), amount};
}

const VatCode full {"22", 22};
const VatCode reduced {"10", 10};
const VatCode exempt {"N1", 0};
const ExpenseAccounts accounts {"packing", "transport", "collection", "other", "duty", "N1"};

// Only the number of instalments and their intervals are set. The split stays at its default,
// which gives equal amounts and leaves the odd cent to the last instalment.
Payment bank_receipts(int count)
{
    Payment payment {PaymentKind::bank_receipt, {}};
    payment.terms.instalments = count;
    payment.terms.intervals = {30, 30};
    return payment;
}

class DocumentTotals : public Company {
protected:
    void SetUp() override
    {
        Settings company;
        // A bracket is an upper limit and the duty for one instalment up to it: a receipt of 100
        // costs 1,81, one of 240 costs 2,58.
        company.duty_brackets[0] = {euro("129,11"_d), euro("1,81"_d)};
        company.duty_brackets[1] = {euro("258,23"_d), euro("2,58"_d)};
        xx_do_local_set(company);
        conditions.date = static_cast<DayNumber>(day_number(2026, 3, 12));
    }

    RowValues add(const RowPrice& row, const VatCode& vat, const std::string& account = "sales")
    {
        // The net amount of the row is still without the footer discount, but the net unit price
        // has it taken off.
        const RowValues values = row_values(row, conditions.footer_discount);
        taxed.push_back({vat, values.gross, values.net, {}});
        // Revenue is kept as quantity and unit price, not as an amount, so journal_parts has to
        // arrive at the same cents as the VAT summary by another way.
        revenues.push_back({vat.code, account, {row.quantity.typed(), values.net_unit}});
        return values;
    }
    Totals totals() const
    {
        Totals made;
        // EXPECT and not ASSERT, because a fatal assertion can't stand in a function that returns
        // a value.
        EXPECT_EQ(add_up(taxed, conditions, made), 0);
        return made;
    }
    JournalParts parts() const { return journal_parts(revenues, conditions, totals(), accounts); }

    DocumentConditions conditions;
    // Both lists get one entry for each add(), in the same order, and have to be cleared together.
    std::vector<TaxedRow> taxed;
    std::vector<RevenueRow> revenues;
};

}

TEST_F(DocumentTotals, an_invoice_with_discounts_expenses_and_stamp_duty)
{
    conditions.footer_discount = "2,5";
    conditions.expenses.transport = euro("19,50"_d);
    conditions.expense_rule.largest_taxable = true;
    conditions.payment = bank_receipts(2);
    conditions.charges_stamp_duty = true;
    // In the first row 12,345 less 10 and then 5 percent is 10,555, and seven of them make 73,89.
    // The footer discount of 2,5 percent takes 1,85 off, and 72,04 / 7 gives 10,2914. In the
    // second, "=1,5" is an amount off the price and the 2 a percentage on top: 98,49 + 2 % =
    // 100,4598, three times 301,38.
    const RowValues rows[] = {add({7, euro("12,3450"_d), "10+5", {}}, full),
        add({3, euro("99,99"_d), "=1,5", 2}, full), add({12, euro("0,8350"_d), "", {}}, reduced)};
    const std::pair<Dec, Dec> expected[]
        = {{"73,89"_d, "10,2914"_d}, {"301,38"_d, "97,95"_d}, {"10,02"_d, "0,8142"_d}};
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(std::pair(rows[i].net.euro, rows[i].net_unit.euro), expected[i]);

    const Totals t = totals();
    ASSERT_EQ(t.summary.lines.size(), 2u);
    // The rows leave 72,04 + 293,85 = 365,89, and the transport of 19,50 joins them because this
    // is the line with the largest taxable amount.
    EXPECT_EQ(t.summary.lines[0].taxable.euro, "385,39"_d);
    EXPECT_EQ(t.summary.lines[0].vat.euro, "84,79"_d);
    EXPECT_EQ(t.summary.lines[1].taxable.euro, "9,77"_d);
    EXPECT_EQ(t.summary.lines[1].vat.euro, "0,98"_d);
    // Without duty the document comes to 480,93, about 240 for each receipt. That is the second
    // bracket twice: 2 x 2,58.
    EXPECT_EQ(t.stamp_duty.euro, "5,16"_d);
    EXPECT_EQ(t.total.euro, "486,09"_d);
    ASSERT_EQ(t.due.size(), 2u);
    EXPECT_EQ(t.due[0].amount.euro, "243,05"_d);
    EXPECT_EQ(t.due[1].amount.euro, "243,04"_d);

    // At 2 to the euro each receipt is only about 120 euro and falls into the first bracket. Two
    // duties of 1,81 are 3,62 euro, or 7,24 in the document's currency.
    conditions.exchange = {{1, 2}};
    EXPECT_EQ(totals().stamp_duty.euro, "7,24"_d) << "the brackets are in euro";
}

TEST_F(DocumentTotals, the_largest_part_takes_what_rounding_leaves)
{
    // Seven percent of the whole 3,16 is 0,22, but taken row by row only 0,07 comes off three
    // times, so the rows are a cent above the summary.
    conditions.footer_discount = "7";
    add({1, euro("1,05"_d), "", {}}, full, "A");
    add({1, euro("1,05"_d), "", {}}, full, "B");
    add({1, euro("1,06"_d), "", {}}, full, "C");
    const auto made = parts().parts;  // 0,98, 0,98 and 0,99 of 2,94; three times 0,22 of 0,65
    ASSERT_EQ(made.size(), 3u);
    // Taxable and VAT are settled one after the other. C has the largest taxable part and gives up
    // its cent; then all three are equal, and the first of them gives up the cent of VAT.
    EXPECT_EQ(std::pair(made[0].taxable.euro, made[0].vat.euro), std::pair("0,98"_d, "0,21"_d));
    EXPECT_EQ(std::pair(made[1].taxable.euro, made[1].vat.euro), std::pair("0,98"_d, "0,22"_d));
    EXPECT_EQ(std::pair(made[2].taxable.euro, made[2].vat.euro), std::pair("0,98"_d, "0,22"_d));
}

TEST_F(DocumentTotals, stamp_duty_reaches_the_ledger_when_a_row_has_its_vat_code)
{
    conditions.payment = bank_receipts(1);
    conditions.charges_stamp_duty = true;
    // The row has the code "N1", which is also the last field of accounts, so the duty of 1,81
    // finds a VAT line and becomes a part of its own behind the goods.
    add({1, euro(100), "", {}}, exempt);
    EXPECT_EQ(totals().total.euro, "101,81"_d);
    EXPECT_EQ(parts().owed.euro, "101,81"_d);
    EXPECT_EQ(parts().parts.back().account, "duty");
    EXPECT_EQ(sum_of(parts().due).euro, "101,81"_d);
}

TEST_F(DocumentTotals, a_vat_code_without_any_account_names_its_row)
{
    add({1, euro(100), "", {}}, full);
    add({1, euro(5), "", {}}, full, "");
    // The row of 5 names no account but shares its VAT code with the row before, and is added to
    // that row's account.
    EXPECT_EQ(parts().parts.at(0).taxable.euro, 105);
    add({1, euro(10), "", {}}, reduced, "");
    // Counted from zero: the third row is the first whose VAT code has no account on any row.
    EXPECT_EQ(parts().row_without_account, 2u);
    conditions.expenses.transport = euro(10);
    conditions.expense_rule.own_code = reduced;
    EXPECT_EQ(parts().row_without_account, 2u) << "the expenses' account is none for goods";
}

TEST_F(DocumentTotals, the_last_rule_that_hits_takes_the_expenses)
{
    add({1, euro(100), "", {}}, reduced);
    add({1, euro(50), "", {}}, full);
    add({1, euro(200), "", {}}, {"4", 4});
    conditions.expenses.packing = euro(10);
    const std::pair<ExpenseRule, std::size_t> cases[]
        = {{{false, false, {}}, 0}, {{true, false, {}}, 2}, {{false, true, {}}, 1}, {{true, true, {}}, 2},
            {{false, false, full}, 1}, {{false, false, exempt}, 3}, {{false, true, exempt}, 1}};
    for (const auto& [rule, line] : cases) {
        conditions.expense_rule = rule;
        EXPECT_EQ(totals().summary.expense_line, line);
        // Wherever they land, the expenses count once: 350 + 10.
        EXPECT_EQ(totals().taxable.euro, 360);
    }
}

TEST_F(DocumentTotals, a_ninth_vat_code_is_refused_and_leaves_the_totals)
{
    for (int code = 1; code <= 8; ++code)
        add({1, euro(1), "", {}}, {std::to_string(code), code});
    // A code for the expenses takes up no line as long as there are none, so these totals still
    // succeed with eight codes.
    conditions.expense_rule.own_code = exempt;
    Totals kept = totals();
    conditions.expenses.other = euro(1);
    EXPECT_EQ(add_up(taxed, conditions, kept), too_many_vat_codes);
    // Now the expense fits into an existing line, and it is the row with code "22" that would need
    // the ninth.
    conditions.expense_rule = {};
    add({1, euro(1), "", {}}, full);
    EXPECT_EQ(add_up(taxed, conditions, kept), too_many_vat_codes);
    // Both refused calls were given the same Totals, which must still hold the eight rows of 1
    // from the call that succeeded.
    EXPECT_EQ(kept.taxable.euro, 8);
}

TEST_F(DocumentTotals, gifts_split_payment_and_advances_change_what_is_owed)
{
    conditions.payment = bank_receipts(1);
    add({1, euro(100), "", {}}, full);
    conditions.goods = Goods::given;
    // Of goods given away only the VAT is charged, and their revenue is zero.
    EXPECT_EQ(totals().total.euro, 22);
    EXPECT_EQ(parts().parts.at(0).taxable.euro, 0);
    conditions.goods = Goods::sold;
    // The advance at 22 percent takes 50 + 11 off the 122. The one at 10 percent finds no line
    // with its code and changes nothing.
    conditions.advances = {{{"22", euro(50), euro(11)}, {"10", euro(10), euro(1)}}};
    EXPECT_EQ(totals().total.euro, 61);
    conditions.split_payment = true;
    EXPECT_EQ(totals().total.euro, 61);
    // With split payment the total keeps its VAT, but the remaining 11 isn't collected from the
    // customer.
    EXPECT_EQ(sum_of(totals().due).euro, 50);
    conditions.advances_wait = true;
    // The rows now make -200 and -44 of VAT, and the advances are left alone.
    add({-3, euro(100), "", {}}, full);
    EXPECT_EQ(totals().total.euro, -244) << "there is nothing to take them off";
}

TEST_F(DocumentTotals, parts_total_and_due_dates_agree_in_any_document)
{
    // A fixed seed, so the generator gives the same numbers in each run; the round in the message
    // tells which document failed.
    std::mt19937 random(7);
    const auto below = [&](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
    const char* const discounts[] = {"", "10+5", "=0,5", "33,33"};
    const VatCode codes[] = {full, reduced, exempt};
    for (int round = 0; round < 400; ++round) {
        // One fixture serves all rounds, so rows and exchange rate of the round before have to go
        // first.
        taxed.clear();
        revenues.clear();
        conditions.exchange = {};
        conditions.footer_discount = below(2) ? "" : "3,7";
        conditions.expenses = {euro({below(900), 2}), euro({below(2) * 1500, 2}), {}, {}};
        conditions.payment = bank_receipts(1 + below(4));
        conditions.charges_stamp_duty = below(2);
        conditions.split_payment = below(5) == 0;
        // One document in six is a gift, and about half of those are given with their amounts.
        conditions.goods = below(6) ? Goods::sold : below(2) ? Goods::given : Goods::given_with_amounts;
        for (int rows = 1 + below(7); rows > 0; --rows) {
            // From 0,1 to 90,0, and about one row in five is a return.
            const Dec quantity((1 + below(900)) * (below(5) ? 1 : -1), 1);
            add({RowQuantity(quantity), euro({10000 + below(900000), 4}), discounts[below(4)], below(3)},
                codes[below(3)], below(2) ? "A" : "B");
        }
        const Totals t = totals();
        ASSERT_FALSE(parts().row_without_account) << round;
        ASSERT_EQ(parts().owed, t.owed) << round;
        ASSERT_EQ(sum_of(t.due), t.owed) << round;
        // The two differ by design where VAT is split off or where gifts show their amounts;
        // elsewhere nothing may get lost between them.
        if (!conditions.split_payment && conditions.goods != Goods::given_with_amounts) {
            ASSERT_EQ(t.owed, t.total) << round;
        }
        conditions.exchange = {{1800, "1,0843"_d}};
        const JournalParts foreign = parts();
        const Dec owed = do_changeval(conditions.exchange, totals().owed).euro;
        ASSERT_EQ(sum_of(foreign.due), foreign.owed) << round;
        // The range is a member of the returned Totals, which therefore lives until the loop ends.
        for (const VatLine& line : totals().summary.lines) {
            LireEuro vat;
            for (const JournalPart& part : foreign.parts)
                if (part.vat_code == line.vat_code.code)
                    vat = sum(vat, part.vat);
            // VAT has to agree to the cent for each code, however many accounts share it.
            ASSERT_EQ(vat, do_changeval(conditions.exchange, line.vat)) << round;
        }
        // Amounts converted one by one and then added may differ by some cents from the sum
        // converted at once, so only a difference below 0,1 is asked for.
        ASSERT_LT((foreign.owed.euro - owed).absolute().compare("0,1"_d), 0);
    }
}

TEST_F(DocumentTotals, transport_by_brackets_and_what_is_paid_at_once)
{
    Charges charges;
    // The first bracket is a fixed 5 up to and including 100, the second 2 percent up to 200,
    // hence 3 on 150. Above the last limit there is no result at all.
    charges.transport = {{{euro(100), {}, euro(5)}, {euro(200), 2, {}}}};
    EXPECT_EQ(get_spese_trasporto_from_scaglione(euro(100), charges)->euro, 5);
    EXPECT_EQ(get_spese_trasporto_from_scaglione(euro(150), charges)->euro, 3);
    EXPECT_FALSE(get_spese_trasporto_from_scaglione(euro(250), charges));

    const OtherPayments others {euro(1), true, euro(20), euro(30)};
    // What has to be collected is 100 + 1 - 20 = 81. A transfer leaves 51 for the due dates after
    // the 30 paid at once; cheque and payment on delivery take it all at once, and cash leaves
    // nothing open.
    const std::tuple<PaymentKind, int, int> cases[] = {{PaymentKind::cash, 0, 0},
        {PaymentKind::transfer, 51, 30}, {PaymentKind::cheque, 0, 81}, {PaymentKind::on_delivery, 0, 81}};
    for (const auto& [kind, later, at_once] : cases) {
        const Collection collection = calcola_inscad_e_dapag({kind, {}}, euro(100), others);
        EXPECT_EQ(std::pair(collection.at_due_dates.euro, collection.at_once.euro),
            std::pair(Dec(later), Dec(at_once)));
    }
}

TEST_F(DocumentTotals, a_second_unit_counts_in_the_first)
{
    // Three boxes of 12 are 36 pieces, and the price is divided by 12 so that the amount stays the
    // same. A unit that is neither of the two leaves quantity and price as they are.
    const FiscalValues boxes = fiscal_values("CF", 3, euro(24), {"PZ", "CF", 12});
    EXPECT_EQ(std::pair(boxes.quantity, boxes.unit_value.euro), std::pair(Dec(36), Dec(2)));
    const FiscalValues unknown = fiscal_values("KG", 3, euro(24), {"PZ", "CF", 12});
    EXPECT_EQ(std::pair(unknown.quantity, unknown.unit_value.euro), std::pair(Dec(3), Dec(24)));
    EXPECT_EQ(price_without_vat(euro("9,99"_d), 22).euro, "8,1885"_d);
}

TEST_F(DocumentTotals, a_net_price_gives_the_rows_amount_back_whatever_decimals_prices_have)
{
    for (const int decimals : {2, 4}) {
        xx_do_local_set({.euro_price_decimals = decimals});
        for (const auto& [quantity, price, discount] : {std::tuple("1000", "0,07", "5"),
                 std::tuple("360", "0,33", "10+5"), std::tuple("7", "22,5", "3")}) {
            const RowQuantity count(Dec::typed(quantity));
            // With four decimals, 1000 at 0,07 less 5 % is 66,50, and less 2 % it is 65,17. The
            // unit price must then be 0,06517: cut to 0,0652 it would give back 65,20.
            const RowValues values = row_values({count, euro(Dec::typed(price)), discount, {}}, "2");
            const Dec net = sum(values.net, -discount_of(values.net, "2")).euro;
            EXPECT_EQ(count.at(values.net_unit).euro, net) << quantity << " at " << decimals;
            const FiscalValues boxes = fiscal_values("CF", count, values.net_unit, {"PZ", "CF", 12});
            EXPECT_EQ(amount_of(boxes.quantity, boxes.unit_value).euro, net) << quantity;
        }
    }
}

TEST_F(DocumentTotals, the_price_of_a_kit_is_spread_over_its_components)
{
    // The components are worth 2 x 27 + 45 = 99 and the kit costs 90, so each price is multiplied
    // by 90 / 99. The results are cut off after four decimals, not rounded: 24,54545 becomes
    // 24,5454.
    const RowPrice components[] = {{2, euro(30), "10", {}}, {1, euro(45), "", {}}};
    EXPECT_EQ(price_in_kit(components[0], kit_value(components), euro(90)).euro, "24,5454"_d);
    EXPECT_EQ(price_in_kit(components[1], kit_value(components), euro(90)).euro, "40,9090"_d);
}

TEST_F(DocumentTotals, commissions_follow_discount_or_markup)
{
    // The limits are texts, and one that is no number, like "x", is passed over: a discount of 6
    // goes on to the limit of 10 and earns 2. Above the last limit nothing is earned.
    const CommissionCategory category {3, {{"5", 4}, {"x", 9}, {"10", 2}}, "10", "50", 1, 8};
    for (const int way : {1, -1}) {  // goods that come back take with them what they have earned
        for (const auto& [discount, variable] : {std::pair(0, 4), {5, 4}, {6, 2}, {11, 0}})
            EXPECT_EQ(commission_by_discount(category, 100 * way, discount * way).variable, variable);
        // The fixed part grows with the markup between 10 and 50 percent: at 20 it is 8 x (20 -
        // 10) / (50 - 10) = 2. At 10 that would be zero, and the lower amount of 1 applies.
        for (const auto& [net, fixed] : {std::pair(110, 1), {120, 2}, {150, 8}})
            EXPECT_EQ(commission_by_markup(category, 100 * way, net * way).fixed, fixed);
    }
    // A markup of 100 lies a third of the way from 50 to 200, and a third of 8 is 2,67.
    EXPECT_EQ(commission_by_markup({{}, {}, "50", "200", 2, 8}, 100, 200).fixed, "2,67"_d);
}

TEST(DocumentReference, has_its_suffix_behind_a_slash)
{
    EXPECT_EQ(fill_numdoc_from_fields(125, "AB"), "125/AB");
}
