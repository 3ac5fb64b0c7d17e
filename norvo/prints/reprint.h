// A print that has been made goes to paper or into a PDF, as it is. The person is asked where, and told what
// fails.
#pragma once

#include "kt4/printing/spool.h"

namespace norvo {

void print_from_wndprnt(printing::Spool& spool);
void save_as_pdf(printing::Spool& spool);

}
