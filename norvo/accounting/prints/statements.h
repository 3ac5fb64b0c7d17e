// Open items with their movements, settled or not.
#pragma once

#include "norvo/accounting/prints/due_list.h"

namespace norvo {

void listarcpa(const LIPA::Options& wanted);  // as the archive has them
// The statement of account, with the days that payments took.
void listecpa(const LIPA::Options& wanted, Counterpart side);
void lista_fatture_pagamenti(const LIPA::Options& wanted);  // of the suppliers: one or the other

}
