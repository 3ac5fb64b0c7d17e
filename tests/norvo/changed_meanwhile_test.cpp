// A colleague saves something while a job's print runs, or while its question stands.
#include "common/fees.h"
#include "common/meanwhile.h"
#include "norvo/accounting/fees/remittance.h"
#include "norvo/cards/deletion.h"
#include "norvo/exchange/bills_print.h"
#include "norvo/exchange/presentation.h"
#include "norvo/orders/prints/order_listing.h"
#include "norvo/sales/commissions/listing.h"
#include "norvo/sales/document_listing.h"
#include "norvo/warehouse/prints/inventory.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "records/DBAG.h"
#include "records/DBOR.h"
#include "records/DBPR.h"
#include "records/DBRO.h"
#include "rules/stock_count.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <utility>

namespace norvo {
namespace {

// The moment of the colleague's change: while a question waits for its answer, or when a page
// comes out.
enum class Comes { at_the_question, while_printing };

// One job with the change that should stop it. The colleague alters something the job has already
// read, and has_written asks the database whether the job went through all the same.
struct Case {
    const char* job;
    Comes colleague_comes;
    std::function<void()> run;
    std::function<void()> colleague;
    std::function<bool()> has_written;
    // False where the change takes away the reason for the job: a bill that is no longer paid is
    // rightly kept when the job is repeated.
    bool writes_once_repeated = true;
};

class ChangedMeanwhile : public Sales {
protected:
    ChangedMeanwhile()
    {
        // A fixed day keeps the March dates of the tests in the same relation to today whenever
        // they run.
        install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 31}; });
    }
    // The clock is not part of the fixture, so it must be given back or later tests would run in
    // March 2026.
    ~ChangedMeanwhile() override { install_clock(nullptr); }

    // All questions are agreed to, but not a second one about what the colleague has changed.
    static void run_beside_colleague(const Case& one)
    {
        bool has_come = false;
        const auto come = [&] {
            // A job may ask several questions or print several pages; the exchange lets the
            // colleague come just once.
            if (!std::exchange(has_come, true))
                one.colleague();
        };
        Printed printed(destination::printer);
        const auto answer = [&](std::string_view) {
            // Must be read before come() sets the flag, or the first question would be refused as
            // well. Questions asked after the colleague's visit get a no, so a job that notices
            // the change and asks again writes nothing.
            const bool is_first = !has_come;
            if (one.colleague_comes == Comes::at_the_question)
                come();
            return is_first;
        };
        printed.desk.agrees = answer;
        printed.desk.decides = answer;
        PrintRedirection pages {[&] {
            // The pages themselves are dropped; their arrival is the signal for the colleague.
            return printing::page_destination([&](platform::Page&&) -> Result {
                if (one.colleague_comes == Comes::while_printing)
                    come();
                return 0;
            });
        }};
        // To the job this counts as paper, so that it goes on to what follows a real print.
        pages.counts_as = destination::printer;
        one.run();
        // Had the job neither asked nor printed, nothing would have been changed and the case
        // would prove nothing.
        EXPECT_TRUE(has_come);
    }
    static void run_alone(const Case& one)
    {
        // The same job without a colleague, and with every decision answered yes.
        Printed printed(destination::printer);
        printed.desk.decides = [](std::string_view) { return true; };
        one.run();
    }

    static std::int32_t new_bill(const std::function<void(Record<DBEF::Stored>&)>& change = [](auto&) {})
    {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, bar).set(DBEF::bank, "B00002").set(DBEF::our_bank, "BANCA");
        bill.set(DBEF::due, march(31)).set(DBEF::kind, DBEF::bank_receipt).set(DBEF::amount, euro(50));
        // Comes last, so a caller can override any of the values above, as the bill without a bank
        // does.
        change(bill);
        return add_card(bill).code;
    }
    static Record<DBEF::Stored> bill(std::int32_t number) { return find_record(DBEF::by_number(number)); }
    static void correct_bill(std::int32_t number)
    {
        // The amount drops from 50 to 40. It does not take the bill out of the job's selection,
        // but it is no longer what was shown.
        change(DBEF::by_number(number), [](auto& bill) { bill.set(DBEF::amount, euro(40)); });
    }

    static void earn_commission(int amount)
    {
        Record<DBPR::Stored> commission;
        commission.set(DBPR::agent, "A1").set(DBPR::date, march(20)).set(DBPR::fixed_amount, euro(amount));
        EXPECT_GT(add_card(commission), 0);
    }
    static void sell(std::string_view article, int quantity, int day)
    {
        confirmed(draft("FT", day, hotel, {{std::string(article), quantity}}));
    }

    std::vector<Case> jobs_on_bills();
    std::vector<Case> jobs_on_documents();
    std::vector<Case> jobs_on_periods();
};

std::vector<Case> ChangedMeanwhile::jobs_on_bills()
{
    // One bill for each job: the first is ready to be printed, the second is definitive and paid,
    // and the third has no bank of ours yet.
    const std::int32_t to_send = new_bill();
    const std::int32_t paid = new_bill([](auto& bill) { bill.set(DBEF::definitive).set(DBEF::paid); });
    const std::int32_t to_assign = new_bill([](auto& bill) { bill.set(DBEF::our_bank, ""); });
    // The numbers are captured by value because the cases run after this function has returned.
    return {
        {"bills are assigned to a bank", Comes::at_the_question,
            [] { EXPECT_GE(assegna_effetti({.our_bank = "BANCA", .assigns = true}), 0); },
            [=] { correct_bill(to_assign); }, [=] { return bill(to_assign)[DBEF::our_bank] == "BANCA"; }},
        {"printed bills become definitive", Comes::at_the_question,
            [] { EXPECT_GE(stampa_effetti({.print = LIEF::Print::receipts, .our_bank = "BANCA"}), 0); },
            [=] { correct_bill(to_send); }, [=] { return bool(bill(to_send)[DBEF::definitive]); }},
        {"paid bills are deleted", Comes::at_the_question,
            [] { EXPECT_GE(stampa_effetti({.print = LIEF::Print::list, .deletes_paid = true}), 0); },
            [=] { change(DBEF::by_number(paid), [](auto& bill) { bill.set(DBEF::paid, false); }); },
            [=] { return !has_record(DBEF::by_number(paid)); }, false},
    };
}

std::vector<Case> ChangedMeanwhile::jobs_on_documents()
{
    Document note = draft("DT", 10, bar, {{"TAZ", 1}});
    // A note that is not to be invoiced is finished once confirmed, so the purge may take it.
    note.head.set(DBDF::to_invoice, false);
    const std::int32_t done_with = confirmed(note).number();
    const std::int32_t unconfirmed = saved(draft("FT", 12, hotel, {{"MAC", 1}})).number();
    const std::int32_t order = 1;
    // Fully evaded orders are the ones the order list may delete.
    change(DBOR::by_internal_number(order), [](auto& head) { head.set(DBOR::fully_evaded); });
    // In both listing cases the colleague changes a row and leaves the head alone. A job that
    // compared heads only would miss it and delete the document.
    return {
        {"listed notes are deleted", Comes::while_printing,
            [] {
                EXPECT_EQ(DocumentListingPanel().run({.notes = LIDF::Notes::all, .purges_notes = true}), 0);
            },
            [=] { change(DBRI::by_head(done_with), [](auto& row) { row.set(DBRI::description, "Tazza"); }); },
            [=] { return !has_record(DBDF::by_internal_number(done_with)); }},
        {"listed orders are deleted", Comes::while_printing,
            [] { EXPECT_EQ(lista_ord_cli({.purges = true}), 0); },
            [=] { change(DBRO::by_head(order), [](auto& row) { row.set(DBRO::description, "Tazza"); }); },
            [=] { return !has_record(DBOR::by_internal_number(order)); }},
        {"an invoice is deleted", Comes::at_the_question,
            [=, this] { ignore(DBXDeleteFiles(archive(DBDF::code), unconfirmed), "it is looked at"); },
            [=] {
                // The draft is confirmed while the question about its deletion stands. The answer
                // was given for a draft, so the invoice must stay; the repeated run asks about the
                // confirmed one and deletes it.
                Document document;
                EXPECT_GE(read_card(unconfirmed, document), 0);
                EXPECT_EQ(confirm(document), newly_confirmed);
            },
            [=] { return !has_record(DBDF::by_internal_number(unconfirmed)); }},
    };
}

std::vector<Case> ChangedMeanwhile::jobs_on_periods()
{
    EXPECT_GT(add_card(Record<DBAG::Stored>().set(DBAG::agent, "A1")), 0);
    // With the 5 that the colleague adds, the repeated settlement has to reach 15.
    earn_commission(10);
    auto counted = find_record(DBMG::by_code("ZUC"));
    // Records a count of 60 pieces on 30 March, which the inventory job then uses for its
    // correction.
    rules::note_count(counted, {rules::own_deposits, march(30), 60});
    EXPECT_GE(store_record(counted), 0);
    return {
        {"commissions are settled", Comes::at_the_question,
            [] { ignore(CommissionListPanel().run({.kind = LIPR::Kind::definitive}), "it is looked at"); },
            [] { earn_commission(5); },
            [] { return find_record(DBAG::by_code("A1"))[DBAG::fixed_earned] == euro(15); }},
        {"a counted stock is corrected", Comes::at_the_question,
            [] { EXPECT_EQ(InventoryPanel().run({.kind = INFI::Kind::differences, .adjusts = true}), 0); },
            [] { sell("ZUC", 10, 30); },
            [] {
                // The sale of 10 brings the stock from 70 to the counted 60, so this amount is the
                // same after both runs and cannot tell whether the job wrote. The count does: it
                // is gone once the correction is made. Taking off the printed difference of 10 as
                // well would leave 50.
                EXPECT_EQ(on_hand("ZUC"), Dec(60));
                return rules::counts_of(find_record(DBMG::by_code("ZUC")), rules::own_deposits).empty();
            }},
        {"movements become definitive", Comes::at_the_question,
            [] { ignore(StockCardPanel().run({.kind = SCHE::Kind::definitive}), "it is looked at"); },
            [] { sell("TAZ", 2, 30); },
            [] {
                // The status is read from the database again, because the copy in memory may be
                // older than what the job stored.
                EXPECT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
                return company_status()[SYST::movements_final_to] == march(30);
            }},
    };
}

TEST_F(ChangedMeanwhile, a_job_writes_what_was_printed_and_asked_or_nothing)
{
    // A braced list is evaluated from left to right and completely before the loop starts. All
    // three groups have therefore set up their records when the first case runs, and later cases
    // find what earlier ones left behind.
    for (const auto& cases : {jobs_on_documents(), jobs_on_bills(), jobs_on_periods()})
        for (const Case& one : cases) {
            SCOPED_TRACE(one.job);
            // The first run must write nothing because of the colleague. The second one starts
            // from the changed data and shows that the job was held up by the change and by
            // nothing else.
            run_beside_colleague(one);
            EXPECT_FALSE(one.has_written());
            run_alone(one);
            EXPECT_EQ(one.has_written(), one.writes_once_repeated);
        }
}

TEST_F(ChangedMeanwhile, a_remittance_is_confirmed_as_it_was_printed)
{
    Record<DBPM::Stored> fee;
    fee.set(DBPM::payee, "P00010").set(DBPM::type, lpmt::fee).set(DBPM::paid_on, march(2));
    const std::int32_t paid = add_card(fee).code;
    Remittance remittance;
    remittance.head.set(DBPM::type, lpmt::remittance).set(DBPM::month, 3).set(DBPM::slip, "F24");
    remittance.rows.emplace_back().set(DBRE::fee, paid);
    ASSERT_GT(add_card(remittance), 0);
    Fingerprint printed;
    // The fingerprint stands for the content at the time of printing; confirming compares it with
    // what is stored by then.
    ASSERT_EQ(read_content(remittance, printed), 0);
    // The remittance itself is untouched. The change is in the fee that its row refers to, and the
    // fingerprint has to cover that too.
    change(DBPM::by_number(paid), [](auto& changed) { changed.set(DBPM::withholding, euro(200)); });
    EXPECT_EQ(confirm_remittance(remittance.number(), printed), refusal::printed_data_changed);
    // The comma sets the amount and then returns 0 for success. The row now carries the same 200
    // as the fee's withholding.
    const auto take_withholding
        = [](Remittance& stored) { return stored.rows[0].set(DBRE::amount, euro(200)), 0; };
    // The extra parentheses keep the macro from splitting its argument at the comma between the
    // template arguments.
    ASSERT_GT((change_card<DBPM::Stored, DBRE::Stored>(remittance.number(), take_withholding)), 0);
    // Card and fingerprint are both taken afresh, as a new print would do; with the old
    // fingerprint the confirmation would be refused again.
    ASSERT_EQ(read_card(remittance.number(), remittance), 0);
    ASSERT_EQ(read_content(remittance, printed), 0);
    EXPECT_GE(confirm_remittance(remittance.number(), printed), 0);
}

}
}
