// Price lists of suppliers, as they send them: the prices are what we pay, and the codes aren't ours.
#pragma once

#include "norvo/upkeep/called_articles.h"
#include "norvo/upkeep/text_fields.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

enum class ListedPrices { ours, of_supplier, unclear, left };  // left: the person goes back

// Of a list of articles. Ours has our codes: a supplier's has none, or his own, and its barcodes are those of
// articles that we know by others, or its codes are what suppliers have of them. Columns that may be his are
// `unclear`, also where most articles are new and we have used others, or the file has a supplier's name, and
// where known ones have a discount that we don't give, or in such a file prices far from ours.
// `each_article` shows the records that its lines make. `supplier` becomes whom the file's
// name tells, or else who has most of the codes.
using ShownArticles = std::function<void(const std::function<void(std::span<const std::byte>)>& visit)>;
ListedPrices whose_prices(const TextFields& fields, std::string_view titles, char separator,
    const FileSpec& file, const ShownArticles& each_article, CalledArticles& articles,
    ListingSupplier& supplier);

// The person says whose they are, and who the supplier is where no column names him: `supplier` is proposed.
// Of a list of new articles that might be anybody's nothing is.
ListedPrices ask_whose_prices(ListedPrices seem, const TextFields& fields, ListingSupplier& supplier);

// In a list of ours what a shop's customers pay is the price, unless it has another one.
void take_as_ours(TextFields& fields);
// The columns of a supplier's list become what they mean there, and its titles say so.
void take_as_suppliers(TextFields& fields, std::string& titles, char separator);

}
