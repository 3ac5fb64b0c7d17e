#include "norvo/sales/prepayments.h"

#include "database/records.h"

#include <algorithm>
#include <vector>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;
using Advance = RecordRef<DBDF::Advance::Stored>;

static bool exceeds(const LireEuro& one, const LireEuro& other)
{
    return in_account_currency(one).compare(in_account_currency(other)) > 0;
}

// Never below zero.
static LireEuro rest_of(const LireEuro& whole, const LireEuro& taken)
{
    return exceeds(whole, taken) ? sum(whole, -taken) : LireEuro();
}

// ---- What is left

static bool has_prepayments(DocumentHead head)
{
    const auto is_given = [&](const auto& slot) { return !head[slot].blank(DBDF::Advance::taxable); };
    return !head.blank(DBDF::down_payment) || !head.blank(DBDF::cash_on_delivery)
        || std::ranges::any_of(DBDF::advance, is_given);
}

// By their rows: the movement of a delivery note that is invoiced no longer leads to it.
static std::vector<Document> documents_with_prepayments(RecordView<DBOR::Stored> order)
{
    const auto evades = [&](const auto& row) { return row[DBRI::order] == order[DBOR::internal_number]; };
    std::vector<Document> documents;
    for (const auto& head : scan(DBDF::by_party(order[DBOR::party]))) {
        const DocumentKind kind = kind_of(head);
        if (kind == DocumentKind::credit_note || kind == DocumentKind::pro_forma || !has_prepayments(head))
            continue;
        Document document;
        if (read_card(head.id, document).ok() && std::ranges::any_of(document.rows, evades))
            documents.push_back(std::move(document));
    }
    return documents;
}

// A document deducts an advance only where it has the advance's VAT code.
static void take_off(Advance left, const Document& document)
{
    using namespace DBDF::Advance;
    const auto has_code = [&](const auto& row) { return row[DBRI::vat_code] == left[vat_code]; };
    if (std::ranges::none_of(document.rows, has_code))
        return;
    for (const auto& slot : DBDF::advance) {
        const auto taken = document.head[slot];
        if (taken[number] != left[number] || taken[date] != left[date] || taken[vat_code] != left[vat_code])
            continue;
        left.set(taxable, rest_of(left[taxable], taken[taxable])).set(vat, rest_of(left[vat], taken[vat]));
        if (left.blank(taxable))
            std::ranges::fill(left.bytes(), std::byte {});
    }
}

Record<DBOR::Stored> less_prepayments_taken(RecordView<DBOR::Stored> order)
{
    Record<DBOR::Stored> left(order.bytes());
    const auto is_given = [&](const auto& slot) { return !order[slot].blank(DBOR::Advance::taxable); };
    if (order.blank(DBOR::down_payment) && order.blank(DBOR::cash_on_delivery)
        && std::ranges::none_of(DBOR::advance, is_given))
        return left;
    for (const Document& document : documents_with_prepayments(order)) {
        const DocumentHead head = document.head;
        const bool is_note = kind_of(head) == DocumentKind::delivery_note;
        // Of a note and its invoice, the one collects on delivery and the other deducts.
        if (is_note || !head[DBDF::moved_elsewhere])
            left.set(
                DBOR::cash_on_delivery, rest_of(left[DBOR::cash_on_delivery], head[DBDF::cash_on_delivery]));
        if (is_note && head[DBDF::moved_elsewhere])
            continue;
        left.set(DBOR::down_payment, rest_of(left[DBOR::down_payment], head[DBDF::down_payment]));
        for (const auto& slot : DBOR::advance)
            take_off(Advance(left[slot].bytes()), document);
    }
    return left;
}

// ---- What a part can bear

static void limit_advances(RecordRef<DBDF::Stored> head, rules::VatSummary summary)
{
    using namespace DBDF::Advance;
    for (const auto& slot : DBDF::advance) {
        Advance advance = head[slot];
        const auto line = std::ranges::find_if(
            summary.lines, [&](const rules::VatLine& one) { return one.vat_code.code == advance[vat_code]; });
        if (line == summary.lines.end())
            continue;
        if (exceeds(advance[taxable], line->taxable))
            advance.set(taxable, line->taxable).set(vat, line->vat);
        line->taxable = rest_of(line->taxable, advance[taxable]);
        line->vat = rest_of(line->vat, advance[vat]);
    }
}

Result limit_prepayments(Document& document)
{
    auto& head = document.head;
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    rules::Totals totals;
    Result result = total_document(document);
    if (result.ok())
        result = totals_of(document, totals);
    if (result.ok() && !is_note) {
        limit_advances(head, totals.summary);
        result = total_document(document);
    }
    if (!result.ok())
        return result;
    if (const LireEuro most = rest_of(head[DBDF::total], {});
        !is_note && exceeds(head[DBDF::down_payment], most))
        head.set(DBDF::down_payment, most);
    const LireEuro unpaid = rest_of(head[DBDF::total], head[DBDF::down_payment]);
    if (exceeds(head[DBDF::cash_on_delivery], unpaid))
        head.set(DBDF::cash_on_delivery, unpaid);
    return 0;
}

}
