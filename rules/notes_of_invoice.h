// Which delivery notes an invoice has taken over: they bear its number.
#pragma once

#include "kt4/base/date.h"
#include "records/DBDF.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace rules {

bool is_invoice_of_notes(RecordView<DBDF::Stored> head);

// Numbers come again every year: a note means the first invoice of that number since its own date. Where two
// invoices have the same one within a year, or by two types, either has the notes of both.
class NotesOfInvoice {
public:
    explicit NotesOfInvoice(RecordView<DBDF::Stored> invoice);

    void look_at(RecordView<DBDF::Stored> document);  // at each one of the customer's, in any order
    std::vector<std::int32_t> numbers() const;        // their internal ones

private:
    Record<DBDF::Stored> invoice;
    std::vector<std::pair<DayNumber, std::int32_t>> notes;
    DayNumber last_years_invoice = 0;
};

}
