// Orders that come under a contract, of its customers and to its supplier: each flow is a line of data, and
// one function writes all of a kind. Prices are the company's, in its own currency.
#pragma once

#include "norvo/orders/jobs/customer_order_writer.h"
#include "norvo/orders/jobs/purchase_writer.h"
#include "norvo/trade/row_windows.h"
#include "records/DBCF.h"

#include <array>
#include <optional>

namespace norvo {

struct ContractTerms {
    enum class Contact {
        none,
        of_destination,  // whom to ask for there, as a reseller's card has it
        in_one_remark    // reference, '#', contact and telephone in 60 letters; carrier and carriage too
    };
    // What the destination calls itself ("Riferimento interno")
    enum class OwnReference { left_out, as_appearance, as_order_reference };

    std::string_view tag;  // of 8 letters; batches and partners find the contract's orders by it
    std::string_view evasion_type = "01";
    std::string_view payment = {};  // these three: instead of the customer's
    std::string_view agent = {};
    std::string_view causal = {};  // instead of the type's
    std::string_view carriage = {};
    std::string_view appearance = {};
    std::string_view carrier = {};  // by name; it then transports
    bool installs = false;  // the supplier does: the order keeps the purchase behind it, and no customer's
                            // delivery terms
    Contact contact = Contact::none;
    OwnReference own_reference = OwnReference::left_out;
    CustomerOrderDraft::Number number = CustomerOrderDraft::Number::at_confirmation;
};

struct ContractRow {
    std::string article;  // '#' for a description
    std::string text = {};
    rules::Dec quantity = {};  // of the article's first unit
    rules::LireEuro price = {};
    bool has_agreed_price = false;  // which may be 0

    std::string discount = {};
    rules::LireEuro cost = {};  // these two: of what is sold
    rules::LireEuro purchase_price = {};
    std::string agreement = {};
    std::string agent = {};
    std::string reference = {};
    DayNumber delivery = 0;                      // when it isn't the order's
    std::uint32_t printed_on = printed_on::all;  // a description
};

// What the flow knows of one order.
struct ContractOrder {
    using Row = ContractRow;

    std::string customer;
    std::string type;
    DayNumber date = 0;
    std::string destination = {};  // none: the customer's own
    std::string reference = {};
    DayNumber delivery = 0;
    DayNumber installation = 0;
    std::int32_t purchase = 0;  // the internal number of the order to the supplier
    std::string agreement = {};
    std::vector<ContractRow> rows = {};

    rules::Dec obsolete_quantity = {};
    DayNumber latest_installation = 0;
    DayNumber protocol_date = 0;
    std::int32_t number = 0;  // where it is given
};

// Name, second line, address, town, postcode and province
using DestinationAddress = std::array<std::string, 6>;
DestinationAddress address_on_card(RecordView<DBCF::Stored> party);

// The goods go from the supplier straight to a customer's destination.
struct ContractPurchase {
    std::string supplier;
    std::string type;
    DayNumber date = 0;
    std::string destination = {};
    std::optional<DestinationAddress> address = {};  // where it isn't the destination's own
    DayNumber delivery = 0;
    std::string invoiced = {};  // the customer whose contract it is
    std::string agreement = {};
    std::string tag = {};
    std::string payment = {};  // instead of the supplier's
    // Numbered at once, with the destination's contact and carriage; else a draft without a number.
    bool confirmed = true;
    bool hides_office_code = false;  // the first 4 letters of the remarks
    std::vector<ContractRow> rows = {};
};

// They answer the new order's internal number.
Result genera_dbor_from_rowlist(const ContractOrder& order, const ContractTerms& terms);
Result genera_dbaq_from_rowlist(const ContractPurchase& order);

}
