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

// ---- Its goods, which leave the stock once, however often it comes: a movement is known by the mark of its
// receipt. The other installation, which gets the movement, may get the receipt or send the movement back.

// The mark of one that is here. Empty: it is gone, or came before receipts had any.
std::string mark_of_stored_receipt(std::int32_t receipt);

// Where nobody can tell, as without a mark, its goods count as moved.
enum class ReceiptMoved { nothing, what_was_deleted, goods };
ReceiptMoved moved_by_receipt(const std::string& mark);

// What would become of them now: `unknown` are those of a receipt that names articles, none of which is here.
enum class TillGoods { none, leave, unknown, of_final_day };
TillGoods goods_to_move(Card& receipt);

// Those that haven't left yet.
Result let_goods_leave(std::int32_t receipt, const std::string& mark);

}
