#include "norvo/trade/kept_terms.h"

#include "database/records.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

using Stored = RecordView<DBDF::Stored>;

bool keeps_terms(TradeHead head)
{
    const bool is_sales_document = head.roles.number.id == DBDF::number.id;
    return is_sales_document && Stored(head.bytes)[DBDF::keeps_terms];
}

void keep_terms(TradeHead head)
{
    using namespace DBDF;
    RecordRef<DBDF::Stored> document(head.bytes);
    document.set(DBDF::keeps_terms, false);
    const rules::Conditions now = conditions_of(head);
    const rules::VatCode own = now.expense_rule.own_code.value_or(rules::VatCode());
    document.set(DBDF::keeps_terms)
        .set(expenses_at_largest_taxable, now.expense_rule.largest_taxable)
        .set(expenses_at_highest_rate, now.expense_rule.highest_rate)
        .set(expenses_vat_code, own.code)
        .set(expenses_vat_rate, own.rate)
        .set(gives_goods, now.goods != rules::Goods::sold)
        .set(gives_with_amounts, now.goods == rules::Goods::given_with_amounts)
        .set(splits_payment, now.split_payment)
        .set(payment_kind, now.payment ? static_cast<std::int32_t>(now.payment->kind) : 0);
}

void take_kept_terms(TradeHead head, rules::Conditions& conditions)
{
    using namespace DBDF;
    const norvo::Stored document(head.bytes);
    conditions.expense_rule = {document[expenses_at_largest_taxable], document[expenses_at_highest_rate], {}};
    if (!document.blank(expenses_vat_code))
        conditions.expense_rule.own_code = {document[expenses_vat_code], document[expenses_vat_rate]};
    conditions.goods = !document[gives_goods] ? rules::Goods::sold
        : document[gives_with_amounts]        ? rules::Goods::given_with_amounts
                                              : rules::Goods::given;
    conditions.split_payment = document[splits_payment];
}

std::optional<rules::Payment> payment_of(Stored document)
{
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
    take_address(head, head.roles.address, card, PartyAddress::own);
    head.set(&OfHead::vat_number, card[DBCF::CFPI]);
    head.set(&OfHead::office_code, card[DBCF::CFuu]);
}

}
