// Cards that a person takes out, changes in a spreadsheet and takes in again.
#pragma once

#include "seeds.h"
#include "sheets.h"
#include "typist.h"

namespace norvo {

class SheetTypist : public Typist {
protected:
    using Typist::Typist;

    enum class Comes { once, twice };  // the second time it changes nothing
    void in_sheet(Code cards, const std::function<void(Sheets&)>& edit, Comes comes = Comes::twice)
    {
        const auto said
            = through_sheet(archive(cards), scratch / "foglio.txt", edit, comes == Comes::once ? 1 : 2, desk);
        EXPECT_NE(said.front().find("Errori: 0"), std::string::npos) << told << story << said.front();
        if (comes == Comes::twice) {
            EXPECT_NE(said.back().find("importate: 0, Errori: 0"), std::string::npos)
                << "the same sheet again: " << told << story << said.back();
        }
    }
    void in_row(Code cards, std::int32_t card, int row, const Field& field, const std::string& text)
    {
        in_sheet(cards, [&](Sheets& sheets) {
            sheets.cell(sheets.find(card) + static_cast<std::size_t>(row), field) = text;
        });
    }

    std::string told;
};

}
