// Supplies that a bank orders as SAP documents (ORDERS) in XML, item by item. Nothing is looked up here.
#pragma once

#include "kt4/devices/xml.h"

#include <string>
#include <vector>

namespace norvo::contracts {

struct OrderedItem {
    std::string order;
    std::string item;
    std::string destination;  // as the customer calls it
    std::string material;
    std::string quantity;
};

// How far the walk through a document has come.
class SapOrders {
public:
    // Takes these elements, all that stand in them and behind them.
    void elab_element_names(const XmlDocument& document, const xmlNode* first);
    std::vector<OrderedItem> take_items() { return std::move(items); }

private:
    void take(std::string_view parent, std::string_view name, std::string_view whole);
    void finish_item();

    enum Seen : unsigned { order = 1, item = 2, destination = 4, material = 8, quantity = 16, all = 31 };

    OrderedItem current;
    unsigned seen = 0;
    std::string last_destination;
    std::vector<OrderedItem> items;
};

}
