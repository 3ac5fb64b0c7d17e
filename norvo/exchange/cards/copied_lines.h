// Lines that somebody has copied in a sheet make a card of their own.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// Of lines that no longer tell which card they were copied from. A document or order that was issued becomes
// a draft, whatever number somebody has typed: it gets its own when it is confirmed.
void make_draft(Code archive, Card& copy);
// A quote that was copied may be a revision of the one that its customer has.
bool has_number_of_its_own(std::span<const std::byte> original, std::span<const std::byte> copy);

}
