/*
 * Finds how a form shows a field, turns a stored value into the text for typing, and tells whether
 * a card shows a field only for reading.
 */
#include "norvo/cards/shown_fields.h"

#include "kt4/base/check.h"
#include "kt4/base/text.h"
#include "norvo/session/field_text.h"

#include <algorithm>

namespace norvo {

Shown shown_in(const CardForms::Part* part, Code id)
{
    if (!part)
        return {};
    const forms::Form& form = part->definition;
    const auto item = std::ranges::find(form.items, id, &Kt2DataItem::id);
    // Items, fields and displays run in parallel. An id not found gives the place after the last
    // item, which must lie past the fields too.
    const auto place = static_cast<std::size_t>(item - form.items.begin());
    return place < form.fields.size() ? Shown {&form.fields[place], item->type, form.display[place]}
                                      : Shown {};
}

std::string typed_text(const Shown& shown, ConstBytes value)
{
    // The field must be set: its check is read without asking.
    std::string text(trim(to_edit(value, shown.type, shown.display)));
    CKFieldAdjust(shown.field->check >> 8, text);
    return text;
}

bool is_only_read(const OpenCard& card, Code field)
{
    bool is_shown = false;
    for (const CardForms::Part& part : card.forms().parts())
        if (const Shown shown = shown_in(&part, field); shown.field) {
            // One editable place is enough for false; so is being shown nowhere.
            if (!(shown.field->flags & forms::field_flag::not_editable))
                return false;
            is_shown = true;
        }
    return is_shown;
}

}
