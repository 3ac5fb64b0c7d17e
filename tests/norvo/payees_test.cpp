/*
 * Checks how payees come out of suppliers: one by one, by import, and from a list of their own.
 * Supplier F00012 gives payee P00012; the payee names its supplier in PECX, and the supplier names
 * its payee in CFPX. The first test types on sheets and reads what the fields answer. The second
 * stores records, imports over them in a checking and then a writing pass, and reads CFPX to see
 * which payee each supplier ended up with.
 */
#include "norvo/accounting/fees/payees.h"

#include "card_fixture.h"
#include "common/errors-accounting.h"
#include "norvo/accounting/customers.h"
#include "norvo/cards/card_import.h"
#include "records/DBCF.h"
#include "records/DBPE.h"

namespace norvo {

using namespace DBPE;

using Payees = Cards;

TEST_F(Payees, a_supplier_gives_his_payee_what_he_has)
{
    Sheet supplier(archive(id("DBCF")));
    supplier.card.start_new();
    EXPECT_EQ(supplier.type(DBCF::CFCD, "F00012"), 0);
    EXPECT_EQ(supplier.type(DBCF::CFDE, "Studio Rossi"), 0);
    EXPECT_EQ(supplier.type(DBCF::CFte, "051 123456, e di sera 051 654321"), 0);
    ASSERT_EQ(supplier.card.check(), 0);
    ASSERT_GT(supplier.card.save(), 0);
    EXPECT_EQ(create_perci_from_cf(supplier.fields()), 0);
    // The first call has made P00012, so the second is refused instead of making another.
    EXPECT_EQ(create_perci_from_cf(supplier.fields()), -2146);

    Sheet payee(archive(id("DBPE")));
    ASSERT_EQ(payee.card.show(1), 0);
    EXPECT_EQ(payee.text(PECD), "P00012");
    EXPECT_EQ(payee.text(PECX), "F00012");
    EXPECT_EQ(payee.text(PECO), "Studio Rossi");
    // The supplier's 32 characters are cut to the 30 that a payee keeps, which costs the last two
    // digits.
    EXPECT_EQ(payee.text(PETE), "051 123456, e di sera 051 6543");

    supplier.card.start_new();
    EXPECT_EQ(supplier.type(DBCF::CFCD, "C00001"), 0);
    EXPECT_EQ(supplier.type(DBCF::CFDE, "Bar Sport"), 0);
    ASSERT_GT(supplier.card.save(), 0);
    payee.card.start_new();
    EXPECT_EQ(payee.number(PECI), 9);
    // A payee's code may not be a supplier's, nor one that is taken, and PECX accepts a supplier
    // but no customer.
    EXPECT_EQ(payee.type(PECD, "F00012"), -2199);
    EXPECT_EQ(payee.type(PECD, "P00012"), -2017);
    EXPECT_EQ(payee.type(PECX, "C00001"), -2145);
    EXPECT_EQ(payee.type(PECX, "F00012"), 0);
    EXPECT_EQ(payee.text(PECO), "Studio Rossi");
    EXPECT_EQ(payee.type(PECX, ""), 0);
    EXPECT_EQ(payee.text(PECO), "");
}

// Nobody would notice that nothing is withheld from them.
TEST_F(Payees, suppliers_that_are_imported_as_payees_are_those)
{
    // These payees name no supplier. P00043 therefore blocks the new F00043, while F00045, already
    // marked as a payee, is imported without needing P00045.
    Record<DBPE::Stored> other;
    for (const char* taken : {"P00043", "P00045"})
        ASSERT_TRUE(store_record(other.set(PECD, taken).set(PECO, "Neri"), 0).ok());
    Record<DBCF::Stored> known;
    ASSERT_TRUE(store_record(known.set(DBCF::CFCD, "F00044").set(DBCF::CFPE, false), 0).ok());
    ASSERT_TRUE(store_record(known.set(DBCF::CFCD, "F00045").set(DBCF::CFPE, true), 0).ok());
    // Both passes must give the same answers, but only the second may leave P00041 behind.
    for (const Writing pass : {Writing::check, Writing::commit}) {
        CardImport parties(archive(DBCF::code), {}, pass);
        const auto take = [&](const char* code) {
            parties.take(DBCF::by_code(code), code, [&](OpenCard& card) {
                return parties.type(card,
                    {value_of(DBCF::CFCD, code), value_of(DBCF::CFDE, "Ing. Galli"),
                        value_of(DBCF::CFPE, true)});
            });
            return parties.reason;
        };
        for (const char* good : {"F00041", "C00042", "F00044", "F00045"})
            EXPECT_EQ(take(good), 0) << good;
        EXPECT_EQ(take("F00043"), refusal::payee_exists) << "who may be somebody else";
        EXPECT_TRUE(parties.end().ok());
        EXPECT_EQ(has_record(DBPE::by_code("P00041")), pass == Writing::commit);
    }
    EXPECT_EQ(find_record(DBCF::by_code("F00041"))[DBCF::CFPX], "P00041");
    EXPECT_EQ(find_record(DBCF::by_code("F00044"))[DBCF::CFPX], "P00044");
    EXPECT_FALSE(has_record(DBPE::by_code("P00042"))) << "a customer";
    EXPECT_EQ(find_record(DBCF::by_code("F00045"))[DBCF::CFPX], "") << "saved without one before";

    // The list of payees comes later, with codes of its own.
    Record<DBPE::Stored> listed;
    // P00100 has a PECR and takes the place of P00041, which the import made. P00101 has one too,
    // but finds P00100 there and does not replace it.
    listed.set(DBPE::PECX, "F00041").set(DBPE::PECR, "A");
    for (const char* code : {"P00100", "P00101"})
        ASSERT_GT(add_card(listed.set(DBPE::PECD, code)), 0);
    EXPECT_EQ(find_record(DBCF::by_code("F00041"))[DBCF::CFPX], "P00100") << "who has a reason stays";
}

}
