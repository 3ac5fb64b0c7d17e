// The company's own record, the status of the archive and the fixed codes as three files in the program's
// folder: whoever looks after the books keeps them before he changes these, and can bring them back.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

Result dump_tbut_syst_cofix();
// All three, or none. A file that is missing or too short leaves what is there; without any of them it
// answers file_error::not_found, and refusal::kept_in_another_year when a fiscal year was opened or closed
// since.
Result read_tbut_syst_cofix();

// The menu lines: the second one names the company that it found, and asks.
void keep_company_records();
void bring_company_records_back();

}
