#include "database/aside.h"
#include "database/engine.h"
#include "database/program.h"
#include "database/record_volume.h"
#include "database/renewed_records.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "kt4/volumes/container_check.h"
#include "kt4/volumes/data_store.h"
#include "records/CMMN.h"
#include "records/TBPU.h"
#include "records/TBUT.h"

#include <sqlite3.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <map>
#include <optional>
#include <set>

namespace database {

namespace fs = std::filesystem;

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

// ---- The files of a volume

namespace {

enum class Dictionary { needed, left_closed };

using Tables = std::map<std::int32_t, std::vector<Code>>;

struct OpenVolume {
    OpenVolume(const std::string& path, int flags, Dictionary use = Dictionary::needed)
    {
        expect(GFAOpenSubVolume(volume, path, flags));
        for (const std::string& name : names())
            if (name.starts_with("DS") && name.ends_with(".vdic"))
                common = name.substr(2, name.size() - 7);
        if (common.empty())
            do_without_dictionary();
        if (use == Dictionary::needed)
            open_dictionary();
    }
    std::vector<std::string> names();
    bool is_ours();  // made by put_together or take_apart
    // Of each company, 0 for the common ones: the tables of which it has files.
    Tables tables();
    std::int64_t slots(const Tables& tables);
    // False when the file is damaged, which is told.
    bool open(DBRecordFile& file, Code code, std::int32_t company, Move& move);

    GFASubVolume volume;
    std::vector<XJDirEntry> inside;  // a container's files; a damaged one may have lost names
    DBDictionary dictionary;
    std::string common;

private:
    void do_without_dictionary();
    Result read_dictionary();
    void open_dictionary();
    bool is_new_dictionary = false;
};

bool OpenVolume::is_ours()
{
    const std::vector<std::string> files = names();
    return common == common_name && std::ranges::count(files, common_name + ".SETT") != 0
        && std::ranges::count(files, common_name + ".AREA") != 0;
}

// One of ours may have lost even its name, and with the beginning of a small container go all others.
void OpenVolume::do_without_dictionary()
{
    common = common_name;
    const bool has_lost_names = names().empty() && !inside.empty();
    if (!has_lost_names && !(GFASubVolumeIsXJ(volume) && is_ours()))
        Kt2ExcLeave(code::not_an_archive, 0);
}

Result OpenVolume::read_dictionary()
{
    Result read = DBOpenDic(
        dictionary, &volume, dictionary_name(common), &volume, store_flag::read | store_flag::swapped);
    for (const Code code : read.ok() ? record_files_of(dictionary) : std::vector<Code>()) {
        FDictEntry entry;
        if (read.ok())
            read = DBLoadFDictEntry(dictionary, code, entry);
    }
    return read;
}

// A damaged one in a folder is made anew where we know what it said.
void OpenVolume::open_dictionary()
{
    Result read = read_dictionary();
    FileSpec path;
    if (!read.ok() && !GFASubVolumeIsXJ(volume) && is_ours()
        && GFAGetRealFS(&volume, path, dictionary_name(common)).ok()) {
        dictionary = {};
        write_dictionary(path);
        is_new_dictionary = true;
        read = read_dictionary();
    }
    expect(read);
}

// Whether a record file lacks its beginning, or has another one's.
static bool has_no_beginning(Result opened)
{
    return opened == bad_argument || opened == file_error::end_of_file || opened == file_error::input_output;
}

bool OpenVolume::open(DBRecordFile& file, Code code, std::int32_t company, Move& move)
{
    const Result opened = DBOpenFile(file, dictionary, code, home_name(common, company), file_mode::read);
    const bool is_damaged = has_no_beginning(opened);
    if (!is_damaged)
        expect(opened);
    // Records of an earlier length would be taken for others.
    const std::int64_t tag = file.entry.has_tags ? 4 : 0;
    const bool fits = is_damaged || !is_new_dictionary
        || (GFAGetEof(file.file) - (tag != 0 ? 26 : 0)) % (file.entry.length + tag) == 0;
    if (is_damaged || !fits)
        tell_table(move, code, company);
    return !is_damaged && fits;
}

std::vector<std::string> OpenVolume::names()
{
    std::vector<std::string> names;
    if (!GFASubVolumeIsXJ(volume)) {
        for (const auto& file : fs::directory_iterator(volume.folder))
            if (file.is_regular_file())
                names.push_back(file.path().filename());
        return names;
    }
    if (inside.empty())
        if (const Result found = find_files(volume.container, inside); found != volume_error::damaged)
            expect(found);
    const auto named = std::ranges::find_if(inside, [](const auto& file) { return !file.name.empty(); });
    for (XJDirEntry& entry : inside)
        if (entry.name.empty() && entry.info.type == id("DICT")) {
            const std::string beside = named == inside.end() ? common_name : to_utf8(named->name);
            entry.name = from_utf8(dictionary_name(beside.substr(0, beside.find('.'))));
            volume.container.found.emplace(entry.name, entry.chunk);
        }
    for (const XJDirEntry& entry : inside)
        if (!entry.name.empty())
            names.push_back(to_utf8(entry.name));
    return names;
}

Tables OpenVolume::tables()
{
    Tables tables;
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

std::int64_t OpenVolume::slots(const Tables& tables)
{
    std::int64_t slots = 0;
    DBRecordFile file;
    for (const auto& [company, codes] : tables)
        for (const Code code : codes)
            if (DBOpenFile(file, dictionary, code, home_name(common, company), file_mode::read).ok())
                slots += DBNumOfExistingRecords(file);
    return slots;
}

// Calls for each record, with nothing for a free slot. A record file without tags tells deleted ones by their
// first word; some tables there begin with a 0 all the same.
template <class Visit> void each_slot(DBRecordFile& file, Code code, Way& way, const Visit& visit)
{
    std::vector<std::byte> record(static_cast<std::size_t>(file.entry.length));
    constexpr int most_damaged = 1000;  // then it isn't a few records, but the file
    const std::int32_t slots = DBNumOfExistingRecords(file);
    int unreadable = 0;
    for (std::int32_t number = 1; number <= slots; ++number) {
        way.step();
        const Result read = DBGetRecord(file, number, record);
        if (!read.ok()) {
            if (++unreadable > most_damaged)
                expect(read);
            visit(number, ConstBytes(), read);
            continue;
        }
        const bool is_bare = !file.entry.has_tags && code != CMMN::code && code != id("TBXF");
        const bool is_free
            = read != 0 || (is_bare && load_little<std::int32_t>(record.data()) == 0) || is_zero(record);
        visit(number, is_free ? ConstBytes() : ConstBytes(record), Result {0});
    }
}

}

bool holds_record_files(const std::string& path)
{
    if (FAFileExists(path) == 1)
        return is_container(path);
    std::error_code unreadable;
    return fs::is_directory(path, unreadable)
        && std::ranges::any_of(fs::directory_iterator(path, unreadable), [](const fs::directory_entry& file) {
               const std::string name = file.path().filename();
               return name.starts_with("DS") && name.ends_with(".vdic");
           });
}

// ---- Out of a container

// The pieces of a record's areas lie together: what is lost belongs to those before and behind it, or to one
// between them, which nothing names any more.
static void tell_lost_areas(DBRecordFile& file, const std::vector<std::int32_t>& lost, Move& move)
{
    std::vector<std::byte> piece(static_cast<std::size_t>(file.entry.length));
    const std::int32_t slots = DBNumOfExistingRecords(file);
    const auto place_from = [&](std::int32_t number, int step) {
        while (number > 0 && number <= slots && DBGetRecord(file, number, piece) != 0)
            number += step;
        return number > 0 && number <= slots ? load_little<std::int64_t>(piece.data()) : 0;
    };
    std::set<std::int64_t> places;
    for (const std::int32_t number : lost) {
        const std::int64_t before = place_from(number, -1);
        const std::int64_t behind = place_from(number, 1);
        places.insert({before, behind, before == behind ? before : 0});
    }
    for (const std::int64_t place : places)
        move.left.push_back(lost_area(place));
}

// Takes the records out of a salvaged file that lie in its gaps, and names them.
static void drop_incomplete(const DBDictionary& dictionary, Code code, std::int32_t company,
    const std::string& home, const std::vector<FileGap>& gaps, Move& move)
{
    DBRecordFile file;
    const Result opened = DBOpenFile(file, dictionary, code, home, file_mode::read_write);
    const bool ends_early = !gaps.empty() && gaps.back().to == FileGap::unknown_end;
    if (has_no_beginning(opened) || (opened.ok() && ends_early && DBNumOfExistingRecords(file) == 0)) {
        tell_table(move, code, company);
        expect(DBCloseFile(file));
        expect(DBDeleteFile(dictionary, code, home));
        return;
    }
    expect(opened);
    const std::int64_t begin = file.entry.has_tags ? 26 : 0;
    const std::int64_t length = file.entry.length + (file.entry.has_tags ? 4 : 0);
    const std::int32_t slots = DBNumOfExistingRecords(file);
    std::int32_t done = 0;
    std::vector<std::int32_t> lost;
    for (const auto& [from, to] : gaps)
        for (auto number = std::max<std::int64_t>(done, (from - begin) / length) + 1;
             number <= slots && begin + (number - 1) * length < to; ++number) {
            done = static_cast<std::int32_t>(number);
            if (DBDelRecord(file, done) == 0)
                lost.push_back(done);
        }
    if (code == beside::area) {
        tell_lost_areas(file, lost, move);
        if (ends_early)
            move.left.push_back(lost_area(0));
    } else if (code == beside::leaving || code == beside::arrived) {
        tell_table(move, code);
    } else {
        for (const std::int32_t number : lost)
            move.left.push_back({code, company, number, code::archive_damaged});
        if (ends_early)
            move.left.push_back({code, company, 0, code::archive_damaged, Lost::perhaps_the_last});
    }
    if (file.entry.has_tags) {
        expect(gather_free_slots(file));
        expect(DBClearDirtyFlag(file));
    }
    expect(DBCloseFile(file));
}

static Result salvage(OpenVolume& from, std::optional<BlockOwners>& owners, const std::string& name,
    const std::string& path, std::vector<FileGap>& gaps, const CopyProgress& progress)
{
    const auto entry = std::ranges::find(from.inside, from_utf8(name), &XJDirEntry::name);
    if (entry == from.inside.end())
        return file_error::not_found;
    if (!owners)
        if (const Result gathered = owners.emplace().gather(from.volume.container, from.inside, progress);
            !gathered.ok())
            return gathered;
    std::unique_ptr<OpenFile> file;
    if (const Result made = open_disk_file(file, path, FileAccess::create); !made.ok())
        return made;
    const Result salvaged = salvage_file(from.volume.container, *owners, *entry, *file, gaps, progress);
    const Result closed = file->close();
    return salvaged.ok() ? closed : salvaged;
}

// Files whose names are lost still lie where put_together made them: those of a company after another's, in
// the dictionary's order. A file gets a name back when no other one can be its own.
class LostNames {
public:
    LostNames(OpenVolume& from, OpenVolume& taken, Move& move);
    // Those that have one again.
    std::vector<std::string> give_back();

private:
    struct Table {
        std::string name;
        Code code = 0;
        std::int32_t company = 0;
        FDictEntry entry;
    };
    bool may_be(const XJDirEntry& file, const Table& table);
    void name_between(std::span<XJDirEntry*> files, std::span<const Table> tables);

    OpenVolume& from;
    Move& move;
    std::vector<Table> all;
    std::vector<std::string> found;
};

LostNames::LostNames(OpenVolume& from, OpenVolume& taken, Move& move)
    : from(from)
    , move(move)
{
    Tables known = taken.tables();
    known[0];  // a small archive may have lost all names
    known[1];
    for (const auto& [company, codes] : known)
        for (const Code code : record_files_of(taken.dictionary)) {
            Table table {.code = code, .company = company};
            expect(DBLoadFDictEntry(taken.dictionary, code, table.entry));
            expect(record_file_path(table.entry, table.name, home_name(from.common, company)));
            table.name = FAGetFileName(table.name);
            all.push_back(std::move(table));
        }
}

bool LostNames::may_be(const XJDirEntry& file, const Table& table)
{
    const bool has_tags = table.entry.has_tags;
    const std::int32_t records = file.info.length - (has_tags ? 26 : 0);
    BTCluster& cluster = from.volume.container.cluster;
    return records >= 0 && records % (table.entry.length + (has_tags ? 4 : 0)) == 0
        && BTChunkNumIndex(cluster, file.chunk) == table.entry.indexes
        && std::ranges::all_of(table.entry.keys, [&](const DBKey& key) {
               BTIndexRecord index;
               return BTChunkIndexInfo(cluster, file.chunk, key.index, index).ok()
                   && index.key_type == key.type && index.key_length == key.length;
           });
}

// Each file takes the first table that it can, then the last one: where both are the same there is no doubt.
// Of the others all tables are named that they may be.
void LostNames::name_between(std::span<XJDirEntry*> files, std::span<const Table> tables)
{
    std::vector<std::size_t> first;
    std::size_t next = 0;
    for (const XJDirEntry* file : files) {
        while (next < tables.size() && !may_be(*file, tables[next]))
            ++next;
        first.push_back(next++);
    }
    const bool all_fit = first.empty() || first.back() < tables.size();
    std::set<std::size_t> doubtful;
    std::size_t end = tables.size();
    for (std::size_t i = files.size(); i-- > 0;) {
        while (all_fit && !may_be(*files[i], tables[end - 1]))
            --end;
        end -= all_fit;
        if (all_fit && first[i] == end) {
            files[i]->name = from_utf8(tables[end].name);
            from.volume.container.found.emplace(files[i]->name, files[i]->chunk);
            found.push_back(tables[end].name);
            continue;
        }
        for (std::size_t table = all_fit ? first[i] : 0; table < tables.size() && table <= end; ++table)
            if (may_be(*files[i], tables[table]))
                doubtful.insert(table);
    }
    for (const std::size_t table : doubtful)
        tell_table(move, tables[table].code, tables[table].company);
}

std::vector<std::string> LostNames::give_back()
{
    std::erase_if(from.inside, [](const XJDirEntry& file) { return file.chunk == XJDirEntry::no_chunk; });
    std::vector<std::pair<XJDirEntry*, std::size_t>> files;  // with the places of their tables, or behind all
    for (XJDirEntry& file : from.inside) {
        const auto table = std::ranges::find(all, to_utf8(file.name), &Table::name);
        files.emplace_back(&file, static_cast<std::size_t>(table - all.begin()));
    }
    std::ranges::sort(files, {}, [](const auto& file) { return file.first->chunk; });
    std::vector<XJDirEntry*> nameless;
    std::vector<std::size_t> known;
    for (const auto& [file, table] : files)
        if (file->name.empty())
            nameless.push_back(file);
        else if (table < all.size())
            known.push_back(table);
    if (!std::ranges::is_sorted(known)) {  // somebody else made it
        for (const Table& table : all)
            if (std::ranges::find(from.inside, from_utf8(table.name), &XJDirEntry::name) == from.inside.end()
                && std::ranges::any_of(nameless, [&](const auto* file) { return may_be(*file, table); }))
                tell_table(move, table.code, table.company);
        return found;
    }
    nameless.clear();
    std::size_t behind = 0;
    for (const auto& [file, table] : files)
        if (file->name.empty()) {
            nameless.push_back(file);
        } else if (table < all.size()) {
            name_between(nameless, std::span(all).subspan(behind, table - behind));
            nameless.clear();
            behind = table + 1;
        }
    name_between(nameless, std::span(all).subspan(behind));
    return found;
}

Result take_out(const std::string& container, const std::string& folder, Move& move)
{
    OpenVolume from(container, cluster_flag::read_only, Dictionary::left_closed);
    const std::vector<std::string> files = from.names();
    const bool is_ours = from.is_ours();
    if (std::ranges::find(files, dictionary_name(from.common)) == files.end())
        write_dictionary(folder + '/' + dictionary_name(from.common));
    std::map<std::string, std::vector<FileGap>> damaged;
    std::optional<BlockOwners> owners;
    // Their bar goes once from its beginning to its end. Each that must be salvaged has one of its own.
    std::int64_t all = 0;
    for (const XJDirEntry& file : from.inside)
        all += std::max(file.info.length, 0);
    std::int64_t copied_before = 0;
    std::int64_t length = 0;
    const auto tell = [&](std::int64_t done, std::int64_t of) {
        length = of;
        return move.progress && move.progress(std::min(copied_before + done, all), all);
    };
    const auto take = [&](const std::string& name) {
        FileSpec path;
        if (!FASetFileSpec(path, folder + '/', name).ok())
            return Result {0};  // no file of an archive is called so
        const Result copied = GFACopyFileFromSubVol(
            &from.volume, path, name, id("NORS"), id("VDTA"), copy_flag::replace, tell);
        copied_before += std::exchange(length, 0);
        if (copied.ok()) {
            damaged.erase(name);
            return copied;
        }
        if (copied == stopped_by_caller)
            return Result {code::cancelled};
        if (name == dictionary_name(common_name) && is_ours && copied != file_error::disk_full) {
            write_dictionary(folder + '/' + name);
            return Result {0};
        }
        if (copied == file_error::disk_full)
            return copied;
        const Result salvaged = salvage(from, owners, name, path, damaged[name], move.progress);
        return salvaged.ok() ? Result {0} : salvaged == stopped_by_caller ? Result {code::cancelled} : copied;
    };
    for (const std::string& name : files)
        if (const Result taken = take(name); !taken.ok())
            return taken;
    if (std::ranges::find(from.inside, "", &XJDirEntry::name) != from.inside.end()) {
        OpenVolume taken(folder, 0);
        const std::vector<std::string> found = LostNames(from, taken, move).give_back();
        if (files.empty() && found.empty())
            return code::archive_damaged;
        for (const std::string& name : found)
            if (const Result copied = take(name); !copied.ok())
                return copied;
    }
    OpenVolume taken(folder, 0);
    for (const auto& [company, codes] : taken.tables())
        for (const Code code : codes) {
            const std::string home = home_name(from.common, company);
            FDictEntry entry;
            FileSpec path;
            expect(DBLoadFDictEntry(taken.dictionary, code, entry));
            expect(record_file_path(entry, path, home));
            const auto salvaged = damaged.find(FAGetFileName(path));
            if (salvaged == damaged.end())
                continue;
            if (code == beside::password || code == beside::setting) {  // all of them or none
                fs::remove(folder + '/' + path);
                move.left.push_back({code, company, 0, code::archive_damaged});
                continue;
            }
            drop_incomplete(taken.dictionary, code, company, home, salvaged->second, move);
        }
    return 0;
}

// ---- From a folder into a container

// Answers how many slots there were.
static std::int32_t implode_db(
    OpenVolume& from, const DBDictionary& to, Code code, std::int32_t company, Move& move, Way& way)
{
    const std::string new_name = home_name(common_name, company);
    const auto tell = [&](std::int32_t number, std::int32_t reason) {
        move.left.push_back({code, company, number, reason});
    };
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
                const ConstBytes beginning = record.first(std::min<std::size_t>(record.size(), 32));
                move.left.back().beginning.assign(beginning.begin(), beginning.end());
            }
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
    const std::int32_t slots = DBNumOfExistingRecords(copy);
    expect(DSClose(copy));
    expect(DBCloseFile(old));
    return slots;
}

// Whether a container holds together; a folder only has to be there.
static Result check_volume(const std::string& path, const Move& move)
{
    GFASubVolume volume;
    const Result opened = GFAOpenSubVolume(volume, path, cluster_flag::read_only);
    if (!opened.ok() || !GFASubVolumeIsXJ(volume))
        return opened;
    std::atomic<std::int64_t> done = 0;
    std::atomic<std::int64_t> all = 1;
    std::atomic<bool> is_stopped = false;
    const auto tell = [&](std::int64_t blocks, std::int64_t of) {
        done = blocks;
        all = of;
        return is_stopped.load();
    };
    std::string damaged;
    const Result checked = do_aside([&] { return check_container(volume.container, damaged, tell); },
        [&] { is_stopped = is_stopped || (move.progress && move.progress(done, all)); });
    return is_stopped ? Result {code::cancelled} : checked;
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

class NewArchive {
public:
    NewArchive(const std::string& path, Move& move, std::int64_t records)
        : connection(connect(path, SQLITE_OPEN_READWRITE))
        , move(move)
        , way(move, records)
    {
        execute(connection.get(), "PRAGMA synchronous = FULL; BEGIN; DELETE FROM layout");
    }
    void take(DBRecordFile& file, Code code, std::int32_t company);
    void finish(std::int32_t companies);
    bool has_passwords = false;

private:
    void take(const Archive& archive, std::int32_t company, DBRecordFile& file);
    void take_area(ConstBytes piece);
    class Texts;
    std::int32_t highest_number(const Archive& archive);  // of the common ones

    Connection connection;
    Move& move;
    Way way;
    std::map<std::tuple<std::int64_t, std::int64_t, std::int64_t>, std::vector<std::byte>> areas;
    bool has_settings = false;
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
    each_slot(file, archive.code, way, [&](std::int32_t number, ConstBytes record, Result read) {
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

// Puts the pieces of texts together. One that lacks some is left out, and then not all are there.
class NewArchive::Texts {
public:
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
        if (at == 0) {
            all_there = all_there && text.empty();
            text.clear();
        }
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
    NewArchive archive(path, move, from.slots(tables));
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
        for (const char* beside : {"", "-wal", "-shm", "-journal", "-preset"})
            file_system().remove(whole + beside);
    };
    remove();
    const Result made = answered([&] {
        Result filled = check_volume(volume, move);
        if (filled == code::cancelled)
            return filled;
        filled = filled.ok() ? fill(volume, whole, move) : fill_from_copies(volume, whole, move);
        if (!filled.ok())
            return filled;
        move.progress = {};  // the keys have a window of their own
        if (const Result renewed = renew_missing(whole, move); renewed == without_passwords)
            filled = renewed;
        file_system().remove(whole + "-preset");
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
