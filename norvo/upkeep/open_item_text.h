// Open items as the lists of other programs have them: a line each, with a total or what is left of it, and
// with the day on which it falls due.
#pragma once

#include "norvo/upkeep/list_line.h"
#include "records/DBPA.h"

namespace norvo {

// Of documents that have a line for each instalment: the first one alone would be half of what is owed.
class ItemsInParts {
public:
    // Makes of a document's last line and its text all of it. False: others are to come, or it is refused.
    bool complete(const ListFile::Document& of, ListLine& line, std::string& text, CardImport& cards);
    void refuse_begun(CardImport& cards);  // of each a line was refused, or not read

private:
    struct Part {
        ListCells cells;
        std::vector<std::byte> record;
    };
    struct Document {
        std::vector<Part> parts;
        std::string text;
        CardImport::Warnings warnings;
    };
    static bool are_of_rates(std::span<const Part> parts);
    static bool has_balance_of_all(std::span<const Part> parts);
    static std::int32_t join(std::span<const Part> parts, ListLine& joined);

    std::map<int, Document> begun;  // by their first lines
};

// That which is here for the same document; empty: there is none.
std::vector<std::byte> known_item(RecordView<DBPA::Stored> item);

// A credit note lowers what is owed, whichever sign its list gives it.
void lower_amounts(RecordRef<DBPA::Stored> item);

// Works out what the card needs from what the line has. `given` are the fields that it had, and become those
// that the card takes. Answers why the item is refused, or a warning, or 0.
std::int32_t complete_open_item(RecordRef<DBPA::Stored> item, std::vector<Field>& given);

}
