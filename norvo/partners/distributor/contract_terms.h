// What the distributor's contracts with public customers, and the firm's own, ask of an order.
#pragma once

#include "norvo/partners/distributor/sent_order.h"
#include "norvo/partners/distributor/settings.h"

namespace norvo::distributor {

bool is_distributors_type(std::string_view type);
bool is_second_companys(RecordView<DBAQ::Stored> order);

// Customers under a contract have codes such as C#0001, whose second letter tells the contract.
char contract_mark(std::string_view customer);  // 0 for any other
bool is_one_of(char mark, std::string_view marks);

struct FixedText {
    std::size_t place;
    std::string text;
};

struct DistributorTerms {
    char mark = 0;
    std::string order_type;
    std::string tender;
    std::string tender_id;
    std::string agreement;  // the code that the order names
    int agreement_number = 0;
    std::string shipment;
    std::string carrier_service;
    std::string carrier;
    std::string dealer_site;
    bool delivers_apart = false;
    bool marks_customer = false;
    std::vector<FixedText> row_texts;
};

// `agreed` then knows which values are missing.
DistributorTerms contract_terms(RecordView<DBAQ::Stored> order, const Sender& sender, FirmSettings& agreed);

bool is_reserved_price(const DistributorTerms& terms, std::string_view article);
bool names_lot(int agreement);  // in its rows' references
rules::Dec price_of_piece(RecordView<DBRA::Stored> row);
std::string day_text(DayNumber day);  // "31/03/2026", or as many blanks

}
