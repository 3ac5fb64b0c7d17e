// Who is connected: sessions with their walks, and the locks they hold on records.
#pragma once

#include "database/company_file.h"

#include <map>
#include <string>
#include <tuple>

namespace database {

struct Scan {
    OwnedArchive owned;
    int key = by_id;
    Entry last;
    // Entries read ahead; a change of the archive makes them worthless.
    std::vector<Entry> ahead;
    std::size_t used = 0;
    int next_block = 8;
    std::int32_t changes = -1;
};

struct Session {
    std::int32_t id = 0;
    std::int32_t client_type = 0;
    bool logged_in = false;
    bool administrator = false;  // confirmed by his password in this session
    std::int32_t company = 1;
    std::int32_t warehouse = 0;
    std::int32_t user = 0;
    std::map<std::int32_t, Scan> scans;
    std::int32_t last_scan = 0;
    // The shared records as this session last saw them, by archive.
    std::map<Code, std::vector<std::byte>> seen;
};

class Locks {
public:
    // Answers the session that holds the record: the asking one when it got it.
    std::int32_t take(const OwnedArchive& owned, std::int32_t id, std::int32_t session);
    void release(const OwnedArchive& owned, std::int32_t id, std::int32_t session);
    void release_all(std::int32_t session);
    std::int32_t holder(const OwnedArchive& owned, std::int32_t id) const;  // 0 = none

private:
    struct Held {
        std::int32_t session = 0;
        int times = 0;
    };
    using Place = std::tuple<int, std::int32_t, std::int32_t>;
    std::map<Place, Held> held;
};

}
