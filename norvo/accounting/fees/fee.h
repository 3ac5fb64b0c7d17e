// A fee of a payee, and what follows from each of its figures. The card and the window that a journal entry
// opens have the same fields, and calculate alike.
#pragma once

#include "norvo/cards/form_values.h"
#include "rules/fee.h"

#include <string>
#include <vector>

namespace norvo {

using rules::Fee;
using rules::settle_fee;
using rules::total_of;

std::int32_t NextPMNumInt();  // a proposal: the database gives the number

bool is_remittance(RecordView<DBPM::Stored> movement);  // else it is a fee
std::int32_t year_of(DayNumber day);                    // 0 without a date
std::string month_in_words(int month, int year);
std::string payee_name(std::string_view code);

// ---- In a form

const std::vector<FieldId>& fields_that_move_a_fee();
void fee_field_changed(FormValues& fee, Code field);
// For a fee that was read: the reason's INPS rates, which it doesn't store, the sums and the totals.
void show_fee(FormValues& fee);
bool parts_make_fee(const FormValues& fee);  // taxable and not taxable, in the currency of the books
// Its reason brings the rate: whoever forgets it pays the whole fee.
bool lacks_reason(const FormValues& fee);

// They take input only while the fee has that contribution.
const std::vector<FieldId>& inps_fields();
const std::vector<FieldId>& inail_fields();

}
