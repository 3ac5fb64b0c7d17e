// When a customer has to pay what is left of an invoice, by what became of its bills.
#include "norvo/accounting/prints/item_dues.h"

#include "norvo/accounting/unlinking.h"
#include "norvo/cards/card_numbers.h"
#include "tests/accounting/bill_card.h"
#include "tests/accounting/journal_fixture.h"

#include <array>
#include <sstream>

namespace norvo {
namespace {

// Plays short scripts of accounting steps against an invoice of 1220 and compares what is still
// due, by months, with a text. A case runs through begin_anew(), which writes the invoice, its
// bills and its instalments, then play(), which turns pairs of words into entries, bills and
// marks, and then dues(), which writes what fill_inscadenza() returns as one line. These share the
// item's key and the list of bill numbers, so an item must be set before play() or dues() can find
// its card. Where a table does not fit, a test takes the same steps by hand, for example to delete
// a bill in between.
class ItemDues : public JournalCards {
protected:
    static constexpr const char* portfolio = "11.02.001";

    // An invoice of 1.220 in three bills, due at the end of April, May and June.
    void begin_anew(const std::array<int, 3>& parts = {300, 400, 520})
    {
        // The count goes up with each call, so the cases of one test never share an item, though
        // they share the customer. The item's key is "26" and the number, and draw() cuts these
        // two characters off again for the bill's reference.
        const std::string number = std::to_string(++invoices);
        item = "26" + number;
        written(invoice("FV", customer, number, {line(sales, "1000", "22")}));
        bills.clear();
        for (const int part : parts)
            draw(part, 4 + static_cast<int>(bills.size()));
        // The instalments are read back from the bills just drawn, so each has the day and the
        // amount of its bill. Hence the bills must be drawn first. A test that wants an instalment
        // without a bill deletes the bill afterwards.
        EXPECT_GT(
            change_card<DBPA::Stored>(find_record(database::item_key(customer, item)).id,
                [&](auto& head) {
                    for (std::size_t n = 0; n < bills.size(); ++n)
                        head[DBPA::instalments[n]]
                            .set(DBPA::Instalment::due, find_record(DBEF::by_number(bills[n]))[DBEF::due])
                            .set(DBPA::Instalment::amount,
                                find_record(DBEF::by_number(bills[n]))[DBEF::amount]);
                    head.set(DBPA::type, DBPA::preset);
                    return 0;
                })
                .code,
            0);
    }
    // Adds a bill due on the 30th of the month and appends its number to the list, where its place
    // gives the number that the steps use: after the three of begin_anew() the next is "4". A copy
    // names the bill it was made from and the last entry there was at that moment, so it matters
    // whether "renew" stands before or after an entry. A bill that is no copy has 0 in both
    // fields, and only its own data can tell what it replaces.
    void draw(int part, int month, std::int32_t copy_of = 0)
    {
        using namespace DBEF::Document;
        Record<DBEF::Stored> drawn;
        drawn.set(DBEF::party, customer)
            .set(DBEF::due, Kt2ToDate(2026, month, 30))
            .set(DBEF::copy_of, copy_of)
            .set(DBEF::last_entry, copy_of == 0 ? 0 : next_card_number(SYST::last_entry) - 1)
            .set(DBEF::amount, rules::in_both(part));
        drawn[DBEF::document[0]].set(reference, item.substr(2)).set(date, march(15));
        drawn[DBEF::document[0]].set(instalment, rules::in_both(part));
        bills.push_back(add_card(drawn).code);
    }
    // "INC 300" enters money, "1 unpaid" marks the first bill, "draw 300" replaces one at the end of July,
    // "renew 300" copies the first for July, and then for August, "back 300" and "collect 300"
    // are the bank's entries of July, and "type 300" is such money that is typed on the item's card.
    // "unlink 7" lets the entries since July go, as a closed period does.
    void play(const std::string& steps)
    {
        std::istringstream words(steps);
        // Words are taken in pairs, so a step without its second word at the end is dropped in
        // silence. What is none of the known verbs is read as the number of a bill, counted from
        // 1: a misspelt verb makes std::stoul throw, and a number beyond the list makes at()
        // throw. A second word other than "paid" there counts as unpaid.
        for (std::string what, how; words >> what >> how;) {
            if (what == "draw")
                draw(std::stoi(how), 7);
            else if (what == "renew")
                draw(std::stoi(how), 4 + static_cast<int>(bills.size()), bills.front());
            else if (what == "GIRE")
                written(transfer("GIRE", portfolio, customer, item, how));
            else if (what == "back" || what == "collect") {
                // Both are transfers between the bank and the customer, with the accounts the
                // other way round. They differ from "INSO" and "INC" by their date alone.
                JournalEntry entry = what == "back" ? transfer("INSO", customer, bank, item, how)
                                                    : transfer("INC", bank, customer, item, how);
                // The 10th of July is later than the days of the first three bills, the last of
                // which is the 30th of June, and earlier than the 30th of July of a bill from
                // "draw". It also lies in the range that "unlink 7" lets go, from the 1st of July
                // to the end of the year.
                const DayNumber july = Kt2ToDate(2026, 7, 10);
                entry.head.set(DBPN::date, july).set(DBPN::document_date, july);
                written(entry);
            } else if (what == "unlink")
                EXPECT_GT(
                    unlink_open_items({Kt2ToDate(2026, std::stoi(how), 1), Kt2ToDate(2026, 12, 31)}).code, 0);
            else if (what == "type")
                EXPECT_GT((change_card<DBPA::Stored, DBRP::Stored>(
                              find_record(database::item_key(customer, item)).id,
                              [&](auto& card) {
                                  // This row goes straight onto the item's card with no journal
                                  // entry behind it, so the dues have to be found from the card
                                  // alone.
                                  card.rows.emplace_back()
                                      .set(DBRP::date, Kt2ToDate(2026, 7, 10))
                                      .set(DBRP::reason, "INC")
                                      .set(DBRP::amount, rules::in_both(std::stoi(how)))
                                      .set(DBRP::lowers, true);
                                  return 0;
                              }).code),
                    0);
            else if (what == "INSO")
                written(transfer("INSO", customer, bank, item, how));
            else if (what == "INC")
                written(transfer("INC", bank, customer, item, how));
            else
                bill.press(bills.at(std::stoul(what) - 1), how == "paid" ? paid : unpaid);
        }
    }
    // By months; in brackets what a bill marked as paid has brought already.
    std::string dues()
    {
        // Handed to fill_inscadenza() anew each time, so nothing read for an earlier call can hide
        // what the steps have changed since.
        PartyBills of_party;
        std::string text;
        for (const ItemDue& due :
            fill_inscadenza(find_record(database::item_key(customer, item)), of_party)) {
            // Only the month is shown, but dues are not added up: a returned bill of 400 with
            // costs of 8 gives "5: 400.00, 5: 8.00". Nothing due gives an empty text.
            text += (text.empty() ? "" : ", ") + std::to_string(calendar_date(due.scheduled.due).month) + ": "
                + shown(due.still_due.euro);
            if (due.awaited != rules::LireEuro())
                text += " (" + shown(due.awaited.euro) + ")";
        }
        return text;
    }

    // Each case gets an invoice of its own, so their order does not matter. A case that fails
    // prints its steps, and the others still run.
    void expect_dues(
        const std::array<int, 3>& parts, std::span<const std::pair<const char*, const char*>> cases)
    {
        for (const auto& [steps, expected] : cases) {
            begin_anew(parts);
            play(steps);
            EXPECT_EQ(dues(), expected) << steps;
        }
    }

    // The card on which play() presses paid or unpaid, as a user would.
    BillCard bill {archive(DBEF::code)};
    std::string item;
    // Numbers in the order of drawing. A deleted bill keeps its place here, so the others keep
    // their numbers in the steps.
    std::vector<std::int32_t> bills;
    int invoices = 0;
};

}

// The instalments are typed as May, June, April and must come out by their days. The first money
// then settles the 220 of April, although they were typed last. No bills are drawn here, so the
// item is set by hand.
TEST_F(ItemDues, are_settled_by_their_days_whichever_was_typed_first)
{
    written(invoice("FV", customer, "90", {line(sales, "1000", "22")}));
    item = "2690";
    const std::vector<rules::Instalment> typed = {{Kt2ToDate(2026, 5, 31), rules::in_both(610)},
        {Kt2ToDate(2026, 6, 30), rules::in_both(390)}, {Kt2ToDate(2026, 4, 10), rules::in_both(220)}};
    ASSERT_TRUE(
        change_card<DBPA::Stored>(find_record(database::item_key(customer, item)).id, [&](auto& head) {
            preset_instalments(head, typed);
            return head.set(DBPA::type, DBPA::preset), 0;
        }).ok());
    EXPECT_EQ(dues(), "4: 220.00, 5: 610.00, 6: 390.00");
    play("INC 220");
    EXPECT_EQ(dues(), "5: 610.00, 6: 390.00");
}

TEST_F(ItemDues, follow_what_became_of_the_bills)
{
    // The dues of each case add up to what the entries leave open; a mark as paid only adds the
    // brackets. In "GIRE 1220 INSO 408 2 unpaid" 408 are open again: 400 for the May bill and 8 of
    // costs. After "INSO 308 1 unpaid renew 300" the copy takes 300 to July and the 8 stay in
    // April, but with "INC 100" the 208 left are all July's, since the copy can cover them. With
    // "INC 150 renew 150" 158 are open, so 150 go to July and 8 stay.
    const std::pair<const char*, const char*> cases[] = {
        {"", "4: 300.00, 5: 400.00, 6: 520.00"},
        {"INC 350", "5: 350.00, 6: 520.00"},
        {"GIRE 1220 INSO 408 2 unpaid", "5: 400.00, 5: 8.00"},
        {"GIRE 1220 INSO 408 2 unpaid 1 paid 3 paid", "5: 400.00, 5: 8.00"},
        {"GIRE 1220 INSO 308 2 paid 3 paid", "4: 300.00, 4: 8.00"},  // nobody has marked the first
        {"GIRE 1220 INSO 408", "5: 400.00, 5: 8.00"},
        {"GIRE 1220 INSO 300 INC 100", "4: 200.00"},
        {"GIRE 1220 INSO 400 INC 400", ""},
        {"GIRE 1220 INSO 300 INSO 520 3 unpaid", "4: 300.00, 6: 520.00"},
        {"GIRE 700 INSO 300", "4: 300.00, 6: 520.00"},
        {"GIRE 1220 INSO 300 1 unpaid INC 100", "4: 200.00"},
        {"GIRE 1220 INSO 300 1 unpaid INSO 520 3 unpaid INC 520", "4: 300.00"},
        {"GIRE 300 2 paid", "5: 400.00 (400.00), 6: 520.00"},
        {"3 paid GIRE 300 GIRE 400", "6: 520.00 (520.00)"},
        {"GIRE 300 1 paid", "5: 400.00, 6: 520.00"},
        {"GIRE 300 INSO 300 1 unpaid", "4: 300.00, 5: 400.00, 6: 520.00"},
        {"1 unpaid", "4: 300.00, 5: 400.00, 6: 520.00"},
        {"2 paid", "4: 300.00, 5: 400.00 (400.00), 6: 520.00"},
        {"2 paid INC 400", "4: 300.00, 6: 520.00"},
        {"GIRE 1220 INSO 300 1 unpaid draw 300 4 paid", "7: 300.00 (300.00)"},
        {"GIRE 1220 INSO 300 1 unpaid draw 300 4 paid INC 300", ""},
        {"GIRE 1220 INSO 308 1 unpaid renew 300", "4: 8.00, 7: 300.00"},
        {"GIRE 1220 INSO 300 1 unpaid renew 100", "4: 200.00, 7: 100.00"},
        {"GIRE 1220 INSO 300 1 unpaid renew 100 renew 200", "7: 100.00, 8: 200.00"},
        {"GIRE 1220 INSO 300 1 unpaid renew 100 renew 200 INC 100", "8: 200.00"},
        {"GIRE 1220 INSO 300 1 unpaid renew 100 renew 200 4 paid", "7: 100.00 (100.00), 8: 200.00"},
        {"GIRE 1220 INSO 300 1 unpaid renew 100 renew 200 5 paid INC 200", "7: 100.00"},
        // A new bill may ask for the bank's costs, too.
        {"GIRE 1220 INSO 308 1 unpaid renew 300 INC 100", "7: 208.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 300 4 paid INC 300", "4: 8.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 300 GIRE 300", "4: 8.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 308", "7: 308.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 308 4 paid", "7: 308.00 (308.00)"},
        {"GIRE 1220 INSO 308 1 unpaid INC 158 renew 150", "7: 150.00"},
        {"GIRE 1220 INSO 308 1 unpaid INC 150 renew 158", "7: 158.00"},
        {"GIRE 1220 INSO 308 1 unpaid INC 150 renew 150", "4: 8.00, 7: 150.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 100 renew 208 INC 100", "8: 208.00"},
        {"GIRE 1220 INSO 308 1 unpaid INSO 408 2 unpaid renew 308", "4: 8.00, 5: 400.00, 7: 308.00"},
        {"GIRE 1220 INSO 308 1 unpaid renew 308 GIRE 308 INSO 316 4 unpaid", "7: 300.00, 7: 16.00"},
        {"INC 300 INSO 308 1 unpaid INC 158 renew 150", "5: 400.00, 6: 520.00, 7: 150.00"},
        {"INC 300 INSO 308 1 unpaid renew 308 INC 308", "5: 400.00, 6: 520.00"},
        {"INC 300 INSO 308 1 unpaid renew 308 INC 308 INSO 316 4 unpaid",
            "5: 400.00, 6: 520.00, 7: 300.00, 7: 16.00"},
    };
    expect_dues({300, 400, 520}, cases);
}

TEST_F(ItemDues, are_what_the_bank_pays_next_of_those_that_it_has)
{
    // Types a receipt as a user would, and returns the amount that the card fills in by itself.
    // The open item comes last, when both accounts are there, because the proposal depends on the
    // account debited.
    const auto proposed = [&](std::string_view debited) {
        begin(DBPN::general, "INC");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        return shown(row[DBRN::credit]);
    };
    // In cash the whole open amount is proposed, by the bank one bill. After "INC 100" that is
    // still the full 300 of the first bill, against 1120 in cash. After "2 paid 3 paid" it is the
    // 400 of the second, though the unmarked first is due earlier.
    const struct {
        const char* steps;
        const char* by_bank;
        const char* in_cash;
    } cases[] = {
        {"", "300.00", "1220.00"},
        {"INC 300", "400.00", "920.00"},
        {"INC 100", "300.00", "1120.00"},
        {"1 unpaid", "400.00", "1220.00"},
        {"INC 300 INC 400", "520.00", "520.00"},
        {"2 paid 3 paid", "400.00", "1220.00"},
        {"2 paid 3 paid INC 400", "520.00", "820.00"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.steps);
        begin_anew();
        EXPECT_EQ(proposed(bank), "1220.00") << "it has none yet";
        // Until its bills are marked as definitive the bank has none to pay, and the whole 1220 is
        // proposed as in cash. So this must come after the first check and before the steps.
        for (const std::int32_t number : bills)
            EXPECT_GT(
                change_card<DBEF::Stored>(number, [](auto& own) { return own.set(DBEF::definitive), 0; })
                    .code,
                0);
        play(c.steps);
        EXPECT_EQ(proposed(bank), c.by_bank);
        EXPECT_EQ(proposed("14.02.001"), c.in_cash);
    }
}

TEST_F(ItemDues, of_equal_bills_the_last_that_was_due_and_is_not_paid_has_come_back)
{
    // The whole 1220 goes out first, so just the 400 that came back are due, and the amount fits
    // each of the three bills. By the 10th of July all have fallen due, so June is taken; if June
    // is marked as paid, May is. With all three marked the marks tell nothing, and it is June
    // again.
    const std::pair<const char*, const char*> cases[] = {
        {"GIRE 1220 back 400", "6: 400.00"},
        {"GIRE 1220 3 paid back 400", "5: 400.00"},
        {"GIRE 1220 1 paid 3 paid back 400", "5: 400.00"},
        {"GIRE 1220 1 paid 2 paid 3 paid back 400", "6: 400.00"},
    };
    expect_dues({400, 400, 400}, cases);
}

TEST_F(ItemDues, what_one_new_bill_has_brought_is_awaited_for_no_other_that_came_back)
{
    // In the first case 800 are open: 400 of May without brackets, and 400 of July that the copy
    // has brought. Once "INC 400" or "GIRE 400" has settled the copy, its mark is used up, and the
    // May bill that comes back later is shown without brackets. One new bill may also stand for
    // two: "renew 800" takes April's and May's 400 to July and leaves the 420 of June.
    const std::pair<const char*, const char*> cases[] = {
        {"GIRE 1220 INSO 400 1 unpaid INSO 400 2 unpaid renew 400 4 paid", "5: 400.00, 7: 400.00 (400.00)"},
        {"GIRE 1220 INSO 400 1 unpaid renew 400 4 paid INC 400 INSO 400 2 unpaid", "5: 400.00"},
        {"GIRE 1220 INSO 400 1 unpaid renew 400 4 paid GIRE 400 INSO 400 2 unpaid", "5: 400.00"},
        {"GIRE 1220 INSO 400 1 unpaid draw 400 4 paid INC 400 INSO 400 2 unpaid", "5: 400.00"},
        {"GIRE 1220 INSO 400 1 unpaid draw 400 4 paid INSO 400 2 unpaid", "5: 400.00, 7: 400.00 (400.00)"},
        {"GIRE 1220 INSO 400 1 unpaid draw 400 4 paid INSO 400 2 unpaid draw 400 5 paid",
            "7: 400.00 (400.00), 7: 400.00 (400.00)"},
        {"INC 400 INC 400 INSO 400 1 unpaid INSO 400 2 unpaid renew 400 4 paid",
            "5: 400.00, 6: 420.00, 7: 400.00 (400.00)"},
        {"INC 400 INC 400 INSO 400 1 unpaid renew 400 4 paid INC 400 INSO 400 2 unpaid",
            "5: 400.00, 6: 420.00"},
        {"1 unpaid 2 unpaid renew 400 4 paid", "5: 400.00, 6: 420.00, 7: 400.00 (400.00)"},
        {"INC 400 INC 400 INSO 400 1 unpaid INSO 400 2 unpaid renew 800", "6: 420.00, 7: 800.00"},
        {"INC 400 INC 400 INSO 400 1 unpaid INSO 400 2 unpaid renew 300 renew 500",
            "6: 420.00, 7: 300.00, 8: 500.00"},
        {"GIRE 1220 INSO 400 1 unpaid renew 200 renew 200 4 paid", "7: 200.00 (200.00), 8: 200.00"},
        {"GIRE 1220 INSO 400 1 unpaid renew 200 renew 200 5 paid", "7: 200.00, 8: 200.00 (200.00)"},
        {"GIRE 1220 INSO 400 1 unpaid renew 200 renew 200 4 paid INC 200", "8: 200.00"},
        // Nor does it take away what another bill has brought.
        {"INC 400 INSO 400 1 unpaid renew 400 2 paid", "5: 400.00 (400.00), 6: 420.00, 7: 400.00"},
        {"INC 400 INSO 400 1 unpaid renew 400 2 paid 4 paid INC 400", "5: 400.00 (400.00), 6: 420.00"},
    };
    expect_dues({400, 400, 420}, cases);
}

TEST_F(ItemDues, money_is_for_the_bill_marked_as_paid_and_not_for_an_equal_one_that_came_back)
{
    // April and May are both 400, so the amount cannot tell which one the money is for. With "1
    // unpaid 2 paid collect 400" the mark decides: May is settled and April stays. A second 400
    // then settles April, and 100 instead leave 300 of it. The result is the same when the money
    // is typed on the item's card, or when its entry is unlinked afterwards.
    const std::pair<const char*, const char*> cases[] = {
        {"1 unpaid 2 paid", "4: 400.00, 5: 400.00 (400.00), 6: 420.00"},
        {"1 unpaid 2 paid collect 400", "4: 400.00, 6: 420.00"},
        {"INC 400 INSO 400 1 unpaid 2 paid type 400", "4: 400.00, 6: 420.00"},
        {"INC 400 INSO 400 1 unpaid 2 paid collect 400 unlink 7", "4: 400.00, 6: 420.00"},
        {"1 unpaid 2 paid collect 400 3 paid", "4: 400.00, 6: 420.00 (420.00)"},
        {"1 unpaid 2 paid collect 400 collect 400", "6: 420.00"},
        {"1 unpaid 2 paid collect 400 collect 100", "4: 300.00, 6: 420.00"},
        {"1 unpaid 2 paid 3 paid collect 400 collect 420 collect 100", "4: 300.00"},
        {"1 unpaid 2 unpaid 3 paid collect 420 collect 100", "4: 300.00, 5: 400.00"},
        {"1 unpaid 3 unpaid 2 paid collect 400 collect 100", "4: 320.00, 6: 400.00"},
        {"INC 400 INSO 408 1 unpaid 2 paid collect 400", "4: 8.00, 4: 400.00, 6: 420.00"},
        {"INC 400 INSO 400 1 unpaid 2 paid collect 400", "4: 400.00, 6: 420.00"},
        {"1 unpaid INC 400 2 paid", "5: 400.00 (400.00), 6: 420.00"},  // paid before the other fell due
        {"1 unpaid renew 400 4 paid collect 400 2 paid", "5: 400.00 (400.00), 6: 420.00"},
    };
    expect_dues({400, 400, 420}, cases);
}

TEST_F(ItemDues, a_new_bill_asks_for_one_that_came_back_whether_it_is_a_copy_or_typed)
{
    // A bill from "draw" names no other bill, so what it replaces must be found without that. With
    // 400 back, a new bill of 200 leaves 200 in April, and a second one takes these to July, too.
    // With both 400 and 420 back, one of 420 replaces June's and leaves April's.
    const std::pair<const char*, const char*> cases[] = {
        {"1 unpaid draw 400", "5: 400.00, 6: 420.00, 7: 400.00"},
        {"1 unpaid draw 400 2 paid", "5: 400.00 (400.00), 6: 420.00, 7: 400.00"},
        {"GIRE 1220 INSO 408 1 unpaid draw 408", "7: 408.00"},
        {"GIRE 1220 INSO 400 1 unpaid draw 200", "4: 200.00, 7: 200.00"},
        {"GIRE 1220 INSO 400 1 unpaid draw 200 draw 200", "7: 200.00, 7: 200.00"},
        {"GIRE 1220 INSO 400 1 unpaid INSO 420 3 unpaid draw 420", "4: 400.00, 7: 420.00"},
        {"GIRE 1220 INSO 400 draw 400", "7: 400.00"},  // the bank's entry alone tells of the first
        {"1 paid 1 unpaid draw 400", "5: 400.00, 6: 420.00, 7: 400.00"},
        {"1 unpaid 1 paid 2 unpaid draw 400", "6: 420.00, 7: 400.00"},
        // The new one comes back, too.
        {"INC 400 INSO 400 1 unpaid renew 400 INC 400 INSO 400 4 unpaid", "5: 400.00, 6: 420.00, 7: 400.00"},
        {"INC 400 INSO 400 1 unpaid renew 400 INC 400 INSO 400 4 unpaid INC 400", "5: 400.00, 6: 420.00"},
    };
    expect_dues({400, 400, 420}, cases);
}

TEST_F(ItemDues, what_came_back_had_a_bill)
{
    begin_anew({400, 400, 420});
    // Deleted before the steps, so that April's instalment has no bill when the 408 come back.
    // April and May are both 400, and only May still has a bill, so the 400 and the 8 of costs are
    // May's.
    ASSERT_TRUE(ZRTDeleteArc(DBEF::code, bills.front()).ok());  // its customer has paid by himself
    play("INC 400 GIRE 820 INSO 408");
    EXPECT_EQ(dues(), "5: 400.00, 5: 8.00");
}

TEST_F(ItemDues, money_for_an_instalment_without_a_bill_is_not_that_of_an_earlier_bill)
{
    // Taken strictly by days, 400 would settle the 300 of April and 100 of May. But they are
    // exactly the May instalment, which has no bill, so April stays due with its 300 in brackets.
    // With 300 it is April's bill that is settled.
    const std::pair<const char*, const char*> cases[] = {
        {"1 paid INC 400", "4: 300.00 (300.00), 6: 520.00"},
        {"1 paid INC 300", "5: 400.00, 6: 520.00"},
    };
    // The bill has to go after begin_anew() has copied its day and amount to the item and before
    // the steps are played, so expect_dues() cannot be used here.
    for (const auto& [steps, expected] : cases) {
        begin_anew();
        ASSERT_TRUE(ZRTDeleteArc(DBEF::code, bills[1]).ok());
        play(steps);
        EXPECT_EQ(dues(), expected) << steps;
    }
}

}
