// What single firms have agreed with their partners: one text file in the program's folder, with a line
// "name = value" for each.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

std::string firm_settings_file();
std::optional<std::string> firm_setting(std::string_view name);  // UTF-8; none where it is missing or empty

// All that is agreed with one partner: "edi" has the lines "edi.mittente = ..." and so on.
//
//     FirmSettings edi("edi");
//     const std::string sender = edi.needed("mittente");
//     if (!edi.missing().empty()) ...                     // before anything is written
class FirmSettings {
public:
    explicit FirmSettings(std::string_view group)
        : group(group)
    {
    }
    std::string value(std::string_view name) const;              // empty without one
    std::string needed(std::string_view name);                   // remembers one that is missing
    std::vector<std::string> list(std::string_view name) const;  // "C00001, C00007"
    const std::string& missing() const { return without; }       // "edi.mittente, edi.clienti"

private:
    const std::string group;
    std::string without;
};

}
