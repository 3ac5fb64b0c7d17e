/*
 * Opens a store of settings for writing, first in the program's folder and then in the person's
 * own, and passes records in and out of it. The search goes on past the shared place when its
 * store is missing, write-protected or was damaged and has been renamed; another failure ends it.
 * When the own place has none either, a new store is made, filled and flushed before the caller
 * gets it.
 */
#include "kt4/files/preferences.h"

#include "kt4/files/replace.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;

static constexpr Code preferences_type = id("VPRF");
static constexpr auto longest_wait = 1s;

// Tries at least once, then about every 50 ms. The clock is read after the attempt, so the last
// one may come shortly after the second is over.
static Result open_or_wait(SRResFile& file, const std::string& path)
{
    const auto end = std::chrono::steady_clock::now() + longest_wait;
    for (;;) {
        const Result opened = SROpenResFile(file, path, store_flag::write);
        if (opened != file_error::open_for_writing || std::chrono::steady_clock::now() > end)
            return opened;
        std::this_thread::sleep_for(50ms);
    }
}

// Looks for a free name: ".danneggiato", then ".danneggiato-2", ".danneggiato-3". After the
// renaming it answers not_found, so the caller goes on as if the file had never been there.
static Result set_aside(const std::string& path)
{
    std::string aside = path + ".danneggiato";
    for (int i = 2; ::access(aside.c_str(), F_OK) == 0; ++i)
        aside = path + ".danneggiato-" + std::to_string(i);
    if (file_system().rename(path, aside) < 0)
        return code_from_errno(errno);
    Kt2Err(bad_argument, preferences_type,
        "Le impostazioni erano danneggiate e ripartono da quelle iniziali. Il vecchio file si chiama ora "
            + aside,
        0);
    return file_error::not_found;
}

// A damaged file counts as missing from now on.
static Result open_sound(SRResFile& file, const std::string& path)
{
    const Result opened = open_or_wait(file, path);
    return opened == bad_argument ? set_aside(path) : opened;
}

Result SR_open_generic_prefs(SRResFile& file, const std::string& name, const PreferencesPlaces& places,
    Code creator, const PreferencesFiller& fill)
{
    const Result shared = open_sound(file, places.program_folder + "/" + name);
    if (shared != file_error::not_found && shared != file_error::write_protected)
        return shared;
    const std::string own = places.own_folder + "/" + name;
    const Result opened = open_sound(file, own);
    if (opened != file_error::not_found)
        return opened;
    // The search above and this creation are separate steps, so another program can make the file
    // in between; its contents are then taken and the filler isn't run.
    const Result created = create_store(file, own, creator, preferences_type, 0);
    if (created == file_error::exists || created == file_error::open_for_writing)
        return open_or_wait(file, own);  // another program was faster
    if (!created.ok())
        return created;
    // Without a filler the store starts empty. A filler's failure is answered before the flush.
    if (const Result filled = fill ? fill(file) : Result {0}; !filled.ok())
        return filled;
    return flush_store(file);
}

Result SR_close_generic_prefs(SRResFile& file)
{
    return SRCloseResFile(file);
}

Result SR_write_res_in_generic_prefs(
    SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data)
{
    return SRAddResource(file, type, id, data);
}

Result SR_read_res_from_generic_prefs(
    const SRResFile& file, Code type, std::int32_t id, std::span<std::byte> buffer)
{
    std::span<const std::byte> data;
    const Result found = SRLoadResource(file, type, id, data);
    // The shorter of the two lengths counts: of a record of 10 bytes a buffer of 4 gets the first
    // 4.
    std::ranges::copy(data.first(std::min(data.size(), buffer.size())), buffer.begin());
    return found;
}
