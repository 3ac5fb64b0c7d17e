// The window in which further conditions are written: an archive's fields, each with its text.
#pragma once

#include "norvo/cards/conditions.h"

namespace norvo {

void new_open_otag(Conditions& conditions);  // waits; only OK changes them

}
