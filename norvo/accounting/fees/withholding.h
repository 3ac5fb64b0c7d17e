// The parts of a payee's fee: what is taxable, what is withheld, and who bears the contributions on it.
#pragma once

#include "rules/fee.h"

#include <string_view>

namespace norvo {

using rules::Contribution;
using rules::FeeParts;

}

// Under a causal that isn't there all is taxable.
norvo::FeeParts calc_genpm_non_impo(std::string_view causal, const rules::LireEuro& gross);
// What is withheld of the taxable amount; nothing without the rate.
rules::LireEuro calc_pm_ritenuta(std::string_view rate, const rules::LireEuro& taxable);
// `share` is the payee's part, in percent.
norvo::Contribution split_contrINAIL(
    const rules::Dec& rate, const rules::Dec& share, const rules::LireEuro& base);
// The causal says the payee's share; without it there is no contribution.
norvo::Contribution split_contrINPS(
    std::string_view causal, const rules::Dec& rate, const rules::LireEuro& base);
