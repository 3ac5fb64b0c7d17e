/*
 * Carries a list of files between a local folder and the server's folders "out" and "in", and adds
 * what was fetched to the files that wait to be read. Full uploads and downloads run between
 * markers by which the two sides keep out of each other's way. A file travels under a name with a
 * stamp in front, which frees the plain name for new content and lets the older go first. Fetched
 * files keep their stamp until join_fetched_files is called, and sent ones stay in the folder
 * until put_sent_files_away. The order of exchange_files counts: a failure of the first entry
 * holds up all others, and any failure holds up the last.
 */
#include "norvo/exchange/file_exchange.h"

#include "kt4/base/format.h"
#include "kt4/base/text.h"
#include "kt4/files/replace.h"
#include "norvo/session/clock.h"
#include "norvo/session/paths.h"

#include <algorithm>
#include <filesystem>
#include <thread>

namespace norvo {

namespace fs = std::filesystem;

// Two digits each for day, month, year, hour, minute and second, without the dash that follows.
static constexpr std::size_t stamp_length = 12;

// ---- Names

// "270226140000-200_carscarico.txt" is one of "200_carscarico.txt".
static bool is_stamped(std::string_view name, std::string_view plain)
{
    // The length is compared first, so the index and the substring after it are within the name.
    // It also refuses anything more than the stamp in front of the plain name.
    return name.size() == stamp_length + 1 + plain.size() && name.ends_with(plain)
        && name[stamp_length] == '-' && std::ranges::all_of(name.substr(0, stamp_length), is_digit);
}

// Day, month and year stand in this order, so it isn't that of the letters.
static std::string age(std::string_view stamped)
{
    // "270226140000-" becomes "260227140000-" and "010326140000-" becomes "260301140000-", so 27
    // February sorts before 1 March, which the bare letters would turn round.
    std::string text(stamped.substr(4, 2));
    return text.append(stamped.substr(2, 2)).append(stamped.substr(0, 2)).append(stamped.substr(6));
}

// Oldest first. Sending, fetching and joining all go through the result in this order and stop at
// the first failure.
static std::vector<std::string> stamped_files(const std::vector<std::string>& names, std::string_view plain)
{
    std::vector<std::string> found;
    std::ranges::copy_if(
        names, std::back_inserter(found), [&](const std::string& name) { return is_stamped(name, plain); });
    std::ranges::sort(found, {}, age);
    return found;
}

static bool holds(const std::vector<std::string>& names, std::string_view name)
{
    return std::ranges::find(names, name) != names.end();
}

// ---- The markers

static std::string own_marker(const FileExchange& exchange)
{
    // The marker's name on the server; exchange.marker is the local file that is put there.
    return exchange.base + "in_tx.txt";
}

static Result cli_fexists_or_create(const FileSpec& marker)
{
    constexpr std::string_view content = "Remolo";
    // A marker already on the disk is used again as it is. Any other answer, also that nobody
    // could look, leads to writing it.
    return FAFileExists(marker) == 1 ? Result {0} : replace_file(marker, std::as_bytes(std::span(content)));
}

static Result wait_for_other_side(const FileExchange& exchange)
{
    const Result found = is_on_server(exchange.server, exchange.base + "in_mix.txt");
    // A marker that is there answers 1, which would pass for success, so it is turned into a
    // failure. 0 means the way is free, and a failure to look is handed on.
    return found == 1 ? Result {exchange_error::other_side_works} : found;
}

static Result take_marker_away(const FileExchange& exchange)
{
    return Kt2INET_FTPDeleteFile(exchange.server, own_marker(exchange));
}

// Both sides may begin at the same moment: whoever then sees the other gives way.
static Result begin(const FileExchange& exchange)
{
    const Result before = wait_for_other_side(exchange);
    // If the server couldn't be asked, nothing on it is touched. If the other side works, our own
    // old marker is still taken away before this gives way.
    if (!before.ok() && before != exchange_error::other_side_works)
        return before;
    // One left by a transfer that was killed would keep the other side waiting, and so both.
    ignore(take_marker_away(exchange), "as a rule there is none");
    if (!before.ok())
        return before;
    if (!cli_fexists_or_create(exchange.marker).ok())
        return exchange_error::no_marker;
    // Our marker has to be up before the second look. If both sides looked first and put theirs up
    // afterwards, neither would see the other.
    if (const Result shown = Kt2INET_FTPPutFile(exchange.server, exchange.marker, own_marker(exchange));
        !shown.ok())
        return shown;
    // Gives the marker of a side that began at the same moment time to appear.
    std::this_thread::sleep_for(exchange.pause);
    const Result other = wait_for_other_side(exchange);
    // Whoever gives way takes his marker down again, or the other side would go on seeing it.
    if (!other.ok())
        ignore(take_marker_away(exchange), "the next transfer does it");
    return other;
}

static void count_in(TransferReport& report, Result result)
{
    // The first real failure stays. An empty file is a lesser matter: empty_file followed by a
    // failed transfer leaves the transfer's result, and the other way round nothing changes.
    if (!result.ok() && (report.result.ok() || report.result == exchange_error::empty_file))
        report.result = result;
}

static void note(TransferReport& report, int number, const std::string& name, Result result)
{
    report.files.push_back({number, name, result});
    count_in(report, result);
}

// Documents name customers and articles, and never overtake them: without these they may be another one's.
static constexpr const ExchangeFile& comes_first = exchange_files[0];
// A request is answered by what has arrived until then, which may have been sent long before it.
static constexpr const ExchangeFile& comes_last = *std::prev(std::end(exchange_files));

static bool is_held_up(const ExchangeFile& file, const TransferReport& report)
{
    // An empty file holds up nothing. The last entry is known by its address, so callers must pass
    // an element of exchange_files itself and not a copy.
    return std::ranges::any_of(report.files, [&](const TransferReport::File& sent) {
        return !sent.result.ok() && sent.result != exchange_error::empty_file
            && (sent.number == comes_first.number || &file == &comes_last);
    });
}

template <class Transfer>
static TransferReport between_markers(const FileExchange& exchange, Transfer transfer)
{
    TransferReport report;
    // When this fails nothing is transferred and marker_removed stays unset; begin has then dealt
    // with the marker itself.
    report.result = begin(exchange);
    if (!report.result.ok())
        return report;
    // A return inside the function handed in leaves only that function, so the marker is taken
    // away after a transfer that broke off too.
    transfer(report);
    report.marker_removed = take_marker_away(exchange);
    // An earlier failure keeps its place as the result; that the marker stayed can still be read
    // from marker_removed.
    count_in(report, *report.marker_removed);
    return report;
}

// ---- Sending

// What is written from now on goes into a new file. Whoever is writing just now keeps his for the next time.
static Result take_from_writers(const FileExchange& exchange, const std::string& name, std::string& stamped)
{
    // Held until the function returns, so the file is renamed while no writer has it. If the lock
    // isn't given, the file keeps its plain name and stamped stays empty.
    FileLock lock;
    if (const Result taken = lock.take(exchange.folder + name); !taken.ok())
        return taken;
    stamped = exchange.stamp + '-' + name;
    return FARename(exchange.folder + name, exchange.folder + stamped);
}

static Result cli_copy_file_to_ftpserver_out(const FileExchange& exchange, const std::string& name)
{
    // The stamp stays in the name on the server, so a second attempt writes to the same name and
    // not beside it.
    const Result sent
        = put_whole_file(exchange.server, exchange.folder + name, exchange.base + "out/" + name);
    std::this_thread::sleep_for(exchange.pause);
    return sent;
}

// Those left by earlier attempts go first, and none overtakes another.
static void cli_do_upload_fspec(
    const FileExchange& exchange, const ExchangeFile& file, TransferReport& report)
{
    // Read before the plain file gets its stamp, so the new name isn't in this list and has to be
    // added by hand below.
    const std::vector<std::string> names = names_in_folder(exchange.folder);
    std::vector<std::string> waiting = stamped_files(names, file.name);
    if (const std::string name(file.name); holds(names, name)) {
        FAFileInfo info;
        std::string stamped;
        const Result read = FAGetInfo(exchange.folder + name, info);
        // An empty file is reported but not renamed: it stays in place for its writers.
        const Result taken = !read.ok() ? read
            : info.data_length == 0     ? Result {exchange_error::empty_file}
                                        : take_from_writers(exchange, name, stamped);
        // The fresh one goes to the end, behind those left from before. If it couldn't be taken,
        // this is noted under its plain name, and the older ones are sent all the same.
        if (taken.ok())
            waiting.push_back(stamped);
        else
            note(report, file.number, name, taken);
        // A failed read also made taken fail, so the entry noted just above is this file's.
        if (!read.ok())
            report.files.back().is_readable = false;
    }
    for (const std::string& name : waiting) {
        const Result sent = cli_copy_file_to_ftpserver_out(exchange, name);
        note(report, file.number, name, sent);
        // The rest keep their stamps and are found by the next upload, in the same order.
        if (!sent.ok())
            return;
    }
}

TransferReport cli_ftp_upload(const FileExchange& exchange)
{
    return between_markers(exchange, [&](TransferReport& report) {
        for (const ExchangeFile& file : exchange_files) {
            // Asked anew before each file, as the one just sent may have failed.
            if (is_held_up(file, report))
                return;
            if (report.result != stopped_by_caller)
                cli_do_upload_fspec(exchange, file, report);
        }
    });
}

TransferReport upload_one_file(const FileExchange& exchange, const ExchangeFile& file)
{
    // Neither markers nor is_held_up come into play here: the other side isn't told, and keeping
    // to the order of the files is up to the caller.
    TransferReport report;
    cli_do_upload_fspec(exchange, file, report);
    return report;
}

void put_sent_files_away(const FileSpec& outgoing, const TransferReport& report)
{
    // Only stamped names are noted as successful, so a plain file that was empty or in use stays
    // where it is.
    for (const TransferReport::File& file : report.files)
        if (file.result.ok())
            ignore(xx_put_file_in_old(outgoing + file.name), "it is sent again, and passed over there");
}

// ---- Fetching

// 0 when it didn't, below 0 when nobody can look.
static Result came_before(const FileSpec& incoming, const std::string& name)
{
    // The three places a fetched file passes through here: just arrived, done with, and being
    // joined. The first answer other than 0 counts, be it a find or a failure.
    for (const FileSpec& place : {incoming + name, incoming + "Old/" + name, incoming + name + ".joining"})
        if (const std::int32_t there = FAFileExists(place); there != 0)
            return there;
    return 0;
}

static Result cli_copy_file_from_ftpserver_in(const FileExchange& exchange, const std::string& name)
{
    const std::string there = exchange.base + "in/" + name;
    const Result before = came_before(exchange.folder, name);
    // A run broken off between fetching and deleting leaves the file on the server. It is then
    // found here, before is 1, and only the deletion is made up for; fetching again would join the
    // same content twice. If nobody could look, the failure is returned and the server keeps its
    // file.
    const Result got = before == 0 ? Kt2INET_FTPGetFileEx(exchange.server, there, exchange.folder) : before;
    return got.ok() ? Kt2INET_FTPDeleteFile(exchange.server, there) : got;
}

// A plain name may stand for another file tomorrow: it gets a stamp before it is fetched.
static Result stamp_on_server(
    const FileExchange& exchange, std::string_view name, std::vector<std::string>& there)
{
    const std::string stamped = exchange.stamp + '-' + std::string(name);
    // Renaming would meet a file that already has this stamp, so the plain one is left alone, and
    // this is no failure.
    if (holds(there, stamped))
        return 0;  // the next time, under another stamp
    const std::string folder = exchange.base + "in/";
    const Result renamed = rename_on_server(exchange.server, folder + std::string(name), folder + stamped);
    // The list was read before, so the new name is added for fetch to find it among the stamped
    // ones.
    if (renamed.ok())
        there.push_back(stamped);
    return renamed;
}

static void fetch(const FileExchange& exchange, const ExchangeFile& file, std::vector<std::string>& there,
    TransferReport& report)
{
    // If the stamp fails this is noted, but the files stamped earlier are still fetched.
    if (holds(there, file.name))
        if (const Result stamped = stamp_on_server(exchange, file.name, there); !stamped.ok())
            note(report, file.number, std::string(file.name), stamped);
    for (const std::string& name : stamped_files(there, file.name)) {
        const Result got = cli_copy_file_from_ftpserver_in(exchange, name);
        note(report, file.number, name, got);
        std::this_thread::sleep_for(exchange.pause);
        // A younger file mustn't arrive without the older one, since the two are joined in the
        // order of their stamps.
        if (!got.ok())
            return;
    }
}

// Lots come with their movements. Their own file would lie on the server for good.
static void remove_unread(
    const FileExchange& exchange, const ExchangeFile& file, const std::vector<std::string>& there)
{
    for (const std::string& name : there)
        if (name == file.name || is_stamped(name, file.name))
            ignore(Kt2INET_FTPDeleteFile(exchange.server, exchange.base + "in/" + name), "the next run does");
}

TransferReport cli_ftp_download(const FileExchange& exchange)
{
    return between_markers(exchange, [&](TransferReport& report) {
        // With nothing selected not even the unread files are removed, though the markers have
        // been set and are taken away again.
        if (exchange.selection == 0)
            return;
        std::vector<std::string> there;
        // One listing serves the whole run; what the other side adds later waits for the next.
        report.result = names_on_server(exchange.server, exchange.base + "in/", there);
        for (const ExchangeFile& file : exchange_files) {
            if (is_held_up(file, report))
                return;
            // selected_by holds bits: a file marked 2 is fetched for a selection of 3 but not for
            // 1. One marked 0 can't be selected at all, so it is deleted unread.
            if (file.selected_by == 0)
                remove_unread(exchange, file, there);
            else if (file.selected_by & exchange.selection && report.result != stopped_by_caller)
                fetch(exchange, file, there, report);
        }
    });
}

// ---- What has come joins what waits

static bool ends_in(const std::vector<std::byte>& waiting, const std::vector<std::byte>& piece)
{
    // The sizes are compared first, as a longer piece would begin before the start of what waits.
    return waiting.size() >= piece.size()
        && std::equal(piece.begin(), piece.end(), waiting.end() - std::ssize(piece));
}

// The name tells who was interrupted here that he may have added it already.
static Result join(const FileSpec& incoming, const std::string& name, std::string_view plain)
{
    // A file goes from its stamped name to ".joining", is added to the plain file, and then moves
    // to Old. A failure after the first step leaves ".joining" behind, from which the next call
    // goes on.
    const FileSpec joining = incoming + name + ".joining";
    const bool was_interrupted = FAFileExists(joining);
    if (!was_interrupted)
        if (const Result begun = FARename(incoming + name, joining); !begun.ok())
            return begun;
    std::vector<std::byte> piece;
    if (const Result read = read_file(joining, piece); !read.ok())
        return read;
    const FileSpec target = incoming + std::string(plain);
    std::vector<std::byte> waiting;
    // No plain file yet is no failure: waiting stays empty and the target is made from the piece
    // alone.
    if (const Result read = read_file(target, waiting); !read.ok() && read != file_error::not_found)
        return read;
    // After an interruption the end of the target tells whether the piece is in already. A fresh
    // piece is added even when it equals that end, since the same lines may rightly come twice.
    if (!piece.empty() && !(was_interrupted && ends_in(waiting, piece))) {
        const bool in_a_line
            = !waiting.empty() && waiting.back() != std::byte {'\r'} && waiting.back() != std::byte {'\n'};
        // Waiting text "A1" and a piece "B2" become "A1", a carriage return and "B2"; otherwise
        // they would run together into one line.
        if (in_a_line)
            waiting.push_back(std::byte {'\r'});
        waiting.insert(waiting.end(), piece.begin(), piece.end());
        if (const Result joined = replace_file(target, waiting); !joined.ok())
            return joined;
    }
    FileSpec old;
    const Result made = FACreateOrFindDirectory(incoming + "Old", true, &old);
    return made.ok() ? FARename(joining, old + name) : made;
}

Result join_fetched_files(const FileSpec& incoming)
{
    constexpr std::string_view interrupted = ".joining";
    std::vector<std::string> names = names_in_folder(incoming);
    // An interrupted file gets its stamped name back in the list, so that it takes its turn by
    // age; join finds ".joining" on the disk by itself.
    for (std::string& name : names)
        if (name.ends_with(interrupted))
            name.resize(name.size() - interrupted.size());
    Result first = 0;
    for (const ExchangeFile& file : exchange_files) {
        // The last entry is joined only if everything before it was.
        if (&file == &comes_last && !first.ok())
            return first;
        for (const std::string& name : stamped_files(names, file.name))
            if (const Result joined = join(incoming, name, file.name); !joined.ok()) {
                // The first failure is the one returned, though later files are still tried.
                first = first.ok() ? joined : first;
                if (&file == &comes_first)
                    return first;
                break;  // a younger one mustn't stand before it
            }
    }
    return first;
}

// ---- Another archive's folder

// It may lie on another disk.
static Result move_file(const FileSpec& from, const FileSpec& to)
{
    // Read and written anew, since a rename doesn't reach across disks. The source is deleted only
    // after the copy is written, so a failure leaves it in place.
    std::vector<std::byte> content;
    Result moved = read_file(from, content);
    if (moved.ok())
        moved = replace_file(to, content);
    return moved.ok() ? FADelete(from) : moved;
}

// "200_carscarico.txt.waiting" is what was left of an earlier one.
static std::string_view without_rest(std::string_view name)
{
    for (const std::string_view rest : {waiting_ending, reading_ending})
        if (name.ends_with(rest))
            return name.substr(0, name.size() - rest.size());
    return name;
}

Result move_waiting_files(const FileSpec& from, const FileSpec& to)
{
    std::error_code unknown;  // one that isn't there has nothing to move
    // For one and the same folder the loop below would only give its files new names. If the
    // comparison fails it answers false, and the work goes on.
    if (fs::equivalent(from, to, unknown))
        return 0;
    constexpr Milliseconds second = 1000;
    std::vector<std::string> names = names_in_folder(from);
    // Falling order puts "200_carscarico.txt.waiting" before "200_carscarico.txt", as the longer
    // of two names with the same beginning is the greater. So the rest gets the earlier stamp and
    // is joined first.
    std::ranges::sort(names, std::greater());  // what was left before what has come since
    Kt2DateTime moment = moment_now();
    for (const std::string& name : names)
        for (const ExchangeFile& file : exchange_files) {
            const std::string_view whole = without_rest(name);
            if (!whole.ends_with(file.name))
                continue;
            // A name that already bears a stamp keeps it, and with it its age.
            std::string there = name;
            if (whole == file.name)
                do {
                    // The moment goes on by a second after every try, also the one that fits: a
                    // rest stamped 14:00:00 is followed by the plain file at 14:00:01 or later. A
                    // name already taken leads to another try, while a failure to look ends the
                    // loop.
                    there = formatted("%#D%#+T-%s", moment.day, moment.time, std::string(file.name));
                    moment.time += second;
                } while (FAFileExists(to + there) > 0);
            // The first failure ends the move. What was moved before stays there, and another call
            // goes on with what is left in from.
            if (const Result moved = move_file(from + name, to + there); !moved.ok())
                return moved;
        }
    return 0;
}

}
