/*
 * Confirms sales documents and checks what that leaves behind: the number taken, stock movements,
 * ledger entries, open items, bills and credit. Saving a draft already moves the goods; confirming
 * then holds the type's numbers under a lock, asks or prints, and posts everything or nothing.
 * Other threads log in as colleagues who hold or want the same records, and promises fix who comes
 * first. The last tests open real windows at a scripted desk and move the clock by hand.
 */
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/meanwhile.h"
#include "database/transaction.h"
#include "norvo/accounting/centres/centre_movement.h"
#include "norvo/prints/print_window.h"
#include "norvo/sales/batch_print.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/unattended.h"
#include "norvo/warehouse/prints/movement_filter.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBDR.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBRH.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBMA.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "tests/norvo/desk_fixture.h"
#include "tests/sales/sales_fixture.h"

#include <future>

using namespace norvo;

namespace {

// Debits are above 0.
std::map<std::string, Dec> balances_of(std::int32_t entry)
{
    // Nets the rows by account, so an account booked in several rows compares as one amount. What
    // stands under "#" is dropped. Indexing the result with an account that the entry doesn't
    // touch gives 0.
    std::map<std::string, Dec> balances;
    for (const auto& row : scan(DBRN::by_entry(entry))) {
        balances[row[DBRN::debit_account]] = balances[row[DBRN::debit_account]] + row[DBRN::debit];
        balances[row[DBRN::credit_account]] = balances[row[DBRN::credit_account]] - row[DBRN::credit];
    }
    balances.erase("#");
    return balances;
}

Dec open_item(std::string_view party, std::string_view reference)
{
    // In these tests an item's reference is 26 followed by the document's own, so 261 is invoice 1
    // and 261/NC credit note 1.
    return find_record(database::item_key(party, reference))[DBPA::balance].euro;
}

}

TEST_F(Sales, an_invoice_a_credit_note_and_a_split_payment_reach_stock_ledger_and_open_items)
{
    const std::string sales = "40.01.001";
    const std::string vat = fixed_codes()[TBXF::sales_vat];
    // Discounts chain: 190 less 10 % less 5 % is 162,45, four of them 649,80. With 230,85 for TAZ
    // and 247 for ZUC that makes 1127,65. VAT is 22 % of 895,65, transport included, and 10 % of
    // ZUC's 247: 197,04 + 24,70 = 221,74.
    Document invoice = draft("FT", 12, hotel, {{"MAC", 4, "10+5"}, {"TAZ", 12, "10+5"}, {"ZUC", 10, "5"}});
    invoice.head.set(DBDF::transport, euro(15));
    invoice = saved(invoice);
    EXPECT_EQ(on_hand("MAC"), 2) << "the goods leave with the first save";
    EXPECT_TRUE(all(DBPN::by_number()).empty());
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    EXPECT_EQ(on_hand("MAC"), 2);
    EXPECT_EQ(balances_of(1),
        (std::map<std::string, Dec> {{"C00002", "1364,39"_d}, {sales, "-1127,65"_d},
            {fixed_codes()[TBXF::FXST], -15}, {vat, "-221,74"_d}}));
    EXPECT_EQ(open_item(hotel, "261"), "1364,39"_d);
    EXPECT_EQ(confirm(invoice), 0) << "a second time it is only printed";
    EXPECT_EQ(all(DBPN::by_number()).size(), 1u);

    const Document credit = confirmed(draft("NC", 17, hotel, {{"MAC", 1, "10+5"}}));
    EXPECT_EQ(reference_of(credit.head), "1/NC");
    EXPECT_EQ(open_item(hotel, "261/NC"), "-198,19"_d);
    EXPECT_EQ(on_hand("MAC"), 3);
    EXPECT_EQ(document_of(all(DBMV::by_number()).back()), "N.C. 1/NC");

    Document split = draft("FT", 19, town, {{"MAC", 3}});
    // With this reason the VAT isn't the customer's to pay: the total says 695,40, but his
    // account, the open item and the instalment carry the 570 before tax.
    split.head.set(DBDF::reason, "FVSP");
    split = confirmed(split);
    EXPECT_EQ(split.head[DBDF::number], 2);
    EXPECT_EQ(split.head[DBDF::total].euro, "695,40"_d);
    EXPECT_EQ(balances_of(3),
        (std::map<std::string, Dec> {{"C00003", 570}, {fixed_codes()[TBXF::split_payment_vat], "125,40"_d},
            {sales, -570}, {vat, "-125,40"_d}}));
    EXPECT_EQ(open_item(town, "262"), 570);
    EXPECT_EQ(split.head[DBDF::instalment[0]][DBDF::Instalment::amount].euro, 570);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(Sales, bills_follow_the_due_dates_and_are_joined_up_to_thirty_documents)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    // One TAZ is 27,45 with VAT, in two instalments 13,73 and 13,72. Thirty of the first make
    // 411,90 and thirty of the second 411,60; the 31st invoice opens a new pair of bills.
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

TEST_F(Sales, an_invoice_that_joins_a_bill_leaves_the_money_there_that_names_no_invoice)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    const auto bill = all(DBEF::by_number()).front();
    // Puts 100 euro in the bill's second place without naming a document. A place without a
    // reference isn't free when it holds money, so the next invoice has to go to the third.
    change(DBEF::by_number(bill[DBEF::number]),
        [](auto& stored) { stored[DBEF::document[1]].set(DBEF::Document::instalment, euro(100)); });
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    const auto joined = all(DBEF::by_number()).front();
    EXPECT_EQ(joined[DBEF::document[1]][DBEF::Document::instalment].euro, 100);
    EXPECT_EQ(joined[DBEF::document[2]][DBEF::Document::reference], "2");
}

TEST_F(Sales, what_is_paid_at_once_falls_due_by_itself_and_is_in_no_bill)
{
    Document invoice = draft("FT", 12, bar, {{"MAC", 2}});
    // 70 down and 30 on delivery become one first instalment of 100, due on the invoice's day. The
    // other 363,60 make two bills of 181,80, while the open item still holds the whole 463,60.
    invoice.head.set(DBDF::down_payment, euro(70)).set(DBDF::cash_on_delivery, euro(30));
    invoice = confirmed(invoice);
    EXPECT_EQ(collection_of(invoice.head).at_due_dates.euro, "363,60"_d);
    const auto first = invoice.head[DBDF::instalment[0]];
    EXPECT_EQ(first[DBDF::Instalment::date], march(12));
    EXPECT_EQ(first[DBDF::Instalment::amount].euro, 100);
    EXPECT_EQ(open_item(bar, "261"), "463,60"_d);
    const auto bills = all(DBEF::by_number());
    ASSERT_EQ(bills.size(), 2u);
    for (const auto& bill : bills)
        EXPECT_EQ(bill[DBEF::amount].euro, "181,80"_d);

    Document prepaid = draft("FT", 12, bar, {{"MAC", 1}});
    // 300 paid for an invoice of 231,80 counts up to the total, so nothing is left for a bill.
    prepaid.head.set(DBDF::down_payment, euro(300));
    prepaid = confirmed(prepaid);
    EXPECT_EQ(prepaid.head[DBDF::instalment[0]][DBDF::Instalment::amount].euro, "231,80"_d);
    EXPECT_EQ(all(DBEF::by_number()).size(), 2u);
}

TEST_F(Sales, a_deposit_is_in_no_bill_whatever_day_is_typed_for_it)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPTI, 2); });
    // One day before the invoice's and one after it. The typed day has to survive the
    // confirmation, and the bills still divide what remains: (463,60 - 100) / 2.
    for (const DayNumber paid : {march(10), march(20)}) {
        Document invoice = draft("FT", 12, bar, {{"MAC", 2}});
        invoice.head.set(DBDF::down_payment, euro(100));
        invoice = saved(invoice);
        invoice.head[DBDF::instalment[0]].set(DBDF::Instalment::date, paid);
        ASSERT_GE(put_card(invoice), 0);
        ASSERT_EQ(confirm(invoice), newly_confirmed);
        EXPECT_EQ(invoice.head[DBDF::instalment[0]][DBDF::Instalment::date], paid);
    }
    const auto bills = all(DBEF::by_number());
    EXPECT_EQ(bills.size(), 4u);
    for (const auto& bill : bills)
        EXPECT_EQ(bill[DBEF::amount].euro, "181,80"_d);
}

TEST_F(Sales, what_is_owed_to_the_customer_is_in_no_bill)
{
    change_settings([](auto status) { status.set(SYST::transfers_bills, 1); });
    const Document invoice = confirmed(draft("FT", 12, bar, {{"TAZ", -2}}));
    EXPECT_EQ(open_item(bar, "261"), invoice.head[DBDF::total].euro);
    EXPECT_TRUE(all(DBEF::by_number()).empty());
}

TEST_F(Sales, a_bill_that_a_colleague_is_changing_takes_no_further_invoice)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    ASSERT_EQ(all(DBEF::by_number()).size(), 2u);
    // held tells that the colleague's lock is in place, done lets him go. done has to be set
    // before the test ends, for the future of std::async waits for its thread when it is
    // destroyed.
    std::promise<void> held, done;
    const auto colleague = std::async(std::launch::async, [&, id = find_record(DBEF::by_number()).id] {
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        EXPECT_GE(ZRTLock(DBEF::code, id), 0);
        held.set_value();
        done.get_future().wait();
        ZRTUnlock(DBEF::code, id);
    });
    held.get_future().wait();
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    done.set_value();
    EXPECT_EQ(all(DBEF::by_number()).size(), 3u) << "the other one is joined";
}

TEST_F(Sales, invoices_of_two_tenders_share_no_bill)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    // The third invoice is for the first tender again and joins its two bills. Joined by customer
    // alone they would be two, not joined at all six.
    for (const char* tender : {"CIG:Z1", "CIG:Z2", "CIG:Z1"}) {
        Document invoice = draft("FT", 12, bar, {{"TAZ", 1}});
        invoice.head.set(DBDF::traceability, tender);
        confirmed(invoice);
    }
    EXPECT_EQ(all(DBEF::by_number()).size(), 4u) << "two instalments for each tender";
}

TEST_F(Sales, a_joined_bill_is_held_until_all_is_written_and_a_deleted_note_leaves_no_hole)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    const Document note = confirmed(draft("DT", 12, bar, {{"TAZ", 1}}));
    Document invoice = saved(draft("FT", 12, bar, {{"TAZ", 1}}));
    TypeLock numbers, of_notes;
    // Runs the work in a thread with a session of its own, so that locks of the test's session
    // stand in its way, and waits for the answer.
    const auto of_colleague = [](const std::function<Result()>& work) {
        return std::async(std::launch::async, [&] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            return work();
        }).get();
    };
    ASSERT_EQ(numbers.take("FT"), 0);
    {
        // An outer transaction, like a batch's. issue_document() returns inside it, but the joined
        // bill has to stay locked until the commit, or a colleague could change a bill whose new
        // contents aren't final yet.
        Transaction as_of_a_batch;
        ASSERT_EQ(issue_document(invoice, numbers), 0);
        const std::int32_t bill = find_record(DBEF::by_number()).id;
        EXPECT_EQ(of_colleague([&] { return ZRTLock(DBEF::code, bill); }), database::code::held_elsewhere);
        ASSERT_EQ(as_of_a_batch.commit(), 0);
    }
    ASSERT_EQ(of_notes.take("DT"), 0);
    // The numbers are already taken when a colleague deletes the last note. Counting on would
    // leave a hole, so the issue is refused until they are taken anew, and then gives the deleted
    // note's number again.
    EXPECT_EQ(of_colleague([&] { return ZRTDeleteArc(DBDF::code, note.number()); }), 0);
    Document next = saved(draft("DT", 12, bar, {{"TAZ", 1}}));
    EXPECT_EQ(issue_document(next, of_notes), refusal::last_document_deleted);
    ASSERT_EQ(of_notes.take("DT"), 0);
    ASSERT_EQ(issue_document(next, of_notes), 0);
    EXPECT_EQ(next.head[DBDF::number], note.head[DBDF::number]);
}

TEST_F(Sales, who_lost_the_numbers_in_a_long_silence_takes_none_that_a_colleague_has_taken)
{
    std::int32_t taken = 0;
    for (const auto& customer : {hotel, bar}) {  // another one's, and his own
        Document late = saved(draft("FT", 12, bar, {{"TAZ", 1}}));
        TypeLock numbers;
        ASSERT_EQ(numbers.take("FT"), 0);
        // The lock for FT lies on the type record 02. Releasing it behind the back of numbers
        // plays a session that has lost it without knowing.
        ZRTUnlock(TBTD::code, find_record(TBTD::by_code("02")).id);
        ASSERT_EQ(confirmed(draft("FT", 12, customer, {{"TAZ", 1}})).head[DBDF::number], ++taken);
        const auto entries = all(DBPN::by_number()).size();
        // The number has gone to the invoice confirmed in between, so this must fail without
        // posting an entry. Confirmed anew, the late one gets the next: 2 in the first round, 4 in
        // the second.
        EXPECT_EQ(issue_document(late, numbers), refusal::numbers_went_on);
        EXPECT_EQ(all(DBPN::by_number()).size(), entries);
        ASSERT_EQ(confirm(late), newly_confirmed);
        EXPECT_EQ(late.head[DBDF::number], ++taken);
    }
}

TEST_F(Sales, a_foreign_invoice_has_the_same_euro_in_entry_item_bills_and_stock)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFva, "US"); });
    // A MAC is 237,50 dollars, with VAT 289,75. The item and the customer's bills are in euro,
    // 289,75 / 1,25 = 231,80, and stock values the piece at 190 before tax.
    const Document invoice = confirmed(draft("FT", 12, bar, {{"MAC", 1}}));
    EXPECT_EQ(invoice.head[DBDF::total].euro, "289,75"_d);
    EXPECT_EQ(open_item(bar, "261"), "231,80"_d);
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2].euro, "231,80"_d);
    const auto sold = all(DBRM::by_head(find_record(DBMV::by_document(invoice.number())).id)).at(0);
    EXPECT_EQ(sold[DBRM::unit_value].euro, 190);
    EXPECT_EQ(sold[DBRM::fiscal_value].euro, 190);

    Document without_rate = draft("FT", 12, hotel, {{"MAC", 1}});
    without_rate.head.set(DBDF::currency, "CH");
    without_rate = saved(without_rate);
    EXPECT_EQ(confirm(without_rate), refusal::exchange_rate_missing);
}

TEST_F(Sales, a_confirmation_that_breaks_at_any_write_leaves_nothing_and_the_next_posts_once)
{
    change_settings([](auto status) { status.set(SYST::transfers_bills, 1); });
    Document invoice = saved(draft("FT", 12, bar, {{"MAC", 1}}));
    // Makes a switch for one record: true deletes it, false stores the copy kept here. The copy
    // has to be taken before the first break, as afterwards the key finds nothing.
    const auto without = []<class Of>(const KeyValue<Of>& key) {
        return [key, kept = Record<Of>(find_record(key))](bool broken) {
            ASSERT_GE(
                broken ? ZRTDeleteRecordFromRecID(Of::code, find_record(key).id) : store_record(kept, 0), 0);
        };
    };
    const auto one_number_left = [](bool broken) {
        // Leaves a single bill number below the largest 32-bit integer, so the first bill gets one
        // and the second can't.
        change_settings([&](auto status) { status.set(SYST::last_bill, broken ? INT32_MAX - 1 : 0); });
    };
    const std::pair<const char*, std::function<void(bool)>> breaks[]
        = {{"the document", without(TBMA::by_code("01"))}, {"the entry", without(TBCC::by_code("FV"))},
            {"the collection", without(TBCC::by_code(fixed_codes()[TBXF::FXGC]))},
            {"the second bill", one_number_left}, {"the number", without(TBTD::by_code("02"))}};
    for (const auto& [what, set_broken] : breaks) {
        // The switch is thrown from within confirm(), after the checks that come before the
        // question. So it is a write that fails, not a check.
        EXPECT_LT(confirm(invoice, [&] { set_broken(true); }), 0) << what;
        set_broken(false);
        EXPECT_FALSE(invoice.head[DBDF::confirmed]) << what;
        EXPECT_TRUE(all(DBPN::by_number()).empty() && all(DBPA::by_number()).empty()
            && all(DBEF::by_number()).empty())
            << what;
        EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2].euro, 0) << what;
        // 5 and not 6, since the saved draft has moved the piece already; a broken confirmation
        // must neither return it nor move it twice.
        EXPECT_EQ(on_hand("MAC"), 5) << what;
    }
    ASSERT_EQ(confirm(invoice), newly_confirmed);
    EXPECT_EQ(invoice.head[DBDF::number], 1);
    EXPECT_EQ(all(DBPN::by_number()).size(), 2u);
    EXPECT_EQ(all(DBEF::by_number()).size(), 2u);
    EXPECT_EQ(balances_of(2).at(fixed_codes()[TBXF::FXRB]), "231,80"_d);
}

TEST_F(Sales, two_workstations_take_no_number_twice_and_none_for_an_earlier_date)
{
    Document later = saved(draft("FT", 20, hotel, {{"TAZ", 1}}));
    Document earlier = saved(draft("FT", 19, hotel, {{"TAZ", 1}}));
    Document debit = saved(draft("ND", 20, hotel, {{"TAZ", 1}}));
    EXPECT_EQ(earlier.head[DBDF::number], 1) << "all are proposed the same";
    // Tries for the type's record from a second session while the question is open. The lock must
    // be held then already, or two workstations could confirm with the same number.
    const auto other_tries = [] {
        const auto lock = [id = find_record(TBTD::by_code("02")).id] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            return ZRTLock(TBTD::code, id);
        };
        EXPECT_EQ(std::async(std::launch::async, lock).get(), database::code::held_elsewhere);
    };
    ASSERT_EQ(confirm(later, other_tries), newly_confirmed);
    // Number 1 now belongs to the 20th, so the 19th can't have 2. The debit note counts on in the
    // same series and gets it.
    EXPECT_EQ(confirm(earlier), refusal::later_documents_exist);
    ASSERT_EQ(confirm(debit), newly_confirmed);
    EXPECT_EQ(debit.head[DBDF::number], 2) << "it borrows from the same type";
}

TEST_F(Sales, work_at_which_nobody_sits_gives_up_a_number_that_a_colleague_keeps)
{
    std::promise<void> held, given_up;
    const auto colleague = std::async(std::launch::async, [&, id = find_record(TBTD::by_code("02")).id] {
        EXPECT_GT(ZRTInternalLogin(0), 0);
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        EXPECT_GE(ZRTLock(TBTD::code, id), 0);
        held.set_value();
        given_up.get_future().wait();
        ZRTUnlock(TBTD::code, id);
    });
    held.get_future().wait();
    {
        // Within this block there is nobody to ask whether to wait, so take() gives up. The
        // colleague lets go after the block, thus the lock is held during the whole attempt;
        // without given_up his thread would wait for good.
        const Unattended nobody;
        TypeLock numbers;
        EXPECT_EQ(numbers.take("02"), database::code::cancelled);
    }
    given_up.set_value();
}

TEST_F(Sales, a_no_or_a_stopped_print_takes_no_number)
{
    const Document invoice = saved(draft("FT", 12, hotel, {{"TAZ", 1}}));
    const auto never = [](const Document&) { return false; };
    // The first function prints, the second asks, and either may be left empty. A no ends with 0,
    // as nothing went wrong, while a stopped print hands its own code on. The next invoice still
    // gets number 1.
    EXPECT_EQ(confirm_document(invoice.number(), {{}, never}), 0);
    EXPECT_EQ(
        confirm_document(invoice.number(), {[](const Document&, DocumentType) { return Result(-9955); }, {}}),
        -9955);
    EXPECT_EQ(confirmed(draft("FT", 12, hotel, {{"TAZ", 1}})).head[DBDF::number], 1);
}

TEST_F(Sales, what_has_no_article_is_posted_with_goods_of_its_vat_code_or_else_as_new_articles_are)
{
    // TAZ now sells to 40.01.002. Words with its VAT code 22 follow it there, so 40.01.001 stays
    // at 0. With the code 10, which no goods of the document have, the 30 go to 40.01.001.
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::sales_account, "40.01.002"); });
    Document invoice = draft("FT", 12, hotel, {{"TAZ", 1}});
    add_in_words(invoice, "Diritto di chiamata", 1, 30, "22");
    confirmed(invoice);
    EXPECT_EQ(balances_of(1)["40.01.001"], 0);
    invoice = draft("FT", 12, hotel, {{"TAZ", 1}});
    add_in_words(invoice, "Diritto di chiamata", 1, 30, "10");
    confirmed(invoice);
    EXPECT_EQ(balances_of(2)["40.01.001"], -30);
}

TEST_F(Sales, expenses_in_words_leave_the_account_of_the_tax_that_the_customer_withholds)
{
    Document invoice = draft("FT", 12, hotel, {{"TAZ", 10}});
    add_in_words(invoice, "Spese anticipate", 1, 50, "N1");
    // Both rows in words have the VAT code N1, but this one names its account. Were the expenses
    // of 50 to follow it there, the balance would be 20 - 50 = -30.
    add_in_words(invoice, "Ritenuta d'acconto 20%", -1, 20, "N1", "12.02.002");
    confirmed(invoice);
    EXPECT_EQ(balances_of(1)["12.02.002"], 20);
}

TEST_F(Sales, what_the_ledger_would_refuse_is_told_before_the_print)
{
    Document invoice = saved(draft("FT", 12, hotel, {{"TAZ", 1}, {"POSA", 1}}));
    // Fails the test if the question is reached. The steps below take one obstacle away after the
    // other, so that the next check is the one that refuses: account, reason, absent credit limit,
    // exceeded limit.
    const auto not_asked = [] { FAIL(); };
    EXPECT_EQ(confirm(invoice, not_asked), refusal::row_without_account);
    invoice.rows.pop_back();
    invoice.head.set(DBDF::reason, "NCV");
    EXPECT_EQ(confirm(invoice = saved(invoice), not_asked), refusal::reason_against_document);
    change_settings([](auto status) { status.set(SYST::checks_credit); });
    invoice.head.set(DBDF::reason, "FV");
    EXPECT_EQ(confirm(invoice = saved(invoice), not_asked), refusal::no_credit_limit);
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFFI, euro(1)); });
    EXPECT_EQ(confirm(invoice, not_asked), refusal::credit_limit_exceeded);
}

TEST_F(Sales, a_documents_movement_follows_it_and_keeps_its_number)
{
    Document note = saved(draft("DT", 10, bar, {{"TAZ", 30}}));
    const std::int32_t movement = find_record(DBMV::by_document(note.number())).id;
    DocumentTrade trade(note);
    // The words go in as first row, so TAZ moves to index 1. The movement keeps its record and
    // gets no row for them; 70 in stock less the new 20 is 50.
    make_description(trade.insert_row(0), "Fragile");
    note.rows[1].set(DBRI::quantity, 20);
    note = confirmed(note);
    EXPECT_EQ(find_record(DBMV::by_document(note.number())).id, movement);
    EXPECT_EQ(all(DBRM::by_head(movement)).size(), 1u);
    EXPECT_EQ(on_hand("TAZ"), 50);
    EXPECT_TRUE(all(DBPN::by_number()).empty());

    Document without_causal = note;
    without_causal.head.set(DBDF::causal, "");
    // Without a causal the document moves no goods, which doesn't go with a row that refers to an
    // order. Once the order is off it can be saved, and the 20 come back into stock.
    without_causal.rows[1].set(DBRI::order, 1).set(DBRI::order_row, 1);
    EXPECT_EQ(add_card(without_causal), refusal::unsuitable_stock_reason);
    without_causal.rows[1].set(DBRI::order, 0);
    saved(without_causal);
    EXPECT_EQ(on_hand("TAZ"), 70);
    saved(note);
    ASSERT_GE(ZRTDeleteArc(DBDF::code, note.number()), 0);
    EXPECT_EQ(on_hand("TAZ"), 70);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(Sales, goods_of_definitive_stock_cards_stay_and_a_typed_row_knows_its_cost)
{
    Document note = saved(draft("DT", 10, hotel, {{"TAZ", 4}}));
    EXPECT_EQ(note.rows[0][DBRI::cost].euro, Dec(9));  // no supplier has a price for it
    // Closes the days up to the 10th, the note's own included. Its wording may still change, while
    // another quantity, its deletion and a new note of the 9th are refused. The 11th is open.
    change_settings([](auto status) { status.set(SYST::movements_final_to, march(10)); });
    Sheet sheet(archive(DBDF::code));
    sheet.edit(note.number());
    EXPECT_EQ(Sheet::enter(sheet.fields().rows()[1], DBRI::quantity, rules::RowQuantity(5)), 0);
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), refusal::movements_final);
    EXPECT_EQ(sheet.fields().wrong_field, DBDF::date.id);
    sheet.card.leave();
    note.rows[0].set(DBRI::description, "Tazzine bianche");
    EXPECT_GT(put_card(note), 0);
    note.rows[0].set(DBRI::quantity, rules::RowQuantity(5)).set(DBRI::fiscal_quantity, 5);
    EXPECT_EQ(put_card(note), refusal::movements_final);
    Document earlier = draft("DT", 9, hotel, {{"TAZ", 1}});
    EXPECT_EQ(put_card(earlier), refusal::movements_final);
    EXPECT_EQ(ZRTDeleteArc(DBDF::code, note.number()), refusal::movements_final);
    saved(draft("DT", 11, hotel, {{"TAZ", 1}}));
}

TEST_F(Sales, a_delivery_note_counts_against_the_credit_once_and_until_it_is_invoiced)
{
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(300)); });
    const auto to_invoice = [] { return find_record(DBCF::by_code(bar))[DBCF::CFf3].euro; };
    Document note = confirmed(draft("DT", 10, bar, {{"MAC", 1}}));
    EXPECT_EQ(to_invoice(), "231,80"_d);
    // The note's 231,80 is in CFf3 already. Counted a second time it would make 463,60 and exceed
    // the limit of 300, so its own stored amount has to stay out of the judgement.
    update_dfsf(note.head, Record<DBDF::Stored>(note.head));
    EXPECT_EQ(note.head[DBDF::credit_state], DBDF::within_credit);
    note.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    saved(note);
    EXPECT_EQ(to_invoice(), "185,44"_d);

    Document invoice = draft("FT", 31, bar, {{"MAC", 1}});
    // The goods left with the note, so the invoice must not move them again: stock stays at 6 - 1.
    // Once the note names the invoice it no longer counts in CFf3, and the invoice can't be
    // deleted.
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
    // open is still the draft in memory, closed the same document confirmed. At 25 % the one goes
    // to 237,50, the other keeps its 231,80.
    Document closed = confirmed(open);
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::AIal, 25); });
    ASSERT_EQ(total_document(open), 0);
    ASSERT_EQ(total_document(closed), 0);
    EXPECT_EQ(open.head[DBDF::total].euro, "237,50"_d);
    EXPECT_EQ(closed.head[DBDF::total].euro, "231,80"_d);
}

TEST_F(Sales, what_was_printed_is_posted_whatever_a_colleague_sets_before_the_answer)
{
    Document invoice = draft("FT", 12, hotel, {{"MAC", 3}});
    invoice.head.set(DBDF::transport, euro(25));
    invoice = saved(invoice);
    // The new settings would tax the 25 of transport at 10 %, which gives 125,40 + 2,50 = 127,90.
    // Posted must be what was printed: 22 % of 595, or 130,90.
    ASSERT_EQ(confirm(invoice,
                  [] {
                      change_settings([](auto status) {
                          status.set(SYST::charges_at_own_rate).set(SYST::proposed_vat_rate, "10");
                          status.set(SYST::charges_at_largest_taxable, false)
                              .set(SYST::charges_at_highest_rate, false);
                      });
                  }),
        newly_confirmed);
    EXPECT_EQ(invoice.head[DBDF::vat].euro, "130,90"_d);
    EXPECT_EQ(balances_of(1)[std::string(hotel)], invoice.head[DBDF::total].euro);
}

TEST_F(Sales, revenues_are_divided_among_the_centres_and_a_credit_note_takes_them_back)
{
    // Revenues are divided from the day in RCGI on. The first invoice, of the 11th, is entry 1 and
    // gets no rows for the centres.
    change_settings([](auto status) { status.set(SYST::uses_cost_centres).set(SYST::RCGI, march(12)); });
    WholeCard<DBDR::Stored, DBRH::Stored> split;
    split.head.set(DBDR::DRCD, "40.01.001");
    for (const auto& [centre, share] : {std::pair("A", "33,33"_d), {"B", "33,33"_d}, {"C", "33,34"_d}})
        split.rows.emplace_back().set(DBRH::RHCC, centre).set(DBRH::RHPC, share);
    ASSERT_GT(add_card(split), 0);
    confirmed(draft("FT", 11, hotel, {{"TAZ", 1}}));
    for (const char* type : {"FT", "NC"}) {
        Document document = draft(type, 12, hotel, {{"TAZ", 1}});
        document.rows[0].set(DBRI::price, euro(10));
        confirmed(document);
    }
    std::string booked;
    // The shares of 10 euro round to 3,33 for each centre, that of 33,34 % too. The cent left over
    // goes to A, and the credit note must take it from A again so that both cancel out.
    for (const auto& row : all(DBRB::by_head()))
        booked += std::to_string(row[DBRB::entry]) + row[DBRB::centre] + " " + row[DBRB::amount].text() + " ";
    EXPECT_EQ(booked, "2A 3,34 2B 3,33 2C 3,33 3A -3,34 3B -3,33 3C -3,33 ");
}

TEST_F(Sales, an_invoice_collected_in_cash_makes_its_deferred_vat_due)
{
    change_settings([](auto status) { status.set(SYST::closes_invoices, 1); });
    Document invoice = draft("FT", 12, hotel, {{"MAC", 1}});
    // This reason defers the VAT and these terms collect at once. Entry 1 holds the 41,80 as
    // deferred; entry 2, the collection, credits it as due, which is why nothing is outstanding.
    invoice.head.set(DBDF::reason, "FVD").set(DBDF::payment, "CONT");
    confirmed(invoice);
    const auto deferred = find_record(DBFD::by_entry(1));
    EXPECT_EQ(deferred[DBFD::vat].euro, "41,80"_d);
    EXPECT_EQ(deferred[DBFD::outstanding].euro, Dec());
    EXPECT_EQ(balances_of(2)[fixed_codes()[TBXF::sales_vat]], -"41,80"_d);
}

TEST_F(Sales, in_cash_only_what_was_not_paid_before_is_collected)
{
    change_settings([](auto status) { status.set(SYST::closes_invoices, 1); });
    // left_open is the deposit, cut to the total of 231,80 where 300 was paid: it came before and
    // isn't collected as cash now. Cash on delivery makes no due date of its own, so 100 on
    // delivery alone leaves nothing open.
    const struct {
        Dec deposit, on_delivery;
        std::vector<Dec> due;
        Dec left_open;
    } cases[] = {
        {100, 0, {100, "131,80"_d}, 100},
        {0, 100, {"231,80"_d}, 0},
        {100, 50, {100, "131,80"_d}, 100},
        {300, 0, {"231,80"_d}, "231,80"_d},
    };
    int number = 0;
    for (const auto& one : cases) {
        Document invoice = draft("FT", 12, hotel, {{"MAC", 1}});
        invoice.head.set(DBDF::payment, "CONT")
            .set(DBDF::down_payment, euro(one.deposit))
            .set(DBDF::cash_on_delivery, euro(one.on_delivery));
        invoice = confirmed(invoice);
        std::vector<Dec> due;
        for (const rules::Instalment& instalment : due_dates_of({document_fields.head, invoice.head.bytes()}))
            due.push_back(instalment.amount.euro);
        EXPECT_EQ(due, one.due);
        EXPECT_EQ(open_item(hotel, "26" + std::to_string(++number)), one.left_open);
    }
}

// It may be for goods that come later, and nobody can tell: the cash of this sale is in the box.
TEST_F(Sales, money_that_came_before_a_cash_invoice_is_told_beside_its_cash)
{
    change_settings([](auto status) { status.set(SYST::closes_invoices, 1); });
    const auto paid = [](const Dec& amount) {
        JournalEntry entry = new_entry(DBPN::general, "INC", march(10));
        entry.rows.push_back({"14.02.001", std::string(hotel), "", amount, amount, {}});
        EXPECT_GT(write_entry(entry).code, 0);
    };
    const auto invoiced = [](const char* terms, const Dec& deposit = {}) {
        Document invoice = draft("FT", 12, hotel, {{"MAC", 1}});
        invoice.head.set(DBDF::payment, terms).set(DBDF::down_payment, euro(deposit));
        return about_deposit(confirmed(invoice).head);
    };
    paid("0,02"_d);
    EXPECT_EQ(invoiced("CONT"), "") << "some cents too much, once";
    paid(300);
    // The 300 join the 0,02 from before. The message names the item of the invoice just confirmed,
    // the second, which its own cash has closed.
    EXPECT_EQ(invoiced("CONT"),
        "Ha già 300,02 in acconto. Se è per la partita 262, correggi il suo incasso in contanti.");
    EXPECT_EQ(open_item(hotel, "262"), Dec());

    EXPECT_TRUE(invoiced("CONT", 100).starts_with("Ha già 300,02 in acconto. Se è per la partita 263, "));
    EXPECT_EQ(open_item(hotel, "263"), 100) << "the deposit has its own entry";
    // Now 263 is open for 100 and this invoice for 231,80. Together they exceed the 300,02, so
    // nothing of it is left to tell of.
    invoiced("BB30");
    EXPECT_EQ(invoiced("CONT"), "") << "the money is for what he owes";
}

namespace {

// The steps handed to play() run one after the other. reads() makes a step that looks at the
// screen when its turn comes, not when the list is written.
class Asked : public Desk {
protected:
    Asked()
        : Desk("counter")
    {
    }

    // The clock counts 60 to a second, so two idle minutes pass without being waited for.
    static void pass(int seconds) { platform::advance_clock(60 * seconds); }
    static Step reads(std::string text)
    {
        // Copies text, because the step runs after this call has returned.
        return [=] {
            EXPECT_NE(screen().find(text), std::string::npos) << text << " isn't on:\n" << screen();
        };
    }
};

}

TEST_F(Asked, what_is_left_alone_gives_the_numbers_to_who_waits)
{
    const struct {
        const char* shows;
        std::function<Result()> ask;
    } cases[] = {
        {"Confermi la fattura?", [] { return ask_to_confirm("Confermi la fattura?"); }},
        {"Documenti lasciati fuori", [] { return tell_before_print("Documenti lasciati fuori"); }},
        {"Sulla stampante",
            [] {
                return print_numbered([] {
                    return Result(OpenPrintWindow(1, id("STDF")) != 0 ? 0 : database::code::cancelled);
                });
            }},
    };
    // A colleague asks for the numbers from his own session and is turned away. That he has asked
    // is what the open window has to notice.
    const auto ask_for_them = [type = find_record(TBTD::by_code("02")).id] {
        std::async(std::launch::async, [type] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            EXPECT_EQ(ZRTLock(TBTD::code, type), database::code::held_elsewhere);
        }).get();
    };
    const auto nothing = [] {};
    for (const auto& [shows, ask] : cases) {
        TypeLock numbers;
        ASSERT_EQ(numbers.take("FT"), 0);
        Result answer;
        // After 125 idle seconds the window must still be open, since nobody else wants the
        // numbers. Once the colleague has asked, five more seconds close it, and the answer is
        // others_waited instead of a yes or no.
        play({[&] { when_idle([&] { answer = ask(); }); }, nothing, [] { pass(125); }, nothing, reads(shows),
            ask_for_them, [] { pass(5); }, nothing, nothing, reads("no window")});
        EXPECT_EQ(answer, refusal::others_waited) << shows;
    }
}

TEST_F(Asked, a_batch_that_leaves_all_drafts_out_has_no_numbers_while_it_says_why)
{
    auto type = find_record(TBTD::by_code("02"));
    // With the 20th in TDd1 a draft of the 12th can't be numbered any more, so the batch has
    // nothing to print and comes to its message at once.
    type.set(TBTD::TDd1, march(20));
    ASSERT_GE(store_record(type), 0);
    Document late = new_document("FT", march(12));
    late.head.set(DBDF::party, hotel);
    ASSERT_GT(add_card(late), 0);
    BatchPrintPanel panel;
    panel.prepare();
    panel.options.work = STDF::Work::printing;
    panel.options.type = "FT";
    // Unlike the colleague of the test before he must get the lock, and while the message is still
    // on the screen: the batch has to let go before it speaks.
    const auto colleague_takes_them = [type = type.id] {
        std::async(std::launch::async, [type] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
            EXPECT_EQ(ZRTLock(TBTD::code, type), 0);
        }).get();
    };
    const auto nothing = [] {};
    // Starts as cancelled, so the 0 expected at the end can come from run() alone.
    Result answer = database::code::cancelled;
    play({[&] { when_idle([&] { answer = panel.run(panel.options); }); }, nothing, nothing,
        reads("12/03/2026"), colleague_takes_them, key(platform::Key::enter)});
    EXPECT_EQ(answer, 0);
}
