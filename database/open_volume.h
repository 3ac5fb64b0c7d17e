// The record files of a volume: a folder or a container, ours or an earlier installation's.
#pragma once

#include "database/record_volume.h"
#include "kt4/base/integer.h"
#include "kt4/volumes/container_check.h"
#include "kt4/volumes/data_store.h"
#include "records/CMMN.h"

#include <map>
#include <string>
#include <vector>

namespace database {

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

// Whether a record file lacks its beginning, or has another one's.
bool has_no_beginning(Result opened);
// Whether a container holds together; a folder only has to be there.
Result check_volume(const std::string& path, const Move& move);

}
