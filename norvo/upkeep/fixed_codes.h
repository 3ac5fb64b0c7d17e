// The accounts and reasons that postings take when nobody names one.
#pragma once

#include "norvo/cards/form_values.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

void open_cof();
std::span<const ListMaker> fixed_code_lookups();  // of its reasons

// 0, or why the field of that page can't hold its value.
std::int32_t check_fixed_code(const FormValues& page, Code field);
// A till's own reasons stand for the fixed ones, and move goods the same way.
void till_rules(CardLogic&, Rules&);

}
