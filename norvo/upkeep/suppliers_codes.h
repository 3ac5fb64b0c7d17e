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
#include <vector>

namespace norvo {

class SuppliersCodes {
public:
    // Who has this code on an article of ours.
    std::vector<std::string> suppliers_with(const std::string& code);
    // The only article that this supplier calls as the line does, whose code gets back the zeros that a
    // spreadsheet took off. Blank: each article's usual one. `last` is the newest record that may be meant.
    KnownCard find(RecordRef<DBMG::Stored> line, const std::string& supplier, std::int32_t last);

private:
    struct Holder {
        std::string supplier;
        std::string article;
        std::int32_t id = 0;
        bool is_usual = false;  // who supplies it now
    };
    using Holders = std::multimap<std::string, Holder>;

    const Holders& all();
    std::string with_zeros(const std::string& code, const std::function<bool(const Holder&)>& may_be);

    std::optional<Holders> holders;
};

}
