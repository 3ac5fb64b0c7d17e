#include "norvo/cards/lookup.h"

#include "kt4/base/text.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/codes.h"
#include "norvo/cards/form_services.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/lookup_window.h"
#include "norvo/cards/opening.h"

#include <algorithm>

namespace norvo {

// That know the codes of the field with the caret, as far as their archives are open.
static std::vector<Code> lists_for_field(const FMDesc& form)
{
    const auto& fields = form_definition(form).fields;
    const int active = FMActiveField(form);
    if (active < 1 || fields.empty())
        return {};
    const std::size_t place = static_cast<std::size_t>(active - 1) % fields.size();
    const Code field = form_definition(form).items[place].id;
    const Code own = list_of_field(field);
    std::vector<Code> lists = GetExtraDBDataList(field, own ? own : fields[place].lookup);
    std::erase_if(lists, [](Code list) { return !archive_of_list(list); });
    return lists;
}

// The first archive that knows the code opens its card.
static void open_card_of(const std::vector<Code>& lists, const std::string& code)
{
    when_idle([lists, code] {
        const bool opened = std::ranges::any_of(
            lists, [&](Code list) { return open_form_from_key(list_logic(list).archive, 1, code); });
        if (!opened)
            platform::beep();
    });
}

bool form_command(FMDesc& form, const platform::Event& event)
{
    const bool with_command = event.modifiers & platform::modifier::command;
    const bool shifted = event.modifiers & platform::modifier::shift;
    const bool looks_up
        = (event.key == platform::Key::f4 && !shifted) || (with_command && event.letter == U'D');
    const bool opens = event.key == platform::Key::f4 && shifted;
    if (!looks_up && !opens)
        return false;
    const std::vector<Code> lists = lists_for_field(form);
    const std::string typed = to_utf8(trim(FMTypedText(form)));
    if (lists.empty() || (opens && typed.empty()))
        platform::beep();
    else if (opens)
        open_card_of(lists, typed);
    else if (const std::int32_t lock = FMLocked(form))
        FMRefuse(form, lock);
    else
        open_lookup({lists, &form, typed});
    return true;
}

void offer_suitable(ListLogic& list, Code table, Code card, CodeCheck refusal)
{
    list.archive = table;
    list.none_offered = "Nessuna voce va bene per questa scheda";
    list.suits = [table, card, refusal](ConstBytes record) {
        const CardWindow* const asking = open_card_window(*getnamedarchinfo(card));
        const std::string code(trim_end(key_of(*getnamedarchinfo(table), 1, record)));
        return !asking || refusal(*asking->card.logic, code) == 0;
    };
}

}
