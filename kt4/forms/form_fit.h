// Forms in a place narrower than they were laid out for. Gaps and long texts give way down to a fair width;
// when that isn't enough, a second column goes on below the first, or lines get fewer fields. Where the place
// is too low, free lines go.
#pragma once

#include "kt4/forms/definitions.h"

struct FMDesc;

namespace forms {

int full_width(const Form& form);          // of all fields, as they were laid out
Form fitted(const Form& form, Size room);  // the same form with other places
int least_column(const Form& table, std::size_t column);

// What an open form needs where there is so much room: more than that when it can't do with it.
int width_in(const FMDesc& form, int room);
int height_in(const FMDesc& form, int width);  // of all its lines, or of some rows

}
