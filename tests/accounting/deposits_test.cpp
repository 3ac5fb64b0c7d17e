// Money that came before its invoice, and is taken off it by hand.
#include "common/errors-accounting.h"
#include "norvo/session/company_records.h"
#include "tests/accounting/journal_fixture.h"

#include <gtest/gtest.h>

namespace norvo {
namespace {

class Deposits : public JournalCards {
protected:
    std::int32_t take_off(const std::string& party, std::string_view amount)
    {
        const bool sells = party == customer;
        sheet.card.start_new(DBPN::general);
        EXPECT_EQ(type(DBPN::date, april(12)), 0);
        EXPECT_EQ(type(DBPN::reason, "COMP"), 0);
        const auto fill = [&](Row& row, std::string_view debited, std::string_view credited) {
            EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
            EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
            EXPECT_EQ(type(row, credited == "#" ? DBRN::debit : DBRN::credit, euro(amount)), 0);
        };
        Row& invoiced = card().rows()[1];
        Row& paid = card().rows().add();
        fill(invoiced, sells ? "#" : party, sells ? party : "#");
        fill(paid, sells ? party : "#", sells ? "#" : party);
        EXPECT_EQ(invoiced[DBRN::open_item] + ' ' + paid[DBRN::open_item], "261 ");
        return save();
    }
    static DayNumber april(int day) { return Kt2ToDate(2026, 4, day); }
};

}

TEST_F(Deposits, of_a_closed_period_come_off_an_invoice_that_is_corrected_and_deleted)
{
    const std::string opening = fixed_codes()[TBXF::opening_reason];
    for (const std::string party : {customer, supplier})
        for (const std::string& reason : {std::string(party == customer ? "INC" : "PAG"), opening}) {
            SCOPED_TRACE(party + ' ' + reason);
            const bool sells = party == customer;
            const std::string other = reason == opening ? "#" : bank;
            JournalEntry deposit = transfer(reason, sells ? other : party, sells ? party : other, "", "500");
            const std::int32_t money = written(deposit).number();
            company_status().set(SYST::journal_printed_to, march(31)).set(SYST::settled_to, march(31));
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
            const std::string before = posted(money);

            JournalEntry bill
                = invoice(sells ? "FV" : "FA", party, "1", {line(sells ? sales : purchases, "1000", "22")});
            bill.head.set(DBPN::date, april(10)).set(DBPN::document_date, april(10));
            bill = written(bill);
            const std::int32_t taken = take_off(party, "500");
            ASSERT_GT(taken, 0);
            EXPECT_EQ(item_balance(party, "261") + ' ' + balance(party),
                sells ? "720.00 720.00" : "720.00 -720.00");

            bill.vat_rows[0] = line(sells ? sales : purchases, "600", "22");
            bill.instalments.clear();
            ASSERT_GT(write_entry(bill).code, 0);
            EXPECT_EQ(item_balance(party, "261"), "232.00");
            EXPECT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), refusal::already_paid);
            for (const std::int32_t entry : {taken, bill.number()})
                EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry), 0);
            EXPECT_EQ(
                item_balance(party, "261") + ' ' + balance(party), sells ? "none -500.00" : "none 500.00");
            EXPECT_EQ(posted(money), before);

            company_status().set(SYST::journal_printed_to, 0).set(SYST::settled_to, 0);
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
        }
}

}
