// Whether the time for something has come since it was last asked. Times are as people write them in the
// settings: 1400.
#pragma once

#include "kt4/base/date.h"

#include <string_view>

namespace norvo {

Milliseconds time_of(std::string_view hhmm);  // 0 for what is no time

// True once one of the two has passed since the last question, even by days. Where one of them is missing, or
// midnight: once a day, at the first question. Each question counts as asked, whatever its answer.
bool check_ftp_ora(std::string_view first, std::string_view second, Kt2DateTime& last_question);
// True when the interval has passed since the last true answer. The first one of a day comes an interval
// after midnight; an interval of 0 never passes.
bool check_ftp_ora_cyclic(std::string_view interval, Kt2DateTime& last_run);

}
