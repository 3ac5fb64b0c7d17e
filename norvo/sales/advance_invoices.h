// What is left of an advance invoice for its customer's next documents.
#pragma once

#include "norvo/sales/document.h"

#include <optional>

namespace norvo {

struct Taxed {
    rules::LireEuro taxable;
    rules::LireEuro vat;

    void add(const Taxed& more);
    bool operator==(const Taxed&) const = default;
};
Taxed rest_of(const Taxed& whole, const Taxed& taken);  // never below zero

// What an advance invoice was paid with one of its VAT codes, and what has become of it. In the company's
// currency.
struct AdvanceLine {
    std::string vat_code;
    Taxed paid;
    Taxed deducted;    // where a document has the VAT code; a delivery note has left its own to its invoice
    Taxed given_back;  // by confirmed credit notes, which take off again what their invoice had deducted
    Taxed refunded;    // by credit notes for the advance invoice itself

    Taxed gone() const;
    bool operator==(const AdvanceLine&) const = default;
};

class AdvanceInvoice {
public:
    // With what all documents of the customer but that one have taken of it.
    AdvanceInvoice(std::int32_t number, std::string_view customer, std::int32_t except);

    // What one more document does, which has those rows: it deducts from the advance, or gives its money
    // back.
    void deduct(
        DocumentHead head, const rules::VatSummary& summary, Taxed AdvanceLine::*as = &AdvanceLine::deducted);
    void refund(const Document& note);

    // An advance that was given a code which the invoice lacks counts with the invoice's first.
    AdvanceLine& line_of(std::string_view vat_code);
    // More is gone with a VAT code than was paid. Codes that are as they were `before` don't count.
    bool is_overdrawn(const AdvanceInvoice& before) const;

    // What is left for a document: of the advance's VAT code, or none where that is nothing.
    std::optional<Record<DBDF::Advance::Stored>> rest_for(
        DocumentHead head, RecordView<DBDF::Advance::Stored> advance);

    bool is_deducted() const;
    bool is_on_file() const { return !charged.lines.empty(); }  // else nobody knows what was paid
    const std::vector<AdvanceLine>& all_lines() const { return lines; }
    bool operator==(const AdvanceInvoice& other) const { return lines == other.lines; }

private:
    void count(const Filed<DBDF::Stored>& other);

    std::int32_t number;
    Document invoice;
    rules::VatSummary charged;  // in the invoice's currency
    std::vector<AdvanceLine> lines;
};

// Of the invoice that the advance names, what others than the document with that number have left with the
// first VAT code that the head doesn't take off yet, in its currency. False when that is nothing: then it
// stays as it was.
bool take_rest(DocumentHead head, std::int32_t number, RecordRef<DBDF::Advance::Stored> advance);

// Of a totalled document: it takes off no more than its rows are worth. A delivery note leaves that to its
// invoice.
Result keep_advances_within_rows(Document& document);

// Of its rows. Blank when they can't be summed.
rules::VatSummary summary_of(const Document& document);

// The invoice that a credit note names, or whose open item it lowers; blank when there is none.
Document credited_invoice(DocumentHead note);

}
