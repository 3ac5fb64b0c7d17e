// What a head proposes for the rows of its document. Once party, date, currency or terms are corrected, the
// rows that hold the old proposal take the new one; what was typed stays.
#pragma once

#include "norvo/trade/trade.h"

#include <map>
#include <optional>

namespace norvo {

// Of a row that came with a kit: its terms are those of a part of it.
struct KitPart {
    std::string kit;
    rules::Dec count;
    std::size_t place = 0;  // among the articles that it brings

    bool is_of(const KitPart& other) const { return kit == other.kit && count == other.count; }
};

// Sets of `row_term`
inline constexpr std::uint32_t terms_of_price = row_term::price | row_term::discount;
inline constexpr std::uint32_t terms_of_party = row_term::vat_code | row_term::account | row_term::agent;
inline constexpr std::uint32_t all_terms = terms_of_price | row_term::cost | terms_of_party;

struct Proposal {
    rules::LireEuro price;  // of the row's own unit
    std::string discount;
    rules::LireEuro cost;
    std::string agreement;
    std::string vat_code, account, agent;
    std::uint32_t proposes = all_terms;  // of those; what has no article has a VAT code and an agent alone
    // The head's list has the price in a currency without a rate: the row keeps its terms until there is one.
    bool awaits_rate = false;

    // Price and discount
    bool has_terms_of(const Proposal& other) const
    {
        return price == other.price && discount == other.discount;
    }
};

// As if each row were typed afresh under that head, from the articles' cards as they are now. `parts` has a
// place for each row; its kit is blank where none brought the row. None for blank rows.
using Proposals = std::vector<std::optional<Proposal>>;
Proposals proposals_of(const Trade& trade, stored::ConstPlace head, const std::vector<KitPart>& parts);

// Whether a head differs from what it was `before` in anything that its proposals depend on.
bool has_other_proposals(const OfHead& roles, stored::ConstPlace head, stored::ConstPlace before);

// Whether the article's price comes from another currency, by a price list, or goes into one.
bool has_converted_price(const Trade& trade, const Article& article);

// The same for one row, in its own unit.
std::optional<Proposal> proposal_of(const Trade& trade, TradeRow row, const KitPart& part = {});

// Stored rows don't say which kit they came with: one whose parts they are, in their order and in one
// multiple of its quantities. Where no card has kept book of them, they must also cost what the head proposes
// for these.
void recognise_kits(const Trade& trade, stored::ConstPlace head, std::vector<KitPart>& parts);

// What a corrected head makes of a row's proposal.
struct Correction {
    // What an older card had proposed stays, unless the head makes a difference; or the row is proposed
    // afresh: without its agreement, say, or in a copy for another party.
    enum class Reach { differences, all };

    const Proposal& before;
    const Proposal& now;
    Reach reach = Reach::differences;
};

// They were proposed, but the cards of today would propose others.
bool has_older_terms(TradeRow row, const Proposal& today);

// Of these terms, what was proposed becomes the new proposal, and what was typed stays; the agreement goes
// with the cost. Answers which have changed.
std::uint32_t follow_proposal(TradeRow row, const Correction& corrected, std::uint32_t terms);
void take_terms(TradeRow row, const Proposal& now);  // price, discount and cost, unless they were typed

// What comes back has the VAT code that it was sold with, and an advance needs rows of its own.
bool keeps_vat_code(TradeHead head, TradeRow row);
// A draft's rows that would be proposed another VAT code now: its party's card may have got an exemption
// since, or lost it. What was typed stays.
std::map<std::size_t, std::string> vat_codes_of_today(Trade& trade);
// Its rows have got these now, by their places. Goods that leave untaxed are sold within the Union where the
// party's card has a country there, though it had none when the head was written.
void follow_vat_codes(Trade& trade, const std::map<std::size_t, std::string>& codes);

// The row has been given another agreement than `former`, or none: it costs what that says, or else what the
// article costs without one.
void agreement_given(Trade& trade, TradeRow row, std::string_view former);

}
