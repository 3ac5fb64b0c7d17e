// Less of an article than its card says one should sell or buy: that is told beside the row, where it stops
// nobody who types on, and the save offers to raise it.
#include "norvo/trade/trade_card.h"

#include "common/documents.h"
#include "norvo/cards/card_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/first_lines.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/returned_goods.h"

namespace norvo {

namespace {
struct Shortage {
    std::string words;
    rules::RowQuantity least;  // in the row's unit
};

// Somebody has saved the row with this quantity all the same.
struct KeptQuantity {
    // Starts at zero, which no short row can have, so the first shortage of a row is never taken
    // for one that was accepted.
    rules::Dec typed;
};
}

static std::optional<Shortage> shortage_of(Trade& trade, TradeRow row)
{
    const rules::RowQuantity quantity = row[&OfRow::quantity];
    const Article* const article = trade.article_of(row);
    // Goods that come back, and rows without an article or a positive quantity, have no least
    // quantity.
    if (!article || quantity.sign() <= 0 || takes_goods_back(trade.head))
        return {};
    const bool buys = trade.fields.buys;
    const rules::Dec minimum = (*article)[buys ? DBMG::minimum_purchase : DBMG::minimum_sale];
    // The minimum is in the article's own unit, so the row is converted before they are compared.
    // One box of 12 is 12 pieces, short of a minimum of 24, and `covering` brings the 24 back into
    // boxes.
    const rules::Dec pieces = fiscal_values(row[&OfRow::unit], quantity, {}, units_of(*article)).quantity;
    const bool is_as_cards_begin = minimum == 1;  // half an hour is sold, too
    if (is_as_cards_begin || pieces.compare(minimum) >= 0)
        return {};
    const std::string least = joined_words({figure_in_words(minimum), (*article)[DBMG::unit]}, " ");
    return Shortage {MGetString(buys ? text_id::INLR : text_id::INLM, {(*article)[DBMG::description], least}),
        rules::RowUnit {quantity, pieces}.covering(minimum)};
}

static bool wants_least(const std::string& words)
{
    return agreed(words, "&Porta al minimo", "&Lascia così");
}

void TradeCard::controlla_lotto_minimo(Row& row)
{
    const auto shortage = shortage_of(trade, trade_row(row));
    // In an open card window this is a notice at the cell, not a question. An empty text is sent
    // when nothing is short, in place of an earlier warning. Elsewhere the person is asked at
    // once.
    if (CardWindow* const own = window && !unattended() ? open_card_window(*archive) : nullptr)
        own->tell_at_cell(row, trade.fields.row.quantity, shortage ? shortage->words : "");
    else if (shortage && wants_least(shortage->words))
        row.set(trade.fields.row.quantity, shortage->least);
}

// Answers true only if quantities were raised.
bool TradeCard::offer_least_quantities()
{
    if (!window || unattended())
        return false;
    const OfRow& field = trade.fields.row;
    std::vector<std::pair<Row*, rules::RowQuantity>> short_rows;
    std::vector<std::string> words;
    for (Row& row : rows()) {
        // A row that nobody typed in isn't questioned.
        const bool is_typed = row.was_typed(field.quantity.id) || row.was_typed(field.unit.id);
        const auto shortage
            = is_typed && !keeps_terms(row) ? shortage_of(trade, trade_row(row)) : std::nullopt;
        if (!shortage || row.extra<KeptQuantity>().typed == row[field.quantity].typed())
            continue;
        // Noted before the question is put, so that after a no the next save doesn't ask again
        // about the same quantity. Another quantity that is too small is asked about.
        row.extra<KeptQuantity>().typed = row[field.quantity].typed();
        short_rows.emplace_back(&row, shortage->least);
        words.push_back(shortage->words);
    }
    if (words.empty()
        || !wants_least("Vuoi portare questa merce alla sua quantità minima?" + first_lines(words)))
        return false;
    // One answer covers all the short rows: they are raised together or not at all.
    for (const auto& [row, least] : short_rows) {
        row->set(field.quantity, least);
        ignore(row->typed(field.quantity), "more of the same goods is refused by nothing");
    }
    return true;
}

}
