// What the columns of a text file are called, and which field somebody means who has typed a title there.
#pragma once

#include "kt4/base/code.h"

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

inline constexpr std::string_view before_title = " \\ ";

class ColumnNames {
public:
    struct Column {
        Code field = 0;
        std::string title;  // in UTF-8, as all names
    };
    explicit ColumnNames(std::vector<Column> columns);

    // "DFDT \ Data", "Scadenza 2": no two are the same. Ids that were made of a word say nothing to anybody:
    // there the title stands alone.
    std::string in_file(std::size_t place) const;
    // By its id, or as people call it, whatever a spreadsheet has made of that.
    std::optional<std::size_t> find(std::string_view name) const;
    // The columns of a file. Of two names that mean the same one an id goes before a title, and that before
    // what other programs call it so; else the first counts.
    std::vector<std::optional<std::size_t>> find_all(std::span<const std::string> names) const;
    // A name that none has, for the person who has typed it: with those that he may mean.
    std::string unknown(std::string_view name) const;

private:
    std::vector<Column> columns;
    std::map<std::string, std::vector<std::size_t>, std::less<>> by_title;  // as plain_title() has them
    std::map<std::string, std::size_t, std::less<>> by_id;
};

// Capitals without accents and line breaks: old programs write LOCALITA' for Località.
std::string plain_title(std::string_view name);

}
