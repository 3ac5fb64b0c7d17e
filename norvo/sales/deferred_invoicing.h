// Delivery notes become invoices, each exactly once.
#pragma once

#include "database/records.h"
#include "norvo/sales/confirmation.h"
#include "records/DBMV.h"
#include "rules/notes_of_invoice.h"

#include <map>

namespace norvo {

struct DeferredInvoice {
    Document invoice;
    std::vector<Document> notes;   // as they were when it was made of them
    bool has_other_dates = false;  // than somebody has typed on its order, which don't hold for it
};

// In the order of their first notes, numbered from `first_number`; nothing is written. The notes of a
// customer who groups them share an invoice while their terms agree, but free goods and a ninth VAT code
// never join one.
Result group_notes(std::vector<Document> notes, DocumentType type, std::int32_t first_number, DayNumber date,
    std::vector<DeferredInvoice>& invoices);
// Its goods were exchanged for others of the same price: there is nothing to pay or to collect, and no VAT.
bool is_of_nothing(Document invoice);

// The invoice with its postings and its number, and the marks on its notes: all of it or nothing. Refused
// when a note is in use or has changed. After a refusal, release `numbers`.
// Notes that were put right for it are written with it; `as_stored` has these as they were.
using NotesByNumber = std::map<std::int32_t, Document>;
Result issue_deferred_invoice(
    DeferredInvoice& deferred, TypeLock& numbers, const NotesByNumber& as_stored = {});
Result hold_note(const Document& note, const NotesByNumber& as_stored, RecordLock& lock);

// A line that the invoice has added to those of its notes: which note they come from, or a lot.
bool is_about_notes(RecordView<DBRI::Stored> row);
bool names_note(RecordView<DBRI::Stored> row);  // the one above the note's rows
// Where somebody finds a row of the invoice: its article and the note that has it.
std::string row_in_words(const Document& invoice, std::size_t row);
// Its lines that may name this note: notes of several types can have one number and day. 0: the note's goods
// follow none of them.
std::ptrdiff_t lines_naming(const Document& invoice, const Document& note);

// The notes that its rows name, by the line that does.
std::map<std::string, Filed<DBDF::Stored>> notes_named_in(const Document& document);

using rules::is_invoice_of_notes;
Result notes_of(DocumentHead invoice, std::vector<std::int32_t>& notes);
// At which its customer pays it: an invoice has one rate for all its notes, whatever each of them had.
rules::LireEuro rates_charged(DocumentHead sale);
void will_find_rates_charged(DocumentHead sale);  // before several are asked for: a client then waits once
// 1 when another invoice that has the number too names the note.
Result is_in_namesake(const Document& invoice, const Document& note);
// The movement of an invoiced note, which has no link to it any more; 0: there is none.
Result movement_left_by(DocumentHead note);
// The one with the document's goods: its own, or that which the invoiced note has left.
Found<DBMV::Stored> movement_of_goods(DocumentHead document);
// Somebody has corrected a printed invoice: its notes and their movements name it as it is now, also where a
// colleague has one open. For the transaction that writes it.
Result carry_number_into_notes(const Document& before, DocumentHead now);
// Where the goods of each of its notes went, by the line that names the note; those of a credit note are its
// invoice's. None where all went to one place: that stands in the document, where somebody may have corrected
// it.
Result destinations_of_notes(DocumentHead document, std::map<std::string, std::string>& by_line);

// The document's movement of stock stands by itself from now on; `invoice` is the one that it then names.
Result unlink_mv_from_df(std::int32_t document, const Document* invoice = nullptr);
// It goes; its movement and what it has posted stay.
Result purge_document(std::int32_t document);

}
