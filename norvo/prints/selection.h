// What a print was asked for, in the words of its page head.
//
//     report.set_selection(Selection().add("Movimenti", wanted.period).add("Magazzino", wanted.warehouses));
#pragma once

#include "norvo/prints/options.h"

#include <initializer_list>

namespace norvo {

// What sets no limit says nothing.
class Selection {
public:
    Selection& add(std::string_view words, bool holds = true);
    Selection& add(std::string_view subject, const Range<DayNumber>& period);
    Selection& add(std::string_view subject, const Range<std::string>& codes);
    Selection& add(std::string_view subject, const Range<std::int32_t>& numbers);
    Selection& add(const Conditions& conditions);
    Selection& add_year();  // that the session works on

    operator std::string_view() const { return text; }

private:
    std::string text;
};

Range<DayNumber> fiscal_year();  // that the session works on

// ---- The same by itself, for heads that say more

std::string day_in_words(DayNumber day);  // 31/03/2026; none is empty
std::string period_in_words(const Range<DayNumber>& period);
// "Articoli da A a B"; nothing for an open range.
std::string range_in_words(std::string_view what, const Range<std::string>& range);
// Empty ones are left out.
std::string joined_words(std::initializer_list<std::string> parts, std::string_view between = " · ");

}
