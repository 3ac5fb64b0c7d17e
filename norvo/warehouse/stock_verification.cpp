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

// Answers 1 when the article differs.
static Result diffgia(
    StockRebuilder& rebuilder, const Filed<DBMG::Stored>& article, StockDifference& difference)
{
    if (!is_normal_article(article))
        return 0;
    difference.article = article;
    if (const Result read = rebuilder.rebuild(article, article.warehouse, difference.rebuilt); !read.ok())
        return read;
    return difference.in_counters() || difference.in_deposits() ? 1 : 0;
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
        StockRebuilder rebuilder;
        if (const Result differs = diffgia(rebuilder, article, difference); differs != 1)
            return differs;
        if (verification.corrects)
            written = correct(article, difference);
        if (written.ok())
            written = alone.commit();
    }
    verification.differs(difference, written);
    return 1;
}

static Result loop_verif_giacenze(
    StockRebuilder& rebuilder, const std::string& warehouse, const StockVerification& verification)
{
    std::int32_t differing = 0;
    StockDifference difference;
    auto articles = scan(DBMG::by_code(), get_magaref_from_code(warehouse));
    for (const auto& article : articles) {
        if (!verification.goes_on())
            return database::code::cancelled;
        Result differs = diffgia(rebuilder, article, difference);
        if (differs == 1)
            differs = verify_stock_of(article[DBMG::MGCD], warehouse, verification);
        if (!differs.ok())
            return differs;
        differing += differs.code;
    }
    return articles.result().ok() ? Result(differing) : articles.result();
}

Result verifica_giacenze(const StockVerification& verification)
{
    StockRebuilder rebuilder;
    if (const Result read = rebuilder.read_all_movements(); !read.ok())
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
