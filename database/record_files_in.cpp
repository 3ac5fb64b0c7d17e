// Record files into a container, and into an archive.
#include "database/aside.h"
#include "database/engine.h"
#include "database/open_volume.h"
#include "database/program.h"
#include "database/renewed_records.h"
#include "kt4/files/replace.h"
#include "records/DBCF.h"
#include "records/DBDI.h"
#include "records/DBMG.h"
#include "records/TBPU.h"
#include "records/TBUT.h"
#include "rules/nations.h"
#include "rules/tax_data.h"

#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <map>

namespace database {

namespace fs = std::filesystem;

// ---- From a folder into a container

// Answers how many slots there were.
static std::int32_t implode_db(
    OpenVolume& from, const DBDictionary& to, Code code, std::int32_t company, Move& move, Way& way)
{
    const std::string new_name = home_name(common_name, company);
    const auto tell = [&](std::int32_t number, std::int32_t reason) {
        move.left.push_back({code, company, number, reason});
    };
    // The source is opened before anything is made in the container, so a table that doesn't open
    // leaves no empty copy there and counts as 0 slots.
    DBRecordFile old;
    DBRecordFile copy;
    if (!from.open(old, code, company, move))
        return 0;
    expect(DSCreate(to, code, new_name, id("NORS"), id("VDTA")));
    expect(DSOpen(copy, to, code, new_name, file_mode::read_write));
    std::int32_t live = 0;
    each_slot(old, code, way, [&](std::int32_t number, ConstBytes record, Result read) {
        if (!read.ok())
            tell(number, read);
        if (!record.empty()) {
            ++live;
            if (const Result put = DSPutRecord(copy, number, record); !put.ok()) {
                tell(number, put);
                // At most 32 bytes are kept; a record of 20 gives 20. They go to the entry that
                // tell has just added, so nothing else may be added to move.left in between.
                const ConstBytes beginning = record.first(std::min<std::size_t>(record.size(), 32));
                move.left.back().beginning.assign(beginning.begin(), beginning.end());
            }
            return;
        }
        // An empty slot is filled with zeros and then deleted, so its number stays used. If slots
        // 1 and 3 hold records, 2 is made and deleted between them. In a table without tags the
        // deletion is skipped and the zeros stay.
        const std::vector<std::byte> nothing(static_cast<std::size_t>(copy.entry.length));
        expect(DBPutRecord(copy, number, nothing));
        if (copy.entry.has_tags)
            expect(DBDelRecord(copy, number));
    });
    // Indexes count from 1, and the number takes the place of a code in DSGetInfo. With 10 filled
    // slots and 9 entries in an index, the table is told once for that index, under the number 0.
    for (int index = 1; index <= copy.entry.indexes; ++index) {
        DSInfo info;
        expect(DSGetInfo(copy, info, static_cast<Code>(index)));
        if (info.entries < live)
            tell(0, volume_error::damaged);
    }
    const std::int32_t slots = DBNumOfExistingRecords(copy);
    expect(DSClose(copy));
    expect(DBCloseFile(old));
    return slots;
}

Result put_together(const std::string& folder, const std::string& path, VolumeKind kind, Move& move)
{
    return answered([&] {
        OpenVolume from(folder, cluster_flag::read_only);
        expect(GFACreateSubVolume(path, kind, id("NORS"), id("NORV")));
        GFASubVolume volume;
        expect(GFAOpenSubVolume(volume, path, cluster_flag::sync_by_call));
        const std::string dictionary_file = dictionary_name(common_name);
        expect(GFACopyFileToSubVol(&volume, dictionary_file, folder + '/' + dictionary_name(from.common), 1,
            id("DICT"), GFASubVolumeIsXJ(volume) ? copy_flag::create : 0));
        DBDictionary dictionary;
        expect(
            DBOpenDic(dictionary, &volume, dictionary_file, &volume, store_flag::read | store_flag::swapped));
        expect(DSStart());
        constexpr std::int64_t most_in_memory = 50'000;  // records; each writing waits for the disk
        std::int64_t in_memory = 0;
        const Tables tables = from.tables();
        Way way(move, from.slots(tables));
        for (const auto& [company, codes] : tables)
            for (const Code code : codes) {
                // Whole tables are counted, by their slots: after 30,000 and 25,000 the sum is
                // 55,000, the container is flushed and the count starts again at 0. A single table
                // of 200,000 is written whole before its flush.
                in_memory += implode_db(from, dictionary, code, company, move, way);
                if (in_memory > most_in_memory && GFASubVolumeIsXJ(volume)) {
                    expect(GFAFlushSubVolume(volume));
                    in_memory = 0;
                }
            }
        expect(DSEnd());
        expect(GFACloseSubVolume(volume));
        return check_volume(path, move);
    });
}

// ---- From record files to an archive

namespace {

// The constructor begins a transaction, take is called for one file after the other, and finish,
// once at the end, stores what had to be gathered and commits. If finish isn't reached, SQLite
// rolls everything back when the connection closes.
class NewArchive {
public:
    NewArchive(const std::string& path, const DBDictionary& dictionary, Move& move, std::int64_t records)
        : connection(connect(path, SQLITE_OPEN_READWRITE))
        , is_earlier(std::ranges::count(record_files_of(dictionary), beside::setting) == 0)
        , move(move)
        , way(move, records)
    {
        execute(connection.get(), "PRAGMA synchronous = FULL; BEGIN; DELETE FROM layout");
    }
    void take(DBRecordFile& file, Code code, std::int32_t company);
    void finish(std::int32_t companies);
    // Set only by a password file whose every slot could be read. Otherwise it stays false, finish
    // removes all passwords, and fill reads it afterwards for its answer.
    bool has_passwords = false;

private:
    void take(const Archive& archive, std::int32_t company, DBRecordFile& file);
    void take_area(ConstBytes piece);
    class Texts;
    std::int32_t highest_number(const Archive& archive);  // of the common ones

    Connection connection;
    const bool is_earlier;  // its dictionary knows nothing of what lies beside our records
    Move& move;
    Way way;
    std::map<std::tuple<std::int64_t, std::int64_t, std::int64_t>, std::vector<std::byte>> areas;
    bool has_settings = false;
};

// An article's origin was one of the Union's countries, or Croatia, which wasn't in it yet.
static int nation_of_origin(int country)
{
    // 1 to 28 are looked up, 29 becomes HR, and all others, 0 and negative numbers too, give 0.
    constexpr int countries = 28;
    constexpr int croatia = countries + 1;
    if (country == croatia)
        return rules::nation_with_code("HR");
    const bool is_one = country > 0 && country <= countries;
    return is_one ? rules::nation_with_code(codiso_to_nazione(country)) : 0;
}

static void renumber_nations(Code archive, std::span<std::byte> record)
{
    // The number is translated in place. A second run would take a new number for an old one, so
    // the caller does this once for a record, and only with an earlier dictionary.
    const auto renumber = [&]<class Of>(const TypedField<Of, int>& field, int (*nation)(int)) {
        RecordRef<Of> card(record);
        card.set(field, nation(card[field]));
    };
    if (archive == DBCF::code)
        renumber(DBCF::CFNA, rules::nation_in_earlier_list);
    if (archive == DBMG::code)
        renumber(DBMG::origin_country, nation_of_origin);
    if (archive == DBDI::code)
        renumber(DBDI::origin, nation_of_origin);
}

void NewArchive::take(const Archive& archive, std::int32_t company, DBRecordFile& file)
{
    // Longer records would have to be cut, so the making ends here. The table is added to
    // move.left first, because Kt2ExcLeave doesn't come back. Shorter records are filled up with
    // zeros below.
    if (file.entry.length > archive.length) {
        move.left.push_back({archive.code, company, 0, code::archive_too_new});
        Kt2ExcLeave(code::archive_too_new, 0);
    }
    Statement store(connection.get(), "INSERT INTO record (place, data) VALUES (?, ?)");
    Statement count(connection.get(), "REPLACE INTO tally (part, count, last) VALUES (?, -1, ?)");
    std::vector<std::byte> whole;
    each_slot(file, archive.code, way, [&](std::int32_t number, ConstBytes record, Result read) {
        if (!read.ok())
            move.left.push_back({archive.code, company, number, read});
        if (record.empty())
            return;
        whole.assign(record.begin(), record.end());
        whole.resize(archive.length);
        // The first four bytes of such a card hold its number. They are set from the slot, so that
        // card and place agree whatever the file said.
        if (has_card_header(archive))
            store_little<std::int32_t>(whole.data(), number);
        if (is_earlier)
            renumber_nations(archive.code, whole);
        // A place has the table's number from bit 48, the company from bit 32 and the record's
        // number below: table 3, company 2, record 5 is 0x0003000200000005.
        store(first_place(archive, company) | number, ConstBytes(whole));
    });
    count(part_of(archive, company), DBNumOfExistingRecords(file).code);
}

void NewArchive::take_area(ConstBytes piece)
{
    const auto place = load_little<std::int64_t>(piece.data());
    const auto begin = load_little<std::uint16_t>(&piece[beside::begin]);
    const std::size_t at = load_little<std::uint16_t>(&piece[beside::at]);
    // The upper 16 bits of the place give the table. A piece is passed over if its table or its
    // area isn't known, or if it begins behind the area's end. That last test also keeps
    // area.size() - at above 0 below.
    const auto archive = std::ranges::find(archives(), place >> 48, &Archive::number);
    if (archive == archives().end())
        return;
    const auto known = std::ranges::find(archive->areas, begin, &Area::begin);
    if (known == archive->areas.end() || at >= known->length)
        return;
    auto& area = areas[{place, load_little<std::int64_t>(&piece[beside::owner]), begin}];
    // The first piece gives the area its full length, all zeros. Pieces of nothing but zeros
    // aren't written by write_areas, and their bytes are right without them.
    area.resize(known->length);
    const ConstBytes data = piece.subspan(beside::piece);
    std::ranges::copy(data.first(std::min(data.size(), area.size() - at)), &area[at]);
}

// Puts the pieces of texts together. One that lacks some is left out, and then not all are there.
class NewArchive::Texts {
public:
    // Both statements take part, card, bytes and place in this order, so store is called alike for
    // both. For arrived the place is only tested: a row is stored if it is 0, as write_texts puts
    // it there.
    Texts(sqlite3* connection, Code table)
        : store(connection,
            table == beside::leaving ? "REPLACE INTO leaving (part, card, text, place) VALUES (?, ?, ?, ?)"
                                     : "REPLACE INTO arrived (part, card, mark) SELECT ?, ?, ? WHERE ? = 0")
    {
    }
    void take(ConstBytes piece)
    {
        const std::size_t size = load_little<std::uint32_t>(&piece[beside::text_size]);
        const std::size_t at = load_little<std::uint32_t>(&piece[beside::text_at]);
        // A new text begins. If the one before is still unfinished, its last pieces are missing
        // and it is dropped.
        if (at == 0) {
            all_there = all_there && text.empty();
            text.clear();
        }
        // Pieces must follow each other without a gap. Take a text of 250 bytes with pieces at 0,
        // 100 and 200: without the second, the third finds 100 bytes gathered instead of 200 and
        // is left out. The unfinished text stays until the next one begins or are_all_there is
        // asked.
        if (at != text.size() || at > size) {
            all_there = false;
            return;
        }
        const ConstBytes data = piece.subspan(beside::text);
        const ConstBytes more = data.first(std::min(data.size(), size - at));
        text.insert(text.end(), more.begin(), more.end());
        if (text.size() < size)
            return;
        store(load_little<std::int64_t>(&piece[beside::text_part]),
            load_little<std::int32_t>(&piece[beside::text_card]), ConstBytes(text),
            load_little<std::int64_t>(piece.data()));
        text.clear();
    }
    bool are_all_there() const { return all_there && text.empty(); }

private:
    Statement store;
    std::vector<std::byte> text;
    bool all_there = true;
};

void NewArchive::take(DBRecordFile& file, Code code, std::int32_t company)
{
    if (const Archive* archive = find_archive(code))
        return take(*archive, company, file);
    // Hands over the filled slots and answers whether every slot could be read. If not, the table
    // is told once, though its readable records were passed on.
    const auto each = [&](const auto& visit) {
        bool is_whole = true;
        each_slot(file, code, way, [&](std::int32_t, ConstBytes record, Result read) {
            is_whole = is_whole && read.ok();
            if (!record.empty())
                visit(record);
        });
        if (!is_whole)
            tell_table(move, code, company);
        return is_whole;
    };
    // A text ends at its first zero byte, or with its field if there is none. The view points into
    // the record, so it is used before the next slot is read.
    const auto text = [](ConstBytes from) {
        const std::string_view all(reinterpret_cast<const char*>(from.data()), from.size());
        return all.substr(0, all.find('\0'));
    };
    if (code == beside::area && file.entry.length == beside::area_length) {
        each([&](ConstBytes piece) { take_area(piece); });
    } else if ((code == beside::leaving || code == beside::arrived)
        && file.entry.length == beside::text_length) {
        Texts texts(connection.get(), code);
        each([&](ConstBytes piece) { texts.take(piece); });
        if (!texts.are_all_there())
            tell_table(move, code);
    } else if (code == beside::password && file.entry.length == beside::password_length) {
        Statement store(connection.get(), "REPLACE INTO password (user, hash) VALUES (?, ?)");
        has_passwords = each([&](ConstBytes record) {
            store(load_little<std::int32_t>(record.data()), text(record.subspan(beside::hash)));
        });
    } else if (code == beside::setting && file.entry.length == beside::setting_length) {
        Statement store(connection.get(), "REPLACE INTO setting (name, value) VALUES (?, ?)");
        has_settings = each([&](ConstBytes record) {
            store(text(record.first(beside::value)), load_little<std::int64_t>(&record[beside::value]));
        });
    } else if (DBNumOfExistingRecords(file) > 0) {
        move.left.push_back({code, company, 0, not_found});
    }
}

std::int32_t NewArchive::highest_number(const Archive& archive)
{
    Statement read(
        connection.get(), "SELECT place FROM record WHERE place > ? AND place < ? ORDER BY place DESC");
    // The two places enclose only the records of company 0. The highest comes first, so one row is
    // enough: with 1, 2 and 7 the answer is 7, and with none it is 0.
    Run run = read.run(first_place(archive, 0), first_place(archive, 1));
    return run.next() ? static_cast<std::int32_t>(run.number(0) & INT32_MAX) : 0;
}

void NewArchive::finish(std::int32_t companies)
{
    Statement store(connection.get(), "REPLACE INTO area (place, owner, begin, data) VALUES (?, ?, ?, ?)");
    for (const auto& [place, data] : areas)
        store(std::get<0>(place), std::get<1>(place), std::get<2>(place), ConstBytes(data));
    const auto change = [&](Code code, const auto& mend) {
        const Archive& archive = *find_archive(code);
        Statement read(connection.get(), "SELECT place, data FROM record WHERE place >= ? AND place < ?");
        Statement write(connection.get(), "UPDATE record SET data = ? WHERE place = ?");
        // Changes are gathered and written when the reading is over, so the table isn't altered
        // while a SELECT still walks through it. What `mend` answers decides whether a record is
        // written back.
        std::map<std::int64_t, std::vector<std::byte>> changed;
        for (Run run = read.run(first_place(archive, 0), first_place(archive, 1)); run.next();) {
            const ConstBytes data = run.bytes(1);
            std::vector<std::byte> record(data.begin(), data.end());
            if (mend(record))
                changed.emplace(run.number(0), std::move(record));
        }
        for (const auto& [place, record] : changed)
            write(ConstBytes(record), place);
    };
    // One that has no cards yet has no files either.
    const std::int32_t known = std::max(companies, highest_number(*find_archive(TBUT::code)));
    // The number of companies is made to agree with what was found, up or down. If it says 2 and
    // there are files of company 3, it becomes 3, and the record is told as damaged.
    change(CMMN::code, [&](std::vector<std::byte>& record) {
        RecordRef<CMMN::Stored> common(record);
        if (common[CMMN::companies] == known)
            return false;
        move.left.push_back({CMMN::code, 0, 1, code::archive_damaged});
        common.set(CMMN::companies, known);
        return true;
    });
    constexpr std::string_view switch_name = "passwords";
    // Enciphered with a key that is no more, or damaged.
    if (!has_passwords) {
        change(TBPU::code, [](std::vector<std::byte>& record) {
            RecordRef<TBPU::Stored>(record).set(TBPU::PUPW, "");
            return true;
        });
        execute(connection.get(), "DELETE FROM password");
        // The switch goes with the passwords. This has to come before the next step, which looks
        // for password rows: it then finds none and puts no switch in.
        Statement(connection.get(), "DELETE FROM setting WHERE name = ?")(switch_name);
    }
    if (!has_settings)  // no damage lets in who had to say his
        Statement(connection.get(),
            "INSERT INTO setting (name, value) SELECT ?, 1 WHERE EXISTS (SELECT 1 FROM password)")(
            switch_name);
    execute(connection.get(), "COMMIT");
}

}

static Result fill(const std::string& volume, const std::string& path, Move& move)
{
    OpenVolume from(volume, cluster_flag::read_only);
    CompanyFile::create(path);
    {
        const CompanyFile with_all_tables(path);
    }
    const Tables tables = from.tables();
    NewArchive archive(path, from.dictionary, move, from.slots(tables));
    for (const auto& [company, codes] : tables)
        for (const Code code : codes) {
            DBRecordFile file;
            if (from.open(file, code, company, move))
                archive.take(file, code, company);
        }
    archive.finish(tables.empty() ? 0 : tables.rbegin()->first);
    return archive.has_passwords ? 0 : without_passwords;
}

// That takes as long as copying it.
static bool is_sound(const std::string& archive)
{
    Progress progress(Work::updating_files, 1);
    return do_aside([&] { return CompanyFile::is_sound(archive); }, [&] { progress.go_on(1); });
}

// Of a damaged container: copies of its files, without what can't be read.
static Result fill_from_copies(const std::string& container, const std::string& path, Move& move)
{
    const std::string folder = path + "_exp";
    std::error_code ignored;
    fs::remove_all(folder, ignored);
    fs::create_directory(folder, ignored);  // without it nothing can be copied
    // A failure inside comes back as a Result, so the folder is removed below in that case too.
    const Result filled = answered([&] {
        const Result taken = take_out(container, folder, move);
        return taken.ok() ? fill(folder, path, move) : taken;
    });
    fs::remove_all(folder, ignored);
    return filled;
}

// Opening the preset may bring it up to date.
static Result renew_missing(const std::string& archive, Move& move)
{
    // Opened before the preset is looked at, since it is needed without one too: NewArchive stored
    // records but no entries for them, and this opening makes the keys.
    CompanyFile with_keys(archive);
    if (move.preset.empty())
        return 0;
    const std::string copy = archive + "-preset";
    FileImage content;
    expect(read_file(move.preset, content));
    expect(replace_file(copy, content));
    CompanyFile preset(copy);
    return renew_missing_records(with_keys, preset, move.left);
}

Result make_archive(const std::string& volume, const std::string& archive, Move& move)
{
    const std::string whole = archive + ".new";
    const auto remove = [&] {
        // SQLite's own files go too: a journal or log left by a stopped run would be taken as
        // belonging to the new archive.
        for (const char* beside : {"", "-wal", "-shm", "-journal", "-preset"})
            file_system().remove(whole + beside);
    };
    remove();
    const Result made = answered([&] {
        Result filled = check_volume(volume, move);
        // A cancelled check ends everything here. After any other failure the container's files
        // are copied out first, and the archive is filled from the copies.
        if (filled == code::cancelled)
            return filled;
        filled = filled.ok() ? fill(volume, whole, move) : fill_from_copies(volume, whole, move);
        if (!filled.ok())
            return filled;
        move.progress = {};  // the keys have a window of their own
        if (const Result renewed = renew_missing(whole, move); renewed == without_passwords)
            filled = renewed;
        file_system().remove(whole + "-preset");
        // Checked under its temporary name: until put_archive_in_place runs, what lies at
        // `archive` is untouched, and a failure removes only the new files.
        if (!is_sound(whole))
            return Result {code::archive_damaged};
        const Result placed = put_archive_in_place(whole, archive);
        return placed.ok() ? filled : placed;
    });
    if (!made.ok())
        remove();
    return made;
}

}
