// What counts against a customer's credit limit beside his open items: bills that aren't paid yet, and goods
// that no invoice has asked money for. The database adds it up as it posts; whoever checks it uses the same.
#pragma once

#include "records/DBDF.h"
#include "records/DBEF.h"
#include "rules/decimal.h"

namespace rules {

// Of a document in another currency; none for the company's own.
LireEuro document_rates(RecordView<DBDF::Stored> head);
// An amount of the document in the currency of the books.
LireEuro in_the_books(RecordView<DBDF::Stored> head, const LireEuro& amount);

bool waits_for_invoice(RecordView<DBDF::Stored> head);  // a confirmed delivery note
// Of a delivery note that waits for its invoice; 0 for any other document. Its causal says whether the goods
// have left or come back.
LireEuro still_to_invoice(RecordView<DBDF::Stored> head);
LireEuro still_to_pay(RecordView<DBEF::Stored> bill);

}
