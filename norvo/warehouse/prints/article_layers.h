// An article's stock in all warehouses together, as FIFO and LIFO value it: what was consolidated, then every
// load and unload.
#pragma once

#include "database/filed.h"
#include "norvo/warehouse/prints/article_history.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "rules/stock_layers.h"

namespace norvo {

class ArticleLayers {
public:
    // After each layer; false ends the reading.
    struct Step {
        DayNumber day;
        std::string_view what;
        rules::Dec loaded;
        rules::Dec unloaded;
    };
    using Visit = std::function<bool(const Step&)>;

    // To the end of that day; 0: all of them.
    Result read(const Filed<DBMG::Stored>& article, DayNumber last_day, const Visit& visit = {});
    const rules::StockLayers& layers() const { return made; }

private:
    Result read_first(std::int32_t article);
    void add(const rules::Movement& movement, RecordView<DBRM::Stored> row);

    const DayNumber consolidated_on = consolidation_date();
    const std::vector<std::string> warehouses = warehouse_codes();
    ArticleHistory history;
    rules::StockLayers made;
    DayNumber corrected_on = 0;
    rules::Dec corrected_away;  // on that day, and not yet back
};

// Keeps their values for a later reading, in the part of one warehouse: its movements are going.
void keep_layers(RecordRef<DBMG::Stored> article, const rules::StockLayers& layers);

}
