// From a head and its rows to the one calculation of rules/document_totals.h, and back.
#pragma once

#include "norvo/trade/trade.h"
#include "rules/document_totals.h"
#include "rules/row_values.h"

namespace norvo {

std::optional<rules::Payment> payment_of(std::string_view terms);
rules::DocumentConditions conditions_of(TradeHead head);
rules::Expenses expenses_of(TradeHead head);
rules::RowPrice price_of(TradeRow row);
rules::RowValues getLorScoNet(TradeHead head, TradeRow row);

// They change nothing; a ninth VAT code is refused.
Result _upd_Castle_and_Tot(Trade& trade, rules::Totals& totals);
std::vector<rules::Instalment> due_dates_of(TradeHead head);
bool same_due_dates(TradeHead head, const std::vector<rules::Instalment>& others);

// Due dates that were typed, and those of a confirmed document, can stay as long as the amounts do.
enum class DueDates { afresh, typed_stay };
// Writes totals and due dates into the head; `totals` gets the due dates that the head then has.
Result Upd_Castle_and_Tot(Trade& trade, rules::Totals& totals, DueDates due = DueDates::afresh);
void write_due_dates(TradeHead head, std::vector<rules::Instalment> due);
bool allows_typed_due_dates(TradeHead head);

// ---- What the company has worked out into the head; each does nothing where it doesn't.

void df_updincasso(TradeHead head);                 // the charge for the collection
rules::LireEuro collection_charge(TradeHead head);  // none of who takes money back
bool charges_collection(TradeHead head);
bool charges_transport_by_rows();
void df_upd_spese_trasporto(Trade& trade);  // the charge for transport, by article or by value
void calc_pesocolli_scat(Trade& trade);     // weight and parcels

struct CategoryQuantity {
    std::string category;
    rules::Dec quantity;  // pieces
};
// The first five.
std::vector<CategoryQuantity> quantities_by_category(Trade& trade);

}
