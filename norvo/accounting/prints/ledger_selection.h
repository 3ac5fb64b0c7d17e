// What a print of the ledger was asked for, in the words of its page head.
#pragma once

#include "norvo/prints/options.h"

namespace norvo {

std::string ledger_date(DayNumber day);  // 31/03/2026

// What sets no limit says nothing.
class LedgerSelection {
public:
    LedgerSelection& add(std::string_view words, bool holds = true);
    LedgerSelection& add(std::string_view subject, const Range<DayNumber>& period);
    LedgerSelection& add(std::string_view subject, const Range<std::string>& codes);
    LedgerSelection& add(std::string_view subject, const Range<std::int32_t>& numbers);
    LedgerSelection& add(const Conditions& conditions);
    LedgerSelection& add_year();  // that the session works on

    operator std::string_view() const { return text; }

private:
    std::string text;
};

}
