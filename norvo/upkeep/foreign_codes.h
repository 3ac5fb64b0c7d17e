// Codes of our tables as spreadsheets and other programs write them.
#pragma once

#include "rules/charges.h"

#include <string>
#include <string_view>

namespace norvo {

// Spreadsheets show the code 22 as "22%", "22,00%" or "22.0"; others write "IVA 22".
std::string_view vat_code_in(std::string_view text);
// Other programs write the discount itself, as 3 or 10+5%.
std::string discount_code_in(std::string_view text);
// Other programs write its sign, as USD or $, or its name.
std::string currency_in(std::string_view text);

// Other programs write what the document is, as FT or "Nota di credito", where an open item has its reason.
// Some say there whose it is, or how it is paid: unsaid.
enum class ListedDocument { unknown, unsaid, invoice, credit_note };
ListedDocument document_in(std::string_view text);
// Others write it into the number, as "Nota di credito n. 15 del 20/12/2026" or NC 15.
bool numbers_credit_note(std::string_view text);
// 15 of that: without its day, and without words where there is no room for them.
std::string_view document_number_in(std::string_view text, std::size_t length);
// `letter` tells customers from suppliers.
bool opens_items_of(char letter, std::string_view reason);
std::string reason_of_credit_note(char letter);  // empty: the company has none

// How terms of payment are paid, as their description or another program says it: "RiBa 30 gg". None where it
// names no way, or several.
rules::PaymentKind payment_kind_in(std::string_view text);

}
