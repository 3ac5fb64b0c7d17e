/*
 * Answers whether a movement, document or order belongs in a statistic, judging by its causal, and
 * puts the chosen types of movement into words for the page head.
 */
#include "norvo/warehouse/statistics/head_selection.h"

#include "common/lists.h"
#include "kt4/base/text.h"
#include "norvo/session/session.h"

#include <utility>

namespace norvo {

bool moves_through(
    std::string_view warehouse, const rules::Causal& causal, std::string_view from, std::string_view to)
{
    // For a transfer from 01 to 02 both ends are tried, so it passes for either warehouse; a load
    // between the same two passes for 02 alone.
    const int kind = tipo_mov_mag(causal);
    return warehouse.empty() || kind == 0 || (kind != DBMV::load && from == warehouse)
        || (kind != DBMV::unload && to == warehouse);
}

bool has_goods(RecordView<TBCM::Stored> causal, GoodsOfCausal goods)
{
    // A causal marked as neither own nor of others passes not_of_others, but not own unless its
    // code is blank.
    if (goods == GoodsOfCausal::own)
        return causal[TBCM::CMme] == lcmm::own || causal.blank(TBCM::CMCD);
    return goods == GoodsOfCausal::all || causal[TBCM::CMme] != lcmm::of_others;
}

std::string types_in_words(const std::function<bool(rules::MovementType)>& is_chosen)
{
    using enum rules::MovementType;
    static constexpr std::pair<rules::MovementType, Code> names[]
        = {{initial, id("SMCG")}, {purchase, id("SMCF")}, {customer_return, id("SMRC")},
            {other_load, id("SMCD")}, {consumption, id("SMSL")}, {sale_to_invoice, id("SMSC")},
            {supplier_return, id("SMRF")}, {sale, id("SMCO")}, {other_unload, id("SMSO")},
            {correction, id("SMSD")}, {between_deposits, id("SMIN")}, {between_warehouses, id("SMMA")}};
    std::string words;
    // The words follow the order of this table; with none chosen the heading is left off too.
    for (const auto& [type, name] : names)
        if (is_chosen(type))
            add_to_list(words, MGetString(name));
    return words.empty() ? words : "Causali: " + words;
}

}
