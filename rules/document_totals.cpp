/*
 * Adds up the foot of a document and splits a total by the time of its payment. add_up summarizes
 * the rows by VAT code, takes the advances off, finds the stamp duty on what remains, and then
 * what is owed and when. That order matters: the duty needs the reduced totals, and is itself
 * owed. The work goes into a local Totals, which replaces the caller's at the end.
 */
#include "rules/document_totals.h"

#include "rules/stamp_duty.h"

#include <algorithm>
#include <utility>

namespace rules {

static LireEuro least(const LireEuro& one, const LireEuro& other)
{
    // The difference is judged in the account currency alone, while the amount returned keeps both
    // currencies.
    const Dec rest = in_account_currency(sum(one, -other));
    return rest.sign() < 0 ? one : other;
}

// Takes what it gives off the line: nothing where a rebate is worth more than the goods that leave with it.
static Advance within_line(Advance advance, VatLine& line)
{
    if (in_account_currency(line.taxable).sign() <= 0)
        return {};
    advance.taxable = least(advance.taxable, line.taxable);
    advance.vat = least(advance.vat, line.vat);
    line.taxable = sum(line.taxable, -advance.taxable);
    line.vat = sum(line.vat, -advance.vat);
    return advance;
}

static void add_lines(const DocumentConditions& conditions, Totals& totals)
{
    for (VatLine& line : totals.summary.lines) {
        if (conditions.goods == Goods::given)
            line.gross = line.net = line.footer_discount = line.taxable = {};
        totals.taxable = sum(totals.taxable, line.taxable);
        totals.vat = sum(totals.vat, line.vat);
    }
    // Advances draw on this copy, so the summary's own lines stay whole. When advances wait, 80
    // and 50 on a line worth 100 take 80 and then 20.
    std::vector<VatLine> left = totals.summary.lines;
    for (Advance advance : conditions.advances) {
        const auto line = std::ranges::find_if(
            left, [&](const VatLine& one) { return one.vat_code.code == advance.vat_code; });
        if (line == left.end())
            continue;
        if (conditions.advances_wait)
            advance = within_line(advance, *line);
        totals.advances = sum(totals.advances, sum(advance.taxable, advance.vat));
        totals.taxable = sum(totals.taxable, -advance.taxable);
        totals.vat = sum(totals.vat, -advance.vat);
    }
}

static LireEuro duty_of(const DocumentConditions& conditions, const Totals& totals)
{
    const auto& payment = conditions.payment;
    if (!conditions.charges_stamp_duty || !payment || !is_collected_by_bank(payment->kind)
        || totals.summary.lines.empty())
        return {};
    // The law counts it in the company's currency.
    auto due = fill_scadenze(conditions.date, totals.taxable, totals.vat, payment->terms);
    for (Instalment& instalment : due)
        instalment.amount = do_changeval(conditions.exchange, instalment.amount);
    // The duty goes back into the document's currency, because it is added to the document's
    // total.
    return exchanged(stamp_duty(due, static_cast<int>(payment->kind)), {}, conditions.exchange.rates);
}

// A deposit pays for the goods first.
static void take_prepaid_off(const DocumentConditions& conditions, LireEuro& goods, LireEuro& vat)
{
    goods = sum(goods, -conditions.prepaid);
    vat = conditions.split_payment ? vat : sum(vat, -conditions.prepaid_vat);
    // A deposit of 110 without VAT on goods of 100 and VAT of 22 leaves goods at 0 and VAT at 12.
    if (in_account_currency(goods).sign() < 0)
        vat = sum(vat, std::exchange(goods, LireEuro()));
}

Result add_up(std::span<const TaxedRow> rows, const DocumentConditions& conditions, Totals& totals)
{
    Totals made;
    const Result summarized = summarize(
        rows, conditions.footer_discount, conditions.expenses.total(), conditions.expense_rule, made.summary);
    if (!summarized.ok())
        return summarized;
    add_lines(conditions, made);
    made.stamp_duty = duty_of(conditions, made);
    made.total = sum(sum(made.taxable, made.vat), made.stamp_duty);

    // Goods given with amounts stay in the total but aren't owed. The stamp duty is owed in either
    // case.
    LireEuro goods = sum(conditions.goods == Goods::sold ? made.taxable : LireEuro(), made.stamp_duty);
    LireEuro vat = conditions.split_payment ? LireEuro() : made.vat;
    if (conditions.prepaid != LireEuro())
        take_prepaid_off(conditions, goods, vat);
    made.owed = sum(goods, vat);
    // Without a deposit, a document that comes to 0 still gets its due dates.
    const bool is_paid = conditions.prepaid != LireEuro() && in_account_currency(made.owed).sign() <= 0;
    if (conditions.payment && !is_paid)
        made.due = fill_scadenze(conditions.date, goods, vat, conditions.payment->terms);
    totals = std::move(made);
    return 0;
}

static bool is_paid_at_due_dates(const Payment& payment)
{
    // A cheque counts as deferred when there are several instalments or the first has an interval.
    if (payment.kind == PaymentKind::cheque)
        return payment.terms.instalments > 1 || payment.terms.intervals[0] != 0;
    return is_paid_by_bills(payment.kind) || payment.kind == PaymentKind::transfer;
}

}

rules::Collection calcola_inscad_e_dapag(
    const rules::Payment& payment, const rules::LireEuro& total, const rules::OtherPayments& others)
{
    if (payment.kind == rules::PaymentKind::cash)
        return {};
    const rules::LireEuro open = sum(total, -others.deposit);
    if (!is_paid_at_due_dates(payment))
        return {{}, sum(open, others.extra)};
    // A total of 100 with a deposit of 20 and 30 on delivery gives 50 at the due dates and 30 at
    // once, before the extra.
    rules::Collection collection {sum(open, -others.on_delivery), others.on_delivery};
    rules::LireEuro& takes_extra = others.extra_at_due_dates ? collection.at_due_dates : collection.at_once;
    takes_extra = sum(takes_extra, others.extra);
    return collection;
}
