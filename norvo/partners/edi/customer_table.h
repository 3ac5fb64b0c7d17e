// The small tables of the program's folder that say how single customers want their EDI: the customer's code,
// then fields, all divided by tabs. '#' begins a comment; the first line of a customer counts.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo::edi {

using CustomerTable = std::map<std::string, std::vector<std::string>, std::less<>>;

CustomerTable read_customer_table(std::string_view file_name);
bool is_yes(const std::vector<std::string>& fields, std::size_t place);  // it begins with S

}
