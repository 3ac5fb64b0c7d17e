// Fills the session with what the company keeps once, and brings it up to date.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

// The reference of the n-th warehouse, from 1, in the order of their codes. -1 = none, which the user is
// told.
std::int32_t get_maga_ref(int place);

Result read_company_records();  // common data, status, fixed codes and the company's own
// Somebody has written them, perhaps a colleague: calculations go by what they say now. Amounts stay in the
// currency in which the windows show them.
Result follow_company_records();
// Where two fiscal years are open: asks which one to work on, if the archive wants that, or begins in that of
// the day. Who finishes the old year after its end finds it again until he changes over.
void check_esercizio();
bool begins_in_previous_year();
void work_in_year_of_today();
void keep_chosen_year();  // after somebody has changed it
void note_fiscal_year();  // in the journal
void init_t_module();     // without the module of lots the company has none

// After work that changed archives or tables behind the session's back. The warehouse is the first again.
enum class YearToOpen { ask, current };
Result upd_zrt_user_data(YearToOpen year);

}
