/*
 * Looks up agreed values in a text file that is kept in memory as a map and read again when its
 * date changes. Each value that is asked for passes through as_on_card, which may turn it into the
 * code of an existing card. FirmSettings puts its group and a dot before the name, and gathers the
 * names that needed() didn't find.
 */
#include "norvo/session/firm_settings.h"

#include "database/entry_facts.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "norvo/session/paths.h"
#include "records/DBCF.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <map>

namespace norvo {

std::string firm_settings_file()
{
    return program_folder() + "/EXCHANGE.CNF";
}

using Values = std::map<std::string, std::string, std::less<>>;

static Values read_settings()
{
    Values values;
    std::ifstream file(firm_settings_file());
    for (std::string line; std::getline(file, line);) {
        std::erase(line, '\r');
        // The first '=' divides the line, so later ones belong to the value. A line without one
        // gets an empty value and is skipped.
        const std::size_t sign = std::min(line.find('='), line.size());
        const std::string_view value = trim(std::string_view(line).substr(std::min(sign + 1, line.size())));
        // Where a name comes twice, emplace keeps the first line that has a value.
        if (!value.empty())
            values.emplace(trim(std::string_view(line).substr(0, sign)), value);
    }
    return values;
}

// Cards ask again and again. A file of this very moment may still change without a later date.
static const Values& settings()
{
    namespace fs = std::filesystem;
    using namespace std::chrono_literals;
    static Values values;
    static fs::file_time_type read_at;
    std::error_code is_missing;
    const fs::file_time_type written = fs::last_write_time(firm_settings_file(), is_missing);
    // Compared for being different, not later: an older file put in its place is noticed too. A
    // missing file empties the map.
    if (is_missing || written != read_at || fs::file_time_type::clock::now() - written < 1s)
        values = is_missing ? Values() : read_settings();
    read_at = written;
    return values;
}

// Customers' and suppliers' codes are found as somebody would type them on a card.
static std::string as_on_card(const std::string& value)
{
    const std::string code = utf8_to_capitals(value);
    // What is in capitals already needs no look into the database. "c00001" becomes "C00001" if
    // that card exists, else it stays as written.
    const bool may_be_code = code != value && database::is_party(code);
    return may_be_code && has_record(DBCF::by_code(code)) ? code : value;
}

std::optional<std::string> firm_setting(std::string_view name)
{
    const Values& known = settings();  // asked again, it may be read anew
    const auto found = known.find(name);
    return found == known.end() ? std::nullopt : std::optional(as_on_card(found->second));
}

std::string FirmSettings::value(std::string_view name) const
{
    return firm_setting(group + "." + std::string(name)).value_or("");
}

std::string FirmSettings::needed(std::string_view name)
{
    std::string found = value(name);
    if (found.empty())
        add_to_list(without, group + "." + std::string(name));
    return found;
}

std::vector<std::string> FirmSettings::list(std::string_view name) const
{
    std::vector<std::string> items;
    const std::string all = value(name);
    for (std::string_view rest = all; !rest.empty();) {
        const std::size_t comma = std::min(rest.find(','), rest.size());
        if (const std::string_view item = trim(rest.substr(0, comma)); !item.empty())
            items.push_back(as_on_card(std::string(item)));
        // After the last item comma equals the size, and the minimum keeps the cut within the
        // text. "C00001, , C00007" gives two items.
        rest.remove_prefix(std::min(comma + 1, rest.size()));
    }
    return items;
}

}
