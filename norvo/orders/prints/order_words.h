// Words that the orders' prints share.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace norvo {

std::string titled(std::string_view title, const std::string& value);  // nothing without a value
std::string carrier_in_words(std::int32_t carried_by, const std::string& carrier);

}
