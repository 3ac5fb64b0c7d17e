#include "norvo/trade/deleted_codes.h"

#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/rows.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "rules/evasion.h"

namespace norvo {

std::int32_t refuse_deleted_codes(CardLogic& card, FieldId party, std::optional<FieldId> article)
{
    if (card.card->is_new() && !card.blank(party) && !has_record(DBCF::by_code(card.text(party))))
        return card.refuse_at(party, refusal::not_in_archive);
    for (const Row& row : card.rows()) {
        const std::string code = article && row.stored_number() == 0 ? row.text(*article) : "";
        if (rules::names_article(code) && !has_record(DBMG::by_code(code)))
            return card.refuse_at(*article, refusal::not_in_archive, row.number());
    }
    return 0;
}

std::int32_t refuse_deleted_terms(CardLogic& card, const TradeFields& fields)
{
    const Field& payment = fields.head.payment;
    const Field& currency = fields.head.currency;
    const Field& vat_code = fields.row.vat_code;
    if (payment.length > 0 && !card.blank(payment) && !has_record(TBPG::by_code(card.text(payment))))
        return card.refuse_at(payment, refusal::not_in_table);
    if (currency.length > 0 && !card.blank(currency) && !has_record(TBVA::by_code(card.text(currency))))
        return card.refuse_at(currency, refusal::not_in_table);
    for (const Row& row : card.rows())
        if (!row.blank(vat_code) && !has_record(TBAI::by_code(row.text(vat_code))))
            return card.refuse_at(vat_code, refusal::not_in_table, row.number());
    return 0;
}

}
