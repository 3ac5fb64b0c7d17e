// Whole cards as lines of text: the head, each of its rows, the lots of its goods, its shares of the cost
// centres. The first field says what a line is: 2v - 1 the head of a card of type v, 2v its rows.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/card_columns.h"
#include "norvo/exchange/cards/head_mark.h"

#include <map>
#include <string>

namespace norvo {

inline constexpr int lot_line = 99;    // article, lot, quantity, row, produced, expires
inline constexpr int share_line = 98;  // a row of the movement of the centres

// As getnamedarchinfo; also receipts, which have no card of their own.
const archinfo* archive_to_exchange(Code archive);

// What an entry or a document has made, a card or one row of it: it comes into being wherever that does.
bool is_made_by_another(Code archive, ConstBytes record);

struct CardLines {
    bool all_rows = false;                    // of an open item also those that entries have written
    bool lots = false;                        // of a stored card
    bool shares = false;                      // likewise
    bool master_on_every_row = false;         // for spreadsheets: such lines can't be read back
    std::string mark = {};                    // behind the fields of the head, where readers don't look
    bool names_cards = false;                 // likewise those that the head and its rows name
    std::map<int, std::string> awaited = {};  // and those that aren't here, by the rows; 0: the head's
    std::int32_t movement = 0;                // whose lots they are; 0: the card's own
};
// Adds the card to the text, in the program's characters.
Result std_md_export(
    const archinfo& archive, Card& card, const IEMType& type, std::string& text, const CardLines& lines = {});

}
