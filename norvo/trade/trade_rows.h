// Articles and descriptions become rows, and rows work out what follows from their figures.
#pragma once

#include "kt4/base/error.h"
#include "norvo/trade/trade.h"
#include "rules/row_values.h"

namespace norvo {

inline constexpr std::string_view description_code = "################";

// By any of its codes; for an associated article, its master. Refuses a code that isn't on file, a missing
// master, and articles that lead in a circle.
Result find_article(Trade& trade, std::string_view typed, const Article*& found);

// Fills a row from an article, with its price and without a quantity. False when the head's agreement doesn't
// have the article.
bool scrivo_riga(Trade& trade, TradeRow row, const Article& article);
// In the document's other language, where the article has it.
std::string description_of(const Trade& trade, const Article& article);
bool is_excluded_from_vat(std::string_view code);
std::string proposed_vat_code(RecordView<DBCF::Stored> party, const Article& article);
std::string proposed_vat_code(Trade& trade, TradeRow row);  // without an article, that of new ones
std::string proposed_agent(const Trade& trade, const Article& article);  // its own, or the head's
void complete_priced_text(Trade& trade, TradeRow row);  // VAT code and agent, once it has got a price
bool price_row(
    Trade& trade, TradeRow row, const Article& article);  // the same for its terms alone, in its unit
// As the row was made with them: its box may hold more or less than the article's does by now.
rules::Units units_of_row(TradeRow row, const Article& article);
// After a change of quantity, price, discount, surcharge, unit or VAT code: net and fiscal values, and
// commissions.
void scrivo_rigastato(Trade& trade, TradeRow row);
// The same for a row that was there `before`: its commissions, which may have been agreed, stay until the
// usual ones change.
void rework_row(Trade& trade, TradeRow row, TradeRow before);
// The values alone, of all rows: after a change of the head's discount, and before they are stored.
void aggiorna_sip_dopo_dfsc(Trade& trade);
// By the company's way of finding them; where it has none they stay.
void provvs_according_config(Trade& trade, TradeRow row);

void take_agent(Trade& trade);  // the head's, into the rows that have none

// ---- Descriptions

void make_description(TradeRow row, std::string_view text, std::string_view code = description_code);
// The text as rows of its own from that place on. They answer how many rows they made.
std::size_t aggiungi_righe_desc(Trade& trade, std::size_t at, std::string_view text);
std::size_t add_article_texts(
    Trade& trade, std::size_t at, const Article& article);  // those the company prints
// How many rows from that place on are these texts, as nobody has changed them: all or none.
std::size_t count_article_texts(const Trade& trade, std::size_t at, const Article& article);

}

std::string get_mg_ext_note(std::string_view article);  // its notes; empty when it has none
