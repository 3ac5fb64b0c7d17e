// An archive that is taken apart, put together and opened again is what it was; a damaged one lacks what
// can't be read, and names it.
#include "database/record_files.h"

#include "database/client.h"
#include "database/company_file.h"
#include "database/record_sum.h"
#include "database/record_volume.h"
#include "kt4/files/replace.h"
#include "kt4/volumes/container_check.h"
#include "kt4/volumes/dictionary.h"
#include "records/CMMN.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/SYST.h"
#include "tests/volumes/judge.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <fstream>
#include <map>
#include <random>
#include <set>
#include <sstream>

using namespace database;

namespace {

using Rows = std::map<std::int64_t, std::string>;

// Found from the place of the running program, not from the working directory: for /build/tests/x
// the seeds lie in /build/share/norvo/seeds. The link /proc/self/exe exists on Linux.
std::string seed(const std::string& name)
{
    const std::filesystem::path tests = std::filesystem::read_symlink("/proc/self/exe").parent_path();
    return tests.parent_path() / "share/norvo/seeds" / (name + ".SOLV");
}

// Keyed by place, which packs three numbers into one: the archive's number from bit 48 up, the
// company from bit 32, the record below. Record 5 of company 2 is number << 48 | 2 << 32 | 5. Two
// archives hold the same records when their maps are equal.
Rows records_in(const std::string& archive)
{
    const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
    Statement read(file.get(), "SELECT place, data FROM record");
    Rows rows;
    for (database::Run run = read.run(); run.next();)
        rows[run.number(0)] = run.text(1);
    return rows;
}

// All that lies beside the records: a number and a text for each.
std::multiset<std::pair<std::string, std::string>> others_in(const std::string& archive)
{
    // A multiset compares without regard to order and still counts duplicates. The identity is
    // left out because an archive put together anew doesn't inherit it, and tallies at 0 so that
    // such a row and a missing one compare alike.
    const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
    std::multiset<std::pair<std::string, std::string>> rows;
    for (const char* question : {"SELECT place || ' ' || owner || ' ' || begin, data FROM area",
             "SELECT 'user ' || user, hash FROM password",
             "SELECT 'setting ' || name, value FROM setting WHERE name != 'identity'",
             "SELECT 'leaving ' || place || ' ' || part || ' ' || card, text FROM leaving",
             "SELECT 'arrived ' || part || ' ' || card, mark FROM arrived",
             "SELECT 'last ' || part, last FROM tally WHERE last > 0"}) {
        Statement read(file.get(), question);
        for (database::Run run = read.run(); run.next();)
            rows.emplace(run.text(0), run.text(1));
    }
    return rows;
}

void run_sql(const std::string& archive, const char* statements)
{
    const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
    execute(file.get(), statements);
}

// Overwrites the first page of that table, or of an index: in a small archive all that it has.
void damage_table(const std::string& archive, const std::string& name)
{
    constexpr std::streamoff page = 8192;
    std::int64_t root = 0;
    {
        const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
        // Moves what is in the write-ahead log into the file itself. Otherwise SQLite could go on
        // reading an intact page from the log after the one in the file is overwritten.
        execute(file.get(), "PRAGMA wal_checkpoint(TRUNCATE)");
        // To SQLite a blob and a text with the same bytes are unequal; the CAST makes the
        // comparison hold whichever way the name is bound.
        Statement read(file.get(), "SELECT rootpage FROM sqlite_schema WHERE name = CAST(? AS TEXT)");
        database::Run run = read.run(name);
        ASSERT_TRUE(run.next()) << name;
        root = run.number(0);
    }
    // SQLite counts pages from 1, so root page 5 begins at 4 * 8192 = 32768. Opening for reading
    // as well keeps the file's content; for writing alone it would be emptied. The connection
    // above is closed by now.
    std::fstream(archive, std::ios::in | std::ios::out | std::ios::binary)
        .seekp((root - 1) * page)
        .write(std::string(page, 'x').data(), page);
}

// Cards that wait until they leave for another installation, and one that has come from there.
void exchange_some(CompanyFile& file)
{
    const OwnedArchive customers = shared_by_all(DBCF::code);
    std::vector<std::byte> text(20'000);  // SQLite takes three pages for it
    // The letter changes every 100 bytes and begins again after z. The last hundred have 199 % 26
    // = 17, the letter r. The test with damaged pages looks for the last long run of r to find the
    // page where this text ends.
    for (std::size_t i = 0; i < text.size(); ++i)
        text[i] = static_cast<std::byte>('a' + i / 100 % 26);
    file.begin();
    file.let_leave(customers, 3, text);
    // An empty text is a case of its own: the card waits to leave but has nothing with it.
    file.let_leave(customers, 4, {});
    file.note_arrived(customers, 2, "F3A9-0017");
    file.commit();
}

class TakenApart : public testing::Test {
protected:
    // The folder is made here for take_apart() to fill. The archive called again is not:
    // make_archive() creates it, and tests that make several delete it in between.
    TakenApart()
    {
        EXPECT_GE(XJStart(), 0);
        std::filesystem::create_directory(folder);
        std::filesystem::copy_file(seed("represented"), archive);
    }

    void ask_for_password() const
    {
        // One password and the setting that has the archive ask for it. The tests that follow
        // damage the one, the other or both, and look at which of them the new archive still has.
        CompanyFile file(archive);
        file.begin();
        file.store_password(1, "$argon2id$v=19$m=65536,t=2,p=1$c2FsdA$aGFzaA");
        file.store_setting("passwords", 1);
        file.commit();
    }

    // Declared before the paths, which are built from it as the members are initialised in this
    // order.
    Scratch scratch;
    std::string archive = scratch / "EMILIA.SOLV";
    std::string folder = scratch / "EMILIA_exp";
    std::string again = scratch / "again.SOLV";
};

}

TEST_F(TakenApart, comes_together_again)
{
    {
        // A second company with cards and balances of its own, and a hole where a customer was.
        CompanyFile file(archive);
        const OwnedArchive customers = shared_by_all(DBCF::code);
        file.begin();
        // The first three customers by id. The second is copied and then removed, which leaves the
        // hole, and its copy becomes record 1 in a list that belongs to company 37 alone.
        const auto ids = file.entries_after(customers, by_id, before({}), 3);
        auto card = file.listed_record(customers, ids[1].id);
        file.remove(customers, {&ids[1].id, 1});
        const OwnedArchive others {find_archive(DBCF::code), 37, 37};
        EXPECT_EQ(file.add(others, 0, card), 1);
        // The same shared customers as company 37 sees them: the record is common but the areas
        // are the company's own. A 7 at the start of each area makes them differ from those of the
        // first company, so a mix-up would show.
        OwnedArchive seen_from_there = customers;
        seen_from_there.company = 37;
        card = file.listed_record(seen_from_there, ids[0].id);
        auto changed = card;
        for (const Area& area : customers.archive->areas)
            changed[area.begin] = std::byte {7};
        file.rewrite(seen_from_there, ids[0].id, card, changed);
        file.store_password(2, "$argon2id$v=19$m=65536,t=2,p=1$c2FsdA$aGFzaA");
        file.store_setting("passwords", 1);
        file.commit();
        // It begins and commits a transaction of its own, so the one above has to be finished.
        exchange_some(file);
    }
    const Rows records = records_in(archive);
    const auto others = others_in(archive);
    Move apart;
    ASSERT_EQ(take_apart(archive, folder, apart), 0);
    EXPECT_TRUE(apart.left.empty());
    EXPECT_TRUE(holds_record_files(folder));
    // Company numbers are written in the file names with 36 digits, 0 to 9 and A to Z: 37 is 1 *
    // 36 + 1 and becomes 011.
    EXPECT_TRUE(std::filesystem::exists(folder + "/hopl011.DBCF"));  // after 00Z comes 010
    for (const VolumeKind kind : {VolumeKind::container, VolumeKind::folder}) {
        const std::string volume = scratch / (kind == VolumeKind::container ? "one.NORV" : "many");
        Move together;
        ASSERT_EQ(put_together(folder, volume, kind, together), 0);
        EXPECT_TRUE(together.left.empty());
        EXPECT_TRUE(holds_record_files(volume));
        // The judge is a check apart from the code under test; an empty answer means that it has
        // no complaint.
        EXPECT_EQ(judge("check " + volume), "");
        Move back;
        ASSERT_EQ(make_archive(volume, again, back), 0);
        ASSERT_EQ(back.left.size(), 1);  // the seed counts one company
        EXPECT_EQ(back.left[0].archive, CMMN::code);
        Rows found = records_in(again);
        // The one CMMN record is rewritten on the way, as the report says. Its original is put in
        // its place, so that all other records can be compared exactly.
        const std::int64_t common = std::int64_t {find_archive(CMMN::code)->number} << 48 | 1;
        found[common] = records.at(common);
        EXPECT_TRUE(found == records);
        EXPECT_EQ(others_in(again), others);
        std::filesystem::remove(again);
    }
}

TEST_F(TakenApart, makes_an_archive_of_its_own)
{
    CompanyFile(archive).give_identity();
    const std::int64_t origin = CompanyFile(archive).identity();
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(make_archive(folder, again, move), 0);
    // The new archive starts with no identity and keeps the old number as its origin.
    EXPECT_EQ(CompanyFile(again).identity(), 0) << "backups of both would replace each other";
    EXPECT_EQ(CompanyFile(again).setting("origin"), origin) << "else it exchanges no more files";
}

TEST_F(TakenApart, without_our_own_files_loses_the_passwords_alone)
{
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    std::filesystem::remove(folder + "/hopl.PASS");
    // This result isn't a failure: the archive is made with all its records and only says that the
    // passwords are missing.
    EXPECT_EQ(make_archive(folder, again, move), without_passwords);
    EXPECT_EQ(records_in(again).size(), records_in(archive).size());
}

TEST_F(TakenApart, names_the_articles_whose_stock_is_lost)
{
    constexpr std::size_t page = 8192;
    std::vector<std::byte> content;
    ASSERT_GE(read_file(archive, content), 0);
    const std::vector<std::byte> whole = content;
    const std::string_view bytes(reinterpret_cast<const char*>(whole.data()), whole.size());
    std::set<std::int64_t> with_areas;
    {
        const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
        Statement read(file.get(), "SELECT place, data FROM area");
        for (database::Run run = read.run(); run.next();) {
            with_areas.insert(run.number(0));
            // The areas are looked up in the untouched bytes, because pages already overwritten in
            // the other copy would no longer match. Dividing and multiplying rounds down to the
            // start of the page: offset 20000 gives 2 * 8192 = 16384.
            ASSERT_NE(bytes.find(run.text(1)), bytes.npos);
            std::fill_n(&content[bytes.find(run.text(1)) / page * page], page, std::byte {'x'});
        }
    }
    // Without several such records the comparison below would prove little.
    ASSERT_GT(with_areas.size(), 2);
    ASSERT_GE(replace_file(archive, content), 0);
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    std::set<std::int64_t> told;
    for (const LeftBehind& one : move.left) {
        EXPECT_EQ(one.lost, Lost::stock_and_balances);
        // Builds the place of the record from the report, in the form that the area table uses.
        // The set must match exactly: no loss goes unnamed and nothing is named that was kept.
        told.insert(first_place(*find_archive(one.archive), one.company) | one.record);
    }
    EXPECT_EQ(told, with_areas);
    ASSERT_GE(make_archive(folder, again, move), 0);
    // The areas are gone, the records that they belonged to are all still there.
    EXPECT_EQ(records_in(again).size(), records_in(archive).size());
}

TEST_F(TakenApart, says_that_damaged_passwords_are_gone)
{
    ask_for_password();
    damage_table(archive, "password");
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(move.left.size(), 1);
    EXPECT_EQ(move.left[0].archive, beside::password);
    // With the hashes gone the setting must be cleared too, as the next check shows.
    ASSERT_EQ(make_archive(folder, again, move), without_passwords);
    EXPECT_EQ(CompanyFile(again).setting("passwords"), 0);  // nobody is asked for one that he doesn't have
}

TEST_F(TakenApart, says_that_passwords_are_gone_with_the_beginning_of_the_archive)
{
    ask_for_password();
    damage_table(archive, "password");
    damage_table(archive, "setting");
    // The first page comes last. It holds SQLite's header and the start of the schema, which
    // damage_table() reads to find the other two tables.
    std::fstream(archive, std::ios::in | std::ios::out | std::ios::binary)
        .write(std::string(8192, 'x').data(), 8192);
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    // Exactly one report, although both the table and the setting that speaks of it are
    // unreadable.
    EXPECT_EQ(std::ranges::count(move.left, beside::password, &LeftBehind::archive), 1);
    EXPECT_EQ(make_archive(folder, again, move), without_passwords);
}

TEST_F(TakenApart, without_its_settings_still_asks_for_passwords)
{
    ask_for_password();
    damage_table(archive, "setting");
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(make_archive(folder, again, move), 0);
    // The hash has survived, and that is enough for the setting to be there again. Otherwise the
    // archive would open to everybody after losing one page.
    EXPECT_EQ(CompanyFile(again).setting("passwords"), 1);
}

TEST_F(TakenApart, opens_without_the_records_that_all_need)
{
    const auto status_in = [](const std::string& path) {
        return CompanyFile(path).record(shared_by_all(SYST::code), 1).value();
    };
    // Read before the damage, since afterwards this record can't be read.
    const std::vector<std::byte> before = status_in(archive);
    for (const Code lost : {CMMN::code, SYST::code, id("TBXF"), id("TBPU")}) {
        const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
        // SQLite counts characters and bytes from 1, so this drops the first byte of each record
        // and leaves it too short. The shift by 48 picks all records of one archive, whatever
        // their company.
        Statement damage(file.get(), "UPDATE record SET data = substr(data, 2) WHERE place >> 48 = ?");
        damage(std::int64_t {find_archive(lost)->number});
    }
    Move apart;
    ASSERT_EQ(take_apart(archive, folder, apart), 0);
    Move back {.preset = seed("preset")};
    ASSERT_GE(make_archive(folder, again, back), 0);
    // All four are replaced by new records and reported as such. The status record must
    // nevertheless come out with the same last entry and VAT year as before.
    EXPECT_EQ(std::ranges::count(back.left, Lost::all_but_new, &LeftBehind::lost), 4);
    const std::vector<std::byte> after = status_in(again);
    EXPECT_EQ(RecordView<SYST::Stored>(after)[SYST::last_entry],
        RecordView<SYST::Stored>(before)[SYST::last_entry]);
    EXPECT_EQ(
        RecordView<SYST::Stored>(after)[SYST::vat_year], RecordView<SYST::Stored>(before)[SYST::vat_year]);
    CompanyFile file(again);
    EXPECT_TRUE(file.record(shared_by_all(CMMN::code), 1));
    EXPECT_TRUE(file.any_record(shared_by_all(id("TBPU")), [](ConstBytes) { return true; }));
}

// Where several pages in a row are damaged, keys go with their records.
TEST_F(TakenApart, tells_of_records_that_nothing_names_and_opens_all_the_same)
{
    // Records and keys are both deleted, so no key is left that could name what is missing. The
    // report can then say only that some are lost, once for each of the two tables.
    const Archive* const lost[] = {find_archive(id("TBMA")), find_archive(id("TBUT"))};
    for (const Archive* const table : lost) {
        const Connection file = connect(archive, SQLITE_OPEN_READWRITE);
        Statement records(file.get(), "DELETE FROM record WHERE place >> 48 = ?");
        records(std::int64_t {table->number});
        Statement keys(file.get(), "DELETE FROM entry WHERE part >> ? = ?");
        keys(std::int64_t {archive_shift}, std::int64_t {table->number});
    }
    Move apart;
    ASSERT_EQ(take_apart(archive, folder, apart), 0);
    EXPECT_EQ(std::ranges::count(apart.left, Lost::some, &LeftBehind::lost), 2);
    Move back {.preset = seed("preset")};
    ASSERT_GE(make_archive(folder, again, back), 0);
    CompanyFile file(again);
    // With the preset each of the two tables has a record again, the first in the list of company
    // 1 and the second in the one shared by all.
    EXPECT_EQ(file.count({lost[0], 1, 1}), 1);
    EXPECT_EQ(file.count({lost[1], 0}), 1);
}

// Each page of the file in turn, or at least some of every kind: only what lies on it is lost, and it is
// named.
TEST_F(TakenApart, an_archive_with_a_damaged_page_gives_all_that_lies_on_the_others)
{
    constexpr std::size_t page = 8192;
    {
        CompanyFile file(archive);
        exchange_some(file);
    }
    run_sql(archive, "VACUUM; PRAGMA wal_checkpoint(TRUNCATE)");  // no remains of other records
    const Rows records = records_in(archive);
    const auto others = others_in(archive);
    std::vector<std::byte> whole;
    ASSERT_GE(read_file(archive, whole), 0);
    const std::string_view bytes(reinterpret_cast<const char*>(whole.data()), whole.size());
    std::map<std::size_t, std::set<std::int64_t>> on_page;  // no record is so long that it takes two
    for (const auto& [place, data] : records) {
        // The second search starts one byte after the first hit. If a record's bytes stood twice,
        // the page noted for it might be the wrong one.
        ASSERT_EQ(bytes.find(data, bytes.find(data) + 1), bytes.npos) << "only one record has these bytes";
        on_page[bytes.find(data) / page].insert(place);
    }
    // Of a text that takes several pages the last one names no other: nothing tells that it is damaged.
    const std::size_t end_of_text = bytes.rfind(std::string(90, 'r')) / page;
    std::mt19937 random {5};
    int with_losses = 0;
    // The first 20 pages are each tried, then steps of 1 to 30 pages, from a fixed seed, so that a
    // failure can be repeated.
    for (std::size_t which = 0; which < whole.size() / page; which += which < 20 ? 1 : 1 + random() % 30) {
        SCOPED_TRACE(which);
        const std::string damaged = scratch / "damaged.SOLV";
        std::vector<std::byte> hurt = whole;
        std::fill_n(&hurt[which * page], page, std::byte {'x'});
        ASSERT_GE(replace_file(damaged, hurt), 0);
        // Files left from the page before would otherwise be read as if they had come out of this
        // one.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        Move move;
        ASSERT_EQ(take_apart(damaged, folder, move), 0);
        std::set<std::int64_t> told;
        bool others_told = false;
        // A report of a wholly lost record in a known archive gives a place. Anything else
        // concerns what lies beside the records, or a part of one, and is only noted.
        for (const LeftBehind& one : move.left)
            if (one.lost == Lost::all && find_archive(one.archive))
                told.insert(first_place(*find_archive(one.archive), one.company) | one.record);
            else
                others_told = true;
        // The records told as lost are exactly those that lay on this page. Where none did, the
        // map supplies an empty set.
        EXPECT_EQ(told, on_page[which]);
        with_losses += !told.empty();
        Move back;
        ASSERT_GE(make_archive(folder, again, back), 0);
        Rows expected = records;
        std::erase_if(expected, [&](const auto& record) { return told.contains(record.first); });
        EXPECT_TRUE(records_in(again) == expected);
        // What lies beside the records may differ only if something was said about it. The page
        // with the end of the long text is exempt, as its damage can't be noticed.
        EXPECT_TRUE(others_told || which == end_of_text || others_in(again) == others);
        std::filesystem::remove(again);
    }
    // Proves that the pages tried did include some with records on them.
    EXPECT_GT(with_losses, 2);
}

TEST_F(TakenApart, no_archive_at_all_is_refused)
{
    ASSERT_GE(replace_file(archive, std::vector<std::byte>(50'000, std::byte {13})), 0);
    Move move;
    EXPECT_EQ(take_apart(archive, folder, move), code::not_an_archive);
}

// A folder that other programs and disks have had in their hands.
TEST_F(TakenApart, a_damaged_file_in_the_folder_takes_no_other_along)
{
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    const Rows records = records_in(archive);
    const auto spoil = [&](const std::string& name) {
        // Overwrites the first 60 bytes and keeps the rest; opening for reading as well prevents
        // the file from being emptied.
        std::fstream(folder + '/' + name, std::ios::in | std::ios::out | std::ios::binary)
            .write(std::string(60, 'x').data(), 60);
    };
    spoil("DShopl.vdic");  // ours, and so known
    ASSERT_EQ(make_archive(folder, again, move), 0);
    EXPECT_TRUE(move.left.empty());
    EXPECT_TRUE(records_in(again) == records);
    std::filesystem::remove(again);
    // With its beginning gone the whole customer file is unreadable: one report for it, and all
    // other records intact.
    spoil("hopl.DBCF");
    Rows expected = records;
    std::erase_if(
        expected, [](const auto& record) { return record.first >> 48 == find_archive(DBCF::code)->number; });
    // Once straight from the folder and once through a container made from it. The loss must be
    // the same and must not grow on the way.
    for (const std::string& from : {folder, scratch / "one.NORV"}) {
        Move back;
        if (from != folder) {
            ASSERT_EQ(put_together(folder, from, VolumeKind::container, back), 0);
        }
        ASSERT_EQ(make_archive(from, again, back), 0);
        ASSERT_EQ(back.left.size(), 1);
        EXPECT_EQ(back.left[0].archive, DBCF::code);
        EXPECT_TRUE(records_in(again) == expected);
        std::filesystem::remove(again);
    }
}

TEST_F(TakenApart, whatever_lies_in_the_folder_does_no_harm)
{
    Move whole;
    ASSERT_EQ(take_apart(archive, folder, whole), 0);
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        names.push_back(file.path());
    // A directory is listed in no fixed order. Sorted names let the fixed seed hit the same files
    // in each run.
    std::ranges::sort(names);
    std::mt19937 random {29};
    const std::string damaged = scratch / "damaged";
    int made = 0;
    for (int round = 0; round < 12; ++round) {
        SCOPED_TRACE(round);
        std::filesystem::remove_all(damaged);
        std::filesystem::copy(folder, damaged);
        for (int blow = 0; blow < 30; ++blow) {
            const std::string& name = names[random() % names.size()];
            const std::string path = damaged + name.substr(folder.size());
            std::vector<std::byte> content;
            ASSERT_GE(read_file(path, content), 0);
            // Cutting can leave a file empty, and the remainder by its size below would then
            // divide by zero.
            if (content.empty())
                continue;
            // About half of the blows fall within the first 64 bytes, where a file describes
            // itself, the others anywhere. Every tenth blow also cuts the file to a random shorter
            // length.
            content[random() % (random() % 2 ? std::min<std::size_t>(content.size(), 64) : content.size())]
                = static_cast<std::byte>(random());
            if (blow % 10 == 9)
                content.resize(random() % content.size());
            ASSERT_GE(replace_file(path, content), 0);
        }
        Move move;
        // The result may be a refusal; what matters is that the call comes back. The count at the
        // end makes sure that some rounds got past the first checks.
        made += make_archive(damaged, again, move).ok();
        std::filesystem::remove(again);
        Move together;
        ignore(put_together(damaged, scratch / "damaged.NORV", VolumeKind::container, together),
            "it may be refused");
        std::filesystem::remove(scratch / "damaged.NORV");
    }
    EXPECT_GT(made, 2);
}

TEST_F(TakenApart, a_damaged_container_gives_all_that_can_be_read)
{
    constexpr std::streamoff block = 1024;
    const std::string whole = scratch / "one.NORV";
    const std::string damaged = scratch / "damaged.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, whole, VolumeKind::container, move), 0);
    const Rows records = records_in(archive);
    const auto blocks = static_cast<std::streamoff>(std::filesystem::file_size(whole)) / block;
    std::mt19937 random {9};
    int with_losses = 0;
    for (int i = 0; i < 20; ++i) {
        // Leaves out blocks 0 and 1, which have cases of their own in a later test: the result
        // runs from 2 to the last block.
        const std::streamoff which = 2 + static_cast<std::streamoff>(random() % (blocks - 2));
        SCOPED_TRACE(which);
        std::filesystem::copy_file(whole, damaged, std::filesystem::copy_options::overwrite_existing);
        std::fstream(damaged, std::ios::in | std::ios::out | std::ios::binary)
            .seekp(which * block)
            .write(std::string(block, 'x').data(), block);
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        Move apart;
        ASSERT_EQ(take_apart(damaged, folder, apart), 0);
        std::set<std::int64_t> lost;
        for (const LeftBehind& one : apart.left)
            if (one.lost == Lost::all && find_archive(one.archive))
                lost.insert(first_place(*find_archive(one.archive), one.company) | one.record);
        // One block of 1024 bytes must not cost a whole table.
        EXPECT_LT(lost.size(), 100);
        // The counter rises only in rounds with losses, and the judge looks at the folder in the
        // first two of them.
        if (!lost.empty() && ++with_losses < 3) {
            EXPECT_EQ(judge("check " + folder), "");
        }
        Move back;
        ASSERT_GE(make_archive(folder, again, back), 0);
        const Rows found = records_in(again);
        for (const auto& [place, data] : records) {
            // Works both ways: a record that is absent must have been reported, and a reported one
            // must be absent.
            EXPECT_EQ(found.contains(place), !lost.contains(place)) << place;
            EXPECT_TRUE(!found.contains(place) || found.at(place) == data) << place;
        }
        std::filesystem::remove(again);
        Move opened;  // the container itself gives the same
        ASSERT_GE(make_archive(damaged, again, opened), 0);
        EXPECT_TRUE(records_in(again) == found);
        std::filesystem::remove(again);
    }
    EXPECT_GT(with_losses, 2);
}

// A bad page of the disk takes four blocks: those here have the beginning, or a small table as a whole.
TEST_F(TakenApart, a_container_with_a_bad_page_gives_what_lies_on_the_others)
{
    constexpr std::int32_t page = 4096;
    const std::string container = scratch / "one.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, container, VolumeKind::container, move), 0);
    const Rows records = records_in(archive);
    std::vector<std::byte> whole;
    ASSERT_GE(read_file(container, whole), 0);
    // Page 0 with the container's beginning is always tried. The loop adds the pages of those
    // files whose chunk and data blocks all lie on one page, so that a single bad page takes the
    // whole table.
    std::set<std::int32_t> pages {0};
    XJContainer open;
    std::vector<XJDirEntry> files;
    ASSERT_EQ(XJOpen(open, container, cluster_flag::read_only), 0);
    ASSERT_EQ(find_files(open, files), 0);
    for (const XJDirEntry& file : files) {
        // Positions are in bytes, so dividing by 4096 gives the page. The chunk counts along with
        // the data, as losing either can matter.
        std::set<std::int32_t> of_file {file.chunk / page};
        XJCheckReport report;
        const auto visit = [&](const XJCheckReport& block) {
            of_file.insert(block.block / page);
            return false;
        };
        ASSERT_EQ(XJCheckFileDataByRoot(open, file.info.data_root, AfterFault::stop, report, visit), 0);
        if (of_file.size() == 1)
            pages.merge(of_file);
    }
    ASSERT_EQ(XJClose(open), 0);
    EXPECT_GT(pages.size(), 5);
    for (const std::int32_t which : pages) {
        SCOPED_TRACE(which);
        std::vector<std::byte> hurt = whole;
        std::fill_n(hurt.begin() + which * page, page, std::byte {'x'});
        ASSERT_GE(replace_file(container, hurt), 0);
        Move back;
        ASSERT_GE(make_archive(container, again, back), 0);
        const Rows found = records_in(again);
        int lost = 0;
        // A report with record 0 speaks of a whole table in one company, so only the upper 32 bits
        // of the place are compared. One with a number must match the place exactly. Each record
        // is either reported or there with its old content.
        for (const auto& [place, data] : records) {
            const bool is_told = std::ranges::any_of(back.left, [&](const LeftBehind& one) {
                const Archive* const table = find_archive(one.archive);
                const std::int64_t told = table ? first_place(*table, one.company) : 0;
                return one.record == 0 ? told >> 32 == place >> 32 : (told | one.record) == place;
            });
            lost += !found.contains(place);
            EXPECT_TRUE(is_told || (found.contains(place) && found.at(place) == data)) << std::hex << place;
        }
        EXPECT_LT(lost, 30);
        std::filesystem::remove(again);
    }
}

TEST_F(TakenApart, a_container_that_somebody_writes_is_one_all_the_same)
{
    const std::string container = scratch / "one.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, container, VolumeKind::container, move), 0);
    XJContainer open;
    // Opened for writing and kept open to the end of the test. The container must still be
    // recognised for what it is, and opening it as an archive must fail for the reason that it is
    // in use.
    ASSERT_EQ(XJOpen(open, container, 0), 0);
    EXPECT_TRUE(holds_record_files(container));
    EXPECT_EQ(make_archive(container, again, move), file_error::open_for_writing);
    // An archive of our own isn't mistaken for a set of record files.
    EXPECT_FALSE(holds_record_files(archive));
}

// One block of each kind that leads to the records: none of them holds any. The directory of this one has a
// single block; without it two tables look like others that the firm doesn't have, and all four are named.
TEST_F(TakenApart, a_container_that_lost_its_way_to_the_records_gives_them)
{
    constexpr std::size_t block = 1024;
    const std::string container = scratch / "one.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, container, VolumeKind::container, move), 0);
    std::vector<std::byte> whole;
    ASSERT_GE(read_file(container, whole), 0);
    XJContainer open;
    XJDirEntry customers;
    BTIndexRecord directory;
    // The positions are read while the container is whole, and it is closed before the damaged
    // copies take its place.
    ASSERT_EQ(XJOpen(open, container, cluster_flag::read_only), 0);
    ASSERT_EQ(XJFileInfo(open, "hopl.DBCF", customers), 0);
    ASSERT_EQ(BTIndexInfo(open.directory, directory), 0);
    ASSERT_EQ(XJClose(open), 0);
    // Each case wipes one block at the given byte and allows that many tables to be named. Only
    // the loss of the directory's names may cost any; in the other cases the records have to be
    // found without the usual way.
    const struct {
        const char* what;
        std::int32_t at;
        std::size_t tables_named;
    } cases[] = {{"the first one", 0, 0}, {"the directory's chunk", block, 0},
        {"the directory's names", directory.root, 4}, {"a table's chunk", customers.chunk, 0},
        {"the way to its data", customers.info.data_root, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<std::byte> hurt = whole;
        std::fill_n(&hurt[c.at], block, std::byte {'x'});
        ASSERT_GE(replace_file(container, hurt), 0);
        Move back;
        ASSERT_GE(make_archive(container, again, back), 0);
        EXPECT_LE(back.left.size(), c.tables_named);
        Rows expected = records_in(archive);
        for (const LeftBehind& one : back.left) {
            // Losses here are whole tables, without a record number. All that shares the upper
            // half of the place with one of them is taken from the expected rows, and the rest
            // must match exactly.
            EXPECT_EQ(one.record, 0);
            const std::int64_t lost = first_place(*find_archive(one.archive), one.company);
            std::erase_if(expected, [&](const auto& row) { return row.first >> 32 == lost >> 32; });
        }
        EXPECT_TRUE(records_in(again) == expected);
        std::filesystem::remove(again);
    }
}

TEST_F(TakenApart, a_container_shows_one_way_through_all_its_files)
{
    const std::string container = scratch / "one.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, container, VolumeKind::container, move), 0);
    std::int64_t before = 0;
    std::int64_t all = 0;
    // The amount done must not fall back when the next file begins, and at the end it must equal
    // the total. Returning false lets the work go on.
    move.progress = [&](std::int64_t done, std::int64_t of) {
        EXPECT_GE(done, before);
        before = done;
        all = of;
        return false;
    };
    std::filesystem::create_directory(scratch / "apart");
    ASSERT_EQ(take_apart(container, scratch / "apart", move), 0);
    EXPECT_GT(all, 100'000);
    EXPECT_EQ(before, all);
}

TEST_F(TakenApart, a_container_with_a_damaged_dictionary_gives_all)
{
    const std::string container = scratch / "one.NORV";
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(put_together(folder, container, VolumeKind::container, move), 0);
    std::vector<std::byte> content;
    ASSERT_GE(read_file(container, content), 0);
    constexpr std::size_t block = 1024;
    const std::string_view bytes(reinterpret_cast<const char*>(content.data()), content.size());
    // Looks for the description of the customer table in the raw bytes and wipes the block around
    // it.
    const std::size_t described = bytes.find("*.DBCF");
    ASSERT_NE(described, bytes.npos);
    std::fill_n(&content[described / block * block], block, std::byte {'x'});
    ASSERT_GE(replace_file(container, content), 0);
    for (const bool by_folder : {true, false}) {
        const std::string apart = scratch / "apart";
        // In the second round the folder is already there, which create_directory() doesn't treat
        // as an error.
        std::filesystem::create_directory(apart);
        ASSERT_EQ(take_apart(container, apart, move), 0);
        ASSERT_EQ(make_archive(by_folder ? apart : container, again, move), 0);
        EXPECT_TRUE(records_in(again) == records_in(archive));
        std::filesystem::remove(again);
    }
    EXPECT_TRUE(move.left.empty());
}

// Places count from 1: the list holds the first cards by id, as many as the place says, and the
// last of them is the one wanted. For place 2 that is the second card.
template <class Of> std::int32_t card_at(CompanyFile& file, int place)
{
    return file.entries_after(shared_by_all(Of::code), by_id, before({}), place).back().id;
}

// The file wants the record as it was along with the new one, so a copy is kept before the field
// is set. The caller begins and commits the transaction.
template <class Of> void change(CompanyFile& file, int place, const TypedField<Of, int>& field, int value)
{
    const auto was = file.listed_record(shared_by_all(Of::code), card_at<Of>(file, place));
    auto card = was;
    RecordRef<Of>(std::span(card)).set(field, value);
    file.rewrite(shared_by_all(Of::code), card_at<Of>(file, place), was, card);
}

// Opens the archive anew, so it sees what was really written.
template <class Of> int value_of(const std::string& archive, int place, const TypedField<Of, int>& field)
{
    CompanyFile file(archive);
    const auto card = file.listed_record(shared_by_all(Of::code), card_at<Of>(file, place));
    return RecordView<Of>(card)[field];
}

// Places 160 and 161, 2 and 82, 29 and 62 are Norway, Germany and Croatia there and here.
TEST_F(TakenApart, an_earlier_archive_keeps_the_nations_that_its_own_lists_number)
{
    {
        CompanyFile file(archive);
        file.begin();
        change(file, 1, DBCF::CFNA, 160);
        change(file, 1, DBMG::origin_country, 2);
        change(file, 2, DBMG::origin_country, 29);
        file.commit();
    }
    Move move;
    ASSERT_EQ(take_apart(archive, folder, move), 0);
    ASSERT_EQ(make_archive(folder, again, move), 0);
    // The folder still carries the entry that tells whose list of nations the numbers follow, so
    // they stay untouched.
    EXPECT_EQ(value_of(again, 1, DBCF::CFNA), 160);
    EXPECT_EQ(value_of(again, 1, DBMG::origin_country), 2);

    {
        // Without that entry the folder counts as one from an earlier archive, and the numbers are
        // translated: 160 to 161, 2 to 82 and 29 to 62. The store has to be closed before the
        // folder is read again.
        DBDictionary dictionary;
        ASSERT_EQ(DBOpenDic(dictionary, nullptr, folder + "/DShopl.vdic", nullptr,
                      store_flag::write | store_flag::swapped),
            0);
        ASSERT_EQ(SRDeleteResource(dictionary.store, id("fdic"), beside::setting), 0);
        ASSERT_EQ(SRCloseResFile(dictionary.store), 0);
    }
    std::filesystem::remove(again);
    ASSERT_EQ(make_archive(folder, again, move), 0);
    EXPECT_EQ(value_of(again, 1, DBCF::CFNA), 161);
    EXPECT_EQ(value_of(again, 1, DBMG::origin_country), 82);
    EXPECT_EQ(value_of(again, 2, DBMG::origin_country), 62);
}

TEST_F(TakenApart, an_earlier_archive_opens_and_a_forged_one_does_no_harm)
{
    const std::string whole = scratch / "one.NORV";
    const std::string forged = scratch / "forged.NORV";
    ASSERT_EQ(judge("sample " + whole), "");
    Move sound;
    ASSERT_EQ(make_archive(whole, again, sound), without_passwords);
    const std::string listed = judge("records " + whole);
    const Rows found = records_in(again);
    // The judge lists one record on each line, so the number of line ends is the number of records
    // to be found.
    EXPECT_EQ(std::ssize(found), std::ranges::count(listed, '\n'));
    std::istringstream lines(listed);
    int turned = 0;
    for (std::string line; std::getline(lines, line);) {
        constexpr std::string_view file = "hopl002.DBCF\t";  // there numbers lie the other way round
        const std::size_t number = line.find("\"numb\": ");
        if (!line.starts_with(file) || number == line.npos)
            continue;
        // The record's number follows the tab, and std::stoi stops at the first character that
        // isn't a digit. With the archive's number and company 2 it gives the place in the new
        // archive.
        const std::int64_t place = std::int64_t {find_archive(DBCF::code)->number} << 48 | 2LL << 32
            | std::stoi(line.substr(file.size()));
        ASSERT_TRUE(found.contains(place)) << line;
        // The number lies at byte 32 and is read with the low byte first, so it agrees with the
        // judge only if its bytes were turned on the way. The 8 skips the key, its quotes, the
        // colon and the space.
        EXPECT_EQ(load_little<std::int32_t>(found.at(place).data() + 32), std::stoi(line.substr(number + 8)))
            << line;
        ++turned;
    }
    // Guards against a filter that silently skips all lines.
    EXPECT_GT(turned, 100);
    std::vector<std::byte> content;
    ASSERT_GE(read_file(whole, content), 0);
    std::mt19937 random {13};
    for (int i = 0; i < 15; ++i) {
        SCOPED_TRACE(i);
        std::vector<std::byte> changed = content;
        // Round i changes i + 1 bytes, each in a random block of 1024. Those with an even j fall
        // within its first 80 bytes, the others anywhere in it.
        for (int j = 0; j < 1 + i % 20; ++j)  // most of them where lengths and addresses stand
            changed[random() % changed.size() / 1024 * 1024 + random() % (j % 2 ? 1024 : 80)]
                = static_cast<std::byte>(random());
        std::ofstream(forged, std::ios::binary)
            .write(reinterpret_cast<const char*>(changed.data()), std::ssize(changed));
        std::filesystem::remove_all(folder);
        std::filesystem::create_directory(folder);
        Move move;
        // A forged container may be refused at either step. Where it can be taken apart, the
        // folder is tried as well; the container itself is tried in each round.
        if (take_apart(forged, folder, move).ok())
            ignore(make_archive(folder, again, move), "it may be refused");
        ignore(make_archive(forged, again, move), "it may be refused");
    }
}
