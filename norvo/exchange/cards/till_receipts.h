// Receipts as a till sends them: their lines have no marks, and the same file may come again, by itself or by
// a person's hand. Till, day, number and goods tell them apart.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/card_marks.h"

#include <string>

namespace norvo {

// Empty for what is no receipt, or has no number.
std::string mark_of_receipt(Code archive, Card& receipt, Kept kept);
// Its number here, also once it is deleted, whoever has brought it; 0: none.
Result receipt_like(Code archive, Card& receipt);

// ---- Its goods, which leave the stock once, however often it comes: a movement is known by the mark of its
// receipt. The other installation, which gets the movement, may get the receipt or send the movement back.
// Goods that are no article here stay; once they are one they follow with a movement of their own.

// The mark of one that is here. Empty: it is gone, or came before receipts had any.
std::string mark_of_stored_receipt(std::int32_t receipt);

struct ComingReceipt {
    std::string mark;      // without one the goods of a receipt that isn't new count as moved
    bool is_new = false;   // here
    bool by_hand = false;  // brings back the movements that somebody has deleted
};

// What would become of them now.
struct TillGoods {
    bool leave = false;  // some of them
    bool are_of_final_day = false;
    bool have_moved = false;  // some have, before
    std::string unknown;      // the codes that no article has here
};
TillGoods goods_to_move(Card& card, const ComingReceipt& receipt);

// Those that haven't left yet.
Result let_goods_leave(std::int32_t number, const ComingReceipt& receipt);

// A movement that has come with goods that were unknown there: here they may have left with the others. Above
// 0: with this one.
Result movement_with_goods_of(Card& came, const std::string& mark);

}
