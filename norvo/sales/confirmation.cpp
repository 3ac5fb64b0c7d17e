/*
 * Turns a draft into an issued document, or only prints it, and words the question asked before
 * that. Confirming locks the document, completes and checks the draft, locks its type's numbers,
 * prints with the number it would take and asks for agreement; only then does a transaction store
 * it with its ledger entry, bills and number. Until that transaction the work is done on the draft
 * in memory. The question at the end stores nothing and gathers warnings about what is missing or
 * looks wrong.
 */
#include "norvo/sales/confirmation.h"

#include "common/batches.h"
#include "common/corrections.h"
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/lists.h"
#include "database/entry_facts.h"
#include "database/network/watched.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/cards/open_card.h"
#include "norvo/sales/document_bills.h"
#include "norvo/sales/document_entry.h"
#include "norvo/sales/goods_by_name.h"
#include "norvo/sales/ordered_due_dates.h"
#include "norvo/sales/prepayments.h"
#include "norvo/sales/shipped_orders.h"
#include "norvo/session/company_records.h"
#include "norvo/session/journal.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/lots.h"
#include "norvo/trade/nations.h"
#include "norvo/trade/returned_goods.h"
#include "norvo/trade/suited_reason.h"
#include "norvo/trade/trade_head.h"
#include "norvo/trade/year_question.h"
#include "records/DBPA.h"
#include "rules/exposure.h"
#include "rules/settings.h"

using rules::DocumentKind;

namespace norvo {

// Runs once the document is stored. Each step waits for the one before to succeed, and the kind
// decides which apply.
static Result post(const Document& document, TypeLock& numbers)
{
    const DocumentHead head = document.head;
    Result result = name_document_in_order(document);
    if (result.ok() && is_posted_to_the_ledger(kind_of(head)))
        result = create_pn_from_df(document);
    if (result.ok() && makes_bills(kind_of(head)))
        result = create_eff_from_df(document, numbers);
    return result;
}

// Who confirms a stored draft has held it since he read it. But an order that others change takes the rows
// that name it along.
static Result store(Document& document)
{
    if (document.number() == 0)
        return add_card(document);
    const auto confirm = [&](Document& draft) -> Result {
        if (draft.rows.size() != document.rows.size())
            return refusal::changed_since_print;
        // The references to orders are fetched from the stored rows before the whole draft is
        // overwritten, or a change made through the order would be lost. Rows are matched by
        // position, which is why another count of rows is refused above.
        for (std::size_t i = 0; i < draft.rows.size(); ++i)
            document.rows[i]
                .set(DBRI::order, draft.rows[i][DBRI::order])
                .set(DBRI::order_row, draft.rows[i][DBRI::order_row])
                .set(DBRI::order_number, draft.rows[i][DBRI::order_number]);
        draft = document;
        return 0;
    };
    return change_card<DBDF::Stored, DBRI::Stored>(document.number(), confirm, &document);
}

// The number is stored in the same transaction as the document, so a failure in between leaves it
// free for the next one.
static Result write_all(Document& document, TypeLock& numbers)
{
    Transaction transaction;
    Result result = store(document);
    if (result.ok())
        result = post(document, numbers);
    // If the number is still the next one, the first refusal stands. If not, the answer of
    // check_next() replaces it, as it tells the real cause.
    if (result == refusal::number_issued_before)  // a colleague's invoice to this customer may have it
        if (const Result is_next = numbers.check_next(); !is_next.ok())
            result = is_next;
    if (result.ok())
        result = numbers.store(document.head[DBDF::number], document.head[DBDF::date]);
    return result.ok() ? transaction.commit() : result;
}

// Works on a copy, which replaces the caller's document only after the commit. The date is checked
// here too, since this can be called without confirm_draft().
Result issue_document(Document& document, TypeLock& numbers)
{
    numbers.release_others();
    if (const Result in_order = numbers.check_date(document.head[DBDF::date]); !in_order.ok())
        return in_order;
    Document issued = document;
    keep_way_of_giving(DocumentTrade(issued).head);
    issued.head.set(DBDF::number, numbers.next_number()).set(DBDF::confirmed);
    if (is_posted_to_the_ledger(kind_of(issued.head))) {  // others can still be changed
        // Terms that were kept for the print aren't taken afresh, so what is posted agrees with
        // the paper.
        if (!issued.head[DBDF::keeps_terms])
            keep_terms(DocumentTrade(issued).head);
        issued.head.set(DBDF::not_in_accounts, !company_status()[SYST::posts_to_accounts]);
    }
    const Result result = write_all(issued, numbers);
    note_in_journal(id("CODF"), result.ok() ? Outcome::done : Outcome::failed, issued.head[DBDF::number],
        issued.head[DBDF::type], std::min<std::int32_t>(result, 0));
    if (result.ok())
        document = std::move(issued);
    return result;
}

// Two things must meet for a refusal: the head is marked over credit, and the company checks
// credit. The mark is read and not worked out here, so it has to be up to date before the call.
static Result check_credit(DocumentHead head)
{
    const bool is_refused
        = head[DBDF::credit_state] == DBDF::over_credit && company_status()[SYST::checks_credit];
    if (!is_refused)
        return 0;
    const auto customer = find_record(DBCF::by_code(head[DBDF::party]));
    return customer.blank(DBCF::CFFI) && customer[DBCF::CFfs] != lfid::blocked
        ? refusal::no_credit_limit
        : refusal::credit_limit_exceeded;
}

// As if it were typed now: its customer's card may have been corrected since, and our bank added.
static Result complete_draft(Document& draft)
{
    // A view into the draft: what the next calls set, and what totalling changes, shows through
    // it.
    const TradeHead head = DocumentTrade(draft).head;
    take_corrected_party(head);
    propose_bank(head);
    const auto dates = due_dates_of(head);
    const Document as_saved = draft;
    // As an argument, follow_corrected_orders() has run by the time total_document() starts. If it
    // answers true the due dates are reckoned afresh, otherwise those typed stay.
    Result result
        = total_document(draft, follow_corrected_orders(draft) ? DueDates::afresh : DueDates::typed_stay);
    if (result.ok())
        result = keep_advances_within_rows(draft);
    if (result.ok() && !same_due_dates(head, dates))
        take_ordered_dates(draft, {&as_saved, 1});
    return result;
}

Result check_day_of_confirmation(DayNumber date)
{
    if (const Result year = check_year(date); !year.ok())
        return year;
    // Today itself still passes.
    return date <= today() ? 0 : refuse_later_day();
}

bool is_below_zero(DocumentHead document)
{
    return is_posted_to_the_ledger(kind_of(document))
        && in_account_currency(document[DBDF::total]).sign() < 0;
}

// A number on the document is enough; otherwise either of the two on the customer's card will do.
// A customer from abroad, or one whose card isn't found, isn't reported.
bool lacks_tax_numbers(DocumentHead document)
{
    if (!document.blank(DBDF::vat_number) || !is_posted_to_the_ledger(kind_of(document)))
        return false;
    const auto customer = find_record(DBCF::by_code(document[DBDF::party]));
    return customer && customer.blank(DBCF::CFPI) && customer.blank(DBCF::CFcf)
        && country_abroad(customer).empty();
}

// False as well when there is no total or the payment isn't found; fill_df_conf_str() reports a
// missing payment by itself.
bool lacks_our_iban(DocumentHead document)
{
    const auto payment = payment_of(document);
    return makes_bills(kind_of(document)) && !document.blank(DBDF::total) && payment
        && payment->kind == rules::PaymentKind::transfer && iban_of(document[DBDF::our_bank]).empty();
}

// Of a stored one that moves goods.
static bool lacks_lots(const Document& document)
{
    const auto movement = find_record(DBMV::by_document(document.number()));
    return movement && lacks_lots(movement);
}

// Stops at the first refusal, so the order of the checks decides which one is shown when several
// apply.
static Result check_confirmation(const Document& document)
{
    if (document.rows.empty())
        return refusal::no_rows;
    if (const Result day = check_day_of_confirmation(document.head[DBDF::date]); !day.ok())
        return day;
    if (lacks_rate(document.head))
        return refusal::exchange_rate_missing;
    if (lacks_lots(document))
        return refusal::row_without_lots;
    if (const Result credit = check_credit(document.head); !credit.ok())
        return credit;
    return is_posted_to_the_ledger(kind_of(document.head)) ? check_posting(document) : Result();
}

Result check_draft(Document& draft, const rules::LireEuro& issued)
{
    return database::watched([&]() -> std::int32_t {
        const Result completed = complete_draft(draft);
        // Has its place between the two steps: it takes the head as completed, and
        // check_confirmation() reads the credit state after it. It runs even when completing
        // failed, though that failure is then the answer.
        update_dfsf(draft.head, Record<DBDF::Stored>(), issued);
        return completed.ok() ? check_confirmation(draft) : completed;
    });
}

// Without a print step the document counts as printed, and confirming goes on.
static Result print(const Document& document, const Confirming& steps)
{
    return steps.print ? steps.print(document, find_record(TBTD::by_code(document.head[DBDF::type])))
                       : Result();
}

// An invoice written before its type got a suffix takes it as one typed now: without it, two have one number.
void number_draft(Document& draft, std::int32_t number)
{
    RecordRef<DBDF::Stored> head = draft.head;
    head.set(DBDF::number, number);
    if (head.blank(DBDF::suffix) && is_posted_to_the_ledger(kind_of(head)))
        head.set(DBDF::suffix, find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDsu]);
    keep_printed_terms(draft);
}

void keep_printed_terms(Document& document)
{
    if (is_posted_to_the_ledger(kind_of(document.head)))
        keep_terms(DocumentTrade(document).head);
}

// The checks come before the type is locked, so a draft that they refuse doesn't hold up
// colleagues who issue the same type. The lock then lasts until the return, so that the number
// printed is still the next one when issue_document() asks for it.
static Result confirm_draft(Document& document, const Confirming& steps)
{
    TypeLock numbers(TypeLock::For::one_document);
    Result result = check_draft(document);
    if (result.ok())
        result = getlock_td_num(document.head[DBDF::type], numbers);
    if (result.ok())
        result = numbers.check_date(document.head[DBDF::date]);
    if (!result.ok())
        return result;
    number_draft(document, numbers.next_number());
    if (const Result printed = print_numbered([&] { return print(document, steps); }); !printed.ok())
        return printed;
    // A no isn't a failure: it answers 0, and the stored draft is as before, since number_draft()
    // worked on the document in memory.
    if (!steps.agreed(document))
        return 0;
    result = issue_document(document, numbers);
    return result.ok() ? Result(newly_confirmed) : result;
}

Result print_stored_document(std::int32_t internal_number, const Confirming& steps)
{
    const database::AnswerWatch answers;
    Document document;
    Result result = read_card(internal_number, document);
    if (result.ok() && !document.head[DBDF::confirmed]) {
        // Without the lock of its type no number can be promised, so a draft goes to print with 0.
        document.head.set(DBDF::number, 0);
        result = complete_draft(document);
    }
    if (result.ok())
        result = check_credit(document.head);
    if (const Result missed = answers.result(); !missed.ok())
        return missed;
    return std::min<std::int32_t>(result.ok() ? print(document, steps) : result, 0);
}

Result confirm_document(std::int32_t internal_number, const Confirming& steps)
{
    RecordLock lock;
    // Locked before it is read, so that nobody changes the draft between reading and storing. Only
    // a lock held by someone else is reworded as card_in_use; other failures pass as they are.
    if (const Result locked = lock.take(DBDF::code, internal_number, nullptr); !locked.ok())
        return locked == database::code::held_elsewhere ? Result(refusal::card_in_use) : locked;
    Document document;
    if (const Result read = read_card(internal_number, document); !read.ok())
        return read;
    if (!document.head[DBDF::confirmed])
        return confirm_draft(document, steps);
    const Result allowed = check_credit(document.head);
    // Positive answers of the print step become 0, and refusals below zero pass: 1 gives 0, -3
    // gives -3. Otherwise a 1 would read as newly_confirmed.
    return std::min<std::int32_t>(allowed.ok() ? print(document, steps) : allowed, 0);
}

}

// Whoever has emptied the causal that its type proposes may have sent the goods off all the same. A note that
// goes with an invoice has none: they have left the stock with that.
static std::string goods_that_stay(norvo::DocumentHead head)
{
    const bool lacks_causal = head.blank(DBDF::causal) && !head[DBDF::moved_elsewhere]
        && head[DBDF::fetched_invoice] == 0 && norvo::kind_of(head) != DocumentKind::credit_note
        && !find_record(TBTD::by_code(head[DBDF::type])).blank(TBTD::TDCM);
    // The goods are looked up only when the causal is missing, as && stops before that. One
    // article kept in stock with a quantity other than zero is enough.
    const bool has_goods = lacks_causal && std::ranges::any_of(norvo::goods_in(head), [](const auto& goods) {
        return goods.second.sign() != 0 && norvo::is_kept_in_stock(goods.first);
    });
    return has_goods ? " Manca la causale: la merce non esce dalla giacenza." : "";
}

// What the law wants on an invoice, and nobody has typed.
static std::string missing_on_invoice(norvo::DocumentHead head)
{
    const bool lacks_address = is_posted_to_the_ledger(norvo::kind_of(head))
        && (head.blank(DBDF::address) || head.blank(DBDF::town));
    if (norvo::lacks_tax_numbers(head))
        return lacks_address ? " Mancano la partita IVA, il codice fiscale e l'indirizzo del cliente."
                             : " Mancano la partita IVA e il codice fiscale del cliente.";
    return lacks_address ? " Manca l'indirizzo del cliente." : "";
}

// With split payment the customer doesn't owe the VAT, so it is taken off: of a total of 122 with
// 22 of VAT, 100 are credited.
static rules::Dec credited_by(norvo::DocumentHead note)
{
    const rules::LireEuro owed = norvo::splits_payment(note[DBDF::reason])
        ? rules::sum(note[DBDF::total], -note[DBDF::vat])
        : note[DBDF::total];
    return in_account_currency(rules::in_the_books(note, owed));
}

// Then it is probably that of another invoice.
static std::string larger_than_its_item(norvo::DocumentHead note)
{
    const std::string reference = note[DBDF::open_item];
    if (reference.empty())
        return "";
    const auto item = find_record(database::item_key(note[DBDF::party], reference));
    const rules::Dec total = in_account_currency(item[DBPA::total]), credited = credited_by(note);
    // Larger than all three, or nothing is said: against a total of 100, a balance of 40 and a
    // whole document of 300, a credit of 200 passes in silence and one of 350 is questioned.
    const bool is_larger = item && credited.compare(total) > 0
        && credited.compare(in_account_currency(item[DBPA::balance])) > 0
        && credited.compare(in_account_currency(item[DBPA::whole_document])) > 0;
    return is_larger ? " La partita " + reference + " è solo di "
            + grouped(total.at(rules::settings().account_decimals()).text()) + ": è quella giusta?"
                     : "";
}

// Said while he can still be credited otherwise, or the bank be asked for the bill.
static std::string collected_all_the_same(norvo::DocumentHead note)
{
    const rules::Dec collected = norvo::PartysBills(note[DBDF::party]).collected_beyond(credited_by(note));
    return collected.sign() == 0 ? ""
                                 : ' '
            + norvo::MGetString(
                text_id::DFEB, {grouped(collected.at(rules::settings().account_decimals()).text())});
}

// Without the ledger no open item tells the bank's file what was credited.
static std::string asked_all_the_same(norvo::DocumentHead note)
{
    if (norvo::company_status()[SYST::posts_to_accounts])
        return "";
    for (const auto& bill : scan(DBEF::by_party(note[DBDF::party])))
        if (norvo::still_asks(bill) && !bill[DBEF::definitive])
            return ' ' + norvo::MGetString(text_id::DFEN);
    return "";
}

// Joins the opening words and the warnings that apply, each of which brings its own leading blank.
// The order of the returns matters: a document without a total gets no warning about money, a
// credit note has its own, and a hint on money already paid leaves out those on payment and IBAN.
std::string fill_df_conf_str(norvo::DocumentHead head)
{
    const DocumentKind kind = norvo::kind_of(head);
    const bool comes_back = norvo::is_return(head[DBDF::causal]) && !head.blank(DBDF::total);
    // A return still to be invoiced gets DDTR; with a blank total it counts as an ordinary note
    // and gets DDTD.
    const Code of_note = head[DBDF::to_invoice] ? comes_back ? text_id::DDTR : text_id::DDTD
        : comes_back                            ? text_id::DDTC
                                                : text_id::DDTN;
    const Code of_invoice = norvo::company_status()[SYST::posts_to_accounts] ? text_id::FATD : text_id::FATN;
    const Code of_others
        = is_posted_to_the_ledger(kind) && kind != DocumentKind::debit_note ? of_invoice : text_id::DFDE;
    std::string question = norvo::MGetString(kind == DocumentKind::delivery_note ? of_note : of_others,
        {find_record(TBTD::by_code(head[DBDF::type]))[TBTD::TDDE], norvo::reference_of(head),
            head[DBDF::name]});
    question += missing_on_invoice(head) + goods_that_stay(head);
    if (head.blank(DBDF::total))
        return question;
    if (kind == DocumentKind::credit_note)
        return question + larger_than_its_item(head) + collected_all_the_same(head)
            + asked_all_the_same(head);
    const bool may_be_paid = is_posted_to_the_ledger(kind) && head.blank(DBDF::down_payment);
    if (const std::string paid
        = may_be_paid ? norvo::how_to_take_off(head[DBDF::party], norvo::exchange_of(head).rates) : "";
        !paid.empty())
        return question + ' ' + paid;
    if (!makes_bills(kind))
        return question;
    // Tested before lacks_our_iban(), which answers false without a payment and would hide this.
    if (!norvo::payment_of(head))
        return question + " Non dice come si paga: risulta scaduta dal giorno stesso.";
    if (!norvo::lacks_our_iban(head))
        return question;
    const bool was_emptied = head.blank(DBDF::our_bank) && !norvo::proposed_bank().empty();
    return question + ' '
        + (was_emptied ? "Manca il tuo IBAN: scegli Nostra banca in Scadenze."
                       : norvo::MGetString(text_id::SDib));
}
