// The statistics of movements, sales and orders are one: rows are counted into groups, on one level or two,
// and the groups are printed with their share of all rows. Each says which rows it has, and what they are
// worth; movement_statistics.cpp is the model.
#pragma once

#include "norvo/prints/range.h"
#include "norvo/warehouse/statistics/groupings.h"

#include <functional>
#include <map>
#include <vector>

namespace norvo {

struct StatisticPlan {
    enum class Ranked { no, by_value, by_quantity };
    enum class Lines { groups, rows, none };

    Code print = 0;
    std::string title = {};
    std::string selection = {};  // in words: what the plan itself doesn't say
    std::string warehouse = {};  // that the goods move through; empty: any

    const StatInfo* first = nullptr;
    const StatInfo* second = nullptr;  // none: one level
    Range<std::string> codes = {};     // of the first level
    // None: all. A row without an article's card isn't asked about.
    std::function<bool(RecordView<DBMG::Stored>)> takes_article = {};
    // Its rows bring their cost. Then groups of articles show it, and their margin.
    bool counts_costs = false;

    // Of one level
    Ranked ranked = Ranked::no;
    bool sums_quantities = false;
    bool with_stock = false;

    Lines lines = Lines::groups;  // of the second level

    bool has_costs() const { return counts_costs && (second ? second : first) == &grouping::article; }
};

class Statistic {
public:
    struct Line {
        DayNumber date;
        std::string document;
        rules::GroupFigures figures;
    };
    struct Subgroup {
        rules::GroupFigures figures;
        std::vector<Line> lines;  // only where they are printed
    };
    struct Group {
        rules::GroupFigures figures;
        std::map<std::string, Subgroup> subgroups;
    };

    explicit Statistic(StatisticPlan plan);

    // Every row counts in the grand total; false for one that the codes or its article keep out of the
    // groups.
    bool count(const CountedRow& row);

    const StatisticPlan plan;
    std::map<std::string, Group> groups;
    std::map<std::string, rules::GroupFigures> left_out;  // with stock: what only the grand total has
    rules::GroupFigures grand_total;
    Range<DayNumber> dates;  // of the rows in the groups

private:
    bool takes(const std::string& article);

    const Range<std::string> keys;
    RowCards cards;
    std::unordered_map<std::string, bool> taken;  // by article
};

// Whether a firm sends this statistic on as a partner's file: a keyword in the place of the first code asks
// for it. Why one is refused has been told.
enum class PartnerFile { none, wanted, refused };

// A row's price as the program's settings want it counted.
rules::LireEuro counted_price(const rules::LireEuro& net, const rules::LireEuro& with_vat);

}
