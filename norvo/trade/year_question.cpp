#include "norvo/trade/year_question.h"

#include "common/corrections.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/year-books.h"
#include "database/client.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "rules/due_dates.h"

namespace norvo {

static std::string way_to_the_other(DayNumber date)
{
    const bool is_later = date > rules::settings().year().end;
    if (is_later == zrt_udp.previous_year && company_status()[SYST::previous_year_open])
        return MGetString(text_id::YRgo);
    return is_later ? MGetString(text_id::YRop) : std::string();
}

std::int32_t ask_about_year(
    const CardLogic& card, std::string_view what, DayNumber date, DayNumber date_as_read)
{
    const Result in_year = check_data_in_esercizio_attivo(date);
    if (in_year.ok() || (!card.card->is_new() && date == date_as_read))
        return 0;
    if (!card.window)
        return in_year.code;
    const int year = calendar_date(rules::settings().year().end).year;
    const std::string question = MGetString(
        text_id::YROU, {day_in_words(date), std::string(what), std::to_string(year), way_to_the_other(date)});
    return agreed(question, "Salva &così") ? 0 : database::code::cancelled;
}

DayNumber first_open_day()
{
    const rules::Settings& settings = rules::settings();
    return (company_status()[SYST::previous_year_open] ? settings.previous_year : settings.this_year).start;
}

Result refuse_earlier_day(DayNumber date)
{
    return date >= first_open_day() ? refusal::before_year_start
        : year_has_begun()          ? refusal::year_is_closed
                                    : refusal::year_not_begun;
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
