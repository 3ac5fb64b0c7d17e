/*
 * Links advance invoices to customers' orders and finds advances that a later document could still
 * take off. Whether an invoice is an advance is read from the words, signs and articles of its
 * rows. An order has places for advances: place_for picks one, and name_advance_on_order writes
 * the invoice there and has take_rest fill in what is left. The ask functions put the choice to
 * the user, while name_advance_unasked acts alone where one order clearly fits. free_advances_for
 * starts from the customer's documents and drops what orders, the document's head, earlier
 * deductions or earlier answers rule out.
 */
#include "norvo/sales/advance_of_order.h"

#include "common/advances.h"
#include "database/network/servers.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/goods_by_name.h"
#include "norvo/sales/notes_of_work.h"
#include "norvo/sales/open_orders.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/session.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/returned_goods.h"
#include "rules/evasion.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace norvo {

using AdvancePlace = TypedField<DBOR::Stored, holds::Part<DBOR::Advance::Stored>>;

// The one where somebody has typed the invoice's amount before it had a number, or an empty one.
static const AdvancePlace* place_for(DocumentHead invoice, RecordView<DBOR::Stored> order)
{
    // An amount of zero finds an empty place, any other amount one where just that was typed. The
    // number must be blank in both cases, so an advance that is already named isn't overwritten.
    const auto place_of = [&](const rules::LireEuro& amount) -> const AdvancePlace* {
        const auto place = std::ranges::find_if(DBOR::advance, [&](const AdvancePlace& slot) {
            return order[slot].blank(DBOR::Advance::number)
                && in_account_currency(order[slot][DBOR::Advance::taxable]) == in_account_currency(amount);
        });
        // Points into DBOR::advance itself, not at a copy: is_surely_for tells places apart by
        // their address.
        return place == DBOR::advance.end() ? nullptr : &*place;
    };
    // The typed amount is in the order's currency, so the invoice's is exchanged before they are
    // compared.
    const AdvancePlace* const typed
        = place_of(exchanged(invoice[DBDF::taxable], money_of(invoice), money_of(order)));
    // With 300 typed in the first place and the second one empty, an invoice of 300 gets the first
    // and one of 500 the second. If both hold other amounts the result is null.
    return typed ? typed : place_of({});
}

using Marks = std::initializer_list<std::string_view>;

// Where the first of them stands in what the row says.
static std::size_t place_of_any(RecordView<DBRI::Stored> row, Marks marks)
{
    // Letters become lower case, "%" stays and the rest turns into spaces: "Acconto 30%" is
    // searched as " acconto   % ". A mark with spaces around it therefore matches whole words,
    // also next to punctuation, and one without them matches a stem.
    std::string words = " ";
    for (const char c : std::string(row[DBRI::description]))
        words += std::isalpha(static_cast<unsigned char>(c)) ? static_cast<char>(kt2tolower(c))
            : c == '%'                                       ? c
                                                             : ' ';
    // Without this space a mark such as " saldo " would miss the last word of a description.
    words += ' ';
    // "Ritenuta d'acconto 20%", which the customer holds back, isn't what was paid beforehand.
    if (const auto withheld = std::min(words.find(" ritenut"), words.find(" rit "));
        withheld != std::string::npos)
        words.erase(withheld + 1);
    // npos is the largest size_t, so std::min keeps the earliest mark found, and npos remains when
    // there is none.
    std::size_t place = std::string::npos;
    for (const std::string_view mark : marks)
        place = std::min(place, words.find(mark));
    return place;
}

static bool has_any(RecordView<DBRI::Stored> row, Marks marks)
{
    return place_of_any(row, marks) != std::string::npos;
}

static int sign_of(RecordView<DBRI::Stored> row)
{
    // Minus one piece at 100 and one piece at -100 both give -1, two minuses give 1, and a zero on
    // either side gives 0.
    return row[DBRI::quantity].sign() * in_account_currency(row[DBRI::price]).sign();
}

// Expenses, a delivery or a payment may be "anticipati": that is none.
static std::size_t place_of_advance(RecordView<DBRI::Stored> row)
{
    // "accont" catches "acconto" and "acconti" alike, while the spaces around " anticipo " keep
    // "anticipati" out.
    return place_of_any(
        row, {"accont", " anticipo ", " anticipi ", " anticipazione ", "caparr", "alla conferma"});
}

static bool names_advance(RecordView<DBRI::Stored> row)
{
    return place_of_advance(row) != std::string::npos;
}

// "Saldo lavori, dedotto acconto", but not "Acconto, saldo alla consegna".
static bool speaks_of_balance(RecordView<DBRI::Stored> row)
{
    // Whichever comes first decides. In "Saldo lavori, dedotto acconto" the balance stands at 0
    // and the advance at 23: true. In "Acconto, saldo alla consegna" they stand at 9 and 1: false.
    // A row with a balance word and no advance also gives true, so callers test names_advance as
    // well.
    return place_of_any(row, {" saldo ", " dedott", " detratt", " al netto "}) < place_of_advance(row);
}

// "Acconto 30% sull'ordine 5", "Anticipo": work that is invoiced in words is none.
bool speaks_of_advance(RecordView<DBRI::Stored> row)
{
    // Zero is let through, since the words may stand in one row and the amount in another;
    // is_in_words looks at the total.
    return names_advance(row) && !speaks_of_balance(row) && sign_of(row) >= 0;
}

// "A dedurre acconto fattura 1", below zero or in a credit note, or the price of the balance: it has gone,
// though no head names it. Words without an amount take nothing off.
static bool takes_off_in_words(const Document& document)
{
    const bool is_credit_note = kind_of(document.head) == rules::DocumentKind::credit_note;
    // A balance with a price above zero counts only where the head names no advance; otherwise the
    // deduction is already recorded there.
    const bool may_be_balance = !is_credit_note && !has_advances(document.head);
    return std::ranges::any_of(document.rows, [&](const auto& row) {
        // In an invoice, "A dedurre acconto" at -300 counts, and so does "Saldo, dedotto acconto"
        // at 700 if the head is free of advances. In a credit note only a sign of 1 does. A sign
        // of 0 never matches.
        return names_advance(row)
            && (speaks_of_balance(row) && sign_of(row) > 0 ? may_be_balance
                                                           : sign_of(row) == (is_credit_note ? 1 : -1));
    });
}

// "1° SAL": work that is done, of an order if there is one. No other goods take it off.
static bool speaks_of_stage(RecordView<DBRI::Stored> row)
{
    // " s a l " is what "S.A.L." becomes once its full stops are spaces.
    return has_any(row, {"avanzament", "parzial", " sal ", " s a l "});
}

// "Prima rata", "50% lavori": of the order, or of something else.
static bool speaks_of_part(RecordView<DBRI::Stored> row)
{
    // Weaker signs than those of an advance or a stage: ask_for_order_of_advance then leaves out
    // orders that are worth less than the invoice.
    return has_any(row, {" rata ", " tranche ", " quota ", " lavori ", "%"});
}

// Whoever invoices advances often has cards for them, and for what comes with a fee: "Acconto su lavori",
// "Contributo Inarcassa 4%", "Ritenuta d'acconto 20%".
static bool may_be_of_advance(RecordView<DBRI::Stored> row)
{
    // An article that is kept in stock is goods whatever its row says, even with a price below
    // zero.
    return (sign_of(row) < 0 || speaks_of_advance(row)
               || has_any(row, {"contribut", "previden", "inarcassa", " cnpa", " rivalsa "}))
        && !is_kept_in_stock(row[DBRI::article]);
}

static bool is_of_goods(RecordView<DBRI::Stored> row)
{
    // A row that comes from an order is goods even if its words name an advance; the article
    // matters only without an order.
    return row[DBRI::order] != 0 || (rules::names_article(row[DBRI::article]) && !may_be_of_advance(row));
}

static bool is_in_words(const Document& invoice)
{
    // One row of goods is enough to rule the invoice out, and so is a total that isn't above zero.
    return makes_bills(kind_of(invoice.head)) && exceeds(invoice.head[DBDF::total], {})
        && std::ranges::none_of(invoice.rows, is_of_goods);
}

bool is_advance(const Document& invoice)
{
    return std::ranges::any_of(invoice.rows, speaks_of_advance) && is_in_words(invoice);
}

// Then it isn't worth more.
static bool may_be_part_of(RecordView<DBOR::Stored> order, DocumentHead invoice)
{
    // Compared in the order's currency, and an equal total still passes: an order may be paid in
    // full beforehand.
    return !exceeds(exchanged(invoice[DBDF::total], money_of(invoice), money_of(order)), order[DBOR::total]);
}

// His open ones that have a place for it.
static std::vector<Record<DBOR::Stored>> orders_for(const Document& invoice)
{
    std::vector<Record<DBOR::Stored>> open;
    // An order whose places are all named, or await other amounts, is left out here, so callers
    // can rely on place_for finding one.
    for (const auto& order : scan(DBOR::by_party(invoice.head[DBDF::party])))
        if (order[DBOR::confirmed] && !order[DBOR::fully_evaded] && place_for(invoice.head, order))
            open.push_back(order);
    return open;
}

std::optional<Record<DBOR::Stored>> ask_for_order_of_advance(const Document& invoice)
{
    if (!is_in_words(invoice))
        return {};
    // Words for an advance or a stage settle what the invoice is. Words for a part only suggest
    // it, which changes both the question and the orders that come into it.
    const bool says_so = std::ranges::any_of(
        invoice.rows, [](const auto& row) { return speaks_of_advance(row) || speaks_of_stage(row); });
    if (!says_so && std::ranges::none_of(invoice.rows, speaks_of_part))
        return {};
    auto open = orders_for(invoice);
    // Runs before the orders are counted, so that one remaining order is asked about by its
    // reference and date.
    std::erase_if(open, [&](const auto& order) { return !says_so && !may_be_part_of(order, invoice.head); });
    if (open.empty() || charges_notes(invoice))
        return {};
    const auto is_one = [&](const std::string& question, std::string_view yes) {
        return says_so ? confirmed(question, yes, {}, "&No") : agreed(question, yes, "&No");
    };
    if (open.size() > 1)
        return is_one(MGetString(says_so ? text_id::ADwh : text_id::ADpw), "&Scegli l'ordine")
            ? choose_open_order(invoice.head[DBDF::party])
            : std::nullopt;
    const std::string question = MGetString(
        says_so ? text_id::ADor : text_id::ADpa, {reference_of(open[0]), day_in_words(open[0][DBOR::date])});
    return is_one(question, "&Sì") ? std::optional(open[0]) : std::nullopt;
}

Result name_advance_on_order(DocumentHead invoice, std::int32_t order)
{
    using namespace DBDF::Advance;
    return change_card<DBOR::Stored>(order, [&](Record<DBOR::Stored>& head) -> Result {
        // Searched again in the record that is being changed, whatever the caller found before;
        // without a place the order is refused.
        const AdvancePlace* const place = place_for(invoice, head);
        if (!place)
            return refusal::order_has_two_advances;
        // Views the order's bytes in the layout of a document's advance, so that take_rest can
        // serve both. Writing through the view changes the order's head, and the two layouts must
        // agree for it.
        const auto as_of_document
            = [&](const AdvancePlace& slot) { return RecordRef<DBDF::Advance::Stored>(head[slot].bytes()); };
        RecordRef<DBDF::Advance::Stored> advance = as_of_document(*place);
        // Removes an amount that was typed beforehand; take_rest puts in what the invoice has
        // left. `before` is taken between this and the new number, so it names no invoice.
        advance.clear();
        const Record<DBDF::Advance::Stored> before(advance.bytes());
        // The invoice must be named before take_rest runs, which finds what is left by it.
        advance.set(document, invoice[DBDF::internal_number])
            .set(number, invoice[DBDF::number])
            .set(suffix, invoice[DBDF::suffix])
            .set(date, invoice[DBDF::date]);
        // The goods are empty, so no VAT code is preferred, and the document stays 0, as an order
        // has no deductions of its own to leave out. What take_rest returns becomes the result of
        // the change.
        return take_rest({invoice[DBDF::party], money_of(RecordView<DBOR::Stored>(head)), {},
                             {as_of_document(DBOR::advance[0]), as_of_document(DBOR::advance[1])}},
            advance, before);
    });
}

// An order that is worth less, or that awaits another amount, may not be the one that it was paid for.
static bool is_surely_for(RecordView<DBOR::Stored> order, DocumentHead invoice)
{
    const AdvancePlace* const place = place_for(invoice, order);
    const auto awaits_another = [&](const AdvancePlace& slot) {
        // Compares addresses: the place that the invoice would get isn't "another". If 300 was
        // typed in one place and an invoice of 500 would go to the empty one, the 300 is still
        // awaited and the answer is no.
        return &slot != place && order[slot].blank(DBOR::Advance::number)
            && !order[slot].blank(DBOR::Advance::taxable);
    };
    return may_be_part_of(order, invoice) && std::ranges::none_of(DBOR::advance, awaits_another);
}

std::optional<std::string> name_advance_unasked(const Document& invoice)
{
    // Nothing at all is returned when the invoice is no advance or no open order has a place for
    // it.
    const auto open = is_advance(invoice) ? orders_for(invoice) : std::vector<Record<DBOR::Stored>>();
    if (open.empty())
        return {};
    // An empty string means that there were orders but none was named, so the choice is still
    // open. The order is changed only after both tests before it have passed, and a refusal ends
    // up as the empty string, too.
    return open.size() == 1 && is_surely_for(open[0], invoice.head)
            && name_advance_on_order(invoice.head, open[0][DBOR::internal_number]).ok()
        ? reference_of(open[0])
        : "";
}

static bool is_untouched(DocumentHead invoice)
{
    // With 0 as the exception, no document's share is left out.
    const AdvanceInvoice advance(invoice[DBDF::internal_number], invoice[DBDF::party], 0);
    // Both are needed: an advance that was refunded in full has no deduction, yet nothing is left
    // of it either.
    return !advance.is_deducted() && std::ranges::any_of(advance.all_lines(), [](const AdvanceLine& line) {
        return exceeds(line.paid.taxable, line.gone().taxable);
    });
}

static std::set<std::int32_t> advances_on(RecordView<DBOR::Stored> order)
{
    std::set<std::int32_t> named;
    // Reads the places as name_advance_on_order has written them, in the document's layout.
    for (const AdvancePlace& slot : DBOR::advance)
        named.insert(RecordView<DBDF::Advance::Stored>(order[slot].bytes())[DBDF::Advance::document]);
    return named;
}

static std::set<std::int32_t> advances_on_orders_of(const std::string& party, const auto& counts)
{
    std::set<std::int32_t> named;
    // The caller's test picks the orders; an invoice that several of them name is in the set once.
    for (const auto& order : scan(DBOR::by_party(party)))
        if (counts(order))
            named.merge(advances_on(order));
    return named;
}

void ask_for_advances_of_order(std::int32_t number)
{
    // For an order of 31 March the invoices count from 28 February on in a common year. Later ones
    // have no limit.
    constexpr int days_before = 31;
    const auto order = find_record(DBOR::by_internal_number(number));
    // Evaded orders count here as well: an advance that any order names isn't offered for this
    // one.
    const std::set<std::int32_t> named
        = advances_on_orders_of(order[DBOR::party], [](const auto&) { return true; });
    for (const auto& head : scan(DBDF::by_party(order[DBOR::party]))) {
        Document invoice;
        // The order of the tests matters: read_card fills the invoice that is_advance looks at,
        // and the tests on the head spare reading most cards. The order is read anew each time,
        // because a yes to an earlier question has taken one of its places.
        if (!head[DBDF::confirmed] || !makes_bills(kind_of(head))
            || head[DBDF::date] < order[DBOR::date] - days_before
            || named.contains(head[DBDF::internal_number])
            || !read_card(head[DBDF::internal_number], invoice).ok() || !is_advance(invoice)
            || !is_untouched(head) || !place_for(head, find_record(DBOR::by_internal_number(number))))
            continue;
        // A failure is told and the loop goes on with the next invoice.
        if (confirmed(MGetString(text_id::ADof, {reference_of(head), day_in_words(head[DBDF::date])}), "&Sì",
                {}, "&No"))
            ignore(tell_failure(name_advance_on_order(head, number), MGetString(text_id::ADno)),
                "it has been told");
    }
}

// Of these documents. Whoever takes one off in words may mean any that is older.
static std::vector<Record<DBDF::Stored>> advances_among(const std::vector<Record<DBDF::Stored>>& documents)
{
    // Announces the scans of all rows before the loop below makes them, with the same keys.
    for (const auto& head : documents)
        database::will_scan(DBRI::by_head(head[DBDF::internal_number]));
    std::vector<Record<DBDF::Stored>> advances;
    DayNumber last_taken_off = 0;
    for (const auto& head : documents) {
        Document whole;
        whole.head.assign(head);
        for (const auto& row : scan(DBRI::by_head(head[DBDF::internal_number])))
            whole.rows.emplace_back(row);
        // A draft that takes an advance off counts, but an advance itself must be confirmed.
        if (takes_off_in_words(whole))
            last_taken_off = std::max<DayNumber>(last_taken_off, head[DBDF::date]);
        else if (head[DBDF::confirmed] && is_advance(whole))
            advances.push_back(head);
    }
    // Has to wait until all documents are seen, as they needn't come by date. With a deduction on
    // 10 March, advances up to and including that day go and one of 5 April stays.
    std::erase_if(advances, [&](const auto& invoice) { return invoice[DBDF::date] <= last_taken_off; });
    return advances;
}

// They await what is on trial by now: whoever keeps it has the advance taken off then.
static std::set<std::int32_t> orders_on_trial_with(const std::string& party)
{
    // Numbers are gathered first, so that all row scans can be announced before the first one is
    // made.
    std::vector<std::int32_t> notes;
    for (const auto& note : scan(DBDF::by_party(party)))
        if (is_transfer(note[DBDF::causal]))
            notes.push_back(note[DBDF::internal_number]);
    for (const std::int32_t note : notes)
        database::will_scan(DBRI::by_head(note));
    std::set<std::int32_t> orders;
    for (const std::int32_t note : notes)
        for (const auto& row : scan(DBRI::by_head(note)))
            if (has_ordered_goods(row))
                orders.insert(row[DBRI::order]);
    return orders;
}

// By the customer's other sale, which was worth as much and took none of it, nor has any since.
static bool was_left_by(
    DocumentHead other, std::int32_t advance, const AdvanceInvoice& now, const Document& document)
{
    const std::int32_t last = other[DBDF::internal_number];
    // Say advance 5 was passed over by sale 8 and is now considered for sale 11. If the documents
    // below 8 had taken as much of it as all but 11 have by now, neither 8 nor a later one touched
    // it. A deduction by 8 or 9 makes the two differ.
    return last > advance && last != document.number()
        && !exceeds(exchanged(document.head[DBDF::total], money_of(document.head), money_of(other)),
            other[DBDF::total])
        && AdvanceInvoice(advance, other[DBDF::party],
               [&](DocumentHead head) { return head[DBDF::internal_number] < last; })
        == now;
}

// Than what is left of the advance: else it may be the very thing that was paid for.
static bool is_worth_less(const Document& document, const AdvanceInvoice& advance)
{
    const Taxed left = advance.rest();
    // Both sides include VAT and are in the advance's currency. With 300 left, a document of 300
    // isn't worth less.
    return exceeds(sum(left.taxable, left.vat),
        exchanged(document.head[DBDF::total], money_of(document.head), advance.money()));
}

std::vector<Record<DBDF::Stored>> free_advances_for(const Document& document, const rules::VatSummary& goods)
{
    constexpr int half_a_year = 183;
    const DocumentHead head = document.head;
    if (takes_off_in_words(document))
        return {};
    std::vector<Record<DBDF::Stored>> documents, answered;
    for (const auto& other : scan(DBDF::by_party(head[DBDF::party]))) {
        // Gathered before the tests of kind and age, so an older answer still counts.
        if (other[DBDF::left_advances])
            answered.push_back(other);
        const rules::DocumentKind kind = kind_of(other);
        if ((is_sales_invoice(kind) || kind == rules::DocumentKind::credit_note)
            && !other[DBDF::moved_elsewhere] && other[DBDF::date] >= head[DBDF::date] - half_a_year
            && other[DBDF::internal_number] != document.number())
            documents.push_back(other);
    }
    auto invoices = advances_among(documents);
    // Spares the scans of orders below when there is nothing to offer.
    if (invoices.empty())
        return invoices;
    // What an evaded one has left, or a credit note has given back, comes off no other way.
    const auto names_one = [&](const auto& order) {
        const std::set<std::int32_t> on_order = advances_on(order);
        return std::ranges::any_of(
            invoices, [&](const auto& invoice) { return on_order.contains(invoice[DBDF::internal_number]); });
    };
    // Filled at the first need and then kept, as it takes a scan of all the customer's transfers
    // and their rows.
    std::optional<std::set<std::int32_t>> on_trial;
    const auto is_on_trial = [&](const auto& order) {
        if (!on_trial)
            on_trial = orders_on_trial_with(head[DBDF::party]);
        return on_trial->contains(order[DBOR::internal_number]);
    };
    std::set<std::int32_t> named = advances_on_orders_of(head[DBDF::party], [&](const auto& order) {
        // An open order keeps its advances for its own deliveries. An evaded one keeps them only
        // while its goods are on trial, and names_one comes first so that the costly test runs
        // only for orders that matter.
        return !order[DBOR::fully_evaded] || (names_one(order) && is_on_trial(order));
    });
    // What the document already names in its own head isn't offered again.
    for (const auto& slot : DBDF::advance)
        named.insert(head[slot][DBDF::Advance::document]);
    std::erase_if(invoices, [&](const auto& invoice) {
        const std::int32_t number = invoice[DBDF::internal_number];
        if (named.contains(number))
            return true;
        // Leaves out the document's own deductions, so saving it again doesn't make the advance
        // look used up.
        const AdvanceInvoice advance(number, head[DBDF::party], document.number());
        // The rest must be with a VAT code that the goods have, or there is nothing to take it off
        // from.
        const auto has_rest = [&](const AdvanceLine& line) {
            return exceeds(line.paid.taxable, line.gone().taxable) && goods.line_of(line.vat_code);
        };
        const auto was_left
            = [&](const auto& other) { return was_left_by(other, number, advance, document); };
        // An earlier sale that left the advance silences it only for a document worth less than
        // the rest. With 300 left, one of 500 still gets it offered.
        return std::ranges::none_of(advance.all_lines(), has_rest)
            || (is_worth_less(document, advance) && std::ranges::any_of(answered, was_left));
    });
    return invoices;
}

}
