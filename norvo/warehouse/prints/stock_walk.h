// What all kinds of the stock list share: their articles, and the words at the head of their pages.
#pragma once

#include "norvo/prints/report.h"
#include "norvo/warehouse/prints/article_selection.h"
#include "panels/LIMG.h"
#include "rules/stock.h"

#include <functional>

namespace norvo {

PrintOrder stock_list_order();
bool has_category_totals(const LIMG::Options& wanted);
ArticleSelection selection_of(const LIMG::Options& wanted);

// Each selected article with its stock in the session's warehouse.
void walk_stock(BasicReport& report, const LIMG::Options& wanted,
    const std::function<void(const Filed<DBMG::Stored>&, rules::StockView)>& visit);

std::string stock_date_in_words(DayNumber day);

}
