// A purchase order for a retailer whose program reads XML.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo {
bool takes_xml_orders(stored::ConstPlace head);
Result check_xml_order(std::int32_t order, SentFile& sent);
}

// By the order's own number. Each time adds a whole document to "telvane.xml".
Result crea_file_telvane(std::int32_t order, norvo::SentFile& sent);
