// Files as a bad line, a careless editor or an enemy leaves them.
#pragma once

#include <cstdlib>
#include <random>
#include <string>
#include <string_view>

namespace norvo {

// What a card may hold and a record can't.
inline const std::string wild = "L'\"Età\";\t5 €\r\nDET\nfine";

// How often a test tries each sample: as often as MUTATIONS says, where it is set.
inline int mutations(int usual)
{
    const char* const more = std::getenv("MUTATIONS");
    return more ? std::atoi(more) : usual;
}

inline std::string damaged(std::string file, std::mt19937& dice)
{
    constexpr std::string_view likely = "\t\r\n\0 =+-*/,.#D09\xE0\xFF";
    for (unsigned changes = 1 + dice() % 4; changes > 0 && !file.empty(); --changes) {
        const std::size_t at = dice() % file.size();
        switch (dice() % 8) {
        case 0:
            file.erase(at, dice() % 60);
            break;
        case 1:
            file.insert(at, 1 + dice() % 3, likely[dice() % likely.size()]);
            break;
        case 2:
        case 3:
            file[at] = likely[dice() % likely.size()];
            break;
        default:
            file[at] = static_cast<char>(dice() % 256);
        }
    }
    return file;
}

}
