// The rows of orders that a situation takes, of customers and to suppliers alike.
#pragma once

#include "norvo/prints/options.h"
#include "rules/row_quantity.h"

#include <vector>

namespace norvo {

class BasicReport;

struct RowSelection {
    enum class Rows { evaded = 1, open, all };

    Rows rows = Rows::open;
    bool with_uncounted = false;  // rows that don't count as ordered
    Range<std::string> parties = {};
    Range<std::string> articles = {};
    Range<std::int32_t> numbers = {};  // those that the company calls its orders by
    Range<DayNumber> period = {};
    Range<DayNumber> deliveries = {};
    std::string agent_of_order = {};
    std::string agent_of_row = {};
    Conditions conditions {};  // on the order, its party and the article

    std::string in_words() const;
};

// Values are at net prices, in the company's currency.
struct OrderedRow {
    std::int32_t order = 0;
    std::int32_t row = 0;
    std::int32_t number = 0;
    DayNumber date = 0;
    DayNumber delivery = 0;
    std::string party;
    std::string destination;
    std::string article;
    std::string description;
    std::string unit;
    std::string unit_of_pieces;  // the article's first
    rules::RowUnit holds;        // the row's pieces
    rules::RowQuantity evaded;
    rules::RowQuantity open;
    rules::LireEuro evaded_value;
    rules::LireEuro open_value;
};

enum class RowOrder { party_and_article, party_and_date, order, article_and_party };

// Each row read is a step of the report, which a failure ends.
template <class Side>
std::vector<OrderedRow> ordered_rows(const RowSelection& wanted, RowOrder order, BasicReport& report);

}
