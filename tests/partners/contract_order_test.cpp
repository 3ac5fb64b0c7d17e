/*
 * Stores orders drafted under differing contract terms and checks the heads that come back. The
 * fixture sets the counter of type OC and the hotel's card, order() gives one filled draft, and
 * written() files it with the terms under test, then reads the head by the internal number
 * returned. The tests therefore vary the terms far more than the draft. The counter is shared by
 * the orders of one test, so their sequence matters.
 */
#include "common/documents.h"
#include "common/partners.h"
#include "norvo/partners/contract_order.h"
#include "norvo/partners/journal.h"
#include "norvo/partners/references.h"
#include "records/TBPG.h"
#include "records/TBVE.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

using Number = CustomerOrderDraft::Number;

class ContractOrders : public Sales {
protected:
    ContractOrders()
    {
        // With the counter at 41, the first order that draws on it gets 42.
        change(TBTD::by_code("OC"), [](auto& type) { type.set(TBTD::TDu1, 41); });
        change(DBCF::by_code(hotel), [](auto& card) {
            // Sixty characters here are enough to overflow the remark once reference and contact
            // stand before them.
            card.set(DBCF::CFRI, "RIF-7")
                .set(DBCF::CF1b, "Sig.ra Neri")
                .set(DBCF::CFte, std::string(60, 'x'));
            card.set(DBCF::CFin, "Via Mare 1");
        });
    }

    static ContractOrder order()
    {
        // The second row is text alone: it has neither quantity nor price and carries the
        // customer's reference and position.
        return {.customer = std::string(bar),
            .type = "OC",
            .date = march(19),
            .destination = std::string(hotel),
            .reference = "4500012345",
            .delivery = march(25),
            .installation = march(27),
            .purchase = 77,
            .rows = {{"TAZ", "", 3, euro(20)}, {"#", create_xmlpos_string("4500012345", "00010"), {}, {}}},
            .obsolete_quantity = 3,
            .number = 4711};
    }
    static Record<DBOR::Stored> written(const ContractTerms& terms)
    {
        // A positive result is the internal number, a different thing from the order number the
        // tests compare. ASSERT_GT can't stand here, because it needs a function that returns
        // void.
        const Result number = genera_dbor_from_rowlist(order(), terms);
        EXPECT_GT(number, 0);
        return find_record(DBOR::by_internal_number(number.code));
    }
    static std::int32_t last_number() { return find_record(TBTD::by_code("OC"))[TBTD::TDu1]; }
};

}

TEST_F(ContractOrders, are_numbered_as_the_contract_wants)
{
    const struct {
        Number wanted;
        std::int32_t number;
        bool confirmed;
        std::int32_t last;
    } cases[] = {
        {Number::at_confirmation, 0, false, 41},
        {Number::next, 42, true, 42},
        {Number::given, 4711, true, 42},
    };
    // The cases build on each other: the first leaves the counter at 41, the second moves it to
    // 42, and the third stores the draft's 4711 without touching it.
    for (const auto& c : cases) {
        const auto head = written({.tag = "MELTRO", .number = c.wanted});
        EXPECT_EQ(head[DBOR::number], c.number);
        EXPECT_EQ(head[DBOR::confirmed], c.confirmed) << c.number;
        EXPECT_EQ(last_number(), c.last) << c.number;
    }
    // Without a number in the draft, Number::given falls back on the counter, which goes from 42
    // to 43.
    ContractOrder unnumbered = order();
    unnumbered.number = 0;
    const Result next = genera_dbor_from_rowlist(unnumbered, {.tag = "MELTRO", .number = Number::given});
    EXPECT_EQ(find_record(DBOR::by_internal_number(next.code))[DBOR::number], 43);
}

TEST_F(ContractOrders, have_the_terms_of_their_contract)
{
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFsp, true); });
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPSC, "2"); });
    fixed_codes().set(TBXF::bank_receipt_charge, euro(3));
    const auto usual = written({.tag = "VRT2009"});
    // Terms that name no payment leave the usual conditions in force: the collection charge is 6,
    // twice the 3 set above, and the discount is "2".
    EXPECT_EQ(
        std::pair(usual[DBOR::collection].euro, usual[DBOR::discount]), std::pair(Dec(6), std::string("2")));
    auto head = written({.tag = "XEROX",
        .evasion_type = "51",
        .payment = "BB",
        .carriage = "FRANCO",
        .carrier = "BRT",
        .installs = true,
        .contact = ContractTerms::Contact::in_one_remark});
    EXPECT_EQ(head[DBOR::weight], "XEROX");
    EXPECT_EQ(head[DBOR::payment], "BB");
    // The contract's own payment drops both the charge and the discount seen on the usual order.
    EXPECT_EQ(std::pair(head[DBOR::collection].euro, head[DBOR::discount]), std::pair(Dec(), std::string()));
    EXPECT_EQ(head[DBOR::delivery_text], "FRANCO");
    EXPECT_EQ(head[DBOR::destination_address], "Via Mare 1");
    EXPECT_EQ(head[DBOR::installation_date], march(27));
    EXPECT_EQ(head[DBOR::obsolete_quantity], 3);
    // Reference, '#' and contact take 17 characters, so 43 of the x's fit before the remark is cut
    // at 60.
    EXPECT_EQ(head[DBOR::remarks], ("RIF-7#Sig.ra Neri" + std::string(60, 'x')).substr(0, 60));

    LinkedOrders linked;
    ASSERT_EQ(linked.read(), 0);
    Filed<DBOR::Stored> found;
    // Both orders were written from the same draft with purchase 77; the later one is expected
    // back. No order has 78, which gives 0.
    EXPECT_EQ(linked.get_ordata_from_orf2(77, found), 1);
    EXPECT_EQ(found[DBOR::internal_number], head[DBOR::internal_number]);
    EXPECT_EQ(linked.get_ordata_from_orf2(78, found), 0);
}

TEST_F(ContractOrders, leave_with_the_contracts_carrier_alone)
{
    ASSERT_GT(store_record(Record<TBVE::Stored>()
                               .set(TBVE::VECD, "CE")
                               .set(TBVE::VEDE, "Corriere Espresso")
                               .set(TBVE::VEin, "Via Porto 3"),
                  0),
        0);
    change(DBCF::by_code(bar), [](auto& card) { card.set(DBCF::CFve, "CE"); });
    // Terms without a carrier leave the one on the customer's card in place.
    EXPECT_EQ(written({})[DBOR::carrier], "CE");
    // A carrier named by the contract goes in as text and the code stays empty, so the card's "CE"
    // must not appear beside it.
    const auto head = written({.carrier = "BRT"});
    EXPECT_EQ(head[DBOR::carrier_text], "BRT");
    EXPECT_EQ(head[DBOR::carrier], "");
}

TEST_F(ContractOrders, name_what_is_missing)
{
    // No card is set up for this destination, and the refusal comes back in place of an internal
    // number.
    ContractOrder unknown = order();
    unknown.destination = "C99999";
    EXPECT_EQ(genera_dbor_from_rowlist(unknown, {}), refusal::order_without_place);

    change(DBCF::by_code("F00004"), [](auto& card) { card.set(DBCF::CFva, "US"); });
    EXPECT_EQ(
        genera_dbaq_from_rowlist(
            {.supplier = "F00004", .type = "OF", .date = march(19), .rows = {{"TAZ", "", 3, euro(20)}}}),
        refusal::currency_without_rate);

    PartnerJournal journal("");
    print_kpz_error_line(journal, -2014, "C99999");
    EXPECT_EQ(journal.lines().front(), "--------> ERRORE -2014 - C99999");
    // The reference is cut from eleven characters to ten, and the position is padded to five.
    EXPECT_EQ(create_xmlpos_string("12345678901", "10"), "XML 1234567890 POS: 10   ");
}

}
