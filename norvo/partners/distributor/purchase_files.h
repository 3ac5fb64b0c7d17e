// Purchase orders as the distributor reads them: heads, rows and consignees in three files that grow from
// order to order. Nothing travels by itself. His answers are files of the same records.
#pragma once

#include "norvo/partners/distributor/order_files.h"
#include "norvo/partners/distributor/settings.h"

namespace norvo::distributor {
bool takes_purchase(stored::ConstPlace head);  // only orders of his types
Result check_purchase(std::int32_t order, SentFile& sent);
}

// By the order's own number: adds it, and closes the files that wait.
Result crea_e_trasmetti_file_halmex(std::int32_t order, norvo::SentFile& sent);
// The same without closing them.
Result aggiungi_a_file_halmex(std::int32_t order, norvo::SentFile& sent);
// Closes those that wait, the reseller's own or his second company's.
void raw_transmit_file_halmex(bool second_company);

// A tender's identifier, in ten letters, as it stands in the code of an order's agreement: at the end of a
// long one, else behind the first two letters.
std::string take_bid(std::string_view agreement);

// The code with which he refused an order or a row, or 0. Counts the records, and says from 1 which was the
// first refused; a refused head leaves no row to look at: -1.
struct HalmexAnswers {
    std::int32_t last_num_testate = 0;
    std::int32_t last_num_righe = 0;
    std::int32_t last_err_testate = 0;
    std::int32_t last_err_righe = 0;
};
Result check_halmex_testate(const std::string& file, HalmexAnswers& answers);  // his answers about heads
Result check_halmex_righe(const std::string& file, HalmexAnswers& answers);    // and about rows
