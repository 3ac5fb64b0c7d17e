// What a person has typed into a new card, in this order: when he gives it another type, it is typed again.
#pragma once

#include "norvo/cards/open_card.h"

#include <vector>

namespace norvo {

class TypedFields {
public:
    void note(Code field, ConstBytes value);  // before its rules see it; without bytes: into a table
    void clear() { all.clear(); }
    bool empty() const { return all.empty(); }
    // Takes what stands on the card: a refused value may have been taken back. The one refused now stays.
    void follow(OpenCard& card, Code refused);

    bool fit(const CardType& type, WMRecord* window) const;  // all have their field there
    // Answers what the card has taken. What it refuses or lacks is left out.
    TypedFields type_again(OpenCard& card) const;

private:
    struct Typed {
        Code field;
        std::vector<std::byte> value;
    };
    std::vector<Typed> all;
};

}
