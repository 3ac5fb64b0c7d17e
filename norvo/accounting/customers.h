// Customers and suppliers: one archive, told apart by the first letter of their codes.
#pragma once

#include "norvo/cards/card.h"
#include "norvo/cards/list_logic.h"

namespace norvo {

std::unique_ptr<CardLogic> new_customer();

// For the fields that take only one of the two.
void customers_lookup(ListLogic& list);
void suppliers_lookup(ListLogic& list);
inline constexpr Code customers_list = id("LICU");
inline constexpr Code suppliers_list = id("LISU");
// For those that take both: first the list of whose codes begin with that letter.
std::pair<Code, Code> lists_of_parties(std::string_view letter);

// The buttons that show what other archives know of a stored customer or supplier. Each is grey until its
// area offers it.
enum class CustomerButton { ledger = 1, schedule, orders, stock_card };
struct CustomerAction {
    void (*run)(std::string_view code) = nullptr;
    Code right = 0;  // asked for first; 0: none
    bool is_of_ledger = false;
};
void offer_on_customer_card(CustomerButton button, CustomerAction action);

// Where sales documents don't post, neither accounts nor open items tell what a customer owes. False: the
// person has read that, and leaves them.
bool agreed_without_invoices(std::string_view doing);

}
