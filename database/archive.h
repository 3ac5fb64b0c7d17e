// What the database knows of its archives: lengths, homes, keys. The table itself is generated from
// data/archives.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/field.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace database {

// Who owns an archive's records: all companies, each company, or what the company's own settings say.
enum class Home : std::uint8_t { shared, customers, articles, accounts, company };

// How a segment of a key is ordered. A kind that comes to sort otherwise gets a new number: company files
// then sort the keys that have it anew.
enum class SegmentKind : std::uint8_t {
    number,        // signed, least significant byte first in the record
    date,          // day number
    code,          // text as it is
    folded,        // text without regard to capitals and accents
    document = 5,  // customer code 6, year 2, document number 10: leading digits count as a number
    side,          // 0 in a record's first entry, 1 in its second
};

struct Segment {
    SegmentKind kind;
    std::uint16_t offset;  // in the record
    std::uint16_t length;
    std::uint16_t second_offset = 0;  // in the record's second entry; 0 = the same
};

struct Key {
    std::span<const Segment> segments;  // none: the number is kept free
    bool repeats = false;               // several records may have the same key
};

// A part of a master record that each company, or each of its warehouses, has for itself: balances, stock.
// Files know it by where it begins.
struct Area {
    std::uint16_t begin;  // in the record
    std::uint16_t length;
    bool of_warehouse;  // else of a company
};

// Where a record holds the code of a card: the first field of that card's first key.
struct Reference {
    Code archive;          // the card's
    std::uint16_t offset;  // in the record
};

struct Archive {
    Code code;
    std::uint16_t number;  // in the file; never given twice
    Home home;
    std::uint16_t length;       // of one record
    Code rows;                  // the archive of its detail rows, 0 = none
    std::span<const Key> keys;  // key 1 first
    std::span<const Area> areas;
    std::span<const Reference> references;
    std::span<const Field> fields;         // by their places; none while nobody has described them
    std::span<const std::uint16_t> marks;  // places of fields in which each bit is a mark of its own
    // Those among them that mean nothing in another archive: numbers by which cards refer to each other, and
    // figures that only postings write.
    std::span<const Field> local;
    // Places of values in lire, each followed by the same in euro: 8 bytes each.
    std::span<const std::uint16_t> amounts;
    std::span<const std::uint16_t> prices;  // of a unit
    std::string_view name;
};

// All archives in the order of the status list.
std::span<const Archive> archives();
const Archive* find_archive(Code code);

bool has_key(const Archive& archive, int key);       // from 1; false for a number that is kept free
const Key& key_of(const Archive& archive, int key);  // one that it has
int entries_of(const Key& key);                      // how many each record has in it: 0, 1 or 2
bool is_detail(const Archive& archive);              // its records are the rows of another archive's cards
bool has_card_header(const Archive& archive);        // its records begin with the 26 bytes of a card

}
