// In which direction a list is sorted by its marked column, and what room its columns need.
#pragma once

#include "kt4/forms/list.h"

void LBShowDescending(ListBox& list, bool descending);
int LBFairWidth(ListBox& list);  // names in sight are whole, and all columns are seen
