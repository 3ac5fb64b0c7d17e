/*
 * Brings the settings file into the program at the start and writes parts of it back later.
 * restore_settings sets defaults first and lets the file's records replace them, so a file that
 * won't open leaves the defaults in force. Records that are there but can't be used give way to
 * defaults; the old file is copied before that is written, and the person is told. Window places,
 * configuration and columns are saved separately later, through change_preferences.
 */
#include "norvo/shell/settings.h"

#include "kt4/files/preferences.h"
#include "kt4/platform/program_fonts.h"
#include "norvo/prints/page_styles.h"
#include "norvo/session/alerts.h"
#include "norvo/session/columns.h"
#include "norvo/session/configuration.h"
#include "norvo/session/preferences.h"
#include "norvo/shell/places.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

// Settings that this program can't read are kept beside the new ones. Answers where they are, in words.
static std::string make_backup_conf()
{
    namespace fs = std::filesystem;
    const fs::path used = preferences_path();
    const fs::path backup = used.parent_path() / (std::string("Backup_") + preferences_name);
    std::error_code failed;
    // A backup from an earlier run is overwritten. A failure comes back in the error code, and the
    // empty answer then stands for no backup.
    fs::copy_file(used, backup, fs::copy_options::overwrite_existing, failed);
    return failed ? std::string() : "Il file di prima è conservato in " + backup.string() + '.';
}

static bool has_record(const SRResFile& file, Code type)
{
    std::span<const std::byte> record;
    return SRLoadResource(file, type, 1, record) >= 0;
}

// Answers the records that were there and no use: the program's own have taken their places.
static std::vector<Code> restore_records(SRResFile& file)
{
    std::vector<Code> unusable;
    if (restore_confpgm(file) < 0) {
        // A missing record is normal at a first start and is replaced silently; one that is there
        // but can't be read is reported too.
        if (has_record(file, id("CPGM")))
            unusable.push_back(id("CPGM"));
        init_confpgm();
        ignore(save_confpgm(file), "the next start tries again");
    }
    if (restore_indexconf(file) < 0 && has_record(file, id("SHIX"))) {
        unusable.push_back(id("SHIX"));
        if (init_indexconf().ok())
            ignore(save_indexconf(file), "the next start tries again");
    }
    return unusable;
}

// The menus of a module that this installation lacks stay away, whatever was chosen.
static void complete_configuration()
{
    velto_sa_validate_conf_pgm();
    // Both are bit masks: chosen menus 7 with modules 5 leave 5.
    configure(
        configuration::menu_mask, configured(configuration::menu_mask) & configured(configuration::modules));
}

void use_fixed_font()
{
    const std::string chosen = get_ctring_from_prefs(id("ffon"));
    const bool is_there = !chosen.empty() && WPU_font_name_exists(chosen);
    for (const char* name : {"Tresolo9", "Tresolo12", "Tresolo"})
        WPU_SetFontNames(WPU_FontFromWPUName(name), {}, is_there ? chosen : "Monaco");
}

void restore_settings()
{
    use_fixed_font();
    // Needed before the file is opened, because the branch for a failure returns with these
    // values.
    init_confpgm();
    SRResFile file;
    if (const Result opened = open_preferences(file); opened < 0) {
        complete_configuration();
        Kt2Err(opened, id("PRFS"), preferences_path(), 0);
        return;
    }
    const std::vector<Code> unusable = restore_records(file);
    const std::string backup
        = unusable.empty() ? std::string() : make_backup_conf();  // before the file is written
    complete_configuration();
    restore_preferred_window_rects(file);
    restore_page_styles(file);
    ignore(SR_close_generic_prefs(file), "the next start tries again");
    // Told after the file is closed, once for each unusable record, with the same sentence about
    // the backup.
    for (const Code record : unusable)
        Kt2Err(bad_argument, record, backup, 0);
}

static void tell_if_unsaved(Result saved)
{
    ignore(tell_failure(saved, MGetString(id("PRNO"), {preferences_path()})), "only comforts are lost");
}

void save_settings()
{
    tell_if_unsaved(change_preferences(save_preferred_window_rects));
}

// Hands a failure to the caller instead of telling it as save_settings does.
Result keep_configuration()
{
    return change_preferences(save_confpgm);
}

void keep_columns()
{
    store_columns();
    tell_if_unsaved(change_preferences(save_indexconf));
}

void put_ctring_from_prefs(Code key, std::string_view text)
{
    ignore(keep_text_in_prefs(key, text), "nobody asked for it: it is only a proposal for the next time");
}

}
