// In which direction a list is sorted by its marked column.
#pragma once

#include "kt4/forms/list.h"

void LBShowDescending(ListBox& list, bool descending);
