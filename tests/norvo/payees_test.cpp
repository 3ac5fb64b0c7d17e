#include "norvo/accounting/fees/payees.h"

#include "card_fixture.h"
#include "norvo/accounting/customers.h"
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
    EXPECT_EQ(create_perci_from_cf(supplier.fields()), -2146);

    Sheet payee(archive(id("DBPE")));
    ASSERT_EQ(payee.card.show(1), 0);
    EXPECT_EQ(payee.text(PECD), "P00012");
    EXPECT_EQ(payee.text(PECX), "F00012");
    EXPECT_EQ(payee.text(PECO), "Studio Rossi");
    EXPECT_EQ(payee.text(PETE), "051 123456, e di sera 051 6543");

    supplier.card.start_new();
    EXPECT_EQ(supplier.type(DBCF::CFCD, "C00001"), 0);
    EXPECT_EQ(supplier.type(DBCF::CFDE, "Bar Sport"), 0);
    ASSERT_GT(supplier.card.save(), 0);
    payee.card.start_new();
    EXPECT_EQ(payee.number(PECI), 9);
    EXPECT_EQ(payee.type(PECD, "F00012"), -2199);
    EXPECT_EQ(payee.type(PECD, "P00012"), -2017);
    EXPECT_EQ(payee.type(PECX, "C00001"), -2145);
    EXPECT_EQ(payee.type(PECX, "F00012"), 0);
    EXPECT_EQ(payee.text(PECO), "Studio Rossi");
    EXPECT_EQ(payee.type(PECX, ""), 0);
    EXPECT_EQ(payee.text(PECO), "");
}

}
