// The codes of a list that has come back: a spreadsheet may have written some of them alike, as 123 for 0123.
#pragma once

#include "norvo/cards/lost_digits.h"
#include "norvo/upkeep/kept_lines.h"
#include "norvo/upkeep/list_file.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

class AlikeCodes {
public:
    // `left`: the list that it was begun as.
    AlikeCodes(const KeptLines& kept, const KnownList& left, const ListFile& list);

    void learn();  // from all of the file
    // The card of a line whose code a spreadsheet has rewritten: that which left with the same cells or,
    // where somebody has changed one, that with the same name which no other line means. None: the code is
    // its own.
    KnownCard find(std::span<const std::byte> line, std::span<const Field> given);
    bool is_as_it_left(
        std::span<const std::byte> line, std::span<const Field> given, std::string_view left) const;

private:
    struct Coded {
        std::string code;
        std::string_view left;
        bool stands = false;    // in the list, as no spreadsheet writes it
        bool is_taken = false;  // by a line that says the same
    };
    std::vector<Coded*> written_as(const std::string& text);

    const KeptLines& kept;
    const KnownList& left;
    const ListFile& list;
    const std::vector<Field> told;
    std::map<std::string, std::vector<Coded>> alike;  // of which a spreadsheet changes some
};

}
