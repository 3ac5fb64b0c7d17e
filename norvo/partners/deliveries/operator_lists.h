// What the operator of the firm's warehouse is told: its articles, the goods that he is to ship, and those
// that he will get. Each list has a number of its own, and is there whole or not at all.
#pragma once

#include "norvo/cards/card_files.h"

#include <string>
#include <string_view>

namespace norvo {

bool has_warehouse_operator();
inline bool announces_goods(stored::ConstPlace)  // of an order to a supplier
{
    return has_warehouse_operator();
}
Result check_announcement(std::int32_t order, SentFile& sent);
void install_picking_lists();  // for the evasion of many orders

void send_articles_to_operator();  // for a person

}

// All articles but kits and associated ones.
Result zqx_esportazione_dbmg(norvo::SentFile& sent);
// The articles of an order to a supplier, by the card's own number.
Result zqx_esportazione_dbaq(std::int32_t order, norvo::SentFile& sent);

// "CAT0000042"
std::string zqx_format_filename(std::string_view prefix, std::int32_t number);
// Plain letters for the accented ones; a blank for whatever else isn't one.
std::string zqx_sanitize_string(std::string_view text);
std::string zqx_to_nazione(std::int32_t country);  // by its place in the EU's list; Italy for any other
