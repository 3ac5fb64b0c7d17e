// The VAT of an invoice on a cash basis whose bills come back with the bank's costs: it falls due on the
// invoice's money alone.
#include "tests/accounting/bill_card.h"
#include "tests/accounting/vat_fixture.h"

namespace norvo {
namespace {

// The constructor leaves one invoice, drawn as three bills that are neither paid nor unpaid yet.
// The tests then book what the bank does with move or type_move, mark a bill with its button, and
// read from fell_due what VAT each payment made due.
class BillCosts : public Vat {
protected:
    static constexpr const char* portfolio = "11.02.001";

    // An invoice of 1.830, its VAT 330, in three bills that lie in the portfolio.
    BillCosts()
    {
        written(invoice("FVC", customer, "1", {line(sales, "1500", "22")}));
        // April, May and June each have a 30th. Each bill is a third of 1830, that is 610, and
        // carries 110 of the VAT.
        for (int month = 4; month <= 6; ++month) {
            using namespace DBEF::Document;
            Record<DBEF::Stored> drawn;
            drawn.set(DBEF::party, customer).set(DBEF::due, Kt2ToDate(2026, month, 30));
            drawn[DBEF::document[0]].set(reference, "1").set(date, march(15));
            drawn[DBEF::document[0]].set(instalment, rules::in_both(610));
            bills.push_back(add_card(drawn).code);
        }
        move("GIRE", portfolio, customer, "1830");
    }
    static void move(const char* reason, const char* debited, const char* credited, const char* amount)
    {
        JournalEntry entry = transfer(reason, debited, credited, "261", amount);
        // Money that the bank pays in for the portfolio names no customer, so the entry itself
        // says which document's VAT falls due, and that it is the whole 330.
        if (credited == portfolio && debited == bank)
            entry.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 330);
        written(entry);
    }
    // As a person types it, whose rows the card fills.
    std::int32_t type_move(const char* reason, const char* debited, const char* credited, const char* amount)
    {
        begin(DBPN::general, reason);
        EXPECT_EQ(type(DBPN::date, march(25)), 0);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
        // Saved after the check, as on the card. The answer is the entry's number, by which a test
        // can open it again.
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        return sheet.card.save().code;
    }
    // By each payment, in their order.
    static std::string fell_due()
    {
        // Joined by blanks, so "110.00 110.00" stands for two payments and an empty text for none.
        std::string vat;
        for (const auto& row : scan(DBRD::by_document(1)))
            vat += (vat.empty() ? "" : " ") + shown(row[DBRD::vat].euro);
        return vat;
    }

    BillCard bill {archive(DBEF::code)};
    std::vector<std::int32_t> bills;
};

}

TEST_F(BillCosts, bear_no_vat_whether_paid_with_the_bill_or_alone)
{
    // The first bill comes back with costs of 8, 618 in place of 610, and the customer pays both
    // at once: 110 falls due. The second has costs of 12 that are paid alone, which adds no VAT;
    // the 610 after it brings the other 110.
    move("INSO", customer, portfolio, "618");
    bill.press(bills[0], unpaid);
    move("INCC", bank, customer, "618");
    EXPECT_EQ(fell_due(), "110.00");
    move("INSO", customer, portfolio, "622");
    bill.press(bills[1], unpaid);
    move("INCC", bank, customer, "12");
    EXPECT_EQ(fell_due(), "110.00");
    move("INCC", bank, customer, "610");
    EXPECT_EQ(fell_due(), "110.00 110.00");
}

TEST_F(BillCosts, give_no_vat_back_when_the_bank_takes_the_money_of_a_bill_back)
{
    // All the VAT falls due with the 1830. A bill that the bank takes back then returns 110 of it,
    // and not a share of the 618.
    move("INCC", bank, portfolio, "1830");
    move("INSO", customer, bank, "618");
    bill.press(bills[0], unpaid);
    EXPECT_EQ(fell_due(), "330.00 -110.00");
    // Here the mark comes before the bank's entry, the other way round than for the first bill,
    // and the result has to be the same. March ends at 330 - 110 - 110 + 110 = 220.
    bill.press(bills[1], unpaid);
    ASSERT_GT(type_move("INSO", customer, bank, "618"), 0);
    EXPECT_EQ(fell_due(), "330.00 -110.00 -110.00") << "marked before the bank's entry";
    ASSERT_GT(type_move("INCC", bank, customer, "618"), 0);
    EXPECT_EQ(fell_due(), "330.00 -110.00 -110.00 110.00");
    EXPECT_EQ(owed_for_march(), "220.00");
}

TEST_F(BillCosts, that_were_paid_later_are_no_part_of_a_payment_that_is_corrected)
{
    move("INSO", customer, portfolio, "618");
    bill.press(bills[0], unpaid);
    // 300 of the 610 bear 110 * 300 / 610 = 54.10. The 318 that follow hold the other 310 and the
    // 8 of costs, so they bring the remaining 55.90.
    const std::int32_t payment = type_move("INCC", bank, customer, "300");
    ASSERT_GT(type_move("INCC", bank, customer, "318"), 0);
    EXPECT_EQ(fell_due(), "54.10 55.90");
    ASSERT_TRUE(sheet.card.show(payment).ok() && sheet.card.edit().ok());
    // Typing the open item again works the VAT out anew, now that the second payment is booked
    // too. The first one must keep its 54.10.
    EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "261"), 0) << "typed again";
    EXPECT_EQ(shown(card()[DBPN::vat]), "54.10");
}

TEST_F(BillCosts, show_no_vat_while_their_money_is_typed)
{
    move("INSO", customer, portfolio, "618");
    bill.press(bills[0], unpaid);
    ASSERT_GT(type_move("INCC", bank, customer, "618"), 0);
    // The card and the stored payment have to agree: of the 618, the 610 of the bill bear VAT and
    // the 8 do not.
    EXPECT_EQ(shown(card()[DBPN::vat]), "110.00");
    EXPECT_EQ(fell_due(), "110.00");
}

}
