// A retail chain that the firm supplies reads its articles and its invoices from files.
#pragma once

#include <string_view>

namespace norvo {

bool has_retail_chain();
bool is_of_retail_chain(std::string_view customer);

}
