// Customers' orders that come under a contract: each flow is a line of data, and one function writes them
// all.
#pragma once

#include "norvo/orders/jobs/customer_order_writer.h"

namespace norvo {

struct ContractTerms {
    enum class Contact {
        none,
        of_destination,  // whom to ask for there, as a reseller's card has it
        in_one_remark    // reference, '#' and texts in one line of 60 letters
    };

    std::string_view tag;  // of 8 letters; batches and partners find the contract's orders by it
    std::string_view evasion_type = "01";
    std::string_view payment = {};  // these three: instead of the customer's
    std::string_view agent = {};
    std::string_view causal = {};  // instead of the type's
    std::string_view carriage = {};
    std::string_view appearance = {};
    std::string_view carrier = {};  // by name; it then transports
    bool installs = false;          // the order keeps the day of installation and the purchase behind it
    Contact contact = Contact::none;
    CustomerOrderDraft::Number number = CustomerOrderDraft::Number::at_confirmation;
};

// What the flow knows of one order.
struct ContractOrder {
    struct Row {
        std::string article;  // '#' for a description
        std::string text;
        rules::Dec quantity;
        rules::LireEuro price;
    };

    std::string customer;
    std::string type;
    DayNumber date = 0;
    std::string destination = {};  // none: the customer's own
    std::string reference = {};
    DayNumber delivery = 0;
    DayNumber installation = 0;
    std::int32_t purchase = 0;  // the internal number of the order to the supplier
    std::string agreement = {};
    std::vector<Row> rows = {};

    rules::Dec obsolete_quantity = {};
    DayNumber latest_installation = 0;
    DayNumber protocol_date = 0;
    std::int32_t number = 0;  // where it is given
};

// Answers the new order's internal number.
Result genera_dbor_from_rowlist(const ContractOrder& order, const ContractTerms& terms);

}
