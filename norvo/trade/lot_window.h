// The window in which the quantity of one row is spread over lots or serial numbers. It writes nothing.
#pragma once

#include "norvo/trade/lots.h"

namespace norvo {

struct LotRequest {
    std::string article;
    std::string description;
    rules::Dec quantity;
    DayNumber date = 0;
    LotUse use = LotUse::none;
    bool refuses_expired = false;
    // By the lot's number: what the card's other rows take of it, less what the card took when it was stored.
    std::map<std::int32_t, rules::Dec> unsaved = {};
};

// False leaves the lots as they were. They may cover less than the quantity, never more.
bool ask_for_lots(const LotRequest& request, Lots& lots);

struct ListLogic;
void lots_lookup(ListLogic& list);  // those that its row can take

}
