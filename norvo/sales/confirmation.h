// A document is confirmed: it takes its number, and its journal entry, open item and bills are written with
// it. All of that happens, or nothing.
#pragma once

#include "norvo/sales/document.h"
#include "norvo/trade/numbering.h"

#include <functional>

namespace norvo {

// What happens while the document and its type are locked, and before anything is written.
struct Confirming {
    // Gets the document with the number that it has or would take. A failure or a stop ends all.
    std::function<Result(const Document&, DocumentType own_type)> print;
    std::function<bool(const Document&)> agreed;  // not asked for a confirmed document
};

inline constexpr std::int32_t newly_confirmed = 1;

// Of a stored document; one that is confirmed already is only printed. Answers newly_confirmed, 0 or the
// refusal.
Result confirm_document(std::int32_t internal_number, const Confirming& steps);

// For who may look at documents and not issue them: it locks nothing. Answers 0 or the refusal.
Result print_stored_document(std::int32_t internal_number, const Confirming& steps);

// What can be known to refuse a draft before it is printed; it is completed as if it were typed now. `issued`
// is what its customer will owe besides.
Result check_draft(Document& draft, const rules::LireEuro& issued = rules::LireEuro());
void number_draft(Document& draft, std::int32_t number);  // before it is printed
// What the paper says is posted, whatever a colleague sets while it waits for its answer.
void keep_printed_terms(Document& document);
// Refuses a day of another year, and one that is still to come: all later documents of its type would wait
// for it.
Result check_day_of_confirmation(DayNumber date);
// An invoice whose rows below zero outweigh the others. Most people mean a credit note.
bool is_below_zero(DocumentHead document);
// An invoice within Italy must have one of them, whatever the company wants to be asked about.
bool lacks_tax_numbers(DocumentHead document);
bool lacks_our_iban(DocumentHead document);  // though the customer is to pay by transfer
// The writes alone, for whoever holds the lock of the type; the document may be new. It comes back as it was
// stored, and stays as it was after a refusal.
Result issue_document(Document& document, TypeLock& numbers);

}

std::string fill_df_conf_str(norvo::DocumentHead head);  // the question
