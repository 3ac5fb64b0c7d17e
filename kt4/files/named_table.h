// Named tables: lists of texts or small values, each with an id, loaded from a resource and kept in one
// block.
#pragma once

#include "kt4/files/store.h"

#include <cstdint>
#include <string_view>

// Entries are named by their id (a four-character code, or any number above the count) or their place from 1.
struct NamedTable {
    Handle block;
};

// A damaged resource answers bad_argument.
Result ATOpen(const SRResFile& file, Code type, std::int32_t id, NamedTable& table);
Result ATCreate(NamedTable& table);
void ATClose(NamedTable& table);
std::int32_t ATCount(const NamedTable& table);
// The bytes of an entry without its closing zero; empty when it isn't there.
std::string_view ATGet(const NamedTable& table, std::int32_t id_or_place);
std::int32_t ATGetName(const NamedTable& table, std::int32_t place);  // the entry's id; 0 = no such place
// Answers the new entry's place, or already_exists for an id (or place) that is taken; -1 names an entry that
// is found by its place alone. The block grows with it, and is stored as it stands.
Result ATAdd(NamedTable& table, std::int32_t id, std::string_view value);

// The place of the first entry that begins with the text, whatever its case; not_found when none does.
std::int32_t ATSearchData(const NamedTable& table, std::string_view text);
