#include "database/damaged_copy.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/year_change.h"
#include "records/DBEF.h"
#include "records/DBPN.h"
#include "records/TBZO.h"
#include "tests/exchange/two_sides.h"

namespace norvo {

namespace {

constexpr const char* restored = "sede1";
constexpr const char* other = "sede2";

// One side takes back the copy that it made before its last work.
class RestoredSide : public BothSides {
protected:
    void copy() { copied = copy_archive(restored); }
    void take_back()
    {
        take_back_copy(restored);
        ASSERT_EQ(database::note_taken_back(folder_of(restored) + "Prova.SOLV", copied), 0);
        ASSERT_EQ(read_again_since(folder_of(restored) + "Prova_In/", copied), 0);
    }

    struct Books {
        std::size_t invoices = 0, entries = 0, bills = 0;
        bool operator==(const Books&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const Books& of)
        {
            return out << of.invoices << " invoices, " << of.entries << " entries, " << of.bills << " bills";
        }
    };
    Books books(const char* side)
    {
        Books found;
        at(side, [&] {
            found = {all(DBDF::by_internal_number()).size(), all(DBPN::by_number()).size(),
                all(DBEF::by_number()).size()};
        });
        return found;
    }

    std::string warnings_of(const std::string& side) const
    {
        std::string all;
        for (const auto& entry : std::filesystem::directory_iterator(folder_of(side) + "Prova_In"))
            if (entry.path().extension() == ".msg")
                all += contents_of(entry.path());
        return all;
    }

    Kt2DateTime copied;
};

}

// The cards lie in the outgoing folder, and so travel with the question.
TEST_F(RestoredSide, has_again_what_it_was_about_to_send)
{
    copy();
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    at(restored, [] {
        confirmed(draft("FT", 11, new_customer("Bar Est"), {{"ZUC", 1}}));
        confirmed(draft("FT", 11, bar, {{"ZUC", 1}}));
        export_saved_cards();
    });
    const Books before = books(restored);
    EXPECT_GT(before.bills, 0);
    take_back();
    EXPECT_NE(books(restored), before);
    exchange(3);
    EXPECT_EQ(books(restored), before);
    EXPECT_EQ(books(other).invoices, before.invoices);
    EXPECT_EQ(warnings_of(restored), "");
}

namespace {

// The copy doesn't know of the exchange yet, or not any more.
class OlderCopy : public RestoredSide {
protected:
    OlderCopy()
    {
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            setenv(home, scratch.folder.c_str(), 1);
        at(restored, [] {
            EXPECT_GE(exchange_open_archive(), 0);
            switch_exchange(false);
        });
        copy();
    }
    ~OlderCopy() override
    {
        get_files_from("");
        for (const char* home : {"XDG_CONFIG_HOME", "XDG_DATA_HOME"})
            unsetenv(home);
        install_clock(nullptr);
    }

    static void switch_exchange(bool on)
    {
        change_settings([on](auto status) { status.set(SYST::exports_new_cards, on); });
        switch_on(on ? 0x7F : 0);
    }
    static void get_files_from(const char* server)
    {
        LinkSettings settings = fill_default_datixqvl();
        settings.set(LinkSettings::exchange_host, server);
        settings.set_digit(LinkSettings::fetched_files, static_cast<char>('0' + 0x22));
        EXPECT_GE(keep_link_settings(settings), 0);
    }
};

}

// Somebody has to switch the exchange on again: the question waits for him, but not for another exchange.
TEST_F(OlderCopy, has_all_again_once_the_exchange_is_on)
{
    static constexpr auto years_later = [] { return DateRecord {.year = 2029, .month = 3, .day = 10}; };
    const struct {
        const char* zone;
        const char* server;
        Clock clock;
        bool comes_back;
    } cases[] = {
        {"71", "", nullptr, false},
        {"72", "localhost", years_later, false},
        {"73", "localhost", nullptr, true},
    };
    for (const auto& c : cases) {
        at(restored, [&] {
            switch_exchange(true);
            const auto zone = Record<TBZO::Stored>().set(TBZO::ZOCD, c.zone).set(TBZO::ZODE, "Isole");
            ASSERT_GT(store_record(zone, 0), 0);
        });
        exchange(1);
        take_back();
        get_files_from(c.server);
        install_clock(c.clock);
        exchange(1);
        at(restored, [&] {
            EXPECT_FALSE(find_record(TBZO::by_code(c.zone)));
            switch_exchange(true);
        });
        exchange();
        at(restored, [&] {
            EXPECT_EQ(has_record(TBZO::by_code(c.zone)), c.comes_back) << c.zone;
            EXPECT_EQ(has_record(TBZO::by_code("71")), c.comes_back);
        });
        install_clock(nullptr);
    }
}

TEST_F(RestoredSide, gets_no_customers_where_each_side_types_its_own)
{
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
    copy_archive(other);
    at(restored, [] { confirmed(draft("FT", 11, bar, {{"ZUC", 1}})); });
    exchange();
    const Books before = books(restored);
    const Books there = books(other);
    EXPECT_GT(before.entries, there.entries);
    EXPECT_GT(before.bills, there.bills);
    take_back();
    exchange();
    EXPECT_EQ(books(restored), before);
    // Now the other one asks for the same invoice, whose books have never had it.
    take_back_copy(other);
    ASSERT_EQ(database::note_taken_back(folder_of(other) + "Prova.SOLV", copied), 0);
    exchange();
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
    at(restored, [] { confirmed(draft("FT", 11, hotel, {{"ZUC", 2}})); });
    exchange();
    EXPECT_EQ(books(restored).invoices, before.invoices + 2);
    EXPECT_EQ(books(restored).entries, before.entries + 2);
    EXPECT_NE(warnings_of(restored).find("Anche un altro documento ha questo numero"), std::string::npos);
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
        invoice.head.set(DBDF::date, static_cast<DayNumber>(day_number(2027, 1, 12)));
        confirmed(invoice);
    });
    const Books before = books(restored);
    exchange(1);
    take_back();
    exchange();
    EXPECT_EQ(books(restored).invoices, 0);
    at(other, turn_year);
    exchange(3);
    EXPECT_EQ(books(restored), before);
    install_clock(nullptr);
}

}
