// Nations by their places in the program's list, which cards store, as others write or number them.
#pragma once

#include <string_view>

namespace rules {

// "NO"; empty for a place that the list hasn't.
std::string_view nation_code(int nation);
// 0 where it is none. "EL", "UK" and "USA" are known too.
int nation_with_code(std::string_view code);

// Earlier installations have another list. The program that receives exported books goes by its places. 0 is
// a nation that the other list lacks.
int place_in_earlier_list(int nation);
int nation_in_earlier_list(int place);

}
