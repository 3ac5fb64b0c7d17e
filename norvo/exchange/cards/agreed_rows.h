// The rows of a framework agreement that both of two installations may have changed.
#pragma once

#include "database/exchanged_cards.h"

#include <vector>

namespace norvo {

using AgreedRows = std::vector<std::vector<std::byte>>;

// The stored agreement has the same ones.
bool has_agreed_rows(ConstBytes agreement, const AgreedRows& rows);
// Of the rows with one article the later change holds, here and there. `rows` are those from there, and
// become those of both.
Result join_agreed_rows(
    ConstBytes agreement, AgreedRows& rows, const FieldChanges& there, const FieldChanges& here);

}
