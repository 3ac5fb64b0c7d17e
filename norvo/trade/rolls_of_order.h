// Rolls are ordered by their number, and measured as they leave or arrive: two of 50 metres may be 97,4. 8 KG
// of ham may weigh 7,65. Only a person knows that nobody will send the rest.
#pragma once

#include "database/records.h"
#include "norvo/session/alerts.h"
#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/taken_orders.h"
#include "rules/evasion.h"

#include <algorithm>
#include <span>
#include <string>
#include <utility>
#include <vector>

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

template <class Orders> std::string ordered_in_words(RecordView<typename Orders::Row> ordered)
{
    return figure_in_words(ordered[Orders::ordered].typed()) + ' ' + std::string(ordered[Orders::row_unit])
        + " di " + std::string(ordered[Orders::article]);
}

// `delivered`: what was ordered, and what comes of it now. `order`: 0 where there may be several.
inline bool is_everything(
    const std::string& delivered, bool arrives, std::int32_t order, GivenAnswers& answers)
{
    const std::string question
        = delivered + " è tutto, o ne " + (arrives ? "arriverà" : "consegnerai") + " ancora?";
    return answers.agrees(
        order, question, [&] { return confirmed(question, "È &tutto", {}, "Ne manca &ancora"); });
}

// `here`: the pieces of the row that may bring the last ones.
template <class Orders>
bool are_all_of(RecordView<typename Orders::Row> ordered, const rules::Dec& here, GivenAnswers& answers)
{
    const std::string article = ordered[Orders::article];
    return is_measured(article)
        && is_everything("Ordinati: " + ordered_in_words<Orders>(ordered) + ". Con questi "
                + count_in_words(article, here),
            Orders::purchases, ordered[Orders::row_head], answers);
}

// Loose rows of which little is missing. Whoever delivers ten cheeses says once that they are all.
struct NearlyAll {
    std::string ordered;
    std::vector<Row*> rows;
    bool arrive = false;
};

template <class Of> struct RollColumns {
    TypedField<Of, std::string> article;
    TypedField<Of, rules::Dec> pieces;
    TypedField<Of, std::int32_t> order;
    TypedField<Of, std::int32_t> order_row;
    Bit<Of> completes_order;
};

// Once for each order's row of which the card takes more or less than when it was `stored`. Whoever finds
// that the last rolls were a little longer has said already that they are all.
template <class Of>
void ask_about_last_rolls(Rows& rows, std::span<const Record<Of>> stored, const RollColumns<Of>& columns,
    const TakenOrders::Parts& unsaved, GivenAnswers& answers)
{
    NearlyAll nearly;
    for (const auto& [place, pieces] : unsaved) {
        const auto is_of_place
            = [&](const auto& row) { return std::pair(row[columns.order], row[columns.order_row]) == place; };
        Row* last = nullptr;
        for (Row& row : rows)
            if (pieces.sign() != 0 && is_of_place(row)) {
                row.set(columns.completes_order, false);
                last = &row;
            }
        if (!last)
            continue;
        const bool were_all = pieces.sign() > 0 && std::ranges::any_of(stored, [&](const auto& row) {
            return is_of_place(row) && row[columns.completes_order];
        });
        const rules::OrderReference from = rules::OrderReference::stored(place.first);
        const auto are_all = [&]<class Orders>(Orders) {
            const auto ordered = find_record(Orders::rows_by_head(from.order, place.second));
            if (!ordered || ordered[Orders::article] != (*last)[columns.article])
                return false;
            const rules::Dec left = rules::open_pieces<Orders>(ordered) - pieces;
            if (rules::is_loose<Orders>(ordered)) {
                const rules::Dec missing = rules::unit_of<Orders>(ordered).holding(left).typed();
                if (!rules::is_little<Orders>(ordered, missing) || !is_measured(ordered[Orders::article]))
                    return were_all;
                add_to_list(nearly.ordered, ordered_in_words<Orders>(ordered));
                nearly.rows.push_back(last);
                nearly.arrive = Orders::purchases;
                return false;
            }
            return may_be_all<Orders>(ordered, left)
                ? are_all_of<Orders>(ordered, (*last)[columns.pieces], answers)
                : were_all;
        };
        last->set(columns.completes_order,
            from.purchase ? are_all(rules::PurchaseOrders()) : are_all(rules::CustomerOrders()));
    }
    if (!nearly.rows.empty()
        && is_everything("Ordinati: " + nearly.ordered + ". Manca poco:", nearly.arrive, 0, answers))
        for (Row* row : nearly.rows)
            row->set(columns.completes_order, true);
}

}
