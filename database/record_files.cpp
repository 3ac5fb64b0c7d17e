#include "database/record_files.h"

#include "database/client.h"
#include "database/company_file.h"
#include "database/record_sum.h"
#include "kt4/base/text.h"
#include "kt4/volumes/data_store.h"
#include "records/CMMN.h"
#include "records/TBPU.h"

#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <map>

namespace database {

namespace fs = std::filesystem;

static const std::string common_name = "hopl";

// ---- Names: the common files begin with one name, a company's with that and its number, from 001 to 00Z, 010 …

static constexpr std::string_view digits = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
static constexpr std::size_t number_length = 3;

static std::string home_name(const std::string& common, std::int32_t company)
{
    std::string number;
    for (auto rest = static_cast<std::size_t>(company); number.size() < number_length; rest /= digits.size())
        number.insert(number.begin(), digits[rest % digits.size()]);
    return company == 0 ? common : common + number;
}

static std::string dictionary_name(const std::string& common)
{
    return "DS" + common + ".vdic";
}

// 0 for the common files, -1 for others.
static std::int32_t company_of(std::string_view file, const std::string& common)
{
    const std::string_view home = file.substr(0, file.find('.', common.size()));
    if (!home.starts_with(common))
        return -1;
    const std::string_view number = home.substr(common.size());
    if (number.empty() || number.size() != number_length)
        return number.empty() ? 0 : -1;
    std::size_t company = 0;
    for (const char digit : number) {
        const std::size_t value = digits.find(digit);
        if (value == digits.npos)
            return -1;
        company = company * digits.size() + value;
    }
    return company > 0 && company <= UINT16_MAX ? static_cast<std::int32_t>(company) : -1;
}

// ---- How our tables are described

static constexpr int longest_key = 100;

static DBKey described_key(const Archive& archive, const Key& key, int side)
{
    DBKey described {.id = archive.code, .flags = index_flag::doubles | index_flag::counted};
    for (const Segment& segment : key.segments) {
        if (segment.kind == SegmentKind::side)
            continue;
        const bool is_text = segment.kind != SegmentKind::number && segment.kind != SegmentKind::date;
        const int length = std::min<int>(segment.length, longest_key - described.length);
        if (length == 0 || (!is_text && length < segment.length))
            break;
        const std::uint16_t offset = side != 0 && segment.second_offset != 0 ? segment.second_offset : segment.offset;
        described.segments.push_back(
            {offset, static_cast<std::uint16_t>(length), is_text ? item_type::text : item_type::integer});
        described.length += length;
    }
    const bool is_one_text = key.segments.size() == 1 && key.segments[0].kind == SegmentKind::folded;
    described.type = is_one_text ? key_type::text_any_case : key_type::unsigned_number;
    return described;
}

static FDictEntry described(const Archive& archive)
{
    const bool tells_companies = archive.code == CMMN::code;  // at a place that all know, most significant byte first
    FDictEntry entry {.length = archive.length,
        .has_tags = !tells_companies,
        .big_endian = tells_companies,
        .pattern = tells_companies ? "*" : "*." + code_text(archive.code)};
    for (const Field& field : archive.fields)
        entry.items.push_back(
            {field.id, static_cast<std::uint16_t>(field.type & item_type::code_mask), field.length, field.offset, 1});
    if (tells_companies)
        return entry;
    for (const Key& key : archive.keys) {
        if (key.segments.empty() || entry.indexes == most_indexes)
            continue;
        for (int side = 0; side < entries_of(key); ++side) {
            entry.keys.push_back(described_key(archive, key, side));
            entry.keys.back().index = entry.indexes;
        }
        ++entry.indexes;
    }
    return entry;
}

// What lies beside the records. A part of a record that its owner has for himself comes in pieces; those of
// zeros are left out.
namespace beside {
constexpr Code area = id("AREA");
constexpr Code password = id("PASS");
constexpr Code setting = id("SETT");

constexpr std::size_t owner = 8;
constexpr std::size_t begin = 16;  // of the part in its record
constexpr std::size_t at = 18;     // of the piece in the part
constexpr std::size_t piece = 20;
constexpr int area_length = 200;

constexpr std::size_t hash = 4;
constexpr int password_length = 256;
constexpr std::size_t value = 56;
constexpr int setting_length = 64;
}

static FDictEntry described(Code code, std::vector<Kt2DataItem> items, int length)
{
    return {.length = length, .has_tags = true, .pattern = "*." + code_text(code), .items = std::move(items)};
}

static std::map<Code, FDictEntry> all_described()
{
    std::map<Code, FDictEntry> entries;
    for (const Archive& archive : archives())
        entries.emplace(archive.code, described(archive));
    entries.emplace(beside::area,
        described(beside::area,
            {{id("plac"), item_type::integer, 8, 0, 1}, {id("ownr"), item_type::integer, 8, beside::owner, 1},
                {id("bgin"), item_type::integer, 2, beside::begin, 1}, {id("here"), item_type::integer, 2, beside::at, 1},
                {id("data"), item_type::raw, beside::area_length - beside::piece, beside::piece, 1}},
            beside::area_length));
    entries.emplace(beside::password,
        described(beside::password,
            {{id("user"), item_type::integer, 4, 0, 1},
                {id("hash"), item_type::text, beside::password_length - beside::hash, beside::hash, 1}},
            beside::password_length));
    entries.emplace(beside::setting,
        described(beside::setting,
            {{id("name"), item_type::text, beside::value, 0, 1}, {id("valu"), item_type::integer, 8, beside::value, 1}},
            beside::setting_length));
    return entries;
}

static void expect(Result result)
{
    if (!result.ok())
        Kt2ExcLeave(result, 0);
}

static void go_on(const Move& move, int done, int total)
{
    if (move.progress && !move.progress(done, total))
        Kt2ExcLeave(code::cancelled, 0);
}

template <class Work> static Result answered(const Work& work)
{
    try {
        return work();
    } catch (const LeaveException& failure) {
        return failure.code;
    }
}

// ---- From the archive to record files

namespace {

class Source {
public:
    Source(const std::string& path, const std::string& folder, Move& move)
        : connection(connect(path, SQLITE_OPEN_READWRITE))
        , folder(folder)
        , entries(all_described())
        , move(move)
    {
    }
    void take_apart();

private:
    void write(const Archive& archive, std::int32_t company);
    void write_areas();
    void write_passwords();
    void write_settings();
    std::vector<std::int32_t> companies_of(const Archive& archive);
    std::vector<std::int32_t> known_ids(const Archive& archive, std::int32_t company);
    std::int64_t ask(const char* question, std::int64_t about);
    template <class Visit>
    bool each_readable(const char* rows, std::int64_t from, std::int64_t to, std::int64_t last_known, const Visit& visit);

    Connection connection;
    const std::string& folder;
    const std::map<Code, FDictEntry> entries;
    Move& move;
};

enum class Row { there, none, unreadable };

// Whether what failed is that the file is damaged: the rest of it may still be read.
bool is_damage(const LeaveException& failure)
{
    return failure.code == code::archive_damaged || failure.code == file_error::input_output;
}

// 0 when it can't be read.
std::int64_t Source::ask(const char* question, std::int64_t about)
{
    try {
        Statement statement(connection.get(), question);
        Run run = statement.run(about);
        return run.next() ? run.number(0) : 0;
    } catch (const LeaveException& failure) {
        if (!is_damage(failure))
            throw;
        return 0;
    }
}

// The rows of a table by their numbers. Behind one that can't be read the next number is tried, and so on;
// from the last known one on in growing steps. False when there was such a one.
template <class Visit>
bool Source::each_readable(
    const char* rows, std::int64_t from, std::int64_t to, std::int64_t last_known, const Visit& visit)
{
    Statement statement(connection.get(), rows);
    const auto next = [](Run& run) {
        try {
            return run.next() ? Row::there : Row::none;
        } catch (const LeaveException& failure) {
            if (!is_damage(failure))
                throw;
            return Row::unreadable;
        }
    };
    bool is_whole = true;
    for (std::int64_t step = 1; from <= to; from += step) {
        Run run = statement.run(from, to);
        Row row = next(run);
        for (; row == Row::there; row = next(run)) {
            visit(run);
            from = run.number(0) + 1;
            step = 1;
        }
        if (row == Row::none)
            break;
        is_whole = false;
        step = from < last_known ? 1 : step * 2;
    }
    return is_whole;
}

std::int64_t first_place(const Archive& archive, std::int32_t company)
{
    return std::int64_t {archive.number} << 48 | std::int64_t {company} << 32;
}

std::int64_t part_of(const Archive& archive, std::int32_t company, int key = 0)
{
    return std::int64_t {archive.number} << archive_shift | std::int64_t {company} << 8 | key;
}

std::vector<std::int32_t> Source::companies_of(const Archive& archive)
{
    std::vector<std::int32_t> companies;
    each_readable("SELECT part FROM tally WHERE part >= ? AND part <= ? ORDER BY part", part_of(archive, 0),
        part_of(archive, UINT16_MAX), part_of(archive, 256),
        [&](const Run& run) { companies.push_back(static_cast<std::int32_t>(run.number(0) >> 8 & UINT16_MAX)); });
    // A damaged list doesn't hide their records.
    for (std::int32_t company = 0; company <= UINT16_MAX; ++company) {
        const std::int64_t next = ask("SELECT place FROM record WHERE place > ? ORDER BY place LIMIT 1",
            first_place(archive, company));
        if (next >> 48 != archive.number)
            break;
        company = static_cast<std::int32_t>(next >> 32 & UINT16_MAX);
        companies.push_back(company);
    }
    std::ranges::sort(companies);
    const auto [first, last] = std::ranges::unique(companies);
    companies.erase(first, last);
    return companies;
}

// As its first key names them.
std::vector<std::int32_t> Source::known_ids(const Archive& archive, std::int32_t company)
{
    std::vector<std::int32_t> ids;
    const auto key = std::ranges::find_if(archive.keys, [](const Key& some) { return !some.segments.empty(); });
    if (key == archive.keys.end())
        return ids;
    try {
        Statement statement(connection.get(), "SELECT id FROM entry WHERE part = ?");
        Run run = statement.run(part_of(archive, company, static_cast<int>(key - archive.keys.begin()) + 1));
        while (run.next())
            ids.push_back(static_cast<std::int32_t>(run.number(0)));
    } catch (const LeaveException& failure) {
        if (!is_damage(failure))
            throw;
    }
    std::ranges::sort(ids);
    return ids;
}

void Source::write(const Archive& archive, std::int32_t company)
{
    const FDictEntry& entry = entries.at(archive.code);
    FileSpec path;
    expect(record_file_path(entry, path, folder + '/' + home_name(common_name, company)));
    RecordFileWriter file;
    expect(file.create(entry, path));
    const std::int64_t first = first_place(archive, company);
    const auto last_given = static_cast<std::int32_t>(
        ask("SELECT last FROM tally WHERE part = ?", part_of(archive, company)));
    std::vector<std::int32_t> known = known_ids(archive, company);
    std::vector<std::int32_t> found;
    std::vector<std::byte> record;
    const bool is_readable = each_readable("SELECT place, data, sum FROM record WHERE place >= ? AND place <= ? ORDER BY place", first + 1,
        first + INT32_MAX, first + std::max(last_given, known.empty() ? 0 : known.back()), [&](const Run& run) {
            const auto id = static_cast<std::int32_t>(run.number(0) - first);
            const ConstBytes data = run.bytes(1);
            if (!is_whole(data, run.number(2)) || data.size() > archive.length) {
                known.push_back(id);
                return;
            }
            record.assign(data.begin(), data.end());
            record.resize(archive.length);
            expect(file.add(id, record));
            found.push_back(id);
        });
    expect(file.finish(std::max(last_given, found.empty() ? 0 : found.back())));
    for (std::int32_t id = 1; !is_readable && archive.keys.empty() && id <= last_given; ++id)
        known.push_back(id);
    std::ranges::sort(known);
    known.erase(std::ranges::unique(known).begin(), known.end());
    std::vector<std::int32_t> missing;
    std::ranges::set_difference(known, found, std::back_inserter(missing));
    for (const std::int32_t id : missing)
        move.left.push_back({archive.code, company, id, code::archive_damaged});
}

void Source::write_areas()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::area), folder + '/' + common_name + ".AREA"));
    std::int32_t next = 0;
    const std::int64_t last = ask("SELECT max(rowid) FROM area WHERE rowid > ?", 0);
    each_readable(
        "SELECT rowid, place, owner, begin, data, sum FROM area WHERE rowid >= ? AND rowid <= ? ORDER BY rowid", 1,
        INT64_MAX / 4, last, [&](const Run& run) {
            const ConstBytes data = run.bytes(4);
            const std::int64_t place = run.number(1);
            if (!is_whole(data, run.number(5))) {
                const auto archive = std::ranges::find(archives(), place >> 48, &Archive::number);
                if (archive != archives().end())
                    move.left.push_back({archive->code, static_cast<std::int32_t>(place >> 32 & UINT16_MAX),
                        static_cast<std::int32_t>(place & INT32_MAX), code::archive_damaged});
                return;
            }
            for (std::size_t at = 0; at < data.size(); at += beside::area_length - beside::piece) {
                const ConstBytes piece = data.subspan(at, std::min(data.size() - at, beside::area_length - beside::piece));
                if (std::ranges::all_of(piece, [](std::byte byte) { return byte == std::byte {}; }))
                    continue;
                std::array<std::byte, beside::area_length> record {};
                store_little<std::int64_t>(record.data(), place);
                store_little<std::int64_t>(&record[beside::owner], run.number(2));
                store_little<std::uint16_t>(&record[beside::begin], static_cast<std::uint16_t>(run.number(3)));
                store_little<std::uint16_t>(&record[beside::at], static_cast<std::uint16_t>(at));
                std::ranges::copy(piece, &record[beside::piece]);
                expect(file.add(++next, record));
            }
        });
    expect(file.finish());
}

void Source::write_passwords()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::password), folder + '/' + common_name + ".PASS"));
    std::int32_t next = 0;
    each_readable("SELECT user, hash FROM password WHERE user >= ? AND user <= ? ORDER BY user", 0, INT32_MAX,
        UINT16_MAX, [&](const Run& run) {
            const std::string hash = run.text(1);
            if (hash.size() > beside::password_length - beside::hash)
                Kt2ExcLeave(code::archive_too_new, 0);
            std::array<std::byte, beside::password_length> record {};
            store_little<std::int32_t>(record.data(), static_cast<std::int32_t>(run.number(0)));
            std::ranges::copy(std::as_bytes(std::span(hash)), &record[beside::hash]);
            expect(file.add(++next, record));
        });
    expect(file.finish());
}

void Source::write_settings()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::setting), folder + '/' + common_name + ".SETT"));
    std::int32_t next = 0;
    Statement statement(connection.get(), "SELECT value, name FROM setting WHERE name != 'identity'");
    for (Run run = statement.run(); run.next();) {
        const std::string name = run.text(1).substr(0, beside::value);
        std::array<std::byte, beside::setting_length> record {};
        std::ranges::copy(std::as_bytes(std::span(name)), record.begin());
        store_little<std::int64_t>(&record[beside::value], run.number(0));
        expect(file.add(++next, record));
    }
    expect(file.finish());
}

void Source::take_apart()
{
    const std::string path = folder + '/' + dictionary_name(common_name);
    DBDictionary dictionary;
    expect(create_store(dictionary.store, path, 0, id("DICT"), store_flag::replace | store_flag::create_swapped));
    for (const auto& [code, entry] : entries)
        expect(DBWriteFDictEntry(dictionary, code, entry));
    expect(SRCloseResFile(dictionary.store));
    int done = 0;
    for (const Archive& archive : archives()) {
        go_on(move, done++, static_cast<int>(archives().size()));
        for (const std::int32_t company : companies_of(archive))
            write(archive, company);
    }
    write_areas();
    write_passwords();
    write_settings();
}

}

Result take_apart(const std::string& archive, const std::string& folder, Move& move)
{
    return answered([&] {
        if (!fs::is_regular_file(archive))
            return Result {file_error::not_found};
        try {
            const CompanyFile up_to_date(archive);
        } catch (const LeaveException& failure) {
            if (!is_damage(failure))
                throw;
        }
        Source(archive, folder, move).take_apart();
        return Result {0};
    });
}

// ---- The files of a volume

namespace {

struct OpenVolume {
    OpenVolume(const std::string& path, int flags)
    {
        expect(GFAOpenSubVolume(volume, path, flags));
        for (const std::string& name : names())
            if (name.starts_with("DS") && name.ends_with(".vdic"))
                common = name.substr(2, name.size() - 7);
        if (common.empty())
            Kt2ExcLeave(code::not_an_archive, 0);
        expect(DBOpenDic(dictionary, &volume, dictionary_name(common), &volume, store_flag::read | store_flag::swapped));
    }
    std::vector<std::string> names();
    // Of each company, 0 for the common ones: the tables of which it has files.
    std::map<std::int32_t, std::vector<Code>> tables();

    GFASubVolume volume;
    DBDictionary dictionary;
    std::string common;
};

std::vector<std::string> OpenVolume::names()
{
    std::vector<std::string> names;
    if (!GFASubVolumeIsXJ(volume)) {
        for (const auto& file : fs::directory_iterator(volume.folder))
            if (file.is_regular_file())
                names.push_back(file.path().filename());
        return names;
    }
    expect(XJDirStartWalk(volume.container));
    XJDirEntry entry;
    Result next = 0;
    while ((next = XJDirNext(volume.container, entry)) == 0)
        names.push_back(to_utf8(entry.name));
    if (next != volume_error::no_more_keys)
        expect(next);
    return names;
}

std::map<std::int32_t, std::vector<Code>> OpenVolume::tables()
{
    std::map<std::int32_t, std::vector<Code>> tables;
    const std::vector<std::string> files = names();
    for (const std::string& file : files)
        if (const std::int32_t company = company_of(file, common); company >= 0)
            tables[company];
    for (auto& [company, codes] : tables)
        for (const Code code : record_files_of(dictionary)) {
            FDictEntry entry;
            FileSpec path;
            expect(DBLoadFDictEntry(dictionary, code, entry));
            expect(record_file_path(entry, path, home_name(common, company)));
            if (std::ranges::find(files, FAGetFileName(path)) != files.end())
                codes.push_back(code);
        }
    return tables;
}

bool is_empty(ConstBytes record)
{
    return std::ranges::all_of(record, [](std::byte byte) { return byte == std::byte {}; });
}

// Calls for each record, with nothing for a free slot. A record file without tags tells deleted ones by their
// first word; some tables there begin with a 0 all the same.
template <class Visit> void each_slot(DBRecordFile& file, Code code, const Visit& visit)
{
    std::vector<std::byte> record(static_cast<std::size_t>(file.entry.length));
    const std::int32_t slots = DBNumOfExistingRecords(file);
    for (std::int32_t number = 1; number <= slots; ++number) {
        const Result read = DBGetRecord(file, number, record);
        if (!read.ok()) {
            visit(number, ConstBytes(), read);
            continue;
        }
        const bool is_bare = !file.entry.has_tags && code != CMMN::code && code != id("TBXF");
        const bool is_free = read != 0 || (is_bare && load_little<std::int32_t>(record.data()) == 0) || is_empty(record);
        visit(number, is_free ? ConstBytes() : ConstBytes(record), Result {0});
    }
}

}

bool holds_record_files(const std::string& path)
{
    GFASubVolume volume;
    if (FAFileExists(path) == 1)
        return GFAOpenSubVolume(volume, path, cluster_flag::read_only) == 1;
    std::error_code unreadable;
    return fs::is_directory(path, unreadable)
        && std::ranges::any_of(fs::directory_iterator(path, unreadable), [](const fs::directory_entry& file) {
               const std::string name = file.path().filename();
               return name.starts_with("DS") && name.ends_with(".vdic");
           });
}

// ---- From a folder into a container

static void copy_table(
    OpenVolume& from, const DBDictionary& to, Code code, std::int32_t company, Move& move)
{
    const std::string new_name = home_name(common_name, company);
    const auto tell = [&](std::int32_t number, std::int32_t reason) {
        move.left.push_back({code, company, number, reason});
    };
    DBRecordFile old;
    DBRecordFile copy;
    expect(DBOpenFile(old, from.dictionary, code, home_name(from.common, company), file_mode::read));
    expect(DSCreate(to, code, new_name, id("NORS"), id("VDTA")));
    expect(DSOpen(copy, to, code, new_name, file_mode::read_write));
    std::int32_t live = 0;
    each_slot(old, code, [&](std::int32_t number, ConstBytes record, Result read) {
        if (!read.ok())
            tell(number, read);
        if (!record.empty()) {
            ++live;
            if (const Result put = DSPutRecord(copy, number, record); !put.ok())
                tell(number, put);
            return;
        }
        const std::vector<std::byte> nothing(static_cast<std::size_t>(copy.entry.length));
        expect(DBPutRecord(copy, number, nothing));
        if (copy.entry.has_tags)
            expect(DBDelRecord(copy, number));
    });
    for (int index = 1; index <= copy.entry.indexes; ++index) {
        DSInfo info;
        expect(DSGetInfo(copy, info, static_cast<Code>(index)));
        if (info.entries < live)
            tell(0, volume_error::damaged);
    }
    expect(DSClose(copy));
    expect(DBCloseFile(old));
}

Result put_together(const std::string& folder, const std::string& path, VolumeKind kind, Move& move)
{
    return answered([&] {
        OpenVolume from(folder, cluster_flag::read_only);
        expect(GFACreateSubVolume(path, kind, id("NORS"), id("NORV")));
        GFASubVolume volume;
        expect(GFAOpenSubVolume(volume, path, cluster_flag::sync_by_call));
        const std::string dictionary_file = dictionary_name(common_name);
        expect(GFACopyFileToSubVol(&volume, dictionary_file, folder + '/' + dictionary_name(from.common), 1, id("DICT"),
            GFASubVolumeIsXJ(volume) ? copy_flag::create : 0));
        DBDictionary dictionary;
        expect(DBOpenDic(dictionary, &volume, dictionary_file, &volume, store_flag::read | store_flag::swapped));
        expect(DSStart());
        const auto tables = from.tables();
        int total = 0;
        for (const auto& [company, codes] : tables)
            total += static_cast<int>(codes.size());
        int done = 0;
        for (const auto& [company, codes] : tables)
            for (const Code code : codes) {
                go_on(move, done++, total);
                copy_table(from, dictionary, code, company, move);
                if (GFASubVolumeIsXJ(volume))
                    expect(GFAFlushSubVolume(volume));
            }
        expect(DSEnd());
        return GFACloseSubVolume(volume);
    });
}

// ---- From record files to an archive

namespace {

class NewArchive {
public:
    NewArchive(const std::string& path, Move& move)
        : connection(connect(path, SQLITE_OPEN_READWRITE))
        , move(move)
    {
        execute(connection.get(), "PRAGMA synchronous = FULL; BEGIN; DELETE FROM layout");
    }
    void take(DBRecordFile& file, Code code, std::int32_t company);
    void finish(std::int32_t companies);
    bool has_passwords = false;

private:
    void take(const Archive& archive, std::int32_t company, DBRecordFile& file);
    void take_area(ConstBytes piece);

    Connection connection;
    Move& move;
    std::map<std::tuple<std::int64_t, std::int64_t, std::int64_t>, std::vector<std::byte>> areas;
};

void NewArchive::take(const Archive& archive, std::int32_t company, DBRecordFile& file)
{
    if (file.entry.length > archive.length) {
        move.left.push_back({archive.code, company, 0, code::archive_too_new});
        Kt2ExcLeave(code::archive_too_new, 0);
    }
    Statement store(connection.get(), "INSERT INTO record (place, data) VALUES (?, ?)");
    Statement count(connection.get(), "REPLACE INTO tally (part, count, last) VALUES (?, -1, ?)");
    std::vector<std::byte> whole;
    each_slot(file, archive.code, [&](std::int32_t number, ConstBytes record, Result read) {
        if (!read.ok())
            move.left.push_back({archive.code, company, number, read});
        if (record.empty())
            return;
        whole.assign(record.begin(), record.end());
        whole.resize(archive.length);
        if (has_card_header(archive))
            store_little<std::int32_t>(whole.data(), number);
        store(first_place(archive, company) | number, ConstBytes(whole));
    });
    count(part_of(archive, company), DBNumOfExistingRecords(file).code);
}

void NewArchive::take_area(ConstBytes piece)
{
    const auto place = load_little<std::int64_t>(piece.data());
    const auto begin = load_little<std::uint16_t>(&piece[beside::begin]);
    const std::size_t at = load_little<std::uint16_t>(&piece[beside::at]);
    const auto archive = std::ranges::find(archives(), place >> 48, &Archive::number);
    if (archive == archives().end())
        return;
    const auto known = std::ranges::find(archive->areas, begin, &Area::begin);
    if (known == archive->areas.end() || at >= known->length)
        return;
    auto& area = areas[{place, load_little<std::int64_t>(&piece[beside::owner]), begin}];
    area.resize(known->length);
    const ConstBytes data = piece.subspan(beside::piece);
    std::ranges::copy(data.first(std::min(data.size(), area.size() - at)), &area[at]);
}

void NewArchive::take(DBRecordFile& file, Code code, std::int32_t company)
{
    if (const Archive* archive = find_archive(code))
        return take(*archive, company, file);
    const auto each = [&](const auto& visit) {
        each_slot(file, code, [&](std::int32_t, ConstBytes record, Result) {
            if (!record.empty())
                visit(record);
        });
    };
    const auto text = [](ConstBytes from) {
        const std::string_view all(reinterpret_cast<const char*>(from.data()), from.size());
        return all.substr(0, all.find('\0'));
    };
    if (code == beside::area && file.entry.length == beside::area_length) {
        each([&](ConstBytes piece) { take_area(piece); });
    } else if (code == beside::password && file.entry.length == beside::password_length) {
        has_passwords = true;
        Statement store(connection.get(), "REPLACE INTO password (user, hash) VALUES (?, ?)");
        each([&](ConstBytes record) {
            store(load_little<std::int32_t>(record.data()), text(record.subspan(beside::hash)));
        });
    } else if (code == beside::setting && file.entry.length == beside::setting_length) {
        Statement store(connection.get(), "REPLACE INTO setting (name, value) VALUES (?, ?)");
        each([&](ConstBytes record) {
            store(text(record.first(beside::value)), load_little<std::int64_t>(&record[beside::value]));
        });
    } else if (DBNumOfExistingRecords(file) > 0) {
        move.left.push_back({code, company, 0, not_found});
    }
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
    change(CMMN::code, [&](std::vector<std::byte>& record) {
        RecordRef<CMMN::Stored> common(record);
        if (common[CMMN::companies] >= companies)
            return false;
        move.left.push_back({CMMN::code, 0, 1, code::archive_damaged});
        common.set(CMMN::companies, companies);
        return true;
    });
    // Enciphered with a key that is no more.
    if (!has_passwords)
        change(TBPU::code, [](std::vector<std::byte>& record) {
            RecordRef<TBPU::Stored>(record).set(TBPU::PUPW, "");
            return true;
        });
    execute(connection.get(), "COMMIT");
}

}

static Result fill(const std::string& volume, const std::string& path, Move& move)
{
    OpenVolume from(volume, cluster_flag::read_only);
    CompanyFile::create(path);
    { const CompanyFile with_all_tables(path); }
    NewArchive archive(path, move);
    const auto tables = from.tables();
    int done = 0;
    for (const auto& [company, codes] : tables) {
        go_on(move, done++, static_cast<int>(tables.size()));
        for (const Code code : codes) {
            DBRecordFile file;
            expect(DBOpenFile(file, from.dictionary, code, home_name(from.common, company), file_mode::read));
            archive.take(file, code, company);
        }
    }
    archive.finish(tables.empty() ? 0 : tables.rbegin()->first);
    return archive.has_passwords ? 0 : without_passwords;
}

Result make_archive(const std::string& volume, const std::string& archive, Move& move)
{
    const Result made = answered([&] {
        const Result filled = fill(volume, archive, move);
        { const CompanyFile with_keys(archive); }
        return CompanyFile::is_sound(archive) ? filled : Result {code::archive_damaged};
    });
    if (!made.ok())
        for (const char* beside : {"", "-wal", "-shm", "-journal"})
            file_system().remove(archive + beside);
    return made;
}

}
