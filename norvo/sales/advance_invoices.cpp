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

Taxed AdvanceUse::gone() const
{
    Taxed sum = rest_of(deducted, given_back);
    sum.add(refunded);
    return sum;
}

// ---- One document

Taxed deducted_from(std::int32_t invoice, DocumentHead head, const rules::VatSummary& summary)
{
    using namespace DBDF::Advance;
    Taxed deducted;
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;  // its invoice may have the VAT code
    for (const auto& slot : DBDF::advance)
        if (const auto advance = head[slot];
            advance[document] == invoice && (is_note || summary.line_of(advance[vat_code])))
            deducted.add({advance[taxable], advance[vat]});
    const rules::ExchangeRates exchange = exchange_of(head);
    return {do_changeval(exchange, deducted.taxable), do_changeval(exchange, deducted.vat)};
}

static bool names_advance(DocumentHead head, std::int32_t invoice)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return head[slot][DBDF::Advance::document] == invoice; });
}

Taxed deducted_from(std::int32_t invoice, const Document& document)
{
    rules::Totals totals;
    return names_advance(document.head, invoice) && totals_of(document, totals).ok()
        ? deducted_from(invoice, document.head, totals.summary)
        : Taxed();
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

AdvanceUse use_of_advance(std::int32_t invoice, std::string_view customer, std::int32_t except)
{
    AdvanceUse use;
    const auto advance = find_record(DBDF::by_internal_number(invoice));
    for (const auto& other : scan(DBDF::by_party(customer))) {
        const DocumentKind kind = kind_of(other);
        const bool is_credit_note = kind == DocumentKind::credit_note;
        if (other[DBDF::internal_number] == except || kind == DocumentKind::pro_forma
            || (kind == DocumentKind::delivery_note && is_invoiced(other)))
            continue;
        if (is_credit_note && can_be_credited(advance) && takes_back(other, advance)) {
            const rules::ExchangeRates exchange = exchange_of(other);
            use.refunded.add(
                {do_changeval(exchange, other[DBDF::taxable]), do_changeval(exchange, other[DBDF::vat])});
        }
        Document document;
        if (!names_advance(other, invoice) || !read_card(other.id, document).ok())
            continue;
        if (!is_credit_note)
            use.deducted.add(deducted_from(invoice, document));
        else if (other[DBDF::confirmed] && !has_lost_its_invoice(other))
            use.given_back.add(deducted_from(invoice, document));
    }
    return use;
}

bool take_rest(DocumentHead head, std::int32_t number, RecordRef<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    Record<DBDF::Stored> copy(head.bytes());
    const TradeHead here {document_fields.head, copy.bytes()};
    Record<Stored> rest(advance.bytes());
    if (advance.blank(document) || propose_advance(here, rest) != 0)
        return false;
    const Taxed gone = use_of_advance(advance[document], head[DBDF::party], number).gone();
    const Taxed left = rest_of(
        {rest[taxable], rest[vat]}, {in_currency(gone.taxable, {}, here), in_currency(gone.vat, {}, here)});
    if (left.taxable == LireEuro())
        return false;
    advance.assign(rest.set(taxable, left.taxable).set(vat, left.vat));
    return true;
}

}
