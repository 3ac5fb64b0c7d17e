// Rolls are ordered by their number, and measured as they leave or arrive: two of 50 metres may be 97,4. Only
// a person knows that nobody will send the rest.
#pragma once

#include "database/records.h"
#include "norvo/session/alerts.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/letter.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

// Twenty bottles are never two boxes of twelve: who counts goods knows that some are missing.
inline bool is_measured(const std::string& article)
{
    constexpr std::string_view measures[] = {"M", "MT", "ML", "CM", "MQ", "M2", "MC", "M3", "KG", "HG", "GR",
        "G", "Q", "QL", "T", "TN", "L", "LT", "HL"};
    std::string unit = find_record(DBMG::by_code(article))[DBMG::unit];
    std::erase(unit, '.');
    return std::ranges::count(measures, unit) > 0;
}

// So many pieces are `left` of an order's row: less than half a roll.
template <class Orders> bool may_be_all(RecordView<typename Orders::Row> ordered, const rules::Dec& left)
{
    const rules::Dec held = rules::unit_of<Orders>(ordered).pieces_in(1);
    return left.sign() > 0 && held.compare(1) > 0 && (left + left).compare(held) < 0;
}

// `here`: the pieces of the row that may bring the last ones.
template <class Orders>
bool are_all_of(RecordView<typename Orders::Row> ordered, const rules::Dec& left, const rules::Dec& here)
{
    const std::string article = ordered[Orders::article];
    return may_be_all<Orders>(ordered, left) && is_measured(article)
        && confirmed("Ordinati: " + figure_in_words(ordered[Orders::ordered].typed()) + ' '
                + std::string(ordered[Orders::row_unit]) + " di " + article + ". Con questi "
                + count_in_words(article, here) + " è tutto, o ne "
                + (Orders::purchases ? "arriverà" : "consegnerai") + " ancora?",
            "È &tutto", {}, "Ne manca &ancora");
}

}
