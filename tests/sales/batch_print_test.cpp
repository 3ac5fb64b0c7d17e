/*
 * Tries the batch run of sales documents from end to end: delivery notes gathered into invoices,
 * and saved drafts numbered, printed and confirmed. A test stores notes or drafts, sets the
 * panel's options through wanted and calls run(). When the run asks the desk, the fixture keeps
 * the question, lets meanwhile disturb the data and then answers with says_yes. The outcome is
 * read back from the stored invoices, journal entries, bills and warehouse movements, and from the
 * messages in printed.desk.said. Those messages pile up over the runs of a test, so some tests
 * clear them in between.
 */
#include "norvo/sales/batch_print.h"

#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/lists.h"
#include "common/year-books.h"
#include "norvo/accounting/journal/journal_card.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/prints/vat_settlement.h"
#include "norvo/cards/deletion.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/lots.h"
#include "records/DBEF.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRP.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "records/TBPU.h"
#include "records/TBRV.h"
#include "records/TBVA.h"
#include "rules/user_operations.h"
#include "tests/database/failing_write.h"
#include "tests/prints/printed.h"
#include "tests/sales/row_sheet.h"

namespace norvo {
namespace {

using Change = std::function<void(Document&)>;

class Batches : protected FailingWrite, public Sales {
protected:
    Batches()
    {
        panel.prepare();
        wanted.date = march(31);
        // says_yes is read after meanwhile() has run, by the order of the comma operator, so a
        // meanwhile that looks at asked can still choose the answer to this very question. A later
        // question overwrites asked, which therefore holds the last one after a run.
        printed.desk.agrees = [this](std::string_view question) {
            asked = question;
            return meanwhile(), says_yes;
        };
    }

    static Document note(int day, std::string_view customer, const Sold& sold, const Change& change = {})
    {
        // The change comes after to_invoice is set, so it can take the mark away again, and before
        // the confirmation, so the note is confirmed with it.
        Document document = draft("DT", day, customer, {sold});
        document.head.set(DBDF::to_invoice, true);
        if (change)
            change(document);
        return confirmed(document);
    }
    static std::vector<Record<DBDF::Stored>> invoices()
    {
        auto heads = all(DBDF::by_number());
        // Whatever is confirmed and no delivery note stays in the list, so credit notes count as
        // well.
        std::erase_if(heads, [](DocumentHead head) {
            return kind_of(head) == rules::DocumentKind::delivery_note || !head[DBDF::confirmed];
        });
        return heads;
    }
    static std::vector<Dec> totals()
    {
        std::vector<Dec> amounts;
        // The size is read after the amount was added, so the nth head must have the number n.
        // Tests that start from another number or set the counter back count invoices() instead.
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
    static void set_last_number(int number)
    {
        // The next invoice gets the number after this one, so 0 leads to 1. Setting it below
        // numbers in use is how tests provoke one that is taken.
        change(TBTD::by_code("02"), [=](auto& type) { type.set(TBTD::TDu1, number); });
    }
    Result run() { return panel.run(wanted); }
    // The run has to come first, since the message looked at is the one that it adds.
    bool finds_nothing() { return run() == 0 && printed.desk.said.back().starts_with("Non c'è nessun"); }
    // Of customers who pay by bills.
    static void expect_books_to_agree()
    {
        // These must agree after a run that broke, too: the bills add up to the invoices, the
        // journal has as many entries as there are invoices, and the counter stands at the last
        // number used.
        Dec invoiced;
        for (const Dec& total : totals())
            invoiced = invoiced + total;
        EXPECT_EQ(bills(), invoiced);
        EXPECT_EQ(all(DBPN::by_number()).size(), invoices().size());
        EXPECT_EQ(last_issued("FT").number, std::ssize(invoices()));
    }

    Printed printed;
    BatchPrintPanel panel;
    // An alias of the panel's own options: an assignment here changes what the next run reads, and
    // what a run writes there can be checked here.
    STDF::Options& wanted = panel.options;
    std::function<void()> meanwhile = [] {};
    bool says_yes = true;
    std::string asked;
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
    // 100 at 22 % and 50 at 10 % make 122 + 55 = 177. The goods left with the notes, so one piece
    // of TAZ is gone and not two: the note's movement is replaced by one that bears the invoice's
    // number, and nothing is owed for uninvoiced notes any more.
    EXPECT_EQ(totals(), std::vector {"177,00"_d});
    EXPECT_EQ(bills(), 177);
    EXPECT_EQ(on_hand("TAZ"), 69);
    EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf3].euro, 0);
    EXPECT_FALSE(has_record(DBMV::by_document(first.number())));
    EXPECT_EQ(all(DBMV::by_number()).back()[DBMV::invoice_number], "1");
    EXPECT_TRUE(finds_nothing());
}

TEST_F(Batches, notes_that_wait_for_their_confirmation_are_named)
{
    note(10, bar, {"TAZ", 1});
    // Marked for invoicing but only saved, so the run leaves it out and names it by date and
    // customer.
    Document open = draft("DT", 11, hotel, {{"TAZ", 1}});
    open.head.set(DBDF::to_invoice, true);
    saved(open);
    ASSERT_EQ(run(), 0);
    EXPECT_NE(printed.desk.said.front().find("11/03/2026, Hotel Gabbiano"), std::string::npos);
}

TEST_F(Batches, other_terms_make_another_invoice)
{
    const std::pair<const char*, Change> cases[] = {
        {"agent", [](Document& note) { note.head.set(DBDF::agent, "A1"); }},
        {"discount", [](Document& note) { note.head.set(DBDF::discount, "5"); }},
        {"payment", [](Document& note) { note.head.set(DBDF::payment, "BB"); }},
        {"bank", [](Document& note) { note.head.set(DBDF::bank, "B00001"); }},
        {"grouping", [](Document& note) { note.head.set(DBDF::groups_notes, false); }},
        {"accounting reason", [](Document& note) { note.head.set(DBDF::reason, "FVSP"); }},
        {"tender", [](Document& note) { note.head.set(DBDF::traceability, "CIG:Z9Y8X7W6V5"); }},
        {"office", [](Document& note) { note.head.set(DBDF::office_code, "UF7K2Q"); }},
        {"buyer", [](Document& note) { note.head.set(DBDF::name, "Anna Rossi"); }},
        {"free goods", [](Document& note) { note.head.set(DBDF::causal, "OMAG"); }},
    };
    // The middle one of three notes differs. The other two must still share an invoice across it,
    // so each term adds two invoices: one would mean that the term is overlooked, three that a
    // note in between breaks up a group.
    for (const auto& [what, change] : cases) {
        const std::size_t before = invoices().size();
        note(10, bar, {"TAZ", 1});
        note(10, bar, {"ZUC", 1}, change);
        note(10, bar, {"TAZ", 1});
        EXPECT_EQ(run(), 0) << what << printed.desk.said.back();
        EXPECT_EQ(totals().size(), before + 2) << what;
    }
}

TEST_F(Batches, notes_of_two_months_share_no_invoice)
{
    // This overwrites the day given to note(), so the goods are of 27 February and of 2 and 31
    // March. The March invoice has two pieces against one, hence its greater total.
    const auto in_february = [](Document& note) { note.head.set(DBDF::date, Kt2ToDate(2026, 2, 27)); };
    note(1, bar, {"TAZ", 1}, in_february);
    note(2, bar, {"TAZ", 1});
    note(31, bar, {"TAZ", 1});
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals().size(), 2u);
    EXPECT_EQ(totals().back().compare(totals().front()), 1);
}

TEST_F(Batches, goods_from_before_and_after_a_vat_code_got_another_rate_share_no_invoice)
{
    note(10, bar, {"TAZ", 1}, priced(100));
    // The code stays 22 and only the rate behind it changes. 100 at 22 % is 122, and 100 + 50 at
    // 24 % are 186, so comparing codes alone would wrongly put all three together.
    change(TBAI::by_code("22"), [](auto& code) { code.set(TBAI::rate, 24); });
    note(20, bar, {"TAZ", 1}, priced(100));
    note(21, bar, {"TAZ", 1}, priced(50));
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), (std::vector {"122,00"_d, "186,00"_d}));
}

TEST_F(Batches, the_month_before_is_invoiced_with_its_last_day_while_an_invoice_can_have_it)
{
    const DayNumber third_of_april = Kt2ToDate(2026, 4, 3);
    install_clock([] { return DateRecord {.year = 2026, .month = 4, .day = 3}; });
    // prepare() proposes the date, so each look needs a panel that is newly opened. The fixture's
    // own keeps the date it was given.
    const auto proposed = [] {
        BatchPrintPanel opened;
        opened.prepare();
        return opened.options.date;
    };
    EXPECT_EQ(proposed(), third_of_april) << "nothing waits";
    const auto on_the_second
        = [](Document& note) { note.head.set(DBDF::date, Kt2ToDate(2026, 4, 2)).set(DBDF::number, 3); };
    note(10, bar, {"TAZ", 1}, priced(100));
    note(11, town, {"TAZ", 1}, priced(50));
    const Document later = note(2, bar, {"TAZ", 1}, on_the_second);
    // Goods of March wait, so its last day is proposed although today is 3 April. Once March is
    // settled no invoice can have that day, and today comes back.
    EXPECT_EQ(proposed(), march(31));
    change_settings([&](auto status) { status.set(SYST::settled_to, march(31)); });
    EXPECT_EQ(proposed(), third_of_april) << "the month is closed";
    change_settings([&](auto status) { status.set(SYST::settled_to, 0); });

    // Keeps the town's note for the second half. The invoice of 31 March takes the March note
    // alone, 100 + 22 % = 122. What is left for this customer is younger than the wanted day, so
    // the second run is cancelled and names it.
    wanted.customers.from = wanted.customers.to = bar;
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), std::vector {Dec(122)});
    EXPECT_EQ(asked.find("si contano"), std::string::npos) << asked;
    EXPECT_EQ(run(), database::code::cancelled);
    EXPECT_NE(printed.desk.said.back().find("È il n. 3 del 02/04/2026"), std::string::npos)
        << printed.desk.said.back();

    // The town's can't have that day any more.
    EXPECT_EQ(proposed(), march(31));
    // The last invoice is now of 2 April. Numbers follow the dates, so 31 March is out of reach
    // for the town's note, though March is still open.
    change(TBTD::by_code("02"), [&](auto& type) { type.set(TBTD::TDd1, third_of_april - 1); });
    EXPECT_EQ(proposed(), third_of_april);
    wanted.customers.from = wanted.customers.to = town;
    wanted.date = third_of_april;
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_NE(asked.find("si contano dal 03/04/2026"), std::string::npos) << asked;
    install_clock(nullptr);
}

TEST_F(Batches, notes_in_dollars_at_several_rates_share_an_invoice_at_that_of_its_own_day)
{
    const auto in_dollars = [](const Dec& rate) {
        return [rate](Document& note) {
            note.rows[0].set(DBRI::price, euro(100));
            note.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, rate);
        };
    };
    // The notes have 1,1 and 1,2, and the invoice uses neither. Its total stays in dollars, 200 +
    // 22 % = 244, while the bills are in euro at this rate: 244 / 1,25 = 195,20.
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    note(10, bar, {"TAZ", 1}, in_dollars("1,1"_d));
    note(11, bar, {"TAZ", 1}, in_dollars("1,2"_d));
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), std::vector {Dec(244)});
    EXPECT_EQ(bills(), "195,20"_d);
}

TEST_F(Batches, a_note_without_its_rate_is_named_and_the_others_are_invoiced)
{
    // The note that lacks its rate in the first round is never invoiced, so the second round names
    // it again as n. 2, and the invoices grow by one a round.
    for (const bool posts : {true, false}) {
        change_settings([&](auto status) { status.set(SYST::posts_to_accounts, posts); });
        note(posts ? 10 : 12, bar, {"TAZ", 1});
        const Document abroad = note(posts ? 11 : 13, hotel, {"TAZ", 1});
        // The rate is emptied in the stored head, so the run meets a note that is confirmed
        // already and yet can't be converted.
        change(DBDF::by_internal_number(abroad.number()),
            [](auto& head) { head.set(DBDF::currency, "US").set(DBDF::exchange_rate, {}); });
        printed.desk.said.clear();
        ASSERT_EQ(run(), 0) << printed.desk.said.back();
        EXPECT_NE(printed.desk.said.front().find("\nn. 2 del 11/03/2026, Hotel Gabbiano"), std::string::npos);
        EXPECT_EQ(find_record(DBDF::by_internal_number(abroad.number()))[DBDF::invoice_number], 0);
        EXPECT_EQ(invoices().size(), posts ? 1u : 2u);
    }
}

TEST_F(Batches, a_note_without_prices_is_named_and_waits_for_them)
{
    note(10, bar, {"TAZ", 1});
    // A collection charge alone doesn't make goods at 0 worth an invoice, so the note waits and is
    // named. The return at 0 waits with it and keeps its mark. Once the price of 190 is typed, the
    // next run makes the second invoice.
    const Document awaiting = note(11, hotel, {"MAC", 2}, [](Document& note) {
        priced(0)(note);
        note.head.set(DBDF::collection, euro(3));  // comes by itself
    });
    const Document back = note(12, hotel, {"MAC", -1}, priced(0));
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_NE(printed.desk.said.front().find("\nn. 2 del 11/03/2026, Hotel Gabbiano"), std::string::npos)
        << printed.desk.said.front();
    EXPECT_EQ(invoices().size(), 1u);
    EXPECT_TRUE(find_record(DBDF::by_internal_number(back.number()))[DBDF::to_invoice])
        << "nobody knows yet what it is worth";
    Document priced_later;
    ASSERT_TRUE(read_card(awaiting.number(), priced_later).ok());
    priced_later.rows[0].set(DBRI::price, euro(190));
    saved(priced_later);
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(invoices().size(), 2u);
}

TEST_F(Batches, what_only_its_transport_is_charged_for_is_invoiced_once_its_row_without_a_price_is_agreed)
{
    note(10, bar, {"MAC", 1}, [](Document& note) {
        note.rows[0].set(DBRI::price, euro(0));
        // Unlike a collection charge, transport makes the note worth an invoice by itself. The row
        // at 0 is then only asked about, and a no ends the run before anything is printed.
        note.head.set(DBDF::transport, euro(30));
    });
    says_yes = false;
    EXPECT_EQ(run(), database::code::cancelled);
    EXPECT_NE(asked.find("righe senza prezzo"), std::string::npos) << asked;
    EXPECT_NE(asked.find("\nn. 1 del 10/03/2026, Bar Aurora"), std::string::npos) << asked;
    EXPECT_EQ(printed.text(), "");
    says_yes = true;
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(invoices().size(), 1u);
}

TEST_F(Batches, crates_that_are_lent_for_nothing_on_purpose_need_no_word)
{
    // The crates are a copy of the first row with no price and a quantity of their own. The typed
    // terms say whether the empty price was put there by hand.
    const auto crates = [](std::uint32_t typed, int pieces) {
        return [=](Document& note) {
            note.rows.push_back(note.rows[0]);
            note.rows[1].set(DBRI::price, {}).set(DBRI::quantity, pieces).set(DBRI::typed_terms, typed);
        };
    };
    says_yes = false;
    // Three crates that go out without a price are asked about. They are not if the empty price
    // was typed, nor if the three come back.
    for (const auto& [typed, pieces, is_asked_about] :
        {std::tuple(0u, 3, true), {row_term::price, 3, false}, {0u, -3, false}}) {
        const Document lent = note(10, bar, {"TAZ", 1}, crates(typed, pieces));
        EXPECT_EQ(run(), database::code::cancelled);
        EXPECT_EQ(asked.find("righe senza prezzo") != std::string::npos, is_asked_about) << asked;
        // Otherwise the next round would find this note again and ask about its crates too.
        change(
            DBDF::by_internal_number(lent.number()), [](auto& head) { head.set(DBDF::to_invoice, false); });
    }
    says_yes = true;
    // A whole note without a price on purpose is worth no invoice, and it must not be listed among
    // those left out either.
    note(10, bar, {"MAC", 1},
        [](Document& note) { note.rows[0].set(DBRI::price, {}).set(DBRI::typed_terms, row_term::price); });
    printed.desk.said.clear();
    EXPECT_TRUE(finds_nothing());
    EXPECT_EQ(printed.desk.said.back().find("Restano fuori"), std::string::npos) << printed.desk.said.back();
}

TEST_F(Batches, others_goods_have_a_price_when_they_are_sold_and_none_when_they_go_back)
{
    const Document sent = note(10, bar, {"MAC", 1}, [](Document& note) {
        note.rows[0].set(DBRI::price, euro(0));
        note.head.set(DBDF::transport, euro(30));
    });
    says_yes = false;
    // The answer no leaves the note uninvoiced, so the same one serves both rounds and only its
    // causal changes. Goods of others need a price when the movement is a sale and none when it is
    // another unload.
    for (const auto& [does, is_asked_about] :
        {std::pair(rules::MovementType::sale, true), {rules::MovementType::other_unload, false}}) {
        change(TBCM::by_code(sent.head[DBDF::causal]), [&](auto& causal) {
            causal.set(TBCM::CMTP, static_cast<int>(does)).set(TBCM::CMme, lcmm::of_others);
        });
        EXPECT_EQ(run(), database::code::cancelled);
        EXPECT_EQ(asked.find("righe senza prezzo") != std::string::npos, is_asked_about) << asked;
    }
}

TEST_F(Batches, an_office_that_is_asked_for_its_vat_is_named_before_it_is_invoiced)
{
    // With FV as the reason of the type the office is named, with FVSP there is nothing to tell.
    // The invoice is made in both rounds.
    for (const auto& [reason, is_told] : {std::pair("FV", true), {"FVSP", false}}) {
        change(TBTD::by_code("FT"), [&](auto& type) { type.set(TBTD::TDCC, reason); });
        note(10, town, {"TAZ", 1});
        ASSERT_EQ(run(), 0) << printed.desk.said.back();
        const std::string& first = printed.desk.said.front();
        EXPECT_EQ(first.find("come FVSP:\nn. 1 del 10/03/2026, Comune") != std::string::npos, is_told)
            << first;
        printed.desk.said.clear();
    }
}

TEST_F(Batches, drafts_that_ask_an_office_for_its_vat_are_named_while_nothing_is_printed)
{
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    saved(draft("FT", 10, town, {{"TAZ", 1}}));
    says_yes = false;
    EXPECT_EQ(run(), database::code::cancelled);
    EXPECT_NE(asked.find("come FVSP:\n10/03/2026, Comune"), asked.npos) << asked;
    EXPECT_TRUE(invoices().empty());
    // Here the reason is set on the draft itself and not on its type, and that is enough to
    // silence the remark.
    change(DBDF::by_internal_number(1), [](auto& head) { head.set(DBDF::reason, "FVSP"); });
    EXPECT_EQ(run(), database::code::cancelled);
    EXPECT_EQ(asked.find("FVSP"), asked.npos) << asked;
}

// Two advances take both places with their parts at 22 %.
TEST_F(Batches, advances_that_have_no_place_are_named_before_anything_is_printed)
{
    for (const char* const type : {"DT", "FT"}) {
        Document goods = draft(type, 31, bar, {{"TAZ", 10}, {"ZUC", 10}});
        // Each paid invoice has two TAZ at 22 % and a ZUC of 26 at 10 %. The parts at 22 % fill
        // the places, so 2 x 26 = 52 at 10 % are left over, and the question has to say so.
        for (const auto& slot : DBDF::advance) {
            const Document paid = confirmed(draft("FT", 31, bar, {{"TAZ", 2}, {"ZUC", 1}}));
            auto advance = goods.head[slot];
            advance.set(DBDF::Advance::document, paid.number());
            ASSERT_EQ(propose_advance({document_fields.head, goods.head.bytes()}, advance), 0);
        }
        // The first letter tells the two ways apart: a DT is confirmed and then invoiced, an FT
        // stays a draft and is printed.
        goods.head.set(DBDF::to_invoice, *type == 'D');
        if (*type == 'D') {
            goods = confirmed(goods);
        } else {
            wanted.work = STDF::Work::printing;
            wanted.type = type;
            goods = saved(goods);
        }
        says_yes = false;
        EXPECT_EQ(run(), database::code::cancelled);
        EXPECT_NE(asked.find(": 52,00 con IVA 10"), asked.npos) << asked;
        // Takes the 52 off by hand: a copy of the ZUC row keeps its VAT code, and a quantity of -1
        // at 52 makes the deduction. With that row in the document the remark has to go.
        Record<DBRI::Stored> row(goods.rows[1]);
        row.set(DBRI::article, "#").set(DBRI::quantity, rules::RowQuantity(-1));
        goods.rows.push_back(row.set(DBRI::price, euro(52)));
        ASSERT_EQ(total_document(goods), 0);
        ASSERT_GT(put_card(goods), 0);
        says_yes = true;
        ASSERT_EQ(run(), 0) << printed.desk.said.back();
        EXPECT_EQ(asked.find("con IVA 10"), asked.npos) << asked;
    }
}

TEST_F(Batches, what_was_paid_for_a_later_note_is_not_asked_for_again)
{
    note(10, bar, {"TAZ", 4});
    // Four pieces are 90, with VAT 109,80. This note shares the first one's invoice of 219,60,
    // which must take over the 25 although its first note has none. The third note's advance
    // leaves 90 - 50 = 40, with VAT 48,80, on an invoice of its own.
    note(11, bar, {"TAZ", 4}, [](Document& note) { note.head.set(DBDF::down_payment, euro(25)); });
    note(12, bar, {"TAZ", 4}, [](Document& note) {
        using namespace DBDF::Advance;
        note.head[DBDF::advance[0]].set(vat_code, "22").set(taxable, euro(50)).set(vat, euro(11));
    });
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), (std::vector {"219,60"_d, "48,80"_d}));
    EXPECT_EQ(invoices().at(0)[DBDF::down_payment].euro, 25);
}

TEST_F(Batches, a_ninth_vat_code_waits_for_an_invoice_of_its_own)
{
    // The codes are copies of that for 10 %, each on a note of one ZUC at 26, which is 28,60 with
    // VAT. Eight codes fill an invoice, 8 x 28,60 = 228,80, and the ninth note gets the second.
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
    // With INT32_MAX - 1 as the last number, one more bill can be numbered and the one after it
    // can't.
    const auto last_bill = [](std::int32_t number) {
        change_settings([&](auto status) { status.set(SYST::last_bill, number); });
    };
    const auto counter = find_record(TBTD::by_code("02"));
    // Each break happens while a question is open, when the run has already read the notes. The
    // last value counts the invoices there are by then, over all breaks so far. The hotel's comes
    // first and has no bills, so it is written in the second round. The bar's fails until the end,
    // without leaving a bill, and its note keeps its warehouse movement.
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
    // The third break left the bar's note with two pieces, so its invoice is 400 + 22 % = 488, and
    // the bills are for that one alone. Three pieces in all have left the stock.
    EXPECT_EQ(totals(), (std::vector {"122,00"_d, "488,00"_d}));
    EXPECT_EQ(all(DBPN::by_number()).size(), 2u);
    EXPECT_EQ(bills(), 488);
    EXPECT_EQ(on_hand("TAZ"), 67);
}

TEST_F(Batches, whichever_write_is_refused_notes_invoices_journal_and_bills_agree)
{
    const Document notes[]
        = {note(10, bar, {"TAZ", 1}, priced(100)), note(11, bar, {"ZUC", 1}, [](Document& note) {
               priced(50)(note);
               note.head.set(DBDF::agent, "A1");
           })};
    int nth = 0;
    // Each question arms the refusal one write further on, so the rounds walk through the writes
    // of a run. The loop's step disarms it after the checks, and the limit of 200 ends a loop
    // whose runs never succeed.
    meanwhile = [&] { refuse_write(++nth); };
    for (; invoices().size() < std::size(notes) && nth < 200 && !HasFailure(); refuse_write(0)) {
        const Result result = run();
        SCOPED_TRACE(nth);
        const std::size_t written = invoices().size();
        EXPECT_EQ(result.ok(), written == std::size(notes));
        expect_books_to_agree();
        // Invoices are written whole and in the order of the notes. So the first notes, as many as
        // there are invoices, bear numbers 1 and 2 and have given up their movements, and the rest
        // are as they were before.
        for (std::size_t i = 0; i < std::size(notes); ++i) {
            const auto head = find_record(DBDF::by_internal_number(notes[i].number()));
            EXPECT_EQ(head[DBDF::invoice_number], i < written ? i + 1 : 0);
            EXPECT_EQ(has_record(DBMV::by_document(notes[i].number())), i >= written);
        }
    }
    // Proves that the refusals reached the run: without them both invoices would be there after
    // the first round.
    EXPECT_GT(nth, 10);
    EXPECT_EQ(totals(), (std::vector {"122,00"_d, "55,00"_d}));
    EXPECT_EQ(on_hand("TAZ"), 69);
}

TEST_F(Batches, whichever_write_is_refused_every_draft_is_posted_once)
{
    saved(draft("FT", 20, bar, {{"TAZ", 4}}));
    saved(draft("FT", 20, bar, {{"ZUC", 1}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    int nth = 0;
    meanwhile = [&] { refuse_write(++nth); };
    // The run is part of the condition, so the body sees failed runs only. Drafts that were posted
    // must be complete by then, and the next run goes on with those that are left.
    for (; !run().ok() && nth < 200 && !HasFailure(); refuse_write(0)) {
        SCOPED_TRACE(nth);
        expect_books_to_agree();
    }
    EXPECT_GT(nth, 10);
    expect_books_to_agree();
    EXPECT_EQ(totals(), (std::vector {"109,80"_d, "28,60"_d}));
}

TEST_F(Batches, notes_older_than_last_month_are_named_before_they_are_invoiced)
{
    note(10, bar, {"TAZ", 1});
    says_yes = false;
    // 31 March plus 31 days is 1 May, two months after that of the goods, and the no comes before
    // the print. Plus 30 it is 30 April, still the month after: the page is printed and only then
    // refused.
    wanted.date = march(31) + 31;
    EXPECT_LT(run(), 0);
    EXPECT_NE(asked.find("hanno più di un mese:\nn. 1 del 10/03/2026, Bar"), std::string::npos) << asked;
    EXPECT_TRUE(printed.pages.empty());
    wanted.date = march(31) + 30;
    EXPECT_LT(run(), 0);
    EXPECT_EQ(printed.pages.size(), 1u);
}

TEST_F(Batches, their_vat_is_of_the_month_of_the_goods_while_that_is_open)
{
    const auto april = [](int day) { return Kt2ToDate(2026, 4, day); };
    // Goods of 10 March throughout. An invoice of 2 April counts back to 31 March. It keeps its
    // own day if its VAT falls due on payment, if March is settled already, or if it is of May,
    // two months on.
    const struct {
        DayNumber date;
        DayNumber settled_to;
        std::string reason;
        DayNumber expected;
    } cases[] = {
        {march(31), 0, "FV", march(31)},
        {april(2), 0, "FV", march(31)},
        {april(3), 0, "FVD", april(3)},  // falls due when it is paid
        {april(4), march(31), "FV", april(4)},
        {Kt2ToDate(2026, 5, 4), 0, "FV", Kt2ToDate(2026, 5, 4)},
    };
    for (const auto& c : cases) {
        // The settlement is lifted before the note is made and set again after it, so that it
        // bears on the invoice and not on the note.
        change_settings([&](auto status) { status.set(SYST::settled_to, 0); });
        note(10, bar, {"TAZ", 1}, priced(100));
        change_settings([&](auto status) { status.set(SYST::settled_to, c.settled_to); });
        change(TBTD::by_code("FT"), [&](auto& type) { type.set(TBTD::TDCC, c.reason); });
        wanted.date = c.date;
        ASSERT_EQ(run(), 0) << printed.desk.said.back();
        EXPECT_EQ(database::vat_date_of(all(DBPN::by_number()).back()), c.expected) << c.date;
    }
    Settlement settlement;
    ASSERT_TRUE(sum_period({march(1), march(31)}, {}, settlement, Waits::to_the_end).ok());
    // Two of the five invoices count in March, each with 22 of VAT.
    EXPECT_EQ(settlement.figures[TBLQ::owed], 44);

    // Whoever moves the second one's entry to another month moves its VAT along.
    const std::int32_t moved = all(DBPN::by_number())[1][DBPN::number];
    const Result written
        = change_entry(moved, [](JournalEntry& entry) { entry.head.set(DBPN::date, Kt2ToDate(2026, 5, 5)); });
    ASSERT_TRUE(written.ok()) << written.code;
    // A VAT date of 0 means that the entry's own date counts, here 5 May. March keeps 22. April
    // and May have the invoices of 4 April and 4 May and the moved one, 3 x 22 = 66; the FVD one
    // is not owed yet.
    EXPECT_EQ(find_record(DBPN::by_number(moved))[DBPN::vat_date], 0);
    ASSERT_TRUE(sum_period({march(1), march(31)}, {}, settlement, Waits::to_the_end).ok());
    EXPECT_EQ(settlement.figures[TBLQ::owed], 22);
    ASSERT_TRUE(sum_period({april(1), Kt2ToDate(2026, 5, 31)}, {}, settlement, Waits::to_the_end).ok());
    EXPECT_EQ(settlement.figures[TBLQ::owed], 66);

    // The sender's copy of the fourth one comes again, and knows nothing of the settlement here.
    change_settings([&](auto status) { status.set(SYST::settled_to, march(31)); });
    const std::int32_t late = all(DBPN::by_number())[3][DBPN::number];
    // The change succeeds, but the VAT date that it brings is not taken, because March is settled
    // by now.
    const Result again
        = change_entry(late, [&](JournalEntry& entry) { entry.head.set(DBPN::vat_date, march(31)); });
    EXPECT_TRUE(again.ok()) << again.code;
    EXPECT_EQ(database::vat_date_of(all(DBPN::by_number())[3]), april(4));
}

TEST_F(Batches, an_entry_that_is_deleted_and_typed_again_counts_in_the_month_of_the_goods)
{
    note(10, bar, {"TAZ", 1}, priced(100));
    wanted.date = Kt2ToDate(2026, 4, 2);
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    const auto entry = all(DBPN::by_number()).back();
    const std::int32_t record = find_record(DBPN::by_number(entry[DBPN::number])).id;
    ASSERT_TRUE(dbx_do_deletefiles(archive(DBPN::code), record).ok());

    const std::int32_t document = invoices().front()[DBDF::internal_number];
    // No invoice has the number 99, so that entry counts on its own date and the invoice stays out
    // of the accounts. Number 1 finds the invoice, takes the month of its goods and clears the
    // mark. It has to be the second, since it changes the state that the first one checks.
    for (const auto& [number, expected] : {std::pair("99", wanted.date), {"1", march(31)}}) {
        RowSheet again(DBPN::code, DBPN::invoice);
        EXPECT_EQ(again.choose(DBPN::date, wanted.date), 0);
        EXPECT_EQ(again.type(DBPN::reason, "FV"), 0);
        EXPECT_EQ(again.type(journal::MOCF, bar), 0);
        EXPECT_EQ(again.type(DBPN::document, number), 0);
        Row& row = again.add(journal::line_account, "40.01.001");
        EXPECT_EQ(again.enter(row, DBRN::taxable, Dec(100)), 0);
        EXPECT_EQ(again.enter(row, DBRN::vat_code, "22"), 0);
        const auto saved = record_by_id<DBPN::Stored>(again.save());
        EXPECT_EQ(database::vat_date_of(saved), expected) << number;
        EXPECT_EQ(
            find_record(DBDF::by_internal_number(document))[DBDF::not_in_accounts], expected == wanted.date);
    }
}

TEST_F(Batches, months_of_the_quarter_that_a_firm_settles_are_not_told_apart)
{
    const DayNumber may = Kt2ToDate(2026, 5, 4);
    // The goods are of April and the invoice of May. Settled by the month these are two periods,
    // so the question tells of the one to 30 April. The quarter from April to June holds both, so
    // nothing is told and the VAT date stays 0.
    for (const int settles : {lliq::monthly, lliq::quarterly}) {
        change(TBUT::by_code(), [&](auto& company) { company.set(TBUT::UTli, settles); });
        open_company();
        note(10, bar, {"TAZ", 1}, [](Document& april) {
            april.rows[0].set(DBRI::price, euro(100));
            april.head.set(DBDF::date, Kt2ToDate(2026, 4, 10));
        });
        wanted.date = may;
        ASSERT_EQ(run(), 0) << printed.desk.said.back();
        const bool is_told = asked.find("liquidazione al 30/04/2026") != std::string::npos;
        EXPECT_EQ(is_told, settles == lliq::monthly) << asked;
        EXPECT_EQ(all(DBPN::by_number()).back()[DBPN::vat_date] != 0, is_told);
    }
}

TEST_F(Batches, invoices_bear_a_day_on_which_one_could_be_confirmed_by_hand)
{
    note(10, bar, {"TAZ", 1});
    // Both days must be refused without postings to the accounts as well, so the check may not
    // depend on them.
    for (const bool posts : {true, false}) {
        change_settings([&](auto status) { status.set(SYST::posts_to_accounts, posts); });
        wanted.date = static_cast<DayNumber>(today() + 1);
        EXPECT_EQ(run(), refusal::date_in_future) << posts;
        wanted.date = Kt2ToDate(2025, 12, 31);
        EXPECT_EQ(run(), refusal::year_is_closed) << posts;
    }
    EXPECT_TRUE(invoices().empty());
}

TEST_F(Batches, a_day_of_another_year_is_refused_for_its_year_where_younger_invoices_are_there_too)
{
    note(10, bar, {"TAZ", 1});
    // This invoice of March makes the wanted day too early for the numbering, too. The closed year
    // must still be the reason that is given.
    confirmed(draft("FT", 12, hotel, {{"TAZ", 1}}));
    wanted.date = Kt2ToDate(2025, 12, 31);
    EXPECT_EQ(run(), refusal::year_is_closed);
}

TEST_F(Batches, invoices_before_the_last_entry_of_their_register_are_refused_with_its_day)
{
    note(10, bar, {"TAZ", 1});
    // The credit note stands in the same register, so its day is the earliest that an invoice can
    // have. That day itself is allowed.
    confirmed(draft("NC", 20, hotel, {{"TAZ", 1}}));
    wanted.date = march(19);
    EXPECT_LT(run(), 0);
    EXPECT_NE(printed.desk.said.back().find("20/03/2026"), std::string::npos) << printed.desk.said.back();
    wanted.date = march(20);
    EXPECT_EQ(run(), 0);
}

TEST_F(Batches, nothing_is_printed_for_days_whose_vat_is_closed)
{
    note(10, bar, {"TAZ", 1});
    const auto is_refused = [this] { return !run().ok() && printed.pages.empty(); };
    // The wanted day is 31 March. It is refused if either the printed register or the settlement
    // reaches it, and accepted when both end on 30 March.
    change(TBRV::by_code("V1"), [](auto& book) { book.set(TBRV::printed_to, march(31)); });
    EXPECT_TRUE(is_refused());
    change(TBRV::by_code("V1"), [](auto& book) { book.set(TBRV::printed_to, march(30)); });
    change_settings([](auto status) { status.set(SYST::settled_to, march(31)); });
    EXPECT_TRUE(is_refused());
    change_settings([](auto status) { status.set(SYST::settled_to, march(30)); });
    EXPECT_EQ(run(), 0);
}

TEST_F(Batches, every_answer_narrows_the_notes)
{
    note(10, bar, {"TAZ", 1}, [](Document& note) { note.head.set(DBDF::groups_notes, false); });
    // The options are put back after each answer, so that none can hide behind the one before. The
    // last check finds the note with the options as proposed, which shows that it was the answers
    // that left it out.
    const STDF::Options proposed = wanted;
    const std::pair<const char*, std::function<void()>> answers[] = {
        {"customer", [&] { wanted.customers.from = hotel; }},
        {"number", [&] { wanted.numbers.from = 2; }},
        {"order", [&] { wanted.orders.to = 9; }},
        {"type", [&] { wanted.note_type = "01"; }},
        {"agent", [&] { wanted.agent = "A1"; }},
        {"grouping", [&] { wanted.only_grouped = true; }},
    };
    for (const auto& [what, narrow] : answers) {
        narrow();
        EXPECT_TRUE(finds_nothing()) << what;
        wanted = proposed;
    }
    EXPECT_FALSE(finds_nothing());
}

TEST_F(Batches, serial_numbers_follow_the_descriptions_of_their_row)
{
    change_settings(
        [](auto status) { status.set(SYST::lots_on_unloads, true).set(SYST::deferred_lot_rows, 1); });
    const Document delivered = note(10, bar, {"MAC", 2},
        [](Document& note) { make_description(DocumentTrade(note).insert_row(1), "Con filtro"); });
    // The two lots cover the row's two pieces. On the invoice they must come below the note's own
    // description and not between it and the article.
    const RowWithLots row {1, "MAC", {{0, "S1", 1}, {0, "S2", 1}}};
    ASSERT_GE(manage_mv2lotti(find_record(DBMV::by_document(delivered.number())), {&row, 1}), 0);
    ASSERT_EQ(run(), 0);
    std::vector<std::string> texts;
    for (const auto& written : all(DBRI::by_head(invoices().at(0)[DBDF::internal_number])))
        texts.push_back(written[DBRI::description]);
    const std::string article = delivered.rows[0][DBRI::description];
    EXPECT_EQ(texts,
        (std::vector<std::string> {"DdT nr. 1 del 10/03/26", article, "Con filtro", "S/N S1", "S/N S2"}));
}

TEST_F(Batches, the_panel_stays_closed_while_an_account_of_the_postings_is_missing)
{
    EXPECT_EQ(panel.may_open(), 0);
    ASSERT_GE(remove_record(find_record(DBSK::by_code(fixed_codes()[TBXF::FXSB]))), 0);
    EXPECT_EQ(panel.may_open(), refusal::invoice_codes_missing);
}

TEST_F(Batches, drafts_and_notes_not_to_invoice_stay_out)
{
    saved(draft("DT", 10, bar, {{"TAZ", 1}}));
    // This one is confirmed without the mark, the other has only been saved: either is enough to
    // keep a note out.
    note(10, bar, {"TAZ", 1}, [](Document& note) { note.head.set(DBDF::to_invoice, false); });
    EXPECT_TRUE(finds_nothing());
}

TEST_F(Batches, a_draft_whose_goods_lack_their_lots_waits_and_the_others_are_confirmed)
{
    change_settings([](auto status) { status.set(SYST::lots_on_unloads).set(SYST::SLGD, march(1)); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::has_lots, true); });
    Document draft_of_lots = saved(draft("DT", 11, bar, {{"TAZ", 1}, {"MAC", 2}}));
    Document other = saved(draft("DT", 10, hotel, {{"TAZ", 1}}));
    // Lots for one piece of two are not enough, so the run leaves this draft and confirms the
    // other. Confirming it by hand gives the refusal itself, until the lots cover both pieces.
    const auto give = [&](const Dec& pieces) {
        const RowWithLots row {2, "MAC", {{0, "L", pieces}}};
        return manage_mv2lotti(find_record(DBMV::by_document(draft_of_lots.number())), {&row, 1});
    };
    ASSERT_GE(give(1), 0);
    wanted.work = STDF::Work::printing;
    wanted.type = "DT";
    ASSERT_EQ(run(), 0);
    EXPECT_NE(printed.desk.said.at(0).find("\n11/03/2026, Bar Aurora"), std::string::npos);
    ASSERT_GE(read_card(other.number(), other), 0);
    EXPECT_TRUE(other.head[DBDF::confirmed]);
    EXPECT_EQ(confirm(draft_of_lots), refusal::row_without_lots);
    ASSERT_GE(give(2), 0);
    EXPECT_EQ(confirm(draft_of_lots), newly_confirmed);
}

TEST_F(Batches, a_draft_waits_that_its_customer_has_no_credit_for_by_now)
{
    change_settings([](auto status) { status.set(SYST::checks_credit); });
    for (const std::string_view customer : {bar, hotel, town})
        change(DBCF::by_code(customer), [](auto& card) { card.set(DBCF::CFFI, euro(500)); });
    // 300 + 22 % is 366, within the credit of 500. The hotel's second draft would bring it to 732
    // and waits, though its first is confirmed. A credit of 1000 then covers both.
    for (const std::string_view customer : {bar, hotel, hotel, town}) {
        Document note = draft("DT", 11, customer, {{"MAC", 1}});
        note.head.set(DBDF::to_invoice, true);
        note.rows[0].set(DBRI::price, euro(300));
        saved(note);
    }
    // Blocked after its draft was saved, so the refusal must come from the card as it is when the
    // batch runs.
    change(DBCF::by_code(town), [](auto& card) { card.set(DBCF::CFfs, lfid::blocked); });
    wanted.work = STDF::Work::printing;
    wanted.type = "DT";
    ASSERT_EQ(run(), 0);
    const auto state_of = [](std::int32_t number) {
        return static_cast<bool>(record_by_id<DBDF::Stored>(number)[DBDF::confirmed]);
    };
    EXPECT_EQ((std::vector {state_of(1), state_of(2), state_of(3), state_of(4)}),
        (std::vector {true, true, false, false}));
    const std::string& told = printed.desk.said.at(0);
    EXPECT_NE(told.find("Hotel Gabbiano, numero interno 3"), std::string::npos) << told;
    EXPECT_NE(told.find("numero interno 4"), std::string::npos) << told;

    change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFFI, euro(1000)); });
    ASSERT_EQ(run(), 0);
    EXPECT_TRUE(state_of(3)) << "he has credit again";
}

TEST_F(Batches, drafts_are_numbered_in_their_order_and_a_failure_leaves_no_gap)
{
    saved(draft("FT", 20, hotel, {{"MAC", 1}}));
    saved(draft("FT", 20, bar, {{"TAZ", 4}}));
    saved(draft("NC", 20, bar, {{"TAZ", 1}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    // One bill can still be numbered, which is too few for the bar's invoice. The hotel's has none
    // and is confirmed as number 1. The bar's is on paper as Fattura 2 when it fails, and the next
    // run gives it that same number.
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

TEST_F(Batches, numbers_follow_the_dates_and_a_late_or_early_draft_waits)
{
    // Saved against the order of their dates on purpose: the invoice of the 22nd must get number
    // 1. The wanted day of 10 March doesn't hold the drafts back, and the run moves it on to that
    // of the last invoice at least.
    saved(draft("FT", 25, hotel, {{"MAC", 1}}));
    saved(draft("FT", 22, bar, {{"TAZ", 4}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    wanted.date = march(10);
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(totals(), (std::vector {"109,80"_d, "231,80"_d}));
    EXPECT_GE(wanted.date, march(25)) << "deferred invoices can't be older now";

    saved(draft("FT", 24, town, {{"ZUC", 1}}));
    saved(draft("FT", 26, hotel, {{"ZUC", 2}}));
    saved(draft("FT", 27, bar, {{"ZUC", 3}}));
    printed.desk.said.clear();
    // Today is the 26th and the last invoice is of the 25th. The draft of the 24th is too late and
    // that of the 27th too early, so only the one between them is issued, 2 x 28,60 = 57,20.
    install_clock([] { return DateRecord {.year = 2026, .month = 3, .day = 26}; });
    EXPECT_EQ(run(), 0);
    install_clock(nullptr);
    EXPECT_EQ(totals(), (std::vector {"109,80"_d, "231,80"_d, "57,20"_d}));
    for (const std::string waiting : {"24/03/2026, Comune di Valfonda", "27/03/2026, Bar Aurora"})
        EXPECT_NE(printed.desk.said.front().find(waiting), std::string::npos) << printed.desk.said.front();
}

TEST_F(Batches, numbers_that_are_on_paper_already_are_asked_about_once)
{
    // Number 40 of year 26 is taken by a record that has no invoice here, while the invoices are
    // still to begin at 1.
    WholeCard<DBPA::Stored, DBRP::Stored> from_elsewhere;
    from_elsewhere.head.set(DBPA::party, hotel).set(DBPA::year, "26").set(DBPA::document, "40");
    from_elsewhere.head.set(DBPA::document_date, march(2)).set(DBPA::taxable, euro(100));
    ASSERT_GT(add_card(from_elsewhere), 0);
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    std::string question;
    // This question has a callback of its own, so it leaves asked and meanwhile alone. The comma
    // keeps the words and then gives the answer.
    printed.desk.decides = [&](std::string_view words) { return question = words, says_yes; };
    const auto issue_another = [&](std::string_view customer) {
        saved(draft("FT", 12, customer, {{"TAZ", 1}}));
        question.clear();
        return run();
    };

    says_yes = false;
    EXPECT_LT(issue_another(bar), 0);
    EXPECT_NE(question.find("c'è già il numero 40, di Hotel Gabbiano"), std::string::npos) << question;
    EXPECT_TRUE(invoices().empty());
    says_yes = true;
    // The refused draft is still there, so no other is saved for this run. After the yes, the next
    // invoice passes without a question although 40 is still ahead.
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(issue_another(bar), 0);
    EXPECT_EQ(question, "");

    // The next number would be the bar's 1 again, so a new question comes and names the bar. After
    // the yes the following invoice passes once more. From 40 on, the numbers in use are all
    // behind.
    set_last_number(0);
    EXPECT_EQ(issue_another(town), 0);
    EXPECT_NE(question.find("c'è già il numero 1, di Bar Aurora"), std::string::npos) << question;
    EXPECT_EQ(issue_another(hotel), 0);
    EXPECT_EQ(question, "");

    set_last_number(40);
    EXPECT_EQ(issue_another(hotel), 0);
    EXPECT_EQ(question, "");
    EXPECT_EQ(invoices().size(), 5);
}

TEST_F(Batches, a_later_number_that_is_taken_ends_it_before_the_print)
{
    set_last_number(1);
    confirmed(draft("FT", 12, bar, {{"TAZ", 1}}));
    for (const auto work : {STDF::Work::printing, STDF::Work::invoicing}) {
        // The bar has number 2. Counting from 0, the first document would get 1, which is free,
        // and the second one 2. The run must look at all its numbers beforehand: it ends without a
        // page, and the first document is not written either.
        set_last_number(0);
        for (const auto customer : {hotel, town}) {
            if (work == STDF::Work::printing)
                saved(draft("FT", 12, customer, {{"TAZ", 1}}));
            else
                note(12, customer, {"TAZ", 1});
        }
        wanted.work = work;
        wanted.type = "FT";
        const std::size_t pages = printed.pages.size();
        const std::size_t before = invoices().size();
        EXPECT_LT(run(), 0);
        EXPECT_EQ(printed.pages.size(), pages);
        EXPECT_EQ(invoices().size(), before);
        EXPECT_NE(printed.desk.said.back().find("C'è già il numero 2, di Bar Aurora"), std::string::npos)
            << printed.desk.said.back();
        // The numbers in use begin at 2, so the last of them is before + 1: 2 with one invoice, 4
        // with three.
        set_last_number(static_cast<int>(before) + 1);
        EXPECT_EQ(run(), 0);
        EXPECT_EQ(invoices().size(), before + 2);
    }
}

TEST_F(Batches, an_invoice_below_zero_waits_for_its_card_and_is_named_even_if_another_fails)
{
    // The MAC that comes back is worth more than the TAZ, so the total is below zero. That draft
    // waits, and the run still succeeds with the other one.
    saved(draft("FT", 20, hotel, {{"TAZ", 1}, {"MAC", -1}}));
    saved(draft("FT", 21, bar, {{"TAZ", 4}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "FT";
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(totals(), std::vector {"109,80"_d});
    EXPECT_NE(printed.desk.said.front().find("20/03/2026, Hotel Gabbiano"), std::string::npos);

    saved(draft("FT", 22, town, {{"MAC", -1}}));
    // POSA makes the run fail. The message about that has to name the draft below zero as well, or
    // nobody would learn that it waits.
    saved(draft("FT", 23, hotel, {{"POSA", 1}}));
    EXPECT_LT(run(), 0);
    const std::string& why = printed.desk.said.back();
    EXPECT_TRUE(why.starts_with("Il documento del 23/03/2026")) << why;
    EXPECT_NE(why.find("22/03/2026, Comune di Valfonda"), std::string::npos) << why;
}

TEST_F(Batches, notes_of_returns_that_make_an_invoice_are_named)
{
    // Takes number 1 and is not invoiced, so the return is n. 2. Its invoice is -(190 + 22 %) =
    // -231,80.
    note(9, bar, {"TAZ", 1}, [](Document& note) { note.head.set(DBDF::to_invoice, false); });
    note(10, hotel, {"MAC", -1});
    EXPECT_EQ(run(), 0);
    EXPECT_NE(
        printed.desk.said.front().find("nota di credito:\nn. 2 del 10/03/2026, Hotel"), std::string::npos)
        << printed.desk.said.front();
    EXPECT_EQ(totals(), std::vector {-"231,80"_d});
}

TEST_F(Batches, what_came_back_with_a_note_comes_off_the_invoice_and_is_no_longer_owed)
{
    // What is owed for goods not yet invoiced: 3 x 122 = 366, less 122 for the piece that came
    // back, is 244. The invoice has the same total and takes it over, which leaves 0.
    const auto owed = [] { return find_record(DBCF::by_code(bar))[DBCF::CFf3].euro; };
    note(10, bar, {"TAZ", 3}, priced(100));
    EXPECT_EQ(owed(), 366);
    const Document back = note(11, bar, {"TAZ", 1}, [](Document& note) {
        priced(100)(note);
        note.head.set(DBDF::causal, "RESC");
        take_causal(DocumentTrade(note).head);
        // Set last, so that the mark holds whatever take_causal() has written in the head.
        note.head.set(DBDF::to_invoice, true);
    });
    EXPECT_EQ(owed(), 244);
    EXPECT_EQ(exposure_of(back.head).euro, -122);
    ASSERT_EQ(run(), 0) << printed.desk.said.back();
    EXPECT_EQ(totals(), std::vector {Dec(244)});
    EXPECT_EQ(owed(), 0);
}

TEST_F(Batches, exchanged_goods_wait_until_somebody_who_may_invoice_has_agreed_to_all)
{
    // One piece goes out and one comes back at the same price, so the note is worth nothing.
    // Agreeing makes no invoice and only takes its mark away.
    const std::int32_t exchange = note(10, bar, {"TAZ", 1}, [](Document& note) {
        note.rows.push_back(note.rows[0]);
        note.rows[1].set(DBRI::quantity, -1);
    }).number();
    const auto waits = [&] { return find_record(DBDF::by_internal_number(exchange))[DBDF::to_invoice]; };
    // list_operations() is handed the user's own record, so a copy is kept to give the rights back
    // below.
    const auto person = zrt_udp.user;
    const rules::ListedOperation no_invoices[] = {{id("COFA"), 0}};
    rules::list_operations(RecordRef<TBPU::Stored>(zrt_udp.user), no_invoices);
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(asked.find("Non serve una fattura"), std::string::npos) << asked;
    EXPECT_NE(printed.desk.said.back().find("nessun documento di trasporto"), std::string::npos);
    EXPECT_TRUE(waits()) << "he may make no invoices";

    zrt_udp.user = person;
    note(11, hotel, {"TAZ", 1});
    // Agrees to whatever is asked except the making of the invoices. The mark may go only once
    // that is agreed to as well.
    meanwhile = [this] { says_yes = asked.find("Vuoi creare") == std::string::npos; };
    EXPECT_NE(run(), 0);
    EXPECT_FALSE(says_yes);
    EXPECT_TRUE(waits()) << "the printed invoice was refused";

    says_yes = true;
    // The note changes while the run is waiting for an answer. Its mark must then stay, since the
    // agreement was to the note as it was read, but the hotel's invoice is made all the same.
    meanwhile
        = [&] { change(DBDF::by_internal_number(exchange), [](auto& head) { head.set(DBDF::parcels, 3); }); };
    EXPECT_EQ(run(), 0);
    EXPECT_EQ(invoices().size(), 1u);
    EXPECT_TRUE(waits()) << "a colleague has changed it meanwhile";
    EXPECT_NE(
        printed.desk.said.back().find("restano «Da fatturare»:\nn. 1 del 10/03/2026"), std::string::npos)
        << printed.desk.said.back();

    meanwhile = [] {};
    EXPECT_EQ(run(), 0);
    EXPECT_FALSE(waits());
    EXPECT_EQ(invoices().size(), 1u);
}

TEST_F(Batches, an_article_without_a_revenue_account_is_named)
{
    note(5, hotel, {"MAC", 1});
    // An invoice can gather several notes, so the message names both the article and the note in
    // which it stands.
    note(6, hotel, {"POSA", 1});
    EXPECT_NE(run(), 0);
    EXPECT_NE(
        printed.desk.said.back().find("Articolo: Posa in opera, DdT nr. 2 del 06/03"), std::string::npos)
        << printed.desk.said.back();
}

TEST_F(Batches, a_batch_looks_only_at_the_date_that_its_type_had_before)
{
    // Drafts of one run are measured against the date that the type had before it, so these two
    // may come in either order. Afterwards the type stands at the 20th, and another draft of the
    // 19th is not printed.
    saved(draft("DT", 20, hotel, {{"TAZ", 1}}));
    saved(draft("DT", 19, hotel, {{"TAZ", 1}}));
    wanted.work = STDF::Work::printing;
    wanted.type = "DT";
    EXPECT_EQ(run(), 0);
    printed.pages.clear();
    saved(draft("DT", 19, hotel, {{"TAZ", 1}}));
    EXPECT_EQ(run(), 0);
    EXPECT_TRUE(printed.pages.empty());
}

}
}
