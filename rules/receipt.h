// What a till's receipt has sold and taken back, once its voids and discounts are counted.
#pragma once

#include "rules/money.h"

#include <span>
#include <string>
#include <vector>

namespace rules {

enum class ReceiptRowKind {
    none,
    sale,
    taken_back,
    void_of_article,
    discount,
    surcharge,
    amount_off,
    subtotal_discount,
    subtotal_surcharge,
    subtotal_amount_off,
    void_of_last
};

struct ReceiptRow {
    int number = 0;
    ReceiptRowKind kind = ReceiptRowKind::none;
    std::string article;
    Dec quantity;
    LireEuro value;  // with its VAT
};

struct ReceiptGoods {
    std::vector<ReceiptRow> sold;
    std::vector<ReceiptRow> taken_back;
};

}

// Corrections count only right after a sale, but for those of the subtotal; the void of the last row also
// after a return.
rules::ReceiptGoods crea_mtdata(std::span<const rules::ReceiptRow> rows);
