#include "rules/known_party.h"

#include <algorithm>
#include <iterator>

namespace rules {

static constexpr unsigned same = 1;
static constexpr unsigned in_part = 2;
static constexpr unsigned other = 4;
static constexpr unsigned missing = 8;
static constexpr unsigned any = same | in_part | other | missing;

static bool is_among(Agreement one, unsigned several)
{
    return (static_cast<unsigned>(one) & several) != 0;
}

bool has_name_alone(const PartyEvidence& evidence)
{
    return is_among(evidence.vat_number, missing) && is_among(evidence.tax_code, missing)
        && is_among(evidence.other_code, missing) && is_among(evidence.place, missing);
}

// The first row that fits says it. Firms of one group share a VAT number, and have tax codes of their own; a
// person may get a new VAT number, and keeps his tax code.
MeantParty whom_a_line_means(const PartyEvidence& evidence)
{
    using enum MeantParty;
    static constexpr struct {
        unsigned vat_number;
        unsigned tax_code;
        unsigned other_code;
        unsigned name;
        unsigned place;
        MeantParty meant;
    } rows[] = {
        // VAT number   tax code        other code  name            place
        {same | missing, same | missing, same, any, any, this_one},
        {any, any, same, any, any, perhaps},
        // A spreadsheet has taken its zeros, or another program counts so, too.
        {same, same | missing, in_part, any, any, this_one},
        {missing, same | missing, in_part, same | missing, same | in_part | missing, this_one},
        {any, any, in_part, same | in_part | missing, any, perhaps},
        {same, other, any, other, any, another},
        {same, same | missing, missing, same | missing, same | missing, this_one},
        {missing, same, missing, same | missing, same | missing, this_one},
        {same, any, any, any, any, perhaps},
        {any, same, any, any, any, perhaps},
        {missing, missing, other, same, same, perhaps},  // two programs may have had him
        {any, any, other, any, any, another},
        {missing, missing, missing, same, same | missing, this_one},
        {any, any, missing, same, same | in_part | missing, perhaps},
        {missing, missing, missing, in_part, same | in_part | missing, perhaps},
        {any, any, any, any, any, another},
    };
    const auto row = std::ranges::find_if(rows, [&](const auto& one) {
        return is_among(evidence.vat_number, one.vat_number) && is_among(evidence.tax_code, one.tax_code)
            && is_among(evidence.other_code, one.other_code) && is_among(evidence.name, one.name)
            && is_among(evidence.place, one.place);
    });
    // A namesake's card without a town mustn't get the number of somebody else.
    const bool is_namesake = has_name_alone(evidence) && evidence.line_has_number;
    return row->meant == this_one && is_namesake ? perhaps : row->meant;
}

}
