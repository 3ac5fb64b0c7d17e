// What resellers, a manufacturer and a market research institute hear of the sales: files, and one document,
// that the warehouse's statistic by article leaves behind when a keyword stands in the place of its first
// code.
//
//   #...        the reseller's: stock and sales of one family of articles
//   #S...       a sales document to him, which leaves with the cards that another installation gets
//   #INFOSCAN   the institute's, with stock
//   #BRAND      the manufacturer's week, under the name that he has agreed
#pragma once

#include "norvo/partners/reports/report_lines.h"
#include "norvo/trade/trade.h"
#include "norvo/warehouse/statistics/movement_statistics.h"

#include <string>

namespace norvo {

// The menu lines: the statistic, with the keyword in its place.
bool has_reseller();
void open_sell_out();
bool has_sell_in();
void open_sell_in();
bool has_weekly_report();
void open_weekly_report();

void install_statistic_files();

}

std::string data2cpqfmt(DayNumber day);  // "03/31/2026"
// A group of the statistic in the institute's file.
void dump_infoscan_carsca_dettaglio(norvo::ReportLines& lines, const std::string& article,
    const rules::GroupFigures& figures, norvo::VatRates& rates);
// One as a row of the reseller's document, at half a per cent above its cost; its parcels add up. False for
// an article that isn't on file.
bool xxfillsinridata(
    norvo::Trade& document, const std::string& article, const rules::Dec& sold, rules::Dec& parcels);
