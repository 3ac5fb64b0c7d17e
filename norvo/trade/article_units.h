// The two units that an article is sold in, and the terms of a row that follow its unit.
#pragma once

#include "records/DBMG.h"
#include "rules/row_values.h"

namespace norvo {

rules::Units units_of(RecordView<DBMG::Stored> article);
// As the row was made with them: a conversion that has changed since doesn't change the rows that exist.
rules::Units units_of(
    RecordView<DBMG::Stored> article, std::string_view unit_of_row, const rules::RowUnit& row);
// It is in boxes that hold more or less by now than when the row was made.
bool holds_other_pieces_today(
    RecordView<DBMG::Stored> article, std::string_view unit_of_row, const rules::RowUnit& row);

// Kept with a row of a card: price and discount as they were last given, for which unit and in which
// currency. So a row that goes to boxes or to dollars and comes back has its price to the last digit.
class GivenTerms {
public:
    // How the row is now, after whatever has changed it.
    void note(const std::string& unit, const rules::UnitTerms& terms, const rules::RowUnit& row);
    // Its unit has gone from the article, and without a quantity nothing tells which of the two had that
    // name.
    bool has_lost_unit(const rules::Units& article) const;
    const std::string& unit() const { return given.unit; }
    bool has_price() const { return given.terms.price != rules::LireEuro(); }
    void rename_unit(const std::string& name) { given.unit = now.unit = name; }
    // Another unit has been typed: what the row costs now. The one before may have another name by now, or
    // another conversion.
    const rules::UnitTerms& follow(const std::string& unit, const rules::Units& article);
    // The document's currency has other rates, and the row is converted.
    const rules::UnitTerms& follow(
        const rules::LireEuro& former, const rules::LireEuro& rates, const rules::Units& article);
    // Then, what a quantity holds of a row that is back in the unit it was made in: what it did before. 0:
    // what the article says.
    rules::Dec pieces_of(const rules::RowQuantity& quantity) const;
    // And the other way round: the same goods in the unit that has been typed.
    rules::RowQuantity holding(const rules::Dec& pieces, const rules::Units& article) const;

private:
    bool is_back() const;

    struct Terms {
        std::string unit;
        rules::UnitTerms terms;
        bool operator==(const Terms&) const = default;
    };
    Terms given;
    rules::RowUnit made_with;               // what the row held then
    rules::LireEuro rates_then, rates_now;  // the same until the row is converted
    Terms now;
};

}
