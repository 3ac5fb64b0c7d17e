/*
 * Gathers what an electronic invoice says from a sales document and the cards it names, and stops
 * at the first refusal. gather_invoice goes through parties, VAT summary and payment, rows, and
 * the sums below the rows; the check of legal references comes after these, because they can add a
 * VAT code. Foreign amounts become euro once all lines exist. The steps share one InvoiceData,
 * whose head is a copy that a credit note may complete, and rules::Totals brings the taxed sums
 * from the summary to the rows. The public gather_amounts does without parties, rows and
 * conversion.
 */
#include "norvo/exchange/invoice_data.h"

#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/exchange.h"
#include "common/letters.h"
#include "common/lists.h"
#include "database/records.h"
#include "kt4/base/format.h"
#include "norvo/accounting/reasons.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/company_records.h"
#include "norvo/session/session.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/trade_head.h"
#include "records/DBMG.h"
#include "rules/discount.h"
#include "rules/evasion.h"
#include "rules/exact_price.h"

#include <map>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

// Both are needed: a number that stands on the card of a private person doesn't count.
bool has_vat_number(RecordView<DBCF::Stored> customer)
{
    return customer.denies(DBCF::CFPV) && !customer.blank(DBCF::CFPI);
}

// Only the first thing that lacks is told, so the order of the tests decides which refusal the
// person sees. A person needs surname and name apart, a firm its name in one field.
static Result check_company(RecordView<TBUT::Stored> company)
{
    if (company.blank(TBUT::UTpi))
        return refusal::company_vat_number_missing;
    if (company.blank(TBUT::UTcf))
        return refusal::company_tax_code_missing;
    if (company[TBUT::UTPF])
        return company.blank(TBUT::UTCG) || company.blank(TBUT::UTNM) ? refusal::company_person_missing : 0;
    return company.blank(TBUT::UTDE) ? refusal::company_name_missing : 0;
}

static Result check_customer(RecordView<DBCF::Stored> customer)
{
    const bool is_private = !customer.denies(DBCF::CFPV);
    const bool is_tax_code_enough = is_private || !customer[DBCF::CFPF];  // a school may have nothing else
    // A private customer passes with a tax code alone, and so does a business that isn't a person.
    // A business that is a person is refused without a VAT number, even when its tax code is
    // there.
    if (!has_vat_number(customer) && (customer.blank(DBCF::CFcf) || !is_tax_code_enough))
        return is_private ? refusal::customer_tax_code_missing : refusal::business_without_vat_number;
    if (customer[DBCF::CFPF])
        return customer.blank(DBCF::CFCM) || customer.blank(DBCF::CFNM) ? refusal::customer_person_missing
                                                                        : 0;
    return customer.blank(DBCF::CFDE) ? refusal::customer_name_missing : 0;
}

// The file says what the paper says; the card has what the document lacks.
static void take_identity_of(DocumentHead head, Record<DBCF::Stored>& customer)
{
    using namespace DBCF;
    // Without a name in the document nothing of it is taken, not even an address, so the card's
    // name and address stay together.
    if (head.blank(DBDF::name))
        return;
    // A person's card has surname and name apart, too.
    const std::string surname = customer[CFCM], name = customer[CFNM];
    // Must come before the card's lines are overwritten, as it compares with them. If the card has
    // A and B both as its lines and as surname and name, a document with A and C gives surname A
    // and name C. If the card's first line is "B A", a changed name can't be divided, and the
    // customer goes on as one who isn't a person, named by the lines.
    if (customer[CFPF] && (head[DBDF::name] != customer[CFDE] || head[DBDF::more_name] != customer[CFDX])) {
        const bool has_them_in_lines = customer[CFDE] == surname && customer[CFDX] == name;
        if (has_them_in_lines && !head.blank(DBDF::more_name))
            customer.set(CFCM, head[DBDF::name]).set(CFNM, head[DBDF::more_name]);
        else
            customer.set(CFPF, false);
    }
    // Blank fields are taken over too, so no part of the card's address mixes with the document's.
    // The VAT number below is different: a blank one leaves the card's.
    customer.set(CFDE, head[DBDF::name])
        .set(CFDX, head[DBDF::more_name])
        .set(CFin, head[DBDF::address])
        .set(CFlo, head[DBDF::town])
        .set(CFcp, head[DBDF::postcode])
        .set(CFpr, head[DBDF::province]);
    if (!head.blank(DBDF::vat_number))
        customer.set(CFPI, head[DBDF::vat_number]);
}

static Result gather_parties(InvoiceData& invoice)
{
    const auto customer = find_record(DBCF::by_code(invoice.head[DBDF::party]));
    // A card that isn't there has its own refusal; a failure of reading is passed on as it is.
    if (!customer)
        return customer.missing() ? Result(refusal::no_such_customer) : customer.result;
    invoice.customer = customer;
    take_identity_of(invoice.head, invoice.customer);
    invoice.company = record_by_id<TBUT::Stored>(zrt_udp.company + 1);
    invoice.office_code
        = invoice.head.blank(DBDF::office_code) ? customer[DBCF::CFuu] : invoice.head[DBDF::office_code];
    // The checks come after the document's identity was laid over the card: a name in the document
    // makes up for one that the card lacks.
    if (const Result checked = check_company(invoice.company); !checked.ok())
        return checked;
    return invoice.office_code.empty() ? Result(refusal::office_code_missing)
                                       : check_customer(invoice.customer);
}

// ---- Goods

// The rate is the one that the tax was worked out with, whatever the table says by now.
static InvoiceData::Vat vat_of(const rules::VatCode& code)
{
    auto card = find_record(TBAI::by_code(code.code));
    // Set also when no card was found, because add_sum looks for a summary line by this code.
    card.set(TBAI::AICD, code.code);
    return {card, card.result.ok(), code.rate};
}

constexpr int fewest_decimals = 2;
constexpr int most_decimals = 8;

// The interchange takes the discount off the price, multiplies by the quantity, and refuses a line that
// doesn't come out.
static Dec discount_that_gives(const Dec& total, const Dec& quantity, const Dec& price)
{
    // The quotient has all eight decimals, so each try below shortens the fullest figure and not
    // one that was shortened before.
    const Dec each = price - total.over(quantity.widened(most_decimals), most_decimals);
    Dec discount;
    // Begins with no discount and takes the fewest decimals that give the total. For price 10.00,
    // quantity 4 and total 39.50 each is 0.125: two decimals miss the total, three give 9.875
    // times 4, which is 39.50. If no try fits, the discount with eight decimals is returned.
    for (int decimals = fewest_decimals;
         decimals <= most_decimals && (price - discount).times(quantity, 2) != total; ++decimals)
        discount = each.at(decimals);
    return discount;
}

namespace {

// What the discount of the whole document takes off each row in turn. One that is an amount is given once for
// each VAT code, so the rows of a code share it.
class FooterDiscount {
public:
    explicit FooterDiscount(std::string expression)
        : expression(std::move(expression))
    {
    }

    // To be called once for each row, in their order, since an amount is shared by a running sum
    // that each call moves on.
    Dec share_of(const Record<DBRI::Stored>& row, const LireEuro& net, const rules::VatLine& taxed)
    {
        // Returns before the running sum is touched, so a row that this discount doesn't concern
        // takes no part in the sharing.
        if (whole_discount_for(row[DBRI::typed_terms], expression).empty())
            return {};
        // A discount that isn't an amount is worked out on each row's own net and needs nothing of
        // the rows before.
        if (!rules::discount_on(net.euro, expression, {}, rules::Currency::euro).is_amount)
            return rules::discount_of(net, expression).euro;
        const auto on = [&](const Dec& part) {
            return taxed.footer_discount.euro.times(part, 4).over(taxed.net.euro, 2);
        };
        // A row gets the difference between the share of all nets up to it and the share of those
        // before it, so rounding loses nothing. Where 10.00 falls on three rows of 100.00, the
        // third gets what the first two left of the 10.00; three times 3.33 would give 9.99.
        Dec& so_far = net_so_far[taxed.vat_code.code];
        const Dec given = on(so_far);
        so_far = so_far + net.euro;
        return on(so_far) - given;
    }

private:
    const std::string expression;
    std::map<std::string, Dec> net_so_far;
};

}

// The interchange takes no quantity below 0: what comes back, or is taken off, has its price there.
static InvoiceData::Line line_of(
    const Record<DBRI::Stored>& row, const rules::RowValues& values, const Dec& footer_discount)
{
    InvoiceData::Line line {.row = row};
    line.total = values.net.euro - footer_discount;
    line.price = row[DBRI::price].euro;
    // Quantity -2 at 5.00 becomes 2 at -5.00. The total stays -10.00, so only the sign changes its
    // place.
    if (row[DBRI::quantity].sign() < 0) {
        line.row.set(DBRI::quantity, -row[DBRI::quantity]);
        line.price = -line.price;
    }
    // Read from the line, not from the row, which still has its sign.
    const Dec quantity = line.row[DBRI::quantity].typed();
    line.discount = discount_that_gives(line.total, quantity, line.price);
    line.net_price = rules::price_that_gives(line.total, quantity, fewest_decimals, most_decimals);
    const auto article = find_record(DBMG::by_code(row[DBRI::article]));
    line.alternative_code = article[DBMG::alternative_code];
    line.barcode = article[DBMG::barcode];
    return line;
}

static void gather_rows(const Document& document, const rules::VatSummary& summary, InvoiceData& invoice)
{
    // One entry for each row of the document, in the same order; the loop uses one index for both.
    const std::vector<rules::RowValues> values = fill_statinfodata(document);
    FooterDiscount discount(document.head[DBDF::discount]);
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        const Record<DBRI::Stored>& row = document.rows[i];
        // Only a row of mere description can name a delivery note. Goods whose text looks like one
        // are left alone.
        if (const auto note = delivery_note_in(row[DBRI::description]);
            note && rules::is_description(row[DBRI::article]))
            invoice.notes.push_back(*note);
        // A row whose VAT code isn't in the summary makes no line but still counts: if the second
        // of three rows is such a one, the lines are numbered 1 and 3.
        if (const rules::VatLine* taxed = summary.line_of(row[DBRI::vat_code])) {
            InvoiceData::Line& line = invoice.lines.emplace_back(
                line_of(row, values[i], discount.share_of(row, values[i].net, *taxed)));
            line.number = static_cast<int>(i) + 1;
            line.vat = vat_of(taxed->vat_code);
        }
    }
}

static void gather_summary(const rules::VatSummary& summary, InvoiceData& invoice)
{
    for (const rules::VatLine& line : summary.lines) {
        invoice.summary.push_back({vat_of(line.vat_code), {}, line.taxable.euro, line.vat.euro});
        invoice.total = invoice.total + line.taxable.euro + line.vat.euro;
    }
    // The index is that of totals.summary. It fits here because the loop above put the same lines,
    // in the same order, into a summary that was empty.
    if (summary.expense_line)
        invoice.summary[*summary.expense_line].expenses
            = expenses_of({document_fields.head, invoice.head.bytes()}).total().euro;
}

// A line of its own, in the summary too.
static void add_sum(InvoiceData& invoice, std::string_view words, const std::string& vat_code,
    const Dec& taxable, const Dec& tax)
{
    // Summary, total and lines must change together, or the invoice would no longer add up.
    auto& summary = invoice.summary;
    auto taxed = std::ranges::find_if(
        summary, [&](const InvoiceData::Summary& line) { return line.vat.card[TBAI::AICD] == vat_code; });
    // A code that the summary lacks gets a line with rate 0, so check_references will ask for its
    // legal reference. The stamp duty can need this; an advance is passed over unless its code is
    // there. The iterator is taken anew because insert can move the elements.
    if (taxed == summary.end())
        taxed = summary.insert(taxed, {vat_of({vat_code, {}}), {}, {}, {}});
    taxed->taxable = taxed->taxable + taxable;
    taxed->tax = taxed->tax + tax;
    invoice.total = invoice.total + taxable + tax;
    Record<DBRI::Stored> row;
    row.set(DBRI::article, "#").set(DBRI::description, words).set(DBRI::quantity, 1);
    // Goes on from the last line's number, not from how many there are, since numbers may have
    // gaps. Hence the rows must be gathered first.
    const int number = invoice.lines.empty() ? 1 : invoice.lines.back().number + 1;
    invoice.lines.push_back({.number = number,
        .row = row,
        .price = taxable,
        .net_price = taxable,
        .total = taxable,
        .vat = taxed->vat});
}

static void name_invoice(InvoiceData& invoice, const NamedNote& other)
{
    // The same number with the same date is named once, whichever way it was found.
    if (std::ranges::count(invoice.invoices, other) == 0)
        invoice.invoices.push_back(other);
}

// What the paper takes off below its rows, or adds there.
static void gather_other_sums(const rules::Totals& totals, InvoiceData& invoice)
{
    using namespace DBDF::Advance;
    for (const auto& place : DBDF::advance) {
        const auto advance = invoice.head[place];
        if (advance.blank(taxable) || !totals.summary.line_of(advance[vat_code]))
            continue;
        const bool is_named = !advance.blank(date);  // not where its amounts alone were typed
        const std::string invoiced = fill_numdoc_from_fields(advance[number], advance[suffix]);
        // Both amounts are turned, so the advance lowers its own VAT line. Rows of 1000.00 with
        // 220.00 of VAT, less an advance of 300.00 with 66.00, leave a total of 854.00.
        add_sum(invoice,
            is_named ? MGetString(text_id::FEAC, {invoiced, day_in_words(advance[date])})
                     : MGetString(text_id::LTac),
            advance[vat_code], -advance[taxable].euro, -advance[vat].euro);
        if (is_named)
            name_invoice(invoice, {invoiced, advance[date]});  // once, also with two VAT rates
    }
    invoice.stamp_duty = totals.stamp_duty.euro;
    // The duty is a sum without tax, under the code for what VAT excludes.
    if (invoice.stamp_duty.sign() != 0)
        add_sum(invoice, MGetString(text_id::LTbo), fixed_codes()[TBXF::excluded_vat_rate],
            invoice.stamp_duty, {});
}

// An office finds a credit note by the invoice that it corrects, and by that one's order and tender. Who has
// brought his data from another program has no more than its name.
static void gather_credited(InvoiceData& invoice)
{
    auto& head = invoice.head;
    for (const auto& reference : {DBDF::contact, DBDF::more_reference})
        if (const auto named = invoice_in(head[reference]))
            name_invoice(invoice, *named);
    // Only this copy, which serves the search, loses its open item; the head of the invoice keeps
    // it.
    Record<DBDF::Stored> note = head;
    if (names_its_invoice(head))
        note.set(DBDF::open_item, "");  // another invoice may bear the money, where this one is paid
    else if (const auto item = item_of_credited_invoice(head))
        name_invoice(invoice, {(*item)[DBPA::document], (*item)[DBPA::document_date]});
    const std::vector<Document> credited = credited_invoices(note);
    for (const Document& sold : credited)
        name_invoice(invoice, {reference_of(sold.head), sold.head[DBDF::date]});
    // An order has its own tender: where the invoices have several, what the note says of one decides on the
    // other.
    const auto tender_of = [](DocumentHead of) { return tender_codes_in(of[DBDF::traceability]); };
    // Without credited invoices the test isn't called at all, so front() is read only where there
    // is one.
    const bool have_one_tender = std::ranges::all_of(credited,
        [&](const Document& sold) { return tender_of(sold.head) == tender_of(credited.front().head); });
    // With one tender throughout, any of the invoices will do. Otherwise order and tender must
    // agree with what the note says: a note with order 12 and no tender takes the tender of the
    // invoice with order 12, not that of the one with order 13.
    const auto is_of_its_order = [&](DocumentHead sold) {
        const bool has_order = head.blank(DBDF::their_reference)
            ? !sold.blank(DBDF::their_reference)
            : sold[DBDF::their_reference] == head[DBDF::their_reference];
        return have_one_tender
            || (has_order && (head.blank(DBDF::traceability) || tender_of(sold) == tender_of(head)));
    };
    // The test reads the head that this loop fills. Once a first invoice has given its order or
    // tender, the later ones are measured by it, and nothing that is already there is replaced.
    for (const Document& sold : credited)
        if (is_of_its_order(sold.head))
            for (const auto& known : {DBDF::their_reference, DBDF::traceability})
                if (head.blank(known))
                    head.set(known, sold.head[known]);
}

static Result check_references(const InvoiceData& invoice)
{
    // Rate 0 needs a legal reference on the VAT card. A code whose card is gone has none and is
    // refused too, unless its rate isn't 0.
    const bool complete = std::ranges::all_of(invoice.summary, [](const InvoiceData::Summary& line) {
        return line.vat.rate.sign() != 0 || !line.vat.card.blank(TBAI::AIrn);
    });
    return complete ? 0 : refusal::legal_reference_missing;
}

// ---- Payment

static std::string when_vat_falls_due(std::string_view reason_code)
{
    Reason reason;
    const int handling = ReadCausCont(reason_code, &reason) != 0 ? reason[TBCC::vat_handling] : 0;
    if (handling == lcai::deferred || handling == lcai::cash_basis)
        return "D";
    return handling == lcai::split_payment ? "S" : "I";
}

static void gather_payment(const rules::Totals& totals, InvoiceData& invoice)
{
    const auto terms = payment_of(DocumentHead(invoice.head));
    if (!terms)
        return;
    const DayNumber date = invoice.head[DBDF::date];
    const TradeHead head {document_fields.head, invoice.head.bytes()};
    // The totals were worked out as if the goods were sold, so the document's own head is asked
    // whether they are. For goods given away only the stamp duty is left to pay.
    const LireEuro taxable = sum(
        conditions_of(head).goods == rules::Goods::sold ? totals.taxable : LireEuro(), totals.stamp_duty);
    // With split payment the customer doesn't pay the VAT to the seller: of 100.00 with 22.00 of
    // VAT, only 100.00 is spread over the due dates. This needs vat_falls_due, which must be set
    // before.
    const LireEuro vat = invoice.vat_falls_due == "S" ? LireEuro() : totals.vat;
    const bool has_own = terms->terms.own_intervals || invoice.head[DBDF::keeps_terms];
    auto due = has_own ? due_dates_of(head) : fill_scadenze(date, taxable, vat, terms->terms);
    // The first due date is what was paid at once. It is taken away, so that the invoice doesn't
    // ask for it again.
    if (begins_with_paid_at_once(invoice.head, totals.owed)) {
        due = due_dates_of(head);
        due.erase(due.begin());
        if (due.empty())
            return;  // all of it was paid before, or is at the delivery
    }
    std::string iban = iban_of(invoice.head[DBDF::our_bank]);
    // Paper shows an IBAN in groups; the blanks would count in its length and aren't among the
    // signs of a code.
    std::erase(iban, ' ');
    // Own due dates are counted after the paid one has gone, so a single one left is no payment in
    // instalments.
    invoice.payment = {static_cast<int>(terms->kind), has_own ? due.size() > 1 : terms->terms.instalments > 1,
        std::move(iban), std::move(due)};
}

// Goods that are given away are taxed on their value too, and the interchange wants to see it.
static Document as_if_sold(Document document)
{
    document.head.set(DBDF::causal, "").set(DBDF::gives_goods, false);
    return document;
}

// The part common to both ways of gathering. The totals go back to the caller, who needs them for
// the rows and for the sums below them.
static Result gather_amounts(const Document& document, rules::Totals& totals, InvoiceData& invoice)
{
    invoice.head = document.head;
    invoice.vat_falls_due = when_vat_falls_due(document.head[DBDF::reason]);
    if (const Result added = totals_of(as_if_sold(document), totals); !added.ok())
        return added;
    gather_summary(totals.summary, invoice);
    gather_payment(totals, invoice);
    return 0;
}

Result gather_amounts(const Document& document, InvoiceData& invoice)
{
    rules::Totals totals;
    const Result gathered = gather_amounts(document, totals, invoice);
    // gather_invoice adds these sums itself, as there the rows must come in between.
    if (gathered.ok())
        gather_other_sums(totals, invoice);
    return gathered;
}

// VAT is owed in euro, whatever the customer pays in: all amounts become those of the ledger.
static Result bring_into_euro(const Document& document, InvoiceData& invoice)
{
    const rules::ExchangeRates exchange = exchange_of(document.head);
    const std::string currency = foreign_symbol(document_fields, document.head.bytes());
    // Put into words first, while the total is still that of the document's currency.
    invoice.exchanged = MGetString(text_id::FECB,
        {grouped(invoice.total.at(2).text()), currency, figure_in_words(exchange.rates.euro), currency});
    // Until now the euro part of each amount has held a figure in the document's currency; that is
    // why it goes in there and comes out in the same place.
    const auto convert = [&](Dec& amount) { amount = do_changeval(exchange, {{}, amount}).euro; };
    for (InvoiceData::Line& line : invoice.lines) {
        const Dec quantity = line.row[DBRI::quantity].typed();
        convert(line.total);
        line.price = price_at_rates({{}, line.price}, exchange.rates, quantity).euro;
        // Total and price were rounded apart from each other, so the former discount need not lead
        // from one to the other any more.
        line.discount = discount_that_gives(line.total, quantity, line.price);
        line.net_price = rules::price_that_gives(line.total, quantity, fewest_decimals, most_decimals);
    }
    convert(invoice.stamp_duty);
    // Added up anew from the converted lines. Converting the former total could differ from them
    // by a cent.
    invoice.total = {};
    for (InvoiceData::Summary& line : invoice.summary) {
        for (Dec* const amount : {&line.expenses, &line.taxable, &line.tax})
            convert(*amount);
        invoice.total = invoice.total + line.taxable + line.tax;
    }
    if (!invoice.payment)
        return 0;
    // The due amounts come from the receivable and aren't converted here, so the invoice asks for
    // what the ledger expects.
    Receivable receivable;
    const Result found = receivable_of(document, receivable);
    invoice.payment->due = std::move(receivable.due);
    return found;
}

Result gather_invoice(const Document& document, InvoiceData& invoice)
{
    if (lacks_rate(document.head))
        return refusal::exchange_rate_missing;
    // Begins afresh, as the total is added to and the summary is filled by position: anything left
    // from another document would stay in the sums.
    invoice = {.head = document.head};
    if (const Result gathered = gather_parties(invoice); !gathered.ok())
        return gathered;
    rules::Totals totals;
    if (const Result gathered = gather_amounts(document, totals, invoice); !gathered.ok())
        return gathered;
    gather_rows(document, totals.summary, invoice);
    gather_other_sums(totals, invoice);
    if (const Result checked = check_references(invoice); !checked.ok())
        return checked;
    if (kind_of(document.head) == rules::DocumentKind::credit_note) {
        invoice.payment.reset();  // or the customer would be asked to pay it
        gather_credited(invoice);
    }
    const bool is_foreign = rules::is_foreign(document.head[DBDF::currency]);
    const Result converted = is_foreign ? bring_into_euro(document, invoice) : Result();
    if (!converted.ok())
        return converted;
    // Without a due date the whole total is due on the document's date. It comes after the
    // conversion, so that this total is in euro.
    if (invoice.payment && invoice.payment->due.empty())
        invoice.payment->due.push_back({invoice.head[DBDF::date], {{}, invoice.total}});
    return 0;
}

}
