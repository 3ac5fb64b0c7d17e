// What one branch delivers to the other, as the load that it is there.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo {

// For firms that have named the supplier as which they deliver: "carico.fornitore" in EXCHANGE.CNF.
bool sends_loads(stored::ConstPlace document);
// It leaves with the next export. Nothing is stored here.
Result pav_create_carico(std::int32_t document, SentFile& sent);

}
