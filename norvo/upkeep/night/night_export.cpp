/*
 * Exports the books each night from a restored backup, so that the archive people work in isn't
 * the one being read. watch_for_night() comes first: it keeps the shell's doors, starts the log,
 * reads the settings and registers the timed work. When the time comes, the open company is
 * closed, today's backup is found and restored under another name, its books are exported, and the
 * company is opened again. Settings, doors and log file are shared by all these steps, and
 * failures are told in the log.
 */
#include "norvo/upkeep/night/night_export.h"

#include "database/engine.h"
#include "kt4/base/date.h"
#include "kt4/base/text.h"
#include "kt4/files/file.h"
#include "norvo/exchange/books/dump.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/scheduled_times.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/unattended.h"
#include "norvo/upkeep/backup_file.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace norvo {

namespace fs = std::filesystem;

static constexpr Code archive_type = id("NORV");
static constexpr const char* archive_ending = ".SOLV";

// Filled by get_ready(). If no settings file is found, only the time is used from here, and
// settings_of_tonight() makes up the rest.
static NightSettings settings;
static NightDoors doors;
static FileSpec log_file;

// ---- The log

static void begin_log()
{
    const fs::path folder = fs::path(settings_folder()) / "Logs";
    ignore(make_private_folder(folder), "then there is no log");
    const Kt2DateTime now = moment_now();
    // Day and time are in the name, so a later start doesn't write into an earlier log.
    log_file = folder / formatted("dumal-export-%#+T%#D.txt", now.time, now.day);
    // Opened and closed at once to create the file, so that it is private before the first message
    // goes in.
    std::ofstream {log_file};
    keep_private(log_file);
}

// ---- Settings

static FileSpec folder_in(const std::string& line)
{
    // A line may hold a file URL or a plain path; what can't be read as a URL is taken as it
    // stands.
    FileSpec folder;
    if (!FAFileSpecFromURLString(folder, line).ok())
        folder = line;
    // Names are simply appended to these folders later, so the slash has to be there.
    return folder.ends_with('/') ? folder : folder + '/';
}

static bool read_line(std::istream& in, std::string& line)
{
    // What goes beyond this is still read but dropped. Stopping there would make the rest of the
    // line look like the next one.
    constexpr std::size_t longest = 1024;
    line.clear();
    int next = in.get();
    // An empty line is there as well; false means only that the file had ended before it.
    const bool is_there = next != std::istream::traits_type::eof();
    for (; next != std::istream::traits_type::eof() && next != '\r' && next != '\n'; next = in.get())
        if (line.size() < longest)
            line += static_cast<char>(next);
    // A return with a newline is one line end. Without this step the newline would count as an
    // empty line and shift all settings behind it.
    if (next == '\r' && in.peek() == '\n')
        in.get();
    return is_there;
}

NightSettings read_night_settings(const FileSpec& file)
{
    NightSettings read;
    std::ifstream in(file, std::ios::binary);
    std::string archive, copies, restored, time;
    // The order is fixed: archive, folder of the copies, folder for the restored file, time. If
    // one is missing, or the first has no usable name, none of them counts.
    read.are_given = read_line(in, archive) && read_line(in, copies) && read_line(in, restored)
        && read_line(in, time) && !plain_file_name(archive, {}).empty();
    if (!read.are_given)
        return read;
    read.archive = plain_file_name(archive, {});
    read.copies = folder_in(copies);
    read.restored = folder_in(restored);
    // A short time leaves the usual one, and a long one is cut to its length. If that has five
    // characters, "02:30:00" becomes "02:30", and "2:30" is ignored.
    if (time.size() >= read.time.size())
        read.time = time.substr(0, read.time.size());
    return read;
}

// Without them it is the archive that was open last, and all lies where the companies do.
static NightSettings settings_of_tonight()
{
    if (settings.are_given)
        return settings;
    NightSettings usual;
    // The name without folder and ending: "/x/Ditta.SOLV" gives "Ditta". It is empty if there was
    // no last archive, and export_todays_copy() stops at that.
    usual.archive = fs::path(doors.last_archive()).stem();
    usual.copies = usual.restored = program_folder() + '/';
    return usual;
}

// ---- The night

// Settings name an archive that may never have been open here: its copies are found by that name alone.
static fs::path copies_of_archive(const NightSettings& tonight)
{
    if (tonight.are_given)
        return fs::path(tonight.copies) / (backup_folder_mark + tonight.archive);
    const std::int64_t identity = database::identity_of_archive(doors.last_archive());
    return backup_folder(tonight.copies, tonight.archive, identity);
}

// Where the archive has no folder of its own they lie in that of all.
static FileSpec todays_copy(const NightSettings& tonight)
{
    const fs::path own = copies_of_archive(tonight);
    // With this the check doesn't throw, and a folder that can't be looked at counts as missing.
    std::error_code unreadable;
    return todays_copy(fs::is_directory(own, unreadable) ? own.string() : tonight.copies, tonight.archive);
}

// Goes by the day the file was last modified. A file that tells nothing about itself isn't of
// today.
static bool is_of_today(const FileSpec& file)
{
    FAFileInfo about;
    return FAGetInfo(file, about).ok() && Kt2LocalOSToDateTime(about.modified).day == today();
}

static Result restore(const FileSpec& copy, const NightSettings& tonight, FileSpec& archive)
{
    BackupHeader header;
    if (const Result read = read_backup_header(copy, header); !read.ok()) {
        vam_debug_log_message(formatted("ERRORE: read_backup_header result = %d", read.code));
        return read;
    }
    // The prefix keeps the restored file apart from the archive itself, which may lie in the same
    // folder: "Ditta.SOLV" is restored as "Dumal-Ditta.SOLV".
    archive = tonight.restored + "Dumal-" + plain_file_name(header.name, tonight.archive + archive_ending);
    vam_debug_log_message("INFO: pathname backup file = " + copy);
    vam_debug_log_message("INFO: pathname restore file = " + archive);
    vam_debug_log_message("INFO: inizio restore file");
    const Result restored = restore_one_backupfile(copy, archive, archive_type, header);
    if (!restored.ok())
        vam_debug_log_message(formatted("ERRORE: restore file result = %d", restored.code));
    else
        vam_debug_log_message("INFO: fine restore file");
    // Done after a failure too, since part of the archive may have been written by then.
    keep_private(archive);
    return restored;
}

// Runs inside doors.work_in(), when the restored archive is open already; so its first message can
// say that opening is over.
static Result export_books()
{
    vam_debug_log_message("INFO: fine apertura archivio");
    vam_debug_log_message("INFO: inizio esportazione per Dumal");
    const auto lots
        = is_on(program_option::reseller) ? books::Export::Lots::of_reseller : books::Export::Lots::ours;
    const Result exported = dump_data_in_json(lots, DatedBy::day);
    if (exported.ok())
        vam_debug_log_message("INFO: fine esportazione per Dumal");
    else
        vam_debug_log_message(formatted("ERRORE: esportazione result = %d", exported.code));
    return exported;
}

static void export_todays_copy()
{
    const Unattended nobody;
    const NightSettings tonight = settings_of_tonight();
    const FileSpec copy = todays_copy(tonight);
    if (tonight.archive.empty() || FAFileExists(copy) != 1)
        return vam_debug_log_message("ERRORE: backup file non trovato");
    // An older copy would pass off yesterday's books as today's.
    if (!is_of_today(copy))
        return vam_debug_log_message("ERRORE: backup con data non aggiornata");
    FileSpec archive;
    if (!restore(copy, tonight, archive).ok())
        return;
    vam_debug_log_message("INFO: inizio apertura archivio");
    // Tells an archive that didn't open from an export that failed. The result alone can't, and
    // export_books() has logged its own failure already.
    bool was_open = false;
    const Result done = doors.work_in(archive, [&] {
        was_open = true;
        return export_books();
    });
    if (!was_open)
        vam_debug_log_message(formatted("ERRORE: apertura archivio result = %d", done.code));
    // Messages that would have waited for somebody to answer were collected by `nobody` and go to
    // the log.
    for (const std::string& said : nobody.said)
        vam_debug_log_message(said);
}

void batch_export_dumal()
{
    const Unattended nobody;
    // If the company stays open, nothing has been changed, and there is nothing to open again.
    if (!doors.close_company())
        return vam_debug_log_message("Impossibile chiudere l'archivio");
    export_todays_copy();
    // Opened again however the export went, as whoever comes in the morning expects his company. A
    // shell without this door counts as a success.
    if (const Result opened = doors.open_again ? doors.open_again() : Result(0); !opened.ok())
        vam_debug_log_message(formatted("ERRORE: riapertura archivio result = %d", opened.code));
}

// A machine that slept wakes when somebody sits down at it: his company doesn't close then.
static void export_if_in_time()
{
    constexpr Milliseconds day = 24 * 60 * 60 * 1000;
    constexpr Milliseconds longest_delay = 60 * 60 * 1000;
    // The day is added because a remainder may be negative. Set for 23:30 and run at 00:10, it
    // gives 40 minutes and exports. Set for 02:00 and run at 09:00, it gives 7 hours and waits for
    // the next night.
    const Milliseconds delay = (moment_now().time - time_of(settings.time) + day) % day;
    if (delay > longest_delay)
        vam_debug_log_message("INFO: orario export passato da più di un'ora, export rinviato a domani");
    else
        batch_export_dumal();
}

static bool is_ready = false;

// At the program's start, or as soon as it is switched on.
static void get_ready()
{
    // While the option is off nothing is marked as ready, so a later call can still do the work.
    if (is_ready || !is_on(program_option::nightly_books))
        return;
    // From here on the settings file isn't read again until watch_for_night() is called anew.
    is_ready = true;
    // Before the first message, which needs the log's path.
    begin_log();
    if (vam_pref_file_is_present(program_folder() + "/vam_prefs.txt", settings)) {
        vam_debug_log_message("INFO: file di configurazione presente");
        vam_debug_log_message("INFO: pathname vam_backup_fs = " + settings.copies);
        vam_debug_log_message("INFO: pathname vam_restore_fs = " + settings.restored);
        vam_debug_log_message(
            "INFO: vam_stripfname = " + settings.archive + ", orario export = " + settings.time);
    } else {
        vam_debug_log_message("INFO: file di configurazione non presente");
    }
}

void watch_for_night(const NightDoors& shell)
{
    // The doors must be in place before the work is registered, because the export goes through
    // them.
    doors = shell;
    is_ready = false;
    get_ready();
    // The times are asked for through get_ready(), so switching the option on later starts the log
    // and reads the settings before the time is taken from them.
    add_timed_work({.is_wanted = [] { return is_on(program_option::nightly_books); },
        .needs_company = false,
        .times = [] { return get_ready(), std::pair(settings.time, settings.time); },
        .run = export_if_in_time});
}

}

bool vam_pref_file_is_present(const FileSpec& file, norvo::NightSettings& settings)
{
    // The caller's settings are replaced even if the answer is false.
    settings = norvo::read_night_settings(file);
    return settings.are_given;
}

void vam_debug_log_message(std::string_view text)
{
    const Kt2DateTime now = norvo::moment_now();
    // Opened and closed for each message, so that what has been said is in the file even if the
    // program ends in the middle of the night's work.
    std::ofstream(norvo::log_file, std::ios::app | std::ios::binary)
        << formatted("%#D %#+T ", now.day, now.time) << text << "\r\n";
}
