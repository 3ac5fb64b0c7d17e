/*
 * Checks how bank branches and the accounts that hang on them keep their coordinates in step.
 * Branches are found by IBAN and get free codes; accounts are typed field by field on a Sheet,
 * which fills in what follows from the branch and refuses an IBAN that does not add up. Later
 * changes to a branch, whether written to the archive directly or saved from its card, must show
 * in its accounts.
 */
#include "norvo/accounting/banks.h"

#include "card_fixture.h"
#include "norvo/trade/letter.h"
#include "records/DBBA.h"
#include "records/DBBZ.h"
#include "records/DBCF.h"

namespace norvo {

using namespace DBBZ;
using namespace DBBZ::FM01;

class Banks : public Cards {
protected:
    Banks() { EXPECT_GT(add_branch({"BPM", "Popolare", "IT", "05428", "11101"}), 0); }
};

TEST_F(Banks, a_branch_is_found_by_the_iban_of_its_accounts)
{
    // Same numbers as HOME, so only the country at the start of the IBAN tells the two apart.
    EXPECT_GT(add_branch({"ABROAD", "Abroad", "SM", "05428", "11102"}), 0);
    EXPECT_GT(add_branch({"HOME", "Home", "IT", "05428", "11102"}), 0);
    const struct {
        const char* iban;
        const char* code;
    } cases[] = {
        {"IT60X0542811101000000123456", "BPM"},
        {"IT60X0542811102000000123456", "HOME"},
        {"SM60X0542811102000000123456", "ABROAD"},
        {"IT60X0542811103000000123456", ""},
        {"IT60X054281110100000012345", ""},
    };
    // The last IBAN is one character short, 26 instead of 27, and finds nothing although its bank
    // and branch exist.
    for (const auto& c : cases)
        EXPECT_EQ(look_for_banca_from_iban(c.iban).value_or(Branch()).code, c.code) << c.iban;
}

TEST_F(Banks, a_used_code_gives_way_to_the_next)
{
    const struct {
        const char* used;
        const char* free;
    } cases[] = {
        {"B00012", "B00013"},
        {"B00019", "B0001:"},
        {"B0001Y", "B0001Z"},
        {"B0001Z", "B0002Z"},
        {"BZZZZZ", ""},
    };
    // The last character goes up by one, and ':' follows '9' in the character set. A final Z stays
    // and the character before it goes up, so B0001Z gives B0002Z. The cases run in this order
    // because each leaves its code in use.
    for (const auto& c : cases) {
        ASSERT_GT(add_branch({c.used, "", "IT", "", ""}), 0);
        EXPECT_EQ(get_first_good_bacd(c.used).value_or(""), c.free) << c.used;
    }
}

TEST_F(Banks, an_account_of_the_company_takes_its_coordinates_from_the_branch)
{
    Sheet account(archive(id("DBBZ")));
    account.card.start_new();
    EXPECT_EQ(account.type(BZCD, "SEDE"), 0);
    EXPECT_EQ(account.type(BZBA, "BPM"), 0);
    EXPECT_EQ(account.text(BZDE), "Popolare");
    EXPECT_EQ(account.type(BZde, "Conto della sede"), 0);
    EXPECT_EQ(account.card.check(), -4031);  // no account yet
    // With the account number all parts are there, so the control letter X appears without being
    // typed.
    EXPECT_EQ(account.type(BZCC, "000000123456"), 0);
    EXPECT_EQ(account.text(BZCI), "X");
    EXPECT_EQ(account.type(BZCH, "60"), 0);
    EXPECT_EQ(account.text(BZBB), "IT60X0542811101000000123456");
    EXPECT_EQ(account.card.check(), 0);
    EXPECT_EQ(account.type(BZCI, "Y"), 0);
    EXPECT_EQ(account.card.check(), -4031);

    EXPECT_EQ(account.type(BZCI, "X"), 0);
    EXPECT_EQ(account.type(BZCH, "06"), 0);
    EXPECT_EQ(account.card.check(), -4031) << "invoices would ask for the money there";
    EXPECT_EQ(account.card.logic->wrong_field, BZCH.id);

    // An unknown branch is refused and the old name stays, while an empty one is accepted and
    // clears it.
    EXPECT_EQ(account.type(BZBA, "NONE"), -2015);
    EXPECT_EQ(account.text(BZDE), "Popolare");
    EXPECT_EQ(account.type(BZBA, ""), 0);
    EXPECT_EQ(account.text(BZDE), "");
}

TEST_F(Banks, an_account_that_is_typed_before_its_bank_is_filled_up_too)
{
    Sheet account(archive(id("DBBZ")));
    account.card.start_new();
    EXPECT_EQ(account.type(BZCC, "123456"), 0);
    EXPECT_EQ(account.type(BZCH, "60"), 0);
    EXPECT_EQ(account.type(BZBA, "BPM"), 0);
    // The short number 123456 is filled up with zeros to twelve digits.
    EXPECT_EQ(account.text(BZBB), "IT60X0542811101000000123456");
    EXPECT_EQ(account.type(BZCD, "SEDE"), 0);
    EXPECT_EQ(account.type(BZde, "Conto della sede"), 0);
    EXPECT_EQ(account.card.check(), 0);
    auto branch = find_record(DBBA::by_code("BPM"));
    // This goes past the open card, whose IBAN still has 11101, so only its check can notice.
    ASSERT_TRUE(store_record(branch.set(DBBA::BACA, "11102"), branch.id).ok());
    EXPECT_EQ(account.card.check(), -4031) << "its branch has other coordinates by now";
}

TEST_F(Banks, an_iban_follows_the_corrected_numbers_of_its_branch)
{
    Record<DBBZ::Stored> account;
    account.set(BZCD, "SEDE").set(BZBA, "BPM").set(BZCC, "000000123456").set(BZCI, "X").set(BZCH, "60");
    ASSERT_GT(store_record(account, 0), 0);
    Record<DBCF::Stored> customer;
    customer.set(DBCF::CFCD, "C00099").set(DBCF::CFCB, "BPM").set(DBCF::CFCC, "000000123456");
    ASSERT_GT(store_record(customer.set(DBCF::CFII, "X"), 0), 0);
    Sheet branch(archive(DBBA::code));
    branch.edit(find_record(DBBA::by_code("BPM")).id);
    EXPECT_EQ(branch.type(DBBA::BACA, "11102"), 0);
    ASSERT_EQ(branch.card.check(), 0);
    ASSERT_TRUE(branch.card.save().ok());
    std::string iban = iban_of("SEDE");
    std::erase(iban, ' ');
    EXPECT_TRUE(rules::is_good_iban(iban)) << iban;
    // Ten characters come before the branch: country, check digits, control letter and bank.
    EXPECT_EQ(iban.substr(10), "11102000000123456");
    EXPECT_EQ(find_record(DBCF::by_code("C00099"))[DBCF::CFII], iban.substr(4, 1));
}

TEST_F(Banks, what_is_granted_and_not_used_is_available)
{
    using rules::Dec;
    Sheet account(archive(id("DBBZ")));
    account.card.start_new();
    const auto set = [&](FieldId field, int lire, int euro) {
        // The value is put in directly, so field_changed has to be called for the available amount
        // to follow: 10,000 less 2,500 gives 7,500.
        LIEUVal(account.fields().value(field)) = {lire, Dec(100 * euro, 2)};
        EXPECT_EQ(account.card.field_changed(field), 0);
    };
    set(BZBC, 19'000'000, 10'000);
    set(BZBU, 5'000'000, 2'500);
    const rules::LireEuro available = account.fields().value(BZSD);
    EXPECT_EQ(available, rules::LireEuro(14'000'000, 7'500));
}

}
