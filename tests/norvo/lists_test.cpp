/*
 * Tests the lists of records and the cards opened from them, partly by playing keys and clicks in
 * the windows and partly by asking a ListView directly. Several tests write a record past the
 * windows and call read_status, after which the open windows have to show the change. Others close
 * the company, alter its file through SQLite and open it again to see how damage is met. What an
 * area adds to a list is installed for two archives at once and taken back when the fixture ends.
 */
#include "database/network/codes.h"
#include "database/network/traffic.h"
#include "database/protocol.h"
#include "database/records.h"
#include "desk_fixture.h"
#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/opening.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/connection.h"
#include "norvo/session/status.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBMG.h"
#include "records/TBPG.h"
#include "records/TBRG.h"
#include "rules/money.h"
#include "tests/database/served.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>
#include <sqlite3.h>

namespace norvo {

using platform::Key;
using platform::modifier::command;
using platform::modifier::option;

class Lists : public Desk {
protected:
    // The member file is declared last in the class, but it has its value before this body runs.
    Lists() { zrt_udp.company_file = file; }
    ~Lists() override
    {
        // The windows close first, then makers that do nothing replace those of the test, so its
        // columns and buttons don't reach the next one.
        close_windows();
        give_logic([](ListLogic&) {});
    }

    // Takes a plain function pointer, so the lambdas given here can't capture and what they share
    // must be static. The same maker serves customers and groups.
    static void give_logic(void (*make)(ListLogic&))
    {
        install_lists(std::array {ListMaker {DBCF::code, make}, ListMaker {TBRG::code, make}});
    }

    static void add_customers(std::initializer_list<const char*> names)
    {
        static constexpr int first_code = 100'001;
        // Counting starts at 100001 so that dropping the first digit leaves the zeros in place:
        // 100001 becomes C00001, and with two customers already there the next is 100003, C00003.
        int number = first_code + get_count();
        for (const char* name : names) {
            Record<DBCF::Stored> customer;
            customer.set(DBCF::CFCD, 'C' + std::to_string(number++).substr(1)).set(DBCF::CFDE, name);
            ASSERT_GT(ZRTPutRecordFromRecID(DBCF::code, 0, customer), 0);
        }
    }
    static void add_groups()
    {
        for (const auto& [code, name] :
            {std::pair {"DT", "Dettaglianti"}, {"GR", "Grossisti"}, {"PR", "Privati"}})
            ASSERT_GT(ZRTPutRecordFromRecID(
                          TBRG::code, 0, Record<TBRG::Stored>().set(TBRG::CGCD, code).set(TBRG::CGDE, name)),
                0);
    }
    // Makes a new view at each call, so the count includes what was just written.
    static int get_count() { return ListView(*getnamedarchinfo(DBCF::code)).records(); }

    // The windows must go before the logout and the unloading, as they show records of this
    // company. Call it before change_file, which opens the same file by itself.
    static void close_archive()
    {
        close_windows();
        ignore(ZRTLogout(), "closing");
        ZRTServerUnloadCompany(0, 0);
    }
    // Login is tried only after a successful load. A file too broken to open gives false, not a
    // failed test.
    bool open_archive() { return ZRTServerLoadCompanyEx(file, 0, 0, 0).ok() && ZRTInternalLogin(0).ok(); }
    // Writes to the file without the program's knowledge, so the archive has to be closed before
    // and opened again after.
    void change_file(const std::string& statement)
    {
        sqlite3* base = nullptr;
        ASSERT_EQ(sqlite3_open(file.c_str(), &base), SQLITE_OK);
        EXPECT_EQ(sqlite3_exec(base, statement.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << statement;
        sqlite3_close(base);
    }

    static Step reads(std::string text)
    {
        return [=] { EXPECT_NE(screen().find(text), std::string::npos) << text << '\n' << screen(); };
    }
    // Only brings the tab to the front; the tests send a Tab key afterwards to reach the field.
    static Step to_group_field() { return press("Condizioni"); }

    const std::string file = scratch / "Prova.SOLV";
};

TEST_F(Lists, a_damaged_record_is_told_once_and_hides_no_other)
{
    add_customers({"Albini", "Bianchi", "Conti"});
    close_archive();
    // The place of a record holds the archive's number from bit 48 up and the record's number
    // below it. This spoils record 2 of archive 8, Bianchi, and leaves the other two customers
    // whole.
    change_file("update record set data = x'00' where place = (8 << 48) + 2");
    ASSERT_TRUE(open_archive());
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    // The first message comes with the list and is closed by Enter. After that the damaged row
    // keeps its place between its neighbours, Enter on it gives a message in place of a card, and
    // one row further down Conti opens as usual.
    play({[] {}, reads("una scheda non si può leggere"), key(Key::enter), reads("C00001 Albini"),
        reads("Scheda danneggiata"), reads("C00003 Conti"), key(Key::down), key(Key::enter),
        reads("La scheda non si può leggere"), key(Key::enter), key(Key::down), key(Key::enter),
        sees("Ragione sociale", "Conti"), key(Key::escape), key(Key::home), reads("C00003 Conti")});
}

TEST_F(Lists, a_card_behind_its_list_follows_with_its_title_too)
{
    add_customers({"Albini", "Bianchi"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    // Enter opens the card of Albini, then the list is brought back to the front. Down moves in
    // the list, and the card behind it has to change to Bianchi along with its title.
    play({key(Key::enter), [this] { MBExec(archive(DBCF::code).definition->list_member, MBMessage::select); },
        key(Key::down)});
    ASSERT_EQ(platform::windows().size(), 2u);
    EXPECT_EQ(platform::windows()[1]->title(), "Clienti e fornitori – Bianchi");
    // The record is stored past both windows, as if somebody else had written it. read_status lets
    // the program learn of the change, and the empty step gives the windows a turn to follow.
    play({[] {
              auto shown = find_record(DBCF::by_code("C00002"));
              shown.set(DBCF::CFDE, "Neri");
              ASSERT_GT(store_record(shown), 0);
              ASSERT_TRUE(read_status().ok());
          },
        [] {}});
    EXPECT_EQ(platform::windows()[1]->title(), "Clienti e fornitori – Neri") << "written beside it";
}

TEST_F(Lists, who_has_scrolled_goes_on_reading_there_while_others_write)
{
    // Ninety rows are more than the window shows, so the last one can be read only after
    // scrolling.
    for (int i = 0; i < 90; ++i)
        add_customers({"Albini"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    const Step scroll_to_end = [] {
        // The wheel goes straight to the window's procedure, with a distance large enough to reach
        // the end. The event may live on the stack, because the call is over before the step
        // returns.
        const platform::Event wheel {.kind = platform::EventKind::wheel, .at = {100, 200}, .value = -1000};
        WProcCall(platform::front_window(), WProcMessage::wheel, 0, reinterpret_cast<std::intptr_t>(&wheel));
    };
    play({[] {}, reads("C00001 Albini"), scroll_to_end, reads("C00090 Albini"),
        [] {
            auto other = find_record(DBCF::by_code("C00089"));
            other.set(DBCF::CFDE, "Bianchi");
            ASSERT_GT(store_record(other), 0);
            // After the change the view must still be at the end, where C00089 can be read. The
            // selection never left the first row, though, so Down shows C00002.
            ASSERT_TRUE(read_status().ok());
        },
        [] {}, reads("C00089 Bianchi"), key(Key::down), reads("C00002 Albini")});
}

// Reads the values of one given window, which needn't be the front one. Each value ends in a bar,
// so a text with a bar at its end matches only where the value stops.
static void expect_shown(const auto* list, std::string_view text)
{
    std::string rows;
    for (const auto& shown : list->shown())
        rows += shown.value + '|';
    EXPECT_NE(rows.find(text), std::string::npos) << rows;
}

TEST_F(Lists, a_list_beside_another_window_shows_what_is_written_meanwhile)
{
    add_customers({"Albini", "Bianchi"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    ASSERT_TRUE(open_and_stack_arch(archive(DBMG::code)));
    // The list of articles was opened last and stays in front. The customers' window is therefore
    // reached through its member, once the empty steps have given it turns to read again.
    play({[] {
              auto shown = find_record(DBCF::by_code("C00002"));
              shown.set(DBCF::CFDE, "Neri");
              ASSERT_GT(store_record(shown), 0);
              ASSERT_TRUE(read_status().ok());
          },
        [] {}, [] {}, [] {},
        [this] { expect_shown(MBMemberPtr(archive(DBCF::code).definition->list_member)->window, "Neri"); }});
}

TEST_F(Lists, a_card_beside_its_list_takes_the_first_click_and_comes_back_with_what_was_typed)
{
    add_customers({"Albini", "Bianchi"});
    const auto& members = *archive(DBCF::code).definition;
    const auto window = [](int member) { return MBMemberPtr(member)->window; };
    // Looks in label and value alike and accepts a part of either, because a button is known by
    // its label and a row of the list by its value. The window is looked up when the step runs.
    const auto click_in = [=](int member, std::string label) {
        return [=] {
            const auto& shown = window(member)->shown();
            const auto thing = std::ranges::find_if(shown, [&](const platform::Shown& one) {
                return one.label.find(label) != std::string::npos
                    || one.value.find(label) != std::string::npos;
            });
            ASSERT_TRUE(thing != shown.end()) << label << screen();
            click_on(*window(member), *thing);
        };
    };
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    play({key(Key::enter), [&] {
              // The two places don't overlap, 10 to 310 and 320 to 1270, so a click meets the
              // window it is meant for. The list is selected last: the card isn't in front when
              // the first click reaches it.
              const Rect list {50, 10, 600, 310};
              const Rect card {50, 320, 700, 1270};
              MBExec(members.list_member, MBMessage::move, 0, reinterpret_cast<std::intptr_t>(&list));
              MBExec(members.card_member, MBMessage::move, 0, reinterpret_cast<std::intptr_t>(&card));
              MBExec(members.list_member, MBMessage::select);
          }});
    // One click on "Modifica" must both bring the card forward and start the editing. Then a click
    // on another row, with an X typed and not saved, raises a question, and Enter leads back to
    // the card.
    play({click_in(members.card_member, "Modifica"), sees("Ragione sociale", "Albini"),
        [this] { EXPECT_EQ(open_card_window(archive(DBCF::code))->card.state(), CardState::editing); },
        key(Key::tab), type("X"), click_in(members.list_member, "Bianchi"), reads("Torna alla scheda"),
        key(Key::enter),
        [&] { EXPECT_EQ(platform::front_window(), window(members.card_member)) << screen(); }});
}

TEST_F(Lists, stay_in_euro_beside_a_card_in_lire)
{
    for (const char* code : {"A1", "A2"}) {
        Record<DBMG::Stored> article;
        article.set(DBMG::MGCD, code).set(DBMG::sale_price, rules::in_both(100));
        ASSERT_GT(ZRTPutRecordFromRecID(DBMG::code, 0, article), 0);
    }
    ASSERT_TRUE(open_and_stack_arch(archive(DBMG::code)));
    const auto expect_euro = [](const auto* list) { expect_shown(list, "A2 100,0000|"); };
    // The card goes over to lire and on to A2, where 100 euro at 1936.27 are 193.627, the point
    // parting the thousands. The list beside it and a copy list opened afterwards still have to
    // show 100,0000.
    play({key(Key::enter), type("L", command), press("Successivo"), sees("Prezzo", "193.627"),
        [&] { expect_euro(MBMemberPtr(archive(DBMG::code).definition->list_member)->window); },
        [&] { open_copy_list(archive(DBMG::code)); }, [&] { expect_euro(platform::front_window()); }});
}

// Whatever is broken, and whatever the program then asks: it goes on.
TEST_F(Lists, cards_and_notes_survive_any_damage)
{
    add_customers({"Albini", "Bianchi", "Conti", "Conti", "Donati", "Esposito"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    for (int i = 0; i < 3; ++i)
        play({key(Key::enter), click("Note"), type("Chiude in agosto"), type("S", command),
            type("S", command), key(Key::escape), key(Key::down)});
    close_archive();
    const std::string whole = scratch / "Intera";
    // The copy is taken after closing, and each round starts from it, so damage doesn't add up
    // from one round to the next.
    std::filesystem::copy_file(file, whole);

    // A damaged card may have no such button; then the step does nothing. The beginning of the
    // label is enough.
    const Step try_notes = [] {
        for (const platform::Shown& thing : platform::front_window()->shown())
            if (thing.kind == platform::Shown::Kind::button && thing.label.starts_with("Note"))
                return click_on(*platform::front_window(), thing);
    };
    // Disposes of the front window until one is left, without asking about unsaved changes.
    const Step leave_card = [this] {
        while (platform::windows().size() > 1)
            WMDisposeWindow(platform::front_window(), nullptr);
    };
    // Escape is played only when something other than the top document is in front, such as a
    // message, so it doesn't close the list or card itself.
    const Step answer = [] {
        if (platform::front_window() != TopDocument())
            platform::play_key(Key::escape, "", 0);
    };
    std::vector<Step> tour {answer, answer};
    for (int row = 0; row < 6; ++row)
        tour.insert(tour.end(),
            {key(Key::enter), answer, answer, try_notes, answer, answer, leave_card, key(Key::down), answer});
    tour.insert(tour.end(),
        {type("N", command), key(Key::tab), type("X"), type("S", command), answer, answer, answer, leave_card,
            answer, answer});

    // Four kinds of damage to records: cut to 9 bytes, deleted, filled with zeros, and blanks
    // turned into bytes of 255. Each text ends in "where " and gets its condition in the loop.
    const std::string damages[] = {"update record set data = substr(data, 1, 9) where ",
        "delete from record where ", "update record set data = zeroblob(length(data)) where ",
        "update record set data = cast(replace(data, ' ', x'ff') as blob) where "};
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(4);
    // The fixed seed gives round n the same damage on each run, so a failure can be repeated by
    // its number.
    std::mt19937 random(5);
    int toured = 0;
    // Five rounds always run, one for each kind of damage. More follow until four seconds are
    // over, up to 200.
    for (unsigned round = 0; round < 5 || (round < 200 && std::chrono::steady_clock::now() < end); ++round) {
        SCOPED_TRACE(round);
        std::filesystem::copy_file(whole, file, std::filesystem::copy_options::overwrite_existing);
        if (const unsigned kind = round % 5; kind < std::size(damages)) {
            // Picks about a third of the records. As 2 to the 48th leaves 1 when divided by 3, the
            // remainder is that of twice the archive's number plus the record's: for archive 8,
            // records 1, 2 and 3 give 2, 0 and 1.
            change_file(damages[kind] + "(place + (place >> 48)) % 3 = " + std::to_string(random() % 3));
        } else {
            std::fstream bytes(file, std::ios::in | std::ios::out | std::ios::binary);
            // The fifth kind overwrites up to 40 bytes anywhere in the file, its structure
            // included. The positions stay below the size of the whole copy, so the file doesn't
            // grow.
            for (int flips = 0; flips < 40; ++flips)
                bytes.seekp(static_cast<std::streamoff>(random() % std::filesystem::file_size(whole)))
                    .put(static_cast<char>(random()));
        }
        if (open_archive()) {
            ++toured;
            std::vector<Step> steps {
                [this] { when_idle([this] { open_and_stack_arch(archive(DBCF::code)); }); }, [] {}};
            steps.insert(steps.end(), tour.begin(), tour.end());
            play(steps);
        }
        // Also needed after a failed opening, before the next round copies over the file.
        close_archive();
    }
    // The first five rounds include four that touch only records, and those files must open. Only
    // the one with overwritten bytes may be refused.
    EXPECT_GE(toured, 4);
}

TEST_F(Lists, an_area_adds_columns_and_buttons)
{
    // Static, because the button's action is a lambda without captures and has no other way to
    // hand back the name.
    static std::string pressed;
    give_logic([](ListLogic& list) {
        static const auto name
            = [](ConstBytes record) { return RecordView<DBCF::Stored>(record)[DBCF::CFDE]; };
        list.columns
            = {{"Lettere", 8, [](ConstBytes record) { return std::to_string(name(record).size()); }}};
        // A button has a label with its Alt letter marked, an action and a condition. Albini in
        // the first row fails the condition and the button is grey; Down goes to Bianchi, where it
        // can be pressed.
        list.buttons = {{"&Saluta", [](ConstBytes record) { pressed = name(record); },
            [](ConstBytes record) { return name(record) != "Albini"; }}};
    });
    add_customers({"Albini", "Bianchi"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    play({reads("C00002 Bianchi 7"), reads("Saluta:  (grey)"), key(Key::down), press("Saluta")});
    EXPECT_EQ(pressed, "Bianchi");
}

TEST_F(Lists, any_column_sorts_and_turns)
{
    add_customers({"Bianchi", "Albini", "Conti"});
    const auto& archive = this->archive(DBCF::code);
    ListView view(archive);
    const auto names = [&] {
        std::string all;
        for (int row = 1; row <= view.rows(); ++row)
            all += RecordView<DBCF::Stored>(view.record(row))[DBCF::CFDE].substr(0, 1);
        return all;
    };
    const auto town = std::ranges::find(
        archive.columns, DBCF::CFlo.id, [](const IndexColumn& column) { return column.item.id; });
    ASSERT_NE(town, archive.columns.end());
    EXPECT_EQ(names(), "BAC");
    // Turning reverses the rows, and row_of has to go by the new order. Sorting by a column
    // afterwards begins upwards again.
    view.turn();
    EXPECT_EQ(names(), "CAB");
    EXPECT_EQ(view.row_of(view.record_id(1)), 1);
    view.sort_by_column(1);  // the name, which has a key
    EXPECT_EQ(names(), "ABC");
    EXPECT_FALSE(view.shows_selection());
    EXPECT_EQ(view.row_from("con"), 3);
    // No customer has a town, so all rows are equal here and must stay in the order of the sort
    // before, ABC.
    view.sort_by_column(static_cast<std::size_t>(town - archive.columns.begin()));
    EXPECT_EQ(names(), "ABC") << "no town differs: they keep their order";
    EXPECT_FALSE(view.shows_selection());
    add_customers({"Donati"});
    // The count of rereads tells the view that its records are out of date; refresh then finds
    // Donati as the fourth.
    ++getnamedarchinfo(DBCF::code)->rereads;
    view.refresh();
    EXPECT_EQ(view.rows(), 4);
    // These are the columns of the archive itself, not a copy, so they are put back before the
    // test goes on.
    auto& columns = getnamedarchinfo(DBCF::code)->columns;
    const std::vector<IndexColumn> all = columns;
    columns.erase(columns.begin() + 1);
    // The view gets the former columns to find which one it was sorted by. With the second column
    // gone the town has moved one place to the left, and the sort must move with it.
    view.follow_columns(all);
    ASSERT_TRUE(view.sorted_column());
    EXPECT_EQ(columns[*view.sorted_column()].item.id, DBCF::CFlo.id);
    const std::vector<IndexColumn> fewer = columns;
    columns.resize(1);
    view.follow_columns(fewer);
    // Once the town is gone too, no column is marked as sorted, but the rows keep their order.
    EXPECT_FALSE(view.sorted_column());
    EXPECT_EQ(names(), "ABCD");
    columns = all;

    std::vector<RecordSpec> found;
    for (const auto& [code, tax_code] : {std::pair("C00001", "3"), {"C00002", "2"}, {"C00004", "1"}}) {
        auto customer = find_record(DBCF::by_code(code));
        ASSERT_GT(store_record(customer.set(DBCF::CFcf, tax_code), customer.id), 0);
        found.push_back({.id = customer.id});
    }
    // Selected records come in the order given, BAD, with Conti left out. By tax code 1, 2, 3 they
    // become Donati, Albini, Bianchi, although that key has no column.
    view.select(found);
    EXPECT_EQ(names(), "BAD");
    view.sort_shown_by(DBCF::by_tax_code.number);
    EXPECT_EQ(names(), "DAB") << "no column shows it";
}

TEST_F(Lists, names_in_place_of_codes_sort_and_dates_and_figures_are_found_where_they_sort)
{
    for (const auto& [code, name] : {std::pair {"01", "Rimessa"}, {"02", "Bonifico"}, {"03", "contanti"}}) {
        const auto terms = Record<TBPG::Stored>().set(TBPG::CPCD, code).set(TBPG::CPDE, name);
        ASSERT_GT(ZRTPutRecordFromRecID(TBPG::code, 0, terms), 0);
        const int number = code[1] - '0';
        Record<DBCF::Stored> card;
        card.set(DBCF::CFCD, "C0000" + std::to_string(number)).set(DBCF::CFpg, code);
        // Days fall from 29999 to 29997 while the amounts rise from 1500 to 4500, so the two
        // columns put the same three cards in opposite orders.
        card.set(DBCF::CFDN, DayNumber {static_cast<std::uint16_t>(30'000 - number)});
        card.set(DBCF::CFFI, rules::in_both(1500 * number));
        ASSERT_GT(ZRTPutRecordFromRecID(DBCF::code, 0, card), 0);
    }
    archinfo& customers = *getnamedarchinfo(DBCF::code);
    // Kept to restore the shared columns at the end.
    const std::vector<IndexColumn> former = customers.columns;
    const auto all = fill_desclist_from_card(customers);
    for (const Code field : {DBCF::CFpg.id, DBCF::CFDN.id, DBCF::CFFI.id})
        customers.columns.push_back(
            *std::ranges::find(all, field, [](const IndexColumn& column) { return column.item.id; }));
    const std::size_t payment = former.size();
    // From here the column shows the name in place of the code. By code Rimessa would be first; by
    // name it is last, and "contanti" stands in the middle despite its small letter.
    show_names(customers.columns[payment], true);
    ListView view(customers);
    view.sort_by_column(payment);
    EXPECT_EQ(view.cells(1).cells[payment], "Bonifico");
    EXPECT_EQ(view.cells(2).cells[payment], "contanti");
    EXPECT_EQ(view.cells(3).cells[payment], "Rimessa");
    for (const std::size_t column : {payment + 1, payment + 2}) {
        view.sort_by_column(column);
        // Each cell's own text must lead back to its row, upwards and downwards. The second turn
        // restores the first order for the check that follows.
        for (int turns = 0; turns < 2; ++turns, view.turn())
            for (int row = 1; row <= view.rows(); ++row)
                EXPECT_EQ(view.row_from(view.cells(row).cells[column]), row);
    }
    EXPECT_EQ(view.row_from("3000"), 2);
    customers.columns = former;
}

// Amounts go by their value in the currency that is shown, hours by the day, and nothing vanishes.
TEST_F(Lists, amounts_and_hours_sort_by_their_value_and_what_is_damaged_stays)
{
    struct Item {
        int euro;
        std::int32_t time;
    };
    // Times are in thousandths of a second: 36,000,000 is ten o'clock and 46,800,000 is one in the
    // afternoon. The -1 has to come before them all.
    for (const auto& [euro, time] : {Item {500, 36'000'000}, {-500, 1000}, {20, 46'800'000}, {-3, -1}}) {
        Record<DBDF::Stored> document;
        document.set(DBDF::transport, rules::in_both(euro)).set(DBDF::departure_time, time);
        ASSERT_GT(ZRTPutRecordFromRecID(DBDF::code, 0, document), 0);
    }
    archinfo& documents = *getnamedarchinfo(DBDF::code);
    const auto columns = fill_desclist_from_card(documents);
    for (const Code field : {DBDF::transport.id, DBDF::departure_time.id})
        documents.columns.push_back(
            *std::ranges::find(columns, field, [](const IndexColumn& column) { return column.item.id; }));
    ListView view(documents);
    const auto order = [&] {
        std::string ids;
        for (int row = 1; row <= view.rows(); ++row)
            ids += view.is_damaged(row) ? "?" : std::to_string(view.record_id(row));
        return ids;
    };
    view.sort_by_column(documents.columns.size() - 2);
    // The ids in order of amount: -500, -3, 20, 500 are records 2, 4, 3, 1. By time, -1, 1000, ten
    // and one o'clock are records 4, 2, 1, 3.
    EXPECT_EQ(order(), "2431");
    view.sort_by_column(documents.columns.size() - 1);
    EXPECT_EQ(order(), "4213");
    close_archive();
    change_file("update record set data = x'00' where place = (10 << 48) + 2");
    ASSERT_TRUE(open_archive());
    ListView again(documents);
    again.sort_by_column(documents.columns.size() - 2);
    // Record 2 can no longer be read, yet sorting keeps a row for it.
    EXPECT_EQ(again.rows(), 4);
}

TEST_F(Lists, what_was_opened_without_the_server_is_read_once_it_is_back)
{
    const ListView view(archive(DBCF::code));
    // A working connection alone doesn't make the view outdated; it takes a loss in between.
    note_connection_works();
    EXPECT_FALSE(view.outdated());
    note_loss_as_told(database::code::connection_lost);
    note_connection_works();
    EXPECT_TRUE(view.outdated());
}

TEST_F(Lists, a_search_finds_all_that_have_the_value_and_no_number_in_a_text)
{
    for (const int due : {46000, 46001, 46000})
        ASSERT_GT(ZRTPutRecordFromRecID(
                      DBEF::code, 0, Record<DBEF::Stored>().set(DBEF::due, static_cast<DayNumber>(due))),
            0);
    const archinfo& bills = archive(DBEF::code);
    const auto found = [&](int key, std::string_view typed, KeySearch search = KeySearch::exact) {
        return find_records(bills, key, typed, search).size();
    };
    // Key 2 holds the due date, which two bills share; key 1 takes a number.
    EXPECT_EQ(found(2, date_text(46000, date_form::separators)), 2u);
    EXPECT_EQ(found(1, "2"), 1u);
    EXPECT_EQ(found(1, "C00002"), 0u);
    // This is 2 to the 32nd plus 2, which would become 2 if it were cut to 32 bits.
    EXPECT_EQ(found(1, "4294967298"), 0u) << "it isn't 2";
    // A point counts only where it parts thousands, so "1.234" is 1234, while "1.2" gives an empty
    // value.
    EXPECT_EQ(key_value(bills, 1, "1.234"), key_value(bills, 1, "1234"));
    EXPECT_EQ(key_value(bills, 1, "1.2"), "");

    add_customers({"Rossi", "Rossini", "Rossi", "Rosso"});
    // Capitals make no difference, but the whole value must fit: Rossini and Rosso stay out.
    EXPECT_EQ(find_records(archive(DBCF::code), 2, "rossi", KeySearch::exact).size(), 2u);
}

TEST_F(Lists, a_search_says_what_it_found_and_what_it_did_not)
{
    add_customers({"Ferrari", "Bianchi", "Ferramenta"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    // After "zz" the search stays open and takes the next text at once. "fer" fits Ferrari and
    // Ferramenta, so a list of both appears; typing "ferrar" there leaves Ferrari, whose card
    // Enter opens.
    play({type("F", command), type("zz"), key(Key::enter), [] {}, reads("Nessuna scheda trovata con \"zz\""),
        type("fer"), key(Key::enter), [] {}, [] {}, reads("Ragione sociale inizia con \"fer\""),
        type("ferrar"), sees("Cerchi", "ferrar"), key(Key::enter), sees("Ragione sociale", "Ferrari")});
}

TEST_F(Lists, a_document_is_found_by_the_code_and_the_name_of_its_customer)
{
    add_customers({"Albini", "Zurich", "Zurbano"});  // who has no document, and whose name comes first
    for (const char* customer : {"C00001", "C00002", "C00001"})
        ASSERT_GT(ZRTPutRecordFromRecID(DBDF::code, 0, Record<DBDF::Stored>().set(DBDF::DFCC, customer)), 0);
    ListView documents(archive(DBDF::code));
    // "zur" fits Zurbano as well, but no document is his, so row 2 of Zurich is right. C00001 is
    // on rows 1 and 3, and the last one counts.
    for (const auto& [typed, row] : {std::pair {"zur", 2}, {"C00002", 2}, {"c00001", 3}, {"C00009", 0}})
        EXPECT_EQ(documents.row_from(typed), row) << typed;
}

TEST_F(Lists, letters_that_find_nothing_open_nobodys_card)
{
    add_customers({"Albini", "Bianchi"});
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    const auto has_card = [this](bool open) {
        return [=, this] { EXPECT_EQ(open_card_window(archive(DBCF::code)) != nullptr, open); };
    };
    // When no name fits, nothing stays selected and Enter opens no card until Home or Down selects
    // again. Backspace takes back the letter that didn't fit: "alx" becomes "al" and finds Albini,
    // and "z" becomes nothing and returns to him. Deleting asks first.
    play({type("alx"), reads("Nessuna scheda comincia con alx"), key(Key::enter), has_card(false),
        key(Key::home), key(Key::enter), has_card(true), key(Key::escape), type("zz"),
        reads("Nessuna scheda comincia con zz"), key(Key::enter), has_card(false), key(Key::down),
        key(Key::enter), has_card(true), sees("Ragione sociale", "Bianchi"), key(Key::escape), type("alx"),
        key(Key::backspace), key(Key::enter), sees("Ragione sociale", "Albini"), key(Key::escape), type("z"),
        key(Key::backspace), key(Key::enter), sees("Ragione sociale", "Albini"), key(Key::escape),
        key(Key::remove), reads("Vuoi davvero eliminare questa scheda?"), key(Key::escape)});
}

TEST_F(Lists, letters_among_suppliers_ask_the_server_for_no_customer)
{
    constexpr int customers = 20;
    // All twenty names begin with S like the supplier's, so a search that went through the
    // customers would show in the traffic.
    for (int number = 0; number < customers; ++number)
        add_customers({"Sala"});
    ASSERT_GT(ZRTPutRecordFromRecID(
                  DBCF::code, 0, Record<DBCF::Stored>().set(DBCF::CFCD, "F00001").set(DBCF::CFDE, "Sapori")),
        0);
    give_logic([](ListLogic& list) { list.codes_begin = "F"; });
    // Logging in at the other server changes the session of this client, so the old one is kept
    // and put back at the end.
    const std::int32_t own = database::client_session();
    const Served served;
    ZRTSetServer(&served.server);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ListView suppliers(archive(DBCF::code));
    suppliers.show_codes("F");
    const std::int64_t before = database::traffic().round_trips;
    EXPECT_EQ(suppliers.row_from("S"), 1);
    // Fewer than ten round trips leaves no room for one per customer.
    EXPECT_LT(database::traffic().round_trips - before, customers / 2);
    ignore(ZRTLogout(), "closing");
    // The server is a local of this test, so the program must let go of it before the test ends.
    ZRTSetServer(nullptr);
    database::use_client_session(own);
}

TEST_F(Lists, a_lookup_begins_at_the_value_of_its_field)
{
    add_groups();
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    // The groups stand in the order DT, GR, PR. The lookup opens at the GR already typed, so one
    // Down reaches PR; from the top it would have reached only GR.
    play({type("N", command), to_group_field(), key(Key::tab), type("GR"), key(Key::f4), key(Key::down),
        key(Key::enter), sees("Gruppo", "PR")});
}

TEST_F(Lists, an_area_says_what_a_lookup_offers_and_writes)
{
    give_logic([](ListLogic& list) {
        // End and Home must both keep to what is offered and finish at record 3, Privati. Its
        // second and third letters, "ri", are written in place of the code.
        list.offered = [] { return std::vector<RecordSpec> {{3, 1}}; };
        list.value
            = [](ConstBytes group) { return RecordView<TBRG::Stored>(group)[TBRG::CGDE].substr(1, 2); };
    });
    add_groups();
    ASSERT_TRUE(open_and_stack_arch(archive(DBCF::code)));
    play({type("N", command), to_group_field(), key(Key::tab), key(Key::f4), key(Key::end), key(Key::home),
        key(Key::enter),
        [] { EXPECT_NE(to_capitals(screen()).find("GRUPPO: RI"), std::string::npos) << screen(); }});
}

TEST_F(Lists, failures_are_sentences)
{
    const auto tells = [](std::int32_t code) {
        // The failure is told once the program is idle, not within the step, so the next steps can
        // read the message and answer it.
        return [=] { when_idle([=] { ignore(tell_failure(code, "Non è salvata."), "seen below"); }); };
    };
    // A full disk has a sentence and a number, -34. A code without words of its own still says
    // that one can go on, and a cancelled action shows no window at all.
    play({tells(file_error::disk_full), [] {}, reads("Non è salvata.\n\nIl disco è pieno."),
        reads("Errore: -34"), key(Key::enter), tells(-77), [] {}, reads("Non è salvata.\n\nPuoi continuare"),
        key(Key::enter), tells(database::code::cancelled), [] {}, reads("no window")});
}

TEST_F(Lists, a_message_that_is_over_closes_by_itself)
{
    bool is_over = false;
    // No key is played: the message watches the condition and goes away when the step sets it.
    play({[&] { when_idle([&] { tell_until("Manca il server", [&] { return is_over; }); }); }, [] {},
        reads("Manca il server"), [&] { is_over = true; }, [] {}, reads("no window")});
}

TEST_F(Lists, an_alert_stays_open_during_work)
{
    MessageAlertHandle alert = OpenMessageAlert("Attendo il lettore", 0, id("butt"));
    // While nobody has answered, listening gives -1 and doesn't wait, so the work can go on.
    EXPECT_EQ(Listen2MessageAlert(alert), -1);
    play({reads("Attendo il lettore"), key(Key::escape)});
    // Escape answers this alert. It isn't closed by a call, yet its window must be gone, as no
    // window is left at the end.
    EXPECT_EQ(Listen2MessageAlert(alert), 1);
    alert = OpenMessageAlert("Di nuovo", 0, id("annu"));
    play({key(Key::enter)});
    // Enter doesn't answer the second kind of alert, which stays open until the program closes it.
    EXPECT_EQ(Listen2MessageAlert(alert), -1);
    CloseMessageAlert(alert);
    EXPECT_TRUE(platform::windows().empty());
}

}
