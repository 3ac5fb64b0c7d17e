/*
 * Walks an article's rows of one year through the index by article, joins each with its movement's
 * head and causal, and hands them to a visitor until that has enough.
 */
#include "norvo/warehouse/prints/article_history.h"

#include "database/records.h"

namespace norvo {

const Record<TBCM::Stored>& ArticleHistory::causal_with(const std::string& code)
{
    // Whatever find_record answers is kept, so a code is looked up once. Elements of a map stay
    // where they are, so the reference outlasts later insertions.
    const auto [causal, is_new] = causals.try_emplace(code);
    if (is_new)
        causal->second = find_record(TBCM::by_code(code));
    return causal->second;
}

static auto rows_in(std::string_view article, const Range<DayNumber>& period, rules::StockYear year)
{
    // An end of 0 leaves the period open, and the highest 16-bit day stands in for it.
    const DayNumber last_day = period.to == 0 ? UINT16_MAX : period.to;
    return scan_between(
        DBRM::by_article(article, year, period.from), DBRM::by_article(article, year, last_day));
}

// A failure counts as rows: reading them will tell it.
bool ArticleHistory::has_rows(std::string_view article, const Range<DayNumber>& period)
{
    auto rows = rows_in(article, period, rules::year_in_view());
    return rows.begin() != rows.end() || !rows.result().ok();
}

Result ArticleHistory::walk(std::string_view article, const Range<DayNumber>& period,
    const std::function<bool(const Entry&)>& visit, rules::StockYear year)
{
    auto rows = rows_in(article, period, year);
    for (const auto& row : rows) {
        const auto head = record_by_id<DBMV::Stored>(row[DBRM::head]);
        if (head.failed())
            return head.result;
        if (!head)
            continue;
        const auto& causal = causal_with(head[DBMV::causal]);
        if (!visit({head, row, {head, rules::causal_of(causal)}, causal[TBCM::CMDE]}))
            break;
    }
    // Tells of a scan that broke off, which the loop alone would take for the end of the rows.
    return rows.result();
}

}
