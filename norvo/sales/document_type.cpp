// What a document becomes: it is of another type, or begins as the copy of another one. What a credit note
// takes back, and what it leaves.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "common/errors.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/sales/credited_goods.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/missing_rates.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/texts_of_goods.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/trade_rows.h"
#include "rules/account_code.h"
#include "rules/issued_documents.h"
#include "rules/returned_goods.h"

#include <ranges>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

static bool delivers(DocumentKind kind)
{
    return kind != DocumentKind::pro_forma && kind != DocumentKind::credit_note;
}

// ---- Copies

// Only the order knows what was typed in it, and what was proposed on its day.
template <class Row> static std::uint32_t terms_of_order(const Row& copied)
{
    constexpr std::uint32_t of_its_own = row_term::turns_along | row_term::left_as_it_was
        | row_term::in_currency(row_term::price | row_term::discount);
    return has_ordered_goods(copied) ? ordered_row(copied)[DBRO::typed_terms] & ~of_its_own : 0;
}

void DocumentCard::take_copied_rows()
{
    original = stored;
    if (kind_of(original.head) == DocumentKind::pro_forma)
        take_orders_of_pro_forma();
    for (Row& row : rows()) {
        const auto place = static_cast<std::size_t>(row.number()) - 1;
        const std::uint32_t agreed = place < original.rows.size() ? terms_of_order(original.rows[place]) : 0;
        constexpr std::uint32_t of_original = row_term::turns_along | row_term::on_no_other_paper;
        row.set(DBRI::typed_terms, (row[DBRI::typed_terms] & ~of_original) | agreed);
        row.set(DBRI::returned_lot, 0);
        if (place < original.rows.size() && is_transfer(original.head[DBDF::causal]))
            remember_order_of_trial(row, original.rows[place]);
    }
}

// The line above a copied row that names the note it was delivered by.
struct LineAboutNote {
    std::string text;
};

static void remember_notes(Rows& rows)
{
    std::string note;
    for (Row& row : rows) {
        if (names_note(row.record<DBRI::Stored>()))
            note = row[DBRI::description];
        row.extra<LineAboutNote>().text = note;
    }
}

// But for those that somebody has typed
static void leave_out_notes(Rows& rows)
{
    for (int number = rows.count(); number > 0; --number) {
        const auto row = rows[number].record<DBRI::Stored>();
        if ((is_about_notes(row) || names_receipt(row)) && !rows[number].was_typed(DBRI::description.id))
            rows.remove(rows[number]);
    }
}

void DocumentCard::name_copied_notes()
{
    std::string note;
    for (int number = 1; number <= rows().count(); ++number) {
        const std::string line = rows()[number].extra<LineAboutNote>().text;
        if (line.empty() || line == note)
            continue;
        note = line;
        make_description(trade.insert_row(static_cast<std::size_t>(number++) - 1), line);
    }
}

void DocumentCard::take_copied_document()
{
    gives_part_back = false;
    const std::int32_t number = original.number();
    original.head.assign(RecordView<DBDF::Stored>(card->bytes()));
    original.head.set(DBDF::internal_number, number);
    copied_vat.clear();
    for (const Row& row : rows())
        copied_vat.try_emplace(row[DBRI::vat_code],
            CopiedVat {row[DBRI::vat_rate], row[DBRI::typed_terms] & row_term::without_whole_discount});
    remember_notes(rows());
    copies_repair = is_of_repair(original);
    take_money_of_copy();
    if (takes_back()) {  // the copied note has lowered its own item
        head.set(DBDF::open_item, "");
        name_only_item();
    }
    leave_sold_trial();
    const bool was_fetched = original.head[DBDF::fetched_invoice] != 0;
    if (was_fetched || (is_sales_invoice(kind_of(head)) && gives_back_goods_of_others(head[DBDF::causal]))) {
        const auto type = find_record(TBTD::by_code(head[DBDF::type]));  // the causal is its first note's
        head.set(DBDF::causal, type[TBTD::TDCM]);
        take_causal(trade.head);
    }
    if (original.head[DBDF::work_invoice] != 0)  // it has charged the original's goods alone
        head.set(DBDF::to_invoice, true);
    leave_returned_goods();
    write_due_dates(trade.head, {});
    head.set(DBDF::date, proposed_date()).set(DBDF::credit_state, DBDF::within_credit);
    if (head[DBDF::delivered_on] < head[DBDF::date])
        head.set(DBDF::delivered_on, 0);
    head.set(DBDF::number, new_document(head[DBDF::type], proposed_date()).head[DBDF::number]);
}

void DocumentCard::give_pieces(Row& row, const rules::RowQuantity& quantity, const rules::Dec& pieces)
{
    row.set(DBRI::quantity, quantity);
    row.set(DBRI::fiscal_quantity, pieces);
    show_row(row);
}

// What no other credit note has taken back of the invoice is proposed. What was typed stays.
void DocumentCard::leave_credited_goods()
{
    to_credit = pieces_to_credit(original);
    std::vector<Row*> copied;
    Document sold = original;
    sold.rows.clear();
    for (Row& row : rows()) {
        copied.push_back(&row);
        sold.rows.emplace_back(rows().stored(row));
    }
    const std::vector<rules::Dec> left = pieces_to_credit(sold);
    std::vector<GoodsLine> lines;
    std::vector<bool> stays;
    for (std::size_t i = 0; i < copied.size(); ++i) {
        const Row& row = *copied[i];
        const bool is_text = rules::is_description(row[DBRI::article]) && row[DBRI::net_price] == LireEuro();
        lines.push_back(
            is_text ? line_of(row[DBRI::article], row.blank(DBRI::description)) : GoodsLine::article);
        stays.push_back(
            left[i].sign() != 0 || left[i] == row[DBRI::fiscal_quantity] || row.was_typed(DBRI::quantity.id));
    }
    const bool loses_goods = std::ranges::count(stays, false) != 0;
    const std::size_t left_before = left_out_of_copy.size();
    const auto takers = takers_of(lines, stays);
    for (std::size_t i = copied.size(); i-- > 0;) {
        Row& row = *copied[i];
        const rules::RowUnit held {row[DBRI::quantity], row[DBRI::fiscal_quantity]};
        if (loses_goods && !takers[i]) {
            left_out_of_copy.push_back({&row, row.number(), {}});
            rows().remove(row);
        } else if (left[i] != held.pieces && !row.was_typed(DBRI::quantity.id)) {
            left_out_of_copy.push_back({&row, 0, held});
            give_pieces(row, held.holding(left[i]), left[i]);
        }
    }
    if (left_out_of_copy.size() != left_before)
        tell("Ciò che è già stato accreditato non è nella copia.");
}

// A month's invoice has what was sold and what was repaired: the customer's own machine isn't loaded with
// what comes back. What the repair was charged on its row stays.
void DocumentCard::leave_goods_of_others()
{
    if (!has_sold_goods(original))
        return;
    const auto notes = notes_named_in(original);
    for (int number = rows().count(); number > 0; --number) {
        Row& row = rows()[number];
        const auto note = notes.find(row.extra<LineAboutNote>().text);
        if (note == notes.end() || !gives_back_goods_of_others(note->second[DBDF::causal]) || !has_stock(row)
            || row.was_typed(DBRI::quantity.id))
            continue;
        if (!row.blank(DBRI::price)) {
            row.set(DBRI::article, description_code);
            show_row(row);
            continue;
        }
        left_out_of_copy.push_back({&row, number, {}});
        rows().remove(row);
        tell("La merce del cliente, tornata dopo la riparazione, non è nella copia.");
    }
}

// The lines about the notes of delivered goods are written afresh when all rows are there.
bool DocumentCard::copies_goods_of_notes() const
{
    return original.head[DBDF::moved_elsewhere] || kind_of(original.head) == DocumentKind::credit_note;
}

// To their places, which don't count the lines about notes.
void DocumentCard::put_back_left_out()
{
    to_credit.clear();
    if (!left_out_of_copy.empty())
        tell("");
    if (copies_goods_of_notes())
        leave_out_notes(rows());
    for (const auto& [row, place, held] : std::views::reverse(std::exchange(left_out_of_copy, {}))) {
        if (place != 0)
            rows().put_back(*row, place);
        else if (row->number() != 0 && !row->was_typed(DBRI::quantity.id))
            give_pieces(*row, held.quantity, held.pieces);
    }
}

// The customer reads on a credit note which invoice of his it takes back, be it in place of a reference of
// that, and which notes had brought the goods. What a copied note took back is no matter of this document.
void DocumentCard::follow_copied_invoice(bool takes_back)
{
    const bool copies_note = kind_of(original.head) == DocumentKind::credit_note;
    const bool is_his = head[DBDF::party] == original.head[DBDF::party];
    const std::string invoice = invoice_in_words(reference_of(original.head), original.head[DBDF::date]);
    for (const auto& reference : {DBDF::contact, DBDF::more_reference}) {
        const std::string copied = original.head[reference];
        if (head[reference] == invoice)
            head.set(reference, is_his ? copied : "");
        if (copies_note && head[reference] == copied && names_invoice(copied))
            head.set(reference, "");
    }
    put_back_left_out();
    leave_goods_of_others();
    lots->propose({});
    if (!takes_back || !is_his)
        return;
    const auto& place = head.blank(DBDF::contact) ? DBDF::contact : DBDF::more_reference;
    if (head.blank(place) || head[place] == original.head[place])
        head.set(place, invoice);
    leave_credited_goods();
    if (copies_goods_of_notes())
        name_copied_notes();
    if (keeps_lots(LotUse::load))
        lots->propose(lots_to_credit(original));
}

// A credit note takes back at the VAT that was invoiced, and a deposit at what was paid for it.
void DocumentCard::take_vat_of_copy()
{
    const DocumentKind copied = kind_of(original.head);
    const bool takes_back = kind_of(head) == DocumentKind::credit_note && copied != DocumentKind::credit_note
        && original.head[DBDF::confirmed] && is_posted_to_the_ledger(copied);
    head.set(DBDF::takes_back, false);
    follow_copied_invoice(takes_back);
    trade.keeps_rates = takes_back;
    if (!takes_back)
        return;
    take_back(trade.head, {document_fields.head, original.head.bytes()});
    for (Row& row : rows())
        if (const auto copied = copied_vat.find(row[DBRI::vat_code]); copied != copied_vat.end()) {
            const auto& [rate, without_whole_discount] = copied->second;
            row.set(DBRI::vat_rate, rate);
            row.set(DBRI::typed_terms,
                (row[DBRI::typed_terms] & ~row_term::without_whole_discount) | without_whole_discount);
        }
}

// The copied one, or what the copied credit note took back: it is the card that is open by then.
Record<DBDF::Stored> DocumentCard::invoice_written_again() const
{
    return kind_of(original.head) == DocumentKind::credit_note ? credited_invoice(original.head).head
                                                               : original.head;
}

// Unless the copy has both advances again, a row that took off a third part would be a gift. It waits with
// what was credited before: should the copy become a credit note, it is back.
void DocumentCard::leave_out_advances_in_rows()
{
    const auto is_free = [this](const auto& slot) { return head[slot].blank(DBDF::Advance::document); };
    if (takes_back() || kind_of(original.head) == DocumentKind::pro_forma
        || std::ranges::none_of(DBDF::advance, is_free))
        return;
    const std::set<std::string> codes = codes_taken_off_by_rows(original);
    for (int place = rows().count(); place > 0; --place) {
        Row& row = rows()[place];
        const int sign = row[DBRI::quantity].sign() * in_account_currency(row[DBRI::price]).sign();
        if (!rules::is_description(row[DBRI::article]) || sign >= 0 || !codes.contains(row[DBRI::vat_code])
            || row.was_typed(DBRI::quantity.id))
            continue;
        left_out_of_copy.push_back({&row, place, {}});
        rows().remove(row);
        tell("La riga che scalava un acconto non è nella copia.");
    }
}

// A deposit that somebody has typed over it stays. It is told, for nobody knows whether the money was given
// back.
void DocumentCard::take_deposit_of_copy()
{
    const auto invoice = invoice_written_again();
    const LireEuro free = deposit_given_back(invoice, money_of(head));
    const bool is_his = makes_bills(kind_of(head)) && head[DBDF::party] == original.head[DBDF::party];
    if (free == LireEuro() || (is_his ? !head.blank(DBDF::down_payment) : head[DBDF::down_payment] != free))
        return;
    head.set(DBDF::down_payment, is_his ? free : LireEuro());
    tell(is_his ? "La caparra della fattura " + reference_of(invoice) + " si detrae qui." : "");
}

// What was paid beforehand is deducted once: again where the original was credited. A credit note takes back
// what was invoiced: with its advances, and at its rate.
void DocumentCard::take_money_of_copy()
{
    keep_typed(by_orders::payments | by_orders::advances);
    head.set(DBDF::down_payment, {}).set(DBDF::cash_on_delivery, {});
    for (const auto& extra : DBDF::extra)
        head[extra].assign(Record<DBDF::Extra::Stored>());
    for (const auto& advance : DBDF::advance) {
        std::ranges::fill(head[advance].bytes(), std::byte {});
        if (takes_back() && kind_of(original.head) != DocumentKind::credit_note)
            head[advance].assign(original.head[advance]);
    }
    take_vat_of_copy();
    take_rate_of_copy(trade.head);
    if (takes_back() && original.head[DBDF::currency] == head[DBDF::currency]) {
        const LireEuro charged = rates_charged(original.head);
        head.set(DBDF::lire_rate, charged.lire).set(DBDF::exchange_rate, charged.euro);
    }
    if (makes_bills(kind_of(head)) && head[DBDF::party] == original.head[DBDF::party]) {
        const auto invoice = invoice_written_again();
        for (const auto& advance : DBDF::advance)
            if (const auto free = advance_given_back(invoice, invoice[advance], money_of(head)))
                head[advance].assign(*free);
    }
    leave_out_advances_in_rows();
    take_deposit_of_copy();
    if (!takes_back() && kind_of(original.head) == DocumentKind::pro_forma)
        take_payments_of_pro_forma();
}

bool DocumentCard::is_copy_for(std::string_view party) const
{
    return arch_scheda_is_new() == 2 && original.head[DBDF::party] == party;
}

static int side_of_returns(DocumentHead note)
{
    return direction_of(note) == DBMV::load ? 1 : -1;
}

static bool brings_back(const Document& note, const std::set<std::string>& goods)
{
    return std::ranges::any_of(note.rows, [&](const auto& row) {
        return row[DBRI::quantity].sign() == side_of_returns(note.head) && goods.contains(row[DBRI::article]);
    });
}

static bool only_brings_back(const Document& note)
{
    return std::ranges::none_of(note.rows,
        [&](const auto& row) { return row[DBRI::quantity].sign() == -side_of_returns(note.head); });
}

// What a note brought back comes off the month's invoice.
std::int32_t DocumentCard::ask_about_open_note()
{
    are_other_returns = false;
    if (!window || !card->is_new() || !takes_back())
        return 0;
    std::set<std::string> goods;
    for (const Row& row : rows())
        if (rules::names_article(row[DBRI::article]))
            goods.insert(row[DBRI::article]);
    for (const auto& open : scan(DBDF::by_party(head[DBDF::party]))) {
        Document note;
        if (get_stato_docfisc(open) != DocumentState::to_invoice || !read_card(open.id, note).ok()
            || !brings_back(note, goods))
            continue;
        const bool is_other_goods = agreed("Il DdT " + reference_of(note.head) + " del "
                + date_text(note.head[DBDF::date], date_form::separators)
                + " è ancora da fatturare, e la sua fattura toglie già questa merce. "
                + (only_brings_back(note)
                        ? "Per accreditarla qui, scegli prima No in «Da fatturare» sul DdT. "
                        : "")
                + "Vuoi accreditare altra merce?",
            "&Accredita altra merce");
        if (!is_other_goods)
            return refuse_at(DBDF::type, database::code::cancelled);
        are_other_returns = true;
        return 0;
    }
    return 0;
}

// A credit note for an invoice whose VAT waits for its payment lowers that invoice's item, and what waits
// with it. By itself it would give back VAT that was never due.
std::string DocumentCard::item_to_lower(DocumentHead note) const
{
    const auto copied = find_record(TBCC::by_code(original.head[DBDF::reason]));
    if (!is_copy_for(note[DBDF::party]) || kind_of(note) != DocumentKind::credit_note
        || !database::defers_vat(copied[TBCC::vat_handling]))
        return {};
    const std::string item = database::item_reference(original.head[DBDF::date], reference_of(original.head));
    return has_record(database::item_key(note[DBDF::party], item)) ? item : std::string();
}

void DocumentCard::name_item_to_lower()
{
    const std::string item = item_to_lower(head);
    if (!item.empty() || !moves_open_items(find_record(TBCC::by_code(head[DBDF::reason]))))
        head.set(DBDF::open_item, item);
}

// ---- Another type

// Whatever a person types: what comes back on an order has the sign that this kind of document gives it.
static bool stands_on_other_side(const Row& row, DocumentKind kind)
{
    const int ordered = ordered_sign(row.record<DBRI::Stored>());
    return ordered < 0 && row[DBRI::quantity].sign() == -rules::in_document(ordered, ordered, kind);
}

// What has become a return with its document is one still, of however many pieces.
void DocumentCard::put_on_its_side(Row& row)
{
    if (stands_on_other_side(row, kind_of(head)))
        row.set(DBRI::quantity, -row[DBRI::quantity]);
    const bool has_same_sign = row[DBRI::quantity].sign() == row[DBRI::fiscal_quantity].sign();
    if (!has_same_sign || !takes_goods_back(trade.head))
        row.set(DBRI::typed_terms, row[DBRI::typed_terms] & ~row_term::turns_along);
}

void DocumentCard::turn(Row& row)
{
    lots->turn(row);
    give_pieces(row, -row[DBRI::quantity], -row[DBRI::fiscal_quantity]);
}

// A typed row stays as it is, unless the document now takes goods back and more of what was typed stands
// below zero than above, or it was a credit note without anything above. What has turned once always does: a
// type or a causal that goes to and fro leaves the rows as they were.
void DocumentCard::turn_returns(TradeHead before)
{
    const bool copies_invoice = head[DBDF::takes_back] || DocumentHead(before.bytes)[DBDF::takes_back];
    const bool took_back = takes_goods_back(before), takes_back = takes_goods_back(trade.head);
    const auto is_typed
        = [this](const Row& row) { return is_article(trade_row(row)) && row[DBRI::order] == 0; };
    const auto has_turned
        = [](const Row& row) { return (row[DBRI::typed_terms] & row_term::turns_along) != 0; };
    bool sells = false;
    LireEuro worth;
    for (const Row& row : rows())
        if (is_typed(row) && !has_turned(row)) {
            sells |= row[DBRI::quantity].sign() > 0;
            worth = sum(worth, rules::amount_of(row[DBRI::quantity].typed(), row[DBRI::net_price]));
        }
    const bool was_credit_note = kind_of(DocumentHead(before.bytes)) == DocumentKind::credit_note;
    const bool all_turn = !copies_invoice
        && (takes_back ? !sells || in_account_currency(worth).sign() < 0 : was_credit_note && !sells);
    for (Row& row : rows()) {
        const bool turns_typed = has_turned(row) ? took_back != takes_back : all_turn;
        if (is_typed(row) ? turns_typed : stands_on_other_side(row, kind_of(head)))
            turn(row);
        if (is_typed(row) && all_turn)
            row.set(DBRI::typed_terms, row[DBRI::typed_terms] | row_term::turns_along);
    }
}

// What this document had taken of its order itself is to leave again.
bool DocumentCard::is_still_to_leave(const Row& row) const
{
    const bool had_taken = delivers(kind_of(stored.head)) && !stored.rows.empty();
    return takes_back() && ordered_sign(row.record<DBRI::Stored>()) > 0 && (had_taken || is_awaited(row));
}

bool DocumentCard::has_goods_to_leave() const
{
    for (const Row& row : rows())
        if (is_still_to_leave(row))
            return true;
    return false;
}

// Until their rows have gone, or the document is no credit note any more.
void DocumentCard::tell_goods_to_leave()
{
    const bool was_told = std::exchange(tells_goods_to_leave, has_goods_to_leave());
    if (tells_goods_to_leave && !was_told)
        tell("La merce che l'ordine deve ancora consegnare non va nella nota di credito: togli la sua riga.");
    else if (was_told && !tells_goods_to_leave)
        tell("");
}

// What was typed over them stays.
void DocumentCard::leave_expenses_of_orders(DocumentHead before)
{
    left_expenses.reset();
    const auto orders = orders_of_goods();
    if (orders.empty())
        return;
    left_expenses = LeftExpenses {{}, exchange_of(trade.head).rates};
    for (const OrderedExpense& expense : expenses_by(orders, before))
        if (head[expense.field] == expense.amount) {
            left_expenses->of_orders.push_back(expense);
            head.set(expense.field, {});
        }
}

void DocumentCard::take_expenses_of_orders()
{
    const auto orders = orders_of_goods();
    if (orders.empty())
        return;
    const LireEuro rates = exchange_of(trade.head).rates;
    const LeftExpenses expenses = left_expenses.value_or(LeftExpenses {expenses_by(orders, head), rates});
    for (const auto& [expense, amount] : expenses.of_orders)
        if (head.blank(expense))
            head.set(expense, exchanged(amount, expenses.rates, rates));
}

// What the rows are worth, whatever is charged beside them.
static LireEuro worth_of(const auto& rows)
{
    LireEuro worth;
    for (const auto& row : rows)
        worth = sum(worth, rules::amount_of(row[DBRI::quantity].typed(), row[DBRI::net_price]));
    return worth;
}

// Whoever gives back a part of the goods has had them all brought. Without any it is the expenses that are
// credited. What is typed stays.
void DocumentCard::leave_expenses_of_part()
{
    if (is_final() || (!head[DBDF::takes_back] && !gives_part_back.value_or(false)))
        return;
    const Document& invoice = advances.credited(head);
    if (head[DBDF::currency] != invoice.head[DBDF::currency])
        return;
    const LireEuro worth = worth_of(rows());
    const bool is_part = head[DBDF::takes_back] && (worth != LireEuro() || !left_out_of_copy.empty())
        && exceeds(worth_of(invoice.rows), worth);
    if (std::exchange(gives_part_back, is_part).value_or(is_part) == is_part)
        return;
    bool has_changed = false;
    for (const auto& expense : order_expenses) {
        const LireEuro invoiced = invoice.head[expense], none;
        if (invoiced == none || head[expense] != (is_part ? invoiced : none))
            continue;
        head.set(expense, is_part ? none : invoiced);
        has_changed = true;
    }
    if (has_changed)
        tell(is_part ? "Torna una parte della merce: le spese della fattura non vengono accreditate." : "");
}

// It has become a credit note, or is none any more.
void DocumentCard::follow_credit(DocumentHead before, bool had_usual_charge)
{
    const bool is_copy = arch_scheda_is_new() == 2;
    if (is_copy) {
        take_money_of_copy();
        name_item_to_lower();
    }
    if (!head[DBDF::takes_back]) {
        takes_back() ? leave_expenses_of_orders(before) : take_expenses_of_orders();
        if (had_usual_charge && (takes_back() || head.blank(DBDF::collection)))
            df_updincasso(trade.head);
    }
    if (is_copy)
        take_head_as_it_is();
}

std::int32_t DocumentCard::dftx_has_changed()
{
    const auto type = find_record(TBTD::by_code(head[DBDF::type]));
    if (!type || kind_of(type) == DocumentKind::none || kind_of(type) >= DocumentKind::quote)
        return type || head.blank(DBDF::type) ? refusal::not_a_document_type : refusal::not_in_table;
    if ((head[DBDF::from_receipt] || is_invoice_of_notes(stored.head)) && !makes_bills(kind_of(type)))
        return refusal::goods_moved_before;
    if (rules::is_supplier(head[DBDF::party]) && kind_of(type) != DocumentKind::delivery_note)
        return refusal::only_notes_go_to_suppliers;
    // Only a confirmation writes its entry and its bills.
    if (is_final() && !is_posted_to_the_ledger(kind_of(stored.head))
        && is_posted_to_the_ledger(kind_of(type)))
        return refusal::confirmed_without_entry;
    // The month's invoices would charge its goods once more.
    if (is_final() && rules::is_in_the_ledger(stored.head, company_status())
        && !is_posted_to_the_ledger(kind_of(type)))
        return refusal::entry_would_stay;
    has_typed_type = true;
    const DocumentKind before = kind_of(head);
    std::vector<std::byte> as_before = followed_head();
    const bool has_usual_charge
        = head[DBDF::collection] == collection_charge({document_fields.head, as_before});
    const std::string reason = head[DBDF::reason];
    const bool has_typed_reason = reason != TradeCard::proposed_reason({document_fields.head, as_before});
    take_document_type(head);
    const auto numbering
        = [](DocumentHead of) { return counter_of(of[DBDF::type], of[DBDF::previous_year]).id; };
    if (is_final() && numbering(head) == numbering(stored.head))
        head.set(DBDF::number, stored.head[DBDF::number]).set(DBDF::suffix, stored.head[DBDF::suffix]);
    if (const std::string usual = usual_causal(head[DBDF::party]), of_type = head[DBDF::causal];
        usual != of_type) {
        head.set(DBDF::causal, usual);
        take_causal(trade.head, of_type);
    }
    take_lent_goods();
    leave_returned_goods();
    // The goods that a pro forma announces leave with another document.
    const bool is_of_pro_forma = kind_of(original.head) == DocumentKind::pro_forma;
    if (arch_scheda_is_new() == 2 && takes_back() && !is_of_pro_forma && !has_sold_goods(original)) {
        head.set(DBDF::causal, "").set(DBDF::transport_reason, "");
        if (has_goods())
            tell("La fattura non ha scaricato merce tua: la nota di credito non carica niente.");
    }
    if (arch_scheda_is_new() == 2 && takes_back() && is_gift(original.head[DBDF::causal]))
        tell("Questa merce era un omaggio: accredita solo ciò che il cliente ha pagato.");
    head.set(DBDF::reason, proposed_reason(trade.head));
    if (has_typed_reason && splits_payment(reason) && !head.blank(DBDF::office_code))
        head.set(DBDF::reason, suited_reason(kind_of(head), head[DBDF::reason], reason));
    else
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::reason);
    const bool changes_credit
        = (before == DocumentKind::credit_note) != (kind_of(head) == DocumentKind::credit_note);
    if (changes_credit)
        follow_credit(DocumentHead(as_before), has_usual_charge);
    turn_returns({document_fields.head, as_before});
    if (changes_credit) {
        tell_goods_to_leave();
        take_payments_of_kind();
    }
    follow_transport({document_fields.head, as_before});
    if (kind_of(made_of().head) == DocumentKind::pro_forma && !delivers(before) && delivers(kind_of(head)))
        deliver_announced();
    follow_orders();  // it may deliver them now
    show_kind();
    if (takes_back())
        forget_missing_goods();
    show_stock(rows().current());  // its goods may come back now
    return 0;
}

}
