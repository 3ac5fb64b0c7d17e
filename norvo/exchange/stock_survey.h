// The stock of the inventory as a market research institute takes it: a file of fixed records, InfoScan's.
#pragma once

#include "norvo/warehouse/prints/stock_list.h"

namespace norvo {

// Into the program's folder; tells how it went, and which articles have figures too long for the file.
void write_stock_survey(std::span<const SurveyedStock> stock, DayNumber day);

}
