#include "norvo/warehouse/prints/article_layers.h"

#include "database/records.h"
#include "rules/stock_value.h"

#include <utility>

namespace norvo {

using rules::Dec;
using rules::LireEuro;

static const auto& kept_layers()
{
    return DBMG::layers[static_cast<std::size_t>(rules::year_in_view())];
}

void keep_layers(RecordRef<DBMG::Stored> article, const rules::StockLayers& layers)
{
    article[kept_layers()].set(DBMG::Layers::fifo, layers.fifo()).set(DBMG::Layers::lifo, layers.lifo());
}

Result ArticleLayers::read_first(std::int32_t article)
{
    rules::Stock opening;
    if (const Result read = read_opening(article, warehouses, opening); !read.ok())
        return read;
    const Dec stock = giacenza(opening);
    if (stock.sign() == 0)
        return 0;
    LireEuro fifo;
    LireEuro lifo;
    for (std::size_t i = 0; consolidated_on != 0 && i < warehouses.size(); ++i) {
        const auto copy = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouses[i]));
        if (copy.failed())
            return copy.result;
        fifo = sum(fifo, copy[kept_layers()][DBMG::Layers::fifo]);
        lifo = sum(lifo, copy[kept_layers()][DBMG::Layers::lifo]);
    }
    if (stock.sign() > 0 && fifo != LireEuro())
        made.begin(stock, fifo, lifo);
    else
        made.load(stock, rules::average_cost(opening));
    return 0;
}

// Goods that go to another warehouse by two corrections of one day are the same goods, at their own cost.
void ArticleLayers::add(const rules::Movement& movement, RecordView<DBRM::Stored> row)
{
    using enum rules::MovementType;
    if (std::exchange(corrected_on, movement.date) != movement.date)
        corrected_away = {};
    Dec quantity = row[DBRM::fiscal_quantity];
    if (movement.kind == DBMV::unload) {
        if (movement.causal.type == correction)
            corrected_away = corrected_away + quantity;
        return made.unload(quantity);
    }
    if (movement.causal.type == customer_return)
        return made.take_back(quantity);
    if (movement.causal.type == other_load && corrected_away.sign() > 0 && quantity.sign() > 0) {
        const Dec back = quantity.compare(corrected_away) < 0 ? quantity : corrected_away;
        made.take_back(back);
        corrected_away = corrected_away - back;
        quantity = quantity - back;
        if (quantity.sign() == 0)
            return;
    }
    made.load(quantity, row[DBRM::fiscal_value]);
}

Result ArticleLayers::read(const Filed<DBMG::Stored>& article, DayNumber last_day, const Visit& visit)
{
    made = {};
    corrected_on = 0;
    if (const Result read = read_first(article.id); !read.ok())
        return read;
    if (!made.empty() && visit && !visit({consolidated_on, "Giacenza consolidata", made.last().stock, 0}))
        return 0;
    return history.walk(article[DBMG::MGCD], {0, last_day}, [&](const ArticleHistory::Entry& entry) {
        const int kind = entry.movement.kind;
        if (entry.row[DBRM::goods_of_others] || (kind != DBMV::load && kind != DBMV::unload))
            return true;
        add(entry.movement, entry.row);
        const Dec quantity = entry.row[DBRM::fiscal_quantity];
        return !visit
            || visit({entry.movement.date, entry.causal_name, kind == DBMV::load ? quantity : 0,
                kind == DBMV::unload ? quantity : 0});
    });
}

}
