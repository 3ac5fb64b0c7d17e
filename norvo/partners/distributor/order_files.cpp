/*
 * Keeps orders as fixed-length records in a group of files that grow together, and moves the group
 * to "Old" when it is closed. Adding and closing both take a lock on the first file's path, then
 * undo what a halted addition left, and touch the files after that. The lengths noted before an
 * addition make this possible: while the note exists the addition counts as unfinished, and
 * deleting it completes the order.
 */
#include "norvo/partners/distributor/order_files.h"

#include "common/errors-sales.h"
#include "common/partners.h"
#include "kt4/files/path.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

namespace norvo::distributor {

using rules::Dec;

// The size of `heads.records` is the step through the file, so it must hold exactly one record
// with its line end. The number's column is compared byte for byte, padding included. A file that
// isn't there has no orders waiting, which is no failure.
Result number_is_free(const std::string& folder, const Waiting& heads, const Column& number)
{
    std::vector<std::byte> content;
    const Result read = read_file(folder + heads.file, content);
    if (!read.ok())
        return read == file_error::not_found ? Result() : read;
    const std::string_view waiting(reinterpret_cast<const char*>(content.data()), content.size());
    const std::string_view wanted = std::string_view(heads.records).substr(number.place, number.width);
    const std::size_t length = heads.records.size();
    for (std::size_t at = 0; at + length <= waiting.size(); at += length)
        if (waiting.substr(at + number.place, number.width) == wanted)
            return refusal::order_number_waits;
    return 0;
}

// While an order comes in, the files' lengths from before lie beside the heads. Where it stopped halfway,
// whoever takes the files next finds them there.
static std::string lengths_file(const std::string& folder, std::span<const Waiting> files)
{
    return folder + files[0].file + ".before";
}

// A file that doesn't exist yet counts as 0, so that an addition which created it is undone by
// removing it.
static std::size_t length_of(const std::string& path)
{
    std::error_code missing;
    const auto length = std::filesystem::file_size(path, missing);
    return missing ? 0 : length;
}

static Result note_lengths(const std::string& folder, std::span<const Waiting> files)
{
    std::string lengths;
    for (const Waiting& file : files)
        lengths += std::to_string(length_of(folder + file.file)) + "\n";
    return replace_file(lengths_file(folder, files), std::as_bytes(std::span(lengths)));
}

// A shorter file needs no room on the disk. Who can't take all back leaves the lengths for the next.
static void take_back_halves(const std::string& folder, std::span<const Waiting> files)
{
    std::error_code failed;
    std::ifstream lengths(lengths_file(folder, files));
    std::size_t length = 0;
    for (const Waiting& file : files) {
        const std::string path = folder + file.file;
        // With no note the first read fails and so do those after it, and no file is touched.
        // Otherwise a file noted at 300 that now has 450 bytes is cut back to 300; one that hasn't
        // grown stays as it is.
        if (!(lengths >> length) || length_of(path) <= length)
            continue;
        if (length == 0)
            std::filesystem::remove(path, failed);
        else
            std::filesystem::resize_file(path, length, failed);
        if (failed)
            return;
    }
    std::filesystem::remove(lengths_file(folder, files), failed);
}

// The old content and the new records are written together as one replacement; a missing file
// counts as empty.
static Result add(const std::string& path, std::string_view records)
{
    std::vector<std::byte> content;
    if (const Result read = read_file(path, content); !read.ok() && read != file_error::not_found)
        return read;
    const auto more = std::as_bytes(std::span(records));
    content.insert(content.end(), more.begin(), more.end());
    return replace_file(path, content);
}

Result add_to_files(const std::string& folder, std::span<const Waiting> files, const Column& number)
{
    FileLock lock;
    if (const Result taken = lock.take(folder + files[0].file); !taken.ok())
        return taken;
    // This must come before the new lengths are noted, or the halves of a halted order would be
    // counted as part of the good content. It also keeps such an order's number from blocking its
    // own second attempt.
    take_back_halves(folder, files);
    Result result = number_is_free(folder, files[0], number);
    if (result.ok())
        result = note_lengths(folder, files);
    if (!result.ok())
        return result;
    // Runs from the last file to the first, so with three files 2, 1, 0. An order that has nothing
    // for a file leaves that one alone.
    for (std::size_t i = files.size(); i-- > 0 && result.ok();)
        if (!files[i].records.empty())
            result = add(folder + files[i].file, files[i].records);
    // If the note can't be deleted, the whole order is taken back: the next caller would find the
    // note and cut the order off anyway.
    if (result.ok())
        result = FADelete(lengths_file(folder, files));
    if (!result.ok())
        take_back_halves(folder, files);
    return result;
}

static bool waits(const std::string& folder, const Waiting& file)
{
    return FAFileExists(folder + file.file) != 0;
}

// Moves all the files that exist or leaves them where they were: when one fails, those already
// moved get their old names back and the first failure is returned.
static Result put_all_in_old(const std::string& folder, std::span<const Waiting> files)
{
    std::vector<std::string> moved;
    for (const Waiting& file : files) {
        if (!waits(folder, file))
            continue;
        if (const Result put = xx_put_file_in_old(folder + file.file); !put.ok()) {
            for (const std::string& name : moved)
                ignore(FARename(last_in_old(folder, name), folder + name), "it is in one of the two folders");
            return put;
        }
        moved.push_back(file.file);
    }
    return 0;
}

static std::string said_of_failure(std::string_view operation, Result failure)
{
    return MGetString(text_id::HAER, {std::to_string(failure), std::string(operation)});
}

void put_away(const std::string& folder, std::span<const Waiting> files, std::string_view outcome,
    SentFile& sent, std::string_view operation)
{
    // `outcome` is only a view and may come to point at `failed`, which therefore has to live
    // until `sent.said` is put together.
    FileLock lock;
    std::string failed;
    Result result = lock.take(folder + files[0].file);
    if (result.ok()) {
        take_back_halves(folder, files);
        result = put_all_in_old(folder, files);
    }
    sent.path = folder + (result.ok() ? "Old" : files[0].file);
    if (!result.ok() && !operation.empty())
        outcome = failed = said_of_failure(operation, result);
    sent.said = std::string(outcome) + (outcome.empty() ? "" : "\n")
        + (result.ok() ? MGetString(text_id::HAFO)
                       : failure_in_words(result) + "\n" + MGetString(text_id::HAWA));
}

void send_waiting(const FirmSettings& agreed, std::span<const Waiting> files, std::string_view outcome,
    std::string_view operation)
{
    std::string folder;
    const Result ready
        = agreed.missing().empty() ? outgoing_folder(folder) : Result(refusal::firm_setting_missing);
    if (!tell_failure(ready, MGetString(text_id::HANO) + "\n" + agreed.missing()).ok())
        return;
    // Looked at without the lock, just to tell that nothing waits; put_away takes the lock before
    // it moves anything.
    if (std::ranges::none_of(files, [&](const Waiting& file) { return waits(folder, file); }))
        return say_outcome(MGetString(text_id::HANE));
    SentFile sent;
    put_away(folder, files, outcome, sent, operation);
    say_outcome(sent.said + "\n" + sent.path);
}

Result quantity_in(const Column& column, const Dec& quantity, std::string& text)
{
    if (quantity.sign() < 0)
        return refusal::negative_quantity;
    text = quantity.text();
    // Zeros go only behind a comma, since "100" must not become "1". In four places "12,500"
    // becomes "12,5"; in two "10,00" loses its zeros and then the comma, and "10" is left. Other
    // digits are never dropped: what is still too long is refused.
    if (text.size() > column.width && text.find(',') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with(','))
            text.pop_back();
    }
    return text.size() > column.width ? Result(refusal::figure_too_long) : Result();
}

// Day 0 means that none was given: the row's day comes first, then the order's delivery day, then
// the order's date.
DayNumber wanted_on(DayNumber row, DayNumber order_delivery, DayNumber order)
{
    constexpr ProgramOption rows_have_the_orders_date {configuration::more_variants, 0x8};
    if (is_on(rows_have_the_orders_date))
        return order;
    return row != 0 ? row : order_delivery != 0 ? order_delivery : order;
}

std::string said_of_transfer(std::string_view operation)
{
    return said_of_failure(operation, refusal::no_distributor_transfer);
}

std::string said_of_answers()
{
    return MGetString(text_id::HARE,
        {std::to_string(refusal::no_distributor_transfer), "0", "0", zrt_udp.archive_name + "_In", "0", "0"});
}

}
