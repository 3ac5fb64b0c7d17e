#include "common/errors-warehouse.h"
#include "norvo/warehouse/prints/inventory.h"
#include "rules/stock_count.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

class PhysicalInventory : public WarehousePrints {
protected:
    PhysicalInventory()
    {
        wanted.kind = INFI::Kind::differences;
        wanted.adjusts = true;
        wanted.date = day(30);
    }

    static void count(std::string_view code, rules::Deposits deposits, const Dec& counted)
    {
        auto found = find_record(DBMG::by_code(code));
        note_count(found[rules::live_stock(rules::StockYear::current)], deposits, counted);
        ASSERT_GE(store_record(found), 0);
    }
    static Dec held(std::string_view code, std::string_view deposit)
    {
        return stock(code)[DBMG::Stock::in_deposit[get_offset_from_code_deposito(deposit)]];
    }
    // The causal of each, and how many rows it has.
    static std::string corrections()
    {
        std::string all;
        for (const auto& head : scan(DBMV::by_date(day(30)))) {
            StockMovement whole;
            EXPECT_GE(read_card(head.id, whole), 0);
            all += head[DBMV::causal] + " " + std::to_string(whole.rows.size()) + ";";
        }
        return all;
    }

    INFI::Options wanted;
};

TEST_F(PhysicalInventory, a_shortage_leaves_the_deposit_that_was_counted_and_only_once)
{
    add_article("A");
    post("ACQ", 1, {{"A", 14, 2}});
    post("VIS", 2, {{"A", 10, 2}}, "01/01", "01/05");
    count("A", {4, 5}, 8);
    auto spoiled = find_record(DBMG::by_code("A"));
    spoiled[DBMG::stock[0]].set(DBMG::Stock::purchased, 7);
    ASSERT_GE(store_record(spoiled), 0);
    ASSERT_EQ(verifica_giacenze({.corrects = true}), 1);

    wanted.deposits = INFI::Deposits::one;
    wanted.deposit = "05";
    print<InventoryPanel>(wanted);
    EXPECT_TRUE(has({"A", "10,00", "8,00", "-2,00"}));
    EXPECT_EQ(std::tuple(held("A", "01"), held("A", "05")), std::tuple(Dec(4), Dec(8)));
    print<InventoryPanel>(wanted);
    EXPECT_FALSE(has({"A"}));
    EXPECT_EQ(corrections(), "RETS 1;");
}

TEST_F(PhysicalInventory, the_goods_of_others_are_corrected_by_causals_of_their_own)
{
    add_article("A");
    add_article("B");
    post("ACQ", 1, {{"A", 3, 2}});
    post("TERE", 1, {{"A", 10}, {"B", 10}}, "01/50", "01/50");
    count("A", {30, 31}, 99);
    count("A", rules::deposits_of_others, 12);
    count("B", rules::deposits_of_others, 9);
    wanted.deposits = INFI::Deposits::of_others;
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "TERE 1;TERU 1;");
    EXPECT_EQ(
        std::tuple(held("A", "50"), held("B", "50"), held("A", "01")), std::tuple(Dec(12), Dec(9), Dec(3)));
}

TEST_F(PhysicalInventory, corrections_follow_the_definitive_cards_and_fill_movements_of_fifty_rows)
{
    for (int code = 100; code < 220; ++code) {
        add_article(std::to_string(code));
        count(std::to_string(code), rules::own_deposits, 1);
    }
    add_article("SHORT");
    post("ACQ", 1, {{"SHORT", 1, 2}});

    make_final(30);
    InventoryPanel panel;
    panel.options = wanted;
    EXPECT_EQ(panel.refusal().code, warning::inventory_before_final);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "");

    make_final(29);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "RETC 50;RETC 50;RETC 20;RETS 1;");
    EXPECT_EQ(verifica_giacenze({}), 0);
}

}
