// The list and the card window of an archive, made of its source and of the words that all archives share.
#pragma once

#include "tools/compiler/archive.h"
#include "tools/compiler/panel.h"

namespace compiler {

// 'windows:' of windows.yaml: titles of the buttons and texts that every list and card has.
struct SharedWords {
    Node list;
    Node table;
    Node card;
    Node pages;
};

inline constexpr int list_descriptor = 1;   // one for the lists of all archives
inline constexpr int table_descriptor = 2;  // one for those of tables

BuiltWindow shared_list(const SharedWords& words);
BuiltWindow shared_table_list(const SharedWords& words);
BuiltWindow list_window(const Archive& archive, const Procedures& procedures);
BuiltWindow card_window(const Archive& archive, const SharedWords& words, const Procedures& procedures);

}
