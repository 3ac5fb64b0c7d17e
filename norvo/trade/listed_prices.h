// What an article costs in a price list. Lists that are made of another price follow it: rules/price_lists.h.
#pragma once

#include "kt4/base/error.h"
#include "norvo/session/records.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "rules/price_lists.h"

#include <functional>
#include <map>

namespace norvo {

// The article is as it is stored, without its next price taken, and stays while this is asked.
rules::ListedArticle listed_article(RecordView<DBMG::Stored> article);

// The company's lists, read once for many articles. It stays while they are asked.
struct CompanyLists {
    CompanyLists();
    rules::ListedArticle of(RecordView<DBMG::Stored> article) const;

    std::map<std::int32_t, Record<DBLI::Stored>> by_number;
};

// After the write of a list's card, in its transaction. The database works out what the new rule gives.
Result follow_new_rule(const Record<DBLI::Stored>& before, const std::function<void()>& price_done);

// Somebody has typed it. It may be what the record has from before the article's next price came.
void take_typed_price(RecordRef<DBLP::Stored> listed, const rules::LireEuro& price);

// In the list's currency. Blank: the list says nothing of the article.
rules::LireEuro listed_price(
    RecordView<DBLP::Stored> listed, RecordView<DBMG::Stored> article, DayNumber day);

}
