// Words of the desk's greeting that open something.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace platform {

struct DeskLink {
    std::string words;  // as the line has them
    std::function<void()> open;
};
void set_desk_links(std::vector<DeskLink> links);  // after the greeting, which forgets the old ones

}
