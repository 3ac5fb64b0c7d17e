/*
 * Puts a sales document on paper: print_document opens the print, and print_some_df, also callable
 * for one of many, turns the document into a Letter and hands that over. A deferred invoice first
 * has its destination and order reference moved from the head to the notes that they belong to, in
 * a copy. Then letter_of lets the trade fill terms and totals and adds facts, payments, the rule
 * for rows and lots, much of which reads those totals. The Letter is the shared state, so the
 * order of the steps matters. Other helpers word references and find credited invoices.
 */
#include "norvo/sales/document_print.h"

#include "common/batches.h"
#include "common/documents.h"
#include "common/letters.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/prints/address_lines.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/from_order.h"
#include "norvo/sales/goods_to_fetch.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/TBCC.h"
#include "rules/evasion.h"

#include <algorithm>
#include <ranges>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

namespace lot_printing {
// Compared as a whole value, whereas under_rows is tested as a bit: an option of 6 reads the lots
// but doesn't attach them.
constexpr std::int32_t attached = 2;
constexpr std::int32_t under_rows = 4;
}

// The movement counts its rows from 1 and has none for descriptions, so articles are counted along
// the document to find their lots. Rows of article, description, article take the numbers 1 and 2,
// and their lots land under the places 0 and 2.
Result lots_of(const Document& document, std::map<std::size_t, Lots>& lots)
{
    if (document.number() == 0)
        return 0;
    // A document without a movement simply has no lots; any other failure to read it is passed on.
    const auto movement = movement_of_goods(document.head);
    if (!movement)
        return movement.missing() ? Result() : movement.result;
    std::map<int, Lots> moved;
    const Result read = lotti2dds(movement[DBMV::number], moved);
    int number = 0;
    for (std::size_t i = 0; i < document.rows.size(); ++i) {
        // The count goes up just for rows that name an article, because && stops before it for the
        // others. Counting elsewhere would give rows the lots of their neighbours.
        if (rules::names_article(document.rows[i].characters(DBRI::article)) && !moved[++number].empty())
            lots[i] = std::move(moved[number]);
    }
    // Handed back after the loop, so what was read before a failure still finds its row.
    return read;
}

// Goes by the confirmation and not by the number, unlike heading_of: a draft that already bears a
// number is still worded as a draft here.
std::string reference_in_words(DocumentHead head)
{
    return head[DBDF::confirmed] ? reference_of(head) : MGetString(text_id::LDdc);
}

// A draft that is being confirmed has the number that it will get; any other has none.
static std::string heading_of(DocumentHead head)
{
    const std::vector<std::string> kinds = common_list(id("ltdk"));
    // Kinds count from 1. A kind of 0 wraps round to the largest size_t, fails the comparison with
    // the size of the list and gives an empty name.
    const auto place = static_cast<std::size_t>(head[DBDF::kind]) - 1;
    return joined_words({place < kinds.size() ? kinds[place] : "",
                            head[DBDF::number] ? reference_of(head) : MGetString(text_id::LDdc)},
        " ");
}

// The text code serves twice: add_facts prints it as a note, and add_payments compares it with
// LTe4 to recognise split payment. Any handling not listed gets LTe1.
static Code exigibility_of(DocumentHead head)
{
    switch (find_record(TBCC::by_code(head[DBDF::reason]))[TBCC::vat_handling]) {
    case lcai::deferred:
        return text_id::LTe2;
    case lcai::cash_basis:
        return text_id::LTe3;
    case lcai::split_payment:
        return text_id::LTe4;
    default:
        return text_id::LTe1;
    }
}

static std::string departure_of(DocumentHead head)
{
    // Zeroed, so that without a departure time it joins as an empty string.
    char time[16] = {};
    if (!head.blank(DBDF::departure_time))
        Kt2TimeToString(head[DBDF::departure_time], time, date_form::separators);
    return joined_words({day_in_words(head[DBDF::departure_date]), time}, " ");
}

// An article that isn't found is no labour, so its row still counts as goods. A kit isn't kept in
// stock either, but it does travel.
static bool is_labour(const Article* article)
{
    return article && !(*article)[DBMG::kept_in_stock] && (*article)[DBMG::kind] != DBMG::kit;
}

static bool names_goods(Trade& trade)
{
    for (std::size_t i = 0; i < trade.row_count(); ++i)
        if (const TradeRow row = trade.row(i);
            row[&OfRow::quantity].sign() != 0 && is_article(row) && !is_labour(trade.article_of(row)))
            return true;
    return false;
}

// Empties the facts altogether, not just those about transport. Whatever should survive has to be
// added after add_transport.
static void drop_transport(Letter& letter)
{
    letter.facts.clear();
    letter.carriers.clear();
}

// The goods of a deferred invoice have travelled with their notes, others are still to be fetched, and a
// credit note for a price has none, also where it names the rebate in words of its own. Nor has labour, by
// its article or in words, unless something says what travels, or another day was typed than the document's.
static void add_transport(DocumentHead head, Trade& trade, Letter& letter)
{
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    const bool is_allowance
        = kind_of(head) == DocumentKind::credit_note && (head.blank(DBDF::causal) || !names_goods(trade));
    if ((!is_note && head[DBDF::moved_elsewhere]) || is_allowance || leaves_goods_here(head))
        return drop_transport(letter);
    letter.add_fact(text_id::LTvo, head[DBDF::volume]);
    letter.add_fact(text_id::LTas, head[DBDF::appearance]);
    // Tells the delivery terms from facts about the goods. With delivery_text filled, a single
    // fact is taken for the terms alone and needs goods among the rows to stay; a second one, such
    // as the volume, keeps the block even for labour. The count is therefore taken before
    // departure and reason are added.
    const std::size_t usual_terms = head.blank(DBDF::delivery_text) ? 0 : 1;
    const bool has_own_day
        = !head.blank(DBDF::departure_date) && head[DBDF::departure_date] != head[DBDF::date];
    if (!is_note && !has_own_day
        && (letter.facts.empty() || (letter.facts.size() == usual_terms && !names_goods(trade))))
        return drop_transport(letter);
    letter.add_fact(text_id::LTit, departure_of(head));
    // On a note the reason replaces the last entry of the terms; elsewhere it joins the facts.
    if (is_note)
        letter.terms.back() = {MGetString(text_id::LTct), head[DBDF::transport_reason]};
    else
        letter.add_fact(text_id::LTct, head[DBDF::transport_reason]);
}

// "*RA*" and "*CA*" mark what the electronic invoice takes elsewhere.
static std::string without_mark(const std::string& reference)
{
    // Looks at the two asterisks and not at the letters between them: "*RA*12" becomes "12". The
    // size is tested first because the fourth character is read.
    const bool is_marked = reference.size() >= 4 && reference[0] == '*' && reference[3] == '*';
    return is_marked ? reference.substr(4) : reference;
}

static bool names_its_orders(const Document& document)
{
    return std::ranges::any_of(document.rows, [](const auto& row) {
        return rules::is_description(row.characters(DBRI::article))
            && row.characters(DBRI::description).starts_with(order_title);
    });
}

// Our numbers of the orders that its rows come from, unless the company gave them rows of their own. Many go
// on over as many lines as they need.
static void add_orders(const Document& document, Letter& letter)
{
    constexpr std::size_t longest_fact = 32;
    // In bytes. A line grows to 129 at most, which leaves one for the comma that closes it when
    // another follows. At 125, a name of 6 comes to 133 with its separator, so the line gets its
    // comma and the name opens the next.
    constexpr std::size_t longest_line = 130;
    if (names_its_orders(document))
        return;
    // Sorted by internal number, which is also the sequence on paper, whatever the sequence of the
    // rows. An order that can't be found is left out.
    std::map<std::int32_t, Record<DBOR::Stored>> orders;
    for (const auto& row : document.rows)
        if (const std::int32_t number = row[DBRI::order]; number > 0 && !orders.contains(number))
            if (const auto order = find_record(DBOR::by_internal_number(number)))
                orders.emplace(number, order);
    std::vector<std::string> lines(1);
    std::string all;
    for (const auto& [number, order] : orders) {
        // The date is added for a single order only; several are listed by their numbers.
        const std::string name
            = reference_of(order) + (orders.size() == 1 ? " del " + day_in_words(order[DBOR::date]) : "");
        const std::string next = (all.empty() ? "" : ", ") + name;
        all += next;
        if (lines.back().size() + next.size() < longest_line) {
            lines.back() += next;
            continue;
        }
        lines.back() += ',';
        lines.push_back(name);
    }
    // Up to 32 bytes it fits among the facts. Anything longer becomes notes, of which just the
    // first has the introducing words.
    if (all.size() <= longest_fact)
        return letter.add_fact(text_id::LTod, all);
    lines.front() = MGetString(text_id::LTol, {lines.front()});
    for (std::string& line : lines)
        letter.add_note(std::move(line));
}

std::string invoice_in_words(const std::string& number, DayNumber date)
{
    return MGetString(text_id::DFcn, {number, day_in_words(date)});
}

bool names_invoice(const std::string& reference)
{
    // Lets the text itself show what stands around the number, so recognition follows its wording.
    // The part before "|" must open the reference and the part after it must occur somewhere:
    // "Fattura 12 del 31/03/2026" is recognised, a bare "Fattura 12" is not.
    const std::string form = MGetString(text_id::DFcn, {"|", ""});
    const std::size_t number = form.find('|');
    return reference.starts_with(form.substr(0, number))
        && reference.find(form.substr(number + 1)) != std::string::npos;
}

bool names_its_invoice(DocumentHead note)
{
    return names_invoice(note[DBDF::contact]) || names_invoice(note[DBDF::more_reference]);
}

std::optional<Record<DBPA::Stored>> item_of_credited_invoice(DocumentHead note)
{
    const auto item = find_record(database::item_key(note[DBDF::party], note[DBDF::open_item]));
    const auto reason = find_record(TBCC::by_code(item[DBPA::reason]));
    // An item whose own reason is that of a sales credit note is no invoice being lowered, so it
    // counts as none.
    return item && reason[TBCC::kind] != lcat::sales_credit_note ? std::optional(item) : std::nullopt;
}

// Where their amounts alone were typed, nobody knows which they were. An invoice may have nothing left to
// take an advance off.
static void add_invoices_of_advances(DocumentHead head, Code caption, Letter& letter)
{
    const bool is_credit_note = kind_of(head) == DocumentKind::credit_note;
    // Holds the name from the slot before, so slots of one invoice are merged where they follow
    // each other.
    std::string last;
    for (const auto& slot : DBDF::advance) {
        const auto invoice = head[slot];
        // On an invoice an advance counts if it has a taxable amount and the totals have a line
        // with its VAT code. A credit note names them without that test.
        const bool counts = is_credit_note
            || (!invoice.blank(DBDF::Advance::taxable)
                && letter.totals.summary.line_of(invoice[DBDF::Advance::vat_code]));
        if (invoice.blank(DBDF::Advance::date) || !counts)
            continue;
        const std::string named = invoice_in_words(
            fill_numdoc_from_fields(invoice[DBDF::Advance::number], invoice[DBDF::Advance::suffix]),
            invoice[DBDF::Advance::date]);
        if (named != last)  // once, also with two VAT rates
            letter.add_fact(caption, named);
        last = named;
    }
}

// A credit note that was copied from its invoice names it among its references. Of another one the open item
// that it lowers may know, or the invoices whose sums it takes back.
static void add_credited_invoices(DocumentHead note, Letter& letter)
{
    // add_facts has already printed both references under this caption; going on would name the
    // invoice twice. For the same reason the open item, where there is one, ends the search.
    if (names_its_invoice(note))
        return;
    if (const auto item = item_of_credited_invoice(note))
        return letter.add_fact(
            text_id::LTri, invoice_in_words((*item)[DBPA::document], (*item)[DBPA::document_date]));
    add_invoices_of_advances(note, text_id::LTri, letter);
}

// Asks line by line, since lines of 22 and -22 add up to nothing and yet have VAT.
static bool has_vat(const rules::Totals& totals)
{
    return std::ranges::any_of(
        totals.summary.lines, [](const rules::VatLine& line) { return line.vat != LireEuro(); });
}

static void add_facts(const Document& document, Trade& trade, Letter& letter)
{
    const DocumentHead head = document.head;
    // First, because it may clear the facts and would take the references below with them.
    add_transport(head, trade, letter);
    letter.add_fact(text_id::LTvr, head[DBDF::their_reference]);
    add_orders(document, letter);
    letter.add_fact(text_id::LTtr, head[DBDF::traceability]);
    letter.add_fact(text_id::LTri, without_mark(head[DBDF::contact]));
    letter.add_fact(text_id::LTri, without_mark(head[DBDF::more_reference]));
    if (kind_of(head) == DocumentKind::credit_note)
        add_credited_invoices(head, letter);
    else if (letter.shows_prices)
        add_invoices_of_advances(head, text_id::LTfa, letter);
    letter.add_note(head[DBDF::remarks]);
    if (is_posted_to_the_ledger(kind_of(head)) && has_vat(letter.totals))
        letter.add_note(MGetString(exigibility_of(head)));
}

static bool is_paid_beforehand(DocumentHead head, const rules::LireEuro& owed)
{
    // Having paid nothing doesn't count, even where nothing is owed. The difference is judged in
    // the account currency, so a remainder that vanishes there counts as settled.
    const rules::LireEuro paid = paid_beforehand(head);
    return paid != rules::LireEuro() && in_account_currency(sum(owed, -paid)).sign() == 0;
}

static rules::LireEuro other_items(DocumentHead head)
{
    return sum(head[DBDF::extra[0]][DBDF::Extra::amount], head[DBDF::extra[1]][DBDF::Extra::amount]);
}

// Terms of cash have no sum to collect.
static rules::LireEuro rest_in_cash(DocumentHead head, const rules::LireEuro& owed)
{
    // With 100 owed, 5 of other items and 30 paid beforehand, 75 is left.
    return sum(sum(owed, other_items(head)), -paid_beforehand(head));
}

// Whatever the customer pays in, his invoice states it as the registers have it.
static void add_vat_in_euro(TradeHead head, Letter& letter)
{
    const rules::ExchangeRates exchange = exchange_of(head);
    // Without an exchange rate there is nothing to convert, and what isn't posted to the ledger
    // has no registers to agree with.
    if (exchange.rates == LireEuro() || !is_posted_to_the_ledger(kind_of(DocumentHead(head.bytes))))
        return;
    LireEuro vat;
    // Converted line by line and then added, after the advances are taken off. Converting the sum
    // could differ where each conversion rounds.
    for (const rules::VatLine& line : less_advances(head, letter.totals.summary).lines)
        vat = sum(vat, do_changeval(exchange, line.vat));
    letter.add_payment(text_id::LTie, vat);
}

// Else only what makes the customer pay another amount stands under the total.
static void add_payments(DocumentHead head, Letter& letter)
{
    const rules::Totals& totals = letter.totals;
    const bool is_credit_note = kind_of(head) == DocumentKind::credit_note;
    if (exigibility_of(head) == text_id::LTe4) {
        // What is owed less the total is the part that the customer keeps back: a total of 122
        // with 100 owed shows -22, and then 100 to pay.
        letter.add_payment(text_id::LTsp, sum(totals.owed, -totals.total));
        letter.add_payment(is_credit_note ? text_id::LTnc : text_id::LTnp, totals.owed);
    }
    // A copy whose total is what is owed, so that due dates are worked out on that sum while the
    // document keeps its own.
    Record<DBDF::Stored> owed(head.bytes());
    const rules::Collection collection = collection_of(owed.set(DBDF::total, totals.owed));
    const rules::LireEuro others_at_due_dates = items_at_due_dates(owed);
    // Counted after the lines of split payment, which therefore don't by themselves bring on the
    // rests below.
    const std::size_t before = letter.payments.size();
    // Other items that fall at due dates are shown further down as LTdi instead; here they would
    // appear twice.
    if (others_at_due_dates == rules::LireEuro())
        letter.add_payment(text_id::LTpa, other_items(head));
    letter.add_payment(text_id::LTcr, -head[DBDF::down_payment]);
    letter.add_payment(text_id::LTcv, -paid_at_the_door(head));
    // What was already paid at the door has its own line, so only the remainder is still to be
    // collected.
    letter.add_payment(text_id::LTcg, sum(head[DBDF::cash_on_delivery], -paid_at_the_door(head)));
    if (letter.payments.size() == before && others_at_due_dates == rules::LireEuro())
        return;
    // An invoice with nothing to collect, neither at due dates nor at once, is taken to have terms
    // of cash. Its rest then has to be worked out from the sums themselves.
    const bool is_cash = !is_credit_note && collection.at_due_dates == rules::LireEuro()
        && collection.at_once == rules::LireEuro();
    const rules::LireEuro at_once = is_cash ? rest_in_cash(head, totals.owed) : collection.at_once;
    if (is_paid_beforehand(head, totals.owed) && at_once == rules::LireEuro()
        && others_at_due_dates == rules::LireEuro())
        return letter.payments.push_back({MGetString(text_id::LTsa), {}});  // else he might pay again
    const auto add_rest = [&](Code name, const rules::LireEuro& rest) {
        // A negative rest means that the customer is owed money: -20 is shown as 20 under LTnc. A
        // credit note keeps its sign and caption.
        const bool has_paid_more = !is_credit_note && in_account_currency(rest).sign() < 0;
        letter.add_payment(has_paid_more ? text_id::LTnc : name, has_paid_more ? -rest : rest);
    };
    add_rest(text_id::LTsa, collection.at_due_dates);
    letter.add_payment(text_id::LTdi, others_at_due_dates);
    add_rest(text_id::LTsb, at_once);
}

static void choose_rows(const Document& document, Letter& letter)
{
    const bool is_note = kind_of(document.head) == DocumentKind::delivery_note;
    // Holds the rows by reference, so the document must outlive the letter and its rows must not
    // move any more. A row with a quantity is printed even if its flag says no.
    letter.prints_row = [&rows = document.rows, is_note](std::size_t i) {
        return rows[i][is_note ? DBRI::on_delivery_note : DBRI::on_invoice] || !rows[i].blank(DBRI::quantity);
    };
    if (is_on(program_option::bold_references)) {
        letter.is_bold = [&rows = document.rows, start = MGetString(text_id::HRAG)](
                             std::size_t i) { return rows[i][DBRI::description].starts_with(start); };
    }
}

// ---- What the head of a deferred invoice has from its first note

static AddressLines own_address(DocumentHead head)
{
    using namespace DBDF;
    return {head[name], head[more_name], head[address],
        place_in_words(head[postcode], head[town], head[province])};
}

// The customer's own address is the invoice's: it may have been corrected since the first notes.
static AddressLines place_of(DocumentHead head, DocumentHead invoice)
{
    using namespace DBDF;
    const AddressLines there {head[destination_name], head[destination_more_name], head[destination_address],
        place_in_words(head[destination_postcode], head[destination_town], head[destination_province])};
    // The destination is compared with the address on the same note, not with the invoice's. A
    // note that went to the customer's old address thus counts as sent to his own and takes the
    // corrected one.
    const bool is_his_own = without_gaps(there).empty() || there == own_address(head);
    return is_his_own ? own_address(invoice) : there;
}

using NamedNotes = std::map<std::string, Filed<DBDF::Stored>>;

// What somebody has typed into the invoice since is no note's, and stays.
static bool holds_for_some(const NamedNotes& notes, const auto& holds)
{
    // True for 2 notes of 3; false for none, for all of them and for an empty map. A single note
    // can therefore never tell itself apart.
    const auto count = std::ranges::count_if(notes | std::views::values, holds);
    return count > 0 && static_cast<std::size_t>(count) < notes.size();
}

// Half a house number would be another one.
static void add_if_it_fits(std::string& place, const std::string& part)
{
    constexpr std::size_t room = 60;
    std::string longer = place;
    add_to_list(longer, part);
    // Measured in characters after decoding, not in UTF-8 bytes. A part that is too long is left
    // out whole, and a shorter one after it may still be added.
    if (!part.empty() && from_utf8(longer).size() <= room)
        place = longer;
}

// Only what tells them apart: there is one line.
static void name_places(Document& invoice, const NamedNotes& notes, Letter& letter)
{
    const DocumentHead head = invoice.head;
    const AddressLines common = place_of(head, head);
    // If all notes went to the place in the head, it can stay there; if none did, it was typed
    // since.
    if (!holds_for_some(notes, [&](DocumentHead note) { return place_of(note, head) == common; }))
        return;
    for (std::size_t i = 0; i < common.size(); ++i)
        if (holds_for_some(notes, [&](DocumentHead note) { return place_of(note, head)[i] == common[i]; }))
            for (const auto& [line, note] : notes)
                add_if_it_fits(letter.places[line], place_of(note, head)[i]);
    // Now that the notes say it, the head must not claim one destination for all. The change is to
    // the copy that print_some_df took.
    for (const auto& field : {DBDF::destination_name, DBDF::destination_more_name, DBDF::destination_address,
             DBDF::destination_town, DBDF::destination_postcode, DBDF::destination_province})
        invoice.head.set(field, "");
}

static void name_order_at_its_notes(Document& invoice, const NamedNotes& notes)
{
    const std::string order = invoice.head[DBDF::their_reference];
    const auto is_of_order = [&](DocumentHead note) { return note[DBDF::their_reference] == order; };
    if (order.empty() || !holds_for_some(notes, is_of_order))
        return;
    const std::string words = line_about_their_order(order);
    Record<DBRI::Stored> line;
    make_description({document_fields.row, line.bytes()}, words);
    // Backwards, because inserting after place i moves only rows that have been dealt with. Going
    // forwards would meet the inserted lines again.
    for (std::size_t i = invoice.rows.size(); i-- > 0;) {
        const auto note = notes.find(invoice.rows[i][DBRI::description]);
        const auto next = invoice.rows.begin() + static_cast<std::ptrdiff_t>(i) + 1;
        // The rows of a note reach to the next one. If the words already stand among them, they
        // aren't added a second time.
        const auto end = std::find_if(next, invoice.rows.end(), names_note);
        if (note != notes.end() && is_of_order(note->second)
            && std::none_of(next, end, [&](const auto& row) { return row[DBRI::description] == words; }))
            invoice.rows.insert(next, line);
    }
    // Otherwise add_facts would print it again for the whole invoice.
    invoice.head.set(DBDF::their_reference, "");
}

static Result letter_of(const Document& document, Trade& trade, Letter& letter)
{
    const bool is_note = kind_of(document.head) == DocumentKind::delivery_note;
    letter.is_signed = is_note;
    // What is to be collected at the door needs its amounts.
    letter.shows_prices = !is_note || !document.head.blank(DBDF::cash_on_delivery);
    // Has to come before the rest, which corrects the terms and due dates made here and reads the
    // totals. If it fails, nothing more is added.
    if (const Result made = letter_of(trade, heading_of(document.head), letter); !made.ok())
        return made;
    if (kind_of(document.head) == DocumentKind::credit_note) {  // the customer has nothing to pay
        letter.terms[2] = letter.terms[3] = {};
        letter.totals.due.clear();
    } else if (begins_with_paid_at_once(document.head, letter.totals.owed)) {  // it stands under the total
        // Takes away the first due date alone; later ones stay.
        letter.totals.due.erase(letter.totals.due.begin());
    }
    add_facts(document, trade, letter);
    add_payments(document.head, letter);
    add_vat_in_euro(trade.head, letter);  // below what is added up
    choose_rows(document, letter);
    letter.head_archive = DBDF::code;
    letter.row_archive = DBRI::code;
    const std::int32_t lots = company_status()[SYST::lot_printing];
    letter.attaches_lots = lots == lot_printing::attached;
    // Lots are read only if they are printed one way or the other, and a failure to read them
    // becomes the result of the letter.
    return letter.attaches_lots || (lots & lot_printing::under_rows) ? lots_of(document, letter.lots)
                                                                     : Result();
}

static void log_missing_customer(DocumentHead head)
{
    // A customer who can't be found is logged, and printing goes on.
    if (const auto customer = find_record(DBCF::by_code(head[DBDF::party])); !customer)
        ignore(ZRTAdd_Internal_Err(id("PODF"), customer.result, DBDF::code, head[DBDF::party]),
            "the print doesn't depend on the log");
}

bool print_some_df(TradePrint& print, Document document)
{
    log_missing_customer(document.head);
    Letter letter;
    // The notes are looked up before the rows change. The trade is made afterwards, so that it and
    // the lots count the inserted lines too.
    const NamedNotes notes = notes_named_in(document);
    name_places(document, notes, letter);
    name_order_at_its_notes(document, notes);
    DocumentTrade trade(document);
    find_terms(trade);
    // A failure goes to the report of the print; whether to go on is for add to answer.
    print.report().fail(letter_of(document, trade, letter));
    return print.add(trade, letter);
}

Result print_document(const Document& document, DocumentType type)
{
    TradePrint print(type, {.session = DBDF::code, .name = heading_of(document.head)});
    // Its answer isn't needed for a single document: finish tells whether the print was completed.
    print_some_df(print, document);
    return print.finish() ? 0 : database::code::cancelled;
}

}
