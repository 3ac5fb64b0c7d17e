// The cells of a sheet that still say what a card had before another one took it along: nobody has typed
// them.
#pragma once

#include "norvo/cards/card_record.h"

#include <string>

namespace norvo {

// By which a row of the card is known; none where the cells of an archive aren't noted.
Field row_known_by(Code archive, ConstBytes head);

// They are noted once the card is written, for the sheet may come again, also with more changes. A new export
// is another sheet.
class SheetCells {
public:
    // `as_it_left`: the sum of the card's lines when they were written; see card_lines.h.
    SheetCells(const archinfo& archive, std::int32_t card, std::string as_it_left);

    Result note(Card& came, Card& stored) const;
    void follow(Card& own, Card& came) const;  // they say what the card has by now

private:
    std::size_t header_of(Code of) const;
    std::string mark_of(const Field& field, ConstBytes record, const Field& known_by) const;
    Result note(Code of, ConstBytes came, ConstBytes stored, const Field& known_by) const;
    void follow(Code of, ConstBytes own, std::span<std::byte> came, const Field& known_by) const;

    const archinfo& archive;
    const std::int32_t card;
    const std::string as_it_left;
};

}
