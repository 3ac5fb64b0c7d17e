/*
 * When a stored load is corrected and its goods now cost something else, the rows by which such
 * goods went back take the new cost. The loads of the movement before and after are gathered by
 * article and paired by position. A pair whose cost differs to the cent starts a search through
 * the later rows of that article. The rows it finds are collected first and rewritten afterwards,
 * card by card. A new or a deleted movement changes nothing here.
 */
#include "database/postings/returned_goods.h"

#include "database/postings/stock.h"
#include "rules/account_code.h"
#include "rules/article_prices.h"
#include "rules/exact_price.h"
#include "rules/stock_value.h"

#include <map>

namespace database {

using namespace rules;
using Row = Record<DBRM::Stored>;

static std::map<std::string, std::vector<const Row*>> loads_of(Books& books, const StockMovement& movement)
{
    std::map<std::string, std::vector<const Row*>> loads;
    if (movement.head[DBMV::kind] != DBMV::load || movement.head[DBMV::carries_over])
        return loads;
    const Causal causal = read_causal(books, movement.head[DBMV::causal]);
    // The map points into the rows of the movement, which must outlive it. Rows that load nothing
    // or less than nothing are left out, as they are returns and not loads to be followed.
    for (const Row& row : movement.rows)
        if (pieces_loaded(causal, DBMV::load, row[DBRM::fiscal_quantity]).sign() > 0)
            loads[row[DBRM::article]].push_back(&row);
    return loads;
}

// To the cent: boxes and their pieces have other roundings.
static bool costs(const Row& row, const LireEuro& each)
{
    const Dec pieces = row[DBRM::fiscal_quantity];
    return in_account_currency(amount_of(pieces, row[DBRM::fiscal_value]))
        == in_account_currency(amount_of(pieces, each));
}

static void take_cost(Row& back, const Row& load)
{
    const Dec pieces = back[DBRM::fiscal_quantity];
    const RowQuantity quantity = back[DBRM::quantity];
    const bool is_in_pieces = quantity.typed() == pieces;
    const LireEuro cost = load[DBRM::fiscal_value];
    // With the same unit the price is taken over as it stands. Otherwise it comes from the cost of
    // a piece: two boxes typed for 24 pieces at 1.50 make 36.00, so 18.00 a box.
    const LireEuro value = back[DBRM::unit] == load[DBRM::unit] ? load[DBRM::unit_value]
        : is_in_pieces                                          ? cost
                       : unit_price_that_gives(amount_of(pieces, cost), quantity.typed());
    back.set(DBRM::unit_value, value)
        .set(DBRM::fiscal_value, is_in_pieces ? value : unit_price_that_gives(quantity.at(value), pieces))
        .set(DBRM::value_with_vat, calc_p_con_iva_noarr(value, back[DBRM::vat_rate]));
}

namespace {

struct Correction {
    const StockMovement& movement;
    const Row& was;
    const Row& load;
};

}

// A sales document says what its goods cost, but for a note to the supplier himself.
static bool follows_load(RecordView<DBMV::Stored> back)
{
    return !back[DBMV::automatic] || is_supplier(back[DBMV::party]);
}

// The rows by which its goods went back. A newer load of the same cost that still had as many comes first.
static std::vector<std::pair<std::int32_t, std::int32_t>> rows_back(Books& books, const Correction& corrected)
{
    const auto& [movement, was, load] = corrected;
    const StockYear first = year_of(movement.head);
    std::vector<std::pair<std::int32_t, std::int32_t>> found;
    Dec newer;
    const auto visit = [&](const Filed<DBRM::Stored>& row) {
        const bool is_earlier
            = row[DBRM::date] == movement.head[DBMV::date] && row[DBRM::head] <= movement.number();
        if (is_earlier || row[DBRM::head] == movement.number() || !costs(row, was[DBRM::fiscal_value]))
            return true;
        const auto head = books.read<DBMV::Stored>(row[DBRM::head]);
        if (!head || (*head)[DBMV::carries_over] || (*head)[DBMV::party] != movement.head[DBMV::party])
            return true;
        const Causal causal = read_causal(books, (*head)[DBMV::causal]);
        const Dec pieces = pieces_loaded(causal, (*head)[DBMV::kind], row[DBRM::fiscal_quantity]);
        // `newer` is the largest later load at the old cost. If it had 10 pieces, a return of 8 is
        // left to it, while one of 12 is found, provided the corrected load has at least 12.
        if (pieces.compare(newer) > 0)
            newer = pieces;
        else if (pieces.sign() < 0 && follows_load(*head) && newer.compare(-pieces) < 0
            && load[DBRM::fiscal_quantity].compare(-pieces) >= 0)
            found.emplace_back(row[DBRM::head], row[DBRM::row]);
        return true;
    };
    const std::string article = load[DBRM::article];
    books.each(
        DBRM::by_article(article, first, movement.head[DBMV::date]), DBRM::by_article(article, first), visit);
    // Goods loaded in the previous year may go back in the current one, so the walk goes on there,
    // with `newer` kept.
    if (first == StockYear::previous)
        books.each(DBRM::by_article(article, StockYear::current),
            DBRM::by_article(article, StockYear::current), visit);
    return found;
}

static void follow(Books& books, const Correction& corrected)
{
    for (const auto& [number, row] : rows_back(books, corrected))
        if (auto back = books.read_card<StockMovement>(number)) {
            // The card is read again for each row found, so a second row of the same movement
            // doesn't write over the first. Row numbers count from 1.
            take_cost(back->rows.at(static_cast<std::size_t>(row) - 1), corrected.load);
            books.write_card(*back);
        }
}

void post_returned_goods(Books& books, const StockMovement* before, const StockMovement* after)
{
    if (!before || !after)
        return;
    auto were = loads_of(books, *before);
    for (const auto& [article, loads] : loads_of(books, *after)) {
        // An article the movement didn't have before gets an empty list here, whose size differs,
        // so nothing is paired.
        const auto& former = were[article];
        // Position pairs the loads only while their number is the same. With one added or removed,
        // nothing tells which was which.
        for (std::size_t i = 0; i < loads.size() && former.size() == loads.size(); ++i)
            if (!costs(*loads[i], (*former[i])[DBRM::fiscal_value]))
                follow(books, {*after, *former[i], *loads[i]});
    }
}

}
