// What a form knows of one of its fields.
#pragma once

#include "norvo/cards/open_card.h"

#include <span>
#include <string>

namespace norvo {

struct Shown {
    const forms::FormField* field = nullptr;  // none: no form shows it
    std::uint16_t type = 0;
    Kt2DisplayItem display = 0;
};

Shown shown_in(const CardForms::Part* part, Code id);
std::string typed_text(const Shown& shown, std::span<const std::byte> value);  // that a person would type
bool is_only_read(const OpenCard& card, Code field);                           // wherever the card shows it

}
