// What only a customer's order has: the way it is evaded, advances, credit and costs.
#include "common/advances.h"
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/orders.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/accounting/chart.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/lookup.h"
#include "norvo/orders/delivery_dates.h"
#include "norvo/orders/evasion_window.h"
#include "norvo/orders/order_cards.h"
#include "norvo/orders/order_logic.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/table_values.h"
#include "norvo/trade/trade_head.h"
#include "records/TBCC.h"
#include "rules/money.h"

#include <array>
#include <map>

namespace norvo {

namespace {

// Tells the shared order card which fields of this form show the amounts, stock, due dates and
// evaded quantities that it works out.
constexpr OrderForms own_fields {.trade = {.row_amount = DBOR::FM02::amount,
                                     .on_hand = DBOR::FM02::on_hand,
                                     .committed = DBOR::FM02::committed,
                                     .on_order = DBOR::FM02::on_order,
                                     .goods = DBOR::FM04::goods,
                                     .expenses = DBOR::FM04::expenses,
                                     .summary_code = DBOR::FM03::summary_code,
                                     .summary_taxable = DBOR::FM03::summary_taxable,
                                     .summary_vat = DBOR::FM03::summary_vat,
                                     .due_date = DBOR::DUES::due_date,
                                     .due_amount = DBOR::DUES::due_amount,
                                     .due_kind = DBOR::DUES::due_kind},
    .row_open = DBOR::FM02::ROQV,
    .available = DBOR::FM02::available,
    .expected = DBOR::FM02::expected,
    .vat = DBOR::FM04::vat,
    .evaded_quantity = DBOR::EVAS::evaded_quantity,
    .open_quantity = DBOR::EVAS::open_quantity,
    .evaded_value = DBOR::EVAS::evaded_value,
    .open_value = DBOR::EVAS::open_value};

// Most overrides let OrderCard do its part first and then add what belongs to a customer's order.
// Messages about a save take a path of their own: checked() notes in as_before which documents
// keep old data, after_save() joins it to left_behind, and idle() tells it once and empties it.
class CustomerOrderCard final : public OrderCard<Selling> {
public:
    CustomerOrderCard()
        : OrderCard(own_fields)
    {
    }

    void rules(Rules& table) override;
    void row_rules(RowRules& table) override;
    void to_form(bool copy) override;
    void new_card(bool copy) override;
    void to_card() override;
    void command(Code object, int button) override;
    bool key(const platform::Event& event) override;
    void idle() override;

    std::int32_t check_causal(std::string_view code) const override;
    std::int32_t checked() override;
    void after_save(bool was_new) override;

private:
    // An order that differs from the other in one of these, say in its destination alone, isn't
    // taken for a repeat.
    bool is_repeated(RecordView<DBOR::Stored> other) const override
    {
        return agrees_with(other, DBOR::date, DBOR::total, DBOR::exchange_rate, DBOR::destination,
            DBOR::from_deposit, DBOR::traceability);
    }
    void article_taken(Row& row) override;
    void piece_counted(Row& row) override { propose_delivery(row); }
    Result add_up(DueDates due) override;
    void show_totals() override;
    std::int32_t advance_proposed(
        RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before) override;
    void advance_code_typed(RecordRef<DBDF::Advance::Stored> advance) override
    {
        follow_code(deducting(), advance);
    }
    // The two places refer to the head's own bytes, so what is written through them changes the
    // head at once.
    Deducting deducting() const
    {
        return {head[DBOR::party], money_of(head), totals.summary,
            {RecordRef<DBDF::Advance::Stored>(head[DBOR::advance[0]].bytes()),
                RecordRef<DBDF::Advance::Stored>(head[DBOR::advance[1]].bytes())}};
    }

    Found<TBTD::Stored> evasion_type() const { return find_record(TBTD::by_code(head[DBOR::evasion_type])); }
    std::int32_t check_evasion_type() const;
    void take_contact();
    void show_choices();
    void propose_delivery(Row& row);
    void mark_agreements();
    std::string documents_as_before(RecordView<DBOR::Stored> stored);

    AdvancesOfGoods advances;
    // Set by command() when an evasion has been started and is still going on, and cleared by
    // idle() when it is over.
    bool awaits_evasion = false;
    std::string left_behind;        // by the order, to be told once the card says that it is saved
    std::string as_before;          // which documents keep what the order had
    Record<DBOR::Stored> as_shown;  // without what was refunded of its advances
    RemainingCredit credit;
};

void CustomerOrderCard::to_form(bool copy)
{
    OrderCard::to_form(copy);
    // What was followed for the order shown before must not reach this one.
    advances = {};
    if (leave_out_refunded(head))
        show_head();
    // Taken after the refunded advances are left out, so that to_card() can tell what the user
    // changed from what was merely hidden.
    as_shown.assign(head);
}

void CustomerOrderCard::new_card(bool copy)
{
    OrderCard::new_card(copy);
    if (!copy)
        return;
    // The dates copied with the rows were meant for the other order, so they are proposed anew.
    for (Row& row : rows())
        propose_delivery(row);
}

// ---- The head

void CustomerOrderCard::rules(Rules& table)
{
    using namespace DBOR::COST;
    OrderCard::rules(table);
    on_change(table, {DBOR::evasion_type}, [this] { return check_evasion_type(); });
    on_change(table, {DBOR::evasion, DBOR::credit_state, DBOR::review_passed});
    // The down payment changes what is left to fall due, so the due dates are worked out again
    // instead of being kept.
    on_change(table, {DBOR::down_payment}, {}, DueDates::afresh);
    on_change(table, {DBOR::destination}, [this] { take_contact(); });
    // Credit was granted to the former customer and doesn't pass to the new one.
    on_change(table, {DBOR::party}, [this] {
        if (has_replaced_party() && head[DBOR::credit_state] == DBDF::credit_granted)
            head.set(DBOR::credit_state, DBDF::within_credit);
        // A destination other than the customer has its own rule above, and its contact stays when
        // the customer changes.
        if (head[DBOR::destination] == head[DBOR::party])
            take_contact();
    });
    advance_rules(table, {ORN1, first_number, first_date, ORM1, first_code, ORX1}, DBOR::advance[0]);
    advance_rules(table, {ORN2, second_number, second_date, ORM2, second_code, ORX2}, DBOR::advance[1]);
    // Fields that show_choices() reads have to be listed here, or the form keeps showing the
    // choices of the former value.
    table.on(
        {DBOR::type, DBOR::party, DBOR::evasion, DBOR::reason, DBOR::review_passed, DBOR::delivery_terms},
        [this](CardLogic&) { show_choices(); });
}

// A reseller notes whom to ask for at the destination.
void CustomerOrderCard::take_contact()
{
    if (!is_on(program_option::reseller))
        return;
    const auto place = find_record(DBCF::by_code(head[DBOR::destination]));
    // Replaces whatever was typed in these four fields.
    head.set(DBOR::contact, place[DBCF::CFrn]).set(DBOR::telephone, place[DBCF::CFrt]);
    head.set(DBOR::remarks, place[DBCF::CFrm]).set(DBOR::more_reference, place[DBCF::CFr2]);
}

void CustomerOrderCard::show_choices()
{
    hide({DBOR::credit_state}, !is_watched(find_record(DBCF::by_code(head[DBOR::party]))));
    // An order evaded into a movement becomes no document, so it has no document type to choose.
    allow({DBOR::evasion_type}, head[DBOR::evasion] != DBOR::into_movement);
    allow({DBOR::corrective_actions}, !head[DBOR::review_passed]);
    allow({DBOR::public_document},
        find_record(TBCC::by_code(head[DBOR::reason]))[TBCC::open_items] > lcap::opens);
    // Cleared first, so that nothing from the former delivery terms can stay behind.
    clear(DBOR::SHIP::carriage);
    xxtc_has_changed(head[DBOR::delivery_terms], *this, DBOR::SHIP::carriage);
}

std::int32_t CustomerOrderCard::check_evasion_type() const
{
    const rules::DocumentKind kind = kind_of(evasion_type());
    // Relies on the order of DocumentKind: every kind before quote, except none, counts as a sale.
    // A kind added to that enumeration has to stand on the right side of quote. A blank type is
    // accepted too.
    const bool sells = kind != rules::DocumentKind::none && kind < rules::DocumentKind::quote;
    return sells || head.blank(DBOR::evasion_type) ? 0 : refusal::not_a_document_type;
}

// The causal is that of the document which the order will become.
std::int32_t CustomerOrderCard::check_causal(std::string_view code) const
{
    const auto causal = find_record(TBCM::by_code(code));
    // A causal that isn't found, or an order evaded into a movement, passes here with 0. The
    // lookup of causals uses this same check to choose what it offers.
    return causal && head[DBOR::evasion] != DBOR::into_movement ? ckcaus(kind_of(evasion_type()), causal).code
                                                                : 0;
}

// ---- Totals

Result CustomerOrderCard::add_up(DueDates due)
{
    // The advances depend on the totals and the totals on the advances. So the order is added up
    // once, the advances follow its VAT summary, and if that changed them everything is added up
    // again, with new due dates. A failed sum skips the second round, but the credit is updated in
    // either case.
    Result added = OrderCard::add_up(due);
    if (added.ok() && advances.follow(deducting().places, totals.summary))
        added = OrderCard::add_up(DueDates::afresh);
    update_orsf(head, credit);
    return added;
}

void CustomerOrderCard::show_totals()
{
    OrderCard::show_totals();
    set(DBOR::COST::ORT1, advance_of(head, 0));
    set(DBOR::COST::ORT2, advance_of(head, 1));
    set(DBOR::COST::advances, advances_of(head));
    set(DBOR::COST::to_pay, totals.owed);
}

// As a document would take it off.
std::int32_t CustomerOrderCard::advance_proposed(
    RecordRef<DBDF::Advance::Stored> advance, RecordView<DBDF::Advance::Stored> before)
{
    namespace Advance = DBDF::Advance;
    // An otherwise empty order, which holds just what the second place had before, so that
    // purchase_behind() answers for that place alone.
    Record<DBOR::Stored> former;
    // The place is known by its address. This works because `advance` refers to the head's own
    // bytes and would fail with a copy.
    if (advance.bytes().data() == head[DBOR::advance[1]].bytes().data())
        former[DBOR::advance[1]].assign(RecordView<DBOR::Advance::Stored>(before.bytes()));
    // The usual case: no purchase stood in this place, and the document's remaining amount is
    // proposed.
    if (purchase_behind(former) == 0)
        return take_rest(deducting(), advance, before);
    // A place held by a purchase can't be given to a document. If no document was typed, what
    // stood there before is put back.
    if (!advance.blank(Advance::document))
        return refusal::purchase_in_its_place;
    advance.assign(before);
    return 0;
}

// ---- The rows

void CustomerOrderCard::row_rules(RowRules& table)
{
    OrderCard::row_rules(table);
    // Both change the number of pieces awaited, and with it the date. The 0 after the comma
    // accepts the change.
    for (const FieldId counts : {FieldId(DBRO::quantity), FieldId(DBRO::unit)})
        table.changed(counts, [this](Row& row) { return propose_delivery(row), 0; });
    table.saving(DBRO::price, [](Row& row) {
        // A reseller's row with a VAT code and a price must also have a cost. Rows without a VAT
        // code or with a price of zero are let through.
        const bool lacks_cost = !row.blank(DBRO::vat_code) && row[DBRO::price] != rules::LireEuro()
            && row[DBRO::cost] == rules::LireEuro();
        return lacks_cost && is_on(program_option::reseller) ? refusal::reference_cost_missing : 0;
    });
}

// What is scanned, sold by the area or part of a kit has its quantity already.
void CustomerOrderCard::article_taken(Row& row)
{
    OrderCard::article_taken(row);
    // Without a quantity there is nothing to propose yet. The rule on the quantity does it once
    // one is typed.
    if (!row.blank(DBRO::quantity))
        propose_delivery(row);
}

void CustomerOrderCard::propose_delivery(Row& row)
{
    if (!trade.article_of(trade_row(row)) || !is_on(program_option::dates_from_purchases))
        return;
    // Fills the fields for stock on hand and committed that are read below, so it has to come
    // first.
    show_stock(row);
    // This row's own pieces are taken off the committed ones, or they would compete with
    // themselves. With 10 on hand and 12 committed, 4 of them for this row, the call gets 4, 10
    // and 8.
    const rules::Dec wanted = awaited_pieces(row);  // which are among those committed
    row.set(DBRO::delivery_date,
        get_data_consegna_vantor(
            row[DBRO::article], wanted, row[DBOR::FM02::on_hand], row[DBOR::FM02::committed] - wanted));
}

// ---- Saving

// A reseller reads in the second carrier's place what agreements the rows have: SB some, ! another
// customer's, # several. What was typed there follows them.
void CustomerOrderCard::mark_agreements()
{
    // Four places: two for SB, one for ! and one for #. Two rows with different agreements, one of
    // them another customer's, give "SB!#", and rows without agreements give four blanks.
    std::string marks = "    ";
    std::string first;
    for (const Row& row : rows()) {
        const std::string agreement = row[DBRO::agreement];
        if (agreement.empty())
            continue;
        if (first.empty())
            first = agreement;
        marks.replace(0, 2, "SB");
        if (warns(check_agreement(trade, agreement)))
            marks[2] = '!';
        if (agreement != first)
            marks[3] = '#';
    }
    // Written to the card that is about to be saved, not to the head on the form.
    RecordRef<DBOR::Stored> order(card->bytes());
    std::string typed = order[DBOR::second_carrier_text];
    // Filled up to four characters, so that the tests of the third and fourth can't read past the
    // end.
    typed.resize(std::max(typed.size(), marks.size()), ' ');
    // Marks from an earlier save are replaced, not pushed along. If one agreement is left,
    // "SB!#Corriere" becomes "SB  Corriere", and so does "Corriere", which had no marks. Four
    // blanks count as marks too.
    const bool has_marks = (typed.starts_with("  ") || typed.starts_with("SB"))
        && (typed[2] == ' ' || typed[2] == '!') && (typed[3] == ' ' || typed[3] == '#');
    order.set(DBOR::second_carrier_text, marks + typed.substr(has_marks ? marks.size() : 0));
}

void CustomerOrderCard::to_card()
{
    OrderCard::to_card();
    if (is_on(program_option::reseller)
        && card->rows() > 0)  // not each time that the head alone is asked for
        mark_agreements();
    // An advance that is still as it was shown gets back its stored content, with the refunded
    // part that to_form() left out. One that the user has changed is saved as typed.
    for (const auto& slot : DBOR::advance)  // the credit note may yet be deleted
        if (!card->is_new() && std::ranges::equal(head[slot].bytes(), as_shown[slot].bytes()))
            RecordRef<DBOR::Stored>(card->bytes())[slot].assign(stored_head[slot]);
}

void CustomerOrderCard::command(Code object, int button)
{
    if (object != order_button::all || button != order_button::evade)
        return OrderCard::command(object, button);
    // evade_order() is given just the number, so what is on the form has to be saved before. If
    // the save is refused, nothing is evaded.
    if (!holder->save_and_stay())
        return;
    evade_order(card->number());
    awaits_evasion = is_evading();
}

// What a public office pays by, on the order and on its documents.
static constexpr std::pair<TypedField<DBOR::Stored, std::string>, TypedField<DBDF::Stored, std::string>>
    references[] = {{DBOR::traceability, DBDF::traceability}, {DBOR::their_reference, DBDF::their_reference},
        {DBOR::office_code, DBDF::office_code}};

// Those that may still be corrected: a note until its invoice is there, an invoice until it is confirmed.
std::string CustomerOrderCard::documents_as_before(RecordView<DBOR::Stored> stored)
{
    // Starts with the new net price of every row and then drops those that equal the stored price.
    // If rows 1 and 2 were stored at 10 and 5 and row 1 is now 12, just row 1 with 12 is left. It
    // has to run before the save, while the old rows can still be read.
    std::map<std::int32_t, rules::LireEuro> corrected;  // by the places that the documents name
    for (const Row& row : rows())
        corrected[row.stored_number()] = row[DBRO::net_price];
    for (const auto& row : scan(DBRO::by_head(card->number())))
        if (const auto now = corrected.find(row[DBRO::row]);
            now != corrected.end() && now->second == row[DBRO::net_price])
            corrected.erase(now);
    // Rows that aren't stored yet have no former price that a document could keep.
    corrected.erase(0);
    const auto has_changed
        = [&](const auto& reference) { return head[reference.first] != stored[reference.first]; };
    const bool has_other_references = std::ranges::any_of(references, has_changed);
    std::string documents;
    // Spares the scan of all the customer's documents when nothing has changed that they could
    // hold.
    if (corrected.empty() && !has_other_references)
        return documents;
    for (const auto& document : scan(DBDF::by_party(head[DBOR::party]))) {
        const rules::DocumentKind kind = kind_of(document);
        const bool is_note = kind == rules::DocumentKind::delivery_note;
        if (kind == rules::DocumentKind::credit_note
            || (is_note ? is_invoiced(document) : bool(document[DBDF::confirmed])))
            continue;
        // Counts if the document still has the order's former value of a reference that has now
        // changed. One that was given another value since is left alone.
        const bool has_reference = std::ranges::any_of(references, [&](const auto& reference) {
            return has_changed(reference) && document[reference.second] == stored[reference.first];
        });
        // Looks for a row that came from this order. After a changed reference any such row will
        // do, otherwise its price must differ from the corrected one. One row is enough, and the
        // break keeps the document from being named twice.
        for (const auto& row : scan(DBRI::by_head(document[DBDF::internal_number])))
            if (const auto now = corrected.find(row[DBRI::order_row]); row[DBRI::order] == card->number()
                && (has_reference || (now != corrected.end() && now->second != row[DBRI::net_price]))) {
                const std::string name = document[DBDF::type] + " " + reference_in_words(document);
                add_to_list(documents,
                    document[DBDF::confirmed] ? name : name + " del " + day_in_words(document[DBDF::date]));
                break;
            }
    }
    if (documents.empty())
        return documents;
    // If references and prices have both changed, the message speaks of the data in general.
    return (has_other_references ? "I dati di prima restano in: " : "Il prezzo di prima resta in: ")
        + documents;
}

// Who was asked for the rest of it owes more, once the deposit was less.
std::int32_t CustomerOrderCard::checked()
{
    if (const std::int32_t answer = OrderCard::checked())
        return answer;
    // A new order has no stored record, so it has neither documents nor a deposit to compare.
    const auto stored = record_by_id<DBOR::Stored>(card->id());
    // Set anew at each check, so that a save given up halfway leaves no old message behind.
    // Without a window there is nobody to tell.
    as_before = window && stored ? documents_as_before(stored) : "";
    if (!stored || stored[DBOR::down_payment] == head[DBOR::down_payment])
        return 0;
    const DepositTaken taken = deposit_taken(stored);
    // The deposit was taken in the currency of the stored order, while the new down payment is in
    // that of the form, which may have changed.
    const rules::LireEuro amount = exchanged(taken.amount, money_of(stored), money_of(head));
    // With 300 already taken, a down payment lowered to 200 raises the question, and one raised to
    // 400 doesn't.
    if (!exceeds(amount, head[DBOR::down_payment]))
        return 0;
    // Nobody can answer a question without a window, so the warning is returned at the field.
    if (!window)
        return refuse_at(DBOR::down_payment, warning::deposit_taken_before);
    const std::string in_words = amount_in_list(rules::in_account_currency(amount));
    const std::string question = MGetString(text_id::ORCT,
        {joined_words({in_words, foreign_symbol(trade.head)}, " "), first_lines(taken.documents)});
    return ask_before_save(*this, question, DBOR::down_payment);
}

// What he ordered may not be wanted any more, though he has paid for it.
void CustomerOrderCard::after_save(bool was_new)
{
    OrderCard::after_save(was_new);
    if (window && !head[DBOR::fully_evaded])
        left_behind = money_left(std::array {card->number()}, Record<DBDF::Stored>());
    // The exchange empties as_before, or the next save would tell it again.
    if (!as_before.empty())
        add_to_list(left_behind, std::exchange(as_before, {}), " · ");
}

// Null until install_order_to_distributor() is called, and until then the key is left to
// OrderCard.
static Result (*order_to_distributor)(std::int32_t) = nullptr;

bool CustomerOrderCard::key(const platform::Event& event)
{
    const bool passes_on = event.modifiers & platform::modifier::command && event.letter == U'=';
    if (!passes_on || !is_on(program_option::reseller) || !order_to_distributor)
        return OrderCard::key(event);
    // The function gets just the order's number, so the form is saved first, and shown again
    // afterwards in case the order was changed. The key counts as used even when the save is
    // refused.
    if (holder->save_and_stay()) {
        ignore(order_to_distributor(card->number()), "it has been told");
        holder->show_again();
    }
    return true;
}

// Once the document or the movement is closed, the order shows what it has evaded.
void CustomerOrderCard::idle()
{
    if (awaits_evasion && !is_evading()) {
        awaits_evasion = false;
        // A card that is being edited isn't read again, as that would lose what has been typed.
        if (open_card_window(*archive)->card.state() == CardState::viewing)
            holder->show_again();
    }
    // Emptied before tell() runs, so that an idle call made while the message is open doesn't tell
    // it twice.
    if (!left_behind.empty())
        tell(std::exchange(left_behind, {}));
    OrderCard::idle();
}

}

std::unique_ptr<CardLogic> new_customer_order_card()
{
    return std::make_unique<CustomerOrderCard>();
}

void install_order_to_distributor(Result (*generate)(std::int32_t order))
{
    // Replaces any function given before, and a null one turns the key off.
    order_to_distributor = generate;
}

void order_causals_lookup(ListLogic& list)
{
    // Offers the causals that the card itself would accept. The cast holds because this lookup is
    // attached to the causal of customer orders, and it must not be given to a field of another
    // card.
    offer_suitable(list, TBCM::code, DBOR::code, [](CardLogic& card, const std::string& causal) {
        return static_cast<CustomerOrderCard&>(card).check_causal(causal);
    });
}

}
