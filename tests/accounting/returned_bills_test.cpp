// Bills of one invoice are carried to the portfolio, come back unpaid, are marked as paid, and their money is
// entered, in any order: the item owes what is truly unpaid.
#include "common/bills.h"
#include "common/journal.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/session/program_options.h"
#include "records/DBEF.h"
#include "records/TBCC.h"
#include "records/TBXF.h"
#include "tests/accounting/bill_card.h"
#include "tests/accounting/journal_fixture.h"

#include <array>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <span>

namespace norvo {
namespace {

using Bill = Record<DBEF::Stored>;

class ReturnedBills : public JournalCards {
protected:
    ReturnedBills()
    {
        install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = today_in_march}; });
    }
    ~ReturnedBills() override { install_clock(nullptr); }

    // A new invoice of 1.220, whose bills are still here.
    void draw_bills(std::span<const char* const> parts)
    {
        const std::string document = std::to_string(++invoices);
        item = "26" + document;
        written(invoice("FV", customer, document, {line(sales, "1000", "22")}));
        amounts.assign(parts.begin(), parts.end());
        for (const std::int32_t number : bills)  // of the last one
            ASSERT_TRUE(ZRTDeleteArc(DBEF::code, number).ok());
        bills.clear();
        for (const char* part : parts) {
            using namespace DBEF::Document;
            Record<DBEF::Stored> bill;
            bill.set(DBEF::party, customer)
                .set(DBEF::kind, DBEF::bank_receipt)
                .set(DBEF::due, Kt2ToDate(2026, 4 + static_cast<int>(bills.size()), 30));
            bill[DBEF::document[0]].set(reference, document).set(date, march(15));
            bill[DBEF::document[0]].set(instalment, rules::in_both(euro(part)));
            bills.push_back(add_card(bill).code);
            ASSERT_GT(bills.back(), 0);
        }
    }
    // One of 1.220, less a credit note of 122, whose item is `note`.
    void draw_bill_with_note()
    {
        using namespace DBEF::Document;
        draw_bills(std::array {"1220"});
        const std::string document = "N" + std::to_string(invoices);
        note = "26" + document;
        written(invoice("NCV", customer, document, {line(sales, "100", "22")}));
        ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [&](auto& bill) {
            bill[DBEF::document[1]].set(reference, document).set(date, march(15));
            return bill[DBEF::document[1]].set(instalment, rules::in_both(-122)), 0;
        })).ok());
    }
    JournalEntry close_both(const char* reason, const char* account) const
    {
        JournalEntry closing = transfer(reason, account, customer, item, "1220");
        closing.rows.push_back({account, customer, note, -122, -122, {}});
        return written(closing);
    }
    // The bank has told of the bill's return by a row for each.
    JournalEntry return_both() const
    {
        JournalEntry told = transfer("INSO", customer, bank, item, "1220");
        told.rows.push_back({customer, bank, note, -122, -122, {}});
        return written(told);
    }
    std::string both_owed() const { return owed() + ' ' + item_balance(customer, note); }
    // Another one for the same, which falls due later.
    void renew(std::size_t place)
    {
        bills.push_back(bill.renew(bills[place]));
        ASSERT_GT(bills.back(), bills[place]);
    }
    struct Step {
        enum What { carried, carried_before, back, renewed, marked_paid, mark_gone, told, money };
        What what;
        const char* which;  // bill or amount
        const char* owed;
        const char* worth = nullptr;  // of the new bill, where it isn't for the same
    };
    void play(const std::vector<const char*>& parts, const std::vector<Step>& steps)
    {
        draw_bills(parts);
        for (const Step& step : steps) {
            const auto& [what, which, left, worth] = step;
            const auto place = static_cast<std::size_t>(std::atoi(which)) - 1;
            switch (what) {
            case Step::carried:
                carry(which);
                break;
            case Step::carried_before:
                written(dated(transfer("GIRE", "11.02.001", customer, item, which), 10));
                break;
            case Step::renewed:
                renew(place);
                if (worth) {
                    ASSERT_TRUE((change_card<DBEF::Stored>(bills.back(), [&](auto& bill) {
                        using namespace DBEF::Document;
                        return bill[DBEF::document[0]].set(instalment, rules::in_both(euro(worth))), 0;
                    })).ok());
                }
                break;
            case Step::told:
                enter_return(which);
                break;
            case Step::money:
                enter_money(which);
                break;
            default:
                bill.press(bills[place],
                    what == Step::back              ? unpaid
                        : what == Step::marked_paid ? paid
                                                    : neither);
            }
            EXPECT_EQ(owed(), left) << "bills of " << testing::PrintToString(parts) << ", step "
                                    << &step - steps.data() + 1;
        }
    }
    // Both are at the bank.
    void start(const std::array<const char*, 2>& parts)
    {
        draw_bills(parts);
        carried = carry("1220");
    }
    std::string proposed_to_carry()
    {
        begin(DBPN::general, "GIRE");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, "11.02.001"), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        return shown(row[DBRN::credit]);
    }
    JournalEntry carry(std::string_view amount) const
    {
        return written(transfer("GIRE", "11.02.001", customer, item, amount));
    }
    static JournalEntry dated(JournalEntry entry, int day)
    {
        entry.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
        return entry;
    }
    static void remove(const JournalEntry& entry)
    {
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok());
    }
    std::int32_t enter_money(const char* amount) { return enter("INC", bank, customer, amount); }
    std::int32_t enter_return(const char* amount) { return enter("INSO", customer, bank, amount); }
    std::int32_t enter(const char* reason, const char* debited, const char* credited, const char* amount)
    {
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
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
    std::int32_t asked_about_return(const char* amount)
    {
        begin(DBPN::general, "INSO");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, bank), 0);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
        return sheet.card.check();
    }
    std::string owed() const { return item_balance(customer, item); }

    BillCard bill {archive(DBEF::code)};
    std::string item;
    std::string note;
    JournalEntry carried;
    std::vector<std::int32_t> bills;
    std::vector<const char*> amounts;
    int invoices = 0;
    static constexpr std::array equal_parts {"305", "305", "305", "305"};
    static inline std::int16_t today_in_march = 15;
};

// Of a reseller: they leave their items when they are written.
class PromissoryNotes : public ReturnedBills {
protected:
    PromissoryNotes()
    {
        turn(program_option::reseller, true);
        Record<TBCC::Stored> reason = find_record(TBCC::by_code("INC"));
        EXPECT_TRUE(store_record(reason.set(TBCC::CACD, "VP"), 0).ok());
        draw_bills(std::array<const char*, 0> {});
    }
    ~PromissoryNotes() override { turn(program_option::reseller, false); }

    std::int32_t write_note(std::string_view amount)
    {
        bill.card.start_new();
        CardLogic& note = *bill.card.logic;
        note.set(DBEF::party, customer);
        note.set(DBEF::due, march(31));
        note.set(DBEF::kind, DBEF::promissory_note);
        Row& document = note.rows_of(DBEF::FM02::EFIX).add();
        document.set(DBEF::FM02::invoice, std::to_string(invoices));
        document.set(DBEF::FM02::invoice_date, march(15));
        document.set(DBEF::FM02::EFIX, rules::in_both(euro(amount)));
        EXPECT_EQ(bill.card.check([](std::int32_t) { return true; }), 0);
        return bill.card.save().code;
    }
};

}

TEST_F(PromissoryNotes, take_their_items_along_when_they_are_corrected_or_deleted)
{
    using namespace DBEF::Document;
    const auto change = [](std::int32_t note, const std::function<void(Bill&)>& how) {
        ASSERT_TRUE((change_card<DBEF::Stored>(note, [&](auto& stored) { return how(stored), 0; })).ok());
    };
    const std::int32_t note = write_note("500");
    EXPECT_EQ(owed(), "720.00");
    change(
        note, [](auto& stored) { stored[DBEF::document[0]].set(instalment, rules::in_both(euro("400"))); });
    EXPECT_EQ(owed(), "820.00");
    const std::string first = item;
    draw_bills(std::array<const char*, 0> {});
    change(note, [&](auto& stored) { stored[DBEF::document[0]].set(reference, std::to_string(invoices)); });
    EXPECT_EQ(item_balance(customer, first) + ' ' + owed(), "1220.00 820.00");
    EXPECT_EQ(bill.card.logic->may_delete(note), warning::note_opens_items);
    ASSERT_TRUE(ZRTDeleteArc(DBEF::code, note).ok());
    EXPECT_EQ(owed(), "1220.00");
}

// What has come of them stays when they are cleared away.
TEST_F(PromissoryNotes, owe_their_part_once_whatever_becomes_of_them)
{
    const std::int32_t note = write_note("500");
    for (const auto& [button, left] : {std::pair(unpaid, "1220.00"), std::pair(paid, "720.00")}) {
        bill.press(note, button);
        EXPECT_EQ(owed(), left);
    }
    const std::int32_t money = enter_money("500");
    EXPECT_EQ(owed(), "720.00");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, money).ok());
    EXPECT_EQ(owed(), "720.00");
    const std::int32_t returned = write_note("300");
    bill.press(returned, unpaid);
    const std::int32_t collected = write_note("20");
    bill.press(collected, paid);
    EXPECT_EQ(owed(), "700.00");
    for (const std::int32_t one : {note, returned, collected}) {
        EXPECT_EQ(bill.card.logic->may_delete(one), 0);
        ASSERT_TRUE(ZRTDeleteArc(DBEF::code, one).ok());
        EXPECT_EQ(owed(), "700.00");
    }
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
        bill.press(bills[first], neither);
        EXPECT_EQ(owed(), "610.00") << "the entry stays";
        bill.press(bills[first], unpaid);
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, told.number()).ok());
        EXPECT_EQ(owed(), "610.00") << "the mark stays";
        bill.press(bills[first], paid);
        EXPECT_EQ(owed(), "0.00");
    }
}

// One row of the bank's for those that came back, with its costs or without, before the marks, between them
// or after.
TEST_F(ReturnedBills, are_owed_once_however_the_bank_has_told_and_charged_it)
{
    const struct {
        std::vector<const char*> parts;
        std::vector<std::size_t> returned;
        const char* told;
        const char* owed;
    } cases[] = {
        {{"1220"}, {0}, "1228.50", "1228.50"},
        {{"406.66", "406.67", "406.67"}, {0}, "415.16", "415.16"},
        {{"406.66", "406.67", "406.67"}, {0, 2}, "813.33", "813.33"},
        {{"406.66", "406.67", "406.67"}, {2, 1}, "821.84", "821.84"},
        {{"300", "400", "520"}, {0, 1}, "400", "700.00"},
        {{"300", "400", "520"}, {1, 0}, "308.50", "708.50"},
        {{"400", "400", "420"}, {0, 2, 1}, "408.50", "1228.50"},
        {{"406.66", "406.67", "406.67"}, {0, 1, 2}, nullptr, "1220.00"},
    };
    for (const auto& c : cases)
        for (const bool is_carried : {true, false})
            for (std::size_t told_after = 0; told_after <= c.returned.size(); ++told_after) {
                SCOPED_TRACE(testing::Message() << "case " << &c - cases << ", told after " << told_after
                                                << (is_carried ? "" : ", all credited at once"));
                draw_bills(c.parts);
                if (is_carried)
                    carry("1220");
                else
                    enter_money("1220");
                std::int32_t told = 0;
                for (std::size_t marked = 0; marked <= c.returned.size(); ++marked) {
                    if (marked == told_after && c.told)
                        told = enter_return(c.told);
                    if (marked < c.returned.size())
                        bill.press(bills[c.returned[marked]], unpaid);
                }
                EXPECT_EQ(owed(), c.owed);
                if (!c.told)
                    break;
                const auto correct = [](JournalEntry& entry) { entry.head.set(DBPN::date, march(21)); };
                ASSERT_TRUE(change_entry(told, correct).ok());
                EXPECT_EQ(owed(), c.owed) << "the entry was corrected";
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, told).ok());
                rules::Dec marked;
                for (const std::size_t place : c.returned)
                    marked = marked + euro(c.parts[place]);
                EXPECT_EQ(owed(), shown(marked)) << "the marks stay";
            }
}

// The bank's costs are a debt of their own: money pays the bill first, and its mark closes the bill alone.
TEST_F(ReturnedBills, leave_the_costs_owed_until_their_money_has_come)
{
    enum What { back, marked_paid, mark_gone, told, told_gone, money, money_gone, entries_gone };
    struct Step {
        What what;
        const char* which;  // bill, amount, or which return or money
        const char* owed;
    };
    const struct {
        std::vector<const char*> parts;
        std::vector<Step> steps;
    } cases[] = {
        {{"1220"},
            {{told, "1232", "1232.00"}, {back, "1", "1232.00"}, {money, "1220", "12.00"},
                {marked_paid, "1", "12.00"}, {money, "12", "0.00"}}},
        {{"1220"},
            {{told, "1232", "1232.00"}, {money, "1220", "12.00"}, {back, "1", "12.00"},
                {marked_paid, "1", "12.00"}}},
        {{"1220"},
            {{back, "1", "1220.00"}, {told, "1232", "1232.00"}, {marked_paid, "1", "12.00"},
                {money, "1232", "0.00"}}},
        {{"1220"},
            {{back, "1", "1220.00"}, {marked_paid, "1", "0.00"}, {money, "1000", "0.00"},
                {money, "220", "0.00"}}},
        {{"610", "610"},
            {{told, "618", "618.00"}, {back, "1", "618.00"}, {told, "618", "1236.00"}, {back, "2", "1236.00"},
                {money, "618", "618.00"}, {marked_paid, "1", "618.00"}, {money, "618", "0.00"},
                {marked_paid, "2", "0.00"}}},
        {{"610", "610"},
            {{told, "618", "618.00"}, {back, "1", "618.00"}, {told, "618", "1236.00"}, {back, "2", "1236.00"},
                {marked_paid, "1", "626.00"}, {money, "618", "618.00"}, {marked_paid, "2", "8.00"},
                {money, "618", "0.00"}}},
        {{"400", "820"},
            {{told, "400", "400.00"}, {back, "1", "400.00"}, {told, "832", "1232.00"}, {back, "2", "1232.00"},
                {marked_paid, "1", "832.00"}, {money, "1232", "0.00"}, {marked_paid, "2", "0.00"}}},
        {{"40", "41", "1139"},
            {{told, "48", "48.00"}, {back, "1", "48.00"}, {money, "48", "0.00"}, {marked_paid, "1", "0.00"}}},
        {{"406.67", "406.67", "406.66"},
            {{told, "821.33", "821.33"}, {back, "3", "821.33"}, {back, "2", "821.33"}}},
        {{"610", "610"},
            {{told, "610", "610.00"}, {back, "1", "610.00"}, {told, "610", "1220.00"},
                {told_gone, "1", "610.00"}, {money, "610", "0.00"}}},
        {{"300", "400", "520"},
            {{told, "300", "300.00"}, {told, "400", "700.00"}, {back, "2", "700.00"},
                {money, "300", "400.00"}, {marked_paid, "2", "0.00"}, {money, "400", "0.00"}}},
        {{"250", "970"},
            {{told, "250", "250.00"}, {money, "250", "0.00"}, {told, "970", "970.00"}, {back, "1", "970.00"},
                {marked_paid, "1", "970.00"}}},
        {{"300", "400", "520"},
            {{told, "408", "408.00"}, {told, "528", "936.00"}, {back, "3", "936.00"},
                {money, "400", "536.00"}, {marked_paid, "3", "16.00"}}},
        {{"610", "610"},
            {{told, "618", "618.00"}, {back, "1", "618.00"}, {money, "618", "0.00"}, {told, "618", "618.00"},
                {back, "2", "618.00"}, {money, "610", "8.00"}, {marked_paid, "1", "8.00"},
                {marked_paid, "2", "8.00"}}},
        {{"300", "920"},
            {{told, "300", "300.00"}, {back, "1", "300.00"}, {told, "928", "1228.00"}, {back, "2", "1228.00"},
                {money, "300", "928.00"}, {money, "928", "0.00"}, {marked_paid, "2", "0.00"},
                {money_gone, "1", "300.00"}}},
        {{"406.66", "406.67", "406.67"},
            {{told, "415.17", "415.17"}, {told, "415.16", "830.33"}, {back, "1", "830.33"},
                {money, "415.16", "415.17"}, {marked_paid, "1", "415.17"}}},
        {{"406.67", "406.67", "406.66"},
            {{told, "418.67", "418.67"}, {back, "3", "418.67"}, {mark_gone, "3", "418.67"},
                {back, "1", "418.67"}, {back, "3", "825.33"}, {mark_gone, "1", "418.67"}}},
        {{"610", "610"},
            {{told, "618", "618.00"}, {back, "1", "618.00"}, {entries_gone, "", "618.00"},
                {money, "610", "8.00"}, {marked_paid, "1", "8.00"}}},
    };
    for (const auto& [parts, steps] : cases) {
        draw_bills(parts);
        carry("1220");
        std::vector<std::int32_t> returns;
        std::vector<std::int32_t> payments;
        for (const auto& [what, which, left] : steps) {
            const auto place = static_cast<std::size_t>(std::atoi(which)) - 1;
            switch (what) {
            case back:
                bill.press(bills[place], unpaid);
                break;
            case marked_paid:
                bill.press(bills[place], paid);
                break;
            case mark_gone:
                bill.press(bills[place], neither);
                break;
            case told:
                returns.push_back(enter_return(which));
                break;
            case told_gone:
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, returns[place]).ok());
                break;
            case money:
                payments.push_back(enter_money(which));
                break;
            case money_gone:
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payments[place]).ok());
                break;
            case entries_gone:  // with their year
                ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
                remove_all_entries();
            }
            EXPECT_EQ(owed(), left) << "bills of " << testing::PrintToString(parts) << ", " << which;
        }
    }
}

// Bills of one invoice are a cent apart. The bank has told of two, each with its costs, before they are
// marked.
TEST_F(ReturnedBills, take_each_its_own_entry_in_whatever_order_they_are_marked)
{
    struct Costs {
        const char* first;
        const char* second;
        int days_between;
    };
    for (const std::vector<const char*>& parts :
        {std::vector {"610.01", "609.99"}, std::vector {"609.99", "610.01"},
            std::vector {"406.67", "406.67", "406.66"}, std::vector {"406.66", "406.66", "406.68"}})
        for (const auto& [first, second, days_between] :
            {Costs {"9", "9", 30}, Costs {"9", "9", 0}, Costs {"9", "12", 30}, Costs {"12", "9", 30},
                Costs {"9", "12", 0}, Costs {"12", "9", 0}, Costs {"12", "9", 6}})
            for (const std::size_t marked_first : {0, 1})
                for (const std::size_t pays : {0, 1}) {
                    SCOPED_TRACE(testing::Message()
                        << testing::PrintToString(parts) << ", costs " << first << " and " << second << ", "
                        << days_between << " days between, marked first " << marked_first << ", pays "
                        << pays);
                    draw_bills(parts);
                    carry("1220");
                    const std::size_t before = parts.size() - 2;  // the last two come back
                    const std::array charged {
                        euro(parts[before]) + euro(first), euro(parts[before + 1]) + euro(second)};
                    const DayNumber due = Kt2ToDate(2026, 4 + static_cast<int>(before), 30);
                    std::vector<std::int32_t> entries;
                    for (const int place : {0, 1}) {
                        JournalEntry told = transfer(
                            "INSO", customer, bank, item, charged[static_cast<std::size_t>(place)].text());
                        const DayNumber day = due + 3 + (days_between == 0 ? 30 : place * days_between);
                        told.head.set(DBPN::date, day).set(DBPN::document_date, march(15));
                        entries.push_back(written(told).number());
                    }
                    for (const std::size_t place : {marked_first, 1 - marked_first})
                        bill.press(bills[before + place], unpaid);
                    for (const std::int32_t entry : entries)
                        ASSERT_TRUE(change_entry(entry, [](JournalEntry& told) {
                            told.rows[0].description = "Insoluto";
                        }).ok());
                    EXPECT_EQ(owed(), shown(charged[0] + charged[1]));
                    enter_money(charged[pays].text().c_str());
                    bill.press(bills[before + pays], paid);
                    EXPECT_EQ(owed(), shown(charged[1 - pays]));
                }
}

TEST_F(ReturnedBills, name_the_invoices_whose_items_they_dont_find)
{
    using namespace DBEF::Document;
    start({"610", "610"});
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [](auto& bill) {
        bill[DBEF::document[0]].set(date, 0);
        bill[DBEF::document[1]].set(reference, "7/B").set(date, march(15));
        return 0;
    })).ok());
    std::string asked;
    bill.desk.decides = [&](std::string_view question) { return asked = question, false; };
    bill.press(bills[0], unpaid);
    EXPECT_NE(asked.find("non torna aperta: 1 senza data, 7/B del 15/03/26."), std::string::npos) << asked;
    EXPECT_FALSE(find_record(DBEF::by_number(bills[0]))[DBEF::unpaid]) << "the answer was no";
    bill.press(bills[0], unpaid,
        [](CardLogic& card) { card.rows_of(DBEF::FM02::EFIX)[1].set(DBEF::FM02::invoice_date, march(15)); });
    EXPECT_NE(asked.find("non torna aperta: 7/B del 15/03/26."), std::string::npos) << asked;
    bill.press(bills[1], unpaid);
    EXPECT_EQ(asked.find("non torna aperta"), std::string::npos) << asked;
}

TEST_F(ReturnedBills, keep_their_documents_until_their_mark_is_taken_back)
{
    using namespace DBEF::Document;
    start({"610", "610"});
    bill.press(bills[0], unpaid);
    const std::function<void(Bill&)> changes[] = {
        [](Bill& bill) { bill.set(DBEF::party, "C00001"); },
        [](Bill& bill) { bill[DBEF::document[0]].set(reference, "99"); },
        [](Bill& bill) { bill[DBEF::document[0]].set(date, march(15) + 365); },
        [](Bill& bill) { bill[DBEF::document[0]].set(instalment, rules::in_both(euro("600"))); },
    };
    for (const auto& change : changes) {
        const auto changed = [&](auto& bill) { return change(bill), 0; };
        EXPECT_EQ(change_card<DBEF::Stored>(bills[0], changed), refusal::returned_bill_stays)
            << &change - changes;
        EXPECT_EQ(owed(), "610.00");
    }
    const auto pay_later = [](auto& bill) { return bill.set(DBEF::due, march(31)), 0; };
    EXPECT_TRUE(change_card<DBEF::Stored>(bills[0], pay_later).ok());

    const auto take_less = [](CardLogic& card) {
        card.rows_of(DBEF::FM02::EFIX)[1].set(DBEF::FM02::EFIX, rules::in_both(euro("600")));
    };
    bill.press(bills[0], paid, take_less);
    EXPECT_EQ(owed(), "610.00") << "it is refused";
    bill.press(bills[0], neither, take_less);
    EXPECT_EQ(owed(), "0.00");
    bill.press(bills[0], unpaid);
    EXPECT_EQ(owed(), "600.00");
}

TEST_F(ReturnedBills, open_a_credit_note_again_that_was_set_off_in_them)
{
    draw_bill_with_note();
    ASSERT_EQ(item_balance(customer, note), "-122.00");
    const auto press = [&](Button button) {
        bill.press(bills[0], button);
        return both_owed();
    };
    EXPECT_EQ(press(unpaid), "1220.00 -122.00") << "not carried yet";
    const JournalEntry rest = close_both("INC", bank);
    EXPECT_EQ(both_owed(), "0.00 0.00") << "he has used it since";
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, rest.number()).ok());
    EXPECT_EQ(press(paid), "0.00 0.00");
    EXPECT_EQ(press(neither), "1220.00 -122.00") << "it is unpaid again";
    press(neither);
    close_both("GIRE", "11.02.001");
    EXPECT_EQ(both_owed(), "0.00 0.00");
    EXPECT_EQ(press(unpaid), "1220.00 -122.00");
    EXPECT_EQ(press(neither), "0.00 0.00");
}

// Whatever was marked and taken back before: only the marks that stand count, and among these the last one.
TEST_F(ReturnedBills, owe_what_their_last_mark_says_after_any_of_them)
{
    constexpr std::size_t presses = 5;
    std::vector<Button> buttons;
    const auto play = [&](const char* closing, const char* account) {
        draw_bill_with_note();
        if (closing)
            close_both(closing, account);
        std::vector<Button> marks;
        for (const Button button : buttons) {
            bill.press(bills[0], button);
            if (button == neither)
                marks.pop_back();
            else
                marks.push_back(button);
            const bool is_back = std::ranges::find(marks, unpaid) != marks.end();
            const bool is_owed = is_back ? marks.back() == unpaid : !closing;
            EXPECT_EQ(both_owed(), is_owed ? "1220.00 -122.00" : "0.00 0.00")
                << (closing ? closing : "still here") << testing::PrintToString(buttons) << ", "
                << testing::PrintToString(marks);
        }
    };
    const std::function<void(const std::vector<Button>&)> go_on = [&](const std::vector<Button>& marks) {
        if (buttons.size() == presses) {
            play(nullptr, nullptr);
            play("GIRE", "11.02.001");
            play("INC", bank);
            return;
        }
        for (const Button button : {paid, unpaid, neither}) {
            if (button == neither ? marks.empty() : std::ranges::find(marks, button) != marks.end())
                continue;  // it is grey
            std::vector<Button> then = marks;
            if (button == neither)
                then.pop_back();
            else
                then.push_back(button);
            buttons.push_back(button);
            go_on(then);
            buttons.pop_back();
        }
    };
    go_on({});
}

// His window shows the card as it was before.
TEST_F(ReturnedBills, are_marked_once_though_a_colleague_has_done_it_meanwhile)
{
    const struct {
        std::vector<Button> seen;
        std::vector<Button> meanwhile;
        Button pressed;
        const char* owed;
    } cases[] = {
        {{}, {unpaid}, unpaid, "1220.00"},
        {{}, {unpaid, paid}, unpaid, "0.00"},
        {{unpaid}, {paid}, paid, "0.00"},
        {{unpaid}, {paid}, neither, "0.00"},
        {{unpaid}, {neither}, paid, "0.00"},
        {{unpaid, paid}, {neither}, neither, "1220.00"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        draw_bills(std::array {"1220"});
        carry("1220");
        for (const Button button : c.seen)
            bill.press(bills[0], button);
        BillCard colleague {archive(DBEF::code)};
        ASSERT_TRUE(bill.card.show(bills[0]).ok());
        for (const Button button : c.meanwhile)
            colleague.press(bills[0], button);
        bill.card.logic->command(id("xbut"), c.pressed);
        bill.card.leave();
        EXPECT_EQ(owed(), c.owed);
    }
}

// The bank has asked for the bill's amount, and charges it in one row for its invoice.
TEST_F(ReturnedBills, are_owed_once_when_the_bank_has_told_what_a_credit_note_had_left_of_them)
{
    for (const bool is_carried : {true, false})
        for (const bool is_told_first : {true, false})
            for (const char* charged : {"0", "8.50"}) {
                SCOPED_TRACE(testing::Message()
                    << (is_carried ? "carried" : "credited at once") << ", told "
                    << (is_told_first ? "before" : "after") << " the mark, with costs of " << charged);
                const rules::Dec costs = euro(charged);
                const std::string sum = (euro("1098") + costs).text();
                const std::string told_alone = shown(euro("1098") + costs) + " 0.00";
                const std::string told_and_marked = shown(euro("1220") + costs) + " -122.00";
                draw_bill_with_note();
                if (is_carried)
                    close_both("GIRE", "11.02.001");
                else
                    close_both("INC", bank);
                if (!is_told_first)
                    bill.press(bills[0], unpaid);
                EXPECT_EQ(asked_about_return(sum.c_str()), 0);
                const std::int32_t told = sheet.card.save().code;
                EXPECT_EQ(both_owed(), is_told_first ? told_alone : told_and_marked);
                if (is_told_first)
                    bill.press(bills[0], unpaid);
                EXPECT_EQ(both_owed(), told_and_marked);
                const auto correct = [](JournalEntry& entry) { entry.head.set(DBPN::date, march(21)); };
                ASSERT_TRUE(change_entry(told, correct).ok());
                EXPECT_EQ(both_owed(), told_and_marked) << "the entry was corrected";
                bill.press(bills[0], neither);
                EXPECT_EQ(both_owed(), told_alone) << "the entry stays";
                bill.press(bills[0], unpaid);
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, told).ok());
                EXPECT_EQ(both_owed(), "1220.00 -122.00") << "the mark stays";
                enter_return(sum.c_str());
                EXPECT_EQ(both_owed(), told_and_marked);
                const std::int32_t money = enter_money("1098");
                EXPECT_EQ(both_owed(), shown(euro("122") + costs) + " -122.00");
                bill.press(bills[0], paid);
                EXPECT_EQ(both_owed(), shown(costs) + " 0.00");
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, money).ok());
                EXPECT_EQ(both_owed(), shown(costs) + " 0.00") << "the mark as paid stays";
            }
}

TEST_F(ReturnedBills, open_a_credit_note_once_when_the_bank_tells_of_it_too)
{
    for (const char* closing : {"GIRE", "INC"})
        for (const bool is_told_first : {true, false}) {
            SCOPED_TRACE(
                testing::Message() << closing << (is_told_first ? ", told first" : ", marked first"));
            draw_bill_with_note();
            close_both(closing, closing == std::string("INC") ? bank : "11.02.001");
            if (!is_told_first)
                bill.press(bills[0], unpaid);
            const JournalEntry told = return_both();
            if (is_told_first)
                bill.press(bills[0], unpaid);
            EXPECT_EQ(both_owed(), "1220.00 -122.00");
            const JournalEntry money = close_both("INC", bank);
            EXPECT_EQ(both_owed(), "0.00 0.00");
            remove(money);
            EXPECT_EQ(both_owed(), "1220.00 -122.00");
            remove(told);
            EXPECT_EQ(both_owed(), "1220.00 -122.00") << "the mark stays";
            return_both();
            bill.press(bills[0], paid);
            EXPECT_EQ(both_owed(), "0.00 0.00");
        }
}

TEST_F(ReturnedBills, are_owed_once_with_those_that_have_taken_their_place)
{
    using enum Step::What;
    const struct {
        std::vector<const char*> parts;
        std::vector<Step> steps;
    } cases[] = {
        {{"1220"},
            {{carried, "1220", "0.00"}, {back, "1", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {back, "2", "1220.00"}, {marked_paid, "2", "0.00"},
                {money, "1220", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {told, "1220", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {back, "1", "0.00"}, {told, "1228.50", "1228.50"},
                {back, "2", "1228.50"}, {marked_paid, "2", "8.50"}, {money, "1228.50", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {back, "1", "1220.00"}, {renewed, "1", "1220.00"},
                {mark_gone, "1", "0.00"}, {back, "1", "1220.00"}, {marked_paid, "1", "0.00"},
                {back, "2", "0.00"}, {marked_paid, "2", "0.00"}, {money, "1220", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {back, "1", "1220.00"}, {renewed, "1", "1220.00"},
                {back, "2", "1220.00"}, {marked_paid, "2", "0.00"}, {marked_paid, "1", "0.00"},
                {money, "1220", "0.00"}}},
        {{"420", "800"},
            {{carried, "1220", "0.00"}, {back, "1", "420.00"}, {renewed, "1", "420.00"},
                {carried, "420", "0.00"}, {back, "2", "800.00"}, {marked_paid, "2", "0.00"},
                {back, "3", "420.00"}, {marked_paid, "3", "0.00"}, {mark_gone, "2", "800.00"},
                {money, "800", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {back, "1", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {back, "2", "1220.00"}, {renewed, "2", "1220.00"},
                {carried, "1220", "0.00"}, {back, "3", "1220.00"}, {marked_paid, "3", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {told, "1220", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {back, "2", "1220.00"}, {marked_paid, "2", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {told, "1220", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {told, "1220", "1220.00"}, {renewed, "1", "1220.00"},
                {carried, "1220", "0.00"}, {back, "3", "1220.00"}, {marked_paid, "3", "0.00"}}},
        {{"1220"},
            {{back, "1", "1220.00"}, {renewed, "1", "1220.00"}, {carried_before, "1220", "1220.00"},
                {carried, "1220", "0.00"}, {back, "2", "1220.00"}, {marked_paid, "2", "0.00"}}},
        {{"1220"},
            {{back, "1", "1220.00"}, {renewed, "1", "1220.00"}, {carried, "1220", "0.00"},
                {back, "2", "1220.00"}, {marked_paid, "2", "0.00"}}},
        {{"610", "610"},
            {{back, "1", "1220.00"}, {renewed, "1", "1220.00"}, {carried_before, "1220", "610.00"},
                {back, "2", "1220.00"}, {marked_paid, "2", "610.00"}, {carried, "610", "0.00"}}},
        {{"420", "800"},
            {{back, "1", "1220.00"}, {renewed, "1", "1220.00"}, {carried_before, "1220", "420.00"},
                {money, "420", "0.00"}}},
        {{"197", "268", "334", "421"},
            {{back, "4", "1220.00"}, {carried, "1220", "421.00"}, {renewed, "4", "421.00"},
                {back, "3", "755.00"}}},
        {{"197", "268", "334", "421"},
            {{back, "2", "1220.00"}, {carried_before, "755", "465.00"}, {told, "429.5", "894.50"},
                {back, "4", "894.50"}, {carried_before, "465", "697.50"}, {renewed, "4", "697.50"},
                {carried, "421", "276.50"}, {told, "429.5", "706.00"}, {back, "5", "706.00"}}},
    };
    for (const auto& [parts, steps] : cases)
        play(parts, steps);
}

TEST_F(ReturnedBills, are_owed_once_when_they_are_joined_or_split)
{
    using enum Step::What;
    const struct {
        std::vector<const char*> parts;
        std::vector<Step> steps;
    } cases[] = {
        {{"610", "610"},
            {{carried, "1220", "0.00"}, {back, "1", "610.00"}, {back, "2", "1220.00"},
                {renewed, "1", "1220.00", "1220"}, {carried, "1220", "0.00"}, {back, "3", "1220.00"},
                {marked_paid, "3", "0.00"}}},
        {{"610", "610"},
            {{back, "1", "1220.00"}, {back, "2", "1220.00"}, {renewed, "1", "1220.00", "1220"},
                {carried_before, "1220", "1220.00"}, {carried, "1220", "0.00"}, {back, "3", "1220.00"},
                {money, "1220", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {back, "1", "1220.00"}, {renewed, "1", "1220.00", "610"},
                {renewed, "1", "1220.00", "610"}, {carried, "610", "610.00"}, {carried, "610", "0.00"},
                {back, "2", "610.00"}, {marked_paid, "2", "0.00"}, {back, "3", "610.00"},
                {marked_paid, "3", "0.00"}, {money, "1220", "0.00"}}},
        {{"1220"},
            {{back, "1", "1220.00"}, {renewed, "1", "1220.00", "420"}, {renewed, "1", "1220.00", "800"},
                {carried_before, "1220", "1220.00"}, {carried, "800", "420.00"}, {back, "3", "1220.00"},
                {marked_paid, "3", "420.00"}, {money, "420", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {told, "1228.50", "1228.50"}, {back, "1", "1228.50"},
                {renewed, "1", "1228.50", "1228.50"}, {carried, "1228.50", "0.00"}, {back, "2", "1228.50"},
                {marked_paid, "2", "0.00"}}},
        {{"1220"},
            {{carried, "1220", "0.00"}, {told, "1228.50", "1228.50"}, {back, "1", "1228.50"},
                {renewed, "1", "1228.50", "1228.50"}, {carried, "1228.50", "0.00"}, {told, "1237", "1237.00"},
                {back, "2", "1237.00"}, {money, "1237", "0.00"}}},
        {{"420", "800"},
            {{carried, "1220", "0.00"}, {back, "1", "420.00"}, {money, "20", "400.00"},
                {renewed, "1", "400.00", "400"}, {carried, "400", "0.00"}, {back, "3", "400.00"},
                {back, "2", "1200.00"}, {marked_paid, "3", "800.00"}, {money, "800", "0.00"}}},
    };
    for (const auto& [parts, steps] : cases)
        play(parts, steps);
}

TEST_F(ReturnedBills, set_a_credit_note_off_again_in_those_that_have_taken_their_place)
{
    draw_bill_with_note();
    close_both("GIRE", "11.02.001");
    bill.press(bills[0], unpaid);
    renew(0);
    close_both("GIRE", "11.02.001");
    EXPECT_EQ(both_owed(), "0.00 0.00");
    bill.press(bills[1], unpaid);
    EXPECT_EQ(both_owed(), "1220.00 -122.00");
    const JournalEntry told = return_both();
    EXPECT_EQ(both_owed(), "1220.00 -122.00");
    bill.press(bills[1], paid);
    EXPECT_EQ(both_owed(), "0.00 0.00");
}

TEST_F(ReturnedBills, open_all_that_they_collect_of_an_invoice_in_two_rows)
{
    using namespace DBEF::Document;
    start({"610", "610"});
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [](auto& bill) {
        const auto first = bill[DBEF::document[0]];
        bill[DBEF::document[1]]
            .set(reference, first[reference])
            .set(date, first[date])
            .set(instalment, rules::in_both(euro("400")));
        bill[DBEF::document[0]].set(instalment, rules::in_both(euro("210")));
        return 0;
    })).ok());
    for (const auto& [button, left] : {std::pair(unpaid, "610.00"), std::pair(paid, "0.00"),
             std::pair(neither, "610.00"), std::pair(neither, "0.00")}) {
        bill.press(bills[0], button);
        EXPECT_EQ(owed(), left) << button;
    }
}

TEST_F(ReturnedBills, are_paid_under_whatever_reason_the_firm_collects)
{
    Record<TBXF::Stored> codes(zrt_udp.fixed_codes);
    ASSERT_TRUE(store_record(codes.set(TBXF::FXPA, "INSO"), 1).ok());
    start({"610", "610"});
    bill.press(bills[0], unpaid);
    bill.press(bills[0], paid);
    EXPECT_EQ(owed(), "0.00");
}

TEST_F(ReturnedBills, are_asked_about_when_the_item_would_owe_more_than_its_invoice_and_the_costs)
{
    draw_bills(std::array {"610", "610"});
    carry("1220");
    for (const auto& [amount, expected] :
        {std::pair("618", 0), std::pair("618", 0), std::pair("618", int(warning::returned_beyond_item))}) {
        EXPECT_EQ(asked_about_return(amount), expected);
        EXPECT_GT(sheet.card.save().code, 0);
    }
}

TEST_F(ReturnedBills, are_asked_about_when_one_invoice_is_charged_with_those_of_others)
{
    draw_bills(std::array {"1220"});
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [](auto& bill) {
        using namespace DBEF::Document;
        bill[DBEF::document[1]].set(reference, "88").set(date, march(15));
        bill[DBEF::document[1]].set(instalment, rules::in_both(euro("400")));
        return bill.set(DBEF::amount, rules::in_both(euro("1620"))), 0;
    })).ok());
    carry("1220");
    for (const auto& [amount, expected] : {std::pair("1228", 0), {"1620", warning::bill_of_several_documents},
             {"1628", warning::bill_of_several_documents}, {"2440", warning::returned_beyond_item}})
        EXPECT_EQ(asked_about_return(amount), expected) << amount;
}

// The bank's statement has one amount for them: each invoice gets its row, and the costs go with the largest.
class BillsOfTwoInvoices : public ReturnedBills {
protected:
    // 400 of the first invoice, and all of the second.
    void draw_joined_bill(bool is_carried)
    {
        draw_bills(std::array {"820", "400"});
        first = item;
        const std::string document = std::to_string(invoices);
        if (is_carried)
            carry("1220");
        draw_bills(std::array {"1220"});
        if (is_carried)
            carry("1220");
        ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [&](auto& bill) {
            using namespace DBEF::Document;
            bill[DBEF::document[1]].set(reference, document).set(date, march(15));
            bill[DBEF::document[1]].set(instalment, rules::in_both(euro("400")));
            return bill.set(DBEF::amount, rules::in_both(euro("1620"))).set(DBEF::due, march(10)), 0;
        })).ok());
    }
    void draw_equal_bills()
    {
        draw_bills(std::array {"610", "610"});
        first = item;
        const std::string document = std::to_string(invoices);
        carry("1220");
        draw_bills(std::array {"610", "610"});
        carry("1220");
        for (int day = 5; const std::int32_t number : bills)
            ASSERT_TRUE((change_card<DBEF::Stored>(number, [&](auto& bill) {
                using namespace DBEF::Document;
                bill[DBEF::document[1]].set(reference, document).set(date, march(15));
                bill[DBEF::document[1]].set(instalment, rules::in_both(euro("610")));
                return bill.set(DBEF::amount, rules::in_both(euro("1220"))).set(DBEF::due, march(day++)), 0;
            })).ok());
    }
    void send_to_bank(const std::vector<std::int32_t>& sent, int due)
    {
        for (const std::int32_t number : sent)
            ASSERT_TRUE((change_card<DBEF::Stored>(number, [&](auto& bill) {
                return bill.set(DBEF::definitive, true).set(DBEF::due, march(due)), 0;
            })).ok());
    }
    std::int32_t enter_whole(
        const char* reason, const char* debited, const char* credited, const char* amount)
    {
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        return save_with(amount);
    }
    std::string owed_on_both() const { return item_balance(customer, first) + ' ' + owed(); }

    std::string first;
};

TEST_F(BillsOfTwoInvoices, open_both_when_they_come_back_whichever_is_told_first)
{
    for (const bool is_marked_first : {true, false})
        for (const auto& [charged, left] :
            {std::pair("1620", "400.00 1220.00"), {"1632", "400.00 1232.00"}}) {
            SCOPED_TRACE(std::string(charged) + (is_marked_first ? " after the mark" : " before the mark"));
            draw_joined_bill(true);
            if (is_marked_first)
                bill.press(bills[0], unpaid);
            const std::int32_t entry = enter_whole("INSO", customer, bank, charged);
            EXPECT_EQ(owed_on_both(), left);
            if (!is_marked_first)
                bill.press(bills[0], unpaid);
            EXPECT_EQ(owed_on_both(), left);
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry).ok());
            EXPECT_EQ(owed_on_both(), "400.00 1220.00") << "the mark stays";
        }
}

// Two invoices of a month in two instalments: both bills are for the same, and of one amount.
TEST_F(BillsOfTwoInvoices, come_back_one_by_one_though_they_are_equal)
{
    for (const bool are_marked_first : {true, false})
        for (const char* const charged : {"1220", "1225"}) {
            SCOPED_TRACE(
                std::string(charged) + (are_marked_first ? " after the marks" : " before the marks"));
            draw_equal_bills();
            for (const std::int32_t number : bills)
                if (are_marked_first)
                    bill.press(number, unpaid);
            const bool has_costs = std::string(charged) == "1225";
            enter_whole("INSO", customer, bank, charged);
            enter_whole("INSO", customer, bank, charged);
            EXPECT_EQ(owed_on_both(), has_costs ? "1220.00 1230.00" : "1220.00 1220.00");
            for (const std::int32_t number : bills)
                if (!are_marked_first)
                    bill.press(number, unpaid);
            EXPECT_EQ(owed_on_both(), has_costs ? "1220.00 1230.00" : "1220.00 1220.00");
        }
}

// With its costs the bank charges for that one almost what the other was for.
TEST_F(BillsOfTwoInvoices, stay_paid_while_a_marked_one_waits_for_its_return)
{
    draw_joined_bill(true);
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [](auto& bill) {
        bill[DBEF::document[0]].set(DBEF::Document::instalment, rules::in_both(euro("830")));
        return bill.set(DBEF::amount, rules::in_both(euro("1230"))), 0;
    })).ok());
    bills.clear();  // it stays there
    const std::string second = item;
    draw_bills(std::array {"1220"});
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[0], [](auto& bill) {
        return bill.set(DBEF::due, march(12)), 0;
    })).ok());
    carry("1220");
    bill.press(bills[0], unpaid);
    enter_whole("INSO", customer, bank, "1232");
    EXPECT_EQ(item_balance(customer, second) + ' ' + owed_on_both(), "0.00 0.00 1232.00");
}

// What the bank pays and what he pays himself, both under his name and without an item, are of one amount.
TEST_F(BillsOfTwoInvoices, are_told_from_one_that_came_back_with_costs)
{
    for (const auto& [carried, left] : {std::pair("1220", "5.00"), {"800", "425.00"}})
        for (const bool is_marked : {true, false}) {
            SCOPED_TRACE(std::string(carried) + (is_marked ? " marked" : " not marked"));
            draw_bills(std::array {"400", "400", "420"});
            send_to_bank({bills[0], bills[1]}, 5);
            carry(carried);
            if (is_marked)
                bill.press(bills[1], unpaid);
            enter_return("405");
            const JournalEntry next
                = written(dated(invoice("FV", customer, "A" + item, {line(sales, "327,87", "22")}), 31));
            enter_whole("INC", bank, customer, "400");
            EXPECT_EQ(owed(), left) << "his own, before his next invoice";
            remove(next);
            enter_whole("INC", bank, customer, "400");
            EXPECT_EQ(owed(), left) << "the bank's for the other one";
        }
}

// The bank may pay them before they fall due, and he his invoice after another one of the same amount.
TEST_F(BillsOfTwoInvoices, are_paid_in_turn_with_what_their_customer_owes_himself)
{
    struct Case {
        int bill_due;
        const char* taxable;  // of his other invoice
        int invoice_due;
        bool is_of_bill;
    };
    for (const auto& [bill_due, taxable, invoice_due, is_of_bill] : {Case {31, nullptr, 0, true},
             {31, "2000", 10, false}, {20, "2000", 31, true}, {31, "1000", 10, false}, {20, "1000", 31, true},
             {10, "1000", 31, true}, {10, "1000", 5, false}, {10, "2000", 5, true}, {31, "100", 5, true}}) {
        SCOPED_TRACE(
            std::to_string(bill_due) + ' ' + (taxable ? taxable : "") + ' ' + std::to_string(invoice_due));
        draw_bills(std::array {"1220"});
        send_to_bank(bills, bill_due);
        carry("1220");
        JournalEntry own;
        if (taxable)
            own = written(
                dated(invoice("FV", customer, "A" + std::to_string(invoices), {line(sales, taxable, "22")}),
                    invoice_due));
        for (const auto& [account, may_be_of_bill] :
            {std::pair("14.02.001", false), {bank, true}}) {  // cash first
            const std::int32_t money = enter_whole("INC", account, customer, "1220");
            EXPECT_EQ(card().rows()[1][DBRN::credit_account],
                is_of_bill && may_be_of_bill ? "11.02.001" : customer);
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, money).ok());
        }
        if (taxable)
            remove(own);
    }
}

TEST_F(BillsOfTwoInvoices, pay_both)
{
    draw_joined_bill(false);
    enter_whole("INC", bank, customer, "1620");
    EXPECT_EQ(owed_on_both(), "820.00 0.00");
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
        EXPECT_EQ(proposed_to_carry(), "610.00") << "the other one";
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, earlier.number()).ok());

        EXPECT_EQ(proposed_to_carry(), "1220.00") << "the bank had both";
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

TEST_F(ReturnedBills, stay_owed_when_another_whose_money_has_come_is_marked_as_paid)
{
    for (const std::array<const char*, 2> parts : {std::array {"610", "610"}, std::array {"420", "800"}}) {
        start(parts);
        enter_return(parts[0]);
        bill.press(bills[0], unpaid);
        enter_money(parts[0]);
        EXPECT_EQ(owed(), "0.00");
        enter_return(parts[1]);
        for (const auto& [place, mark] : {std::pair(0, paid), std::pair(1, unpaid)}) {
            bill.press(bills[static_cast<std::size_t>(place)], mark);
            EXPECT_EQ(owed(), shown(euro(parts[1]))) << parts[1] << ", bill " << place;
        }
        bill.press(bills[1], paid);
        EXPECT_EQ(owed(), "0.00");
    }
}

TEST_F(ReturnedBills, that_are_renewed_with_the_banks_costs_are_carried_for_what_the_item_owes)
{
    draw_bills(std::array {"1220"});
    carry("1220");
    bill.press(bills[0], unpaid);
    renew(0);
    ASSERT_TRUE((change_card<DBEF::Stored>(bills[1], [](auto& renewed) {
        return renewed[DBEF::document[0]].set(DBEF::Document::instalment, rules::in_both(1240)), 0;
    })).ok());
    EXPECT_EQ(proposed_to_carry(), "1220.00");
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(owed(), "0.00");
}

TEST_F(ReturnedBills, that_were_renewed_stay_as_they_are_when_their_year_is_closed)
{
    for (const bool is_carried_first : {true, false}) {
        SCOPED_TRACE(is_carried_first);
        draw_bills(std::array {"1220"});
        if (is_carried_first)
            carry("1220");
        bill.press(bills[0], unpaid);
        renew(0);
        carry("1220");
        EXPECT_EQ(owed(), "0.00");
        ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
        today_in_march = 31;
        written(dated(transfer("INSO", customer, bank, item, "1228.50"), 31));
        EXPECT_EQ(owed(), "1228.50");
        bill.press(bills[1], unpaid);
        EXPECT_EQ(owed(), "1228.50");
        today_in_march = 15;
    }
}

TEST_F(ReturnedBills, whose_money_the_bank_has_taken_back_leave_that_of_others)
{
    draw_bills(std::array {"197", "268", "334", "421"});
    bill.press(bills[2], unpaid);
    enter_money("334");
    bill.press(bills[2], paid);
    enter_money("421");
    EXPECT_EQ(owed(), "465.00");
    bill.press(bills[3], unpaid);
    EXPECT_EQ(owed(), "886.00");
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

TEST_F(ReturnedBills, stay_marked_without_the_banks_entry_and_who_deletes_that_is_told)
{
    start({"610", "610"});
    const auto asked = [](std::int32_t entry) {
        return get_extra_proc(DBPN::code)->may_delete(find_record(DBPN::by_number(entry)).id);
    };
    const std::int32_t told = enter_return("610");
    EXPECT_EQ(asked(told), 0);
    bill.press(bills[0], unpaid);
    EXPECT_EQ(asked(told), warning::bill_stays_returned);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, told).ok());
    EXPECT_EQ(owed(), "610.00");
    bill.press(bills[0], neither);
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
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    card().rows()[1].set(DBRN::description, "Bonifico");
    EXPECT_EQ(save(), money) << "nothing is asked";
    for (const char* amount : {"610", "300"}) {
        ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
        EXPECT_EQ(save_with(amount), money);
        EXPECT_EQ(owed(), "0.00") << amount;
    }
}

// Equal instalments, as most are: whose money or transfer it is, only the order of things tells.
TEST_F(ReturnedBills, owe_their_part_once_when_all_are_equal)
{
    enum What { back, marked_paid, carried, carried_no_more, money, money_gone };
    struct Step {
        What what;
        int which;  // bill, or how many bills' worth, or which transfer or money
        const char* owed;
    };
    const std::vector<Step> cases[] = {
        {{back, 1, "1220.00"}, {carried, 3, "305.00"}, {back, 3, "610.00"}, {back, 2, "915.00"}},
        {{back, 1, "1220.00"}, {money, 1, "915.00"}, {marked_paid, 1, "915.00"}, {money_gone, 1, "915.00"}},
        {{carried, 4, "0.00"}, {back, 1, "305.00"}, {carried_no_more, 1, "1220.00"}, {money, 1, "915.00"},
            {marked_paid, 1, "915.00"}, {carried, 3, "0.00"}},
        {{back, 2, "1220.00"}, {marked_paid, 2, "915.00"}, {back, 1, "915.00"}, {marked_paid, 1, "610.00"}},
        {{back, 2, "1220.00"}, {money, 1, "915.00"}, {back, 1, "915.00"}, {marked_paid, 2, "915.00"},
            {marked_paid, 1, "610.00"}},
        {{carried, 1, "915.00"}, {carried, 1, "610.00"}, {carried, 2, "0.00"}, {back, 2, "305.00"},
            {carried_no_more, 1, "610.00"}, {carried_no_more, 1, "610.00"}, {carried_no_more, 1, "1220.00"}},
        {{money, 1, "915.00"}, {money, 1, "610.00"}, {back, 2, "915.00"}, {money_gone, 1, "1220.00"},
            {money_gone, 1, "1220.00"}},
        {{carried, 4, "0.00"}, {back, 1, "305.00"}, {back, 2, "610.00"}, {money, 2, "0.00"},
            {marked_paid, 2, "0.00"}, {marked_paid, 1, "0.00"}, {money_gone, 1, "0.00"}},
    };
    for (const auto& steps : cases) {
        draw_bills(equal_parts);
        std::vector<JournalEntry> transfers;
        std::vector<JournalEntry> payments;
        const auto delete_from = [](std::vector<JournalEntry>& entries, int which) {
            remove(entries[static_cast<std::size_t>(which) - 1]);
            entries.erase(entries.begin() + which - 1);
        };
        for (const Step& step : steps) {
            const auto& [what, which, left] = step;
            const std::string worth = std::to_string(305 * which);
            if (what == back || what == marked_paid)
                bill.press(bills[static_cast<std::size_t>(which) - 1], what == back ? unpaid : paid);
            else if (what == carried)
                transfers.push_back(carry(worth));
            else if (what == money)
                payments.push_back(written(dated(transfer("INC", bank, customer, item, worth), 10)));
            else
                delete_from(what == money_gone ? payments : transfers, which);
            EXPECT_EQ(owed(), left) << "case " << &steps - cases << ", step " << &step - steps.data();
        }
    }
}

namespace {

// What is true of one bill, whoever has typed it and when.
struct TrueBill {
    rules::Dec amount;
    int transfer = 0;  // that has carried it
    bool is_back = false;
    bool is_marked_paid = false;
    bool was_credited = false;  // before it came back: the bank took that money away again
    bool is_told = false;       // by the bank's entry
    bool is_renewed = false;    // by another one, which is owed in its place
    rules::Dec costs;           // in it
    std::optional<JournalEntry> credit;
    std::optional<JournalEntry> money;

    bool is_paid() const { return is_marked_paid || money || (credit && !is_back); }
    bool is_owed() const { return !is_paid() && !is_renewed && (transfer == 0 || is_back); }
};

}

// Of equal bills nobody can say whose money has come. It is for one that came back before it is for others,
// and for the one that is marked as paid: so the orders leave out where another one is meant. Of money that
// the bank has taken back, only the day tells it from what has come since.
TEST_F(ReturnedBills, owe_what_is_unpaid_after_any_order_of_marks_transfers_and_money)
{
    constexpr int steps = 12;
    constexpr int orders = 100;
    constexpr int with_bills_a_cent_apart = 50;  // two of which come back together, with costs of their own
    constexpr int with_renewed_bills = 100;
    std::mt19937 dice;
    const auto any = [&](std::size_t count) { return dice() % count; };
    constexpr int first_renewed = orders + with_bills_a_cent_apart;
    for (int order = 0; order < first_renewed + with_renewed_bills && !HasFailure(); ++order) {
        dice.seed(static_cast<unsigned>(order));
        const bool are_renewed = order >= first_renewed;
        const bool are_a_cent_apart = order >= orders && !are_renewed;
        const bool are_equal = are_a_cent_apart || (order % 2 == 0 && !are_renewed);
        draw_bills(are_a_cent_apart ? std::array {"305.01", "305.01", "305.01", "304.97"}
                : are_equal         ? equal_parts
                                    : std::array {"197", "268", "334", "421"});
        std::vector<TrueBill> truth;
        truth.reserve(steps + amounts.size());
        for (const char* amount : amounts)
            truth.push_back({.amount = euro(amount)});
        std::map<int, JournalEntry> transfers;
        rules::Dec costs;  // still owed
        std::string story = std::to_string(order) + ':';
        const auto tell = [&](const std::string& what) { story += ' ' + what; };
        if (are_a_cent_apart) {
            for (TrueBill& bill : truth)
                bill.transfer = 1;
            transfers[1] = carry("1220");
        }
        for (int step = 0; step < steps && !HasFailure(); ++step) {
            const std::size_t place = any(truth.size());
            TrueBill& chosen = truth[place];
            const std::string number = std::to_string(place + 1);
            const auto other = [&](const auto& is_meant) {
                return std::ranges::any_of(
                    truth, [&](const TrueBill& bill) { return &bill != &chosen && is_meant(bill); });
            };
            const auto is_told = [](const TrueBill& bill) { return bill.is_told; };
            const auto is_untold = [](const TrueBill& bill) { return bill.is_back && !bill.is_told; };
            const auto has_credit = [](const TrueBill& bill) { return bill.credit.has_value(); };
            if (chosen.is_renewed)
                continue;
            const bool is_to_be_renewed = are_renewed && chosen.is_back && chosen.is_owed() && any(2) == 0;
            switch (is_to_be_renewed ? 12 : any(are_a_cent_apart ? 12 : 10)) {
            case 12:
                tell(number + " renewed as " + std::to_string(truth.size() + 1));
                renew(place);
                chosen.is_renewed = true;
                truth.push_back({.amount = chosen.amount});
                break;
            case 0: {
                if (are_equal && !transfers.empty())
                    continue;
                const bool takes_all = any(2) == 0;
                const bool is_late = are_renewed && any(2) == 0;  // of a day before any was written anew
                rules::Dec sum;
                const int transfer = step + 1;
                for (TrueBill& bill : truth) {
                    const bool was_there = &bill - truth.data() < std::ssize(amounts);
                    const bool may_go
                        = is_late ? was_there && (bill.is_owed() || bill.is_renewed) : bill.is_owed();
                    if (may_go && bill.transfer == 0 && !bill.credit
                        && (takes_all || (!bill.is_back && (are_equal || any(2) == 0)))) {
                        bill.transfer = transfer;
                        sum = sum + bill.amount;
                    }
                }
                if (sum.sign() == 0)
                    continue;
                tell((takes_all ? "all carried " : "carried ") + shown(sum) + (is_late ? " before" : ""));
                transfers[transfer] = written(dated(
                    this->transfer("GIRE", "11.02.001", customer, item, sum.text()), is_late ? 10 : 20));
                break;
            }
            case 1:
                if (transfers.empty() || (are_equal && other(has_credit))
                    || std::ranges::any_of(truth, is_told))
                    continue;
                tell("transfer deleted");
                remove(transfers.begin()->second);
                for (TrueBill& bill : truth)
                    if (bill.transfer == transfers.begin()->first)
                        bill.transfer = 0;
                transfers.erase(transfers.begin());
                break;
            case 2:
            case 3:
                if (chosen.is_back || (!transfers.empty() && chosen.transfer == 0 && !chosen.credit))
                    continue;
                tell(number + " back");
                bill.press(bills[place], unpaid);
                chosen.is_back = true;
                chosen.was_credited = chosen.credit.has_value();
                break;
            case 4: {
                const bool awaits_its_money = chosen.is_marked_paid && !chosen.money;
                if ((!chosen.is_owed() && !awaits_its_money)
                    || (are_equal && !awaits_its_money
                        && other([](const TrueBill& bill) { return bill.is_marked_paid && !bill.money; }))
                    || (are_equal && !chosen.is_back && other([&](const TrueBill& bill) {
                           return bill.is_owed() && (bill.is_back || &bill < &chosen);
                       })))
                    continue;
                tell(number + " money");
                const bool is_credit = !chosen.is_back
                    || (chosen.was_credited && !chosen.credit && chosen.transfer == 0 && any(2) == 0);
                const auto lacks_credit
                    = [](const TrueBill& bill) { return bill.was_credited && !bill.credit; };
                const bool may_be_taken_for_it = chosen.was_credited || (are_equal && other(lacks_credit));
                const int day = may_be_taken_for_it && !is_credit ? 20 : 1 + static_cast<int>(any(15));
                today_in_march = 20;
                begin(DBPN::general, "INC");
                EXPECT_EQ(type(DBPN::date, march(day)), 0);
                Row& row = card().rows()[1];
                EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
                EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
                EXPECT_EQ(type(row, DBRN::open_item, item), 0);
                rules::Dec sum = chosen.amount;
                if (!is_credit && any(2) == 0 && chosen.costs.sign() > 0) {
                    tell("with costs");
                    sum = sum + chosen.costs;
                    costs = costs - std::exchange(chosen.costs, {});
                }
                const std::int32_t entry = save_with(sum.text().c_str());
                today_in_march = 15;
                JournalEntry stored;
                ASSERT_TRUE(read_entry(entry, stored).ok());
                (is_credit ? chosen.credit : chosen.money) = stored;
                break;
            }
            case 5:
                if ((are_equal && (other(has_credit) || !transfers.empty()))
                    || std::ranges::any_of(truth, is_told))
                    continue;
                for (auto* money : {&chosen.money, &chosen.credit})
                    if (*money) {
                        tell(number + " money deleted");
                        remove(**money);
                        money->reset();
                        break;
                    }
                break;
            case 6:
                if (!chosen.is_back || chosen.is_marked_paid
                    || (are_equal && !chosen.money
                        && other([](const TrueBill& bill) { return bill.money && !bill.is_marked_paid; })))
                    continue;
                tell(number + " paid");
                bill.press(bills[place], paid);
                chosen.is_marked_paid = true;
                break;
            case 7:
            case 8: {
                if (chosen.is_told || chosen.transfer == 0 || chosen.is_paid()
                    || (are_equal && other(is_untold)))
                    continue;
                const char* const charged = any(2) == 0 ? "8.50" : "0";
                tell(number + " told with " + charged);
                const bool is_marked_first = !chosen.is_back && any(2) == 0;
                if (is_marked_first)
                    bill.press(bills[place], unpaid);
                enter_return((chosen.amount + euro(charged)).text().c_str());
                if (!is_marked_first && !chosen.is_back)
                    bill.press(bills[place], unpaid);
                chosen.is_back = chosen.is_told = true;
                chosen.costs = euro(charged);
                costs = costs + chosen.costs;
                break;
            }
            case 10:
            case 11: {
                const auto lies_there = [](const TrueBill& bill) {
                    return bill.transfer != 0 && !bill.is_back && !bill.is_paid();
                };
                const auto next = std::find_if(
                    truth.begin() + static_cast<std::ptrdiff_t>(place) + 1, truth.end(), lies_there);
                if (!lies_there(chosen) || next == truth.end() || other(is_untold))
                    continue;
                std::array together {place, static_cast<std::size_t>(next - truth.begin())};
                tell(number + " and " + std::to_string(together[1] + 1) + " told");
                std::array charged {"8.50", "12.40"};
                std::ranges::shuffle(charged, dice);
                for (const std::size_t one : {0, 1}) {
                    TrueBill& told = truth[together[one]];
                    told.is_back = told.is_told = true;
                    told.costs = euro(charged[one]);
                    costs = costs + told.costs;
                    enter_return((told.amount + told.costs).text().c_str());
                }
                std::ranges::shuffle(together, dice);
                for (const std::size_t one : together) {
                    tell(std::to_string(one + 1) + " marked");
                    bill.press(bills[one], unpaid);
                }
                if (other([](const TrueBill& bill) { return bill.is_marked_paid && !bill.money; }))
                    break;
                const std::size_t first = together[any(2)];
                TrueBill& collected = truth[first];
                tell(std::to_string(first + 1) + " money with costs, and paid");
                JournalEntry money;
                const rules::Dec sum = collected.amount + collected.costs;
                ASSERT_TRUE(read_entry(enter_money(sum.text().c_str()), money).ok());
                collected.money = money;
                bill.press(bills[first], paid);
                collected.is_marked_paid = true;
                costs = costs - std::exchange(collected.costs, {});
                break;
            }
            default:
                if (chosen.is_told || (!chosen.is_marked_paid && (!chosen.is_back || chosen.money)))
                    continue;
                tell(number + " mark taken back");
                bill.press(bills[place], neither);
                (chosen.is_marked_paid ? chosen.is_marked_paid : chosen.is_back) = false;
            }
            rules::Dec unpaid_debts = costs;
            for (const TrueBill& bill : truth)
                if (bill.is_owed())
                    unpaid_debts = unpaid_debts + bill.amount;
            EXPECT_EQ(owed(), shown(unpaid_debts)) << story;
        }
    }
}

}
