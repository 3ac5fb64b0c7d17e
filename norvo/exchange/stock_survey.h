// The stock of the inventory as a market research institute takes it: a file of fixed records, InfoScan's.
#pragma once

#include "norvo/exchange/fixed_record.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "records/DBMG.h"

namespace norvo {

// Into the program's folder; tells how it went, and which articles have figures too long for the file.
void write_stock_survey(std::span<const SurveyedStock> stock, DayNumber day);

// What the institute wants to know of an article stands first in each of its records, up to this place.
inline constexpr std::size_t surveyed_article_end = 100;
fixed::Line& put_surveyed_article(fixed::Line& line, RecordView<DBMG::Stored> article);
rules::Dec surveyed_amount(const rules::LireEuro& amount);  // in cents; lire have none

}
