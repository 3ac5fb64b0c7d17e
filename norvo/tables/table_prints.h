// The print of any table, from its list. A table needs no layout of its own: the compiler makes one of its
// fields.
#pragma once

#include "norvo/session/session.h"

namespace norvo {

void printtab(const archinfo& table, int key);  // in the order of this key

}
