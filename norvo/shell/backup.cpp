#include "norvo/shell/backup.h"

#include "common/backup.h"
#include "database/client.h"
#include "database/damaged_copy.h"
#include "database/engine.h"
#include "database/network/servers.h"
#include "kt4/base/date.h"
#include "kt4/files/file.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/file_box.h"
#include "kt4/windows/program_record.h"
#include "norvo/cards/opening.h"
#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/lost_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "norvo/exchange/link_settings.h"
#include "norvo/exchange/schedule.h"
#include "norvo/prints/job.h"
#include "norvo/prints/selection.h"
#include "norvo/sales/replaced_archive.h"
#include "norvo/session/alerts.h"
#include "norvo/session/clock.h"
#include "norvo/session/company_records.h"
#include "norvo/session/configuration.h"
#include "norvo/session/paths.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/session.h"
#include "norvo/session/status.h"
#include "norvo/session/unattended.h"
#include "norvo/shell/company.h"
#include "norvo/shell/record_files.h"
#include "norvo/shell/settings.h"
#include "norvo/upkeep/backup_file.h"

#include <algorithm>
#include <filesystem>
#include <memory>
#include <optional>
#include <ranges>

namespace norvo {

namespace fs = std::filesystem;

static constexpr const char* archive_ending = ".SOLV";
static constexpr Code archive_type = id("NORV");

static bool is_packed(const fs::path& path)
{
    return path.extension() == backup_ending;
}

static std::string backup_file()
{
    database::give_identity_to_open_archive();
    return todays_copy(
        backup_folder(program_folder(), zrt_udp.archive_name, database::identity_of_open_archive()),
        zrt_udp.archive_name);
}

CopyProgress shown_progress(Code message)
{
    static constexpr int steps = 100;
    struct Shown {
        std::optional<PleaseWait> window;
        std::int64_t done = 0;
    };
    return [message, shown = std::make_shared<Shown>()](std::int64_t done, std::int64_t of) {
        if (!shown->window)
            shown->window.emplace(MGetString(message), steps, Waits::can_be_stopped);
        const std::int64_t now = done * steps / std::max<std::int64_t>(of, 1);
        if (now < shown->done) {  // the next part of the work
            shown->window->begin_phase(MGetString(message), steps);
            shown->done = 0;
        }
        for (; shown->done < now; ++shown->done)
            shown->window->step();
        return shown->window->stopped();
    };
}

// The first day whose work is in no backup. The archive itself knows it: so does the next session after a
// power cut, and a colleague at another desk. 0 where there is none.
static DayNumber uncopied_since()
{
    ignore(ZRTUpdate_Local_CmmnData(zrt_udp.common), "as it was read last");
    return common_data()[CMMN::uncopied_since];
}

// Reminders count from the day noted here.
static Result note_copy_of_today(bool has_all)
{
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); read < 0)
        return read;
    common_data().set(CMMN::last_backup, today()).set(CMMN::uncopied_since, has_all ? 0 : today());
    return ZRTWrite_CmmnData(zrt_udp.common);
}

// Answers where the copy lies. The plain one is whole already: it goes only when the packed one stands in its
// place, and is good enough where that one can't. Then last week's goes, which would be taken for today's.
static std::string pack(const std::string& plain, const std::string& packed)
{
    const Result written = write_backup(plain, packed, zrt_udp.archive_name + archive_ending,
        database::identity_of_open_archive(), shown_progress(text_id::BKPA));
    std::error_code ignored;  // then a copy too many stays
    fs::remove(written.ok() ? plain : packed, ignored);
    if (!written.ok())
        return plain;
    keep_private(packed);
    return packed;
}

// A damaged archive is copied apart: its good copies stay, and what was written since isn't in danger either.
// `file` gets the path of the copy.
static Result copy_archive(std::string& file)
{
    mark_saved_cards();
    const std::int64_t changes = database::changes_of_archive();
    const std::string plain = fs::path(file).replace_extension(archive_ending);
    Result copied = make_private_folder(fs::path(file).parent_path());
    if (copied.ok())
        copied = back_up_archive(plain);
    if (!copied.ok())
        return copied;
    const bool is_whole = copied != database::copied_apart;
    const std::string copy = is_whole ? plain : database::damaged_copy_of(plain);
    keep_private(copy);
    file = is_whole ? pack(plain, file) : copy;
    // What colleagues have written meanwhile may not be in it.
    const bool has_all = database::changes_of_archive() == changes;
    ignore(note_copy_of_today(has_all), "the next copy comes too early, no more");
    return copied;
}

// Nothing where the user stopped it.
static Result tell_what_is_wrong(Result copied, const std::string& file)
{
    if (copied == database::copied_apart)
        GenericAlert(MGetString(id("BKDA"), {file}), 1, id("fmbt"));
    return tell_failure(copied, MGetString(id("BKNO"), {file}));
}

static Result back_up(std::string& file)
{
    const Result copied = copy_archive(file);
    return tell_what_is_wrong(copied, file);
}

// Closing the archive renews the copy of the day: the one that somebody wanted, perhaps before a risky job,
// has a name of its own too.
static std::string kept_as_made(const fs::path& copy)
{
    const fs::path kept = copy.parent_path() / (copy.stem().string() + "-a-mano" + copy.extension().string());
    return keep_under_another_name(copy, kept).ok() ? kept.string() : std::string();
}

void do_backup()
{
    std::string file = backup_file();
    const Result copied = back_up(file);
    if (!copied.ok() || copied == database::copied_apart)
        return;
    const std::string kept = kept_as_made(file);
    GenericAlert(
        MGetString(kept.empty() ? id("BKOK") : text_id::BKHA, {kept.empty() ? file : kept}), 0, id("cont"));
}

void make_todays_copy()
{
    std::string file = backup_file();
    ignore(back_up(file), "it has been told");
}

// ---- Back from a copy

static Result tell_restoring(Result result, const std::string& what)
{
    const std::string why = backup_error_text(result);
    if (result == stopped_by_caller || why.empty())
        return result == stopped_by_caller ? result : tell_failure(result, what);
    GenericAlert(what + "\n\n" + why, 1, id("fmbt"));
    return result;
}

bool is_backup(const std::string& path)
{
    const fs::path folder = fs::path(path).parent_path();
    std::error_code missing;
    return is_packed(path)
        || (folder.filename().string().starts_with(backup_folder_mark)
            && fs::equivalent(
                folder.parent_path(), program_folder(), missing));  // by whatever way he came there
}

// ---- The exchange with another branch goes on from there, by whichever way a copy is taken back

// What that one has sent since the copy was made is sent once: it is still in the folder beside. What was
// written here has to come back from there.
static void bring_back_exchanged(const fs::path& archive, std::time_t made)
{
    if (made == 0 || is_of_earlier_kind(archive))  // by an installation that exchanged nothing
        return;
    const Kt2DateTime copied = Kt2LocalOSToDateTime(made);
    Result result = database::note_taken_back(archive, copied);
    for (const fs::path& beside : {archive.parent_path(), fs::path(program_folder())})
        if (result.ok())
            result = read_again_since((beside / (archive.stem().string() + "_In/")).string(), copied);
    ignore(tell_failure(result, MGetString(text_id::BKAR)), "it is told");
}

// What he has to know who works on in an archive that was made of a copy, and isn't open yet; empty where it
// exchanges nothing, or he is asked once it is open.
static std::string about_exchange(const std::string& archive)
{
    if (dati_conf_qvlk().gets_cards() && exchanged_archive() == archive)
        return what_comes_back(archive);
    if (dati_conf_qvlk().gets_cards() && is_copy_of_exchanged(archive))
        return exchanged_archive_is_lost() ? MGetString(text_id::BKXG) + "\n\n" + what_comes_back(archive)
                                           : std::string();
    const database::ExchangedCards cards = database::exchanged_by_archive(archive);
    return cards.archives != 0 || cards.new_cards  // on the computer where the copy was made
        ? MGetString(text_id::BKXN) + "\n\n" + what_comes_back(archive)
        : std::string();
}

void ask_who_exchanges()
{
    if (!dati_conf_qvlk().gets_cards())
        return;
    if (holds_the_archive() && exchanges_open_archive() && ask_if_copied() > 0)
        tell_that_it_goes_on();
    if (!open_archive_may_exchange() || last_archive() != zrt_udp.company_file)
        return;
    const std::string former = fs::path(exchanged_archive()).stem();
    const std::string question = MGetString(text_id::BKXO, {former, zrt_udp.archive_name}) + "\n\n"
        + what_comes_back(zrt_udp.company_file);
    if (agreed(question, "&Passa lo scambio", "&Lascia com'è"))
        ignore(tell_failure(exchange_open_archive(), MGetString(text_id::BKAR)), "it is told");
    else
        ignore(leave_exchange_as_it_is(), "he is asked once more");
}

// ---- An archive beside it, in which work goes on

static fs::path new_archive_for(const fs::path& backup, const BackupHeader& header)
{
    const std::string folder = backup.parent_path().filename();
    const std::string otherwise = folder.starts_with(backup_folder_mark)
        ? folder.substr(backup_folder_mark.size())
        : backup.stem().string();
    const std::string archive = fs::path(plain_file_name(header.name, otherwise + archive_ending)).stem();
    return new_archive(archive + "-ripreso");
}

static std::time_t time_of_change(const std::string& file)
{
    FAFileInfo about;
    return FAGetInfo(file, about).ok() ? about.modified : 0;
}

// For who works on in a copy, and has no other branch that sends back what was written since.
static std::string about_lost_work(std::time_t copied)
{
    return copied == 0 ? std::string()
                       : "\n\n" + MGetString(text_id::BKSI, {day_in_words(Kt2LocalOSToDateTime(copied).day)});
}

std::string resume_backup(const std::string& path)
{
    BackupHeader header;
    if (is_packed(path) && !tell_restoring(read_backup_header(path, header), MGetString(id("BKRN"))).ok())
        return {};
    const fs::path archive = new_archive_for(path, header);
    const std::time_t made = is_packed(path) ? header.about.modified : time_of_change(path);
    const std::string lost = dati_conf_qvlk().gets_cards() ? "" : about_lost_work(made);
    if (!agreed(MGetString(id("BKRE"), {archive.string()}) + lost, "&Crea e apri"))
        return {};
    Result copied = make_private_folder(archive.parent_path());
    if (copied.ok())
        copied = is_packed(path)
            ? restore_one_backupfile(path, archive, archive_type, header, shown_progress(id("EXPD")))
            : FADataCopy(archive, path, 0, shown_progress(id("EXPD")));
    keep_private(archive);
    if (!tell_restoring(copied, MGetString(id("BKRN"))).ok()) {
        std::error_code ignored;
        fs::remove(archive.parent_path(), ignored);
        return {};
    }
    if (is_of_earlier_kind(archive))
        return take_up_unpacked(archive);
    bring_back_exchanged(archive, made);
    if (const std::string about = about_exchange(archive); !about.empty())
        say_outcome(about);
    return archive;
}

// ---- In its place

// Where the archive lies that the copy was made of, as far as is known.
static fs::path folder_for(const std::string& name, const BackupHeader& header)
{
    const fs::path last = last_archive();
    const bool is_of_last = !last.empty() && last.filename() == name && header.seal
        && header.seal->identity == database::identity_of_archive(last);
    const fs::path own_folder = fs::path(program_folder()) / fs::path(name).stem();
    std::error_code unreadable;
    return is_of_last                              ? last.parent_path()
        : fs::is_directory(own_folder, unreadable) ? own_folder
                                                   : fs::path(program_folder());
}

// The archive that is to come, or none when the person changes his mind.
static std::string choose_destination(const std::string& backup, const BackupHeader& header)
{
    const std::string name
        = plain_file_name(header.name, fs::path(backup).filename().string() + ".exp" + archive_ending);
    const fs::path folder = folder_for(name, header);
    std::error_code unreadable;
    fs::path proposed = folder / name;
    if (company_is_open() && fs::equivalent(proposed, zrt_udp.company_file, unreadable))
        for (int n = 2; fs::exists(proposed, unreadable); ++n)
            proposed = folder / (fs::path(name).stem().string() + '-' + std::to_string(n) + archive_ending);
    return WPU_PutFileBox(
        {{archive_type, "Archivio Norvo", archive_ending + 1}}, "Nomina l'archivio", proposed.string());
}

// The copies of the archive that was open last.
static std::string likely_folder()
{
    const fs::path folder
        = fs::path(program_folder()) / (backup_folder_mark + fs::path(last_archive()).stem().string());
    std::error_code unreadable;
    return (fs::is_directory(folder, unreadable) ? folder.string() : program_folder()) + '/';
}

// Beside the archive that the copy was made of. Both would keep their copies in one folder, and replace each
// other's.
static bool is_a_second_one(const fs::path& archive)
{
    const std::int64_t identity = database::identity_of_archive(archive);
    const fs::path at_home = fs::path(program_folder()) / archive.stem() / archive.filename();
    std::error_code missing;
    for (const fs::path& other : {at_home, fs::path(last_archive())})
        if (identity != 0 && !fs::equivalent(other, archive, missing)
            && database::identity_of_archive(other) == identity)
            return true;
    return false;
}

// Where the archive stays whose place the copy takes: what was written since is nowhere else. Empty when
// there is none.
static std::string place_for_replaced(const fs::path& archive)
{
    std::error_code unreadable;
    if (!fs::exists(archive, unreadable))
        return {};
    const auto place = [&](const std::string& number) {
        return archive.parent_path()
            / (archive.stem().string() + replaced_mark + number + archive.extension().string());
    };
    fs::path kept = place("");
    for (int n = 2; fs::exists(kept, unreadable); ++n)
        kept = place('-' + std::to_string(n));
    return kept;
}

// A copy of another firm's archive may have been named like this one by a slip.
static bool may_take_place_of(const fs::path& archive, const BackupHeader& header)
{
    const std::string own = fs::path(plain_file_name(header.name, {})).stem().string();
    std::error_code unreadable;
    return own.empty() || own == archive.stem().string() || !fs::exists(archive, unreadable)
        || (header.seal && header.seal->identity == database::identity_of_archive(archive))
        || agreed(MGetString(text_id::BKAL, {own, archive.stem().string()}), "&Sostituisci");
}

static std::string in_words(const std::vector<std::string>& issued)
{
    constexpr std::size_t told = 8;
    std::string documents;
    for (const std::string& document : issued | std::views::take(told))
        documents += '\n' + document;
    return "\n\n" + MGetString(text_id::BKIS, {std::to_string(issued.size())}) + documents
        + (issued.size() > told ? "\n…" : "");
}

void expand_sqzed()
{
    const std::string backup
        = WPU_GetFileBox({{id("SQZZ"), "Norvo Compresso", backup_ending + 1}}, "Espandi:", likely_folder());
    if (backup.empty())
        return;
    BackupHeader header;
    const Result read = read_backup_header(backup, header);
    const std::string archive = read.ok() ? choose_destination(backup, header) : backup;
    if (archive.empty() || (read.ok() && !may_take_place_of(archive, header)))
        return;
    const std::string replaced = place_for_replaced(archive);
    const Result made = read.ok()
        ? restore_one_backupfile(backup, archive, archive_type, header, shown_progress(id("EXPD")), replaced)
        : read;
    const std::string name = fs::path(archive).stem();
    if (!tell_restoring(made, MGetString(text_id::BKEN, {name})).ok())
        return;
    std::vector<std::string> issued;
    if (!replaced.empty() && header.seal && header.seal->identity == database::identity_of_archive(replaced))
        issued = issued_since_copy(archive, replaced);
    if (!replaced.empty()) {  // the copy is the firm's archive now, whichever of them was open last
        ignore(database::note_taken_back(replaced, moment_now()), "it is damaged");
        database::forget_identity(replaced);
    }
    const std::string exchange = about_exchange(archive);
    bring_back_exchanged(archive, header.about.modified);
    const bool is_second = is_a_second_one(archive);
    if (is_second)
        database::forget_identity(archive);
    std::string outcome = MGetString(text_id::BKEX, {name, archive});
    if (!is_second && exchange.empty())
        outcome += about_lost_work(header.about.modified) + (issued.empty() ? "" : in_words(issued));
    if (!replaced.empty())
        outcome += "\n\n" + MGetString(text_id::BKRP, {replaced});
    if (!exchange.empty())
        outcome += "\n\n" + exchange;
    if (confirmed(outcome + "\n\n" + MGetString(text_id::BKAP), "&Apri"))
        ignore(do_opencompany(archive), "it is told");
}

// ---- Those that are due

// As uncopied_since(), where it is to be told at this desk: from the next day on, once a day.
static DayNumber late_since()
{
    const DayNumber since = uncopied_since();
    const std::string told = zrt_udp.archive_name + ' ' + day_in_words(today());
    if (since == 0 || since >= today() || get_ctring_from_prefs(kept_text::late_backup) == told)
        return 0;
    put_ctring_from_prefs(kept_text::late_backup, told);
    return since;
}

// Earlier versions left a file in the program's folder as long as they owed the archive a copy.
static void take_over_earlier_mark()
{
    const fs::path mark = fs::path(program_folder()) / ('.' + zrt_udp.archive_name + ".da-copiare");
    std::error_code unreadable;
    if (!fs::exists(mark, unreadable))
        return;
    if (uncopied_since() == 0) {
        common_data().set(CMMN::uncopied_since, today());
        if (!ZRTWrite_CmmnData(zrt_udp.common).ok())
            return;  // the next opening tries again
    }
    fs::remove(mark, unreadable);
}

static DayNumber looked_at = 0;  // whether a copy is due

void remind_of_backup()
{
    looked_at = today();
    const DayNumber last = common_data()[CMMN::last_backup];
    if (last == 0) {  // a new company has nothing to lose yet
        ignore(note_copy_of_today(true), "the next opening tries again");
        return;
    }
    take_over_earlier_mark();
    if (const DayNumber late = late_since())  // a question would keep all idle work waiting for its answer
        offer_at_desk(MGetString(text_id::BKLT, {day_in_words(late)}), "&Fai la copia", do_backup);
    else if (configured(configuration::reminds_of_backup)
        && today() - last >= configured(configuration::reminder_days)
        && agreed(MGetString(id("BKUP"), {day_in_words(last)}), "&Fai la copia", "&Più tardi"))
        do_backup();
}

static constexpr std::uint32_t minute = 60 * 60;

static void back_up_in_pause(std::uint32_t pause)
{
    if (pause < 10 * minute)
        return;
    looked_at = today();
    if (uncopied_since() == 0)
        return;
    std::string file = backup_file();
    const Result copied = copy_archive(file);
    const Unattended nobody;  // an alert would keep the exchange of files and the next copies waiting
    ignore(tell_what_is_wrong(copied, file), "it is told to who comes");
    for (const std::string& said : nobody.said)
        tell_at_desk(said);
}

// At the archive's own desk perhaps nobody sees that its copies fail.
static void tell_colleague(std::uint32_t pause)
{
    constexpr Milliseconds morning = 6 * 60 * 60 * 1000;  // before, the copy of the night may be on its way
    if (pause > minute || time_now() < morning || !database::server_is_answering())
        return;
    looked_at = today();
    if (const DayNumber late = late_since())
        tell_at_desk(MGetString(text_id::BKLT, {day_in_words(late)}) + ' ' + MGetString(text_id::BKLD));
}

void look_after_backups()
{
    if (looked_at == today() || !company_is_open() || question_waits())
        return;
    const std::uint32_t pause = platform::ticks() - AppPars.lastKeyTicks;
    holds_the_archive() ? back_up_in_pause(pause) : tell_colleague(pause);
}

void back_up_what_changed()
{
    if (uncopied_since() != 0)
        make_todays_copy();
}

}
