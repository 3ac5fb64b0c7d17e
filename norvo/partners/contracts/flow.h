// A flow is the way in which one contract's customer orders: the columns of his files, and the rows that his
// orders get. Articles, agreements and parties are the firm's own, in EXCHANGE.CNF.
#pragma once

#include "kt4/base/code.h"
#include "norvo/partners/contract_order.h"

#include <span>

namespace norvo::contracts {

enum class FileColumn : std::uint8_t {
    customer,
    destination,
    quantity,
    delivery,
    installation,
    delivery_and_installation,
    latest_installation,
    protocol_date,
    order_date,
    number,
    to_collect,
    discount,
    text,
    unused
};

// A row of text: fixed words with a value of the firm's behind them, or one of the line's own texts.
struct Description {
    std::string_view words;
    std::string_view setting = {};
    std::size_t text = 0;  // 1 is the line's first
};

// What one of a line's quantities orders. Its articles are the firm's value "articolo.NAME".
struct Goods {
    enum class Told { quantity, figure, nothing };

    std::string_view name;
    std::size_t quantity;        // which of the line's
    std::uint32_t hardware = 0;  // what must be there for the work, by the places in `hardware`
    Told told = Told::quantity;  // how the journal has it
    bool has_warranty = false;   // "garanzia.NAME" too, for the customer alone
    bool has_service = false;    // and one piece of "servizio.NAME"
    std::string_view remark = {};
};

// Counted over all work of a line, and ordered behind it.
inline constexpr std::string_view hardware[]
    = {"DESKTOP", "DISPLAY", "LAPTOP", "MOUSE", "CASE", "LOCK", "KEYBOARD", "DOCK", "RAM", "RAM_PC3"};

struct Flow {
    Code command;
    std::string_view name;  // of its values: "contratto.xerox.cliente"
    std::span<const FileColumn> columns;
    std::span<const Goods> goods;
    std::span<const Description> descriptions = {};
    std::uint32_t described_on = printed_on::all & ~printed_on::invoice;
    std::string_view reference = {};  // of the order; without it, the line's text `reference_text`
    std::size_t reference_text = 1;
    bool buys = true;           // each order of a customer has its twin to the supplier
    bool agreed_prices = true;  // else the articles' offers alone
    bool hides_office_code = false;
    std::string_view service = {};  // an article that every order has once
    ContractTerms terms = {};
};

const Flow& flow_of(Code command);

}
