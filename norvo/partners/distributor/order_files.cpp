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

namespace norvo::distributor {

using rules::Dec;

// What it took back stays as it was before; a shorter file needs no room on the disk.
static void take_back(const std::string& path, std::size_t length)
{
    std::error_code failed;
    if (length == 0)
        std::filesystem::remove(path, failed);
    else
        std::filesystem::resize_file(path, length, failed);
}

static Result add(const std::string& path, std::string_view records, std::size_t& old_length)
{
    std::vector<std::byte> content;
    if (const Result read = read_file(path, content); !read.ok() && read != file_error::not_found)
        return read;
    old_length = content.size();
    const auto more = std::as_bytes(std::span(records));
    content.insert(content.end(), more.begin(), more.end());
    return replace_file(path, content);
}

Result add_to_files(const std::string& folder, std::span<const Waiting> files)
{
    FileLock lock;
    if (const Result taken = lock.take(folder + files[0].file); !taken.ok())
        return taken;
    std::vector<std::pair<std::string, std::size_t>> written;
    for (std::size_t i = files.size(); i-- > 0;) {
        if (files[i].records.empty())
            continue;
        const std::string path = folder + files[i].file;
        std::size_t old_length = 0;
        const Result added = add(path, files[i].records, old_length);
        if (!added.ok()) {
            for (const auto& [earlier, length] : written)
                take_back(earlier, length);
            return added;
        }
        written.emplace_back(path, old_length);
    }
    return 0;
}

static bool waits(const std::string& folder, const Waiting& file)
{
    return FAFileExists(folder + file.file) != 0;
}

void put_away(
    const std::string& folder, std::span<const Waiting> files, std::string_view outcome, SentFile& sent)
{
    FileLock lock;
    Result result = lock.take(folder + files[0].file);
    for (const Waiting& file : files)
        if (result.ok() && waits(folder, file))
            result = xx_put_file_in_old(folder + file.file);
    sent.path = folder + (result.ok() ? "Old" : files[0].file);
    sent.said = std::string(outcome) + (outcome.empty() ? "" : "\n")
        + (result.ok() ? MGetString(text_id::HAFO)
                       : failure_in_words(result) + "\n" + MGetString(text_id::HAWA));
}

void send_waiting(const FirmSettings& agreed, std::span<const Waiting> files, std::string_view outcome)
{
    std::string folder;
    const Result ready
        = agreed.missing().empty() ? outgoing_folder(folder) : Result(refusal::firm_setting_missing);
    if (!tell_failure(ready, MGetString(text_id::HANO) + "\n" + agreed.missing()).ok())
        return;
    if (std::ranges::none_of(files, [&](const Waiting& file) { return waits(folder, file); }))
        return say_outcome(MGetString(text_id::HANE));
    SentFile sent;
    put_away(folder, files, outcome, sent);
    say_outcome(sent.said + "\n" + sent.path);
}

Result quantity_in(const Column& column, const Dec& quantity, std::string& text)
{
    if (quantity.sign() < 0)
        return refusal::negative_quantity;
    text = quantity.text();
    if (text.size() > column.width && text.find(',') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with(','))
            text.pop_back();
    }
    return text.size() > column.width ? Result(refusal::figure_too_long) : Result();
}

DayNumber wanted_on(DayNumber row, DayNumber order_delivery, DayNumber order)
{
    constexpr ProgramOption rows_have_the_orders_date {configuration::more_variants, 0x8};
    if (is_on(rows_have_the_orders_date))
        return order;
    return row != 0 ? row : order_delivery != 0 ? order_delivery : order;
}

std::string said_of_transfer(std::string_view operation)
{
    return MGetString(
        text_id::HAER, {std::to_string(refusal::no_distributor_transfer), std::string(operation)});
}

std::string said_of_answers()
{
    return MGetString(text_id::HARE,
        {std::to_string(refusal::no_distributor_transfer), "0", "0", zrt_udp.archive_name + "_In", "0", "0"});
}

}
