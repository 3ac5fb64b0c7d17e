#include "norvo/shell/settings.h"

#include "kt4/files/preferences.h"
#include "norvo/session/paths.h"

#include <algorithm>

namespace norvo {

static constexpr Code desk_record = id("desk");
static constexpr Code last_archive_record = id("last");
static constexpr Code columns_record = id("SHIX");
static constexpr Code last_user_record = id("user");
static constexpr Code places_record = id("PRCT");

static Result open_settings(SRResFile& file)
{
    return SR_open_generic_prefs(file, "Norvo_Sa.vprf", {program_folder(), settings_folder()}, id("NORS"),
        [](SRResFile&) -> Result { return 0; });
}

static std::vector<std::byte> read_setting(Code record)
{
    SRResFile file;
    std::span<const std::byte> found;
    std::vector<std::byte> value;
    if (open_settings(file) >= 0 && find_resource(file, record, 1, found) >= 0)
        value.assign(found.begin(), found.end());
    ignore(SR_close_generic_prefs(file), "nothing was written");
    return value;
}

static void write_setting(Code record, std::span<const std::byte> value)
{
    SRResFile file;
    if (open_settings(file) < 0)
        return;
    std::span<const std::byte> kept;
    const bool same = find_resource(file, record, 1, kept) >= 0 && std::ranges::equal(kept, value);
    if (!same)
        ignore(SR_write_res_in_generic_prefs(file, record, 1, value), "only a comfort is lost");
    ignore(SR_close_generic_prefs(file), "only a comfort is lost");
}

static std::string read_text(Code record)
{
    const std::vector<std::byte> bytes = read_setting(record);
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

static void write_text(Code record, std::string_view value)
{
    write_setting(record, std::as_bytes(std::span(value)));
}

std::string desk_place_setting()
{
    return read_text(desk_record);
}

void keep_desk_place(std::string_view place)
{
    write_text(desk_record, place);
}

std::string last_archive_setting()
{
    return read_text(last_archive_record);
}

void keep_last_archive(std::string_view path)
{
    write_text(last_archive_record, path);
}

std::string columns_setting()
{
    return read_text(columns_record);
}

void keep_columns(std::string_view columns)
{
    write_text(columns_record, columns);
}

std::string last_user_setting()
{
    return read_text(last_user_record);
}

void keep_last_user(std::string_view name)
{
    write_text(last_user_record, name);
}

std::vector<std::byte> window_places_setting()
{
    return read_setting(places_record);
}

void keep_window_places(std::span<const std::byte> table)
{
    write_setting(places_record, table);
}

}
