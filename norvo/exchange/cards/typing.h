// A card that comes in a sheet, typed into the forms of the stored one: what documents and entries share.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/cards/open_card.h"

#include <algorithm>
#include <vector>

namespace norvo {

bool is_same(const Field& field, ConstBytes one, ConstBytes other);

// ---- Which row of the stored card a line of the sheet is

int place_of(ConstBytes row);  // that it had when it left; 0: somebody has added it
// That which says most of the same: a new line was copied from it. 0: a person has typed it.
int likest_row(Code of_rows, Card& own, ConstBytes row);

// ---- Typing

bool can_be_reached(const forms::FormField& field);
// Those of the archive that a person can type there, in the order in which he passes them.
std::vector<Field> fields_of_form(const forms::Form& form, Code archive);

// What the record has for the field, into the card or one of its rows. False: it is refused.
template <class Into> bool type_into(Into& into, const Field& field, ConstBytes record)
{
    const std::span<std::byte> place = into.value(field.id);
    const ConstBytes typed = field.in(record);
    if (place.size() != typed.size())
        return false;
    std::ranges::copy(typed, place.begin());
    const std::int32_t answer = into.typed(field.id);
    return answer == 0 || warns(answer);
}

// `came` gets what a save would write, with its rows in this order. Its number and its marks stay.
void take_as_saved(OpenCard& open, const std::vector<Row*>& rows, Card& came);

}
