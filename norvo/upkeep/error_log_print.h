// The print of the archive's log of internal errors, and the offer to clear it.
#pragma once

namespace norvo {

void print_ierr();

}
