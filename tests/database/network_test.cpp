// Clients at work through the service: what they see of each other, and what a broken connection leaves.
#include "cable.h"
#include "company.h"

#include "database/clients.h"
#include "database/company_file.h"
#include "database/records.h"
#include "database/status_layout.h"
#include "records/LGLG.h"
#include "records/SYST.h"
#include "records/TBUT.h"
#include "tests/files/power_cut.h"

#include <sqlite3.h>
#include <sys/stat.h>

using namespace database;
using namespace std::chrono_literals;

// Calls made directly in a test work at the server, which counts as one client itself. Those
// inside a Colleague's does() or begins() work as that client over the connection; begins() does
// not wait for the end, and gives a future. Whatever belongs to a colleague, such as a
// transaction, is therefore opened and ended inside his own calls.
class Network : public Company {
protected:
    static constexpr Code customers = id("DBCF");

    static Result add(std::string_view code, std::string_view name = "x")
    {
        return ZRTPutRecordFromRecID(customers, 0, customer(code, name));
    }
    static Result rename(std::int32_t number, std::string_view code, std::string_view name)
    {
        return ZRTPutRecordFromRecID(customers, number, customer(code, name));
    }
    static std::string name_of(std::string_view code)
    {
        RawRecord record = customer("", "");
        const Result read = ZRTGetRecordFromKey(customers, 1, key_bytes(code), record);
        // One character for the name, or the failure code as text, so a single comparison covers
        // both.
        return read.ok() ? ::text_at(record, 32, 1) : std::to_string(read.code);
    }
    static std::string walked(std::string_view first = {}, std::string_view last = {})
    {
        std::string codes;
        RawRecord record = customer("", "");
        for (Walk walk(customers, 1, key_bytes(first), key_bytes(last)); walk.next(record);)
            codes += ::text_at(record, 26, 6);
        return codes;
    }
    // How many records the status tells of, and the message that came with it.
    static std::string status_of(Code archive)
    {
        ZRTHeader header;
        ZRTFillSimpleHeader(header, 0, request::status, 0);
        ZRTRequest* request = ZRTInitNewReq(header);
        EXPECT_EQ(ZRTProcessReq(request), 0);
        const auto told = ZRTGetRAWDataPtr(request);
        // The status has one line for each archive, in the order of archives(); the distance from
        // its beginning gives the line. What follows the last line is the message.
        const auto place = status_layout::first_line
            + status_layout::line_length
                * static_cast<std::size_t>(find_archive(archive) - archives().data());
        std::string text = std::to_string(load_little<std::int32_t>(&told[place + status_layout::records]));
        const std::size_t lines_end
            = status_layout::first_line + status_layout::line_length * archives().size();
        text += ::text_at({told.begin(), told.end()}, lines_end, told.size() - lines_end);
        ZRTDestroyReq(request);
        return text;
    }

    // A member of the derived class, so it starts after the base has been set up and ends before
    // the base is taken down.
    Served served;
};

TEST_F(Network, the_search_finds_a_server_only_while_its_archive_is_open)
{
    const auto search = [&](std::chrono::milliseconds time) {
        return search_servers(served.settings.port, Reach::this_machine, in(time), [] { return true; });
    };
    const auto found = search(10s);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].description, "Prova");
    EXPECT_EQ(found[0].endpoint.port, served.settings.port);
    EXPECT_NE(found[0].identity, 0);
    EXPECT_EQ(identity_of_archive(path), found[0].identity) << "read beside the program that holds it";
    close();
    EXPECT_TRUE(search(300ms).empty());
    // session holds the number of the client, or the code that says why he was not let in.
    EXPECT_EQ(Colleague(served.server).session, code::no_company);
    open();
}

TEST_F(Network, a_search_also_finds_a_server_whose_damaged_archive_cannot_tell_its_number)
{
    close();
    Connection file = connect(path, SQLITE_OPEN_READWRITE);
    // In defensive mode SQLite refuses to write to its schema table.
    sqlite3_db_config(file.get(), SQLITE_DBCONFIG_DEFENSIVE, 0, nullptr);
    // The table setting now points to the pages of record, so reading the settings goes wrong
    // while the archive can still be opened.
    execute(file.get(),
        "PRAGMA writable_schema = ON; UPDATE sqlite_schema SET rootpage = "
        "(SELECT rootpage FROM sqlite_schema WHERE name = 'record') WHERE name = 'setting'");
    file.reset();
    ASSERT_EQ(open_archive(path), 0);
    const auto found
        = search_servers(served.settings.port, Reach::this_machine, in(10s), [] { return true; });
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].identity, 0);
}

TEST_F(Network, a_server_keeps_its_key_to_itself_and_one_with_another_key_hears_nothing)
{
    struct stat file { };
    ASSERT_EQ(::stat((served.keys / "key").c_str(), &file), 0);
    EXPECT_EQ(file.st_mode & 0777, 0600u);
    ASSERT_EQ(ZRTServerStartService(served.keys / "key"), 0);
    // A copy, as served.server must keep the fingerprint that it had at first.
    server_record met = served.server;
    ASSERT_EQ(meet_server(met), 0);
    EXPECT_EQ(met.fingerprint, served.server.fingerprint);
    // Under another key the fingerprint that the client expects no longer fits, so he breaks off
    // and only the server itself is counted.
    ASSERT_EQ(ZRTServerStartService(served.keys / "another"), 0);
    EXPECT_EQ(Colleague(served.server).session, code::other_server_key);
    EXPECT_EQ(ZRTClientNum(), 1);
}

TEST_F(Network, no_more_clients_get_in_than_the_settings_say)
{
    served.settings.capacity.clients = 2;
    ASSERT_EQ(configure_service(served.settings), 0);
    std::optional<Colleague> first(served.server);
    EXPECT_GT(first->session, 0);
    // The server takes one of the two places, so the second colleague finds none until the first
    // has gone.
    EXPECT_EQ(Colleague(served.server).session, code::no_free_connection);
    first.reset();
    EXPECT_GT(Colleague(served.server).session, 0);
}

TEST_F(Network, a_client_sends_the_other_clients_away_but_not_the_server)
{
    Colleague anna(served.server);
    const Colleague bruno(served.server);
    ASSERT_TRUE(anna.does([] { return ZRTRemoveClient(-1).ok(); }));
    for (const Client& client : connected_clients())
        EXPECT_EQ(client.is_leaving, client.number == bruno.session) << client.number;
}

TEST_F(Network, walks_come_in_blocks_and_give_what_they_give_at_the_server)
{
    Transaction filling;
    for (int n = 1; n <= 1000; ++n)
        ASSERT_GT(add(numbered('C', n)), 0);
    ASSERT_EQ(filling.commit(), 0);
    const auto located = [] {
        const std::int32_t scan = ZRTScanOpen(customers, 1);
        RawRecord record = customer("", "");
        KeyEntry entry {};
        // Locating C00998 contributes just its 0; the steps after it add the last two codes, each
        // with its row.
        std::string seen = std::to_string(ZRTScanLocate(customers, scan, key_bytes("C00998"), record).code);
        while (ZRTScanNextKey(customers, scan, record, entry).ok())
            seen += ::text_at(record, 26, 6) + ':' + std::to_string(load_little<std::int32_t>(&entry[8]));
        ZRTScanClose(scan);
        return seen;
    };
    Colleague anna(served.server);
    EXPECT_EQ(anna.does([] { return walked(); }), walked());
    // A thousand cards in fewer than 15 round trips is only possible if many come with one answer.
    EXPECT_LT(anna.does(traffic).round_trips, 15);
    EXPECT_EQ(anna.does([] { return walked("C0001", "C0004"); }), walked("C0001", "C0004"));
    EXPECT_EQ(anna.does(located), "0C00999:999C01000:1000");
    EXPECT_EQ(anna.does([] {
        int given = 0;
        RawRecord record = customer("", "");
        // Each turn deletes the next card: 1 is given and 2 deleted, then 3 and 4, up to 9 and 10.
        // Five are given, though the walk may have fetched all ten beforehand.
        for (Walk walk(customers, 1, {}, key_bytes("C00010")); const std::int32_t number = walk.next(record);
             ++given)
            EXPECT_EQ(ZRTDeleteRecordFromRecID(customers, number + 1), 0);
        return given;
    }),
        5)
        << "what a walk deletes ahead of itself it doesn't meet";
}

TEST_F(Network, cards_that_a_search_has_found_or_a_job_names_come_together)
{
    Transaction filling;
    for (int n = 1; n <= 100; ++n)
        ASSERT_GT(add(numbered('C', n), "zeta"), 0);
    ASSERT_EQ(filling.commit(), 0);
    Colleague anna(served.server);
    const auto read_all = [] {
        Buffer found;
        EXPECT_EQ(ZRTFindPartialKeys(customers, 1, key_bytes("C"), 1, found, 0), 100);
        // Counted from after the find, so that the limit of 5 is for the hundred reads alone.
        const std::int64_t before = traffic().round_trips;
        RawRecord record = customer("", "");
        for (ConstBytes specs = dds_bytes(found); !specs.empty(); specs = specs.subspan(sizeof(RecordSpec)))
            EXPECT_EQ(
                ZRTGetArchFromRecID(customers, load_little<std::int32_t>(specs.data()), record).code, 0);
        return traffic().round_trips - before;
    };
    EXPECT_LE(anna.does(read_all), 5);
    const auto read_named = [] {
        std::vector<std::int32_t> numbers(100);
        std::iota(numbers.begin(), numbers.end(), 1);
        // Only names the cards; reading them one by one below then shares the round trips.
        will_read_cards(customers, numbers);
        const std::int64_t before = traffic().round_trips;
        for (const std::int32_t number : numbers) {
            CardImage card;
            EXPECT_TRUE(read_card_image(customers, number, card).ok());
        }
        return traffic().round_trips - before;
    };
    EXPECT_LE(anna.does(read_named), 5);
    // The change and the pause are there so that anna cannot answer from what she has read before;
    // the count would then be 0 and not 1.
    ASSERT_EQ(rename(1, "C00001", "new"), 1);
    std::this_thread::sleep_for(300ms);
    const auto look_for = [] {
        for (int n = 1; n <= 8; ++n)
            will_find(customers, 1, key_bytes(numbered('C', n)));
        const std::int64_t before = traffic().round_trips;
        for (int n = 1; n <= 8; ++n)
            EXPECT_TRUE(ZRTKeyExists(customers, 1, key_bytes(numbered('C', n))));
        return traffic().round_trips - before;
    };
    EXPECT_EQ(anna.does(look_for), 1);
    const auto walk_through = [] {
        for (int n = 11; n <= 18; ++n)
            will_walk(customers, 1, key_bytes(numbered('C', n)));
        const std::int64_t before = traffic().round_trips;
        RawRecord record = customer("", "");
        for (int n = 11; n <= 18; ++n) {
            const std::string code = numbered('C', n);
            EXPECT_GT(Walk(customers, 1, key_bytes(code), key_bytes(code)).next(record), 0);
        }
        return traffic().round_trips - before;
    };
    EXPECT_EQ(anna.does(walk_through), 1);
}

TEST_F(Network, however_many_records_are_named_before_they_are_read_the_connection_holds)
{
    ASSERT_EQ(add("A", "1"), 1);
    EXPECT_EQ(Colleague(served.server).does([] {
        // Nothing reads in between, so the announcements pile up; the one read after them has to
        // come through all the same.
        for (int n = 1; n <= 40'000; ++n)
            will_walk(customers, 1, key_bytes(std::to_string(n)));
        return name_of("A");
    }),
        "1");
}

TEST_F(Network, what_a_client_has_read_is_read_again_under_a_lock_in_a_transaction_and_after_a_moment)
{
    ASSERT_EQ(add("A", "1"), 1);
    Colleague anna(served.server);
    EXPECT_EQ(anna.does([] { return name_of("A"); }), "1");
    ASSERT_EQ(rename(1, "A", "2"), 1);
    // Her copy may still say 1. Under a lock the card is fetched again, or she would go on to
    // change an outdated one.
    EXPECT_EQ(anna.does([] { return ZRTLock(customers, 1).ok() ? name_of("A") : ""; }), "2");
    ASSERT_EQ(rename(1, "A", "3"), 1);
    EXPECT_EQ(anna.does([] {
        std::string seen;
        {
            // Ends without a commit: 3 is what she finds, 4 what she has written herself, and
            // after the end 3 is back.
            const Transaction given_up;
            seen = name_of("A");
            EXPECT_EQ(rename(1, "A", "4"), 1);
            seen += name_of("A");
        }
        return seen + name_of("A");
    }),
        "343");
    ASSERT_EQ(rename(1, "A", "5"), 1);
    EXPECT_TRUE(comes_true([&] { return anna.does([] { return name_of("A"); }) == "5"; }));
}

TEST_F(Network, who_is_at_work_waits_for_no_answer_that_he_has_had)
{
    ASSERT_EQ(add("A", "1"), 1);
    Colleague anna(served.server);
    const auto waits_for_none = [] {
        name_of("A");
        const std::int64_t before = traffic().round_trips;
        // Eight pauses of 50 ms make 400 ms, long enough for an answer to age; ZRTClientIdle() has
        // to keep it fresh in between, so that the last reading costs no round trip.
        for (int turn = 0; turn < 8; ++turn) {
            std::this_thread::sleep_for(50ms);
            ZRTClientIdle();
        }
        name_of("A");
        return traffic().round_trips == before;
    };
    EXPECT_TRUE(comes_true([&] { return anna.does(waits_for_none); }));
    ASSERT_EQ(rename(1, "A", "2"), 1);
    EXPECT_TRUE(comes_true([&] { return anna.does([] { return name_of("A"); }) == "2"; }));
}

TEST_F(Network, who_has_saved_needs_not_ask_how_many_records_there_are)
{
    Colleague anna(served.server);
    const auto save = [](std::string_view code) {
        Transaction transaction;
        return add(code).ok() && transaction.commit().ok();
    };
    ASSERT_EQ(ZRTSendMessage(-1, "lunch"), 1);
    EXPECT_TRUE(anna.does([&] { return save("A"); }));
    ASSERT_EQ(ZRTSendMessage(-1, "at one"), 1);
    anna.does([&] {
        EXPECT_TRUE(save("B"));
        const std::int64_t before = traffic().round_trips;
        // The answer to a commit brings counts and waiting messages along. Messages pile up until
        // they are read once: both come here, none with the next status.
        EXPECT_EQ(status_of(customers), "2lunch\nat one");
        EXPECT_EQ(traffic().round_trips, before);
        EXPECT_TRUE(save("C"));
        // D is written outside a transaction, after the commit that told of 3 cards; the status
        // must therefore be asked for anew.
        EXPECT_EQ(add("D"), 4);
        EXPECT_EQ(status_of(customers), "4") << "what came with the transaction is older";
    });
}

TEST_F(Network, a_status_that_comes_late_is_not_taken_for_that_of_the_next_company)
{
    constexpr Code agreements = id("DBAC");  // each company has its own
    ASSERT_EQ(ZRTPutRecordFromRecID(id("SYST"), 2, RawRecord(946)), 2);
    ASSERT_EQ(ZRTPutRecordFromRecID(agreements, 0, RawRecord(find_archive(agreements)->length)), 1);
    Cable cable(served.server);
    Colleague anna(cable.end);
    const auto status = [] { return status_of(agreements); };
    EXPECT_EQ(anna.does(status), "1");
    ASSERT_EQ(ZRTSendMessage(-1, " lunch"), 1);
    // The question goes out but its answer stays on the way. Should it tell of the 1 agreement in
    // the first company and arrive after the change, it must not be taken for the second, which
    // has 0. The message still has to reach her.
    cable.hangs = true;
    EXPECT_FALSE(anna.does(server_is_answering));
    cable.hangs = false;
    EXPECT_EQ(anna.does([&] { return ZRTClientSetCurrentAzienda(2).ok() ? status() : ""; }), "0 lunch");
}

TEST_F(Network, nobody_reads_what_another_has_not_committed)
{
    ASSERT_EQ(add("A", "1"), 1);
    Colleague anna(served.server);
    std::optional<Transaction> mine(std::in_place);
    ASSERT_EQ(rename(1, "A", "2"), 1);
    EXPECT_FALSE(anna.does([] { return ZRTKeyExists(id("TBZO"), 1, key_bytes("01")); }))
        << "other archives keep nobody waiting";
    // The read blocks until the transaction ends, so it has to run beside the test.
    auto read = anna.begins([] { return name_of("A"); });
    EXPECT_EQ(read.wait_for(100ms), std::future_status::timeout);
    mine.reset();
    EXPECT_EQ(read.get(), "1");
}

TEST_F(Network, a_silent_client_loses_his_transaction_and_his_locks)
{
    served.settings.silence_in_transaction = 2s;
    ASSERT_EQ(configure_service(served.settings), 0);
    ASSERT_EQ(add("A"), 1);
    Colleague anna(served.server);
    std::optional<Transaction> hers;
    anna.does([&] {
        EXPECT_EQ(ZRTLock(customers, 1), 0);
        hers.emplace();
        EXPECT_GT(add("B"), 0);
    });
    // Has to wait until the 2 s of silence are over; then her transaction is dropped together with
    // B and her lock.
    EXPECT_GT(add("C"), 0);
    EXPECT_EQ(ZRTLock(customers, 1), 0);
    anna.does([&] {
        // Her transaction is gone, so D and the commit must fail and not be stored on their own.
        EXPECT_EQ(add("D"), code::connection_lost);
        EXPECT_EQ(hers->commit(), code::connection_lost);
        EXPECT_TRUE(comes_true([] { return rename(1, "A", "hers") == code::locked_by_another; }));
        EXPECT_GT(add("E"), 0);
    });
    ZRTUnlock(customers, 1);
    EXPECT_EQ(anna.does([] { return rename(1, "A", "hers").code; }), 1) << "he has only looked at it";
    EXPECT_EQ(walked(), "A     C     E     ");
}

TEST_F(Network, a_client_goes_on_after_a_cut_with_the_locks_that_nobody_took)
{
    ASSERT_EQ(add("A"), 1);
    ASSERT_EQ(add("B"), 2);
    Cable cable(served.server);
    Colleague anna(cable.end);
    ASSERT_TRUE(anna.does([] { return ZRTLock(customers, 1).ok() && ZRTLock(customers, 2).ok(); }));
    cable.cut();
    // 1 is the server alone: it has noticed the cut and let her go.
    EXPECT_TRUE(comes_true([] { return ZRTClientNum() == 1; }));
    // The unlock is made while nothing gets through. She has to remember it, or she would take
    // lock 2 back with lock 1 on her return.
    EXPECT_EQ(
        anna.does([] { return ZRTUnlock(customers, 2), rename(1, "A", "1").code; }), code::connection_lost);
    cable.mend();
    EXPECT_TRUE(comes_true([&] { return anna.does([] { return rename(1, "A", "1") == 1; }); }));
    EXPECT_EQ(ZRTLock(customers, 1), code::held_elsewhere);
    EXPECT_EQ(ZRTLock(customers, 2), 0);

    close();
    open();
    // A reopened archive does not carry on her session, so writes are refused until she begins
    // anew on purpose.
    EXPECT_EQ(anna.does([] { return add("C").code; }), code::session_ended);

    const std::int32_t before = anna.does([] { return last_lost_write(); });
    const auto begins_anew = [&](Result answer) {
        return anna.does([=] {
            // The function runs within the new session, where a transaction already has to work,
            // and its answer decides: with cancelled the session remains ended, with 0 she goes
            // on.
            return begin_anew([=] { return Transaction().commit().ok() ? answer : Result(not_found); }).code;
        });
    };
    EXPECT_EQ(begins_anew(code::cancelled), code::cancelled);
    EXPECT_EQ(anna.does([] { return add("C").code; }), code::session_ended) << "it was another archive";
    EXPECT_EQ(begins_anew({}), 0);
    EXPECT_EQ(anna.does([&] { return fate_of_write(before).code; }), code::answer_lost);
    EXPECT_EQ(anna.does([] { return add("C").code; }), 3);
}

TEST_F(Network, a_card_that_was_written_while_its_holder_was_away_is_lost_to_him)
{
    ASSERT_EQ(add("A"), 1);
    Cable cable(served.server);
    Colleague anna(cable.end);
    ASSERT_TRUE(anna.does([] { return ZRTLock(customers, 1).ok(); }));
    cable.cut();
    EXPECT_TRUE(comes_true([] { return ZRTClientNum() == 1; }));
    ASSERT_EQ(ZRTLock(customers, 1), 0);
    // The same text as before: it is enough that the card was written, even if nothing in it
    // changed.
    ASSERT_EQ(send_card(customers, request::write_existing, 1, customer("A", "x"), {}).first, 0);
    ZRTUnlock(customers, 1);
    cable.mend();
    EXPECT_TRUE(
        comes_true([&] { return anna.does([] { return rename(1, "A", "1") == code::write_refused; }); }));
}

TEST_F(Network, a_client_whose_user_is_away_comes_back_after_a_cut_and_keeps_his_card)
{
    ASSERT_EQ(add("A"), 1);
    Cable cable(served.server);
    Colleague anna(cable.end);
    EXPECT_TRUE(anna.does([] { return ZRTLock(customers, 1).ok() && name_of("A") == "x"; }));
    cable.cut();
    EXPECT_TRUE(comes_true([] { return ZRTClientNum() == 1; }));
    cable.mend();
    // The comma drops the result of the idle call; what counts is that she makes the number 2
    // again without asking for anything.
    EXPECT_TRUE(
        comes_true([&] { return anna.does([] { return ZRTClientIdle(), 0; }), ZRTClientNum() == 2; }));
    EXPECT_EQ(ZRTLock(customers, 1), code::held_elsewhere);
}

TEST_F(Network, a_client_learns_that_a_write_was_stored_though_its_answer_was_lost)
{
    Cable cable(served.server);
    Colleague anna(cable.end);
    const auto fate = [] { return fate_of_write(last_lost_write()).code; };
    EXPECT_EQ(anna.does([&] {
        Transaction saving;
        EXPECT_GT(add("A"), 0);
        // Set after the add, so the answer that gets lost is the one to the commit.
        cable.loses_answer_after(0);
        return saving.commit().code;
    }),
        code::answer_lost);
    // While the line is down, the question about the fate fails as well; afterwards the server can
    // tell what became of the write.
    EXPECT_EQ(anna.does(fate), code::connection_lost);
    cable.mend();
    EXPECT_TRUE(comes_true([&] { return anna.does(fate) == code::stored_already; }));

    // A is there already, so this add stores nothing. She cannot know that yet, and learns it as a
    // 0 once the cable is mended.
    cable.loses_answer_after(0);
    EXPECT_EQ(anna.does([] { return add("A").code; }), code::answer_lost) << "the server has refused it";
    cable.mend();
    EXPECT_TRUE(comes_true([&] { return anna.does(fate) == 0; }));
    EXPECT_EQ(walked(), "A     ");

    const std::int32_t before = anna.does([] { return last_lost_write(); });
    cable.loses_answer_after(0);
    EXPECT_EQ(anna.does([] { return ZRTUpdateULXX(0, 0).code; }), code::connection_lost);
    EXPECT_EQ(anna.does([] { return last_lost_write(); }), before) << "a number that was taken is no card";
}

TEST_F(Network, who_comes_back_hears_of_his_save_once_it_is_on_the_disk)
{
    struct : UnsyncedFileSystem {
        // Atomic, as sync_data() waits for it on another thread than the one that clears it.
        std::atomic<bool> is_busy = true;
        int sync_data(int) override
        {
            while (is_busy)
                std::this_thread::sleep_for(1ms);
            return 0;
        }
    } disk;
    Cable cable(served.server);
    Colleague anna(cable.end);
    std::future<std::int32_t> saved = anna.begins([] {
        Transaction saving;
        return add("A").ok() ? saving.commit().code : -1;
    });
    // The others see the save before it is on the disk; only its writer has to wait for that.
    EXPECT_TRUE(comes_true([] { return name_of("A") == "x"; }));
    cable.loses_answer_after(-1, Cable::Break::momentary);
    cable.cut();
    // She may be connected again by now, but an answer before the sync would promise what a power
    // cut could still undo.
    EXPECT_EQ(saved.wait_for(500ms), std::future_status::timeout);
    disk.is_busy = false;
    EXPECT_EQ(saved.get(), 0);
}

TEST_F(Network, who_gives_up_a_save_while_the_network_hangs_never_stores_it_twice)
{
    static std::vector<std::int32_t> asked;
    constexpr std::int32_t open_sign = 9;
    constexpr std::int32_t close_sign = 10;
    const ZRTCallback gives_up = [](std::int32_t request, std::intptr_t, std::intptr_t, std::intptr_t,
                                     std::intptr_t) { return asked.push_back(request), 0; };
    Cable cable(served.server);
    Colleague anna(cable.end);
    ASSERT_TRUE(anna.does([&] { return ZRTClientInit(gives_up).ok(); }));
    EXPECT_EQ(anna.does([] { return Transaction().commit().ok() ? add("A").code : 0; }), 1);
    EXPECT_TRUE(asked.empty()) << "a quick answer needs no sign";

    cable.hangs = true;
    const Deadline start = in(0ms);
    // The callback answers each sign with 0, which ends the waiting; as nothing tells whether B
    // was stored, the result is answer_lost.
    EXPECT_EQ(anna.does([] { return add("B").code; }), code::answer_lost);
    EXPECT_LT(in(0ms) - start, 5s);
    ASSERT_FALSE(asked.empty());
    EXPECT_EQ(asked.front(), open_sign);
    EXPECT_EQ(asked.back(), close_sign);

    cable.hangs = false;
    std::int32_t fate = code::connection_lost;
    EXPECT_TRUE(comes_true([&] {
        fate = anna.does([] { return fate_of_write(last_lost_write()).code; });
        return fate != code::connection_lost;
    }));
    // Writing B again is right only if it was not stored. Either way it ends up as number 2, and C
    // as 3 shows that there is one B.
    if (fate != code::stored_already) {
        EXPECT_EQ(anna.does([] { return add("B").code; }), 2);
    }
    EXPECT_EQ(add("C", "z"), 3);

    cable.hangs = true;
    EXPECT_EQ(anna.does([] { return name_of("C"); }), std::to_string(code::connection_lost));
    cable.hangs = false;
    EXPECT_TRUE(comes_true(
        [&] { return anna.does([] { return name_of("C"); }) != std::to_string(code::connection_lost); }));
    EXPECT_EQ(anna.does([] { return name_of("C"); }), "z");
    anna.does([] { return ZRTClientEnd(), 0; });
}

TEST_F(Network, who_waits_at_the_server_for_a_colleagues_save_may_give_up_too)
{
    static int signs = 0;
    const ZRTCallback gives_up
        = [](std::int32_t request, std::intptr_t whom, std::intptr_t, std::intptr_t, std::intptr_t) {
              signs += request == 9 && whom == 1;
              return 0;
          };
    ASSERT_EQ(ZRTClientInit(gives_up), 0);
    Colleague anna(served.server);
    std::optional<Transaction> saving;
    // The transaction stays open after the call, and holds up the add that follows at the server.
    EXPECT_EQ(anna.does([&] { return saving.emplace(), add("A").code; }), 1);
    EXPECT_EQ(add("B"), code::archive_busy);
    EXPECT_EQ(signs, 1);
    EXPECT_TRUE(anna.does([&] { return saving->commit().ok(); }));
    anna.does([&] { return saving.reset(), 0; });
    EXPECT_EQ(add("B"), 2);
    ZRTClientEnd();
}

TEST_F(Network, the_service_ends_at_once_though_a_colleague_waits_for_anothers_save)
{
    ASSERT_EQ(add("A", "1"), 1);
    Colleague anna(served.server);
    Colleague bruno(served.server);
    std::optional<Transaction> saving;
    ASSERT_EQ(bruno.does([&] { return saving.emplace(), rename(1, "A", "2").code; }), 1);
    auto read = anna.begins([] { return name_of("A"); });
    EXPECT_EQ(read.wait_for(100ms), std::future_status::timeout);
    const auto start = std::chrono::steady_clock::now();
    // Anna's read is held up by bruno's open transaction, which nobody ends; the stop has to break
    // off that wait itself.
    EXPECT_TRUE(ZRTServerStopService(0).ok());
    EXPECT_LT(std::chrono::steady_clock::now() - start, 10s);
    bruno.does([&] { return saving.reset(), 0; });
}

// Answers whether it is stored.
static bool raise_number(Code archive)
{
    Result done;
    // Waits while another has the lock; any other failure ends the wait and skips reading and
    // writing.
    EXPECT_TRUE(comes_true([&] { return (done = ZRTLock(archive, 1)) != code::held_elsewhere; }));
    RawRecord record = customer("", "");
    if (done.ok())
        done = ZRTGetRecordFromRecID(archive, 1, record);
    if (done.ok()) {
        const int number = std::stoi(::text_at(record, 32, 10));
        done = ZRTPutRecordFromRecID(archive, 1, customer("A", std::to_string(number + 1)));
    }
    // A lost answer may hide a stored write, so the fate is asked for until the server can tell.
    // The lock is kept until then, and given back only afterwards.
    const auto learn_fate
        = [&] { return (done = fate_of_write(last_lost_write())) != code::connection_lost; };
    EXPECT_TRUE(done != code::answer_lost || comes_true(learn_fate));
    ZRTUnlock(archive, 1);
    return done > 0 || done == code::stored_already;
}

// A lost update would leave the number below the count of stored saves, a save stored twice would
// lift it above.
TEST_F(Network, a_number_that_colleagues_raise_over_failing_cables_counts_each_save_that_was_answered)
{
    ASSERT_EQ(add("A", "0"), 1);
    const auto work = [&](unsigned seed) {
        std::mt19937 random(seed);
        Cable cable(served.server);
        Colleague colleague(cable.end);
        int stored = 0;
        for (int i = 0; i < 60; ++i) {
            // In about one turn of three, one of the next five answers is lost, so the break can
            // hit the lock, the read, the write or the unlock.
            if (random() % 3 == 0)
                cable.loses_answer_after(static_cast<int>(random() % 5), Cable::Break::momentary);
            stored += colleague.does([] { return raise_number(customers); });
            cable.mend();
        }
        return stored;
    };
    auto anna = std::async(std::launch::async, work, 1);
    auto bruno = std::async(std::launch::async, work, 2);
    const int stored = anna.get() + bruno.get();
    EXPECT_GT(stored, 60);
    RawRecord record = customer("", "");
    ASSERT_EQ(ZRTGetRecordFromRecID(customers, 1, record), 0);
    EXPECT_EQ(std::stoi(::text_at(record, 32, 10)), stored);
}

TEST_F(Network, a_lock_that_many_want_goes_from_one_to_the_next_and_stays_with_nobody_who_is_cut_off)
{
    ASSERT_EQ(add("A"), 1);
    // The test holds the lock first, so that all four are turned away and form a line.
    ASSERT_EQ(ZRTLock(customers, 1), 0);
    constexpr std::size_t turns = 60;
    std::string taken_by;  // whoever has the lock adds his name
    std::atomic<int> refused = 0;
    const auto work = [&](char name) {
        return [&, name] {
            for (bool goes_on = true; goes_on;) {
                const Result locked = lock_in_turn(customers, 1);
                refused += locked == code::held_elsewhere;
                // Ends when 60 names are there, or at an answer other than held_elsewhere; that is
                // how dario, cut off, leaves the loop.
                goes_on = locked.ok() ? taken_by.size() < turns : locked == code::held_elsewhere;
                if (locked.ok()) {
                    taken_by += name;
                    std::this_thread::sleep_for(2ms);
                    ZRTUnlock(customers, 1);
                }
            }
        };
    };
    Cable cable(served.server);
    Colleague anna(served.server), bruno(served.server), carla(served.server), dario(cable.end);
    std::future<void> done[]
        = {anna.begins(work('a')), bruno.begins(work('b')), carla.begins(work('c')), dario.begins(work('d'))};
    EXPECT_TRUE(comes_true([&] { return refused > 8; }));
    EXPECT_TRUE(lock_is_awaited(customers, 1));
    cable.cut();
    // Dario has to be gone while the lock is still held, so that his place in the line is empty
    // when it is given on.
    done[3].get();
    ZRTUnlock(customers, 1);
    for (auto& others : std::span(done).first(3))
        others.get();
    int taken_again = 0;
    // Three who strictly take turns, abcabc, give 0 here, while two who pass the lock between
    // them, abab, already give 2.
    for (std::size_t i = 2; i < turns; ++i)
        taken_again += taken_by[i] == taken_by[i - 1] || taken_by[i] == taken_by[i - 2];
    EXPECT_LT(taken_again, static_cast<int>(turns / 2)) << taken_by;
    EXPECT_FALSE(lock_is_awaited(customers, 1));
}

TEST_F(Network, a_lock_that_ends_with_a_transaction_shows_the_next_one_what_that_has_left)
{
    ASSERT_EQ(add("A", "1"), 1);
    Cable cable(served.server);
    Colleague anna(cable.end), bruno(served.server);
    std::optional<Transaction> saving;
    const auto gives_up = [&] { saving.reset(); };
    const auto stores = [&] { EXPECT_EQ(saving->commit(), 0); };
    // The order of the ways matters: the commit comes last, because the name remains 2 after it.
    const struct {
        std::function<void()> end;
        const char* left;
    } ways[] = {
        {[&] { anna.does(gives_up); }, "1"},
        {[&] { cable.cut(); }, "1"},
        {[&] { anna.does(stores); }, "2"},
    };
    for (const auto& [end, left] : ways) {
        anna.does([&] {
            EXPECT_EQ(ZRTLock(customers, 1), 0);
            saving.emplace();
            EXPECT_EQ(rename(1, "A", "2"), 1);
            // Takes effect when the transaction ends, so the lock is still hers while that is
            // open.
            unlock_after_transaction(customers, 1);
        });
        EXPECT_EQ(bruno.does([] { return lock_in_turn(customers, 1).code; }), code::held_elsewhere);
        end();
        EXPECT_TRUE(comes_true([&] { return bruno.does([] { return lock_in_turn(customers, 1).ok(); }); }));
        EXPECT_EQ(bruno.does([] { return name_of("A"); }), left);
        cable.mend();
        anna.does(gives_up);
        bruno.does([] { ZRTUnlock(customers, 1); });
        EXPECT_TRUE(comes_true([] { return ZRTLock(customers, 1).ok(); })) << "it isn't anna's again";
        ZRTUnlock(customers, 1);
    }
}

TEST_F(Network, a_break_of_a_moment_changes_neither_a_commit_nor_a_lock_that_was_taken_twice)
{
    Cable cable(served.server);
    Colleague anna(cable.end);
    // The next answer is lost, but the line can be used again at once, so the commit below still
    // gets its 0.
    const auto breaks = [&] { cable.loses_answer_after(0, Cable::Break::momentary); };
    EXPECT_EQ(anna.does([&] {
        Transaction saving;
        EXPECT_EQ(add("A"), 1);
        breaks();
        return saving.commit().code;
    }),
        0);
    anna.does([&] {
        // Taken twice, so it has to be given back twice. The unlock whose answer is lost must
        // count once: one hold remains.
        EXPECT_TRUE(ZRTLock(customers, 1).ok() && ZRTLock(customers, 1).ok());
        breaks();
        ZRTUnlock(customers, 1);
        // The first add stores B and a later one is told that the key is present; this also shows
        // that the connection works again.
        EXPECT_TRUE(comes_true([] { return add("B") == code::key_present; })) << "it is stored once";
    });
    EXPECT_EQ(ZRTLock(customers, 1), code::held_elsewhere);
    anna.does([&] {
        breaks();
        // This lock fails, so it adds nothing: of two taken and one given back, one is left, and
        // the single unlock at the end frees it.
        EXPECT_EQ(ZRTLock(customers, 1), code::connection_lost);
        EXPECT_TRUE(comes_true([] { return add("C") == code::key_present; }));
    });
    EXPECT_EQ(ZRTLock(customers, 1), code::held_elsewhere);
    anna.does([] { ZRTUnlock(customers, 1); });
    EXPECT_TRUE(comes_true([] { return ZRTLock(customers, 1).ok(); }));
}

TEST_F(Network, a_shared_record_whose_new_state_never_arrived_is_not_taken_back_by_the_next_write)
{
    Record<SYST::Stored> mine;
    ASSERT_EQ(ZRTPutRecordFromRecID(SYST::code, 1, mine), 1);
    Cable cable(served.server);
    Colleague anna(cable.end);
    Record<SYST::Stored> hers;
    ASSERT_EQ(anna.does([&] { return ZRTUpdate_Local_Systatus(hers).code; }), 0);
    ASSERT_EQ(ZRTUpdate_Local_Systatus(mine), 0);
    ASSERT_EQ(ZRTWrite_Systatus(mine.set(SYST::last_journal_page, 7)), 0);
    cable.loses_answer_after(0, Cable::Break::momentary);
    // Repeated until an update has got through and the loss has really happened.
    ASSERT_TRUE(comes_true([&] {
        return anna.does([&] { return ZRTUpdate_Local_Systatus(hers).ok() && traffic().failures > 0; });
    }));
    // She changes the asset page alone. If the server took the lost state for one that she has, an
    // older journal page of hers could pass for a change and wipe out the 7.
    ASSERT_EQ(anna.does([&] { return ZRTWrite_Systatus(hers.set(SYST::last_asset_page, 3)).code; }), 0);
    ASSERT_EQ(ZRTUpdate_Local_Systatus(mine), 0);
    EXPECT_EQ(mine[SYST::last_journal_page], 7);
    EXPECT_EQ(mine[SYST::last_asset_page], 3);
}

TEST_F(Network, who_was_away_while_a_year_of_his_company_began_or_was_closed_must_start_again)
{
    Record<TBUT::Stored> company;
    Record<SYST::Stored> status;
    const std::function<Result()> changes[] = {
        [&] { return ZRTPutRecordFromRecID(TBUT::code, 1, company.set(TBUT::UTFC, 1365)); },
        [&] { return ZRTPutRecordFromRecID(SYST::code, 1, status.set(SYST::previous_year_open, false)); },
    };
    ASSERT_EQ(ZRTPutRecordFromRecID(TBUT::code, 0, company.set(TBUT::UTFC, 1000)), 1);
    ASSERT_EQ(ZRTPutRecordFromRecID(SYST::code, 1, status.set(SYST::previous_year_open)), 1);
    for (const auto& change : changes) {
        Colleague anna(served.server);
        // A never gets stored, so the second round finds it missing as well; the reading makes
        // sure that her session works.
        EXPECT_EQ(anna.does([] { return name_of("A"); }), std::to_string(code::key_not_found));
        {
            // While this object lives nobody gets in: anna is thrown out, and a newcomer finds the
            // server silent. The company changes behind her back.
            const ClosedDoor meanwhile;
            EXPECT_EQ(ZRTClientNum(), 1);
            EXPECT_EQ(Colleague(served.server).session, code::server_silent);
            ASSERT_EQ(change(), 1);
        }
        Result next;
        EXPECT_TRUE(comes_true([&] {
            // The first tries may still find the line broken. What counts is the first other
            // answer, which must not let her write into a company whose years have changed.
            next = anna.does([] { return add("A"); });
            return next != code::connection_lost;
        }));
        EXPECT_EQ(next, code::session_ended);
    }
}

TEST_F(Network, the_journal_has_the_last_line_of_a_desk_that_ends_at_once)
{
    constexpr std::int32_t step = 77;
    // The colleague is a temporary and gone at the end of this statement, so his journal line must
    // be delivered although he leaves.
    EXPECT_TRUE(Colleague(served.server).does([] { return ZRTAdd2Journal(step, 0, 0, 0, 0, {}).ok(); }));
    const auto has_come = [] {
        for (std::int32_t number = 1; const auto line = record_by_id<LGLG::Stored>(number); ++number)
            if (line[LGLG::action] == step)
                return true;
        return false;
    };
    EXPECT_TRUE(comes_true(has_come));
}

TEST_F(Network, the_server_outlives_a_client_whose_damaged_company_cannot_be_read)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(TBUT::code, 0, Record<TBUT::Stored>()), 1);
    ASSERT_EQ(add("A"), 1);
    close();
    // The place of a record has the archive's number from bit 48 up and the record's number below,
    // here 1.
    const std::string company = std::to_string((std::int64_t {find_archive(TBUT::code)->number} << 48) + 1);
    execute(connect(path, SQLITE_OPEN_READWRITE).get(),
        ("UPDATE record SET data = x'00' WHERE place = " + company).c_str());
    open();
    Colleague anna(served.server);
    ASSERT_EQ(anna.does([] { return name_of("A"); }), "x");
    {
        // Throws anna out for a moment; what the server meets if she comes back must end her
        // visit, not the server.
        const ClosedDoor meanwhile;
    }
    EXPECT_EQ(ZRTClientNum(), 1);
    EXPECT_EQ(name_of("A"), "x");
}

TEST_F(Network, others_write_while_the_archive_is_copied)
{
    ASSERT_EQ(add("A"), 1);
    Colleague anna(served.server);
    ASSERT_EQ(anna.does([] { return name_of("A"); }), "x");
    const std::string copy = scratch / "Copia.norv";
    int written = 0;
    // Called in the course of the copying. Each call makes anna store another card and waits for
    // her, so a copy that shut out other writers would get stuck or fail here.
    const auto writes
        = [&](int, int) { return anna.does([&] { return add(numbered('C', ++written)).ok(); }); };
    EXPECT_EQ(back_up_archive(copy, writes), 0);
    close();
    EXPECT_TRUE(CompanyFile::is_sound(copy));
    open();
}
