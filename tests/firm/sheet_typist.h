// Cards that a person takes out, changes in a spreadsheet and takes in again.
#pragma once

#include "seeds.h"
#include "sheets.h"
#include "typist.h"

namespace norvo {

// Exports an archive's cards, lets a test edit them as a sheet, and expects the first import to
// report no errors and the second to import nothing.
class SheetTypist : public Typist {
protected:
    explicit SheetTypist(unsigned seed)
        : Typist(seed)
        , spreadsheet(seed)
    {
    }

    void in_sheet(Code cards, const std::function<void(Sheets&)>& edit)
    {
        // Edited and saved once, then imported 2 times: front() is what the first import said,
        // back() the second.
        const auto said = through_sheet(archive(cards), scratch / "foglio.txt", edit, 2, desk, spreadsheet);
        EXPECT_NE(said.front().find("Errori: 0"), std::string::npos)
            << told << story << said.front() << refusals_beside(scratch / "foglio.txt");
        EXPECT_NE(said.back().find("importate: 0, Errori: 0"), std::string::npos)
            << "the same sheet again: " << told << story << said.back();
    }

    std::string told;

private:
    // Passed on by reference, so a later sheet continues the draws of the one before.
    std::mt19937 spreadsheet;
};

}
