// What the card of a bill proposes while it is typed.
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "norvo/cards/rows.h"
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "tests/accounting/ledger_fixture.h"

using namespace norvo;

namespace {

// Each test starts on a new, empty bill and reads the two banks after each customer it types.
class BillCards : public Ledger {
protected:
    static constexpr const char* bar = "C00001";
    static constexpr const char* hotel = "C00002";

    BillCards()
    {
        // Gives the second customer another bank and no bank of ours, so that its proposal,
        // "B00001/", differs from the first one's in both halves.
        change(
            DBCF::by_code(hotel), [](auto& party) { party.set(DBCF::CFCB, "B00001").set(DBCF::CFbz, ""); });
        sheet.card.start_new();
    }
    std::string banks() { return sheet.text(DBEF::bank) + "/" + sheet.text(DBEF::our_bank); }

    Sheet sheet {archive(DBEF::code)};
};

}

TEST_F(BillCards, take_the_banks_of_the_customer_who_is_typed_last)
{
    // An empty proposal has to replace a filled one too: BANCA goes when hotel is typed. In the
    // copy the banks came from the copied bill, and they still give way to those of the new
    // customer.
    sheet.type(DBEF::party, bar);
    EXPECT_EQ(banks(), "B00002/BANCA");
    sheet.type(DBEF::party, hotel);
    EXPECT_EQ(banks(), "B00001/") << "corrected";
    sheet.type(DBEF::party, bar);
    sheet.card.start_copy();
    sheet.type(DBEF::party, hotel);
    EXPECT_EQ(banks(), "B00001/") << "copied";
}

TEST_F(BillCards, keep_a_bank_that_was_typed)
{
    // The bank is typed before there is a customer. It stays B00001 where bar would propose
    // B00002, while our bank, which nobody typed, is still filled with BANCA.
    sheet.type(DBEF::bank, "B00001");
    sheet.type(DBEF::party, bar);
    EXPECT_EQ(banks(), "B00001/BANCA");
    sheet.type(DBEF::party, hotel);
    sheet.type(DBEF::bank, "B00002");
    sheet.type(DBEF::party, bar);
    EXPECT_EQ(banks(), "B00002/BANCA");
}

TEST_F(BillCards, keep_their_banks_when_another_customer_is_refused)
{
    // The bill is made a direct debit, which bar allows and hotel does not. That gives two
    // refusals: one for a code that does not exist, one for a customer that exists but does not
    // fit.
    change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFrd, true); });
    change(DBCF::by_code(hotel), [](auto& party) { party.set(DBCF::CFrd, false); });
    sheet.type(DBEF::party, bar);
    ASSERT_EQ(sheet.choose(DBEF::kind, DBEF::direct_debit), 0);
    for (const auto& [other, why] :
        {std::pair("C00099", refusal::not_in_table), std::pair(hotel, refusal::no_direct_debit)}) {
        EXPECT_EQ(sheet.type(DBEF::party, other), why);
        // The party is put back with set and not typed again, so the banks read next are those
        // that the refusal left.
        sheet.fields().set(DBEF::party, bar);  // by Ctrl+Z
        EXPECT_EQ(banks(), "B00002/BANCA") << other;
    }
}

// Nobody typed the first one.
TEST_F(BillCards, collect_a_corrected_total_unless_another_instalment_was_typed)
{
    using namespace DBEF::FM02;
    Row& row = sheet.fields().rows_of(EFIX).add();
    // Types a total into the row and answers the instalment that stands there afterwards.
    const auto instalment_after = [&](std::string_view total) {
        EXPECT_EQ(Sheet::enter(row, EFTX, rules::in_both(euro(total))), 0);
        return shown(row[EFIX].euro);
    };
    EXPECT_EQ(instalment_after("1000"), "1000.00");
    EXPECT_EQ(instalment_after("1200"), "1200.00");
    // From here the instalment is a typed one: a total of 1300 leaves it at 400, while 1200 had
    // still turned 1000 into 1200.
    EXPECT_EQ(Sheet::enter(row, EFIX, rules::in_both(euro("400"))), 0);
    EXPECT_EQ(instalment_after("1300"), "400.00");
}

TEST_F(BillCards, are_in_no_banks_list_when_they_are_copied)
{
    sheet.type(DBEF::party, bar);
    sheet.fields().set(DBEF::list_number, 7);
    for (const auto& day : {DBEF::list_date, DBEF::available_on, DBEF::registered_on})
        sheet.fields().set(day, march(15));
    sheet.card.start_copy();
    // The number and the dates are fields of different types, so each is turned into a FieldId to
    // stand in one list.
    for (const FieldId field : {FieldId(DBEF::list_number), FieldId(DBEF::list_date),
             FieldId(DBEF::available_on), FieldId(DBEF::registered_on)})
        EXPECT_TRUE(sheet.fields().blank(field));
}
