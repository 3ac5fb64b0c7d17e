#include "norvo/exchange/cards/invoiced_notes.h"

#include "common/arrivals.h"
#include "database/records.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/kept_terms.h"
#include "records/DBMV.h"

namespace norvo {

static bool is_note(DocumentHead head)
{
    return kind_of(head) == rules::DocumentKind::delivery_note;
}

static bool is_invoice_of_notes(DocumentHead head)
{
    return !is_note(head) && head[DBDF::confirmed] && head[DBDF::moved_elsewhere]
        && !head[DBDF::from_receipt];
}

// Its movement stays its own: what the note still waits for, such as its order, reaches the goods through it.
static Result mark_as_invoiced(std::int32_t note, DocumentHead invoice)
{
    auto movement = find_record(DBMV::by_document(note));
    movement.set(DBMV::invoice_number, reference_of(invoice)).set(DBMV::invoice_date, invoice[DBDF::date]);
    if (const Result named = movement ? store_record(movement) : movement.result;
        !named.ok() && !movement.missing())
        return named;
    return change_card<DBDF::Stored>(note, [&](auto& head) {  // its lots are named like the movement
        keep_terms({document_fields.head, head.bytes()});
        head.set(DBDF::invoice_number, invoice[DBDF::number])
            .set(DBDF::invoice_suffix, invoice[DBDF::suffix]);
        return 0;
    });
}

static bool has_another_invoice(DocumentHead note, DocumentHead invoice)
{
    return note[DBDF::invoice_number] != 0
        && (note[DBDF::invoice_number] != invoice[DBDF::number]
            || note[DBDF::invoice_suffix] != invoice[DBDF::suffix]);
}

static Result join_notes_of(const Document& invoice, std::vector<std::int32_t>& warnings)
{
    bool is_second = false;
    auto documents = scan(DBDF::by_party(invoice.head[DBDF::party]));
    for (const auto& note : documents) {
        if (!is_note(note) || !note[DBDF::confirmed] || !names_note(invoice, note))
            continue;
        is_second |= has_another_invoice(note, invoice.head);
        if (note[DBDF::moved_elsewhere] || has_another_invoice(note, invoice.head))
            continue;
        if (const Result marked = mark_as_invoiced(note.id, invoice.head); !marked.ok())
            return marked;
    }
    if (is_second)
        warnings.push_back(warning::notes_invoiced_before);
    return documents.result();
}

static Result join_invoice_of(DocumentHead note)
{
    auto documents = scan(DBDF::by_party(note[DBDF::party]));
    for (const auto& other : documents) {
        if (!is_invoice_of_notes(other) || other[DBDF::date] < note[DBDF::date]
            || has_another_invoice(note, other))
            continue;
        Document invoice;
        if (const Result read = read_card(other.id, invoice); !read.ok())
            return read;
        if (names_note(invoice, note))
            return mark_as_invoiced(note[DBDF::internal_number], invoice.head);
    }
    return documents.result();
}

Result join_notes_and_invoices(std::int32_t number, std::vector<std::int32_t>& warnings)
{
    Document document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    const DocumentHead head = document.head;
    if (is_invoice_of_notes(head))
        return join_notes_of(document, warnings);
    return is_note(head) && head[DBDF::confirmed] && !head[DBDF::moved_elsewhere] ? join_invoice_of(head)
                                                                                  : Result(0);
}

}
