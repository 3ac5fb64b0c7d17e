// An article's stock in all warehouses together, as FIFO and LIFO value it: what the year before has left or
// was consolidated, then every load and unload.
#pragma once

#include "database/filed.h"
#include "norvo/warehouse/prints/article_history.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "rules/stock_layers.h"

#include <array>
#include <map>
#include <optional>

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

    // Of the year in view, to the end of that day; 0: all of them.
    Result read(const Filed<DBMG::Stored>& article, DayNumber last_day, const Visit& visit = {});
    // What that year goes on from, without its own rows.
    Result read_opening(const Filed<DBMG::Stored>& article);
    // What a consolidation up to that day keeps: also of goods that were carried over later.
    Result read_to_consolidate(const Filed<DBMG::Stored>& article, DayNumber cut_off);
    const rules::StockLayers& layers() const { return made; }

private:
    struct CarriedOver {
        rules::Dec quantity;
        rules::LireEuro cost;
    };

    Result begin(const std::string& article, rules::StockYear year);
    Result read_year_before(const std::string& article, rules::StockYear year);
    rules::StockLayers::Rest rest_of_earlier_version(rules::StockYear year, const rules::Dec& stock) const;
    Result read_carried_over();
    Result read_rows(
        const std::string& article, rules::StockYear year, DayNumber last_day, const Visit& visit);
    void carry_over(const CarriedOver& goods);
    void add(const ArticleHistory::Entry& entry);

    const DayNumber consolidated_on = consolidation_date();
    const std::vector<std::string> warehouses = warehouse_codes();
    ArticleHistory history;
    rules::StockLayers made;
    std::vector<Filed<DBMG::Stored>> copies;  // of the article, one for each warehouse
    std::optional<std::array<std::map<std::string, std::vector<CarriedOver>>, 2>> carried_over;  // by article
    bool knows_year_before = false;
    DayNumber corrected_on = 0;
    rules::Dec corrected_away;  // on that day, and not yet back
};

// Keeps what the layers leave, for the movements that made them are going: the year in view then goes on from
// there, as long as that is its consolidated stock.
Result keep_layers(const std::string& article, const rules::StockLayers& layers);

// What came in until that day and didn't go back, sold or not: first what is known of the years before.
Result read_loads(const std::string& article, rules::StockYear year, DayNumber last_day,
    std::int32_t but_of_movement, rules::StockLayers& loads);

// Of the newest that are still there: of this supplier, though his invoice may still have to say it, or else
// of anybody.
std::optional<rules::LireEuro> newest_cost(const rules::StockLayers& loads, std::string_view supplier);

}
