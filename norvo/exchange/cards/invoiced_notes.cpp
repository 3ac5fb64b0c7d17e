/*
 * Ties delivery notes to the invoice that charges them, whichever of the two has arrived last.
 * join_notes_and_invoices goes by the kind of the arrived document: an invoice of notes looks for
 * its notes in the text or else in the words of its rows, another sales invoice charges the notes
 * that the text names, and a note searches the documents of its party for its invoice. The first
 * and the last way end in mark_as_invoiced, which writes the movement before the note; the second
 * ends in charge_with, which changes the note alone.
 */
#include "norvo/exchange/cards/invoiced_notes.h"

#include "common/arrivals.h"
#include "database/records.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/notes_of_work.h"
#include "norvo/trade/kept_terms.h"
#include "records/DBMV.h"
#include "rules/exposure.h"

namespace norvo {

static bool is_note(DocumentHead head)
{
    return kind_of(head) == rules::DocumentKind::delivery_note;
}

// Its movement stays its own: what the note still waits for, such as its order, reaches the goods through it.
static Result mark_as_invoiced(std::int32_t note, DocumentHead invoice)
{
    auto movement = find_record(DBMV::by_document(note));
    movement.set(DBMV::invoice_number, reference_of(invoice)).set(DBMV::invoice_date, invoice[DBDF::date]);
    // A note without a movement is no failure and goes on. When the movement can't be read or
    // stored, the note stays unchanged.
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
    // 0 stands for no invoice yet. The suffix counts too: a note in 12/A has another invoice than
    // 12/B.
    return note[DBDF::invoice_number] != 0
        && (note[DBDF::invoice_number] != invoice[DBDF::number]
            || note[DBDF::invoice_suffix] != invoice[DBDF::suffix]);
}

static bool has_goods_of_its_own(DocumentHead note)
{
    return is_note(note) && note[DBDF::confirmed] && !note[DBDF::moved_elsewhere];
}

static Result join(DocumentHead note, DocumentHead invoice)
{
    const bool is_free = has_goods_of_its_own(note) && !has_another_invoice(note, invoice);
    // Both records have to say it: a note whose head has the number while its movement has none is
    // marked again, and a finished one isn't written twice.
    const bool is_joined = note[DBDF::invoice_number] != 0
        && !find_record(DBMV::by_document(note[DBDF::internal_number])).blank(DBMV::invoice_number);
    return is_free && !is_joined ? mark_as_invoiced(note[DBDF::internal_number], invoice) : Result(0);
}

static Result join(const Document& note, const Document& invoice, bool& is_second)
{
    const DocumentHead head = note.head;
    // Another number settles it at once with 1. The same number isn't enough to go by, as
    // mark_as_invoiced puts just number and suffix into the head, so is_in_namesake decides there.
    const Result again = has_another_invoice(head, invoice.head) ? Result(1)
        : head[DBDF::invoice_number] != 0                        ? is_in_namesake(invoice, note)
                                                                 : Result(0);
    is_second |= again > 0;
    return again.ok() ? join(head, invoice.head) : again;
}

// ---- By the words of its rows

// Other notes may have the same number and day: each has a line of its own.
static Result is_named_in(const Document& invoice, const Document& note)
{
    const std::ptrdiff_t lines = lines_naming(invoice, note);
    if (lines == 0)
        return 0;
    const DocumentHead head = note.head;
    std::ptrdiff_t others = 0;
    auto documents = scan(DBDF::by_party(head[DBDF::party]));
    for (const auto& other : documents)
        others += is_note(other) && other.id != note.number() && other[DBDF::date] == head[DBDF::date]
            && reference_of(other) == reference_of(head) && other[DBDF::invoice_number] != 0
            && !has_another_invoice(other, invoice.head);
    // Each note that is joined already takes up one line. Of two notes 15 of the same day, one of
    // them joined, an invoice that names 15 once gives 1 > 1, so the other isn't meant; naming it
    // twice gives 2 > 1.
    return documents.result().ok() ? Result(lines > others) : documents.result();
}

static Result join_notes_in_words(const Document& invoice, bool& is_second)
{
    auto documents = scan(DBDF::by_party(invoice.head[DBDF::party]));
    for (const auto& head : documents) {
        // Drafts are passed over, and so are notes dated after the invoice, which can't have
        // charged them yet.
        if (!is_note(head) || !head[DBDF::confirmed] || head[DBDF::date] > invoice.head[DBDF::date])
            continue;
        Document note;
        Result result = read_card(head.id, note);
        if (result.ok())
            result = is_named_in(invoice, note);
        if (result > 0)
            result = join(note, invoice, is_second);
        if (!result.ok())
            return result;
    }
    return documents.result();
}

// ---- Whichever arrives second

static Result join_notes_of(
    const Document& invoice, std::string_view text, std::vector<std::int32_t>& warnings)
{
    NotesInText notes;
    bool is_second = false;
    Result result = find_invoiced_notes(text, notes);
    if (result.ok() && !notes.are_named)
        result = join_notes_in_words(invoice, is_second);
    for (std::size_t i = 0; i < notes.here.size() && result.ok(); ++i) {
        Document note;
        result = read_card(notes.here[i], note);
        if (result == database::code::key_not_found)
            result = 0;  // it was deleted here
        else if (result.ok())
            result = join(note, invoice, is_second);
    }
    if (is_second)
        warnings.push_back(warning::notes_invoiced_before);
    return result;
}

static Result join_invoice_of(const Document& arrived)
{
    const DocumentHead note = arrived.head;
    auto documents = scan(DBDF::by_party(note[DBDF::party]));
    for (const auto& other : documents) {
        // An invoice older than the note can't contain it, and once the note has a number,
        // invoices with another one are out. The first that names the note is taken and ends the
        // search.
        if (!is_invoice_of_notes(other) || other[DBDF::date] < note[DBDF::date]
            || has_another_invoice(note, other))
            continue;
        Document invoice;
        if (const Result read = read_card(other.id, invoice); !read.ok())
            return read;
        const Result named = is_named_in(invoice, arrived);
        if (!named.ok())
            return named;
        if (named > 0)
            return join(note, invoice.head);
    }
    return documents.result();
}

// An invoice of goods that are still here, or of work, has charged the note's goods, too.
static Result charge_with(const Document& invoice, DocumentHead note)
{
    // A note that doesn't wait for an invoice is left as it is, whatever it was charged with.
    if (!rules::waits_for_invoice(note))
        return 0;
    // The goods decide which field gets the invoice: fetched_invoice if it leaves goods here and
    // charges more than work, otherwise work_invoice.
    const bool has_goods_to_fetch = leaves_goods_here(invoice.head) && !charges_work_alone(invoice);
    const auto& charged = has_goods_to_fetch ? DBDF::fetched_invoice : DBDF::work_invoice;
    return change_card<DBDF::Stored>(note[DBDF::internal_number], [&](auto& head) {
        head.set(DBDF::to_invoice, false).set(charged, invoice.number());
        return 0;
    });
}

static Result charge_notes_with(
    const Document& invoice, std::string_view text, std::vector<std::int32_t>& warnings)
{
    NotesInText notes;
    bool is_second = false;
    Result result = find_invoiced_notes(text, notes);
    for (std::size_t i = 0; i < notes.here.size() && result.ok(); ++i) {
        const auto note = record_by_id<DBDF::Stored>(notes.here[i]);
        is_second |= note[DBDF::invoice_number] != 0;
        // A note that isn't here is passed over; one that can't be read ends the loop with its
        // failure.
        if (!note.missing())
            result = note ? charge_with(invoice, note) : note.result;
    }
    if (is_second)
        warnings.push_back(warning::notes_invoiced_before);
    return result;
}

Result join_note_and_invoice(std::int32_t number, std::int32_t invoice)
{
    const auto note = record_by_id<DBDF::Stored>(number);
    const auto head = record_by_id<DBDF::Stored>(invoice);
    // A failed read is reported, while a missing card on either side gives 0: there is nothing to
    // join yet.
    if (note.failed() || head.failed())
        return note.failed() ? note.result : head.result;
    if (!note || !head)
        return 0;
    if (is_invoice_of_notes(head))
        return join(note, head);
    Document charging;
    const Result read = read_card(invoice, charging);
    return read.ok() ? charge_with(charging, note) : read;
}

Result join_notes_and_invoices(
    std::int32_t number, std::string_view text, std::vector<std::int32_t>& warnings)
{
    Document document;
    if (const Result read = read_card(number, document); !read.ok())
        return read;
    if (is_invoice_of_notes(document.head))
        return join_notes_of(document, text, warnings);
    if (is_sales_invoice(kind_of(document.head)))
        return charge_notes_with(document, text, warnings);
    return has_goods_of_its_own(document.head) ? join_invoice_of(document) : Result(0);
}

}
