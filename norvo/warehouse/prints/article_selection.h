// The articles that a print of the warehouse takes, and their order. What is left empty tests nothing.
#pragma once

#include "norvo/cards/conditions.h"
#include "norvo/prints/range_scan.h"
#include "norvo/prints/selection.h"
#include "records/DBMG.h"

namespace norvo {

// As the panels offer them.
enum class ArticleOrder {
    code = 1,
    description,
    category,
    category_and_description,
    alternative_code,
    barcode
};

struct ArticleSelection {
    ArticleOrder order = ArticleOrder::code;
    Range<std::string> codes = {};  // in the last two orders, of the field that is walked
    std::string category = {};      // two characters mean their whole group
    Range<std::string> categories = {};
    std::string supplier = {};  // the current one
    std::string typology = {};
    Conditions conditions {};

    // No more of the archive than the order allows to leave out: ask `takes` for each.
    KeyRange<DBMG::Stored> range() const;
    Scan<DBMG::Stored> articles() const;
    bool takes(RecordView<DBMG::Stored> article) const;    // never one that isn't kept in stock
    bool matches(RecordView<DBMG::Stored> article) const;  // whatever its kind
    bool offers(RecordView<DBMG::Stored> article) const;   // on a label or a price list: no deleted one
    std::string in_words() const;
};

}
