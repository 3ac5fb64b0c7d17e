// The movements, documents and orders that a statistic takes, by their causals.
#pragma once

#include "rules/stock.h"

#include <functional>
#include <string>
#include <string_view>

namespace norvo {

// A load by where it goes, an unload by where it comes from, a transfer by either. An empty warehouse means
// all, and a causal without a type moves through any.
bool moves_through(
    std::string_view warehouse, const rules::Causal& causal, std::string_view from, std::string_view to);

// As the panels of sales and orders offer them. What has no causal, as a debit note or an order may, is the
// firm's own all the same.
enum class GoodsOfCausal { own = 1, not_of_others, all };
bool has_goods(RecordView<TBCM::Stored> causal, GoodsOfCausal goods);

// The names of those chosen.
std::string types_in_words(const std::function<bool(rules::MovementType)>& is_chosen);

}
