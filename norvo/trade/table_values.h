// What calculations and cards take from the company's tables: rates, payment terms, delivery terms, years.
#pragma once

#include "database/client.h"
#include "norvo/cards/form_values.h"
#include "rules/due_dates.h"

#include <string_view>
#include <vector>

// The VAT code's rate; 0 for a code that isn't there.
void PercIva(std::string_view code, StdPrc rate);

// The instalments of a document under these terms, a record of 'TBPG'; answers their number. `day` is the due
// day after an excluded month.
Result xx_fill_scadenze(DayNumber document, const rules::LireEuro& taxable, const rules::LireEuro& vat,
    std::span<const std::byte> terms, std::vector<rules::Instalment>& list, int day);
// The code of the partner's payment terms and, when asked for, his whole record.
Result SetCondPag(std::string_view partner, std::string& terms, RecordBytes card = {});

// Delivery terms in words: the short ones into the first field, the long ones into the second when there is
// one. An unknown code writes nothing.
void xxtc_has_changed(
    std::string_view code, norvo::FormValues& form, norvo::FieldId first, norvo::FieldId second = Code {0});

// The company's fiscal year, or the one before; unchanged when it can't be read.
void get_inizio_fine_esercizio(DayNumber& start, DayNumber& end, bool previous);
