// Which of our articles a list means, whatever it calls them: by our codes, whose zeros and blanks may be
// others there, by their barcodes, or as their suppliers do. Lists of articles, of prices and of stock all
// ask here.
#pragma once

#include "database/records.h"
#include "norvo/cards/lost_digits.h"
#include "records/DBMG.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// An ISBN as it is printed has no room in a card. A shorter code is one of its own, unless an article has it
// so.
std::string without_hyphens(std::string_view code);
std::string with_typed_blanks(std::string code);  // of an article, in the program's characters

// Who sends the list. Blank: each article's usual one, or whom its lines name.
struct ListingSupplier {
    std::string code;
    std::optional<std::string> currency;  // of his prices; none: as on the card of whoever a line means
    bool has_new = false;                 // articles that we don't have, and
    bool adds_new = false;                // whether they come in
    bool has_our_codes = false;           // he calls most articles as we do
};

// A list of articles, as far as it tells whom its lines may mean.
struct ArticleList {
    const ListingSupplier* sender = nullptr;  // null: it is ours
    bool has_left_from_here = false;          // with the blanks that our codes have
    std::int32_t last = 0;                    // the newest record that was there before it
};

struct CalledArticle : KnownCard {
    std::int32_t doubt = 0;  // why a person has to say whether it is this one, where it isn't sure
};

class CalledArticles {
public:
    // Whom a line of this list means by other than the whole code of an article. None: by that, or it is a
    // new one. A supplier's own code becomes what the card has: a spreadsheet may have taken its zeros off.
    CalledArticle find(RecordRef<DBMG::Stored> line, const ArticleList& list);
    // The code of the article that the line's own code means; blank: none.
    std::string our_code(RecordView<DBMG::Stored> line);

    // Of a list that only names its articles: what stands there, unless suppliers alone call an article so.
    std::string code_of(std::string_view named);
    std::string code_by_suppliers(std::string_view his);            // the only article that has this code
    std::vector<std::string> suppliers_with(std::string_view his);  // on an article of ours

private:
    struct Holder {
        std::string his;  // the code, as it stands there
        std::string supplier;
        std::string article;
        std::int32_t id = 0;
        bool is_usual = false;  // who supplies it now
    };
    struct Coded {
        std::string code;
        std::int32_t id = 0;
    };
    // No key has these: the first question reads all articles.
    struct Names {
        std::multimap<std::string, Holder> by_suppliers;
        std::multimap<std::string, Coded> by_spaced;  // codes with blanks, by what is left without them
        bool are_all = false;  // else the next question reads them again, and whoever watches hears of it
    };

    const Names& all();
    std::vector<Holder> holders_of(std::string_view his);
    std::string with_zeros(const std::string& his, const std::function<bool(const Holder&)>& may_be);
    CalledArticle find_but_for_blanks(RecordView<DBMG::Stored> line, std::int32_t last);
    KnownCard find_by_supplier(RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last);
    KnownCard find_called_as_here(RecordView<DBMG::Stored> line, const ArticleList& list);

    std::optional<Names> names;
};

}
