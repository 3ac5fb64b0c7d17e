/*
 * Answers questions about archives and their keys from the table that archives() returns. The
 * lookup by code and the test for detail archives each build an index at their first call and keep
 * it. The lookup's index points into the table, so the table has to stay in place and unchanged.
 */
#include "database/archive.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace database {

const Archive* find_archive(Code code)
{
    static const auto by_code = [] {
        std::unordered_map<Code, const Archive*> all;
        for (const Archive& archive : archives())
            all.emplace(archive.code, &archive);
        return all;
    }();
    const auto found = by_code.find(code);
    return found == by_code.end() ? nullptr : found->second;
}

bool has_key(const Archive& archive, int key)
{
    // The range test has to come first, since key_of takes key - 1 as an index without a check.
    return key >= 1 && key <= static_cast<int>(archive.keys.size()) && !key_of(archive, key).segments.empty();
}

const Key& key_of(const Archive& archive, int key)
{
    return archive.keys[static_cast<std::size_t>(key - 1)];
}

int entries_of(const Key& key)
{
    if (key.segments.empty())
        return 0;
    return std::ranges::any_of(key.segments, &Segment::second_offset) ? 2 : 1;
}

bool is_detail(const Archive& archive)
{
    static const auto details = [] {
        std::unordered_set<Code> all;
        for (const Archive& master : archives())
            all.insert(master.rows);
        return all;
    }();
    return details.contains(archive.code);
}

bool has_card_header(const Archive& archive)
{
    switch (archive.code) {
    case id("DBLP"):
    case id("LGLG"):
    case id("IERR"):
    case id("CMMN"):
        return false;
    default:
        return !is_detail(archive);
    }
}

}
