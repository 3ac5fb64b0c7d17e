// What a customer has paid and fetches when he wants, perhaps months later. The causal of his invoice says
// that its goods are still here: his delivery notes take them out of the stock, and a credit note with that
// causal gives back what he won't fetch. What he brings back in exchange is his again. All his invoices of
// this kind count together.
#pragma once

#include "norvo/sales/goods_by_name.h"
#include "rules/evasion.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace norvo {

using StoredHeads = std::vector<Record<DBDF::Stored>>;

bool leaves_goods_here(DocumentHead document);

struct GoodsToFetch {
    PiecesByArticle left;               // below zero where more was fetched than he has paid
    PiecesByArticle brought;            // to him already
    PiecesByArticle taken_in;           // again by notes, for others or to be credited
    StoredHeads invoices;               // that have sold them, the oldest first
    std::vector<PiecesByArticle> sold;  // by each of these

    // Those that the last pieces of these articles are of.
    StoredHeads invoices_of(const std::set<std::string>& articles) const;
    std::set<std::int32_t> open_invoices() const;  // the numbers of those that have goods left
};

// As if some documents weren't there.
GoodsToFetch goods_to_fetch(const std::string& party, const std::set<std::int32_t>& without = {});

// Whether invoices have goods of their own to fetch; a draft has none. What was read of a customer stays
// until it is forgotten.
class InvoicesToFetch {
public:
    bool contain(DocumentHead invoice);
    void forget() { open.clear(); }

private:
    std::map<std::string, std::set<std::int32_t>> open;  // by customer
};

// Documents of orders whose goods are still here, or were fetched since: they have moved nothing. Another
// customer may pay for the one who has ordered. Those of a customer are read once, and those of all of them
// for the first order whose rows say that some invoice owes them.
class DocumentsOwing {
public:
    Result find(rules::OrderReference order, const std::string& party, StoredHeads& documents);

private:
    std::map<std::string, std::map<std::int32_t, StoredHeads>> read;  // by customer, "" for all, and by order
};

// Without these documents of his he could fetch more, or less.
bool tell_what_is_left(const std::string& party, const std::set<std::int32_t>& documents);

}
