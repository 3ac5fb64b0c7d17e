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

// Settings of a version that this program can't read are kept beside the new ones.
static void make_backup_conf()
{
    namespace fs = std::filesystem;
    const fs::path used = preferences_path();
    std::error_code ignored;  // then the old ones are lost, and the program works all the same
    fs::copy_file(used, used.parent_path() / (std::string("Backup_") + preferences_name),
        fs::copy_options::overwrite_existing, ignored);
}

static void restore_configuration(SRResFile& file)
{
    if (restore_confpgm(file) < 0) {
        std::span<const std::byte> unreadable;
        if (SRLoadResource(file, id("CPGM"), 1, unreadable) >= 0)
            make_backup_conf();
        init_confpgm();
        ignore(save_confpgm(file), "the next start tries again");
    }
    velto_sa_validate_conf_pgm();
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
    init_confpgm();
    SRResFile file;
    if (const Result opened = open_preferences(file); opened < 0) {
        velto_sa_validate_conf_pgm();
        Kt2Err(opened, id("PRFS"), "Le impostazioni non si possono leggere: " + preferences_path(), 0);
        return;
    }
    restore_configuration(file);
    ignore(restore_indexconf(file), "lists begin with the program's own columns");
    restore_preferred_window_rects(file);
    restore_page_styles(file);
    ignore(SR_close_generic_prefs(file), "the next start tries again");
}

static void tell_if_unsaved(Result saved)
{
    ignore(tell_failure(saved, MGetString(id("PRNO"), {preferences_path()})), "only comforts are lost");
}

void save_settings()
{
    tell_if_unsaved(change_preferences(save_preferred_window_rects));
}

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
