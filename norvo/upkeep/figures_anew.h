// Stock and balances may have come into an empty company with their cards. Once it also gets the movements,
// entries or documents that made them, they would count twice: they are added up anew.
#pragma once

#include "kt4/base/error.h"
#include "kt4/base/field.h"

namespace norvo {

// Those that the cards of this archive make. What was consolidated stays.
Result add_up_figures_of(Code archive);

}
