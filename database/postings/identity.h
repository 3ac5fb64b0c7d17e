// Documents, quotes and orders bear their party's name, address, VAT number and office code. As long as these
// are the card's, a draft and what is made of it later take a corrected card; what somebody has typed stays.
#pragma once

#include "database/postings/documents.h"
#include "database/postings/orders.h"
#include "records/DBCF.h"
#include "records/DBOF.h"
#include "records/DBRY.h"

namespace database {

using SalesQuote = WholeCard<DBOF::Stored, DBRY::Stored>;

// Whether all that it says of its party is on his card. Where a program has written it, a blank says nothing
// else.
template <class Head> bool is_as_on_card(RecordView<Head> head, RecordView<DBCF::Stored> card);

template <class Head, class Row>
void note_identity(Books& books, const WholeCard<Head, Row>* before, WholeCard<Head, Row>* after);

}
