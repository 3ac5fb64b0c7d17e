// What a person may have typed into the lines of a card, and doesn't fit into their fields. What another
// installation sends has their length.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/cards/card_import.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

// A spreadsheet has made 123 of the article 00123: to all codes of other cards in the record. Those that the
// other installation has given are whole.
void give_back_zeros(Code archive, std::span<std::byte> record);
// To what a document, quote or order says of its party: that is on his card. What stands in our own
// card, if there is one, stays.
void give_back_zeros_of_party(Code archive, std::span<std::byte> head, std::span<const std::byte> own);

// Why a cell with this text can't be read, which says how it is to be written.
std::int32_t refusal_of_value(std::string_view text, std::uint16_t type, std::size_t length);

// "#N/D" and the like, which a spreadsheet shows where a formula has found nothing.
bool is_formula_error(std::string_view text);

struct TypedText {
    void refuse(std::int32_t reason, Code field = 0, const std::string& about = {});
    // A code that is cut would be that of another card, and the card is refused. `image` is the record that
    // the text goes into.
    void look_at(Code archive, const IEMColumn& column, std::string_view text, const Kt2Image& image);
    // Of the card that is taken next.
    void warn(CardImport& cards) const;

    std::int32_t refused = 0;
    Code refused_field = 0;
    std::string about_refusal = {};
    std::vector<Code> cut = {};  // fields whose texts were longer
};

}
