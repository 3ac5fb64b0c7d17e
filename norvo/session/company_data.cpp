/*
 * Fills the session's copies of the company's records and settles which of two open fiscal years
 * it works in. upd_zrt_user_data is the whole path: status, registry, warehouse, records, then the
 * year. The year is chosen by asking or from the day's date, and ends up in zrt_udp.previous_year,
 * after which set_calculation_settings has to run. Choosing reads the status, the common data and
 * the company's record, so these must be loaded before. An old year that is still worked in is
 * remembered as a line of text in the preferences.
 */
#include "norvo/session/company_data.h"

#include "database/client.h"
#include "database/engine.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/files/keys.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/preferences.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/registry.h"
#include "norvo/session/status.h"
#include "records/TBMA.h"

namespace norvo {

// Its two-character code as a number. The key has it also while the card can't be read.
std::int32_t get_maga_ref(int place)
{
    KeyEntry entry;
    if (const Result read = ZRTGetKey(TBMA::code, 1, key_nth, place, entry); !read.ok()) {
        // Running past the last key means that there is no such warehouse, and only then does the
        // message get MAGA as its code.
        Kt2Err(read, read == database::code::end_of_walk ? id("MAGA") : 0, {}, 0);
        return -1;
    }
    // The code follows the entry's header and is read with its first byte high: "01" gives 0x3031,
    // which is 12337.
    return load_big<std::int16_t>(entry.data() + sizeof(BTENTRY));
}

Result read_company_records()
{
    // The list is built before the loop begins, so all four reads take place even if the first one
    // fails; the answer is the first failure in this order. The session counts companies from 0,
    // the TBUT records from 1.
    for (const Result read : {ZRTUpdate_Local_CmmnData(zrt_udp.common),
             ZRTUpdate_Local_Systatus(zrt_udp.status), ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes),
             ZRTGetRecordFromRecID(TBUT::code, zrt_udp.company + 1, zrt_udp.company_record)}) {
        if (!read.ok())
            return read;
    }
    return 0;
}

void note_fiscal_year()
{
    ignore(ZRTAdd2Journal(id("CAMB"), zrt_udp.previous_year, 0, 0, 0, {}),
        "the journal is no condition for work");
}

static bool wants_previous_year()
{
    constexpr std::int32_t previous = 3;
    const auto day = [](const auto& field) {
        return date_text(company_record()[field], date_form::separators | date_form::full_year);
    };
    const std::string question = MGetString(id("ESER"),
        {zrt_udp.archive_name, day(TBUT::UTIP), day(TBUT::UTFP), day(TBUT::UTIC), day(TBUT::UTFC)});
    // Any answer other than the third means the current year.
    return GenericAlert(question, 1, id("eser")) == previous;
}

// ---- The old years that are still worked on, a line for each. Nobody asks for those that are closed by now.

static constexpr Code old_years = id("anno");  // a text of the preferences

// The line starts with its line break, so a search can't match in the middle of a longer archive
// name. The date in it is the start of the old year: once UTIP has moved on, the former line no
// longer matches.
static std::string line_of_old_year()
{
    return '\n' + zrt_udp.archive_name + '\t' + std::to_string(zrt_udp.company + 1) + '\t'
        + date_text(company_record()[TBUT::UTIP], date_form::full_year);
}

void keep_chosen_year()
{
    const std::string line = line_of_old_year();
    std::string lines = get_ctring_from_prefs(old_years);
    // Taking the line out first keeps it from standing there twice, and is also how a change to
    // the current year forgets it. Before the day in UTIC no line is needed, as
    // begins_in_previous_year then picks the old year by the date.
    if (const auto known = lines.find(line); known != std::string::npos)
        lines.erase(known, line.size());
    const bool is_over = company_record()[TBUT::UTIC] <= today();
    if (zrt_udp.previous_year && is_over)
        lines += line;
    ignore(keep_text_in_prefs(old_years, lines), "the next start takes the year of its day");
}

// The copy of a closed year was made to look at that year.
bool begins_in_previous_year()
{
    const bool is_copy = holds_the_archive() && database::open_archive_keeps_a_year();
    // Without an open previous year nothing else counts. With UTIC on 1 January, 30 December still
    // begins in the old year; from 1 January on it takes a copy of a closed year or a kept line.
    return company_status()[SYST::previous_year_open]
        && (is_copy || company_record()[TBUT::UTIC] > today()
            || get_ctring_from_prefs(old_years).find(line_of_old_year()) != std::string::npos);
}

void work_in_year_of_today()
{
    zrt_udp.previous_year = begins_in_previous_year();
    set_calculation_settings();
}

void check_esercizio()
{
    if (common_data()[CMMN::asks_for_year] && company_status()[SYST::previous_year_open]) {
        zrt_udp.previous_year = wants_previous_year();
        // Reads the choice from previous_year, so it has to come after the line above.
        keep_chosen_year();
        set_calculation_settings();
        note_fiscal_year();
    } else {
        work_in_year_of_today();
    }
}

void init_t_module()
{
    auto status = company_status();
    // Leaves early also when both settings are 0 already, so the status is written only if
    // something changes. The session's copy is changed before the writing and stays so if that
    // fails.
    if (configured(configuration::modules) & module_bit::lots
        || (status[SYST::lot_management] == 0 && status[SYST::lot_checks] == 0))
        return;
    status.set(SYST::lot_management, 0).set(SYST::lot_checks, 0);
    if (const Result written = ZRTWrite_Systatus(status); !written.ok())
        Kt2Err(written, SYST::code, {}, 0);
}

Result upd_zrt_user_data(YearToOpen year)
{
    // The first failure ends the work, and the steps done until then are not taken back.
    if (const Result status = read_status(); !status.ok())
        return status;
    refresh_registry();
    invalidate_all_indexes();
    zrt_udp.warehouse = get_maga_ref(1);
    if (const Result set = ZRTClientSetREF(zrt_udp.warehouse); !set.ok())
        return set;
    if (const Result read = read_company_records(); !read.ok())
        return read;
    note_settings_followed();
    zrt_udp.previous_year = false;
    if (year == YearToOpen::ask)
        check_esercizio();
    else
        set_calculation_settings();
    return 0;
}

}
