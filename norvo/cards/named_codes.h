// The codes by which cards name others. Whoever deletes a card, or marks it as deleted, doesn't see those
// that somebody has typed and not saved yet; what is saved keeps all that it names.
#pragma once

#include "kt4/base/field.h"

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

class Card;
class CardForms;
class CardLogic;
class Rows;

struct NamedCode {
    Field field;             // of the record; without an id where nobody has described it
    Code archive = 0;        // that knows such codes, the first of several
    std::string code;        // UTF-8
    int row = 0;             // of the card, from 1; 0: its head
    bool is_marked = false;  // its card is still there, marked as deleted

    std::int32_t refusal() const;
};

class NamedCodes {
public:
    // A price list is named by its number, and may be deleted while documents name it: what comes from
    // another archive isn't refused for that.
    enum class Numbers { count, pass };
    explicit NamedCodes(Numbers numbers = Numbers::count)
        : numbers(numbers)
    {
    }
    void are_there(Code archive, std::span<const std::byte> record);  // all that this one names
    // The first that names no card, or a marked one where the field `wants` none. Each code is looked up
    // once; one that can't be read isn't missing.
    using Wants = std::function<bool(const Field&)>;
    std::optional<NamedCode> missing(
        Code archive, std::span<const std::byte> record, const Wants& wants_unmarked = {});

private:
    struct Place {
        Field field;
        std::vector<Code> archives;  // one of them is enough
    };
    const std::vector<Place>& places_in(Code archive);
    enum class Fate { there, marked, gone };
    Fate fate_of(Code archive, std::span<const std::byte> code);

    const Numbers numbers;
    std::map<Code, std::vector<Place>> places;
    std::map<std::pair<Code, std::vector<std::byte>>, Fate> known;
};

// The first code that the card has come to name since it was read, and that names nothing any more; or, where
// a person has typed it into the field of that row, a card that has been marked since.
using WasTyped = std::function<bool(const Field&, int row)>;
std::optional<NamedCode> deleted_code(Code archive, Card& card, Card& as_read, const WasTyped& was_typed);
int shown_row(const Rows& rows, int stored);  // gaps aren't stored
// Refuses it at its field, or in words where no form shows it.
std::int32_t refuse_deleted_code(CardLogic& logic, const CardForms& forms, NamedCode gone);
std::int32_t refuse_in_words(const CardLogic& logic, const NamedCode& gone);

}
