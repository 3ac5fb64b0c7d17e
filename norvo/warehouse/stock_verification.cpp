/*
 * Compares the stock figures kept on articles with those added up again from movements, for this
 * year and the one before, and on request writes the rebuilt ones back. The full run reads the
 * movements once, then goes warehouse by warehouse; an article that seems to differ there is
 * handed to the single check, which rebuilds it inside a transaction and decides. Result codes
 * carry the count upwards: 1 for a differing article, 0 for a matching one, their sum at the end.
 */
#include "norvo/warehouse/stock_verification.h"

#include "database/records.h"
#include "database/transaction.h"
#include "records/TBMA.h"

#include <algorithm>

namespace norvo {

using namespace rules;

static constexpr StockYear years[] = {StockYear::current, StockYear::previous};

bool StockDifference::in_counters() const
{
    return !std::ranges::all_of(
        years, [this](StockYear year) { return same_counters(kept(year), found(year)); });
}

bool StockDifference::in_deposits() const
{
    return !std::ranges::all_of(
        years, [this](StockYear year) { return same_deposits(kept(year), found(year)); });
}

static bool diffgia(const StockDifference& difference)
{
    return is_normal_article(difference.article) && (difference.in_counters() || difference.in_deposits());
}

static Result rebuild(StockDifference& difference)
{
    StockRebuilder rebuilder;
    const Warehouse warehouse = get_magaref_from_code(difference.warehouse);
    auto& [current, previous] = difference.rebuilt;
    const Result read = rebuilder.agg_mg(difference.article, warehouse, StockYear::current, current);
    return read.ok() ? rebuilder.agg_mg(difference.article, warehouse, StockYear::previous, previous) : read;
}

static Result correct(Filed<DBMG::Stored>& article, const StockDifference& difference)
{
    for (const StockYear year : years)
        take_counters(article[live_stock(year)], difference.found(year));
    return store_record(article);
}

// Others work meanwhile, so this looks at the article and its movements while nobody can write.
Result verify_stock_of(
    std::string_view code, std::string_view warehouse, const StockVerification& verification)
{
    StockDifference difference {.warehouse = std::string(warehouse)};
    Result written;
    {
        Transaction alone;
        auto article = find_record(DBMG::by_code(code), get_magaref_from_code(warehouse));
        if (!article)
            return article.missing() ? Result(0) : article.result;
        difference.article = article;
        if (const Result read = rebuild(difference); !read.ok() || !diffgia(difference))
            return read;
        if (verification.corrects)
            written = correct(article, difference);
        if (written.ok())
            written = alone.commit();
    }
    // Told after the block has closed the transaction, so whatever the callback does keeps no
    // writer waiting. The answer is 1 even when the correction failed: that is left to `written`.
    verification.differs(difference, written);
    return 1;
}

static Result loop_verif_giacenze(
    StockRebuilder& rebuilder, const std::string& warehouse, const StockVerification& verification)
{
    std::int32_t differing = 0;
    const auto verify
        = [&](RecordView<DBMG::Stored> article, const StockRebuilder::Years& rebuilt) -> Result {
        // A first sieve, on figures rebuilt in bulk. Somebody may have written since, so the
        // second look under the transaction is the one that counts: if the article matches by
        // then, it adds 0.
        if (!diffgia({Record<DBMG::Stored>(article.bytes()), warehouse, rebuilt}))
            return 0;
        const Result differs = verify_stock_of(article[DBMG::MGCD], warehouse, verification);
        differing += differs == 1;
        return differs;
    };
    const Result walked
        = rebuilder.rebuild_all(get_magaref_from_code(warehouse), verification.goes_on, verify);
    return walked.ok() ? Result(differing) : walked;
}

Result verifica_giacenze(const StockVerification& verification)
{
    // One rebuilder serves all warehouses, and its movements have to be read before the first of
    // them is walked.
    StockRebuilder rebuilder;
    if (const Result read = rebuilder.read_all_movements(verification.goes_on); !read.ok())
        return read;
    std::int32_t differing = 0;
    auto warehouses = scan(TBMA::by_code());
    for (const auto& warehouse : warehouses) {
        const Result found = loop_verif_giacenze(rebuilder, warehouse[TBMA::MACD], verification);
        if (!found.ok())
            return found;
        differing += found.code;
    }
    return warehouses.result().ok() ? Result(differing) : warehouses.result();
}

}
