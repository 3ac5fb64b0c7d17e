#include "tests/exchange/two_sides.h"

#include "kt4/base/date.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/year_change.h"

namespace norvo {

namespace {

class BothSides : public TwoSides {
protected:
    static constexpr const char* sides[] = {"sede1", "sede2"};

    void at(const std::string& side, const std::function<void()>& work)
    {
        open(side);
        work();
        shut();
    }

    // What both have written since goes the other way at once, and then what that has caused.
    void exchange(int rounds = 2)
    {
        for (int round = 0; round < rounds; ++round) {
            for (const std::string side : sides)
                at(side, export_saved_cards);
            for (const int side : {0, 1}) {
                const std::string from = folder_of(sides[side]) + "Prova_Out";
                if (std::filesystem::exists(from))
                    for (const auto& file : std::filesystem::directory_iterator(from))
                        std::filesystem::rename(
                            file, folder_of(sides[1 - side]) + "Prova_In/" + file.path().filename().string());
            }
            for (const std::string side : sides)
                at(side, [&] { read(side); });
        }
        for (const std::string side : sides)
            EXPECT_EQ(log_of(side), "") << side;
    }
};

}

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

TEST_F(BothSides, give_one_code_to_two_new_customers)
{
    // The second of a side has the code that the first one gets at the other.
    const std::pair<const char*, const char*> made[]
        = {{"sede1", "Bar Est"}, {"sede2", "Bar Ovest"}, {"sede1", "Bar Nord"}, {"sede2", "Bar Sud"}};
    std::string code;
    for (const auto& [side, name] : made)
        at(side, [&] {
            code = new_customer(name);
            confirmed(draft("FT", 11, code, {{"ZUC", 1}}));
        });
    exchange();
    const auto by_name = [](const char* name) { return find_record(DBCF::by_name(name)); };
    const auto owes = [&](const std::string& side, const char* name) {
        Dec sum;
        at(side, [&] { sum = by_name(name)[DBCF::CFf1].euro; });
        return sum;
    };
    for (const auto& [side, name] : made) {
        const Dec there = owes(side, name);
        EXPECT_GT(there.sign(), 0);
        for (const std::string other : sides)
            EXPECT_EQ(owes(other, name), there) << name << " at " << other;
    }
    // Each is known by its code there from now on, whoever writes.
    at("sede2", [&] {
        const std::string here = by_name("Bar Nord")[DBCF::CFCD];
        EXPECT_NE(here, code);
        change(DBCF::by_code(here), [](auto& party) { party.set(DBCF::CFte, "0541 3"); });
        confirmed(draft("FT", 12, here, {{"ZUC", 2}}));
    });
    exchange();
    EXPECT_EQ(owes("sede1", "Bar Nord"), owes("sede2", "Bar Nord"));
    at("sede1", [&] {
        EXPECT_EQ(by_name("Bar Nord")[DBCF::CFte], "0541 3");
        EXPECT_EQ(by_name("Bar Nord")[DBCF::CFCD], code);
    });
}

TEST_F(BothSides, wait_for_who_has_the_card_open)
{
    at("sede1", [] { change(DBCF::by_code(bar), [](auto& party) { party.set(DBCF::CFte, "0541 1"); }); });
    at("sede1", export_saved_cards);
    const std::string changes = "100_auto_export.txt";
    std::filesystem::rename(
        folder_of("sede1") + "Prova_Out/" + changes, folder_of("sede2") + "Prova_In/" + changes);
    at("sede2", [&] {
        RecordLock lock;
        ASSERT_EQ(lock.take(DBCF::code, find_record(DBCF::by_code(bar)).id, nullptr), 0);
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
    at("sede2", [&] { saved(draft("FT", 12, code, {{"ZUC", 2}})); });
    at("sede1", [&] { EXPECT_GE(ZRTDeleteArc(DBCF::code, find_record(DBCF::by_code(code)).id), 0); });
    exchange();
    at("sede2", [&] { confirm_drafts(); });
    exchange();
    for (const std::string side : sides)
        at(side, [&] { EXPECT_GT(find_record(DBCF::by_code(code))[DBCF::CFf1].euro.sign(), 0) << side; });
}

// What one writes in January waits until the other has January too.
TEST_F(BothSides, turn_the_year_one_after_the_other)
{
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 15}; });
    const auto turn_year = [] {
        const Unattended nobody;
        ASSERT_TRUE(partenza_chiusura_esercizio().ok()) << (nobody.said.empty() ? "" : nobody.said.back());
    };
    const auto sell = [](int year, int month, int day) {
        Document invoice = draft("FT", 10, bar, {{"ZUC", 1}});
        invoice.head.set(DBDF::date, static_cast<DayNumber>(day_number(year, month, day)));
        confirmed(invoice);
    };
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
    EXPECT_GT(owed("sede1").compare(owed("sede2")), 0);
    open("sede2");  // a server that stays open over New Year
    read("sede2");
    turn_year();
    read("sede2");
    shut();
    EXPECT_EQ(owed("sede1"), owed("sede2"));
    for (const std::string side : sides)
        at(side, [&] {
            const auto invoices = all(DBDF::by_internal_number());
            EXPECT_EQ(
                std::ranges::count_if(invoices, [](const auto& one) { return one[DBDF::previous_year]; }),
                std::ranges::count_if(
                    invoices, [](const auto& one) { return one[DBDF::date] < day_number(2027, 1, 1); }))
                << side;
        });
    install_clock(nullptr);
}

}
