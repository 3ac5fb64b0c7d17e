// Price lists of suppliers, as they send them: the prices are what we pay, and the codes aren't ours.
#pragma once

#include "norvo/upkeep/text_fields.h"

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

enum class ListedPrices { ours, of_supplier, unclear };

// Of a list of articles. Ours has our codes: a supplier's has none, or his own, and its barcodes are those of
// articles that we know by others. `each_article` shows the records that its lines make.
using ShownArticles = std::function<void(const std::function<void(std::span<const std::byte>)>& visit)>;
ListedPrices whose_prices(
    const TextFields& fields, std::string_view titles, char separator, const ShownArticles& each_article);

// The columns of such a list become what they mean there, and its titles say so.
void take_as_suppliers(TextFields& fields, std::string& titles, char separator);

}
