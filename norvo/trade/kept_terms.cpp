/*
 * Writes into a sales document's own record the terms that it was confirmed with, and later puts
 * them over those of today's tables. keep_terms stores the expense rule, the way of giving goods,
 * the split payment and the kind of payment, then take_kept_terms and payment_of read them back
 * where the keeps_terms mark is set. A confirmed document without that mark goes through
 * find_terms, which tries expense rules until the VAT comes out as the document has it. The
 * takes_back mark makes the stored expense rule count by itself, without the other terms.
 */
#include "norvo/trade/kept_terms.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "norvo/trade/trade_head.h"
#include "records/TBAI.h"
#include "rules/document_kind.h"

namespace norvo {

using rules::Dec;
using rules::LireEuro;
using Stored = RecordView<DBDF::Stored>;

static bool is_marked(TradeHead head, const Bit<DBDF::Stored>& mark)
{
    // An order's head has another record layout. The id of its number field tells them apart, and
    // this test must come first, or the mark would be read from bytes that mean something else.
    const bool is_sales_document = head.roles.number.id == DBDF::number.id;
    return is_sales_document && Stored(head.bytes)[mark];
}

bool keeps_terms(TradeHead head)
{
    return is_marked(head, DBDF::keeps_terms);
}

// ---- The VAT of the expenses

static void keep_expense_rule(RecordRef<DBDF::Stored> document, const rules::ExpenseRule& rule)
{
    // A rule without its own code stores a blank code and rate, which kept_expense_rule reads as
    // none. An empty rule therefore clears all four fields.
    const rules::VatCode own = rule.own_code.value_or(rules::VatCode());
    document.set(DBDF::expenses_at_largest_taxable, rule.largest_taxable)
        .set(DBDF::expenses_at_highest_rate, rule.highest_rate)
        .set(DBDF::expenses_vat_code, own.code)
        .set(DBDF::expenses_vat_rate, own.rate);
}

static rules::ExpenseRule kept_expense_rule(Stored document)
{
    using namespace DBDF;
    rules::ExpenseRule rule {document[expenses_at_largest_taxable], document[expenses_at_highest_rate], {}};
    if (!document.blank(expenses_vat_code))
        rule.own_code = {document[expenses_vat_code], document[expenses_vat_rate]};
    return rule;
}

void take_back(TradeHead note, TradeHead invoice)
{
    RecordRef<DBDF::Stored> head(note.bytes);
    keep_expense_rule(head, conditions_of(invoice).expense_rule);
    // With this mark take_kept_terms uses the rule just copied, although the note doesn't keep its
    // other terms yet.
    head.set(DBDF::takes_back);
}

void forget_unkept_terms(TradeHead document)
{
    if (!keeps_terms(document) && !is_marked(document, DBDF::takes_back))
        keep_expense_rule(RecordRef<DBDF::Stored>(document.bytes), {});
}

// ---- Goods that are given away

static void keep_goods(RecordRef<DBDF::Stored> document, rules::Goods goods)
{
    // Two bits hold three states: sold is 0 and 0, given is 1 and 0, given with amounts is 1 and
    // 1. The second says nothing when the first is off.
    document.set(DBDF::gives_goods, goods != rules::Goods::sold)
        .set(DBDF::gives_with_amounts, goods == rules::Goods::given_with_amounts);
}

static rules::Goods kept_goods(Stored document)
{
    return !document[DBDF::gives_goods]      ? rules::Goods::sold
        : document[DBDF::gives_with_amounts] ? rules::Goods::given_with_amounts
                                             : rules::Goods::given;
}

void keep_way_of_giving(TradeHead draft)
{
    keep_goods(RecordRef<DBDF::Stored>(draft.bytes), conditions_of(draft).goods);
}

// ---- All of it

void keep_terms(TradeHead head)
{
    using namespace DBDF;
    RecordRef<DBDF::Stored> document(head.bytes);
    // While the mark is on, take_kept_terms and payment_of answer from the stored fields. It comes
    // off before the conditions are worked out, so that they aren't a copy of what was kept
    // before, and goes on again with the new values.
    document.set(DBDF::keeps_terms, false);
    const rules::DocumentConditions now = conditions_of(head);
    keep_expense_rule(document, now.expense_rule);
    keep_goods(document, now.goods);
    document.set(DBDF::keeps_terms)
        .set(splits_payment, now.split_payment)
        .set(payment_kind, now.payment ? static_cast<std::int32_t>(now.payment->kind) : 0);
}

bool is_invoiced(Stored document)
{
    // Either the document is of a kind that is posted itself, or it carries the number of the
    // invoice that covers it.
    return is_posted_to_the_ledger(rules::kind_of(document)) || document[DBDF::invoice_number] != 0;
}

static bool has_own_vat(Trade& document)
{
    // Both amounts are compared in the account currency. Totals that can't be worked out count as
    // no match.
    rules::Totals totals;
    return _upd_Castle_and_Tot(document, totals).ok()
        && in_account_currency(totals.vat) == in_account_currency(document.head[&OfHead::vat]);
}

// Where they have a code of their own: the whole percentage that the document's VAT leaves for them.
static Dec rate_of_expenses(Trade& document, const std::string& code)
{
    // At rate zero the expenses add no VAT, so what the document has beyond these totals is
    // theirs. With VAT of 242, 220 without them and expenses of 100, the rate is 22 * 100 / 100 =
    // 22. The division needs expenses that aren't zero, which find_terms has checked.
    keep_expense_rule(RecordRef<DBDF::Stored>(document.head.bytes), {.own_code = rules::VatCode {code, {}}});
    rules::Totals without;
    if (!_upd_Castle_and_Tot(document, without).ok())
        return {};
    const LireEuro vat = sum(document.head[&OfHead::vat], -without.vat);
    const Dec rate = in_account_currency(vat).times(100, 2).over(
        in_account_currency(expenses_of(document.head).total()), 0);
    return rate.sign() > 0 ? rate : Dec();
}

// Writes it into the head; false when none gives the VAT that the document has.
static bool find_expense_rule(Trade& document)
{
    const auto fits = [&](const rules::ExpenseRule& rule) {
        keep_expense_rule(RecordRef<DBDF::Stored>(document.head.bytes), rule);
        return has_own_vat(document);
    };
    // Each try leaves its rule in the head, so the first that fits is the one that stays. The
    // general rules go before the single codes of the table.
    if (fits({.largest_taxable = true}) || fits({.highest_rate = true}) || fits({}))
        return true;
    for (const auto& code : scan(TBAI::by_code()))
        if (fits({.own_code = rules::VatCode {code[TBAI::AICD], code[TBAI::rate]}}))
            return true;
    // The company's own code may have had another rate then.
    const std::string own = company_status()[SYST::proposed_vat_rate];
    return !own.empty() && fits({.own_code = rules::VatCode {own, rate_of_expenses(document, own)}});
}

void find_terms(Trade& document)
{
    RecordRef<DBDF::Stored> head(document.head.bytes);
    if (!head[DBDF::confirmed] || !is_invoiced(head) || keeps_terms(document.head))
        return;
    const bool takes_back = head[DBDF::takes_back];
    if (expenses_of(document.head).total() != LireEuro() && !has_own_vat(document)) {
        head.set(DBDF::takes_back);  // so that the rule in its head counts
        // When nothing fits, the mark goes off and keep_terms replaces the last rule tried with
        // the one of today's conditions.
        if (!find_expense_rule(document))
            head.set(DBDF::takes_back, false);
    }
    keep_terms(document.head);
    // The mark was only borrowed for the search. Left on, it would make an ordinary invoice look
    // like one that takes back another.
    head.set(DBDF::takes_back, takes_back);
}

void take_kept_terms(TradeHead head, rules::DocumentConditions& conditions)
{
    using namespace DBDF;
    const norvo::Stored document(head.bytes);
    if (norvo::keeps_terms(head) || is_marked(head, takes_back))
        conditions.expense_rule = kept_expense_rule(document);
    // A confirmed note that keeps nothing else still goes by its stored way of giving, as long as
    // today's conditions also make its goods a gift. A draft follows today's conditions.
    const bool is_still_given = conditions.goods != rules::Goods::sold && is_marked(head, gives_goods);
    if (norvo::keeps_terms(head) || (is_still_given && document[DBDF::confirmed]))
        conditions.goods = kept_goods(document);
    if (!norvo::keeps_terms(head))
        return;
    conditions.split_payment = document[splits_payment];
}

std::optional<rules::Payment> payment_of(Stored document)
{
    // Today's table gives the payment and the record its kind. If the table no longer has that
    // code, an empty payment is made to carry the kind.
    auto payment = payment_of(document[DBDF::payment]);
    if (document[DBDF::keeps_terms] && !document.blank(DBDF::payment)) {
        if (!payment)
            payment.emplace();
        payment->kind = static_cast<rules::PaymentKind>(document[DBDF::payment_kind]);
    }
    return payment;
}

std::optional<rules::Payment> payment_of(TradeHead head)
{
    return keeps_terms(head) ? payment_of(Stored(head.bytes)) : payment_of(head[&OfHead::payment]);
}

void take_corrected_identity(TradeHead head)
{
    const auto card = find_record(DBCF::by_code(head[&OfHead::party]));
    if (!card)
        return;
    // Copied before take_address overwrites the head, because correct_destination is given the old
    // bytes beside the new ones.
    const std::vector<std::byte> before(head.bytes.begin(), head.bytes.end());
    take_address(head, head.roles.address, card, PartyAddress::own);
    correct_destination(head, before);
    head.set(&OfHead::vat_number, card[DBCF::CFPI]);
    head.set(&OfHead::office_code, card[DBCF::CFuu]);
}

void take_corrected_party(TradeHead draft)
{
    if (draft[&OfHead::party_as_on_card])
        take_corrected_identity(draft);
}

}
