#include "norvo/partners/contract_order.h"

#include "common/errors.h"
#include "common/partners.h"
#include "database/records.h"
#include "norvo/trade/trade_head.h"
#include "records/DBDF.h"

namespace norvo {

using Head = RecordRef<DBOR::Stored>;

static void take_contact(Head head, RecordView<DBCF::Stored> place, ContractTerms::Contact contact)
{
    if (contact == ContractTerms::Contact::of_destination) {
        head.set(DBOR::contact, place[DBCF::CFrn]).set(DBOR::telephone, place[DBCF::CFrt]);
        head.set(DBOR::remarks, place[DBCF::CFrm]).set(DBOR::more_reference, place[DBCF::CFr2]);
    } else if (contact == ContractTerms::Contact::in_one_remark) {
        head.set(DBOR::remarks, place[DBCF::CFRI] + "#" + place[DBCF::CFrn] + place[DBCF::CFrm]);
    }
}

static void take_terms(Head head, const ContractTerms& terms)
{
    const auto replace = [&](const auto& field, std::string_view text) {
        if (!text.empty())
            head.set(field, text);
    };
    head.set(DBOR::weight, terms.tag).set(DBOR::evasion_type, terms.evasion_type);
    replace(DBOR::agent, terms.agent);
    if (terms.installs || !terms.carriage.empty())
        head.set(DBOR::delivery_terms, "").set(DBOR::delivery_text, terms.carriage);
    replace(DBOR::appearance, terms.appearance);
    if (!terms.causal.empty()) {
        head.set(DBOR::causal, terms.causal);
        take_causal({customer_order_fields.head, head.bytes()});
    }
    if (!terms.carrier.empty())
        head.set(DBOR::carrier_text, terms.carrier).set(DBOR::carried_by, DBDF::by_carrier);
}

static void take_order(Head head, const ContractOrder& order, const ContractTerms& terms)
{
    head.set(DBOR::their_reference, order.reference)
        .set(DBOR::delivery_date, order.delivery)
        .set(DBOR::agreement, order.agreement)
        .set(DBOR::parcels, static_cast<std::int32_t>(order.rows.size()))
        .set(DBOR::obsolete_quantity, order.obsolete_quantity)
        .set(DBOR::second_review_date, order.latest_installation)
        .set(DBOR::their_protocol_date, order.protocol_date);
    if (terms.installs) {
        head.set(DBOR::installation_date, order.installation);
        head[DBOR::advance[1]].set(DBOR::Advance::number, order.purchase);
    }
    if (terms.number == CustomerOrderDraft::Number::given)
        head.set(DBOR::number, order.number);
}

Result genera_dbor_from_rowlist(const ContractOrder& order, const ContractTerms& terms)
{
    CustomerOrderDraft draft(order.customer, order.type, order.date);
    if (!order.destination.empty() && !draft.take_destination(order.destination))
        return refusal::order_without_place;
    if (!terms.payment.empty())
        draft.use_payment(terms.payment);
    take_contact(draft.head(), find_record(DBCF::by_code(draft.head()[DBOR::destination])), terms.contact);
    take_terms(draft.head(), terms);
    take_order(draft.head(), order, terms);
    for (const ContractOrder::Row& row : order.rows) {
        if (row.article.starts_with('#'))
            draft.describe(row.text);
        else if (!draft.ro_to_ord(row.article, row.quantity, row.price, order.delivery))
            return refusal::not_in_archive;
    }
    const bool lacks_number = terms.number == CustomerOrderDraft::Number::given && order.number == 0;
    return draft.genera_dbor_from_rowlist(lacks_number ? CustomerOrderDraft::Number::next : terms.number);
}

}
