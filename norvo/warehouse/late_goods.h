// A paper comes late, when its goods have been counted and the stock was corrected without it: they would
// leave, or arrive, twice.
#pragma once

#include "database/records.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

#include <functional>
#include <string>

namespace norvo {

class CardLogic;
class Rules;

class LateGoods {
public:
    using Movement = WholeCard<DBMV::Stored, DBRM::Stored>;

    // Before a save, of what is about to move; `before` is the stored movement. When the goods had gone
    // already as they were counted, the count's correction follows, now and whenever the paper is corrected
    // or deleted. `movement` answers its number once it is written.
    void ask(CardLogic& card, const Movement& before, const Movement& now,
        const std::function<std::int32_t()>& movement);

private:
    std::string asked;  // a save that was refused for another reason doesn't ask again
    bool were_counted = false;
};

// Nobody can be asked about a movement that has come from the other installation. Its articles whose stock a
// count of ours had corrected by then, as " Articoli: A, B."; nothing without any.
std::string counted_before_it_came(std::int32_t movement);

void late_movement_rules(CardLogic& card, Rules& table);

}
