/*
 * Shows the person which turn of the fiscal year is due, with its dates, and runs it on his word.
 * The status decides title, text and question; the panel keeps no choice of its own, and
 * partenza_chiusura_esercizio looks at the status again when it runs. Before the panel opens, the
 * archive must have no other client and the company's windows must have closed.
 */
#include "norvo/upkeep/year_change_panel.h"

#include "common/year-books.h"
#include "database/client.h"
#include "kt4/base/format.h"
#include "kt4/windows/window.h"
#include "norvo/prints/panel.h"
#include "norvo/prints/selection.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_data.h"
#include "norvo/session/company_member.h"
#include "norvo/session/company_records.h"
#include "norvo/upkeep/year_change.h"
#include "panels/PNES.h"
#include "rules/document_numbers.h"

namespace norvo {

static bool closing_is_due()
{
    return company_status()[SYST::previous_year_open];
}

std::string year_change_title()
{
    return MGetString(closing_is_due() ? id("CHPR") : id("PNES"));
}

static std::string what_will_happen()
{
    const auto company = company_record();
    const auto with_dates = [](const char* what, const char* are, const Range<DayNumber>& days) {
        return formatted(MGetString(text_id::STPC), what, are, day_in_words(days.from), day_in_words(days.to))
            + ' ';
    };
    if (closing_is_due())
        return with_dates("chiuso l'esercizio", "sono", {company[TBUT::UTIP], company[TBUT::UTFP]})
            + MGetString(company_status()[SYST::adds_previous_balances] ? text_id::CHAV : text_id::CHAM);
    // The same function gives the opening its dates, so the text announces what will be stored.
    const Range<DayNumber> next = year_after(company[TBUT::UTFC]);
    return with_dates("creato un nuovo esercizio", "saranno", next)
        + MGetString(company_status()[SYST::adds_previous_balances] ? text_id::PNSC : text_id::PNSZ) + ' '
        + (rules::invoices_go_on(next.from) ? MGetString(text_id::PNfa) + ' ' : "")
        + MGetString(text_id::PNAV);
}

// Nothing can be entered in a closed year: not even what its last days still bring.
static bool closes_too_early()
{
    // The last day itself is still early: for a year to 31 December the question comes on 31
    // December, and no longer on 1 January.
    const DayNumber last_day = company_record()[TBUT::UTFP];
    return closing_is_due() && today() <= last_day
        && !agreed(formatted(MGetString(text_id::CHpr), day_in_words(last_day)), "&Chiudi adesso");
}

static bool clear_the_company()
{
    // Windows are closed only once nobody else is found. One that stays open makes the count
    // differ from zero, and the panel doesn't open.
    return more_than_one_client().ok() && MBExecSons(company_member, MBMessage::close) == 0;
}

namespace {

class YearChangePanel final : public Panel<PNES::Options> {
public:
    Result run(const Options&) override
    {
        if (closes_too_early())
            return database::code::cancelled;
        ignore(partenza_chiusura_esercizio(work_in_year_of_today), "it has been told");
        close();
        return 0;
    }

private:
    std::int32_t may_open() override
    {
        if (!clear_the_company())
            return database::code::cancelled;
        ignore(read_company_records(), "the run reads them again");
        // Without UTFC, year_after would have no day to start from.
        return company_record().blank(TBUT::UTFC) ? refusal::year_without_dates : 0;
    }
    void start() override
    {
        const std::string line = year_change_title();
        // A title drops the ellipsis of the menu's line. Where there is none, find gives npos and
        // the whole line stays.
        set_title(line.substr(0, line.find("…")));
        set_text(what_will_happen());
    }
};

}

void open_pnes()
{
    open_panel(std::make_unique<YearChangePanel>());
}

}
