// Finds cards by what people call them, where a code is wanted.
#pragma once

#include "norvo/cards/keys.h"
#include "norvo/cards/list_logic.h"
#include "norvo/session/session.h"

#include <string_view>
#include <vector>

namespace norvo {

inline constexpr std::size_t least_within_names = 3;  // letters: fewer are looked for at the start alone

struct CalledSo {
    std::vector<RecordSpec> cards;
    int key = 1;  // that has found them
    KeySearch way = KeySearch::from_start;
};

// Those that a text (UTF-8) may mean, when it is nobody's own code: who has it in full as another one,
// or any behind zeros, else whose code or name begins so, else those that hold it anywhere, else whose code
// is so but for its blanks and strokes. Only what the list offers, and without deleted cards where others are
// left.
CalledSo find_called(const archinfo& archive, const ListLogic& list, std::string_view typed);
// The first of these alone: by a code of another program, a barcode, a VAT number.
CalledSo find_with_other_code(const archinfo& archive, const ListLogic& list, std::string_view typed);
// The last alone.
CalledSo find_as_said(const archinfo& archive, const ListLogic& list, std::string_view typed);
// Where their codes tell, of many cards those that suit. False: each has to be looked at.
bool keep_by_code(const archinfo& archive, const ListLogic& list, std::vector<RecordSpec>& found);
// Of those found the ones that are offered too, in their order.
void keep_common(std::vector<RecordSpec>& found, std::vector<RecordSpec> offered);

}
