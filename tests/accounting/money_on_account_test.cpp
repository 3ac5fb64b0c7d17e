#include "norvo/accounting/money_on_account.h"

#include "database/protocol.h"
#include "norvo/cards/held_card.h"
#include "records/DBFD.h"
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/journal_fixture.h"

#include <gtest/gtest.h>

using namespace norvo;

namespace {

class OnAccount : public JournalCards {
protected:
    static constexpr const char* lawyer = "F00010";

    OnAccount()
        : JournalCards("professionals")
    {
    }

    // As a person does who says that all of it is for the item.
    static void give_to_item(const std::string& party, const std::string& reference)
    {
        for (const MoneyOnAccount& money : money_on_account(party))
            EXPECT_GT(enter_for_item(money, party, reference), 0);
    }
    std::string proposed(std::string_view reason, const std::string& party)
    {
        const bool is_customer = party == customer;
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, is_customer ? DBRN::credit_account : DBRN::debit_account, party), 0);
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]);
    }
};

}

TEST_F(OnAccount, is_none_once_it_went_back_or_paid_a_receipt)
{
    for (const char* amount : {"300", "50", "300"})
        written(transfer("PAG", supplier, bank, "", amount));
    written(transfer("RIMF", bank, supplier, "", "300"));
    written(transfer("GIRO", purchases, supplier, "", "50"));
    written(invoice("FA", supplier, "12", {line(purchases, "300", "N1")}));
    const auto left = money_on_account(supplier);
    ASSERT_EQ(left.size(), 1);
    EXPECT_EQ(shown(left[0].amount), "300.00");
}

TEST_F(OnAccount, that_went_back_in_part_is_given_for_the_rest_alone)
{
    written(transfer("INC", bank, customer, "", "1000"));
    written(transfer("RIMC", customer, bank, "", "900"));
    const std::int32_t bill = written(invoice("FV", customer, "12", {line(sales, "1000", "22")})).number();
    give_to_item(customer, "2612");
    EXPECT_EQ(shown(find_record(DBPA::by_entry(bill))[DBPA::balance].euro), "1120.00");
}

TEST_F(OnAccount, stays_while_a_colleague_changes_its_entry)
{
    const JournalEntry paid = written(transfer("INC", bank, customer, "", "300"));
    written(invoice("FV", customer, "12", {line(sales, "1000", "22")}));
    const std::int32_t mine = database::client_session();
    const std::int32_t hers = ZRTInternalLogin(0);
    ASSERT_GT(hers, 0);
    open_company();
    RecordLock lock;
    ASSERT_EQ(hold_card(DBPN::code, paid.number(), lock), 0);
    database::use_client_session(mine);
    EXPECT_EQ(enter_for_item(money_on_account(customer)[0], customer, "2612"), refusal::card_in_use);
    database::use_client_session(hers);
    lock.release();
    EXPECT_TRUE(ZRTLogout().ok());
    database::use_client_session(mine);
    EXPECT_GT(enter_for_item(money_on_account(customer)[0], customer, "2612"), 0);
}

TEST_F(OnAccount, that_goes_back_opens_no_settled_invoice)
{
    for (const std::string party : {customer, supplier}) {
        const bool sells = party == customer;
        const auto pay = [&](const char* item) {
            written(sells ? transfer("INC", bank, party, item, "1220")
                          : transfer("PAG", party, bank, item, "1220"));
        };
        const auto pay_back = [&](const char* reason) -> Row& {
            begin(DBPN::general, reason);
            Row& row = card().rows()[1];
            EXPECT_EQ(type(row, sells ? DBRN::debit_account : DBRN::credit_account, party), 0);
            EXPECT_EQ(type(row, sells ? DBRN::credit_account : DBRN::debit_account, bank), 0);
            return row;
        };
        const char* const refund = sells ? "RIMC" : "RIMF";
        written(invoice(sells ? "FV" : "FA", party, "12", {line(sells ? sales : purchases, "1000", "22")}));
        pay("2612");
        EXPECT_EQ(pay_back(refund)[DBRN::open_item], "2612");
        pay("");
        if (sells) {
            EXPECT_EQ(pay_back("INSO")[DBRN::open_item], "2612");
        }
        Row& row = pay_back(refund);
        EXPECT_EQ(row[DBRN::open_item], "");
        for (const auto& amount : {DBRN::debit, DBRN::credit})
            EXPECT_EQ(type(row, amount, euro("1220")), 0);
        EXPECT_EQ(sheet.card.check(), 0);
        ASSERT_GT(save(), 0);
        EXPECT_EQ(item_balance(party, "2612"), "0.00");
        EXPECT_TRUE(money_on_account(party).empty());
    }
}

TEST_F(OnAccount, comes_off_what_is_left_to_pay)
{
    const struct {
        const char* before;
        const char* proposed;
        const char* left_on_account;
    } cases[] = {
        {"300", "2612 920.00", ""},
        {"1220", " 0.00", ""},
        {"1500", " 0.00", "280.00"},
    };
    for (const std::string party : {supplier, customer})
        for (const auto& c : cases) {
            const bool is_customer = party == customer;
            const JournalEntry paid = written(is_customer ? transfer("INC", bank, customer, "", c.before)
                                                          : transfer("PAG", supplier, bank, "", c.before));
            const JournalEntry bill = written(invoice(is_customer ? "FV" : "FA", party, "12",
                {line(is_customer ? sales : purchases, "1000", "22")}));
            const std::string before = balance(party);
            give_to_item(party, "2612");
            EXPECT_EQ(proposed(is_customer ? "INC" : "PAG", party), c.proposed) << party << ' ' << c.before;
            EXPECT_EQ(balance(party), before);
            const auto rest = money_on_account(party);
            EXPECT_EQ(rest.empty() ? "" : shown(rest[0].amount), c.left_on_account);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, paid.number()), 0);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        }
}

TEST_F(OnAccount, pays_as_if_it_had_named_the_item)
{
    for (const std::string party : {supplier, lawyer})
        for (const char* amount : {"610", "1020"}) {
            const JournalEntry before = written(transfer("PAGC", party, bank, "", amount));
            JournalEntry bill = invoice("FAC", party, "12", {line(purchases, "1000", "22")});
            bill = party == lawyer ? with_fee(bill) : written(bill);
            const auto books = [&] {
                const auto fee = find_record(DBPM::by_entry(bill.number()));
                return item_balance(party, "2612") + ' ' + balance(party) + ' '
                    + shown(find_record(DBFD::by_entry(bill.number()))[DBFD::outstanding].euro) + ' '
                    + std::to_string(fee[DBPM::paid_on]);
            };
            give_to_item(party, "2612");
            const std::string given = books();
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, before.number()), 0);
            JournalEntry afresh = written(transfer("PAGC", party, bank, "2612", amount));
            make_or_pay_fees(afresh);
            EXPECT_EQ(given, books()) << party << ' ' << amount;
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, afresh.number()), 0);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        }
}
