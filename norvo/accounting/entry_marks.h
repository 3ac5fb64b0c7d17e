// After an entry has made assets or fees, or nothing was wanted of it, it remembers that.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

// Tells why it doesn't: a colleague may have deleted it while a question about it was open.
void tell_if_entry_forgets(const Result& marked);

}
