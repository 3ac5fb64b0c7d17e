// The year into which a card from outside falls here.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// Notes in the head whether it is the previous one. Else why it can't come: refusal::after_year_end, until
// that year is open here, or that its year is closed. An entry that corrects our `own` stays in the books
// that have it, unless its day has gone to another year.
std::int32_t put_in_year(Code archive, std::span<std::byte> head, ConstBytes own = {});

// Stock cards that were printed for good say what there was on each day.
bool is_final_movement(Code archive, ConstBytes head);

// Whether last year's closing stock, which is carried over by now, had come with its articles after these
// goods had moved: they are in it.
bool is_in_carried_stock(Code archive, ConstBytes head);

}
