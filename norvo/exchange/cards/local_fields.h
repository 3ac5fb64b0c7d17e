// What a card says for its own archive alone: its text has it, and elsewhere it means something else.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// The number that the article of a row has here.
void find_article(Code archive, std::span<std::byte> row);

// Assets and their movements come by their own cards, whoever made them: no entry brings them.
bool has_moved_asset(Code archive, ConstBytes row);

void forget_local(Code archive, std::span<std::byte> came, ConstBytes blank);
void keep_local(Code archive, ConstBytes own, std::span<std::byte> came);

}
