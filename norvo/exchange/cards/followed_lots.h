// The lots of goods whose rows somebody has changed or copied in a sheet.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/trade/lots.h"

#include <map>
#include <string>
#include <vector>

namespace norvo {

enum class ComesFrom { nowhere, its_stored_card, copied_lines };

struct FollowedLots {
    bool are_in_use = false;                  // by the company, for such goods on that day
    std::map<int, RowWithLots> rows = {};     // of the card's movement
    std::vector<std::string> uncovered = {};  // rows in words, to which somebody has to give their lots
    std::string expired = {};                 // a lot that can't leave on the card's new day
    bool are_copied = false;                  // the goods of a copied load came in another lot, perhaps
};

// `former` is the stored card of `came`, or that whose lines were copied; `given` are the lots that the file
// has. Those that cover a row count, the file's before the stored ones. A single one follows the quantity.
FollowedLots follow_lots(
    Code archive, ComesFrom from, Card& former, Card& came, const std::map<int, RowWithLots>& given);

}
