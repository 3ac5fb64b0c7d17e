/*
 * Puts the limits of a print into one line of Italian words, its parts joined by " · ". The
 * overloads for periods, codes, numbers and conditions word their limit and pass it to the first
 * add, the only one that touches the text. Each returns the object, so calls can be chained.
 */
#include "norvo/accounting/prints/ledger_selection.h"

#include "rules/settings.h"

namespace norvo {

std::string ledger_date(DayNumber day)
{
    return date_text(day, date_form::separators | date_form::full_year);
}

LedgerSelection& LedgerSelection::add(std::string_view words, bool holds)
{
    if (holds)
        text.append(text.empty() ? "" : " · ").append(words);
    return *this;
}

LedgerSelection& LedgerSelection::add(std::string_view subject, const Range<DayNumber>& period)
{
    // With only an end, the words read " fino al 31/03/2026"; with neither limit the text is built
    // but not added.
    const std::string from = period.from ? " dal " + ledger_date(period.from) : " fino";
    const std::string to = period.to ? " al " + ledger_date(period.to) : "";
    return add(std::string(subject) + from + to, !period.is_open());
}

LedgerSelection& LedgerSelection::add(std::string_view subject, const Range<std::string>& codes)
{
    // Equal limits name one code, and two empty ones add nothing.
    if (codes.from == codes.to)
        return add(std::string(subject) + ' ' + codes.from, !codes.is_open());
    const std::string from = codes.from.empty() ? " fino" : " da " + codes.from;
    return add(std::string(subject) + from + (codes.to.empty() ? "" : " a " + codes.to));
}

LedgerSelection& LedgerSelection::add(std::string_view subject, const Range<std::int32_t>& numbers)
{
    // Zero becomes an empty code, which the overload for codes reads as an open end: 0 to 20 gives
    // " fino a 20".
    const auto written = [](std::int32_t number) { return number ? std::to_string(number) : ""; };
    return add(subject, Range {written(numbers.from), written(numbers.to)});
}

LedgerSelection& LedgerSelection::add(const Conditions& conditions)
{
    return add("Con altre condizioni", conditions.any());
}

LedgerSelection& LedgerSelection::add_year()
{
    const rules::FiscalYear& year = rules::settings().year();
    return add("Esercizio", Range<DayNumber> {year.start, year.end});
}

}
