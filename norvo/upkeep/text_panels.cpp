/*
 * Turns what was chosen in the two windows into a call of do_export or do_import. The archive and
 * its fields come from the members that TextPanel keeps in step, the rest from the options given
 * to run. Whatever must be agreed to is asked before the file, and a refusal at either point ends
 * with cancelled before either call.
 */
#include "norvo/upkeep/text_panels.h"

#include "common/upkeep.h"
#include "kt4/platform/desktop.h"
#include "norvo/accounting/customers.h"
#include "norvo/partners/area.h"
#include "norvo/prints/job.h"
#include "norvo/trade/retail_chain.h"
#include "norvo/upkeep/archive_export.h"
#include "norvo/upkeep/archive_import.h"
#include "records/DBMG.h"
#include "records/DBPA.h"

namespace norvo {

static const platform::FileFilter text_files {"File di testo", {".txt"}};

Result ExportPanel::run(const Options& wanted)
{
    if (has_retail_chain()) {  // such a firm writes nothing but the chain's own file
        export_to_partners(archive->code);
        if (archive->code != DBMG::code)
            say_outcome(formatted(MGetString(text_id::TXEN), 0) + "\n\n" + MGetString(text_id::TXRC));
        return 0;
    }
    const auto path = platform::ask_save_file(
        "Nomina il file di export", text_files, std::string(archive->definition->name) + ".txt");
    if (!path)
        return database::code::cancelled;
    const Result exported = do_export(
        {archive, fields, wanted.conditions, wanted.names, wanted.all, wanted.beside, wanted.lots}, *path);
    // Partners get the archive only once its export has succeeded; a failed one goes back to the
    // caller as it is.
    if (exported.ok())
        export_to_partners(archive->code);
    return exported;
}

Result ImportPanel::run(const Options& wanted)
{
    if (wanted.deletes && !wanted.only_checks
        && !work_is_agreed(MGetString(text_id::TXDE, {archive->definition->name}), "&Elimina"))
        return database::code::cancelled;
    if (archive->code == DBPA::code && !wanted.deletes && !wanted.only_checks
        && !agreed_without_invoices("&Importa lo stesso"))
        return database::code::cancelled;
    const auto path = platform::ask_open_file(
        "Scegli il file da importare:", {"File di testo", {".txt", ".csv", ".tsv", ".err", ".msg"}}, {});
    if (!path)
        return database::code::cancelled;
    // The two choices are independent: deletes with only_checks gives remove with Writing::check,
    // and that pair skips the question above.
    const TextImport::Does does = wanted.deletes ? TextImport::Does::remove : TextImport::Does::store;
    return do_import({archive, fields, does, wanted.only_checks ? Writing::check : Writing::commit}, *path);
}

}
