/*
 * Works out what part of the amount owed is paid at once, and gives it an instalment on the
 * document's day in front of those for the rest. Both set_apart_paid_at_once, which writes that
 * instalment, and begins_with_paid_at_once, which finds it again by its amount, rely on
 * paid_at_once(), so they must be given the same amount owed.
 */
#include "norvo/sales/paid_at_once.h"

#include "norvo/trade/advances.h"
#include "norvo/trade/kept_terms.h"
#include "norvo/trade/trade_totals.h"
#include "rules/notes_of_invoice.h"

namespace norvo {

using rules::LireEuro;

static int sign_of(const LireEuro& amount)
{
    return in_account_currency(amount).sign();
}

bool is_paid_in_cash(DocumentHead head)
{
    return payment_of(head).value_or(rules::Payment()).kind == rules::PaymentKind::cash;
}

LireEuro paid_at_the_door(DocumentHead head)
{
    return rules::is_invoice_of_notes(head) ? head[DBDF::cash_on_delivery] : LireEuro();
}

LireEuro paid_beforehand(DocumentHead head)
{
    return sum(head[DBDF::down_payment], paid_at_the_door(head));
}

// Who pays the rest at once, too, still doesn't pay again what he has paid before.
static LireEuro paid_at_once(DocumentHead head, const LireEuro& owed)
{
    if (head[DBDF::down_payment] == LireEuro() && head[DBDF::cash_on_delivery] == LireEuro())
        return {};
    const auto payment = payment_of(head);
    if (!payment || sign_of(owed) <= 0)
        return {};
    const bool has_due_dates
        = sign_of(calcola_inscad_e_dapag(*payment, owed, rules::OtherPayments()).at_due_dates) > 0;
    // With due dates, the cash on delivery counts for whatever document it is; without them, only
    // on an invoice of notes.
    const LireEuro paid
        = has_due_dates ? sum(head[DBDF::down_payment], head[DBDF::cash_on_delivery]) : paid_beforehand(head);
    // Never more than is owed: 150 paid on 100 counts as 100. A negative sum counts as nothing.
    return exceeds(paid, owed) ? owed : sign_of(paid) > 0 ? paid : LireEuro();
}

void set_apart_paid_at_once(RecordRef<DBDF::Stored> head, rules::Totals& totals)
{
    const LireEuro paid = paid_at_once(head, totals.owed);
    if (sign_of(paid) == 0)
        return;
    const TradeHead of_trade {document_fields.head, head.bytes()};
    const LireEuro rest = sum(totals.owed, -paid);
    totals.due = {{head[DBDF::date], paid}};
    if (sign_of(rest) > 0) {
        const rules::DocumentConditions conditions = conditions_of(of_trade);
        rules::PaymentTerms terms = conditions.payment->terms;
        // One slot is taken by the payment at once.
        terms.instalments = std::min(terms.instalments, rules::most_instalments - 1);
        // It pays for the goods first.
        LireEuro vat = conditions.split_payment ? LireEuro() : totals.vat;
        // Of 122 owed with 22 of VAT, 30 paid leave 70 of goods and 22 of VAT. With 110 paid the
        // rest is 12, less than the VAT, so all of it is VAT and the goods are 0.
        if (sign_of(sum(rest, -vat)) < 0)
            vat = rest;
        const auto others = fill_scadenze(conditions.date, sum(rest, -vat), vat, terms);
        totals.due.insert(totals.due.end(), others.begin(), others.end());
    }
    write_due_dates(of_trade, totals.due);
}

bool begins_with_paid_at_once(DocumentHead head, const LireEuro& owed)
{
    const LireEuro paid = paid_at_once(head, owed);
    const LireEuro first = head[DBDF::instalment[0]][DBDF::Instalment::amount];
    return sign_of(paid) > 0 && in_account_currency(first) == in_account_currency(paid);
}

LireEuro items_at_due_dates(DocumentHead head)
{
    if (!head[DBDF::extras_at_due_dates])
        return {};
    // Collected twice, with the items and with their amounts emptied: the difference is theirs.
    // The copy spares the caller's head.
    Record<DBDF::Stored> alone(head.bytes());
    for (const auto& item : DBDF::extra)
        alone[item].set(DBDF::Extra::amount, {});
    return sum(collection_of(head).at_due_dates, -collection_of(alone).at_due_dates);
}

}
