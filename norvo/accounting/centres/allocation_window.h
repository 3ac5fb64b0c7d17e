// The window in which a person divides one amount of a journal entry among the centres.
#pragma once

#include "norvo/accounting/centres/allocation.h"

namespace norvo {

// True: confirmed, also with a rest that is allocated to nobody. Else the shares are as they were.
bool open_pncoriw(const Booking& booking, Allocation& shares);

}
