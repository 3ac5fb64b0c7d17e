/*
 * Turns the due dates of a sales document into bills, and keeps the banks of those bills in step
 * with the document afterwards. For each positive instalment a blank bill is prepared and then
 * either merged into a bill of the archive that can take one more document, or added as a new one.
 * The lock that the caller hands in as `numbers` also holds the bills that are joined.
 */
#include "norvo/sales/document_bills.h"

#include "database/records.h"
#include "database/transaction.h"
#include "norvo/cards/held_card.h"
#include "norvo/sales/document_entry.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/kept_terms.h"
#include "records/DBEF.h"
#include "rules/issued_documents.h"

namespace norvo {

using Bill = Record<DBEF::Stored>;

// Whatever isn't one of the three named kinds becomes a direct debit, so the caller must first
// have made sure that the terms are paid by bills.
static int bill_kind(rules::PaymentKind kind)
{
    using enum rules::PaymentKind;
    return kind == bank_receipt   ? DBEF::bank_receipt
        : kind == draft           ? DBEF::draft
        : kind == promissory_note ? DBEF::promissory_note
                                  : DBEF::direct_debit;
}

static Bill empty_bill(DocumentHead head, rules::PaymentKind kind, DayNumber due)
{
    Bill bill;
    bill.set(DBEF::due, due)
        .set(DBEF::party, head[DBDF::party])
        .set(DBEF::bank, head[DBDF::bank])
        .set(DBEF::our_bank, head[DBDF::our_bank])
        .set(DBEF::kind, bill_kind(kind))
        .set(DBEF::traceability, head[DBDF::traceability]);
    return bill;
}

static auto free_place(const Bill& bill)
{
    // A place is free when it has neither reference nor instalment. write_bill dereferences the
    // result: a new bill is empty, and find_another passes over a full one.
    return std::ranges::find_if(DBEF::document, [&](const auto& place) {
        return bill[place].blank(DBEF::Document::reference) && bill[place].blank(DBEF::Document::instalment);
    });
}

// The number of a bill of the archive that can take the document too; 0 when there is none. A bill names one
// tender alone to the bank. One that somebody is changing may get its next document by hand.
static Result find_another(const Bill& bill, RecordLock& lock)
{
    auto of_the_day = scan(DBEF::by_due_date(bill[DBEF::due]));
    for (const auto& other : of_the_day) {
        const auto same = [&](const auto&... field) { return ((other[field] == bill[field]) && ...); };
        // The lock is tried last, so only a bill that fits in all else is held.
        if (same(DBEF::party, DBEF::bank, DBEF::our_bank, DBEF::kind, DBEF::state, DBEF::traceability)
            && free_place(other) != DBEF::document.end() && hold_card(DBEF::code, other.id, lock).ok())
            return other.id;
    }
    return of_the_day.result();
}

static Result write_bill(Bill bill, DocumentHead head, const rules::LireEuro& total,
    const rules::LireEuro& amount, TypeLock& numbers)
{
    const auto take_document = [&](Bill& taking) {
        taking[*free_place(taking)]
            .set(DBEF::Document::reference, reference_of(head))
            .set(DBEF::Document::date, head[DBDF::date])
            .set(DBEF::Document::total, total)
            .set(DBEF::Document::instalment, amount);
        taking.add(DBEF::amount, amount);
        return 0;
    };
    // Three answers in one value: 0 asks for a new bill, a number that is ok names the bill to
    // join, and a failure is handed back.
    const Result other
        = company_status()[SYST::joins_bills] ? find_another(bill, numbers.also_held()) : Result();
    if (other != 0)
        return other.ok() ? change_card<DBEF::Stored>(other, take_document) : other;
    take_document(bill);
    return add_card(bill);
}

Result create_eff_from_df(const Document& document, TypeLock& numbers)
{
    const auto payment = payment_of(document.head);
    if (!payment || !is_paid_by_bills(payment->kind))
        return 0;
    Receivable receivable;
    if (const Result found = receivable_of(document, receivable); !found.ok())
        return found;
    Transaction transaction;
    // The amount is compared in the currency of the accounts, and an instalment of zero or less
    // makes no bill.
    for (const auto& [due, amount] : receivable.due) {
        const Result written = in_account_currency(amount).sign() <= 0  // what is owed to him isn't collected
            ? Result()
            : write_bill(empty_bill(document.head, payment->kind, due), document.head, receivable.total,
                amount, numbers);
        if (!written.ok())
            return written;
    }
    return transaction.commit();
}

Result carry_banks_into_bills(DocumentHead before, DocumentHead now)
{
    if (before[DBDF::bank] == now[DBDF::bank] && before[DBDF::our_bank] == now[DBDF::our_bank])
        return 0;
    const auto follow = [&](Bill& bill) {
        // The two banks are followed separately, and only where the bill still has the document's
        // former one; a bank that was changed on the bill itself stays.
        if (bill[DBEF::bank] == before[DBDF::bank])
            bill.set(DBEF::bank, now[DBDF::bank]);
        if (bill[DBEF::our_bank] == before[DBDF::our_bank])
            bill.set(DBEF::our_bank, now[DBDF::our_bank]);
        return 0;
    };
    for (const auto& bill : scan(DBEF::by_party(now[DBDF::party])))
        if (rules::is_untouched(bill) && rules::collects(bill, now))
            if (const Result changed = change_card<DBEF::Stored>(bill[DBEF::number], follow); !changed.ok())
                return changed;
    return 0;
}

}
