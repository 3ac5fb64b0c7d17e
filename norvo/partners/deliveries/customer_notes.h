// The distributor delivers customers' orders of the firm from the stock that it has with him. Beside the file
// of the notes lies one with their serial numbers; of a note become the customer's document and its lots.
#pragma once

#include "norvo/partners/deliveries/distributor_goods.h"

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace norvo::distributor {

class CustomerCustoms final : public DistributorCustoms {
public:
    CustomerCustoms(const AgreedGoods& goods, Layout layout);
    void prepare_order(RecordRef<DBOR::Stored> order) const override;

private:
    const bool from_his_stock;  // which has a deposit and a type of documents
};

struct DeliveredRow {
    int record = 0;  // in the file, from 1
    std::string order;
    std::string row;
    std::string article;
    std::string note;
    DayNumber date = 0;  // 0 where it is none
    std::string shipment;
    std::optional<rules::Dec> quantity;
};
std::vector<DeliveredRow> read_rows(std::string_view file, Layout layout);

// They go out in the order in which they came, each once.
class SerialNumbers {
public:
    // One layout names them by order and article, the other by note and article.
    void read(std::string_view file, Layout layout);
    // Empty when there is none left.
    std::string get_matricola(std::string_view order_or_note, std::string_view article);

private:
    std::map<std::pair<std::string, std::string>, std::deque<std::string>> serials;
};
// The name of their file; empty where the notes' own is too short for it.
std::string serials_file(std::string_view notes_file, Layout layout, std::string_view suffix);

DeliveryFile find_orders(const std::vector<DeliveredRow>& rows, Layout layout, SerialNumbers& serials);

}

void import_ddt_only_ordcli(norvo::distributor::Layout layout);  // for a person, who is asked for the file
