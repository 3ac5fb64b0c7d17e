// Two colleagues take the same, before either has saved.
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "norvo/cards/rows.h"
#include "tests/orders/orders_fixture.h"

using namespace norvo;

namespace {

class TakenTwice : public Orders {
protected:
    // A delivery note that has taken an order, with so much of its first row.
    class Note : public Sheet {
    public:
        explicit Note(std::int32_t order, const Dec& quantity = {}, std::string_view party = {})
            : Sheet(*getnamedarchinfo(DBDF::code))
        {
            card.start_new();
            EXPECT_EQ(type(DBDF::type, "DT"), 0);
            EXPECT_EQ(choose(DBDF::date, march(12)), 0);
            if (!party.empty()) {  // of two orders with one number the party's own is taken
                EXPECT_EQ(type(DBDF::party, party), 0);
            }
            EXPECT_EQ(choose(DBDF::FM01::BOND, order), 0);
            for (Row& row : fields().rows())
                if (quantity.sign() != 0 && row[DBRI::order_row] == 1) {
                    row.set(DBRI::quantity, rules::RowQuantity(quantity));
                    EXPECT_EQ(row.typed(DBRI::quantity), 0);
                }
        }
    };
    static bool accepts(std::int32_t warning)
    {
        EXPECT_EQ(warning, warning::order_taken_meanwhile);
        return true;
    }
};

}

TEST_F(TakenTwice, who_saves_an_orders_goods_second_is_asked_and_keeps_what_he_typed)
{
    Note first(1), second(1);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
    EXPECT_EQ(second.fields().rows().count(), 2);
    EXPECT_EQ(second.card.check(accepts), 0);
    EXPECT_GT(second.card.save(), 0);
}

TEST_F(TakenTwice, what_fits_beside_the_others_part_is_saved_without_a_word)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 20}});
    const std::int32_t number = order.head[DBOR::number];
    Note first(number, 8, hotel), second(number, 12, hotel), third(number, 1, hotel),
        generous(number, 30, hotel);
    EXPECT_EQ(generous.card.check(), 0) << "more than was ordered is nobody else's doing";
    for (Note* note : {&first, &second}) {
        ASSERT_EQ(note->card.check(), 0);
        ASSERT_GT(note->card.save(), 0);
    }
    EXPECT_EQ(third.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, a_colleague_who_comes_between_check_and_save_is_seen_too)
{
    Note first(1), second(1);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_EQ(second.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(second.card.save(), refusal::taken_meanwhile);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, one_deposit_is_deducted_by_one_document)
{
    const auto order = confirmed_order<Selling>(
        hotel, {{"TAZ", 20}}, [](auto& made) { made.head.set(DBOR::down_payment, euro(50)); });
    const std::int32_t number = order.head[DBOR::number];
    Note first(number, 5, hotel), second(number, 5, hotel);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, a_suppliers_order_is_loaded_once)
{
    const auto order = confirmed_order<Buying>(wholesaler, {{"TAZ", 20}});
    const auto take = [&](Sheet& load) {
        load.card.start_new(DBMV::load);
        EXPECT_EQ(load.choose(DBMV::date, march(12)), 0);
        EXPECT_EQ(load.type(DBMV::causal, "ACQ"), 0);
        EXPECT_EQ(load.choose(DBMV::LOAD::MVNO, order.head[DBAQ::number]), 0);
    };
    Sheet first(archive(DBMV::code)), second(archive(DBMV::code));
    take(first);
    take(second);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, who_and_what_a_colleague_deleted_is_refused_at_the_save)
{
    Note note(1);
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCD, "C00099"); });
    EXPECT_EQ(note.card.check(), refusal::not_in_archive);
}

// ---- Numbers

TEST_F(TakenTwice, the_last_delivery_note_gives_its_number_and_date_back)
{
    const auto last = [] { return last_issued("DT"); };
    const Document first = confirmed(draft("DT", 10, bar, {{"TAZ", 1}}));
    const Document second = confirmed(draft("DT", 11, bar, {{"TAZ", 1}}));
    const Document third = confirmed(draft("DT", 12, bar, {{"TAZ", 1}}));
    const std::int32_t number = first.head[DBDF::number];
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, second.number()), 0);
    EXPECT_EQ(last().number, number + 2);
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, third.number()), 0);
    EXPECT_EQ(last().number, number);
    EXPECT_EQ(last().date, march(10));
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, first.number()), 0);
    EXPECT_EQ(last().number, number - 1);
    EXPECT_EQ(last().date, 0);

    Document later = saved(draft("DT", 12, bar, {{"TAZ", 1}}));
    later.head.set(DBDF::date, static_cast<DayNumber>(today() + 1));
    later = saved(later);
    EXPECT_EQ(confirm(later), refusal::date_in_future);

    const Document invoice = confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, invoice.number()), 0);
    EXPECT_EQ(last_issued("FT").number, invoice.head[DBDF::number]) << "the ledger has it";
}
