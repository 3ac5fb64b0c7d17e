// What a person's file has brought before, and has otherwise by now: a corrected line has brought another
// card, and the one of before would count beside it.
#pragma once

#include "norvo/exchange/cards/former_card.h"
#include "norvo/session/session.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace norvo {

struct ReplacedCard {
    std::string name;
    std::function<Result()> remove = {};  // none: somebody or something has used it since, and it stays
};
// Nothing: it was deleted since.
std::optional<ReplacedCard> replaced_card(
    const archinfo& archive, const FormerCard& card, const std::string& name);

struct ReplacedCards {
    int removed = 0;
    std::vector<std::string> used;  // which stay
};
// Asks once whether those that nobody has used are to go. To be called without a transaction.
ReplacedCards settle_replaced(const std::vector<ReplacedCard>& cards);

}
