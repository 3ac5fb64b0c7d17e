// Separators and decimals of everything shown: one record, set at start and when a company opens.
#pragma once

#include "kt4/base/error.h"

// Back to the Italian defaults: 1.234,56 and 31/12/2026 and 09:30.
void Kt2LocalInit();

// Keys: 'decp' and 'sepm' (decimals, thousands), 'sepd' and 'sept' (dates, times), 'secr' (shown for each
// character of a secret), 'pcl1' to 'pcl6' (decimals of the precision classes); 'vers' can only be read.
// Any other key is a bad_argument.
Result Kt2LocalSet(Code key, int value);
Result Kt2LocalGet(Code key, int& value);

char decimal_separator();
char thousands_separator();
char date_separator();
char time_separator();
char secret_mask();
// The decimals of a class from 1 to 6.
int class_decimals(int precision_class);
