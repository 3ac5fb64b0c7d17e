// The buttons and keys of the document card.
#include "norvo/sales/document_logic.h"

#include "common/advances.h"
#include "common/batches.h"
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/meanwhile.h"
#include "database/entry_facts.h"
#include "database/item_rows.h"
#include "database/records.h"
#include "kt4/windows/object_calls.h"
#include "norvo/accounting/assets/entry_windows.h"
#include "norvo/accounting/journal/account_checks.h"
#include "norvo/cards/card_files.h"
#include "norvo/cards/card_window.h"
#include "norvo/cards/first_question.h"
#include "norvo/cards/opening.h"
#include "norvo/prints/viewer.h"
#include "norvo/sales/advance_of_order.h"
#include "norvo/sales/confirmation.h"
#include "norvo/sales/document_card.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/document_print.h"
#include "norvo/sales/from_receipt.h"
#include "norvo/sales/parcel_labels.h"
#include "norvo/sales/taken_numbers.h"
#include "norvo/session/alerts.h"
#include "norvo/session/buttons.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/year_question.h"
#include "records/DBMV.h"

namespace norvo {

// The buttons in this group are known by this code together with their number, so idle(),
// command() and key() have to name the same pair for one tool.
static constexpr Code document_tools = id("xbut");
// These values are button numbers counted from 1. idle() turns them into bits and command() gets
// them back, so their order has to stay that of the buttons on the card.
enum DocumentTool {
    from_order = 1,
    confirm,
    electronic_invoice,
    parcel_labels,
    from_receipt  // has only its key
};

enum RowTool { row_lots = 3, all_lots };  // after those of every trade's card

// Delivery notes have a permission of their own, and every other kind of document shares the
// second one. Without it the confirm button still works, but it prints the stored document and
// confirms nothing.
static bool may_confirm(DocumentHead head)
{
    const Code action = kind_of(head) == rules::DocumentKind::delivery_note ? id("CODD") : id("COFA");
    return get_permission(action, right::any) != 0;
}

// Works out again which tools can be used now, from the lock, the user's rights and the rows. The
// tools' own methods test the lock, the lots and the rights again where they matter.
void DocumentCard::idle()
{
    follow_articles();
    show_next_step(document_tools, confirm);
    const bool may_change = lock_reason == 0 && may_write();
    // The title follows the choice that print_docfi_from_form() makes: a final document, or one
    // that this user may not confirm, is just printed.
    if (record)
        WMSetButtonTitle(
            record, document_tools, confirm, is_final() || !may_confirm(head) ? "Stampa" : nullptr);
    // A final document is locked, too, but its confirm button stays in use as long as it has rows,
    // because there it only prints. Taking from an order needs a zero from may_take_orders(),
    // which otherwise holds a refusal.
    press(document_tools,
        button_bit(from_order, may_change && may_take_orders() == 0)
            | button_bit(confirm, !rows().empty() && (lock_reason == 0 || is_final()))
            | button_bit(
                electronic_invoice, !rows().empty() && may_write() && is_posted_to_the_ledger(kind_of(head)))
            | button_bit(parcel_labels, !card->is_new()));
    press(row_tools,
        possible_row_tools() | button_bit(row_lots, may_change && may_choose_lots())
            | button_bit(all_lots, may_change && may_assign_lots()));
}

void DocumentCard::command(Code object, int button)
{
    // The two buttons for lots have to be tested before the last branch, which takes whatever else
    // comes from the row tools.
    if (object == document_tools)
        work_on_document(button);
    else if (object == row_tools && button == row_lots)
        ve_open_loma();
    else if (object == row_tools && button == all_lots)
        assign_lots();
    else if (object == row_tools)
        work_on_row(button);
}

void DocumentCard::work_on_document(int tool)
{
    if (tool == from_order)
        choose_order();
    else if (tool == confirm)
        print_docfi_from_form();
    else if (tool == electronic_invoice)
        send_electronically();
    else if (tool == parcel_labels)
        print_parcel_labels();
    else if (tool == from_receipt)
        take_receipt();
}

void DocumentCard::print_parcel_labels()
{
    // The labels are made from the bytes of the card, so changes that are still open are saved
    // first. If saving fails, nothing is printed.
    if (!holder->arch_modified() || holder->save_and_stay())
        stampa_soprapacco(RecordView<DBDF::Stored>(card->bytes()));
}

bool DocumentCard::key(const platform::Event& event)
{
    using platform::Key;
    static constexpr struct {
        Key key;
        Code tools;
        int tool;
    } keys[] = {{Key::f3, row_tools, row_lots}, {Key::f5, document_tools, from_receipt},
        {Key::f6, document_tools, from_order}, {Key::f9, document_tools, confirm},
        {Key::f11, document_tools, electronic_invoice}};
    // Shift+F3 has to come before the table: the table compares the key alone and would take it
    // for F3, which opens the lots of a single row.
    if (event.key == Key::f3 && event.modifiers & platform::modifier::shift)
        return open_card_window(*archive)->used(row_tools, all_lots);
    for (const auto& [key, tools, tool] : keys) {
        if (event.key == key)
            return open_card_window(*archive)->used(tools, tool);
    }
    // From here on the keys need the command modifier. Without it they belong to the tools of the
    // rows, and what is not known here is answered with false so that others can have it.
    if (!(event.modifiers & platform::modifier::command))
        return row_tool_key(event);
    if (event.key == Key::up)
        open_movement();
    else if (event.key == Key::down)
        apri_or_from_df();
    else if (event.letter == U'*')
        df_main_fields_set_opt(0);
    else
        return false;
    return true;
}

template <class Of> static void open_card_of(const KeyValue<Of>& key)
{
    // One beep stands for both failures: no record has this key, or its card could not be opened.
    const auto found = find_record(key);
    if (!found || !open_form_from_key(Of::code, 1, std::to_string(found.id)))
        platform::beep();
}

void DocumentCard::open_movement() const
{
    // A new card has just a proposed number. Looking for its movement could find the entry of a
    // colleague's document that has got the same number meanwhile.
    card->is_new() ? platform::beep() : open_card_of(DBMV::by_document(card->number()));
}

void DocumentCard::apri_or_from_df() const
{
    open_card_of(DBOR::by_internal_number(rows().current()[DBRI::order]));
}

bool DocumentCard::may_choose_lots() const
{
    // Goods that another document or place has moved take no lots here, whatever the article of
    // the row allows.
    return !head[DBDF::moved_elsewhere] && lots->takes_lots(rows().current());
}

void DocumentCard::ve_open_loma()
{
    // The number of the row is kept across edit() and compared with the count again afterwards, so
    // that a card that comes back with fewer rows isn't read past its end. Rows count from 1,
    // hence the comparison with <=.
    const int number = rows().current().number();
    if (lock_reason != 0 || !may_choose_lots())
        return platform::beep();
    if (holder->edit() && number <= rows().count() && lots->open_loma(rows()[number])) {
        // Reached only when the lots were really chosen. The price is taken from them first,
        // because the message that follows is about the price that the row then has.
        changed = true;
        take_price_of_lots(rows()[number]);
        tell_of_returned_price(rows()[number]);
    }
}

bool DocumentCard::may_assign_lots() const
{
    return !head[DBDF::moved_elsewhere] && lots->may_assign();
}

void DocumentCard::assign_lots()
{
    if (lock_reason != 0 || !may_assign_lots())
        return platform::beep();
    // The card has to be open for changes before lots are assigned to its rows. If edit() is
    // refused, the rows stay as they are.
    if (!holder->edit())
        return;
    tell(lots->assign());
    changed = true;
}

// ---- Confirmation

void DocumentCard::print_docfi_from_form()
{
    // With the command key held, a document that can leave as a file is sent instead of printed,
    // before the lock or the numbering is looked at.
    if (platform::held_modifiers() & platform::modifier::command && leaves_as_file(DBDF::code, head.bytes()))
        return open_card_window(*archive)->send();
    // A final document goes on in spite of its lock, since nothing but its print follows. Any
    // other locked one stops here with the reason.
    if (lock_reason != 0 && !is_final())
        return static_cast<void>(formalert(lock_reason));
    // A draft would keep its order's goods from being delivered in the year that still goes on.
    if (card->is_new() && !year_has_begun())
        return static_cast<void>(formalert(refusal::year_not_begun));
    // Cleared before saving and read after it, so an answer given at an earlier confirmation can't
    // silence the question about VAT this time, while one put during this save isn't put twice.
    was_asked_about_vat = false;
    if (may_confirm(head) && waits_for_answer()) {
        if (!holder->edit())
            return;
        changed = true;
    }
    // Emptied before the save, so that the list afterwards holds what this save wrote apart. A
    // copy is then kept, because the loop at the end uses the confirm button again and that clears
    // the member.
    written_apart.clear();
    if (!save_to_leave())
        return;
    const std::vector<std::int32_t> together = written_apart;
    // The invoice that it is for may be younger than this note.
    if (const std::int32_t question = question_about_vat();
        question != 0 && !was_asked_about_vat && may_confirm(head) && alert_at_field(question) > 0)
        return;
    std::optional<Record<DBOR::Stored>> order_of_advance;
    // These questions are for drafts that are about to be confirmed. A reprint, or a print by
    // somebody who may not confirm, goes past them.
    if (!is_final() && may_confirm(head)) {
        if (is_below_zero(head)
            && alert_at_field(takes_back() ? warning::credit_note_below_zero : warning::invoice_below_zero)
                > 0)
            return;
        // The numbering is tried on a copy, so the card keeps its draft if the user declines. When
        // the last number issued for this type is 41, the copy gets 42 and agrees_with_number()
        // judges that head.
        Document next = typed_document();
        number_draft(next, last_issued(head[DBDF::type]).number + 1);
        if (!agrees_with_number(next.head))
            return;
        // Asked before the confirmation but used after it: name_advance_on() needs a document that
        // has been confirmed.
        order_of_advance = ask_for_order_of_advance(next);
    }
    // Starts as cancelled for the case that the question is never reached. It lives outside the
    // lambda because the test for waiting colleagues below looks at this answer and not at the
    // result of the confirmation.
    Result answer = database::code::cancelled;
    const NewViewers viewers;
    const auto is_agreed = [&](const Document& document) {
        answer = ask_to_confirm(fill_df_conf_str(document.head));
        if (!answer.ok())
            viewers.close();  // its paper has a number that it didn't get
        return answer.ok();
    };
    const Confirming steps {.print = print_document, .agreed = is_agreed};
    // Both ways get the same steps. The first gives the draft its number, the second prints what
    // is stored.
    const Result result = may_confirm(head) ? confirm_document(card->number(), steps)
                                            : print_stored_document(card->number(), steps);
    // Three endings have something to do: others were waiting, the document is newly confirmed, or
    // it failed. A cancelled one says nothing, and a plain reprint needs nothing more.
    if (answer == refusal::others_waited)
        tell_refusal(answer);
    else if (result == newly_confirmed) {
        // The card is read again first, since the lines below take date, party and reference from
        // the head and these have to be those of the confirmed document.
        holder->show_again();
        tell_of_prepayments();
        if (order_of_advance)
            name_advance_on(*order_of_advance);
        const std::string item = database::item_reference(head[DBDF::date], reference_of(head));
        if (is_posted_to_the_ledger(kind_of(head)))  // a delivery note may have its invoice's number
            ask_about_assets_of(find_record(database::item_key(head[DBDF::party], item))[DBPA::entry]);
        // Each document written apart is opened in the card and confirmed with the same button, so
        // it goes through its own questions. The list is a local copy, which that nested run can't
        // change.
        for (const std::int32_t number : together) {  // their goods leave now, too
            open_card_of(DBDF::by_internal_number(number));
            holder->show_again();
            open_card_window(*archive)->used(document_tools, confirm);
        }
    } else if (!result.ok() && result != database::code::cancelled) {
        viewers.close();
        tell_refusal(result);
    }
}

void DocumentCard::name_advance_on(OrderHead order) const
{
    // A failure is told with its own text and ends there; the document stays confirmed. The second
    // message comes only when the order has really got the advance.
    if (tell_failure(name_advance_on_order(head, order[DBOR::internal_number]), MGetString(text_id::ADno))
            .ok())
        tell(MGetString(text_id::ADin, {reference_of(order)}));
}

// Somebody has deleted it since it was typed.
static std::optional<std::size_t> row_of_deleted_account(const Document& document)
{
    // Answers the index from 0 of the first row whose account no longer passes the check, or
    // nothing when they all do.
    for (std::size_t i = 0; i < document.rows.size(); ++i)
        if (check_on_file(document.rows[i][DBRI::account]) != 0)
            return i;
    return {};
}

// The field in which it can be mended.
static constexpr std::pair<std::int32_t, Code> fields_of_refusals[] = {
    {refusal::date_in_future, DBDF::date.id},
    {refusal::later_documents_exist, DBDF::date.id},
    {refusal::credit_limit_exceeded, DBDF::credit_state.id},
    {refusal::exchange_rate_missing, DBDF::exchange_rate.id},
};

// Leads the user to the place where the refusal can be mended and then tells it. A refusal of the
// head goes to its field; one that concerns a row names the row, its description and, for a
// deleted account, the account.
void DocumentCard::tell_refusal(Result refusal)
{
    for (const auto& [refused, field] : fields_of_refusals)
        if (refusal == refused)
            holder->go_to(field);
    // Accounts are looked up only for this refusal, because another one says nothing about deleted
    // records. The rows come from the stored document, which is the one that was refused.
    const auto deleted = refusal == refusal::not_in_archive ? row_of_deleted_account(stored) : std::nullopt;
    const auto row = refusal == refusal::row_without_account ? row_without_account(stored) : deleted;
    std::string what = MGetString(is_final() ? text_id::DFNP : text_id::DFNO);
    if (refusal == database::code::key_not_found)  // a colleague has deleted it
        what = is_final() ? what : "Il documento non è stato confermato.";
    // Indexes count from 0 and the rows of the form from 1: index 2 leads to row 3, and the
    // message says 3 as well.
    if (row && *row < stored.rows.size()) {
        holder->go_to(DBRI::article, static_cast<int>(*row) + 1);
        const std::string account = deleted ? ", conto " + stored.rows[*row][DBRI::account] : "";
        what = MGetString(
            text_id::DFNR, {std::to_string(*row + 1), stored.rows[*row][DBRI::description] + account});
    }
    ignore(tell_failure(refusal, what), "it has been told");
}

// ---- The electronic invoice

static ElectronicInvoice write_invoice = nullptr;

void install_electronic_invoice(ElectronicInvoice write)
{
    write_invoice = write;
}

// Until a new one is saved its number is only proposed: a colleague's document may have it by now.
Document DocumentCard::typed_document() const
{
    // Made from the forms and not from the archive, so it holds changes that nobody has saved yet.
    // It serves both the electronic invoice and the trial numbering before a confirmation.
    Document typed;
    typed.head.assign(head);
    typed.head.set(DBDF::internal_number, card->is_new() ? 0 : card->number());
    for (const Row& row : rows())
        typed.rows.emplace_back(rows().stored(row));
    return typed;
}

void DocumentCard::send_electronically()
{
    if (!may_write())
        return platform::beep();
    // What is still being typed in a field has to reach the card first, or typed_document() would
    // leave it out.
    take_from_forms();
    const std::int32_t transmission = write_invoice(typed_document());
    if (transmission == 0)
        return;
    // A card with unsaved changes gets the number as one more change, so what was typed isn't
    // lost. A saved, unchanged card is shown again instead and stays unmodified.
    if (card->is_new() || holder->arch_modified())
        set(DBDF::transmission, transmission);
    else
        holder->show_again();
}

// ---- Receipts

// Goods of its own would never leave the warehouse, once the document is marked as moving none.
void DocumentCard::take_receipt()
{
    // A document that already comes from a receipt may take a further one: its goods don't count
    // as its own.
    const bool has_own_goods = !head[DBDF::from_receipt] && has_goods();
    if (is_final() || has_own_goods || !makes_bills(kind_of(head)) || !card->is_new())
        return static_cast<void>(formalert(refusal::receipt_needs_new_invoice));
    const auto receipt = ask_receipt();
    if (!receipt)
        return;
    const ReceiptName name {receipt->day, receipt->number, receipt->till};
    // A receipt that is already in an invoice isn't refused outright. The user sees which invoice
    // it is and may go on.
    if (const std::string invoice = invoice_of_receipt(name); !invoice.empty()
        && !agreed("Questo scontrino è già nella fattura " + invoice + ". Vuoi continuare ugualmente?",
            "&Fattura così"))
        return;
    // Has to be worked out before the receipt adds its rows: with an end of 3 the first new row is
    // number 4.
    const int first = static_cast<int>(end_of_rows(trade)) + 1;
    const auto take = [&] { return fattura_da_scontrino(trade, name).code; };
    ignore(tell_failure(change_head(take), MGetString(text_id::DFNS)), "it has been told");
    ve_switch_colonna_SL();
    rows_added(first);
}

// The document card while somebody adds or edits in it, otherwise null, also when its window isn't
// open. The cast holds because the window is that of the documents' archive. The functions below
// ask it on every call and keep no pointer.
static DocumentCard* writing()
{
    CardWindow* const window = open_card_window(*getnamedarchinfo(DBDF::code));
    const CardState state = window ? window->card.state() : CardState::empty;
    return state == CardState::adding || state == CardState::editing
        ? static_cast<DocumentCard*>(window->card.logic.get())
        : nullptr;
}

std::optional<std::string> customer_being_served()
{
    DocumentCard* const card = writing();
    return card ? std::optional(card->text(DBDF::party)) : std::nullopt;
}

rules::Dec open_beside_document(RecordView<DBRO::Stored> row)
{
    // While a document is being written, its card answers and can count what it already takes.
    // Otherwise the stored row of the order decides alone.
    DocumentCard* const card = writing();
    return card ? card->still_open(row) : rules::open_pieces<rules::CustomerOrders>(row);
}

Result ship_into_document(OrderHead order, std::span<ShippedRow> shipped)
{
    DocumentCard* const card = writing();
    // With no document being written nothing is shipped, and the caller gets the same answer as
    // when a user cancels.
    return card ? card->take_shipment(order, shipped) : Result(database::code::cancelled);
}

void set_parcels_of_document(int parcels)
{
    if (DocumentCard* const card = writing())
        card->set(DBDF::parcels, parcels);
}

bool list_2_df(OrderHead order, std::span<RowToDeliver> wanted)
{
    const archinfo& archive = *getnamedarchinfo(DBDF::code);
    // Noted before the window is opened. A document that is being written takes the rows as it is;
    // only when there is none does the user need the right to create one, and a new card is begun.
    const bool was_writing = writing() != nullptr;
    if (!was_writing && !permitted_on_member(archive.definition->card_member, right::create))
        return false;
    open_form(archive);
    if (CardWindow* const window = open_card_window(archive); window && !was_writing)
        window->show_new();
    // The card is asked for again, because show_new() may not have led to a card that can be
    // written in. In that case the answer is false and the order isn't touched.
    return writing() && tell_failure(writing()->take_order(order, wanted), MGetString(text_id::DFNE)).ok();
}

}
