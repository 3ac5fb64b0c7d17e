#include "norvo/shell/backup.h"

#include "database/client.h"
#include "database/damaged_copy.h"
#include "kt4/base/date.h"
#include "kt4/files/file.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"

#include <filesystem>
#include <fstream>

namespace norvo {

namespace fs = std::filesystem;

static const std::string folder_mark = "BackUp ";  // then the archive's name

static fs::path backup_folder()
{
    return fs::path(program_folder()) / (folder_mark + zrt_udp.archive_name);
}

// Next week's copy of the same day replaces this one.
static std::string backup_file()
{
    return backup_folder() / (zrt_udp.archive_name + '_' + std::to_string(Kt2DayOfWeek(today())) + ".SOLV");
}

// Lies there from the opening until all changes are copied: after a failed copy or a power cut the next
// session finds it.
static fs::path owing_mark()
{
    return fs::path(program_folder()) / ('.' + zrt_udp.archive_name + ".da-copiare");
}

static bool is_owed = false;  // by an earlier session

// Reminders count from the day noted here.
static Result note_today()
{
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); read < 0)
        return read;
    common_data().set(CMMN::last_backup, today());
    return ZRTWrite_CmmnData(zrt_udp.common);
}

// Written to since the last copy, or since the company opened.
static std::int32_t changes_copied = 0;

static std::int32_t changes_of_cards()
{
    std::int32_t changes = 0;
    if (read_status() >= 0) {
        for (const auto& archive : zrt_udp.registry)
            changes += archive->status ? archive->status->changes : 0;
    }
    return changes;
}

// What is wrong has been told, unless the user stopped it. A damaged archive is copied apart: its good copies
// stay, and what was written since isn't in danger either.
static Result back_up(const std::string& file)
{
    const std::int32_t changes = changes_of_cards();
    Result copied = make_private_folder(backup_folder());
    if (copied.ok())
        copied = back_up_archive(file);
    if (!copied.ok())
        return tell_failure(copied, MGetString(id("BKNO"), {file}));
    const bool is_whole = copied != database::copied_apart;
    const std::string copy = is_whole ? file : database::damaged_copy_of(file);
    keep_private(copy);
    changes_copied = changes;
    is_owed = false;
    ignore(note_today(), "the reminder comes too early, no more");
    if (!is_whole)
        GenericAlert(MGetString(id("BKDA"), {copy}), 1, id("fmbt"));
    return copied;
}

void do_backup()
{
    const std::string file = backup_file();
    if (const Result copied = back_up(file); copied.ok() && copied != database::copied_apart)
        GenericAlert(MGetString(id("BKOK"), {file}), 0, id("cont"));
}

bool is_backup(const std::string& path)
{
    const fs::path folder = fs::path(path).parent_path();
    std::error_code missing;
    return folder.filename().string().starts_with(folder_mark)
        && fs::equivalent(folder.parent_path(), program_folder(), missing);  // by whatever way he came there
}

static fs::path new_archive_for(const std::string& backup)
{
    const std::string archive = fs::path(backup).parent_path().filename().string().substr(folder_mark.size());
    std::string name = archive + "-ripreso";
    std::error_code unreadable;
    for (int n = 2; fs::exists(fs::path(program_folder()) / name, unreadable); ++n)
        name = archive + "-ripreso-" + std::to_string(n);
    return fs::path(program_folder()) / name / (name + ".SOLV");
}

std::string resume_backup(const std::string& path)
{
    const fs::path archive = new_archive_for(path);
    if (!agreed(MGetString(id("BKRE"), {archive.stem().string()}), "&Crea e apri"))
        return {};
    Result copied = make_private_folder(archive.parent_path());
    if (copied.ok())
        copied = FADataCopy(archive, path, 0);
    keep_private(archive);
    if (tell_failure(copied, MGetString(id("BKRN"))).ok())
        return archive;
    std::error_code ignored;
    fs::remove(archive.parent_path(), ignored);
    return {};
}

void remind_of_backup()
{
    changes_copied = changes_of_cards();
    std::error_code unreadable;
    is_owed = fs::exists(owing_mark(), unreadable);
    std::ofstream {owing_mark()};
    const DayNumber last = common_data()[CMMN::last_backup];
    if (last == 0)  // a new company has nothing to lose yet
        ignore(note_today(), "the next opening tries again");
    else if (configured(configuration::reminds_of_backup)
        && today() - last >= configured(configuration::reminder_days)
        && agreed(MGetString(id("BKUP"), {date_text(last, date_form::separators | date_form::full_year)}),
            "&Fai la copia", "&Più tardi"))
        do_backup();
}

void back_up_what_changed()
{
    if ((is_owed || changes_of_cards() != changes_copied) && !back_up(backup_file()).ok())
        return;
    std::error_code ignored;  // then the next session makes a copy too many
    fs::remove(owing_mark(), ignored);
}

}
