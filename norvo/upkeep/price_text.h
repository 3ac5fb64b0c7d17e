// The prices of the lists as text: an archive without cards, whose records name their article by a number
// that only this archive knows. Text has its code.
#pragma once

#include "norvo/cards/card_import.h"
#include "records/DBLP.h"
#include "records/DBMG.h"

namespace norvo {

const archinfo& list_prices();
// The record that the text shows.
std::vector<std::byte> price_as_text(RecordView<DBLP::Stored> price);
// And back: over the price that this article has in this list, or as a new one.
// `join` is told the price that stands there, as text has it; none: there is none. See CardImport::join.
using JoinPrice = std::function<Result(std::span<std::byte> text, ConstBytes price)>;
Result store_price(std::vector<std::byte> text, const JoinPrice& join, ImportOutcome& done);
// `may_remove` is told it, too. None: nothing was found.
Result remove_price(ConstBytes text, const std::function<Result(ConstBytes price)>& may_remove);
std::string code_of_price(ConstBytes text);  // its list and its article
Found<DBMG::Stored> article_of_price(ConstBytes text);

}
