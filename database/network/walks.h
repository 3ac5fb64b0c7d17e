// A client's walks. They are kept here and their records come in blocks; the program asks as it would ask the
// engine.
#pragma once

#include "database/network/copies.h"
#include "database/range.h"

#include <map>

namespace database {

// What a walk through the records with this value asks for at first.
Frame first_block(Code archive, int key, ConstBytes value);

class Walks {
public:
    Walks(ServerConnection& connection, Copies& copies);

    static bool answer_to(const Header& ask);
    Result handle(ConstBytes request, Frame& reply);

private:
    struct OpenWalk {
        Range range;  // up to the last record given
        Frame block;
        std::size_t used = 0;
        std::int64_t version = 0;
        bool is_complete = false;
    };

    Result open(const Header& ask, std::string_view limits);
    Result fetch(OpenWalk& walk, bool with_entries);
    Result give_next(OpenWalk& walk, bool with_entry, Frame& reply);

    ServerConnection& connection;
    Copies& copies;
    std::map<std::int32_t, OpenWalk> walks;
    std::int32_t last_walk = 0;
};

}
