// The accounts and reasons that postings take when nobody names one.
#pragma once

#include "norvo/cards/form_values.h"

namespace norvo {

void open_cof();

// 0, or why the field of that page can't hold its value.
std::int32_t check_fixed_code(const FormValues& page, Code field);

}
