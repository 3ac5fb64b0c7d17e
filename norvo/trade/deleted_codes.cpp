#include "norvo/trade/deleted_codes.h"

#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/rows.h"
#include "records/DBCF.h"
#include "rules/evasion.h"

namespace norvo {

std::int32_t refuse_deleted_codes(CardLogic& card, FieldId party, std::optional<FieldId> article)
{
    if (card.card->is_new() && !card.blank(party) && !has_record(DBCF::by_code(card.text(party))))
        return card.refuse_at(party, refusal::not_in_archive);
    for (const Row& row : card.rows()) {
        const std::string code = article && row.stored_number() == 0 ? row.text(*article) : "";
        if (!code.empty() && !rules::is_description(code) && !has_record(DBMG::by_code(code)))
            return card.refuse_at(*article, refusal::not_in_archive, row.number());
    }
    return 0;
}

}
