// Open amounts by their age: a page of what is overdue, then one of what will fall due.
#pragma once

#include "norvo/accounting/prints/due_list.h"

namespace norvo {

// Of both sides it is the cash flow: what suppliers get counts against what customers pay.
void listriepa(const LIPA::Options& wanted, Counterpart side);

}
