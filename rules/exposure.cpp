/*
 * Works out from a document's head or a bill what is still open. still_to_invoice lets
 * waits_for_invoice decide and converts the total with the rates that document_rates finds;
 * still_to_pay takes a bill's amount without converting it.
 */
#include "rules/exposure.h"

#include "rules/document_kind.h"
#include "rules/exchange_rates.h"

namespace rules {

LireEuro document_rates(RecordView<DBDF::Stored> head)
{
    // Rates typed for the company's own currency are ignored: the empty pair makes do_changeval
    // count them as 1.
    return is_foreign(head[DBDF::currency]) ? LireEuro {head[DBDF::lire_rate], head[DBDF::exchange_rate]}
                                            : LireEuro();
}

LireEuro in_the_books(RecordView<DBDF::Stored> head, const LireEuro& amount)
{
    return do_changeval({.rates = document_rates(head)}, amount);
}

bool waits_for_invoice(RecordView<DBDF::Stored> head)
{
    return kind_of(head) == DocumentKind::delivery_note && head[DBDF::confirmed] && head[DBDF::to_invoice]
        && head[DBDF::invoice_number] == 0;
}

LireEuro still_to_invoice(RecordView<DBDF::Stored> head)
{
    return waits_for_invoice(head) ? in_the_books(head, head[DBDF::total]) : LireEuro();
}

LireEuro still_to_pay(RecordView<DBEF::Stored> bill)
{
    return bill[DBEF::paid] ? LireEuro() : LireEuro(bill[DBEF::amount]);
}

}
