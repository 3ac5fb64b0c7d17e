// Finds records by what their list shows, where no key leads there: whom a code names, and plain texts.
#pragma once

#include "norvo/cards/keys.h"
#include "norvo/cards/list_logic.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// By a key or, where that has the codes of other cards, by what those are called.
std::vector<RecordSpec> find_by_key(
    const archinfo& archive, const ListLogic& list, const KeyName& key, const SoughtName& sought);

struct FoundInColumn {
    std::vector<RecordSpec> records;
    std::string title;  // of the column that has what was typed
};
// In the columns that the list adds to the chosen ones.
FoundInColumn find_in_added_columns(const ListLogic& list, const SoughtName& name);
// In the chosen ones. For each that has no key the database reads the whole archive.
FoundInColumn find_in_chosen_columns(const archinfo& archive, const SoughtName& name);
// Documents keep the name that their customer had, or that somebody typed: in the first chosen column with
// room for one.
std::vector<RecordSpec> find_by_own_names(const archinfo& archive, const SoughtName& name);

// ---- For the columns that a list adds. Whatever can't be asked finds nothing.

// The records that have one of these codes in the field. Without a key for it the whole archive is read.
std::vector<RecordSpec> records_with_codes(
    Code archive, const Field& field, const std::vector<std::string>& codes);
std::vector<RecordSpec> records_with_text(Code archive, const Field& field, const SoughtName& text);
bool is_called(std::string_view card, const SoughtName& name);

}
