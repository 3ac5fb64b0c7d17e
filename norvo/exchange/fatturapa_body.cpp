// The invoice itself: its number, its lines, its VAT and its payment.
#include "common/exchange.h"
#include "norvo/exchange/fatturapa.h"
#include "norvo/exchange/plain_text.h"
#include "rules/evasion.h"

namespace norvo::fatturapa {

// One length shared by Causale, RiferimentoNormativo and Beneficiario; a change made for one of
// them reaches the other two.
static constexpr std::size_t longest_note = 100;

// ---- General data

static void write_document(Writer& xml, const InvoiceData& invoice)
{
    // What is written while this variable lives goes inside the element, so it must keep a name
    // and its scope must end where the element does.
    const auto element = xml.open("DatiGeneraliDocumento");
    xml.text("TipoDocumento", get_tipo_documento(kind_of(invoice.head)));
    xml.text("Divisa", "EUR");
    xml.date("Data", invoice.head[DBDF::date]);
    xml.code("Numero", reference_of(invoice.head));
    if (invoice.stamp_duty.sign() != 0) {
        const auto duty = xml.open("DatiBollo");
        xml.text("BolloVirtuale", "SI");
        xml.amount("ImportoBollo", invoice.stamp_duty);
    }
    xml.amount("ImportoTotaleDocumento", invoice.total);
    // Causale can come twice: first what follows the mark *CA* in more_reference, then the text in
    // exchanged. Each is left out when empty.
    if (const std::string reason = text_after_mark(invoice.head[DBDF::more_reference], "*CA*");
        !reason.empty())
        xml.words("Causale", reason, longest_note);
    if (!invoice.exchanged.empty())
        xml.words("Causale", invoice.exchanged, longest_note);
}

std::string order_in_file(DocumentHead head)
{
    constexpr std::size_t longest_reference = 20;
    // A reference of 26 letters loses its last six. Whoever compares an order with what stands in
    // a file should ask here, so that both are cut alike.
    return first_letters(head[DBDF::their_reference], longest_reference);
}

static void write_order(Writer& xml, DocumentHead head)
{
    // Without a customer's reference the whole block is left out, and with it the CUP and CIG that
    // traceability may hold.
    if (head.blank(DBDF::their_reference))
        return;
    const TenderCodes tender = tender_codes_in(head[DBDF::traceability]);
    const auto element = xml.open("DatiOrdineAcquisto");
    xml.code("IdDocumento", order_in_file(head));
    xml.code("CodiceCUP", tender.cup);
    xml.code("CodiceCIG", tender.cig);
}

static void write_general(Writer& xml, const InvoiceData& invoice)
{
    // The format prescribes the order of these blocks: the document, its purchase order, the
    // linked invoices, then the delivery notes. The calls can't be swapped freely.
    const auto element = xml.open("DatiGenerali");
    write_document(xml, invoice);
    write_order(xml, invoice.head);
    for (const NamedNote& other : invoice.invoices) {
        const auto named = xml.open("DatiFattureCollegate");
        xml.code("IdDocumento", other.number);
        xml.date("Data", other.date);
    }
    for (const NamedNote& note : invoice.notes) {
        const auto named = xml.open("DatiDDT");
        xml.code("NumeroDDT", note.number);
        xml.date("DataDDT", note.date);
    }
}

// ---- Goods and services

// The older version knows the natures without their subdivisions; the newer one no longer takes those bare.
static void write_rate(Writer& xml, const InvoiceData::Vat& vat, Version version)
{
    xml.amount("AliquotaIVA", vat.rate);
    // Natura tells why no VAT is charged, so a rate such as 22 ends here without one.
    if (vat.rate.sign() != 0)
        return;
    std::string nature = get_natura_iva(vat.card);
    // N6.3 becomes N6. Without a point, find answers npos and the whole text stays.
    if (version == Version::v1_1)
        nature = nature.substr(0, nature.find('.'));
    // This is judged after the cut above. A card with N6.3 raises no doubt in either version, as
    // N6 in the older and unchanged in the newer; a card with a bare N6 raises one in the newer
    // only.
    const bool is_outdated = version == Version::v1_1 ? nature == "N7" : nature == "N3" || nature == "N6";
    // Doubts are put down to the card named last, so it has to be set before the doubt. It stays
    // set after the return, which write_line has to make good.
    xml.from_card(lfec::vat_code, vat.card[TBAI::AICD]);
    if (nature == "N/D" || is_outdated)
        xml.doubt(lfef::nature, nature);
    xml.text("Natura", nature);
}

static void write_article_code(Writer& xml, const char* kind, std::string_view code)
{
    // A CodiceTipo without its CodiceValore would say nothing, so an empty code leaves out the
    // pair.
    if (code.empty())
        return;
    const auto element = xml.open("CodiceArticolo");
    xml.text("CodiceTipo", kind);
    xml.code("CodiceValore", code);
}

// The older version has two decimals for a discount: where they don't do, the price is told without it.
static void write_price(Writer& xml, const InvoiceData::Line& line, Version version)
{
    // A discount of 12.5 is the same at two decimals and is written as such; 12.345 isn't, and the
    // net price is written alone. The return keeps the discount from being counted a second time.
    if (version == Version::v1_1 && line.discount.at(2) != line.discount)
        return xml.exact("PrezzoUnitario", line.net_price);
    xml.exact("PrezzoUnitario", line.price);
    if (line.discount.sign() == 0)
        return;
    const auto element = xml.open("ScontoMaggiorazione");
    // A discount below zero is a surcharge: -1.5 is written as MG with 1.5, the sign being told by
    // the type alone.
    xml.text("Tipo", line.discount.sign() < 0 ? "MG" : "SC");
    xml.exact("Importo", line.discount.absolute());
}

static void write_line(Writer& xml, const InvoiceData::Line& line, Version version)
{
    const std::string number = std::to_string(line.number);
    const auto element = xml.open("DettaglioLinee");
    // Doubts about the description, or about a VAT code that isn't known, are to lead to this row.
    xml.from_card(lfec::row, number);
    xml.text("NumeroLinea", number);
    if (!rules::is_description(line.row[DBRI::article])) {
        write_article_code(xml, "Cedente", line.row[DBRI::article]);
        write_article_code(xml, "Alternativo", line.alternative_code);
        write_article_code(xml, "Barcode", line.barcode);
    }
    xml.checked("Descrizione", line.row[DBRI::description], lfef::description);
    xml.exact("Quantita", line.row[DBRI::quantity].typed());
    xml.code("UnitaMisura", line.row[DBRI::unit]);
    write_price(xml, line, version);
    xml.amount("PrezzoTotale", line.total);
    if (line.vat.is_known)
        write_rate(xml, line.vat, version);
    else
        xml.doubt(lfef::vat_code, line.row[DBRI::vat_code]);
    // write_rate may have moved the card to the VAT code; without this a doubt about the reference
    // would be put down to that one.
    xml.from_card(lfec::row, number);
    xml.checked_if_any("RiferimentoAmministrazione", line.row[DBRI::reference], lfef::reference);
}

static void write_summary(
    Writer& xml, const InvoiceData::Summary& line, const std::string& falls_due, Version version)
{
    const auto element = xml.open("DatiRiepilogo");
    // The same function serves lines and summary, so the natures in both are shortened by one rule
    // and agree.
    write_rate(xml, line.vat, version);
    if (line.expenses.sign() != 0)
        xml.amount("SpeseAccessorie", line.expenses);
    xml.amount("ImponibileImporto", line.taxable);
    xml.amount("Imposta", line.tax);
    // Under reverse charge there is no VAT to split, and the interchange refuses an invoice that says so.
    const bool splits_nothing = falls_due == "S" && line.vat.rate.sign() == 0;
    // Where VAT falls due with S, a summary at 22 keeps S while one at 0 in the same invoice gets
    // I.
    xml.text("EsigibilitaIVA", splits_nothing ? "I" : falls_due);
    if (line.vat.rate.sign() == 0)
        xml.words("RiferimentoNormativo", line.vat.card[TBAI::AIrn], longest_note);
}

static void write_goods(Writer& xml, const InvoiceData& invoice, Version version)
{
    const auto element = xml.open("DatiBeniServizi");
    // The header was written before and left the customer's card set, and a missing row is no
    // matter of the customer's.
    xml.from_card(lfec::document);
    if (invoice.lines.empty())
        xml.doubt(lfef::rows, "");
    for (const InvoiceData::Line& line : invoice.lines)
        write_line(xml, line, version);
    for (const InvoiceData::Summary& line : invoice.summary)
        write_summary(xml, line, invoice.vat_falls_due, version);
}

// ---- Payment

static void add_dettaglio_pagamento(
    Writer& xml, const InvoiceData& invoice, const rules::Instalment& instalment)
{
    using namespace TBUT;
    // A person is named here with UTCG before UTNM in a single text, while the header writes the
    // two in elements of their own.
    const auto& company = invoice.company;
    const std::string method = get_modalita_pagamento(invoice.payment->kind);
    const auto element = xml.open("DettaglioPagamento");
    xml.words(
        "Beneficiario", company[UTPF] ? company[UTCG] + " " + company[UTNM] : company[UTDE], longest_note);
    xml.text("ModalitaPagamento", method);
    xml.date("DataScadenzaPagamento", instalment.due);
    xml.amount("ImportoPagamento", instalment.amount.euro);
    // Only a bank transfer, MP05, carries the IBAN; with other methods it isn't even checked.
    const bool is_transfer = method == "MP05";
    if (is_transfer)
        xml.checked_if_any("IBAN", invoice.payment->iban, lfef::iban);
}

static void write_payment(Writer& xml, const InvoiceData& invoice)
{
    // Needs invoice.payment, which write_body has tested. One block holds all the instalments,
    // each in a DettaglioPagamento of its own.
    const auto element = xml.open("DatiPagamento");
    // Set once before the loop, so that a doubt about the IBAN in any instalment leads to our
    // bank.
    xml.from_card(lfec::bank, invoice.head[DBDF::our_bank]);
    xml.text("CondizioniPagamento", invoice.payment->in_instalments ? "TP01" : "TP02");
    for (const rules::Instalment& instalment : invoice.payment->due)
        add_dettaglio_pagamento(xml, invoice, instalment);
}

void write_body(Writer& xml, const InvoiceData& invoice, Version version)
{
    const auto element = xml.open("FatturaElettronicaBody");
    write_general(xml, invoice);
    write_goods(xml, invoice, version);
    if (invoice.payment)
        write_payment(xml, invoice);
}

}
