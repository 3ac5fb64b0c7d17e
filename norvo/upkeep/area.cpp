/*
 * Gathers the upkeep commands into the Area that upkeep_area() returns: settings, text import and
 * export, data repairs, and the switch between one and two open years. The repairs share a
 * template that takes the work as a function, asks first where a question is given, and closes its
 * panel afterwards. YearRepair and OneYearRepair add conditions on opening, because the year must
 * not change under open cards or, when going back to one, beside a colleague.
 */
#include "norvo/upkeep/area.h"

#include "common/repairs.h"
#include "common/year-books.h"
#include "database/client.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_member.h"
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
#include "norvo/upkeep/repairs/data_repairs.h"
#include "norvo/upkeep/repairs/euro_recalculation.h"
#include "norvo/upkeep/repairs/index_rebuild.h"
#include "norvo/upkeep/text_panels.h"
#include "norvo/upkeep/year_change_panel.h"
#include "panels/AZDM.h"
#include "panels/AZMM.h"
#include "panels/AZTC.h"
#include "panels/DOPP.h"
#include "panels/RPGO.h"
#include "panels/SING.h"

namespace norvo {

namespace {

// A panel that only says what it will do. What can't be undone is asked once more.
template <class Given, void (*work)(), Code question = 0, Code doing = 0> class Repair : public Panel<Given> {
public:
    Result run(const Given&) override
    {
        // With question left at 0, as for AZDM and AZTC, the work starts at once; AZMM and RPGO
        // give two texts and ask. A refusal returns before close() is reached.
        if (question != 0 && !agreed(MGetString(question), MGetString(doing)))
            return database::code::cancelled;
        // The work reports nothing back, so the 0 below says only that it has run.
        work();
        this->close();
        return 0;
    }
};

// Repair takes work without arguments, so each direction needs a function of its own.
void open_two_years()
{
    force_esercizio(true);
}

void open_one_year()
{
    force_esercizio(false);
}

// Cards that are open belong to the year in which they were opened: until it is answered nobody opens
// another.
template <class Given, void (*work)()> class YearRepair : public Repair<Given, work> {
public:
    std::int32_t may_open() override
    {
        // Any answer but 0 from the windows asked to close cancels the opening.
        return MBExecSons(company_member, MBMessage::close) == 0 ? 0 : database::code::cancelled;
    }
};

// A colleague would go on in the year that is marked as closed, with no way back to the other one.
class OneYearRepair final : public YearRepair<SING::Options, open_one_year> {
public:
    std::int32_t may_open() override
    {
        // Being alone is checked first, so that no cards are closed for a change that is refused
        // anyway.
        return more_than_one_client().ok() ? YearRepair::may_open() : database::code::cancelled;
    }

    Result run(const SING::Options& given) override
    {
        const bool is_alone = more_than_one_client().ok();  // he may have come meanwhile
        return is_alone ? YearRepair::run(given) : Result(database::code::cancelled);
    }
};

template <class Class> constexpr Command question()
{
    // The panel is a temporary that is gone once ask() returns, so nothing may keep a pointer to
    // it.
    return {Class::Options::code, [] { Class().ask(); }};
}

}

static constexpr ArchiveMaker archives[] = {
    {id("TBMF"), nullptr, till_rules},
};

// The refusal of PNES is a function, so previous_year is read when it is called, not when this
// constant table is built.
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
        .refusal = [] { return zrt_udp.previous_year ? refusal::works_on_previous_year : 0; },
        .title = year_change_title},
    {id("VREC"), verifica_esposizione_CF},
    {id("DUMP"), keep_company_records},
    {id("RDUM"), bring_company_records_back},
    panel<IndexRebuild>(),
    panel<EuroRecalculation>(),
    panel<Repair<AZDM::Options, azzera_destini_sporchi_in_dbmv>>(),
    panel<Repair<AZTC::Options, azzera_tip_cons_sporchi_in_dbmv>>(),
    panel<Repair<AZMM::Options, azzera_dbmc_rbmm, text_id::RPQJ, text_id::RPTO>>(),
    panel<Repair<RPGO::Options, ricalcola_provvigioni_gosvard, text_id::RPQC, text_id::REDO>>(),
    {id("VMCF"), analisi_mc_mancanti_fesqu},
    question<YearRepair<DOPP::Options, open_two_years>>(),
    question<OneYearRepair>(),
    {id("TCOF"), open_cof, Needs::company},
    {id("SYST"), open_archive_status, Needs::company},
};

Area upkeep_area()
{
    return {.archives = archives, .commands = commands, .lists = fixed_code_lookups()};
}

}
