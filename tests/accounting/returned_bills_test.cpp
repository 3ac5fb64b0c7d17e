// Two bills of one invoice come back unpaid. Each is marked as paid, and its money is entered, in any order:
// the item owes those of which neither is true yet.
#include "norvo/accounting/unlinking.h"
#include "norvo/session/unattended.h"
#include "records/DBEF.h"
#include "tests/accounting/journal_fixture.h"

#include <array>
#include <numeric>
#include <set>

namespace norvo {
namespace {

enum Button { paid = 1, unpaid, neither };

// A bill's card without its window.
class BillCard final : public CardHolder {
public:
    explicit BillCard(const archinfo& bills)
        : card(bills)
    {
        card.logic->holder = this;
        desk.decides = [](std::string_view) { return true; };
    }
    void press(std::int32_t bill, Button button)
    {
        ASSERT_TRUE(card.show(bill).ok());
        card.logic->command(id("xbut"), button);
        card.leave();
    }

    bool arch_modified() const override { return false; }
    bool edit() override { return card.edit().ok(); }
    bool save_and_stay() override
    {
        return card.check([](std::int32_t) { return true; }) == 0 && card.save().ok()
            && card.show(card.id()).ok();
    }
    void show_again() override { }
    void choose_type(int) override { }
    void go_to(FieldId, int) override { }

    Unattended desk;

private:
    OpenCard card;
};

class ReturnedBills : public JournalCards {
protected:
    ReturnedBills()
    {
        install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 15}; });
    }
    ~ReturnedBills() override { install_clock(nullptr); }

    // Both bills of a new invoice of 1.220 are at the bank.
    void start(const std::array<const char*, 2>& parts)
    {
        const std::string document = std::to_string(++invoices);
        item = "26" + document;
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
        carried = written(transfer("GIRE", "11.02.001", customer, item, "1220"));
        amounts = parts;
        for (std::size_t place = 0; place < bills.size(); ++place) {
            using namespace DBEF::Document;
            Record<DBEF::Stored> bill;
            bill.set(DBEF::party, customer).set(DBEF::kind, DBEF::bank_receipt).set(DBEF::due, march(31));
            bill[DBEF::document[0]].set(reference, document).set(date, march(15));
            bill[DBEF::document[0]].set(instalment, rules::in_both(euro(parts[place])));
            bills[place] = add_card(bill).code;
            ASSERT_GT(bills[place], 0);
        }
    }
    std::int32_t enter_money(const char* amount)
    {
        begin(DBPN::general, "INC");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        return save_with(amount);
    }
    std::int32_t save_with(const char* amount)
    {
        Row& row = card().rows()[1];
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        return sheet.card.save().code;
    }
    std::string owed() const { return item_balance(customer, item); }

    BillCard bill {archive(DBEF::code)};
    std::string item;
    JournalEntry carried;
    std::array<std::int32_t, 2> bills {};
    std::array<const char*, 2> amounts {};
    int invoices = 0;
};

}

TEST_F(ReturnedBills, owe_their_part_until_they_are_marked_as_paid_or_their_money_has_come)
{
    struct Step {
        bool is_mark;
        std::size_t place;
    };
    constexpr std::array<Step, 4> steps {{{true, 0}, {true, 1}, {false, 0}, {false, 1}}};
    for (const std::array<const char*, 2> parts :
        {std::array {"610,01", "609,99"}, std::array {"610", "610"}})
        for (const std::array<std::size_t, 2> returned : {std::array<std::size_t, 2> {0, 1}, {1, 0}}) {
            std::array<std::size_t, 4> order {0, 1, 2, 3};
            do {
                SCOPED_TRACE(testing::PrintToString(parts) + testing::PrintToString(returned)
                    + testing::PrintToString(order));
                start(parts);
                for (const std::size_t place : returned)
                    bill.press(bills[place], unpaid);
                EXPECT_EQ(owed(), "1220.00");
                std::set<std::size_t> marked;
                std::set<std::size_t> entered;
                std::array<std::int32_t, 2> money {};
                for (const std::size_t step : order) {
                    const auto& [is_mark, place] = steps[step];
                    (is_mark ? marked : entered).insert(place);
                    if (is_mark)
                        bill.press(bills[place], paid);
                    else
                        money[place] = enter_money(amounts[place]);
                    rules::Dec left;
                    for (std::size_t other = 0; other < bills.size(); ++other)
                        if (!marked.contains(other) && !entered.contains(other))
                            left = left + euro(amounts[other]);
                    // Of two equal amounts, what has come is that of the bill which is marked.
                    if (euro(parts[0]) == euro(parts[1]) && marked.size() == 1 && entered.size() == 1)
                        left = euro(parts[0]);
                    EXPECT_EQ(owed(), shown(left));
                }
                for (const std::size_t place : {0, 1}) {
                    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, money[place]).ok());
                    EXPECT_EQ(owed(), "0.00") << "the marks stay";
                    enter_money(amounts[place]);
                    EXPECT_EQ(owed(), "0.00");
                }
            } while (!HasFailure() && std::ranges::next_permutation(order).found);
        }
}

// The bank's statement comes first, and the bill is marked after it.
TEST_F(ReturnedBills, are_owed_once_when_the_bank_has_told_before_the_mark)
{
    for (const std::size_t first : {0, 1}) {
        SCOPED_TRACE(first);
        const std::size_t second = 1 - first;
        start({"610", "610"});
        const JournalEntry told = written(transfer("INSO", customer, bank, item, "610"));
        EXPECT_EQ(owed(), "610.00");
        bill.press(bills[first], unpaid);
        EXPECT_EQ(owed(), "610.00");
        const auto correct = [](JournalEntry& entry) { entry.head.set(DBPN::date, march(21)); };
        ASSERT_TRUE(change_entry(told.number(), correct).ok());
        EXPECT_EQ(owed(), "610.00") << "the entry was corrected";
        bill.press(bills[second], unpaid);
        EXPECT_EQ(owed(), "1220.00") << "of this one the bank has told nothing yet";
        bill.press(bills[second], neither);
        EXPECT_EQ(owed(), "610.00");
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, told.number()).ok());
        EXPECT_EQ(owed(), "610.00") << "the mark stays";
        bill.press(bills[first], paid);
        EXPECT_EQ(owed(), "0.00");
    }
}

TEST_F(ReturnedBills, are_owed_also_when_they_are_carried_over_after_the_mark)
{
    for (const std::size_t returned : {0, 1}) {
        start({"610", "610"});
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, carried.number()).ok());
        bill.press(bills[returned], unpaid);
        EXPECT_EQ(owed(), "1220.00");
        JournalEntry earlier = transfer("INC", bank, customer, item, "610");
        earlier.head.set(DBPN::date, march(10));
        earlier = written(earlier);
        EXPECT_EQ(owed(), "610.00") << "money opens nothing";
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, earlier.number()).ok());

        begin(DBPN::general, "GIRE");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, "11.02.001"), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        EXPECT_EQ(shown(row[DBRN::credit]), "1220.00") << "the bank had both";
        const std::int32_t all = save();
        EXPECT_EQ(owed(), "610.00");
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, all).ok());
        EXPECT_EQ(owed(), "1220.00");
    }
}

// It never was at the bank, or its money has come before the others were carried over.
TEST_F(ReturnedBills, are_owed_once_when_only_the_others_are_carried_over_after_the_mark)
{
    for (const std::array<const char*, 2> parts : {std::array {"610", "610"}, std::array {"420", "800"}})
        for (const std::size_t returned : {0, 1}) {
            SCOPED_TRACE(testing::PrintToString(parts) + std::to_string(returned));
            const std::string part = shown(euro(parts[returned]));
            const auto carry = [&](const char* amount) {
                return written(transfer("GIRE", "11.02.001", customer, item, amount)).number();
            };
            const auto begin_with_mark = [&] {
                start(parts);
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, carried.number()).ok());
                bill.press(bills[returned], unpaid);
            };
            begin_with_mark();
            carry(parts[1 - returned]);
            EXPECT_EQ(owed(), part);
            const std::int32_t money = enter_money(parts[returned]);
            EXPECT_EQ(owed(), "0.00");
            bill.press(bills[returned], paid);
            EXPECT_EQ(owed(), "0.00");
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, money).ok());
            EXPECT_EQ(owed(), "0.00") << "the mark as paid stays";

            for (const bool is_marked_too : {false, true}) {
                begin_with_mark();
                enter_money(parts[returned]);
                if (is_marked_too)
                    bill.press(bills[returned], paid);
                EXPECT_EQ(owed(), shown(euro(parts[1 - returned]))) << "the money came first";
                carry(parts[1 - returned]);
                EXPECT_EQ(owed(), "0.00");
            }

            begin_with_mark();
            const std::int32_t one = carry(parts[1 - returned]);
            const auto make_whole
                = [](JournalEntry& entry) { entry.rows[0].debit = entry.rows[0].credit = euro("1220"); };
            ASSERT_TRUE(change_entry(one, make_whole).ok());
            EXPECT_EQ(owed(), part) << "it was at the bank after all";
            ASSERT_TRUE(change_entry(one, [&](JournalEntry& entry) {
                entry.rows[0].debit = entry.rows[0].credit = euro(parts[1 - returned]);
            }).ok());
            EXPECT_EQ(owed(), part);
            carry(parts[returned]);
            EXPECT_EQ(owed(), part) << "one by one";
        }
}

TEST_F(ReturnedBills, owe_nothing_when_they_are_marked_after_their_money_has_come)
{
    start({"610", "610"});
    written(transfer("INSO", customer, bank, item, "610"));
    enter_money("610");
    EXPECT_EQ(owed(), "0.00");
    for (const Button mark : {unpaid, paid}) {
        bill.press(bills[0], mark);
        EXPECT_EQ(owed(), "0.00") << mark;
    }
}

TEST_F(ReturnedBills, lose_a_mark_that_was_wrong_though_the_other_was_paid)
{
    start({"610", "610"});
    for (const std::int32_t number : bills)
        bill.press(number, unpaid);
    bill.press(bills[0], paid);
    EXPECT_EQ(owed(), "610.00");
    bill.press(bills[1], neither);
    EXPECT_EQ(owed(), "0.00");
}

TEST_F(ReturnedBills, name_no_entry_that_is_gone_when_their_mark_has_to_stay)
{
    start({"610", "610"});
    bill.press(bills[0], unpaid);
    enter_money("610");
    bill.press(bills[0], neither);
    ASSERT_FALSE(bill.desk.said.empty());
    EXPECT_NE(bill.desk.said.back().find("elimina prima"), std::string::npos) << bill.desk.said.back();
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    bill.press(bills[0], neither);
    EXPECT_NE(bill.desk.said.back().find("in un periodo chiuso"), std::string::npos) << bill.desk.said.back();
}

TEST_F(ReturnedBills, follow_their_money_when_its_amount_is_corrected)
{
    start({"610", "610"});
    bill.press(bills[0], unpaid);
    const std::int32_t money = enter_money("100");
    bill.press(bills[0], paid);
    EXPECT_EQ(owed(), "0.00");
    for (const char* amount : {"610", "300"}) {
        ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
        EXPECT_EQ(save_with(amount), money);
        EXPECT_EQ(owed(), "0.00") << amount;
    }
}

}
