// Invoices and credit notes to the bank whom a reseller supplies under a contract, for the bank's SAP system:
// what each item of its orders costs.
#pragma once

#include "norvo/cards/card_files.h"

namespace norvo::sap {
bool is_for_bank(stored::ConstPlace document);
}

// By its internal number, into a file beside the company's archive.
Result crea_file_kpzsap(std::int32_t document, norvo::SentFile& sent);
