/*
 * Picks out the delivery notes that bear an invoice's number, from documents that look_at gets one
 * at a time. Besides the notes it keeps the date of the latest invoice of an earlier year with the
 * same number and type, and numbers() leaves out notes older than that. Ask for the numbers only
 * after the last document, as any of them may still move that date.
 */
#include "rules/notes_of_invoice.h"

#include "rules/document_kind.h"

#include <algorithm>

namespace rules {

static bool is_note(RecordView<DBDF::Stored> head)
{
    return kind_of(head) == DocumentKind::delivery_note;
}

bool is_invoice_of_notes(RecordView<DBDF::Stored> head)
{
    return !is_note(head) && head[DBDF::confirmed] && head[DBDF::moved_elsewhere]
        && !head[DBDF::from_receipt];
}

NotesOfInvoice::NotesOfInvoice(RecordView<DBDF::Stored> invoice)
    : invoice(invoice.bytes())
{
}

void NotesOfInvoice::look_at(RecordView<DBDF::Stored> document)
{
    const DayNumber date = document[DBDF::date], invoiced = invoice[DBDF::date];
    const auto has_number = [&](const auto& number, const auto& suffix) {
        return document[number] == invoice[DBDF::number] && document[suffix] == invoice[DBDF::suffix];
    };
    if (is_note(document)) {
        if (date <= invoiced && has_number(DBDF::invoice_number, DBDF::invoice_suffix))
            notes.emplace_back(date, document[DBDF::internal_number]);
        return;
    }
    const bool is_itself = document[DBDF::internal_number] == invoice[DBDF::internal_number];
    const bool is_of_earlier_year = calendar_date(date).year < calendar_date(invoiced).year;
    if (!is_itself && is_of_earlier_year && is_invoice_of_notes(document)
        && document[DBDF::type] == invoice[DBDF::type] && has_number(DBDF::number, DBDF::suffix))
        last_years_invoice = std::max(last_years_invoice, date);
}

// One that is as old as the last year's invoice may mean either.
std::vector<std::int32_t> NotesOfInvoice::numbers() const
{
    // With an invoice 12 last May and another this March, a note for 12 from last April is left
    // out, one from last June stays.
    std::vector<std::int32_t> found;
    for (const auto& [date, note] : notes)
        if (date >= last_years_invoice)
            found.push_back(note);
    return found;
}

}
