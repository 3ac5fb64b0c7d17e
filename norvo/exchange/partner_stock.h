// A partner and the company tell each other what they have on hand: a text file of codes and quantities on
// the server of the scheduled exchange. Each has a folder of his own there, linked with the other's as for
// that exchange, or both name the same one.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

Result glimber_esegui_export();
// Articles that the company doesn't have are passed over. Answers how many now have the partner's figure;
// `refused` are those that couldn't be written, which the internal errors name.
Result glimber_esegui_import(std::int32_t& refused);

// The menu lines: they say how it went.
void send_stock_to_partner();
void fetch_stock_of_partner();
bool has_exchange_server();

}
