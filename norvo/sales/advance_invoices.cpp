/*
 * Works out what is still free of an advance invoice and fills or checks the places in a
 * document's head that take it off. An AdvanceInvoice reads its card for what was paid with each
 * VAT code, then goes once through the customer's documents: deductions and refunds use the amount
 * up, confirmed credit notes give it back. Negative rows stand in for places once the head is
 * full, and are settled after that scan. Sums are kept in the advance invoice's own currency and
 * exchanged on the way in and out. Deposits are followed separately, by replaying the customer's
 * documents in order.
 */
#include "norvo/sales/advance_invoices.h"

#include "common/advances.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/chart.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/awaited_vat.h"
#include "rules/evasion.h"

#include <algorithm>
#include <set>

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
    // Goods of 1000 with an advance of 300 under the same code leave 700. Two places with one code
    // both come off its line, and a place whose code has no line changes nothing. The VAT that
    // comes off is the one written in the place, not one worked out anew.
    rules::VatSummary summary = summary_of(document);
    for (rules::VatLine& line : summary.lines)
        for (const auto& slot : DBDF::advance)
            if (const auto advance = document.head[slot]; advance[vat_code] == line.vat_code.code) {
                line.taxable = rest_of(line.taxable, advance[taxable]);
                line.vat = rest_of(line.vat, advance[vat]);
            }
    return summary;
}

// The rates are those of the document itself, so two documents in one currency may differ in them.
Money money_of(DocumentHead head)
{
    return {head[DBDF::currency], exchange_of(head).rates};
}

// Within one currency the rates are left aside: 100 taken off count as 100 of the advance, even if
// the two documents have different rates.
LireEuro exchanged(const LireEuro& amount, const Money& from, const Money& to)
{
    return from.currency == to.currency ? amount : rules::exchanged(amount, from.rates, to.rates);
}

static Taxed exchanged(const Taxed& amounts, const Money& from, const Money& to)
{
    return {exchanged(amounts.taxable, from, to), exchanged(amounts.vat, from, to)};
}

// Both amounts go into the account currency first, each at its own document's rates, since the two
// may not share a currency. With a whole of 50 and 300 taken off an invoice of 1000 the part is
// 15: -15 for a document that takes off, +15 for a credit note that gives back.
LireEuro part_taken_off(const rules::Dec& whole, DocumentHead document,
    RecordView<DBDF::Advance::Stored> advance, DocumentHead invoice)
{
    const auto in_books = [](DocumentHead of, const LireEuro& amount) {
        return rules::in_account_currency(do_changeval({.rates = exchange_of(of).rates}, amount));
    };
    const rules::Dec part = rules::share(whole, in_books(document, advance[DBDF::Advance::taxable]),
        in_books(invoice, invoice[DBDF::taxable]));
    return rules::in_both(kind_of(document) == DocumentKind::credit_note ? part : -part);
}

static bool names_advance(DocumentHead head, std::int32_t invoice)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return head[slot][DBDF::Advance::document] == invoice; });
}

// ---- Without a place in the head

static bool has_place(DocumentHead head, std::int32_t invoice, std::string_view code)
{
    // Stricter than names_advance: the invoice and the VAT code must stand in the same place. An
    // invoice can be named with one code and still lack a place for another.
    return std::ranges::any_of(DBDF::advance, [&](const auto& slot) {
        return head[slot][DBDF::Advance::document] == invoice && head[slot][DBDF::Advance::vat_code] == code;
    });
}

// Rows count as deductions only when this is false. As long as a place is free, a negative row is
// taken for something else.
static bool has_free_place(DocumentHead head)
{
    return std::ranges::any_of(
        DBDF::advance, [&](const auto& slot) { return head[slot].blank(DBDF::Advance::document); });
}

// The document's discount is one of its rows below zero, too.
static LireEuro less_discount(const std::string& discount, const LireEuro& amount)
{
    // For an amount below zero the discount is negative too, so it shrinks: -100 with 10% becomes
    // -90.
    return sum(amount, -rules::discount_of(amount, discount));
}

// What a row has to say for that amount to come off, and the amount where it is another one.
static std::string row_in_words(DocumentHead head, const LireEuro& amount, const std::string& vat_code)
{
    // The discount will also reduce the typed row, so the row must be larger than what comes off.
    // With 10%, 1000000 keeps 900000, and 90 to come off means typing 90 * 1000000 / 900000 = 100.
    // The large number carries the discount's ratio without much loss to rounding. No discount, or
    // one that leaves nothing to divide by, gives the amount as it is.
    const rules::Dec whole(1'000'000), comes_off = in_account_currency(amount);
    const std::string discount = is_excluded_from_vat(vat_code) ? "" : head[DBDF::discount];
    const rules::Dec left = in_account_currency(less_discount(discount, rules::in_both(whole)));
    const rules::Dec typed = left == whole || left.sign() <= 0
        ? comes_off
        : in_account_currency(rounded(rules::in_both(comes_off.times(whole, 2).over(left.widened(4), 4))));
    return amount_in_list(typed) + " con IVA " + vat_code
        + (typed == comes_off ? "" : " (" + amount_in_list(comes_off) + " con lo sconto)");
}

// What its rows below zero without an article take off, by VAT code.
static std::map<std::string, LireEuro> advances_in_rows(const Document& document)
{
    std::map<std::string, LireEuro> taken;
    // The values stand in the order of the document's rows, so one index serves both. The sign is
    // turned: a net of -100 under a 10% discount is entered as 90 taken off.
    const auto values = fill_statinfodata(document);
    for (std::size_t i = 0; i < values.size(); ++i)
        if (const auto& row = document.rows[i];
            rules::is_description(row[DBRI::article]) && exceeds({}, values[i].net))
            taken[row[DBRI::vat_code]] = sum(taken[row[DBRI::vat_code]],
                -less_discount(whole_discount_for(row[DBRI::typed_terms], document.head[DBDF::discount]),
                    values[i].net));
    return taken;
}

std::set<std::string> codes_taken_off_by_rows(const Document& document)
{
    const DocumentHead head = document.head;
    std::set<std::string> codes;
    if (has_free_place(head))
        return codes;
    const auto taken = advances_in_rows(document);
    for (const auto& slot : DBDF::advance) {
        const std::int32_t number = head[slot][DBDF::Advance::document];
        // No other document is to be counted here, as just the VAT codes of the invoice matter and
        // not what is left of them.
        const AdvanceInvoice invoice(number, head[DBDF::party], [](DocumentHead) { return false; });
        for (const AdvanceLine& line : invoice.all_lines())
            if (taken.contains(line.vat_code) && !has_place(head, number, line.vat_code))
                codes.insert(line.vat_code);
    }
    return codes;
}

// ---- Credit notes

bool takes_back(DocumentHead note, DocumentHead invoice)
{
    // A note can name its invoice in words in either of two fields, or by its open item. A blank
    // open item is no match. The customer isn't compared here: the callers go through the
    // documents of one party.
    const std::string name = invoice_in_words(reference_of(invoice), invoice[DBDF::date]);
    return note[DBDF::contact] == name || note[DBDF::more_reference] == name
        || (!note.blank(DBDF::open_item)
            && note[DBDF::open_item] == database::item_reference(invoice[DBDF::date], reference_of(invoice)));
}

// A document that is unconfirmed, is itself a credit note or stays out of the ledger has nothing
// to take back, whatever a note says of it.
bool can_be_credited(DocumentHead head)
{
    const DocumentKind kind = kind_of(head);
    return head[DBDF::confirmed] && kind != DocumentKind::credit_note && is_posted_to_the_ledger(kind);
}

std::vector<Document> credited_invoices(DocumentHead note)
{
    std::vector<Document> invoices;
    // A note that names nothing can match nothing, so the scan of the customer's documents is
    // spared.
    if (note.blank(DBDF::contact) && note.blank(DBDF::more_reference) && note.blank(DBDF::open_item))
        return invoices;
    for (const auto& other : scan(DBDF::by_party(note[DBDF::party])))
        if (Document invoice;
            can_be_credited(other) && takes_back(note, other) && read_card(other.id, invoice).ok())
            invoices.push_back(std::move(invoice));
    return invoices;
}

// The first match in the order of the scan. Without one the empty document has number 0, which
// has_lost_its_invoice relies on.
Document credited_invoice(DocumentHead note)
{
    std::vector<Document> invoices = credited_invoices(note);
    return invoices.empty() ? Document() : std::move(invoices.front());
}

// Unconfirmed notes are in the result as well. The number in `except` keeps one note out, so that
// a caller at work on it doesn't meet its stored copy.
std::vector<Document> credit_notes_for(DocumentHead invoice, std::int32_t except)
{
    std::vector<Document> notes;
    if (!can_be_credited(invoice))
        return notes;
    for (const auto& other : scan(DBDF::by_party(invoice[DBDF::party])))
        if (Document note; kind_of(other) == DocumentKind::credit_note
            && other[DBDF::internal_number] != except && takes_back(other, invoice)
            && read_card(other.id, note).ok())
            notes.push_back(std::move(note));
    return notes;
}

// Notes of 600 and 400 credit all of an invoice of 1000. Without notes the answer is no, even for
// an invoice of zero, because something must have been credited.
bool credit_all_of(DocumentHead invoice, const std::vector<Document>& notes)
{
    LireEuro credited;
    for (const Document& note : notes)
        credited = sum(credited, note.head[DBDF::total]);
    return exceeds(credited, {}) && !exceeds(invoice[DBDF::total], credited);
}

// With the invoice its deduction is gone, too: there is nothing to give back.
static bool has_lost_its_invoice(DocumentHead note)
{
    return names_its_invoice(note) && credited_invoice(note).number() == 0;
}

// A delivery note that is no longer to be invoiced but names the invoice that has its goods. The
// deduction is then that invoice's to count.
bool was_taken_over(DocumentHead note)
{
    return !note[DBDF::to_invoice] && (note[DBDF::work_invoice] != 0 || note[DBDF::fetched_invoice] != 0);
}

// ---- All of them

Taxed AdvanceLine::gone() const
{
    // Of 500 deducted, 200 given back and 100 refunded, 400 are gone. Refunds come from credit
    // notes on the advance invoice itself, and so use it up just as deductions do.
    Taxed sum = rest_of(deducted, given_back);
    sum.add(refunded);
    return sum;
}

AdvanceInvoice::AdvanceInvoice(std::int32_t number, std::string_view customer, std::int32_t except)
    : AdvanceInvoice(
        number, customer, [except](DocumentHead other) { return other[DBDF::internal_number] != except; })
{
}

AdvanceInvoice::AdvanceInvoice(std::int32_t number, std::string_view customer, const Chosen& counts)
    : number(number)
{
    if (number == 0)
        return;
    const auto found = find_record(DBDF::by_internal_number(number));
    if (found && read_card(found.id, invoice).ok())
        charged = charged_by(invoice);
    // The lines get the order of the charged ones, and is_overdrawn compares them by index. They
    // must be there before the scan, since count() looks them up.
    for (const rules::VatLine& line : charged.lines)
        lines.push_back({line.vat_code.code, {line.taxable, line.vat}});
    for (const auto& other : scan(DBDF::by_party(customer)))
        if (counts(other))
            count(other);
    // Must follow the scan: the rows get no more than the places, refunds and credit notes of all
    // counted documents have left.
    take_rows(customer, counts);
}

void AdvanceInvoice::count(const Filed<DBDF::Stored>& other)
{
    const DocumentKind kind = kind_of(other);
    const bool is_note = kind == DocumentKind::delivery_note;
    // A delivery note that was invoiced or taken over would count its deduction a second time
    // beside the invoice's. Pro formas, repeated receipts and transfers use up nothing either.
    if (kind == DocumentKind::pro_forma || other[DBDF::repeats_receipt]
        || (is_note && (is_invoiced(other) || was_taken_over(other) || is_transfer(other[DBDF::causal]))))
        return;
    const bool is_credit_note = kind == DocumentKind::credit_note;
    const bool refunds = is_credit_note && can_be_credited(invoice.head) && takes_back(other, invoice.head);
    Document document;
    if ((!refunds && !names_advance(other, number)) || !read_card(other.id, document).ok())
        return;
    // Stands before the check for confirmation on purpose of the result: an unconfirmed note on
    // the advance already lowers what is left, but gives a deduction back only once it is
    // confirmed. So an unfinished note can't free an amount.
    if (refunds)
        refund(document);
    if (is_credit_note && (!other[DBDF::confirmed] || has_lost_its_invoice(other)))
        return;
    deduct(document.head, summary_of(document),
        is_credit_note ? &AdvanceLine::given_back : &AdvanceLine::deducted);
    count_rows(document);
}

void AdvanceInvoice::count_rows(const Document& other)
{
    const DocumentHead head = other.head;
    // With a place still free the head can hold the deduction, and the rows are not looked at. The
    // document must also name this advance in one of its places, or its rows have nothing to do
    // with it.
    if (!is_on_file() || has_free_place(head) || !names_advance(head, number))
        return;
    const bool gives_back = kind_of(head) == DocumentKind::credit_note;
    const auto rows = advances_in_rows(other);
    for (const AdvanceLine& line : lines)
        if (const auto row = rows.find(line.vat_code);
            row != rows.end() && !has_place(head, number, line.vat_code)) {
            const LireEuro taken = exchanged(row->second, money_of(head), money());
            in_rows[line.vat_code] = sum(in_rows[line.vat_code], gives_back ? -taken : taken);
            // Other advances named by the same document may claim the same rows. Only lower
            // numbers are noted, which also ends the recursion in take_rows: each older invoice
            // looks at still older ones.
            for (const auto& slot : DBDF::advance)
                if (const std::int32_t named = head[slot][DBDF::Advance::document]; named < number)
                    beside.insert(named);
        }
}

// They don't say which advance they take off: the oldest one comes first.
void AdvanceInvoice::take_rows(std::string_view customer, const Chosen& counts)
{
    // An older invoice has settled its own rows by the end of its constructor, so its in_rows
    // holds what it really took. Of rows worth 500, an older advance with 300 left takes 300, and
    // 200 remain for this one. It must be built with the same choice of documents.
    for (const std::int32_t named : beside) {
        const AdvanceInvoice older(named, customer, counts);
        for (const auto& [code, taken] : older.in_rows)
            if (const auto rest = in_rows.find(code); rest != in_rows.end())
                rest->second = rest_of(rest->second, exchanged(taken, older.money(), money()));
    }
    for (auto& [code, taken] : in_rows) {
        AdvanceLine& line = line_of(code);
        const LireEuro left = rest_of(line.paid.taxable, line.gone().taxable);
        // Written back into the map, not just into the line, because a younger invoice reads from
        // there what this one took. A row has no VAT of its own to copy, so it is worked out from
        // the rate of the charged line.
        taken = exceeds(taken, left) ? left : rest_of(taken, {});
        line.deducted.add({taken, rules::vat_on(charged.line_of(code)->vat_code.rate, taken)});
    }
}

// A place counts if the document has goods with its VAT code; otherwise it takes off nothing
// there. The member pointer decides whether the amount is deducted or given back.
void AdvanceInvoice::deduct(DocumentHead head, const rules::VatSummary& summary, Taxed AdvanceLine::*as)
{
    using namespace DBDF::Advance;
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;  // its invoice may have the VAT code
    for (const auto& slot : DBDF::advance)
        if (const auto advance = head[slot];
            advance[document] == number && (is_note || summary.line_of(advance[vat_code])))
            (line_of(advance[vat_code]).*as)
                .add(exchanged(
                    Taxed {advance[taxable], advance[vat]}, money_of(head), money_of(invoice.head)));
}

// What the note credits less the advances in its own head, line by line, so that those are not
// refunded along with the rest.
void AdvanceInvoice::refund(const Document& note)
{
    for (const rules::VatLine& line : charged_by(note).lines)
        line_of(line.vat_code.code)
            .refunded.add(
                exchanged(Taxed {line.taxable, line.vat}, money_of(note.head), money_of(invoice.head)));
}

// A code that the invoice didn't charge falls to its first line, so that the amount still uses up
// the advance. Without any charged line a new one is made, with nothing paid. That can move the
// others in memory: a reference from an earlier call may no longer hold.
AdvanceLine& AdvanceInvoice::line_of(std::string_view vat_code)
{
    const auto line = std::ranges::find(lines, vat_code, &AdvanceLine::vat_code);
    if (line != lines.end())
        return *line;
    return charged.lines.empty() ? lines.emplace_back(std::string(vat_code)) : lines.front();
}

// Reports just the lines that differ from `before`, so an overdraft that was there already doesn't
// block an unrelated change. Both objects must be of the same invoice, as lines are compared by
// index.
bool AdvanceInvoice::is_overdrawn(const AdvanceInvoice& before) const
{
    for (std::size_t i = 0; i < charged.lines.size(); ++i)
        if (lines[i] != before.lines[i] && exceeds(lines[i].gone().taxable, lines[i].paid.taxable))
            return true;
    return false;
}

Taxed AdvanceInvoice::rest() const
{
    Taxed rest;
    for (const AdvanceLine& line : lines)
        rest.add(rest_of(line.paid, line.gone()));
    return rest;
}

// What was deducted and wholly given back no longer counts, and a refund of the advance itself is
// no deduction.
bool AdvanceInvoice::is_deducted() const
{
    return std::ranges::any_of(lines,
        [](const AdvanceLine& line) { return exceeds(line.deducted.taxable, line.given_back.taxable); });
}

// Counts a place that the scan hasn't met, in this object alone; nothing is stored.
void AdvanceInvoice::deduct(const Money& money, RecordView<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    line_of(advance[vat_code])
        .deducted.add(exchanged(Taxed {advance[taxable], advance[vat]}, money, money_of(invoice.head)));
}

// In the caller's currency. An unknown code yields the rest of the first line, as line_of does, so
// rest_for checks the code beforehand.
Taxed AdvanceInvoice::left(const Money& money, std::string_view vat_code)
{
    const AdvanceLine& line = line_of(vat_code);
    return exchanged(rest_of(line.paid, line.gone()), money_of(invoice.head), money);
}

std::optional<Record<DBDF::Advance::Stored>> AdvanceInvoice::rest_for(
    const Money& money, RecordView<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    if (!charged.line_of(advance[vat_code]))
        return {};
    const Taxed rest = left(money, advance[vat_code]);
    if (rest.taxable == LireEuro())
        return {};
    // The other fields, such as the invoice's number and date, stay as they came; just the two
    // amounts are replaced.
    return Record<Stored>(advance.bytes()).set(taxable, rest.taxable).set(vat, rest.vat);
}

std::optional<Record<DBDF::Advance::Stored>> advance_given_back(
    DocumentHead invoice, RecordView<DBDF::Advance::Stored> advance, const Money& money)
{
    using namespace DBDF::Advance;
    if (advance[document] == 0 || !can_be_credited(invoice))
        return {};
    // Looks for a confirmed note on this invoice that gives back an amount of this very advance.
    // Without one the result is empty.
    const auto gives_back = [&](DocumentHead note) {
        return kind_of(note) == DocumentKind::credit_note && note[DBDF::confirmed]
            && takes_back(note, invoice) && std::ranges::any_of(DBDF::advance, [&](const auto& slot) {
                   return note[slot][document] == advance[document] && !note[slot].blank(taxable);
               });
    };
    for (const auto& note : scan(DBDF::by_party(invoice[DBDF::party]))) {
        if (!gives_back(note))
            continue;
        // One such note is enough, since AdvanceInvoice counts all the others by itself. If the
        // invoice took 400 of an advance of 1000 and all of it came back, 1000 may be free, but
        // the result is held to the 400. If other documents have used it up meanwhile, there is
        // none.
        auto free = AdvanceInvoice(advance[document], invoice[DBDF::party], 0).rest_for(money, advance);
        const Taxed part = exchanged(Taxed {advance[taxable], advance[vat]}, money_of(invoice), money);
        if (free && exceeds((*free)[taxable], part.taxable))
            free->set(taxable, part.taxable).set(vat, part.vat);
        return free;
    }
    return {};
}

static LireEuro lesser(const LireEuro& one, const LireEuro& other)
{
    return exceeds(one, other) ? other : one;
}

namespace {

// That an invoice has taken off, in its currency.
struct Deposit {
    Record<DBDF::Stored> invoice;
    LireEuro owed;  // for the goods that the customer keeps, which are paid with it first
    // What credit notes have released and no later invoice has taken yet.
    LireEuro free {};

    // A deposit is released as far as the goods still kept no longer need it. With a total of 1000
    // and a deposit of 300, a note of 800 leaves 200 owed and frees 100; a further note of 200
    // frees the other 200.
    void credit(DocumentHead note)
    {
        const LireEuro paid = invoice[DBDF::down_payment], before = lesser(paid, owed);
        owed = rest_of(owed, exchanged(note[DBDF::total], money_of(note), money_of(invoice)));
        free = sum(free, rest_of(before, lesser(paid, owed)));
    }
};

}

// By another invoice: a free one of that amount, or else the first ones.
static void take_deposit(std::vector<Deposit>& deposits, DocumentHead by)
{
    // With 100 and 300 free, an invoice for 300 takes the second deposit whole; one for 350 takes
    // the 100 and then 250. The lambda sees `rest` by reference, so each deposit is measured
    // against what remains. Anything beyond the free deposits is dropped.
    LireEuro rest = by[DBDF::down_payment];
    const Money money = money_of(by);
    const auto in_its_money
        = [&](const Deposit& deposit) { return exchanged(rest, money, money_of(deposit.invoice)); };
    const auto is_same = [&](const Deposit& deposit) { return deposit.free == in_its_money(deposit); };
    if (const auto same = std::ranges::find_if(deposits, is_same); same != deposits.end()) {
        same->free = {};
        return;
    }
    for (Deposit& deposit : deposits) {
        const LireEuro part = lesser(deposit.free, in_its_money(deposit));
        deposit.free = sum(deposit.free, -part);
        rest = rest_of(rest, exchanged(part, money_of(deposit.invoice), money));
    }
}

LireEuro deposit_given_back(DocumentHead invoice, const Money& money)
{
    if (invoice.blank(DBDF::down_payment) || !can_be_credited(invoice))
        return {};
    // The order of the scan matters: a note frees deposits of invoices met before it, and an
    // invoice takes from earlier deposits before its own joins the list, so it can't take from
    // itself.
    std::vector<Deposit> deposits;
    for (const auto& other : scan(DBDF::by_party(invoice[DBDF::party]))) {  // as they were made
        const DocumentKind kind = kind_of(other);
        if (kind == DocumentKind::credit_note && other[DBDF::confirmed]) {
            for (Deposit& deposit : deposits)
                if (takes_back(other, deposit.invoice))
                    deposit.credit(other);
        } else if (kind != DocumentKind::credit_note && is_posted_to_the_ledger(kind)
            && !other.blank(DBDF::down_payment)) {
            // With the flag for payments by orders the down payment comes from there, and uses up
            // no freed deposit.
            if (!(other[DBDF::typed_terms] & by_orders::payments))
                take_deposit(deposits, other);
            deposits.push_back({other, other[DBDF::total]});
        }
    }
    for (const Deposit& deposit : deposits)
        if (reference_of(deposit.invoice) == reference_of(invoice)
            && deposit.invoice[DBDF::date] == invoice[DBDF::date])
            return exchanged(deposit.free, money_of(invoice), money);
    return {};
}

static std::int32_t take_rest_beside(
    const Deducting& by, RecordView<DBDF::Advance::Stored> other, RecordRef<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    // The document's own stored deductions are left out, or they would lower what it may take
    // again.
    AdvanceInvoice invoice(advance[document], by.customer, by.document);
    std::vector<std::string> codes;
    bool is_used_up = invoice.is_on_file();
    // The code that the other place already has for this invoice is passed over. If that leaves no
    // code at all, an invoice on file counts as used up.
    for (const AdvanceLine& line : invoice.all_lines())
        if (other[document] != advance[document] || other[vat_code] != line.vat_code) {
            codes.push_back(line.vat_code);
            is_used_up &= !exceeds(line.paid.taxable, line.gone().taxable);
        }
    // Codes that the document's goods have are tried first; within both groups the invoice's order
    // stays.
    std::ranges::stable_partition(
        codes, [&](const std::string& code) { return by.goods.line_of(code) != nullptr; });
    for (const std::string& code : codes) {
        Record<Stored> with_code(advance.bytes());
        if (const auto rest = invoice.rest_for(by.money, with_code.set(vat_code, code))) {
            advance.assign(*rest);
            return 0;
        }
    }
    return is_used_up ? refusal::advance_used_up : 0;
}

// What the same invoice has left with another VAT code, if it has.
static void take_other_code(
    const Deducting& by, RecordView<DBDF::Advance::Stored> one, RecordRef<DBDF::Advance::Stored> other)
{
    using namespace DBDF::Advance;
    // Tried on a copy, because a zero from take_rest_beside doesn't mean that something was found:
    // the record may be unchanged. A code that differs tells it. With 22 in one place and 10 also
    // left, the other place gets 10; otherwise it is emptied.
    Record<Stored> rest(one.bytes());
    if (one[document] != 0 && take_rest_beside(by, one, rest) == 0 && rest[vat_code] != one[vat_code])
        other.assign(rest);
    else
        other.clear();
}

// Compares addresses, not contents: the advance must be a view of the place itself. A copy of the
// first place would pass for the second.
static bool is_first(const Deducting& by, RecordView<DBDF::Advance::Stored> advance)
{
    return advance.bytes().data() == by.places[0].bytes().data();
}

std::int32_t take_rest(
    const Deducting& by, RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before)
{
    using namespace DBDF::Advance;
    const auto& other = by.places[is_first(by, advance) ? 1 : 0];
    if (const std::int32_t refusal = advance[document] != 0 ? take_rest_beside(by, other, advance) : 0)
        return refusal;
    // A place with a number or an amount but no document isn't free: what was typed there is kept.
    const bool is_free = other.blank(document) && other.blank(number) && other.blank(taxable);
    // The other place still names the invoice that this one had before, so it was filled along
    // with it and has to follow the change, or two advances would be mixed. Emptying the first
    // place empties it as well.
    const bool came_with_former = other[number] == before[number] && other[suffix] == before[suffix]
        && other[date] == before[date] && !other.blank(document);
    if (is_first(by, advance) && (is_free || came_with_former))
        take_other_code(by, advance, other);
    return 0;
}

static void take_rest_with_code(const Deducting& by, RecordRef<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    AdvanceInvoice invoice(advance[document], by.customer, by.document);
    const auto rest = invoice.rest_for(by.money, advance);
    if (!rest)
        return;
    const auto lines = invoice.all_lines();
    // An amount equal to what is left with one of the codes is taken for a proposal and follows
    // the new code. With 500 left at the old code and 200 at the new one, 500 becomes 200; a typed
    // 150 stays, and a typed 300 is cut to 200.
    const bool was_proposed = std::ranges::any_of(lines, [&](const AdvanceLine& line) {
        return invoice.left(by.money, line.vat_code).taxable == advance[taxable];
    });
    if (was_proposed || exceeds(advance[taxable], (*rest)[taxable]))
        advance.assign(*rest);
}

void follow_code(const Deducting& by, RecordRef<DBDF::Advance::Stored> advance)
{
    using namespace DBDF::Advance;
    take_rest_with_code(by, advance);
    const auto& other = by.places[is_first(by, advance) ? 1 : 0];
    // Both places would now take the same rest twice, so the other one moves to a different code
    // or is emptied.
    if (advance[document] != 0 && other[document] == advance[document]
        && other[vat_code] == advance[vat_code])
        take_other_code(by, advance, other);
}

// ---- What it still has to take off

std::string advances_without_place(const Document& document, const AdvanceInvoice::Chosen& others)
{
    // `others` must leave this document out: its own rows are taken off further down, and would
    // otherwise count twice.
    const DocumentHead head = document.head;
    if (has_free_place(head))
        return {};
    // The deductions are worked out on a copy of the head, which keeps the document as it is.
    Record<DBDF::Stored> copy(head.bytes());
    const rules::VatSummary goods = less_advances({document_fields.head, copy.bytes()}, summary_of(document));
    // A set, because both places can name the same invoice, whose rest is to be counted once.
    std::set<std::int32_t> invoices;
    for (const auto& slot : DBDF::advance)
        invoices.insert(head[slot][DBDF::Advance::document]);
    std::map<std::string, LireEuro> left;
    for (const std::int32_t number : invoices) {
        AdvanceInvoice invoice(number, head[DBDF::party], others);
        for (const AdvanceLine& line : invoice.all_lines())
            if (goods.line_of(line.vat_code) && !has_place(head, number, line.vat_code))
                left[line.vat_code]
                    = sum(left[line.vat_code], invoice.left(money_of(head), line.vat_code).taxable);
    }
    const auto taken = advances_in_rows(document);
    std::string words;
    for (auto& [code, amount] : left) {
        if (const auto in_rows = taken.find(code); in_rows != taken.end())
            amount = rest_of(amount, in_rows->second);
        // No more than the goods with that code can bear. With 500 left, 200 already in rows and
        // goods of 250, the 300 that remain become 250.
        if (const LireEuro bears = rest_of(goods.line_of(code)->taxable, {}); exceeds(amount, bears))
            amount = bears;
        if (exceeds(amount, rules::in_both(1)))  // cents are left by rounding
            add_to_list(words, row_in_words(head, amount, code), " · ");
    }
    return words;
}

std::string advances_without_place(const Document& document)
{
    return advances_without_place(
        document, [&](DocumentHead other) { return other[DBDF::internal_number] != document.number(); });
}

// Begins with the invoice's name even if nothing is left of it. Unlike advances_without_place it
// lists each rest above zero, and doesn't look at the document's own rows or at how much the goods
// can bear.
std::string rest_in_words(const Document& document, const rules::VatSummary& goods, DocumentHead advance)
{
    const DocumentHead head = document.head;
    AdvanceInvoice invoice(advance[DBDF::internal_number], head[DBDF::party], document.number());
    std::string words = invoice_in_words(reference_of(advance), advance[DBDF::date]);
    for (const AdvanceLine& line : invoice.all_lines())
        if (const LireEuro left = invoice.left(money_of(head), line.vat_code).taxable;
            goods.line_of(line.vat_code) && exceeds(left, {}))
            add_to_list(words, row_in_words(head, left, line.vat_code));
    return words;
}

}
