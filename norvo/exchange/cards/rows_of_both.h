// The rows of a framework agreement, a discount class or a kit, which both of two installations may have
// changed.
#pragma once

#include "database/exchanged_cards.h"

#include <vector>

namespace norvo {

using CardRows = std::vector<std::vector<std::byte>>;

// Of all articles kits alone have rows.
bool has_rows_of_both(Code archive, ConstBytes head);
// The stored card has the same ones.
bool has_same_rows(Code archive, ConstBytes stored, const CardRows& rows);
// Of the rows that name the same codes the later change holds, here and there. `rows` are those from there,
// and become those of both.
Result join_rows(
    Code archive, ConstBytes stored, CardRows& rows, const FieldChanges& there, const FieldChanges& here);

}
