/*
 * Looks up again the codes that a card holds and refuses at the first that has no record, or
 * answers 0 when none is missing. Party and articles are checked where they aren't stored yet, but
 * terms, VAT codes and agents on stored cards and rows too.
 */
#include "norvo/trade/deleted_codes.h"

#include "common/errors-sales.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/rows.h"
#include "records/DBAG.h"
#include "records/DBCF.h"
#include "records/DBLI.h"
#include "records/TBAI.h"
#include "records/TBCM.h"
#include "records/TBPG.h"
#include "records/TBVA.h"
#include "rules/evasion.h"

namespace norvo {

std::int32_t refuse_deleted_codes(CardLogic& card, FieldId party, std::optional<FieldId> article)
{
    if (card.card->is_new() && !card.blank(party) && !has_record(DBCF::by_code(card.text(party))))
        return card.refuse_at(party, refusal::not_in_archive);
    for (const Row& row : card.rows()) {
        // A row that is stored already may keep an article that has gone since: its code counts as
        // empty here.
        const std::string code = article && row.stored_number() == 0 ? row.text(*article) : "";
        if (rules::names_article(code) && !has_record(DBMG::by_code(code)))
            return card.refuse_at(*article, refusal::not_in_archive, row.number());
    }
    return 0;
}

std::int32_t refuse_deleted_terms(CardLogic& card, const TradeFields& fields)
{
    const OfHead& head = fields.head;
    const std::pair<const Field&, Code> terms[] = {{head.payment, TBPG::code}, {head.currency, TBVA::code},
        {head.causal, TBCM::code}, {head.agent, DBAG::code}, {head.price_list, DBLI::code}};
    // A term whose field has length 0 is passed over, and so is a blank one: what was left out
    // isn't missing from a table.
    for (const auto& [term, in] : terms)
        if (term.length > 0 && !card.blank(term) && record_with_key(in, card.value(term)).empty())
            return card.refuse_at(term, refusal::not_in_table);
    const Field& vat_code = fields.row.vat_code;
    const Field& agent = fields.row.agent;
    for (const Row& row : card.rows()) {
        if (!row.blank(vat_code) && !has_record(TBAI::by_code(row.text(vat_code))))
            return card.refuse_at(vat_code, refusal::not_in_table, row.number());
        const std::string own_agent = agent.length > 0 ? row.text(agent) : "";
        // The head's own agent has been looked up above, so a row that repeats it needs no second
        // search. The refusal points at the row's article field, not at its agent.
        if (!own_agent.empty() && own_agent != card.text(head.agent) && !has_record(DBAG::by_code(own_agent)))
            return card.refuse_at(fields.row.article, refusal::agent_missing, row.number());
    }
    return 0;
}

}
