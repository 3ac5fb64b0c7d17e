/*
 * Chooses the help line for a field: the dictionary's text first, then what its lookup, type and
 * length suggest.
 */
#include "norvo/cards/help.h"

#include "norvo/session/session.h"

#include <algorithm>

namespace norvo {

static constexpr std::string_view names_keys = "$$";

std::string field_help(const forms::Form& form, Code field)
{
    const auto item = std::ranges::find(form.items, field, &Kt2DataItem::id);
    const auto place = static_cast<std::size_t>(item - form.items.begin());
    // Items and fields are matched by position, so an item beyond the form's fields has no help.
    if (place >= form.fields.size())
        return {};
    std::string text = dictionary_text(id("HELP"), field);
    if (text.empty() && form.fields[place].lookup)
        text = names_keys;
    // The mark at the end gives way to the common text; a mark alone leaves just that text.
    if (text.ends_with(names_keys))
        return text.substr(0, text.size() - names_keys.size()) + MGetString(id("HLPD"));
    if (!text.empty())
        return text;
    constexpr int amount = 8;
    if (item->type == item_type::date)
        return MGetString(id("HLDA"));
    const bool is_amount = item->length >= amount
        && (item->type == item_type::fixed || (item->type == item_type::raw && !form.fields[place].list));
    return is_amount ? MGetString(id("HLIM")) : std::string();
}

}
