/*
 * Drives the card on which a sales document is typed, from its appearance to its saving and
 * deletion. When a card comes, `stored` keeps the document as the archive has it, and later
 * questions compare it with `head` and the rows, so that nobody is asked again about what was
 * saved before. check() and checked() refuse or ask, and note in credited_as_seen and
 * advances_elsewhere what they went by. still_right() compares these notes with the archive of
 * that moment, and writing() carries the change into bills, notes, lots and the documents set
 * apart.
 */
#include "norvo/sales/document_card.h"

#include "common/bills.h"
#include "common/commissions.h"
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/meanwhile.h"
#include "common/orders.h"
#include "database/entry_facts.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/accounting/reasons.h"
#include "norvo/accounting/waiting_vat.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/common_lists.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/known_here.h"
#include "norvo/cards/named_codes.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/commissions/jobs.h"
#include "norvo/sales/deferred_invoicing.h"
#include "norvo/sales/document_bills.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_logic.h"
#include "norvo/sales/notes_of_work.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/sales/taken_numbers.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/lire_years.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/party_of_causal.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/same_delivery.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/year_question.h"
#include "records/DBMV.h"
#include "records/DBPA.h"
#include "rules/account_code.h"
#include "rules/issued_documents.h"

#include <set>

namespace norvo {

using rules::DocumentKind;
using rules::LireEuro;

// Tells the shared TradeCard in which fields of this card's forms it finds or shows each of its
// figures.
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
    // Asked by the shared trade code whenever it needs the invoice that is being credited.
    // Anything that doesn't take goods back answers 0. The function holds `this`, so the card
    // can't be moved in memory.
    trade.credited = [this] { return takes_goods_back(trade.head) ? advances.credited(head).number() : 0; };
}

std::unique_ptr<CardLogic> new_document_card()
{
    return std::make_unique<DocumentCard>();
}

// ---- A card comes

void DocumentCard::to_form(bool copy)
{
    gives_part_back.reset();
    TradeCard::to_form(copy);
    if (copy)
        take_copied_rows();
    // For a copy `stored` is moved away here, so whatever still needs it has to stand above this
    // line.
    advances.begin(copy ? std::move(stored) : Document());
    forget_former_card();
    awaits_type = false;
    if (copy)
        return;
    // The state that later questions compare with. It is taken before the terms and numbers below
    // are renewed, or those would count as saved.
    stored.head = Record<DBDF::Stored>(card->bytes());
    for (const Row& row : rows())
        stored.rows.emplace_back(rows().stored(row));
    asked_goods = goods_of(stored.head);
    // A draft written by a batch can have goods that add up to nothing, as 2 out and 2 back. They
    // are struck from what counts as asked about.
    if (stored.head[DBDF::by_batch] && !is_final())
        std::erase_if(asked_goods.pieces, [](const auto& goods) { return goods.second.sign() == 0; });
    trade.keeps_rates = keeps_rates();
    find_terms(trade);
    follow_numbers();
}

// What was proposed to a draft may have become the number of another document.
void DocumentCard::follow_numbers()
{
    // A confirmed document has its number for good, and last_issued would speak of the wrong year
    // for one of another year.
    if (is_final() || head[DBDF::previous_year] != zrt_udp.previous_year)
        return;
    const std::int32_t last = last_issued(head[DBDF::type]).number;
    // A draft with number 12 becomes 15 when 14 has been issued since; one that already has 15
    // keeps it.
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
        // The proposal is complete, but the fields that hang on the type are blanked again at
        // once. So a template can fill them, and follow_type() recognises by their blankness those
        // that it may propose.
        head.assign(new_document(proposed_type(), proposed_date()).head);
        for (const Field& field : proposed_by_type)
            field.copy(Record<DBDF::Stored>(), head);
    }
    make_draft(head);
    if (copy)
        take_copied_document();
    // After the head was assigned and copied, either of which could bring the internal number of
    // another document.
    head.set(DBDF::internal_number, NextDFRegNum());
    propose_departure();
    show_head();
}

// A template may have brought another type than the one that a new card begins with, and a causal of its own.
void DocumentCard::follow_type()
{
    if (arch_scheda_is_new() != 1)
        return;
    take_start_values();
    // A throwaway document of this type and day, from which the values are picked. Kind and number
    // are taken at each change of type, the other fields only the first time, while awaits_type is
    // still set.
    Document proposed = new_document(head[DBDF::type], head[DBDF::date]);
    head.set(DBDF::kind, proposed.head[DBDF::kind]).set(DBDF::number, proposed.head[DBDF::number]);
    if (std::exchange(awaits_type, false)) {
        // With a causal from a template, the proposal is worked out again for that causal;
        // otherwise its warehouses and deposits would be those of the type's usual one.
        if (!head.blank(DBDF::causal)) {
            proposed.head.set(DBDF::causal, head[DBDF::causal]);
            take_causal(DocumentTrade(proposed).head);
        }
        // What the template or the user has given already isn't touched.
        for (const Field& field : proposed_by_type)
            if (stored::is_blank(field, head))
                field.copy(proposed.head, head);
        if (!blank(DBDF::FM01::BOND)) {  // what was paid for that order is deducted once
            drop_payments(head, by_orders::payments | by_orders::advances);
            clear(DBDF::FM01::BOND);
        }
        show_stock(rows().current());  // its causal says whether goods leave
    }
    show_head();
}

// The goods leave on the document's day; the time is known only when that is today.
void DocumentCard::propose_departure()
{
    const DayNumber day = head[DBDF::date];
    // Day and time are kept as a pair besides being written to the head, so that what was proposed
    // is still known after the head has changed.
    proposed_departure = {day, day == today() ? static_cast<std::int32_t>(time_now()) : 0};
    head.set(DBDF::departure_date, day).set(DBDF::departure_time, proposed_departure.second);
}

// Who writes delivery notes goes on with them; a credit note comes alone, and so does what goes to a
// supplier.
std::string DocumentCard::proposed_type() const
{
    return last_type.empty() ? company_status()[SYST::proposed_document_type] : last_type;
}

// ---- What is seen of it

void DocumentCard::shown()
{
    // A new card has moved nothing, so an empty movement is loaded rather than searched for. Where
    // the lots can't be read the whole card is locked, because saving it would go by lots that are
    // missing.
    const auto movement = card->is_new() ? Found<DBMV::Stored>() : movement_of_goods(head);
    if (!lots->load(movement.id, movement[DBMV::date]).ok())
        arch_lock(refusal::lots_unreadable);
    note_exchanges();
    show_kind();
    // Opens the fields first; the locks below then close what this document may not change. In the
    // other order they would be lifted again.
    allow({DBDF::type, DBDF::number, DBDF::suffix, DBDF::date, DBDF::reason}, true);
    check_for_opt_of_misnamed_field(*this, id("DFTI"), DBDF::type);
    if (is_final())
        df_main_fields_set_opt(refusal::confirmed_head);
    lock({DBDF::FM01::BOND}, may_take_orders());
    for (Row& row : rows())
        lock_goods(row);
    if (head[DBDF::previous_year] != zrt_udp.previous_year)
        arch_lock(refusal::of_other_year);
    // check_head() compares the VAT summary of a settled document with this one, so it is taken as
    // the card appears, before anything can be typed.
    confirmed_summary = totals.summary;
    // An invoice whose goods stay with us, or a note that fetches them. Only then is the
    // customer's archive searched; for others left_here stays empty and is_to_fetch false.
    const bool is_of_goods_here
        = leaves_goods_here(head) || (head[DBDF::fetched_invoice] != 0 && direction_of(head) != 0);
    const GoodsToFetch paid = is_of_goods_here ? goods_to_fetch(head[DBDF::party]) : GoodsToFetch();
    left_here = paid.left;
    is_to_fetch = paid.open_invoices().contains(head[DBDF::internal_number]);
}

// A reason of 0 leaves the fields open. The terms of payment close only once the document is
// invoiced, so a confirmed delivery note can still have them changed. The expenses follow
// may_change_amounts() instead, and a note that is on an invoice has its identity and its party
// locked whatever the reason.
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
    lock({DBDF::discount, DBDF::packing, DBDF::transport, DBDF::collection, DBDF::other_expenses},
        reason == 0 ? 0 : may_change_amounts());
    if (head[DBDF::invoice_number] != 0)
        lock({DBDF::type, DBDF::number, DBDF::suffix, DBDF::date, DBDF::party}, refusal::note_on_its_invoice);
}

bool DocumentCard::is_settled() const
{
    return is_final() && is_invoiced(head);
}

// True for a row whose price was settled elsewhere, on an order or on the receipt. A price of zero
// counts as settled only on the invoice of a repair that was copied for the same customer;
// elsewhere a zero can still be replaced.
bool DocumentCard::keeps_terms(const Row& row) const
{
    const bool went_back
        = row[DBRI::price] == rules::LireEuro() && invoices_a_repair() && is_copy_for(head[DBDF::party]);
    return row[DBRI::order] != 0 || head[DBDF::from_receipt] || went_back;
}

bool DocumentCard::takes_back() const
{
    return kind_of(head) == DocumentKind::credit_note;
}

// What the books and the customer have of a document is put right by another one.
std::int32_t DocumentCard::may_change_amounts() const
{
    return is_settled() && !is_on(program_option::evaded_rows_stay_editable) ? refusal::amounts_confirmed : 0;
}

// The movement of another document has them: what is added here would never leave. And nothing joins what the
// customer has on paper.
std::int32_t DocumentCard::may_take_goods() const
{
    // The refusal about the movement goes first and can't be lifted by the program option, which
    // may_change_amounts() heeds.
    return head[DBDF::moved_elsewhere] ? refusal::goods_moved_before : may_change_amounts();
}

std::int32_t DocumentCard::may_take_orders() const
{
    // The reason that can't change comes first: nothing is sold to a supplier, whatever the state
    // of the document.
    if (rules::is_supplier(head[DBDF::party]))
        return refusal::nothing_sold_to_supplier;
    const bool is_printed = is_final() && is_posted_to_the_ledger(kind_of(head));
    return is_printed ? refusal::printed_takes_no_orders : may_take_goods();
}

void DocumentCard::show_kind()
{
    const bool is_note = kind_of(head) == DocumentKind::delivery_note;
    const bool is_supplier = rules::is_supplier(head[DBDF::party]);
    hide({DBDF::groups_notes, DBDF::to_invoice, DBDF::invoice_number}, !is_note || is_supplier);
    hide({DBDF::lire_rate}, !has_lire_years());
    Reason reason;
    ReadCausCont(head[DBDF::reason], &reason);
    hide({DBDF::open_item}, !moves_open_items(reason));
    hide({DBDF::credit_state}, !is_watched(head));
    ve_switch_colonna_SL();
}

static std::string state_in_words(DocumentHead head, bool is_to_fetch)
{
    // The first state that applies is told, so the order is a ranking: goods to be fetched come
    // before the year, the year before draft and credit, and the invoice of a note before its
    // waiting for one.
    if (is_to_fetch)  // of whichever year
        return "Da ritirare";
    if (head[DBDF::previous_year] != zrt_udp.previous_year)
        return MGetString(head[DBDF::confirmed] ? text_id::ALES : text_id::DFAE);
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
    // Shared by the two functions below, which outlive this call. The column would otherwise
    // search the customer's goods anew for each line; reads_anew drops what was found, so that a
    // refreshed list doesn't show old states.
    const auto to_fetch = std::make_shared<InvoicesToFetch>();
    list.columns = {{MGetString(text_id::DFST), 20, [to_fetch](ConstBytes head) {
                         const DocumentHead document(head);
                         return state_in_words(document, to_fetch->contain(document));
                     }}};
    list.reads_anew = [to_fetch] { to_fetch->forget(); };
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
    return heading_of(name_of(head), state_in_words(head, head[DBDF::confirmed] && is_to_fetch));
}

// Without this credit note an advance that it has given back would be deducted twice.
static bool is_needed_by_others(DocumentHead note)
{
    // Compares the advance as it would be without this note with how it is now. The last argument
    // names the document to leave out, and 0 leaves out none.
    const auto is_taken_again = [&](const auto& slot) {
        const std::int32_t advance = note[slot][DBDF::Advance::document];
        return advance != 0 && !note[slot].blank(DBDF::Advance::taxable)
            && AdvanceInvoice(advance, note[DBDF::party], note[DBDF::internal_number])
                   .is_overdrawn(AdvanceInvoice(advance, note[DBDF::party], 0));
    };
    return kind_of(note) == DocumentKind::credit_note && note[DBDF::confirmed]
        && std::ranges::any_of(DBDF::advance, is_taken_again);
}

// The notes that name it are to be invoiced without it. Others would give its goods away.
static bool is_fetched_with_others(DocumentHead invoice)
{
    if (!leaves_goods_here(invoice))
        return false;
    // What would be left to fetch if this invoice weren't there. With invoices for 5 and 3 pieces
    // and notes for 6, leaving out the first gives 3 - 6 = -3, so the notes depend on it.
    PiecesByArticle left = goods_to_fetch(invoice[DBDF::party], {invoice[DBDF::internal_number]}).left;
    return std::ranges::any_of(
        goods_in(invoice), [&](const auto& goods) { return left[goods.first].sign() < 0; });
}

// Its invoice moves no goods, and names no receipt: of several with the same goods the last are invoiced.
// Whoever was anybody at the counter has it in his own name.
static bool is_invoiced_receipt(DocumentHead receipt)
{
    if (kind_of(receipt) != DocumentKind::fiscal_receipt || receipt.blank(DBDF::party))
        return false;
    // Receipt and invoice are matched by their goods alone, article for article with the same
    // pieces, as no field ties one to the other.
    const PiecesByArticle goods = goods_in(receipt);
    const auto count = [&](auto&& documents, const auto& is_meant) {
        int found = 0;
        for (const auto& other : documents)
            found += is_meant(other) && goods_in(other) == goods ? 1 : 0;
        return found;
    };
    const auto receipts_of = [&](const std::string& party) {
        return count(scan(DBDF::by_party(party)),
            [](DocumentHead other) { return kind_of(other) == DocumentKind::fiscal_receipt; });
    };
    const std::string buyer = receipt[DBDF::party];
    // An invoice in another name counts for this receipt only where that customer has no receipt
    // with the same goods himself, since it would then belong to his own.
    const auto repeats_it = [&](DocumentHead other) {
        const std::string party = other[DBDF::party];
        return other[DBDF::repeats_receipt] && (party == buyer || receipts_of(party) == 0);
    };
    // A receipt of the fixed customer can be invoiced to anybody, so the documents from its day
    // onwards are read; for a named buyer his own are enough.
    const int invoices = buyer == fixed_codes()[TBXF::FXCR]
        ? count(scan_from(DBDF::by_date(receipt[DBDF::date])), repeats_it)
        : count(scan(DBDF::by_party(buyer)), repeats_it);
    // With 3 equal receipts and 2 invoices it can't be said that this one is invoiced, and the
    // answer is false; with the third invoice it is true for each of them.
    return invoices > 0 && invoices >= receipts_of(buyer);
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
    // The first answer ends the search, so one reason is told at a time. The refusals for the
    // year, the fetched goods and the receipt stand before the warnings, so that nobody agrees to
    // a warning about a document that these would refuse anyway.
    if (document && document[DBDF::previous_year] != zrt_udp.previous_year)
        return refusal::of_other_year;
    if (document && is_fetched_with_others(document))
        return refusal::fetched_with_others;
    if (document && is_invoiced_receipt(document))
        return refusal::receipt_invoiced;
    if (document && is_needed_by_others(document))
        return warning::advance_taken_again;
    if (rules::is_in_the_ledger(document, company_status()))
        return warning::document_in_the_books;
    if (const std::int32_t question = may_delete_lending(movement_of_goods(document)))
        return question;
    if (leaves_bills(document))
        return warning::bills_stay;
    // Stays empty unless the document is confirmed and of a kind that is posted. Deleting is then
    // put to former_agent_keeps_commissions as a change from this sale to an empty document.
    Document sale;
    if (document && document[DBDF::confirmed] && is_posted_to_the_ledger(kind_of(document)))
        ignore(read_card(record, sale), "its deletion reads it, too");
    return former_agent_keeps_commissions(sale, Document()) ? warning::commissions_stay : 0;
}

// What has come back of it was sold by another document, or by none.
void DocumentCard::before_delete(std::int32_t record)
{
    // Opens the transaction that after_delete() commits, so the deletion and what follows from it
    // stand or fall together. The returns are looked up now, because afterwards the sale can't be
    // read any more.
    deletion.emplace();
    Document sale;
    ignore(read_card(record, sale), "then nothing was sold by it");
    ignore(returns.find(sale), "the transaction notes what can't be read");
}

void DocumentCard::after_delete()
{
    Result gone = returns.carry_agents();
    if (gone.ok())
        gone = deletion->commit();
    // Ends the transaction in either case; after a failure it goes without a commit.
    deletion.reset();
    ignore(tell_failure(gone, MGetString(id("NODE"))), "it is told");
}

// It was sold before the archive begins, or its document was deleted.
bool DocumentCard::comes_back_at_todays_price(const Row& row)
{
    const TradeRow returned = trade_row(row);
    // The search for a last price stands at the end, so the archive is read only for a row that
    // has passed the other tests.
    return !is_final() && !head.blank(DBDF::party) && is_article(returned) && comes_back(trade.head, returned)
        && !keeps_terms(row) && !was_typed(returned, row_term::price) && !last_price_of(trade, returned);
}

std::string DocumentCard::doubt_about_return(const Row& row)
{
    return comes_back_at_todays_price(row)  ? "nessuna vendita in archivio: prezzo di oggi"
        : comes_back_of_several_prices(row) ? "venduti a prezzi diversi: una riga per ciascuno"
                                            : "";
}

std::string DocumentCard::about(const Row& row)
{
    const auto here = left_here.find(row[DBRI::article]);
    return price_and_lots_of(row)
        + (here != left_here.end() && here->second.sign() > 0
                ? " · ancora da ritirare: " + count_in_words(here->first, here->second)
                : "");
}

std::string DocumentCard::price_and_lots_of(const Row& row)
{
    // For goods that come back on a draft the last price is shown even where the option is off, as
    // it is what they are credited at.
    const bool tells_price
        = is_on(program_option::last_prices) || (!is_final() && comes_back(trade.head, trade_row(row)));
    const auto last
        = tells_price && is_article(trade_row(row)) ? last_price_of(trade, trade_row(row)) : std::nullopt;
    const std::string of_lots = lots->summary(row), beside = of_lots.empty() ? "" : " · " + of_lots;
    const std::string origin
        = is_priced_as_exchange(row) ? "cambio, al prezzo di ciò che torna" : doubt_about_return(row);
    // One remark is shown of three: where the price comes from, else the last price, else the
    // common text of TradeCard. The lots are added to whichever it is.
    if (!origin.empty())
        return MGetString(text_id::RIGA, {std::to_string(row.number()), origin}) + beside;
    if (!last)
        return TradeCard::about(row) + beside;
    const std::string number = last->document ? ", n. " + std::to_string(last->document) : "";
    return MGetString(text_id::DFX3,
               {std::to_string(row.number()), in_account_currency(last->price).text(), number,
                   date_text(last->date, date_form::separators)})
        + beside;
}

// ---- Saving

// Whoever has unlocked the payment or a reason of a confirmed document means what they say today.
void DocumentCard::to_card()
{
    // A settled document that hasn't kept its terms yet gets them fixed before it is written, so
    // that a later change to the tables of payments or reasons doesn't alter it.
    if (is_settled() && !head[DBDF::keeps_terms])
        keep_terms(trade.head);
    forget_unkept_terms(trade.head);
    TradeCard::to_card();
}

// One that was confirmed while the company kept its books elsewhere. Its entry may have been typed by hand.
void DocumentCard::offer_to_post()
{
    if (!agreed(MGetString(text_id::DFNC), "&Registra", "&Non ora")) {
        // Remembered by card number, and after_save() leaves these out, so a refusal isn't
        // followed by the same question at the next save.
        left_out.insert(card->number());
        return;
    }
    Transaction transaction;
    Document document;
    // Read afresh inside the transaction instead of taken from the card, so that an entry made by
    // somebody else while the question was open is noticed.
    Result result = read_card(card->number(), document);
    if (result.ok() && !document.head[DBDF::not_in_accounts])
        return;  // a colleague was asked too
    if (result.ok())
        result = check_posting(document);
    if (result.ok())
        result = create_pn_from_df(document);
    // The mark is taken off in the same transaction as the entry is made. Without that a failure
    // between the two would leave an entry and the offer to make it again.
    if (result.ok())
        result = change_card<DBDF::Stored>(
            card->number(), [](auto& posted) { return posted.set(DBDF::not_in_accounts, false), 0; });
    ignore(
        tell_failure(result.ok() ? transaction.commit() : result, MGetString(text_id::DFNF)), "it is told");
}

void DocumentCard::after_save(bool was_new)
{
    if (window && !what_stays.empty())
        GenericAlert(what_stays, 1, id("cont"));
    if (!was_new && (window || unattended()) && head[DBDF::not_in_accounts]
        && is_posted_to_the_ledger(kind_of(head)) && company_status()[SYST::posts_to_accounts]
        && !left_out.contains(card->number()))
        offer_to_post();
    // proposed_type() begins the next card with this. A credit note or a document for a supplier
    // leaves the former habit in place.
    if (was_new && kind_of(head) != DocumentKind::credit_note && !rules::is_supplier(head[DBDF::party]))
        last_type = type_as_typed;
    if (was_new)
        note_known_here(DBDF::code, card->number());
}

static bool same_lines(const rules::VatSummary& a, const rules::VatSummary& b)
{
    // Order and number of the lines count too: a VAT code more or less makes the summaries
    // different even where the totals agree.
    return std::ranges::equal(a.lines, b.lines, [](const rules::VatLine& x, const rules::VatLine& y) {
        return x.vat_code.code == y.vat_code.code && x.taxable == y.taxable && x.vat == y.vat;
    });
}

// One is taken off where its VAT code is on the document; otherwise the customer would pay it twice.
std::int32_t DocumentCard::check_advances()
{
    // An advance is taken off within the summary line of its VAT code. Where the rows have code A
    // alone, an advance under code B has no line to be taken from and stays undeducted.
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
    // Leads a refusal that the database gives to the field that causes it. A code that isn't
    // listed is left as it is.
    const std::pair<std::int32_t, FieldId> places[]
        = {{refusal::movements_final, DBDF::date}, {refusal::source_warehouse_missing, DBDF::from_warehouse},
            {refusal::source_deposit_missing, DBDF::from_deposit},
            {refusal::target_warehouse_missing, DBDF::to_warehouse},
            {refusal::target_deposit_missing, DBDF::to_deposit}};
    for (const auto& [refused, field] : places)
        if (why == refused)
            refuse_at(field, why);
}

// A customer gets an advance back once: off his invoices, or by credit notes for it.
bool DocumentCard::deducts_too_much()
{
    return !head[DBDF::repeats_receipt] && std::ranges::any_of(DBDF::advance, [this](const auto& slot) {
        const std::int32_t number = head[slot][DBDF::Advance::document];
        if (number == 0)
            return false;
        // The advance as other documents have used it. To this are added once the saved document
        // and once the typed one. If both come to the same there is nothing to ask, so a draft
        // that was accepted before isn't questioned again.
        const AdvanceInvoice others(number, head[DBDF::party], other_documents());
        AdvanceInvoice before = others, now = others;
        if (kind_of(stored.head) != DocumentKind::pro_forma)  // which has used none
            before.deduct(stored.head, summary_of(stored));
        now.deduct(head, totals.summary);
        if (now == before)
            return false;
        // Kept for still_right(), which reads the advance once more and refuses when a colleague
        // has used it since.
        advances_elsewhere.insert_or_assign(number, others);
        return now.is_overdrawn(before);
    });
}

bool DocumentCard::refunds_what_is_deducted()
{
    // Same taxable amount as saved, hence the same refund, which was asked about then.
    if (is_final() || head[DBDF::taxable] == stored.head[DBDF::taxable])
        return false;
    const std::int32_t number = advances.credited(head).number();
    if (number == 0)
        return false;
    const AdvanceInvoice others(number, head[DBDF::party], stored.number());
    // A refund can clash only with a deduction made elsewhere; without one the whole advance may
    // be given back.
    if (!others.is_deducted())
        return false;
    advances_elsewhere.insert_or_assign(number, others);
    AdvanceInvoice now = others;
    now.refund(typed_document());
    return now.is_overdrawn(others);
}

std::int32_t DocumentCard::ask_about_same_delivery(const PiecesByArticle& typed, const StoredHeads& documents)
{
    if (arch_scheda_is_new() != 1 || direction_of(head) != DBMV::unload)
        return 0;
    // The same sale is looked for first. The loop asks about a single document, the first
    // confirmed one of this day and kind that gives a question, since `question` is no longer
    // empty after it.
    std::string question = question_about_same_sale(typed, documents);
    for (const auto& other : documents)
        if (question.empty() && other[DBDF::confirmed] && other[DBDF::date] == head[DBDF::date]
            && kind_of(other) == kind_of(head))
            question
                = question_about_same_delivery(find_record(DBMV::by_document(other[DBDF::internal_number])),
                    typed, *lots, "documento " + other[DBDF::type] + " " + reference_of(other));
    const std::int32_t answer = ask_before_save(*this, question, DBDF::party);
    // Whoever goes on has answered for these goods, so they count as asked about from here on.
    if (answer == 0 && !question.empty())
        asked_goods = goods_of(head);
    return answer;
}

static PiecesByArticle fetched_of(const Document& invoice)
{
    PiecesByArticle fetched;
    // An invoice whose goods stay here has no record of what was fetched: it is what the invoice
    // has less what is still left for the customer. With 10 on it and 4 left, 6 were fetched. For
    // others the notes that name the invoice are added up.
    if (leaves_goods_here(invoice.head)) {
        fetched = goods_on(invoice.rows);
        take_away(fetched, goods_to_fetch(invoice.head[DBDF::party]).left);
        return fetched;
    }
    for (const auto& note : scan(DBDF::by_party(invoice.head[DBDF::party])))
        if (note[DBDF::fetched_invoice] == invoice.number())
            add_goods(fetched, goods_in(note));
    return fetched;
}

// Whoever lowers a draft below what its delivery notes have brought the customer gives him the rest.
static std::string question_about_fetched_goods(const Document& before, const Document& now)
{
    const auto is_invoice = [](DocumentHead head) { return is_sales_invoice(kind_of(head)); };
    if (before.number() == 0 || !is_invoice(before.head) || !is_invoice(now.head)
        || before.head[DBDF::party] != now.head[DBDF::party])
        return {};
    // An article that was taken off altogether isn't in `left`; indexing gives it zero pieces, so
    // it counts as lowered too.
    PiecesByArticle left = goods_on(now.rows), lowered;
    for (const auto& [name, pieces] : goods_on(before.rows))
        if (rules::names_article(name) && pieces.compare(left[name]) > 0)
            lowered[name] = left[name];
    if (lowered.empty())
        return {};
    PiecesByArticle fetched = fetched_of(before);
    std::string articles;
    // Lowered from 10 to 4 with 6 fetched, the article is named, as 6 is more than 4; with 3
    // fetched it isn't.
    for (const auto& [name, pieces] : lowered)
        if (fetched[name].compare(pieces) > 0)
            add_to_list(articles, name);
    return articles.empty() ? ""
                            : "Il cliente ha già ritirato più di quanto resta in questa fattura: " + articles
            + ". La differenza non gli sarà fatturata.";
}

// What goes back to a supplier may have been begun as an invoice of the customer who has his number.
std::string DocumentCard::question_about_other_party() const
{
    const std::string party = head[DBDF::party], causal = head[DBDF::causal];
    // Asked only when customer or causal differs from what was saved, so an accepted pair isn't
    // brought up at each save.
    const bool is_as_saved = party == stored.head[DBDF::party] && causal == stored.head[DBDF::causal];
    return !window || is_as_saved ? "" : question_about_party(party, causal);
}

std::int32_t DocumentCard::checked()
{
    // Questions are put one by one, and the first answer that isn't 0 stops the save, so nobody
    // gets the next before this one is settled.
    if (const std::int32_t answer = ask_before_save(*this, question_about_other_party(), DBDF::party))
        return answer;
    if (const std::int32_t answer = ask_before_save(*this,
            question_about_same_deposit(head[DBDF::causal], head[DBDF::from_deposit], head[DBDF::to_deposit]),
            DBDF::to_deposit))
        return answer;
    if (const std::int32_t answer = ask_before_save(
            *this, window ? question_about_fetched_goods(stored, typed_document()) : "", DBDF::party))
        return answer;
    if (const std::int32_t answer = ask_before_save(*this, question_about_notes_of_another(), DBDF::party))
        return answer;
    // Emptied before deducts_too_much() or refunds_what_is_deducted() fills it again; what
    // remained from an earlier attempt would make still_right() compare with outdated figures.
    advances_elsewhere.clear();
    const bool is_too_much = takes_back() ? refunds_what_is_deducted() : deducts_too_much();
    if (is_too_much && !goes_on(warning::advance_deducted_twice))
        return warning::advance_deducted_twice;
    std::int32_t answer = ask_about_returns();
    if (answer == 0)
        answer = refuse_at(DBRI::article, ask_about_returned_again());
    return answer ? answer : ask_about_late_goods();
}

Result DocumentCard::still_right()
{
    if (const std::int32_t refusal = check_other_customer(head[DBDF::party]))
        return refusal;
    // Works the advances out again and compares them with what the questions went by. Any
    // difference means that somebody has written in between, and the answer given no longer fits.
    for (const auto& [invoice, others] : advances_elsewhere)
        if (AdvanceInvoice(invoice, head[DBDF::party], other_documents()) != others)
            return refusal::taken_meanwhile;
    // The question is formed again and compared as text: a new one, another one or none at all
    // each show that the archive has changed since it was asked.
    if (credited_too_much().question != credited_as_seen || (window && !unattended() && fetches_too_much()))
        return refusal::taken_meanwhile;
    Result right = taken_orders.are_as_seen();
    // Also fills `returns`, which writing() needs for carry_agents(), so this has to run before
    // it.
    if (right.ok())
        right = returns.find(stored, typed_document());
    return right.ok() ? TradeCard::still_right() : right;
}

static bool has_other_total(DocumentHead before, DocumentHead now)
{
    // Both are brought to the currency of the accounts first, so that only a different value
    // counts as a change.
    return in_account_currency(before[DBDF::total]) != in_account_currency(now[DBDF::total]);
}

// What somebody has unlocked and changed, of all that the document has posted.
static std::string unlocked_changes(DocumentHead before, DocumentHead now)
{
    const std::pair<Field, std::string_view> posted[]
        = {{DBDF::party, "cliente"}, {DBDF::date, "data"}, {DBDF::number, "numero"},
            {DBDF::suffix, "suffisso"}, {DBDF::payment, "pagamento"}, {DBDF::reason, "causale contabile"}};
    std::string changes;
    for (const auto& [field, name] : posted)
        if (!field.is_same(before.bytes(), now.bytes()))
            add_to_list(changes, name);
    if (has_other_total(before, now))  // by who may change rows that were delivered
        add_to_list(changes, "totale");
    return changes;
}

static std::multiset<std::string> accounts_of(const Document& document)
{
    // A multiset, so that the order of the rows doesn't matter but their number on each account
    // does: A, A, B equals A, B, A and differs from A, B, B. Rows without a net price are left
    // out.
    std::multiset<std::string> accounts;
    for (const auto& row : document.rows)
        if (!row.blank(DBRI::net_price))
            accounts.insert(row[DBRI::account]);
    return accounts;
}

// It may have been corrected first. The open item says what it has.
static bool entry_agrees_with(DocumentHead document)
{
    // The item is looked for with the party, date and reference of the document as typed. Where
    // there is none under these, the entry still has the old ones, and the answer is false.
    const auto item = find_record(database::item_key(
        document[DBDF::party], database::item_reference(document[DBDF::date], reference_of(document))));
    return item && item[DBPA::document_date] == document[DBDF::date]
        && item[DBPA::terms] == document[DBDF::payment] && item[DBPA::reason] == document[DBDF::reason];
}

static std::string unpaid_bills_of(DocumentHead document)
{
    std::string numbers;
    for (const auto& bill : scan(DBEF::by_party(document[DBDF::party])))
        if (!bill[DBEF::paid] && rules::collects(bill, document))
            add_to_list(numbers, std::to_string(bill[DBEF::number]));
    return numbers;
}

static bool is_collected_by_bills(DocumentHead document)
{
    const auto payment = payment_of(document);
    return payment && makes_bills(kind_of(document)) && is_paid_by_bills(payment->kind);
}

void DocumentCard::find_what_stays()
{
    // Works out the text that after_save() shows. It is done before the writing, while `stored`
    // still has the former state to compare with.
    what_stays.clear();
    const bool has_posted = is_final() && is_posted_to_the_ledger(kind_of(stored.head));
    const bool has_entry = has_posted && rules::is_in_the_ledger(stored.head, company_status());
    const bool has_other_accounts = has_entry && accounts_of(stored) != accounts_of(typed_document());
    std::string changes = has_posted ? unlocked_changes(stored.head, head) : "";
    if (has_other_accounts)
        add_to_list(changes, "conto di una riga");
    if (changes.empty())
        return;
    const std::string bills = unpaid_bills_of(stored.head);
    if (has_entry) {  // its correction names the bills
        // A document in the ledger needs a word only where its entry doesn't follow: another
        // account, another total, or an open item that disagrees with the new head. Outside the
        // ledger the unpaid bills are named instead.
        if (has_other_accounts || !entry_agrees_with(head) || has_other_total(stored.head, head))
            what_stays = MGetString(text_id::DFPV, {changes});
    } else if (!bills.empty()) {
        what_stays = MGetString(text_id::EFVS, {bills});
    }
    // The payment was changed to one by bills after the confirmation that would have made them,
    // and no unpaid one exists.
    if (is_collected_by_bills(head) && !is_collected_by_bills(stored.head) && unpaid_bills_of(head).empty())
        add_to_list(what_stays, MGetString(text_id::DFEM), "\n\n");
}

Result DocumentCard::writing()
{
    // The steps below form a chain in which the first failure stops the rest and is returned. The
    // documents set apart come last, once all that belongs to this card has gone well.
    find_what_stays();
    Result carried = is_settled() ? carry_banks_into_bills(stored.head, head) : Result();
    if (carried.ok())
        carried = carry_number_into_notes(stored, head);
    // A confirmed document that changes its type takes its number into another series, whose count
    // must go on behind it, or the same number would be given out again.
    if (carried.ok() && is_final() && head[DBDF::type] != stored.head[DBDF::type])
        carried = count_on_behind({head[DBDF::type], head[DBDF::suffix],
            {head[DBDF::number], head[DBDF::date]}, head[DBDF::previous_year]});
    if (carried.ok())
        carried = returns.carry_agents();
    if (carried.ok())
        carried = manage_df2lotti();
    if (carried.ok())
        carried = take_over_paid_notes();
    if (carried.ok())
        carried = charge_with_work(notes_of_work, card->number());
    return carried.ok() ? write_apart() : carried;
}

// It would give back VAT that the firm hasn't had to pay.
std::int32_t DocumentCard::question_about_credited_vat() const
{
    const auto reason = find_record(TBCC::by_code(head[DBDF::reason]));
    if (is_final() || kind_of(head) != DocumentKind::credit_note || !is_credit_note(reason))
        return 0;
    const std::string party = head[DBDF::party], item = head[DBDF::open_item];
    if (gives_back_vat_that_waits(reason, party, item))
        return warning::vat_still_waits;
    // The tax must be due under this reason and not be zero, and the invoice must have had none; a
    // credit note without VAT raises no question here.
    return owes_vat(reason) && totals.vat != LireEuro() && was_invoiced_without_vat(party, item)
        ? warning::credited_otherwise
        : 0;
}

// Where a batch has written the draft, with the reason of its type, nobody has been asked.
std::int32_t DocumentCard::question_about_vat() const
{
    // The `&` binds before the `&&`: it is a draft, and the mark for a reason brought by a batch
    // is set.
    const bool has_reason_of_batch = !is_final() && head[DBDF::typed_terms] & by_orders::reason;
    return has_reason_of_batch && asks_office_for_vat(head) ? warning::office_asked_for_vat
                                                            : question_about_credited_vat();
}

// Asked once, and again when it becomes another credit note or is confirmed.
std::int32_t DocumentCard::check_credited_vat()
{
    const auto is_as_stored
        = [this](const auto&... fields) { return (... && (head[fields] == stored.head[fields])); };
    const std::int32_t question = question_about_credited_vat();
    // Any of these four fields that differs from the saved head brings the question back. On a new
    // card the saved ones are blank, so it is asked there.
    if (question == 0 || is_as_stored(DBDF::type, DBDF::party, DBDF::reason, DBDF::open_item))
        return 0;
    was_asked_about_vat = true;
    // The question points to the open item where the reason works with them, and to the reason
    // itself where that field is hidden.
    const bool names_item = moves_open_items(find_record(TBCC::by_code(head[DBDF::reason])));
    return refuse_at(names_item ? FieldId(DBDF::open_item) : FieldId(DBDF::reason), question);
}

// Whoever has unlocked it may have typed that of another document.
std::int32_t DocumentCard::ask_about_number()
{
    const bool is_new
        = head[DBDF::number] != stored.head[DBDF::number] || head[DBDF::suffix] != stored.head[DBDF::suffix];
    // Looked up only for a confirmed document whose number or suffix was changed in a window; a
    // draft gets its number from follow_numbers().
    const auto holder = window && is_final() && is_new ? holder_of_number(head) : std::nullopt;
    return !holder
        ? 0
        : ask_before_save(*this,
            "C'è già il numero " + reference_of(head) + ", di " + *holder + ". Vuoi continuare ugualmente?",
            DBDF::number);
}

// Its notes have taken its goods out of the stock, or it has done so itself.
bool DocumentCard::is_fetched_otherwise() const
{
    // Concerns a saved invoice that switches between moving its goods itself and leaving them
    // here. Once something has been fetched, the switch would take the same goods out of the stock
    // twice or not at all.
    if (stored.number() == 0 || !is_sales_invoice(kind_of(head))
        || leaves_goods_here(head) == leaves_goods_here(stored.head))
        return false;
    return std::ranges::any_of(fetched_of(stored), [](const auto& goods) { return goods.second.sign() > 0; });
}

// What it lacks, or has that doesn't suit it.
std::int32_t DocumentCard::check_head()
{
    // A settled document may change as long as its VAT lines stay those that shown() noted, in
    // code, taxable amount and tax.
    if (may_change_amounts() != 0 && !same_lines(totals.summary, confirmed_summary))
        return refusal::vat_summary_printed;
    if (head.blank(DBDF::party))
        return refuse_at(DBDF::party, refusal::customer_needed);
    if (head.blank(DBDF::type))
        return refuse_at(DBDF::type, refusal::document_type_missing);
    if (head.blank(DBDF::date))
        return refuse_at(DBDF::date, refusal::document_date_missing);
    const bool is_supplier = rules::is_supplier(head[DBDF::party]);
    if (is_supplier) {  // who credits what goes back
        head.set(DBDF::to_invoice, false);
        show_head();
    }
    if (!is_supplier && (is_on(program_option::agent_required) || is_on(program_option::reseller))
        && head.blank(DBDF::agent))
        return refuse_at(DBDF::agent, refusal::agent_missing);
    // A confirmed document keeps its causal without a new check, since one that is no longer
    // accepted today was so when it was confirmed.
    const bool has_kept_causal = is_final() && head[DBDF::causal] == stored.head[DBDF::causal];
    if (const std::int32_t refusal
        = head[DBDF::moved_elsewhere] || has_kept_causal ? 0 : check_causal(head[DBDF::causal]))
        return refuse_at(DBDF::causal, refusal);
    if (is_fetched_otherwise())
        return refuse_at(DBDF::causal, refusal::goods_already_fetched);
    if (head[DBDF::party] != stored.head[DBDF::party] && is_fetched_with_others(stored.head))
        return refuse_at(DBDF::party, refusal::fetched_with_others);
    // Goods of an order would count as delivered while this causal moves nothing. Left out are
    // those moved by another document, a pro forma, and an invoice whose goods wait here. The
    // orders are gathered last, when the rest already holds.
    const bool delivers_without_causal = !is_final() && !head[DBDF::moved_elsewhere]
        && kind_of(head) != DocumentKind::pro_forma && direction_of(head) == 0 && !leaves_goods_here(head)
        && !orders_of_goods().empty();
    return delivers_without_causal ? refuse_at(DBDF::causal, refusal::order_without_causal) : 0;
}

// Goods, or what was paid for them: colleagues may have been quicker.
std::int32_t DocumentCard::ask_about_taken_orders()
{
    // The stock is looked at only when the orders aren't short. Of the two answers the one about
    // orders is put as a question at its own field, and whatever is left goes through goes_on().
    std::int32_t short_of = orders_are_short() ? warning::order_taken_meanwhile : check_stock();
    if (short_of == warning::order_taken_meanwhile)
        short_of = ask_before_save(*this, short_of, DBDF::FM01::BOND);
    if (!goes_on(short_of))
        return short_of;
    if (const std::int32_t answer = ask_before_save(*this, taken_orders.question_about_prices(), DBRI::price))
        return answer;
    return payments_have_changed()
        ? ask_before_save(*this, warning::payments_changed_meanwhile, DBDF::down_payment)
        : 0;
}

// An empty question means that nothing is wrong, and `row` says where it belongs. It only reads,
// since ask_about_credited_goods() and still_right() both call it and compare the results.
CreditedBeyond DocumentCard::credited_too_much() const
{
    if (!window || is_final() || !takes_back())
        return {};
    // A new credit note copied from an invoice: if that was deleted in the meantime there is
    // nothing left to measure the goods against, and this is told instead.
    const bool copies_invoice = card->is_new() && !to_credit.empty();
    if (copies_invoice && find_record(DBDF::by_internal_number(original.number())).missing())
        return {1,
            "Nel frattempo qualcuno ha eliminato la fattura " + reference_of(original.head)
                + ": se aveva scaricato la merce, questa è già tornata in magazzino. Vuoi salvare così?"};
    return credited_beyond(typed_document());
}

// A draft that was saved so was asked about.
std::int32_t DocumentCard::ask_about_credited_goods()
{
    const CreditedBeyond beyond = credited_too_much();
    // Noted before any of the returns below, as still_right() compares with it even where nothing
    // was asked.
    credited_as_seen = beyond.question;
    if (beyond.row != 0)
        return beyond.question == credited_beyond(stored).question
            ? 0
            : ask_before_save(*this, beyond.question, DBRI::quantity, shown_row(rows(), beyond.row));
    return card->is_new() && !to_credit.empty() && to_credit != pieces_to_credit(original)
        ? ask_before_save(*this, warning::goods_credited_meanwhile, DBRI::article)
        : 0;
}

// Of those who don't pay it to us.
std::int32_t DocumentCard::ask_about_charged_vat()
{
    // Asked when the document begins to charge the office, not at each later save.
    // was_asked_about_vat is set before the question, so it holds whatever the answer is.
    if (asks_office_for_vat(head) && !asks_office_for_vat(stored.head)) {
        was_asked_about_vat = true;
        if (const std::int32_t answer = ask_before_save(*this, warning::office_asked_for_vat, DBDF::reason))
            return answer;
    }
    if (!window || is_final())
        return 0;
    const std::int32_t question = warning_about_charged_vat(head, trade.party());
    // The same warning for the same party was raised by the saved document too, and was accepted
    // then.
    const bool was_asked = head[DBDF::party] == stored.head[DBDF::party]
        && question == warning_about_charged_vat(stored.head, trade.party());
    return question == 0 || was_asked ? 0 : ask_before_save(*this, question, DBDF::party);
}

// Who pays after the harvest says when.
std::int32_t DocumentCard::ask_about_due_day()
{
    const bool is_delivery = kind_of(head) == DocumentKind::delivery_note;
    // Left out are documents that bring goods back and delivery notes that won't be invoiced, as
    // neither makes the customer pay on a day.
    if (!window || is_final() || takes_goods_back(trade.head) || (is_delivery && !head[DBDF::to_invoice]))
        return 0;
    const DayNumber day = day_in_place_of_typed(typed_document());
    // A day of 0 means that nothing replaces the typed one. With the payment unchanged and such a
    // day already in the saved document, the question was put before.
    if (day == 0 || (head[DBDF::payment] == stored.head[DBDF::payment] && day_in_place_of_typed(stored) != 0))
        return 0;
    return ask_before_save(*this, MGetString(text_id::DFDG, {day_in_words(day)}), DBDF::DUES::due_date, 1);
}

std::int32_t DocumentCard::ask_about_former_agent()
{
    return is_final() && former_agent_keeps_commissions(stored, typed_document())
        ? refuse_at(DBDF::agent, warning::commissions_of_former_agent)
        : 0;
}

std::int32_t DocumentCard::ask_about_advances_without_place()
{
    if (!window || is_final() || takes_back())
        return 0;
    const std::string left = advances_without_place(typed_document());
    // Points to the row after the last, where an article that could take the advance would be
    // typed.
    return left.empty()
        ? 0
        : ask_before_save(*this, MGetString(text_id::DFAR, {left}), DBRI::article, rows().count() + 1);
}

std::int32_t DocumentCard::check()
{
    if (const std::int32_t refusal = check_head())
        return refusal;
    // Goes before the other checks because it can raise quantities; when it has, the lots are
    // checked again below against the new pieces.
    const bool has_more_pieces = offer_least_quantities();
    // A copy of another kind belongs to the same sale; a template to none.
    if (!takes_back() && (!copied || kind_of(head) == kind_of(original.head))) {
        if (const std::int32_t refusal = check_copied_party())
            return refusal;
        // One row with ordered goods in the original is enough for the copy to keep the agreed
        // conditions; otherwise it gets the customer's usual ones.
        const bool was_ordered = copied
            && std::ranges::any_of(original.rows, [](const auto& row) { return has_ordered_goods(row); });
        renew_copy(was_ordered ? CopiedConditions::agreed : CopiedConditions::usual);
    }
    const bool has_other_boxes = window && !unattended() && arch_scheda_is_new() == 2;  // than its original
    if (!head[DBDF::moved_elsewhere] && (has_more_pieces || has_other_boxes))
        for (const Row& row : rows())
            if (const std::int32_t refusal = lots->check(row))
                return refuse_at(DBRI::quantity, refusal, row.number());
    // After the copy was renewed, so the common checks see the prices and terms that will be
    // saved.
    if (const std::int32_t refusal = TradeCard::check())
        return refusal;
    if (const std::int32_t answer
        = ask_about_year(*this, "il documento", DBDF::date, stored.head[DBDF::date]))
        return answer;
    // The order here is the order in which the user meets the questions, and the first that he
    // doesn't accept ends the check. A new one must answer 0 for nothing to ask, and take no
    // arguments.
    for (const auto question : {&DocumentCard::ask_about_taken_orders,
             &DocumentCard::ask_about_credited_goods, &DocumentCard::check_credited_vat,
             &DocumentCard::ask_about_open_note, &DocumentCard::ask_about_own_goods,
             &DocumentCard::ask_about_former_trial, &DocumentCard::ask_about_repeated_expenses,
             &DocumentCard::ask_about_charged_vat, &DocumentCard::ask_about_due_day,
             &DocumentCard::ask_about_number, &DocumentCard::ask_about_former_agent,
             &DocumentCard::check_lowered_item, &DocumentCard::ask_about_advances_without_place})
        if (const std::int32_t answer = (this->*question)(); !goes_on(answer))
            return answer;
    if (takes_back())  // see ask_about_returns
        will_read_lent_goods(head[DBDF::party]);
    return 0;
}

}
