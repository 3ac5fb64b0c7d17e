// What a row of a document, a quote, an order or a purchase is worth.
#pragma once

#include "rules/money.h"

#include <string>
#include <string_view>

namespace rules {

struct RowPrice {
    Dec quantity;
    LireEuro price;
    std::string discount;  // an expression; a fixed amount counts once for each piece
    Dec surcharge;         // a percentage of what the discount leaves
};

struct RowValues {
    LireEuro gross;
    LireEuro discount;
    LireEuro net;       // with the surcharge, before the discount of the whole document
    LireEuro net_unit;  // of one piece, after the discount of the whole document
};

// What an expression takes off each half of an amount; nothing when it can't be read.
LireEuro discount_of(const LireEuro& amount, std::string_view expression, const Dec& quantity = {});

RowValues row_amounts(const RowPrice& row);  // without the unit value
RowValues row_values(const RowPrice& row, std::string_view footer_discount = {});

// A price that was given with its VAT, without it.
LireEuro price_without_vat(const LireEuro& price, const Dec& rate);

// An article is counted in its first unit; one of any other holds `factor` of those.
struct Units {
    std::string first;
    std::string second;
    Dec factor;
};

// Quantity and unit value as the warehouse and the ledger count them.
struct FiscalValues {
    Dec quantity;
    LireEuro unit_value;
};
FiscalValues fiscal_values(
    std::string_view unit, const Dec& quantity, const LireEuro& net_unit, const Units& article);

}

// The row's amount after both discounts, without a surcharge.
rules::LireEuro calcola_valore_totale_netto(const rules::LireEuro& price, const rules::Dec& quantity,
    std::string_view row_discount, std::string_view footer_discount);
// An article without a factor has one unit only.
rules::Dec xx_calcola_qta_fiscale(std::string_view row_unit, const rules::Dec& quantity,
    std::string_view article_unit, const rules::Dec& factor);
