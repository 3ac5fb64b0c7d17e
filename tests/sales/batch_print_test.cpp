#include "norvo/sales/batch_print.h"

#include "common/errors-sales.h"
#include "records/DBEF.h"
#include "records/DBMV.h"
#include "records/DBPN.h"
#include "records/TBAI.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

using Change = std::function<void(Document&)>;

class Batches : public Sales {
protected:
    Batches()
    {
        panel.prepare();
        wanted.date = march(31);
        panel.agrees = [this](const std::string&) { return meanwhile(), says_yes; };
    }

    static Document note(int day, std::string_view customer, const Sold& sold, const Change& change = {})
    {
        Document document = draft("DT", day, customer, {sold});
        document.head.set(DBDF::to_invoice, true);
        if (change)
            change(document);
        return confirmed(document);
    }
    static std::vector<Record<DBDF::Stored>> invoices()
    {
        auto heads = all(DBDF::by_number());
        std::erase_if(heads, [](DocumentHead head) {
            return kind_of(head) == rules::DocumentKind::delivery_note || !head[DBDF::confirmed];
        });
        return heads;
    }
    static std::vector<Dec> totals()
    {
        std::vector<Dec> amounts;
        for (const auto& head : invoices()) {
            amounts.push_back(head[DBDF::total].euro);
            EXPECT_EQ(head[DBDF::number], std::ssize(amounts)) << "numbers have no gap";
        }
        return amounts;
    }
    static Dec bills()
    {
        Dec amount;
        for (const auto& bill : all(DBEF::by_number()))
            amount = amount + bill[DBEF::amount].euro;
        return amount;
    }
    Result run() { return panel.run(wanted); }

    Printed printed;
    BatchPrintPanel panel;
    STDF::Options& wanted = panel.options;
    std::function<void()> meanwhile = [] {};
    bool says_yes = true;
};

Change priced(const Dec& price)
{
    return [price](Document& note) { note.rows[0].set(DBRI::price, euro(price)); };
}

TEST_F(Batches, notes_with_the_same_terms_share_an_invoice_and_move_no_goods_again)
{
    const Document first = note(10, bar, {"TAZ", 1}, priced(100));
    note(11, bar, {"ZUC", 1}, priced(50));
    says_yes = false;
    EXPECT_LT(run(), 0);
    EXPECT_TRUE(invoices().empty());

    says_yes = true;
    ASSERT_EQ(run(), 0) << testing::PrintToString(printed.desk.said);
    EXPECT_EQ(totals(), std::vector {"177,00"_d});
    EXPECT_EQ(bills(), 177);
    EXPECT_EQ(on_hand("TAZ"), 69);
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf3].euro, 0);
    EXPECT_FALSE(has_record(DBMV::by_document(first.number())));
    EXPECT_EQ(all(DBMV::by_number()).back()[DBMV::invoice_number], "1");
    EXPECT_EQ(run(), refusal::no_delivery_chosen);
}

TEST_F(Batches, other_terms_make_another_invoice)
{
    const std::pair<const char*, Change> cases[] = {
        {"agent", [](Document& note) { note.head.set(DBDF::agent, "A1"); }},
        {"discount", [](Document& note) { note.head.set(DBDF::discount, "5"); }},
        {"payment", [](Document& note) { note.head.set(DBDF::payment, "BB"); }},
        {"bank", [](Document& note) { note.head.set(DBDF::bank, "B00001"); }},
        {"grouping", [](Document& note) { note.head.set(DBDF::groups_notes, false); }},
        {"free goods", [](Document& note) { note.head.set(DBDF::causal, "OMAG"); }},
    };
    for (const auto& [what, change] : cases) {
        const std::size_t before = invoices().size();
        note(10, bar, {"TAZ", 1});
        note(10, bar, {"ZUC", 1}, change);
        note(10, bar, {"TAZ", 1});
        EXPECT_EQ(run(), 0) << what << printed.desk.said.back();
        EXPECT_EQ(totals().size(), before + 2) << what;
    }
}

TEST_F(Batches, a_ninth_vat_code_waits_for_an_invoice_of_its_own)
{
    for (int i = 1; i <= 9; ++i) {
        const std::string code = "X" + std::to_string(i);
        Record<TBAI::Stored> rate = find_record(TBAI::by_code("10"));
        ASSERT_GT(store_record(rate.set(TBAI::AICD, code), 0), 0);
        note(10, bar, {"ZUC", 1}, [&](Document& note) { note.rows[0].set(DBRI::vat_code, code); });
    }
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), (std::vector {"228,80"_d, "28,60"_d}));
}

TEST_F(Batches, a_run_that_breaks_bills_every_note_exactly_once)
{
    note(10, hotel, {"TAZ", 1}, priced(100));
    Document second = note(11, bar, {"TAZ", 1}, priced(200));
    wanted.internal_numbers.from = 1;
    const auto last_bill = [](std::int32_t number) {
        change_settings([&](auto status) { status.set(SYST::last_bill, number); });
    };
    const auto counter = find_record(TBTD::by_code("02"));
    const std::tuple<const char*, std::function<void()>, std::function<void()>, std::size_t> breaks[] = {
        {"the number", [&] { ASSERT_GE(remove_record(counter), 0); },
            [&] { ASSERT_GE(store_record(Record<TBTD::Stored>(counter), 0), 0); }, 0},
        {"the second bill", [&] { last_bill(INT32_MAX - 1); }, [&] { last_bill(0); }, 1},
        {"a changed note", [&] { second.rows[0].set(DBRI::quantity, 2), second = saved(second); }, [] {}, 1},
    };
    for (const auto& [what, damage, mend, written] : breaks) {
        meanwhile = damage;
        EXPECT_LT(run(), 0) << what;
        mend();
        EXPECT_EQ(totals().size(), written) << what;
        EXPECT_EQ(all(DBPN::by_number()).size(), written) << what;
        EXPECT_EQ(bills(), 0) << what;
        EXPECT_TRUE(has_record(DBMV::by_document(second.number()))) << what;
        EXPECT_NE(printed.desk.said.back().find("non valgono"), std::string::npos) << what;
    }
    meanwhile = [] {};
    ASSERT_EQ(run(), 0);
    EXPECT_EQ(totals(), (std::vector {"122,00"_d, "488,00"_d}));
    EXPECT_EQ(all(DBPN::by_number()).size(), 2u);
    EXPECT_EQ(bills(), 488);
    EXPECT_EQ(on_hand("TAZ"), 67);
}

TEST_F(Batches, drafts_and_notes_not_to_invoice_stay_out)
{
    saved(draft("DT", 10, bar, {{"TAZ", 1}}));
    note(10, bar, {"TAZ", 1}, [](Document& note) { note.head.set(DBDF::to_invoice, false); });
    EXPECT_EQ(run(), refusal::no_delivery_chosen);
}

TEST_F(Batches, drafts_are_numbered_in_their_order_and_a_failure_leaves_no_gap)
{
    saved(draft("FT", 20, hotel, {{"MAC", 1}}));
    saved(draft("FT", 20, bar, {{"TAZ", 4}}));
    saved(draft("NC", 20, bar, {{"TAZ", 1}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    meanwhile = [] { change_settings([](auto status) { status.set(SYST::last_bill, INT32_MAX - 1); }); };
    EXPECT_LT(run(), 0);
    EXPECT_TRUE(printed.has_line({"Fattura 2"})) << printed.text();
    EXPECT_EQ(totals(), std::vector {"231,80"_d});

    meanwhile = [] { change_settings([](auto status) { status.set(SYST::last_bill, 0); }); };
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(totals(), (std::vector {"231,80"_d, "109,80"_d}));
    wanted.type = "NC";
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(all(DBPN::by_number()).size(), 3u);
    EXPECT_EQ(bills(), "109,80"_d) << "nobody pays a credit note";

    printed.pages.clear();
    wanted.type = "FT";
    wanted.reprint = true;
    meanwhile = [] { FAIL() << "a reprint asks nothing"; };
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(printed.pages.size(), 2u);
}

TEST_F(Batches, a_batch_looks_only_at_the_date_that_its_type_had_before)
{
    saved(draft("DT", 20, hotel, {{"TAZ", 1}}));
    saved(draft("DT", 19, hotel, {{"TAZ", 1}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "DT";
    EXPECT_EQ(run(), 0);
    printed.pages.clear();
    saved(draft("DT", 19, hotel, {{"TAZ", 1}}));
    EXPECT_LT(run(), 0);
    EXPECT_TRUE(printed.pages.empty());
}

}
}
