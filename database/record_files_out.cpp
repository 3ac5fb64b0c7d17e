#include "database/record_sum.h"
#include "database/record_volume.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/volumes/record_file.h"
#include "records/CMMN.h"

#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

namespace database {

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
        const std::uint16_t offset
            = side != 0 && segment.second_offset != 0 ? segment.second_offset : segment.offset;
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
    const bool tells_companies
        = archive.code == CMMN::code;  // at a place that all know, most significant byte first
    FDictEntry entry {.length = archive.length,
        .has_tags = !tells_companies,
        .big_endian = tells_companies,
        .pattern = tells_companies ? "*" : "*." + code_text(archive.code)};
    for (const Field& field : archive.fields)
        entry.items.push_back({field.id, static_cast<std::uint16_t>(field.type & item_type::code_mask),
            field.length, field.offset, 1});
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
                {id("bgin"), item_type::integer, 2, beside::begin, 1},
                {id("here"), item_type::integer, 2, beside::at, 1},
                {id("data"), item_type::raw, beside::area_length - beside::piece, beside::piece, 1}},
            beside::area_length));
    entries.emplace(beside::password,
        described(beside::password,
            {{id("user"), item_type::integer, 4, 0, 1},
                {id("hash"), item_type::text, beside::password_length - beside::hash, beside::hash, 1}},
            beside::password_length));
    entries.emplace(beside::setting,
        described(beside::setting,
            {{id("name"), item_type::text, beside::value, 0, 1},
                {id("valu"), item_type::integer, 8, beside::value, 1}},
            beside::setting_length));
    return entries;
}

void write_dictionary(const std::string& path)
{
    DBDictionary dictionary;
    expect(create_store(
        dictionary.store, path, 0, id("DICT"), store_flag::replace | store_flag::create_swapped));
    for (const auto& [code, entry] : all_described())
        expect(DBWriteFDictEntry(dictionary, code, entry));
    expect(SRCloseResFile(dictionary.store));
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
        , way(move, ask("SELECT sum(last) FROM tally WHERE part > ?", 0))
    {
    }
    void take_apart();

private:
    void write(const Archive& archive, std::int32_t company);
    void write_areas();
    void write_passwords();
    void write_settings();
    std::vector<std::int32_t> companies_of(const Archive& archive);
    template <class Visit> void each_known(const Archive& archive, std::int32_t company, const Visit& visit);
    std::vector<std::int32_t> known_ids(const Archive& archive, std::int32_t company);
    void tell_codes();
    std::map<std::int64_t, std::int64_t> known_areas();
    std::int64_t ask(const char* question, std::int64_t about);
    template <class Visit>
    bool each_readable(
        const char* rows, std::int64_t from, std::int64_t to, std::int64_t last_known, const Visit& visit);

    Connection connection;
    const std::string& folder;
    const std::map<Code, FDictEntry> entries;
    Move& move;
    Way way;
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
            way.step();
            visit(run);
            from = run.number(0) + 1;
            step = 1;
        }
        if (row == Row::none)
            break;
        is_whole = false;
        way.step();
        step = from < last_known ? 1 : step * 2;
    }
    return is_whole;
}

std::vector<std::int32_t> Source::companies_of(const Archive& archive)
{
    std::vector<std::int32_t> companies;
    each_readable("SELECT part FROM tally WHERE part >= ? AND part <= ? ORDER BY part", part_of(archive, 0),
        part_of(archive, UINT16_MAX), 0, [&](const Run& run) {
            companies.push_back(static_cast<std::int32_t>(run.number(0) >> 8 & UINT16_MAX));
        });
    // A damaged list doesn't hide their records.
    for (std::int32_t company = 0; company <= UINT16_MAX; ++company) {
        const std::int64_t next = ask(
            "SELECT place FROM record WHERE place > ? ORDER BY place LIMIT 1", first_place(archive, company));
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

// Of each record its entry in the first key, as long as that can be read.
template <class Visit>
void Source::each_known(const Archive& archive, std::int32_t company, const Visit& visit)
{
    const auto key
        = std::ranges::find_if(archive.keys, [](const Key& some) { return !some.segments.empty(); });
    if (key == archive.keys.end())
        return;
    try {
        Statement statement(connection.get(), "SELECT id, key FROM entry WHERE part = ?");
        Run run = statement.run(part_of(archive, company, static_cast<int>(key - archive.keys.begin()) + 1));
        while (run.next())
            visit(static_cast<std::int32_t>(run.number(0)), run, key->segments[0]);
    } catch (const LeaveException& failure) {
        if (!is_damage(failure))
            throw;
    }
}

std::vector<std::int32_t> Source::known_ids(const Archive& archive, std::int32_t company)
{
    std::vector<std::int32_t> ids;
    each_known(archive, company, [&](std::int32_t id, const Run&, const Segment&) { ids.push_back(id); });
    std::ranges::sort(ids);
    return ids;
}

// A person knows a card by its code.
void Source::tell_codes()
{
    std::map<std::pair<Code, std::int32_t>, std::multimap<std::int32_t, LeftBehind*>> tables;
    for (LeftBehind& one : move.left)
        if (one.record != 0)
            tables[{one.archive, one.company}].emplace(one.record, &one);
    for (const auto& [table, cards] : tables)
        each_known(*find_archive(table.first), table.second,
            [&](std::int32_t id, const Run& run, const Segment& segment) {
                const auto [first, last] = cards.equal_range(id);
                if (first != last && segment.kind == SegmentKind::code)
                    for (auto card = first; card != last; ++card)
                        card->second->code = trim(run.text(1).substr(0, segment.length));
            });
}

void Source::write(const Archive& archive, std::int32_t company)
{
    const FDictEntry& entry = entries.at(archive.code);
    FileSpec path;
    expect(record_file_path(entry, path, folder + '/' + home_name(common_name, company)));
    RecordFileWriter file;
    expect(file.create(entry, path));
    const std::int64_t first = first_place(archive, company);
    std::vector<std::int32_t> known = known_ids(archive, company);
    const std::int32_t highest = known.empty() ? 0 : known.back();
    constexpr std::int32_t most_deleted = 1 << 20;  // behind the last one; a damaged number can say anything
    const std::int64_t said = ask("SELECT last FROM tally WHERE part = ?", part_of(archive, company));
    const std::int32_t last_given
        = said > highest && said <= highest + most_deleted ? static_cast<std::int32_t>(said) : highest;
    std::vector<std::int32_t> found;
    std::vector<std::byte> record;
    const bool is_readable
        = each_readable("SELECT place, data, sum FROM record WHERE place >= ? AND place <= ? ORDER BY place",
            first + 1, first + INT32_MAX, first + last_given, [&](const Run& run) {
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

// The row of each, and the place of the record that it belongs to, as their index has them.
std::map<std::int64_t, std::int64_t> Source::known_areas()
{
    std::map<std::int64_t, std::int64_t> places;
    try {
        Statement statement(connection.get(), "SELECT rowid, place FROM area ORDER BY place, owner, begin");
        for (Run run = statement.run(); run.next();)
            places.emplace(run.number(0), run.number(1));
    } catch (const LeaveException& failure) {
        if (!is_damage(failure))
            throw;
    }
    return places;
}

void Source::write_areas()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::area), folder + '/' + common_name + ".AREA"));
    std::int32_t next = 0;
    std::map<std::int64_t, std::int64_t> missing = known_areas();
    const bool is_known = !missing.empty();
    const std::int64_t last = is_known ? missing.rbegin()->first : 0;
    const bool is_readable = each_readable(
        "SELECT rowid, place, owner, begin, data, sum FROM area WHERE rowid >= ? AND rowid <= ? "
        "ORDER BY rowid",
        1, INT64_MAX / 4, last, [&](const Run& run) {
            const ConstBytes data = run.bytes(4);
            const std::int64_t place = run.number(1);
            if (!is_whole(data, run.number(5))) {
                missing[run.number(0)] = place;
                return;
            }
            missing.erase(run.number(0));
            for (std::size_t at = 0; at < data.size(); at += beside::area_length - beside::piece) {
                const ConstBytes piece
                    = data.subspan(at, std::min(data.size() - at, beside::area_length - beside::piece));
                if (is_zero(piece))
                    continue;
                std::array<std::byte, beside::area_length> record {};
                store_little<std::int64_t>(record.data(), place);
                store_little<std::int64_t>(&record[beside::owner], run.number(2));
                store_little<std::uint16_t>(
                    &record[beside::begin], static_cast<std::uint16_t>(run.number(3)));
                store_little<std::uint16_t>(&record[beside::at], static_cast<std::uint16_t>(at));
                std::ranges::copy(piece, &record[beside::piece]);
                expect(file.add(++next, record));
            }
        });
    expect(file.finish());
    std::set<std::int64_t> places;
    for (const auto& [row, place] : missing)
        places.insert(place);
    for (const std::int64_t place : places)
        move.left.push_back(lost_area(place));
    if (!is_readable && !is_known)
        move.left.push_back(lost_area(0));
}

// All of them or none: who had lost his alone would enter without one, and nobody would know.
void Source::write_passwords()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::password), folder + '/' + common_name + ".PASS"));
    std::int32_t next = 0;
    const bool is_readable
        = each_readable("SELECT user, hash FROM password WHERE user >= ? AND user <= ? ORDER BY user", 0,
            INT32_MAX, 0, [&](const Run& run) {
                const std::string hash = run.text(1);
                if (hash.size() > beside::password_length - beside::hash)
                    Kt2ExcLeave(code::archive_too_new, 0);
                std::array<std::byte, beside::password_length> record {};
                store_little<std::int32_t>(record.data(), static_cast<std::int32_t>(run.number(0)));
                std::ranges::copy(std::as_bytes(std::span(hash)), &record[beside::hash]);
                expect(file.add(++next, record));
            });
    if (is_readable)
        expect(file.finish());
    else
        move.left.push_back({beside::password, 0, 0, code::archive_damaged});
}

void Source::write_settings()
{
    RecordFileWriter file;
    expect(file.create(entries.at(beside::setting), folder + '/' + common_name + ".SETT"));
    std::int32_t next = 0;
    const auto write_all = [&] {
        Statement statement(connection.get(), "SELECT value, name FROM setting WHERE name != ?");
        for (Run run = statement.run(std::string_view("identity")); run.next();) {
            const std::string name = run.text(1).substr(0, beside::value);
            std::array<std::byte, beside::setting_length> record {};
            std::ranges::copy(std::as_bytes(std::span(name)), record.begin());
            store_little<std::int64_t>(&record[beside::value], run.number(0));
            expect(file.add(++next, record));
        }
    };
    try {
        write_all();
    } catch (const LeaveException& failure) {
        if (!is_damage(failure))
            throw;
        move.left.push_back({beside::setting, 0, 0, code::archive_damaged});
        return;
    }
    expect(file.finish());
}

void Source::take_apart()
{
    write_dictionary(folder + '/' + dictionary_name(common_name));
    for (const Archive& archive : archives())
        for (const std::int32_t company : companies_of(archive))
            write(archive, company);
    write_areas();
    write_passwords();
    write_settings();
    tell_codes();
    for (const auto& file : std::filesystem::directory_iterator(folder))
        set_file_type(file.path(), id("NORS"), id("VDTA"));
}

}

Result take_apart(const std::string& archive, const std::string& folder, Move& move)
{
    return answered([&] {
        if (!std::filesystem::is_regular_file(archive))
            return Result {file_error::not_found};
        if (holds_record_files(archive))
            return take_out(archive, folder, move);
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

}
