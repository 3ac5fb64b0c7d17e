/*
 * Compares a stored card with one that comes, in a strict and in a loose way. The strict way goes
 * through the fields behind the header, of the head and of each row at the same position. The
 * loose way weighs the key columns that agree against those that differ. For movements a tie is
 * enough there, but then at least half of what they moved has to agree as well.
 */
#include "norvo/exchange/cards/same_card.h"

#include "database/card_header.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/card_lines.h"
#include "records/DBMC.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBRB.h"
#include "records/DBRM.h"
#include "records/DBRT.h"

#include <algorithm>
#include <set>

namespace norvo {

static bool is_movement(Code archive)
{
    return archive == DBMV::code || archive == DBMC::code || archive == DBML::code;
}

// Movements say little but their day: what they have moved, and why, tells them apart.
static std::vector<std::string> moved_by(const archinfo& archive, Card& movement)
{
    std::vector<std::string> moved;
    const std::string reason
        = archive.code == DBMV::code ? RecordView<DBMV::Stored>(movement.bytes())[DBMV::causal] : "";
    for (int number = 1; number <= movement.rows(); ++number) {
        const ConstBytes row = movement.row(number);
        // Such rows are left out on both sides, so they neither help nor hinder the comparison.
        if (is_made_by_another(archive.definition->rows, row))
            continue;
        // For DBMV the causal stands before the article, so the same article moved for another
        // reason is another string.
        moved.push_back(archive.code == DBMV::code
                ? reason + ' ' + RecordView<DBRM::Stored>(row)[DBRM::article]
                : archive.code == DBMC::code ? RecordView<DBRB::Stored>(row)[DBRB::centre]
                                             : std::to_string(RecordView<DBRT::Stored>(row)[DBRT::lot]));
    }
    return moved;
}

static bool holds_the_same(Code archive, ConstBytes one, ConstBytes other)
{
    // What lies before this offset isn't compared: in a row all up to its place, in a head all up
    // to the count of its rows, which the caller compares by itself.
    const std::size_t header = database::is_detail(*database::find_archive(archive))
        ? database::row_header::place.offset + database::row_header::place.length
        : database::card_header::rows.offset + database::card_header::rows.length;
    return std::ranges::all_of(database::find_archive(archive)->fields,
        [&](const Field& field) { return field.offset < header || is_same(field, one, other); });
}

bool holds_the_same(const archinfo& archive, Card& own, Card& came)
{
    // The counts have to agree before the loop, which asks both cards for the same row numbers.
    // Rows are compared by position, so the same rows in another order count as different.
    if (own.rows() != came.rows() || !holds_the_same(archive.code, own.bytes(), came.bytes()))
        return false;
    for (int row = 1; row <= own.rows(); ++row)
        if (!holds_the_same(archive.definition->rows, own.row(row), came.row(row)))
            return false;
    return true;
}

static bool has_moved_the_same(const archinfo& archive, Card& own, Card& came)
{
    const std::vector<std::string> here = moved_by(archive, own);
    const std::vector<std::string> there = moved_by(archive, came);
    const auto common
        = std::ranges::count_if(there, [&](const auto& one) { return std::ranges::count(here, one) > 0; });
    // At least half of the longer list: with 3 here, 5 there and 3 in common, 6 >= 5 holds; with 7
    // there it doesn't. Two empty lists agree, 0 >= 0.
    return 2 * common >= std::max(std::ssize(here), std::ssize(there));
}

std::vector<database::Segment> told_keys(const database::Archive& archive, const LeftOut& left_out)
{
    std::set<std::uint16_t> seen;
    std::vector<database::Segment> told;
    // The first key is passed over, and of the others only the leading segment counts. `seen`
    // takes each offset once, or two keys that begin with the same column would give it two votes
    // in is_same_card().
    for (const database::Key& key : archive.keys.subspan(1))
        if (!key.segments.empty() && seen.insert(key.segments[0].offset).second
            && has_column(key.segments[0].offset, archive.local)
            && has_column(key.segments[0].offset, left_out.of_head))
            told.push_back(key.segments[0]);
    return told;
}

bool is_same_card(const archinfo& info, Card& own, Card& came, const LeftOut& left_out)
{
    const database::Archive& archive = *database::find_archive(info.code);
    const ConstBytes one = own.bytes();
    const ConstBytes other = came.bytes();
    int same = 0;
    int different = 0;
    for (const database::Segment& of : told_keys(archive, left_out)) {
        const ConstBytes here = one.subspan(of.offset, of.length);
        const ConstBytes there = other.subspan(of.offset, of.length);
        const auto is_blank = [](ConstBytes value) {
            return std::ranges::all_of(
                value, [](std::byte b) { return b == std::byte {} || b == std::byte {' '}; });
        };
        // A column that is blank on both sides says nothing and has no vote; one that is blank on
        // one side alone counts as different.
        if (!(is_blank(here) && is_blank(there)))
            ++(std::ranges::equal(here, there) ? same : different);
    }
    // Where no column has a vote, 0 > 0 rejects an ordinary card, while a movement passes 0 >= 0
    // and is judged by its rows alone.
    return is_movement(info.code) ? same >= different && has_moved_the_same(info, own, came)
                                  : same > different;
}

}
