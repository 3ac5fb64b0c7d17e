// Record files out of a container. Of a damaged one come all records that can still be read.
#include "database/open_volume.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <set>

namespace database {

// The pieces of a record's areas lie together: what is lost belongs to those before and behind it, or to one
// between them, which nothing names any more.
static void tell_lost_areas(DBRecordFile& file, const std::vector<std::int32_t>& lost, Move& move)
{
    std::vector<std::byte> piece(static_cast<std::size_t>(file.entry.length));
    const std::int32_t slots = DBNumOfExistingRecords(file);
    // Goes from a lost slot, down or up as `step` says, to the nearest record that can still be
    // read, and answers the place at the start of its piece. Lost slots next to it are passed over
    // too. 0 means that none is left on that side.
    const auto place_from = [&](std::int32_t number, int step) {
        while (number > 0 && number <= slots && DBGetRecord(file, number, piece) != 0)
            number += step;
        return number > 0 && number <= slots ? load_little<std::int64_t>(piece.data()) : 0;
    };
    std::set<std::int64_t> places;
    for (const std::int32_t number : lost) {
        const std::int64_t before = place_from(number, -1);
        const std::int64_t behind = place_from(number, 1);
        // With the same place on both sides the lost piece counts as that one's, so 7 and 7 leave
        // just 7. Between 7 and 9 it may be of either or of one in between, for which the 0
        // stands. The set tells a place once, however many pieces it lost.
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
    // Nothing can be kept of a file without a beginning, nor of one that breaks off before its
    // first slot: the whole table is told and its file deleted. Other failures to open leave by
    // expect.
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
    // A gap costs all records that it touches, even by one byte. With 100 bytes a record behind
    // 26, a gap from 250 to 460 begins in record (250 - 26) / 100 + 1 = 3 and drops 3, 4 and 5, as
    // 6 begins at 526. `done` keeps a second gap in record 5 from dropping it again, and starts a
    // gap that lies before the first record at number 1.
    for (const auto& [from, to] : gaps)
        for (auto number = std::max<std::int64_t>(done, (from - begin) / length) + 1;
             number <= slots && begin + (number - 1) * length < to; ++number) {
            done = static_cast<std::int32_t>(number);
            if (DBDelRecord(file, done) == 0)
                lost.push_back(done);
        }
    // What is told depends on the table: areas by the places of their neighbours, leaving and
    // arrived once as a whole, others record by record. How many records followed a broken end
    // can't be known, so one entry with number 0 stands for them.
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
        // Comes after the deletes, and before the flag is cleared: if gathering fails, expect
        // leaves and DBClearDirtyFlag isn't reached.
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
    // Gathered for the first damaged file only and kept for the others. After a failure `owners`
    // counts as filled all the same, so the caller must give up then, as take_out does.
    if (!owners)
        if (const Result gathered = owners.emplace().gather(from.volume.container, from.inside, progress);
            !gathered.ok())
            return gathered;
    std::unique_ptr<OpenFile> file;
    if (const Result made = open_disk_file(file, path, FileAccess::create); !made.ok())
        return made;
    const Result salvaged = salvage_file(from.volume.container, *owners, *entry, *file, gaps, progress);
    // Closed however the salvage went. The salvage's own failure goes first; that of close is
    // answered only when there was no other.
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
    // Takes all record files of the dictionary for each company, not just those in `codes`: the
    // missing ones are those looked for. name_between relies on the order that `all` gets here.
    for (const auto& [company, codes] : known)
        for (const Code code : record_files_of(taken.dictionary)) {
            Table table {.code = code, .company = company};
            expect(DBLoadFDictEntry(taken.dictionary, code, table.entry));
            expect(record_file_path(table.entry, table.name, home_name(from.common, company)));
            table.name = FAGetFileName(table.name);
            all.push_back(std::move(table));
        }
}

// A file may be a table's when its length is a whole number of records and its indexes agree in
// count, types and key lengths. With 96 bytes a record and tags, 326 bytes fit (3 times 100 behind
// 26), but 300 don't. A file without records fits any record length, so only its indexes decide.
bool LostNames::may_be(const XJDirEntry& file, const Table& table)
{
    const bool has_tags = table.entry.has_tags;
    // Still bytes, not a count of records; below 0 the file is too short even for what comes
    // before the first record.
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
        // A file that finds no table gets tables.size() or more, as `next` goes on past the end.
        // So the last value alone tells whether all fit.
        first.push_back(next++);
    }
    const bool all_fit = first.empty() || first.back() < tables.size();
    std::set<std::size_t> doubtful;
    std::size_t end = tables.size();
    // Now from behind. `end` can't run below 0, since the first pass found a table for each file.
    // Take tables A, B and C, a file that may be A or B and one that may only be C: the second
    // gets C both ways and is named, the first gets A, then B, and stays in doubt.
    for (std::size_t i = files.size(); i-- > 0;) {
        while (all_fit && !may_be(*files[i], tables[end - 1]))
            --end;
        end -= all_fit;
        if (all_fit && first[i] == end) {
            // salvage finds its entry in from.inside by this name, so it must be there before
            // take_out takes the file.
            files[i]->name = from_utf8(tables[end].name);
            from.volume.container.found.emplace(files[i]->name, files[i]->chunk);
            found.push_back(tables[end].name);
            continue;
        }
        // When not all files fit, their positions prove nothing and all tables of the span are
        // tried. Otherwise only those from the file's first possible table to its last are.
        for (std::size_t table = all_fit ? first[i] : 0; table < tables.size() && table <= end; ++table)
            if (may_be(*files[i], tables[table]))
                doubtful.insert(table);
    }
    for (const std::size_t table : doubtful)
        tell_table(move, tables[table].code, tables[table].company);
}

std::vector<std::string> LostNames::give_back()
{
    // Must come before the pointers into from.inside are taken, as erasing moves the entries
    // behind.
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
    // Positions help only where the named files lie in the order of `all`. Otherwise no file gets
    // a name, and a table without a file is told if a nameless one may be it.
    if (!std::ranges::is_sorted(known)) {  // somebody else made it
        for (const Table& table : all)
            if (std::ranges::find(from.inside, from_utf8(table.name), &XJDirEntry::name) == from.inside.end()
                && std::ranges::any_of(nameless, [&](const auto* file) { return may_be(*file, table); }))
                tell_table(move, table.code, table.company);
        return found;
    }
    nameless.clear();
    std::size_t behind = 0;
    // A named file bounds the nameless ones before it: between tables 3 and 7 only 4, 5 and 6 are
    // open to them. A file whose name is no table's doesn't end the run.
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
    // The volumes opened on the folder further down load the layout of their tables from a
    // dictionary.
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
        // Kept so that copied_before moves on by the whole file when its copy ends, even one that
        // broke off halfway.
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
            // A whole copy replaces a salvaged one of the same name, whose gaps no longer hold.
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
        // damaged[name] makes an entry even if no gaps are found, so the last loop looks at each
        // salvaged file. Unless it was cancelled, a failed salvage answers with the failure of the
        // copy before it.
        const Result salvaged = salvage(from, owners, name, path, damaged[name], move.progress);
        return salvaged.ok() ? Result {0} : salvaged == stopped_by_caller ? Result {code::cancelled} : copied;
    };
    for (const std::string& name : files)
        if (const Result taken = take(name); !taken.ok())
            return taken;
    // Entries with an empty name have lost theirs. They wait until the named files are in the
    // folder, since LostNames learns from those which companies there are.
    if (std::ranges::find(from.inside, "", &XJDirEntry::name) != from.inside.end()) {
        OpenVolume taken(folder, 0);
        const std::vector<std::string> found = LostNames(from, taken, move).give_back();
        if (files.empty() && found.empty())
            return code::archive_damaged;
        for (const std::string& name : found)
            if (const Result copied = take(name); !copied.ok())
                return copied;
    }
    // Opened anew, as files that got their names back may have come into the folder since.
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
                std::filesystem::remove(folder + '/' + path);
                move.left.push_back({code, company, 0, code::archive_damaged});
                continue;
            }
            drop_incomplete(taken.dictionary, code, company, home, salvaged->second, move);
        }
    return 0;
}

}
