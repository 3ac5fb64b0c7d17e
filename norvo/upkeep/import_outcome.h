// What is said of an import: before it, and at its end.
#pragma once

#include "norvo/exchange/cards/card_text.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/replaced_cards.h"

#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

namespace norvo {

std::string work_in_words(const TextImport& wish);
// "A, B…": there are more.
std::string first_of(std::span<const std::string> names, std::size_t told, std::string_view between = ", ");
// Without these columns of the file, which no field is called.
bool goes_on_without(std::vector<std::string> columns);
// Of cards that have a price, where the list has an empty cell.
bool wants_prices_off(const std::vector<std::string>& names);
// Cards that were corrected here since the list said what it says again: by mistake, or rightly.
bool wants_listed_back(const std::vector<std::string>& names);
// Cards that were deleted here since they had left: by mistake, or for good.
bool wants_deleted_back(const std::vector<std::string>& names);
// Cards that the list wants deleted, and that were changed here since they had left.
bool wants_changed_deleted(const std::vector<std::string>& names);

// That refused lines name, by the titles of their columns.
using MissingCards = std::map<std::string, std::set<std::string>>;

// How many new articles have each beginning of a name that was longer than its field.
using LongNames = std::map<std::string, int>;

struct Ending {
    Code archive = 0;
    TextImport::Does does = TextImport::Does::store;
    bool only_checked = false;
    bool was_stopped = false;
    int last_line = 0;  // that was read; 0: cards are known when they come again
    bool is_cut = false;
    FileSpec file = {};
    ImportedBy by = ImportedBy::person;
    std::size_t opened_articles = 0;   // that have their first stock now
    std::size_t counted_articles = 0;  // whose stock isn't corrected yet
    int paid_items = 0;                // that stayed out, since nothing is left to pay
    int restored = 0;                  // that were marked as deleted
    std::string left_behind = {};      // kits and lists that sell at prices which have changed since
    MissingCards missing = {};
    LongNames long_names = {};
    ReplacedCards replaced = {};
};
void tell_outcome(const CardText::Outcome& cards, const Ending& ending);

}
