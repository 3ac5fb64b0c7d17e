// The four ways to print a VAT settlement, and what each stores when it is definitive.
#pragma once

#include "kt4/base/error.h"
#include "panels/CALP.h"
#include "panels/LIAN.h"
#include "panels/LIPE.h"
#include "panels/STLP.h"

#include <vector>

namespace norvo {

Result list_calc_liqiva(const CALP::Options& wanted);    // stores it, to be printed on a register later
Result list_stampa_liqiva(const STLP::Options& wanted);  // prints a stored one
Result list_liqiva(const LIPE::Options& wanted);         // both at once
Result list_stampa_liqiva_annuale(const LIAN::Options& wanted);  // of the whole year

// What a calculation can be limited to: an empty code for the whole company, then those of its activities.
std::vector<std::string> activity_choices();

}
