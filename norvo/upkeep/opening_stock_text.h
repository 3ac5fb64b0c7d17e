// What lies on a firm's shelves as it begins, from the list that its old program gives: an article a line,
// or a lot of it, with its quantity and its unit value. It becomes a movement of the year's first day, typed
// into the card as a person would.
#pragma once

#include "norvo/cards/card_import.h"
#include "norvo/trade/lots.h"
#include "norvo/upkeep/replaced_cards.h"
#include "records/DBMG.h"
#include "records/DBRM.h"

#include <array>
#include <functional>
#include <list>
#include <map>
#include <set>

namespace norvo {

const archinfo& opening_stock();                   // what such a line has
bool is_opening_stock(std::string_view names);     // a first line that names the article and the quantity
bool has_values_of_stock(std::string_view names);  // which a count has no use for

// Where a line's goods are; blank: it doesn't say. What a customer has lies in a deposit for that, and is
// refused in one of our shelves.
std::int32_t find_listed_deposit(RecordView<DBRM::Stored> typed, std::string& found);
bool names_deposit(RecordView<DBRM::Stored> typed);
std::string find_listed_holder(RecordView<DBRM::Stored> typed);  // a customer or a workshop, or blank
// As a line names it, without a quantity; without a name where the company or the article keeps none.
LotEntry find_listed_lot(RecordView<DBMG::Stored> article, RecordView<DBRM::Stored> typed);
bool names_lot(RecordView<DBRM::Stored> typed);
// The article of a line, as it was typed; refused unless it has a stock.
Result find_stocked_article(std::string_view typed, Filed<DBMG::Stored>& article);

bool is_opened_so(ConstBytes line);  // the stock of its article still says what the line does
// What such a line has brought, where a corrected one has brought the same goods for another article. See
// replaced_card().
std::optional<ReplacedCard> replaced_stock(ConstBytes line, const std::string& name);

// As the list has it, and with the decimals that a piece's cost has in the closing stock.
struct StockWorth {
    rules::LireEuro listed;
    rules::LireEuro kept;
};

class OpeningStock {
public:
    // Takes a line into the movement of its deposit: 0, or why it is refused; `cards` hears the warnings.
    // What is `given` but blank is proposed by the card.
    std::int32_t add(CardImport& cards, ConstBytes line, std::span<const Field> given, std::string_view text);
    bool is_worth_nothing() const { return !taken.empty() && without_value == taken.size(); }  // all of it
    StockWorth worth() const;  // before it is stored
    // A movement is stored whole or not at all, and counts as one card. Between two of them somebody may stop
    // it: `goes_on` hears how many are stored, out of how many.
    using GoesOn = std::function<bool(std::size_t done, std::size_t all)>;
    void store(CardImport& cards, Writing pass, const GoesOn& goes_on);
    std::size_t articles() const { return stored.size(); }  // in all that was stored

private:
    struct Movement {
        explicit Movement(const archinfo& movements)
            : card(movements)
        {
        }
        OpenCard card;
        int articles = 0;
        std::string text;
        std::vector<RowWithLots> lots;
    };

    struct Place {
        std::string deposit = {};
        std::string holder = {};  // a customer who tries them, or a workshop
        auto operator<=>(const Place&) const = default;
    };
    std::int32_t begin(const Place& place, Movement*& movement);
    static Result save(Movement& movement, const OpenCard::Passes& passes);

    std::list<Movement> movements;
    std::map<Place, Movement*> open;
    std::multiset<std::array<std::string, 5>> taken;  // deposit, article, lot, unit and holder
    std::size_t without_value = 0;                    // of them
    std::set<std::string> stored;
};

}
