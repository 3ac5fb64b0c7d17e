// What credit notes have taken back of an invoice: a further one proposes the rest.
#pragma once

#include "norvo/sales/document.h"
#include "norvo/trade/lots.h"

namespace norvo {

// How many pieces of each of the invoice's rows no credit note has taken back yet. One that lowers only a
// price leaves them all.
std::vector<rules::Dec> pieces_to_credit(const Document& invoice);

// The lots and serial numbers of each article that have left with the invoice or its notes, and that no
// credit note has taken back.
std::map<std::string, Lots> lots_to_credit(const Document& invoice);

// Whether any goods of the company's own have left with the document or its notes: a customer's machine goes
// home with a note, too.
bool has_sold_goods(const Document& document);
// Nothing but such machines have, with the invoice or with the one that a credit note takes back.
bool is_of_repair(const Document& document);

// The first row of a credit note that takes back more of an article than its invoices have left, pays for
// what was free, or takes goods back at a price that another one has lowered.
struct CreditedBeyond {
    int row = 0;  // from 1; 0: there is none
    std::string question = {};
};
CreditedBeyond credited_beyond(const Document& note);

}
