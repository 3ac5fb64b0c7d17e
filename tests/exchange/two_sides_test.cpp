/*
 * Lets two copies of one company write cards, moves their export files across and compares what
 * both have in the end. A test writes inside at(), passes the files on with exchange(), send() or
 * carry(), and then opens the sides again to look. Codes and amounts to compare travel between
 * these steps in local variables, because the sides are never open together. Several tests put
 * back an earlier copy of an archive and have the received files read again from the moment of
 * that copy. The derived fixtures add a customer whom one side refuses, goods that both sides list
 * from one catalogue, and cases of copies taken back.
 */
#include "tests/exchange/two_sides.h"

#include "database/archive.h"
#include "database/damaged_copy.h"
#include "database/exchanged_cards.h"
#include "database/program_session.h"
#include "database/sqlite.h"
#include "kt4/base/date.h"
#include "norvo/accounting/openings.h"
#include "norvo/cards/deletion.h"
#include "norvo/cards/shown_currency.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/exchange/cards/changed_cards.h"
#include "norvo/exchange/cards/company_at_work.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/orders/order_verification.h"
#include "norvo/session/clock.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "records/DBAC.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBMI.h"
#include "records/DBMX.h"
#include "records/DBPN.h"
#include "records/DBRL.h"
#include "records/DBRQ.h"
#include "records/DBSN.h"
#include "records/TBRG.h"
#include "records/TBVA.h"
#include "records/TBZO.h"
#include "rules/price_lists.h"
#include "tests/exchange/told_at_desk.h"

#include <chrono>
#include <map>
#include <sqlite3.h>
#include <thread>

namespace norvo {

// Changes are joined field by field. The address was written at sede2 alone and simply arrives;
// the phone was written on both sides, and sede2, which worked second, has the number that stays.
TEST_F(BothSides, keep_what_each_has_changed_of_one_customer)
{
    at("sede1", [] { change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFte, "0541 1"); }); });
    at("sede2", [] {
        change(DBCF::by_code(bar),
            [](auto& party) { party.set(DBCF::CFin, "Via Nuova 5").set(DBCF::CFte, "0541 2"); });
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            const auto party = find_record(DBCF::by_code(bar));
            EXPECT_EQ(party[DBCF::CFin], "Via Nuova 5") << side;
            EXPECT_EQ(party[DBCF::CFte], "0541 2") << side;  // the later one
        });
}

// Files don't say in which currency they are.
TEST_F(BothSides, exchange_euro_while_somebody_looks_at_a_card_in_lire)
{
    at("sede1", [] { change_settings([](auto status) { status.set(SYST::posting_to_accounts, 2); }); });
    const std::pair<AmountsIn, AmountsIn> shown[] = {{AmountsIn::other_currency, AmountsIn::own_currency},
        {AmountsIn::own_currency, AmountsIn::other_currency}};
    // The same customer is billed in both turns, so owed adds up the two totals while total holds
    // the invoice of the turn.
    Dec total;
    Dec owed;
    for (const auto& [sending, receiving] : shown) {
        // The price differs from turn to turn, 23,45 and then 12,35, so the second check can't
        // succeed on what the first turn has left at sede2.
        const Dec price = sending == AmountsIn::own_currency ? "12,35"_d : "23,45"_d;
        at("sede1", [&, now = sending] {
            show_amounts(now);
            change(DBMG::by_code("ZUC"), [&](auto& article) { article.set(DBMG::sale_price, euro(price)); });
            total = confirmed(draft("FT", 10, bar, {{"ZUC", 1}})).head[DBDF::total].euro;
            owed = owed + total;
            export_saved_cards();
        });
        carry(0);
        at("sede2", [&, now = receiving] {
            show_amounts(now);
            read("sede2");
            // Both checks read the euro amount although sede2 shows the other currency. A file
            // written or read in the shown currency would give another number here.
            EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::sale_price].euro, price);
            EXPECT_EQ(all(DBDF::by_internal_number()).back()[DBDF::total].euro, total);
            EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFf1].euro, owed) << "the entry was handed over";
        });
        // Set back while no side is open, so that neither the next turn nor a later test starts
        // with amounts in lire.
        show_amounts(AmountsIn::own_currency);
        EXPECT_EQ(log_of("sede2"), "");
    }
}

TEST_F(BothSides, round_prices_that_have_more_decimals_there)
{
    // Gives the work for at(), which runs after keep() has returned; decimals is therefore
    // captured by value.
    const auto keep = [](int decimals) {
        return
            [=] { change_settings([=](auto status) { status.set(SYST::euro_price_decimals, decimals); }); };
    };
    at("sede1", keep(3));
    at("sede2", keep(2));
    at("sede1", [] {
        change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::sale_price, euro("12,345"_d)); });
    });
    exchange();
    // Sede2 keeps two decimals: 12,345 lies halfway between 12,34 and 12,35 and is rounded up.
    at("sede2", [] { EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::sale_price].euro, "12,35"_d); });
}

TEST_F(BothSides, give_one_code_to_two_new_customers)
{
    // The second of a side has the code that the first one gets at the other.
    const std::pair<const char*, const char*> made[]
        = {{"sede1", "Bar Est"}, {"sede2", "Bar Ovest"}, {"sede1", "Bar Nord"}, {"sede2", "Bar Sud"}};
    std::string code;
    for (const auto& [side, name] : made)
        at(side, [&] {
            // After the loop code belongs to Bar Sud, the second new customer of sede2. Both
            // archives began alike, so Bar Nord, the second of sede1, has the same code there. The
            // checks below rest on this.
            code = new_customer(name);
            confirmed(draft("FT", 11, code, {{"ZUC", 1}}));
        });
    exchange();
    const auto by_name = [](const char* name) { return find_record(DBCF::by_name(name)); };
    // Opens the side itself, so it must be called between two at() blocks and not inside one.
    const auto owes = [&](const std::string& side, const char* name) {
        Dec sum;
        at(side, [&] { sum = by_name(name)[DBCF::CFf1].euro; });
        return sum;
    };
    for (const auto& [side, name] : made) {
        const Dec there = owes(side, name);
        // The balance where the invoice was written is what the others are compared with. It must
        // be above zero, or two customers without any invoice would pass as equal.
        EXPECT_GT(there.sign(), 0);
        for (const std::string other : sides)
            EXPECT_EQ(owes(other, name), there) << name << " at " << other;
    }
    // Each is known by its code there from now on, whoever writes.
    at("sede2", [&] {
        const std::string here = by_name("Bar Nord")[DBCF::CFCD];
        // At sede2 this code is Bar Sud's, so Bar Nord must have come under another one.
        EXPECT_NE(here, code);
        change(DBCF::by_code(here), [](auto& party) { party.set(DBCF::CFte, "0541 3"); });
        // Written with the code that Bar Nord has at sede2. Sede1 has to book it for him under its
        // own code, and his phone likewise.
        confirmed(draft("FT", 12, here, {{"ZUC", 2}}));
    });
    exchange();
    EXPECT_EQ(owes("sede1", "Bar Nord"), owes("sede2", "Bar Nord"));
    at("sede1", [&] {
        EXPECT_EQ(by_name("Bar Nord")[DBCF::CFte], "0541 3");
        EXPECT_EQ(by_name("Bar Nord")[DBCF::CFCD], code);
    });
}

// Takes each card in as a person who agrees to everything. The loop ends when there is no next
// card or one can't be gone on with; the file must hold exactly one card that is imported.
static void take_in_by_hand(const std::unique_ptr<CardText>& text)
{
    while (text->take_next().ok() && text->go_on([] { return true; })) { }
    EXPECT_EQ(text->end(), 0);
    EXPECT_EQ(text->outcome().imported, 1);
}

// For files of one archive. The changes of several archives come through import_automatico() and
// the other overload.
static void take_in_by_hand(Code archive, const FileSpec& file)
{
    take_in_by_hand(import_from_file(*archive_to_exchange(archive), {.file = file}));
}

// The exchange has taught sede2 which of its customers is meant by sede1's code. An import by hand
// must use the same knowledge: the code in the files is Bar Ovest's at sede2, yet Bar Est is
// meant.
TEST_F(BothSides, mean_the_same_customer_where_a_person_takes_in_a_file)
{
    std::string code;
    at("sede1", [&] { code = new_customer("Bar Est"); });
    at("sede2", [&] { EXPECT_EQ(new_customer("Bar Ovest"), code); });
    exchange();
    at("sede1", [&] {
        change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFte, "0541 3"); });
        confirmed(draft("FT", 11, code, {{"ZUC", 1}}));
        export_saved_cards();
    });
    at("sede2", [&] {
        // The files are read where sede1 has written them and aren't carried, so the automatic
        // import has no part in this.
        const std::string folder = folder_of("sede1") + "Prova_Out/";
        take_in_by_hand(import_automatico({.file = folder + "100_auto_export.txt"}));
        take_in_by_hand(DBDF::code, folder + std::string(exchanged(DBDF::code)->file));
        const auto est = find_record(DBCF::by_name("Bar Est"));
        EXPECT_EQ(est[DBCF::CFte], "0541 3");
        // Compared with the code that Bar Est has here, not with the one that stands in the file.
        EXPECT_EQ(all(DBDF::by_internal_number()).back()[DBDF::party], est[DBCF::CFCD]);
    });
}

// Its next new customer has the code of one whom it has forgotten, and whom the other side knows.
TEST_F(BothSides, lose_nobody_when_one_takes_back_yesterdays_copy)
{
    copy_archive("sede1");
    std::string code;
    // The code is assigned inside the call and kept for the checks below.
    at("sede1", [&] { confirmed(draft("FT", 11, code = new_customer("Bar Est"), {{"ZUC", 1}})); });
    exchange();
    // Sede1 now knows neither Bar Est nor that his code was given, while sede2 has both him and
    // his invoice.
    take_back_copy("sede1");
    at("sede1", [&] { EXPECT_EQ(new_customer("Bar Nord"), code); });
    exchange();
    const auto by_name = [](const char* name) { return find_record(DBCF::by_name(name)); };
    at("sede2", [&] {
        // Bar Est was there first and keeps the code; Bar Nord, who arrives with the same one, has
        // to get another.
        EXPECT_EQ(by_name("Bar Est")[DBCF::CFCD], code);
        EXPECT_GT(by_name("Bar Est")[DBCF::CFf1].euro.sign(), 0);
        ASSERT_TRUE(by_name("Bar Nord"));
        // At sede2 this code means Bar Est, at sede1 it now means Bar Nord. The invoice must reach
        // Bar Est, and Bar Nord must still owe nothing afterwards.
        confirmed(draft("FT", 12, code, {{"ZUC", 2}}));
    });
    exchange();
    at("sede1", [&] {
        EXPECT_GT(by_name("Bar Est")[DBCF::CFf1].euro.sign(), 0);
        EXPECT_EQ(by_name("Bar Nord")[DBCF::CFf1].euro.sign(), 0);
    });
}

TEST_F(BothSides, have_again_what_came_after_a_copy_that_one_takes_back)
{
    const Kt2DateTime copied = copy_archive("sede1");
    at("sede2", [&] { confirmed(draft("FT", 11, new_customer("Bar Est"), {{"ZUC", 1}})); });
    exchange();
    take_back_copy("sede1");
    // The copy is taken back once, but the files are read again twice. The first turn restores the
    // invoice; the second finds it there and must leave it single.
    for (int times = 0; times < 2; ++times) {
        ASSERT_EQ(read_again_since(folder_of("sede1") + "Prova_In/", copied), 0);
        exchange();
        at("sede1", [&] {
            const std::string code = find_record(DBCF::by_name("Bar Est"))[DBCF::CFCD];
            // The projection turns the stored field into a string so that it can be compared with
            // the code.
            EXPECT_EQ(std::ranges::count(all(DBDF::by_internal_number()), code,
                          [](const auto& head) { return std::string(head[DBDF::party]); }),
                1);
        });
    }
}

// New customers of both sides have one code, before the copy and after it; then some sides take it back.
struct TakenBack {
    bool before, after;
    // Places in sides: 0 is sede1 and 1 is sede2.
    std::vector<int> sides;
    bool types_again = false;  // a third customer with that code, before the others are back
};

// Tells whose invoice is whose without trusting codes, which may differ between the sides. A
// customer is known by his name and his invoices by their total, which follows from a quantity
// that no other customer has. A customer or invoice that was joined to the wrong one shows up as a
// wrong total.
class AfterACopy : public BothSides, public ::testing::WithParamInterface<TakenBack> {
protected:
    // Each customer buys another quantity: his invoices are known by it.
    void make(int side, const std::string& name)
    {
        // The right side is evaluated before the new entry is made, so the first customer gets 1,
        // the second 2, and so on.
        quantities[name] = static_cast<int>(quantities.size()) + 1;
        at(sides[side], [&] { sell(new_customer(name), name); });
    }
    // Makes one new customer at each side, with the same code, and lets them cross. Then each side
    // writes to the one who came from the other, so that codes are translated in both directions
    // before the test goes on.
    void make_two(const std::string& which)
    {
        make(0, "Bar Est " + which);
        make(1, "Bar Ovest " + which);
        exchange();
        // From the other side
        for (const int side : {0, 1})
            at(sides[side], [&] { write_to((side == 0 ? "Bar Ovest " : "Bar Est ") + which, "0541 1"); });
        exchange();
    }

    // Finds the customer by name and uses the code he has at the open side. Without sells the
    // phone alone is changed.
    void write_to(const std::string& name, const std::string& phone, bool sells = true)
    {
        const auto party = find_record(DBCF::by_name(name));
        ASSERT_TRUE(party) << name;
        change(DBCF::by_code(party[DBCF::CFCD]), [&](auto& card) { card.set(DBCF::CFte, phone); });
        if (sells)
            sell(party[DBCF::CFCD], name);
    }
    void sell(const std::string& code, const std::string& name)
    {
        const Document invoice = confirmed(draft("FT", 11, code, {{"ZUC", quantities[name]}}));
        // Every invoice of a customer has the same quantity, so writing the total again changes
        // nothing.
        totals[name] = invoice.head[DBDF::total].euro;
    }

    void expect_each_has_his_own(const std::string& phone)
    {
        for (const std::string side : sides)
            at(side, [&] {
                // Names are looked for in a list of all customers rather than by key, so that one
                // who came twice is counted twice.
                const auto customers = all(DBCF::by_code());
                for (const auto& [name, quantity] : quantities) {
                    const auto is_his = [&](const auto& one) { return std::string(one[DBCF::CFDE]) == name; };
                    ASSERT_EQ(std::ranges::count_if(customers, is_his), 1) << name << " at " << side;
                    EXPECT_EQ((*std::ranges::find_if(customers, is_his))[DBCF::CFte], phone)
                        << name << " at " << side;
                }
                // Goes the other way, from the invoice to the name of its customer here. A name
                // that the test hasn't made gets an empty total and fails as well.
                for (const auto& invoice : all(DBDF::by_internal_number())) {
                    const std::string name = find_record(DBCF::by_code(invoice[DBDF::party]))[DBCF::CFDE];
                    EXPECT_EQ(Dec(invoice[DBDF::total].euro), totals[name]) << name << " at " << side;
                }
            });
    }

    // By name. The value must stay different for each customer, or a swapped invoice would go
    // unseen.
    std::map<std::string, int> quantities;
    std::map<std::string, Dec> totals;
};

TEST_P(AfterACopy, each_customer_keeps_what_is_his)
{
    const TakenBack& taken = GetParam();
    if (taken.before)
        make_two("1");
    Kt2DateTime copied;
    // One moment serves for both copies: nothing is written between them, and the last one is the
    // moment that remains.
    for (const int side : taken.sides)
        copied = copy_archive(sides[side]);
    if (taken.after)
        make_two("2");
    for (const int side : taken.sides) {
        take_back_copy(sides[side]);
        // Typed before anything is read again, so the program gives him a code that it has given
        // before and has now forgotten.
        if (taken.types_again)
            make(side, "Bar Nord");
        ASSERT_EQ(read_again_since(folder_of(sides[side]) + "Prova_In/", copied), 0);
    }
    exchange(3);
    // First sede1 writes to all customers, then sede2 does, with another phone. After each turn
    // both sides must show the phone of that turn for everybody.
    for (const int side : {0, 1}) {
        const std::string phone = side == 0 ? "0541 2" : "0541 3";
        // A side that took its copy back writes phones but no invoices here. With sides {1}, sede1
        // sells and sede2 doesn't; with {0, 1} neither does.
        const bool has_free_numbers
            = std::ranges::count(taken.sides, side) == 0;  // the other one has the lost ones
        at(sides[side], [&] {
            for (const auto& [name, quantity] : quantities)
                write_to(name, phone, has_free_numbers);
        });
        exchange();
        expect_each_has_his_own(phone);
    }
}

// The first two cases have customers on both sides of the copy, and one side takes it back. In the
// third both sides lose their new customers. In the fourth sede2 loses them and types Bar Nord
// first, who gets the code that Bar Ovest 2 had there.
INSTANTIATE_TEST_SUITE_P(Copies, AfterACopy,
    ::testing::Values(TakenBack {true, true, {1}}, TakenBack {true, true, {0}},
        TakenBack {false, true, {0, 1}}, TakenBack {false, true, {1}, true}));

TEST_F(BothSides, ask_for_what_one_has_lost_some_cards_a_turn)
{
    FieldChanges asked;
    // Taken before the customers are typed, so both of them are newer than the moment that is
    // asked for.
    asked.moments[FieldChanges::of_all] = as_number(moment_now());
    at("sede1", [&] {
        const std::string codes[] = {new_customer("Bar Est"), new_customer("Bar Nord")};
        const CompanyAtWork here(0);
        // With no time to spend, a call of let_some_leave() stops early, and the search needs many
        // turns.
        LostCards lost(std::chrono::milliseconds(0));
        int turns = 0;
        // The second company begins the same search anew. It must not let the cards leave a second
        // time.
        for (int company = 0; company < 2; ++company)  // which share them
            for (lost.look_for(asked); lost.has_more(); ++turns)
                ASSERT_EQ(lost.let_some_leave(), 0);
        // Shows that the work was really divided: one turn for each of the two searches wouldn't
        // be enough.
        EXPECT_GT(turns, 2);
        std::map<std::int32_t, int> leaving;
        // The waiting card serves as the place in the queue, from which the next call goes on. The
        // comparison adds 1 for a card sent because it was asked for and 0 for another reason.
        for (WaitingCard waiting; next_leaving_card(DBCF::code, waiting).ok();)
            leaving[waiting.card] += waiting.text.starts_with(card_change::had);
        for (const std::string& code : codes)
            EXPECT_EQ(leaving[find_record(DBCF::by_code(code)).id], 1);
    });
}

// The program gives their codes too.
TEST_F(BothSides, know_two_new_articles_of_one_code_after_a_copy_is_taken_back)
{
    const auto by_name = [](const char* name) { return find_record(DBMG::by_description(name)); };
    for (const std::string side : sides)
        at(side, [] { change_settings([](auto status) { status.set(SYST::automatic_article_codes); }); });
    exchange();
    // Made before either article exists, so taking it back costs sede2 its own Tazzina as well as
    // the Lampada that came.
    const Kt2DateTime copied = copy_archive("sede2");
    for (const int side : {0, 1})
        at(sides[side], [&] {
            // TAZ serves as a pattern: with number 0 it is added as a new article. Both sides use
            // 000077, which therefore means a lamp at sede1 and a cup at sede2.
            Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
            article.set(any_card::number, 0).set(DBMG::MGCD, "000077");
            article.set(DBMG::description, side == 0 ? "Lampada" : "Tazzina");
            EXPECT_GT(add_card(article), 0);
        });
    exchange();
    at("sede1", [&] {
        // Looked up by description first, because at sede1 the cup has another code than the one
        // it was typed with.
        change(DBMG::by_code(by_name("Tazzina")[DBMG::MGCD]),
            [](auto& article) { article.set(DBMG::sale_price, euro(78)); });
    });
    exchange();
    take_back_copy("sede2");
    ASSERT_EQ(read_again_since(folder_of("sede2") + "Prova_In/", copied), 0);
    exchange();
    at("sede2", [&] {
        // The cup was typed at sede2 and lost there. It comes back with the price 78 that sede1
        // has given it since, and the lamp beside it must not have got that price.
        ASSERT_TRUE(by_name("Tazzina"));
        EXPECT_EQ(Dec(by_name("Tazzina")[DBMG::sale_price].euro), 78);
        EXPECT_NE(Dec(by_name("Lampada")[DBMG::sale_price].euro), 78);
        // Now a change in the other direction, after sede2 has learnt the codes a second time.
        change(DBMG::by_code(by_name("Lampada")[DBMG::MGCD]),
            [](auto& article) { article.set(DBMG::sale_price, euro(79)); });
    });
    exchange();
    at("sede1", [&] {
        EXPECT_EQ(Dec(by_name("Tazzina")[DBMG::sale_price].euro), 78);
        EXPECT_EQ(Dec(by_name("Lampada")[DBMG::sale_price].euro), 79);
    });
}

// Lines of tills and persons have no marks.
TEST_F(BothSides, have_files_of_others_once_however_often_one_takes_back_a_copy)
{
    const Kt2DateTime copied = copy_archive("sede1");
    at("sede2", [] {
        confirmed(draft("FT", 11, bar, {{"ZUC", 1}}));
        export_saved_cards();
    });
    // An exported invoice without its marks stands for a file that a till or a person has written.
    // It isn't carried; sede1 gets it under the same name but as foreign text.
    const std::string typed = unmarked(lines_in(folder_of("sede2") + "Prova_Out/" + documents));
    const std::string incoming = folder_of("sede1") + "Prova_In/";
    const auto invoices = [] { return all(DBDF::by_internal_number()).size(); };
    at("sede1", [&] {
        // Without marks nothing tells that the second file is a repetition, so two files make two
        // invoices.
        for (int file = 0; file < 2; ++file) {
            std::ofstream(incoming + documents, std::ios::binary) << typed;
            read("sede1");
        }
        EXPECT_EQ(invoices(), 2);
    });
    for (int times = 0; times < 2; ++times) {
        take_back_copy("sede1");
        // Asking twice for the same folder must not bring its files twice.
        for (int folder = 0; folder < 2; ++folder)  // the archive's and the program's may be one
            ASSERT_EQ(read_again_since(incoming, copied), 0);
        at("sede1", [&] {
            // The copy holds no documents, so the two that are counted next come from the files
            // that are read again.
            EXPECT_EQ(invoices(), 0);
            read("sede1");
            EXPECT_EQ(invoices(), 2);
        });
    }
    EXPECT_EQ(log_of("sede1"), "");
}

TEST_F(BothSides, have_a_receipt_once_that_a_person_takes_in_again_after_a_copy)
{
    const FileSpec file = scratch / "scontrini.txt";
    // One receipt with one row, two pieces of TAZ for 20,00. Fields are divided by tabs and lines
    // end with a carriage return.
    std::ofstream(file, std::ios::binary)
        << "1\t1\t9\t0\t120326\t000000\t\t\r2\t0\t1\tTAZ\t2\t20,00\t0\t0\t\r";
    turn(program_option::receipts_move_goods, true);
    Dec before;
    // Read at sede2 before anything has moved. The sides are still alike, so the number holds for
    // both.
    at("sede2", [&] { before = on_hand("TAZ"); });
    copy_archive("sede1");
    // In the second turn sede1 has lost the receipt and takes the file in again, while sede2 still
    // has it from the first turn. Both must end with one receipt and two pieces less, as after the
    // first turn.
    for (const bool again : {false, true}) {
        if (again)
            take_back_copy("sede1");
        at("sede1", [&] { take_in_by_hand(DBSN::code, file); });
        exchange();
        for (const std::string side : sides)
            at(side, [&] {
                EXPECT_EQ(on_hand("TAZ"), before - 2) << side << again;
                EXPECT_EQ(all(DBSN::by_internal_number()).size(), 1) << side << again;
            });
    }
    // The option is turned on and off while no side is open; left on, it would change the stock of
    // later tests.
    turn(program_option::receipts_move_goods, false);
}

// The other side has it from the first one, or has typed it before and taken in the till's file, too.
TEST_F(BothSides, have_goods_of_a_receipt_once_whose_article_came_later)
{
    const FileSpec file = scratch / "scontrini.txt";
    turn(program_option::receipts_move_goods, true);
    Dec cups;
    at("sede2", [&] { cups = on_hand("TAZ"); });
    int receipt = 0;
    for (const std::string article : {"SPOON", "FORK"}) {
        // Stands in the receipt as its number, so that the second file isn't taken for a
        // repetition of the first.
        ++receipt;
        std::ofstream(file, std::ios::binary)
            << formatted("1\t1\t%d\t0\t120326\t000000\t\t\r2\t0\t1\tTAZ\t2\t20,00\t0\t0\t\r", receipt)
            << formatted("2\t0\t1\t%s\t3\t30,00\t0\t0\t\r", article);
        const auto type_article = [&] {
            EXPECT_GT(add_card(Record<DBMG::Stored>()
                                   .set(DBMG::MGCD, article)
                                   .set(DBMG::description, article)
                                   .set(DBMG::kind, DBMG::normal)),
                0);
        };
        // SPOON is typed at sede1 after the receipt came in, and sede2 hears of both by the
        // exchange. FORK is known at sede2 before it takes in the same file, while sede1 takes
        // that in without knowing the article.
        const bool other_knows_it = article == "FORK";
        if (other_knows_it)
            at("sede2", [&] {
                type_article();
                take_in_by_hand(DBSN::code, file);
            });
        at("sede1", [&] {
            take_in_by_hand(DBSN::code, file);
            if (!other_knows_it)
                type_article();
        });
        exchange();
        // By now sede1 knows the article, so this time its three pieces can be moved. The cups of
        // the same receipt have been moved already and must not be again.
        at("sede1", [&] { take_in_by_hand(DBSN::code, file); });
        exchange();
        for (const std::string side : sides)
            at(side, [&] {
                EXPECT_EQ(on_hand(article), Dec(-3)) << side << article;
                // Two cups for each receipt so far: 2 less after the first turn, 4 less after the
                // second.
                EXPECT_EQ(on_hand("TAZ"), cups - 2 * receipt) << side << article;
            });
    }
    turn(program_option::receipts_move_goods, false);
}

// Both have given the same code to the same name, which is enough to take them for one customer.
// His phone comes from one side and his address from the other.
TEST_F(BothSides, join_a_customer_whom_both_have_typed)
{
    std::string code;
    at("sede1", [&] {
        code = new_customer("Bar Est");
        change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFte, "0541 1"); });
    });
    at("sede2", [&] {
        EXPECT_EQ(new_customer("Bar Est"), code);
        change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFin, "Via Nuova 5"); });
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            const auto party = find_record(DBCF::by_code(code));
            EXPECT_EQ(party[DBCF::CFte], "0541 1") << side;
            EXPECT_EQ(party[DBCF::CFin], "Via Nuova 5") << side;
        });
}

TEST_F(BothSides, say_whom_both_have_typed_under_two_codes)
{
    // The commas make the customers one after the other. Typed in the opposite order at sede2, the
    // two names have exchanged their codes there, so nobody agrees in both name and code.
    at("sede1", [] { new_customer("Bar Est"), new_customer("Bar Nord"); });
    at("sede2", [] { new_customer("Bar Nord"), new_customer("Bar Est"); });
    send(0);
    at("sede2", [&] {
        const std::string told = told_at_desk();
        for (const char* name : {"Bar Est", "Bar Nord"}) {
            // Nobody is joined on a guess. The desk is told of a likely double together with the
            // code of the customer whom this side has.
            const std::string own = find_record(DBCF::by_name(name))[DBCF::CFCD];
            EXPECT_NE(told.find("(forse è lo stesso di " + own + ")"), told.npos) << told;
        }
    });
}

TEST_F(BothSides, name_nobody_who_is_marked_as_deleted)
{
    at("sede1", [] { new_customer("Bar Est"), new_customer("Bar Nord"); });
    at("sede2", [] {
        // The comma gives the code of the last one, so it is Bar Est who is deleted below.
        const std::string code = (new_customer("Bar Nord"), new_customer("Bar Est"));
        // A draft names him, so the deletion marks his card instead of removing it; the last check
        // of this block makes sure of that.
        saved(draft("DT", 11, code, {{"ZUC", 1}}));
        ASSERT_TRUE(
            dbx_do_deletefiles(*getnamedarchinfo(DBCF::code), find_record(DBCF::by_code(code)).id).ok());
        ASSERT_TRUE(find_record(DBCF::by_code(code))[any_card::deleted]);
    });
    send(0);
    at("sede2", [&] {
        const std::string told = told_at_desk();
        EXPECT_NE(told.find("(forse è lo stesso di "), told.npos) << told;
        // The first and the last place of the text are the same, so it is said once: of Bar Nord,
        // and not of Bar Est, who is marked as deleted.
        EXPECT_EQ(told.find("(forse è lo stesso di "), told.rfind("(forse è lo stesso di ")) << told;
    });
}

// Both sides have given his code; a table that only one side has refuses him.
class Refused : public BothSides {
protected:
    // Zone 77 exists at sede1 alone, so sede2 can't take Filiale Est and puts him into its log
    // with his invoice. Bar Sud has the same code at sede2, which makes it possible to book that
    // invoice for the wrong customer.
    Refused()
    {
        at("sede1", [&] {
            add_zone();
            code = new_customer("Filiale Est");
            change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFZN, "77"); });
            confirmed(draft("FT", 11, code, {{"ZUC", 1}}));
        });
        at("sede2", [&] { EXPECT_EQ(new_customer("Bar Sud"), code); });
        send(0);
    }

    static void add_zone()
    {
        // Turned off while the zone is stored, so that it stays at this side; turned on again for
        // what follows.
        change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
        EXPECT_GE(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "77").set(TBZO::ZODE, "Isole"), 0), 0);
        change_settings([](auto status) { status.set(SYST::exports_new_cards); });
    }

    // The sign of the balance: 1 if he owes something, 0 if nothing.
    static int owes(const char* name) { return find_record(DBCF::by_name(name))[DBCF::CFf1].euro.sign(); }

    // Takes the log of that file as a person does.
    void import_log(const std::string& name, Code archive) const
    {
        // Goes through the .err files of sede2 with that name and imports each one again. For
        // archive 0 the log holds changes of any archive and goes through import_automatico();
        // otherwise it belongs to the given archive. No error may be left.
        for (const auto& entry : std::filesystem::directory_iterator(folder_of("sede2") + "Prova_In")) {
            const std::string log = entry.path();
            if (!log.ends_with(".err") || log.find(name) == log.npos)
                continue;
            const CardTextWish wish {.file = log};
            const auto text
                = archive == 0 ? import_automatico(wish) : import_from_file(*getnamedarchinfo(archive), wish);
            while (text->take_next().ok())
                text->go_on([] { return true; });
            EXPECT_EQ(text->end(), 0);
            EXPECT_EQ(text->outcome().errors, 0) << log_of("sede2");
        }
    }

    std::string code;
};

TEST_F(Refused, leaves_another_customer_with_his_code_alone)
{
    at("sede2", [&] {
        EXPECT_EQ(owes("Bar Sud"), 0);
        EXPECT_NE(log_of("sede2").find("Filiale Est"), std::string::npos);
    });
    // He is renamed while sede2 still lacks the zone. The change names a code that is Bar Sud's
    // there, and Bar Sud must keep his name.
    at("sede1",
        [&] { change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFDE, "Filiale Est srl"); }); });
    send(0);
    at("sede2", [&] {
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFDE], "Bar Sud");
        add_zone();
    });
    // Now that the zone is there, a change of his phone alone brings the whole customer.
    at("sede1", [&] { change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFte, "0541 1"); }); });
    send(0);
    at("sede2", [&] {
        EXPECT_TRUE(find_record(DBCF::by_name("Filiale Est srl")));
        // His invoice and its entry were refused earlier and lie in the logs. Taken in now, they
        // must find him under his new code, not Bar Sud.
        import_log("300_", DBDF::code);
        import_log("600_", DBPN::code);
        EXPECT_GT(owes("Filiale Est srl"), 0);
        EXPECT_EQ(owes("Bar Sud"), 0);
    });
}

TEST_F(Refused, is_one_customer_on_both_sides_once_a_person_has_taken_him)
{
    at("sede2", [&] {
        add_zone();
        // First the customer, so that the invoice and the entry below have somebody to belong to.
        // He gets another code, since his own is taken here.
        import_log("100_", 0);
        const std::string here = find_record(DBCF::by_name("Filiale Est"))[DBCF::CFCD];
        EXPECT_NE(here, code);
        change(DBCF::by_code(here), [](auto& party) { party.set(DBCF::CFte, "0541 2"); });
        import_log("300_", DBDF::code);
        import_log("600_", DBPN::code);
        EXPECT_GT(owes("Filiale Est"), 0);
    });
    // The change goes back under the code that sede2 uses. Sede1 must find its own customer by it
    // and not make a second one.
    send(1);
    at("sede1", [&] {
        EXPECT_EQ(find_record(DBCF::by_code(code))[DBCF::CFte], "0541 2");
        const auto customers = all(DBCF::by_code());
        EXPECT_EQ(std::ranges::count(
                      customers, "Filiale Est", [](const auto& one) { return std::string(one[DBCF::CFDE]); }),
            1);
    });
}

TEST_F(BothSides, send_whom_a_new_card_names_before_it)
{
    at("sede1", [] {
        const std::string code = new_customer("Filiale Est");
        const std::string younger = new_customer("Gruppo Est");
        // Filiale Est is older than the customer he names. Sent in the order of their making, he
        // would arrive before Gruppo Est is known.
        change(DBCF::by_code(code), [&](auto& party) { party.set(DBCF::CFlk, younger); });
    });
    at("sede2", [] {
        // Two customers take the codes of the two who will arrive, so the code in CFlk can't be
        // copied as it stands and has to be translated.
        new_customer("Bar Sud");
        new_customer("Bar Nord");
    });
    exchange();
    at("sede2", [] {
        const std::string group = find_record(DBCF::by_name("Gruppo Est"))[DBCF::CFCD];
        EXPECT_EQ(find_record(DBCF::by_name("Filiale Est"))[DBCF::CFlk], group);
    });
}

// One has typed the code for a cup, the other one for a lamp.
TEST_F(BothSides, leave_another_article_with_a_typed_code_alone)
{
    // Both articles are made from TAZ and differ in their description alone, under a code that is
    // typed and not given by the program.
    const auto add_article = [](const char* name) {
        Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
        article.set(any_card::number, 0).set(DBMG::MGCD, "NEW1").set(DBMG::description, name);
        EXPECT_GT(add_card(article), 0);
    };
    const auto set_price = [](int price) {
        change(DBMG::by_code("NEW1"), [&](auto& article) { article.set(DBMG::sale_price, euro(price)); });
    };
    const auto price = [] { return Dec(find_record(DBMG::by_code("NEW1"))[DBMG::sale_price].euro); };
    at("sede1", [&] { add_article("Lampada"); });
    at("sede2", [&] { add_article("Tazza"); });
    send(0);
    // Sede2 has NEW1 as a cup, so the price of the lamp must not reach it.
    at("sede1", [&] { set_price(77); });
    send(0);
    at("sede2", [&] { EXPECT_NE(price(), 77); });

    // Called the same, it is the same.
    at("sede1", [&] {
        // The code and the description now agree with what sede2 has, and from here on the price
        // is accepted.
        change(DBMG::by_code("NEW1"), [](auto& article) { article.set(DBMG::description, "Tazza"); });
        set_price(78);
    });
    send(0);
    at("sede2", [&] { EXPECT_EQ(price(), 78); });
}

TEST_F(BothSides, forget_a_deleted_customer_whose_change_has_waited)
{
    std::string code;
    at("sede1", [&] { code = new_customer("Bar Est"); });
    exchange();
    at("sede1", [&] { change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFte, "0541 1"); }); });
    at("sede1", export_saved_cards);
    carry(0);
    at("sede2", [&] {
        RecordLock lock;
        // The lock makes the change wait at sede2 when it is read.
        ASSERT_EQ(lock.take(DBCF::code, find_record(DBCF::by_code(code)).id, nullptr), 0);
        read("sede2");
    });
    // Deleted while his change still waits at the other side. The deletion arrives later, and the
    // waiting change must not bring him back.
    at("sede1", [&] { EXPECT_GE(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code(code)).id), 0); });
    exchange();
    for (const std::string side : sides)
        at(side, [&] { EXPECT_FALSE(find_record(DBCF::by_code(code))) << side; });
}

TEST_F(BothSides, lose_whom_one_has_corrected_before_he_left_and_the_other_deletes)
{
    std::string code;
    at("sede1", [&] {
        code = new_customer("Bar Est");
        // Changed before the first export, so his making and his correction leave together. The
        // correction is older than the deletion at sede2 and must not save him.
        change(DBCF::by_code(code), [](auto& party) { party.set(DBCF::CFte, "0541 1"); });
    });
    exchange();
    at("sede2", [&] { EXPECT_GE(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code(code)).id), 0); });
    exchange();
    for (const std::string side : sides)
        at(side, [&] { EXPECT_FALSE(find_record(DBCF::by_code(code))) << side; });
}

// The other clock is an hour ahead.
TEST_F(BothSides, keep_what_was_changed_last_whatever_their_clocks_say)
{
    at("sede2", [] {
        change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFte, "0541 1"); });
        const std::int32_t card = find_record(DBCF::by_code(bar)).id;
        std::string noted;
        // Asks for the noted moments of the card's fields; there must be some, since the phone has
        // just been changed.
        ASSERT_GT(mark_of_card(DBCF::code, card, &noted), 0);
        FieldChanges ahead(noted);
        // An hour in milliseconds is added to the moment of the phone. The text is then noted and
        // queued again, as if a clock that runs ahead had written it.
        ahead.moments[DBCF::CFte.offset] += 3'600'000;
        ASSERT_GE(note_marked_card(DBCF::code, card, ahead.text()), 0);
        ASSERT_GE(let_card_leave(DBCF::code, card, std::string(card_change::changed) + ahead.text()), 0);
    });
    exchange();
    // By the clocks this change is older than the one that has arrived. It was made after that one
    // had been seen here, so it must win on both sides.
    at("sede1", [] { change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFte, "0541 2"); }); });
    exchange();
    for (const std::string side : sides)
        at(side, [&] { EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFte], "0541 2") << side; });
}

TEST_F(BothSides, wait_for_who_has_the_card_open)
{
    at("sede1", [] { change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFte, "0541 1"); }); });
    at("sede1", export_saved_cards);
    const std::string changes = "100_auto_export.txt";
    // Moves the file of changes alone and leaves anything else in Prova_Out.
    std::filesystem::rename(
        folder_of("sede1") + "Prova_Out/" + changes, folder_of("sede2") + "Prova_In/" + changes);
    at("sede2", [&] {
        RecordLock lock;
        ASSERT_EQ(lock.take(DBCF::code, find_record(DBCF::by_code(bar)).id, nullptr), 0);
        // With the card open elsewhere the change is neither made nor refused. Sede2 keeps it, and
        // the next read makes it without anything being sent again.
        read("sede2");
        EXPECT_NE(find_record(DBCF::by_code(bar))[DBCF::CFte], "0541 1");
        lock.release();
        read("sede2");
        EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFte], "0541 1");
    });
    EXPECT_EQ(log_of("sede2"), "");
}

TEST_F(BothSides, keep_a_customer_whom_only_one_needs)
{
    std::string code;
    at("sede1", [&] { code = new_customer("Bar Est"); });
    exchange();
    // A draft isn't confirmed and hasn't left, so sede1 doesn't know that sede2 needs him when it
    // deletes him.
    at("sede2", [&] { saved(draft("FT", 12, code, {{"ZUC", 2}})); });
    at("sede1", [&] { EXPECT_GE(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code(code)).id), 0); });
    exchange();
    at("sede2", [&] { confirm_drafts(); });
    // The confirmed invoice must bring him back to sede1, so that both sides have him with what he
    // owes.
    exchange();
    for (const std::string side : sides)
        at(side, [&] { EXPECT_GT(find_record(DBCF::by_code(code))[DBCF::CFf1].euro.sign(), 0) << side; });
}

// The row that was added stays where it was written.
TEST_F(BothSides, deliver_an_order_that_one_has_corrected_since_it_left)
{
    const struct {
        bool is_there_before;
        const char* added;
        // The added row doesn't come over, so sede2 has one row of five ZUC. A note for three ZUC
        // leaves 2 of them open; a note for three TAZ touches none and leaves 5.
        int open;  // there, of the five
    } cases[] = {{true, "ZUC", 2}, {false, "ZUC", 2}, {true, "TAZ", 5}, {false, "TAZ", 5}};
    // After the four cases the committed quantity at sede2 is 32, 34, 39 and 44.
    Dec open = 30;  // of the order that both have
    for (const auto& c : cases) {
        SCOPED_TRACE(
            std::string(c.added) + (c.is_there_before ? " is there before" : " comes with its note"));
        std::int32_t number = 0;
        at("sede1", [&] {
            number = confirmed_order<Selling>(bar, {{"ZUC", 5}}).number();
            // The order leaves with its one row. Whether sede2 reads it before the correction or
            // together with the note depends on the case.
            export_saved_cards();
        });
        if (c.is_there_before)
            exchange(1);
        at("sede1", [&] {
            OrderOf<Selling> order;
            ASSERT_EQ(read_card(number, order), 0);
            // The second row begins as a copy of the first, with its quantity of five, and then
            // gets the article of the case.
            order.rows.push_back(order.rows[0]);
            order.rows[1]
                .set(DBRO::article, c.added)
                .set(DBRO::article_id, find_record(DBMG::by_code(c.added)).id);
            ASSERT_GE(put_card(order), 0);
            Document note = draft("DT", 12, bar, {{c.added, 3}});
            // Rows are counted from 1, so this is the added row, which the other side doesn't
            // have.
            note.rows[0].set(DBRI::order, number).set(DBRI::order_row, 2);
            confirmed(note);
        });
        exchange(1);
        open = open + Dec(c.open);
        at("sede2", [&] {
            EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::committed], open);
            EXPECT_EQ(verifica_ordini({}), 0);
        });
    }
}

// The invoice moves nothing, so no movement tells the other side how far the order is evaded.
TEST_F(BothSides, owe_ordered_goods_once_that_are_paid_and_fetched_later)
{
    std::int32_t number = 0;
    // Gives what is evaded of the first row and what is committed of the article. Both sides must
    // agree on the pair, and the check of orders must answer 0 each time.
    const auto state = [&] {
        EXPECT_EQ(verifica_ordini({}), 0);
        return std::pair(find_record(DBRO::by_head(number, 1))[DBRO::evaded].typed(),
            find_record(DBMG::by_code("ZUC"))[DBMG::committed]);
    };
    // The order arrives before the invoice or together with it, and the invoice goes to who
    // ordered or to somebody else.
    for (const auto& [leave_together, payer] : {std::pair(false, bar), {true, bar}, {true, hotel}}) {
        SCOPED_TRACE(payer);
        std::pair<Dec, Dec> here;
        at("sede1", [&] { number = confirmed_order<Selling>(bar, {{"ZUC", 10}}).number(); });
        if (!leave_together)
            exchange(1);
        at("sede1", [&] {
            // Four of the ten are invoiced, so 4 are evaded while the reason RIT leaves the goods
            // where they are.
            Document invoice = draft("FT", 12, payer, {{"ZUC", 4}});
            invoice.head.set(DBDF::causal, "RIT");
            invoice.rows[0].set(DBRI::order, number).set(DBRI::order_row, 1);
            confirmed(invoice);
            here = state();
            EXPECT_EQ(here.first, 4);
        });
        exchange(1);
        at("sede2", [&] { EXPECT_EQ(state(), here) << leave_together; });
        // What sede2 has learnt must not come back and be counted again at sede1.
        exchange(1);
        at("sede1", [&] { EXPECT_EQ(state(), here) << leave_together; });
    }
}

// Without what the invoice owes of it the other side would deliver those goods once more.
TEST_F(BothSides, keep_an_order_here_while_an_invoice_of_its_goods_cannot_be_read)
{
    std::int32_t number = 0, owed = 0;
    at("sede1", [&] {
        number = confirmed_order<Selling>(bar, {{"ZUC", 10}}).number();
        Document invoice = draft("FT", 12, bar, {{"ZUC", 4}});
        invoice.head.set(DBDF::causal, "RIT");
        invoice.rows[0].set(DBRI::order, number).set(DBRI::order_row, 1);
        // The number of the invoice's row, by which its stored data is found below.
        owed = find_record(DBRI::by_head(confirmed(invoice).number(), 1)).id;
    });
    // Writes into the archive file directly, past the program. No side may be open; the connection
    // is closed again at the end of the statement.
    const auto change_file = [&](const std::string& statements) {
        database::execute(database::connect(folder_of("sede1") + "Prova.SOLV", SQLITE_OPEN_READWRITE).get(),
            statements.c_str());
    };
    // A place holds the archive's number from bit 48 upwards and the record's in its lowest 32
    // bits, so both are taken apart and compared as a pair.
    const std::string row = " WHERE (place >> 48, place & 0xFFFFFFFF) = ("
        + std::to_string(database::find_archive(DBRI::code)->number) + ", " + std::to_string(owed) + ")";
    // The true data is put aside first; the single byte that replaces it can't be read as a row.
    change_file("CREATE TABLE whole AS SELECT data FROM record" + row);
    change_file("UPDATE record SET data = x'00'" + row);
    exchange(1);
    // The order stays away, though it is whole itself: arriving alone it would show all ten as
    // still to be delivered.
    at("sede2", [&] { EXPECT_FALSE(find_record(DBRO::by_head(number, 1))); });
    change_file("UPDATE record SET data = (SELECT data FROM whole)" + row);
    change_file("DROP TABLE whole");
    exchange(1);
    // Once the row can be read, the order that was held back leaves too and arrives with its 4
    // evaded.
    at("sede2", [&] { EXPECT_EQ(find_record(DBRO::by_head(number, 1))[DBRO::evaded].typed(), 4); });
}

// Some of its rows have one article, of which some comes back: each is delivered, and none twice.
TEST_F(BothSides, deliver_each_row_of_an_order_that_one_has_corrected_since_it_left)
{
    std::int32_t number = 0;
    at("sede1", [&] {
        number = confirmed_order<Selling>(bar, {{"ZUC", 5}, {"TAZ", 3}, {"ZUC", 5}, {"ZUC", -2}}).number();
    });
    exchange(1);
    Dec committed;
    at("sede1", [&] {
        OrderOf<Selling> order;
        ASSERT_EQ(read_card(number, order), 0);
        // A second TAZ row goes in front, so the old rows 1 to 4 become 2 to 5 at sede1. A vector
        // allows one of its own elements to be inserted.
        order.rows.insert(order.rows.begin(), order.rows[1]);
        ASSERT_GE(put_card(order), 0);
        // Repeats the four old rows in order; each names its order row by the new number, row + 2.
        // Sede2 still has the old numbers and must match each row with the right one, among three
        // of ZUC.
        Document note = draft("DT", 12, bar, {{"ZUC", 5}, {"TAZ", 3}, {"ZUC", 5}, {"ZUC", -2}});
        for (int row = 0; row < 4; ++row)
            note.rows[static_cast<std::size_t>(row)].set(DBRI::order, number).set(DBRI::order_row, row + 2);
        confirmed(note);
        // ZUC alone is compared, because the added TAZ row is committed at sede1 and unknown at
        // sede2.
        committed = find_record(DBMG::by_code("ZUC"))[DBMG::committed];
    });
    exchange(1);
    at("sede2", [&] {
        EXPECT_EQ(find_record(DBMG::by_code("ZUC"))[DBMG::committed], committed);
        EXPECT_EQ(verifica_ordini({}), 0);
    });
}

TEST_F(BothSides, give_back_what_was_ordered_below_zero_beside_the_same_article)
{
    std::int32_t number = 0;
    at("sede1", [&] {
        number = confirmed_order<Selling>(bar, {{"MAC", 5}, {"MAC", -2}}).number();
        // The order takes five pieces and gives two back. The credit note for 2 fulfils the second
        // row, which is then evaded by -2; the first row has the same article and must stay at 0.
        Document note = draft("NC", 12, bar, {{"MAC", 2}});
        note.rows[0].set(DBRI::order, number).set(DBRI::order_row, 2);
        confirmed(note);
    });
    exchange(1);
    for (const std::string side : sides)
        at(side, [&] {
            const auto row = [&](int place) { return find_record(DBRO::by_head(number, place)); };
            EXPECT_EQ(row(1)[DBRO::evaded].typed(), 0) << side;
            EXPECT_EQ(row(2)[DBRO::evaded].typed(), -2) << side;
            EXPECT_EQ(verifica_ordini({}), 0);
        });
}

// What one writes in January waits until the other has January too.
TEST_F(BothSides, turn_the_year_one_after_the_other)
{
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 15}; });
    const auto turn_year = [] {
        const Unattended nobody;
        // When the change of year fails, the last thing the program said is shown with the
        // failure.
        ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << (nobody.said.empty() ? "" : nobody.said.back());
    };
    const auto sell = [](int year, int month, int day) {
        Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
        // The draft has a day of its own, which is replaced here by a date in the old or the new
        // year.
        invoice.head.set(DBDF::date, static_cast<DayNumber>(day_number(year, month, day)));
        confirmed(invoice);
    };
    // Sede1 has already begun 2027 and sells in it, while sede2 goes on in 2026 and sells once
    // more in December.
    at("sede1", [&] {
        turn_year();
        sell(2027, 1, 12);
    });
    at("sede2", [&] { sell(2026, 12, 30); });
    exchange(1);
    const auto owed = [&](const std::string& side) {
        Dec sum;
        at(side, [&] { sum = find_record(DBCF::by_code(bar))[DBCF::CFf1].euro; });
        return sum;
    };
    // Sede1 has both invoices. Sede2 lacks the one of January, for which it has no year yet, so
    // its customer owes less.
    EXPECT_GT(owed("sede1").compare(owed("sede2")), 0);
    // Opened by hand and not by at(), because the reading before the turn and the one after it
    // have to be in one session.
    open("sede2");  // a server that stays open over New Year
    read("sede2");
    turn_year();
    // The invoice of January has waited at sede2 since the exchange and is taken in now, with no
    // further file.
    read("sede2");
    shut();
    EXPECT_EQ(owed("sede1"), owed("sede2"));
    for (const std::string side : sides)
        at(side, [&] {
            const auto invoices = all(DBDF::by_internal_number());
            // As many invoices must be marked as belonging to the previous year as have a date
            // before 1 January 2027, whichever side wrote them and whenever they came.
            EXPECT_EQ(
                std::ranges::count_if(invoices, [](const auto& one) { return one[DBDF::previous_year]; }),
                std::ranges::count_if(
                    invoices, [](const auto& one) { return one[DBDF::date] < day_number(2027, 1, 1); }))
                << side;
        });
    // The clock was installed for the whole process, so it has to be put back for later tests.
    install_clock(nullptr);
}

TEST_F(BothSides, carry_the_year_before_over_each_for_itself)
{
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 15}; });
    const DayNumber first_day = static_cast<DayNumber>(day_number(2027, 1, 1));
    // The calculation settings are set anew with each change of the flag. It must be off again
    // before the opening entries are made, which belong to the new year.
    const auto work_on_previous_year = [](bool on) {
        zrt_udp.previous_year = on;
        set_calculation_settings();
    };
    at("sede1", [] { confirmed(draft("FT", 10, bar, {{"ZUC", 1}})); });
    exchange();
    Dec left;
    std::size_t entries = 0;
    for (const std::string side : sides)
        at(side, [&] {
            const Unattended nobody;
            change_settings([](auto status) { status.set(SYST::adds_previous_balances, 1); });
            ASSERT_GE(partenza_chiusura_esercizio(), 0);
            if (side == sides[1]) {  // so that what follows has other numbers there
                Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
                invoice.head.set(DBDF::date, first_day);
                confirmed(invoice);
            }
            // Sede2 comes last, so its stock and its number of entries are what remains in left
            // and entries. It has one invoice more, which sede1 must have too after the exchange;
            // the openings of either side must not be added to the other's.
            left = on_hand("ZUC");
            work_on_previous_year(true);
            EXPECT_GT(fineanno(first_day), 0);
            work_on_previous_year(false);
            std::vector<JournalEntry> openings;
            EXPECT_EQ(make_opening_entries(first_day, openings, [] { return true; }), 0);
            ASSERT_EQ(openings.size(), 1U);
            EXPECT_GT(write_entry(openings[0]), 0);
            entries = all(DBPN::by_number()).size();
        });
    const auto expect_once = [&] {
        for (const std::string side : sides)
            at(side, [&] {
                EXPECT_EQ(on_hand("ZUC"), left) << side;
                EXPECT_EQ(all(DBPN::by_number()).size(), entries) << side;
            });
    };
    exchange();
    expect_once();
    // Marks both archives as taken back though neither file was replaced. In the three rounds that
    // follow nothing that was carried over may arrive a second time.
    for (const std::string side : sides)  // whoever has lost them carries them over again
        ASSERT_EQ(database::note_taken_back(folder_of(side) + "Prova.SOLV", {1, 0}), 0);
    exchange(3);
    expect_once();

    at("sede1", [&] {
        std::vector<JournalEntry> typed;
        EXPECT_EQ(make_opening_entries(first_day, typed, [] { return true; }), 0);
        ASSERT_EQ(typed.size(), 1U);
        // Without this mark the same amounts are an entry like others. It does leave, sede2 has
        // one entry more, and the desk is told of it.
        typed[0].head.set(DBPN::opens_year, false);
        EXPECT_GT(write_entry(typed[0]), 0);
    });
    send(0);
    at("sede2", [&] {
        const std::string told = told_at_desk();
        EXPECT_NE(told.find("600_primanota.msg"), told.npos) << told;
        EXPECT_EQ(all(DBPN::by_number()).size(), entries + 1);
    });
    install_clock(nullptr);
}

TEST_F(BothSides, hear_of_goods_that_were_counted_before_their_card_came)
{
    at("sede2", [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    at("sede1", [] {
        auto correction = opening_stock(12, "ZUC", 1);
        // The goods were counted at sede1 on day 12 and the invoice of sede2 is of day 11. It
        // arrives after the count, and since nobody can tell whether the count included it, the
        // desk hears of it.
        correction.head.set(DBMV::corrects_count);
        EXPECT_GT(add_card(correction), 0);
    });
    send(1);
    at("sede1", [] {
        const std::string told = told_at_desk();
        EXPECT_NE(told.find("300_docfiscali.msg"), told.npos) << told;
    });
}

// Lists and agreements that were made before the exchange was switched on haven't left.
TEST_F(BothSides, take_whom_the_other_gives_a_list_or_an_agreement_of_its_own)
{
    const auto give_list = [](std::string_view party, int number) {
        change(DBCF::by_code(party), [&](auto& customer) { customer.set(DBCF::CFli, number); });
    };
    // List 2 is known to both, and hotel has it on both sides before the rest begins.
    for (const std::string side : sides)
        at(side, [&] {
            new_list(2, "Dettaglio");
            give_list(hotel, 2);
        });
    exchange();
    std::string newcomer;
    at("sede1", [&] {
        {
            // What is made as long as this object lives isn't exported. Its block ends before the
            // customers change, so they leave and name a list 1 and an agreement GARA that sede2
            // has never received.
            const ProgramSession before(1);
            new_list(1, "Rivenditori");
            set_price(1, "ZUC", "9"_d);
            WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
            agreement.head.set(DBAC::ACCD, "GARA");
            agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(3));
            EXPECT_GT(add_card(agreement), 0);
        }
        newcomer = new_customer("Bar Nuovo");
        give_list(newcomer, 1);
        give_list(hotel, 1);
        give_list(bar, 2);
        Document invoice = draft("FT", 10, newcomer, {{"ZUC", 1}});
        invoice.head.set(DBDF::agreement, "GARA");
        invoice.rows[0].set(DBRI::agreement, "GARA");
        confirmed(invoice);
    });
    exchange();
    const auto list_of = [](std::string_view party) {
        return static_cast<int>(find_record(DBCF::by_code(party))[DBCF::CFli]);
    };
    at("sede2", [&] {
        const std::string told = told_at_desk();
        // These are messages, not errors: the customer and the invoice are taken, without what
        // they name here in vain.
        for (const char* log : {"DBCF.msg", "300_docfiscali.msg"})
            EXPECT_NE(told.find(log), told.npos) << told;
        // A new customer gets no list in place of the unknown one, hotel keeps the list 2 he had,
        // and bar gets list 2, which sede2 knows.
        EXPECT_EQ(list_of(newcomer), 0);
        EXPECT_EQ(list_of(hotel), 2);
        EXPECT_EQ(list_of(bar), 2);
        const auto invoices = all(DBDF::by_party(newcomer));
        ASSERT_EQ(invoices.size(), 1U);
        EXPECT_EQ(invoices[0][DBDF::agreement], "");
    });
    // What somebody changes of them brings them whole.
    at("sede1", [&] {
        // Hotel still has list 1 here. That sede2 couldn't follow must not come back as a change.
        EXPECT_EQ(list_of(hotel), 1);
        // A change of the description alone makes the list leave, and sede2 then has its prices as
        // well; the agreement comes with its row in the same way.
        change(DBLI::by_number(1), [](auto& list) { list.set(DBLI::description, "Grossisti"); });
        change(DBAC::by_code("GARA"), [](auto& agreement) { agreement.set(DBAC::ACDE, "Gara 2026"); });
    });
    exchange();
    at("sede2", [] {
        EXPECT_EQ(price_in_list(1, "ZUC")[DBLP::price].euro, "9"_d);
        EXPECT_TRUE(find_record(DBRQ::by_article("ZUC", find_record(DBAC::by_code("GARA")).id)));
    });
}

TEST_F(BothSides, have_the_price_lists_of_each_other)
{
    at("sede1", [&] {
        // List 4 is made first and then refers to list 3, which is younger, so the order of their
        // making isn't the order in which they can arrive.
        new_list(4, "Rivenditori");
        new_list(3, "Dettaglio");
        change(DBLI::by_number(4), [](auto& list) { list.set(DBLI::LITR, 4).set(DBLI::LILR, 3); });
        set_price(3, "ZUC", "12,35"_d);
        set_price(3, "MAC", "80"_d);
        change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFli, 3); });
    });
    exchange();
    const auto expect = [&](std::string_view article, const rules::Dec& price) {
        for (const std::string side : sides)
            at(side, [&] { EXPECT_EQ(price_in_list(3, article)[DBLP::price].euro, price) << side; });
    };
    expect("ZUC", "12,35"_d);
    at("sede2", [&] {
        EXPECT_EQ(find_record(DBLI::by_number(4))[DBLI::LILR], 3);
        EXPECT_EQ(find_record(DBCF::by_code(bar))[DBCF::CFli], 3);
        // The customer, his list and its price must fit together at sede2: the draft takes 12,35
        // from list 3.
        Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
        EXPECT_EQ(invoice.rows[0][DBRI::price].euro, "12,35"_d);
    });

    // Each corrects another price, and both one.
    at("sede1", [] {
        set_price(3, "ZUC", "13"_d);
        set_price(3, "MAC", "81"_d);
    });
    // Both have changed the price of MAC, and sede2 did so later, so 82 stays. The price of ZUC
    // was changed by sede1 alone.
    at("sede2", [] { set_price(3, "MAC", "82"_d); });
    exchange();
    expect("ZUC", "13"_d);
    expect("MAC", "82"_d);

    // A price that one side removes disappears from the other, while the list remains.
    at("sede2", [] { EXPECT_GE(remove_record(price_in_list(3, "ZUC")), 0); });
    exchange();
    at("sede1", [] { EXPECT_TRUE(price_in_list(3, "ZUC").missing()); });

    // What came doesn't leave again.
    for (const std::string side : sides)
        at(side, [&] {
            // Reading the other's cards has stored records here too. If these counted as changes
            // of this side, a file would be written now, and the two would send the same cards
            // back and forth.
            export_saved_cards();
            EXPECT_FALSE(std::filesystem::exists(folder_of(side) + "Prova_Out/100_auto_export.txt")) << side;
        });
}

TEST_F(BothSides, have_lists_that_follow_other_prices_alike)
{
    const auto costs = [](const char* article, int price) {
        change(DBMG::by_code(article), [&](auto& card) { card.set(DBMG::sale_price, euro(price)); });
    };
    const auto expect = [&](const rules::Dec& zuc, const rules::Dec& mac) {
        exchange();
        for (const std::string side : sides)
            at(side, [&] {
                EXPECT_EQ(price_in_list(5, "ZUC")[DBLP::price].euro, zuc) << side;
                EXPECT_EQ(price_in_list(5, "MAC")[DBLP::price].euro, mac) << side;
            });
    };
    at("sede1", [&] {
        new_list(5, "Negozi");
        // The list as it was before it had a rule. It is needed after the change, when
        // follow_new_rule() gets it to work out the prices anew.
        const auto blank = find_record(DBLI::by_number(5));
        change(DBLI::by_number(5), [](auto& list) {
            list.set(DBLI::LITR, rules::ListMadeOf::sale)
                .set(DBLI::LISC, "-10")
                .set(DBLI::euro_step, "0,5"_d);
        });
        ASSERT_TRUE(follow_new_rule(blank, [] {}).ok());
        costs("ZUC", 11);
        // Typed over the calculated price. It stays 80 although MAC later costs 100, of which the
        // rule would make 90.
        set_price(5, "MAC", "80"_d);
    });
    // Ten per cent off and then up to the next half euro: 11 gives 9,90 and so 10; 12 gives 10,80
    // and so 11; 13 gives 11,70 and so 12, not the nearer 11,50.
    expect("10"_d, "80"_d);
    at("sede1", [&] { costs("ZUC", 12); });
    expect("11"_d, "80"_d);
    at("sede2", [&] {
        costs("ZUC", 13);
        costs("MAC", 100);
    });
    expect("12"_d, "80"_d);
}

// Lists that both have typed under one number keep their own prices.
TEST_F(BothSides, leave_the_prices_of_another_list_with_that_number_alone)
{
    at("sede1", [] {
        new_list(3, "Nord");
        set_price(3, "ZUC", "12"_d);
    });
    at("sede2", [] {
        new_list(3, "Sud");
        set_price(3, "ZUC", "15"_d);
    });
    // The lists agree in number but not in description. Files are carried by hand here because
    // both sides will write an error, which exchange() doesn't allow.
    for (const std::string side : sides)
        at(side, export_saved_cards);
    carry(0);
    carry(1);
    for (const std::string side : sides)
        at(side, [&] {
            read(side);
            EXPECT_NE(told_at_desk().find("DBLI.err"), std::string::npos);
            // Each side keeps the price it has typed, also for the article that both lists have.
            EXPECT_EQ(price_in_list(3, "ZUC")[DBLP::price].euro, side == "sede1" ? "12"_d : "15"_d);
        });
}

TEST_F(BothSides, follow_a_list_into_another_currency_and_out_of_the_archive)
{
    at("sede1", [] {
        new_list(3, "Export");
        set_price(3, "ZUC", "12"_d);
    });
    exchange();
    at("sede2", [] {
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        // The currency is changed on the open card and not in the record, so that the list goes
        // through the same steps as at a desk. The price is typed afterwards, in dollars.
        const Unattended nobody;
        OpenCard card(*getnamedarchinfo(DBLI::code));
        EXPECT_EQ(card.show(find_record(DBLI::by_number(3)).id), 0);
        EXPECT_EQ(card.edit(), 0);
        card.logic->set(DBLI::currency, "US");
        EXPECT_EQ(card.check([](std::int32_t) { return true; }), 0);
        EXPECT_GT(card.save(), 0);
        set_price(3, "ZUC", "14,5"_d);
    });
    exchange();
    at("sede1", [] {
        EXPECT_EQ(find_record(DBLI::by_number(3))[DBLI::currency], "US");
        EXPECT_EQ(price_in_list(3, "ZUC")[DBLP::price].euro, "14,5"_d);
        EXPECT_EQ(price_in_list(3, "ZUC")[DBLP::currency], "US");
        const Unattended nobody;
        // Deleting the list takes its prices along, and at the other side as well.
        EXPECT_GE(dbx_do_deletefiles(*getnamedarchinfo(DBLI::code), find_record(DBLI::by_number(3)).id), 0);
    });
    exchange();
    at("sede2", [] {
        EXPECT_TRUE(find_record(DBLI::by_number(3)).missing());
        EXPECT_TRUE(price_in_list(3, "ZUC").missing());
    });
}

TEST_F(BothSides, have_an_agreement_once_that_both_have_typed)
{
    for (const std::string side : sides)
        at(side, [&] {
            for (const char* code : {"GARA", "ALTRA"}) {
                WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
                agreement.head.set(DBAC::ACCD, code);
                // GARA is the same on both sides. ALTRA has one price at sede1, 3, and another at
                // sede2, 4.
                const bool differs = std::string(code) == "ALTRA" && side == "sede2";
                agreement.rows.emplace_back()
                    .set(DBRQ::article, "ZUC")
                    .set(DBRQ::sale_price, euro(differs ? 4 : 3));
                EXPECT_GT(add_card(agreement), 0);
            }
            export_saved_cards();
        });
    carry(0);
    at("sede2", [&] {
        read("sede2");
        EXPECT_EQ(all(DBAC::by_code()).size(), 2U);
        const std::string log = log_of("sede2");
        // Two equal agreements are one and need no word. Of the other the log speaks, and sede2
        // keeps its own price.
        EXPECT_NE(log.find("ALTRA"), log.npos);
        EXPECT_EQ(log.find("GARA"), log.npos);
        const auto kept = find_record(DBRQ::by_article("ZUC", find_record(DBAC::by_code("ALTRA")).id));
        EXPECT_EQ(kept[DBRQ::sale_price].euro, "4"_d);
    });
}

TEST_F(BothSides, have_the_framework_agreements_of_each_other)
{
    // Reads the agreement whole from the open side, by its code, since its number may differ
    // there.
    const auto agreement_here = [] {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        EXPECT_EQ(read_card(find_record(DBAC::by_code("GARA")).id, agreement), 0);
        return agreement;
    };
    at("sede1", [] {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA").set(DBAC::ACDE, "Gara 2026").set(DBAC::ACcl, bar);
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::sale_price, euro(3));
        agreement.rows.emplace_back().set(DBRQ::article, "MAC").set(DBRQ::sale_price, euro(70));
        EXPECT_GT(add_card(agreement), 0);
        Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
        invoice.head.set(DBDF::agreement, "GARA");
        invoice.rows[0].set(DBRI::agreement, "GARA");
        confirmed(invoice);
    });
    exchange();
    at("sede2", [&] {
        // Nothing is told, so the agreement was there before the invoice that names it.
        EXPECT_EQ(told_at_desk(), "");
        const auto agreement = agreement_here();
        EXPECT_EQ(agreement.head[DBAC::ACDE], "Gara 2026");
        ASSERT_EQ(agreement.rows.size(), 2U);
        EXPECT_EQ(agreement.rows[1][DBRQ::article], "MAC");
        EXPECT_EQ(agreement.rows[1][DBRQ::sale_price].euro, "70"_d);
        EXPECT_EQ(all(DBDF::by_party(bar)).back()[DBDF::agreement], "GARA");
        const Result changed
            = change_card<DBAC::Stored, DBRQ::Stored>(agreement.head[any_card::number], [](auto& card) {
                  // Sede2 takes out the first row, ZUC. Sede1 doesn't know of this when it
                  // corrects the second row below.
                  card.rows.erase(card.rows.begin());
                  return 0;
              });
        EXPECT_TRUE(changed.ok());
    });
    // Meanwhile the other corrects its name and another row, and adds one.
    at("sede1", [&] {
        const Result changed = change_card<DBAC::Stored, DBRQ::Stored>(
            agreement_here().head[any_card::number], [](auto& card) {
                card.head.set(DBAC::ACDE, "Gara 2027");
                // MAC is the second row here and has become the first at sede2, so a correction
                // that went by place would miss it.
                card.rows[1].set(DBRQ::sale_price, euro(75));
                card.rows.emplace_back().set(DBRQ::article, "POSA").set(DBRQ::sale_price, euro(5));
                return 0;
            });
        EXPECT_TRUE(changed.ok());
        export_saved_cards();
    });
    carry(0);
    at("sede2", [&] {
        // While the card is held, its name must stay as it was; the correction waits and is made
        // during the next exchange.
        RecordLock lock;  // somebody is looking at it
        EXPECT_EQ(lock.take(DBAC::code, find_record(DBAC::by_code("GARA")).id, nullptr), 0);
        read("sede2");
        EXPECT_EQ(find_record(DBAC::by_code("GARA"))[DBAC::ACDE], "Gara 2026");
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            const auto agreement = agreement_here();
            EXPECT_EQ(agreement.head[DBAC::ACDE], "Gara 2027") << side;
            // Both corrections are in the result: ZUC is gone, MAC costs 75 and POSA has been
            // added, in the same order on both sides.
            ASSERT_EQ(agreement.rows.size(), 2U) << side;
            EXPECT_EQ(agreement.rows[0][DBRQ::article], "MAC") << side;
            EXPECT_EQ(agreement.rows[0][DBRQ::sale_price].euro, "75"_d) << side;
            EXPECT_EQ(agreement.rows[1][DBRQ::article], "POSA") << side;
            export_saved_cards();
            EXPECT_FALSE(std::filesystem::exists(folder_of(side) + "Prova_Out/100_auto_export.txt")) << side;
        });
}

TEST_F(BothSides, correct_an_agreement_that_a_person_has_taken_in)
{
    at("sede1", [] {
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "GARA26");
        agreement.rows.emplace_back().set(DBRQ::article, "ZUC").set(DBRQ::quantity, 1);
        EXPECT_GT(add_card(agreement), 0);
        export_saved_cards();
    });
    at("sede2", [&] {
        // A person imports the file straight from sede1's folder. The agreement must still be
        // known as the same one on both sides, so that the quantity 5 corrects it and doesn't meet
        // it as another's.
        const auto text
            = import_automatico({.file = folder_of("sede1") + "Prova_Out/" + "100_auto_export.txt"});
        while (text->take_next().ok())
            text->go_on([] { return true; });
        EXPECT_EQ(text->end(), 0);
        const Result changed = change_card<DBAC::Stored, DBRQ::Stored>(
            find_record(DBAC::by_code("GARA26")).id, [](auto& card) {
                card.rows[0].set(DBRQ::quantity, 5);
                return 0;
            });
        EXPECT_TRUE(changed.ok());
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            for (const auto& row : all(DBRQ::by_article()))
                EXPECT_EQ(Dec(row[DBRQ::quantity]), 5) << side;
        });
}

// The program has given one code to an article of each side, and the list is open when prices come.
TEST_F(BothSides, price_an_article_that_has_another_code_there)
{
    const auto by_name = [](const char* name) { return find_record(DBMG::by_description(name)); };
    at("sede1", [] { new_list(3, "Dettaglio"); });
    for (const std::string side : sides)
        at(side, [] { change_settings([](auto status) { status.set(SYST::automatic_article_codes); }); });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
            // Code 000077 becomes a lamp at sede1 and a cup at sede2, so after the exchange one of
            // them is known by another code at each side.
            article.set(any_card::number, 0).set(DBMG::MGCD, "000077");
            article.set(DBMG::description, side == "sede1" ? "Lampada" : "Tazzina");
            const Result number = add_card(article);
            EXPECT_GT(number, 0);
            Record<DBLP::Stored> price;
            // The price names its article by record number, while the agreement below names it by
            // code. Both have to be translated on arrival.
            price.set(DBLP::price_list, 3).set(DBLP::article, number.code);
            EXPECT_GT(store_record(price.set(DBLP::price, euro(side == "sede1" ? 10 : 20)), 0), 0);
            WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
            agreement.head.set(DBAC::ACCD, side == "sede1" ? "SEDE1" : "SEDE2");
            agreement.rows.emplace_back().set(DBRQ::article, "000077").set(DBRQ::quantity, 1);
            EXPECT_GT(add_card(agreement), 0);
            export_saved_cards();
        });
    carry(0);
    at("sede2", [&] {
        RecordLock lock;
        // Somebody has the list open when the prices arrive. They must wait for it and still find
        // the right article later.
        EXPECT_EQ(lock.take(DBLI::code, find_record(DBLI::by_number(3)).id, nullptr), 0);
        read("sede2");
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            for (const auto& [name, price, agreement] :
                {std::tuple {"Lampada", 10, "SEDE1"}, std::tuple {"Tazzina", 20, "SEDE2"}}) {
                const auto article = by_name(name);
                // Looked up by what the article is called, then by the number and the code it has
                // at this side.
                EXPECT_EQ(Dec(find_record(DBLP::by_list(3, article.id))[DBLP::price].euro), price)
                    << side << name;
                EXPECT_TRUE(find_record(
                    DBRQ::by_article(article[DBMG::MGCD], find_record(DBAC::by_code(agreement)).id)))
                    << side << name;
            }
        });
    // Its row is corrected by who knows it by the other code.
    for (const auto& [side, agreement] : {std::pair {"sede1", "SEDE2"}, std::pair {"sede2", "SEDE1"}})
        at(side, [&, code = agreement] {
            // Sede1 corrects the agreement of sede2 and the other way round, so each writes to a
            // row whose article it knows by its own code.
            const Result changed = change_card<DBAC::Stored, DBRQ::Stored>(
                find_record(DBAC::by_code(code)).id, [](auto& card) {
                    card.rows[0].set(DBRQ::quantity, 5);
                    return 0;
                });
            EXPECT_TRUE(changed.ok());
        });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            for (const auto& row : all(DBRQ::by_article()))
                EXPECT_EQ(Dec(row[DBRQ::quantity]), 5) << side << row[DBRQ::article];
        });
}

// Both sides list goods of one catalogue while the program gives the codes, so one code means
// different articles and one article has different codes. The tests therefore find articles by
// name, and expect() compares names and prices, not codes.
class SameCatalogue : public BothSides {
protected:
    SameCatalogue()
    {
        for (const std::string side : sides)
            at(side, [] { change_settings([](auto status) { status.set(SYST::automatic_article_codes); }); });
    }

    // Adds an article as if it came from a catalogue: a copy of TAZ under a new number, with its
    // stock cleared and today's catalogue date, by which expect() tells it from the goods that
    // were there before.
    static void list(
        const char* code, const char* suppliers_code, const char* name, int price, const char* barcode = "")
    {
        Record<DBMG::Stored> article = find_record(DBMG::by_code("TAZ"));
        article.set(any_card::number, 0).set(DBMG::MGCD, code).set(DBMG::description, name);
        for (const auto& block : DBMG::stock)
            article[block].clear();
        article.set(DBMG::alternative_code, suppliers_code).set(DBMG::catalogue_date, today());
        article.set(DBMG::barcode, barcode);
        EXPECT_GT(add_card(article.set(DBMG::sale_price, euro(price))), 0);
    }
    static void set_price(const char* name, int price)
    {
        change(DBMG::by_code(find_record(DBMG::by_description(name))[DBMG::MGCD]),
            [&](auto& article) { article.set(DBMG::sale_price, euro(price)); });
    }

    // The names and prices of new articles on both sides.
    void expect(const std::string& expected)
    {
        for (const std::string side : sides)
            at(side, [&] {
                // Ordered by description, with prices without decimals and a space after each, as
                // in "Risma 5 Toner 93 ".
                std::string articles;
                for (const auto& article : all(DBMG::by_description()))
                    if (!article.blank(DBMG::catalogue_date))
                        articles += article[DBMG::description] + ' '
                            + Dec(article[DBMG::sale_price].euro).at(0).text() + ' ';
                EXPECT_EQ(articles, expected) << side;
            });
    }
    // Both sides export once more and must find nothing to send. This shows that joining the
    // articles has come to rest.
    void expect_nothing_leaves()
    {
        for (const std::string side : sides)
            at(side, [&] {
                export_saved_cards();
                EXPECT_FALSE(std::filesystem::exists(folder_of(side) + "Prova_Out/100_auto_export.txt"));
            });
    }
};

// Risma, Toner and Carta have the same supplier's codes on both sides and are joined in spite of
// their different codes; Sedia is at sede1 alone.
TEST_F(SameCatalogue, gives_both_its_articles_once)
{
    at("sede1", [] {
        list("000071", "", "Sedia", 50);
        list("000072", "RIS", "Risma", 5);
        list("000073", "TON", "Toner", 93);
        list("000074", "CAR", "Carta", 2);
        set_price("Carta", 3);
    });
    at("sede2", [] {
        list("000071", "RIS", "Risma", 5);
        list("000072", "TON", "Toner", 70);
        list("000073", "CAR", "Carta A4", 4);
        // At sede2 000072 is the toner, at sede1 it is the ream of paper. The invoice must name
        // the toner there.
        confirmed(draft("FT", 11, "C00002", {{"000072", 1}}));
    });
    exchange(3);
    at("sede1", [] {
        Document invoice;
        ASSERT_EQ(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], invoice), 0);
        EXPECT_EQ(invoice.rows[0][DBRI::article], find_record(DBMG::by_description("Toner"))[DBMG::MGCD]);
    });
    // Sede2 has listed later, so its Toner costs 70 and its name Carta A4 stays. The 3 for paper
    // was set after listing and outlasts the 4 from sede2's catalogue.
    expect("Carta A4 3 Risma 5 Sedia 50 Toner 70 ");
    expect_nothing_leaves();

    at("sede1", [] { set_price("Toner", 95); });
    exchange();
    at("sede2", [] { set_price("Risma", 6); });
    exchange();
    expect("Carta A4 3 Risma 6 Sedia 50 Toner 95 ");
    at("sede1", [] {
        // At sede1 this is Risma. The deletion must take Risma from sede2 and not Toner, which was
        // listed there under this code.
        EXPECT_TRUE(
            dbx_do_deletefiles(*getnamedarchinfo(DBMG::code), find_record(DBMG::by_code("000072")).id).ok());
    });
    exchange();
    expect("Carta A4 3 Sedia 50 Toner 95 ");
}

TEST_F(SameCatalogue, gives_one_that_has_none_yet_what_the_other_has)
{
    at("sede2", [] {
        list("000071", "TON", "Toner", 70);
        change(DBMG::by_code("000071"), [](auto& article) { article.set(DBMG::barcode, "8001234567892"); });
    });
    // Makes sure that the listing of sede1 has a later moment than what sede2 wrote.
    std::this_thread::sleep_for(std::chrono::seconds(1));
    at("sede1", [] { list("000071", "", "Sedia", 50), list("000072", "TON", "Toner", 93); });
    // Sede2 reads what sede1 has listed before it sends anything itself.
    send(0);
    exchange();
    expect("Sedia 50 Toner 93 ");
    for (const std::string side : sides)
        at(side, [&] {
            // The later listing wins with its price of 93, but it has no barcode, and an empty
            // field must not wipe out the one that sede2 has typed.
            EXPECT_EQ(find_record(DBMG::by_description("Toner"))[DBMG::barcode], "8001234567892") << side;
        });
    expect_nothing_leaves();
}

TEST_F(SameCatalogue, has_no_part_in_goods_that_one_has_copied)
{
    at("sede1", [] { list("000071", "TON", "Toner", 70); });
    exchange();
    // Sede2 has the toner already when it adds this one with the same supplier's code. It is
    // another article of its own, not the same one listed by both, and must not be joined.
    at("sede2", [] { list("000072", "TON", "Toner usato", 20); });
    exchange();
    expect("Toner 70 Toner usato 20 ");
}

TEST_F(SameCatalogue, gives_none_twice_to_who_reads_it_again_after_a_copy_is_taken_back)
{
    copy_archive("sede1");
    at("sede1", [] { list("000071", "RIS", "Risma", 5), list("000072", "TON", "Toner", 93); });
    at("sede2", [] { list("000071", "TON", "Toner", 93); });
    exchange();
    take_back_copy("sede1");
    // After the copy is back, the program's list begins anew: 000071 was Risma before and is Toner
    // now. Files from sede2 must not make a second Toner of it.
    at("sede1", [] { list("000071", "TON", "Toner", 93); });
    exchange();
    // Risma is listed once more, now as 000072. With the Risma that sede2 still has from before it
    // must be one article.
    at("sede1", [] { set_price("Toner", 95), list("000072", "RIS", "Risma", 5); });
    exchange();
    expect("Risma 5 Toner 95 ");
}

TEST_F(SameCatalogue, comes_back_to_who_takes_back_a_copy_from_before_it)
{
    at("sede1", [] { list("000071", "", "Sedia", 50); });
    FieldChanges asked;
    // The moment of the copy is what sede1 would ask from: Sedia lies before it, Risma and Toner
    // after it.
    asked.moments[FieldChanges::of_all] = as_number(copy_archive("sede1"));
    at("sede1", [] { list("000072", "RIS", "Risma", 5), list("000073", "TON", "Toner", 93); });
    at("sede2", [] { list("000071", "RIS", "Risma", 5), list("000072", "TON", "Toner", 93); });
    exchange(3);
    take_back_copy("sede1");
    at("sede2", [&] {
        const CompanyAtWork here(0);
        // Does at sede2 what a question from the other side would cause: looks for cards newer
        // than the moment and lets them leave, until none is left.
        LostCards lost;
        for (lost.look_for(asked); lost.has_more();)
            ASSERT_EQ(lost.let_some_leave(), 0);
    });
    exchange(3);
    // The two articles that sede1 has lost are back, once each, although both sides had listed
    // them.
    expect("Risma 5 Sedia 50 Toner 93 ");
}

TEST_F(SameCatalogue, may_have_one_code_for_all_sizes_or_barcodes_alone)
{
    at("sede1", [] {
        // CAM stands for several sizes, so the supplier's code can't tell which shirt is meant;
        // the barcode does. Size M is joined by it, S and L stay apart, and Cappello is joined by
        // its barcode without any supplier's code.
        list("000071", "CAM", "Camicia M", 30, "8001234500011");
        list("000072", "CAM", "Camicia S", 30, "8001234500028");
        list("000073", "", "Cappello", 20, "8001234500035");
    });
    at("sede2", [] {
        list("000071", "", "Cappello", 20, "8001234500035");
        list("000072", "CAM", "Camicia L", 32, "8001234500042");
        list("000073", "CAM", "Camicia M", 30, "8001234500011");
    });
    exchange(3);
    expect("Camicia L 32 Camicia M 30 Camicia S 30 Cappello 20 ");
}

TEST_F(SameCatalogue, may_have_goods_that_neither_wants)
{
    for (const std::string side : sides)
        at(side, [&] {
            Record<DBMI::Stored> unwanted;
            unwanted.set(DBMI::MGCD, "1001").set(DBMI::description, "Cucitrice");
            // Both have noted the same code as unwanted, with prices 30 and 31. They must become
            // one card without an error in the logs, which exchange() looks at.
            EXPECT_GT(add_card(unwanted.set(DBMI::purchase_price, euro(side == "sede1" ? 30 : 31))), 0);
        });
    exchange();
    for (const std::string side : sides)
        at(side, [] { EXPECT_EQ(all(DBMI::by_code()).size(), 1u); });
}

TEST_F(SameCatalogue, may_use_the_suppliers_codes)
{
    for (const std::string side : sides)
        at(side, [&] {
            change_settings([](auto status) { status.set(SYST::automatic_article_codes, false); });
            // With the automatic codes off, the supplier's code is the article's own. As both are
            // catalogue goods, the different description doesn't part them, and sede2, which
            // listed later, gives name and price.
            side == "sede1" ? list("TON", "", "Toner", 93) : list("TON", "", "Toner nero", 70);
        });
    exchange();
    expect("Toner nero 70 ");
}

// Its fee and its asset are there, where they were typed.
TEST_F(BothSides, hear_of_entries_that_come_without_their_fee_or_asset)
{
    // The marks say that an entry has a fee or an asset; neither is made here, so the entry
    // travels with its mark alone.
    const std::pair<Bit<DBPN::Stored>, const char*> cases[]
        = {{DBPN::payee_in_credit, "percipiente"}, {DBPN::names_asset, "cespite"}};
    for (const auto& [mark, about] : cases) {
        at("sede1", [&] {
            JournalEntry entry = new_entry(DBPN::invoice, "FA", march(15));
            entry.head.set(DBPN::document, about).set(mark);
            entry.party = "F00004";
            // An amount of 100 with 22 of VAT at 22 per cent, so the entry balances and can be
            // written.
            entry.vat_rows = {{"31.02.005", 100, "22", 22, {}, {}}};
            EXPECT_GT(write_entry(entry), 0);
        });
        exchange();
        at("sede2", [&] { EXPECT_NE(told_at_desk().find("600_primanota"), std::string::npos) << about; });
    }
}

// One names an article that is younger than the kit, and both correct it.
TEST_F(BothSides, have_the_kits_of_each_other)
{
    // Makes a normal article or a kit from TAZ, with one piece of each part. The code is its
    // description too.
    const auto new_article = [](const char* code, int kind, const std::vector<const char*>& parts) {
        WholeCard<DBMG::Stored, DBMX::Stored> article;
        article.head = find_record(DBMG::by_code("TAZ"));
        article.head.set(any_card::number, 0).set(DBMG::MGCD, code).set(DBMG::description, code);
        article.head.set(DBMG::kind, kind);
        for (const char* part : parts)
            article.rows.emplace_back().set(DBMX::article, part).set(DBMX::quantity, 1);
        EXPECT_GT(add_card(article), 0);
    };
    // Changes the rows of the kit in the open archive; Result(0) tells change_card() to go on and
    // save.
    const auto correct = [](const std::function<void(std::vector<Record<DBMX::Stored>>&)>& change) {
        const Result changed = change_card<DBMG::Stored, DBMX::Stored>(
            find_record(DBMG::by_code("DUO")).id, [&](auto& kit) { return change(kit.rows), Result(0); });
        EXPECT_TRUE(changed.ok());
    };
    const auto expect = [&](const std::string& parts) {
        for (const std::string side : sides)
            at(side, [&] {
                WholeCard<DBMG::Stored, DBMX::Stored> kit;
                EXPECT_EQ(read_card(find_record(DBMG::by_code("DUO")).id, kit), 0);
                std::string here;
                for (const auto& row : kit.rows)
                    here += Dec(row[DBMX::quantity]).text() + ' ' + row[DBMX::article] + ' ';
                EXPECT_EQ(here, parts) << side;
                EXPECT_EQ(kit.head[DBMG::kind], DBMG::kit);
            });
    };
    at("sede1", [&] {
        new_article("DUO", DBMG::kit, {"TAZ", "MAC"});
        new_article("NUOVO", DBMG::normal, {});
        // The kit is older than this part. NUOVO must be known at sede2 before the kit's rows are
        // taken, whatever the order of making.
        correct([](auto& rows) { rows.emplace_back().set(DBMX::article, "NUOVO").set(DBMX::quantity, 1); });
    });
    exchange();
    expect("1 TAZ 1 MAC 1 NUOVO ");
    at("sede1", [&] { correct([](auto& rows) { rows[0].set(DBMX::quantity, 6); }); });
    at("sede2", [&] {
        correct([](auto& rows) { rows.erase(rows.begin() + 1); });
        change(DBMG::by_code("DUO"), [](auto& kit) { kit.set(DBMG::barcode, "8001"); });
    });
    exchange();
    // The quantity from sede1 and the row taken out at sede2 are both kept: 6 of TAZ, no MAC, and
    // NUOVO as before.
    expect("6 TAZ 1 NUOVO ");
    at("sede1", [] { EXPECT_EQ(find_record(DBMG::by_code("DUO"))[DBMG::barcode], "8001"); });
}

TEST_F(BothSides, have_the_discount_classes_of_each_other)
{
    using Class = WholeCard<DBCS::Stored, DBRL::Stored>;
    // A class has no code, so it is looked up by the customer it is for.
    const auto class_of = [](std::string_view party) { return find_record(DBCS::by_partner(party)); };
    const auto correct = [&](std::string_view party, const std::function<void(Class&)>& change) {
        const Result changed = change_card<DBCS::Stored, DBRL::Stored>(
            class_of(party).id, [&](Class& one) { return change(one), Result(0); });
        EXPECT_TRUE(changed.ok());
    };
    const auto expect = [&](std::string_view party, const std::string& rows) {
        for (const std::string side : sides)
            at(side, [&] {
                Class found;
                EXPECT_EQ(read_card(class_of(party).id, found), 0) << side;
                std::string here;
                for (const auto& row : found.rows)
                    here += row[DBRL::RLar] + ' ' + row[DBRL::RLsc] + ' ' + row[DBRL::RLpz].euro.at(0).text()
                        + ' ';
                EXPECT_EQ(here, rows) << side;
            });
    };
    // The class of the group takes the next number at sede2, which is also the number that sede1
    // gives to its class for bar. They must stay two.
    at("sede2", [&] {  // so that one number means two classes
        Record<TBRG::Stored> group;
        EXPECT_GT(store_record(group.set(TBRG::CGCD, "HO").set(TBRG::CGDE, "Alberghi"), 0), 0);
        Class own;
        own.head.set(DBCS::kind, DBCS::of_group).set(DBCS::CSgr, "HO");
        own.rows.emplace_back().set(DBRL::RLar, "ZUC").set(DBRL::RLsc, "5");
        EXPECT_GT(add_card(own), 0);
    });
    at("sede1", [&] {
        Class own;
        own.head.set(DBCS::kind, DBCS::of_partner).set(DBCS::CScf, bar);
        own.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10+5");
        own.rows.emplace_back().set(DBRL::RLar, "MAC").set(DBRL::RLpz, euro(170));
        EXPECT_GT(add_card(own), 0);
    });
    exchange();
    // Article, discount and price of each row. MAC has no discount, hence the two spaces after it.
    expect(bar, "TAZ 10+5 0 MAC  170 ");
    at("sede1", [&] {
        EXPECT_EQ(all(DBCS::by_number()).size(), 2U);
        // Each side corrects another row of the class, and both corrections must be there
        // afterwards.
        correct(bar, [](Class& own) { own.rows[1].set(DBRL::RLpz, euro(165)); });
    });
    at("sede2", [&] {
        EXPECT_EQ(all(DBCS::by_number()).size(), 2U);
        correct(bar, [](Class& own) { own.rows[0].set(DBRL::RLsc, "20"); });
    });
    exchange();
    expect(bar, "TAZ 20 0 MAC  165 ");

    // The class passes from bar to hotel. Sede1 must move the one it has and not add a second, so
    // bar has none there afterwards.
    at("sede2", [&] { correct(bar, [](Class& own) { own.head.set(DBCS::CScf, hotel); }); });
    exchange();
    expect(hotel, "TAZ 20 0 MAC  165 ");
    at("sede1", [&] {
        EXPECT_FALSE(class_of(bar));
        const Unattended nobody;
        EXPECT_GE(dbx_do_deletefiles(*getnamedarchinfo(DBCS::code), class_of(hotel).id), 0);
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            EXPECT_FALSE(class_of(hotel)) << side;
            // The class of the group remains; the deletion has taken the right one of the two.
            EXPECT_EQ(all(DBCS::by_number()).size(), 1U) << side;
            export_saved_cards();
            EXPECT_FALSE(std::filesystem::exists(folder_of(side) + "Prova_Out/100_auto_export.txt")) << side;
        });
}

TEST_F(BothSides, keep_the_discount_class_that_each_has_typed_for_one_customer)
{
    for (const std::string side : sides)
        at(side, [&] {
            WholeCard<DBCS::Stored, DBRL::Stored> own;
            own.head.set(DBCS::kind, DBCS::of_partner).set(DBCS::CScf, bar);
            own.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, side == "sede1" ? "10" : "20");
            EXPECT_GT(add_card(own), 0);
            export_saved_cards();
        });
    carry(0);
    at("sede2", [&] {
        read("sede2");
        // A customer can have one class. Sede2 keeps its own, and the log tells the person to add
        // the rows to that one.
        EXPECT_NE(log_of("sede2").find("aggiungi le righe a quella"), std::string::npos) << log_of("sede2");
        EXPECT_EQ(all(DBCS::by_number()).size(), 1U);
    });
}

TEST_F(BothSides, have_a_price_list_that_was_made_anew)
{
    for (const std::string side : sides)
        at(side, [&] {
            // Both have the old list with the same prices, and it hasn't been exported: the
            // exchange begins with the changes below.
            const ProgramSession before(1);
            new_list(5, "Dettaglio");
            set_price(5, "ZUC", "9"_d);
            set_price(5, "MAC", "90"_d);
        });
    at("sede1", [] {
        {
            const Unattended nobody;
            EXPECT_GE(
                dbx_do_deletefiles(*getnamedarchinfo(DBLI::code), find_record(DBLI::by_number(5)).id), 0);
        }
        // Takes the number of the list that was just deleted. The new one has a price for MAC and
        // none for ZUC.
        new_list(5, "Ingrosso");
        set_price(5, "MAC", "50"_d);
    });
    exchange();
    for (const std::string side : sides)
        at(side, [&] {
            EXPECT_EQ(find_record(DBLI::by_number(5))[DBLI::description], "Ingrosso") << side;
            EXPECT_EQ(price_in_list(5, "MAC")[DBLP::price].euro, "50"_d) << side;
            // The 9 of the old list must not live on at sede2 under the new list's name.
            EXPECT_EQ(price_in_list(5, "ZUC")[DBLP::price].euro.sign(), 0) << side;
        });
}

// The program gives codes to articles alone.
TEST_F(BothSides, keep_the_kit_that_each_has_typed_under_one_code)
{
    for (const std::string side : sides)
        at(side, [&] {
            change_settings([](auto status) { status.set(SYST::automatic_article_codes); });
            WholeCard<DBMG::Stored, DBMX::Stored> kit;
            kit.head = find_record(DBMG::by_code("TAZ"));
            // CORREDO is typed on both sides though automatic codes are on, and the description
            // tells whose kit it is. A kit that meets its code taken doesn't get another one: it
            // is refused.
            kit.head.set(any_card::number, 0).set(DBMG::MGCD, "CORREDO").set(DBMG::kind, DBMG::kit);
            kit.head.set(DBMG::description, side);
            kit.rows.emplace_back().set(DBMX::article, "TAZ").set(DBMX::quantity, 2);
            EXPECT_GT(add_card(kit), 0);
            export_saved_cards();
        });
    carry(0);
    at("sede2", [&] {
        read("sede2");
        EXPECT_NE(log_of("sede2").find("Questo codice"), std::string::npos) << log_of("sede2");
        EXPECT_EQ(find_record(DBMG::by_code("CORREDO"))[DBMG::description], "sede2");
    });
}

}
