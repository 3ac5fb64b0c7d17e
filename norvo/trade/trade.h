// A document, a quote, an order or a purchase while it is worked on, in a window or by a program. What can be
// done with it stands in trade_head.h, trade_rows.h, kits.h and trade_totals.h.
#pragma once

#include "database/filed.h"
#include "norvo/trade/trade_fields.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "rules/vat_summary.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>

namespace norvo {

using Article = Filed<DBMG::Stored>;
class FormerOrders;
class LastPrices;

// Wherever the rows are kept. Inserting may move them: ask for a row again afterwards.
class TradeRows {
public:
    virtual ~TradeRows() = default;
    virtual std::size_t size() const = 0;
    virtual stored::Place at(std::size_t index) = 0;
    virtual void insert(std::size_t index) = 0;  // a blank one
};

template <class Row> class StoredRows : public TradeRows {
public:
    explicit StoredRows(std::vector<Record<Row>>& rows)
        : rows(rows)
    {
    }
    std::size_t size() const override { return rows.size(); }
    stored::Place at(std::size_t index) override { return rows[index].bytes(); }
    void insert(std::size_t index) override
    {
        rows.emplace(rows.begin() + static_cast<std::ptrdiff_t>(index));
    }

private:
    std::vector<Record<Row>>& rows;
};

class Trade {
public:
    Trade(const TradeFields& fields, stored::Place head, TradeRows& rows);

    std::size_t row_count() const { return rows.size(); }
    TradeRow row(std::size_t index) const { return {fields.row, rows.at(index)}; }
    TradeRow insert_row(std::size_t index);

    // Read once and kept. The article has the stock of the head's warehouse; none for a description, and for
    // one that isn't there.
    const Article* article(std::string_view code);
    const Article* article_of(TradeRow row) { return article(row[&OfRow::article]); }
    const Article* article_afresh(std::string_view code);  // for a new row: its card may have changed
    const Record<DBCF::Stored>& party();                   // blank when the head names none
    void read_again();

    const TradeFields& fields;
    TradeHead head;
    bool keeps_rates
        = false;  // of VAT: a confirmed document has those of its day, a draft those of the table
    bool foreign_descriptions = false;

    // For the totals: a row is worked out again only when it has changed.
    struct WorkedRow {
        std::vector<std::byte> bytes;
        rules::TaxedRow amounts;
    };
    std::vector<WorkedRow> worked_rows;
    std::shared_ptr<LastPrices> last_prices;      // of its customer, read once and kept, too
    std::shared_ptr<FormerOrders> former_orders;  // so are those to its supplier abroad
    std::function<std::int32_t()> credited;       // the document that it takes back; 0 for none

private:
    void follow_warehouse();

    TradeRows& rows;
    std::string warehouse;
    std::map<std::string, std::optional<Article>, std::less<>> articles;
    Record<DBCF::Stored> known_party;
};

rules::Dec stock_in(const Article& article, std::string_view deposit);  // without one, all that is on hand

std::size_t end_of_rows(const Trade& trade);  // the place behind the last that isn't blank
bool is_blank(TradeRow row);
bool is_article(TradeRow row);       // neither blank nor a description
rules::Dec pieces_of(TradeRow row);  // all of it, in the article's first unit
bool is_broken_box(TradeRow row);    // 0,666667 boxes, which only its 8 pieces tell plainly

}
