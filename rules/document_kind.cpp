/*
 * Sorts document kinds into nested groups and gives each kind its layout and number text. The
 * sales invoices lie within the kinds that make bills, and those within the kinds posted to the
 * ledger, so a kind added to an inner group enters the outer ones too.
 */
#include "rules/document_kind.h"

#include "kt4/base/text.h"

using enum rules::DocumentKind;

bool rules::is_posted_to_the_ledger(DocumentKind kind)
{
    return makes_bills(kind) || kind == credit_note;
}

bool rules::is_sales_invoice(DocumentKind kind)
{
    return kind == invoice || kind == invoice_with_receipt;
}

bool rules::makes_bills(DocumentKind kind)
{
    return is_sales_invoice(kind) || kind == debit_note;
}

Code rules::usual_layout(DocumentKind kind)
{
    static constexpr std::pair<DocumentKind, Code> layouts[]
        = {{delivery_note, id("DOCT")}, {credit_note, id("NOCR")}, {pro_forma, id("FAPF")},
            {fiscal_receipt, id("RIFI")}, {debit_note, id("NODE")}, {invoice_with_receipt, id("FARF")},
            {customer_order, id("ORD1")}, {purchase_order, id("AQD1")}};
    for (const auto& [of, layout] : layouts) {
        if (of == kind)
            return layout;
    }
    // Kinds without a pair above, such as the plain invoice and the quote, get this layout.
    return id("FATI");
}

std::string fill_numdoc_from_fields(std::int32_t number, std::string_view suffix)
{
    const std::string_view series = trim(suffix);
    return std::to_string(number) + (series.empty() ? "" : "/" + std::string(series));
}

std::string_view get_indirect_tdcd(rules::DocumentKind kind)
{
    return kind == delivery_note ? "01" : "02";
}
