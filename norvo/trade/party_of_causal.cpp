/*
 * Derives from a causal whether a customer or a supplier is meant, and words a question when the
 * party chosen is of the other kind.
 */
#include "norvo/trade/party_of_causal.h"

#include "database/records.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBCF.h"
#include "records/DBMV.h"
#include "records/TBCM.h"
#include "rules/account_code.h"

namespace norvo {

std::string letter_of_party(const rules::Causal& causal)
{
    using enum rules::MovementType;
    if (causal.goods_of_others)
        return {};
    switch (causal.type) {
    case purchase:
    case supplier_return:
        return "F";
    case sale:
    case sale_to_invoice:
    case sale_to_fetch:
    case customer_return:
        return "C";
    default:
        return {};
    }
}

std::string question_about_party(std::string_view party, std::string_view causal)
{
    const std::string letter = letter_of_party(MVReadCau(causal));
    if (letter.empty() || party.empty() || party.starts_with(letter))
        return {};
    // One earlier movement of the same kind is enough to stay silent: a supplier who has been sold
    // something before is not asked about again. The scan runs only when the code's first letter
    // doesn't fit.
    for (const auto& movement : scan(DBMV::by_party(party)))
        if (letter_of_party(MVReadCau(movement[DBMV::causal])) == letter)
            return {};
    const bool is_supplier = rules::is_supplier(party);
    return "“" + find_record(TBCM::by_code(causal))[TBCM::CMDE] + "” riguarda "
        + (is_supplier ? "un cliente" : "un fornitore") + ", ma "
        + find_record(DBCF::by_code(party))[DBCF::CFDE] + " è "
        + (is_supplier ? "un fornitore" : "un cliente") + ". Vuoi salvare ugualmente?";
}

}
