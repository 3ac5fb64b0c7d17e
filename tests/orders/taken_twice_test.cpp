// Two colleagues take the same, before either has saved.
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "common/orders.h"
#include "norvo/cards/rows.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/document_logic.h"
#include "norvo/trade/lots.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "records/DBMV.h"
#include "tests/orders/orders_fixture.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

// Plays two people at work: several cards are opened on the same order, one is saved, and the
// others have to notice when they are checked or saved. check() without an argument returns the
// code of the first open question; with a callback it puts each question to it and goes on when
// the answer is yes.
class TakenTwice : public Orders {
protected:
    // A delivery note that has taken an order, with so much of its first row.
    class Note : public Sheet {
    public:
        // The note takes the order by the number in its head, whereas insert_row and evaded want
        // the internal number. A quantity of zero leaves all rows as the order gave them; another
        // one is typed into the row that came from the order's row 1, and the others stay whole.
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
                    EXPECT_EQ(Sheet::enter(row, DBRI::quantity, rules::RowQuantity(quantity)), 0);
                }
        }
    };
    // A colleague puts a row for a coffee grinder before all others.
    template <class Side = Selling> static void insert_row(std::int32_t order)
    {
        // The row goes in at position 0, so each older row moves down by one: what was row 1 is
        // row 2 afterwards, while cards opened before still carry the old row number. A failed
        // assertion ends just this helper, not the test that called it.
        OrderOf<Side> changed;
        ASSERT_GE(read_card(order, changed), 0);
        OrderTrade<Side> trade(changed);
        scrivo_riga(trade, trade.insert_row(0), *trade.article("MAC"));
        changed.rows[0].set(Side::ordered, 100);
        aggiorna_sip_dopo_dfsc(trade);
        ASSERT_GT(put_card(changed), 0);
    }
    static Dec evaded(std::int32_t order, std::int32_t row)
    {
        return find_record(DBRO::by_head(order, row))[DBRO::evaded].typed();
    }
    // An answer for check(): says yes, but marks the test as failed if something else than the
    // order is asked about.
    static bool accepts(std::int32_t warning)
    {
        EXPECT_EQ(warning, warning::order_taken_meanwhile);
        return true;
    }
};

}

TEST_F(TakenTwice, who_saves_an_orders_goods_second_is_asked_and_keeps_what_he_typed)
{
    // Both take all 50 and 30 before the first is saved. The second is asked, keeps its 2 rows,
    // and may be saved after a yes.
    Note first(1), second(1);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
    EXPECT_EQ(second.fields().rows().count(), 2);
    EXPECT_EQ(second.card.check(accepts), 0);
    EXPECT_GT(second.card.save(), 0);
}

TEST_F(TakenTwice, rows_that_a_shipment_brought_are_asked_about_too)
{
    const auto order = find_record(DBOR::by_number(1));
    RowSheet shipped(DBDF::code);
    EXPECT_EQ(shipped.choose(DBDF::date, march(12)), 0);
    ShippedRow parcel[] = {{.row = 1, .pieces = 50, .parcel = "", .serials = {}}};
    // The rows come from a parcel here and not from choosing the order, yet the same question has
    // to follow once the colleague has taken all 50.
    ASSERT_EQ(static_cast<DocumentCard&>(shipped.fields()).take_shipment(order, parcel), 0);
    Note colleague(1);
    ASSERT_EQ(colleague.card.check(), 0);
    ASSERT_GT(colleague.card.save(), 0);
    EXPECT_EQ(shipped.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, what_fits_beside_the_others_part_is_saved_without_a_word)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 20}});
    const std::int32_t number = order.head[DBOR::number];
    // All four are opened before one is saved. 8 and 12 add up to the 20 ordered; with the third's
    // 1 it would be 21, and that is asked about.
    Note first(number, 8, hotel), second(number, 12, hotel), third(number, 1, hotel),
        generous(number, 30, hotel);
    EXPECT_EQ(generous.card.check(), 0) << "more than was ordered is nobody else's doing";
    for (Note* note : {&first, &second}) {
        ASSERT_EQ(note->card.check(), 0);
        ASSERT_GT(note->card.save(), 0);
    }
    EXPECT_EQ(third.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, goods_that_an_order_gave_within_the_stock_may_be_sold_meanwhile)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    const std::int32_t number = confirmed_order<Selling>(hotel, {{"MAC", 6}}).head[DBOR::number];
    Note whole(number, {}, hotel), less(number, 1, hotel);
    // The colleague sells 5 of the 6 in stock without touching the order. 1 is left, too little
    // for the note of 6 and enough for the note of 1.
    saved(draft("DT", 12, bar, {{"MAC", 5}}));
    EXPECT_EQ(whole.card.check(), warning::order_taken_meanwhile);
    EXPECT_EQ(less.card.check(), 0);
    EXPECT_EQ(whole.card.check(accepts), 0);
    EXPECT_GT(whole.card.save(), 0);
}

TEST_F(TakenTwice, goods_of_an_order_that_are_to_leave_another_deposit_are_no_colleagues_doing)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    Note note(confirmed_order<Selling>(hotel, {{"MAC", 6}}).head[DBOR::number], {}, hotel);
    EXPECT_EQ(note.type(DBDF::from_deposit, "02"), 0);
    // The goods lie in deposit 01. That 02 lacks them comes from the change of deposit, so the
    // question is about the deposit and not about a colleague.
    EXPECT_EQ(note.card.check(), warning::deposit_lacks_goods);
    EXPECT_EQ(note.type(DBDF::from_deposit, "01"), 0);
    EXPECT_EQ(note.card.check(), 0);
}

TEST_F(TakenTwice, goods_that_come_back_are_asked_about_whichever_sign_a_load_has_them_with)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", -4}}, [](auto& made) {
        made.head.set(DBOR::causal, "RESC").set(DBOR::to_warehouse, "01").set(DBOR::to_deposit, "01");
    });
    Sheet loads[] {Sheet(archive(DBMV::code)), Sheet(archive(DBMV::code)), Sheet(archive(DBMV::code))};
    for (int i = 0; i < 3; ++i) {
        loads[i].card.start_new(DBMV::load);
        EXPECT_EQ(loads[i].choose(DBMV::date, march(12)), 0);
        WantedRow row[] = {{1, -4}};
        ASSERT_EQ(list_2_mov(static_cast<MovementCard&>(loads[i].fields()), order.number(), row), 0);
        Row& cups = loads[i].fields().rows()[1];
        // The order has -4, and a load may show the same return as 4 or as -4. The first is saved
        // with 4 and books -4 on the order; the others, one with each sign, have to be recognised
        // as a second return.
        ASSERT_EQ(Sheet::enter(cups, DBRM::quantity, i == 2 ? -4 : 4), 0);
    }
    ASSERT_EQ(loads[0].card.check(), 0);
    ASSERT_GT(loads[0].card.save(), 0);
    EXPECT_EQ(evaded(order.number(), 1), -4);
    EXPECT_EQ(loads[1].card.check(), warning::order_taken_meanwhile);
    EXPECT_EQ(loads[2].card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, a_colleague_who_comes_between_check_and_save_is_seen_too)
{
    Note first(1), second(1);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_EQ(second.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    // A passed check is no promise: save() looks at the order once more and refuses, and the next
    // check() turns the refusal into a question.
    EXPECT_EQ(second.card.save(), refusal::taken_meanwhile);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, an_orders_row_that_is_delivered_meanwhile_keeps_its_quantity)
{
    RowSheet order(DBOR::code);
    order.edit(1);
    Row& row = order.fields().rows()[2];
    ASSERT_EQ(RowSheet::enter(row, DBRO::price, euro(7)), 0);
    ASSERT_EQ(RowSheet::enter(row, DBRO::quantity, rules::RowQuantity(5)), 0);
    ASSERT_EQ(order.card.check(), 0);
    // The 10 applies to row 1; the 30 packs in row 2 are delivered whole, so the 5 typed in the
    // order falls below what has left.
    Note note(1, 10);
    ASSERT_EQ(note.card.check(), 0);
    ASSERT_GT(note.card.save(), 0);
    EXPECT_EQ(order.card.save(), refusal::row_evaded);
    // Once this check has refused, the quantity is back at 30, which is why the next check passes.
    EXPECT_EQ(order.card.check(), refusal::row_evaded);
    EXPECT_EQ(row[DBRO::quantity].typed(), 30) << "it is shown again as it was ordered";
    EXPECT_EQ(row[DBRO::price].euro, 7) << "and keeps what else was typed";
    EXPECT_EQ(row[DBOR::FM02::ROQV].typed(), 0);
    EXPECT_EQ(order.card.check(), 0);
    EXPECT_GT(order.card.save(), 0);
}

TEST_F(TakenTwice, a_row_inserted_in_the_order_moves_what_a_new_card_takes_of_it)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 10}});
    Note note(order.head[DBOR::number], {}, hotel);
    insert_row(order.number());
    ASSERT_EQ(note.card.check(), 0);
    // The first check followed the cups from row 1 to row 2. A second insertion after it makes
    // that stale again, so the save refuses; the next check finds them in row 3.
    insert_row(order.number());
    EXPECT_EQ(note.card.save(), refusal::taken_meanwhile);
    ASSERT_EQ(note.card.check(), 0);
    ASSERT_GT(note.card.save(), 0);
    EXPECT_EQ(evaded(order.number(), 3), 10);
}

TEST_F(TakenTwice, a_row_inserted_in_the_order_moves_what_is_being_changed_too)
{
    const auto add_two = [](Sheet& sheet, const auto& quantity) {
        ASSERT_GE(sheet.card.edit(), 0);
        Row& cups = sheet.fields().rows()[1];
        ASSERT_EQ(Sheet::enter(cups, quantity, 12), 0);
    };
    const auto save = [](Sheet& sheet) {
        ASSERT_EQ(sheet.card.check(), 0);
        ASSERT_GT(sheet.card.save(), 0);
    };
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 10}});
    Note made(order.head[DBOR::number], {}, hotel);
    save(made);
    Sheet note(archive(DBDF::code));
    ASSERT_GE(note.card.show(all(DBDF::by_internal_number()).back()[DBDF::internal_number]), 0);
    add_two(note, DBRI::quantity);
    // The saved 10 are already booked on the order's row 1, which this makes row 2. Saving the
    // change has to book there: 12 on the cups and 0 on the inserted row.
    insert_row(order.number());
    save(note);
    EXPECT_EQ(evaded(order.number(), 1), 0);
    EXPECT_EQ(evaded(order.number(), 2), 12);

    const auto purchase = confirmed_order<Buying>(wholesaler, {{"TAZ", 10}});
    Sheet load(archive(DBMV::code));
    load.card.start_new(DBMV::load);
    EXPECT_EQ(load.choose(DBMV::date, march(12)), 0);
    EXPECT_EQ(load.type(DBMV::causal, "ACQ"), 0);
    EXPECT_EQ(load.choose(DBMV::LOAD::MVNO, purchase.head[DBAQ::number]), 0);
    ASSERT_EQ(load.card.check(), 0);
    ASSERT_GE(load.card.show(load.card.save()), 0);
    add_two(load, DBRM::RMQT);
    insert_row<Buying>(purchase.number());
    save(load);
    EXPECT_EQ(find_record(DBRA::by_head(purchase.number(), 1))[DBRA::evaded].typed(), 0);
    EXPECT_EQ(find_record(DBRA::by_head(purchase.number(), 2))[DBRA::evaded].typed(), 12);
}

TEST_F(TakenTwice, a_row_inserted_in_the_order_moves_a_draft_whose_confirmation_is_asked)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 10}});
    Document invoice = draft("FT", 12, hotel, {{"TAZ", 10}});
    invoice.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
    invoice = saved(invoice);
    // The callback runs while the confirmation is being asked, so the row moves after the draft
    // was saved with row 1. The 10 have to end up on row 2.
    ASSERT_EQ(confirm(invoice, [&] { insert_row(order.number()); }), newly_confirmed);
    EXPECT_EQ(evaded(order.number(), 2), 10);
}

TEST_F(TakenTwice, the_lots_of_an_open_note_stay_when_a_colleague_changes_its_order)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads); });
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::has_lots, true); });
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", 2}});
    Document note = draft("DT", 12, hotel, {{"TAZ", 2}});
    note.rows[0].set(DBRI::order, order.number()).set(DBRI::order_row, 1);
    note = saved(note);
    const auto movement = find_record(DBMV::by_document(note.number()));
    const RowWithLots row {1, "TAZ", {{0, "L1", 2}}};
    ASSERT_GE(manage_mv2lotti(movement, {&row, 1}), 0);

    Sheet sheet(archive(DBDF::code));
    sheet.edit(note.number());
    // The note still points at row 1 of the order, now the grinder's. Saving it again has to cope
    // with that without losing the lot given to the movement: 2 pieces of L1 stay on its row 1.
    insert_row(order.number());
    ASSERT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.card.save(), 0);
    std::map<int, Lots> lots;
    ASSERT_GE(lotti2dds(movement.id, lots), 0);
    EXPECT_EQ(quantity_of(lots[1]), 2);
}

TEST_F(TakenTwice, one_deposit_is_deducted_by_one_document)
{
    const auto order = confirmed_order<Selling>(
        hotel, {{"TAZ", 20}}, [](auto& made) { made.head.set(DBOR::down_payment, euro(50)); });
    const std::int32_t number = order.head[DBOR::number];
    Note first(number, 5, hotel), second(number, 5, hotel);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    // 5 and 5 fit well within 20, so the goods raise no question; it is the 50 paid in advance,
    // which the first note has deducted already.
    EXPECT_EQ(second.card.check(), warning::payments_changed_meanwhile);
}

TEST_F(TakenTwice, what_comes_back_is_taken_off_once)
{
    const auto order = confirmed_order<Selling>(hotel, {{"TAZ", -4}});
    Note first(order.head[DBOR::number], {}, hotel), second(order.head[DBOR::number], {}, hotel);
    ASSERT_EQ(first.card.check(), 0);
    ASSERT_GT(first.card.save(), 0);
    EXPECT_EQ(evaded(order.number(), 1), -4);
    EXPECT_EQ(second.card.check(), warning::order_taken_meanwhile);
}

TEST_F(TakenTwice, what_a_colleague_takes_out_of_the_order_is_no_longer_given_back_unasked)
{
    const auto order = confirmed_order<Selling>(hotel, {{"MAC", -3}, {"TAZ", 5}});
    Note note(order.head[DBOR::number], {}, hotel);
    ASSERT_EQ(note.type(DBDF::type, "NC"), 0);
    note.fields().rows().remove(note.fields().rows()[2]);
    ASSERT_EQ(note.card.check(), 0);
    OrderOf<Selling> changed;
    ASSERT_GE(read_card(order.number(), changed), 0);
    // With the return gone, TAZ moves up to row 1, the number the note has for MAC. The note is
    // saved after a yes, but its -3 must not be booked there, so row 1 stays at 0.
    changed.rows.erase(changed.rows.begin());
    ASSERT_GT(put_card(changed), 0);
    EXPECT_EQ(note.card.check(), warning::order_taken_meanwhile);
    EXPECT_EQ(note.card.check(accepts), 0);
    ASSERT_GT(note.card.save(), 0);
    EXPECT_EQ(evaded(order.number(), 1), 0);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(TakenTwice, what_a_colleague_takes_out_of_the_order_is_asked_about_also_beside_a_return)
{
    // -3 and 3 add up to nothing, so a look at the sum of the lost rows would miss both. Each has
    // to be asked about by itself.
    const std::vector<Sold> goods {{"MAC", -3}, {"TAZ", 3}, {"ZUC", 1}};
    const auto asks_about_two_rows = [](Sheet& sheet, auto order) {
        order.rows.erase(order.rows.begin(), order.rows.begin() + 2);
        ASSERT_GT(put_card(order), 0);
        Rows& rows = sheet.fields().rows();
        for (int left = 0; left < 2; ++left) {
            EXPECT_EQ(sheet.card.check(), warning::order_taken_meanwhile);
            rows.remove(rows[1]);
        }
        ASSERT_EQ(sheet.card.check(), 0);
        ASSERT_GT(sheet.card.save(), 0);
    };
    const auto order = confirmed_order<Selling>(hotel, goods);
    Note note(order.head[DBOR::number], {}, hotel);
    asks_about_two_rows(note, order);

    const auto purchase = confirmed_order<Buying>(wholesaler, goods);
    Sheet load(archive(DBMV::code));
    load.card.start_new(DBMV::load);
    EXPECT_EQ(load.choose(DBMV::date, march(12)), 0);
    EXPECT_EQ(load.type(DBMV::causal, "ACQ"), 0);
    EXPECT_EQ(load.choose(DBMV::LOAD::MVNO, purchase.head[DBAQ::number]), 0);
    asks_about_two_rows(load, purchase);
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

    // A row with a quantity but no article brings a second question. The taken order is asked
    // about first, and the load is saved when both are accepted.
    Row& gap = second.fields().rows().add();
    gap.set(DBRM::quantity, rules::RowQuantity(7));
    EXPECT_EQ(gap.typed(DBRM::quantity), 0);
    std::vector<std::int32_t> asked;
    EXPECT_EQ(second.card.check([&](std::int32_t warning) { return asked.push_back(warning), true; }), 0);
    EXPECT_EQ(asked, (std::vector {warning::order_taken_meanwhile, warning::quantity_without_article}));
    EXPECT_GT(second.card.save(), 0);
}

TEST_F(TakenTwice, who_and_what_a_colleague_deleted_is_refused_at_the_save)
{
    Note note(1);
    // A new code has the effect of a deletion for the open card: the code it holds is no longer
    // found.
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFCD, "C00099"); });
    EXPECT_EQ(note.card.check(), refusal::not_in_archive);

    OrderSheet<Selling> order(hotel);
    order.order("TAZ", 1);
    ASSERT_EQ(order.card.check(), 0);
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::MGCD, "OLD"); });
    EXPECT_EQ(order.card.check(), refusal::not_in_archive);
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
    // Deleting from the middle leaves a gap and the last number as it is.
    EXPECT_EQ(last().number, number + 2);
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, third.number()), 0);
    // The last number now goes back by two, to the highest note still there, and takes its date of
    // 10 March; the gap is skipped.
    EXPECT_EQ(last().number, number);
    EXPECT_EQ(last().date, march(10));
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, first.number()), 0);
    // With none of the three left the last number stands one below the first, without a date.
    EXPECT_EQ(last().number, number - 1);
    EXPECT_EQ(last().date, 0);

    Document later = saved(draft("DT", 12, bar, {{"TAZ", 1}}));
    // The date is changed on a saved draft, which may carry tomorrow's date; it is the
    // confirmation that refuses it.
    later.head.set(DBDF::date, static_cast<DayNumber>(today() + 1));
    later = saved(later);
    EXPECT_EQ(confirm(later), refusal::date_in_future);

    const Document invoice = confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, invoice.number()), 0);
    EXPECT_EQ(last_issued("FT").number, invoice.head[DBDF::number]) << "the ledger has it";
}
