// A person's settings: small records in a store of their own, made with their first contents when it is
// missing.
#pragma once

#include "kt4/files/store.h"

#include <functional>
#include <string>

// Where settings may lie: beside the program for everybody, else in the person's own folder.
struct PreferencesPlaces {
    std::string program_folder;
    std::string own_folder;
};

// Puts the first contents into a new file; its answer becomes that of the opening.
using PreferencesFiller = std::function<Result(SRResFile& file)>;

// Opens for writing, and waits a little while another program holds the file. A damaged file is set aside
// under another name and reported to the user, then a new one takes its place.
Result SR_open_generic_prefs(SRResFile& file, const std::string& name, const PreferencesPlaces& places,
    Code creator, const PreferencesFiller& fill);
Result SR_close_generic_prefs(SRResFile& file);

Result SR_write_res_in_generic_prefs(
    SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data);
// Fills as much of the buffer as there is; the rest stays as it was.
Result SR_read_res_from_generic_prefs(
    const SRResFile& file, Code type, std::int32_t id, std::span<std::byte> buffer);
