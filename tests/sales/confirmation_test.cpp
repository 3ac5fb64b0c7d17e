#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBDR.h"
#include "records/DBEF.h"
#include "records/DBRH.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBMA.h"
#include "records/TBVA.h"
#include "tests/sales/sales_fixture.h"

#include <future>

using namespace norvo;

TEST_F(Sales, bills_follow_the_due_dates_and_are_joined_up_to_thirty_documents)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    for (int i = 0; i < 31; ++i)
        confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    const auto bills = all(DBEF::by_number());
    ASSERT_EQ(bills.size(), 4u);
    EXPECT_EQ(bills[0][DBEF::due], day_number(2026, 4, 30));
    EXPECT_EQ(bills[0][DBEF::amount].euro, "411,90"_d);
    EXPECT_EQ(bills[1][DBEF::amount].euro, "411,60"_d);
    EXPECT_EQ(bills[2][DBEF::document[0]][DBEF::Document::reference], "31");
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2].euro, "850,95"_d);
}

TEST_F(Sales, two_workstations_take_no_number_twice_and_none_for_an_earlier_date)
{
    Document later = saved(draft("FT", 20, hotel, {{"TAZ", 1}}));
    Document earlier = saved(draft("FT", 19, hotel, {{"TAZ", 1}}));
    Document debit = saved(draft("ND", 20, hotel, {{"TAZ", 1}}));
    EXPECT_EQ(earlier.head[DBDF::number], 1) << "all are proposed the same";
    const auto other_tries = [] {
        const auto lock = [id = find_record(TBTD::by_code("02")).id] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            return ZRTLock(TBTD::code, id);
        };
        EXPECT_EQ(std::async(std::launch::async, lock).get(), database::code::held_elsewhere);
    };
    ASSERT_EQ(confirm(later, other_tries), newly_confirmed);
    EXPECT_EQ(confirm(earlier), refusal::later_documents_exist);
    ASSERT_EQ(confirm(debit), newly_confirmed);
    EXPECT_EQ(debit.head[DBDF::number], 2) << "it borrows from the same type";
}

TEST_F(Sales, a_no_or_a_stopped_print_takes_no_number)
{
    const Document invoice = saved(draft("FT", 12, hotel, {{"TAZ", 1}}));
    const auto never = [](const Document&) { return false; };
    EXPECT_EQ(confirm_document(invoice.number(), {{}, never}), 0);
    EXPECT_EQ(
        confirm_document(invoice.number(), {[](const Document&, DocumentType) { return Result(-9955); }, {}}),
        -9955);
    EXPECT_EQ(confirmed(draft("FT", 12, hotel, {{"TAZ", 1}})).head[DBDF::number], 1);
}

TEST_F(Sales, a_documents_movement_follows_it_and_keeps_its_number)
{
    Document note = saved(draft("DT", 10, bar, {{"TAZ", 30}}));
    const std::int32_t movement = find_record(DBMV::by_document(note.number())).id;
    DocumentTrade trade(note);
    make_description(trade.insert_row(0), "Fragile");
    note.rows[1].set(DBRI::quantity, 20);
    note = confirmed(note);
    EXPECT_EQ(find_record(DBMV::by_document(note.number())).id, movement);
    EXPECT_EQ(all(DBRM::by_head(movement)).size(), 1u);
    EXPECT_EQ(on_hand("TAZ"), 50);

    Document without_causal = note;
    without_causal.head.set(DBDF::causal, "");
    without_causal.rows[1].set(DBRI::order, 1).set(DBRI::order_row, 1);
    EXPECT_EQ(write_card(without_causal), refusal::unsuitable_stock_reason);
    without_causal.rows[1].set(DBRI::order, 0);
    saved(without_causal);
    EXPECT_EQ(on_hand("TAZ"), 70);
    saved(note);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    EXPECT_EQ(on_hand("TAZ"), 70);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(Sales, a_delivery_note_counts_against_the_credit_once_and_until_it_is_invoiced)
{
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(300)); });
    const auto to_invoice = [] { return find_record(DBCF::by_code(bar))[DBCF::CFf3].euro; };
    Document note = confirmed(draft("DT", 10, bar, {{"MAC", 1}}));
    EXPECT_EQ(to_invoice(), "231,80"_d);
    update_dfsf(note.head, Record<DBDF::Stored>(note.head));
    EXPECT_EQ(note.head[DBDF::credit_state], DBDF::within_credit);

    Document invoice = draft("FT", 31, bar, {{"MAC", 1}});
    invoice.head.set(DBDF::moved_elsewhere);
    invoice = confirmed(invoice);
    note.head.set(DBDF::moved_elsewhere).set(DBDF::invoice_number, invoice.head[DBDF::number]);
    saved(note);
    EXPECT_EQ(to_invoice(), 0);
    EXPECT_EQ(on_hand("MAC"), 5);
    EXPECT_EQ(ZRTDeleteArc(DBDF::code, invoice.number()), refusal::invoice_has_delivery_notes);
}

TEST_F(Sales, a_changed_rate_reaches_drafts_and_no_confirmed_document)
{
    Document open = saved(draft("FT", 12, hotel, {{"MAC", 1}}));
    Document closed = confirmed(open);
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::AIal, 25); });
    ASSERT_EQ(total_document(open), 0);
    ASSERT_EQ(total_document(closed), 0);
    EXPECT_EQ(open.head[DBDF::total].euro, "237,50"_d);
    EXPECT_EQ(closed.head[DBDF::total].euro, "231,80"_d);
}
