// Customers' orders that the distributor delivers to them: heads and rows in two files that grow from order
// to order. Nothing travels by itself.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo::distributor {
bool takes_customer_order(stored::ConstPlace head);
}

// By the order's own number: adds it, and closes the files that wait.
Result cdep_crea_e_trasmetti_file_halmex(std::int32_t order, norvo::SentFile& sent);
// The same without closing them.
Result cdep_aggiungi_a_file_halmex(std::int32_t order, norvo::SentFile& sent);
void cdep_raw_transmit_file_halmex();  // closes those that wait
