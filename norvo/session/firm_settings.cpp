#include "norvo/session/firm_settings.h"

#include "kt4/base/text.h"
#include "norvo/session/paths.h"

#include <fstream>

namespace norvo {

std::string firm_settings_file()
{
    return program_folder() + "/EXCHANGE.CNF";
}

std::optional<std::string> firm_setting(std::string_view name)
{
    std::ifstream file(firm_settings_file());
    for (std::string line; std::getline(file, line);) {
        std::erase(line, '\r');
        const std::size_t sign = line.find('=');
        if (sign == line.npos || trim(std::string_view(line).substr(0, sign)) != name)
            continue;
        if (const std::string_view value = trim(std::string_view(line).substr(sign + 1)); !value.empty())
            return std::string(value);
    }
    return {};
}

}
