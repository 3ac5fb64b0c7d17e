// What a deleted document gives back: its number, and the bills that only it knew of.
#include "common/bills.h"
#include "common/documents.h"
#include "common/errors-sales.h"
#include "norvo/cards/deletion.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/year_change.h"
#include "records/DBEF.h"
#include "records/DBPN.h"
#include "tests/sales/sales_fixture.h"

using namespace norvo;

namespace {

class DeletedDocuments : public Sales {
protected:
    static void keep_ledger(bool posts)
    {
        change_settings([&](auto status) { status.set(SYST::posts_to_accounts, posts); });
    }
    static Document issue(std::string_view type, int day, std::string_view customer = hotel)
    {
        return confirmed(draft(type, day, customer, {{"TAZ", 1}}));
    }
    static std::int32_t next_number(std::string_view type)
    {
        return new_document(type, march(20)).head[DBDF::number];
    }
    static void remove(const Document& document)
    {
        ASSERT_GE(ZRTDeleteArc(DBDF::code, document.number()), 0);
    }
    // Deletes the journal entry behind the document's back, so that the document becomes one that
    // the ledger has lost. The entry is found by its reference, and it is deleted after the scan
    // has ended.
    static void take_out_of_the_ledger(const Document& invoice)
    {
        std::int32_t of_invoice = 0;
        for (const auto& entry : scan(DBPN::by_number()))
            if (entry[DBPN::document] == reference_of(invoice.head))
                of_invoice = entry.id;
        ASSERT_TRUE(dbx_do_deletefiles(*getnamedarchinfo(DBPN::code), of_invoice).ok());
    }
    static std::int32_t asked_about(const Document& document)
    {
        return get_extra_proc(DBDF::code)->may_delete(document.number());
    }
    // Adds up all bills and checks on the way that the total kept on the bar's card agrees. A
    // deletion that forgets this total fails here.
    static Dec billed()
    {
        Dec sum;
        for (const auto& bill : all(DBEF::by_number()))
            sum = sum + bill[DBEF::amount].euro;
        EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf2].euro, sum);
        return sum;
    }
};

}

TEST_F(DeletedDocuments, an_invoice_that_the_ledger_has_lost_gives_its_number_back)
{
    issue("FT", 12);
    const Document second = issue("FT", 13);
    Document last = issue("FT", 14);
    take_out_of_the_ledger(last);
    remove(last);
    EXPECT_EQ(next_number("FT"), 3);
    // The deleted invoice was of the 14th. This one is of the 13th and still gets number 3, which
    // needs the date of the last issue to go back as well.
    last = issue("FT", 13);
    EXPECT_EQ(last.head[DBDF::number], 3) << "its date is given back, too";

    // Number 2 is still used by its entry. When number 3 goes too, the count falls back to 2 and
    // not to 1.
    remove(second);  // the ledger keeps its entry, and so its number
    take_out_of_the_ledger(last);
    remove(last);
    EXPECT_EQ(issue("FT", 14).head[DBDF::number], 3);
}

TEST_F(DeletedDocuments, numbers_of_purged_ones_stay_on_paper)
{
    keep_ledger(false);
    // Without a stock reason the document moves no goods, so a purged one of this kind leaves no
    // movements from which its number could be learned.
    const auto of_services = [](std::string_view type, int day) {
        Document made = draft(type, day, hotel, {{"TAZ", 1}});
        made.head.set(DBDF::causal, "");
        return confirmed(made);
    };
    for (const char* type : {"DT", "FT"}) {
        issue(type, 10);
        // Numbers 2 and 3 are purged, in this order because the list is built from left to right.
        // After 4 and 5 are deleted the next is 4, and a document of the 12th is still accepted.
        for (const Document& purged : {issue(type, 11), of_services(type, 12)})
            ASSERT_TRUE(purge_document(purged.number()).ok());
        const Document deleted = issue(type, 13);
        const Document last = issue(type, 14);
        remove(deleted);
        remove(last);
        EXPECT_EQ(issue(type, 12).head[DBDF::number], 4) << type;
    }
}

TEST_F(DeletedDocuments, numbers_of_the_old_year_stay_on_paper_though_one_of_the_new_year_was_purged_last)
{
    issue("DT", 10);
    ASSERT_TRUE(purge_document(issue("DT", 11).number()).ok());
    const Document last = issue("DT", 13);
    const Unattended desk;
    ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    // The clock is moved into the new year so that a document of 4 January can be confirmed there
    // and purged.
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 5}; });
    Document of_new_year = draft("DT", 13, hotel, {{"TAZ", 1}});
    of_new_year.head.set(DBDF::date, day_number(2027, 1, 4));
    ASSERT_TRUE(purge_document(confirmed(of_new_year).number()).ok());
    // Goes back to the old year before the deletion. Number 2 was purged there and stays used, so
    // 3 is next; the purge of the new year may not hide this.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    remove(last);
    EXPECT_EQ(next_number("DT"), 3);
    install_clock(nullptr);
}

TEST_F(DeletedDocuments, an_invoice_without_ledger_takes_its_bills_along)
{
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    keep_ledger(false);
    const Document first = issue("FT", 12, bar);
    const Document second = issue("FT", 12, bar);
    EXPECT_EQ(all(DBEF::by_number()).size(), 2u);
    EXPECT_EQ(billed(), "54,90"_d);
    EXPECT_EQ(asked_about(first), 0);
    remove(first);
    // Each of the two bills loses the share of the first invoice, and half of the 54,90 remains.
    // The second invoice moves up to the first place in the bill.
    EXPECT_EQ(billed(), "27,45"_d);
    EXPECT_EQ(all(DBEF::by_number())[0][DBEF::document[0]][DBEF::Document::reference], "2");

    // Marks one bill of the two. The one in a list stays when the invoice goes, which is what the
    // warning tells; the other is deleted.
    change(DBEF::by_number(), [](auto& bill) { bill.set(DBEF::in_list); });
    EXPECT_EQ(asked_about(second), warning::bills_stay);
    remove(second);
    EXPECT_EQ(all(DBEF::by_number()).size(), 1u) << "a list has the other one";

    keep_ledger(true);
    // An invoice with an entry keeps its bills when it is deleted: the one in the list and two new
    // ones make three.
    const Document posted = issue("FT", 12, bar);
    EXPECT_EQ(asked_about(posted), warning::document_in_the_books);
    remove(posted);
    EXPECT_EQ(all(DBEF::by_number()).size(), 3u) << "its open item is still to be paid";
    EXPECT_EQ(get_extra_proc(DBPN::code)->may_delete(find_record(DBPN::by_number()).id),
        warning::bills_of_entry_stay);
}

TEST_F(DeletedDocuments, money_of_a_bill_that_names_no_invoice_stays)
{
    using namespace DBEF::Document;
    keep_ledger(false);
    const Document invoice = issue("FT", 12, bar);
    // Adds 10 to the first bill as a second part without a reference, and raises the bill's amount
    // by the same. When the invoice goes, that part may not go with it: it moves to the first
    // place and the bill stays open for 10.
    ASSERT_TRUE(change_card<DBEF::Stored>(find_record(DBEF::by_number()).id, [](auto& bill) {
        bill[DBEF::document[1]].set(instalment, euro("10"_d));
        bill.add(DBEF::amount, euro("10"_d));
        return 0;
    }).ok());
    EXPECT_EQ(billed(), "37,45"_d);
    remove(invoice);
    EXPECT_EQ(billed(), "10"_d);
    EXPECT_EQ(find_record(DBEF::by_number())[DBEF::document[0]][instalment].euro, "10"_d);
}
