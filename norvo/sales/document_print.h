// A sales document on paper, with the number that it has or would take.
#pragma once

#include "norvo/sales/document.h"
#include "norvo/trade/trade_print.h"

namespace norvo {

// From the print window on. `cancelled` unless all its pages went out: the person knows why.
Result print_document(const Document& document, DocumentType type);

// All its copies, as one of many. False once the print is to stop.
bool print_some_df(TradePrint& print, Document document);

std::string reference_in_words(DocumentHead head);  // "12/NC"; of a draft "da confermare"
// "Fattura 12 del 31/03/2026": so a credit note names what it takes back.
std::string invoice_in_words(const std::string& number, DayNumber date);
bool names_invoice(const std::string& reference);  // whichever it is
bool names_its_invoice(DocumentHead note);
// That a credit note lowers. Where its references name another invoice, this one only bears the money.
std::optional<Record<DBPA::Stored>> item_of_credited_invoice(DocumentHead note);

// Those of its movement, by the places of its own rows.
Result lots_of(const Document& document, std::map<std::size_t, Lots>& lots);

}
