// A print that has been made goes to paper or into a PDF, as it is. The person is asked where, and told what
// fails.
#pragma once

#include "kt4/printing/spool.h"

namespace norvo {

// They answer the name of the printer, or of the file; none when nothing went out.
std::string print_from_wndprnt(printing::Spool& spool);
std::string save_as_pdf(printing::Spool& spool);

}
