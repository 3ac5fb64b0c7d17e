// What a field of the head brings into the others. A code that isn't on file changes nothing.
#pragma once

#include "kt4/base/error.h"
#include "norvo/trade/trade.h"
#include "rules/exchange_rates.h"

namespace norvo {

// Names, currency, terms, discount, carrier and destination. `before` is the party that the head had, blank
// for one that had none: terms and a destination that aren't his were typed, and stay. A program that makes a
// head leaves it out. Answers the refusal of a party's discount that is an amount, which stays out.
Result take_party(Trade& trade, std::optional<std::string_view> before = {});
// What one may type over a party's proposal, but for the payment; fields that are one decision share a term
// of `typed_terms`.
std::vector<std::pair<Field, std::uint32_t>> typeable_terms(const OfHead& field);
inline constexpr std::uint32_t agent_term = 0x4, discount_term = 0x80, transport_term = 0x100,
                               currency_term = 0x1000;  // four of them
// These and whatever else may be agreed with a party, his site and his references, by `copied_terms`.
std::vector<std::pair<Field, std::uint32_t>> agreed_terms(const TradeFields& fields);
// Before another party is taken in a copy: what its original had agreed goes with the former one.
void leave_agreed_terms(Trade& trade);
void take_agreed_terms(Trade& trade, TradeHead before_slip);  // he is back
// What nobody had typed over them is as on the party's card of today.
void renew_conditions(Trade& trade);
bool is_intra_eu(RecordView<DBCF::Stored> party);
bool is_outside_union(RecordView<DBCF::Stored> party);
// The warning about Italian VAT that a customer abroad is asked for, or that a supplier abroad asks for; 0
// where it's usual. His card says so by a rate of its own: he is registered here, or takes the goods here.
std::int32_t warning_about_vat(RecordView<DBCF::Stored> party);
void take_destination(Trade& trade);
// What a card proposes as its agent; blank when his own is marked as deleted, for he has left.
std::string proposed_agent(std::string_view code);
// What each delivery costs him, by his card; nothing for what he sends back.
void take_transport_charge(TradeHead head, RecordView<DBCF::Stored> party);
// One of a party's addresses; his own stands in for one that he hasn't.
enum class PartyAddress { own, first_destination, second_destination };
void take_address(
    TradeHead head, const OfHead::Address& to, RecordView<DBCF::Stored> party, PartyAddress which);
// Post goes to the second address on a party's card. Most have none, and get it at their own.
Record<DBCF::Stored> with_postal_address(Record<DBCF::Stored> party, TradeHead head);
void take_currency(TradeHead head);
// The same for what was made from another card, whose rate stays where the currency's table has none.
void take_rate_of_day(TradeHead head);
// Where the destination or the postal address is the party's own, a correction of that reaches it. `before`:
// the head without the correction.
void correct_destination(TradeHead head, stored::ConstPlace before);
// `before` is the causal that the head had: a shelf that somebody has chosen may stay.
void take_causal(TradeHead head, std::string_view before = {});
void take_delivery_terms(TradeHead head);
// An account of ours where the head names one that is closed by now, or none and nobody has emptied it. Bills
// are given to a bank later, and cash may have an account of its own.
void propose_bank(TradeHead head);
// The terms' discount where the head has none, and their charge for the collection. The discount of those
// that the head had `before` goes with them.
void take_payment(TradeHead head, std::string_view before = {});
// That of the party's card, where nobody has typed the head's. Answers whether it is another one.
bool take_payment_of_today(TradeHead head);
std::string own_discount(RecordView<DBCF::Stored> party);  // on his card, as a head has it
std::string discount_of_payment(std::string_view terms);
// Writes a discount of the table out; refuses an amount, and what can't be read.
Result take_discount(TradeHead head);

// The carriers' names from their codes; "=AB" as a name is the carrier AB. They refuse a carrier where the
// sender or the recipient transports.
Result take_carrier(TradeHead head);
Result take_second_carrier(TradeHead head);
Result def_vettore(TradeHead head);  // after a name was typed
Result check_carried_by(TradeHead head);

// Refuses an agreement outside its time, and warns of one that is another party's.
Result check_agreement(Trade& trade, std::string_view agreement);
// Of those that propose themselves to the head's customer on its day, the one that began last; none where two
// began together. What he brings back costs what he paid.
std::string proposed_agreement(TradeHead head);
// The warning about what the tax office misses of the party, where the company wants it.
Result check_tax_numbers(Trade& trade);

// Of a currency; none for the one that the books are kept in. `agreed`: an order's own, which holds where the
// currency's table has none.
rules::LireEuro exchange_rates(std::string_view currency, const rules::Dec& agreed = {});
rules::ExchangeRates exchange_of(TradeHead head);
std::string currency_in_words(const std::string& code);
std::string foreign_symbol(TradeHead head);  // of its currency, when that has a rate; else empty
std::string foreign_symbol(const TradeFields& fields, stored::ConstPlace record);  // for lists
// Of a cost, which is in the company's currency, against a revenue in the head's.
rules::Dec margin_of(TradeHead head, const rules::LireEuro& cost, const rules::LireEuro& revenue);
// What is in the currency with that code, in the head's and at its rate; a blank code is the company's own.
rules::LireEuro in_currency(const rules::LireEuro& amount, std::string_view from, TradeHead to,
    rules::Figure figure = rules::Figure::amount);

}

// Refuses a direct debit from a party who hasn't allowed it.
Result chk_abilitazione_se_RID(std::string_view payment, std::string_view party);
