/*
 * Groups delivery notes into invoices, writes these, and later finds the way back from an invoice
 * to its notes. In memory, group_notes compares the terms of each note, begins an invoice with the
 * head of the first one and lets take_note add rows and amounts. Then issue_deferred_invoice locks
 * the notes, marks them with the invoice's number and issues the invoice in one transaction. The
 * way back rests on a description row with the reference and date of each note, and on the invoice
 * number in the note's head, so the code that writes these and the code that looks for them must
 * change together. Corrected numbers, exchange rates and movements of goods all follow this tie.
 */
#include "norvo/sales/deferred_invoicing.h"

#include "common/batches.h"
#include "common/documents.h"
#include "common/letters.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/prints/job.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/held_document.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/retail_chain.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/evasion.h"

#include <algorithm>
#include <array>
#include <ranges>
#include <set>

namespace norvo {

// An invoice has those of all its notes.
static constexpr std::array summed_amounts {DBDF::packing, DBDF::transport, DBDF::collection,
    DBDF::other_expenses, DBDF::down_payment, DBDF::cash_on_delivery};

// Terms of payment that aren't found count as not going through a bank.
static bool goes_through_a_bank(DocumentHead head)
{
    const auto terms = payment_of(head[DBDF::payment]);
    return terms && rules::is_collected_by_bank(terms->kind);
}

// ---- Making them

// A public body pays by the order that the invoice names, and the file has room for one.
static std::string order_of_invoice(DocumentHead note, const std::string& office)
{
    // An office code or a traceability is the sign of a public body. For others the order stays
    // empty, so that different orders don't keep their notes apart; name_other_order then writes
    // them into rows.
    const bool is_public = !office.empty() || !note.blank(DBDF::traceability);
    return is_public ? note[DBDF::their_reference] : std::string();
}

// An order's may have been corrected since its note was written.
static std::string reason_of_invoice(const Document& note, DocumentType type)
{
    // The reason is one of the grouping terms too, so notes with different ones don't meet in an
    // invoice.
    const std::string reason = reason_by_orders(note);
    return reason.empty() ? type[TBTD::TDCC] : reason;
}

// Equal for the notes that may share an invoice, which the law allows for those of one month; empty for one
// that stands alone, as for a retail chain, whose file has room for one.
static std::vector<std::string> grouping_terms(Document& note, DocumentType type)
{
    const DocumentHead head = note.head;
    if (!head[DBDF::groups_notes] || is_of_retail_chain(head[DBDF::party])
        || conditions_of(DocumentTrade(note).head).goods != rules::Goods::sold)
        return {};
    // Name, VAT number and office are compared as corrected and not as on the card, so that two
    // buyers who share a card don't share an invoice.
    Record<DBDF::Stored> billed(head.bytes());  // those who buy once may share a card
    take_corrected_party({document_fields.head, billed.bytes()});
    const std::string office = billed[DBDF::office_code];
    const CalendarDate day = calendar_date(head[DBDF::date]);
    // Of the date only year and month count: notes of the 3rd and the 28th of March may meet,
    // while one of the 1st of April begins another invoice.
    std::vector<std::string> terms {std::to_string(day.year), std::to_string(day.month), head[DBDF::party],
        billed[DBDF::name], billed[DBDF::vat_number], head[DBDF::discount], head[DBDF::agent],
        head[DBDF::payment], head[DBDF::currency], reason_of_invoice(note, type), head[DBDF::traceability],
        office, order_of_invoice(head, office)};
    // Only where a bank collects does it matter which one and whether its expenses are charged. In
    // other cases a different bank would split the notes for nothing.
    if (goes_through_a_bank(head))
        terms.insert(terms.end(), {head[DBDF::bank], std::to_string(head[DBDF::charges_expenses])});
    return terms;
}

// Only the head of an invoice's first note brings its further amounts along.
static bool must_come_first(DocumentHead note)
{
    // A note that joins later has only its summed_amounts added by take_note, so amounts in its
    // extra slots would be lost.
    return std::ranges::any_of(
        DBDF::extra, [&](const auto& slot) { return !note[slot].blank(DBDF::Extra::amount); });
}

static void append_description(Document& invoice, const std::string& text)
{
    make_description({document_fields.row, invoice.rows.emplace_back().bytes()}, text);
}

// Each lot gets a row of its own, whose fixed beginning is how is_about_notes knows it again.
static void insert_righe_desc_lotti(Document& invoice, const Lots& lots)
{
    for (const LotEntry& lot : lots)
        append_description(invoice, std::string(lot_row_begins) + lot.code);
}

// Known by having no article and by how the description begins. Rows written with another wording
// would no longer be recognised, and one typed by hand with this beginning counts as well.
bool names_note(RecordView<DBRI::Stored> row)
{
    return rules::is_description(row[DBRI::article])
        && row[DBRI::description].starts_with(MGetString(text_id::HRAG));
}

bool is_about_notes(RecordView<DBRI::Stored> row)
{
    return names_note(row)
        || (rules::is_description(row[DBRI::article]) && row[DBRI::description].starts_with(lot_row_begins));
}

// This text is the tie between an invoice and its note. It is written into the invoice and later
// compared as a whole by lines_naming and notes_named_by, so another wording, reference or form of
// date would cut off the invoices that are stored already.
static std::string line_about(DocumentHead note)
{
    return MGetString(text_id::HRAG) + reference_of(note) + MGetString(text_id::MRAG)
        + date_text(note[DBDF::date], date_form::separators);
}

static bool has_goods(RecordView<DBRI::Stored> row)
{
    return rules::names_article(row.characters(DBRI::article));
}

// What came back with the note comes off the invoice.
static Record<DBRI::Stored> row_of_invoice(DocumentHead note, Record<DBRI::Stored> row)
{
    // Both quantities change sign together: 3 pieces that came back are -3 in the invoice. The
    // comparison in begins_with_goods_of goes through here too, so that it meets the same signs.
    if (is_return(note[DBDF::causal]))
        row.set(DBRI::quantity, -row[DBRI::quantity]).set(DBRI::fiscal_quantity, -row[DBRI::fiscal_quantity]);
    return row;
}

// Walks through the goods of the note and those of the invoice side by side, from the given row
// on. Descriptions are passed over on both sides, because rows for orders and lots may stand
// between the goods. Articles and pieces must agree in the same order; goods that follow in the
// invoice don't matter, and a note without goods agrees with anything.
static bool begins_with_goods_of(const Document& note, auto row, auto end)
{
    return std::ranges::all_of(note.rows, [&](const auto& goods) {
        if (!has_goods(goods))
            return true;
        row = std::find_if(row, end, has_goods);
        if (row == end || (*row)[DBRI::article] != goods[DBRI::article]
            || rules::pieces_of(*row) != rules::pieces_of(row_of_invoice(note.head, goods)))
            return false;
        ++row;
        return true;
    });
}

// Counts the rows that name the note, but only if its goods follow at least one of them: two such
// rows, one of them with the goods below, give 2, and without the goods they give 0. The same text
// over other goods is thus not taken for this note.
std::ptrdiff_t lines_naming(const Document& invoice, const Document& note)
{
    const std::string line = line_about(note.head);
    std::ptrdiff_t lines = 0;
    bool has_its_goods = false;
    for (auto row = invoice.rows.begin(); row != invoice.rows.end(); ++row)
        if (is_about_notes(*row) && (*row)[DBRI::description] == line) {
            ++lines;
            has_its_goods |= begins_with_goods_of(note, row, invoice.rows.end());
        }
    return has_its_goods ? lines : 0;
}

// For a document that isn't an invoice of notes the list stays as it was, without a failure.
// Otherwise it is replaced even if the scan broke off, so the result must be looked at before the
// list is used.
Result notes_of(DocumentHead invoice, std::vector<std::int32_t>& notes)
{
    if (!is_invoice_of_notes(invoice))
        return 0;
    rules::NotesOfInvoice bearing_its_number(invoice);
    auto documents = scan(DBDF::by_party(invoice[DBDF::party]));
    for (const auto& other : documents)
        bearing_its_number.look_at(other);
    notes = bearing_its_number.numbers();
    return documents.result();
}

static bool is_charged_at_rates_of_invoice(DocumentHead sale)
{
    return sale[DBDF::invoice_number] != 0 && rules::is_foreign(sale[DBDF::currency]);
}

// Announces the scan that rates_charged will make for this sale, under the same condition and with
// the same key. A change to one of them has to be made in the other.
void will_find_rates_charged(DocumentHead sale)
{
    if (is_charged_at_rates_of_invoice(sale))
        database::will_scan(DBDF::by_number(sale[DBDF::invoice_number]));
}

// Numbers come again every year: a note means the first invoice since its own date.
rules::LireEuro rates_charged(DocumentHead sale)
{
    // The sale's own rates are the answer if it has no invoice, is not in a foreign currency, or
    // its invoice isn't found.
    rules::LireEuro rates = exchange_of(sale).rates;
    if (!is_charged_at_rates_of_invoice(sale))
        return rates;
    // The earliest date that fits so far, 0 while there is none. For a note of the 20th of March
    // with invoice number 12, an invoice 12 of January is too early, and next year's gives way to
    // the one of the 31st of March.
    DayNumber first = 0;
    for (const auto& other : scan(DBDF::by_number(sale[DBDF::invoice_number])))
        if (is_invoice_of_notes(other) && other[DBDF::suffix] == sale[DBDF::invoice_suffix]
            && other[DBDF::party] == sale[DBDF::party] && other[DBDF::date] >= sale[DBDF::date]
            && (first == 0 || other[DBDF::date] < first)) {
            first = other[DBDF::date];
            rates = exchange_of(other).rates;
        }
    return rates;
}

// Answers 1 if another invoice with the same number, suffix and party bears the note, 0 if none
// does, and otherwise the failure. The number in a note's head can fit invoices of several years,
// so only the line with the goods below it tells whose the note is.
Result is_in_namesake(const Document& invoice, const Document& note)
{
    const DocumentHead head = invoice.head;
    auto documents = scan(DBDF::by_number(head[DBDF::number]));
    for (const auto& other : documents) {
        if (other.id == invoice.number() || !is_invoice_of_notes(other)
            || other[DBDF::suffix] != head[DBDF::suffix] || other[DBDF::party] != head[DBDF::party])
            continue;
        Document namesake;
        if (const Result read = read_card(other.id, namesake); !read.ok())
            return read;
        if (lines_naming(namesake, note) > 0)
            return 1;
    }
    return documents.result();
}

// The number in the line only narrows the scan. Each candidate's line is then made anew and
// compared as a whole, which drops notes of the same number with another suffix or date.
static std::vector<Filed<DBDF::Stored>> notes_named_by(const std::string& line, const std::string& party)
{
    std::vector<Filed<DBDF::Stored>> notes;
    // The line must begin with this text, as names_note makes sure for both callers, or the
    // pointer would be past its end. The conversion stops at the first character that is no digit,
    // so what follows the number does no harm.
    const int number = std::atoi(line.c_str() + MGetString(text_id::HRAG).size());
    for (const auto& note : scan(DBDF::by_number(number)))
        if (kind_of(note) == rules::DocumentKind::delivery_note && note[DBDF::party] == party
            && line_about(note) == line)
            notes.push_back(note);
    return notes;
}

// Keyed by the line, so the notes come in the order of the text and not of the rows. Where two
// notes have the same line, the first one found stays.
std::map<std::string, Filed<DBDF::Stored>> notes_named_in(const Document& document)
{
    std::map<std::string, Filed<DBDF::Stored>> notes;
    for (const auto& row : document.rows | std::views::filter(names_note))
        for (const auto& note : notes_named_by(row[DBRI::description], document.head[DBDF::party]))
            notes.emplace(row[DBRI::description], note);
    return notes;
}

Result destinations_of_notes(DocumentHead document, std::map<std::string, std::string>& by_line)
{
    const bool is_credit_note = kind_of(document) == rules::DocumentKind::credit_note;
    // A credit note has the destinations of the invoice that it takes back, under the lines of
    // that invoice.
    const Document credited = is_credit_note ? credited_invoice(document) : Document();
    const DocumentHead invoice = is_credit_note ? DocumentHead(credited.head) : document;
    if (!is_invoice_of_notes(invoice))
        return 0;
    std::set<std::string> places;
    auto rows = scan(DBRI::by_head(invoice[DBDF::internal_number]));
    for (const auto& row : rows) {
        if (!names_note(row))
            continue;
        const std::string line = row[DBRI::description];
        for (const auto& note : notes_named_by(line, invoice[DBDF::party])) {
            by_line.emplace(line, note[DBDF::destination]);
            places.insert(note[DBDF::destination]);
        }
    }
    // If all notes went to one place, there is nothing to tell apart line by line, and the caller
    // gets an empty map.
    if (places.size() < 2)
        by_line.clear();
    return rows.result();
}

// Searches upwards for the nearest row that names a note, because efd_append_dfrows writes it
// above the goods. With the rows note 5, article A, note 6, article B, index 3 gives B with note
// 6. Without such a row the description stands alone.
std::string row_in_words(const Document& invoice, std::size_t row)
{
    const std::string article = invoice.rows[row][DBRI::description];
    const auto above = invoice.rows | std::views::take(row) | std::views::reverse;
    const auto note = std::ranges::find_if(above, names_note);
    return note == above.end() ? article : article + ", " + (*note)[DBRI::description];
}

// The invoice's head names the order of its first note.
static void name_other_order(Document& invoice, const Document& note)
{
    // An order gets a row only if it differs from the one in the head and the note's own rows
    // don't have the same line, which will be copied anyway.
    const std::string order = note.head[DBDF::their_reference];
    if (order.empty() || order == invoice.head[DBDF::their_reference])
        return;
    const std::string line = line_about_their_order(order);
    if (std::ranges::none_of(note.rows, [&](const auto& row) { return row[DBRI::description] == line; }))
        append_description(invoice, line);
}

// Rows that name the note and its order, its own rows, and after each article with its descriptions the lots.
static Result efd_append_dfrows(Document& invoice, const Document& note)
{
    std::map<std::size_t, Lots> lots;
    // Both settings are needed. Without them the map stays empty, and the loop below finds no lots
    // to write.
    const bool names_lots
        = company_status()[SYST::lots_on_unloads] && company_status()[SYST::deferred_lot_rows] != 0;
    if (const Result read = names_lots ? lots_of(note, lots) : Result(); !read.ok())
        return read;
    append_description(invoice, line_about(note.head));
    name_other_order(invoice, note);
    // Holds the lots of the last article until its descriptions have been copied. For article A
    // with lot 1, a description and article B with lot 2, the invoice gets A, the description, lot
    // 1, B, lot 2.
    Lots pending;
    for (std::size_t i = 0; i < note.rows.size(); ++i) {
        if (!rules::is_description(note.rows[i][DBRI::article]))
            insert_righe_desc_lotti(invoice, std::exchange(pending, lots[i]));
        invoice.rows.push_back(row_of_invoice(note.head, note.rows[i]));
    }
    // No further article follows the last one, so its lots are still pending.
    insert_righe_desc_lotti(invoice, pending);
    return 0;
}

// With the head of its first note, and still without rows and summed amounts.
static Document begin_invoice(const Document& first, DocumentType type, std::int32_t number, DayNumber date)
{
    const DocumentHead note = first.head;
    Document invoice;
    invoice.head.assign(note);
    make_draft(invoice.head);
    if (note[DBDF::party_as_on_card])
        take_corrected_identity(DocumentTrade(invoice).head);
    propose_bank(DocumentTrade(invoice).head);
    // Whatever is the note's own in the copied head gives way to the invoice's. The internal
    // number is 0 because the invoice isn't stored yet, and moved_elsewhere is switched on because
    // the goods left with the notes.
    invoice.head.set(DBDF::internal_number, 0)
        .set(any_card::has_notes, false)
        .set(DBDF::type, type[TBTD::TDCD])
        .set(DBDF::kind, type[TBTD::TDTI])
        .set(DBDF::number, number)
        .set(DBDF::suffix, type[TBTD::TDsu])
        .set(DBDF::date, date)
        .set(DBDF::open_item, "")
        .set(DBDF::reason, reason_of_invoice(first, type))
        .set(DBDF::confirmed)
        .set(DBDF::moved_elsewhere);
    // If the first note brought goods back, its causal would make the whole invoice a return,
    // although row_of_invoice has already turned the quantities. The causal of the type takes its
    // place.
    if (is_return(note[DBDF::causal])) {
        invoice.head.set(DBDF::causal, type[TBTD::TDCM]);
        take_causal(DocumentTrade(invoice).head);
    }
    // The amounts of the first note are added by take_note like those of the others. With 12 for
    // transport in the first and 8 in the second, the invoice would have 32 instead of 20 if they
    // weren't cleared here.
    for (const auto& amount : summed_amounts)
        invoice.head.set(amount, {});
    return invoice;
}

// One invoice has one rate: where its notes have several, that of its own day.
static Result agree_on_rate(TradeHead invoice, DocumentHead note)
{
    if (exchange_of(invoice).rates == exchange_of(note).rates)
        return 0;
    take_currency(invoice);
    // No rate is known for the day of the invoice, so it is refused rather than calculated without
    // one.
    return in_account_currency(exchange_of(invoice).rates).sign() == 0 ? refusal::exchange_rate_missing : 0;
}

// After a refusal it is as it was.
static Result take_note(DeferredInvoice& deferred, const Document& note)
{
    // All steps work on a copy, which takes the place of the invoice only when its totals have
    // come out. This lets group_notes try one invoice after the other without undoing anything.
    Document invoice = deferred.invoice;
    if (const Result agreed = agree_on_rate(DocumentTrade(invoice).head, note.head); !agreed.ok())
        return agreed;
    // Not asked for the first note, as the invoice's head is a copy of its own.
    if (!deferred.notes.empty() && !join_advances(invoice.head, note.head))
        return database::code::cancelled;  // it begins an invoice of its own
    for (const auto& amount : summed_amounts)
        invoice.head.add(amount, note.head[amount]);
    // Comes after the sum above, which has added the collection amounts of the notes, and before
    // the totals, which need the final amount.
    if (const TradeHead head = DocumentTrade(invoice).head; charges_collection(head))
        df_updincasso(head);
    Result result = efd_append_dfrows(invoice, note);
    if (result.ok())
        result = total_document(invoice);
    if (result.ok()) {
        deferred.invoice = std::move(invoice);
        deferred.notes.push_back(note);
    }
    return result;
}

// An invoice is due on the days that were typed on all its notes; what comes back is taken off any.
static bool share_days(const DeferredInvoice& made, const Document& note, const std::vector<DayNumber>& days)
{
    // The first note that isn't a return speaks for the others, since each of them had to have the
    // same days to join. An invoice that has only returns so far takes a note with any days.
    const auto brings_back = [](const Document& one) { return is_return(one.head[DBDF::causal]); };
    const auto sold = std::ranges::find_if_not(made.notes, brings_back);
    return brings_back(note) || sold == made.notes.end() || typed_days(*sold) == days;
}

// An invoice charges one rate for a VAT code, which may have got another one in the course of the month. What
// comes back is taken off any.
static bool share_rates(const Document& invoice, const Document& note)
{
    // Rows without a rate are left out on both sides. The others are compared with the first row
    // of the invoice that has the same VAT code: if that one has 21 and the note has 22, the note
    // needs another invoice. A code that the invoice doesn't have yet is no obstacle.
    const auto has_other_rate = [&](const auto& row) {
        const rules::Dec rate = row[DBRI::vat_rate];
        if (rate.sign() == 0)
            return false;
        const auto first = std::ranges::find_if(invoice.rows, [&](const auto& other) {
            return other[DBRI::vat_rate].sign() != 0 && other[DBRI::vat_code] == row[DBRI::vat_code];
        });
        return first != invoice.rows.end() && (*first)[DBRI::vat_rate] != rate;
    };
    return is_return(note.head[DBDF::causal]) || std::ranges::none_of(note.rows, has_other_rate);
}

// Each note joins the first open invoice with equal terms that takes it, or else begins one.
// Numbers follow the order in which invoices are begun: from 40 on, the third gets 42. The order
// of the notes matters, as a note can only join an invoice that was begun before it.
Result group_notes(std::vector<Document> notes, DocumentType type, std::int32_t first_number, DayNumber date,
    std::vector<DeferredInvoice>& invoices)
{
    std::map<std::vector<std::string>, std::vector<std::size_t>> open;  // invoices that more notes may join
    PleaseWait wait(MGetString(text_id::FDpr), static_cast<std::int32_t>(notes.size()));
    for (Document& note : notes) {
        wait.step();
        const std::vector<std::string> terms = grouping_terms(note, type);
        const std::vector<DayNumber> days = typed_days(note);
        const auto is_worth_more = [&](std::size_t one, std::size_t other) {
            return exceeds(
                invoices[one].invoice.head[DBDF::total], invoices[other].invoice.head[DBDF::total]);
        };
        // The dearest invoice is tried first, and this order stays for the notes that follow.
        if (is_return(note.head[DBDF::causal]))
            std::ranges::sort(open[terms], is_worth_more);  // it comes off one that bears it
        // This doesn't only ask: when take_note succeeds, the note is in the invoice, and any_of
        // stops there. The two comparisons come first because they change nothing and cost less.
        const auto joins = [&](std::size_t i) {
            return share_days(invoices[i], note, days) && share_rates(invoices[i].invoice, note)
                && take_note(invoices[i], note).ok();
        };
        if (!must_come_first(note.head) && std::ranges::any_of(open[terms], joins))
            continue;
        // Invoices without terms aren't filed, so the list under the empty key stays empty, and no
        // other note can join them.
        if (!terms.empty())
            open[terms].push_back(invoices.size());
        const auto number = first_number + static_cast<std::int32_t>(invoices.size());
        invoices.push_back({begin_invoice(note, type, number, date)});
        // A note that is refused even by an invoice of its own ends the whole grouping. The list
        // then holds what was made so far and isn't complete.
        if (const Result taken = take_note(invoices.back(), note); !taken.ok())
            return taken;
    }
    // Prepayments are shared among all invoices at once, so this has to wait until each note has
    // its place. The ordered due dates come afterwards, and only if the sharing succeeded.
    const Result shared = share_prepayments(invoices);
    for (auto& [invoice, notes, has_other_dates] : invoices)
        has_other_dates = shared.ok() && take_ordered_dates(invoice, notes) == OrderedDates::differ;
    return shared;
}

// Takes the invoice by value, because the collection charge is removed and the totals are made
// again before anything is judged. If that fails, the answer is no, so an invoice that can't be
// calculated isn't taken for an empty one.
bool is_of_nothing(Document invoice)
{
    if (charges_collection(DocumentTrade(invoice).head)) {
        invoice.head.set(DBDF::collection, {});  // of nothing
        if (!total_document(invoice).ok())
            return false;
    }
    const DocumentHead head = invoice.head;
    const auto names = [&](const auto& slots, const auto& amount) {
        return std::ranges::any_of(slots, [&](const auto& slot) { return !head[slot].blank(amount); });
    };
    if (!head.blank(DBDF::total) || names(DBDF::advance, DBDF::Advance::taxable)
        || names(DBDF::extra, DBDF::Extra::amount)
        || std::ranges::any_of(summed_amounts, [&](const auto& amount) { return !head.blank(amount); }))
        return false;
    // A total of nothing isn't enough: 100 and -100 under two VAT codes without tax cancel each
    // other out, but each has to be declared. So each line must be nothing by itself.
    rules::Totals totals;
    return totals_of(invoice, totals).ok()
        && std::ranges::all_of(totals.summary.lines, [](const rules::VatLine& line) {
               return line.taxable == rules::LireEuro() && line.vat == rules::LireEuro();
           });
}

// ---- Writing them

Result unlink_mv_from_df(std::int32_t document, const Document* invoice)
{
    // The movement outlives its document: it loses the link and is no longer automatic. Given an
    // invoice, it also gets that invoice's number and date, and by the number movement_left_by
    // finds it again. A document without a movement is no failure.
    auto movement = find_record(DBMV::by_document(document));
    if (!movement)
        return movement.missing() ? Result() : movement.result;
    movement.set(DBMV::sales_document, 0).set(DBMV::automatic, false);
    if (invoice) {
        movement.set(DBMV::invoice_number, reference_of(invoice->head))
            .set(DBMV::invoice_date, invoice->head[DBDF::date]);
    }
    return store_record(movement);
}

// The deletion of a later document gives back the numbers that nobody has any more, but none that is on
// paper.
static Result note_purged(DocumentHead head)
{
    const auto counter = counter_of(head[DBDF::type], head[DBDF::previous_year]);
    // Compared by date first and then by number, so the mark only moves forward. If it stands at
    // the 5th of March and number 12, number 11 of that day changes nothing, while number 3 of the
    // 6th does.
    const std::pair last(head[DBDF::date], head[DBDF::number]);
    if (!counter || last <= std::pair(counter[TBTD::purged_date], counter[TBTD::purged]))
        return counter.missing() ? Result() : counter.result;
    return change_card<TBTD::Stored>(counter.id, [&](auto& type) {
        type.set(TBTD::purged, last.second).set(TBTD::purged_date, last.first);
        return 0;
    });
}

Result purge_document(std::int32_t document)
{
    Transaction transaction;
    // The head is read before the deletion, because note_purged needs its type, date and number.
    // The transaction is committed only if all three steps succeed.
    const auto head = record_by_id<DBDF::Stored>(document);
    Result result = head ? note_purged(head) : head.result;
    if (result.ok())
        result = ZRTKillArchFromRecID(DBDF::code, document);
    if (result.ok())
        result = unlink_mv_from_df(document);
    return result.ok() ? transaction.commit() : result;
}

static Result mark_as_invoiced(std::int32_t note, const Document& invoice)
{
    const Result unlinked = unlink_mv_from_df(note, &invoice);
    return unlinked.ok() ? change_card<DBDF::Stored>(note,
               [&](auto& head) {
                   keep_terms({document_fields.head, head.bytes()});
                   // This flag together with an invoice number is what movement_left_by asks for
                   // before it searches, so the two are set in one change.
                   head.set(DBDF::moved_elsewhere)
                       .set(DBDF::invoice_number, invoice.head[DBDF::number])
                       .set(DBDF::invoice_suffix, invoice.head[DBDF::suffix]);
                   return 0;
               })
                         : unlinked;
}

// What a person has copied of it is younger.
Result movement_left_by(DocumentHead note)
{
    // A note that was invoiced has no link to its movement any more, so this is found by what it
    // contains: date, party, number of the note and number of the invoice. Answers the movement's
    // id, 0 if there is none or the note isn't invoiced, or the failure of the scan.
    if (!note[DBDF::moved_elsewhere] || note[DBDF::invoice_number] == 0)
        return 0;
    // Must give the same text as the reference that unlink_mv_from_df wrote into the movement, or
    // nothing will be found.
    const std::string invoice
        = fill_numdoc_from_fields(note[DBDF::invoice_number], note[DBDF::invoice_suffix]);
    auto movements = scan(DBMV::by_date(note[DBDF::date]));
    // The first one that fits is the answer, so the order of the scan matters. Movements that are
    // still automatic belong to a document and are passed over.
    for (const auto& movement : movements)
        if (!movement[DBMV::automatic] && movement[DBMV::party] == note[DBDF::party]
            && movement[DBMV::note_number] == reference_of(note) && movement[DBMV::invoice_number] == invoice)
            return movement.id;
    return movements.result();
}

// Tries the movement that invoicing left behind first, and the link by document where there is
// none. A failed search is handed on as a record without content, so that callers don't take it
// for a missing movement.
Found<DBMV::Stored> movement_of_goods(DocumentHead document)
{
    const Result left = movement_left_by(document);
    if (left == 0)
        return find_record(DBMV::by_document(document[DBDF::internal_number]));
    if (left > 0)
        return record_by_id<DBMV::Stored>(left.code);
    Found<DBMV::Stored> unread;
    unread.result = left;
    return unread;
}

static Result name_invoice_in_movement(DocumentHead note, DocumentHead invoice)
{
    auto movement = movement_of_goods(note);
    if (!movement)
        return movement.missing() ? Result() : movement.result;
    movement.set(DBMV::invoice_number, reference_of(invoice)).set(DBMV::invoice_date, invoice[DBDF::date]);
    return store_record(movement);
}

// Wants the invoice as it was before the change, because its notes still bear the old number and
// are found by it. Nothing is done if number, suffix and date are all the same.
Result carry_number_into_notes(const Document& before, DocumentHead now)
{
    if (before.head[DBDF::number] == now[DBDF::number] && before.head[DBDF::suffix] == now[DBDF::suffix]
        && before.head[DBDF::date] == now[DBDF::date])
        return 0;
    std::vector<std::int32_t> notes;
    Result result = notes_of(before.head, notes);
    for (std::size_t i = 0; i < notes.size() && result.ok(); ++i) {
        Document note;
        result = read_card(notes[i], note);
        if (result.ok())
            result = is_in_namesake(before, note);
        // With 1, the note is of another invoice that had the same number, and it is left alone
        // while the loop goes on. A failure gets here too and then ends the loop by its condition.
        if (result != 0)
            continue;
        // The note's head in memory still has the old number, by which its movement is found; with
        // the new one the search would find nothing.
        result = name_invoice_in_movement(note.head, now);
        if (result.ok())
            result = change_card<DBDF::Stored>(notes[i], [&](auto& head) {
                head.set(DBDF::invoice_number, now[DBDF::number])
                    .set(DBDF::invoice_suffix, now[DBDF::suffix]);
                return 0;
            });
    }
    return result;
}

// Replaces the stored head and rows by those in memory. The 0 after the comma is the result that
// tells change_card to go on.
static Result put_right(const Document& note)
{
    return change_card<DBDF::Stored, DBRI::Stored>(
        note.number(), [&](Document& stored) { return stored = note, 0; });
}

// A note that was corrected in memory differs from the stored one by that correction. It is
// therefore compared as it was stored, or the correction itself would look like a change made by
// somebody else.
Result hold_note(const Document& note, const NotesByNumber& as_stored, RecordLock& lock)
{
    const auto former = as_stored.find(note.number());
    return hold_unchanged(former == as_stored.end() ? note : former->second, lock);
}

Result issue_deferred_invoice(DeferredInvoice& deferred, TypeLock& numbers, const NotesByNumber& as_stored)
{
    // All notes are locked before anything is written, and the locks last until the function
    // returns, thus beyond the commit. If one can't be held, the invoice isn't begun.
    std::vector<RecordLock> locks(deferred.notes.size());
    for (std::size_t i = 0; i < locks.size(); ++i) {
        if (const Result held = hold_note(deferred.notes[i], as_stored, locks[i]); !held.ok())
            return held;
    }
    Transaction transaction;
    for (const Document& note : deferred.notes) {
        // Corrected notes are written before they are marked. The other way round, the copy from
        // memory would wipe out the invoice number that mark_as_invoiced has just stored.
        if (const Result written = as_stored.contains(note.number()) ? put_right(note) : Result();
            !written.ok())
            return written;
        if (const Result marked = mark_as_invoiced(note.number(), deferred.invoice); !marked.ok())
            return marked;
    }
    // Marks and invoice share one transaction, so a refusal here returns without a commit, and no
    // note is left with the number of an invoice that doesn't exist.
    const Result issued = issue_document(deferred.invoice, numbers);
    return issued.ok() ? transaction.commit() : issued;
}

}
