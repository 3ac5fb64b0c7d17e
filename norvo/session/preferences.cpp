/*
 * Keeps small typed records in one preferences file, which lies either in the program's folder or
 * in the user's settings folder. Reading opens the file anew for one record; writing goes through
 * change_preferences, which opens, changes and closes it. Texts rest on these two as records of
 * type CSTR, with their key's code used as the record number.
 */
#include "norvo/session/preferences.h"

#include "kt4/files/preferences.h"
#include "norvo/session/paths.h"

#include <algorithm>
#include <unistd.h>

namespace norvo {

std::string preferences_path()
{
    const std::string shared = program_folder() + '/' + preferences_name;
    // A missing file fails this test too, so the shared one counts only once it exists and can be
    // both read and written.
    const bool is_used = ::access(shared.c_str(), R_OK | W_OK) == 0;  // else the person's own keeps them
    return is_used ? shared : settings_folder() + '/' + preferences_name;
}

Result open_preferences(SRResFile& file)
{
    const std::string own = settings_folder();
    const Result made = make_private_folder(own);
    const Result opened
        = SR_open_generic_prefs(file, preferences_name, {program_folder(), own}, id("NORS"), {});
    // When both steps fail, the caller gets the folder's error.
    return opened.ok() || made.ok() ? opened : made;  // without that folder the others' may do
}

Result change_preferences(const std::function<Result(SRResFile&)>& change)
{
    SRResFile file;
    if (const Result opened = open_preferences(file); !opened.ok())
        return opened;
    const Result changed = change(file);
    // Closed even after a failed change; the change's error then outranks the one from closing.
    const Result closed = SR_close_generic_prefs(file);
    return changed.ok() ? closed : changed;
}

std::vector<std::byte> read_preference(Code type, std::int32_t number)
{
    SRResFile file;
    std::span<const std::byte> found;
    if (SROpenResFile(file, preferences_path(), store_flag::read) < 0
        || SRLoadResource(file, type, number, found) < 0)
        return {};
    // Copied, since the span owns nothing and file ends with this function.
    return {found.begin(), found.end()};
}

Result write_preference(Code type, std::int32_t number, std::span<const std::byte> bytes)
{
    return change_preferences(
        [&](SRResFile& file) { return SR_write_res_in_generic_prefs(file, type, number, bytes); });
}

// ---- Texts: each with its zero byte, in a record of 256 bytes or as long as it needs

static constexpr Code text_type = id("CSTR");

std::string get_ctring_from_prefs(Code key)
{
    const auto found = read_preference(text_type, static_cast<std::int32_t>(key));
    const std::string text(reinterpret_cast<const char*>(found.data()), found.size());
    // Without a zero byte find gives npos, and substr then takes the whole record.
    return text.substr(0, text.find('\0'));
}

Result keep_text_in_prefs(Code key, std::string_view text)
{
    constexpr std::size_t shortest = 256;
    // An absent text reads as empty, so an empty text under a new key writes nothing.
    if (text == get_ctring_from_prefs(key))
        return 0;
    std::string stored(text);
    // The added bytes are zeros: 10 characters are stored in 256 bytes, 300 characters in 301.
    stored.resize(std::max(text.size() + 1, shortest));
    return write_preference(text_type, static_cast<std::int32_t>(key), std::as_bytes(std::span(stored)));
}

}
