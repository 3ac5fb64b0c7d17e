#include "norvo/upkeep/area.h"

#include "norvo/session/session.h"
#include "norvo/upkeep/archive_status.h"
#include "norvo/upkeep/company_settings.h"
#include "norvo/upkeep/exposure_check.h"
#include "norvo/upkeep/fixed_codes.h"
#include "norvo/upkeep/label_settings.h"
#include "norvo/upkeep/link_panel.h"
#include "norvo/upkeep/program_settings.h"
#include "norvo/upkeep/record_dump.h"
#include "norvo/upkeep/register_pages.h"
#include "norvo/upkeep/text_panels.h"
#include "norvo/upkeep/year_change_panel.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<CompanySettings>(),
    panel<LabelSettingsPanel>(),
    panel<RegisterPages>(),
    panel<ProgramSettings>(Needs::nothing),
    panel<LinkPanel>(),
    panel<ExportPanel>(),
    panel<ImportPanel>(),
    {.code = id("PNES"),
        .run = open_pnes,
        .has_sense = [] { return !zrt_udp.previous_year; },
        .title = year_change_title},
    {id("VREC"), verifica_esposizione_CF},
    {id("DUMP"), keep_company_records},
    {id("RDUM"), bring_company_records_back},
    {id("TCOF"), open_cof, Needs::company},
    {id("SYST"), open_archive_status, Needs::company},
};

Area upkeep_area()
{
    return {.commands = commands, .lists = fixed_code_lookups()};
}

}
