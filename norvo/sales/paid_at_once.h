// A down payment, and what is paid at delivery, are an instalment of their own on the document's day, which
// no bill holds. The others are for the rest.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// In the totals' due dates and the head's, which the payment terms have just given.
void set_apart_paid_at_once(RecordRef<DBDF::Stored> head, rules::Totals& totals);
// Whether the first of the head's due dates is that one, whatever day was typed for it. Somebody may have
// typed other amounts.
bool begins_with_paid_at_once(DocumentHead head, const rules::LireEuro& owed);
bool is_paid_in_cash(DocumentHead head);
rules::LireEuro paid_at_the_door(DocumentHead head);  // to the carrier of an invoice's notes
rules::LireEuro paid_beforehand(DocumentHead head);   // the deposit, too
// What is collected at the due dates beside the document's own instalments: other items of its customer.
rules::LireEuro items_at_due_dates(DocumentHead head);

}
