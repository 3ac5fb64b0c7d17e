/*
 * Prints a list of sales documents and, where asked, deletes those that it has printed. The panel
 * keeps the options consistent; run() then has the deletion agreed, prints, and gathers in one
 * Listed what is left to do. The courier's file and the questions about commissions, Intrastat and
 * advances come between printing and deleting, so a refusal there leaves every document on file.
 * Each deletion has its own lock and transaction, and compares the document with the fingerprint
 * taken while it was listed. What can't go is told at the end, grouped by reason.
 */
#include "norvo/sales/document_listing.h"

#include "common/batches.h"
#include "database/records.h"
#include "database/transaction.h"
#include "layouts/LIDF.h"
#include "norvo/accounting/prints/document_currency.h"
#include "norvo/accounting/vat_cards/intrastat.h"
#include "norvo/prints/job.h"
#include "norvo/prints/report.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/held_document.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/fingerprint.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/records.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/trade_rows.h"
#include "norvo/trade/year_question.h"
#include "records/TBVA.h"
#include "rules/due_dates.h"

#include <map>
#include <set>

namespace norvo {

namespace {

namespace page = layouts::LIDF;
using Options = ::LIDF::Options;
using ::LIDF::Detail;
using ::LIDF::Kind;
using ::LIDF::Notes;
using ::LIDF::Order;
using Pages = Report<page::Stored>;

bool is_note(DocumentHead head)
{
    return kind_of(head) == rules::DocumentKind::delivery_note;
}

bool takes_notes(const Options& wanted)
{
    return wanted.kind == Kind::notes || wanted.kind == Kind::all;
}

bool purges_closed(const Options& wanted)
{
    // The box may still be ticked after the kind has changed, so it counts only while all kinds
    // are listed.
    return wanted.purges_closed && wanted.kind == Kind::all;
}

KeyValue<DBDF::Stored> first_key(const Options& wanted)
{
    // The chosen order decides the index, and its range only where the scan starts. Nothing here
    // ends it at the upper limit: is_wanted passes over what lies outside.
    switch (wanted.order) {
    case Order::number:
        return DBDF::by_number(wanted.numbers.from);
    case Order::date:
        return DBDF::by_date(wanted.period.from);
    case Order::customer:
        return DBDF::by_party(wanted.customers.from);
    default:
        return DBDF::by_internal_number(wanted.internal_numbers.from);
    }
}

bool is_wanted_note(const Options& wanted, DocumentHead note)
{
    // The comparison serves both remaining choices: to_invoice takes the notes with the flag,
    // others those without it. Notes that have an invoice number drop out of either unless
    // with_invoiced is set.
    return (wanted.notes == Notes::all || note[DBDF::to_invoice] == (wanted.notes == Notes::to_invoice))
        && (wanted.with_invoiced || note[DBDF::invoice_number] == 0);
}

bool is_of_worked_year(DocumentHead head)
{
    return head[DBDF::previous_year] == zrt_udp.previous_year;
}

// Without dates the list is of the year that the session works on.
bool is_wanted(const Options& wanted, DocumentHead head)
{
    // A suffix counts only together with one kind; one left over from an earlier choice is ignored
    // when all are listed.
    const bool of_kind = wanted.kind == Kind::all
        || (head[DBDF::kind] == static_cast<int>(wanted.kind)
            && (wanted.suffix.empty() || head[DBDF::suffix] == wanted.suffix));
    return of_kind && (!wanted.period.is_open() || is_of_worked_year(head))
        && wanted.numbers.holds(head[DBDF::number])
        && wanted.internal_numbers.holds(head[DBDF::internal_number]) && wanted.period.holds(head[DBDF::date])
        && wanted.customers.holds(head[DBDF::party]) && (!is_note(head) || is_wanted_note(wanted, head))
        && passes_conditions(wanted.conditions, head);
}

bool is_to_purge(const Options& wanted, DocumentHead head)
{
    // Whatever else is chosen, a document that isn't confirmed or is of another year stays.
    if (!head[DBDF::confirmed] || !is_of_worked_year(head))
        return false;
    // With purges_closed, a note whose invoice_number is 0 stays and one with invoice_number 15
    // goes. With purges_notes, a note goes if it isn't to be invoiced, whatever its invoice
    // number. Documents that aren't notes go only by purges_closed.
    return (wanted.purges_notes && is_note(head) && !head[DBDF::to_invoice])
        || (purges_closed(wanted) && (!is_note(head) || head[DBDF::invoice_number] != 0));
}

std::string selection_in_words(const Options& wanted)
{
    // Day 0 stands for no limit and gives no words.
    const auto limit
        = [](Code text, DayNumber day) { return day ? MGetString(text, {day_in_words(day)}) : ""; };
    // The list of names has no entry for all kinds and counts from 0, so kind 1 takes entry 0.
    return joined_words(
        {wanted.kind == Kind::all ? MGetString(text_id::LDtu)
                                  : common_list(id("ltdp")).at(static_cast<std::size_t>(wanted.kind) - 1),
            limit(text_id::LDda, wanted.period.from), limit(text_id::LDal, wanted.period.to)},
        " ");
}

std::string name_of(DocumentHead head)
{
    return head[DBDF::type] + " " + reference_in_words(head);
}

Band<page::Stored> line_of(Pages& pages, Pages::Name name, DocumentHead head)
{
    return pages.band(name)
        .fill(head)
        .set(page::document, name_of(head))
        .set(page::amount, head[DBDF::total]);
}

void show_cards_of(Pages& pages, DocumentHead head)
{
    pages.show_card(head);
    pages.show_card(DBCF::by_code(head[DBDF::party]));
    pages.show_card(TBVA::by_code(head[DBDF::currency]));
}

// The list walks over heads alone, so the whole document is read again here for its rows and
// totals.
void print_with_rows(Pages& pages, std::int32_t internal_number, bool with_transport)
{
    Document document;
    rules::Totals totals;
    pages.fail(read_card(internal_number, document));
    pages.fail(totals_of(document, totals));
    DocumentTrade trade(document);
    pages.print_heading(line_of(pages, page::HLDF, document.head)
                            .set(page::foreign_currency, foreign_currency(document.head[DBDF::currency])),
        page::HLTR, page::RLDF);
    const std::string carried = chi_trasporta(trade.head);
    const auto expenses = expenses_of(trade.head).total();
    // Any one of the three is enough: without a carrier and with 0 parcels, expenses of 5 still
    // print the line.
    const bool has_transport
        = !carried.empty() || document.head[DBDF::parcels] != 0 || expenses != rules::LireEuro();
    if (with_transport && has_transport) {
        pages.print(line_of(pages, page::HLTR, document.head)
                        .set(page::carried, carried)
                        .set(page::expenses, expenses));
    }
    // One index reads both document.rows and the trade made from them, so the two must keep the
    // same order.
    for (std::size_t i = 0; i < trade.row_count(); ++i) {
        pages.show_card(document.rows[i]);
        pages.show_card(DBMG::by_code(document.rows[i][DBRI::article]));
        auto row = pages.band(page::RLDF).fill(document.rows[i]);
        // A row that isn't an article keeps its other fields, but its RICA is blanked. The amount
        // of each row is the net one worked out by getLorScoNet.
        if (!is_article(trade.row(i)))
            row.set(page::RICA, "");
        pages.print(row.set(page::amount, getLorScoNet(trade.head, trade.row(i)).net));
    }
    // Advances are taken off the summary first, so the VAT lines show what remains after them.
    // Each line is kept together with the closing band.
    for (const rules::VatLine& line : less_advances(trade.head, totals.summary).lines) {
        pages.keep_together(page::RIVA, page::FLDF);
        pages.print(pages.band(page::RIVA)
                        .set(page::RICI, line.vat_code.code)
                        .set(page::base, line.taxable)
                        .set(page::tax, line.vat));
    }
    pages.print(line_of(pages, page::FLDF, document.head));
}

// In the company's currency: the lines are summed.
Band<page::Stored> totals_line_of(Pages& pages, DocumentHead head)
{
    // Each document has its own exchange rate. The converted total replaces the amount that
    // line_of has set in the document's currency; otherwise the sum at the end would mix
    // currencies.
    const rules::ExchangeRates exchange = exchange_of(head);
    return line_of(pages, page::FLD2, head)
        .set(page::base, do_changeval(exchange, head[DBDF::taxable]))
        .set(page::tax, do_changeval(exchange, head[DBDF::vat]))
        .set(page::amount, do_changeval(exchange, head[DBDF::total]));
}

// Null until install_courier_file is called; run() then goes on without writing a file.
CourierFile write_for_courier = nullptr;

// What is remembered of a document between printing and deleting: its number to find it, its name
// for messages, its content to notice changes, and its turn for the order of deletion.
struct ListedDocument {
    std::int32_t internal_number;
    std::string name;
    Fingerprint content;
    int turn;
};

// An advance goes before the documents that have deducted it, an invoice before the note that has credited
// it.
int turn_of(DocumentHead head)
{
    // The bool becomes 0 or 1: documents without advances come first, those that deduct some next,
    // credit notes last.
    return kind_of(head) == rules::DocumentKind::credit_note ? 2 : has_advances(head);
}

// What is left to do with the documents of a whole list.
struct Listed {
    std::vector<ListedDocument> done_with;  // to delete
    std::vector<Record<DBDF::Stored>> for_courier;
    std::map<std::string, std::set<std::int32_t>> of_goods_here;  // among those to delete, by customer
    std::map<std::int32_t, std::int32_t> fetched_by;              // notes of these, with their invoices
    std::vector<std::string> free_advances;

    // His invoices and the notes that bring their goods tell together what is left.
    std::set<std::int32_t> to_keep() const
    {
        std::set<std::int32_t> documents, all;
        for (const ListedDocument& document : done_with)
            all.insert(document.internal_number);
        // Customers are judged as a whole: if something is left, all of his documents in this
        // group stay.
        for (const auto& [party, his] : of_goods_here)
            if (tell_what_is_left(party, his))
                documents.insert(his.begin(), his.end());
        // A note listed as fetched by invoice 30 stays if 30 is on file but not among those to
        // delete. If 30 is to be deleted too, or is gone already, this loop doesn't hold the note
        // back.
        for (const auto& [note, invoice] : fetched_by)
            if (!all.contains(invoice) && has_record(DBDF::by_internal_number(invoice)))
                documents.insert(note);
        return documents;
    }
};

// No order names it, so it comes off the customer's next goods only as long as it is on file.
bool is_free_advance(const Document& invoice)
{
    if (!is_advance(invoice))
        return false;
    // Tries out the customer's next document: a copy of the invoice dated today, with number 0 so
    // that it isn't taken for the invoice itself. If the invoice is among the advances free for
    // that copy, it is still to be deducted.
    Document next = invoice;
    next.head.set(DBDF::internal_number, 0).set(DBDF::date, today());
    return std::ranges::any_of(free_advances_for(next, summary_of(invoice)),
        [&](const auto& advance) { return advance[DBDF::internal_number] == invoice.number(); });
}

// True when the list is whole.
bool list_doc_fisc(const Options& wanted, Listed& listed)
{
    Pages pages(page::layout, {.steps = get_num_in_file(DBDF::code)});
    if (!pages)
        return false;
    const bool only_totals = wanted.detail == Detail::totals;
    pages.use_header(only_totals ? page::HDV3 : page::HDV1);
    pages.set_selection(
        Selection()
            .add(selection_in_words(wanted))
            .add("Numero", wanted.numbers)
            .add("Numero interno", wanted.internal_numbers)
            .add("Clienti", wanted.customers)
            .add("Suffisso " + wanted.suffix, wanted.kind != Kind::all && !wanted.suffix.empty())
            .add(wanted.notes == Notes::to_invoice ? "DdT da fatturare" : "DdT da non fatturare",
                takes_notes(wanted) && wanted.notes != Notes::all)
            .add("Senza i DdT già fatturati",
                takes_notes(wanted) && wanted.notes != Notes::others && !wanted.with_invoiced)
            .add(wanted.conditions));
    // Lives outside the loop because it adds up the lines of all the documents.
    auto total = pages.band(page::FLD3);
    auto heads = scan_from(first_key(wanted));
    for (const auto& head : pages.walk(heads)) {
        if (!is_wanted(wanted, head))
            continue;
        // Nothing is deleted yet. Marking comes after is_wanted, so only what is listed can go.
        if (is_to_purge(wanted, head)) {
            const std::int32_t number = head[DBDF::internal_number], invoice = head[DBDF::fetched_invoice];
            Document document;
            // The fingerprint is of the whole document, rows included, so the head from the scan
            // isn't enough.
            pages.fail(read_card(number, document));
            listed.done_with.push_back(
                {document.number(), name_of(head), Fingerprint(document), turn_of(head)});
            // Two sorts of document are weighed per customer: those that leave goods here and the
            // notes that an invoice has fetched. A fetched_invoice of 0 means that there is none.
            if (leaves_goods_here(head) || invoice != 0)
                listed.of_goods_here[head[DBDF::party]].insert(number);
            if (invoice != 0)
                listed.fetched_by[number] = invoice;
            if (is_free_advance(document))
                listed.free_advances.push_back(name_of(head));
        }
        show_cards_of(pages, head);
        if (only_totals) {
            const auto line = totals_line_of(pages, head);
            pages.print(line);
            total.add_up(line, page::base, page::tax, page::amount);
        } else {
            print_with_rows(pages, head[DBDF::internal_number], wanted.detail == Detail::transport);
        }
        // The courier gets the heads of all listed documents, whether or not they are to be
        // deleted.
        if (wanted.courier)
            listed.for_courier.push_back(head);
    }
    if (only_totals && pages.has_printed())
        pages.print(total);
    return pages.finish();
}

// It would come off the customer's next document again.
bool deducts_advance_on_file(DocumentHead head)
{
    // The advance is read twice, once with number 0 and once with this document's own number. A
    // difference means that this document counts in what the advance has left. An advance that is
    // no longer on file doesn't matter, which is why run() deletes advances first.
    return std::ranges::any_of(DBDF::advance, [&](const auto& slot) {
        const std::int32_t invoice = head[slot][DBDF::Advance::document];
        const std::string party = head[DBDF::party];
        return invoice != 0 && has_record(DBDF::by_internal_number(invoice))
            && AdvanceInvoice(invoice, party, 0)
            != AdvanceInvoice(invoice, party, head[DBDF::internal_number]);
    });
}

// What a customer has paid on a pro forma stands there alone until a document of its orders takes it off, or
// they name it themselves.
bool has_untaken_deposit(const Document& document)
{
    if (kind_of(document.head) != rules::DocumentKind::pro_forma || document.head.blank(DBDF::down_payment)
        || proposed_to(document) & by_orders::payments)
        return false;
    // Only orders that aren't fully delivered can still take the deposit; if there are none, it
    // holds nothing back.
    bool is_awaited = false;
    rules::LireEuro named;
    for (const std::int32_t number : orders_of(document))
        if (const auto order = find_record(DBOR::by_internal_number(number));
            order && !order[DBOR::fully_evaded]) {
            is_awaited = true;
            // Each order is asked as if the pro forma had no payments, which gives what the orders
            // would name without it.
            named = sum(named, left_for(head_without_payments(document), order)[DBOR::down_payment]);
        }
    if (!is_awaited)
        return false;
    // Works on a copy, so the caller's document keeps its payments. With 300 paid and 100 taken,
    // 200 is left: orders that name 150 don't cover it and the pro forma stays, while with 250 it
    // may go.
    Document rest = document;
    leave_taken_payments(rest);
    return exceeds(rest.head[DBDF::down_payment], named);
}

// Only what stands on the paper. `corrected`: the orders that keep less of what was paid for them.
Result purge(const ListedDocument& listed, std::set<std::int32_t>& corrected)
{
    // Declared before the transaction, so it is released after it, when the function returns.
    RecordLock lock;
    Document document;
    if (const Result held = hold_document(listed.internal_number, lock, document); !held.ok())
        return held;
    // Somebody may have changed the document while the list was printed or the questions were
    // open. The paper would then not show what is deleted.
    if (Fingerprint(document) != listed.content)
        return refusal::changed_since_print;
    if (deducts_advance_on_file(document.head))
        return refusal::advance_on_file;
    if (has_untaken_deposit(document))
        return refusal::deposit_untaken;
    Transaction transaction;
    // Customers and orders must be read before the deletion, while the document still counts in
    // what the orders have left.
    const std::set<std::string> customers = customers_it_counts_for(document);
    const auto orders = open_orders_with_left(customers);
    Result result = purge_document(listed.internal_number);
    std::set<std::int32_t> changed;
    // Deletion and corrected orders belong to one transaction: commit is reached only if both have
    // succeeded.
    if (result.ok() && !orders.empty())
        result = keep_left(orders, customers, changed);
    if (result.ok())
        result = transaction.commit();
    // Filled only after the commit, so that run() names no order whose correction wasn't kept.
    if (result.ok())
        corrected.merge(changed);
    return result;
}

bool may_purge(const Options& wanted)
{
    const bool notes = wanted.purges_notes && takes_notes(wanted);
    const auto asks = [](Code text) { return work_is_agreed(MGetString(text), "&Stampa ed elimina"); };
    if (!notes && !purges_closed(wanted))
        return true;
    // Permission is looked up before any question. One refusal makes run() stop before printing,
    // so there is no list either.
    return permitted_from_id(DBDF::code, right::remove) && (!notes || asks(text_id::LDe1))
        && (!purges_closed(wanted) || asks(text_id::LDe2));
}

// Whoever pays agents would never know what he owes them.
bool goes_on_without_commissions(const std::vector<ListedDocument>& listed)
{
    std::vector<std::int32_t> numbers;
    for (const ListedDocument& document : listed)
        numbers.push_back(document.internal_number);
    // One question covers the whole list, and none is asked if nothing waits.
    const auto waiting = documents_awaiting_commissions(numbers);
    return waiting.empty() || agreed(MGetString(text_id::LDpv, {first_lines(waiting)}), "&Elimina");
}

// The customer would pay once more what he has paid in advance.
bool goes_on_without_advances(const std::vector<std::string>& free)
{
    return free.empty() || agreed(MGetString(text_id::LDac, {first_lines(free)}), "&Elimina");
}

// Heads are read again from the archive; a document that has vanished since the listing is passed
// over.
bool goes_on_without_intrastat(const std::vector<ListedDocument>& listed)
{
    std::vector<std::string> waiting;
    for (const ListedDocument& document : listed)
        if (const auto head = find_record(DBDF::by_internal_number(document.internal_number));
            head && awaits_intrastat(head))
            waiting.push_back(name_of(head));
    return may_stay_undeclared(waiting);
}

}

// Delivery notes wait for their invoice a month or two: who has none that young sees all documents.
void DocumentListingPanel::start()
{
    constexpr int young = 62;  // days
    // Starts 62 days back: with a proposed day of 5000, at day 4938. The first document that suits
    // the options as they stand is enough to leave them alone.
    for (const auto& head : scan_from(DBDF::by_date(static_cast<DayNumber>(rules::proposed_day() - young)))) {
        if (is_wanted(options, head))
            return;
    }
    options.kind = Kind::all;
    options.notes = Notes::all;
}

void DocumentListingPanel::rules()
{
    enable(options.suffix, options.kind != Kind::all);
    const bool may_delete = get_permission(DBDF::code, right::remove) != 0;
    const bool all_closed = purges_closed(options);  // only what is listed is deleted
    // Closed documents include invoiced notes, so these must be listed as well. The box stays
    // ticked when the deletion is unticked again, but can then be changed.
    options.with_invoiced = options.with_invoiced || all_closed;
    enable(options.notes, takes_notes(options));
    enable(options.with_invoiced, takes_notes(options) && !all_closed);
    enable(options.purges_notes, may_delete && takes_notes(options));
    enable(options.purges_closed, may_delete && options.kind == Kind::all);
}

// Only documents of the year that the session works on are deleted.
Refusal DocumentListingPanel::check()
{
    // Repeats the tests of the kind, because a disabled box may still be ticked.
    const bool purges = purges_closed(options) || (options.purges_notes && takes_notes(options));
    return purges ? check_period_in_year(options.period) : Refusal();
}

void install_courier_file(CourierFile write)
{
    write_for_courier = write;
}

Result DocumentListingPanel::run(const Options& wanted)
{
    Listed listed;
    // The order matters: agreement to delete comes before printing, and a list that isn't whole
    // ends everything here.
    if (!may_purge(wanted) || !list_doc_fisc(wanted, listed))
        return database::code::cancelled;
    // The file comes before any deletion, so if it can't be written all documents are still there.
    if (!listed.for_courier.empty() && write_for_courier && !write_for_courier(listed.for_courier).ok())
        return database::code::cancelled;
    if (!goes_on_without_commissions(listed.done_with) || !goes_on_without_intrastat(listed.done_with)
        || !goes_on_without_advances(listed.free_advances))
        return database::code::cancelled;
    // Turn first, then internal number. Advance 40 with turn 0 goes before invoice 35 that deducts
    // it, with turn 1, and credit note 20 comes last, with turn 2.
    std::ranges::sort(listed.done_with, {},
        [](const ListedDocument& document) { return std::pair(document.turn, document.internal_number); });
    int purged = 0;
    std::set<std::int32_t> corrected;
    std::map<std::int32_t, std::vector<std::string>> left;  // by what has kept them
    // Worked out once, before the first deletion, because it looks at documents that must still be
    // on file.
    const std::set<std::int32_t> kept = listed.to_keep();
    {
        PleaseWait wait("Eliminazione dei documenti", static_cast<std::int32_t>(listed.done_with.size()));
        for (const ListedDocument& document : listed.done_with) {
            wait.step();
            // A failure doesn't stop the loop: the document stays, its name is noted under the
            // reason, and the next one is tried.
            const Result deleted = kept.contains(document.internal_number) ? Result(refusal::goods_still_here)
                                                                           : purge(document, corrected);
            if (deleted.ok())
                ++purged;
            else
                left[deleted.code].push_back(document.name);
        }
    }
    // One message for each reason, with the names of all the documents that it has kept.
    for (const auto& [why, names] : left)
        ignore(tell_failure(why, MGetString(text_id::LDno, {first_lines(names)})), "it has been told");
    std::vector<std::string> orders;
    // The orders are read after the commits, so the words give the payments as corrected.
    for (const std::int32_t order : corrected)
        orders.push_back(payments_in_words(find_record(DBOR::by_internal_number(order))));
    // Told even if 0 were deleted, as long as something was due to go. Documents that stayed don't
    // make the run fail.
    if (!listed.done_with.empty())
        say_outcome(MGetString(text_id::LDel, {std::to_string(purged)})
            + (orders.empty() ? "" : " " + MGetString(text_id::LDor, {first_lines(orders)})));
    return 0;
}

}
