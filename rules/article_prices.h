// The prices of an article, each made of those before it: catalogue, purchase, sale, with VAT, net.
#pragma once

#include "kt4/base/error.h"
#include "rules/money.h"

#include <string>
#include <string_view>

namespace rules {

struct ArticlePrices {
    LireEuro catalogue;
    std::string supplier_discount;
    LireEuro purchase;
    std::string markup;
    LireEuro sale;
    Dec vat_rate;
    LireEuro with_vat;
    std::string discount;
    LireEuro net;
    LireEuro by_rule;  // the sale price that the others gave before one of them changed: sale_price_by_rule
};

// What the mark-up makes of the purchase price, else the catalogue price; 0 without either.
LireEuro sale_price_by_rule(const ArticlePrices& prices);

// Makes that price anew, and those after it. Without a catalogue price the purchase price stays as it was
// typed. The sale price follows where it was `by_rule` or blank; another one was typed, and stays. A mark-up
// that gives no price is refused, and all stays.
enum class PricesFrom { purchase, sale, with_vat, net };
Result calc_all_prices(ArticlePrices& prices, PricesFrom first);

// One that is known in euro, with the decimals of unit prices.
LireEuro price_from_euro(const Dec& euro);
LireEuro discounted_price(const LireEuro& price, std::string_view discount);
LireEuro to_price_step(const LireEuro& price);  // upwards, where the company rounds sale prices

// The articles of a group cost by their surface, or by their volume when the leader has a depth.
struct Size {
    Dec height;
    Dec width;
    Dec depth;
};
std::optional<LireEuro> price_by_size(const Size& size, const Size& leader, const LireEuro& leaders_price);

}

// With its VAT; never brought to a step.
rules::LireEuro calc_p_con_iva_noarr(const rules::LireEuro& price, const rules::Dec& rate);

// The days that a piece stays in stock, of so many in which the stock turned over so often.
rules::Dec calcola_indice_di_permanenza(const rules::Dec& turnover, int days);
