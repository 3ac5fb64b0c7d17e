// What is told about fields: the notes beside them, which FMSetNote of form.h writes, and whether they are
// locked.
#pragma once

#include "kt4/forms/form.h"

// The whole of a note that there is no room for
std::string FMCutNote(const FMDesc& form, Code field);
bool FMTakesKeys(const FMDesc& form, Code field);
