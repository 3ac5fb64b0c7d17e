// What an entry's reason allows, and the dates on which an entry may be registered.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "records/TBCC.h"

namespace norvo {

using Reason = Record<TBCC::Stored>;

bool is_purchase(const Reason& reason);
bool is_credit_note(const Reason& reason);
bool suits_entry(const Reason& reason, int type);  // a type of 'DBPN'
bool moves_open_items(const Reason& reason);       // raises or lowers those that exist
// Whether who pays such an invoice pays its VAT too; under some reasons its VAT codes have the last word.
bool owes_vat(const Reason& reason);
// Whether a stored entry may change from one reason to the other.
Result check_change_of_reason(const Reason& from, const Reason& to);

enum class VatYear { next = 0, current = 1, other = 2 };
enum class DateCheck { start_of_year, whole_year };
DayNumber last_registration(VatYear year, std::string_view reason);  // in the reason's VAT register; 0: none
// Refuses a day to which that register is printed, or VAT settled.
Result check_vat_is_open(DayNumber date, std::string_view reason);

}

// The reason's kind of registration; 0, and the record untouched, when there is no such reason.
int ReadCausCont(std::string_view code, norvo::Reason* reason = nullptr);
// Whether a reason suits a card of deferred VAT of that kind, an entry of the list 'lfdk'.
Result ChkCausCont_x_IvaDiff(std::string_view code, int kind);

norvo::VatYear anno_iva_rif(DayNumber date);  // which VAT year the date belongs to
// Refuses a date before the last registration in the reason's VAT register.
Result CheckData_CC(DayNumber date, std::string_view reason);
// Refuses a date in the future, in the printed journal or outside the session's fiscal year.
Result CheckDataRegPN(DayNumber date, norvo::DateCheck check);
