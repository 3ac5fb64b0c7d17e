// The check letter that Italian tax codes and bank coordinates share.
#pragma once

#include <string_view>

namespace rules {

// Digits and capitals alone; answers 0 when there is anything else.
char check_letter(std::string_view text);

}
