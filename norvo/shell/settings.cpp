#include "norvo/shell/settings.h"

#include "kt4/files/preferences.h"
#include "norvo/session/paths.h"

#include <array>

namespace norvo {

static constexpr Code desk_record = id("desk");
static constexpr Code last_archive_record = id("last");
static constexpr Code columns_record = id("SHIX");
static constexpr Code last_user_record = id("user");

static Result open_settings(SRResFile& file)
{
    return SR_open_generic_prefs(file, "Norvo_Sa.vprf", {program_folder(), settings_folder()}, id("NORS"),
        [](SRResFile&) -> Result { return 0; });
}

static std::string read_text(Code record)
{
    SRResFile file;
    std::span<const std::byte> text;
    std::string value;
    if (open_settings(file) >= 0 && find_resource(file, record, 1, text) >= 0)
        value.assign(reinterpret_cast<const char*>(text.data()), text.size());
    ignore(SR_close_generic_prefs(file), "nothing was written");
    return value;
}

static void write_text(Code record, std::string_view value)
{
    SRResFile file;
    if (open_settings(file) < 0)
        return;
    ignore(SR_write_res_in_generic_prefs(file, record, 1, std::as_bytes(std::span(value))),
        "only a comfort is lost");
    ignore(SR_close_generic_prefs(file), "only a comfort is lost");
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

}
