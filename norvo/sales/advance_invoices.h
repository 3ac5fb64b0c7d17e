// What is left of an advance invoice for its customer's next documents.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

struct Taxed {
    rules::LireEuro taxable;
    rules::LireEuro vat;

    void add(const Taxed& more);
};
Taxed rest_of(const Taxed& whole, const Taxed& taken);  // never below zero

// In the company's currency. Amounts are deducted where the document has their VAT code; a delivery note has
// left its own to its invoice.
struct AdvanceUse {
    Taxed deducted;
    Taxed given_back;  // by confirmed credit notes, which take off again what their invoice had deducted
    Taxed refunded;    // by credit notes for the advance invoice itself

    Taxed gone() const;
};
// By all documents of the customer but that one.
AdvanceUse use_of_advance(std::int32_t invoice, std::string_view customer, std::int32_t except);

// Of the invoice that the advance names, what others than the document with that number have left, in the
// head's currency. False when that is nothing: then it stays as it was.
bool take_rest(DocumentHead head, std::int32_t number, RecordRef<DBDF::Advance::Stored> advance);

// Of a totalled document: it takes off no more than its rows are worth. A delivery note leaves that to its
// invoice.
Result keep_advances_within_rows(Document& document);

Taxed deducted_from(std::int32_t invoice, DocumentHead head, const rules::VatSummary& summary);
Taxed deducted_from(std::int32_t invoice, const Document& document);

// The invoice that a credit note names, or whose open item it lowers; blank when there is none.
Document credited_invoice(DocumentHead note);

}
