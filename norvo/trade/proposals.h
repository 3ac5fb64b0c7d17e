// What a head proposes for the rows of its document. Once party, date, currency or terms are corrected, the
// rows that hold the old proposal take the new one; what was typed stays.
#pragma once

#include "norvo/trade/trade.h"

#include <optional>

namespace norvo {

// Of a row that came with a kit: its terms are those of a part of it.
struct KitPart {
    std::string kit;
    rules::Dec count;
    std::size_t place = 0;  // among the articles that it brings

    bool is_of(const KitPart& other) const { return kit == other.kit && count == other.count; }
};

struct Proposal {
    rules::LireEuro price;  // of the row's own unit
    std::string discount;
    rules::LireEuro cost;
    std::string agreement;
    std::string vat_code, account, agent;

    bool has_terms_of(const Proposal& other) const
    {
        return price == other.price && discount == other.discount;
    }
};

// As if each article were typed afresh under that head, from the articles' cards as they are now. `parts` has
// a place for each row; its kit is blank where none brought the row. None for descriptions, and for articles
// that aren't on file.
using Proposals = std::vector<std::optional<Proposal>>;
Proposals proposals_of(const Trade& trade, stored::ConstPlace head, const std::vector<KitPart>& parts);

// The rows of a stored card don't say that they came with a kit. Those that have its parts, in their order
// and in one multiple of their quantities, and cost what the head proposes for these, did.
void recognise_kits(const Trade& trade, stored::ConstPlace head, std::vector<KitPart>& parts);

// What the row holds of the old proposal becomes the new one. They answer whether anything changed.
bool follow_terms(TradeRow row, const Proposal& before, const Proposal& now);      // price and discount
bool follow_agreement(TradeRow row, const Proposal& before, const Proposal& now);  // and its cost
bool follow_party(TradeRow row, const Proposal& before, const Proposal& now);      // VAT code, account, agent
void take_terms(TradeRow row, const Proposal& now);                                // whatever it holds

}
