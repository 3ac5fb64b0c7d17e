/*
 * Finds the record files of a volume, a folder or a container, by their names and opens them
 * through its dictionary. The constructor takes the common part of the names from the dictionary's
 * file name, or does without one, and then opens the dictionary; tables, slots and open build on
 * both. A lost dictionary name or a damaged dictionary is made good where the code can do so, and
 * a damaged record file is told instead of ending the work.
 */
#include "database/open_volume.h"

#include "database/aside.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <atomic>
#include <filesystem>

namespace database {

namespace fs = std::filesystem;

// 0 for the common files, -1 for others.
static std::int32_t company_of(std::string_view file, const std::string& common)
{
    // The search begins behind the common part, so that a dot within it doesn't end the name.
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
        // Each digit counts by its place in digits: in base n, digits worth 1 and 2 make n + 2.
        company = company * digits.size() + value;
    }
    // A written 0 is refused, since 0 stands for the common files, and so is a number that needs
    // more than 16 bits.
    return company > 0 && company <= UINT16_MAX ? static_cast<std::int32_t>(company) : -1;
}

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
    // For a container, names fills inside, so it has to be called first; for a folder inside stays
    // empty.
    const bool has_lost_names = names().empty() && !inside.empty();
    if (!has_lost_names && !(GFASubVolumeIsXJ(volume) && is_ours()))
        Kt2ExcLeave(code::not_an_archive, 0);
}

Result OpenVolume::read_dictionary()
{
    Result read = DBOpenDic(
        dictionary, &volume, dictionary_name(common), &volume, store_flag::read | store_flag::swapped);
    // Every entry is loaded once, so that damage in one shows now and not when its table is
    // opened. The first failure is kept.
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
        // The new dictionary states record lengths that the old files needn't have, so open has to
        // compare them from now on.
        is_new_dictionary = true;
        read = read_dictionary();
    }
    expect(read);
}

bool has_no_beginning(Result opened)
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
    // With tags a record of 100 bytes takes 104. Ten of them and the 26 bytes taken off here make
    // 1066, which fits; ten of 96 bytes make 1026, and 1000 / 104 leaves 64.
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
    // A damaged container still gives the files that were found in it; other failures end here.
    if (inside.empty())
        if (const Result found = find_files(volume.container, inside); found != volume_error::damaged)
            expect(found);
    const auto named = std::ranges::find_if(inside, [](const auto& file) { return !file.name.empty(); });
    for (XJDirEntry& entry : inside)
        if (entry.name.empty() && entry.info.type == id("DICT")) {
            // A nameless dictionary takes the beginning of a named file: beside AB.SETT it gets
            // the dictionary name for AB. It is entered in found as well, so that the container
            // knows it by that name.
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
    // A company is entered even when none of its files is in the dictionary.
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

// Files that can't be opened count for nothing here and raise no failure.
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

bool holds_record_files(const std::string& path)
{
    if (FAFileExists(path) == 1)
        return is_container(path);
    // With an error code an unreadable folder gives an empty list, and so false, instead of an
    // exception.
    std::error_code unreadable;
    return fs::is_directory(path, unreadable)
        && std::ranges::any_of(fs::directory_iterator(path, unreadable), [](const fs::directory_entry& file) {
               const std::string name = file.path().filename();
               return name.starts_with("DS") && name.ends_with(".vdic");
           });
}

Result check_volume(const std::string& path, const Move& move)
{
    GFASubVolume volume;
    const Result opened = GFAOpenSubVolume(volume, path, cluster_flag::read_only);
    if (!opened.ok() || !GFASubVolumeIsXJ(volume))
        return opened;
    std::atomic<std::int64_t> done = 0;
    // It starts at 1, so that progress told before the first report has no total of 0.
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
    // A stopped check hasn't seen everything, so its own result gives way.
    return is_stopped ? Result {code::cancelled} : checked;
}

}
