// Whether a spreadsheet has rewritten the texts in a column of a person's file, or he has changed one of
// them.
#pragma once

#include "norvo/cards/rewritten_cells.h"
#include "norvo/exchange/cards/card_reader.h"
#include "norvo/exchange/cards/sheet_memory.h"

#include <optional>
#include <set>
#include <string_view>

namespace norvo {

class RewrittenSheet {
public:
    // `exported`: the columns of the lines that the memory has.
    RewrittenSheet(const archinfo& archive, const FileSpec& file, const CardReader& reader,
        const IEMType& exported, SheetMemory& memory);

    // Of a cell that is_rewritten() from this text. Figures and days are what they were however they stand
    // there.
    ChangedBy changed_by(Code column, std::string_view left);

private:
    void learn();

    const FileSpec& file;
    const CardReader& reader;
    const IEMType& exported;
    SheetMemory& memory;
    const Field number;    // of a card
    std::set<Code> texts;  // the columns that hold them
    std::optional<RewrittenColumns> columns;
};

}
