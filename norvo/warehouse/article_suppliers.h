// The three suppliers of an article. Its card shows the current one; a window shows all, and chooses.
#pragma once

#include "records/DBMG.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace norvo {

class CardLogic;
class Rules;

struct Suppliers {
    std::array<Record<DBMG::Supplier::Stored>, DBMG::supplier.size()> all;
    std::size_t current = 0;
};

// What a supplier's class says. One who was typed by slip takes his discount along.
class DiscountOfClass {
public:
    // Instead of `now`, once that supplier has been typed; nothing: it stays.
    std::optional<std::string> follow(const std::string& now, std::string_view supplier);

private:
    std::string before, given;
};

class ArticleSuppliers {
public:
    explicit ArticleSuppliers(CardLogic& card)
        : card(card)
    {
    }

    void add_rules(Rules& r);
    void write_actualforn(RecordView<DBMG::Stored> article);  // from the record to the card
    void read_actualforn(RecordRef<DBMG::Stored> article);    // and back
    void open_actf();                                         // the window with all of them
    void forget_codes();                                      // those that the suppliers have for it

private:
    void show_current();
    void keep_current();
    bool choose(const std::string& party);  // false: he has no terms of his own

    CardLogic& card;
    Suppliers suppliers;
    DiscountOfClass of_class;
};

}
