// A sales document as a value, for programs that make or read one without a window.
//
//     Document invoice = new_document("FT", today());
//     DocumentTrade trade(invoice);                 // all of norvo/trade works on it
//     trade.head.set(&OfHead::party, "C00001");
//     ... take_party(trade), then for each article
//     const TradeRow row = trade.insert_row(trade.row_count());
//     scrivo_riga(trade, row, article);
//     row.set(&OfRow::quantity, rules::RowQuantity(4));
//     scrivo_rigastato(trade, row);
//     ...
//     total_document(invoice), then add_card(invoice) for a draft or issue_document() to confirm it
#pragma once

#include "norvo/accounting/credit.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBDF.h"
#include "records/DBRI.h"
#include "records/TBCM.h"
#include "rules/document_kind.h"
#include "rules/journal_parts.h"

namespace norvo {

using Document = WholeCard<DBDF::Stored, DBRI::Stored>;
using DocumentHead = RecordView<DBDF::Stored>;

extern const TradeFields document_fields;

class DocumentTrade : private StoredRows<DBRI::Stored>, public Trade {
public:
    explicit DocumentTrade(Document& document);
};

using rules::kind_of;
bool keeps_rates(DocumentHead head);          // of VAT, as its rows have them: else those of the table
std::string reference_of(DocumentHead head);  // "12/NC"
// Those of that day and number, in any series.
KeyValue<DBDF::Stored> documents_numbered(const std::string& reference, DayNumber date);
// The party's delivery note, by what a movement of stock or of lots says of it; blank where there is none.
Record<DBDF::Stored> note_of(const std::string& reference, DayNumber date, const std::string& party);

// Of the working year, with what its type proposes.
Document new_document(std::string_view type, DayNumber date);
// The head becomes that of a new draft: of the working year, not confirmed, invoiced or sent.
void make_draft(RecordRef<DBDF::Stored> head);
void take_document_type(RecordRef<DBDF::Stored> head);

// Works out all that follows from what was given: the rows' values, the totals and the due dates.
Result total_document(Document& document, DueDates due = DueDates::afresh);
Result total_document(Trade& document, rules::Totals& totals, DueDates due);  // the head alone
// What a stored document adds up to, for its print and its exports; with the due dates that it has.
Result totals_of(Document document, rules::Totals& totals);
std::vector<rules::RowValues> fill_statinfodata(const Document& document);  // of each of its rows
rules::Collection collection_of(DocumentHead head);
rules::ExchangeRates exchange_of(DocumentHead head);  // nothing for one in the company's currency

// Within the customer's credit or beyond it, unless somebody has granted it by hand. `stored` is the document
// as the archive has it, which the customer's exposure may hold already; `issued` is what he will owe
// besides.
void update_dfsf(
    RecordRef<DBDF::Stored> head, DocumentHead stored, const rules::LireEuro& issued = rules::LireEuro());
// The same for an open card, with the `credit` that it keeps.
void update_dfsf(RecordRef<DBDF::Stored> head, DocumentHead stored, RemainingCredit& credit,
    const rules::LireEuro& issued = rules::LireEuro());
rules::LireEuro exposure_of(DocumentHead stored);  // what it adds to that of its customer
// Of a delivery note that waits for its invoice; below zero when the goods have come back with it.
rules::LireEuro still_to_invoice(DocumentHead stored);
// He has a credit limit or is blocked, or the company checks them all. Others are never told to be over it.
bool is_watched(RecordView<DBCF::Stored> customer);
bool is_watched(DocumentHead head);  // its customer

// Its amounts are in another currency, and would be taken for the company's own.
bool lacks_rate(DocumentHead head);
// The day that a new document is proposed: today, or the first of a year that is still to begin.
DayNumber proposed_date();

}

// Refuses a causal that doesn't suit the kind of document.
Result ckcaus(rules::DocumentKind kind, RecordView<TBCM::Stored> causal);
// Refuses fixed codes that lack an account or a reason that invoices are posted with.
Result chkfattfix();

enum class DocumentState { draft = 1, to_invoice, closed };
DocumentState get_stato_docfisc(norvo::DocumentHead head);  // a delivery note waits until it is invoiced
