// The line of help under a card: what can be done in the field with the caret.
#pragma once

#include "kt4/forms/definitions.h"

#include <string>

namespace norvo {

std::string field_help(const forms::Form& form, Code field);  // UTF-8; empty when the field explains itself

}
