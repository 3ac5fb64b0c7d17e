// The parts of a job go to the site with delivery notes, and its invoice charges it at a lump sum, in words
// or as a service. Those notes aren't invoiced once more, as long as that invoice stands.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

// Its rows are words and services, and no goods.
bool charges_work_alone(const Document& invoice);
// The notes of its customer that still wait for their invoice and may belong to that work. None of an older
// job, of another reference, or of goods that came back or are worth more than its lump sum.
std::vector<Filed<DBDF::Stored>> notes_that_may_belong_to(const Document& invoice);
// An order of work at a lump sum, some of which is still to be charged.
struct OrderedWork {
    Record<DBOR::Stored> order;
    rules::LireEuro open;
};
std::vector<OrderedWork> ordered_work_of(const std::string& customer);
bool charges_rows_without_order(const Document& note);                        // else it belongs to none
bool may_belong_to(const Document& note, std::span<const OrderedWork> work);  // some of its goods
bool charges_notes(const Document& invoice);                                  // somebody has said so
std::string question_about(std::span<const Filed<DBDF::Stored>> notes);
// In the transaction that writes the invoice, whose internal number that is. Its deletion, or another
// customer, has them invoiced again.
Result charge_with_work(std::span<const Filed<DBDF::Stored>> notes, std::int32_t invoice);

}
