// The program's own conversions of stored values to text. A field names the one it needs by its place in a
// pool that the dictionary carries; a conversion enters the pool when the first field asks for it.
#pragma once

#include "tools/compiler/field.h"

#include <cstddef>
#include <span>

namespace compiler {

std::uint16_t conversion_of(const FieldType& type);  // 0: its type needs none
std::span<const std::byte> conversion_pool();

}
