#include "norvo/cards/list_logic.h"

#include <map>

namespace norvo {

static std::map<Code, void (*)(ListLogic&)> makers;
static std::map<Code, ListLogic> made;

void install_lists(std::span<const ListMaker> more)
{
    for (const ListMaker& maker : more) {
        makers[maker.code] = maker.make;
        made.erase(maker.code);
    }
}

const ListLogic& list_logic(Code code)
{
    const auto [logic, is_new] = made.try_emplace(code, ListLogic {.archive = code});
    if (const auto maker = makers.find(code); is_new && maker != makers.end())
        maker->second(logic->second);
    return logic->second;
}

}
