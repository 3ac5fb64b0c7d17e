/*
 * Compares days with the fiscal year of the session's settings. For a card, ask_about_year puts a
 * question that the person can agree to; the refusing functions answer a code instead, with 0 for
 * no objection. The first open day, read from the company's status, parts the days of a year that
 * is still open from those of a closed one.
 */
#include "norvo/trade/year_question.h"

#include "common/corrections.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/year-books.h"
#include "database/client.h"
#include "database/company_settings.h"
#include "norvo/cards/first_question.h"
#include "norvo/prints/panel.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "rules/due_dates.h"

namespace norvo {

static std::string way_to_the_other(DayNumber date)
{
    // The two are equal where the day lies on the side of the other year: later while working on
    // the previous year, or earlier while working on the current one. A day before the previous
    // year gets no hint.
    const bool is_later = date > rules::settings().year().end;
    if (is_later == zrt_udp.previous_year && company_status()[SYST::previous_year_open])
        return MGetString(text_id::YRgo);
    return is_later ? MGetString(text_id::YRop) : std::string();
}

std::int32_t ask_about_year(CardLogic& card, std::string_view what, FieldId date, DayNumber date_as_read)
{
    const auto day = static_cast<DayNumber>(card.number(date));
    const Result in_year = check_data_in_esercizio_attivo(day);
    // A card that was saved with such a day isn't questioned again until somebody changes the day.
    if (in_year.ok() || (!card.card->is_new() && day == date_as_read))
        return 0;
    // Without a window there is no text to word, so the code of the check goes on instead.
    if (!card.window)
        return ask_before_save(card, in_year.code, date);
    // A year is called by its last day: one from July 2023 to June 2024 is 2024.
    const int year = calendar_date(rules::settings().year().end).year;
    return ask_before_save(card,
        MGetString(text_id::YROU,
            {day_in_words(day), std::string(what), std::to_string(year), way_to_the_other(day)}),
        date);
}

DayNumber first_open_day()
{
    return database::first_open_day(company_status());
}

std::int32_t refuse_closed_day(DayNumber first)
{
    return first != 0 && first < first_open_day() ? refusal::year_is_closed : 0;
}

Result refuse_earlier_day(DayNumber date)
{
    // From the first open day on, the day belongs to the previous year, which can still be worked
    // on. Before it, the answer depends on whether the session's year has begun.
    return date >= first_open_day() ? refusal::before_year_start
        : year_has_begun()          ? refusal::year_is_closed
                                    : refusal::year_not_begun;
}

// Who hasn't opened the new year yet goes on in the old one.
Result check_year(DayNumber date)
{
    const rules::Settings& settings = rules::settings();
    if (date == 0)
        return 0;
    if (date < settings.year().start)
        return refuse_earlier_day(date);
    // A day after the end is refused only in the previous year; in the current one it passes.
    return settings.works_on_previous_year && date > settings.year().end ? refusal::after_year_end : 0;
}

Refusal check_period_in_year(const Range<DayNumber>& period)
{
    // The day shown is the one refused: `from` if it fails, even where `to` fails as well.
    const DayNumber& day = check_year(period.from).ok() ? period.to : period.from;
    return {check_year(day), day};
}

bool year_has_begun()
{
    return rules::settings().year().start <= today();
}

std::int32_t refuse_later_day()
{
    return year_has_begun() ? refusal::date_in_future : refusal::year_not_begun;
}

}
