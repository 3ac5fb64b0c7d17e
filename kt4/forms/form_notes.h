// The notes that stand beside fields; FMSetNote of form.h writes them.
#pragma once

#include "kt4/forms/form.h"

// The whole of a note that there is no room for
std::string FMCutNote(const FMDesc& form, Code field);
