// Receipts as a till sends them: their lines have no marks, and the same file may come again, by itself or by
// a person's hand. Till, day, number and goods tell them apart.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/card_marks.h"

namespace norvo {

// Empty for what is no receipt, or has no number.
std::string mark_of_receipt(Code archive, Card& receipt, Kept kept);
// Its number here, also once it is deleted, whoever has brought it; 0: none.
Result receipt_like(Code archive, Card& receipt);

// It names articles, and none of them is here: its goods leave no stock.
bool has_only_strange_goods(std::int32_t receipt);

}
