/*
 * Decides whether the print of a statutory book counts as definitive, and supplies what such books
 * share: headings, checks on VAT protocols, register names and the last day that can be closed.
 * Making a StatutoryRun clears the forcing left by an earlier print; a warning then turns the run
 * into a trial unless force_bollati_anyway has been set since. `finish` records the last page and
 * whether the print was whole, which `note` writes to the journal, so `note` belongs after it.
 */
#include "norvo/accounting/prints/statutory.h"

#include "common/vat.h"
#include "database/records.h"
#include "norvo/prints/job.h"
#include "norvo/prints/print_window.h"
#include "norvo/prints/selection.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "records/DBDF.h"
#include "rules/document_kind.h"
#include "rules/exposure.h"
#include "rules/settings.h"

#include <utility>

namespace norvo {

// After a warning a print is definitive only when it was forced.
static bool bollato_is_available(bool warned)
{
    return force_bollati_anyway || !warned;
}

StatutoryRun::StatutoryRun(bool definitive)
    : definitive(definitive)
{
    force_bollati_anyway = false;  // that was the print before
}

bool StatutoryRun::goes_on_despite(std::string_view warning)
{
    // Not taken back within the run, so one warning also decides trial_mark and finish.
    warned = true;
    const Code outcome = definitive && bollato_is_available(warned) ? text_id::SRIf : text_id::SRIt;
    return work_is_agreed(std::string(warning) + " " + MGetString(outcome), "&Continua");
}

// A print that is not on paper counts like a warning here: a definitive run without warnings has
// no mark on paper, but has one elsewhere unless it was forced.
std::string StatutoryRun::trial_mark(const BasicReport& report) const
{
    return definitive && bollato_is_available(warned || !report.on_paper()) ? "" : "Stampa di prova";
}

bool StatutoryRun::finish(BasicReport& report, Code question, std::string_view more)
{
    last_page = report.page_number();
    whole = !report.stopped();
    // The question comes only after the report has ended well; a failure or a refusal gives false,
    // as a trial does.
    if (definitive && bollato_is_available(warned))
        return report.finish_definitive()
            && work_is_agreed(joined_words({MGetString(question), std::string(more)}, "\n\n"), "&Registra");
    if (report.finish() && definitive)
        say_outcome(MGetString(text_id::SRIp));
    return false;
}

void StatutoryRun::note(Code action, const Period& period, bool stored, std::string_view text) const
{
    constexpr std::int32_t was_stored = 0x08000000;
    constexpr std::int32_t ended = 0x40000000;
    // Contains the bit of `ended`, so that bit alone does not tell a whole print from a broken
    // one.
    constexpr auto broken_off = static_cast<std::int32_t>(0xC0000000);
    ignore(ZRTAdd2Journal(
               action, stored ? was_stored : 0, period.from, period.to, whole ? ended : broken_off, text),
        "the journal tells what happened, and changes nothing of it");
}

std::string about_coming_invoices(const Period& period, Code consequence)
{
    int coming = 0;
    for (const auto& document : scan_between(DBDF::by_date(period.from), DBDF::by_date(period.to)))
        coming += rules::waits_for_invoice(document)
            || (!document[DBDF::confirmed] && is_posted_to_the_ledger(rules::kind_of(document)));
    return coming == 0 ? "" : MGetString(consequence, {std::to_string(coming)});
}

// December's pages are of their own year, also when they are printed in January.
int year_of_book(DayNumber day, BookOf of)
{
    const CalendarDate start = calendar_date(rules::settings().year().start);
    const CalendarDate last = calendar_date(day);
    if (of == BookOf::vat_year)
        return last.year;
    // The comparison takes off 1 for days before the year's start: with a year from 1 July, 30
    // June belongs to the year before and 1 July to its own.
    return last.year - (std::pair(last.month, last.day) < std::pair(start.month, start.day));
}

std::string fill_intestazione_fiscali(
    BasicReport& report, std::string_view book, int last_page, DayNumber last_day, BookOf of)
{
    if (!is_on(program_option::numbers_statutory_pages))
        return {};
    // A book that ended on page 41 goes on with 42; with the option off the number is left as it
    // is.
    report.set_page_number(last_page + 1);
    return company_record()[TBUT::UTDE] + " - " + company_record()[TBUT::UTpr] + " · " + std::string(book)
        + " · Anno " + std::to_string(year_of_book(last_day, of));
}

// Stops at the first break. The first entry of the period, and of each calendar year in it, is
// taken as it comes.
Code chkprotiva(std::string_view vat_register, const Period& period, std::string* place)
{
    std::int32_t last = 0;
    DayNumber last_day = 0;
    for (const auto& entry : entries_of(vat_register, period)) {
        const std::int32_t protocol = entry[DBPN::protocol];
        const DayNumber day = entry[DBPN::date];
        // They begin again with each calendar year, whenever the fiscal one does.
        const bool goes_on = last_day != 0 && calendar_date(day).year == calendar_date(last_day).year;
        if (goes_on && protocol != last + 1) {
            if (place)
                *place = MGetString(text_id::NSBw,
                    {std::to_string(last), day_in_words(last_day), std::to_string(protocol),
                        day_in_words(day)});
            // After 12, a 14 gives NSB2; another 12 or an 11 gives NSB3.
            return protocol > last + 1 ? text_id::NSB2 : text_id::NSB3;
        }
        last = protocol;
        last_day = day;
    }
    return 0;
}

std::string broken_protocols(const VatRegister& book, const Period& period)
{
    std::string place;
    const Code broken = chkprotiva(book[TBRV::RVCD], period, &place);
    return broken ? MGetString(broken, {register_name(book)}) + " " + place : "";
}

std::vector<VatRegister> vat_registers()
{
    std::vector<VatRegister> all;
    for (const auto& book : scan(TBRV::by_code()))
        all.push_back(book);
    return all;
}

std::string register_name(const VatRegister& book)
{
    return book[TBRV::RVCD] + " " + book[TBRV::description];
}

std::optional<VatRegister> register_at(int place)
{
    const auto all = vat_registers();
    // The list has the order of register_names, so a place among the names finds its register; 0
    // or a place past the end finds none.
    return place >= 1 && place <= std::ssize(all) ? std::optional(all[place - 1]) : std::nullopt;
}

std::vector<std::string> register_names()
{
    std::vector<std::string> names;
    std::ranges::transform(vat_registers(), std::back_inserter(names), register_name);
    return names;
}

Result refresh_company()
{
    const Result read = ZRTUpdate_Local_Systatus(zrt_udp.status);
    return read.ok() ? ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes) : read;
}

DayNumber end_of_closed_days(const Period& period)
{
    const DayNumber now = today();
    // On the last day of a month today counts as over already.
    if (period.to < now || EndOfMonth(now) == now)
        return std::min(period.to, now);
    const CalendarDate date = calendar_date(now);
    const auto month_before = static_cast<DayNumber>(Kt2ToDate(date.year, date.month, 1) - 1);
    // On 15 March, a period from January to March ends with the last day of February, one from 1
    // March ends on the 15th, and one from 1 April gives 0.
    return month_before >= period.from ? month_before : now >= period.from ? now : 0;
}

}
