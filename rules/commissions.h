// Which documents earn commissions, and how much a row does, by the category of its agent or article.
#pragma once

#include "records/DBDF.h"
#include "rules/row_values.h"

#include <vector>

namespace rules {

// Not before it is confirmed. Notes and pro formas leave them to their invoices.
bool earns_commissions(RecordView<DBDF::Stored> document);

// Both are percentages.
struct Commission {
    Dec fixed;
    Dec variable;
    bool operator==(const Commission&) const = default;
};

struct DiscountBand {
    std::string discount;  // an expression: the band reaches up to it
    Dec percentage;
};

struct CommissionCategory {
    Dec base;
    std::vector<DiscountBand> bands;  // a blank one ends them
    std::string least_markup;
    std::string most_markup;
    Dec at_least_markup;
    Dec at_most_markup;
    Dec beyond_bands = {};  // for a discount that passes them all, when none is blank
};

// The base, and the percentage of the first band that the discount given on `gross` doesn't pass.
Commission commission_by_discount(const CommissionCategory& category, const Dec& gross, const Dec& discount);
// It grows with the markup between the category's two limits.
Commission commission_by_markup(const CommissionCategory& category, const Dec& cost, const Dec& net);

}
