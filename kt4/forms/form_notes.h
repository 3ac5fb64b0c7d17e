// What is told about fields: the notes beside them, which FMSetNote of form.h writes, whether they are
// locked, and whether a person is typing in them.
#pragma once

#include "kt4/forms/form.h"

// The whole of a note that there is no room for
std::string FMCutNote(const FMDesc& form, Code field);
// A value as the field would show it
std::string FMTextOf(FMDesc& form, Code field, std::span<const std::byte> value);
// Where a person chooses how many decimals are kept: told who types more of them. Once at start
void FMSetDecimalsAdvice(std::string advice);
// The field keeps all that is typed, but what is counted by it has the decimals of this display: told alike
void FMSetCounted(FMDesc& form, Code field, Kt2DisplayItem counted);
// A notice at a row's cell, which refuses nothing: it can be read for a while, wherever the caret goes.
// An empty one takes it back
void FMTellAtCell(FMDesc& form, int row, Code field, std::string notice);
bool FMTakesKeys(const FMDesc& form, Code field);
bool FMIsTypedIn(const FMDesc& form, Code field);  // what stands there isn't in the record yet
