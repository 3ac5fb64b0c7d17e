// What the rows of movements, documents and orders can be grouped by.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/record.h"
#include "rules/group_figures.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>

namespace norvo {

// A row as every statistic sees it.
struct CountedRow {
    DayNumber date = 0;
    std::string document = {};  // in words
    std::string party = {};
    std::string destination = {};
    std::string article = {};
    std::string agent = {};
    std::string agreement = {};
    // Where neither head nor row keeps these, the party's or the article's card has them.
    std::optional<std::string> zone = {};
    std::optional<std::string> category = {};
    std::optional<std::string> typology = {};
    rules::GroupFigures figures = {};
    std::function<rules::LireEuro()> cost = {};  // asked for once the row is in a group
};

// What the cards of the rows' articles and parties say. Each is read once, for a year has many rows of few.
class RowCards {
public:
    struct OfArticle {
        std::string category, typology, producer, unit;
    };
    struct OfParty {
        std::string zone, group;
    };
    const OfArticle& article(const std::string& code);
    const OfParty& party(const std::string& code);

private:
    std::unordered_map<std::string, OfArticle> articles;
    std::unordered_map<std::string, OfParty> parties;
};

struct StatInfo {
    std::string_view name;
    std::size_t key_length;
    std::string (*code_in)(const CountedRow& row, RowCards& cards);
    // The name of the key's card, or that there is none. The card's fields go into the band, for a firm's own
    // layout.
    std::string (*describe)(std::string_view key, const Kt2Image& band);

    std::string cut(const std::string& code) const;  // to the length of a key
    std::string key_of(const CountedRow& row, RowCards& cards) const { return cut(code_in(row, cards)); }
};

namespace grouping {
extern const StatInfo article, category, category_group, typology, producer;
extern const StatInfo party, customer, supplier, destination, party_group, zone;
extern const StatInfo agent, agreement;
}

// Those of one statistic, as its panel offers them.
using Groupings = std::span<const StatInfo* const>;

}
