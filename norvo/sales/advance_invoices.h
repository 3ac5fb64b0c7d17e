// What is left of an advance invoice for its customer's next documents.
#pragma once

#include "norvo/sales/document.h"

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <set>

namespace norvo {

struct Taxed {
    rules::LireEuro taxable;
    rules::LireEuro vat;

    void add(const Taxed& more);
    bool operator==(const Taxed&) const = default;
};
Taxed rest_of(const Taxed& whole, const Taxed& taken);  // never below zero

// What a document or an order is in, at its own rates.
struct Money {
    std::string currency;
    rules::LireEuro rates;
};
Money money_of(DocumentHead head);
rules::LireEuro exchanged(const rules::LireEuro& amount, const Money& from, const Money& to);

// What an advance invoice was paid with one of its VAT codes, and what has become of it. In its currency:
// what was paid is worth what it was worth then, whatever the rates are by now.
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
    using Chosen = std::function<bool(DocumentHead)>;
    // With what the chosen documents of the customer have taken of it, or all but that one.
    AdvanceInvoice(std::int32_t number, std::string_view customer, const Chosen& counts);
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

    // Takes off what somebody else has of it.
    void deduct(const Money& money, RecordView<DBDF::Advance::Stored> advance);
    Taxed left(const Money& money, std::string_view vat_code);  // or with its first, as `line_of`
    // What is left of the advance's VAT code, or none where that is nothing.
    std::optional<Record<DBDF::Advance::Stored>> rest_for(
        const Money& money, RecordView<DBDF::Advance::Stored> advance);

    bool is_deducted() const;
    bool is_on_file() const { return !charged.lines.empty(); }  // else nobody knows what was paid
    Money money() const { return money_of(invoice.head); }
    std::string reason() const { return invoice.head[DBDF::reason]; }
    const std::vector<AdvanceLine>& all_lines() const { return lines; }
    Taxed rest() const;  // of all of them
    bool operator==(const AdvanceInvoice& other) const { return lines == other.lines; }

private:
    void count(const Filed<DBDF::Stored>& other);
    void count_rows(const Document& other);
    void take_rows(std::string_view customer, const Chosen& counts);

    std::int32_t number;
    Document invoice;
    rules::VatSummary charged;  // in the invoice's currency
    std::vector<AdvanceLine> lines;
    std::map<std::string, rules::LireEuro> in_rows;  // what rows take off, by VAT code
    std::set<std::int32_t> beside;                   // older advances in the heads of those documents
};

// Who takes an advance off: a document, or an order for those that deliver it.
struct Deducting {
    std::string customer;
    Money money;
    const rules::VatSummary& goods;
    std::array<RecordRef<DBDF::Advance::Stored>, 2> places;  // in its head
    std::int32_t document = 0;                               // whose own deductions don't count
};
// Of the invoice that the advance names, what is left with the first VAT code that the head's other advance
// doesn't take off yet; codes that the goods have come first. Refused where nothing is left. The second place
// gets what the first one's invoice has left with another code, where it is free or named the one of
// `before`.
std::int32_t take_rest(
    const Deducting& by, RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before);
// Its VAT code was corrected: what was proposed with another one becomes what is left with this one, and an
// amount that was typed is no more than that. The other place then has what is left with another code.
void follow_code(const Deducting& by, RecordRef<DBDF::Advance::Stored> advance);

// What the document has sold less because it takes an advance off: that part of `whole`, a figure of the
// advance's own invoice in the company's currency. Below zero, but for a credit note.
rules::LireEuro part_taken_off(const rules::Dec& whole, DocumentHead document,
    RecordView<DBDF::Advance::Stored> advance, DocumentHead invoice);

// What its credit notes have given back of an advance that the invoice had deducted, as far as nobody else
// has taken it since; none where it wasn't credited.
std::optional<Record<DBDF::Advance::Stored>> advance_given_back(
    DocumentHead invoice, RecordView<DBDF::Advance::Stored> advance, const Money& money);

// The same of the deposit that a credited invoice had taken off: the goods that stay with the customer are
// paid with it first. What later invoices have taken isn't free.
rules::LireEuro deposit_given_back(DocumentHead invoice, const Money& money);

// A head has two places, and an advance with two VAT codes takes both. Rows below zero without an article
// take off the others. What is left of the advances that it names, with VAT codes of its goods, and has
// neither a place nor a row: "100,00 con IVA 10".
std::string advances_without_place(const Document& document, const AdvanceInvoice::Chosen& others);
std::string advances_without_place(const Document& document);
std::set<std::string> codes_taken_off_by_rows(const Document& document);  // where both places are taken
// Of one that it doesn't name: "Fattura 3 del 31/03/2026, 100,00 con IVA 10".
std::string rest_in_words(const Document& document, const rules::VatSummary& goods, DocumentHead advance);

// Of its rows. Blank when they can't be summed.
rules::VatSummary summary_of(const Document& document);

// An invoice for work, or for goods of which some were fetched before, charges this delivery note, too: it
// takes off what the note had.
bool was_taken_over(DocumentHead note);
bool can_be_credited(DocumentHead invoice);
bool takes_back(DocumentHead note, DocumentHead invoice);  // it names it, or lowers its open item
// The invoices that a credit note names, or whose open item it lowers.
std::vector<Document> credited_invoices(DocumentHead note);
Document credited_invoice(DocumentHead note);  // the first of them; blank when there is none
// All credit notes for the invoice, also drafts, but for one.
std::vector<Document> credit_notes_for(DocumentHead invoice, std::int32_t except);
bool credit_all_of(DocumentHead invoice, const std::vector<Document>& notes);  // these, together

}
