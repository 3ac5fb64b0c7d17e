// Some firms call fields of their cards otherwise.
#pragma once

#include <cstdint>
#include <string>

namespace norvo {

std::string label_of_variant(std::int32_t form, std::string label);

}
