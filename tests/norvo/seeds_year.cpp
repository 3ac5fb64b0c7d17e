// The seeds' books are those of 2026, and so is today, whenever the tests run.
#include "kt4/base/date.h"

static const bool is_their_year = [] {
    install_clock([] { return DateRecord {.year = 2026, .month = 12, .day = 31}; });
    return true;
}();
