// Copies of what a client has read. Every reply tells which archives have changed, so a copy is as good as
// the last reply: exact under a lock or in a transaction, otherwise a moment old at most.
//
// Who has to ask, asks in the same round trip for what he is likely to need next.
#pragma once

#include "database/network/connection.h"

#include <list>
#include <unordered_map>

namespace database {

class Copies {
public:
    explicit Copies(ServerConnection& connection);

    static bool are_kept_of(const Header& ask);
    Result read(ConstBytes request, Frame& reply);
    void forget_all();
    // The cards that the records of this reply name will be asked for.
    void expect_references(const Header& ask, ConstBytes reply);

private:
    struct Copy {
        Frame request;
        Frame reply;
        std::int64_t version = 0;
        bool was_used = false;  // since it came
    };

    std::int64_t version_for(const Header& ask) const;
    bool is_fresh(const Copy& copy) const;
    Copy* find(ConstBytes request);
    Copy& keep(ConstBytes request, const Frame& reply);
    void expect_references(const Archive& archive, ConstBytes record);
    void expect_next_rows(ConstBytes request);
    std::vector<Frame> with_guesses(ConstBytes request);

    ServerConnection& connection;
    std::list<Copy> copies;  // the last one used first
    std::unordered_map<std::string_view, std::list<Copy>::iterator> by_request;
    std::size_t bytes_kept = 0;
    std::set<Frame> expected;
};

}
