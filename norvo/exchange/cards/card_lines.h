// Whole cards as lines of text: the head, each of its rows, the lots of its goods, its shares of the cost
// centres. The first field says what a line is: 2v - 1 the head of a card of type v, 2v its rows.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/cards/card_record.h"

#include <string>

namespace norvo {

inline constexpr int lot_line = 99;    // article, lot, quantity, row
inline constexpr int share_line = 98;  // a row of the movement of the centres

// As getnamedarchinfo; also receipts, which have no card of their own.
const archinfo* archive_to_exchange(Code archive);

// All that is stored, or what of it has a meaning in another archive too.
enum class Columns { all, for_others };
IEMType columns_of_cards(Code archive, Columns columns = Columns::for_others);
IEMType columns_of_shares();  // without variants

struct CardLines {
    bool all_rows = false;             // of an open item also those that entries have written
    bool lots = false;                 // of a stored card
    bool shares = false;               // likewise
    bool master_on_every_row = false;  // for spreadsheets: such lines can't be read back
    std::string mark = {};             // behind the fields of the head, where readers don't look
};
// Adds the card to the text, in the program's characters.
Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines = {});

}
