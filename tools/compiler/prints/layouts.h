// The page layouts: those of data/layouts, and one for each table that has none there.
#pragma once

#include "kt4/printing/layout.h"
#include "tools/compiler/dictionary.h"

namespace compiler {

class Layouts {
public:
    // Answers the refusals.
    std::vector<std::string> read(
        const std::string& sources, std::span<const Archive> archives, const Dictionary& dictionary);
    void store(StoreWriter& store) const;
    void write_headers(const std::string& folder) const;

private:
    struct Built {
        Code id = 0;
        printing::PageLayout layout;
        std::string header;  // none of a table's
    };
    std::vector<Built> built;
    std::map<int, std::vector<std::byte>> printers;
};

}
