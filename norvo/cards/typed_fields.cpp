/*
 * Remembers the bytes typed into a card, one entry for each field, and types them into a card
 * again. note() comes first, follow() then takes over what the card made of them, and type_again()
 * replays them in order.
 */
#include "norvo/cards/typed_fields.h"

#include <algorithm>

namespace norvo {

void TypedFields::note(Code field, ConstBytes value)
{
    // A field typed again moves to the end.
    std::erase_if(all, [field](const Typed& before) { return before.field == field; });
    all.push_back({field, {value.begin(), value.end()}});
}

void TypedFields::follow(OpenCard& card, Code refused)
{
    // The stored bytes aren't resized, so the card's value may not be longer than they are.
    for (auto& [field, value] : all)
        if (!value.empty() && field != refused)
            std::ranges::copy(card.logic->value(field), value.begin());
}

bool TypedFields::fit(const CardType& type, WMRecord* window) const
{
    return std::ranges::all_of(all, [&](const Typed& typed) {
        const auto has_field = [&](const CardForm& form) {
            return form.role == FormRole::values
                && FMFieldNumber(*object_form(window, form.object), typed.field) > 0;
        };
        // An entry without bytes can't be replayed, so it alone makes the answer false.
        return !typed.value.empty() && std::ranges::any_of(type.forms, has_field);
    });
}

TypedFields TypedFields::type_again(OpenCard& card) const
{
    TypedFields taken;
    for (const auto& [field, value] : all) {
        const std::span<std::byte> place = card.logic->value(field);
        if (value.empty() || place.size() != value.size() || !card.logic->allowed(field))
            continue;
        const std::vector<std::byte> before(place.begin(), place.end());
        std::ranges::copy(value, place.begin());
        // The rules look at the card, so the value is written first and put back if they refuse
        // it. A warning counts as taken.
        if (const std::int32_t answer = card.field_changed(field); answer && !warns(answer))
            std::ranges::copy(before, place.begin());
        else
            taken.note(field, value);
        card.logic->show(field);
    }
    return taken;
}

}
