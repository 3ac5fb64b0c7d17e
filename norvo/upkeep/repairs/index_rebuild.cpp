/*
 * Remakes the keys of the ticked archives, for the current company or for all, and reports the
 * faulty records it comes upon. The panel opens only when no client is connected and the company's
 * other windows have closed, and `run` asks about the clients once more before it starts. `chosen`
 * turns the ticks into a list of archive and company, which `zrt_do_recupx` works through behind a
 * closed door. It stops at the first archive that fails, and the status is read again afterwards
 * in either case.
 */
#include "norvo/upkeep/repairs/index_rebuild.h"

#include "common/repairs.h"
#include "database/archive.h"
#include "database/client.h"
#include "database/door.h"
#include "database/network/service.h"
#include "database/remade_keys.h"
#include "kt4/windows/window.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_member.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/session/sharing.h"
#include "norvo/session/status.h"

#include <algorithm>
#include <functional>

namespace norvo {

// In the order of the panel's check boxes; the first is for all tables.
static constexpr std::string_view archives_of[]
    = {"TBCR TBGS TBLQ TBMM TBTC", "DBCF", "DBBA", "DBBZ", "DBSK", "DBPN DBRN", "DBPA DBRP", "DBCE DBRC",
        "DBPE", "DBPM DBRE", "DBMG DBMX DBMI", "DBMV DBRM", "DBIN DBLR", "DBLI DBLP", "DBCS DBRL",
        "DBDF DBRI", "DBEF", "DBOF DBRY", "DBOR DBRO", "DBAQ DBRA", "DBAG", "DBPR", "DBSN DBRS", "DBFD DBRD",
        "DBAC DBRQ", "DBLO", "DBML DBRT", "DBDR DBRH DBCA DBRF", "DBMC DBRB", "DBDI", "DBIL", "DBPP"};

static std::vector<ArchiveSpec> chosen(const RICO::Options& wanted)
{
    const bool of_all = wanted.companies == RICO::Companies::all;
    // -1 stands for all companies here, since 0 is already the first one.
    const int company = of_all ? -1 : zrt_udp.company;
    const int companies = common_data()[CMMN::companies];
    std::vector<ArchiveSpec> specs;
    if (wanted.groups.has(RICO::Groups::tables)) {
        add_cmmn_tble_specs(specs, company, companies);
        add_azie_tble_specs(specs, company, companies);
    }
    for (std::size_t group = 0; group < std::size(archives_of); ++group)
        if (wanted.groups.checked[group])
            for (const Code archive : database::codes_in(archives_of[group]))
                add_dbspecs2dh(specs, archive, company, companies);
    return specs;
}

// An archive that companies may share is theirs in one file, or in one each: `of_all` takes all of them.
static Result zrt_do_recupx(const std::vector<ArchiveSpec>& specs, int& faults)
{
    // Stays closed over the whole list, so that nobody comes in between one archive and the next.
    const database::ClosedDoor meanwhile;
    const std::string title = MGetString(id("RICO"));
    PleaseWait window(title, 1);
    for (const ArchiveSpec& spec : specs) {
        window.begin_phase(title + ": " + std::string(database::find_archive(spec.archive)->name),
            get_num_in_file(spec.archive));
        std::vector<database::KeyFault> found;
        // The list counts companies from 0 and `remake_keys` from 1, so company 0 is passed as 1.
        const Result remade = database::remake_keys(
            spec.archive, spec.company + 1, [&] { window.step(); }, found);
        if (!remade.ok())
            return remade;
        for (const database::KeyFault& fault : found)
            ignore(ZRTAdd_Internal_Err(
                       spec.archive, fault.reason, id("RICO"), "Scheda " + std::to_string(fault.record)),
                "it is counted");
        // Grows archive by archive, so the caller still knows the faults of the earlier ones when
        // a later one fails.
        faults += static_cast<int>(found.size());
    }
    return 0;
}

std::int32_t IndexRebuild::may_open()
{
    // The clients are asked about first: if there are any, the windows are not told to close for
    // nothing.
    const bool is_alone = server_and_noclients().ok() && MBExecSons(company_member, MBMessage::close) == 0;
    return is_alone ? 0 : database::code::cancelled;
}

Result IndexRebuild::run_second(const Options& wanted)
{
    // With a single box still empty all get ticked; only when every box is ticked are they all
    // cleared.
    const bool has_all = std::ranges::all_of(wanted.groups.checked, std::identity());
    options.groups.checked.fill(!has_all);
    return 0;
}

Result IndexRebuild::run(const Options& wanted)
{
    const std::vector<ArchiveSpec> archives = chosen(wanted);
    if (archives.empty())
        return refusal::no_archive_chosen;
    if (const Result alone = server_and_noclients(); !alone.ok())  // somebody may have come meanwhile
        return database::code::cancelled;
    int faults = 0;
    const Result remade = zrt_do_recupx(archives, faults);
    ignore(read_status(), "it is read again in a moment");
    invalidate_all_indexes();
    if (!remade.ok()) {
        // The keys made before the failure had faults too, and these are told in addition to the
        // error that goes back.
        if (faults > 0)
            say_outcome(MGetString(text_id::RIFB, {std::to_string(faults)}));
        return remade;
    }
    say_outcome(
        faults == 0 ? MGetString(text_id::RIOK) : MGetString(text_id::RIFA, {std::to_string(faults)}));
    // Reached only after success; after a failure the panel stays open with its choice.
    close();
    return 0;
}

}
