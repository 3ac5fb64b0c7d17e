#include "norvo/shell/backup.h"

#include "database/client.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "norvo/session/configuration.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "records/CMMN.h"

#include <filesystem>

namespace norvo {

namespace fs = std::filesystem;

static std::span<std::byte> last_backup()
{
    return CMMN::CMcs.in(std::span<std::byte>(zrt_udp.common));
}

// Next week's copy of the same day replaces this one.
static std::string backup_file()
{
    const fs::path folder = fs::path(program_folder()) / ("BackUp " + zrt_udp.archive_name);
    std::error_code ignored;  // a folder that can't be made refuses the copy
    fs::create_directories(folder, ignored);
    return folder / (zrt_udp.archive_name + '_' + std::to_string(Kt2DayOfWeek(today())) + ".SOLV");
}

// Reminders count from the day noted here.
static Result note_today()
{
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); read < 0)
        return read;
    store_little<DayNumber>(last_backup().data(), today());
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

// Answers database::code::cancelled when the user stopped it; another failure has been told.
static Result back_up(const std::string& file)
{
    const std::int32_t changes = changes_of_cards();
    const Result copied = back_up_archive(file);
    if (copied == database::code::cancelled)
        return copied;
    if (copied < 0) {
        Kt2Err(copied, id("QXKP"), MGetString(id("BKNO"), {fs::path(file).filename().string()}), 0);
        return copied;
    }
    changes_copied = changes;
    if (const Result noted = note_today(); noted < 0)
        Kt2Err(noted, id("QXKP"), {}, 0);
    return copied;
}

void do_backup()
{
    const std::string file = backup_file();
    if (back_up(file) >= 0)
        GenericAlert(MGetString(id("BKOK"), {fs::path(file).filename().string(), zrt_udp.archive_name}), 0,
            id("cont"));
}

void remind_of_backup()
{
    changes_copied = changes_of_cards();
    const auto last = load_little<DayNumber>(last_backup().data());
    if (last == 0)  // a new company has nothing to lose yet
        ignore(note_today(), "the next opening tries again");
    else if (configured(configuration::reminds_of_backup)
        && today() - last >= configured(configuration::reminder_days)
        && GenericAlert(
               MGetString(id("BKUP"), {date_text(last, date_form::separators | date_form::full_year)}), 1,
               id("nosi"))
            == 0)
        do_backup();
}

void back_up_what_changed()
{
    if (changes_of_cards() != changes_copied)
        ignore(back_up(backup_file()), "the user was told, or stopped it himself");
}

}
