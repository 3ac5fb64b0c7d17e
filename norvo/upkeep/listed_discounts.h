// Discounts and net prices that customers have been given, with a line each: "Cliente; Produttore; Sconto",
// or "Cliente; Articolo; Prezzo". They become rows of their discount classes, whose other rows stay.
#pragma once

#include "norvo/upkeep/tabulated_copy.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

bool lists_discounts(std::string_view titles);

// Such a list as cards with rows, as Esporta writes them.
class ListedDiscounts {
public:
    explicit ListedDiscounts(std::string_view titles)
        : titles(titles)
    {
    }
    std::vector<std::string> unknown_columns() const;  // which would stay out
    Result read(const FileSpec& file);                 // of the cards only their titles are written by then
    Result write() const;                              // with what the classes have now
    const FileSpec& path() const { return copy.path; }

private:
    const std::string titles;
    TabulatedCopy copy;
    std::string lines;
};

}
