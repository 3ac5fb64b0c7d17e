// What the sources of a company file share: its prepared statements, and where in it a record lies.
#pragma once

#include "database/client.h"
#include "database/company_file.h"
#include "database/record_sum.h"

namespace database {

// Archive number on top, home from bit 8, key number in the low 8 bits: home 3 with key 2 gives
// 770 below the archive's bits. Larger key numbers would run into the home. Parts therefore sort
// by archive first, which is_being_changed relies on.
inline std::int64_t part_of(const OwnedArchive& owned, int key = by_id)
{
    return std::int64_t {owned.archive->number} << archive_shift | std::int64_t {owned.home} << 8 | key;
}

// Before all records of an archive.
inline std::int64_t first_place(std::int64_t archive_number)
{
    return archive_number << 48;
}

// Archive from bit 48, home from bit 32, id below: archive 1, home 2, id 5 gives 281483566645253.
// The ids of one home lie together in order, so the places of 0 and INT32_MAX enclose them. The id
// must not be negative, or its sign bits would cover the rest.
inline std::int64_t place_of(const OwnedArchive& owned, std::int64_t id)
{
    return first_place(owned.archive->number) | std::int64_t {owned.home} << 32 | id;
}

// The bytes of a column, whose sum is in the next one.
inline ConstBytes summed_bytes(const Run& run, int column)
{
    // A query used with this must select the sum directly after its data.
    const ConstBytes bytes = run.bytes(column);
    if (!is_whole(bytes, run.number(column + 1)))
        Kt2ExcLeave(code::archive_damaged, 0);
    return bytes;
}

// Calls for each entry that a record has in the keys: with the key's number, the key and the side.
template <class Visit> void each_entry(const Archive& archive, const Visit& visit)
{
    // Keys count from 1 in the archive's order. These numbers are part of the stored entries'
    // part, so reordering the keys would make old entries belong to other keys.
    int number = 0;
    for (const Key& key : archive.keys) {
        ++number;
        for (int side = 0; side < entries_of(key); ++side)
            visit(number, key, side);
    }
}

inline constexpr std::int32_t to_be_counted = -1;  // in a tally, as its count

// The connection has to remain the first member: members are initialised in order of declaration,
// and each statement is made from it.
struct CompanyFile::Statements {
    sqlite3* connection;
    Statement read {connection, "SELECT data, sum FROM record WHERE place = ?"};
    Statement store {connection, "REPLACE INTO record (place, data, sum) VALUES (?, ?, ?)"};
    Statement remove {connection, "DELETE FROM record WHERE place = ?"};
    Statement ids_after {connection,
        "SELECT place FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ? OFFSET ?"};
    Statement count_ids {connection, "SELECT count(*) FROM record WHERE place > ? AND place <= ?"};
    Statement add_entry {connection, "INSERT INTO entry (part, key, id) VALUES (?, ?, ?)"};
    Statement remove_entry {connection, "DELETE FROM entry WHERE part = ? AND key = ? AND id = ?"};
    // Comparing key and id as a pair lets a reader go on after a given entry even when many
    // entries share its key.
    Statement entries_after {connection,
        "SELECT key, id FROM entry WHERE part = ? AND (key, id) > (?, ?) ORDER BY key, id LIMIT ? OFFSET ?"};
    // Nearest entry first, so the rows come in descending order.
    Statement entries_before {connection,
        "SELECT key, id FROM entry WHERE part = ? AND (key, id) < (?, ?) ORDER BY key DESC, id DESC LIMIT ?"};
    // ?1 is the place of id 0, to which the entry's id is joined. Thanks to LEFT JOIN an entry
    // without its record still gives a row, with null data, instead of silently dropping out.
    Statement read_after {connection,
        "SELECT entry.id, entry.key, record.data, record.sum FROM entry LEFT JOIN record ON record.place = "
        "?1 | entry.id "
        "WHERE part = ?2 AND (key, id) > (?3, ?4) ORDER BY key, id LIMIT ?5"};
    // The upper key is excluded here, whereas count_between includes both of its ends.
    Statement read_between {connection,
        "SELECT entry.id, entry.key, record.data, record.sum FROM entry LEFT JOIN record ON record.place = "
        "?1 | entry.id "
        "WHERE part = ?2 AND key >= ?3 AND key < ?4 ORDER BY key, id"};
    Statement read_ids_after {connection,
        "SELECT place, data, sum FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ?"};
    Statement count_between {connection,
        "SELECT count(*) FROM entry WHERE part = ? AND (key, id) >= (?, ?) AND (key, id) <= (?, ?)"};
    Statement whole_key {connection, "SELECT key, id FROM entry WHERE part = ? ORDER BY key, id"};
    Statement count_entries {connection, "SELECT count(*) FROM entry WHERE part = ?"};
    Statement highest_id {
        connection, "SELECT place FROM record WHERE place > ? AND place <= ? ORDER BY place DESC LIMIT 1"};
    Statement read_area {
        connection, "SELECT data, sum FROM area WHERE place = ? AND owner = ? AND begin = ?"};
    Statement store_area {connection,
        "INSERT INTO area (place, owner, begin, data, sum) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET data = excluded.data, sum = excluded.sum"};
    // Takes one company's rows with a warehouse in the low 16 bits. Those without one are left
    // out, because separate has already put them into the records.
    Statement copy_areas {connection,
        "INSERT INTO area (place, owner, begin, data, sum) SELECT place + ?, owner, begin, data, sum FROM "
        "area "
        "WHERE place > ? AND place <= ? AND owner >> 16 = ? AND owner & 65535 != 0"};
    Statement remove_areas {connection, "DELETE FROM area WHERE place = ?"};
    Statement read_tally {connection, "SELECT count, last FROM tally WHERE part = ?"};
    Statement store_tally {connection, "REPLACE INTO tally (part, count, last) VALUES (?, ?, ?)"};
    Statement setting {connection, "SELECT value FROM setting WHERE name = ?"};
    Statement store_setting {connection, "REPLACE INTO setting (name, value) VALUES (?, ?)"};
    Statement password {connection, "SELECT hash FROM password WHERE user = ?"};
    Statement store_password {connection, "REPLACE INTO password (user, hash) VALUES (?, ?)"};
    Statement let_leave {connection, "INSERT INTO leaving (part, card, text) VALUES (?, ?, ?)"};
    Statement next_leaving {connection,
        "SELECT place, card, text FROM leaving WHERE part = ? AND place > ? ORDER BY place LIMIT 1"};
    Statement forget_leaving {connection, "DELETE FROM leaving WHERE part = ? AND place = ?"};
    Statement sheet_before {connection,
        "SELECT place, card, text FROM leaving WHERE part = ? AND place < ? ORDER BY place DESC LIMIT 1"};
    // Rows with card 0 are the marks. With ?2 = 3 all before the fourth newest mark goes; with
    // fewer marks the inner query gives null, and nothing is deleted.
    Statement forget_old_sheets {connection,
        "DELETE FROM leaving WHERE part = ?1 AND place < (SELECT place FROM leaving WHERE part = ?1 AND card "
        "= 0 "
        "ORDER BY place DESC LIMIT 1 OFFSET ?2)"};
    Statement note_arrived {connection, "REPLACE INTO arrived (part, card, mark) VALUES (?, ?, ?)"};
    Statement arrived_card {connection, "SELECT mark FROM arrived WHERE part = ? AND card = ?"};
    Statement arrived_mark {connection, "SELECT card FROM arrived WHERE part = ? AND mark = ?"};
};

}
