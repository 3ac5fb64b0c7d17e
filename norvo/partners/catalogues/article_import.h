// The lines of a supplier's file become articles, each whole or named with its reason. A format says which
// article a line is about and what it changes there; all else is here.
//
//     import.take({DBMG::by_code, DBMG::MGCD, code}, Unknown::is_created,
//         [&](ArticleLine& line) { return line.card.set(DBMG::MGDE, name), 0; });
//
// A trial writes each line as the import would, and takes it back at once. It remembers what every line has
// made for those that follow, so that both say the same of each.
#pragma once

#include "norvo/cards/card_import.h"
#include "norvo/partners/catalogues/new_cards.h"
#include "norvo/prints/import_report.h"
#include "norvo/warehouse/former_prices.h"
#include "records/DBMI.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace norvo {

// The card that a line is about.
template <class Of> struct Sought {
    TypedKey<Of, std::string> key;
    TypedField<Of, std::string> field;  // that this key is made of
    std::string code;                   // empty: it will be a new card
};

template <class Of> struct CardLine {
    Record<Of>& card;
    Record<Of> before;  // the same as it was; of a new card what that begins as
    const bool is_new;
    int trend = 0;  // what the report shows: above 0 it rose, below 0 it fell
};
using ArticleLine = CardLine<DBMG::Stored>;
using UnwantedLine = CardLine<DBMI::Stored>;

// Such a line creates its card, is named, or says nothing to us.
enum class Unknown { is_created, is_named, is_passed_over };

class ArticleImport {
public:
    template <class Of> using Fill = std::function<Result(CardLine<Of>&)>;

    explicit ArticleImport(Writing pass);

    void read_from(const std::string& name, const std::string& folder);  // the report names it
    void tell_stock() { report.is_of_stock = true; }                     // in place of prices
    void at_line(int number) { line = number; }                          // the report names it
    // Answers the article's code; none where the line wasn't taken.
    std::string take(const Sought<DBMG::Stored>& sought, Unknown unknown, const Fill<DBMG::Stored>& fill);
    void take(const Sought<DBMI::Stored>& sought, const Fill<DBMI::Stored>& fill);  // an unwanted article
    void remove(const Sought<DBMG::Stored>& sought);
    void refuse(const std::string& code, std::int32_t reason);
    void note(std::string reason);  // something that is about no line
    // In a sentence, what keeps the whole file from being read.
    void explain(std::string what) { obstacle = std::move(what); }
    const std::string& explained() const { return obstacle; }
    // After each line, as of CardImport; false when the import is to end.
    bool go_on(const std::function<bool()>& serve) { return cards.go_on(serve); }
    // Stores the last ones. Answers what ended the import early.
    Result end();

    const ImportReport& outcome() const { return report; }
    // After its end: the kits and lists that go on selling at prices which it has changed.
    const std::string& left_behind() const { return left; }
    int last_line() const { return line; }  // 0 while there was none
    int seen() const { return lines; }      // of them about articles

    NewCards made;

private:
    // What a trial knows of a card; none: a line has deleted it.
    using Remembered = std::map<std::string, std::optional<std::vector<std::byte>>>;

    template <class Of>
    std::string take_card(const Sought<Of>& sought, Unknown unknown, const Fill<Of>& fill,
        const Record<Of>& model, Remembered& earlier);
    void tell(ImportOutcome outcome, ImportReport::Line said, std::int32_t reason);

    const Writing pass;
    CardImport cards;
    ImportReport report;
    const Record<DBMG::Stored> model;
    const Record<DBMI::Stored> unwanted_model;
    Remembered articles;
    Remembered unwanted;
    FormerPrices former_prices;
    std::string left;
    std::string obstacle;
    int line = 0;
    int lines = 0;
};

}
