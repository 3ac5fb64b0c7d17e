/*
 * Keeps what a trade looks up while it is worked on: the articles, with the stock of the head's
 * warehouse, and the party. Each lookup compares the head with what was read, so that a changed
 * warehouse or party is read anew without anybody telling; read_again() drops everything at once.
 * The functions below the class's own read single rows and an article's stock.
 */
#include "norvo/trade/trade.h"

#include "database/records.h"
#include "rules/evasion.h"
#include "rules/stock.h"

#include <utility>

namespace norvo {

Trade::Trade(const TradeFields& fields, stored::Place head, TradeRows& rows)
    : fields(fields)
    , head(fields.head, head)
    , rows(rows)
{
}

TradeRow Trade::insert_row(std::size_t index)
{
    rows.insert(index);
    return row(index);
}

void Trade::follow_warehouse()
{
    const std::string now = head[fields.buys ? &OfHead::to_warehouse : &OfHead::from_warehouse];
    // Clearing ends the pointers that article() has handed out, so none may be held while the
    // head's warehouse changes.
    if (std::exchange(warehouse, now) != now)
        articles.clear();
}

const Article* Trade::article(std::string_view code)
{
    if (!rules::names_article(code))
        return nullptr;
    follow_warehouse();
    auto known = articles.find(code);
    if (known == articles.end()) {
        const auto found = find_record(DBMG::by_code(code), get_magaref_from_code(warehouse));
        if (found.failed())
            return nullptr;  // it may be read the next time
        // A code that isn't there is kept as an empty entry, and isn't sought again at each call.
        known = articles.emplace(code, found ? std::optional<Article>(found) : std::nullopt).first;
    }
    return known->second ? &*known->second : nullptr;
}

const Article* Trade::article_afresh(std::string_view code)
{
    follow_warehouse();
    const auto known = articles.find(code);
    if (known == articles.end() || !known->second) {
        if (known != articles.end())
            articles.erase(known);  // nobody holds what wasn't there
        return article(code);
    }
    // When it can't be found or read now, the article stays as it was read before.
    if (const auto found = find_record(DBMG::by_code(code), get_magaref_from_code(warehouse)))
        *known->second = found;  // in its place: somebody may hold it
    return &*known->second;
}

const Record<DBCF::Stored>& Trade::party()
{
    // Compared with the code in the record itself: a read that brought no such code is repeated at
    // the next call.
    if (const std::string code = head[&OfHead::party]; code != known_party[DBCF::CFCD])
        known_party = find_record(DBCF::by_code(code));
    return known_party;
}

void Trade::read_again()
{
    articles.clear();
    known_party.clear();
    worked_rows.clear();
    last_prices.reset();
    former_orders.reset();
}

rules::Dec stock_in(const Article& article, std::string_view deposit)
{
    const rules::Stock stock = rules::stock_on_hand(article);
    const int place = get_offset_from_code_deposito(deposit);
    return place == rules::no_deposit ? giacenza(stock)
                                      : stock[DBMG::Stock::in_deposit[static_cast<std::size_t>(place)]];
}

std::size_t end_of_rows(const Trade& trade)
{
    std::size_t end = trade.row_count();
    // Only blank rows at the end are left out; those between others count.
    while (end > 0 && is_blank(trade.row(end - 1)))
        --end;
    return end;
}

bool is_blank(TradeRow row)
{
    return row[&OfRow::article].empty();
}

rules::Dec pieces_of(TradeRow row)
{
    return rules::RowUnit {row[&OfRow::quantity], row[&OfRow::fiscal_quantity]}.all_pieces();
}

bool is_broken_box(TradeRow row)
{
    const rules::Dec boxes = row[&OfRow::quantity].typed();
    // At two decimals 0,666667 loses digits and so differs, while 1,5 stays the same.
    return boxes != boxes.at(rules::settings().quantity_decimals);
}

bool is_article(TradeRow row)
{
    return rules::names_article(row[&OfRow::article]);
}

}
