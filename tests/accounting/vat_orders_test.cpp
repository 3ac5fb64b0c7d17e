// An invoice on a cash basis, its credit note, and money that comes and goes back, typed and corrected in any
// order: once the item is settled, the VAT of the money that was kept has fallen due, and none waits.
#include "tests/accounting/vat_fixture.h"

#include <array>
#include <map>

namespace norvo {
namespace {

enum Action { pay, refund, note, correct, copy, remove };  // the copy stays, and its original goes

// The amount is a taxable sum for a note and for a correction of a document, but money, VAT
// included, for a payment or refund. Copying and removing do not use it.
struct Step {
    Action action;
    int day;  // of March, which also names the entry
    const char* amount = "";
};

// Plays the steps of a case on one invoice, for a sale and for a purchase. The entries are kept by
// day, so a later step finds the one it corrects, copies or removes.
class VatOrders : public Vat {
protected:
    // Of the VAT of 22D4, two fifths can be deducted.
    void start(bool sells)
    {
        is_sale = sells;
        party = is_sale ? customer : supplier;
        // The invoice has the key 15, by which a step can correct it like any other entry.
        entries[15] = written(invoice(is_sale ? "FVC" : "FAC", party, "1", {vat_line("1000")}));
    }
    VatRow vat_line(const char* taxable) const
    {
        return line(is_sale ? sales : purchases, taxable, is_sale ? "22" : "22D4");
    }
    JournalEntry money(const Step& step) const
    {
        // A customer's payment and a supplier's refund both bring money in. Then the bank is
        // debited, otherwise the party.
        const bool comes_in = is_sale == (step.action == pay);
        return transfer(
            is_sale ? "INCC" : "PAGC", comes_in ? bank : party, comes_in ? party : bank, "261", step.amount);
    }
    JournalEntry credit_note(const Step& step) const
    {
        JournalEntry entry = invoice(is_sale ? "NCVF" : "NCAF", party, "2", {vat_line(step.amount)});
        // Ties the note to the item that the money is booked on; item_balance looks at this same
        // item.
        entry.open_item = "261";
        entry.head.set(DBPN::document_date, march(step.day));
        return entry;
    }
    void do_step(const Step& step)
    {
        if (step.action == remove) {
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entries.at(step.day).number()).ok());
            entries.erase(step.day);
            return;
        }
        // A day not used before gets an empty entry here. Its number is noted before the entry is
        // stored again, because a copy comes back with a new one.
        JournalEntry& entry = entries[step.day];
        const std::int32_t original = entry.number();
        // Without its number and protocol the entry is stored as a new one. Until the original is
        // deleted below, its amount stands twice, and the VAT must come right again afterwards.
        if (step.action == copy)
            entry.head.set(DBPN::number, 0).set(DBPN::protocol, 0);
        else if (step.action != correct)
            entry = step.action == note ? credit_note(step) : money(step);
        else if (entry.rows.empty())
            entry.vat_rows = {vat_line(step.amount)};
        else
            entry.rows[0].debit = entry.rows[0].credit = euro(step.amount);
        // A corrected entry still has its number and so replaces what was stored.
        entry = written(dated(entry, step.day, 3));
        if (step.action == copy) {
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, original).ok());
        }
    }
    void delete_all()
    {
        // Goes from the last day back, so that the invoice of the 15th is deleted after the money
        // and notes on its item.
        while (!entries.empty()) {
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entries.rbegin()->second.number()).ok());
            entries.erase(std::prev(entries.end()));
        }
    }

    bool is_sale = true;
    std::string party;
    std::map<int, JournalEntry> entries;
};

TEST_F(VatOrders, what_was_kept_of_the_money_has_made_its_vat_due)
{
    // The invoice is 1220 with VAT. In the plain cases a note of 244 and kept money of 976 settle
    // it: 800 taxable, 176 of VAT. A purchase deducts two fifths of that, 70.40, which is negative
    // because it is not owed. Cases that end with another taxable sum bring their own figures, as
    // 900 - 200 = 700 gives 154 and 61.60.
    const struct {
        std::vector<Step> steps;
        const char* sold = "176.00";  // of 800
        const char* bought = "-70.40";
    } cases[] = {
        {{{pay, 18, "1098"}, {note, 22, "200"}, {refund, 25, "122"}}},
        {{{pay, 18, "1098"}, {refund, 20, "122"}, {note, 22, "200"}}},
        {{{note, 17, "200"}, {pay, 18, "1098"}, {refund, 25, "122"}}},
        {{{refund, 25, "122"}, {note, 22, "200"}, {pay, 18, "1098"}}},
        {{{pay, 18, "1220"}, {note, 22, "200"}, {refund, 25, "100"}, {refund, 26, "144"}}},
        {{{pay, 18, "500"}, {note, 20, "200"}, {pay, 22, "598"}, {refund, 25, "50"}, {refund, 26, "72"}}},
        {{{pay, 18, "610"}, {note, 22, "200"}, {pay, 25, "366"}}},
        {{{pay, 18, "1220"}, {note, 22, "1000"}, {refund, 25, "1220"}}, "0.00", "0.00"},
        {{{pay, 18, "1220"}, {refund, 20, "1220"}, {note, 22, "200"}, {pay, 25, "976"}}},
        {{{pay, 18, "1220"}, {note, 22, "200"}, {refund, 25, "122"}, {correct, 18, "1098"}}},
        {{{pay, 18, "1098"}, {note, 22, "700"}, {refund, 25, "122"}, {correct, 22, "200"}}},
        {{{pay, 18, "1098"}, {note, 22, "200"}, {refund, 25, "610"}, {correct, 25, "122"}}},
        {{{pay, 18, "1098"}, {note, 22, "200"}, {refund, 25, "122"}, {correct, 15, "900"},
             {refund, 26, "122"}},
            "154.00", "-61.60"},
        {{{pay, 18, "1098"}, {pay, 19, "50"}, {note, 22, "200"}, {refund, 25, "122"}, {remove, 19}}},
        {{{pay, 18, "1220"}, {note, 22, "200"}, {refund, 25, "244"}, {remove, 22}, {pay, 26, "244"}},
            "220.00", "-88.00"},
        {{{pay, 18, "1098"}, {note, 22, "200"}, {refund, 25, "122"}, {copy, 18}, {copy, 22}, {copy, 25}}},
    };
    for (const bool sells : {true, false})
        for (const auto& c : cases) {
            // The distance from the start of the array is the number of the case.
            SCOPED_TRACE(testing::Message() << "case " << &c - cases << (sells ? ", sold" : ", bought"));
            start(sells);
            for (const Step& step : c.steps)
                do_step(step);
            // The document is looked up each time, because the loop keeps deleting and writing it.
            const std::int32_t document = find_record(DBFD::by_number())[DBFD::number];
            EXPECT_EQ(item_balance(party, "261") + ' ' + waiting(document), "0.00 0.00");
            EXPECT_EQ(owed_for_march(), sells ? c.sold : c.bought);
            delete_all();
        }
}

// The money of a bill frees nothing while more has gone back.
TEST_F(VatOrders, money_of_a_bill_makes_up_for_what_had_gone_back_whatever_was_typed_first)
{
    // Starts sorted, so that next_permutation goes through all six orders; the loop ends early at
    // the first failure.
    std::array<std::size_t, 3> order {0, 1, 2};
    do {
        SCOPED_TRACE(testing::PrintToString(order));
        start(true);
        const std::array all {money({refund, 16, "100"}), transfer("INCC", bank, "11.02.001", "261", "50"),
            money({pay, 20, "610"})};
        constexpr std::array days {16, 18, 20};
        for (const std::size_t place : order)
            entries[days.at(place)] = written(dated(all.at(place), days.at(place), 3));
        const std::int32_t document = find_record(DBFD::by_number())[DBFD::number];
        // 610 + 50 - 100 = 560 has come, and of the 660 still open 22/122 is VAT, 119.02. With 488
        // in place of 610 it is 782 and 141.02; without the refund, 682 and 122.98.
        EXPECT_EQ(waiting(document), "119.02") << "560 of 1220 have come";
        do_step({correct, 20, "488"});
        EXPECT_EQ(waiting(document), "141.02");
        do_step({remove, 16});
        EXPECT_EQ(waiting(document), "122.98") << "538";
        delete_all();
    } while (!HasFailure() && std::ranges::next_permutation(order).found);
}

// Half of a payment goes back on its day, on which there is a credit note at another rate, too.
TEST_F(VatOrders, what_was_typed_first_on_a_day_makes_no_difference)
{
    for (const bool sells : {true, false}) {
        std::array<std::size_t, 3> order {0, 1, 2};
        do {
            SCOPED_TRACE(testing::PrintToString(order) + (sells ? ", sold" : ", bought"));
            start(sells);
            std::array all {
                money({pay, 20, "1220"}), money({refund, 20, "610"}), credit_note({note, 20, "200"})};
            // The note is at 10, so it takes 220 off the item and 20 off the VAT.
            all[2].vat_rows = {line(sells ? sales : purchases, "200", "10")};
            // The keys 20 to 22 only tell the entries apart and are not dates here. The array
            // keeps the unsaved entries, so writing one again after its deletion makes a new entry
            // that was typed last.
            const auto write
                = [&](std::size_t place) { entries[20 + static_cast<int>(place)] = written(all[place]); };
            const auto expect_same = [&] {
                const std::int32_t document = find_record(DBFD::by_number())[DBFD::number];
                // After the note the item is 1000 with 200 of VAT. The 610 that was kept frees 122
                // and leaves 78 waiting. On a purchase 88 - 20 = 68 can be deducted, and 61 in 100
                // of it is 41.48.
                EXPECT_EQ(item_balance(party, "261") + ' ' + waiting(document), "390.00 78.00");
                EXPECT_EQ(owed_for_march(), sells ? "122.00" : "-41.48");
            };
            std::ranges::for_each(order, write);
            expect_same();
            for (const std::size_t place : order) {
                ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entries.at(20 + static_cast<int>(place)).number()).ok());
                write(place);
                expect_same();
            }
            delete_all();
        } while (!HasFailure() && std::ranges::next_permutation(order).found);
    }
}

}
}
