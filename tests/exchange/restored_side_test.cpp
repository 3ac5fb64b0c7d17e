/*
 * A side goes back to an older copy of its archive, loses its latest work and has to get it again
 * through the exchange. The tests copy, work, exchange, put the copy back and exchange again, then
 * compare counts, stock or warnings with those noted before the loss. The moment of the copy, kept
 * in the field copied, ties these steps together: it must be set before the copy is put back, and
 * belongs to whichever side was copied last. Further fixtures add a computer that exchanges the
 * files of one archive, copies in which the exchange is off, and delivery notes with orders, lots
 * and invoices.
 */
#include "database/damaged_copy.h"
#include "kt4/base/date.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/file_exchange.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/lots.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBEF.h"
#include "records/DBLO.h"
#include "records/DBPN.h"
#include "records/TBZO.h"
#include "tests/exchange/two_sides.h"

#include <fstream>
#include <regex>

namespace norvo {

namespace {

constexpr const char* restored = "sede1";
constexpr const char* other = "sede2";

// One side takes back the copy that it made before its last work.
class RestoredSide : public BothSides {
protected:
    RestoredSide() { install_clock(nullptr); }  // what is newer than the copy is told by the engine's moments

    void copy() { copied = copy_archive(restored); }
    // Puts the archive back first, since note_taken_back works on that file; then has the incoming
    // files that are newer than the copy read again. A test that leaves out the last step relies
    // on the answers of the other side.
    void take_back()
    {
        take_back_copy(restored);
        ASSERT_EQ(database::note_taken_back(folder_of(restored) + "Prova.SOLV", copied), 0);
        ASSERT_EQ(read_again_since(folder_of(restored) + "Prova_In/", copied), 0);
    }

    // Equal books have equal counts, which says nothing of their contents. The output operator
    // lets a failed comparison print them in words.
    struct Books {
        std::size_t invoices = 0, entries = 0, bills = 0;
        bool operator==(const Books&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Books& of)
        {
            return out << of.invoices << " invoices, " << of.entries << " entries, " << of.bills << " bills";
        }
    };
    // The first count takes in all documents by internal number, delivery notes included.
    Books books(const std::string& side)
    {
        Books found;
        at(side, [&] {
            found = {all(DBDF::by_internal_number()).size(), all(DBPN::by_number()).size(),
                all(DBEF::by_number()).size()};
        });
        return found;
    }

    // Joins the .msg files of the incoming folder. A directory is listed in no fixed order, so the
    // tests look for a phrase or for no text at all.
    std::string warnings_of(const std::string& side) const
    {
        std::string all;
        for (const auto& entry : std::filesystem::directory_iterator(folder_of(side) + "Prova_In"))
            if (entry.path().extension() == ".msg")
                all += contents_of(entry.path());
        return all;
    }

    // Moment of the copy that will be put back. Tests that copy the other side overwrite it.
    Kt2DateTime copied;
};

}

// The cards lie in the outgoing folder, and so travel with the question.
TEST_F(RestoredSide, has_again_what_it_was_about_to_send)
{
    copy();
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    // One invoice has reached the other side before this; these two, one of them for a customer
    // who is new as well, are only exported.
    at(restored, [] {
        confirmed(draft("FT", 11, new_customer("Bar Est"), {{"ZUC", 1}}));
        confirmed(draft("FT", 11, bar, {{"ZUC", 1}}));
        export_saved_cards();
    });
    const Books before = books(restored);
    EXPECT_GT(before.bills, 0);
    take_back();
    // Shows that the copy really lacks something; otherwise the equality after the exchange would
    // prove nothing.
    EXPECT_NE(books(restored), before);
    exchange(3);
    EXPECT_EQ(books(restored), before);
    EXPECT_EQ(books(other).invoices, before.invoices);
    EXPECT_EQ(warnings_of(restored), "");
}

TEST_F(RestoredSide, has_the_prices_of_its_lists_again)
{
    at(restored, [] {
        new_list(3, "Dettaglio");
        set_price(3, "ZUC", "12"_d);
    });
    exchange();
    // The copy knows ZUC at 12. Its own change to 13 and the other side's 80 for MAC come later,
    // so one price was sent and the other received, and both have to return.
    copy();
    at(restored, [] { set_price(3, "ZUC", "13"_d); });
    at(other, [] { set_price(3, "MAC", "80"_d); });
    exchange();
    take_back();
    exchange(3);
    for (const std::string side : sides)
        at(side, [&] {
            EXPECT_EQ(price_in_list(3, "ZUC")[DBLP::price].euro, "13"_d) << side;
            EXPECT_EQ(price_in_list(3, "MAC")[DBLP::price].euro, "80"_d) << side;
        });
}

namespace {

// Its computer exchanges the files of one archive.
class OneComputer : public RestoredSide {
protected:
    OneComputer()
    {
        // Settings and data of a Linux user are looked up under these two folders. Pointing them
        // into the scratch folder leaves the real ones alone, and pointing them elsewhere later
        // plays a new computer. This must happen before the archive is tied to the exchange.
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(home, scratch.folder.c_str(), 1);
        at(restored, [] { EXPECT_GE(exchange_open_archive(), 0); });
    }
    ~OneComputer() override
    {
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            unsetenv(home);
    }

    // Exchanges between the other side and an archive in a folder of any name. Both export before
    // anything is carried, so a question that is read in one round can be answered in the next;
    // three rounds leave room for both.
    void exchange_with_other(const std::string& side)
    {
        for (int round = 0; round < 3; ++round) {
            at(side, export_saved_cards);
            at(other, export_saved_cards);
            carry(side, other);
            carry(other, side);
            for (const std::string& one : {side, std::string(other)})
                at(one, [&] {
                    EXPECT_EQ(join_fetched_files(folder_of(one) + "Prova_In/"), 0);
                    read(one);
                });
        }
        // An empty log and equal counts are checked after each call, so the tests need to state
        // only the number they expect.
        EXPECT_EQ(log_of(side), "");
        EXPECT_EQ(books(side).invoices, books(other).invoices);
    }
};

// The copy doesn't know of the exchange yet, or not any more.
class OlderCopy : public OneComputer {
protected:
    OlderCopy()
    {
        // Switched off before the copy is made, so each take_back() brings back an archive whose
        // exchange is off.
        at(restored, [] { switch_exchange(false); });
        copy();
    }
    ~OlderCopy() override
    {
        // A failing ASSERT can leave the test between setting server and clock and resetting them,
        // so both are put back here.
        get_files_from("");
        install_clock(nullptr);
    }

    // The setting for new cards and the value for switch_on change together; a test that turned
    // only one of them would have the exchange half on.
    static void switch_exchange(bool on)
    {
        change_settings([on](auto status) { status.set(SYST::exports_new_cards, on); });
        switch_on(on ? 0x7F : 0);
    }
    static void get_files_from(const char* server)
    {
        LinkSettings settings = fill_default_datixqvl();
        settings.set(LinkSettings::exchange_host, server);
        // The value is kept as one character counted from '0': 0x22 is 34, and 48 + 34 gives 'R'.
        settings.set_digit(LinkSettings::fetched_files, static_cast<char>('0' + 0x22));
        EXPECT_GE(keep_link_settings(settings), 0);
    }
};

}

// Somebody has to switch the exchange on again, and on a new computer that of files too: the question waits
// for him, but not for another exchange.
TEST_F(OlderCopy, has_all_again_once_the_exchange_is_on)
{
    static constexpr auto years_later = [] { return DateRecord {.year = 2029, .month = 3, .day = 10}; };
    const struct {
        const char* zone;
        const char* server;
        Clock clock;
        bool comes_back;
    } cases[] = {
        {"71", "", nullptr, true},
        {"72", "localhost", years_later, false},
        {"73", "localhost", nullptr, true},
    };
    // Each case loses a zone code of its own, so a zone that returned in an earlier case can't
    // pass for this one.
    for (const auto& c : cases) {
        at(restored, [&] {
            switch_exchange(true);
            const auto zone = Record<TBZO::Stored>().set(TBZO::ZOCD, c.zone).set(TBZO::ZODE, "Isole");
            ASSERT_GT(store_record(zone, 0), 0);
        });
        // Takes the new zone to the other side, the only place from which it can be asked back
        // after the restore.
        exchange(1);
        take_back();
        get_files_from(c.server);
        install_clock(c.clock);
        // The exchange is still off in the copy, so this round must bring nothing. With the clock
        // of 2029 it is also the round after which the question is given up.
        exchange(1);
        at(restored, [&] {
            EXPECT_FALSE(find_record(TBZO::by_code(c.zone)));
            switch_exchange(true);
        });
        exchange();
        // Zone 71 returns even where the case's own zone stays lost: it arrived as a file in the
        // first case, and reading that file again needs no answer.
        at(restored, [&] {
            EXPECT_EQ(has_record(TBZO::by_code(c.zone)), c.comes_back) << c.zone;
            EXPECT_TRUE(has_record(TBZO::by_code("71"))) << "its file is read again";
        });
        install_clock(nullptr);
    }
}

// An archive was made of the copy beside the one that exchanges files, and goes on in its place. Then
// somebody goes back to the first one.
TEST_F(OneComputer, goes_on_with_the_exchange_in_another_archive)
{
    const std::string beside = "ripresa";
    const auto sell = [](std::string_view customer) {
        return [customer] { confirmed(draft("FT", 11, customer, {{"ZUC", 1}})); };
    };
    copy();
    at(restored, sell(bar));
    at(other, sell(hotel));
    exchange();
    at(other, sell(hotel));
    at(other, export_saved_cards);
    carry(1);  // and nobody has read it yet
    at(restored, sell(bar));
    at(restored, export_saved_cards);  // and it hasn't left yet
    std::filesystem::create_directories(folder_of(beside) + "Prova_In");
    // This copy is older than all four sales, so each of them has to find its way into the new
    // archive.
    std::filesystem::copy_file(folder_of(restored) + "Prova.SOLV.copy", folder_of(beside) + "Prova.SOLV");
    ASSERT_EQ(database::note_taken_back(folder_of(beside) + "Prova.SOLV", copied), 0);

    at(beside, [] {
        EXPECT_FALSE(exchanges_open_archive());
        export_saved_cards();  // so it asks for nothing
        // Nothing is carried out of the first archive's folders from here on, so the invoice that
        // hadn't left them has to be brought along when this archive takes over.
        EXPECT_GE(exchange_open_archive(), 0);
    });
    exchange_with_other(beside);
    // Two sales of each side: one pair was exchanged, one had been carried but not read, and one
    // only exported.
    EXPECT_EQ(books(beside).invoices, 4);

    at(beside, sell(bar));
    exchange_with_other(beside);
    // The first archive was left out while the fifth invoice was made, and has to catch up once it
    // takes the exchange back: 4 + 1 = 5.
    at(restored, [] {
        EXPECT_FALSE(exchanges_open_archive());
        EXPECT_GE(exchange_open_archive(), 0);
    });
    exchange_with_other(restored);
    EXPECT_EQ(books(restored).invoices, 5);
}

// With a file manager, to a stick or a folder elsewhere: the program hears nothing of it.
TEST_F(OneComputer, has_all_again_in_a_copy_that_a_person_has_made)
{
    const struct {
        const char* side;  // where the copy is opened
        bool is_lost;      // the archive that it was made of
        const char* computer;
    } cases[] = {
        {restored, false, ""},
        {"chiavetta", false, ""},
        {"cartella", true, ""},
        {"nuovo", true, "computer"},
    };
    // The archive in use, which moves from case to case: each copy is made of the one that the
    // case before ended with.
    std::string side = restored;
    std::size_t invoices = books(side).invoices;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.side);
        copy_archive(side);
        at(side, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
        at(other, [] { confirmed(draft("FT", 11, hotel, {{"ZUC", 1}})); });
        exchange_with_other(side);
        const std::string archive = folder_of(side) + "Prova.SOLV";
        std::filesystem::create_directories(folder_of(c.side) + "Prova_In");
        // No note_taken_back follows, unlike in the other tests: that work is missing must be
        // noticed without being told.
        std::filesystem::copy_file(archive + ".copy", folder_of(c.side) + "Prova.SOLV",
            std::filesystem::copy_options::overwrite_existing);
        if (c.is_lost)
            std::filesystem::remove(archive);
        // Only the last case gets a home of its own, in which no earlier settings are found, as on
        // a new computer.
        const std::string home = scratch / c.computer;
        std::filesystem::create_directories(home);
        for (const char* variable : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(variable, home.c_str(), 1);
        side = c.side;
        EXPECT_EQ(books(side).invoices, invoices);
        // The copy put in the place of the first archive needs no taking over; those in other
        // folders do, with nobody there to answer questions.
        if (side != restored)
            at(side, [] {
                const Unattended nobody;
                EXPECT_GE(exchange_open_archive(), 0);
            });
        exchange_with_other(side);
        // Adds the two lost invoices to the expected count, which the next case starts from: n, n
        // + 2, n + 4 and so on.
        EXPECT_EQ(books(side).invoices, invoices += 2);
    }
}

TEST_F(RestoredSide, gets_no_customers_where_each_side_types_its_own)
{
    // What each side keeps to itself in daily work must not arrive as an answer to a restored side
    // either.
    for (const char* side : sides)
        at(side, [] {
            switch_on(0x01);
            change_settings([](auto status) { status.set(SYST::exports_new_cards, false); });
        });
    copy();
    at(other, [] { new_customer("Bar Est"); });
    take_back();
    exchange();
    at(restored, [] { EXPECT_FALSE(find_record(DBCF::by_name("Bar Est"))); });
}

TEST_F(RestoredSide, is_told_of_entries_that_come_back_without_their_documents)
{
    for (const char* side : sides)
        at(side, [] { switch_on(0x10); });
    copy();
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    const Books before = books(restored);
    take_back();
    exchange();
    EXPECT_EQ(books(restored).entries, before.entries);
    // The entry had travelled and returns; the invoice had never left, so it stays lost, and the
    // restored side is warned of an entry without its document.
    EXPECT_EQ(books(restored).invoices, before.invoices - 1);
    EXPECT_NE(warnings_of(restored).find("senza il suo documento di vendita"), std::string::npos);
    EXPECT_EQ(warnings_of(other), "");
}

// Nobody but the restored side has the entries and bills of its invoices.
TEST_F(RestoredSide, posts_again_what_comes_back_without_its_entry)
{
    for (const char* side : sides)
        at(side, [] { switch_on(0x02); });
    copy();
    // The moment of this second copy isn't kept: the one noted just before serves for both sides,
    // as no work lies between them.
    copy_archive(other);
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    const Books before = books(restored);
    const Books there = books(other);
    // Only the invoice has travelled. If entry and bill had gone too, their return would not show
    // that they are posted anew.
    EXPECT_GT(before.entries, there.entries);
    EXPECT_GT(before.bills, there.bills);
    take_back();
    exchange();
    EXPECT_EQ(books(restored), before);
    // Now the other one asks for the same invoice, whose books have never had it.
    take_back_copy(other);
    ASSERT_EQ(database::note_taken_back(folder_of(other) + "Prova.SOLV", copied), 0);
    exchange();
    // The other side gets the invoice back but no entry, as before the loss: posting again is for
    // the side that had posted it.
    EXPECT_EQ(books(other), there);
    EXPECT_EQ(books(restored), before);
    EXPECT_EQ(warnings_of(restored) + warnings_of(other), "");
}

TEST_F(RestoredSide, is_told_of_a_number_that_it_has_given_again)
{
    for (const char* side : sides)
        at(side, [] { switch_on(0x02); });
    const Books before = books(restored);
    copy();
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    take_back();
    // The copy doesn't know the lost invoice, so this one gets the same number. Neither replaces
    // the other: both documents and both entries stay, and a warning tells of it.
    at(restored, [] { confirmed(draft("FT", 11, hotel, {{"ZUC", 2}})); });
    exchange();
    EXPECT_EQ(books(restored).invoices, before.invoices + 2);
    EXPECT_EQ(books(restored).entries, before.entries + 2);
    EXPECT_NE(warnings_of(restored).find("Anche un altro documento ha questo numero"), std::string::npos);
}

// ---- Delivery notes and their invoice

namespace {

class InvoicedNotes : public RestoredSide {
protected:
    static std::int32_t new_order() { return confirmed_order<Selling>(bar, {{"TAZ", 5}}).number(); }
    // A draft, of two cups in lots.
    static Document note_for(std::int32_t order)
    {
        Document note = draft("DT", 11, bar, {{"TAZ", 2}});
        note.rows[0].set(DBRI::order, order).set(DBRI::order_row, 1);
        // Saved before the lots are given, because the movement they belong to is found by the
        // note's number. One piece each of L1 and L2 makes up the 2 of the row.
        note = saved(note);
        const RowWithLots row {1, "TAZ", {{0, "L1", 1}, {0, "L2", 1}}};
        EXPECT_GE(manage_mv2lotti(find_record(DBMV::by_document(note.number())), {&row, 1}), 0);
        return note;
    }
    static void deliver(std::int32_t order)
    {
        Document note = note_for(order);
        EXPECT_EQ(confirm(note), newly_confirmed);
    }
    static void rename_customer(const std::string& name)
    {
        change(DBCF::by_code(bar), [&](auto& customer) { customer.set(DBCF::CFDE, name); });
    }
    static std::vector<Document> notes()
    {
        std::vector<Document> found;
        for (const auto& head : all(DBDF::by_party(bar)))
            if (kind_of(head) == rules::DocumentKind::delivery_note) {
                // The document is created inside the list and filled there.
                EXPECT_GE(read_card(head[DBDF::internal_number], found.emplace_back()), 0);
            }
        return found;
    }
    static void invoice() { make_invoices_of(notes()); }
    // Takes the notes from the caller instead of choosing them as the batch does. The numbers of
    // FT are locked before the next one is asked for, and stay with this function until the last
    // invoice is issued.
    static void make_invoices_of(std::vector<Document> delivered)
    {
        const Unattended nobody;
        std::vector<DeferredInvoice> invoices;
        TypeLock numbers;
        ASSERT_GE(numbers.take("FT"), 0);
        ASSERT_EQ(group_notes(std::move(delivered), find_record(TBTD::by_code("FT")), numbers.next_number(),
                      march(12), invoices),
            0);
        for (DeferredInvoice& one : invoices)
            ASSERT_EQ(issue_deferred_invoice(one, numbers), 0);
    }

    // What the note has moved, and what became of it.
    std::string state(const std::string& side)
    {
        // Puts note, stock, order, amount to invoice, movements and lots into one text, so that
        // two sides or two moments are compared at once and a failure shows what differs. Each
        // call also runs both verifications, which must return 0.
        std::string words;
        at(side, [&] {
            for (const Document& note : notes())
                words += "note " + reference_of(note.head) + " in "
                    + std::to_string(note.head[DBDF::invoice_number]) + ", ";
            const auto cups = find_record(DBMG::by_code("TAZ"));
            words += "stock " + on_hand("TAZ").text() + ", ordered " + cups[DBMG::committed].text()
                + ", to invoice " + find_record(DBCF::by_code(bar))[DBCF::CFf3].euro.at(2).text();
            for (const auto& movement : all(DBMV::by_party(bar)))
                words += ", moved for " + std::string(movement[DBMV::invoice_number]);
            for (const auto& lot : all(DBLO::by_article("TAZ")))
                words += ", lot " + lot[DBLO::lot] + ' ' + lot[DBLO::on_hand].text();
            EXPECT_EQ(verifica_giacenze({}), 0) << side;
            EXPECT_EQ(verifica_ordini({}), 0) << side;
        });
        return words;
    }

    // Both archives begin with this order, so a note can refer to it even where orders don't
    // travel.
    static constexpr std::int32_t order_of_both = 1;
};

}

TEST_F(InvoicedNotes, are_invoiced_after_each_restore)
{
    enum class Copied { before_the_note, before_it_left, before_its_invoice };
    using enum Copied;
    enum class Leaves { with_its_invoice, first, after_a_draft };  // which an exchange has passed over
    using enum Leaves;
    const struct {
        const char* about;
        std::uint32_t archives;
        Copied copied;
        Leaves leaves;
        const char* restored;
    } cases[] = {
        {"all is lost, and had left in one go", 0x7F, before_the_note, with_its_invoice, "sede1"},
        {"all is lost, and the note had left first", 0x7F, before_the_note, first, "sede1"},
        {"all is lost, and the note had been a draft", 0x7F, before_the_note, after_a_draft, "sede1"},
        {"the invoice is lost", 0x7F, before_its_invoice, first, "sede1"},
        {"the copy is older than the note's way", 0x7F, before_it_left, first, "sede1"},
        {"documents alone, in one go", 0x02, before_the_note, with_its_invoice, "sede1"},
        {"documents alone, the note first", 0x02, before_the_note, first, "sede1"},
        {"documents alone, the invoice is lost", 0x02, before_its_invoice, first, "sede1"},
        {"the other side loses all", 0x7F, before_the_note, first, "sede2"},
        {"the other side loses all that had left in one go", 0x7F, before_the_note, with_its_invoice,
            "sede2"},
        {"the other side loses the invoice", 0x7F, before_its_invoice, first, "sede2"},
        {"the other side loses documents alone", 0x02, before_its_invoice, first, "sede2"},
    };
    // The starting point of both archives, put back before each case so that numbers begin again
    // and the invoice is always 1.
    for (const std::string side : sides)
        std::filesystem::copy_file(folder_of(side) + "Prova.SOLV", folder_of(side) + "begin");
    for (const auto& c : cases) {
        SCOPED_TRACE(c.about);
        for (const std::string side : sides) {
            std::filesystem::copy_file(folder_of(side) + "begin", folder_of(side) + "Prova.SOLV",
                std::filesystem::copy_options::overwrite_existing);
            at(side, [&] { switch_on(c.archives); });
        }
        // Called at all three moments, it copies at the one the case names and does nothing at the
        // others.
        const auto copy_at = [&](Copied moment) {
            if (moment != c.copied)
                return;
            at(c.restored, mark_saved_cards);
            copied = copy_archive(c.restored);
        };
        copy_at(before_the_note);
        Document note;
        // A new order is of use only where orders are exchanged; with documents alone the note
        // must refer to one that both sides already have.
        at("sede1", [&] { note = note_for(c.archives == 0x7F ? new_order() : order_of_both); });
        // The draft crosses first, so the confirmed note later meets an earlier form of itself on
        // the other side.
        if (c.leaves == after_a_draft)
            exchange();
        at("sede1", [&] { EXPECT_EQ(confirm(note), newly_confirmed); });
        copy_at(before_it_left);
        if (c.leaves == first)
            exchange();
        copy_at(before_its_invoice);
        at("sede1", [] {
            rename_customer("Bar Levante");
            invoice();
        });
        exchange();
        const std::string before = state("sede1");
        // Without an invoice the states could agree and prove nothing.
        EXPECT_NE(before.find("in 1,"), std::string::npos) << before;
        EXPECT_EQ(state("sede2"), before);
        // The same copy is put back twice, so the second restore also meets whatever the first
        // recovery left behind.
        for (const char* name : {"Bar Ponente", "Bar Nord"}) {
            take_back_copy(c.restored);
            ASSERT_EQ(database::note_taken_back(folder_of(c.restored) + "Prova.SOLV", copied), 0);
            // The renamed card also holds the amount to invoice, which state() compares: the newer
            // name must not leave that amount wrong.
            at(c.restored, [&] { rename_customer(name); });
            exchange(3);
            EXPECT_EQ(state("sede1"), before);
            EXPECT_EQ(state("sede2"), before);
        }
    }
}

// Where orders aren't exchanged.
TEST_F(InvoicedNotes, evade_an_order_again_that_the_other_side_has_never_had)
{
    for (const char* side : sides)
        at(side, [] { switch_on(0x02); });
    std::int32_t order = 0;
    at(restored, [&] { order = new_order(); });
    copy();
    // The copy has the order with all 5 cups open. The note that returns has to take its 2 off
    // again, though the other side has no such order.
    at(restored, [&] { deliver(order); });
    exchange();
    const std::string before = state(restored);
    take_back();
    EXPECT_NE(state(restored), before);
    exchange(3);
    EXPECT_EQ(state(restored), before);
}

// Who didn't wait for what comes back.
TEST_F(InvoicedNotes, are_told_of_when_they_were_invoiced_again)
{
    for (const bool has_same_number : {false, true}) {
        SCOPED_TRACE(has_same_number);
        if (has_same_number)  // nor would the books take its entry
            for (const char* side : sides)
                at(side, [] { switch_on(0x02); });
        at(restored, [] { deliver(order_of_both); });
        exchange();
        copy();
        // If the next number is n, the extra invoice takes it and the note's invoice gets n + 1;
        // after the restore the note is invoiced again as n. Without the extra one both are n.
        at(restored, [&] {
            if (!has_same_number)
                confirmed(draft("FT", 11, hotel, {{"ZUC", 1}}));
            make_invoices_of({notes().back()});
        });
        exchange();
        take_back();
        at(restored, [] { make_invoices_of({notes().back()}); });
        for (const auto& file : std::filesystem::directory_iterator(folder_of(restored) + "Prova_In"))
            if (file.path().extension() == ".msg")
                std::ofstream(file.path(), std::ios::trunc).close();
        exchange();
        const std::string told = warnings_of(restored);
        EXPECT_NE(told.find("la merce risulta fatturata due volte"), std::string::npos);
        // The advice to issue the document again must be missing when the numbers are equal, and
        // present when they differ.
        EXPECT_EQ(told.find("ed emettilo di nuovo") == std::string::npos, has_same_number);
    }
}

// Whoever delivers meanwhile gives the lost note's number again, and has still to be paid.
TEST_F(InvoicedNotes, are_invoiced_each_when_two_have_one_number)
{
    at(restored, [] { switch_on(0x7F); });
    copy();
    at(restored, [] {
        confirmed(draft("DT", 11, bar, {{"TAZ", 2}}));
        invoice();
    });
    exchange();
    take_back();
    at(restored, [] { confirmed(draft("DT", 11, bar, {{"ZUC", 3}})); });
    exchange(3);
    for (const std::string side : sides)
        at(side, [&] {
            // The comparison yields 1 or 0: the lost note with TAZ must be in invoice 1, the newer
            // one with ZUC in none yet.
            for (const Document& note : notes())
                EXPECT_EQ(note.head[DBDF::invoice_number], note.rows[0][DBRI::article] == "TAZ") << side;
            EXPECT_EQ(notes().size(), 2U) << side;
        });
    EXPECT_NE(warnings_of(restored).find("avvisa i clienti che il numero è doppio"), std::string::npos);
}

// Two have one number and day, as their types count apart. Of each pair the second one is invoiced.
TEST_F(InvoicedNotes, are_those_that_were_invoiced_whatever_the_invoice_says)
{
    for (const char* side : sides)
        at(side, [] {
            switch_on(0x02);
            Record<TBTD::Stored> van = find_record(TBTD::by_code("DT"));
            van.set(TBTD::TDCD, "D2").set(any_card::number, 0);
            EXPECT_GE(store_record(van, 0), 0);
        });
    // Exports, cuts what the pattern matches out of each outgoing file, then exchanges. "$^" is
    // there to cut nothing; the last pattern cuts a tab, a "<" and all up to the next tab.
    const auto send_all_but = [&](const std::regex& names) {
        at("sede1", export_saved_cards);
        for (const auto& file : std::filesystem::directory_iterator(folder_of("sede1") + "Prova_Out")) {
            // Read in full before the file is opened for writing, which empties it.
            const std::string text = std::regex_replace(contents_of(file.path()), names, "");
            std::ofstream(file.path(), std::ios::binary) << text;
        }
        exchange();
    };
    const struct {
        const char* about;
        bool says_more;  // the line that names the note
        bool comes_first;
        const char* left_out;
    } cases[] = {
        {"somebody has added a word", true, false, "$^"},
        {"the notes come later", true, true, "$^"},
        {"an earlier version has written it", false, false, "\t<[^\t]*"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.about);
        const std::string out = folder_of("sede1") + "Prova_Out";
        at("sede1", [&] {
            confirmed(draft("DT", 11, bar, {{"ZUC", 3}}));
            confirmed(draft("D2", 11, bar, {{"TAZ", 2}}));
            export_saved_cards();
        });
        if (c.comes_first)
            std::filesystem::rename(out, out + " later");
        else
            exchange();
        at("sede1", [&] {
            // The last note is the one of type D2, confirmed second.
            make_invoices_of({notes().back()});
            Document made;
            ASSERT_GE(read_card(all(DBDF::by_internal_number()).back()[DBDF::internal_number], made), 0);
            const std::string line = made.rows[0][DBRI::description];
            made.rows[0].set(DBRI::description, line + (c.says_more ? ", cantiere" : ""));
            ASSERT_GE(put_card(made), 0);
        });
        send_all_but(std::regex(c.left_out));
        if (c.comes_first) {
            // The folder that has just been exchanged must go first, or the one set aside couldn't
            // take its name back.
            std::filesystem::remove_all(out);
            std::filesystem::rename(out + " later", out);
            exchange();
        }
        const auto invoices = [&](const std::string& side) {
            std::vector<std::int32_t> numbers;
            at(side, [&] {
                for (const Document& note : notes())
                    numbers.push_back(note.head[DBDF::invoice_number]);
            });
            return numbers;
        };
        // The archives aren't reset between cases and each case makes one invoice, so the position
        // of the case plus one is its number: 1, 2, 3.
        EXPECT_EQ(invoices("sede1").back(), &c - cases + 1);
        // Compares the notes of the earlier cases too, among them those of type DT that must stay
        // without an invoice.
        EXPECT_EQ(invoices("sede2"), invoices("sede1"));
    }
}

TEST_F(InvoicedNotes, have_moved_their_goods_once_where_both_sides_began_with_them)
{
    // The note never travels: it lies in the file that both sides start from, and each archive has
    // already moved its goods. What returns after the restore must not move them again.
    at("sede1", [] {
        switch_on(0);
        deliver(order_of_both);
    });
    const std::string begin = folder_of("sede1") + "begin";
    std::filesystem::copy_file(folder_of("sede1") + "Prova.SOLV", begin);
    for (const std::string taken_back : sides) {
        SCOPED_TRACE(taken_back);
        for (const std::string side : sides) {
            std::filesystem::copy_file(
                begin, folder_of(side) + "Prova.SOLV", std::filesystem::copy_options::overwrite_existing);
            at(side, [] {
                switch_on(0x7F);
                mark_saved_cards();
            });
        }
        copied = copy_archive(taken_back);
        // The side that keeps its archive makes the invoice, so the restored one loses something
        // it had received.
        at(taken_back == "sede1" ? "sede2" : "sede1", [] { invoice(); });
        exchange();
        const std::string before = state("sede1");
        EXPECT_EQ(state("sede2"), before);
        take_back_copy(taken_back);
        ASSERT_EQ(database::note_taken_back(folder_of(taken_back) + "Prova.SOLV", copied), 0);
        exchange(3);
        EXPECT_EQ(state("sede1"), before);
        EXPECT_EQ(state("sede2"), before);
    }
}

TEST_F(InvoicedNotes, leave_their_goods_to_the_invoice_when_they_are_deleted)
{
    at("sede1", [] { deliver(new_order()); });
    exchange();
    at("sede1", invoice);
    exchange();
    at("sede2", [] {
        const Dec left = on_hand("TAZ");
        // Deleted after it was invoiced: the stock must stay as it was, not get the cups back.
        // at() throws if the note hasn't arrived.
        ASSERT_EQ(ZRTDeleteArc(DBDF::code, notes().at(0).number()), 0);
        EXPECT_EQ(on_hand("TAZ"), left);
    });
}

// Whoever is done with a document may delete it, and its goods stay where it had brought them.
TEST_F(RestoredSide, has_goods_once_whose_document_was_deleted_elsewhere)
{
    at(restored, [] { saved(draft("FT", 11, hotel, {{"ZUC", 1}})); });  // its numbers are others from now on
    for (const bool has_document : {true, false}) {
        SCOPED_TRACE(has_document);
        const auto copy_other = [&] {
            at(other, mark_saved_cards);
            copied = copy_archive(other);
        };
        copy_other();
        Document invoice;
        at(restored, [&] { invoice = confirmed(draft("FT", 11, bar, {{"TAZ", 2}})); });
        exchange();
        // Copying again replaces the first copy. In the first pass the copy has the invoice and
        // its goods; in the second it has neither, and the side that is asked has no document left
        // to send.
        if (has_document)
            copy_other();
        Dec left;
        at(restored, [&] {
            left = on_hand("TAZ");
            ASSERT_GE(purge_document(invoice.number()), 0);
        });
        take_back_copy(other);
        ASSERT_EQ(database::note_taken_back(folder_of(other) + "Prova.SOLV", copied), 0);
        exchange(3);
        // Both passes must end with the same stock: the goods are neither moved twice nor left
        // out.
        at(other, [&] { EXPECT_EQ(on_hand("TAZ"), left); });
    }
}

// The other side opens its new year later: what waits there for it is asked about until it is in.
TEST_F(RestoredSide, has_again_what_waited_when_it_asked)
{
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 15}; });
    const auto turn_year = [] {
        const Unattended nobody;
        ASSERT_TRUE(partenza_chiusura_esercizio().ok());
    };
    at(restored, turn_year);
    copy();
    at(restored, [] {
        Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
        // Replaces the day given to the draft by one in the new year, which the other side hasn't
        // opened yet.
        invoice.head.set(DBDF::date, static_cast<DayNumber>(day_number(2027, 1, 12)));
        confirmed(invoice);
    });
    const Books before = books(restored);
    exchange(1);
    take_back();
    exchange();
    // The copy has no invoice of the new year, and the other side can't give back what still waits
    // there. The question must outlast this exchange.
    EXPECT_EQ(books(restored).invoices, 0);
    at(other, turn_year);
    exchange(3);
    EXPECT_EQ(books(restored), before);
    install_clock(nullptr);
}

}
