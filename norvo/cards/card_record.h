// One card as bytes: its record and its rows. Windows, importers and generators each hold their own.
#pragma once

#include "database/client.h"
#include "norvo/session/session.h"

#include <cstdint>
#include <span>
#include <vector>

namespace norvo {

enum class Writing { check, commit };  // a check answers as the write would, and writes nothing

class Card {
public:
    explicit Card(const archinfo& archive);

    void clear();     // an empty new card
    void make_new();  // the same contents as a new card

    bool is_new() const { return record_id == 0; }
    std::int32_t id() const { return record_id; }
    std::int32_t number() const;  // the internal number of the header
    bool has_notes() const;
    void mark_notes(bool present);  // lists and cards show it
    Kt2Image image() { return {archive->layout, master}; }
    std::span<std::byte> bytes() { return master; }

    int rows() const { return static_cast<int>(details.size()); }
    std::span<std::byte> row(int number);  // from 1
    std::span<std::byte> add_row();        // a blank one behind the others
    void remove_rows() { details.clear(); }
    void take_rows_of(const Card& other) { details = other.details; }
    void take_rows(const std::vector<std::vector<std::byte>>& rows);  // in place of its own
    std::span<const std::vector<std::byte>> all_rows() const { return details; }

    bool takes_in_head = false;  // its holder wants to hear when others have changed the head, too

private:
    friend Result read_card(Card& card, std::int32_t record, std::int32_t option);
    friend Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass);
    Result send(std::int32_t operation, std::int32_t record);

    const archinfo* archive;
    std::int32_t record_id = 0;
    std::vector<std::byte> master;
    std::vector<std::vector<std::byte>> details;
};

// A failure leaves the card as it was.
Result DBXReadFiles(Card& card, std::int32_t record);
// The same for whoever holds the card and was told that others have changed its rows. His save then leaves
// the head as they have it, but for what he changed since he read it whole.
Result read_rows_of_others(Card& card, std::int32_t record);
// For programs that fill a card without its rules: as a new one, or over the record. A new card gets its
// number.
Result RawDBXWriteFiles(Card& card, bool is_new, std::int32_t record, Writing pass);
// The same for the card of a form, which knows its own record.
Result DBXWriteFiles(Card& card, bool is_new, Writing pass);

// The key by which an archive's records are known: where it lies, and the field of the form that shows it.
Field key_field(const archinfo& archive, int key = 1);
// The database gives such cards their number: nobody types it.
constexpr bool is_numbered(const Field& key)
{
    return key.offset == 0;
}

}
