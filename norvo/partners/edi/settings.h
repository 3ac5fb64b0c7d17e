// What the firm has agreed with the partners who read its EDI files.
#pragma once

#include "norvo/session/firm_settings.h"

namespace norvo {

struct EdiSettings {
    // As the commercial register has it
    struct LegalData {
        std::string register_office, index_number, capital, register_text, first_producer, second_producer;
    };

    std::string sender;                           // our location number
    std::vector<std::string> accompanying_types;  // documents whose goods travel with them
    std::string invoice_customer;                 // his accompanying invoices are called plain ones
    std::string vat_exception_customer;
    std::string online_retailer;  // his location number
    std::string online_buyer;
    LegalData legal;
    std::string missing;  // the names of what EXCHANGE.CNF lacks
};

// `customer` says whose agreements are needed; the stock report names the online retailer's buyer too.
enum class EdiFile { usual, stock_report };
EdiSettings ediel_settings(std::string_view customer, EdiFile file = EdiFile::usual);
bool has_edi();  // the firm has a location number

bool codice_cliente_is_amazon(std::string_view customer);    // the online retailer, by one of his codes
bool codice_cliente_is_euronics(std::string_view customer);  // the electronics retailer

}
