// Help: the line under a form that says what can be done in the field with the caret, and what F1 is about.
#pragma once

#include "kt4/forms/definitions.h"

#include <string>

namespace norvo {

// The code of the active window where that is no archive's; 0 = none.
inline Code checosa_help_id = 0;

std::string field_help(const forms::Form& form, Code field);  // UTF-8; empty when the field explains itself

}
