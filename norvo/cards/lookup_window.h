// The windows in which a person looks for a record and chooses it: for a field, or to open its card.
#pragma once

#include "kt4/forms/form.h"
#include "norvo/cards/name_search.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace norvo {

const archinfo* archive_of_list(Code list);  // a lookup has a name of its own (ListMaker), or its archive's

struct Wanted {
    std::vector<Code> lists;  // of open archives, shown one after the other
    FMDesc* form = nullptr;   // its window waits behind the lookup; none: the card of what is chosen opens
    std::string typed = {};   // in its field
    bool as_name = false;     // which that text is: only what it may mean is shown
    std::map<Code, CalledSo> called = {};      // that, as far as it is known, by list
    std::string name = {};                     // the text as a new card may have it, not in capitals
    std::optional<platform::Event> then = {};  // a key that waits for the choice, as if pressed again
};
void open_lookup(Wanted wanted);

// What a lookup of that list writes into its field when this record is chosen.
std::string value_in_field(const archinfo& archive, const ListLogic& list, ConstBytes chosen);

// A card that was begun from a lookup is stored. True: a field behind it waited for the code, and has it now.
bool follow_new_card(Code archive, const std::string& code);
bool is_awaited(Code archive);       // such a card stands in its window
void forget_new_card(Code archive);  // its window closes

}
