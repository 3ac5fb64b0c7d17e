/*
 * Takes an archive apart into a folder of files, puts such a folder together again, and makes a
 * new archive from a set that was put together or comes from an earlier installation. Exploding
 * and imploding build their result in a private room beside the target and move it into place once
 * it is whole. A database::Move goes through each of these steps: it takes the progress in and
 * brings back the list of what was left behind. That list is then told in an alert and written to
 * a log beside the result. An empty path as an answer means that there is nothing to go on with.
 */
#include "norvo/shell/record_files.h"

#include "common/salvage.h"
#include "database/archive.h"
#include "database/client.h"
#include "database/damaged_copy.h"
#include "database/record_files.h"
#include "kt4/files/replace.h"
#include "kt4/platform/desktop.h"
#include "kt4/windows/file_box.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/error_file.h"
#include "norvo/session/paths.h"
#include "norvo/session/quiet_errors.h"
#include "norvo/session/session.h"
#include "norvo/shell/backup.h"
#include "norvo/shell/company.h"

#include <algorithm>
#include <filesystem>

namespace norvo {

namespace fs = std::filesystem;

// Each has its own: imploding the same folder leaves the list of what wasn't exploded.
static constexpr const char* exploding_errors = "_expl_err.log";
static constexpr const char* imploding_errors = "_impl_err.log";
static constexpr const char* imploded_name = "_Tam_";
static constexpr const char* container_ending = ".NORV";

// ---- What didn't come along

static std::string name_of(const database::LeftBehind& one)
{
    // These codes name things other than an archive, so they are looked for first. A hit answers
    // its text alone, without company, record or extent of the loss.
    static constexpr std::pair<Code, Code> beside[] = {{database::beside::area, text_id::LEBA},
        {database::beside::password, text_id::LEPW}, {database::beside::setting, text_id::LEST},
        {database::beside::leaving, text_id::LELV}, {database::beside::arrived, text_id::LEAR}};
    const auto* const known = std::ranges::find(beside, one.archive, &std::pair<Code, Code>::first);
    if (known != std::end(beside))
        return MGetString(known->second);
    // An archive that isn't known here is still named, by its code as text.
    const database::Archive* archive = database::find_archive(one.archive);
    std::string name = archive ? std::string(archive->name) : code_text(one.archive);
    // The first company goes unmentioned. Record 17 without a code in company 3 becomes "NAME
    // (azienda 3) 17".
    if (one.company > 1)
        name += " (azienda " + std::to_string(one.company) + ')';
    if (one.record != 0)
        name += ' ' + (one.code.empty() ? std::to_string(one.record) : one.code);
    // There is no default, so that a compiler can warn when a new kind of loss has no text here.
    switch (one.lost) {
    case database::Lost::all:
        return name;
    case database::Lost::stock_and_balances:
        return name + ": " + MGetString(text_id::LEBA);
    case database::Lost::all_but_new:
        return name + ": " + MGetString(text_id::LENW);
    case database::Lost::perhaps_the_last:
        return name + ": " + MGetString(text_id::LELA);
    case database::Lost::some:
        return name + ": " + MGetString(text_id::LESO);
    }
    return name;
}

// Two digits for each byte, the high half first and nothing between them: the bytes 10 and 255
// give "0AFF".
static std::string in_hexadecimal(const std::vector<std::byte>& bytes)
{
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string text;
    for (const std::byte byte : bytes) {
        text += digits[std::to_integer<std::size_t>(byte >> 4)];
        text += digits[std::to_integer<std::size_t>(byte & std::byte {15})];
    }
    return text;
}

// Nobody imports this list again: it is read by people, with whatever shows texts.
static void end_lines_as_here(const std::string& path)
{
    std::vector<std::byte> list;
    // A list that is missing or can't be read stays as it is; nobody waits for a result.
    if (!fs::exists(path) || !read_file(path, list).ok())
        return;
    std::ranges::replace(list, std::byte {'\r'}, std::byte {'\n'});
    ignore(replace_file(path, list), "it has the other ends then");
}

// The first ones at once, all of them in a file.
static void tell_left(const std::vector<database::LeftBehind>& left, const std::string& path)
{
    // Of 15 that were left behind, the alert names 12 and its last line counts the other 3 and
    // gives the path. The file names all 15.
    constexpr std::size_t told = 12;
    ErrorFile errors = open_error_file(path);
    std::string text = MGetString(text_id::LEFT);
    for (std::size_t i = 0; i < left.size(); ++i) {
        const std::string name = name_of(left[i]);
        ignore(put_generic_err(errors, left[i].reason, left[i].archive), "the closing says so");
        ignore(put_err_in_file(errors, "// " + name), "the closing says so");
        if (!left[i].beginning.empty())
            ignore(put_err_in_file(errors, "// " + in_hexadecimal(left[i].beginning)), "the closing says so");
        if (i < told)
            text += '\n' + name;
    }
    // Closed before its line ends are changed, because end_lines_as_here reads the list back from
    // the disk and replaces the file.
    close_error_file(errors);
    end_lines_as_here(path);
    if (left.size() > told)
        text += '\n' + MGetString(text_id::LEFM, {std::to_string(left.size() - told), path});
    // This text is added when at least one entry is about a single record or lost only some of its
    // content. Whole archives alone don't bring it.
    if (std::ranges::any_of(left, [](const database::LeftBehind& one) {
            return one.record != 0 || one.lost == database::Lost::some;
        }))
        text += "\n\n" + MGetString(text_id::LERE);
    if (!left.empty())
        GenericAlert(text, 1, id("fmbt"));
}

// ---- Exploding

// The one that was there goes once the new one stands.
static Result put_folder_in_place(const fs::path& whole, const fs::path& folder)
{
    // A folder can't be renamed over one that has something in it, so the present one first steps
    // aside. At every moment either the old or the new one is there under some name.
    const fs::path old = folder.string() + ".old";
    std::error_code failed;
    if (fs::exists(folder, failed)) {
        // What this reports is overwritten by the rename after it. If an older ".old" couldn't be
        // cleared, that rename fails and the present folder stays where it is.
        fs::remove_all(old, failed);
        fs::rename(folder, old, failed);
    }
    if (!failed)
        fs::rename(whole, folder, failed);
    // The code is kept now, since bringing the old folder back uses the same variable again.
    const Result placed = failed ? code_from_errno(failed.value()) : 0;
    if (!placed.ok() && !fs::exists(folder))
        fs::rename(old, folder, failed);
    // The old folder goes last, and failing to delete it doesn't turn the success into a failure.
    if (placed.ok())
        fs::remove_all(old, failed);
    return placed;
}

// A file or a folder, made where nobody else may look until it is whole.
static Result make_whole(const fs::path& path, const std::function<Result(const fs::path& whole)>& fill)
{
    // For "X_exp" the room is "X_exp.new" beside it, and the result grows as "X_exp.new/X_exp".
    // Lying in the same parent folder, it can be put in place by renaming instead of copying.
    const fs::path room = path.string() + ".new";
    const fs::path whole = room / path.filename();
    std::error_code ignored;  // then a copy too many stays
    fs::remove_all(room, ignored);
    Result made = make_private_folder(room);
    if (made.ok())
        made = fill(whole);
    // Done before the move, because afterwards the private room no longer shields it.
    keep_private(whole);
    // What fill has made decides here: a folder takes the way over ".old", a file goes through
    // put_in_place.
    if (made.ok())
        made = fs::is_directory(whole) ? put_folder_in_place(whole, path) : put_in_place(whole, path);
    fs::remove_all(room, ignored);
    return made;
}

// Of the open archive a copy is taken apart, which lies where nobody else may look.
static Result explode(const std::string& archive, const std::string& folder, database::Move& move)
{
    // The files themselves are compared, so the open archive is recognised by another path or a
    // link too. An error counts as "not the same", and the archive is then read directly.
    std::error_code missing;
    if (!company_is_open() || !fs::equivalent(archive, zrt_udp.company_file, missing))
        return database::take_apart(archive, folder, move);
    const fs::path room = fs::path(folder) / "copy";
    const std::string copy = room / "copy.SOLV";
    Result result = make_private_folder(room);
    if (result.ok())
        result = back_up_archive(copy);
    // A backup that is ok may still be copied_apart. Then the file to read is the one that
    // damaged_copy_of names.
    if (result.ok())
        result = database::take_apart(
            result == database::copied_apart ? database::damaged_copy_of(copy) : copy, folder, move);
    // The copy lies inside the folder that is about to become the result, so it has to go before
    // make_whole moves that folder, after a failure too.
    fs::remove_all(room, missing);
    return result;
}

// Answers the folder; empty when there is none.
static std::string explode_hoplex(bool& failed)
{
    const fs::path archive
        = platform::ask_open_file("Esplodi l'archivio:", {"Azienda Norvo", {".SOLV", container_ending}},
            last_archive().empty() ? program_folder() : last_archive())
              .value_or(std::string());
    if (archive.empty())
        return {};
    // "Rossi.SOLV" is taken apart into "Rossi_exp" beside it; name_for relies on this ending when
    // it finds the name again.
    const fs::path folder = archive.parent_path() / (archive.stem().string() + "_exp");
    if (fs::exists(folder) && !agreed(MGetString(text_id::EXRP, {folder.string()}), "&Sostituisci"))
        return {};
    database::Move move {.progress = shown_progress(text_id::EXPL)};
    // make_whole has made only the room around it; the folder itself is made here, before anything
    // is written to it.
    const Result exploded = make_whole(folder, [&](const fs::path& whole) {
        const QuietErrors meanwhile;
        const Result made = make_private_folder(whole);
        return made.ok() ? explode(archive, whole, move) : made;
    });
    move.progress = {};
    // Set only after a real attempt. When the user cancels or won't replace the folder, it stays
    // as the caller left it, and so an empty answer can be told from a failure.
    failed = !tell_failure(exploded, MGetString(text_id::EXNO)).ok();
    if (failed)
        return {};
    // Written once the folder stands in its final place, so that the path shown to the user holds.
    tell_left(move.left, folder / exploding_errors);
    return folder;
}

// ---- An archive of what was put together, or of an earlier installation

// One that was put together is called after the archive that it comes from.
static std::string name_for(const fs::path& path)
{
    // "Rossi_exp/_Tam_.NORV" is called "Rossi", and in a folder without that ending the whole
    // folder name is taken. Any other file keeps its own name.
    const std::string name = path.stem();
    if (name != imploded_name)
        return name;
    const std::string folder = path.parent_path().filename();
    return folder.ends_with("_exp") ? folder.substr(0, folder.size() - 4) : folder;
}

static fs::path new_archive_of(const fs::path& path)
{
    return new_archive(name_for(path) + "-ripreso");
}

// Answers its path; empty when there is none, which has been told.
static std::string make_archive_of(const std::string& path, const fs::path& archive)
{
    // The archive is made straight in its own private folder, without the detour of make_whole.
    // The preset is the template that ships with the program's resources.
    database::Move move {
        .progress = shown_progress(text_id::EXPL), .preset = resource_file("template/SOLVBASE.SOLV")};
    Result made = make_private_folder(archive.parent_path());
    if (made.ok()) {
        const QuietErrors meanwhile;
        made = database::make_archive(path, archive, move);
    }
    move.progress = {};
    if (!made.ok()) {
        std::error_code ignored;
        // This removes a folder only when it is empty, so whatever else lies there is kept.
        fs::remove(archive.parent_path(), ignored);
        // With this failure the last entry of the list is the one that is named as too new.
        if (made == database::code::archive_too_new && !move.left.empty())
            GenericAlert(MGetString(text_id::EALG, {name_of(move.left.back())}), 1, id("fmbt"));
        else
            ignore(tell_failure(made, MGetString(text_id::EANO)), "it is told");
        return {};
    }
    keep_private(archive);
    tell_left(move.left, archive.parent_path() / imploding_errors);
    // This answer has passed ok() above: the archive is there and its path is answered, with a
    // remark for the user.
    if (made == database::without_passwords)
        GenericAlert(MGetString(text_id::EAPW), 0, id("fmbt"));
    return archive;
}

// ---- Imploding

static void implode_hoplex(const std::string& proposed, bool is_exploded)
{
    const fs::path folder = choose_folder("Implodi l'archivio:", proposed);
    if (folder.empty()) {
        // Cancelling here doesn't undo the exploding, so the user is still told where that folder
        // is.
        if (is_exploded)
            say_outcome(MGetString(text_id::EXOK, {proposed}));
        return;
    }
    if (!database::holds_record_files(folder)) {
        GenericAlert(MGetString(text_id::IMNF), 1, id("fmbt"));
        return;
    }
    fs::path imploded;
    database::Move move;
    // May run twice. Each run sets the path and starts with a fresh Move, so that what a failed
    // first try left behind isn't told with the second.
    const auto make = [&](VolumeKind kind) {
        const bool as_file = kind == VolumeKind::container;
        imploded = folder / (std::string(imploded_name) + (as_file ? container_ending : ""));
        move = {.progress = shown_progress(text_id::IMPL)};
        const Result made = make_whole(imploded, [&](const fs::path& whole) {
            const QuietErrors meanwhile;
            return database::put_together(folder, whole, kind, move);
        });
        move.progress = {};
        return made;
    };
    const bool as_folder = platform::held_modifiers() & platform::modifier::command;
    Result made = make(as_folder ? VolumeKind::folder : VolumeKind::container);
    // Only this failure opens the second way, a folder instead of a container, and only if the
    // user agrees. Any other is told below.
    if (made == volume_error::no_block) {
        if (!agreed(MGetString(text_id::IMGB), "&Crea la cartella"))
            return;
        made = make(VolumeKind::folder);
    }
    if (!tell_failure(made, MGetString(text_id::IMNO)).ok())
        return;
    tell_left(move.left, folder / imploding_errors);
    // Settled before the question, which shows both paths.
    const fs::path archive = new_archive_of(imploded);
    // make_archive_of has told its own failure by answering an empty path, so only an archive that
    // was made but can't be opened is told here.
    if (confirmed(MGetString(text_id::IMOK, {imploded.string(), archive.string()}), "&Crea e apri"))
        if (const std::string ready = make_archive_of(imploded, archive);
            !ready.empty() && !do_opencompany(ready).ok())
            say_outcome(MGetString(text_id::IMNA, {ready}));
}

void explode_and_implode()
{
    // The right is asked for only while a company is open.
    if (company_is_open() && !permitted_from_id(id("MPSR"), right::create))
        return;
    bool failed = false;
    const std::string folder = explode_hoplex(failed);
    // Nothing was exploded, yet nothing failed: the user may already have a folder to implode. His
    // no is noted as a failure, which simply ends the work here.
    if (folder.empty() && !failed)
        failed = !confirmed(MGetString(text_id::IMAS), "&Scegli la cartella");
    if (!failed)
        implode_hoplex(folder.empty() ? program_folder() : folder, !folder.empty());
}

// ---- Archives of earlier installations

bool is_of_earlier_kind(const std::string& path)
{
    return !path.empty() && database::holds_record_files(path);
}

std::string take_up_unpacked(const std::string& path)
{
    // The unpacked file steps aside, because the new archive is to get exactly its path: "X"
    // becomes "X.NORV" and the archive is made as "X".
    const std::string container = path + container_ending;
    std::error_code failed;
    fs::rename(path, container, failed);
    if (failed) {
        ignore(tell_failure(code_from_errno(failed.value()), MGetString(text_id::EANO)), "it is told");
        return {};
    }
    std::string archive = make_archive_of(container, path);
    fs::remove(container, failed);
    // make_archive_of couldn't remove this folder when it failed, as the container still lay in
    // it. Now that the container is gone, the folder can go too if it is empty.
    if (archive.empty())
        fs::remove(fs::path(path).parent_path(), failed);
    return archive;
}

std::string take_up_earlier_archive(const std::string& path)
{
    // The path is only a proposal until the user agrees; a no leaves the earlier archive alone and
    // answers an empty path.
    const fs::path archive = new_archive_of(path);
    return confirmed(MGetString(text_id::EARL, {fs::path(path).filename().string(), archive.string()}),
               "&Crea e apri")
        ? make_archive_of(path, archive)
        : std::string();
}

}
