// What is typed into the head of a document.
#include "norvo/sales/document_logic.h"

#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "common/movements.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "norvo/accounting/reasons.h"
#include "norvo/cards/first_question.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/year_question.h"
#include "rules/account_code.h"

namespace norvo {

using rules::DocumentKind;

static constexpr std::string_view asks_for_foreign_descriptions = "HWTRQ";  // typed as the weight

void DocumentCard::rules(Rules& table)
{
    using namespace DBDF::COST;
    table.changed(DBDF::date, [this](CardLogic&) { return date_changed(); });
    table.changed(DBDF::party, [this](CardLogic&) {
        former_party = party_before;
        if (const auto orders = delivered_orders();
            !orders.empty() && orders.front()[DBOR::party] == former_party)
            agreed_head.assign(head);
        const std::int32_t refusal = take_type_for_supplier();
        return refusal ? refusal : ask_first(*this, check_customer());
    });
    table.changed(DBDF::party, [this](CardLogic&) {
        if (arch_scheda_is_new() == 2 && (*this)[DBDF::party] != former_party)
            put_back_left_out();  // at his prices
        return 0;
    });
    for (const FieldId field :
        {FieldId(DBDF::party), FieldId(DBDF::payment), FieldId(DBDF::causal), FieldId(DBDF::reason)})
        table.changed(field, [this](CardLogic&) { return head.set(DBDF::keeps_terms, false), 0; });
    table.on({}, [this](CardLogic&) { follow_type(); });
    table.saving([this](CardLogic&) { return ask_which_goods(); });
    table.saving([this](CardLogic&) { return ask_whether_lots_come_back(); });
    table.saving([this](CardLogic&) { return ask_about_notes_of_work(); });
    table.saving([this](CardLogic&) { return ask_about_free_advances(); });
    table.saving([this](CardLogic&) { return ask_about_parts_of_work(); });
    table.saving([this](CardLogic&) { return ask_about_last_rolls(); });
    TradeCard::rules(table);
    table.on({}, [this](CardLogic&) { shown(); });
    on_change(
        table, {DBDF::type}, [this] { return dftx_has_changed(); }, DueDates::afresh);
    on_change(table, {DBDF::causal}, [this] { return dfca_has_changed(); });
    on_change(
        table, {DBDF::reason}, [this] { return enable_dfad(); }, DueDates::afresh);
    table.saving([this](CardLogic&) { return check_advances(); });
    on_change(
        table, {DBDF::open_item}, [this] { return item_named(); }, DueDates::afresh);
    on_change(table, {DBDF::weight},
        [this] { trade.foreign_descriptions = head[DBDF::weight] == asks_for_foreign_descriptions; });
    on_change(table, {DBDF::from_warehouse, DBDF::from_deposit, DBDF::to_warehouse}, [this] {
        forget_missing_goods();
        show_stock(rows().current());
        ve_switch_colonna_SL();
    });
    on_change(table, {DBDF::number, DBDF::suffix, DBDF::credit_state, DBDF::extras_at_due_dates});
    on_change(table, {DBDF::to_invoice}, [this] {
        has_typed_to_invoice = true;
        sell_lent_goods();
    });
    on_change(
        table, {DBDF::down_payment, DBDF::cash_on_delivery}, [this] { keep_typed(by_orders::payments); },
        DueDates::afresh);
    for (const FieldId field : {FieldId(DFN1), FieldId(DFM1), FieldId(first_code), FieldId(DFX1),
             FieldId(DFN2), FieldId(DFM2), FieldId(second_code), FieldId(DFX2)})
        table.changed(field, [this](CardLogic&) { return keep_typed(by_orders::advances), 0; });
    table.changed(DBDF::FM01::BOND, [this](CardLogic&) { return ord_2_df(); });
    advance_rules(table, {DFN1, first_number, first_date, DFM1, first_code, DFX1}, DBDF::advance[0]);
    advance_rules(table, {DFN2, second_number, second_date, DFM2, second_code, DFX2}, DBDF::advance[1]);
    open_item_rules(table);
    on_change(table, {DBDF::party}, [this] {
        if (has_replaced_party() && head[DBDF::credit_state] == DBDF::credit_granted)
            head.set(DBDF::credit_state, DBDF::within_credit);
        take_terms_of_orders();  // at their rate
    });
    table.changed(DBDF::party, [this](CardLogic&) { return take_type_for_customer(); });
    table.on({DBDF::party, DBDF::date, DBDF::causal}, [this](CardLogic&) { show_kind(); });
}

std::int32_t DocumentCard::date_changed()
{
    take_from_forms();
    // One that has its number doesn't come behind the last.
    const Result in_turn = is_final() ? Result() : df_chk_lastdate(trade.head);
    for (const Result in_order : {check_year(head[DBDF::date]), in_turn})
        if (!in_order.ok())
            return in_order;
    std::vector<std::byte> before = followed_head();
    if (card->is_new()
        && proposed_departure == std::pair(head[DBDF::departure_date], head[DBDF::departure_time])) {
        propose_departure();
        show_head();
    } else if (!card->is_new() && !is_final()
        && head[DBDF::departure_date] == DocumentHead(before)[DBDF::date]) {
        head.set(DBDF::departure_date, head[DBDF::date]);
        show_head();
    }
    return 0;
}

// A document that is on paper keeps what it says: its notes are those of the customer before, and so are the
// advances that it takes off or that others take off because of it.
std::int32_t DocumentCard::check_other_customer(std::string_view party) const
{
    if (!is_settled() || party == stored.head[DBDF::party])
        return 0;
    std::vector<std::int32_t> notes;
    if (const Result found = notes_of(stored.head, notes); !found.ok() || !notes.empty())
        return found.ok() ? refusal::invoice_stays_with_notes : found.code;
    const auto is_of_another = [&](const auto& slot) {
        const auto invoice
            = find_record(DBDF::by_internal_number(stored.head[slot][DBDF::Advance::document]));
        return invoice && invoice[DBDF::party] != party;
    };
    return std::ranges::any_of(DBDF::advance, is_of_another) || is_counted_on(stored.head)
        ? refusal::invoice_stays_with_customer
        : 0;
}

bool DocumentCard::may_go_to_supplier() const
{
    return kind_of(head) == DocumentKind::delivery_note || (arch_scheda_is_new() == 1 && !has_typed_type);
}

// As if a person had chosen it, who may still do so.
std::int32_t DocumentCard::propose_type(const std::string& type)
{
    set(DBDF::type, type);
    const std::int32_t refusal = typed(DBDF::type);
    has_typed_type = false;
    return refusal;
}

// Before he is taken: of an invoice he would be refused.
std::int32_t DocumentCard::take_type_for_supplier()
{
    const std::string party = (*this)[DBDF::party], before = head[DBDF::type];
    if (kind_of(head) == DocumentKind::delivery_note || !may_go_to_supplier() || !rules::is_supplier(party)
        || !has_record(DBCF::by_code(party)))
        return 0;
    set(DBDF::party, former_party);
    const std::int32_t refusal
        = propose_type(first_type(DocumentKind::delivery_note, DocumentKind::delivery_note));
    set(DBDF::party, party);
    type_before_supplier = before;
    tell("È un fornitore: gli va un documento di trasporto.");
    return refusal;
}

// The supplier was a slip.
std::int32_t DocumentCard::take_type_for_customer()
{
    const bool has_other = !type_before_supplier.empty() && !has_typed_type;
    return has_other && !rules::is_supplier(head[DBDF::party])
        ? propose_type(std::exchange(type_before_supplier, ""))
        : 0;
}

// Goods that another one has ordered may go to him, but not by a slip of the hand.
std::int32_t DocumentCard::check_customer() const
{
    const std::string party = (*this)[DBDF::party];
    if (party.empty())
        return 0;
    const bool is_supplier = rules::is_supplier(party);
    if (!is_supplier && !party.starts_with('C'))
        return refusal::customer_needed;
    if (is_supplier && !may_go_to_supplier())
        return refusal::only_notes_go_to_suppliers;
    if (const std::int32_t refusal = check_other_customer(party))  // a name is read before anything is said
        return has_record(DBCF::by_code(party)) ? refusal : refusal::not_in_archive;
    std::int32_t order = 0;
    for (const Row& row : rows()) {
        if (row[DBRI::order_row] == 0 || leaves_order_for(party, row)
            || row[DBRI::order] == std::exchange(order, row[DBRI::order]))
            continue;
        const auto taken = find_record(DBOR::by_internal_number(order));
        if (taken && taken[DBOR::party] != party)
            return has_record(DBCF::by_code(party)) ? warning::order_of_another : refusal::not_in_archive;
    }
    return 0;
}

// What a document comes from says who pays the VAT, and when: the one that it copies, or the orders of its
// goods. Empty where those have their types' reasons.
std::string DocumentCard::reason_of_origin(DocumentHead document) const
{
    if (is_copy_for(document[DBDF::party])) {
        const bool takes_back = kind_of(document) == DocumentKind::credit_note
            && kind_of(original.head) != DocumentKind::credit_note;
        Record<DBDF::Stored> copied(original.head.bytes());
        const std::string reason = copied[DBDF::reason];
        if (takes_back || reason != TradeCard::proposed_reason({document_fields.head, copied.bytes()}))
            return reason;
    }
    for (const auto& order : delivered_orders())
        if (const std::string typed = typed_reason(order);
            !typed.empty() && order[DBOR::party] == document[DBDF::party])
            return typed;
    return split_reason_of_office(document);
}

std::string DocumentCard::proposed_reason(TradeHead of) const
{
    const DocumentHead document(of.bytes);
    return suited_reason(kind_of(document), TradeCard::proposed_reason(of), reason_of_origin(document),
        !item_to_lower(document).empty());
}

// Back to him, or for work on it.
static bool sends_to_supplier(const rules::Causal& causal)
{
    using enum rules::MovementType;
    return tipo_mov_mag(causal) != DBMV::load && causal.type != sale && causal.type != sale_to_invoice;
}

std::int32_t DocumentCard::check_causal(std::string_view code) const
{
    const auto causal = find_record(TBCM::by_code(code));
    if (!causal)
        return 0;
    return rules::is_supplier(head[DBDF::party]) && !sends_to_supplier(rules::causal_of(causal))
        ? refusal::nothing_sold_to_supplier
        : ckcaus(kind_of(head), causal).code;
}

// That of the document's type, unless it sells what goes to a supplier: then the first one for returns.
std::string DocumentCard::usual_causal(std::string_view party) const
{
    const std::string of_type = find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDCM];
    if (!rules::is_supplier(party) || sends_to_supplier(MVReadCau(of_type)))
        return of_type;
    for (const auto& causal : scan(TBCM::by_code()))
        if (const rules::Causal does = rules::causal_of(causal);
            does.type == rules::MovementType::supplier_return && !does.goods_of_others
            && !causal[any_card::deleted])
            return causal[TBCM::CMCD];
    return of_type;
}

// A customer was corrected to a supplier, or the other way.
void DocumentCard::suit_causal()
{
    const std::string party = head[DBDF::party], causal = head[DBDF::causal];
    if (rules::is_supplier(party) == rules::is_supplier(former_party)
        || (causal != usual_causal(former_party) && check_causal(causal) == 0))
        return;
    std::vector<std::byte> before = followed_head();
    head.set(DBDF::causal, usual_causal(party));
    causal_changed({document_fields.head, before});
}

std::int32_t DocumentCard::dfca_has_changed()
{
    // Without one the goods that have left would be back in stock.
    if (is_final() && head.blank(DBDF::causal) && !stored.head.blank(DBDF::causal)
        && head[DBDF::fetched_invoice] == 0)
        return refusal::value_needed;
    const std::int32_t refusal = check_causal(head[DBDF::causal]);
    if (refusal == 0) {
        std::vector<std::byte> before = followed_head();
        causal_changed({document_fields.head, before});
    }
    return refusal;
}

void DocumentCard::causal_changed(TradeHead before)
{
    take_causal(trade.head, before[&OfHead::causal]);
    has_typed_to_invoice = false;
    take_lent_goods();
    turn_returns(before);
    follow_transport(before);
}

// Its charge is proposed for goods that leave, and stays as it was typed, ordered or invoiced.
void DocumentCard::follow_transport(TradeHead before)
{
    if (may_charge_transport(before) == may_charge_transport(trade.head) || head[DBDF::takes_back]
        || !allowed(DBDF::transport) || was_typed(trade.head, transport_term) || !orders_of_goods().empty())
        return;
    head.set(DBDF::transport, {});
    take_transport_charge(trade.head, trade.party());
    df_upd_spese_trasporto(trade);
}

// Who invoices what the customer has tried has sold it: else it would stay in our stock. Whoever has ticked
// the box by a slip has the goods on trial again. A file means what it says.
void DocumentCard::sell_lent_goods()
{
    const std::string sale = find_record(TBTD::by_code(get_indirect_tdcd(kind_of(head))))[TBTD::TDCM];
    const std::string before = head[DBDF::causal];
    const bool is_sold = head[DBDF::to_invoice];
    const std::string trial = is_sold ? before : lent_by;
    if (!window || sale.empty() || is_transfer(sale) || !is_transfer(trial) || (!is_sold && before != sale))
        return;
    lent_by = trial;
    head.set(DBDF::causal, is_sold ? sale : trial);
    take_causal(trade.head);
    take_lent_goods();
    head.set(DBDF::to_invoice, is_sold);
    show_kind();
    tell(is_sold ? "La merce è venduta: la causale è " + sale + ", ed esce dalla giacenza." : "");
}

// A sale that is copied from their note takes them where that has left them.
void DocumentCard::take_lent_goods()
{
    const DocumentHead note = original.head;
    const bool sells = is_transfer(note[DBDF::causal]) && direction_of(head) == DBMV::unload;
    name_orders_of_trial(sells && is_copy_for(head[DBDF::party]) ? Trial::sold : Trial::goes_on);
    if (!sells)
        return;
    take_causal(trade.head);
    if (!is_copy_for(head[DBDF::party]))
        return;
    const bool stayed = note.blank(DBDF::to_warehouse);  // in its own warehouse
    head.set(DBDF::from_warehouse, note[stayed ? DBDF::from_warehouse : DBDF::to_warehouse]);
    head.set(DBDF::from_deposit, note[DBDF::to_deposit]);
    tell("Esce la merce che il cliente ha già, dal deposito " + note[DBDF::to_deposit]
        + ": altra merce va in un altro documento.");
}

// All that the party has on trial, where the document sells some of it; else nothing.
static std::map<std::string, Lent> trial_sold_by(DocumentHead document, const std::string& party)
{
    const std::string deposit = document[DBDF::from_deposit];
    std::map<std::string, Lent> lent;
    if (direction_of(document) != DBMV::unload
        || update_tbde_stuff().kind_of(deposit) != rules::DepositKind::with_others
        || !read_lent_goods(party, Lending::on_trial, lent).ok()
        || std::ranges::none_of(lent, [&](const auto& goods) { return goods.second.to == deposit; }))
        return {};
    return lent;
}

static void take_origin(DocumentHead from, RecordRef<DBDF::Stored> head)
{
    for (const Field& field : {DBDF::from_warehouse, DBDF::from_deposit})
        field.copy(from, head);
}

static Record<DBDF::Stored> with_usual_origin(DocumentHead document)
{
    Record<DBDF::Stored> usual(document.bytes());
    take_causal({document_fields.head, usual.bytes()});
    return usual;
}

// He has bought what he tried: a copy that sells him more takes it from the shelf.
void DocumentCard::leave_sold_trial()
{
    auto lent = trial_sold_by(head, head[DBDF::party]);
    if (lent.empty())
        return;
    for (const Row& row : rows())
        if (has_stock(row) && row[DBRI::fiscal_quantity].compare(lent[row[DBRI::article]].pieces) > 0)
            return take_origin(with_usual_origin(head), head);
}

// What one customer has tried isn't sold to another: his goods leave the shelf. After a slip of the hand they
// are again those that the first one has.
void DocumentCard::leave_lent_goods()
{
    const Record<DBDF::Stored> usual = with_usual_origin(head);
    const Document& before = made_of();
    DocumentHead from = head;
    if (!trial_sold_by(head, former_party).empty())
        from = usual;
    else if (head[DBDF::party] == before.head[DBDF::party]
        && head[DBDF::from_deposit] == usual[DBDF::from_deposit]
        && !trial_sold_by(before.head, head[DBDF::party]).empty())
        from = before.head;
    take_origin(from, head);
}

// A delivery note by which others' goods go back waits for an invoice once work on them asks for money,
// unless somebody has said whether it does: a repair under warranty is charged to nobody.
void DocumentCard::follow_charged_work(const rules::LireEuro& total_before)
{
    const bool was_charged = total_before != rules::LireEuro();
    const bool is_charged = head[DBDF::total] != rules::LireEuro();
    const bool was_said = has_typed_to_invoice
        || (stored.head[DBDF::total] != rules::LireEuro() && !stored.head[DBDF::to_invoice]);
    if (was_charged != is_charged && !was_said && gives_back_goods_of_others(head[DBDF::causal]))
        head.set(DBDF::to_invoice, is_charged);
}

bool DocumentCard::invoices_a_repair() const
{
    return is_sales_invoice(kind_of(head)) && copies_repair;
}

// What the customer had brought went back to him with the note that is copied: none of ours leaves for it.
// Another one buys what the invoice says.
void DocumentCard::leave_returned_goods()
{
    if (!invoices_a_repair())
        return;
    if (is_copy_for(head[DBDF::party])) {
        head.set(DBDF::causal, "").set(DBDF::transport_reason, "");
        tell("La merce del cliente è tornata con il DdT: la fattura non scarica niente.");
    } else if (head.blank(DBDF::causal)) {
        head.set(DBDF::causal, find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDCM]);
        take_causal(trade.head);
    }
}

bool is_sales_reason(int kind)
{
    return kind == lcat::sales_invoice || kind == lcat::sales_credit_note;
}

std::int32_t DocumentCard::enable_dfad()
{
    const int kind = ReadCausCont(head[DBDF::reason]);
    if (kind != 0 && !is_sales_reason(kind))
        return refusal::not_a_sales_reason;
    keep_typed(by_orders::reason);
    name_only_item();
    show_kind();
    return 0;
}

// ---- Open items that are collected with the document

// Of the customer, while the reason lowers one and none is named.
std::vector<std::string> DocumentCard::items_to_choose_from() const
{
    const auto reason = find_record(TBCC::by_code(head[DBDF::reason]));
    std::vector<std::string> open;
    if (is_final() || head.blank(DBDF::party) || !head.blank(DBDF::open_item)
        || reason[TBCC::open_items] != lcap::lowers)
        return open;
    for (const auto& item : scan(DBPA::by_document(head[DBDF::party])))
        if (in_account_currency(item[DBPA::balance]).sign() > 0)
            open.push_back(item[DBPA::year] + item[DBPA::document]);
    return open;
}

void DocumentCard::name_only_item()
{
    if (const auto open = items_to_choose_from(); open.size() == 1)
        head.set(DBDF::open_item, open.front());
}

std::int32_t DocumentCard::check_lowered_item()
{
    const bool is_as_stored = head[DBDF::party] == stored.head[DBDF::party]
        && head[DBDF::reason] == stored.head[DBDF::reason]
        && head[DBDF::open_item] == stored.head[DBDF::open_item];
    return is_as_stored || items_to_choose_from().empty()
        ? 0
        : refuse_at(DBDF::open_item, warning::no_item_lowered);
}

DocumentCard::Item DocumentCard::find_item(const std::string& reference) const
{
    if (reference.empty())
        return {};
    const auto item = find_record(database::item_key(head[DBDF::party], reference));
    return {item ? 0 : refusal::no_such_open_item, item[DBPA::balance]};
}

// Of an invoice under split payment a credit note gives back no VAT either.
std::int32_t DocumentCard::item_named()
{
    const std::string item = head[DBDF::open_item];
    const std::string invoiced = find_record(database::item_key(head[DBDF::party], item))[DBPA::reason];
    const std::string suited = suited_reason(kind_of(head), head[DBDF::reason], invoiced);
    if (!takes_back() || !splits_payment(invoiced) || suited == head[DBDF::reason])
        return find_item(item).result;
    head.set(DBDF::reason, suited);
    if (!moves_open_items(find_record(TBCC::by_code(suited))))
        head.set(DBDF::open_item, "");
    show_kind();
    tell("La partita " + item + " è senza IVA: la causale contabile è " + suited + ".");
    return 0;
}

// Those of the customer before stay his.
void DocumentCard::drop_items_of_others()
{
    if (find_item(head[DBDF::open_item]).result != 0)
        head.set(DBDF::open_item, "");
    for (const auto& extra : DBDF::extra)
        if (find_item(head[extra][DBDF::Extra::open_item]).result != 0)
            head[extra].assign(Record<DBDF::Extra::Stored>());
}

void DocumentCard::open_item_rules(Rules& table)
{
    using namespace DBDF::MORE;
    on_change(
        table, {DBDF::party},
        [this] {
            drop_items_of_others();
            leave_orders_of_former_customer();
            if (const auto orders = delivered_orders(); !orders.empty()) {
                take_references(orders.front(), head);
                if (!head.blank(DBDF::party) && agreed_head[DBDF::party] == head[DBDF::party]) {
                    if (charges_transport_by_rows()
                        && !has_agreed_transport())  // they may have changed since
                        agreed_head.set(DBDF::transport, head[DBDF::transport]);
                    take_agreed_terms(DocumentHead(agreed_head), head);
                    if (agreed_head[DBDF::currency] == head[DBDF::currency]
                        && !agreed_head.blank(DBDF::exchange_rate))
                        head.set(DBDF::exchange_rate, agreed_head[DBDF::exchange_rate]);
                }
            }
            if (head[DBDF::party] == former_party || is_settled())
                return;
            take_vat_of_advances();
            follow_prepayments();
            leave_lent_goods();
            if (arch_scheda_is_new() == 2) {
                follow_customer_of_pro_forma();
                take_deposit_of_copy();
                take_lent_goods();
                leave_returned_goods();
                follow_copied_invoice(head[DBDF::takes_back]);
                leave_out_advances_in_rows();
                name_item_to_lower();
            }
            name_only_item();
        },
        DueDates::afresh);
    const struct {
        Field item, amount;
    } shown[] = {{AD03, first_extra}, {AD04, second_extra}};
    for (std::size_t i = 0; i < std::size(shown); ++i) {
        stands_for(shown[i].item, DBDF::extra[i], DBDF::Extra::open_item);
        stands_for(shown[i].amount, DBDF::extra[i], DBDF::Extra::amount);
        on_change(table, {shown[i].amount});
        on_change(table, {shown[i].item}, [=, this] {
            const Item item = find_item(head[DBDF::extra[i]][DBDF::Extra::open_item]);
            head[DBDF::extra[i]].set(DBDF::Extra::amount, in_currency(item.balance, {}, trade.head));
            return item.result;
        });
    }
}

}
