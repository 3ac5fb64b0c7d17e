/*
 * Turns a document into an electronic invoice file with a transmission number of its own.
 * write_electronic_invoice gathers the data, finds the folder, takes the next number, notes it in
 * the document's head and has write_file build the XML and commit file and number together.
 * genera_xml_fattura_pa is the way for a person: questions come before anything is written, and
 * remarks on missing data after it. Those remarks don't hold the file back.
 */
#include "norvo/exchange/electronic_invoice.h"

#include "common/errors-sales.h"
#include "common/exchange.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "kt4/files/path.h"
#include "norvo/cards/common_lists.h"
#include "norvo/exchange/file_number.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/document_entry.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"
#include "rules/tax_data.h"

namespace norvo {

// In the file's transaction
static Result note_transmission(const Document& document, std::int32_t number)
{
    auto head = find_record(DBDF::by_internal_number(document.number()));
    // A document that isn't stored has nowhere to note the number, which is no failure; any other
    // trouble with reading is passed on.
    if (!head)
        return head.missing() ? Result() : head.result;
    return store_record(head.set(DBDF::transmission, number), head.id);
}

// `sent` is filled before the commit, so its number and path count only if the result is ok.
// Nothing is opened when the build fails.
static Result write_file(const InvoiceData& invoice, FileNumber& number, SentInvoice& sent)
{
    using fatturapa::Version;
    const Version version = is_on(program_option::older_electronic_invoice) ? Version::v1_1 : Version::v1_2;
    fatturapa::Built built;
    if (const Result made = fatturapa::build(invoice, number.value(), version, built); !made.ok())
        return made;
    sent.transmission = number.value();
    sent.doubts = built.doubts;
    sent.path = number.path();
    OutFile file(sent.path);
    file.write(built.xml);
    return number.commit(file);
}

Result write_electronic_invoice(const Document& document, SentInvoice& sent)
{
    // Stands before the gathering so that it covers its reads. Even if gather_invoice reports
    // success, a failure held here stops the invoice.
    const database::AnswerWatch answers;
    InvoiceData& invoice = sent.invoice;
    Result gathered = gather_invoice(document, invoice);
    if (gathered.ok())
        gathered = answers.result();
    if (!gathered.ok())
        return gathered;
    std::string folder;
    if (const Result found = outgoing_folder(folder); !found.ok())
        return found;
    const std::string_view country = codiso_to_nazione(invoice.company[TBUT::UTci]);
    // Gives the path for a number, from the country, the company's VAT data and the number itself.
    // Past last_transmission it gives none, and the check further down refuses such a number.
    FileNumber number(SYST::last_electronic_invoice, [&](std::int32_t next) {
        return next > last_transmission
            ? std::string()
            : folder + xml_pa_get_file_name(country, invoice.company[TBUT::UTpi], next);
    });
    if (!number.result().ok())
        return number.result();
    if (number.value() > last_transmission)
        return refusal::transmissions_used_up;
    const Result noted = note_transmission(document, number.value());
    return noted.ok() ? write_file(invoice, number, sent) : noted;
}

// ---- With a person

static bool is_meant(DocumentHead head)
{
    const Code question = !rules::is_posted_to_the_ledger(kind_of(head)) ? text_id::FEKI
        : !head[DBDF::confirmed]                                         ? text_id::FEDR
                                                                         : 0;
    return question == 0 || agreed(MGetString(question), MGetString(text_id::FEGO));
}

// The customer's card names his office only since the document was saved: nobody was asked about its VAT
// then.
static bool is_meant_for_office(const Document& document)
{
    // With an office code in the document there is nothing to ask. Otherwise the code from the
    // customer's card is tried, and the question comes only if the office would then be asked for
    // VAT.
    if (!document.head.blank(DBDF::office_code))
        return true;
    auto head = document.head;
    head.set(DBDF::office_code, find_record(DBCF::by_code(head[DBDF::party]))[DBCF::CFuu]);
    return !asks_office_for_vat(head) || agreed(MGetString(text_id::FEVA), MGetString(text_id::FEGO));
}

// A doubt without a value is worded with its card and field alone; one with a value shows that as
// well. `which` follows the card's name after a blank, if there is one.
static std::string in_words(const std::vector<fatturapa::Doubt>& doubts)
{
    std::vector<std::string> lines;
    for (const fatturapa::Doubt& doubt : doubts) {
        const std::string card
            = list_entry(id("lfec"), doubt.card) + (doubt.which.empty() ? "" : " ") + doubt.which;
        const std::string field = list_entry(id("lfef"), doubt.field);
        lines.push_back(doubt.value.empty() ? MGetString(text_id::FEMI, {card, field})
                                            : MGetString(text_id::FEWR, {card, field, doubt.value}));
    }
    return MGetString(text_id::FEDB) + first_lines(lines);
}

// The CIG stands beside the number of the customer's order: without that it isn't in the file either.
static std::string about_tender(DocumentHead head)
{
    // Kinds that make no bills are never asked for tender data. For the others either part may be
    // missing, or both, which are then joined by " e ".
    if (!rules::makes_bills(kind_of(head)))
        return {};
    const bool has_code = !tender_codes_in(head[DBDF::traceability]).cig.empty();
    const std::string missing = joined_words({head.blank(DBDF::their_reference) ? "Vostro ordine" : "",
                                                 has_code ? "" : "Tracciabilità (come CIG:Z1A2B3C4D5)"},
        " e ");
    return missing.empty() ? "" : MGetString(text_id::FECI, {missing});
}

static std::string about_credited_invoice(const InvoiceData& note)
{
    return kind_of(note.head) == rules::DocumentKind::credit_note && note.invoices.empty()
        ? MGetString(text_id::FECN)
        : "";
}

// Speaks up only if the file names the order differently from the document. Blanks around the
// reference don't count as a difference.
static std::string about_order(DocumentHead head)
{
    const std::string named = fatturapa::order_in_file(head);
    return named == trim(head[DBDF::their_reference]) ? "" : MGetString(text_id::FEOR, {named});
}

// Returns the transmission number, or 0 if the person declines or the writing fails. The
// conditions run from left to right, so nothing is written before both questions are settled.
std::int32_t genera_xml_fattura_pa(const Document& document)
{
    SentInvoice sent;
    if (!is_meant(document.head) || !is_meant_for_office(document)
        || !tell_failure(write_electronic_invoice(document, sent), MGetString(text_id::FENO)).ok())
        return 0;
    const std::string written
        = MGetString(text_id::FEOK, {FAGetFileName(sent.path), FAResolveFileSpec(sent.path)});
    std::string missing = about_tender(document.head);
    // The order is judged by the head as it was gathered for the file, while the tender data above
    // come from the document's own head.
    for (const std::string& lacks : {about_credited_invoice(sent.invoice), about_order(sent.invoice.head)})
        if (!lacks.empty())
            add_to_list(missing, lacks, "\n\n");
    if (!sent.doubts.empty())
        add_to_list(missing, in_words(sent.doubts), "\n\n");
    if (missing.empty())
        say_outcome(written);
    else
        GenericAlert(written + "\n\n" + missing, 1, id("fmbt"));
    return sent.transmission;
}

}
