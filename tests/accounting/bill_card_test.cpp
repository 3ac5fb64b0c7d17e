// What the card of a bill proposes while it is typed.
#include "records/DBCF.h"
#include "records/DBEF.h"
#include "tests/accounting/ledger_fixture.h"

using namespace norvo;

namespace {

class BillCards : public Ledger {
protected:
    static constexpr const char* bar = "C00001";
    static constexpr const char* hotel = "C00002";

    BillCards()
    {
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
    sheet.type(DBEF::bank, "B00001");
    sheet.type(DBEF::party, bar);
    EXPECT_EQ(banks(), "B00001/BANCA");
    sheet.type(DBEF::party, hotel);
    sheet.type(DBEF::bank, "B00002");
    sheet.type(DBEF::party, bar);
    EXPECT_EQ(banks(), "B00002/BANCA");
}
