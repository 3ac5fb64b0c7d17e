/*
 * Checks how crea_mv_da_sn turns a stored till receipt into stock movements: goods sold leave with
 * an unload, goods brought back come in with a load. The tests store a receipt through the
 * fixture, pass its internal number to crea_mv_da_sn, then compare stock, the worth of the
 * movements and the last receipt counted as moved. Stock has to be read before the call, since the
 * expected values are differences from it. New movements are found by counting on from the id of
 * movement number 1, so the order of the calls matters.
 */
#include "norvo/sales/receipt_movements.h"

#include "common/errors-warehouse.h"
#include "database/marks.h"
#include "database/records.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/article_lookup.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRS.h"
#include "records/DBSN.h"
#include "records/TBMF.h"
#include "rules/article_code.h"
#include "rules/receipt.h"
#include "rules/stock.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {
namespace {

class ReceiptMovements : public Cards {
protected:
    ReceiptMovements()
        : Cards("counter")
    {
    }

    // euro is what the whole row cost and not one piece: two ZUC at 20 are 20 euro together. Rows
    // that just take money off have no article and quantity 0.
    struct Line {
        rules::ReceiptRowKind kind;
        const char* article;
        int quantity;
        int euro;
    };

    // Returns the internal number of the head, which links the rows and is what crea_mv_da_sn
    // wants; DBSN::number is 12 each time and can't tell two receipts apart. The rows use
    // EXPECT_GT because an ASSERT needs a function that returns nothing.
    static std::int32_t store_receipt(std::initializer_list<Line> lines, const char* customer = "C00002")
    {
        Record<DBSN::Stored> receipt;
        receipt.set(DBSN::number, 12).set(DBSN::date, Kt2ToDate(2026, 3, 12)).set(DBSN::customer, customer);
        const Result number = store_record(receipt, 0);
        for (int row = 0; const Line& line : lines) {
            Record<DBRS::Stored> stored;
            stored.set(DBRS::head, number.code).set(DBRS::row, ++row).set(DBRS::kind, line.kind);
            stored.set(DBRS::article, line.article).set(DBRS::quantity, line.quantity);
            EXPECT_GT(store_record(stored.set(DBRS::value, {0, line.euro}), 0).code, 0);
        }
        return number.code;
    }

    static rules::Dec stock_of(const char* article)
    {
        const rules::Warehouse first = get_magaref_from_code("01");
        return giacenza(find_record(DBMG::by_code(article), first)[DBMG::stock[0]]);
    }

    // Takes the internal number of the movement. Its rows hold the price of one piece, hence the
    // product with the quantity, rounded to the cent.
    static rules::Dec worth(std::int32_t movement)
    {
        rules::Dec sum;
        for (const auto& row : scan(DBRM::by_head(movement)))
            sum = sum + row[DBRM::value_with_vat].euro.times(row[DBRM::fiscal_quantity], 2);
        return sum;
    }
};

}

TEST_F(ReceiptMovements, take_out_what_was_sold_and_bring_back_the_rest)
{
    using enum rules::ReceiptRowKind;
    const rules::Dec cups = stock_of("TAZ"), sugar = stock_of("ZUC");
    const std::int32_t last = find_record(DBMV::by_number(1)).id;
    // The 3 euro come off what was sold before them, 10 + 20 - 3 = 27. MAC comes back at its full
    // 190, and the 5 euro of NESSUNO show up in neither movement, though the call still returns 0.
    const std::int32_t receipt = store_receipt({{sale, "TAZ", 1, 10}, {sale, "ZUC", 2, 20},
        {subtotal_amount_off, "", 0, 3}, {taken_back, "MAC", 1, 190}, {sale, "NESSUNO", 1, 5}});
    EXPECT_EQ(crea_mv_da_sn(receipt), 0);

    const auto unload = find_record(DBMV::by_number(last + 1));
    EXPECT_EQ(unload[DBMV::kind], DBMV::unload);
    EXPECT_EQ(unload[DBMV::causal], "BAN");
    EXPECT_EQ(unload[DBMV::party], "C00002");
    EXPECT_EQ(unload[DBMV::date], Kt2ToDate(2026, 3, 12));
    EXPECT_EQ(worth(unload.id), rules::Dec(27));
    EXPECT_EQ(stock_of("TAZ"), cups - rules::Dec(1));
    EXPECT_EQ(stock_of("ZUC"), sugar - rules::Dec(2));
    const auto load = find_record(DBMV::by_number(last + 2));
    EXPECT_EQ(load[DBMV::kind], DBMV::load);
    EXPECT_EQ(worth(load.id), rules::Dec(190));
    EXPECT_EQ(record_by_id<SYST::Stored>(1)[SYST::last_final_receipt], receipt);
    EXPECT_EQ(article_of_till("taz")[DBMG::MGCD], "TAZ") << "as the till's file may have it";
}

// A third of a euro is 0,33, so plain rounding gives three rows of 9,67, or 29,01. For a total of
// 29 one row has to bear the odd cent.
TEST_F(ReceiptMovements, share_the_discount_of_a_receipt_to_the_cent)
{
    using enum rules::ReceiptRowKind;
    const std::int32_t last = find_record(DBMV::by_number(1)).id;
    const std::int32_t receipt = store_receipt(
        {{sale, "TAZ", 1, 10}, {sale, "ZUC", 1, 10}, {sale, "MAC", 1, 10}, {subtotal_amount_off, "", 0, 1}});
    EXPECT_EQ(crea_mv_da_sn(receipt), 0);
    EXPECT_EQ(worth(last + 1), rules::Dec(29));
}

TEST_F(ReceiptMovements, are_of_the_article_in_use_where_a_deleted_one_has_its_barcode)
{
    company_status().set(SYST::till_code, SYST::till_knows_barcode);
    for (const char* const code : {"MAC", "TAZ"}) {
        auto article = find_record(DBMG::by_code(code));
        // Both cards get barcode 8001, but MAC alone is marked as deleted. The std::string makes
        // this compare texts and not two pointers.
        database::set_mark(article.bytes(), database::Mark::greyed, code == std::string("MAC"));
        ASSERT_GE(store_record(article.set(DBMG::barcode, "8001"), article.id), 0);
    }
    EXPECT_EQ(article_of_till("8001")[DBMG::MGCD], "TAZ");
    EXPECT_TRUE(article_of_till("").missing()) << "others have no barcode";
    Filed<DBMG::Stored> typed;
    EXPECT_EQ(find_sold_article("8001", typed), 0);
    EXPECT_EQ(typed[DBMG::MGCD], "TAZ") << "typed";
}

TEST_F(ReceiptMovements, of_an_associated_article_are_its_masters)
{
    change(DBMG::by_code("ZUC"),
        [](auto& article) { article.set(DBMG::kind, DBMG::associated).set(DBMG::leader, "TAZ"); });
    const rules::Dec cups = stock_of("TAZ");
    EXPECT_EQ(crea_mv_da_sn(store_receipt({{rules::ReceiptRowKind::sale, "ZUC", 2, 20}})), 0);
    EXPECT_EQ(stock_of("TAZ"), cups - rules::Dec(2));
}

// A BAR holds two TAZ and one MAC, so three of them take 6 and 3. The 100 euro don't divide evenly
// over these pieces, and yet nothing may be lost in the sharing.
TEST_F(ReceiptMovements, of_a_kit_are_its_parts_which_share_what_was_paid)
{
    const rules::Dec cups = stock_of("TAZ"), mills = stock_of("MAC");
    const std::int32_t last = find_record(DBMV::by_number(1)).id;
    EXPECT_EQ(crea_mv_da_sn(store_receipt({{rules::ReceiptRowKind::sale, "BAR", 3, 100}})), 0);
    EXPECT_EQ(stock_of("TAZ"), cups - rules::Dec(6));
    EXPECT_EQ(stock_of("MAC"), mills - rules::Dec(3));
    EXPECT_EQ(worth(last + 1), rules::Dec(100));
}

// Both discounts count in the first receipt: 10 + 20 - 5 - 5 = 20. A voided 190 bears no share, 10
// - 1 = 9, nor do goods taken back, whose 5 euro belong to a load of their own.
TEST_F(ReceiptMovements, have_the_whole_receipts_discount_whatever_stands_before_it)
{
    using enum rules::ReceiptRowKind;
    const std::int32_t last = find_record(DBMV::by_number(1)).id;
    const std::int32_t behind_discount = store_receipt({{sale, "TAZ", 1, 10}, {sale, "ZUC", 1, 20},
        {amount_off, "", 0, 5}, {subtotal_amount_off, "", 0, 5}});
    const std::int32_t behind_void = store_receipt({{sale, "TAZ", 1, 10}, {sale, "MAC", 1, 190},
        {void_of_last, "", 0, 190}, {subtotal_amount_off, "", 0, 1}});
    const std::int32_t behind_return
        = store_receipt({{sale, "TAZ", 1, 10}, {taken_back, "ZUC", 1, 5}, {subtotal_amount_off, "", 0, 1}});
    // These calls set the numbers, so last + 1 to last + 3 follow their order. The return stands
    // at the end because it also writes a load, which would shift what comes after.
    EXPECT_EQ(crea_mv_da_sn(behind_discount), 0);
    EXPECT_EQ(crea_mv_da_sn(behind_void), 0);
    EXPECT_EQ(crea_mv_da_sn(behind_return), 0);
    EXPECT_EQ(worth(last + 1), rules::Dec(20));
    EXPECT_EQ(worth(last + 2), rules::Dec(9));
    EXPECT_EQ(worth(last + 3), rules::Dec(9));
}

TEST_F(ReceiptMovements, without_a_known_customer_are_the_tills)
{
    auto codes = record_by_id<TBXF::Stored>(1);
    EXPECT_TRUE((codes.set(TBXF::FXCR, "C00001"), store_record(codes)).ok());
    std::int32_t movement = find_record(DBMV::by_number(1)).id;
    for (const char* customer : {"", "C99999"}) {
        EXPECT_EQ(crea_mv_da_sn(store_receipt({{rules::ReceiptRowKind::sale, "TAZ", 1, 10}}, customer)), 0);
        EXPECT_EQ(find_record(DBMV::by_number(++movement))[DBMV::party], "C00001") << customer;
    }
}

// The void has to find the sale of six. If it struck the first row of TAZ, six cups would leave
// instead of one.
TEST_F(ReceiptMovements, lack_the_sale_that_was_voided_and_not_another_one_of_that_article)
{
    using enum rules::ReceiptRowKind;
    const rules::Dec cups = stock_of("TAZ");
    EXPECT_EQ(crea_mv_da_sn(store_receipt(
                  {{sale, "TAZ", 1, 10}, {sale, "TAZ", 6, 60}, {void_of_article, "TAZ", 6, 60}})),
        0);
    EXPECT_EQ(stock_of("TAZ"), cups - rules::Dec(1));
}

TEST_F(ReceiptMovements, go_by_the_card_of_their_till)
{
    Record<TBMF::Stored> till;
    till.set(TBMF::MFCD, "0007").set(TBMF::MFcf, "C00001").set(TBMF::MFcv, "VEN");
    ASSERT_GT(store_record(till, 0), 0);
    const std::int32_t receipt = store_receipt({{rules::ReceiptRowKind::sale, "TAZ", 1, 10}}, "");
    // The head says till 7 and the card's code is 0007; the two have to meet all the same.
    change(DBSN::by_internal_number(receipt), [](auto& head) { head.set(DBSN::till, 7); });
    const std::int32_t last = find_record(DBMV::by_number(1)).id;
    EXPECT_EQ(crea_mv_da_sn(receipt), 0);
    const auto unload = find_record(DBMV::by_number(last + 1));
    EXPECT_EQ(unload[DBMV::causal], "VEN");
    EXPECT_EQ(unload[DBMV::party], "C00001");
}

TEST_F(ReceiptMovements, of_weighed_goods_follow_their_price_where_they_have_one)
{
    change_settings([](auto status) {
        status.set(SYST::till_normalises_codes).set(SYST::till_code, SYST::till_knows_barcode);
    });
    std::string barcode = "212345000000";
    barcode += ean13cksm(barcode);
    // At a price of 20 the 40 euro paid make 2. At price 0 there is nothing to divide by, and the
    // row's own quantity of 1 counts.
    for (const int price : {20, 0}) {
        change(DBMG::by_code("TAZ"), [&](auto& article) {
            article.set(DBMG::barcode, barcode).set(DBMG::priced_by_weight, true);
            article.set(DBMG::price_with_vat, {0, price});
        });
        const rules::Dec cups = stock_of("TAZ");
        EXPECT_EQ(crea_mv_da_sn(store_receipt({{rules::ReceiptRowKind::sale, "2123450040003", 1, 40}})), 0);
        EXPECT_EQ(stock_of("TAZ"), cups - rules::Dec(price == 0 ? 1 : 2)) << price;
    }
}

TEST_F(ReceiptMovements, leave_stock_cards_that_were_printed_for_good)
{
    auto status = record_by_id<SYST::Stored>(1);
    // The limit is the receipt's own day, which is closed too.
    EXPECT_TRUE((status.set(SYST::movements_final_to, Kt2ToDate(2026, 3, 12)), store_record(status)).ok());
    const rules::Dec cups = stock_of("TAZ");
    const std::int32_t receipt = store_receipt({{rules::ReceiptRowKind::sale, "TAZ", 1, 10}});
    EXPECT_EQ(crea_mv_da_sn(receipt), refusal::movements_final);
    EXPECT_EQ(stock_of("TAZ"), cups);
    EXPECT_EQ(record_by_id<SYST::Stored>(1)[SYST::last_final_receipt], receipt) << "it counts as moved";
}

// With FXRE empty the return can't be moved, and then the unload of the sale must not stay either.
// Unlike the refusal for final movements, this failure leaves last_final_receipt at 0, so the
// receipt doesn't count as moved.
TEST_F(ReceiptMovements, are_whole_or_missing)
{
    using enum rules::ReceiptRowKind;
    EXPECT_GE(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), 0);
    auto codes = record_by_id<TBXF::Stored>(1);
    EXPECT_TRUE((codes.set(TBXF::FXRE, ""), store_record(codes)).ok());
    const rules::Dec cups = stock_of("TAZ");
    const std::int32_t receipt = store_receipt({{sale, "TAZ", 1, 10}, {taken_back, "MAC", 1, 190}});
    EXPECT_LT(crea_mv_da_sn(receipt).code, 0);
    EXPECT_EQ(stock_of("TAZ"), cups);
    EXPECT_EQ(record_by_id<SYST::Stored>(1)[SYST::last_final_receipt], 0);
    EXPECT_EQ(crea_mv_da_sn(receipt + 1), 0);  // there is none
}

}
