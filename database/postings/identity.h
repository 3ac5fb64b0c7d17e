// Documents and orders bear their party's name, address, VAT number and office code. As long as these are the
// card's, what is made of them later takes a corrected card; what somebody has typed goes along as it is.
#pragma once

#include "database/postings/documents.h"
#include "database/postings/orders.h"

namespace database {

void note_identity_on_document(Books& books, const SalesDocument* before, SalesDocument* after);
void note_identity_on_order(Books& books, const CustomerOrder* before, CustomerOrder* after);

}
