// The codes by which cards name others. Whoever deletes a card doesn't see those that somebody has typed and
// not saved yet; what is saved keeps all that it names.
#pragma once

#include "kt4/base/field.h"

#include <map>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

class Card;
class CardForms;
class CardLogic;

struct NamedCode {
    Field field;       // of the record; without an id where nobody has described it
    Code archive = 0;  // that knows such codes, the first of several
    std::string code;  // UTF-8
    int row = 0;       // of the card, from 1; 0: its head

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
    // The first that names no card. Each code is looked up once; one that can't be read isn't missing.
    std::optional<NamedCode> missing(Code archive, std::span<const std::byte> record);

private:
    struct Place {
        Field field;
        std::vector<Code> archives;  // one of them is enough
    };
    const std::vector<Place>& places_in(Code archive);
    bool is_there(Code archive, std::span<const std::byte> code);

    const Numbers numbers;
    std::map<Code, std::vector<Place>> places;
    std::set<std::pair<Code, std::vector<std::byte>>> known;
};

// The first code that the card has come to name since it was read, and that names nothing any more.
std::optional<NamedCode> deleted_code(Code archive, Card& card, Card& as_read);
// Refuses it at its field, or in words where no form shows it.
std::int32_t refuse_deleted_code(CardLogic& logic, const CardForms& forms, NamedCode gone);
std::int32_t refuse_in_words(const CardLogic& logic, const NamedCode& gone);

}
