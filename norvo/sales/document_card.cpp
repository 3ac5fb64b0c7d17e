#include "norvo/sales/document_card.h"

#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/letters.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "common/orders.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/forms/form_notes.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/waiting_vat.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_logic.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/paid_at_once.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/lire_years.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/year_question.h"
#include "rules/due_dates.h"
#include "rules/issued_documents.h"
#include "rules/returned_goods.h"

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

// Of a typed row's `typed_terms`: it has changed its side of zero with the kind of the document, and does so
// again.
static constexpr std::uint32_t turns_along = 0x2000;

static constexpr std::string_view asks_for_foreign_descriptions = "HWTRQ";  // typed as the weight

static constexpr TradeForms own_fields {.row_amount = DBDF::FM02::amount,
    .on_hand = DBDF::FM02::on_hand,
    .committed = DBDF::FM02::DFD0,
    .on_order = DBDF::FM02::on_order,
    .goods = DBDF::FM04::goods,
    .expenses = DBDF::FM04::expenses,
    .summary_code = DBDF::FM03::RIAI,
    .summary_gross = DBDF::FM03::RILM,
    .summary_net = DBDF::FM03::RILS,
    .summary_discount = DBDF::FM03::RISC,
    .summary_taxable = DBDF::FM03::RINI,
    .summary_vat = DBDF::FM03::RIIV,
    .due_date = DBDF::DUES::due_date,
    .due_amount = DBDF::DUES::due_amount,
    .due_kind = DBDF::DUES::due_kind};

DocumentCard::DocumentCard()
    : TradeCard(document_fields, own_fields, DBDF::Stored::length)
    , head(head_bytes)
{
}

std::unique_ptr<CardLogic> new_document_card()
{
    return std::make_unique<DocumentCard>();
}

// ---- A card comes

static void drop_lines_about_notes(Rows& rows)
{
    for (int number = rows.count(); number > 0; --number)
        if (const auto row = rows[number].record<DBRI::Stored>(); is_about_notes(row) || names_receipt(row))
            rows.remove(rows[number]);
}

static bool is_still_ordered(RecordView<DBRI::Stored> row)
{
    if (row[DBRI::order] == 0)
        return false;
    auto ordered = find_record(DBRO::by_head(row[DBRI::order], row[DBRI::order_row]));
    return ordered && ordered[DBRO::article] == row[DBRI::article]
        && (rules::is_description(ordered[DBRO::article])
            || rules::open_pieces<rules::CustomerOrders>(ordered).sign() != 0);
}

// It has delivered nothing: the invoice that is made of it does, as far as that is still to do.
void DocumentCard::take_orders_of_pro_forma()
{
    for (Row& row : rows()) {
        const auto place = static_cast<std::size_t>(row.number()) - 1;
        if (place < stored.rows.size() && is_still_ordered(stored.rows[place]))
            for (const auto& link : {DBRI::order, DBRI::order_row, DBRI::order_number})
                row.set(link, stored.rows[place][link]);
    }
}

void DocumentCard::forget_former_card()
{
    stored = {};
    taken_orders.start();
    stock_when_taken.clear();
    prepayments.clear();
    has_corrected_orders = has_ordered_dates = tells_goods_to_leave = false;
    ordered_payments.reset();
    borne_payments.reset();
    left_expenses.reset();
    orders_here.clear();
}

void DocumentCard::to_form(bool copy)
{
    TradeCard::to_form(copy);
    if (copy && kind_of(stored.head) == DocumentKind::pro_forma)
        take_orders_of_pro_forma();
    if (copy)
        for (Row& row : rows())
            row.set(DBRI::typed_terms, row[DBRI::typed_terms] & ~turns_along);
    advances.begin(copy ? std::move(stored) : Document());
    forget_former_card();
    awaits_type = false;
    if (copy)
        return;
    stored.head = Record<DBDF::Stored>(card->bytes());
    for (const Row& row : rows())
        stored.rows.emplace_back(rows().stored(row));
    trade.keeps_rates = keeps_rates();
    find_terms(trade);
    follow_numbers();
}

// What was proposed to a draft may have become the number of another document.
void DocumentCard::follow_numbers()
{
    if (is_final() || head[DBDF::previous_year] != zrt_udp.previous_year)
        return;
    const std::int32_t last = last_issued(head[DBDF::type]).number;
    if (head[DBDF::number] > last)
        return;
    head.set(DBDF::number, last + 1);
    show_head();
}

static std::int32_t NextDFRegNum()
{
    return next_card_number(SYST::last_document);
}

// A template may bring these, and another type: what it leaves blank is proposed when both are known.
static constexpr Field proposed_by_type[] = {DBDF::suffix, DBDF::reason, DBDF::causal, DBDF::transport_reason,
    DBDF::from_warehouse, DBDF::to_warehouse, DBDF::from_deposit, DBDF::to_deposit, DBDF::to_invoice};

void DocumentCard::new_card(bool copy)
{
    TradeCard::new_card(copy);
    if (!copy)
        advances.begin();
    forget_former_card();
    awaits_type = !copy;
    if (awaits_type) {
        head.assign(new_document(proposed_type(), proposed_date()).head);
        for (const Field& field : proposed_by_type)
            field.copy(Record<DBDF::Stored>(), head);
    }
    make_draft(head);
    if (copy) {
        copied_head.assign(RecordView<DBDF::Stored>(card->bytes()));
        copied_rates.clear();
        for (const Row& row : rows())
            copied_rates.emplace(row[DBRI::vat_code], row[DBRI::vat_rate]);
        if (copied_head[DBDF::moved_elsewhere])
            drop_lines_about_notes(rows());
        take_money_of_copy();
        write_due_dates(trade.head, {});
        head.set(DBDF::date, proposed_date()).set(DBDF::credit_state, DBDF::within_credit);
        head.set(DBDF::number, new_document(head[DBDF::type], proposed_date()).head[DBDF::number]);
    }
    head.set(DBDF::internal_number, NextDFRegNum());
    propose_departure();
    show_head();
}

// The customer reads on a credit note which invoice of his it takes back. What a copied note took back is no
// matter of this document.
void DocumentCard::name_copied_invoice(bool takes_back)
{
    const bool copies_note = kind_of(copied_head) == DocumentKind::credit_note;
    const std::string invoice = invoice_in_words(reference_of(copied_head), copied_head[DBDF::date]);
    for (const auto& reference : {DBDF::contact, DBDF::more_reference})
        if (head[reference] == invoice
            || (copies_note && head[reference] == copied_head[reference] && names_invoice(head[reference])))
            head.set(reference, "");
    const auto& free = head.blank(DBDF::contact) ? DBDF::contact : DBDF::more_reference;
    if (takes_back && head[DBDF::party] == copied_head[DBDF::party] && head.blank(free))
        head.set(free, invoice);
}

// A credit note takes back at the VAT that was invoiced.
void DocumentCard::take_vat_of_copy()
{
    const DocumentKind copied = kind_of(copied_head);
    const bool takes_back = kind_of(head) == DocumentKind::credit_note && copied != DocumentKind::credit_note
        && copied_head[DBDF::confirmed] && is_posted_to_the_ledger(copied);
    head.set(DBDF::takes_back, false);
    name_copied_invoice(takes_back);
    trade.keeps_rates = takes_back;
    if (!takes_back)
        return;
    take_back(trade.head, {document_fields.head, copied_head.bytes()});
    for (Row& row : rows())
        if (const auto rate = copied_rates.find(row[DBRI::vat_code]); rate != copied_rates.end())
            row.set(DBRI::vat_rate, rate->second);
}

// What was paid beforehand is deducted once. A credit note takes back what was invoiced: with its advances,
// and at its rate.
void DocumentCard::take_money_of_copy()
{
    keep_typed(by_orders::payments | by_orders::advances);
    head.set(DBDF::down_payment, {}).set(DBDF::cash_on_delivery, {});
    for (const auto& extra : DBDF::extra)
        head[extra].assign(Record<DBDF::Extra::Stored>());
    for (const auto& advance : DBDF::advance) {
        std::ranges::fill(head[advance].bytes(), std::byte {});
        if (takes_back() && kind_of(copied_head) != DocumentKind::credit_note)
            head[advance].assign(copied_head[advance]);
    }
    take_vat_of_copy();
    take_rate_of_day(trade.head);
    if (takes_back() && copied_head[DBDF::currency] == head[DBDF::currency])
        head.set(DBDF::lire_rate, copied_head[DBDF::lire_rate])
            .set(DBDF::exchange_rate, copied_head[DBDF::exchange_rate]);
    if (!takes_back() && kind_of(copied_head) == DocumentKind::pro_forma)
        take_payments_of_pro_forma();
}

// It has announced them and used none: what the customer has agreed to holds as far as they are still free.
void DocumentCard::take_payments_of_pro_forma()
{
    using namespace DBDF::Advance;
    head.set(DBDF::down_payment, copied_head[DBDF::down_payment]);
    for (const auto& slot : DBDF::advance) {
        const Record<Stored> announced(copied_head[slot].bytes());
        AdvanceInvoice invoice(announced[document], head[DBDF::party], 0);
        if (const auto free = invoice.rest_for(money_of(head), announced))
            head[slot].assign(exceeds((*free)[taxable], announced[taxable]) ? announced : *free);
    }
    take_payments_afresh();
}

// The goods leave on the document's day; the time is known only when that is today.
void DocumentCard::propose_departure()
{
    const DayNumber day = head[DBDF::date];
    proposed_departure = {day, day == today() ? static_cast<std::int32_t>(time_now()) : 0};
    head.set(DBDF::departure_date, day).set(DBDF::departure_time, proposed_departure.second);
}

// Who writes delivery notes goes on with them; a credit note comes alone.
std::string DocumentCard::proposed_type() const
{
    return last_type.empty() ? company_status()[SYST::proposed_document_type] : last_type;
}

// Whoever has unlocked the payment or a reason of a confirmed document means what they say today.
void DocumentCard::to_card()
{
    if (is_settled() && !head[DBDF::keeps_terms])
        keep_terms(trade.head);
    forget_unkept_terms(trade.head);
    TradeCard::to_card();
}

// One that was confirmed while the company kept its books elsewhere. Its entry may have been typed by hand.
void DocumentCard::offer_to_post()
{
    if (!agreed(MGetString(text_id::DFNC), "&Registra", "&Non ora")) {
        left_out.insert(card->number());
        return;
    }
    Transaction transaction;
    Document document;
    Result result = read_card(card->number(), document);
    if (result.ok() && !document.head[DBDF::not_in_accounts])
        return;  // a colleague was asked too
    if (result.ok())
        result = check_posting(document);
    if (result.ok())
        result = create_pn_from_df(document);
    if (result.ok())
        result = change_card<DBDF::Stored>(
            card->number(), [](auto& posted) { return posted.set(DBDF::not_in_accounts, false), 0; });
    ignore(
        tell_failure(result.ok() ? transaction.commit() : result, MGetString(text_id::DFNF)), "it is told");
}

void DocumentCard::after_save(bool was_new)
{
    if (!was_new && (window || unattended()) && head[DBDF::not_in_accounts]
        && company_status()[SYST::posts_to_accounts] && !left_out.contains(card->number()))
        offer_to_post();
    if (was_new && kind_of(head) != DocumentKind::credit_note)
        last_type = head[DBDF::type];
}

void DocumentCard::shown()
{
    const auto movement
        = card->is_new() ? Found<DBMV::Stored>() : find_record(DBMV::by_document(card->number()));
    if (!lots->load(movement.id, movement[DBMV::date]).ok())
        arch_lock(refusal::lots_unreadable);
    show_kind();
    allow({DBDF::type, DBDF::number, DBDF::suffix, DBDF::date, DBDF::reason}, true);
    check_for_opt_of_misnamed_field(*this, id("DFTI"), DBDF::type);
    if (is_final())
        df_main_fields_set_opt(refusal::confirmed_head);
    lock({DBDF::FM01::BOND}, may_take_orders());
    for (Row& row : rows())
        lock_goods(row);
    if (head[DBDF::previous_year] != zrt_udp.previous_year)
        arch_lock(refusal::of_other_year);
    confirmed_summary = totals.summary;
}

void DocumentCard::df_main_fields_set_opt(std::int32_t reason)
{
    lock({DBDF::type, DBDF::number, DBDF::suffix, DBDF::date}, reason);
    using namespace DBDF::COST;
    using namespace DBDF::MORE;
    lock({DBDF::party, DBDF::reason, DBDF::open_item, DBDF::currency, DBDF::lire_rate, DBDF::exchange_rate,
             DBDF::payment, DBDF::down_payment, DBDF::cash_on_delivery, DBDF::charges_expenses, DFN1, DFM1,
             first_code, DFX1, DFN2, DFM2, second_code, DFX2, AD03, first_extra, AD04, second_extra,
             DBDF::extras_at_due_dates},
        is_invoiced(head) ? reason : 0);
    const bool may_change = !is_invoiced(head) || is_on(program_option::evaded_rows_stay_editable);
    lock({DBDF::discount, DBDF::packing, DBDF::transport, DBDF::collection, DBDF::other_expenses},
        reason == 0 || may_change ? 0 : refusal::amounts_confirmed);
}

bool DocumentCard::is_settled() const
{
    return is_final() && is_invoiced(head);
}

bool DocumentCard::keeps_terms(const Row& row) const
{
    return row[DBRI::order] != 0 || head[DBDF::from_receipt];
}

bool DocumentCard::takes_back() const
{
    return kind_of(head) == DocumentKind::credit_note;
}

// The movement of another document has them: what is added here would never leave. And nothing joins what the
// customer has on paper.
std::int32_t DocumentCard::may_take_goods() const
{
    if (head[DBDF::moved_elsewhere])
        return refusal::goods_moved_before;
    return is_settled() && !is_on(program_option::evaded_rows_stay_editable) ? refusal::amounts_confirmed : 0;
}

std::int32_t DocumentCard::may_take_orders() const
{
    const bool is_printed = is_final() && is_posted_to_the_ledger(kind_of(head));
    return is_printed ? refusal::printed_takes_no_orders : may_take_goods();
}

void DocumentCard::show_kind()
{
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    hide({DBDF::groups_notes, DBDF::to_invoice, DBDF::invoice_number}, !is_note);
    hide({DBDF::lire_rate}, !has_lire_years());
    Reason reason;
    ReadCausCont(head[DBDF::reason], &reason);
    hide({DBDF::open_item}, !moves_open_items(reason));
    hide({DBDF::credit_state}, !is_watched(head));
    ve_switch_colonna_SL();
}

static std::string state_in_words(DocumentHead head)
{
    if (head[DBDF::previous_year] != zrt_udp.previous_year)
        return MGetString(text_id::ALES);
    if (!head[DBDF::confirmed])
        return MGetString(head[DBDF::credit_state] == DBDF::over_credit && is_watched(head) ? text_id::DFFU
                                                                                            : text_id::DFDC);
    if (head[DBDF::invoice_number] != 0)
        return MGetString(
            text_id::TIFA, {fill_numdoc_from_fields(head[DBDF::invoice_number], head[DBDF::invoice_suffix])});
    if (get_stato_docfisc(head) == DocumentState::to_invoice)
        return MGetString(text_id::DFDF);
    const bool is_deferred = head[DBDF::moved_elsewhere] && !head[DBDF::from_receipt];
    return MGetString(is_deferred ? text_id::TIDF : text_id::DFOK);
}

void documents_list(ListLogic& list)
{
    list.columns = {
        {MGetString(text_id::DFST), 20, [](ConstBytes head) { return state_in_words(DocumentHead(head)); }}};
    list.currency = [](ConstBytes head) { return foreign_symbol(document_fields, head); };
    list.is_open = [](ConstBytes head, Code field) {
        return field == DBDF::number.id && !DocumentHead(head)[DBDF::confirmed];
    };
    list.begins_at_last = true;
}

// A short one, which leaves room for the customer's. A draft's number is only a proposal.
static std::string name_of(DocumentHead head)
{
    const std::string kind = kind_of(head) == DocumentKind::delivery_note
        ? MGetString(text_id::DDTB)
        : list_entry(id("ltdk"), head[DBDF::kind]);
    return kind.empty() || !head[DBDF::confirmed] ? kind : kind + " " + reference_of(head);
}

Heading DocumentCard::heading()
{
    return heading_of(name_of(head), state_in_words(head));
}

// Without this credit note an advance that it has given back would be deducted twice.
static bool is_needed_by_others(DocumentHead note)
{
    const auto is_taken_again = [&](const auto& slot) {
        const std::int32_t advance = note[slot][DBDF::Advance::document];
        return advance != 0 && !note[slot].blank(DBDF::Advance::taxable)
            && AdvanceInvoice(advance, note[DBDF::party], note[DBDF::internal_number])
                   .is_overdrawn(AdvanceInvoice(advance, note[DBDF::party], 0));
    };
    return kind_of(note) == DocumentKind::credit_note && note[DBDF::confirmed]
        && std::ranges::any_of(DBDF::advance, is_taken_again);
}

static bool leaves_bills(DocumentHead document)
{
    if (!document[DBDF::confirmed] || !makes_bills(kind_of(document)))
        return false;
    for (const auto& bill : scan(DBEF::by_party(document[DBDF::party])))
        if (!rules::is_untouched(bill) && rules::collects(bill, document))
            return true;
    return false;
}

// What its confirmation has posted stands by itself from then on.
std::int32_t DocumentCard::may_delete(std::int32_t record)
{
    const auto document = record_by_id<DBDF::Stored>(record);
    if (document && document[DBDF::previous_year] != zrt_udp.previous_year)
        return refusal::of_other_year;
    if (document && is_needed_by_others(document))
        return warning::advance_taken_again;
    if (rules::is_in_the_ledger(document, company_status()))
        return warning::document_in_the_books;
    return leaves_bills(document) ? warning::bills_stay : 0;
}

std::string DocumentCard::about(const Row& row)
{
    const auto last = is_on(program_option::last_prices) && is_article(trade_row(row))
        ? last_prices.get_last_perlona_price(row[DBRI::article], head[DBDF::party], head[DBDF::date])
        : std::nullopt;
    if (const std::string of_lots = lots->summary(row); !of_lots.empty() || !last)
        return TradeCard::about(row) + (of_lots.empty() ? "" : " · " + of_lots);
    const Article* const article = trade.article_of(trade_row(row));
    const LireEuro of_unit = article
        ? terms_in_unit({last->price}, last->unit, row[DBRI::unit], units_of(*article)).price
        : last->price;
    const LireEuro price = in_currency(of_unit, last->currency, trade.head, rules::Figure::unit_price);
    const std::string number = last->document ? ", n. " + std::to_string(last->document) : "";
    return MGetString(text_id::DFX3,
        {std::to_string(row.number()), in_account_currency(price).text(), number,
            date_text(last->date, date_form::separators)});
}

// ---- The head

void DocumentCard::rules(Rules& table)
{
    using namespace DBDF::COST;
    table.changed(DBDF::date, [this](CardLogic&) { return date_changed(); });
    table.changed(DBDF::party, [this](CardLogic&) {
        former_party = head[DBDF::party];
        return ask_first(*this, check_customer());
    });
    for (const FieldId field : {FieldId(DBDF::payment), FieldId(DBDF::causal), FieldId(DBDF::reason)})
        table.changed(field, [this](CardLogic&) { return head.set(DBDF::keeps_terms, false), 0; });
    table.on({}, [this](CardLogic&) { follow_type(); });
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
    on_change(table, {DBDF::from_warehouse, DBDF::from_deposit, DBDF::to_warehouse},
        [this] { show_stock(rows().current()); });
    on_change(
        table, {DBDF::number, DBDF::suffix, DBDF::credit_state, DBDF::to_invoice, DBDF::extras_at_due_dates});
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
    table.on({DBDF::party, DBDF::date, DBDF::causal}, [this](CardLogic&) { show_kind(); });
}

// A template may have brought another type than the one that a new card begins with, and a causal of its own.
void DocumentCard::follow_type()
{
    if (arch_scheda_is_new() != 1)
        return;
    take_start_values();
    Document proposed = new_document(head[DBDF::type], head[DBDF::date]);
    head.set(DBDF::kind, proposed.head[DBDF::kind]).set(DBDF::number, proposed.head[DBDF::number]);
    if (std::exchange(awaits_type, false)) {
        if (!head.blank(DBDF::causal)) {
            proposed.head.set(DBDF::causal, head[DBDF::causal]);
            take_causal(DocumentTrade(proposed).head);
        }
        for (const Field& field : proposed_by_type)
            if (stored::is_blank(field, head))
                field.copy(proposed.head, head);
    }
    show_head();
}

std::int32_t DocumentCard::date_changed()
{
    take_from_forms();
    for (const Result in_order : {check_year(head[DBDF::date]), df_chk_lastdate(trade.head)})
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

// Goods that another one has ordered may go to him, but not by a slip of the hand.
std::int32_t DocumentCard::check_customer() const
{
    const std::string party = (*this)[DBDF::party];
    if (party.empty())
        return 0;
    if (!party.starts_with('C'))
        return refusal::customer_needed;
    std::int32_t order = 0;
    for (const Row& row : rows()) {
        if (row[DBRI::order] == 0 || row[DBRI::order] == std::exchange(order, row[DBRI::order]))
            continue;
        const auto taken = find_record(DBOR::by_internal_number(order));
        if (taken && taken[DBOR::party] != party)  // a name is read before anything is asked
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
            && kind_of(copied_head) != DocumentKind::credit_note;
        Record<DBDF::Stored> copied(copied_head.bytes());
        const std::string reason = copied[DBDF::reason];
        if (takes_back || reason != TradeCard::proposed_reason({document_fields.head, copied.bytes()}))
            return reason;
    }
    for (const auto& order : delivered_orders())
        if (const std::string typed = typed_reason(order);
            !typed.empty() && order[DBOR::party] == document[DBDF::party])
            return typed;
    return {};
}

std::string DocumentCard::proposed_reason(TradeHead of) const
{
    const DocumentHead document(of.bytes);
    return suited_reason(kind_of(document), TradeCard::proposed_reason(of), reason_of_origin(document),
        !item_to_lower(document).empty());
}

// Whatever a person types: what comes back on an order has the sign that this kind of document gives it.
static bool stands_on_other_side(const Row& row, DocumentKind kind)
{
    const int ordered = ordered_sign(row.record<DBRI::Stored>());
    return ordered < 0 && row[DBRI::quantity].sign() == -rules::in_document(ordered, ordered, kind);
}

void DocumentCard::turn(Row& row)
{
    row.set(DBRI::quantity, -row[DBRI::quantity]);
    row.set(DBRI::fiscal_quantity, -row[DBRI::fiscal_quantity]);
    lots->turn(row);
    show_row(row);
}

// A typed row stays as it is, unless nothing that was typed is above zero. What has turned once always does:
// a type that goes to and fro leaves the rows as they were.
void DocumentCard::turn_returns(bool copies_invoice)
{
    const auto is_typed
        = [this](const Row& row) { return is_article(trade_row(row)) && row[DBRI::order] == 0; };
    const auto has_turned = [](const Row& row) { return (row[DBRI::typed_terms] & turns_along) != 0; };
    bool all_turn = !copies_invoice;
    for (const Row& row : rows())
        all_turn &= !is_typed(row) || has_turned(row) || row[DBRI::quantity].sign() <= 0;
    for (Row& row : rows()) {
        if (all_turn && is_typed(row) && row[DBRI::quantity].sign() < 0)
            row.set(DBRI::typed_terms, row[DBRI::typed_terms] | turns_along);
        if (is_typed(row) ? has_turned(row) : stands_on_other_side(row, kind_of(head)))
            turn(row);
    }
}

bool DocumentCard::has_goods_to_leave() const
{
    if (!takes_back())
        return false;
    for (const Row& row : rows())
        if (ordered_sign(row.record<DBRI::Stored>()) > 0)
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

// A card has those of its first order, a batch adds up all. What was typed over them stays.
void DocumentCard::leave_expenses_of_orders(DocumentHead before)
{
    left_expenses.reset();
    const auto orders = delivered_orders();
    if (orders.empty())
        return;
    left_expenses = LeftExpenses {{}, exchange_of(trade.head).rates};
    std::map<Code, LireEuro> ordered;
    for (const auto& order : orders)
        for (const auto& [expense, amount] : ordered_expenses(order, before)) {
            const LireEuro so_far = ordered[expense.id] = sum(ordered[expense.id], amount);
            if (head[expense] != so_far)
                continue;
            left_expenses->of_orders.push_back({expense, so_far});
            head.set(expense, {});
        }
}

void DocumentCard::take_expenses_of_orders()
{
    const auto orders = delivered_orders();
    if (orders.empty())
        return;
    const bool are_known = left_expenses && left_expenses->rates == exchange_of(trade.head).rates;
    for (const auto& [expense, amount] :
        are_known ? left_expenses->of_orders : ordered_expenses(orders.front(), head))
        if (head.blank(expense))
            head.set(expense, amount);
}

std::int32_t DocumentCard::dftx_has_changed()
{
    const auto type = find_record(TBTD::by_code(head[DBDF::type]));
    if (!type || kind_of(type) == DocumentKind::none || kind_of(type) >= DocumentKind::quote)
        return type || head.blank(DBDF::type) ? refusal::not_a_document_type : refusal::not_in_table;
    if (head[DBDF::from_receipt] && !makes_bills(kind_of(type)))
        return refusal::goods_moved_before;
    const DocumentKind before = kind_of(head);
    std::vector<std::byte> as_before = followed_head();
    const bool has_usual_charge
        = head[DBDF::collection] == collection_charge({document_fields.head, as_before});
    const std::string reason = head[DBDF::reason];
    const bool has_typed_reason = reason != TradeCard::proposed_reason({document_fields.head, as_before});
    take_document_type(head);
    head.set(DBDF::reason, proposed_reason(trade.head));
    if (has_typed_reason && splits_payment(reason) && !head.blank(DBDF::office_code))
        head.set(DBDF::reason, suited_reason(kind_of(head), head[DBDF::reason], reason));
    else
        head.set(DBDF::typed_terms, head[DBDF::typed_terms] | by_orders::reason);
    if ((before == DocumentKind::credit_note) != (kind_of(head) == DocumentKind::credit_note)) {
        const bool is_copy = arch_scheda_is_new() == 2;
        if (is_copy) {
            take_money_of_copy();
            name_item_to_lower();
        }
        if (!head[DBDF::takes_back])
            takes_back() ? leave_expenses_of_orders(DocumentHead(as_before)) : take_expenses_of_orders();
        if (has_usual_charge && !head[DBDF::takes_back] && (takes_back() || head.blank(DBDF::collection)))
            df_updincasso(trade.head);
        if (is_copy)
            take_head_as_it_is();
        turn_returns(head[DBDF::takes_back] || DocumentHead(as_before)[DBDF::takes_back]);
        tell_goods_to_leave();
        take_payments_of_kind();
    }
    if (before == DocumentKind::pro_forma && kind_of(head) != before)
        take_payments_afresh();
    follow_orders();  // it may deliver them now
    show_kind();
    show_stock(rows().current());  // its goods may come back now
    return 0;
}

bool DocumentCard::is_copy_for(std::string_view party) const
{
    return arch_scheda_is_new() == 2 && copied_head[DBDF::party] == party;
}

// A credit note for an invoice whose VAT waits for its payment lowers that invoice's item, and what waits
// with it. By itself it would give back VAT that was never due.
std::string DocumentCard::item_to_lower(DocumentHead note) const
{
    const auto copied = find_record(TBCC::by_code(copied_head[DBDF::reason]));
    if (!is_copy_for(note[DBDF::party]) || kind_of(note) != DocumentKind::credit_note
        || !database::defers_vat(copied[TBCC::vat_handling]))
        return {};
    const std::string item = database::item_reference(copied_head[DBDF::date], reference_of(copied_head));
    return has_record(database::item_key(note[DBDF::party], item)) ? item : std::string();
}

void DocumentCard::name_item_to_lower()
{
    const std::string item = item_to_lower(head);
    if (!item.empty() || !moves_open_items(find_record(TBCC::by_code(head[DBDF::reason]))))
        head.set(DBDF::open_item, item);
}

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

std::int32_t DocumentCard::check_lowered_item() const
{
    const bool is_as_stored = head[DBDF::party] == stored.head[DBDF::party]
        && head[DBDF::reason] == stored.head[DBDF::reason]
        && head[DBDF::open_item] == stored.head[DBDF::open_item];
    return is_as_stored || items_to_choose_from().empty() ? 0 : warning::no_item_lowered;
}

std::int32_t DocumentCard::check_causal(std::string_view code) const
{
    const auto causal = find_record(TBCM::by_code(code));
    return causal ? ckcaus(kind_of(head), causal).code : 0;
}

std::int32_t DocumentCard::dfca_has_changed()
{
    // Without one the goods that have left would be back in stock.
    if (is_final() && head.blank(DBDF::causal) && !stored.head.blank(DBDF::causal))
        return refusal::value_needed;
    const std::int32_t refusal = check_causal(head[DBDF::causal]);
    if (refusal == 0)
        take_causal(trade.head);
    return refusal;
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
            if (head[DBDF::party] == former_party)
                return;
            follow_prepayments();
            if (arch_scheda_is_new() == 2) {
                name_copied_invoice(head[DBDF::takes_back]);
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

// ---- Totals and stock

Result DocumentCard::add_up(DueDates due)
{
    if (tells_goods_to_leave)
        tell_goods_to_leave();
    const bool may_follow = !is_final() || (kind_of(head) == DocumentKind::delivery_note && !is_settled());
    const auto due_before = due_dates_of(trade.head);
    const auto as_saved = may_follow ? take_corrected_orders() : std::nullopt;
    if (as_saved)
        due = DueDates::afresh;
    if (may_follow)
        leave_payments_to_orders();
    Result added = total_document(trade, totals, due);
    if (added.ok() && may_follow
        && advances.follow(head, totals.summary, [this] { return typed_document(); }))
        added = total_document(trade, totals, due);
    if (added.ok() && may_follow && follow_payments())
        added = total_document(trade, totals, DueDates::afresh);
    if (added.ok() && may_follow && !same_due_dates(trade.head, due_before))
        take_dates_of_order(as_saved ? &*as_saved : nullptr);
    update_dfsf(head, stored.head);
    return added;
}

// Of another invoice, an advance may have been deducted in part before.
std::int32_t DocumentCard::advance_proposed(RecordRef<DBDF::Advance::Stored> advance)
{
    const bool is_first = head[DBDF::advance[0]].bytes().data() == advance.bytes().data();
    return takes_back() ? 0 : take_rest(deducting(), head[DBDF::advance[is_first ? 1 : 0]], advance);
}

void DocumentCard::advance_code_typed(RecordRef<DBDF::Advance::Stored> advance)
{
    if (!takes_back())
        follow_code(deducting(), advance);
}

Deducting DocumentCard::deducting() const
{
    return {head[DBDF::party], money_of(head), totals.summary, stored.number()};
}

void DocumentCard::df_upd_totacconti()
{
    const auto with_vat = [this](std::size_t i) {
        const auto advance = head[DBDF::advance[i]];
        return sum(advance[DBDF::Advance::taxable], advance[DBDF::Advance::vat]);
    };
    set(DBDF::COST::DFT1, with_vat(0));
    set(DBDF::COST::DFT2, with_vat(1));
}

// The line that leads from what the rows are worth to the totals.
void DocumentCard::show_advances_in_summary()
{
    using namespace DBDF::FM03;
    LireEuro taxable = totals.taxable;
    LireEuro vat = totals.vat;
    for (const rules::VatLine& line : totals.summary.lines) {
        taxable = sum(taxable, -line.taxable);
        vat = sum(vat, -line.vat);
    }
    if (taxable == LireEuro() && vat == LireEuro())
        return;
    Row& row = rows_of(RIAI).add();
    row.set(RIAI, "Acc.");
    row.set(RINI, taxable);
    row.set(RIIV, vat);
}

void DocumentCard::show_other_items()
{
    const FormHandle payment = record ? object_form(record, id("BANK")) : nullptr;
    if (!payment)
        return;
    Record<DBDF::Stored> owed(head.bytes());
    const LireEuro others = items_at_due_dates(owed.set(DBDF::total, totals.owed));
    const Field& whole = DBDF::BANK::RIIS;
    std::vector<std::byte> amount(whole.length);
    stored::As<LireEuro>::write(amount, others);
    FMSetNote(*payment, whole.id,
        others == LireEuro() ? "" : MGetString(text_id::LTdi) + ' ' + FMTextOf(*payment, whole.id, amount));
}

void DocumentCard::show_totals()
{
    TradeCard::show_totals();
    if (begins_with_paid_at_once(head, totals.owed))
        rows_of(DBDF::DUES::due_date)[1].set(DBDF::DUES::due_kind,
            MGetString(head.blank(DBDF::down_payment)    ? text_id::DFCA
                    : head.blank(DBDF::cash_on_delivery) ? text_id::DFCP
                                                         : text_id::DFCC));
    show_advances_in_summary();
    df_upd_totacconti();
    set(DBDF::COST::DFTS, expenses_of(trade.head).total());
    Record<DBDF::Stored> owed(head.bytes());  // the customer pays no VAT that he splits
    const rules::Collection collection = collection_of(owed.set(DBDF::total, totals.owed));
    set(DBDF::BANK::RIIS, collection.at_due_dates);
    set(DBDF::BANK::RIDP, collection.at_once);
    show_other_items();
    std::string categories;
    for (const auto& [category, quantity] : quantities_by_category(trade))
        categories += (categories.empty() ? "" : " · ") + category + " " + quantity.text();
    set(DBDF::SHIP::categories, categories);
    hide({DBDF::SHIP::categories}, categories.empty());
}

namespace {

// 0 where the document moves no goods.
int direction_of(DocumentHead head)
{
    return head[DBDF::moved_elsewhere] ? 0 : tipo_mov_mag(MVReadCau(head[DBDF::causal]));
}

// What a document does to the stock of one article.
struct Effect {
    Effect(DocumentHead head, std::string_view article)
        : article(article)
        , direction(direction_of(head))
    {
    }
    void count(RecordView<DBRI::Stored> row)
    {
        if (direction == 0 || row.characters(DBRI::article) != article)
            return;
        leaving = direction == DBMV::load ? leaving - row[DBRI::fiscal_quantity]
                                          : leaving + row[DBRI::fiscal_quantity];
        if (row[DBRI::order] != 0 && direction != DBMV::load
            && (row[DBRI::quantity].sign() > 0 || ordered_sign(row) > 0))
            delivered = delivered + row[DBRI::fiscal_quantity];
    }

    const std::string_view article;
    const int direction;
    rules::Dec leaving;
    rules::Dec delivered;  // of what is committed to orders
};

}

// The article's figures hold the document as it is stored.
void DocumentCard::show_stock(Row& row)
{
    using namespace DBDF::FM02;
    TradeCard::show_stock(row);
    if (!trade.article_of(trade_row(row)))
        return;
    const auto enters = get_magaref_from_code(head[DBDF::to_warehouse]);
    if (direction_of(head) == DBMV::load && enters != get_magaref_from_code(head[DBDF::from_warehouse]))
        row.set(on_hand, stock_in(find_record(DBMG::by_code(row[DBRI::article]), enters), {}));
    const std::string_view article = row.record<DBRI::Stored>().characters(DBRI::article);
    Effect now(head, article);
    Effect before(stored.head, article);
    for (const Row& other : rows())
        now.count(other.record<DBRI::Stored>());
    for (const auto& other : stored.rows)
        before.count(other);
    row.set(DFD8, row[on_hand] + before.leaving - now.leaving);
    row.set(DFD0, row[DFD0] + before.delivered - now.delivered);
    row.set(DFD9, row[DFD8] - row[DFD0]);
    row.set(DFX2, row[DFD9] + row[on_order]);
}

void DocumentCard::note_stock(int first)
{
    if (!company_status()[SYST::delivers_within_stock])
        return;
    for (int number = first; number <= rows().count(); ++number) {
        const Row& row = rows()[number];
        const Article* const article = trade.article_of(trade_row(row));
        if (const std::string deposit = head[DBDF::from_deposit];
            article && (*article)[DBMG::kept_in_stock] && row[DBRI::order] != 0)
            stock_when_taken.try_emplace(
                row[DBRI::article], StockInDeposit {deposit, stock_in(*article, deposit)});
    }
}

// Since an order gave goods others have moved some, or they are to leave from a deposit that has fewer.
std::int32_t DocumentCard::check_stock()
{
    if (stock_when_taken.empty() || direction_of(head) != DBMV::unload)
        return 0;
    const Transaction exact;  // no copy from before the others' save
    const std::string deposit = head[DBDF::from_deposit];
    for (const auto& [code, before] : stock_when_taken) {
        const Article* const article = trade.article_afresh(code);
        const rules::Dec left = article ? stock_in(*article, deposit) : rules::Dec();
        Effect effect(head, code);
        for (const Row& row : rows())
            effect.count(row.record<DBRI::Stored>());
        Effect known(stored.head, code);
        for (const auto& row : stored.rows)
            known.count(row);
        if (left.compare(before.pieces) < 0 && (effect.leaving - known.leaving).compare(left) > 0)
            return before.deposit == deposit ? refuse_at(DBDF::FM01::BOND, warning::order_taken_meanwhile)
                                             : refuse_at(DBDF::from_deposit, warning::deposit_lacks_goods);
    }
    return 0;
}

// ---- Lots

// Those of a deferred invoice belong to its delivery notes.
void DocumentCard::ve_switch_colonna_SL()
{
    lots->use_for(lot_use_of(direction_of(head)), head[DBDF::date]);
    hide({DBDF::FM02::RISL}, !lots->in_use());
}

void DocumentCard::article_taken(Row& row)
{
    const Article* const article = trade.article_of(trade_row(row));
    lots->start(row, article && (*article)[DBMG::has_lots]);
}

void DocumentCard::show_row(Row& row)
{
    TradeCard::show_row(row);
    lots->mark(row);
    lock_goods(row);
}

// What the books and the customer have of a document is put right by another one.
void DocumentCard::lock_amounts(Row& row)
{
    const bool is_locked = is_settled() && !is_on(program_option::evaded_rows_stay_editable);
    row.lock({DBRI::price, DBRI::discount, DBRI::vat_code}, is_locked ? refusal::amounts_confirmed : 0);
    if (is_locked)
        row.lock({DBRI::article, DBRI::quantity, DBRI::unit}, refusal::amounts_confirmed);
}

void DocumentCard::locked()
{
    if (is_settled())
        tell(refusal_in_words(refusal::amounts_confirmed));
    else if (is_final() && kind_of(head) == DocumentKind::delivery_note)
        change_head({});  // its orders get back what was paid for goods that go first
}

void DocumentCard::lock_goods(Row& row)
{
    row.lock({DBRI::article, DBRI::quantity, DBRI::unit}, is_article(trade_row(row)) ? may_take_goods() : 0);
    lock_amounts(row);
}

Result DocumentCard::manage_df2lotti()
{
    if (head[DBDF::moved_elsewhere] || !lots->has_something_to_write())
        return 0;
    const auto movement = find_record(DBMV::by_document(card->number()));
    return movement ? lots->write(movement) : movement.missing() ? Result() : movement.result;
}

// ---- Saving

void DocumentCard::row_rules(RowRules& table)
{
    table.changed(DBRI::quantity, [this](Row& row) {
        if (stands_on_other_side(row, kind_of(head)))
            row.set(DBRI::quantity, -row[DBRI::quantity]);
        row.set(DBRI::typed_terms, row[DBRI::typed_terms] & ~turns_along);
        return 0;
    });
    TradeCard::row_rules(table);
    lots.emplace(
        rows(), RowLots::Columns {DBRI::article, DBRI::description, DBRI::fiscal_quantity, DBDF::FM02::RISL});
    table.has_more([this](const Row& row) { return has_stock(row); });
    table.saving(DBRI::article, [this](Row& row) {
        const bool waits = takes_back() && !is_final() && ordered_sign(row.record<DBRI::Stored>()) > 0;
        return waits ? refusal::goods_still_to_leave : 0;
    });
    table.saving(DBRI::quantity, [this](Row& row) { return lots->check(row); });
    table.links({DBRI::order, DBRI::order_row, DBRI::order_number});
    table.saving(DBRI::price, [this](Row& row) {
        const bool lacks_price
            = is_article(trade_row(row)) && in_account_currency(row[DBRI::price]).sign() == 0;
        return lacks_price && kind_of(head) != DocumentKind::delivery_note ? warning::row_without_price : 0;
    });
}

static bool same_lines(const rules::VatSummary& a, const rules::VatSummary& b)
{
    return std::ranges::equal(a.lines, b.lines, [](const rules::VatLine& x, const rules::VatLine& y) {
        return x.vat_code.code == y.vat_code.code && x.taxable == y.taxable && x.vat == y.vat;
    });
}

// One is taken off where its VAT code is on the document; otherwise the customer would pay it twice.
std::int32_t DocumentCard::check_advances()
{
    const auto is_lost = [this](const auto& slot) {
        const auto advance = head[slot];
        return !advance.blank(DBDF::Advance::taxable)
            && !totals.summary.line_of(advance[DBDF::Advance::vat_code]);
    };
    return !is_final() && !takes_back() && std::ranges::any_of(DBDF::advance, is_lost)
        ? warning::advance_not_deducted
        : 0;
}

void DocumentCard::refused_by_database(std::int32_t why)
{
    if (why == refusal::movements_final)
        refuse_at(DBDF::date, why);
}

// A customer gets an advance back once: off his invoices, or by credit notes for it.
bool DocumentCard::deducts_too_much()
{
    return std::ranges::any_of(DBDF::advance, [this](const auto& slot) {
        const std::int32_t number = head[slot][DBDF::Advance::document];
        if (number == 0)
            return false;
        const AdvanceInvoice others(number, head[DBDF::party], stored.number());
        AdvanceInvoice before = others, now = others;
        if (kind_of(stored.head) != DocumentKind::pro_forma)  // which has used none
            before.deduct(stored.head, summary_of(stored));
        now.deduct(head, totals.summary);
        if (now == before)
            return false;
        advances_elsewhere.insert_or_assign(number, others);
        return now.is_overdrawn(before);
    });
}

bool DocumentCard::refunds_what_is_deducted()
{
    if (is_final() || head[DBDF::taxable] == stored.head[DBDF::taxable])
        return false;
    const std::int32_t number = advances.credited(head).number();
    if (number == 0)
        return false;
    const AdvanceInvoice others(number, head[DBDF::party], stored.number());
    if (!others.is_deducted())
        return false;
    advances_elsewhere.insert_or_assign(number, others);
    AdvanceInvoice now = others;
    now.refund(typed_document());
    return now.is_overdrawn(others);
}

std::int32_t DocumentCard::checked()
{
    advances_elsewhere.clear();
    const bool is_too_much = takes_back() ? refunds_what_is_deducted() : deducts_too_much();
    return is_too_much ? warning::advance_deducted_twice : 0;
}

Result DocumentCard::still_right()
{
    for (const auto& [invoice, others] : advances_elsewhere)
        if (AdvanceInvoice(invoice, head[DBDF::party], stored.number()) != others)
            return refusal::taken_meanwhile;
    const Result taken = taken_orders.are_as_seen();
    return taken.ok() ? TradeCard::still_right() : taken;
}

bool DocumentCard::gives_back_waiting_vat() const
{
    return !is_final() && kind_of(head) == DocumentKind::credit_note
        && gives_back_vat_that_waits(
            find_record(TBCC::by_code(head[DBDF::reason])), head[DBDF::party], head[DBDF::open_item]);
}

// Asked once, and again when it becomes another credit note or is confirmed.
std::int32_t DocumentCard::check_credited_vat()
{
    const auto is_as_stored
        = [this](const auto&... fields) { return (... && (head[fields] == stored.head[fields])); };
    if (is_as_stored(DBDF::type, DBDF::party, DBDF::reason, DBDF::open_item) || !gives_back_waiting_vat())
        return 0;
    was_asked_about_vat = true;
    const bool names_item = moves_open_items(find_record(TBCC::by_code(head[DBDF::reason])));
    return refuse_at(names_item ? FieldId(DBDF::open_item) : FieldId(DBDF::reason), warning::vat_still_waits);
}

std::int32_t DocumentCard::check()
{
    if (is_final() && is_invoiced(head) && !is_on(program_option::evaded_rows_stay_editable)
        && !same_lines(totals.summary, confirmed_summary))
        return refusal::vat_summary_printed;
    if (head.blank(DBDF::party))
        return refuse_at(DBDF::party, refusal::customer_needed);
    if (head.blank(DBDF::type))
        return refuse_at(DBDF::type, refusal::document_type_missing);
    if (head.blank(DBDF::date))
        return refuse_at(DBDF::date, refusal::document_date_missing);
    if ((is_on(program_option::agent_required) || is_on(program_option::reseller)) && head.blank(DBDF::agent))
        return refuse_at(DBDF::agent, refusal::agent_missing);
    const bool has_kept_causal = is_final() && head[DBDF::causal] == stored.head[DBDF::causal];
    if (const std::int32_t refusal
        = head[DBDF::moved_elsewhere] || has_kept_causal ? 0 : check_causal(head[DBDF::causal]))
        return refuse_at(DBDF::causal, refusal);
    if (!is_final() && !head[DBDF::moved_elsewhere] && kind_of(head) != DocumentKind::pro_forma
        && direction_of(head) == 0 && !orders_of_goods().empty())
        return refuse_at(DBDF::causal, refusal::order_without_causal);
    if (const std::int32_t refusal = TradeCard::check())
        return refusal;
    if (const std::int32_t answer
        = ask_about_year(*this, "il documento", head[DBDF::date], stored.head[DBDF::date]))
        return refuse_at(DBDF::date, answer);
    if (orders_are_short())
        return refuse_at(DBDF::FM01::BOND, warning::order_taken_meanwhile);
    if (payments_have_changed())
        return refuse_at(DBDF::down_payment, warning::payments_changed_meanwhile);
    if (const std::int32_t short_of = check_stock())
        return short_of;
    if (const std::int32_t answer = check_credited_vat())
        return answer;
    return refuse_at(DBDF::open_item, check_lowered_item());
}

}
