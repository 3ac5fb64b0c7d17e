// Our articles by what their suppliers call them. No key has these codes: the first question reads all
// articles.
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

class SuppliersCodes {
public:
    // Who has this code on an article of ours.
    std::vector<std::string> suppliers_with(std::string_view characters);
    // The only article that has this code, whoever calls it so; blank: none, or several.
    std::string article_called(std::string_view characters);
    // The only article that this supplier calls as the line does. There his code becomes what the card has: a
    // spreadsheet may have taken its zeros off. Blank: each article's usual one. `last` is the newest record
    // that may be meant.
    KnownCard find(RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last);

private:
    struct Holder {
        std::string code;  // as it stands there
        std::string supplier;
        std::string article;
        std::int32_t id = 0;
        bool is_usual = false;  // who supplies it now
    };
    using Holders = std::multimap<std::string, Holder>;

    const Holders& all();
    std::vector<Holder> holders_of(std::string_view characters);
    std::string with_zeros(const std::string& code, const std::function<bool(const Holder&)>& may_be);

    std::optional<Holders> holders;
};

}
