// The columns of an archive's list: which fields it shows, how they are headed and how wide they are. All
// archives share one record, stored with the settings; the program's dictionary holds the one that everybody
// begins with.
#pragma once

#include "kt4/files/named_table.h"
#include "norvo/session/session.h"

#include <vector>

namespace norvo {

std::vector<IndexColumn> stored_columns(const archinfo& archive, const ATTable& descriptions);
void store_columns();        // of the open company's lists, as they are now
std::size_t free_columns();  // how many more there is room for

// How many of the first columns say which record a row is; they always stay.
std::size_t getNumSenzaOpzioni(Code archive);

std::span<const std::int32_t> steps_of(const IndexColumn& column);  // that lead to its field

// A column of codes can show the names of their cards instead: the archive that knows them, or 0.
Code archive_of_codes(const archinfo& archive, const IndexColumn& column);
bool shows_names(const IndexColumn& column);
void show_names(IndexColumn& column, bool wanted);
bool shows_amount(const IndexColumn& column);  // in both currencies

// What the dictionary says of the fields of cards: how they are called, how wide their columns are, and in
// which form these show a value. Below 0 there is nothing about the field, and the column stays as it was.
Result CdDescPrepare(ATTable& descriptions);  // ends with ATUnload
Result CdDescSearch(const ATTable& descriptions, Code field, IndexColumn& column);
Result CdDescSearchExtField(
    const ATTable& descriptions, std::span<const std::int32_t> path, IndexColumn& column);
std::vector<IndexColumn> fill_desclist_from_card(const archinfo& archive);  // all fields that have a name
// The same for who chooses among them: the second of one name is "Scadenza 2", as in files.
std::vector<IndexColumn> fields_to_choose(const archinfo& archive);

Result init_indexconf();  // the program's own columns
Result save_indexconf(SRResFile& settings);
// Answers below 0 when there is none, or none that can be used: lists then show the program's own columns.
Result restore_indexconf(const SRResFile& settings);

}
