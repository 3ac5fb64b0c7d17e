#include "norvo/sales/advance_invoices.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/sales/document_print.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"

#include <algorithm>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

void Taxed::add(const Taxed& more)
{
    taxable = sum(taxable, more.taxable);
    vat = sum(vat, more.vat);
}

Taxed rest_of(const Taxed& whole, const Taxed& taken)
{
    return {rest_of(whole.taxable, taken.taxable), rest_of(whole.vat, taken.vat)};
}

// ---- One document

rules::VatSummary summary_of(const Document& document)
{
    rules::Totals totals;
    ignore(totals_of(document, totals), "without a summary it has no goods to speak of");
    return totals.summary;
}

// What it asks for with each VAT code, less the advances that it takes off itself.
static rules::VatSummary charged_by(const Document& document)
{
    using namespace DBDF::Advance;
    rules::VatSummary summary = summary_of(document);
    for (rules::VatLine& line : summary.lines)
        for (const auto& slot : DBDF::advance)
            if (const auto advance = document.head[slot]; advance[vat_code] == line.vat_code.code) {
                line.taxable = rest_of(line.taxable, advance[taxable]);
                line.vat = rest_of(line.vat, advance[vat]);
            }
    return summary;
}

static Taxed in_books(DocumentHead head, const LireEuro& taxable, const LireEuro& vat)
{
    const rules::ExchangeRates exchange = exchange_of(head);
    return {do_changeval(exchange, taxable), do_changeval(exchange, vat)};
}

static bool names_advance(DocumentHead head, std::int32_t invoice)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return head[slot][DBDF::Advance::document] == invoice; });
}

Result keep_advances_within_rows(Document& document)
{
    const auto is_given
        = [&](const auto& slot) { return !document.head[slot].blank(DBDF::Advance::taxable); };
    if (kind_of(document.head) == DocumentKind::delivery_note
        || std::ranges::none_of(DBDF::advance, is_given))
        return 0;
    const Record<DBDF::Stored> before = document.head;
    rules::Totals totals;
    const Result summed = totals_of(document, totals);
    if (summed.ok())
        limit_advances(document.head, totals.summary);
    return !summed.ok() || document.head == before ? summed : total_document(document);
}

// ---- Credit notes

static bool takes_back(DocumentHead note, DocumentHead invoice)
{
    const std::string name = invoice_in_words(reference_of(invoice), invoice[DBDF::date]);
    return note[DBDF::contact] == name || note[DBDF::more_reference] == name
        || (!note.blank(DBDF::open_item)
            && note[DBDF::open_item] == database::item_reference(invoice[DBDF::date], reference_of(invoice)));
}

static bool can_be_credited(DocumentHead head)
{
    const DocumentKind kind = kind_of(head);
    return head[DBDF::confirmed] && kind != DocumentKind::credit_note && is_posted_to_the_ledger(kind);
}

Document credited_invoice(DocumentHead note)
{
    Document invoice;
    if (note.blank(DBDF::contact) && note.blank(DBDF::more_reference) && note.blank(DBDF::open_item))
        return invoice;
    for (const auto& other : scan(DBDF::by_party(note[DBDF::party])))
        if (can_be_credited(other) && takes_back(note, other) && read_card(other.id, invoice).ok())
            return invoice;
    return {};
}

// With the invoice its deduction is gone, too: there is nothing to give back.
static bool has_lost_its_invoice(DocumentHead note)
{
    return (names_invoice(note[DBDF::contact]) || names_invoice(note[DBDF::more_reference]))
        && credited_invoice(note).number() == 0;
}

// ---- All of them

Taxed AdvanceLine::gone() const
{
    Taxed sum = rest_of(deducted, given_back);
    sum.add(refunded);
    return sum;
}

AdvanceInvoice::AdvanceInvoice(std::int32_t number, std::string_view customer, std::int32_t except)
    : number(number)
{
    if (number == 0)
        return;
    const auto found = find_record(DBDF::by_internal_number(number));
    if (found && read_card(found.id, invoice).ok())
        charged = charged_by(invoice);
    for (const rules::VatLine& line : charged.lines)
        lines.push_back({line.vat_code.code, in_books(invoice.head, line.taxable, line.vat)});
    for (const auto& other : scan(DBDF::by_party(customer)))
        if (other[DBDF::internal_number] != except)
            count(other);
}

void AdvanceInvoice::count(const Filed<DBDF::Stored>& other)
{
    const DocumentKind kind = kind_of(other);
    if (kind == DocumentKind::pro_forma || (kind == DocumentKind::delivery_note && is_invoiced(other)))
        return;
    const bool is_credit_note = kind == DocumentKind::credit_note;
    const bool refunds = is_credit_note && can_be_credited(invoice.head) && takes_back(other, invoice.head);
    Document document;
    if ((!refunds && !names_advance(other, number)) || !read_card(other.id, document).ok())
        return;
    if (refunds)
        refund(document);
    if (!is_credit_note)
        deduct(document.head, summary_of(document), &AdvanceLine::deducted);
    else if (other[DBDF::confirmed] && !has_lost_its_invoice(other))
        deduct(document.head, summary_of(document), &AdvanceLine::given_back);
}

void AdvanceInvoice::deduct(DocumentHead head, const rules::VatSummary& summary, Taxed AdvanceLine::*as)
{
    using namespace DBDF::Advance;
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;  // its invoice may have the VAT code
    for (const auto& slot : DBDF::advance)
        if (const auto advance = head[slot];
            advance[document] == number && (is_note || summary.line_of(advance[vat_code])))
            (line_of(advance[vat_code]).*as).add(in_books(head, advance[taxable], advance[vat]));
}

void AdvanceInvoice::refund(const Document& note)
{
    for (const rules::VatLine& line : charged_by(note).lines)
        line_of(line.vat_code.code).refunded.add(in_books(note.head, line.taxable, line.vat));
}

AdvanceLine& AdvanceInvoice::line_of(std::string_view vat_code)
{
    const auto line = std::ranges::find(lines, vat_code, &AdvanceLine::vat_code);
    if (line != lines.end())
        return *line;
    return charged.lines.empty() ? lines.emplace_back(std::string(vat_code)) : lines.front();
}

bool AdvanceInvoice::is_overdrawn(const AdvanceInvoice& before) const
{
    for (std::size_t i = 0; i < charged.lines.size(); ++i)
        if (lines[i] != before.lines[i] && exceeds(lines[i].gone().taxable, lines[i].paid.taxable))
            return true;
    return false;
}

bool AdvanceInvoice::is_deducted() const
{
    return std::ranges::any_of(lines,
        [](const AdvanceLine& line) { return exceeds(line.deducted.taxable, line.given_back.taxable); });
}

std::optional<Record<DBDF::Advance::Stored>> AdvanceInvoice::rest_for(
    DocumentHead head, RecordView<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    const rules::VatLine* const line = charged.line_of(advance[vat_code]);
    if (!line)
        return {};
    Record<DBDF::Stored> copy(head.bytes());
    const TradeHead here {document_fields.head, copy.bytes()};
    const Taxed gone = line_of(advance[vat_code]).gone();
    const Taxed left = rest_of(
        {in_currency_of(here, invoice.head, line->taxable), in_currency_of(here, invoice.head, line->vat)},
        {in_currency(gone.taxable, {}, here), in_currency(gone.vat, {}, here)});
    if (left.taxable == LireEuro())
        return {};
    return Record<Stored>(advance.bytes()).set(taxable, left.taxable).set(vat, left.vat);
}

bool take_rest(DocumentHead head, std::int32_t number, RecordRef<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    const auto is_taken_off = [&](const std::string& code) {
        return std::ranges::any_of(DBDF::advance, [&](const auto& slot) {
            return head[slot].bytes().data() != advance.bytes().data()
                && head[slot][document] == advance[document] && head[slot][vat_code] == code;
        });
    };
    AdvanceInvoice invoice(advance[document], head[DBDF::party], number);
    for (const AdvanceLine& line : invoice.all_lines()) {
        Record<Stored> with_code(advance.bytes());
        const auto rest = invoice.rest_for(head, with_code.set(vat_code, line.vat_code));
        if (rest && !is_taken_off(line.vat_code)) {
            advance.assign(*rest);
            return true;
        }
    }
    return false;
}

}
