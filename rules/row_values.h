// What a row of a document, a quote, an order or a purchase is worth.
#pragma once

#include "rules/money.h"
#include "rules/row_quantity.h"

#include <string>
#include <string_view>

namespace rules {

struct RowPrice {
    RowQuantity quantity;
    LireEuro price;        // of the row's unit
    std::string discount;  // an expression; a fixed amount counts once for each of the quantity
    Dec surcharge;         // a percentage of what the discount leaves
};

struct RowValues {
    LireEuro gross;
    LireEuro discount;
    LireEuro net;       // with the surcharge, before the discount of the whole document
    LireEuro net_unit;  // of one of the row's unit, after the discount of the whole document
};

// What an expression takes off each half of an amount; nothing when it can't be read.
LireEuro discount_of(const LireEuro& amount, std::string_view expression, const Dec& quantity = {});

RowValues row_amounts(const RowPrice& row);  // without the unit value
RowValues row_values(const RowPrice& row, std::string_view footer_discount = {});

// A price that was given with its VAT, without it.
LireEuro price_without_vat(const LireEuro& price, const Dec& rate);

// An article is counted in its first unit; one of the second holds `factor` of those.
struct Units {
    std::string first;
    std::string second;
    Dec factor;
};

bool has_unit(const Units& article, std::string_view unit);

// What one of another unit costs, and a fixed discount on it: a box twelve times its pieces.
struct UnitTerms {
    LireEuro price;
    std::string discount = {};
    bool operator==(const UnitTerms&) const = default;
};
UnitTerms terms_in_unit(
    const UnitTerms& terms, std::string_view from, std::string_view to, const Units& article);

// Quantity and unit value as the warehouse and the ledger count them. A unit that the article doesn't have,
// or has no more, counts as the first.
struct FiscalValues {
    Dec quantity;
    LireEuro unit_value;
};
FiscalValues fiscal_values(
    std::string_view unit, const RowQuantity& quantity, const LireEuro& net_unit, const Units& article);
// So many pieces in that unit.
RowQuantity quantity_in(std::string_view unit, const Dec& pieces, const Units& article);

}

// The row's amount after both discounts, without a surcharge.
rules::LireEuro calcola_valore_totale_netto(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view row_discount, std::string_view footer_discount);
// An article without a factor has one unit only.
rules::Dec xx_calcola_qta_fiscale(std::string_view row_unit, const rules::Dec& quantity,
    std::string_view article_unit, const rules::Dec& factor);
