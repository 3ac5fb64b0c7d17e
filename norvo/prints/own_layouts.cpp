/*
 * Replaces the program's page layouts with those of a separate file. The first take_own_layout
 * looks for that file and keeps it open in `plindex`, its pictures set before those in use; later
 * calls read the same file, or answer false at once when none was found. xxclose_plindex puts the
 * former pictures back and lets the next call search again.
 */
#include "norvo/prints/own_layouts.h"

#include "kt4/files/small_database.h"
#include "kt4/files/special_folders.h"
#include "kt4/printing/fields.h"
#include "kt4/windows/file_box.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <optional>

namespace norvo {

namespace {

struct OwnLayouts {
    SRResFile file;
    SDB pictures;
    const SDB* pictures_before = nullptr;
};

std::optional<OwnLayouts> plindex;
bool is_sought = false;  // once in a print, however many layouts it takes

Result open_file(SRResFile& file)
{
    if (is_on(program_option::asks_for_layouts)) {
        const FileSpec chosen
            = WPU_GetFileBox({{id("PDIC"), "Doc. Configuratore Stampe", "pdic"}}, MGetString(id("PRmo")));
        return chosen.empty() ? Result(not_found) : SROpenResFile(file, chosen, store_flag::read);
    }
    const Result opened = SROpenResFile(file, program_folder() + "/Plindex.pdic", store_flag::read);
    FileSpec documents;
    if (opened.ok() || !FAFindSpecialFolder(special_folder::documents | special_folder::user, documents).ok())
        return opened;
    const Result other = SROpenResFile(file, documents + "/Orvandel/Plindex.pdic", store_flag::read);
    // The first failure is answered when the second file is missing too; another fault of the
    // second file counts more.
    return other == file_error::not_found ? opened : other;
}

void xxopen_plindex()
{
    SRResFile file;
    if (const Result opened = open_file(file); !opened.ok()) {
        if (opened == bad_argument)
            GenericAlert(MGetString(id("PLXP")), 1, id("cont"));
        return;
    }
    OwnLayouts& own = plindex.emplace(std::move(file));
    // Only now that `own` lies in its final place, because the address of its pictures is handed
    // over.
    own.pictures_before = PMSetSDB(&own.pictures);
    SDBCreateEx(own.pictures, own.pictures_before);
    const Result loaded = SDBLoadFromSR(own.pictures, own.file);
    if (!loaded.ok()) {
        xxclose_plindex();
        Kt2Err(loaded, id("PLXS"), {}, 0);
    }
}

}

bool take_own_layout(Code code, printing::PageLayout& layout, bool program_has_one)
{
    if (!is_sought)
        xxopen_plindex();
    // Set after the search, because a failed load goes through xxclose_plindex, which clears it;
    // set earlier, each layout of the print would bring the same alert again.
    is_sought = true;
    if (!plindex)
        return false;
    printing::PageLayout own;
    const Result loaded = PMLoadPageLayout(plindex->file, code, own);
    if (loaded == not_found)
        return false;
    // Versions are compared only where the program has a layout to compare with.
    if (!loaded.ok() || (program_has_one && own.version != layout.version)) {
        GenericAlert(MGetString(loaded.ok() ? id("PLXV") : id("PLXP")), 1, id("cont"));
        return false;
    }
    share_records(own, layout);
    if (program_has_one)
        own.name = layout.name;
    layout = std::move(own);
    return true;
}

void xxclose_plindex()
{
    if (plindex)
        PMSetSDB(plindex->pictures_before);
    plindex.reset();
    is_sought = false;
}

}
