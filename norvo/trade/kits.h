// A kit goes into a document as the articles that it is made of.
#pragma once

#include "norvo/trade/trade.h"
#include "records/DBMX.h"

namespace norvo {

// A part of a kit has a price of its own there, or that of its article, whatever that comes to be.
bool costs_as_article(RecordView<DBMX::Stored> part);
rules::LireEuro price_of_part(RecordView<DBMX::Stored> part, RecordView<DBMG::Stored> article, DayNumber day);

// Inserts the rows of so many kits at that place, with the headings and texts that the company wants, priced
// by the party's class. Answers how many rows it made.
std::size_t SLkit2dfrows(Trade& trade, std::size_t at, const Article& kit, const rules::Dec& count);
// A text that stands above the kit's articles.
bool is_title_of_kit(std::string_view code);
// Whether this row of the kit has no price because the head's list has one that nobody can convert. What the
// kit gives away, or prices as a whole, awaits none.
bool part_awaits_rate(Trade& trade, TradeRow part, const Article& kit);

}
