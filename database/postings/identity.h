// Documents and orders bear their party's name, address, VAT number and office code. As long as these are the
// card's, what is made of them later takes a corrected card; what somebody has typed goes along as it is.
#pragma once

#include "database/postings/documents.h"
#include "database/postings/orders.h"
#include "records/DBCF.h"

namespace database {

// Whether all that they say of their party is on his card; a blank says nothing else.
bool is_as_on_card(RecordView<DBDF::Stored> document, RecordView<DBCF::Stored> card);
bool is_as_on_card(RecordView<DBOR::Stored> order, RecordView<DBCF::Stored> card);

void note_identity_on_document(Books& books, const SalesDocument* before, SalesDocument* after);
void note_identity_on_order(Books& books, const CustomerOrder* before, CustomerOrder* after);

}
