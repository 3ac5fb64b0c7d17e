#include "norvo/shell/backup.h"

#include "database/client.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/platform/desktop.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"
#include "records/CMMN.h"

#include <filesystem>

namespace norvo {

namespace fs = std::filesystem;

static constexpr int days_between_reminders = 5;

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

void do_backup()
{
    const std::string file = backup_file();
    const std::string name = fs::path(file).filename();
    platform::set_busy(true);
    const Result copied = back_up_archive(file);
    platform::set_busy(false);
    if (copied < 0) {
        Kt2Err(copied, id("QXKP"), MGetString(id("BKNO"), {name}), 0);
        return;
    }
    if (const Result noted = note_today(); noted < 0)
        Kt2Err(noted, id("QXKP"), {}, 0);
    GenericAlert(id("fmbt"), MGetString(id("BKOK"), {name}), 0);
}

void remind_of_backup()
{
    const auto last = load_little<DayNumber>(last_backup().data());
    if (last == 0)  // a new company has nothing to lose yet
        ignore(note_today(), "the next opening tries again");
    else if (today() - last >= days_between_reminders
        && GenericAlert(id("nosi"), MGetString(id("BKUP"))) == 0)
        do_backup();
}

}
