// Lines that somebody has copied in a sheet make a card that begins as a copy at the desk does.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// A document or order that was issued becomes a draft, whatever number somebody has typed: it gets its own
// when it is confirmed; quotes and entries have none until they are stored. What was delivered, ordered or
// paid of the original is its own.
void start_copy(Code archive, Card& original, Card& copy);
// Of lines that no longer tell which card they were copied from.
void make_draft(Code archive, Card& copy);

}
