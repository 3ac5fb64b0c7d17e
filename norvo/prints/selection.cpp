/*
 * Turns the limits of a print into words for its page head. The overloads of add() bring each kind
 * of limit down to the first one, which joins the texts and drops what doesn't hold. The free
 * functions build the same kind of phrases as plain strings.
 */
#include "norvo/prints/selection.h"

#include "kt4/base/text.h"
#include "rules/settings.h"

namespace norvo {

Selection& Selection::add(std::string_view words, bool holds)
{
    if (holds && !words.empty())
        add_to_list(text, words, " · ");
    return *this;
}

Selection& Selection::add(std::string_view subject, const Range<DayNumber>& period)
{
    // Without a start, "Movimenti" becomes "Movimenti fino al 31/03/2026"; without an end the
    // second half is left out.
    const std::string from = period.from ? " dal " + day_in_words(period.from) : " fino";
    const std::string to = period.to ? " al " + day_in_words(period.to) : "";
    return add(std::string(subject) + from + to, !period.is_open());
}

Selection& Selection::add(std::string_view subject, const Range<std::string>& codes)
{
    // One code is named once: 01 to 01 gives "Magazzino 01". Two empty ends are equal as well, so
    // an open range is dropped here.
    if (codes.from == codes.to)
        return add(std::string(subject) + ' ' + codes.from, !codes.is_open());
    const std::string from = codes.from.empty() ? " fino" : " da " + codes.from;
    return add(std::string(subject) + from + (codes.to.empty() ? "" : " a " + codes.to));
}

Selection& Selection::add(std::string_view subject, const Range<std::int32_t>& numbers)
{
    // 0 means no limit and becomes an empty end, so 0 to 5 reads " fino a 5".
    const auto written = [](std::int32_t number) { return number ? std::to_string(number) : ""; };
    return add(subject, Range {written(numbers.from), written(numbers.to)});
}

Selection& Selection::add(const Conditions& conditions)
{
    return add("Con altre condizioni", conditions.any());
}

Selection& Selection::add_year()
{
    return add("Esercizio", fiscal_year());
}

Range<DayNumber> fiscal_year()
{
    return {rules::settings().year().start, rules::settings().year().end};
}

// ---- By itself

static std::string named(std::string_view what, const std::string& value)
{
    return value.empty() ? "" : std::string(what) + value;
}

std::string range_in_words(std::string_view what, const Range<std::string>& range)
{
    // The outer call drops the subject too when both ends are empty.
    return named(what, named(" da ", range.from) + named(range.from.empty() ? " fino a " : " a ", range.to));
}

std::string day_in_words(DayNumber day)
{
    return date_text(day, date_form::separators | date_form::full_year);
}

std::string period_in_words(const Range<DayNumber>& period)
{
    // Relies on day_in_words() being empty for day 0, which makes named() leave that half out.
    return named("Dal ", day_in_words(period.from))
        + named(period.from == 0 ? "Fino al " : " al ", day_in_words(period.to));
}

std::string joined_words(std::initializer_list<std::string> parts, std::string_view between)
{
    std::string words;
    // The separator depends on what is already written, so empty parts at the start leave none
    // behind.
    for (const std::string& part : parts)
        words += named(words.empty() ? "" : between, part);
    return words;
}

}
