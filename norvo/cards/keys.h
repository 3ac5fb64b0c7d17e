// The keys of an archive as people see them: their names, what can be typed for them, and the bytes by which
// the database finds a record.
#pragma once

#include "database/client.h"
#include "norvo/session/session.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

enum class KeySearch { from_start = 1, exact = 2, anywhere = 4 };

// Of every archive of cards, but for some that have no names.
inline constexpr int code_key = 1;
inline constexpr int name_key = 2;

struct KeyName {
    int number = 0;  // of the database's key
    Code field = 0;
    std::string name;
    unsigned searches = 7;    // a bit for each KeySearch
    std::uint16_t check = 0;  // of a form's field that takes it, see forms::FormField
    bool only_from_start = false;
};
std::vector<KeyName> key_names(const archinfo& archive);
// Whether somebody who has chosen no key may mean this one by what he typed. A figure is only looked for
// where it was asked for; a date says by its signs that it is one.
bool may_mean(const archinfo& archive, const KeyName& key, std::string_view typed);

// What a person typed (UTF-8), in the form that the key has in the record.
std::string key_value(const archinfo& archive, int key, std::string_view typed);
bool is_text_key(const archinfo& archive, int key);
int key_of_field(const archinfo& archive, std::uint16_t offset);  // that begins with it; 0 = none
// The whole key of a record; empty for one that couldn't be read.
std::string key_of(const archinfo& archive, int key, std::span<const std::byte> record);

// The record with this first key, as it is stored; empty when there is none.
std::vector<std::byte> record_with_key(Code archive, ConstBytes key);

// The records found, in the order of the key; none after a failure, which the archive's log keeps.
std::vector<RecordSpec> find_records(
    const archinfo& archive, int key, std::string_view typed, KeySearch search);
// The first one with exactly this value, and no more is read.
std::optional<RecordSpec> find_record(const archinfo& archive, int key, std::string_view typed);
// Before several such searches: a client then waits once.
void will_find_records(const archinfo& archive, int key, std::string_view typed, KeySearch search);
// Those whose code is said so: see rules/said_code.h.
std::vector<RecordSpec> find_as_said(const archinfo& archive, int key, std::string_view typed);
void will_find_as_said(const archinfo& archive, int key, std::string_view typed);
// The archive whose codes the key begins with, as a document's key of customers; 0 = none.
Code archive_of_key(const archinfo& archive, int key);

struct SoughtName {
    std::string_view typed;  // UTF-8
    KeySearch search = KeySearch::from_start;
    std::size_t most_cards = SIZE_MAX;  // that may be called so; who wants any one of their records needs few
};
// The codes (UTF-8) of the cards that are called so; of those whose code is so, when none is.
std::vector<std::string> codes_called(const archinfo& archive, const SoughtName& name);
std::vector<RecordSpec> find_by_codes(
    const archinfo& archive, int key, const std::vector<std::string>& codes);
// The same search by the names of those codes: a customer's documents are found by what he is called.
std::vector<RecordSpec> find_by_names(const archinfo& archive, int key, const SoughtName& name);
// Those that meet further conditions, in the order of the first key.
std::vector<RecordSpec> find_records(Code archive, ConstBytes search_desc);

}
