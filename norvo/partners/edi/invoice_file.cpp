/*
 * Writes an invoice or credit note as fixed-width records. export_documento_fiscale goes through
 * send_document to InvoiceMessage::make(), which first lets gather() check the partners, work out
 * the amounts, find the shop of each delivery note and turn the rows into lines with their levies.
 * After that the writers only put records: head, parties, instalments, the lines with tax and
 * place, remarks and totals. The VAT summary in invoice and the note that was current when a line
 * was taken tie the two halves together.
 */
#include "norvo/partners/edi/invoice_file.h"

#include "common/errors-sales.h"
#include "common/lists.h"
#include "common/partners.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/reasons.h"
#include "norvo/exchange/invoice_data.h"
#include "norvo/partners/edi/documents.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/session/session.h"
#include "records/DBBA.h"
#include "records/DBOR.h"
#include "records/TBPG.h"
#include "rules/evasion.h"
#include "rules/money.h"

#include <map>
#include <numeric>

namespace norvo::edi {

using rules::Dec;

namespace {

// An article with the levies that follow it.
struct InvoicedLine {
    std::string about;  // for a refusal
    Record<DBRI::Stored> row;
    Record<DBMG::Stored> article;
    // The total is worked out from the row's own count, which may be in another unit.
    Dec quantity;  // in the article's first unit
    Dec price;     // of that, after all discounts
    Dec gross_price;
    Dec total;
    // The base for the VAT of the line. It differs from total where levies stand beside the price.
    Dec taxed;  // with the levies
    std::vector<Dec> levies;
    // A copy of the note that was current when the row was taken, as the running one changes with
    // later rows.
    NamedNote note;  // by which the goods were delivered
};

bool begins_with_note(const Document& document)
{
    return !document.rows.empty() && delivery_note_in(document.rows.front()[DBRI::description]);
}

class InvoiceMessage : public DocumentMessage {
public:
    // An accompanying invoice has a type from the settings and doesn't begin with a delivery note.
    // A type from that list isn't enough: if the first row names a note, the goods have gone out
    // before.
    InvoiceMessage(const Document& document, SentFile& sent)
        : DocumentMessage(document, sent)
        , is_electronics(codice_cliente_is_euronics(head[DBDF::party]))
        , is_accompanying(!begins_with_note(document)
              && std::ranges::count(settings.accompanying_types, head[DBDF::type]) > 0)
    {
    }

    Result make();

private:
    Result gather();
    Result find_places();
    Result take_rows();
    void take_article(std::size_t place, const Record<DBMG::Stored>& article);
    void take_levy(std::size_t row);

    void write_head();
    void write_parties();
    void write_instalments();
    std::string bank_coordinates(RecordView<DBBA::Stored> bank) const;
    void write_line(int number, const InvoicedLine& line);
    void write_tax(const InvoicedLine& line);
    void write_place(const InvoicedLine& line);
    void write_remarks();
    void write_summary();

    const InvoiceData::Vat* vat_of(const std::string& code) const;
    bool is_credit_note() const { return kind_of(head) == rules::DocumentKind::credit_note; }

    const bool is_electronics;
    const bool is_accompanying;
    // Starts as the invoice's own number and date; take_rows replaces it as it meets notes.
    NamedNote note;  // of the rows that follow: an invoice may take over several
    // By what the invoice says of a note. Shops of one chain share an invoice.
    std::map<std::pair<std::string, DayNumber>, Partner> places;
    InvoiceData invoice;
    // Filled by take_rows. The levies go to the last one, so a line must be there before its
    // levies are read.
    std::vector<InvoicedLine> lines;
};

}

// ---- What it says

Result InvoiceMessage::gather()
{
    if (const Result agreed = check_agreed(settings, sent); !agreed.ok())
        return agreed;
    // An unknown destination is no refusal here: the customer takes its place, as he does in
    // write_parties and write_place.
    if (const Result checked = check_places(customer, destination.is_known ? destination : customer, sent);
        !checked.ok())
        return checked;
    // Without a note in the first row, the rows before the first note would have no delivery to
    // name. An accompanying invoice is its own delivery.
    if (!is_accompanying && !begins_with_note(document))
        return refusal::first_row_without_delivery;
    note = {std::to_string(head[DBDF::number]), head[DBDF::date]};
    // Must come before vat_of is asked, which searches the summary that this fills.
    if (const Result gathered = gather_amounts(document, invoice); !gathered.ok())
        return gathered;
    // Advances get no record in this file. Those with an amount and a VAT code found in the
    // summary are therefore named to the person.
    for (const auto& advance : DBDF::advance)
        if (!head[advance].blank(DBDF::Advance::taxable) && vat_of(head[advance][DBDF::Advance::vat_code]))
            sent.left_out.push_back(
                MGetString(text_id::EDAC, {head[advance][DBDF::Advance::taxable].euro.text()}));
    // The writers put EUR as a fixed text beside the amounts, which would be false for another
    // currency.
    if (rules::is_foreign(head[DBDF::currency]))
        return refusal::file_needs_euro;
    const Result found = find_places();
    return found.ok() ? take_rows() : found;
}

// Goes from the description lines that name notes to the places their goods went to, so that
// write_place can look a place up by number and date.
Result InvoiceMessage::find_places()
{
    std::map<std::string, std::string> destinations;
    if (const Result found = destinations_of_notes(head, destinations); !found.ok())
        return found;
    std::map<std::string, Partner> shops;
    for (const auto& [line, code] : destinations) {
        const auto named = delivery_note_in(line);
        // One card for each code, however many notes went there: try_emplace makes the Partner
        // only when the code is new. References into a map stay valid while it grows.
        const Partner& shop = shops.try_emplace(code, code).first->second;
        // A note whose shop isn't on file falls back on the customer, and the check below then
        // looks at him.
        const Partner& place = shop.is_known ? shop : customer;
        if (const Result checked = check_places(customer, place, sent); !checked.ok())
            return checked;
        // If two lines read as the same number and date, the first one keeps its place.
        if (named)
            places.emplace(std::pair(named->number, named->date), place);
    }
    return 0;
}

Result InvoiceMessage::take_rows()
{
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        // A note holds for the rows after it until the next one. With the rows \"note 12\", A, B,
        // \"note 15\", C, the articles A and B belong to 12 and C to 15. In an accompanying
        // invoice such a row changes nothing.
        if (const auto named = delivery_note_in(document.rows[i][DBRI::description]);
            named && !is_accompanying)
            note = *named;
        DocumentRow row;
        if (const Result read = read_row(document, i, sent, row); !read.ok())
            return read;
        if (row.kind == RowKind::levy)
            take_levy(i);
        else if (row.kind == RowKind::article)
            take_article(i, row.article);
    }
    return 0;
}

// Brings the row to pieces where it is sold in another unit. The total stays with the row's count
// and net price, which belong together, so no rounding of a price per piece gets into it.
void InvoiceMessage::take_article(std::size_t place, const Record<DBMG::Stored>& article)
{
    const Record<DBRI::Stored>& row = document.rows[place];
    const Dec count = row[DBRI::quantity].typed();
    const Dec pieces = rules::pieces_of(row);
    const bool is_in_pieces = pieces == count;
    const Dec total = rules::amount_of(count, row[DBRI::net_price]).euro;
    const Dec gross = row[DBRI::price].euro;
    lines.push_back({.about = row_in_words(document, place),
        .row = row,
        .article = article,
        .quantity = pieces,
        .price = row[is_in_pieces ? DBRI::net_price : DBRI::fiscal_value].euro,
        .gross_price = is_in_pieces ? gross : gross.times(count, 4).over(pieces.widened(4), gross.decimals()),
        .total = total,
        .taxed = total,
        .note = note});
}

// The online retailer wants it in the price, everybody else beside it.
void InvoiceMessage::take_levy(std::size_t place)
{
    const Record<DBRI::Stored>& row = document.rows[place];
    // A levy belongs to the article before it. One that comes before the first article has no line
    // to go to and is named as left out.
    if (lines.empty()) {
        sent.left_out.push_back(
            MGetString(text_id::EDSL, {std::to_string(place + 1), std::string(row[DBRI::article])}));
        return;
    }
    InvoicedLine& line = lines.back();
    const Dec levy = row[DBRI::net_price].euro;
    if (is_online && customer.is_known) {
        const Dec count = row[DBRI::quantity].typed();
        // The levy may be counted differently from the article: 10 levies of 0.30 on a line of 5
        // pieces are 3.00, so 0.60 goes into the price of a piece.
        line.price = line.price
            + (count == line.quantity ? levy : levy.times(count, 4).over(line.quantity.widened(4), 4));
        line.total = line.total + rules::amount_of(count, row[DBRI::net_price]).euro;
        // Total and base are the same here, since the levy is inside the price, and levies stays
        // empty so that no ALD record repeats it.
        line.taxed = line.total;
    } else {
        // The total stays as it was and only the base for VAT grows: a line of 100.00 with 10
        // levies of 0.30 keeps its total of 100.00 and is taxed on 103.00.
        line.levies.push_back(levy);
        line.taxed = line.taxed + levy.times(row[DBRI::quantity].typed(), 2);
    }
}

// ---- The records

void InvoiceMessage::write_head()
{
    // A credit note goes first, whatever its type. The customer named in invoice_customer gets
    // INVOIC for an accompanying invoice as well.
    const std::string_view kind = is_credit_note()                          ? "NOTACC"
        : is_accompanying && head[DBDF::party] != settings.invoice_customer ? "INVACC"
                                                                            : "INVOIC";
    message.add(message_head(kind, settings.sender, recipient_of(settings, customer), head[DBDF::date])
                    .put(head::number, reference_of(head)));
}

void InvoiceMessage::write_parties()
{
    message.add(supplier_record(settings, is_online));
    message.add(buyer_record(destination.is_known ? destination : customer));
    message.add(invoicee_record(customer, is_online));
    // For other invoices the places stand with the lines, as each may have gone to a different
    // shop.
    if (is_accompanying)
        message.add(recipient_record(destination));
    message.add(record("FTX", currency::length).put(currency::code, "EUR"));
}

std::string InvoiceMessage::bank_coordinates(RecordView<DBBA::Stored> bank) const
{
    const auto& card = customer.card;
    constexpr std::size_t account_length = 12;
    const std::string account = with_zeros(trim(card[DBCF::CFCC].substr(0, account_length)), account_length);
    // Cuts a long text and fills a short one with blanks, so the parts keep their places: 2, 1, 2
    // and two of 5 with the account's 12 and five dashes make 32 signs.
    const auto cut_to = [](std::string text, std::size_t width) {
        text.resize(width, ' ');
        return text;
    };
    return cut_to(bank[DBBA::BAPI], 2) + "-" + cut_to(card[DBCF::CFIC], 2) + "-" + cut_to(card[DBCF::CFII], 1)
        + "-" + cut_to(bank[DBBA::BAAB], 5) + "-" + cut_to(bank[DBBA::BACA], 5) + "-" + account;
}

void InvoiceMessage::write_instalments()
{
    // Without payment data there is nothing to divide, and no PAT record is written.
    if (!invoice.payment)
        return;
    const auto terms = find_record(TBPG::by_code(head[DBDF::payment]));
    const auto bank = find_record(DBBA::by_code(head[DBDF::bank]));
    const std::vector<rules::Instalment>& due = invoice.payment->due;
    for (const rules::Instalment& instalment : due) {
        Line line = record("PAT", instalment::length);
        // The kind depends on how many instalments there are: a single one is 10E, and with two or
        // more each is 21.
        line.put(instalment::kind, due.size() == 1 ? "10E" : "21")
            .put_day(instalment::due, instalment.due)
            .put(instalment::counted_from, "5")
            .put(instalment::sum, instalment.amount.euro)
            .put(instalment::currency, "EUR")
            .put(instalment::terms, terms[TBPG::CPDE]);
        // These fields are fixed and don't follow the instalment's own date or terms.
        if (is_electronics)
            line.put(instalment::term, "6")
                .put(instalment::period, "D")
                .put(instalment::periods, "60")
                .put(instalment::means, "35")
                .put(instalment::channel, "30");
        // The account comes from the customer's card, but without the bank's record its
        // coordinates can't be put together, so both fields stay empty.
        if (bank)
            line.put(instalment::account, bank_coordinates(bank)).put(instalment::bank, bank[DBBA::BADE]);
        message.add(line);
    }
}

// Writes the block of one line: DET, DES, for some credit notes RFN, then TAX, the levies and the
// place. The records after DET don't carry the line's number, so their order alone ties them to
// it.
void InvoiceMessage::write_line(int number, const InvoicedLine& invoiced)
{
    const auto& article = invoiced.article;
    const std::string barcode = article[DBMG::barcode];
    Line line = record("DET", line::length);
    line.put(line::number, number)
        .put(line::barcode, barcode)
        .put(line::barcode_kind, "EN")
        .put(line::our_code, is_online ? barcode : std::string(article[DBMG::MGCD]))
        .put(line::kind, "L01")
        .put(line::delivered, invoiced.quantity)
        .put(line::delivered_unit, "PCE")
        .put(line::invoiced, invoiced.quantity)
        .put(line::invoiced_unit, "PCE")
        .put(line::price, invoiced.price)
        .put(line::price_kind, "AAA")
        .put(line::price_unit, "PCE")
        .put(line::total, invoiced.total)
        .put(line::currency, "EUR");
    if (is_online)
        line.put(line::their_code, barcode);
    else if (is_electronics)
        line.put(line::their_code, article[DBMG::supplier[1]][DBMG::Supplier::own_code])
            .put(line::gross_price, invoiced.gross_price)
            .put(line::gross_price_kind, "AAB")
            .put(line::gross_price_unit, "PCE");
    message.add(line, invoiced.about);
    message.add(record("DES", description::length).put(description::text, article[DBMG::description]));
    // The reason is read in the condition itself, and its open_items may be looked at only after
    // ReadCausCont has filled it; the order of the tests matters. The credited invoice is the
    // head's open item, the same for each line.
    if (Reason reason; is_credit_note() && ReadCausCont(head[DBDF::reason], &reason) != 0
        && reason[TBCC::open_items] > lcap::opens)
        message.add(record("RFN", credited::length)
                        .put(credited::kind, "IV")
                        .put(credited::invoice, head[DBDF::open_item]));
    write_tax(invoiced);
    // One record for each levy row that followed the article, with the sum of a single piece and
    // not of the row.
    for (const Dec& levy : invoiced.levies)
        message.add(record("ALD", levy::length)
                        .put(levy::kind, "C")
                        .put(levy::name, "SIAE")
                        .put(levy::code, "SIAE")
                        .put(levy::sum, levy)
                        .put(levy::basis, "X31"),
            invoiced.about);
    write_place(invoiced);
}

// Gives a pointer into invoice.summary, good as long as that isn't changed, or null if the code
// isn't in the summary or its VAT isn't known.
const InvoiceData::Vat* InvoiceMessage::vat_of(const std::string& code) const
{
    const auto found = std::ranges::find_if(
        invoice.summary, [&](const InvoiceData::Summary& line) { return line.vat.card[TBAI::AICD] == code; });
    return found == invoice.summary.end() || !found->vat.is_known ? nullptr : &found->vat;
}

// S stands for taxed: it is given when why_untaxed has no reason to name.
static std::string_view tax_category(std::string_view vat_code)
{
    const std::string_view exempt = why_untaxed(vat_code);
    return exempt.empty() ? "S" : exempt;
}

void InvoiceMessage::write_tax(const InvoicedLine& invoiced)
{
    Line line = record("TAX", tax::length);
    line.put(tax::kind, "VAT");
    const std::string code = invoiced.row[DBRI::vat_code];
    // A code that vat_of doesn't find leaves the record with its kind alone.
    if (const InvoiceData::Vat* const vat = vat_of(code)) {
        const std::string_view category = tax_category(code);
        line.put(tax::description, vat->card[TBAI::AIDE]).put(tax::category, category);
        // Rate and tax are put for taxed lines only. The tax is on the base with the levies: 22
        // percent on 103.00 is 22.66.
        if (category == "S")
            line.put(tax::percentage, vat->rate)
                .put(tax::vat, rules::vat_on(vat->rate, invoiced.taxed, rules::Currency::euro));
    }
    message.add(line, invoiced.about);
}

void InvoiceMessage::write_place(const InvoicedLine& invoiced)
{
    const auto place = places.find({invoiced.note.number, invoiced.note.date});
    // The shop of the line's note comes first, then the document's destination, then the customer.
    // An accompanying invoice has its own number as note, so it normally ends at one of the last
    // two.
    Line line = delivery_record(place != places.end() ? place->second
            : destination.is_known                    ? destination
                                                      : customer);
    line.put(party::note_number, invoiced.note.number).put_day(party::note_date, invoiced.note.date);
    // An order adds its reference and date when the row names one and it is on file; the delivery
    // record goes out either way.
    if (invoiced.row[DBRI::order] > 0)
        if (const auto order = find_record(DBOR::by_internal_number(invoiced.row[DBRI::order])))
            line.put(party::order_reference, order[DBOR::their_reference])
                .put_day(party::order_date, order[DBOR::date]);
    message.add(line);
}

// ---- The foot

void InvoiceMessage::write_remarks()
{
    // The remarks below are written even if their field in the head is empty, then with the label
    // alone.
    const auto say = [this](std::string_view kind, const std::string& text) {
        message.add(record("FTT", remark::length).put(remark::kind, kind).put(remark::text, text));
    };
    if (is_accompanying)
        say("ZZZ", "FATTURA ACCOMPAGNATORIA");
    const DayNumber day = head[DBDF::departure_date];
    // Eight blanks stand in for a missing date, so that a time without a date still comes behind a
    // gap.
    std::string departure = day == 0 ? std::string(8, ' ') : date_text(day, date_form::separators);
    if (!head.blank(DBDF::departure_time))
        departure += "  " + time_text(head[DBDF::departure_time], date_form::separators);
    say("ZZZ", "Note:" + head[DBDF::remarks]);
    say("ZZZ", "Causale Trasporto:" + head[DBDF::transport_reason]);
    say("ZZZ", "N. Colli:" + std::to_string(head[DBDF::parcels]));
    say("ZZZ", "Peso:" + head[DBDF::weight]);
    say("ZZZ", "Aspetto esteriore dei beni:" + head[DBDF::appearance]);
    say("ZZZ", "Vettore:" + head[DBDF::carrier_text]);
    say("ZZZ", "Data e ora ritiro o inizio trasporto:" + departure);
    say("ZZZ", "Porto:" + head[DBDF::delivery_text]);
    say("AAI",
        "CONTRIBUTO CONAI ASSOLTO - COMPENSO SIAE ASSOLTO - PRODOTTI CONFORMI DIRETTIVA RoHS - "
        "ECO CONTRIBUTO Raee ASSOLTO OVE DOVUTO");
}

// The levy has VAT codes of its own, "22SI" beside "22": one line for both.
static std::vector<InvoiceData::Summary> joined(std::vector<InvoiceData::Summary> summary)
{
    // Works on a copy, so invoice.summary keeps the levy's codes. With 100.00 and 22.00 under
    // \"22\", and 3.00 and 0.66 under \"22SI\", one line of 103.00 and 22.66 remains.
    for (auto line = summary.begin(); line != summary.end();) {
        const std::string code = line->vat.card[TBAI::AICD];
        const auto plain = std::ranges::find_if(summary, [&](const InvoiceData::Summary& other) {
            return code.size() == 4 && code.ends_with("SI")
                && other.vat.card[TBAI::AICD] == code.substr(0, 2);
        });
        // Also the way out for codes that aren't of the four-sign form, and for a levy's code
        // whose plain one isn't in the summary: these lines stay as they are.
        if (plain == summary.end()) {
            ++line;
            continue;
        }
        plain->taxable = plain->taxable + line->taxable;
        plain->tax = plain->tax + line->tax;
        // The sums are added before this, since erasing makes iterators from this place on
        // invalid. The loop goes on with the line that moved up.
        line = summary.erase(line);
    }
    return summary;
}

void InvoiceMessage::write_summary()
{
    Dec taxable;
    Dec vat;
    for (const InvoiceData::Summary& line : joined(invoice.summary)) {
        const std::string code = line.vat.card[TBAI::AICD];
        message.add(record("IVA", tax::summary_length)
                        .put(tax::kind, "VAT")
                        .put(tax::description, line.vat.card[TBAI::AIDE])
                        .put(tax::category, code == "A3" ? "A03" : tax_category(code))
                        .put(tax::percentage, line.vat.rate)
                        .put(tax::taxable, line.taxable)
                        .put(tax::summary_vat, line.tax));
        taxable = taxable + line.taxable;
        vat = vat + line.tax;
    }
    // The sum of the lines has the levies in it only where take_levy put them into the price.
    // Otherwise it is lower than the taxable sum by what stands in ALD.
    const Dec of_lines = std::accumulate(lines.begin(), lines.end(), Dec(),
        [](const Dec& sum, const InvoicedLine& line) { return sum + line.total; });
    message.add(record("TMA", totals::length)
                    .put(totals::total, taxable + vat)
                    .put(totals::vat, vat)
                    .put(totals::taxable, taxable)
                    .put(totals::lines, of_lines)
                    .put(totals::currency, "EUR"));
}

// gather() finishes before the first record, so a refusal about partners, rows or currency leaves
// the message empty.
Result InvoiceMessage::make()
{
    if (const Result gathered = gather(); !gathered.ok())
        return gathered;
    write_head();
    write_parties();
    write_instalments();
    for (std::size_t i = 0; i < lines.size(); ++i)
        write_line(static_cast<int>(i) + 1, lines[i]);
    write_remarks();
    write_summary();
    return message.result(sent);
}

}

Result export_documento_fiscale(std::int32_t number, norvo::SentFile& sent)
{
    using namespace norvo;
    static constexpr edi::MessageKind kind {"INVOIC", "INVOIC-PATH.TXT", SYST::last_edi_invoice};
    return edi::send_document<edi::InvoiceMessage>(kind, number, sent);
}
