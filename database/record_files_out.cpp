/*
 * Writes an archive's rows into a folder of record files that a dictionary describes. The
 * dictionary comes first, from the same descriptions by which the files are then created; the
 * tables follow company by company, and after them areas, texts, passwords and settings, packed
 * into records of fixed length. Source does this over one connection and adds to move.left what
 * can't be read; when all is written, the lost cards are given their codes. A damaged archive is
 * gone through a second time, from a copy of the rows that could still be saved.
 */
#include "database/record_sum.h"
#include "database/record_volume.h"
#include "database/saved_rows.h"
#include "kt4/base/integer.h"
#include "kt4/base/text.h"
#include "kt4/volumes/record_file.h"
#include "records/CMMN.h"

#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <functional>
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
        // A key has at most 100 bytes: after a text of 70, the next of 60 is cut to 30. A number
        // or date can't be cut, so if it needs 4 bytes and 2 are left, the key ends before it.
        // What would follow is left off as well, and the key stays a beginning of the full one.
        const int length = std::min<int>(segment.length, longest_key - described.length);
        if (length == 0 || (!is_text && length < segment.length))
            break;
        // The second side reads its own offset where the segment has one; 0 means that both sides
        // use the same field.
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
        // Keys without segments, and those beyond the highest number of indexes, are left out. The
        // index numbers of the others therefore follow each other without gaps.
        if (key.segments.empty() || entry.indexes == most_indexes)
            continue;
        // A key with two sides gives two descriptions under one index number, so the count goes up
        // only after this loop.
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

// Both write_dictionary and Source take their descriptions from here, so the record files agree
// with the dictionary beside them.
static std::map<Code, FDictEntry> all_described()
{
    std::map<Code, FDictEntry> entries;
    for (const Archive& archive : archives())
        entries.emplace(archive.code, described(archive));
    // write_areas fills records by these offsets and take_area reads them so; a change of the
    // layout concerns all three.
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
    for (const Code texts : {beside::leaving, beside::arrived})
        entries.emplace(texts,
            described(texts,
                {{id("plac"), item_type::integer, 8, 0, 1},
                    {id("part"), item_type::integer, 8, beside::text_part, 1},
                    {id("card"), item_type::integer, 4, beside::text_card, 1},
                    {id("leng"), item_type::integer, 4, beside::text_size, 1},
                    {id("here"), item_type::integer, 4, beside::text_at, 1},
                    {id("data"), item_type::raw, beside::text_length - beside::text, beside::text, 1}},
                beside::text_length));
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
    void write_texts(Code table, const char* rows);
    using Fill = std::function<void(const Run& row, std::span<std::byte> record)>;
    void write_all_or_none(Code table, const char* rows, const Fill& fill);
    Result create(RecordFileWriter& file, Code table);
    std::set<std::int32_t> companies_of(const Archive& archive);
    template <class Visit> void each_known(const Archive& archive, std::int32_t company, const Visit& visit);
    std::vector<std::int32_t> known_ids(const Archive& archive, std::int32_t company);
    void tell_codes();
    std::int64_t ask(const char* question, std::int64_t about);

    // Declared before `way`, because the constructor asks over this connection how many records
    // `way` has to count, and members are made in the order of their declaration.
    Connection connection;
    // Only a reference: the string has to outlive the Source.
    const std::string& folder;
    const std::map<Code, FDictEntry> entries;
    Move& move;
    Way way;
};

// Whether what failed is that the file is damaged: the rest of it may still be read.
bool is_damage(const LeaveException& failure)
{
    return failure.code == code::archive_damaged || failure.code == file_error::input_output;
}

std::int64_t Source::ask(const char* question, std::int64_t about)
{
    Statement statement(connection.get(), question);
    Run run = statement.run(about);
    return run.next() ? run.number(0) : 0;
}

std::set<std::int32_t> Source::companies_of(const Archive& archive)
{
    std::set<std::int32_t> companies;
    Statement tallies(connection.get(), "SELECT part FROM tally WHERE part >= ? AND part <= ?");
    for (Run run = tallies.run(part_of(archive, 0), part_of(archive, UINT16_MAX)); run.next();)
        companies.insert(static_cast<std::int32_t>(run.number(0) >> 8 & UINT16_MAX));
    // A damaged list doesn't hide their records.
    for (std::int32_t company = 0; company <= UINT16_MAX; ++company) {
        // One question for each company that has records, not for each record. With records in 0
        // and 5 only, the first answer gives 0, the next question starts at 1 and finds 5, and the
        // one from 6 finds no more of this table and ends the search.
        const std::int64_t next = ask(
            "SELECT place FROM record WHERE place > ? ORDER BY place LIMIT 1", first_place(archive, company));
        if (next >> 48 != archive.number)
            break;
        company = static_cast<std::int32_t>(next >> 32 & UINT16_MAX);
        companies.insert(company);
    }
    return companies;
}

// Of each record its entry in the first key.
template <class Visit>
void Source::each_known(const Archive& archive, std::int32_t company, const Visit& visit)
{
    const auto key
        = std::ranges::find_if(archive.keys, [](const Key& some) { return !some.segments.empty(); });
    if (key == archive.keys.end())
        return;
    Statement statement(connection.get(), "SELECT id, key FROM entry WHERE part = ?");
    Run run = statement.run(part_of(archive, company, static_cast<int>(key - archive.keys.begin()) + 1));
    while (run.next())
        visit(static_cast<std::int32_t>(run.number(0)), run, key->segments[0]);
}

std::vector<std::int32_t> Source::known_ids(const Archive& archive, std::int32_t company)
{
    std::vector<std::int32_t> ids;
    each_known(archive, company, [&](std::int32_t id, const Run&, const Segment&) { ids.push_back(id); });
    // The entries come in no promised order, and write takes the last number for the highest.
    std::ranges::sort(ids);
    return ids;
}

// A person knows a card by its code.
void Source::tell_codes()
{
    // Holds pointers into move.left, so nothing may be added to that vector until the loops are
    // done. It is a multimap because one record can be told more than once.
    std::map<std::pair<Code, std::int32_t>, std::multimap<std::int32_t, LeftBehind*>> tables;
    for (LeftBehind& one : move.left)
        if (one.record != 0)
            tables[{one.archive, one.company}].emplace(one.record, &one);
    for (const auto& [table, cards] : tables)
        each_known(*find_archive(table.first), table.second,
            [&](std::int32_t id, const Run& run, const Segment& segment) {
                const auto [first, last] = cards.equal_range(id);
                // Only a key that begins with a code helps. Its text may go on with other
                // segments, so no more than the length of the first is taken, and then trimmed.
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
    // `known` holds the numbers that the keys name, `found` those whose rows were taken, and
    // `missing` what is in the first but not in the second. If the keys name 1, 2 and 3 and only 1
    // and 3 can be read, 2 is missing.
    std::vector<std::int32_t> known = known_ids(archive, company);
    const std::int32_t highest = known.empty() ? 0 : known.back();
    constexpr std::int32_t most_deleted = 1 << 20;  // behind the last one; a damaged number can say anything
    // The tally's last number is believed only if it is above the highest known one by no more
    // than 1,048,576. With a highest of 500, a last of 520 is taken; instead of 5,000,000 it stays
    // at 500.
    const std::int64_t said = ask("SELECT last FROM tally WHERE part = ?", part_of(archive, company));
    const std::int32_t last_given
        = said > highest && said <= highest + most_deleted ? static_cast<std::int32_t>(said) : highest;
    std::vector<std::int32_t> found;
    std::vector<std::byte> record;
    Statement rows(connection.get(),
        "SELECT place, data, sum FROM record WHERE place > ? AND place <= ? ORDER BY place");
    for (Run run = rows.run(first, first + INT32_MAX); run.next();) {
        way.step();
        const auto id = static_cast<std::int32_t>(run.number(0) - first);
        const ConstBytes data = run.bytes(1);
        // A row whose sum doesn't match, or that is longer than the table's records, is put into
        // `known` instead of the file. Perhaps no key names it, and it is to be told all the same.
        if (!is_whole(data, run.number(2)) || data.size() > archive.length) {
            known.push_back(id);
            continue;
        }
        record.assign(data.begin(), data.end());
        record.resize(archive.length);
        expect(file.add(id, record));
        found.push_back(id);
    }
    // Records that no key names may lie above last_given: with 7 from there and 9 as the last one
    // found, the file goes up to 9.
    expect(file.finish(std::max(last_given, found.empty() ? 0 : found.back())));
    std::ranges::sort(known);
    // A bad row's number may have come from the keys already. set_difference would pass on both,
    // and the record would be told twice.
    known.erase(std::ranges::unique(known).begin(), known.end());
    std::vector<std::int32_t> missing;
    std::ranges::set_difference(known, found, std::back_inserter(missing));
    for (const std::int32_t id : missing)
        move.left.push_back({archive.code, company, id, code::archive_damaged});
    // With its keys a record loses its name too, but not its place in the count.
    const std::int64_t counted = ask("SELECT count FROM tally WHERE part = ?", part_of(archive, company));
    // If the tally counts 10, 7 were found and 2 are missing by number, one more is gone that
    // neither a key nor a row names. It can only be told for the table.
    if (counted > std::ssize(found) + std::ssize(missing))
        move.left.push_back({archive.code, company, 0, code::archive_damaged, Lost::some});
}

// ---- What lies beside the records

Result Source::create(RecordFileWriter& file, Code table)
{
    return file.create(entries.at(table), folder + '/' + common_name + '.' + code_text(table));
}

void Source::write_areas()
{
    RecordFileWriter file;
    expect(create(file, beside::area));
    std::int32_t next = 0;
    std::set<std::int64_t> damaged;
    Statement rows(connection.get(), "SELECT place, owner, begin, data, sum FROM area ORDER BY rowid");
    for (Run run = rows.run(); run.next();) {
        way.step();
        const std::int64_t place = run.number(0);
        const ConstBytes data = run.bytes(3);
        if (!is_whole(data, run.number(4))) {
            damaged.insert(place);
            continue;
        }
        // If a record had room for 200 bytes, an area of 450 would give pieces at 0, 200 and 400,
        // the last with 50. Each takes its offset along, so one can be left out without moving the
        // others.
        for (std::size_t at = 0; at < data.size(); at += beside::area_length - beside::piece) {
            const ConstBytes piece
                = data.subspan(at, std::min(data.size() - at, beside::area_length - beside::piece));
            // take_area starts from zeros, so such a piece comes back without being written.
            if (is_zero(piece))
                continue;
            std::array<std::byte, beside::area_length> record {};
            store_little<std::int64_t>(record.data(), place);
            store_little<std::int64_t>(&record[beside::owner], run.number(1));
            store_little<std::uint16_t>(&record[beside::begin], static_cast<std::uint16_t>(run.number(2)));
            store_little<std::uint16_t>(&record[beside::at], static_cast<std::uint16_t>(at));
            std::ranges::copy(piece, &record[beside::piece]);
            expect(file.add(++next, record));
        }
    }
    expect(file.finish());
    for (const std::int64_t place : damaged)
        move.left.push_back(lost_area(place));
}

// What the firm and others know of each other's cards: a place, a part, the card, and a text of any length.
void Source::write_texts(Code table, const char* rows)
{
    constexpr std::size_t room = beside::text_length - beside::text;
    RecordFileWriter file;
    expect(create(file, table));
    std::int32_t next = 0;
    Statement read(connection.get(), rows);
    for (Run run = read.run(); run.next();) {
        if (run.number(1) == 0) {  // stands for what can't be read
            move.left.push_back({table, 0, 0, code::archive_damaged});
            continue;
        }
        const ConstBytes text = run.bytes(3);
        std::size_t at = 0;
        // Runs at least once, so an empty text gives one record of size 0 and isn't lost. The
        // pieces of a text are numbered one after the other, because Texts puts them together in
        // the order in which they come.
        do {
            std::array<std::byte, beside::text_length> record {};
            store_little<std::int64_t>(record.data(), run.number(0));
            store_little<std::int64_t>(&record[beside::text_part], run.number(1));
            store_little<std::int32_t>(&record[beside::text_card], static_cast<std::int32_t>(run.number(2)));
            store_little<std::uint32_t>(&record[beside::text_size], static_cast<std::uint32_t>(text.size()));
            store_little<std::uint32_t>(&record[beside::text_at], static_cast<std::uint32_t>(at));
            std::ranges::copy(text.subspan(at, std::min(text.size() - at, room)), &record[beside::text]);
            expect(file.add(++next, record));
            at += room;
        } while (at < text.size());
    }
    expect(file.finish());
}

void Source::write_all_or_none(Code table, const char* rows, const Fill& fill)
{
    RecordFileWriter file;
    expect(create(file, table));
    const auto write_all = [&] {
        Statement read(connection.get(), rows);
        std::int32_t next = 0;
        for (Run run = read.run(); run.next();) {
            // Each row gets a new record of zeros, so a text shorter than its field is followed by
            // a zero byte, at which its reader stops.
            std::vector<std::byte> record(static_cast<std::size_t>(entries.at(table).length));
            fill(run, record);
            expect(file.add(++next, record));
        }
    };
    try {
        write_all();
    } catch (const LeaveException& failure) {
        // A failure that isn't damage, such as the hash below that is too long, ends the whole
        // taking apart. After damage file.finish isn't reached, and one entry tells of the whole
        // table, however many rows were read before.
        if (!is_damage(failure))
            throw;
        move.left.push_back({table, 0, 0, code::archive_damaged});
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
    write_texts(beside::leaving, "SELECT place, part, card, text FROM leaving ORDER BY place");
    write_texts(beside::arrived, "SELECT 0, part, card, mark FROM arrived");
    // Who had lost his password alone would enter without one, and nobody would know.
    write_all_or_none(beside::password, "SELECT user, hash FROM password ORDER BY user",
        [](const Run& row, std::span<std::byte> record) {
            const std::string hash = row.text(1);
            // A hash is not cut, since a part of it is of no use for comparing. One that fills the
            // field exactly still fits, without a zero byte behind it.
            if (hash.size() > beside::password_length - beside::hash)
                Kt2ExcLeave(code::archive_too_new, 0);
            store_little<std::int32_t>(record.data(), static_cast<std::int32_t>(row.number(0)));
            std::ranges::copy(std::as_bytes(std::span(hash)), &record[beside::hash]);
        });
    // What is made of them is another archive, of the same origin.
    write_all_or_none(beside::setting,
        "SELECT value, name FROM setting WHERE name NOT IN (CAST('identity' AS BLOB), CAST('origin' AS BLOB))"
        " UNION ALL SELECT value, CAST('origin' AS BLOB) FROM (SELECT value FROM setting WHERE value != 0"
        " AND name IN (CAST('identity' AS BLOB), CAST('origin' AS BLOB)) ORDER BY name DESC LIMIT 1)",
        [](const Run& row, std::span<std::byte> record) {
            const std::string name = row.text(1).substr(0, beside::value);
            std::ranges::copy(std::as_bytes(std::span(name)), record.begin());
            store_little<std::int64_t>(&record[beside::value], row.number(0));
        });
    // Comes after all the writing, because it only completes entries that are in move.left by
    // then.
    tell_codes();
    for (const auto& file : std::filesystem::directory_iterator(folder))
        set_file_type(file.path(), id("NORS"), id("VDTA"));
}

}

Result take_apart(const std::string& archive, const std::string& folder, Move& move)
{
    // What was told before this call stays. Entries from a first pass that broke off are dropped
    // below, since the second pass tells its own.
    const std::size_t told = move.left.size();
    const auto read_in_order = [&] {
        {
            const CompanyFile up_to_date(archive);
        }
        Source(archive, folder, move).take_apart();
    };
    return answered([&] {
        if (!std::filesystem::is_regular_file(archive))
            return Result {file_error::not_found};
        // Asked before SQLite is tried: a container holds record files already, and they only have
        // to be copied out.
        if (holds_record_files(archive))
            return take_out(archive, folder, move);
        try {
            read_in_order();
            return Result {0};
        } catch (const LeaveException& failure) {
            if (!is_damage(failure) && failure.code != code::not_an_archive)  // its first page may be damaged
                throw;
        }
        move.left.resize(told);
        // The saved rows lie in the folder itself and are removed when Source is done, or they
        // would stay among the record files.
        const std::string rows = folder + "/rows";
        const Result saved = save_rows(archive, rows, move.progress);
        if (saved.ok())
            Source(rows, folder, move).take_apart();
        std::filesystem::remove(rows);
        return saved;
    });
}

}
