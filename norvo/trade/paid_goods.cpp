#include "norvo/trade/paid_goods.h"

#include "database/records.h"
#include "norvo/trade/stock_tables.h"
#include "records/DBRI.h"
#include "rules/evasion.h"
#include "rules/goods_to_fetch.h"

#include <map>
#include <vector>

namespace norvo {

using Head = Record<DBDF::Stored>;

static Result visit_rows(std::int32_t document, const Head& sale, int sign, const PaidRow& visit)
{
    auto rows = scan(DBRI::by_head(document));
    for (const auto& row : rows)
        if (const std::string article = row[DBRI::article]; rules::names_article(article))
            visit(sale, article, sign < 0 ? -row[DBRI::fiscal_quantity] : row[DBRI::fiscal_quantity]);
    return rows.result();
}

Result each_paid_row(const PaidRow& visit, DayNumber until)
{
    std::map<std::string, rules::Causal> causals;
    std::map<std::int32_t, Head> sales;
    std::vector<std::pair<Head, int>> others;  // with their signs
    auto documents = scan(DBDF::by_internal_number());
    for (const auto& head : documents) {
        if (until != 0 && head[DBDF::date] > until)
            continue;
        const auto [causal, is_new] = causals.try_emplace(head[DBDF::causal]);
        if (is_new)
            causal->second = MVReadCau(causal->first);
        const int sign = rules::sign_to_fetch(head, causal->second);
        if (sign > 0 && head[DBDF::fetched_invoice] == 0)
            sales.emplace(head.id, head);
        else if (sign != 0)
            others.emplace_back(head, sign);
    }
    Result result = documents.result();
    for (const auto& [number, sale] : sales)
        if (result.ok())
            result = visit_rows(number, sale, 1, visit);
    for (const auto& [head, sign] : others) {
        const std::int32_t named = head[DBDF::fetched_invoice];
        const auto sale = sales.find(named);
        const bool counts
            = named == 0 || (sale != sales.end() && sale->second[DBDF::party] == head[DBDF::party]);
        if (counts && result.ok())
            result = visit_rows(head[DBDF::internal_number], named == 0 ? head : sale->second, sign, visit);
    }
    return result;
}

}
