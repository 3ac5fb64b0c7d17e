/*
 * Keeps the makers registered with install_lists() and runs one when its code is first asked for,
 * keeping the result; a code without a maker gets a plain ListLogic.
 */
#include "norvo/cards/list_logic.h"

#include <map>

namespace norvo {

static std::map<Code, void (*)(ListLogic&)> makers;
static std::map<Code, ListLogic> made;
static std::map<Code, Code> lists_of_fields;

void install_lists(std::span<const ListMaker> more)
{
    for (const ListMaker& maker : more) {
        makers[maker.code] = maker.make;
        // The next list_logic() runs the new maker; references to the old logic end here.
        made.erase(maker.code);
        for (const Code field : maker.fields)
            lists_of_fields[field] = maker.code;
    }
}

Code list_of_field(Code field)
{
    const auto found = lists_of_fields.find(field);
    return found == lists_of_fields.end() ? 0 : found->second;
}

const ListLogic& list_logic(Code code)
{
    const auto [logic, is_new] = made.try_emplace(code, ListLogic {.archive = code});
    if (const auto maker = makers.find(code); is_new && maker != makers.end())
        maker->second(logic->second);
    return logic->second;
}

}
