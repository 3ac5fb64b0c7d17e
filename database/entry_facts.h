// What the stored rows of a journal entry say of it as a whole.
//
// An invoice has its customer or supplier in row 1, with all that he owes; then its VAT lines, and last the
// rows of the VAT accounts. When he owes no VAT at all by law (an intra-EU purchase, split payment) there is
// no such first row, and he stands in every VAT line.
#pragma once

#include "database/filed.h"
#include "kt4/base/date.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRN.h"
#include "records/TBXF.h"

#include <tuple>

namespace database {

using StoredEntry = WholeCard<DBPN::Stored, DBRN::Stored>;
using EntryHead = RecordView<DBPN::Stored>;

// Credit notes count before the money of their day, whatever was typed first.
using PlaceOfPayer = std::tuple<DayNumber, bool, std::int32_t>;
inline PlaceOfPayer place_of_payer(EntryHead payer)
{
    return {payer[DBPN::date], payer[DBPN::type] == DBPN::general, payer[DBPN::number]};
}

inline constexpr std::string_view other_rows = "#";

// Places among the totals of an account, a customer or a supplier. Those up to a date follow each.
inline constexpr std::size_t current_totals = 0;
inline constexpr std::size_t previous_totals = 2;

// Of a reason's handling of VAT: an invoice whose VAT waits for its payment, and that payment.
bool defers_vat(int handling);
bool collects_vat(int handling);
int collection_handling(int deferring);  // of the payment of such an invoice

// What integrates a purchase is known by its reason, as the fixed codes had it when that was typed.
void keep_reason_kind(RecordRef<DBPN::Stored> head, RecordView<TBXF::Stored> fixed_codes);

// What mirrors a purchase in the sales register is nobody's to collect. When somebody has changed it by hand,
// its reason and its customer tell. To him the firm may sell as to everybody.
bool mirrors_purchase(EntryHead head, const std::string& party, RecordView<TBXF::Stored> fixed_codes);

bool is_party(std::string_view account);  // a customer or a supplier
bool has_party_in_every_line(EntryHead head);
bool has_row_of_party(EntryHead head);           // the first, before its VAT lines
std::string party_of(const StoredEntry& entry);  // of takings: the cash account
rules::Dec owed_by(const StoredEntry& entry);    // negative of a credit note

DayNumber document_date_of(EntryHead head);  // the entry's own where the document has none
DayNumber vat_date_of(EntryHead head);       // the settlement that holds it counts the entry's VAT
// An entry that was moved to another month doesn't count in that of its goods any more. Answers whether it
// did.
bool take_vat_along(RecordRef<DBPN::Stored> head);
// How rows name an open item: two digits of the document's year, then its number.
std::string item_reference(DayNumber document_date, std::string_view document);
KeyValue<DBPA::Stored> item_key(std::string_view party, std::string_view reference);

}
