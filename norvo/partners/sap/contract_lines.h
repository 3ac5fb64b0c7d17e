// The lines of the contracts' files. Each is added to a file that is being put together; counters begin at 1.
#pragma once

#include "norvo/partners/sap/contracts.h"
#include "norvo/sales/lots/contract_serial.h"
#include "records/DBCF.h"
#include "records/DBLO.h"
#include "records/DBRM.h"
#include "records/DBRO.h"

namespace norvo::sap {

using OrderHead = RecordView<DBOR::Stored>;
using OrderRow = RecordView<DBRO::Stored>;

// A unit that a row of an order has delivered.
struct DeliveredSerial : ContractSerial {
    std::int32_t movement = 0;
    std::int32_t row = 0;          // of the movement
    std::string alternative_code;  // of its article
};
DeliveredSerial delivered_serial(const Record<DBOR::Stored>& order, OrderRow row,
    RecordView<DBRM::Stored> movement, RecordView<DBLO::Stored> lot, std::string_view alternative_code);

// Descriptions that an order for the office has above its articles.
struct OfficeTexts {
    std::string a, b;
    void take(OrderRow description);
};

void add_serial(std::string& file, int counter, OrderRow row, const DeliveredSerial& serial);
// With whom to ask at the place where it stands.
void add_new_serial(std::string& file, const DeliveredSerial& serial, Contract::Of contract);
void add_consignee(std::string& file, int counter, RecordView<DBCF::Stored> customer, char mark);

}

void write_one_kpz_ordrow(
    std::string& file, int counter, norvo::sap::OrderHead order, norvo::sap::OrderRow row);
void write_one_muren_ordrow(std::string& file, int counter, norvo::sap::OrderHead order,
    norvo::sap::OrderRow row, const std::string& text_a, const std::string& text_b);
